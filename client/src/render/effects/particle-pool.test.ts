/*
 * Checks the bookkeeping of the particle ring without a renderer. Each test spawns particles,
 * advances time and then compares the pool's counters with the upload and draw ranges left on its
 * geometry. Spawning alone uploads nothing; `update` sets the ranges.
 */
import { AdditiveBlending, type BufferAttribute, Scene } from "three";
import { expect, test } from "vitest";
import { ParticlePool } from "./particle-pool";

const newPool = (slots: number) => new ParticlePool(new Scene(), slots, null, AdditiveBlending, 1);

function spawn(pool: ParticlePool, count: number, life = 1): void {
  // Start and end size are both 1, so a size of 0 later can only mean a dead slot.
  for (let i = 0; i < count; i++) Object.assign(pool.spawn(), { life, max: life, drag: 1, a: 1, s0: 1, s1: 1 });
}

/** What the next drawing will upload of the positions: [first slot, slots], or nothing for all of them. */
function uploads({ points }: ParticlePool): number[][] {
  const position = points.geometry.getAttribute("position") as BufferAttribute;
  return position.updateRanges.map(({ start, count }) => [start / 3, count / 3]);
}

const drawn = ({ points }: ParticlePool) => [points.geometry.drawRange.start, points.geometry.drawRange.count];

test("only living particles are uploaded, 8 numbers each, and an idle pool uploads nothing", () => {
  const pool = newPool(100);
  spawn(pool, 3);
  pool.update(2);
  // A particle is checked before it ages, so the long step still counts all three as living. Only
  // this second update finds them dead and puts the pool to rest.
  pool.update(0.1);
  expect([pool.idle, pool.points.visible, pool.count, pool.lo]).toEqual([true, false, 0, 3]);
  pool.update(0.1);
  expect(pool.sent).toBe(0);

  spawn(pool, 5);
  pool.update(0.1);
  expect([pool.idle, pool.points.visible, pool.lo, pool.count, pool.cur]).toEqual([false, true, 3, 5, 8]);
  // Five particles of 3 position, 4 colour and 1 size numbers.
  expect(pool.sent).toBe(40);
  expect(uploads(pool)).toEqual([[3, 5]]);
  expect(drawn(pool)).toEqual([3, 5]);
});

test("a live range over the end of the ring is uploaded in two parts", () => {
  const pool = newPool(10);
  spawn(pool, 8);
  pool.update(2);
  pool.update(0.1);
  // The resting ring begins at slot 8, so the five land in 8, 9, 0, 1 and 2.
  spawn(pool, 5);
  pool.update(0.1);
  expect(uploads(pool)).toEqual([
    [8, 2],
    [0, 3],
  ]);
  expect(drawn(pool)).toEqual([0, 10]);
  // Old particles between the two ends may still lie on the graphics card: the shader skips these slots.
  expect(pool.points.material.uniforms.uGap?.value.toArray()).toEqual([3, 8]);
});

test("a full ring gives up its oldest particles", () => {
  const pool = newPool(10);
  spawn(pool, 4, 9);
  // Six fill slots 4 to 9, then four replace the older ones in 0 to 3, which moves the start to 4.
  spawn(pool, 10, 5);
  expect([pool.count, pool.lo, pool.cur]).toEqual([10, 4, 4]);
  expect(pool.p.filter(({ life }) => life === 5)).toHaveLength(10);
  pool.update(0.1);
  expect(pool.sent).toBe(80);
});

test("the dead head of the range is dropped, the dead in its middle show nothing", () => {
  const pool = newPool(10);
  spawn(pool, 2, 0.1);
  spawn(pool, 1, 5);
  spawn(pool, 1, 0.1);
  spawn(pool, 1, 5);
  pool.update(0.2);
  pool.update(0.2);
  expect([pool.lo, pool.count]).toEqual([2, 3]);
  // Slot 3 died between two living ones: it stays in the range with size 0.
  expect([...pool.size.slice(0, 5)]).toEqual([0, 0, 1, 0, 1]);
});

test("after a clearing everything is uploaded once", () => {
  const pool = newPool(10);
  spawn(pool, 4);
  pool.update(0.1);
  pool.clear();
  expect([pool.idle, pool.points.visible, pool.cur]).toEqual([true, false, 4]);
  spawn(pool, 1);
  pool.update(0.1);
  // No ranges means the whole buffer: 10 slots of 8 numbers.
  expect([pool.sent, uploads(pool).length]).toEqual([80, 0]);
  pool.update(0.1);
  expect(pool.sent).toBe(8);
});
