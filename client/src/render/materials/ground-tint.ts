import { smoothstep } from "../../base/numbers";

/**
 * The tint of a land as the ground's material shows it (`terrain.ts` does the same for each corner): a dark or strong
 * tint is lifted, and its hue made purer. What stands on the ground must be as bright as the ground. Only floors that are
 * painted in their land's own colours, as those of woods, take less of the hue.
 */
export function shownTint([r, g, b]: readonly [number, number, number], out: [number, number, number]): void {
  const top = Math.max(0.01, r, g, b);
  const pure = 1 - Math.min(r, g, b) / top;
  const dyed = Math.max(smoothstep(0.6, 0.5, top), smoothstep(0.4, 0.5, pure));
  const light = 0.5 + 0.7 * smoothstep(0.3, 0.5, top);
  out[0] = r + dyed * ((r / top) ** 1.7 * light - r);
  out[1] = g + dyed * ((g / top) ** 1.7 * light - g);
  out[2] = b + dyed * ((b / top) ** 1.7 * light - b);
}
