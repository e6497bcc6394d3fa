import type { Browser } from "playwright-core";
import { openPage, watchForTrouble } from "../lib/browser";
import { enterGame } from "../lib/play";
import type { Served } from "../lib/serve";

/** Where fights are looked at: open ground in the valley's wilds, in a region and in a dungeon. */
const GROUNDS: [name: string, x: number, z: number][] = [
  ["the valley's wilds", -40, 60],
  ["the steppe", -2440, -20],
  ["the crypts", -999, 38],
];

/**
 * A boss pounds the ground, an arrow flies and a field burns, each begun by the game's own rules. Every frame is drawn a
 * second time without the effect: where it is, the picture's own points must differ. Answers what cannot be seen.
 */
async function unseen([x, z]: [number, number]): Promise<string[]> {
  const { dbg, game: g, renderer, scene, camera, drawFrame, THREE } = window.__tessmar;
  if (!dbg || !g || !drawFrame) return ["no game runs"];
  const EAST = Math.PI / 2; // beside the hero nothing lies below the picture
  type Spot = { x: number; y: number; z: number };
  const { fx } = g;
  const { width, height } = renderer.domElement;
  const pen = new OffscreenCanvas(width, height).getContext("2d", { willReadFrequently: true })!;
  const picture = (): Uint8ClampedArray => {
    drawFrame();
    pen.drawImage(renderer.domElement, 0, 0);
    return pen.getImageData(0, 0, width, height).data;
  };
  /** Of the places that lie in the picture, the share at which something changes it. */
  const shareSeen = (places: readonly Spot[]): number => {
    const withIt = picture();
    const drawn = scene.children.filter(({ name }) =>
      /^(ground effects|flames of spells|arrows in flight)$/.test(name),
    );
    const shown = drawn.map(({ visible }) => visible);
    for (const one of drawn) one.visible = false;
    const without = picture();
    drawn.forEach((one, i) => {
      one.visible = shown[i] === true;
    });
    let inside = 0;
    let seen = 0;
    for (const place of places) {
      const at = new THREE.Vector3(place.x, place.y, place.z).project(camera);
      const px = Math.round(((at.x + 1) / 2) * width);
      const py = Math.round(((1 - at.y) / 2) * height);
      if (px < 3 || py < 3 || px >= width - 3 || py >= height - 3) continue;
      inside++;
      let most = 0;
      for (let dx = -2; dx <= 2; dx++)
        for (let dy = -2; dy <= 2; dy++)
          for (let i = 4 * ((py + dy) * width + px + dx), end = i + 3; i < end; i++)
            most = Math.max(most, Math.abs(withIt[i]! - without[i]!));
      if (most > 24) seen++;
    }
    return inside ? seen / inside : 0;
  };
  const around = (at: Omit<Spot, "y">, radius: number): Spot[] =>
    Array.from({ length: 24 }, (_, i) => {
      const [px, pz] = [at.x + radius * Math.cos(i * 0.2618), at.z + radius * Math.sin(i * 0.2618)];
      return { x: px, y: g.world.heightAt(px, pz) + 0.1, z: pz };
    });

  await dbg.tpWait(x, z);
  await g.crossing;
  dbg.clearArea(60);
  dbg.god();
  dbg.time(0.5);
  const faults: string[] = [];
  const look = (what: string, begun: boolean, least: number, places: () => Spot[]): void => {
    if (!begun) return void faults.push(`${what} does not begin`);
    const share = shareSeen(places());
    if (share < least) faults.push(`${what} is seen at ${Math.round(100 * share)} % of its places`);
  };

  const boss = dbg.spawn("grul", 4, { angle: EAST });
  Object.assign(boss, { aggressive: true, target: g.me, state: "chase", slamCD: 0 });
  const pounds = await dbg.stepUntil(() => fx.rings.length > 0, 8, 0.05);
  dbg.step(0.5, 0.05);
  // The boss himself, and the hero, stand before some of it.
  look("a boss's ring", pounds, 0.7, () => around(boss.pos, 5.3));
  dbg.remove(boss);
  dbg.step(3, 0.1);

  const foe = dbg.target(dbg.spawn("urso_pardo", 5, { passive: true, angle: EAST }));
  foe.hp = foe.maxHp = 9999;
  dbg.equip("arco");
  dbg.give("flecha", 9);
  g.input.attack = true;
  const flies = await dbg.stepUntil(() => fx.projectiles.some(({ arrow, t }) => arrow && t > 0.08), 8, 0.02);
  g.input.attack = false;
  look("an arrow", flies, 1, () => fx.projectiles.filter(({ arrow }) => arrow).map(({ mesh }) => mesh.position));
  dbg.step(1, 0.1);

  dbg.learn("campo_de_fogo");
  dbg.reagents(9);
  dbg.skill("magia", 120);
  dbg.stats({ int: 120 });
  dbg.equip("cajado_nodoso");
  dbg.full();
  const before = g.fields.at(-1); // it may burn in the land that was left
  g.castSpell("campo_de_fogo");
  const burns = await dbg.stepUntil(() => g.fields.at(-1) !== before, 12, 0.05);
  dbg.step(0.3, 0.05);
  look("a burning field", burns, 0.7, () => around(g.fields.at(-1)!, 2.5));
  dbg.remove(foe);
  dbg.step(1, 0.1);
  return faults;
}

/** Whatever strikes the hero is seen, wherever he fights. */
export async function fightsSeen(browser: Browser, site: Served): Promise<string[]> {
  const page = await openPage(browser, { width: 800, height: 450, storage: { tessmar_quality: "baixo" } });
  const trouble: string[] = [];
  watchForTrouble(page, (line) => trouble.push(line));
  await enterGame(page, site.url);
  await page.evaluate(() => window.__tessmar.skipRender(true));
  for (const [name, x, z] of GROUNDS)
    for (const fault of await page.evaluate(unseen, [x, z] as [number, number])) trouble.push(`${name}: ${fault}`);
  await page.context().close();
  return trouble;
}
