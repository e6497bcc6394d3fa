import {
  BoxGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  PerspectiveCamera,
  PlaneGeometry,
  type Scene,
  Vector3,
  WebGLRenderer,
} from "three";
import { initModels } from "../../client/src/models/models";
import { skyEnvironment } from "../../client/src/render/environment";
import { installGradeToneMapping } from "../../client/src/render/post/grade";
import { renderSettings } from "../../client/src/render/settings";
import { makeTextures } from "../../client/src/render/textures/make-textures";
import { uOcc, uRim } from "../../client/src/render/uniforms";
import { createScene } from "../../client/src/start/scene-setup";

/** Where the camera stands: `yaw` 0 sees the figure's face, π/2 its left side. Lengths in metres. */
export interface View {
  yaw?: number;
  pitch?: number;
  /** Height of the picture at the figure. Without it the camera comes as close as the whole figure allows. */
  tall?: number;
  /** Height of the picture's middle above the ground. */
  middle?: number;
  /** The head as the portrait of the character shows it. */
  portrait?: boolean;
}

export interface Studio {
  renderer: WebGLRenderer;
  scene: Scene;
  camera: PerspectiveCamera;
  /** Shows the figure and nothing else. The player's own is lit a little more than others, as in the game. */
  show(figure: Object3D | null, player?: boolean): void;
  /** Moves the ground's marks back, as if the figure had walked this far. */
  walk(metres: number): void;
  aim(view: View, aspect: number): void;
  night(on: boolean): void;
  black(on: boolean): void;
}

const FOV = 22;
/** Share of the picture that a framed figure fills. */
const FILL = 0.9;

/** Moves the camera along one line of sight until the figure, as it is posed, just fills the picture. */
function frameFigure(camera: PerspectiveCamera, figure: Object3D, yaw: number, pitch: number, aspect: number): void {
  const away = new Vector3(Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), Math.cos(yaw) * Math.cos(pitch));
  const right = new Vector3(Math.cos(yaw), 0, -Math.sin(yaw));
  const up = away.clone().cross(right);
  const points: Vector3[] = [];
  figure.updateMatrixWorld(true);
  figure.traverse((object) => {
    const mesh = object as Mesh;
    if (!mesh.isMesh || mesh.name === "shadow") return;
    for (let i = 0; i < mesh.geometry.getAttribute("position").count; i++) {
      const point = mesh.getVertexPosition(i, new Vector3()).applyMatrix4(mesh.matrixWorld);
      points.push(new Vector3(point.dot(right), point.dot(up), point.dot(away)));
    }
  });
  const high = Math.tan((FOV / 2) * (Math.PI / 180)) * FILL;
  const wide = high * aspect;
  /** Where the camera must stand on one axis so that both ends of the figure lie on the picture's edges. */
  const span = (axis: "x" | "y", slope: number) => {
    let low = Number.POSITIVE_INFINITY;
    let top = Number.NEGATIVE_INFINITY;
    for (const point of points) {
      low = Math.min(low, point[axis] - slope * point.z);
      top = Math.max(top, point[axis] + slope * point.z);
    }
    return { at: (top + low) / 2, distance: (top - low) / (2 * slope) };
  };
  const [x, y] = [span("x", wide), span("y", high)];
  camera.aspect = aspect;
  camera.updateProjectionMatrix();
  camera.position
    .set(0, 0, 0)
    .addScaledVector(right, x.at)
    .addScaledVector(up, y.at)
    .addScaledVector(away, Math.max(x.distance, y.distance));
  camera.lookAt(camera.position.clone().sub(away));
}

/** The game's own light over a plain floor with a mark every half metre, and a post as tall as a man. */
export async function openStudio(): Promise<Studio> {
  const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
  installGradeToneMapping(renderer);
  renderer.shadowMap.enabled = true;
  const settings = { ...renderSettings("medio"), shadowMap: 1024, shadowBox: 6, shadowFar: 90 };
  const { scene, sun, hemi } = createScene(renderer, settings);
  scene.environment = skyEnvironment(renderer);
  scene.fog = null;
  sun.position.set(14, 30, 26);
  const textures = await makeTextures("medio");
  initModels(textures, null);

  const floor = new Mesh(new PlaneGeometry(60, 60), new MeshStandardMaterial({ color: 0x5c6350, roughness: 1 }));
  floor.rotation.x = -Math.PI / 2;
  floor.receiveShadow = true;
  const lines = new Group();
  const mark = new MeshBasicMaterial({ color: 0x30352a });
  for (let i = -24; i <= 24; i++) {
    const line = new Mesh(new PlaneGeometry(12, i % 2 ? 0.012 : 0.03), mark);
    line.rotation.x = -Math.PI / 2;
    line.position.set(0, 0.004, i / 2);
    lines.add(line);
  }
  const post = new Mesh(new BoxGeometry(0.05, 1.8, 0.05), new MeshStandardMaterial({ color: 0x8a7a60 }));
  post.position.set(-1.1, 0.9, 0);
  post.castShadow = true;
  scene.add(floor, lines, post);

  const camera = new PerspectiveCamera(FOV, 1, 0.1, 200);
  let shown: Object3D | null = null;
  const blackMaterial = new MeshBasicMaterial({ color: 0 });
  const day = scene.background;
  const target = new Vector3();
  return {
    renderer,
    scene,
    camera,
    show(figure, player = false) {
      uOcc.value.y = player ? 0 : -99;
      if (shown) scene.remove(shown);
      shown = figure;
      if (figure) scene.add(figure);
    },
    walk(metres) {
      lines.position.z = -(metres % 1);
    },
    aim({ yaw = 0.5, pitch = 0.12, tall, middle = (tall ?? 0) * 0.45, portrait }, aspect) {
      const head = portrait && shown?.getObjectByName("head");
      camera.fov = head ? 30 : FOV;
      if (head) {
        shown?.updateMatrixWorld(true);
        head.getWorldPosition(target).add(new Vector3(0, 0.12, 0));
        camera.aspect = 1;
        camera.updateProjectionMatrix();
        camera.position.copy(target).add(new Vector3(0.18, 0.05, 0.62));
        camera.lookAt(target);
        return;
      }
      if (tall === undefined) {
        if (shown) frameFigure(camera, shown, yaw, pitch, aspect);
        return;
      }
      const distance = tall / 2 / Math.tan((FOV / 2) * (Math.PI / 180));
      camera.aspect = aspect;
      camera.updateProjectionMatrix();
      target.set(0, middle, 0);
      camera.position.set(
        Math.sin(yaw) * Math.cos(pitch) * distance,
        middle + Math.sin(pitch) * distance,
        Math.cos(yaw) * Math.cos(pitch) * distance,
      );
      camera.lookAt(target);
    },
    night(on) {
      sun.intensity = on ? 0.35 : 2.8;
      sun.color.set(on ? "#8aa4d8" : "#ffe2b8");
      hemi.intensity = on ? 0.18 : 0.55;
      scene.environmentIntensity = on ? 0.12 : 0.55;
      uRim.value = on ? 0.8 : 0.35;
    },
    black(on) {
      scene.overrideMaterial = on ? blackMaterial : null;
      const disc = shown?.getObjectByName("shadow");
      if (disc) disc.visible = !on;
      floor.visible = lines.visible = post.visible = !on;
      scene.background = on ? null : day;
      renderer.setClearColor(0xd8d4c8, 1);
    },
  };
}
