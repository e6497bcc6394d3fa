export { minimapOps } from "./minimap";
export { regionMapOps } from "./region-map";
