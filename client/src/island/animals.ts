import { feature } from "../base/feature";
import { randBetween } from "../base/random";
import type { Creature } from "../combat/types";
import { FARM } from "../data/index";
import { flagsOf } from "../render/flags";
import { eachMesh } from "../render/geometry/meshes";
import type { MountedArea } from "../world/areas/types";
import { isGrown } from "./rules/pen-day";
import { ilhaLotes } from "./rules/record";
import type { PenAnimal } from "./types";

/** The bodies of the pens' animals. They are made from the record whenever the island rises, and go with it. */
export const penAnimalOps = feature({
  ilhaFarmMount(): void {
    if (!this.state.ilha) return;
    this.ilhaFarmAdvance(true);
    this.ilhaAnimSync();
    this.ilhaFieldLook();
    this.ilhaFarmT = 0;
  },

  ilhaFarmUnmount(area: MountedArea): void {
    area.extra ??= [];
    for (const creature of this.creatures)
      if (creature.ilha) {
        creature.dispose();
        area.extra.push(creature.model.root);
      }
    dropIslandBodies(this, () => true);
    this.ilhaParar();
  },

  /** One body for each animal of the record, and no other. */
  ilhaAnimSync(): void {
    const { ilha } = this.state;
    if (!ilha) return;
    const wanted = new Map<string, { animal: PenAnimal; site: string }>();
    for (const [site, pen] of Object.entries(ilhaLotes(ilha).curral))
      if (this.world.ilhaPens?.[site])
        for (const animal of pen.an) wanted.set(`${site}:${animal.id}`, { animal, site });

    for (const creature of this.creatures) if (creature.ilha && !wanted.has(creature.ilhaKey ?? "")) creature.dispose();
    dropIslandBodies(this, ({ ilhaKey }) => !wanted.has(ilhaKey ?? ""));
    for (const creature of this.creatures) {
      const one = creature.ilha ? wanted.get(creature.ilhaKey ?? "") : undefined;
      if (!one) continue;
      wanted.delete(creature.ilhaKey ?? "");
      creature.ilhaRec = one.animal;
      this.ilhaAnimLook(creature);
    }
    for (const [key, { animal, site }] of wanted) {
      const pen = this.world.ilhaPens![site]!;
      const pos = { x: randBetween(pen.x0, pen.x1), z: randBetween(pen.z0, pen.z1) };
      const creature = this.newCreature(animal.sp, {
        pos,
        ...(animal.pet?.coat !== undefined && { coat: animal.pet.coat }),
      });
      Object.assign(creature, { decor: true, aggressive: false, ilha: true, ilhaKey: key, ilhaRec: animal, pen });
      creature.def = { ...creature.def, aggro: 0, passive: true, tame: null, flee: undefined };
      this.creatures.push(creature);
      this.ilhaAnimLook(creature);
    }
  },

  /** Young ones are small, and the hungry find nothing to graze on. */
  ilhaAnimLook(creature: Creature): void {
    const { ilhaRec: animal, model, anim } = creature;
    const def = FARM[animal?.sp ?? ""];
    if (!animal || !def) return;
    const first = creature.ilhaLook === undefined;
    const full = creature.ilhaLook ?? model.root.scale.x;
    creature.ilhaLook = full;
    model.root.scale.setScalar(full * (isGrown(animal) ? 1 : 0.55 + (0.35 * animal.g) / def.cresce));
    anim.eat = animal.f > 0 ? false : undefined;
    if (!first) return;
    const casts = this.quality === "alto" || !!def.montaria;
    eachMesh(model.root, (mesh) => {
      flagsOf(mesh).noAO = true;
      mesh.castShadow &&= casts;
    });
  },
});

/** Takes bodies of the island out of the game. */
function dropIslandBodies(
  game: { creatures: Creature[]; target: unknown; hover?: unknown },
  which: (creature: Creature) => boolean,
): void {
  const gone = new Set(game.creatures.filter((creature) => creature.ilha && which(creature)));
  if (!gone.size) return;
  game.creatures = game.creatures.filter((creature) => !gone.has(creature));
  if (gone.has(game.target as Creature)) game.target = null;
  if (gone.has(game.hover as Creature)) game.hover = null;
}
