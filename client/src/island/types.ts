/**
 * The player's island as it is saved. All times are wall-clock milliseconds, corrected by the server when there is
 * one: crops and animals live on while the player is away.
 */

export type * from "./rules/types";
