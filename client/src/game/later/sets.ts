export { animalOps } from "./animals";
export { islandOps } from "./island";
export { markerOps } from "./npc-markers";
export { worldEventOps } from "./world-events";
