import { feature } from "../../base/feature";
import type { Creature, PetCommand } from "../../combat/types";
import type { Barding } from "../../data/types";
import { notYet } from "./not-yet";

/** Until animals can be tamed, ridden, packed and armoured. A pet follows, stays and fights already. */
export const animalOps = feature({
  mount: null as Creature | null,
  /** An animal being stowed. */
  stow: null as { pet: Creature; t: number; x: number; z: number } | null,
  /** Extra load that a pack animal gives now. */
  packNow: 0,

  followers(): number {
    let slots = 0;
    for (const pet of this.pets) if (pet.alive || !pet.summoned) slots += pet.def.tame?.slots ?? 1;
    return slots;
  },
  startTaming(_creature?: Creature | null): void {
    notYet(this);
  },
  animalLore(_creature?: Creature | null): void {
    notYet(this);
  },
  petCommand(pet: Creature | null, command: PetCommand | "liberar" | "montar"): void {
    if (!pet) return;
    if (command === "seguir" || command === "ficar") pet.command = command;
    else notYet(this);
  },
  stowPet(_pet: Creature): boolean {
    notYet(this);
    return false;
  },
  releasePet(_index: number): void {
    notYet(this);
  },
  buyPet(_type: string, _price: number): void {
    notYet(this);
  },
  mountPet(_pet: Creature): void {
    notYet(this);
  },
  dismount(_thrown = false): void {
    const pet = this.mount;
    if (!pet) return;
    this.mount = null;
    pet.mounted = false;
    this.detachMount(pet);
  },
  mountHit(_attacker: unknown): void {},
  bestBardaIdx(): number {
    return -1;
  },
  wearBarda(_pet: Creature, _index?: number): boolean {
    notYet(this);
    return false;
  },
  takeBarda(_pet: Creature, _silent = false): boolean {
    notYet(this);
    return false;
  },
  /** The armour stays with the horse; it shows and protects when it is built. */
  applyBarda(pet: Creature, barding: Barding | null): void {
    pet.barda = barding;
  },
  packTick(_dt: number): void {},
  tameTick(_dt: number): void {},
  stowTick(_dt: number): void {},
});
