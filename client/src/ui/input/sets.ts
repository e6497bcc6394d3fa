export { actionButtonOps } from "./action-buttons";
export { heldInputOps } from "./held-input";
export { joystickOps } from "./joystick";
export { keyboardOps } from "./keyboard";
