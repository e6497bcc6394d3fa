/** The coast's own shape: worn, rounded, roped. What the sea and its people have set up, and what it has thrown down again. */
import { BufferAttribute, type BufferGeometry } from "three";
import { fbm } from "../../../base/noise";
import { smoothstep } from "../../../base/numbers";
import { hewn, resized } from "../../../render/geometry/hewn";
import { COAST_PLACES, coastHeight } from "../../terrain/regions/coast";
import { makeTrack, trackDist } from "../../terrain/regions/shared";
import { boulderCuts } from "../set-shapes";
import type { ThreesPlan, Upright } from "../threes";
import { inland, reserved, scatterCoastTrees } from "./scatter";
import { COAST_TONES, coastScenes } from "./scenes";

/** Ways on which nothing may stand but what the map has. Local metres. */
const FREE_WAYS = makeTrack([
  [-54, 100, -68, 100],
  [-30, 100, -25, 102.4],
  [-64, -125, -57, -125],
]);

type Boulder = readonly [seed: number, wide: number, high: number, x: number, z: number];

/** Stone that the sea has worn: dark where it is wet, pale where barnacles sit and where salt has dried. */
function seaStone([seed, wide, high, x, z]: Boulder, plain: boolean): BufferGeometry {
  const cuts = resized(boulderCuts(seed, 9, 0.5 / high), wide, 1.15 * high, 0.85 * wide);
  const shape = hewn(cuts, { edge: 0.07 * wide, seed, plain, worn: 0.2, buried: -0.4 })
    .rotateY(seed)
    .translate(x, 0, z);
  const { position, color: own } = shape.attributes;
  const color = new Float32Array(4 * position!.count);
  for (let i = 0; i < position!.count; i++) {
    const [px, y, pz] = [position!.getX(i), position!.getY(i), position!.getZ(i)];
    const patch = fbm(2.3 * px + seed, 2.3 * pz + 1.7 * y, 2);
    const tide = 0.32 + 0.5 * (patch - 0.5);
    const wet = 1 - smoothstep(tide - 0.12, tide + 0.1, y);
    const shells = smoothstep(0.5, 0.62, patch) * smoothstep(0.02, 0.12, y - tide) * smoothstep(0.75, 0.4, y - tide);
    const light = 0.95 * own!.getX(i) + 0.3 * (fbm(1.1 * px, 1.1 * pz + seed, 2) - 0.5) - 0.42 * wet;
    color.set([light + 0.4 * shells, light + 0.38 * shells, light + 0.32 * shells + 0.04 * wet, 1], 4 * i);
  }
  return shape.setAttribute("color", new BufferAttribute(color, 4));
}

/** Metres that the ground may rise within 1.5 m under what is built. */
const EVEN = 0.2;

/** A boulder with those that lie against it. */
function boulders(reach: number, lean: number, ...all: readonly Boulder[]): Upright {
  return {
    pieces: all.map((one) => [seaStone(one, false), "stone"] as const),
    far: all.map((one) => [seaStone(one, true), "stone"] as const),
    ...{ reach, lean },
  };
}

const { reef } = COAST_PLACES;
/** Beside the way on the spit that leads to the reef. */
const onSpit = (x: number, z: number, pad: number): boolean =>
  x > reef.x + reef.r + 4 && Math.abs(z - reef.z) > 1.1 + pad && Math.abs(z - reef.z) < 5;

export const WORN: ThreesPlan = {
  ...{ name: "coast worn", seed: 41149, half: 185 },
  kinds: () => [
    {
      tall: [
        boulders(1, 0.08, [3, 1.2, 2.5, 0, 0], [5, 0.6, 0.7, 0.95, 0.5]),
        boulders(1.4, 0, [8, 1.8, 1.75, 0, 0], [9, 0.55, 0.6, -1.45, 0.8], [16, 0.4, 0.35, -0.8, 1.3]),
      ],
      leaning: [boulders(0.8, 0.3, [5, 0.95, 1.5, 0, 0]), boulders(0.6, 0.1, [17, 0.75, 0.9, 0, 0])],
      fallen: [boulders(0.9, 0, [12, 1.3, 0.8, 0, 0]), boulders(0.5, 0, [21, 0.65, 0.45, 0, 0])],
    },
  ],
  scenes: coastScenes,
  tones: {
    ...COAST_TONES,
    wood: { side: [0.62, 0.58, 0.5], top: [1, 0.96, 0.86] },
    rope: { side: [1.25, 1.08, 0.76], top: [1.4, 1.2, 0.85] },
    float: { side: [1.3, 0.3, 0.18], top: [1.5, 0.42, 0.26] },
    stone: { side: [0.52, 0.51, 0.49], top: [0.9, 0.88, 0.82] },
  },
  taken: ({ world }) => [...scatterCoastTrees("medio").map(({ tree }) => tree), ...world.nodes],
  free(x, z, pad, built) {
    const h = coastHeight(x, z);
    if (built && Math.hypot(coastHeight(x + 1.5, z) - h, coastHeight(x, z + 1.5) - h) > EVEN) return false;
    const dry = inland(x, z) > 2.5 || onSpit(x, z, pad);
    return h > 0.4 && h < 34 && dry && !reserved(x, z, pad) && trackDist(FREE_WAYS, x, z) > 1.6 + pad;
  },
};
