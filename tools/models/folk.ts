/*
 * Draws sheets for comparison, in which each body made in code stands in the row above the same
 * one made from files. The rig library is a setting shared by all makers of models, so it must be
 * set before a body is built. Both functions put it back to null once their sheet is drawn.
 */
import { Vector3 } from "three";
import { TOWNSPEOPLE } from "../../client/src/game/rules/npc-table";
import { makeHumanoid, makeMonsterModel } from "../../client/src/models/models";
import { setRigLib } from "../../client/src/models/rig/library";
import { MONSTER_RIGS } from "../../client/src/models/rig/names";
import type { Model } from "../../client/src/models/types";
import { type Files, libraryOf, VIEWS } from "./pairs";
import { type Cell, drawSheet } from "./sheet";
import type { Studio } from "./studio";

/**
 * One model serves the whole row and only the view changes. The number replaces the middle of the
 * view named "face", as heads sit at different heights.
 */
const row = (model: Model, label: string, face: number): Cell[] =>
  VIEWS.map(([name, view]) => ({
    label: `${label}, ${name}`,
    model: () => model,
    view: name === "face" ? { ...view, middle: face } : view,
  }));

/** Monsters made in code above those of some files. */
export async function drawMonsters(studio: Studio, files: Files): Promise<HTMLCanvasElement> {
  const lib = await libraryOf(files);
  const cells = Object.entries(MONSTER_RIGS).flatMap(([key, def]) => {
    if (!lib.parts[def!.file]) return [];
    // With no library the first body comes from code; with it back in place the same call builds
    // from the files.
    setRigLib(null);
    const code = makeMonsterModel(key);
    setRigLib(lib);
    const file = makeMonsterModel(key);
    file.root.updateMatrixWorld(true);
    // A head at height 1.5 on a body scaled by 2 gives 1.5 + 0.18 = 1.68. Without a "Head" its
    // height counts as 0.
    const eyes = (file.root.getObjectByName("Head")?.getWorldPosition(new Vector3()).y ?? 0) + 0.09 * file.root.scale.y;
    return [...row(code, `code, ${key}`, code.height * 0.9), ...row(file, `file, ${key}`, eyes)];
  });
  const canvas = drawSheet(studio, { columns: VIEWS.length, width: 300, height: 300, cells });
  setRigLib(null);
  return canvas;
}

/** The people of the town, made in code above those of some files. */
export async function drawFolk(studio: Studio, files: Files): Promise<HTMLCanvasElement> {
  // The library stays set for both rows here, and the procedural flag tells them apart.
  setRigLib(await libraryOf(files));
  const cells = TOWNSPEOPLE.flatMap(({ name, look }) => [
    ...row(makeHumanoid({ ...look, procedural: true }), `code, ${name}`, 1.76),
    ...row(makeHumanoid({ ...look }), `file, ${name}`, 1.64),
  ]);
  const canvas = drawSheet(studio, { columns: VIEWS.length, width: 300, height: 300, cells });
  setRigLib(null);
  return canvas;
}
