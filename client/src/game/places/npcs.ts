import type { Object3D } from "three";
import { Vector3 } from "three";
import { feature } from "../../base/feature";
import { turnBetween } from "../../base/numbers";
import { newAnimState } from "../../models/anim-state";
import type { ModelOpts } from "../../models/types";
import type { Game } from "../game";
import {
  areaPeople,
  type Held,
  type Patrol,
  type Person,
  roleOfVendor,
  STABLE_HORSES,
  TOWNSPEOPLE,
} from "../rules/npc-table";
import type { Npc } from "../types";

const PATROL_SPEED = 2.2;

/** The whole look of a person, whose record tells only what is his own. */
export const npcLook = (look: ModelOpts): ModelOpts => ({
  ...{ kind: "human", skin: 0xd9a477, hairStyle: "short", pants: 0x2e261e },
  ...look,
});

export const npcOps = feature({
  /** Puts a person into the world. A given role wins over the one that follows from the service, null included. */
  mkNPC(
    name: string,
    x: number,
    z: number,
    rot: number,
    look: ModelOpts,
    held: Held | null = null,
    patrol: Patrol | null = null,
    vendor: string | null = null,
    role?: string | null,
  ): Npc {
    const model = this.bodies.makeHumanoid(npcLook(look));
    if (held) this.bodies.setHeld(model, held[0], held[1]);
    const pos = new Vector3(x, this.world.heightAt(x, z), z);
    model.root.position.copy(pos);
    model.root.rotation.y = rot;
    this.scene.add(model.root);
    const npc: Npc = {
      name,
      model,
      pos,
      rot,
      anim: newAnimState({ t: Math.random() * 5 }),
      patrol,
      pi: 0,
      vendor,
      role: role === undefined ? roleOfVendor(vendor) : role,
    };
    this.npcs.push(npc);
    return npc;
  },

  /** The people of the town and of every area that stands. */
  spawnNPCs(): void {
    for (const person of TOWNSPEOPLE) place(this, person);
    this.spawnAreaNPCs("vale");
    for (const area of this.world.areas?.list() ?? []) if (area !== "vale") this.spawnAreaNPCs(area);
    for (const [x, z] of STABLE_HORSES) {
      const horse = this.newCreature("cavalo", { pos: { x, z } });
      horse.decor = true;
      horse.def = { ...horse.def, aggro: 0, passive: true, tame: null };
      horse.aggressive = false;
      this.creatures.push(horse);
    }
  },

  spawnAreaNPCs(area: string): void {
    const before = this.npcs.length;
    for (const person of areaPeople(area)) place(this, person);
    const make: Game["mkNPC"] = (...args) => this.mkNPC(...args);
    this.spawnTravelNPCs(make, area);
    this.spawnIlhaNPCs(make, area);
    for (let i = before; i < this.npcs.length; i++) this.npcs[i]!.area = area;
  },

  /** Takes an area's people away. Their models go to `collect`, whose owner frees them. */
  dropAreaNPCs(area: string, collect?: Object3D[] | null): void {
    for (const npc of this.npcs) {
      if (npc.area !== area) continue;
      this.scene.remove(npc.model.root);
      collect?.push(npc.model.root);
    }
    this.npcs = this.npcs.filter((npc) => npc.area !== area);
  },

  updateNPCs(dt: number): void {
    const { pos } = this;
    for (const npc of this.npcs) {
      npc.anim.t = (npc.anim.t ?? 0) + dt;
      const dx = pos.x - npc.pos.x;
      const dz = pos.z - npc.pos.z;
      const far = Math.sqrt(dx * dx + dz * dz);
      if (npc.patrol) patrol(this, npc, npc.patrol, dt);
      else if (far < 6 && far > 1e-3) turnTo(npc, Math.atan2(dx, dz), 3 * dt);
      if (npc.anim.attack >= 0) {
        npc.anim.attack += dt / 0.6;
        if (npc.anim.attack >= 1) npc.anim.attack = -1;
      }
      if (far < 50) this.bodies.animate(npc.model, npc.anim, dt);
    }
  },
});

function place(game: Game, { name, x, z, rot, look, held, patrol, vendor }: Person): void {
  game.mkNPC(name, x, z, rot, look, held, patrol, vendor);
}

/** Turns the body by a part of the way to a heading. */
function turnTo({ model }: Npc, heading: number, part: number): void {
  const { rotation } = model.root;
  rotation.y += turnBetween(rotation.y, heading) * Math.min(1, part);
}

function patrol(game: Game, npc: Npc, way: Patrol, dt: number): void {
  const goal = way[npc.pi % way.length];
  if (!goal) return;
  const dx = goal[0] - npc.pos.x;
  const dz = goal[1] - npc.pos.z;
  const far = Math.sqrt(dx * dx + dz * dz);
  if (far < 0.5) npc.pi = (npc.pi + 1) % way.length;
  else {
    const step = Math.min(far, PATROL_SPEED * dt) / far;
    npc.pos.x += dx * step;
    npc.pos.z += dz * step;
    npc.rot = Math.atan2(dx, dz);
  }
  npc.pos.y = game.world.heightAt(npc.pos.x, npc.pos.z);
  npc.anim.moving = true;
  npc.anim.speedK = 0.6;
  npc.model.root.position.copy(npc.pos);
  turnTo(npc, npc.rot, 8 * dt);
}
