/*
 * Draws a sheet of hair styles with their beards, seen from three sides in code and from files,
 * and below them the capes, one wearer to a row of six. All bodies are built first, then comes a
 * pause for the pictures of the capes, and only then is the sheet drawn. The rig library and the
 * loader's address rule must both be set before the first body is made.
 */
import { DefaultLoadingManager } from "three";
import { HAIR_STYLES, heroOpts } from "../../client/src/game/rules/appearance";
import { makeHumanoid } from "../../client/src/models/models";
import { setRigLib } from "../../client/src/models/rig/library";
import type { Model, ModelOpts } from "../../client/src/models/types";
import { type Files, libraryOf, VIEWS } from "./pairs";
import { type Cell, drawSheet } from "./sheet";
import type { Studio, View } from "./studio";

const FACE: View = { tall: 0.5, yaw: 0.35, middle: 1.66 };
const ABOVE: View = { tall: 0.6, yaw: 0.4, pitch: 0.855, middle: 1.64 };
const BEHIND: View = { tall: 0.75, yaw: 2.7, pitch: 0.3, middle: 1.55 };
/**
 * Three views in code and three from files fill one row, as do the six views of a cape.
 */
const COLUMNS = 6;

/** Pictures of capes come by themselves, after their wearer, and from the game's own folder. */
const PICTURES = 1500;
const PUBLIC = `${new URL("../../client/public", import.meta.url).href}/`;

const BEARDS = { short: "full", lateral: "goatee", afro: "full" } as const;

/** Every hair style, beard and cape: on heroes made in code, and beside them on those of some files. */
export async function drawWardrobe(studio: Studio, files: Files): Promise<HTMLCanvasElement> {
  // Only addresses that begin with `assets/` are led to the game's folder; others pass unchanged.
  // The rule sits on the shared default manager and stays there after the sheet is done.
  DefaultLoadingManager.setURLModifier((url) => (url.startsWith("assets/") ? PUBLIC + url : url));
  setRigLib(await libraryOf(files));
  const cells: Cell[] = [];
  const show = (label: string, model: Model, views: readonly View[]): void => {
    for (const view of views) cells.push({ label, model: () => model, view });
  };
  const colours = ["#3a2416", "#6a4426", "#a8582a", "#d8b070"];
  for (const sex of ["male", "female"] as const)
    for (const [i, [hair]] of HAIR_STYLES[sex].entries()) {
      // Women, and men whose hair has no entry in the table, get false: `lateral` gives a goatee,
      // an unlisted style no beard.
      const beard = (sex === "male" && BEARDS[hair as keyof typeof BEARDS]) || false;
      const opts = heroOpts("#2f6fd6", "#cfa386", "", { sex, hair, hairColor: colours[i % colours.length], beard });
      // The one made in code is taller.
      const higher = (view: View): View => ({ ...view, middle: (view.middle ?? 0) + 0.12 });
      // The raised views put the middle of the face picture at 1.78 m instead of 1.66.
      show(`code ${sex}, ${hair}`, makeHumanoid({ ...opts, procedural: true }), [FACE, ABOVE, BEHIND].map(higher));
      show(`file ${sex}, ${hair}`, makeHumanoid(opts), [FACE, ABOVE, BEHIND]);
    }
  // Taken by position, with the second view left out, so a new order in `VIEWS` would change these
  // pictures without an error.
  const [bag, , back, desktop, phone] = VIEWS.map(([, view]) => view) as [View, View, View, View, View];
  // The body in code, then one from files without `manto`, then five with it. The label counts
  // from the second: index 1 is cape 0, index 6 is cape 5.
  const capes: ModelOpts[] = [{ procedural: true }, {}, ...[1, 2, 3, 4, 5].map((manto) => ({ manto }))];
  for (const [i, more] of capes.entries()) {
    const look = {
      sex: i % 2 ? "female" : "male",
      hair: i % 2 ? "rabo" : "short",
      hairColor: colours[1],
      beard: false,
    };
    const model = makeHumanoid({ ...heroOpts("#2f6fd6", "#cfa386", "", look), ...more });
    // A yaw of 2.7 is about 155 degrees, which turns the desktop and phone views to the back,
    // where the cape hangs.
    show(i ? `file, cape ${i - 1}` : "code", model, [
      back,
      { ...desktop, yaw: 2.7 },
      { ...phone, yaw: 2.7 },
      bag,
      desktop,
      phone,
    ]);
  }
  // Has to stand after the last body is made, since making it is what sets its pictures loading.
  await new Promise((resolve) => setTimeout(resolve, PICTURES));
  const canvas = drawSheet(studio, { columns: COLUMNS, each: COLUMNS / 2, width: 300, height: 330, cells });
  setRigLib(null);
  return canvas;
}
