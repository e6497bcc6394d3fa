/** What the catalogues promise of the orderly regions beyond the valley. */
import { BANK_HINT, BANKS } from "../../../../data/bankers";
import { CARAVAN_POSTS } from "../../../../data/caravan-posts";
import { CROP_NODES, ITEMS, MONSTERS, RECIPES, SKIN, STATIONS, VENDORS } from "../../../../data/index";
import { AREA_DEFS } from "../../../../world/rules/areas";
import { riskAtPoint } from "../../../../world/rules/law";
import { worldGraph } from "../../../../world/rules/world-graph";
import { regionAt } from "../../../../world/terrain/frames";
import { BRENHAS, brenhasSpawns } from "../../../../world/terrain/regions/brenhas";
import { COAST, coastSpawns } from "../../../../world/terrain/regions/coast";
import { inVargaCity, VARGA, VARGA_POINTS, vargaSpawns } from "../../../../world/terrain/regions/varga";
import { insideArea } from "../../fixtures/areas";
import {
  creature,
  kitsWithinWeight,
  levelsWithin,
  lootOf,
  noCores,
  postOf,
  simpleVendor,
  stretches,
  zonesOf,
} from "../../fixtures/region-data";
import { checksOf } from "../../registry";

const COAST_TYPES = ["caranguejo_salmoura", "saqueador", "afogado", "lobo", "pinca_negra"];
const CAVE_TYPES = ["caranguejo_gruta", "aranha_gruta", "afogado"];
const WOODS_TYPES = ["lobo_brenhas", "urso_brenhas", "cervo", "aranha_brenhas", "bandido", "druida", "brania"];
const STEPPE_TYPES = ["cavalo", "bufalo", "lobo_estepe", "saqueador_estepe", "cavaleiro_estepe", "atama"];

const fighters = (types: readonly string[]): string[] =>
  types.filter((type) => !MONSTERS[type]?.boss && !MONSTERS[type]?.passive);

checksOf("costa")(
  315,
  "dados: Costa para skills 25–50, Grutas para 50–70 (comuns 50 s, Mãe-das-Marés 15 min), pérolas 6–10%, sem Âmago, ordeiras; o Porto fica a 1 trecho da vila; kits ≤ 3 MB",
  async (a) => {
    const zones = coastSpawns();
    zonesOf(
      a,
      zones.filter(({ region }) => region === "coast"),
      false,
      [25, 50],
    );
    zonesOf(
      a,
      zones.filter(({ region }) => region === "grutas"),
      false,
      [10, 50],
    );
    levelsWithin(
      a,
      COAST_TYPES.filter((type) => !MONSTERS[type]?.boss),
      25,
      50,
    );
    levelsWithin(a, CAVE_TYPES, 48, 60);
    for (const type of CAVE_TYPES) {
      const def = creature(a, type);
      a.eq(def.respawn, 50, `${type} volta em 50 s`);
      const chance = lootOf(def, "perola")?.[1] ?? 0;
      a.ok(chance >= 0.06 && chance <= 0.1, `${type}: pérola em ${chance}`);
      a.ok(def.tint, `${type}: modelo que já existe, em outra cor`);
    }
    const mother = creature(a, "mae_mares");
    a.ok(
      mother.boss && mother.model === "crab" && mother.scale === 3 && mother.hp === 700 && mother.level === 58,
      "Mãe-das-Marés: caranguejo 3×, 700 de vida, nível 58 (tabela 3.2)",
    );
    a.eq(mother.respawn, 900, "chefe volta em 15 min");
    const [, chance, least = 1] = lootOf(mother, "perola") ?? ["", 0];
    a.ok(chance === 1 && least >= 2, "duas pérolas ou mais");
    a.ok(lootOf(mother, "@scroll2-5"), "pergaminho de círculo 2 a 5");
    a.eq(lootOf(mother, "@weapon")?.[1], 0.3, "arma em 30%");
    a.ok(mother.gold[0] >= 150 && mother.gold[1] <= 300, "ouro do baú final do T2 (150–300) no próprio chefe");
    noCores(a, [...COAST_TYPES, ...CAVE_TYPES, "mae_mares"]);
    const crab = creature(a, "caranguejo_salmoura");
    a.ok(
      !crab.passive && crab.aggro > 0 && (crab.scale ?? 1) > (MONSTERS["caranguejo"]?.scale ?? 1),
      "caranguejo-de-salmoura ataca e é maior que o do lago",
    );
    a.eq(creature(a, "saqueador").model, "saqueador", "saqueador com corpo humano");
    const drowned = creature(a, "afogado");
    a.ok(drowned.model === "zombie" && drowned.undead, "afogado é morto-vivo");
    simpleVendor(a, "iolanda", "coast");
    postOf(a, "coast", "Arrais Tibúrcio", false);
    stretches(a, "vila", "coast", 1, "vila → Porto: 1 trecho (ao lado da vila)");
    stretches(a, "coast", "ash", 2, "Porto → Cinzaterra: 2 trechos");
    stretches(a, "vila", "ice", 3, "os trechos antigos não mudaram");
    a.ok(AREA_DEFS["coast"]?.build && AREA_DEFS["grutas"]?.build, "as duas áreas têm construtor");
    await kitsWithinWeight(a, "coast", "kits da Costa");
  },
);

checksOf("brenhas")(
  331,
  "dados: criaturas para skills 45–75 (caça, aranhas, bandidos, druidas e Brânia), ordeira, sem Âmago; mercador só T1; Vila do Musgo a 2 trechos da vila; kits ≤ 3 MB",
  async (a) => {
    const zones = brenhasSpawns();
    zonesOf(a, zones, false, [25, 50]);
    a.ok(
      zones.every((zone) => insideArea(zone, BRENHAS)),
      "zonas dentro das Brenhas",
    );
    for (const type of WOODS_TYPES)
      a.ok(
        zones.some((zone) => zone.type === type),
        `${type} tem zona`,
      );
    levelsWithin(a, fighters(WOODS_TYPES), 45, 75);
    for (const type of fighters(WOODS_TYPES)) a.ok(creature(a, type).tint, `${type}: outra cor`);
    const witch = creature(a, "brania");
    a.ok(
      witch.boss && witch.model === "bruxa" && witch.level <= 80 && witch.respawn === 600 && witch.tierCap === 3,
      "Brânia: chefe de campo (a bruxa), volta em 10 min, arma até T3",
    );
    noCores(a, WOODS_TYPES);
    a.eq(creature(a, "druida").model, "druida", "druida com corpo de NPC, túnica e manto");
    a.eq(creature(a, "bandido").model, "saqueador", "bandido com corpo humano");
    for (const type of ["lobo_brenhas", "urso_brenhas", "cervo"]) a.ok(SKIN[type], `caça: ${type} dá couro e carne`);
    simpleVendor(a, "quiteria", "brenhas");
    postOf(a, "brenhas", "Mateira Ondina", false);
    stretches(a, "vila", "brenhas", 2, "vila → Vila do Musgo: 2 trechos (pela Costa)");
    stretches(a, "coast", "brenhas", 1, "Porto → Vila do Musgo: 1 trecho");
    const def = AREA_DEFS["brenhas"];
    a.ok(def?.build && /Tier 2–3/.test(def.sub), "área com construtor e subtítulo Tier 2–3");
    await kitsWithinWeight(a, "brenhas", "kits das Brenhas");
    a.eq(regionAt(BRENHAS.cx)?.key, "brenhas", "região pelo x");
    a.ok(
      Math.abs(BRENHAS.cx - COAST.cx) > BRENHAS.half + COAST.half &&
        BRENHAS.cx - BRENHAS.half >= -4600 &&
        BRENHAS.cx + BRENHAS.half <= -3400,
      "faixa própria, sem encostar na Costa nem nas Criptas",
    );
  },
);

checksOf("varga")(
  350,
  "dados: criaturas T3 (cavalos e búfalos domáveis, lobos, saqueadores a pé e a cavalo, o Atamã), ordeira, sem Âmago; mercadores só T1; Cidade de Varga ramal de Cinzaterra (2 trechos); banco, moinho e mapa-múndi; kit ≤ 3 MB",
  async (a) => {
    const zones = vargaSpawns();
    zonesOf(a, zones, false, [25, 50]);
    for (const zone of zones) {
      a.ok(insideArea(zone, VARGA), `${zone.type} dentro de Varga`);
      a.ok(!inVargaCity(zone.x - VARGA.cx, zone.z - VARGA.cz, zone.r), `${zone.type}: zona fora da cidade`);
    }
    for (const type of STEPPE_TYPES)
      a.ok(
        zones.some((zone) => zone.type === type),
        `${type} tem zona`,
      );
    const raiders = ["lobo_estepe", "saqueador_estepe", "cavaleiro_estepe"];
    levelsWithin(a, raiders, 60, 85);
    for (const type of raiders) a.ok(creature(a, type).tint, `${type}: outra cor`);
    const [horse, buffalo, rider, chief] = ["cavalo", "bufalo", "cavaleiro_estepe", "atama"].map((type) =>
      creature(a, type),
    );
    a.ok(
      horse?.tame && buffalo?.tame && horse.mount && buffalo.pack,
      "cavalos selvagens (montaria) e búfalos (carga) domáveis, os de sempre",
    );
    a.ok(rider?.steed === "horse" && rider.model === "saqueador", "cavaleiro-da-estepe montado");
    a.ok(
      chief?.boss && chief.respawn === 600 && chief.tierCap === 3 && chief.level <= 90 && chief.steed,
      "Borzak, o Atamã: chefe de campo montado, volta em 10 min, arma até T3",
    );
    noCores(a, STEPPE_TYPES);
    a.ok(SKIN["lobo_estepe"]?.["couro_selvagem"], "lobo-da-estepe dá couro selvagem (T3)");

    const inTown = (point: { x: number; z: number } | undefined): boolean =>
      !!point && inVargaCity(point.x - VARGA.cx, point.z - VARGA.cz);
    const vendors = Object.keys(VENDORS).filter((id) => VENDORS[id]?.post === "varga");
    a.eq(vendors.sort().join(), "anacleto,benedita,galdino,iara", "mercadores da cidade");
    for (const id of vendors) {
      simpleVendor(a, id, "varga");
      a.ok(inTown(VENDORS[id]?.at), `${id} fica dentro da cidade`);
    }
    a.ok(VENDORS["galdino"]?.repair && VENDORS["galdino"].role === "ferreiro", "Galdino conserta");
    a.ok(VENDORS["iara"]?.pets?.["cavalo"] && VENDORS["iara"].role === "estabulo", "Iara vende cavalos");
    postOf(a, "varga", "Caravaneira Zoraide", false);
    a.eq(CARAVAN_POSTS["varga"]?.via, "ash", "ramal de Cinzaterra");
    stretches(a, "vila", "varga", 2, "vila → Cidade de Varga: 2 trechos (por Cinzaterra)");
    stretches(a, "ash", "varga", 1, "Cinzaterra → Cidade de Varga: 1 trecho");
    const banker = BANKS.find(({ area }) => area === "varga");
    a.ok(inTown(banker) && BANK_HINT.includes("Severino"), "banqueiro de Varga na lista BANKS (o servidor aceita)");
    a.ok(
      STATIONS["moinho"]?.area === "varga" &&
        RECIPES.some(({ id, station }) => id === "r_farinha" && station === "moinho"),
      "o moinho faz farinha",
    );
    const baked = RECIPES.filter((recipe) => recipe.in["farinha"]);
    a.gt(baked.length, 3, `receitas com farinha: ${baked.length}`);
    a.ok(ITEMS["trigo"] && CROP_NODES["wheat"]?.item === "trigo", "o trigal dá trigo");
    const meals = Object.values(ITEMS).filter(({ meal }) => meal).length;
    a.eq(meals, 15, "nenhum prato novo: 15 refeições");

    const def = AREA_DEFS["varga"];
    a.ok(def?.build && def.sub.includes("Tier 3"), "área com construtor e subtítulo Tier 3");
    const { by, edges } = worldGraph();
    a.ok(by["varga"]!.y > by["ash"]!.y && by["varga"]!.liga.includes("ash"), "ao sul de Cinzaterra no mapa-múndi");
    a.ok(by["varga"]?.tier === "3" && !by["varga"].red, "nó T3 ordeiro");
    a.ok(
      edges.some((edge) => edge.gate && [edge.a, edge.b].sort().join() === "ash,varga"),
      "estrada com portão entre Cinzaterra e Varga",
    );
    a.gt(by["varga"]!.posts.length, 0, "a cidade e o Mestre no mapa-múndi");
    await kitsWithinWeight(a, "varga", "kits da Estepe");
    a.eq(regionAt(VARGA.cx)?.key, "varga", "região pelo x");
    a.ok(
      VARGA.cx - VARGA.half > BRENHAS.cx + BRENHAS.half && VARGA.cx + VARGA.half < -1000,
      "faixa própria, entre as Brenhas e as Criptas",
    );
    const { post, trigal } = VARGA_POINTS;
    a.eq(riskAtPoint(post.x, post.z), "protegida", "a cidade é protegida");
    a.eq(riskAtPoint(trigal.x, trigal.z), "ordeira", "o trigal é ordeiro");
  },
);
