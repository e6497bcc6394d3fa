import { clamp01 } from "../../base/numbers";
import { hudFeature } from "./feature";
import { writeClass, writeStyle, writeText } from "./writer";

export const progressBarOps = hudFeature({
  setProgress(fraction: number | null | undefined, label = ""): void {
    const bar = this.el.progress;
    const hidden = fraction === null || fraction === undefined;
    writeClass(bar, "hidden", hidden);
    if (hidden) return;
    // A scaled fill never changes the layout.
    const scale = Math.round(1000 * clamp01(fraction || 0)) / 1000;
    writeStyle(bar.firstElementChild as HTMLElement, "transform", `scaleX(${scale})`);
    writeText(bar.lastElementChild as HTMLElement, label);
  },
});
