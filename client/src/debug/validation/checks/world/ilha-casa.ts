/** Owning the island: its levels, its deeds and its boat. */
import { groundDist } from "../../../../base/distance";
import { caravanFare } from "../../../../data/caravan-fare";
import { CARAVAN_POSTS, postAt } from "../../../../data/caravan-posts";
import { ITEMS, VENDORS } from "../../../../data/index";
import { newCharacter } from "../../../../game/rules/creation";
import { normalizeState } from "../../../../game/rules/normalize";
import { boatFareBack, boatFareTo } from "../../../../island/rules/estate";
import {
  ISLAND,
  ISLAND_LAYOUT,
  ISLAND_LEVELS,
  ISLAND_QUAYS,
  ISLAND_TEXTS,
  ilhaArea,
  ilhaArrival,
  ilhaDoor,
  ilhaNodes,
  ilhaSiteList,
  inRect,
  islandLevel,
  quayPoint,
} from "../../../../island/rules/layout";
import { ilhaFromHouse } from "../../../../island/rules/record";
import { ilhaHeight, pierPathDist, shoreMetric } from "../../../../island/terrain/ground";
import { NPC_ROLES } from "../../../../ui/signs/roles";
import { HOUSE_TYPES } from "../../../../world/houses/house-types";
import { AREA_DEFS } from "../../../../world/rules/areas";
import { GATES } from "../../../../world/rules/gate-table";
import { riskAtPoint } from "../../../../world/rules/law";
import { allSpawnZones } from "../../../../world/rules/zones";
import { REGIONS, regionAt } from "../../../../world/terrain/frames";
import { AREAS } from "../../../../world/terrain/valley";
import type { DebugApi } from "../../../types";
import { withAreaMounting } from "../../fixtures/areas";
import { barqueiroDoCais, darIlha, estaNaCena, naIlha, visitIsland } from "../../fixtures/island";
import { find, panelText } from "../../fixtures/page";
import { lookAround, semEmoji } from "../../fixtures/region";
import { areasDoMapa } from "../../fixtures/travel";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("ilha");
const rule = checksOf("ilha", { headless: true });

const LEVELS = [1, 2, 3];

checksOf("dados")(9, "casas: escrituras e tipos", (a) => {
  for (const [type, { slots }] of Object.entries(HOUSE_TYPES)) {
    a.ok(ITEMS[`escritura_${type}`], `escritura_${type}`);
    a.gt(slots, 0, `${type} baú`);
  }
});

/** Stands before a boatman, ready to talk. */
function toBoatman(d: DebugApi, quay: string): void {
  const { g } = d;
  const npc = barqueiroDoCais(g, quay);
  if (!npc) throw new Error(`sem barqueiro em ${quay}`);
  d.tp(npc.pos.x + 1.6, npc.pos.z);
  g.interactT = g.inCombatT = g.hurtT = 0;
}

rule(
  361,
  "dados: 3 níveis (Cabana 40, Casa de Pedra 80, Torre 125), lotes e recursos do desenho, layout dentro da área útil e da terra, faixa própria protegida e sem criaturas; escritura, plantas e a Lia",
  (a) => {
    const levels = LEVELS.map(islandLevel);
    const facts = levels.map(({ slots, casa, area, estacoes, lotesPlant, currais, nos: [p, r, h1, h2], peixe }) =>
      [slots, casa, ...area, estacoes, lotesPlant, currais, p, r, h1 + h2, peixe].join(),
    );
    a.eq(
      facts.join(" · "),
      "40,cabana,45,45,2,1,1,3,1,2,0 · 80,casa,70,65,4,2,2,5,2,4,0 · 125,torre,110,90,6,3,3,8,3,6,1",
      "níveis",
    );
    a.ok(levels[1]!.custo?.gold === 8000 && ITEMS["planta_casa"]?.price === 8000, "planta da Casa de Pedra");
    a.eq(ITEMS["planta_torre"]?.price, 22000, "planta da Torre");
    const needs = (level: number) => Object.entries(ISLAND_LEVELS[level as 2]?.custo?.in ?? {}).join(" ");
    a.eq(needs(2), "tabua,300 lingote_ferro,100", "material do nível 2");
    a.eq(needs(3), "tabua_carvalho,400 lingote_cobre,150", "material do nível 3");
    a.ok(ITEMS["escritura_cabana"]?.price === 7500 && ITEMS["escritura_cabana"].name.includes("Ilha"), "escritura");
    for (const old of ["escritura_casa", "escritura_torre"])
      a.ok((ITEMS[old] as { legado?: boolean } | undefined)?.legado, `${old} é antiga`);
    a.eq(VENDORS["lia"]?.stock.join(), "escritura_cabana,planta_casa,planta_torre", "a Lia vende");

    for (const level of LEVELS) {
      const { estacoes, lotesPlant, currais, nos } = islandLevel(level);
      const open = ilhaSiteList(level).filter(({ livre }) => livre);
      const count = (tipo: string): number => open.filter((site) => site.tipo === tipo).length;
      a.eq(["estacao", "plant", "curral"].map(count).join(), [estacoes, lotesPlant, currais].join(), `lotes ${level}`);
      const nodes = ilhaNodes(level);
      const kinds = ["tree", "rock", "herb_red", "herb_blue"].map((k) => nodes.filter(({ kind }) => kind === k).length);
      a.eq(kinds.join(), nos.join(), `recursos ${level}`);
      a.ok(
        nodes.every(({ kind, mat, wood, max }) =>
          kind === "rock" ? mat === "ferro" && max === 5 : kind !== "tree" || (wood === "pinho" && max === 4),
        ),
        "ferro e pinho",
      );
      const area = ilhaArea(level);
      for (const { x, z, lado, n } of open)
        if (n === level)
          for (const side of [-lado / 2, lado / 2]) a.ok(inRect(area, x + side, z + side), `lote (${x}, ${z}) na área`);
      for (const { x, z, n } of ISLAND_LAYOUT.nos) if (n === level) a.ok(inRect(area, x, z), `nó (${x}, ${z}) na área`);
    }

    const sites = ilhaSiteList(3);
    const { lagoa, chegada, pier } = ISLAND_LAYOUT;
    for (const [i, { x, z, lado }] of sites.entries()) {
      const half = lado / 2;
      const name = `lote (${x}, ${z})`;
      for (const dx of [-half, half])
        for (const dz of [-half, half]) a.lt(shoreMetric(x + dx, z + dz), 0.84, `${name} em terra firme`);
      for (const other of sites.slice(i + 1)) {
        const apart = (lado + other.lado) / 2 + 0.5;
        a.ok(Math.abs(x - other.x) >= apart || Math.abs(z - other.z) >= apart, `${name} longe dos outros`);
      }
      a.ok(Math.max(Math.abs(x), Math.abs(z)) >= half + 5, `${name} longe da casa`);
      a.ok(
        pierPathDist(x, z) > half && groundDist({ x, z }, lagoa) > half + lagoa.r,
        `${name} fora do caminho e da lagoa`,
      );
    }
    for (const { x, z } of ISLAND_LAYOUT.nos) {
      a.lt(shoreMetric(x, z), 0.84, `nó (${x}, ${z}) em terra`);
      a.ok(
        sites.every((s) => Math.max(Math.abs(x - s.x), Math.abs(z - s.z)) >= s.lado / 2 + 1),
        `nó (${x}, ${z}) fora dos lotes`,
      );
    }
    a.ok(shoreMetric(chegada.x, chegada.z) < 1 && ilhaHeight(chegada.x, chegada.z) > 0.3, "chegada em terra");
    a.ok(ilhaHeight(pier.b.x, pier.b.z - 0.5) > -0.2 && ilhaHeight(pier.b.x + 5, pier.b.z) < -1.3, "píer e mar");

    a.eq(regionAt(ISLAND.x)?.key, "ilha", "faixa própria");
    a.ok(ISLAND.x1 <= REGIONS["dungeon"]!.cx - REGIONS["dungeon"]!.half, "a oeste das Criptas");
    for (const [dx, dz] of [
      [0, 0],
      [40, -30],
      [0, 58],
      [-200, 120],
      [400, -250],
    ] as const)
      a.eq(riskAtPoint(ISLAND.x + dx, dz), "protegida", `(${dx}, ${dz}) protegida`);
    a.ok(!allSpawnZones().some(naIlha), "sem criaturas");
    a.ok(AREA_DEFS["ilha"] && !areasDoMapa().includes("ilha"), "fora do mapa-múndi");
    a.ok(!GATES["ilha"] && !GATES["vale"]?.some(({ to }) => to === "ilha"), "só o barco chega lá");
    a.eq(Object.keys(ISLAND_QUAYS).join(), "vila,coast", "cais");
    a.ok(
      Object.keys(ISLAND_QUAYS).every((quay) => CARAVAN_POSTS[quay]),
      "todo cais é posto",
    );
    const { coast, vila } = ISLAND_QUAYS;
    a.eq(postAt(coast.npc.x, coast.npc.z), "coast", "o barqueiro do porto");
    a.gt(groundDist(vila.npc, { x: 0, z: 0 }), AREAS.town.r + 30, "o da vila, fora do muro");
    const ilha = { porto: "vila" };
    a.eq(boatFareTo("vila", ilha, 50), 0, "grátis do registro");
    a.eq(boatFareTo("coast", ilha, 50), caravanFare("coast", "vila", 50), "ida do outro cais");
    a.eq(boatFareBack("coast", ilha, 12), caravanFare("vila", "coast", 12), "volta ao outro cais");
  },
);

check(
  362,
  "barqueiro e viagem: sem ilha o barqueiro explica (e manda à Lia); a escritura cria a ilha; ida e volta grátis pelo registro, com a tela de travessia; outro cais paga a tarifa; registro (500, 1×/7 dias); combate e fantasma bloqueiam",
  async (a, d) => {
    const { g } = d;
    d.god();
    onEnd(() => void g.travel("vale"));
    const eloi = barqueiroDoCais(g, "vila");
    a.ok(eloi?.role === "barqueiro" && NPC_ROLES["barqueiro"], "Barqueiro Elói");
    if (!eloi) return;
    const { grid, heightAt, caisAurora } = g.world;
    a.ok(!grid.any(eloi.pos.x, eloi.pos.z, 0.35) && heightAt(eloi.pos.x, eloi.pos.z) > 0.5, "em chão livre");
    a.ok(caisAurora && heightAt(caisAurora.b.x + 0.5, caisAurora.b.z) > 0.3, "anda-se até a ponta do píer");
    toBoatman(d, "vila");
    a.eq(d.interact()?.kind, "barco", "falar com o barqueiro");
    a.ok(g.ui.panelMode === "barco" && panelText().includes("Arquiteta Lia") && semEmoji(panelText()), "manda à Lia");
    g.ui.closePanel();
    a.ok(!g.ilhaGo("vila") && d.logHas(ISLAND_TEXTS.sem), "sem ilha, sem barco");
    d.give("escritura_cabana");
    g.useItem(g.state.inv.findIndex(({ id }) => id === "escritura_cabana"));
    a.ok(g.state.ilha?.nivel === 1 && g.state.ilha.porto === "vila", "a escritura cria a ilha");
    a.eq(g.countItem("escritura_cabana"), 0, "gasta a escritura");

    d.gold(1000);
    await withAreaMounting(g, async () => {
      toBoatman(d, "vila");
      g.ilhaGo("vila");
      const cover = find("#travessia")?.textContent ?? "";
      a.ok(g.crossing && cover.includes(`Ilha de ${g.state.name}`) && cover.includes("só você entra"), cover);
      await g.crossing;
      a.eq(d.areas().join(), "ilha", "só a ilha montada");
      a.ok(naIlha(g.pos) && groundDist(g.pos, ilhaArrival("ilha")!) < 0.6, "na raiz do píer");
      a.ok(g.state.gold === 1000 && g.riskAt() === "protegida", "grátis e protegida");
      const boat = g.world.interactables.find(({ ilha }) => ilha === "barco");
      a.ok(boat && !boat.gate, "o barco da ilha");
      if (boat) d.tp(boat.x, boat.z);
      a.eq(lookAround(d), "Barco: voltar ao cais", "ação do barco");
      d.interact();
      a.ok(g.ui.panelArg === "ilha" && panelText().includes("Voltar para a Vila de Aurora"), "destinos");
      a.ok(!find('#panel [data-ilback="coast"]'), "o porto ainda não foi visitado");
      find('#panel [data-ilback="vila"]')?.click();
      await g.crossing;
    });
    a.eq(d.areas().length, 0, "de volta ao vale");
    a.ok(groundDist(g.pos, quayPoint("vila")) < 0.6 && g.state.gold === 1000, "no cais, grátis");

    g.state.viagem = ["vila", "coast"];
    await g.travel("coast");
    const jonas = barqueiroDoCais(g, "coast");
    a.ok(jonas?.role === "barqueiro" && !grid.any(jonas.pos.x, jonas.pos.z, 0.35), "Barqueiro Jonas");
    toBoatman(d, "coast");
    const fare = caravanFare("coast", "vila", g.weight());
    a.gt(fare, 0, "tarifa");
    await g.ilhaGo("coast");
    a.ok(g.state.gold === 1000 - fare && naIlha(g.pos), "paga a tarifa");
    const back = caravanFare("vila", "coast", g.weight());
    await g.ilhaBack("coast");
    a.ok(g.state.gold === 1000 - fare - back && regionAt(g.pos.x)?.key === "coast", "e a volta");
    const before = g.state.gold;
    a.ok(g.ilhaRegistrar("coast") && g.state.gold === before - 500 && g.state.ilha?.porto === "coast", "registro");
    await g.ilhaGo("coast");
    a.eq(g.state.gold, before - 500, "agora grátis daqui");
    await g.ilhaBack("coast");
    a.ok(!g.ilhaRegistrar("vila") && d.logHas("7 dias"), "uma vez a cada 7 dias");
    const { ilha } = g.state;
    if (!ilha) return;
    ilha.regT = (ilha.regT ?? 0) - 8 * 86_400_000;
    d.gold(2000);
    await g.travel("vale");
    toBoatman(d, "vila");
    a.ok(g.ilhaRegistrar("vila"), "oito dias depois");
    g.inCombatT = 5;
    a.ok(!g.ilhaGo("vila") && d.logHas("combate"), "combate bloqueia");
    g.inCombatT = 0;
    g.state.ghost = true;
    a.ok(!g.ilhaGo("vila"), "fantasma não embarca");
    g.state.ghost = false;
    d.gold(0);
    ilha.porto = "coast";
    a.ok(!g.ilhaGo("vila") && d.logHas("Ouro insuficiente"), "sem ouro não");
  },
);

check(
  363,
  "Retorno: com ilha leva à porta da casa (atravessando de qualquer região); sem ilha, à vila",
  async (a, d) => {
    const { g } = d;
    d.god();
    onEnd(() => void g.travel("vale"));
    const cast = async (): Promise<void> => {
      d.clearCD();
      g.castCD = 0;
      g.state.skillMax["magia"] = 120;
      d.skill("magia", 120);
      d.stat("int", 120);
      d.learn("retorno");
      d.reagents(10);
      d.full();
      await d.withRng("lucky", async () => {
        g.castSpell("retorno");
        await d.stepUntil(() => !g.cast, 10);
      });
      await g.crossing;
      d.step(0.2);
    };
    await g.travel("ash");
    await cast();
    a.ok(g.inTown() && d.logHas("Vila de Aurora"), "sem ilha, à vila");
    darIlha(g, 2);
    await g.travel("ash");
    d.clearLogs();
    await cast();
    a.lt(groundDist(g.pos, ilhaDoor(2)), 0.6, "à porta da casa");
    a.eq(d.areas().join(), "ilha", "Cinzaterra ficou para trás");
    a.ok(d.logHas("retorna à sua ilha") && !g.world.grid.any(g.pos.x, g.pos.z, 0.4), "em chão livre");
    for (const [level, depth] of [
      [1, 5],
      [3, 6.8],
    ] as const)
      a.gt(ilhaDoor(level).z - ISLAND.z, depth / 2, `porta do nível ${level} na frente da casa`);
  },
);

check(
  364,
  "casa e baú: a casa do nível é erguida com a ilha (o buildHouse de sempre) e sai com ela; baú seguro de 40/80/125 que só o dono abre; Obra e plantas melhoram o nível com material (mochila e baú); escritura antiga melhora sem material; a Lia recompra",
  async (a, d) => {
    const { g } = d;
    await visitIsland(d, () => darIlha(g));
    const { world, state } = g;
    const house = world.ilhaCasa;
    a.ok(house && estaNaCena(g, house.group) && world.grid.any(ISLAND.x, ISLAND.z, 0.5), "casa erguida");
    if (!house) return;
    const ilha = state.ilha!;
    const nodes = (): number => world.nodes.filter((node) => node.ilha).length;
    d.tp(house.chest.x + 0.5, house.chest.z + 0.9);
    g.interactT = 0;
    a.eq(d.interact()?.kind, "housechest", "baú da ilha");
    a.ok(g.ui.panelMode === "bank" && g.ui.panelArg === "house", "janela do baú");
    a.ok(/ilha/i.test(find("#panel .ptitle")?.textContent ?? "") && panelText().includes("0/40"), "0/40");
    a.ok(!find("[data-demolish]"), "nada de demolir");
    g.ui.closePanel();
    d.clearInv();
    d.clearLogs();
    for (let i = 0; i < 41; i++) {
      d.give("espada_larga");
      g.deposit(0, "house");
    }
    a.ok(ilha.bau.length === 40 && d.logHas("Está cheio"), "40 espaços");
    d.clearInv();
    g.withdraw(0, "house");
    a.eq(ilha.bau.length, 39, "tira do baú");
    ilha.bau.length = 0;
    d.clearInv();

    const sign = world.interactables.find((one) => one.ilha === "obra");
    a.ok(sign, "placa da Obra");
    if (sign) d.tp(sign.x, sign.z + 0.6);
    a.eq(lookAround(d), "Obra: melhorar a ilha", "ação da Obra");
    d.interact();
    const upgrade = () => find("#panel [data-ilup]") as HTMLButtonElement | null;
    a.ok(g.ui.panelMode === "ilha" && upgrade()?.disabled, "sem planta não ergue");
    a.ok(!g.ilhaMelhorar() && d.logHas("Planta: Casa de Pedra"), "pede a planta");
    for (const [id, n] of [
      ["planta_casa", 1],
      ["tabua", 200],
      ["lingote_ferro", 60],
    ] as const)
      d.give(id, n);
    ilha.bau.push({ id: "tabua", qty: 100 }, { id: "tora", qty: 3 });
    a.ok(!g.ilhaMelhorar() && d.logHas("40x Lingote de Ferro"), "conta mochila e baú");
    d.give("lingote_ferro", 40);
    g.ui.renderPanel?.();
    a.ok(upgrade() && !upgrade()?.disabled, "botão pronto");
    upgrade()?.click();
    a.ok(g.crossing && find("#travessia")?.textContent?.includes("Os pedreiros terminam a obra"), "tela da obra");
    await g.crossing;
    a.eq(ilha.nivel, 2, "Casa de Pedra");
    a.eq(state.inv.map(({ id }) => id).join(), "", "material gasto");
    a.eq(JSON.stringify(ilha.bau), JSON.stringify([{ id: "tora", qty: 3 }]), "o resto fica no baú");
    a.ok(!estaNaCena(g, house.group) && estaNaCena(g, world.ilhaCasa?.group), "casa nova no lugar da velha");
    a.ok(g.ilhaSlots() === 80 && nodes() === 11 && d.areas().join() === "ilha", "80 espaços, 11 recursos");

    const use = async (id: string): Promise<void> => {
      d.give(id);
      g.useItem(state.inv.findIndex((stack) => stack.id === id));
      await g.crossing;
    };
    await use("escritura_torre");
    a.ok(ilha.nivel === 3 && nodes() === 17 && g.ilhaSlots() === 125, "escritura antiga: Torre sem material");
    a.eq(world.ilhaCasa?.cols.length, 2, "colisão da Torre");

    // The architect buys deeds back until a date: both sides of it are played.
    const { srvOff } = g;
    onEnd(() => {
      g.srvOff = srvOff;
    });
    g.srvOff = ISLAND.recompraAte - 86_400_000 - Date.now();
    await use("escritura_cabana");
    a.ok(ilha.nivel === 3 && d.logHas("Lia recompra"), "a Lia recompra");
    const sell = (vendor: string): number => {
      const before = state.gold;
      g.sell(
        state.inv.findIndex(({ id }) => id === "escritura_cabana"),
        false,
        vendor,
      );
      return state.gold - before;
    };
    a.eq(sell("lia"), 7500, "pelo preço cheio");
    d.give("escritura_cabana");
    a.lt(sell("tobias"), 7500, "os outros pagam menos");
    g.srvOff += 2 * 86_400_000;
    d.clearLogs();
    await use("escritura_cabana");
    a.ok(!d.logHas("Lia recompra") && d.logHas("Troque esta escritura"), "depois do prazo, só troca");
  },
);

rule(
  365,
  "migração: a casa do mapa vira a ilha do mesmo nível, com o mesmo baú, registrada em Aurora; aviso uma vez; sem casa, sem ilha",
  (a, d) => {
    const { g } = d;
    const load = (more: object) =>
      normalizeState({ ...newCharacter("Velha", "#2f6fd6", "#e0ac7e", "guerreiro"), ...structuredClone(more) });
    const chest = [
      { id: "tora", qty: 7 },
      { id: "espada_larga", qty: 1, mat: "cobre" },
    ];
    const house = (type: string, goods: object[] = chest) => ({
      house: { type, x: 50, z: 50, ry: 0, owner: "Velha", chest: goods },
    });
    for (const [i, type] of ["cabana", "casa", "torre"].entries()) {
      const state = load(house(type));
      a.ok(
        !("house" in state) && state.ilha?.nivel === i + 1 && state.ilha.porto === "vila",
        `${type} → nível ${i + 1}`,
      );
      a.eq(JSON.stringify(state.ilha?.bau), JSON.stringify(chest), "o mesmo baú");
      a.ok(state.ilha?.migrada && state.ilha.aviso, "aviso pendente");
    }
    const odd = [
      { id: "animal", qty: 1, pet: { type: "dragao_falso" } },
      { id: "tora", qty: 1 },
      { id: "nada_disso", qty: 1 },
    ];
    a.eq(
      load(house("cabana", odd))
        .ilha?.bau.map(({ id }) => id)
        .join(),
      "tora",
      "baú limpo",
    );
    a.ok(!load({}).ilha, "sem casa, sem ilha");
    a.eq(load({ ilha: { nivel: 9, porto: "xx", bau: "x" } }).ilha?.nivel, 3, "nível corrigido");
    a.eq(load({ ilha: { nivel: 2, porto: "xx" } }).ilha?.porto, "vila", "porto corrigido");
    a.eq(load({ ...house("casa"), ilha: { nivel: 2, porto: "coast" } }).ilha?.porto, "coast", "não migra duas vezes");
    a.eq(ilhaFromHouse({ type: "casa", chest: [] }).nivel, 2, "ilhaFromHouse");
    g.state = load(house("casa"));
    const moved = "levada para a sua ilha";
    d.clearLogs();
    g.ilhaAviso();
    a.ok(d.logHas(`A sua Casa de Pedra foi ${moved}`), "avisa");
    d.clearLogs();
    g.ilhaAviso();
    a.ok(!d.logHas(moved) && !JSON.stringify(g.state).includes('"house"'), "uma vez");
  },
);
