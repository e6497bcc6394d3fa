import type { Mesh, MeshStandardMaterial } from "three";
import { makeRng } from "../../../../base/random";
import {
  creatureTier,
  duraMax,
  equipReq,
  ITEMS,
  itemName,
  itemTier,
  MATS,
  MONSTERS,
  pieceArmor,
  RECIPES,
  recipeFor,
  rollGearMat,
  skinTier,
  spellTier,
  TIERS,
  VENDORS,
} from "../../../../data/index";
import type { Corpse } from "../../../../game/types";
import { rigReady } from "../../../../models/rig/rig";
import type { ResourceNode } from "../../../../world/types";
import type { DebugApi } from "../../../types";
import { leatherPieceAndMat, removeGrimoires, removeTools, wears } from "../../fixtures/bag";
import { findAll, showHud } from "../../fixtures/page";
import { waitFrames } from "../../fixtures/wait";
import { checksOf } from "../../registry";

const check = checksOf("tiers");
const rule = checksOf("tiers", { headless: true });

/** Hue of a colour on a circle from 0 to 1. */
function hue(color: number): number {
  const [r, g, b] = [(color >> 16) & 255, (color >> 8) & 255, color & 255];
  const max = Math.max(r, g, b);
  const span = max - Math.min(r, g, b);
  if (span === 0) return 0;
  const sixth = max === r ? (g - b) / span : max === g ? 2 + (b - r) / span : 4 + (r - g) / span;
  return (sixth / 6 + 1) % 1;
}

const colorNumber = (color: number | string): number =>
  typeof color === "number" ? color : Number.parseInt(color.slice(1), 16);

/** Stands beside a node, with nobody near who might disturb. */
function standAt(d: DebugApi, choice: (node: ResourceNode) => boolean): ResourceNode | null {
  const node = d.nearestNode(choice);
  if (!node) return null;
  d.goToNode(node);
  d.clearArea(20);
  removeTools(d.g);
  return node;
}

/** Works under a lucky star until the bag holds more of an item; answers whether it does. */
async function gathers(d: DebugApi, item: string): Promise<boolean> {
  const { g } = d;
  const before = g.countItem(item);
  return d.withRng("lucky", async () => {
    d.interact();
    if (!g.action) return false;
    await d.stepUntil(() => g.countItem(item) > before, 8);
    g.cancelAction();
    return g.countItem(item) > before;
  });
}

rule(155, "cor do tier = cor do minério (ferro, cobre, bronze, verita, valorita)", (a) => {
  const tiers = [1, 2, 3, 4, 5].map((tier) => TIERS[tier]);
  a.eq(tiers.map((tier) => tier?.ore).join(), "ferro,cobre,bronze,verita,valorita", "minérios");
  tiers.forEach((tier, i) => {
    const ore = MATS[tier?.ore ?? ""];
    a.eq(ore?.tier, i + 1, `${tier?.ore}: tier`);
    if (i === 0 || !tier || !ore) return;
    const [h1, h2] = [hue(colorNumber(tier.color)), hue(colorNumber(ore.color))];
    const d = Math.abs(h1 - h2);
    a.lt(Math.min(d, 1 - d), 0.06, `${tier.ore}: matiz ${h1.toFixed(3)} e ${h2.toFixed(3)}`);
  });
});

check(
  156,
  "armadura de metal: tom e brilho do metal do tier só nas partes de metal; brilho cresce com o tier",
  async (a, d) => {
    if (!rigReady()) {
      a.ok(true, "pulado");
      return;
    }
    let before: [metal: string, shine: number] = ["", 0];
    for (const metal of ["ferro", "cobre", "bronze", "verita", "valorita"]) {
      d.equip("peitoral", { mat: metal });
      d.g.refreshEquipVisual();
      await waitFrames(2);
      const looks: MeshStandardMaterial[] = [];
      d.g.model.root.traverse((object) => {
        for (const material of [(object as Mesh).material ?? []].flat())
          if (material.userData["metalLook"]) looks.push(material as MeshStandardMaterial);
      });
      a.gt(looks.length, 0, `${metal}: partes de metal`);
      const own = looks.filter(({ userData }) => userData["metalLook"] === metal);
      a.gt(own.length, 0, `${metal}: marca do metal`);
      const shine = Math.max(...own.map(({ envMapIntensity }) => envMapIntensity));
      a.gt(shine, before[1], `${metal} ${shine} > ${before.join(" ")}`);
      before = [metal, shine];
    }
    d.g.unequip("chest");
  },
);

check(173, "mineração: cobre (T2) pede skill 30 e picareta T2; com elas extrai minério de cobre", async (a, d) => {
  const { g } = d;
  a.ok(
    standAt(d, (node) => node.kind === "rock" && node.mat === "cobre"),
    "veio de cobre no mundo",
  );
  d.give("picareta");
  d.skill("mineracao", 20);
  d.interact();
  a.ok(!g.action, "skill 20 < 30: recusa");
  a.ok(d.lastLogs(1)[0]?.includes("30 em Minera"), d.lastLogs(1)[0]);
  d.skill("mineracao", 60);
  d.interact();
  a.ok(!g.action, "picareta T1 em cobre (T2): recusa");
  a.ok(d.lastLogs(1)[0]?.includes("T2"), d.lastLogs(1)[0]);
  d.give("picareta_2");
  a.ok(await gathers(d, "minerio_cobre"), "picareta T2: minera");
  const target = g.interactable as { label?: string } | null;
  a.ok(target?.label?.includes("Cobre T2"), "rótulo com o tier");
});

check(174, "lenhador: árvore de madeira T3+ pede machado do tier; a tora sai do tipo da árvore", async (a, d) => {
  const woodOf = (node: ResourceNode) => MATS[node.wood ?? "pinho"];
  const tree = standAt(d, (node) => node.kind === "tree" && (woodOf(node)?.tier ?? 0) >= 3);
  a.ok(tree, "árvore T3+ no mundo");
  const wood = tree && woodOf(tree);
  if (!wood) return;
  d.give("machado");
  d.skill("lenhador", 100);
  d.interact();
  a.ok(!d.g.action, `machado T1 em ${tree.wood} (T${wood.tier}): recusa`);
  d.give(`machado_${wood.tier}`);
  a.ok(await gathers(d, wood.raw ?? ""), `tora do tipo da árvore: ${wood.raw}`);
});

rule(175, "pesca: o peixe vai até o menor entre o tier da vara e o da skill", (a, d) => {
  const { g } = d;
  const sample = (): string => [...new Set(Array.from({ length: 600 }, () => g.fishTier()))].sort().join("");
  const { x, z } = g.pos;
  removeTools(g);
  d.give("vara");
  d.skill("pesca", 100);
  a.eq(sample(), "1", "vara T1 com skill 100: só peixes T1");
  d.give("vara_3");
  d.skill("pesca", 55);
  a.eq(sample(), "123", "vara T3 com skill 55");
  d.skill("pesca", 35);
  a.eq(sample(), "12", "vara T3 com skill 35");
  d.give("vara_5");
  d.skill("pesca", 100);
  a.eq(sample(), "123", "vara T5 com skill 100 no vale: a água do vale vai até T3");
  d.tp(2010, 30);
  a.eq(sample(), "1234", "pântano: até T4");
  d.tp(3020, 40);
  a.eq(sample(), "12345", "picos: até T5");
  const rare = Array.from({ length: 4000 }, () => g.fishTier()).filter((tier) => tier === 5).length;
  a.ok(rare > 200 && rare < 600, `T5 raro (~10%): ${rare} de 4000`);
  d.tp(x, z);
});

rule(
  176,
  "criação: material T2+ pede a ferramenta de criação do tier; o item sai com o material e o bônus",
  async (a, d) => {
    const { g } = d;
    for (const skill of ["carpintaria", "arcoaria", "ferraria", "alfaiataria"]) {
      g.state.skillMax[skill] = 120;
      d.skill(skill, 120);
    }
    removeTools(g);
    const byId = (id: string) => RECIPES.find((recipe) => recipe.id === id)!;
    const bow = byId("r_arco");
    a.eq(bow.fam, "madeira", "família do arco");
    for (const [id, n] of Object.entries(recipeFor(bow, "teixo").ins)) d.give(id, n);
    a.ok(!g.canCraft(bow, 1, "teixo"), "sem serrote: não cria arco de teixo (T4)");
    d.give("serrote_3");
    a.ok(!g.canCraft(bow, 1, "teixo"), "serrote T3 < T4: não cria");
    d.give("serrote_4");
    a.ok(g.canCraft(bow, 1, "teixo"), "serrote T4: cria");
    await d.withRng("lucky", () => g.craft("r_arco", "teixo"));
    const made = g.state.inv.find(({ id, mat }) => id === "arco" && mat === "teixo");
    a.ok(made, "arco de teixo na mochila");
    a.eq(itemName(made ?? { id: "" }), "Arco de Teixo", "nome");
    a.eq(itemTier(made ?? { id: "" }), 4, "tier");

    a.eq(g.craftToolNeed(byId("r_gibao"), "couro"), null, "couro comum: sem ferramenta");
    const need = (id: string, mat?: string) => JSON.stringify(g.craftToolNeed(byId(id), mat));
    a.eq(need("r_gibao", "draconico"), '{"tool":"alfaiataria","tier":5}', "dracônico: tesoura T5");
    a.eq(itemName({ id: "gibao_couro", mat: "draconico" }), "Gibão de Couro Dracônico", "nome do gibão");
    const { in: ins } = byId("r_pic_3");
    a.ok(ins.lingote_cobre && ins.tabua_carvalho, "picareta T3: cobre + carvalho");
    a.eq(need("r_pic_3"), '{"tool":"ferraria","tier":2}', "martelo T2");
  },
);

rule(177, "equipar: arma pede a skill do tier; armadura e escudo pedem Força", (a, d) => {
  d.unequipAll();
  d.skill("espadas", 40);
  a.ok(!wears(d, "katana", "bronze"), "katana de bronze (T3) com Espadas 40: recusa");
  d.skill("espadas", 55);
  a.ok(wears(d, "katana", "bronze"), "katana de bronze com Espadas 55");
  d.stat("str", 50);
  a.ok(!wears(d, "peitoral", "verita"), "peitoral de verita (T4) com Força 50: recusa");
  d.stat("str", 60);
  a.ok(wears(d, "peitoral", "verita"), "peitoral de verita com Força 60");
  a.eq(equipReq({ id: "espada_longa" }), null, "T1: sem requisito");
  const { valorita, cobre } = MATS;
  a.gt(valorita?.dmg ?? 0, cobre?.dmg ?? 0, "valorita bate mais que cobre");
  a.gt(valorita?.armor ?? 0, cobre?.armor ?? 0, "valorita protege mais que cobre");
});

rule(
  178,
  "curva por tier (gamer): dano até +38%, armadura cresce com a peça, durabilidade 40→100, T4/T5 gastam mais material",
  (a) => {
    a.eq(MATS.valorita?.dmg, 0.38, "dano da valorita");
    a.eq(MATS.cobre?.dmg, 0.08, "dano do cobre");
    const base = ITEMS.peitoral?.armor ?? 0;
    const plate = pieceArmor({ id: "peitoral", mat: "valorita" });
    a.near(plate, base * 1.36 + 4, 1e-9, "peitoral de valorita");
    const finest = pieceArmor({ id: "peitoral", mat: "valorita", exc: true });
    a.near(finest, base * 1.2 * 1.36 + 4, 1e-9, "Excepcional multiplica a base");
    const leather = pieceArmor({ id: "gibao_couro", mat: "draconico" }) - pieceArmor({ id: "gibao_couro" });
    a.gt(plate - pieceArmor({ id: "peitoral" }), leather, "placas ganham mais armadura que o couro no tier");
    a.eq(duraMax({ id: "katana", mat: "valorita" }), 100, "durabilidade da valorita");
    a.eq(duraMax({ id: "katana" }), 40, "durabilidade comum");
    const recipe = RECIPES.find((each) => each.fam === "metal" && each.out[0] === "peitoral");
    a.ok(recipe, "receita do peitoral");
    if (!recipe) return;
    const plain = recipe.in[recipe.base ?? ""] ?? 0;
    const needs = (mat: string) => recipeFor(recipe, mat).ins[`lingote_${mat}`];
    a.eq(needs("valorita"), Math.ceil(plain * 1.5), "valorita gasta mais");
    a.eq(needs("verita"), Math.ceil(plain * 1.25), "verita gasta mais");
    a.eq(needs("bronze"), plain, "bronze gasta o mesmo");
    a.eq(equipReq(leatherPieceAndMat())?.kind, "dex", "couro T3 pede Destreza");
    a.eq(equipReq({ id: "peitoral", mat: "bronze" })?.kind, "str", "metal pede Força");
  },
);

rule(179, "escudo de tier alto apara mais; couro pede Destreza ao vestir", (a, d) => {
  const { g } = d;
  d.unequipAll();
  d.skill("defesa", 100);
  d.equip("escudo_metal");
  const plain = g.parryChance();
  d.equip("escudo_metal", { mat: "valorita" });
  const best = g.parryChance();
  const percent = (chance: number) => `${(chance * 100).toFixed(1)}%`;
  a.gt(best, plain, `valorita ${percent(best)}, comum ${percent(plain)}`);
  a.ok(best <= 0.5, "teto de 50%");

  const { id, mat } = leatherPieceAndMat();
  d.stats({ str: 100, dex: 30 });
  a.ok(!wears(d, id, mat), "Força 100, Destreza 30: não veste couro T3");
  d.stats({ str: 30, dex: 50 });
  a.ok(wears(d, id, mat), "Destreza 50: veste");
  d.unequipAll();
  d.stats({ str: 60, dex: 60, int: 30 });
});

rule(183, "magia: o grimório precisa ser do tier da magia (círculos 1–2 T1 … 8º T5)", (a, d) => {
  const { g } = d;
  d.learn("all");
  d.full();
  d.reagents(50);
  d.reagents(20);
  d.skill("magia", 100);
  a.eq([1, 2, 3, 4, 5, 6, 7, 8].map(spellTier).join(""), "11223345", "tiers dos círculos");
  removeGrimoires(g);
  d.give("grimorio");
  g.state.stats.int = 120;
  d.full();
  d.tp(-40, 60);
  d.clearArea(40);
  d.target(d.spawn("urso_pardo", 5, { passive: true }));
  /** What is being cast once a spell was asked for. */
  const casting = (spell: string) => {
    g.cast = null;
    g.castCD = 0;
    g.castSpell(spell);
    return (g.cast as { id: string } | null)?.id;
  };
  a.eq(casting("raio"), undefined, "grimório T1 não conjura Raio (4º círculo, T2)");
  a.eq(casting("curar"), "curar", "grimório T1 conjura Curar");
  d.give("grimorio_2");
  a.eq(casting("cura_maior"), "cura_maior", "grimório T2 conjura Cura Maior (4º)");
  a.eq(casting("terremoto"), undefined, "grimório T2 não conjura Terremoto (8º, T5)");
  a.ok(d.logHas("é magia T5"), "e a razão é o grimório");
  g.state.spells = g.state.spells.filter((spell) => spell !== "terremoto");
  d.give("perg_terremoto");
  const learn = () => g.learnScroll(g.state.inv.findIndex((stack) => stack.id === "perg_terremoto"));
  learn();
  a.ok(!g.knows("terremoto"), "grimório T2 não guarda magia T5");
  d.give("grimorio_5");
  learn();
  a.ok(g.knows("terremoto"), "grimório T5 guarda");
});

rule(184, "esfolar: o couro tem o tier da criatura e pede lâmina do mesmo tier", (a, d) => {
  const { g } = d;
  d.unequipAll();
  removeTools(g);
  g.removeItem("adaga", 99);
  a.eq(skinTier("cervo"), 1, "cervo");
  a.eq(skinTier("lobo"), 2, "lobo");
  a.eq(skinTier("dragao"), 5, "dragão");
  const corpse: Corpse = {
    ...{ id: "tx", type: "dragao", name: "Dragão", x: g.pos.x, z: g.pos.z },
    ...{ items: [], gold: 0, skinned: false, until: 1e9 },
  };
  d.give("adaga");
  g.skinCorpse(corpse);
  a.ok(!corpse.skinned, "adaga T1 não esfola dragão");
  d.give("adaga", 1, { mat: "valorita" });
  g.skinCorpse(corpse);
  a.ok(corpse.skinned, "adaga de valorita esfola");
  a.ok(
    corpse.items.some((stack) => stack.id === "couro_draconico"),
    "couro dracônico",
  );
});

rule(185, "saque: o material da arma acompanha o nível da criatura", (a) => {
  const draw = makeRng(1);
  const tiers = (id: string, level: number, boss = false): string =>
    [...new Set(Array.from({ length: 800 }, () => MATS[rollGearMat(id, level, boss, draw) ?? ""]?.tier ?? 1))]
      .sort()
      .join("");
  a.eq(tiers("katana", 30), "12", "nível 30");
  a.eq(tiers("katana", 75), "234", "nível 75");
  a.eq(tiers("katana", 110, true), "45", "chefe 110: T4–T5");
  a.eq(rollGearMat("picareta_5", 110, true, draw), null, "ferramenta não ganha material");
  a.ok(
    VENDORS.tobias?.stock.includes("picareta_2") && VENDORS.selene?.stock.includes("grimorio_2"),
    "mercadores vendem T2",
  );
  a.eq(itemTier({ id: "picareta_2" }), 2, "picareta_2");
});

check(
  180,
  "tier de criatura I–V: selo na plaqueta, Conhecimento Animal diz o perigo; T5 só em área vermelha",
  (a, d) => {
    const { g } = d;
    for (const [type, tier, label] of [
      ["lobo", 1, "lobo I"],
      ["lobo_cinzas", 3, "lobo-das-cinzas III"],
      ["dragao", 5, "dragão V"],
      ["grul", 3, "Grul III (chefe do vale)"],
      ["golem_anciao", 3, "Golem Ancião III (chefe da Forja Afundada, T3)"],
      ["grakk", 2, "Grakk II (chefe das Covas, T1)"],
      ["bruxa_anciao", 5, "Bruxa Anciã V (chefe do Pântano)"],
      ["troll_gelo", 5, "Troll de Gelo V"],
    ] as const) {
      const def = MONSTERS[type];
      a.eq(def && creatureTier(def), tier, label);
    }
    for (const [x, z, risk, label] of [
      [3085, -70, "semlei", "covil do dragão branco"],
      [178, 45, "ordeira", "covil antigo do vale"],
      [1882, 0, "protegida", "posto do pântano"],
      [2875, 0, "protegida", "forte do gelo"],
    ] as const)
      a.eq(g.riskAt({ x, z }), risk, label);
    d.tp(-40, 60);
    d.clearArea(30);
    const wolf = d.target(d.spawn("lobo", 4));
    d.step(0.3);
    a.eq(g.labels([]).find(({ key }) => key === `m${wolf.id}`)?.tier, 1, "plaqueta com o tier");
    showHud(d);
    a.ok(
      findAll("#labels .ltier").some((seal) => seal.textContent === "I"),
      'selo "I" na tela',
    );
    g.animalLore(wolf);
    a.ok(d.logHas("perigo:"), "Conhecimento Animal diz o perigo");
    d.remove(wolf);
    d.restoreArea();
    d.tp("town");
  },
);
