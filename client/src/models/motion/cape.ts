import type { PlaneGeometry } from "three";
import type { AnimState, Model } from "../types";

/** Lifts and waves a plain cape from its rest shape, wider the faster its wearer goes. `spine` is how far he bends. */
export function waveCape(model: Model, state: AnimState, spine: number): void {
  const { cape, capeBase: rest, w } = model;
  if (!cape || !rest) return;
  const t = state.t ?? 0;
  const lift = 0.12 + 0.5 * w;
  const position = cape.geometry.getAttribute("position");
  const at = position.array;
  for (let i = 0; i < rest.length; i += 3) {
    const x = rest[i] as number;
    const y = rest[i + 1] as number;
    const down = -y;
    const wave = 0.035 * down * (0.4 + w) * Math.sin(7 * t + 5 * down + 3 * x);
    // Folds run down from the shoulders.
    const fold = 0.014 * Math.min(1, 2 * down) * Math.cos(x * 42);
    at[i + 1] = y + down * down * lift * 0.25;
    at[i + 2] = (rest[i + 2] as number) + fold + wave - down ** 1.4 * lift;
  }
  position.needsUpdate = true;
  shade(cape.geometry as PlaneGeometry);
  cape.rotation.x = 0.1 + (spine > 0.2 ? 0.2 : 0);
}

/** New normals from each vertex' neighbours in the weave. The library's own way makes eight vectors a call. */
function shade(cape: PlaneGeometry): void {
  const at = cape.getAttribute("position").array;
  const normal = cape.getAttribute("normal");
  const out = normal.array;
  const row = 3 * (cape.parameters.widthSegments + 1);
  for (let i = 0; i < at.length; i += 3) {
    const column = i % row;
    const left = column > 0 ? i - 3 : i;
    const right = column < row - 3 ? i + 3 : i;
    const above = i >= row ? i - row : i;
    const below = i + row < at.length ? i + row : i;
    const ax = (at[right] as number) - (at[left] as number);
    const ay = (at[right + 1] as number) - (at[left + 1] as number);
    const az = (at[right + 2] as number) - (at[left + 2] as number);
    const ux = (at[above] as number) - (at[below] as number);
    const uy = (at[above + 1] as number) - (at[below + 1] as number);
    const uz = (at[above + 2] as number) - (at[below + 2] as number);
    const x = ay * uz - az * uy;
    const y = az * ux - ax * uz;
    const z = ax * uy - ay * ux;
    const length = Math.sqrt(x * x + y * y + z * z) || 1;
    out[i] = x / length;
    out[i + 1] = y / length;
    out[i + 2] = z / length;
  }
  normal.needsUpdate = true;
}
