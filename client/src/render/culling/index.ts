export { isInScene } from "./city-lod";
export { shadowSweepVisible, sphereInFrustum, updateCullFrustum } from "./frustum";
export { cullGroups, restoreCulledGroups } from "./groups";
export { installShadowCulling } from "./shadow-pass";
export { groupSphere, meshWorldSphere } from "./spheres";
export { forgetCells, freezeStatics, groupIntoCells, updateCells, updateVisibleMatrices } from "./statics";
