export { caravanOps } from "./caravan";
export { knownPlaceOps } from "./known-places";
export { ossuaryOps } from "./ossuary";
