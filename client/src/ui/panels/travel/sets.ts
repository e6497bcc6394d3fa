export { caravanPanelOps } from "./caravan";
export { cryptPanelOps } from "./crypt";
export { mapPanelOps } from "./map";
export { masmorraPanelOps } from "./masmorra";
export { worldMapOps } from "./world-map";
