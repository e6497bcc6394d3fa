import { TAU } from "../../base/numbers";
import { nativeRandom } from "../../base/random";
import { ofLands } from "../../data/lands/lands";
import type { Effects } from "./effects";
import { fxOperations } from "./operations";
import type { EmitOptions, Point } from "./types";

/** What drifts in the air round the player: embers, smoke, fireflies, dust in the light, mist over graves. */
export type AmbienceOps = typeof ambienceOps;

/** Seconds between two ticks. */
const TICK = 0.05;

const EMBER: EmitOptions = {
  speed: 0.6,
  up: 1.6,
  gravity: -0.3,
  life: 1.4,
  spread: 0.3,
  size: 0.09,
  size1: 0.02,
  hdr: 4,
  drag: 0.98,
};
const BIG_EMBER: EmitOptions = { ...EMBER, up: 3, spread: 1.2 };
const FIRE_SMOKE: EmitOptions = {
  blend: "normal",
  speed: 0.3,
  up: 1.4,
  gravity: -0.2,
  life: 4,
  spread: 0.8,
  size: 1.2,
  size1: 4,
  alpha: 0.35,
  fadeIn: true,
};
const CHIMNEY_SMOKE: EmitOptions = {
  blend: "normal",
  speed: 0.2,
  up: 1,
  gravity: -0.15,
  life: 4.5,
  spread: 0.3,
  size: 0.6,
  size1: 3.2,
  alpha: 0.28,
  fadeIn: true,
  drag: 0.995,
};
/** By day the sun lights the smoke, and it must show before bright ground. */
const FIRE_SMOKE_DAY: EmitOptions = { ...FIRE_SMOKE, alpha: 0.4, hdr: 3 };
const CHIMNEY_SMOKE_DAY: EmitOptions = { ...CHIMNEY_SMOKE, alpha: 0.55, hdr: 9 };
const STEAM: EmitOptions = {
  speed: 0.2,
  up: 0.8,
  gravity: 0,
  life: 1.2,
  spread: 0.6,
  size: 0.12,
  size1: 0.25,
  hdr: 2,
};

/** Something that floats at a random place round the player. */
interface Drifting {
  here: (night: boolean, area: string) => boolean;
  /** Particles a second. */
  rate: number;
  color: number;
  /** Metres away: at least, and at most so much more. */
  near: number;
  range: number;
  /** Metres above the ground, likewise. */
  low: number;
  tall: number;
  how: EmitOptions;
}

const FIREFLY_AREAS: readonly string[] = ["forest", "meadow", "lake"];

/** Where no sun falls through dusty air: under the earth, among graves, and where something else drifts by. */
const NO_DUST: ReadonlySet<string> = new Set([
  ...["graveyard", "icelair"],
  ...ofLands(({ light }) => (light.dust ? null : true)).map(([land]) => land),
]);

/** A speck that floats for three seconds. */
const SPECK: EmitOptions = { gravity: 0, life: 3, spread: 0, size: 0.05, size1: 0.05, fadeIn: true, drag: 0.995 };

const DRIFTING: readonly Drifting[] = [
  {
    // Spray that the wind carries over the beach.
    here: (_night, area) => area === "coast",
    ...{ rate: 5, color: 0xdfeaf0, near: 1, range: 13, low: 0.4, tall: 2.4 },
    how: { ...SPECK, speed: 1.1, up: 0.1, hdr: 1.2 },
  },
  {
    // Spores under the old trees, and motes of the fungi in the cave.
    here: (_night, area) => area === "brenhas",
    ...{ rate: 6, color: 0xd8d8a0, near: 2, range: 12, low: 0.3, tall: 2.6 },
    how: { ...SPECK, speed: 0.15, up: -0.04, life: 5, size: 0.07, hdr: 1.6 },
  },
  {
    here: (_night, area) => area === "grutas",
    ...{ rate: 4, color: 0x5fe0d0, near: 2, range: 10, low: 0.2, tall: 1.8 },
    how: { ...SPECK, speed: 0.12, up: 0.06, life: 5, hdr: 2.5 },
  },
  {
    // Chaff.
    here: (night, area) => !night && area === "varga",
    ...{ rate: 8, color: 0xffdf9a, near: 1, range: 14, low: 0.5, tall: 2 },
    how: { ...SPECK, speed: 1.6, up: 0.12, size: 0.06, hdr: 1.6 },
  },
  {
    // Midges over black water.
    here: (_night, area) => area === "swamp",
    ...{ rate: 7, color: 0x9a9a6a, near: 1, range: 10, low: 0.5, tall: 1.6 },
    how: { ...SPECK, speed: 0.7, up: 0, life: 2, hdr: 1.1 },
  },
  {
    // Red dust that runs along the canyon's floor.
    here: (_night, area) => area === "desfiladeiro",
    ...{ rate: 8, color: 0xd08058, near: 1, range: 13, low: 0.15, tall: 1.4 },
    how: { ...SPECK, speed: 1.5, up: 0.08, size: 0.07, size1: 0.1, hdr: 1.1 },
  },
  {
    // Ice glitters in the thin air of the peaks.
    here: (_night, area) => area === "ice" || area === "icelair",
    ...{ rate: 9, color: 0xdff4ff, near: 1, range: 12, low: 0.4, tall: 3 },
    how: { ...SPECK, speed: 0.25, up: -0.1, life: 2.2, size: 0.045, size1: 0.02, hdr: 2.6 },
  },
  {
    here: (night, area) => night && FIREFLY_AREAS.includes(area),
    ...{ rate: 8, color: 0xc8ff6a, near: 4, range: 18, low: 0.6, tall: 1.5 },
    how: { ...SPECK, speed: 0.6, up: 0.1, size: 0.12, size1: 0.1, hdr: 5 },
  },
  {
    here: (night, area) => !night && !NO_DUST.has(area),
    ...{ rate: 3, color: 0xfff0c0, near: 2, range: 12, low: 0.5, tall: 2 },
    how: { ...SPECK, speed: 0.2, up: 0.05, hdr: 1.5 },
  },
  {
    here: (_night, area) => area === "graveyard",
    ...{ rate: 10, color: 0x8a90a8, near: 0, range: 22, low: 0.4, tall: 0 },
    how: { ...SPECK, blend: "normal", speed: 0.3, up: 0.02, life: 6, size: 3, size1: 6, alpha: 0.18 },
  },
];

/** Along the streets, so to speak: |dx| + |dz|. */
const distance = (a: { x: number; z: number }, b: { x: number; z: number }): number =>
  Math.abs(a.x - b.x) + Math.abs(a.z - b.z);

function drift(fx: Effects, { near, range, low, tall, color, how }: Drifting, around: Point): void {
  const bearing = nativeRandom() * TAU;
  const far = near + range * nativeRandom();
  const x = around.x + Math.cos(bearing) * far;
  const z = around.z + Math.sin(bearing) * far;
  fx.emit(x, fx.world.heightAt(x, z) + low + tall * nativeRandom(), z, 1, color, how);
}

export const ambienceOps = fxOperations({
  /** Every frame, with the player's place. Each source gives about its rate of particles a second. */
  ambient(dt: number, position: Point, night: boolean, area: string): void {
    this.ambT += dt;
    if (this.ambT < TICK) return;
    const gathered = this.ambT;
    this.ambT = 0;
    const { fires = [], chimneys = [], cauldron } = this.world;
    for (const fire of fires) {
      if (distance(fire, position) > 60) continue;
      if (nativeRandom() < gathered * (fire.big ? 14 : 4))
        this.emit(fire.x, fire.y, fire.z, 1, 0xff7a2a, fire.big ? BIG_EMBER : EMBER);
      if ((fire.big || fire.smoke) && nativeRandom() < gathered * 6)
        this.emit(fire.x, fire.y + 2.5, fire.z, 1, 0x2a2622, night ? FIRE_SMOKE : FIRE_SMOKE_DAY);
    }
    for (const chimney of chimneys)
      if (distance(chimney, position) < 55 && nativeRandom() < gathered * 3)
        this.emit(chimney.x, chimney.y, chimney.z, 1, 0x5a5650, night ? CHIMNEY_SMOKE : CHIMNEY_SMOKE_DAY);
    if (cauldron && distance(cauldron, position) < 40 && nativeRandom() < gathered * 6)
      this.emit(cauldron.x, cauldron.y, cauldron.z, 1, 0x5dff5a, STEAM);
    for (const kind of DRIFTING)
      if (kind.here(night, area) && nativeRandom() < gathered * kind.rate) drift(this, kind, position);
  },
});
