import type { SplatSample } from "../../base/ground";
import { here } from "../../base/ground";
import { lerp, smoothstep } from "../../base/numbers";
import { table } from "../../base/table";
import { ofLands } from "../../data/lands/lands";
import type { Stretch } from "../../data/lands/types";
import { terrainAt } from "./space";

/** Metres over which a stretch's ground runs out. */
const EDGE = 16;

/** The stretches of each land that colour its ground (`data/lands/`). */
const WASHED = table<readonly Required<Stretch>[]>(
  ofLands(
    ({ stretches }) =>
      stretches && Object.values(stretches).filter((stretch): stretch is Required<Stretch> => !!stretch.ground),
  ),
);

const SHADES = table<number>(ofLands(({ light }) => light.shade));

/** Lays the colours of the land and of its stretches over the ground at `here`. */
export function washStretches(out: SplatSample): void {
  const terrain = terrainAt(here.x);
  const shade = SHADES[terrain.key] ?? 1;
  for (let i = 0; i < 3; i++) out.t[i]! *= shade;
  const washed = WASHED[terrain.key];
  if (!washed) return;
  const x = here.x - terrain.cx;
  const ragged = 14 * (here.coarse - 0.5);
  for (const { x: sx, z: sz, r, ground } of washed) {
    const dx = x - sx;
    const dz = here.z - sz;
    const w = smoothstep(r + EDGE, r, Math.sqrt(dx * dx + dz * dz) + ragged);
    if (w <= 0) continue;
    const { tint, grass = 0, dirt = 0, rock = 0, sand = 0 } = ground;
    out.a[0] += w * grass;
    out.a[1] += w * dirt;
    out.a[2] += w * rock;
    out.s += w * sand;
    const light = 0.9 + 0.2 * here.fine;
    for (let i = 0; i < 3; i++) out.t[i] = lerp(out.t[i] as number, (tint[i] as number) * light, w);
  }
}
