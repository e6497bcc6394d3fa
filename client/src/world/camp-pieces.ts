/**
 * What camps and harbours of several regions repeat: huts on stilts, boats, hide racks, lanterns, and the camp of those
 * who live on others: tents, a fire, crates and the chest.
 */
import { TAU } from "../base/numbers";
import { makeRng } from "../base/random";
import { type Assembly, assemble, besideIt, setDown } from "../render/geometry/assembly";
import { hullFloorGeometry, hullGeometry } from "../render/geometry/hull";
import { boxes, cone, cylinder, sphere } from "../render/geometry/round-shapes";
import { beamGeometry, boxGeometry, gableRoofGeometry, triangleGeometry } from "../render/geometry/shapes";
import { flameBillboard } from "../render/materials/flame";
import { namedWorldPos } from "./areas/kits";
import { fireGlow, fireLight, groundGlow } from "./fire-light";
import { fromKit, type PostSite } from "./post-pieces";
import { type ChestRegion, regionChest } from "./region-chest";
import { thatchedSlope } from "./regions/set-shapes";
import { bulge, crate } from "./town/props";
import { rockGeometry } from "./vegetation/rocks";

const { PI } = Math;

/** Makes a thing when it is first needed. */
const once = (build: Parameters<typeof assemble>[0]): (() => Assembly) => {
  // Filled by the first call and handed to all later ones, so that every placement shares one
  // Assembly.
  let made: Assembly | null = null;
  return () => (made ??= assemble(build));
};

// ---------------------------------------------------------------- huts

/** How a hut looks: the materials of walls and roof. */
export interface HutLook {
  wall?: string;
  /**
   * "thatch" changes the shape too: straw slopes under a higher ridge pole, in place of shingles
   * with poles on them.
   */
  roof?: string;
}

/** 5 × 4 m on stilts, with a porch and steps toward +z. The floor lies 0.85 m above the ground. */
const hutOf = ({ wall = "wood", roof = "roofSlate" }: HutLook): Assembly =>
  assemble((parts) => {
    // A post of 2.4 m centred at -0.35 reaches from 0.85, the top of the floor, down to -1.55, so
    // that it still meets ground that falls away.
    for (const x of [-2.2, 0, 2.2])
      for (const z of [-1.6, 0.9, 2.5]) parts.put(cylinder(0.13, 0.17, 2.4, 6), "darkwood", x, -0.35, z, x + z);
    // The floor runs from z = -2.1 to 2.8 and the walls end at 1.2, which leaves 1.6 m for the
    // porch.
    parts.put(boxGeometry(5.2, 0.14, 4.9), "wood", 0, 0.78, 0.35);
    for (const z of [-2.05, 2.75]) parts.put(beamGeometry(5.4, 0.18, 0.16), "darkwood", 0, 0.68, z);
    // Walls that stand back from their posts; the front has a door, a window and a curtain.
    parts.put(boxGeometry(4.3, 2.3, 3.1), wall, 0, 2, -0.35);
    for (const x of [-2.2, 2.2])
      for (const z of [-1.95, 1.25]) parts.put(beamGeometry(0.24, 2.5, 0.24), "darkwood", x, 2.05, z);
    for (const x of [-1.05, 1.05]) parts.put(beamGeometry(0.14, 2.3, 0.1), "darkwood", x, 2, 1.24);
    for (const z of [-1.95, 1.25]) parts.put(beamGeometry(4.7, 0.2, 0.2), "darkwood", 0, 3.2, z);
    // The wall's face lies at z = -0.35 + 1.55 = 1.2. Door, window and curtain have their fronts
    // at 1.26, 1.245 and 1.33, since surfaces in one plane would flicker.
    parts.put(boxGeometry(1, 1.85, 0.06, 1), "darkwood", 0.45, 1.78, 1.23);
    parts.put(boxGeometry(0.6, 0.55, 0.05), "glassWarm", -1.35, 2.15, 1.22);
    parts.put(boxGeometry(0.78, 0.09, 0.14), "darkwood", -1.35, 1.84, 1.26);
    // A roof of large shingles, held down by poles, or of straw. Its ridge runs along x.
    parts.put(gableRoofGeometry(4.1, 5, 1.75, 0.6, 2, 0.16), roof, 0, 3.25, -0.1, PI / 2);
    for (const side of [-1, 1]) parts.put(triangleGeometry(3.3, 1.45), wall, side * 2.14, 3.22, -0.35, (side * PI) / 2);
    const straw = roof === "thatch";
    const ridge = straw ? 5.32 : 5.08;
    // After the place, `put` takes the turn, three scales, and the tilts about x and z. The
    // quarter turn about z lays this upright cylinder along x.
    parts.put(cylinder(0.13, 0.13, 6.5, 6), "darkwood", 0, ridge, -0.1, 0, 1, 1, 1, 0, PI / 2);
    // The rise of 1.75 over half the span and the overhang, 4.1 / 2 + 0.6 = 2.65: about 33°. It
    // must change together with the roof's measures above.
    const slope = Math.atan2(1.75, 2.65);
    if (straw)
      for (const side of [0, 1]) parts.put(thatchedSlope(3 + side, 6.3, 3.2, slope, 0.5), roof, 0, 5, -0.1, side * PI);
    else
      for (const side of [-1, 1])
        for (const [x, down] of [
          [-1.9, 0.9],
          [0.2, 1.7],
          [2.1, 1.2],
        ] as const) {
          // Raised by 0.16 before the tilt, so that the offset runs square to the slope and the
          // pole lies on the shingles, not in them.
          const pole = beamGeometry(0.1, 0.08, 2.9 - 0.2 * down).translate(0, 0.16, 0);
          // The middle of a slope: half of 2.65 out from the ridge, and half of 1.75 below its
          // height of 5. A positive tilt about x lowers the +z end, hence the sign of `side`.
          parts.put(pole, "darkwood", x, 4.12, -0.1 + side * 1.33, 0, 1, 1, 1, side * slope);
        }
    // Porch: a rail on one side, steps on the other.
    for (const x of [-2.45, -0.9]) parts.put(beamGeometry(0.1, 1, 0.1), "darkwood", x, 1.3, 2.7);
    parts.put(beamGeometry(1.7, 0.09, 0.09), "wood", -1.68, 1.75, 2.7);
    // Steps at 0.6, 0.36 and 0.12 m. Each lies 0.32 m farther out, less than its depth of 0.34, so
    // that no gap shows from above.
    for (const step of [0, 1, 2])
      parts.put(boxGeometry(1.15, 0.09, 0.34, 1), "wood", 0.5, 0.6 - 0.24 * step, 2.98 + 0.32 * step);
  });

/**
 * Finished huts by their materials; nothing takes one out again.
 */
const huts = new Map<string, Assembly>();

/** A hut `dx`, `dz` from the post's middle. It takes the kit's when there is one. */
export function stiltHut(
  site: PostSite,
  dx: number,
  dz: number,
  yaw: number,
  { look = {}, scale = 1 }: { look?: HutLook; scale?: number } = {},
): void {
  const [x, z] = [site.x + dx, site.z + dz];
  // Over water or low ground the hut keeps its zero at 0.1. At scale 1 the built one's posts end
  // 1.55 × 0.92 = 1.43 m below that, so they reach a bottom down to about -1.33.
  const y = Math.max(0.1, site.heightAt(x, z));
  // Entered before the model is chosen, so both kinds of hut block the way alike. The 2.6 does not
  // follow `scale`.
  site.world.grid.add(x, z, 2.6, "wall", true);
  const copy = fromKit(site, "cabana_palafita", x, y - 0.05, z, yaw);
  if (copy) {
    copy.scale.setScalar(scale);
    // The scale was set after the copy had been placed, so the matrices of the copy and its
    // children must be worked out anew.
    copy.updateMatrixWorld(true);
    // Only a kit's hut with this marker smokes; the one built from shapes has no smoke.
    const smoke = namedWorldPos(copy, "fumaca");
    if (smoke) site.world.fires.push({ x: smoke.x, y: smoke.y, z: smoke.z, smoke: true, big: false });
    return;
  }
  // Made from the look as given, before hutOf fills in its defaults: an empty look becomes
  // "undefined undefined" and still leads to wood and slate.
  const key = `${look.wall} ${look.roof}`;
  const hut = huts.get(key) ?? hutOf(look);
  huts.set(key, hut);
  // The built hut stands at 0.92 of its measures: at scale 1 its floor comes to 0.85 × 0.92 = 0.78
  // m above `y`.
  setDown(site.batcher, hut, { x, y, z }, yaw, 0.92 * scale);
}

// ---------------------------------------------------------------- boats

const rowingBoat = once((parts) => {
  parts.put(hullGeometry(4.4, 1.7, 0.75), "darkwood", 0, 0, 0);
  // Takes the same length, width and depth as the hull, so that it fits inside; change both
  // together.
  parts.put(hullFloorGeometry(4.4, 1.7, 0.75, 0.26), "wood", 0, 0, 0);
  for (const side of [-1, 1]) {
    const strake = beamGeometry(3, 0.07, 0.06);
    parts.put(strake, "wood", 0, 0.6, side * 0.83);
  }
  for (const x of [-1.1, 0.1, 1.2]) parts.put(boxGeometry(0.28, 0.06, x ? 1.45 : 1.6, 1), "wood", x, 0.42, 0);
  // Two oars. Their turns have opposite signs, so they spread toward the blades, which lie 0.12 m
  // farther out to meet the shafts.
  for (const [z, turn] of [
    [-0.35, 0.06],
    [0.3, -0.1],
  ] as const) {
    parts.put(cylinder(0.03, 0.035, 2.5, 5), "wood", -0.1, 0.55, z, turn, 1, 1, 1, 0, PI / 2 - 0.04);
    parts.put(boxGeometry(0.6, 0.03, 0.16), "wood", 1.35, 0.6, z + 0.12 * Math.sign(z), turn);
  }
  for (let k = 0; k < 3; k++)
    parts.put(cylinder(0.2 - 0.02 * k, 0.21, 0.05, 9), "clothTan", -1.55, 0.42 + 0.05 * k, 0.1);
});

/** A boat `dx`, `dz` from the post's middle; its bow points along +x turned by `yaw`. Ashore it leans on its side. */
export function boat(site: PostSite, dx: number, dz: number, yaw: number, { ashore = false } = {}): void {
  const [x, z] = [site.x + dx, site.z + dz];
  site.world.grid.add(x, z, 1.4, "wall");
  // On the water it swims a hand deep.
  const y = ashore ? site.heightAt(x, z) + 0.02 : -0.16;
  // The last figure is the lean: 0.42 radians, about 24°, ashore and none afloat.
  setDown(site.batcher, rowingBoat(), { x, y, z }, yaw, 1, ashore ? 0.42 : 0);
}

// ---------------------------------------------------------------- small wood

const hideRack = once((parts) => {
  // The legs of a pair lean together: from 0.35 m off the middle at half height, 1.075 × sin 0.36
  // = 0.38 m brings their tops across it, and the rail at 1.95 rests in the fork.
  for (const x of [-1.4, 1.4])
    for (const side of [-1, 1])
      parts.put(beamGeometry(0.1, 2.15, 0.1), "darkwood", x, 1, 0.35 * side, 0, 1, 1, 1, -0.36 * side);
  parts.put(cylinder(0.05, 0.05, 3.2, 6), "darkwood", 0, 1.95, 0, 0, 1, 1, 1, 0, PI / 2);
  for (let k = 0; k < 5; k++) {
    // Five skins from x = -1.08 to 1.08. `k % 3 - 1` gives -1, 0, 1, -1, 0, so neighbours hang
    // differently without any chance.
    const [x, swing] = [-1.08 + 0.54 * k, 0.07 * ((k % 3) - 1)];
    const hide = boxes(
      1,
      [0.44, 0.78, 0.03, 0, 0, 0],
      [0.16, 0.28, 0.028, -0.13, -0.48, 0],
      [0.13, 0.2, 0.028, 0.15, -0.45, 0],
    );
    // Half of the skin's 0.78 m above 1.52 puts its upper edge at 1.91, just at the underside of
    // the rail.
    parts.put(hide, k % 2 ? "leather" : "hide", x, 1.52, 0.03 * (k % 2), 0.12 * ((k % 3) - 1), 1, 1, 1, 0, swing);
  }
});

/** Skins that dry in the wind. */
export function hides(site: PostSite, dx: number, dz: number, yaw = 0): void {
  const [x, z] = [site.x + dx, site.z + dz];
  setDown(site.batcher, hideRack(), { x, y: site.heightAt(x, z) - 0.03, z }, yaw);
  site.world.grid.add(x, z, 1.2, "wall");
}

const caskShape = once((parts) => {
  parts.put(bulge(cylinder(0.38, 0.38, 0.95, 12, { rings: 4, tile: 1.3 }), 0.4, 0.95), "wood", 0, 0.47, 0);
  for (const h of [0.2, 0.75]) parts.put(cylinder(0.43, 0.43, 0.06, 12), "iron", 0, h, 0);
});

/**
 * A barrel. Its turn comes from `dx`, so casks side by side show different staves, and a camp
 * looks the same each time it is built.
 */
export function cask(site: PostSite, dx: number, dz: number): void {
  const [x, z] = [site.x + dx, site.z + dz];
  setDown(site.batcher, caskShape(), { x, y: site.heightAt(x, z), z }, 5 * dx);
  site.world.grid.add(x, z, 0.5, "wall");
}

/**
 * The arm reaches toward +z and the lamp hangs 0.58 m out at a height of about 2. lantern() puts
 * its light by these measures, so they must change together.
 */
const lanternPost = once((parts) => {
  parts.put(cylinder(0.06, 0.09, 2.6, 6), "darkwood", 0, 1.25, 0, 0, 1, 1, 1, 0.03);
  parts.put(beamGeometry(0.07, 0.07, 0.75), "darkwood", 0, 2.4, 0.28, 0, 1, 1, 1, -0.12);
  parts.put(cylinder(0.015, 0.015, 0.16, 4), "iron", 0, 2.3, 0.58);
  parts.put(cylinder(0.11, 0.13, 0.28, 6), "glassWarm", 0, 2.06, 0.58);
  parts.put(cone(0.19, 0.14, 6), "iron", 0, 2.27, 0.58);
  parts.put(cylinder(0.15, 0.15, 0.04, 6), "iron", 0, 1.91, 0.58);
});

/** A lantern that looks toward `yaw`, with its light on the ground. */
export function lantern(site: PostSite, dx: number, dz: number, yaw = Math.atan2(-dx, -dz)): void {
  // Without a `yaw` the lamp looks back at the post's middle: `dx` = 3 and `dz` = 0 give -90°,
  // which turns +z toward -x.
  const [x, z] = [site.x + dx, site.z + dz];
  const y = site.heightAt(x, z);
  if (!fromKit(site, "lanterna", x, y - 0.05, z, yaw)) setDown(site.batcher, lanternPost(), { x, y, z }, yaw);
  site.world.grid.add(x, z, 0.25, "wall");
  const lamp = besideIt(x, z, yaw, 0, 0.55);
  // The pool is shaped at its place in the world already, hence the zeros: a place given here
  // would count twice.
  site.batcher.put(groundGlow(lamp.x, lamp.z, 3.2, site.drawn ?? site.heightAt), "pool", 0, 0, 0);
  fireLight(site.world, { x: lamp.x, y: y + 2, z: lamp.z }, 0xffb060, 3.2, 9);
}

// ---------------------------------------------------------------- camps

/** A fire in a ring of stones, nobody's workplace. */
export function campFire(site: PostSite, dx = 0, dz = 0, { scale = 0.7, smoke = false } = {}): void {
  const [x, z] = [site.x + dx, site.z + dz];
  const y = site.heightAt(x, z);
  const stone = rockGeometry(2.7, 1);
  for (let k = 0; k < 7; k++) {
    const a = (k / 7) * TAU;
    // At the usual scale of 0.7 the ring measures 0.85 × 0.7 + 0.02 = 0.615 m. Only ring and flame
    // follow `scale`; logs and embers keep their size.
    const r = 0.85 * scale + 0.02;
    // One rock serves for all seven stones; the turn of `2 * k` and sizes from 0.2 to 0.24 keep
    // them from looking alike.
    site.batcher.put(
      stone,
      "darkstone",
      x + r * Math.cos(a),
      y + 0.08,
      z + r * Math.sin(a),
      2 * k,
      0.2 + 0.02 * (k % 3),
    );
  }
  // Each log lies across the middle, so four steps of 45° fill the round with eight ends. The 0.2
  // short of a quarter turn lifts one end of each.
  for (let k = 0; k < 4; k++)
    site.batcher.put(
      cylinder(0.05, 0.07, 0.9, 5),
      "bark",
      x,
      y + 0.16,
      z,
      0.4 + (k * PI) / 4,
      1,
      1,
      1,
      0,
      PI / 2 - 0.2,
    );
  site.batcher.put(cylinder(0.34, 0.4, 0.05, 9), "ember", x, y + 0.04, z);
  // The flame stays an object of its own, outside the batcher, because the entry in `fires` refers
  // to it as well.
  const flame = flameBillboard(scale);
  flame.position.set(x, y + 0.1, z);
  site.group.add(flame);
  // Spreading `false` adds nothing, so a fire without smoke has no `smoke` field at all.
  site.world.fires.push({ x, y: y + 0.45, z, flame, big: false, ...(smoke && { smoke }) });
  site.world.grid.add(x, z, 0.7, "station");
  fireLight(site.world, { x, y: y + 1.6, z }, 0xff8a3a, 6, 13);
  fireGlow(site.world, site.group, { x, z }, 6, site.heightAt);
}

/** Canvas over a ridge along z, open toward +z, with a bed of skins inside. */
const tentOf = (cloth: string): Assembly =>
  assemble((parts) => {
    // About 51°. Half of a sheet's 2.15 m at this tilt reaches from the foot at x = 1.38 up to
    // 0.02, so the two sheets meet at the ridge.
    const tilt = Math.atan2(1.62, 1.32);
    for (const side of [-1, 1]) {
      const slope = boxGeometry(2.15, 0.05, 3.3, 1.1);
      parts.put(slope, cloth, side * 0.7, 0.9, 0, 0, 1, 1, 1, 0, -side * tilt);
      parts.put(boxGeometry(0.34, 0.06, 3.36, 1), "leather", side * 1.28, 0.2, 0, 0, 1, 1, 1, 0, -side * tilt);
      for (const z of [-1.2, 0, 1.2]) {
        // The rope leans outward and ends 1.72 + 0.5 × sin 1.05 = 2.15 m from the middle, at the
        // peg that stands at 2.12.
        parts.put(cylinder(0.012, 0.012, 1, 4), "clothTan", side * 1.72, 0.28, z, 0, 1, 1, 1, 0, side * 1.05);
        parts.put(cylinder(0.025, 0.04, 0.26, 5), "darkwood", side * 2.12, 0.08, z);
      }
      // Crossed poles stick out above both ends.
      for (const z of [-1.72, 1.72])
        parts.put(cylinder(0.04, 0.05, 2.5, 5), "darkwood", side * 0.55, 0.98, z, 0, 1, 1, 1, 0, side * 0.62);
    }
    // The crossed poles meet at 0.98 + 0.55 / tan 0.62 = 1.75 m, and the ridge pole lies in their
    // forks.
    parts.put(cylinder(0.04, 0.04, 3.7, 5), "darkwood", 0, 1.8, 0, 0, 1, 1, 1, PI / 2);
    // The back is laid twice, facing outward and inward, so that it shows from behind and from the
    // open front.
    parts.put(triangleGeometry(2.3, 1.6, 1), cloth, 0, 0.1, -1.55, PI);
    parts.put(triangleGeometry(2.3, 1.6, 1), cloth, 0, 0.1, -1.55);
    parts.put(boxGeometry(0.9, 0.14, 1.9, 1), "hide", 0.1, 0.08, -0.3, 0.08);
  });

/**
 * One finished tent for each cloth, shared by all camps.
 */
const tents = new Map<string, Assembly>();

/** An A-shaped tent that opens toward `yaw`. */
export function ridgeTent(site: PostSite, dx: number, dz: number, yaw: number, cloth = "clothTan"): void {
  const [x, z] = [site.x + dx, site.z + dz];
  const shape = tents.get(cloth) ?? tentOf(cloth);
  tents.set(cloth, shape);
  setDown(site.batcher, shape, { x, y: site.heightAt(x, z), z }, yaw);
  site.world.grid.add(x, z, 1.8, "wall");
}

/**
 * A crate whose height above the ground follows `size`, while `collider` does not: a caller with a
 * much larger crate must pass both. `dx` serves as the turn too, so that crates stand askew to
 * each other.
 */
export function campCrate(site: PostSite, dx: number, dz: number, size = 1, collider = 0.6): void {
  const [x, z] = [site.x + dx, site.z + dz];
  site.batcher.put(crate(0.88 * size), "wood", x, site.heightAt(x, z) + 0.42 * size, z, dx);
  site.world.grid.add(x, z, collider, "wall");
}

const chestShape = once((parts) => {
  parts.put(boxGeometry(1.3, 0.62, 0.8, 1.4), "darkwood", 0, 0.34, 0);
  // A whole cylinder lies along x, as thick as the box is deep. Its lower half vanishes in the
  // box, and the upper one makes the rounded lid.
  parts.put(cylinder(0.4, 0.4, 1.3, 14, { tile: 1.4 }), "darkwood", 0, 0.62, 0, 0, 1, 1, 1, 0, PI / 2);
  // The iron bands stand 2 cm proud of wood and lid: 0.84 against 0.8 in depth, 0.42 against 0.4
  // in radius.
  for (const x of [-0.52, 0, 0.52]) {
    parts.put(boxGeometry(0.09, 0.66, 0.84), "iron", x, 0.34, 0);
    parts.put(cylinder(0.42, 0.42, 0.09, 14), "iron", x, 0.62, 0, 0, 1, 1, 1, 0, PI / 2);
  }
  parts.put(boxGeometry(0.22, 0.26, 0.08), "gold", 0, 0.58, 0.42);
  parts.put(boxGeometry(1.42, 0.1, 0.92), "iron", 0, 0.05, 0);
});

/** The chest that a region's raiders fill. */
export function raidersChest(site: PostSite, dx: number, dz: number, yaw: number, region: ChestRegion): void {
  const [x, z] = [site.x + dx, site.z + dz];
  setDown(site.batcher, chestShape(), { x, y: site.heightAt(x, z), z }, yaw);
  site.world.grid.add(x, z, 0.7, "wall");
  // The shape above is only drawn; this entry is what the world knows of the chest, so both must
  // share `x` and `z`.
  site.world.interactables.push(regionChest(region, { x, z }));
}

/** Three tents round a fire, crates and the chest. `turn` sets the ring of tents; they open toward the fire. */
export function raidersCamp(site: PostSite, region: ChestRegion, turn: number): void {
  for (let k = 0; k < 3; k++) {
    const a = (k / 3) * TAU + turn;
    const [dx, dz] = [7 * Math.cos(a), 7 * Math.sin(a)];
    ridgeTent(site, dx, dz, Math.atan2(-dx, -dz));
  }
  campFire(site);
  // Crates and chest keep their places whatever `turn` is; only the tents go round.
  campCrate(site, 3.5, -2);
  campCrate(site, 4.2, -0.8, 0.8);
  campCrate(site, -3, 3.6, 0.9);
  raidersChest(site, -3.6, -3.2, 0.4, region);
  // What they did not sell: helmets, bones and bottles round the fire.
  const rng = makeRng(Math.round(Math.abs(site.x + site.z)));
  // Three of each kind. The seed is the rounded sum of the site's coordinates, so a camp is strewn
  // alike every time, and sites at (40, -10) and (10, 20) share one pattern.
  for (let k = 0; k < 9; k++) {
    // Each thing draws its angle, then its distance, and bones and bottles a third number for
    // their turn. Another draw in between would move everything after it.
    const a = TAU * rng();
    // From 1.6 to 3.8 m: outside the ring of stones and short of the tents, whose middles stand at
    // 7.
    const r = 1.6 + 2.2 * rng();
    const [x, z] = [site.x + r * Math.cos(a), site.z + r * Math.sin(a)];
    const y = site.heightAt(x, z);
    if (k % 3 === 0) site.batcher.put(sphere(0.13, 8, 5), "iron", x, y + 0.05, z, 0, 1, 0.8);
    else if (k % 3 === 1)
      site.batcher.put(cylinder(0.03, 0.035, 0.4, 5), "bone", x, y + 0.04, z, 6 * rng(), 1, 1, 1, 0, PI / 2);
    else site.batcher.put(cylinder(0.035, 0.06, 0.26, 7), "leather", x, y + 0.05, z, 6 * rng(), 1, 1, 1, 0, PI / 2);
  }
}
