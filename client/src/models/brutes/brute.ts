import type { Bone, BufferGeometry } from "three";
import { assembleBeast, bakeBeast, type Flesh, type Look, type Put } from "../beasts/beast";
import { type Cut, cut } from "../beasts/flesh";
import type { Shapes } from "../kit/shapes";
import { HUMANOID_INDEX, humanoidSkeleton, SIDE, SIDES, type Side } from "../people/skeleton";
import type { Model, Proportions } from "../types";

/** What the makers of giants, golems and elementals work with. All of it is in the space of the standing figure. */
export interface BruteSculpt {
  flesh: Flesh;
  /** Adds a rigid piece on its bone. */
  fix: Put;
  g: Shapes;
  P: Proportions;
  /** Height of a bone, and how far it stands from the middle. */
  heightOf: (bone: string) => number;
  asideOf: (bone: string) => number;
}

interface BrutePlan {
  key: string;
  P: Proportions;
  sculpt: (s: BruteSculpt) => void;
  /** Shades the finished skin. */
  paint?: (geometry: BufferGeometry) => void;
  /** Skin with the grain of leather. */
  scales?: boolean;
}

/** A two-legged monster that is no person: it moves and holds things as people do, and has a body of its own. */
export function makeBrute({ key, P, sculpt, paint, scales }: BrutePlan, scale: number): Model {
  const bones = humanoidSkeleton(P);
  const rest = restPlaces(bones);
  const geometry = bakeBeast(
    key,
    bones,
    HUMANOID_INDEX,
    (put, g, flesh) => {
      const at = (bone: string) => rest[HUMANOID_INDEX[bone] as number] as readonly [number, number];
      sculpt({
        flesh,
        g,
        P,
        heightOf: (bone) => at(bone)[1],
        asideOf: (bone) => at(bone)[0],
        fix(bone, piece, look = {}) {
          const [x, y, z] = look.pos ?? [0, 0, 0];
          put(bone, piece, { ...look, pos: [x - at(bone)[0], y - at(bone)[1], z] });
        },
      });
    },
    { paint, scales },
  );
  const height = P.legL * 0.98 + 0.75 + 0.3 * P.headS;
  const model = assembleBeast({ kind: "humanoid", sub: key, bones, geometry, scale, height, shadow: 0.55 * P.bulk });
  const byName = model.bones;
  model.parts = { handR: byName["haR"], handL: byName["haL"] };
  model.base = { hipsY: byName["hips"]?.position.y ?? 0 };
  model.P = P;
  return model;
}

/** People's bones are never turned at rest: their places are sums. */
function restPlaces(bones: readonly Bone[]): (readonly [x: number, y: number])[] {
  const places: (readonly [number, number])[] = [];
  for (const bone of bones) {
    const [x, y] = places[bones.indexOf(bone.parent as Bone)] ?? [0, 0];
    places.push([x + bone.position.x, y + bone.position.y]);
  }
  return places;
}

/** Fore edge (z, y), hind edge (z, y), half the width, and the place in hips, spine, chest, neck, head. */
export type TrunkCut = readonly [zf: number, yf: number, zb: number, yb: number, half: number, k: number];
/**
 * Height (0 at the joint where the limb begins, 1 at the next, 2 at hand or foot), how far it stands out to the side of
 * that line, its fore and hind edge, half its width, and the place in the chain trunk, upper, lower, hand or foot.
 */
export type LimbCut = readonly [down: number, out: number, fore: number, hind: number, half: number, k: number];

const TRUNK = ["hips", "spine", "chest", "neck", "head"];

export function addTrunk({ flesh }: BruteSculpt, cuts: readonly TrunkCut[], look: Look, seg = 14): void {
  const skin = cuts.map(([zf, yf, zb, yb, half, k]) => cut([zf, yf], [zb, yb], half, k));
  flesh("trunk", TRUNK, skin, seg, look);
}

const LIMBS = { arm: ["chest", "sh", "el", "ha"], leg: ["hips", "leg", "kn", "ft"] } as const;

export function limbCuts(
  s: BruteSculpt,
  limb: keyof typeof LIMBS,
  side: Side,
  cuts: readonly LimbCut[],
): { chain: string[]; cuts: Cut[] } {
  const [trunk, ...bones] = LIMBS[limb];
  const chain = [trunk, ...bones.map((bone) => `${bone}${side}`)];
  const joints = chain.slice(1).map((bone) => s.heightOf(bone)) as [number, number, number];
  const x = s.asideOf(chain[1] as string);
  return {
    chain,
    cuts: cuts.map(([down, out, fore, hind, half, k]) => {
      const i = down < 1 ? 0 : 1;
      const y = joints[i] + (joints[i + 1]! - joints[i]) * (down - i);
      return cut([fore, y], [-hind, y], half, k, x + SIDE[side] * out);
    }),
  };
}

/** Both arms or both legs. */
export function addLimbs(
  s: BruteSculpt,
  limb: keyof typeof LIMBS,
  plan: readonly LimbCut[],
  look: Look,
  part: "leg" | "fur" = "leg",
): void {
  for (const side of SIDES) {
    const { chain, cuts } = limbCuts(s, limb, side, plan);
    s.flesh(part, chain, cuts, 9, look);
  }
}
