/*
 * Draws one sheet that compares an animal built in code with the one loaded from a file, in the
 * same scenes. The rig library in force while a model is made decides which of the two it becomes,
 * so the code cells are built first, then the library is set, the file cells are built, and the
 * library is taken away again. Rows of the two kinds then alternate on the sheet.
 */
import { makeMonsterModel } from "../../client/src/models/models";
import { setRigLib } from "../../client/src/models/rig/library";
import { ANIMAL_RIGS } from "../../client/src/models/rig/names";
import type { Model } from "../../client/src/models/types";
import { makeModelLoader } from "../../client/src/render/assets/model-loader";
import { mannequinLibrary } from "../assets/bodies/mannequin";
import type { Files } from "./pairs";
import { type Cell, drawSheet, type Script } from "./sheet";
import type { Studio, View } from "./studio";

/**
 * The attack is −1 outside the blow and otherwise its progress: at 0.5 s it is (0.5 − 0.2) / 0.6 =
 * 0.5, and it reaches 1 at 0.8 s.
 */
const blow: Script = (t) => ({ attack: t > 0.2 && t < 0.9 ? (t - 0.2) / 0.6 : -1 });
const walk: Script = () => ({ moving: true, speedK: 0.55 });
const run: Script = () => ({ moving: true, speedK: 1.6 });

/** What an animal does, and how it is seen: metres of the picture's height for an animal that is 1 m high. */
const SCENES: readonly (readonly [label: string, view: View, cell?: Partial<Cell>])[] = [
  ["side", { yaw: Math.PI / 2, pitch: 0.04 }],
  ["front", { yaw: 0.6, pitch: 0.15 }],
  ["desktop", { yaw: 0.7, pitch: 0.855, tall: 4.6 }],
  ["phone", { yaw: 0.7, pitch: 0.855, tall: 9 }],
  ["behind", { yaw: 2.5, pitch: 0.855, tall: 4.6 }],
  ["walk", { yaw: 1.2, pitch: 0.1 }, { state: walk, run: 1.1, pace: 2.2 }],
  ["walk, later", { yaw: 1.2, pitch: 0.1 }, { state: walk, run: 0.3, pace: 2.2 }],
  ["run", { yaw: 1.2, pitch: 0.1 }, { state: run, run: 1, pace: 6.4 }],
  ["run, later", { yaw: 1.2, pitch: 0.1 }, { state: run, run: 0.12, pace: 6.4 }],
  ["run, later", { yaw: 1.2, pitch: 0.1 }, { state: run, run: 0.12, pace: 6.4 }],
  ["wind-up", { yaw: 1.2, pitch: 0.1 }, { state: blow, run: 0.42 }],
  ["strike", { yaw: 1.2, pitch: 0.1 }, { state: blow, from: 0.42, run: 0.13 }],
  ["after", { yaw: 1.2, pitch: 0.1 }, { state: blow, from: 0.55, run: 0.15 }],
  ["graze", { yaw: 1.2, pitch: 0.1 }, { state: { eat: true }, run: 2.2 }],
  ["dead", { yaw: 1.2, pitch: 0.5 }, { state: (t) => ({ dead: 0.01 + t }), run: 2 }],
];

/**
 * The 15 scenes fall into three groups of five, so the sheet has six rows, code above file in each
 * group.
 */
const COLUMNS = 5;

/** An animal made in code above the one of a file, in the game's light. */
export async function drawAnimals(studio: Studio, key: string, files: Files): Promise<HTMLCanvasElement> {
  const lib = mannequinLibrary({});
  // The key must be in the table and its file among those given, or loading fails.
  const file = ANIMAL_RIGS[key]!.file;
  const { scene, animations } = await (await makeModelLoader()).loadAsync(files[file]!);
  lib.animals[file] = { scene, clips: animations };
  // Still scenes share one body and scenes with a cell of their own share another. A body 3.4 m
  // high doubles a height of 4.6 to 9.2, while one up to 1.7 m leaves it alone. The scene's own
  // cell is spread last, so its state replaces the resting one.
  const cellsOf = (label: string): Cell[] => {
    const make = (): Model => makeMonsterModel(key, 1, "", 0);
    const standing = make();
    const moving = make();
    return SCENES.map(([name, view, cell]) => ({
      label: `${label}, ${name}`,
      model: () => (cell ? moving : standing),
      // A large body is seen from farther away.
      view: view.tall
        ? { ...view, tall: view.tall * Math.max(1, standing.height / 1.7), middle: standing.height / 2 }
        : view,
      state: { eat: false },
      ...cell,
    }));
  };
  const landed = cellsOf("code");
  setRigLib(lib);
  const loaded = cellsOf("file");
  // The models exist by now, since both bodies are made while cellsOf runs and not when a cell is
  // drawn.
  setRigLib(null);
  const cells: Cell[] = [];
  for (let i = 0; i < SCENES.length; i += COLUMNS)
    cells.push(...landed.slice(i, i + COLUMNS), ...loaded.slice(i, i + COLUMNS));
  return drawSheet(studio, { columns: COLUMNS, width: 300, height: 270, cells });
}
