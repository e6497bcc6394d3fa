import sharp from "sharp";

/** Side of a picture in the bag, and the width of its dark outline. */
const SIDE = 128;
const OUTLINE = 2.6;
const INK = [0x15, 0x10, 0x0b] as const;

/**
 * Scales a rendered thing down and draws the dark outline round it that all pictures have: on a dark slot it keeps a
 * pale thing together, on a light one it keeps a dark thing apart.
 */
export async function outlined(file: string | Buffer, side = SIDE, width = OUTLINE): Promise<Buffer> {
  const { data, info } = await sharp(file).ensureAlpha().raw().toBuffer({ resolveWithObject: true });
  const { width: w, height: h } = info;
  const reach = (width * w) / side;
  const dots: [number, number, number][] = [];
  for (let y = -Math.ceil(reach); y <= reach; y++)
    for (let x = -Math.ceil(reach); x <= reach; x++) {
      // The last pixel fades, so that the outline is as smooth as the thing itself.
      const strength = Math.min(1, reach + 0.5 - Math.hypot(x, y));
      if (strength > 0) dots.push([x, y, strength]);
    }
  const out = Buffer.alloc(data.length);
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      let ink = 0;
      for (const [dx, dy, strength] of dots) {
        const [nx, ny] = [x + dx, y + dy];
        if (nx < 0 || ny < 0 || nx >= w || ny >= h) continue;
        const alpha = data[(ny * w + nx) * 4 + 3]! * strength;
        if (alpha > ink) ink = alpha;
        if (ink >= 255) break;
      }
      const i = (y * w + x) * 4;
      const own = data[i + 3]! / 255;
      for (let c = 0; c < 3; c++) out[i + c] = Math.round(data[i + c]! * own + INK[c]! * (1 - own));
      out[i + 3] = Math.round(Math.max(ink, data[i + 3]!));
    }
  return sharp(out, { raw: { width: w, height: h, channels: 4 } })
    .resize(side, side, { kernel: "lanczos3" })
    .png()
    .toBuffer();
}

export const asPicture = (png: Buffer | Uint8Array, quality = 82): Promise<Buffer> =>
  sharp(png).webp({ quality, alphaQuality: 85, effort: 6, smartSubsample: true }).toBuffer();

/** What one picture in the bag may weigh: a phone loads dozens of them at once. */
const MOST_BYTES = 6000;

/** A picture for the bag. One full of small things is kept a little less finely. */
export async function asBagPicture(png: Buffer): Promise<Buffer> {
  let quality = 82;
  let picture = await asPicture(png, quality);
  while (picture.length > MOST_BYTES && quality > 50) {
    quality -= 4;
    picture = await asPicture(png, quality);
  }
  return picture;
}
