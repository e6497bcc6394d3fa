export { petsPanelOps } from "./pets";
