import type { Color } from "three";
import { perf } from "../render/perf-state";
import { uOpenDay } from "../render/uniforms";
import type { AppContext } from "./context";
import { frameDrawer } from "./draw-frame";
import { adaptedRatio, FrameWindow, frameStep } from "./frame-time";

/** While a hard blow lands, time nearly stands still. */
const HIT_STOP_SPEED = 0.08;
/** Milliseconds between two frames that say nothing about the device: it slept, or loaded something. */
const LONGEST_GAP = 1000;
/** Records kept in the debug handle's `rec`. */
const KEPT_RECORDS = 4000;

/** Sky and haze behind the title. */
const EVENING = 0x1c2438;

/** Times at which each stage of the frame ended, in milliseconds; the first is its start. */
const marks = new Float64Array(7);

const automated = (): boolean => typeof navigator !== "undefined" && navigator.webdriver === true;

/** Starts the only per-frame driver of the page. It never stops. */
export function startFrameLoop(app: AppContext): void {
  const opened = performance.now();
  const statistics = new FrameWindow();
  const adaptation = new FrameWindow(LONGEST_GAP);
  const line = document.getElementById("fps");
  const drawScene = frameDrawer(app);
  app.handle.drawFrame = (dt = 1 / 60) => {
    const { renderer } = app;
    renderer.info.reset();
    renderer.resetState();
    renderer.shadowMap.needsUpdate = true;
    drawScene(dt, (performance.now() - opened) / 1000, true);
  };
  let lastStamp = 0;
  let orbit = 0.6;

  document.addEventListener("visibilitychange", () => {
    if (document.hidden) return;
    statistics.restart(performance.now());
    adaptation.restart(performance.now());
  });

  /** The town, slowly circled, while nobody has entered yet. */
  function titleView(dt: number): void {
    const { camera, sun, world, fx, ui } = app;
    ui.uiR?.update(dt);
    orbit += 0.04 * dt;
    camera.position.set(30 * Math.cos(orbit), world.heightAt(0, 0) + 16, 30 * Math.sin(orbit));
    camera.lookAt(0, 3, 0);
    sun.position.set(30, 45, 25);
    sun.target.position.set(0, 0, 0);
    eveningOverTown();
    _ground.x = camera.position.x * 0.3;
    _ground.z = camera.position.z * 0.3;
    _ground.y = world.heightAt(_ground.x, _ground.z);
    fx.ambient(dt, _ground, false, "town");
  }

  /** The town by evening: blue air, warm windows. Whoever enters finds the game's own sky, which sets all of this anew. */
  function eveningOverTown(): void {
    const { scene, sun, hemi, world } = app;
    sun.color.setHex(0x8aa2e0);
    sun.intensity = 2.4;
    hemi.color.setHex(0x6c7cb8);
    hemi.intensity = 1.9;
    scene.environmentIntensity = 0.45;
    scene.fog?.color.setHex(EVENING);
    (scene.background as Color | null)?.setHex(EVENING);
    uOpenDay.value = 0;
    for (const light of world.lights) light.userData.k = 1.9;
  }

  function draw(dt: number, elapsed: number): void {
    const { shadowMap } = app.renderer;
    if (!shadowMap.autoUpdate && !app.holdShadow && perf.frame % 2 === 1) shadowMap.needsUpdate = true;
    // Behind the crossing's screen nobody sees anything: the graphics card is left to what is being built.
    marks[4] = drawScene(dt, elapsed, !app.skipRender && !app.game?.crossing);
    marks[5] = performance.now();
  }

  function frame(stamp = 0): void {
    requestAnimationFrame(frame);
    const now = performance.now();
    const passed = marks[0] ? (now - marks[0]) / 1000 : 0;
    marks[0] = now;
    let dt = frameStep(stamp, lastStamp, passed);
    lastStamp = stamp;
    const { renderer, game, world, fx } = app;
    // Nobody should be bitten in a world that he cannot see.
    if (renderer.getContext().isContextLost()) return;
    if (game && game.hitStop > 0) {
      game.hitStop -= dt;
      dt *= HIT_STOP_SPEED;
    }
    const elapsed = (now - opened) / 1000;
    renderer.info.reset();
    renderer.resetState();
    if (game) game.update(dt);
    else titleView(dt);
    marks[1] = performance.now();
    world.update(dt, elapsed);
    marks[2] = performance.now();
    fx.update(dt);
    marks[3] = performance.now();
    draw(dt, elapsed);
    if (game) app.ui.update(dt, app.camera);
    marks[6] = performance.now();
    record(app, dt);
    measure(marks[6]);
  }

  function measure(now: number): void {
    const { renderer, settings, post } = app;
    const seconds = statistics.add(now, 0.5, now - (marks[0] ?? now));
    if (seconds && line) {
      const { frames, cpu } = statistics;
      const { calls, triangles } = renderer.info.render;
      line.textContent = [
        `${Math.round(frames / seconds)} FPS`,
        `quadro ${Math.round((seconds * 1000) / frames)} ms`,
        `CPU ${Math.round(cpu / Math.max(1, frames))} ms`,
        `${calls} dc`,
        `${Math.round(triangles / 1000)}k tri`,
        `${renderer.domElement.width}×${renderer.domElement.height}`,
        app.gpuName,
      ].join(" · ");
    }
    if (seconds) statistics.restart(now);
    if (app.game?.crossing) adaptation.restart(now);
    const stretch = adaptation.add(now, 2.5);
    if (!stretch) return;
    const ratio = renderer.getPixelRatio();
    const better = adaptedRatio(ratio, adaptation.frames / stretch, settings, devicePixelRatio);
    adaptation.restart(now);
    if (better === ratio || automated() || app.ui._perfTest) return;
    renderer.setPixelRatio(better);
    post.resize();
  }

  statistics.restart(performance.now());
  adaptation.restart(performance.now());
  frame();
}

const _ground = { x: 0, y: 0, z: 0 };

const round = (value: number, digits: number): number => Number(value.toFixed(digits));

/** Adds this frame to the debug handle's record, when a script asked for one. */
function record({ handle }: AppContext, dt: number): void {
  const { rec } = handle;
  if (!Array.isArray(rec)) return;
  const stage = (i: number) => round((marks[i] ?? 0) - (marks[i - 1] ?? 0), 2);
  const [game, world, fx, cull, render, ui] = [stage(1), stage(2), stage(3), stage(4), stage(5), stage(6)];
  rec.push({ dt: round(dt * 1000, 1), game, world, fx, cull, render, ui });
  if (rec.length > KEPT_RECORDS) rec.splice(0, rec.length - KEPT_RECORDS);
}
