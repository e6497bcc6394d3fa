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
  if (!lightPool) return;
  const light = virtualLight(color, intensity, distance, 2, { flick: Math.random() * 10 });
  light.position.set(x, y, z);
  lightPool.add(light);
  lights?.push(light);
}

/** Warm light on the ground, which also stands in for the light itself where there are none. */
export function fireGlow(
  { T }: Partial<Pick<World, "T">>,
  group: Object3D,
  { x, z }: GroundPoint,
  radius: number,
  heightAt: (x: number, z: number) => number,
): void {
  if (T) group.add(new Mesh(groundGlow(x, z, radius, heightAt), glowDecalMaterial(T.pool)));
}
