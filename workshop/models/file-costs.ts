/*
 * Measures what bodies built from the rig files cost to draw, grouped by kind. `fileCosts` opens
 * people and animals into one library, installs it, builds each body once and passes its root to
 * `costOf`. The library and the light switch are shared by the whole program, so they are set
 * before any body is made and put back at the end.
 */
import { CARAVAN_POST_KEYS, TRAVEL_MASTER_LOOKS } from "../../client/src/data/caravan-posts";
import { npcLook } from "../../client/src/game/places/npcs";
import { heroOpts } from "../../client/src/game/rules/appearance";
import { areaPeople, TOWNSPEOPLE } from "../../client/src/game/rules/npc-table";
import { makeHumanoid, makeMonsterModel } from "../../client/src/models/models";
import { setRigLib } from "../../client/src/models/rig/library";
import { ANIMAL_RIGS, MONSTER_RIGS } from "../../client/src/models/rig/names";
import { initBareModels } from "../../client/src/models/testing";
import type { ModelOpts } from "../../client/src/models/types";
import { lightModels } from "../../client/src/render/asset-package";
import { openAnimals, openPeople } from "../assets/bodies/open";
import { type BodyCost, costOf } from "./figures";

/**
 * The null of the first suit makes the spread in `heroes` add no armour at all. Two sexes, two
 * hair styles and four suits give 16 rows.
 */
const SUITS = { "first clothes": null, leather: "leather", mail: "chain", plate: "metal" } as const;

/** Both sexes in all suits, with much hair and the heaviest cape. */
const heroes = (): [name: string, opts: ModelOpts][] =>
  (["male", "female"] as const).flatMap((sex) =>
    ["long", "tranca"].flatMap((hair) =>
      Object.entries(SUITS).map(([suit, look]): [string, ModelOpts] => [
        `${sex}, ${hair}, ${suit}`,
        {
          ...heroOpts("#2f6fd6", "#cfa386", "", { sex, hair, beard: "full" }),
          ...(look && { chest: look, legs: look, hands: look, feet: look }),
          manto: 5,
        },
      ]),
    ),
  );

/**
 * Looks pass through `npcLook` first, and travel masters get a "caravan, " prefix to keep their
 * rows apart from the named people.
 */
const townspeople = (): [name: string, opts: ModelOpts][] => [
  ...[...TOWNSPEOPLE, ...CARAVAN_POST_KEYS.flatMap(areaPeople)].map(({ name, look }): [string, ModelOpts] => [
    name,
    npcLook(look),
  ]),
  ...Object.entries(TRAVEL_MASTER_LOOKS).map(([post, look]): [string, ModelOpts] => [
    `caravan, ${post}`,
    npcLook({ ...look }),
  ]),
];

export type BodyKind = "heroes" | "townspeople" | "monsters" | "animals";

/** What everybody from files costs to draw, with empty hands: full files or light copies. Needs no page. */
export async function fileCosts(light: boolean): Promise<Record<BodyKind, BodyCost[]>> {
  // The light switch is set before the files are opened and stays on while bodies are built, so
  // that both steps see the same choice.
  initBareModels();
  lightModels.on = light;
  const lib = await openPeople(light);
  await openAnimals(lib, light);
  setRigLib(lib);
  const people = (rows: [string, ModelOpts][]): BodyCost[] =>
    rows.map(([name, opts]) => costOf(name, makeHumanoid(opts).root));
  const beasts = (keys: object): BodyCost[] => Object.keys(keys).map((key) => costOf(key, makeMonsterModel(key).root));
  // Counted here and now, while the library is installed; the rows hold plain numbers and outlive
  // the reset below.
  const costs = {
    heroes: people(heroes()),
    townspeople: people(townspeople()),
    monsters: beasts(MONSTER_RIGS),
    animals: beasts(ANIMAL_RIGS),
  };
  setRigLib(null);
  lightModels.on = false;
  return costs;
}
