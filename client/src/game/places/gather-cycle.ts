/*
 * Settles one finished cycle of gathering. `endCycle` checks the load, draws success and lets the
 * skill learn; on success `harvest` picks the yield, `take` hands it to the player and reports it,
 * and `useNode` wears the node down. Work at water has no node, so its yield follows the place,
 * the skill and the fishing tier. Unless the node ran empty or the action was replaced, the same
 * action object starts over with a new duration.
 */
import { nowSeconds } from "../../base/clock";
import { tableOf } from "../../base/table";
import { DENIED, GAIN, GOLD } from "../../base/text-colors";
import { FAM_TIER, ITEMS, MATS, SAL_CINZA } from "../../data/index";
import { ISLAND, inIlha } from "../../island/rules/layout";
import { regionAt } from "../../world/terrain/frames";
import type { ResourceNode } from "../../world/types";
import type { Game } from "../game";
import {
  cropYield,
  herbYield,
  materialOf,
  materialQty,
  successChance,
  threshold,
  waterYield,
  type Yield,
} from "../rules/gather-yields";
import type { GatherAction } from "../types";

/** Chance that a rich vein gives the next better metal. */
const VEIN_LUCK = 0.15;

const FAILED = tableOf<string>()({
  lenhador: "Você não conseguiu cortar madeira útil.",
  mineracao: "Você não encontrou minério útil.",
  pesca: "O peixe escapou!",
  alquimia: "Você estragou a erva.",
  culinaria: "Os grãos se espalharam no chão.",
});

/** A cycle of work has ended: skill, luck and load decide what it brought. The order of the draws is fixed. */
export function endCycle(game: Game, action: GatherAction): void {
  // Too much load ends the work before anything is drawn, so the cycle gives neither goods nor
  // skill and the node keeps its charge.
  if (game.overweight() > 0) {
    game.ui.log("Você está carregando peso demais!", DENIED);
    game.cancelAction();
    return;
  }
  const node = action.kind === "node" ? (action.node as ResourceNode) : null;
  // Read before `gainSkill`, so the chance and the yield of this cycle both rest on the skill from
  // before the lesson.
  const skill = game.skill(action.skill);
  const fishTier = node ? 0 : game.fishTier();
  const { min, teaches } = threshold(node, fishTier);
  const success = Math.random() < successChance(skill, min);
  // With a minimum of 40, skill 35 passes 50 and skill 55 passes 55; a cycle that teaches nothing
  // passes the present skill.
  game.gainSkill(action.skill, teaches ? Math.max(skill, min + 10) : skill);
  if (action.water) game.sound.play(success ? "splash" : "plop", { at: action.water });

  if (!success) game.ui.log(FAILED[action.skill] ?? FAILED.alquimia, "#bbbbbb");
  else {
    take(game, action, node, harvest(game, action, node, skill, min, fishTier));
    // The charge is spent even when the main find could not be taken. An emptied node has already
    // cancelled the work, so no new cycle may start.
    if (node && useNode(game, node)) return;
  }
  // Somebody may have ended the work meanwhile: the pond rests, say.
  if (game.action !== action) return;
  action.t = 0;
  action.dur = game.gatherDur(action.skill, node);
  if (action.skill === "pesca") game.castLine(action);
}

function harvest(
  game: Game,
  action: GatherAction,
  node: ResourceNode | null,
  skill: number,
  min: number,
  fishTier: number,
): Yield {
  const material = materialOf(node);
  if (node && material)
    return node.kind === "tree"
      ? { id: material.raw, qty: materialQty(skill, min) }
      : ore(game, node, materialQty(skill, min), skill);
  if (node) return action.skill === "alquimia" ? herbYield(node.kind) : cropYield(node.kind);
  if (inIlha(action.water?.x ?? game.pos.x)) game.ilhaFishCaught();
  return waterYield(game.pos.x, game.pos.z, skill, fishTier);
}

function ore(game: Game, node: ResourceNode, qty: number, skill: number): Yield {
  const key = node.mat ?? "ferro";
  if (!node.rich) return { id: `minerio_${key}`, qty };
  // One tier above the vein's own metal; where the table has no such entry, no luck is drawn at
  // all.
  const better = FAM_TIER.metal?.[(MATS[key]?.tier ?? 1) + 1];
  const metal = better ? MATS[better] : undefined;
  // The best metal hides in lawless ground only.
  if (better && metal && (metal.tier < 5 || game.riskAt() === "semlei") && Math.random() < VEIN_LUCK)
    if (game.toolTier("mineracao") >= metal.tier && skill >= metal.min) {
      game.ui.log(`Um filão de ${metal.name} no veio rico!`, GOLD);
      return { id: `minerio_${better}`, qty: qty + 1 };
    }
  // Reached also when luck struck but tool or skill fell short: the vein's own metal, still with
  // one piece extra, so 3 become 4.
  return { id: `minerio_${key}`, qty: qty + 1 };
}

function take(game: Game, action: GatherAction, node: ResourceNode | null, found: Yield): void {
  const { id, qty, bonus, seeds } = found;
  if (bonus) game.addItem(bonus, 1);
  for (const seed of seeds ?? []) game.seedDrop(seed);
  if (found.rare ? game.receiveItem(id, qty) : game.addItem(id, qty)) {
    const name = ITEMS[id]?.name;
    game.ui.log(`Você obteve ${qty}x ${name}.`, GAIN);
    game.sound.play("pick");
    game.ui.floatText(game.headPos(), `+${qty} ${name}`, GAIN);
    if (action.skill !== "alquimia") game.tutEvent("gather", { id }, qty);
  }
  // The salt has its own draw, made only at rocks in the ash region, and comes even if the ore
  // could not be taken.
  if (node?.kind !== "rock" || regionAt(node.x)?.key !== "ash" || Math.random() >= SAL_CINZA) return;
  if (game.addItem("sal_cinza", 1)) game.ui.log(`Entre as pedras, você recolheu 1x ${ITEMS.sal_cinza?.name}.`, GAIN);
}

/** Uses a node up by one; true when it is empty and the work over. */
function useNode(game: Game, node: ResourceNode): boolean {
  const shared = !node.ilha && game.netHas("veios");
  if (shared) game.net?.send({ t: "gather", x: node.x, z: node.z, m: node.max });
  node.charges--;
  if (node.ilha) game.ilhaNodeUsed(node);
  if (node.charges > 0) return false;
  const rest = node.ilha ? ISLAND.noRespawnH * 3600 : 60 + Math.random() * 60;
  // A shared node never returns by the local clock; others rest 60 to 120 seconds, or the island's
  // own number of hours.
  node.respawn = shared ? Number.POSITIVE_INFINITY : nowSeconds() + rest;
  node.srvDep = shared;
  game.world.setNodeState(node, false);
  game.ui.log("O recurso se esgotou.", "#999999");
  game.cancelAction();
  return true;
}
