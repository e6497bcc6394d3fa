import { clamp } from "../../base/numbers";
import { table } from "../../base/table";
import type { CreatureDef } from "../../data/types";

/** How a creature sounds when it is struck, when it cries, and how deep. */

export type BodyMaterial = "magic" | "stone" | "bone" | "armor" | "flesh";
export type VoiceName = "roar" | "screech" | "hiss" | "groan" | "growl";

/** As much of a creature as its sounds need. */
interface Sounding {
  readonly type: string;
  readonly def?: CreatureDef | null;
  readonly model?: { readonly height?: number };
}

const STONE_CREATURES: ReadonlySet<string> = new Set([
  "golem_basalto",
  "golem_anciao",
  "golem_brasa",
  "elemental_gelo",
]);
const BONE_CREATURES: ReadonlySet<string> = new Set(["esqueleto", "sentinela", "lich"]);

const VOICE_BY_TYPE = table<string, VoiceName>({
  goblin: "screech",
  goblin_batedor: "screech",
  bruxa_pantano: "screech",
  bruxa_anciao: "screech",
  aranha: "hiss",
  serpente_lodo: "hiss",
  jacare: "hiss",
});

/** What a blow meets. */
export function hitMaterial({ type, def }: Sounding): BodyMaterial {
  if (!def) return "flesh";
  if (def.summoned) return "magic";
  if (STONE_CREATURES.has(type)) return "stone";
  if (BONE_CREATURES.has(type)) return "bone";
  return type === "caranguejo" || def.armor >= 14 ? "armor" : "flesh";
}

/** The cry of a creature; null for the silent ones. */
export function creatureVoice({ type, def }: Sounding): VoiceName | null {
  if (!def || def.summoned || def.passive || STONE_CREATURES.has(type) || type === "esqueleto") return null;
  if (def.boss) return "roar";
  return VOICE_BY_TYPE[type] ?? (def.undead ? "groan" : "growl");
}

/** Silent creatures of stone, bone or shell: their steps are heard in place of a voice. */
export function hardFooted(creature: Sounding): boolean {
  const material = hitMaterial(creature);
  return material !== "flesh" && material !== "magic" && !creatureVoice(creature);
}

/** Playback rate of all that a creature utters: the bigger, the deeper. */
export const voiceRate = ({ model }: Sounding): number => clamp(1.7 / ((model?.height || 1.6) + 0.15), 0.6, 1.5);
