import { TextureLoader } from "three";
import { heroOpts } from "../../client/src/game/rules/appearance";
import { makeHumanoid } from "../../client/src/models/models";
import { mantoTexture } from "../../client/src/models/rig/cape";
import { prepareClips, type RigLib, setRigLib } from "../../client/src/models/rig/library";
import type { Model, ModelOpts } from "../../client/src/models/types";
import { makeModelLoader } from "../../client/src/render/assets/model-loader";
import { openAllClips } from "../assets/bodies/clips/open";
import { mannequinLibrary } from "../assets/bodies/mannequin";
import { type Cell, drawSheet } from "./sheet";
import type { Studio, View } from "./studio";

/** As the bag, a portrait, the game's camera on a desktop and on a phone see him. */
export const VIEWS: readonly (readonly [label: string, view: View])[] = [
  ["bag", { tall: 2.1, yaw: 0.45, middle: 0.95 }],
  ["face", { tall: 0.55, yaw: 0.3 }],
  ["back", { tall: 2.1, yaw: 2.7, pitch: 0.4, middle: 0.9 }],
  ["desktop", { tall: 3.4, yaw: 0.45, pitch: 0.855, middle: 0.9 }],
  ["phone", { tall: 9, yaw: 0.45, pitch: 0.855, middle: 0.9 }],
];

type Person = readonly [sex: "male" | "female", hair: string, beard: string | false, tone: string, dye: string];

const LOOKS: readonly Person[] = [
  ["male", "short", false, "#cfa386", "#2f6fd6"],
  ["male", "long", "full", "#84563a", "#8a2f2a"],
  ["female", "long", false, "#ddab8c", "#2f6fd6"],
  ["female", "rabo", false, "#a7734f", "#3f7a3a"],
];

/** Data addresses by the names of their files. */
export type Files = Readonly<Record<string, string>>;

/** Pictures of capes come when a cape is made; a sheet is drawn at one moment and cannot wait for them. */
async function fetchCapes(): Promise<void> {
  const pictures = [0, 1, 2, 3, 4, 5].flatMap((tier) => [mantoTexture(tier, "cor"), mantoTexture(tier, "nrm")]);
  while (pictures.some(({ image }) => !image)) await new Promise((resolve) => setTimeout(resolve, 20));
}

/** A library of some files and all clips. */
export async function libraryOf(files: Files): Promise<RigLib> {
  const lib = mannequinLibrary(await openAllClips());
  const mask = async (name: string) => {
    const texture = files[name] ? await new TextureLoader().loadAsync(files[name]) : null;
    if (texture) texture.flipY = false;
    return texture;
  };
  for (const [name, address] of Object.entries(files))
    if (address.startsWith("data:model")) lib.parts[name] = (await (await makeModelLoader()).loadAsync(address)).scene;
  lib.mascaras = {
    pelos: { m: await mask("pelos_m_mpfb"), f: await mask("pelos_f_mpfb") },
    roupa: await mask("roupa_tinge_mpfb"),
    roupaF: await mask("roupa_tinge_f_mpfb"),
  };
  prepareClips(lib);
  await fetchCapes();
  return lib;
}

/** The hero made in code above the one of some files. */
export async function drawPairs(studio: Studio, files: Files): Promise<HTMLCanvasElement> {
  const lib = await libraryOf(files);
  const row = (look: Person, more: ModelOpts, label: string): Cell[] => {
    const [sex, hair, beard, tone, dye] = look;
    const model: Model = makeHumanoid({
      ...heroOpts(dye, tone, "", { sex, hair, hairColor: "#4a2f1c", beard }),
      ...more,
    });
    // The one made in code is taller.
    const face = more.procedural ? 1.76 : 1.64;
    return VIEWS.map(([name, view]) => ({
      label: `${label}, ${name}`,
      model: () => model,
      view: name === "face" ? { ...view, middle: face } : view,
    }));
  };
  setRigLib(lib);
  const shown = LOOKS.filter(([sex]) => lib.parts[`base_${sex}_mpfb`]);
  const cells = shown.flatMap((look) => [...row(look, { procedural: true }, "code"), ...row(look, {}, "file")]);
  const canvas = drawSheet(studio, { columns: VIEWS.length, width: 300, height: 360, cells });
  setRigLib(null);
  return canvas;
}
