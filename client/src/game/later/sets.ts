export { animalOps } from "./animals";
export { contractOps } from "./contracts";
export { guideOps } from "./guide";
export { islandOps } from "./island";
export { markerOps } from "./npc-markers";
export { onlineOps } from "./online";
export { storyOps } from "./stories";
export { worldEventOps } from "./world-events";
