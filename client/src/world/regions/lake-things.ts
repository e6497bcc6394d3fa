/** What floats and stands in lakes, where nobody wades: stranded trees, fish weirs, rocks with gulls on them. */
import { makeRng } from "../../base/random";
import type { Circle, GroundPoint } from "../types";
import type { WaterMark } from "../water";
import { LAKE_FORMS } from "./coast/afloat";
import type { Placed } from "./near-things";

const SEED = 41231;
/** Metres between two of them, east and north: a picture shows one or two. */
const [ACROSS, ALONG] = [14, 9];
const DEEP = -1.5;

export interface LakeThings {
  things: Placed[];
  marks: WaterMark[];
  solid: Circle[];
}

/** `heightAt` tells the ground from the water's surface. All is in the same metres as the ground. */
export function lakeThings(
  heightAt: (x: number, z: number) => number,
  { x: cx, z: cz }: GroundPoint,
  size: number,
  free: (x: number, z: number) => boolean = () => true,
): LakeThings {
  const rng = makeRng(SEED);
  const out: LakeThings = { things: [], marks: [], solid: [] };
  for (let row = 0, dz = -size / 2; dz < size / 2; row++, dz += ALONG)
    for (let dx = -size / 2 + (row % 2) * 0.5 * ACROSS; dx < size / 2; dx += ACROSS) {
      const [x, z, s] = [cx + dx + 3 * (rng() - 0.5), cz + dz + 2 * (rng() - 0.5), 0.85 + 0.2 * rng()];
      const deep = [-3.2, 0, 3.2].every((d) => heightAt(x + d, z) < DEEP && heightAt(x, z + 0.6 * d) < DEEP);
      if (!deep || !free(x, z)) continue;
      // The picture shows no two alike.
      const near = out.things.filter((one) => Math.hypot(one.x - x, one.z - z) < 22).map((one) => one.form);
      const fresh = LAKE_FORMS.filter((one) => !near.includes(one.form));
      const { form, foam = [] } = fresh[Math.floor(fresh.length * rng())] ?? LAKE_FORMS[row % LAKE_FORMS.length]!;
      out.things.push({ x, z, r: 0, s, form });
      for (const [east, south, r] of foam) {
        const ring = { x: x + s * east, z: z + s * south, r: s * r };
        out.marks.push({ kind: "foam", ...ring });
        if (r > 0.3) out.solid.push(ring);
      }
    }
  return out;
}
