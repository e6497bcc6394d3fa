import { Matrix4 } from "three";
import { groundDist } from "../../../../base/distance";
import { CROP_NODES } from "../../../../data/index";
import { cityLod } from "../../../../render/perf-state";
import { itemSources } from "../../../../ui/help/sources";
import { ICONS, type IconKey } from "../../../../ui/icons/icon-set";
import { npcIconAtlas } from "../../../../ui/signs/atlas";
import { NPC_ICON_LAYOUT } from "../../../../ui/signs/layer";
import { NPC_ROLES, setNpcIconsEnabled } from "../../../../ui/signs/roles";
import { RESOURCE_CENSUS } from "../../../../world/rules/resource-census";
import { ASH } from "../../../../world/terrain/regions/ash";
import {
  inVargaCity,
  VARGA,
  VARGA_ARRIVALS,
  VARGA_GATE,
  VARGA_PLACES,
  VARGA_POINTS,
  VARGA_TEXTS,
} from "../../../../world/terrain/regions/varga";
import { VARGA_CITY } from "../../../../world/terrain/regions/varga-city";
import type { GroundPoint } from "../../../../world/types";
import { criaturasDaRegiao, insideArea, outsideValley } from "../../fixtures/areas";
import { checkBudget, keepCounters } from "../../fixtures/budget";
import { drawCensus } from "../../fixtures/census";
import { wholeHud } from "../../fixtures/page";
import {
  armedHuman,
  blocksAt,
  bossLoot,
  endInValley,
  feetOnGround,
  isNode,
  nearestInside,
  offline,
  onlyRegion,
  openChest,
  population,
  thereAndBack,
  visit,
  walk,
} from "../../fixtures/region";
import { verificarIdaEVolta } from "../../fixtures/round-trip";
import { caravanRoute } from "../../fixtures/travel";
import { oneVault } from "../../fixtures/vault";
import { waitFrames } from "../../fixtures/wait";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("varga");

const { praca } = VARGA_POINTS;
/** A point of the city, from the middle of its square. */
const naPraca = (dx: number, dz: number): GroundPoint => ({ x: praca.x + dx, z: praca.z + dz });
const inTown = ({ x, z }: GroundPoint): boolean => inVargaCity(x - VARGA.cx, z);

/** Who works in the city, and as what. */
const PAPEIS_VARGA = {
  "Banqueiro Severino": "banco",
  "Caravaneira Zoraide": "viagem",
  "Mercadora Benedita": "mercador",
  "Moleiro Anacleto": "mercador",
  "Ferreiro Galdino": "ferreiro",
  "Domadora Iara": "estabulo",
};

const SOUTH_GATE = "Estepe de Varga (T3)";
const WEST_GATE = "Voltar a Cinzaterra";

check(
  351,
  "portão sul de Cinzaterra: aviso de tier, travessia de verdade (só a Estepe montada), letreiro, e volta pelo portão oeste",
  (a, d) => {
    const { g } = d;
    return thereAndBack(a, d, {
      ...{ from: "ash", frame: VARGA, law: "ordeira", banner: "Estepe de Varga — T3" },
      out: {
        ...{ label: SOUTH_GATE, stand: { x: 0, z: -1.8 }, warning: VARGA_TEXTS.gate },
        ...{ crossing: ["Estepe de Varga", "Tier 3"], areas: "varga", arrive: VARGA_POINTS.arrive, within: 0.6 },
      },
      back: {
        ...{ label: WEST_GATE, stand: { x: 1.5, z: 0 } },
        ...{ areas: "ash", arrive: VARGA_ARRIVALS.ash_sul, within: 1 },
      },
      gate({ x, z }) {
        const { heightAt } = g.world;
        a.ok(z > 140 && insideArea({ x, z }, ASH), "portão da Estepe no paredão sul de Cinzaterra");
        a.lt(heightAt(x, z - 12), 10, "corredor aberto até o portão");
        a.lt(Math.abs(heightAt(x, z) - heightAt(x, z - 14)), 1.5, "corredor plano");
      },
      home({ x, z }) {
        a.ok(!blocksAt(d, { x, z }, 0.5) && g.world.heightAt(x, z) > 1, "chegada em Cinzaterra em chão livre e seco");
        for (let i = 0; i < 60; i++) g.tryMove(0, -0.3);
        a.lt(g.pos.z, VARGA_GATE.z - 20, "anda do portão para dentro de Cinzaterra pelo corredor");
      },
    });
  },
);

check(
  352,
  "só a área montada: cenário, nós, colisão, criaturas, NPCs e células só da Estepe; a cidade com 6 NPCs, minimapa e os 6 pontos de interesse",
  (a, d) => {
    const { g } = d;
    const { world } = g;
    visit(d, "varga");
    onlyRegion(a, d, VARGA, [
      { label: "feixes de trigo", node: { kind: "wheat" }, more: 20 },
      { label: "freixos", node: { kind: "tree", wood: "freixo" }, more: 14 },
      { label: "carvalhos", node: { kind: "tree", wood: "carvalho" }, more: 10 },
      { label: "rochas de bronze", node: { kind: "rock", mat: "bronze" }, more: 14 },
    ]);
    const people = g.npcs.filter(({ pos }) => outsideValley(pos.x));
    a.ok(
      people.every(({ pos }) => inTown(pos)),
      "NPCs só da cidade",
    );
    for (const [name, role] of Object.entries(PAPEIS_VARGA)) {
      const one = people.find((npc) => npc.name === name);
      a.eq(one?.role, role, name);
      if (one) a.ok(!blocksAt(d, one.pos, 0.35), `${name} em chão livre`);
    }
    a.eq(people.length, 6, "6 NPCs na cidade (cada humano custa ~7 chamadas)");
    const { vargaConsign } = world;
    a.ok(
      vargaConsign && people.every(({ pos, vendor }) => vendor !== "consign" && groundDist(pos, vargaConsign) > 3),
      "a banca da consignação fica sem NPC (a consignação só aceita a Corretora Vera)",
    );
    const stations = world.stations.filter((station) => insideArea(station, VARGA));
    for (const id of ["forja", "bigorna", "fogueira", "moinho"])
      a.ok(
        stations.some((station) => station.id === id && (id !== "moinho" || inTown(station))),
        `estação: ${id}`,
      );
    const { trigal, camp, kurgan, lago, pedras, atama, capao } = VARGA_POINTS;
    a.ok(g.riskAt(praca) === "protegida" && g.riskAt(trigal) === "ordeira", "lei da cidade e do trigal");
    a.eq(world.areaAt(g.pos.x, g.pos.z), "varga", "ambiente da Estepe");

    for (const place of [trigal, camp, kurgan, lago, pedras, atama, capao])
      a.gt(groundDist(place, praca), 80, "pontos de interesse longe da cidade");
    const count = (wanted: Parameters<typeof isNode>[0]): number => world.nodes.filter(isNode(wanted)).length;
    const living = criaturasDaRegiao(g, "varga");
    a.gt(count({ kind: "wheat", poi: "trigal" }), 20, "1. Trigais de Varga: feixes de trigo");
    const chest = world.interactables.find((one) => one.poi === "bau" && insideArea(one, VARGA));
    a.ok(chest && groundDist(chest, camp) < 8, "2. acampamento dos saqueadores com baú");
    const r = VARGA_PLACES.kurgan.r + 2;
    const stone = { x: kurgan.x + r * Math.cos(0.15), z: kurgan.z + r * Math.sin(0.15) };
    const mound = world.heightAt(kurgan.x, kurgan.z) - world.heightAt(kurgan.x + 40, kurgan.z);
    a.ok(blocksAt(d, stone, 1) && mound > 3, "3. Túmulo do Khan: o monte e as pedras em pé (colisão)");
    a.ok(
      world.heightAt(lago.x, lago.z) < -1.2 &&
        living.some(({ type, home }) => type === "bufalo" && groundDist(home, lago) < 50),
      "4. Bebedouro (lagoa)",
    );
    a.gt(count({ mat: "bronze", rich: true, poi: "pedras" }), 3, "5. Pedras do Vento: veios ricos de bronze");
    a.ok(
      living.some(({ type, home }) => type === "atama" && groundDist(home, atama) < 6),
      "6. Colina das Lanças: o Atamã (chefe de campo)",
    );
    a.gt(count({ wood: "freixo", poi: "capao" }), 8, "7. Capão Velho: freixos");
  },
);

check(
  353,
  "colisão e altura: escarpas e lagoa seguram, a altura acompanha o relevo; as casas, o banco, a paliçada (com os portões abertos), o moinho e as árvores colidem",
  (a, d) => {
    const { g } = d;
    const { world } = g;
    visit(d, "varga");
    const { cx, cz, half } = VARGA;
    const climbed = walk(d, { x: cx - 60, z: cz - 175 }, [0, -0.25], 300);
    a.ok(g.pos.z > cz - half + 10 && climbed < 14, `a escarpa segura (${climbed.toFixed(1)} m)`);
    const { lago, trigal } = VARGA_POINTS;
    walk(d, { x: lago.x - 30, z: lago.z }, [0.25, 0], 200);
    a.gt(world.heightAt(g.pos.x, g.pos.z), -1.3 - 1e-9, "a lagoa funda segura");
    feetOnGround(a, d, { x: trigal.x - 50, z: trigal.z - 20 }, "altura do terreno na estepe");
    const tree = nearestInside(d, VARGA, { kind: "tree" });
    a.ok(tree && blocksAt(d, tree, 0.2), "árvore colide");

    const houses = world.vargaHouses ?? [];
    a.eq(houses.length, VARGA_CITY.houses.length, "casas");
    const colliders = [...world.grid.map.values()].flat();
    for (const { x, z, w, d: depth } of houses) {
      const r = Math.max(w, depth) * 0.55 + 0.3;
      const own = colliders.some(
        (c) => c.on && c.tag === "house" && groundDist(c, { x, z }) < 1e-6 && Math.abs(c.r - r) < 1e-6,
      );
      a.ok(own, "casa na grade");
      a.near(world.heightAt(x, z), world.heightAt(praca.x, praca.z), 1.2, "casa no platô da cidade");
      const far = groundDist({ x, z }, praca);
      const [ux, uz] = [(x - praca.x) / far, (z - praca.z) / far];
      g.placePlayer(x - ux * (r + 1.2), z - uz * (r + 1.2));
      g.tryMove(3 * ux, 3 * uz);
      a.gt(groundDist(g.pos, { x, z }), r - 0.05, "não se atravessa a parede");
    }
    const { bank, mill, wall } = VARGA_CITY;
    a.ok(blocksAt(d, naPraca(bank.x, bank.z), 0.5) && blocksAt(d, naPraca(mill.x, mill.z), 0.5), "banco e moinho");
    a.ok(blocksAt(d, naPraca(0, wall), 0.5) && blocksAt(d, naPraca(0, -wall), 0.5), "paliçada ao norte e ao sul");
    a.ok(!blocksAt(d, naPraca(wall, 0), 0.5) && !blocksAt(d, naPraca(-wall, 0), 0.5), "portões abertos");
    const street = naPraca(-54, 2.8);
    g.placePlayer(street.x, street.z);
    for (let i = 0; i < 900 && g.pos.x <= praca.x + 52; i++) g.tryMove(0.25, 0);
    a.gt(g.pos.x, praca.x + 52, "a rua atravessa a cidade de portão a portão");
    const outside = naPraca(-54, 24);
    g.placePlayer(outside.x, outside.z);
    for (let i = 0; i < 120; i++) g.tryMove(0.25, 0);
    a.gt(groundDist(g.pos, praca), 50.3, "a paliçada segura quem chega por fora");
  },
);

check(
  354,
  'trigo e pão: feixe colhido com Culinária e sem ferramenta, a espiga some ao esgotar; o Moinho de Varga faz a farinha e a farinha o pão; ajuda "?" mostra onde; baú dos saqueadores',
  async (a, d) => {
    const { g } = d;
    offline(d);
    visit(d, "varga");
    d.clearInv();
    d.skill("culinaria", 40);
    const sheaf = d.nearestNode(
      (node) => node.kind === "wheat" && node.charges === node.max && insideArea(node, VARGA),
    );
    a.eq(sheaf?.poi, "trigal", "feixe dos Trigais");
    if (!sheaf) return;
    d.goToNode(sheaf);
    d.clearArea(25);
    g.interactT = 0;
    d.step(0.25);
    a.eq(g.interactable?.label, "Colher trigo", "ação do feixe");
    await d.withRng("lucky", async () => {
      d.interact();
      a.eq(g.action?.skill, "culinaria", "treina Culinária");
      await d.stepUntil(() => sheaf.charges <= 0, 20);
    });
    g.cancelAction();
    a.gt(g.countItem("trigo"), 2, "trigo na mochila");
    a.eq(sheaf.charges, 0, "feixe esgotado");
    const ears = new Matrix4();
    sheaf.flower?.getMatrixAt(sheaf.flowerI?.i ?? 0, ears);
    a.eq(ears.elements[0], 0, "sem espigas");

    const mill = g.world.stations.find(({ id }) => id === "moinho");
    a.ok(mill, "moinho");
    if (!mill) return;
    d.tp(mill.x, mill.z + 0.6);
    d.clearArea(10);
    g.interactT = 0;
    d.step(0.25);
    a.eq(g.interactable?.label, "Moer trigo", "ação do moinho");
    d.interact();
    a.eq(`${g.ui.panelMode} ${g.ui.panelArg}`, "craft moinho", "abre a janela do moinho");
    g.ui.closePanel();
    d.clearInv();
    d.give("trigo", 4);
    await d.withRng("lucky", () => {
      a.ok(g.craft("r_farinha") && g.craft("r_farinha"), "moeu duas vezes");
      a.eq(`${g.countItem("farinha")} ${g.countItem("trigo")}`, "4 0", "4 farinhas, nenhum trigo");
      g.craft("r_pao");
    });
    a.eq(g.countItem("pao"), 2, "a farinha do moinho faz o pão");

    const context = wholeHud(d).ajudaCtx();
    const wheat = itemSources("trigo", context)?.coleta ?? [];
    a.ok(
      wheat.some(
        ({ no, areas, skill }) => no === CROP_NODES.wheat?.no && areas.includes("varga") && skill === "culinaria",
      ),
      "ajuda: onde se colhe trigo",
    );
    const flour = itemSources("farinha", context);
    a.ok(
      flour?.criar.some(({ r }) => r.id === "r_farinha") && flour.loja.some(({ vendor }) => vendor === "tobias"),
      "farinha: no moinho e à venda",
    );
    a.ok(RESOURCE_CENSUS.varga?.includes("wheat:"), "censo da Estepe");
    d.clearInv();
    openChest(a, d, VARGA, { field: "bauVarga", label: "Baú dos saqueadores", gold: 80, item: "trigo" });
  },
);

const CRIATURAS_VARGA = ["cavalo", "bufalo", "coelho", "lobo_estepe", "saqueador_estepe", "cavaleiro_estepe", "atama"];

check(
  355,
  "criaturas e doma: cavalos, búfalos, coelhos, lobos, saqueadores a pé e a cavalo e o Atamã, em chão seco fora da cidade; o cavaleiro senta na sela e cai ao morrer; domar um cavalo selvagem",
  async (a, d) => {
    const { g } = d;
    d.god();
    endInValley(d);
    onEnd(() => {
      for (const pet of [...g.pets]) d.remove(pet);
    });
    g.travel("varga");
    d.step(0.2);
    const living = population(a, d, VARGA, CRIATURAS_VARGA);
    a.ok(
      living.every(({ home }) => g.riskAt(home) === "ordeira"),
      "fora da cidade",
    );
    const one = (type: string) => living.find((creature) => creature.type === type && creature.alive);
    armedHuman(a, one("saqueador_estepe"), "saqueador: corpo humano animado e arma na mão");

    const rider = one("cavaleiro_estepe")!;
    const { model, pos, anim } = rider;
    d.tp(pos.x + 6, pos.z);
    d.step(0.3);
    const steed = rider.steed!.root;
    a.ok(steed.visible && steed.parent === g.scene, "o cavalo está no cenário");
    a.near(steed.position.x, pos.x, 0.01, "o cavalo anda no passo do cavaleiro");
    a.ok(model.root.position.y - pos.y > 0.6 && anim.mounted, "o cavaleiro senta na sela");
    d.target(rider);
    const { hp } = rider;
    await d.withRng("lucky", () => g.resolvePlayerHit(rider));
    a.lt(rider.hp, hp, "o golpe acerta");
    await d.withRng("lucky", () => rider.die(g.me));
    d.step(0.5);
    a.lt(model.root.position.y - pos.y, 0.3, "morto, cai da sela");
    a.ok(steed.visible, "o cavalo fica um pouco");
    if (rider.corpse) g.removeCorpse(rider.corpse);
    d.step(6);
    a.ok(!steed.visible, "e some com o corpo");

    const boss = one("atama")!;
    a.ok(boss.steed, "o Atamã monta");
    const loot = await bossLoot(a, d, boss, [180, 340]);
    a.ok(!loot.some(({ id }) => id.startsWith("amago_")), "sem Âmago");

    d.skills({ domar: 100, conhecimento: 100 });
    for (const [type, use] of [
      ["cavalo", "mount"],
      ["bufalo", "pack"],
    ] as const) {
      const wild = one(type)!;
      d.tp(wild.pos.x + 2, wild.pos.z);
      d.clearArea(30);
      wild.pos.set(g.pos.x - 2, g.pos.y, g.pos.z);
      d.target(wild);
      await d.withRng("lucky", async () => {
        g.startTaming();
        await d.stepUntil(() => !g.status.taming, 12);
      });
      a.ok(wild.isPet && g.pets.includes(wild) && wild.def[use], `${type} selvagem domado`);
    }
  },
);

check(
  356,
  "Mestre de viagem da Cidade de Varga: Caravaneira Zoraide destrava ao chegar, a vila leva até lá por 2 trechos (via Cinzaterra), recusa em combate e o servidor decide online",
  (a, d) => caravanRoute(a, d, { post: "varga", master: "Caravaneira Zoraide", hops: 2, cost: 80 }),
);

check(
  357,
  "banco da Cidade de Varga: o Banqueiro Severino abre o mesmo cofre do Otto, em chão livre na frente do balcão",
  (a, d) => oneVault(a, d, "varga", "trigo", 5),
);

check(
  358,
  "ícones dos NPCs da cidade: cada um com o papel (banco, viagem, mercador, ferreiro, estábulo) sobre a cabeça e no minimapa; o santuário também",
  async (a, d) => {
    const { g } = d;
    d.god();
    endInValley(d);
    await npcIconAtlas().ready;
    setNpcIconsEnabled(true);
    g.travel("varga");
    const { x, z } = naPraca(0, 4);
    d.tp(x, z);
    d.step(0.2);
    const people = g.npcs.filter(({ area }) => area === "varga");
    a.eq(people.length, 6, "6 NPCs");
    for (const npc of people) {
      const { name, role } = npc;
      a.ok(role && NPC_ROLES[role] && ICONS[`npc_${role}` as IconKey], `${name}: papel "${role}" com desenho`);
      if (groundDist(npc.pos, g.pos) <= NPC_ICON_LAYOUT.near)
        a.ok(g.npcIcons?.shown.includes(npc), `${name} com indicador`);
    }
    for (const role of new Set(Object.values(PAPEIS_VARGA)))
      a.ok(
        people.some((npc) => npc.role === role),
        `papel: ${role}`,
      );
    const hud = wholeHud(d);
    hud.drawMinimap();
    for (const role of ["banco", "mercador", "viagem", "santuario"])
      a.ok(
        hud.mmMarks.some((mark) => mark.role === role),
        `no minimapa: ${role}`,
      );
  },
);

const DISTRICTS = ["praca", "noroeste", "nordeste", "oeste", "leste", "sudoeste", "sudeste"];
const PLACES = ["pocas", "trigal", "acampamento", "kurgan", "lago", "atama", "portao"];

const PONTOS_VARGA: readonly (readonly [string, number, number])[] = [
  ["praça", 0, 4],
  ["banco", 0, -16],
  ["ferreiro", 24, 14],
  ["estábulo", -22, 18],
  ["caravana", -32, -6],
  ["moinho", 22, -30],
  ["portão leste", 48, 0],
  ["portão oeste", -46, 2],
  ["sul", 4, 30],
  ["nordeste", 16, -20],
];

check(
  359,
  "orçamento da cidade (kit de cidade): Médio ≤ 150 chamadas e ≤ 250 mil triângulos (sombra, AO e pós incluídos), Baixo ≤ 80 e ≤ 120 mil; bairros de ~50 m com silhueta e LOD; a estepe ≤ 150 e ≤ 200 mil",
  async (a, d) => {
    const { g } = d;
    if (g.quality === "alto") {
      a.ok(true, "pulado no gráfico alto");
      return;
    }
    const low = g.quality === "baixo";
    d.god();
    endInValley(d);
    keepCounters();
    g.travel("varga");
    d.step(0.3);
    await waitFrames(6);
    const zones = g.world.vargaCidade ?? [];
    a.ok(
      DISTRICTS.every((name) => zones.some((zone) => zone.name === name)),
      "a cidade em 7 bairros",
    );
    for (const { name, near, proxies, lod, sphere } of zones) {
      if (name !== "pocas") {
        a.ok(near.length > 0 && near.length <= 14, `${name}: ≤ 14 materiais (${near.length})`);
        if (cityLod.on && !low)
          a.ok(proxies.length && proxies.every((proxy) => proxy.castShadow && !proxy.visible), `${name}: silhueta`);
        if (cityLod.on) a.ok(lod?.length, `${name}: LOD`);
      }
      if (sphere && !PLACES.includes(name)) a.lt(sphere.radius, 45, `${name}: bairros de ~50 m`);
    }

    const [calls, triangles] = low ? [80, 120_000] : [150, 250_000];
    const worst = { calls: 0, at: "", tri: 0, atTri: "" };
    const all: string[] = [];
    for (const [name, dx, dz] of PONTOS_VARGA) {
      const { x, z } = naPraca(dx, dz);
      d.tp(x, z);
      d.step(0.3);
      const census = await drawCensus();
      all.push(`${name} ${census.calls}/${Math.round(census.tri / 1000)}k`);
      if (census.calls > worst.calls) Object.assign(worst, { calls: census.calls, at: name });
      if (census.tri > worst.tri) Object.assign(worst, { tri: census.tri, atTri: name });
      if (!low) a.gt(census.nsombra, 0, "com a passada de sombra");
    }
    console.log(`[orçamento varga] ${all.join(" · ")}`);
    a.lt(
      worst.calls,
      calls + 1,
      `${g.quality}: até ${worst.calls} chamadas na cidade (${worst.at}; ${all.join(" · ")})`,
    );
    a.lt(worst.tri, triangles + 1, `${g.quality}: até ${Math.round(worst.tri / 1000)} mil triângulos (${worst.atTri})`);

    const { arrive, trigal, camp, kurgan, lago, pedras, atama, capao } = VARGA_POINTS;
    await checkBudget(a, d, "Estepe", [
      ...Object.entries({ chegada: arrive, trigais: trigal, acampamento: camp }),
      ...Object.entries({ kurgan: { x: kurgan.x, z: kurgan.z + 24 }, bebedouro: { x: lago.x - 26, z: lago.z } }),
      ...Object.entries({ pedras, atamã: atama, capão: capao, estepe: { x: VARGA.cx + 60, z: -20 } }),
    ]);
  },
  { draws: true },
);

check(
  360,
  "ida e volta (vale → Cinzaterra → Estepe → Cinzaterra → vale) 3 vezes sem vazar geometria, textura, colisão, bairros nem listas",
  async (a, d) => {
    d.god();
    const before = [cityLod.lods.length, cityLod.proxies.size];
    await verificarIdaEVolta(a, d, ["ash", "varga", "ash_sul", "vale"], "Estepe de Varga");
    const after = [cityLod.lods.length, cityLod.proxies.size];
    a.eq(after[0], before[0], `LOD dos bairros saem com a área (${before[0]}→${after[0]})`);
    a.eq(after[1], before[1], "silhuetas também");
  },
  { draws: true },
);
