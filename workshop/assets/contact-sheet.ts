import { readdirSync } from "node:fs";
import { join } from "node:path";
import sharp from "sharp";

const SLOT = { r: 0x1a, g: 0x17, b: 0x13 };

/**
 * All pictures of a folder on the colour of a slot: as large as on a desktop, and beside that as a phone shows them,
 * small and in grey. What cannot be named there needs another form, not another colour.
 */
export async function contactSheet(folder: string, file: string): Promise<void> {
  const pictures = readdirSync(folder)
    .filter((name) => name.endsWith(".webp"))
    .sort();
  const [large, small, columns] = [64, 40, 14];
  const cell = large + small + 8;
  const rows = Math.ceil(pictures.length / columns);
  const layers = await Promise.all(
    pictures.flatMap((name, i) => {
      const left = (i % columns) * cell;
      const top = Math.floor(i / columns) * (large + 4);
      const picture = () => sharp(join(folder, name));
      return [
        picture()
          .resize(large)
          .png()
          .toBuffer()
          .then((input) => ({ input, left, top })),
        picture()
          .resize(small)
          .greyscale()
          .png()
          .toBuffer()
          .then((input) => ({ input, left: left + large, top: top + 12 })),
      ];
    }),
  );
  await sharp({ create: { width: columns * cell, height: rows * (large + 4), channels: 3, background: SLOT } })
    .composite(layers)
    .png()
    .toFile(file);
  console.log(`${file}: ${pictures.length} pictures`);
}
