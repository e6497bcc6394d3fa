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
    const z = capeBase[i * 3 + 2] as number;
    // Folds run down from the shoulders.
    const fold = 0.014 * Math.min(1, 2 * down) * Math.cos(x * 42);
    position.setXYZ(i, x, y + down * down * lift * 0.25, z + fold + wave - down ** 1.4 * lift);
  }
  position.needsUpdate = true;
  cape.geometry.computeVertexNormals();
  cape.rotation.x = 0.1 + (stoop > 0.2 ? 0.2 : 0);
}
