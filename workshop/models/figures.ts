import type { BufferGeometry, Mesh, Object3D } from "three";
import { MONSTERS } from "../../client/src/data/creatures/index";
import { MONSTER_WEAPON, makeHumanoid, makeMonsterModel } from "../../client/src/models/models";
import type { ModelOpts } from "../../client/src/models/types";
import type { Cell } from "./sheet";

/** The model keys of the catalogue, each once. */
export const BODY_KEYS = [...new Set(Object.values(MONSTERS).map((def) => def.model))];

/** Every body of the catalogue with what it holds, seen from each side: the beasts, or those that walk like people. */
export const bodyCells = (people: boolean, yaws: readonly number[]): Cell[] =>
  BODY_KEYS.filter((key) => (makeMonsterModel(key).kind === "humanoid") === people).flatMap((key) =>
    yaws.map((yaw) => ({
      label: key,
      model: () => makeMonsterModel(key),
      held: [MONSTER_WEAPON[key] ?? null],
      view: { yaw },
    })),
  );

/** What a body costs to draw: calls, triangles and the bytes of its geometry. */
export interface BodyCost {
  name: string;
  calls: number;
  triangles: number;
  kilobytes: number;
}

/** The soft disc under a body is one call more for everybody, and left out. */
export function costOf(name: string, root: Object3D): BodyCost {
  const cost = { name, calls: 0, triangles: 0, kilobytes: 0 };
  root.traverseVisible((object) => {
    const geometry = (object as Mesh).geometry as BufferGeometry | undefined;
    if (!geometry || object.name === "shadow") return;
    cost.calls++;
    cost.triangles += (geometry.index?.count ?? geometry.getAttribute("position").count) / 3;
    for (const attribute of Object.values(geometry.attributes))
      cost.kilobytes += (attribute.array as Float32Array).byteLength / 1024;
  });
  cost.kilobytes = Math.round(cost.kilobytes);
  return cost;
}

const HERO: ModelOpts = { hero: true, pauldron: "leather", hairStyle: "short" };

/** Every kind of body once. Needs `initModels`, and no page. */
export function bodyCosts(): BodyCost[] {
  const people: [string, ModelOpts][] = [
    ["hero", HERO],
    ["hero in plate", { ...HERO, chest: "metal", helm: "metal", pauldron: "metal" }],
    ["hero, long hair, beard", { ...HERO, chest: "chain", pauldron: "metal", hairStyle: "long", beard: "full" }],
    ["villager", {}],
    ["villager, long hair, beard, mantle", { hairStyle: "long", beard: "full", mantle: 0x4a3a26 }],
    ["villager with cape", { cape: 0x6a2a2a }],
  ];
  const costs = people.map(([name, opts]) => costOf(name, makeHumanoid(opts).root));
  for (const key of BODY_KEYS) costs.push(costOf(key, makeMonsterModel(key).root));
  return costs;
}
