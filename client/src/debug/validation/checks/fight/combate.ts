import { sleep } from "../../../../base/clock";
import { groundDist } from "../../../../base/distance";
import type { Creature } from "../../../../combat/types";
import {
  ITEMS,
  itemName,
  MATS,
  MELEE_MANA,
  MONSTERS,
  mobReach,
  RECIPES,
  RIPOSTE_CD,
  recipeFor,
  SPECIALS,
  VENDORS,
} from "../../../../data/index";
import { newCharacter } from "../../../../game/rules/creation";
import type { Game } from "../../../../game/types";
import { openField, specialSetup, target } from "../../fixtures/field";
import { ownPet, standEast } from "../../fixtures/pets";
import { checksOf } from "../../registry";

const check = checksOf("combate");
const rule = checksOf("combate", { headless: true });

/** How deep the player stands in a creature's body: 1 is its edge, less is inside. */
function inBody({ pos }: Game, creature: Creature): number {
  const [dx, dz] = [pos.x - creature.pos.x, pos.z - creature.pos.z];
  const [s, c] = [Math.sin(creature.rotY), Math.cos(creature.rotY)];
  return ((dx * s + dz * c) / (creature.body + 0.35)) ** 2 + ((dx * c - dz * s) / (creature.radius + 0.35)) ** 2;
}

/** Stands still, turned toward the player by so much more. */
function freeze(game: Game, creature: Creature, turn = 0): void {
  Object.assign(creature, { state: "idle", aggressive: false, target: null });
  creature.status.para = 99;
  creature.rotY = Math.atan2(game.pos.x - creature.pos.x, game.pos.z - creature.pos.z) + turn;
}

rule(
  35,
  "corpo a corpo sem fundir os corpos: aproximação para no focinho, andar contra o bicho não atravessa (de frente e de lado)",
  async (a, d) => {
    const { g } = d;
    d.god();
    openField(d, 40);
    const wolf = d.target(d.spawn("lobo", 7));
    freeze(g, wolf);
    g.input.attack = true;
    let least = Infinity;
    await d.withRng("lucky", () => {
      for (let i = 0; i < 40; i++) {
        d.step(0.1);
        least = Math.min(least, inBody(g, wolf));
      }
    });
    g.input.attack = false;
    const apart = groundDist(g.pos, wolf.pos);
    a.ok(least >= 0.98, `nunca entrou no corpo do lobo: ${least.toFixed(2)}`);
    a.lt(apart, 2.7, `chegou perto para bater: ${apart.toFixed(2)} m`);
    a.gt(apart, wolf.body + 0.3, `parou fora do focinho: ${apart.toFixed(2)} m, corpo ${wolf.body.toFixed(2)} m`);
    a.lt(wolf.hp, wolf.maxHp, "acertou o lobo");
    d.remove(wolf);

    for (const [turn, side] of [
      [0, "de frente"],
      [Math.PI / 2, "de lado"],
    ] as const) {
      openField(d, 40);
      const horse = d.spawn("cavalo", 3, { passive: true });
      freeze(g, horse, turn);
      least = Infinity;
      for (let i = 0; i < 25; i++) {
        const away = groundDist(horse.pos, g.pos) || 1;
        g.input.jx = (horse.pos.x - g.pos.x) / away;
        g.input.jz = (horse.pos.z - g.pos.z) / away;
        d.step(0.1);
        least = Math.min(least, inBody(g, horse));
      }
      Object.assign(g.input, { jx: 0, jz: 0 });
      a.ok(least >= 0.97, `${side}: não atravessou o cavalo (${least.toFixed(2)})`);
      d.remove(horse);
    }
    const snake = MONSTERS.serpente_lodo;
    a.ok(snake && mobReach(snake) > (snake.range ?? 0) + 0.45, "serpente comprida ataca de onde o focinho alcança");
    d.god(false);
  },
);

rule(36, "fórmulas: acerto, velocidade e dano", (a, d) => {
  const { g } = d;
  a.near(g.hitChance(100, 100), 0.5, 0.001, "iguais = 50%");
  a.near(g.hitChance(0, 100), 20 / 240, 0.001, "0 vs 100");
  const delay = (stamina: number) => {
    g.state.stam = stamina;
    return g.swingDelay();
  };
  const [slow, fast] = [delay(0), delay(200)];
  a.lt(fast, slow, "stamina acelera");
  a.ok(fast >= 0.45 && slow <= 3, "limites 0,45–3s");
  d.skill("taticas", 0);
  const plain = g.dmgMult();
  d.skill("taticas", 100);
  a.gt(g.dmgMult(), plain, "Táticas aumenta dano");
});

rule(37, "Aparar exige escudo (ou arma de duas mãos)", (a, d) => {
  d.skill("defesa", 100);
  d.g.unequip("shield");
  d.equip("espada_larga");
  a.eq(d.g.parryChance(), 0, "sem escudo");
  d.equip("escudo_redondo");
  a.gt(d.g.parryChance(), 0, "com escudo");
});

rule(38, "armadura de metal colorido protege mais", (a, d) => {
  d.equip("cota_malha");
  const iron = d.g.armor();
  d.g.unequip("chest");
  d.equip("cota_malha", { mat: "valorita" });
  a.gt(d.g.armor(), iron, "valorita protege mais que ferro");
});

rule(39, "matar criatura: corpo com saque, fama e ganho de skill", async (a, d) => {
  const { g } = d;
  openField(d);
  d.equip("espada_larga");
  d.skills({ espadas: 100, taticas: 100 });
  d.stat("str", 100);
  d.god();
  const goblin = d.target(d.spawn("goblin", 1.6));
  const { fame } = g.state;
  g.input.attack = true;
  await d.stepUntil(() => !goblin.alive, 30);
  g.input.attack = false;
  a.ok(!goblin.alive, "goblin morreu");
  a.ok(
    g.corpses.some((corpse) => corpse.c === goblin),
    "corpo criado",
  );
  a.ok(g.state.fame >= fame, "fama");
  a.ok((g.state.kills ?? 0) >= 1, "abates");
});

rule(40, "arco gasta flechas; sem munição não atira", async (a, d) => {
  const { g } = d;
  openField(d);
  d.equip("arco");
  d.skill("arquearia", 100);
  d.god();
  g.removeItem("flecha", 999);
  d.give("flecha", 5);
  d.target(d.spawn("troll", 6, { passive: true }));
  g.input.attack = true;
  await d.stepUntil(() => g.countItem("flecha") === 0, 20);
  d.step(2);
  g.input.attack = false;
  a.eq(g.countItem("flecha"), 0, "flechas gastas");
  a.ok(d.logHas("Sem flecha"), "aviso de munição");
});

rule(55, "Golpe das Sombras: o monstro procura ali e não se cura voltando para casa", (a, d) => {
  const { g } = d;
  specialSetup(d, "adaga");
  const troll = d.spawn("troll", 2);
  Object.assign(troll, { aggressive: true, maxHp: 5000, hp: 2000, target: g.me, state: "chase" });
  d.step(0.1);
  g.setHidden(true, "sombra");
  d.step(0.2);
  a.eq(troll.state, "search", "procurando");
  d.step(3, 0.1);
  a.lt(troll.hp, 2100, "sem regenerar enquanto procura");
  g.setHidden(false);
  d.step(0.3);
  a.eq(troll.state, "chase", "achou de novo");
  a.ok(troll.target === g.me, "mira o jogador");
  g.setHidden(true, "sombra");
  d.step(4.5, 0.1);
  a.ok(["return", "idle"].includes(troll.state), `sem achar, volta para casa: ${troll.state}`);
});

rule(56, "golpe corpo a corpo que acerta devolve mana; à distância não", async (a, d) => {
  const { g } = d;
  specialSetup(d, "espada_larga");
  const near = target(d, "urso_pardo", 1.6, 5000);
  g.state.mana = 0;
  await d.withRng("lucky", () => g.resolvePlayerHit(near));
  a.near(g.state.mana, MELEE_MANA, 0.05, "+1 de mana no acerto");
  d.remove(near);

  specialSetup(d, "arco");
  d.give("flecha", 5);
  const far = target(d, "urso_pardo", 6, 5000);
  g.state.mana = 0;
  await d.withRng("lucky", async () => {
    g.resolvePlayerHit(far);
    await d.stepUntil(() => far.hp < 5000, 2, 0.02);
  });
  a.lt(far.hp, 5000, "a flecha acertou");
  a.lt(g.state.mana, 0.5, "arco não devolve");
});

rule(57, "custos: Redemoinho 14, Impacto 16 (0,9×), Estocada 14", (a) => {
  a.eq(SPECIALS.redemoinho?.mana, 14, "Redemoinho");
  a.eq(SPECIALS.impacto?.mana, 16, "Impacto");
  a.eq(SPECIALS.estocada?.mana, 14, "Estocada");
  a.eq(SPECIALS.furia?.cd, 25, "recarga da Fúria");
  a.eq(RIPOSTE_CD, 6, "recarga do Contra-Ataque");
});

rule(59, "dano recebido, armadura reduz, morte vira fantasma e santuário ressuscita", (a, d) => {
  const { g } = d;
  d.tp("town");
  g.state.hp = 30;
  g.damagePlayer(10);
  a.eq(Math.round(g.state.hp), 20, "dano");
  g.damagePlayer(999);
  d.step(2.5);
  a.ok(g.state.ghost, "fantasma");
  const shrine = g.world.stations.find((station) => station.id === "santuario");
  a.ok(shrine, "santuário da vila");
  if (shrine) d.tp(shrine.x + 0.5, shrine.z + 0.5);
  d.interact();
  a.ok(!g.state.ghost, "ressuscitou");
  a.gt(g.state.hp, 0, "com vida");
});

rule(60, "veneno causa dano ao longo do tempo e bandagem 60+ cura", async (a, d) => {
  const { g } = d;
  g.status.poison = { t: 10, dps: 3 };
  const before = g.state.hp;
  d.step(3);
  a.lt(g.state.hp, before, "veneno feriu");
  d.skill("cura", 80);
  d.give("bandagem", 3);
  await d.withRng("lucky", async () => {
    g.useBandage();
    await d.stepUntil(() => !g.bandage, 10);
  });
  a.eq(g.status.poison, null, "curado");
});

rule(61, "bandagem cura vida", async (a, d) => {
  const { g } = d;
  d.skills({ cura: 100, anatomia: 100 });
  g.state.hp = 10;
  d.give("bandagem", 2);
  await d.withRng("lucky", async () => {
    g.useBandage();
    await d.stepUntil(() => !g.bandage, 10);
  });
  a.gt(g.state.hp, 20, "vida recuperada");
});

const KNUCKLES = [
  ["soqueira_couro", "tear", "couro", "Soqueira de Couro Dracônico"],
  ["soqueira", "bigorna", "metal", "Soqueira de Valorita"],
  ["manopla_cravejada", "bigorna", "metal", "Manopla Cravejada de Valorita"],
] as const;

rule(
  202,
  "Luta Livre: soqueiras de duas mãos com tier pelo material, Punhos 2–6, Basalto de duas mãos, kit e loja",
  (a) => {
    a.eq(JSON.stringify(ITEMS.punhos?.dmg), "[2,6]", "punho nu 2–6 (era 1–4)");
    a.ok(ITEMS.manoplas_basalto?.two, "Manoplas de Basalto de duas mãos");
    for (const [id, station, family, name] of KNUCKLES) {
      const item = ITEMS[id];
      a.eq(item?.skill, "luta", `${id}: skill Luta`);
      a.ok(item?.two, `${id}: duas mãos`);
      a.eq(item?.fam, family, `${id}: família`);
      const recipe = RECIPES.find((each) => each.out[0] === id);
      a.eq(recipe?.station, station, `${id}: estação`);
      const mat = Object.keys(MATS).find((key) => MATS[key]?.fam === family && MATS[key]?.tier === 5) ?? "";
      a.eq(recipe && recipeFor(recipe, mat).tier, 5, `${id}: T5 pelo material`);
      a.eq(itemName({ id, mat }), name, "nome no T5");
    }
    a.ok(VENDORS.bruna?.stock.includes("soqueira"), "a Ferreira Bruna vende a Soqueira");
    const build = { skills: { luta: 50, taticas: 50, anatomia: 50 }, stats: { str: 30, dex: 30, int: 30 } };
    const { equip } = newCharacter("Lutador", "#2f6fd6", "#e0ac7e", build);
    a.eq(equip.weapon?.id, "soqueira_couro", "kit de quem escolhe Luta: Soqueira de Couro");
    a.ok(!equip.shield, "sem escudo (duas mãos)");
  },
);

check(242, "pausa de impacto: golpe crítico define hitStop e ela decai a 0 no laço real", async (a, d) => {
  const { g } = d;
  openField(d, 40);
  d.god();
  d.skill("espadas", 100);
  const bear = target(d, "urso_pardo", 1.6, 999);
  g.hitStop = 0;
  await d.withRng("lucky", () => g.resolvePlayerHit(bear));
  a.ok(g.hitStop > 0 && g.hitStop < 0.2, `crítico pausa, e a pausa é curta: ${g.hitStop}`);
  g.hitStop = 0;
  await d.withRng("unlucky", () => g.resolvePlayerHit(bear));
  a.eq(g.hitStop, 0, "golpe normal/errado não pausa");

  g.hitStop = 0.07;
  const start = performance.now();
  let frames = 0;
  for (; g.hitStop > 0 && frames < 60; frames++) {
    const drawn = await Promise.race([
      new Promise((resolve) => requestAnimationFrame(() => resolve(true))),
      sleep(8000),
    ]);
    if (!drawn) break;
  }
  const seconds = (performance.now() - start) / 1000;
  a.ok(g.hitStop <= 0, `hitStop decai a 0 no laço de quadros: ${frames} quadros`);
  // Fast screens draw more frames in the same short time.
  a.ok(frames < 6 || seconds < 0.1, `em poucos quadros: ${frames} em ${seconds.toFixed(2)} s`);
});

rule(
  240,
  "rolamento: move ~4 m, gasta 20 de stamina, tem recarga, anula golpe de criatura e tem restrições",
  async (a, d) => {
    const { g } = d;
    openField(d, 40);
    d.stats({ dex: 60 });
    d.full();
    g.rotY = 0;
    const { stam } = g.state;
    const from = g.pos.clone();
    g.input.jx = 1;
    a.ok(g.dodge(), "rolou");
    g.input.jx = 0;
    a.ok(g.dash, "em rolamento");
    a.near(g.state.stam, stam - 20, 0.01, "gastou 20 de stamina");
    a.ok(!g.dodge(), "não rola de novo durante o rolamento");
    d.step(0.6);
    const way = groundDist(from, g.pos);
    a.ok(way > 3 && way < 5.5, `andou ${way.toFixed(2)} m`);
    a.gt(g.pos.x - from.x, 2.5, "na direção do joystick");
    a.ok(!g.dash, "rolamento acabou");
    a.ok(!g.dodge(), "recarga de 1,2 s");
    d.step(0.8);
    a.ok(g.dodge(), "rola de novo após a recarga");
    d.step(0.6);
    d.step(1.3);
    g.rotY = 0;
    const { z } = g.pos;
    a.ok(g.dodge(), "sem direção");
    d.step(0.6);
    a.gt(z - g.pos.z, 2, "sem direção rola para trás");

    d.step(1.3);
    g.state.stam = 10;
    a.ok(!g.dodge(), "stamina baixa: recusa");
    a.ok(d.logHas("Sem vigor"), 'aviso de cansaço ("Sem vigor")');
    d.full();
    g.status.para = 2;
    a.ok(!g.dodge(), "paralisado: recusa");
    g.status.para = 0;
    d.learn("curar");
    d.reagents(3);
    d.skill("magia", 100);
    g.castSpell("curar");
    a.ok(g.cast && !g.dodge(), "conjurando: recusa");
    g.cast = null;
    g.mountPet(ownPet(d, "cavalo", 1.5));
    a.ok(!g.dodge(), "montado: recusa");
    g.dismount();
    g.setHidden(true);
    d.full();
    a.ok(g.dodge(), "rola escondido");
    a.ok(!g.hidden, "rolar revela");

    d.step(1.8);
    const bear = d.spawn("urso_pardo", 1.5, { passive: true });
    d.full();
    const { hp } = g.state;
    await d.withRng("lucky", () => {
      a.ok(g.dodge(), "rolou perto do urso");
      g.creatureStrike(bear, g.me);
    });
    a.eq(g.state.hp, hp, "golpe anulado durante o rolamento");
    d.step(1.6);
    standEast(d, bear, 1.2);
    const before = g.state.hp;
    await d.withRng("lucky", () => g.creatureStrike(bear, g.me));
    a.lt(g.state.hp, before, "fora do rolamento o golpe acerta");
    d.step(0.5);
    d.full();
    g.state.ghost = true;
    a.ok(!g.dodge(), "fantasma: recusa");
    g.state.ghost = false;
  },
);
