import { registerChecks } from "./registry";

registerChecks();

export { runValidations } from "./runner";
