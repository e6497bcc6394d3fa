import type { AnimState, Model } from "../types";

/** Lifts and waves a plain cape from its rest shape, wider the faster its wearer goes. */
export function waveCape(model: Model, state: AnimState, stoop: number): void {
  const { cape, capeBase, w } = model;
  if (!cape || !capeBase) return;
  const t = state.t ?? 0;
  const lift = 0.12 + 0.5 * w;
  const position = cape.geometry.getAttribute("position");
  for (let i = 0; i < position.count; i++) {
    const x = capeBase[i * 3] as number;
    const y = capeBase[i * 3 + 1] as number;
    const down = -y;
    const wave = 0.035 * down * (0.4 + w) * Math.sin(7 * t + 5 * down + 3 * x);
    position.setXYZ(i, x * (1 + 0.25 * down), y + down * down * lift * 0.25, wave - down ** 1.4 * lift);
  }
  position.needsUpdate = true;
  cape.rotation.x = 0.1 + (stoop > 0.2 ? 0.2 : 0);
}
