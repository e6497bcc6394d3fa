export { delayOps } from "./delays";
export { surroundingFields } from "./surroundings";
export { timerFields } from "./timers";
export { updateOps } from "./update";
export { walkingFields } from "./walking";
