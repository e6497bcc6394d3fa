/** What the title does without: `fetchGame` brings it while the player chooses his character. */
export { createDebugApi } from "../debug/api";
export { createGame } from "./features";
