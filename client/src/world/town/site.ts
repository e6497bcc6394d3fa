import { type BufferGeometry, Matrix4, type Object3D } from "three";
import { CityBatcher } from "../../render/city/city-batcher";
import { placement } from "../../render/geometry/mesh-batcher";
import { flameBillboard } from "../../render/materials/flame";
import type { CityPartOptions, Quality, TownProps } from "../../render/types";
import { fireLight, groundGlow } from "../fire-light";
import type { StationBuildApi } from "../stations/station-models";
import type { GroundPoint, World, WorldPoint } from "../types";

/** Puts a barrel or crates down, in scanned models where there are some. */
export type PutProp = (batcher: CityBatcher, props: TownProps) => void;

/** What every town needs. */
export interface TownGround {
  heightAt(x: number, z: number): number;
  quality: Quality;
  /** The valley's town shares it with the forest, which continues the same sequence. */
  rng(): number;
  /** Scanned props; null without. */
  P?: TownProps | null;
  /** Collects the props where their models come later. */
  lateProps?: PutProp[];
}

/** What the valley's town asks of whoever builds the valley. */
export interface TownOptions extends TownGround {
  /** The places of the valley that the town lays out. */
  AREAS: {
    readonly [place in "town" | "graveyard" | "orccamp"]: {
      readonly x: number;
      readonly z: number;
      readonly r: number;
    };
  };
  /** Where roads leave the town, in radians; the wall opens there. */
  ROAD_ANGLES: readonly number[];
  /** What of the town the title does without: `buildOutskirts` does it first. */
  later: (() => void)[];
}

/** The world's fields that the town reads and fills. */
export type TownWorld = Pick<World, "grid" | "stations" | "lights" | "fires" | "chimneys"> &
  Partial<
    Pick<
      World,
      "lightPool" | "houses" | "ankh" | "ankh2" | "lavaTex" | "lava" | "cidade" | "cauldron" | "interactables"
    >
  >;

/** Adds a shape in a house's own frame: its material, its place, and its turns in radians. */
export type AddShape = (
  shape: BufferGeometry,
  key: string,
  x: number,
  y: number,
  z: number,
  rotX?: number,
  rotY?: number,
  rotZ?: number,
) => void;

const _local = new Matrix4();
const _place = new Matrix4();

/**
 * What all builders of a town share: the batcher, the ground, and the ways to add a shape, a flame, a glow,
 * a light and an obstacle. Also the api of the station models.
 */
export class TownSite<Options extends TownGround = TownOptions> implements StationBuildApi {
  readonly batcher = new CityBatcher();
  readonly scene: Object3D;
  readonly world: TownWorld;
  readonly options: Options;

  constructor(scene: Object3D, world: TownWorld, options: Options) {
    this.scene = scene;
    this.world = world;
    this.options = options;
  }

  rng(): number {
    return this.options.rng();
  }

  ground(x: number, z: number): number {
    return this.options.heightAt(x, z);
  }

  /** The ground point `r` metres from a place, in the direction of an angle. */
  round(place: GroundPoint, r: number, angle: number): WorldPoint {
    const x = place.x + r * Math.cos(angle);
    const z = place.z + r * Math.sin(angle);
    return { x, y: this.ground(x, z), z };
  }

  /** A frame on the ground whose +z looks toward a point. */
  frameFacing(x: number, z: number, toX = 0, toZ = 0): Matrix4 {
    return new Matrix4().makeRotationY(Math.atan2(toX - x, toZ - z)).setPosition(x, this.ground(x, z), z);
  }

  /** A shape in a frame. Angles in radians, turned about z, y and x in that order. */
  add(
    frame: Matrix4,
    geometry: BufferGeometry,
    materialKey: string,
    x: number,
    y: number,
    z: number,
    rotX = 0,
    rotY = 0,
    rotZ = 0,
    scale: readonly [number, number, number] = [1, 1, 1],
    options?: CityPartOptions,
  ): void {
    placement(_local, x, y, z, rotY, scale[0], scale[1], scale[2], rotX, rotZ);
    this.batcher.add(geometry, materialKey, _place.multiplyMatrices(frame, _local), options);
  }

  collide(x: number, z: number, r: number, tag: string, barrier?: boolean): void {
    this.world.grid.add(x, z, r, tag, barrier);
  }

  addFire(
    x: number,
    y: number,
    z: number,
    scale: number,
    { color, int, smoke = false }: { color?: number; int?: number; smoke?: boolean } = {},
  ): void {
    const flame = flameBillboard(scale, color, int);
    flame.position.set(x, y, z);
    this.scene.add(flame);
    this.world.fires.push({ x, y: y + 0.4 * scale, z, flame, big: scale > 1.2, smoke });
  }

  addPool(x: number, z: number, radius: number, key = "pool"): void {
    const glow = groundGlow(x, z, radius, this.options.heightAt);
    this.batcher.add(glow, key, _place.identity(), { proxy: false, lod: false });
    // Where there are no lamps this is all the light of a fire: one layer can no more than double what it lies on.
    if (key === "pool" && this.options.quality === "baixo")
      this.batcher.add(glow, "poolWarm", _place.identity(), { proxy: false, lod: false });
  }

  addLight(x: number, y: number, z: number, color: number, intensity: number, distance: number): void {
    if (this.options.quality !== "baixo") fireLight(this.world, { x, y, z }, color, intensity, distance);
  }

  onCauldron(point: WorldPoint): void {
    this.world.cauldron = point;
  }

  onChimney(point: WorldPoint): void {
    this.world.chimneys.push(point);
  }
}
