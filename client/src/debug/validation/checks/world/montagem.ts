/** What stands where: the valley alone, one region alone, and a region under somebody who was saved in it. */
import { CARAVAN_POSTS } from "../../../../data/caravan-posts";
import type { CharacterState } from "../../../../game/types";
import { flagsOf } from "../../../../render/flags";
import { cells } from "../../../../render/perf-state";
import { REGIONS } from "../../../../world/terrain/frames";
import { ASH } from "../../../../world/terrain/regions/ash";
import { SWAMP } from "../../../../world/terrain/regions/swamp";
import type { GroundPoint } from "../../../../world/types";
import type { DebugApi, ValidationAssert } from "../../../types";
import { criaturasDaRegiao, insideArea, outsideValley, withAreaMounting } from "../../fixtures/areas";
import { endInValley, nearestInside, offline } from "../../fixtures/region";
import { checksOf } from "../../registry";

const check = checksOf("regioes");

// Nothing is mounted or moved here; the world is read as it is found. So it must start with no
// region standing, and the first assertion settles that before the lists are looked at.
check(
  252,
  "CM4: no vale só o vale está montado (cenário, nós, colisão, criaturas, NPCs e células das regiões ficam de fora)",
  (a, d) => {
    const { g } = d;
    const { world } = g;
    // Valley and regions are told apart by x alone; z plays no part.
    const abroad = ({ x }: { x: number }): boolean => outsideValley(x);
    // A missing list counts as empty and passes, so this helper proves absence only. That is why
    // the gathering nodes are also asserted to number more than 100.
    const none = (what: string, list: readonly GroundPoint[] = []): void =>
      a.eq(list.filter(abroad).length, 0, `${what} só do vale`);

    a.eq(d.areas().length, 0, `nenhuma região montada (${d.areas().join() || "nenhuma"})`);
    a.ok(!g.scene.children.some((child) => flagsOf(child).area), "nenhum grupo de área na cena");
    a.gt(world.nodes.length, 100, "nós de coleta");
    none("nós de coleta", world.nodes);
    none("estações", world.stations);
    none("fogueiras", world.fires);
    none("lava", world.lava);
    a.eq(world.posts?.length ?? 0, 0, "nenhum posto de região");
    none(
      "interações (as dos eventos ficam: o lugar delas é puro)",
      world.interactables.filter(({ ev }) => !ev),
    );
    // The grid keeps its colliders in buckets, flattened here into one list. A collider found in
    // several buckets would count several times, which does no harm when the expected count is
    // zero.
    none("colisão", [...world.grid.map.values()].flat());
    // Pets pass whatever their zone, since they may have come from elsewhere with their owner. A
    // creature without a zone counts as local, and so does one whose zone names no region.
    const wild = [...g.creatures, ...(g.offlineWild ?? [])];
    a.ok(
      wild.every((creature) => creature.isPet || !creature.zone?.region),
      "criaturas locais só das zonas do vale",
    );
    none(
      "NPCs",
      g.npcs.map(({ pos }) => pos),
    );
    none(
      "células de corte",
      cells.list.flatMap((cell) => flagsOf(cell).sphere?.center ?? []),
    );
    const { doors = [], traps = [], torchLights = [] } = world;
    a.eq(doors.length + traps.length + torchLights.length, 0, "sem portas, armadilhas nem luzes de tocha das Criptas");
    none(
      "luzes",
      world.lightPool?.sources.map(({ position }) => position),
    );
    // From here on the test is reversed: zones, the fixed dungeon places and the maps must be
    // there although no region is mounted, because other parts read them as plain data.
    for (const key of ["ash", "dungeon", "swamp", "ice"])
      a.ok(
        world.spawnZones.some(({ region }) => region === key),
        `zonas puras de ${key} continuam (setas de contrato e cadeia)`,
      );
    a.ok(world.dungeonEntry && world.dungeonBoss && world.dungeonChest, "lugares fixos da masmorra sem montar");
    a.eq(world.mapFor(REGIONS["ice"]?.cx ?? 0)?.key, "ice", "mapas das regiões sem montar");
  },
);

/** Works at a node until something more of it is in the bag. */
async function workAt(
  a: ValidationAssert,
  d: DebugApi,
  wanted: Parameters<typeof nearestInside>[2],
  items: (mat: string) => readonly string[],
): Promise<void> {
  const { g } = d;
  const node = nearestInside(d, ASH, wanted);
  a.ok(node, `em Cinzaterra: ${JSON.stringify(wanted)}`);
  if (!node) return;
  // The node's mat decides what counts as a yield: a rock looks for minerio_ followed by its mat,
  // while the herb call ignores the mat and accepts either of two herbs. The counts are summed, so
  // one more of any listed id is enough.
  const ids = items(node.mat ?? "");
  const count = (): number => ids.reduce((sum, id) => sum + g.countItem(id), 0);
  d.goToNode(node);
  d.clearArea(20);
  const before = count();
  await d.withRng("lucky", async () => {
    const spot = d.interact();
    a.eq(spot?.kind, "node", `interação: ${spot?.label}`);
    await d.stepUntil(() => count() > before, 10);
  });
  // The wait ends as soon as the count rises, with the work possibly still going on. Cancelling it
  // lets the next call begin with idle hands.
  g.cancelAction();
  a.gt(count(), before, `colheu ${ids.join(" ou ")}`);
}

/** The first dry and free point at the water's edge, and the water before it. */
function swampShore({ world }: DebugApi["g"]): { shore: GroundPoint; water: GroundPoint } | null {
  // Scans a square of 260 by 260 around the centre in steps of 3. Each point lower than -0.4 is
  // taken as water and tried in 16 directions, 0.4 radians apart, for ground 2.2 away that is
  // above 0.05 and has no collider within 0.5. The first match wins, so the same terrain and
  // colliders give the same shore.
  for (let x = SWAMP.cx - 130; x <= SWAMP.cx + 130; x += 3)
    for (let z = SWAMP.cz - 130; z <= SWAMP.cz + 130; z += 3) {
      if (world.heightAt(x, z) > -0.4) continue;
      for (let angle = 0; angle < 6.28; angle += 0.4) {
        const shore = { x: x + 2.2 * Math.cos(angle), z: z + 2.2 * Math.sin(angle) };
        if (world.heightAt(shore.x, shore.z) > 0.05 && !world.grid.any(shore.x, shore.z, 0.5))
          return { shore, water: { x, z } };
      }
    }
  return null;
}

check(
  255,
  "CM4: depois de montar, colisão, altura, coleta (erva e sal de cinza), pesca e criaturas funcionam",
  async (a, d) => {
    const { g } = d;
    const { world } = g;
    d.god();
    endInValley(d);
    offline(d);
    await withAreaMounting(g, async () => {
      await g.travel("ash");
      d.tp(ASH.cx + 132, ASH.cz + 12);
      d.clearArea(30);
      // 250 moves of 0.2 make 50 units, which would take him from 132 to 182 east of the centre if
      // nothing stood in the way. Staying below 160 therefore proves that the wall stopped him.
      for (let i = 0; i < 250; i++) g.tryMove(0.2, 0);
      d.step(0.05);
      a.lt(g.pos.x, ASH.cx + 160, `paredão da borda segura (${Math.round(g.pos.x - ASH.cx)})`);
      a.near(g.pos.y, world.heightAt(g.pos.x, g.pos.z), 0.05, "altura do terreno");

      const rock = nearestInside(d, ASH, { kind: "rock" });
      a.ok(rock && world.grid.any(rock.x, rock.z, 0.3), "veio de Cinzaterra na colisão");
      if (!rock) return;
      d.tp(rock.x - 3.5, rock.z);
      // What else stands there may have put him down beside the line: he walks to the rock from wherever he is.
      const far = () => Math.hypot(rock.x - g.pos.x, rock.z - g.pos.z);
      // Dividing by the distance keeps each move 0.2 long in any direction: with the rock 3 away
      // in x and 4 in z, the move is 0.12 and 0.16. Thirty of them cover 6 units, more than the
      // 3.5 he was meant to start from, so only the collision can keep him over 1 from the centre.
      for (let i = 0; i < 30; i++) g.tryMove((0.2 * (rock.x - g.pos.x)) / far(), (0.2 * (rock.z - g.pos.z)) / far());
      a.lt(1, far(), "a rocha segura o jogador");

      d.skills({ mineracao: 100, alquimia: 100 });
      d.give("picareta_5");
      await workAt(a, d, { kind: "rock" }, (mat) => [`minerio_${mat}`]);
      await workAt(a, d, { kind: "herb_red" }, () => ["erva_vermelha", "erva_azul"]);

      const wolf = criaturasDaRegiao(g, "ash").find(({ type }) => type === "lobo_cinzas");
      a.ok(wolf, "lobo das cinzas na região");
      if (!wolf) return;
      d.step(0.5);
      a.near(wolf.pos.y, world.heightAt(wolf.pos.x, wolf.pos.z), 0.6, "criatura sobre o terreno");
      d.tp(wolf.pos.x - 2, wolf.pos.z);
      d.target(wolf);
      const { hp } = wolf;
      await d.withRng("lucky", () => g.resolvePlayerHit(wolf));
      a.lt(wolf.hp, hp, "golpe acerta a criatura da região");

      await g.travel("swamp");
      a.eq(world.areaAt(g.pos.x, g.pos.z), "swamp", "no Pântano");
      a.ok(world.swampWater?.parent, "água do pântano na cena");
      const edge = swampShore(g);
      a.ok(edge, "margem de água no Pântano");
      if (!edge) return;
      d.tp(edge.shore.x, edge.shore.z);
      d.clearArea(25);
      g.faceTo(edge.water);
      d.skill("pesca", 100);
      d.clearInv();
      d.give("vara_5");
      g.interactT = 0;
      d.step(0.25);
      const offer = g.findInteract();
      a.eq(offer?.kind, "water", `na beira oferece pescar: ${offer?.label}`);
      // Sampling replaces reading the odds. Even a tier with a chance of 1% would be missed by all
      // 3000 draws less than once in a trillion runs, so a tier absent from the set is taken as
      // not offered here.
      const tiers = new Set(Array.from({ length: 3000 }, () => g.fishTier()));
      a.ok(tiers.has(4) && !tiers.has(5), `água do Pântano: peixe até T4 (${[...tiers].sort().join()})`);
      await g.travel("vale");
    });
  },
);

check(256, "CM4: entrar já salvo numa região (ou voltar da conexão lá) monta a região antes de jogar", async (a, d) => {
  const { g } = d;
  const post = CARAVAN_POSTS.swamp;
  a.ok(post, "posto do Pântano");
  if (!post) return;
  d.god();
  endInValley(d);
  // The trip through JSON gives a deep copy that shares nothing with the running state. Without
  // it, atHome would follow the later changes and could not bring him back to the valley.
  const copy = (): CharacterState => JSON.parse(JSON.stringify(g.state)) as CharacterState;
  const atHome = copy();
  await withAreaMounting(g, async () => {
    g.loadState({ ...copy(), pos: { x: post.x + 4, z: post.z + 2 } });
    a.eq(d.areas().length, 0, "o personagem chega antes da região");
    // Loading only places the character; it is the next frame that notices the unmounted region
    // and sets g.crossing. The assertions on the region have to wait for that promise.
    g.update(0.016);
    a.ok(g.crossing, "o jogo para e monta a região (tela de travessia)");
    await g.crossing;
    a.eq(d.areas().join(), "swamp", "Pântano montado");
    a.ok(insideArea(g.pos, SWAMP), "continua onde estava salvo");
    a.ok(
      criaturasDaRegiao(g, "swamp").length && g.npcs.some((npc) => npc.post === "swamp"),
      "criaturas e Mestre do Pântano",
    );
    d.step(0.2);
    a.eq(g.riskAt(), "protegida", "dentro das Palafitas");
    a.ok(g.world.grid.any(post.x + 6, post.z + 6, 1.5), "colisão do posto (forja)");
    g.loadState(atHome);
    // No crossing is awaited on the way back: a single frame must be enough to take the region
    // down.
    g.update(0.016);
    a.eq(d.areas().length, 0, "voltou ao vale: o Pântano saiu");
  });
});
