/*
 * Sculpts a golem, an ice elemental and a fire elemental as callbacks for makeBrute. Bodies come
 * mostly from tables: lumps are fixed rigidly to one bone each, while the fire's trunk and limbs
 * are skins drawn through cuts. Lumps and trunk cuts are written in the space of the standing
 * figure, limb cuts as fractions between joints. The ice and fire makers also pass a painter that
 * recolours the finished geometry, and it tells flesh from eyes and crust by the third pbr number,
 * so the emis of a look also decides whether it gets painted.
 */
import { type BufferAttribute, type BufferGeometry, Color } from "three";
import { clamp } from "../../base/numbers";
import { makeRng } from "../../base/random";
import type { Look } from "../beasts/beast";
import { shade } from "../people/sculpt";
import { SIDE, SIDES } from "../people/skeleton";
import type { Model } from "../types";
import { addLimbs, addTrunk, type BruteSculpt, type LimbCut, makeBrute, type TrunkCut } from "./brute";
import { boulder, crystal } from "./rocks";

/** A piece of stone or ice: bone, place, half its size, and its turn about z. Sided bones stand at the left. */
type Lump = readonly [bone: string, x: number, y: number, z: number, sx: number, sy: number, sz: number, turn?: number];

/**
 * Golem and ice share these proportions. Their lumps have absolute places from which fix subtracts
 * the bone's, so a change here moves the joints the lumps turn about but leaves the lumps where
 * they stand.
 */
const BULK = { bulk: 2.2, legL: 0.95, armL: 1.4, headS: 0.8 } as const;

/** Adds every lump, those of a limb on both sides. */
function addLumps(
  s: BruteSculpt,
  lumps: readonly Lump[],
  make: (seed: number, size: number) => BufferGeometry,
  look: (seed: number) => Look,
): void {
  // One count runs through the whole table and over both sides, so a left stone and its right twin
  // get different seeds. A lump inserted in the middle shifts the seeds, and so the looks, of
  // those after it.
  let seed = 1;
  for (const [bone, x, y, z, sx, sy, sz, turn = 0] of lumps) {
    // Trunk, neck and head lumps go round once, as side L. Nothing mirrors them, so a pair on the
    // chest needs two rows with opposite x and turn.
    const sided = /^(sh|el|ha|leg|kn|ft)$/.test(bone);
    for (const side of sided ? SIDES : (["L"] as const)) {
      seed++;
      // The maker gets the largest half size only to choose its detail; the stretching is done by
      // scale. The turn is negated so that a positive one tips a limb's lump outward on either
      // side.
      s.fix(sided ? bone + side : bone, make(seed, Math.max(sx, sy, sz)), {
        ...look(seed),
        pos: [x * SIDE[side], y, z],
        rot: [0, 0, -turn * SIDE[side]],
        scale: [sx, sy, sz],
      });
    }
  }
}

/** Two sparks for eyes; the left one's place is given. */
function addSparks(s: BruteSculpt, size: number, [x, y, z]: readonly [number, number, number], look: Look): void {
  for (const side of [-1, 1]) s.fix("head", s.g.ball(size, 6, 4), { q: 0, ...look, pos: [side * x, y, z] });
}

/** Boulders that hold together by the fire between them. */
const GOLEM: readonly Lump[] = [
  ["chest", 0.235, 1.42, 0.02, 0.27, 0.36, 0.34],
  ["chest", -0.235, 1.43, 0.02, 0.27, 0.35, 0.35],
  ["chest", 0.05, 1.66, -0.14, 0.34, 0.2, 0.25],
  ["spine", 0, 1.08, 0.02, 0.32, 0.2, 0.27],
  ["hips", 0, 0.87, 0, 0.31, 0.15, 0.24],
  ["head", 0, 1.76, 0.2, 0.155, 0.165, 0.16],
  ["head", 0, 1.84, 0.26, 0.15, 0.055, 0.12],
  ["sh", 0.53, 1.58, 0, 0.25, 0.22, 0.25],
  ["sh", 0.52, 1.26, 0, 0.13, 0.17, 0.14],
  ["el", 0.53, 0.95, 0.02, 0.2, 0.24, 0.2],
  ["ha", 0.53, 0.62, 0.04, 0.18, 0.16, 0.19],
  ["leg", 0.23, 0.7, 0, 0.17, 0.23, 0.18],
  ["kn", 0.24, 0.31, 0, 0.18, 0.2, 0.19],
  ["ft", 0.24, 0.1, 0.06, 0.2, 0.1, 0.26],
];
/**
 * Balls that fill the seams. At the knee the thigh stone ends at 0.7 - 0.23 = 0.47 and the shin
 * stone reaches 0.31 + 0.2 = 0.51; the ball sits at 0.49 and is narrower than both, so it glows
 * only through the joint.
 */
const LAVA: readonly Lump[] = [
  ["chest", 0, 1.42, 0.05, 0.1, 0.26, 0.26],
  ["spine", 0, 1.22, 0.02, 0.22, 0.1, 0.18],
  ["hips", 0, 0.97, 0.02, 0.22, 0.08, 0.18],
  ["neck", 0, 1.66, 0.1, 0.12, 0.1, 0.12],
  ["sh", 0.5, 1.4, 0, 0.1, 0.08, 0.1],
  ["el", 0.52, 1.13, 0.01, 0.1, 0.08, 0.1],
  ["ha", 0.53, 0.75, 0.03, 0.11, 0.07, 0.11],
  ["kn", 0.235, 0.49, 0, 0.1, 0.07, 0.11],
];

/** What grew on the eldest while it stood still for an age. */
const MOSS: readonly Lump[] = [
  ["chest", 0.2, 1.74, -0.08, 0.2, 0.07, 0.2],
  ["chest", -0.22, 1.72, -0.1, 0.18, 0.06, 0.2],
  ["sh", 0.54, 1.77, 0, 0.19, 0.06, 0.19],
  ["el", 0.58, 1.14, 0, 0.12, 0.06, 0.13],
  ["head", 0, 1.91, 0.2, 0.12, 0.04, 0.11],
];

/**
 * Any type but the elder's gives the plain golem. The two differ in shape, so each has its own
 * key, which makeBrute hands to bakeBeast and also sets as the model's sub.
 */
export const makeGolem = (scale: number, type = ""): Model =>
  makeBrute(
    {
      key: type === "golem_anciao" ? type : "golem",
      P: BULK,
      sculpt(s) {
        // A new generator for each call ties the shade to the seed alone. A draw of 0.2 gives a
        // factor of 0.85.
        const stone = (seed: number): Look => ({
          q: 2,
          color: shade(0x4a4644, 0.75 + 0.5 * makeRng(seed)()),
          rough: 0.95,
          uvs: 0.6,
        });
        // The limit is strict: both head stones (0.165 and 0.15) and the lower shoulder stone
        // (exactly 0.17) pass 0, the rest 1.
        addLumps(s, GOLEM, (seed, size) => boulder(seed, size > 0.17 ? 1 : 0), stone);
        addLumps(
          s,
          LAVA,
          () => s.g.ball(1, 6, 4),
          () => ({ q: 0, color: 0xff6a10, emis: 0.4 }),
        );
        // Moss sinks into the stone below it. The shoulder stone tops out at 1.58 + 0.22 = 1.80
        // and its moss spans 1.71 to 1.83, so 0.03 stands proud.
        if (type === "golem_anciao")
          addLumps(
            s,
            MOSS,
            (seed) => boulder(seed, 0),
            () => ({ q: 0, color: 0x4a6a26, rough: 1 }),
          );
        addSparks(s, 0.028, [0.062, 1.775, 0.345], { color: 0xffa030, emis: 0.6 });
      },
    },
    scale,
  );

/**
 * A turn of Math.PI sets a shard on its head. There is no row for the feet, which the maker adds
 * as boulders.
 */
const ICE: readonly Lump[] = [
  ["chest", 0.2, 1.4, 0.03, 0.23, 0.34, 0.23, 0.35],
  ["chest", -0.2, 1.4, 0.03, 0.23, 0.34, 0.23, -0.35],
  ["chest", 0, 1.36, 0.12, 0.17, 0.3, 0.16],
  ["spine", 0, 1.04, 0, 0.2, 0.22, 0.17, Math.PI],
  ["hips", 0.1, 0.86, 0, 0.17, 0.2, 0.17, 2.7],
  ["hips", -0.1, 0.86, 0, 0.17, 0.2, 0.17, -2.7],
  ["head", 0, 1.77, 0.14, 0.13, 0.2, 0.14],
  ["sh", 0.5, 1.62, 0, 0.2, 0.3, 0.2, 0.7],
  ["sh", 0.52, 1.3, 0, 0.1, 0.24, 0.11, Math.PI],
  ["el", 0.54, 0.98, 0.02, 0.17, 0.27, 0.17, 0.15],
  ["ha", 0.54, 0.6, 0.04, 0.14, 0.24, 0.14, Math.PI],
  ["leg", 0.22, 0.7, 0, 0.15, 0.28, 0.16, Math.PI],
  ["kn", 0.24, 0.32, 0, 0.15, 0.27, 0.16, 0.05],
];
/** Spikes that grew out of it: the crown, the shoulders, the back and the elbows. */
const SPIKES: readonly Lump[] = [
  ["head", 0.07, 1.96, 0.08, 0.04, 0.15, 0.04, 0.3],
  ["head", -0.07, 1.96, 0.08, 0.04, 0.15, 0.04, -0.3],
  ["head", 0, 2, 0.06, 0.045, 0.19, 0.045],
  ["chest", 0.16, 1.8, -0.2, 0.08, 0.32, 0.08, 0.35],
  ["chest", -0.16, 1.8, -0.2, 0.08, 0.32, 0.08, -0.35],
  ["chest", 0, 1.86, -0.22, 0.09, 0.38, 0.09],
  ["sh", 0.66, 1.72, -0.03, 0.07, 0.26, 0.07, 0.95],
  ["sh", 0.45, 1.84, -0.04, 0.065, 0.25, 0.065, 0.3],
  ["el", 0.68, 1.1, -0.03, 0.055, 0.22, 0.055, 0.7],
  ["kn", 0.3, 0.5, 0.1, 0.05, 0.16, 0.05, 0.35],
];

/** Clear above and deep blue within: the taller a shard, the paler its tip. */
function frost(geometry: BufferGeometry): void {
  const ink = geometry.getAttribute("color") as BufferAttribute;
  const pbr = geometry.getAttribute("pbr");
  const normal = geometry.getAttribute("normal");
  const color = new Color();
  const snow = new Color(0xf2fbff);
  for (let i = 0; i < ink.count; i++) {
    // Ice has an emis of 0.06 and is painted; the eyes have 0.6 and keep their white. Ice that
    // glowed above 0.3 would lose its frost.
    if (pbr.getZ(i) > 0.3) continue;
    // The weight follows the slope: 0.8 on a face that looks up, 0.35 on an upright one, -0.1 on
    // one that looks down. The negative weight moves the colour slightly away from snow, which
    // deepens the undersides.
    color.fromBufferAttribute(ink, i).lerp(snow, 0.35 + 0.45 * normal.getY(i));
    ink.setXYZ(i, color.r, color.g, color.b);
  }
}

export const makeIceElemental = (scale: number): Model =>
  makeBrute(
    {
      key: "elemental_gelo",
      P: BULK,
      paint: frost,
      sculpt(s) {
        const ice = (seed: number): Look => ({
          q: 0,
          color: shade(0x5a9cc8, 0.75 + 0.5 * makeRng(seed)()),
          rough: 0.12,
          emis: 0.06,
        });
        addLumps(s, ICE, () => crystal(6), ice);
        addLumps(s, SPIKES, () => crystal(4), ice);
        // Half the height equals the height of the centre, 0.085, so the sole rests on the ground.
        addLumps(s, [["ft", 0.24, 0.085, 0.06, 0.17, 0.085, 0.24]], (seed) => boulder(seed, 0), ice);
        addSparks(s, 0.024, [0.055, 1.79, 0.265], { color: 0xffffff, emis: 0.6 });
      },
    },
    scale,
  );

const FLAME_P = { bulk: 1.45, legL: 1.02, armL: 1.12, headS: 1.15 } as const;

/**
 * Runs from the hips up to a tip 0.012 in half width. The last number may fall between bones: 2.2
 * lies between chest (2) and neck (3).
 */
const BLAZE: readonly TrunkCut[] = [
  [0.06, 0.84, -0.07, 0.84, 0.1, 0],
  [0.14, 0.96, -0.14, 0.96, 0.19, 0],
  [0.13, 1.1, -0.12, 1.1, 0.16, 0.8],
  [0.17, 1.28, -0.15, 1.28, 0.22, 1.6],
  [0.2, 1.46, -0.18, 1.48, 0.3, 2],
  [0.14, 1.6, -0.15, 1.62, 0.22, 2.2],
  [0.1, 1.68, -0.08, 1.7, 0.09, 3],
  [0.14, 1.74, -0.09, 1.78, 0.105, 4],
  [0.15, 1.86, -0.11, 1.9, 0.12, 4],
  [0.08, 1.99, -0.13, 2.01, 0.1, 4],
  [-0.03, 2.12, -0.17, 2.12, 0.055, 4],
  [-0.14, 2.27, -0.18, 2.27, 0.012, 4],
];
/**
 * Values outside 0 to 2 extend the line past its joints: -0.25 starts a quarter of the upper arm
 * above the shoulder, bound to the chest, and 2.55 ends over half a forearm's length beyond the
 * hand.
 */
const BURNING_ARM: readonly LimbCut[] = [
  [-0.25, -0.08, 0.07, 0.08, 0.05, 0],
  [0, 0, 0.11, 0.11, 0.095, 0.5],
  [0.5, 0, 0.085, 0.085, 0.075, 1],
  [1, 0, 0.07, 0.08, 0.065, 1.5],
  [1.4, 0.01, 0.095, 0.095, 0.085, 2],
  [2, 0, 0.055, 0.055, 0.05, 2.6],
  [2.3, 0, 0.06, 0.05, 0.045, 3],
  [2.55, -0.01, 0.03, 0.03, 0.02, 3],
];
/**
 * Stops short of the foot; the crust lump on that bone closes the end.
 */
const BURNING_LEG: readonly LimbCut[] = [
  [-0.1, -0.03, 0.08, 0.09, 0.07, 0],
  [0.15, 0, 0.13, 0.13, 0.11, 0.6],
  [0.9, 0, 0.09, 0.085, 0.08, 1.2],
  [1.3, 0, 0.085, 0.1, 0.085, 2],
  [1.9, 0, 0.06, 0.06, 0.055, 2.5],
];
/** The crust that has cooled on it. */
const CRUST: readonly Lump[] = [
  ["chest", 0.135, 1.47, 0.06, 0.165, 0.19, 0.17, 0.2],
  ["chest", -0.135, 1.47, 0.06, 0.165, 0.19, 0.17, -0.2],
  ["chest", 0, 1.5, -0.1, 0.27, 0.2, 0.13],
  ["spine", 0, 1.2, 0.03, 0.16, 0.07, 0.13],
  ["spine", 0, 1.08, 0.03, 0.155, 0.06, 0.13],
  ["hips", 0, 0.96, 0, 0.21, 0.09, 0.17],
  ["head", 0, 1.87, 0.05, 0.115, 0.155, 0.125],
  ["head", 0, 1.93, 0.12, 0.1, 0.03, 0.07],
  ["sh", 0.35, 1.62, 0, 0.165, 0.13, 0.17, 0.4],
  ["el", 0.33, 1.1, 0.01, 0.115, 0.16, 0.12],
  ["leg", 0.16, 0.76, 0.01, 0.125, 0.16, 0.13],
  ["kn", 0.15, 0.3, 0.01, 0.11, 0.19, 0.115],
  ["ft", 0.15, 0.07, 0.05, 0.11, 0.07, 0.18],
];
const TONGUES: readonly Lump[] = [
  ["head", 0.07, 2.1, -0.05, 0.06, 0.2, 0.06, 0.3],
  ["head", -0.07, 2.08, -0.05, 0.06, 0.19, 0.06, -0.3],
  ["chest", 0.15, 1.85, -0.16, 0.085, 0.32, 0.08, 0.2],
  ["chest", -0.16, 1.83, -0.17, 0.08, 0.29, 0.08, -0.25],
  ["chest", 0, 1.9, -0.18, 0.08, 0.36, 0.08],
  ["sh", 0.42, 1.86, -0.03, 0.09, 0.28, 0.09, 0.25],
  ["sh", 0.3, 1.8, -0.08, 0.07, 0.22, 0.07, 0],
  ["el", 0.42, 1.33, -0.06, 0.06, 0.24, 0.06, 0.25],
  ["ha", 0.33, 0.85, 0.02, 0.085, 0.15, 0.09],
  ["ha", 0.36, 0.98, -0.03, 0.06, 0.2, 0.06, 0.15],
  ["kn", 0.2, 0.56, -0.09, 0.06, 0.2, 0.06, 0.2],
];

/** A white heart, an orange body, dark red tips: colours, and how far from the heart each is reached. */
const FLAME: readonly (readonly [far: number, color: number])[] = [
  [0.2, 0xffe9a0],
  [0.42, 0xff941a],
  [0.7, 0xe23606],
  [1.0, 0x5c0c04],
];

function burn(geometry: BufferGeometry): void {
  const position = geometry.getAttribute("position");
  const ink = geometry.getAttribute("color") as BufferAttribute;
  const pbr = geometry.getAttribute("pbr");
  const [near, next] = [new Color(), new Color()];
  for (let i = 0; i < ink.count; i++) {
    // Only the fire look, with an emis of 0.3, falls in this window. The crust sets no emis and
    // the eyes have 0.8, so both keep their own colours.
    if (pbr.getZ(i) < 0.2 || pbr.getZ(i) > 0.5) continue;
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    // Distance from a heart at chest height, measured in an ellipsoid: 1 is reached 0.5 to the
    // side or 0.85 up. A point on the axis at y 1.775 has 0.425 / 0.85 = 0.5.
    const far = Math.hypot(x / 0.5, (y - 1.35) / 0.85, z / 0.5);
    // Index of the stop that ends the span. The last stop matches whatever the distance, so the
    // search cannot fail, and the floor of 1 leaves a stop before it. A distance of 0.5 finds
    // index 2, the span from 0.42 to 0.7.
    const after = Math.max(
      1,
      FLAME.findIndex(([end], step) => end >= far || step === FLAME.length - 1),
    );
    const [[start, from], [end, to]] = [FLAME[after - 1]!, FLAME[after]!];
    // For 0.5 the blend is 0.08 / 0.28, about 0.29. The clamp keeps the pure heart colour nearer
    // than 0.2 and the tip colour beyond 1.
    near.set(from).lerp(next.set(to), clamp((far - start) / (end - start), 0, 1));
    ink.setXYZ(i, near.r, near.g, near.b);
  }
}

export const makeFireElemental = (scale: number): Model =>
  makeBrute(
    {
      key: "fire_elemental",
      P: FLAME_P,
      paint: burn,
      sculpt(s) {
        // More glow would burn out to white on the screen.
        const fire: Look = { q: 0, color: 0xff7a10, rough: 0.9, emis: 0.3 };
        // The painter replaces the orange of this look entirely; what must hold is its emis,
        // between 0.2 and 0.5, or trunk, limbs and tongues would stay flat orange.
        addTrunk(s, BLAZE, fire, 12);
        addLimbs(s, "arm", BURNING_ARM, fire);
        addLimbs(s, "leg", BURNING_LEG, fire);
        // A cone of radius 1 and height 2 has half sizes of 1, so the table's sizes hold for it as
        // they do for a ball.
        addLumps(
          s,
          TONGUES,
          () => s.g.cone(1, 2, 5),
          () => fire,
        );
        addLumps(
          s,
          CRUST,
          (seed, size) => boulder(seed, size > 0.15 ? 1 : 0),
          (seed) => ({
            q: 2,
            color: shade(0x2a1a14, 0.8 + 0.5 * makeRng(seed)()),
            rough: 0.95,
          }),
        );
        addSparks(s, 0.026, [0.048, 1.885, 0.165], { color: 0xffffa0, emis: 0.8 });
      },
    },
    scale,
  );
