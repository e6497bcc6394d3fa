import { ITEMS, playerTitle, RECIPES, SKILLS, STAT_MAX, sellPrice } from "../../../../data/index";
import { normalizeState } from "../../../../game/rules/normalize";
import { scriptedChance } from "../../fixtures/chance";
import { find, wholeHud } from "../../fixtures/page";
import { ownPet } from "../../fixtures/pets";
import { checksOf } from "../../registry";

const check = checksOf("skills");
const rule = checksOf("skills", { headless: true });

rule(21, "ganho por uso: +0,2 abaixo de 30, +0,1 acima", async (a, d) => {
  d.skill("pesca", 10);
  await d.withRng("lucky", () => d.g.gainSkill("pesca", 10));
  a.near(d.g.state.skills.pesca ?? 0, 10.2, 0.001, "abaixo de 30");
  d.skill("pesca", 50);
  await d.withRng("lucky", () => d.g.gainSkill("pesca", 50));
  a.near(d.g.state.skills.pesca ?? 0, 50.1, 0.001, "acima de 30");
});

check(22, "travas: ● não sobe; o ▼ antigo (do teto) vira ▲; o botão alterna ▲/●", async (a, d) => {
  const { g } = d;
  const gain = () => d.withRng("lucky", () => g.gainSkill("pesca", 40));
  d.skills({ pesca: 40, culinaria: 40 });
  Object.assign(g.state.locks, { culinaria: "up", pesca: "lock" });
  await gain();
  a.near(g.state.skills.pesca ?? 0, 40, 0.001, "travada não sobe");
  g.state.locks.pesca = "up";
  g.skillCD = {};
  await gain();
  a.near(g.state.skills.pesca ?? 0, 40.1, 0.001, "destravada sobe");
  const old = structuredClone(g.state);
  Object.assign(old.locks, { culinaria: "down" });
  a.eq(normalizeState(old).locks.culinaria, "up", "save antigo com ▼ vira ▲");

  g.ui.openPanel("skills");
  const lock = () => find("#panel .lock[data-sk]");
  const skill = lock()?.dataset["sk"];
  a.ok(skill, "botão de trava no painel");
  if (!skill) return;
  g.state.locks[skill] = "up";
  g.ui.renderPanel?.();
  lock()?.click();
  a.eq(g.state.locks[skill], "lock", "clique trava");
  lock()?.click();
  a.eq(g.state.locks[skill], "up", "clique destrava (sem ▼)");
  g.ui.closePanel();
});

check(23, "sem teto total: personagem completo (29 skills em 100) ainda sobe com pergaminho de poder", async (a, d) => {
  const { g } = d;
  d.skills(0);
  for (const id of Object.keys(SKILLS)) d.skill(id, 100);
  const total = 100 * Object.keys(SKILLS).length;
  a.eq(Math.round(g.skillTotal()), total, "todas em 100");
  d.give("poder_espadas");
  g.learnScroll(g.state.inv.findIndex((stack) => stack.id === "poder_espadas"));
  a.eq(g.state.skillMax.espadas, 105, "limite 105");
  g.skillCD = {};
  await d.withRng("lucky", () => g.gainSkill("espadas", 100));
  a.near(g.state.skills.espadas ?? 0, 100.1, 0.001, "Espadas passa de 100 sem precisar baixar outra");
  a.eq(g.state.skills.macas, 100, "nenhuma outra desceu");
  const body = wholeHud(d).htmlSkills();
  a.ok(body.includes(`Total <b>${total},1</b>`) && !body.includes("/700"), "painel mostra o total sem teto");
});

rule(
  24,
  "curva de ganho: intervalo mínimo por skill e chance cai com o valor; atributos sem teto somado (125 cada)",
  async (a, d) => {
    const { g } = d;
    const gain = (difficulty: number) => d.withRng("lucky", () => g.gainSkill("mineracao", difficulty));
    const skill = () => g.state.skills.mineracao ?? 0;
    d.skills(0);
    d.skill("mineracao", 40);
    await gain(40);
    await gain(40);
    a.near(skill(), 40.1, 0.001, "dois ganhos seguidos: só o 1º vale (intervalo de 2 s)");
    d.step(2.1);
    await gain(40);
    a.near(skill(), 40.2, 0.001, "depois de 2 s sobe de novo");
    d.skill("mineracao", 80);
    await gain(80);
    d.step(3);
    await gain(80);
    a.near(skill(), 80.1, 0.001, "acima de 70 o intervalo é 5 s");

    d.stats({ str: 100, dex: 100, int: 24 });
    d.skill("mineracao", 10);
    for (let i = 0; i < 40; i++) {
      d.step(2.1);
      await gain(10);
    }
    const { str, dex, int } = g.state.stats;
    a.gt(str, 100, `Força sobe com soma ${str + dex + int}`);
    a.ok(str <= STAT_MAX, "até 125 por atributo");
  },
);

rule(25, "atributos: rendimento decrescente acima de 225 somados (30% → 10%)", (a, d) => {
  const strengthAfter = (int: number, draw: number): number => {
    d.stats({ str: 80, dex: 80, int });
    d.skill("mineracao", 40);
    const chance = scriptedChance(0, draw);
    d.g.gainSkill("mineracao", 40);
    chance.free();
    return d.g.state.stats.str;
  };
  a.gt(strengthAfter(60, 0.2), 80, "soma 220: sorteio 0,2 (< 30%) sobe a Força");
  a.eq(strengthAfter(70, 0.2), 80, "soma 230: sorteio 0,2 (> 10%) não sobe");
  a.gt(strengthAfter(70, 0.05), 80, "soma 230: sorteio 0,05 (< 10%) sobe");
});

rule(27, "pergaminhos de poder param em 120", (a, d) => {
  const { g } = d;
  g.state.skillMax.magia = 120;
  d.give("poder_magia");
  g.learnScroll(g.state.inv.findIndex((stack) => stack.id === "poder_magia"));
  a.eq(g.state.skillMax.magia, 120, "limite 120");
  a.eq(g.countItem("poder_magia"), 1, "pergaminho não consumido");
});

rule(28, "atributos sobem com o uso e respeitam o máximo", async (a, d) => {
  const { g } = d;
  d.stat("str", STAT_MAX);
  await d.withRng("lucky", () => {
    for (let i = 0; i < 20; i++) g.gainSkill("ferraria", g.state.skills.ferraria ?? 0);
  });
  a.eq(g.state.stats.str, STAT_MAX, "força no máximo");
  d.stat("dex", 30);
  await d.withRng("lucky", () => g.gainSkill("esgrima", 10));
  a.gt(g.state.stats.dex, 30, "destreza subiu");
});

rule(29, "vida/mana/stamina derivam dos atributos", (a, d) => {
  d.stats({ str: 80, dex: 40, int: 60 });
  a.eq(d.g.maxHp, 130, "vida");
  a.eq(d.g.maxMana, 80, "mana");
  a.eq(d.g.maxStam, 90, "stamina");
});

rule(30, "título reflete a maior skill", (a, d) => {
  d.skills(0);
  d.skill("domar", 100);
  a.ok(d.g.title().includes("Domador"), d.g.title());
  a.ok(playerTitle(d.g.state.skills).includes("Grão-Mestre"), "patamar");
});

rule(
  26,
  "ritmo de treino: Domar ×4 e passo 0,2; Veterinária pela skill; Resistência com monstro forte e maldição em si; Cartografia desenhando mapas",
  async (a, d) => {
    const { g } = d;
    const trained = (id: string, draw: number): number => {
      d.skill(id, 60);
      g.skillCD = {};
      const chance = scriptedChance(draw);
      g.gainSkill(id, 70);
      chance.free();
      return g.state.skills[id] ?? 0;
    };
    a.near(trained("domar", 0.15), 60.2, 1e-6, "Domar: sorteio 0,15 sobe (×4) e ganha 0,2");
    a.near(trained("pesca", 0.15), 60, 1e-6, "Pesca: mesmo sorteio não sobe (sem multiplicador)");
    a.near(trained("pesca", 0.04), 60.1, 1e-6, "Pesca continua como era (0,04 sobe 0,1)");

    /** What a step trains, and at which difficulty. */
    const gains = async (step: () => unknown): Promise<string[]> => {
      const heard: string[] = [];
      const { gainSkill } = g;
      g.gainSkill = (id, difficulty) => void heard.push(`${id} ${difficulty}`);
      try {
        await step();
      } finally {
        g.gainSkill = gainSkill;
      }
      return heard;
    };
    const expectGain = (heard: string[], wanted: string, label: string): void =>
      a.ok(heard.includes(wanted), `${label}: ${heard.join(", ")}`);

    d.skills({ veterinaria: 85, conhecimento: 0 });
    d.give("bandagem", 3);
    const horse = ownPet(d, "cavalo", 1.5);
    horse.hp = Math.round(horse.maxHp / 2);
    const care = await gains(() => {
      g.useBandage(horse);
      d.step(12);
    });
    expectGain(care, "veterinaria 85", "Veterinária treina na própria skill");
    g.pets = g.pets.filter((pet) => pet !== horse);
    d.remove(horse);

    d.tp(-40, 60);
    d.clearArea(40);
    d.unequipAll();
    d.skills({ magia: 100, resistencia: 40 });
    d.stats({ int: 100 });
    d.learn(["enfraquecer"]);
    d.reagents(5);
    d.full();
    g.target = null;
    const curse = await gains(() =>
      d.withRng("lucky", async () => {
        g.castSpell("enfraquecer");
        await d.stepUntil(() => !g.cast, 5);
      }),
    );
    expectGain(curse, "resistencia 50", "Enfraquecer em si treina Resistência na skill + 10");
    a.ok(
      g.status.buffs.some(({ name, amt }) => name === "Enfraquecer" && amt < 0),
      "o debuff fica em você",
    );
    g.status.buffs = [];
    d.restoreArea();

    const maps = Object.values(RECIPES).filter((recipe) => recipe.skill === "cartografia");
    a.eq(maps.length, 4, "4 receitas de mapa");
    for (const { station, out: made, in: needs } of maps) {
      const [out] = made;
      const paper = needs["pergaminho_branco"] ?? 0;
      a.ok(station === "escriba" && Object.keys(needs).join() === "pergaminho_branco", `${out}: só pergaminho`);
      const cost = paper * (ITEMS["pergaminho_branco"]?.price ?? 0);
      a.lt(sellPrice(out), cost, "mapa vende por menos que os pergaminhos");
    }
    d.clearInv();
    d.skill("cartografia", 40);
    d.give("pergaminho_branco", 2);
    const drawn = await gains(() => d.withRng("lucky", () => g.craft("c_carta_regiao")));
    expectGain(drawn, "cartografia 50", "desenhar Mapa da Região treina Cartografia (dificuldade 50)");
    a.eq(g.countItem("carta_regiao"), 1, "um mapa na mochila");
    const hud = wholeHud(d);
    await hud.uiR?.iconsReady;
    a.ok(!hud.uiR || /carta_regiao|mapa_2/.test(hud.icon("carta_regiao")), "ícone do mapa");
  },
);
