/** Colours in the numbers that light adds up in. */
export type Rgb = [number, number, number];

const toLinear = (c: number): number => (c < 0.04045 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4);
const toWritten = (c: number): number => (c < 0.0031308 ? c * 12.92 : 1.055 * c ** (1 / 2.4) - 0.055);

/** A colour as people write it (0xff8800), as light. */
export const linearRgb = (hex: number): Rgb => [
  toLinear(((hex >> 16) & 255) / 255),
  toLinear(((hex >> 8) & 255) / 255),
  toLinear((hex & 255) / 255),
];

/** And back. */
export const rgbNumber = (r: number, g: number, b: number): number => {
  const byte = (c: number): number => Math.round(Math.min(1, Math.max(0, toWritten(c))) * 255);
  return (byte(r) << 16) | (byte(g) << 8) | byte(b);
};
