/*
 * Registers checks on the cost of skinned characters. One looks at how a humanoid's parts are
 * merged and culled, one compares each loaded GLB with its lighter copy, and two follow the
 * silhouettes that stand in for the parts in the shadow and AO passes. Meshes are gathered by
 * traversing a model and judged by the entries `flagsOf` gives for them. The silhouette checks
 * first place the hero, then ask `drawCensus` which objects each pass drew. What they switch on in
 * the game is paired with an `onEnd` undo.
 */
import {
  type BufferGeometry,
  type Material,
  type Mesh,
  type Object3D,
  type SkinnedMesh,
  type Sphere,
  Vector3,
} from "three";
import { heroOpts } from "../../../../game/rules/appearance";
import { makeHumanoid } from "../../../../models/models";
import { rigReady } from "../../../../models/rig/rig";
import type { Model } from "../../../../models/types";
import { assetPackage } from "../../../../render/asset-package";
import { flagsOf } from "../../../../render/flags";
import { charSilhouettes } from "../../../../render/perf-state";
import { silhouetteUsable } from "../../../../render/skinned/silhouette";
import { drawCensus } from "../../fixtures/census";
import { openField } from "../../fixtures/field";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

/** What loaded bodies cost, and how their simple stand-ins behave. */

function skinned({ root }: Model, shown = true): SkinnedMesh[] {
  // With `shown` true, a mesh is returned only if its own `visible` is set; false drops that
  // filter and returns visible and hidden meshes alike. Parents are not looked at, so a visible
  // mesh under a hidden group still counts.
  const found: SkinnedMesh[] = [];
  root.traverse((object) => {
    const mesh = object as SkinnedMesh;
    if (mesh.isSkinnedMesh && (mesh.visible || !shown)) found.push(mesh);
  });
  return found;
}

/**
 * `applyMatrix4` writes in place, so the sphere is cloned first; without that, every call would
 * move the mesh's own culling sphere. The result is right only while `matrixWorld` is current.
 */
const worldSphere = ({ boundingSphere, matrixWorld }: SkinnedMesh): Sphere | undefined =>
  boundingSphere?.clone().applyMatrix4(matrixWorld);

checksOf("desempenho")(
  138,
  "personagem animado: partes unidas por material, um esqueleto por personagem e esfera de descarte",
  (a, d) => {
    if (!rigReady()) return a.ok(true, "pulado");
    const look = { sex: "male", hair: "short", beard: true };
    const model = makeHumanoid({ ...heroOpts("#2f6fd6", "#e0ac7e", "Teste", look), chest: "metal", helm: "metal" });
    const meshes = skinned(model);
    // A mesh without the `parts` entry counts as one, so the sum beats the mesh count only if some
    // mesh stands for several. Three meshes with 4, 2 and no entry give 7 against 3.
    const partsOf = (mesh: SkinnedMesh): number => flagsOf(mesh).parts ?? 1;
    const parts = meshes.reduce((sum, mesh) => sum + partsOf(mesh), 0);
    a.gt(parts, meshes.length, `partes unidas (${parts} em ${meshes.length} malhas)`);
    const skeletons = new Set(meshes.map(({ skeleton }) => skeleton)).size;
    a.lt(skeletons, 4, `um esqueleto por pose de bind (${skeletons}), não um por parte`);
    // `worldSphere` reads `matrixWorld`, so the matrices are brought up to date here instead of
    // waiting for a render.
    model.root.updateMatrixWorld(true);
    const covered = meshes.every((mesh) => {
      // A mesh with no bounding sphere gets radius 0 and so fails the lower bound.
      const radius = worldSphere(mesh)?.radius ?? 0;
      return mesh.frustumCulled && radius > 0.9 && radius < 4;
    });
    a.ok(covered, "esfera de descarte (do personagem todo) em cada malha");
    // Prefers a merged mesh, whose sphere has the most to cover, and falls back to the first one.
    // With no mesh at all, `sphere` stays undefined and the containment check fails.
    const one = meshes.find((mesh) => partsOf(mesh) > 1) ?? meshes[0];
    const sphere = one && worldSphere(one);
    const whole = [1, 0.1].every((y) => sphere?.containsPoint(new Vector3(0, y, 0)));
    a.ok(whole, "esfera cobre do pé ao tronco");
    openField(d);
    const culled = (type: string, shown: boolean): boolean =>
      skinned(d.spawn(type, 5, { passive: true }).model, shown).every(({ frustumCulled }) => frustumCulled);
    a.ok(culled("lobo", false), "animal com descarte");
    a.ok(culled("orc", true), "orc com descarte");
  },
);

/**
 * Names are held in sets, so repeated names count once and traversal order does not matter. The
 * clip names are sorted and joined into one string, which lets two files be compared with a single
 * equality.
 */
interface Figures {
  triangles: number;
  bones: Set<string>;
  nodes: Set<string>;
  skins: number;
  clips: string;
}

async function figuresOf(path: string): Promise<Figures> {
  const { scene, animations } = await window.__tessmar.loadGLB(path);
  const clips = animations.map(({ name }) => name).sort();
  const figures: Figures = { triangles: 0, bones: new Set(), nodes: new Set(), skins: 0, clips: clips.join() };
  scene.traverse((object: Object3D & { isBone?: boolean; isMesh?: boolean; isSkinnedMesh?: boolean }) => {
    if (object.isBone) figures.bones.add(object.name);
    if (object.isSkinnedMesh) figures.skins++;
    if (object.isMesh) {
      const { index, attributes } = (object as Mesh<BufferGeometry>).geometry;
      // Three indices make a triangle, or three vertices when there is no index: a count of 36
      // gives 12.
      figures.triangles += (index ?? attributes["position"]!).count / 3;
    } else if (object.name) figures.nodes.add(object.name);
  });
  return figures;
}

/**
 * This is a subset test, not equality: called with the full model first, it fails when the copy
 * lost a name but accepts names the copy adds.
 */
const within = (few: ReadonlySet<string>, many: ReadonlySet<string>): boolean =>
  [...few].every((name) => many.has(name));

checksOf("desempenho")(
  141,
  "modelos leves (assets/leve): cada .glb tem a cópia com menos triângulos, mesmos ossos, nós e clipes",
  async (a) => {
    const { tipo } = assetPackage;
    if (tipo !== "ambos")
      return a.ok(true, `pacote ${tipo} do APK: só uma das pastas existe (comparação feita no build com as duas)`);
    const loaded = performance
      .getEntriesByType("resource")
      .map(({ name }) => new URL(name).pathname.slice(1).replace("assets/leve/", "assets/"))
      .filter((path) => path.endsWith(".glb") && !/\/anims[^/]*$/.test(path));
    const paths = [...new Set(loaded)];
    a.gt(paths.length, 30, `modelos carregados: ${paths.length}`);
    let [full, light] = [0, 0];
    for (const path of paths) {
      const [whole, copy] = [await figuresOf(path), await figuresOf(path.replace("assets/", "assets/leve/"))];
      a.ok(copy.triangles <= whole.triangles, `${path}: triângulos`);
      a.eq(copy.skins, whole.skins, `${path}: malhas com esqueleto`);
      a.ok(within(whole.bones, copy.bones), `${path}: mesmos ossos`);
      a.ok(within(whole.nodes, copy.nodes), `${path}: mesmos nós (marcadores de encaixe)`);
      a.eq(copy.clips, whole.clips, `${path}: mesmos clipes`);
      full += whole.triangles;
      light += copy.triangles;
    }
    const thousands = (count: number): number => Math.round(count / 1000);
    // A single copy may have as many triangles as its original, but the total must be below 60%:
    // 500 thousand of a million passes, 600 thousand does not.
    a.ok(light < 0.6 * full, `total: ${thousands(light)} mil de ${thousands(full)} mil triângulos`);
  },
);

/**
 * Silhouettes are invisible outside their passes, so `skinned` must be asked for hidden meshes
 * too.
 */
const silhouettesOf = (model: Model): SkinnedMesh[] => skinned(model, false).filter((mesh) => flagsOf(mesh).charProxy);

checksOf("vila", { draws: true })(
  150,
  "personagens: silhueta (1 chamada) na sombra e na AO só quando as partes estão como na montagem",
  async (a, d) => {
    if (!charSilhouettes.on || !rigReady()) return a.ok(true, "pulado");
    const { g } = d;
    const ours = silhouettesOf(g.model);
    const resting = ours.every(({ visible, castShadow }) => !visible && castShadow);
    // `every` is true for an empty list, hence the separate test of the length.
    a.ok(ours.length && resting, "herói com silhueta (invisível no desenho normal)");
    const proxy = ours.find(silhouetteUsable);
    a.ok(proxy, "silhueta valendo");
    const otto = g.npcs.find(({ name }) => name === "Banqueiro Otto");
    const [his] = otto ? silhouettesOf(otto.model) : [];
    const parts = (his && flagsOf(his).src?.length) ?? 0;
    a.gt(parts, 2, `NPC com silhueta (${parts} partes)`);
    if (!proxy) return;
    const sources = (flagsOf(proxy).src ?? []) as Object3D[];
    d.tp(0, 6);
    d.step(0.2);
    if (g.quality !== "baixo") {
      const { sombra, cena } = await drawCensus();
      // Both halves matter: if a part were in the pass along with the silhouette, the same shadow
      // would be drawn twice.
      const shadow = sombra.has(proxy) && !sources.some((part) => sombra.has(part));
      a.ok(shadow, "sombra pela silhueta, não pelas partes");
      a.ok(!cena.has(proxy) && sources.every((part) => cena.has(part)), "desenho normal pelas partes");
      // The undo is registered before the switch, so a census that throws in between still has it
      // in place.
      onEnd(() => g.applyGhostMats(false));
      g.applyGhostMats(true);
      a.ok(!silhouetteUsable(proxy), "fantasma/escondido: silhueta fora");
      a.ok(!(await drawCensus()).sombra.has(proxy), "sem a silhueta na sombra");
      g.applyGhostMats(false);
      a.ok(silhouetteUsable(proxy), "de volta: silhueta valendo");
    }
    a.ok(
      sources.every(({ visible }) => visible),
      "partes visíveis depois das passadas",
    );
  },
);

/**
 * Climbs to the root of the tree. An object belongs to the game world exactly when its root is
 * `g.scene`; the inventory preview has another root.
 */
const topOf = (object: Object3D): Object3D => (object.parent ? topOf(object.parent) : object);

checksOf("vila", { draws: true })(
  151,
  "AO: a prévia do personagem não fica em silhueta preta e a vegetação recortada fica fora da passada",
  async (a, d) => {
    const { g } = d;
    d.tp(-40, 90);
    g.ui.openPanel("inv");
    onEnd(() => g.ui.closePanel());
    const { ao } = await drawCensus();
    const all = [...charSilhouettes.proxies] as Object3D[];
    const outside = all.filter((proxy) => topOf(proxy) !== g.scene);
    const sources = (proxy: Object3D): readonly Object3D[] => flagsOf(proxy).src ?? [];
    const asleep = outside.every((proxy) => !proxy.visible && sources(proxy).every(({ visible }) => visible));
    a.ok(asleep, `prévia: ${outside.length} silhueta(s) fora da cena, todas desligadas e com as partes visíveis`);
    a.ok(!all.some(({ visible }) => visible), "nenhuma silhueta ligada fora das passadas");
    // `alphaTest` above 0 marks a cut-out texture. Such a mesh drawn as a plain quad in the AO
    // pass would leave square halos around the leaves.
    const cut = [...ao].some((object) => ((object as Mesh).material as Material).alphaTest > 0);
    a.ok(!cut, "nada com recorte por alfa na passada do AO (sem halos quadrados)");
  },
);
