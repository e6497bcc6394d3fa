import { existsSync, readdirSync, readFileSync, statSync } from "node:fs";
import { join } from "node:path";
import sharp from "sharp";
import { modelIO } from "./compact";
import { ARMS } from "./models";

/** What the files under `assets/` hold; the first that fits. */
const KINDS = {
  clips: /^chars\/anims/,
  heroes: /^chars\/.*_mpfb\./,
  "other people": /^chars\//,
  "armour and capes": /^armors\//,
  monsters: /^monsters\//,
  animals: /^animals\//,
  weapons: new RegExp(`^(weapons/|(${ARMS.join("|")})\\.)`),
};

type Kind = keyof typeof KINDS;

export interface Weight {
  /** Of the files, as they are sent. */
  bytes: number;
  /** Of their pictures on the graphics card. */
  unpacked: number;
}

/** Four bytes for each dot, and a third more for the smaller copies that are drawn from afar. */
const unpacked = async (picture: Uint8Array): Promise<number> => {
  const { width, height } = await sharp(picture).metadata();
  return (width * height * 4 * 4) / 3;
};

async function picturesOf(path: string): Promise<Uint8Array[]> {
  if (!path.endsWith(".glb")) return [readFileSync(path)];
  const document = await (await modelIO()).read(path);
  return document
    .getRoot()
    .listTextures()
    .map((texture) => texture.getImage()!);
}

/**
 * What the bodies and weapons of the game weigh, by kind. A weak device takes light copies where there are any, and no
 * relief of capes.
 */
export async function weighBodies(assets: string, light: boolean): Promise<Record<Kind, Weight>> {
  const kinds = Object.entries(KINDS) as [Kind, RegExp][];
  const total = Object.fromEntries(kinds.map(([kind]) => [kind, { bytes: 0, unpacked: 0 }])) as Record<Kind, Weight>;
  for (const file of (readdirSync(assets, { recursive: true }) as string[]).sort()) {
    const kind = kinds.find(([, files]) => files.test(file))?.[0];
    if (!kind || !/\.(glb|webp)$/.test(file) || (light && file.endsWith("_nrm.webp"))) continue;
    const copy = join(assets, "leve", file);
    const path = light && existsSync(copy) ? copy : join(assets, file);
    total[kind].bytes += statSync(path).size;
    for (const picture of await picturesOf(path)) total[kind].unpacked += await unpacked(picture);
  }
  return total;
}

const MEGABYTE = 1_000_000;

/** The same to read, in megabytes, with their sum. */
export function weightTable(weights: Record<string, Weight>): Record<string, Record<string, string>> {
  const sum = (key: keyof Weight): number => Object.values(weights).reduce((total, weight) => total + weight[key], 0);
  const all: Weight = { bytes: sum("bytes"), unpacked: sum("unpacked") };
  return Object.fromEntries(
    Object.entries({ ...weights, together: all }).map(([kind, { bytes, unpacked }]) => [
      kind,
      { "MB sent": (bytes / MEGABYTE).toFixed(2), "MB of pictures on the card": (unpacked / MEGABYTE).toFixed(1) },
    ]),
  );
}
