import { Color, type IUniform, Vector3 } from "three";

/** One object each for the whole page: a single write reaches every material that holds it. */

/** World time in seconds. Written by the world's update. */
export const uTime: IUniform<number> = { value: 0 };

/** Strength of the wind. */
export const uWind: IUniform<number> = { value: 1 };

/** The player's place, for the cut-out of what hides the player. Written by the game's camera. */
export const uOcc: IUniform<Vector3> = { value: new Vector3(0, -999, 0) };

/** The place of the creature that the player fights: what hides it opens, too. Far below while there is none. */
export const uFoe: IUniform<Vector3> = { value: new Vector3(0, -999, 0) };

/** Where the player looks from: shadows, too, ask what stands between. The camera itself trembles in a fight. */
export const uEye: IUniform<Vector3> = { value: new Vector3(0, 999, 0) };

/** Cool light round the edges of characters. Written by the game's sky. */
export const uRim: IUniform<number> = { value: 0.35 };

/** How much of the bright picture of an open day is in force, 0 to 1. Written by the game's sky. */
export const uOpenDay: IUniform<number> = { value: 1 };

/** Whether the ground itself lies in the shade of clouds: the passes of a frame shade everything. */
export const uShades: IUniform<number> = { value: 1 };

/** How far the eye opens for a land that is dark by day, and how golden the low sun is. Written by the game's sky. */
export const uLift: IUniform<number> = { value: 0 };
export const uGold: IUniform<number> = { value: 0 };

/**
 * Light and fog of all waters. Written by the game's sky, then by the regions' own weather; until then the lake lies
 * in the haze behind the title.
 */
export const waterLight = {
  uSun: { value: new Vector3(0.5, 0.8, 0.3) },
  uSunCol: { value: new Color(1, 0.9, 0.7) },
  uSky: { value: new Color(0x8fa8c0) },
  uFog: { value: new Color(0x6e7f8c) },
  uFogNear: { value: 40 },
  uFogFar: { value: 140 },
  uLight: { value: 1 },
};
