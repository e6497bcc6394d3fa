export { helpDialogOps } from "./dialog";
export { helpLineOps } from "./lines";
export { helpPageOps } from "./pages";
