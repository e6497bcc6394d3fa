import { Box3, Vector3 } from "three";
import { groundDist } from "../../../../base/distance";
import { creatureTier, MONSTERS, SKIN } from "../../../../data/index";
import type { Game } from "../../../../game/types";
import { ANIMAL_RIGS } from "../../../../models/rig/names";
import { MAX_SLOPE, VALLEY_HALF } from "../../../../world/terrain/bands";
import { AREAS } from "../../../../world/terrain/valley";
import type { RandomMode } from "../../../types";
import { openField } from "../../fixtures/field";
import { checksOf } from "../../registry";
import { onEnd, swap } from "../../undo";

const check = checksOf("mundo");
const rule = checksOf("mundo", { headless: true });

check(123, "relevo finito e áreas dentro do mundo", (a, { g }) => {
  for (let x = -VALLEY_HALF; x <= VALLEY_HALF; x += 20)
    for (let z = -VALLEY_HALF; z <= VALLEY_HALF; z += 20) a.finite(g.world.heightAt(x, z), `h(${x},${z})`);
  for (const [key, { x, z }] of Object.entries(AREAS))
    a.ok(Math.abs(x) < VALLEY_HALF && Math.abs(z) < VALLEY_HALF, `área ${key}`);
  a.gt(g.world.nodes.length, 50, "recursos");
  a.gt(g.creatures.length, 10, "criaturas");
});

rule(124, "todas as criaturas surgem, se animam e morrem sem erro", (a, d) => {
  openField(d);
  d.god();
  for (const type of Object.keys(MONSTERS)) {
    const creature = d.spawn(type, 6, { passive: true });
    d.step(0.3);
    a.ok(creature.model.root.parent, `${type} na cena`);
    creature.die(d.g.me);
    d.step(0.3);
    d.remove(creature);
  }
  d.god(false);
});

rule(125, "ciclo dia/noite avança", (a, d) => {
  const before = d.g.state.dayTime;
  d.step(5);
  a.ok(d.g.state.dayTime !== before, "a hora andou");
});

rule(152, "passo longo (quadro lento ou rolamento) é dividido e não atravessa obstáculos", (a, d) => {
  const { g } = d;
  d.tp(-40, 60);
  g.mount = null;
  const { x, z } = g.pos;
  const obstacle = g.world.grid.add(x + 2, z, 0.6, "teste");
  onEnd(() => {
    obstacle.on = false;
  });
  g.tryMove(4, 0);
  a.lt(g.pos.x - x, 1.4, `parou antes do obstáculo: ${(g.pos.x - x).toFixed(2)} m`);
  obstacle.on = false;
  g.pos.x = x;
  g.pos.z = z;
  g.tryMove(4, 0);
  a.near(g.pos.x - x, 4, 0.05, "sem obstáculo anda o passo inteiro");
});

/** The steepest rise along a straight line, metres a metre. */
function steepest({ world }: Game, x0: number, z0: number, x1: number, z1: number): number {
  const piece = Math.hypot(x1 - x0, z1 - z0) / 200;
  let last = world.heightAt(x0, z0);
  let most = 0;
  for (let i = 1; i <= 200; i++) {
    const h = world.heightAt(x0 + ((x1 - x0) * i) / 200, z0 + ((z1 - z0) * i) / 200);
    most = Math.max(most, (h - last) / piece);
    last = h;
  }
  return most;
}

/** Walks south until something holds the player for nine moves in a row. */
function walkSouth(game: Game, x: number): number {
  game.pos.set(x, game.world.heightAt(x, 60), 60);
  let stuck = 0;
  for (let i = 0; i < 1200 && game.pos.z < 180 && stuck <= 8; i++) {
    const { z } = game.pos;
    game.tryMove(0, 0.3);
    stuck = game.pos.z - z < 0.05 ? stuck + 1 : 0;
  }
  return game.pos.z;
}

rule(
  153,
  "estrada sul e passagem do desfiladeiro: sem degrau invisível (antes travava em z ≈ 98); emendas do relevo contínuas",
  (a, d) => {
    const { g } = d;
    d.god();
    if (g.mount) g.toggleMount();
    for (const x of [-20, -10, 0, 10, 20])
      a.lt(steepest(g, x, 80, x, 115), MAX_SLOPE, `entrada do desfiladeiro em x=${x}: sem degrau`);
    for (const [dx, dz] of [
      [0, 1],
      [1, 0],
      [-1, 0],
      [0, -1],
    ] as const)
      a.lt(
        steepest(g, dx * 22, dz * 22, dx * 40, dz * 40),
        MAX_SLOPE,
        `estrada saindo da vila (${dx}, ${dz}): sem degrau no início do sulco`,
      );
    for (const x of [-12, 0, 2.5, 12]) {
      const z = walkSouth(g, x);
      a.gt(z, 175, `passagem sul em x=${x}: chega a z=${Math.round(z)}`);
    }
    d.god(false);
    d.tp("town");
  },
);

rule(404, "noite: a Visão Noturna clareia de verdade (luz e alcance da vista como fim de tarde)", (a, d) => {
  const { g } = d;
  const look = (sight: number) => {
    g.status.light = sight;
    for (let i = 0; i < 12; i++) d.step(0.25, 0.25);
    const fog = g.scene.fog as { far?: number } | null;
    return { sun: g.sun.intensity, hemi: g.hemi.intensity, far: fog?.far ?? 0 };
  };
  d.tp("town");
  d.time(0.9);
  const dark = look(0);
  const bright = look(300);
  a.gt(bright.sun, dark.sun + 1, "lua mais forte com a magia");
  a.gt(bright.hemi, dark.hemi, "luz ambiente maior");
  a.gt(bright.far, dark.far + 25, "enxerga mais longe");
  g.status.light = 0;
  d.time(0.32);
  d.step(0.3, 0.3);
});

rule(208, "lich conjura raio, raio de energia, veneno e paralisia; Reflexo devolve o feitiço", async (a, d) => {
  const { g } = d;
  openField(d, 60);
  d.stat("str", 100);
  d.full();
  d.time(0.5);
  const lich = d.spawn("lich", 8, { passive: true });
  lich.castCD = 1e9;
  /** Health lost to one of its spells. */
  const lostTo = async (spell: string, mode: RandomMode = "seed:5", seconds = 1.2): Promise<number> => {
    d.full();
    g.status = { buffs: [] };
    const { hp } = g.state;
    await d.withRng(mode, () => {
      g.creatureCast(lich, g.me, spell);
      d.step(seconds);
    });
    return hp - g.state.hp;
  };
  a.gt(await lostTo("raio"), 0, "raio feriu");
  a.gt(await lostTo("raio_energia"), 0, "raio de energia feriu");
  await lostTo("envenenar");
  a.ok(g.status.poison, "envenenou");
  d.skill("resistencia", 0);
  await lostTo("paralisar", "lucky", 0.6);
  a.gt(g.status.para ?? 0, 0, "paralisou");

  d.full();
  g.status = { buffs: [], reflect: 30 };
  const [lichHp, hp] = [lich.hp, g.state.hp];
  await d.withRng("seed:5", () => {
    g.creatureCast(lich, g.me, "raio");
    d.step(1);
  });
  a.lt(lich.hp, lichHp, "Reflexo feriu o lich");
  a.eq(g.status.reflect, 0, "Reflexo consumido");
  a.near(g.state.hp, hp, 2, "jogador ileso");
  d.remove(lich);
  d.full();
  g.status = { buffs: [] };

  d.spawn("lich", 9).castCD = 0;
  let casts = 0;
  const { creatureCast } = g;
  swap(g, "creatureCast", function (this: Game, ...args: Parameters<typeof creatureCast>) {
    casts++;
    return creatureCast.apply(this, args);
  });
  await d.withRng("seed:9", () => d.stepUntil(() => casts > 0, 6));
  a.gt(casts, 0, "lich conjurou por conta própria");
});

const BANDS = ["lobo", "aranha", "pantera", "goblin", "urso_pardo", "orc", "esqueleto", "zumbi"];
const LONERS = ["javali", "goblin_batedor"];

check(
  295,
  "A11: faixa 20–35 no vale — javali (modelo próprio) e goblin batedor solitário em zonas a 75–125 m, em lugar pisável e longe dos bandos",
  (a, d) => {
    const { g } = d;
    const { world } = g;
    const valley = world.spawnZones.filter(({ region }) => !region);
    const zonesOf = (...types: string[]) => valley.filter(({ type }) => types.includes(type));
    a.gt(zonesOf("javali").length, 1, "zonas de javali");
    a.gt(zonesOf("goblin_batedor").length, 2, "zonas de batedor");
    a.ok(
      zonesOf("goblin_batedor").every(({ count }) => count === 1),
      "batedor sozinho (1 por zona)",
    );
    const { javali, cervo, lobo } = MONSTERS;
    a.ok(javali?.model === "boar" && ANIMAL_RIGS["boar"]?.file === "javali", "modelo próprio");
    a.ok(!javali?.tint, "sem tinta de reuso");
    for (const type of LONERS) {
      const def = MONSTERS[type]!;
      a.ok(def.level >= 20 && def.level <= 35 && creatureTier(def) === 1, `${type}: nível ${def.level}, T1`);
      a.ok(def.aggro > 0 && !def.passive, `${type}: hostil`);
    }
    const tame = (def: typeof javali): number => def?.tame?.min ?? 0;
    a.ok(SKIN["javali"] && tame(javali) > tame(cervo) && tame(javali) < tame(lobo), "esfola-se e doma-se");
    a.eq(javali?.tame?.slots ?? 1, 1, "uma vaga");

    const bands = zonesOf(...BANDS);
    for (const zone of zonesOf(...LONERS)) {
      const far = groundDist(zone, AREAS.town);
      a.ok(far >= 70 && far <= 130, `${zone.type} a ${Math.round(far)} m da vila`);
      for (const band of bands) a.gt(groundDist(zone, band) - zone.r - band.r, 5, `${zone.type} perto de ${band.type}`);
    }
    const living = [...g.creatures, ...(g.offlineWild ?? [])].filter(
      (one) => LONERS.includes(one.type) && one.alive && one.zone && !one.isPet,
    );
    const due = zonesOf(...LONERS).reduce((sum, { count }) => sum + count, 0);
    a.eq(living.length, due, "todas nasceram");
    for (const { type, home } of living) {
      const h = (dx: number, dz: number): number => world.heightAt(home.x + dx, home.z + dz);
      const slope = Math.hypot(h(1, 0) - h(-1, 0), h(0, 1) - h(0, -1)) / 2;
      a.ok(
        h(0, 0) > 0.3 && !world.isWater(home.x, home.z) && slope < MAX_SLOPE,
        `${type}: altura ${h(0, 0).toFixed(1)}, encosta ${slope.toFixed(2)}`,
      );
      a.gt(Math.hypot(home.x, home.z), 34, `${type} fora da vila`);
    }
    const bodyOf = (type: string, ahead: number) => {
      const creature = d.spawn(type, ahead, { passive: true });
      const { root } = creature.model;
      root.rotation.set(0, 0, 0);
      root.updateMatrixWorld(true);
      const size = new Box3().setFromObject(root).getSize(new Vector3());
      d.remove(creature);
      return { height: size.y, room: size.x * size.y * size.z };
    };
    const [boar, bear] = [bodyOf("javali", 6), bodyOf("urso_pardo", 9)];
    a.ok(boar.height > 0.9 && boar.height < 1.15, `javali de ${boar.height.toFixed(2)} m`);
    a.lt(boar.room, 0.8 * bear.room, "javali menor que o urso");
  },
);
