import { sleep } from "../base/clock";
import { lightModels } from "../render/asset-package";
import type { AppContext } from "./context";
import { FrameWindow } from "./frame-time";
import { diagnoseBottleneck, PERF_LABELS, type PerfKey, type PerfVerdict } from "./perf-verdict";

/** Runs the live game without one thing after another, and tells the player what his device has trouble with. */

const COLOR = "#ffd27a";

export interface PerfTestOptions {
  /** Milliseconds before the first scenario, to settle before each one, and to count frames. */
  delay?: number;
  warm?: number;
  ms?: number;
}

export interface PerfTestResult extends PerfVerdict {
  fps: { [key in PerfKey]?: number };
}

type Undo = () => unknown;

interface Scenario {
  key: PerfKey;
  label: string;
  /** Takes one cost away; null when there is none to take. */
  apply(app: AppContext): Undo | null | Promise<Undo | null>;
}

const CHANGES: { readonly [key in PerfKey]: Scenario["apply"] } = {
  normal: () => () => {},
  metade({ renderer, post }) {
    const ratio = renderer.getPixelRatio();
    const set = (value: number): void => {
      renderer.setPixelRatio(value);
      post.resize();
    };
    set(ratio * 0.5);
    return () => set(ratio);
  },
  reflexo({ scene }) {
    const { environment } = scene;
    scene.environment = null;
    return () => {
      scene.environment = environment;
    };
  },
  sombra(app) {
    const { shadowMap } = app.renderer;
    if (!shadowMap.enabled) return null;
    const { autoUpdate } = shadowMap;
    app.holdShadow = true;
    shadowMap.autoUpdate = false;
    shadowMap.needsUpdate = false;
    return () => {
      app.holdShadow = false;
      shadowMap.autoUpdate = autoUpdate;
      shadowMap.needsUpdate = true;
    };
  },
  particulas({ fx }) {
    fx.setParticles(false);
    return () => fx.setParticles(true);
  },
  musica({ sound: { music } }) {
    if (!music.ready || !music.out) return null;
    const { gain } = music.out;
    const volume = music.vol.music;
    // The live volume alone: `setVolume` would store the silence.
    music.vol.music = 0;
    gain.cancelScheduledValues(0);
    gain.value = 0;
    return () => {
      music.vol.music = volume;
      gain.cancelScheduledValues(0);
      gain.value = volume;
    };
  },
  som({ sound: { ctx } }) {
    if (ctx?.state !== "running") return null;
    // Nobody waits for either: on some phones the sound never tells that it sleeps or wakes.
    void ctx.suspend();
    return () => void ctx.resume();
  },
  cpu(app) {
    app.skipRender = true;
    return () => {
      app.skipRender = false;
    };
  },
};

export const PERF_SCENARIOS: readonly Scenario[] = (Object.keys(PERF_LABELS) as PerfKey[]).map((key) => ({
  key,
  label: PERF_LABELS[key],
  apply: CHANGES[key],
}));

/** Frames per second over `ms` milliseconds in which the page was there to be seen. */
async function frameRate(ms: number): Promise<number> {
  const frames = new FrameWindow();
  // A long gap alone says nothing: the slowest devices need a second for each frame.
  const anew = (): void => frames.restart(performance.now());
  document.addEventListener("visibilitychange", anew);
  try {
    anew();
    for (;;) {
      await new Promise(requestAnimationFrame);
      const seconds = frames.add(performance.now(), ms / 1000);
      if (seconds) return frames.frames / seconds;
    }
  } finally {
    document.removeEventListener("visibilitychange", anew);
  }
}

/** Null when no game runs, or a test already does. Whatever happens, everything is restored. */
export async function runPerfTest(
  app: AppContext,
  { delay = 5000, warm = 1200, ms = 3000 }: PerfTestOptions = {},
): Promise<PerfTestResult | null> {
  const { ui } = app;
  if (!app.game || ui._perfTest) return null;
  const say = (text: string): void => ui.log(text, COLOR);
  ui._perfTest = true;
  const fps: PerfTestResult["fps"] = {};
  let undo: Undo | null = null;
  try {
    if (delay > 0) {
      say(
        `Teste de desempenho em ${Math.round(delay / 1000)} s: entre numa luta ou vá pescar e continue ali por ~40 s.`,
      );
      await sleep(delay);
    }
    say("Testando o desempenho… (continue na luta ou na pesca)");
    for (const { key, apply } of PERF_SCENARIOS) {
      undo = await apply(app);
      if (!undo) continue;
      await sleep(warm);
      fps[key] = await frameRate(ms);
      const restore = undo;
      undo = null;
      await restore();
    }
  } catch (error) {
    say("O teste de desempenho falhou.");
    throw error;
  } finally {
    const restore = undo;
    await (async () => restore?.())().catch(() => {});
    ui._perfTest = false;
  }
  return report(app, fps, say);
}

function report(
  { renderer, settings, gpuName, fx, post }: AppContext,
  fps: PerfTestResult["fps"],
  say: (text: string) => void,
): PerfTestResult {
  const { width, height } = renderer.domElement;
  const marks = [lightModels.on && "leve", !post.enabled && "direto", fx.poolSmall && "partículas 400/200"];
  const device = [
    ...[
      "Desempenho",
      gpuName,
      `${width}×${height} (${devicePixelRatio.toFixed(2)}x)`,
      `gráfico ${settings.quality.replace("medio", "médio")}`,
    ],
    ...marks.filter((mark) => mark !== false),
  ];
  say(device.join(" · "));
  for (const { key, label } of PERF_SCENARIOS) {
    const rate = fps[key];
    say(`  ${label}: ${rate ? `${Math.round(rate)} FPS (${Math.round(1000 / rate)} ms)` : "não se aplica"}`);
  }
  const verdict = diagnoseBottleneck(fps);
  say(verdict.texto);
  if (verdict.ganhos.length) say(`Ganhos: ${verdict.ganhos.join(" · ")}`);
  return { fps, ...verdict };
}
