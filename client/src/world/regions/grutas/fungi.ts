/** The fungi of the cave: the light by which one walks there. */

import {
  BufferGeometry,
  Color,
  CylinderGeometry,
  Float32BufferAttribute,
  MeshStandardMaterial,
  SphereGeometry,
} from "three";
import { groundDist } from "../../../base/distance";
import { TAU } from "../../../base/numbers";
import { flagsOf } from "../../../render/flags";
import { virtualLight } from "../../../render/light-pool";
import { glowForm } from "../../../render/materials/glow-form";
import { groundGlow } from "../../fire-light";
import { GRUTAS, GRUTAS_MAX_X, grutasHeight } from "../../terrain/regions/grutas";
import type { GroundPoint, World } from "../../types";
import { finishInstanced, makeInstanced, setInstance } from "../../vegetation/instancing";
import type { Site } from "../site";
import { scatterFungi } from "./scatter";

/** Least metres between two lit tufts, and how far from the player lights still burn. */
const LIT_APART = 11;
const LIT_REACH = 45;

/** Joins shapes by position and normal alone. */
export function mergePositionsNormals(shapes: readonly BufferGeometry[]): BufferGeometry {
  const position: number[] = [];
  const normal: number[] = [];
  for (const shape of shapes) {
    // The index is resolved first because only positions and normals are joined. An indexed shape
    // taken as it is would lose the order of its triangles.
    const plain = shape.index ? shape.toNonIndexed() : shape;
    position.push(...plain.getAttribute("position").array);
    normal.push(...plain.getAttribute("normal").array);
  }
  const out = new BufferGeometry();
  out.setAttribute("position", new Float32BufferAttribute(position, 3));
  return out.setAttribute("normal", new Float32BufferAttribute(normal, 3));
}

/**
 * Five mushrooms, the first upright in the middle and the others on a spiral, each 2.4 radians on
 * from the last, farther out and smaller. For k = 4 that gives a distance of 0.38 and a size of
 * 0.48. Each stem is raised by half its height, so the tuft stands on y = 0.
 */
function tuftGeometry(): BufferGeometry {
  return mergePositionsNormals(
    Array.from({ length: 5 }, (_, k) => {
      const a = 2.4 * k;
      const away = k === 0 ? 0 : 0.18 + 0.05 * k;
      const s = 1 - 0.13 * k;
      const [x, z] = [away * Math.cos(a), away * Math.sin(a)];
      const cap = new SphereGeometry(0.16 * s, 6, 2, 0, TAU, 0, Math.PI / 2).scale(1, 0.55, 1);
      const stem = new CylinderGeometry(0.03 * s, 0.04 * s, 0.22 * s, 4, 1, true);
      return [cap.translate(x, 0.2 * s + 0.04, z), stem.translate(x, 0.11 * s, z)];
    }).flat(),
  );
}

export function buildFungi({ world, grp, M, rng, quality, batcher, drawn }: Site): void {
  const spots = scatterFungi(rng, quality);
  const material = new MeshStandardMaterial({
    ...{ name: "fungi", color: 0x0c1c1a, emissive: 0x2ae8c8, emissiveIntensity: 1.8, roughness: 0.6 },
  });
  flagsOf(glowForm(material)).noShadow = true;
  M["fungi"] = material;
  const tufts = makeInstanced(tuftGeometry(), material, spots.length, false);
  tufts.receiveShadow = false;
  const color = new Color();
  const lit: GroundPoint[] = [];
  // A fresh list is set before the test for a light pool, so buildEntry and breathe find one even
  // where no lights can be made.
  world.fungusLights = [];
  for (const spot of spots) {
    // The scatter works in local metres, and so does grutasHeight. Only the placing adds the
    // middle of the cave.
    const [x, z, y] = [GRUTAS.cx + spot.x, GRUTAS.cz + spot.z, grutasHeight(spot.x, spot.z)];
    const yaw = 6.28 * rng();
    const s = 0.9 + 1.3 * rng();
    setInstance(tufts, x, y - 0.02, z, yaw, s, s, color.setHSL(0.45 + 0.08 * rng(), 0.6, 0.5 + 0.3 * rng()));
    // The glow already has x and z in its shape, hence the zeros here. A tuft of scale 0.9 gets
    // 1.35, one of scale 2.2 gets 2.
    batcher.put(groundGlow(x, z, 0.9 + 0.5 * s, drawn), "fungiglow", 0, 0, 0);
  }
  finishInstanced(grp, tufts);
  world.grutasFungi = tufts;
  if (!world.lightPool) return;
  for (const spot of spots) {
    // The first spot to come wins: a later one closer than LIT_APART to a lit one keeps its tuft
    // and ground glow but gets no light.
    if (lit.some((other) => groundDist(other, spot) < LIT_APART)) continue;
    lit.push(spot);
    // updateFungusLights reads base as the full strength and flick as the phase, drawn at random
    // so that neighbours do not pulse together.
    const light = virtualLight(0x3affc8, 0, 13, 1.6, { base: 7, flick: 6.28 * rng() });
    light.position.set(GRUTAS.cx + spot.x, grutasHeight(spot.x, spot.z) + 1.3, GRUTAS.cz + spot.z);
    world.fungusLights.push(world.lightPool.add(light));
  }
}

/** The fungi breathe. Only those near the player shine, and only for somebody in the cave. */
export function updateFungusLights(
  { fungusLights }: Pick<World, "fungusLights">,
  player: GroundPoint | null,
  time: number,
): void {
  for (const light of fungusLights ?? []) {
    const { position, userData } = light;
    // The distance is the sum of both axes, so the reach is a diamond. A light 30 m off in x and
    // 20 m in z sums to 50 and stays dark, though it is only 36 m away in a straight line. A
    // player at or beyond GRUTAS_MAX_X puts out every light, however near.
    const near =
      player !== null &&
      player.x < GRUTAS_MAX_X &&
      Math.abs(position.x - player.x) + Math.abs(position.z - player.z) <= LIT_REACH;
    // The wave runs from 0.64 to 1 of the base, so a fungus with base 7 moves between 4.48 and 7.
    // Far lights are set to 0 on each call, so none stays lit after the player has gone.
    light.intensity = near ? userData.base * (0.82 + 0.18 * Math.sin(0.9 * time + (userData.flick ?? 0))) : 0;
  }
}
