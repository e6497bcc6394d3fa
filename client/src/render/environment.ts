import {
  BackSide,
  BoxGeometry,
  CubeCamera,
  type DataTexture,
  EquirectangularReflectionMapping,
  FloatType,
  HalfFloatType,
  LinearMipmapLinearFilter,
  LinearSRGBColorSpace,
  Mesh,
  PMREMGenerator,
  Scene,
  ShaderMaterial,
  type Texture,
  UnsignedByteType,
  WebGLCubeRenderTarget,
  type WebGLRenderer,
} from "three";
import { arriving } from "../base/download";
import { hdrTargetsSupported } from "./hdr-targets";

const SKY_VERTEX = /* glsl */ `
varying vec3 vAt;
void main() {
	vAt = position;
	gl_Position = projectionMatrix * modelViewMatrix * vec4( position, 1.0 );
}`;

/** Looks at the sky as something does that is so rough: most rays near the mirrored one, each weighed by its slant. */
const SKY_FRAGMENT = /* glsl */ `
uniform float uRough;
varying vec3 vAt;

vec3 sky( vec3 d ) {
	vec3 c = mix( vec3( 0.32, 0.28, 0.24 ), vec3( 0.85, 0.82, 0.76 ), smoothstep( - 0.2, 0.05, d.y ) );
	c = mix( c, vec3( 0.45, 0.6, 0.8 ), smoothstep( 0.05, 0.7, d.y ) );
	return c + vec3( 1.6, 1.3, 0.9 ) * pow( max( dot( d, normalize( vec3( 0.5, 0.6, 0.3 ) ) ), 0.0 ), 64.0 );
}

void main() {
	vec3 middle = normalize( vAt );
	vec3 side = normalize( cross( middle, abs( middle.y ) < 0.9 ? vec3( 0.0, 1.0, 0.0 ) : vec3( 1.0, 0.0, 0.0 ) ) );
	vec3 other = cross( middle, side );
	float spread = pow( uRough, 4.0 );
	int rays = uRough > 0.0 ? 192 : 1;
	vec4 light = vec4( 0.0 );
	for ( int i = 0; i < rays; i ++ ) {
		float share = uRough > 0.0 ? ( float( i ) + 0.5 ) / float( rays ) : 0.0;
		// Square of the cosine between the surface and a facet that mirrors this ray.
		float facet = ( 1.0 - share ) / ( 1.0 + ( spread - 1.0 ) * share );
		float slant = 2.0 * facet - 1.0;
		if ( slant <= 0.0 ) continue;
		float turn = 2.39996 * float( i );
		vec3 ray = slant * middle + 2.0 * sqrt( facet * ( 1.0 - facet ) ) * ( cos( turn ) * side + sin( turn ) * other );
		light += slant * vec4( sky( ray ), 1.0 );
	}
	gl_FragColor = vec4( light.rgb / light.a, 1.0 );
}`;

/** The places where the library makes the targets of an environment map. */
interface FilterTargets {
  _allocateTarget(): WebGLCubeRenderTarget;
  _getSourceTarget(depthBuffer?: boolean): WebGLCubeRenderTarget;
}

/** Filters environment maps, into bytes where half floats cannot be drawn: such a map would stay black, and all metal with it. */
function environmentFilter(renderer: WebGLRenderer): PMREMGenerator {
  const filter = new PMREMGenerator(renderer);
  if (hdrTargetsSupported(renderer)) return filter;
  const targets = filter as unknown as FilterTargets;
  const { _allocateTarget, _getSourceTarget } = targets;
  const inBytes = (target: WebGLCubeRenderTarget): WebGLCubeRenderTarget => {
    target.texture.type = UnsignedByteType;
    return target;
  };
  targets._allocateTarget = () => inBytes(_allocateTarget.call(filter));
  targets._getSourceTarget = (depthBuffer) => inBytes(_getSourceTarget.call(filter, depthBuffer));
  return filter;
}

/** Sides of the environment map's levels, from a mirror's to that of the roughest things, as the library wants them. */
const SKY_SIZES = [256, 128, 64, 32, 16, 8];

/**
 * What shiny things mirror: brown ground, pale haze, blue sky and a warm sun. The library's own filter would first paint
 * that sky and then look at the painting, with a program for each step: this is on the way to the title.
 */
export function skyEnvironment(renderer: WebGLRenderer): Texture {
  const target = new WebGLCubeRenderTarget(SKY_SIZES[0], {
    type: hdrTargetsSupported(renderer) ? HalfFloatType : UnsignedByteType,
    colorSpace: LinearSRGBColorSpace,
    minFilter: LinearMipmapLinearFilter,
    depthBuffer: false,
  });
  const texture = Object.assign(target.texture, { name: "céu", isPMREMTexture: true });
  texture.mipmaps = SKY_SIZES.map((size) => ({ width: size, height: size })) as typeof texture.mipmaps;
  const rough = { value: 0 };
  const material = new ShaderMaterial({
    vertexShader: SKY_VERTEX,
    fragmentShader: SKY_FRAGMENT,
    uniforms: { uRough: rough },
    side: BackSide,
    depthTest: false,
    depthWrite: false,
    toneMapped: false,
  });
  const walls = new BoxGeometry(2, 2, 2);
  const scene = new Scene();
  scene.add(new Mesh(walls, material));
  const camera = new CubeCamera(0.1, 10, target);
  for (const [level, size] of SKY_SIZES.entries()) {
    rough.value = 1 - Math.sqrt(1 - level / (SKY_SIZES.length - 1));
    camera.activeMipmapLevel = level;
    target.viewport.set(0, 0, size, size);
    camera.update(renderer, scene);
  }
  walls.dispose();
  material.dispose();
  return texture;
}

/** No texel stays brighter than this, so the sun does not speckle everything rough. */
const BRIGHTEST = 6;

/**
 * Brings a panorama of RGBA floats to the wanted mean brightness, in place.
 * A panorama without any light has no such brightness: that is an error.
 */
export function normalisePanorama(data: Float32Array, target = 0.5): void {
  let sum = 0;
  for (let i = 0; i < data.length; i += 4) {
    const light = 0.2126 * data[i]! + 0.7152 * data[i + 1]! + 0.0722 * data[i + 2]!;
    if (light > BRIGHTEST) {
      for (let k = i; k < i + 3; k++) data[k] = (data[k]! * BRIGHTEST) / light;
    }
    sum += Math.min(light, BRIGHTEST);
  }
  const gain = target / (sum / (data.length / 4));
  if (!Number.isFinite(gain)) throw new Error("The sky panorama holds no light");
  for (let i = 0; i < data.length; i += 4) {
    for (let k = i; k < i + 3; k++) data[k] = data[k]! * gain;
  }
}

/** The environment map of a photographed sky. Fails when the image cannot be used; nothing is changed then. */
export async function loadHdriEnvironment(renderer: WebGLRenderer, url: string, target = 0.5): Promise<Texture> {
  const { HDRLoader } = await arriving(import("three/examples/jsm/loaders/HDRLoader.js"));
  const panorama: DataTexture = await arriving(new HDRLoader().setDataType(FloatType).loadAsync(url));
  const filter = environmentFilter(renderer);
  try {
    normalisePanorama(panorama.image.data as unknown as Float32Array, target);
    panorama.mapping = EquirectangularReflectionMapping;
    panorama.needsUpdate = true;
    return filter.fromEquirectangular(panorama).texture;
  } finally {
    filter.dispose();
    panorama.dispose();
  }
}
