import {
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  DodecahedronGeometry,
  ExtrudeGeometry,
  type Shape,
  SphereGeometry,
  TorusGeometry,
  type Vector3,
} from "three";
import { atlasPart } from "../../render/geometry/atlas-part";
import { mergeGeos } from "../../render/geometry/merge";
import { tubeGeometry } from "../../render/geometry/shapes";
import type { AtlasPartOptions } from "../../render/types";
import { loftGeometry, type Ring } from "../kit/loft";

export type Look = Omit<AtlasPartOptions, "bone">;

export const STEEL: Look = { q: 3, color: 0xd5dbe2, metal: 1, rough: 0.22 };
export const IRON: Look = { q: 3, color: 0x6a6e75, metal: 0.9, rough: 0.4 };
export const GOLD: Look = { q: 3, color: 0xd0a040, metal: 1, rough: 0.3 };
export const GRIP: Look = { q: 2, color: 0x3a2416 };
export const WOOD: Look = { q: 2, color: 0x6a4428, rough: 0.8 };

type Place = Look["pos"];

/** The line of a blade: how far it bends toward its edge, and half its width, from 0 at the guard to 1 at the tip. */
export interface BladeLine {
  length: number;
  /** Where it leaves the hilt. */
  y0: number;
  thick?: number;
  bend?: (t: number) => number;
  half: (t: number) => number;
  /** One edge only: the back is thick and blunt. */
  single?: boolean;
}

/** A slice of an axe head: its distance from the haft, its upper and lower end, and half its thickness. */
export type AxeSlice = readonly [x: number, top: number, low: number, thick: number];

/** How a bow stands: at rest, with an arrow on the string, or drawn to the jaw. */
export type Moment = "rest" | "nocked" | "drawn";

/** Collects the pieces of one weapon. They stand along +y, the grip at the origin, the edge toward +x. */
export class Forge {
  private readonly pieces: BufferGeometry[] = [];
  /** Only bows look at it. They have the same pieces at every moment, in the same order. */
  readonly moment: Moment;

  constructor(moment: Moment = "rest") {
    this.moment = moment;
  }

  add(geometry: BufferGeometry, look: Look, more: Look = {}): this {
    const uvs = 0.999 * (look.uvs ?? more.uvs ?? 1);
    this.pieces.push(atlasPart(geometry, { ...look, ...more, uvs }));
    return this;
  }

  rod(look: Look, top: number, bottom: number, height: number, sides: number, pos: Place, more?: Look): this {
    return this.add(new CylinderGeometry(top, bottom, height, sides), look, { pos, ...more });
  }

  spike(look: Look, radius: number, height: number, sides: number, pos: Place, more?: Look): this {
    return this.add(new ConeGeometry(radius, height, sides), look, { pos, ...more });
  }

  block(look: Look, w: number, h: number, d: number, pos: Place, more?: Look): this {
    return this.add(new BoxGeometry(w, h, d), look, { pos, ...more });
  }

  ball(look: Look, radius: number, pos: Place, more?: Look, around = 10, high = 6): this {
    return this.add(new SphereGeometry(radius, around, high), look, { pos, ...more });
  }

  hoop(look: Look, radius: number, thick: number, sides: number, along: number, more?: Look): this {
    return this.add(new TorusGeometry(radius, thick, sides, along), look, more);
  }

  gem(look: Look, radius: number, more?: Look): this {
    return this.add(new DodecahedronGeometry(radius), look, more);
  }

  tube(look: Look, line: readonly Vector3[], from: number, to: number, sides: number, more?: Look): this {
    return this.add(tubeGeometry(line, from, to, sides), look, more);
  }

  /** A turned or carved piece along +y: height, half-width, half-depth, and how far it lies toward the edge. */
  carved(look: Look, slices: readonly (readonly [y: number, rx: number, rz: number, x?: number])[], seg = 8): this {
    const rings = slices.map(([y, rx, rz, x = 0]): Ring => ({ p: [x, y, 0], rx, rz, n: 2.4 }));
    return this.add(loftGeometry(rings, { seg }), look);
  }

  /** A flat outline of some thickness, centred in depth. */
  plate(look: Look, outline: Shape, depth: number, bevel: readonly [size: number, thick: number] | null, more?: Look) {
    const geometry = new ExtrudeGeometry(outline, {
      depth,
      steps: 1,
      curveSegments: 8,
      bevelEnabled: bevel !== null,
      bevelSize: bevel?.[0] ?? 0,
      bevelThickness: bevel?.[1] ?? 0,
      bevelSegments: 1,
    });
    return this.add(geometry.translate(0, 0, -depth / 2), look, more);
  }

  /** A double-edged blade with a fuller on each face. */
  blade(length: number, width: number, y0 = 0.15, thick = 0.011): this {
    const at = [0, 0.04, 0.12, 0.55, 0.82, 0.93, 0.985, 1];
    const wide = [0.42, 0.5, 0.5, 0.47, 0.4, 0.26, 0.08, 0.012];
    const deep = [1.15, 1.1, 1, 0.95, 0.85, 0.65, 0.4, 0.2];
    const rings = at.map((t, i) => ({
      p: [0, y0 + t * length, 0] as const,
      rx: width * (wide[i] as number),
      rz: thick * (deep[i] as number),
      n: 1.15,
    }));
    this.add(loftGeometry(rings, { seg: 8, caps: [true, false] }), STEEL);
    for (const face of [-1, 1]) {
      const fuller = [
        { p: [0, y0 + 0.08 * length, face * 0.55 * thick], rx: 0.1 * width, rz: 0.25 * thick },
        { p: [0, y0 + 0.7 * length, face * 0.55 * thick], rx: 0.085 * width, rz: 0.25 * thick },
      ] as const;
      this.add(loftGeometry(fuller, { seg: 6 }), IRON, { rough: 0.3 });
    }
    return this;
  }

  /** A blade that is curved or waved. */
  curved({ length, y0, thick = 0.011, bend = () => 0, half, single = false }: BladeLine, steps = 10): this {
    const rings = Array.from({ length: steps + 1 }, (_, i): Ring => {
      const t = i / steps;
      return {
        p: [bend(t), y0 + t * length, 0],
        rx: Math.max(0.001, half(t)),
        rz: thick * (1 - 0.75 * t ** 4),
        n: 1.2,
      };
    });
    this.add(loftGeometry(rings, { seg: 6, caps: [true, false] }), STEEL);
    if (!single) return this;
    const spine = rings.slice(0, -2).map(
      (ring): Ring => ({
        p: [ring.p[0] - 0.78 * ring.rx, ring.p[1], 0],
        rx: 0.22 * ring.rx,
        rz: 0.72 * ring.rz,
        n: 3,
      }),
    );
    return this.add(loftGeometry(spine, { seg: 4, caps: [true, true] }), IRON, { rough: 0.3 });
  }

  /**
   * An axe head that was drawn out to its edge: thick at the eye, thin and wide at the bit, the last hand's breadth
   * ground bright. `side` -1 mirrors it to the other side of the haft.
   */
  bit(look: Look, y: number, slices: readonly AxeSlice[], side: 1 | -1 = 1, size = 1): this {
    const rings = slices.map(
      ([x, top, low, thick]): Ring => ({
        p: [side * x * size, y + ((top + low) / 2) * size, 0],
        rx: thick * size,
        rz: ((top - low) / 2) * size,
        n: thick < 0.005 ? 2 : 2.8,
      }),
    );
    const ground = rings.length - 3;
    this.add(loftGeometry(rings.slice(0, ground + 1), { seg: 10, front: [0, 1, 0], caps: [true, false] }), look);
    return this.add(loftGeometry(rings.slice(ground), { seg: 10, front: [0, 1, 0], caps: [false, true] }), STEEL);
  }

  /** A hammer's head across the haft: distance toward the face, half its height and half its depth. */
  head(look: Look, y: number, slices: readonly (readonly [x: number, high: number, deep: number])[]): this {
    const rings = slices.map(([x, high, deep]): Ring => ({ p: [x, y, 0], rx: deep, rz: high, n: 4 }));
    return this.add(loftGeometry(rings, { seg: 12, front: [0, 1, 0] }), look);
  }

  /** Guard, ridged grip and pommel of a sword. */
  hilt(guard: number, grip: number, size = 1): this {
    const bar = [
      [-1, 0.03, 0.022, 0.02],
      [-0.6, 0, 0.016, 0.016],
      [0, 0, 0.02, 0.02],
      [0.6, 0, 0.016, 0.016],
      [1, 0.03, 0.022, 0.02],
    ] as const;
    // A short guard is a slender one.
    const stout = size * Math.min(1, 0.3 + 2.7 * guard);
    const cross = bar.map(([side, up, rx, rz]) => ({
      p: [(side * guard) / 2, (up + 0.1) * size, 0] as const,
      rx: rx * stout,
      rz: rz * 1.4 * stout,
      n: 2.6,
    }));
    this.add(loftGeometry(cross, { seg: 8, front: [0, 1, 0] }), GOLD);
    const ridges = Array.from({ length: 9 }, (_, i) => ({
      p: [0, 0.08 * size - (i * grip) / 8, 0] as const,
      rx: (i % 2 ? 0.019 : 0.021) * size,
      rz: (i % 2 ? 0.017 : 0.019) * size,
    }));
    this.add(loftGeometry(ridges, { seg: 8 }), GRIP, { rough: 0.7 });
    return this.ball(GOLD, 0.029 * size, [0, 0.07 * size - grip - 0.02 * size, 0], { scale: [1, 0.95, 1] });
  }

  done(what: string): BufferGeometry {
    const merged = mergeGeos(this.pieces);
    if (!merged) throw new Error(`The pieces of "${what}" carry different attributes`);
    merged.computeBoundingSphere();
    return merged;
  }
}
