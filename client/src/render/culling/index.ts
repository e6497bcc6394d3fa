export { isInScene } from "./city-lod";
export { shadowSweepVisible, sphereInFrustum, updateCullFrustum } from "./frustum";
export { cullGroups, cullShadows, restoreCulledGroups } from "./groups";
export { leaveCells, returnToCells, updateBatches } from "./instanced-batches";
export { installShadowCulling } from "./shadow-pass";
export { groupSphere, meshWorldSphere } from "./spheres";
export { forgetCells, freezeStatics, groupIntoCells, updateCells, updateVisibleMatrices } from "./statics";
export { showThrowers } from "./throwers";
