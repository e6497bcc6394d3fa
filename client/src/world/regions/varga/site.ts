/** What the builders of the steppe and its city share: one batcher with a zone for each district and each place. */
import { type BufferGeometry, Group, Matrix4, type Object3D } from "three";
import type { MeshBatcher } from "../../../render/geometry/mesh-batcher";
import { eachMesh } from "../../../render/geometry/meshes";
import { cone, sphere } from "../../../render/geometry/round-shapes";
import { placeClone } from "../../areas/kits";
import { groundGlow } from "../../fire-light";
import type { PostSite } from "../../post-pieces";
import { VARGA_PLACES } from "../../terrain/regions/varga";
import { vargaDistrict } from "../../terrain/regions/varga-city";
import { heightAt } from "../../terrain/space";
import { type TownGround, TownSite } from "../../town/site";
import type { GroundPoint, WorldPoint } from "../../types";
import type { Site } from "../site";

const _identity = new Matrix4();

/** Pieces too small to cast a shadow of their own outline. */
export const SMALL = { proxy: false } as const;
const ONE = [1, 1, 1] as const;

const SACK = sphere(0.32, 8, 6);
const SACK_NECK = cone(0.14, 0.2, 7).rotateX(Math.PI);

export class Steppe extends TownSite<TownGround> {
  readonly region: Site;
  /** Takes things that stay out of the shadows. */
  readonly small: Pick<MeshBatcher, "put"> = {
    put: (shape, key, x, y, z, yaw = 0, sx = 1, sy = sx, sz = sx, rotX = 0, rotZ = 0) =>
      this.batcher.put(shape, key, x, y, z, yaw, sx, sy, sz, rotX, rotZ, SMALL),
  };

  constructor(region: Site) {
    const { grp, world, quality, rng, P } = region;
    super(grp, world, { heightAt, quality, rng, P });
    this.region = region;
  }

  /**
   * Where wheat and reeds grow: nowhere on weak devices. They draw their numbers all the same, or the stones that are
   * placed after them would lie elsewhere.
   */
  get meadow(): Object3D {
    return this.high ? this.region.grp : new Group();
  }

  get high(): boolean {
    return this.options.quality !== "baixo";
  }

  /** A point of the city as one of the world. What is put next belongs to its district. */
  inCity({ x, z }: GroundPoint): WorldPoint {
    this.batcher.zone(vargaDistrict(x, z));
    return this.region.at(VARGA_PLACES.post, x, z);
  }

  /** A frame on the city's ground; +z looks along `yaw`. */
  frame(place: GroundPoint, yaw = 0): Matrix4 {
    const { x, y, z } = this.inCity(place);
    return new Matrix4().makeRotationY(yaw).setPosition(x, y, z);
  }

  /** Adds a piece that stays out of the shadows. */
  detail(
    frame: Matrix4,
    shape: BufferGeometry,
    key: string,
    x: number,
    y: number,
    z: number,
    rotX = 0,
    rotY = 0,
    rotZ = 0,
  ): void {
    this.add(frame, shape, key, x, y, z, rotX, rotY, rotZ, ONE, SMALL);
  }

  /** A place of the steppe, with its own zone, for the pieces that all regions share. */
  place(name: string, place: GroundPoint): PostSite {
    const { region } = this;
    const batcher = this.batcher.zone(name);
    return { ...region.post(place, "post"), batcher, kit: null };
  }

  /** A copy of a kit's model in the steppe's own colours, `tall` times as high; null when there is none. */
  kitPiece(name: string, x: number, y: number, z: number, yaw = 0, tall = 1): Object3D | null {
    const { kits, M } = this.region;
    const model = kits["post"]?.[name];
    if (!model || !M["kitVarga"]) return null;
    const copy = placeClone(model, x, y, z, yaw);
    copy.scale.y = tall;
    copy.updateMatrixWorld(true);
    eachMesh(copy, ({ geometry, matrixWorld }) => this.batcher.add(geometry, "kitVarga", matrixWorld));
    return copy;
  }

  /** Light on the ground, in a zone of its own. */
  override addPool(x: number, z: number, radius: number): void {
    const { batcher } = this;
    const before = batcher.cur.name;
    batcher.zone("pocas");
    batcher.add(groundGlow(x, z, radius, this.region.drawn), "pool", _identity, { proxy: false, lod: false });
    batcher.zone(before);
  }

  sack(x: number, z: number, up = 0): void {
    const yaw = 6 * this.rng();
    this.batcher.put(SACK, "wheat", x, this.ground(x, z) + 0.3 + up, z, yaw, 1, 1.3, 0.85, 0, 0, SMALL);
    this.batcher.put(SACK_NECK, "wheat", x, this.ground(x, z) + 0.7 + up, z, yaw, 1, 1, 1, 0, 0, SMALL);
  }
}
