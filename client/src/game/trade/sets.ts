export { craftOps } from "./craft";
export { marketOps } from "./market";
export { treasureOps } from "./treasure";
