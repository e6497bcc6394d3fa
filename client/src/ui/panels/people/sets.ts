export { chatPanelOps } from "./chat";
