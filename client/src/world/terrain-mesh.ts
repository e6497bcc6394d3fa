/** Ground meshes: a square grid of heights with the weights of the ground's layers, cut into pieces for culling. */
import { Box3, BufferAttribute, BufferGeometry, Group, type Material, Mesh, Sphere, Vector3 } from "three";
import { inTime } from "../base/in-time";
import { smoothstep } from "../base/numbers";
import {
  cutGrid,
  type Ground,
  type GroundGrid,
  type GroundOrder,
  type GroundPiece,
  reckonGrid,
  reckonGround,
} from "./terrain/grid";

/** The ground of a square round (cx, cz) as one grid of `segments`² squares, without an index. World metres. */
export const terrainGrid = (cx: number, cz: number, half: number, segments: number): BufferGeometry =>
  gridGeometry(reckonGrid(cx, cz, half, segments));

const gridGeometry = ({ position, normal, splatA, splatS, color }: GroundGrid): BufferGeometry =>
  new BufferGeometry()
    .setAttribute("position", new BufferAttribute(position, 3))
    .setAttribute("normal", new BufferAttribute(normal, 3))
    .setAttribute("splatA", new BufferAttribute(splatA, 4))
    .setAttribute("splatS", new BufferAttribute(splatS, 1))
    .setAttribute("color", new BufferAttribute(color, 3));

/** Milliseconds for the worker. A slow phone needs a quarter of that. */
const PATIENCE = 12_000;

/** What `chunkTerrain` needs, reckoned by a worker while the page does something else. Without workers the page does it. */
export async function groundAside(order: GroundOrder): Promise<{ grid: BufferGeometry; pieces: GroundPiece[] }> {
  const answer = new Promise<Ground | null>((resolve) => {
    if (typeof Worker === "undefined") return resolve(null);
    try {
      const worker = new Worker(new URL("./ground-worker.ts", import.meta.url), { type: "module" });
      const end = (ground: Ground | null): void => {
        worker.terminate();
        resolve(ground);
      };
      worker.onmessage = ({ data }: MessageEvent<Ground>) => end(data);
      worker.onerror = () => end(null);
      worker.postMessage(order);
    } catch {
      resolve(null);
    }
  });
  const reckoned = await inTime(answer, PATIENCE).catch(() => null);
  const { grid, pieces } = reckoned ?? reckonGround(order);
  return { grid: gridGeometry(grid), pieces };
}

/**
 * The height of the ground as it is drawn, which leaves out what is smaller than a square of its mesh. For flat
 * things that lie on the ground, and for whoever asks very often. Takes the terrain and the arguments that made it;
 * answers world points inside it.
 */
export function drawnGround(
  terrain: Group,
  cx: number,
  cz: number,
  half: number,
  segments: number,
): (x: number, z: number) => number {
  const step = (2 * half) / segments;
  // All pieces of the terrain share its vertices, row by row.
  const vertices = (terrain.children[0] as Mesh).geometry.getAttribute("position").array;
  const heightOf = (col: number, row: number): number => vertices[3 * (row * (segments + 1) + col) + 1] as number;
  const cell = (v: number): number => Math.min(segments - 1, Math.max(0, Math.floor(v)));
  return (x, z) => {
    const across = (x - cx + half) / step;
    const down = (z - cz + half) / step;
    const [col, row] = [cell(across), cell(down)];
    const [u, v] = [across - col, down - row];
    const east = heightOf(col + 1, row);
    const south = heightOf(col, row + 1);
    // Each square is cut from its north-east to its south-west corner.
    if (u + v <= 1) return (1 - u - v) * heightOf(col, row) + u * east + v * south;
    return (u + v - 1) * heightOf(col + 1, row + 1) + (1 - u) * south + (1 - v) * east;
  };
}

/**
 * Darkens the ground under crowns and along walls, where moss and litter take the place of grass. Takes the arguments
 * that made the mesh.
 */
export function shadeGround(
  terrain: Group,
  half: number,
  segments: number,
  spots: readonly { x: number; z: number; r: number }[],
): void {
  const { splatA, color } = (terrain.children[0] as Mesh).geometry.attributes;
  if (!splatA || !color) return;
  splatA.needsUpdate = color.needsUpdate = true;
  const step = (2 * half) / segments;
  const clampCell = (cell: number): number => Math.min(segments, Math.max(0, cell));
  for (const { x, z, r } of spots) {
    const [c0, c1] = [clampCell(Math.ceil((x - r + half) / step)), clampCell(Math.floor((x + r + half) / step))];
    const [r0, r1] = [clampCell(Math.ceil((z - r + half) / step)), clampCell(Math.floor((z + r + half) / step))];
    for (let row = r0; row <= r1; row++) {
      for (let col = c0; col <= c1; col++) {
        const i = row * (segments + 1) + col;
        const away = Math.hypot(col * step - half - x, row * step - half - z) / r;
        const shade = 1 - smoothstep(0.35, 1, away);
        const grass = splatA.getX(i);
        splatA.setXY(i, grass * (1 - 0.6 * shade), splatA.getY(i) + 0.8 * grass * shade);
        const dim = 1 - 0.25 * shade;
        color.setXYZ(i, color.getX(i) * dim, color.getY(i) * dim, color.getZ(i) * dim);
      }
    }
  }
}

/** Cuts a grid of `segments`² squares into chunks × chunks meshes that share its vertices. */
export const chunkTerrain = (grid: BufferGeometry, segments: number, chunks: number, material: Material): Group =>
  groundMeshes(grid, cutGrid(grid.getAttribute("position").array as Float32Array, segments, chunks), material);

export function groundMeshes(grid: BufferGeometry, pieces: readonly GroundPiece[], material: Material): Group {
  const group = new Group();
  group.name = "terrain";
  for (const { index, min, max } of pieces) {
    const box = new Box3(new Vector3(...min), new Vector3(...max));
    const piece = new BufferGeometry();
    for (const [name, attribute] of Object.entries(grid.attributes)) piece.setAttribute(name, attribute);
    piece.setIndex(new BufferAttribute(index, 1));
    piece.boundingBox = box;
    piece.boundingSphere = box.getBoundingSphere(new Sphere());
    const mesh = new Mesh(piece, material);
    mesh.receiveShadow = true;
    group.add(mesh);
  }
  return group;
}
