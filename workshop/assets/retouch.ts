import { existsSync, writeFileSync } from "node:fs";
import type { Document } from "@gltf-transform/core";
import { prune } from "@gltf-transform/functions";
import { modelIO } from "./compact";
import { slim } from "./slim";
import { snowyBoughs } from "./snowy-boughs";

/** What was put right when a file was judged in the game. It needs no baking: see `retouchShipped`. */
interface Touch {
  /** By how much the pictures of a material are darkened or dyed, as red, green and blue. */
  colours?: Readonly<Record<string, readonly [number, number, number]>>;
  /** The share of its relief that a material keeps. */
  relief?: Readonly<Record<string, number>>;
  /** The colour of what glows. */
  glow?: Readonly<Record<string, readonly [number, number, number]>>;
  /** Materials whose boughs are the game's own, under snow. */
  snowed?: readonly string[];
  /** Trees whose trunk has the colours of two points of their boughs' picture, one above the other: each is then drawn at once. */
  atOnce?: { trees: RegExp; u: number; v: number; snow: number };
  /** Pieces that the game's own shapes beat. */
  without?: readonly string[];
}

/** By the file's path under `assets/`. */
export const TOUCHES: Readonly<Record<string, Touch>> = {
  "cinzaterra/cinzaterra_props": {
    colours: { cinzaterra: [0.5, 0.47, 0.46], cinzaterra_folhas: [0.3, 0.24, 0.22] },
    relief: { cinzaterra: 0.6 },
  },
  "cinzaterra/cinzaterra_posto": { colours: { cinzaterra: [0.74, 0.63, 0.52] } },
  "pantano/pantano_props": {
    colours: { pantano: [0.55, 0.46, 0.44], pantano_folhas: [0.62, 0.58, 0.5] },
    relief: { pantano: 0.7 },
    // Dead stumps have roots that flow into the mud, boulders are hewn, and the swamp's trees are oaks: the game's own.
    without: ["toco", "rocha_musgo_b", "arvore_pantano_a", "arvore_pantano_c"],
  },
  "picos/picos_props": {
    colours: { picos: [0.6, 0.66, 0.78], picos_cristal: [0.4, 0.95, 1] },
    relief: { picos: 0.5 },
    glow: { picos_cristal: [0.18, 0.62, 0.72] },
    snowed: ["picos_folhas"],
    atOnce: { trees: /^pinheiro/, u: 0.25, v: 0.99, snow: 0.6 },
    // Small rocks under snow are laid of beds, as the large ones beside them.
    without: ["rocha_neve_b", "rocha_neve_c"],
  },
  "pantano/pantano_posto": {
    colours: { pantano: [0.6, 0.5, 0.41] },
    // The coast's pier and the island's path have decks that are made for their ground.
    without: ["passarela"],
  },
  // Snow as bright as the ground's; embers that keep their dark cracks.
  "picos/picos_posto": { colours: { picos: [0.7, 0.74, 0.81] }, glow: { picos: [0.42, 0.36, 0.32] } },
  // Its iron is as dark as the passage that the bars close.
  "dungeon/criptas_kit": { without: ["grade"] },
};

export async function retouch(document: Document, file: string): Promise<void> {
  const { colours = {}, relief = {}, glow = {}, snowed = [], atOnce, without = [] } = TOUCHES[file] ?? {};
  for (const material of document.getRoot().listMaterials()) {
    const colour = colours[material.getName()];
    if (colour) material.setBaseColorFactor([...colour, 1]);
    material.setNormalScale(relief[material.getName()] ?? 1);
    const shine = glow[material.getName()];
    if (shine) material.setEmissiveFactor([...shine]);
    const boughs = snowed.includes(material.getName()) ? material.getBaseColorTexture() : null;
    if (boughs) {
      const [wide, high] = boughs.getSize()!;
      boughs.setImage(await snowyBoughs(high, wide / high)).setMimeType("image/webp");
    }
  }
  const pieces = document.getRoot().listScenes()[0]!.listChildren();
  for (const tree of atOnce ? pieces.filter((piece) => atOnce.trees.test(piece.getName())) : []) {
    const crown = tree.listChildren()[0]!.getMesh()!.listPrimitives()[0]!;
    const boughs = crown.getMaterial();
    const under = 0.94 * crown.getAttribute("POSITION")!.getMax([])[1]!;
    for (const trunk of tree.getMesh()!.listPrimitives()) {
      const [uv, position] = [trunk.setMaterial(boughs).getAttribute("TEXCOORD_0")!, trunk.getAttribute("POSITION")!];
      const points = Array.from({ length: uv.getCount() }, (_, i) => position.getElement(i, []) as number[]);
      const top = Math.max(...points.map(([, y]) => y!));
      points.forEach(([x, y, z], i) => {
        uv.setElement(i, [atOnce!.u, atOnce!.v]);
        if (y! < 0.4 * top) return;
        // Between the upper boughs one sees it from above: snow is heaped round it there, and it ends under the last.
        uv.setElement(i, [atOnce!.u, atOnce!.snow]);
        const thick = (y! < 0.8 * top ? 0.36 : 0.07) / (Math.hypot(x!, z!) || 1);
        position.setElement(i, [thick * x!, Math.min(under, y!), thick * z!]);
      });
    }
  }
  if (!without.length) return;
  for (const node of pieces) if (without.includes(node.getName())) node.dispose();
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
      await retouch(document, file);
      writeFileSync(path, slim(await io.writeBinary(document)));
      console.log(path);
    }
  }
}
