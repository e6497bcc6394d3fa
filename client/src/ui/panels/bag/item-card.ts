/*
 * Turns one piece into the short texts on its card. Each fact function gets the piece, its
 * definition and a reader for the character, and returns texts mixed with falsy values; itemFacts
 * runs them in the order of ALL_FACTS and keeps only the real texts. The results are markup, to be
 * inserted as they are. Apart from that, ITEM_ACTIONS says how a type is used from the card, and
 * sellText gives its price line.
 */
import { brief, colorHex, decimal, escapeHtml } from "../../../base/text";
import {
  bardaStats,
  CIRCLE_MANA,
  CIRCLE_NAMES,
  duraCur,
  duraMax,
  equipReq,
  GEAR_TYPES,
  hasDura,
  ITEM_STAT_MAX,
  ITEMS,
  itemTier,
  itemWeight,
  MATS,
  MONSTERS,
  pieceArmor,
  SKILLS,
  SPECIALS,
  SPELLS,
  STAT_LABEL,
  sellUnit,
  spellTier,
  TIERS,
  TREASURE,
} from "../../../data";
import { nameOfItem } from "../../../data/names";
import type { GearSlot, ItemDef, ItemPiece, ItemType, StatKey } from "../../../data/types";
import { mapSpot } from "../../../game/rules/treasure";
import { BOOK_CIRCLES, GATHERING_TOOLS } from "../../help/item-texts";

/** What the card needs to know of the character. */
export interface CardReader {
  /**
   * Compared with the owner stored in a stowed animal to tell whether it is the character's own.
   */
  name: string;
  skill(id: string): number;
  stat(key: StatKey): number;
  /** Personal cap of a skill. */
  cap(skill: string): number;
  knows(spell: string): boolean;
  bookTier(): number;
}

/** A piece below a fifth of its durability is about to break. */
export const isWorn = (piece: ItemPiece): boolean => hasDura(piece) && duraCur(piece) < duraMax(piece) * 0.2;

interface ItemAction {
  /**
   * A function where the wording depends on the piece, as with treasure maps.
   */
  label: string | ((piece: ItemPiece) => string);
  /** A second tap on the item does the same. */
  tap?: true;
}

/** The button that uses an item. */
export const ITEM_ACTIONS: { readonly [type in ItemType]?: ItemAction } = {
  weapon: { label: "Equipar", tap: true },
  shield: { label: "Equipar", tap: true },
  helm: { label: "Equipar", tap: true },
  chest: { label: "Equipar", tap: true },
  hands: { label: "Equipar" },
  legs: { label: "Equipar" },
  feet: { label: "Equipar" },
  ring: { label: "Equipar" },
  neck: { label: "Equipar" },
  back: { label: "Equipar" },
  food: { label: "Usar", tap: true },
  potion: { label: "Usar", tap: true },
  bandage: { label: "Usar", tap: true },
  throw: { label: "Arremessar" },
  book: { label: "Abrir" },
  tmap: { label: (piece) => (mapSpot(piece) ? "Onde fica?" : "Decifrar") },
  scroll: { label: "Aprender" },
  power: { label: "Ler" },
  deed: { label: "Construir" },
  pet: { label: "Soltar" },
  barding: { label: "Vestir no cavalo" },
};

/**
 * Inserts the text as it stands, so callers must escape names that may hold markup characters.
 */
const marked = (className: string, text: string): string => `<span class="${className}">${text}</span>`;
const gold = (text: string): string => marked("gold", text);
/**
 * Marks a requirement as met or unmet; the text itself stays the same.
 */
const reached = (ok: boolean, text: string): string => marked(ok ? "ok" : "no", text);
/**
 * Falls back to the id for an unknown skill and to an empty text when there is none.
 */
const skillName = (id: string | undefined): string => escapeHtml(SKILLS[id ?? ""]?.name ?? id ?? "");

/**
 * Falsy entries are allowed so that facts can be written as a condition and a text; 0 is among
 * them because an armor of 0 yields 0 itself.
 */
type Facts = (piece: ItemPiece, item: ItemDef, reader: CardReader) => (string | false | 0 | undefined | null)[];

const isGear = (item: ItemDef): boolean => GEAR_TYPES.includes(item.type as GearSlot);

const tierFacts: Facts = (piece, item) => {
  const tier = itemTier(piece);
  const def = TIERS[tier];
  // Tier 1 is worth a line only for gear, tools and items that declare a tier: a pickaxe reads "T1
  // · Comum", a potion shows no tier.
  if (!def || !(tier > 1 || isGear(item) || item.tool || item.tier)) return [];
  return [`<span style="color:${colorHex(def.color)}">T${tier} · ${def.name}</span>`];
};

const weaponFacts: Facts = (_, item) => {
  // Worked out before the type check, so that things with damage that are not weapons still show
  // it.
  const damage = Array.isArray(item.dmg) && `Dano ${item.dmg[0]}–${item.dmg[1]}`;
  if (item.type !== "weapon") return [damage];
  // Missing or empty specials give a falsy value, which drops the whole line; an unknown move
  // shows its id.
  const moves = item.specials?.map((id) => escapeHtml(SPECIALS[id]?.name ?? id)).join(" / ");
  return [
    damage,
    item.spd !== undefined && `Velocidade ${item.spd}`,
    `Skill: ${skillName(item.skill)}`,
    item.two ? "Duas mãos" : "Uma mão",
    moves && `Golpes: ${moves}`,
  ];
};

const scrollFacts: Facts = (_, item, { knows }) => {
  const spell = SPELLS[item.spell ?? ""];
  if (!spell || !item.spell) return [];
  const regs = Object.keys(spell.regs).map((id) => escapeHtml(nameOfItem(id)));
  return [
    `${CIRCLE_NAMES[spell.c]} círculo`,
    `Mana ${CIRCLE_MANA[spell.c]}`,
    regs.length > 0 && `Reagentes: ${regs.join(", ")}`,
    knows(item.spell) && marked("ok", "já está no grimório"),
  ];
};

const mapFacts: Facts = (piece, item, { skill }) => {
  if (item.type !== "tmap") return [];
  const spot = mapSpot(piece);
  // Coordinates are rounded to whole numbers: 10.4 and −20.6 read "(10, -21)".
  if (spot) return [gold(`Decifrado: X em (${Math.round(spot.x)}, ${Math.round(spot.z)})`)];
  // A map without a level counts as level 1. The figure is a recommendation, so it is not coloured
  // as met or unmet.
  return [`Cartografia recomendada: ${TREASURE[item.level ?? 1]?.carto ?? 0} (você: ${decimal(skill("cartografia"))})`];
};

const wearFacts: Facts = (piece) => {
  if (!hasDura(piece)) return [];
  const text = `Durabilidade ${Math.round(duraCur(piece))}/${duraMax(piece)}`;
  // isWorn judges the exact value, not the rounded text: 19.6 of 100 reads "20/100" and is still
  // marked.
  return [isWorn(piece) ? marked("no", text) : text];
};

const weightText = (piece: ItemPiece): string => `Peso ${brief(itemWeight(piece))} kg`;

const bonusFacts: Facts = (_, item) => {
  const bonuses = Object.entries(item.bonus ?? {}).map(([stat, n]) => gold(`+${n} ${STAT_LABEL[stat as StatKey]}`));
  // The note on the attribute limit is added only behind at least one bonus.
  return bonuses.length ? [...bonuses, `itens somam até +${ITEM_STAT_MAX} por atributo · sem requisito`] : [];
};

/**
 * The piece's own remaining burn goes before the default of its kind. Seconds are rounded up to
 * minutes, so 61 reads "2 min".
 */
const torchFacts: Facts = ({ burn }, item) =>
  item.torch
    ? ["Ilumina em volta (mão do escudo; não defende)", `Queima ${Math.ceil((burn ?? item.burn ?? 0) / 60)} min`]
    : [];

const bardingFacts: Facts = (piece, item, { skill }) => {
  if (item.type !== "barding") return [];
  // Barding without a metal is reckoned as ferro.
  const stats = bardaStats({ mat: piece.mat ?? "ferro", exc: !!piece.exc });
  return [
    `Cavalo: vida ${stats.hp}, armadura ${stats.armor}, dano ${stats.dmg[0]}–${stats.dmg[1]}`,
    `Cavaleiro: +${stats.rider} de armadura e firme na sela`,
    reached(skill("domar") >= 30, "Vestir: Domar 30"),
  ];
};

const petFacts: Facts = ({ pet }, _, { name, skill }) => {
  const animal = MONSTERS[pet?.type ?? ""];
  // No facts without a stowed animal, or for a kind that cannot be tamed.
  if (!pet || !animal?.tame) return [];
  const { slots, min } = animal.tame;
  const own = pet.dono === name;
  // Barding replaces the animal's own maximum: a horse in bronze with 65 health reads "65/140". An
  // animal with no stored health counts as full, while a stored 0 stays 0.
  const most = pet.barda ? bardaStats(pet.barda).hp : animal.hp;
  return [
    `Vida ${Math.round(pet.hp ?? most)}/${most}`,
    `${slots} vaga${slots > 1 ? "s" : ""} de seguidor ao soltar`,
    own ? marked("ok", "Seu animal") : reached(skill("domar") >= min, `Para soltar: Domar ${min}`),
  ];
};

const materialFacts: Facts = (piece, item) => {
  const material = MATS[piece.mat ?? ""];
  if (!material || !isGear(item) || itemTier(piece) <= 1) return [];
  // Copies the piece without its metal, so the armor difference below is due to the metal alone;
  // other traits, such as exceptional quality, are in both figures.
  const { mat: _, ...plain } = piece;
  const gain =
    item.type === "weapon"
      ? `+${Math.round(material.dmg * 100)}% dano`
      : `+${Math.round(pieceArmor(piece) - pieceArmor(plain))} armadura`;
  return [gold(`${material.name}: ${gain}`)];
};

const requirementFacts: Facts = (piece, _, { skill, stat }) => {
  const need = equipReq(piece);
  if (!need) return [];
  if (need.kind === "skill") {
    return [reached(skill(need.skill) >= need.min, `Requer ${need.min} em ${skillName(need.skill)}`)];
  }
  // For requirements other than a skill, the kind is itself the attribute to read.
  return [reached(stat(need.kind) >= need.min, `Requer ${need.min} de ${need.kind === "dex" ? "Destreza" : "Força"}`)];
};

const toolFacts: Facts = (piece, item) => {
  if (!item.tool) return [];
  const tier = itemTier(piece);
  // The magia tool is the spell book, so its tier is told in spell circles instead of gathering or
  // crafting.
  if (item.tool === "magia") return [`Guarda e conjura magias até T${tier} (círculo ${BOOK_CIRCLES[tier]})`];
  return [`${GATHERING_TOOLS.has(item.tool) ? "Coleta" : "Cria com material"} até T${tier}`];
};

/**
 * Kept apart from scrollFacts so that this requirement can stand at the end of the card.
 */
const scrollTierFacts: Facts = (_, item, { bookTier }) => {
  const spell = SPELLS[item.spell ?? ""];
  if (!spell) return [];
  const tier = spellTier(spell.c);
  return [reached(bookTier() >= tier, `Magia T${tier} (grimório T${tier}+)`)];
};

/**
 * The order here is the order on the card, and the tests rely on it. Facts that need just a line
 * or two are written in place.
 */
const ALL_FACTS: readonly Facts[] = [
  tierFacts,
  weaponFacts,
  (_, { dexPen, metal }) => [dexPen && `Destreza −${dexPen}`, metal && "Metal (atrapalha meditação)"],
  scrollFacts,
  (_, item, { cap }) => [item.type === "power" && `Limite atual: ${cap(item.skill ?? "")}`],
  mapFacts,
  wearFacts,
  (piece) => [weightText(piece)],
  (_, { magic, armor }) => [magic && `Poder mágico +${magic}%`, armor && `Armadura ${armor}`],
  bonusFacts,
  torchFacts,
  (_, { heal, mana }) => [heal && `Cura ${heal}`, mana && `Mana +${mana}`],
  ({ exc }, { jewel }) => [exc && gold(`Excepcional (+20%${jewel ? " de durabilidade" : ""})`)],
  ({ by }) => [by && `Criado por ${escapeHtml(by)}`],
  ({ bl }) => [bl && gold("Abençoado (não fica no corpo)")],
  bardingFacts,
  petFacts,
  materialFacts,
  requirementFacts,
  toolFacts,
  scrollTierFacts,
];

/** Everything worth knowing of a stack, as short texts of markup, in the order of the card. */
export function itemFacts(piece: ItemPiece, reader: CardReader): string[] {
  const item = ITEMS[piece.id];
  if (!item) return [];
  // Each function returns a list; the lists are joined, and then false, 0, null, undefined and
  // empty texts are removed.
  return ALL_FACTS.flatMap((facts) => facts(piece, item, reader)).filter((text): text is string => !!text);
}

export function sellText(piece: ItemPiece): string {
  const worth = sellUnit(piece);
  // A worth of 0 is treated like none at all.
  if (!worth) return "Nenhum mercador compra";
  return `Valor de venda: ${worth} ouro${ITEMS[piece.id]?.matSell !== undefined ? " (material)" : ""}`;
}
