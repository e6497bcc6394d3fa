import { feature } from "../../base/feature";
import { randInt } from "../../base/random";
import { DENIED, FAILURE, GOLD } from "../../base/text-colors";
import {
  duraCur,
  duraMax,
  hasDura,
  itemName,
  itemTier,
  MATS,
  REPAIR_SKILL,
  repairStation,
  TIERS,
} from "../../data/index";
import { repairPrice } from "../../data/items/item-rules";
import { nameOfItem } from "../../data/names";
import type { Equipment, GearSlot, ItemPiece, ItemStack, MatFamily } from "../../data/types";
import type { Game } from "../../game/types";
import { ARMOR_SLOTS } from "../rules/formulas";

/** Gear wears out in use, breaks, and is mended by its owner or by a smith. */

/** Below this part of its durability a piece gives warning. */
const WORN = 0.2;

/** What a broken piece of each station's work leaves: a family of materials, and the plain one. */
const SCRAP: { readonly [station: string]: readonly [MatFamily, string] | undefined } = {
  bigorna: ["metal", "lingote_ferro"],
  bancada: ["madeira", "tabua"],
  tear: ["couro", "couro"],
};

function scrapOf(piece: ItemPiece): string | null {
  const scrap = SCRAP[repairStation(piece.id) ?? ""];
  if (!scrap) return null;
  const [family, plain] = scrap;
  const mat = MATS[piece.mat ?? ""];
  return mat?.fam === family ? mat.ref : plain;
}

const repairSkill = (piece: ItemPiece): string | undefined => REPAIR_SKILL[repairStation(piece.id) ?? ""];

const slotOf = (equip: Equipment, slot: string): ItemPiece | null => equip[slot as GearSlot] ?? null;

export const durabilityOps = feature({
  wearEquip(slot: string, points = 1): void {
    const piece = slotOf(this.state.equip, slot);
    if (!piece || !hasDura(piece)) return;
    const max = duraMax(piece);
    const before = duraCur(piece);
    piece.durMax = max;
    piece.dur = Math.max(0, before - points);
    if (piece.dur <= 0) this.breakEquip(slot);
    else if (piece.dur / max < WORN && before / max >= WORN)
      this.ui.log(
        `${itemName(piece)} está quase quebrando (${piece.dur}/${max}). Repare na estação de criação ou com a Ferreira Bruna.`,
        FAILURE,
      );
  },

  /** A blow taken may wear one of the worn pieces. */
  wearArmorHit(): void {
    const { equip } = this.state;
    let n = 0;
    for (const slot of ARMOR_SLOTS) if (wears(equip, slot)) n++;
    if (!n || Math.random() >= 0.05) return;
    let pick = Math.floor(Math.random() * n);
    for (const slot of ARMOR_SLOTS) {
      if (!wears(equip, slot) || pick-- > 0) continue;
      this.wearEquip(slot, 1);
      return;
    }
  },

  breakEquip(slot: string): void {
    const piece = slotOf(this.state.equip, slot);
    if (!piece) return;
    this.state.equip[slot as GearSlot] = null;
    if (slot === "weapon") this.armed = null;
    const scrap = scrapOf(piece);
    let left = "";
    if (scrap) {
      const n = randInt(1, 3);
      this.receiveItem(scrap, n);
      left = ` Você recuperou ${n}x ${nameOfItem(scrap)}.`;
    }
    this.ui.log(`${itemName(piece)} quebrou!${left}`, "#ff6050");
    this.sound.play("fail");
    this.refreshEquipVisual();
    this.ui.refresh();
  },

  repairItem(
    ref: { eq: string; inv?: undefined } | { inv: number; eq?: undefined },
    paid = false,
    factor = 1,
    smith = "A Ferreira Bruna",
  ): boolean {
    const { equip, inv } = this.state;
    const piece = ref.eq === undefined ? inv[ref.inv] : slotOf(equip, ref.eq);
    if (!piece || !hasDura(piece) || duraCur(piece) >= duraMax(piece)) return false;
    return paid ? payRepair(this, piece, factor, smith) : ownRepair(this, piece, ref.eq);
  },

  repairChance(stack: ItemPiece): number {
    const skill = repairSkill(stack);
    return skill ? Math.min(0.95, this.skill(skill) / 120) : 0;
  },
});

const wears = (equip: Equipment, slot: GearSlot): boolean => {
  const piece = equip[slot];
  return !!piece && hasDura(piece);
};

function payRepair(game: Game, piece: ItemPiece, factor: number, smith: string): boolean {
  const { ui } = game;
  const price = repairPrice(piece, factor);
  if (!game.pay(price)) {
    ui.log("Ouro insuficiente para o reparo.", DENIED);
    return false;
  }
  piece.durMax = Math.max(1, duraMax(piece) - 1);
  piece.dur = piece.durMax;
  ui.log(`${smith} reparou ${itemName(piece)} por ${price} de ouro (${piece.dur}/${piece.durMax}).`, GOLD);
  game.sound.play("coin");
  ui.refresh();
  return true;
}

function ownRepair(game: Game, piece: ItemPiece, slot?: string): boolean {
  const { ui, sound } = game;
  const skill = repairSkill(piece);
  if (!skill) return false;
  const max = duraMax(piece);
  game.gainSkill(skill, (TIERS[itemTier(piece)]?.min ?? 0) + 10);
  if (Math.random() < game.repairChance(piece)) {
    piece.durMax = max;
    piece.dur = max;
    ui.log(`Você reparou ${itemName(piece)} (${max}/${max}).`, "#9fe79f");
    sound.play("craft");
  } else {
    piece.dur = Math.min(duraCur(piece), max - 1);
    piece.durMax = max - 1;
    ui.log(
      `O reparo falhou: ${itemName(piece)} perdeu 1 de durabilidade máxima (${piece.dur}/${piece.durMax}).`,
      FAILURE,
    );
    sound.play("fail");
    if (piece.dur <= 0) ruin(game, piece, slot);
  }
  ui.refresh();
  return true;
}

function ruin(game: Game, piece: ItemPiece, slot?: string): void {
  if (slot !== undefined) {
    game.breakEquip(slot);
    return;
  }
  const { inv } = game.state;
  const at = inv.indexOf(piece as ItemStack);
  if (at >= 0) inv.splice(at, 1);
  game.ui.log(`${itemName(piece)} se desfez.`, "#ff6050");
}
