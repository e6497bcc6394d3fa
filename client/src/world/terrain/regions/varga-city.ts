/** Where everything stands in the Cidade de Varga. Metres from the middle of its square. */
import type { GroundPoint } from "../../../base/points";

/** Width along the front, depth behind it. */
export interface CityHouse extends GroundPoint {
  readonly w: number;
  readonly d: number;
  /** Built of stone; the others are half-timbered. */
  readonly stone: boolean;
}

const house = (x: number, z: number, w: number, d: number, stone = false): CityHouse => ({ x, z, w, d, stone });

export const VARGA_CITY = {
  /** Radius of the palisade. */
  wall: 50,
  bank: { x: 0, z: -27, w: 10, d: 8 },
  /** The banker stands behind it, in the open. */
  counter: { x: 0, z: -20.4 },
  forge: { x: 31, z: 16 },
  anvil: { x: 27.5, z: 19.5 },
  barn: { x: -30, z: 24, w: 12, d: 7 },
  corral: { x: -14, z: 32, r: 5 },
  wagon: { x: -39, z: -13 },
  mill: { x: 22, z: -36 },
  fire: { x: 11, z: 22 },
  shrine: { x: -22, z: -22 },
  houses: [
    house(10, -34, 7, 6),
    house(-14, -34, 7, 6, true),
    house(-34, -22, 6.5, 6),
    house(36, -16, 6, 6, true),
    house(24, -12, 7, 5.5),
    house(-28, 11, 7, 6),
    house(6, 35, 9, 7, true),
    house(-4, 41, 6.5, 6),
    house(24, 33, 6.5, 6),
    house(36, 22, 6, 6, true),
    house(-22, 40, 6, 5.5, true),
  ],
  /** Degrees at which the market's stalls stand, 11 m from the middle. */
  stalls: [30, 90, 150, 210, 330],
} as const;

/** Where carpets lie before the stalls, and the angle at which each is seen from the middle. */
export const CARPET_SPOTS: readonly (GroundPoint & { readonly a: number })[] = VARGA_CITY.stalls.map((degrees, i) => {
  const a = (degrees * Math.PI) / 180 + 0.05 * ((i % 3) - 1);
  return { a, x: 8.2 * Math.cos(a), z: 8.2 * Math.sin(a) };
});

/** Names of the districts: what is drawn, culled and simplified together. */
export type VargaDistrict = "praca" | "noroeste" | "nordeste" | "oeste" | "leste" | "sudoeste" | "sudeste";

export function vargaDistrict(x: number, z: number): VargaDistrict {
  if (Math.abs(x) <= 17 && Math.abs(z) <= 17) return "praca";
  if (z < -17) return x < 0 ? "noroeste" : "nordeste";
  if (z > 17) return x < 0 ? "sudoeste" : "sudeste";
  return x < 0 ? "oeste" : "leste";
}
