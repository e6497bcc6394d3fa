/** The places of the swamp: the Palafitas, the drowned altar, the sunken mausoleum, the witch's home and the gates. */
import type { BufferGeometry } from "three";
import { RITUAL } from "../../../combat/rules/events/settings";
import { assemble, setDown } from "../../../render/geometry/assembly";
import { type Cut, hewn } from "../../../render/geometry/hewn";
import { cone, cylinder, sphere, turned } from "../../../render/geometry/round-shapes";
import { beamGeometry, boxGeometry } from "../../../render/geometry/shapes";
import { flameBillboard } from "../../../render/materials/flame";
import { cask, hides, lantern, stiltHut } from "../../camp-pieces";
import { fireGlow, fireLight } from "../../fire-light";
import { buildArchGate, buildOutpost, fromKit } from "../../post-pieces";
import { SWAMP, SWAMP_PLACES, swampHeight } from "../../terrain/regions/swamp";
import type { GroundPoint, WorldPoint } from "../../types";
import { rockGeometry } from "../../vegetation/rocks";
import type { Site } from "../site";
import { menhir } from "../standing-stones";

/**
 * These places are in local metres, as swampHeight wants them, and region.at turns them into world
 * points. RITUAL.altar is in world metres already.
 */
const { post, gate, exit, lair, crypt } = SWAMP_PLACES;
const { PI } = Math;

/** Huts on stilts behind stakes: the only safe place, and its lanterns say so. */
export function buildPalafitas(region: Site): void {
  const { world, grp, copies, kits } = region;
  const batcher = region.sight();
  const options = { fence: "cerca_estacas", house: "cabana_palafita", lantern: "lanterna" };
  // Where the kit or one of its pieces is lacking, the hut and the lanterns are put up by hand
  // further down.
  const kit = kits["swampPost"] ?? null;
  buildOutpost(world, grp, batcher, copies, SWAMP, post, swampHeight, kit, {
    ...options,
    ...{ step: 3.5, houseCol: 2.6 },
  });
  const site = region.post(post, "swampPost", batcher);
  if (!kit?.[options.house]) stiltHut(site, 9, -9, -PI / 4, { look: { wall: "rot", roof: "thatch" } });
  if (!kit?.[options.lantern])
    for (const [dx, dz] of [
      [-1, 2],
      [4, -3],
      [-12, 4],
    ] as const)
      lantern(site, dx, dz);
  // Lanterns at both openings call those who run for their lives.
  for (const dx of [-22.5, 22.5]) lantern(site, dx, 3.4, dx > 0 ? PI / 2 : -PI / 2);
  stiltHut(site, 5, 13.5, PI, { look: { wall: "rot", roof: "thatch" }, scale: 0.85 });
  hides(site, -9, 12);
  for (const [dx, dz] of [
    [12, 3],
    [12.9, 2.3],
    [-6, 15],
  ] as const)
    cask(site, dx, dz);
  walkway(region);
}

/** Planks from the gate to the fence, low over the mud. */
function walkway(region: Site): void {
  const site = region.post(post, "swampPost");
  const [from, to] = [gate.x + 6, post.x - post.r - 1];
  // Runs along z = 0 in local metres from the gate towards larger x, and lays nothing if gate and
  // fence are too close.
  for (let lx = from + 2; lx < to; lx += 4) {
    const { x, z } = region.at({ x: lx, z: 0 });
    // Over ground below 0 the planks stay level at 0 instead of following the bed.
    const y = Math.max(0, swampHeight(lx, 0));
    if (fromKit(site, "passarela", x, y - 0.1, z, PI / 2)) continue;
    // Eight planks from -1.75 to 1.75, each 0.44 wide, cover 3.94 of the 4 metres to the next
    // stretch.
    for (let k = 0; k < 8; k++) {
      // A sine in place of chance, so the walkway comes out the same at each build: lengths from
      // 1.8 to 2.4, turns up to 0.06 either way.
      const loose = Math.sin(9 * k + lx);
      site.batcher.put(
        beamGeometry(0.44, 0.07, 2.1 + 0.3 * loose),
        "rot",
        x - 1.75 + 0.5 * k,
        y + 0.03,
        z,
        0.06 * loose,
      );
    }
  }
}

interface Burning {
  scale: number;
  /** Light on the ground within so many metres. */
  glow?: number;
}

function flame({ grp, world }: Site, { x, y, z }: WorldPoint, { scale, glow }: Burning): void {
  const fire = flameBillboard(scale);
  fire.position.set(x, y, z);
  grp.add(fire);
  world.fires.push({ x, y: y + 0.05, z, flame: fire, big: false });
  // The altar's candles name no glow and stop here: they burn, but cast no light of their own.
  if (!glow) return;
  fireLight(world, { x, y: y + 0.8, z }, 0xffa850, 3, glow + 4);
  fireGlow(world, grp, { x, z }, glow, world.heightAt);
}

/** A block that stood dry once: worn edges, and a corner gone. */
const wornBlock = (w: number, h: number, d: number): BufferGeometry =>
  hewn(
    [
      ...([1, -1] as const).flatMap((side): Cut[] => [
        [side, 0, 0, w / 2],
        [0, side, 0, h / 2],
        [0, 0, side, d / 2],
      ]),
      [1, 1, 0.8, (w + h + 0.8 * d) / 2 - 0.22],
      [-0.7, 0.6, 1, (0.7 * w + 0.6 * h + d) / 2 - 0.12],
    ],
    { edge: 0.05, seed: Math.round(10 * (w + h)) },
  );

/** Candles burn on wet stone, though nobody lights them. */
export function buildAltar(region: Site): void {
  const { world } = region;
  const batcher = region.sight();
  const { x, z } = RITUAL.altar;
  const y = world.heightAt(x, z);
  const slab = (w: number, h: number, d: number, stone: string, up: number): void =>
    batcher.put(wornBlock(w, h, d), stone, x, y + up, z);
  // The last number is the height of a block's middle, so the three overlap a little, with tops at
  // 0.5, 1.3 and 1.47. The candles, 0.3 long and centred at 1.62, stand right on the last.
  slab(3.2, 0.6, 2.2, "darkstone", 0.2);
  slab(2.4, 0.9, 1.4, "stone outdoors", 0.85);
  slab(2.7, 0.18, 1.7, "darkstone", 1.38);
  for (const [dx, dz, high, tilt] of [
    [-3.2, -2.2, 3.4, 0],
    [3.3, -2, 2.2, 0.35],
    [-3, 2.4, 1.4, -0.5],
    [3.1, 2.5, 3, 0],
  ] as const) {
    batcher.put(
      menhir(high, dx + dz),
      "stone outdoors",
      x + dx,
      world.heightAt(x + dx, z + dz) - 0.4,
      z + dz,
      ...([0.2 * dx, 0.85, 1, 0.95, 0.5 * tilt] as const),
    );
    batcher.put(rockGeometry(high, 1), "stone outdoors", x + dx + 0.4, y + 0.05, z + dz + 0.3, dx, 0.45, 0.3, 0.4);
  }
  for (const [dx, dz] of [
    [-0.9, -0.4],
    [0.9, -0.4],
    [0, 0.5],
  ] as const) {
    batcher.put(cylinder(0.06, 0.07, 0.3, 6), "bone", x + dx, y + 1.62, z + dz);
    flame(region, { x: x + dx, y: y + 1.8, z: z + dz }, { scale: 0.18 });
  }
  // One light for all three candles together.
  fireLight(world, { x, y: y + 2.6, z }, 0xffa850, 4, 12);
  fireGlow(world, region.grp, { x, z }, 5, world.heightAt);
  world.grid.add(x, z, 1.6, "wall");
}

/** A roof on four columns, half sunk, over a stair that one does not want to take. */
export function buildMausoleum(region: Site): void {
  const { world } = region;
  const batcher = region.sight();
  const { x, y, z } = region.at(crypt);
  const base = y - 0.35;
  // The worn edge takes 0.05 at top and bottom, which would use up a plate of 0.1 or less, so
  // those stay plain boxes.
  const block = (w: number, h: number, d: number, stone: string, up: number, turn = 0, dz = 0): void =>
    batcher.put(h > 0.1 ? wornBlock(w, h, d) : boxGeometry(w, h, d), stone, x, base + up, z + dz, turn);
  block(6.4, 0.8, 6.4, "darkstone", 0.2);
  block(5.2, 0.5, 5.2, "stone outdoors", 0.75);
  for (const dx of [-2.3, 2.3])
    for (const dz of [-2.3, 2.3]) {
      const tilt = dx * dz > 0 ? 0.03 : -0.04;
      // Runs from 0.8 to 4.6 above base: its foot is sunk in the floor, whose top is at 1, and its
      // head in the roof slab, which begins at 4.55. The slight tilt thus opens no gap.
      batcher.put(wornBlock(0.7, 3.8, 0.7), "stone outdoors", x + dx, base + 2.7, z + dz, 0, 1, 1, 1, tilt);
      batcher.put(wornBlock(0.95, 0.3, 0.95), "darkstone", x + dx, base + 1.15, z + dz);
      world.grid.add(x + dx, z + dz, 0.5, "wall");
    }
  block(6, 0.6, 6, "darkstone", 4.85, 0.04);
  // A cone of four sides is a pyramid. A quarter of PI lines its sides up with the slab below, and
  // 0.04 repeats that slab's turn; its base is about 5.8 wide on a slab of 6.
  batcher.put(cone(4.1, 2.2, 4), "roofSlate", x, base + 6.2, z, PI / 4 + 0.04);
  block(2.4, 0.3, 2.4, "darkstone", 0.95);
  // The mouth of the stair, and its first steps.
  block(1.9, 0.06, 1.9, "void", 1.11);
  for (const step of [0, 1, 2]) block(1.9, 0.05, 0.4, "darkstone", 1.13 - 0.01 * step, 0, 0.75 - 0.55 * step);
  for (const [dx, high, tilt] of [
    [-4.4, 1.6, 0.5],
    [4.6, 2.2, -0.3],
    [-3.6, 1, -0.6],
  ] as const)
    batcher.put(wornBlock(0.6, high, 0.6), "stone outdoors", x + dx, base + high / 2 - 0.2, z + 4, dx, 1, 1, 1, tilt);
  flame(region, { x: x - 1.6, y: base + 1.25, z: z + 3.4 }, { scale: 0.35, glow: 4 });
  world.interactables.push({
    ...{ x, z: z + 2.6, r: 3.6, gate: "dungeon", label: "Descer às Criptas" },
    act: (game) => game.cryptEnter(),
  });
  // Lies 3.4 metres from the middle of the spot where one may go down, inside its radius of 3.6.
  world.cryptGate = { x, z: z + 6 };
}

/**
 * Built once about its own origin, as the module loads, and set down in the lair as one piece.
 */
const cauldron = assemble((parts) => {
  parts.put(
    turned(12, 1, [0.1, 0], [0.55, 0.12], [0.72, 0.5], [0.62, 0.82], [0.7, 0.9], [0.6, 0.88]),
    "iron",
    0,
    0.35,
    0,
  );
  // At this height the iron wall is about 0.65 from the axis, so a disc of 0.6 stays within it.
  parts.put(cylinder(0.6, 0.6, 0.03, 12), "brew", 0, 1.08, 0);
  // Steps of 2.1 are a third of a turn. Turning a leg by -2.1 * k points its tilt the same way
  // towards the centre as the others'.
  for (let k = 0; k < 3; k++)
    parts.put(
      cylinder(0.05, 0.07, 2.7, 6),
      "rot",
      0.55 * Math.cos(2.1 * k),
      1.2,
      0.55 * Math.sin(2.1 * k),
      -2.1 * k,
      1,
      1,
      1,
      0,
      0.38,
    );
  for (let k = 0; k < 5; k++) parts.put(cylinder(0.06, 0.08, 0.8, 5), "rot", 0, 0.1, 0, 1.2 * k, 1, 1, 1, PI / 2 - 0.2);
});

const boneTree = assemble((parts) => {
  parts.put(cylinder(0.05, 0.12, 2.9, 6), "rot", 0, 1.3, 0, 0, 1, 1, 1, 0.06, 0.08);
  for (const [y, lean] of [
    [1.7, 0.9],
    [2.2, -0.8],
    [2.5, 0.6],
  ] as const) {
    // The trunk leans: each bough begins in it, and its bone hangs from its tip.
    const [x, z] = [-0.08 * (y - 1.3), 0.06 * (y - 1.3)];
    // How far a bough 1.1 long reaches sideways and up: a lean of 0.9 gives 0.86 and 0.68. A
    // cylinder is placed by its middle, hence the halves for the bough, while its bone takes the
    // whole.
    const [out, up] = [1.1 * Math.sin(lean), 1.1 * Math.cos(lean)];
    parts.put(cylinder(0.02, 0.045, 1.1, 5), "rot", x + out / 2, y + up / 2, z, 0, 1, 1, 1, 0, -lean);
    parts.put(cylinder(0.018, 0.026, 0.45, 5), "bone", x + out, y + up - 0.2, z);
    parts.put(sphere(0.09, 7, 5), "bone", x + out, y + up - 0.47, z);
  }
});

/** The Bruxa Anciã at home: a hut that leans, a green brew, and dead branches hung with bones. */
export function buildLair(region: Site): void {
  const batcher = region.sight();
  const site = region.post(lair, "swampPost", batcher);
  // The hut gets a copy of the site without a kit, so site itself keeps its own.
  stiltHut({ ...site, kit: null }, -9, -12, 0.5, { look: { wall: "rot", roof: "thatch" }, scale: 1.05 });
  const brew = region.at(lair, 3, -5);
  setDown(batcher, cauldron, brew);
  region.world.grid.add(brew.x, brew.z, 0.9, "wall");
  fireLight(region.world, { ...brew, y: brew.y + 1.9 }, 0x8ad060, 4, 12);
  // With flame null, this entry brings smoke but no billboard.
  region.world.fires.push({ x: brew.x, y: brew.y + 1.4, z: brew.z, flame: null, big: false, smoke: true });
  // Seven steps of 0.9 come to 6.3, about one turn, so the trees ring the lair at 15 metres;
  // another count needs another step. Sizes grow from 0.9 to 1.2.
  for (let k = 0; k < 7; k++) {
    const a = 0.9 * k + 0.4;
    const at = region.at(lair, 15 * Math.cos(a), 15 * Math.sin(a));
    setDown(batcher, boneTree, at, 2.3 * k, 0.9 + 0.05 * k);
    region.world.grid.add(at.x, at.z, 0.25, "tree");
  }
}

export function buildSwampGates({ world, batcher, copies, kits }: Site): void {
  // Undefined when the kit or its arch is lacking, and handed on as it is.
  const arch = kits["swampPost"]?.["pantano_portal"];
  const way = (place: GroundPoint, label: string, to: string, side: 1 | -1): void =>
    buildArchGate(world, batcher, copies, SWAMP, place, swampHeight, label, to, side, arch);
  way(gate, "Voltar a Cinzaterra", "ash_east", 1);
  way(exit, "Subir aos Picos Gelados", "ice", -1);
}
