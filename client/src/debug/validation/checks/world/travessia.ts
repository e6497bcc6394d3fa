/** Crossings as the player sees them: what stands afterwards, and what is gone. */
import type { Object3D } from "three";
import { CARAVAN_POSTS, postAt } from "../../../../data/caravan-posts";
import { VENDORS } from "../../../../data/index";
import { groupSphere } from "../../../../render/culling";
import { flagsOf } from "../../../../render/flags";
import { cells } from "../../../../render/perf-state";
import { AREA_DEFS } from "../../../../world/rules/areas";
import { REGIONS } from "../../../../world/terrain/frames";
import type { RegionFrame } from "../../../../world/terrain/types";
import type { GroundPoint } from "../../../../world/types";
import type { DebugApi, ValidationAssert } from "../../../types";
import { insideArea, outsideValley, withAreaMounting } from "../../fixtures/areas";
import { darIlha } from "../../fixtures/island";
import { find } from "../../fixtures/page";
import { endInValley, semEmoji } from "../../fixtures/region";
import { verificarIdaEVolta } from "../../fixtures/round-trip";
import { irAoMestre, mestreDoPosto } from "../../fixtures/travel";
import { slowness } from "../../fixtures/wait";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("regioes");

const crossingText = (): string => find("#travessia")?.textContent ?? "";
const crossingShown = (): boolean => !!find("#travessia")?.classList.contains("on");
const regionOf = (key: string): RegionFrame & { name: string } => REGIONS[key] as RegionFrame & { name: string };

/** Goes there behind the crossing's screen, where the game waits. */
async function cross(a: ValidationAssert, d: DebugApi, id: string): Promise<void> {
  const { g } = d;
  const { areas } = g.world;
  let drawn = 0;
  if (areas) {
    const { mount } = areas;
    areas.mount = (area) => {
      drawn = Number(getComputedStyle(find("#travessia") as Element).opacity);
      areas.mount = mount;
      return mount.call(areas, area);
    };
  }
  const travel = g.travel(id);
  a.ok(g.crossing && !d.areas().includes(id), `${id}: a travessia espera a montagem`);
  a.ok(
    crossingShown() && crossingText().includes(`Atravessando para ${AREA_DEFS[id]?.name}`),
    `tela: ${crossingText()}`,
  );
  a.ok(semEmoji(crossingText()), "sem emoji");
  const { x, z } = g.pos;
  d.step(0.5);
  a.lt(Math.hypot(g.pos.x - x, g.pos.z - z), 0.01, "o jogo espera parado atrás da tela");
  await travel;
  a.gt(drawn, 0, "a tela é desenhada antes de a montagem ocupar a página");
  a.ok(!g.crossing && !crossingShown(), "a tela some na chegada");
  const ms = g.lastCross?.ms ?? 0;
  a.ok(ms >= 1000 && (ms < 5000 || ms < 5000 * slowness()), `travessia em ${ms} ms`);
}

/** One region stands, with all that is its own and nothing else. */
function standsAlone(a: ValidationAssert, d: DebugApi, id: string): void {
  const { g } = d;
  const { world } = g;
  const region = regionOf(id);
  const own = (point: GroundPoint): boolean => !outsideValley(point.x) || insideArea(point, region);
  a.ok(insideArea(g.pos, region), `chegou em ${region.name}`);
  a.eq(d.areas().join(), id, `só ${id} montada`);
  const groups = g.scene.children.flatMap((child: Object3D) => flagsOf(child).area ?? []);
  a.eq(groups.join(), id, "um grupo de área na cena");
  a.ok(world.nodes.every(own), "nós de coleta só da área");
  a.ok(id === "dungeon" || world.nodes.some(({ x }) => outsideValley(x)), "e há o que colher");
  const living = g.creatures.flatMap((one) => (one.isPet ? [] : (one.zone?.region ?? [])));
  a.ok(living.length && living.every((key) => key === id), "criaturas só da área");
  a.ok(
    cells.list.every((cell) => own(groupSphere(cell).off.clone().add(cell.position))),
    "células de corte só da área",
  );
  a.ok(
    g.npcs.every(({ pos }) => own(pos)),
    "NPCs só da área",
  );
  if (CARAVAN_POSTS[id])
    a.ok(
      mestreDoPosto(g, id) && g.npcs.some(({ vendor }) => VENDORS[vendor ?? ""]?.post === id),
      "Mestre de Caravana e mercador do posto",
    );
  a.eq(world.mapFor(g.pos.x)?.key, id, "minimapa da área");
  if (id === "dungeon")
    a.ok(world.doors?.length && world.traps?.length && world.ossDoor, "portas, armadilhas e a grade do Ossário");
}

/** Nobody of the regions is left; `id` narrows it to one of them. */
function nobodyOf(a: ValidationAssert, { g }: DebugApi, label: string, id?: string): void {
  const theirs = (region?: string | null): boolean => (id ? region === id : !!region);
  a.ok(
    !g.creatures.some((one) => !one.isPet && theirs(one.zone?.region)) &&
      !g.npcs.some(({ pos, post }) => (id ? post === id : outsideValley(pos.x))),
    label,
  );
}

check(
  253,
  'CM4: atravessar monta só a área de destino, atrás da tela "Atravessando para…" (1–3 s), e descarta a de origem',
  async (a, d) => {
    d.god();
    await withAreaMounting(d.g, async () => {
      for (const id of ["ash", "swamp", "ice", "dungeon"]) {
        await cross(a, d, id);
        standsAlone(a, d, id);
      }
      await d.g.travel("vale");
      a.eq(d.areas().length, 0, "de volta ao vale: nenhuma região montada");
      nobodyOf(a, d, "criaturas e NPCs da região saíram");
    });
  },
);

check(
  254,
  "CM4: ida e volta 3 vezes não aumenta geometrias, texturas, colisão nem listas (sem vazamento)",
  async (a, d) => {
    d.god();
    await verificarIdaEVolta(a, d, ["ash", "vale", "dungeon", "vale"], "região");
  },
  { draws: true },
);

check(
  254,
  "Picos: ida e volta pelo Pântano 3 vezes não aumenta geometrias, texturas, colisão nem listas",
  async (a, d) => {
    d.god();
    await verificarIdaEVolta(a, d, ["swamp", "ice", "swamp_exit", "vale"], "Picos");
  },
  { draws: true },
);

check(257, "CM4: viagem rápida e Retorno atravessam e descartam a região de origem", async (a, d) => {
  const { g } = d;
  d.god();
  endInValley(d);
  onEnd(() => {
    delete g.state.ilha;
  });
  g.state.viagem = ["vila", "ash", "swamp", "ice"];
  d.gold(5000);
  /** Says the words to their end. */
  const castReturn = (): Promise<void> =>
    d.withRng("lucky", async () => {
      g.castSpell("retorno");
      a.ok(g.cast, "conjura");
      await d.stepUntil(() => !g.cast, 10);
    });
  await withAreaMounting(g, async () => {
    irAoMestre(g, d, "vila");
    a.ok(g.travelGo("ice"), "a caravana parte");
    a.ok(g.crossing, "travessia para os Picos");
    await g.crossing;
    a.eq(postAt(g.pos.x, g.pos.z), "ice", "chegou ao Fortim do Gelo");
    a.eq(d.areas().join(), "ice", "só os Picos montados");
    const master = mestreDoPosto(g, "ice")?.pos;
    a.ok(master && master.distanceTo(g.pos) < 4, "o Mestre do Fortim está ali");

    d.skill("magia", 120);
    d.stats({ int: 120 });
    d.learn("retorno");
    d.reagents(10);
    d.full();
    await castReturn();
    d.step(0.2);
    await g.crossing;
    a.ok(g.inTown(), "Retorno (sem ilha) levou à vila");
    g.update(0.016);
    a.eq(d.areas().length, 0, "os Picos foram descartados");
    nobodyOf(a, d, "sem NPCs nem criaturas dos Picos", "ice");

    darIlha(g);
    await g.travel("ice");
    d.full();
    d.clearCD();
    Object.assign(g, { castCD: 0, cast: null });
    await castReturn();
    a.ok(g.crossing, "Retorno com ilha: travessia");
    await g.crossing;
    d.step(0.2);
    a.eq(d.areas().join(), "ilha", "só a ilha montada (os Picos saíram)");
    a.eq(g.world.areaAt(g.pos.x, g.pos.z), "ilha", "na ilha");
    a.ok(g.world.ilhaCasa, "a casa da ilha está lá");
    await g.travel("vale");
  });
});
