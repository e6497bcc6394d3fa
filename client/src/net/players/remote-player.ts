/*
 * Turns scattered reports about another player into a figure that moves smoothly. apply merges a
 * report into last and derives the rest from it: look, gear, mount, animals and the place to go
 * to. update then runs once a frame, drawing the figure and its animals towards their targets and
 * advancing their animations. Reports therefore never move the body directly. Building is shared
 * out through game.remoteBuilt, which build sets and whoever drives the updates must clear after
 * each frame.
 */
import { Group, Vector3 } from "three";
import { clamp, turnBetween } from "../../base/numbers";
import type { HitOptions } from "../../combat/types";
import { ITEMS, MONSTERS } from "../../data/index";
import type { CreatureDef, Equipment } from "../../data/types";
import { heroOpts, matTint } from "../../game/rules/appearance";
import { decodeEquip } from "../../game/rules/gear";
import type { Game, Notoriety } from "../../game/types";
import { newAnimState } from "../../models/anim-state";
import { riseToSeat, sitDown } from "../../models/riding";
import type { AnimState, Model } from "../../models/types";
import { flagsOf } from "../../render/flags";
import type { PlayerNetState, RemotePet, RemotePlayer } from "../types";
import { reportBlow } from "./pvp";

/** Metres beyond which somebody has not walked but travelled. */
const JUMP = 12;
const PET_JUMP = 15;
/** Animals farther away stand still. */
const PET_FAR = 60;
/**
 * One swing lasts this long: anim.attack runs from 0 to 1 in that time and then rests at -1.
 */
const SWING_S = 0.7;
/** Pace of the gait: metres a second that look like walking. */
const WALK = 4.2;
const COLOUR = "#3366cc";
const SKIN = "#e0ac7e";

/** The shorter way round, by a share. */
const turned = (angle: number, to: number, share: number): number => angle + turnBetween(angle, to) * share;

/**
 * Another player in view. He owns his body, his mount and the animals that follow him, and takes them out of the scene
 * when he goes. Only one body is built in a frame: in a crowd the others wait their turn unseen.
 */
export class OtherPlayer implements RemotePlayer {
  readonly isRemote = true;
  readonly status = {};
  readonly radius = 0.45;
  game: Game;
  id: number;
  name: string;
  color: string;
  /** Every field heard so far. */
  last: PlayerNetState = {};
  /**
   * Look fields the present body was built from, as text; apply rebuilds when they differ.
   */
  lkKey = "";
  model: Model;
  /** The body is still to be built. */
  waits = false;
  pos = new Vector3();
  /** The last reported place; and a point that eases after it, which the body follows without a jerk. */
  target = new Vector3();
  aim = new Vector3();
  rotY = 0;
  targetRot = 0;
  anim: AnimState = newAnimState({ t: Math.random() * 10 });
  hp = 1;
  maxHp = 1;
  weapon: string | null = null;
  shield: string | null = null;
  eq = "";
  /** What he wears was put on him. */
  dressed = false;
  ghost = false;
  hidden = false;
  /**
   * Has the shape of a creature's definition; reportBlow reads armor from it to choose the sound
   * and spark of a hit.
   */
  def = { level: 50, armor: 0, name: "" };
  n: Notoriety = "b";
  yg = false;
  cg = "";
  title = "";
  mount: Model | null = null;
  mountType: string | null = null;
  mountDef: CreatureDef | null = null;
  mAnim: AnimState = newAnimState();
  pets: RemotePet[] = [];
  bubble = "";
  bubbleT = 0;

  /**
   * Leaves last empty, so apply must follow with the same entry. There the missing last.id marks
   * the first report and keeps the new body from being built twice.
   */
  constructor(game: Game, entry: PlayerNetState) {
    this.game = game;
    this.id = Number(entry.id);
    this.name = entry.name ?? "";
    this.color = entry.color ?? COLOUR;
    this.model = this.build(entry);
    this.lkKey = lookKey(entry);
    const { x = 0, z = 0 } = entry;
    this.target.set(x, game.world.heightAt(x, z), z);
    // Body and aim start at the reported place, or the figure would glide in from the origin.
    this.pos.copy(this.target);
    this.aim.copy(this.target);
    this.rotY = this.targetRot = entry.r ?? 0;
  }

  get alive(): boolean {
    return !this.ghost && this.hp > 0;
  }

  headPos(out: Vector3): Vector3 {
    // 2.3 m above the ground on foot, 3.3 m when mounted.
    return out.set(this.pos.x, this.pos.y + 2.3 + (this.mount ? 1 : 0), this.pos.z);
  }

  build({ color, skin, name, lk, eq }: PlayerNetState): Model {
    const { game } = this;
    // The flag is read before it is set: the first to build in a frame finds false and gets a real
    // body, later ones find true and get an empty one.
    this.waits = game.remoteBuilt;
    game.remoteBuilt = true;
    const look = { ...heroOpts(color ?? COLOUR, skin ?? SKIN, name ?? "", lk), hero: false };
    const model = this.waits ? nobody() : game.bodies.makeHumanoid(game.dressedLook(look, decodeEquip(eq ?? "")));
    model.root.visible = !this.waits;
    // In a crowd each thing with a shadow is drawn twice: the body's own is enough.
    if (model.cape) model.cape.castShadow = false;
    flagsOf(model.root).crowd = true;
    game.scene.add(model.root);
    return model;
  }

  /** A new body in the place of the old one. */
  rebuild(): void {
    const old = this.model;
    this.model = this.build(this.last);
    this.model.root.position.copy(old.root.position);
    this.model.root.rotation.copy(old.root.rotation);
    // An empty body was invisible, so the old visibility alone would keep the new one unseen; hd
    // decides in that case.
    if (!this.waits) this.model.root.visible = old.root.visible || !this.last.hd;
    this.game.freeBody(old.root);
    // The new body wears nothing yet. Both callers, apply and update, call dress afterwards.
    this.dressed = false;
  }

  /** Takes over what is new of him. */
  apply(entry: PlayerNetState): void {
    const { last, game } = this;
    const first = last.id === undefined;
    // A report may carry a part of the fields: { id: 9, x: 5 } after { id: 9, x: 2, hp: 50 }
    // leaves x 5 and hp 50.
    Object.assign(last, entry);
    this.name = last.name ?? this.name;
    this.def.name = this.name;
    const key = lookKey(last);
    // Must come before dress, which puts the gear on whatever this.model is by then.
    if (!first && key !== this.lkKey) this.rebuild();
    this.lkKey = key;
    this.color = last.color ?? COLOUR;
    if (last.x !== undefined) this.target.x = last.x;
    if (last.z !== undefined) this.target.z = last.z;
    this.target.y = game.world.heightAt(this.target.x, this.target.z);
    this.targetRot = last.r ?? this.targetRot;
    this.hp = last.hp ?? 1;
    // A maximum of 0 becomes 1 too, while an hp of 0 above is kept, since it means dead.
    this.maxHp = last.mhp || 1;
    this.title = last.ti ?? "";
    this.n = last.n ?? "b";
    this.def.level = last.lv ?? 50;
    this.def.armor = last.ar ?? 0;
    this.yg = !!last.yg;
    // Capital letters only, at most four: "aB1CDEF" becomes "BCDE".
    this.cg = (last.cg ?? "").replace(/[^A-Z]/g, "").slice(0, 4);
    this.anim.gather = !!last.g;
    // update counts this down; a report that finds c still set starts it again.
    if (last.c) this.anim.cast = 0.3;
    this.dress();
    this.saddle(last.mt ?? null);
    this.lead(Array.isArray(last.pt) ? last.pt : []);
    // Hiding covers body, mount and, through last.hd in lead, the animals; slip then drops him as
    // target.
    this.hidden = !!last.hd;
    this.model.root.visible = !this.hidden && !this.waits;
    if (this.mount) this.mount.root.visible = !this.hidden;
    if (this.hidden) this.slip();
  }

  dress(): void {
    const { game, model, last } = this;
    const { w = null, s = null, eq = "", gh = 0 } = last;
    // Changed gear is put on again; unchanged gear costs nothing, though every report passes
    // through here.
    if (w !== this.weapon || s !== this.shield || eq !== this.eq) this.dressed = false;
    this.weapon = w;
    this.shield = s;
    this.eq = eq;
    const ghost = !!gh;
    // While the body waits, dressed stays false, so the gear goes on once it is built.
    const anew = !this.dressed && !this.waits;
    if (anew) {
      this.dressed = true;
      const equip: Equipment = decodeEquip(eq);
      const held = (id: string | null): string | null => (id && ITEMS[id]?.model) || null;
      game.bodies.setHeld(model, held(w), held(s), matTint(equip.weapon), matTint(equip.shield));
      game.dressBody(model, equip);
    }
    // Fresh clothes are not pale, so a ghost who was just dressed is paled again even though his
    // state did not change.
    if (!this.waits && (ghost !== this.ghost || (anew && ghost))) game.paleBody(model, ghost);
    this.ghost = ghost;
  }

  saddle(type: string | null): void {
    if (type === this.mountType) return;
    const { game } = this;
    if (this.mount) game.freeCreatureBody(this.mount);
    // Stored even when the type is unknown or cannot be ridden, so the same report does not try
    // again; mount is then null.
    this.mountType = type;
    this.mountDef = (type && MONSTERS[type]) || null;
    this.mount = type && this.mountDef?.mount ? game.creatureBody(type) : null;
    if (this.mount) game.scene.add(this.mount.root);
    this.anim.mounted = !!this.mount;
  }

  lead(list: readonly unknown[]): void {
    const { game, pets } = this;
    // Drops entries with an unknown type or a coordinate that is no finite number, which would
    // spoil the positions for good. Missing flags do no harm: the bit tests below read them as 0.
    const known = list.filter((entry): entry is NonNullable<PlayerNetState["pt"]>[number] => {
      const [type, x, z, r] = Array.isArray(entry) ? entry : [];
      return typeof type === "string" && !!MONSTERS[type] && [x, z, r].every(Number.isFinite);
    });
    // Cuts the surplus off the end: with three animals and a list of one, the second and third are
    // freed. An empty list frees them all.
    for (const pet of pets.splice(known.length)) game.freeCreatureBody(pet.model);
    known.forEach(([type, x, z, r, flags], i) => {
      let pet = pets[i];
      // Animals are matched by their place in the list, so another type at that place needs a new
      // body.
      if (pet && pet.type !== type) {
        game.freeCreatureBody(pet.model);
        pet = undefined;
      }
      pet ??= this.newPet(type, x, z, r);
      pets[i] = pet;
      pet.target.set(x, game.world.heightAt(x, z), z);
      pet.targetRot = r;
      pet.anim.moving = (flags & 1) > 0;
      // Bit 1 means moving and bit 2 striking, so 3 is both. The swing starts when the bit turns
      // on; several reports with it set play one swing.
      const strikes = (flags & 2) > 0;
      if (strikes && !pet.atk) pet.anim.attack = 0;
      pet.atk = strikes;
      pet.model.root.visible = !this.last.hd;
    });
  }

  newPet(type: string, x: number, z: number, r: number): RemotePet {
    const { game } = this;
    const model = game.creatureBody(type) as Model;
    game.scene.add(model.root);
    const pos = new Vector3(x, game.world.heightAt(x, z), z);
    const anim = newAnimState({ t: Math.random() * 10, tack: true });
    const def = MONSTERS[type] as CreatureDef;
    // target is a copy, since follow changes pos in place and both would otherwise be the same
    // vector.
    return { type, def, model, pos, target: pos.clone(), rotY: r, targetRot: r, anim, atk: false };
  }

  update(dt: number): void {
    const { game, pos, target, aim, anim, model } = this;
    // Takes the frame's one building turn if it is free. Until then the figure still moves, so the
    // body appears in the right place.
    if (this.waits && !game.remoteBuilt) {
      this.rebuild();
      this.dress();
    }
    // Scripts set somebody down where he is reported: then there is nothing to follow.
    if (pos.x === target.x && pos.z === target.z) aim.copy(target);
    const far = flatDist(pos, target);
    if (far > JUMP) {
      pos.copy(target);
      aim.copy(target);
    } else {
      // Two steps of easing: with dt 1/60 and body and aim 3 m behind the target, aim moves 0.4 m
      // and the body 0.067 m. Math.min keeps a long frame from overshooting.
      const lead = Math.min(1, 8 * dt);
      aim.x += (target.x - aim.x) * lead;
      aim.z += (target.z - aim.z) * lead;
      const share = Math.min(1, 10 * dt);
      pos.x += (aim.x - pos.x) * share;
      pos.z += (aim.z - pos.z) * share;
    }
    // The body closes its gap to aim at about ten times the gap a second, so 0.42 m reads as 4.2
    // m/s and gives speedK 1.
    const speed = far > JUMP ? 0 : 10 * flatDist(pos, aim);
    pos.y = game.world.heightAt(pos.x, pos.z);
    this.rotY = turned(this.rotY, this.targetRot, Math.min(1, 12 * dt));
    anim.moving = far > 0.08;
    anim.speedK = clamp(speed / WALK, 0.5, 2);
    anim.t = (anim.t ?? 0) + dt;
    // Seconds since death, back to 0 for the living and for ghosts.
    anim.dead = !this.ghost && this.hp <= 0 ? anim.dead + dt : 0;
    if (anim.cast && anim.cast > 0) anim.cast -= dt;
    if (anim.attack >= 0) {
      anim.attack += dt / SWING_S;
      if (anim.attack >= 1) anim.attack = -1;
    }
    if (this.bubbleT > 0) this.bubbleT -= dt;
    // An unseen body is not posed, but pos was still updated above.
    if (model.root.visible) this.show(dt, speed);
    for (const pet of this.pets) this.follow(pet, dt);
  }

  show(dt: number, speed: number): void {
    const { game, model, mount, mountDef, anim, pos, rotY, mAnim } = this;
    model.root.position.copy(pos);
    model.root.rotation.y = rotY;
    if (mount && mountDef) {
      mount.root.position.copy(pos);
      mount.root.rotation.y = rotY;
      mAnim.t = (mAnim.t ?? 0) + dt;
      mAnim.moving = anim.moving;
      mAnim.speedK = Math.max(0.6, speed / 6);
      mAnim.tack = true;
      game.bodies.animate(mount, mAnim, dt);
      riseToSeat(model, anim, mount, mountDef.model);
    }
    game.bodies.animate(model, anim, dt);
    // Comes after the rider's own animation, so that the seated pose is not overwritten in this
    // frame.
    if (mount) sitDown(model, mount);
  }

  follow(pet: RemotePet, dt: number): void {
    const { game } = this;
    const { pos, target, anim, def, model } = pet;
    const far = flatDist(pos, target);
    if (far > PET_JUMP) pos.copy(target);
    else {
      const share = Math.min(1, 8 * dt);
      pos.x += (target.x - pos.x) * share;
      pos.z += (target.z - pos.z) * share;
    }
    pos.y = game.world.heightAt(pos.x, pos.z);
    // 8 times the distance is the pace of the easing above. At 0.5 m and a speed of 4 that gives
    // 1; without a speed 4 is assumed.
    anim.speedK = clamp((8 * far) / (def.speed || 4), 0.6, 2);
    pet.rotY = turned(pet.rotY, pet.targetRot, Math.min(1, 10 * dt));
    if (anim.attack >= 0) {
      // A swing takes half of def.atk, but at least 0.4 s: an atk of 2 gives 1 s, and 0 gives the
      // usual 0.7 s.
      anim.attack += dt / Math.max(0.4, def.atk ? def.atk / 2 : SWING_S);
      if (anim.attack >= 1) anim.attack = -1;
    }
    // pos has moved already, so an animal that comes into range is drawn where it belongs.
    if (!model.root.visible || pos.distanceTo(game.pos) > PET_FAR) return;
    anim.t = (anim.t ?? 0) + dt;
    model.root.position.copy(pos);
    model.root.rotation.y = pet.rotY;
    game.bodies.animate(model, anim, dt);
  }

  swing(): void {
    this.anim.attack = 0;
  }

  /**
   * Leaves hp alone; the next report brings it. The source is ignored, because the blow is
   * reported as this player's own.
   */
  takeDamage(amount: number, _source?: unknown, options: HitOptions = {}): number {
    return reportBlow(this.game, this, amount, options);
  }

  dispose(): void {
    const { game, mount, pets } = this;
    game.freeBody(this.model.root);
    if (mount) game.freeCreatureBody(mount);
    for (const pet of pets) game.freeCreatureBody(pet.model);
    this.slip();
  }

  /** Nobody aims at whom he cannot see. */
  slip(): void {
    const { game } = this;
    if (game.target === this) game.target = null;
    if (game.hover === this) game.hover = null;
  }
}

/**
 * Height is left out, so uneven ground neither counts as distance nor sets off a jump.
 */
const flatDist = (a: Vector3, b: Vector3): number => Math.sqrt((a.x - b.x) ** 2 + (a.z - b.z) ** 2);

/**
 * Compares by content, not by reference, and a missing field becomes null. Gear is not part of it:
 * a change of eq dresses the body instead of rebuilding it.
 */
const lookKey = ({ lk, color, skin }: PlayerNetState): string => JSON.stringify([lk, color, skin]);

/** Somebody whose body is not there yet. */
function nobody(): Model {
  // One empty group serves as root and mesh, so rebuild and dispose can treat it like any other
  // body.
  const root = new Group();
  return { root, kind: "humanoid", mesh: root, bones: {}, mats: [], held: [], parts: {}, height: 1.8, w: 0, base: {} };
}
