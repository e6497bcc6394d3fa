/** Shapes of what grows and lies at the player's feet, and what they wear. They are a few pixels wide: no textures. */
import { BufferGeometry, DoubleSide, Float32BufferAttribute, MeshStandardMaterial } from "three";
import { smoothstep, TAU } from "../../base/numbers";
import { flagsOf } from "../../render/flags";
import { mergeGeos } from "../../render/geometry/merge";
import { foregroundPatch } from "../../render/materials/foreground";
import { meadowPatch } from "../../render/materials/meadow";
import { windSwayPatch } from "../../render/materials/wind-sway";
import { latticeHash } from "../../render/textures/noise";
import type { TextureSet } from "../../render/types";
import { rockGeometry } from "./rocks";

/** Two triangles of half a leaf: how far along its rib and out from it, in its own length. Widest below the middle. */
const HALF_LEAF = [
  [0, 0],
  [0.3, 0.34],
  [0.68, 0.25],
  [0, 0],
  [0.68, 0.25],
  [1, 0],
] as const;

/** Collects triangles that are lit from above, like the ground, each corner with a brightness of its own. */
class Leaves {
  private readonly position: number[] = [];
  private readonly light: number[] = [];

  corner(x: number, y: number, z: number, light: number): void {
    this.position.push(x, y, z);
    this.light.push(light, light, light);
  }

  /** A leaf with its point at `tip`, its widest place half-way and `side` wide to both sides. */
  leaf(foot: readonly number[], tip: readonly number[], side: readonly [number, number], dark: number, bright: number) {
    const [fx = 0, fy = 0, fz = 0] = foot;
    const [tx = 0, ty = 0, tz = 0] = tip;
    const mid = [(fx + tx) / 2, fy + 0.62 * (ty - fy), (fz + tz) / 2] as const;
    for (const turn of [1, -1]) {
      this.corner(fx, fy, fz, dark);
      this.corner(mid[0] + turn * side[0], mid[1], mid[2] + turn * side[1], (dark + bright) / 2);
      this.corner(tx, ty, tz, bright);
    }
  }

  /** A blade of grass: widest low down, and bent outward above its root. */
  blade(
    foot: readonly number[],
    tip: readonly number[],
    side: readonly [number, number],
    dark: number,
    bright: number,
  ) {
    const [fx = 0, fy = 0, fz = 0] = foot;
    const [tx = 0, ty = 0, tz = 0] = tip;
    const knee = [fx + 0.22 * (tx - fx), fy + 0.42 * (ty - fy), fz + 0.22 * (tz - fz)] as const;
    for (const turn of [1, -1]) {
      this.corner(fx, fy, fz, dark);
      this.corner(knee[0] + turn * side[0], knee[1], knee[2] + turn * side[1], dark + 0.35 * (bright - dark));
      this.corner(tx, ty, tz, bright);
    }
  }

  /** A fallen leaf from its stalk along `long`, folded on its rib: one half faces the light, the other lies in shade. */
  fallen(x: number, z: number, long: readonly [number, number], curl: number, light: number) {
    const [dx, dz] = long;
    for (const half of [1, -1]) {
      const shade = light * (half > 0 ? 1.12 : 0.68);
      const at = (along: number, out: number): void =>
        this.corner(x + along * dx - half * out * dz, 0.045 + curl * along, z + along * dz + half * out * dx, shade);
      for (const [along, out] of HALF_LEAF) at(along, out);
    }
  }

  toGeometry(): BufferGeometry {
    const out = new BufferGeometry();
    out.setAttribute("position", new Float32BufferAttribute(this.position, 3));
    out.setAttribute("color", new Float32BufferAttribute(this.light, 3));
    const up = this.position.map((_, i) => (i % 3 === 1 ? 1 : 0));
    return out.setAttribute("normal", new Float32BufferAttribute(up, 3));
  }
}

/** A tuft of a dozen blades that lean outward. */
export function bladesGeometry(): BufferGeometry {
  const out = new Leaves();
  for (let k = 0; k < 12; k++) {
    const [a, b, c] = [latticeHash(k, 1, 7), latticeHash(k, 2, 7), latticeHash(k, 3, 7)];
    const angle = 2.4 * k + a;
    const [x, z] = [Math.cos(angle), Math.sin(angle)];
    const away = 0.03 + 0.11 * Math.sqrt(k / 12);
    const lean = 0.05 + 0.15 * b;
    const high = 0.24 + 0.22 * c;
    const foot = [away * x, 0, away * z];
    const tip = [(away + lean) * x, high, (away + lean) * z];
    const wide = 0.015 + 0.009 * a;
    out.blade(foot, tip, [-wide * z, wide * x], 0.5, 1.5 + 0.7 * b);
  }
  return out.toGeometry();
}

/** Thin, stiff blades that the wind combs to one side. */
export function marramGeometry(): BufferGeometry {
  const out = new Leaves();
  for (let k = 0; k < 18; k++) {
    const [a, b, c] = [latticeHash(k, 12, 7), latticeHash(k, 13, 7), latticeHash(k, 14, 7)];
    const angle = 2.4 * k + a;
    const [x, z] = [Math.cos(angle), Math.sin(angle)];
    const away = 0.03 + 0.14 * Math.sqrt(k / 18);
    const lean = 0.08 + 0.2 * b;
    const high = 0.34 + 0.3 * c;
    const foot = [away * x, 0, away * z];
    const tip = [(away + lean) * x + 0.16, high, (away + lean) * z];
    const wide = 0.01 + 0.005 * a;
    out.blade(foot, tip, [-wide * z, wide * x], 0.6, 1.3 + 0.6 * b);
  }
  return out.toGeometry();
}

/** A rosette of fronds that rise from the middle and hang over at their tips. */
export function brackenGeometry(): BufferGeometry {
  const out = new Leaves();
  for (let k = 0; k < 5; k++) {
    const angle = (k / 5) * TAU + 0.5 * latticeHash(k, 30, 7);
    const [x, z] = [Math.cos(angle), Math.sin(angle)];
    const long = 0.42 + 0.2 * latticeHash(k, 31, 7);
    const at = (t: number): [number, number, number] => [long * t * x, 0.62 * long * Math.sin(2.3 * t), long * t * z];
    for (const [t, pinna] of [
      [0.35, 0.34],
      [0.66, 0.26],
    ] as const)
      for (const side of [-1, 1]) {
        const [fx, fy, fz] = at(t);
        const tip = [fx + pinna * long * (0.35 * x - side * z), fy - 0.03, fz + pinna * long * (0.35 * z + side * x)];
        out.leaf([fx, fy, fz], tip, [0.045 * x, 0.045 * z], 0.6, 1.1);
      }
    out.leaf(at(0.1), at(1), [-0.05 * z, 0.05 * x], 0.45, 1.35);
  }
  return out.toGeometry();
}

/** Five flowers on their stems. */
export function blossomsGeometry(): BufferGeometry {
  const out = new Leaves();
  for (let k = 0; k < 5; k++) {
    const angle = 2.4 * k;
    const away = 0.12 + 0.1 * k;
    const [x, z] = [away * Math.cos(angle), away * Math.sin(angle)];
    const high = 0.2 + 0.12 * latticeHash(k, 5, 7);
    out.leaf([x, 0, z], [x, high, z], [0.008, 0], 0.12, 0.2);
    for (let petal = 0; petal < 4; petal++) {
      const turn = (petal / 4) * TAU + k;
      const [px, pz] = [0.07 * Math.cos(turn), 0.07 * Math.sin(turn)];
      // Petals overlap into a disc round a dark heart.
      out.leaf([x, high, z], [x + px, high + 0.012, z + pz], [-0.72 * pz, 0.72 * px], 0.16, 1.1);
    }
  }
  return out.toGeometry();
}

/** Fallen leaves. */
export const leafletsGeometry = (): BufferGeometry => fallenLeaves(6, 0.75);

/** What many autumns left under old trees. */
export const litterGeometry = (): BufferGeometry => fallenLeaves(14, 1.25, 1.6);

function fallenLeaves(count: number, reach: number, size = 1): BufferGeometry {
  const out = new Leaves();
  for (let k = 0; k < count; k++) {
    const [a, b] = [latticeHash(k, 6, 7), latticeHash(k, 7, 7)];
    const away = reach * Math.sqrt((k + 0.5) / count);
    const [x, z] = [away * Math.cos(2.4 * k), away * Math.sin(2.4 * k)];
    const turn = TAU * a;
    const long = size * (0.09 + 0.07 * b);
    // Most have lain there for long and are nearly earth; a few fell today.
    const light = k % 5 === 2 ? 1.5 + 0.3 * b : 0.85 + 0.3 * b;
    out.fallen(x, z, [long * Math.cos(turn), long * Math.sin(turn)], 0.02 + 0.03 * a, light);
  }
  return out.toGeometry();
}

/** A few pebbles round a larger one. */
export function pebblesGeometry(): BufferGeometry {
  const stones = [0.11, 0.06, 0.04].map((size, k) => {
    const stone = rockGeometry(3.1 + k, 0)
      .scale(1.3 * size, 0.9 * size, size)
      .rotateY(2 * k);
    return stone.translate(0.2 * k * Math.cos(2.4 * k), -0.1 * size, 0.2 * k * Math.sin(2.4 * k));
  });
  const out = mergeGeos(stones)!;
  out.deleteAttribute("uv");
  // Their feet are in the earth, their tops in the light.
  const position = out.getAttribute("position");
  const light = Array.from({ length: position.count }, (_, i) => 0.7 + 0.55 * smoothstep(0, 0.07, position.getY(i)));
  out.setAttribute("color", new Float32BufferAttribute(new Float32Array(light.flatMap((one) => [one, one, one])), 3));
  return out;
}

/** Rounded stones, and the halves of two shells between them. */
export function shellsGeometry(): BufferGeometry {
  const out = new Leaves();
  for (let k = 0; k < 5; k++) {
    const away = 0.12 * k;
    const [x, z] = [away * Math.cos(2.4 * k), away * Math.sin(2.4 * k)];
    const size = 0.085 - 0.009 * k;
    const turn = 1.9 * k;
    // Five ribs that spread from the hinge, lighter toward the rim.
    for (let rib = -2; rib <= 2; rib++) {
      const a = turn + 0.42 * rib;
      const [dx, dz] = [size * Math.cos(a), size * Math.sin(a)];
      const high = 0.05 - 0.006 * Math.abs(rib);
      out.leaf([x, 0.03, z], [x + dx, high, z + dz], [-0.28 * dz, 0.28 * dx], 0.55, rib % 2 ? 1.1 : 1.35);
    }
  }
  return out.toGeometry();
}

/** Wet ribbons that the tide combed one way: each bends a few times and narrows to its end. */
export function kelpGeometry(): BufferGeometry {
  const out = new Leaves();
  for (let k = 0; k < 7; k++) {
    const [a, b] = [latticeHash(k, 8, 7), latticeHash(k, 9, 7)];
    let turn = 1.1 * (a - 0.5) + (k % 3 === 2 ? Math.PI : 0);
    let [x, z] = [0.35 * (b - 0.7), 0.075 * (k - 3)];
    const light = 0.6 + 0.7 * b;
    const pieces = 4;
    for (let i = 0; i < pieces; i++) {
      const wide = (0.05 + 0.03 * a) * (1 - i / (pieces + 0.5));
      const next = (0.05 + 0.03 * a) * (1 - (i + 1) / (pieces + 0.5));
      const long = 0.13 + 0.07 * b;
      const [nx, nz] = [x + long * Math.cos(turn), z + long * Math.sin(turn)];
      const [sx, sz] = [-Math.sin(turn), Math.cos(turn)];
      const y = 0.05 + 0.012 * ((k + i) % 3);
      const shade = light * (i % 2 ? 1.15 : 0.85);
      const quad = [
        [x - wide * sx, z - wide * sz],
        [x + wide * sx, z + wide * sz],
        [nx + next * sx, nz + next * sz],
        [nx - next * sx, nz - next * sz],
      ] as const;
      for (const corner of [0, 1, 2, 0, 2, 3]) out.corner(quad[corner]![0], y, quad[corner]![1], shade);
      [x, z] = [nx, nz];
      turn += 1.1 * (latticeHash(k, 20 + i, 7) - 0.5);
    }
  }
  return out.toGeometry();
}

/** Caps on short stems: a large one, and small ones round it. */
export function mushroomsGeometry(): BufferGeometry {
  const out = new Leaves();
  const sides = 6;
  for (let k = 0; k < 4; k++) {
    const away = k === 0 ? 0 : 0.1 + 0.045 * k;
    const [x, z] = [away * Math.cos(2.4 * k), away * Math.sin(2.4 * k)];
    const r = 0.1 / (1 + 0.45 * k);
    const high = 1.1 * r + 0.05;
    out.leaf([x, 0, z], [x, high, z], [0.3 * r, 0], 0.45, 0.7);
    for (let i = 0; i < sides; i++) {
      const [from, to] = [(TAU * i) / sides, (TAU * (i + 1)) / sides];
      out.corner(x, high + 0.45 * r, z, 1.35);
      out.corner(x + r * Math.cos(to), high, z + r * Math.sin(to), 0.75);
      out.corner(x + r * Math.cos(from), high, z + r * Math.sin(from), 0.75);
    }
  }
  return out.toGeometry();
}

/** Dead twigs that fell across one another. */
export function twigsGeometry(): BufferGeometry {
  const out = new Leaves();
  for (let k = 0; k < 6; k++) {
    const [a, b] = [latticeHash(k, 10, 7), latticeHash(k, 11, 7)];
    const turn = TAU * a;
    const half = 0.14 + 0.2 * b;
    const [dx, dz] = [half * Math.cos(turn), half * Math.sin(turn)];
    const [x, z] = [0.4 * (a - 0.5), 0.4 * (b - 0.5)];
    const y = 0.04 + 0.012 * k;
    out.leaf([x - dx, y, z - dz], [x + dx, y + 0.04, z + dz], [-0.022 * dz, 0.022 * dx], 0.9, 1.4);
  }
  return out.toGeometry();
}

/** Blades take the colour of the meadow they stand in; everything else brings its own. */
export function smallThingMaterials(textures: TextureSet): {
  blade: MeshStandardMaterial;
  plain: MeshStandardMaterial;
} {
  const make = (name: string, sway: number) => {
    const material = new MeshStandardMaterial({ name, vertexColors: true, roughness: 0.95, side: DoubleSide });
    return foregroundPatch(windSwayPatch(material, sway, name));
  };
  const blade = meadowPatch(make("blades", 3), textures);
  const plain = make("small things", 0.5);
  flagsOf(blade).noShadow = flagsOf(plain).noShadow = true;
  return { blade, plain };
}
