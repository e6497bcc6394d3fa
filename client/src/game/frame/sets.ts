export { delayOps } from "./delays";
export { updateOps } from "./update";
