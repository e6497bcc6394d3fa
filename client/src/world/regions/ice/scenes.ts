/** What still stands in the peaks' snow: firs in company, frozen falls, and what became of those who came before. */
import { crag } from "../crag";
import {
  cabin,
  camp,
  crystals,
  fir,
  flaggedCairn,
  prayerFlags,
  sledge,
  WARM_TONES,
  wayLantern,
} from "../frozen-things";
import type { Tone, Upright } from "../near-things";
import type { Scene } from "../set-pieces";
import { beastBones } from "../skeleton";
import { landmark, type UprightKind } from "../threes";

/**
 * Composes the peaks' eleven small scenes out of firs, crags, crystals and traces of travellers,
 * and gives the tones that their materials take. The scenes borrow broken rock and ice from the
 * two kinds handed to `peakScenes` and make the rest themselves. The wedges' plan takes both
 * exports and lays its own tones over these.
 */
const SNOW = [2.5, 3, 3.8] as const;

/**
 * Later entries win: what stands here replaces a warm tone of the same name, and the wedges' plan
 * does the same to these.
 */
export const PEAK_TONES: { readonly [name: string]: Tone } = {
  ...WARM_TONES,
  white: { side: [0.95, 1.4, 2.3], top: SNOW, bend: [0.1, 0.85] },
  fir: { side: [0.1, 0.36, 0.29], top: [0.14, 0.5, 0.4] },
  "log wall": { side: [0.62, 0.43, 0.3], top: [1.1, 0.82, 0.62], bend: [0.5, 0.95] },
  timber: { side: [0.42, 0.34, 0.3], top: SNOW, bend: [0.6, 0.95] },
  ice: { side: [0.5, 1.25, 2.2], top: [1.35, 2.25, 3.3] },
  rock: { side: [0.4, 0.49, 0.68], top: [1.15, 1.45, 1.95], bend: [0.45, 1] },
  steel: { side: [0.36, 0.52, 0.74], top: [1.7, 2.1, 2.7], bend: [0.55, 1] },
  bone: { side: [1.2, 1.25, 1.25], top: [2.1, 2.3, 2.6] },
  print: { side: [1, 1, 1], top: [1, 1, 1], drift: true },
};

/**
 * A low boulder made as a crag of a single ledge in its middle. The seed gives each its own shape,
 * so a new rock should get a number not yet used.
 */
const rock = (seed: number, r: number, high: number): Upright =>
  crag({ seed, ledges: [[0, 0, r, high]], snow: 0.12, stone: "bed", cap: "snow", reach: 0 });

/**
 * The order of the two kinds matters: rock beds first, ice second. The scenes reach as far as
 * index 2 in `leaning` and `fallen`, and the `!` marks silence the compiler, so a kind with fewer
 * than three forms would put undefined into a scene.
 */
export const peakScenes = ([beds, ice]: readonly UprightKind[]): readonly Scene[] => {
  // Built once per call and shared by several scenes, so a change to one fir shows in each scene
  // that uses it. The lowest is form "b" again, at 2.1 instead of 3.9.
  const [tall, slim, middle, low] = [fir("a", 4.8), fir("b", 3.9), fir("c", 3), fir("b", 2.1)];
  // Each of the three is a list, of which the camp scene uses the first entry.
  const [tent, hearth, seat] = camp();
  const [needles, splinters] = crystals();
  return [
    // A wood, a ridge that the frost broke, and crystals.
    [
      [landmark(tall), 0.3, -2.4, 1.15],
      [slim, -2.2, -1.5, 1.1],
      [middle, 2.6, -1.2, 1.1],
      [rock(31, 0.6, 0.45), -0.7, 0.2],
      [rock(27, 0.8, 0.6), 1.3, 0.8],
    ],
    [
      [landmark(beds!.tall[0]!), 0.2, -2, 1.35],
      [ice!.tall[1]!, -3, -0.9, 1.05],
      [beds!.leaning[1]!, 2.8, -0.9, 1.15],
      [ice!.leaning[0]!, -0.7, 0.9, 0.9],
      [beds!.fallen[2]!, 1.6, 1.6, 1.2],
    ],
    [
      [landmark(needles), 0.6, -1.7, 1.35],
      [splinters, -1.4, -1.1, 1.3],
      [rock(33, 0.9, 0.6), -0.6, 1],
      [ice!.leaning[2]!, -3.6, -1.2, 1.1],
      [splinters, 3, -0.5],
    ],
    // Who stayed a night, and who stayed for good.
    [
      [tent![0], -1.2, -1.6, 1.05, 0.6],
      [hearth![0], 1, 0.2],
      [seat![0], 2.4, -0.5],
      [sledge(), -2.6, 1.9, 0.85, 0.3],
      [middle, 2.9, -2.4, 1.1],
    ],
    [
      [cabin(), -0.3, -1.6, 1.05],
      [slim, 3.3, -2.2, 1.1],
      [rock(35, 0.6, 0.4), 3.4, 0.1],
      [wayLantern(), -3.2, 0.6],
      [rock(29, 0.7, 0.5), 1.9, 1.7],
    ],
    [
      [tall, 0.5, -1.2],
      [middle, -1.3, -0.5],
      [rock(37, 0.6, 0.45), -0.2, 0.9],
    ],
    [
      [slim, -0.6, -1],
      [low, 0.9, -0.4],
      [rock(19, 0.7, 0.5), 0.3, 0.9],
    ],
    [
      [landmark(flaggedCairn(41)), 0.3, -0.3],
      [rock(23, 0.45, 0.32), -1, 0.5],
    ],
    [[beastBones(), 0, -0.2]],
    [[landmark(prayerFlags()), 0, -0.2]],
    [
      [middle, -1.1, -0.9, 1.2],
      [beds!.leaning[0]!, 1, -0.3],
      [rock(39, 0.6, 0.4), 2.6, 0.6],
    ],
  ];
};
