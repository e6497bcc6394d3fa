import { BackSide, DoubleSide, FrontSide, type Material } from "three";
import { flagsOf } from "../flags";
import { BULK_REST, BULK_SIZE, FLATTENED } from "../geometry/bulk";
import { uEye, uFoe, uOcc } from "../uniforms";
import { addPatch, afterStep, isRebuildable, patchesOf } from "./patch";

/** A number as shader text: always with a decimal point. */
export const glslFloat = (value: number, digits = 3): string => value.toFixed(digits);

const KIND = "occlusion";

/** Metres from the camera: what comes nearer would fill the picture. */
const NEAREST = 2.6;
/** Metres above the ground: whoever is seen from there up is found at once. */
const BELT = 0.7;
/** Half as broad as he is, metres. */
const BROAD = 0.3;

/**
 * How a thing gives way to whoever stands behind it:
 * - "cave": walls under the earth have a round window, whose rim fades into the dark.
 * - All others go as a whole, with all that they carry, and only where they truly hide him or hang right before the camera:
 *   a "crown" without remains, of "wood" and a "wall" a clean low rest is left (`geometry/bulk.ts`). What is thin, or low,
 *   hides nobody and stays.
 */
export type Opening = "wall" | "cave" | "crown" | "wood";

/** What says of a thing whether it gives way: for its own shader, its shadow's, and that of hollows. */
const GIVES_WAY = /* glsl */ `
uniform vec3 uOcc;
uniform vec3 uFoe;
uniform vec3 uEye;
// Where the corner's thing stands, and its size; what of it hides somebody; which way it is long, how slim, and
// below 0 whether it is a solid wall.
attribute vec4 foot;
attribute vec4 bulk;
attribute vec4 turn;
// Whether the line from a place to the eye passes through a rounded block round the middle.
bool occHides( vec3 from, vec3 eye, vec3 reach ) {
	reach.xz += ${glslFloat(BROAD)};
	from /= reach;
	vec3 way = eye / reach - from;
	from += way * clamp( - dot( from, way ) / dot( way, way ), 0.0, 1.0 );
	from *= from;
	return dot( from, from ) < 1.0;
}
vec3 occSeen( vec3 place, vec3 middle ) {
	place -= middle;
	if ( turn.z > 0.0 ) place.xz = vec2( dot( place.xz, turn.xy ), dot( place.zx, vec2( turn.x, - turn.y ) ) );
	return place;
}
// The height above which it is gone.
float occRest() {
	vec4 size = bulk * ${BULK_SIZE};
	if ( size.y == 0.0 || uOcc.y < - 900.0 ) return 10000.0;
	vec4 at = vec4( foot.xyz, 1.0 );
	float high = foot.w * length( modelMatrix[ 1 ].xyz );
	float wide = foot.w * length( modelMatrix[ 0 ].xyz );
	#ifdef USE_INSTANCING
		at = instanceMatrix * at;
		high *= length( instanceMatrix[ 1 ].xyz );
		wide *= length( instanceMatrix[ 0 ].xyz );
	#endif
	at = modelMatrix * at;
	vec3 middle = at.xyz + vec3( 0.0, high * size.y * size.w, 0.0 );
	vec3 reach = vec3( wide * size.x, high * size.y * ( 1.0 - size.w ), wide * size.x );
	if ( turn.z > 0.0 ) reach.z *= turn.z;
	vec3 eye = occSeen( uEye, middle );
	// From the camera to the thing's side, or to its top.
	vec2 near = vec2( length( eye.xz ) - reach.x, max( 0.0, uEye.y - at.y - high * size.y ) );
	middle.y -= ${glslFloat(BELT)};
	bool gone = length( max( near, 0.0 ) ) < ${glslFloat(NEAREST)} || size.x > 0.0 && ( occHides( occSeen( uOcc, middle ), eye, reach )
		|| uFoe.y > - 900.0 && occHides( occSeen( uFoe, middle ), eye, reach ) );
	// Of what leaves nothing its root is gone as well: on a slope that lies bare.
	return gone ? at.y + ( size.z > 0.0 ? high * size.z : - 3.0 ) : 10000.0;
}
`;

/** Nobody sees what lies outside the picture. */
const ALL_GONE = "if ( occRest() < 9000.0 ) gl_Position = vec4( 0.0, 0.0, 2.0, 1.0 );";

/** From the middle of the cut to the corner. */
const REST = /* glsl */ `
vec4 occWorld = vec4( transformed, 1.0 );
vec4 occFoot = vec4( foot.xyz, 1.0 );
#ifdef USE_INSTANCING
	occWorld = instanceMatrix * occWorld;
	occFoot = instanceMatrix * occFoot;
#endif
occFoot = modelMatrix * occFoot;
occWorld = modelMatrix * occWorld;
float occCut = occRest();
#ifdef USE_COLOR_ALPHA
	bool occPressed = bulk.z > ${glslFloat((FLATTENED - 0.05) / BULK_REST)};
#else
	bool occPressed = turn.w < 0.0;
#endif
if ( occPressed && occWorld.y > occCut ) {
	// What lay over another thing still does.
	occWorld.y = occCut - 0.1 / ( 1.0 + 4.0 * ( occWorld.y - occCut ) );
	mvPosition = viewMatrix * occWorld;
	gl_Position = projectionMatrix * mvPosition;
}
vOcc = occWorld.xyz - vec3( occFoot.x, occCut, occFoot.z );
`;

/**
 * The cut is seen from within: it looks up, and shows the pale wood with its rings, or plain stone. Burnt wood is black
 * throughout.
 */
const CUT_FACE = /* glsl */ `
bool occCut = vOcc.y > - 100.0 && ! gl_FrontFacing;
if ( occCut ) {
	vec3 occUp = inverseTransformDirection( vViewPosition, viewMatrix );
	float occRing = length( vOcc.xz - occUp.xz * vOcc.y / occUp.y );
	vec3 occWood = vec3( 0.22, 0.14, 0.075 ) * ( 0.94 + 0.09 * sin( 80.0 * occRing ) );
	#ifdef USE_COLOR_ALPHA
		occWood *= smoothstep( 0.02, 0.09, vColor.g );
		diffuseColor.rgb = vColor.r > 1.1 * vColor.b ? occWood : 1.6 * diffuseColor.rgb;
	#else
		diffuseColor.rgb = occWood;
	#endif
}`;

/**
 * A building is hollow: one sees its walls from within, and the upper end of each, as thick as a wall is and of the same
 * rubble whatever covers it. The underside of a storey would hide the room.
 */
const WALL_END = /* glsl */ `
if ( vOcc.y > - 100.0 ) {
	#ifdef FLAT_SHADED
		float occUp = 0.0;
	#else
		float occUp = dot( vNormal, viewMatrix[ 1 ].xyz );
	#endif
	if ( ! gl_FrontFacing && occUp < - 0.7 ) discard;
	if ( abs( occUp ) < 0.7 && vOcc.y > ( gl_FrontFacing ? - 0.06 : - 0.6 ) ) diffuseColor.rgb = 0.35 * diffuseColor.rgb + vec3( 0.12, 0.108, 0.09 );
}`;

const WINDOW = /* glsl */ `
uniform vec3 uOcc;
uniform vec3 uFoe;
varying vec3 vOccPoint;
// Metres from a point to the window, as seen at the distance of who stands behind it; below 0 lies within.
float occWindow( vec3 place ) {
	vec3 sight = place + vec3( 0.0, 1.1, 0.0 ) - cameraPosition;
	vec3 toPoint = vOccPoint - cameraPosition;
	float t = dot( toPoint, sight ) / dot( sight, sight );
	float high = vOccPoint.y - place.y;
	// Low things hide nobody unless they stand right before him.
	float radius = 2.4 * ( 0.25 + 0.75 * smoothstep( 1.55, 1.7, high ) );
	// What stands beside him opens no farther than he reaches; what hangs before the camera would hide all round him.
	radius *= mix( 0.65, 1.0, smoothstep( 0.12, 0.34, 1.0 - t ) );
	float aside = distance( toPoint, sight * t ) / max( t, 0.02 ) - radius;
	return max( max( aside, 12.0 * ( t - 0.97 ) ), 0.6 - high );
}`;

/** What an opening adds to a shader, behind the library's steps of these names. */
interface Steps {
  readonly vertex: { readonly common: string; readonly project_vertex: string };
  readonly fragment: { readonly [step: string]: string };
}

const CUT_OFF: Steps = {
  vertex: { common: `${GIVES_WAY}varying vec3 vOcc;`, project_vertex: REST },
  fragment: {
    common: "varying vec3 vOcc;",
    clipping_planes_fragment: "if ( vOcc.y > 0.0 ) discard;",
    color_fragment: CUT_FACE,
    // Leaves and cloth have one side only: from behind, too, they are lit from above.
    normal_fragment_maps: "if ( ! gl_FrontFacing ) normal = viewMatrix[ 1 ].xyz;",
  },
};

const STEPS: Readonly<Record<Opening | "hull", Steps>> = {
  wall: {
    vertex: CUT_OFF.vertex,
    fragment: {
      common: "varying vec3 vOcc;",
      clipping_planes_fragment: "if ( vOcc.y > 0.0 ) discard;",
      color_fragment: WALL_END,
    },
  },
  hull: {
    vertex: CUT_OFF.vertex,
    fragment: {
      common: "varying vec3 vOcc;",
      clipping_planes_fragment: "if ( vOcc.y > 0.0 || vOcc.y < - 100.0 && ! gl_FrontFacing ) discard;",
      color_fragment: WALL_END,
    },
  },
  wood: CUT_OFF,
  crown: {
    vertex: { common: GIVES_WAY, project_vertex: ALL_GONE },
    fragment: {},
  },
  cave: {
    vertex: {
      common: "varying vec3 vOccPoint;",
      project_vertex: /* glsl */ `
vec4 occWorld = vec4( transformed, 1.0 );
#ifdef USE_INSTANCING
	occWorld = instanceMatrix * occWorld;
#endif
vOccPoint = ( modelMatrix * occWorld ).xyz;`,
    },
    fragment: {
      common: WINDOW,
      clipping_planes_fragment: /* glsl */ `
float occRim = occWindow( uOcc );
if ( uFoe.y > - 900.0 ) occRim = min( occRim, occWindow( uFoe ) );
if ( occRim < 0.0 ) discard;`,
      color_fragment: "diffuseColor.rgb *= smoothstep( -0.1, 0.9, occRim );",
    },
  },
};

/**
 * Opens whatever stands between the camera and the player, or his foe.
 * @param name part of the material's key.
 */
export function occlusionCutout<M extends Material>(material: M, name: string, opening: Opening = "wall"): M {
  // A clone brings its own cut-out along; cutting it out again only renames that.
  flagsOf(material).occPure = isRebuildable(material);
  // Of what has an outer side alone, the inner one is seen where it is cut open.
  const hull = opening === "wall" && (material.side === FrontSide || material.shadowSide === BackSide);
  if (hull) Object.assign(material, { side: DoubleSide, shadowSide: BackSide, forceSinglePass: true });
  const way = hull ? "hull" : opening;
  return addPatch(material, {
    kind: KIND,
    key: `occ${name}${opening === "wall" ? "" : opening}`,
    program: `occ${way}`,
    apply(shader) {
      Object.assign(shader.uniforms, { uOcc, uFoe, uEye });
      const { vertex, fragment } = STEPS[way];
      for (const [step, text] of Object.entries(vertex))
        shader.vertexShader = afterStep(shader.vertexShader, step, text);
      for (const [step, text] of Object.entries(fragment))
        shader.fragmentShader = afterStep(shader.fragmentShader, step, text);
    },
  });
}

/** What gives way throws no shadow either, and has no hollows: for the materials that draw these. */
export const shadeGives = <M extends Material>(material: M): M =>
  addPatch(material, {
    kind: "gives",
    key: "gives",
    apply(shader) {
      Object.assign(shader.uniforms, { uOcc, uFoe, uEye });
      shader.vertexShader = afterStep(shader.vertexShader, "common", GIVES_WAY);
      shader.vertexShader = afterStep(shader.vertexShader, "project_vertex", ALL_GONE);
    },
  });

/** The same for trees: where they are cut off one sees the wood within. */
export function cutTrunk<M extends Material>(material: M, name: string): M {
  material.side = DoubleSide;
  material.shadowSide = BackSide;
  return occlusionCutout(material, name, "wood");
}

/** Whether a material is of walls under the earth. */
export const isCave = (material: Material): boolean => patchesOf(material).some(({ program }) => program === "occcave");

/** Whether the cut-out is the material's only patch, so that the material can be rebuilt or merged. */
export const isOccPure = (material: Material): boolean => flagsOf(material).occPure === true;
