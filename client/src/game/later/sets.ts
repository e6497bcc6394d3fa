export { animalOps } from "./animals";
export { islandOps } from "./island";
export { worldEventOps } from "./world-events";
