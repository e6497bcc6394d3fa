import { CanvasTexture, Color, type Material, type MeshStandardMaterial, type Texture } from "three";
import { nativeRandom } from "../../base/random";
import type { CreatureDef, Tint } from "../../data/types";
import type { Bodies } from "../../game/types";
import type { Model } from "../../models/types";
import { eachMesh } from "../../render/geometry/meshes";

/** The colours of one creature among its kind: coats, glowing parts, and the glow of a marked one. */

type Lit = MeshStandardMaterial;

/** A tint this strong on every channel asks for a white or pale coat, which no dark picture can be multiplied to. */
const PALE = 1.5;

/** The part of the light that the whitest coat throws back. */
const WHITEST = 0.78;

/** The skin of wings, and how it is darkened: on snow a beast that is white all over has no outline. */
const WINGS = "Asas";
const DUSKY: Tint = [0.3, 0.42, 0.6];

/** Gives a model materials of its own in the colours of a definition. Untinted creatures keep what the model has. */
export function applyTint(
  model: Model,
  { tint, glow, undead }: Pick<CreatureDef, "tint" | "glow" | "undead">,
  bodies: Bodies,
): void {
  if (!tint && glow === undefined) return;
  const own = new Map<Material, Lit>();
  eachMesh(model.root, (mesh) => {
    // A saddle keeps its own colours.
    if (model.tack?.includes(mesh)) return;
    mesh.material = Array.isArray(mesh.material)
      ? mesh.material.map((material) => ownCopy(own, material))
      : ownCopy(own, mesh.material);
  });
  model.mats = model.mats.map((material) => own.get(material) ?? material);

  const pale = !!tint && isPale(tint);
  const materials = [...own.values()];
  // The dead have lain in different ground: none is as pale as the next.
  const worn = undead ? 0.65 + 0.6 * nativeRandom() : 1;
  if (pale && materials.some((material) => material.vertexColors)) bodies.bleach?.(model);
  for (const material of materials) {
    if (tint && pale) whiten(material, tint, !!bodies.bleach);
    else if (tint) multiply(material.color, tint).multiplyScalar(worn);
    if (glow !== undefined && (material.emissiveMap || material.emissive.getHex())) {
      material.emissive.setHex(glow);
      material.emissiveIntensity = Math.max(1, 2.5 * (material.emissiveIntensity ?? 1));
    }
  }
}

export const isPale = (tint: Tint): boolean => tint.every((channel) => channel >= PALE);

/** The soft shadow and other unlit parts have no coat. */
function ownCopy(own: Map<Material, Lit>, material: Material): Material {
  if (!("emissive" in material)) return material;
  let copy = own.get(material);
  if (!copy) {
    copy = material.clone() as Lit;
    // Colours in user data do not survive a copy; the new material has not been lit up yet.
    delete copy.userData["e0"];
    delete copy.userData["ei0"];
    own.set(material, copy);
  }
  return copy;
}

const multiply = (color: Color, [r, g, b]: Tint): Color => color.setRGB(color.r * r, color.g * g, color.b * b);

function whiten(material: Lit, tint: Tint, bleached: boolean): void {
  const top = Math.max(...tint);
  let light = 0;
  if (material.vertexColors) light = bleached ? 1 : 0;
  else {
    const grey = material.map && greyTexture(material.map, top);
    if (grey) {
      material.map = grey.texture;
      light = grey.light;
    }
  }
  if (light) material.color.setRGB((light * tint[0]) / top, (light * tint[1]) / top, (light * tint[2]) / top);
  else multiply(material.color, tint);
  if (material.name === WINGS) multiply(material.color, DUSKY);
}

/** How much lighter a grey picture of this brightness must be to be a white coat. */
const lift = (mean: number, top: number): number => Math.max(0.95 / Math.max(0.08, mean), top);

interface GreyCopy {
  texture: Texture;
  /** How much its material is lightened. */
  light: number;
}

const greys = new WeakMap<Texture, GreyCopy>();

/**
 * The picture without its colours, made once for each; null when there is none that could be drawn. It is to be
 * lightened for a tint whose strongest channel is `top`.
 */
export function greyTexture(source: Texture, top = 1): GreyCopy | null {
  const known = greys.get(source);
  if (known) return known;
  const image = source.image as (CanvasImageSource & { width: number; height: number; data?: unknown }) | null;
  if (!image?.width || image.data || typeof document === "undefined") return null;
  const canvas = document.createElement("canvas");
  canvas.width = Math.min(1024, image.width);
  canvas.height = Math.max(1, Math.round((image.height * canvas.width) / image.width));
  const pen = canvas.getContext("2d", { willReadFrequently: true });
  if (!pen) return null;
  pen.drawImage(image, 0, 0, canvas.width, canvas.height);
  const picture = pen.getImageData(0, 0, canvas.width, canvas.height);
  const light = paleCoat(picture.data, top);
  pen.putImageData(picture, 0, 0);

  const texture = new CanvasTexture(canvas);
  texture.flipY = source.flipY;
  texture.colorSpace = source.colorSpace;
  texture.wrapS = source.wrapS;
  texture.wrapT = source.wrapT;
  texture.anisotropy = source.anisotropy;
  const copy = { texture, light };
  greys.set(source, copy);
  return copy;
}

/**
 * Turns a picture into that of a white coat, for a tint whose strongest channel is `top`. Answers how much its material is
 * to be lightened.
 */
export function paleCoat(data: Uint8ClampedArray, top: number): number {
  const mean = drainColor(data);
  const light = lift(mean, top);
  whiteCoat(data, mean, light);
  return light;
}

/** Leaves the luminance of every pixel, and answers the mean of those that can be seen. */
function drainColor(data: Uint8ClampedArray): number {
  let sum = 0;
  let seen = 0;
  for (let i = 0; i < data.length; i += 4) {
    const grey = 0.2126 * (data[i] ?? 0) + 0.7152 * (data[i + 1] ?? 0) + 0.0722 * (data[i + 2] ?? 0);
    data[i] = data[i + 1] = data[i + 2] = grey;
    if ((data[i + 3] ?? 0) <= 8) continue;
    sum += grey;
    seen++;
  }
  return seen ? sum / seen / 255 : 0.5;
}

/**
 * A grey picture for a coat that is lightened by a factor. Lightening alone would make its light parts (a dragon's horns,
 * a bear's back) throw back more light than falls on them: they would shine. So all of it comes near to white, the mean
 * half-way, and nothing reaches it.
 */
export function whiteCoat(data: Uint8ClampedArray, mean: number, light: number): void {
  const color = new Color();
  const middle = color.setScalar(Math.max(0.08, mean)).convertSRGBToLinear().r;
  const coat = Uint8ClampedArray.from({ length: 256 }, (_, grey) => {
    const lit = color.setScalar(grey / 255).convertSRGBToLinear().r / middle;
    return 255 * color.setScalar((WHITEST * (1 - Math.exp(-0.8 * lit))) / light).convertLinearToSRGB().r;
  });
  const full = 0.6 * (coat[255] ?? 255);
  for (let i = 0; i < data.length; i += 4) {
    const white = coat[data[i] ?? 0] ?? 0;
    // Its hollows hold the blue of the sky.
    const shade = 1 - Math.min(1, white / full) ** 2;
    data[i] = white * (1 - 0.26 * shade);
    data[i + 1] = white * (1 - 0.13 * shade);
    data[i + 2] = white;
  }
}

/** How materials glowed before their creature was marked. */
const unmarked = new WeakMap<Material, { color: Color; intensity: number }>();

/**
 * Lets a marked creature glow, or puts out its glow. The hit flash goes back to the resting colour that a material
 * carries as `e0` and `ei0`, so these change too.
 */
export function setMarkGlow(model: Model, color?: number | null): void {
  for (const material of model.mats as Lit[]) {
    const { emissive, userData } = material;
    if (!emissive) continue;
    let rest = unmarked.get(material);
    if (!rest) {
      rest = { color: (userData["e0"] ?? emissive).clone(), intensity: userData["ei0"] ?? material.emissiveIntensity };
      unmarked.set(material, rest);
    }
    if (color === undefined || color === null) {
      emissive.copy(rest.color);
      material.emissiveIntensity = rest.intensity;
    } else {
      emissive.setHex(color);
      material.emissiveIntensity = material.emissiveMap ? Math.max(1, rest.intensity * 2.5) : 0.3;
    }
    userData["e0"] = emissive.clone();
    userData["ei0"] = material.emissiveIntensity;
  }
}
