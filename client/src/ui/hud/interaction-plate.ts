import type { Camera } from "three";
import { finePointer } from "../../base/pointer";
import { escapeHtml } from "../../base/text";
import type { Game, InteractTarget } from "../../game/types";
import { hudFeature } from "./feature";
import { addPlates } from "./labels";
import { covers, coversAny, moveClear, type Spot, viewport } from "./spacing";
import { writeClass, writeStyle } from "./writer";

/** After mounting, the plate offers to dismount for this long, in seconds of play. The key does so for ever. */
const DISMOUNT_OFFER = 4;
const FINE = finePointer();

/** Half the width of the plate without its text, px, and of a letter of that. */
const HALF_KEY = 25;
const HALF_LETTER = 4;
/** How far it may go from its thing to cover nothing that is read, px. */
const FARTHEST = 140;

/** Roughly the plate's place, px. */
const _plate: Spot = { x: 0, y: 0, halfWidth: 0, half: 14 };
/** What is read: boxes of the HUD, names, and the arrow to the goal. */
const _read: Spot[] = [];

type Anchor = readonly [x: number, z: number, height: number];

/** Where on the ground, and how high above it, the plate for an interactable stands. */
function anchorOf(target: InteractTarget, game: Game): Anchor {
  if (target.kind === "node") return [target.node.x, target.node.z, 1.7];
  if (target.kind === "corpse") return [target.corpse.x, target.corpse.z, 1];
  if (target.kind === "mount") return [target.pet.pos.x, target.pet.pos.z, 2.2];
  if (target.kind === "water") return [target.x, target.z, 0.8];
  return [game.pos.x, game.pos.z, 2.6];
}

/** With a mouse, a small plate in the world tells what the key E would act on. */
export const interactionPlateOps = hudFeature({
  updatePlate(game: Game, camera: Camera): void {
    const plate = this.el.eplate;
    const played = game.state.playT ?? 0;
    if (game.mount !== this._mountRef) {
      this._mountRef = game.mount;
      this._mountT = played;
    }
    const target = game.interactable;
    const stale = target?.kind === "dismount" && played - this._mountT > DISMOUNT_OFFER;
    const busy = this.panelMode || game.action || game.status.taming || game.placing || game.state.ghost;
    // In a fight it would lie across the fighters; the button at the screen's edge says the same.
    const fighting = game.inCombatT > 0 && game.target?.alive;
    if (!FINE || !target || stale || busy || fighting) {
      writeClass(plate, "hidden", true);
      return;
    }
    const [x, z, height] = anchorOf(target, game);
    const { v } = this;
    v.set(x, game.world.heightAt(x, z) + height, z).project(camera);
    const outside = v.z > 1 || Math.abs(v.x) > 1.1 || Math.abs(v.y) > 1.1;
    writeClass(plate, "hidden", outside);
    if (outside) return;
    const { label } = target;
    if (plate.dataset["l"] !== label) {
      plate.dataset["l"] = label;
      plate.innerHTML = `<span class="kb">E</span><span>${escapeHtml(label)}</span>`;
    }
    const left = ((v.x + 1) / 2) * viewport.width;
    let top = ((1 - v.y) / 2) * viewport.height;
    // Over the hero's own head it stands above the name tag.
    const tag = this.labelEls.get("me");
    if (tag && Math.abs(tag._ax - left) < 60) top = Math.min(top, tag._ay - tag._lh - 3);
    // And over a toast or a banner, while one stands there.
    const { noticeSpot, heroSpot } = this;
    const noticed = noticeSpot.until > performance.now();
    _plate.halfWidth = HALF_KEY + label.length * HALF_LETTER;
    _plate.x = left;
    _plate.y = top - _plate.half;
    if (noticed && covers(_plate, noticeSpot)) _plate.y = noticeSpot.y - noticeSpot.half - 3 - _plate.half;
    _read.length = 0;
    _read.push(this.objectiveSpot, this.logSpot, this.arrowSpot);
    addPlates(_read);
    if (coversAny(_plate, _read)) {
      // Where it goes instead, it hides neither the hero nor a notice.
      _read.push(heroSpot);
      if (tag) _read.push(tag._spot);
      if (noticed) _read.push(noticeSpot);
      moveClear(_plate, _read, FARTHEST);
    }
    const { x: atX, y: atY, half } = _plate;
    writeStyle(
      plate,
      "transform",
      `translate(${Math.round(atX)}px, ${Math.round(atY + half)}px) translate(-50%, -100%)`,
    );
  },
});
