export * from "./help/sets";
export * from "./hud/sets";
export { itemPictureOps } from "./icons/item-pictures";
export * from "./input/sets";
export * from "./maps/sets";
export * from "./panels/sets";
export { crossingOps } from "./screens/crossing";
