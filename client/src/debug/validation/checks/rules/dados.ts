/*
 * Cross-checks the game's data tables, so that an id written in one table is known to exist in the
 * table it refers to. Each rule walks one table, such as items, recipes, spells, creatures,
 * vendors or treasure, and looks up every reference it makes, with range tests for numbers beside
 * them. The failing id goes into the message, which points straight to the bad entry. One check
 * goes beyond data and builds the weapon models to see that they have geometry.
 */
import type { Mesh } from "three";
import {
  ITEMS,
  itemWeight,
  MATS,
  MAX_FOLLOWERS,
  MONSTERS,
  REAGENTS,
  RECIPES,
  recipeFor,
  SKILLS,
  SKIN,
  SPECIALS,
  SPELLS,
  STATIONS,
  STYLE_NAMES,
  sellPrice,
  TREASURE,
  VENDORS,
} from "../../../../data/index";
import type { CreatureDef, ItemDef, SpellDef } from "../../../../data/types";
import { makeWeapon } from "../../../../models/models";
import { KNUCKLES } from "../../../../models/weapons/tables";
import { checksOf } from "../../registry";

const check = checksOf("dados");
const rule = checksOf("dados", { headless: true });
const items = (): [string, ItemDef][] => Object.entries(ITEMS) as [string, ItemDef][];
const weapons = () => items().filter(([, item]) => item.type === "weapon");

rule(1, "todo item tem nome, tipo, preço e peso válidos", (a) => {
  for (const [id, item] of items()) {
    a.ok(item.name, `${id} sem nome`);
    a.ok(item.type, `${id} sem tipo`);
    a.finite(itemWeight({ id, qty: 1 }), `${id} peso`);
    a.finite(sellPrice(id), `${id} preço`);
  }
});

rule(2, "armas: skill de estilo válida, dano e velocidade coerentes", (a) => {
  for (const [id, item] of weapons()) {
    const skill = item.skill ?? "";
    a.ok(SKILLS[skill], `${id}: skill`);
    // Magic weapons and those of the "domar" skill are excused from having a named fighting style;
    // every other weapon needs one.
    a.ok(item.magic || skill in STYLE_NAMES || skill === "domar", `${id}: estilo`);
    // The defaults are chosen to fail: without a damage pair, low is 0 and high is -1, so the next
    // line reports the weapon instead of throwing.
    const [low = 0, high = -1] = Array.isArray(item.dmg) ? item.dmg : [];
    a.ok(Array.isArray(item.dmg) && low > 0 && high >= low, `${id}: dano`);
    a.gt(item.spd ?? 0, 0, `${id}: velocidade`);
    if (item.ranged) a.ok(ITEMS[item.ammo ?? ""], `${id}: munição`);
    for (const special of item.specials ?? []) a.ok(SPECIALS[special], `${id}: especial ${special}`);
  }
});

check(3, "modelos 3D de todas as armas são construídos", (a) => {
  for (const [id, { model }] of weapons()) {
    if (!model) continue;
    // Adds up vertices over the whole tree, since a model may be a group that has no geometry
    // itself; parts without a position attribute count as 0.
    let vertices = 0;
    makeWeapon(model).traverse((part) => {
      vertices += (part as Partial<Mesh>).geometry?.attributes.position?.count ?? 0;
    });
    // A kind that nobody knows is empty, too; only bare fists and knuckles without their model files may be.
    a.ok(vertices || model === "none" || KNUCKLES.includes(model), `${id}: modelo ${model}`);
  }
});

rule(4, "receitas: entradas, saídas, estação e skill existem", (a) => {
  const seen = new Set<string>();
  for (const recipe of RECIPES) {
    const { id } = recipe;
    a.ok(!seen.has(id), `receita duplicada ${id}`);
    seen.add(id);
    a.ok(STATIONS[recipe.station], `${id}: estação`);
    a.ok(SKILLS[recipe.skill], `${id}: skill`);
    const [out, qty] = recipe.out;
    a.ok(ITEMS[out], `${id}: saída ${out}`);
    a.gt(qty, 0, `${id}: quantidade`);
    // A metal recipe changes its inputs with the chosen material, so it is expanded once per entry
    // of `MATS`. For the others a single pass with "ferro" is enough.
    for (const mat of recipe.metal ? Object.keys(MATS) : ["ferro"])
      for (const input of Object.keys(recipeFor(recipe, mat).ins)) a.ok(ITEMS[input], `${id}: entrada ${input}`);
    if (recipe.needSpell) a.ok(SPELLS[recipe.needSpell], `${id}: magia ${recipe.needSpell}`);
  }
});

rule(5, "magias: círculo 1–8, reagentes válidos, alvo e tipo", (a) => {
  for (const [id, spell] of Object.entries(SPELLS) as [string, SpellDef][]) {
    a.ok(spell.c >= 1 && spell.c <= 8, `${id}: círculo`);
    a.ok(["self", "ally", "enemy", "pet"].includes(spell.target), `${id}: alvo`);
    for (const reagent of Object.keys(spell.regs))
      a.ok(REAGENTS[reagent] && ITEMS[reagent], `${id}: reagente ${reagent}`);
    // Scrolls are required up to circle 7; a circle 8 spell may go without one.
    if (spell.c <= 7) a.ok(ITEMS[`perg_${id}`], `${id}: pergaminho`);
    if (spell.kind === "summon")
      for (const creature of spell.creature ?? []) a.ok(MONSTERS[creature], `${id}: criatura ${creature}`);
  }
});

rule(6, "criaturas: saque, domar e montaria coerentes", (a) => {
  for (const [id, def] of Object.entries(MONSTERS) as [string, CreatureDef][]) {
    a.gt(def.hp, 0, `${id}: vida`);
    a.ok(Array.isArray(def.dmg) && Array.isArray(def.gold), `${id}: dano e ouro`);
    // Tokens that begin with "@" are not item ids, so they are exempt from the lookup.
    for (const [token] of def.loot ?? []) a.ok(token.startsWith("@") || ITEMS[token], `${id}: saque ${token}`);
    if (def.tame) {
      a.finite(def.tame.min, `${id}: domar`);
      // A creature that takes more slots than `MAX_FOLLOWERS` could not fit even with no other
      // follower.
      a.ok(def.tame.slots >= 1 && def.tame.slots <= MAX_FOLLOWERS, `${id}: vagas`);
    }
    // The value has to exceed 1 when present; creatures without it are skipped.
    if (def.mount) a.gt(def.mount, 1, `${id}: montaria`);
  }
  for (const [id, yields] of Object.entries(SKIN)) {
    a.ok(MONSTERS[id], `esfolar ${id}`);
    for (const item of Object.keys(yields ?? {})) a.ok(ITEMS[item], `esfolar ${id}: ${item}`);
  }
});

rule(7, "vendedores: estoque e animais existem", (a) => {
  for (const [id, vendor] of Object.entries(VENDORS)) {
    // An unknown item and an item without a price both come out as 0 here, so one test catches
    // either.
    for (const item of vendor.stock) a.gt(ITEMS[item]?.price ?? 0, 0, `${id}: ${item}`);
    // Existing as a creature is not enough: an animal for sale must also be a mount.
    for (const pet of Object.keys(vendor.pets ?? {})) a.ok(MONSTERS[pet]?.mount, `${id}: pet ${pet}`);
  }
});

rule(8, "tesouros: níveis 1–5 com mapas, metais e guardiões", (a) => {
  for (let level = 1; level <= 5; level++) {
    const treasure = TREASURE[level];
    a.ok(treasure, `nível ${level}`);
    a.ok(ITEMS[`mapa_${level}`], `mapa_${level}`);
    // A missing level is reported above; the optional chaining keeps these loops from throwing on
    // it.
    for (const mat of treasure?.mats ?? []) a.ok(MATS[mat], `metal ${mat}`);
    for (const guard of treasure?.guards ?? []) a.ok(MONSTERS[guard], `guardião ${guard}`);
  }
});
