import { masmorraByKey } from "../../../world/terrain/dungeons/levels";
import { hudFeature } from "../../hud/feature";
import { bindWarning, warningHtml } from "../warning";

const BUTTONS = ["msdown", "msno"] as const;

/** Before one goes down into a level. A key that is no level gives an empty window. */
export const masmorraPanelOps = hudFeature({
  masmorraPanelHtml(key: string): string {
    const level = masmorraByKey(key);
    return level ? warningHtml(BUTTONS, level.entry, level.hint, level.red) : "";
  },

  bindMasmorraPanel(panel: HTMLElement, key: string): void {
    bindWarning(
      panel,
      BUTTONS,
      () => this.closePanel(),
      () => void this.game?.travel(key),
    );
  },
});
