import {
  ACESFilmicToneMapping,
  Color,
  DirectionalLight,
  Fog,
  HemisphereLight,
  PCFShadowMap,
  PerspectiveCamera,
  PointLight,
  Scene,
  SRGBColorSpace,
  VSMShadowMap,
  WebGLRenderer,
} from "three";
import { inTime } from "../base/in-time";
import { skyEnvironment } from "../render/environment";
import { HazeColor } from "../render/haze";
import { drawOurWay } from "../render/own-drawing";
import { installGradeToneMapping } from "../render/post/grade";
import { checksShaders, type RenderSettings } from "../render/settings";
import { drawsInSoftware, gpuName } from "./gpu-name";

const HAZE = "#6e7f8c";

/**
 * Milliseconds for programs that are linked side by side: when the card is lost meanwhile, nobody says that they are
 * ready. What is missing then is linked when it is drawn.
 */
const LINKING = 60_000;

/** Throws when the device cannot draw. */
export function createRenderer(settings: RenderSettings): WebGLRenderer {
  const renderer = new WebGLRenderer({
    antialias: settings.direct,
    stencil: false,
    powerPreference: "high-performance",
  });
  renderer.debug.checkShaderErrors = checksShaders();
  renderer.setPixelRatio(Math.min(devicePixelRatio, settings.startRatio));
  renderer.setSize(innerWidth, innerHeight);
  renderer.outputColorSpace = SRGBColorSpace;
  renderer.toneMapping = ACESFilmicToneMapping;
  renderer.toneMappingExposure = 1;
  if (settings.direct) installGradeToneMapping(renderer);
  renderer.shadowMap.enabled = settings.shadowMap > 0;
  renderer.shadowMap.type = settings.quality === "alto" && !settings.direct ? VSMShadowMap : PCFShadowMap;
  renderer.shadowMap.autoUpdate = settings.shadowEveryFrame;
  // The frame loop resets the counters, so that they cover the whole frame with all its passes.
  renderer.info.autoReset = false;
  // Looking at a texture several times for each point is a card's work: a processor needs a minute for one frame.
  if (settings.anisotropy === 1 || drawsInSoftware(gpuName(renderer))) renderer.capabilities.getMaxAnisotropy = () => 1;
  const link = renderer.compileAsync.bind(renderer);
  renderer.compileAsync = async (scene, camera, target) => {
    if (renderer.extensions.has("KHR_parallel_shader_compile")) return inTime(link(scene, camera, target), LINKING);
    renderer.compile(scene, camera, target); // the library would complain of what the browser lacks
    return scene;
  };
  renderer.domElement.id = "gl";
  document.getElementById("app")?.append(renderer.domElement);
  drawOurWay(renderer);
  document.body.classList.toggle("post", !settings.direct);
  return renderer;
}

export interface Stage {
  scene: Scene;
  camera: PerspectiveCamera;
  sun: DirectionalLight;
  hemi: HemisphereLight;
}

/**
 * Holds the place of the hero's own light until the game brings it. Every program is compiled for a number of
 * lights: with one more at the start of the game, all of them would be compiled again.
 */
export const spareLight = new PointLight(0xffffff, 0, 14, 1.6);

/** The empty scene with its haze, camera and two lights. */
export function createScene(renderer: WebGLRenderer, settings: RenderSettings): Stage {
  const scene = new Scene();
  scene.background = new Color(HAZE);
  scene.fog = new Fog(HAZE, 40, 140);
  scene.fog.color = new HazeColor(HAZE);
  scene.environment = skyEnvironment(renderer);
  scene.environmentIntensity = 0.55;
  const camera = new PerspectiveCamera(40, innerWidth / innerHeight, 0.5, 160);
  const hemi = new HemisphereLight("#b8c8e0", "#3a3024", 0.55);
  const sun = new DirectionalLight("#ffe2b8", 2.8);
  sun.position.set(30, 50, 20);
  if (settings.shadowMap) {
    sun.castShadow = true;
    sun.shadow.mapSize.setScalar(settings.shadowMap);
    const { camera: box } = sun.shadow;
    box.left = box.bottom = -settings.shadowBox;
    box.right = box.top = settings.shadowBox;
    box.near = 5;
    box.far = settings.shadowFar;
    sun.shadow.bias = -0.0005;
    sun.shadow.normalBias = 0.05;
  }
  scene.add(hemi, sun, sun.target);
  if (settings.quality !== "baixo") scene.add(spareLight);
  return { scene, camera, sun, hemi };
}
