/** The orc camp: palisade, hide tents, skulls on poles, and a bonfire. */
import { Matrix4 } from "three";
import { TAU } from "../../base/numbers";
import { placement } from "../../render/geometry/mesh-batcher";
import { cone, cylinder, lean, sphere } from "../../render/geometry/round-shapes";
import { boxGeometry, triangleGeometry } from "../../render/geometry/shapes";
import { coals } from "../stations/station-models";
import type { TownSite } from "./site";
import { angleBetween } from "./wall";

const { PI } = Math;

/** The palisade opens toward the town. */
const GATE_ANGLE = 1.25 * PI;

/**
 * Order matters for the look: the palisade draws three random numbers a stake and then the tents
 * one apiece, all from the sequence the forest goes on with. An extra draw here shifts whatever is
 * drawn later.
 */
export function orcCamp(site: TownSite): void {
  palisade(site);
  tents(site);
  skullPoles(site);
  bonfire(site);
}

function palisade(site: TownSite): void {
  const camp = site.options.AREAS.orccamp;
  const frame = new Matrix4();
  const stake = cylinder(0.32, 0.36, 4, 7, { open: true });
  const tip = cone(0.33, 0.9, 7);
  let fromAfar = false;
  for (let a = 0; a < TAU; a += 0.028) {
    // Skipped before any draw, so the gap uses up no random numbers. At radius 25, 0.14 rad leaves
    // about 3.5 m open on either side of the gate's middle.
    if (angleBetween(a, GATE_ANGLE) < 0.14) continue;
    const { x, y, z } = site.round(camp, 25, a);
    const g = 0.85 + 0.3 * site.rng();
    const tilt = (site.rng() - 0.5) * 0.08;
    const turn = 6 * site.rng();
    // The frame keeps scale 1, so that only the stake stretches and the tip holds its shape. With
    // g = 1 the stake reaches from 0.4 m below ground to 3.6 m above.
    placement(frame, x, y + 1.6 * g, z, turn, 1, 1, 1, tilt, tilt);
    // Every second stake is enough for the far view.
    fromAfar = !fromAfar;
    site.add(frame, stake, "bark", 0, 0, 0, 0, 0, 0, [1, g, 1], { lod: fromAfar });
    site.add(frame, tip, "bark", 0, 2 * g + 0.45, 0);
    // Stakes stand 0.7 m apart, so circles of 0.55 m overlap and leave no gap between neighbours.
    site.collide(x, z, 0.55, "palisade");
  }
}

function tents(site: TownSite): void {
  const camp = site.options.AREAS.orccamp;
  const { batcher } = site;
  for (let k = 0; k < 6; k++) {
    const a = (k / 6) * TAU + 0.3;
    const { x, y, z } = site.round(camp, 14, a);
    batcher.put(cone(3.2, 4.2, 9), "hide", x, y + 2.05, z, 6 * site.rng());
    // Without the camp's centre as target, the frame would face the world's origin.
    entrance(site, site.frameFacing(x, z, camp.x, camp.z));
    for (let j = 0; j < 4; j++) {
      const [c, s] = [Math.cos(1.6 * j), Math.sin(1.6 * j)];
      const pole = cylinder(0.06, 0.08, 1.4, 5, { tile: 1 });
      // The two tilts lean the pole's top outward, the way it is offset from the tent's tip.
      batcher.put(pole, "wood", x + 0.2 * c, y + 4.4, z + 0.2 * s, 0, 1, 1, 1, 0.4 * s, -0.4 * c);
    }
    site.collide(x, z, 2.8, "tent");
  }
}

/** A dark slit that looks at the fire, between two tusks. */
function entrance(site: TownSite, frame: Matrix4): void {
  /** The tent's side leans back by this much. */
  const slope = Math.atan2(3.2, 4.2);
  site.add(frame, triangleGeometry(1.5, 2.5), "bark", 0, -0.05, 3.22, -slope);
  for (const side of [-1, 1]) {
    // Lifted by half its length first, so it turns about its foot. Leaning 0.29 rad, it reaches
    // 0.83 m inward, and the two tips meet over the slit.
    const tusk = cone(0.13, 2.9, 6, 1)
      .translate(0, 1.45, 0)
      .rotateZ(side * 0.29);
    site.add(frame, tusk, "bone", 0.82 * side, -0.1, 3.24, -slope);
  }
}

function skullPoles(site: TownSite): void {
  const camp = site.options.AREAS.orccamp;
  const { batcher } = site;
  for (let k = 0; k < 8; k++) {
    const a = (k / 8) * TAU;
    const { x, y, z } = site.round(camp, 21, a);
    batcher.put(cylinder(0.1, 0.13, 3, 6, { tile: 1 }), "wood", x, y + 1.5, z);
    batcher.put(sphere(0.28, 10, 8), "bone", x, y + 3.1, z, 0, 1, 1.1, 1.15);
    // Offsets are in world axes, so all skulls look toward +z.
    batcher.put(boxGeometry(0.26, 0.2, 0.26, 1), "bone", x, y + 2.86, z + 0.16, 0, 1, 1, 1, 0.15);
    for (const side of [-1, 1]) {
      batcher.put(cone(0.08, 0.6, 6), "bone", x + 0.3 * side, y + 3.3, z, 0, 1, 1, 1, 0, -0.9 * side);
      batcher.put(sphere(0.085, 6, 4), "bark", x + 0.11 * side, y + 3.1, z + 0.25);
    }
  }
}

function bonfire(site: TownSite): void {
  const { x: cx, z } = site.options.AREAS.orccamp;
  const x = cx + 4;
  // Measured after the 4 m shift, since the ground there may differ from the centre's.
  const y = site.ground(x, z);
  const { batcher } = site;
  for (let k = 0; k < 6; k++) {
    const [rotX, rotY, rotZ] = lean(1.15, 1.05 * k);
    batcher.put(cylinder(0.16, 0.2, 2.2, 7, { tile: 1 }), "bark", x, y + 0.45, z, rotY, 1, 1, 1, rotX, rotZ);
  }
  batcher.put(coals(1.05), "ember", x, y + 0.02, z);
  site.addFire(x, y, z, 2, { int: 0.9, smoke: true });
  site.addPool(x, z, 11);
  // Adds nothing at quality "baixo"; there the pool's second, warm layer stands in.
  site.addLight(x, y + 3, z, 0xff4a1a, 14, 24);
}
