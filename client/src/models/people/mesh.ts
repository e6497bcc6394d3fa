import type { Bone, BufferGeometry } from "three";
import { BoneParts } from "../kit/bone-parts";
import type { ModelOpts, Proportions } from "../types";
import { addChestArmour, addPauldrons } from "./armour";
import { addArm, addLeg, addTrunk } from "./body";
import { addBoneFigure } from "./bone-figure";
import { addHead } from "./face";
import { addBeard, addHair } from "./hair";
import { addHelmet } from "./helmet";
import { addHide } from "./hides";
import { CLOTH, makeSculpt, SKIN } from "./sculpt";
import { HUMANOID_INDEX, SIDES } from "./skeleton";

/** Bakes a whole person, dressed as the options say, into one geometry on the given bones. */
export function humanoidMesh(P: Proportions, opts: ModelOpts, bones: readonly Bone[]): BufferGeometry {
  const parts = new BoneParts(bones, HUMANOID_INDEX);
  const s = makeSculpt(P, opts, parts);
  if (s.kind === "skeleton") {
    addBoneFigure(s);
    return parts.geometry();
  }
  addTrunk(s);
  for (const side of SIDES) {
    addLeg(s, side);
    addArm(s, side);
  }
  addPauldrons(s);
  addChestArmour(s);
  const head = addHead(s);
  addHair(s, head);
  addBeard(s, head);
  addHelmet(s, head);
  addHide(s, head);
  if (opts.mantle !== undefined) {
    s.put("chest", s.shapes.torus(0.15 * P.bulk, 0.045, 4, 14), {
      pos: [0, 0.3, -0.005],
      rot: [Math.PI / 2, 0, 0],
      scale: [1, 0.75, 1],
      q: CLOTH,
      color: opts.mantle,
    });
  }
  if (s.kind === "zombie") {
    for (let i = 0; i < 3; i++) {
      s.put("chest", s.shapes.box(0.1, 0.015, 0.02), { pos: [0.07, 0.1 + 0.04 * i, 0.12], q: SKIN, color: 0xcfc6aa });
    }
  }
  return parts.geometry();
}
