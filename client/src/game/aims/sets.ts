export { contractOps } from "./contracts";
export { diaryOps } from "./diary";
export { guideOps } from "./guide";
export { mageHintOps } from "./mage-hint";
export { storyOps } from "./stories";
