import type { Vector3 } from "three";
import type { ItemStack } from "../data/types";
import type { CharacterBuild, CharacterState, Look } from "../game/types";
import type { ModelOpts } from "../models/types";
import type { Hud as PageHud } from "./hud/hud";

/** What other floors may know of the interface. Everything here is type only: the game never imports a page. */

/** The panels of the one modal window. Each row of `panels/modes.ts` builds one. */
export type PanelMode =
  | "inv"
  | "skills"
  | "craft"
  | "vendor"
  | "book"
  | "pets"
  | "quests"
  | "trade"
  | "gift"
  | "loot"
  | "bank"
  | "barco"
  | "ilha"
  | "cova"
  | "curral"
  | "lote"
  | "hotbar"
  | "diario"
  | "cadeia"
  | "consign"
  | "mail"
  | "company"
  | "young"
  | "viagem"
  | "cripta"
  | "masmorra"
  | "settings"
  | "honor"
  | "chat"
  | "mundi"
  | "map";

/** A station, vendor, corpse, creature or player id, a slot or pen number (0 counts), a quay or post key. */
export type PanelArg = string | number;

/** A text that rises from a point of the world and fades. */
export interface FloatingText {
  el: HTMLElement;
  pos: Vector3;
  /** Age in seconds. */
  t: number;
  /** Sideways drift, px per second. */
  dx: number;
  /** How much larger than usual it is written: a number grows with the blow. */
  size: number;
  /** Half its height and, roughly, half its width, px. */
  half: number;
  halfWidth: number;
  /** How far it was lifted over a name tag, px; set on its first frame. */
  lift?: number;
  /** How far it was moved aside, px, to keep clear of other texts and of names. */
  aside: number;
  /** To which side it goes round names: -1, 1, or 0 before it met one. */
  way: number;
  /** Its middle on the page in the last frame. */
  x: number;
  y: number;
}

/** What a drag began on. A bag entry is remembered by its stack: its index may change under the finger. */
export type DragSource =
  | { from: "bag"; stack: ItemStack }
  | { from: "equip"; slot: string; id: string }
  | { from: "spell"; id: string }
  | { from: "skill"; id: string };

export interface Drag {
  source: DragSource;
  /** Press point, page px. */
  x: number;
  y: number;
  /** When, in ms of the page's clock. */
  time: number;
  pointerId: number;
  /** False until the pointer moved far enough: until then it is a tap. */
  started: boolean;
  ghost: HTMLElement | null;
  /** The bag slot or hotbar button that is marked as target. */
  over: HTMLElement | null;
}

/** The page elements the HUD writes, by their short names. */
export interface HudElements {
  pname: HTMLElement;
  prank: HTMLElement;
  med: HTMLElement;
  portrait: HTMLImageElement;
  hp: HTMLElement;
  mp: HTMLElement;
  st: HTMLElement;
  statusfx: HTMLElement;
  tframe: HTMLElement;
  minimap: HTMLCanvasElement;
  clock: HTMLElement;
  gold: HTMLElement;
  netstat: HTMLElement;
  log: HTMLElement;
  btnLog: HTMLElement;
  chatlog: HTMLElement;
  tutobj: HTMLElement;
  btnDiario: HTMLElement;
  tutarrow: HTMLElement;
  abs: HTMLElement[];
  interact: HTMLElement;
  potion: HTMLElement;
  eplate: HTMLElement;
  progress: HTMLElement;
  toast: HTMLElement;
  banner: HTMLElement;
  labels: HTMLElement;
  floats: HTMLElement;
  hurt: HTMLElement;
  ghostarrow: HTMLElement;
  fps: HTMLElement;
}

/** Turns the stored looks of a character into the options of its body: the game's `heroLook`. */
export type HeroLook = (color: string, skin: string, name: string, look?: Look | null) => ModelOpts;

/** The part of a character record that shows on its body. */
export type Appearance = Pick<CharacterState, "color" | "skin" | "name" | "equip"> & { look?: Look | null };

/** Draws the turning character, its portrait and, later, item pictures. Missing when the device cannot. */
export interface PictureMaker {
  /** Item id to picture address. */
  icons: Record<string, string>;
  /** Keys of the prebuilt pictures; absent without a set. */
  art?: ReadonlySet<string>;
  /** Settles with the number of items that have a prebuilt picture. */
  iconsReady: Promise<number>;
  buildIconsAsync(onEach: (id: string) => void, wanted?: () => string[]): Promise<void>;
  /** A picture address of the character's head. */
  portrait(state: Appearance, look: HeroLook): string;
  /** Shows the turning character inside an element: from head to foot, or `near` enough to choose a face. */
  attach(container: HTMLElement, state: Appearance, look: HeroLook, near?: boolean): void;
  /** Dresses it anew. */
  setHero(state: Appearance): void;
  detach(): void;
  update(dt: number): void;
}

type Always =
  | ("game" | "el" | "panelMode" | "panelArg" | "chatOpen" | "drag" | "uiR")
  | ("onConnect" | "onReset" | "onSwap" | "onPerfTest" | "_perfTest" | "attach" | "update")
  | ("log" | "chatLine" | "toast" | "floatText" | "areaBanner" | "setGhost" | "hurtFlash" | "showCrossing")
  | ("setProgress" | "setInteract" | "kbUpd" | "showPlacement" | "setPlacementInfo" | "tutRefresh")
  | ("openPanel" | "closePanel" | "openCraft" | "openVendor" | "refresh" | "refreshSoon" | "freshPanel");
/** A game without a page leaves these out. */
type OnPagesOnly =
  | "abrirAjuda"
  | "fecharAjuda"
  | "setRisk"
  | "setWar"
  | "kbAttack"
  | "buildHotbar"
  | "renderPanel"
  | "mailTo"
  | "clearLetter"
  | "heroSpot"
  | "stick"
  | "stickTouch"
  | "endStick";

/**
 * The HUD as the rest of the game sees it. Always call through the object: the console and the checks replace
 * operations while the game runs.
 */
export interface Hud extends Pick<PageHud, Always>, Partial<Pick<PageHud, OnPagesOnly>> {}

/** Drives the loading screen. */
export interface LoadingController {
  /** "Forjando texturas… 40%": the text shows, the known steps move the bar. */
  set(step: string): void;
  /** Stops for good and says why. */
  fail(message: string): void;
  done(): void;
}

export interface CreationRequest {
  name: string;
  /** Outfit colour, "#2f6fd6". */
  color: string;
  skin: string;
  look: Look;
  /** A template's key, or the build made by hand. */
  spec: string | CharacterBuild;
  skipIntro: boolean;
  /** Server address; empty plays offline. */
  url: string;
}

export interface TitleOptions {
  /** The occupied slots, in slot order. */
  saves: { slot: number; save: CharacterState }[];
  /** Why the player is here again. */
  notice?: string;
  /** Slots whose record is damaged. */
  unreadable?: number[];
  /** Whether the character shown for a slot still stands there. When not, the caller has shown the screen anew. */
  stillThere?(slot: number): boolean;
  onStart(request: CreationRequest): void;
  onContinue(slot: number, options: { url: string }): void;
  onDelete(slot: number): void;
  /** Shows the turning character in an element, or stops it (null). Absent when the device cannot. */
  preview?: (element: HTMLElement | null, look?: Omit<Appearance, "equip">) => void;
}
