import {
  AdditiveBlending,
  BufferGeometry,
  Color,
  type ColorRepresentation,
  Line,
  LineBasicMaterial,
  Vector3,
} from "three";
import type { Effects } from "./effects";

const POINTS = 10;
const HEIGHT = 14;
const BRANCHES = 3;

const jitter = (width: number): number => (Math.random() - 0.5) * width;

/** The points of a bolt: it wanders less and less, and ends just above the target. */
function boltPoints(x: number, y: number, z: number): Vector3[] {
  const startX = x + jitter(2);
  const startZ = z + jitter(2);
  return Array.from({ length: POINTS + 1 }, (_, c) => {
    const t = c / POINTS;
    const wander = 0.9 * (1 - t);
    return new Vector3(
      startX + (x - startX) * t + jitter(wander),
      y + HEIGHT * (1 - t) + 0.2,
      startZ + (z - startZ) * t + jitter(wander),
    );
  });
}

function branchFrom(start: Vector3): Vector3[] {
  const heading = Math.random() * 6.28;
  const points = [start];
  let last = start;
  for (let i = 0; i < 4; i++) {
    last = new Vector3(
      last.x + Math.cos(heading) * 0.5 + jitter(0.4),
      last.y - 0.7 - Math.random() * 0.4,
      last.z + Math.sin(heading) * 0.5 + jitter(0.4),
    );
    points.push(last);
  }
  return points;
}

function stroke(fx: Effects, points: Vector3[], color: ColorRepresentation, gain: number, opacity: number): void {
  const material = new LineBasicMaterial({
    color: new Color(color).multiplyScalar(gain),
    opacity,
    transparent: true,
    depthWrite: false,
    blending: AdditiveBlending,
    fog: false,
  });
  const mesh = new Line(new BufferGeometry().setFromPoints(points), material);
  fx.scene.add(mesh);
  fx.flashes.push({ mesh, t: 0, dur: 0.28, kind: "line" });
}

/** Draws a bolt with its bright core and its branches. Returns the points of the bolt. */
export function strikeBolt(fx: Effects, x: number, y: number, z: number, color: ColorRepresentation): Vector3[] {
  const points = boltPoints(x, y, z);
  stroke(fx, points, color, 6, 1);
  stroke(
    fx,
    points.map((p) => new Vector3(p.x + jitter(0.12), p.y, p.z + jitter(0.12))),
    0xffffff,
    4,
    0.9,
  );
  for (let i = 0; i < BRANCHES; i++) {
    const start = points[2 + Math.floor(Math.random() * 6)];
    if (start) stroke(fx, branchFrom(start), color, 3.5, 0.8);
  }
  return points;
}
