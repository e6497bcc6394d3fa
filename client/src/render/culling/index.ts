export { isInScene } from "./city-lod";
export { shadowSweepVisible, sphereInFrustum, updateCullFrustum } from "./frustum";
export { cullGroups, cullShadows, restoreCulledGroups } from "./groups";
export { gatherHerds, leaveCells, returnToCells } from "./herds";
export { installShadowCulling } from "./shadow-pass";
export { groupSphere, meshWorldSphere } from "./spheres";
export { forgetCells, freezeStatics, groupIntoCells, updateCells, updateVisibleMatrices } from "./statics";
export { showThrowers } from "./throwers";
