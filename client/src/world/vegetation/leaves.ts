/** Foliage made of cut-out quads whose normals light a whole crown, or a tuft, as one soft body. */
import { BufferAttribute, BufferGeometry, Euler, Matrix4, Vector3, type Vector3Like } from "three";
import { TAU } from "../../base/numbers";
import { makeRng, type Rng } from "../../base/random";

/** x, y, u, v of a quad's corners, by their place in the unit square. */
const CORNERS = [
  [-0.5, 0.5, 0, 1],
  [0.5, 0.5, 1, 1],
  [-0.5, -0.5, 0, 0],
  [0.5, -0.5, 1, 0],
] as const;

const _corner = new Vector3();
const _normal = new Vector3();
const _place = new Matrix4();
const _turn = new Euler();

/** The part of a texture that a quad shows: a strip round u = `x`, and `height` of its height. */
interface Crop {
  x: number;
  width: number;
  height: number;
  /** Where the strip begins above the picture's foot. */
  low?: number;
  /** Width of the quad's foot as a share of its head: blades spread from one root. */
  foot?: number;
}

const WHOLE: Crop = { x: 0.5, width: 1, height: 1 };

/** Writes the normal of a corner that stands at `at`. */
export type LeafLight = (at: Vector3, out: Vector3) => unknown;

/** Collects quads, and makes one geometry of them. */
export class QuadList {
  private readonly position: number[] = [];
  private readonly normal: number[] = [];
  private readonly uv: number[] = [];

  /** A quad in the matrix's x–y plane, round its origin. */
  add(width: number, height: number, place: Matrix4, light: LeafLight, crop = WHOLE): void {
    for (const [x, y, u, v] of CORNERS) {
      _corner.set(x * width * (y < 0 ? (crop.foot ?? 1) : 1), y * height, 0).applyMatrix4(place);
      light(_corner, _normal);
      this.position.push(_corner.x, _corner.y, _corner.z);
      this.normal.push(_normal.x, _normal.y, _normal.z);
      this.uv.push(crop.x + (u - 0.5) * crop.width, (crop.low ?? 0) + v * crop.height);
    }
  }

  /**
   * A bough that bends: the whole picture, from its foot to its tip, along a `line` of distances from the trunk and heights.
   */
  strip(line: readonly (readonly [out: number, up: number])[], yaw: number, width: number, light: LeafLight): void {
    const [east, south] = [Math.cos(yaw), Math.sin(yaw)];
    for (let k = 1; k < line.length; k++) {
      for (const [x, y, u, v] of CORNERS) {
        const i = y > 0 ? k : k - 1;
        const [out, up] = line[i]!;
        _corner.set(out * east - x * width * south, up, out * south + x * width * east);
        light(_corner, _normal);
        this.position.push(_corner.x, _corner.y, _corner.z);
        this.normal.push(_normal.x, _normal.y, _normal.z);
        this.uv.push(u, (k - 1 + v) / (line.length - 1));
      }
    }
  }

  toGeometry(): BufferGeometry {
    const quads = this.position.length / 12;
    const index = new Uint16Array(quads * 6);
    for (let q = 0; q < quads; q++) index.set([4 * q, 4 * q + 2, 4 * q + 1, 4 * q + 2, 4 * q + 3, 4 * q + 1], q * 6);
    const out = new BufferGeometry();
    out.setAttribute("position", new BufferAttribute(new Float32Array(this.position), 3));
    out.setAttribute("normal", new BufferAttribute(new Float32Array(this.normal), 3));
    out.setAttribute("uv", new BufferAttribute(new Float32Array(this.uv), 2));
    out.setIndex(new BufferAttribute(index, 1));
    return out;
  }
}

/** Lights foliage like a soft ball round a point, slightly from above. */
const ballLight =
  (centre: Vector3Like): LeafLight =>
  (at, out) => {
    out.copy(at).sub(centre).normalize();
    out.y = 0.7 * out.y + 0.3;
    out.normalize();
  };

/** Inside, where the picture is full of leaves, closed faces: no light falls through. */
const CORE = { x: 0.5, width: 0.34, height: 0.34, low: 0.33 } as const;

/**
 * A round mass of leaves, light above and dark below: so is the whole crown, whose `top` is so high. Sprays lie over it
 * like tiles, and hang as its rim.
 */
export function leafMass(centre: Vector3Like, radius: number, rng: Rng, out: QuadList, top: number): void {
  const light: LeafLight = (at, normal) => {
    normal.copy(at).sub(centre).normalize();
    normal.y += 0.55 - 0.13 * (top - at.y);
    normal.normalize();
  };
  const sprays = Math.round(4 + 4 * radius);
  for (let i = 0; i < sprays; i++) {
    // The first lies on top, the last hang at the rim.
    const up = 1 - (1.5 * (i + 0.5 * rng())) / sprays;
    const away = Math.sqrt(Math.max(0, 1 - up * up));
    const angle = 2.399963 * i + 0.5 * rng() + 9 * centre.x;
    // Some twigs reach out farther, and more to the sides: no mass is a ball.
    const far = radius * (0.68 + 0.42 * rng());
    _place.makeRotationFromEuler(
      _turn.set(-0.5 * Math.PI + 1.15 * (1 - up) + 0.5 * (rng() - 0.5), angle, rng() * TAU, "YXZ"),
    );
    _place.setPosition(
      centre.x + 1.2 * far * away * Math.sin(angle),
      centre.y + 0.66 * far * up,
      centre.z + far * away * Math.cos(angle),
    );
    const size = radius * (1.2 + 0.35 * rng());
    out.add(size, size, _place, light);
  }
  // A lid, and three sides: nobody sees the one that looks north.
  for (const side of [-1, 0, 1, null]) {
    const lid = side === null;
    _place.makeRotationFromEuler(_turn.set(lid ? -0.5 * Math.PI : 0, lid ? 0 : 0.5 * Math.PI * side, 0, "YXZ"));
    _normal.set(0, 0, (lid ? 0.36 : 0.46) * radius).applyMatrix4(_place);
    _place.setPosition(centre.x + _normal.x, centre.y + _normal.y, centre.z + _normal.z);
    out.add(0.92 * radius, (lid ? 0.92 : 0.7) * radius, _place, light, CORE);
  }
}

const unlit: LeafLight = (_at, out) => out.set(0, -1, 0);

/** Leaves in the shade between two masses: whoever looks through the gap sees them in place of the ground. */
export function innerLeaves(a: Vector3Like, b: Vector3Like, out: QuadList): void {
  const apart = Math.hypot(a.x - b.x, a.z - b.z);
  _place.makeRotationFromEuler(_turn.set(-0.5 * Math.PI, 0, apart, "YXZ"));
  _place.setPosition(0.5 * (a.x + b.x), Math.min(a.y, b.y) - 0.3, 0.5 * (a.z + b.z));
  out.add(1.7, 1.7, _place, unlit);
}

const straightUp: LeafLight = (_at, out) => out.set(0, 1, 0);

/**
 * Adds upright quads through one axis, standing on the ground and lit like it. `lean` tilts them outward, in radians:
 * the game looks down at its plants, and a leaning blade shows more of itself.
 */
function addTuft(
  out: QuadList,
  { x, z }: { x: number; z: number },
  width: number,
  height: number,
  { count = 3, lean = 0, yaw = 0, crop = WHOLE }: { count?: number; lean?: number; yaw?: number; crop?: Crop } = {},
): void {
  const around = lean ? TAU : Math.PI;
  for (let k = 0; k < count; k++) {
    _place.makeRotationFromEuler(_turn.set(lean, yaw + (k / count) * around, 0, "YXZ"));
    _normal.set(0, height / 2, 0).applyMatrix4(_place);
    _place.setPosition(x + _normal.x, _normal.y, z + _normal.z);
    out.add(width, height, _place, straightUp, crop);
  }
}

/** A patch of grass: a dozen small tufts, the tallest in the middle. */
export function grassGeometry(width: number, height: number): BufferGeometry {
  const quads = new QuadList();
  for (let k = 0; k < 12; k++) {
    const out = Math.sqrt(k / 12);
    const angle = k * 2.4;
    const size = 1.05 - 0.5 * out + 0.2 * ((k * 0.377) % 1);
    const at = { x: 0.85 * width * out * Math.cos(angle), z: 0.85 * width * out * Math.sin(angle) };
    const crop = { x: 0.2 + 0.6 * ((k * 0.618) % 1), width: 0.4, height: 1, foot: 0.4 };
    addTuft(quads, at, 0.5 * width * size, height * size, { count: 2, lean: 0.3, yaw: 1.7 * k, crop });
  }
  return quads.toGeometry();
}

/** The ragged half of a spray: its foot is where the picture is full of leaves, its tip hangs out. */
const TWIG = { x: 0.5, width: 0.6, height: 0.44 } as const;

/** Leafy twigs that reach out from one heart, some far and some less, with air between them. */
export function thicketGeometry(): BufferGeometry {
  const quads = new QuadList();
  const rng = makeRng(BUSH_SEED);
  const light = ballLight({ x: 0, y: -0.45, z: 0 });
  const count = 19;
  for (let k = 0; k < count; k++) {
    const up = 1 - (1.12 * (k + rng())) / count;
    const [around, out] = [2.399963 * k + 0.7 * rng(), Math.sqrt(Math.max(0, 1 - up * up))];
    const [far, size] = [0.4 + 0.55 * rng(), 0.62 + 0.3 * rng()];
    _place.makeRotationFromEuler(
      _turn.set(-0.5 * Math.PI + 0.66 * (1 - up) + 0.4 * (rng() - 0.3), around, 0.9 * (rng() - 0.5), "YXZ"),
    );
    _place.setPosition(far * out * Math.sin(around), 0.8 * far * up, far * out * Math.cos(around));
    quads.add(size, 0.8 * size, _place, light, TWIG);
  }
  return quads.toGeometry();
}

/** Middle, size and number of leafy sprays of a bush's parts: none is as high or as wide as the next. */
const LOBES = [
  [0, 0.46, 0, 0.74, 11],
  [0.56, 0.2, 0.34, 0.5, 5],
  [-0.5, 0.18, 0.42, 0.52, 5],
  [-0.3, 0.3, -0.5, 0.5, 3],
  [0.3, 0.62, -0.22, 0.5, 3],
  [0.05, 0.16, 0.66, 0.42, 2],
] as const;
const BUSH_SEED = 5227;

/**
 * Leafy sprays that lie over one another like tiles and point outward, each turned: no straight rim stands upright. With a
 * `share` of them, each is larger.
 */
export function bushGeometry(share = 1): BufferGeometry {
  const quads = new QuadList();
  const rng = makeRng(BUSH_SEED);
  for (const [x, y, z, r, most] of LOBES) {
    const count = Math.ceil(share * most);
    // Its light comes from above: what lies low and inside is dark.
    const light = ballLight({ x: 0.5 * x, y: y - 0.6 * r, z: 0.5 * z });
    for (let k = 0; k < count; k++) {
      const up = 1 - (1.15 * (k + rng())) / count;
      const [around, out] = [2.399963 * k + 0.6 * rng(), Math.sqrt(Math.max(0, 1 - up * up))];
      const size = ((0.56 + 0.48 * r) * (0.8 + 0.5 * rng())) / Math.sqrt(share);
      // The picture's foot lies toward the middle, and its face up.
      _place.makeRotationFromEuler(
        _turn.set(-0.5 * Math.PI + 0.95 * (1 - up) - 0.35 + 0.5 * rng(), around, 0.5 * (rng() - 0.5) + 0.7 * k, "YXZ"),
      );
      _place.setPosition(x + r * out * Math.sin(around), y + 0.85 * r * up, z + r * out * Math.cos(around));
      quads.add(size, 1.15 * size, _place, light);
    }
  }
  return quads.toGeometry();
}
