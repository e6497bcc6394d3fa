export { caravanPanelOps } from "./caravan";
export { cryptPanelOps } from "./crypt";
export { mapPanelOps } from "./map";
export { worldMapOps } from "./world-map";
