import sharp from "sharp";
import type { Visitor } from "../lib/visitors/types";
import { clickOn, until } from "../lib/visitors/visit";

/** What every browser must let a player do, with real keys and clicks. */

/** Longest wait for one title. The first start bakes all textures, on a busy machine in software. */
const TITLE_MS = 120_000;

/** Starts the game, and answers how long the title took. */
export async function startTitle(visitor: Visitor, url: string): Promise<number> {
  const start = performance.now();
  await visitor.goTo(url);
  const state = () => {
    const told = document.querySelector("#loading.fail .ld-quote, .pnotice p")?.textContent;
    if (told) throw new Error(`the page says: ${told}`);
    return document.querySelector("#title:not(.hidden) .tgo, #title:not(.hidden) .tplay")
      ? ""
      : `${document.querySelector("#loading .ld-step")?.textContent} ${document.querySelector("#loading .ld-bar span")?.textContent}`;
  };
  for (let step = "?"; step; ) {
    step = await visitor.run(state);
    if (step && performance.now() - start > TITLE_MS) throw new Error(`no title after ${TITLE_MS / 1000} s: ${step}`);
  }
  return performance.now() - start;
}

/** Whether the middle of the window shows more than one flat colour. The page draws for this alone. */
async function isDrawn(visitor: Visitor): Promise<boolean> {
  await visitor.run(async () => {
    window.__tessmar.skipRender(false);
    for (let i = 0; i < 3; i++) await new Promise(requestAnimationFrame);
  });
  const picture = sharp(await visitor.picture());
  await visitor.run(() => void window.__tessmar.skipRender(true));
  const { width, height } = await picture.metadata();
  const [left, top] = [Math.round(width * 0.3), Math.round(height * 0.3)];
  const middle = picture.extract({ left, top, width: left, height: top }).removeAlpha().raw();
  const bytes = await middle.toBuffer();
  const seen = new Set<number>();
  for (let i = 0; i < bytes.length; i += 3) seen.add(bytes.readUIntBE(i, 3));
  return seen.size > 50;
}

async function enter(visitor: Visitor, button: string): Promise<void> {
  await visitor.run(() => {
    window.__tessmar.skipRender(true); // in software each frame takes long, and every key would wait for one
    // Without this the game would look for a server at the page's own address.
    const field = document.querySelector<HTMLInputElement>("#title [data-server]");
    if (field) field.value = "";
  });
  await clickOn(visitor, button);
  await until(visitor, "the game runs", () => !!window.__tessmar.game);
}

/** Whether his hands can do something, tried again and again: on a busy machine frames take long. */
async function manages(visitor: Visitor, act: () => Promise<void>, done: () => boolean): Promise<boolean> {
  for (let tries = 0; tries < 60; tries++) {
    await act();
    if (await visitor.run(done)) return true;
  }
  return false;
}

const uncovered = (): boolean => !document.querySelector("#travessia")?.checkVisibility({ opacityProperty: true });
const bagStands = (): boolean => !!document.querySelector("#panel:not(.hidden) .pwin");
const bagGone = (): boolean => !document.querySelector("#panel:not(.hidden) .pwin");

/** A player's first evening, and the next morning. Answers what was wrong. */
export async function journey(visitor: Visitor, url: string, starts: number): Promise<string[]> {
  const faults: string[] = [];
  const expect = (what: string, holds: boolean) => void (holds || faults.push(what));
  const times: number[] = [];
  for (let i = 0; i < starts; i++) {
    times.push(await startTitle(visitor, url));
    await visitor.run((quality) => localStorage.setItem("tessmar_quality", quality), i % 2 ? "medio" : "baixo");
  }
  console.log(`  titles after ${times.map((ms) => (ms / 1000).toFixed(1)).join(", ")} s`);

  await clickOn(visitor, "#title .tname input");
  await visitor.type("Aurora");
  await clickOn(visitor, '#title [data-template="guerreiro"]');
  await enter(visitor, "#title .tgo");
  const nameOf = () => window.__tessmar.game?.state.name;
  expect("the hero has his name", (await visitor.run(nameOf)) === "Aurora");

  await visitor.run(() => {
    const { game } = window.__tessmar;
    Object.assign(window, { from: game?.pos.clone() });
  });
  const walked = () => {
    const { from, __tessmar } = window as typeof window & { from: { x: number; z: number } };
    const { x = 0, z = 0 } = __tessmar.game?.pos ?? {};
    return Math.hypot(x - from.x, z - from.z) > 1;
  };
  expect("he walks", await manages(visitor, () => visitor.hold("w", 500), walked));

  await visitor.run(() => {
    const { dbg, game } = window.__tessmar;
    dbg?.tp(-40, 60); // nobody fights in the town
    dbg?.god();
    dbg?.skills(90);
    const wolf = dbg?.spawn("lobo", 1.5);
    if (game && wolf) game.target = wolf;
    Object.assign(window, { wolf });
  });
  const isDead = () => !(window as typeof window & { wolf: { alive: boolean } }).wolf.alive;
  expect("he kills a wolf", await manages(visitor, () => visitor.hold(" ", 1000), isDead));

  expect("the bag opens", await manages(visitor, () => visitor.type("i"), bagStands));
  expect("the bag is drawn", await isDrawn(visitor));
  expect("the bag closes", await manages(visitor, () => visitor.type("i"), bagGone));

  await visitor.run(() => {
    const { dbg, game } = window.__tessmar;
    const gate = game?.world.interactables.find(({ label }) => label.includes("Costa"));
    if (gate) dbg?.tp(gate.x + 1.5, gate.z);
  });
  const abroad = () => {
    const { dbg, game } = window.__tessmar;
    return !game?.crossing && dbg?.areas().join() === "coast";
  };
  expect("he goes to another land", await manages(visitor, () => visitor.hold("e", 500), abroad));
  await until(visitor, "the land is uncovered", uncovered);
  expect("that land is drawn", await isDrawn(visitor));
  const gold = await visitor.run(() => {
    const { game } = window.__tessmar;
    if (!game) return 0;
    game.state.gold += 77;
    game.save();
    return game.state.gold;
  });

  await startTitle(visitor, url);
  await enter(visitor, "#title .tplay");
  const found = await visitor.run(() => {
    const { game, dbg } = window.__tessmar;
    return [game?.state.name, game?.state.gold, dbg?.areas().join()];
  });
  expect(`he is found again where he was, and not as "${found}"`, found.join() === `Aurora,${gold},coast`);
  return faults;
}
