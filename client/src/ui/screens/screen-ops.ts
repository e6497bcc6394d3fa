import { hudFeature } from "../hud/feature";
import { showCrossing } from "./crossing";

export interface ScreenOps {
  showCrossing(title: string, subtitle?: string): () => void;
}

/** The game stands on a lower floor and reaches the crossing overlay through the HUD. */
export const screenOps: ScreenOps = hudFeature<ScreenOps>({
  showCrossing(title, subtitle) {
    return showCrossing(title, subtitle);
  },
});
