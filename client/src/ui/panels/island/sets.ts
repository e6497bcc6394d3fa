export { boatPanelOps } from "./boat";
export { penPanelOps } from "./pen";
export { plotPanelOps } from "./plot";
export { sitePanelOps } from "./site";
export { worksPanelOps } from "./works";
