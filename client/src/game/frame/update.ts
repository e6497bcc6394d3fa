import { feature } from "../../base/feature";
import type { Game } from "../game";
import { actorSteps } from "./actors";
import { type FrameStep, type FrameSteps, frame } from "./frame";
import { surroundingSteps } from "./surroundings";
import { timerSteps } from "./timers";
import { walkingSteps } from "./walking";

/** Steps that are more than one operation of a feature. */
const PIECES = {
  crossing: (game) => game.areaTick(),
  ...timerSteps,
  ...walkingSteps,
  ...actorSteps,
  ...surroundingSteps,
} satisfies FrameSteps;

/** Operations that only want to know how much time has passed. */
type Tick = { [Name in keyof Game]: Game[Name] extends (dt: number) => unknown ? Name : never }[keyof Game];

/** A frame of play, in its order: later steps read what earlier ones wrote. A profile reads like this list. */
const ORDER: readonly (keyof typeof PIECES | Tick)[] = [
  "crossing", // between two areas nothing else happens

  // What merely runs out.
  "clocks",
  "cooldowns",
  "foodHealing",
  "mealTime",
  "combatTimers",
  "deathFall",
  "statusTimers",
  "torch",
  "spCDTick",
  "criminalTime",
  "murderCounts",
  "guardCheck",
  "invisibility",
  "buffs",
  "poison",
  "lava",
  "regeneration",

  // The player's own movement, and the blow that it may carry.
  "walkInput",
  "walkSpeed",
  "walk",
  "bodies",
  "newcomer",
  "travelTick",
  "ilhaTick",
  "ilhaFarmTick",
  "footing",
  "chargeTick",
  "attackTick",
  "swing",

  // What he is about.
  "poseFlags",
  "warTick",
  "trailTick",
  "packTick",
  "actionTick",
  "castTick",
  "bandageTick",
  "tameTick",
  "stowTick",
  "fieldsTick",
  "timersTick",
  "questsTick",
  "tutTick",
  "chainTick",
  "treasureTick",
  "progressBar",

  // Bodies.
  "placeHero",
  "placeMount",
  "poseHero",
  "ghostFloat",
  "targetRing",
  "serverCreatures",
  "creatures",
  "autoCorpseTick",
  "creaturesGone",
  "coveredHero",
  "veinSparkle",
  "corpses",
  "updateNPCs",
  "npcIconTick",
  "otherPlayers",
  "speechBubble",

  // The place, and what is kept.
  "surroundings",
  "dayAndSky",
  "music",
  "hurtTimer",
  "footsteps",
  "placementTick",
  "updateCamera",
  "stateStream",
  "saveTick",
];

const isPiece = (name: string): name is keyof typeof PIECES => Object.hasOwn(PIECES, name);

export const FRAME: FrameStep[] = ORDER.map((name) => ({
  name,
  run: isPiece(name) ? (PIECES as FrameSteps)[name]! : (game, { dt }) => void game[name](dt),
}));

export const updateOps = feature({
  /** One frame of all play. `dt` in seconds. */
  update(dt: number): void {
    frame.dt = dt;
    for (const step of FRAME) if (step.run(this, frame) === true) return;
  },
});
