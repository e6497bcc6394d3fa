/*
 * Gives each model key a recipe for its body, which makeMonsterModel follows when no loaded rig
 * has answered for the key first. A row calls a builder, supplies a look for makeHumanoid, or
 * points to another row; the caller, not the table, multiplies `k` into the scale. Rows hold
 * functions instead of finished bodies, so random traits are drawn anew for each creature. A
 * person's look is only the base layer: the marks of the creature's type are spread over it and
 * win where both set a field.
 */
import { nativeRandom } from "../base/random";
import { type Table, table } from "../base/table";
import { makeCrabModel } from "./beasts/crab";
import { addBarding } from "./beasts/harness";
import { outlineOf } from "./beasts/quad/outlines";
import { makeQuadModel } from "./beasts/quad/quadruped";
import { makeSmallQuadModel } from "./beasts/rabbit";
import { makeRaptorModel } from "./beasts/raptor";
import { makeSerpentModel } from "./beasts/serpent";
import { makeSpiderModel } from "./beasts/spider";
import { makeVortexModel } from "./beasts/vortex";
import { makeFireElemental, makeGolem, makeIceElemental } from "./brutes/elementals";
import { makeTroll, makeYeti } from "./brutes/giants";
import type { Model, ModelOpts } from "./types";

/** How a creature gets its body: a person's look, a builder, or the body of another key. `k` is an extra scale. */
export type CreatureLook = { k?: number } & (
  | { person: () => ModelOpts }
  | { build: (scale: number, type: string, coat?: number) => Model }
  | { as: string }
);

/**
 * `k` is only stored here: makeMonsterModel has already multiplied it into `scale` when it calls
 * the builder, and using it again would square it. For draco_cinza at scale 2 the builder gets 2 *
 * 0.75 * 1.5 = 2.25.
 */
const quad = (key: string, k?: number, breed?: string): CreatureLook => ({
  build: (scale, _type, coat) => makeQuadModel(key, scale, breed, coat),
  k,
});

/**
 * Each call hands out the same object, so a caller must copy it before changing it, as
 * makeMonsterModel does by spreading; a write would show on later creatures of the row.
 */
const person = (look: ModelOpts, k?: number): CreatureLook => ({ person: () => look, k });

/** One row for every model key of the catalogue. Chances are drawn when a body is built. */
const LOOKS: Table<CreatureLook> = table<CreatureLook>(
  Object.entries({
    horse: quad("horse"),
    warhorse: {
      build(scale, _type, coat) {
        const horse = makeQuadModel("horse", scale, "horse", coat);
        // The barding goes onto the finished horse, which is why this row does not use quad. The
        // outline must belong to the same key as the body built above.
        addBarding(horse, outlineOf("horse"));
        return horse;
      },
    },
    nightmare: quad("nightmare"),
    deer: quad("deer"),
    llama: quad("llama"),
    bear: quad("bear"),
    boar: quad("boar"),
    wolf: quad("wolf"),
    lobo_cinzas: quad("wolf", 1, "lobo_cinzas"),
    panther: quad("panther"),
    // At full size its snout would stand in whoever it fights.
    dragon: quad("dragon", 0.75),
    draco_cinza: quad("dragon", 0.75 * 1.5, "draco_cinza"),
    buffalo: quad("buffalo"),
    vaca: quad("vaca"),
    ovelha: quad("ovelha"),
    griffin: quad("griffin"),
    jacare: quad("jacare"),
    sapo: quad("sapo"),
    rabbit: { build: (scale) => makeSmallQuadModel("rabbit", scale), k: 1.3 },
    raptor: { build: (scale) => makeRaptorModel(scale) },
    // A little larger, so that a rider sits on its back.
    ema: { as: "raptor", k: 1.15 },
    galinha: { build: (scale) => makeRaptorModel(scale, "galinha"), k: 0.25 },
    serpente: { build: makeSerpentModel },
    spider: { build: makeSpiderModel },
    crab: { build: makeCrabModel },
    vortex: { build: makeVortexModel },
    skeleton: person({ kind: "skeleton" }),
    sentinela: { as: "skeleton" },
    lich: person({ kind: "skeleton", robe: 0x2a1a3a }),
    velmorath: { as: "lich" },
    goblin: person({
      kind: "goblin",
      skin: 0x5b7a2e,
      cloth: 0x4a3a28,
      pants: 0x3a2e20,
      leather: 0x5a4028,
      hairStyle: "none",
      eyes: true,
      eyeColor: 0xffd23a,
      pauldron: "leather",
    }),
    zombie: {
      // Half of the draws give a bald head, but a mark with its own hairStyle overrides them: the
      // type carnical is bald every time.
      person: () => ({
        kind: "zombie",
        skin: 0x7a876a,
        cloth: 0x3a342c,
        pants: 0x2a2520,
        hair: 0x2a2a20,
        hairStyle: nativeRandom() < 0.5 ? "bald" : "short",
        eyes: true,
        eyeColor: 0xc8ff3a,
      }),
    },
    carnical: { as: "zombie" },
    orc: person({
      kind: "orc",
      skin: 0x4b6a2a,
      cloth: 0x4a3324,
      pants: 0x2e2418,
      leather: 0x3d2a1a,
      hair: 0x111111,
      hairStyle: "mohawk",
      pauldron: "metal",
      metalColor: 0x5a5d62,
      eyes: true,
      eyeColor: 0xff3a1a,
    }),
    boss: person({
      kind: "boss",
      skin: 0x6a3426,
      cloth: 0x241812,
      pants: 0x1a120e,
      leather: 0x2a1a12,
      hairStyle: "bald",
      pauldron: "metal",
      spikes: true,
      chest: true,
      chestColor: 0x3a3a40,
      runes: true,
      helm: true,
      helmColor: 0x2e2e34,
      horns: true,
      metalColor: 0x3a3a40,
      eyes: true,
      eyeColor: 0xff2a00,
    }),
    troll: { build: makeTroll },
    golem: { build: makeGolem },
    golem_basalto: { as: "golem" },
    fire_elemental: { build: makeFireElemental },
    saqueador: {
      // Six in ten get a beard. The mark of the type saqueador leaves that draw alone but replaces
      // the short hair with "rabo".
      person: () => ({
        kind: "human",
        skin: 0xb88a68,
        cloth: 0x3a342c,
        pants: 0x2a2620,
        leather: 0x3a2c20,
        hair: 0x2a1e14,
        hairStyle: "short",
        beard: nativeRandom() < 0.6,
      }),
    },
    druida: person({
      kind: "human",
      skin: 0xb88c6a,
      cloth: 0x2c3a22,
      pants: 0x262a1c,
      leather: 0x3a2e1e,
      hair: 0x8a8274,
      hairStyle: "long",
      beard: "full",
      mantle: 0x4a3a26,
      old: true,
    }),
    bruxa: person({
      kind: "human",
      sex: "female",
      skin: 0x8a9678,
      cloth: 0x241c26,
      pants: 0x1c1820,
      leather: 0x2a2018,
      hair: 0x9a968c,
      hairStyle: "long",
      mantle: 0x33283a,
      old: true,
    }),
    elemental_gelo: { build: makeIceElemental, k: 1.25 },
    ieti: { build: makeYeti, k: 1.4 },
  } satisfies { [key: string]: CreatureLook }),
);

/**
 * An alias comes back unresolved: the caller must look up its target and carry its `k` along, so
 * ema at scale 2 asks for a raptor at 2.3.
 */
export const creatureLook = (key: string): CreatureLook | undefined => LOOKS[key];
