import type { GateSpot, Mood, Near, Stretch } from "./types";

/** What several lands' records say alike. */

export const ORDERLY = "ordeira: morrer aqui só desgasta o equipamento";
export const RED = "área vermelha: aqui você pode sofrer ataques e perder o que carrega";

/** Model files. */
export const CRYPT_KIT = "dungeon/criptas_kit.glb";
export const ASH_PROPS = "cinzaterra/cinzaterra_props.glb";
export const ASH_POST = "cinzaterra/cinzaterra_posto.glb";
export const SWAMP_PROPS = "pantano/pantano_props.glb";
export const SWAMP_POST = "pantano/pantano_posto.glb";
export const ICE_PROPS = "picos/picos_props.glb";
export const ICE_POST = "picos/picos_posto.glb";

/** A way straight home to the valley. */
export const portal = (x: number, z: number): GateSpot => ({ to: "vale", x, z, portal: true });

/** The air of a stretch of the way: as wide as its ground. */
export const along = (stretch: Stretch, mood: Mood): Near<Mood> => [stretch, stretch.r - 4, mood];

export const RAIDERS = { label: "Baú dos saqueadores", phrase: "os saqueadores ainda não trouxeram nada novo" };

/** Sunlit dust, ground like its tint, and no place with an air of its own. */
export const PLAIN_LIGHT = { tint: null, lift: null, mood: null, cave: null, near: [], shade: null, dust: true };
