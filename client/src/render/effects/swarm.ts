import {
  type BufferGeometry,
  DoubleSide,
  DynamicDrawUsage,
  InstancedBufferGeometry,
  InstancedInterleavedBuffer,
  InterleavedBufferAttribute,
  type IUniform,
  type Matrix4,
  Mesh,
  type Object3D,
  ShaderMaterial,
} from "three";

/** How many pieces there is room for at first. */
const ROOM = 48;

/**
 * All effects of one kind in one draw call. Its owner writes the living pieces anew in every frame: `next` answers where
 * in `data` the next one begins, as four numbers for each of its fields. Owns its geometry and its material.
 */
export class Swarm {
  readonly mesh: Mesh<InstancedBufferGeometry, ShaderMaterial>;
  data = new Float32Array(0);
  count = 0;
  private readonly fields: readonly string[];
  private buffer!: InstancedInterleavedBuffer;

  constructor(
    parent: Object3D,
    shape: BufferGeometry,
    material: ShaderMaterial,
    fields: readonly string[],
    order: number,
  ) {
    const geometry = new InstancedBufferGeometry();
    geometry.setIndex(shape.getIndex());
    for (const [name, attribute] of Object.entries(shape.attributes)) geometry.setAttribute(name, attribute);
    this.fields = fields;
    this.mesh = new Mesh(geometry, material);
    this.mesh.name = material.name;
    this.mesh.frustumCulled = false;
    this.mesh.matrixAutoUpdate = false;
    this.mesh.renderOrder = order;
    this.grow(ROOM);
    this.clear();
    this.flush();
    parent.add(this.mesh);
  }

  private grow(room: number): void {
    const { geometry } = this.mesh;
    const stride = 4 * this.fields.length;
    const data = new Float32Array(room * stride);
    data.set(this.data);
    this.data = data;
    geometry.dispose(); // the GPU lets go of the smaller buffer
    this.buffer = new InstancedInterleavedBuffer(data, stride);
    this.buffer.setUsage(DynamicDrawUsage);
    this.fields.forEach((name, i) => {
      geometry.setAttribute(name, new InterleavedBufferAttribute(this.buffer, 4, 4 * i));
    });
  }

  clear(): void {
    this.count = 0;
  }

  /** Where the next piece is to be written. */
  next(): number {
    const stride = 4 * this.fields.length;
    if ((this.count + 1) * stride > this.data.length) this.grow(2 * this.count);
    return this.count++ * stride;
  }

  /** Shows what was written since `clear`. */
  flush(): void {
    const { mesh, buffer, count } = this;
    mesh.visible = count > 0;
    mesh.geometry.instanceCount = count;
    if (count) buffer.needsUpdate = true;
  }
}

/** A place in the world as three of a swarm's fields: the rows of its matrix. */
export const PLACE = ["row0", "row1", "row2"] as const;

export function writePlace(data: Float32Array, at: number, { elements: e }: Matrix4): void {
  for (let row = 0; row < 3; row++)
    for (let column = 0; column < 4; column++) data[at + 4 * row + column] = e[4 * column + row]!;
}

export function writeFour(data: Float32Array, at: number, a: number, b: number, c: number, d: number): void {
  data[at] = a;
  data[at + 1] = b;
  data[at + 2] = c;
  data[at + 3] = d;
}

/** Where a vertex lies, in a vertex shader whose swarm has a `PLACE`. */
export const PLACED = /* glsl */ `
attribute vec4 row0;
attribute vec4 row1;
attribute vec4 row2;
vec4 placed( vec3 corner ) {
	vec4 at = vec4( corner, 1.0 );
	return vec4( dot( row0, at ), dot( row1, at ), dot( row2, at ), 1.0 );
}`;

/** A material whose fragments say themselves how much they add and how much they cover. */
export const swarmMaterial = (
  name: string,
  vertexShader: string,
  fragmentShader: string,
  uniforms: Record<string, IUniform> = {},
): ShaderMaterial =>
  new ShaderMaterial({
    name,
    uniforms,
    vertexShader,
    fragmentShader,
    transparent: true,
    premultipliedAlpha: true,
    depthWrite: false,
    side: DoubleSide,
    fog: false,
  });
