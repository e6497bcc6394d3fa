/*
 * Checks the draw cost of the village and how its houses and districts switch between near meshes,
 * LOD and silhouettes. Each rendering check moves the hero to a known spot and lets the game
 * advance. It then compares mesh visibility and flags, or the per-pass sets from `drawCensus`,
 * with what that distance calls for. The house checks also cover collision, and the player-house
 * check builds a house and demolishes it, which must remove it from the shared `cityLod` state.
 * Several checks pass at once when the graphics setting or the city kit does not apply.
 */
import { Frustum, Matrix4, type Mesh, type MeshStandardMaterial, Vector3 } from "three";
import type { CityZoneMeshes } from "../../../../render/city/types";
import { flagsOf } from "../../../../render/flags";
import { cityLod } from "../../../../render/perf-state";
import { buildHouse, removeHouse } from "../../../../world/houses/house";
import { HOUSE_TYPES } from "../../../../world/houses/house-types";
import { AREAS } from "../../../../world/terrain/valley";
import type { DebugApi } from "../../../types";
import { drawCensus } from "../../fixtures/census";
import { waitFrames } from "../../fixtures/wait";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("vila", { draws: true });

const village = ({ g }: DebugApi): CityZoneMeshes | undefined => g.world.cidade?.find((zone) => zone.name === "vila");
/**
 * Counts indices if there are any, otherwise vertices, three to a triangle; a mesh with neither
 * counts as 0.
 */
const triangles = ({ geometry }: Mesh): number =>
  (geometry.index?.count ?? geometry.attributes.position?.count ?? 0) / 3;
const sum = (meshes: readonly Mesh[]): number => meshes.reduce((total, mesh) => total + triangles(mesh), 0);
const thousands = (value: number, digits = 0): string => `${(value / 1000).toFixed(digits)}k`;

check(
  145,
  "orçamento no centro da vila: Médio ≤ 150 chamadas e ≤ 250 mil triângulos (sombra, AO e pós incluídos); Baixo menos ainda",
  async (a, d) => {
    const { quality } = d.g;
    if (quality === "alto") {
      a.ok(true, "pulado no gráfico alto");
      return;
    }
    d.tp(0, 6);
    d.step(0.3);
    const { calls, tri, nsombra, por, obj } = await drawCensus();
    // Medium quality gets the first pair of limits. High has already returned, so the second pair
    // is for low.
    const [mostCalls, mostTriangles] = quality === "medio" ? [150, 250_000] : [80, 120_000];
    a.ok(calls <= mostCalls, `${quality}: ${calls} chamadas`);
    // Sorted from heaviest to lightest, so the message can name the eight largest and a broken
    // budget shows where the triangles went.
    const heaviest = Object.entries(obj).sort(([, x], [, y]) => y - x);
    const passes = Object.entries(por).map(([pass, count]) => `${pass} ${thousands(count)}`);
    const largest = heaviest.slice(0, 8).map(([key, count]) => `${key} ${thousands(count, 1)}`);
    a.ok(
      tri <= mostTriangles,
      `${quality}: ${Math.round(tri / 1000)} mil triângulos (${passes.join(", ")}; maiores: ${largest.join(", ")})`,
    );
    // Makes sure the medium budget was not met merely because no shadow was drawn.
    if (quality === "medio") a.gt(nsombra, 0, "com a passada de sombra");
  },
);

/** Whether some vertex wears exactly this colour. */
function wears(mesh: Mesh, { color }: MeshStandardMaterial): boolean {
  const colors = mesh.geometry.attributes.color;
  if (!colors) return false;
  // Reads one vertex in three, which is one per triangle in geometry without an index. The small
  // tolerance below absorbs rounding in the stored colours.
  for (let i = 0; i < colors.count; i += 3) {
    const off = Math.max(
      Math.abs(colors.getX(i) - color.r),
      Math.abs(colors.getY(i) - color.g),
      Math.abs(colors.getZ(i) - color.b),
    );
    if (off <= 0.0001) return true;
  }
  return false;
}

check(
  146,
  "bairros da vila: silhueta de sombra/AO, materiais irmãos numa chamada e LOD que troca com a distância",
  async (a, d) => {
    const { g } = d;
    if (!cityLod.on) {
      a.ok(true, "kit desligado (tessmar_cidade=0)");
      return;
    }
    const zone = village(d);
    const lod = zone?.lod ?? [];
    a.ok(zone?.near.length && lod.length, "bairro da vila com malhas de perto e LOD");
    if (!zone) return;
    const names = g.world.cidade?.map(({ name }) => name) ?? [];
    const own = names.includes("cemiterio") && names.includes("acampamento");
    a.ok(own, "cemitério e acampamento em bairros próprios (somem longe)");
    a.ok(!names.includes("covil") && !("lair" in AREAS), "o Covil do Dragão saiu do vale");

    // The merged mesh is recognised by its name, which holds the names of the materials joined in
    // it.
    const cloth = zone.near.find(({ name }) => name.includes("clothRed") && name.includes("clothBlue"));
    const material = cloth?.material as MeshStandardMaterial | undefined;
    a.ok(cloth?.geometry.attributes.color && material?.vertexColors, "panos numa chamada (cor por vértice)");
    const { clothRed, clothBlue, clothTan } = g.world.M;
    a.ok(cloth && [clothRed, clothBlue, clothTan].every((each) => wears(cloth, each)), "cor de cada pano preservada");

    if (g.quality !== "baixo") {
      const silhouettes = zone.proxies.every(
        (proxy) => proxy.castShadow && !proxy.visible && flagsOf(proxy).aoProxy === true,
      );
      // The length is tested as well, because `every` accepts an empty list.
      a.ok(zone.proxies.length && silhouettes, "silhueta: faz sombra, invisível no desenho normal");
      a.ok(!zone.near.some((mesh) => mesh.castShadow), "malhas de perto sem sombra própria (a silhueta faz)");
    }
    // The LOD must have less than a third of the triangles: 10,000 needs more than 30,000 in the
    // near meshes.
    a.lt(sum(lod) * 3, sum(zone.near), `LOD com bem menos triângulos: ${sum(lod)} de ${sum(zone.near)}`);
    const plain = lod.every((mesh) => {
      const { vertexColors, map } = mesh.material as MeshStandardMaterial;
      return vertexColors && !map;
    });
    a.ok(lod.length <= 2 && plain, "LOD: um material sem textura (um por lado da face)");

    const shown = (meshes: readonly Mesh[]) => meshes.every((mesh) => mesh.visible);
    // Not the opposite of `shown`: a group with only some meshes visible is neither, so a
    // half-finished switch fails both tests.
    const hidden = (meshes: readonly Mesh[]) => !meshes.some((mesh) => mesh.visible);
    d.tp(0, 6);
    // The switch happens as frames go by, not in the teleport, so a few must pass before
    // visibility is read.
    await waitFrames(3);
    a.ok(shown(zone.near) && hidden(lod), "perto: a vila de perto");
    d.tp(0, 150);
    await waitFrames(3);
    a.ok(shown(lod) && hidden(zone.near), "longe: o LOD");
    const far = zone.proxies.every((proxy) => flagsOf(proxy).far);
    a.ok(far, "longe: a silhueta sai (o LOD faz a própria sombra)");
    d.tp(0, 6);
    await waitFrames(3);
    // Going back is checked too, since a `far` flag left set would keep the silhouette out after
    // the near meshes return.
    const near = shown(zone.near) && hidden(lod) && !zone.proxies.some((proxy) => flagsOf(proxy).far);
    a.ok(near, "de volta: a vila de perto");
  },
);

const POINTS = [
  [0, 6],
  [-4, -12],
  [27, -1],
  [-2, 28],
  [8, -2],
] as const;

check(147, "nada some: o que está na tela é desenhado; a silhueta desenha a sombra e a AO", async (a, d) => {
  const { g } = d;
  const zone = village(d);
  if (!cityLod.on || !zone) {
    // With the kit off this passes; with the kit on but no village zone, the same line fails.
    a.ok(!cityLod.on, "kit desligado");
    return;
  }
  const frustum = new Frustum();
  const corner = new Vector3();
  for (const [x, z] of POINTS) {
    const where = `(${x}, ${z})`;
    d.tp(x, z);
    d.step(0.2);
    const census = await drawCensus();
    const { projectionMatrix, matrixWorldInverse } = g.camera;
    // The frustum is rebuilt for each point after the census, from the matrices of the camera that
    // has just drawn.
    frustum.setFromProjectionMatrix(new Matrix4().multiplyMatrices(projectionMatrix, matrixWorldInverse));
    for (const mesh of zone.near) {
      // A mesh reaches over the whole village: it is on the screen where one of its corners is.
      const corners = mesh.geometry.getAttribute("position");
      let seen = false;
      // Stops at the first corner inside the view. A mesh with no corner on the screen is not
      // judged.
      for (let i = 0; i < corners.count && !seen; i++)
        seen = frustum.containsPoint(corner.fromBufferAttribute(corners, i).applyMatrix4(mesh.matrixWorld));
      if (seen) a.ok(census.cena.has(mesh), `${where} ${mesh.name} na tela e desenhada`);
    }
    const drawn = (pass: Set<unknown>) => zone.proxies.some((proxy) => pass.has(proxy));
    if (g.quality !== "baixo") a.ok(drawn(census.sombra), `${where} silhueta na passada de sombra`);
    if (window.__tessmar.post.gtao) {
      // Only near meshes marked `aoSkip` are barred from the AO pass; others may appear in it.
      const skipped = !zone.near.some((mesh) => flagsOf(mesh).aoSkip && census.ao.has(mesh));
      a.ok(drawn(census.ao) && skipped, `${where} AO pela silhueta`);
    }
    a.ok(!drawn(census.cena), `${where} silhueta fora do desenho normal`);
  }
});

check(
  148,
  "colisão das casas da vila igual: 9 casas na grade com o mesmo raio, e não se atravessa a parede",
  (a, { g }) => {
    const { houses, grid, heightAt } = g.world;
    a.eq(houses.length, 9, "nove casas");
    // Flattens the grid cells into one list. A collider listed in more than one cell does no harm,
    // as one match is enough.
    const colliders = [...grid.map.values()].flat();
    for (const [x, z, width, depth] of houses) {
      // The longer side decides: a house of 8 by 6 gets 8 * 0.55 + 0.3 = 4.7.
      const radius = Math.max(width, depth) * 0.55 + 0.3;
      const found = colliders.some(
        (collider) =>
          collider.on &&
          collider.tag === "house" &&
          Math.max(Math.abs(collider.x - x), Math.abs(collider.z - z), Math.abs(collider.r - radius)) < 1e-6,
      );
      a.ok(found, `casa (${x}, ${z}) na grade com raio ${radius.toFixed(2)}`);
      const away = Math.hypot(x - AREAS.town.x, z - AREAS.town.z);
      // Unit vector from the town centre out through the house. A house exactly on the centre
      // would have no direction.
      const [dx, dz] = [(x - AREAS.town.x) / away, (z - AREAS.town.z) / away];
      const [px, pz] = [x + dx * (radius + 1.2), z + dz * (radius + 1.2)];
      g.pos.set(px, heightAt(px, pz), pz);
      // The hero stands 1.2 outside the radius and is pushed 3 inwards. For radius 4.7 that would
      // end 2.9 from the centre if nothing stopped him; he must stay beyond 4.65.
      g.tryMove(-dx * 3, -dz * 3);
      a.gt(Math.hypot(g.pos.x - x, g.pos.z - z), radius - 0.05, `parede da casa (${x}, ${z}) segura`);
    }
  },
);

check(
  149,
  "casas de jogador: kit de cidade com silhueta e LOD; placa do dono, porta, baú e colisão; demolir solta tudo",
  async (a, d) => {
    const { g } = d;
    const [x, z] = [60, -80];
    const house = buildHouse(g.scene, g.world, { type: "casa", x, z, ry: 0.4, owner: "Fulana" });
    let standing = true;
    // Called both in the check and as the undo at the end; `standing` turns the second call into a
    // no-op, so the house is never removed twice.
    const demolish = (): void => {
      if (standing) removeHouse(g.scene, house);
      standing = false;
    };
    onEnd(demolish);
    const meshes = house.group.children.filter((child): child is Mesh => (child as Mesh).isMesh);
    const proxies = meshes.filter((mesh) => flagsOf(mesh).aoProxy);
    const lods = meshes.filter((mesh) => flagsOf(mesh).lod);
    // Silhouettes and LODs are excluded explicitly, so sharing the "casa:" prefix would not make
    // them count as near meshes.
    const near = meshes.filter((mesh) => mesh.name.startsWith("casa:") && ![...proxies, ...lods].includes(mesh));
    // The name plate is found by its canvas texture, since its lettering depends on the owner.
    const plate = meshes.find(
      ({ material }) =>
        ((material as MeshStandardMaterial).map as { isCanvasTexture?: boolean } | null)?.isCanvasTexture,
    );
    const away = (point: { x: number; z: number }): number => Math.hypot(point.x - x, point.z - z);
    const { w, d: depth } = HOUSE_TYPES.casa;
    a.gt(near.length, 4, `${near.length} malhas de perto`);
    a.ok(plate?.castShadow && plate.visible, "placa com o nome do dono");
    // Distance from the centre does not change with the rotation of 0.4, so only the depth counts:
    // 6 deep would put the door at 4.6.
    a.near(away(house.door), depth / 2 + 1.6, 0.01, "porta na frente");
    a.lt(away(house.chest), w, "baú ao lado");
    a.ok(house.cols.length >= 4 && house.cols.every(({ on }) => on), "colisão da casa e do baú");

    // A function, because the lookup is repeated after demolition, when the entry must be gone.
    const entry = () => cityLod.lods.find((one) => one.lods[0] === lods[0]);
    if (cityLod.on) {
      a.ok(
        proxies.length && proxies.every((proxy) => proxy.castShadow && !proxy.visible && cityLod.proxies.has(proxy)),
        "silhueta da casa",
      );
      a.ok(lods.length && entry(), "LOD da casa registrado");
      d.tp(x, -71);
      d.step(0.2);
      const census = await drawCensus();
      a.ok(
        near.some((mesh) => census.cena.has(mesh)),
        "casa desenhada",
      );
      if (g.quality !== "baixo")
        a.ok(
          proxies.some((mesh) => census.sombra.has(mesh)),
          "sombra da casa pela silhueta",
        );
      // The house is at z = -80, so standing at 80 is 160 away and at -71 only 9. Near meshes and
      // LOD must swap at each stop, never showing together.
      for (const [label, stand, far] of [
        ["longe: LOD da casa", 80, true],
        ["perto de novo", -71, false],
      ] as const) {
        d.tp(x, stand);
        await waitFrames(3);
        a.ok(lods[0]?.visible === far && near.every(({ visible }) => visible !== far), label);
      }
    }
    // Demolished here rather than left to the undo, so that its effects on the kit and the
    // colliders can be checked.
    demolish();
    a.ok(!proxies.some((mesh) => cityLod.proxies.has(mesh)) && !entry(), "demolida: sai do kit");
    a.ok(!house.cols.some(({ on }) => on), "demolida: sem colisão");
  },
);
