import type { SplatSample } from "../../base/ground";
import { here } from "../../base/ground";
import { lerp, smoothstep } from "../../base/numbers";
import type { Circle } from "../../base/points";
import { tableOf } from "../../base/table";
import { terrainAt } from "./space";

/**
 * Parts of a land between its places, which one tells apart underfoot, by their light (`game/rules/sky-moods.ts`) and by
 * ear (`audio/rules/place-sounds.ts`). Local metres. They change what is seen of the ground, never its height or kind.
 */
export interface Stretch extends Circle {
  /** The ground's colour there, and what is added to the weights of its layers. */
  ground?: Wash;
}

export interface Wash {
  readonly tint: readonly [number, number, number];
  readonly grass?: number;
  readonly dirt?: number;
  readonly rock?: number;
  readonly sand?: number;
}

/** Metres over which a stretch's ground runs out. */
const EDGE = 16;

export const STRETCHES = {
  swamp: {
    /** Black water on both sides of the causeway. */
    pools: { x: -48, z: -8, r: 20 },
    /** Moss that swallowed the peat. */
    moss: { x: 20, z: -10, r: 18, ground: { tint: [0.235, 0.235, 0.135], grass: 1.3 } },
    /** Dried mud before the way up to the Picos. */
    flats: { x: 108, z: -20, r: 24, ground: { tint: [0.3, 0.265, 0.21], sand: 0.35, rock: 0.3 } },
    /** Red dust, blown in from the Desfiladeiro. */
    dust: { x: 138, z: 74, r: 22, ground: { tint: [0.3, 0.205, 0.165], sand: 0.3 } },
  },
  ice: {
    /** Needles on the snow of the pine hollow. */
    pines: { x: -62, z: -20, r: 20, ground: { tint: [1, 1.12, 1.3], dirt: 0.45 } },
    /** Blue ice, swept bare by the wind. */
    scour: { x: 6, z: -32, r: 22, ground: { tint: [0.72, 1.02, 1.3], rock: 2.2 } },
    /** The last snow before the Ermo is grey already. */
    ashen: { x: 126, z: 24, r: 22, ground: { tint: [0.72, 0.74, 0.8], rock: 1.3 } },
  },
  desfiladeiro: {
    /** Under the rope bridge the sun never reaches the floor. */
    gorge: { x: -52, z: 20, r: 18, ground: { tint: [0.55, 0.34, 0.29], rock: 1.6 } },
    /** Dust as pale as bone. */
    pale: { x: 40, z: -20, r: 20, ground: { tint: [0.76, 0.55, 0.42], sand: 1 } },
    /** Slag of the old mine. */
    slag: { x: 150, z: -16, r: 22, ground: { tint: [0.44, 0.36, 0.32], rock: 2 } },
  },
  ermo: {
    /** Where the trail crosses the back of the land, nothing stops the storm. */
    ridge: { x: 62, z: -62, r: 20 },
  },
  coast: {
    /** Heather round the fork of the roads. */
    heath: { x: 84, z: 0, r: 20, ground: { tint: [0.47, 0.44, 0.43], grass: 0.5 } },
    crag: { x: 132, z: -88, r: 20 },
    /** The first shade of the Brenhas. */
    fringe: { x: 164, z: -158, r: 18, ground: { tint: [0.4, 0.44, 0.34], grass: 0.8 } },
  },
  brenhas: {
    /** Rust-red leaves of years, then moss as deep as a bed. */
    leaves: { x: 20, z: 72, r: 20, ground: { tint: [0.7, 0.45, 0.27], dirt: 0.6 } },
    moss: { x: -42, z: -46, r: 22, ground: { tint: [0.42, 0.5, 0.32], grass: 1.5 } },
    gold: { x: -10, z: -168, r: 24, ground: { tint: [0.86, 0.7, 0.32], grass: 0.6 } },
  },
  varga: {
    /** Open grass east of the crossroads. */
    open: { x: 70, z: 2, r: 24 },
  },
} satisfies { [region: string]: { [name: string]: Stretch } };

const WASHED = tableOf<readonly Required<Stretch>[]>()(
  Object.fromEntries(
    Object.entries<{ [name: string]: Stretch }>(STRETCHES).map(([region, stretches]) => [
      region,
      Object.values(stretches).filter((stretch): stretch is Required<Stretch> => !!stretch.ground),
    ]),
  ),
);

/** A factor on a land's tint. The ground's material draws snow as grey as ash, and rock black, where the tint is dark. */
const SHADES = tableOf<number>()({ ermo: 0.6 });

/** Lays the colours of the land and of its stretches over the ground at `here`. */
export function washStretches(out: SplatSample): void {
  const terrain = terrainAt(here.x);
  const shade = SHADES[terrain.key] ?? 1;
  for (let i = 0; i < 3; i++) out.t[i]! *= shade;
  const washed = WASHED[terrain.key];
  if (!washed) return;
  const x = here.x - terrain.cx;
  const ragged = 14 * (here.coarse - 0.5);
  for (const { x: sx, z: sz, r, ground } of washed) {
    const dx = x - sx;
    const dz = here.z - sz;
    const w = smoothstep(r + EDGE, r, Math.sqrt(dx * dx + dz * dz) + ragged);
    if (w <= 0) continue;
    const { tint, grass = 0, dirt = 0, rock = 0, sand = 0 } = ground;
    out.a[0] += w * grass;
    out.a[1] += w * dirt;
    out.a[2] += w * rock;
    out.s += w * sand;
    const light = 0.9 + 0.2 * here.fine;
    for (let i = 0; i < 3; i++) out.t[i] = lerp(out.t[i] as number, (tint[i] as number) * light, w);
  }
}
