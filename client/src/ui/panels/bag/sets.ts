export { dragOps } from "./drag";
export { inventoryPanelOps } from "./inventory";
export { lootPanelOps } from "./loot";
