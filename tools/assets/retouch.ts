import { existsSync } from "node:fs";
import type { Document } from "@gltf-transform/core";
import { prune } from "@gltf-transform/functions";
import { modelIO } from "./compact";

/** What was put right when a file was judged in the game. It needs no baking: see `retouchShipped`. */
interface Touch {
  /** By how much the pictures of a material are darkened or dyed, as red, green and blue. */
  colours?: Readonly<Record<string, readonly [number, number, number]>>;
  /** The share of its relief that a material keeps. */
  relief?: Readonly<Record<string, number>>;
  /** The colour of what glows. */
  glow?: Readonly<Record<string, readonly [number, number, number]>>;
  /** Pieces, or parts of them, that were too small: width, height and depth. */
  scales?: Readonly<Record<string, readonly [number, number, number]>>;
  /** Pieces that the game's own shapes beat. */
  without?: readonly string[];
  /** Pieces that only the light copy leaves out: with so few triangles they are worse than the game's own. */
  lightWithout?: readonly string[];
}

/** By the file's path under `assets/`. */
export const TOUCHES: Readonly<Record<string, Touch>> = {
  "cinzaterra/cinzaterra_props": {
    colours: { cinzaterra: [0.5, 0.47, 0.46], cinzaterra_folhas: [0.3, 0.24, 0.22] },
    relief: { cinzaterra: 0.6 },
  },
  "cinzaterra/cinzaterra_posto": {
    colours: { cinzaterra: [0.8, 0.66, 0.53] },
    without: ["tenda", "palicada_portal", "palicada"],
    lightWithout: ["torre_vigia"],
  },
  "pantano/pantano_props": {
    colours: { pantano: [0.55, 0.46, 0.44], pantano_folhas: [0.62, 0.58, 0.5] },
    relief: { pantano: 0.7 },
  },
  // Boulders under a smooth cap of snow are the game's own: these looked like foil. The frost tomb keeps the mounds.
  "picos/picos_props": {
    colours: { picos: [0.6, 0.66, 0.78], picos_cristal: [0.4, 0.95, 1] },
    relief: { picos: 0.5 },
    glow: { picos_cristal: [0.25, 0.85, 0.95] },
    scales: { cristais: [1.3, 1.65, 1.3] },
    without: ["rocha_neve_a", "rocha_neve_b", "rocha_neve_c"],
  },
  "picos/picos_posto": { without: ["picos_portal"] },
  // Traps must be seen: of this blade one sees the edge alone, and this plate is one flagstone among others.
  "dungeon/criptas_kit": { without: ["pendulo", "placa_pressao"] },
  "pantano/pantano_posto": {
    colours: { pantano: [0.6, 0.5, 0.41] },
    without: ["passarela", "cerca_estacas", "lanterna"],
  },
};

export async function retouch(document: Document, file: string, light: boolean): Promise<void> {
  const { colours = {}, relief = {}, glow = {}, scales = {}, without = [], lightWithout = [] } = TOUCHES[file] ?? {};
  const gone = light ? [...without, ...lightWithout] : without;
  for (const material of document.getRoot().listMaterials()) {
    const colour = colours[material.getName()];
    if (colour) material.setBaseColorFactor([...colour, 1]);
    material.setNormalScale(relief[material.getName()] ?? 1);
    const shine = glow[material.getName()];
    if (shine) material.setEmissiveFactor([...shine]);
  }
  for (const node of document.getRoot().listNodes()) {
    const scale = scales[node.getName()];
    if (scale) node.setScale([...scale]);
  }
  if (!gone.length) return;
  for (const node of document.getRoot().listScenes()[0]!.listChildren())
    if (gone.includes(node.getName())) node.dispose();
  await document.transform(prune({ keepAttributes: true, keepLeaves: true, keepExtras: true }));
}

/** Lays the table on the files as they are, full and light. */
export async function retouchShipped(assets: string): Promise<void> {
  const io = await modelIO();
  for (const file of Object.keys(TOUCHES)) {
    for (const light of [false, true]) {
      const path = `${assets}/${light ? "leve/" : ""}${file}.glb`;
      if (!existsSync(path)) continue;
      const document = await io.read(path);
      await retouch(document, file, light);
      await io.write(path, document);
      console.log(path);
    }
  }
}
