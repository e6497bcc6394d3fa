/*
 * Builds the table of drawing jobs for menu pictograms and frames, keyed by picture name. Frames
 * are composed as SVG on a 64-unit grid, in pairs of drawing and metal that `forged` turns into
 * relief and stacks; pictograms go straight to `metalSign`. Nothing is painted until a job's
 * `draw` is called.
 */
import { ICONS, type IconKey } from "../../../client/src/ui/icons/icon-set";
import { disc, svgIcon } from "../../../client/src/ui/icons/strokes";
import { BLACK_IRON, BRASS, forged, metalSign } from "./glow";

/** The HUD's own pictures: its pictograms in raised brass, and frames of forged iron with a worn gilt edge. */

const MENU: Readonly<Record<string, IconKey>> = {
  menu_inv: "bag",
  menu_skills: "scroll",
  menu_book: "book",
  menu_pets: "paw",
  menu_chat: "chat",
  menu_settings: "gear",
  hud_mundi: "map",
  hud_dodge: "dash",
  hud_target: "target",
};

/**
 * The even-odd rule makes the inner disc a hole; a plain fill could close it.
 */
const band = (outer: number, inner: number, fill: string): string =>
  `<path d="${disc(32, 32, outer)}${disc(32, 32, inner)}" fill-rule="evenodd" fill="${fill}"/>`;

/**
 * Counts clockwise from the top. `turn` is a share of one step: with four discs, 0.5 moves them 45
 * degrees, onto the diagonals.
 */
const around = (count: number, radius: number, size: number, fill: string, turn = 0): string =>
  Array.from({ length: count }, (_, i) => {
    const angle = ((i + turn) / count) * Math.PI * 2;
    return `<path d="${disc(32 + radius * Math.sin(angle), 32 - radius * Math.cos(angle), size)}" fill="${fill}"/>`;
  }).join("");

/** A hammered ring; the larger one has four clasps. */
function roundFrame(large: boolean): [string, typeof BRASS][] {
  const width = large ? 3.6 : 4.4;
  // Grey is height here, since `raised` reads the red channel: the pale outer rim stands above the
  // band, and the darker dots sink into it.
  const iron = svgIcon(
    band(31.4, 31.4 - width, "#8a8a8a") +
      band(31.4, 30.4, "#d8d8d8") +
      around(large ? 40 : 28, 31.4 - width * 0.52, width * 0.2, "#6c6c6c"),
  );
  // Starts 0.1 outside the iron's inner edge (27.1 against 27 on the small ring), so no gap shows.
  // Both sizes get four studs, the large one on the diagonals.
  const gilt = svgIcon(
    band(31.5 - width, 30.7 - width, "#ffffff") +
      around(4, 31.4 - width * 0.5, large ? 2.1 : 1.7, "#ffffff", large ? 0.5 : 0),
  );
  // Iron must come first, because `forged` lays later layers over earlier ones.
  return [
    [iron, BLACK_IRON],
    [gilt, BRASS],
  ];
}

/** A square of iron bars; its corners are held by gilt plates. */
function slotFrame(): [string, typeof BRASS][] {
  const square = (out: number, cut: number): string =>
    `M${out + cut} ${out}H${64 - out - cut}L${64 - out} ${out + cut}V${64 - out - cut}L${64 - out - cut} ${64 - out}H${out + cut}L${out} ${64 - out - cut}V${out + cut}Z`;
  const bars = svgIcon(`<path d="${square(0.8, 3)}${square(4.4, 2)}" fill-rule="evenodd" fill="#909090"/>`);
  // The top left plate; quarter turns about the middle (32, 32) make the other three.
  const corner = "M1.6 12V5L5 1.6H12L9.6 4.6H6L4.6 6V9.6Z";
  const corners = [0, 90, 180, 270].map(
    (turn) => `<path d="${corner}" transform="rotate(${turn} 32 32)" fill="#fff"/>`,
  );
  return [
    [bars, BLACK_IRON],
    [svgIcon(corners.join("")), BRASS],
  ];
}

/** By file, each with its side in pixels. */
export function hudJobs(): Map<string, { side: number; draw: () => Promise<Buffer> }> {
  // `draw` yields a picture twice as wide as `side`: `metalSign` paints 256 pixels for 128, and
  // `forged` gets the doubled size.
  const jobs = new Map<string, { side: number; draw: () => Promise<Buffer> }>();
  for (const [name, icon] of Object.entries(MENU))
    jobs.set(name, { side: 128, draw: () => metalSign(ICONS[icon], BRASS, 0.86) });
  jobs.set("moldura_redonda", { side: 256, draw: () => forged(roundFrame(false), 512) });
  jobs.set("moldura_redonda_grande", { side: 384, draw: () => forged(roundFrame(true), 768) });
  jobs.set("moldura_slot", { side: 128, draw: () => forged(slotFrame(), 256) });
  return jobs;
}
