/*
 * Registers checks for the salt coast and the tide caves in its cliff: crossings, collision,
 * gathering, creatures, loot, light, draw budget and round trips. A check drives the running game
 * through d and its game object g, and reports to the asserter a. The area has to be mounted
 * before it is inspected, since nodes, creatures and stations are read from the live world.
 * COAST_POINTS hold world positions, while farol, coastlineX and the cave chambers need the
 * region's cx added to x.
 */
import { groundDist } from "../../../../base/distance";
import { rollLoot } from "../../../../combat/rules/loot";
import { ITEMS, MATS, MONSTERS } from "../../../../data/index";
import {
  COAST,
  COAST_PLACES,
  COAST_POINTS,
  COAST_TEXTS,
  coastlineX,
  coastPearlBonus,
} from "../../../../world/terrain/regions/coast";
import { GRUTAS, GRUTAS_CHAMBERS, insideGrutas } from "../../../../world/terrain/regions/grutas";
import type { DebugApi } from "../../../types";
import { criaturasDaRegiao, insideArea } from "../../fixtures/areas";
import { checkBudget, type NamedPoint, startBudget } from "../../fixtures/budget";
import { scriptedChance } from "../../fixtures/chance";
import { dpsEsperado } from "../../fixtures/expected-damage";
import {
  armedHuman,
  blocksAt,
  bossLoot,
  feetOnGround,
  gather,
  isThere,
  lookAround,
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

const check = checksOf("costa");

const CRIATURAS_COSTA = ["caranguejo_salmoura", "saqueador", "afogado", "lobo", "pinca_negra"];
const CRIATURAS_GRUTAS = ["caranguejo_gruta", "aranha_gruta", "afogado", "mae_mares"];
const CAVE_MOUTH = "Entrar nas Grutas da Maré (T2)";
const WEST_GATE = "Costa de Salmoura (T2)";

/** World x of the waterline at z. */
const coastShoreX = (z: number): number => COAST.cx + coastlineX(z);

check(
  316,
  "portão oeste do vale: aviso de tier, travessia de verdade (só a Costa montada) e volta pelo portão leste",
  (a, d) =>
    thereAndBack(a, d, {
      ...{ from: "vale", frame: COAST, law: "ordeira", banner: "Costa de Salmoura — T2" },
      out: {
        ...{ label: WEST_GATE, stand: { x: 1.5, z: 0 }, warning: COAST_TEXTS.gate },
        ...{ crossing: ["Costa de Salmoura", "Tier 2"], areas: "coast", arrive: COAST_POINTS.coast, within: 0.5 },
      },
      back: {
        ...{ label: "Voltar ao Vale de Aurora", stand: { x: -1.5, z: 0 } },
        ...{ areas: "", arrive: d.g.world.coastGate, within: 1 },
      },
      gate: ({ x }) => a.lt(x, -195, "portão no lado oeste do vale"),
    }),
);

check(
  317,
  "só a área montada: cenário, nós, colisão, criaturas, NPCs e células só da Costa; porto, minimapa e os 5 pontos de interesse",
  (a, d) => {
    const { g } = d;
    visit(d, "coast");
    onlyRegion(a, d, COAST, [
      { label: "carvalhos", node: { kind: "tree", wood: "carvalho" }, more: 20 },
      { label: "rochas de cobre", node: { kind: "rock", mat: "cobre" }, more: 15 },
      { label: "ervas azuis", node: { kind: "herb_blue" }, more: 5 },
      { label: "ervas vermelhas", node: { kind: "herb_red" }, more: 3 },
    ]);
    a.ok(isThere(d, "iolanda") && isThere(d, "viagem", "coast"), "NPCs do Porto: Salgadeira Iolanda e Arrais Tibúrcio");

    const { interactables, nodes } = g.world;
    a.ok(
      interactables.some((one) => one.poi === "bau" && insideArea(one, COAST)),
      "1. acampamento dos saqueadores com baú",
    );
    const { farol } = COAST_PLACES;
    // farol is relative to the centre of the coast, so cx is added to x while z needs no shift.
    // The nest below is already a world position and is compared with creature homes directly.
    a.ok(blocksAt(d, { x: COAST.cx + farol.x, z: farol.z }, 2), "2. ruína do Farol Partido (colisão)");
    const { nest, reef, post } = COAST_POINTS;
    a.ok(
      criaturasDaRegiao(g, "coast").some(({ type, home }) => type === "pinca_negra" && groundDist(home, nest) < 6),
      "3. ninho da Pinça-Negra (chefe de campo)",
    );
    a.eq(nodes.filter(({ poi, rich }) => poi === "veio" && rich).length, 4, "4. Veio da Falésia: 4 veios ricos");
    // Compares the reef with the harbour post, so the check holds a ranking and not a fixed bonus.
    // The valley lake must give exactly 0, and the two catches in check 319 rely on that
    // difference.
    a.ok(
      coastPearlBonus(reef.x + 20, reef.z) > coastPearlBonus(post.x, post.z) && coastPearlBonus(-130, 10) === 0,
      "5. Recife das Pérolas: mais pérolas na pesca (no lago do vale, não)",
    );
    a.ok(offered(d, CAVE_MOUTH) && insideArea(offered(d, CAVE_MOUTH)!, COAST), "boca das Grutas");
  },
);

check(
  318,
  "colisão e altura: o mar fundo e a falésia seguram, a altura acompanha o relevo, rochas e cerca do porto colidem",
  (a, d) => {
    const { g } = d;
    visit(d, "coast");
    const shore = coastShoreX(100);
    // Starts 6 inland and heads for the sea in 120 steps of 0.25, which would make 30 if nothing
    // stopped the walk. The end may lie less than 12 beyond the waterline, so under 18 of those 30
    // can be covered.
    walk(d, { x: shore + 6, z: 100 }, [-0.25, 0], 120);
    // The 1e-9 lets a stop exactly at the depth limit of -1.25 pass.
    a.gt(g.world.heightAt(g.pos.x, g.pos.z), -1.25 - 1e-9, "o mar fundo segura");
    a.gt(g.pos.x, shore - 12, "perto da margem");
    feetOnGround(a, d, { x: shore + 30, z: 100 }, "altura do terreno na duna");

    const foot = { x: coastShoreX(-125) + 4, z: -125 };
    const height = g.world.heightAt(foot.x, foot.z);
    // 150 steps of 0.2 would carry the player 30 inland, the same distance at which the height is
    // sampled next. Progress under 3 together with a rise of more than 8 ties the stop to the
    // cliff.
    a.lt(walk(d, foot, [0.2, 0], 150), 3, "a falésia segura quem está na praia de baixo");
    a.gt(g.world.heightAt(foot.x + 30, foot.z) - height, 8, "a falésia é alta");

    const rock = nearestInside(d, COAST, { kind: "rock" });
    a.ok(rock && blocksAt(d, rock, 0.3), "rocha colide");
    const { x, z, r } = COAST_POINTS.post;
    // Both halves are needed: the first alone would pass with a fence closed all round, the second
    // alone with no fence.
    a.ok(
      blocksAt(d, { x, z: z - r }, 0.5) && !blocksAt(d, { x: x - r, z }, 0.5),
      "cerca do Porto colide, com abertura para o molhe",
    );
  },
);

/** Fishes with every draw the same, and answers the pearl that comes up. */
async function fishPearl(d: DebugApi, west: number): Promise<string | undefined> {
  const { g } = d;
  // Emptied before the rod is given, so a pearl found later must come from this catch and the rod
  // stays in the bag.
  g.state.inv.length = 0;
  d.give("vara_5");
  g.faceTo({ x: g.pos.x - west, z: g.pos.z });
  // Matches part of the id, so perola and perola_negra both end the wait; the caller tells them
  // apart by the id returned.
  const pearl = () => g.state.inv.find(({ id }) => id.includes("perola"))?.id;
  // Fixes the draws at 0.03 until free is called. The release comes after the wait whether or not
  // a pearl came up, or the fixed draw would reach later steps. Without a catch within the limit
  // of 8 the answer is undefined.
  const chance = scriptedChance(0.03);
  d.interact();
  await d.stepUntil(() => pearl(), 8);
  chance.free();
  g.cancelAction();
  return pearl();
}

check(
  319,
  "coleta e pesca: cobre, carvalho e erva azul; pesca no molhe até T2 e com mais pérolas que no lago; baú dos saqueadores a cada 10 min",
  async (a, d) => {
    const { g } = d;
    offline(d);
    visit(d, "coast");
    // Fishing at 100 matters further down: with the skill that high, 2000 draws without a tier 3
    // fish point to a cap set by the sea and not by the angler.
    d.skills({ mineracao: 60, lenhador: 60, alquimia: 60, pesca: 100 });
    for (const tool of ["picareta_2", "machado_2", "vara_5"]) d.give(tool);
    await gather(a, d, COAST, [
      [{ kind: "rock", mat: "cobre" }, "minerio_cobre"],
      [{ kind: "tree", wood: "carvalho" }, MATS["carvalho"]?.raw ?? "tora_carvalho"],
      [{ kind: "herb_blue" }, "erva_azul"],
    ]);

    d.tp(-6108, 40);
    d.clearArea(25);
    g.faceTo({ x: g.pos.x - 6, z: g.pos.z });
    // The timer is zeroed so that the short step looks again for something to interact with, from
    // the new place and facing.
    g.interactT = 0;
    d.step(0.25);
    a.eq(g.interactable?.kind, "water", "pesca no molhe");
    const tiers = new Set(Array.from({ length: 2000 }, () => g.fishTier()));
    a.ok(tiers.has(2) && !tiers.has(3), "mar da Costa: peixe até T2");
    // Skill, rod and draws equal those of the lake catch below, so the differing pearl can be put
    // down to the place.
    a.eq(await fishPearl(d, 6), "perola", "mesmo sorteio no mar da Costa: Pérola");

    g.travel("vale");
    const { heightAt, grid } = g.world;
    let shore: number | null = null;
    // Scans by 0.5 for the first x that is dry (above 0.1), unblocked, and has water deeper than
    // -0.4 three units before it. A hit ends the loop because shore is no longer null. Without one
    // the assertion below fails, and the fallback to 0 merely gives the teleport a number.
    for (let x = -130; x < -30 && shore === null; x += 0.5)
      if (heightAt(x, 10) > 0.1 && heightAt(x - 3, 10) < -0.4 && !grid.any(x, 10, 0.5)) shore = x;
    a.ok(shore !== null, "margem do lago");
    d.tp(shore ?? 0, 10);
    d.clearArea(25);
    g.faceTo({ x: g.pos.x - 6, z: 10 });
    g.interactT = 0;
    d.step(0.25);
    a.eq(await fishPearl(d, 6), "perola_negra", "no lago do vale o mesmo sorteio dá Pérola Negra (o bônus é do mar)");

    g.travel("coast");
    // The bag still holds the rod and the lake's catch, so it is emptied to tell the chest's
    // contents from them.
    g.state.inv.length = 0;
    openChest(a, d, COAST, { field: "bauCosta", label: "Baú dos saqueadores", gold: 40, item: "bandagem" });
  },
);

check(
  320,
  "criaturas: caranguejos agressivos e maiores, saqueadores humanos com espada, afogados, lobos e a Pinça-Negra; em terra firme, dentro da Costa, e o golpe acerta",
  async (a, d) => {
    const { g } = d;
    visit(d, "coast");
    const living = population(a, d, COAST, CRIATURAS_COSTA);
    const crab = living.find(({ type }) => type === "caranguejo_salmoura");
    a.ok(crab && !crab.def.passive && crab.radius > 0.6, "caranguejo agressivo e maior que o do lago");
    armedHuman(
      a,
      living.find(({ type }) => type === "saqueador"),
      "saqueador: corpo humano animado e arma na mão",
    );
    await struck(a, d, crab);

    g.travel("grutas");
    d.step(0.2);
    const below = criaturasDaRegiao(g, "grutas");
    a.ok(below.length >= 10 && below.length <= 50, `${below.length} criaturas nas Grutas`);
    for (const type of CRIATURAS_GRUTAS)
      a.ok(
        below.some((creature) => creature.type === type),
        `vive nas Grutas: ${type}`,
      );
    // Tests home and not the current position, so a creature that has moved during the step does
    // not disturb the result.
    a.ok(
      below.every(({ home }) => insideGrutas(home.x, home.z)),
      "todas no chão da caverna",
    );
  },
);

check(
  321,
  "Mestre de viagem do Porto: Arrais Tibúrcio destrava ao chegar, a vila leva ao Porto por 1 trecho, recusa em combate e o servidor decide online",
  (a, d) => caravanRoute(a, d, { post: "coast", master: "Arrais Tibúrcio", hops: 1, cost: 40 }),
);

check(
  322,
  "Grutas da Maré: boca na falésia com aviso de tier, área própria, escuro com fungos que brilham, a tocha ajuda, paredes seguram (até o fantasma) e saída para a Costa",
  (a, d) => {
    const { g } = d;
    const { world } = g;
    d.time(0.5);
    visit(d, "coast");
    // Relies on the mouth being offered while the coast is mounted, as check 317 asserts;
    // otherwise the next line would throw.
    const mouth = offered(d, CAVE_MOUTH)!;
    d.tp(mouth.x, mouth.z + 1);
    d.clearArea(30);
    a.eq(lookAround(d), CAVE_MOUTH, "boca das Grutas");
    // Cleared just before entering, so the tier warning found afterwards must come from this
    // interaction.
    d.clearLogs();
    d.interact();
    a.ok(d.logHas(COAST_TEXTS.cave), "aviso de tier");
    d.step(0.3);
    a.eq(d.areas().join(), "grutas", "área própria");
    a.ok(insideGrutas(g.pos.x, g.pos.z) && world.areaAt(g.pos.x, g.pos.z) === "grutas", "no chão da caverna");
    a.ok(
      world.stations.some((station) => station.id === "santuario" && insideArea(station, GRUTAS)),
      "santuário na entrada",
    );

    const { grutasFungi, fungusLights = [], lightPool } = world;
    a.ok(grutasFungi?.parent, "fungos no cenário");
    a.gt(grutasFungi?.count ?? 0, 60, "tufos de fungo");
    a.gt((grutasFungi?.material as { emissiveIntensity?: number })?.emissiveIntensity ?? 0, 1.5, "fungos que brilham");
    a.gt(fungusLights.length, 6, "luzes dos fungos");
    a.ok(
      fungusLights.every((light) => lightPool?.sources.includes(light)),
      "todas no sorteio de luzes",
    );
    // Time has to pass before the intensities are read: a light listed as a source of the pool
    // need not be lit yet.
    d.step(0.4);
    world.update(0.1, 1);
    a.ok(
      fungusLights.some(({ intensity }) => intensity > 1),
      "fungos perto acesos",
    );

    // The sky is updated before each reading, so fog, background and hero light reflect the
    // equipment of that moment. A missing hero light reads as 0.
    const look = () => {
      g.updateSky(0.05);
      const { fog, background } = g.scene as unknown as { fog: { far: number }; background: { getHex(): number } };
      return { hero: g.heroLight?.intensity ?? 0, far: fog.far, sky: background.getHex() };
    };
    // The baseline for the torch, so it is read before one is equipped. The clock stands at noon,
    // which makes a dark reading the work of the cave and not of the hour.
    const dark = look();
    a.ok(dark.far <= 40 && dark.sky < 0x101010, `escuro de caverna ao meio-dia: ${dark.far} m`);
    d.give("tocha");
    d.equip("tocha");
    const lit = look();
    a.gt(lit.far, dark.far + 8, "tocha: enxerga mais longe");
    // Skipped without a hero light, where both readings would be 0 and the strict comparison would
    // fail.
    if (g.heroLight) a.gt(lit.hero, 1.4 * dark.hero, "tocha: luz mais forte");
    d.unequipAll();

    const { E } = GRUTAS_CHAMBERS;
    const entry = { x: GRUTAS.cx + E.x, z: E.z };
    walk(d, entry, [0, 0.25], 120);
    a.ok(insideGrutas(g.pos.x, g.pos.z) || world.heightAt(g.pos.x, g.pos.z) < 2.2, "as paredes seguram");
    g.state.ghost = true;
    walk(d, entry, [0, 0.25], 120);
    // Cleared at once, so that the way out below is tried by a living player.
    g.state.ghost = false;
    a.ok(insideGrutas(g.pos.x, g.pos.z), "o fantasma também não atravessa a rocha");

    const way = offered(d, "Sair para a Costa de Salmoura")!;
    d.tp(way.x + 0.8, way.z + 0.8);
    a.eq(lookAround(d), "Sair para a Costa de Salmoura", "saída");
    d.interact();
    d.step(0.2);
    a.eq(d.areas().join(), "coast", "de volta à Costa");
    const { grutas_exit } = COAST_POINTS;
    a.lt(groundDist(g.pos, grutas_exit), 1, "diante da boca das Grutas");
  },
);

check(
  323,
  "Mãe-das-Marés: chefe no salão do fundo, solo para skills 50–70 (conta de DPS), saque com pérolas; comuns com pérolas a 6–10%",
  async (a, d) => {
    const { g } = d;
    visit(d, "grutas");
    const mother = criaturasDaRegiao(g, "grutas").find(({ type }) => type === "mae_mares");
    const { boss } = COAST_POINTS;
    a.ok(mother?.def.boss, "é chefe");
    // Ends the check after the failed assertion instead of throwing on the lines that need her.
    if (!mother) return;
    a.lt(groundDist(mother.home, boss), 4, "a Mãe-das-Marés no salão do fundo");
    const loot = await bossLoot(a, d, mother, [150, 300]);
    // Adds up quantities instead of counting entries, since pearls may come in one stack or in
    // several.
    const pearls = loot.filter(({ id }) => id === "perola").reduce((sum, { qty }) => sum + qty, 0);
    a.ok(pearls >= 2 && pearls <= 4, `pérolas: ${pearls}`);
    a.ok(loot.some(({ id }) => id.startsWith("perg_")) && loot.some(({ id }) => id === "mapa_2"), "pergaminho e mapa");
    a.ok(!loot.some(({ id }) => id.startsWith("amago_")), "sem Âmago no T2");

    const crab = MONSTERS["caranguejo_gruta"]!;
    // The rolls all get the same draw, so the two probes bracket the chance: 8% yields a pearl at
    // 0.07 and none at 0.11, while 12% would yield one at both.
    const pearlAt = (draw: number) => rollLoot(crab, () => draw).items.some(({ id }) => id === "perola");
    a.ok(pearlAt(0.07) && !pearlAt(0.11), "caranguejo das Grutas: pérola a 8%");

    // Each estimate starts from a new warrior, so that the skills and gear of an earlier one do
    // not count.
    d.newChar("guerreiro");
    const d60 = dpsEsperado(g, d, 60, "cobre", mother.def);
    const seconds = mother.def.hp / d60;
    a.ok(seconds >= 40 && seconds <= 120, `solo em ${seconds.toFixed(0)} s (${d60.toFixed(1)} de dano por segundo)`);
    const { level, dmg, atk } = mother.def;
    // Chance to be hit, kept between 0.05 and 0.98. For level 30, defence 0 gives 50 / 40 = 1.25,
    // cut to 0.98, and defence 60 gives 50 / 160, about 0.31.
    const hit = Math.min(0.98, Math.max(0.05, (level + 20) / (((g.state.skills["defesa"] ?? 0) + 20) * 2)));
    // Mean blow times hit chance times 0.75, times the number of blows, seconds / atk. Blows of 10
    // to 20 at a chance of 0.5, over 80 s with atk 2, add up to 15 * 0.5 * 0.75 * 40 = 225.
    const taken = (((dmg[0] + dmg[1]) / 2) * hit * 0.75 * seconds) / atk;
    // The limit is full health plus four health potions. A potion without a heal value counts as
    // 0, which tightens the limit.
    a.lt(taken, g.maxHp + 4 * (ITEMS["pocao_vida"]?.heal ?? 0), `vencível com poções: ${taken.toFixed(0)} de dano`);
    d.newChar("guerreiro");
    // If skill 60 needs 80 s, skill 25 with iron must need more than 160 s.
    a.gt(mother.def.hp / dpsEsperado(g, d, 25, "ferro", mother.def), 2 * seconds, "bem mais difícil com 25");
  },
);

const spot = (name: string, x: number, z: number): NamedPoint => [name, { x, z }];

check(
  324,
  "orçamento: ≤ 150 chamadas de desenho e ≤ 200 mil triângulos (com a passada de sombra, sem o AO do PC) nos pontos da Costa e nas câmaras das Grutas",
  async (a, d) => {
    const { g } = d;
    if (!startBudget(a, d)) return;
    const { coast, post, camp, nest, grutas_exit } = COAST_POINTS;
    g.travel("coast");
    // Object.entries yields pairs of name and point, the shape of NamedPoint, so the named points
    // and the hand-placed spots fit in one list.
    await checkBudget(a, d, "coast", [
      ...Object.entries({ coast, post, camp, nest, grutas_exit }),
      ...[spot("molhe", -6112, 40), spot("farol", -6032, -142), spot("naufrágio", -6068, 138)],
    ]);
    g.travel("grutas");
    const rooms = (["E", "A", "B", "C", "F", "D"] as const).map((key) => {
      const { x, z } = GRUTAS_CHAMBERS[key];
      return spot(key, GRUTAS.cx + x, z);
    });
    await checkBudget(a, d, "grutas", rooms);
  },
);

check(
  325,
  "ida e volta (vale → Costa → Grutas → Costa → vale) 3 vezes sem vazar geometria, textura, colisão nem listas",
  async (a, d) => {
    d.god();
    // The route ends in the valley where it began, so the rounds can be compared from the same
    // place. grutas_exit is the arrival before the cave mouth on the coast, not an area of its
    // own.
    await verificarIdaEVolta(a, d, ["coast", "grutas", "grutas_exit", "vale"], "Costa");
  },
  { draws: true },
);
