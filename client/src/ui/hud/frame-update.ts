import type { Camera } from "three";
import { isHeroine, playerTitle } from "../../data/hero/skills";
import type { Game } from "../../game/types";
import { ICONS } from "../icons/icon-set";
import { hudFeature } from "./feature";
import type { Hud } from "./hud";
import { percent, writeClass, writeFigure, writeOwnClass, writeStyle, writeText } from "./writer";

/** Seconds between two drawings of what need not move with every frame. */
const PARTY_PERIOD = 0.25;
const MINIMAP_PERIOD = 0.15;
const OBJECTIVE_PERIOD = 0.5;
/** How long a shown area banner gives way to a fight, ms. */
const BANNER_WATCH = 2000;

const POTIONS = ["pocao_vida", "pocao_vida_maior"];

const twoDigits = (n: number): string => String(n).padStart(2, "0");
const clockText = (minutes: number): string => `${twoDigits(Math.floor(minutes / 60))}:${twoDigits(minutes % 60)}`;

interface Bar extends HTMLElement {
  _value?: number;
  _max?: number;
}

function drawBar(bar: Bar, value: number, max: number): void {
  if (bar._value === value && bar._max === max) return;
  bar._value = value;
  bar._max = max;
  writeStyle(bar.firstElementChild as HTMLElement, "width", percent(value / max));
  writeText(bar.lastElementChild as HTMLElement, `${Math.max(0, Math.round(value))}/${max}`);
}

/** Runs one of the HUD's timers down, and starts it again once it has run out. */
function isDue(hud: Hud, timer: "partyT" | "mmT" | "tutT", period: number, dt: number): boolean {
  hud[timer] -= dt;
  if (hud[timer] > 0) return false;
  hud[timer] = period;
  return true;
}

export const frameUpdateOps = hudFeature({
  /** Shows the game's state. Every frame, after the picture was drawn. */
  update(dt: number, camera: Camera): void {
    const { game } = this;
    if (!game) return;
    this.drawCharacter(game);
    this.drawTarget(game);
    if (isDue(this, "partyT", PARTY_PERIOD, dt)) this.updateParty();
    this.drawInfo(game);
    this.updateHotbar(game);
    this.drawStatusRow(game);
    if (this.panelMode === "inv") {
      this.uiR?.update(dt);
      this.drawVitals(game);
    } else if (this.panelMode === "pets") this.drawPets(game);
    if (isDue(this, "mmT", MINIMAP_PERIOD, dt)) this.refreshMinimap(game);
    if (isDue(this, "tutT", OBJECTIVE_PERIOD, dt)) {
      this.tutRefresh();
      this.lookForGoal(game);
    }
    // "g": a step of the guide, "c": a step of a story. Both point the way.
    if (this._tutKey?.[0] === "g" || this._tutKey?.[0] === "c") this.tutArrow(game);
    this.watchBanner(game);
    this.drawGhostArrow(game);
    this.drawLabels(game, camera);
    this.updatePlate(game, camera);
    this.moveFloats(dt, camera);
  },

  drawCharacter(game: Game): void {
    const { state } = game;
    const { hp, mp, st, prank, med } = this.el;
    drawBar(hp, state.hp, game.maxHp);
    drawBar(mp, state.mana, game.maxMana);
    drawBar(st, state.stam, game.maxStam);
    writeOwnClass(hp, "low", !state.ghost && state.hp < game.maxHp * 0.3);
    writeText(prank, playerTitle(state.skills, isHeroine(state)));
    const meditating = !!game.meditating;
    writeOwnClass(med, "on", meditating);
    writeOwnClass(med, "need", !meditating && !state.ghost && state.mana < game.maxMana * 0.45);
  },

  drawTarget(game: Game): void {
    const frame = this.el.tframe;
    const { target } = game;
    writeClass(frame, "hidden", !target?.alive);
    if (!target?.alive) return;
    const tame = "def" in target ? (target.def as { tame?: { min: number } | null })?.tame : null;
    const note = target.isPet ? " (seu)" : tame ? ` · domar ${tame.min}` : "";
    writeText(frame.firstElementChild as HTMLElement, target.name + note);
    writeStyle(frame.lastElementChild?.firstElementChild as HTMLElement, "width", percent(target.hp / target.maxHp));
  },

  /** Clock, gold and potions. */
  drawInfo(game: Game): void {
    const { clock, gold, potion } = this.el;
    writeFigure(clock.lastElementChild as HTMLElement, Math.floor(game.state.dayTime * 24 * 60), clockText);
    const night = game.isNight();
    if (night !== this._night) {
      this._night = night;
      (clock.firstElementChild as HTMLElement).innerHTML = night ? ICONS.moon : ICONS.sun;
      clock.classList.toggle("night", night);
    }
    writeFigure(gold.lastElementChild as HTMLElement, game.state.gold);
    let potions = 0;
    for (const id of POTIONS) potions += game.countItem(id);
    writeFigure(potion.querySelector(".hbl") as HTMLElement, potions);
    writeOwnClass(potion, "dis", potions === 0 || game.potionCD > 0);
  },

  /** A fight that begins right after the banner came takes it down. */
  watchBanner(game: Game): void {
    if (!this._bannerT) return;
    if (performance.now() - this._bannerT > BANNER_WATCH) {
      this._bannerT = 0;
    } else if (game.inCombatT > 0 || game.target?.alive) {
      this._bannerT = 0;
      this.el.banner.classList.remove("show");
    }
  },

  /** Shows a ghost the way to the nearest shrine. The camera never turns, so the world's direction is the screen's. */
  drawGhostArrow(game: Game): void {
    if (!game.state.ghost) return;
    const arrow = this.el.ghostarrow;
    let nearest = Number.POSITIVE_INFINITY;
    let angle = 0;
    for (const station of game.world.stations) {
      if (station.id !== "santuario") continue;
      const dx = station.x - game.pos.x;
      const dz = station.z - game.pos.z;
      const distance = dx * dx + dz * dz;
      if (distance >= nearest) continue;
      nearest = distance;
      angle = Math.atan2(dz, dx);
    }
    writeClass(arrow, "hidden", nearest === Number.POSITIVE_INFINITY);
    writeStyle(arrow, "transform", `rotate(${angle.toFixed(2)}rad) translateX(90px)`);
  },
});
