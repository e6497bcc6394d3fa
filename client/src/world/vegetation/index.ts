/** What grows and lies on the ground of every area. */
export { VEG_CELL } from "./instancing";
export { type CoverRecord, placeGroundCover } from "./place-cover";
export { placeHerbs } from "./place-herbs";
export { placeOreRocks } from "./place-rocks";
export { placeStumps, plantTrees, type StumpRecord } from "./plant-trees";
export { rockGeometry } from "./rocks";
