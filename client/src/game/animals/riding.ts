import { groundDist } from "../../base/distance";
import { feature, fresh } from "../../base/feature";
import { clamp, turnBetween } from "../../base/numbers";
import { DENIED, NEWS, QUIET, REFUSAL } from "../../base/text-colors";
import type { Creature } from "../../combat/types";
import { called } from "../../data/grammar";
import { bardaOk } from "../../data/index";
import type { Game } from "../game";

/** m on the ground within which one gets into the saddle, and how far from the player his mount stands afterwards. */
const SADDLE_REACH = 3.5;
const SET_DOWN = 1.4;

/** From this level on a foe may throw a rider; the chance while barding holds, and that of mounts without their own. */
const THROWS = 70;
const KNOCK_BARDED = 0.02;
const KNOCK = 0.06;

const percent = (share: number): number => Math.round(share * 100);

/** How quickly a drawn mount comes round: nearly all the way in a quarter of a second. */
const WHEEL = 9;
/** Its lean for each radian that is still to come, and at most; how it sits down when it is reined in, and recovers. */
const LEAN = 0.22;
const MOST_LEAN = 0.17;
const SIT = 0.06;
const RECOVER = 6;

export const ridingOps = feature({
  mount: null as Creature | null,
  /** Where mount and rider are drawn to look, and how they lean to the side and back. The game's own `rotY` obeys at once. */
  wheel: fresh(() => ({ yaw: 0, lean: 0, sit: 0, moving: false })),

  /** A heavy animal wheels: its body comes round after its will, leans into the turn, and sits back at a stop. */
  wheelMount(dt: number): void {
    const { wheel, rotY, anim } = this;
    const behind = turnBetween(wheel.yaw, rotY);
    wheel.yaw += behind * (1 - Math.exp(-WHEEL * dt));
    const lean = anim.moving ? clamp(-LEAN * behind, -MOST_LEAN, MOST_LEAN) : 0;
    wheel.lean += (lean - wheel.lean) * (1 - Math.exp(-WHEEL * dt));
    if (wheel.moving && !anim.moving) wheel.sit = -SIT;
    wheel.sit *= Math.exp(-RECOVER * dt);
    wheel.moving = anim.moving;
  },

  mountPet(pet: Creature): void {
    const { def } = pet;
    if (!def.mount) {
      this.ui.log("Esse animal não pode ser montado.", DENIED);
      return;
    }
    if (!pet.alive || !this.me.alive || !this.pets.includes(pet)) return;
    if (this.mount) this.dismount();
    if (groundDist(pet.pos, this.pos) > SADDLE_REACH) {
      this.ui.log("Aproxime-se da montaria.", REFUSAL);
      return;
    }
    this.cancelAction();
    if (this.stow?.pet === pet) {
      this.endStowing();
      pet.command = "seguir";
    }
    this.mount = pet;
    this.wheel = { yaw: this.rotY, lean: 0, sit: 0, moving: false };
    pet.mounted = true;
    pet.offDuty = false;
    pet.target = null;
    // Whoever was after the horse has its rider now.
    for (const creature of this.creatures) if (creature.target === pet) creature.target = this.me;
    this.ui.log(`Você montou ${called(pet, "em")}.`, NEWS);
    const bonus = def.rideBonus;
    if (bonus)
      this.ui.log(
        `Montad${this.o}: dano +${percent(bonus.dmg)}%, magia +${percent(bonus.spell)}%, mana +${bonus.mana} e +${bonus.regen}/s.`,
        "#9fe7ff",
      );
    this.sound.play("dash");
    this.attachMount(pet);
  },

  dismount(thrown = false): void {
    const pet = this.mount;
    if (!pet) return;
    this.mount = null;
    pet.mounted = false;
    this.detachMount(pet);
    this.state.mana = Math.min(this.state.mana, this.maxMana);
    if (pet.alive) {
      const { x, z } = this.petSpot({ x: this.pos.x + SET_DOWN, z: this.pos.z }, pet.radius, pet);
      pet.pos.set(x, this.world.heightAt(x, z), z);
      pet.state = "follow";
    }
    if (thrown) {
      this.ui.log(`Você foi derrubad${this.o} da montaria!`, DENIED);
      this.status.para = 1.5;
      this.camShake = 0.3;
    } else this.ui.log("Você desmontou.", QUIET);
  },

  /** Work is done on foot. The mount waits, and takes no part in what the work may bring. */
  leaveMount(): void {
    const { mount } = this;
    if (!mount) return;
    this.dismount();
    mount.offDuty = true;
  },

  attachMount(pet: Creature): void {
    this.anim.mounted = true;
    pet.model.root.visible = true;
  },

  detachMount(pet: Creature): void {
    this.anim.mounted = false;
    this.model.root.rotation.set(0, this.rotY, 0);
    pet.model.root.rotation.set(0, pet.rotY, 0);
    if (this.model.mesh) this.model.mesh.position.y = 0;
  },

  /** A blow that struck the rider: it wears the barding, and a mighty foe may throw him. */
  mountHit(attacker: { readonly def: { readonly level: number } }): void {
    const { mount } = this;
    if (!mount) return;
    const { barda } = mount;
    const held = barda && bardaOk(barda);
    if (held) {
      barda.dura = Math.max(0, (barda.dura ?? 1) - 1);
      if (barda.dura === 0) this.ui.log("A barda do seu cavalo está gasta: tire-a e conserte na bigorna.", REFUSAL);
    }
    if (attacker.def.level < THROWS) return;
    if (Math.random() < (held ? KNOCK_BARDED : (mount.def.knock ?? KNOCK))) this.dismount(true);
  },

  /** R: gets off, on, or calls the nearest mount. */
  toggleMount(): void {
    if (this.mount) {
      this.dismount();
      return;
    }
    if (this.state.ghost) return;
    const best = nearestMount(this);
    if (!best) {
      this.hint("Você não tem montaria (dome ou compre um cavalo).", "#aaaaaa");
      return;
    }
    const far = groundDist(best.pos, this.pos);
    if (far <= SADDLE_REACH) {
      this.mountPet(best);
      return;
    }
    best.command = "seguir";
    best.target = null;
    best.offDuty = false;
    this.hint(`${best.name} está vindo (${Math.round(far)} m).`, "#ffe27a", 1);
  },
});

function nearestMount({ pets, pos }: Game): Creature | null {
  let best: Creature | null = null;
  let near = Number.POSITIVE_INFINITY;
  for (const pet of pets) {
    if (!pet.alive || pet.mounted || !pet.def.mount) continue;
    const d = groundDist(pet.pos, pos);
    if (d >= near) continue;
    near = d;
    best = pet;
  }
  return best;
}
