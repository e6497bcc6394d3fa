export { minimapOps } from "./minimap";
export { placeNameOps } from "./place-names";
export { regionMapOps } from "./region-map";
