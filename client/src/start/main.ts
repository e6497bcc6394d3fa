/*
 * Starts the game in the page: checks saves and model files, sets up drawing, builds the world,
 * and ends at the title screen. One `AppContext` object carries renderer, world, interface and
 * later the game; input, frame loop and title all work on it. Only what the first picture needs is
 * awaited before the title, while character models, the rest of the world and item pictures follow
 * behind it. Many optional parts may fail with no more than a warning, but without WebGL the start
 * ends with a message on the loading screen.
 */
import * as THREE from "three";
import { Sound } from "../audio/sound";
import { sleep } from "../base/clock";
import { inTime } from "../base/in-time";
import type { DebugHandle } from "../debug/types";
import { recoverSaves } from "../game/rules/saves";
import * as models from "../models/models";
import * as rig from "../models/rig/rig";
import { decideLightModels, probeAssetPackage } from "../render/asset-package";
import { loadGLB } from "../render/assets/model-files";
import { loadWeapons, weaponModels } from "../render/assets/prop-models";
import { installShadowCulling } from "../render/culling";
import { Effects } from "../render/effects/effects";
import { loadHdriEnvironment } from "../render/environment";
import { charSilhouettes, perf } from "../render/perf-state";
import { PostProcessing } from "../render/post/post-processing";
import { precompileShaders } from "../render/precompile";
import { chooseQuality, renderSettings } from "../render/settings";
import { pageCanvas, scrambles } from "../render/textures/foliage-sheets";
import { Hud } from "../ui/hud/install";
import { CharacterPreview } from "../ui/preview/character-preview";
import { createLoadingScreen } from "../ui/screens/loading-screen";
import { migrateServerUrl } from "../ui/screens/server-address";
import type { LoadingController } from "../ui/types";
import { buildWorld } from "../world/world";
import { installCanvasInput } from "./canvas-input";
import type { AppContext } from "./context";
import { startFrameLoop } from "./frame-loop";
import { gpuName } from "./gpu-name";
import { outliveLostContext } from "./lost-context";
import { tellMissingParts } from "./one-page";
import { runPerfTest } from "./perf-test";
import { presculpt } from "./presculpt";
import { createRenderer, createScene } from "./scene-setup";
import { createNetClient } from "./server";
import { fetchGame, showTitleScreen } from "./start-game";

/** Some browsers never answer their database's first question. The characters are listed then as they are. */
const RECOVERY_MS = 10_000;

/** For the list of model sets: nearly every copy of the game has both. */
const PROBE_MS = 5000;

/**
 * Shown on the title screen when the test of the page's canvas finds that its pixels come back
 * altered.
 */
const SCRAMBLED =
  "Este navegador embaralha as imagens do jogo. Permita que o site leia imagens (canvas), ou desligue " +
  "privacy.resistFingerprinting em about:config.";

/** Milliseconds of each stage of start-up, for the tools: `performance.getEntriesByType("measure")`. */
async function stage<T>(name: string, run: () => T | Promise<T>): Promise<T> {
  const start = performance.now();
  try {
    // The `await` matters: without it, `finally` would run as soon as the promise was handed over
    // and measure almost nothing. A stage that fails is measured too.
    return await run();
  } finally {
    performance.measure(`start: ${name}`, { start, end: performance.now() });
  }
}

/** The window object through which scripts and tools reach the page. */
function createHandle(app: Omit<AppContext, "handle">): DebugHandle {
  const { settings, renderer, scene, camera, post } = app;
  return {
    // A getter, because there is no game yet when the handle is made; tools see whichever game is
    // current when they ask.
    get game() {
      return app.game;
    },
    direct: settings.direct,
    renderer,
    scene,
    camera,
    post,
    models: { ...models },
    rig: { ...rig },
    dbg: null,
    THREE,
    perf,
    rec: null,
    // Returns the former value, so that a tool can put it back when it is done.
    skipRender(flag) {
      const before = app.skipRender;
      app.skipRender = flag;
      return before;
    },
    drawFrame: null,
    loadGLB,
  };
}

/**
 * Marks the one failure whose text is meant for the player. The handler at the end of start-up
 * shows this message and replaces others with a general one.
 */
class CannotDraw extends Error {
  constructor(cause: unknown) {
    const firefox = /Firefox\//.test(navigator.userAgent);
    const way = firefox
      ? "Atualize o Firefox e ligue a aceleração de hardware."
      : "Atualize o Android System WebView / Chrome.";
    super(`Seu aparelho não suporta WebGL. ${way}`, { cause });
  }
}

async function start(loading: LoadingController): Promise<void> {
  const settings = renderSettings(chooseQuality());
  const { quality } = settings;
  let renderer: THREE.WebGLRenderer;
  try {
    renderer = createRenderer(settings);
  } catch (cause) {
    throw new CannotDraw(cause);
  }
  const { scene, camera, sun, hemi } = createScene(renderer, settings);
  installShadowCulling(renderer, scene, sun);
  if (!settings.silhouettes) charSilhouettes.on = false;

  loading.set("Preparando Tessmar…");
  // A short pause lets the browser paint the text before building the world keeps the thread busy.
  await sleep(30);
  const progress = (text: string) => {
    performance.mark(`start: ${text}`); // for "npm run bench:start"
    loading.set(text);
  };
  const world = await stage("world", () => buildWorld(scene, quality, renderer, progress));
  // Needs the textures in `world.T`, so it has to come after the world is built and before the
  // preview makes its models.
  models.initModels(world.T, { weapons: weaponModels });
  if (world.T.hdri) {
    loading.set("Iluminando o céu…");
    // The sky image is an extra: if it cannot be loaded, the scene keeps the light it has.
    try {
      scene.environment = await loadHdriEnvironment(renderer, world.T.hdri);
    } catch (error) {
      console.warn("HDRI indisponível", error);
    }
  }

  const fx = new Effects(scene, quality, world, settings);
  const sound = new Sound();
  const ui = new Hud();
  const post = new PostProcessing(renderer, scene, camera, quality, settings.direct);
  // `outliveLostContext` keeps this very array and reads it when graphics return. The preview's
  // scenes, pushed below, are therefore lit again as well; a new array would leave them out.
  const lit = [scene];
  outliveLostContext(renderer, lit, world.T.hdri);
  // Without the preview `ui.uiR` is not set, and the game starts all the same; the item pictures
  // are then skipped.
  try {
    const preview = new CharacterPreview(world, renderer, scene.environment);
    lit.push(preview.scene, preview.iconScene);
    ui.uiR = preview;
  } catch (error) {
    console.warn("UI 3D indisponível", error);
  }
  const page: Omit<AppContext, "handle"> = {
    ...{ settings, renderer, scene, camera, sun, hemi, world, fx, sound, ui, post },
    ...{ bodies: null, net: null, game: null, gpuName: gpuName(renderer), skipRender: false, holdShadow: false },
  };
  // `Object.assign` returns `page` itself, so the handle's getter and setter work on the same
  // object as `app`. With a copy, tools would not see the game that is stored later.
  const app: AppContext = Object.assign(page, { handle: createHandle(page) });
  app.net = createNetClient(app);
  Object.assign(window, { __tessmar: app.handle });

  // The projection matrix has to be recomputed after the aspect changes, and the post-processing
  // follows the renderer's new size.
  const fitWindow = () => {
    camera.aspect = innerWidth / innerHeight;
    camera.updateProjectionMatrix();
    renderer.setSize(innerWidth, innerHeight);
    post.resize();
  };
  addEventListener("resize", fitWindow);
  fitWindow(); // a phone may have been turned while the game was loading
  ui.onPerfTest = (options) => runPerfTest(app, options);
  installCanvasInput(app);
  // Where the browser links programs side by side, the first frame need not wait for one after the other.
  if (renderer.extensions.has("KHR_parallel_shader_compile")) await precompileShaders(renderer, scene, camera);
  startFrameLoop(app);
  // The title lists the characters, so it waits until the saves are recovered, or until ten
  // seconds have passed since that began.
  await recovered;
  loading.done();
  // The title is there first: bodies from files come, and the valley grows, while the player reads it.
  app.bodies = sleep(0).then(() => stage("rig", () => loadBodies(app)));
  showTitleScreen(app, scrambles(pageCanvas) ? SCRAMBLED : "");
  performance.mark("start: title");
  fetchGame().catch(() => {}); // whoever enters asks again
  void world.rest.begin();
  // Pictures and sculpting wait for both the bodies and the rest of the world. An error in the
  // world's rest is logged and does not hold them up.
  await Promise.all([app.bodies, world.rest.done.catch(console.error)]);
  setTimeout(() => buildItemPictures(app), 800);
  presculpt(app);
}

async function loadBodies(app: AppContext): Promise<void> {
  const { quality } = app.settings;
  // Started before the rig is awaited, so weapons and rig load side by side.
  const arming = loadWeapons(quality);
  try {
    await rig.loadRig(quality);
  } catch (error) {
    console.warn("personagens animados indisponíveis", error);
  }
  await arming;
  // Null means that no loading is pending. It is set even when the rig failed, so nobody waits for
  // bodies that will not come.
  app.bodies = null;
}

/** Item pictures are drawn while nothing else happens, first those that the player is about to see. */
function buildItemPictures({ ui }: AppContext): void {
  // The first function redraws an open panel when pictures are ready, but leaves the chat and a
  // running drag undisturbed. The second names the items wanted first.
  void ui.uiR?.buildIconsAsync(
    () => {
      if (ui.panelMode && ui.panelMode !== "chat" && !ui.drag) ui.refreshSoon();
    },
    () => {
      const { game } = ui;
      // Before a character has entered there is no bag to look at, so three common items take the
      // lead.
      if (!game) return ["pocao_vida", "bandagem", "pocao_mana"];
      const { inv, equip } = game.state;
      // In order: the bag, worn pieces, the hotbar, then what lies in bodies. An item may appear
      // more than once.
      return [
        ...inv.map((stack) => stack.id),
        ...Object.values(equip).flatMap((piece) => (piece ? [piece.id] : [])),
        ...game.hotbar.flatMap((entry) => (entry?.t === "item" ? [entry.id] : [])),
        ...game.corpses.flatMap((corpse) => corpse.items.map((stack) => stack.id)),
      ];
    },
  );
}

tellMissingParts();
migrateServerUrl();
/**
 * Not awaited here, so recovery runs beside the loading. Failure and timeout are swallowed, and
 * `start` waits on this promise before it shows the title.
 */
const recovered = inTime(recoverSaves(), RECOVERY_MS).catch(() => {});
// Later reports count the model files that were loaded; browsers keep 250 by default.
performance.setResourceTimingBufferSize?.(3000);
// A failed or slow probe does not stop the start. The choice of light models comes after it
// because it may use the answer.
await inTime(probeAssetPackage(), PROBE_MS).catch(() => {});
decideLightModels(chooseQuality());
const loading = createLoadingScreen();
try {
  await start(loading);
} catch (error) {
  console.error(error);
  // Unexpected errors go to the console in full; the player reads a general sentence asking for a
  // reload.
  const told = error instanceof CannotDraw ? error.message : "Tessmar não conseguiu iniciar. Recarregue a página.";
  loading.fail(told);
}
