/** Where foliage materials cut: texels below this opacity are not drawn. */
export const ALPHA_TEST = 0.4;

export interface Level {
  data: Uint8Array<ArrayBuffer>;
  width: number;
  height: number;
}

/** Half the size. Colours count by their opacity, so the empty ground does not darken the leaves. */
function halve(from: Level): Level {
  const size = from.width / 2;
  const data = new Uint8Array(size * size * 4);
  const source = from.data;
  for (let y = 0; y < size; y++) {
    for (let x = 0; x < size; x++) {
      const a = (2 * y * from.width + 2 * x) * 4;
      const corners = [a, a + 4, a + from.width * 4, a + from.width * 4 + 4];
      let alpha = 0;
      for (const c of corners) alpha += source[c + 3]!;
      const out = (y * size + x) * 4;
      for (let k = 0; k < 3; k++) {
        let sum = 0;
        for (const c of corners) sum += source[c + k]! * source[c + 3]!;
        data[out + k] = alpha > 0 ? Math.round(sum / alpha) : 0;
      }
      data[out + 3] = Math.round(alpha / 4);
    }
  }
  return { data, width: size, height: size };
}

/** Gives see-through texels the colour of what is near them: filtering then shows no dark rims. */
function bleed(fine: Level, coarse: Level): void {
  for (let y = 0; y < fine.height; y++) {
    for (let x = 0; x < fine.width; x++) {
      const p = (y * fine.width + x) * 4;
      if (fine.data[p + 3]! > 0) continue;
      const q = ((y >> 1) * coarse.width + (x >> 1)) * 4;
      for (let k = 0; k < 3; k++) fine.data[p + k] = coarse.data[q + k]!;
    }
  }
}

function coverage(level: Level, scale: number): number {
  let n = 0;
  for (let p = 3; p < level.data.length; p += 4) if (level.data[p]! * scale >= ALPHA_TEST * 255) n++;
  return n / (level.width * level.height);
}

/** Raises a small copy's opacity until as much of it passes the test as of the original: crowns stay full from afar. */
function keepCoverage(level: Level, wanted: number): void {
  let low = 0.5;
  let high = 6;
  for (let i = 0; i < 12; i++) {
    const middle = (low + high) / 2;
    if (coverage(level, middle) < wanted) low = middle;
    else high = middle;
  }
  for (let p = 3; p < level.data.length; p += 4) level.data[p] = Math.min(255, level.data[p]! * high);
}

/** The mipmaps of a cut-out texture, from the RGBA bytes of the largest. */
export function cutoutLevels(data: Uint8Array<ArrayBuffer>, size: number): Level[] {
  const levels: Level[] = [{ data, width: size, height: size }];
  while (levels[levels.length - 1]!.width > 1) levels.push(halve(levels[levels.length - 1]!));
  for (let i = levels.length - 2; i >= 0; i--) bleed(levels[i]!, levels[i + 1]!);
  const wanted = coverage(levels[0]!, 1);
  for (const level of levels.slice(1)) keepCoverage(level, wanted);
  return levels;
}
