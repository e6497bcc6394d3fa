import { existsSync, readFileSync } from "node:fs";
import { getBounds } from "@gltf-transform/core";
import { Box3, Matrix4, type Mesh, Vector3 } from "three";
import { beforeAll, describe, expect, it } from "vitest";
import { initBareModels } from "../../client/src/models/testing";
import { makeWeapon } from "../../client/src/models/weapons/make-weapon";
import { WEAPON_MODELS } from "../../client/src/render/assets/weapon-models";
import { modelIO } from "./compact";
import { ARMS } from "./models";

/** Where weapons lie that are looked at before they go into the game: `npm run assets -- arms --out FOLDER`. */
const PLACE = process.env["TESSMAR_BODIES"] ?? "client/public/assets";

/** How much further than the one made in code a weapon may reach, metres: heads and blades are larger. */
const SLACK = 0.09;

beforeAll(() => initBareModels());

describe.each(ARMS.filter((file) => existsSync(`${PLACE}/${file}.glb`)))("%s", (file) => {
  it("lies in the hand as the one made in code does", async () => {
    const { model, grip, scale, turn = 0 } = WEAPON_MODELS[file.slice(file.indexOf("/") + 1)]!;
    const io = await modelIO();
    const { min, max } = getBounds(
      (await io.readBinary(readFileSync(`${PLACE}/${file}.glb`))).getRoot().listScenes()[0]!,
    );
    const fit = new Matrix4()
      .makeScale(scale, scale, scale)
      .multiply(new Matrix4().makeRotationY(turn))
      .multiply(new Matrix4().makeTranslation(0, -grip, 0));
    const loaded = new Box3(new Vector3(...min), new Vector3(...max)).applyMatrix4(fit);
    const { geometry } = makeWeapon(model) as Mesh;
    geometry.computeBoundingBox();
    const made = geometry.boundingBox!;
    for (const end of ["min", "max"] as const)
      expect(
        loaded[end].distanceTo(made[end]),
        `${end} ${loaded[end].toArray()} for ${made[end].toArray()}`,
      ).toBeLessThan(SLACK);
  });
});
