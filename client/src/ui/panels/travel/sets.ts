export { mapPanelOps } from "./map";
