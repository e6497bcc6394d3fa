/**
 * The whole world is one coordinate space. The valley lies at the origin; every other area has its own stretch of x,
 * so that the area of a point is known from x alone. Metres.
 */

/** Half side of the valley's square. */
export const VALLEY_HALF = 240;
/** The valley answers for −600 ≤ x ≤ 600. */
export const VALLEY_BAND = 600;

/** Height of every water surface. */
export const SEA_LEVEL = 0;
/** Steepest ground that player and creatures climb, in metres a metre. */
export const MAX_SLOPE = 0.9;

/** Floor of the crypt. */
export const CRYPT_FLOOR_Y = 0.6;
/** Floor of the dungeon levels. */
export const MASMORRA_FLOOR_Y = 0.6;

/** Dungeon levels lie east of this x, between and beyond the regions there. */
export const MASMORRA_MIN_X = 3600;
/** The Sepulcro lies east of this x. */
export const SEPULCRO_MIN_X = 7000;
