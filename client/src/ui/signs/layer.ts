import {
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  PlaneGeometry,
  type Scene,
  ShaderMaterial,
  Vector2,
  Vector3,
} from "three";
import { feature, lasting } from "../../base/feature";
import { clamp01, lerp } from "../../base/numbers";
import type { Game } from "../../game/game";
import type { Npc } from "../../game/types";
import { addOverlay } from "../../render/overlays";
import { viewport } from "../hud/spacing";
import { npcIconAtlas, PER_ROW, type SignAtlas, signTexture } from "./atlas";
import { contractsWait, hasRole, npcIconsEnabled } from "./roles";

/** How signs stand over the heads: metres to the player, and pixels. */
export const NPC_ICON_LAYOUT = {
  /** Most signs at once. */
  max: 48,
  /** Fully there up to `near`, gone from `far` on. */
  near: 36,
  far: 46,
  /** Up to 20 m, and from 40 m on. */
  size: 24,
  sizeFar: 18,
  /** Over the name, and where no name shows. */
  liftLabel: 47,
  liftHead: 14,
} as const;

const { max, near, far, size, sizeFar, liftLabel, liftHead } = NPC_ICON_LAYOUT;

/** Above somebody's feet, m. */
const HEAD = 2.5;
/** Whose sign may lie over the hero, m, and how far from him it is whole again, px. */
const BEFORE_HERO = 5;
const CLEAR_OF_HERO = 10;
const LIT_PERIOD = 0.5;

const _at = new Vector3();

const VERTEX = `
  attribute vec3 aPos;
  attribute vec4 aInfo;
  uniform vec2 uPx;
  varying vec2 vUv;
  varying float vOpacity;
  void main() {
    vec4 at = projectionMatrix * viewMatrix * vec4(aPos, 1.0);
    at.xy += (position.xy * aInfo.w + vec2(0.0, aInfo.z)) * uPx * at.w;
    // Who is behind the camera has no place on the screen.
    gl_Position = at.w <= 0.0 ? vec4(2.0, 2.0, 2.0, 1.0) : at;
    vec2 tile = vec2(mod(aInfo.x, ${PER_ROW}.0), floor(aInfo.x / ${PER_ROW}.0));
    vUv = vec2(tile.x + uv.x, ${PER_ROW - 1}.0 - tile.y + uv.y) / ${PER_ROW}.0;
    vOpacity = aInfo.y;
  }`;

const FRAGMENT = `
  uniform sampler2D uAtlas;
  varying vec2 vUv;
  varying float vOpacity;
  void main() {
    gl_FragColor = texture2D(uAtlas, vUv);
    gl_FragColor.a *= vOpacity;
    if (gl_FragColor.a < 0.02) discard;
    #include <colorspace_fragment>
  }`;

/** Every sign over every head: one mesh, one texture. Lives as long as its scene. */
export class NpcIconLayer {
  atlas: SignAtlas;
  mesh: Mesh<InstancedBufferGeometry, ShaderMaterial>;
  /** Who carries a sign in this frame, in the order of the instances. */
  shown: Npc[] = [];
  /** Roles whose sign is lit. */
  lit: { [role: string]: boolean } = { contratos: false };
  litT = 0;
  private litTiles: ReadonlyMap<string, number | undefined>;
  aPos: Float32Array;
  /** Tile, opacity, lift and size of each. */
  aInfo: Float32Array;
  /** Whether a sign stands elsewhere than the card was told. */
  private moved = false;
  private time = 0;
  /** The page's size for which the signs' was reckoned. */
  private page = new Vector2();

  constructor(scene: Scene) {
    this.atlas = npcIconAtlas();
    this.litTiles = new Map(Object.keys(this.lit).map((role) => [role, this.atlas.tiles[`${role}_lit`]]));
    const plane = new PlaneGeometry(1, 1);
    const geometry = new InstancedBufferGeometry();
    geometry.index = plane.index;
    geometry.setAttribute("position", plane.getAttribute("position"));
    geometry.setAttribute("uv", plane.getAttribute("uv"));
    const buffer = (name: string, width: number): Float32Array => {
      const attribute = new InstancedBufferAttribute(new Float32Array(max * width), width).setUsage(DynamicDrawUsage);
      geometry.setAttribute(name, attribute);
      return attribute.array as Float32Array;
    };
    this.aPos = buffer("aPos", 3);
    this.aInfo = buffer("aInfo", 4);
    geometry.instanceCount = 0;
    const material = new ShaderMaterial({
      vertexShader: VERTEX,
      fragmentShader: FRAGMENT,
      uniforms: { uAtlas: { value: signTexture(this.atlas) }, uPx: { value: new Vector2(2 / 800, 2 / 600) } },
      transparent: true,
      depthTest: false,
      depthWrite: false,
      fog: false,
      toneMapped: false,
    });
    this.mesh = new Mesh(geometry, material);
    this.mesh.name = "npcicones";
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = 990;
    this.mesh.visible = false;
    scene.add(this.mesh);
    addOverlay(this.mesh);
  }

  update(game: Game, dt: number): void {
    this.time += dt;
    this.litT -= dt;
    if (this.litT <= 0) {
      this.litT = LIT_PERIOD;
      this.lit.contratos = contractsWait(game);
    }
    const { geometry } = this.mesh;
    // Filled from the front: an emptied list would be made anew by every frame.
    let count = 0;
    if (this.atlas.painted && npcIconsEnabled())
      for (const npc of game.npcs) if (count < max && this.place(npc, count, game)) count++;
    this.shown.length = count;
    geometry.instanceCount = count;
    this.mesh.visible = count > 0;
    if (!count) return;
    // People mostly stand: the card knows where.
    if (this.moved) geometry.getAttribute("aPos").needsUpdate = true;
    this.moved = false;
    geometry.getAttribute("aInfo").needsUpdate = true;
    const { width, height } = viewport;
    if (width === this.page.x && height === this.page.y) return;
    this.page.set(width, height);
    this.mesh.material.uniforms.uPx?.value.set(2 / width, 2 / height);
  }

  /** Answers whether somebody carries a sign that can be seen. */
  private place(npc: Npc, i: number, game: Game): boolean {
    const { pos } = game;
    if (!hasRole(npc.role)) return false;
    const dx = npc.pos.x - pos.x;
    const dz = npc.pos.z - pos.z;
    const d = Math.sqrt(dx * dx + dz * dz);
    if (d > far) return false;
    this.shown[i] = npc;
    this.move(3 * i, npc.pos.x);
    this.move(3 * i + 1, npc.pos.y + HEAD);
    this.move(3 * i + 2, npc.pos.z);

    const { tiles } = this.atlas;
    const lit = this.lit[npc.role] ? this.litTiles.get(npc.role) : undefined;
    const breath = lit === undefined ? 1 : 1 + 0.06 * Math.sin(3.2 * this.time);
    this.aInfo[4 * i] = lit ?? tiles[npc.role] ?? 0;
    this.aInfo[4 * i + 1] = d < near ? 1 : 1 - (d - near) / (far - near);
    this.aInfo[4 * i + 2] = lerp(liftLabel, liftHead, clamp01((d - 23) / 3));
    this.aInfo[4 * i + 3] = lerp(size, sizeFar, clamp01((d - 20) / 20)) * breath;
    if (d < BEFORE_HERO && dz > 0) this.aInfo[4 * i + 1] = this.besideHero(i, game);
    return true;
  }

  private move(at: number, to: number): void {
    const place = Math.fround(to);
    if (this.aPos[at] === place) return;
    this.aPos[at] = place;
    this.moved = true;
  }

  /** 0 for a sign that would lie on the hero's face, 1 for one that keeps clear of him. */
  private besideHero(i: number, { camera, ui }: Game): number {
    const hero = ui.heroSpot;
    if (!hero) return 1;
    _at.fromArray(this.aPos, 3 * i).project(camera);
    const half = size / 2;
    const x = ((_at.x + 1) / 2) * viewport.width;
    const y = ((1 - _at.y) / 2) * viewport.height - liftLabel;
    const gap = Math.max(Math.abs(x - hero.x) - hero.halfWidth, Math.abs(y - hero.y) - hero.half) - half;
    return clamp01(gap / CLEAR_OF_HERO);
  }
}

export const signOps = feature({
  npcIcons: lasting((): NpcIconLayer | null => null),

  npcIconTick(dt: number): void {
    if (typeof document === "undefined" || !this.scene) return;
    this.npcIcons ??= new NpcIconLayer(this.scene);
    this.npcIcons.update(this, dt);
  },
});
