import { feature } from "../../base/feature";
import { DENIED, REFUSAL } from "../../base/text-colors";
import {
  BAG_SLOTS,
  BANK_SLOTS,
  equipReq,
  GEAR_TYPES,
  ITEMS,
  itemName,
  itemTier,
  SKILLS,
  STYLE_NAMES,
} from "../../data/index";
import type { GearSlot, ItemPiece, ItemStack } from "../../data/types";
import type { Game } from "../game";
import { fits, type ItemMarks, marksOf, putInto, stackFor, takeFrom } from "../rules/bag";
import { weaponKey } from "../rules/gear";
import { sorted } from "../rules/sort-bag";

const FULL = "Mochila cheia!";

export const inventoryOps = feature({
  /** Adds goods to the bag; false when some found no place. */
  addItem(id: string, qty = 1, props: ItemMarks | null = null): boolean {
    if (!ITEMS[id] || !(qty > 0)) return false;
    const placed = putInto(this.state.inv, id, qty, props);
    if (!placed) this.ui.log(FULL, DENIED);
    this.ui.refresh();
    return placed;
  },

  /** Goods that were handed over already: they go into the bag even when it is full. */
  receiveItem(id: string, qty = 1, props: ItemMarks | null = null): boolean {
    if (!ITEMS[id] || !(qty > 0)) return false;
    putInto(this.state.inv, id, qty, props, Number.POSITIVE_INFINITY);
    this.ui.refresh();
    return true;
  },

  countItem(id: string): number {
    let n = 0;
    for (const entry of this.state.inv) if (entry.id === id) n += entry.qty;
    return n;
  },

  removeItem(id: string, n: number, filter: ((entry: ItemStack) => boolean) | null = null): void {
    takeFrom(this.state.inv, id, n, filter);
    this.ui.refresh();
  },

  /** Whether goods fit into the bag once `freed` entries have left it. */
  bagFits(items: readonly ItemStack[], freed = 0): boolean {
    return fits(this.state.inv, items, freed);
  },

  equipItem(index: number, force = false): void {
    const { inv, equip } = this.state;
    const entry = inv[index];
    const item = entry && ITEMS[entry.id];
    if (!entry || !item || !GEAR_TYPES.includes(item.type as GearSlot)) return;
    const slot = item.type as GearSlot;
    if (!force && !meetsNeed(this, entry)) return;
    if (slot === "shield" && this.weaponDef().two) {
      const why = item.torch ? "não deixam mão livre para a tocha" : "não permitem escudo";
      this.ui.log(`Armas de duas mãos ${why}.`, REFUSAL);
      return;
    }
    inv.splice(index, 1);
    if (slot === "weapon" && item.two && equip.shield) {
      inv.push({ ...equip.shield, qty: 1 });
      equip.shield = null;
    }
    const before = equip[slot];
    if (slot === "weapon" && before) this.state.lastWeapon = weaponKey(before);
    const { qty: _qty, ...piece } = entry;
    equip[slot] = piece;
    if (before) inv.push({ ...before, qty: 1 });
    this.armed = null;
    this.sound.play("equip");
    this.ui.log(`Equipou ${itemName(piece)}.`);
    if (slot === "weapon")
      this.ui.log(`Estilo de combate: ${STYLE_NAMES[this.styleKey()]} — atalhos ajustados para esta arma.`, "#ffd27a");
    this.refreshEquipVisual();
    this.ui.refresh();
  },

  unequip(slot: string): void {
    const { inv, equip } = this.state;
    const piece = GEAR_TYPES.includes(slot as GearSlot) && equip[slot as GearSlot];
    if (!piece) return;
    if (inv.length >= BAG_SLOTS) {
      this.ui.log(FULL, DENIED);
      return;
    }
    inv.push({ ...piece, qty: 1 });
    equip[slot as GearSlot] = null;
    this.armed = null;
    this.refreshEquipVisual();
    this.ui.refresh();
  },

  dropItem(index: number): void {
    if (!this.state.inv[index]) return;
    this.state.inv.splice(index, 1);
    this.ui.refresh();
  },

  moveInvItem(from: number, to: number): number {
    const { inv } = this.state;
    if (!inv[from] || !Number.isInteger(to)) return from;
    const index = Math.min(Math.max(0, to), inv.length - 1);
    if (index === from) return from;
    const [entry] = inv.splice(from, 1);
    if (entry) inv.splice(index, 0, entry);
    this.save();
    return index;
  },

  sortInv(): boolean {
    const list = sorted(this.state.inv);
    const changed = JSON.stringify(list) !== JSON.stringify(this.state.inv);
    this.state.inv = list;
    if (changed) this.save();
    return changed;
  },

  /** X: takes up the weapon held before. */
  swapWeapon(): void {
    const key = this.state.lastWeapon;
    if (!key) {
      this.hint("Equipe outra arma pelo inventário: depois o X alterna entre as duas.", "#aaaaaa");
      return;
    }
    const index = this.state.inv.findIndex((entry) => ITEMS[entry.id]?.type === "weapon" && weaponKey(entry) === key);
    if (index < 0) this.hint("A arma anterior não está na mochila.", REFUSAL);
    else this.equipItem(index);
  },

  /** The list of a storage: the bank, or the chest of the player's island ("house"). */
  storage(kind = "bank"): ItemStack[] {
    const { ilha, bank } = this.state;
    if (kind !== "house" || !ilha) return bank.items;
    ilha.bau ??= [];
    return ilha.bau;
  },

  deposit(index: number, kind = "bank"): void {
    const entry = this.state.inv[index];
    if (!entry) return;
    const list = this.storage(kind);
    const same = stackFor(list, entry);
    if (same) same.qty += entry.qty;
    else if (list.length >= (kind === "house" ? this.ilhaSlots() : BANK_SLOTS)) {
      this.ui.log("Está cheio.", DENIED);
      return;
    } else list.push({ ...entry });
    this.state.inv.splice(index, 1);
    this.sound.play("click");
    this.ui.refresh();
    this.save();
  },

  withdraw(index: number, kind = "bank"): void {
    const list = this.storage(kind);
    const entry = list[index];
    if (!entry) return;
    if (this.addItem(entry.id, entry.qty, marksOf(entry))) {
      list.splice(index, 1);
      this.sound.play("click");
      this.save();
    }
    this.ui.refresh();
  },

  /** Positive: into the bank; negative: out of it. */
  bankGold(n: number): void {
    const { bank } = this.state;
    const moved = n > 0 ? Math.min(n, this.state.gold) : -Math.min(-n, bank.gold);
    if (!Number.isFinite(moved)) return;
    this.state.gold -= moved;
    bank.gold += moved;
    this.sound.play("coin");
    this.ui.refresh();
    this.save();
  },
});

/** Whether the player may wear a piece; says why not. */
function meetsNeed(game: Game, piece: ItemPiece): boolean {
  const need = equipReq(piece);
  if (!need) return true;
  const has = need.kind === "skill" ? game.skill(need.skill) : game.stat(need.kind);
  if (has >= need.min) return true;
  const what =
    need.kind === "skill" ? ` em ${SKILLS[need.skill]?.name}` : need.kind === "dex" ? " de Destreza" : " de Força";
  game.ui.log(`${itemName(piece)} é T${itemTier(piece)}: precisa de ${need.min}${what}.`, REFUSAL);
  return false;
}
