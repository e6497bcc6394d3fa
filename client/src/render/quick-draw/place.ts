import { Matrix3, type Matrix4 } from "three";

/** A value of a program, as the library keeps it. */
interface Matrix {
  readonly addr: WebGLUniformLocation;
}

const _normals = new Matrix3();
const _sixteen = new Float32Array(16);
const _nine = new Float32Array(9);

/**
 * Where the thing stands that a program draws, and with it how its surfaces are turned. Most things of a program stand in
 * the same place, for they are made of parts of the world: that is told once.
 */
export class Place {
  readonly id = "modelMatrix";
  readonly addr: WebGLUniformLocation;
  private readonly turn: WebGLUniformLocation | null;
  private readonly told = new Float64Array(16).fill(Number.NaN);

  constructor(place: Matrix, turn?: Matrix) {
    this.addr = place.addr;
    this.turn = turn?.addr ?? null;
  }

  setValue(gl: WebGL2RenderingContext, matrix: Matrix4): void {
    const { told } = this;
    const { elements } = matrix;
    let same = true;
    for (let i = 0; i < 16; i++) {
      if (told[i] === elements[i]) continue;
      told[i] = elements[i]!;
      same = false;
    }
    if (same) return;
    _sixteen.set(elements);
    gl.uniformMatrix4fv(this.addr, false, _sixteen);
    if (!this.turn) return;
    _nine.set(_normals.getNormalMatrix(matrix).elements);
    gl.uniformMatrix3fv(this.turn, false, _nine);
  }
}
