/** What a fire throws round it. Worlds of the tests may be without lights and textures. */
import { Mesh, type Object3D } from "three";
import { virtualLight } from "../render/light-pool";
import { glowDecalMaterial, groundGlow } from "./town/ground-glow";
import type { GroundPoint, World, WorldPoint } from "./types";

/** A light that flickers like all fires of the world. */
export function fireLight(
  { lightPool, lights }: Partial<Pick<World, "lightPool" | "lights">>,
  { x, y, z }: WorldPoint,
  color: number,
  intensity: number,
  distance: number,
): void {
  const light = virtualLight(color, intensity, distance, 2, { flick: Math.random() * 10 });
  light.position.set(x, y, z);
  lightPool?.add(light);
  lights?.push(light);
}

/** About half a square of the coarsest ground, in metres. */
const SPAN = 1.6;

/**
 * Warm light on the ground. Where no lamp is lent to a fire, this is all its light: two layers, for one can no more
 * than double what it lies on.
 */
export function fireGlow(
  { T, lightPool }: Partial<Pick<World, "T" | "lightPool">>,
  group: Object3D,
  { x, z }: GroundPoint,
  radius: number,
  heightAt: (x: number, z: number) => number,
): void {
  if (!T) return;
  const unlit = lightPool?.slots.length === 0;
  const material = glowDecalMaterial(unlit ? T.glow : T.pool);
  // The drawn ground spans small hollows: the glow must not drown in them.
  const span = (px: number, pz: number): number =>
    (heightAt(px - SPAN, pz) + heightAt(px + SPAN, pz) + heightAt(px, pz - SPAN) + heightAt(px, pz + SPAN)) / 4;
  const glow = groundGlow(x, z, radius, (px, pz) => Math.max(heightAt(px, pz), span(px, pz)));
  group.add(new Mesh(glow, material));
  if (!unlit) return;
  material.color.setRGB(1.1, 0.42, 0.05); // warm on ground that the night makes blue
  group.add(new Mesh(glow, material));
}
