/** Firs that bow under their snow: soft white cushions on dark boughs, made for a camera that looks down on them. */
import { BufferGeometry, Float32BufferAttribute } from "three";
import { lerp, TAU } from "../../base/numbers";
import { makeRng } from "../../base/random";
import { put, together } from "./set-shapes";

export interface Fir {
  boughs: BufferGeometry;
  snow: BufferGeometry;
}

/** One bough: its direction, how far it reaches, and how deep its end hangs. */
interface Bough {
  far: number;
  hangs: number;
  laden: number;
}

interface Whorl {
  y: number;
  reach: number;
  thick: number;
  turn: number;
  boughs: readonly Bough[];
}

/** Rings of a cloak round the stem: how far out, and how high above the bough's back, of its thickness. */
const NEEDLES = [
  [0.3, 0.2],
  [1, -0.12],
] as const;
const CUSHION = [
  [0.12, 1.15],
  [0.62, 1.1],
  [0.9, 0.72],
  [1, 0],
] as const;
const FAR_CUSHION = CUSHION.filter((_, i) => i !== 1);

/** A surface round the stem, drawn out along each bough and drawn in between them. `steps` corners make up a bough. */
function cloak(
  { y, reach, thick, turn, boughs }: Whorl,
  rings: readonly (readonly [out: number, up: number])[],
  steps: number,
  outline: (bough: Bough, aside: number) => number,
  shade: (out: number, aside: number) => number,
): BufferGeometry {
  const round = steps * boughs.length;
  const [position, uv, color, index]: [number[], number[], number[], number[]] = [[], [], [], []];
  rings.forEach(([out, up], ring) => {
    for (let k = 0; k < round; k++) {
      const at = k / steps;
      const first = boughs[Math.floor(at)]!;
      const next = boughs[(Math.floor(at) + 1) % boughs.length]!;
      const t = at % 1;
      const bough = t < 0.5 ? first : next;
      /** 0 along a bough, 1 in the gap beside it. */
      const aside = 2 * Math.min(t, 1 - t);
      const far = lerp(Math.min(out, 0.3), out, outline(bough, aside)) * reach * lerp(bough.far, 0.8, aside);
      const a = turn + (TAU * k) / round;
      const droop = bough.hangs * (far / reach) ** 1.6 + 0.1 * aside * out;
      position.push(far * Math.cos(a), y - reach * droop + thick * up, far * Math.sin(a));
      // The stone's grain, drawn out along the boughs, is as good as needles.
      uv.push(rings === NEEDLES ? 4.2 * a : 900 * far, rings === NEEDLES ? 0.12 * far : 900 * a);
      const light = shade(out, aside);
      color.push(light, light, light);
      if (!ring) continue;
      const [inner, outer, other] = [(ring - 1) * round, ring * round, (k + 1) % round];
      index.push(inner + k, inner + other, outer + k, inner + other, outer + other, outer + k);
    }
  });
  const shape = new BufferGeometry();
  shape.setAttribute("position", new Float32BufferAttribute(position, 3));
  shape.setAttribute("uv", new Float32BufferAttribute(uv, 2));
  shape.setAttribute("color", new Float32BufferAttribute(color, 3));
  shape.setIndex(index).computeVertexNormals();
  return shape;
}

/** A fir of that height. From far away each bough has fewer corners. */
export function snowFir(seed: number, high: number, plain = false): Fir {
  const rng = makeRng(seed);
  const steps = plain ? 2 : 4;
  const count = high > 2.6 ? 7 : high > 1.6 ? 6 : 4;
  const whorls = Array.from({ length: count }, (_, k): Whorl => {
    const t = k / (count - 1);
    return {
      y: high * (0.3 + 0.6 * t ** 0.92),
      reach: high * lerp(0.34, 0.07, t ** 0.9) * (0.94 + 0.12 * rng()),
      thick: high * lerp(0.042, 0.028, t),
      turn: 2.4 * k + rng(),
      boughs: Array.from({ length: Math.round(lerp(10, 5, t)) }, () => ({
        far: 0.82 + 0.3 * rng(),
        hangs: 0.46 + 0.24 * rng(),
        laden: 0.6 + 0.24 * rng(),
      })),
    };
  });
  const needles = whorls.map((whorl, k) =>
    cloak(
      whorl,
      NEEDLES,
      steps,
      (_, aside) => (aside === 0.5 ? 0.74 : 1 - 0.36 * aside),
      (out, aside) => (0.6 + 0.05 * k) * lerp(0.45, 1.3, out) * lerp(1.1, 0.7, aside),
    ),
  );
  const cushions = whorls.map((whorl) =>
    cloak(
      { ...whorl, y: whorl.y + 0.35 * whorl.thick },
      plain ? FAR_CUSHION : CUSHION,
      steps,
      ({ laden }, aside) => laden * (1 - 0.46 * aside * aside),
      // Next to the stem it is dark: one sees that only where a fir is cut off before the hero.
      (out, aside) => (out < 0.2 ? 0.14 : lerp(1.06, 0.9, aside) * lerp(1.04, 0.9, out ** 4)),
    ),
  );
  const tip = put(
    cloak(
      { ...whorls.at(-1)!, y: 0, reach: 0.024 * high, thick: 0.055 * high, turn: 0, boughs: whorls.at(-1)!.boughs },
      CUSHION,
      1,
      () => 1,
      () => 1,
    ),
    ...([0, 0.95 * high, 0] as const),
  );
  return { boughs: together(...needles), snow: together(...cushions, tip) };
}
