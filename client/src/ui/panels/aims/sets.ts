export { contractPanelOps } from "./contracts";
export { diaryPanelOps } from "./diary";
export { storyPanelOps } from "./story";
