/*
 * Describes sheets of people and a few monsters standing still, as tables of cells with a model, a
 * label, a view and sometimes things in hand. Each sheet is a function, and nearly every cell
 * carries a function for its model too, so importing the tables builds no body. The cast at the
 * top is shared: the same townspeople appear by day, from above and at night, and the armour and
 * head sheets change the same hero and heroine through their options.
 */
import { BEARD_STYLES, HAIR_STYLES, heroOpts } from "../../client/src/game/rules/appearance";
import { makeHumanoid, makeMonsterModel } from "../../client/src/models/models";
import type { Model, ModelOpts } from "../../client/src/models/types";
import { bodyCells } from "./figures";
import type { Cell, Sheet } from "./sheet";

/**
 * The starting look; options given to `hero` are spread after it and win, so a caller names only
 * what differs.
 */
const LOOK = { sex: "male", hair: "short", hairColor: "#4a2f1c", beard: false } as const;
/** A player's hero, as the game dresses him, and what is changed of it. */
const hero = (more: ModelOpts = {}): Model => makeHumanoid({ ...heroOpts("#2f6fd6", "#cfa386", "", LOOK), ...more });
/**
 * The spread comes last here too: `heroine({ hairStyle })` changes the cut and keeps her sex and
 * hair colour.
 */
const heroine = (more: ModelOpts = {}): Model => hero({ sex: "female", hairStyle: "long", hair: 0x8a3a18, ...more });

const FRONT_SIDE_BACK = [0.45, Math.PI / 2, 2.7] as const;
/**
 * Eighth turns from 0 to 315 degrees. The eight angles match the eight columns of `above`, so each
 * person fills one row.
 */
const ALL_ROUND = Array.from({ length: 8 }, (_, i) => (i * Math.PI) / 4);

/** What people wear on chest and head. */
const CHESTS = [false, "leather", "chain", "metal"] as const;
const HELMS = [false, "leather", "metal"] as const;
/**
 * Chain and metal bring metal shoulders; leather and a bare tunic both get leather ones, whatever
 * the helm is.
 */
const worn = (chest: (typeof CHESTS)[number], helm: (typeof HELMS)[number]): ModelOpts => ({
  chest,
  helm,
  pauldron: chest === "metal" || chest === "chain" ? "metal" : "leather",
});

const IN_TOWN: readonly (readonly [label: string, model: () => Model, held: Cell["held"]])[] = [
  ["hero", hero, ["sword", "woodshield"]],
  ["heroine", heroine, ["bow"]],
  ["plate", () => hero(worn("metal", "metal")), ["greatsword"]],
  ["torch", hero, ["dagger", "torch"]],
  ["villager", () => makeHumanoid({ cloth: 0x6a4a2a, beard: "full" }), undefined],
  [
    "guard",
    () => makeHumanoid({ cloth: 0x2c3e75, helm: true, chest: true, pauldron: "metal", cape: 0x1c2a4a }),
    ["halberd"],
  ],
  ["woman", () => makeHumanoid({ cloth: 0x7a3030, sex: "female" }), undefined],
];
/**
 * A style that both sexes can choose is kept once, because `heads` already draws each style on a
 * man and on a woman.
 */
const styles = new Set([...HAIR_STYLES.male, ...HAIR_STYLES.female].map(([id]) => id));

export const PEOPLE_SHEETS: { [name: string]: () => Sheet } = {
  /** Everybody who walks on two legs. */
  folk: () => ({
    columns: 12,
    width: 170,
    height: 260,
    cells: [
      ...IN_TOWN.flatMap(([label, model, held]) =>
        FRONT_SIDE_BACK.map((yaw) => ({ label, model, held, view: { yaw } })),
      ),
      ...bodyCells(true, FRONT_SIDE_BACK),
    ],
  }),
  /** Each look of chest and head, with cape and hood and without, from the front and from behind. */
  armour: () => ({
    columns: 12,
    width: 170,
    height: 260,
    cells: CHESTS.flatMap((chest) =>
      HELMS.flatMap((helm) =>
        [{}, { cape: undefined, mantle: undefined }].flatMap((cloak) =>
          [0.45, 2.7].map((yaw, i) => ({
            label: `${chest || "tunic"}, ${helm || "no"} helm`,
            // The front view shows the hero and the back view the heroine. An `undefined` cape or
            // mantle is still a key, so spreading it takes away what `heroOpts` set, while `{}`
            // leaves that alone.
            model: () => (i ? heroine : hero)({ ...worn(chest, helm), ...cloak }),
            view: { yaw },
          })),
        ),
      ),
    ),
  }),
  /** As the portrait of a character shows them. */
  heads: () => ({
    columns: 8,
    width: 192,
    height: 192,
    cells: [
      ...BEARD_STYLES.map(([beard, label]) => [`beard: ${label}`, () => hero({ beard })] as const),
      ...HELMS.map((helm) => [`helm: ${helm || "none"}`, () => hero({ helm })] as const),
      ...[...styles].flatMap(
        (hairStyle) =>
          [
            [`man, ${hairStyle}`, () => hero({ hairStyle })],
            [`woman, ${hairStyle}`, () => heroine({ hairStyle })],
          ] as const,
      ),
      ["villager", () => makeHumanoid()] as const,
      ...["goblin", "orc", "boss", "zombie", "skeleton", "lich", "bruxa", "druida", "saqueador"].map(
        (key) => [key, () => makeMonsterModel(key)] as const,
      ),
    ].map(([label, model]) => ({ label, model, view: { portrait: true } })),
  }),
  /** As the game's camera sees people: from above, small, in every direction. */
  above: () => ({
    columns: 8,
    width: 190,
    height: 210,
    cells: IN_TOWN.flatMap(([label, model, held]) =>
      ALL_ROUND.map((yaw) => ({ label, model, held, view: { tall: 2.5, middle: 0.95, yaw, pitch: 0.85 } })),
    ),
  }),
  // The last `map` gives townspeople and monsters alike the same darkness and view.
  night: () => ({
    columns: 6,
    width: 260,
    height: 300,
    cells: [
      ...IN_TOWN.map(([label, model, held]) => ({ label, model, held })),
      ...["goblin", "orc", "lich", "skeleton", "wolf", "nightmare"].map((key) => ({
        label: key,
        model: () => makeMonsterModel(key),
      })),
    ].map((cell) => ({ ...cell, night: true, view: { yaw: 0.6, pitch: 0.5 } })),
  }),
};
