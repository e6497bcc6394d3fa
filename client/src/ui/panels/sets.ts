export * from "./abilities/sets";
export * from "./aims/sets";
export * from "./bag/sets";
export * from "./people/sets";
export * from "./players/sets";
export { settingsPanelOps } from "./settings";
export * from "./trade/sets";
export * from "./travel/sets";
export { panelWindowOps } from "./window";
