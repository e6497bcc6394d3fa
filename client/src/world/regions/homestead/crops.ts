/** The crops of all plots: five instanced meshes, refilled from the island's record. */
import {
  BoxGeometry,
  Color,
  type InstancedMesh,
  MeshStandardMaterial,
  type Object3D,
  PlaneGeometry,
  PolyhedronGeometry,
  SphereGeometry,
} from "three";
import { CROPS } from "../../../data/index";
import { PLANT_STAGES, TROUGH_MAX } from "../../../island/rules/farm-numbers";
import { plantStage } from "../../../island/rules/field";
import type { IslandSites } from "../../../island/types";
import { flagsOf } from "../../../render/flags";
import { mergeGeos } from "../../../render/geometry/merge";
import type { MaterialSet } from "../../../render/types";
import type { WorldPoint } from "../../types";
import { makeInstanced, setInstance } from "../../vegetation/instancing";
import { wheatGeometry } from "../../vegetation/wheat";

/** A plot as the field draws it: its middle on top of the soil, and a turn of its own. */
export interface CropSlot extends WorldPoint {
  /**
   * With i it finds the plot in the island's record, as lotes.plant[k][i].
   */
  k: string;
  i: number;
  /**
   * In radians. It also shifts the plants a little, so that plots do not look alike.
   */
  r: number;
}

/**
 * Wheat uses stalk and ears, the turnip leaf and bulbo, and every other crop leaf and flor.
 */
type CropMesh = "stalk" | "ears" | "leaf" | "flor" | "bulbo";

/** The bottom of a pen's trough. */
export interface TroughSlot extends WorldPoint {
  /**
   * Key of the pen in lotes.curral.
   */
  k: string;
}

export interface CropField {
  slots: CropSlot[];
  meshes: Record<CropMesh, InstancedMesh>;
  /** Draws what grows now. Answers how many plots are at each stage. */
  update(lotes: IslandSites, now: number): Record<(typeof PLANT_STAGES)[number], number>;
}

/** A plant's size at the stages 0 to 3. */
const CROP_STAGE_SCALE = [0.25, 0.55, 0.85, 1.12] as const;
/** Two rows of three. */
const PLANTS = [
  [-0.62, -0.5],
  [0.02, -0.56],
  [0.64, -0.48],
  [-0.6, 0.5],
  [0, 0.54],
  [0.62, 0.52],
] as const;

/**
 * Four upright planes crossed at steps of 45 degrees, with their lower edge on y = 0, so that
 * scaling makes the clump grow from the soil.
 */
function leafClump() {
  const planes = [0, 1, 2, 3].map((k) => {
    const plane = new PlaneGeometry(1.1, 0.8).translate(0, 0.4, 0).rotateY((k * Math.PI) / 4);
    const normal = plane.getAttribute("normal");
    // All normals point up, so the leaves are lit like the ground and no plane turns dark when it
    // stands edge-on to the light.
    for (let i = 0; i < normal.count; i++) normal.setXYZ(i, 0, 1, 0);
    return plane;
  });
  return mergeGeos(planes)!;
}

/** A small bud of eight faces. */
const bud = () =>
  new PolyhedronGeometry(
    [1, 0, 0, -1, 0, 0, 0, 1, 0, 0, -1, 0, 0, 0, 1, 0, 0, -1],
    [0, 2, 4, 0, 4, 3, 0, 3, 5, 0, 5, 2, 1, 2, 5, 1, 5, 3, 1, 3, 4, 1, 4, 2],
    0.075,
  );

const flower = () =>
  mergeGeos([0, 1, 2].map((k) => bud().translate(0.2 * Math.cos(2.1 * k), 0.62 + 0.07 * k, 0.2 * Math.sin(2.1 * k))))!;

/**
 * One scratch colour for the whole module. plant sets it before each put that needs another tint,
 * so the order of those lines counts.
 */
const _color = new Color();

export function makeCropField(
  group: Object3D,
  materials: MaterialSet,
  slots: CropSlot[],
  troughs: TroughSlot[],
): CropField {
  const { stalk, ears } = wheatGeometry();
  const ripe = new MeshStandardMaterial({
    ...{ name: "ilha_espiga", color: 0xc7a046, roughness: 0.75, emissive: 0x3a2808, emissiveIntensity: 0.5 },
  });
  const bloom = new MeshStandardMaterial({ name: "ilha_flor", color: 0xffffff, roughness: 0.6, emissive: 0x181818 });
  const shapes = {
    stalk: [stalk, materials.grass, "colmo"],
    ears: [ears, ripe, "espiga"],
    leaf: [leafClump(), materials.fern, "folhas"],
    flor: [flower(), bloom, "flor"],
    bulbo: [new SphereGeometry(0.12, 8, 6).scale(1, 0.8, 1).translate(0, 0.03, 0), bloom, "bulbo"],
  } as const;
  const made = Object.entries(shapes).map(([key, [shape, material, name]]) => {
    // Room for six plants on each plot. A plant puts at most one instance into any one mesh, so
    // the buffers cannot overflow: ten plots need 60 places.
    const mesh = makeInstanced(shape, material, 6 * slots.length, false);
    mesh.name = `ilha:${name}`;
    mesh.visible = false;
    // Setting a colour creates the colour buffer, so it exists before the first plant is drawn.
    // The loop runs over the full capacity, not over the count in use.
    for (let i = 0; i < mesh.instanceMatrix.count; i++) mesh.setColorAt(i, _color.setScalar(1));
    Object.assign(flagsOf(mesh), { noAO: true, noCell: true });
    group.add(mesh);
    return [key, mesh] as const;
  });
  const meshes = Object.fromEntries(made) as Record<CropMesh, InstancedMesh>;

  // The box stands on y = 0, so a lower scale sinks its top and not its bottom. The capacity is at
  // least one, even when there are no troughs.
  const feed = makeInstanced(
    new BoxGeometry(2.14, 0.22, 0.5).translate(0, 0.11, 0),
    new MeshStandardMaterial({ name: "ilha_racao", color: 0xd8b968, roughness: 1 }),
    Math.max(1, troughs.length),
    false,
  );
  feed.name = "ilha:racao";
  Object.assign(flagsOf(feed), { noAO: true, noCell: true });
  group.add(feed);

  return {
    slots,
    meshes,
    // Each call rebuilds everything: counts go to zero, every planted plot is put in anew, and
    // then the buffers are marked for upload. Nothing is kept from the last call, so a harvested
    // plot vanishes by not being put in again.
    update(lotes, now) {
      const stages = { semeado: 0, broto: 0, crescendo: 0, pronto: 0 };
      for (const mesh of Object.values(meshes)) mesh.count = 0;
      for (const slot of slots) {
        const plot = lotes.plant?.[slot.k]?.[slot.i];
        const def = CROPS[plot?.c ?? ""];
        // A plot without a record, or with a crop that CROPS does not list, draws nothing and is
        // in none of the stage counts.
        if (!def) continue;
        const stage = plantStage(plot, now);
        stages[PLANT_STAGES[stage]!]++;
        plant(meshes, slot, def.arte, stage, def.cor ?? 0xffffff);
      }
      for (const mesh of Object.values(meshes)) {
        mesh.visible = mesh.count > 0;
        mesh.instanceMatrix.needsUpdate = true;
        if (mesh.instanceColor) mesh.instanceColor.needsUpdate = true;
        if (!mesh.count) continue;
        // The sphere must follow the new instances, or the whole mesh could be culled by the place
        // of the old ones. An empty mesh has been skipped above, and the added 1.5 leaves a margin
        // round the plants.
        mesh.computeBoundingSphere();
        if (mesh.boundingSphere) mesh.boundingSphere.radius += 1.5;
      }
      feed.count = 0;
      for (const { k, x, y, z } of troughs) {
        const share = (lotes.curral?.[k]?.cocho ?? 0) / TROUGH_MAX;
        // Any feed at all shows at a quarter of the full height or more. A half-full trough gets a
        // scale of 0.625, about 0.14 high, and an empty one gets no instance.
        if (share > 0) setInstance(feed, x, y, z, 0, 1, 0.25 + 0.75 * share, _color.setScalar(1));
      }
      feed.visible = feed.count > 0;
      feed.instanceMatrix.needsUpdate = true;
      if (feed.count) feed.computeBoundingSphere();
      return stages;
    },
  };
}

/**
 * Tints by stage, multiplied into the grass material; values over 1 brighten it. The first two
 * stages look the same but for their size.
 */
const WHEAT = [
  [0.8, 1.25, 0.55],
  [0.8, 1.25, 0.55],
  [1.5, 1.6, 0.6],
  // Gold, on the green that the grass has already.
  [3.1, 1.32, 0.65],
] as const;

/**
 * Puts the six plants of one plot into the meshes its look calls for. The stage must be 0 to 3, as
 * it indexes both the sizes and the wheat tints.
 */
function plant(
  { stalk, ears, leaf, flor, bulbo }: CropField["meshes"],
  slot: CropSlot,
  look: string,
  stage: number,
  color: number,
): void {
  const v = CROP_STAGE_SCALE[stage]!;
  PLANTS.forEach(([dx, dz], o) => {
    // The shift of up to 0.08 comes from the slot's turn and the plant's number, not from chance,
    // so a refill finds each plant where it stood before.
    const x = slot.x + dx + 0.08 * Math.sin(slot.r + o);
    const z = slot.z + dz + 0.08 * Math.cos(slot.r + 2 * o);
    const turn = slot.r + 1.7 * o;
    const put = (mesh: InstancedMesh, sink: number, wide: number, high: number): void => {
      setInstance(mesh, x, slot.y - sink, z, turn, wide, high, _color);
    };
    if (look === "trigo") {
      const [r, g, b] = WHEAT[stage]!;
      _color.setRGB(r, g, b);
      // Every second plant is taller: at the last stage 1.14 against 1.01.
      const high = v * (0.9 + 0.12 * (o % 2));
      put(stalk, 0.04, 0.95 * v, high);
      // This leaves only the callback for this one plant. Young wheat is stalk alone, and ears
      // come from stage 2.
      if (stage < 2) return;
      // White leaves the ripe material its own gold; the stage before is tinted green.
      if (stage === 3) _color.setScalar(1);
      else _color.setRGB(0.55, 0.75, 0.35);
      put(ears, 0.04, 0.95 * v, high);
    } else if (look === "nabo") {
      _color.setRGB(0.62, 1.12, 0.5);
      put(leaf, 0.03, 1.05 * v, 0.62 * v);
      if (stage < 2) return;
      _color.setRGB(0.92, 0.7, 0.88);
      // The bulb grows less than the leaves do, from 0.93 at stage 2 to 1.05 at stage 3.
      put(bulbo, 0.04, 0.55 + 0.45 * v, 0.55 + 0.45 * v);
    } else {
      _color.setRGB(0.9, 1.25, 0.72);
      put(leaf, 0, 1.15 * v, 0.95 * v);
      if (stage < 3) return;
      // Flowers show only at the last stage. The factor lifts the crop's colour above its plain
      // value, so that the small buds stand out from the leaves.
      _color.set(color).multiplyScalar(2.2);
      put(flor, 0, v, 0.85 * v);
    }
  });
}
