/** The island as a place: what stands there, what it costs to draw, and how it comes and goes. */
import { FISH_CAP } from "../../../../data/index";
import { ISLAND, ISLAND_LAYOUT, ilhaArrival, ilhaDoor, ilhaSiteList, posKey } from "../../../../island/rules/layout";
import { ilhaHeight, shoreMetric } from "../../../../island/terrain/ground";
import { groupSphere } from "../../../../render/culling";
import { flagsOf } from "../../../../render/flags";
import { cells } from "../../../../render/perf-state";
import { buildHouse, removeHouse } from "../../../../world/houses/house";
import type { GroundPoint, World } from "../../../../world/types";
import { outsideValley } from "../../fixtures/areas";
import { keepCounters } from "../../fixtures/budget";
import { drawCensus } from "../../fixtures/census";
import { fakeDivivi, sentOf } from "../../fixtures/fake-net";
import { darIlha, estaNaCena, fazendaCompleta, naIlha, pontoDaIlha, visitIsland } from "../../fixtures/island";
import { lookAround, recordBanners, semEmoji } from "../../fixtures/region";
import { verificarIdaEVolta } from "../../fixtures/round-trip";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("ilha");

const gridCount = ({ grid }: World): number => [...grid.map.values()].reduce((n, list) => n + list.length, 0);

check(
  366,
  "só a ilha montada: cenário, nós, colisão, NPCs e células só da ilha; sem criaturas; o Barqueiro da ilha; minimapa, letreiro, área e risco",
  async (a, d) => {
    const { g } = d;
    // Only who comes from somewhere is told where he arrives.
    d.step(0.6);
    const banners = recordBanners(d);
    await visitIsland(d, () => darIlha(g, 3));
    d.step(0.6);
    const { world } = g;
    a.eq(d.areas().join(), "ilha", "só a ilha montada");
    const groups = g.scene.children.filter((child) => flagsOf(child).area);
    a.eq(groups.map((child) => flagsOf(child).area).join(), "ilha", "um grupo de cenário");
    const nodes = world.nodes.filter(({ x }) => outsideValley(x));
    a.ok(nodes.every((node) => naIlha(node) && node.ilha) && nodes.length === 17, `${nodes.length} recursos da ilha`);
    a.ok(!g.creatures.some(({ alive, isPet, pos }) => alive && !isPet && outsideValley(pos.x)), "sem criaturas");
    const people = g.npcs.filter(({ pos }) => outsideValley(pos.x));
    const [boatman] = people;
    a.eq(people.map(({ name }) => name).join(), "Barqueiro da Ilha", "só o barqueiro");
    if (!boatman) return;
    a.ok(boatman.role === "barqueiro" && !world.grid.any(boatman.pos.x, boatman.pos.z, 0.35), "em chão livre");
    d.tp(boatman.pos.x + 1.6 * Math.sin(boatman.rot), boatman.pos.z + 1.6 * Math.cos(boatman.rot));
    a.eq(lookAround(d), "Voltar ao cais", "ação do barqueiro");
    for (const cell of cells.list) {
      const middle = groupSphere(cell).off.clone().add(cell.position);
      a.ok(!outsideValley(middle.x) || naIlha(middle), "células da ilha");
    }
    const uses = world.interactables.filter(naIlha);
    a.ok(!uses.some(({ gate }) => gate) && uses.length === 41, `${uses.length} ações, nenhum portão`);
    const map = world.mapFor(g.pos.x);
    a.ok(map?.key === "ilha" && map.canvas.width === 256, "minimapa");
    a.ok(world.areaAt(g.pos.x, g.pos.z) === "ilha" && g.riskAt() === "protegida", "área e risco");
    a.ok(
      banners.some((text) => text.includes(`Ilha de ${g.state.name}`)) && banners.every(semEmoji),
      `letreiros: ${banners.join(" · ")}`,
    );
    a.ok(!world.stations.some(naIlha) && !world.posts?.some(naIlha), "sem estação nem posto");
  },
);

check(
  367,
  "colisão e altura: o mar segura (a pé não se sai da ilha), anda-se até a ponta do píer, a altura acompanha o relevo; casa, cercas dos currais, mato dos lotes travados e o barco colidem",
  async (a, d) => {
    const { g } = d;
    await visitIsland(d, () => darIlha(g));
    const { grid, heightAt } = g.world;
    for (const [x, z] of [
      [0, 0],
      [20, -10],
      [-30, 10],
      [0, -33],
      [30, 25],
    ] as const)
      a.near(heightAt(ISLAND.x + x, z), ilhaHeight(x, z), 1e-9, `altura em (${x}, ${z})`);
    const walk = (x: number, z: number, dx: number, dz: number, steps: number): GroundPoint => {
      const from = pontoDaIlha(x, z);
      d.tp(from.x, from.z);
      for (let i = 0; i < steps; i++) g.tryMove(0.3 * dx, 0.3 * dz);
      return { x: g.pos.x - ISLAND.x, z: g.pos.z - ISLAND.z };
    };
    const { chegada, pier, curral, barco } = ISLAND_LAYOUT;
    const end = walk(chegada.x, chegada.z, 0, 1, 80).z;
    a.ok(end > pier.b.z - 2 && end < pier.b.z + 1.5, `anda-se até a ponta do píer (${end.toFixed(1)})`);
    for (const [x, z, dx, dz] of [
      [40, -5, 1, 0],
      [-40, -5, -1, 0],
      [0, -30, 0, -1],
    ] as const) {
      const at = walk(x, z, dx, dz, 200);
      a.lt(shoreMetric(at.x, at.z), 1.1, "o mar segura");
    }
    const blocks = (x: number, z: number, r: number): boolean => grid.any(ISLAND.x + x, z, r);
    a.ok(blocks(0, 0, 0.5) && blocks(barco.x, barco.z, 0.3), "casa e barco colidem");
    a.ok(blocks(curral[0]!.x, curral[0]!.z - ISLAND_LAYOUT.lote.curral / 2, 0.3), "cerca do curral");
    for (const { x, z, lado, livre } of ilhaSiteList(1))
      if (!livre) a.ok(blocks(x, z, lado / 2), `mato em (${x}, ${z})`);
    a.gt(ilhaHeight(0, -33) - ilhaHeight(0, 0), 2, "morro");
    a.lt(walk(0, -18, 0, -1, 40).z, -26, "sobe-se o morro");
  },
);

check(
  368,
  "nós locais: coleta sem passar pelo servidor (gather), o esgotado renasce em 6 h reais (grava no personagem, vale depois de sair e voltar); pesca só na lagoa do nível 3, até 8 peixes",
  async (a, d) => {
    const { g } = d;
    const sent = fakeDivivi(g);
    d.skills({ lenhador: 80, mineracao: 80, pesca: 80 });
    await visitIsland(d, () => darIlha(g));
    const ilha = g.state.ilha!;
    const vein = () => g.world.nodes.find((node) => node.ilha && node.kind === "rock");
    const first = vein();
    a.ok(first, "veio de ferro da ilha");
    if (!first) return;
    d.give("picareta");
    d.tp(first.x + 2.2, first.z);
    d.clearArea(10);
    g.interactT = 0;
    await d.withRng("lucky", async () => {
      d.interact();
      await d.stepUntil(() => first.charges <= 0 || !g.action, 60, 0.1);
    });
    a.ok(first.charges <= 0 && !sentOf(sent, "gather").length, "esgotado, sem o servidor");
    const key = posKey(first.x, first.z);
    const six = 6 * 3_600_000;
    a.ok(ilha.nos[key]?.c === 0 && Math.abs(ilha.nos[key].t - g.srvNow() - six) < 60_000, "lembrado por 6 h");
    a.gt(first.respawn - performance.now() / 1000, six / 1000 - 60, "também no mundo");
    const again = async (): Promise<void> => {
      await g.travel("vale");
      await g.travel("ilha");
    };
    await again();
    a.eq(vein()?.charges, 0, "continua esgotado");
    ilha.nos[key]!.t = g.srvNow() - 1000;
    await again();
    a.ok(vein()?.charges === vein()?.max && !ilha.nos[key], "cheio de novo");

    d.give("vara");
    const { pier, lagoa } = ISLAND_LAYOUT;
    const offers = (x: number, z: number, rot: number) => {
      const at = pontoDaIlha(x, z);
      d.tp(at.x, at.z);
      d.clearArea(10);
      g.rotY = rot;
      g.interactT = 0;
      return g.findInteract()?.kind;
    };
    const bank = () => offers(lagoa.x, lagoa.z + lagoa.r + 1.4, Math.PI);
    a.ok(offers(pier.b.x, pier.b.z - 1, 0) !== "water", "o mar não se pesca");
    a.ok(bank() !== "water", "a lagoa está tomada pelos juncos");
    darIlha(g, 3);
    g.world.areas?.unmount("ilha");
    await g.travel("ilha");
    a.eq(bank(), "water", "no nível 3 pesca-se");
    a.eq(g.ilhaFishLeft(), 8, "8 peixes");
    for (let i = 0; i < 8; i++) g.ilhaFishCaught();
    a.ok(g.ilhaFishLeft() === 0 && d.logHas("descansa 6 h"), "descansa");
    d.interact();
    a.ok(!g.action, "não começa a pescar");
    g.state.ilha!.peixe.t = g.srvNow() - 1;
    a.eq(g.ilhaFishLeft(), 8, "volta depois");
    a.eq(FISH_CAP.ilha, 1, "peixe T1");
  },
);

check(
  369,
  "ida e volta (vale → ilha → vale) 3 vezes sem vazar geometria, textura, colisão, nós nem listas; a casa sai junto (removeHouse tira a colisão da grade)",
  async (a, d) => {
    const { g } = d;
    d.god();
    darIlha(g, 2);
    const before = gridCount(g.world);
    const tower = buildHouse(g.scene, g.world, { type: "torre", x: 30, z: 60, ry: 0, owner: "x" });
    a.gt(gridCount(g.world), before, "casa colide");
    removeHouse(g.scene, tower);
    a.eq(gridCount(g.world), before, "e sai da grade");
    await verificarIdaEVolta(a, d, ["ilha", "vale"], "Ilha");
  },
  { draws: true },
);

check(
  370,
  "orçamento: Médio ≤ 150 chamadas e ≤ 200 mil triângulos no nível 1 (≤ 250 mil, o da vila, na Torre cheia: plantação, 12 animais e 6 estações), Baixo ≤ 80 e ≤ 120 mil (sombra, AO e pós incluídos)",
  async (a, d) => {
    const { g } = d;
    if (g.quality === "alto") {
      a.ok(true, "pulado no gráfico alto");
      return;
    }
    d.god();
    onEnd(() => void g.travel("vale"));
    keepCounters();
    const low = g.quality === "baixo";
    const worst = { calls: 0, at: "", tri: { 1: 0, 3: 0 } };
    const all: string[] = [];
    for (const level of [1, 3] as const) {
      if (level === 1) darIlha(g);
      else fazendaCompleta(g);
      g.world.areas?.unmount("ilha");
      await g.travel("ilha");
      const points = { chegada: ilhaArrival("ilha")!, casa: ilhaDoor(level), recursos: pontoDaIlha(0, -22) };
      const farm = { currais: pontoDaIlha(-20, -8), plantação: pontoDaIlha(19, -6), estações: pontoDaIlha(0, 8) };
      for (const [name, { x, z }] of Object.entries({ ...points, ...farm })) {
        d.tp(x, z);
        d.step(0.3);
        const { calls, tri } = await drawCensus();
        all.push(`${level}:${name} ${calls}/${Math.round(tri / 1000)}k`);
        if (calls >= worst.calls) Object.assign(worst, { calls, at: `${level}:${name}` });
        worst.tri[level] = Math.max(worst.tri[level], tri);
      }
    }
    console.log(`[orçamento ilha] ${all.join(" · ")}`);
    a.lt(worst.calls, low ? 81 : 151, `até ${worst.calls} chamadas (${worst.at}; ${all.join(" · ")})`);
    a.lt(worst.tri[1], low ? 120_001 : 200_001, `nível 1: até ${Math.round(worst.tri[1] / 1000)} mil triângulos`);
    a.lt(worst.tri[3], low ? 120_001 : 250_001, `Torre cheia: até ${Math.round(worst.tri[3] / 1000)} mil triângulos`);
  },
  { draws: true },
);

checksOf("casas")(
  108,
  "a casa saiu do mapa: a escritura cria a ilha (nada de lote no vale); a casa e o baú ficam na ilha e saem com ela",
  async (a, d) => {
    const { g } = d;
    const { world } = g;
    d.god();
    onEnd(() => void g.travel("vale"));
    d.tp(60, -80);
    d.clearArea(30);
    const before = gridCount(world);
    d.give("escritura_cabana");
    g.useItem(g.state.inv.findIndex(({ id }) => id === "escritura_cabana"));
    a.ok(!("house" in g.state) && g.state.ilha?.nivel === 1, "a escritura criou a ilha (Cabana)");
    a.eq(g.countItem("escritura_cabana"), 0, "escritura usada");
    a.eq(gridCount(world), before, "nada entrou na colisão do vale");
    a.ok(!world.ilhaCasa, "a casa só existe com a ilha montada");
    g.startPlacing();
    a.ok(d.logHas("agora ficam na sua ilha"), "a prévia antiga só avisa");
    await g.travel("ilha");
    d.step(0.2);
    const house = world.ilhaCasa;
    a.ok(house && estaNaCena(g, house.group), "casa na ilha");
    if (!house) return;
    d.tp(house.chest.x + 0.5, house.chest.z + 0.9);
    g.interactT = 0;
    a.eq(g.findInteract()?.kind, "housechest", "o baú da ilha");
    const cols = [...house.cols];
    await g.travel("vale");
    a.ok(!estaNaCena(g, house.group) && !world.ilhaCasa, "ao sair, a casa sai da cena");
    const standing = new Set([...world.grid.map.values()].flat());
    a.ok(
      cols.every((col) => !col.on && !standing.has(col)),
      "e a colisão dela sai da grade",
    );
    a.ok(g.findInteract()?.kind !== "housechest", "sem baú no vale");
  },
);
