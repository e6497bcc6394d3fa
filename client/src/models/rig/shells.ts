/*
 * Grows armour out of a body's own skin and dresses the body in it. A look and slot give piece
 * names, a name gives a recipe, and the recipe picks skin triangles by bone and height and lifts
 * them off the skin. The grown geometry is cached and bound to the body's skeleton, so it needs no
 * animation of its own. Materials are cached too, with whatever pictures `worn` holds when they
 * are first made, so the textures should have arrived before the first piece is attached.
 */
import {
  BufferGeometry,
  DataTexture,
  Float32BufferAttribute,
  MeshStandardMaterial,
  RepeatWrapping,
  SkinnedMesh,
  SRGBColorSpace,
  type Texture,
  TextureLoader,
  Uint16BufferAttribute,
  Vector2,
  Vector3,
} from "three";
import { arriving } from "../../base/download";
import { smoothstep } from "../../base/numbers";
import { shipped } from "../../base/shipped";
import { type Table, tableOf } from "../../base/table";
import type { ArmorLook } from "../types";
import type { RigHuman } from "./types";

/** Armour for which there is no model: it is grown from the skin as a thin shell, and moves as the skin does. */

const REGIONS: Table<readonly string[]> = tableOf<readonly string[]>()({
  torso: ["spine_01", "spine_02", "spine_03", "clavicle_l", "clavicle_r"],
  neck: ["neck_01"],
  pelvis: ["pelvis"],
  upperarm: ["upperarm_l", "upperarm_r"],
  forearm: ["lowerarm_l", "lowerarm_r"],
  hand: ["hand_l", "hand_r"],
  thigh: ["thigh_l", "thigh_r"],
  calf: ["calf_l", "calf_r"],
  foot: ["foot_l", "foot_r", "ball_l", "ball_r"],
  head: ["Head"],
});

type Stuff = "leather" | "chain" | "plate";

interface Shell {
  mat: Stuff;
  regions: readonly string[];
  /** How far the outside lies over the skin. */
  t: number;
  /** Which part of the skin it covers, on a body 1.81 m high. */
  keep?: (p: Vector3) => boolean;
  /** What is added to `t`: ridges, brims and flared hems. */
  shape?: (p: Vector3, normal: Vector3) => number;
  uvScale: number;
}

const frac = (v: number): number => v - Math.floor(v);
/** 0 at `a`, 1 at `b`, whichever is higher. */
const ramp = (y: number, a: number, b: number): number => (a < b ? smoothstep(a, b, y) : smoothstep(-a, -b, -y));

/**
 * `more` is spread last, so a recipe can override any default here.
 */
const shell = (mat: Stuff, regions: string, t: number, more: Partial<Shell> = {}): Shell => ({
  ...{ mat, regions: regions.split(" "), t, uvScale: mat === "chain" ? 6 : 2 },
  ...more,
});

export const ARMOR_SHELLS: Table<Shell> = tableOf<Shell>()({
  leather_jerkin: shell("leather", "torso pelvis", 0.016, {
    keep: ({ y }) => y > 0.9,
    // Ridges of 4 mm, about 3 cm wide, come round every 10.5 cm, the period of the sine.
    shape: ({ y }) => (Math.sin(60 * y) > 0.6 ? 0.004 : 0),
  }),
  leather_sleeves: shell("leather", "upperarm", 0.012),
  chain_shirt: shell("chain", "torso pelvis upperarm neck", 0.014, { keep: ({ y }) => y < 1.58 }),
  chain_skirt: shell("chain", "thigh", 0.02, {
    keep: ({ y }) => y > 0.62,
    // The hem flares downward: nothing is added at 0.95, 6 mm at 0.8 and the full 12 mm at 0.65.
    shape: ({ y }) => 0.012 * ramp(y, 0.95, 0.65),
  }),
  plate_cuirass: shell("plate", "torso", 0.03, {
    keep: ({ y }) => y > 0.98 && y < 1.5,
    // A keel runs down the middle of the front, fading to about a third 6 cm to either side; the
    // normal's z keeps it off the back. Below 1.18 come bands of 6 mm, one every 3.6 cm.
    shape: ({ x, y }, n) =>
      0.012 * Math.exp((-x * x) / 0.004) * Math.max(0, n.z) + (y < 1.18 && frac(28 * y) > 0.5 ? 0.006 : 0),
  }),
  plate_tassets: shell("plate", "pelvis thigh", 0.032, {
    keep: ({ y }) => y > 0.8 && y < 1.02,
    shape: ({ y }) => (frac(22 * y) > 0.5 ? 0.007 : 0),
  }),
  plate_pauldrons: shell("plate", "upperarm clavicle_l clavicle_r", 0.04, {
    keep: ({ x, y }) => y > 1.3 && Math.abs(x) > 0.12,
    shape: ({ y }) => (frac(18 * y) > 0.5 ? 0.012 : 0) + 0.015 * ramp(y, 1.35, 1.5),
  }),
  plate_vambraces: shell("plate", "forearm", 0.022),
  plate_greaves: shell("plate", "calf", 0.024, {
    keep: ({ y }) => y > 0.12,
    shape: (_, n) => 0.008 * Math.max(0, n.z),
  }),
  plate_gauntlets: shell("plate", "hand", 0.012),
  plate_sabatons: shell("plate", "foot", 0.016, { shape: (_, n) => 0.006 * Math.max(0, n.y) }),
  leather_gloves: shell("leather", "hand", 0.007),
  leather_leggings: shell("leather", "thigh calf", 0.011, { keep: ({ y }) => y > 0.14 }),
  leather_boots: shell("leather", "foot calf", 0.013, {
    keep: ({ y }) => y < 0.36,
    shape: ({ y }) => 0.004 * ramp(y, 0.3, 0.36),
  }),
  chain_chausses: shell("chain", "calf", 0.014, { keep: ({ y }) => y > 0.12 }),
  helm_metal: shell("plate", "head", 0.026, {
    // Cut higher over the face, and lower at the nape.
    keep: ({ y, z }) => y > 1.665 + (z > 0.02 ? 0.06 : 0) - (z < -0.02 ? 0.03 : 0),
    shape: ({ y }) => 0.01 * ramp(y, 1.86, 1.8),
  }),
  helm_leather: shell("leather", "head", 0.018, { keep: ({ y, z }) => y > 1.7 + (z > 0.02 ? 0.04 : 0) }),
});

export type ArmorSlot = "chest" | "hands" | "legs" | "feet" | "helm";

/**
 * Looks without an entry have no shell for that slot. Metal chests wear mail under the plate: the
 * cuirass has its inside at 0.65 * 0.03 = 0.0195, which clears the mail's 0.014.
 */
export const ARMOR_SLOT_SHELLS: Readonly<Record<ArmorSlot, Partial<Record<ArmorLook, readonly string[]>>>> = {
  chest: {
    leather: ["leather_jerkin", "leather_sleeves"],
    chain: ["chain_shirt", "chain_skirt"],
    metal: ["chain_shirt", "plate_cuirass", "plate_pauldrons", "plate_vambraces"],
  },
  hands: { leather: ["leather_gloves"], metal: ["plate_gauntlets"] },
  legs: {
    leather: ["leather_leggings"],
    chain: ["chain_skirt", "chain_chausses"],
    metal: ["plate_tassets", "plate_greaves"],
  },
  feet: { leather: ["leather_boots"], metal: ["plate_sabatons"] },
  helm: { leather: ["helm_leather"], metal: ["helm_metal"] },
};

const TALL = 1.81;

/** Grows a piece from the skin: outside, inside, and walls where it ends. */
export function buildArmorShell({ geometry, skeleton }: SkinnedMesh, piece: Shell): BufferGeometry {
  // A name that is no region is taken as a bone's own name, as the pauldrons do with the
  // clavicles.
  const bones = new Set(piece.regions.flatMap((region) => REGIONS[region] ?? [region]));
  const { position, normal, uv, skinIndex, skinWeight } = geometry.attributes;
  geometry.computeBoundingBox();
  const { min, max } = geometry.boundingBox!;
  // Brings heights to those the recipes are written for: on a body of 1.70 m, a point at 0.85
  // counts as 0.905. The lowest point is not subtracted, so the skin has to stand on y = 0.
  const scale = TALL / (max.y - min.y);
  const place = (i: number): Vector3 => new Vector3().fromBufferAttribute(position!, i);

  const chosen = (i: number): boolean => {
    let best = 0;
    // The bone with the greatest weight decides; on a tie the earlier slot wins.
    for (let k = 1; k < 4; k++) if (skinWeight!.getComponent(i, k) > skinWeight!.getComponent(i, best)) best = k;
    const bone = skeleton.bones[skinIndex!.getComponent(i, best)];
    return !!bone && bones.has(bone.name) && (piece.keep?.(place(i).multiplyScalar(scale)) ?? true);
  };
  const at = new Map<number, number>();
  const faces: [number, number, number][] = [];
  // Gives skin corners new numbers from 0 in the order they are first used, so the piece stores
  // only corners that its faces need.
  const number = (i: number): number => {
    if (!at.has(i)) at.set(i, at.size);
    return at.get(i)!;
  };
  const corner = (i: number): number => geometry.index?.getX(i) ?? i;
  const count = geometry.index?.count ?? position!.count;
  for (let i = 0; i < count; i += 3) {
    const face = [corner(i), corner(i + 1), corner(i + 2)] as const;
    // One corner outside is enough to drop a face, so the piece ends along edges of the skin's
    // triangles.
    if (face.every(chosen)) faces.push([number(face[0]), number(face[1]), number(face[2])]);
  }

  const n = at.size;
  // Rows 0 to n - 1 are the outside and n to 2n - 1 the inside, so corner i has its inner twin at
  // i + n. All four arrays follow this order.
  const places = new Float32Array(6 * n);
  const uvs = new Float32Array(4 * n);
  const joints = new Uint16Array(8 * n);
  const weights = new Float32Array(8 * n);
  for (const [source, i] of at) {
    const p = place(source);
    const out = new Vector3().fromBufferAttribute(normal!, source).normalize();
    // The recipe sees the scaled point, but the thickness it answers is used unscaled, in the
    // skin's own units.
    const thick = piece.t + (piece.shape?.(p.clone().multiplyScalar(scale), out) ?? 0);
    // The inside lies at 65% of the thickness and at least 2 mm off the skin, so that the two
    // surfaces do not coincide.
    for (const [row, offset] of [
      [i, thick],
      [i + n, Math.max(0.002, 0.65 * thick)],
    ] as const) {
      p.clone()
        .addScaledVector(out, offset)
        .toArray(places, 3 * row);
      uvs[2 * row] = (uv?.getX(source) ?? 0) * piece.uvScale;
      uvs[2 * row + 1] = (uv?.getY(source) ?? 0) * piece.uvScale;
      // Both layers take over the joints and weights of their skin corner, and so bend exactly
      // with it.
      for (let k = 0; k < 4; k++) {
        joints[4 * row + k] = skinIndex!.getComponent(source, k);
        weights[4 * row + k] = skinWeight!.getComponent(source, k);
      }
    }
  }
  const index: number[] = [];
  const edges = new Map<string, number>();
  // Neighbouring faces run along their common edge in opposite directions, so the key puts the
  // smaller number first.
  const edge = (a: number, b: number): string => (a < b ? `${a},${b}` : `${b},${a}`);
  const sides = ([a, b, c]: readonly [number, number, number]) =>
    [
      [a, b],
      [b, c],
      [c, a],
    ] as [number, number][];
  for (const face of faces) {
    const [a, b, c] = face;
    // The inner face is wound the other way round, to look toward the body.
    index.push(a, b, c, c + n, b + n, a + n);
    for (const [from, to] of sides(face)) edges.set(edge(from, to), (edges.get(edge(from, to)) ?? 0) + 1);
  }
  // An edge counted once belongs to a single face and gets a wall of two triangles. With n = 100,
  // edge 3 to 7 gives 3, 103, 7 and 7, 103, 107. Corners are matched by number and not by place,
  // so edges along a seam of the skin's uv count as ends too.
  for (const face of faces)
    for (const [a, b] of sides(face)) if (edges.get(edge(a, b)) === 1) index.push(a, a + n, b, b, a + n, b + n);

  const grown = new BufferGeometry();
  grown.setAttribute("position", new Float32BufferAttribute(places, 3));
  grown.setAttribute("uv", new Float32BufferAttribute(uvs, 2));
  grown.setAttribute("skinIndex", new Uint16BufferAttribute(joints, 4));
  grown.setAttribute("skinWeight", new Float32BufferAttribute(weights, 4));
  grown.setIndex(index);
  // The skin's normals no longer fit once ridges and walls are added.
  grown.computeVertexNormals();
  grown.userData["shared"] = true;
  return grown;
}

interface ArmorTextures {
  metal: Texture | null;
  leather: Texture | null;
  leatherRelief: Texture | null;
}

let textures: Promise<ArmorTextures> | null = null;
const worn: ArmorTextures = { metal: null, leather: null, leatherRelief: null };

/**
 * Answers null for a picture that is not shipped or fails to load, and the armour is then drawn
 * without it. Only colour pictures are marked sRGB: a relief holds directions, which must not be
 * converted.
 */
async function loadTexture(path: string, colour: boolean): Promise<Texture | null> {
  if (!shipped.has(path)) return null;
  try {
    const texture = await arriving(new TextureLoader().loadAsync(path));
    texture.wrapS = texture.wrapT = RepeatWrapping;
    texture.anisotropy = 4;
    if (colour) texture.colorSpace = SRGBColorSpace;
    return texture;
  } catch {
    return null;
  }
}

export function loadArmorTextures(folder = "assets/polyhaven/"): Promise<ArmorTextures> {
  // The first call decides the folder; later calls get the same promise, whatever they pass.
  textures ??= Promise.all([
    loadTexture(`${folder}metal_plate_nor_1k.jpg`, false),
    loadTexture(`${folder}brown_leather_diff_1k.jpg`, true),
    loadTexture(`${folder}brown_leather_nor_1k.jpg`, false),
  ]).then(([metal, leather, leatherRelief]) => Object.assign(worn, { metal, leather, leatherRelief }));
  return textures;
}

const byte = (value: number): number => Math.min(255, Math.max(0, Math.round(value)));

/** Links of mail: two lattices of rings, each lying half over the other. */
export function chainNormalMap(size = 256): DataTexture {
  // Pixels from one ring to the next. `size` has to be a multiple of it, or the pattern breaks
  // where the texture repeats.
  const cell = 16;
  const data = new Uint8Array(4 * size * size);
  for (let y = 0; y < size; y++)
    for (let x = 0; x < size; x++) {
      let best = { g: -1, sx: 0, sy: 0 };
      for (const shift of [0, cell / 2]) {
        // Distance from the nearest ring centre along one axis, -8 to 7. Adding `size` keeps the
        // remainder from going negative: for v = 3 and shift 8, 251 % 16 - 8 = 3.
        const near = (v: number): number => {
          const off = (v - shift + size) % cell;
          return off - cell / 2;
        };
        const [dx, dy] = [near(x), near(y)];
        // The tiny radius avoids dividing by zero in the very centre of a ring.
        const r = Math.hypot(dx, dy) || 1e-6;
        // Height of the wire: 1 on a circle of radius 5.28 pixels, falling to 0 at 2.08 pixels to
        // either side.
        const g = 1 - Math.min(1, Math.abs(r - 0.33 * cell) / (0.13 * cell));
        const out = r > 0.33 * cell ? 1 : -1;
        // Where two rings cross, the higher one covers the other.
        if (g > best.g) best = { g, sx: (dx / r) * out * g, sy: (dy / r) * out * g };
      }
      // Packs the slope into colour. Six pixels to the right of a centre g is 0.65, which gives
      // red 200, green 128 and blue 236; between the wires it is 128, 128, 200.
      data.set(
        [byte(128 + 110 * best.sx), byte(128 - 110 * best.sy), byte(200 + 55 * best.g), 255],
        4 * (y * size + x),
      );
    }
  const texture = new DataTexture(data, size, size);
  texture.wrapS = texture.wrapT = RepeatWrapping;
  texture.needsUpdate = true;
  return texture;
}

let chain: DataTexture | null = null;
const materials = new Map<string, MeshStandardMaterial>();

export function armorMaterial(kind: Stuff, color?: number): MeshStandardMaterial {
  // Colour is part of the key even for leather, which ignores it; `attachArmorShells` therefore
  // passes none for leather.
  const key = `${kind} ${color ?? ""}`;
  let material = materials.get(key);
  if (!material) {
    material = new MeshStandardMaterial({ name: `armor ${kind}` });
    if (kind === "leather") {
      Object.assign(material, { map: worn.leather, normalMap: worn.leatherRelief, roughness: 0.62 });
      material.color.set(0x8a5a36);
    } else if (kind === "chain") {
      chain ??= chainNormalMap();
      Object.assign(material, { normalMap: chain, metalness: 0.5, roughness: 0.48, envMapIntensity: 1.6 });
      material.normalScale = new Vector2(1.1, 1.1);
      material.color.set(color ?? 0x8f969e);
    } else {
      Object.assign(material, { normalMap: worn.metal, metalness: 0.55, roughness: 0.33, envMapIntensity: 1.8 });
      material.normalScale = new Vector2(0.45, 0.45);
      material.color.set(color ?? 0xa9b2bc);
    }
    materials.set(key, material);
  }
  return material;
}

const grown = new Map<string, BufferGeometry>();

/** Puts pieces on a body. Leather keeps its own colour. */
export function attachArmorShells(body: RigHuman, pieces: readonly string[], tint?: number): SkinnedMesh[] {
  const { bodyMesh, bodySrc, sex } = body;
  if (!bodyMesh || !bodySrc) return [];
  return pieces.flatMap((name) => {
    const piece = ARMOR_SHELLS[name];
    if (!piece) return [];
    // Bodies of the same sex and source skin share one geometry per piece, so a change to it would
    // show on all of them.
    const key = `${sex} ${bodySrc.name} ${name}`;
    const geometry = grown.get(key) ?? buildArmorShell(bodySrc, piece);
    grown.set(key, geometry);
    // The clone lets one wearer's material change without touching the cached one or other
    // wearers.
    const mesh = new SkinnedMesh(
      geometry,
      armorMaterial(piece.mat, piece.mat === "leather" ? undefined : tint).clone(),
    );
    mesh.name = `armor_${name}`;
    Object.assign(mesh, { castShadow: true, receiveShadow: true, frustumCulled: false });
    // The piece becomes a sibling of the body mesh with the same local transform, so both lie in
    // the same space.
    bodyMesh.parent?.add(mesh);
    mesh.position.copy(bodyMesh.position);
    mesh.quaternion.copy(bodyMesh.quaternion);
    mesh.scale.copy(bodyMesh.scale);
    // The joint numbers come from `bodySrc` but are looked up in this skeleton, so both must list
    // their bones in the same order.
    mesh.bind(bodyMesh.skeleton, bodyMesh.bindMatrix);
    return [mesh];
  });
}
