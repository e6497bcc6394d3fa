export { animalOps } from "./animals";
export { islandOps } from "./island";
