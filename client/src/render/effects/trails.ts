/*
 * Keeps weapon trails and round glows as short-lived entries and turns them into swarm data on
 * each update. `slash` and `flare` take an Object3D from a pool, or make one, and queue an entry
 * in `slashes` or `sprites`. `updateTrails` and `updateFlares` age those entries, give finished
 * objects back to the pool and write the others into `ribbons` or `flares`. `updateTrails` clears
 * and flushes its swarm itself, whereas `updateFlares` and `glowAt` only append, so both steps for
 * `flares` are left to the caller.
 */
import { type Color, type ColorRepresentation, Object3D, type Texture } from "three";
import type { Effects } from "./effects";
import { glowColor, glowEnd, nearerDepth } from "./glow";
import { fxOperations } from "./operations";
import { PLACE, PLACED, Swarm, swarmMaterial, writeFour, writePlace } from "./swarm";
import { ribbonGeometry, squareGeometry } from "./trail-shapes";
import type { Point, SlashOptions } from "./types";

/** Weapon trails and flares: short glows whose pieces are used again and again. */
export type TrailOps = typeof trailOps;

const PALE_STEEL = 0xfff0d0;

/** What of a recipe's gain is used: brighter glows would all be white. */
const TRAIL_GAIN = 0.45;
const FLARE_GAIN = 1.1;

/**
 * The arc is centred on the piece's own +z. A negative length flips only the coordinate handed on
 * for shading: at -2.2, the end at -1.1 radians gets 1 instead of 0, so the head runs the other
 * way over the same shape.
 */
const RIBBON_VERTEX = /* glsl */ `
attribute float aT;
attribute float aW;
${PLACED}
attribute vec4 tone;
attribute vec4 how; // inner and outer radius, length of the arc (below 0 when it sweeps back), and where the blade is
varying vec3 vAt;
varying vec4 vTone;
void main() {
	float angle = ( aT - 0.5 ) * abs( how.z );
	float radius = mix( how.x, how.y, aW );
	vAt = vec3( how.z < 0.0 ? 1.0 - aT : aT, aW, how.w );
	vTone = tone;
	vec4 seen = viewMatrix * placed( vec3( sin( angle ) * radius, 0.0, cos( angle ) * radius ) );
	gl_Position = projectionMatrix * seen;
${nearerDepth("seen", "0.8")}}`;

/** The glow hangs behind the blade. */
const RIBBON_FRAGMENT = /* glsl */ `
varying vec3 vAt;
varying vec4 vTone;
void main() {
	float w = clamp( vAt.y, 0.0, 1.0 );
	float head = vAt.z;
	float tail = smoothstep( head - 0.7, head, vAt.x ) * ( 1.0 - smoothstep( head, head + 0.04, vAt.x ) );
	float edge = pow( w, 1.6 ) * ( 1.0 - smoothstep( 0.9, 1.0, w ) ) + 0.12 * w;
	float alpha = tail * edge * vTone.a;
	if ( alpha < 0.003 ) discard;
	vec3 color = vTone.rgb * ( 0.55 + 1.1 * w * tail );
${glowEnd("color", "alpha", 0.75)}`;

/**
 * The order of these names fixes the offsets in `updateTrails`: the place fills the first 12
 * floats, `tone` starts at 12 and `how` at 16.
 */
export const ribbonSwarm = (parent: Object3D): Swarm =>
  new Swarm(
    parent,
    ribbonGeometry(),
    swarmMaterial("weapon trails", RIBBON_VERTEX, RIBBON_FRAGMENT),
    [...PLACE, "tone", "how"],
    7,
  );

/**
 * The corners are added after the view transform, so the square faces the camera and `how.x` turns
 * it in the screen's plane.
 */
const FLARE_VERTEX = /* glsl */ `
attribute vec4 spot; // place and size
attribute vec4 tone;
attribute vec4 how; // turn
varying vec2 vAt;
varying vec4 vTone;
void main() {
	vAt = uv;
	vTone = tone;
	vec4 seen = viewMatrix * vec4( spot.xyz, 1.0 );
	float s = sin( how.x );
	float c = cos( how.x );
	seen.xy += mat2( c, s, - s, c ) * position.xy * spot.w;
	gl_Position = projectionMatrix * seen;
${nearerDepth("seen", "0.45 * spot.w")}}`;

/** Thinner toward the rim: strong colours would otherwise end in a visible disc. */
const FLARE_FRAGMENT = /* glsl */ `
uniform sampler2D tGlow;
varying vec2 vAt;
varying vec4 vTone;
void main() {
	vec4 glow = texture2D( tGlow, vAt );
	float alpha = glow.a * glow.a * vTone.a;
	if ( alpha < 0.003 ) discard;
	vec3 color = vTone.rgb * glow.rgb;
${glowEnd("color", "alpha", 0.3)}`;

export const flareSwarm = (parent: Object3D, glow: Texture | null): Swarm =>
  new Swarm(
    parent,
    squareGeometry(),
    swarmMaterial("flares", FLARE_VERTEX, FLARE_FRAGMENT, { tGlow: { value: glow } }),
    ["spot", "tone", "how"],
    8,
  );

export const trailOps = fxOperations({
  /** The trail of a weapon that sweeps before somebody who looks along `yaw`. */
  slash(x: number, y: number, z: number, yaw: number, options: SlashOptions = {}): void {
    const { r = 1.6, len = 2.2, w = 0.55, rev = false, color = PALE_STEEL, hdr = 2.6, h = 1.1 } = options;
    const { yawOff = 0, tilt = 0, delay = 0, dur = 0.24 } = options;
    const mesh = this.pool.slash.pop() ?? new Object3D();
    mesh.position.set(x, y + h, z);
    mesh.rotation.set(0, yaw + yawOff, tilt, "YXZ");
    // `updateTrails` copies `mesh.matrix`, and the object is in no scene that would refresh it.
    mesh.updateMatrix();
    // A band wider than its radius stops short of the centre: r 0.5 with w 0.55 gives 0.05, not
    // -0.05.
    const inner = Math.max(0.05, r - w);
    const tone = glowColor(color, hdr * TRAIL_GAIN);
    // Time starts below zero by the delay, and `updateTrails` draws nothing until it reaches 0.
    this.slashes.push({ mesh, color: tone, inner, outer: r, arc: rev ? -len : len, t: -delay, dur });
    if (!delay) this.flashLight(x + Math.sin(yaw) * 0.7 * r, y + 1.2, z + Math.cos(yaw) * 0.7 * r, color, 12);
  },

  /** A glow that flares up and is gone. */
  flare(x: number, y: number, z: number, color: ColorRepresentation, size = 1.4, dur = 0.18): void {
    const sprite = this.pool.flare.pop() ?? new Object3D();
    sprite.position.set(x, y, z);
    this.sprites.push({ sprite, color: glowColor(color, FLARE_GAIN), t: 0, dur, size });
  },
});

export function updateTrails(fx: Effects, dt: number): void {
  const { slashes, ribbons } = fx;
  ribbons.clear();
  // Runs backwards, so that removing an entry does not make the loop skip the next one.
  for (let i = slashes.length - 1; i >= 0; i--) {
    const trail = slashes[i]!;
    trail.t += dt;
    const s = trail.t / trail.dur;
    if (s < 0) continue;
    if (s >= 1) {
      fx.pool.slash.push(trail.mesh);
      slashes.splice(i, 1);
      continue;
    }
    const { mesh, color, inner, outer, arc } = trail;
    const at = ribbons.next();
    writePlace(ribbons.data, at, mesh.matrix);
    // Full strength until s = 0.55, when the head is almost at the end (0.96), then a linear fade:
    // 0.5 at s = 0.775.
    writeFour(ribbons.data, at + 12, color.r, color.g, color.b, 1 - Math.max(0, (s - 0.55) / 0.45));
    // The tail is 0.7 long, so at s = 1 the head is at 1.75 and the tail's last point at 1.05,
    // just off the ribbon.
    writeFour(ribbons.data, at + 16, inner, outer, arc, 1.75 * s); // past the end, so that the tail leaves too
  }
  ribbons.flush();
}

/** Writes one round glow; the flares and the halos of shots share a draw call. */
export function glowAt(
  fx: Effects,
  { x, y, z }: Point,
  size: number,
  { r, g, b }: Color,
  alpha: number,
  turn = 0,
): void {
  const { flares } = fx;
  const at = flares.next();
  writeFour(flares.data, at, x, y, z, size);
  writeFour(flares.data, at + 4, r, g, b, alpha);
  writeFour(flares.data, at + 8, turn, 0, 0, 0);
}

export function updateFlares(fx: Effects, dt: number): void {
  for (let i = fx.sprites.length - 1; i >= 0; i--) {
    const flare = fx.sprites[i]!;
    flare.t += dt;
    const s = flare.t / flare.dur;
    if (s >= 1) {
      fx.pool.flare.push(flare.sprite);
      fx.sprites.splice(i, 1);
      continue;
    }
    // Grows quickly at first while it fades evenly: a quarter through, it has 65 % of its size and
    // 75 % of its alpha.
    glowAt(fx, flare.sprite.position, flare.size * (0.3 + 0.7 * Math.sqrt(s)), flare.color, 1 - s);
  }
}
