import { lerp, smoothstep } from "../../base/numbers";
import { table } from "../../base/table";
import { ofLands } from "../../data/lands/lands";
import { worldSpot } from "../../world/terrain/regions/shared";
import { type AmbienceProfile, profileOf } from "./profiles";

/** What one hears at a place in place of its area's figures: full within `reach` metres, gone `FADE` farther out. */
interface PlaceSound {
  readonly x: number;
  readonly z: number;
  readonly reach: number;
  readonly heard: AmbienceProfile;
}

const FADE = 20;

const PLACES = table<readonly PlaceSound[]>(
  ofLands(({ frame, soundsNear }) =>
    soundsNear.length
      ? soundsNear.map(([place, reach, heard]) => ({ ...worldSpot(frame, place), reach, heard }))
      : null,
  ),
);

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
