import { Raycaster, Vector2, Vector3 } from "three";
import { groundDist } from "../../base/distance";
import { feature } from "../../base/feature";
import { byPointer } from "../../base/pointer";
import { QUIET, REFUSAL } from "../../base/text-colors";
import type { Creature, SelectedTarget } from "../../combat/types";
import { isHeroine } from "../../data/hero/skills";
import type { ResourceNode, WorldStation } from "../../world/types";
import { STICK_DEAD } from "../frame/walking";
import type { Game } from "../game";
import type { Npc } from "../types";
import { inSight } from "./in-sight";

/** What lies under the pointer, who is the next target, and how one gets out of the way. */

const ROLL = { cost: 20, cooldown: 1.2, seconds: 0.45, speed: 9.5 };
const SEE = 40;
/** Where a person is aimed at above his feet, and how near the pointer must come, m. */
const PERSON = { up: 1.1, r: 1 };

const _ray = new Raycaster();
const _screen = new Vector2();
const _aim = new Vector3();

const NOTORIETY = {
  b: [(own: string) => `inocente — atacar torna você criminos${own}`, "#7fb0ff"],
  g: [(_: string, their: string) => `criminos${their}`, "#c0c0c0"],
  r: [(_: string, their: string) => `assassin${their}`, "#ff6a6a"],
} as const;

export const targetingOps = feature({
  target: null as SelectedTarget | null,
  /** What the mouse is over. */
  hover: null as SelectedTarget | Npc | ResourceNode | WorldStation | null,
  dodgeCD: 0,
  /** The weapon is drawn; and the seconds that it has been idle. */
  warOn: false,
  warIdle: 0,

  /**
   * A tap on the world: selects the creature or player under it, or talks to the person. One that meets nobody lets the
   * target go.
   */
  pickAt(x: number, y: number): boolean {
    aimRay(this, x, y);
    let best: SelectedTarget | null = null;
    let near = Number.POSITIVE_INFINITY;
    const fighting = this.inCombatT > 0;
    for (const creature of this.creatures) {
      if (!canPick(creature) && !isFallenPet(creature)) continue;
      const d = hitCreature(creature);
      if (d === Number.POSITIVE_INFINITY) continue;
      // In a fight a tap means the foe, though an animal of one's own stands before him.
      const wins = fighting && best && best.isPet !== creature.isPet ? !creature.isPet : d < near;
      if (wins) {
        near = d;
        best = creature;
      }
    }
    if (!best)
      for (const remote of this.remotes.values())
        if (remote.alive && remote.model.root.visible && hit(remote.pos, 1, 1.1) < near) {
          best = remote;
          break;
        }
    if (!best) {
      const npc = nearestPerson(this);
      if (npc) return this.talkTo(npc);
      if (this.target && !fights(this, this.target)) {
        this.target = null;
        this.setWar(false);
      }
      return false;
    }
    this.rival = null;
    if (best.isPet) this.selectPet(best as Creature);
    else this.target = best;
    this.sound.play("click");
    if (best.isRemote) {
      const [what, color] = NOTORIETY[best.n] ?? NOTORIETY.b;
      const their = isHeroine({ look: best.last?.lk }) ? "a" : "o";
      this.ui.log(`Alvo: ${best.name} (${what(this.o, their)})`, color);
    } else if (best.isPet) this.ui.openPanel("pets", best.id);
    return true;
  },

  /** Remembers what the mouse is over, and says which cursor fits. */
  hoverAt(x: number, y: number): "atk" | "usa" | "fala" | null {
    aimRay(this, x, y);
    const { pos } = this;
    let kind: "atk" | "usa" | "fala" | null = null;
    let near = Number.POSITIVE_INFINITY;
    let over: Game["hover"] = null;
    const offer = (d: number, thing: Game["hover"], cursor: typeof kind): void => {
      if (d >= near) return;
      near = d;
      over = thing;
      kind = cursor;
    };
    for (const creature of this.creatures)
      if (canPick(creature) && creature.pos.distanceTo(pos) <= SEE)
        offer(hitCreature(creature), creature, creature.isPet ? "usa" : "atk");
    for (const remote of this.remotes.values())
      if (remote.alive && remote.model.root.visible) offer(hit(remote.pos, 1, 1.1), remote, "fala");
    for (const npc of this.npcs)
      if (npc.pos.distanceTo(pos) <= SEE) offer(hit(npc.pos, PERSON.up, PERSON.r), npc, "fala");
    if (!over) {
      const close = (p: { x: number; z: number }): boolean =>
        Math.abs(p.x - pos.x) <= SEE && Math.abs(p.z - pos.z) <= SEE;
      for (const node of this.world.nodes) if (node.charges > 0 && close(node)) offer(hit(node, 0.8, 1.3), node, "usa");
      for (const station of this.world.stations)
        if (close(station)) {
          _aim.set(station.x, this.world.heightAt(station.x, station.z), station.z);
          offer(hit(_aim, 0.9, Math.max(1, station.r * 0.6)), station, "usa");
        }
    }
    this.hover = over;
    return kind;
  },

  /** Tab: the next target near by; those that threaten the player come first. */
  cycleTarget(dir = 1): SelectedTarget | null {
    const far = (creature: Creature): number => groundDist(creature.pos, this.pos);
    let list = this.creatures.filter((creature) => canPick(creature) && !creature.isPet && far(creature) <= 20);
    const threats = list.filter((creature) => creature.aggressive || creature.target === this.me);
    if (threats.length) list = threats;
    if (!list.length) {
      this.hint("Nenhum alvo por perto.", "#aaaaaa", 1);
      return null;
    }
    list.sort((a, b) => far(a) - far(b));
    const now = list.indexOf(this.target as Creature);
    const next = now < 0 ? (dir > 0 ? 0 : list.length - 1) : (now + dir + list.length) % list.length;
    this.target = list[next] ?? null;
    this.sound.play("click");
    return this.target;
  },

  /** Rolls along the stick, or backwards; answers whether the roll began. */
  dodge(): boolean {
    if (this.mount && !this.state.ghost) {
      this.hint(`Montad${this.o} não dá para rolar (${byPointer("R desmonta", "toque em Desmontar")}).`);
      return false;
    }
    if (!this.me.alive || this.dash || this.cast || (this.status.para ?? 0) > 0 || this.dodgeCD > 0) return false;
    if (this.state.stam < ROLL.cost) {
      this.hint("Sem vigor", REFUSAL, 1);
      return false;
    }
    this.state.stam -= ROLL.cost;
    this.dodgeCD = ROLL.cooldown;
    const { jx, jz } = this.input;
    const length = Math.hypot(jx, jz);
    let dx = -Math.sin(this.rotY);
    let dz = -Math.cos(this.rotY);
    if (length >= STICK_DEAD) {
      dx = jx / length;
      dz = jz / length;
      this.rotY = Math.atan2(dx, dz);
    }
    this.dash = { dx, dz, t: ROLL.seconds, v: ROLL.speed };
    this.cancelAction();
    this.breakHide();
    this.hitPending = null;
    this.anim.attack = -1;
    this.sound.play("dash");
    this.fx.dust?.(this.pos.x, this.pos.y, this.pos.z, 6);
    return true;
  },

  /** War mode: the attack goes on by itself. */
  setWar(on: boolean): void {
    this.warOn = on;
    this.warIdle = 0;
    this.input.attack = on || !!this.ui.kbAttack?.();
    this.ui.setWar?.(on);
  },

  warTick(dt: number): void {
    if (!this.warOn) return;
    if (this.state.ghost) {
      this.setWar(false);
      return;
    }
    this.input.attack = true;
    this.warIdle = this.target?.alive ? 0 : this.warIdle + dt;
    if (this.warIdle <= 5) return;
    this.setWar(false);
    this.ui.log("Modo de guerra desligado (sem alvo).", QUIET);
  },
});

const canPick = (creature: Creature): boolean =>
  creature.alive && !creature.mounted && !creature.decor && inSight(creature);

/** One's own dead animals can be chosen, to be woken or let go. */
const isFallenPet = (creature: Creature): boolean => creature.isPet && !creature.alive && inSight(creature);

/** Whether the target is in a fight with the player. A thumb often taps beside him. */
const fights = (game: Game, target: SelectedTarget): boolean =>
  target.alive &&
  (target.isRemote
    ? game.struckBy(target.id)
    : !target.isPet && (target.target === game.me || (game.inCombatT > 0 && target.hp < target.maxHp)));

function aimRay(game: Game, x: number, y: number): void {
  _screen.set((x / innerWidth) * 2 - 1, -(y / innerHeight) * 2 + 1);
  _ray.setFromCamera(_screen, game.camera);
}

/** Distance from the camera when the ray passes within `r` of a point, else infinity. */
function hit(point: { x: number; y: number; z: number }, up: number, r: number): number {
  _aim.set(point.x, point.y + up, point.z);
  return _ray.ray.distanceSqToPoint(_aim) <= r * r ? _aim.distanceTo(_ray.ray.origin) : Number.POSITIVE_INFINITY;
}

/** Who of those that offer a service stands under the pointer. */
function nearestPerson({ npcs }: Game): Npc | null {
  let best: Npc | null = null;
  let near = Number.POSITIVE_INFINITY;
  for (const npc of npcs) {
    const d = npc.vendor ? hit(npc.pos, PERSON.up, PERSON.r) : near;
    if (d >= near) continue;
    near = d;
    best = npc;
  }
  return best;
}

const hitCreature = (creature: Creature): number =>
  hit(
    creature.pos,
    (creature.model.height || 2) / 2,
    1.2 * (creature.def.scale || 1) * (creature.radius > 0.6 ? 1.3 : 1),
  );
