/** The light that lamps, fires and shrines throw round them: lamps that flicker, and pictures laid over the ground. */
import {
  type BufferGeometry,
  type Color,
  CustomBlending,
  DstColorFactor,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  OneFactor,
  PlaneGeometry,
  type Texture,
} from "three";
import { flagsOf } from "../render/flags";
import { virtualLight } from "../render/light-pool";
import { addPatch, afterStep, replaceStep } from "../render/materials/patch";
import { waterLight } from "../render/uniforms";
import { terrainAt } from "./terrain/space";
import type { GroundPoint, World, WorldPoint } from "./types";

/** A light that flickers like all fires of the world. Worlds of the tests may be without lights and textures. */
export function fireLight(
  { lightPool, lights }: Partial<Pick<World, "lightPool" | "lights">>,
  { x, y, z }: WorldPoint,
  color: number,
  intensity: number,
  distance: number,
): void {
  const light = virtualLight(color, intensity, distance, 2, { flick: Math.random() * 10 });
  light.position.set(x, y, z);
  lightPool?.add(light);
  lights?.push(light);
}

/** Metres above the ground. */
const LIFT = 0.06;

/** A square that follows the ground, centred on a point. */
export function groundGlow(
  x: number,
  z: number,
  radius: number,
  heightAt: (x: number, z: number) => number,
): BufferGeometry {
  const segments = Math.max(2, Math.min(8, Math.round(radius)));
  const out = new PlaneGeometry(2 * radius, 2 * radius, segments, segments);
  out.rotateX(-Math.PI / 2);
  const position = out.getAttribute("position");
  for (let i = 0; i < position.count; i++) {
    const px = x + position.getX(i);
    const pz = z + position.getZ(i);
    position.setXYZ(i, px, heightAt(px, pz) + LIFT, pz);
  }
  return out;
}

/**
 * Daylight drowns a lamp's light, and haze swallows it, where the library would give it the colour of the haze.
 * Straight on the canvas a colour holds less than the light it stands for, and nothing may exceed white.
 */
const FADE = /* glsl */ `
float glowDay = smoothstep( 0.25, 0.9, uDaylight );
#ifdef TONE_MAPPING
	gl_FragColor.rgb *= gl_FragColor.rgb * gl_FragColor.a * ( 1.4 - 1.4 * glowDay );
#else
	gl_FragColor.rgb = pow( gl_FragColor.rgb, vec3( 0.7 ) ) * gl_FragColor.a * ( 5.0 - 5.0 * glowDay );
#endif
#ifdef USE_FOG
	gl_FragColor.rgb *= 1.0 - smoothstep( fogNear, fogFar, vFogDepth );
#endif
`;

/**
 * Brightens the ground by the ground's own colour, as light does; plainly added light would hide the paving.
 */
export function glowDecalMaterial(map: Texture, color = 0xffffff): MeshBasicMaterial {
  const material = new MeshBasicMaterial({
    name: "pool",
    map,
    color,
    transparent: true,
    blending: CustomBlending,
    blendSrc: DstColorFactor,
    blendDst: OneFactor,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
  });
  flagsOf(material).noShadow = true;
  return addPatch(material, {
    kind: "glow",
    key: "groundGlow",
    apply(shader) {
      // The sky tells the waters how bright the day is.
      shader.uniforms["uDaylight"] = waterLight.uLight;
      shader.fragmentShader = afterStep(shader.fragmentShader, "common", "uniform float uDaylight;");
      shader.fragmentShader = replaceStep(shader.fragmentShader, "fog_fragment", FADE);
    },
  });
}

/**
 * A fire's light on the ground where no lamp is lent to it. Snow is bright by itself: as much light as on earth would
 * leave nothing but white.
 */
export function plainGlow(color: Color, x: number): boolean {
  const snow = ["snow", "waste"].includes(terrainAt(x).grows);
  if (snow) color.setRGB(0.6, 0.19, 0);
  else color.setRGB(1.1, 0.45, 0.07); // warm on ground that the night makes blue
  return snow;
}

/** About half a square of the coarsest ground, in metres. */
const SPAN = 1.6;

/**
 * Warm light on the ground. Where no lamp is lent to a fire, this is all its light: two layers, for one can no more
 * than double what it lies on.
 */
export function fireGlow(
  { T, lightPool }: Partial<Pick<World, "T" | "lightPool">>,
  group: Object3D,
  { x, z }: GroundPoint,
  radius: number,
  heightAt: (x: number, z: number) => number,
): void {
  if (!T) return;
  const unlit = lightPool?.slots.length === 0;
  const material = glowDecalMaterial(unlit ? T.glow : T.pool);
  // The drawn ground spans small hollows: the glow must not drown in them.
  const span = (px: number, pz: number): number =>
    (heightAt(px - SPAN, pz) + heightAt(px + SPAN, pz) + heightAt(px, pz - SPAN) + heightAt(px, pz + SPAN)) / 4;
  const glow = groundGlow(x, z, radius, (px, pz) => Math.max(heightAt(px, pz), span(px, pz)));
  group.add(new Mesh(glow, material));
  if (unlit && !plainGlow(material.color, x)) group.add(new Mesh(glow, material));
}
