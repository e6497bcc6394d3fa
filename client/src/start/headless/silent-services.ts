import { Group, type Object3D } from "three";
import { Sound } from "../../audio/sound";
import type { Voice } from "../../audio/types";
import type { Bodies } from "../../game/types";
import type { Model, ModelOpts } from "../../models/types";
import type { Effects, ProjectileSpec } from "../../render/types";
import type { Hud } from "../../ui/types";

/** Services that show and play nothing, for a game without a page. What scenes want to know, they write down. */

type Silent<K extends string> = { [name in K]: (...args: unknown[]) => undefined };

const silent = <K extends string>(...names: K[]): Silent<K> =>
  Object.fromEntries(names.map((name) => [name, () => undefined])) as Silent<K>;

export interface RecordingHud extends Hud {
  /** Every log line so far, and the toasts. */
  lines: string[];
  toasts: string[];
  /** What the interact button says; null while it is hidden. */
  button: string | null;
  /** Crossings that cover the screen now. */
  covers: number;
}

export function recordingHud(): RecordingHud {
  const hud = {
    ...silent("attach", "update", "chatLine", "floatText", "setRisk", "setGhost", "hurtFlash", "setProgress"),
    ...silent("setWar", "kbUpd", "buildHotbar", "showPlacement", "setPlacementInfo", "openCraft", "openVendor"),
    ...silent("renderPanel", "refresh", "refreshSoon", "freshPanel", "tutRefresh"),
    lines: [] as string[],
    toasts: [] as string[],
    button: null as string | null,
    covers: 0,
    panelMode: null as string | null,
    panelArg: undefined as unknown,
    kbAttack: () => false,
    areaBanner: () => true,
    log(text: unknown): void {
      hud.lines.push(String(text));
    },
    toast(text: unknown): void {
      hud.toasts.push(String(text));
    },
    setInteract(label: string | null): void {
      hud.button = label;
    },
    openPanel(mode: string, arg?: unknown): void {
      hud.panelMode = mode;
      hud.panelArg = arg;
    },
    closePanel(): void {
      hud.panelMode = null;
      hud.panelArg = undefined;
    },
    showCrossing(): () => void {
      hud.covers++;
      return () => {
        hud.covers--;
      };
    },
  };
  return hud as unknown as RecordingHud;
}

/** Nothing is seen, but shots land, rings fill and delayed effects come: play depends on them. */
export function silentEffects(): Effects {
  let waiting: { t: number; done: () => void }[] = [];
  const after = (t: number, done: () => void): void => {
    waiting.push({ t, done });
  };
  const fx = {
    ...silent("emit", "slash", "shock", "flare", "decal", "killDecal", "castCircle", "flashLight", "setParticles"),
    ...silent("blood", "sparks", "dust", "impact", "deathFx", "converge", "stepFx", "statusFx", "ambient", "explode"),
    ...silent("burstFx", "healFx", "curseFx", "lightning", "pillar", "meteor", "specialFx"),
    fireField: () => [],
    after,
    groundRing(
      _x: number,
      _y: number,
      _z: number,
      _r: number,
      _color: unknown,
      dur: number,
      onDone?: () => void,
    ): void {
      if (onDone) after(dur, onDone);
    },
    projectile({ from, to, speed, onHit }: ProjectileSpec): void {
      const goal = () => (typeof to === "function" ? to() : to);
      const { x, y, z } = goal();
      const flight = Math.min(3, Math.hypot(x - from.x, y - from.y, z - from.z) / speed);
      if (onHit) after(flight, () => onHit(goal()));
    },
    update(dt: number): void {
      for (const task of waiting) task.t -= dt;
      const due = waiting.filter((task) => task.t <= 0);
      if (!due.length) return;
      waiting = waiting.filter((task) => task.t > 0);
      for (const task of due) task.done();
    },
  };
  return fx as unknown as Effects;
}

/** The real engine, which is silent where there is no audio. */
export class RecordingSound extends Sound {
  /** The last sounds that were asked for. */
  played: string[] = [];

  override play(...request: Parameters<Sound["play"]>): Voice | null {
    this.played.push(request[0]);
    if (this.played.length > 500) this.played.splice(0, 250);
    return super.play(...request);
  }
}

/** Bodies with a place and a size, and nothing to see. */
export function bareBodies(): Bodies {
  const model = (opts: ModelOpts, height: number): Model => ({
    root: new Group(),
    kind: "humanoid",
    mesh: new Group(),
    bones: {},
    mats: [],
    held: [],
    parts: {},
    height,
    w: 0,
    base: {},
    opts,
    rebuild: () => undefined,
  });
  return {
    ...silent("animate", "setHeld", "setHelm", "setChest", "setManto", "flash", "flashRim", "showInFront", "bleach"),
    monsterWeapon: {},
    makeHumanoid: (opts) => model(opts, 1.8),
    makeMonsterModel: (_key, scale = 1) => model({}, 1.6 * scale),
    makeRing: (): Object3D => new Group(),
  };
}
