import { type IUniform, type Object3D, PlaneGeometry, type Texture } from "three";
import { type CanvasPainter, canvasTexture, paintCanvas, paintScorch } from "../textures/texture-kinds";
import { glowEnd, nearerDepth } from "./glow";
import { PIECE_CELLS } from "./ground";
import { paintBloodSplat, paintCracks, paintRuneCircle } from "./painters";
import { Swarm, swarmMaterial } from "./swarm";

/** What lies on the ground, in one draw call: marks, signs, warnings and rings. */

/** How a piece is drawn; the rest of `how` depends on it. */
export const SHAPE = {
  /** A texture that covers: how.y its place in the atlas. */
  mark: 0,
  /** A texture that glows: likewise. */
  sign: 1,
  /** A ring that runs outward: how.y how far it is, how.z its width. */
  shock: 2,
  /** A circle that fills: how.y how far. */
  warning: 3,
  /** Embers at the rim of burning ground: how.y seconds. */
  embers: 4,
} as const;

/** Places in the atlas, two by two. */
export const PICTURE = { runes: 0, cracks: 1, scorch: 2, blood: 3 } as const;
const CELL = 256;

const VERTEX = /* glsl */ `
uniform sampler2D tRises;
attribute vec4 spot; // its middle and half its width
attribute vec4 tone;
attribute vec4 how; // its shape, two details, how far it is turned
varying vec2 vAt;
varying vec4 vTone;
varying vec4 vHow;
void main() {
	float s = sin( how.w );
	float c = cos( how.w );
	vAt = mat2( c, s, -s, c ) * vec2( position.x, -position.z );
	// Pictures grow and shrink on ground that was asked only once.
	if ( how.x < 1.5 ) vAt /= max( how.z, 0.01 );
	vTone = tone;
	vHow = how;
	float rise = texelFetch( tRises, ivec2( gl_VertexID, gl_InstanceID ), 0 ).r;
	vec4 seen = viewMatrix * vec4( spot.xyz + vec3( position.x * spot.w, rise, position.z * spot.w ), 1.0 );
	gl_Position = projectionMatrix * seen;
	// The drawn ground is coarser than its heights, and paving lies a little above them. No bump may hide a warning.
	float lead = how.x > 2.5 && how.x < 3.5 ? 0.3 : 0.12;
${nearerDepth("seen", "lead")}}`;

const FRAGMENT = /* glsl */ `
uniform sampler2D tMarks;
varying vec2 vAt;
varying vec4 vTone;
varying vec4 vHow;
void main() {
	if ( max( abs( vAt.x ), abs( vAt.y ) ) > 1.0 ) discard;
	float d = length( vAt );
	vec3 color = vTone.rgb;
	float alpha = 0.0;
	float cover = 0.55;
	// What all vertices agree on may be interpolated to a hair less: bars of another texture would run through this one.
	float place = floor( vHow.y + 0.5 );
	vec2 cell = vec2( mod( place, 2.0 ), floor( place / 2.0 ) );
	vec4 picture = texture2D( tMarks, ( cell + clamp( vAt * 0.5 + 0.5, 0.01, 0.99 ) ) * 0.5 );
	if ( vHow.x < 0.5 ) {
		color *= picture.rgb;
		alpha = picture.a;
		cover = 1.0;
	} else if ( vHow.x < 1.5 ) {
		alpha = picture.a;
		cover = 0.6;
	} else if ( vHow.x < 2.5 ) {
		float k = vHow.y;
		float radius = mix( 0.12, 1.0, k );
		// However wide, it is a ring from the beginning, and never a disc.
		float width = min( vHow.z * ( 1.0 - 0.55 * k ), 0.55 * radius );
		float band = smoothstep( radius - width, radius, d ) * ( 1.0 - smoothstep( radius, radius + 0.03, d ) );
		float core = ( 1.0 - smoothstep( 0.0, radius, d ) ) * 0.07 * ( 1.0 - k );
		alpha = ( band + core ) * ( 1.0 - k * k );
	} else if ( vHow.x < 3.5 ) {
		float rim = smoothstep( 0.9, 0.94, d ) * ( 1.0 - smoothstep( 0.97, 1.0, d ) );
		float filled = 1.0 - smoothstep( vHow.y - 0.02, vHow.y, d );
		float front = smoothstep( vHow.y - 0.14, vHow.y, d ) * filled;
		alpha = max( rim, filled * 0.13 + front * 0.2 );
	} else {
		float angle = atan( vAt.y, vAt.x );
		float lick = 0.5 + 0.5 * sin( angle * 17.0 + vHow.y * 5.0 ) * sin( angle * 9.0 - vHow.y * 3.4 );
		float rim = smoothstep( 0.74 - 0.1 * lick, 0.96, d ) * ( 1.0 - smoothstep( 0.96, 1.0, d ) );
		alpha = rim * ( 0.45 + 0.55 * lick ) + 0.05 * ( 1.0 - smoothstep( 0.7, 1.0, d ) );
	}
	alpha *= vTone.a;
	if ( alpha < 0.003 ) discard;
${glowEnd("color", "alpha", "cover")}`;

const PAINTERS: Readonly<Record<keyof typeof PICTURE, CanvasPainter>> = {
  runes: paintRuneCircle,
  cracks: paintCracks,
  scorch: paintScorch,
  blood: paintBloodSplat,
};

function paintMarks(context: CanvasRenderingContext2D): void {
  for (const [name, painter] of Object.entries(PAINTERS)) {
    const place = PICTURE[name as keyof typeof PICTURE];
    const picture = paintCanvas(CELL, painter);
    // The canvas begins at its top, the texture at its foot.
    if (picture) context.drawImage(picture, (place % 2) * CELL, (1 - (place >> 1)) * CELL);
  }
}

/** All marks in one atlas. Null where nothing can be painted. The title shows none: they are painted behind it. */
export function marksAtlas(): Texture | null {
  const texture: Texture | null = canvasTexture(2 * CELL, (context) => {
    const paint = (): void => {
      paintMarks(context);
      if (texture) texture.needsUpdate = true;
    };
    requestAnimationFrame(() => setTimeout(paint, 300));
  });
  return texture;
}

/** `rises` tells how the ground runs under each piece. */
export function groundSwarm(parent: Object3D, marks: Texture | null, rises: IUniform<Texture>): Swarm {
  const material = swarmMaterial("ground effects", VERTEX, FRAGMENT, { tMarks: { value: marks }, tRises: rises });
  const square = new PlaneGeometry(2, 2, PIECE_CELLS, PIECE_CELLS).rotateX(-Math.PI / 2);
  return new Swarm(parent, square, material, ["spot", "tone", "how"], 3);
}
