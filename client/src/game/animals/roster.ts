import { feature, fresh } from "../../base/feature";
import { type Footprints, leaveFootprint, newFootprints } from "../../combat/rules/footprints";
import type { Creature, PetRecord, SelectedTarget } from "../../combat/types";
import { MATS, MONSTERS } from "../../data/index";
import { standingRoom } from "../../world/rules/standing-room";
import { type Floor, floorPlan } from "../../world/terrain/dungeons/free-way";
import { regionAt } from "../../world/terrain/frames";
import type { GroundPoint } from "../types";

/** Round the player there must be room for himself, m. */
const OWN_ROOM = 0.4;

/** The player's animals: who they are, where they stand, and how they outlive the page. */
export const rosterOps = feature({
  /** Where the player walked: his animals find the way by it. */
  footprints: fresh((): Footprints => newFootprints()),
  /** Whom the player had chosen before he chose one of his animals. */
  lastFoe: null as SelectedTarget | null,

  /** Follower slots in use. Only the summoned free theirs when they die. */
  followers(): number {
    let slots = 0;
    for (const pet of this.pets) if (pet.alive || !pet.summoned) slots += pet.def.tame?.slots ?? 1;
    return slots;
  },

  /** Chooses an animal, and keeps in mind whom it could be told to attack. */
  selectPet(pet: Creature): void {
    if (this.target && !this.target.isPet) this.lastFoe = this.target;
    this.target = pet;
  },

  /** Where there is floor at all, when the player walks between walls. */
  floor: null as Floor | null,

  trailTick(_dt: number): void {
    if (this.pets.length && leaveFootprint(this.footprints, this.pos)) this.floor = floorPlan(regionAt(this.pos.x));
  },

  /**
   * Where an animal can be put: the wished point when a body can stand there, else the nearest free one round the
   * player, else his own.
   */
  petSpot(wish: GroundPoint, girth: number, self?: Creature): GroundPoint {
    const { grid } = this.world;
    const { x, z } = this.pos;
    const others = this.pets
      .filter((pet) => pet !== self && pet.alive && !pet.mounted)
      .map((pet) => ({ x: pet.pos.x, z: pet.pos.z, r: pet.radius }));
    return (
      standingRoom(grid, wish, { girth, others, reach: 0 }) ??
      standingRoom(grid, { x, z }, { girth, others: [...others, { x, z, r: OWN_ROOM }] }) ?? { x, z }
    );
  },

  /** Puts a new animal into the world, beside the others. */
  addPet(pet: Creature): void {
    const { x, z } = this.petSpot(pet.pos, pet.radius, pet);
    pet.pos.set(x, this.world.heightAt(x, z), z);
    pet.home.copy(pet.pos);
    pet.model.root.position.copy(pet.pos);
    this.creatures.push(pet);
    this.pets.push(pet);
  },

  /** The animals as a record keeps them. What was summoned goes with its hour. */
  petRecords(): PetRecord[] {
    return this.pets.filter((pet) => !pet.summoned && !pet.def.summoned).map((pet) => pet.serialize());
  },

  /** Brings the saved animals back to their master's side. The HUD has no game yet. */
  restorePets(): void {
    for (const saved of this.state.pets) {
      const def = MONSTERS[saved.type];
      if (!def) continue;
      const { x, z } = this.pos;
      const aside = saved.mounted ? { x, z } : { x: x + Math.random() * 4 - 2, z: z + 1 + Math.random() * 2 };
      const pet = this.newCreature(saved.type, {
        owner: "me",
        name: saved.name,
        pos: aside,
        hp: saved.dead ? 1 : saved.hp,
        command: saved.command || "seguir",
        ...(saved.coat !== undefined && { coat: saved.coat }),
      });
      pet.offDuty = !!saved.offDuty;
      const { barda } = saved;
      if (barda && def.barding && MATS[barda.mat]?.fam === "metal") {
        this.applyBarda(pet, { mat: barda.mat, exc: !!barda.exc, dura: Math.max(0, Number(barda.dura) || 0) });
        if (!saved.dead) pet.hp = Math.min(saved.hp, pet.maxHp);
      }
      if (saved.mounted) {
        this.creatures.push(pet);
        this.pets.push(pet);
      } else this.addPet(pet);
      if (saved.dead) pet.die(null);
      else if (saved.mounted) {
        // The rider is in the saddle before a save could find him on foot.
        pet.mountSoon = true;
        this.later(0.05, () => {
          pet.mountSoon = false;
          this.mountPet(pet);
        });
      }
    }
  },

  /** Wakes a dead pet where it lies. */
  revivePet(pet: Creature): void {
    if (pet.alive) return;
    pet.place(pet.pos.x, pet.pos.z, Math.round(pet.maxHp * 0.3));
    pet.owner = "me";
    pet.state = "follow";
    pet.gone = false;
    this.fx.emit(pet.pos.x, pet.pos.y + 1, pet.pos.z, 50, 0xffe9a8, { speed: 2, up: 4, gravity: -1, life: 1.2 });
    this.ui.log(`${pet.name} voltou à vida!`, "#ffe9a8");
    this.sound.play("res", { at: pet.pos });
  },
});
