import { mkdirSync } from "node:fs";
import { dirname, join } from "node:path";
import sharp from "sharp";
import type { BodyJob } from "../models";

/** Share of the painted width that each copy keeps. Light copies have no relief. */
const WIDTHS = { colour: { "": 0.75, "leve/": 0.375 }, relief: { "": 0.5 } };

/** Pictures that the game loads when they are worn. */
export async function packPictures({ pictures = {} }: BodyJob, folder: string, out: string): Promise<void> {
  for (const [file, picture] of Object.entries(pictures)) {
    const source = sharp(join(folder, `${picture}.png`));
    const relief = picture.endsWith("_nrm");
    const { width } = await source.metadata();
    for (const [place, share] of Object.entries(WIDTHS[relief ? "relief" : "colour"])) {
      const path = `${out}/${place}${file}.webp`;
      mkdirSync(dirname(path), { recursive: true });
      await source
        .clone()
        .resize(Math.round(width * share))
        .webp({ quality: relief ? 82 : 78, alphaQuality: 60, effort: 6, smartSubsample: true })
        .toFile(path);
    }
  }
}
