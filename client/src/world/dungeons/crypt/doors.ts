import { Group, type Object3D } from "three";
import { flagsOf } from "../../../render/flags";
import { MeshBatcher } from "../../../render/geometry/mesh-batcher";
import { cylinder } from "../../../render/geometry/round-shapes";
import { boxGeometry } from "../../../render/geometry/shapes";
import { placeTileCentred } from "../../frost";
import { CRYPT_GRATE } from "../../terrain/dungeons/crypt";
import type { Door, World } from "../../types";
import { type Hall, kitTint, kitWith } from "../hall";
import { FITTINGS } from "./stone";

/** Doors that open once, and the iron grate that falls again. */

/** Height that the grate rises, metres, and the angle of an open leaf. */
const GRATE_RISE = 2.6;
const LEAF_TURN = 1.4;
/** Share of the way that a door moves in a second. */
const PACE = 1.2;
/** One hears a door strike its stop from this far, metres. */
const EARSHOT = 14;

export function buildDoors(hall: Hall): void {
  const { plan, world, grp, F } = hall;
  for (const { i, j, x, z } of plan.cells("D")) {
    const oss = x === CRYPT_GRATE.x && z === CRYPT_GRATE.z;
    const alongX = plan.floor(i - 1, j) || plan.floor(i + 1, j);
    const { mesh, leaf } = doorModel(hall, oss);
    mesh.position.set(x, F, z);
    mesh.rotation.y = alongX ? Math.PI / 2 : 0;
    flagsOf(mesh).moves = true;
    mesh.traverse((part) => {
      flagsOf(part).moves = true;
    });
    grp.add(mesh);
    const col = world.grid.add(x, z, 2, "door");
    const door: Door = { x, z, mesh, leaf, kind: oss ? "grade" : "porta", col, open: false, t: 0 };
    world.doors?.push(door);
    if (oss) addOssarioGate(world, door);
    else
      world.interactables.push({
        ...{ x, z, r: 3.2, label: "Abrir porta" },
        when: () => !door.open,
        act(game) {
          hall.relight(door, () => {
            door.open = true;
          });
          door.col.on = false;
          game.net?.send({ t: "door", x, z });
          game.sound.play("craft");
          game.camShake = 0.12;
        },
      });
  }
  world.ticks?.push((dt) => moveDoors(hall, dt));
}

/** A door that stands across a passage along z. Its leaf hangs from the left post; a grate's bars slide upward. */
function doorModel(hall: Hall, grate: boolean): { mesh: Object3D; leaf: Object3D } {
  const kit = kitWith(hall, "crypt", "parede_reta");
  // The grate is always shaped here: light bars are seen before the dark way behind them.
  const model = grate ? null : kit?.["porta"];
  if (model) {
    // The model begins at the corner of its tile; the door turns about the middle.
    const mesh = new Group().add(kitTint(FITTINGS)(placeTileCentred(model, 0, 0, 0)));
    return { mesh, leaf: mesh.getObjectByName("porta_folha") ?? mesh };
  }
  const { M } = hall;
  const frame = new MeshBatcher();
  const leafParts = new MeshBatcher();
  for (const side of [-1.92, 1.92]) frame.put(boxGeometry(0.3, 3.3, 0.6, 1), "darkstone", side, 1.65, 0);
  frame.put(boxGeometry(4.1, 0.4, 0.7, 1), "darkstone", 0, 3.35, 0);
  if (grate) {
    for (let k = -4; k <= 4; k++) leafParts.put(cylinder(0.05, 0.05, 3.1, 6), "iron", 0.42 * k, 1.55, 0);
    for (const y of [0.5, 1.6, 2.7]) leafParts.put(boxGeometry(3.6, 0.12, 0.14, 1), "iron", 0, y, 0);
    for (let k = -4; k <= 4; k++) leafParts.put(cylinder(0.05, 0.002, 0.2, 4), "iron", 0.42 * k, -0.05, 0);
  } else {
    for (let k = 0; k < 6; k++) leafParts.put(boxGeometry(0.6, 3.05, 0.14, 1), "darkwood", 0.31 + 0.61 * k, 1.53, 0);
    for (const y of [0.6, 2.4]) leafParts.put(boxGeometry(3.5, 0.18, 0.2, 1), "iron", 1.8, y, 0);
    leafParts.put(cylinder(0.13, 0.13, 0.08, 10), "iron", 3.3, 1.4, 0.12, 0, 1, 1, 1, Math.PI / 2);
  }
  const mesh = new Group();
  const leaf = new Group();
  frame.flush(mesh, M);
  leafParts.flush(leaf, M);
  if (!grate) leaf.position.x = -1.82;
  mesh.add(leaf);
  return { mesh, leaf };
}

/** The Ossário's grate obeys the game: key, server and time decide when it rises. */
export function addOssarioGate(world: World, door: Door): void {
  door.oss = true;
  world.ossDoor = door;
  world.interactables.push({
    ...{ x: door.x, z: door.z, r: 3.2 },
    get label() {
      return world.game?.ossLabel(door) || "Grade do Ossário (trancada)";
    },
    when: () => !door.open,
    act: (game) => game.ossarioUse(),
  });
}

/** Height of a procedural door's leaf at rest belongs to its model: only its own motion is written. */
function moveDoors(hall: Hall, dt: number): void {
  const { world } = hall;
  for (const door of world.doors ?? []) {
    const goal = door.open ? 1 : door.oss ? 0 : door.t;
    if (door.t === goal) continue;
    const before = door.t;
    door.t = goal > door.t ? Math.min(goal, door.t + PACE * dt) : Math.max(goal, door.t - PACE * dt);
    const e = door.t * door.t * (3 - 2 * door.t);
    const { leaf } = door;
    if (leaf) {
      if (door.kind === "grade") leaf.position.y = GRATE_RISE * e;
      else leaf.rotation.y = -LEAF_TURN * e;
      leaf.updateMatrix();
    }
    if (door.t === goal && before !== goal) strikeStop(hall, door);
  }
}

function strikeStop({ world }: Hall, { x, z }: Door): void {
  const game = world.game;
  if (game && Math.hypot(game.pos.x - x, game.pos.z - z) < EARSHOT)
    game.sound.play("block", { vol: 0.7, rate: 0.6, at: { x, z } });
}
