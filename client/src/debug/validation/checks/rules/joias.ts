/*
 * Checks rings, necklaces and cloaks from their data through wearing, crafting, looting and
 * selling. The data rule fixes the bonus of each tier, and the live checks then equip pieces on a
 * test hero and compare the resulting attribute with a worked sum. An attribute is built in
 * layers: base, item bonus and Grandmaster bonus under a permanent cap, with temporary effects on
 * top. The hero is shared mutable state, so a check first resets the gear, skills, attributes or
 * effects it relies on, and many steps build on the one before. The remaining checks measure the
 * inventory layout and cover recipes, essence drops and prices.
 */
import { RITUAL } from "../../../../combat/rules/events/settings";
import { rollLoot } from "../../../../combat/rules/loot";
import { AMAGO_CHANCE, markedDef } from "../../../../combat/rules/marked";
import {
  ARMOR_TYPES,
  duraMax,
  equipReq,
  GEAR_TYPES,
  GM_STAT_MAX,
  ITEM_STAT_MAX,
  ITEMS,
  itemTier,
  MONSTERS,
  PERM_STAT_MAX,
  pieceArmor,
  RECIPES,
  recipeFor,
  SKILLS,
  sellPrice,
  sellUnit,
  TIERS as TIER_TABLE,
} from "../../../../data/index";
import type { CreatureDef, Equipment, GearSlot, SkillDef } from "../../../../data/types";
import { decodeEquip, encodeEquip } from "../../../../game/rules/gear";
import { checkConsign } from "../../../../net/rules/refusals";
import { useFromBag, wears } from "../../fixtures/bag";
import { inBareFrame } from "../../fixtures/bare-frame";
import { panelText } from "../../fixtures/page";
import { waitFrames } from "../../fixtures/wait";
import { checksOf } from "../../registry";

/**
 * Cases that open panels, measure the page or read the hero's model register through `check`;
 * `rule` marks the others as headless.
 */
const check = checksOf("joias");
const rule = checksOf("joias", { headless: true });
const TIERS = [1, 2, 3, 4, 5];
const CLOAKS = ["for", "des", "int"] as const;
/**
 * Translates the suffix used in item ids to the attribute key, so "manto_des_3" is expected to
 * raise "dex".
 */
const ATTRIBUTE = { for: "str", des: "dex", int: "int" } as const;

rule(
  278,
  "dados: anel For/Des e colar +2…+10, manto armadura 1–5 e +1…+5, Âmagos, casas novas e ícone dividido do manto",
  (a) => {
    for (const slot of ["ring", "neck", "back"] as GearSlot[]) a.ok(GEAR_TYPES.includes(slot), `casa ${slot}`);
    const armour = ARMOR_TYPES as readonly string[];
    a.ok(armour.includes("back") && !armour.includes("ring") && !armour.includes("neck"), "só o manto é armadura");
    for (const tier of TIERS) {
      // Each jewel gives twice its tier, so tier 3 means +6, whereas a cloak gives its tier once
      // and the same number as armour. The cast in the loop serves the type checker; the real key
      // may be any of the three.
      const jewels = { [`anel_for_${tier}`]: "str", [`anel_des_${tier}`]: "dex", [`colar_${tier}`]: "int" } as const;
      for (const [id, attribute] of Object.entries(jewels)) {
        a.eq(ITEMS[id]?.bonus?.[attribute as "str"], 2 * tier, `${id}: bônus`);
        a.eq(ITEMS[id]?.type, id.startsWith("anel") ? "ring" : "neck", `${id}: casa`);
        a.eq(itemTier({ id }), tier, `${id}: tier`);
        a.eq(equipReq({ id }), null, `${id}: sem requisito`);
      }
      for (const kind of CLOAKS) {
        const id = `manto_${kind}_${tier}`;
        a.eq(ITEMS[id]?.type, "back", `${id}: casa`);
        a.eq(ITEMS[id]?.bonus?.[ATTRIBUTE[kind]], tier, `${id}: bônus`);
        a.eq(pieceArmor({ id }), tier, `${id}: armadura`);
        a.eq(equipReq({ id }), null, `${id}: sem requisito`);
        // The three cloaks of a tier share the picture of the "for" one, which may leave `iconOf`
        // unset because its own id is the fallback.
        a.eq(ITEMS[id]?.iconOf ?? id, `manto_for_${tier}`, `${id}: ícone`);
      }
      // The part of the name before " da " is the material, so a set of size 1 proves that all
      // three cloaks of the tier use the same one.
      const cloths = new Set(CLOAKS.map((kind) => ITEMS[`manto_${kind}_${tier}`]?.name.split(" da ")[0]));
      a.eq(cloths.size, 1, `mantos T${tier}: um só material`);
    }
    // The plain tier 5 cloak has armour 5, and the exceptional one reaches 6; the tolerance
    // absorbs floating-point error.
    a.near(pieceArmor({ id: "manto_for_5", exc: true }), 6, 0.01, "manto excepcional");
    a.eq(ITEMS.amago_verita?.tier, 4, "Âmago de Verita");
    a.eq(ITEMS.amago_valorita?.tier, 5, "Âmago de Valorita");
    a.eq(duraMax({ id: "anel_for_5" }), 100, "durabilidade do anel");
    a.eq(duraMax({ id: "anel_for_5", exc: true }), 120, "excepcional: só +20% de durabilidade");
  },
);

/** Every skill that a strength lives on. */
const strongSkills = (Object.entries(SKILLS) as [string, SkillDef][]).flatMap(([id, { stat }]) =>
  stat === "str" ? [id] : [],
);

check(279, "joia e manto equipam e dão o bônus; itens somam até +10 por atributo; o permanente para em 140", (a, d) => {
  const { g } = d;
  // Skills go to 0 so that no Grandmaster bonus mixes into the sums, and 100 makes each bonus easy
  // to read off.
  const bare = (): void => {
    d.unequipAll();
    d.clearInv();
    d.skills(0);
    d.stats({ str: 100, dex: 100, int: 100 });
  };
  bare();
  a.eq(g.stat("str"), 100, "Força sem nada");
  // Does not undress first, so a new piece has to push out the one in the same slot. If tiers
  // piled up, the second ring would already miss its expected value.
  const wear = (id: string, stat: "str" | "dex" | "int", expected: number): void => {
    d.equip(id);
    a.eq(g.stat(stat), expected, id);
  };
  for (const tier of TIERS) wear(`anel_for_${tier}`, "str", 100 + 2 * tier);
  for (const tier of TIERS) wear(`anel_des_${tier}`, "dex", 100 + 2 * tier);
  // The Dexterity rings took the slot of the Strength ring, so its bonus must be gone.
  a.eq(g.stat("str"), 100, "um anel só");
  for (const tier of TIERS) wear(`colar_${tier}`, "int", 100 + 2 * tier);
  for (const kind of CLOAKS)
    for (const tier of TIERS) {
      // The ring and necklace from the loops above are still worn and would add to Dexterity and
      // Intelligence, so every cloak starts from a bare hero.
      bare();
      wear(`manto_${kind}_${tier}`, ATTRIBUTE[kind], 100 + tier);
      a.eq(g.armor(), tier, `manto_${kind}_${tier}: armadura`);
    }

  bare();
  d.equip("anel_for_5");
  // Ring +10 and cloak +5 make 15 raw, but only 10 count: 110 instead of 115.
  wear("manto_for_5", "str", 110);
  const { itemsRaw, items } = g.statParts("str");
  a.eq(itemsRaw, 15, "soma dos itens");
  a.eq(items, ITEM_STAT_MAX, "itens param em +10");
  g.unequip("ring");
  a.eq(g.stat("str"), 105, "só o manto");
  // Below the cap the sum is exact: 4 from the ring and 5 from the cloak give 109.
  wear("anel_for_2", "str", 109);
  a.eq(g.maxHp, 159, "a vida segue a Força com joias");

  g.unequip("back");
  // With all these skills at 100, the Grandmaster bonus stands at its limit of +5 for Strength.
  for (const id of strongSkills) d.skill(id, 100);
  d.stat("str", 125);
  // 125 base + 10 from the ring + 5 Grandmaster is exactly 140, so nothing is cut yet. With a base
  // of 131 the sum would be 146 and the cap takes 6 away.
  wear("anel_for_5", "str", PERM_STAT_MAX);
  d.stat("str", 131);
  a.eq(g.stat("str"), PERM_STAT_MAX, "o permanente nunca passa de 140");
  // An effect is added after the cap: 140 + 18 = 158.
  g.addBuff("str", 18, 60, "Força");
  a.eq(g.stat("str"), 158, "o efeito vai por cima do teto");
  // The effect has to go before the panel opens, because the expected text ends in "+ 0 efeito".
  g.status.buffs = [];
  g.ui.openPanel("skills");
  const text = panelText();
  a.ok(text.includes("Força 140 = 131 base + 10 itens + 5 GM (teto 140) + 0 efeito"), "de onde vem a Força");
  g.ui.closePanel();
  d.unequipAll();
  d.skills(0);
});

rule(280, "Grão-Mestre: +1 no atributo da skill por skill em 100, até +5 por atributo (calculado na hora)", (a, d) => {
  const { g } = d;
  d.unequipAll();
  d.skills(0);
  d.stats({ str: 80, dex: 80, int: 80 });
  // Skills stay at 100 from one round to the next, so the bonus climbs by one each time: 83 after
  // the third, 85 after the fifth and still 85 after the sixth.
  strongSkills.forEach((id, i) => {
    d.skill(id, 100);
    a.eq(g.stat("str"), 80 + Math.min(5, i + 1), `${i + 1} skills em 100`);
  });
  // Without more than five Strength skills, the loop above would not have tested the limit at all.
  a.gt(strongSkills.length, 5, "skills de Força");
  a.eq(g.gmBonus("str"), 5, "até +5");
  a.eq(g.stat("dex"), 80, "Destreza igual");
  a.eq(g.stat("int"), 80, "Inteligência igual");
  d.skill("pesca", 99.9);
  a.eq(g.stat("dex"), 80, "99,9 não é Grão-Mestre");
  d.skill("pesca", 100);
  // A skill above 100 still counts as a single point, so 120 gives 81 and no more.
  d.skill("magia", 120);
  a.eq(g.stat("dex"), 81, "pesca 100");
  a.eq(g.stat("int"), 81, "magia 120");
  // The bonus is derived from the skills on demand; a stored copy could disagree with them after a
  // skill changes.
  a.ok(!("gm" in g.state || "gmBonus" in g.state), "o bônus não vai no save");
});

rule(
  281,
  "efeitos temporários não empilham: vale só o maior por atributo, o mais fraco não soma (aviso) e o mais forte substitui",
  async (a, d) => {
    const { g } = d;
    d.unequipAll();
    d.skills(0);
    d.stats({ str: 100, dex: 125, int: 100 });
    g.status.buffs = [];
    d.clearLogs();
    // Clears the potion cooldown first, so that a refusal is due to the effect rule and not to
    // waiting time.
    const drink = (id: string): void => {
      g.potionCD = 0;
      useFromBag(g, id);
    };
    const stats = () => (["str", "dex", "int"] as const).map((key) => g.stat(key)).join();
    const named = (name: string) => g.status.buffs.some((buff) => buff.name === name);
    g.addBuff("str", 18, 120, "Força");
    a.eq(g.stat("str"), 118, "+18");
    d.give("pocao_forca", 2);
    drink("pocao_forca");
    a.eq(g.stat("str"), 118, "a poção mais fraca não soma");
    // A potion that would add nothing is not used up, so both remain; one of them is drunk further
    // down.
    a.eq(g.countItem("pocao_forca"), 2, "nem é bebida");
    a.ok(d.logHas("não somou"), "aviso");
    g.addBuff("all", 15, 120, "Bênção");
    // Strength keeps the stronger +18, while Dexterity goes from 125 to 140 and Intelligence from
    // 100 to 115.
    a.eq(stats(), "118,140,115", "Bênção vale nos outros dois");
    a.ok(d.logHas("não somou em parte"), "aviso da Bênção");
    d.give("pocao_agilidade_maior");
    drink("pocao_agilidade_maior");
    a.eq(g.stat("dex"), 145, "125 + 20, não 125 + 15 + 20");
    // The bound adds the limit of every layer to the base, so it catches effects that stack even
    // if the exact numbers change.
    a.ok(g.statParts("dex").total <= 125 + ITEM_STAT_MAX + GM_STAT_MAX + 20, "dentro do teto");
    // +18 is weaker than the active +20, so it must neither change the value nor leave an entry
    // behind.
    g.addBuff("dex", 18, 120, "Agilidade");
    a.ok(g.stat("dex") === 145 && !named("Agilidade"), "a mais fraca não entra");
    // The same name with a larger value takes over the old entry, giving 100 + 27 and not 100 + 18
    // + 27.
    g.addBuff("str", 27, 120, "Força");
    a.eq(g.stat("str"), 127, "o mesmo efeito se renova");
    g.addBuff("str", 30, 60, "Teste");
    a.ok(g.stat("str") === 130 && !named("Força"), "o mais forte substitui");
    // Bonuses and curses are ranked apart: the best bonus of +30 and the worst curse of -12 both
    // count, giving 118, and the -10 is ignored.
    g.addBuff("str", -12, 30, "Enfraquecer");
    g.addBuff("all", -10, 30, "Maldição");
    a.eq(g.stat("str"), 118, "das maldições, só a pior");

    g.status.buffs = [];
    a.eq(g.stat("str"), 100, "sem efeitos");
    drink("pocao_forca");
    a.eq(g.stat("str"), 110, "poção");
    d.skills({ magia: 100, avaliar: 0 });
    d.learn("forca");
    d.reagents(5);
    d.full();
    g.target = null;
    d.clearLogs();
    // Fixed luck keeps the cast from failing by chance. The extra step after the cast ends gives
    // the spell time to take effect before the value is read.
    await d.withRng("lucky", async () => {
      g.castSpell("forca");
      await d.stepUntil(() => !g.cast, 10);
      d.step(1.2);
    });
    // +12 from the spell beats the potion's +10, so the result is 112 and not 122.
    a.eq(g.stat("str"), 112, "a magia substitui a poção");
    g.status.buffs = [];
    d.skills(0);
  },
);

rule(282, "a joia conta no requisito de Força/Destreza da armadura (como a poção)", (a, d) => {
  d.unequipAll();
  d.skills(0);
  d.stats({ str: 65, dex: 65 });
  d.g.status.buffs = [];
  d.clearInv();
  a.ok(!wears(d, "peitoral", "valorita"), "Força 65: não veste peitoral de valorita");
  d.equip("anel_for_5");
  a.ok(wears(d, "peitoral", "valorita"), "com o anel: Força 75");
  d.g.unequip("chest");
  a.ok(!wears(d, "gibao_couro", "draconico"), "Destreza 65: não veste couro dracônico");
  // The cloak alone reaches 70, which is still too little. Ring and cloak then total 15 raw, cut
  // to 10, so the next attempt succeeds at 75 and not 80.
  d.equip("manto_des_5");
  a.ok(!wears(d, "gibao_couro", "draconico"), "com o manto: Destreza 70");
  d.equip("anel_des_5");
  a.ok(wears(d, "gibao_couro", "draconico"), "com o anel: Destreza 75");
  d.unequipAll();
  d.clearInv();
});

/**
 * Strict comparison lets boxes touch: one that ends at 100 and another that starts at 100 do not
 * overlap.
 */
const overlap = (one: DOMRect, other: DOMRect): boolean =>
  one.left < other.right && other.left < one.right && one.top < other.bottom && other.top < one.bottom;

const LEFT = ["helm", "neck", "chest", "legs", "feet"];
const RIGHT = ["weapon", "shield", "hands", "ring", "back"];
const SIZES = [
  [800, 360],
  [873, 393],
  [1100, 620],
] as const;

check(
  287,
  "boneco do inventário: casas anel, colar e costas com ícone vazio, sem sobrepor nada em 800×360 e 1100×620",
  async (a, d) => {
    const { ui } = d.g;
    d.unequipAll();
    d.equip("anel_for_5");
    ui.openPanel("inv");
    // The panel needs a moment to draw before its slots can be queried.
    await waitFrames(2);
    const slot = (name: string) => document.querySelector(`#panel .eslot[data-eq=${name}]`);
    for (const name of ["ring", "neck", "back"]) a.ok(slot(name), `casa ${name}`);
    for (const name of ["neck", "back"]) a.ok(slot(name)?.querySelector(".ph svg"), `${name}: ícone vazio`);
    for (const size of SIZES) {
      const [width, height] = size;
      const where = `${width}×${height}`;
      // Sizes are read inside the callback, while the page still has the requested dimensions. A
      // missing doll becomes an empty rectangle, which the width test below then reports.
      const { slots, doll } = await inBareFrame("#panel", size, (page) => ({
        slots: [...page.querySelectorAll<HTMLElement>(".eslot")].map((each) => ({
          name: each.dataset.eq ?? "",
          box: each.getBoundingClientRect(),
        })),
        doll: page.querySelector(".dollview")?.getBoundingClientRect() ?? new DOMRect(),
      }));
      a.eq(slots.length, 10, `${where}: 10 casas`);
      a.gt(doll.width, 0, `${where}: boneco`);
      slots.forEach((one, i) => {
        // Starting after the current slot compares each pair once and keeps a slot from being
        // tested against itself.
        for (const other of slots.slice(i + 1))
          a.ok(!overlap(one.box, other.box), `${where}: ${one.name} sobre ${other.name}`);
      });
      // A slot that was not found gives an empty box, which fails the minimum size of 44 instead
      // of throwing.
      const box = (name: string) => slots.find((each) => each.name === name)?.box ?? new DOMRect();
      for (const column of [LEFT, RIGHT])
        column.forEach((name, i) => {
          const here = box(name);
          // The first slot of a column is the reference for the others, with 1 pixel of slack;
          // each following slot must leave a gap of at least 4 pixels.
          a.near(here.left, box(column[0] ?? "").left, 1, `${where}: coluna de ${name}`);
          if (i) a.ok(here.top >= box(column[i - 1] ?? "").bottom + 4, `${where}: ${name} abaixo`);
          a.ok(here.width >= 44 && here.height >= 44, `${where}: ${name} ${here.width}×${here.height}`);
          a.ok(here.right <= width, `${where}: ${name} na tela`);
          // A slot must lie wholly to the left or to the right of the doll; half a pixel is
          // allowed for fractional layout.
          a.ok(here.right <= doll.left + 0.5 || here.left >= doll.right - 0.5, `${where}: ${name} ao lado do boneco`);
        });
    }
    ui.closePanel();
    d.unequipAll();
  },
);

/**
 * These lists are indexed by tier, which starts at 1, so position 0 is a filler. Keep all four in
 * step when a tier changes: tier 4, for instance, means "verita", "couro_escamado", 5 hides and
 * "amago_verita".
 */
const INGOTS = ["", "ferro", "cobre", "bronze", "verita", "valorita"];
const HIDES = ["", "couro", "couro_grosso", "couro_selvagem", "couro_escamado", "couro_draconico"];
const HIDES_OF_CLOAK = [0, 2, 4, 4, 5, 6];
const JEWEL_EXTRAS = ["", "", "", "perola", "amago_verita", "amago_valorita"];

rule(
  283,
  "receitas: joias na bigorna (Ferraria, pérola no III, Âmago no IV–V) e mantos no tear (Alfaiataria), com skill, ferramenta e materiais",
  async (a, d) => {
    const { g } = d;
    const expectRecipe = (id: string, station: string, skill: string, tier: number, ins: Record<string, number>) => {
      const recipe = RECIPES.find((one) => one.id === `r_${id}_${tier}`);
      a.ok(recipe, `${id}_${tier} existe`);
      if (!recipe) return;
      a.eq(
        `${recipe.station} ${recipe.skill} ${recipe.diff}`,
        `${station} ${skill} ${TIER_TABLE[tier]?.min}`,
        recipe.id,
      );
      // Compared as text, so the order of ingredients counts: the ingot before the extra, and the
      // cloth before the hide.
      a.eq(JSON.stringify(recipe.in), JSON.stringify(ins), `${recipe.id}: ingredientes`);
      a.ok(recipe.fixo, `${recipe.id}: material fixo`);
      // Asking for another metal must leave the ingredients as they are, because these recipes
      // carry a fixed material.
      a.eq(JSON.stringify(recipeFor(recipe, "verita").ins), JSON.stringify(ins), `${recipe.id}: sem escolha`);
    };
    for (const tier of TIERS) {
      // For tier 3 this yields one "perola", so a ring costs 2 bronze ingots and the pearl, and a
      // necklace 3 ingots and the pearl.
      const extra = JEWEL_EXTRAS[tier] ? { [JEWEL_EXTRAS[tier]]: 1 } : {};
      const ingot = `lingote_${INGOTS[tier]}`;
      for (const id of ["anel_for", "anel_des"])
        expectRecipe(id, "bigorna", "ferraria", tier, { [ingot]: 2, ...extra });
      expectRecipe("colar", "bigorna", "ferraria", tier, { [ingot]: 3, ...extra });
      const cloth = { tecido: 8, [HIDES[tier] ?? ""]: HIDES_OF_CLOAK[tier] ?? 0 };
      for (const kind of CLOAKS) expectRecipe(`manto_${kind}`, "tear", "alfaiataria", tier, cloth);
    }

    const craft = (id: string) => d.withRng("lucky", () => g.craft(id));
    d.skills(0);
    d.clearInv();
    d.give("lingote_ferro", 2);
    await craft("r_anel_for_1");
    a.eq(g.countItem("anel_for_1"), 1, "anel I com Ferraria 0");

    d.skill("ferraria", 100);
    d.give("lingote_valorita", 3);
    d.give("martelo_ferreiro_5");
    await craft("r_colar_5");
    // Ingots, hammer and skill are all there, so the refusal comes from the absent essence, and
    // the 3 ingots must survive it for the next attempt.
    a.eq(`${g.countItem("colar_5")} ${g.countItem("lingote_valorita")}`, "0 3", "sem Âmago: nada feito nem gasto");
    d.give("amago_valorita");
    await craft("r_colar_5");
    const left = ["colar_5", "amago_valorita", "lingote_valorita"].map((id) => g.countItem(id));
    a.eq(left.join(), "1,0,0", "colar V feito com o Âmago");
    a.ok(g.state.inv.find(({ id }) => id === "colar_5")?.by, "assinatura");
    d.skill("ferraria", 50);
    const necklace = RECIPES.find(({ id }) => id === "r_colar_5");
    if (necklace) a.lt(g.craftChance(necklace), 0.2, "dificuldade 90");

    d.skill("alfaiataria", 0);
    d.give("tecido", 8);
    d.give("couro_escamado", 5);
    await craft("r_manto_int_4");
    a.eq(g.countItem("manto_int_4"), 0, "sem tesoura T4: nada");
    d.give("tesoura_4");
    d.skill("alfaiataria", 80);
    await craft("r_manto_int_4");
    a.eq(g.countItem("manto_int_4"), 1, "manto IV");
    d.clearInv();
    d.skills(0);
  },
);

/** The entry of a loot list that is an essence, as "id:chance". */
function essenceOf({ loot = [] }: Pick<CreatureDef, "loot">): string {
  // Takes the first essence in the list; a creature without loot yields an empty text, which the
  // rule below uses as "none expected".
  const entry = loot.find(([id]) => id.startsWith("amago_"));
  return entry ? `${entry[0]}:${entry[1]}` : "";
}

const BOSS_ESSENCES = {
  ...{ golem_anciao: "amago_verita:0.1", sentinela: "amago_verita:0.35", bruxa_anciao: "amago_valorita:0.2" },
  ...{ dragao: "amago_valorita:0.2", velmorath: "amago_valorita:0.2", dragao_branco: "amago_valorita:0.05" },
  ...{ grakk: "", grul: "" },
};

rule(284, "Âmago só no saque: marcadas T3–T5 a 8%, chefes, Dragão Branco; o vale não dá", (a) => {
  const marked = { troll: "verita", serpente_lodo: "verita", ieti: "valorita", lobo: "", goblin: "" };
  // A type without a metal short-circuits to the empty text. The others build the same "id:chance"
  // form, with the chance taken from the shared constant.
  for (const [type, metal] of Object.entries(marked))
    a.eq(essenceOf(markedDef(type)), metal && `amago_${metal}:${AMAGO_CHANCE}`, `${type} marcado`);
  // Runs after `markedDef` was called for the same type, so it also shows that marking leaves the
  // ordinary definition unchanged.
  a.eq(essenceOf(MONSTERS.troll!), "", "troll comum não dá");
  for (const [type, essence] of Object.entries(BOSS_ESSENCES)) a.eq(essenceOf(MONSTERS[type]!), essence, type);
  a.eq(RITUAL.amago, "amago_valorita", "campeão do altar");
  // Replaces the random source with a constant: 0 passes the essence's chance and 0.999 misses it,
  // which makes both outcomes certain.
  const rolls = (chance: number) =>
    rollLoot(markedDef("ieti"), () => chance).items.some(({ id }) => id === "amago_valorita");
  a.ok(rolls(0) && !rolls(0.999), "sorteio");
  // A creature without `tierCap` counts as 9 and is skipped, so this covers just those capped at
  // tier 2 or lower.
  for (const [type, def] of Object.entries(MONSTERS))
    if (def && (def.tierCap ?? 9) <= 2) a.eq(essenceOf(def), "", `${type}: o vale não dá`);
});

check(
  286,
  "venda ao NPC só pelo material (o Âmago a 10%), Excepcional sem dobro; consignação e cópia do visual aceitam as casas novas",
  (a, d) => {
    const { g } = d;
    a.eq(sellPrice("anel_for_1"), 2 * sellPrice("lingote_ferro"), "anel pelo metal");
    // The necklace is worth its ingredients: three ingots plus the 450 that one essence sells for.
    a.eq(sellPrice("colar_5"), 3 * sellPrice("lingote_valorita") + 450, "colar pelo metal e pelo Âmago");
    a.eq(sellPrice("amago_valorita"), 450, "o Âmago a 10%");
    a.eq(sellUnit({ id: "anel_for_5", exc: true }), sellPrice("anel_for_5"), "joia excepcional sem dobro");
    a.eq(sellUnit({ id: "espada_larga", exc: true }), 2 * sellPrice("espada_larga"), "arma excepcional vale o dobro");
    a.lt(sellPrice("anel_for_5"), 0.2 * (ITEMS["anel_for_5"]?.price ?? 0), "joia não é fonte de ouro");
    d.clearInv();
    // The bag was just emptied, so the ring lies at index 0, where the sale below expects it. It
    // is exceptional but must still bring the plain price.
    d.give("anel_des_5", 1, { exc: true });
    const { gold } = g.state;
    g.sell(0, false, "bruna");
    a.eq(g.state.gold - gold, sellPrice("anel_des_5"), "venda à Bruna");
    for (const id of ["anel_for_3", "colar_5", "manto_int_2", "amago_verita"])
      a.eq(checkConsign({ id }), null, `consignação aceita ${id}`);

    const worn = { back: { id: "manto_int_4" }, ring: { id: "anel_for_5" }, chest: { id: "peitoral", mat: "cobre" } };
    // A round trip through the text that describes visible gear: the cloak survives, while the
    // ring has no visible part and is left out.
    const seen = decodeEquip(encodeEquip(worn as Equipment));
    a.ok(seen.back?.id === "manto_int_4" && !seen.ring, "os outros veem o manto, e não o anel");
    // An old text without an entry for the back must still decode, leaving that slot empty and the
    // chest intact.
    const old = decodeEquip("peitoral:cobre||||||");
    a.ok(old.chest?.mat === "cobre" && !old.back, "visual antigo sem costas");
    d.equip("manto_des_4");
    // The model option holds the cloak's tier and must follow both equipping and undressing.
    a.eq(g.model.opts?.manto, 4, "manto no herói");
    d.unequipAll();
    a.eq(g.model.opts?.manto ?? null, null, "sem manto");
  },
);
