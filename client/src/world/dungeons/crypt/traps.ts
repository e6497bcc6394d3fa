import { Group, type Object3D } from "three";
import type { Game } from "../../../game/types";
import { flagsOf } from "../../../render/flags";
import { MeshBatcher } from "../../../render/geometry/mesh-batcher";
import { cylinder } from "../../../render/geometry/round-shapes";
import { boxGeometry } from "../../../render/geometry/shapes";
import { placeTileCentred } from "../../frost";
import type { Trap } from "../../types";
import { type Hall, kitTint, kitWith } from "../hall";
import { FITTINGS } from "./stone";

/** Plates that give way underfoot, and blades that swing across the passage. */

/** Half a side of the square in which a trap hurts, metres. */
const REACH = 2.2;
/** Seconds until they hurt again, and how long a plate stays down. */
const PLATE_CD = 4;
const BLADE_CD = 1.2;
const PLATE_DOWN = 0.6;
/** A blade hurts while the sine of its swing is below this: near the floor. */
const LOW = 0.35;
const EARSHOT = 14;

export function buildTraps(hall: Hall): void {
  const { plan, world, rng, F } = hall;
  for (const { x, z } of plan.cells("T")) {
    const mesh = movingPart(hall, "placa_pressao", "placa_laje", x, F, z, (parts) => {
      parts.put(boxGeometry(1.6, 0.08, 1.6, 1), "darkstone", 0, 0.03, 0);
      for (const side of [-0.5, 0.5]) parts.put(boxGeometry(0.1, 0.03, 1.3, 1), "iron", side, 0.08, 0);
    });
    world.traps?.push({ kind: "plate", x, z, mesh, y0: mesh.position.y, cd: 0 });
  }
  for (const { x, z } of plan.cells("L")) {
    const piv = movingPart(hall, "pendulo", "pendulo_lamina", x, F + 3.6, z, (parts) => {
      parts.put(boxGeometry(0.08, 2.6, 0.08, 1), "iron", 0, -1.3, 0);
      parts.put(cylinder(0.9, 0.9, 0.05, 18), "iron", 0, -2.6, 0, 0, 1, 1, 1, 0, Math.PI / 2);
      parts.put(cylinder(0.2, 0.2, 0.14, 10), "darkstone", 0, -2.6, 0, 0, 1, 1, 1, 0, Math.PI / 2);
    });
    world.traps?.push({ kind: "blade", x, z, piv, ph: 6 * rng(), cd: 0 });
  }
  world.ticks?.push((dt) => updateTraps(hall, dt));
}

/** The part of a trap that moves: a kit's, or one shaped here. */
function movingPart(
  hall: Hall,
  piece: string,
  child: string,
  x: number,
  y: number,
  z: number,
  shape: (parts: MeshBatcher) => void,
): Object3D {
  const { grp, M, F } = hall;
  const model = kitWith(hall, "crypt", "parede_reta")?.[piece];
  let whole: Object3D;
  if (model) whole = kitTint(FITTINGS)(placeTileCentred(model, x, F, z));
  else {
    whole = new Group();
    const parts = new MeshBatcher();
    shape(parts);
    parts.flush(whole, M);
    whole.position.set(x, y, z);
  }
  whole.traverse((part) => {
    flagsOf(part).moves = true;
  });
  grp.add(whole);
  return whole.getObjectByName(child) ?? whole;
}

function updateTraps({ world }: Hall, dt: number): void {
  const { game } = world;
  for (const trap of world.traps ?? []) {
    trap.cd = Math.max(0, trap.cd - dt);
    if (trap.kind === "plate") restPlate(trap);
    else if (trap.piv) {
      const before = Math.sin(trap.ph ?? 0);
      trap.ph = (trap.ph ?? 0) + 1.6 * dt;
      const now = Math.sin(trap.ph);
      trap.piv.rotation.x = 1.1 * now;
      trap.piv.updateMatrix();
      if (game && before * now <= 0) whisper(game, trap);
    }
    if (!game || game.pos.x >= -600 || game.state.ghost || trap.cd > 0) continue;
    const { x, z } = game.pos;
    if (Math.abs(x - trap.x) < REACH && Math.abs(z - trap.z) < REACH) STRIKES[trap.kind](game, trap);
  }
}

/** The slab lies low for a moment after it gave way. */
function restPlate({ mesh, y0 = 0, cd }: Trap): void {
  if (!mesh) return;
  const y = y0 - (cd > PLATE_CD - PLATE_DOWN ? 0.05 : 0);
  if (mesh.position.y === y) return;
  mesh.position.y = y;
  mesh.updateMatrix();
}

/** The blade is heard each time it passes the bottom. */
function whisper({ sound, pos }: Game, { x, z }: Trap): void {
  if (Math.hypot(pos.x - x, pos.z - z) < EARSHOT) sound.play("swing", { vol: 0.35, rate: 0.7, at: { x, z } });
}

const STRIKES: { readonly [kind in Trap["kind"]]: (game: Game, trap: Trap) => void } = {
  plate(game, trap) {
    trap.cd = PLATE_CD;
    restPlate(trap);
    const { x, y, z } = game.pos;
    game.fx.emit(x, y + 0.3, z, 24, 0xd0d0d0, { speed: 2, up: 2, life: 0.5 });
    game.sound.play("block");
    game.damagePlayer(14 + Math.round(12 * Math.random()), null);
    game.ui.floatText(game.headPos(), "armadilha!", "#ff9a70");
  },
  blade(game, trap) {
    if (Math.abs(Math.sin(trap.ph ?? 0)) >= LOW) return;
    trap.cd = BLADE_CD;
    game.sound.play("swing");
    game.damagePlayer(18 + Math.round(14 * Math.random()), null);
    game.camShake = 0.2;
  },
};
