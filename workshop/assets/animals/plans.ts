/*
 * Keeps one table with the measures of the animals and hands them out in the shapes that its
 * callers need. Entries are looked up by the animal's key, and a variant spreads the plan of
 * another animal and changes a few fields. Coordinates stand at the size in which the animal was
 * drawn; frameOf multiplies them by grown, while planFor passes grown on beside joints and outline
 * that are still unscaled. An animal without a frame gets its joints from the body made in code.
 * The functions only read the table, so they can be called in any order.
 */
import { CARAPACE } from "../../../client/src/models/beasts/crab";
import { type Outline, outlineOf } from "../../../client/src/models/beasts/quad/outlines";
import { RABBIT_TRUNK } from "../../../client/src/models/beasts/rabbit";
import { BIRDS } from "../../../client/src/models/beasts/raptor";
import { SERPENT_HEAD } from "../../../client/src/models/beasts/serpent";
import { SPIDER_BODY } from "../../../client/src/models/beasts/spider";
import type { Manner } from "./motion";
import { landedJoints } from "./recorded";
import { type Frame, type Joints, jointsOf } from "./skeleton";
import { TACKS, type Tack } from "./tack";

/** What is told about every animal: how it is built, and how its fur lies. Its forms and colours stand in Python. */
export interface AnimalPlan {
  /** Its file under the game's animals. */
  file: string;
  /** The key of its outline, where it is not its own. */
  drawnAs?: string;
  /** Its outline, where the game has none of it. */
  outline?: Outline;
  /** Its joints; without them it keeps the bones and the motion of the body made in code. */
  frame?: Frame;
  /** How much larger it is than its frame and outline say. */
  grown?: number;
  /** By how much it is made smaller, so that it is as large as a person in the clay. */
  size: number;
  /** Fur: width and length of its strands, how high they stand (metres), and how much their tones differ. */
  fur: readonly [wide: number, long: number, deep: number, tone: number];
  /**
   * Left out for the spider and the crab, the two animals without a frame, whose motion is
   * recorded from their bodies made in code.
   */
  manner?: Manner;
  /**
   * Runs from 1900 for the warhorse to 4600 for the dragon. A variant that spreads another plan
   * takes over its number unless it sets its own after the spread.
   */
  triangles: number;
  /** By how much more the form counts around the eyes of its light copy, where these would else lose their lids. */
  stare?: number;
  /** Fur is rough, and a shell is not. */
  rough?: number;
  /** Edge of its pictures, in dots. */
  picture?: number;
}

// The body of a small animal is cut like the one that the game makes in code.

const RHEA: Outline = {
  cuts: BIRDS.ema.body,
  eye: [0.064, 1.735, 0.57, 0.019],
};

/**
 * Drawn far larger than the bird stands in the game: with grown at 0.25, the eye's 1.715 comes to
 * about 0.43. Numbers changed here must stay in the large measure, in step with the frame of the
 * same animal.
 */
const HEN: Outline = {
  cuts: BIRDS.galinha.body,
  eye: [0.084, 1.715, 0.6, 0.023],
};

/**
 * Shares its trunk with the model in the game, so a change to that trunk reaches this outline too.
 * The eye is set by hand and has to follow such a change. With grown at 1.3, its 0.343 comes to
 * about 0.446.
 */
const RABBIT: Outline = {
  cuts: RABBIT_TRUNK,
  eye: [0.052, 0.343, 0.27, 0.0145],
};

/** A straight body with a raised, hooded neck. */
const SERPENT: Outline = {
  cuts: [
    [-3.45, 0.05, -3.45, 0, 0.012, 0],
    ...[0.09, 0.145, 0.195, 0.24, 0.275, 0.29, 0.285, 0.26, 0.245].map(
      (girth, i) => [-2.93 + 0.52 * i, 1.86 * girth, -2.93 + 0.52 * i, 0, girth, 0] as const,
    ),
    [1.62, 0.5, 1.74, 0.02, 0.23, 0],
    ...SERPENT_HEAD.slice(2),
  ],
  eye: [0.145, 1.2, 2.48, 0.03],
  jaw: [
    [2.32, 1.1, 2.3, 1.0, 0.155],
    [2.45, 1.095, 2.43, 0.995, 0.15],
    [2.6, 1.085, 2.58, 1.005, 0.105],
    [2.71, 1.08, 2.7, 1.03, 0.07],
    [2.76, 1.085, 2.755, 1.055, 0.03],
  ],
};

/**
 * Goes with a plan that has neither frame nor grown, so it must fit the joints of the body made in
 * code just as they are.
 */
const SPIDER: Outline = {
  cuts: SPIDER_BODY,
  eye: [0.07, 0.66, 0.4, 0.03],
};

/**
 * Each slice of the carapace gets a 0 at its end, as the cuts written out for the serpent's body
 * have one. The spread makes new arrays, so the slices that the game's model uses stay as they
 * were.
 */
const CRAB: Outline = {
  cuts: CARAPACE.map((slice) => [...slice, 0] as const),
  eye: [0.11, 0.53, 0.36, 0.04],
};

/**
 * Base of three entries: horse, nightmare and warhorse. The spread is shallow, so all three hold
 * the very same frame, fur and manner objects, and a change to one number here moves them all. In
 * the frame, back, neck and tail are flat lists of pairs, the place along the body first and the
 * height second: this back lies level at 1.12 from -0.56 to 0.34, and the neck climbs from 1.2 to
 * 1.72.
 */
const HORSE: AnimalPlan = {
  file: "cavalo",
  size: 0.5,
  fur: [0.012, 0.07, 0.0016, 0.35],
  manner: { strike: "rear", grazes: true, girth: 0.29, kneels: true },
  triangles: 3000,
  frame: {
    legs: "hoof",
    hips: [1.12, 1.12],
    feet: [-0.69, 0.5],
    wide: [0.165, 0.15],
    back: [-0.56, 1.12, -0.1, 1.12, 0.34, 1.12],
    neck: [0.6, 1.2, 0.85, 1.47, 1.04, 1.72],
    tail: [-0.84, 1.25, -0.97, 1.0, -0.99, 0.72, -1.01, 0.46],
    saddle: [0, 1.4],
  },
};

/**
 * Base of wolf and lobo_cinzas, which differ only in file and in the key of the outline. It is the
 * only plan that sets stare, and lobo_cinzas takes that over with the rest.
 */
const WOLF: AnimalPlan = {
  file: "lobo",
  size: 0.9,
  fur: [0.011, 0.09, 0.004, 0.75],
  manner: { strike: "bite", supple: true, girth: 0.15 },
  triangles: 3980,
  stare: 1.5,
  frame: {
    legs: "paw",
    hips: [0.62, 0.6],
    feet: [-0.5, 0.34],
    wide: [0.09, 0.085],
    back: [-0.38, 0.62, -0.08, 0.62, 0.2, 0.62],
    neck: [0.42, 0.66, 0.54, 0.73, 0.64, 0.82],
    jaw: [0.73, 0.735],
    tail: [-0.54, 0.69, -0.68, 0.57, -0.77, 0.43, -0.84, 0.31],
  },
};

/**
 * Base of dragon and draco_cinza; the latter is the same body at 0.953, so that hips at 1.25 come
 * to about 1.19. Unlike the flat pairs of back, neck and tail, the wing is a list of triples:
 * aside, height and ahead. Its four points go outward from 0.36 to 3.5, and the griffin's wing is
 * written the same way.
 */
const DRAGON: AnimalPlan = {
  file: "dragao",
  size: 0.3,
  fur: [0.06, 0.06, 0.012, 0.3],
  manner: { strike: "bite", girth: 0.42, tail: 0.22 },
  triangles: 4600,
  frame: {
    legs: "paw",
    hips: [1.25, 1.2],
    feet: [-1.05, 0.78],
    wide: [0.36, 0.38],
    back: [-0.85, 1.2, -0.1, 1.2, 0.55, 1.25],
    neck: [1.05, 1.5, 1.4, 2.1, 1.78, 2.6],
    jaw: [1.88, 2.4],
    tail: [-1.2, 1.2, -1.92, 0.68, -2.6, 0.38, -3.2, 0.32, -3.8, 0.42],
    wing: [0.36, 1.72, 0.62, 1.7, 2.35, 0.5, 2.7, 2.3, 0.0, 3.5, 1.85, -0.7],
  },
};

/**
 * A variant has to name its own file, and to do so after the spread, where the later field wins.
 * Were it left out, nightmare would carry "cavalo" like the horse, and the table from files back
 * to keys would keep only the last animal with that name. A variant without an outline also needs
 * drawnAs, or its outline would be sought under its own key. The type lets any string be used as a
 * key, so the compiler does not notice an animal that is not listed.
 */
export const PLANS: Readonly<Record<string, AnimalPlan>> = {
  horse: HORSE,
  nightmare: { ...HORSE, file: "pesadelo", drawnAs: "horse", grown: 1.055 },
  warhorse: { ...HORSE, file: "cavalo_guerra", drawnAs: "horse", triangles: 1900 },
  buffalo: {
    file: "bufalo",
    size: 0.5,
    fur: [0.014, 0.13, 0.006, 0.7],
    manner: { strike: "toss", grazes: true, girth: 0.36 },
    triangles: 3050,
    frame: {
      legs: "hoof",
      hips: [0.98, 0.98],
      feet: [-0.66, 0.52],
      wide: [0.2, 0.19],
      back: [-0.56, 0.92, -0.1, 0.95, 0.34, 1.0],
      neck: [0.64, 1.0, 0.84, 0.96, 1.0, 0.93],
      tail: [-0.82, 1.08, -0.93, 0.84, -0.95, 0.6, -0.95, 0.36],
      // The rider sits behind the hump.
      saddle: [0.38, 1.36],
    },
  },
  llama: {
    file: "lhama",
    size: 0.6,
    fur: [0.02, 0.1, 0.006, 0.5],
    manner: { strike: "toss", grazes: true, girth: 0.25 },
    triangles: 3050,
    frame: {
      legs: "hoof",
      hips: [0.92, 0.92],
      feet: [-0.47, 0.37],
      wide: [0.13, 0.12],
      back: [-0.38, 0.92, -0.06, 0.92, 0.2, 0.92],
      neck: [0.4, 0.98, 0.48, 1.36, 0.535, 1.71],
      tail: [-0.56, 1.04, -0.68, 0.96, -0.74, 0.84],
      saddle: [0, 1.26],
    },
  },
  deer: {
    file: "cervo",
    size: 0.65,
    fur: [0.01, 0.07, 0.0022, 0.45],
    manner: { strike: "toss", grazes: true, girth: 0.15 },
    triangles: 3600,
    frame: {
      legs: "hoof",
      hips: [0.97, 0.95],
      feet: [-0.5, 0.38],
      wide: [0.1, 0.09],
      back: [-0.4, 0.98, -0.08, 0.96, 0.22, 0.95],
      neck: [0.42, 1.02, 0.58, 1.24, 0.71, 1.46],
      tail: [-0.57, 1.06, -0.64, 0.99, -0.68, 0.9],
    },
  },
  bear: {
    file: "urso",
    size: 0.55,
    fur: [0.016, 0.12, 0.007, 0.7],
    manner: { strike: "bite", girth: 0.34 },
    triangles: 3970,
    frame: {
      legs: "sole",
      hips: [0.72, 0.74],
      feet: [-0.52, 0.42],
      wide: [0.21, 0.21],
      back: [-0.48, 0.72, -0.08, 0.74, 0.32, 0.78],
      neck: [0.6, 0.8, 0.75, 0.82, 0.89, 0.85],
      jaw: [0.99, 0.7],
      tail: [-0.77, 0.78, -0.85, 0.72],
    },
  },
  boar: {
    file: "javali",
    size: 0.7,
    fur: [0.012, 0.11, 0.006, 0.8],
    manner: { strike: "toss", girth: 0.26 },
    triangles: 3800,
    frame: {
      legs: "hoof",
      hips: [0.52, 0.52],
      feet: [-0.46, 0.4],
      wide: [0.13, 0.125],
      back: [-0.4, 0.55, -0.05, 0.57, 0.26, 0.58],
      neck: [0.44, 0.6, 0.57, 0.61, 0.69, 0.62],
      tail: [-0.65, 0.62, -0.73, 0.5, -0.75, 0.34],
    },
  },
  wolf: WOLF,
  lobo_cinzas: { ...WOLF, file: "lobo_cinzas", drawnAs: "wolf" },
  panther: {
    file: "pantera",
    size: 0.85,
    fur: [0.008, 0.05, 0.0016, 0.4],
    manner: { strike: "bite", supple: true, girth: 0.15, tail: 0.55 },
    triangles: 3970,
    frame: {
      legs: "paw",
      hips: [0.62, 0.6],
      feet: [-0.52, 0.38],
      wide: [0.1, 0.095],
      back: [-0.44, 0.6, -0.1, 0.59, 0.24, 0.59],
      neck: [0.47, 0.62, 0.58, 0.68, 0.68, 0.75],
      jaw: [0.75, 0.675],
      tail: [-0.62, 0.63, -0.82, 0.49, -1.02, 0.4, -1.2, 0.44, -1.33, 0.58],
    },
  },
  griffin: {
    file: "grifo",
    size: 0.5,
    fur: [0.014, 0.08, 0.003, 0.5],
    manner: { strike: "rear", girth: 0.27 },
    triangles: 3600,
    frame: {
      legs: "paw",
      hips: [1.06, 1.04],
      feet: [-0.68, 0.5],
      wide: [0.17, 0.17],
      back: [-0.55, 1.04, -0.1, 1.02, 0.32, 1.02],
      neck: [0.62, 1.14, 0.8, 1.38, 0.96, 1.62],
      jaw: [1.03, 1.5],
      tail: [-0.8, 1.12, -0.96, 0.92, -1.0, 0.66, -0.98, 0.42],
      saddle: [0.12, 1.4],
      wing: [0.2, 1.28, 0.46, 0.95, 1.66, 0.42, 1.45, 1.7, 0.16, 1.95, 1.62, -0.12],
    },
  },
  vaca: {
    file: "vaca",
    size: 0.5,
    fur: [0.012, 0.07, 0.0015, 0.25],
    manner: { strike: "toss", grazes: true, girth: 0.33 },
    triangles: 3800,
    frame: {
      legs: "hoof",
      hips: [0.9, 0.88],
      feet: [-0.66, 0.5],
      wide: [0.19, 0.17],
      back: [-0.55, 0.86, -0.1, 0.82, 0.34, 0.84],
      neck: [0.62, 0.88, 0.8, 0.96, 0.96, 1.05],
      tail: [-0.81, 1.06, -0.93, 0.82, -0.94, 0.56, -0.94, 0.32],
    },
  },
  ovelha: {
    file: "ovelha",
    size: 0.95,
    fur: [0.014, 0.03, 0.006, 0.35],
    manner: { strike: "toss", grazes: true, girth: 0.25 },
    triangles: 3600,
    frame: {
      legs: "hoof",
      hips: [0.46, 0.46],
      feet: [-0.33, 0.28],
      wide: [0.11, 0.105],
      back: [-0.26, 0.53, -0.03, 0.53, 0.18, 0.55],
      neck: [0.32, 0.6, 0.41, 0.68, 0.49, 0.78],
      tail: [-0.43, 0.64, -0.48, 0.54, -0.49, 0.44],
    },
  },
  dragon: DRAGON,
  draco_cinza: { ...DRAGON, file: "draco_cinza", drawnAs: "dragon", grown: 0.953 },
  ema: {
    file: "ema",
    outline: RHEA,
    size: 0.65,
    fur: [0.02, 0.16, 0.007, 0.6],
    manner: { strike: "bite", gait: "two", girth: 0.25 },
    triangles: 3150,
    grown: 1.15,
    frame: {
      legs: "bird",
      hips: [1.0, 1.0],
      feet: [0, 0],
      wide: [0.16, 0.1],
      back: [-0.12, 1.06, 0.02, 1.06, 0.16, 1.06],
      neck: [0.36, 1.2, 0.41, 1.42, 0.49, 1.68],
      tail: [-0.5, 1.06, -0.82, 0.9],
      saddle: [-0.04, 1.4],
    },
  },
  galinha: {
    file: "galinha",
    outline: HEN,
    size: 0.62,
    fur: [0.035, 0.09, 0.01, 0.5],
    manner: { strike: "bite", gait: "two", girth: 0.3 },
    triangles: 2600,
    grown: 0.25,
    frame: {
      legs: "bird",
      hips: [0.8, 0.8],
      feet: [0.02, 0],
      wide: [0.17, 0.15],
      back: [-0.14, 1.0, 0.02, 1.0, 0.16, 1.0],
      neck: [0.38, 1.15, 0.45, 1.4, 0.52, 1.66],
      tail: [-0.5, 1.32, -0.78, 1.75],
    },
  },
  rabbit: {
    file: "coelho",
    outline: RABBIT,
    size: 1.9,
    fur: [0.005, 0.03, 0.002, 0.6],
    manner: { strike: "bite", gait: "hop", grazes: true, girth: 0.09 },
    triangles: 2600,
    grown: 1.3,
    frame: {
      legs: "hare",
      hips: [0.17, 0.17],
      feet: [-0.09, 0.13],
      wide: [0.06, 0.065],
      back: [-0.1, 0.19, -0.01, 0.2, 0.07, 0.19],
      neck: [0.15, 0.21, 0.18, 0.26, 0.21, 0.31],
      tail: [-0.19, 0.19, -0.24, 0.21],
    },
  },
  jacare: {
    file: "jacare",
    size: 0.45,
    fur: [0.04, 0.04, 0.01, 0.3],
    manner: { strike: "bite", gait: "crawl", girth: 0.25, tail: 0.4 },
    triangles: 3800,
    frame: {
      legs: "sole",
      hips: [0.3, 0.3],
      feet: [-0.8, 0.62],
      wide: [0.2, 0.24],
      sprawl: 0.14,
      back: [-0.7, 0.29, 0, 0.29, 0.55, 0.29],
      neck: [0.82, 0.29, 0.98, 0.29, 1.1, 0.3],
      jaw: [1.16, 0.23],
      tail: [-1.1, 0.28, -1.6, 0.2, -2.1, 0.14, -2.5, 0.12, -2.88, 0.14],
    },
  },
  serpente: {
    file: "serpente",
    outline: SERPENT,
    size: 0.4,
    fur: [0.04, 0.04, 0.01, 0.3],
    manner: { strike: "bite", gait: "slide", girth: 0.28 },
    triangles: 3800,
    frame: {
      legs: "none",
      hips: [0.9, 0.9],
      feet: [0, 0],
      wide: [0, 0],
      back: [1.3, 0.24, 1.42, 0.24, 1.55, 0.24],
      neck: [1.78, 0.3, 2.04, 0.84, 2.24, 1.18],
      jaw: [2.32, 1.06],
      tail: [
        1.0, 0.25, 0.45, 0.26, -0.1, 0.26, -0.65, 0.25, -1.2, 0.22, -1.75, 0.18, -2.3, 0.13, -2.85, 0.08, -3.45, 0.02,
      ],
    },
  },
  spider: {
    file: "aranha",
    outline: SPIDER,
    size: 0.62,
    fur: [0.012, 0.06, 0.003, 0.6],
    triangles: 3560,
  },
  crab: {
    file: "caranguejo",
    outline: CRAB,
    size: 0.95,
    fur: [0.02, 0.02, 0.003, 0.2],
    rough: 0.42,
    triangles: 3800,
  },
  sapo: {
    file: "sapo",
    size: 0.75,
    fur: [0.03, 0.03, 0.008, 0.3],
    manner: { strike: "bite", gait: "hop", girth: 0.42 },
    triangles: 3600,
    grown: 0.74,
    frame: {
      legs: "hare",
      hips: [0.42, 0.46],
      feet: [-0.3, 0.52],
      wide: [0.28, 0.34],
      sprawl: 0.13,
      back: [-0.3, 0.45, 0.0, 0.5, 0.3, 0.52],
      neck: [0.55, 0.52, 0.66, 0.52, 0.75, 0.52],
      tail: [-0.55, 0.36, -0.62, 0.34],
    },
  },
};

/** The key of each file's animal. */
export const ANIMAL_FILES: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(PLANS).map(([key, { file }]) => [file, key]),
);

/** An animal's measures as it stands in the game. */
export function frameOf(key: string): Frame {
  // An unknown key fails right here with a TypeError, since undefined cannot be taken apart; the
  // check below is for animals that are listed but have no frame.
  const { frame, grown = 1 } = PLANS[key]!;
  // The spider and the crab end here. Their joints come from landedJoints, which planFor calls for
  // them.
  if (!frame) throw new Error(`${key} has no joints of its own`);
  // Every list of numbers in the frame is a list of lengths, so each number is multiplied: the
  // hen's hips of 0.8 become 0.2 at 0.25, and the horse's 1.12 becomes about 1.18 for the
  // nightmare. What is not a list, such as the kind of legs, passes through as it is.
  const sized = Object.entries(frame).map(([name, value]) => [
    name,
    Array.isArray(value) ? value.map((n: number) => n * grown) : value,
  ]);
  // A new object with new lists, so the plan keeps its numbers and variants that share a frame do
  // not scale it for one another. The cast is needed because fromEntries forgets which field had
  // which type.
  return Object.fromEntries(sized) as Frame;
}

/** How it is drawn from its side. */
export function drawnOutline(key: string): Outline {
  // Without drawnAs the animal's own key serves. The nightmare asks for the outline of "horse",
  // the bear for that of "bear".
  const { drawnAs = key, outline } = PLANS[key]!;
  // An outline in the plan comes first, and drawnAs then counts for nothing; outlineOf is asked
  // only where the plan has none, as the keys with their own outline here are not told to be known
  // there.
  return outline ?? outlineOf(drawnAs);
}

/** What the Python half reads. */
export function planFor(key: string): { key: string; joints: Joints; tack?: Tack } & Record<string, unknown> {
  // Defaults are filled in here so that the reader gets a value for each of these fields. Only the
  // crab sets rough, at 0.42, and no plan sets picture, so all get 768 dots.
  const { frame, size, grown = 1, fur, file, rough = 0.8, picture = 768 } = PLANS[key]!;
  // Sought under the animal's own key and not under drawnAs, so a variant does not take over the
  // tack of the animal it is drawn as.
  const tack = TACKS[key];
  // Joints and outline leave here in the same unscaled measure and must stay so together: were
  // only one of them multiplied by grown, the bones would no longer lie within the body. Where
  // there is no tack, spreading undefined adds nothing, and the field is absent instead of empty.
  return {
    ...{
      key,
      file,
      size,
      grown,
      fur,
      rough,
      picture,
      joints: frame ? jointsOf(frame) : landedJoints(key),
      outline: drawnOutline(key),
    },
    ...(tack && { tack }),
  };
}
