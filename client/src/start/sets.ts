export * from "../combat/sets";
export * from "../game/character/sets";
export { chatOps } from "../game/chat";
export * from "../game/death/sets";
export * from "../game/frame/sets";
export * from "../game/later/sets";
export * from "../game/places/sets";
export * from "../game/trade/sets";
export * from "../game/travel/sets";
