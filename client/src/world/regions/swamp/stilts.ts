/** The swamp's own shape: stilts and drooping lines. */
import { RITUAL } from "../../../combat/rules/events/settings";
import { distTo, makeTrack, type Segment, trackDist } from "../../terrain/regions/shared";
import { nearCryptPath, SWAMP, SWAMP_PLACES, swampHeight } from "../../terrain/regions/swamp";
import type { ThreesPlan } from "../threes";
import { scatterSwampTrees } from "./scatter";
import { drowned, fallenTrunks, SWAMP_TONES, stones, swampScenes, willow } from "./scenes";

const { post, gate, exit, desf, lair, crypt } = SWAMP_PLACES;

/**
 * The last way begins at the northern edge of the post, not at its middle, and ends 6 m short of
 * the crypt.
 */
const WAYS: readonly Segment[] = [
  [gate.x, gate.z, post.x, post.z],
  [post.x, post.z, exit.x, exit.z],
  [post.x, post.z - post.r, crypt.x, crypt.z + 6],
];
/** They stay dry. */
export const causeways = makeTrack(WAYS);
/** Ways on which nothing may stand but what the map has. Local metres. */
const FREE_WAYS = makeTrack([
  [10, 40, 30, 40],
  [20, 30, 20, 50],
  [-16, 107, -13, 110],
]);

/**
 * The ritual's altar is given in world metres. Lands are shifted along x only, so z is taken as it
 * is.
 */
const altar = { x: RITUAL.altar.x - SWAMP.cx, z: RITUAL.altar.z };
/**
 * Each radius grows by the `pad` of the thing to be placed: with a pad of 1, its middle must be
 * more than 13 m from the gate.
 */
const KEPT = [
  [post, post.r + 3],
  [gate, 12],
  [exit, 12],
  [desf, 12],
  [lair, 15],
  [altar, 9],
] as const;

export const STILTS: ThreesPlan = {
  ...{ large: 3, boulders: true },
  ...{ name: "swamp things", seed: 23049, half: 135 },
  // Each tall form leads one group of three, and the lists beside it are read round by index: the
  // first goes with `stones`, the second with the smaller drowned tree.
  kinds: () => [
    {
      tall: [drowned(4.2, 0.27, 3, 0.9, 0.08), willow(5, 3.2, -1)],
      leaning: [stones, drowned(2.6, 0.24, 12, 0.9, 0.1)],
      fallen: fallenTrunks,
    },
  ],
  scenes: swampScenes,
  tones: SWAMP_TONES,
  // The scatter is asked for "medio" whatever the device is set to, because `taken` must give the
  // same points everywhere, or the things would stand in different places.
  taken: ({ world }) => [...scatterSwampTrees("medio").map(({ tree }) => tree), ...world.nodes],
  // Takes local metres. Shallow water down to -0.7 is allowed; deeper water, high ground, the
  // crypt path, both tracks and the kept places are not.
  free(x, z, pad) {
    const h = swampHeight(x, z);
    return (
      h > -0.7 &&
      h < 12 &&
      !nearCryptPath(x, z) &&
      trackDist(causeways, x, z) > 3 + pad &&
      trackDist(FREE_WAYS, x, z) > 1.6 + pad &&
      KEPT.every(([place, r]) => distTo(x, z, place) > r + pad)
    );
  },
};
