import { Group } from "three";
import { applyTint } from "../../client/src/combat/creature/tint";
import { BODY_FRONT, MONSTERS } from "../../client/src/data/creatures/index";
import { modelBodies } from "../../client/src/game/bodies";
import { SEAT_HEIGHT } from "../../client/src/game/frame/actors";
import { animate, MONSTER_WEAPON, makeHumanoid, makeMonsterModel, setHeld } from "../../client/src/models/models";
import type { Model, ModelOpts } from "../../client/src/models/types";
import { WEAPON_KINDS } from "../../client/src/models/weapons/kinds";
import type { Cell, Sheet } from "./sheet";

const person = (label: string, opts: ModelOpts, more: Partial<Cell> = {}): Cell => ({
  label,
  model: () => makeHumanoid(opts),
  view: { tall: 2.2, yaw: 0.5 },
  ...more,
});

const HERO: ModelOpts = { hero: true, pauldron: "leather", hairStyle: "short", pants: 0x3a3026 };

const HAIR = "short lateral rente buzzed buzzedf afro medio chanel reto long rabo tranca mohawk bald".split(" ");

/** Every creature type once, in its catalogue's order, with the weapon it holds. */
const creature = (id: string, black = false): Cell => {
  const def = MONSTERS[id]!;
  const scale = def.scale ?? 1;
  return {
    label: id,
    model: () => {
      const model = makeMonsterModel(def.model, scale);
      applyTint(model, def, modelBodies);
      return model;
    },
    held: [MONSTER_WEAPON[def.model] ?? null],
    view: { yaw: 0.9 },
    black,
  };
};

/** Every body of the catalogue once, large, with what it holds: the beasts, or those that walk like people. */
const bodies = (people: boolean, yaws: readonly number[]): Cell[] =>
  [...new Set(Object.values(MONSTERS).map((def) => def.model))]
    .filter((key) => (makeMonsterModel(key).kind === "humanoid") === people)
    .flatMap((key) =>
      yaws.map((yaw) => ({
        label: key,
        model: () => makeMonsterModel(key),
        held: [MONSTER_WEAPON[key] ?? null],
        view: { yaw },
      })),
    );

/** Eight moments of a state, seen from the side. */
const strip = (
  label: string,
  model: () => Model,
  frames: (u: number) => Pick<Cell, "state" | "run" | "pace">,
  more: Partial<Cell> = {},
): Cell[] =>
  Array.from({ length: 8 }, (_, i) => ({
    label: `${label} ${i + 1}`,
    model,
    view: { tall: 2.5, yaw: Math.PI / 2 - 0.25 },
    ...frames(i / 8),
    ...more,
  }));

const hero = (): Model => makeHumanoid(HERO);
const villager = (): Model => makeHumanoid({ cloth: 0x6a4a2a });
const going = (speedK: number, pace: number, rate: number) => (u: number) => ({
  state: { moving: true, speedK },
  run: 2 + (u * Math.PI * 2) / rate,
  pace: pace * speedK,
});
const blow = (u: number) => ({ state: { attack: u + 0.06 }, run: 0.5 });

export const SHEETS: { [name: string]: () => Sheet } = {
  people: () => ({
    columns: 9,
    width: 230,
    height: 330,
    cells: (
      [
        ["tunic", {}, ["sword"]],
        ["leather", { chest: "leather", helm: "leather" }, ["axe"]],
        ["chain", { chest: "chain", pauldron: "metal" }, ["mace", "woodshield"]],
        ["plate", { chest: "metal", helm: "metal", pauldron: "metal" }, ["greatsword"]],
        ["plate, shield", { chest: "metal", pauldron: "metal", chestColor: 0xc8a050 }, ["sword", "metalshield"]],
        ["woman", { sex: "female", hairStyle: "long", hair: 0x8a3a18 }, ["staff"]],
        ["woman, leather", { sex: "female", chest: "leather", hairStyle: "tranca", hair: 0xd8b070 }, ["bow"]],
        ["woman, plate", { sex: "female", chest: "metal", pauldron: "metal", hairStyle: "rabo" }, ["katana"]],
        ["cape", { cape: 0x8a1c1c, beard: "full" }, ["longsword"]],
        ["torch", { cloth: 0x6a2a2a }, ["dagger", "torch"]],
      ] as const
    ).flatMap(([label, look, held]) =>
      [0.45, Math.PI / 2, 2.7].map((yaw) =>
        person(label, { ...HERO, ...look }, { held: held as unknown as Cell["held"], view: { tall: 2.15, yaw } }),
      ),
    ),
  }),
  /** As the game's camera sees people: from above, small, in every direction. */
  above: () => ({
    columns: 8,
    width: 190,
    height: 210,
    cells: (
      [
        ["hero", { ...HERO, cape: 0x18407c, mantle: 0x3a2a1c, chest: "leather" }, ["sword", "woodshield"]],
        [
          "heroine",
          { ...HERO, sex: "female", hairStyle: "long", hair: 0x8a3a18, cape: 0x5a1c1c, mantle: 0x3a2a1c },
          ["bow"],
        ],
        [
          "plate",
          { ...HERO, chest: "metal", helm: "metal", pauldron: "metal", cape: 0x18407c, mantle: 0x3a2a1c },
          ["greatsword"],
        ],
        ["villager", { cloth: 0x6a4a2a, beard: "full" }, []],
        ["woman", { cloth: 0x7a3030, sex: "female", hairStyle: "tranca" }, []],
      ] as const
    ).flatMap(([label, look, held]) =>
      [0, 0.8, 1.6, 2.4, 3.14, 3.9, 4.7, 5.5].map((yaw) =>
        person(label, look, {
          held: held as unknown as Cell["held"],
          view: { tall: 2.5, middle: 0.95, yaw, pitch: 0.85 },
        }),
      ),
    ),
  }),
  night: () => ({
    columns: 6,
    width: 260,
    height: 300,
    cells: ["hero", "plate", "wolf", "goblin", "lich", "nightmare"].map((key) => ({
      label: key,
      model: () =>
        key === "hero"
          ? hero()
          : key === "plate"
            ? makeHumanoid({ ...HERO, chest: "metal", helm: "metal" })
            : makeMonsterModel(key),
      held: ["sword", key === "hero" ? "torch" : "metalshield"],
      night: true,
      view: (model) => ({ tall: Math.max(1.6, model.height * 1.25), yaw: 0.6, pitch: 0.5 }),
    })),
  }),
  close: () => ({
    columns: 3,
    width: 500,
    height: 500,
    cells: [0.3, 1.2, 2.9].map((yaw) =>
      person("close", { ...HERO, sex: "female", hairStyle: "rabo" }, { view: { tall: 0.75, middle: 1.55, yaw } }),
    ),
  }),
  heads: () => ({
    columns: 6,
    width: 192,
    height: 192,
    cells: (
      [
        ["hero", HERO],
        ["full beard", { ...HERO, beard: "full", hair: 0x6a4a2a }],
        ["goatee", { ...HERO, beard: "goatee" }],
        ["rala", { ...HERO, beard: "rala", hairStyle: "lateral" }],
        ["metal helm", { ...HERO, helm: "metal" }],
        ["leather helm", { ...HERO, helm: "leather" }],
        ...HAIR.flatMap(
          (hairStyle) =>
            [
              [`man, ${hairStyle}`, { ...HERO, hairStyle, hair: 0x4a2f1c }],
              [`woman, ${hairStyle}`, { ...HERO, sex: "female", hairStyle, hair: 0x7a3a1a }],
            ] as const,
        ),
        ["villager", {}],
        ["goblin", "goblin"],
        ["orc", "orc"],
        ["boss", "boss"],
        ["zombie", "zombie"],
        ["skeleton", "skeleton"],
        ["lich", "lich"],
        ["bruxa", "bruxa"],
        ["druida", "druida"],
        ["saqueador", "saqueador"],
      ] as const
    ).map(([label, look]) => ({
      label,
      model: () => (typeof look === "string" ? makeMonsterModel(look) : makeHumanoid(look as ModelOpts)),
      view: { portrait: true, tall: 1 },
    })),
  }),
  fight: () => ({
    columns: 8,
    width: 200,
    height: 210,
    cells: [
      ...strip("walk .6", villager, going(0.6, 4, 9.5 * Math.sqrt(0.6))),
      ...strip("run hero", hero, going(1, 6.2, 9.5), { held: ["sword"] }),
      ...strip("swing", hero, blow, { held: ["sword"] }),
      ...strip("swing front", hero, blow, { held: ["axe", "woodshield"], view: { tall: 2.5, yaw: 0.2 } }),
      ...strip("bow", hero, blow, { held: ["bow"], view: { tall: 2.5, yaw: 0.9 } }),
      ...strip("death", hero, (u) => ({ state: { dead: 0.01 + u * 0.6 }, run: 0.3 }), { held: ["sword"] }),
    ],
  }),
  gaits: () => ({
    columns: 8,
    width: 200,
    height: 160,
    cells: (
      [
        ["wolf", 1],
        ["wolf", 0.4],
        ["horse", 1],
        ["bear", 0.7],
        ["ema", 1],
        ["spider", 0.8],
        ["crab", 0.7],
        ["serpente", 0.7],
        ["jacare", 0.6],
      ] as const
    ).flatMap(([key, speedK]) =>
      strip(
        `${key} ${speedK}`,
        () => makeMonsterModel(key),
        (u) => ({ state: { moving: true, speedK }, run: 1.5 + u * 0.8 }),
        {
          view: (model) => ({
            yaw: Math.PI / 2,
            pitch: 0.08,
            tall: Math.max(1.2, model.height * 1.2, (BODY_FRONT[key] ?? 0) * 1.7),
          }),
        },
      ),
    ),
  }),
  falls: () => ({
    columns: 8,
    width: 200,
    height: 160,
    cells: ["wolf", "horse", "dragon", "ema", "spider", "crab", "serpente"].flatMap((key) => [
      ...[0.2, 0.4, 0.6, 0.8].map(
        (attack): Cell => ({
          label: `${key} strikes`,
          model: () => makeMonsterModel(key),
          state: { attack },
          view: (model) => ({ yaw: 1.2, tall: Math.max(1.2, model.height * 1.3, (BODY_FRONT[key] ?? 0) * 1.9) }),
        }),
      ),
      ...[0.1, 0.25, 0.4, 2].map(
        (dead): Cell => ({
          label: `${key} dies`,
          model: () => makeMonsterModel(key),
          state: { dead },
          view: (model) => ({ yaw: 1.2, tall: Math.max(1.2, model.height * 1.3, (BODY_FRONT[key] ?? 0) * 1.9) }),
        }),
      ),
    ]),
  }),
  ride: () => ({
    columns: 6,
    width: 300,
    height: 320,
    cells: ["horse", "buffalo", "griffin", "ema", "llama", "wolf"].flatMap((key): Cell[] =>
      [0, 1].map((moving) => ({
        label: `rider, ${key}`,
        model: () => {
          const mount = makeMonsterModel(key);
          const rider = makeHumanoid(HERO);
          setHeld(rider, "sword", "woodshield");
          const state = { t: 0, moving: !!moving, speedK: 1.2, attack: -1, dead: 0 };
          for (let i = 0; i < 90; i++) {
            state.t += 1 / 60;
            animate(mount, { ...state, tack: true }, 1 / 60);
            animate(rider, { ...state, mounted: true }, 1 / 60);
          }
          rider.root.position.y = (SEAT_HEIGHT[key] ?? 1.1) + (mount.bob ?? 0);
          const both = new Group();
          both.add(mount.root, rider.root);
          return { ...mount, root: both, kind: "vortex", mesh: both, spin: [] };
        },
        view: { yaw: 0.9, tall: 3.4, middle: 1.45 },
      })),
    ),
  }),
  weapons: () => ({
    columns: 8,
    width: 220,
    height: 260,
    cells: Object.keys(WEAPON_KINDS).flatMap((kind): Cell[] => {
      const shield = kind.endsWith("shield") || kind === "torch";
      const held = shield ? (["sword", kind] as const) : ([kind] as const);
      return [-1, 0.45].map((attack) => ({
        label: kind,
        model: hero,
        held,
        state: { attack },
        view: { yaw: 0.8 },
      }));
    }),
  }),
  work: () => ({
    columns: 8,
    width: 200,
    height: 210,
    cells: (
      [
        ["chop", "axe"],
        ["mine", "pickaxe"],
        ["dig", "pickaxe"],
        ["fish", "rod"],
        ["herb", null],
      ] as const
    ).flatMap(([work, tool]) =>
      strip(work, hero, (u) => ({ state: { gather: true, work, workT: u * 0.45 }, run: 0.4 }), {
        held: [tool],
        view: { tall: 2.8, yaw: 1 },
      }),
    ),
  }),
  /** What people do besides fighting and gathering: each from the side and from the game's camera. */
  poses: () => ({
    columns: 8,
    width: 210,
    height: 230,
    cells: (
      [
        ["cast", [], { cast: 1 }],
        ["cast, staff", ["staff"], { cast: 1 }],
        ["dodge", ["sword"], { dodge: true }],
        ["hurt", ["sword"], { hurt: true }],
        ["block", ["sword"], { block: 1 }],
        ["block, shield", ["sword", "woodshield"], { block: 1 }],
        ["drink", ["sword"], { drink: 1 }],
        ["loot", ["sword"], { loot: 1 }],
        ["smith", ["hammer"], { craftT: 1, craftKind: "smith" }],
        ["cook", [], { craftT: 1, craftKind: "cook" }],
        ["table", [], { craftT: 1, craftKind: "table" }],
        ["skin", ["dagger"], { gather: true, work: "skin" }],
      ] as const
    ).flatMap(([label, held, state]) =>
      [0.4, Math.PI / 2, 2.6, -0.6].map(
        (yaw, i): Cell => ({
          label,
          model: hero,
          held: held as unknown as Cell["held"],
          state,
          run: 0.35 + 0.12 * i,
          view: { tall: 2.5, middle: i === 3 ? 0.9 : 1.05, yaw, pitch: i === 3 ? 0.85 : 0.12 },
        }),
      ),
    ),
  }),
  monsters: () => ({ columns: 6, width: 300, height: 400, cells: bodies(true, [0.5]) }),
  beasts: () => ({ columns: 6, width: 300, height: 260, cells: bodies(false, [1.2, 0.5]) }),
  shapes: () => ({
    columns: 12,
    width: 150,
    height: 120,
    cells: Object.keys(MONSTERS).map((id) => creature(id, true)),
  }),
  creatures: () => ({ columns: 9, width: 210, height: 190, cells: Object.keys(MONSTERS).map((id) => creature(id)) }),
  quick: () => ({
    columns: 6,
    width: 300,
    height: 420,
    cells: [
      ...[0.5, 1.57, 2.8].map((yaw) => person(`hero ${yaw}`, HERO, { view: { tall: 2.1, yaw } })),
      ...[0.5, 1.57, 2.8].map((yaw) => person(`villager ${yaw}`, { cloth: 0x6a4a2a }, { view: { tall: 2.1, yaw } })),
      ...["goblin", "orc", "boss", "zombie", "skeleton", "lich"].map(
        (key): Cell => ({ label: key, model: () => makeMonsterModel(key), view: { tall: 2.6, yaw: 0.5 } }),
      ),
    ],
  }),
};
