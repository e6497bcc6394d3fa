/*
 * Turns a table of recipes into the world's shared materials and adds the few that have makers of
 * their own. `makeMaterials` sends each recipe through `standard`, which picks the maps for the
 * quality and adds the glow or wind patch. Only then do edges, cut-outs and shadow flags follow,
 * since these steps look up finished materials in the set by name. The materials hold the given
 * textures themselves, not copies.
 */
import { Color, DoubleSide, MeshStandardMaterial, type MeshStandardMaterialParameters, type Texture } from "three";
import { flagsOf } from "../flags";
import { ALPHA_TEST } from "../textures/cutout-levels";
import type { MaterialSet, Quality, StandardKey, TextureSet } from "../types";
import { glowForm } from "./glow-form";
import { type Opening, occlusionCutout } from "./occlusion-cutout";
import { FLOORS, terrainMaterial } from "./terrain";
import { upperEdge } from "./upper-edge";
import { charMaterial } from "./vertex-pbr";
import { waterMaterial } from "./water";
import { windSwayPatch } from "./wind-sway";

/**
 * What is left out falls back in `standard`: white, no metal, no glow, one side. White lets a
 * texture show its own colours, as the colour is a factor on it.
 */
interface MaterialRecipe {
  surface?: keyof TextureSet;
  /** Relief, on "medio" and "alto". */
  relief?: boolean;
  /** A photographic roughness map, when there is one, takes the place of the plain value. */
  photoRough?: boolean;
  /**
   * Goes up by 0.1 where a photographic map is used, see `standard`.
   */
  rough: number;
  metal?: number;
  color?: number;
  /** Factors that make up for a dark texture: metals, above all, have no other light than what they mirror. */
  shine?: readonly [r: number, g: number, b: number];
  emissive?: readonly [color: number, intensity: number];
  bothSides?: boolean;
  /** Strength of the wind, program key, and whether light shines through. */
  sway?: readonly [strength: number, key: string, backlit?: boolean];
}

/**
 * Spread last in a recipe, so it would win over a `relief` or `photoRough` written before it.
 */
const WALL = { relief: true, photoRough: true } as const;

/**
 * The type demands a recipe for each standard key but the two excluded, so a new key does not
 * compile until it has one here. The keys also become the materials' names.
 */
const RECIPES: Record<Exclude<StandardKey, "char" | "terrain">, MaterialRecipe> = {
  brick: { surface: "brick", rough: 0.9, ...WALL },
  darkbrick: { surface: "brick", rough: 0.9, color: 0x77727a, ...WALL },
  plaster: { surface: "plaster", rough: 0.95, ...WALL },
  wood: { surface: "plank", rough: 0.85, ...WALL },
  darkwood: { surface: "darkplank", rough: 0.8, ...WALL },
  roofRed: { surface: "roofRed", rough: 0.85, ...WALL },
  roofSlate: { surface: "roofSlate", rough: 0.7, ...WALL },
  stone: { surface: "rock", rough: 0.9, ...WALL },
  darkstone: { surface: "rock", rough: 0.85, color: 0xaaacc9, ...WALL },
  iron: { surface: "metal", rough: 0.45, metal: 0.85, color: 0x3a3c40, shine: [24, 21.5, 17.5] },
  gold: { surface: "metal", rough: 0.3, metal: 1, color: 0xd4a43a, shine: [4.5, 4.5, 4.5] },
  bark: { surface: "bark", rough: 0.95, ...WALL },
  leather: { surface: "leather", rough: 0.75, relief: true },
  hide: { surface: "leather", rough: 0.8, relief: true, color: 0xb89a7a, shine: [2, 2, 2], bothSides: true },
  bone: { surface: "bone", rough: 0.7, relief: true },
  clothRed: { surface: "cloth", rough: 0.9, color: 0x7a1c16, bothSides: true },
  clothBlue: { surface: "cloth", rough: 0.9, color: 0x1c3a6a, bothSides: true },
  clothTan: { surface: "cloth", rough: 0.9, color: 0x9a8562, bothSides: true },
  glassWarm: { rough: 0.3, color: 0x331a05, emissive: [0xff9a3a, 2.2] },
  glow: { rough: 1, color: 0x000000, emissive: [0xffb050, 4] },
  runeGold: { rough: 0.4, metal: 0.5, color: 0x5a4010, emissive: [0xffc84a, 3] },
  runePurple: { rough: 1, color: 0x1a0830, emissive: [0x9a4dff, 3] },
  ember: { rough: 0.9, color: 0x220800, emissive: [0xff5a10, 3.5] },
  leaf: { surface: "leaf", rough: 0.85, sway: [1, "leaf", true] },
  leafAutumn: { surface: "leafAutumn", rough: 0.85, sway: [1, "leafA", true] },
  needle: { surface: "bough", rough: 0.9, sway: [0.6, "needle"] },
  grass: { surface: "grassBlade", rough: 1, sway: [2.2, "grass"] },
  fern: { surface: "fern", rough: 1, sway: [1.5, "fern"] },
  flora: { surface: "flora", rough: 1, sway: [1.5, "flora"] },
};

/** What can stand between the camera and the player, and how it opens. */
const CUT_OUT = {
  brick: "wall",
  darkbrick: "wall",
  plaster: "wall",
  wood: "wall",
  darkwood: "wall",
  roofRed: "wall",
  roofSlate: "wall",
  bark: "wood",
  leaf: "crown",
  leafAutumn: "crown",
  needle: "crown",
  stone: "wall",
  darkstone: "wall",
  iron: "wall",
  gold: "wall",
  leather: "wall",
  hide: "wall",
  clothRed: "wall",
  clothBlue: "wall",
  clothTan: "wall",
  glassWarm: "wall",
  glow: "wall",
  bone: "wall",
  runeGold: "wall",
  runePurple: "wall",
  ember: "wall",
} as const satisfies { [key in StandardKey]?: Opening };

/** What is built of timber and iron. */
const WITH_EDGES = ["wood", "darkwood", "iron", "gold"] as const;

/**
 * Only sets a flag; whoever sets up the meshes has to read it.
 */
const NO_SHADOW = ["grass", "fern", "flora", "glassWarm", "glow", "runeGold", "runePurple", "ember"] as const;

function standard(name: string, recipe: MaterialRecipe, textures: TextureSet, quality: Quality): MeshStandardMaterial {
  const source = recipe.surface ? textures[recipe.surface] : null;
  // An entry of the texture set is either a surface with several maps or a bare texture. Only the
  // former has `normalMap`, so a bare one gives its colour and neither relief nor roughness.
  const tiled = source && typeof source === "object" && "normalMap" in source ? source : null;
  const options: MeshStandardMaterialParameters = {
    name,
    color: recipe.color ?? 0xffffff,
    roughness: recipe.rough,
    metalness: recipe.metal ?? 0,
  };
  if (source) options.map = tiled ? tiled.map : (source as Texture);
  if (recipe.relief && tiled && quality !== "baixo") options.normalMap = tiled.normalMap;
  // The library multiplies the plain value by the map, which can only lower it, so it is raised a
  // little first: 0.7 becomes 0.8, and 0.95 stops at 1.
  if (recipe.photoRough && tiled?.roughnessMap) {
    options.roughnessMap = tiled.roughnessMap;
    options.roughness = Math.min(1, recipe.rough + 0.1);
  }
  if (recipe.emissive) {
    options.emissive = new Color(recipe.emissive[0]);
    options.emissiveIntensity = recipe.emissive[1];
  }
  // Swaying plants are cut out of flat cards by their texture's alpha: both sides must show, and
  // the test below drops the clear parts.
  if (recipe.bothSides || recipe.sway) options.side = DoubleSide;
  if (recipe.sway) options.alphaTest = ALPHA_TEST;
  const material = new MeshStandardMaterial(options);
  // Done after construction, because the hex colour has by then become linear, and the product may
  // pass 1, which no hex colour can. Iron's red 0x3a is about 0.042 linear; times 24 it is about
  // 1.
  if (recipe.shine) material.color.multiply(new Color(...recipe.shine));
  // Down is up in the baked normal maps' green channel.
  material.normalScale.set(1, -1);
  if (recipe.emissive) glowForm(material);
  if (recipe.sway) windSwayPatch(material, ...recipe.sway);
  return material;
}

/** The name of the ground's material where this grows; other grounds wear `terrain`. */
export const floorKey = (grows: string): string => `floor-${grows}`;

/** Makes the named materials of the world, once, right after the textures. */
export function makeMaterials(textures: TextureSet, quality: Quality): MaterialSet {
  // Empty at first despite its type: nothing may read a key before the line that fills it.
  const set = {} as MaterialSet;
  for (const [key, recipe] of Object.entries(RECIPES)) set[key] = standard(key, recipe, textures, quality);
  flagsOf(set.glassWarm).pane = true;
  set.char = charMaterial(textures);
  set.terrain = terrainMaterial(textures, quality);
  // One more ground material for each entry of `FLOORS`, under the key that `floorKey` gives, so
  // readers must build the key the same way.
  for (const [grows, floor] of Object.entries(FLOORS)) set[floorKey(grows)] = terrainMaterial(textures, quality, floor);
  set.water = waterMaterial(textures, quality !== "baixo");
  for (const key of WITH_EDGES) upperEdge(set[key]);
  // Must follow the patches above, because `occlusionCutout` judges whether a material is
  // rebuildable just before it adds its own. It also changes sides: one-sided brick becomes
  // double-sided and takes the "hull" steps, while cloth, already double-sided, keeps those of
  // "wall". Grass, fern and flora are not listed and never open.
  for (const [key, opening] of Object.entries(CUT_OUT)) occlusionCutout(set[key as StandardKey], key, opening);
  for (const key of NO_SHADOW) flagsOf(set[key]).noShadow = true;
  return set;
}
