import { drawn } from "../base/clock";
import { keepForGood } from "../base/storage";
import { NEWS } from "../base/text-colors";
import { heroOpts } from "../game/rules/appearance";
import { newCharacter } from "../game/rules/creation";
import {
  deleteSave,
  listSaves,
  loadSave,
  saveKey,
  setSaveSlot,
  takeFreeSlot,
  unreadableSlots,
} from "../game/rules/saves";
import type { CharacterState } from "../game/types";
import { isDebugMode, wantsStage } from "../render/settings";
import { joystickOn } from "../ui/input/preferences";
import { showTitle } from "../ui/screens/title";
import type { CreationRequest, TitleOptions } from "../ui/types";
import { fetchLands } from "../world/regions/fetch-lands";
import { AREA_DEFS, areaKeyAt, areaName } from "../world/rules/areas";
import type { AppContext } from "./context";
import { guardAgainstOtherPages, needed } from "./one-page";
import { spareLight } from "./scene-setup";
import { connectServer } from "./server";
import { warmShaders } from "./warm-up";

const STEP_COLOR = "#9fe7ff";

export const fetchGame = (): Promise<typeof import("./whole-game")> => import("./whole-game");

/** Set by the first press; one page runs at most one game. */
let starting = false;

/** Mounts the area in which the character was saved, behind the crossing overlay. */
async function mountAreaOf(app: AppContext, x: number): Promise<void> {
  const area = areaKeyAt(x);
  const { areas } = app.world;
  if (!areas || areas.isMounted(area)) return;
  const uncover = app.ui.showCrossing(areaName(area), AREA_DEFS[area]?.sub ?? "");
  try {
    await drawn();
    if (!(await areas.mount(area))) console.warn("região do personagem", area);
  } catch (error) {
    console.warn("região do personagem", error);
  } finally {
    uncover();
  }
}

/** Whoever enters at once waits for what is still being built behind the title. */
async function whole(app: AppContext, x: number): Promise<void> {
  const { rest } = app.world;
  if (rest.over && !app.bodies) return;
  const area = areaKeyAt(x);
  const uncover = app.ui.showCrossing(areaName(area), AREA_DEFS[area]?.sub ?? "");
  try {
    await drawn();
    await Promise.all([rest.finish(), app.bodies]);
  } finally {
    uncover();
  }
}

function stageTestPlayer(app: AppContext): void {
  const staged = app.handle.dbg?.stage();
  if (!staged) return;
  app.ui.log(
    `Jogador de teste: skills ${staged.skills}, todos os equipamentos (${staged.bag} na mochila, ${staged.bank} no banco).`,
    STEP_COLOR,
  );
}

function wireHud(app: AppContext): void {
  const { ui, net } = app;
  const leave = () => {
    net?.close?.(true);
    location.reload();
  };
  ui.onConnect = (url) => connectServer(app, url);
  ui.onReset = () => {
    // Deleting closes the slot, so the save of the page that is going away cannot bring the character back.
    // What another tab has put there since is not this page's to delete.
    if (app.game?.keepsSlot()) deleteSave();
    leave();
  };
  ui.onSwap = () => {
    app.game?.save();
    app.game?.netSave(true);
    setTimeout(leave, net?.account ? 400 : 0);
  };
}

function greet(app: AppContext): void {
  const { game, ui } = app;
  if (!game) return;
  ui.log(`Bem-vind${game.o} a Tessmar, ${game.state.name}!`, NEWS);
  if (game.tutActive())
    ui.log(
      `Primeiros passos ${game.state.tut.step}/6: ${game.tutText()}. Não está à vista? Siga a seta dourada.`,
      "#e8d49a",
    );
  else {
    const walk = joystickOn() ? "Use o joystick para andar. " : "";
    ui.log(`${walk}Aproxime-se de árvores, rochas, água e estações para interagir.`, "#cfcfcf");
  }
  if (joystickOn()) ui.log("Para ver mais longe, junte dois dedos na tela.", "#cfcfcf");
  else
    ui.log(
      "No teclado: WASD ou setas andam, E interage, segure Espaço para atacar, Shift rola. A roda do mouse mostra mais longe.",
      "#cfcfcf",
    );
  if (game.state.ghost) game.tellShrine();
}

async function startGame(app: AppContext, state: CharacterState, url: string): Promise<void> {
  if (app.game || starting) return;
  starting = true;
  const { renderer, scene, camera, world, fx, sound, ui, net, settings, sun, hemi } = app;
  sound.init();
  sound.resume();
  try {
    await whole(app, state.pos?.x ?? 0);
  } catch (error) {
    console.error(error);
    starting = false;
    showTitleScreen(app, "Tessmar não conseguiu iniciar. Recarregue a página.");
    return;
  }
  let program: Awaited<ReturnType<typeof fetchGame>>;
  try {
    [program] = await needed(() => Promise.all([fetchGame(), fetchLands()]));
  } catch (error) {
    console.error(error); // the page has told the player, who may try again
    starting = false;
    return;
  }
  await mountAreaOf(app, state.pos?.x ?? 0);
  try {
    const { quality } = settings;
    const game = program.createGame({ renderer, scene, camera, world, fx, sound, ui, net, quality, sun, hemi, state });
    spareLight.removeFromParent(); // the hero's light has come
    app.game = game;
    ui.attach(game);
    world.game = game;
    game.dbg = app.handle.dbg = program.createDebugApi(game);
  } catch (error) {
    console.error(error);
    app.game = null;
    starting = false;
    showTitleScreen(app, "Não foi possível entrar com este personagem.");
    return;
  }
  app.game.debugMode = isDebugMode();
  if (app.game.debugMode) {
    ui.log("Modo debug ativo — digite /help no chat.", STEP_COLOR);
    if (wantsStage()) stageTestPlayer(app);
  }
  wireHud(app);
  guardAgainstOtherPages(app.game);
  if (app.game.save()) keepForGood();
  warmShaders(app);
  greet(app);
  if (url) connectServer(app, url);
}

/** A new character takes the first free slot. Another tab may have filled the last one meanwhile. */
function create(app: AppContext, request: CreationRequest): void {
  if (app.game || starting) return;
  if (!takeFreeSlot()) {
    const stuck = unreadableSlots().length > 0;
    showTitleScreen(app, stuck ? "Este aparelho está sem espaço para um novo personagem." : "");
    return;
  }
  app.ui.uiR?.detach();
  const { name, color, skin, spec, look } = request;
  const state = newCharacter(name, color, skin, spec, look);
  if (request.skipIntro) state.tut = { step: 7, n: 0, t: 0, done: true };
  void startGame(app, state, request.url);
}

/** Whether two records are of one character, who may have lived on between them. */
const sameHero = (a: CharacterState, b: CharacterState | null): boolean =>
  a.name === b?.name && a.created === b.created && a.conta === b.conta;

/** Shows the hero as he will look, or nobody. A body from a file may still be on its way: only the last wish counts. */
function previewOf(app: AppContext): NonNullable<TitleOptions["preview"]> {
  const { uiR } = app.ui;
  let wish = 0;
  return async (element, look) => {
    const mine = ++wish;
    if (element && look && app.bodies) await app.bodies;
    if (mine !== wish || starting) return;
    if (element && look) uiR?.attach(element, { equip: {}, ...look }, heroOpts, true);
    else uiR?.detach();
  };
}

export function showTitleScreen(app: AppContext, notice = ""): void {
  const saves = listSaves();
  showTitle({
    saves,
    notice,
    unreadable: unreadableSlots(),
    onStart: (request) => create(app, request),
    // The title may have stood open for days while the characters lived on in another tab.
    stillThere(slot) {
      const shown = saves.find((entry) => entry.slot === slot)?.save;
      if (shown && sameHero(shown, loadSave(saveKey(slot)))) return true;
      showTitleScreen(app, "Os personagens deste aparelho mudaram em outra aba. Escolha de novo.");
      return false;
    },
    onContinue(slot, { url }) {
      const save = loadSave(saveKey(slot));
      if (app.game || starting || !save) return;
      setSaveSlot(slot);
      void startGame(app, save, url);
    },
    onDelete: (slot) => deleteSave(slot),
    preview: app.ui.uiR && previewOf(app),
  });
}
