/*
 * Lines up suits of armour on one sheet: for each sex and look a row of views in code and one from
 * files, then a full metal suit in each metal. Here the `procedural` option picks the body in
 * code, so the rig library stays set throughout. The rows reuse one model each, while the metal
 * cells build theirs only when the sheet asks for it.
 */
import { heroOpts, matTint } from "../../client/src/game/rules/appearance";
import { makeHumanoid } from "../../client/src/models/models";
import { setRigLib } from "../../client/src/models/rig/library";
import type { ArmorLook, Model, ModelOpts } from "../../client/src/models/types";
import { type Files, libraryOf, VIEWS } from "./pairs";
import { type Cell, drawSheet } from "./sheet";
import type { Studio } from "./studio";

const METALS = ["ferro", "cobre", "bronze", "ouro", "verita", "valorita"] as const;
const SEXES = ["male", "female"] as const;

type Sex = (typeof SEXES)[number];

/** Somebody in a whole suit of one kind. */
function dressed(sex: Sex, look: ArmorLook, metal: string, more: ModelOpts): Model {
  // The tint is asked for a chest piece and then used for all five parts. Without one the colour
  // keys are left out altogether, not set to undefined.
  const tint = matTint({ id: "peitoral", mat: metal }) ?? undefined;
  // Mail has no helmet, gloves or boots of its own.
  const rest = look === "chain" ? "leather" : look;
  // Later spreads win, so `more` can override any part of the suit.
  return makeHumanoid({
    ...heroOpts("#2f6fd6", "#cfa386", "", { sex, hair: sex === "male" ? "short" : "long", hairColor: "#4a2f1c" }),
    ...{ chest: look, helm: look === "chain" ? false : look, legs: look, hands: rest, feet: rest },
    ...{ chestMat: metal, helmMat: metal, legsMat: metal, handsMat: metal, feetMat: metal },
    ...(tint !== undefined && {
      chestColor: tint,
      helmColor: tint,
      legsColor: tint,
      handsColor: tint,
      feetColor: tint,
    }),
    ...more,
  });
}

/** Heroes in armour made in code above those of some files; then the six metals, as desktops and phones show them. */
export async function drawSuits(studio: Studio, files: Files): Promise<HTMLCanvasElement> {
  const lib = await libraryOf(files);
  setRigLib(lib);
  const cells: Cell[] = [];
  const row = (sex: Sex, look: ArmorLook, more: ModelOpts, label: string): void => {
    const model = dressed(sex, look, "ferro", more);
    // One body serves the whole row. The face view is set anew, with its middle at 1.72 m for the
    // body in code and 1.62 m for the one from files.
    for (const [name, view] of VIEWS)
      cells.push({
        label: `${label}, ${look}, ${name}`,
        model: () => model,
        view: name === "face" ? { ...view, middle: more.procedural ? 1.72 : 1.62, tall: 0.75 } : view,
      });
  };
  // A sex whose base body is not in the library gets no rows at all, not even those in code.
  for (const sex of SEXES.filter((sex) => lib.parts[`base_${sex}_mpfb`]))
    for (const look of ["leather", "chain", "metal"] as const) {
      row(sex, look, { procedural: true }, "code");
      row(sex, look, {}, "file");
    }
  // Two makes, two views and six metals give 24 cells.
  for (const more of [{ procedural: true }, {}])
    for (const view of [VIEWS[3]!, VIEWS[4]!])
      for (const metal of METALS)
        cells.push({ label: metal, model: () => dressed("male", "metal", metal, more), view: view[1] });
  // Rows of six metals among rows of five views.
  const canvas = drawSheet(studio, { columns: VIEWS.length, width: 300, height: 360, cells });
  // Cleared only after drawing, because the metal cells call `dressed` from within the sheet and
  // need the library then.
  setRigLib(null);
  return canvas;
}
