import { existsSync, readdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import sharp from "sharp";

/**
 * Puts the pictures of two folders side by side, left and right by chance, so that whoever judges them does not know
 * which is which. The answers stand in a text file of their own.
 */
export async function joinPairs(models: string, plain: string, out: string): Promise<void> {
  const answers: string[] = [];
  for (const file of readdirSync(models, { recursive: true, encoding: "utf8" }).sort()) {
    if (!file.endsWith(".png") || !existsSync(join(plain, file))) continue;
    const modelsLeft = Math.random() < 0.5;
    const sides = [join(models, file), join(plain, file)];
    const [left = "", right = ""] = modelsLeft ? sides : sides.reverse();
    const { width = 0 } = await sharp(left).metadata();
    const name = file.replaceAll(/[\\/]/g, "-");
    await sharp(left)
      .extend({ right: width + 8, background: "#000" })
      .composite([{ input: right, left: width + 8, top: 0 }])
      .png()
      .toFile(join(out, name));
    answers.push(`${name}: models ${modelsLeft ? "left" : "right"}`);
  }
  writeFileSync(join(out, "answers.txt"), `${answers.join("\n")}\n`);
  console.log(`${answers.length} pairs in ${out}; the answers are in answers.txt`);
}
