import { groundDist } from "../../base/distance";
import { feature } from "../../base/feature";
import type { Creature, PetRecord } from "../../combat/types";
import { MATS, MONSTERS } from "../../data/index";

export const petOps = feature({
  /** The animals as a record keeps them. What was summoned goes with its hour. */
  petRecords(): PetRecord[] {
    return this.pets.filter((pet) => !pet.summoned && !pet.def.summoned).map((pet) => pet.serialize());
  },

  /** Brings the saved animals back to their master's side. */
  restorePets(): void {
    for (const saved of this.state.pets) {
      const def = MONSTERS[saved.type];
      if (!def) continue;
      const pet = this.newCreature(saved.type, {
        owner: "me",
        name: saved.name,
        pos: { x: this.pos.x + Math.random() * 4 - 2, z: this.pos.z + 1 + Math.random() * 2 },
        hp: saved.dead ? 1 : saved.hp,
        command: saved.command || "seguir",
      });
      const { barda } = saved;
      if (barda && def.barding && MATS[barda.mat]?.fam === "metal") {
        this.applyBarda(pet, { mat: barda.mat, exc: !!barda.exc, dura: Math.max(0, Number(barda.dura) || 0) });
        if (!saved.dead) pet.hp = Math.min(saved.hp, pet.maxHp);
      }
      this.creatures.push(pet);
      this.pets.push(pet);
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

  attachMount(pet: Creature): void {
    this.anim.mounted = true;
    pet.model.root.visible = true;
  },

  detachMount(_pet: Creature): void {
    this.anim.mounted = false;
    if (this.model.mesh) this.model.mesh.position.y = 0;
  },

  /** R: gets off, on, or calls the nearest mount. */
  toggleMount(): void {
    if (this.mount) {
      this.dismount();
      return;
    }
    if (this.state.ghost) return;
    let best: Creature | null = null;
    let far = Number.POSITIVE_INFINITY;
    for (const pet of this.pets) {
      if (!pet.alive || pet.mounted || !pet.def.mount) continue;
      const d = groundDist(pet.pos, this.pos);
      if (d < far) {
        far = d;
        best = pet;
      }
    }
    if (!best) {
      this.hint("Você não tem montaria (dome ou compre um cavalo).", "#aaaaaa");
      return;
    }
    if (far <= 3.5) {
      this.mountPet(best);
      return;
    }
    best.command = "seguir";
    best.target = null;
    this.hint(`${best.name} está vindo (${Math.round(far)} m).`, "#ffe27a", 1);
  },
});
