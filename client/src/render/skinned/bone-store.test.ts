/*
 * Runs the shared bone texture against a fake GPU that keeps the texture's floats and the last
 * value of two uniforms. Each draw sets the replaced `boneTexture` uniform, which sends changed
 * rows, and then compares the floats at `boneStart` with the body's own. The store's places and
 * texture are module state, so they carry over from frame to frame.
 */
import type { DataTexture, WebGLRenderer } from "three";
import { expect, test } from "vitest";
import { BonePlace, readBones, tellBones } from "./bone-store";

type Drawn = { setValue(gl: object, bones: unknown, textures: object): void };

/** A GPU that holds textures and uniforms, and the library's way to upload a whole texture. */
function gpu() {
  let held = new Float32Array(0);
  const told = { boneTexture: -1, boneStart: -1 };
  const known = new WeakMap<object, { __webglTexture?: object; __version?: number }>();
  const gl = {
    uniform1i(name: keyof typeof told, value: number) {
      told[name] = value;
    },
    texSubImage2D(...[, , , row, width, rows, , , data, from]: number[] & { 8: never }) {
      held.set((data as unknown as Float32Array).subarray(from, from! + 4 * width! * rows!), 4 * width! * row!);
    },
  };
  const get = (texture: object) => known.get(texture) ?? known.set(texture, {}).get(texture)!;
  const state = { bindTexture() {}, activeTexture() {}, pixelStorei() {} };
  const info = { render: { frame: 0 } };
  const renderer = { properties: { get }, state, info, capabilities: { maxTextures: 16 }, getContext: () => gl };
  const textures = {
    setTexture2D(texture: DataTexture) {
      if (get(texture).__version === texture.version) return;
      // A copy, so that later writes to the store's data show up here only when `texSubImage2D`
      // sends them.
      held = (texture.image.data as Float32Array).slice();
      known.set(texture, { __webglTexture: {}, __version: texture.version });
    },
  };
  const value = (addr: string) => ({
    ...{ addr, cache: {} },
    setValue() {
      told.boneTexture = 0;
    },
  });
  const values: { [name: string]: unknown } = { boneTexture: value("boneTexture"), boneStart: value("boneStart") };
  readBones(renderer as unknown as WebGLRenderer, values);
  return {
    told,
    info,
    /** Whether a shader reads a body's own bones. */
    drawsWell(bones: BonePlace): boolean {
      (values["boneTexture"] as Drawn).setValue(gl, bones, textures);
      // `boneStart` counts bones, and a matrix is 16 floats: a body on row 3 starts at bone 24,
      // float 384.
      return bones.numbers.every((value, i) => held[16 * told.boneStart + i] === value);
    },
    drawPlain: () => (values["boneTexture"] as Drawn).setValue(gl, {}, textures),
  };
}

test("everybody is drawn with his own bones, however many come, move, rest and go", () => {
  const { drawsWell, drawPlain, info, told } = gpu();
  const bodies: BonePlace[] = [];
  const move = (body: BonePlace): void => {
    body.numbers.fill(Math.fround(Math.random()));
    tellBones(body);
  };
  for (let frame = 0; frame < 120; frame++) {
    // Forty drawings a frame: a body unseen for more than 50 frames passes the limit of 2000 and
    // may lose its place.
    info.render.frame += 40;
    // From 1 to 60 bones, thus 1 to 8 rows of eight bones.
    for (let i = 0; i < 8; i++) bodies.push(new BonePlace(new Float32Array(16 * (1 + ((7 * frame + 11 * i) % 60)))));
    for (const body of bodies.slice(-8)) move(body);
    for (const [i, body] of bodies.entries()) if ((i + frame) % 5 === 0) move(body);
    if (frame % 3 === 0) for (const gone of bodies.splice(frame, 9)) gone.dispose();
    // Some stay out of sight for so long that they lose their place.
    for (const [i, body] of bodies.entries())
      if ((i % 4 || frame % 60 === 59) && !drawsWell(body)) expect.fail(`body ${i} in frame ${frame}`);
  }
  // A value that is no `BonePlace` goes to the program's own setter, which notes unit 0 here, and
  // `boneStart` must return to 0.
  drawPlain();
  expect(told).toEqual({ boneTexture: 0, boneStart: 0 });
});
