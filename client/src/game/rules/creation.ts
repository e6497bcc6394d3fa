import { isRecord, type Loose, numberFrom } from "../../base/loose";
import { clamp } from "../../base/numbers";
import { ITEMS, MONSTERS, REAGENTS, SKILLS, START, TEMPLATES } from "../../data/index";
import type { Amounts, StatKey } from "../../data/types";
import { sanitizeLook } from "./appearance";
import { normalizeState } from "./normalize";
import type { CharacterBuild, CharacterState } from "./types";

/** A new character. There are no classes: what it can do decides what it starts with. */

const STATS: readonly StatKey[] = ["str", "dex", "int"];

/** By skill; the order breaks ties. */
const STARTER_WEAPONS: readonly (readonly [skill: string, weapon: string])[] = [
  ["espadas", "espada_larga"],
  ["macas", "maca"],
  ["esgrima", "kryss"],
  ["arquearia", "arco"],
  ["magia", "cajado_nodoso"],
  ["domar", "cajado_pastor"],
  ["luta", "soqueira_couro"],
];
const STARTER_SPELLS = ["seta_magica", "curar", "enfraquecer", "criar_comida", "agilidade", "forca", "protecao"];
/** From this much magic on. */
const ADEPT = 35;
const ADEPT_SPELLS = ["bola_de_fogo", "teleporte"];
const EVERYBODYS: Amounts = { machado: 1, picareta: 1, vara: 1, pocao_vida: 3, peixe_assado: 3, bandagem: 10 };
/** What whoever has one of these skills brings along for it. */
const TRADES: readonly (readonly [skills: readonly string[], goods: Amounts])[] = [
  [["lenhador", "carpintaria", "arcoaria"], { tora: 8, pena: 20 }],
  [["alfaiataria"], { tesoura: 1, tecido: 10 }],
  [["alquimia"], { erva_vermelha: 6, alho: 6 }],
  [["cartografia"], { mapa_1: 1 }],
  [["culinaria"], { carne_crua: 5 }],
];

/** Forces a free build into the rules of creation. A valid one comes back as it was. */
export function normalizeBuild(build: unknown): CharacterBuild {
  const raw: Loose = isRecord(build) ? build : {};
  const wanted: Loose = isRecord(raw.skills) ? raw.skills : {};
  const skills = Object.entries(wanted)
    .filter(([id, value]) => SKILLS[id] && numberFrom(value, 0) > 0)
    .map(([id, value]) => ({ id, value: Math.min(START.skillMax, Math.floor(numberFrom(value, 0) + 0.5)) }));
  const kept = [...skills].sort((a, b) => b.value - a.value).slice(0, START.skillCount);
  for (let excess = total(kept) - START.skillPoints; excess > 0; excess = total(kept) - START.skillPoints) {
    const top = kept.reduce((best, skill) => (skill.value > best.value ? skill : best));
    top.value -= Math.min(top.value, excess, 5);
  }

  const given: Loose = isRecord(raw.stats) ? raw.stats : {};
  const stats = { str: 0, dex: 0, int: 0 };
  for (const key of STATS)
    stats[key] = clamp(
      Math.floor((numberFrom(given[key], 0) || START.statPoints / 3) + 0.5),
      START.statMin,
      START.statMax,
    );
  for (let sum = stats.str + stats.dex + stats.int; sum !== START.statPoints; ) {
    const down = sum > START.statPoints;
    const key = STATS.reduce((best, k) => ((down ? stats[k] > stats[best] : stats[k] < stats[best]) ? k : best));
    stats[key] += down ? -1 : 1;
    sum += down ? -1 : 1;
  }
  const chosen = kept.filter((skill) => skill.value > 0);
  return { skills: Object.fromEntries(chosen.map(({ id, value }) => [id, value])), stats };
}

const total = (skills: readonly { value: number }[]): number => skills.reduce((sum, { value }) => sum + value, 0);

/** A new character from a ready-made one's key or a free build. */
export function newCharacter(
  name: string,
  color: string,
  skin: string,
  choice?: string | CharacterBuild | null,
  look?: unknown,
): CharacterState {
  const ready = typeof choice === "string";
  const source: Pick<CharacterBuild, "stats"> & { skills: { readonly [id: string]: number } } = ready
    ? (TEMPLATES[choice] ?? TEMPLATES.guerreiro)
    : normalizeBuild(choice);
  const stats = { ...source.stats };
  const skills: Record<string, number> = {};
  for (const id of Object.keys(SKILLS)) skills[id] = Math.min(START.skillMax, source.skills[id] ?? 0);
  // What every record starts with, `normalizeState` fills in.
  const record = {
    v: 3,
    name,
    color,
    skin,
    look: sanitizeLook(look),
    template: ready ? choice : "custom",
    skills,
    stats,
    hp: 50 + stats.str,
    mana: 20 + stats.int,
    stam: 50 + stats.dex,
    gold: 150,
    inv: [],
    equip: { weapon: null, shield: null, helm: null, chest: null },
    spells: [],
    pets: [],
    opts: { autoLoot: true, autoSkin: true },
    ghost: false,
    created: Date.now(),
    tut: { step: 1, n: 0, t: 0 },
  } as unknown as CharacterState;
  starterKit(record);
  return normalizeState(record);
}

/** Hands out the kit that fits the skills. All of it is blessed: death does not take it. */
export function starterKit(record: CharacterState): void {
  const { skills, inv, equip } = record;
  const has = (...ids: readonly string[]): boolean => ids.some((id) => (skills[id] ?? 0) > 0);
  const give = (id: string, n: number): void => {
    const stack = ITEMS[id]?.stack;
    const held = stack && inv.find((entry) => entry.id === id && entry.bl);
    if (held) held.qty += n;
    else for (let i = 0; i < (stack ? 1 : n); i++) inv.push({ id, qty: stack ? n : 1, bl: true });
  };

  const giveAll = (goods: Amounts): void => {
    for (const [id, n] of Object.entries(goods)) give(id, n);
  };

  giveAll(EVERYBODYS);

  let best = 0;
  let fight = "";
  for (const [skill, weapon] of STARTER_WEAPONS) {
    const value = skills[skill] ?? 0;
    if (value <= best) continue;
    best = value;
    fight = skill;
    equip.weapon = { id: weapon, bl: true };
  }
  if (fight === "arquearia") give("flecha", 150);
  if (has("defesa") && !(equip.weapon && ITEMS[equip.weapon.id]?.two))
    equip.shield = { id: "escudo_redondo", bl: true };
  equip.chest = { id: "gibao_couro", bl: true };
  equip.feet = { id: "botas_couro", bl: true };
  if (has("cura", "veterinaria")) give("bandagem", 20);
  if (has("magia", "inscricao")) {
    const adept = (skills.magia ?? 0) >= ADEPT;
    give(adept ? "grimorio_2" : "grimorio", 1);
    for (const reagent of Object.keys(REAGENTS)) give(reagent, 15);
    record.spells = adept ? [...STARTER_SPELLS, ...ADEPT_SPELLS] : [...STARTER_SPELLS];
    if (has("inscricao")) give("pergaminho_branco", 10);
  }
  if ((skills.domar ?? 0) >= 40)
    record.pets.push({ type: "cavalo", name: null, hp: MONSTERS.cavalo.hp, command: "seguir" });
  if (has("ferraria", "mineracao")) {
    if (equip.weapon) give("martelo_ferreiro", 1);
    else equip.weapon = { id: "martelo_ferreiro", bl: true };
  }
  for (const [trade, goods] of TRADES) if (has(...trade)) giveAll(goods);
}
