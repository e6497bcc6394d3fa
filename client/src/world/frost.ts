/** Ice and driven snow, for the frozen waste and the tomb beneath it. */
import {
  BufferAttribute,
  BufferGeometry,
  type ColorRepresentation,
  type Group,
  type Mesh,
  MeshStandardMaterial,
  type Object3D,
  Points,
  PointsMaterial,
  Sphere,
  Vector3,
} from "three";
import { makeRng } from "../base/random";
import { movePieces } from "../render/culling/scattered";
import { flagsOf } from "../render/flags";
import { addPatch, afterStep, replaceStep } from "../render/materials/patch";
import { placeClone } from "./areas/kits";
import type { RegionFrame } from "./terrain/types";
import type { World } from "./types";

/** Translucent blue-white ice. It throws no shadow, and glows a little where light shines through. */
export function iceMaterial(opacity = 0.62): MeshStandardMaterial {
  const ice = new MeshStandardMaterial({
    ...{ name: "gelo", color: 0xa8c8e0, roughness: 0.12, metalness: 0.05 },
    ...{ transparent: true, opacity, depthWrite: false, emissive: 0x10283c, emissiveIntensity: 0.6 },
  });
  flagsOf(ice).noShadow = true;
  return ice;
}

/** Height of the cloud of snow, metres. */
const TALL = 22;

/** How many times as long as it is wide the wind draws a flake. */
const DRAWN_OUT = 4;

/** Flakes are soft, and drawn out by the wind. Those before the lens are left out: they would be large blots. */
const drivenSnow = (material: PointsMaterial): PointsMaterial =>
  addPatch(material, {
    kind: "drivenSnow",
    key: "drivenSnow",
    apply(shader) {
      shader.vertexShader = afterStep(
        shader.vertexShader.replace("void main() {", "varying float vFar;\nvoid main() {"),
        "logdepthbuf_vertex",
        `	vFar = smoothstep( 2.5, 7.0, - mvPosition.z );
	gl_PointSize *= ${DRAWN_OUT.toFixed(1)};`,
      );
      shader.fragmentShader = replaceStep(
        shader.fragmentShader.replace("void main() {", "varying float vFar;\nvoid main() {"),
        "map_particle_fragment",
        `	vec2 off = 2.0 * gl_PointCoord - 1.0;
	vec2 streak = vec2( ${DRAWN_OUT.toFixed(1)} * ( 0.94 * off.x - 0.34 * off.y ), 0.34 * off.x + 0.94 * off.y );
	diffuseColor.a *= vFar * ( 1.0 - smoothstep( 0.3, 1.0, length( streak ) ) );`,
      );
    },
  });

/** A cloud of driven snow in a box, which `tickErmoSnow` carries with the player. */
export function makeBlizzard(
  group: Object3D,
  count: number,
  box: number,
  size: number,
  color: ColorRepresentation = 0xe8f0f8,
  frame: RegionFrame | null = null,
): Points {
  const random = makeRng(24079);
  const position = new Float32Array(3 * count);
  for (let i = 0; i < count; i++) {
    position[3 * i] = (random() - 0.5) * box;
    position[3 * i + 1] = random() * TALL;
    position[3 * i + 2] = (random() - 0.5) * box;
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute("position", new BufferAttribute(position, 3));
  geometry.boundingSphere = new Sphere(new Vector3(), 100_000);
  const flakes = { size, sizeAttenuation: true, transparent: true, opacity: 0.75, depthWrite: false };
  const cloud = new Points(geometry, drivenSnow(new PointsMaterial({ color, ...flakes })));
  cloud.name = "nevasca";
  cloud.frustumCulled = false;
  Object.assign(cloud.userData, { box, n: count });
  flagsOf(cloud).moves = true;
  if (frame) cloud.position.set(frame.cx, 0, frame.cz);
  group.add(cloud);
  return cloud;
}

/** East of these the snow falls at all, and falls softly: the waste, and the tomb. */
const WASTE_X = 6000;
const TOMB_X = 7000;

/** Snow round the player, driven by the wind. */
export function tickErmoSnow({ ermoSnow: cloud, game }: World, dt: number, time: number): void {
  const pos = game?.pos;
  if (!cloud?.parent || !pos) return;
  cloud.visible = pos.x > WASTE_X;
  if (!cloud.visible) return;
  const fall = dt * (pos.x > TOMB_X ? 1.1 : 2.4);
  const drift = dt * (0.9 + 1.2 * Math.sin(0.3 * time));
  cloud.position.set(pos.x, pos.y - 4, pos.z);
  const { box } = cloud.userData as { box: number };
  const points = cloud.geometry.getAttribute("position") as BufferAttribute;
  const at = points.array as Float32Array;
  for (let u = 0; u < at.length; u += 3) {
    let x = at[u]! + drift * (0.6 + 0.15 * (u % 5));
    let y = at[u + 1]! - fall * (0.7 + 0.08 * (u % 7));
    if (y < 0) y += TALL;
    if (x > box / 2) x -= box;
    else if (x < -box / 2) x += box;
    at[u] = x;
    at[u + 1] = y;
    at[u + 2]! += 0.3 * dt * Math.cos(0.21 * time + u);
  }
  points.needsUpdate = true;
}

/** A copy of a piece whose pivot is the corner of a 4 m tile, with its middle at the point. */
export function placeTileCentred(piece: Object3D, x: number, y: number, z: number, heading = 0, scale = 1): Object3D {
  const [sin, cos] = [Math.sin(heading), Math.cos(heading)];
  return placeClone(piece, x - 2 * scale * (cos + sin), y, z - 2 * scale * (cos - sin), heading, scale);
}

/** Gives merged pieces of the far east an origin of their own: numbers that large tremble on the card. */
export function recentreFarMeshes(group: Group | Object3D, skip: (mesh: Mesh) => boolean = () => false): void {
  for (const child of group.children) {
    const mesh = child as Mesh & { isInstancedMesh?: boolean; isSkinnedMesh?: boolean };
    if (!mesh.isMesh || mesh.isInstancedMesh || mesh.isSkinnedMesh || skip(mesh)) continue;
    mesh.geometry.computeBoundingSphere();
    const middle = mesh.geometry.boundingSphere?.center;
    if (!middle || Math.abs(middle.x) < 1000 || mesh.position.lengthSq() > 0) continue;
    mesh.position.copy(middle);
    const back = middle.clone().negate();
    mesh.geometry.translate(back.x, back.y, back.z);
    movePieces(mesh, back);
    mesh.updateMatrix();
  }
}
