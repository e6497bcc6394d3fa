import { isRecord, numberFrom } from "../base/loose";
import { clamp } from "../base/numbers";
import { MONSTERS } from "./creatures";
import { o } from "./grammar";
import { FARM } from "./island";
import { duraMax } from "./items/item-rules";
import { MATS } from "./items/tiers";
import type { Barding, ItemStack, Range, StowedPet } from "./types";

/** What is said of an animal that died. */
export const wayToWake = (kind: string): string =>
  `Veterinária 80+ ou a magia Ressurreição podem trazê-l${o(kind)} de volta.`;

/** Follower slots of a player. */
export const MAX_FOLLOWERS = 5;
/** Seconds to stand still beside an animal that is being stowed. */
export const PET_STOW_S = 3;

/** Metres from its master within which a pet fights. */
export const PET_LEASH = 35;

/** Metres within which a pack animal carries; up to `PACK_R2` it still does for `PACK_GRACE` seconds. */
export const PACK_R = 8;
export const PACK_R2 = 12;
export const PACK_GRACE = 3;

/** Kilograms that a pack animal adds to the load, by its master's taming. */
export const packBonus = (taming: number): number => 100 + clamp(taming, 0, 100);

/** Numbers that an animal's coat may have. A kind with fewer coats shares them out. */
export const COATS = 12;

/** A stored coat, or undefined: another one is drawn then. */
export const cleanCoat = (v: unknown): number | undefined =>
  Number.isInteger(v) && (v as number) >= 0 && (v as number) < COATS ? (v as number) : undefined;

// ---- barding --------------------------------------------------------------------------------------------------------

/** Damage of a barded horse, by the tier of the metal. */
const BARDED_DMG: readonly Range[] = [
  [5, 9],
  [5, 9],
  [5, 10],
  [6, 10],
  [6, 11],
  [7, 11],
];

export interface BardingStats {
  tier: number;
  hp: number;
  armor: number;
  dmg: Range;
  /** Armour that the rider gains. */
  rider: number;
}

const metalOf = (mat: unknown) => {
  const def = typeof mat === "string" ? MATS[mat] : undefined;
  return def?.fam === "metal" ? def : undefined;
};

/** What a horse under this barding has in place of its own values. */
export function bardaStats(barding?: Pick<Barding, "mat" | "exc"> | null): BardingStats {
  const tier = metalOf(barding?.mat)?.tier ?? 1;
  return {
    tier,
    hp: 110 + 10 * tier,
    armor: Math.round((8 + 2 * tier) * (barding?.exc ? 1.2 : 1)),
    dmg: BARDED_DMG[tier]!,
    rider: 2 + tier,
  };
}

/** Whether the barding still protects. */
export const bardaOk = (barding?: Barding | null): boolean => !!metalOf(barding?.mat) && (barding?.dura ?? 1) > 0;

// ---- animals that come out of storage -------------------------------------------------------------------------------
// Bags, banks and chests come from saves and messages: nothing in them is taken on trust.

/** Stored without angle brackets and short; markup still has to escape it. */
export function cleanPetName(v: unknown): string | null {
  if (typeof v !== "string" && typeof v !== "number") return null;
  return String(v).replace(/[<>]/g, "").slice(0, 16) || null;
}

function cleanBarding(v: unknown): Barding | null {
  if (!isRecord(v) || !metalOf(v.mat)) return null;
  const mat = v.mat as string;
  const exc = !!v.exc;
  return { mat, exc, dura: clamp(Math.round(numberFrom(v.dura, 0)), 0, duraMax({ id: "barda", mat, exc })) };
}

/** A stowed animal as it may be kept and released, or null when there is none to trust. */
export function cleanPetStack(stack: unknown): (ItemStack & { pet: StowedPet }) | null {
  const pet = isRecord(stack) ? stack.pet : null;
  if (!isRecord(pet) || typeof pet.type !== "string") return null;
  const def = MONSTERS[pet.type];
  if (!def?.tame || def.summoned) return null;
  const barda = def.barding ? cleanBarding(pet.barda) : null;
  const most = barda ? bardaStats(barda).hp : def.hp;
  const hp = Math.round(numberFrom(pet.hp, most));
  const coat = cleanCoat(pet.coat);
  return {
    id: "animal",
    qty: 1,
    pet: {
      type: pet.type,
      name: cleanPetName(pet.name),
      hp: hp >= 1 && hp <= most ? hp : most,
      dono: cleanPetName(pet.dono),
      ...(barda && { barda }),
      ...(coat !== undefined && { coat }),
    },
  };
}

/** A young farm animal, or null. Young mounts are never items. */
export function cleanFilhote(stack: unknown): (ItemStack & { pet: StowedPet }) | null {
  const pet = isRecord(stack) ? stack.pet : null;
  if (!isRecord(pet) || typeof pet.type !== "string") return null;
  const def = FARM[pet.type];
  return def && !def.montaria ? { id: "filhote", qty: 1, pet: { type: pet.type } } : null;
}
