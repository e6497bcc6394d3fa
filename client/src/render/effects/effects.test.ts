/*
 * Runs the effects without a renderer and reads what they leave behind: particle counts, list
 * lengths, scene children and pool sizes. Most tests build a fresh scene over flat ground through
 * newEffects, then pass time by hand in small steps. The last one lays a ground piece directly,
 * over a slope and cliff of its own.
 */
import { Group, PointLight, Scene } from "three";
import { afterEach, expect, test, vi } from "vitest";
import type { World } from "../../world/types";
import type { Quality } from "../types";
import { Effects } from "./effects";
import { GroundPiece } from "./ground";

const world = { T: { glow: null, smoke: null }, heightAt: () => 0, fires: [], chimneys: [] } as unknown as World;

function newEffects(quality: Quality = "alto") {
  const scene = new Scene();
  const fx = new Effects(scene, quality, world);
  return { fx, scene, particles: () => fx.add.count + fx.norm.count };
}

const run = (fx: Effects, seconds: number) => {
  for (let t = 0; t < seconds; t += 0.05) fx.update(0.05);
};

// Runs even after a failed expectation, so fake timers cannot leak into the next test.
afterEach(() => vi.useRealTimers());

test.each([
  // material, critical, quality, particles
  ["flesh", false, "medio", 8 + 3 + 2 + 1],
  ["flesh", false, "baixo", 5 + 2 + 1],
  ["flesh", true, "baixo", 10 + 4 + 2 + 1],
  ["armor", false, "baixo", 5 + 2 + 1],
  ["bone", false, "baixo", 5 + 2 + 1],
  ["stone", true, "baixo", 10 + 4 + 4 + 1],
  ["magic", true, "alto", 18],
  ["constructor", false, "baixo", 6],
] as const)("a blow on %s (critical: %s) at %s shows %i particles", (material, crit, quality, count) => {
  const { fx, particles } = newEffects(quality);
  fx.impact(0, 1, 0, material, { crit, dir: { x: 1, z: 0 } });
  expect(particles()).toBe(count);
});

test("whatever is shown ends by itself and leaves nothing in the scene", () => {
  vi.useFakeTimers();
  const { fx, scene } = newEffects();
  // Counted after the constructor has run, so what the effects keep in the scene for good is not
  // taken for a leftover.
  const before = scene.children.length;
  const point = { x: 0, y: 0, z: 0 };
  const moves = ["golpe_duplo", "esmagador", "redemoinho", "impacto", "sequencia", "corte_cruzado", "chuva_flechas"];
  const all = () => {
    for (const id of moves) fx.specialFx(id, point, 0);
    fx.explode(0, 0, 0);
    fx.burstFx(0, 1, 0, 0xffffff);
    fx.lightning(0, 0, 0);
    fx.pillar(0, 0, 0);
    fx.meteor(0, 0, 0);
    fx.groundRing(0, 0, 0, 2, 0xff0000, 1);
    fx.fireField(0, 0, 0, 2);
    run(fx, 6);
    // Timers do not advance with update, so they need their own push before anything is counted.
    vi.advanceTimersByTime(2000);
  };
  all();
  expect(scene.children.length).toBe(before);
  expect([fx.tasks, fx.projectiles, fx.flashes, fx.slashes, fx.rings].map((list) => list.length)).toEqual([
    0, 0, 0, 0, 0,
  ]);
  expect([fx.add.idle, fx.norm.idle]).toEqual([true, true]);
  const made = () => [fx.pool.slash.length, fx.pool.shock.length, fx.ground.data.length, fx.strokes.data.length];
  const first = made();
  // The second round must draw on what the first one made: growing lists would mean that finished
  // pieces are not reused.
  all();
  expect(made()).toEqual(first);
});

test("what is only seen leaves the dice of play alone", () => {
  const { fx } = newEffects();
  const dice = vi.spyOn(Math, "random");
  for (const material of ["flesh", "armor", "stone"]) fx.impact(0, 1, 0, material, { crit: true });
  fx.emit(0, 1, 0, 9, 0xffffff);
  fx.sparks(0, 1, 0);
  // Each step equals the tick of ambient, so none of the 40 calls returns early.
  for (let i = 0; i < 40; i++) fx.ambient(0.05, { x: 0, y: 0, z: 0 }, false, "town");
  expect(dice).not.toHaveBeenCalled();
  dice.mockRestore();
});

test("a projectile follows its target for three seconds at most, and then still hits it", () => {
  const { fx } = newEffects();
  const target = { x: 5, y: 0, z: 0 };
  const onHit = vi.fn();
  fx.projectile({ from: { x: 0, y: 0, z: 0 }, to: () => target, speed: 10, onHit });
  // The target gains 1 a step and the projectile flies 0.5, so it can never catch up. After 59
  // steps, 2.95 seconds have passed, just short of the limit.
  for (let i = 0; i < 59; i++) {
    target.x += 1;
    fx.update(0.05);
  }
  expect(onHit).not.toHaveBeenCalled();
  run(fx, 0.2);
  expect(onHit).toHaveBeenCalledExactlyOnceWith(target);
});

test("marks of a body count down only while it can be seen, and show as particles", () => {
  const { fx } = newEffects();
  const root = new Group();
  // Burn and slow have run out and must emit nothing; only bleed, held in vstat, is active.
  const body = { pos: { x: 0, y: 0, z: 0 }, model: { root }, status: { burn: { t: 0 }, slow: 0 }, vstat: { bleed: 1 } };
  root.visible = false;
  fx.statusFx(body, 0.2);
  expect([body.vstat.bleed, fx.norm.idle]).toEqual([1, true]);
  root.visible = true;
  fx.statusFx(body, 0.2);
  // 0.2 seconds exceed the aura tick of 0.1, so bleed puffs once: 3 particles with normal
  // blending. The additive side stays idle, where burn or slow would have shown.
  expect([body.vstat.bleed, fx.norm.count, fx.add.idle]).toEqual([0.8, 3, true]);
  fx.statusFx(body, 0.9);
  expect(body.vstat).toEqual({});
});

test("each quality has its number of lights", () => {
  const lights = (["baixo", "medio", "alto"] as const).map(
    (quality) => newEffects(quality).scene.children.filter((child) => child instanceof PointLight).length,
  );
  expect(lights).toEqual([0, 1, 2]);
});

test("a swarm grows with its pieces, and shows nothing once they are gone", () => {
  const { fx } = newEffects();
  for (let i = 0; i < 130; i++) fx.shock(i, 0, 0, 2, 0xff0000);
  fx.update(0.05);
  const { mesh, data } = fx.ground;
  expect([mesh.visible, mesh.geometry.instanceCount]).toEqual([true, 130]);
  // The pieces are written backwards: the first ring that was asked for is the last one drawn.
  const stride = 12;
  // The first number of each piece is its x, which here equals the order of asking.
  expect([data[0], data[129 * stride]]).toEqual([129, 0]);
  run(fx, 0.6);
  expect([mesh.visible, mesh.geometry.instanceCount]).toEqual([false, 0]);
});

test.each([
  // where it lies; how high it then is at its west edge, in its middle and at its east edge
  ["on a slope", 0, 0, [-0.9, 0.1, 1.1]],
  ["on a bridge over it", 0, 3, [3.1, 3.1, 3.1]],
  ["at a cliff's foot", 9, 4.5, [3.6, 4.6, 7.5]],
] as const)("a warning lies %s", (_, x, y, expected) => {
  const heightAt = (px: number) => 0.5 * px + (px > 10 ? 20 : 0);
  const piece = new GroundPiece().lay({ heightAt }, x, y, 0, 2, 0.1);
  // Nine heights from west to east through the middle, stored relative to the piece's own y. On
  // the slope the west edge is at x = -2: ground -1 plus a lift of 0.1 gives -0.9. At the cliff
  // the east edge is at x = 11, where the ground is 25.5, yet the piece climbs only to 7.5.
  const row = [...piece.rises.slice(36, 45)].map((rise) => Number((piece.y + rise).toFixed(1)));
  expect([row[0], row[4], row[8]]).toEqual(expected);
});
