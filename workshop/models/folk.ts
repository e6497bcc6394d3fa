/*
 * Draws bodies made in code directly above the same bodies made from files, with one column for
 * each of the shared `VIEWS`. `row` turns one model into its cells, and `headOf` tells it where to
 * aim the close look at a monster's face. Which kind of monster comes out depends on the rig
 * library installed at the moment of making, so `drawMonsters` switches it between the two calls.
 */
import { type SkinnedMesh, Vector3 } from "three";
import { TOWNSPEOPLE } from "../../client/src/game/rules/npc-table";
import { makeHumanoid, makeMonsterModel } from "../../client/src/models/models";
import { setRigLib } from "../../client/src/models/rig/library";
import { MONSTER_RIGS } from "../../client/src/models/rig/names";
import type { Model } from "../../client/src/models/types";
import { type Files, libraryOf, VIEWS } from "./pairs";
import { type Cell, drawSheet } from "./sheet";
import type { Studio } from "./studio";

/** Whoever is taller than people is seen from farther away, but for the game's own camera. */
const row = (model: Model, label: string, face: number): Cell[] => {
  // Never below 1: a body of 3.4 m is framed twice as wide, while one of 1 m keeps the frame of
  // people and looks small.
  const far = Math.max(1, model.height / 1.7);
  return VIEWS.map(([name, view]) => {
    const near = { ...view, tall: view.tall! * far, middle: name === "face" ? face : (view.middle ?? 0) * far };
    return { label: `${label}, ${name}`, model: () => model, view: /desktop|phone/.test(name) ? view : near };
  });
};

/** The height of a monster's head: giants carry theirs elsewhere than people. */
function headOf({ root, height }: Model): number {
  // The body has not been drawn yet, so its world matrices must be brought up to date before
  // corners are measured.
  root.updateMatrixWorld(true);
  const [high, at] = [[] as number[], new Vector3()];
  root.traverse((object) => {
    const { isSkinnedMesh, skeleton, geometry } = object as SkinnedMesh;
    // -1 for plain meshes and for skeletons without a head bone; the loop below then does not run.
    const head = isSkinnedMesh ? skeleton.bones.findIndex(({ name }) => name.toLowerCase() === "head") : -1;
    const { skinIndex, position } = geometry?.attributes ?? {};
    for (let i = 0; head >= 0 && i < position!.count; i++)
      if (skinIndex!.getX(i) === head)
        high.push((object as SkinnedMesh).getVertexPosition(i, at).applyMatrix4(object.matrixWorld).y);
  });
  // The mean height of the corners whose first bone is the head. Without such corners, nine tenths
  // of the body's height stands in.
  return high.length ? high.reduce((sum, y) => sum + y) / high.length : height * 0.9;
}

/** Monsters made in code above those of some files. */
export async function drawMonsters(studio: Studio, files: Files): Promise<HTMLCanvasElement> {
  // Kept in a variable and not installed yet, because the code-made body has to be built without
  // it.
  const lib = await libraryOf(files);
  const cells = Object.entries(MONSTER_RIGS).flatMap(([key, def]) => {
    // A monster whose file is not among the opened ones gets no rows, not even the code-made one.
    if (!lib.parts[def!.file]) return [];
    setRigLib(null);
    const code = makeMonsterModel(key);
    setRigLib(lib);
    const file = makeMonsterModel(key);
    return [...row(code, `code, ${key}`, headOf(code)), ...row(file, `file, ${key}`, headOf(file))];
  });
  const canvas = drawSheet(studio, { columns: VIEWS.length, width: 300, height: 300, cells });
  setRigLib(null);
  return canvas;
}

/** The people of the town, made in code above those of some files. */
export async function drawFolk(studio: Studio, files: Files): Promise<HTMLCanvasElement> {
  // Can stay installed throughout, as `procedural` asks for the code-made body here.
  setRigLib(await libraryOf(files));
  const cells = TOWNSPEOPLE.flatMap(({ name, look }) => [
    ...row(makeHumanoid({ ...look, procedural: true }), `code, ${name}`, 1.76),
    ...row(makeHumanoid({ ...look }), `file, ${name}`, 1.64),
  ]);
  const canvas = drawSheet(studio, { columns: VIEWS.length, width: 300, height: 300, cells });
  setRigLib(null);
  return canvas;
}
