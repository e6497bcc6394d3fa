import {
  CapsuleGeometry,
  Color,
  DirectionalLight,
  Fog,
  HemisphereLight,
  Mesh,
  MeshStandardMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  WebGLRenderer,
} from "three";

const renderer = new WebGLRenderer({ antialias: true, powerPreference: "high-performance" });
renderer.setSize(innerWidth, innerHeight);
renderer.shadowMap.enabled = true;
renderer.info.autoReset = false;
renderer.domElement.id = "gl";
document.getElementById("app")?.append(renderer.domElement);

const scene = new Scene();
scene.background = new Color("#6e7f8c");
scene.fog = new Fog("#6e7f8c", 40, 140);
const camera = new PerspectiveCamera(40, innerWidth / innerHeight, 0.5, 160);
scene.add(new HemisphereLight("#b8c8e0", "#3a3024", 0.55));
const sun = new DirectionalLight("#ffe2b8", 2.8);
sun.position.set(30, 50, 20);
sun.castShadow = true;
sun.shadow.camera.left = sun.shadow.camera.bottom = -22;
sun.shadow.camera.right = sun.shadow.camera.top = 22;
scene.add(sun, sun.target);

const ground = new Mesh(new PlaneGeometry(200, 200), new MeshStandardMaterial({ color: "#5b6b3a" }));
ground.rotation.x = -Math.PI / 2;
ground.receiveShadow = true;
const hero = new Mesh(new CapsuleGeometry(0.35, 1.1), new MeshStandardMaterial({ color: "#8a3b2e" }));
hero.castShadow = true;
scene.add(ground, hero);

const game = { pos: { x: 0, y: 0, z: 6 }, state: { dayTime: 0.5 } };
Object.assign(window, { __tessmar: { renderer, scene, camera, game } });

addEventListener("resize", () => {
  camera.aspect = innerWidth / innerHeight;
  camera.updateProjectionMatrix();
  renderer.setSize(innerWidth, innerHeight);
});

renderer.setAnimationLoop(() => {
  hero.position.set(game.pos.x, 0.9, game.pos.z);
  camera.position.set(game.pos.x, 10, game.pos.z + 12.5 * 0.62);
  camera.lookAt(game.pos.x, 1, game.pos.z);
  renderer.info.reset();
  renderer.render(scene, camera);
});
