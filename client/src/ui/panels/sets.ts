export * from "./bag/sets";
export * from "./people/sets";
export * from "./travel/sets";
export { panelWindowOps } from "./window";
