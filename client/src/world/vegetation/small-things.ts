/** Shapes of what grows and lies at the player's feet, and what they wear. They are a few pixels wide: no textures. */
import { type BufferGeometry, DoubleSide, Float32BufferAttribute, MeshStandardMaterial, type Texture } from "three";
import { smoothstep, TAU } from "../../base/numbers";
import { flagsOf } from "../../render/flags";
import { mergeGeos } from "../../render/geometry/merge";
import { foregroundPatch } from "../../render/materials/foreground";
import { gusts } from "../../render/materials/gusts";
import { meadowPatch } from "../../render/materials/meadow";
import { windSwayPatch } from "../../render/materials/wind-sway";
import { ALPHA_TEST } from "../../render/textures/cutout-levels";
import type { TextureSet } from "../../render/types";
import { rockGeometry } from "./rocks";
import { type Corner, chance, Sprouts, spread } from "./sprouts";
import { unalikePatch } from "./unalike";

/** Fallen leaves. */
export const leafletsGeometry = (): BufferGeometry => fallenLeaves(6, 0.75);

/** What many autumns left under old trees. */
export const litterGeometry = (): BufferGeometry => fallenLeaves(12, 1.1, 1.3);

function fallenLeaves(count: number, reach: number, size = 1): BufferGeometry {
  const out = new Sprouts();
  for (let k = 0; k < count; k++) {
    const [a, b] = [chance(k, 6), chance(k, 7)];
    const away = reach * Math.sqrt((k + 0.5) / count);
    const [x, z] = spread(k);
    const long = size * (0.09 + 0.07 * b);
    // Most have lain there for long and are nearly earth; a few fell today.
    const light = k % 5 === 2 ? 1.5 + 0.3 * b : 0.85 + 0.3 * b;
    out.plant(away * x, away * z);
    out.fallen(away * x, away * z, [long * Math.cos(TAU * a), long * Math.sin(TAU * a)], 0.02 + 0.03 * a, light);
  }
  return out.toGeometry();
}

/** A few pebbles round a larger one. */
export function pebblesGeometry(): BufferGeometry {
  const parts: number[] = [];
  const stones = [0.11, 0.06, 0.04].map((size, k) => {
    const [x, z] = [0.2 * k * Math.cos(2.4 * k), 0.2 * k * Math.sin(2.4 * k)];
    const stone = rockGeometry(3.1 + k, 0)
      .scale(1.3 * size, 0.9 * size, size)
      .rotateY(2 * k)
      .translate(x, -0.1 * size, z);
    for (let i = stone.getAttribute("position").count; i > 0; i--) parts.push(x, z, 0.31 + 0.27 * k);
    return stone;
  });
  const out = mergeGeos(stones)!;
  out.deleteAttribute("uv");
  // Their feet are in the earth, their tops in the light.
  const position = out.getAttribute("position");
  const light = Array.from({ length: position.count }, (_, i) => 0.7 + 0.55 * smoothstep(0, 0.07, position.getY(i)));
  out.setAttribute("color", new Float32BufferAttribute(new Float32Array(light.flatMap((one) => [one, one, one])), 3));
  return out.setAttribute("part", new Float32BufferAttribute(parts, 3));
}

/** From a cap's rim to its crown: how far out, how high, and how light. Its rim is pale, its crown dark. */
const CAP = [
  [1, -0.05, 2.1],
  [0.8, 0.3, 1.05],
  [0.4, 0.56, 0.6],
] as const;

/** Round caps on pale stems: a large one, and small ones round it. */
export function mushroomsGeometry(): BufferGeometry {
  const out = new Sprouts();
  const sides = 7;
  for (let k = 0; k < 3; k++) {
    const away = k === 0 ? 0 : 0.1 + 0.045 * k;
    const [x, z] = [away * Math.cos(2.4 * k), away * Math.sin(2.4 * k)];
    const r = 0.1 / (1 + 0.45 * k);
    const high = 1.1 * r + 0.05;
    out.plant(x, z);
    out.leaf([x, 0, z], [x, high, z], [0.3 * r, 0], 0.8, 1.5);
    for (let i = 0; i < sides; i++) {
      const at = (ring: number, turn: number): Corner => {
        const [away, up] = CAP[ring]!;
        const a = (TAU * (i + turn)) / sides;
        return [x + away * r * Math.cos(a), high + up * r, z + away * r * Math.sin(a)];
      };
      for (const ring of [0, 1]) {
        const [below, above] = [CAP[ring]![2], CAP[ring + 1]![2]];
        out.triangle(at(ring, 1), at(ring, 0), at(ring + 1, 0), below, above);
        out.triangle(at(ring + 1, 0), at(ring + 1, 1), at(ring, 1), above, below);
      }
      out.triangle(at(2, 1), at(2, 0), [x, high + 0.62 * r, z], CAP[2][2]);
    }
  }
  return out.toGeometry();
}

/** A heap of wet weed that the tide has left: short ribbons, one over the other. */
export function kelpGeometry(): BufferGeometry {
  const out = new Sprouts().plant(0, 0);
  for (let k = 0; k < 15; k++) {
    const [a, b, c] = [chance(k, 8), chance(k, 9), chance(k, 10)];
    let turn = TAU * a;
    let [x, z] = [0.55 * (b - 0.5) - 0.17 * Math.cos(turn), 0.34 * (c - 0.5) - 0.17 * Math.sin(turn)];
    const pieces = 3;
    const wide = (i: number): number => (0.034 + 0.02 * b) * Math.sin(Math.PI * (0.2 + (0.8 * i) / pieces));
    const rim = (i: number, side: number): [number, number, number] => [
      x - side * wide(i) * Math.sin(turn),
      // High enough for a beach that slopes.
      0.07 + 0.006 * k + 0.02 * (i % 2),
      z + side * wide(i) * Math.cos(turn),
    ];
    let [left, right] = [rim(0, 1), rim(0, -1)];
    for (let i = 1; i <= pieces; i++) {
      const long = 0.11 + 0.05 * c;
      x += long * Math.cos(turn);
      z += long * Math.sin(turn);
      turn += 0.9 * (a - 0.5);
      const [nextLeft, nextRight] = [rim(i, 1), rim(i, -1)];
      const light = (0.8 + 0.06 * k) * (i % 2 ? 1.1 : 0.9);
      out.triangle(left, right, nextLeft, light);
      out.triangle(right, nextRight, nextLeft, 0.7 * light, light);
      [left, right] = [nextLeft, nextRight];
    }
  }
  return out.toGeometry();
}

/** Grey, white, black and rusty. */
const SHINGLE = [
  [0.66, 0.66, 0.66],
  [1.2, 1.17, 1.1],
  [0.45, 0.45, 0.46],
  [0.92, 0.74, 0.6],
] as const;

/** What the waves have sorted: round pebbles of all sizes, and shells between them. */
export function strandGeometry(): BufferGeometry {
  const out = new Sprouts();
  for (let k = 0; k < 13; k++) {
    const [dx, dz] = spread(k);
    const away = 0.17 * Math.sqrt(k);
    const [x, z] = [1.5 * away * dx, 0.8 * away * dz];
    out.plant(x, z, k % 3 === 2);
    if (k % 6 === 3) {
      shell(out, x, z, 0.075, 1.9 * k);
      continue;
    }
    const size = (k % 4 ? 0.035 : 0.075) + 0.035 * chance(k, 11);
    const [r, g, b] = SHINGLE[k % 4]!;
    const corner = (i: number): Corner => {
      const angle = (TAU * i) / 7 + k;
      return [x + 1.25 * size * Math.cos(angle), 0.02, z + size * Math.sin(angle)];
    };
    for (let i = 0; i < 7; i++)
      out.triangle(corner(i + 1), corner(i), [x, 0.02 + 0.75 * size, z], [0.5 * r, 0.5 * g, 0.5 * b], [r, g, b]);
  }
  return out.toGeometry();
}

/** Half a shell, ribbed from its hinge. */
function shell(out: Sprouts, x: number, z: number, size: number, turn: number): void {
  for (let rib = -2; rib <= 2; rib++) {
    const [c, s] = [size * Math.cos(turn + 0.42 * rib), size * Math.sin(turn + 0.42 * rib)];
    const tip = [x + c, 0.05 - 0.006 * Math.abs(rib), z + s] as const;
    out.leaf([x, 0.03, z], tip, [-0.28 * s, 0.28 * c], 0.7, rib % 2 ? 1.3 : 1.6);
  }
}

/** What small things may wear: the sheet's pictures or plain colour, in the ground's colours or their own. */
export type Wear = "grass" | "flora" | "plain";

/** Grass takes the colour of the meadow it stands in; everything else brings its own. */
export function smallThingMaterials(textures: TextureSet): Readonly<Record<Wear, MeshStandardMaterial>> {
  const make = (name: string, map: Texture | null, meadow = false) => {
    const material = new MeshStandardMaterial({ name, vertexColors: true, roughness: 0.95, side: DoubleSide });
    if (map) Object.assign(material, { map, alphaTest: ALPHA_TEST });
    flagsOf(material).noShadow = true;
    windSwayPatch(material, 3, "small things");
    // One sees the gusts run over open grass.
    if (meadow) gusts(meadowPatch(material, textures));
    return foregroundPatch(unalikePatch(material));
  };
  return {
    grass: make("grass below", textures.flora, true),
    flora: make("flora", textures.flora),
    plain: make("small things", null),
  };
}
