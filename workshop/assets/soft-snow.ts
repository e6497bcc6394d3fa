/** Lumps of baked snow, melted into one soft cover for each bough: white along its back, blue toward its rim. */
import sharp from "sharp";
import { lerp, smoothstep } from "../../client/src/base/numbers";

/** Of what is darker, nothing is snow. */
const DARKEST = 96;
const RIM = [122, 150, 196] as const;
const BACK = [198, 211, 232] as const;

/** A picture of boughs in, the same as WebP out. */
export async function softSnow(picture: Uint8Array): Promise<Uint8Array> {
  const { data, info } = await sharp(picture).ensureAlpha().raw().toBuffer({ resolveWithObject: true });
  const { width, height } = info;
  const pixels = width * height;
  const raw = { width, height, channels: 1 } as const;
  const isSnow = new Uint8Array(pixels);
  const needles = [0, 0, 0];
  let green = 0;
  for (let i = 0; i < pixels; i++) {
    if (data[4 * i + 3]! < 128) continue;
    if (data[4 * i]! > DARKEST) isSnow[i] = 255;
    else {
      green++;
      for (let k = 0; k < 3; k++) needles[k]! += data[4 * i + k]!;
    }
  }
  const blurred = async (share: number): Promise<Buffer> =>
    sharp(isSnow, { raw })
      .blur(share * height)
      .extractChannel(0)
      .raw()
      .toBuffer();
  const [outline, depth] = [await blurred(0.011), await blurred(0.07)];
  for (let i = 0; i < pixels; i++) {
    const lies = smoothstep(0.42, 0.56, outline[i]! / 255);
    const back = smoothstep(0.4, 0.95, depth[i]! / 255);
    for (let k = 0; k < 3; k++) {
      const bare = isSnow[i] ? needles[k]! / green : data[4 * i + k]!;
      data[4 * i + k] = lerp(bare, lerp(RIM[k]!, BACK[k]!, back), lies);
    }
    data[4 * i + 3] = Math.max(data[4 * i + 3]!, 255 * lies);
  }
  return sharp(data, { raw: { width, height, channels: 4 } })
    .webp({ quality: 82 })
    .toBuffer();
}
