/*
 * Fills a listening page with controls while the module loads; the helpers that show something
 * append it to the body, so the order of the statements is the order on the page. The controls
 * work on one desk: checkboxes and area buttons set its state, and the effect sliders are read
 * when a sound is played. The first press of a sound or area button opens the desk if nothing has
 * opened it yet. At the end a timer and a frame loop start, and the operations go onto the window
 * for scripts to call.
 */
import { SOUNDS } from "../../client/src/audio/rules/sounds";
import { THEMES } from "../../client/src/audio/rules/themes";
import type { SoundName } from "../../client/src/audio/types";
import { blindFight } from "./blind";
import { Desk, paceOf, timeBank } from "./desk";
import { type Recording, recordArea, recordEffect } from "./recordings";

/** All sounds and themes on one page, and the same operations for the command that saves them. */

declare global {
  interface Window {
    desk?: Desk;
    sounds?: string[];
    areas?: string[];
    /** Every variant of a sound, from the bank. */
    recordSound?: (name: string) => Recording[];
    recordArea?: typeof recordArea;
    timeBank?: typeof timeBank;
    blindFight?: typeof blindFight;
  }
}

const desk = new Desk();

type Child = Node | string;

function make<K extends keyof HTMLElementTagNameMap>(tag: K, ...children: Child[]): HTMLElementTagNameMap[K] {
  const element = document.createElement(tag);
  element.append(...children);
  return element;
}

const section = (title: string, ...children: Child[]): void => document.body.append(make("h2", title), ...children);

/**
 * The desk is opened inside the click, because browsers let audio start only after a gesture. A
 * press that finds a context already there resumes it and acts at once.
 */
function button(text: string, press: (button: HTMLButtonElement) => void): HTMLButtonElement {
  const element = make("button", text);
  element.onclick = async () => {
    if (desk.sound.ctx) desk.sound.resume();
    else {
      desk.open();
      await desk.sound.ready; // so that the first press is heard too
    }
    press(element);
  };
  return element;
}

const press = (element: HTMLButtonElement, on: boolean): void => element.setAttribute("aria-pressed", `${on}`);

interface Slider {
  value: number;
}

function slider(
  text: string,
  [from, to, at]: [number, number, number],
  unit = "",
  moved?: (v: number) => void,
): Slider {
  const input = make("input");
  // The limits and the step come before the value, since the browser fits a value to those in
  // force: with the default step of 1, a volume of 0.5 could not be held.
  Object.assign(input, { type: "range", min: `${from}`, max: `${to}`, step: `${(to - from) / 100}`, value: `${at}` });
  const shown = make("output");
  // The caller keeps this object and reads it later, so it must be changed in place, not replaced.
  const state: Slider = { value: at };
  const show = (): void => {
    state.value = Number(input.value);
    shown.value = `${Math.round(state.value * 100) / 100}${unit}`;
  };
  input.oninput = () => {
    show();
    moved?.(state.value);
  };
  show();
  document.body.append(make("label", text, input, shown));
  return state;
}

/**
 * Nothing is called for the starting state, so it has to match what the desk already holds.
 */
function checkbox(text: string, on: boolean, changed: (on: boolean) => void): void {
  const input = make("input");
  input.type = "checkbox";
  input.checked = on;
  input.onchange = () => changed(input.checked);
  document.body.append(make("label", input, text));
}

// Volumes
section("Volumes");
checkbox("Sound", true, (on) => {
  desk.sound.enabled = on;
});
const { vol } = desk.sound.music;
slider("Music", [0, 1, vol.music], "", (v) => desk.sound.music.setVolume("music", v));
slider("Effects", [0, 1, vol.sfx], "", (v) => desk.sound.music.setVolume("sfx", v));

// Effects
section("Effects");
const loudness = slider("Volume", [0, 1.5, 1]);
const rate = slider("Rate", [0.5, 2, 1]);
const distance = slider("Distance", [0, 40, 0], " m");
const direction = slider("Direction", [-180, 180, 0], "° right");
let again = false;
checkbox("Again and again", false, (on) => {
  again = on;
  if (!on) clearInterval(repeating);
});
/**
 * One timer serves the whole page, so a newly pressed sound replaces the one that repeats.
 * Clearing it while undefined does nothing.
 */
let repeating: ReturnType<typeof setInterval> | undefined;

function playEffect(name: SoundName): void {
  // Degrees become a place around the origin: 90° at 10 m gives x 10 and z near 0, while 0° at 10
  // m gives z −10.
  const angle = (direction.value * Math.PI) / 180;
  const at = { x: Math.sin(angle) * distance.value, z: -Math.cos(angle) * distance.value };
  desk.sound.play(name, { vol: loudness.value, rate: rate.value, at });
}

/** Each family begins with this sound of the table. */
const FAMILIES: Partial<Record<string, string>> = {
  swing: "fight",
  death: "bodies and voices",
  bow: "ranged, magic and moves",
  chop: "work and water",
  pick: "interface",
  step_grass: "steps",
  bird: "ambience",
  loop_wind: "loops",
};

// A heading appears where the first sound of a family comes up, so the headings depend on the
// order of the table's keys.
for (const name of Object.keys(SOUNDS) as SoundName[]) {
  const family = FAMILIES[name];
  if (family) document.body.append(make("h3", family));
  let stop: (() => void) | null = null;
  const effect = button(name, (element) => {
    clearInterval(repeating);
    if (!SOUNDS[name]?.loop) {
      playEffect(name);
      // Only the name is bound to the timer; the sliders are read anew each time, so moving one
      // changes the next repeat.
      if (again) repeating = setInterval(playEffect, paceOf(name) * 1000, name);
      return;
    }
    if (stop) stop();
    // Every button has its own stop, so several loops can sound together and a second press ends
    // just its own.
    stop = stop ? null : desk.playLoop(name);
    press(element, !!stop);
  });
  document.body.append(effect);
}

// Areas
section("Areas");
checkbox("Night", false, (on) => {
  desk.context.night = on;
});
checkbox("Fight", false, (on) => {
  desk.context.combat = on;
});
checkbox("Light audio", false, (on) => desk.open(on));
checkbox("A shore near by", false, (on) => {
  desk.shore = on;
});
checkbox("A fire near by", false, (on) => {
  desk.fire = on;
});
document.body.append(make("br"));
/**
 * The handler reads the finished list only when pressed, after the map has filled it, and leaves
 * just one area marked.
 */
const areas = Object.keys(THEMES).map((area) =>
  button(area, (pressed) => {
    desk.context.area = area;
    for (const other of areas) press(other, other === pressed);
  }),
);
document.body.append(...areas);

// Figures
const figures = make("dl");
section("Figures", figures);

const inMs = (seconds: number | null): string => (seconds === null ? "–" : `${(seconds * 1000).toFixed(0)} ms`);

function showFigures(): void {
  const { sound, times, peak, bankFrom } = desk;
  const { nodes, played, dropped, stolen, peak: most } = sound.stats;
  // Done before the voices are counted below, by the audio clock, or at 0 while there is no
  // context.
  sound.reap(sound.ctx?.currentTime ?? 0);
  const rows: Record<string, string> = {
    "Audio context": sound.ctx ? `${sound.ctx.state}, ${sound.ctx.sampleRate} Hz` : "none before the first press",
    Bank: `${sound.bank.size} sounds, ${bankFrom}`,
    "25th sound, last": `${inMs(times.first)}, ${inMs(times.all)}`,
    Voices: `${sound.voices.length} of ${sound.maxVoices}, at most ${most}`,
    Nodes: `${nodes} for ${played} sounds`,
    "Dropped, stolen": `${dropped}, ${stolen}`,
    "Highest peak": `${peak.toFixed(3)}`,
  };
  figures.replaceChildren(...Object.entries(rows).flatMap(([name, value]) => [make("dt", name), make("dd", value)]));
}

setInterval(showFigures, 250);
showFigures();

/**
 * The browser calls back once for each request, so every frame asks for the next. In a hidden tab
 * the desk gets no frames.
 */
function frame(now: number): void {
  desk.frame(now);
  requestAnimationFrame(frame);
}
requestAnimationFrame(frame);

// These are all set without a pause between them, so a script that has waited for the desk finds
// the rest too.
window.desk = desk;
window.sounds = Object.keys(SOUNDS);
window.areas = Object.keys(THEMES);
// A sound without buffers gives an empty list.
window.recordSound = (name) =>
  (desk.sound.buf(name as SoundName) ?? []).map((buffer, variant) => recordEffect(name as SoundName, variant, buffer));
window.recordArea = recordArea;
window.timeBank = timeBank;
window.blindFight = blindFight;
