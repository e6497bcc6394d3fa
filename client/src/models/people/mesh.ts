import type { Bone, BufferGeometry } from "three";
import { BoneParts } from "../kit/bone-parts";
import type { ModelOpts, Proportions } from "../types";
import { addChestArmour, addMantle, addPauldrons, inlayOn } from "./armour";
import { addBoneFigure } from "./bone-figure";
import { addHead } from "./face";
import { addBeard, addHair } from "./hair";
import { addHelmet } from "./helmet";
import { addArm, addLeg } from "./limbs";
import { CLOTH, LEATHER, makeSculpt, type Sculpt, SKIN, shade } from "./sculpt";
import { HUMANOID_INDEX, SIDES } from "./skeleton";
import { addSkirt, addTrunk, MAIL, TRUNK_BEND } from "./trunk";

/** Bakes a whole person, dressed as the options say, into one geometry on the given bones. */
export function humanoidMesh(P: Proportions, opts: ModelOpts, bones: readonly Bone[]): BufferGeometry {
  const parts = new BoneParts(bones, HUMANOID_INDEX);
  const s = makeSculpt(P, opts, parts);
  if (s.kind === "skeleton") {
    addBoneFigure(s);
    return parts.geometry();
  }
  addTrunk(s);
  dressHips(s);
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
  if (opts.mantle !== undefined) addMantle(s, opts.mantle);
  if (s.kind === "zombie") addStitches(s);
  return parts.geometry();
}

/** A tunic reaches over the thighs, a woman's further; goblins and orcs wear a kilt of hide, and the dead wear rags. */
function dressHips(s: Sculpt): void {
  if (s.kind === "goblin" || s.orcish) addSkirt(s, s.orcish ? 0.22 : 0.18, { q: LEATHER, color: s.leather }, 0.07);
  // A mail shirt is as long as the tunic under it.
  else if (s.chest === "chain") addSkirt(s, 0.27, MAIL);
  else addSkirt(s, s.female ? 0.46 : 0.27, { q: CLOTH, color: shade(s.cloth, 0.92) }, s.kind === "zombie" ? 0.14 : 0);
}

/** Bones that hold the breast of a dead man together. */
function addStitches(s: Sculpt): void {
  const lay = inlayOn(s);
  for (let i = 0; i < 3; i++) {
    const y = 0.06 + 0.045 * i;
    const bar = [0.02, 0.07, 0.12].map((x) => [x, y + 0.1 * x] as const);
    s.put("chest", lay(bar, 0.008), { q: SKIN, color: 0xcfc6aa, bend: TRUNK_BEND });
  }
}
