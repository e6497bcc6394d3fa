export { bankPanelOps } from "./bank";
export { craftPanelOps } from "./craft";
export { vendorPanelOps } from "./vendor";
export { wornGearOps } from "./worn-gear";
