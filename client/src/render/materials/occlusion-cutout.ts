import { BackSide, DoubleSide, type Material } from "three";
import { flagsOf } from "../flags";
import { uFoe, uOcc } from "../uniforms";
import { addPatch, afterStep, isRebuildable, patchesOf } from "./patch";

/** A number as shader text: always with a decimal point. */
export const glslFloat = (value: number, digits = 3): string => value.toFixed(digits);

const KIND = "occlusion";

/**
 * A number from 0 to 1 for each dot of the picture, in an even pattern without grain: neighbours differ, so that what
 * dissolves by it looks like half a tone.
 */
export const DITHER = "fract( 52.9829189 * fract( dot( floor( gl_FragCoord.xy ), vec2( 0.06711056, 0.00583715 ) ) ) )";

/**
 * How a thing gives way to whoever stands behind it:
 * - "wall", and every roof: one round window for all that lies behind each other, as in a drawing that is cut open.
 * - "cave": the same under the earth, where the rim fades into the dark.
 * - "crown": leaves part round him.
 * - "wood": trunks and posts are thin. They stay whole; one that stands right before him is cut off in a clean line, with
 *   all that it carries.
 */
export type Opening = "wall" | "cave" | "crown" | "wood";

const VERTEX = /* glsl */ `
vec4 occWorld = vec4( transformed, 1.0 );
vec4 occFoot = vec4( foot.xyz, 1.0 );
float occTall = foot.w;
#ifdef USE_BATCHING
	occWorld = batchingMatrix * occWorld;
#endif
#ifdef USE_INSTANCING
	occWorld = instanceMatrix * occWorld;
	occFoot = instanceMatrix * occFoot;
	occTall *= length( instanceMatrix[ 1 ].xyz );
#endif
vOccPoint = ( modelMatrix * occWorld ).xyz;
vOccFoot = vec4( ( modelMatrix * occFoot ).xyz, occTall );
`;

const HEAD = /* glsl */ `
uniform vec3 uOcc;
uniform vec3 uFoe;
varying vec3 vOccPoint;
varying vec4 vOccFoot;
`;

/**
 * Metres from a point to the window in a wall, as seen at the distance of who stands behind it; below 0 lies within.
 * What stands beside him opens only `beside` times as far.
 */
const window = (radius: number, beside = 1, before = "smoothstep( 0.12, 0.34, 1.0 - t )"): string => /* glsl */ `
float occWindow( vec3 place ) {
	vec3 sight = place + vec3( 0.0, 1.1, 0.0 ) - cameraPosition;
	vec3 toPoint = vOccPoint - cameraPosition;
	float t = dot( toPoint, sight ) / dot( sight, sight );
	float high = vOccPoint.y - place.y;
	// Low things hide nobody unless they stand right before him: barrels beside the way stay whole, and of a house one
	// sees the room.
	float radius = ${glslFloat(radius)} * ( 0.25 + 0.75 * smoothstep( 1.55, 1.7, high ) );
	// What stands beside him opens no farther than he reaches; what hangs before the camera would hide all round him.
	radius *= mix( ${glslFloat(beside)}, 1.0, ${before} );
	float aside = distance( toPoint, sight * t ) / max( t, 0.02 ) - radius;
	return max( max( aside, 12.0 * ( t - 0.97 ) ), 0.6 - high );
}`;

/**
 * The same for whatever belongs to a tree, by the tree's own foot: where that stands before somebody, all goes that rises
 * above the line from the camera to his feet.
 */
const FELLED = /* glsl */ `
float occFelled( vec3 place ) {
	vec3 back = cameraPosition - place;
	float t = ( vOccFoot.z - place.z ) / max( back.z, 0.5 );
	if ( t < 0.0 || t > 1.0 || dot( vOccFoot.xz, vOccFoot.xz ) < 0.01 ) return 1.0;
	float aside = abs( vOccFoot.x - place.x - t * back.x ) - 0.62 + 0.4 * t;
	return max( vOccFoot.y + 1.4, place.y + t * back.y - 0.35 ) + 40.0 * max( aside, 0.0 ) - vOccPoint.y;
}`;

/**
 * The same for a bough that reaches over from elsewhere: the gap is no wider than a body. A trunk that stands beside him
 * stays whole: a bite out of it would be stranger than an arm behind it.
 */
const BODY = /* glsl */ `
float occBody( vec3 place ) {
	if ( dot( vOccFoot.xz, vOccFoot.xz ) > 0.01 && distance( vOccPoint.xz, vOccFoot.xz ) < 0.8 ) return 1.0;
	vec3 back = cameraPosition - place;
	float t = ( vOccPoint.z - place.z ) / max( back.z, 0.5 );
	// Where the line of sight through the point passes him.
	vec2 passes = ( vOccPoint.xy - place.xy - t * back.xy ) / max( 1.0 - t, 0.02 );
	return t > 0.01 && t < 0.98 ? length( ( passes - vec2( 0.0, 1.0 ) ) * vec2( 1.0, 0.6 ) ) - 0.6 : 1.0;
}`;

/**
 * What rises past the camera would cross the picture as a black bar. Of what is known to be tall (the foot's fourth
 * number) a stump is left, of all else what lies far enough away.
 */
const NEAR = /* glsl */ `
float occNear( vec3 place ) {
	float reach = min( 6.2, 0.5 * distance( place, cameraPosition ) );
	if ( vOccFoot.w < 6.0 ) return distance( vOccPoint, cameraPosition ) - reach;
	return vOccFoot.y + 1.5 + 40.0 * max( distance( vOccFoot.xz, cameraPosition.xz ) - 0.9 * reach, 0.0 ) - vOccPoint.y;
}`;

/**
 * Trees with needles, whose height is given as less than 0, are boughs from head to foot, and a piece of one looks like
 * nothing at all. One that hides somebody, or reaches up to the camera, goes as a whole. Where he stands under its boughs,
 * before the trunk, the lower ones are gone.
 */
const needles = (leaves: boolean): string => /* glsl */ `
float occNeedles( vec3 place ) {
	float tall = - vOccFoot.w;
	if ( tall < 1.5 ) return 1.0;
	vec3 back = cameraPosition - place;
	vec2 off = vOccFoot.xz - place.xz;
	float t = clamp( off.y / max( back.z, 0.5 ), 0.0, 1.0 );
	float sight = place.y + 0.4 + t * ( back.y - 0.4 ) - vOccFoot.y;
	float hides = max( distance( off, t * back.xz ) - 0.5 - 0.36 * max( tall - sight, 0.0 ), sight - tall );
	if ( off.y < 0.0 ) hides = 1.0;
	float reach = min( 6.2, 0.5 * length( back ) );
	hides = min( hides, distance( cameraPosition, vOccFoot.xyz + vec3( 0.0, tall, 0.0 ) ) - reach );
	float rest = vOccFoot.y + ${leaves ? "- 2.0" : "0.08 * tall + 0.12"} + 40.0 * max( hides, 0.0 ) - vOccPoint.y;
	${
    leaves
      ? `if ( off.y < 0.0 ) {
		float under = 0.36 * tall + 0.4;
		rest = min( rest, vOccPoint.y - vOccFoot.y - 0.34 * tall * smoothstep( under + 0.6, under, length( off ) ) );
	}`
      : ""
  }
	return rest;
}`;

const edge = (...shapes: readonly string[]): string =>
  `\nfloat occEdge( vec3 place ) { return ${shapes.reduce((a, b) => `min( ${a}, ${b} )`)}; }`;

/** The same, but for trees with needles. */
const treeEdge = (leaves: boolean, ...shapes: readonly string[]): string =>
  needles(leaves) + edge(...shapes).replace("return", "if ( vOccFoot.w < 0.0 ) return occNeedles( place ); return");

const SHAPES: Readonly<Record<Opening, string>> = {
  // The camera stands in the south: a house beside him stays whole, however high its roof.
  wall: window(3.3, 0.24, "smoothstep( 1.0, 2.4, vOccPoint.z - place.z )") + edge("occWindow( place )"),
  cave: window(2.4, 0.65) + edge("occWindow( place )"),
  crown: window(2.3) + FELLED + treeEdge(true, "occWindow( place )", "occFelled( place )"),
  wood: BODY + FELLED + NEAR + treeEdge(false, "occBody( place )", "occFelled( place )", "occNear( place )"),
};

const CUT = /* glsl */ `
float occRim = occEdge( uOcc );
if ( uFoe.y > - 900.0 ) occRim = min( occRim, occEdge( uFoe ) );
`;

const LIMITS: Readonly<Record<Opening, string>> = {
  wall: "if ( occRim < 0.0 ) discard;",
  cave: "if ( occRim < 0.0 ) discard;",
  // Leaves have no edge of their own: half a tone leads into the window.
  crown: `if ( occRim < 0.3 * ${DITHER} ) discard;`,
  wood: "if ( occRim < 0.0 ) discard;",
};

/**
 * A thin dark line round the window, not so dark that what is left of a beam looks burnt, and the cut through wood, which
 * one sees from within.
 */
const DRAWN: Readonly<Record<Opening, string>> = {
  wall: /* glsl */ `
diffuseColor.rgb *= mix( 0.42, 1.0, smoothstep( 0.03, 0.09, occRim ) );
// A roof before the camera is a dark frame, too.
if ( uOcc.y > - 900.0 )
	diffuseColor.rgb *= mix( vec3( 0.42, 0.47, 0.56 ), vec3( 1.0 ),
		smoothstep( 0.5, 0.94, length( vViewPosition ) / distance( cameraPosition, uOcc ) ) );`,
  cave: "diffuseColor.rgb *= smoothstep( -0.1, 0.9, occRim );",
  // A crown right before the camera is a dark frame, and not the brightest thing in the picture.
  crown: /* glsl */ `
if ( uOcc.y > - 900.0 )
	diffuseColor.rgb *= mix( vec3( 0.36, 0.42, 0.5 ), vec3( 1.0 ),
		smoothstep( 0.4, 1.0, length( vViewPosition ) / distance( cameraPosition, uOcc ) ) );`,
  wood: /* glsl */ `
#ifdef FLAT_SHADED
	bool occWhole = gl_FrontFacing;
#else
	// Leaves, strands and cloth have one side only: it is the same from behind.
	bool occWhole = gl_FrontFacing || dot( normalize( vNormal ), normalize( vViewPosition ) ) > 0.12;
#endif
if ( occWhole ) diffuseColor.rgb *= mix( 0.3, 1.0, smoothstep( 0.02, 0.06, occRim ) );
else if ( occRim > 1.8 ) discard;
else {
	// Burnt wood is burnt through.
	vec3 occInner = min( vec3( 0.1, 0.072, 0.046 ), 1.5 * diffuseColor.rgb + 0.004 );
	#ifdef USE_COLOR_ALPHA
		// Stones are there, too: what is not as high as a tree is inside as it is outside.
		if ( vOccFoot.w < 6.0 ) occInner = 0.6 * diffuseColor.rgb;
	#endif
	diffuseColor.rgb = occInner;
}`,
};

/**
 * Opens whatever stands between the camera and the player, or his foe.
 * @param name part of the material's key.
 */
export function occlusionCutout<M extends Material>(material: M, name: string, opening: Opening = "wall"): M {
  // A clone brings its own cut-out along; cutting it out again only renames that.
  flagsOf(material).occPure = isRebuildable(material);
  return addPatch(material, {
    kind: KIND,
    key: `occ${name}${opening === "wall" ? "" : opening}`,
    program: `occ${opening}`,
    apply(shader) {
      shader.uniforms["uOcc"] = uOcc;
      shader.uniforms["uFoe"] = uFoe;
      shader.vertexShader = afterStep(
        shader.vertexShader,
        "common",
        "attribute vec4 foot;\nvarying vec3 vOccPoint;\nvarying vec4 vOccFoot;",
      );
      shader.vertexShader = afterStep(shader.vertexShader, "project_vertex", VERTEX);
      shader.fragmentShader = afterStep(shader.fragmentShader, "common", HEAD + SHAPES[opening]);
      shader.fragmentShader = afterStep(
        shader.fragmentShader,
        "clipping_planes_fragment",
        `${CUT}\n${LIMITS[opening]}`,
      );
      shader.fragmentShader = afterStep(shader.fragmentShader, "color_fragment", DRAWN[opening]);
      // The cut looks up, whatever wall of the hollow shape one sees there.
      if (opening === "wood")
        shader.fragmentShader = afterStep(
          shader.fragmentShader,
          "normal_fragment_maps",
          "if ( ! gl_FrontFacing ) normal = viewMatrix[ 1 ].xyz;",
        );
    },
  });
}

/** The same for trees: where they are cut off one sees the wood within. */
export function cutTrunk<M extends Material>(material: M, name: string): M {
  material.side = DoubleSide;
  material.shadowSide = BackSide;
  return occlusionCutout(material, name, "wood");
}

const ROOTED = ["occwood", "occcrown"];

/** Whether a material is of trees. Where they are merged, each corner says in its "foot" where its tree stands. */
export const isRooted = (material: Material): boolean =>
  patchesOf(material).some(({ program = "" }) => ROOTED.includes(program));

/** Whether the cut-out is the material's only patch, so that the material can be rebuilt or merged. */
export const isOccPure = (material: Material): boolean => flagsOf(material).occPure === true;
