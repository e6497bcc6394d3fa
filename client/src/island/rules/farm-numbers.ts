/** The measures of the island's farm. */

/** From seed to crop, and one day of a pen: 20 hours, in milliseconds. */
export const FARM_CYCLE = 20 * 3_600_000;
/** Plots of a plantation, three by three, and metres between their middles. */
export const PLOTS_PER_SITE = 9;
export const PLOT_SPACING = 2.9;
/** Animals in a pen. */
export const PEN_MAX = 4;
/** Rations in a trough. */
export const TROUGH_MAX = 60;
/** Days without food after which an animal is lean. */
export const LEAN_DAYS = 3;
/** Sites of each kind on the whole island. */
export const SITE_COUNT = { plant: 3, curral: 3, est: 6 } as const;
/** Names of a crop's stages 0 to 3. */
export const PLANT_STAGES = ["semeado", "broto", "crescendo", "pronto"] as const;
