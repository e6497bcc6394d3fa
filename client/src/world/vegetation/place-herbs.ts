/*
 * Plants the herbs that can be picked: in every ground cell one instanced mesh of leafy tufts, and
 * one of blossoms for each kind that grows there. All kinds share one blossom shape, whose
 * vertices say where it glows and where it is stalk, and differ by material. While its places are
 * written, a herb's record receives its blossom mesh and both handles. A mesh joins the parent
 * only once its cell is filled, since its bounds are computed then.
 */
import {
  BufferGeometry,
  Color,
  DoubleSide,
  Float32BufferAttribute,
  type InstancedMesh,
  MeshStandardMaterial,
  type Object3D,
} from "three";
import { TAU } from "../../base/numbers";
import type { Rng } from "../../base/random";
import { addPatch, afterStep } from "../../render/materials/patch";
import type { MaterialSet } from "../../render/types";
import type { ResourceNode } from "../types";
import { finishInstanced, groupByCell, makeInstanced, setInstance, VEG_CELL } from "./instancing";
import { fernGeometry } from "./sheet-plants";

/** Blossoms by kind of herb: colour, glow and its strength. */
const BLOSSOMS: { [kind: string]: readonly [color: number, emissive: number, intensity: number] } = {
  herb_red: [0x400808, 0xff2a3a, 2.2],
  herb_blue: [0x081040, 0x3a9aff, 2.4],
  herb_swamp: [0x142a08, 0x8aff3a, 1.8],
  herb_ice: [0x406080, 0xbff0ff, 2.2],
};

const LEAVES = new Color().setHSL(0.28, 0.35, 0.75);
const FROSTED = new Color().setHSL(0.55, 0.15, 0.9);

/**
 * Three blossoms on bent stalks, in two numbers a vertex: how strongly it glows, and whether it is blossom or stalk.
 * A blossom opens upward, since the game looks down at it.
 */
function blossomGeometry(): BufferGeometry {
  const position: number[] = [];
  const petal: number[] = [];
  const corner = (x: number, y: number, z: number, glow: number, colour: number): void => {
    position.push(x, y, z);
    petal.push(glow, colour);
  };
  for (let k = 0; k < 3; k++) {
    const [x, y, z] = [0.22 * Math.cos(2.1 * k), 0.55 + 0.08 * k, 0.22 * Math.sin(2.1 * k)];
    for (let side = 0; side < 3; side++) {
      const [a, b] = [(side * TAU) / 3, ((side + 1) * TAU) / 3];
      // A stalk starts at 0.3 of its blossom's distance from the middle and narrows to a point
      // there, so it leans outward. Corner b comes before a to face the side outward.
      corner(0.3 * x + 0.02 * Math.cos(b), 0, 0.3 * z + 0.02 * Math.sin(b), 0, 0);
      corner(0.3 * x + 0.02 * Math.cos(a), 0, 0.3 * z + 0.02 * Math.sin(a), 0, 0);
      corner(x, y, z, 0, 0);
    }
    for (let p = 0; p < 5; p++) {
      const at = (turn: number, r: number, high: number, glow: number): void => {
        // A petal has 72 degrees to itself; edges at 0.42 of that stand 30 to either side, which
        // leaves a gap of about 12. Adding k turns each head differently.
        const angle = ((p + turn) * TAU) / 5 + k;
        corner(x + r * Math.cos(angle), y + high, z + r * Math.sin(angle), glow, 1);
      };
      // A petal is folded along its middle: its two halves catch the light differently.
      const halves = [
        [0, 0.42],
        [0, -0.42],
      ] as const;
      for (const [middle, edge] of halves) {
        // The second half mirrors the first, which would turn its triangles face down; another
        // order of corners keeps both normals upward.
        const order = edge > 0 ? [0, 1, 2, 0, 2, 3] : [0, 2, 1, 0, 3, 2];
        for (const i of order) {
          if (i === 0) at(middle, 0.012, 0, 0.1);
          else if (i === 1) at(edge, 0.085, 0.05, edge > 0 ? 0.45 : 0.7);
          else if (i === 2) at(edge * 0.3, 0.14, 0.035, 1);
          else at(middle, 0.08, 0.022, 0.35);
        }
      }
    }
  }
  const out = new BufferGeometry();
  out.setAttribute("position", new Float32BufferAttribute(position, 3));
  out.setAttribute("petal", new Float32BufferAttribute(petal, 2));
  // No index joins the triangles, so each gets a flat normal and the fold stays sharp.
  out.computeVertexNormals();
  return out;
}

function blossomMaterial(kind: string): MeshStandardMaterial {
  const [color, emissive, emissiveIntensity] = BLOSSOMS[kind]!;
  const material = new MeshStandardMaterial({ name: kind, color, emissive, emissiveIntensity, side: DoubleSide });
  return addPatch(material, {
    kind: "petal",
    key: "petal",
    apply(shader) {
      // Stalks carry 0 in both numbers: they take the fixed green and lose all glow.
      const vertex = afterStep(shader.vertexShader, "common", "attribute vec2 petal;\nvarying vec2 vPetal;");
      shader.vertexShader = afterStep(vertex, "begin_vertex", "vPetal = petal;");
      let text = afterStep(shader.fragmentShader, "common", "varying vec2 vPetal;");
      text = afterStep(
        text,
        "color_fragment",
        "diffuseColor.rgb = mix( vec3( 0.06, 0.13, 0.025 ), diffuseColor.rgb, vPetal.y );",
      );
      shader.fragmentShader = afterStep(text, "emissivemap_fragment", "totalEmissiveRadiance *= vPetal.x;");
    },
  });
}

/** Herbs to pick: a leafy tuft that stays, and blossoms that go with the harvest. */
export function placeHerbs(
  parent: Object3D,
  materials: MaterialSet,
  herbs: readonly ResourceNode[],
  rng: Rng,
  cell = VEG_CELL,
): void {
  const tuft = fernGeometry(0.95, 7);
  const blossom = blossomGeometry();
  const colors = new Map(Object.keys(BLOSSOMS).map((kind) => [kind, blossomMaterial(kind)]));

  for (const group of groupByCell(herbs, cell)) {
    const bushes = makeInstanced(tuft, materials.flora, group.length, false);
    const flowers = new Map<string, InstancedMesh>();
    for (const herb of group) {
      const { x, y, z } = herb;
      // An unknown kind grows as herb_red, so the material lookup below finds an entry.
      const kind = colors.has(herb.kind) ? herb.kind : "herb_red";
      herb.bushI = setInstance(bushes, x, y, z, 6 * rng(), 1, 1, kind === "herb_ice" ? FROSTED : LEAVES);
      let flower = flowers.get(kind);
      if (!flower) {
        // Room for the whole cell, as all its herbs may be of one kind. With red, red and blue in
        // that order, the red mesh uses 2 of 3 places and the blue one 1: the blue herb is number
        // 2 among the tufts but 0 among its blossoms.
        flower = makeInstanced(blossom, colors.get(kind)!, group.length, false);
        flowers.set(kind, flower);
      }
      herb.flower = flower;
      // The second of two draws a herb; another number of them would shift whatever draws from
      // this source later.
      herb.flowerI = setInstance(flower, x, y, z, 6 * rng(), 1);
    }
    finishInstanced(parent, bushes);
    for (const flower of flowers.values()) finishInstanced(parent, flower);
  }
}
