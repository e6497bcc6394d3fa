export { grimoirePanelOps } from "./grimoire";
export { hotbarPickOps } from "./hotbar-pick";
export { skillsPanelOps } from "./skills";
