import { newAnimState } from "../../client/src/models/anim-state";
import { animate, setHeld } from "../../client/src/models/models";
import type { AnimState, Model } from "../../client/src/models/types";
import type { Studio, View } from "./studio";

/** What an actor does, by the second. */
export type Script = (t: number) => Partial<AnimState>;

/** One picture of a sheet. */
export interface Cell {
  label: string;
  /** Called once; cells may share a model by returning the same one. */
  model: () => Model;
  held?: readonly [weapon: string | null, offhand?: string | null];
  /** What it does, or what it does at which second. */
  state?: Partial<AnimState> | Script;
  /** Seconds that the state runs before the picture, in steps of 1/60, and the second at which that begins. */
  run?: number;
  from?: number;
  /** Last changes, after the pose. */
  after?: (model: Model) => void;
  view: View | ((model: Model) => View);
  /** Metres per second at which it goes over the ground. */
  pace?: number;
  black?: boolean;
  night?: boolean;
}

export interface Sheet {
  columns: number;
  /** Pictures of one body, where it is compared with another; a row unless given. */
  each?: number;
  width: number;
  height: number;
  cells: Cell[];
}

/** Lets a state run on a model, as the game would. */
export function play(model: Model, { state = {}, run = 0.5, from = 0, pace = 0 }: Partial<Cell>): void {
  const now = newAnimState();
  const steps = Math.max(1, Math.round(run * 60));
  for (let i = 1; i <= steps; i++) {
    const t = from + i / 60;
    Object.assign(now, typeof state === "function" ? state(t) : state);
    now.t = t;
    if (now.moving) model.root.position.z += pace / 60;
    animate(model, now, 1 / 60);
  }
}

/** Which of two compared bodies is which: the words that their labels begin or go on with. */
const SOURCE = /\b(code|file)(, )?/;

/** For whoever is to choose without knowing: compared bodies change places by chance, and labels keep silent. */
export const blind = { on: false, answers: [] as string[] };

/** What is wanted of a sheet: the light of a torch, only cells with one of these words in their labels, larger ones. */
export const wishes = { night: false, only: [] as readonly string[], zoom: 1 };

/** Where each cell goes. */
function placesOf({ cells, columns, each = columns }: Sheet): number[] {
  const places = cells.map((_, i) => i);
  const sourceAt = (i: number): string | undefined => SOURCE.exec(cells[i]?.label ?? "")?.[1];
  for (let i = 0; blind.on && i < cells.length; i += 2 * each) {
    const [first, second] = [sourceAt(i), sourceAt(i + each)];
    if (!first || !second || first === second) continue;
    const swapped = crypto.getRandomValues(new Uint8Array(1))[0]! < 128;
    for (let k = i; swapped && k < i + each; k++) {
      places[k] = k + each;
      places[k + each] = k;
    }
    const name = cells[i]!.label.replace(SOURCE, "");
    blind.answers.push(`${blind.answers.length + 1}. ${name}: first ${swapped ? second : first}`);
  }
  return places;
}

/** Draws every cell and joins them into one picture with the labels below. */
export function drawSheet(studio: Studio, whole: Sheet): HTMLCanvasElement {
  const { only, zoom } = wishes;
  const sheet = {
    ...whole,
    cells: whole.cells.filter(({ label }) => !only.length || only.some((w) => label.includes(w))),
  };
  const { columns, cells } = sheet;
  const [width, height] = [whole.width * zoom, whole.height * zoom];
  const label = 16;
  const canvas = document.createElement("canvas");
  canvas.width = columns * width;
  canvas.height = Math.ceil(cells.length / columns) * (height + label);
  const page = canvas.getContext("2d")!;
  page.fillStyle = "#16140f";
  page.fillRect(0, 0, canvas.width, canvas.height);
  page.font = "12px sans-serif";
  page.textAlign = "center";
  studio.renderer.setPixelRatio(1);
  studio.renderer.setSize(width, height, false);
  const places = placesOf(sheet);
  cells.forEach((cell, i) => {
    const model = cell.model();
    if (cell.held) setHeld(model, cell.held[0], cell.held[1]);
    play(model, cell);
    cell.after?.(model);
    // The figure stays where it is, and the ground passes.
    const { position } = model.root;
    const gone = position.z;
    position.z = 0;
    studio.show(model.root, model.opts?.hero);
    studio.walk(gone);
    studio.night(cell.night ?? wishes.night);
    studio.black(cell.black ?? false);
    studio.aim(typeof cell.view === "function" ? cell.view(model) : cell.view, width / height);
    studio.renderer.render(studio.scene, studio.camera);
    position.z = gone;
    const place = places[i]!;
    const x = (place % columns) * width;
    const y = Math.floor(place / columns) * (height + label);
    page.drawImage(studio.renderer.domElement, x, y);
    page.fillStyle = "#e8dfc8";
    page.fillText(blind.on ? cell.label.replace(SOURCE, "") : cell.label, x + width / 2, y + height + 12);
  });
  return canvas;
}
