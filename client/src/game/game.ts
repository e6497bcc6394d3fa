import { startFields } from "../base/install";
import { MARKED } from "../combat/rules/marked";
import type { PlayerTarget } from "../combat/types";
import type { Features } from "../start/types";
import { modelBodies } from "./bodies";
import type { GameFields } from "./fields";
import { normalizeState } from "./rules/normalize";
import type { GameOptions } from "./types";

/**
 * The one running game. It owns the character record, the hero's body, the creatures, people and corpses.
 * Its operations come in sets, one file each; `start/features` lists them and puts them on this class.
 */
export class Game {
  constructor(options: GameOptions) {
    startFields(this);
    Object.assign(this, options);
    this.net = options.net ?? null;
    this.bodies = options.bodies ?? modelBodies;
    this.state = normalizeState(options.state);

    this.debugMode = false;
    this.dbg = null;
    this.placePlayer(this.state.pos.x, this.state.pos.z);
    this.me = playerTarget(this);

    this.makeHero();
    this.restoreCorpse();
    this.makeHeroLights();
    // Whoever drives the game by script meets no marked creature by chance.
    this.markChance = typeof navigator !== "undefined" && navigator.webdriver ? 0 : MARKED.chance;

    this.areaInit();
    for (const zone of this.world.spawnZones) if (this.zoneLive(zone)) this.populate(zone);
    this.restorePets();
    this.restoreChests();
    this.spawnNPCs();
    if (this.state.ghost) this.setGhost(true, true);
    this.later(1.5, () => this.ilhaAviso());
    this.events = this.makeEvents();
    watchPage(this);
  }
}

export interface Game extends GameFields, Features {}

/** The player as creatures aim at him. Position, life and name are the game's own. */
const playerTarget = (game: Game): PlayerTarget => ({
  isPlayer: true,
  radius: 0.45,
  def: { level: 50, armor: 0 },
  status: {},
  get pos() {
    return game.pos;
  },
  get alive() {
    return !game.state.ghost && !(game.dyingT > 0);
  },
  get name() {
    return game.state.name;
  },
});

/** The page may go away at any time, and phones end a hidden one without a word. */
function watchPage(game: Game): void {
  if (typeof window === "undefined") return;
  addEventListener("pagehide", () => game.leavePage());
  document.addEventListener("visibilitychange", () => {
    if (document.hidden) game.leavePage();
  });
}
