import { hudFeature } from "./feature";

/** The party frame has nothing to show yet. */
export const laterOps = hudFeature({
  updateParty(): void {},
});
