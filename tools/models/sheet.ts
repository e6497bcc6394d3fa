import { animate, setHeld } from "../../client/src/models/models";
import type { AnimState, Model } from "../../client/src/models/types";
import type { Studio, View } from "./studio";

/** One picture of a sheet. */
export interface Cell {
  label: string;
  /** Called once; cells may share a model by returning the same one. */
  model: () => Model;
  held?: readonly [weapon: string | null, offhand?: string | null];
  state?: Partial<AnimState>;
  /** Seconds that the state runs before the picture, in steps of 1/60. */
  run?: number;
  /** Last changes, after the pose. */
  then?: (model: Model) => void;
  view: View | ((model: Model) => View);
  /** Metres per second at which the ground passes. */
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

export const STILL: AnimState = { t: 0, moving: false, attack: -1, dead: 0, speedK: 1 };

/** Lets a state run on a model, as the game would. */
export function play(model: Model, state: Partial<AnimState>, seconds: number): AnimState {
  const now = { ...STILL, ...state };
  const steps = Math.max(1, Math.round(seconds * 60));
  for (let i = 0; i < steps; i++) {
    now.t = (now.t ?? 0) + 1 / 60;
    animate(model, now, 1 / 60);
  }
  return now;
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
    const run = cell.run ?? 0.5;
    play(model, cell.state ?? {}, run);
    cell.then?.(model);
    studio.show(model.root);
    studio.walk((cell.pace ?? 0) * run);
    studio.night(cell.night ?? false);
    studio.black(cell.black ?? false);
    studio.aim(typeof cell.view === "function" ? cell.view(model) : cell.view, width / height);
    studio.renderer.render(studio.scene, studio.camera);
    const x = (i % columns) * width;
    const y = Math.floor(i / columns) * (height + label);
    page.drawImage(studio.renderer.domElement, x, y);
    page.fillStyle = "#e8dfc8";
    page.fillText(cell.label, x + width / 2, y + height + 12);
  });
  return canvas;
}
