/*
 * Turns the state of play into what is seen: poses, positions, the target ring, sparks, and the
 * creatures' own updates. The steps lean on the order that `update.ts` gives them. `poseFlags`
 * fills `game.anim` before `poseHero` animates from it; `placeHero` writes the model's place and
 * heading, which `placeMount` then overrides for a rider and `ghostFloat` raises for a ghost.
 * `creatures` updates the list before `creaturesGone` takes out those marked as gone.
 */
import type { Mesh, MeshBasicMaterial, Object3D } from "three";
import { TAU } from "../../base/numbers";
import { tableOf } from "../../base/table";
import { crowdAround } from "../../combat/rules/crowd";
import type { Creature, CreatureContext } from "../../combat/types";
import { MATS } from "../../data/index";
import { riseToSeat, sitDown } from "../../models/riding";
import { havenAt } from "../../world/rules/law";
import type { ResourceNode, World } from "../../world/types";
import type { Game } from "../game";
import { hidesHead } from "../rules/hidden-head";
import type { FrameSteps } from "./frame";

/** The bodies: the hero's pose, his mount, his target, the creatures, what the dead leave, and people. */

/** The work that a skill shows. */
const WORK_ANIM = tableOf<string>()({
  lenhador: "chop",
  mineracao: "mine",
  pesca: "fish",
  alquimia: "herb",
  culinaria: "herb",
});

const SPIN_SECONDS = 0.45;
const PET_RING = 0x5aff7a;
const TAME_RING = 0xffd040;
const FOE_RING = 0xff3b3b;

/**
 * `anim.fishAt` points at this one record, which is refilled in place; its `y` stays 0 here.
 */
const _fish = { x: 0, y: 0, z: 0 };
/**
 * Refilled each frame and handed to every creature, so its values hold for the current frame
 * alone.
 */
const _context: CreatureContext = { T: 0, pets: [], all: [], safe: false };

export const actorSteps = {
  poseFlags(game, { dt }) {
    const { anim } = game;
    const walks = !!game.action?.walk;
    // An action that lets the hero walk counts as none here, so it sets no work pose.
    const action = walks ? null : game.action;
    game.fx.statusFx(game, dt);
    if (anim.cast && anim.cast > 0) anim.cast -= dt;
    anim.gather = !!action;
    // Digging is told by the action's kind and comes before its skill. A skill without an entry in
    // the table gives null.
    anim.work = !action ? null : action.kind === "dig" ? "dig" : (WORK_ANIM[action.skill] ?? null);
    anim.workDur = action?.dur ?? 0;
    anim.workT = action?.t ?? 0;
    anim.workAt = action?.blow ?? null;
    // `walk` has already written `anim.moving` in this frame; a sliding action overrules it, so
    // that the legs go although the stick rests.
    if (game.action?.slide) {
      anim.moving = true;
      anim.speedK = walks ? 0.6 : 0.4;
    }
    anim.fishAt = null;
    if (action?.skill === "pesca" && action.water) {
      _fish.x = action.water.x;
      _fish.z = action.water.z;
      anim.fishAt = _fish;
    }
    if (anim.craftT && anim.craftT > 0) anim.craftT -= dt;
    // The hurt pose ends while `hurtT` still has a quarter of a second to run; `hurtTimer` counts
    // it down later in the frame.
    anim.hurt = game.hurtT > 0.25;
    anim.dodge = !!game.dash;
    game.dodgeCD = Math.max(0, game.dodgeCD - dt);
    if (anim.drink) anim.drink = Math.max(0, anim.drink - dt);
    if (anim.loot) anim.loot = Math.max(0, anim.loot - dt);
    if (anim.block) anim.block = Math.max(0, anim.block - dt);
  },
  progressBar(game) {
    const bandage = game.bandage;
    // A bandage has the first claim on the bar. It is cleared only when no action, cast, taming or
    // stowing is under way, since clearing it then would wipe their progress.
    if (bandage) game.ui.setProgress(bandage.t / bandage.dur, "Bandagem…");
    else if (!game.action && !game.cast && !game.status.taming && !game.stow) game.ui.setProgress(null);
  },
  placeHero(game, { dt }) {
    let yaw = game.rotY;
    if (game.spinT > 0) {
      game.spinT -= dt;
      // The turn is added to the drawn yaw alone, and `game.rotY` keeps its heading. With 0.225 s
      // left of 0.45 the hero has made half a turn; near 0 it is a full one, so he ends where he
      // faced.
      yaw += (1 - game.spinT / SPIN_SECONDS) * TAU;
    }
    game.model.root.position.copy(game.pos);
    game.model.root.rotation.y = yaw;
  },
  placeMount(game, frame) {
    if (game.mount) placeMount(game, game.mount, frame.dt, frame.speed);
  },
  poseHero(game, { dt }) {
    game.bodies.animate(game.model, game.anim, dt);
    // The seat comes after `animate`, which poses the same model in the same frame.
    if (game.mount) sitDown(game.model, game.mount.model);
  },
  ghostFloat(game) {
    // `placeHero` copies the position afresh each frame, so this lift of 0.15 to 0.35 does not
    // pile up.
    if (game.state.ghost) game.model.root.position.y += 0.25 + Math.sin((game.anim.t ?? 0) * 2) * 0.1;
  },
  targetRing(game, { dt }) {
    const target = game.target;
    // A dead pet may stay the target, while any other dead creature is dropped. `showRing` reads
    // the target again below, so the ring vanishes in the same frame.
    if (target && ((!target.alive && !target.isPet) || target.mounted || target.pos.distanceTo(game.pos) > 30))
      game.target = null;
    showRing(game, dt);
  },
  serverCreatures(game) {
    // Runs before `creatures`, so the list is settled by the time it is updated. A lost connection
    // ends this mode.
    if (!game.mobsDivivi) return;
    if (!game.net?.connected) game.leaveMobsDivivi();
    else game.stashLocalWild();
  },
  creatures(game, { dt, T }) {
    const all = game.creatures;
    _context.T = T;
    _context.pets = game.pets;
    _context.all = crowdAround(game.pos, all);
    _context.safe = game.inTown() || havenAt(game.pos.x, game.pos.z) !== null;
    // The list may grow and shrink while it is walked.
    for (let i = 0; i < all.length; i++) all[i]?.update(dt, _context);
  },
  creaturesGone(game) {
    const all = game.creatures;
    // Walked from the end, so that a removal does not shift the entries still to come. A creature
    // must be both gone and more than 4 on its `deadT`; pets leave their own list as soon as they
    // are gone.
    for (let i = all.length - 1; i >= 0; i--) {
      const creature = all[i];
      if (!creature?.gone || creature.deadT <= 4) continue;
      creature.dispose();
      all.splice(i, 1);
    }
    if (game.pets.some(isGone)) game.pets = game.pets.filter((pet) => !isGone(pet));
  },
  coveredHero(game) {
    const { pos, camera, creatures } = game;
    // Starts false and is passed on even for a rider, so that mounting takes back what an earlier
    // frame had set.
    let covered = false;
    // Riders sit high, and their animals would stay behind.
    if (!game.mount)
      for (const { alive, figure, pos: at, side } of creatures)
        if (alive && figure?.root.visible && hidesHead(camera.position, pos, at, side, figure.height)) covered = true;
    game.bodies.showInFront(game.model, covered);
  },
  veinSparkle(game, { dt }) {
    // The chance grows with the frame's length, which keeps the pace at about six passes a second
    // at any usual frame rate. `sparkle` lets 0.35 of them through for each vein, so one nearby
    // shows about two sparks a second.
    if (Math.random() >= dt * 6) return;
    for (const node of game.world.nodes) if (node.rich && node.charges > 0) sparkle(game, node);
  },
  corpses(game, { dt, T }) {
    for (const corpse of game.corpses) {
      if (corpse.until < T) {
        game.removeCorpse(corpse);
        // The step ends after one removal instead of walking on through a list that may have
        // changed. Another expired corpse waits for the next frame.
        return;
      }
      // A corpse with neither gold nor items left does not glitter.
      if (!(corpse.gold > 0) && !corpse.items.length) continue;
      if (Math.random() >= dt * 3) continue;
      const { x, z } = corpse;
      if (Math.abs(x - game.pos.x) + Math.abs(z - game.pos.z) > 40) continue;
      const y = game.world.heightAt(x, z) + 0.5;
      game.fx.emit(x + spread(0.4), y, z + spread(0.4), 1, 0xffd76a, {
        speed: 0.2,
        up: 0.8,
        gravity: 0,
        life: 0.8,
        size: 0.12,
        hdr: 3,
      });
    }
  },
  otherPlayers(game, { dt }) {
    if (game.remotes.size) game.remotesTick(dt);
  },
  speechBubble(game, { dt }) {
    if (game.bubbleT > 0) game.bubbleT -= dt;
  },
} satisfies FrameSteps;

/**
 * An even spread between -r and r.
 */
const spread = (r: number): number => (Math.random() * 2 - 1) * r;

const isGone = (creature: Creature): boolean => !!creature.gone;

/**
 * Needs `placeHero` to have run: it replaces the rotation written there and then shifts the rider
 * on the seat. `wheelMount` has to come before `game.wheel` is read, so that yaw, lean and sit
 * belong to this frame.
 */
function placeMount(game: Game, mount: Creature, dt: number, speed: number): void {
  const { model, anim } = mount;
  const hero = game.anim;
  mount.pos.copy(game.pos);
  mount.rotY = game.rotY;
  model.root.position.copy(game.pos);
  game.wheelMount(dt);
  const { yaw, lean, sit } = game.wheel;
  // In the order YXZ the yaw is the outermost turn, so pitch and lean follow the animal's own axes
  // whichever way it faces.
  model.root.rotation.set(sit, yaw, lean, "YXZ");
  game.model.root.rotation.set(sit, yaw, lean, "YXZ");
  model.root.visible = true;
  anim.t = (anim.t ?? 0) + dt;
  anim.moving = hero.moving;
  anim.speedK = speed / 6;
  anim.tack = true;
  game.bodies.animate(model, anim, dt);
  riseToSeat(game.model, hero, model, mount.def.model);
  // The saddle goes with the lean of the back that bears it.
  const { position } = game.model.root;
  // The lean moves the seat sideways in proportion to its height. With a lean of 0.1 and a seat
  // 1.5 above the ground, `aside` is about -0.15; at yaw 0 all of it goes into x, and the two
  // lines below turn it with the animal.
  const aside = -Math.sin(lean) * (position.y - game.pos.y);
  position.x += aside * Math.cos(yaw);
  position.z -= aside * Math.sin(yaw);
}

function showRing(game: Game, dt: number): void {
  const { ring, target } = game;
  ring.visible = !!target;
  if (!target) return;
  const { x, y, z } = target.pos;
  // Compared before the position is overwritten. The slope takes four height lookups, so a target
  // that stands still keeps the tilt it has.
  const moved = ring.position.x !== x || ring.position.z !== z;
  ring.position.set(x, y + 0.06, z);
  ring.scale.setScalar(target.radius * 2 + 0.3);
  ring.rotation.y += dt;
  if (moved) layOnSlope(ring, game.world);
  const material = (ring as Mesh).material as MeshBasicMaterial | undefined;
  const tameable = !target.isRemote && target.def.tame && !target.aggressive;
  // A pet's colour wins over the others. Creatures of other players and aggressive ones show as
  // foes even if their kind can be tamed.
  material?.color?.setHex(target.isPet ? PET_RING : tameable ? TAME_RING : FOE_RING);
}

/** The ring turns on the slope, which would hide half of a level one. */
function layOnSlope({ position, rotation, scale }: Object3D, world: World): void {
  const { x, z } = position;
  // Heights are taken one `size` away on each side, so the run is twice that. With size 1 and a
  // rise of 0.4 from west to east, the tilt is atan2(0.4, 2), about 0.2 radians.
  const size = scale.x;
  const east = world.heightAt(x + size, z) - world.heightAt(x - size, z);
  const south = world.heightAt(x, z + size) - world.heightAt(x, z - size);
  // In the order ZXY the spin about y is applied first, within the ring's own plane, and the tilt
  // after it. `rotation.y` is passed through, so the spin goes on unbroken.
  rotation.set(-Math.atan2(south, 2 * size), rotation.y, Math.atan2(east, 2 * size), "ZXY");
}

function sparkle(game: Game, node: ResourceNode): void {
  // The distance is the sum of both axes, which is cheaper than a root and reaches less far on the
  // diagonal.
  if (Math.abs(node.x - game.pos.x) + Math.abs(node.z - game.pos.z) > 45 || Math.random() >= 0.35) return;
  const color = MATS[node.mat ?? "ferro"]?.color ?? 0xffffff;
  game.fx.emit(node.x + spread(0.6), node.y + 0.3 + Math.random() * 0.8, node.z + spread(0.6), 1, color, {
    speed: 0.3,
    up: 0.6,
    gravity: 0,
    life: 0.9,
    size: 0.16,
    hdr: 4,
  });
}
