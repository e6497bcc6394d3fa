import { registerChecks, validations } from "./registry";

// Every file of checks registers itself while it loads.
import.meta.glob("./checks/**/*.ts", { eager: true });
registerChecks();

export { runValidations } from "./runner";
export { validations };
