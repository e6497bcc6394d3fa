export * from "./abilities/sets";
export * from "./aims/sets";
export * from "./bag/sets";
export * from "./people/sets";
export * from "./players/sets";
export * from "./trade/sets";
export * from "./travel/sets";
export { panelWindowOps } from "./window";
