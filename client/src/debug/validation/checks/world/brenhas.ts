/*
 * Registers the checks for the Brenhas region: crossing its gates, its contents, collision,
 * gathering, creatures, the travel master, the drawing budget and repeated trips. Most of the work
 * is done by shared fixtures, and the checks here supply the positions, labels and limits. Those
 * positions come mainly from BRENHAS_POINTS, so moving a point of interest moves what several
 * checks test. Checks that look at the region itself enter it first, because its nodes, creatures
 * and collision are read from the live world.
 */
import { groundDist } from "../../../../base/distance";
import { MATS } from "../../../../data/index";
import { BRENHAS, BRENHAS_ARRIVALS, BRENHAS_POINTS, BRENHAS_TEXTS } from "../../../../world/terrain/regions/brenhas";
import { COAST } from "../../../../world/terrain/regions/coast";
import { criaturasDaRegiao, insideArea } from "../../fixtures/areas";
import { checkBudget, startBudget } from "../../fixtures/budget";
import {
  armedHuman,
  blocksAt,
  bossLoot,
  feetOnGround,
  gather,
  isNode,
  isThere,
  nearestInside,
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

const check = checksOf("brenhas");

const CRIATURAS_BRENHAS = ["cervo", "lobo_brenhas", "urso_brenhas", "aranha_brenhas", "bandido", "druida", "brania"];
/**
 * This label belongs to the leg that starts on the Coast, and the one below to the leg back, so
 * the two are looked up in different regions.
 */
const NORTH_GATE = "Brenhas Escuras (T2–3)";
const SOUTH_GATE = "Voltar à Costa de Salmoura";

// Describes both legs of the trip as data for the fixture. The spread literals merge into flat
// objects, so a key repeated in a later group would silently replace the earlier one.
check(
  332,
  "portão norte da Costa: aviso de tier, travessia de verdade (só as Brenhas montadas), letreiro, e volta pelo portão sul",
  (a, d) =>
    thereAndBack(a, d, {
      ...{ from: "coast", frame: BRENHAS, law: "ordeira", banner: "Brenhas Escuras — T2–3" },
      out: {
        ...{ label: NORTH_GATE, stand: { x: 0, z: 1.8 }, warning: BRENHAS_TEXTS.gate },
        ...{ crossing: ["Brenhas Escuras", "Tier 2–3"], areas: "brenhas", arrive: BRENHAS_POINTS.arrive, within: 0.6 },
      },
      back: {
        ...{ label: SOUTH_GATE, stand: { x: 0, z: -1.5 } },
        ...{ areas: "coast", arrive: BRENHAS_ARRIVALS.costa_norte, within: 1 },
      },
      // North is negative z in this world, hence the upper bound on z.
      gate: (north) => a.ok(north.z < -150 && insideArea(north, COAST), "portão das Brenhas no norte da Costa"),
      // The landing point of the way back must have nothing blocking within 0.5 and lie above
      // height 1, so the player does not arrive stuck or in water.
      home({ x, z }) {
        a.ok(!blocksAt(d, { x, z }, 0.5) && d.g.world.heightAt(x, z) > 1, "chegada da Costa em chão livre e seco");
      },
    }),
);

check(
  333,
  "só a área montada: cenário, nós, colisão, criaturas, NPCs e células só das Brenhas; Vila do Musgo, minimapa e os 6 pontos de interesse",
  (a, d) => {
    const { g } = d;
    const { world } = g;
    visit(d, "brenhas");
    onlyRegion(a, d, BRENHAS, [
      { label: "carvalhos", node: { kind: "tree", wood: "carvalho" }, more: 60 },
      { label: "freixos", node: { kind: "tree", wood: "freixo" }, more: 20 },
      { label: "ervas azuis", node: { kind: "herb_blue" }, more: 5 },
      { label: "ervas vermelhas", node: { kind: "herb_red" }, more: 3 },
    ]);
    a.ok(
      isThere(d, "quiteria") && isThere(d, "viagem", "brenhas"),
      "NPCs da Vila do Musgo: Herbolária Quitéria e Mateira Ondina",
    );
    const { post, camp, circle, lair, nest, pond, grove } = BRENHAS_POINTS;
    a.eq(g.riskAt(post), "protegida", "vila protegida");
    a.eq(world.areaAt(g.pos.x, g.pos.z), "brenhas", "ambiente das Brenhas");
    // Distances are measured from the village centre, and each of these six places must be more
    // than 60 away.
    for (const place of [camp, circle, lair, nest, pond, grove])
      a.gt(groundDist(place, post), 60, "pontos de interesse longe da vila");

    const chest = world.interactables.find((one) => one.poi === "bau" && insideArea(one, BRENHAS));
    a.ok(chest && groundDist(chest, camp) < 8, "1. acampamento dos bandidos com baú");
    // A point on the stone ring, 9 from its centre at 0.2 radians: about 8.82 along x and 1.79
    // along z. Changing the ring's radius or rotation requires changing this too.
    const stone = { x: circle.x + 9 * Math.cos(0.2), z: circle.z + 9 * Math.sin(0.2) };
    a.ok(blocksAt(d, stone, 1), "2. Círculo dos Druidas (pedras em pé com colisão)");
    const living = criaturasDaRegiao(g, "brenhas");
    // Compares the creature's home instead of its current position, so wandering does not affect
    // the result.
    a.ok(
      living.some(({ type, home }) => type === "brania" && groundDist(home, lair) < 6),
      "3. Brânia no Carvalho Velho (chefe de campo)",
    );
    // Strictly more than 2, so at least three spiders must have their home within 14 of the nest.
    a.gt(
      living.filter(({ type, home }) => type === "aranha_brenhas" && groundDist(home, nest) < 14).length,
      2,
      "4. Ninho das Tecelãs",
    );
    a.lt(world.heightAt(pond.x, pond.z), -1.5, "5. Poço Negro (água funda)");
    a.gt(world.nodes.filter(isNode({ poi: "freixal", wood: "freixo" })).length, 8, "6. Freixal Antigo: freixos velhos");
  },
);

check(
  334,
  "colisão e altura: a serra e o Poço Negro seguram, a altura acompanha o relevo, árvores, cerca e pedras do círculo colidem",
  (a, d) => {
    const { g } = d;
    visit(d, "brenhas");
    const { cx, half } = BRENHAS;
    // Asks for 300 moves of 0.25 to the west, 75 in all if nothing stops the player. The mountains
    // must hold the player more than 10 inside the region's edge, with a climb below 12.
    const climbed = walk(d, { x: cx - 175, z: 40 }, [-0.25, 0], 300);
    a.ok(g.pos.x > cx - half + 10 && climbed < 12, `a serra segura (${climbed.toFixed(1)} m)`);
    const { pond, post } = BRENHAS_POINTS;
    // Unhindered, 50 units eastward from 24 before the centre would carry the player past the
    // middle of the pond.
    walk(d, { x: pond.x - 24, z: pond.z }, [0.25, 0], 200);
    // The comparison is strict, so the tiny tolerance lets a stop at exactly −1.3 pass.
    a.gt(g.world.heightAt(g.pos.x, g.pos.z), -1.3 - 1e-9, "o poço fundo segura");
    feetOnGround(a, d, { x: cx - 40, z: 60 }, "altura do terreno na mata");
    const tree = nearestInside(d, BRENHAS, { kind: "tree" });
    a.ok(tree && blocksAt(d, tree, 0.2), "árvore colide");
    const { x, z, r } = post;
    // The fence must block at its radius on the east side, while the same distance south and north
    // must be open for the paths.
    a.ok(
      blocksAt(d, { x: x + r, z }, 0.5) && !blocksAt(d, { x, z: z + r }, 0.5) && !blocksAt(d, { x, z: z - r }, 0.5),
      "cerca da vila colide, com aberturas ao sul e ao norte",
    );
  },
);

check(
  335,
  "coleta e pesca: carvalho (T2), freixo (T3) e erva azul; pesca no Poço Negro; baú dos bandidos a cada 10 min",
  async (a, d) => {
    const { g } = d;
    offline(d);
    visit(d, "brenhas");
    d.skills({ lenhador: 80, alquimia: 60, pesca: 80 });
    for (const tool of ["machado_3", "vara_3"]) d.give(tool);
    await gather(a, d, BRENHAS, [
      [{ kind: "tree", wood: "carvalho" }, MATS["carvalho"]?.raw ?? ""],
      [{ kind: "tree", wood: "freixo" }, MATS["freixo"]?.raw ?? ""],
      [{ kind: "herb_blue" }, "erva_azul"],
    ]);

    const { pond } = BRENHAS_POINTS;
    // Both are taken out of the world object, and heightAt is then called without it, so it must
    // not depend on this.
    const { heightAt, grid } = g.world;
    let shore: number | null = null;
    // Scans eastward in steps of 0.5 and stops at the first spot that is dry, has water 3 further
    // on and is free of obstacles. With ground at 0.3 here and −0.5 ahead, the spot qualifies.
    for (let x = pond.x - 40; x < pond.x && shore === null; x += 0.5)
      if (heightAt(x, pond.z) > 0.1 && heightAt(x + 3, pond.z) < -0.4 && !grid.any(x, pond.z, 0.5)) shore = x;
    a.ok(shore !== null, "margem do poço");
    // Without a shore the assertion above has already failed; the pond's centre merely keeps the
    // following lines working with a number.
    d.tp(shore ?? pond.x, pond.z);
    d.clearArea(25);
    g.faceTo({ x: g.pos.x + 6, z: pond.z });
    // Reset after moving and turning, so that the step below picks the interaction for this spot
    // and not one left from before.
    g.interactT = 0;
    d.step(0.25);
    a.eq(g.interactable?.kind, "water", "pesca no poço");
    // A large sample, because the tier is drawn by chance: even a tier with a 1% chance would be
    // missed in 2000 draws only about twice in a billion runs.
    const tiers = new Set(Array.from({ length: 2000 }, () => g.fishTier()));
    a.ok(tiers.has(3) && !tiers.has(4), "Poço Negro: peixe até T3");
    // Empties the existing array in place, so the catch and tools do not take up room needed for
    // the chest's contents.
    g.state.inv.length = 0;
    openChest(a, d, BRENHAS, { field: "bauBrenhas", label: "Baú dos bandidos", gold: 60, item: "bandagem" });
  },
);

check(
  336,
  "criaturas: cervos, lobos, ursos, aranhas, bandidos humanos com arma, druidas e Brânia; em chão seco, dentro das Brenhas, fora da vila; o golpe acerta",
  async (a, d) => {
    const { g } = d;
    visit(d, "brenhas");
    const living = population(a, d, BRENHAS, CRIATURAS_BRENHAS);
    // The village counts as protected, so a home inside it would give a different risk level and
    // fail here.
    a.ok(
      living.every(({ home }) => g.riskAt(home) === "ordeira"),
      "ninguém dentro da vila",
    );
    const one = (type: string) => living.find((creature) => creature.type === type);
    armedHuman(a, one("bandido"), "bandido: corpo humano animado e arma na mão");
    a.ok(one("druida")?.def.magic, "druida lança magia");
    await struck(a, d, one("lobo_brenhas"));

    const boss = one("brania");
    // With the boss absent there is no loot to examine, so the check ends here.
    if (!boss) return;
    const loot = await bossLoot(a, d, boss, [150, 300]);
    a.ok(!loot.some(({ id }) => id.startsWith("amago_")), "sem Âmago");
  },
);

check(
  337,
  "Mestre de viagem da Vila do Musgo: Mateira Ondina destrava ao chegar, a vila leva até lá por 2 trechos, recusa em combate e o servidor decide online",
  (a, d) => caravanRoute(a, d, { post: "brenhas", master: "Mateira Ondina", hops: 2, cost: 80 }),
);

check(
  338,
  "orçamento: ≤ 150 chamadas de desenho e ≤ 200 mil triângulos (com a passada de sombra, sem o AO do PC) na vila, na mata e nos pontos de interesse",
  async (a, d) => {
    const { g } = d;
    // When the budget run cannot start, the check ends without measuring anything.
    if (!startBudget(a, d)) return;
    g.travel("brenhas");
    const { arrive, post, camp, circle, lair, nest, pond, grove } = BRENHAS_POINTS;
    const { cx } = BRENHAS;
    // The keys name each viewpoint. The pond is viewed from 18 west of its centre, since the
    // centre itself is deep water.
    await checkBudget(a, d, "Brenhas", [
      ...Object.entries({ chegada: arrive, vila: post, acampamento: camp, círculo: circle, "carvalho velho": lair }),
      ...Object.entries({ ninho: nest, poço: { x: pond.x - 18, z: pond.z }, freixal: grove }),
      ...Object.entries({ mata: { x: cx - 60, z: 20 }, "mata leste": { x: cx + 120, z: -40 } }),
    ]);
  },
);

check(
  339,
  "ida e volta (vale → Costa → Brenhas → Costa → vale) 3 vezes sem vazar geometria, textura, colisão nem listas",
  async (a, d) => {
    // Keeps creatures from killing the player during the repeated trips, which would break the
    // route.
    d.god();
    // The Coast appears twice under different names: the way back uses its northern arrival, the
    // one beside the gate to the Brenhas.
    await verificarIdaEVolta(a, d, ["coast", "brenhas", "costa_norte", "vale"], "Brenhas");
  },
  { draws: true },
);
