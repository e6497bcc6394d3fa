import { afterEach, expect, test } from "vitest";
import { groundDist } from "../../base/distance";
import { makeRng } from "../../base/random";
import { startHeadless } from "../../start/headless/start-headless";
import { worldSpawnZones } from "../../world/rules/spawn";
import { cryptWalkable } from "../../world/terrain/dungeons/crypt";
import { freeWay } from "../../world/terrain/dungeons/free-way";
import { masmorraWalkable } from "../../world/terrain/dungeons/levels";
import { REGIONS } from "../../world/terrain/frames";

let running: ReturnType<typeof startHeadless> | undefined;
afterEach(() => running?.stop());

const PLACES = [
  ["dungeon", cryptWalkable],
  ["covas", masmorraWalkable],
  ["forja", masmorraWalkable],
  ["sepulcro", masmorraWalkable],
] as const;

test.each(PLACES)("in %s everybody finds home again", (key, floor) => {
  const random = makeRng(7);
  running = startHeadless({ zones: worldSpawnZones(() => true).filter(({ region }) => region === key), random });
  const { game, play } = running;
  const { cx, cz, half } = REGIONS[key]!;
  game.placePlayer(cx, cz);
  game.setHidden(true);
  game.status.invis = 999;
  for (const creature of game.creatures) {
    let at = creature.home;
    for (let tries = 0; tries < 200; tries++) {
      const point = { x: cx + (2 * random() - 1) * half, z: cz + (2 * random() - 1) * half };
      if (!floor(point.x, point.z)) continue;
      at = creature.pos.clone().set(point.x, 0, point.z);
      break;
    }
    creature.pos.copy(at);
    creature.state = "return";
  }
  play(60, 0.1);
  const lost = game.creatures.filter((one) => !one.decor && (one.state === "return" || !floor(one.pos.x, one.pos.z)));
  expect([game.creatures.length > 10, lost.map(({ type }) => type)]).toEqual([true, []]);
});

test("a goblin comes round the corner, and notices nobody through the rock", () => {
  running = startHeadless({ random: makeRng(3) });
  const { game, play } = running;
  // Two passages of the mine, a wall apart.
  game.placePlayer(3866, -22);
  const goblin = game.newCreature("goblin", { pos: { x: 3878, z: -6 } });
  game.creatures.push(goblin);
  expect(freeWay(masmorraWalkable, game.world.grid, goblin.pos, game.pos)).toBe(false);
  goblin.aggressive = true;
  goblin.def = { ...goblin.def, aggro: 40 };
  play(3);
  expect(goblin.state).toBe("idle");
  goblin.takeDamage(1, game.me);
  play(12);
  expect(groundDist(goblin.pos, game.pos)).toBeLessThan(3);
});
