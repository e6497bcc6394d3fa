import { Vector3 } from "three";
import { startFields } from "../../base/install";
import type { Creature } from "../../combat/types";
import type { Game, OverheadLabel } from "../../game/types";
import { byId, makeEl } from "../dom";
import type { StickTouch } from "../input/joystick";
import type { FloatingText, HudElements, PanelArg, PanelMode, PictureMaker } from "../types";
import type { HudFeatures } from "./install";
import type { LabelElement } from "./labels";
import type { ChatEntry } from "./message-log";
import { type Spot, watchViewport } from "./spacing";

/**
 * The page elements over the game: one object for the life of the page. Its operations come in sets, one file each.
 * The console, the checks and later panels write these fields from outside, so all of them are plain.
 */
export class Hud {
  game: Game | null = null;
  root: HTMLElement = byId("hud") ?? makeEl("div");
  el!: HudElements;
  /** Draws character previews; start-up sets it when the device can. */
  uiR?: PictureMaker | undefined;

  // What start-up does for the settings.
  onConnect: ((url: string) => void) | null = null;
  onReset: (() => void) | null = null;
  onSwap: (() => void) | null = null;
  /** The performance test runs. */
  _perfTest = false;
  onPerfTest: ((options?: { delay?: number; warm?: number; ms?: number }) => Promise<unknown>) | null = null;

  // The panel window.
  panel: HTMLElement = byId("panel") ?? makeEl("div");
  panelMode: PanelMode | null = null;
  panelArg: PanelArg | undefined = undefined;
  chatOpen = false;
  /** Remembered sub-tab of each panel, by "mode:argument". */
  ctab: Record<string, string> = {};
  /** Key of the open info card, "sk:" and a skill. */
  cardInfo: string | null = null;
  /** Whether help texts show on short screens. */
  showHint = false;
  /** Timer of `refreshSoon`. */
  _rs = 0;

  // Messages.
  plog: HTMLElement = makeEl("div");
  chatHistory: ChatEntry[] = [];
  /** Page-clock ms at which the area banner was shown; 0 once nobody watches it. */
  _bannerT = 0;

  // What is drawn every frame.
  labelEls = new Map<string, LabelElement>();
  labelBuf: OverheadLabel[] = [];
  floats: FloatingText[] = [];
  /** Where the hero's body is on the page: texts and plates keep off it. */
  heroSpot: Spot = { x: 0, y: 0, halfWidth: 0, half: 0 };
  /** Where the objective's box lies; without a size while it is hidden. */
  objectiveSpot: Spot = { x: 0, y: 0, halfWidth: 0, half: 0 };
  /** The same for the messages. */
  logSpot: Spot = { x: 0, y: 0, halfWidth: 0, half: 0 };
  /** The bar of what the hero is doing; without a size while he does nothing long. */
  progressSpot: Spot = { x: 0, y: 0, halfWidth: 0, half: 0 };
  /** The last toast or banner, and until when it is read, ms of the page's clock. */
  noticeSpot = { x: 0, y: 0, halfWidth: 0, half: 0, until: 0 };
  /** Where the arrow to the objective lies; far off the page while it is hidden. */
  arrowSpot: Spot = { x: -999, y: 0, halfWidth: 20, half: 20 };
  /** For projections. */
  v = new Vector3();
  /** Seconds until the party frame, the minimap and the objective box are drawn again. */
  partyT = 0;
  mmT = 0;
  tutT = 0;
  _night: boolean | null = null;
  _fxKey: string | null = null;

  _mountRef: Creature | null = null;
  /** Play time at which the mount changed. */
  _mountT = 0;

  // Input that is held.
  keys = new Set<string>();
  /** Offset of the running drag on the joystick, −1 to 1 on each axis. */
  stick: { x: number; z: number } | null = null;
  stickTouch: StickTouch | null = null;
  attackHeld = false;

  constructor() {
    startFields(this);
    this.build();
    watchViewport();
    this.ajudaInit();
  }
}

export interface Hud extends HudFeatures {}
