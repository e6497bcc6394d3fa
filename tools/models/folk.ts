import { TOWNSPEOPLE } from "../../client/src/game/rules/npc-table";
import { makeHumanoid } from "../../client/src/models/models";
import { setRigLib } from "../../client/src/models/rig/library";
import type { ModelOpts } from "../../client/src/models/types";
import { type Files, libraryOf, VIEWS } from "./pairs";
import { type Cell, drawSheet } from "./sheet";
import type { Studio } from "./studio";

/** The people of the town, made in code above those of some files. */
export async function drawFolk(studio: Studio, files: Files): Promise<HTMLCanvasElement> {
  setRigLib(await libraryOf(files));
  const row = (look: ModelOpts, label: string): Cell[] => {
    const model = makeHumanoid(look);
    return VIEWS.map(([name, view]) => ({
      label: `${label}, ${name}`,
      model: () => model,
      view: name === "face" ? { ...view, middle: look.procedural ? 1.76 : 1.64 } : view,
    }));
  };
  const cells = TOWNSPEOPLE.flatMap(({ name, look }) => [
    ...row({ ...look, procedural: true }, name),
    ...row({ ...look }, name),
  ]);
  const canvas = drawSheet(studio, { columns: VIEWS.length, width: 300, height: 300, cells });
  setRigLib(null);
  return canvas;
}
