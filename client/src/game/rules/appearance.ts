import { isRecord } from "../../base/loose";
import { tableOf } from "../../base/table";
import { ITEMS, itemTier, MATS } from "../../data/index";
import type { ItemPiece } from "../../data/types";
import type { ModelOpts } from "../../models/rules/types";
import { linearRgb, rgbNumber } from "./light";
import type { Look } from "./types";

/** What a person can look like, and how stored looks become ones that still exist. */

export const SKIN_TONES: readonly (readonly [color: string, label: string])[] = [
  ["#ddab8c", "Clara"],
  ["#cfa386", "Média"],
  ["#c18e6a", "Trigueira"],
  ["#a7734f", "Morena"],
  ["#84563a", "Parda"],
  ["#5d3a26", "Negra"],
];
export const DEFAULT_SKIN = "#cfa386";

const LEGACY_SKINS = tableOf<string>()({
  "#f1c9a5": "#ddab8c",
  "#e0ac7e": "#cfa386",
  "#b07a4f": "#a7734f",
  "#6b4428": "#5d3a26",
});

export const HAIR_COLORS: readonly string[] = [
  "#1c1410",
  "#3a2416",
  "#6a4426",
  "#8a3a18",
  "#a8582a",
  "#a88050",
  "#d8b070",
  "#e8dcc0",
  "#9a9a9a",
  "#d8d8d8",
];
const DEFAULT_HAIR_COLOR = "#3a2416";

type StyleList = readonly (readonly [id: string, label: string])[];

/** In the order of the creation screen; the first of each sex is its default. */
export const HAIR_STYLES: { readonly male: StyleList; readonly female: StyleList } = {
  male: [
    ["short", "Curto"],
    ["lateral", "Repartido"],
    ["medio", "Médio"],
    ["rente", "Rente"],
    ["rabo", "Rabo de cavalo"],
    ["long", "Longo"],
    ["tranca", "Trança"],
    ["afro", "Crespo"],
    ["buzzed", "Raspado"],
    ["bald", "Careca"],
  ],
  female: [
    ["long", "Longo"],
    ["rabo", "Rabo de cavalo"],
    ["tranca", "Trança"],
    ["chanel", "Chanel"],
    ["reto", "Reto"],
    ["short", "Curto"],
    ["rente", "Rente"],
    ["afro", "Crespo"],
    ["buzzedf", "Raspado"],
  ],
};

/** Styles of the other sex, and retired ones. */
const HAIR_REMAP = {
  male: tableOf<string>()({ buns: "rabo", buzzedf: "buzzed", mohawk: "buzzed", chanel: "medio", reto: "medio" }),
  female: tableOf<string>()({
    buns: "rabo",
    buzzed: "buzzedf",
    mohawk: "buzzedf",
    bald: "buzzedf",
    lateral: "short",
    medio: "short",
  }),
};

export const BEARD_STYLES: readonly (readonly [value: Look["beard"], label: string])[] = [
  [false, "Sem"],
  ["rala", "Rala"],
  ["full", "Cheia"],
  ["goatee", "Cavanhaque"],
];

/** Hair of those who never chose any: their name decides. */
const NAME_HAIR_COLORS = [0x24160c, 0x3a2416, 0x1c1410, 0x6a4426, 0x8a3a18, 0x8a8a8a];

const HEX = /^#[0-9a-f]{6}$/i;
export const isHexColor = (v: unknown): v is string => typeof v === "string" && HEX.test(v);
const colorNumber = (hex: string): number => Number.parseInt(hex.slice(1), 16);

export function normalizeSkin(value: unknown): string {
  const skin = isHexColor(value) ? value.toLowerCase() : DEFAULT_SKIN;
  return LEGACY_SKINS[skin] ?? skin;
}

/** The look of a stored or received value, or null for what is none. The order of its fields is fixed. */
export function sanitizeLook(value: unknown): Look | null {
  if (!isRecord(value)) return null;
  const sex = value.sex === "female" ? "female" : "male";
  const styles = HAIR_STYLES[sex];
  const known = (id: unknown): id is string => styles.some(([style]) => style === id);
  const wanted = typeof value.hair === "string" ? value.hair : "";
  const other = HAIR_REMAP[sex][wanted];
  const hair = known(wanted) ? wanted : known(other) ? other : (styles[0]?.[0] ?? "short");
  const hairColor = isHexColor(value.hairColor) ? value.hairColor : DEFAULT_HAIR_COLOR;
  let beard: Look["beard"] = false;
  if (sex === "male" && value.beard) beard = value.beard === "goatee" || value.beard === "rala" ? value.beard : "full";
  return { sex, hair, hairColor, beard };
}

/** The colour times a factor of light. */
function darker(color: number, factor: number): number {
  const [r, g, b] = linearRgb(color);
  return rgbNumber(r * factor, g * factor, b * factor);
}

/** The model of a player character, from what its record or a server says of it. Old skin tones are converted. */
export function heroOpts(color: unknown, skin: unknown, name: unknown, look?: unknown): ModelOpts {
  const chosen = sanitizeLook(look);
  const h = nameHash(String(name ?? ""));
  const cloth = isHexColor(color) ? colorNumber(color) : 0x2f6fd6;
  return {
    kind: "human",
    hero: true,
    cloth,
    skin: colorNumber(normalizeSkin(skin)),
    sex: chosen?.sex ?? "male",
    hair: chosen ? colorNumber(chosen.hairColor) : (NAME_HAIR_COLORS[h % 6] ?? 0),
    hairStyle: chosen?.hair ?? "short",
    beard: chosen ? chosen.beard : h % 3 === 0,
    pauldron: "leather",
    cape: darker(cloth, 0.55),
    mantle: 0x3a2a1c,
    pants: 0x2e261e,
  };
}

/** By code point, so that an emoji counts once. */
function nameHash(name: string): number {
  let h = 0;
  for (const char of name) h = (Math.imul(h, 31) + char.charCodeAt(0)) >>> 0;
  return h;
}

/** The colour that a piece's material gives it; null for none and for plain iron. */
export function matTint(piece?: ItemPiece | null): number | null {
  const mat = piece?.mat;
  return mat && mat !== "ferro" ? (MATS[mat]?.color ?? null) : null;
}

/** Tier of the worn cape, or null. */
export const capeTier = (back?: ItemPiece | null): number | null => (back && ITEMS[back.id] ? itemTier(back) : null);
