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

/** Draws every cell and joins them into one picture with the labels below. */
export function drawSheet(studio: Studio, sheet: Sheet): HTMLCanvasElement {
  const { columns, width, height, cells } = sheet;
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
    studio.night(cell.night ?? false);
    studio.black(cell.black ?? false);
    studio.aim(typeof cell.view === "function" ? cell.view(model) : cell.view, width / height);
    studio.renderer.render(studio.scene, studio.camera);
    position.z = gone;
    const x = (i % columns) * width;
    const y = Math.floor(i / columns) * (height + label);
    page.drawImage(studio.renderer.domElement, x, y);
    page.fillStyle = "#e8dfc8";
    page.fillText(cell.label, x + width / 2, y + height + 12);
  });
  return canvas;
}
