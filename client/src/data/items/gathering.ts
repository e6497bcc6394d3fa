import { table, tableOf } from "../../base/table";
import { type LandWith, type Named, ofLands } from "../lands/lands";
import type { ItemDef } from "../types";

const tool = (name: string, skill: string, price: number, w: number, type: "tool" | "book" = "tool"): ItemDef => ({
  name,
  type,
  price,
  w,
  tool: skill,
  tier: 1,
});

/** The plain tools. The smith's hammer stands among the weapons, and there is no plain saw. */
export const TOOLS = {
  machado: tool("Machado de Lenhador", "lenhador", 20, 4),
  picareta: tool("Picareta", "mineracao", 25, 10),
  vara: tool("Vara de Pesca", "pesca", 15, 2),
  tesoura: tool("Tesoura", "alfaiataria", 15, 1),
  grimorio: tool("Grimório", "magia", 25, 3, "book"),
};

/** Tool → its name at tier 1 to 5. */
export const TOOL_NAMES = tableOf<readonly [string, string, string, string, string]>()({
  picareta: ["Picareta", "Picareta Reforçada", "Picareta Temperada", "Picareta de Mestre", "Picareta Lendária"],
  machado: [
    "Machado de Lenhador",
    "Machado de Lenhador Reforçado",
    "Machado de Lenhador Temperado",
    "Machado de Lenhador de Mestre",
    "Machado de Lenhador Lendário",
  ],
  vara: [
    "Vara de Pesca",
    "Vara de Pesca Reforçada",
    "Vara de Pesca Temperada",
    "Vara de Pesca de Mestre",
    "Vara de Pesca Lendária",
  ],
  tesoura: ["Tesoura", "Tesoura Reforçada", "Tesoura Temperada", "Tesoura de Mestre", "Tesoura Lendária"],
  martelo_ferreiro: [
    "Martelo de Ferreiro",
    "Martelo de Ferreiro Reforçado",
    "Martelo de Ferreiro Temperado",
    "Martelo de Ferreiro de Mestre",
    "Martelo de Ferreiro Lendário",
  ],
  serrote: ["", "Serrote Reforçado", "Serrote Temperado", "Serrote de Mestre", "Serrote Lendário"],
  grimorio: ["Grimório", "Grimório Encadernado", "Grimório Arcano", "Grimório do Arquimago", "Grimório Lendário"],
});

/** Price of a tool's tier in plain ones, at 1 to 5. */
export const TOOL_PRICE_MULT: readonly number[] = [0, 1, 6, 15, 35, 80];

export const toolId = (base: string, tier: number): string => (tier <= 1 ? base : `${base}_${tier}`);

/** The fish of each tier; tier 1 comes first, at 0. */
export const FISH: readonly string[] = ["peixe", "truta", "peixe_grande", "esturjao", "peixe_abissal"];
/** Highest tier that bites in an area; "outras" stands for every area that is not named. */
export const FISH_CAP = table<number>([...ofLands(({ fish }) => fish), ["outras", 3]]) as Named<
  "outras" | LandWith<"fish">,
  number
>;

/** Kind of herb node → herb. */
export const HERB_NODES = table({
  herb_red: "erva_vermelha",
  herb_blue: "erva_azul",
  herb_swamp: "raiz_brejo",
  herb_ice: "flor_gelo",
});
/** Reagents that may come with any herb, and the chance of one. */
export const HERB_BONUS: readonly string[] = ["ginseng", "mandragora", "alho", "erva_moura"];
export const HERB_BONUS_CHANCE = 0.3;

/** Kind of crop node → its harvest, the skill it trains and its label. */
export const CROP_NODES = tableOf<{ readonly item: string; readonly skill: string; readonly no: string }>()({
  wheat: { item: "trigo", skill: "culinaria", no: "Feixe de trigo" },
});

/** Chance of ash salt with each ore from a rock of the ash region. */
export const SAL_CINZA = 0.2;

/** In lawless areas: chance that a rock is a rich vein, and factor on the gold of the dead. */
export const RED_RICH = 0.15;
export const RED_GOLD = 1.5;
