/** What makes the woods a wood, and what nobody fells: old trunks, hooks, logs, and small scenes between them. */

import { Color } from "three";
import { noteBulk } from "../../../render/geometry/bulk";
import { CollisionGrid } from "../../rules/collision";
import { regionSpawnZones } from "../../rules/zones";
import { BRENHAS, brenhasHeight, brenhasRoadDist } from "../../terrain/regions/brenhas";
import type { GroundPoint } from "../../types";
import { finishInstanced, groupByCell, LEAFY_CELL, makeInstanced, setInstance } from "../../vegetation/instancing";
import { thicketGeometry } from "../../vegetation/leaves";
import { outdoors } from "../../vegetation/outdoors";
import { drawNear, type Placed, standInTheWay, type Upright } from "../near-things";
import { laySetPieces } from "../set-pieces";
import type { Site } from "../site";
import type { WoodsTree } from "./scatter";
import { blocked, GIRTH, onFreeWay, scatterTrunks, scatterWoodsGrowth, type WoodsGrowth } from "./scatter";
import { CROWNS, HOOKS, LOG, ROCKS, SCENES, STUMP, TRUNKS, WOODS_LOOK } from "./scenes";

const SEED = 740871;

const dice = (x: number, z: number): number => {
  const value = 0.37 * x + 0.71 * z;
  return value - Math.floor(value);
};

const pick = (forms: readonly Upright[], at: number): Upright => forms[Math.floor(97 * at) % forms.length]!;

/** Metres from the middle of a way within which more of the old trunks have bent toward its light. */
const LIGHT = 10;

/** A trunk of size `s` that has grown straight, or that has not. */
function old(x: number, z: number, r: number, s: number): Placed {
  const bent = dice(x, z) < (brenhasRoadDist(x - BRENHAS.cx, z) < LIGHT ? 0.2 : 0.1);
  // All are modelled for the camera, which stands in the south: they turn only a little.
  const turn = 0.6 * Math.sin(r);
  return { x, z, r: turn, s: bent ? 0.85 + 0.2 * s : s, form: pick(bent ? HOOKS : TRUNKS, dice(z, x)) };
}

const FORMS: { readonly [model: string]: (at: number) => Upright } = {
  tronco_caido: () => LOG,
  toco: () => STUMP,
  rocha_musgo_a: (at) => pick(ROCKS, at),
  rocha_musgo_b: (at) => pick(ROCKS, at),
};

function grown({ model, x, z, r, s, reach }: WoodsGrowth): Placed {
  const form = FORMS[model];
  return form ? { x, z, r, s, form: form(dice(x, z)) } : old(x, z, r, reach / GIRTH);
}

/** Metres of height that trees of size 1 reach. */
const TALL = { oak: 5.4, pine: 8 } as const;

/** `trees` are all that one can fell, on any device; `taken` is what else one gathers. */
export function growOldWood(site: Site, trees: readonly WoodsTree[], taken: readonly GroundPoint[]): void {
  const { grid } = site.world;
  const felled = trees.map(({ tree }) => tree);
  const growth = scatterWoodsGrowth(felled);
  const others = [...felled, ...taken, ...growth];
  const full = new CollisionGrid();
  for (const { x, z } of others) full.add(x, z, 1, "taken");
  const homes = regionSpawnZones().filter(({ x }) => Math.abs(x - BRENHAS.cx) < BRENHAS.half);
  const scenes = laySetPieces({
    ...{ seed: SEED, scenes: SCENES, cx: BRENHAS.cx, half: 185 },
    shown: felled.map(({ x, z, s, type }) => ({ x, z, tall: s * TALL[type as "oak" | "pine"] })),
    free(x, z, pad) {
      const lx = x - BRENHAS.cx;
      const h = brenhasHeight(lx, z);
      return (
        h > 0.4 &&
        h < 24 &&
        !blocked(lx, z, pad) &&
        !onFreeWay(lx, z, pad) &&
        !full.any(x, z, pad) &&
        !homes.some((home) => Math.hypot(home.x - x, home.z - z) < pad + 3)
      );
    },
  });
  const furnished = new CollisionGrid();
  for (const { x, z, form } of scenes) furnished.add(x, z, form.reach ? 1.6 : 0.7, "taken");
  const trunks = scatterTrunks(others, (x, z) => !furnished.any(x, z, 0.9));
  const things = growth.map(grown);
  things.forEach((one, k) => {
    const { x, z, reach, tag } = growth[k]!;
    if (one.form.solid) standInTheWay(grid, [one]);
    else if (reach) grid.add(x, z, reach, tag);
  });
  standInTheWay(grid, scenes);
  for (const { x, z, s } of trunks) grid.add(x, z, GIRTH * s, "tree");
  const all = [...things, ...scenes, ...trunks.map(({ x, z, r, s }) => old(x, z, r, s))];
  drawNear(site, WOODS_LOOK, all);
  hangLeaves(site, all);
}

function hangLeaves({ grp, M, drawn }: Site, things: readonly Placed[]): void {
  const shape = thicketGeometry();
  // They are gone before their trunk is: leaves must not hang in the air.
  noteBulk(shape, { wide: 2.4, high: 3, middle: 0, rest: 0 });
  const color = new Color();
  const leafy = things.filter(({ form }) => CROWNS.get(form)?.length);
  for (const group of groupByCell(leafy, LEAFY_CELL)) {
    const count = group.reduce((sum, { form }) => sum + CROWNS.get(form)!.length, 0);
    const mesh = makeInstanced(shape, outdoors(M, "leaf"), count);
    for (const { x, z, r, s, form } of group) {
      const [c, sin, y] = [Math.cos(r), Math.sin(r), drawn(x, z)];
      for (const [east, up, south, reach, tint] of CROWNS.get(form)!) {
        const [px, pz] = [x + s * (c * east + sin * south), z + s * (c * south - sin * east)];
        color.setHex(tint).multiplyScalar(0.8 + 0.35 * dice(px, pz));
        setInstance(mesh, px, y + s * up, pz, 6.28 * dice(pz, px), s * reach, 0.85 * s * reach, color);
      }
    }
    finishInstanced(grp, mesh);
  }
}
