/*
 * Draws a sheet of weapons in a hero's hand, the one made in code followed by the one from a file.
 * A single hero serves all cells; what changes is the weapon table of the shared kit, which each
 * cell sets when its model is asked for. The library and the kit are put back after the sheet is
 * drawn.
 */
import { heroOpts } from "../../client/src/game/rules/appearance";
import { makeHumanoid } from "../../client/src/models/models";
import { setRigLib } from "../../client/src/models/rig/library";
import { modelKit } from "../../client/src/models/shared";
import { isShield } from "../../client/src/models/weapons/tables";
import { makeModelLoader } from "../../client/src/render/assets/model-loader";
import { fitWeapon } from "../../client/src/render/assets/prop-models";
import { WEAPON_MODELS } from "../../client/src/render/assets/weapon-models";
import type { PropModel } from "../../client/src/render/types";
import { type Files, libraryOf } from "./pairs";
import { type Cell, drawSheet } from "./sheet";
import type { Studio, View } from "./studio";

/** From near, while he takes aim; then as the game's camera sees them. */
const SHOWN: readonly (readonly [label: string, view: View, cell?: Partial<Cell>])[] = [
  ["blow", { tall: 2.6, yaw: -0.5, pitch: 0.15, middle: 1.1 }, { state: { attack: 0.3 }, run: 0.02 }],
  ["desktop", { tall: 3.6, yaw: -0.7, pitch: 0.855, middle: 0.9 }],
];

/** Weapons made in code in a hero's hand, each beside the one of a file. */
export async function drawArms(studio: Studio, files: Files): Promise<HTMLCanvasElement> {
  setRigLib(await libraryOf(files));
  const hero = makeHumanoid(heroOpts("#2f6fd6", "#cfa386", "", { sex: "male", hair: "short", hairColor: "#4a2f1c" }));
  const kit = modelKit();
  const cells: Cell[] = [];
  for (const [file, fit] of Object.entries(WEAPON_MODELS)) {
    const address = files[file];
    // A weapon without a file gets no cells at all, not even for its code form.
    if (!address) continue;
    const loaded = fitWeapon((await (await makeModelLoader()).loadAsync(address)).scene, fit);
    // Adds one cell for each view, so the two calls below give every weapon four cells.
    const row = (weapons: Record<string, PropModel>, label: string): void => {
      for (const [name, view, cell] of SHOWN)
        cells.push({
          label: `${fit.model}, ${label}, ${name}`,
          model() {
            // Set here and not when the cell is built, because all cells share the kit and the
            // last weapon would otherwise win.
            kit.weapons = weapons;
            return hero;
          },
          held: isShield(fit.model) ? [null, fit.model] : [fit.model],
          view,
          state: { attack: -1 },
          ...cell,
        });
    };
    row({}, "code");
    row({ [fit.model]: loaded }, "file");
  }
  // Eight columns hold two weapons side by side, with four cells each.
  const canvas = drawSheet(studio, { columns: SHOWN.length * 4, each: SHOWN.length, width: 270, height: 270, cells });
  // This has to follow the drawing, as the cells write to the kit when their models are fetched.
  kit.weapons = {};
  setRigLib(null);
  return canvas;
}
