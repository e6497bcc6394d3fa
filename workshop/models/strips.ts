/*
 * Draws one sheet on which people and beasts pass through the same eight moments, a row for the
 * body made in code above a row for the one made with the loaded files. The rig library is shared
 * state that decides which of the two a maker builds, so it is switched round each call. One row's
 * cells share a single model, and their order is the order of the little story.
 */
import { heroOpts } from "../../client/src/game/rules/appearance";
import { TOWNSPEOPLE } from "../../client/src/game/rules/npc-table";
import { MONSTER_WEAPON, makeHumanoid, makeMonsterModel } from "../../client/src/models/models";
import { setRigLib } from "../../client/src/models/rig/library";
import { ANIMAL_RIGS } from "../../client/src/models/rig/names";
import type { Model } from "../../client/src/models/types";
import { makeModelLoader } from "../../client/src/render/assets/model-loader";
import { type Files, libraryOf } from "./pairs";
import { type Cell, drawSheet, type Script } from "./sheet";
import type { Studio, View } from "./studio";

type Subject = readonly [label: string, make: () => Model, held?: Cell["held"]];

const hero = (sex: "male" | "female") => () => makeHumanoid(heroOpts("#2f6fd6", "#cfa386", "", { sex, hair: "short" }));
const townsperson = (name: string): Subject => {
  // A name that is missing from the table throws here, since there is nothing to take apart.
  const { look, held } = TOWNSPEOPLE.find((person) => person.name === name)!;
  return [name, () => makeHumanoid({ ...look }), held ?? undefined];
};
/**
 * A key without an entry in the weapon table yields a list holding null, not an absent list.
 */
const creature = (key: string): Subject => [key, () => makeMonsterModel(key, 1, "", 0), [MONSTER_WEAPON[key] ?? null]];

const SUBJECTS: readonly Subject[] = [
  ["hero", hero("male"), ["sword"]],
  ["heroine", hero("female"), ["sword"]],
  townsperson("Mercador Tobias"),
  townsperson("Guarda"),
  ...["orc", "goblin", "skeleton", "horse", "wolf", "spider", "crab", "golem_basalto"].map(creature),
];

const walk: Script = () => ({ moving: true, speedK: 0.6 });
/**
 * The blow lasts 0.6 s: at t = 0.3 attack is 0.5, and from 0.6 on it is -1, no blow.
 */
const blow: Script = (t) => ({ moving: false, attack: t < 0.6 ? t / 0.6 : -1 });
/**
 * The last blow cell stops at 0.47 s with attack near 0.78, so the fall must end the blow itself.
 * The 0.01 keeps `dead` above zero even at t = 0.
 */
const fall: Script = (t) => ({ attack: -1, dead: 0.01 + t });

/** Two moments of a walk, one of a hit, three of a blow, two of death. Each begins where the one before ended. */
const MOMENTS: readonly (readonly [label: string, cell: Partial<Cell>])[] = [
  ["walk", { state: walk, run: 1.1, pace: 2.2 }],
  [
    "walk",
    {
      ...{ state: walk, run: 0.25, pace: 2.2 },
      // Animals are told of a hit before it shows.
      after: (body) => {
        body.hitReq = !!body.animal;
      },
    },
  ],
  ["hit", { state: { moving: false, hurt: true }, run: 0.18 }],
  ["blow", { state: (t) => ({ ...blow(t), hurt: false }), run: 0.2 }],
  ["blow", { state: blow, from: 0.2, run: 0.12 }],
  ["blow", { state: blow, from: 0.32, run: 0.15 }],
  ["death", { state: fall, run: 0.4 }],
  ["death", { state: fall, from: 0.4, run: 1.8 }],
];

/** Eight moments of people and beasts, made in code above those of some files. */
export async function drawStrips(studio: Studio, files: Files): Promise<HTMLCanvasElement> {
  const lib = await libraryOf(files);
  for (const { file } of Object.values(ANIMAL_RIGS).map((def) => def!)) {
    // Skips rigs whose file was not given, and files already in the library, so two animals that
    // share one file load it once.
    if (!files[file] || lib.animals[file]) continue;
    const { scene, animations } = await (await makeModelLoader()).loadAsync(files[file]);
    lib.animals[file] = { scene, clips: animations };
  }
  const strip = (label: string, model: Model, held: Cell["held"]): Cell[] => {
    // Beasts get more room than people for their height. The view is never lower than 1.5 m: a
    // beast 0.6 m high would give 1.02 and gets 1.5.
    const tall = model.height * (model.kind === "humanoid" ? 1.35 : 1.7);
    const view: View = { yaw: 0.8, pitch: 0.5, tall: Math.max(1.5, tall), middle: model.height * 0.42 };
    // The moment is spread last, so its own keys win over the shared ones. `model` hands out the
    // same body each time and builds nothing.
    return MOMENTS.map(([moment, cell]) => ({
      ...{ label: `${label}, ${moment}`, model: () => model, held, view, ...cell },
    }));
  };
  const cells = SUBJECTS.flatMap(([name, make, held]) => {
    // The body in code must be made while no library is set, and the second `make()` only after
    // the library is back. Swapping these lines would give two rows of the same kind.
    setRigLib(null);
    const code = make();
    setRigLib(lib);
    return [...strip(`${name}, code`, code, held), ...strip(`${name}, file`, make(), held)];
  });
  const canvas = drawSheet(studio, { columns: MOMENTS.length, width: 200, height: 190, cells });
  setRigLib(null);
  return canvas;
}
