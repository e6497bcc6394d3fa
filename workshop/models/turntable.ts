/*
 * Runs a live viewer in the page: a bar of controls over the studio's picture, and a loop that
 * poses and draws the chosen body each frame. A change of body, weapon or offhand builds a new
 * model, while the state, the sliders and the outline are read afresh in the loop. The clock
 * drives the pose, the shader time and the ground's marks together, so the speed slider slows them
 * all alike.
 */
import { newAnimState } from "../../client/src/models/anim-state";
import { animate, flashRim, makeHumanoid, makeMonsterModel, setHeld } from "../../client/src/models/models";
import type { Model, ModelOpts } from "../../client/src/models/types";
import { WEAPON_KINDS } from "../../client/src/models/weapons/kinds";
import { uTime } from "../../client/src/render/uniforms";
import { BODY_KEYS } from "./figures";
import { STATES } from "./states";
import type { Studio } from "./studio";

/**
 * The keys are also the names in the body list, and they are looked up before the monsters, so a
 * key that both share would show the person.
 */
const PEOPLE: { [name: string]: ModelOpts } = {
  hero: { hero: true, pauldron: "leather", hairStyle: "short" },
  heroine: { hero: true, sex: "female", pauldron: "leather", hairStyle: "long", hair: 0x8a3a18 },
  "hero in plate": { hero: true, chest: "metal", helm: "metal", pauldron: "metal" },
  villager: { cloth: 0x6a4a2a },
  "villager with cape": { cape: 0x7a2020, beard: "full" },
};

/**
 * The first name is chosen at the start, and `onChange` does not run for it.
 */
function choice(bar: HTMLElement, label: string, names: readonly string[], onChange: () => void): HTMLSelectElement {
  const select = document.createElement("select");
  for (const name of names) select.append(new Option(name));
  select.onchange = onChange;
  const box = document.createElement("label");
  box.append(`${label} `, select);
  bar.append(box);
  return select;
}

function slider(bar: HTMLElement, label: string, value: number): HTMLInputElement {
  const input = Object.assign(document.createElement("input"), { type: "range", min: "0", max: "1", step: "0.01" });
  // Set after the range and step, because the browser fits a range input's value to them.
  input.value = String(value);
  const box = document.createElement("label");
  box.append(`${label} `, input);
  bar.append(box);
  return input;
}

/** Shows any body live: drag to turn it, scroll to come closer. */
export function openTurntable(studio: Studio): void {
  const bar = document.createElement("div");
  bar.style.cssText = "position: fixed; inset: 8px 8px auto; display: flex; gap: 16px; flex-wrap: wrap";
  const view = studio.renderer.domElement;
  document.body.style.margin = "0";
  document.body.append(view, bar);

  let model: Model | null = null;
  let yaw = 0.5;
  let near = 1;
  let clock = 0;
  // Reads the selects declared below it, so it may first run only once they exist. That is why the
  // first call stands after the whole bar.
  const dress = () => {
    model = PEOPLE[kind.value] ? makeHumanoid(PEOPLE[kind.value]) : makeMonsterModel(kind.value);
    setHeld(model, weapon.value, offhand.value);
    studio.show(model.root, model.opts?.hero);
  };
  const kind = choice(bar, "body", [...Object.keys(PEOPLE), ...BODY_KEYS], dress);
  const state = choice(bar, "state", Object.keys(STATES), () => {});
  const weapon = choice(bar, "weapon", ["none", ...Object.keys(WEAPON_KINDS)], dress);
  const offhand = choice(bar, "offhand", ["none", "woodshield", "metalshield", "torch"], dress);
  const tempo = slider(bar, "speed", 1);
  const moment = slider(bar, "moment (0: runs)", 0);
  // Only night changes the lamps. The outline is daylight with a rim that the loop puts on each
  // frame.
  const dark = choice(bar, "light", ["day", "night", "outline"], () => studio.night(dark.value === "night"));
  dress();

  view.onpointermove = (event) => {
    // Turns only while a button is held, one radian for 100 px.
    if (event.buttons) yaw -= event.movementX * 0.01;
  };
  view.onwheel = (event) => {
    near = Math.min(4, Math.max(0.2, near * (event.deltaY > 0 ? 1.1 : 0.9)));
  };
  let last = performance.now();
  studio.renderer.setAnimationLoop((now) => {
    // A frame counts for at most 0.1 s, so a page that slept for 5 s does not leap ahead. The cap
    // comes before the tempo, and tempo 0 freezes the clock.
    const dt = Math.min(0.1, (now - last) / 1000) * Number(tempo.value);
    last = now;
    clock += dt;
    uTime.value = clock;
    if (!model) return;
    // Zero on the slider falls through to the clock, which repeats every 1.25 s: at clock 2 the
    // moment is 0.6.
    const u = Number(moment.value) || (clock * 0.8) % 1;
    // A fresh state each frame, so nothing of the state chosen before lingers.
    const current = newAnimState({ ...STATES[state.value]?.(u), t: clock });
    // As high as a saddle.
    model.root.position.y = current.mounted ? 1.12 : 0;
    animate(model, current, dt);
    flashRim(model, dark.value === "outline");
    // The way is reckoned from the whole clock, not added up: a hero walking at `speedK` 0.5
    // covers 3.1 m in a second. A body at rest puts the marks back at zero.
    studio.walk(current.moving ? clock * (model.opts?.hero ? 6.2 : 4) * (current.speedK ?? 1) : 0);
    // Asked every frame, so a resized window needs no listener.
    const { innerWidth: width, innerHeight: height } = window;
    studio.renderer.setSize(width, height);
    studio.aim({ yaw, tall: Math.max(1.6, model.height * 1.6) * near }, width / height);
    studio.renderer.render(studio.scene, studio.camera);
  });
}
