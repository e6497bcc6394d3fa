/*
 * Writes the HUD's markup into the root, gathers the elements that are rewritten later into
 * `this.el`, and ties the fixed controls to panels and game actions. `build` has to come first,
 * because the setup methods it calls and the other HUD features read `this.el`. The game arrives
 * later through `attach`, so handlers bound in `build` reach it with `this.game?.` and do nothing
 * until then. `attach` also forces a first portrait, which `showFace` afterwards redraws only for
 * a change of helm or chest.
 */
import { finePointer } from "../../base/pointer";
import { readStored } from "../../base/storage";
import { heroOpts } from "../../game/rules/appearance";
import type { Game } from "../../game/types";
import { byId, makeEl, onClick, query } from "../dom";
import { ICONS } from "../icons/icon-set";
import { applyFrames, hudPicture } from "../icons/pictures";
import { guardGonePlaces } from "../input/gone-places";
import { HOTBAR_KEYS } from "../input/key-map";
import { joystickOn } from "../input/preferences";
import { onData, type PageId } from "../markup";
import type { HudElements, PanelMode } from "../types";
import { hudFeature } from "./feature";
import { keepAtEnd, LOG_KEY } from "./message-log";

/** Lines that the log box shows at once. */
const LOG_LINES = finePointer() ? 7 : 5;

/**
 * The mode goes into the button's `data-p` and comes back from the page as a plain string, which
 * `build` casts to PanelMode. The type of this table is what makes that cast hold.
 */
const MENU: readonly (readonly [picture: string, tooltip: string, mode: PanelMode])[] = [
  ["menu_inv", "Personagem (I)", "inv"],
  ["menu_skills", "Habilidades (K)", "skills"],
  ["menu_book", "Grimório (B)", "book"],
  ["menu_pets", "Animais (P)", "pets"],
  ["menu_chat", "Chat (Enter)", "chat"],
  ["menu_settings", "Configurações", "settings"],
];

const hud = (name: string): string => hudPicture(`assets/ui/hud/${name}.webp`);

/** A tooltip, and the same without its key hint for those who listen to the page. */
const tip = (text: string, spoken = text.replace(/ \([^)]*\)$/, "")): string =>
  ` title="${text}" aria-label="${spoken}"`;

/**
 * The kind doubles as the class by which `elementsOf` finds a bar, such as `.bar.hp`. The fill and
 * the text start out empty.
 */
const bar = (kind: string): string => `<div class="bar ${kind}"><i></i><span></span></div>`;

/**
 * Slots count from 0, so the first key gets `ab0`. `elementsOf` looks the buttons up by the same
 * index of HOTBAR_KEYS.
 */
const hotbarButton = (key: string, slot: number): string =>
  `<button type="button" id="ab${slot}" class="hb hb-none"><span class="face"></span><i class="cdp"></i>` +
  `<span class="kb">${key}</span><span class="hbl"></span><i class="lk">${ICONS.lock}</i></button>`;

const ARROW = `<svg viewBox="0 0 40 32" aria-hidden="true"><path d="M2 11H20V2L38 16L20 30V21H2Z"/></svg>`;

/**
 * Put together once, when the module loads. Other features depend on details of it: `tutRefresh`
 * writes into the first child of `.tuthead`, so its text must stay in front of the `<b>`, and ids
 * such as `risktag` and `placeinfo` are looked up by name elsewhere.
 */
const MARKUP = `
<div id="hurt"></div><div id="labels"></div><div id="floats"></div>
<div id="pframe">
  <button type="button" id="btn-portrait"${tip("Abrir Personagem (I)")}><img id="portrait" alt="" draggable="false"></button>
  <div id="pname"></div>
  <button type="button" id="btn-meditate"${tip("Meditar para recuperar mana", "Meditar")}>${ICONS.ankh}</button>
  <button type="button" id="prank"${tip("Ver Habilidades (K)")}></button>
  ${bar("hp")}${bar("mp")}${bar("st")}
  <div id="statusfx"></div>
</div>
<button type="button" id="btn-diario" class="hidden"${tip("Objetivo atual (guia, história ou diário)", "Objetivo atual")}>${ICONS.scroll}<small></small></button>
<div id="tutobj" class="hidden"><div class="tuthead">Primeiros passos <b></b></div><div class="tuttx"></div>
  <button type="button" id="tutx"${tip("Dispensar o guia")}>${ICONS.close}</button><i class="tutbar"><i></i></i></div>
<div id="tutarrow" class="hidden">${ARROW}</div>
<div id="tframe" class="hidden"><div class="tname"></div>${bar("thp")}</div>
<div id="topright">
  <div id="mapwrap"><canvas id="minimap" width="150" height="150"></canvas><span id="compass">N</span></div>
  <button type="button" id="btn-mundi"${tip("Mapa-múndi (M)")}>${hud("hud_mundi")}</button>
  <div id="risktag" class="hidden">Área vermelha · +50% ouro</div>
  <div id="infoline"><span id="clock"><i>${ICONS.sun}</i><span>08:00</span></span><span id="gold"><i>${ICONS.coins}</i><span>0</span></span></div>
  <div id="netstat"></div>
</div>
<nav id="menubar">${MENU.map(([picture, text, mode]) => `<button type="button" data-p="${mode}"${tip(text)}>${hud(picture)}</button>`).join("")}</nav>
<div id="logbox"><div id="log"></div><button type="button" id="logclear"${tip("Fechar as mensagens")}>${ICONS.close}</button></div>
<button type="button" id="btn-log" class="hidden"${tip("Mostrar as mensagens")}>${ICONS.chat}</button>
<div id="chatlog"></div>
<div id="joyzone"><div id="joybase" class="hidden"><div id="joyknob"></div></div><div id="joyhint">Arraste para andar</div></div>
<div id="actions">
  <button type="button" id="btn-attack"${tip("Atacar (Espaço)")}><span class="face"></span><small id="hbstyle"></small><span class="kb">Espaço</span></button>
  ${HOTBAR_KEYS.map(hotbarButton).join("")}
  <button type="button" id="btn-dodge" class="ab"${tip("Rolar (Shift)")}>${hud("hud_dodge")}<span class="kb">Shift</span></button>
  <button type="button" id="btn-potion" class="ab"${tip("Poção de vida (Q)")}>${hudPicture("assets/icones/pocao_vida.webp")}<span class="hbl"></span><span class="kb">Q</span></button>
  <button type="button" id="btn-tab" class="ab"${tip("Próximo alvo (Tab)")}>${hud("hud_target")}<span class="kb">Tab</span></button>
  <button type="button" id="btn-page" class="ab"${tip("Outra página de atalhos (ou deslize no arco)")}>1</button>
  <button type="button" id="btn-interact" class="hidden"></button>
</div>
<div id="eplate" class="hidden"></div>
<div id="progress" class="hidden"><i></i><span></span></div>
<div id="toast"></div><div id="banner"></div>
<div id="ghostarrow" class="hidden">${ARROW}</div>
<div id="fps" class="hidden"></div>
<div id="placebar" class="hidden"><span id="placeinfo"></span><button type="button">Construir</button><button type="button">Girar</button><button type="button">Cancelar</button></div>`;

/** Lines between blocks are for us; between inline elements the page would show them. */
const layoutMarkup = (): string => MARKUP.replace(/>\s*\n\s*</g, "><").trim();

/** The elements that the HUD writes again and again. */
function elementsOf(root: HTMLElement): HudElements {
  // PageId lets the compiler reject an unknown name; the cast vouches that the element is there,
  // so the markup must already be in the root.
  const id = <E extends HTMLElement = HTMLElement>(name: PageId): E => query<E>(`#${name}`, root) as E;
  // For what has no PageId of its own here: the bars, known by class, and the hotbar slots, whose
  // id is composed from a number.
  const one = (selector: string): HTMLElement => query(selector, root) as HTMLElement;
  return {
    pname: id("pname"),
    prank: id("prank"),
    med: id("btn-meditate"),
    portrait: id<HTMLImageElement>("portrait"),
    hp: one(".bar.hp"),
    mp: one(".bar.mp"),
    st: one(".bar.st"),
    statusfx: id("statusfx"),
    tframe: id("tframe"),
    minimap: id<HTMLCanvasElement>("minimap"),
    clock: id("clock"),
    gold: id("gold"),
    netstat: id("netstat"),
    log: id("log"),
    btnLog: id("btn-log"),
    chatlog: id("chatlog"),
    tutobj: id("tutobj"),
    btnDiario: id("btn-diario"),
    tutarrow: id("tutarrow"),
    abs: HOTBAR_KEYS.map((_, slot) => one(`#ab${slot}`)),
    interact: id("btn-interact"),
    potion: id("btn-potion"),
    eplate: id("eplate"),
    progress: id("progress"),
    toast: id("toast"),
    banner: id("banner"),
    labels: id("labels"),
    floats: id("floats"),
    hurt: id("hurt"),
    ghostarrow: id("ghostarrow"),
    fps: id("fps"),
  };
}

export const layoutOps = hudFeature({
  /** Writes the layout and brings its controls to life. Called by the constructor only. */
  build(): void {
    const { root } = this;
    guardGonePlaces();
    // Replaces whatever the root held. Listeners on the root itself survive that, so a second call
    // would add the ones below again.
    root.innerHTML = layoutMarkup();
    applyFrames(root);
    document.body.classList.add("prata");

    const el = elementsOf(root);
    // Has to be set before the calls further down: `setLogOpen`, `watchLogReader` and
    // `setupObjective` all read it.
    this.el = el;
    this.mctx = el.minimap.getContext("2d");
    // This strip hangs on the body, not in the root, so rewriting the root does not remove an
    // earlier one.
    byId("plog")?.remove();
    this.plog = makeEl("div");
    this.plog.id = "plog";
    document.body.append(this.plog);

    // A pressed button must not keep the keyboard: Space would press it again.
    root.addEventListener("mousedown", (event) => {
      // Cancelling mousedown stops the focus but not the click. `closest` is needed because the
      // press often lands on a picture or label inside the button.
      if ((event.target as Element).closest("button")) event.preventDefault();
    });
    root.addEventListener("contextmenu", (event) => event.preventDefault());
    this.panel.addEventListener("pointerdown", (event) => {
      // Presses on the panel's content bubble up to here too; only one on the panel element itself
      // closes it.
      if (event.target === this.panel) this.closePanel();
    });

    onData(root, "p", (mode) => this.openPanel(mode as PanelMode));
    onClick(root, "#mapwrap", () => this.openPanel("map"));
    onClick(root, "#btn-mundi", () => this.openPanel("mundi"));
    onClick(root, "#btn-portrait", () => this.openPanel("inv"));
    onClick(root, "#prank", () => this.openPanel("skills"));
    onClick(root, "#btn-meditate", () => this.game?.useSkill("meditacao"));
    this.setupActions();

    onClick(root, "#logclear", () => this.setLogOpen(false));
    onClick(root, "#btn-log", () => this.setLogOpen(true));
    el.log.style.setProperty("--loglines", String(LOG_LINES));
    // A ResizeObserver also reports once when it starts, so the list begins at its end.
    keepAtEnd(el.log);
    this.watchLogReader();
    // Only a stored "0" closes the box; with nothing stored it stays open, as the markup has it.
    // The silent form plays no click and skips `leavePlace`, since no finger closed it.
    if (readStored(LOG_KEY) === "0") this.setLogOpen(false, true);
    document.body.classList.toggle("nojoy", !joystickOn());

    this.setupObjective();
    // These buttons have no ids and are told apart by their order in the markup: Construir, Girar,
    // Cancelar. Moving one there would swap the actions.
    const [build, turn, cancel] = root.querySelectorAll<HTMLElement>("#placebar button");
    if (build) build.onclick = () => this.game?.confirmPlacing();
    if (turn) turn.onclick = () => this.game?.rotatePlacing();
    if (cancel) cancel.onclick = () => this.game?.cancelPlacing();
    this.setupJoystick();
    this.setupKeyboard();
    this.setupDrag();
    // The maps are painted with this face, and a canvas does not wait for it.
    document.fonts?.load("700 16px Cinzel").catch(() => {});
  },

  attach(game: Game): void {
    this.game = game;
    this.root.classList.remove("hidden");
    this.el.pname.textContent = game.state.name;
    // Forgets the last portrait, so that a game whose hero wears the same things still gets its
    // own. `this.game` must be set by now, or `showFace` returns at once.
    this._faceWears = "";
    this.showFace();
    this.refresh();
  },

  /** What is worn in the portrait; "" before there is one. */
  _faceWears: "",

  /** Draws the portrait when head or chest are dressed otherwise than in the last one. */
  showFace(): void {
    const { game } = this;
    if (!game) return;
    const { helm, chest } = game.state.equip;
    // `join` turns a missing piece into an empty text: a bare hero gives "|||", which differs from
    // the initial "", so he gets a portrait as well.
    const wears = [helm?.id, helm?.mat, chest?.id, chest?.mat].join("|");
    if (wears === this._faceWears) return;
    // Noted before the drawing is put off, so that further calls in the meantime queue no second
    // one for the same clothes.
    this._faceWears = wears;
    // It takes as long as some pictures of the world: those come first.
    setTimeout(() => {
      try {
        // `uiR` is looked up when the timer fires, while `game` is the one from the call.
        if (this.uiR) this.el.portrait.src = this.uiR.portrait(game.state, heroOpts);
      } catch (error) {
        // When drawing throws, `src` has not been assigned, so the former picture stays.
        console.warn("retrato", error);
      }
    });
  },
});
