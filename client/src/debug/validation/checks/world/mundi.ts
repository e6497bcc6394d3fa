/*
 * Drives the world map panel through keys, clicks and travel, and compares what the HUD recorded
 * while drawing (areas, hit shapes, roads) with the area registry and the world graph. Further
 * checks hold the GATES table against the gates that stand in each mounted area, and against the
 * marks on the minimap and the region map. The rest covers the bank at the Cinzaterra post, the
 * robalo recipes and where that fish bites. Checks that alter the map's lists or the registry note
 * how to put them back through swap or onEnd, since both are shared with whatever runs next.
 */
import { groundDist } from "../../../../base/distance";
import { BANK_HINT } from "../../../../data/bankers";
import { CARAVAN_POST_KEYS, CARAVAN_POSTS } from "../../../../data/caravan-posts";
import { ITEMS, RECIPES, VENDORS } from "../../../../data/index";
import { normalizeState } from "../../../../game/rules/normalize";
import type { MundiDrawing } from "../../../../ui/panels/travel/world-map";
import { AREA_DEFS, defineArea } from "../../../../world/rules/areas";
import { GATES, gateTo } from "../../../../world/rules/gate-table";
import { worldGraph } from "../../../../world/rules/world-graph";
import { REGIONS } from "../../../../world/terrain/frames";
import { COAST, COAST_PLACES, coastFish } from "../../../../world/terrain/regions/coast";
import { GRUTAS } from "../../../../world/terrain/regions/grutas";
import { AREAS } from "../../../../world/terrain/valley";
import type { DebugApi } from "../../../types";
import { scriptedChance } from "../../fixtures/chance";
import { stored } from "../../fixtures/copy";
import { EMOJI, pressKey } from "../../fixtures/keys";
import { find, panelText, wholeHud } from "../../fixtures/page";
import { offline } from "../../fixtures/region";
import { areasDoMapa, desenhadasNoMapa } from "../../fixtures/travel";
import { oneVault } from "../../fixtures/vault";
import { checksOf } from "../../registry";
import { onEnd, swap } from "../../undo";

const check = checksOf("mundi");
/**
 * Used for the recipe check, which reads tables and crafts without touching the HUD.
 */
const rule = checksOf("mundi", { headless: true });

/** Opens the world map anew and answers what it drew. */
function drawnMap(d: DebugApi): MundiDrawing {
  const hud = wholeHud(d);
  // The drawing reflects the state at the moment of opening, so callers set g.state.mundi first.
  // Closing beforehand makes sure the panel really opens again, and the result is read at once,
  // which relies on openPanel drawing before it returns.
  hud.closePanel();
  hud.openPanel("mundi");
  return hud._mundi!;
}

check(
  326,
  "tecla M e botão da HUD abrem o mapa-múndi; M, o X e o toque fora fecham; gerado do registro de áreas, com estradas, portões, postos, Mestres e você",
  (a, d) => {
    const { g } = d;
    const hud = wholeHud(d);
    swap(g.state, "mundi", []);
    onEnd(() => hud.closePanel());
    hud.closePanel();
    d.tp("town");
    d.step(0.1);
    pressKey("KeyM");
    a.eq(hud.panelMode, "mundi", "M abre");
    const canvas = find("#mundicv") as HTMLCanvasElement;
    a.ok(canvas.width >= 240 && canvas.height >= 160, `tela de ${canvas.width} × ${canvas.height}`);
    a.eq(find("#panel .ptitle")?.textContent?.trim(), "Mapa-múndi", "título");
    a.ok(!EMOJI.test(panelText()), "sem emoji");
    pressKey("KeyM");
    a.eq(hud.panelMode, null, "M fecha");
    const button = find("#btn-mundi");
    // A missing button becomes 0 by 0 and fails the size assertion instead of throwing.
    const { width, height } = button?.getBoundingClientRect() ?? { width: 0, height: 0 };
    a.ok(width >= 30 && height >= 30, `botão de ${width} × ${height}`);
    button?.click();
    a.eq(hud.panelMode, "mundi", "botão abre");
    find("#panel .pclose")?.click();
    a.eq(hud.panelMode, null, "X fecha");
    hud.openPanel("mundi");
    // The point lies near the corner, clear of the areas. With no detail open, such a click closes
    // the whole panel; with a detail open it closes only the detail, as check 327 expects.
    hud.mundiClick(3, 3);
    a.eq(hud.panelMode, null, "toque fora fecha");

    const areas = areasDoMapa();
    for (const id of ["vale", "coast", "grutas", "covas", "dungeon", "ash", "forja", "swamp", "ice"])
      a.ok(
        areas.includes(id),
        `no mapa: ${areas}; fora: ${Object.keys(AREA_DEFS).filter((one) => !areas.includes(one))}`,
      );
    // Every area is marked as visited before drawing. The drawn ids are sorted but this list is
    // joined as it came, so areasDoMapa has to answer in sorted order.
    g.state.mundi = areas;
    const drawing = drawnMap(d);
    a.eq(
      drawing.drawn
        .map(({ id }) => id)
        .sort()
        .join(),
      areas.join(),
      "todas desenhadas",
    );
    a.eq(drawing.you?.id, "vale", "você no vale");

    const { edges, by } = worldGraph();
    // Roads have no direction in the graph, so a pair matches whichever end is listed first.
    const edge = (one: string, other: string) =>
      edges.find(({ a: from, b: to }) => (from === one && to === other) || (from === other && to === one));
    for (const [one, other] of [
      ["vale", "coast"],
      ["vale", "ash"],
      ["ash", "swamp"],
      ["swamp", "ice"],
    ] as const)
      a.ok(edge(one, other)?.gate, `estrada com portão ${one}–${other}`);
    // Comparing with false proves two things at once: the trail exists and it has no gate. A
    // missing edge would give undefined and fail.
    for (const [one, other] of [
      ["coast", "grutas"],
      ["ash", "forja"],
      ["vale", "covas"],
      ["swamp", "dungeon"],
    ] as const)
      a.eq(edge(one, other)?.gate, false, `trilha ${one}–${other}`);
    a.ok(!edge("vale", "dungeon"), "as Criptas abrem do Pântano");
    // An area missing from the graph leaves an empty place in the joined text, so it cannot pass
    // for a false.
    const flags = (key: "red" | "masm", ids: string[]) => ids.map((id) => by[id]?.[key]).join();
    a.eq(
      flags("red", ["swamp", "ice", "dungeon", "ash", "coast", "vale"]),
      "true,true,true,false,false,false",
      "vermelhas",
    );
    a.eq(flags("masm", ["grutas", "covas", "forja", "dungeon", "coast"]), "true,true,true,true,false", "masmorras");
    const tiers = ["vale", "coast", "ash", "swamp", "ice", "grutas", "covas", "forja", "dungeon"];
    a.eq(tiers.map((id) => by[id]?.tier).join(), "1–2,2,3,4,5,2,1,3,4–5", "tiers");
    a.ok(
      by["vale"]?.posts.some(({ city, name }) => city && name === "Vila de Aurora"),
      "cidade do vale",
    );
    for (const key of CARAVAN_POST_KEYS) {
      // The valley's post has the key vila, while the area is called vale; for the other posts the
      // two are the same.
      const post = by[key === "vila" ? "vale" : key]?.posts.find((one) => one.key === key);
      a.eq(post?.mestre, CARAVAN_POSTS[key]?.npc.name, `Mestre de ${key}`);
    }

    // The removal is noted before the area is defined, so it stands ready if something below
    // fails. The redraw then clears the test area from the map as well.
    onEnd(() => {
      delete AREA_DEFS["mundi_teste"];
      hud.drawMundi();
    });
    const mundi = { x: 3, y: 0, liga: ["ice"], recursos: "r", perigos: "p" };
    // Only the sub text speaks of tier and colour, so the 5 and the red flag expected below must
    // be read from it. The road comes from liga, and it gets a gate without being asked for one.
    defineArea({ id: "mundi_teste", name: "Ermo de Teste", sub: "Tier 5 · área vermelha", seed: 1, build() {}, mundi });
    // The graph has to be asked for again: the one fetched above was built before this area
    // existed.
    const added = worldGraph();
    a.ok(added.by["mundi_teste"]?.red && added.by["mundi_teste"].tier === "5", "área nova: vermelha, tier 5");
    a.ok(
      added.edges.some((one) => one.a === "mundi_teste" && one.b === "ice" && one.gate),
      "área nova: estrada",
    );
    hud.drawMundi();
    a.ok(desenhadasNoMapa(d)["mundi_teste"], "área nova: desenhada");
  },
);

check(
  327,
  'não visitadas esmaecidas, "Ainda não explorado"; chegar registra a área (vai no save); posto destravado na viagem conta; clique mostra tier, posto, recursos e perigos',
  async (a, d) => {
    const { g } = d;
    const hud = wholeHud(d);
    // Looked up at each use rather than kept, because the panel is closed and opened several times
    // during the check.
    const info = () => find("#mundiinfo");
    const shown = () => !info()?.classList.contains("hidden");
    const text = () => info()?.textContent ?? "";
    // Holding the old lists themselves is enough, because the check puts new arrays in their place
    // and leaves the old ones unedited.
    const { mundi, viagem } = g.state;
    onEnd(() => {
      Object.assign(g.state, { mundi, viagem });
      hud.closePanel();
    });
    Object.assign(g.state, { mundi: [], viagem: ["vila"] });
    d.tp("town");
    const fog = drawnMap(d);
    const vale = desenhadasNoMapa(d)["vale"];
    a.ok(vale?.known && vale.alpha === 1 && vale.label === "Vale de Aurora", "vale conhecido");
    for (const id of ["coast", "grutas", "covas", "dungeon", "ash", "forja", "swamp", "ice"]) {
      const one = desenhadasNoMapa(d)[id];
      a.ok(one && !one.known && one.alpha < 0.5 && one.label === "Ainda não explorado", `${id} esmaecida`);
    }
    const canvas = find("#mundicv") as HTMLCanvasElement;
    // Adds the red, green and blue of one pixel, from 0 to 765. The point is off centre but inside
    // an ellipse of radii rx and ry, as 0.66² + 0.3² is about 0.53, below 1. Hits are in map units
    // and must be scaled: on a canvas twice as wide as fog.W, a hit at x 100 with rx 30 is read at
    // (100 + 19.8) × 2 = 239.6.
    const light = (id: string): number => {
      const { x, y, rx, ry } = fog.hits.find((hit) => hit.id === id)!;
      const scale = canvas.width / fog.W;
      const [red = 0, green = 0, blue = 0] =
        canvas.getContext("2d")?.getImageData((x + 0.66 * rx) * scale, (y + 0.3 * ry) * scale, 1, 1).data ?? [];
      return red + green + blue;
    };
    a.lt(light("ash"), light("vale"), "Cinzaterra mais escura que o vale");

    // Takes the hits of the latest drawing, since the map is opened again between clicks, and
    // passes on the id that mundiClick answers.
    const click = (id: string) => {
      const { x, y } = hud._mundi!.hits.find((hit) => hit.id === id)!;
      return hud.mundiClick(x, y);
    };
    click("ice");
    a.ok(shown() && text().includes("Ainda não explorado") && text().includes("T5"), "detalhe dos Picos");
    a.ok(/área vermelha/i.test(text()) && !text().includes("Recursos"), "sem recursos do que não se viu");

    hud.closePanel();
    await g.travel("ash");
    // The visit is recorded while the game runs, so some time must pass after the arrival before
    // the list is read.
    d.step(0.6);
    a.ok(g.state.mundi?.includes("ash"), "chegar registra");
    a.eq(drawnMap(d).you?.id, "ash", "você em Cinzaterra");
    const ash = desenhadasNoMapa(d)["ash"];
    a.ok(ash?.known && ash.alpha === 1 && ash.label === "Charneca de Cinzaterra", "Cinzaterra conhecida");
    a.eq(click("ash"), "ash", "clique responde a área");
    for (const piece of [
      "T3",
      "Posto de Cinzaterra",
      "Guia Brígida",
      "Recursos",
      "sal de cinza",
      "Perigos",
      "Lobos-das-Cinzas",
    ])
      a.ok(text().includes(piece), piece);
    find("#mundiinfo .mx")?.click();
    a.ok(!shown() && hud.panelMode === "mundi", "o X fecha só o detalhe");
    click("ash");
    hud.mundiClick(3, 3);
    a.ok(!shown() && hud.panelMode === "mundi", "o toque fora fecha só o detalhe");

    hud.closePanel();
    // An unlocked post is enough to make an area known, even if it was never recorded as visited.
    // The swamp is only in this list, and ice is in neither.
    g.state.viagem = ["vila", "swamp"];
    a.ok(g.mundiKnown("swamp") && !g.mundiKnown("ice"), "posto destravado conta");
    a.ok(normalizeState(stored(g.state)).mundi?.includes("ash"), "vai no save");
    // The cast lets in values the type forbids, as a damaged save might. The number and the text
    // of 80 characters must be dropped, leaving only ash.
    (g.state as { mundi: unknown }).mundi = ["ash", 5, "x".repeat(80)];
    a.eq(g.mundiSeen().join(), "ash", "lista limpa");
    await g.travel("vale");
  },
);

check(
  399,
  "mapa-múndi orientado pelos portões: cada estrada sai da região pelo lado do portão e a vizinha fica para aquele lado (norte em cima)",
  (a, d) => {
    const { g } = d;
    const hud = wholeHud(d);
    swap(
      g.state,
      "mundi",
      Object.keys(GATES).filter((id) => id !== "vale"),
    );
    onEnd(() => hud.closePanel());
    hud.closePanel();
    d.tp("town");
    d.step(0.1);
    const { roads, hits } = drawnMap(d);
    a.ok(roads.length >= 13, `${roads.length} estradas e trilhas`);
    const at = (id: string) => hits.find((hit) => hit.id === id);
    // Each road is tested from both ends: A is where it leaves the first area and B where it
    // leaves the second.
    for (const { a: one, b: other, A, B } of roads)
      for (const [from, to, end] of [
        [one, other, A],
        [other, one, B],
      ] as const) {
        const gate = gateTo(from, to);
        const [home, next] = [at(from), at(to)];
        // Roads without a gate in the table are passed over, and so are areas that were not drawn
        // and dungeons as the starting side.
        if (!gate || !home || !next || home.masm) continue;
        const far = Math.hypot(next.x - home.x, next.y - home.y);
        // The cosine between the side where the road leaves and the direction of the neighbour,
        // with dx and dy taken as a vector of length 1. For a neighbour 30 right and 40 down and a
        // road leaving straight down, it is 40 / 50 = 0.8. The limit of 0.3 allows a deviation of
        // about 72 degrees.
        const cos = ((next.x - home.x) * end.dx + (next.y - home.y) * end.dy) / far;
        a.ok(end.gate && cos > 0.3, `${from}–${to}: portão em ${gate.x}, ${gate.z}; ${cos.toFixed(2)}`);
      }
    // An area that was not drawn gets NaN, which is neither greater nor less than anything, so its
    // comparison fails. On the map y grows downwards, hence south means a larger y.
    const spot = (id: string) => at(id) ?? { x: Number.NaN, y: Number.NaN };
    a.gt(spot("ash").y, spot("vale").y, "Cinzaterra ao sul do vale");
    a.gt(spot("swamp").x, spot("ash").x, "Pântano a leste");
    a.gt(spot("ice").x, spot("swamp").x, "Picos a leste");
    a.gt(spot("ermo").x, spot("ice").x, "Ermo a leste");
    a.gt(spot("varga").y, spot("ash").y, "Varga ao sul");
    a.lt(spot("brenhas").y, spot("coast").y, "Brenhas ao norte");
    a.lt(spot("coast").x, spot("vale").x, "Costa a oeste");
  },
);

check(
  328,
  "banco no posto de Cinzaterra: a Banqueira Leocádia abre o mesmo cofre do Otto, em chão livre dentro do posto; o servidor aceita os dois banqueiros",
  async (a, d) => {
    a.ok(/Otto/.test(BANK_HINT) && /Leocádia/.test(BANK_HINT), "a dica cita os dois");
    await oneVault(a, d, "ash", "sal_cinza", 3);
  },
);

rule(
  330,
  "receitas: o robalo faz o mesmo prato T2 de peixe (Truta nas Ervas) e o peixe assado; continua um prato por família e tier",
  async (a, d) => {
    const { g } = d;
    const byId = (id: string) => RECIPES.find((recipe) => recipe.id === id)!;
    const [bass, trout] = [byId("r_rber"), byId("r_trer")];
    // Compared as text, so the order of the ingredients counts as well as the amounts.
    a.eq(JSON.stringify(bass.in), '{"robalo_salmoura":1,"erva_azul":1}', "ingredientes");
    a.eq(bass.station, "fogueira", "na fogueira");
    const result = ({ out, diff }: typeof bass) => JSON.stringify([out, diff]);
    a.eq(result(bass), result(trout), "mesmo prato que a truta");
    a.eq(result(byId("r_rob")), result(byId("r_tru")), "mesmo assado que a truta");
    // The count covers the whole item table, so adding a meal anywhere means changing this number
    // too.
    a.eq(Object.values(ITEMS).filter((item) => item?.meal).length, 15, "nenhum prato novo");
    const salter = VENDORS.iolanda?.buyMult;
    a.eq(salter?.["robalo_salmoura"], salter?.["truta"], "a salgadeira paga igual");

    d.clearInv();
    d.skill("culinaria", 100);
    // Two fish and one herb are just enough: the first recipe uses one of each and the second uses
    // the last fish. One herb dish, two roasts and no raw fish must remain. The second craft is
    // tried only if the first succeeds.
    d.give("robalo_salmoura", 2);
    d.give("erva_azul");
    await d.withRng("lucky", () => g.craft("r_rber") && g.craft("r_rob"));
    const left = ["truta_ervas", "peixe_assado", "robalo_salmoura"].map((id) => g.countItem(id));
    a.eq(left.join(), "1,2,0", "pratos feitos");
    d.clearInv();
  },
);

/**
 * The centre for a key that has no frame in REGIONS; its gates are then measured from the world's
 * origin.
 */
const VALLEY = { cx: 0, cz: 0 };

check(
  398,
  "portões: a tabela GATES bate com os portões de verdade de cada área (posição e destino, nem mais nem menos)",
  async (a, { g }) => {
    const { areas, interactables } = g.world;
    // The table gives places relative to the area's centre, so the centre is taken off the world
    // position: in an area centred at x 1000, a gate at 1040 becomes 40. The reach is half the
    // side of a square that keeps out the gates of other areas.
    const compare = (key: string, reach: number): void => {
      const { cx, cz } = REGIONS[key] ?? VALLEY;
      const found = interactables
        .filter(({ gate, x, z }) => gate && Math.abs(x - cx) <= reach && Math.abs(z - cz) <= reach)
        .map(({ gate, portal, x, z }) => ({ to: gate, portal: !!portal, x: x - cx, z: z - cz }));
      const there = found.map(({ to, x, z }) => `${to} ${Math.round(x)}, ${Math.round(z)}`).join("; ");
      const table = GATES[key] ?? [];
      // A gate matches when destination and portal flag agree and it stands less than 8 away. This
      // loop finds gates missing from the world; the equal count after it finds those missing from
      // the table.
      for (const gate of table)
        a.ok(
          found.some((one) => one.to === gate.to && one.portal === !!gate.portal && groundDist(one, gate) < 8),
          `${key}: portão para ${gate.to} (no mundo: ${there})`,
        );
      a.eq(found.length, table.length, `${key}: nem mais nem menos (${there})`);
    };
    for (const key of Object.keys(GATES)) {
      if (key === "vale") {
        compare(key, 400);
        continue;
      }
      // The region's gates can be compared only once mounting is done. The finally takes it down
      // even when an assertion throws, so no region is left standing for the next one. The valley
      // skips both steps.
      await areas?.mount(key);
      try {
        compare(key, 260);
      } finally {
        areas?.unmount(key);
      }
    }
  },
);

check(
  400,
  "minimapa e mapa da região mostram os portões com o destino; longe, o portão fica na borda do minimapa",
  async (a, d) => {
    const { g } = d;
    const hud = wholeHud(d);
    const mark = (to: string) => hud.mmGates.find((gate) => gate.to === to);
    const sorted = (list: (string | undefined)[]) => list.sort().join();
    hud.closePanel();
    d.tp("town");
    d.step(0.2);
    hud.drawMinimap();
    a.eq(sorted(hud.mmGates.map((gate) => gate.to)), "ash,coast,covas", "portões do vale");
    a.ok(
      hud.mmGates.every((gate) => gate.edge),
      "longe: na borda",
    );
    // The fallbacks are picked to fail: a missing gate gives 0 where more than 75 is wanted, and
    // 150 where less is wanted.
    a.gt(mark("ash")?.y ?? 0, 75, "Cinzaterra ao sul");
    a.lt(mark("coast")?.x ?? 150, 75, "Costa a oeste");
    a.lt(mark("covas")?.y ?? 150, 75, "Covas ao norte");

    // He is set down by hand near the southern gate, so the height is read from the terrain at the
    // same point. The mark must then leave the edge.
    g.pos.set(0, g.world.heightAt(0, 175), 175);
    d.step(0.3);
    hud.drawMinimap();
    a.ok(mark("ash") && !mark("ash")?.edge, "perto: no lugar");
    a.eq(mark("ash")?.name, "Cinzaterra", "nome curto");

    hud.openPanel("map");
    hud.drawBigMap();
    // Full names, unlike the short one on the minimap, and written in sorted order because only
    // the found list gets sorted.
    const names = ["Charneca de Cinzaterra", "Costa de Salmoura", "Covas dos Goblins"];
    a.eq(sorted(hud.bmGates.map((gate) => gate.name)), names.join(), "mapa do vale");
    hud.closePanel();
    await g.travel("ash");
    d.step(0.4);
    hud.openPanel("map");
    hud.drawBigMap();
    a.eq(sorted(hud.bmGates.map((gate) => gate.to)), "forja,swamp,vale,varga", "mapa de Cinzaterra");
    a.ok(find("#panel .legend .ld.gate"), "legenda");
    hud.closePanel();
    await g.travel("vale");
  },
);

/** Fishes with every draw the same, and answers what comes up. */
async function catchOne(d: DebugApi, draw: number): Promise<string | undefined> {
  const { g } = d;
  // With the bag emptied and only the rod put back, the first item that is not the rod must be the
  // catch.
  g.state.inv.length = 0;
  d.give("vara_5");
  const fish = () => g.state.inv.find(({ id }) => id !== "vara_5")?.id;
  const chance = scriptedChance(draw);
  d.interact();
  await d.stepUntil(() => fish(), 8);
  // The fixed draws have to be released before going on, or later chances would keep coming out
  // the same. If nothing was caught within the wait, the answer is undefined and the caller's
  // comparison fails.
  chance.free();
  g.cancelAction();
  return fish();
}

check(
  329,
  "peixe de mar: o robalo-de-salmoura (T2) só sai do mar da Costa; no lago do vale e nas Grutas continua a truta",
  async (a, d) => {
    const { g } = d;
    d.god();
    offline(d);
    onEnd(() => {
      g.travel("vale");
      d.tp("town");
    });
    const fish = ITEMS["robalo_salmoura"];
    a.ok(fish?.tier === 2 && fish.type === "resource" && fish.iconOf === "truta" && ITEMS["truta"], "peixe T2 do mar");
    // The pier's x is relative to the coast's centre, while its z is used as it stands.
    const end = { x: COAST.cx + COAST_PLACES.pierEnd.x, z: COAST_PLACES.pierEnd.z };
    a.eq(coastFish(end.x, end.z, 2), "robalo_salmoura", "no molhe");
    // Null means that the place has no fish of its own for that tier and the common one is kept.
    a.eq(coastFish(end.x, end.z, 1), null, "T1: o peixe comum");
    for (const [x, z] of [
      [GRUTAS.cx, 0],
      [AREAS.lake.x, AREAS.lake.z],
      [2000, 0],
      [3000, 0],
      [1000, 0],
    ] as const)
      a.eq(coastFish(x, z, 2), null, `em ${x}: o peixe comum`);

    // He is turned towards lower x, so the caller must choose a spot with the water on that side.
    const atWater = (x: number, z: number): void => {
      d.tp(x, z);
      d.clearArea(25);
      g.faceTo({ x: x - 6, z });
      g.interactT = 0;
      d.step(0.25);
      a.eq(g.interactable?.kind, "water", "água à frente");
    };
    g.travel("coast");
    d.skill("pesca", 100);
    atWater(end.x + 4, end.z);
    a.eq(await catchOne(d, 0.6), "robalo_salmoura", "no mar da Costa");
    g.travel("vale");
    const { heightAt, grid } = g.world;
    const { x: middle, z } = AREAS.lake;
    // Goes from the middle of the lake towards higher x in steps of 0.5, for at most 100 units,
    // and stops at the first free dry point with water 3 units behind it, the side atWater faces.
    // For example, ground at 0.2 with -0.5 behind it will do.
    let shore: number | null = null;
    for (let x = middle; x < middle + 100 && shore === null; x += 0.5)
      if (heightAt(x, z) > 0.1 && heightAt(x - 3, z) < -0.4 && !grid.any(x, z, 0.5)) shore = x;
    a.ok(shore !== null, "margem do lago");
    atWater(shore ?? 0, z);
    // The draw is 0.6 as on the coast, so the different fish comes from the place and not from
    // luck.
    a.eq(await catchOne(d, 0.6), "truta", "no lago do vale");
  },
);
