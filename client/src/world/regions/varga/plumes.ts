import { type BufferGeometry, ConeGeometry, MeshStandardMaterial } from "three";
import { fbm } from "../../../base/noise";
import { flagsOf } from "../../../render/flags";
import { mergeGeos } from "../../../render/geometry/merge";
import { cone } from "../../../render/geometry/round-shapes";
import { distTo } from "../../terrain/regions/shared";
import { VARGA_PLACES, vargaRoadDist } from "../../terrain/regions/varga";
import type { Site } from "../site";
import { strew } from "../strewn";

/** A soft ear, fullest in its lower third. */
const ear = (radius: number, high: number): BufferGeometry =>
  mergeGeos([
    new ConeGeometry(radius, 0.7 * high, 3, 1, true).translate(0, 0.15 * high, 0),
    new ConeGeometry(radius, 0.3 * high, 3, 1, true).rotateZ(Math.PI).translate(0, -0.35 * high, 0),
  ])!;

/**
 * Feather grass: pale plumes that stand over the steppe in drifts. They tell the land also when the moon has taken the
 * gold out of its grass.
 */
export function strewPlumes(site: Site): void {
  // Three tussocks at once: the steppe is wide.
  const stalks = Array.from({ length: 9 }, (_, k) => {
    const [lean, turn, high] = [0.16 + 0.07 * (k % 3), 2.4 * k, 0.95 + 0.14 * ((k * 2) % 5)];
    const [x, z] = (
      [
        [0, 0],
        [1.3, 0.5],
        [-0.4, 1.4],
      ] as const
    )[k % 3]!;
    return mergeGeos([
      cone(0.018, 0.75 * high, 3).translate(0, 0.375 * high, 0),
      ear(0.05, 0.72 * high)
        .rotateZ(0.14)
        .translate(-0.03, 0.9 * high, 0),
    ])!
      .rotateZ(lean)
      .rotateY(turn)
      .translate(x, 0, z);
  });
  const material = new MeshStandardMaterial({ name: "plumes", color: 0xa8945c, emissive: 0x2a2112, roughness: 0.9 });
  flagsOf(material).noShadow = true;
  const { post, trigal, lago } = VARGA_PLACES;
  const open = (x: number, z: number): boolean =>
    [post, trigal, lago].every((place) => distTo(x, z, place) > place.r + 3) && vargaRoadDist(x, z) > 2.6;
  strew(
    { ...site, M: { ...site.M, plumes: material } },
    {
      ...{ shape: mergeGeos(stalks)!, material: "plumes", count: 2000, always: true, seed: 6118, size: [0.8, 0.5] },
      within: (x, z) => fbm(0.035 * x + 9, 0.035 * z, 2) > 0.42 && open(x, z),
      fits: (_x, _z, h) => h > 0.4 && h < 18,
    },
  );
}
