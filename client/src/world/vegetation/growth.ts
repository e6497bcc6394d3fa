/** What the small things at the player's feet are, land by land: rules that say where a plant stands and how it looks. */
import { type BufferGeometry, type Color, SRGBColorSpace } from "three";
import { valueNoise } from "../../base/noise";
import { smoothstep } from "../../base/numbers";
import type { Growth } from "../terrain/types";
import {
  bladesGeometry,
  blossomsGeometry,
  brackenGeometry,
  kelpGeometry,
  leafletsGeometry,
  litterGeometry,
  marramGeometry,
  mushroomsGeometry,
  pebblesGeometry,
  shellsGeometry,
  twigsGeometry,
} from "./small-things";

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
  /** Under a crown or along a wall, where the wind leaves what it carries. Only told of fallen leaves. */
  lee: boolean;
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
  leaflets({ grass, dirt, rock, paving, y, rich, lee, dice: [a, b, c] }, color) {
    if (rock > 0.5 && a < rock * (1.3 - rich)) {
      // Chips that frost has split off.
      hsl(color, 0.08, 0.07, 0.24 + 0.2 * b);
      return 1 + c;
    }
    const much = 0.3 * grass + 0.75 * dirt + 0.22 * paving;
    if (y < 0.4 || a > (lee ? 0.4 + much : 0.33 * much) * (1.4 - rich)) return 0;
    hsl(color, 0.05 + 0.07 * b, 0.42, 0.24 + 0.1 * c);
    return 0.8 + 0.5 * c;
  },
  pebbles({ y, grass, dirt, rock, paving, sand, rich, dice: [a, b, c] }, color) {
    if (y < -1.2) return 0; // the water above hides them
    // Scree gathers where nothing grows.
    const scree = smoothstep(0.2, 0.5, rock) * smoothstep(0.58, 0.44, rich);
    if (a > 0.04 * grass + 0.3 * dirt + 0.5 * rock + 0.5 * scree + 0.02 * paving + 0.2 * sand) return 0;
    // A stone lies in its earth long enough to take its colour.
    const soil = dirt + 0.7 * grass;
    hsl(color, 0.08, 0.06 + 0.08 * sand + 0.2 * soil, 0.42 + 0.1 * b - 0.06 * soil + 0.12 * sand);
    // Carts and feet leave no large stones on roads and squares.
    return 0.6 + scree * (0.5 + 1.5 * c * c) + (grass + rock > 0.4 ? 1.6 : 0.4) * c * c * c * (1.3 - 0.5 * rich);
  },
} satisfies Record<string, Rule>;

export type Kind = keyof typeof MEADOW;

/** What the small things of each kind look like in the meadow. */
export const SHAPES: Readonly<Record<Kind, () => BufferGeometry>> = {
  blades: bladesGeometry,
  blossoms: blossomsGeometry,
  leaflets: leafletsGeometry,
  pebbles: pebblesGeometry,
};

/** What grows on one kind of land. Of a kind without a rule there is nothing. */
export interface LandGrowth {
  readonly rules: { readonly [kind in Kind]?: Rule };
  /** Shapes that take the place of the meadow's. */
  readonly shapes?: { readonly [kind in Kind]?: () => BufferGeometry };
}

/** Small things are as dark as their ground. What shall be seen on burnt ground is painted that much brighter. */
const ON_BLACK = 1.8;

/** The black ground of Cinzaterra. */
const HEATH: LandGrowth["rules"] = {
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

/** Grey sand and thin turf: marram in clumps, thrift, and what the tide brought. */
const SHORE: LandGrowth = {
  rules: {
    blades({ y, grass, dirt, sand, rich, dice: [a, b, c] }, color) {
      const much = grass + 0.12 * dirt + 0.25 * sand;
      // In thick clumps with bare sand between them.
      if (y < 1 || a > 6 * much * (rich - 0.5)) return 0;
      color.setRGB(1.4, 1.2, 1.5).multiplyScalar(0.85 + 0.35 * b);
      return 0.8 + 0.6 * c + 0.5 * rich;
    },
    blossoms({ y, grass, rich, dice: [a, b, c] }, color) {
      if (y < 1.8 || grass < 0.2 || a > 3 * (rich - 0.62)) return 0;
      hsl(color, 0.9 + 0.04 * b, 0.35, 0.62);
      return 0.7 + 0.4 * c;
    },
    /** Kelp along the tide line. */
    leaflets({ y, sand, rich, dice: [a, b, c] }, color) {
      if (sand < 0.3 || Math.abs(y - 0.32) > 0.1 || a > 2.4 * (rich - 0.35)) return 0;
      hsl(color, 0.11 + 0.05 * b, 0.4, 0.2 + 0.08 * c).multiplyScalar(1.2);
      return 0.9 + 0.7 * c;
    },
    pebbles({ y, dirt, rock, sand, rich, dice: [a, b, c] }, color) {
      if (y < -1 || a > 0.12 * dirt + 0.5 * rock + 0.55 * sand * (1.2 - rich)) return 0;
      hsl(color, 0.08, 0.1, 0.55 + 0.25 * b);
      return 0.6 + 0.7 * c;
    },
  },
  shapes: { blades: marramGeometry, leaflets: kelpGeometry, pebbles: shellsGeometry },
};

/** Deep litter under old trees; moss, mushrooms in rings, dead twigs. */
const WOODS: LandGrowth = {
  rules: {
    /** Bracken in thickets; nothing of it on trodden ground. */
    blades({ y, dirt, rich, dice: [a, b, c] }, color) {
      if (y < 0.3 || dirt > 0.88 || a > 0.05 + 1.9 * (rich - 0.5)) return 0;
      color.setRGB(0.62, 1, 0.5).multiplyScalar(0.8 + 0.5 * b);
      return 0.8 + 0.7 * c;
    },
    blossoms({ x, z, y, rich, dice: [a, b, c] }, color) {
      if (y < 0.4 || a > 2.6 * (rich - 0.56)) return 0;
      const pale = valueNoise(0.11 * x + 31, 0.11 * z) > 0.42;
      if (pale) hsl(color, 0.12, 0.3, 0.62 + 0.1 * b);
      else hsl(color, 0.05, 0.6, 0.34 + 0.08 * b);
      color.multiplyScalar(1.25);
      return 0.5 + 0.6 * c;
    },
    leaflets({ y, grass, dirt, rich, dice: [a, b, c] }, color) {
      if (y < 0.3 || a > 0.75 + 0.5 * dirt + 0.2 * grass - 0.4 * rich) return 0;
      hsl(color, 0.045 + 0.05 * b, 0.36, 0.22 + 0.08 * c);
      return 0.8 + 0.4 * c;
    },
    pebbles({ y, rich, dice: [a, b, c] }, color) {
      if (y < 0.3 || a > 0.5 * (1.25 - rich)) return 0;
      hsl(color, 0.07, 0.25, 0.3 + 0.14 * b);
      return 0.6 + 0.8 * c;
    },
  },
  shapes: { blades: brackenGeometry, blossoms: mushroomsGeometry, leaflets: litterGeometry, pebbles: twigsGeometry },
};

/** Dry grass to the knee, and poppies in drifts. Whatever lies below is never seen. */
const STEPPE: LandGrowth = {
  rules: {
    blades({ x, z, y, grass, dirt, rich, dice: [a, b, c] }, color) {
      if (y < 0.3 || a > (grass + 0.35 * dirt) * (0.55 + 0.9 * rich)) return 0;
      const gold = smoothstep(0.3, 0.7, valueNoise(0.05 * x, 0.05 * z + 7));
      color.setRGB(1.6 + 0.45 * gold, 1.25 + 0.2 * gold, 0.92 - 0.14 * gold).multiplyScalar(0.9 + 0.25 * b);
      return 1.05 + 0.7 * c + 0.3 * rich;
    },
    blossoms({ x, z, y, grass, dice: [a, b, c] }, color) {
      const drift = valueNoise(0.06 * x + 11, 0.06 * z - 23);
      if (y < 0.4 || grass < 0.25 || a > 3 * (drift - 0.56)) return 0;
      if (b > 0.88) hsl(color, 0.13, 0.6, 0.6);
      else hsl(color, 0.01, 0.85, 0.42);
      color.multiplyScalar(1.7);
      return 1.2 + 0.6 * c;
    },
  },
};

/** Rubble, and small caps that shine of themselves. */
const CAVE: LandGrowth = {
  rules: {
    blossoms({ y, rich, dice: [a, b, c] }, color) {
      if (y < 0.2 || y > 1.3 || a > 1.8 * (rich - 0.5)) return 0;
      color.setRGB(0.5, 6 + 2 * b, 5 + 1.5 * b);
      return 0.5 + 0.5 * c;
    },
    pebbles({ y, rich, dice: [a, b, c] }, color) {
      if (y < -0.6 || a > 0.75 - 0.4 * rich) return 0;
      hsl(color, 0.5, 0.06, 0.42 + 0.2 * b).multiplyScalar(1.2);
      return 0.7 + 1.3 * c * c;
    },
  },
  shapes: { blossoms: mushroomsGeometry },
};

/** Sedge and reeds out of black mud, duckweed on the pools, leaves that rot. */
const BOG: LandGrowth = {
  rules: {
    blades({ y, rich, dice: [a, b, c] }, color) {
      const wet = y < 0.25;
      if (y < -0.4 || a > (wet ? 2.6 * (rich - 0.5) : 1.5 * (rich - 0.3))) return 0;
      color.setRGB(1.25 + 0.3 * b, 1.02, 0.6).multiplyScalar(wet ? 0.95 : 0.7 + 0.25 * b);
      return (wet ? 1.7 : 0.8) + 0.7 * c;
    },
    blossoms({ y, rich, dice: [a, b, c] }, color) {
      if (y < 0.3 || a > 2 * (rich - 0.62)) return 0;
      hsl(color, 0.13, 0.25, 0.6 + 0.12 * b).multiplyScalar(1.3);
      return 0.5 + 0.5 * c;
    },
    leaflets({ y, rich, dice: [a, b, c] }, color) {
      if (y < 0.05 || a > 0.85 - 0.5 * rich) return 0;
      hsl(color, 0.07 + 0.07 * b, 0.42, 0.19 + 0.08 * c).multiplyScalar(1.3);
      return 0.7 + 0.5 * c;
    },
    pebbles({ y, rich, dice: [a, b, c] }, color) {
      if (y < 0.1 || a > 0.4 * (1.2 - rich)) return 0;
      hsl(color, 0.1, 0.3, 0.3 + 0.14 * b);
      return 0.7 + 0.7 * c;
    },
  },
  shapes: { blossoms: mushroomsGeometry, leaflets: litterGeometry, pebbles: twigsGeometry },
};

/** Thorn that died standing, chips of red stone, splinters of bone. Nothing green. */
const CANYON: LandGrowth = {
  rules: {
    blades({ rich, dice: [a, b, c] }, color) {
      if (a > 2.2 * (rich - 0.58)) return 0;
      color.setRGB(2 + 0.4 * b, 1.15 + 0.2 * b, 0.62);
      return 0.6 + 0.5 * c;
    },
    leaflets({ dice: [a, b, c] }, color) {
      if (a > 0.5) return 0;
      if (a < 0.07) hsl(color, 0.1, 0.25, 0.72);
      else hsl(color, 0.04, 0.34, 0.24 + 0.12 * b);
      return 0.8 + 0.7 * c;
    },
    pebbles({ rich, dice: [a, b, c] }, color) {
      if (a > 0.85 - 0.55 * rich) return 0;
      hsl(color, 0.04 + 0.02 * b, 0.3, 0.22 + 0.12 * b);
      return 0.6 + 0.5 * c + 2 * c * c * c * (1 - rich);
    },
  },
};

/** Frozen stalks and chips of ice; bare stones where the wind has swept. */
const SNOW: LandGrowth = {
  rules: {
    blades({ rich, sand, dice: [a, b, c] }, color) {
      if (a > (0.4 + sand) * 2 * (rich - 0.66)) return 0;
      color.setRGB(2.6, 1.8 + 0.2 * b, 4);
      return 0.6 + 0.6 * c;
    },
    pebbles({ rock, rich, dice: [a, b, c] }, color) {
      if (a > 0.14 + 0.6 * rock - 0.2 * rich) return 0;
      if (b > 0.55) hsl(color, 0.55, 0.3, 0.8);
      else hsl(color, 0.6, 0.1, 0.4 + 0.2 * b);
      return 0.6 + 0.6 * c + c * c * c;
    },
  },
};

/** Black gravel that the wind lays bare, with hoar frost in its lee. */
const WASTE: LandGrowth = {
  rules: {
    leaflets({ rich, dice: [a, b, c] }, color) {
      if (a > 1.4 * (rich - 0.45)) return 0;
      hsl(color, 0.57, 0.12, 0.62 + 0.2 * b);
      return 0.8 + 0.7 * c;
    },
    pebbles({ rock, rich, dice: [a, b, c] }, color) {
      if (a > 0.3 + 0.6 * rock - 0.25 * rich) return 0;
      hsl(color, 0.6, 0.06, 0.14 + 0.12 * b);
      return 0.7 + 0.6 * c + 1.6 * c * c * c;
    },
  },
};

/** Each area names its own in `terrain/`. */
export const GROWTHS: Readonly<Record<Growth, LandGrowth>> = {
  meadow: { rules: MEADOW },
  heath: { rules: HEATH },
  shore: SHORE,
  woods: WOODS,
  steppe: STEPPE,
  cave: CAVE,
  bog: BOG,
  canyon: CANYON,
  snow: SNOW,
  waste: WASTE,
  bare: { rules: { pebbles: MEADOW.pebbles } },
};
