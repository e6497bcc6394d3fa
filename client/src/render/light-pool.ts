import { Color, type ColorRepresentation, PointLight, type Scene, Vector3 } from "three";
import type { LightSlot, VirtualLight, VirtualLightData } from "./types";

/** Seconds between two choices of the nearest sources. */
const CHOICE = 0.3;

/** A light source as builders register it. It costs nothing until the pool lends it a real light. */
export function virtualLight(
  color: ColorRepresentation,
  intensity: number,
  distance: number,
  decay = 2,
  data: Partial<VirtualLightData> = {},
): VirtualLight {
  return {
    position: new Vector3(),
    color: new Color(color),
    intensity,
    distance,
    decay,
    userData: { base: intensity, ...data },
    visible: true,
    on: true,
  };
}

const _near: { source: VirtualLight; d: number }[] = [];

/**
 * Lends a fixed number of real point lights to the sources nearest the player, with a soft change between them.
 * Owns its lights, which stay in the scene for good: their number never changes, so no shader is compiled again.
 */
export class LightPool {
  slots: LightSlot[] = [];
  sources: VirtualLight[] = [];
  /** Seconds until the next choice. */
  t = 0;

  constructor(scene: Scene, count: number) {
    for (let i = 0; i < count; i++) {
      const l = new PointLight(0xffffff, 0, 10, 2);
      l.name = `pool${i}`;
      scene.add(l);
      this.slots.push({ l, src: null, next: undefined, f: 0 });
    }
  }

  add(source: VirtualLight): VirtualLight {
    this.sources.push(source);
    return source;
  }

  remove(source: VirtualLight): void {
    const at = this.sources.indexOf(source);
    if (at >= 0) this.sources.splice(at, 1);
    for (const slot of this.slots) {
      if (slot.next === source) slot.next = null;
      if (slot.src !== source) continue;
      slot.src = null;
      slot.f = 0;
      slot.l.intensity = 0;
    }
  }

  update(dt: number, focus: { x: number; z: number } | null): void {
    if (this.slots.length === 0 || !focus) return;
    this.t -= dt;
    if (this.t <= 0) {
      this.t = CHOICE;
      this.choose(focus);
    }
    for (const slot of this.slots) fade(slot, dt);
  }

  /** A slot that lets go of its source always fades out first, even when the source is wanted again. */
  private choose(focus: { x: number; z: number }): void {
    _near.length = 0;
    for (const source of this.sources) {
      if (!source.on || source.intensity <= 0.01) continue;
      const d = Math.abs(source.position.x - focus.x) + Math.abs(source.position.z - focus.z);
      if (d < source.distance + 30) _near.push({ source, d });
    }
    _near.sort((a, b) => a.d - b.d);
    _near.length = Math.min(_near.length, this.slots.length);
    for (const slot of this.slots) if (slot.src && !_near.some((n) => n.source === slot.src)) slot.next = null;
    for (const { source } of _near) {
      if (this.slots.some((slot) => slot.src === source || slot.next === source)) continue;
      const free = this.slots.find((slot) => !slot.src && slot.next === undefined);
      if (free) {
        free.src = source;
        free.f = 0;
      } else {
        const releasing = this.slots.find((slot) => slot.next === null);
        if (releasing) releasing.next = source;
      }
    }
  }
}

function fade(slot: LightSlot, dt: number): void {
  if (slot.next !== undefined) {
    slot.f -= 5 * dt;
    if (slot.f <= 0) {
      slot.f = 0;
      slot.src = slot.next;
      slot.next = undefined;
    }
  } else if (slot.src) slot.f = Math.min(1, slot.f + 4 * dt);
  const { l, src } = slot;
  if (!src) {
    l.intensity = 0;
    return;
  }
  l.position.copy(src.position);
  l.color.copy(src.color);
  l.distance = src.distance;
  l.decay = src.decay;
  l.intensity = src.on ? src.intensity * slot.f : 0;
}
