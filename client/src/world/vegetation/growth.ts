/** What the small things at the player's feet are, land by land: rules that say where a plant stands and how it looks. */
import { type Color, SRGBColorSpace } from "three";
import { valueNoise } from "../../base/noise";
import { smoothstep } from "../../base/numbers";
import type { Growth } from "../terrain/types";

/** A spot that may be grown over. Weights are shares of the ground's layers. */
export interface Spot {
  x: number;
  z: number;
  /** Height above the sea. */
  y: number;
  grass: number;
  dirt: number;
  rock: number;
  paving: number;
  sand: number;
  /** 0 to 1: how rich the ground is; changes over a few metres. */
  rich: number;
  /** Three numbers from 0 to 1 that belong to the place. */
  dice: [number, number, number];
}

/** Writes the colour and answers the size; 0 where nothing grows. */
export type Rule = (spot: Spot, color: Color) => number;

const hsl = (color: Color, h: number, s: number, l: number): Color => color.setHSL(h, s, l, SRGBColorSpace);

const MEADOW = {
  blades({ y, grass, dirt, paving, sand, rich, dice: [a, b, c] }, color) {
    if (sand > 0.3 && y < 0.3) {
      // Reeds stand in the shallows.
      if (y < -0.45 || rich < 0.6 || a < 0.35) return 0;
      color.setRGB(1.5, 1.1 + 0.3 * b, 1);
      return 2 + 0.8 * c;
    }
    const much = grass + 0.25 * dirt + 0.16 * paving + 0.15 * sand;
    if (y < 0.25 || a > much * (0.35 + 1.1 * rich)) return 0;
    color.setScalar(0.85 + 0.3 * b);
    return (0.6 + 0.5 * rich + 0.3 * c) * (grass < 0.4 ? 0.65 : 1);
  },
  blossoms({ x, z, y, grass, rich, dice: [a, b, c] }, color) {
    if (grass < 0.55 || y < 0.4 || a > 2.2 * (rich - 0.68)) return 0;
    const kind = valueNoise(0.08 * x, 0.08 * z + 91) + 0.2 * (b - 0.5);
    if (kind < 0.34) hsl(color, 0.12, 0.8, 0.52);
    else if (kind < 0.5) hsl(color, 0.1, 0.25, 0.75);
    else if (kind < 0.72) hsl(color, 0.72, 0.42, 0.56);
    else hsl(color, 0.02, 0.7, 0.45);
    return 0.8 + 0.5 * c;
  },
  leaflets({ grass, dirt, rock, paving, y, rich, dice: [a, b, c] }, color) {
    if (rock > 0.5 && a < rock * (1.3 - rich)) {
      // Chips that frost has split off.
      hsl(color, 0.08, 0.07, 0.24 + 0.2 * b);
      return 1 + c;
    }
    const much = 0.3 * grass + 0.75 * dirt + 0.22 * paving;
    if (y < 0.4 || a > much * (1.4 - rich)) return 0;
    hsl(color, 0.05 + 0.07 * b, 0.5, 0.27 + 0.14 * c);
    return 0.8 + 0.5 * c;
  },
  pebbles({ y, grass, dirt, rock, paving, sand, rich, dice: [a, b, c] }, color) {
    if (y < -1.2) return 0; // the water above hides them
    // Scree gathers where nothing grows.
    const scree = smoothstep(0.2, 0.5, rock) * smoothstep(0.58, 0.44, rich);
    if (a > 0.04 * grass + 0.3 * dirt + 0.5 * rock + 0.5 * scree + 0.02 * paving + 0.2 * sand) return 0;
    hsl(color, 0.08, 0.06 + 0.08 * sand, 0.4 + 0.14 * b - 0.12 * scree * (1 - b) + 0.12 * sand);
    // Carts and feet leave no large stones on roads and squares.
    return 0.6 + scree * (0.5 + 1.5 * c * c) + (grass + rock > 0.4 ? 1.6 : 0.4) * c * c * c * (1.3 - 0.5 * rich);
  },
} satisfies Record<string, Rule>;

export type Kind = keyof typeof MEADOW;

/** What grows on one kind of land. Of a kind without a rule there is nothing. */
export type GrowthRules = { readonly [kind in Kind]?: Rule };

/** Small things are as dark as their ground. What shall be seen on burnt ground is painted that much brighter. */
const ON_BLACK = 3;

/** The black ground of Cinzaterra. */
const HEATH: GrowthRules = {
  pebbles: MEADOW.pebbles,
  /** Dry heather, in patches. */
  blades({ y, rich, dice: [a, b, c] }, color) {
    if (y < 0.6 || a > 3 * (rich - 0.48)) return 0;
    color.setRGB(1.2 + 0.3 * b, 0.68 + 0.2 * b, 1.15).multiplyScalar(ON_BLACK);
    return 0.7 + 0.5 * c;
  },
  /** The last of its flowers. */
  blossoms({ y, rich, dice: [a, b, c] }, color) {
    if (y < 0.6 || a > 2 * (rich - 0.5)) return 0;
    hsl(color, 0.88, 0.16, 0.34 + 0.1 * b).multiplyScalar(ON_BLACK);
    return 0.5 + 0.3 * c;
  },
  /** Flakes of ash, and now and then the splinters of a bone. */
  leaflets({ y, dice: [a, b, c] }, color) {
    if (y < 0.4 || a > 0.6) return 0;
    const bone = a < 0.04;
    if (bone) hsl(color, 0.11, 0.25, 0.5);
    else hsl(color, 0.07, 0.05, 0.3 + 0.18 * b);
    color.multiplyScalar(ON_BLACK);
    return bone ? 1.3 : 0.7 + 0.7 * c;
  },
};

/** Each area names its own in `terrain/`. */
export const GROWTHS: Readonly<Record<Growth, GrowthRules>> = {
  meadow: MEADOW,
  heath: HEATH,
  bare: { pebbles: MEADOW.pebbles },
};
