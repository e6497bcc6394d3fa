/** The fort in its bowl of snow, the dragon's lair, and the gates. */
import { assemble, setDown } from "../../../render/geometry/assembly";
import { boxes, cylinder, sphere } from "../../../render/geometry/round-shapes";
import { beamGeometry, boxGeometry } from "../../../render/geometry/shapes";
import { lantern } from "../../camp-pieces";
import { buildArchGate, buildOutpost } from "../../post-pieces";
import { ICE, ICE_PLACES, iceHeight } from "../../terrain/regions/ice";
import { rockGeometry } from "../../vegetation/rocks";
import { laySigns, type SignedWay } from "../../way-signs";
import { layPuddles } from "../puddles";
import { thorn } from "../set-shapes";
import type { Site } from "../site";
import { carcass } from "../skeleton";

/**
 * Furnishes the ice region with its fort, the dragon's lair, the arch gate and the signs along two
 * ways. The keep and the sign pieces are assembled once, when the module loads, and the build
 * functions then put copies of them into a batcher. Each build function takes the region's site
 * and can run without the others. Models from the "icePost" kit are optional: the fort draws its
 * own keep when the kit has none. Ground heights are read as pieces are placed, so the terrain
 * functions must already answer by then.
 */
const { post, gate, lair, east } = ICE_PLACES;
const { PI } = Math;

/** A squat keep of stone with snow on its roof. */
const keep = assemble((parts) => {
  parts.put(boxGeometry(5.4, 3.6, 4.8), "snow rock", 0, 1.6, 0);
  for (const x of [-2.7, 2.7]) for (const z of [-2.4, 2.4]) parts.put(boxGeometry(0.9, 4.6, 0.9), "darkstone", x, 2, z);
  // The stone slab is 6.2 by 5.6 and the snow on it 5.9 by 5.3, so a rim of 0.15 stays bare on
  // each side.
  parts.put(boxGeometry(6.2, 0.35, 5.6), "darkstone", 0, 3.5, 0);
  parts.put(boxGeometry(5.9, 0.22, 5.3), "snow", 0, 3.78, 0);
  // Five blocks to a row, at x from -2.4 to 2.4 in steps of 1.2, along the front and back edges
  // only.
  for (let k = -2; k <= 2; k++)
    for (const z of [-2.5, 2.5]) parts.put(boxGeometry(0.6, 0.7, 0.45, 1), "snow rock", 1.2 * k, 4.05, z);
  parts.put(boxGeometry(1.3, 2.2, 0.16, 1), "darkwood", 0, 1.1, 2.45);
  for (const x of [-1.7, 1.7]) parts.put(boxGeometry(0.5, 0.8, 0.1, 1), "glassWarm", x, 1.9, 2.42);
  parts.put(cylinder(0.35, 0.45, 1.4, 8), "darkstone", 1.6, 4.5, -1.2);
});

/** Round the upper windows of the kit's keep, whose panes lie on its wall: a deep frame with a cross of iron. */
const casement = boxes(
  1,
  [0.14, 1.12, 0.34, -0.32, 0, 0],
  [0.14, 1.12, 0.34, 0.32, 0, 0],
  [0.86, 0.16, 0.4, 0, 0.52, 0],
  [0.05, 0.9, 0.2, 0, 0, 0],
  [0.52, 0.05, 0.2, 0, 0.08, 0],
);

/** Where the trail to the lair crosses the ring: straight out of the east gate one faces the bowl's bank. */
const TRAIL = -0.384;

export function buildFort(region: Site): void {
  const { world, grp, copies, kits } = region;
  const batcher = region.sight();
  const kit = kits["icePost"] ?? null;
  // The three angles in `open` are the ways through the ring: 0, the opposite side, and the trail
  // to the lair. Anything set near the ring later has to keep out of them.
  buildOutpost(world, grp, batcher, copies, ICE, post, iceHeight, kit, {
    ...{ fence: "muro_pedra", step: 4, house: "fortim", houseCol: 3.3, brazier: "braseiro" },
    open: [0, PI, TRAIL],
  });
  const site = region.post(post, "icePost", batcher);
  const { x, z, heightAt } = site;
  // Tests for the one model and not just for the kit, since a kit may lack pieces. The fallback
  // stands at the same spot with the same radius of 3.3 as `houseCol` above, so walkers are
  // stopped alike either way.
  if (!kit?.["fortim"]) {
    setDown(batcher, keep, { x: x + 9, y: heightAt(x + 9, z - 9), z: z - 9 }, -PI / 4);
    world.grid.add(x + 9, z - 9, 3.3, "wall", true);
    world.fires.push({ x: x + 10, y: heightAt(x + 9, z - 9) + 5.3, z: z - 10.4, smoke: true, big: false });
  } else {
    for (const a of [-0.85, 0.85, 2.6]) {
      const yaw = a - PI / 4;
      // Sine goes with x and cosine with z, so a piece turned by `yaw` faces away from the keep's
      // middle. For a = 0.85 the yaw is about 0.065, which puts the casement near x + 9.2, z -
      // 5.87.
      const [wx, wz] = [x + 9 + 3.14 * Math.sin(yaw), z - 9 + 3.14 * Math.cos(yaw)];
      batcher.put(casement, "darkwood", wx, heightAt(x + 9, z - 9) + 3.27, wz, yaw);
    }
    // The kit's keep has its windows under the roof, where the camera loses them: these are lit at a man's height.
    const y = heightAt(x + 9, z - 9) + 1.65;
    for (const a of [-0.62, 0.62, 1.45]) {
      const yaw = a - PI / 4;
      const [wx, wz] = [x + 9 + 3.1 * Math.sin(yaw), z - 9 + 3.1 * Math.cos(yaw)];
      batcher.put(boxGeometry(0.72, 1.06, 0.16, 1), "darkwood", wx, y, wz, yaw);
      // The pane is smaller than the wood but deeper, 0.24 against 0.16. It therefore stands out
      // 0.04 in front and leaves a frame of 0.11 all round; at equal depth the two faces would
      // flicker.
      batcher.put(boxGeometry(0.5, 0.84, 0.24, 1), "glassWarm", wx, y, wz, yaw);
    }
  }
  for (const [dx, dz] of [
    [3, -2],
    [-17, 3.4],
    [18.6, -12.7],
    [22.5, -3.4],
    [22.5, 4.6],
  ] as const)
    lantern(site, dx, dz);
  // Heaps that were shovelled off the yard.
  for (let k = 0; k < 9; k++) {
    const a = 0.7 * k + 0.4;
    // Leaves the ways at angle 0 and PI open. Of the nine angles, 3.2 and 6.0 have sines of about
    // -0.06 and -0.28 and are skipped, so seven heaps are laid.
    if (Math.abs(Math.sin(a)) < 0.3) continue;
    const [px, pz] = [x + 17.2 * Math.cos(a), z + 17.2 * Math.sin(a)];
    batcher.put(rockGeometry(3, 2), "snow", px, heightAt(px, pz) + 0.1, pz, a, 1.5, 0.55, 1);
  }
}

/** A floor of bones and scorched ice inside its wall. */
export function buildDragonLair(region: Site): void {
  const batcher = region.sight();
  // The region's own generator, drawn from in a fixed order. An extra draw anywhere here shifts
  // all that is placed after it.
  const own = region.rng;
  // Turns an angle and a distance from the lair's middle into a point on the ground, with its
  // height.
  const onFloor = (a: number, far: number) => region.at(lair, far * Math.cos(a), far * Math.sin(a));
  for (let k = 0; k < 5; k++) {
    // The carcasses wind outward: the first lies 13 metres out at angle 0.6, the fifth 22.6 metres
    // out at 5.8, each a little larger than the last.
    const at = onFloor(1.3 * k + 0.6, 13 + 2.4 * k);
    setDown(batcher, carcass, at, 2 * k, 0.75 + 0.12 * k);
  }
  for (let k = 0; k < 70; k++) {
    // The distance runs from 4 to 29 metres and is not evened out by area, so the litter lies
    // thicker toward the middle.
    const at = onFloor(6.28 * own(), 4 + 25 * own());
    // The remainder of k picks the piece: 46 of the 70 are long bones laid flat by the quarter
    // turn, 12 are bone spheres, and the 12 left, where k divides by 6, are half gold and half
    // iron.
    if (k % 3)
      batcher.put(
        cylinder(0.04, 0.06, 0.5 + 0.6 * own(), 5),
        "bone",
        at.x,
        at.y + 0.06,
        at.z,
        6 * own(),
        1,
        1,
        1,
        PI / 2,
      );
    else if (k % 2) batcher.put(sphere(0.15, 7, 5), "bone", at.x, at.y + 0.1, at.z, 6 * own(), 1, 0.85, 1.15);
    else batcher.put(sphere(0.16, 8, 5), k % 4 ? "iron" : "gold", at.x, at.y + 0.04, at.z, 6 * own(), 1, 0.6, 1);
  }
  // What its fire left: a bed of ash and gold.
  layPuddles(region, [{ x: lair.x + 12, z: lair.z, r: 4.5 }], {
    name: "scorch",
    color: 0x14161b,
    roughness: 0.35,
    opacity: 0.6, // quite black, it would pass for a pit
  });
  // The same spot as the scorch above, 12 metres east of the lair's middle. Move both together or
  // the gold leaves its ash.
  const bed = region.at(lair, 12, 0);
  for (let k = 0; k < 26; k++) {
    // Steps of 2.4 radians keep neighbours in the list well apart round the bed. Since x and z
    // draw their distances separately, a coin may leave its ray, but it stays within 2.6 by 2.2
    // metres and so inside the scorch of 4.5.
    const [px, pz] = [
      bed.x + 2.6 * Math.sqrt(own()) * Math.cos(2.4 * k),
      bed.z + 2.2 * Math.sqrt(own()) * Math.sin(2.4 * k),
    ];
    batcher.put(
      cylinder(0.1, 0.1, 0.05, 8),
      "gold",
      px,
      bed.y + 0.05 + 0.06 * own(),
      pz,
      0,
      1,
      1,
      1,
      0.4 * own(),
      0.4 * own(),
    );
  }
}

export function buildIceGates({ world, batcher, copies, kits }: Site): void {
  // Undefined when the kit or this model is absent; the gate is built in either case.
  const arch = kits["icePost"]?.["picos_portal"];
  buildArchGate(world, batcher, copies, ICE, gate, iceHeight, "Descer ao Pântano", "swamp_exit", 1, arch);
}

/** A tree that its fire has left standing. */
const scorchedTree = assemble((parts) => parts.put(thorn(15, 2.6, 0.2), "scorched", 0, 0, 0));
const cairn = assemble((parts) => {
  // Each stone sits 0.18 higher than the one below and is narrower, from 0.36 down to 0.16. The
  // top two are snow, and one more small cap of snow goes on at height 1.
  for (let k = 0; k < 5; k++)
    parts.put(
      rockGeometry(2 + k, 1),
      k > 2 ? "snow" : "snow rock",
      0.03 * Math.sin(4 * k),
      0.1 + 0.18 * k,
      0,
      2 * k,
      0.36 - 0.05 * k,
      0.15,
      0.32 - 0.045 * k,
    );
  parts.put(rockGeometry(3, 1), "snow", 0, 1, 0, 0, 0.14, 0.06, 0.13);
});
const torn = assemble((parts) => {
  parts.put(beamGeometry(0.08, 1.9, 0.08), "darkwood", 0, 0.8, 0, 0, 1, 1, 1, 0.1);
  parts.put(boxGeometry(0.5, 0.3, 0.02, 1), "clothRed", 0.28, 1.55, 0.1, 0.2);
});

/**
 * Bends of each way in the region's local metres. The first ends 6 metres short of the lair's
 * edge, the second at the east gate. Ends tied to a place follow it when it moves; the bare
 * numbers between them do not.
 */
const WAYS: readonly SignedWay[] = [
  {
    way: [
      [post.x + post.r + 3, 8],
      [-60, -30],
      [lair.x - lair.r - 6, lair.z],
    ],
    ...{ signs: [{ thing: scorchedTree, size: [0.8, 2.4] }], reach: 90, spacing: 7 },
  },
  {
    way: [
      [25, -45],
      [-7, -22],
      [-20, -3],
      [28, -2],
      [71, 0],
      [113, 15],
      [134, 23],
      [east.x, east.z],
    ],
    ...{ signs: [{ thing: cairn }, { thing: torn }], reach: 190, spacing: 11 },
  },
];

export function buildPeakSigns(region: Site): void {
  for (const way of WAYS) laySigns(region, region.sight(), way);
}
