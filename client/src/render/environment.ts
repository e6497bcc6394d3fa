import {
  BackSide,
  type DataTexture,
  EquirectangularReflectionMapping,
  FloatType,
  Mesh,
  PMREMGenerator,
  Scene,
  ShaderMaterial,
  SphereGeometry,
  type Texture,
  UnsignedByteType,
  type WebGLCubeRenderTarget,
  type WebGLRenderer,
} from "three";
import { hdrTargetsSupported } from "./hdr-targets";

const SKY_VERTEX = /* glsl */ `
varying vec3 vAt;
void main() {
	vAt = position;
	gl_Position = projectionMatrix * modelViewMatrix * vec4( position, 1.0 );
}`;

const SKY_FRAGMENT = /* glsl */ `
varying vec3 vAt;
void main() {
	vec3 d = normalize( vAt );
	vec3 c = mix( vec3( 0.32, 0.28, 0.24 ), vec3( 0.85, 0.82, 0.76 ), smoothstep( - 0.2, 0.05, d.y ) );
	c = mix( c, vec3( 0.45, 0.6, 0.8 ), smoothstep( 0.05, 0.7, d.y ) );
	c += vec3( 1.6, 1.3, 0.9 ) * pow( max( dot( d, normalize( vec3( 0.5, 0.6, 0.3 ) ) ), 0.0 ), 64.0 );
	gl_FragColor = vec4( c, 1.0 );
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

/** What shiny things mirror: brown ground, pale haze, blue sky and a warm sun. Made in a few milliseconds. */
export function skyEnvironment(renderer: WebGLRenderer): Texture {
  const sphere = new SphereGeometry(10, 32, 16);
  const material = new ShaderMaterial({
    vertexShader: SKY_VERTEX,
    fragmentShader: SKY_FRAGMENT,
    side: BackSide,
    depthWrite: false,
    toneMapped: false,
  });
  const scene = new Scene();
  scene.add(new Mesh(sphere, material));
  const filter = environmentFilter(renderer);
  try {
    return filter.fromScene(scene).texture;
  } finally {
    filter.dispose();
    sphere.dispose();
    material.dispose();
  }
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

/** The environment map of a photographed sky. Fails when the picture cannot be used; nothing is changed then. */
export async function loadHdriEnvironment(renderer: WebGLRenderer, url: string, target = 0.5): Promise<Texture> {
  const { HDRLoader } = await import("three/examples/jsm/loaders/HDRLoader.js");
  const panorama: DataTexture = await new HDRLoader().setDataType(FloatType).loadAsync(url);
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
