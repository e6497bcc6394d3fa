/*
 * Sorts placed geometry into named zones and, on `flush`, merges each zone into as few meshes as
 * its materials allow. `add` and `put` store moved shapes in the current zone, so `zone` has to be
 * called before the parts meant for it. `flush` then goes over the same parts three times: near
 * meshes by bucket, silhouettes by face side, and the far view, at once or through `later`.
 * Silhouettes and far views are also entered in the shared `cityLod`, from which
 * `unregisterCityParts` takes them out again.
 */
import {
  Box3,
  BufferGeometry,
  Color,
  type Material,
  Matrix4,
  Mesh,
  type MeshStandardMaterial,
  type Object3D,
  type Side,
  Sphere,
  Vector3,
} from "three";
import { drawWhereSeen, roomOfShape } from "../culling/scattered";
import { flagsOf } from "../flags";
import { noteBodies, sameBody } from "../geometry/bodies";
import { boundShape } from "../geometry/bounds";
import { mergeGeos, plainPart } from "../geometry/merge";
import { placement, reportLost } from "../geometry/mesh-batcher";
import { isOccPure } from "../materials/occlusion-cutout";
import { shadowOfKind } from "../materials/shadow-kinds";
import { shadowMaterialFor } from "../materials/sway-shadow";
import { hasUpperEdge } from "../materials/upper-edge";
import { cityLod } from "../perf-state";
import {
  bakeMaterialAttributes,
  cityMaterial,
  citySilhouetteMaterial,
  lodMaterial,
  mergeSignature,
  sameForAll,
  standInSide,
} from "./city-materials";
import { flatColour } from "./flat-colour";
import type {
  CityBatcherOptions,
  CityFlush,
  CityFlushOptions,
  CityPart,
  CityPartOptions,
  CityZone,
  CityZoneMeshes,
} from "./types";

type Materials = { [key: string]: Material };

const _box = new Box3();
const _size = new Vector3();
const _scale = new Vector3();
const _color = new Color();

/**
 * A piece without normals gets them before the matrix is applied, and `applyMatrix4` then turns
 * them along with the positions. A mirroring matrix reverses the winding, so normals computed from
 * the moved triangles would point inwards.
 */
function cleanPart(geometry: BufferGeometry, matrix: Matrix4): BufferGeometry {
  if (geometry.getAttribute("normal")) return plainPart(geometry, matrix);
  const whole = plainPart(geometry);
  whole.computeVertexNormals();
  return whole.applyMatrix4(matrix);
}

/**
 * Measures the unturned box and multiplies it by the matrix's scale, so a rotation does not make a
 * piece look larger. A box of 1 by 4 by 0.2 placed at scale 2 gives [8, 2, 0.4], whichever way it
 * is turned.
 */
function sortedExtents(geometry: BufferGeometry, matrix: Matrix4): [number, number, number] {
  if (!geometry.boundingBox) boundShape(geometry);
  geometry.boundingBox!.getSize(_size).multiply(_scale.setFromMatrixScale(matrix));
  return [_size.x, _size.y, _size.z].sort((a, b) => b - a) as [number, number, number];
}

/** Only what a stand-in needs; the arrays are shared with the piece. */
function bareShape(source: BufferGeometry): BufferGeometry {
  const out = new BufferGeometry();
  out.setAttribute("position", source.getAttribute("position"));
  out.setAttribute("normal", source.getAttribute("normal"));
  return out.setIndex(source.index);
}

function freeze(mesh: Mesh, parent: Object3D): Mesh {
  boundShape(mesh.geometry);
  // The parent comes first, because the world matrix is computed through it. With automatic
  // updates off, whoever moves the mesh later must call `updateMatrix` themselves.
  parent.add(mesh);
  mesh.updateMatrix();
  mesh.matrixAutoUpdate = false;
  mesh.updateWorldMatrix(true, false);
  return mesh;
}

interface Bucket {
  keys: Set<string>;
  materials: Set<Material>;
  signature: string | null;
  parts: CityPart[];
}

/**
 * Collects the pieces of a built-up place by district. Each district becomes a few near meshes, one untextured
 * silhouette per face side that alone casts its shadow, and flat-coloured meshes for the view from afar.
 *
 * The meshes belong to the parent given to `flush`. Call `unregisterCityParts` when it goes.
 */
export class CityBatcher {
  zones = new Map<string, CityZone>();
  cur: CityZone;
  lod: boolean;
  lodDist: number | null;
  lodMin: number;
  private readonly scratch = new Matrix4();

  constructor({ lod = true, lodDist = null, lodMin = 1.5 }: CityBatcherOptions = {}) {
    this.lod = lod;
    this.lodDist = lodDist;
    this.lodMin = lodMin;
    this.cur = { name: "base", parts: [] };
    this.zones.set("base", this.cur);
  }

  /** Later parts go to this district. */
  zone(name: string): this {
    let zone = this.zones.get(name);
    if (!zone) {
      zone = { name, parts: [] };
      this.zones.set(name, zone);
    }
    this.cur = zone;
    return this;
  }

  /**
   * A null `proxy` counts as not given: it is stored as undefined, and the part itself then makes
   * the silhouette.
   */
  add(geometry: BufferGeometry, key: string, matrix: Matrix4, { proxy, lod = true }: CityPartOptions = {}): void {
    this.cur.parts.push({
      g: cleanPart(geometry, matrix),
      key,
      ext: sortedExtents(geometry, matrix),
      proxy: proxy ? cleanPart(proxy, matrix) : proxy === false ? false : undefined,
      lod,
    });
  }

  /**
   * `sy` and `sz` follow `sx`, so a single 2 doubles all three extents. The scratch matrix is
   * overwritten by the next call, so `add` has to be done with it before it returns.
   */
  put(
    geometry: BufferGeometry,
    key: string,
    x: number,
    y: number,
    z: number,
    rotY = 0,
    sx = 1,
    sy = sx,
    sz = sx,
    rotX = 0,
    rotZ = 0,
    options?: CityPartOptions,
  ): void {
    this.add(geometry, key, placement(this.scratch, x, y, z, rotY, sx, sy, sz, rotX, rotZ), options);
  }

  flush(
    parent: Object3D,
    materials: Materials,
    { shadows = true, name = "cidade", later }: CityFlushOptions = {},
  ): CityFlush {
    const made: CityFlush = { meshes: {}, zones: [] };
    for (const zone of this.zones.values()) {
      if (zone.parts.length === 0) continue;
      const one = this.flushZone(zone, parent, materials, shadows, name, later);
      made.zones.push(one);
      for (const [key, mesh] of Object.entries(one.meshes)) made.meshes[key] ??= mesh;
    }
    // A fresh base zone becomes current after the flush. Without it `cur` would still point to a
    // zone outside the map, and parts added there would reach no mesh.
    this.zones.clear();
    this.zone("base");
    return made;
  }

  private flushZone(
    zone: CityZone,
    parent: Object3D,
    materials: Materials,
    shadows: boolean,
    batch: string,
    later?: (() => void)[],
  ): CityZoneMeshes {
    // Parts whose key has no material are reported and left out, so the lookups marked `!` further
    // down hold. They stay in `zone.parts` and are disposed with the rest.
    const parts = zone.parts.filter((part) => {
      if (!materials[part.key]) reportLost(`${batch}:${zone.name}:${part.key}`);
      return materials[part.key];
    });
    noteBodies(parts.map(({ g }) => g));
    const silhouettes = cityLod.on && shadows;
    /** Whether a silhouette casts the part's shadow. */
    const stoodIn = (part: CityPart): boolean => {
      const material = materials[part.key]!;
      const solid = !material.transparent && material.alphaTest === 0 && material.visible;
      return silhouettes && part.proxy !== false && solid && !flagsOf(material).noShadow;
    };
    const title = (what: string): string => `${batch}:${zone.name}:${what}`;
    const result: CityZoneMeshes = { name: zone.name, meshes: {}, near: [], proxies: [], lod: null, sphere: null };

    for (const bucket of intoBuckets(parts, materials).values()) {
      const { geometry, material } = joinBucket(bucket, materials);
      if (!geometry) {
        reportLost(title([...bucket.keys].join("+")));
        continue;
      }
      const mesh = new Mesh(geometry, material);
      mesh.name = title([...bucket.keys].join("+"));
      // With silhouettes on, an `alphaTest` of 0.5 lets the near mesh cast and 0 does not,
      // otherwise solid walls would throw their shadow twice. A solid part with `proxy: false`
      // thus casts none from its near mesh.
      mesh.receiveShadow = true;
      // Leaves have no silhouette: they go on casting their own shadow.
      mesh.castShadow = shadows && !flagsOf(material).noShadow && (!silhouettes || material.alphaTest > 0);
      const swaying = shadowMaterialFor(material);
      if (swaying) mesh.customDepthMaterial = swaying;
      // A single part without a silhouette leaves the flag off, because the silhouettes then do
      // not stand for the whole mesh.
      if (bucket.parts.every(stoodIn)) flagsOf(mesh).aoSkip = true;
      drawWhereSeen(
        mesh,
        bucket.parts.map(({ g }) => roomOfShape(g)),
      );
      result.near.push(freeze(mesh, parent));
      for (const key of bucket.keys) result.meshes[key] = mesh;
    }

    if (silhouettes) {
      const casting = parts.filter(stoodIn);
      const shapes = bySide(casting, materials, (part) => sameBody(bareShape(part.proxy || part.g), part.g));
      for (const [side, geometry] of shapes) {
        const mesh = shadowOfKind(new Mesh(geometry, citySilhouetteMaterial(side)));
        mesh.name = title("silhueta");
        mesh.castShadow = true;
        mesh.visible = false;
        flagsOf(mesh).aoProxy = true;
        drawWhereSeen(
          mesh,
          casting.map(({ g }) => roomOfShape(g)),
        );
        result.proxies.push(freeze(mesh, parent));
        cityLod.proxies.add(mesh);
      }
    }
    // A postponed far view is built after the parts below are disposed. That works because
    // `dispose` only frees the buffers on the graphics card, while this closure keeps the parts
    // and their arrays in memory. Until it has run, `lod` and `sphere` stay null.
    const addFarView = (): void => this.addFarView(result, parts, parent, materials, shadows, title("lod"));
    if (cityLod.on && this.lod) later ? later.push(addFarView) : addFarView();

    for (const part of zone.parts) {
      part.g.dispose();
      if (part.proxy) part.proxy.dispose();
    }
    return result;
  }

  private addFarView(
    result: CityZoneMeshes,
    parts: CityPart[],
    parent: Object3D,
    materials: Materials,
    shadows: boolean,
    name: string,
  ): void {
    const { lodMin } = this;
    // The largest extent must reach `lodMin` and the second a third of it, so long thin pieces
    // drop out. With 1.5, a pole of 6 by 0.3 by 0.3 fails at 0.3 < 0.5, while a board of 2 by 0.6
    // by 0.1 stays.
    const large = parts.filter(
      ({ lod, ext, key }) => lod && !materials[key]!.transparent && ext[0] >= lodMin && ext[1] >= lodMin / 3,
    );
    const meshes: Mesh[] = [];
    const painted = bySide(large, materials, (part) => {
      const shape = bareShape(part.g);
      // The colour has to sit in the vertices, because districts share one far material per face
      // side.
      const { r, g, b } = flatColour(materials[part.key]!, _color);
      return shape.setAttribute("color", sameForAll(shape.getAttribute("position").count, r, g, b));
    });
    for (const [side, geometry] of painted) {
      const mesh = new Mesh(geometry, lodMaterial(side));
      mesh.name = name;
      mesh.castShadow = shadows;
      mesh.receiveShadow = true;
      mesh.visible = false;
      flagsOf(mesh).lod = true;
      meshes.push(freeze(mesh, parent));
    }
    if (meshes.length === 0) return;
    _box.makeEmpty();
    for (const mesh of result.near) _box.expandByObject(mesh);
    const sphere = _box.getBoundingSphere(new Sphere());
    result.lod = meshes;
    result.sphere = sphere;
    // The entry holds the same `near` and `proxies` arrays as the result, not copies. Meshes that
    // `joinDistrict` pushes into them later are therefore switched too, though the sphere does not
    // grow with them.
    cityLod.lods.push({
      c: sphere.center,
      r: sphere.radius,
      near: result.near,
      lods: meshes,
      proxies: result.proxies,
      dist: this.lodDist,
    });
  }
}

/** Plain materials of one signature share a bucket whatever their key; every other key has its own. */
function intoBuckets(parts: CityPart[], materials: Materials): Map<string, Bucket> {
  const buckets = new Map<string, Bucket>();
  for (const part of parts) {
    const material = materials[part.key]!;
    const signature = cityLod.on ? mergeSignature(material) : null;
    const id = signature === null ? `chave ${part.key}` : signature;
    let bucket = buckets.get(id);
    if (!bucket) {
      bucket = { keys: new Set(), materials: new Set(), signature, parts: [] };
      buckets.set(id, bucket);
    }
    bucket.keys.add(part.key);
    bucket.materials.add(material);
    bucket.parts.push(part);
  }
  return buckets;
}

function joinBucket(bucket: Bucket, materials: Materials): { geometry: BufferGeometry | null; material: Material } {
  const [first] = bucket.materials;
  let material = first!;
  // A lone material is used as it is. With several, each part takes its own values into its
  // vertices before the merge, because the shared material has roughness and metalness 1: a part
  // with roughness 0.4 ends at 1 × 0.4, times its map. After the merge the parts could no longer
  // be told apart.
  if (bucket.signature !== null && bucket.materials.size > 1) {
    const alike = [...bucket.materials];
    const merged = { cutOut: alike.some(isOccPure), edges: alike.some(hasUpperEdge) };
    material = cityMaterial(bucket.signature, material as MeshStandardMaterial, merged);
    for (const part of bucket.parts) bakeMaterialAttributes(part.g, materials[part.key] as MeshStandardMaterial);
  }
  return { geometry: mergeGeos(bucket.parts.map((part) => part.g)), material };
}

/** One merged shape for each face side that occurs. */
function bySide(
  parts: CityPart[],
  materials: Materials,
  shape: (part: CityPart) => BufferGeometry,
): [Side, BufferGeometry][] {
  const lists = new Map<Side, BufferGeometry[]>();
  for (const part of parts) {
    const side = standInSide(materials[part.key]!);
    const list = lists.get(side);
    if (list) list.push(shape(part));
    else lists.set(side, [shape(part)]);
  }
  const merged: [Side, BufferGeometry][] = [];
  for (const [side, list] of lists) {
    const geometry = mergeGeos(list);
    if (geometry) merged.push([side, geometry]);
  }
  return merged;
}

/** Forgets the silhouettes and far views below an object that goes. */
export function unregisterCityParts(root: Object3D): void {
  const gone = new Set<Object3D>();
  // Call this while the meshes still hang below the root, since detached ones are not found.
  // Nothing is disposed here.
  root.traverse((object) => {
    gone.add(object);
    cityLod.proxies.delete(object as Mesh);
  });
  // The first far mesh is enough to know an entry by: `addFarView` makes no entry without meshes
  // and hangs them all under one parent.
  cityLod.lods = cityLod.lods.filter((entry) => !gone.has(entry.lods[0]!));
}
