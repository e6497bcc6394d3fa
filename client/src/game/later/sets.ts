export { islandOps } from "./island";
