import { lerp, smoothstep } from "../../base/numbers";
import type { GroundPoint } from "../../base/points";
import { tableOf } from "../../base/table";
import { BRENHAS, BRENHAS_PLACES } from "../../world/terrain/regions/brenhas";
import { COAST, COAST_PLACES } from "../../world/terrain/regions/coast";
import { DESFILADEIRO, DESFILADEIRO_PLACES } from "../../world/terrain/regions/desfiladeiro";
import { ERMO, ERMO_PLACES } from "../../world/terrain/regions/ermo";
import { ICE } from "../../world/terrain/regions/ice";
import { worldSpot } from "../../world/terrain/regions/shared";
import { SWAMP, SWAMP_PLACES } from "../../world/terrain/regions/swamp";
import { VARGA, VARGA_PLACES } from "../../world/terrain/regions/varga";
import { STRETCHES } from "../../world/terrain/stretches";
import { type AmbienceProfile, profileOf } from "./profiles";

/** What one hears at a place in place of its area's figures: full within `reach` metres, gone `FADE` farther out. */
interface PlaceSound {
  readonly x: number;
  readonly z: number;
  readonly reach: number;
  readonly heard: AmbienceProfile;
}

const FADE = 20;

const within =
  (frame: { cx: number; cz: number }) =>
  (place: GroundPoint, reach: number, heard: AmbienceProfile): PlaceSound => ({
    ...worldSpot(frame, place),
    reach,
    heard,
  });
const [swamp, ice, canyon, ermo] = [within(SWAMP), within(ICE), within(DESFILADEIRO), within(ERMO)];
const [coast, woods, steppe] = [within(COAST), within(BRENHAS), within(VARGA)];

const PLACES = tableOf<readonly PlaceSound[]>()({
  swamp: [
    swamp(STRETCHES.swamp.pools, 20, { water: 1, frogs: 1.8, daybugs: 0.2, drip: 0.8, crows: 0 }),
    swamp(STRETCHES.swamp.moss, 16, { water: 0.1, frogs: 0.2, daybugs: 1.6, insects: 1.6, birds: 0.4, crows: 0 }),
    swamp(STRETCHES.swamp.flats, 20, { wind: 0.7, water: 0, frogs: 0, daybugs: 0, insects: 0.3, drip: 0, crows: 1.4 }),
    swamp(STRETCHES.swamp.dust, 18, { wind: 0.8, windRate: 0.8, water: 0, frogs: 0, drip: 0, hawk: 0.8 }),
    // Nothing that has a voice stays near the witch, or over the dead.
    swamp(SWAMP_PLACES.lair, 18, { frogs: 0, daybugs: 0, insects: 0.3, crows: 1.6, rumble: 0.6 }),
    swamp(SWAMP_PLACES.crypt, 14, { frogs: 0.1, daybugs: 0, insects: 0.2, drip: 1, rumble: 0.8, wind: 0.4 }),
  ],
  ice: [
    // Behind the pines the storm is a murmur.
    ice(STRETCHES.ice.pines, 20, { wind: 0.35, windRate: 1, birds: 0.3, owl: 0.8 }),
    ice(STRETCHES.ice.scour, 20, { wind: 1.35, windRate: 1.55, hawk: 1 }),
    ice(STRETCHES.ice.ashen, 20, { wind: 1, windRate: 1.15, crows: 0.9, rumble: 0.3 }),
  ],
  desfiladeiro: [
    canyon(STRETCHES.desfiladeiro.gorge, 16, { wind: 0.5, windRate: 0.6, hawk: 0, drip: 0.6, rev: 0.35 }),
    canyon(STRETCHES.desfiladeiro.pale, 18, { wind: 0.6, windRate: 1, daybugs: 1.4, insects: 0.8, hawk: 1.4 }),
    canyon(STRETCHES.desfiladeiro.slag, 20, { wind: 0.7, windRate: 0.7, hawk: 0.2, crows: 1.2, rumble: 0.9 }),
    canyon(DESFILADEIRO_PLACES.covil, 14, { wind: 0.5, crows: 1.4, rumble: 0.7, rev: 0.3 }),
  ],
  ermo: [
    ermo(STRETCHES.ermo.ridge, 18, { wind: 1.35, windRate: 1.5 }),
    ermo(ERMO_PLACES.sep, 14, { wind: 0.45, crows: 0, drip: 0.4, rumble: 1, rev: 0.3 }),
    ermo(ERMO_PLACES.lake, 20, { wind: 0.7, windRate: 1.05, crows: 0, drip: 0.4, rumble: 0.8 }),
    ermo(ERMO_PLACES.wood, 26, { wind: 0.6, windRate: 0.9, crows: 1.6 }),
    ermo(ERMO_PLACES.throne, 16, { wind: 0.5, windRate: 1.6, crows: 0, rumble: 1 }),
  ],
  coast: [
    coast(STRETCHES.coast.heath, 18, { wind: 0.5, daybugs: 0.9, birds: 0.7, crows: 0 }),
    coast(STRETCHES.coast.crag, 18, { wind: 1.3, windRate: 1.2, hawk: 0.9 }),
    coast(STRETCHES.coast.fringe, 16, { wind: 0.3, water: 0, birds: 0.9, owl: 0.8, insects: 0.7, crows: 0.2 }),
    coast(COAST_PLACES.camp, 14, { crows: 0.9, daybugs: 0.4 }),
  ],
  brenhas: [
    woods(STRETCHES.brenhas.leaves, 16, { wind: 0.75, windRate: 1.25, birds: 0.1, crows: 0.8 }),
    woods(STRETCHES.brenhas.moss, 18, { wind: 0.08, drip: 0.7, birds: 0.1, crows: 0, daybugs: 0.5 }),
    woods(BRENHAS_PLACES.circle, 12, { wind: 0.5, windRate: 0.8, birds: 0, crows: 0, rumble: 0.5 }),
    // Not a sound where the weavers listen.
    woods(BRENHAS_PLACES.nest, 14, { wind: 0.1, birds: 0, crows: 0, insects: 0.1, owl: 0 }),
    woods(BRENHAS_PLACES.pond, 16, { water: 0.4, frogs: 0.8, birds: 0, crows: 0, drip: 0.5 }),
    woods(STRETCHES.brenhas.gold, 20, { birds: 1.4, crows: 0, wind: 0.5, daybugs: 0.4 }),
  ],
  varga: [
    steppe(VARGA_PLACES.post, 44, { wind: 0.35, birds: 0.7, daybugs: 0, hawk: 0, anvil: 0.7, insects: 0.4 }),
    steppe(STRETCHES.varga.open, 22, { wind: 0.7, daybugs: 1.3, birds: 0.9 }),
    steppe(VARGA_PLACES.pedras, 20, { wind: 1.35, windRate: 0.7, birds: 0, daybugs: 0, rumble: 0.5 }),
    steppe(VARGA_PLACES.lago, 22, { wind: 0.6, water: 0.6, frogs: 0.8, birds: 0.9 }),
    steppe(VARGA_PLACES.kurgan, 18, { wind: 1.2, windRate: 0.8, birds: 0, crows: 1.2 }),
  ],
});

/** What counts where a profile says nothing. */
const ABSENT: AmbienceProfile = { insects: 0.5, windRate: 1 };

/** The profile of the place one stands at: that of its area, changed by the places near by. */
export function profileAt(area: string | null, x: number, z: number): AmbienceProfile {
  const plain = profileOf(area);
  let mixed: { -readonly [K in keyof AmbienceProfile]: number } | null = null;
  for (const place of PLACES[area ?? ""] ?? []) {
    const k = smoothstep(place.reach + FADE, place.reach, Math.hypot(x - place.x, z - place.z));
    if (!(k > 0)) continue;
    mixed ??= { ...plain };
    for (const [key, value] of Object.entries(place.heard) as [keyof AmbienceProfile, number][])
      mixed[key] = lerp(mixed[key] ?? ABSENT[key] ?? 0, value, k);
  }
  return mixed ?? plain;
}
