import { Float32BufferAttribute, Mesh, MeshBasicMaterial, RingGeometry } from "three";
import { addPatch, afterStep, type ShaderPatch } from "../../render/materials/patch";
import { uOcc } from "../../render/uniforms";

/** Where it passes the player it is but a hint: he stands in the middle of the fight, and must not drown in its light. */
const SPARE_THE_HERO: ShaderPatch = {
  kind: "hero",
  key: "ring",
  apply(shader) {
    shader.uniforms["uOcc"] = uOcc;
    shader.vertexShader = afterStep(shader.vertexShader, "common", "varying vec2 vGroundAt;");
    shader.vertexShader = afterStep(
      shader.vertexShader,
      "begin_vertex",
      "vGroundAt = ( modelMatrix * vec4( transformed, 1.0 ) ).xz;",
    );
    shader.fragmentShader = afterStep(shader.fragmentShader, "common", "varying vec2 vGroundAt;\nuniform vec3 uOcc;");
    shader.fragmentShader = afterStep(
      shader.fragmentShader,
      "color_fragment",
      "diffuseColor.a *= mix( 0.15, 1.0, smoothstep( 0.4, 1.3, distance( vGroundAt, uOcc.xz ) ) );",
    );
  },
};

/** The ring on the ground that goes under the selected target: a clear edge that fades toward the middle. */
export function makeRing(color = 0xff3333, radius = 0.9): Mesh<RingGeometry, MeshBasicMaterial> {
  const geometry = new RingGeometry(0.82 * radius, radius, 40).rotateX(-Math.PI / 2);
  // The inner circle of points comes first, and is clear. Added light would be white on snow.
  const points = geometry.attributes.position?.count ?? 0;
  const glow = Array.from({ length: points * 4 }, (_, i) => (i % 4 === 3 && i < points * 2 ? 0 : 1));
  geometry.setAttribute("color", new Float32BufferAttribute(glow, 4));
  const material = new MeshBasicMaterial({
    color,
    vertexColors: true,
    transparent: true,
    opacity: 0.8,
    depthWrite: false,
    // Between two of its points the drawn ground bulges over its true height, by a hand and more on low quality.
    polygonOffset: true,
    polygonOffsetFactor: -1,
    polygonOffsetUnits: -8000,
  });
  const ring = new Mesh(geometry, addPatch(material, SPARE_THE_HERO));
  ring.renderOrder = 2;
  return ring;
}
