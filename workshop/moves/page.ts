import type { Creature } from "../../client/src/combat/types";
import { ITEMS, SPECIALS, SPELLS } from "../../client/src/data/index";
import type { ItemDef, SpellDef } from "../../client/src/data/types";
import type { Game } from "../../client/src/game/types";
import { tick } from "../../tools/scenes/one-frame";

/** Plays moves and spells in the running game, and draws exact moments of them. Loaded into its page by `../moves.ts`. */

const STEP = 0.02;
const MOMENTS = [0.04, 0.1, 0.18, 0.28, 0.42, 0.6, 0.85, 1.2];
const COLUMNS = 4;
/** What is cut out of the picture round the fight, px. */
const CELL = { width: 330, height: 262 };

/** One thing to look at. */
interface Show {
  /** Metres to whom it is done. */
  far?: number;
  /** What he is; a brown bear unless named. */
  foe?: string;
  play(game: Game, foe: Creature): void;
  /** Seconds after the beginning at which it becomes worth looking. */
  from?: number;
}

const { dbg, game, renderer, drawFrame } = window.__tessmar;
if (!dbg || !game) throw new Error("no game runs");

const weaponWith = (move: string): string =>
  Object.keys(ITEMS).find((id) => (ITEMS[id] as ItemDef).specials?.includes(move)) ?? "punhos";

const showMove = (id: string): Show => {
  const weapon = weaponWith(id);
  const item = ITEMS[weapon] as ItemDef;
  return {
    far: item.ranged ? 6 : id === "investida" ? 7 : 2.2,
    from: id === "investida" ? 0.16 : 0,
    play(g, foe) {
      dbg.equip(weapon);
      dbg.skill(item.skill ?? "luta", 100);
      if (item.ammo) dbg.give(item.ammo, 20);
      dbg.full();
      g.armSpecial(item.specials?.indexOf(id) ?? 0);
      if (SPECIALS[id]?.inst) return;
      // The blow that carries the move lands now.
      g.anim.attack = 0.4;
      g.anim.attackDur = 0.55;
      g.resolvePlayerHit(foe);
    },
  };
};

const showSpell = (id: string): Show => {
  const spell = SPELLS[id] as SpellDef;
  return {
    far: 5,
    from: spell.delay ? spell.delay - 0.3 : 0,
    play(g, foe) {
      dbg.equip("cajado_nodoso");
      dbg.skills({ magia: 120, avaliar: 100 });
      dbg.learn(id);
      dbg.reagents(5);
      dbg.full();
      if (spell.target === "pet") {
        g.befriend(foe);
        foe.die(null);
        for (let t = 0; t < 3; t += STEP) tick(STEP);
      }
      g.castSpell(id);
      // Between two lands the game stands still, and a cast would never end.
      for (let t = 0; g.cast && t < 5; t += STEP) tick(STEP);
    },
  };
};

const SHOWS: Record<string, Show> = {
  ...Object.fromEntries(Object.keys(SPECIALS).map((id) => [id, showMove(id)])),
  ...Object.fromEntries(Object.keys(SPELLS).map((id) => [id, showSpell(id)])),
  conjurando: {
    far: 5,
    play(g, foe) {
      dbg.learn("raio_energia");
      dbg.reagents(5);
      dbg.full();
      g.target = foe;
      g.castSpell("raio_energia");
    },
  },
  /** One wolf for each state, in two rows: bleeding, poisoned, stunned; paralysed, slowed, disarmed. */
  estados: {
    foe: "lobo",
    far: 3.4,
    play(g) {
      const dot = { t: 9, dps: 0 };
      const states = [{ bleed: dot }, { poison: dot }, { stun: 9 }, { para: 9 }, { slow: 9 }, { disarm: 9 }];
      states.forEach((state, i) => {
        const wolf = dbg.spawn("lobo", 1, { passive: true });
        const [x, z] = [g.pos.x + 1.2 + (i % 3) * 2.2, g.pos.z - 1.4 + Math.floor(i / 3) * 2.8];
        wolf.pos.set(x, g.world.heightAt(x, z), z);
        wolf.rotY = 0;
        wolf.status = { ...state };
      });
      dbg.remove(g.target as Creature);
    },
  },
  pancada: { foe: "grul", far: 3, from: 0.7, play: (_, boss) => boss.bossSlam() },
  sopro_fogo: { foe: "dragao", far: 7, from: 0.7, play: breathe },
  sopro_gelo: { foe: "wyrm_geada", far: 7, from: 0.7, play: breathe },
  ...Object.fromEntries(
    ["bola_de_fogo", "raio", "raio_energia", "envenenar", "paralisar"].map((id): [string, Show] => [
      `lich_${id}`,
      { foe: "lich", far: 6, play: (g, lich) => g.creatureCast(lich, g.me, id) },
    ]),
  ),
};

function breathe(g: Game, dragon: Creature): void {
  dragon.target = g.me;
  dragon.breathAttack();
  dragon.target = null;
}

/** Draws one frame. Answers its draw calls. */
function draw(): number {
  drawFrame?.();
  return renderer.info.render.calls;
}

// Whom the player aims at would lie in a ring of his own.
game.ring.removeFromParent();

const settle = (): void => {
  // Fields burn by the page's clock.
  for (const { fire } of game.fields) for (const flame of fire ?? []) flame.removeFromParent();
  for (let i = 0; i < 60; i++) game.fx.update(0.2);
};

export interface Shown {
  /** A data address of the picture. */
  picture: string;
  /** The most that was there at once. */
  calls: number;
  particles: number;
  pieces: number;
}

const pieces = ({ fx }: Game): number =>
  [fx.slashes, fx.sprites, fx.decals, fx.circles, fx.projectiles, fx.rings, fx.flashes].reduce(
    (n, l) => n + l.length,
    0,
  );

/** Plays one show at the given hours, and draws its moments one row under the other. */
async function show(name: string, hours: number[], [px, pz]: [number, number]): Promise<Shown> {
  const { foe: type = "urso_pardo", far = 2.2, from = 0, play } = SHOWS[name] as Show;
  const g = game!;
  const sheet = document.createElement("canvas");
  const rows = Math.ceil(MOMENTS.length / COLUMNS);
  sheet.width = CELL.width * COLUMNS;
  sheet.height = CELL.height * rows * hours.length;
  const pen = sheet.getContext("2d")!;
  const most = { calls: 0, particles: 0, pieces: 0 };
  for (const [h, hour] of hours.entries()) {
    dbg!.cleanup();
    dbg!.newChar("guerreiro");
    // The first journey to another land may end where it began: it was still being built.
    for (let tries = 0; tries < 3 && Math.hypot(g.pos.x - px, g.pos.z - pz) > 2; tries++) await dbg!.tpWait(px, pz);
    await g.crossing; // until it ends, the game stands still
    dbg!.clearArea(60);
    dbg!.stats({ str: 100, int: 120 });
    dbg!.god();
    dbg!.clearCD();
    g.castCD = 0;
    g.rotY = Math.PI / 2;
    const foe = dbg!.target(dbg!.spawn(type, far, { passive: true }));
    foe.hp = foe.maxHp = 9999;
    foe.status.para = 2;
    foe.rotY = -Math.PI / 2;
    foe.castCD = foe.slamCD = foe.breathCD = 999;
    dbg!.time(hour / 24);
    for (let i = 0; i < 40; i++) tick(0.05);
    foe.pos.set(px + far, g.world.heightAt(px + far, pz), pz);
    foe.status = {};
    settle();
    dbg!.time(hour / 24);
    g.rotY = Math.PI / 2;
    const still = draw();
    const { random } = Math;
    Math.random = () => 0.001;
    g.__god = true;
    play(g, foe);
    // Whoever is struck stays where he is: the eye compares.
    for (let t = 0; t < from; t += STEP) tick(STEP);
    let t = 0;
    MOMENTS.forEach((moment, i) => {
      for (; t < moment - 1e-6; t += STEP) tick(STEP);
      const calls = draw();
      most.calls = Math.max(most.calls, calls - still);
      most.particles = Math.max(most.particles, g.fx.add.count + g.fx.norm.count);
      most.pieces = Math.max(most.pieces, pieces(g));
      const { width, height } = renderer.domElement;
      const sx = Math.min(width - CELL.width, width / 2 - CELL.width / 2 + far * 18);
      const x = (i % COLUMNS) * CELL.width;
      const y = (h * rows + Math.floor(i / COLUMNS)) * CELL.height;
      pen.drawImage(
        renderer.domElement,
        sx,
        height / 2 - CELL.height / 2 - 20,
        CELL.width,
        CELL.height,
        x,
        y,
        CELL.width,
        CELL.height,
      );
      pen.fillStyle = "#fff";
      pen.fillText(`${name} ${hour} h  ${(from + moment).toFixed(2)} s`, x + 5, y + 12);
    });
    Math.random = random;
    dbg!.remove(foe);
    settle();
  }
  return { picture: sheet.toDataURL("image/png"), ...most };
}

export interface Crowd {
  still: number;
  /** The most draw calls above the still square. */
  calls: number;
  /** What the second time made anew. */
  made: string;
  picture: string;
}

/** Forty effects at once in the town square, twice. */
function crowd(): Crowd {
  const g = game!;
  const { fx } = g;
  dbg!.tp(0, 6);
  dbg!.time(0.5);
  for (let i = 0; i < 20; i++) tick(0.05);
  settle();
  const still = draw();
  const memory = () => {
    const { geometries, textures } = renderer.info.memory;
    return { geometries, textures, programs: renderer.info.programs?.length ?? 0 };
  };
  let calls = 0;
  let picture = "";
  const volley = () => {
    const at = (i: number) => ({
      x: g.pos.x + Math.cos(i * 2.4) * (1 + i * 0.12),
      y: g.pos.y,
      z: g.pos.z + Math.sin(i * 2.4) * (1 + i * 0.12),
    });
    let n = 0;
    const times = (count: number, make: (p: { x: number; y: number; z: number }) => unknown) => {
      for (let i = 0; i < count; i++) make(at(n++));
    };
    times(8, (p) => fx.lightning(p.x, p.y, p.z));
    times(8, (p) => fx.specialFx("esmagador", p, n));
    times(6, (p) => fx.explode(p.x, p.y, p.z));
    times(6, (p) => fx.healFx(p.x, p.y, p.z, undefined, true));
    times(4, (p) => fx.castCircle?.({ pos: p }, 0x9ad8ff, 1));
    times(4, (p) =>
      fx.projectile({
        from: p,
        to: { x: p.x + 9, y: p.y + 1, z: p.z },
        speed: 8,
        color: 0xff7a22,
        trail: 0xff7a22,
        style: "fire",
      }),
    );
    times(4, (p) => fx.groundRing(p.x, p.y, p.z, 3, 0xff2222, 1));
    for (let i = 0; i < 12; i++) {
      fx.update(0.04);
      const now = draw();
      if (now - still > calls) {
        calls = now - still;
        picture = renderer.domElement.toDataURL("image/png");
      }
    }
    settle();
    draw();
  };
  volley();
  const before = memory();
  volley();
  const after = memory();
  const made = (["geometries", "textures", "programs"] as const).map((k) => `${after[k] - before[k]} ${k}`).join(", ");
  return { still, calls, made, picture };
}

declare global {
  interface Window {
    moves?: { names: string[]; show: typeof show; crowd: typeof crowd };
  }
}

window.moves = { names: Object.keys(SHOWS), show, crowd };
