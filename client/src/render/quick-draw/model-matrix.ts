import { Matrix3, type Matrix4 } from "three";

/** A matrix uniform of a program, as the library keeps it. */
interface MatrixUniform {
  readonly addr: WebGLUniformLocation;
}

const _normals = new Matrix3();
const _sixteen = new Float32Array(16);
const _nine = new Float32Array(9);

/**
 * The uniforms of the model matrix and of its normal matrix. Most objects of a program have the same one, for they are
 * merged from parts of the world: it is sent once.
 */
export class ModelMatrix {
  readonly id = "modelMatrix";
  readonly addr: WebGLUniformLocation;
  private readonly normal: WebGLUniformLocation | null;
  private readonly told = new Float64Array(16).fill(Number.NaN);

  constructor(model: MatrixUniform, normal?: MatrixUniform) {
    this.addr = model.addr;
    this.normal = normal?.addr ?? null;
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
    if (!this.normal) return;
    _nine.set(_normals.getNormalMatrix(matrix).elements);
    gl.uniformMatrix3fv(this.normal, false, _nine);
  }
}
