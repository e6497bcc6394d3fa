/**
 * Loaded into the running game's own page: goes from land to land, looks where pieces of model files stand, and takes
 * pictures of them. A page that lacks the files then shows the plain forms at the same places.
 */
import { Box3, type BufferGeometry, type Mesh, Raycaster, Vector3 } from "three";
import { destination } from "../../../client/src/game/rules/destinations";
import { UNDERGROUND } from "../../../client/src/game/rules/sky-moods";
import { eachMesh } from "../../../client/src/render/geometry/meshes";
import { uOcc } from "../../../client/src/render/uniforms";
import { BASE_AREA } from "../../../client/src/world/rules/areas";
import { tick } from "../../../tools/scenes/one-frame";
import { type Copy, copiesOf, cornersIn, watchKit } from "./copies";

/** Where a piece is seen best in some land: the box around it, in metres of the world. */
export interface Spot {
  file: string;
  piece: string;
  land: string;
  low: number[];
  high: number[];
}

declare global {
  interface Window {
    scenery?: typeof scenery;
  }
}

const { game, dbg, renderer, scene, camera, drawFrame } = window.__tessmar;
if (!game || !dbg) throw new Error("no game runs");
const areas = game.world.areas!;

/** The props by the names of their files; rocks share theirs. */
function propShapes(): Record<string, Record<string, BufferGeometry>> {
  const { P } = game!.world;
  const shapes: Record<string, Record<string, BufferGeometry>> = {};
  for (const name of ["tree_stump_01", "wine_barrel_01", "wooden_crate_01"] as const)
    if (P?.[name]) shapes[name] = { [name]: P[name].geo };
  if (P) shapes["rock_moss_set"] = Object.fromEntries(P.rocks.map((rock, i) => [`rocha_${i + 1}`, rock]));
  return shapes;
}

const _middle = new Vector3();
const _other = new Vector3();

/** Copies that are looked at before the first is taken, whatever hides it. */
const TRIED = 12;

/** The copy that is seen best: by itself, about as large as in its file, with its face to the camera and nothing before it. */
function clearest(land: string, own: readonly Copy[], all: readonly Copy[]): Copy | undefined {
  const worth = new Map<Copy, number>();
  for (const copy of own) {
    copy.box.getCenter(_middle);
    let room = 4;
    for (const other of all)
      if (other !== copy) room = Math.min(room, other.box.getCenter(_other).sub(_middle).setY(0).length());
    worth.set(copy, room - 3 * Math.abs(Math.log(copy.scale)) + 2 * Math.cos(copy.yaw));
  }
  const best = [...own].sort((a, b) => worth.get(b)! - worth.get(a)!);
  // Under the earth the rock before the hero opens.
  return (!UNDERGROUND[land] && best.slice(0, TRIED).find((copy) => inSight(land, copy.box))) || best[0];
}

const sight = new Raycaster();

/** Whether no roof or crown hides a thing from the camera. */
function inSight(land: string, box: Box3): boolean {
  const solid: Mesh[] = [];
  eachMesh(rootOf(land), (mesh) => solid.push(mesh));
  box.getCenter(_middle).y = box.max.y + 0.05;
  sight.set(_middle, _other.set(0, 1, SLOPE).normalize());
  sight.far = 10;
  return !sight.intersectObjects(solid, false).length;
}

/** The camera stands so far south of the hero and above him, metres. */
const CAMERA = { back: 7.75, up: 10 };
/** Metres that its line of sight runs over the ground while it sinks by one. */
const SLOPE = CAMERA.back / (CAMERA.up - 1);
/** Trees and rocks that are nearer to it dissolve. */
const WHOLE = 9;

/** The hero stands so that the camera, which follows him, looks at the middle of a box, or as near as the whole of it shows. */
function lookAt({ low, high, land, file }: Spot): void {
  const [x, y, z] = low.map((value, axis) => (value + high[axis]!) / 2) as [number, number, number];
  const ground = game!.world.heightAt(x, z);
  // Under the earth the rock opens where he stands, so he stands before it.
  const under = UNDERGROUND[land] !== undefined;
  const below = CAMERA.up - (high[1]! - ground);
  const nearest = file.includes("_posto") ? 0 : Math.sqrt(Math.max(0, WHOLE ** 2 - below ** 2));
  dbg!.tp(x, under ? high[2]! + 0.6 : z - Math.min((y - ground - 1) * SLOPE, CAMERA.back - nearest));
  game!.updateCamera(0);
  if (under) return;
  // He may stand inside the piece, which neither opens for him nor shines in his light.
  uOcc.value.y = -999;
  if (game!.heroLight) game!.heroLight.intensity = 0;
}

/** Pixels around a piece. */
const MARGIN = 40;

/** What is cut out of a picture. */
function frameOf({ low, high }: Spot): [x: number, y: number, width: number, height: number] {
  const { width, height } = renderer.domElement;
  let [left, top, right, bottom] = [width, height, 0, 0];
  for (let i = 0; i < 8; i++) {
    const [x, y, z] = [0, 1, 2].map((axis) => (i & (1 << axis) ? low : high)[axis]!);
    _middle.set(x!, y!, z!).project(camera);
    const [px, py] = [((_middle.x + 1) / 2) * width, ((1 - _middle.y) / 2) * height];
    [left, right, top, bottom] = [Math.min(left, px), Math.max(right, px), Math.min(top, py), Math.max(bottom, py)];
  }
  const x = Math.max(0, Math.floor(left - MARGIN));
  const y = Math.max(0, Math.floor(top - MARGIN));
  return [x, y, Math.min(width, Math.ceil(right + MARGIN)) - x, Math.min(height, Math.ceil(bottom + MARGIN)) - y];
}

const rootOf = (land: string) => areas.mounted.get(land)?.grp ?? scene;

const scenery = {
  /** Goes to a land, which is built now. Answers where it shows the pieces of its kits, or the props. */
  async visit(land: string, subject: "kits" | "props"): Promise<Spot[]> {
    const watched: Record<string, () => Map<string, Copy[]>> = {};
    await areas.loadKits(land);
    if (subject === "kits")
      for (const file of areas.kitFiles(land)) watched[file] = watchKit(areas.kitCache.get(file)?.map ?? {});
    const { x, z } = land === BASE_AREA ? { x: 0, z: 6 } : destination(land);
    await dbg!.tpWait(x, z);
    tick(0.05);
    await game!.crossing;
    if (subject === "props")
      for (const [file, shapes] of Object.entries(propShapes())) watched[file] = () => copiesOf(rootOf(land), shapes);
    const spots: Spot[] = [];
    for (const [file, places] of Object.entries(watched)) {
      const pieces = places();
      const all = [...pieces.values()].flat();
      for (const [piece, copies] of pieces) {
        const copy = clearest(land, copies, all);
        if (!copy) continue;
        const { min, max } = copy.box;
        spots.push({ file, piece, land, low: min.toArray(), high: max.toArray() });
      }
    }
    return spots;
  },

  corners: (land: string, spots: readonly Spot[]): string[][] =>
    cornersIn(
      rootOf(land),
      spots.map(({ low, high }) => new Box3(new Vector3(...low), new Vector3(...high)).expandByScalar(0.25)),
    ),

  /** What the game's camera sees of a place, as a data address. */
  take(spot: Spot, hour: number): string {
    lookAt(spot);
    for (let i = 0; i < 20; i++) {
      dbg!.time(hour / 24);
      tick(0.05);
    }
    lookAt(spot);
    for (const body of scene.children) if (body.userData["disc"]) body.visible = false;
    drawFrame?.();
    const [x, y, width, height] = frameOf(spot);
    const cut = Object.assign(document.createElement("canvas"), { width, height });
    cut.getContext("2d")!.drawImage(renderer.domElement, -x, -y);
    return cut.toDataURL("image/webp", 0.95);
  },
};
window.scenery = scenery;
