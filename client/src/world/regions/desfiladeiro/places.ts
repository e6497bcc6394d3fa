/** The places of the canyon: the fort, the bridge, and the homes of raiders, trolls, orcs and Gorvak. */
import { lerp } from "../../../base/numbers";
import { assemble, setDown } from "../../../render/geometry/assembly";
import { cylinder, sphere } from "../../../render/geometry/round-shapes";
import { beamGeometry, boxGeometry } from "../../../render/geometry/shapes";
import { flameBillboard } from "../../../render/materials/flame";
import { campCrate, campFire, lantern, raidersChest, ridgeTent } from "../../camp-pieces";
import { fireGlow, fireLight } from "../../fire-light";
import { gateway, stoneArch } from "../../gates";
import {
  fenceRing,
  fromKit,
  type PostSite,
  portalStone,
  postAnvil,
  postCampfire,
  postForge,
  postShrine,
} from "../../post-pieces";
import { supplies, tent, watchtower } from "../../post-shelters";
import {
  canyonDistance,
  DESFILADEIRO,
  DESFILADEIRO_PLACES,
  desfiladeiroHeight,
} from "../../terrain/regions/desfiladeiro";
import { rockGeometry } from "../../vegetation/rocks";
import type { Site } from "../site";
import { carcass } from "../skeleton";
import { poleSkull } from "./pole-skull";

/**
 * Furnishes the canyon's places, one build function for each, all taking the same Site. Most of
 * them first ask region.post for a local site, then put geometry into its batcher at offsets from
 * the centre, taking heights from heightAt where the ground may slope. Whatever should stop a
 * walker is also added to world.grid as a circle, since the drawn shape and the obstacle are
 * separate. The den and the arena draw from region.rng, so the order and number of their draws
 * decide how later things turn out.
 */
const { gate, post, camp, covil, arraial, arena, bridge } = DESFILADEIRO_PLACES;
const { PI } = Math;

/** Bastião Rubro: the only safe place. */
export function buildBastion(region: Site): void {
  const site = region.post(post, "fort", region.sight());
  const { world, x, y, z } = site;
  // The trodden track leaves 20° south of the east gate.
  fenceRing(site, post.r, { model: "palicada", sink: 0.35, open: [0, PI, 0.354] });
  for (const side of [-20, 20]) fromKit(site, "palicada_portal", x + side, y - 0.05, z, PI / 2);
  watchtower(site, 11, -11);
  tent(site, -8, 9);
  postForge(site);
  postAnvil(site);
  postCampfire(site);
  postShrine(site);
  portalStone(site);
  supplies(site, 13, -3);
  for (const [dx, dz] of [
    [-17, 3.6],
    [17, 3.6],
    [1, -2],
  ] as const)
    lantern(site, dx, dz);
  // A banner over each opening: red cloth on a red land, with a white bar that one sees from afar.
  for (const side of [-1, 1]) {
    // The pole is 5.2 m long and centred at ground + 2.5, so its foot is 0.1 m deep. The white bar
    // is 2 cm thicker and deeper than the cloth, so it shows on both faces instead of lying in the
    // same plane.
    const [px, pz] = [x + 20.6 * side, z - 3.4];
    const ground = site.heightAt(px, pz);
    site.batcher.put(cylinder(0.06, 0.09, 5.2, 6), "darkwood", px, ground + 2.5, pz);
    site.batcher.put(boxGeometry(0.06, 1.7, 0.9, 1), "clothRed", px, ground + 4, pz + 0.5);
    site.batcher.put(boxGeometry(0.08, 0.3, 0.92, 1), "bone", px, ground + 4.1, pz + 0.5);
  }
  world.posts?.push({ region: DESFILADEIRO.key, x, y, z, r: post.r + 2 });
}

export function buildWestGate(region: Site): void {
  const { x, y, z } = region.at(gate, -2);
  const shape = { apart: 3.4, pillar: [1.6, 7, 3.5], lintel: [8.6, 1.3, 1.8, 7.4] } as const;
  // stoneArch builds the arch and also returns its pillars. Only these block the way; the opening
  // between them stays free for the gateway.
  for (const pillar of stoneArch(region.batcher, { x, y, z }, "x", "gatestone", shape))
    region.world.grid.add(pillar.x, pillar.z, 1, "wall");
  const way = gateway("swamp_desf", { x, z, r: 3.6 }, "Voltar ao Pântano de Morvane");
  region.world.interactables.push({ ...way, gate: "swamp" });
}

/** Planks on ropes from bank to bank, each end on its own ground. Nobody can reach it. */
export function buildRopeBridge(region: Site): void {
  const batcher = region.sight();
  // The span is 56 m and COUNT is 56, so each step is one metre. The rope pieces, 1.06 m long and
  // shifted by half a metre, rely on that: change the span and COUNT together, or gaps open.
  const [from, to] = [bridge.z - 28, bridge.z + 28];
  const x = DESFILADEIRO.cx + bridge.x;
  // The height function takes x from the canyon's own centre, so bridge.x goes in without
  // DESFILADEIRO.cx, whereas the batcher needs the world x above.
  const ends = [desfiladeiroHeight(bridge.x, from), desfiladeiroHeight(bridge.x, to)] as const;
  // A straight line between the banks with a sine sag. At t = 0 and 1 the deck lies 0.1 m under
  // the bank, and at t = 0.5 it hangs 2.3 m below the mean of both.
  const height = (t: number): number => lerp(ends[0], ends[1], t) - 0.1 - 2.2 * Math.sin(PI * t);
  const plank = boxGeometry(1.7, 0.08, 0.34, 1);
  const post = boxGeometry(0.06, 0.9, 0.06, 1);
  const COUNT = 56;
  for (let k = 0; k <= COUNT; k++) {
    const t = k / COUNT;
    const z = lerp(from, to, t);
    const y = height(t);
    // Planks 7, 18, 29, 40 and 51 are left out as gaps. The others tip 0.03 rad to alternate
    // sides.
    if (k % 11 !== 7)
      batcher.put(plank, "bridge wood", x, y, z, 0.03 * Math.sin(7 * k), 1, 1, 1, ((k % 2) - 0.5) * 0.06);
    if (k % 8 === 0) for (const side of [-0.85, 0.85]) batcher.put(post, "bridge wood", x + side, y + 0.45, z);
    // Ropes join point k to k + 1, so the last point gets its posts but no rope, which would run
    // on past the far bank.
    if (k === COUNT) break;
    // A positive turn about x lowers the +z end, hence the minus sign where the rope is put.
    const rise = Math.atan2(height((k + 1) / COUNT) - y, 56 / COUNT);
    for (const side of [-0.85, 0.85])
      for (const up of [0.05, 0.9])
        batcher.put(boxGeometry(0.05, 0.05, 1.06, 1), "bridge rope", x + side, y + up, z + 0.5, 0, 1, 1, 1, -rise);
  }
}

export function buildRaidersCamp(region: Site): void {
  const site = region.post(camp, "fort", region.sight());
  // Offsets from the camp's centre. The yaw atan2(-dx, -dz) turns a tent's +z side to that centre:
  // [7, -3] gives atan2(-7, 3), about -1.17 rad.
  const tents = [
    [7, -3],
    [-6, -5],
  ] as const;
  // Red cloth, not the hides of a post: one sees from afar whose camp it is.
  for (const [dx, dz] of tents) ridgeTent(site, dx, dz, Math.atan2(-dx, -dz), "clothRed");
  campFire(site);
  for (const [dx, dz, size] of [
    [3.5, 3, 1],
    [4.4, 4.1, 0.8],
    [-3, 4.6, 0.9],
    [-4, 5.4, 0.7],
  ] as const)
    campCrate(site, dx, dz, size);
  raidersChest(site, 1.5, -7, 0.2, "desfiladeiro");
}

/** Bones of those who came before. */
function bones({ batcher, heightAt, x, z }: PostSite, count: number, least: number, reach: number, rng: () => number) {
  for (let k = 0; k < count; k++) {
    // Four draws for each bone, in this order. The distance is drawn evenly, not the area, so
    // bones lie thicker near the inner radius; the arena's least of 3 keeps its middle bare.
    const [a, far, long, yaw] = [6.28 * rng(), least + reach * rng(), 0.5 + 0.6 * rng(), 6 * rng()];
    const [px, pz] = [x + far * Math.cos(a), z + far * Math.sin(a)];
    // The quarter turn about x lays the bone flat, and the lift of 0.07 is its thicker radius, so
    // it rests on the ground.
    batcher.put(cylinder(0.05, 0.07, long, 5), "bone", px, heightAt(px, pz) + 0.07, pz, yaw, 1, 1, 1, PI / 2);
  }
}

export function buildTrollDen(region: Site): void {
  const site = region.post(covil, "rock", region.sight());
  const { batcher, heightAt, world, x, z } = site;
  bones(site, 30, 0, 10, region.rng);
  for (let k = 0; k < 3; k++) {
    const [px, pz] = [x - 3 + 3 * k, z + 2 - k];
    setDown(batcher, carcass, { x: px, y: heightAt(px, pz), z: pz }, 0.4 + 1.1 * k, 0.72);
    world.grid.add(px, pz, 0.8, "wall");
  }
  const rocks = [
    [-8, -6, 1.6],
    [7, -8, 1.3],
    [9, 5, 1.8],
  ] as const;
  for (const [dx, dz, scale] of rocks) {
    const [px, pz] = [x + dx, z + dz];
    world.grid.add(px, pz, 1.4 * scale, "rock");
    const turn = 6.28 * region.rng();
    batcher.put(
      rockGeometry(scale, 2),
      "layered",
      px,
      heightAt(px, pz) + 0.3,
      pz,
      turn,
      1.5 * scale,
      1.7 * scale,
      1.4 * scale,
    );
  }
  // The mouth of the den, in the north wall: a dark hole between two stones, under one great slab.
  const mx = x - 2;
  // Walks north in half-metre steps until canyonDistance is no longer negative, that is, until the
  // floor ends: a wall 12.3 m away stops it at 12.5. Nothing else ends the loop, so there must be
  // a wall north of the den.
  let foot = z;
  while (canyonDistance(mx - DESFILADEIRO.cx, foot) < 0) foot -= 0.5;
  // Read a metre back toward the den, on the floor side of the wall's foot, so that the mouth does
  // not ride up with the slope.
  const ground = heightAt(mx, foot + 1);
  // Squashed to half its depth and set back into the wall. Its top is at ground + 3, and the slab
  // centred at 3.4 covers that edge.
  batcher.put(sphere(2.3, 12, 8), "void", mx, ground + 0.7, foot - 2.6, 0, 1.2, 1, 0.5);
  for (const side of [-1, 1])
    batcher.put(rockGeometry(4 + side, 2), "layered", mx + 3.1 * side, ground + 1, foot - 2.4, side, 1.3, 2.3, 1.8);
  batcher.put(rockGeometry(6, 2), "layered", mx, ground + 3.4, foot - 2.8, 0.2, 4.2, 0.9, 2.2);
}

const skullPole = assemble((parts) => {
  parts.put(beamGeometry(0.25, 3.2, 0.25), "darkwood", 0, 1.6, 0);
  poleSkull(parts, 3.3, 0.12, 1.5);
  parts.put(boxGeometry(0.5, 0.9, 0.04, 1), "clothRed", 0, 2.6, 0.14);
});

export function buildOrcCamp(region: Site): void {
  const site = region.post(arraial, "fort", region.sight());
  const { batcher, heightAt, world, group, x, y, z } = site;
  for (let k = 0; k < 26; k++) {
    const a = (k / 26) * 2 * PI;
    // Leaves the south side open: k from 3 to 10 is skipped and 18 pieces remain. The skull poles
    // below stand in this opening.
    if (Math.sin(a) > 0.55) continue;
    const [px, pz] = [x + 16 * Math.cos(a), z + 16 * Math.sin(a)];
    const ground = heightAt(px, pz);
    // The yaw turns the model's +z outward, so its length follows the ring. A falsy result means
    // that no model was set, and stakes are built instead.
    const modelled = fromKit(site, "palicada", px, ground - 0.1, pz, PI / 2 - a);
    if (!modelled)
      for (let i = -2; i <= 2; i++) {
        // 0.048 rad at 16 m is 0.77 m. Five stakes thus span 3.07 m of the 3.87 m between pieces,
        // and the gap to the next piece is nearly the same.
        const b = a + 0.048 * i;
        const [sx, sz] = [x + 16 * Math.cos(b), z + 16 * Math.sin(b)];
        // Height varies from 0.86 to 1.14. The centre is raised by 1.75 * tall against a half
        // length of 1.95 * tall, so a stake of any height keeps about 0.2 m in the ground.
        const tall = 1 + 0.14 * Math.sin(5 * k + 2 * i);
        batcher.put(
          cylinder(0.03, 0.27, 3.9, 6),
          "darkwood",
          sx,
          heightAt(sx, sz) + 1.75 * tall,
          sz,
          i,
          1,
          tall,
          1,
          0.05 * Math.sin(k),
          -0.06 * i,
        );
      }
    world.grid.add(px, pz, 1.75, "wall", true);
  }
  watchtower(site, -8, -6);
  ridgeTent(site, 7, -5, -0.8, "clothRed");
  // One spot shared by the flame, the fire record, the obstacle, the light, the glow, the stones
  // and the logs. Each takes its own height, so move the fire here only.
  const fire = { x, y: y + 0.1, z: z + 1 };
  const flame = flameBillboard(1.3);
  flame.position.set(fire.x, fire.y, fire.z);
  group.add(flame);
  world.fires.push({ x: fire.x, y: y + 0.7, z: fire.z, flame, big: true, smoke: true });
  world.grid.add(fire.x, fire.z, 1, "station");
  fireLight(world, { ...fire, y: y + 2.2 }, 0xff7a2a, 9, 18);
  fireGlow(world, group, fire, 10, heightAt);
  for (let k = 0; k < 9; k++)
    batcher.put(
      rockGeometry(4, 1),
      "darkstone",
      fire.x + 1.1 * Math.cos(0.7 * k),
      y + 0.12,
      fire.z + 1.1 * Math.sin(0.7 * k),
      k,
      0.3,
    );
  for (let k = 0; k < 5; k++)
    batcher.put(cylinder(0.09, 0.13, 1.9, 6), "bark outdoors", fire.x, y + 0.55, fire.z, 1.26 * k, 1, 1, 1, 0.75);
  for (const side of [-5, 5]) {
    const [px, pz] = [x + side, z + 14];
    setDown(batcher, skullPole, { x: px, y: heightAt(px, pz), z: pz });
    world.grid.add(px, pz, 0.3, "wall");
  }
}

/** Gorvak sits between great stones, his back to the wall, and waits. */
export function buildArena(region: Site): void {
  const site = region.post(arena, "rock", region.sight());
  const { batcher, heightAt, world, x, y, z } = site;
  const { rng } = region;
  for (let k = 0; k < 9; k++) {
    const a = (k / 9) * 6.28 + 0.3;
    // Skips k = 5 and 6, which leaves seven stones and an opening to the north-west. It comes
    // before the draws, so skipped stones use up no random numbers.
    if (Math.cos(a - 4) > 0.85) continue;
    const [px, pz] = [x + 20 * Math.cos(a), z + 20 * Math.sin(a)];
    const [turn, scale] = [6.28 * rng(), 2.2 + 0.8 * rng()];
    batcher.put(rockGeometry(3 + k, 2), "layered", px, heightAt(px, pz) + 0.9, pz, turn, 2.5, 1.3 * scale, 2.2);
    world.grid.add(px, pz, 2.6, "rock");
  }

  const [tx, tz] = [x + 6, z - 8];
  batcher.put(boxGeometry(3.2, 1.2, 2.2), "darkstone", tx, y + 0.6, tz, 0.4);
  batcher.put(boxGeometry(2.8, 2.4, 0.6), "darkstone", tx + 0.3, y + 1.8, tz - 0.9, 0.4);
  batcher.put(boxGeometry(2.5, 0.16, 1.6, 1), "hide", tx, y + 1.27, tz + 0.15, 0.4);
  for (const side of [-1, 1]) {
    // The horns stand at the ends of the backrest: (1.5, -0.6) points along its 0.4 rad yaw, so
    // turning the seat means changing these too.
    const [px, pz] = [tx + 0.3 + 1.5 * side, tz - 0.9 - 0.6 * side];
    batcher.put(cylinder(0.02, 0.16, 1.8, 6), "bone", px, y + 2.9, pz, 0.4, 1, 1, 1, 0, -0.5 * side);
  }
  world.grid.add(tx, tz, 1.8, "wall");
  bones(site, 22, 3, 12, rng);
}
