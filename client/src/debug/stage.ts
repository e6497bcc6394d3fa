/*
 * Fills a character record in place with skills, gear, reagents and a griffin, and reports the
 * result. It works on the live bag and bank arrays: new stacks go to the bag until only the
 * reserved places are left, then to the bank. What is added first therefore ends up at hand, so
 * the order of the steps matters. Wearing and learning go through the callbacks in ops, once the
 * pieces are there.
 */
import { BAG_SLOTS, GEAR_TYPES, ITEMS, MONSTERS, REAGENTS, SKILLS } from "../data/index";
import type { GearSlot, ItemDef, ItemStack } from "../data/types";
import type { CharacterState } from "../game/types";
import type { StageSummary } from "./types";

const KIT: [GearSlot, string][] = [
  ["weapon", "espada_longa"],
  ["shield", "escudo_metal"],
  ["helm", "elmo"],
  ["chest", "peitoral"],
];

const AMMO = ["flecha", "virote"];

/** Bag places that stay free. */
const ROOM = 4;

/** What staging asks of the game beyond the record. */
export interface StageOps {
  equipItem(index: number): void;
  learnAll(): void;
}

const isPlain = (stack: ItemStack): boolean => !stack.mat;

/** Every piece that can be worn or worked with; of the gathering tools only the best. */
function gearList(): string[] {
  const worn = new Set<string>(GEAR_TYPES);
  const wanted = ([id, item]: [string, ItemDef]) =>
    id !== "punhos" && (worn.has(item.type) || item.type === "tool") && (!item.tool || item.tier === 5);
  return (Object.entries(ITEMS) as [string, ItemDef][]).filter(wanted).map(([id]) => id);
}

/**
 * Makes a record the test player's: all skills, all equipment, full reagents. A second call adds nothing that is
 * there already and only tops quantities up.
 */
export function stageRecord(state: CharacterState, value: number, ops: StageOps): StageSummary {
  const { inv, equip } = state;
  const bank = state.bank.items;
  const owns = (id: string) =>
    inv.some((stack) => stack.id === id) ||
    bank.some((stack) => stack.id === id) ||
    Object.values(equip).some((piece) => piece?.id === id);
  // With 4 places reserved, a bag of 30 places, say, would take new stacks up to the 26th and send
  // the next to the bank.
  const roomInBag = () => inv.length < BAG_SLOTS - ROOM;
  const append = (stack: ItemStack) => void (roomInBag() ? inv : bank).push(stack);
  const add = (id: string, n = 1) => {
    const stacks = ITEMS[id]?.stack === true;
    // A stackable item joins a stack without mat, bag before bank, or starts a new one with n.
    // Other items get quantity 1, whatever n is.
    const old = stacks && [...inv, ...bank].find((stack) => stack.id === id && isPlain(stack));
    if (old) old.qty += n;
    else append({ id, qty: stacks ? n : 1 });
  };

  for (const id of Object.keys(SKILLS)) state.skills[id] = value;
  for (const name of ["str", "dex", "int"] as const) state.stats[name] = Math.max(100, state.stats[name]);

  const griffin = MONSTERS.grifo;
  const hasGriffin =
    state.pets.some((pet) => pet.type === "grifo") ||
    [...inv, ...bank].some((stack) => stack.id === "animal" && stack.pet?.type === "grifo");
  if (griffin && !hasGriffin)
    append({ id: "animal", qty: 1, pet: { type: "grifo", name: "Grifo", hp: griffin.hp, dono: state.name || null } });

  const gear = gearList();
  for (const [, id] of KIT) if (!owns(id)) add(id);
  for (const id of gear) if (ITEMS[id]?.type === "tool" && ITEMS[id]?.tier === 5 && !owns(id)) add(id);
  for (const id of [...Object.keys(REAGENTS), ...AMMO]) {
    const target = AMMO.includes(id) ? 200 : 100;
    const same = (stack: ItemStack) => stack.id === id && isPlain(stack);
    const banked = bank.findIndex(same);
    // Brings a banked stack into the bag first, so that the top-up below finds it there. With 60
    // in the bank and none in the bag, 60 move over, the total is 60, and 40 are added for a
    // target of 100.
    if (banked >= 0 && !inv.some(same) && roomInBag()) inv.push(...bank.splice(banked, 1));
    const total = [...inv, ...bank].filter(same).reduce((sum, stack) => sum + stack.qty, 0);
    if (total < target) add(id, target - total);
  }
  for (const id of gear) if (!owns(id)) add(id);

  for (const [slot, id] of KIT) {
    if (equip[slot]?.id === id) continue;
    let index = inv.findIndex((stack) => stack.id === id);
    if (index < 0) {
      const banked = bank.findIndex((stack) => stack.id === id);
      if (banked < 0) continue;
      // push returns the new length, so one less is the index of the piece just moved.
      index = inv.push(...bank.splice(banked, 1)) - 1;
    }
    ops.equipItem(index);
  }
  ops.learnAll();
  state.gold = Math.max(10000, state.gold);
  state.stage = true;
  return {
    skills: value,
    bag: inv.length,
    bank: bank.length,
    equip: Object.fromEntries(GEAR_TYPES.map((slot) => [slot, equip[slot as GearSlot]?.id ?? null])),
  };
}
