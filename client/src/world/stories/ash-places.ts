/** Where the story "Brasas no Caminho" leads: a wagon on its side, and the nest of those who tore it open. */
import { DodecahedronGeometry, TorusGeometry } from "three";
import { TAU } from "../../base/numbers";
import { makeRng, type Rng } from "../../base/random";
import { CHAINS, stepPlace } from "../../game/rules/aims/stories";
import { boxes, cylinder, lean, sphere } from "../../render/geometry/round-shapes";
import { scaleUv } from "../../render/geometry/shapes";
import type { Site } from "../regions/site";
import { cartBed, cartWheel, type SpotAt, sack, spotsRound } from "./pieces";

const SEED = 52_301;
const { PI } = Math;

function overturnedCart(at: SpotAt): void {
  const cart = at(-0.2, -3.4, 0.25);
  cart(cartBed(), "darkwood", 0, 0.62, 0, [-1.45, 0, 0.04]);
  cartWheel(cart, "darkwood", -0.3, 1.28, -0.12, [PI / 2 - 0.1, 0, 0]);
  cartWheel(cart, "darkwood", -0.3, 0.1, -0.4, [PI / 2 + 0.15, 0, 0]);
  // The torn canvas lies in a heap where it fell.
  const canvas = at(-1.9, -2.3, 0.4);
  for (const [x, z, width, height] of [
    [0, 0, 0.85, 0.2],
    [0.75, 0.2, 0.6, 0.13],
    [-0.5, 0.35, 0.5, 0.1],
  ] as const)
    canvas(sphere(1, 9, 6), "clothTan", x, 0.02, z, [0, 2 * x, 0], [width, height, 0.6 * width]);
  const load = at(2.1, -2.6);
  sack(load, 0, 0, 0.5);
  sack(load, 0.7, 0.25, 1.9);
  load(boxes(0.9, [0.62, 0.5, 0.5, 0, 0.25, 0]), "wood", -0.15, 0, -0.8, [0, 0.5, 0]);
}

/** A ring of charred branches with bones, and in the middle what glitters. */
function nest(at: SpotAt, rnd: Rng): void {
  const middle = at(0, -3.3);
  for (let i = 0; i < 34; i++) {
    const a = (i / 34) * TAU + 0.2 * rnd();
    const r = 1.15 + 0.3 * rnd();
    const branch = cylinder(0.03, 0.06, 1.1 + 0.5 * rnd(), 5, { tile: 1 });
    // Along the rim, each a little its own way.
    const turn = lean(1.2 + 0.35 * rnd(), a + PI + 0.9 * (rnd() - 0.5));
    middle(branch, "bark", r * Math.cos(a), 0.12 + 0.3 * rnd(), -r * Math.sin(a), turn);
  }
  for (let i = 0; i < 9; i++) {
    const a = TAU * rnd();
    const r = 0.75 * Math.sqrt(rnd());
    const [x, z] = [r * Math.cos(a), r * Math.sin(a)];
    middle(cylinder(0.07, 0.07, 0.025, 9), "gold", x, 0.09 + 0.02 * i, z, [0.5 * rnd(), 0, 0.4 * rnd()]);
  }
  middle(new TorusGeometry(0.13, 0.022, 5, 14), "gold", 0.25, 0.2, 0.2, [1.2, 0.4, 0]);
  middle(cylinder(0.09, 0.05, 0.16, 9), "gold", -0.3, 0.2, 0.1, [0.3, 0, 1.2]);
  middle(sphere(0.15, 8, 6), "bone", 1.75, 0.12, 0.5, [0.2, 0.8, 0], [1, 0.9, 1.15]);
  for (let i = 0; i < 4; i++)
    middle(cylinder(0.035, 0.035, 0.55, 6), "bone", 1.5 + 0.2 * i, 0.05, 0.9 - 0.25 * i, [PI / 2, rnd() * 3, 0]);
  const rock = scaleUv(new DodecahedronGeometry(0.6), 0.5);
  middle(rock, "darkstone", -1.7, 0.2, 0.5, [0.3, 0.7, 0], [1, 0.8, 1.1]);
}

export function buildAshStories({ batcher, world }: Site): void {
  const rnd = makeRng(SEED);
  const steps = CHAINS["brasas"]?.steps ?? [];
  for (const [index, build] of [
    [1, overturnedCart],
    [3, nest],
  ] as const) {
    const place = stepPlace(steps[index] ?? null);
    if (!place) continue;
    build(spotsRound(batcher, world.heightAt, place.x, place.z), rnd);
    // The middle stays free, for the player who arrives and the chest that rises.
    world.grid.add(place.x, place.z - 3.4, 1.3, "prop");
  }
}
