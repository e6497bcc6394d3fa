/*
 * Registers performance checks that look at the running page: draw calls, shadows, DOM writes,
 * particle uploads, loaded models and lights. Several of them wrap a function of the renderer or
 * of the effects, let frames or game steps pass through the wrapper, and judge what it recorded.
 * They move the player, swap methods and change shared state, so the undoing is registered or
 * written next to the change. Limits and expectations depend on the graphics quality, the device
 * and the kind of models in use, and some checks end early where their feature is off.
 */
import {
  BoxGeometry,
  type DirectionalLight,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
} from "three";
import { touchDevice } from "../../../../base/pointer";
import { readStored } from "../../../../base/storage";
import { ITEMS } from "../../../../data/index";
import { assetPackage, lightModels } from "../../../../render/asset-package";
import { flagsOf } from "../../../../render/flags";
import { cells } from "../../../../render/perf-state";
import { PERF_SCENARIOS, type PerfTestResult } from "../../../../start/perf-test";
import { diagnoseBottleneck } from "../../../../start/perf-verdict";
import { keepCounters, renderCounters } from "../../fixtures/budget";
import { target } from "../../fixtures/field";
import { find } from "../../fixtures/page";
import { standAtShore } from "../../fixtures/shore";
import { waitFrames } from "../../fixtures/wait";
import { checksOf } from "../../registry";
import { onEnd, swap } from "../../undo";

const check = checksOf("desempenho", { draws: true, bothWays: true });

type Maybe = Object3D & { isMesh?: boolean; isLight?: boolean; isSkinnedMesh?: boolean };

check(
  139,
  "células do cenário e regiões longe: fora do percurso só no desenho, o jogo vê tudo ligado; nada some da tela",
  async (a, d) => {
    const { g } = d;
    const { renderer } = window.__tessmar;
    if (!cells.on) {
      a.ok(true, "células desligadas (tessmar_celulas=0)");
      return;
    }
    const meshes = cells.list.reduce((total, cell) => total + cell.children.length, 0);
    a.gt(meshes, 300, `malhas paradas em células: ${meshes}`);
    a.gt(cells.list.length, 30, `${cells.list.length} células`);
    d.tp(-40, 60);
    d.clearArea(20);
    await waitFrames(3);
    const seen = cells.list.filter((cell) => cell.visible).length;
    // Two bounds: something must be visible, and less than a third of the cells. With 90 cells, 1
    // to 29 pass. Cells that were never switched off would fail the upper bound.
    a.ok(seen > 0 && seen < cells.list.length / 3, `só as células na tela: ${seen}/${cells.list.length}`);

    const box = new Mesh(new BoxGeometry(1, 2, 1), new MeshBasicMaterial());
    const far = new Group();
    far.name = "teste: grupo longe";
    far.add(box);
    // At least 424 units from the camera (420 in x, 60 in z), well beyond the 260 that isFar asks
    // for, so the group qualifies wherever the camera stands.
    far.position.set(g.camera.position.x + 420, 0, g.camera.position.z - 60);
    g.scene.add(far);
    // Registered before the first assertion that could fail, so the test group and its GPU
    // resources do not depend on the check reaching its end.
    onEnd(() => {
      g.scene.remove(far);
      box.geometry.dispose();
      box.material.dispose();
    });
    const isFar = (child: Maybe) =>
      child.visible &&
      !child.isMesh &&
      !child.isLight &&
      child.children.length > 0 &&
      !flagsOf(child).cell &&
      child.position.distanceTo(g.camera.position) > 260;
    // The test group is put in front, so the cut to 20 can never drop it, even when the scene has
    // many distant groups of its own.
    const distant = [far, ...g.scene.children.filter((child) => child !== far && isFar(child))].slice(0, 20);
    const names = distant.slice(0, 4).map((group) => group.name);
    a.ok(distant.every(isFar), `grupos longe ligados para o jogo: ${distant.length} (${names.join(", ")})`);

    let during: boolean[] | null = null;
    const { render } = renderer;
    swap(renderer, "render", function (this: typeof renderer, ...[scene, camera]: Parameters<typeof render>) {
      // Looks at the visibility flags inside the draw call, because the game sees them switched on
      // again afterwards. Only the first drawing of the main scene is kept; other scenes pass
      // through unrecorded.
      if (scene === g.scene) during ??= distant.map((group) => group.visible);
      render.call(this, scene, camera);
    });
    await waitFrames(2);
    renderer.render = render;
    a.ok(far.visible, "depois do desenho, o grupo longe volta ligado para o jogo");
    const recorded: boolean[] = during ?? [true];
    a.ok(!recorded.includes(true), "no desenho, grupos longe fora do percurso");

    const reading = async (): Promise<number> => {
      await waitFrames(2);
      return renderer.info.render.calls;
    };
    const withCells = await reading();
    const kept = cells.list;
    // With an empty list there are no cells left to switch, so those hidden at this moment must be
    // shown by hand. three.js then culls mesh by mesh. If the cells hid something that belongs on
    // screen, this second reading would be higher; a difference of 2 calls is tolerated.
    cells.list = [];
    for (const cell of kept) cell.visible = true;
    const without = await reading();
    cells.list = kept;
    a.ok(Math.abs(withCells - without) <= 2, `mesmas chamadas de desenho com e sem células: ${withCells} e ${without}`);
  },
);

/**
 * Small body parts by mesh name, in any letter case. The lookahead rejects names with "armor_"
 * anywhere: "hair_long" matches, "armor_feet" does not.
 */
const SMALL = /^(?!.*armor_).*(hair|beard|brow|feet|arms_2|bracer)/i;

check(
  144,
  "celular: sombra refeita todo quadro (sem quadro pesado/leve alternado) e peças pequenas fora dela",
  (a, { g }) => {
    const { renderer, direct } = window.__tessmar;
    if (readStored("tessmar_quality") === "medio") {
      a.eq(renderer.shadowMap.autoUpdate, direct, direct ? "direto: sombra todo quadro" : "PC: quadros alternados");
      const isSun = (child: Object3D) => (child as DirectionalLight).isDirectionalLight && child.castShadow;
      const sun = g.scene.children.find(isSun) as DirectionalLight | undefined;
      // The fallback of 99 makes the assertion fail when no directional light with a shadow is
      // found.
      if (direct) a.lt(sun?.shadow.camera.right ?? 99, 20, "caixa de sombra menor no celular");
    }
    const skins: Maybe[] = [];
    g.model.root.traverse((part: Maybe) => {
      if (part.isSkinnedMesh) skins.push(part);
    });
    const body = skins.filter(({ name }) => /body|legs|arms_1/i.test(name));
    const small = skins.filter(({ name }) => SMALL.test(name));
    a.gt(body.length, 0, "corpo encontrado");
    a.ok(
      body.every((part) => part.castShadow),
      "corpo faz sombra",
    );
    if (!lightModels.on) {
      // With the full models only hair and feet that are being shown have to cast a shadow. An
      // empty list passes, since every holds for it.
      const visible = small.filter((part) => part.visible && /hair|feet/i.test(part.name));
      const shadows = visible.every((part) => part.castShadow);
      a.ok(shadows, `completo: ${visible.length} peças de cabelo/pés com sombra`);
      return;
    }
    a.ok(!small.some((part) => part.castShadow), `leve: ${small.length} peças pequenas sem sombra`);
    const lots: Object3D[] = [];
    g.scene.traverse((part) => {
      const material = (part as Mesh).material as (Material & { map?: { name: string } }) | undefined;
      // Recognised by the name of the texture, or by that of the material when there is no texture
      // name. Objects without a material give an empty text and are skipped.
      if (/barrel|crate/i.test(material?.map?.name || material?.name || "")) lots.push(part);
    });
    a.ok(!lots.some((part) => part.castShadow), `leve: ${lots.length} lote(s) de barris/caixas sem sombra`);
  },
);

check(303, "barra de ação: setProgress não escreve no DOM sem mudança e usa transform, sem width (B8)", (a, d) => {
  const { ui } = d.g;
  const bar = find("#progress");
  if (!bar) throw new Error("a barra não existe");
  // Brings the bar into a known state before the observer starts, so that this first writing is
  // not counted.
  ui.setProgress(0.5, "Pescando…");
  const watcher = new MutationObserver(() => {});
  watcher.observe(bar, { attributes: true, childList: true, subtree: true, characterData: true });
  onEnd(() => watcher.disconnect());
  // takeRecords hands over the waiting records and empties the queue, so each call counts only the
  // changes since the previous one. The check never awaits, so the observer's own callback cannot
  // take them first.
  const changes = () => watcher.takeRecords().length;
  for (let i = 0; i < 5; i++) ui.setProgress(0.5, "Pescando…");
  a.eq(changes(), 0, "sem mudança, nada escrito");
  ui.setProgress(0.6, "Pescando…");
  a.eq(changes(), 1, "só o preenchimento");
  const fill = bar.firstElementChild as HTMLElement | null;
  a.eq(fill?.style.transform, "scaleX(0.6)", "escala horizontal");
  a.eq(fill?.style.width, "", "sem largura");
  ui.setProgress(0.6, "Cortando…");
  a.eq(changes(), 1, "só o texto");
  ui.setProgress(null);
  // Hiding the bar may write to the DOM. Those records are thrown away here, so that only the
  // repeated calls below are judged.
  changes();
  for (let i = 0; i < 5; i++) ui.setProgress(null);
  a.eq(changes(), 0, "escondida, nada escrito");
  a.ok(bar.classList.contains("hidden"), "barra escondida");
});

// Registered without the needs of the other checks: it reads settings and the list of loaded
// files, and needs no drawn frames and no second run.
checksOf("desempenho")(
  277,
  "pacote do APK: leve só com modelos leves, completo sem a pasta leve (assets/pacote.json)",
  (a, { g }) => {
    const { tipo } = assetPackage;
    a.ok(["ambos", "leve", "completo"].includes(tipo), `pacote ${tipo}`);
    if (tipo !== "ambos") a.eq(lightModels.on, tipo === "leve", "modelos leves ligados só no pacote leve");
    // Takes the models the page really requested from the browser's resource timing. Files whose
    // name begins with "anims" are left out, as they say nothing about which set of models is
    // loaded.
    const paths = performance
      .getEntriesByType("resource")
      .map(({ name }) => new URL(name).pathname)
      .filter((path) => path.endsWith(".glb") && !/\/anims[^/]*$/.test(path));
    const light = paths.filter((path) => path.includes("/assets/leve/")).length;
    if (tipo === "leve") a.eq(light, paths.length, "só modelos leves");
    if (tipo === "completo") a.eq(light, 0, "nenhum modelo leve");
    // The one case in which the hero has no inner model: low quality, a package with both sets,
    // and light models off.
    const plain = readStored("tessmar_quality") === "baixo" && tipo === "ambos" && !lightModels.on;
    a.eq(!!g.model.inner, !plain, plain ? "herói feito em código" : "herói animado");
  },
);

check(
  304,
  "partículas: só a faixa viva é percorrida e enviada; pesca envia < 2 KB por quadro; pool do PC igual",
  async (a, d) => {
    const { g } = d;
    const { fx } = g;
    const { add, norm } = fx;
    const quality = readStored("tessmar_quality");
    const few = quality === "baixo" || (quality === "medio" && touchDevice());
    a.eq(add.max, few ? 400 : 1400, "partículas que brilham");
    a.eq(norm.max, add.max / 2, "partículas comuns");

    // One second outlasts the lifetimes of 0.1 and 0.5 used with it, so no test particle survives.
    // The short second update lets the pool settle before it is examined.
    const rest = () => {
      fx.update(1);
      fx.update(0.016);
    };
    fx.setParticles(true);
    fx.emit(0, 1, 6, 1, 0xffffff, { life: 0.1 });
    fx.update(0.016);
    a.eq(add.sent, add.max * 8, "depois de limpar, um envio inteiro");
    rest();
    a.ok(add.idle && add.count === 0, "em repouso");

    const next = add.cur;
    fx.emit(0, 1, 6, 5, 0x9fd8ff, { speed: 1.2, up: 2, life: 0.5 });
    fx.update(0.016);
    a.eq(add.count, 5, "5 vivas");
    a.eq(add.lo, next, "a mais antiga é a primeira");
    const { geometry } = add.points;
    // The pool is a ring. While the five fit before its end, only they are drawn; when they wrap,
    // the whole pool is. With 400 places and a start at 398, 398 + 5 exceeds 400, so 400 is
    // expected.
    a.eq(geometry.drawRange.count, next + 5 > add.max ? add.max : 5, "só a faixa viva desenhada");
    const ranges = (geometry.attributes.position as unknown as { updateRanges: { count: number }[] }).updateRanges;
    // Five particles with three coordinates each make 15, summed over the ranges because a wrapped
    // stretch may need more than one.
    a.eq(
      ranges.reduce((total, range) => total + range.count, 0),
      15,
      "só a faixa viva enviada",
    );
    // sent counts numbers, not bytes: 8 per particle, so 40 for five, at 4 bytes each.
    a.eq(add.sent, 40, "160 bytes");
    rest();
    a.ok(add.idle && add.count === 0, "em repouso de novo");
    fx.update(0.016);
    a.eq(add.sent, 0, "parado não envia nada");
    fx.emit(0, 1, 6, 3, 0xffffff, { life: 0.5 });
    // Five and then three particles move the write position by 8, wrapped at the end: from 398 of
    // 400 it goes to 6.
    a.eq(add.cur, (next + 8) % add.max, "o anel continua");
    rest();

    d.skill("pesca", 100);
    a.ok(standAtShore(d), "margem de água");
    let [peak, total, updates] = [0, 0, 0];
    const update = fx.update;
    // Adds up what both pools send in each update while the game is stepped. If no update ran, the
    // average would be 0 / 0, and NaN fails the assertion below.
    swap(fx, "update", function (this: typeof fx, dt: number) {
      update.call(this, dt);
      const bytes = (add.sent + norm.sent) * 4;
      peak = Math.max(peak, bytes);
      total += bytes;
      updates++;
    });
    await d.withRng("seed:7", () => {
      a.eq(d.interact()?.kind, "water", "pescando");
      d.step(12);
    });
    g.cancelAction();
    a.lt(total / updates, 2048, `média por quadro: ${Math.round(total / updates)} bytes`);
    a.lt(peak, 8192, `pico: ${peak} bytes`);
  },
);

check(
  305,
  "Testar desempenho: 8 variações (as novas: sem música, sem som, sem partículas e sem sombra), conclusão e tudo restaurado",
  async (a, d) => {
    const { g } = d;
    const { renderer, sound } = { renderer: window.__tessmar.renderer, sound: g.sound };
    const now = () => ({
      ratio: renderer.getPixelRatio(),
      sky: g.scene.environment,
      volume: sound.music.ready ? sound.music.vol.music : null,
      audio: sound.ctx?.state,
      shadow: renderer.shadowMap.autoUpdate,
    });
    // Taken before the test touches anything and compared afterwards with ===, so the environment
    // must be the very same object again and not just a similar one.
    const before = now();
    a.eq(PERF_SCENARIOS.length, 8, "8 variações");
    for (const key of ["musica", "som", "particulas", "sombra"])
      a.ok(
        PERF_SCENARIOS.some((one) => one.key === key),
        `variação ${key}`,
      );
    // Emptied first, so that the labels searched for below can only come from this run.
    d.clearLogs();
    const result = (await g.ui.onPerfTest?.({ delay: 0, warm: 30, ms: 150 })) as PerfTestResult | null;
    a.gt(result?.fps.normal ?? 0, 0, "mede o jogo normal");
    for (const { label } of PERF_SCENARIOS) a.ok(d.logHas(`${label}: `, 60), `${label} no chat`);
    for (const key of ["particulas", "cpu", "metade", "reflexo"] as const)
      a.gt(result?.fps[key] ?? 0, 0, `${key} medido`);
    a.ok(d.logHas("Gargalo:", 60), "conclusão no chat");
    const after = now();
    for (const key of Object.keys(before) as (keyof typeof before)[])
      a.ok(before[key] === after[key], `restaurado: ${key}`);
    a.ok(!g.ui._perfTest, "teste encerrado");
    const stored = readStored("tessmar_vol");
    // Passes when nothing is stored or when the music was not ready. Otherwise the stored music
    // volume must be the one from before, so a silent variation may not leave its own value
    // behind.
    a.ok(!stored || JSON.parse(stored).music === before.volume || before.volume === null, "volumes guardados intactos");

    // Invented frame rates close to 18, in which no variation stands out. Each case below raises
    // one or two of them and names the cause that must follow. With sound off at 27 and music off
    // at 25, the gains are 9 and 7, so sound is named.
    const base = {
      normal: 18,
      metade: 19,
      reflexo: 18,
      sombra: 18.5,
      particulas: 18.5,
      musica: 18.5,
      som: 18.5,
      cpu: 22,
    };
    const cases: [Partial<typeof base>, string][] = [
      [{ som: 27, musica: 25 }, "som"],
      [{ musica: 25 }, "musica"],
      [{ particulas: 24 }, "particulas"],
      [{ sombra: 24 }, "sombra"],
      [{ metade: 30, cpu: 60 }, "metade"],
      [{ metade: 22 }, "cpu"],
      [{ cpu: 60 }, "geometria"],
    ];
    for (const [changed, cause] of cases)
      a.eq(diagnoseBottleneck({ ...base, ...changed }).causa, cause, JSON.stringify(changed));
    a.ok(diagnoseBottleneck({ ...base, som: 27 }).ganhos[0]?.startsWith("sem som"), "o maior ganho vem primeiro");
  },
);

check(
  143,
  "ícones prontos (assets/icones): itens com imagem pronta e nenhuma leitura da GPU na partida",
  async (a, d) => {
    const { g } = d;
    const { uiR } = g.ui;
    if (!uiR) {
      a.ok(true, "sem UI 3D");
      return;
    }
    await uiR.iconsReady;
    const ids = Object.keys(ITEMS).filter((id) => id !== "punhos");
    const ready = ids.filter((id) => uiR.icons[id]?.startsWith("assets/icones/")).length;
    // At most two items may lack a finished picture: of 100, 98 pass and 97 fail.
    a.gt(ready, ids.length - 3, `${ready} de ${ids.length} ícones prontos (itens novos? npm run assets -- pictures)`);

    const { renderer } = window.__tessmar;
    const { readRenderTargetPixels } = renderer;
    let reads = 0;
    // Counts each read and still carries it out, so the page behaves as before. Such a read makes
    // the processor wait for the GPU, which would show as a hitch during play.
    swap(renderer, "readRenderTargetPixels", (...args: Parameters<typeof readRenderTargetPixels>) => {
      reads++;
      readRenderTargetPixels.apply(renderer, args);
    });
    target(d, "lobo", 3, 500);
    onEnd(() => {
      g.input.attack = false;
    });
    g.input.attack = true;
    d.step(1.5);
    g.input.attack = false;
    await waitFrames(4);
    a.eq(reads, 0, "leituras da GPU durante a luta");
  },
);

check(137, "vila, floresta e cripta: chamadas de desenho e triângulos dentro do orçamento do celular", async (a, d) => {
  const { g } = d;
  if (g.quality === "baixo") {
    a.ok(true, "pulado no gráfico baixo");
    return;
  }
  keepCounters();
  onEnd(() => void g.travel("vale"));
  // Waits some frames before reading, so that the counters belong to the new place. Both limits
  // are exclusive: with 260, 259 calls pass and 260 fail.
  const hold = async (place: string, frames: number, most: number, mostTriangles: number): Promise<void> => {
    await waitFrames(frames);
    const { calls, tri } = renderCounters(d);
    a.lt(calls, most, `${place}: ${calls} chamadas`);
    a.lt(tri, mostTriangles, `${place}: ${Math.round(tri / 1000)} mil triângulos`);
  };
  for (const place of ["town", "forest"]) {
    d.tp(place);
    d.step(0.3);
    await hold(place, 4, 260, 900_000);
  }
  await g.travel("dungeon");
  d.step(0.5);
  await hold("cripta", 6, 200, 600_000);
});

check(
  140,
  "cena: objetos escondidos não recalculam matrizes; cenário parado congelado; nº de luzes fixo",
  async (a, d) => {
    const { g } = d;
    const { world } = g;
    const hidden = g.creatures.find(({ model }) => !model.root.visible)?.model.root;
    a.ok(hidden, "há monstro escondido");
    if (hidden) {
      // Element 12 of a three.js matrix is the x of its translation. The position is moved by 5
      // below, so a recalculated world matrix would show another value here; the shift is taken
      // back afterwards.
      const [x] = [hidden.matrixWorld.elements[12]];
      hidden.position.x += 5;
      await waitFrames(2);
      a.eq(hidden.matrixWorld.elements[12], x, "escondido: matriz não recalculada");
      hidden.position.x -= 5;
    }
    a.gt(world.frozen ?? 0, 100, `cenário congelado: ${world.frozen}`);

    // Counts hidden lights too, since traverse visits them. three.js builds the number of lights
    // into its shaders, so a number that changed between places could force materials to be
    // compiled again.
    const lamps = (): number => {
      let count = 0;
      g.scene.traverse((object: Object3D) => {
        if ((object as { isPointLight?: boolean }).isPointLight) count++;
      });
      return count;
    };
    const before = lamps();
    onEnd(() => void g.travel("vale"));
    d.tp("town");
    d.step(0.5);
    await g.travel("dungeon");
    d.step(0.5);
    await waitFrames(2);
    a.eq(lamps(), before, "mesmo número de luzes na cripta");
    a.lt(before, g.quality === "alto" ? 9 : 5, `poucas luzes pontuais: ${before}`);
    // One second of world time in ten steps, so that the lights can be assigned and brighten
    // before their intensity is read.
    for (let i = 0; i < 10; i++) world.update(0.1, 0.1 * i);
    const lit = (world.lightPool?.slots ?? []).filter(({ l }) => l.intensity > 0.5);
    a.ok(g.quality === "baixo" || lit.length, "tochas acesas pelo conjunto de luzes");
    for (const { l } of lit) a.lt(l.position.distanceTo(g.pos), 45, "luz perto do jogador");
  },
);
