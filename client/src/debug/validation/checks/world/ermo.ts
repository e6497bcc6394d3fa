import { groundDist } from "../../../../base/distance";
import { MATS, MONSTERS } from "../../../../data/index";
import { MASMORRA_POINTS, masmorraSpawns } from "../../../../world/terrain/dungeons/levels";
import { ERMO, ERMO_PLACES, ERMO_POINTS, ERMO_TEXTS } from "../../../../world/terrain/regions/ermo";
import { ICE } from "../../../../world/terrain/regions/ice";
import { makeTrack, type Segment, trackDist } from "../../../../world/terrain/regions/shared";
import type { GroundPoint } from "../../../../world/types";
import { criaturasDaRegiao, insideArea } from "../../fixtures/areas";
import { checkBudget, startBudget } from "../../fixtures/budget";
import {
  blocksAt,
  dieInRedArea,
  feetOnGround,
  gather,
  isNode,
  isThere,
  nearestInside,
  offered,
  offline,
  onlyRegion,
  openChest,
  population,
  struck,
  thereAndBack,
  visit,
  walk,
} from "../../fixtures/region";
import { verificarIdaEVolta } from "../../fixtures/round-trip";
import { caravanRoute } from "../../fixtures/travel";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("ermo");

const CRIATURAS_ERMO = [
  ...["carnical_geada", "esqueleto_geada", "lich_geada", "bruxa_geada"],
  ...["troll_gelo", "lobo_geada", "boi_geada", "arauto_geada"],
];
const EAST_GATE = "Ermo Calado (T5)";
const WEST_GATE = "Voltar aos Picos Gelados";
const { ermo: arrive, post, chapel, throne, lake } = ERMO_POINTS;
const { cx, half } = ERMO;

/** The Sepulcro's entry, its boss's hall and the middle of every den. */
const sepulcroHalls = (): [string, GroundPoint][] => [
  ["entrada", MASMORRA_POINTS.sepulcro.entry],
  ["salão do fundo", MASMORRA_POINTS.sepulcro.boss],
  ...masmorraSpawns()
    .filter(({ region }) => region === "sepulcro")
    .map((zone, i): [string, GroundPoint] => [`salão ${i + 1}`, zone]),
];

check(
  387,
  "portão leste dos Picos: aviso de tier, travessia de verdade (só o Ermo montado, área vermelha) e volta pelo portão oeste",
  (a, d) =>
    thereAndBack(a, d, {
      ...{ from: "ice", frame: ERMO, law: "semlei", banner: "Ermo Calado — área vermelha" },
      out: {
        ...{ label: EAST_GATE, stand: { x: -2, z: 0 }, warning: ERMO_TEXTS.gate },
        ...{ crossing: ["Ermo Calado", "Tier 5"], areas: "ermo", arrive, within: 0.5 },
      },
      back: {
        ...{ label: WEST_GATE, stand: { x: 1.5, z: 0 } },
        ...{ areas: "ice", arrive: ERMO_POINTS.ice_east, within: 1 },
      },
      gate: ({ x }) => a.gt(x, ICE.cx + 120, "portão do Ermo no leste dos Picos"),
    }),
);

check(
  388,
  "só a área montada: cenário, nós, colisão, criaturas, NPCs e células só do Ermo; Atalaia, minimapa e os 5 pontos de interesse",
  (a, d) => {
    const { g } = d;
    const { world } = g;
    visit(d, "ermo");
    onlyRegion(a, d, ERMO, [
      { label: "valorita (T5)", node: { kind: "rock", mat: "valorita" }, more: 15 },
      { label: "verita (T4)", node: { kind: "rock", mat: "verita" }, more: 4 },
      { label: "flor de gelo", node: { kind: "herb_ice" }, more: 15 },
    ]);
    const nodes = world.nodes.filter((node) => insideArea(node, ERMO));
    a.ok(!nodes.some(({ kind }) => kind === "tree"), "terra morta: nenhuma árvore para cortar");
    a.ok(isThere(d, "dagmar") && isThere(d, "viagem", "ermo"), "NPCs da Atalaia: Vivandeira Dagmar e Vigia Solveig");

    const inside = (poi: string) => world.interactables.some((one) => one.poi === poi && insideArea(one, ERMO));
    a.ok(
      world.stations.some((one) => one.id === "forja" && insideArea(one, ERMO)),
      "forja na Atalaia",
    );
    a.ok(inside("bau"), "1. acampamento dos caçadores mortos, com baú");
    for (const x of [chapel.x - 8, chapel.x]) a.ok(blocksAt(d, { x, z: chapel.z - 6 }, 1.2), "2. Capela Soterrada");
    const living = criaturasDaRegiao(g, "ermo");
    a.ok(
      living.some(({ type, home }) => type === "arauto_geada" && groundDist(home, throne) < 6),
      "3. trono do Arauto da Geada",
    );
    a.eq(nodes.filter(isNode({ poi: "veio", rich: true, mat: "valorita" })).length, 4, "4. Fenda de Valorita");
    a.lt(world.heightAt(lake.x, lake.z), -2, "5. Lago Morto: água funda no meio");
    a.ok(offered(d, "Descer ao Sepulcro de Geada"), "entrada do Sepulcro");

    const { gate, bend, sep, camp, vein, ...places } = ERMO_PLACES;
    const leg = (p: GroundPoint, q: GroundPoint): Segment => [p.x, p.z, q.x, q.z];
    const trail = makeTrack([leg(gate, places.post), leg(places.post, bend), leg(bend, sep)]);
    const far = [camp, places.chapel, places.throne, vein, places.lake].map(({ x, z }) =>
      Math.round(trackDist(trail, x, z)),
    );
    a.ok(Math.min(...far) > 25, `pontos de interesse longe da trilha: ${far.join(", ")} m`);
  },
);

check(
  389,
  "colisão e altura: os paredões das bordas e o lago fundo seguram, a altura acompanha o relevo, rochas e o muro da Atalaia colidem",
  (a, d) => {
    const { g } = d;
    const { heightAt } = g.world;
    visit(d, "ermo");
    const start = { x: cx + 150, z: 60 };
    walk(d, start, [0.25, 0], 260);
    a.lt(g.pos.x - cx, half - 5, "o paredão leste segura");
    a.gt(heightAt(cx + 205, 60) - heightAt(start.x, start.z), 12, "o paredão é alto");
    walk(d, { x: lake.x + ERMO_PLACES.lake.r + 6, z: lake.z }, [-0.25, 0], 160);
    const fromMiddle = g.pos.x - lake.x;
    a.ok(heightAt(g.pos.x, g.pos.z) >= -1.25 && fromMiddle > 4, `o lago segura a ${fromMiddle.toFixed(1)} m do meio`);
    feetOnGround(a, d, { x: arrive.x + 10, z: arrive.z }, "altura do relevo");
    const rock = nearestInside(d, ERMO, { kind: "rock" });
    a.ok(rock && blocksAt(d, rock, 0.3), "rocha colide");
    const { x, z, r } = post;
    a.ok(
      blocksAt(d, { x, z: z - r }, 0.5) && !blocksAt(d, { x: x + r, z }, 0.5) && !blocksAt(d, { x: x - r, z }, 0.5),
      "o muro da Atalaia colide, com aberturas a leste e a oeste",
    );
  },
);

check(
  390,
  "coleta: valorita nos cristais (e veio rico), flor de gelo, caça T5 (boi-das-geadas dá couro dracônico), pesca T5 no Lago Morto e o baú dos caçadores",
  async (a, d) => {
    const { g } = d;
    offline(d);
    onEnd(() => d.unequipAll());
    visit(d, "ermo");
    d.skills({ mineracao: 100, alquimia: 100, pesca: 100 });
    for (const tool of ["picareta_5", "vara_5"]) d.give(tool);
    const valorita = MATS["valorita"]?.raw ?? "";
    await gather(a, d, ERMO, [
      [{ kind: "rock", mat: "valorita", rich: undefined }, valorita],
      [{ mat: "valorita", poi: "veio" }, valorita],
      [{ kind: "herb_ice" }, "flor_gelo"],
    ]);

    const ox = criaturasDaRegiao(g, "ermo").find(({ type }) => type === "boi_geada");
    a.ok(ox, "boi-das-geadas");
    if (ox) {
      d.tp(ox.pos.x - 2, ox.pos.z);
      d.clearArea(20);
      await d.withRng("lucky", () => ox.die(g.me));
      d.give("adaga", 1, { mat: "valorita" });
      const { corpse } = ox;
      if (corpse) g.skinCorpse(corpse);
      a.ok(corpse?.skinned && corpse.items.some(({ id }) => id === "couro_draconico"), "couro dracônico");
      if (corpse) g.removeCorpse(corpse);
      ox.corpse = null;
      ox.spawn();
    }
    d.tp(lake.x, lake.z + ERMO_PLACES.lake.r + 2);
    const tiers = new Set(Array.from({ length: 3000 }, () => g.fishTier()));
    a.ok(tiers.has(5), `peixes do Lago Morto: T${[...tiers].sort().join(", T")}`);
    openChest(a, d, ERMO, { field: "bauErmo", label: "Baú dos caçadores", gold: 180, item: "flecha" });
    a.gt(g.countItem("flecha"), 9, "flechas do baú");
  },
);

check(
  391,
  "criaturas: carniçais, esqueletos, liches, bruxas, trolls, lobos, bois e o Arauto; T5, com outra cor, no chão firme (fora do lago e dos paredões) e o golpe acerta",
  async (a, d) => {
    const { g } = d;
    visit(d, "ermo");
    const living = population(a, d, ERMO, CRIATURAS_ERMO, 30);
    for (const { type, home } of living)
      a.lt(g.world.heightAt(home.x, home.z), 22, `${type} em (${Math.round(home.x - cx)}, ${Math.round(home.z)})`);
    await struck(
      a,
      d,
      living.find(({ type }) => type === "esqueleto_geada"),
    );
    const ox = living.find(({ type }) => type === "boi_geada");
    a.ok(ox?.aggressive && ox.def.aggro <= 6, "boi-das-geadas: territorial (só ataca de perto)");
  },
);

check(
  392,
  "Mestre de viagem da Atalaia: Vigia Solveig destrava ao chegar, a vila leva à Atalaia por 4 trechos (só até o posto), recusa em combate e o servidor decide online",
  (a, d) => caravanRoute(a, d, { post: "ermo", master: "Vigia Solveig", hops: 4, cost: 120 }),
);

check(
  393,
  "área vermelha: fora da Atalaia quem morre deixa a mochila, o equipamento e o ouro no corpo; aviso ao entrar; dentro do posto é seguro; ouro +50%",
  async (a, d) => {
    const { g } = d;
    visit(d, "ermo");
    d.tp(post.x, post.z);
    d.step(0.3);
    a.eq(g.riskAt(), "protegida", "dentro da Atalaia");
    d.clearLogs();
    d.tp(chapel.x - 20, chapel.z);
    d.clearArea(40);
    d.step(0.5);
    a.ok(g.riskAt() === "semlei" && d.logHas("ÁREA VERMELHA"), "aviso ao entrar");

    const ghoul = criaturasDaRegiao(g, "ermo").find(({ type }) => type === "carnical_geada");
    a.ok(ghoul, "carniçal");
    if (ghoul) {
      d.tp(ghoul.pos.x - 2, ghoul.pos.z);
      await d.withRng("unlucky", () => ghoul.die(g.me));
      const most = MONSTERS["carnical_geada"]?.gold?.[1] ?? 0;
      a.gt(ghoul.corpse?.gold ?? 0, Math.round(1.5 * most) - 2, "ouro +50%");
      if (ghoul.corpse) g.removeCorpse(ghoul.corpse);
      ghoul.corpse = null;
      ghoul.spawn();
    }
    d.give("espada_larga");
    d.equip("espada_larga");
    d.tp(chapel.x - 20, chapel.z);
    d.clearArea(40);
    await dieInRedArea(a, d, { gold: 77, item: "espada_larga", shrine: "ao santuário da Atalaia Calada" });
    a.ok(!g.state.equip.weapon && g.state.gold === 0, "nada fica com o fantasma");
  },
);

check(
  396,
  "orçamento: ≤ 150 chamadas de desenho e ≤ 200 mil triângulos nos pontos do Ermo (com a passada de sombra, sem o AO do PC, como a Costa) e nos salões do Sepulcro (a tela, como as Covas e a Forja); ≤ 50 criaturas",
  async (a, d) => {
    const { g } = d;
    if (!startBudget(a, d)) return;
    await g.travel("ermo");
    const { camp, vein, wood, sepOut } = ERMO_POINTS;
    const { bend } = ERMO_PLACES;
    await checkBudget(a, d, "Ermo", [
      ...Object.entries({
        chegada: arrive,
        Atalaia: post,
        acampamento: camp,
        capela: { x: chapel.x, z: chapel.z + 8 },
      }),
      ...Object.entries({ trono: throne, fenda: vein, lago: { x: lake.x, z: lake.z + 30 }, bosque: wood }),
      ...Object.entries({ sepulcro: sepOut, curva: { x: cx + bend.x, z: bend.z } }),
    ]);
    a.lt(criaturasDaRegiao(g, "ermo").length, 51, "criaturas do Ermo");
    await g.travel("sepulcro");
    await checkBudget(a, d, "Sepulcro", sepulcroHalls());
    a.lt(criaturasDaRegiao(g, "sepulcro").length, 51, "criaturas do Sepulcro");
  },
);

check(
  397,
  "ida e volta (vale → Ermo → Sepulcro → Ermo → vale) 3 vezes sem vazar geometria, textura, colisão nem listas",
  async (a, d) => {
    d.god();
    await verificarIdaEVolta(a, d, ["ermo", "sepulcro", "sepOut", "vale"], "Ermo");
  },
  { draws: true },
);
