import type { CharacterState, Hotbar, HotbarEntry } from "./types";

/** Spells that fill a magic hotbar, in this order. */
export const MAGIC_HOTBAR_SPELLS: readonly string[] = [
  "seta_magica",
  "bola_de_fogo",
  "raio",
  "raio_energia",
  "curar",
  "cura_maior",
  "paralisar",
  "teleporte",
  "explosao",
  "coluna_de_fogo",
  "protecao",
  "enfraquecer",
];

const special = (i: number): HotbarEntry => ({ t: "special", i });
const item = (id: string): HotbarEntry => ({ t: "item", id });
const skill = (id: string): HotbarEntry => ({ t: "skill", id });

/** The six first slots that a style starts with. */
export function defaultHotbar(style: string, state: Pick<CharacterState, "skills" | "spells">): Hotbar {
  const moves = [special(0), special(1), special(2)];
  if (style === "magia") {
    const bar = MAGIC_HOTBAR_SPELLS.filter((id) => state.spells.includes(id))
      .slice(0, 5)
      .map((id): HotbarEntry => ({ t: "spell", id }));
    while (bar.length < 5) bar.push(item(bar.length === 4 ? "pocao_mana" : "pocao_vida"));
    return [...bar, special(0)];
  }
  if (style === "arquearia") return [...moves, skill("esconder"), item("bandagem"), item("pocao_vida")];
  const own = skill((state.skills.domar ?? 0) >= 20 ? "domar" : "esconder");
  if (style === "luta") return [...moves, item("bandagem"), own, item("pocao_vida")];
  return [...moves, item("bandagem"), item("pocao_vida"), own];
}
