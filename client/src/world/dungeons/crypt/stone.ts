/** The crypt's stone is blue-black: what is warm down here burns. Tints of the kit's pieces. */
export const STONE = 0x86a2cc;
/** Doors, plates and blades are a little lighter than walls and floor. */
export const FITTINGS = 0x9caac8;
