import type { Object3D } from "three";
import { flashRim, makeHumanoid, setChest, setHeld, setHelm } from "../../client/src/models/models";
import type { Studio } from "./studio";

/** What a frame costs, and what the renderer holds, after something happened to a body. */
export interface ChangeCost {
  after: string;
  calls: number;
  geometries: number;
  objects: number;
}

const LOOKS = ["leather", "chain", "metal", false] as const;

/** Hits a hero twice and changes his armour fifty times: nothing may pile up. */
export function changeCosts({ renderer, scene, camera, show, aim }: Studio): ChangeCost[] {
  const hero = makeHumanoid({ hero: true, pauldron: "leather", hairStyle: "short", cape: 0x18407c });
  setHeld(hero, "sword", "woodshield");
  show(hero.root);
  aim({ tall: 2.2 }, 1);
  const { info } = renderer;
  // Shadows are drawn before the picture, and count.
  info.autoReset = false;
  const costs: ChangeCost[] = [];
  const frame = (after: string): void => {
    info.reset();
    renderer.render(scene, camera);
    let objects = 0;
    hero.root.traverse((_: Object3D) => objects++);
    costs.push({ after, calls: info.render.calls, geometries: info.memory.geometries ?? 0, objects });
  };
  frame("nothing");
  for (const hit of ["a hit", "a second hit"]) {
    flashRim(hero, true);
    frame(hit);
    flashRim(hero, false);
    frame(`${hit} has faded`);
  }
  for (let i = 1; i <= 50; i++) {
    setChest(hero, LOOKS[i % 4]);
    setHelm(hero, LOOKS[(i >> 1) % 4]);
    if (i === 1 || i === 50) frame(`armour changed ${i} times`);
    else renderer.render(scene, camera);
  }
  info.autoReset = true;
  return costs;
}
