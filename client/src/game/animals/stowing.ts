/*
 * Turns a living follower into a bag item and back. stowPet tests the request and sets the one
 * stow in progress; stowTick then counts its seconds, breaks it off when an interruption holds,
 * and at the end hands the animal to pack. The creature itself is given up there: its type, name,
 * wounds, armour and coat go on in the item's stack, along with its owner's name. releasePet
 * builds a new creature from that stack, and takes the item out of the bag only after its own
 * refusals.
 */
import { groundDist } from "../../base/distance";
import { feature } from "../../base/feature";
import { decimal } from "../../base/text";
import { DENIED, NEWS, REFUSAL } from "../../base/text-colors";
import type { Creature } from "../../combat/types";
import { called, o, um } from "../../data/grammar";
import { BAG_SLOTS, carryMax, cleanPetStack, itemWeight, MAX_FOLLOWERS, MONSTERS, PET_STOW_S } from "../../data/index";
import type { CreatureDef, ItemStack } from "../../data/types";
import type { Game } from "../game";
import { type Refusal, refuses } from "./refusals";

/** Animals travel in the bag, too: as an item that keeps their name, wounds, armour and coat. */

/** m: to begin with, and how far player and animal may move meanwhile. */
const BESIDE = 3;
/**
 * Measured from where the player began, so small steps add up: 0.4 m and then 0.3 m the same way
 * make 0.7 and interrupt.
 */
const PLAYER_STIRS = 0.6;
/**
 * Wider than BESIDE, so an animal that starts 3 m off may still shift by a metre.
 */
const PET_STRAYS = 4;
/** Where a released one stands, m before the player. */
const AHEAD = 1.8;

const DUST = { speed: 1.5, up: 2, gravity: -0.5, life: 0.9 } as const;

const REFUSALS: readonly Refusal<Creature>[] = [
  [(_, pet) => pet.summoned || pet.def.summoned, "Criaturas invocadas não podem ser guardadas."],
  [
    (_, pet) => !pet.alive,
    (_, pet) => {
      const end = o(pet.def.name);
      return `${pet.name} está mort${end}: cure-${end} antes de guardar.`;
    },
  ],
  [(_, pet) => pet.mounted, "Desmonte antes de guardar a montaria."],
  [(game) => game.state.ghost],
  [(game, pet) => pet.pos.distanceTo(game.pos) > BESIDE, (_, pet) => `Aproxime-se ${called(pet, "de")} para guardar.`],
  [(game, pet) => game.inCombatT > 0 || pet.target?.alive, "Não dá para guardar um animal no meio de uma luta."],
  [(game) => game.state.inv.length >= BAG_SLOTS, "Mochila cheia: libere um espaço para guardar o animal."],
];

interface Release {
  def: CreatureDef;
  /** It had another master. */
  foreign: boolean;
}

const STAYS_IN: readonly Refusal<Release>[] = [
  [(game) => game.state.ghost],
  [(game) => game.stow, "Termine de guardar o outro animal primeiro."],
  [
    (game, { def }) => game.followers() + (def.tame?.slots || 1) > MAX_FOLLOWERS,
    (game, { def }) =>
      `Você tem seguidores demais para soltar ${um(def.name)} ${def.name.toLowerCase()} (${game.followers()}/${MAX_FOLLOWERS}).`,
  ],
  [
    (game, { def, foreign }) => foreign && game.skill("domar") < (def.tame?.min ?? 0),
    (game, { def }) =>
      `O animal não obedece a você: precisa de Domar ${def.tame?.min} (você tem ${decimal(game.skill("domar"))}).`,
  ],
];

interface Stowing {
  pet: Creature;
  /** Seconds so far. */
  t: number;
  /** Where the player stood when he began. */
  x: number;
  /**
   * Named as in a point, so that groundDist can take the whole stow as the starting place.
   */
  z: number;
}

/**
 * The first that holds gives the message, so an animal killed in a fight is reported as not
 * stowed, not as combat.
 */
const INTERRUPTIONS: readonly (readonly [(game: Game, stow: Stowing) => boolean, string])[] = [
  [
    (game, { pet }) => !pet.alive || !game.pets.includes(pet) || !!game.state.ghost,
    "Você não conseguiu guardar o animal.",
  ],
  [(game) => game.hurtT > 0 || game.inCombatT > 0, "Interrompido: você entrou em combate."],
  [
    (game, stow) => groundDist(stow, game.pos) > PLAYER_STIRS || stow.pet.pos.distanceTo(game.pos) > PET_STRAYS,
    "Interrompido: espere perto do animal, sem andar.",
  ],
];

export const stowingOps = feature({
  stow: null as Stowing | null,

  stowPet(pet: Creature): boolean {
    if (!this.pets.includes(pet) || refuses(this, REFUSALS, pet)) return false;
    if (pet.def.pack) {
      const most = carryMax(this.stat("str"));
      const load = this.weight();
      if (load > most)
        this.ui.log(
          `Guardar o búfalo deixa você sobrecarregad${this.o} (${Math.round(load)}/${Math.round(most)}).`,
          REFUSAL,
        );
    }
    this.cancelAction();
    // Cleared directly and not through stopTaming, which would log that the player gave up.
    this.status.taming = null;
    this.stow = { pet, t: 0, x: this.pos.x, z: this.pos.z };
    // endStowing does not restore the former command: after an interruption the animal keeps this
    // one.
    pet.command = "ficar";
    pet.target = null;
    this.say(`${pet.name}, venha cá.`);
    return true;
  },

  endStowing(message = ""): void {
    // Without a stow the progress bar may belong to something else, so it is left alone.
    if (!this.stow) return;
    this.stow = null;
    this.ui.setProgress(null);
    if (message) this.ui.log(message, REFUSAL);
  },

  stowTick(dt: number): void {
    const { stow } = this;
    if (!stow) return;
    const { pet } = stow;
    // Looked at before the time is added: an interruption in the last tick still wins over
    // completion.
    const interruption = INTERRUPTIONS.find(([happens]) => happens(this, stow));
    if (interruption) {
      this.endStowing(interruption[1]);
      return;
    }
    stow.t += dt;
    this.faceTo(pet.pos);
    this.ui.setProgress(Math.min(1, stow.t / PET_STOW_S), `Guardando ${pet.name}…`);
    if (stow.t < PET_STOW_S) return;
    this.endStowing();
    // Items may have come in since stowPet looked, so the room is counted again; with a full bag
    // the animal stays a follower.
    if (this.state.inv.length >= BAG_SLOTS) this.ui.log("Mochila cheia!", DENIED);
    else pack(this, pet);
  },

  /** Lets the animal of a bag entry out. */
  releasePet(index: number): void {
    const entry = this.state.inv[index];
    if (entry?.id !== "animal") return;
    const stack = cleanPetStack(entry);
    const def = stack && MONSTERS[stack.pet.type];
    if (!stack || !def) {
      this.ui.log("Esse animal não pode ser solto.", DENIED);
      return;
    }
    const { pet: kept } = stack;
    const foreign = kept.dono !== this.state.name;
    if (refuses(this, STAYS_IN, { def, foreign })) return;
    // Yaw 0 gives sin 0 and cos 1, so the wished point lies 1.8 m along +z; addPet may still move
    // it to where there is room.
    const pet = this.newCreature(kept.type, {
      owner: "me",
      name: kept.name ?? null,
      ...(kept.hp !== undefined && { hp: kept.hp }),
      ...(kept.coat !== undefined && { coat: kept.coat }),
      pos: { x: this.pos.x + Math.sin(this.rotY) * AHEAD, z: this.pos.z + Math.cos(this.rotY) * AHEAD },
    });
    if (kept.barda) {
      this.applyBarda(pet, { ...kept.barda });
      // Set again after the armour, against the maximum as it then is: 120 kept against a maximum
      // of 100 gives 100, and a stack without hp gives full health.
      pet.hp = Math.min(kept.hp ?? pet.maxHp, pet.maxHp);
    }
    this.state.inv.splice(index, 1);
    this.addPet(pet);
    dust(this, pet);
    const does = foreign ? "agora obedece a você." : "saiu da bolsa e segue você.";
    this.ui.log(`${pet.name} ${does}`, NEWS);
    this.sound.play("dash");
    this.ui.refresh();
    this.save();
  },
});

const dust = ({ fx }: Game, { pos, radius }: Creature): void =>
  fx.emit(pos.x, pos.y + 0.8, pos.z, 30, 0xc9b48a, { ...DUST, spread: radius || 0.6 });

/**
 * The stack never holds less than 1 hp: a wounded animal with 0.4 would round to 0. The armour is
 * copied, so the stack shares no object with the creature.
 */
function pack(game: Game, pet: Creature): void {
  const { barda, coat } = pet;
  const stack: ItemStack = {
    id: "animal",
    qty: 1,
    pet: {
      type: pet.type,
      name: pet.petName || null,
      hp: Math.max(1, Math.round(pet.hp)),
      dono: game.state.name || null,
      coat,
      ...(barda && { barda: { ...barda } }),
    },
  };
  game.state.inv.push(stack);
  dust(game, pet);
  // New arrays, not splices: a loop already running over an old one skips nobody.
  game.pets = game.pets.filter((other) => other !== pet);
  game.creatures = game.creatures.filter((other) => other !== pet);
  if (game.target === pet) game.target = null;
  pet.dispose();
  game.ui.log(
    `${pet.name} foi guardad${o(pet.def.name)} na bolsa (${itemWeight(stack)} kg). Use o item para soltar.`,
    NEWS,
  );
  game.sound.play("pick");
  game.ui.refresh();
  game.save();
}
