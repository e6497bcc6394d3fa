import { virtualLight } from "../render/light-pool";
import type { World, WorldPoint } from "./types";

/** A light that flickers like all fires of the world. Tests run worlds without lights. */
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
