/*
 * Draws the settings in three columns, picture and sound, account, and game, and connects their
 * controls. Tick boxes and sliders are entries of lists: `get` gives the value to draw and `set`
 * applies a new one. When the `set` of a tick box returns a key and a value, `startAnewWith`
 * stores them, saves the game and reloads the page; the other choices act at once. `htmlSettings`
 * has to write the markup before `bindSettings` looks the controls up by their ids.
 */
import { byPointer, coarsePointer } from "../../base/pointer";
import { readStored, writeStored } from "../../base/storage";
import { escapeHtml } from "../../base/text";
import { DENIED, GAIN } from "../../base/text-colors";
import { assetPackage, lightModels } from "../../render/asset-package";
import { onClick, query } from "../dom";
import { hudFeature } from "../hud/feature";
import type { Hud } from "../hud/hud";
import { joystickOn, setJoystick, setVibration, vibrationOn } from "../input/preferences";
import type { PageId } from "../markup";
import { npcIconsEnabled, setNpcIconsEnabled } from "../signs/roles";
import { PANEL_MODES } from "./modes";
import type { PanelTab } from "./window";

const NOT_SAVED = "Não foi possível salvar neste aparelho.";

/**
 * A choice of the player: a new one is an entry of the lists below. `set` answers the stored key and value when the
 * choice acts only through a new start of the page.
 */
interface Choice<Value> {
  /**
   * Serves as the element's id too, by which `bindSettings` finds the control again, so no two
   * entries may share one.
   */
  id: PageId;
  text: string;
  /** Not always there to be chosen. */
  when?: () => boolean;
  /**
   * Asked at each drawing, so the control shows the live state and not a copy kept in the list.
   */
  get: (hud: Hud) => Value;
  set: (hud: Hud, value: Value) => readonly [key: string, value: string] | undefined;
}

/**
 * With nothing stored the quality counts as `medio`, which also lets the box for screen effects
 * appear.
 */
const storedQuality = (): string => readStored("tessmar_quality") ?? "medio";
const QUALITY_NAMES = { baixo: "Baixo (mais FPS)", medio: "Médio", alto: "Alto" };

const PICTURE: readonly Choice<boolean>[] = [
  {
    id: "setleve",
    text: "Modelos leves (menos triângulos, mais FPS)",
    // Offered only with the package type `ambos`; the types `leve` and `completo` show a note from
    // `PACKAGE_NOTES` instead.
    when: () => assetPackage.tipo === "ambos",
    get: () => lightModels.on,
    set: (_, on) => ["tessmar_leve", on ? "1" : "0"],
  },
  {
    id: "setpos",
    text: "Efeitos de tela (brilho e cor; mais pesado no celular)",
    when: () => storedQuality() === "medio",
    get: () => document.body.classList.contains("post"),
    // The stored flag is the reverse of the box: ticked stores "0", unticked stores "1".
    set: (_, on) => ["tessmar_direto", on ? "0" : "1"],
  },
  {
    id: "setsnd",
    text: "Som",
    get: ({ game }) => game?.sound.enabled ?? true,
    set({ game }, on) {
      if (game) game.sound.enabled = on;
      return undefined;
    },
  },
  {
    id: "setvib",
    text: "Vibração (ao segurar a tela)",
    get: vibrationOn,
    // `void` makes the result `undefined`, so no reload can follow, whatever the setter returns.
    set: (_, on) => void setVibration(on),
  },
  {
    id: "setnpcic",
    text: "Mostrar ícones dos NPCs",
    get: npcIconsEnabled,
    set(hud, on) {
      setNpcIconsEnabled(on);
      // Drawn again here so that the minimap follows the new choice at once.
      hud.drawMinimap();
      return undefined;
    },
  },
  {
    id: "setjoy",
    text: "Joystick na tela (para jogar no toque)",
    get: joystickOn,
    set(_, on) {
      setJoystick(on);
      // The class is the reverse of the choice: it is present while the joystick is off.
      document.body.classList.toggle("nojoy", !on);
      return undefined;
    },
  },
];

const FRAMES: Choice<boolean> = {
  id: "setfps",
  text: "Mostrar FPS",
  // The `hidden` class of the counter is the state itself. The performance test shows the counter
  // too, and the box follows that at its next drawing.
  get: ({ el }) => !el.fps.classList.contains("hidden"),
  set: ({ el }, on) => void el.fps.classList.toggle("hidden", !on),
};

/** Percent. */
const VOLUMES: readonly Choice<number>[] = (
  [
    ["setmus", "Música", "music", 0.55],
    ["setsfx", "Efeitos e ambiente", "sfx", 0.8],
  ] as const
).map(([id, text, kind, usual]) => ({
  id,
  text,
  // The game holds fractions and the slider whole percents: 0.55 is drawn as 55, and 55 goes back
  // as 0.55. The rounding is needed because 0.55 * 100 is slightly more than 55 in floating point.
  get: ({ game }) => Math.round((game?.sound.music.vol[kind] ?? usual) * 100),
  set: ({ game }, value) => void game?.sound.music.setVolume(kind, value / 100),
}));

/** An option of the character, saved with it. */
const option = (id: PageId, key: "autoLoot" | "autoSkin" | "warMode", text: string): Choice<boolean> => ({
  id,
  text,
  // The double negation draws an option that was never set as an unticked box.
  get: ({ game }) => !!game?.state.opts[key],
  set({ game }, on) {
    if (!game) return undefined;
    game.state.opts[key] = on;
    // Runs on ticking and on unticking alike, so either change of the mode begins with war
    // switched off.
    if (key === "warMode") game.setWar(false);
    game.save();
    return undefined;
  },
});

const GAME: readonly Choice<boolean>[] = [
  option("setaloot", "autoLoot", "Saque automático (pega tudo dos seus abates ao chegar perto)"),
  option("setaskin", "autoSkin", "Esfolar automático (com a lâmina certa, antes do saque)"),
  option(
    "setwar",
    "warMode",
    `Modo de guerra (${byPointer("Espaço ou o botão de ataque", "o botão de ataque")} liga e desliga o ataque; desliga sozinho sem alvo)`,
  ),
];

/**
 * Looked up by package type; a type without an entry, such as `ambos`, gets no note.
 */
const PACKAGE_NOTES: { readonly [tipo: string]: string | undefined } = {
  leve: "Versão leve do jogo (modelos leves). Para os gráficos completos, instale o Tessmar Divivi completo.",
  completo: "Versão completa do jogo. Num celular mais fraco, a versão leve roda melhor.",
};

type Control = readonly [control: string, action: string];

const KEYS: readonly Control[] = [
  ["WASD", "andar (ou as setas)"],
  ["Espaço", "atacar"],
  ["Tab", "próximo alvo (Shift+Tab: anterior)"],
  ["1–0 - =", "os 12 atalhos"],
  ["E", "interagir"],
  ["Shift", "rolar"],
  ["Q", "poção de vida"],
  ["C · V", "comer · bandagem"],
  ["R · X", "montar · trocar de arma"],
  ["F · H", "esfolar · esconder"],
  ["I · K · B", "personagem · habilidades · grimório"],
  ["P · M", "animais · mapa-múndi"],
  ["Enter · Esc", "chat · fechar ou largar o alvo"],
  ["Roda do mouse", "ver de perto ou de longe"],
];

const GESTURES: readonly Control[] = [
  ["Arrastar à esquerda", "andar"],
  ["Tocar no mundo", "escolher ou largar o alvo"],
  ["Segurar o ataque", "atacar sem parar"],
  ["Deslizar no arco", "a outra página de atalhos"],
  ["Segurar um atalho", "escolher o que ele faz"],
  ["Dois dedos", "ver de perto ou de longe"],
];

const COLUMNS: readonly PanelTab[] = [
  ["video", "Gráficos e som"],
  ["rede", "Multijogador"],
  ["jogo", "Jogo"],
];

/**
 * A choice whose `when` refuses is left out of the markup. `bindSettings` then finds no element
 * for it and passes over it.
 */
const check = (hud: Hud, { id, text, when, get }: Choice<boolean>): string =>
  when && !when()
    ? ""
    : `<label class="tick"><input type="checkbox" id="${id}"${get(hud) ? " checked" : ""}><span>${text}</span></label>`;

const slider = (hud: Hud, { id, text, get }: Choice<number>): string =>
  `<label class="slide"><span>${text}</span><input type="range" id="${id}" min="0" max="100" value="${get(hud)}"></label>`;

const command = (id: PageId, text: string, danger = false): string =>
  `<button type="button" class="btn${danger ? " danger" : ""}" id="${id}">${text}</button>`;

/** The player's preferences, and what he can do with his game. */
export const settingsPanelOps = hudFeature({
  htmlSettings(): string {
    const { game } = this;
    if (!game) return "";
    // The tab only decides which column gets the class `on`. The markup of all three is written
    // each time, so binding reaches the controls of the hidden ones as well.
    const tab = this.subTab(COLUMNS);
    const column = (key: string, body: string): string =>
      `<section class="${key === tab ? "on" : ""}"><h3>${COLUMNS.find(([name]) => name === key)?.[1]}</h3>${body}</section>`;
    return (
      `${this.tabsHtml(COLUMNS, tab)}<div class="cols">${column("video", this.pictureSettings())}` +
      `${column("rede", this.htmlAccount())}${column("jogo", this.gameSettings())}</div>` +
      `<p class="muted small version">Tessmar Divivi — beta 0.1</p>`
    );
  },

  pictureSettings(): string {
    const quality = storedQuality();
    const options = Object.entries(QUALITY_NAMES).map(
      ([key, name]) => `<option value="${key}"${key === quality ? " selected" : ""}>${name}</option>`,
    );
    const note = PACKAGE_NOTES[assetPackage.tipo];
    const test = this.onPerfTest
      ? `<div class="btns">${command("setperf", "Testar desempenho (40 s)")}</div>` +
        `<p class="hint small">Começa em 5 s: entre numa luta ou vá pescar. Mede o jogo neste aparelho (normal, metade da resolução, sem reflexo do céu, sem sombra, sem partículas, sem música, sem som e sem desenhar) e mostra o resultado no chat.</p>`
      : "";
    return (
      `<label class="tfield wide"><span>Gráficos</span><select id="setq">${options.join("")}</select></label>` +
      `${note ? `<p class="muted small">${escapeHtml(note)}</p>` : ""}${PICTURE.map((one) => check(this, one)).join("")}` +
      `${VOLUMES.map((one) => slider(this, one)).join("")}${check(this, FRAMES)}${test}`
    );
  },

  gameSettings(): string {
    const { game } = this;
    const guide = game?.tutActive() ? "Dispensar os primeiros passos" : "Retomar os primeiros passos";
    // The button depends on that panel mode having an `html`, so it cannot lead to a panel with
    // nothing to draw.
    const company = PANEL_MODES.company.html ? command("setcia", "Companhia") : "";
    const controls = coarsePointer() ? GESTURES : KEYS;
    const lines = controls.map(([control, action]) => `<dt>${control}</dt><dd>${action}</dd>`);
    return (
      `${GAME.map((one) => check(this, one)).join("")}` +
      `<p class="muted small">O corpo some quando fica vazio e já foi esfolado (ou não tem couro). Corpo de jogador nunca é saqueado sozinho.</p>` +
      `<div class="btns">${command("settut", guide)}${command("setdia", "Diário de metas")}${company}</div>` +
      `<div class="btns">${command("setsave", "Salvar agora")}${command("setswap", "Trocar personagem")}${command("setreset", "Apagar personagem", true)}</div>` +
      `<div class="keys"><h4>${byPointer("Teclas no PC", "Gestos")}</h4><dl>${lines.join("")}</dl></div>`
    );
  },

  bindSettings(panel: HTMLElement): void {
    const { game } = this;
    if (!game) return;
    this.bindAccount(panel);
    const field = <E extends HTMLElement = HTMLInputElement>(id: PageId): E | null => query<E>(`#${id}`, panel);
    // Each box goes through `startAnewWith`, whether its choice needs a reload or not: a `set`
    // that has already acted returns `undefined`, which ends there without effect.
    for (const { id, set } of [...PICTURE, FRAMES, ...GAME]) {
      const box = field(id);
      if (box) box.onchange = () => this.startAnewWith(set(this, box.checked));
    }
    for (const { id, set } of VOLUMES) {
      const range = field(id);
      if (!range) continue;
      // The value from before the touch. Dragging applies each step at once, so a touch that turns
      // out to be a scroll must be undone in both slider and sound: begun at 60 and dragged to 35,
      // it returns to 60.
      let before = range.value;
      range.oninput = () => void set(this, Number(range.value));
      range.onpointerdown = () => {
        before = range.value;
      };
      // The touch became a scroll of the page: it meant no volume.
      range.onpointercancel = () => {
        range.value = before;
        // Setting `value` from code fires no input event, so the sound has to be put back by a
        // call of its own.
        set(this, Number(before));
      };
    }
    const quality = field<HTMLSelectElement>("setq");
    // The quality is no entry of the lists, as it has three values and not two, but it takes the
    // same way through storing, saving and reloading.
    if (quality) quality.onchange = () => this.startAnewWith(["tessmar_quality", quality.value]);

    const click = (id: PageId, action: () => void): void => onClick(panel, `#${id}`, action);
    click("setperf", () => {
      this.closePanel();
      this.el.fps.classList.remove("hidden");
      // Nothing waits for the test, so its failure is caught here; it would otherwise surface as
      // an unhandled rejection.
      this.onPerfTest?.().catch((error: unknown) => console.warn("teste de desempenho", error));
    });
    // The state is asked again at the click, not taken from the label, so the action fits even if
    // the first steps ended while the panel stood open.
    click("settut", () => this.panelAction(() => (game.tutActive() ? game.tutSkip() : game.tutResume())));
    click("setdia", () => this.openPanel("diario"));
    click("setcia", () => this.openPanel("company"));
    click("setsave", () => {
      if (game.save()) this.log("Jogo salvo.", GAIN);
      else this.log(NOT_SAVED, DENIED);
    });
    // Saving is tried first in either case; its failure holds the swap back only when there is no
    // account.
    click("setswap", () => {
      // With an account the server has the character.
      if (game.save() || game.net?.account) this.onSwap?.();
      else this.log(NOT_SAVED, DENIED);
    });
    // The deletion cannot be undone, so nothing happens until the browser's own question is
    // answered with yes.
    click("setreset", () => {
      if (confirm("Apagar o personagem e recomeçar? Isso não pode ser desfeito.")) this.onReset?.();
    });
  },

  /** Stores a choice that only a new start of the page follows. Nothing starts anew while the game could not be saved. */
  startAnewWith(choice: readonly [key: string, value: string] | undefined): void {
    if (!choice) return;
    // The order matters: the game is saved only after the choice was stored, and the page reloads
    // only after both. A missing game counts as a failed save. On failure the page runs on, the
    // player is told, and the panel is drawn again.
    if (writeStored(...choice) && this.game?.save()) {
      location.reload();
      return;
    }
    this.log(NOT_SAVED, DENIED);
    this.freshPanel();
  },
});
