/** What the small things at the player's feet are, land by land: rules that say where a plant stands and how it looks. */
import { type BufferGeometry, type Color, SRGBColorSpace } from "three";
import { fbm, valueNoise } from "../../base/noise";
import { smoothstep } from "../../base/numbers";
import { isScorched } from "../terrain/regions/ash";
import type { Growth } from "../terrain/types";
import type { Community } from "./communities";
import {
  arumGeometry,
  blossomsGeometry,
  fernsGeometry,
  marramGeometry,
  mossGeometry,
  poppiesGeometry,
  sageGeometry,
  scorchedGeometry,
  sedgeGeometry,
  steppeGrassGeometry,
  strawGeometry,
  thistleGeometry,
  thriftGeometry,
  turfGeometry,
  winterGrassGeometry,
} from "./sheet-plants";
import {
  kelpGeometry,
  leafletsGeometry,
  litterGeometry,
  mushroomsGeometry,
  pebblesGeometry,
  strandGeometry,
  type Wear,
} from "./small-things";

/** A spot that may be grown over. Weights are shares of the ground's layers. */
export interface Spot extends Community {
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
  /** Under a crown, where leaves fall. */
  lee: boolean;
  /** At the foot of a stone, a trunk or a wall, which no scythe and no hoof reaches. */
  foot: boolean;
  /** On the bank of a pool. */
  shore: boolean;
  /** Three numbers from 0 to 1 that belong to the place. */
  dice: [number, number, number];
  /** A rule may change it: how high the plant is for its width. 1 at first. */
  tall: number;
}

/** Writes the colour and answers the size; 0 where nothing grows. */
export type Rule = (spot: Spot, color: Color) => number;

const hsl = (color: Color, h: number, s: number, l: number): Color => color.setHSL(h, s, l, SRGBColorSpace);

/** Whether one of the plants that make up a community stands here: thickest in its middle. */
const gathers = ({ heart, dice: [a] }: Spot, thick: number): boolean => heart > 0 && a < thick * (0.45 + 1.2 * heart);

/**
 * How plants stand in every land: in drifts that are thick and tall in the middle and run out to single low ones, with
 * calm ground between them, which is less where they reach `farther`. At the foot of a stone or a wall they stand as at a
 * drift's `lee`. Answers the plant's height in the drift, from 0 to 1; 0 where none grows.
 */
function drift({ heart, foot, dice: [a] }: Spot, thick = 1, lee = 0.3, farther = 0): number {
  const high = Math.min(1, (foot ? Math.max(heart, lee) : heart) + farther);
  return high > 0 && a < thick * (0.2 + 1.6 * high) ? high : 0;
}

/** Sizes of what grows in a drift: from a seedling to twice a plant. */
const grownTo = (high: number, c: number): number => (0.75 + high) * (0.85 + 0.35 * c);

/** Where feet and hooves leave nothing in the open. */
const trodden = ({ paving, dirt, foot }: Spot): boolean => !foot && (paving > 0.3 || dirt > 0.7);

const MEADOW = {
  blades(spot, color) {
    const { y, grass, dirt, rock, paving, sand, rich, dice } = spot;
    const [a, b, c] = dice;
    if (sand > 0.3 && y < 0.3) {
      // Reeds stand in the shallows.
      if (y < -0.45 || rich < 0.6 || a < 0.35) return 0;
      color.setRGB(1.5, 1.1 + 0.3 * b, 1);
      spot.tall = 1.7;
      return 1.2 + 0.5 * c;
    }
    if (y < 0.25) return 0;
    // The ground shows what it has most of.
    const share = grass / (grass + dirt + rock + paving + sand + 0.01);
    const green = smoothstep(0.45, 0.7, share);
    const high = drift(spot, green + 0.25);
    if (!high || trodden(spot)) return 0;
    // On bare earth it is drier.
    color.setRGB(2.35 - 0.5 * green, 2.25 - 0.15 * green, 1.75).multiplyScalar(0.95 + 0.2 * b + 0.15 * high);
    spot.tall = 0.8 + 0.7 * high;
    return grownTo(high, c);
  },
  /** Each patch has its own flowers at its rim. Many have none. */
  blossoms({ y, grass, heart, kind, dice: [a, b, c] }, color) {
    if (grass < 0.45 || y < 0.4 || kind < 0.35 || heart < -0.3 || heart > 0.5 || a > 0.75) return 0;
    if (kind < 0.5) hsl(color, 0.125, 0.62, 0.56);
    else if (kind < 0.72) hsl(color, 0.11, 0.3, 0.78);
    else if (kind < 0.86) hsl(color, 0.7, 0.3, 0.58);
    else hsl(color, 0.02, 0.52, 0.46);
    color.multiplyScalar(0.9 + 0.2 * b);
    return 0.7 + 0.5 * c;
  },
  leaflets({ grass, dirt, rock, paving, y, rich, lee, dice: [a, b, c] }, color) {
    if (rock > 0.5 && a < 0.6 * rock * (1 - rich)) {
      // Chips that frost has split off.
      hsl(color, 0.08, 0.07, 0.24 + 0.2 * b);
      return 1 + c;
    }
    if (y < 0.4 || !lee || a > 0.3 + 0.3 * grass + 0.5 * dirt + 0.2 * paving) return 0;
    hsl(color, 0.05 + 0.07 * b, 0.42, 0.24 + 0.1 * c);
    return 0.8 + 0.5 * c;
  },
  /** Stones lie where larger ones lie, and where nothing grows. */
  pebbles({ y, grass, dirt, rock, paving, sand, rich, foot, dice: [a, b, c] }, color) {
    if (y < -1.2) return 0; // the water above hides them
    const scree = smoothstep(0.2, 0.5, rock) * smoothstep(0.5, 0.34, rich);
    if (a > (foot ? 0.5 : 0) + 0.12 * dirt + 0.12 * rock + 0.6 * scree + 0.02 * paving + 0.16 * sand) return 0;
    // A stone lies in its earth long enough to take its colour; on rock it is as grey as the rock.
    const soil = Math.min(1, dirt + 0.7 * grass);
    const bare = rock * (1 - soil);
    hsl(color, 0.08, 0.05 + 0.08 * sand + 0.16 * soil - 0.04 * bare, 0.42 + 0.1 * b - 0.06 * soil + 0.12 * sand);
    color.b *= 1 + 0.25 * bare;
    // Carts and feet leave no large stones on roads and squares.
    return 0.5 + scree * (0.15 + 0.6 * c * c) + (grass + rock > 0.4 ? 0.7 : 0.3) * c * c * c * (1.3 - 0.5 * rich);
  },
} satisfies Record<string, Rule>;

export type Kind = keyof typeof MEADOW;

/** A shape, and what it wears. */
export type Look = readonly [shape: () => BufferGeometry, wear: Wear];

/** What the wind has combed: it must not be turned round. */
export const COMBED: ReadonlySet<Look[0]> = new Set([
  marramGeometry,
  sedgeGeometry,
  steppeGrassGeometry,
  strawGeometry,
  turfGeometry,
]);

/** What the small things of each kind look like in the meadow. */
export const LOOKS: Readonly<Record<Kind, Look>> = {
  blades: [turfGeometry, "grass"],
  blossoms: [blossomsGeometry, "flora"],
  leaflets: [leafletsGeometry, "plain"],
  pebbles: [pebblesGeometry, "plain"],
};

/** What grows on one kind of land. Of a kind without a rule there is nothing. */
export interface LandGrowth {
  readonly rules: { readonly [kind in Kind]?: Rule };
  /** Looks that take the place of the meadow's. */
  readonly looks?: { readonly [kind in Kind]?: Look };
  /** It has room for turf. */
  readonly turf?: boolean;
}

/** Small things are as dark as their ground. What shall be seen on burnt ground is painted that much brighter. */
const ON_BLACK = 1.8;

const grey = (color: Color, light: number): Color => color.setScalar(light);

/** The black ground of Cinzaterra. */
const HEATH: LandGrowth = {
  looks: { blades: [scorchedGeometry, "flora"], blossoms: [thistleGeometry, "flora"] },
  rules: {
    /** Scorched bushes, in a few patches and now and then against a stone: each patch is grey, or brown. */
    blades(spot, color) {
      const { x, z, y, kind, foot } = spot;
      const [, b, c] = spot.dice;
      const high = kind < 0.55 || foot ? drift(spot, 0.75) : 0;
      if (y < 0.6 || !high || isScorched(x, z)) return 0;
      spot.tall = 0.8;
      if (kind < 0.25) color.setRGB(0.56, 0.6, 0.68);
      else color.setRGB(0.66, 0.62, 0.62);
      color.multiplyScalar(0.75 + 0.3 * b);
      return grownTo(high, c);
    },
    /** A rare pale thing. */
    blossoms({ x, z, y, heart, kind, foot, dice: [a, b, c] }, color) {
      if (y < 0.6 || a > (foot ? 0.07 : heart > 0.3 && kind > 0.86 ? 0.4 : 0) || isScorched(x, z)) return 0;
      grey(color, 1.05 + 0.2 * b);
      return 0.7 + 0.5 * c;
    },
    /** Flakes of ash in the lee, and now and then the splinters of a bone. */
    leaflets({ y, rich, foot, dice: [a, b, c] }, color) {
      if (y < 0.4 || a > (foot ? 0.7 : 0.9 * (0.42 - rich))) return 0;
      const bone = a < 0.02;
      if (bone) hsl(color, 0.11, 0.25, 0.5);
      else hsl(color, 0.07, 0.05, 0.3 + 0.18 * b);
      color.multiplyScalar(ON_BLACK);
      return bone ? 1.3 : 0.7 + 0.7 * c;
    },
    /** Cinders, as dark as the slabs from which they broke. */
    pebbles({ y, rich, foot, dice: [a, b, c] }, color) {
      if (y < 0 || a > (foot ? 0.8 : Math.max(0.07, 1.6 * (0.43 - rich)))) return 0;
      hsl(color, 0.03, 0.07, 0.24 + 0.1 * b);
      return 0.6 + 0.5 * c + 2 * c * c * c;
    },
  },
};

/** Grey green, and straw where a drift has dried. */
export function duneGrass(color: Color, x: number, z: number, light: number): void {
  const straw = smoothstep(0.35, 0.65, valueNoise(0.05 * x + 5, 0.05 * z));
  color.setRGB(0.36 + 0.2 * straw, 0.42 + 0.06 * straw, 0.24 + 0.02 * straw).multiplyScalar(0.85 + 0.3 * light);
}

/** 1 on the winding line that a tide of this height has left, 0 beside it. */
const tideLine = (y: number, rich: number, high: number): number =>
  smoothstep(0.1, 0.04, Math.abs(y + 0.2 * (rich - 0.5) - high));

/** Grey sand and thin turf: marram in clumps, thrift, and what the tide brought. */
const SHORE: LandGrowth = {
  rules: {
    blades(spot, color) {
      const [, b, c] = spot.dice;
      const high = drift(spot, 1.2);
      if (spot.y < 0.6 || !high) return 0;
      duneGrass(color, spot.x, spot.z, b);
      spot.tall = 0.85 + 0.5 * high;
      return grownTo(high, c);
    },
    blossoms({ y, sand, heart, kind, foot, dice: [a, b, c] }, color) {
      if (y < 1.2 || sand > 0.8 || kind < 0.3 || (!foot && (heart < -0.35 || heart > 0.35)) || a > 0.7) return 0;
      grey(color, 0.95 + 0.25 * b);
      return 0.8 + 0.6 * c;
    },
    /** Kelp lies where the last tide ended, and a few heaps where a storm has thrown them. */
    leaflets({ y, sand, rich, heart, dice: [a, b, c] }, color) {
      if (sand < 0.3 || a > Math.max(tideLine(y, rich, 0.44), y > 0.3 && y < 1 && heart > 0.4 ? 0.7 : 0)) return 0;
      hsl(color, 0.11 + 0.05 * b, 0.32, 0.27 + 0.08 * c);
      return 0.8 + 0.7 * c;
    },
    /** Pebbles and shells lie in a band along the highest tide, and here and there in the sand. */
    pebbles({ y, sand, rich, foot, dice: [a, b, c] }, color) {
      if (y < -1 || sand < 0.5 || a > (foot ? 0.4 : 0) + smoothstep(0.55, 0.3, rich) * (0.15 + tideLine(y, rich, 0.6)))
        return 0;
      grey(color, 0.62 + 0.16 * b);
      return 0.75 + 0.6 * c;
    },
  },
  looks: {
    blades: [marramGeometry, "flora"],
    blossoms: [thriftGeometry, "flora"],
    leaflets: [kelpGeometry, "plain"],
    pebbles: [strandGeometry, "plain"],
  },
};

/** Ferns and moss under old trees; mushrooms on what rots; leaves where they fell. */
const WOODS: LandGrowth = {
  rules: {
    /** Thickets, highest in their middle, with clear ground between them. Nothing of it on trodden ground. */
    blades(spot, color) {
      const { y, dirt, kind } = spot;
      const [, b, c] = spot.dice;
      const high = drift(spot, 0.6);
      if (y < 0.3 || dirt > 0.88 || !high) return 0;
      // Each thicket has its own green, and some fronds are dying.
      if (b > 0.9) color.setRGB(0.95, 0.66, 0.4);
      else color.setRGB(0.5 + 0.4 * kind, 0.72 + 0.16 * kind, 0.62 - 0.16 * kind).multiplyScalar(0.72 + 0.5 * b);
      return 0.95 * grownTo(high, c);
    },
    blossoms({ y, heart, kind, foot, dice: [a, b, c] }, color) {
      if (y < 0.4 || a > (foot ? 0.4 : heart > -0.2 && heart < 0.3 && kind > 0.5 ? 0.45 : 0)) return 0;
      if (kind > 0.7) hsl(color, 0.08, 0.24, 0.38 + 0.08 * b);
      else hsl(color, 0.065, 0.4, 0.25 + 0.06 * b);
      return 0.7 + 0.8 * c;
    },
    leaflets({ y, dirt, rich, lee, dice: [a, b, c] }, color) {
      if (y < 0.3 || a > (lee ? 0.9 : 1.8 * (0.36 - rich) + 0.15 * dirt)) return 0;
      hsl(color, 0.05 + 0.04 * b, 0.34, 0.21 + 0.07 * c);
      return 0.8 + 0.4 * c;
    },
    /** Moss: at the foot of all that stands, and in the middle of the thickets. */
    pebbles(spot, color) {
      const { y, dirt, foot, dice } = spot;
      const [a, b, c] = dice;
      if (y < 0.3 || dirt > 0.9 || !(gathers(spot, 0.35) || (foot && a < 0.75))) return 0;
      hsl(color, 0.17 + 0.05 * b, 0.32, 0.36 + 0.08 * c);
      return 0.8 + 0.9 * c;
    },
  },
  looks: {
    blades: [fernsGeometry, "flora"],
    blossoms: [mushroomsGeometry, "plain"],
    leaflets: [litterGeometry, "plain"],
    pebbles: [mossGeometry, "flora"],
  },
};

/** Gold in wide stretches, green between them. `own` tells a tuft from its neighbours. */
export function steppeGrass(color: Color, x: number, z: number, own: number): Color {
  const gold = smoothstep(0.22, 0.6, fbm(0.012 * x + 3, 0.012 * z - 5, 2) + own);
  return color.setRGB(0.2 + 0.36 * gold, 0.29 + 0.12 * gold, 0.1 + 0.07 * gold);
}

/** Dry grass to the knee, and poppies in drifts. Whatever lies below is never seen. */
const STEPPE: LandGrowth = {
  rules: {
    blades(spot, color) {
      const { x, z, y } = spot;
      const [a, b, c] = spot.dice;
      const high = drift(spot, 1.5, 0.3, 0.45);
      if (y < 0.3 || !high || trodden(spot)) return 0;
      steppeGrass(color, x, z, 0.5 * (a - 0.5)).multiplyScalar(0.85 + 0.3 * b);
      spot.tall = 0.7 + 0.4 * high;
      return 0.95 * grownTo(high, c);
    },
    blossoms({ x, z, y, grass, heart, kind, dice: [a, b, c] }, color) {
      const field = valueNoise(0.13 * x + 11, 0.13 * z - 23);
      const patch = heart > 0 && kind > 0.6 ? 0.5 : 0;
      if (y < 0.4 || a > (grass < 0.25 ? patch : 3.5 * (field - 0.64))) return 0;
      grey(color, 0.85 + 0.3 * b);
      return 0.95 + 0.45 * c;
    },
  },
  looks: { blades: [steppeGrassGeometry, "flora"], blossoms: [poppiesGeometry, "flora"] },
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
  looks: { blossoms: [mushroomsGeometry, "plain"] },
};

/** Belts of sedge along the pools, with gaps where one can drink; moss and arum on the hummocks, and bare mud between. */
const BOG: LandGrowth = {
  rules: {
    blades(spot, color) {
      const { x, z, y, heart, foot, shore, dice } = spot;
      const [a, b, c] = dice;
      const belt = shore ? smoothstep(0.4, 0.55, valueNoise(0.17 * x + 31, 0.17 * z)) : 0;
      if (y < -0.25 || a > Math.max(0.95 * belt, heart > 0.08 ? 0.45 + heart : 0, foot && !shore ? 0.4 : 0)) return 0;
      color.setRGB(1.5 + 0.35 * b, 1.55 + 0.1 * b, 1.05).multiplyScalar(0.85 + 0.3 * b);
      spot.tall = 0.85 + 0.5 * Math.max(0, heart, belt * c);
      return 0.8 + 0.3 * belt + 0.4 * c;
    },
    blossoms({ y, heart, kind, dice: [a, b, c] }, color) {
      if (y < -0.1 || y > 0.9 || kind < 0.5 || heart < -0.2 || heart > 0.4 || a > 0.5) return 0;
      grey(color, 0.9 + 0.2 * b);
      return 0.8 + 0.5 * c;
    },
    leaflets({ y, lee, dice: [a, b, c] }, color) {
      if (y < 0.05 || !lee || a > 0.7) return 0;
      hsl(color, 0.07 + 0.05 * b, 0.36, 0.19 + 0.06 * c).multiplyScalar(1.3);
      return 0.7 + 0.5 * c;
    },
    pebbles(spot, color) {
      const { y, foot, dice } = spot;
      const [a, b, c] = dice;
      if (y < 0.12 || !(gathers(spot, 0.3) || (foot && a < 0.6))) return 0;
      hsl(color, 0.17 + 0.04 * b, 0.34, 0.36 + 0.08 * c);
      return 0.9 + 1.1 * c;
    },
  },
  looks: {
    blades: [sedgeGeometry, "grass"],
    blossoms: [arumGeometry, "flora"],
    leaflets: [litterGeometry, "plain"],
    pebbles: [mossGeometry, "flora"],
  },
};

/** At the foot of the canyon's walls, where the rain runs down, communities are wider. */
const atWall = ({ rock }: Spot): number => 0.4 * smoothstep(0.3, 0.5, rock);

/** Few large bushes of sage, with dry grass round them: at the feet of stones and in hollows. */
const CANYON: LandGrowth = {
  looks: { blades: [sageGeometry, "flora"], blossoms: [strawGeometry, "flora"] },
  rules: {
    blades(spot, color) {
      const [, b, c] = spot.dice;
      spot.heart += atWall(spot);
      const high = spot.kind < 0.6 || spot.foot ? drift(spot, 0.2) : 0;
      if (!high) return 0;
      grey(color, 0.85 + 0.3 * b);
      return 1.15 * grownTo(high, c);
    },
    blossoms(spot, color) {
      const [, b, c] = spot.dice;
      spot.heart += atWall(spot);
      const high = spot.kind < 0.6 || spot.foot ? drift(spot, 0.9) : 0;
      if (!high) return 0;
      grey(color, 0.85 + 0.3 * b);
      return 1.1 * grownTo(high, c);
    },
    pebbles({ rich, foot, dice: [a, b, c] }, color) {
      if (a > (foot ? 0.75 : 1.5 * (0.4 - rich))) return 0;
      hsl(color, 0.05 + 0.02 * b, 0.2, 0.36 + 0.12 * b);
      return 0.55 + 0.5 * c;
    },
  },
};

/** Dry grass that looks out of the snow in the lee of stones. */
const winterGrass = (r: number, g: number, b: number): LandGrowth => ({
  looks: { leaflets: [winterGrassGeometry, "flora"] },
  rules: {
    leaflets(spot, color) {
      const [, own, size] = spot.dice;
      const high = spot.foot && spot.rock < 0.3 ? drift(spot, 0.8, 0.3) : 0;
      if (!high) return 0;
      color.setRGB(r, g, b).multiplyScalar(0.9 + 0.3 * own);
      spot.tall = 1.45;
      return 1.05 * grownTo(high, size);
    },
  },
});

/** Under the earth nothing gathers. */
const BARE: Rule = ({ dirt, rock, paving, grass, sand, rich, dice: [a, b, c] }, color) => {
  const scree = smoothstep(0.2, 0.5, rock) * smoothstep(0.58, 0.44, rich);
  if (a > 0.04 * grass + 0.3 * dirt + 0.5 * rock + 0.5 * scree + 0.02 * paving + 0.2 * sand) return 0;
  const soil = dirt + 0.7 * grass;
  hsl(color, 0.08, 0.06 + 0.08 * sand + 0.2 * soil, 0.42 + 0.1 * b - 0.06 * soil + 0.12 * sand);
  return 0.6 + scree * (0.5 + 1.5 * c * c) + (grass + rock > 0.4 ? 1.6 : 0.4) * c * c * c * (1.3 - 0.5 * rich);
};

/** Each area names its own in `terrain/`. */
export const GROWTHS: Readonly<Record<Growth, LandGrowth>> = {
  meadow: { rules: MEADOW, turf: true },
  heath: HEATH,
  shore: SHORE,
  woods: WOODS,
  steppe: STEPPE,
  cave: CAVE,
  bog: BOG,
  canyon: CANYON,
  snow: winterGrass(0.74, 0.82, 1.2),
  waste: winterGrass(0.7, 0.76, 1.05),
  bare: { rules: { pebbles: BARE } },
};
