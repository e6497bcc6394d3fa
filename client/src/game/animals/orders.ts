import { within } from "../../base/distance";
import { feature } from "../../base/feature";
import { QUIET, REFUSAL } from "../../base/text-colors";
import type { Creature, PetCommand, SelectedTarget } from "../../combat/types";
import { o } from "../../data/grammar";
import { BAG_SLOTS } from "../../data/index";
import { PET_LEASH } from "../../data/pets";
import { AREAS } from "../../world/terrain/valley";
import type { Game } from "../game";

/** The words that an animal knows. */

/** An animal set free in town makes for the open land: its home lies so far outside, m. */
const OUT_OF_TOWN = 8;

const ORDERS: Readonly<Record<PetCommand | "liberar" | "montar", (game: Game, pet: Creature) => void>> = {
  seguir: (game, pet) => stand(game, pet, "seguir", "siga-me."),
  ficar: (game, pet) => stand(game, pet, "ficar", "fique."),
  atacar(game, pet) {
    const foe = foeFor(game, pet);
    if (!foe) {
      game.ui.log("Escolha um alvo primeiro.", REFUSAL);
      return;
    }
    game.target = foe;
    pet.command = "atacar";
    pet.target = foe;
    game.say(`${pet.name}, ataque!`);
  },
  montar: (game, pet) => game.mountPet(pet),
  liberar: (game, pet) => free(game, pet),
};

export const orderOps = feature({
  petCommand(pet: Creature | null, command: PetCommand | "liberar" | "montar"): void {
    if (!pet) return;
    pet.offDuty = false;
    ORDERS[command]?.(this, pet);
  },
});

function stand(game: Game, pet: Creature, command: PetCommand, words: string): void {
  pet.command = command;
  pet.target = null;
  game.say(`${pet.name}, ${words}`);
}

/** The player's target. When that is an animal of his, the one he had chosen before, if it is still in reach. */
function foeFor({ target, lastFoe }: Game, pet: Creature): SelectedTarget | null {
  if (target && !target.isPet) return target;
  return target && lastFoe?.alive && within(lastFoe.pos, pet.pos, PET_LEASH) ? lastFoe : null;
}

function free(game: Game, pet: Creature): void {
  if (!game.pets.includes(pet)) return;
  if (pet.barda && game.state.inv.length >= BAG_SLOTS) {
    game.ui.log("Mochila cheia: tire a barda antes de libertar o cavalo.", REFUSAL);
    return;
  }
  if (game.mount === pet) game.dismount();
  if (pet.barda) game.takeBarda(pet, true);
  if (game.stow?.pet === pet) game.endStowing();
  game.pets = game.pets.filter((other) => other !== pet);
  const { name, def } = pet;
  pet.owner = null;
  pet.target = null;
  pet.home.copy(pet.pos);
  if (pet.summoned || pet.def.summoned) {
    pet.die(null);
    pet.gone = true;
  } else if (pet.alive) {
    pet.state = "idle";
    const { x, z, r } = AREAS.town;
    if (within(pet.pos, AREAS.town, r)) {
      const angle = Math.atan2(pet.pos.x - x, pet.pos.z - z);
      pet.home.set(x + Math.sin(angle) * (r + OUT_OF_TOWN), 0, z + Math.cos(angle) * (r + OUT_OF_TOWN));
      pet.wander = { x: pet.home.x, z: pet.home.z };
      pet.wanderT = 60;
    }
  }
  game.ui.log(`${name} foi libertad${o(def.name)}.`, QUIET);
  game.save();
}
