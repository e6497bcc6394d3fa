/** Stone as a sculptor hews it: flat faces, worn edges that catch the light, and no corner left sharp. */
import { type BufferGeometry, Vector3 } from "three";
import { smoothstep } from "../../base/numbers";
import { makeRng } from "../../base/random";
import { painted } from "./surface";

/** What lies beyond it is cut away: a direction, and how far from the middle. */
export type Cut = readonly [x: number, y: number, z: number, far: number];

/** Metres of stone that one repeat of the picture covers. */
const TILE = 2.2;

interface Face {
  normal: Vector3;
  corners: Vector3[];
}

/** Metres between two corners that are the same, as two faces have reckoned it. */
const SAME = 0.012;

/** Half the edge of the block that all stone is cut from. */
const BLOCK = 20;

/** Two directions that lie in the plane across another, so that the three are right-handed. */
function across(normal: Vector3): readonly [Vector3, Vector3] {
  const steep = Math.abs(normal.y) > 0.9;
  const u = new Vector3(steep ? 1 : 0, steep ? 0 : 1, 0).cross(normal).normalize();
  return [u, normal.clone().cross(u)];
}

/** What is left of a plane's face when all others have cut it, counter-clockwise seen from outside. */
function faceOf(cuts: readonly Cut[], own: number): Face | null {
  const [nx, ny, nz, far] = cuts[own]!;
  const long = Math.hypot(nx, ny, nz);
  const normal = new Vector3(nx, ny, nz).divideScalar(long);
  const [u, v] = across(normal);
  let corners = [
    [-1, -1],
    [1, -1],
    [1, 1],
    [-1, 1],
  ].map(([a, b]) =>
    normal
      .clone()
      .multiplyScalar(far / long)
      .addScaledVector(u, BLOCK * a!)
      .addScaledVector(v, BLOCK * b!),
  );
  cuts.forEach(([x, y, z, reach], k) => {
    if (k === own) return;
    const size = Math.hypot(x, y, z);
    const beyond = (p: Vector3): number => (x * p.x + y * p.y + z * p.z - reach) / size;
    const left: Vector3[] = [];
    corners.forEach((a, i) => {
      const b = corners[(i + 1) % corners.length]!;
      const [da, db] = [beyond(a), beyond(b)];
      if (da <= 0) left.push(a);
      if (da < 0 ? db > 0 : da > 0 && db < 0) left.push(a.clone().lerp(b, da / (da - db)));
    });
    corners = left;
  });
  return corners.length > 2 ? { normal, corners } : null;
}

/** Puts a shape's picture, colours and faces together. */
class Carving {
  private readonly position: number[] = [];
  private readonly normal: number[] = [];
  private readonly uv: number[] = [];
  private readonly color: number[] = [];
  private readonly index: number[] = [];
  private readonly buried: number;

  constructor(buried = Number.NEGATIVE_INFINITY) {
    this.buried = buried;
  }

  corner(p: Vector3, n: Vector3, light: number, mapped = n, alpha = 1): number {
    this.position.push(p.x, p.y, p.z);
    this.normal.push(n.x, n.y, n.z);
    // The picture lies flat on each face: from any other side its grain would be drawn out.
    const [u, v] = across(mapped);
    this.uv.push(p.dot(u) / TILE, p.dot(v) / TILE);
    this.color.push(light, light, light, alpha);
    return this.position.length / 3 - 1;
  }

  face(...corners: readonly number[]): void {
    if (corners.every((i) => this.position[3 * i + 1]! < this.buried)) return;
    for (let i = 1; i + 1 < corners.length; i++) this.index.push(corners[0]!, corners[i]!, corners[i + 1]!);
  }

  done(): BufferGeometry {
    return painted(this.position, this.normal, this.uv, this.color, this.index);
  }
}

export interface Hewn {
  /** Metres of each face that its edges have lost. */
  edge?: number;
  /** How much paler edges are that look up. */
  worn?: number;
  seed?: number;
  /** Seen from far away: faces alone. */
  plain?: boolean;
  /** No face is made that lies wholly below this height. */
  buried?: number;
}

/** What the cuts leave of a block. Around 30 triangles for a plain one, 10 for each cut more. */
export function hewn(
  cuts: readonly Cut[],
  { edge = 0.05, worn = 0.2, seed = 1, plain = false, buried }: Hewn = {},
): BufferGeometry {
  const rng = makeRng(seed);
  const chips = makeRng(seed + 5);
  const faces = cuts.flatMap((_, k) => faceOf(cuts, k) ?? []);
  const points: Vector3[] = [];
  // Corners nearer to each other than that are one: the worn edges between them would cross, and show as pale splinters.
  const apart = plain ? SAME : 1.6 * edge;
  /** Each corner as it was cut, with the point that it became: all faces that meet there must agree. */
  const known: { at: Vector3; id: number }[] = [];
  const idOf = (p: Vector3): number => {
    const before = known.find(({ at }) => at.distanceTo(p) < SAME) ?? known.find(({ at }) => at.distanceTo(p) < apart);
    const id = before ? before.id : points.push(p.clone()) - 1;
    if (before && before.at.distanceTo(p) < SAME) return id;
    known.push({ at: p, id });
    // A stone loses nothing of its height.
    if (p.y > points[id]!.y) points[id]!.copy(p);
    return id;
  };
  const rims = faces.map(({ corners }) => corners.map(idOf).filter((id, i, all) => id !== all[(i + 1) % all.length]));
  const carving = new Carving(buried);
  /** Each corner of the stone, as the faces round it have it: theirs lies a little inside. */
  const inner = new Map<string, Vector3>();
  /** The face that has an edge in this direction. */
  const faceWith = new Map<string, number>();

  faces.forEach(({ normal }, f) => {
    const rim = rims[f]!;
    if (rim.length < 3) return;
    const middle = rim.reduce((sum, id) => sum.add(points[id]!), new Vector3()).divideScalar(rim.length);
    const tone = 0.88 + 0.2 * rng();
    const around = rim.map((id, i) => {
      const p = points[id]!;
      const to = (other: number): Vector3 => points[other]!.clone().sub(p).normalize();
      const next = rim[(i + 1) % rim.length]!;
      const [a, b] = [to(next), to(rim[(i + rim.length - 1) % rim.length]!)];
      faceWith.set(`${id} ${next}`, f);
      // As far from both edges, but never past the middle.
      const sharp = Math.max(0.35, a.clone().cross(b).length());
      // Here more has chipped off, there less.
      const inward = a.add(b).multiplyScalar(plain ? 0 : (edge * (0.3 + 1.1 * chips())) / sharp);
      const room = 0.42 * p.distanceTo(middle);
      if (inward.length() > room) inward.setLength(room);
      const at = p.clone().add(inward);
      inner.set(`${f} ${id}`, at);
      return carving.corner(at, normal, tone * (0.9 + 0.12 * rng()));
    });
    // Fewer corners need no middle of their own.
    if (plain || rim.length < 4) carving.face(...around);
    else {
      const heart = carving.corner(middle.addScaledVector(normal, 0.3 * edge), normal, tone * 1.08);
      around.forEach((a, i) => {
        carving.face(heart, a, around[(i + 1) % around.length]!);
      });
    }
  });

  if (plain) return carving.done();

  for (const [key, f] of faceWith) {
    const [a, b] = key.split(" ").map(Number) as [number, number];
    const g = faceWith.get(`${b} ${a}`);
    if (g === undefined || g < f) continue;
    const [n, m] = [faces[f]!.normal, faces[g]!.normal];
    // The picture lies on an edge as the edge itself looks: from either face it would be drawn out.
    const out = n.clone().add(m).normalize();
    const light = 0.94 + worn * smoothstep(0.05, 0.6, out.y);
    const put = (face: number, id: number): number =>
      carving.corner(inner.get(`${face} ${id}`)!, faces[face]!.normal, light * (0.86 + 0.2 * rng()), out);
    carving.face(put(f, b), put(f, a), put(g, a), put(g, b));
  }

  points.forEach((_, id) => {
    const first = rims.findIndex((rim) => rim.length > 2 && rim.includes(id));
    // From face to face round the corner, across the edge that leaves it.
    const round: number[] = [];
    for (let f: number | undefined = first; f !== undefined && f >= 0 && !round.includes(f); ) {
      round.unshift(f);
      const rim: readonly number[] = rims[f]!;
      f = faceWith.get(`${rim[(rim.indexOf(id) + 1) % rim.length]} ${id}`);
    }
    if (round.length < 3) return;
    const out = round.reduce((sum, f) => sum.add(faces[f]!.normal), new Vector3()).normalize();
    const light = 0.94 + worn * smoothstep(0.05, 0.6, out.y);
    carving.face(
      ...round.map((f) =>
        carving.corner(inner.get(`${f} ${id}`)!, faces[f]!.normal, light * (0.86 + 0.2 * rng()), out),
      ),
    );
  });
  return carving.done();
}

/** The same stone, larger or smaller along each axis. Its picture and its edges keep their measure. */
export const resized = (cuts: readonly Cut[], wide: number, high: number, deep: number): Cut[] =>
  cuts.map(([x, y, z, far]) => [x / wide, y / high, z / deep, far]);

/** Where a stone stands: its foot's half-widths, metres, and how far what has fallen off it reaches. */
export interface Foot {
  x: number;
  z: number;
  wide: number;
  high: number;
  seed: number;
  /** How dark the ground is right beside the stone. */
  shade?: number;
  /** Snow hides what stands in it; through sand and grit one still sees the stone. */
  snow?: true;
}

const ROUND = 9;

/** Grit, sand or snow round a stone's foot. It melts into the ground, and lies darkest where the stone stands in it. */
export function skirt({ x, z, wide, high, seed, shade = 0.5, snow }: Foot): BufferGeometry {
  const rng = makeRng(seed);
  const carving = new Carving();
  const [near, middling] = snow ? [1, 1] : [0.8, 0.62];
  const rings = Array.from({ length: ROUND }, (_, k) => {
    const a = (Math.PI * 2 * k) / ROUND;
    const [c, s] = [Math.cos(a), Math.sin(a)];
    const [far, heap] = [wide * (0.65 + 0.7 * rng()), high * (0.7 + 0.6 * rng())];
    const put = (out: number, y: number, light: number, alpha: number): number => {
      const p = new Vector3((x + out) * c, y, (z + out) * s);
      return carving.corner(p, new Vector3(0.35 * c, 0.94, 0.35 * s), light, new Vector3(0, 1, 0), alpha);
    };
    const inside = -0.35 * Math.min(x, z);
    return [
      put(inside, heap, shade, near),
      put(0.28 * far, 0.45 * heap + 0.02, 0.5 + 0.5 * shade, middling),
      put(0.62 * far, 0.12 * heap + 0.04, 1, 0.24),
      put(far, 0.03, 1, 0),
    ];
  });
  const up = new Vector3(0, 1, 0);
  const middle = carving.corner(new Vector3(0, high, 0), up, shade, up, 0.5);
  rings.forEach((ring, k) => {
    const next = rings[(k + 1) % ROUND]!;
    for (let i = 0; i < 3; i++) carving.face(next[i]!, next[i + 1]!, ring[i + 1]!, ring[i]!);
    carving.face(middle, next[0]!, ring[0]!);
  });
  const shape = carving.done();
  shape.name = "skirt";
  return shape;
}

/** Shade on the ground round whatever stands there, as circles: it is darkest where the thing meets the ground. */
export function contactShade(discs: readonly (readonly [x: number, z: number, r: number])[]): BufferGeometry {
  const carving = new Carving();
  const up = new Vector3(0, 1, 0);
  const sides = 9;
  discs.forEach(([x, z, r], n) => {
    // No two lie in one plane, or stripes of both would show where they meet.
    const y = 0.05 + 0.005 * (n % 12);
    const rim = Array.from({ length: sides }, (_, k) => {
      const a = (Math.PI * 2 * k) / sides;
      const put = (far: number, alpha: number): number =>
        carving.corner(new Vector3(x + far * Math.cos(a), y, z + far * Math.sin(a)), up, 1, up, alpha);
      return [put(0.6 * r, 0.75), put(1.15 * r + 0.13, 0)] as const;
    });
    rim.forEach(([inner, outer], k) => {
      const next = rim[(k + 1) % sides]!;
      carving.face(next[0], next[1], outer, inner);
    });
    // Of what lies deep in the snow one sees the middle, too.
    carving.face(...rim.map(([inner]) => inner).reverse());
  });
  return carving.done();
}

/** Pieces that broke off and lie round the foot, for a tone that follows the ground. */
export function rubble({ x, z, wide, seed }: Foot, count: number, size: number): BufferGeometry[] {
  const rng = makeRng(seed + 7);
  return Array.from({ length: count }, (_, k) => {
    const a = 2.4 * k + 6.28 * rng();
    const s = size * (0.45 + 0.75 * rng());
    const cuts = Array.from({ length: 7 }, (_, i): Cut => {
      const turn = 2.4 * i + rng();
      const y = 1 - (2 * (i + 0.5)) / 7;
      const out = Math.sqrt(1 - y * y);
      return [out * Math.cos(turn), y, out * Math.sin(turn), s * (0.55 + 0.4 * rng())];
    });
    const [out, turn] = [0.15 + 0.6 * wide * rng(), 6 * rng()];
    return hewn(cuts, { plain: true, seed: k + seed })
      .scale(1.25, 0.8, 1)
      .rotateY(turn)
      .translate((x + out) * Math.cos(a), 0.18 * s, (z + out) * Math.sin(a));
  });
}
