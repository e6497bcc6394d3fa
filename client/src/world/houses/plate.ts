/*
 * Paints a name on a small board and wraps it as a new texture at each call, which `removeHouse`
 * later disposes.
 */
import { CanvasTexture, SRGBColorSpace } from "three";

/** The board before a house with its owner's name. */
export function housePlate(name: string): CanvasTexture {
  const canvas = document.createElement("canvas");
  canvas.width = 256;
  canvas.height = 96;
  const pen = canvas.getContext("2d");
  if (pen) {
    pen.fillStyle = "#5a3a20";
    pen.fillRect(0, 0, 256, 96);
    pen.strokeStyle = "#2a1a10";
    pen.lineWidth = 8;
    pen.strokeRect(4, 4, 248, 88);
    pen.fillStyle = "#f0d890";
    pen.font = "bold 30px Georgia";
    pen.textAlign = "center";
    pen.textBaseline = "middle";
    // Cuts the name to 16 characters and squeezes it into 228 pixels, clear of the border.
    pen.fillText(name.slice(0, 16), 128, 50, 228);
  }
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}
