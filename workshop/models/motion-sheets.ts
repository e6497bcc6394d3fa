import { type BufferGeometry, Group, type Mesh, type MeshStandardMaterial } from "three";
import { BODY_FRONT } from "../../client/src/data/creatures/index";
import { MATS } from "../../client/src/data/items/tiers";
import { newAnimState } from "../../client/src/models/anim-state";
import { animate, makeHumanoid, makeMonsterModel, setHeld } from "../../client/src/models/models";
import { SEAT_HEIGHT } from "../../client/src/models/riding";
import type { Model, ModelOpts } from "../../client/src/models/types";
import type { Cell, Script, Sheet } from "./sheet";

const HERO: ModelOpts = { hero: true, pauldron: "leather", hairStyle: "short", pants: 0x3a3026 };
const VILLAGER: ModelOpts = { cloth: 0x6a4a2a };

interface Strip extends Partial<Cell> {
  /** Seconds that pass before the first picture, and from one to the next. */
  wait?: number;
  step: number;
}

/** Eight moments in the life of one body, which goes on living from picture to picture. */
function strip(label: string, make: () => Model, state: Script, { wait = 0, step, ...more }: Strip): Cell[] {
  let body: Model | null = null;
  const model = (): Model => {
    if (!body) {
      body = make();
      if (more.held) setHeld(body, ...more.held);
    }
    return body;
  };
  return Array.from({ length: 8 }, (_, i) => ({
    label: `${label} ${i + 1}`,
    view: { tall: 2.5, yaw: Math.PI / 2 - 0.25 },
    ...more,
    held: undefined,
    model,
    state,
    from: i ? wait + i * step : 0,
    run: i ? step : wait + step,
  }));
}

const hero = (): Model => makeHumanoid(HERO);
const villager = (): Model => makeHumanoid(VILLAGER);

const BEFORE = 0.4;
const BETWEEN = 0.9;
/** Stands for a moment, then strikes again and again. `seconds` is the length of a blow. */
const blow =
  (seconds: number): Script =>
  (t) => {
    const since = t > BEFORE ? (t - BEFORE) % BETWEEN : BETWEEN;
    return { attack: since < seconds ? since / seconds : -1 };
  };
const swing = { wait: BEFORE, step: 0.07 };

/** Stands, and then something comes over it. */
const then =
  (on: ReturnType<Script>, off: ReturnType<Script>, seconds = 9): Script =>
  (t) =>
    t > BEFORE && t < BEFORE + seconds ? on : off;
const dying: Script = (t) => ({ dead: Math.max(0, t - BEFORE) });

/** Everything that people do with their whole body. The ground passes at the speed at which the game moves them. */
const people = (view: Partial<Cell>): Cell[] => [
  ...strip("idle", villager, () => ({}), { wait: 1, step: 0.9, ...view }),
  ...strip("walk", villager, () => ({ moving: true, speedK: 0.4 }), { wait: 2, step: 0.13, pace: 1.6, ...view }),
  ...strip("set out", hero, (t) => ({ moving: t > 0.6 && t < 1.3 }), { wait: 0.5, step: 0.12, pace: 6.2, ...view }),
  ...strip("run", hero, () => ({ moving: true }), { wait: 2, step: 0.083, pace: 6.2, held: ["sword"], ...view }),
  ...strip("swing", hero, blow(0.6), { ...swing, held: ["sword", "woodshield"], ...view }),
  ...strip("back hand", hero, blow(0.6), {
    ...swing,
    wait: BEFORE + BETWEEN,
    held: ["sword", "woodshield"],
    ...view,
  }),
  ...strip("great swing", hero, blow(0.6), { ...swing, held: ["greatsword"], ...view }),
  ...strip("bow", hero, blow(0.6), { ...swing, held: ["bow"], ...view }),
  ...strip("cast", hero, then({ cast: 1 }, { cast: 0 }, 0.9), { wait: BEFORE, step: 0.14, held: ["staff"], ...view }),
  ...strip("hurt", hero, then({ hurt: true }, { hurt: false }, 0.1), { wait: BEFORE, step: 0.05, ...view }),
  ...strip("dodge", hero, then({ dodge: true, moving: true }, { dodge: false, moving: false }, 0.45), {
    wait: BEFORE,
    step: 0.065,
    pace: 9.5,
    held: ["sword"],
    ...view,
  }),
  ...strip("death", hero, dying, { wait: BEFORE, step: 0.09, held: ["sword", "woodshield"], ...view }),
];

const WORKS = [
  ["chop", "axe"],
  ["mine", "pickaxe"],
  ["dig", "pickaxe"],
  ["fish", "rod"],
  ["herb", null],
] as const;

/** One body for each skeleton that a gait moves, and two for the most common one. */
const BEASTS = ["wolf", "horse", "dragon", "rabbit", "ema", "spider", "crab", "vortex", "serpente"];

const beastView =
  (key: string): Cell["view"] =>
  (model) => ({
    yaw: Math.PI / 2 - 0.3,
    pitch: 0.1,
    tall: Math.max(0.7, model.height * 1.25, (BODY_FRONT[key] ?? 0) * 1.9),
  });

const beasts = (label: string, state: Script, more: Strip): Cell[] =>
  BEASTS.flatMap((key) =>
    strip(`${key} ${label}`, () => makeMonsterModel(key), state, { view: beastView(key), ...more }),
  );

/** Riding animals, and a war horse in each metal. */
const MOUNTS: readonly [key: string, metal?: string][] = [
  ...["horse", "llama", "ema", "buffalo", "nightmare", "griffin"].map((key): [string] => [key]),
  ...["ferro", "bronze", "valorita"].map((metal): [string, string] => ["warhorse", metal]),
];

/** Gives the barding of a body the colour of its metal. */
function inMetal(body: Model, metal = "ferro"): Model {
  const plates = body.root.getObjectByName("barda") as Mesh<BufferGeometry, MeshStandardMaterial> | undefined;
  if (plates && metal !== "ferro") plates.material.color.setHex(MATS[metal]?.color ?? 0xffffff);
  return body;
}

/** Eight moments of a ride: the game places and poses the mount first, and then its rider. */
function riding(key: string, speedK: number, step: number, metal?: string, view?: Cell["view"]): Cell[] {
  const both = new Group();
  const place = new Group();
  both.add(place);
  let mount: Model | null = null;
  let rider: Model | null = null;
  const state = newAnimState({ moving: speedK > 0, speedK });
  const pass = (seconds: number): void => {
    if (!mount || !rider) return;
    for (let i = 0; i < seconds * 60; i++) {
      state.t = (state.t ?? 0) + 1 / 60;
      mount.root.position.z += (6 * speedK) / 60;
      rider.root.position.z = mount.root.position.z;
      animate(mount, { ...state, tack: true }, 1 / 60);
      animate(rider, { ...state, mounted: true }, 1 / 60);
    }
    rider.root.position.y = (SEAT_HEIGHT[key] ?? 1.1) + (mount.bob ?? 0);
    // The sheet takes the way back out of the whole.
    both.position.z = mount.root.position.z;
    place.position.z = -mount.root.position.z;
  };
  return Array.from({ length: 8 }, (_, i) => ({
    label: `${key} ${speedK} ${i + 1}`,
    model: () => {
      if (!mount) {
        mount = inMetal(makeMonsterModel(key), metal);
        rider = makeHumanoid(HERO);
        setHeld(rider, "sword", "woodshield");
        place.add(mount.root, rider.root);
      }
      // For the sheet, both are one thing that has no motion of its own.
      const { shapeOf: _, ...still } = mount;
      return { ...still, root: both, kind: "animal", animal: false, parts: {}, mesh: both };
    },
    after: () => pass(i ? step : 1.5),
    view: view ?? { yaw: 1.1, tall: 3.4, middle: 1.4 },
  }));
}

/** All that moves. `npm run models -- motion` draws the whole group. */
export const MOTION_SHEETS: { [name: string]: () => Sheet } = {
  moves: () => ({ columns: 8, width: 200, height: 210, cells: people({}) }),
  /** The same as the game's camera shows it on a phone. */
  phone: () => ({
    columns: 8,
    width: 120,
    height: 110,
    cells: people({ view: { tall: 3.6, middle: 0.9, yaw: 0.7, pitch: 0.85 } }),
  }),
  work: () => ({
    columns: 8,
    width: 200,
    height: 210,
    cells: WORKS.flatMap(([work, tool]) =>
      strip(work, hero, (t) => ({ gather: true, work, workT: t }), {
        wait: 0.9,
        step: work === "fish" || work === "herb" ? 0.15 : 0.45 / 8,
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
        ["cast", [null], { cast: 1 }],
        ["cast, staff", ["staff"], { cast: 1 }],
        ["block", ["sword"], { block: 1 }],
        ["block, shield", ["sword", "woodshield"], { block: 1 }],
        ["drink", ["sword"], { drink: 1 }],
        ["loot", ["sword"], { loot: 1 }],
        ["smith", ["hammer"], { craftT: 1, craftKind: "smith" }],
        ["cook", [null], { craftT: 1, craftKind: "cook" }],
        ["table", [null], { craftT: 1, craftKind: "table" }],
        ["skin", ["dagger"], { gather: true, work: "skin" }],
      ] as const
    ).flatMap(([label, held, state]) =>
      [0.4, Math.PI / 2, 2.6, -0.6].map(
        (yaw, i): Cell => ({
          label,
          model: hero,
          held,
          state,
          run: 0.35 + 0.12 * i,
          view: { tall: 2.5, middle: i === 3 ? 0.9 : 1.05, yaw, pitch: i === 3 ? 0.85 : 0.12 },
        }),
      ),
    ),
  }),
  ride: () => ({
    columns: 8,
    width: 200,
    height: 220,
    cells: [
      ...riding("horse", 0, 0.5),
      ...riding("horse", 0.35, 0.12),
      ...["horse", "buffalo", "griffin", "ema", "llama"].flatMap((key) => riding(key, 1.3, 0.07)),
    ],
  }),
  /** Each mount standing, walking and galloping, then as the game's camera shows it. */
  mounts: () => ({
    columns: 4,
    width: 300,
    height: 290,
    cells: MOUNTS.flatMap(([key, metal]) => [
      ...[0, 0.35, 1.3].flatMap((speed) => riding(key, speed, 0.1, metal).slice(0, 1)),
      ...riding(key, 1.3, 0.1, metal, { yaw: 0.7, pitch: 0.85, tall: 4.2, middle: 1.2 }).slice(0, 1),
    ]),
  }),
  gaits: () => ({
    columns: 8,
    width: 200,
    height: 160,
    cells: [
      ...beasts("idle", () => ({}), { wait: 1, step: 0.7 }),
      ...beasts("walk", () => ({ moving: true, speedK: 0.35 }), { wait: 2, step: 0.12, pace: 1.4 }),
      ...beasts("run", () => ({ moving: true, speedK: 1.2 }), { wait: 2, step: 0.07, pace: 4.8 }),
    ],
  }),
  falls: () => ({
    columns: 8,
    width: 200,
    height: 160,
    cells: [...beasts("attack", blow(0.6), swing), ...beasts("death", dying, { wait: BEFORE, step: 0.09 })],
  }),
};
