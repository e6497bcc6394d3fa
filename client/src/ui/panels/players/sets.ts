export { accountPanelOps } from "./account";
export { barterPanelOps } from "./barter";
export { companyPanelOps } from "./company";
export { consignPanelOps } from "./consignment";
export { giftPanelOps } from "./gift";
export { letterPanelOps } from "./letter";
export { newcomerPanelOps } from "./newcomer";
