import type { BufferAttribute, BufferGeometry, InstancedMesh, Object3D } from "three";

type Attribute = BufferGeometry["attributes"][string] | null | undefined;

const UNSIGNED_BYTE = 0x1401;
const UNSIGNED_SHORT = 0x1403;
const UNSIGNED_INT = 0x1405;

/** The vertex array object of a geometry for one program, as the library set it up. */
export interface Layout {
  /** Null when the library has deleted it. */
  array: WebGLVertexArrayObject | null;
  /** What the array was made from: it is good for nothing else. */
  readonly names: readonly string[];
  readonly attributes: readonly Attribute[];
  readonly index: BufferAttribute | null;
  readonly indexVersion: number;
  /** The index's type for the GPU, and the bytes of each number in it. */
  readonly indexType: number;
  readonly indexBytes: number;
}

const attributeOf = (name: string, geometry: BufferGeometry, object: Object3D): Attribute =>
  geometry.attributes[name] ?? (object as unknown as { [name: string]: Attribute })[name];

/** Whether the geometry still has the buffers that the library saw. */
export function isLaidOut(layout: Layout, geometry: BufferGeometry, object: Object3D): boolean {
  const { names, attributes, index, indexVersion } = layout;
  if (!layout.array || geometry.index !== index || (index && index.version !== indexVersion)) return false;
  for (let i = 0; i < names.length; i++) if (attributeOf(names[i]!, geometry, object) !== attributes[i]) return false;
  return true;
}

/**
 * Binds vertex array objects behind the library's back: it remembers which one is bound. Whoever binds another one must put
 * the library's back before he lets it draw.
 */
export class VertexArrays {
  private readonly gl: WebGL2RenderingContext;
  private readonly layouts = new WeakMap<WebGLVertexArrayObject, Layout>();
  /** What the library believes to be bound. */
  private believed: WebGLVertexArrayObject | null = null;
  private bound: WebGLVertexArrayObject | null = null;

  constructor(gl: WebGL2RenderingContext) {
    const { bindVertexArray, deleteVertexArray } = WebGL2RenderingContext.prototype;
    this.gl = gl;
    gl.bindVertexArray = (array) => {
      this.believed = this.bound = array;
      bindVertexArray.call(gl, array);
    };
    gl.deleteVertexArray = (array) => {
      if (!array) return;
      const layout = this.layouts.get(array);
      if (layout) layout.array = null;
      if (this.believed === array) this.believed = null;
      if (this.bound === array) this.bound = null;
      deleteVertexArray.call(gl, array);
    };
  }

  bind(array: WebGLVertexArrayObject): void {
    if (this.bound === array) return;
    this.bound = array;
    WebGL2RenderingContext.prototype.bindVertexArray.call(this.gl, array);
  }

  /** To be called before the library draws. */
  giveBack(): void {
    if (this.bound === this.believed) return;
    this.bound = this.believed;
    WebGL2RenderingContext.prototype.bindVertexArray.call(this.gl, this.believed);
  }

  /** The vertex array object with which the library has just drawn. */
  learn(names: readonly string[], geometry: BufferGeometry, object: Object3D): Layout | null {
    const { index } = geometry;
    const indexBytes = index?.array?.BYTES_PER_ELEMENT ?? 0;
    if (!this.believed || (index && !indexBytes)) return null;
    const layout: Layout = {
      array: this.believed,
      names,
      attributes: names.map((name) => attributeOf(name, geometry, object)),
      index,
      indexVersion: index?.version ?? 0,
      indexType: indexBytes === 4 ? UNSIGNED_INT : indexBytes === 2 ? UNSIGNED_SHORT : UNSIGNED_BYTE,
      indexBytes,
    };
    this.layouts.set(this.believed, layout);
    return layout;
  }

  /** The graphics context was lost, and they with it. */
  forget(): void {
    this.believed = this.bound = null;
  }
}

/** Whose vertices an array holds: an instanced mesh brings attributes of its own. */
export const ownerOf = (geometry: BufferGeometry, object: Object3D): BufferGeometry | Object3D =>
  (object as InstancedMesh).isInstancedMesh ? object : geometry;
