/*
 * Turns each PNG that a body job names into WebP files under `out`, making their folders on the
 * way.
 */
import { mkdirSync } from "node:fs";
import { dirname, join } from "node:path";
import sharp from "sharp";
import type { BodyJob } from "../models";

/** Pictures that the game loads when they are worn. Light copies have half the size, and no relief. */
export async function packPictures({ pictures = {} }: BodyJob, folder: string, out: string): Promise<void> {
  for (const [file, picture] of Object.entries(pictures)) {
    const source = sharp(join(folder, `${picture}.png`));
    const relief = picture.endsWith("_nrm");
    const copies = relief
      ? [[`${out}/${file}`, 1] as const]
      : [[`${out}/${file}`, 1] as const, [`${out}/leve/${file}`, 0.5] as const];
    const { width = 0 } = await source.metadata();
    for (const [path, share] of copies) {
      mkdirSync(dirname(path), { recursive: true });
      // Each copy needs its own clone, as settings pile up on a sharp pipeline. Only the width is
      // given and the height follows: 1024 by 512 becomes 512 by 256 at a share of 0.5.
      await source
        .clone()
        .resize(Math.round(width * share))
        .webp({ quality: relief ? 82 : 78, alphaQuality: 60, effort: 6, smartSubsample: true })
        .toFile(`${path}.webp`);
    }
  }
}
