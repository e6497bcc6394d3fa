export { penAnimalOps } from "./animals";
export { estateOps } from "./estate";
export { fieldOps } from "./field";
export { islandGatheringOps } from "./gathering";
export { penOps } from "./pens";
export { farmWorkOps } from "./work";
