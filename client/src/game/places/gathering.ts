import { feature } from "../../base/feature";
import { turnBetween } from "../../base/numbers";
import { DENIED, GAIN, REFUSAL } from "../../base/text-colors";
import { o, um } from "../../data/grammar";
import { FISH_CAP, ITEMS, itemTier, SKILLS, skillTier } from "../../data/index";
import { nameOfItem } from "../../data/names";
import type { MaterialDef } from "../../data/types";
import { inIlha } from "../../island/rules/layout";
import { regionAt } from "../../world/terrain/frames";
import type { GroundPoint, ResourceNode } from "../../world/types";
import type { Game } from "../game";
import { cycleSeconds, GATHER_TOOLS, materialOf, rollFishTier, skillOfNode } from "../rules/gather-yields";
import type { GatherAction } from "../types";
import { endCycle } from "./gather-cycle";
import { slipPast } from "./movement";
import { blowHeight, rockSpot } from "./rock-spot";
import { trunkSpot } from "./trunk-spot";

/** Work on a tree, a rock, a herb or the water, in cycles until it ends; and digging. */

const DIG_SECONDS = 4;
/** The pick comes down soon after. */
const SLIDES = 0.8;
/** Whoever has further to his place, in metres, walks there before he begins: so fast, and no longer than these seconds. */
const GLIDES = 1.2;
const WALKS = 3.2;
const PATIENCE = 2;
/** Whoever gets no further than this part of a step is held up. So many times a second he looks for another way. */
const HELD_UP = 0.3;
const LOOKS = 8;

export const gatheringOps = feature({
  action: null as GatherAction | null,

  startGathering(node: ResourceNode): void {
    const skill = skillOfNode(node);
    const material = materialOf(node);
    if (material && !canWork(this, skill, material)) return;
    this.faceTo(node);
    begin(this, { kind: "node", node, water: null, skill, t: 0, dur: 0, tick: 0, slide: null });
  },

  startFishing(x: number, z: number): void {
    this.faceTo({ x, z });
    if (inIlha(x) && this.ilhaFishLeft() <= 0) {
      this.ui.log("A lagoa não dá mais peixe por agora: ela descansa 6 h.", "#c0c0c0");
      return;
    }
    begin(this, { kind: "water", node: null, water: { x, z }, skill: "pesca", t: 0, dur: 0, tick: 0, slide: null });
  },

  startDigging(idx: number): void {
    if (!this.toolTier("mineracao")) {
      this.ui.log("Você precisa de uma picareta para cavar.", DENIED);
      return;
    }
    this.leaveMount();
    const { x, y, z } = this.pos;
    this.action = { kind: "dig", idx, skill: "mineracao", t: 0, dur: DIG_SECONDS, tick: 0, node: { x, y, z } };
    this.refreshEquipVisual();
  },

  cancelAction(): void {
    if (!this.action) return;
    this.action = null;
    this.ui.setProgress(null);
    this.refreshEquipVisual();
  },

  actionTick(dt: number): void {
    const action = this.action;
    if (!action) return;
    if (action.walk) {
      walkThere(this, action, dt);
      return;
    }
    action.t += dt;
    action.tick = (action.tick ?? 0) + dt;
    if (action.slide) slide(this, action, dt);
    this.ui.setProgress(action.t / action.dur, progressText(action));
    if (strikes(this, action)) strike(this, action);
    if (action.t < action.dur) return;
    if (action.kind !== "dig") {
      endCycle(this, action);
      return;
    }
    this.cancelAction();
    this.spawnTreasure(this.nearTreasure());
  },

  /** The line flies out and the float falls. */
  castLine(action: GatherAction): void {
    this.sound.play("cast_line");
    this.sound.play("plop", { at: action.water ?? null, delay: 0.55, vol: 0.8 });
  },

  /** Best tier of a kind of tool in the bag or in hand; 0 without one. */
  toolTier(kind: string): number {
    const tierOf = (id?: string): number => {
      const item = id === undefined ? undefined : ITEMS[id];
      return item?.tool === kind ? (item.tier ?? 1) : 0;
    };
    let best = tierOf(this.state.equip.weapon?.id);
    for (const entry of this.state.inv) best = Math.max(best, tierOf(entry.id));
    return best;
  },

  /** Tier of the best blade for skinning; 0 without one. */
  bladeTier(): number {
    const weapon = this.state.equip.weapon;
    const skill = weapon && ITEMS[weapon.id]?.skill;
    let best = weapon && (skill === "espadas" || skill === "esgrima") ? itemTier(weapon) : 0;
    for (const entry of this.state.inv)
      if (entry.id === "adaga" || ITEMS[entry.id]?.tool === "alfaiataria") best = Math.max(best, itemTier(entry));
    return best;
  },

  /** Tier of the next fish, as rod, skill and water allow. */
  fishTier(): number {
    const cap = FISH_CAP[regionAt(this.pos.x)?.key ?? "outras"] ?? FISH_CAP.outras;
    return rollFishTier(Math.min(this.toolTier("pesca") || 1, skillTier(this.skill("pesca")), cap));
  },

  gatherDur(skill: string, node: ResourceNode | null = null): number {
    return cycleSeconds(skill, node, this.toolTier(skill));
  },

  seedDrop(seed: string): void {
    if (this.addItem(seed, 1)) this.ui.log(`Junto, você achou 1x ${nameOfItem(seed)}.`, GAIN);
  },
});

/** Whether skill and tool are up to a wood or metal; says why not. */
function canWork(game: Game, skill: string, material: MaterialDef): boolean {
  const { min, name, tier } = material;
  if (game.skill(skill) < min) {
    const verb = skill === "lenhador" ? "cortar" : "extrair";
    game.ui.log(
      `Você precisa de ${min} em ${SKILLS[skill]?.name} para ${verb} ${name.toLowerCase()} (T${tier}).`,
      REFUSAL,
    );
    return false;
  }
  const tool = game.toolTier(skill);
  if (!tool || tool >= tier) return true;
  const [base = ""] = nameOfItem(GATHER_TOOLS[skill] ?? "")
    .toLowerCase()
    .split(" ");
  game.ui.log(`${name} é T${tier}: sua ferramenta é T${tool}. Use ${um(base)} ${base} T${tier} ou melhor.`, REFUSAL);
  return false;
}

function begin(game: Game, action: GatherAction): void {
  const base = GATHER_TOOLS[action.skill];
  if (base && !game.toolTier(action.skill)) {
    game.ui.log(`Você precisa de: ${nameOfItem(base)} (vendid${o(nameOfItem(base))} pelo mercador).`, DENIED);
    return;
  }
  game.leaveMount();
  game.breakHide();
  const node = action.kind === "node" ? (action.node as ResourceNode) : null;
  action.dur = game.gatherDur(action.skill, node);
  action.slide = node && spotAt(game, node);
  action.blow = node?.kind === "rock" ? blowHeight(game, node, action.slide ?? game.pos) : null;
  action.walk = wayTo(game, action.slide) > GLIDES ? PATIENCE : 0;
  game.action = action;
  if (action.skill === "pesca") game.castLine(action);
  game.refreshEquipVisual();
  game.netFx({ k: "g" });
}

/** Where the tool meets what is worked on, when the player does not stand well. */
function spotAt(game: Game, node: ResourceNode): GroundPoint | null {
  if (node.kind === "rock") return rockSpot(game, node);
  return node.kind === "tree" ? trunkSpot(game, node) : null;
}

const wayTo = ({ pos }: Game, goal: GroundPoint | null): number =>
  goal ? Math.hypot(goal.x - pos.x, goal.z - pos.z) : 0;

/** Goes to where the rock or the trunk can be reached. */
function walkThere(game: Game, action: GatherAction, dt: number): void {
  const { pos } = game;
  const goal = action.slide ?? pos;
  const far = wayTo(game, goal);
  action.walk = Math.max(0, (action.walk ?? 0) - dt);
  if (far > 0.05 && action.walk) {
    const step = Math.min(far, WALKS * dt) / far;
    const [dx, dz] = [(goal.x - pos.x) * step, (goal.z - pos.z) * step];
    const { x, z } = pos;
    game.tryMove(dx, dz);
    slipPast(game, x, z, dx, dz);
    game.rotY += turnBetween(game.rotY, Math.atan2(dx, dz)) * Math.min(1, 14 * dt);
    // A slope or another rock holds him up: from here there may be another way.
    const looks = Math.floor(LOOKS * action.walk) < Math.floor(LOOKS * (action.walk + dt));
    if (looks && Math.hypot(pos.x - x, pos.z - z) < HELD_UP * WALKS * dt)
      action.slide = spotAt(game, action.node as ResourceNode);
    return;
  }
  action.walk = 0;
  action.slide = null;
  if (!action.node) return;
  game.faceTo(action.node);
  // Something may have held him up.
  if (far > 0.1) action.blow = blowHeight(game, action.node, pos);
}

function slide(game: Game, action: GatherAction, dt: number): void {
  const goal = action.slide;
  if (!goal) return;
  const dx = goal.x - game.pos.x;
  const dz = goal.z - game.pos.z;
  const far = Math.hypot(dx, dz);
  if (far < 0.01 || action.t > SLIDES) {
    action.slide = null;
    // Something may have held him up.
    if (far > 0.1 && action.node) action.blow = blowHeight(game, action.node, game.pos);
    return;
  }
  const step = Math.min(far, 2.5 * dt) / far;
  game.pos.x += dx * step;
  game.pos.z += dz * step;
  game.world.grid.resolve(game.pos, 0.4);
  if (action.node) game.faceTo(action.node);
}

function progressText({ kind, skill }: GatherAction): string {
  if (kind === "dig") return "Cavando…";
  if (skill === "pesca") return "Pescando…";
  if (skill === "lenhador") return "Cortando…";
  return skill === "mineracao" ? "Minerando…" : "Colhendo…";
}

/** A loaded body says itself when its pick strikes; others strike in time. */
function strikes(game: Game, action: GatherAction): boolean {
  const { model } = game;
  if (action.skill === "mineracao" && model.rig && model.work === (action.kind === "dig" ? "dig" : "mine"))
    return !!model.workHit;
  return (action.tick ?? 0) > 0.45;
}

function strike(game: Game, action: GatherAction): void {
  action.tick = 0;
  game.model.workHit = false;
  const { fx, sound, pos, model } = game;
  const { node, water } = action;
  if (action.kind === "dig") {
    sound.play("dig");
    fx.emit(pos.x + Math.sin(game.rotY), pos.y + 0.2, pos.z + Math.cos(game.rotY), 8, 0x6a5030, {
      blend: "normal",
      speed: 2.5,
      up: 2.5,
      life: 0.6,
      size: 0.18,
      size1: 0.1,
      hdr: 1,
    });
  } else if (action.skill === "mineracao") {
    sound.play("mine");
    const at = model.rig ? model.workHitPos : undefined;
    if (at) fx.sparks(at.x, at.y, at.z, 8);
    else if (node) fx.sparks(node.x, node.y + 0.6, node.z, 8);
  } else if (action.skill === "lenhador") {
    sound.play("chop");
    if (node) fx.emit(node.x, node.y + 1.2, node.z, 6, 0xc89a5a, { speed: 2.5, life: 0.5 });
  } else if (action.skill === "pesca" && water && action.t > 1 && Math.random() < 0.5) {
    fx.emit(water.x, 0.1, water.z, 5, 0x9fd8ff, { speed: 1.2, up: 2, life: 0.5 });
    sound.play("plop", { at: water, vol: 0.45, rate: 1.3 });
  }
}
