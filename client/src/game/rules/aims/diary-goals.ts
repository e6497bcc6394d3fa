/*
 * Measures an adventurer against fixed long-term goals. `met` answers whether a goal is reached,
 * `progress` gives the numbers on the way there, and `goalText` joins those numbers to the goal's
 * text. Nothing here remembers a goal once reached.
 */
import { grouped } from "../../../base/text";
import { GEAR_TYPES, ITEMS, itemTier, MONSTERS, VENDORS } from "../../../data/index";
import type { GearSlot, ItemPiece } from "../../../data/types";
import { regionAt } from "../../../world/terrain/frames";
import type { Adventurer } from "./types";

/** The six long-term goals of the diary. */

export interface Goal {
  /**
   * Must also stand in `DIARIO_GOAL_IDS`: `cleanDiario` keeps only the ids listed there when a
   * diary is loaded.
   */
  id: string;
  nome: string;
  txt: string;
  /** Missing for what only an event tells. */
  met?: (game: Adventurer) => boolean;
  /** How far one is: what one has, what it takes, and of what. */
  progress?: (game: Adventurer) => readonly [have: number, need: number, unit: string];
}

/**
 * Read once, when the module loads; the text and the progress of the goal share this number and so
 * cannot disagree.
 */
const HORSE_PRICE = VENDORS["rui"]?.pets?.["cavalo"] ?? 550;
const DEED_PRICE = ITEMS["escritura_cabana"]?.price ?? 7500;

/** Money toward a price, in the bag and the bank. */
const savings =
  (price: number) =>
  ({ state }: Adventurer) =>
    [Math.min(price, state.gold + state.bank.gold), price, "de ouro"] as const;

const isMount = (type: string | undefined): boolean => !!MONSTERS[type ?? ""]?.mount;

const isVeteranGear = (piece: ItemPiece | null | undefined): boolean => {
  const item = ITEMS[piece?.id ?? ""];
  return !!piece && !!item && !item.tool && GEAR_TYPES.includes(item.type as GearSlot) && itemTier(piece) >= 3;
};

/**
 * The 0 keeps an empty skill table from giving -Infinity.
 */
const bestSkill = ({ state }: Adventurer): number => Math.max(0, ...Object.values(state.skills));

export const DIARIO_GOALS: readonly Goal[] = [
  {
    id: "cavalo",
    nome: "Uma montaria",
    txt: `Tenha um cavalo: compre com o Cavalariço Rui (${HORSE_PRICE} de ouro) ou dome um`,
    // An animal counts as a stored pet, as a live one, or packed as an item in bag or bank. Gold
    // alone moves the progress but never meets the goal.
    met: ({ state, pets }) =>
      state.pets.some(({ type }) => isMount(type)) ||
      pets.some(({ def }) => !!def.mount) ||
      [...state.inv, ...state.bank.items].some(({ id, pet }) => id === "animal" && isMount(pet?.type)),
    progress: savings(HORSE_PRICE),
  },
  {
    id: "cinzaterra",
    nome: "Além do vale",
    txt: "Chegue à Charneca de Cinzaterra, pela passagem ao sul do vale (T3)",
    met: ({ pos }) => regionAt(pos.x)?.key === "ash",
  },
  {
    id: "peca_t3",
    nome: "Equipamento de veterano",
    txt: "Tenha uma peça de equipamento T3 (bronze, freixo ou couro selvagem)",
    met: ({ state }) => [...state.inv, ...state.bank.items, ...Object.values(state.equip)].some(isVeteranGear),
  },
  {
    id: "chefe",
    nome: "Matador de chefes",
    txt: "Derrote um chefe (o Grul, no Acampamento Orc, é o primeiro do vale)",
  },
  {
    id: "cabana",
    nome: "Um lugar no mundo",
    txt: `Ganhe a sua ilha (a escritura da Cabana, com a Arquiteta Lia, ${grouped(DEED_PRICE)} de ouro)`,
    met: ({ state }) => !!state.ilha,
    progress: savings(DEED_PRICE),
  },
  {
    id: "gm",
    nome: "Grão-Mestre",
    txt: "Chegue a 100 (Grão-Mestre) em uma habilidade",
    met: (game) => bestSkill(game) >= 100,
    // Rounded down, so 99.9 shows as 99 and not as a 100 that is not yet met.
    progress: (game) => [Math.floor(bestSkill(game)), 100, "na melhor habilidade"],
  },
];

/** A goal and how far one is. */
export function goalText(goal: Goal, game: Adventurer): string {
  const [have, need, unit] = goal.progress?.(game) ?? [0, 0, ""];
  // With 200 gold in the bag and 100 in the bank, a price of 550 reads 300/550. The numbers vanish
  // once the need is reached, and a goal without `progress` compares 0 with 0 and shows its plain
  // text.
  return have < need ? `${goal.txt} (${grouped(have)}/${grouped(need)} ${unit})` : goal.txt;
}
