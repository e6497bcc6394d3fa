import { DataTexture, FloatType, RedFormat } from "three";
import type { Ground } from "./types";

/** How what lies on the ground follows it: each piece asks for the ground's height at points all over its square. */

/** The ground as it is drawn: its mesh leaves out small bumps, in which things would sink. */
export const drawnAt = (ground: Ground, x: number, z: number): number =>
  ground.drawnAt?.(x, z) ?? ground.heightAt(x, z);

/** Squares along each side of a piece. */
export const PIECE_CELLS = 8;
const SIDE = PIECE_CELLS + 1;

/** Metres from the ground within which a piece lies on it. Higher up it is flat, as on a bridge or a pier. */
const AFOOT = 0.5;

/** Rise per metre beyond which a piece no longer follows: at a cliff's foot it would run up the wall. */
const STEEPEST = 1.2;
/** Metres by which the drawn ground may differ from the real one. */
const COARSE = 0.5;

/** A square that lies flat and follows the ground. Seen from above it keeps its shape, however steep that is. */
export class GroundPiece {
  x = Number.NaN;
  y = 0;
  z = 0;
  /** Half its width, metres. */
  size = 0;
  /** How far its picture is turned. */
  yaw = 0;
  /** How much higher the ground is at each point, row by row. */
  readonly rises = new Float32Array(SIDE * SIDE);
  /** Changes with them. */
  version = 0;

  /** `y` is where somebody stands or strikes, `lift` how far above that it lies. */
  lay(ground: Ground, x: number, y: number, z: number, size: number, lift: number): this {
    if (x === this.x && z === this.z && y + lift === this.y && size === this.size) return this;
    this.x = x;
    this.y = y + lift;
    this.z = z;
    this.size = size;
    this.version++;
    if (Math.abs(y - ground.heightAt(x, z)) > AFOOT) {
      this.rises.fill(0);
      return this;
    }
    for (let row = 0, i = 0; row < SIDE; row++)
      for (let column = 0; column < SIDE; column++, i++) {
        const east = size * ((2 * column) / PIECE_CELLS - 1);
        const south = size * ((2 * row) / PIECE_CELLS - 1);
        const most = COARSE + STEEPEST * Math.hypot(east, south);
        this.rises[i] = Math.min(most, Math.max(-most, drawnAt(ground, x + east, z + south) - y));
      }
    return this;
  }
}

/** Tells the shader how the ground runs under all pieces: a row for each, as they are drawn. Owns its texture. */
export class Rises {
  value = this.make(48);
  private readonly known: (GroundPiece | undefined)[] = [];
  private readonly versions: number[] = [];

  private make(rows: number): DataTexture {
    return new DataTexture(new Float32Array(SIDE * SIDE * rows), SIDE * SIDE, rows, RedFormat, FloatType);
  }

  put(row: number, piece: GroundPiece): void {
    if (this.known[row] === piece && this.versions[row] === piece.version) return;
    if (row >= this.value.image.height) {
      const larger = this.make(2 * row);
      (larger.image.data as Float32Array).set(this.value.image.data as Float32Array);
      this.value.dispose();
      this.value = larger;
    }
    (this.value.image.data as Float32Array).set(piece.rises, row * SIDE * SIDE);
    this.value.needsUpdate = true;
    this.known[row] = piece;
    this.versions[row] = piece.version;
  }
}
