/*
 * Tries out the red canyon in the running game: its gates, contents, walls, mining, creatures,
 * law, caravan, drawing cost and clean unloading. The checks that work on the canyon directly
 * enter it with `visit` or `travel` before they read the world's lists or move the hero. They
 * measure against the points of `DESFILADEIRO_POINTS` and against `toWall`, the signed distance to
 * the canyon wall. Longer scenarios, such as the trip through the gates or dying in a red area,
 * run in shared fixtures, and the checks here supply the canyon's labels, places and limits.
 */
import { groundDist } from "../../../../base/distance";
import { MATS } from "../../../../data/index";
import {
  canyonDistance,
  DESFILADEIRO,
  DESFILADEIRO_ARRIVALS,
  DESFILADEIRO_POINTS,
  DESFILADEIRO_TEXTS,
} from "../../../../world/terrain/regions/desfiladeiro";
import { SWAMP } from "../../../../world/terrain/regions/swamp";
import type { GroundPoint } from "../../../../world/types";
import { criaturasDaRegiao, insideArea } from "../../fixtures/areas";
import { checkBudget, startBudget } from "../../fixtures/budget";
import { find } from "../../fixtures/page";
import {
  armedHuman,
  blocksAt,
  bossLoot,
  dieInRedArea,
  endInValley,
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

/**
 * The group name is the one the catalogue check 340 uses, so that check and the ones below belong
 * to the same group.
 */
const check = checksOf("desfiladeiro");

/**
 * The same five types stand in `CANYON_TYPES` in dados-sem-lei.ts. The lists are separate, so a
 * creature added to one does not reach the other.
 */
const CRIATURAS_DESFILADEIRO = ["salteador", "orc_rubro", "troll_rubro", "golem_rubro", "gorvak"];
const EAST_GATE = "Desfiladeiro Rubro (T4 · área vermelha)";
const WEST_GATE = "Voltar ao Pântano de Morvane";
const { arrive, post, camp, covil, arraial, arena, veio } = DESFILADEIRO_POINTS;
const { cx, cz } = DESFILADEIRO;

/**
 * `canyonDistance` expects offsets from the canyon's centre, so world coordinates are shifted
 * first: the point (cx - 20, cz + 10) is measured as (-20, 10). The result is negative on the
 * canyon floor and rises towards and beyond the foot of the wall.
 */
const toWall = ({ x, z }: GroundPoint): number => canyonDistance(x - cx, z - cz);

check(
  341,
  "portão leste do Pântano: aviso de área vermelha, travessia de verdade (só o Desfiladeiro montado), letreiro, e volta pelo portão oeste",
  (a, d) =>
    thereAndBack(a, d, {
      ...{ from: "swamp", frame: DESFILADEIRO, law: "semlei", banner: "Desfiladeiro Rubro — T4 · área vermelha" },
      out: {
        ...{ label: EAST_GATE, stand: { x: -1.8, z: 0 }, warning: DESFILADEIRO_TEXTS.gate },
        ...{ crossing: ["Desfiladeiro Rubro", "Tier 4 · área vermelha"], areas: "desfiladeiro", arrive, within: 0.6 },
      },
      back: {
        ...{ label: WEST_GATE, stand: { x: 1.5, z: 0 } },
        ...{ areas: "swamp", arrive: DESFILADEIRO_ARRIVALS.swamp_desf, within: 1 },
      },
      // Two conditions pin the gate down: more than 140 east of the swamp's centre, yet still
      // within the swamp's own bounds.
      gate: (east) =>
        a.ok(east.x > SWAMP.cx + 140 && insideArea(east, SWAMP), "portão do Desfiladeiro no leste do Pântano"),
      // The arrival point needs a free radius of 0.5, or the hero would come back standing inside
      // an obstacle.
      home: (spot) => a.ok(!blocksAt(d, spot, 0.5), "chegada do Pântano em chão livre"),
    }),
);

check(
  342,
  "só a área montada: cenário, nós, colisão, criaturas, NPCs e células só do Desfiladeiro; Bastião Rubro, minimapa e os 5 pontos de interesse",
  (a, d) => {
    const { g } = d;
    const { world } = g;
    visit(d, "desfiladeiro");
    onlyRegion(a, d, DESFILADEIRO, [
      { label: "verita", node: { kind: "rock", mat: "verita" }, more: 20 },
      { label: "bronze", node: { kind: "rock", mat: "bronze" }, more: 5 },
    ]);
    // The list is kept because the last point of interest counts its rich veins from it.
    const nodes = world.nodes.filter((node) => insideArea(node, DESFILADEIRO));
    a.ok(
      nodes.every((node) => toWall(node) < 0),
      "os veios ficam no chão do cânion (alcançáveis)",
    );
    a.ok(
      isThere(d, "abilio") && isThere(d, "viagem", "desfiladeiro"),
      "NPCs do Bastião: Vivandeiro Abílio e Tropeiro Bento",
    );
    a.ok(offered(d, "Portal para o Vale"), "portal para o vale no Bastião");
    a.eq(world.areaAt(g.pos.x, g.pos.z), "desfiladeiro", "área Desfiladeiro (música, ambiente, névoa)");

    const living = criaturasDaRegiao(g, "desfiladeiro");
    // Distance is taken from the creature's home, not from where it stands now, so one that has
    // wandered off still counts for its place.
    const at = (type: string, place: GroundPoint, r: number): boolean =>
      living.some((one) => one.type === type && groundDist(one.home, place) < r);
    const chest = world.interactables.find((one) => one.poi === "bau" && insideArea(one, DESFILADEIRO));
    a.ok(chest && groundDist(chest, camp) < 10, "1. acampamento dos salteadores com baú");
    // A spot 3 west and 2 south of the lair's centre, where something solid must stand.
    const ribs = { x: covil.x - 3, z: covil.z + 2 };
    a.ok(blocksAt(d, ribs, 1) && at("troll_rubro", covil, 14), "2. Covil dos Trolls");
    a.ok(
      world.fires.some((fire) => fire.big && groundDist(fire, arraial) < 4) &&
        living.filter(({ type }) => type === "orc_rubro").length > 4,
      "3. Arraial orc (fogueira grande e orcs)",
    );
    a.ok(at("gorvak", arena, 6), "4. Gorvak na Garganta do Senhor (chefe de campo T4)");
    // Exactly five, so adding or removing a rich vein means changing this number and the check's
    // title.
    a.eq(nodes.filter(isNode({ poi: "veio", rich: true, mat: "verita" })).length, 5, "5. Veio Rubro: 5 veios ricos");
  },
);

check(343, "colisão e altura: os paredões seguram, a altura acompanha o chão, veios e paliçada colidem", (a, d) => {
  const { g } = d;
  visit(d, "desfiladeiro");
  // Starting point for all four walks and the floor level for the plateau measurement below.
  const gorge = { x: cx - 20, z: cz + 10 };
  for (const [name, step] of [
    ["sul", 0.25],
    ["norte", -0.25],
  ] as const) {
    const rise = walk(d, gorge, [0, step], 300);
    // `walk` leaves the hero where he ended up, so `toWall(g.pos)` reads his final position. Up to
    // 4 past the edge of the floor is tolerated, because the foot of the wall may be stepped on;
    // getting further means the wall gave way.
    a.ok(rise < 3.5 && toWall(g.pos) < 4, `o paredão ${name} segura (${rise.toFixed(1)} m)`);
    // Held upright he would stop; at a slant he must stop as well.
    const slant = walk(d, gorge, [0.18, 0.7 * step], 400);
    // The slanted step keeps the pace of the straight one: 0.7 × 0.25 is 0.175, and (0.18, 0.175)
    // has a length of about 0.25. Only the direction differs, close to 45°, which shows whether he
    // can slide up along the wall.
    a.ok(slant < 5 && toWall(g.pos) < 4, `o paredão ${name} segura de través (${slant.toFixed(1)} m)`);
  }
  const { heightAt } = g.world;
  // Both heights are taken at the same x, 35 apart in z, so the difference is that between the
  // plateau and the floor.
  a.gt(heightAt(cx - 20, cz + 45) - heightAt(gorge.x, gorge.z), 10, "paredão alto (planalto ≥ 10 m acima do chão)");
  feetOnGround(a, d, { x: cx - 60, z: cz + 22 }, "altura do chão do cânion");
  const rock = nearestInside(d, DESFILADEIRO, { kind: "rock" });
  a.ok(rock && blocksAt(d, rock, 0.3), "veio na colisão");
  const { x, z, r } = post;
  // The palisade is a ring of radius `r` around the post. Its northern point must block, while the
  // eastern and western points must stay open, or the bastion could not be entered from the
  // canyon.
  a.ok(
    blocksAt(d, { x, z: z - r }, 0.5) && !blocksAt(d, { x: x + r, z }, 0.5) && !blocksAt(d, { x: x - r, z }, 0.5),
    "paliçada do Bastião colide, com aberturas a oeste e a leste",
  );
});

check(
  344,
  "coleta: verita (T4) e bronze no pé dos paredões, veio rico no Veio Rubro; baú dos salteadores paga mais (área vermelha)",
  async (a, d) => {
    offline(d);
    visit(d, "desfiladeiro");
    d.skills({ mineracao: 95 });
    d.give("picareta_4");
    // The raw item is looked up in the material catalogue, so renaming it there needs no change
    // here.
    const [verita, bronze] = [MATS["verita"]?.raw ?? "", MATS["bronze"]?.raw ?? ""];
    // The first entry asks for verita with `rich` undefined, which keeps the rich veins out of it.
    // Those are mined through the third entry, by their point of interest, and yield the same raw
    // item.
    await gather(a, d, DESFILADEIRO, [
      [{ kind: "rock", mat: "verita", rich: undefined }, verita],
      [{ kind: "rock", mat: "bronze" }, bronze],
      [{ poi: "veio" }, verita],
    ]);
    openChest(a, d, DESFILADEIRO, { field: "bauDesf", label: "Baú dos salteadores", gold: 180, item: "bandagem" });
  },
);

check(
  345,
  "criaturas: salteadores humanos com arma, orcs, trolls, golens de arenito e Gorvak, no chão do cânion; o golpe acerta; Gorvak deixa verita e ouro de área vermelha",
  async (a, d) => {
    const { g } = d;
    visit(d, "desfiladeiro");
    const living = population(a, d, DESFILADEIRO, CRIATURAS_DESFILADEIRO, 15);
    for (const { type, home } of living) {
      const where = `${type} em (${Math.round(home.x - cx)}, ${Math.round(home.z)})`;
      // Creatures need a margin of 1 from the wall, where the veins only have to be on the floor.
      // The law check keeps their homes out of the bastion, which is protected.
      a.ok(toWall(home) < -1 && g.riskAt(home) === "semlei", `${where}: no chão do cânion, fora do Bastião`);
    }
    const one = (type: string) => living.find((creature) => creature.type === type);
    armedHuman(a, one("salteador"), "salteador: corpo humano animado e arma na mão");
    await struck(a, d, one("orc_rubro"));

    // Without Gorvak there is nothing to fight, so the loot part is skipped. The gold range handed
    // to `bossLoot` already includes the red-area increase: 500 to 900 becomes 750 to 1350.
    const boss = one("gorvak");
    if (!boss) return;
    // Red areas pay half as much again.
    const loot = (await bossLoot(a, d, boss, [750, 1350])).map(({ id }) => id);
    a.ok(loot.includes("lingote_verita") && !loot.includes("amago_valorita"), `Gorvak deixa: ${loot.join(", ")}`);
  },
);

check(
  346,
  "área vermelha: fora do Bastião é sem lei (aviso, moldura vermelha), dentro é protegido; morrer deixa a mochila e o ouro no corpo",
  async (a, d) => {
    const { g } = d;
    endInValley(d);
    g.travel("desfiladeiro");
    a.ok(g.riskAt(post) === "protegida" && g.riskAt(camp) === "semlei", "lei do Bastião e do acampamento");
    // Four steps east of the arrival point must already be outside the bastion's protection, which
    // the law check after the step confirms.
    d.tp(arrive.x + 4, arrive.z);
    d.clearArea(40);
    g.interactT = 0;
    // The log is emptied before the game advances, so messages found afterwards come from this
    // step or later.
    d.clearLogs();
    d.step(0.3);
    a.eq(g.riskAt(), "semlei", "fora do Bastião");
    a.ok(find("#mapwrap")?.classList.contains("red"), "minimapa com moldura vermelha");
    // The ingots must be in the pack before the hero dies, because they are the item whose loss is
    // checked.
    d.give("lingote_ferro", 5);
    await dieInRedArea(a, d, { gold: 100, item: "lingote_ferro", shrine: "ao santuário do Bastião Rubro" });
  },
);

check(
  347,
  "Mestre de viagem do Bastião Rubro: Tropeiro Bento destrava ao chegar; a caravana leva só até o posto (protegido), 1 trecho das Palafitas; recusa em combate",
  (a, d) => caravanRoute(a, d, { post: "desfiladeiro", master: "Tropeiro Bento", from: "swamp", hops: 1, cost: 40 }),
);

check(
  348,
  "orçamento: ≤ 150 chamadas de desenho e ≤ 200 mil triângulos (com a passada de sombra, sem o AO do PC) no posto, na garganta e nos pontos de interesse",
  async (a, d) => {
    const { g } = d;
    // When the measurement cannot start, the check ends here, before the hero travels.
    if (!startBudget(a, d)) return;
    g.travel("desfiladeiro");
    // `Object.entries` turns each name and point into a pair, the same shape as the last entry, so
    // every place is measured under its own label.
    await checkBudget(a, d, "Desfiladeiro", [
      ...Object.entries({ chegada: arrive, bastião: post, acampamento: camp, covil, arraial, arena, veio }),
      ...Object.entries({ garganta: { x: cx - 20, z: 10 }, ponte: { x: cx - 50, z: 22 } }),
      ["garganta leste", { x: cx + 110, z: 12 }],
    ]);
  },
);

check(
  349,
  "ida e volta (vale → Pântano → Desfiladeiro → Pântano → vale) 3 vezes sem vazar geometria, textura, colisão nem listas",
  async (a, d) => {
    d.god();
    // The way back uses `swamp_desf`, the swamp's arrival point on the canyon side, instead of the
    // `swamp` entry used on the way out. The round ends in the valley where it began, so the
    // counts before and after can be compared.
    await verificarIdaEVolta(a, d, ["swamp", "desfiladeiro", "swamp_desf", "vale"], "Desfiladeiro");
  },
  { draws: true },
);
