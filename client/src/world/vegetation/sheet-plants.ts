/** Plants that wear the pictures of the flora sheet: a few leaning cards make a tuft that is soft from all sides. */
import { BufferGeometry, Float32BufferAttribute } from "three";
import { TAU } from "../../base/numbers";
import { FLORA_AT, FLORA_SIDE, type FloraPicture } from "../../render/textures/flora";
import { chance, spread } from "./sprouts";

type Tint = readonly [red: number, green: number, blue: number];
const PLAIN: Tint = [1, 1, 1];

/** Width of a card's foot, as a share of its top's: what grows springs from one root. */
const FOOT = 0.3;
/** Where the wind has bent the grass: east, and a little away from the camera, which so sees more of it. */
const DOWNWIND = [0.88, -0.47] as const;
/** The corners of a sheet's triangles, across and along it. What bends has a joint half-way. */
const BENT = [0, 0.5].flatMap((from) => {
  const [a, b, c, d] = [
    [0, from],
    [1, from],
    [1, from + 0.5],
    [0, from + 0.5],
  ] as const;
  return [a, b, c, a, c, d];
});
/** Plants are darker at their root. */
const SHADE = 0.72;

interface Clump {
  /** Metres. */
  size: number;
  high?: number;
  cards?: number;
  /** How far a card leans outward, in radians. */
  lean?: number;
  tint?: Tint;
  foot?: number;
  /** How light a tuft's foot is: as light as the ground it stands in. */
  pale?: number;
  /** How far its sheaves fall apart to either side, instead of all bending downwind. */
  apart?: number;
}

class SheetPlants {
  private readonly position: number[] = [];
  private readonly uv: number[] = [];
  private readonly light: number[] = [];
  private readonly parts: number[] = [];
  private part: readonly number[] = [0, 0, 0];
  private count = 0;

  /** See the attribute "part" in `unalike.ts`. */
  plant(x: number, z: number, rare = false): this {
    this.part = [x, z, (rare ? 1 : 0) + 0.13 + 0.8 * ((0.618 * ++this.count) % 1)];
    return this;
  }

  private corner(x: number, y: number, z: number, picture: FloraPicture, u: number, v: number, light: number, t: Tint) {
    const [left, low] = FLORA_AT[picture];
    this.position.push(x, y, z);
    this.uv.push((left + 0.02 + 0.96 * u) / FLORA_SIDE, (low + 0.02 + 0.96 * v) / FLORA_SIDE);
    this.light.push(light * t[0], light * t[1], light * t[2]);
    this.parts.push(...this.part);
  }

  /** Cards round one root, each leaning its own way. */
  clump(picture: FloraPicture, x: number, z: number, clump: Clump): this {
    const { size, high = size, cards = 4, lean = 0.42, tint = PLAIN, foot = FOOT } = clump;
    const [c, s] = [Math.cos(lean), Math.sin(lean)];
    for (let k = 0; k < cards; k++) {
      const angle = (k / cards) * TAU + 0.4 + 5 * x + 3 * z;
      const [dx, dz] = [Math.cos(angle), Math.sin(angle)];
      const at = (u: number, v: number): void => {
        const wide = (u - 0.5) * size * (v ? 1 : foot);
        const out = v * high * s - 0.03 * size;
        const [px, pz] = [x + out * dx - wide * dz, z + out * dz + wide * dx];
        // A little above the picture's lower edge: in small copies it fades into what lies below.
        this.corner(px, v * high * c, pz, picture, v ? u : 0.5 + foot * (u - 0.5), v || 0.07, v ? 1.08 : SHADE, tint);
      };
      for (const [u, v] of [
        [0, 0],
        [1, 0],
        [1, 1],
        [0, 0],
        [1, 1],
        [0, 1],
      ] as const)
        at(u, v);
    }
    return this;
  }

  /**
   * A tuft that the wind has combed: sheaves of blades round its middle, which show the camera their broad side and bend
   * downwind toward their tips. The outer ones are lower.
   */
  tuft(picture: FloraPicture, x: number, z: number, clump: Clump): this {
    const { size, high = size, cards = 5, tint = PLAIN, pale = 0.9, apart = 0 } = clump;
    eachPlace(cards, 0.13 * size, (dx, dz, k) => {
      const turn = 0.8 * (chance(k, 41) - 0.5);
      const [c, s, wide] = [Math.cos(turn), Math.sin(turn), 0.62 * size];
      const up = high * (1 - (0.4 * k) / cards) * (0.85 + 0.3 * chance(k, 42));
      const [east, south] = [DOWNWIND[0] * (1 - apart) + apart * (k % 2 ? 1 : -1), DOWNWIND[1] * (1 - apart)];
      const at = (u: number, v: number): void => {
        const [side, over] = [(u - 0.5) * wide, 0.38 * up * v * v];
        const [px, pz] = [x + dx + side * c + over * east, z + 0.7 * dz + side * s + over * south];
        // Blades are pale where they leave the earth: a dark foot would look cut off.
        this.corner(px, up * v * (1 - 0.12 * v), pz, picture, u, v || 0.05, v ? 0.55 + 0.55 * v : pale, tint);
      };
      for (const [u, v] of BENT) at(u, v);
    });
    return this;
  }

  /** A low mound that shows its picture to the sky. */
  mound(
    picture: FloraPicture,
    x: number,
    z: number,
    r: number,
    high: number,
    tint = PLAIN,
    sides = 7,
    low = 0.01,
  ): this {
    const rim = (i: number): void => {
      const [c, s] = [Math.cos((TAU * i) / sides), Math.sin((TAU * i) / sides)];
      this.corner(x + r * c, low, z + r * s, picture, 0.5 + 0.5 * c, 0.5 - 0.5 * s, SHADE, tint);
    };
    for (let i = 0; i < sides; i++) {
      rim(i + 1);
      rim(i);
      this.corner(x, high, z, picture, 0.5, 0.5, 1.1, tint);
    }
    return this;
  }

  /** An open flower on a thin stem. The sheet has four kinds. */
  flower(kind: number, x: number, z: number, r: number, high: number, tint = PLAIN, stem = PLAIN): this {
    const [left, low] = [0.5 * (kind % 2), 0.5 - 0.5 * Math.floor(kind / 2)];
    const turn = 9 * x + 5 * z;
    const at = (u: number, v: number): void => {
      const [dx, dz] = [2 * r * (u - 0.5), 2 * r * (v - 0.5)];
      const [c, s] = [Math.cos(turn), Math.sin(turn)];
      const [px, pz] = [dx * c - dz * s, dx * s + dz * c];
      // It looks a little to the south, as the sun does.
      this.corner(x + px, high - 0.35 * pz, z + pz, "flowers", left + 0.5 * u, low + 0.5 * v, 1, tint);
    };
    for (const [u, v] of [
      [0, 0],
      [1, 1],
      [1, 0],
      [0, 0],
      [0, 1],
      [1, 1],
    ] as const)
      at(u, v);
    for (const [dx, y] of [
      [-0.016, 0],
      [0.016, 0],
      [0, high],
    ] as const)
      this.corner(x + dx, y, z, "frond", 0.5, 0.4, 0.8, stem);
    return this;
  }

  /** A frond that rises from its root and hangs over. */
  frond(x: number, z: number, angle: number, long: number, tint = PLAIN): this {
    const [c, s] = [Math.cos(angle), Math.sin(angle)];
    const at = (u: number, v: number): void => {
      const wide = (u - 0.5) * 0.62 * long;
      const out = long * v * 0.95;
      // Both halves hang from the rib.
      const y = 0.03 + long * (0.95 * v - 0.88 * v * v);
      this.corner(x + out * c - wide * s, y, z + out * s + wide * c, "frond", u, v, 0.62 + 0.5 * v, tint);
    };
    for (const [u, v] of BENT) at(u, v);
    return this;
  }

  toGeometry(): BufferGeometry {
    const out = new BufferGeometry();
    out.setAttribute("position", new Float32BufferAttribute(this.position, 3));
    out.setAttribute("uv", new Float32BufferAttribute(this.uv, 2));
    out.setAttribute("color", new Float32BufferAttribute(this.light, 3));
    out.setAttribute("part", new Float32BufferAttribute(this.parts, 3));
    const up = this.position.map((_, i) => (i % 3 === 1 ? 1 : 0));
    return out.setAttribute("normal", new Float32BufferAttribute(up, 3));
  }
}

/** Where the plants of one copy stand: the first in the middle, each further one beyond the last. */
function eachPlace(count: number, apart: number, use: (x: number, z: number, k: number) => void, turn = 0): void {
  for (let k = 0; k < count; k++) {
    const [dx, dz] = spread(k, turn);
    const away = apart * Math.sqrt(k);
    use(away * dx, away * dz, k);
  }
}

/** Soft grass on several roots, and now and then stalks with seeds. Short, it is turf; tall, it is a tussock. */
export function turfGeometry(): BufferGeometry {
  const out = new SheetPlants();
  out.tuft("tussock", 0, 0, { size: 0.95, high: 0.62 });
  return out.plant(0.1, -0.12, true).tuft("seeds", 0.1, -0.12, { size: 0.9, high: 0.74, cards: 1 }).toGeometry();
}

/** Flowers of unequal height, each on its own stem. */
export function blossomsGeometry(): BufferGeometry {
  const out = new SheetPlants();
  eachPlace(7, 0.23, (x, z, k) =>
    out.plant(x, z, k > 3).flower(k % 3 ? 0 : 1, x, z, 0.06 + 0.015 * chance(k, 4), 0.2 + 0.2 * chance(k, 5)),
  );
  return out.toGeometry();
}

const [RED, SAP]: readonly Tint[] = [
  [0.85, 0.035, 0.02],
  [0.3, 0.36, 0.13],
];

/** Poppies, each on its stem in a tuft of leaves. */
export function poppiesGeometry(): BufferGeometry {
  const out = new SheetPlants();
  eachPlace(5, 0.25, (x, z, k) =>
    out
      .plant(x, z, k > 3)
      .flower(2, x, z, 0.075, 0.24 + 0.16 * chance(k, 5), RED, SAP)
      .clump("tussock", x, z, { size: 0.3, high: 0.26, cards: 3, tint: SAP }),
  );
  return out.toGeometry();
}

export function thistleGeometry(): BufferGeometry {
  const out = new SheetPlants();
  eachPlace(2, 0.5, (x, z, k) =>
    out.plant(x, z, k === 1).clump("thistle", x, z, { size: 0.7, high: 0.8, cards: 3, lean: 0.3, foot: 0.9 }),
  );
  return out.toGeometry();
}

/** Marram, or sedge: long blades that hang over. */
export function marramGeometry(): BufferGeometry {
  return new SheetPlants()
    .tuft("marram", 0, 0, { size: 1.25, high: 1.15, cards: 6, pale: 1.7 })
    .mound("moss", 0, 0.02, 0.4, 0.05, [1.2, 1.1, 0.95])
    .toGeometry();
}

/** Stalks of ripe wheat with their ears, in a row. */
export function standingWheatGeometry(): BufferGeometry {
  const out = new SheetPlants();
  for (const [x, z, high] of [
    [-0.45, 0.05, 0.82],
    [-0.15, -0.08, 0.95],
    [0.16, 0.07, 0.78],
    [0.47, -0.04, 0.88],
  ] as const)
    out.tuft("seeds", x, z, { size: 0.9, high: 1.15 * high, cards: 2 });
  return out.toGeometry();
}

/** Steppe grass on several roots, with a few ripe stalks over it. It falls to all sides. */
export function steppeGrassGeometry(): BufferGeometry {
  const out = new SheetPlants().tuft("tussock", 0, 0, { size: 1.35, high: 0.72, cards: 4, apart: 0.8 });
  return out.tuft("seeds", 0.12, -0.1, { size: 1.2, high: 1, cards: 2, apart: 0.6 }).toGeometry();
}

/** Sedge, and reeds that stand above it. */
export function sedgeGeometry(): BufferGeometry {
  const out = new SheetPlants();
  out.tuft("marram", 0, 0, { size: 1.2, high: 0.8 });
  return out
    .plant(-0.3, 0.2, true)
    .clump("reeds", -0.3, 0.2, { size: 0.8, high: 1.15, cards: 3, lean: 0.25 })
    .toGeometry();
}

/** Sea thrift: rosy heads above a tight cushion. */
export function thriftGeometry(): BufferGeometry {
  const out = new SheetPlants();
  eachPlace(3, 0.32, (x, z, k) =>
    out.plant(x, z, k > 0).clump("thrift", x, z, { size: 0.62, high: 0.5, cards: 3, foot: 0.8 }),
  );
  return out.toGeometry();
}

/** A dry bush of grey sage, with a smaller one in its lee and bare twigs over them. */
export function sageGeometry(): BufferGeometry {
  const out = new SheetPlants();
  eachPlace(2, 0.6, (x, z, k) => {
    const size = k ? 0.62 : 1;
    out.plant(x, z, k > 0).clump("heather", x, z, { size, high: 0.72 * size, cards: 5, foot: 0.7, tint: SAGE });
  });
  return out
    .plant(0.1, -0.2, true)
    .clump("thorn", 0.1, -0.2, { size: 0.9, high: 0.8, cards: 2, lean: 0.35, foot: 0.8, tint: [0.66, 0.78, 0.5] })
    .toGeometry();
}
const SAGE: Tint = [0.77, 1.15, 0.5];

/** What fire has left of a thorn bush: bare boughs round one root, and a smaller bush in its lee. */
export function scorchedGeometry(): BufferGeometry {
  const out = new SheetPlants();
  eachPlace(2, 0.6, (x, z, k) => {
    const size = k ? 0.7 : 1.15;
    out.plant(x, z, k > 0).clump("thorn", x, z, { size, high: 0.85 * size, cards: 5, lean: 0.55, foot: 0.8 });
  });
  return out.toGeometry();
}

/** Grass that the heat has bleached, in tussocks. */
export function strawGeometry(): BufferGeometry {
  return new SheetPlants().tuft("marram", 0, 0, { size: 1, high: 0.68, tint: [0.56, 0.38, 0.21] }).toGeometry();
}

/** Its thin blades where they look out of the snow. */
export function winterGrassGeometry(): BufferGeometry {
  return new SheetPlants()
    .tuft("marram", 0, 0, { size: 0.9, high: 0.62, tint: [0.46, 0.36, 0.25], pale: 1.3 })
    .toGeometry();
}

/** One fern: fronds that rise all round and hang over. */
export function fernGeometry(size: number, fronds = 8): BufferGeometry {
  const out = new SheetPlants();
  for (let i = 0; i < fronds; i++) {
    const long = 0.5 * size * (0.8 + 0.4 * chance(i, 38));
    out.frond(0, 0, (TAU * i) / fronds + 0.6 * chance(i, 37), long);
  }
  return out.toGeometry();
}

/** A fern that leans to one side, and now and then a broad-leaved plant or a seedling beside it. */
export function fernsGeometry(): BufferGeometry {
  const out = new SheetPlants().plant(0, 0);
  const fronds = 8;
  for (let i = 0; i < fronds; i++) {
    const angle = (TAU * i) / fronds + 0.5 * chance(i, 30);
    out.frond(0, 0, angle, (0.6 + 0.2 * Math.cos(angle)) * (0.8 + 0.4 * chance(i, 31)));
  }
  return out
    .plant(0.5, 0.3, true)
    .clump("broad", 0.5, 0.3, { size: 0.62, high: 0.5, cards: 3, lean: 0.75, foot: 0.8 })
    .plant(-0.4, 0.5, true)
    .clump("broad", -0.4, 0.5, { size: 0.34, high: 0.36, cards: 2, lean: 0.6, foot: 0.8, tint: [1.25, 1.2, 0.8] })
    .toGeometry();
}

/** Moss in soft cushions. */
export function mossGeometry(): BufferGeometry {
  const out = new SheetPlants();
  eachPlace(3, 0.34, (x, z, k) => out.plant(x, z, k === 2).mound("moss", x, z, 0.36 - 0.06 * k, 0.11));
  return out.toGeometry();
}

/** Water arum. */
export function arumGeometry(): BufferGeometry {
  const out = new SheetPlants();
  eachPlace(2, 0.45, (x, z, k) =>
    out.plant(x, z, k === 1).clump("arum", x, z, { size: 0.6, high: 0.55, cards: 3, lean: 0.5, foot: 0.7 }),
  );
  return out.toGeometry();
}
