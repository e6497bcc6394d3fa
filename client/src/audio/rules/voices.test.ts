/*
 * Checks the choice of the voice that gives way, and the loudness and side of a placed sound.
 */
import { expect, it } from "vitest";
import { loudnessAt, panAt, whoGivesWay } from "./voices";

const voice = (name: string, pri: number, t0: number) => ({ name, pri, t0 });
const hit = { name: "hit", pri: 2 };

// The columns are the playing voices, the limit per name, the limit overall, and the expected
// loser as an index into the voices.
it.each([
  ["nobody while there is room", [voice("step", 1, 0)], 3, 18, null],
  ["the oldest of its name", [voice("step", 1, 0), voice("hit", 2, 5), voice("hit", 2, 3)], 2, 18, 2],
  ["a delayed one counts from its start", [voice("hit", 2, 9), voice("hit", 2, 4)], 2, 18, 1],
  ["the least important of all", [voice("hurt", 3, 0), voice("step", 1, 4), voice("boom", 2, 1)], 3, 3, 1],
  ["the oldest of equals", [voice("boom", 2, 4), voice("zap", 2, 1), voice("roar", 3, 0)], 3, 3, 1],
  ["the first of a full tie", [voice("boom", 2, 1), voice("zap", 2, 1)], 3, 2, 0],
  ["the newcomer, when all matter more", [voice("hurt", 3, 0), voice("roar", 3, 0)], 3, 2, "refuse"],
] as const)("gives way: %s", (_, voices, max, maxVoices, loser) => {
  const answer = whoGivesWay(voices, hit, max, maxVoices);
  // `toBe` compares identity, so the very voice object must come back, not an equal copy.
  expect(answer).toBe(typeof loser === "number" ? voices[loser] : loser);
});

it("is loud near by, gone at its range, and to the side of the camera", () => {
  expect([0, 2.9, 32].map((d) => loudnessAt(d, 32))).toEqual([1, 1, 0]);
  // (32 − 20) / (32 − 3) squared is about 0.171.
  expect(loudnessAt(20, 32)).toBeCloseTo(0.171, 3);
  const facingSouth = { x: 0, z: 0, rx: -1, rz: 0, ok: true };
  // Right points to −x, so +x lies left: −20 / 23 × 0.75.
  expect(panAt(20, 0, 20, facingSouth)).toBeCloseTo(-0.652, 3);
  expect(Math.abs(panAt(0, 20, 20, facingSouth))).toBe(0);
});
