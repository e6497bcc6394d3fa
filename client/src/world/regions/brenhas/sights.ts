/** The six places of the woods, and their gates. */

import { type BufferGeometry, Vector3 } from "three";
import { TAU } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import { brenhas } from "../../../data/lands/brenhas";
import { assemble, setDown } from "../../../render/geometry/assembly";
import { mergeGeos } from "../../../render/geometry/merge";
import { cylinder, sphere, turned } from "../../../render/geometry/round-shapes";
import { beamGeometry, boxGeometry, tubeGeometry } from "../../../render/geometry/shapes";
import { flameBillboard } from "../../../render/materials/flame";
import { placeClone } from "../../areas/kits";
import { raidersCamp } from "../../camp-pieces";
import { fireGlow, fireLight, groundGlow } from "../../fire-light";
import { gateway } from "../../gates";
import { lightShaft } from "../../light-shaft";
import { gateArch, type PostSite } from "../../post-pieces";
import { BRENHAS_PLACES, BRENHAS_TEXTS, brenhasHeight } from "../../terrain/regions/brenhas";
import { COAST_PLACES } from "../../terrain/regions/coast";
import type { WorldPoint } from "../../types";
import { rockGeometry } from "../../vegetation/rocks";
import { carved } from "../carved";
import type { Site } from "../site";
import { menhir, menhirMoss, onMenhir } from "../standing-stones";

const { gate, camp, circle, lair, pond, grove } = BRENHAS_PLACES;
const { PI } = Math;

/**
 * Only the arch and the interactable are made here. The ring shares the arch's centre, so the way
 * back opens within 3.6 of the middle of the gate.
 */
export function buildCoastGate(region: Site): void {
  const site = region.post(gate, "village", region.sight());
  gateArch(site, "z");
  const ring = { x: site.x, z: site.z, r: 3.6 };
  // The spread comes first, so `gate: "coast"` is added to what gateway returns and would win over
  // a field of the same name.
  site.world.interactables.push({ ...gateway("costa_norte", ring, "Voltar à Costa de Salmoura"), gate: "coast" });
}

/** The gate to the woods. It stands at the coast's northern end, and is built with the coast. */
export function buildBrenhasGate(coast: Site): void {
  // The position comes from COAST_PLACES and not from BRENHAS_PLACES, because this arch lies in
  // the coast's own frame.
  const site = coast.post(COAST_PLACES.north, "port", coast.sight());
  const { x, z, batcher, world } = site;
  gateArch(site, "z");
  // The sign stands beside the arch and samples its own ground. With the height of the gate's
  // centre it would float or sink on a slope.
  const [sx, sz] = [x + 5.2, z + 1.5];
  const foot = site.heightAt(sx, sz);
  batcher.put(boxGeometry(0.6, 1.6, 0.25), "darkstone", sx, foot + 0.7, sz);
  batcher.put(boxGeometry(0.9, 0.5, 0.06, 1), "wood", sx, foot + 1.3, sz + 0.15);
  world.grid.add(sx, sz, 0.4, "wall");
  // The wood reaches over the rim: roots on the pillars.
  for (const side of [-3.2, 3.2])
    for (let k = 0; k < 4; k++) {
      // `side` serves twice, as the pillar's offset in metres and as the phase of the angle. The
      // four roots of a pillar are 1.5 rad apart, a little less than a quarter turn.
      const a = 1.5 * k + side;
      // Each root runs from 6 m up down to 0.2 m under the ground, while its distance from the
      // pillar's axis grows from 0.5 to 1.5. The last point is turned 0.5 rad further, so the root
      // twists as it lands.
      const root = [
        new Vector3(0.5 * Math.cos(a), 6, 0.5 * Math.sin(a)),
        new Vector3(0.9 * Math.cos(a), 3, 0.9 * Math.sin(a)),
        new Vector3(1.5 * Math.cos(a + 0.5), -0.2, 1.5 * Math.sin(a + 0.5)),
      ];
      batcher.put(tubeGeometry(root, 0.06, 0.12, 5), "bark", x + side, site.heightAt(x + side, z), z);
    }
  // This ring lies 1.5 further along z than the arch, level with the sign. The tier in the label
  // is read from the land's data, so it follows a change there.
  const ring = { x, z: z + 1.5, r: 3.6 };
  world.interactables.push(gateway("brenhas", ring, `Brenhas Escuras (T${brenhas.tier})`, BRENHAS_TEXTS.gate));
}

export const buildBandits = (region: Site): void => raidersCamp(region.post(camp, "", region.sight()), "brenhas", 0.9);

/**
 * Modelled once around a foot at zero, then set down at many spots with different turns. Cylinders
 * are placed by their middle, so high / 2 stands each candle on the ground.
 */
const candles = assemble((parts) => {
  for (const [x, z, high] of [
    [0, 0, 0.26],
    [0.16, 0.07, 0.17],
    [-0.1, 0.15, 0.2],
  ] as const) {
    parts.put(cylinder(0.04, 0.05, high, 7), "tallow", x, high / 2, z);
    // Stretched by 1.5, the flame reaches 0.0675 below its centre, which lies 0.05 above the wax.
    // So it dips slightly into the candle and leaves no gap.
    parts.put(sphere(0.045, 6, 5), "candleflame", x, high + 0.05, z, 0, 0.7, 1.5, 0.7);
  }
});

/** Nine stones round an altar, and candles that somebody lights anew every day. */
export function buildCircle(region: Site): void {
  const { rng, grp, world } = region;
  const site = region.post(circle, "", region.sight());
  const { x, y, z, batcher, heightAt } = site;
  for (let k = 0; k < 9; k++) {
    const a = (k / 9) * TAU + 0.2;
    // Heights run from 2.8 up to 4.6. This draw and the one for the tilt come from the region's
    // shared generator, so adding or removing a draw changes whatever is drawn from it afterwards.
    const high = 2.8 + 1.8 * rng();
    // Stones 3 and 7 lean by a fixed 0.35 rad and draw no number for it. The others lean at most
    // 0.05 rad either way.
    const tilt = k % 4 === 3 ? 0.35 : (rng() - 0.5) * 0.1;
    const [px, pz] = [x + 9 * Math.cos(a), z + 9 * Math.sin(a)];
    const foot = heightAt(px, pz);
    // Stone and moss are built from the same height and number and get the same placement. If only
    // one of them changed, the moss would leave the stone's surface.
    for (const [shape, stone] of [
      [menhir(high, k), "menhir"],
      [menhirMoss(high, k), "moss"],
    ] as const)
      batcher.put(shape, stone, px, foot - 0.3, pz, PI / 2 - a, 1, 1, 1, tilt);
    // Stones are wedged in round its foot.
    for (let n = 0; n < 3; n++) {
      // Steps of 2.1 rad spread three wedges about evenly, and 0.6 * k turns the set from stone to
      // stone. The sizes 0.24, 0.34 and 0.44 each occur once at every stone, only in another
      // order.
      const [side, size] = [2.1 * n + 0.6 * k, 0.24 + 0.1 * ((n + k) % 3)];
      const wedge = { x: px + 0.62 * Math.cos(side), z: pz + 0.62 * Math.sin(side) };
      batcher.put(
        rockGeometry(3 + n, 0),
        n % 2 ? "moss" : "menhir",
        wedge.x,
        foot,
        wedge.z,
        side,
        size,
        0.8 * size,
        size,
      );
    }
    // The blocking circle of 0.8 reaches past the centres of the wedges, which lie 0.62 from the
    // stone.
    world.grid.add(px, pz, 0.8, "wall");
    // The yaw is taken from the stone toward the centre, so a sign that looks to +z ends up facing
    // the altar.
    runes(batcher, { x: px, y: foot, z: pz }, Math.atan2(x - px, z - pz), tilt, high);
    // Stones 1, 4 and 7 get no candles, which leaves six groups. The skip must stay below the wall
    // and the runes, which all nine stones need.
    if (k % 3 === 1) continue;
    // The candles stand 1.1 inside the ring and 0.06 rad aside, so they don't hide the sign
    // straight behind them.
    const near = { x: x + 7.9 * Math.cos(a + 0.06), z: z + 7.9 * Math.sin(a + 0.06) };
    setDown(batcher, candles, { ...near, y: heightAt(near.x, near.z) }, k);
    // The glow is built from its position on the drawn ground, so it is put at zero. An offset
    // here would move it a second time.
    batcher.put(groundGlow(near.x, near.z, 1.5, region.drawn), "pool", 0, 0, 0);
  }
  batcher.put(boxGeometry(2.6, 0.5, 1.5), "darkstone", x, y + 0.25, z);
  // The slab overlaps the block by a centimetre: the block ends at y + 0.5, and the slab spans y +
  // 0.49 to y + 0.71. The candles below start at y + 0.7 for the same reason.
  batcher.put(boxGeometry(2.9, 0.22, 1.7), "menhir", x, y + 0.6, z, 0.02);
  for (const [dx, dz] of [
    [-1.25, 0.6],
    [1.1, -0.55],
    [0.5, 0.1],
    [-0.4, -0.5],
  ] as const)
    setDown(batcher, candles, { x: x + dx, y: y + 0.7, z: z + dz }, 5 * dx);
  batcher.put(sphere(0.17, 9, 7), "bone", x - 0.15, y + 0.84, z + 0.2, 0.4, 1, 1.1, 1.2);
  world.grid.add(x, z, 1.4, "wall");
  // These three flames are objects of their own in the group, unlike the batched candles, because
  // world.fires needs a handle on each.
  for (const [dx, dz] of [
    [-0.8, -0.3],
    [0.8, 0.3],
    [0, 0.45],
  ] as const) {
    const flame = flameBillboard(0.16);
    flame.position.set(x + dx, y + 0.78, z + dz);
    grp.add(flame);
    // The list holds the same flame object that was added to the group, so both must be dropped
    // together.
    world.fires.push({ x: x + dx, y: y + 0.85, z: z + dz, flame, big: false });
  }
  fireLight(world, { x, y: y + 2.4, z }, 0xffc060, 4, 13);
  fireGlow(world, grp, { x, z }, 6.5, heightAt);
}

/** Lines that somebody cut toward the altar; they answer the candles. */
function runes(batcher: PostSite["batcher"], at: WorldPoint, yaw: number, tilt: number, high: number): void {
  // The sign sits at 60% of the stone's height and has a fixed size. On a stone of 2.8 the middle
  // is 1.68, and the strokes span 1.28 to 2.04.
  const middle = 0.6 * high;
  const { edge, fill } = carved([
    [0, middle - 0.32, 0.01, middle + 0.36, 0.032],
    [0, middle + 0.02, 0.24, middle + 0.24, 0.028],
    [0, middle - 0.02, -0.23, middle + 0.18, 0.028],
    [-0.16, middle - 0.4, 0.17, middle - 0.38, 0.028],
  ]);
  // Both layers are lowered by 0.3, as the stone itself is sunk. Without that the sign would sit
  // higher on the stone than `middle` says.
  for (const [shape, key] of [
    [edge, "darkstone"],
    [fill, "rune"],
  ] as const)
    batcher.put(onMenhir(shape, high), key, at.x, at.y - 0.3, at.z, yaw, 1, 1, 1, tilt);
}

/**
 * Seed for the ring of stones alone. Its draws are separate from the region's generator, so the
 * ring can change without moving the bones scattered after it.
 */
const OAK_STONES = 740871;

/** The old oak of Brânia. It has seen everybody, and kept the bones. */
export function buildOldOak(region: Site): void {
  const { rng, world, kits, copies } = region;
  const site = region.post(lair, "forest", region.sight());
  const { x, z, batcher, heightAt } = site;
  // The tree stands off the centre of the place. Trunk, wall and hanging charms are measured from
  // here, while the stones and bones are measured from x and z.
  const [ox, oz] = [x + 5, z - 4];
  world.grid.add(ox, oz, 1.8, "wall");
  // No tree of the kit has such roots: enlarged, it is a post.
  batcher.put(greatOak(), "trunk", ox, heightAt(ox, oz), oz);
  const mossy = kits["forest"]?.["rocha_musgo_a"];
  const own = makeRng(OAK_STONES);
  for (let k = 0; k < 10; k++) {
    const a = (k / 10) * TAU;
    // Steps 2 and 3, at 72 and 108 degrees, have a sine of 0.95 and are left out. Eight stones
    // remain, with an opening toward +z, the side on which the signed way arrives.
    if (Math.sin(a) > 0.8) continue;
    const [px, pz] = [x + 17 * Math.cos(a), z + 17 * Math.sin(a)];
    const [yaw, size] = [6.28 * own(), 1.1 + 0.5 * own()];
    // With the kit's model the stone becomes a copy, otherwise it is batched geometry. Yaw and
    // size are drawn before the choice, so both cases use the same numbers.
    if (mossy) copies.push(placeClone(mossy, px, heightAt(px, pz) - 0.2, pz, yaw, size));
    else batcher.put(rockGeometry(3 + k, 2), "stone outdoors", px, heightAt(px, pz), pz, yaw, 0.8 * size);
    world.grid.add(px, pz, 0.9, "rock");
  }
  for (let k = 0; k < 14; k++) {
    const a = 6.28 * rng();
    const d = 2 + 9 * rng();
    const [px, pz] = [x + d * Math.cos(a), z + d * Math.sin(a)];
    // A cylinder stands upright, so it is laid along z first. Only then does the yaw in put turn
    // it flat over the ground.
    const bone = cylinder(0.045, 0.065, 0.5 + 0.4 * rng(), 6).rotateX(PI / 2);
    batcher.put(bone, "bone", px, heightAt(px, pz) + 0.06, pz, 6 * rng());
  }
  // What hangs from the lower boughs turns in the wind of those who pass.
  for (let k = 0; k < 9; k++) {
    // Nine steps of 0.7 rad make almost one full round. Distance and height both follow k % 3, so
    // charms further out also hang higher: 2.6 with 2.3, 3.9 with 2.8, 5.2 with 3.3.
    const a = 0.7 * k;
    const d = 2.6 + (k % 3) * 1.3;
    const [px, pz, high] = [ox + d * Math.cos(a), oz + d * Math.sin(a), 2.3 + 0.5 * (k % 3)];
    const foot = heightAt(px, pz);
    // The cord is 4.4 long and centred 2.2 above the charm, so its lower end meets the charm's
    // origin.
    batcher.put(cylinder(0.012, 0.012, 4.4, 4), "clothTan", px, foot + high + 2.2, pz);
    setDown(batcher, charm, { x: px, y: foot + high, z: pz }, 2 * k);
  }
}

/**
 * The origin is the point where the cord ends, and the parts reach down from it. It is defined
 * below its user, which works because buildOldOak runs only after the module has loaded.
 */
const charm = assemble((parts) => {
  parts.put(sphere(0.15, 8, 6), "bone", 0, -0.1, 0, 0, 1, 1.1, 1.25);
  for (const s of [-1, 1]) parts.put(cylinder(0.02, 0.03, 0.55, 5), "bone", 0.12 * s, -0.42, 0, 0, 1, 1, 1, 0, 0.5 * s);
  parts.put(cylinder(0.01, 0.01, 0.3, 4), "clothRed", 0, -0.75, 0);
});

/** A trunk as wide as a hut, with boughs that rest on the ground and roots like walls. */
function greatOak(): BufferGeometry {
  // A fixed seed gives the same tree at each build and takes no draws from the region.
  const rng = makeRng(1287);
  const at = (px: number, py: number, pz: number) => new Vector3(px, py, pz);
  const tubes = [
    tubeGeometry([at(0, -0.4, 0), at(0.1, 2.6, -0.1), at(-0.2, 6, -0.3), at(0.3, 10.5, -0.8)], 1.7, 0.9, 12, 0.4),
  ];
  for (let k = 0; k < 9; k++) {
    const a = (TAU * k) / 9 + 0.3 * rng();
    const [c, s] = [Math.cos(a), Math.sin(a)];
    const long = 3.4 + 3.4 * rng();
    // The vector (-s, c) is square to the root's direction. The root swerves sideways by `bend` at
    // 70% of its length and by twice that at the tip, which ends 0.35 under the ground.
    const bend = 0.9 * (rng() - 0.5);
    tubes.push(
      tubeGeometry(
        [
          at(0.7 * c, 1.7, 0.7 * s),
          at(1.9 * c, 0.62, 1.9 * s),
          at(0.7 * long * c - bend * s, 0.22, 0.7 * long * s + bend * c),
          at(long * c - 2 * bend * s, -0.35, long * s + 2 * bend * c),
        ],
        0.62,
        0.12,
        7,
        0.5,
      ),
    );
  }
  for (let k = 0; k < 7; k++) {
    const a = (TAU * k) / 7 + 0.6 * rng();
    const [c, s] = [Math.cos(a), Math.sin(a)];
    // Boughs start between 5 and 9.2 up, each 0.7 above the one before. They rise 1.3 by half
    // their length, and the tip lies between 0.4 above and 0.8 below the start.
    const [up, long] = [5 + 0.7 * k, 5 + 2.6 * rng()];
    tubes.push(
      tubeGeometry(
        [
          at(0.4 * c, up, 0.4 * s),
          at(0.5 * long * c, up + 1.3, 0.5 * long * s),
          at(long * c, up + 0.4 - 1.2 * rng(), long * s),
        ],
        0.42,
        0.07,
        6,
        0.5,
      ),
    );
  }
  // The list holds the trunk, nine roots and seven boughs, so it is never empty when it is merged.
  return mergeGeos(tubes)!;
}

/** Poço Negro: a jetty that somebody built for one purpose, and reeds. */
export function buildJetty(region: Site): void {
  const { rng, kits, copies, quality } = region;
  const site = region.post(pond, "", region.sight());
  const { batcher, heightAt, z } = site;
  const kit = kits["forest"];
  // Reeds need the kit's first model. Spots are tried until 30 or 60 stand, and the limit of 1500
  // tries ends the loop even if the shore offers too few.
  if (kit?.["junco_a"])
    for (let tries = 0, n = 0; tries < 1500 && n < (quality === "baixo" ? 30 : 60); tries++) {
      const a = 6.28 * rng();
      const d = pond.r * (0.75 + 0.5 * rng());
      // These are the region's local metres, which brenhasHeight expects. region.at turns them
      // into world coordinates for the copy.
      const [lx, lz] = [pond.x + d * Math.cos(a), pond.z + d * Math.sin(a)];
      const h = brenhasHeight(lx, lz);
      // Only ground from 0.35 below zero to 0.6 above it takes a reed. A refused spot uses up a
      // try but does not count toward n.
      if (h < -0.35 || h > 0.6) continue;
      n++;
      const model = (rng() < 0.6 ? kit["junco_a"] : kit["junco_b"]) ?? kit["junco_a"];
      const at = region.at({ x: lx, z: lz });
      copies.push(placeClone(model, at.x, h - 0.05, at.z, 6.28 * rng(), 0.8 + 0.6 * rng()));
    }

  // The deck lies 0.3 m above the water, from where the bank meets it; steps lead down to it.
  const bank = site.x - pond.x + 126;
  const DECK = 0.3;
  for (let k = 0; k < 18; k++) {
    // A sine of the index stands in for chance: each plank is a bit askew, the same at each build,
    // and no random draw is used.
    const loose = Math.sin(8.3 * k);
    const plank = beamGeometry(0.44, 0.08, 1.7 + 0.2 * loose);
    batcher.put(
      plank,
      "darkwood",
      bank + 0.5 * k,
      DECK - 0.04,
      z + 0.06 * loose,
      0.04 * loose,
      1,
      1,
      1,
      0,
      0.02 * loose,
    );
  }
  // The pairs stand 2.6 apart. Centres at -0.85 and -0.55 put the tops of the 3.2 m posts at 0.75
  // and 1.05 in turn, above the deck at 0.3.
  for (let k = 0; k < 4; k++)
    for (const side of [-0.7, 0.7])
      batcher.put(cylinder(0.1, 0.13, 3.2, 6), "darkwood", bank + 0.6 + 2.6 * k, -0.85 + 0.3 * (k % 2), z + side, k);
  for (let k = 1; k <= 9; k++) {
    const px = bank - 0.25 - 0.52 * k;
    // A step lies on the bank, but never lower than the deck, so the stair joins it without a dip.
    const y = Math.max(DECK, heightAt(px, z) + 0.03);
    // Stops at the first step above 2.6 and lays none behind it, even if the ground falls again.
    if (y > 2.6) break;
    batcher.put(beamGeometry(0.46, 0.12, 1.5), "darkwood", px, y, z, 0.05 * Math.sin(5 * k));
  }
  batcher.put(cylinder(0.02, 0.02, 1.3, 4), "clothTan", bank + 8.5, DECK - 0.3, z + 0.6);
  batcher.put(cylinder(0.16, 0.2, 0.3, 9), "iron", bank + 8, DECK + 0.14, z - 0.4);
}

/** Freixal Antigo: pale trunks, yellow leaves, and the sky. */
export function buildGrove(region: Site): void {
  const { kits, copies, world, grp } = region;
  const site = region.post(grove, "", region.sight());
  const { x, z, batcher, heightAt } = site;
  const [px, pz] = [x + 8, z + 6];
  const log = kits["forest"]?.["tronco_caido"];
  if (log) copies.push(placeClone(log, px, heightAt(px, pz) + 0.1, pz, 0.7, 2.4));
  else {
    const trunk = turned(
      9,
      1.4,
      [0.02, -3.4],
      [0.62, -3.4],
      [0.55, -1],
      [0.5, 1.2],
      [0.42, 3.2],
      [0.3, 3.1],
      [0.25, 2.4],
    );
    batcher.put(trunk.rotateX(PI / 2), "pale bark", px, heightAt(px, pz) + 0.35, pz, 0.7);
    batcher.put(rockGeometry(5.5, 1), "moss", px, heightAt(px, pz) + 0.72, pz, 0.7, 0.42, 0.2, 1.6);
  }
  // One circle serves both forms of the log.
  world.grid.add(px, pz, 1.6, "rock");
  for (const [dx, dz, r] of [
    [-6, 4, 2.6],
    [3, -7, 3.2],
    [11, 10, 2.2],
    [-13, -5, 2.4],
  ] as const) {
    const [sx, sz] = [x + dx, z + dz];
    // The shaft widens from 0.7 * r to r, so the last number in each row sets both the beam and
    // the glow under it.
    const beam = lightShaft(12, 0.7 * r, r, [0.1, 0.085, 0.045]);
    beam.position.set(sx, heightAt(sx, sz) + 5.6, sz);
    beam.rotation.z = 0.2;
    grp.add(beam);
    batcher.put(groundGlow(sx - 1, sz, 1.3 * r, region.drawn), "sunlight", 0, 0, 0);
  }
}
