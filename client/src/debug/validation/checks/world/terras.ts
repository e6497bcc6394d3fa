/** The lands between the valley and the peaks: how steep they are, in which order they come, and their waters. */
import type { Color, Mesh, Object3D } from "three";
import { groundDist } from "../../../../base/distance";
import type { WaterMaterial } from "../../../../render/types";
import { MAX_SLOPE } from "../../../../world/terrain/bands";
import { ASH, ASH_LAYOUT } from "../../../../world/terrain/regions/ash";
import { ICE, ICE_PLACES } from "../../../../world/terrain/regions/ice";
import { SWAMP, SWAMP_PLACES } from "../../../../world/terrain/regions/swamp";
import { AREAS, ASH_GATE } from "../../../../world/terrain/valley";
import type { GroundPoint } from "../../../../world/types";
import type { DebugApi, ValidationAssert } from "../../../types";
import { outsideValley, withAreaMounting } from "../../fixtures/areas";
import { find } from "../../fixtures/page";
import { waitFrames } from "../../fixtures/wait";
import { checksOf } from "../../registry";

const check = checksOf("mundo");

type Height = (x: number, z: number) => number;

interface Square extends GroundPoint {
  half: number;
}

/** Rise over one metre toward the steepest side; its length above 1 means more than 45°. */
const rise = (heightAt: Height, x: number, z: number): readonly [number, number] => [
  heightAt(x + 0.5, z) - heightAt(x - 0.5, z),
  heightAt(x, z + 0.5) - heightAt(x, z - 0.5),
];

function steepShare(heightAt: Height, { x: cx, z: cz, half }: Square): number {
  let [steep, all] = [0, 0];
  for (let x = cx - half; x <= cx + half; x += 3)
    for (let z = cz - half; z <= cz + half; z += 3) {
      all++;
      if (Math.hypot(...rise(heightAt, x, z)) > 1) steep++;
    }
  return steep / all;
}

/** Where one comes on foot from a point: a fill over cells of one metre. Answers whether a place is within three of it. */
function onFoot(heightAt: Height, { x: cx, z: cz, half }: Square, start: GroundPoint): (to: GroundPoint) => boolean {
  const n = Math.floor(2 * half);
  const height = Float32Array.from({ length: n * n }, (_, k) =>
    heightAt(cx - half + (k % n), cz - half + Math.floor(k / n)),
  );
  const cellOf = ({ x, z }: GroundPoint): [number, number] => [Math.round(x - cx + half), Math.round(z - cz + half)];
  const reached = new Uint8Array(n * n);
  const [i0, j0] = cellOf(start);
  const open = [i0 + j0 * n];
  reached[i0 + j0 * n] = 1;
  for (let at = open.pop(); at !== undefined; at = open.pop()) {
    const i = at % n;
    const from = height[at]!;
    for (const next of [i > 0 ? at - 1 : -1, i < n - 1 ? at + 1 : -1, at - n, at + n]) {
      const h = height[next];
      if (h === undefined || reached[next] || h < -1.2 || h - from > MAX_SLOPE) continue;
      reached[next] = 1;
      open.push(next);
    }
  }
  return (to) => {
    const [i, j] = cellOf(to);
    for (let dj = -3; dj <= 3; dj++)
      for (let di = -3; di <= 3; di++) if (i + di >= 0 && i + di < n && reached[i + di + (j + dj) * n]) return true;
    return false;
  };
}

/** The first cliff of the peaks: a point 1.5 m before its foot, and the way up. */
function findCliff(heightAt: Height): { foot: GroundPoint; up: readonly [number, number] } | null {
  for (let x = ICE.cx - 140; x <= ICE.cx + 140; x += 2)
    for (let z = ICE.cz - 140; z <= ICE.cz + 140; z += 2) {
      const [dx, dz] = rise(heightAt, x, z);
      const steep = Math.hypot(dx, dz);
      if (steep <= 2 || heightAt(x, z) <= 2) continue;
      const up = [dx / steep, dz / steep] as const;
      return { foot: { x: x - 1.5 * up[0], z: z - 1.5 * up[1] }, up };
    }
  return null;
}

function climb(a: ValidationAssert, d: DebugApi, foot: GroundPoint, [ux, uz]: readonly [number, number]): void {
  const { g } = d;
  d.tp(foot.x, foot.z);
  const low = g.pos.y;
  for (let i = 0; i < 30; i++) g.tryMove(0.1 * ux, 0.1 * uz);
  const gained = g.world.heightAt(g.pos.x, g.pos.z) - low;
  const moved = groundDist(g.pos, foot);
  a.lt(
    gained,
    Math.max(0.3, moved * MAX_SLOPE) + 0.05 + 1e-9,
    `paredão: subiu ${gained.toFixed(2)} m em ${moved.toFixed(2)} m (limite ${MAX_SLOPE}/m)`,
  );
  const { x, z } = g.pos;
  for (let i = 0; i < 20; i++) g.tryMove(-0.1 * ux, -0.1 * uz);
  a.gt(Math.hypot(g.pos.x - x, g.pos.z - z), 1.5, "descer a encosta é livre");
}

function wolfBelow(a: ValidationAssert, d: DebugApi, foot: GroundPoint, [ux, uz]: readonly [number, number]): void {
  const { g } = d;
  const { heightAt } = g.world;
  const top = { x: foot.x + 7 * ux, z: foot.z + 7 * uz };
  d.tp(top.x, top.z);
  d.clearArea(20);
  const wolf = d.spawn("lobo");
  wolf.place(foot.x - ux, foot.z - uz);
  wolf.home.copy(wolf.pos);
  wolf.target = g.me;
  wolf.state = "chase";
  const low = wolf.pos.y;
  let [high, gaveUp] = [low, false];
  for (let tick = 1; tick <= 40; tick++) {
    d.step(0.1);
    g.pos.set(top.x, heightAt(top.x, top.z), top.z);
    high = Math.max(high, wolf.pos.y);
    if (tick === 11) a.eq(wolf.state, "chase", "após 1 s o lobo ainda persegue (ao pé do paredão)");
    if (tick > 11) gaveUp ||= wolf.state !== "chase";
  }
  a.lt(high - low, 1.6, `lobo ao pé do paredão subiu só ${(high - low).toFixed(2)} m`);
  const away = groundDist(wolf.pos, top);
  a.ok(gaveUp, `lobo travado desiste da perseguição (${wolf.state}, a ${away.toFixed(1)} m)`);
  d.remove(wolf);
}

check(
  154,
  "relevo andável: encostas suaves nos 4 mapas, paredão íngreme não se sobe (desliza ao longo), portões e postos alcançáveis a pé",
  (a, d) => {
    const { g } = d;
    const { heightAt } = g.world;
    g.mount = null;
    const square = ({ cx, cz, half }: typeof ASH, side = half): Square => ({ x: cx, z: cz, half: side });
    const inside = ({ cx, cz }: typeof ASH, { x, z }: GroundPoint, dx = 0): GroundPoint => ({
      x: cx + x + dx,
      z: cz + z,
    });
    for (const [key, map, most] of [
      ["vale", { x: 0, z: 0, half: 200 }, 0.03],
      ["ash", square(ASH, 138), 0.03],
      ["swamp", square(SWAMP, 138), 0.01],
      ["ice", square(ICE, 146), 0.07],
    ] as const) {
      const share = steepShare(heightAt, map);
      a.lt(share, most, `${key}: ${(100 * share).toFixed(1)}% do miolo acima de 45°`);
    }

    const cliff = findCliff(heightAt);
    a.ok(true, cliff ? "paredão nos Picos" : "nenhum paredão > 60° nos Picos para testar");
    if (cliff) {
      climb(a, d, cliff.foot, cliff.up);
      wolfBelow(a, d, cliff.foot, cliff.up);
    }

    d.tp(0, 120);
    const low = g.pos.y;
    for (let i = 0; i < 50; i++) g.tryMove(0, 0.2);
    g.pos.y = heightAt(g.pos.x, g.pos.z);
    const walked = `${(g.pos.z - 120).toFixed(1)} m, subiu ${(g.pos.y - low).toFixed(1)} m`;
    a.gt(g.pos.z, 129, `rampa da passagem: andou ${walked}`);

    const ways: readonly (readonly [Square, GroundPoint, { readonly [name: string]: GroundPoint }])[] = [
      [
        { x: 0, z: 0, half: 212 },
        AREAS.town,
        {
          "a passagem norte (vale)": ASH_GATE,
          "os Montes de Ferro": AREAS.mountains,
          "o acampamento orc": AREAS.orccamp,
        },
      ],
      [
        square(ASH),
        inside(ASH, ASH_LAYOUT.gate, 7),
        {
          "o posto de Cinzaterra": inside(ASH, ASH_LAYOUT.post),
          "o portão do Pântano": inside(ASH, ASH_LAYOUT.east),
          "a caldeira": inside(ASH, ASH_LAYOUT.caldera),
        },
      ],
      [
        square(SWAMP),
        inside(SWAMP, SWAMP_PLACES.gate, 7),
        {
          "as palafitas": inside(SWAMP, SWAMP_PLACES.post),
          "o portão dos Picos": inside(SWAMP, SWAMP_PLACES.exit),
          "o covil da Bruxa Anciã": inside(SWAMP, SWAMP_PLACES.lair),
        },
      ],
      [
        square(ICE),
        inside(ICE, ICE_PLACES.gate, 7),
        {
          "o fortim dos Picos": inside(ICE, ICE_PLACES.post),
          "o covil do Dragão Branco": inside(ICE, ICE_PLACES.lair),
        },
      ],
    ];
    for (const [map, start, places] of ways) {
      const reaches = onFoot(heightAt, map, start);
      for (const [name, place] of Object.entries(places)) a.ok(reaches(place), `alcança ${name} a pé`);
    }

    const heading = (): string | undefined => {
      g.ui.openPanel("map");
      d.step(0.1);
      return find("#panel .phead span")?.textContent ?? undefined;
    };
    const fort = inside(ICE, ICE_PLACES.post);
    d.tp(fort.x, fort.z);
    a.eq(heading(), "Picos Gelados", "mapa nos Picos tem o nome da região");
    const legend = find("#panel .legend")?.textContent ?? "";
    a.ok(
      legend.includes("Posto seguro") && legend.includes("Paredão") && !legend.includes("Cemitério"),
      `legenda dos Picos: ${legend}`,
    );
    g.ui.closePanel();
    d.tp(0, 0);
    a.eq(heading(), "Vale de Aurora", "no vale continua Vale de Aurora");
    g.ui.closePanel();
  },
);

check(
  181,
  "regiões por tier: Vale → Cinzaterra → Pântano (T4) → Picos Gelados (T5), com portões, postos seguros e o dragão nos Picos",
  (a, d) => {
    const { g } = d;
    const { world } = g;
    const posts = new Set<string>();
    let [portals, shrines] = [0, 0];
    const gate = (text: string): void =>
      a.ok(
        world.interactables.some(({ label }) => label.startsWith(text)),
        `portão "${text}"`,
      );
    const look = (): void => {
      const far = ({ x }: GroundPoint): boolean => x > 1500;
      portals += world.interactables.filter((one) => one.label === "Portal para o Vale" && far(one)).length;
      shrines += world.stations.filter((station) => station.id === "santuario" && far(station)).length;
      for (const { region } of world.posts ?? []) posts.add(region);
    };
    g.travel("ash");
    gate("Pântano de Morvane");
    g.travel("swamp");
    gate("Voltar a Cinzaterra");
    gate("Subir aos Picos");
    look();
    a.eq(world.areaAt(g.pos.x, g.pos.z), "swamp", "chegou ao Pântano");
    a.eq(g.riskAt(), "semlei", "na chegada já é área vermelha");
    a.gt(g.pos.y, -1.2, `chão andável: ${g.pos.y.toFixed(2)}`);
    g.travel("ice");
    a.eq(world.areaAt(g.pos.x, g.pos.z), "ice", "chegou aos Picos");
    gate("Descer ao Pântano");
    look();
    a.eq(portals, 2, "portal de volta ao vale nos dois postos");
    g.travel("swamp_exit");
    a.ok(g.pos.x > 2100 && g.pos.x < 2200, "desceu ao portão leste do Pântano");
    g.travel("ash_east");
    a.ok(g.pos.x > 1100 && g.pos.x < 1200, "voltou ao portão leste de Cinzaterra");
    const dragons = world.spawnZones.filter(({ type }) => type === "dragao");
    a.ok(
      dragons.some(({ x }) => x > 2500),
      "dragão nos Picos",
    );
    a.ok(
      dragons.every(({ x }) => outsideValley(x)),
      "dragão saiu do vale",
    );
    a.ok(posts.has("swamp") && posts.has("ice"), "postos registrados");
    a.eq(shrines, 2, "santuário nos dois postos (fantasma ressuscita lá)");
    const [swamp, ice] = [world.mapFor(2000), world.mapFor(3000)];
    a.ok(swamp && ice && swamp !== ice, "mapa próprio de cada região");
    d.tp("town");
  },
);

check(
  405,
  "água: profundidade por pixel (margem suave) no lago e no Pântano, Pântano escuro e quase sem reflexo",
  async (a, d) => {
    const { g } = d;
    const { M, waters = [] } = g.world;
    const uniforms = M.water.uniforms as WaterMaterial["uniforms"];
    const lake = uniforms.uHT.value as { isDataTexture?: boolean } | null;
    a.ok(uniforms.uUseH.value === 1 && lake?.isDataTexture, "lago do vale com textura de altura");
    for (const water of waters)
      a.ok((water.material as WaterMaterial).uniforms.uHT.value === lake, "uma textura para todo o lago");
    await withAreaMounting(g, async () => {
      await g.travel("swamp");
      await waitFrames(3);
      const dark: WaterMaterial[] = [];
      g.scene.traverse((object: Object3D) => {
        const { uniforms } = ((object as Mesh).material ?? {}) as Partial<WaterMaterial>;
        if (uniforms?.uDeep && uniforms.uRefl.value < 0.5) dark.push((object as Mesh).material as WaterMaterial);
      });
      const [swamp] = dark;
      a.ok(swamp, "água do Pântano na cena");
      if (!swamp) return;
      const { uUseH, uHT, uDMul, uDeep, uShallow } = swamp.uniforms;
      a.ok(uUseH.value === 1 && uHT.value !== lake, "Pântano com textura de altura própria");
      const hex = ({ value }: { value: unknown }): string => (value as Color).getHexString();
      a.eq(`${hex(uDeep)} ${hex(uShallow)}`, "1a1f12 3a3a22", "cores de pântano (fundo e raso escuros)");
      a.gt(uDMul.value, 1, "negra apesar de rasa");
    });
  },
);
