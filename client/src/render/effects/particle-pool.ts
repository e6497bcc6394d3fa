import {
  AdditiveBlending,
  type Blending,
  BufferAttribute,
  BufferGeometry,
  DynamicDrawUsage,
  Points,
  type Scene,
  ShaderMaterial,
  type Texture,
  Vector2,
} from "three";
import { glowOutput, nearerDepth } from "./glow";
import type { Particle } from "./types";

/** A phone's canvas, in pixels: the sizes are made for it. On taller ones particles grow along. */
const CANVAS_HEIGHT = 540;

/** Particles of a blow are born inside the struck body: the depth taken before them lets them show. */
const VERTEX = /* glsl */ `
attribute vec4 rgba;
attribute float size;
uniform float uScale;
uniform float uCanvas;
uniform vec2 uGap;
varying vec4 vColor;
void main() {
	vColor = rgba;
	vec4 seen = modelViewMatrix * vec4( position, 1.0 );
	vColor.a *= smoothstep( 1.5, 5.0, - seen.z ); // smoke must not blind whoever stands above a chimney
	gl_Position = projectionMatrix * seen;
	gl_PointSize = size * ( 420.0 / - seen.z ) * uScale * uCanvas;
${nearerDepth("seen", "( 0.45 + 0.22 * size )")}	float slot = float( gl_VertexID );
	if ( slot >= uGap.x && slot < uGap.y ) gl_Position = vec4( 2.0, 2.0, 2.0, 1.0 );
}`;

const FRAGMENT = /* glsl */ `
uniform sampler2D tMap;
varying vec4 vColor;
void main() {
	vec4 shape = texture2D( tMap, gl_PointCoord );
	vec4 color = vColor * shape;
	if ( color.a < 0.004 ) discard;
	#ifdef GLOWING
	// The middle of a spark is hotter than its rim: many of one colour would flow into a flat stain.
	float hottest = max( color.r, max( color.g, color.b ) );
	color.rgb += hottest * vec3( 0.25, 0.45, 0.12 ) * smoothstep( 0.35, 0.9, shape.a );
${glowOutput("color.rgb", "color.a")}	#else
	gl_FragColor = color;
	#endif
	#include <tonemapping_fragment>
	#include <colorspace_fragment>
}`;

const newParticle = (): Particle => ({
  life: 0,
  max: 0,
  x: 0,
  y: 0,
  z: 0,
  vx: 0,
  vy: 0,
  vz: 0,
  g: 0,
  drag: 1,
  r: 0,
  g2: 0,
  b: 0,
  a: 0,
  s0: 0,
  s1: 0,
  fadeIn: false,
});

interface Range {
  start: number;
  count: number;
}

/**
 * A ring of point particles in one draw call. Owns its geometry and material; the texture is the caller's.
 * Only the live part of the ring is simulated and uploaded, and nothing at all once the last particle died.
 */
export class ParticlePool {
  /** Slots. */
  max: number;
  pos: Float32Array;
  rgba: Float32Array;
  size: Float32Array;
  p: Particle[];
  /** The slot that `spawn` hands out next. */
  cur = 0;
  /** The live part of the ring: its first slot and its length. */
  lo = 0;
  count = 0;
  idle = true;
  /** Numbers uploaded by the last update. */
  sent = 0;
  /** The next update uploads everything. */
  all = false;
  points: Points<BufferGeometry, ShaderMaterial>;
  private readonly gap = new Vector2();
  private readonly attributes: BufferAttribute[];
  /** Two upload ranges for each attribute, used again every frame. */
  private readonly ranges: Range[][];

  constructor(scene: Scene, capacity: number, texture: Texture | null, blending: Blending, scale: number) {
    this.max = capacity;
    this.pos = new Float32Array(3 * capacity);
    this.rgba = new Float32Array(4 * capacity);
    this.size = new Float32Array(capacity);
    this.p = Array.from({ length: capacity }, newParticle);
    const position = new BufferAttribute(this.pos, 3);
    const rgba = new BufferAttribute(this.rgba, 4);
    const size = new BufferAttribute(this.size, 1);
    this.attributes = [position, rgba, size];
    for (const attribute of this.attributes) attribute.setUsage(DynamicDrawUsage);
    this.ranges = this.attributes.map(() => [
      { start: 0, count: 0 },
      { start: 0, count: 0 },
    ]);
    const geometry = new BufferGeometry();
    geometry.setAttribute("position", position);
    geometry.setAttribute("rgba", rgba);
    geometry.setAttribute("size", size);
    geometry.setDrawRange(0, 0);
    const material = new ShaderMaterial({
      name: blending === AdditiveBlending ? "glowing particles" : "smoke particles",
      uniforms: {
        tMap: { value: texture },
        uScale: { value: scale },
        uCanvas: { value: 1 },
        uGap: { value: this.gap },
      },
      defines: blending === AdditiveBlending ? { GLOWING: 1 } : {},
      vertexShader: VERTEX,
      fragmentShader: FRAGMENT,
      transparent: true,
      depthWrite: false,
      blending,
    });
    this.points = new Points(geometry, material);
    this.points.name = material.name;
    this.points.frustumCulled = false;
    this.points.matrixAutoUpdate = false;
    this.points.renderOrder = 6;
    this.points.visible = false;
    this.points.onBeforeRender = (renderer) => {
      const height = renderer.getRenderTarget()?.height ?? renderer.domElement.height;
      (material.uniforms.uCanvas as { value: number }).value = Math.max(1, height / CANVAS_HEIGHT);
    };
    scene.add(this.points);
  }

  /** The record of the next slot, for the caller to fill completely. A full ring gives up its oldest particle. */
  spawn(): Particle {
    const slot = this.p[this.cur]!;
    this.cur = (this.cur + 1) % this.max;
    if (this.count < this.max) this.count++;
    else this.lo = this.cur;
    this.idle = false;
    this.points.visible = true;
    return slot;
  }

  clear(): void {
    for (const particle of this.p) particle.life = 0;
    this.size.fill(0);
    this.rgba.fill(0);
    this.all = true;
    this.sent = 0;
    this.rest();
  }

  /** Moves the particles on by `dt` seconds. Drag works per update, not per second. */
  update(dt: number): void {
    if (this.idle) {
      this.sent = 0;
      return;
    }
    const firstLive = this.simulate(dt);
    this.upload();
    if (firstLive < 0) {
      this.rest();
      return;
    }
    this.lo = (this.lo + firstLive) % this.max;
    this.count -= firstLive;
    const end = this.lo + this.count;
    if (end <= this.max) {
      this.points.geometry.setDrawRange(this.lo, this.count);
      this.gap.set(0, 0);
    } else {
      // The whole ring is drawn. What lies between the ends may be old: it was not uploaded again.
      this.points.geometry.setDrawRange(0, this.max);
      this.gap.set(end - this.max, this.lo);
    }
  }

  private rest(): void {
    this.idle = true;
    this.points.visible = false;
    this.lo = this.cur;
    this.count = 0;
    this.points.geometry.setDrawRange(0, 0);
  }

  /** Answers how far into the live range its first living particle is; -1 when none lives. */
  private simulate(dt: number): number {
    const { p, pos, rgba, size, max, lo, count } = this;
    let firstLive = -1;
    for (let c = 0; c < count; c++) {
      const k = (lo + c) % max;
      const q = p[k]!;
      if (q.life <= 0) {
        if (size[k] !== 0) {
          size[k] = 0;
          rgba[4 * k + 3] = 0;
        }
        continue;
      }
      if (firstLive < 0) firstLive = c;
      q.life -= dt;
      q.vx *= q.drag;
      q.vy = q.vy * q.drag - q.g * dt;
      q.vz *= q.drag;
      q.x += q.vx * dt;
      q.y += q.vy * dt;
      q.z += q.vz * dt;
      const left = Math.max(0, q.life / q.max);
      const age = 1 - left;
      pos[3 * k] = q.x;
      pos[3 * k + 1] = q.y;
      pos[3 * k + 2] = q.z;
      rgba[4 * k] = q.r;
      rgba[4 * k + 1] = q.g2;
      rgba[4 * k + 2] = q.b;
      rgba[4 * k + 3] = (q.fadeIn ? Math.min(1, 5 * age) * left : left) * q.a;
      size[k] = q.s0 + (q.s1 - q.s0) * age;
    }
    return firstLive;
  }

  private upload(): void {
    const { attributes, ranges, all, max, lo, count } = this;
    const wrapped = lo + count - max;
    for (let i = 0; i < attributes.length; i++) {
      const attribute = attributes[i]!;
      const [head, tail] = ranges[i] as [Range, Range];
      const { itemSize } = attribute;
      attribute.clearUpdateRanges();
      if (!all) {
        head.start = lo * itemSize;
        head.count = (wrapped > 0 ? max - lo : count) * itemSize;
        attribute.updateRanges.push(head);
        if (wrapped > 0) {
          tail.start = 0;
          tail.count = wrapped * itemSize;
          attribute.updateRanges.push(tail);
        }
      }
      attribute.needsUpdate = true;
    }
    this.sent = (all ? max : count) * 8;
    this.all = false;
  }
}
