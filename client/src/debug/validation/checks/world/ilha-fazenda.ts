/** The farm: what grows, the stations, and the panel of the works. */
import {
  BULK,
  CROPS,
  cleanFilhote,
  ISLAND_STATIONS,
  ITEMS,
  MONSTERS,
  RECIPES,
  SEED_CROP,
  SKIN,
  STATIONS,
  VENDORS,
} from "../../../../data/index";
import { newCharacter } from "../../../../game/rules/creation";
import { normalizeState } from "../../../../game/rules/normalize";
import { FARM_CYCLE } from "../../../../island/rules/farm-numbers";
import { harvestYield, plantStage, seedBackChance } from "../../../../island/rules/field";
import { ISLAND_LAYOUT, islandLevel } from "../../../../island/rules/layout";
import { cleanIlha, cleanLotes } from "../../../../island/rules/record";
import {
  covasDaIlha,
  darIlha,
  esperarAcaoDaIlha,
  fazendaCompleta,
  islanders,
  naIlha,
  pontoDaIlha,
  remontar,
  visitIsland,
} from "../../fixtures/island";
import { find, panelText } from "../../fixtures/page";
import { lookAround } from "../../fixtures/region";
import { verificarIdaEVolta } from "../../fixtures/round-trip";
import { checksOf } from "../../registry";

/**
 * These checks drive the live game through `d`, each starting with a visit to an island set up for
 * it. Inside a check the order counts: materials, skills, planting times and the island's level
 * are left by one step for the next.
 */
const check = checksOf("ilha");
/**
 * For checks of data tables and pure functions, which need only the asserts.
 */
const rule = checksOf("ilha", { headless: true });

/**
 * New items that have no picture of their own: each must name another existing item in `iconOf`.
 */
const GOODS = [
  ...["semente_trigo", "semente_nabo", "semente_erva_vermelha", "semente_erva_azul", "muda_alho", "muda_ginseng"],
  ...["muda_mandragora", "muda_erva_moura", "nabo", "ovo", "leite", "la", "esterco", "filhote"],
];
/**
 * Kept apart from the seeds because only one vendor's stock is checked for them below.
 */
const CUTTINGS = ["muda_alho", "muda_ginseng", "muda_mandragora", "muda_erva_moura"];

rule(
  371,
  "fazenda, dados: sementes, mudas e produtos novos (com ícone emprestado), quem vende, filhotes no Rui e na Iara, receitas novas, estações dos lotes, vagas e cria por nível; save limpo (cleanLotes) e save antigo sem os campos novos",
  (a) => {
    for (const id of GOODS) a.ok(ITEMS[ITEMS[id]?.iconOf ?? ""], `${id}: ícone emprestado`);
    a.eq(
      ["semente_trigo", "semente_nabo", "semente_erva_vermelha", "muda_alho"].map((id) => ITEMS[id]?.price).join(),
      "1,1,2,6",
      "preços",
    );
    a.ok(BULK["semente_trigo"] === 10 && BULK["muda_ginseng"] === 5, "vendidas em lote");
    a.ok(ITEMS["esterco"]?.nosell && ITEMS["filhote"]?.nosell, "não se vendem");
    // Checks both directions: the crop names its seed and the seed index must lead back to that
    // same crop. The harvested item must exist too.
    for (const [crop, { seed, item }] of Object.entries(CROPS)) a.ok(SEED_CROP[seed] === crop && ITEMS[item], crop);
    for (const crop of ["alho", "ginseng", "mandragora", "erva_moura"]) {
      // The zero defaults make a missing crop fail the assertion instead of throwing.
      const { nivel = 0, diff = 0 } = CROPS[crop] ?? {};
      a.ok(nivel === 2 && diff >= 30 && diff <= 50, `${crop}: nível 2, Alquimia ${diff}`);
    }
    const sells = (vendor: string, ids: readonly string[]): void =>
      a.ok(
        ids.every((id) => VENDORS[vendor]?.stock.includes(id)),
        `${vendor} vende ${ids.join(", ")}`,
      );
    for (const vendor of ["tobias", "anacleto"]) sells(vendor, ["semente_trigo", "semente_nabo"]);
    sells("iara", ["semente_nabo"]);
    sells("quiteria", ["semente_erva_vermelha", "semente_erva_azul"]);
    sells("selene", ["semente_erva_vermelha", "semente_erva_azul", ...CUTTINGS]);
    for (const vendor of ["rui", "iara"])
      a.eq(
        Object.entries(VENDORS[vendor]?.farm ?? {}).join(),
        "galinha,20,ovelha,80,vaca,200",
        `filhotes de ${vendor}`,
      );

    // Compares only the ingredients named in `facts`, so a recipe may hold more of them. The
    // station is checked only when given, while `out` must be exactly one item and its quantity.
    const recipe = (
      id: string,
      facts: { station?: string; in: { [item: string]: number }; out: string; qty: number },
    ) => {
      const def = RECIPES.find((one) => one.id === id);
      a.ok(def && (!facts.station || def.station === facts.station), id);
      for (const [item, n] of Object.entries(facts.in)) a.eq(def?.in[item], n, `${id}: ${item}`);
      a.ok(def?.out.join() === `${facts.out},${facts.qty}`, `${id}: ${facts.qty}x ${facts.out}`);
    };
    recipe("r_fiar", { station: "tear", in: { la: 2 }, out: "tecido", qty: 3 });
    recipe("r_pao_leite", { in: { leite: 1 }, out: "pao", qty: 3 });
    recipe("r_torta_ovo", { in: { ovo: 1 }, out: "torta_carne", qty: 2 });
    recipe("r_pviag_ovo", { in: { sal_cinza: 1, ovo: 1, leite: 1 }, out: "pao_viagem", qty: 3 });
    recipe("r_farinha_mo", { station: "mo", in: { trigo: 3 }, out: "farinha", qty: 2 });
    a.ok(STATIONS["mo"]?.ilha && Object.keys(ISLAND_STATIONS).length === 8 && ISLAND_STATIONS["mo"]?.nivel === 2, "mó");
    // A missing station adds 0, so the sum falls short of 950 rather than throwing.
    a.eq(
      ["fogueira", "forja", "bigorna"].reduce((sum, id) => sum + (ISLAND_STATIONS[id]?.gold ?? 0), 0),
      950,
      "ouro",
    );
    const levels = [1, 2, 3].map(islandLevel);
    // Each level reads as animal places / species of mount that can breed: none at level 1, three
    // at level 2 and four at level 3.
    a.eq(levels.map(({ vagas, cria }) => `${vagas}/${cria.length}`).join(), "4/0,8/3,12/4", "vagas e cria");
    for (const species of ["galinha", "ovelha", "vaca"])
      a.ok(MONSTERS[species]?.farm && !MONSTERS[species].tame && SKIN[species], `${species}: animal de curral`);
    a.eq(cleanFilhote({ id: "filhote", qty: 1, pet: { type: "vaca", hp: 999 } })?.pet.type, "vaca", "filhote de vaca");
    // A horse is a valid pen animal but not a valid young one in the bag, so the cleaner must
    // reject it.
    a.ok(!cleanFilhote({ id: "filhote", qty: 1, pet: { type: "cavalo" } }), "potro não se compra");

    // Out of range on purpose: cleaning must bring the age down to 1 and the eggs to 4, and drop
    // the product a hen does not give.
    const hen = { sp: "galinha", g: 99, p: { ovo: 999, ouro: 5 } };
    // A damaged save with one kind of error per entry: too many pits, unknown crops and species,
    // lots that do not exist, values outside their range, a repeated station and one that cannot
    // be built on the island.
    const { plant, curral, est } = cleanLotes(
      {
        plant: {
          0: [{ c: "trigo", t: 5, a: 1 }, { c: "dragao", t: 1 }, ...Array(20).fill({ c: "nabo", t: 1 })],
          7: [{ c: "trigo", t: 1 }],
          x: 3,
        },
        curral: {
          0: {
            t: "a",
            cocho: 999,
            est: -5,
            an: [...Array(6).fill(hen), { sp: "dragao" }, { sp: "cavalo", g: 1 }],
            cn: { galinha: 99, x: 1 },
          },
          9: {},
        },
        est: { 0: "forja", 1: "forja", 2: "banco", 3: "mo", 8: "tear" },
      },
      1e12,
    );
    // Lot 0 is given 22 pits and keeps 9. Lots `7` and `x` disappear.
    a.ok(Object.keys(plant).join() === "0" && plant["0"]?.length === 9, "nove covas num lote");
    // The unknown crop becomes `null` rather than being removed, so the pits after it keep their
    // index.
    a.ok(plant["0"]?.[1] === null && plant["0"][0]?.a, "planta desconhecida sai, o esterco fica");
    // The pen is cut to 4 of its 8 entries, the trough from 999 to 60, and the manure raised from
    // -5 to 0.
    const pen = curral["0"];
    a.ok(pen?.an.length === 4 && pen.cocho === 60 && pen.est === 0, "curral limpo");
    a.eq(JSON.stringify([pen?.an[0]?.g, pen?.an[0]?.p, pen?.cn]), '[1,{"ovo":4},{"galinha":2}]', "galinha limpa");
    // The hens came without ids. Other actions find an animal by id, so the cleaner must hand out
    // different ones.
    a.eq(new Set(pen?.an.map(({ id }) => id)).size, 4, "ids distintos");
    // The second forge is dropped as a duplicate, `banco` because it is no island station, and lot
    // 8 because there are at most six lots.
    a.eq(JSON.stringify(est), '{"0":"forja","3":"mo"}', "estações limpas");
    // A horse saved without its `pet` record is taken for one born in the pen, and so gets the
    // `cria` mark.
    a.eq(
      cleanLotes({ curral: { 0: { an: [{ sp: "cavalo", g: 1 }] } } }).curral["0"]?.an[0]?.cria,
      1,
      "potro do curral",
    );
    // Compared as text, so the order of the three keys counts too. Both a missing `lotes` and an
    // empty one must come out like this.
    const empty = '{"plant":{},"curral":{},"est":{}}';
    a.eq(JSON.stringify(cleanIlha({ nivel: 2 })?.lotes), empty, "lotes vazios");
    const old = newCharacter("Velha", "#2f6fd6", "#e0ac7e", "guerreiro");
    a.eq(JSON.stringify(normalizeState({ ...old, ilha: { nivel: 1, lotes: {} } }).ilha?.lotes), empty, "save antigo");
    // Young animals do not stack: a quantity of 3 must come back as 1, and the unknown species
    // must vanish from the bag.
    const young = (type: string, qty = 1) => ({ id: "filhote", qty, pet: { type } });
    const { inv } = normalizeState({ ...old, inv: [young("galinha", 3), young("dragao")] });
    a.eq(JSON.stringify(inv), JSON.stringify([young("galinha")]), "filhotes limpos");
  },
);

check(
  372,
  "plantação: covas do nível (9/18/27); plantar (1,2 s) → semeado, broto, crescendo e pronto em 20 h reais (também com o jogador fora) → colher; rendimento +1 a cada 50 pontos, semente de volta 50% + 0,4%/ponto, esterco +2 e +25%; reagentes só no nível 2+ com Alquimia 30–50",
  async (a, d) => {
    const { g } = d;
    const { world } = g;
    a.eq(
      [0, 0.4, 0.7, 1].map((part) => plantStage({ c: "trigo", t: 0 }, part * FARM_CYCLE)).join(),
      "0,1,2,3",
      "fases",
    );
    a.eq(FARM_CYCLE, 20 * 3_600_000, "20 h");
    // The chance is 0.50 plus 0.004 a point: 0.50 + 50 × 0.004 = 0.70. With manure, 0.90 + 0.25
    // would pass 1, so it is held at 1.00.
    a.eq(
      [seedBackChance(0, false), seedBackChance(50, false), seedBackChance(100, false), seedBackChance(100, true)]
        .map((n) => n.toFixed(2))
        .join(),
      "0.50,0.70,0.90,1.00",
      "semente de volta",
    );
    // Yield is a rolled base plus 1 for each 50 points and 2 for manure. Wheat gives 4 on the
    // lowest roll; on the highest, a base of 6 plus 2 gives 8. Turnip gives a base of 5, plus 1,
    // plus 2.
    a.eq(
      [
        harvestYield("trigo", 0, false, () => 0),
        harvestYield("trigo", 100, false, () => 0.999),
        harvestYield("nabo", 50, true, () => 0),
      ].join(),
      "4,8,8",
      "rendimento",
    );

    await visitIsland(d, () => darIlha(g));
    a.eq(covasDaIlha(world).length, 9, "9 covas");
    const field = world.ilhaPlant;
    a.ok(field?.meshes.stalk.isInstancedMesh, "plantas em instâncias");
    if (!field) return;
    d.clearInv();
    // Without skills the first harvest shows the bare base yield.
    d.skills({ culinaria: 0, alquimia: 0 });
    d.give("semente_trigo", 3);
    // Stands the player just beside the pit and clears the surroundings, so that the pit is what
    // `lookAround` reports.
    const at = (i: number): void => {
      const plot = covasDaIlha(world)[i]!;
      d.tp(plot.x, plot.z + 0.4);
      d.clearArea(4);
    };
    // Read again each time, because the entry is emptied by the harvest. The `!` hides that from
    // the compiler, so checks for an empty pit still have to test the value.
    const plot = () => g.state.ilha!.lotes.plant["0"]![4]!;
    // Sets the planting time counted from now, so a second call replaces the first age instead of
    // adding to it. `more` is in milliseconds and pushes past the exact moment of ripening.
    const age = (cycles: number, more = 0): void => {
      plot().t = g.srvNow() - cycles * FARM_CYCLE - more;
    };
    // Refreshes the plant meshes at once and returns how many plants are at each stage, with no
    // need to step the game.
    const grown = () => field.update(g.state.ilha!.lotes, g.srvNow());
    at(4);
    a.eq(lookAround(d), "Cova vazia: plantar", "cova vazia");
    d.interact();
    // The panel argument is lot and pit: `0:4` is pit 4 of lot 0.
    a.ok(g.ui.panelMode === "cova" && g.ui.panelArg === "0:4", "janela da cova");
    find('#panel [data-ilplant="semente_trigo"]')?.click();
    a.ok(g.ilhaAcao, "planta com tempo");
    // Planting takes time, so the seed and the pit are checked only after the action has ended.
    await esperarAcaoDaIlha(d, g);
    a.ok(
      plot()?.c === "trigo" && g.countItem("semente_trigo") === 2 && Math.abs(plot().t - g.srvNow()) < 5000,
      "plantado",
    );
    a.ok(field.meshes.stalk.count === 6 && !field.meshes.ears.visible, "6 talos, nenhuma espiga");
    for (const [cycles, stage] of [
      [0.4, "broto"],
      [0.7, "crescendo"],
      [1.01, "pronto"],
    ] as const) {
      age(cycles);
      a.eq(grown()[stage], 1, stage);
    }
    a.eq(field.meshes.ears.count, 6, "6 espigas");
    // Half of 20 hours leaves 10. A moment may pass before the label is built, hence 9 h 59 min is
    // accepted too.
    age(0.5);
    const label = lookAround(d) ?? "";
    a.ok(/^Trigo \(broto, (10 h|9 h 59 min)\)$/.test(label), label);
    g.ui.openPanel("cova", "0:4");
    a.ok(/pronto em (10 h|9 h 59 min)/.test(panelText()), "tempo na janela");
    // Both ways are tried: the button is disabled, and a direct call must be refused as well.
    a.ok((find("#panel [data-ilcolher]") as HTMLButtonElement | null)?.disabled && !g.ilhaColher("0", 4), "ainda não");
    g.ui.closePanel();
    age(1, 1000);
    a.eq(lookAround(d), "Colher trigo", "pronto");
    // The luck is held until the action ends, so it covers the rolls whenever they are made.
    await d.withRng("lucky", async () => {
      d.interact();
      await esperarAcaoDaIlha(d, g);
    });
    // A low draw gives the lowest yield, 4, but wins the seed back: 2 seeds left plus 1 makes 3.
    a.eq(`${g.countItem("trigo")}/${g.countItem("semente_trigo")}`, "4/3", "colheita e semente");
    a.ok(!plot() && field.meshes.stalk.count === 0, "cova vazia de novo");

    d.skills({ culinaria: 100 });
    d.give("esterco", 2);
    // Refused on an empty pit, and without using up manure: of the 2 given, 1 is still there after
    // the successful use below.
    a.ok(!g.ilhaAdubar("0", 4), "nada para adubar");
    // Waits for the action to finish and then tells whether it had started at all.
    const plant = async (site: string, i: number, seed: string): Promise<boolean> => {
      const begun = g.ilhaPlantar(site, i, seed);
      await esperarAcaoDaIlha(d, g);
      return begun;
    };
    await plant("0", 4, "semente_trigo");
    // The order inside the condition matters: the first call spreads the manure, the count is
    // read, and the last call must then be refused.
    a.ok(g.ilhaAdubar("0", 4) && plot().a && g.countItem("esterco") === 1 && !g.ilhaAdubar("0", 4), "adubada uma vez");
    age(1, 1000);
    // For the yield a high draw is the good one: 6 + 2 for skill + 2 for manure = 10, on top of
    // the 4 in the bag. The seed returns even so, because its chance is 1.00; it went from 3 to 2
    // at planting and is 3 again.
    await d.withRng("unlucky", async () => {
      g.ilhaColher("0", 4);
      await esperarAcaoDaIlha(d, g);
    });
    a.eq(`${g.countItem("trigo")}/${g.countItem("semente_trigo")}`, "14/3", "colheita adubada");

    d.give("semente_erva_azul");
    d.give("muda_alho");
    d.skills({ alquimia: 10 });
    a.ok(!g.ilhaPlantar("0", 0, "semente_erva_azul") && d.logHas("20 em Alquimia"), "erva azul pede 20");
    // Skill is now more than enough, so the refusal of garlic can only come from the island's
    // level. The cutting stays in the bag and is planted further down.
    d.skills({ alquimia: 100 });
    a.ok(!g.ilhaPlantar("0", 1, "muda_alho") && d.logHas("nível 2"), "reagente pede nível 2");
    await plant("0", 0, "semente_erva_azul");
    g.state.ilha!.lotes.plant["0"]![0]!.t -= FARM_CYCLE + 1;
    await d.withRng("lucky", async () => {
      g.ilhaColher("0", 0);
      await esperarAcaoDaIlha(d, g);
    });
    a.eq(g.countItem("erva_azul"), 5, "5 ervas azuis");
    d.give("semente_nabo");
    await plant("0", 2, "semente_nabo");
    await g.travel("vale");
    // The planting time is moved while the player is in the valley. The stage follows from that
    // time and the present, so the turnip is ripe on return without having been ticked.
    g.state.ilha!.lotes.plant["0"]![2]!.t -= FARM_CYCLE;
    await g.travel("ilha");
    d.step(0.3);
    a.eq(plantStage(g.state.ilha!.lotes.plant["0"]![2], g.srvNow()), 3, "cresce com o jogador fora");
    a.eq(world.ilhaPlant?.meshes.bulbo.count, 6, "6 nabos");

    await remontar(d, 2);
    a.eq(covasDaIlha(world).length, 18, "18 covas");
    // Tries both sides of the limit: 29 is refused and 30 is enough. Lot 1 exists only from level
    // 2 on.
    d.skills({ alquimia: 29 });
    a.ok(!g.ilhaPlantar("1", 0, "muda_alho") && d.logHas("30 em Alquimia"), "alho pede 30");
    d.skills({ alquimia: 30 });
    a.ok((await plant("1", 0, "muda_alho")) && g.state.ilha!.lotes.plant["1"]?.[0]?.c === "alho", "alho plantado");
    await remontar(d, 3);
    a.eq(covasDaIlha(world).length, 27, "27 covas");
    const [first] = ISLAND_LAYOUT.plant;
    // A point 4.9 north of the first field's centre, where the fence must block movement.
    const north = pontoDaIlha(first!.x, first!.z - 4.9);
    a.ok(world.grid.any(north.x, north.z, 0.3), "cerca da plantação");
  },
);
check(
  376,
  "estações nos lotes (2/4/6): erguer com o custo do desenho (mochila e baú), usar como a da cidade, sem repetir; a mó de mão só no nível 2 (3 trigos → 2 farinhas); desmontar devolve 50% do material e nada do ouro; banco e mercadores não",
  async (a, d) => {
    const { g } = d;
    const { world } = g;
    d.clearInv();
    d.gold(2000);
    await visitIsland(d, () => darIlha(g));
    // Looked up on each call, because building, dismantling and raising the level change the lots.
    const sites = () => world.interactables.filter(({ ilha }) => ilha === "lote");
    // Restricted to the island, since the city has stations with the same ids.
    const station = (id: string) => world.stations.find((one) => naIlha(one) && one.id === id);
    const [first] = sites();
    a.ok(sites().length === 2 && first?.label === "Lote de estação: erguer", "2 lotes livres");
    if (!first) return;
    d.tp(first.x, first.z + 0.5);
    d.clearArea(4);
    g.interactT = 0;
    d.interact();
    // Finds the button again each time, as rendering the panel may replace it.
    const erect = () => find('#panel [data-ilerguer="forja"]') as HTMLButtonElement | null;
    a.ok(g.ui.panelMode === "lote" && erect()?.disabled, "sem material");
    a.ok(!g.ilhaErguer("0", "forja") && d.logHas("Faltam materiais"), "diz o que falta");
    a.ok(!g.ilhaErguer("0", "mo") && d.logHas("nível 2"), "a mó pede nível 2");
    d.give("minerio_ferro", 30);
    d.give("tabua", 10);
    // The forge costs 40 ore, and the bag holds only 30. These 10 in the chest complete it, which
    // shows that both stores are counted. The panel is then rendered by hand because the chest was
    // changed directly.
    g.state.ilha!.bau.push({ id: "minerio_ferro", qty: 10 });
    g.ui.renderPanel?.();
    a.ok(!erect()?.disabled, "agora dá");
    erect()?.click();
    a.ok(g.crossing, "obra atrás da tela");
    // `crossing` is the promise of the work behind the screen; the new station and the payment are
    // read after it settles.
    await g.crossing;
    // 2000 - 300 = 1700 gold, with the ore used up from both bag and chest.
    a.ok(g.state.gold === 1700 && !g.ilhaCount("minerio_ferro") && !g.ilhaCount("tabua"), "custo pago");
    const forge = station("forja");
    a.ok(forge && world.grid.any(forge.x, forge.z, 0.3), "a fornalha está lá");
    if (!forge) return;
    d.tp(forge.x, forge.z + forge.r - 0.6);
    a.eq(lookAround(d), "Fundir", "usa-se como a da cidade");
    d.give("minerio_ferro", 2);
    d.skills({ ferraria: 50, mineracao: 50 });
    await d.withRng("lucky", () => g.craft("r_l_ferro"));
    a.eq(g.countItem("lingote_ferro"), 1, "fundiu");
    d.clearInv();
    // The full price is in the bag again, so the refusal can only be because a forge already
    // stands.
    d.give("minerio_ferro", 40);
    d.give("tabua", 10);
    a.ok(!g.ilhaErguer("1", "forja") && d.logHas("já tem"), "uma de cada");
    // Emptying the bag first means that whatever is counted afterwards is the refund: 20 of 40
    // ore, 5 of 10 planks, and no gold.
    d.clearInv();
    const { gold } = g.state;
    a.ok(g.ilhaDesmontar("0"), "desmonta");
    await g.crossing;
    a.eq(
      `${g.countItem("minerio_ferro")} ${g.countItem("tabua")} ${g.state.gold - gold}`,
      "20 5 0",
      "metade do material",
    );
    a.ok(!world.stations.some(naIlha), "lote livre");

    d.clearInv();
    await remontar(d, 2);
    a.eq(sites().length, 4, "4 lotes");
    d.give("minerio_ferro", 60);
    d.give("tabua", 20);
    // Lot 2 is the third one, which exists only since the island reached level 2.
    a.ok(g.ilhaErguer("2", "mo"), "mó de mão");
    await g.crossing;
    const mill = station("mo");
    a.ok(mill, "a mó está lá");
    if (!mill) return;
    d.tp(mill.x, mill.z + mill.r - 0.6);
    g.ui.openCraft("mo");
    a.ok(panelText().includes("Farinha"), "faz farinha");
    d.give("trigo", 3);
    await d.withRng("lucky", () => g.craft("r_farinha_mo"));
    a.eq(`${g.countItem("farinha")} ${g.countItem("trigo")}`, "2 0", "3 trigos → 2 farinhas");
    a.ok(
      !world.stations.some((one) => naIlha(one) && ["vendedor", "santuario", "moinho"].includes(one.id)),
      "o resto fica na cidade",
    );
    // People elsewhere pass at once; anyone standing on the island must be the boatman.
    a.ok(
      g.npcs.every((npc) => !naIlha(npc.pos) || npc.vendor === "barco"),
      "só o barqueiro",
    );
  },
);

check(
  378,
  "fazenda: o painel da Obra mostra plantação, curral e estações; ilha cheia vai e volta 3 vezes sem vazar (animais, plantas, estações, colisão)",
  async (a, d) => {
    const { g } = d;
    await visitIsland(d, () => fazendaCompleta(g));
    d.step(0.1);
    // A full island at level 3 has twelve animal places and six station lots, and all of them must
    // be filled before the round trips mean anything.
    a.eq(islanders(d).length, 12, "12 animais");
    a.eq(g.world.stations.filter(naIlha).length, 6, "6 estações");
    const { stalk, leaf } = g.world.ilhaPlant!.meshes;
    a.gt(stalk.count + leaf.count, 80, "plantas");
    g.ui.openPanel("ilha");
    for (const text of ["27 de 27 covas plantadas", "12 de 12 vagas", "Fornalha", "6 de 6 lotes"])
      a.ok(panelText().includes(text), text);
    g.ui.closePanel();
    g.refreshEquipVisual();
    d.step(1);
    // The route ends in the valley, which is why no island animal may be left afterwards.
    await verificarIdaEVolta(a, d, ["ilha", "vale"], "Ilha cheia");
    a.eq(islanders(d).length, 0, "nenhum animal no vale");
  },
  { draws: true },
);
