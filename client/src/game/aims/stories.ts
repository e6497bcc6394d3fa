import { groundDist } from "../../base/distance";
import { feature } from "../../base/feature";
import { isRecord } from "../../base/loose";
import { GOLD, NEWS, QUIET, REFUSAL } from "../../base/text-colors";
import { openAreas, zoneArea } from "../../world/rules/areas";
import type { SpawnZone } from "../../world/types";
import type { Game } from "../game";
import { prizeText } from "../rules/aims/contract-rules";
import { nearestWild } from "../rules/aims/nearest";
import {
  CHAIN_COOLDOWN,
  CHAINS,
  type ChainDef,
  type ChainStep,
  chainStepText,
  stepPlace,
  storyRegionAt,
} from "../rules/aims/stories";
import { cleanChains } from "../rules/aims/story-record";
import { renown } from "../rules/renown";
import type { ChainState, GroundPoint } from "../types";

const NOTE = "#e8d49a";

/** Seconds between two looks at where the player stands. */
const LOOK_PERIOD = 0.5;
/** The chest of a story rises when the player comes this near, m. */
const CHEST_REACH = 6;
/** A target within this distance is pointed at itself, and not at its home, m. */
const SIGHT = 60;

/** One story at a time, outside the contracts: hunts, places and a guarded chest. */
export const storyOps = feature({
  /** Seconds until the next look at the story's place. */
  chainT: 0,

  cadeias(): ChainState {
    const { state } = this;
    if (!isRecord(state.cadeias?.done)) state.cadeias = cleanChains(state.cadeias);
    return state.cadeias;
  },

  chainCur(): ChainState["cur"] {
    const { cur } = this.cadeias();
    return cur && CHAINS[cur.id] ? cur : null;
  },

  chainStep(): ChainStep | null {
    const cur = this.chainCur();
    return (cur && CHAINS[cur.id]?.steps[cur.step]) ?? null;
  },

  /** What the player may begin now. */
  chainOffers(): string[] {
    const { cur, cd } = this.cadeias();
    const tier = this.questTier("kill");
    const open = openAreas();
    return Object.entries(CHAINS)
      .filter(
        ([id, chain]) =>
          chain.tier <= tier && open.has(chain.region) && !((cd[id] ?? 0) > (this.state.playT ?? 0)) && cur?.id !== id,
      )
      .map(([id]) => id);
  },

  chainStart(id: string): boolean {
    const { ui } = this;
    const chain = CHAINS[id];
    if (!chain || !this.chainOffers().includes(id)) {
      ui.log("Essa história não está disponível agora.", REFUSAL);
      return false;
    }
    const running = CHAINS[this.chainCur()?.id ?? ""];
    if (running) {
      ui.log(`Você já segue "${running.name}". Conclua ou desista dela antes.`, REFUSAL);
      return false;
    }
    this.cadeias().cur = { id, step: 0, n: 0 };
    const first = chain.steps[0]!;
    ui.log(`História aceita: ${chain.name}. ${first.title}: ${first.txt}`, NEWS, true);
    this.sound.play("page");
    showAnew(this);
    return true;
  },

  chainDrop(): boolean {
    const chain = CHAINS[this.chainCur()?.id ?? ""];
    if (!chain) return false;
    this.cadeias().cur = null;
    this.tutTarget = null;
    this.ui.log(`Você desistiu da história "${chain.name}". A Maura volta a oferecê-la mais tarde.`, QUIET);
    showAnew(this);
    return true;
  },

  /** Counts a kill in the story's region; the player may stand there, or his victim. */
  chainKill({ type, pos }: { type: string; pos?: { x: number } }): boolean {
    const cur = this.chainCur();
    const step = this.chainStep();
    const chain = CHAINS[cur?.id ?? ""];
    if (!cur || !chain || step?.kind !== "kill" || !step.targets.includes(type)) return false;
    const here = [pos?.x ?? this.pos.x, this.pos.x].map(storyRegionAt);
    if (!here.includes(chain.region)) return false;
    cur.n = Math.min(step.n, cur.n + 1);
    if (cur.n >= step.n) this.chainAdvance();
    else {
      this.ui.log(`${chain.name}: ${cur.n}/${step.n}`, NOTE);
      this.ui.tutRefresh();
    }
    return true;
  },

  chainAdvance(): void {
    const cur = this.chainCur();
    const chain = CHAINS[cur?.id ?? ""];
    if (!cur || !chain) return;
    cur.step++;
    cur.n = 0;
    const step = chain.steps[cur.step];
    if (!step) {
      this.chainFinish(cur.id, chain);
      return;
    }
    this.ui.log(`${chain.name} — ${step.title}: ${step.txt}`, NEWS, true);
    this.ui.toast(`${chain.name}: passo ${cur.step + 1}/${chain.steps.length}`);
    this.sound.play("page");
    showAnew(this);
  },

  chainFinish(id: string, { name, reward }: ChainDef): void {
    const { state, ui } = this;
    const log = this.cadeias();
    log.cur = null;
    log.done[id] = (log.done[id] ?? 0) + 1;
    log.cd[id] = (state.playT ?? 0) + CHAIN_COOLDOWN;
    this.tutTarget = null;
    this.earn(reward.gold);
    state.fame = renown(state.fame + reward.fame);
    state.karma = renown(state.karma + reward.karma);
    if (reward.item) this.receiveItem(...reward.item);
    const prizes = `${reward.gold} de ouro, ${reward.fame} de fama${prizeText(reward.item, ", ")}`;
    ui.log(`História concluída: ${name} (+${prizes}).`, GOLD);
    ui.toast(`História concluída: ${name}`);
    this.sound.play("skill");
    showAnew(this);
    ui.refresh();
  },

  /** Whoever reaches the place of a step is a step further. */
  chainTick(dt: number): void {
    this.chainT -= dt;
    if (this.chainT > 0) return;
    this.chainT = LOOK_PERIOD;
    const step = this.chainStep();
    const place = stepPlace(step);
    if (!step || !place || step.kind === "kill" || this.state.ghost) return;
    const far = groundDist(place, this.pos);
    if (step.kind === "go" && far <= step.r) {
      // The places are feminine: "a" and their article become one word.
      this.ui.log(`Você chegou a ${step.place}.`.replace(" a a ", " à "), NOTE);
      this.chainAdvance();
    } else if (step.kind === "chest" && far <= CHEST_REACH) {
      const story = CHAINS[this.chainCur()?.id ?? ""]?.name;
      this.treasureChest(place.x, place.z, step.tier, `${step.title} (${story})`, step.guards);
      this.chainAdvance();
    }
  },

  /** Where the arrow points. */
  chainTarget(): GroundPoint | null {
    const step = this.chainStep();
    if (step?.kind !== "kill") return stepPlace(step);
    return nearestWild(this, step.targets, SIGHT) ?? this.chainZone(step);
  },

  /** The nearest home of a step's targets in the story's region: one where somebody is in, when there is any. */
  chainZone(given?: ChainStep | null): GroundPoint | null {
    const step = given ?? this.chainStep();
    const region = CHAINS[this.chainCur()?.id ?? ""]?.region;
    if (step?.kind !== "kill") return null;
    const homes = this.world.spawnZones.filter((zone) => step.targets.includes(zone.type) && zoneArea(zone) === region);
    const lived = new Set<SpawnZone | null | undefined>();
    for (const creature of this.creatures) if (creature.alive) lived.add(creature.zone);
    const inhabited = homes.filter((zone) => lived.has(zone));
    let best: SpawnZone | null = null;
    let near = Number.POSITIVE_INFINITY;
    for (const zone of inhabited.length ? inhabited : homes) {
      const far = groundDist(zone, this.pos);
      if (far >= near) continue;
      near = far;
      best = zone;
    }
    return best && { x: best.x, z: best.z };
  },

  chainText(): string {
    const step = this.chainStep();
    return step ? `${step.title}: ${chainStepText(step, this.chainCur()?.n)}` : "";
  },
});

/** A story took a turn: the arrow looks for its target at once, and nothing of it is lost. */
function showAnew(game: Game): void {
  game.tutTargetT = 0;
  game.save();
  game.ui.tutRefresh();
}
