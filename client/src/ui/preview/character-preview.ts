import {
  type BufferGeometry,
  CylinderGeometry,
  DirectionalLight,
  Group,
  HemisphereLight,
  MathUtils,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  PerspectiveCamera,
  Scene,
  type Texture,
  TorusGeometry,
  Vector3,
  type WebGLRenderer,
} from "three";
import { download } from "../../base/download";
import { shipped } from "../../base/shipped";
import { readStored } from "../../base/storage";
import { ITEMS } from "../../data";
import { freeBody } from "../../game/character/free-body";
import { capeTier } from "../../game/rules/appearance";
import { newAnimState } from "../../models/anim-state";
import { animate, makeHumanoid, setManto } from "../../models/models";
import type { AnimState, HumanoidModel } from "../../models/types";
import { charMaterial } from "../../render/materials/vertex-pbr";
import type { World } from "../../world/types";
import { makeEl, query } from "../dom";
import { itemPictures, PICTURE_LIST, readPictureList } from "../icons/picture-set";
import type { Appearance, HeroLook, PictureMaker } from "../types";
import { dressHeld, rigOptionsFromEquip } from "./dressing";
import { drawIcons, drawMissingIcons, frameObject } from "./icon-maker";
import { itemMesh, itemObject } from "./item-models";
import { potionParts } from "./items/goods";
import { OffscreenCamera } from "./offscreen-camera";

/** Seconds between two pictures of the turning character. */
const FRAME = 1 / 30;
const PORTRAIT = 192;
/** Radians for each pixel that a finger moves sideways. */
const TURN = 0.012;

/** Parts of the hero's height: his eyes, and what the picture shows at least, round which middle. */
const EYES = 0.915;
const WHOLE = { wide: 0.75, high: 1.12, middle: 0.49 } as const;
const BUST = { wide: 0.42, high: 0.5, middle: 0.78 } as const;
/** Degrees from the picture's lower edge to its upper one. */
const FIELD = 28;

const _head = new Vector3();

/** Skin and cloth want a softer light than things of metal and wood. */
const SOFT = 0.6;

function litScene(environment: Texture | null, strength = 1): Scene {
  const scene = new Scene();
  const key = new DirectionalLight(0xffe2c0, 3.2 * strength);
  key.position.set(-2, 4, 3);
  const rim = new DirectionalLight(0x9ab8ff, 2.6);
  rim.position.set(2, 2, -4);
  scene.add(key, rim, new HemisphereLight(0xc8d0e0, 0x302418, 0.7 * strength));
  scene.environment = environment;
  scene.environmentIntensity = 0.8 * strength;
  return scene;
}

/** A stone drum with a glowing ring. */
function makePedestal(world: World): Group {
  const rock = world.T?.["rock"];
  const stone = new MeshStandardMaterial({
    color: 0x8a8278,
    roughness: 0.9,
    ...(rock && { map: rock.map, normalMap: rock.normalMap }),
  });
  const drum = new Mesh(new CylinderGeometry(0.75, 0.85, 0.16, 32), stone);
  drum.position.y = -0.08;
  const glow = new MeshStandardMaterial({ color: 0x3a2a10, emissive: 0xffb84a, emissiveIntensity: 1.5 });
  const ring = new Mesh(new TorusGeometry(0.72, 0.015, 6, 48), glow);
  ring.rotation.x = Math.PI / 2;
  ring.position.y = 0.005;
  return new Group().add(drum, ring);
}

/**
 * Shows a character outside the world: turning on a pedestal, or as a portrait. Owns its scenes and the shown body;
 * borrows the game's renderer and leaves it as it was.
 */
export class CharacterPreview implements PictureMaker {
  readonly world: World;
  readonly r: WebGLRenderer;
  readonly canvas = makeEl("canvas", "preview3d");
  readonly scene: Scene;
  readonly iconScene: Scene;
  readonly cam = new PerspectiveCamera(30, 1, 0.05, 50);
  readonly iconCam = new PerspectiveCamera(30, 1, 0.05, 50);

  /** Material of all items that are drawn here. */
  readonly mat: MeshStandardMaterial;

  /** Item to picture address: of a painted file, or of a drawing made in the background. */
  icons: Record<string, string> = {};
  /** Keys of all painted pictures. Absent without a list of them. */
  art?: ReadonlySet<string>;
  iconsReady: Promise<number>;

  /** Turn of the character in radians; kept when it is shown again. */
  yaw = 0.4;
  container: HTMLElement | null = null;
  /** Shown down to the hips, for whoever chooses a face; else from head to foot. */
  near = false;
  heroOpts: HeroLook | null = null;
  hero: HumanoidModel | null = null;
  /** What the hero was built from. */
  sig = "";
  anim: AnimState = newAnimState();
  pedestal: Group | null = null;
  /** Seconds gathered toward the next picture. */
  acc = 0;

  private readonly offscreen: OffscreenCamera;

  constructor(world: World, renderer: WebGLRenderer, environment: Texture | null) {
    this.world = world;
    this.r = renderer;
    this.scene = litScene(environment, SOFT);
    this.iconScene = litScene(environment);
    this.offscreen = new OffscreenCamera(renderer);
    this.mat = charMaterial(world.T);
    this.iconsReady = this.loadPrebuilt();
    this.bindTurning();
  }

  /** Hands every item its painted picture. Answers how many have one: none without the list, or when switched off. */
  async loadPrebuilt(): Promise<number> {
    if (readStored("tessmar_icones") === "0" || !shipped.has(PICTURE_LIST)) return 0;
    try {
      const answer = await download(PICTURE_LIST);
      const art = answer.ok ? readPictureList(await answer.json()) : null;
      if (!art) return 0;
      this.art = art;
      const pictures = itemPictures(art);
      this.icons = { ...pictures, ...this.icons };
      return Object.keys(pictures).length;
    } catch {
      return 0;
    }
  }

  async buildIconsAsync(onEach: (id: string) => void, wanted: () => string[] = () => []): Promise<void> {
    await this.iconsReady;
    await drawMissingIcons(
      () => this.icons,
      (id) => this.buildIcons([id]),
      onEach,
      wanted,
    );
  }

  buildIcons(ids: readonly string[] = Object.keys(ITEMS)): Record<string, string> {
    return drawIcons(this, ids);
  }

  itemObject(id: string): Object3D | null {
    return itemObject(id, this.mat);
  }

  mesh(parts: readonly BufferGeometry[]): Mesh {
    return itemMesh(parts, this.mat);
  }

  potionParts(color: number): BufferGeometry[] {
    return potionParts(color);
  }

  frame(object: Object3D, direction: Vector3, margin?: number): void {
    frameObject(this.iconCam, object, direction, margin);
  }

  draw(w: number, h: number, canvas = this.canvas, scene = this.scene, camera = this.cam): HTMLCanvasElement {
    return this.offscreen.draw(w, h, canvas, scene, camera);
  }

  /** The character's head, as the address of a picture. */
  portrait(state: Appearance, look: HeroLook): string {
    const model = makeHumanoid(rigOptionsFromEquip(state, look));
    const scene = litScene(this.scene.environment, SOFT).add(model.root);
    try {
      model.root.updateMatrixWorld(true);
      model.bones["head"]?.getWorldPosition(_head);
      _head.y += 0.12;
      this.iconCam.position.set(_head.x + 0.18, _head.y + 0.05, _head.z + 0.62);
      this.iconCam.lookAt(_head);
      return this.draw(PORTRAIT, PORTRAIT, makeEl("canvas"), scene, this.iconCam).toDataURL();
    } finally {
      model.root.removeFromParent();
      freeBody(model.root);
    }
  }

  attach(container: HTMLElement, state: Appearance, look: HeroLook, near = false): void {
    this.near = near;
    if (this.container === container && this.canvas.parentElement === container) {
      if (this.sigOf(state) !== this.sig) this.setHero(state);
      return;
    }
    this.container = container;
    this.heroOpts = look;
    container.append(this.canvas);
    if (!this.hero || this.sigOf(state) !== this.sig) this.setHero(state);
    else this.scene.add(this.hero.root);
    this.pedestal ??= makePedestal(this.world);
    this.scene.add(this.pedestal);
    this.acc = FRAME; // the first picture comes at once
  }

  /** All of a record that calls for a new body. Gloves, legs and boots are dressed by `setHero` alone. */
  sigOf({ equip, color, skin, look }: Appearance): string {
    const { weapon, back, shield, helm, chest } = equip;
    return [
      ...[weapon?.id, weapon?.mat, back?.id, shield?.id, helm?.id, helm?.mat, chest?.id, chest?.mat],
      ...[color, skin, JSON.stringify(look ?? null)],
    ].join("|");
  }

  setHero(state: Appearance): void {
    if (!this.heroOpts) return;
    this.sig = this.sigOf(state);
    if (this.hero) {
      this.hero.root.removeFromParent();
      freeBody(this.hero.root);
    }
    this.hero = makeHumanoid(rigOptionsFromEquip(state, this.heroOpts));
    // The game's camera does not see him here: he would stand with spread arms, and then move six times a second.
    this.hero.hero = true;
    dressHeld(this.hero, state.equip);
    setManto(this.hero, capeTier(state.equip.back));
    this.anim = newAnimState({ vitrine: true });
    if (this.container) this.scene.add(this.hero.root);
  }

  detach(): void {
    this.canvas.remove();
    this.container = null;
    this.hero?.root.removeFromParent();
    this.pedestal?.removeFromParent();
  }

  update(dt: number): void {
    const { hero, canvas, cam } = this;
    if (!this.container || !hero) return;
    if (!canvas.isConnected) {
      // The panel around it was written anew.
      const view = query(".dollview");
      if (!view) return;
      view.append(canvas);
    }
    const { clientWidth: w = 0, clientHeight: h = 0 } = canvas.parentElement ?? {};
    if (!w || !h) return;
    this.acc += dt;
    if (this.acc < FRAME) return;
    const step = this.acc;
    this.acc = 0;

    this.anim.t = (this.anim.t ?? 0) + step;
    animate(hero, this.anim, step);
    hero.root.rotation.y = this.yaw;
    const scale = Math.min(1.5, devicePixelRatio || 1) * (w * h > 90_000 ? 0.85 : 1);
    const width = Math.round(w * scale);
    const height = Math.round(h * scale);
    cam.fov = FIELD;
    cam.aspect = width / height;
    cam.updateProjectionMatrix();
    // The eye stands as high as the hero's, and the two look at each other.
    const { wide, high, middle } = this.near ? BUST : WHOLE;
    const shown = hero.height * Math.max(high, wide / cam.aspect);
    cam.position.set(0, EYES * hero.height, shown / (2 * Math.tan((FIELD / 2) * MathUtils.DEG2RAD)));
    cam.lookAt(0, middle * hero.height, 0);
    this.draw(width, height);
  }

  /** A finger that moves sideways over the character turns it. */
  private bindTurning(): void {
    const { canvas } = this;
    let x: number | null = null;
    canvas.addEventListener("pointerdown", (event) => {
      x = event.clientX;
      try {
        canvas.setPointerCapture(event.pointerId);
      } catch {
        // Scripted pointers cannot be captured.
      }
    });
    canvas.addEventListener("pointermove", (event) => {
      if (x === null) return;
      this.yaw += (event.clientX - x) * TURN;
      x = event.clientX;
    });
    const end = (): void => {
      x = null;
    };
    canvas.addEventListener("pointerup", end);
    canvas.addEventListener("pointercancel", end);
  }
}
