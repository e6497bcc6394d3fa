import type { Object3D } from "three";
import { feature } from "../../base/feature";
import { tableOf } from "../../base/table";
import { ITEMS } from "../../data/index";
import type { Equipment } from "../../data/types";
import type { Model, ModelOpts } from "../../models/types";
import { capeTier, matTint } from "../rules/appearance";
import type { Bodies } from "../types";
import { freeBody } from "./free-body";

/** The tool in hand while a skill works. */
const GATHER_HELD_TOOL = tableOf<string>()({ lenhador: "axe", mineracao: "pickaxe", pesca: "rod", alquimia: "none" });

/** Dresses a person in what he wears. However much is new, his body is made anew once; the same gear costs nothing. */
export function applyEquipLook(bodies: Bodies, model: Model, equip: Equipment): void {
  const { rebuild } = model;
  let stale = false;
  model.rebuild = () => {
    stale = true;
  };
  putOn(bodies, model, equip);
  model.rebuild = rebuild;
  if (stale) model.rebuild?.();
}

function putOn(bodies: Bodies, model: Model, equip: Equipment): void {
  const opts = model.opts;
  if (!opts) return;
  const { chest, helm, hands, legs, feet, back } = equip;
  opts.chestColor = matTint(chest) ?? undefined;
  opts.helmColor = matTint(helm) ?? undefined;
  opts.chestMat = chest?.mat ?? null;
  opts.helmMat = helm?.mat ?? null;
  bodies.setHelm(model, (helm && ITEMS[helm.id]?.look) || false);
  bodies.setChest(model, (chest && ITEMS[chest.id]?.look) || false);
  let key = [opts.chestColor, opts.chestMat, opts.helmColor, opts.helmMat].join();
  for (const [slot, piece] of [
    ["hands", hands],
    ["legs", legs],
    ["feet", feet],
  ] as const) {
    opts[slot] = (piece && ITEMS[piece.id]?.look) || null;
    opts[`${slot}Color`] = matTint(piece) ?? undefined;
    opts[`${slot}Mat`] = piece?.mat ?? null;
    key += `|${piece?.id ?? ""}:${piece?.mat ?? ""}`;
  }
  if (opts._tint !== key) {
    opts._tint = key;
    model.rebuild?.();
  }
  bodies.setManto(model, capeTier(back));
}

export const equipLookOps = feature({
  /** Dresses the body of anybody. */
  dressBody(model: Model, equip: Equipment): void {
    applyEquipLook(this.bodies, model, equip);
  },

  /** The look of somebody who wears this from the start: his body need not be made anew for it. */
  dressedLook(look: ModelOpts, equip: Equipment): ModelOpts {
    const opts = { ...look, basePauldron: look.pauldron ?? null };
    putOn(this.bodies, { opts } as Model, equip);
    return opts;
  },

  /** Takes a person's body out of the world. */
  freeBody(root: Object3D): void {
    freeBody(root);
  },

  /** Shows on the hero what he wears and holds, or the tool he works with. */
  refreshEquipVisual(): void {
    const { equip, ghost } = this.state;
    const { weapon, shield } = equip;
    const action = this.action;
    const held = weapon ? (ITEMS[weapon.id]?.model ?? null) : null;
    const tool = action ? (GATHER_HELD_TOOL[action.skill] ?? held) : held;
    this.bodies.setHeld(
      this.model,
      tool,
      shield && !action ? (ITEMS[shield.id]?.model ?? null) : null,
      action ? null : matTint(weapon),
      matTint(shield),
    );
    applyEquipLook(this.bodies, this.model, equip);
    if (ghost || this.hidden || (this.status.invis ?? 0) > 0) this.applyGhostMats(true);
  },
});
