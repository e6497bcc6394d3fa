/*
 * Describes sheets of models as plain data: which figures to build, what they hold, how they are
 * posed and from where they are seen. Small builders turn a look, a creature id or a body key into
 * cells, and `SHEETS` arranges those under names. Nothing is drawn here: `drawSheet` later calls a
 * cell's `model`, gives it what it holds, runs its state and renders it. The order of the cells is
 * the order on the page, so the column counts are chosen to suit how the lists are multiplied out.
 */
import { applyTint } from "../../client/src/combat/creature/tint";
import { MONSTERS } from "../../client/src/data/creatures/index";
import { modelBodies } from "../../client/src/game/bodies";
import { MONSTER_WEAPON, makeHumanoid, makeMonsterModel } from "../../client/src/models/models";
import type { Model, ModelOpts } from "../../client/src/models/types";
import { WEAPON_KINDS } from "../../client/src/models/weapons/kinds";
import { MOTION_SHEETS } from "./motion-sheets";
import type { Cell, Sheet } from "./sheet";

/**
 * `more` is spread last and not merged in depth: a caller that gives a `view` replaces the whole
 * default, so it must name `tall` again if it wants it.
 */
const person = (label: string, opts: ModelOpts, more: Partial<Cell> = {}): Cell => ({
  label,
  model: () => makeHumanoid(opts),
  view: { tall: 2.2, yaw: 0.5 },
  ...more,
});

/**
 * The sheets spread this first and their own keys after it, so a look overrides single traits: `{
 * ...HERO, pauldron: "metal" }` keeps the short hair and loses the leather.
 */
const HERO: ModelOpts = { hero: true, pauldron: "leather", hairStyle: "short", pants: 0x3a3026 };

const HAIR = "short lateral rente buzzed buzzedf afro medio chanel reto long rabo tranca mohawk bald".split(" ");

/** Every creature type once, in its catalogue's order, with the weapon it holds. */
const creature = (id: string, black = false): Cell => {
  // The ids come from `Object.keys(MONSTERS)`, so the entry exists; any other id would fail on the
  // next line.
  const def = MONSTERS[id]!;
  const scale = def.scale ?? 1;
  return {
    label: id,
    // The tint goes onto a model built for this cell alone, and before `drawSheet` puts the weapon
    // in its hand.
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
        // A new model for every yaw, so the pose of one cell can't carry over into the next. The
        // one built in the filter above serves only to read its `kind`.
        model: () => makeMonsterModel(key),
        held: [MONSTER_WEAPON[key] ?? null],
        view: { yaw },
      })),
    );

const hero = (): Model => makeHumanoid(HERO);

/**
 * The entries are functions, so a sheet's cells, and the models that `bodies` builds to sort them,
 * cost nothing until that sheet is asked for. A name below replaces the same name in
 * `MOTION_SHEETS`.
 */
export const SHEETS: { [name: string]: () => Sheet } = {
  ...MOTION_SHEETS,
  // Ten looks at three yaws make 30 cells. Nine columns keep the three views of a look together,
  // three looks to a row, with the tenth alone in the fourth row.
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
      // A function, because the height is known only once the model is built. A model 2 high gets
      // a view of 2.5; one of 1 would get 1.25 and is held at 1.6, so small beasts still look
      // small.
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
  // The 14 hair styles give a man and a woman each, 28 heads; with six before and ten after them
  // that is 44, or eight rows of six.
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
      // A string names a monster's body, an object is a humanoid's look.
      model: () => (typeof look === "string" ? makeMonsterModel(look) : makeHumanoid(look as ModelOpts)),
      view: { portrait: true, tall: 1 },
    })),
  }),
  weapons: () => ({
    columns: 8,
    width: 220,
    height: 260,
    cells: Object.keys(WEAPON_KINDS).flatMap((kind): Cell[] => {
      // These kinds go into the second place of `held`, beside a sword: "torch" becomes `["sword",
      // "torch"]`, while "bow" stays `["bow"]`.
      const shield = kind.endsWith("shield") || kind === "torch";
      const held = shield ? (["sword", kind] as const) : ([kind] as const);
      // `play` writes the same `attack` back before each of its 30 default steps, so the figure
      // holds one moment and doesn't play through the blow. Two cells a kind put four kinds in a
      // row of eight.
      return [-1, 0.45].map((attack) => ({
        label: kind,
        model: hero,
        held,
        state: { attack },
        view: { yaw: 0.8 },
      }));
    }),
  }),
  monsters: () => ({ columns: 6, width: 300, height: 400, cells: bodies(true, [0.5]) }),
  // Both views of a beast follow each other, so a row of six shows three beasts.
  beasts: () => ({ columns: 6, width: 300, height: 260, cells: bodies(false, [1.2, 0.5]) }),
  shapes: () => ({
    columns: 12,
    width: 150,
    height: 120,
    cells: Object.keys(MONSTERS).map((id) => creature(id, true)),
  }),
  // The arrow passes the id alone; `map` would also hand over the index, which would land in
  // `black`.
  creatures: () => ({ columns: 9, width: 210, height: 190, cells: Object.keys(MONSTERS).map((id) => creature(id)) }),
  // Twelve cells in two rows: people above, monsters below, all with no `held`, so `setHeld` isn't
  // called for them.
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
