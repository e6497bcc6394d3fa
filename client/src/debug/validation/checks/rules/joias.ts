import {
  ARMOR_TYPES,
  duraMax,
  equipReq,
  GEAR_TYPES,
  ITEMS,
  itemTier,
  pieceArmor,
  SKILLS,
} from "../../../../data/index";
import type { GearSlot, SkillDef } from "../../../../data/types";
import { wears } from "../../fixtures/bag";
import { inBareFrame } from "../../fixtures/bare-frame";
import { waitFrames } from "../../fixtures/wait";
import { checksOf } from "../../registry";

const check = checksOf("joias");
const TIERS = [1, 2, 3, 4, 5];
const CLOAKS = ["for", "des", "int"] as const;
const ATTRIBUTE = { for: "str", des: "dex", int: "int" } as const;

check(
  278,
  "dados: anel For/Des e colar +2…+10, manto armadura 1–5 e +1…+5, Âmagos, casas novas e ícone dividido do manto",
  (a) => {
    for (const slot of ["ring", "neck", "back"] as GearSlot[]) a.ok(GEAR_TYPES.includes(slot), `casa ${slot}`);
    const armour = ARMOR_TYPES as readonly string[];
    a.ok(armour.includes("back") && !armour.includes("ring") && !armour.includes("neck"), "só o manto é armadura");
    for (const tier of TIERS) {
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
        a.eq(ITEMS[id]?.iconOf ?? id, `manto_for_${tier}`, `${id}: ícone`);
      }
      const cloths = new Set(CLOAKS.map((kind) => ITEMS[`manto_${kind}_${tier}`]?.name.split(" da ")[0]));
      a.eq(cloths.size, 1, `mantos T${tier}: um só material`);
    }
    a.near(pieceArmor({ id: "manto_for_5", exc: true }), 6, 0.01, "manto excepcional");
    a.eq(ITEMS.amago_verita?.tier, 4, "Âmago de Verita");
    a.eq(ITEMS.amago_valorita?.tier, 5, "Âmago de Valorita");
    a.eq(duraMax({ id: "anel_for_5" }), 100, "durabilidade do anel");
    a.eq(duraMax({ id: "anel_for_5", exc: true }), 120, "excepcional: só +20% de durabilidade");
  },
);

check(280, "Grão-Mestre: +1 no atributo da skill por skill em 100, até +5 por atributo (calculado na hora)", (a, d) => {
  const { g } = d;
  d.unequipAll();
  d.skills(0);
  d.stats({ str: 80, dex: 80, int: 80 });
  const strong = (Object.entries(SKILLS) as [string, SkillDef][]).filter(([, skill]) => skill.stat === "str");
  strong.forEach(([id], i) => {
    d.skill(id, 100);
    a.eq(g.stat("str"), 80 + Math.min(5, i + 1), `${i + 1} skills em 100`);
  });
  a.gt(strong.length, 5, "skills de Força");
  a.eq(g.gmBonus("str"), 5, "até +5");
  a.eq(g.stat("dex"), 80, "Destreza igual");
  a.eq(g.stat("int"), 80, "Inteligência igual");
  d.skill("pesca", 99.9);
  a.eq(g.stat("dex"), 80, "99,9 não é Grão-Mestre");
  d.skill("pesca", 100);
  d.skill("magia", 120);
  a.eq(g.stat("dex"), 81, "pesca 100");
  a.eq(g.stat("int"), 81, "magia 120");
  a.ok(!("gm" in g.state || "gmBonus" in g.state), "o bônus não vai no save");
});

check(282, "a joia conta no requisito de Força/Destreza da armadura (como a poção)", (a, d) => {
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
  d.equip("manto_des_5");
  a.ok(!wears(d, "gibao_couro", "draconico"), "com o manto: Destreza 70");
  d.equip("anel_des_5");
  a.ok(wears(d, "gibao_couro", "draconico"), "com o anel: Destreza 75");
  d.unequipAll();
  d.clearInv();
});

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
    await waitFrames(2);
    const slot = (name: string) => document.querySelector(`#panel .eslot[data-eq=${name}]`);
    for (const name of ["ring", "neck", "back"]) a.ok(slot(name), `casa ${name}`);
    for (const name of ["neck", "back"]) a.ok(slot(name)?.querySelector(".ph svg"), `${name}: ícone vazio`);
    for (const size of SIZES) {
      const [width, height] = size;
      const where = `${width}×${height}`;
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
        for (const other of slots.slice(i + 1))
          a.ok(!overlap(one.box, other.box), `${where}: ${one.name} sobre ${other.name}`);
      });
      const box = (name: string) => slots.find((each) => each.name === name)?.box ?? new DOMRect();
      for (const column of [LEFT, RIGHT])
        column.forEach((name, i) => {
          const here = box(name);
          a.near(here.left, box(column[0] ?? "").left, 1, `${where}: coluna de ${name}`);
          if (i) a.ok(here.top >= box(column[i - 1] ?? "").bottom + 4, `${where}: ${name} abaixo`);
          a.ok(here.width >= 44 && here.height >= 44, `${where}: ${name} ${here.width}×${here.height}`);
          a.ok(here.right <= width, `${where}: ${name} na tela`);
          a.ok(here.right <= doll.left + 0.5 || here.left >= doll.right - 0.5, `${where}: ${name} ao lado do boneco`);
        });
    }
    ui.closePanel();
    d.unequipAll();
  },
);
