import { type BufferGeometry, type Mesh, type MeshStandardMaterial, type SkinnedMesh, Vector3 } from "three";
import { nativeRandom, randBetween } from "../../base/random";
import { bodySide } from "../../data/creatures/index";
import { bardaStats, bodyFront, MATS, MONSTERS } from "../../data/index";
import { COATS } from "../../data/pets";
import type { Barding, CreatureDef } from "../../data/types";
import type { Corpse, Game, GroundPoint } from "../../game/types";
import type { PenAnimal } from "../../island/types";
import { newAnimState } from "../../models/anim-state";
import type { AnimState, Model } from "../../models/types";
import { flagsOf } from "../../render/flags";
import { eachMesh } from "../../render/geometry/meshes";
import type { SpawnZone } from "../../world/types";
import { bodyRadius } from "../rules/creature-rules";
import { isMarkable, markedDef, rollMarked } from "../rules/marked";
import type {
  CombatTarget,
  CreatureContext,
  CreatureOptions,
  CreatureStatus,
  HitOptions,
  PetCommand,
  PetRecord,
} from "../types";
import { NEAR, SUNK, updateCreature } from "./behaviour";
import { bossSlam, breathAttack } from "./boss-attacks";
import { deathFeedback, die, fall, takeDamage } from "./damage";
import { type MirrorEntry, netApply, netSwing, netUpdate } from "./mirror";
import { mountSteed, syncSteed } from "./steed";
import { applyTint, setMarkGlow } from "./tint";
import { attackSound, cry } from "./voice";

let lastId = 0;

/**
 * Every live creature of the client's world: wild, event, pet, summon, mount, pen animal, mirror of a server's.
 * It owns its model. Times are in seconds; the page's clock where a field says so.
 */
export class Creature implements CombatTarget {
  declare readonly isPlayer?: false;
  declare readonly isRemote?: false;

  game: Game;
  type: string;
  /** May be replaced by a changed copy at any time: keep no reference. */
  def: CreatureDef;
  id: number;
  /** Where it comes back; none for pets, summons, mirrors, event creatures. */
  zone: SpawnZone | null;
  owner: string | null;
  petName: string | null;
  command: PetCommand;
  /** Until a summoned one fades. */
  summonT: number;
  summoned = false;
  /** Server id of a mirrored one. */
  net: number | string | null;
  marked = false;
  /** Scenery: never targeted, struck, looted or mourned. */
  decor = false;
  pen: { x0: number; x1: number; z0: number; z1: number; cocho?: GroundPoint } | null = null;
  ev: string | null = null;
  evHits: Map<string, number> | null = null;
  march: GroundPoint[] | null = null;
  marchI = 0;
  /** Saved in the saddle: the rider mounts it in a moment. */
  mountSoon = false;
  /** The player rides it. */
  mounted = false;
  /** Its rider left it for his work: no fight is its own until he rides it or gives it an order. */
  offDuty = false;
  barda: Barding | null = null;
  /** Which of its kind's coats it wears, whatever body it gets. */
  coat: number;
  tamedBefore = 0;

  /** The body, if it has one yet. Whoever lives in a zone gets his when somebody comes near, or asks for `model`. */
  figure: Model | null = null;
  steed: Model | null = null;
  sAnim: AnimState | null = null;
  pos = new Vector3();
  rotY = Math.random() * 6;
  /** The heading that it turns to; not a number until it wants one. */
  rotTo = Number.NaN;
  anim: AnimState;
  radius: number;
  /** Half its length and half its width, as it is drawn, and the larger of the two. Metres. */
  body: number;
  side: number;
  span: number;

  hp: number;
  maxHp: number;
  /** A key of `WILD_STATES`, or "follow", "stay", "dead". */
  state = "idle";
  target: CombatTarget | null = null;
  aggressive = false;
  status: CreatureStatus = {};
  /** Pictures of a mirrored creature's states. */
  vstat: Record<string, number> | null = null;
  home = new Vector3();
  /** Where its height was taken last: the ground is asked again only after a move. */
  footX = Number.NaN;
  footZ = Number.NaN;
  /** It stands still, and in no trunk or boulder. */
  resting = false;
  atkCD = 0;
  slamCD = 6;
  castCD = 3;
  breathCD = 4;
  wanderT = 1;
  flashT = 0;
  /** Seconds left of giving way to a blow, and where to. */
  recoilT = 0;
  recoilX = 0;
  recoilZ = 0;
  fleeT = 0;
  searchT = 0;
  stuckT = 0;
  /** Seconds on its way home. */
  homingT = 0;
  /** By how much it has turned off its way home to get round something, radians. */
  detour = 0;
  /** Where walls stand: where it heads for, until when on the game clock, and for which goal. */
  way: { to: GroundPoint; goal: GroundPoint; direct: boolean; until: number } | null = null;
  /** Metres of the hunt since its last heard step. */
  stepWay = 0;
  /** Page-clock second of its last unforced cry. */
  criedAt = Number.NEGATIVE_INFINITY;
  deadT = 0;
  /** Seconds that its body has lain posed in sight. */
  laidT = 0;
  wander: GroundPoint | null = null;
  fleeFrom: { pos: GroundPoint } | GroundPoint | null = null;
  hitDone = false;
  /** It has announced a blow whose ring is still filling. */
  slamming = false;
  /** Seconds from such an announcement to the blow. */
  windUp = 1;
  corpse: Corpse | null = null;
  /** Page-clock second after which it may come back. */
  respawnAt = 0;
  /** To be removed by the game. */
  gone = false;

  /** An animal in a pen of the player's island: pen and id, its record, and the scale of its grown body. */
  declare ilha?: boolean;
  declare ilhaKey?: string;
  declare ilhaRec?: PenAnimal;
  declare ilhaLook?: number;
  // Written by online play.
  declare netLast?: unknown;
  netPos: GroundPoint | undefined = undefined;
  netRot: number | undefined = undefined;
  netK: number | undefined = undefined;
  /** Seconds since the server's last word, and since the last swing that it told of. */
  netAge = 0;
  swingAge = 99;

  constructor(game: Game, type: string, options: CreatureOptions = {}) {
    const def = MONSTERS[type];
    if (!def) throw new Error(`There is no creature "${type}"`);
    this.game = game;
    this.type = type;
    this.def = def;
    this.id = ++lastId;
    this.zone = options.zone ?? null;
    this.owner = options.owner ?? null;
    this.petName = options.name ?? null;
    this.command = options.command ?? "seguir";
    this.summonT = options.summonT ?? 0;
    this.net = options.net ?? null;

    this.coat = options.coat ?? Math.floor(nativeRandom() * COATS);
    if (!this.zone) this.embody();
    this.anim = newAnimState({ t: Math.random() * 10, tack: !!this.owner });
    this.radius = bodyRadius(def);
    this.body = Math.max(this.radius, bodyFront(def));
    this.side = Math.max(this.radius, bodySide(def));
    this.span = Math.max(this.body, this.side);
    this.hp = def.hp;
    this.maxHp = def.hp;
    if (def.steed) this.mountSteed();
    if (options.pos) this.place(options.pos.x, options.pos.z, options.hp);
    else this.spawn();
    if (this.net === null) return;
    this.netPos = { x: this.pos.x, z: this.pos.z };
    this.netRot = this.rotY;
  }

  get model(): Model {
    return this.figure ?? this.embody();
  }

  set model(model: Model) {
    this.figure = model;
  }

  embody(): Model {
    const model = dressed(this.game, this.type, this.def, this.coat);
    this.figure = model;
    this.game.scene.add(model.root);
    if (this.marked) setMarkGlow(model, this.def.markGlow);
    this.stand(model);
    model.root.visible = this.alive && this.pos.distanceTo(this.game.pos) < NEAR;
    return model;
  }

  private stand({ root, mesh }: Model): void {
    root.visible = true;
    root.position.copy(this.pos);
    root.rotation.set(0, this.rotY, 0);
    mesh.rotation.set(0, 0, 0);
  }

  get alive(): boolean {
    return this.state !== "dead";
  }

  get isPet(): boolean {
    return this.owner === "me";
  }

  get name(): string {
    return this.petName || this.def.name;
  }

  headPos(out: Vector3): Vector3 {
    return out.set(this.pos.x, this.pos.y + (this.model.height || 2) + 0.2, this.pos.z);
  }

  /** Puts it on the ground as if it had just come into the world. 0 hit points are 0; absent means all. */
  place(x: number, z: number, hp: number = this.def.hp): void {
    const { anim, def, figure } = this;
    this.home.set(x, 0, z);
    this.pos.set(x, this.game.world.heightAt(x, z), z);
    this.hp = hp;
    this.state = this.isPet ? "follow" : "idle";
    this.atkCD = 0;
    this.deadT = 0;
    anim.dead = 0;
    anim.attack = -1;
    this.target = null;
    this.status = {};
    this.wander = null;
    this.wanderT = randBetween(1, 5);
    this.aggressive = !def.passive;
    this.slamCD = 6;
    this.slamming = false;
    this.stuckT = 0;
    this.hitDone = false;
    this.castCD = randBetween(3, 6);
    if (figure) this.stand(figure);
  }

  /** Comes, or comes back, to a point of its zone. */
  spawn(): void {
    const { zone, game } = this;
    if (!zone) {
      this.place(this.pos.x, this.pos.z);
      return;
    }
    if (!this.owner && this.net === null && !zone.ev)
      this.setMarked(rollMarked(MONSTERS[this.type] as CreatureDef, game.markChance));
    const { x, z } = game.world.randomSpawnPoint(zone);
    this.place(x, z);
  }

  setMarked(on: boolean): void {
    const base = MONSTERS[this.type] as CreatureDef;
    const marked = on && isMarkable(base);
    if (marked === this.marked) return;
    this.marked = marked;
    this.def = marked ? markedDef(this.type) : base;
    this.maxHp = this.def.hp;
    if (this.figure) setMarkGlow(this.figure, marked ? this.def.markGlow : null);
  }

  /** Puts barding on, or takes it off: another kind of horse with the same wounds. It asks nobody. */
  setBarding(barding: Barding | null): void {
    const base = MONSTERS[this.type] as CreatureDef;
    const share = this.alive && this.maxHp > 0 ? this.hp / this.maxHp : 1;
    this.barda = barding;
    if (barding) {
      const { hp, armor, dmg } = bardaStats(barding);
      this.def = { ...base, hp, armor, dmg, model: "warhorse", name: "Cavalo de Guerra" };
    } else this.def = base;
    this.maxHp = this.def.hp;
    if (this.alive) this.hp = Math.max(1, Math.round(share * this.maxHp));
    this.changeBody();
  }

  /** The wild fight the player and his pets; pets fight whatever is no pet. */
  hostileTo(other: CombatTarget | null | undefined): boolean {
    if (!other?.alive) return false;
    if (other.isPlayer) return !this.isPet;
    return this.isPet ? !other.isPet : !!other.isPet;
  }

  cry(force = false): void {
    cry(this, force);
  }

  attackSound(): void {
    attackSound(this);
  }

  takeDamage(amount: number, source?: CombatTarget | null, options?: HitOptions): number {
    return takeDamage(this, amount, source, options);
  }

  die(killer?: CombatTarget | null): void {
    die(this, killer);
  }

  deathFeedback(): void {
    deathFeedback(this);
  }

  /** Is dead and gone until a second of the page's clock. */
  rest(until: number): void {
    fall(this);
    this.deadT = SUNK;
    this.respawnAt = until;
    if (this.figure) this.figure.root.visible = false;
  }

  update(dt: number, context: CreatureContext): void {
    updateCreature(this, dt, context);
    if (this.steed) this.syncSteed(dt);
  }

  bossSlam(): void {
    bossSlam(this);
  }

  /** Needs a target with a position, only at the moment of the call. */
  breathAttack(): void {
    breathAttack(this);
  }

  mountSteed(): void {
    mountSteed(this);
  }

  syncSteed(dt: number): void {
    syncSteed(this, dt);
  }

  /** Takes over what a server says of it. */
  netApply(entry: MirrorEntry): void {
    netApply(this, entry);
  }

  netUpdate(dt: number): void {
    netUpdate(this, dt);
  }

  netSwing(): void {
    netSwing(this);
  }

  /** Dies as its server says. */
  netFall(): void {
    fall(this);
  }

  serialize(): PetRecord {
    const { barda, coat } = this;
    return {
      type: this.type,
      name: this.petName,
      hp: Math.round(this.hp),
      command: this.command,
      mounted: this.mounted || this.mountSoon,
      ...(this.offDuty && { offDuty: true }),
      dead: !this.alive,
      coat,
      ...(barda && { barda: { ...barda } }),
    };
  }

  /** Gets the body of what it is now, in the place of the old one. */
  private changeBody(): void {
    const { game, model: old } = this;
    const model = dressed(game, this.type, this.def, this.coat);
    model.root.position.copy(old.root.position);
    model.root.rotation.copy(old.root.rotation);
    model.root.visible = old.root.visible;
    old.root.removeFromParent();
    release(old);
    game.scene.add(model.root);
    this.model = model;
    this.laidT = 0;
    const metal = this.barda && this.barda.mat !== "ferro" ? MATS[this.barda.mat]?.color : undefined;
    if (metal !== undefined) paintBarding(model, metal);
  }

  dispose(): void {
    this.gone = true;
    for (const model of [this.figure, this.steed]) {
      if (!model) continue;
      model.root.removeFromParent();
      release(model);
    }
  }
}

/** A body in the colours of its kind, armed as its kind is. */
export function dressed({ bodies }: Game, type: string, def: CreatureDef, coat?: number): Model {
  const model = bodies.makeMonsterModel(def.model, def.scale || 1, type, coat);
  flagsOf(model.root).crowd = true;
  applyTint(model, def, bodies);
  const weapon = model.parts.handR && bodies.monsterWeapon[def.model];
  if (weapon) bodies.setHeld(model, weapon, def.model === "orc" && nativeRandom() < 0.5 ? "woodshield" : null);
  return model;
}

/** The pieces of a barding bear its name, or hang on something that does. */
function paintBarding(model: Model, color: number): void {
  eachMesh(model.root, (mesh: Mesh<BufferGeometry, MeshStandardMaterial>) => {
    if (!/barda/i.test(`${mesh.name} ${mesh.parent?.name}`)) return;
    const own = mesh.material.clone();
    own.color.setHex(color);
    const at = model.mats.indexOf(mesh.material);
    // A material of the model's own goes with its model.
    if (at < 0) model.mats.push(own);
    else {
      mesh.material.dispose();
      model.mats[at] = own;
    }
    mesh.material = own;
  });
}

/** Frees what is the model's alone: its materials and bones. Creatures of a kind share their shapes; people do not. */
export function release(model: Model): void {
  for (const material of model.mats) material.dispose();
  model.root.traverse((object) => {
    const mesh = object as Mesh;
    if (flagsOf(mesh).sewn) mesh.geometry.dispose();
    if ((mesh as SkinnedMesh).isSkinnedMesh) (mesh as SkinnedMesh).skeleton.dispose();
  });
  if (model.kind === "humanoid" && model.opts) (model.mesh as Mesh).geometry?.dispose();
}
