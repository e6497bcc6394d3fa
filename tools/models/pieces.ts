import { Group, type Mesh, type Object3D } from "three";
import { makeModelLoader } from "../../client/src/render/assets/model-loader";
import type { Studio } from "./studio";

/** How steeply the game's camera looks down, and how much of the world a picture of 1080 lines shows. */
const PITCH = 0.855;
const PIXELS_PER_METRE = 115;

const triangles = (piece: Object3D): number => {
  let count = 0;
  piece.traverse((object) => {
    const geometry = (object as Mesh).geometry;
    if (geometry) count += (geometry.index?.count ?? geometry.getAttribute("position").count) / 3;
  });
  return count;
};

interface Shown {
  name: string;
  piece: Object3D;
}

/** Every top-level piece of some model files, given as data addresses: close by, and as the game's camera sees it. */
export async function drawPieces(studio: Studio, files: readonly string[], night: boolean): Promise<HTMLCanvasElement> {
  const pieces: Shown[] = [];
  for (const file of files) {
    const { scene } = await (await makeModelLoader()).loadAsync(file);
    for (const piece of [...scene.children]) pieces.push({ name: piece.name, piece });
  }
  const columns = Math.min(4, pieces.length);
  const [width, height, label] = [400, 400, 18];
  const canvas = document.createElement("canvas");
  canvas.width = columns * width;
  canvas.height = Math.ceil(pieces.length / columns) * (height + label);
  const page = canvas.getContext("2d")!;
  page.fillStyle = "#16140f";
  page.fillRect(0, 0, canvas.width, canvas.height);
  page.font = "13px sans-serif";
  studio.renderer.setPixelRatio(1);
  studio.renderer.setSize(width, height, false);
  studio.night(night);
  pieces.forEach(({ name, piece }, i) => {
    const stand = new Group().add(piece);
    piece.traverse((object) => {
      object.castShadow = object.receiveShadow = true;
    });
    studio.show(stand);
    const x = (i % columns) * width;
    const y = Math.floor(i / columns) * (height + label);
    // Large: as close as it fits. In the corner: at its size on a desktop.
    studio.aim({ yaw: 0.45, pitch: PITCH }, 1);
    studio.renderer.render(studio.scene, studio.camera);
    page.drawImage(studio.renderer.domElement, x, y);
    studio.aim({ yaw: 0.45, pitch: PITCH, tall: height / PIXELS_PER_METRE, middle: 0.8 }, 1);
    studio.renderer.render(studio.scene, studio.camera);
    page.drawImage(studio.renderer.domElement, 130, 130, 140, 140, x + width - 140, y + height - 140, 140, 140);
    page.fillStyle = "#e8dfc8";
    page.fillText(`${name}: ${triangles(piece)} △`, x + 8, y + height + 13);
  });
  return canvas;
}
