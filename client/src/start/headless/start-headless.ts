import { Color, DirectionalLight, Fog, HemisphereLight, PerspectiveCamera, Scene } from "three";
import { newCharacter } from "../../game/rules/creation";
import { currentSaveSlot, setSaveSlot } from "../../game/rules/saves";
import type { CharacterState } from "../../game/types";
import type { Quality } from "../../render/types";
import { createGame } from "../features";
import { type FlatWorldOptions, flatWorld } from "./flat-world";
import { bareBodies, RecordingSound, recordingHud, silentEffects } from "./silent-services";

export interface HeadlessOptions extends FlatWorldOptions {
  /** The character; a new warrior unless given. Any record is made sound, as in the page. */
  state?: unknown;
  quality?: Quality;
  /** Takes the place of `Math.random` until `stop` is called. */
  random?: () => number;
  /** Chance of marked creatures; none unless given, so that scenes repeat. */
  markChance?: number;
}

/** Keeps what is stored for as long as the process lives. */
function memoryStorage(): Storage {
  const held = new Map<string, string>();
  return {
    get length() {
      return held.size;
    },
    key: (i) => [...held.keys()][i] ?? null,
    getItem: (key) => held.get(key) ?? null,
    setItem: (key, value) => void held.set(key, String(value)),
    removeItem: (key) => void held.delete(key),
    clear: () => held.clear(),
  };
}

/** A real game in Node: no page, no drawing, no files, no network. */
export function startHeadless(options: HeadlessOptions = {}) {
  if (typeof window === "undefined")
    Object.defineProperty(globalThis, "localStorage", { value: memoryStorage(), configurable: true, writable: true });
  setSaveSlot(currentSaveSlot());
  const { random } = Math;
  if (options.random) Math.random = options.random;

  const scene = new Scene();
  scene.background = new Color();
  scene.fog = new Fog(0);
  const hud = recordingHud();
  const fx = silentEffects();
  const sound = new RecordingSound();
  const world = flatWorld(options);
  const game = createGame({
    renderer: {},
    scene,
    camera: new PerspectiveCamera(),
    world,
    fx,
    sound,
    ui: hud,
    net: null,
    quality: options.quality ?? "medio",
    sun: new DirectionalLight(),
    hemi: new HemisphereLight(),
    state: (options.state ?? newCharacter("Aurora", "#2f6fd6", "#cfa386", "guerreiro")) as CharacterState,
    bodies: bareBodies(),
  });
  game.markChance = options.markChance ?? 0;
  hud.game = game;
  world.game = game;

  return {
    game,
    hud,
    fx,
    sound,
    world,
    /** Plays on for some seconds, in steps of a twentieth. */
    play(seconds: number, step = 0.05): void {
      for (let t = 0; t < seconds - 1e-9; t += step) {
        game.update(step);
        fx.update(step);
      }
    },
    stop(): void {
      Math.random = random;
    },
  };
}
