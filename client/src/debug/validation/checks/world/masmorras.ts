import type { Mesh, MeshStandardMaterial, Object3D } from "three";
import { nowSeconds } from "../../../../base/clock";
import { groundDist } from "../../../../base/distance";
import { markedDef } from "../../../../combat/rules/marked";
import type { Creature } from "../../../../combat/types";
import { CARAVAN_POST_KEYS, CARAVAN_POSTS } from "../../../../data/caravan-posts";
import { creatureTier, ITEMS, itemTier, MONSTERS } from "../../../../data/index";
import { groupSphere } from "../../../../render/culling";
import { flagsOf } from "../../../../render/flags";
import { cells } from "../../../../render/perf-state";
import {
  MASMORRA_ENTRANCES,
  MASMORRA_POINTS,
  MASMORRAS,
  type MasmorraKey,
  masmorraAt,
  masmorraFront,
  masmorraSpawns,
  masmorraWalkable,
} from "../../../../world/terrain/dungeons/levels";
import type { MasmorraDef } from "../../../../world/terrain/types";
import type { Collider, GroundPoint, World } from "../../../../world/types";
import type { DebugApi } from "../../../types";
import { withAreaMounting } from "../../fixtures/areas";
import {
  bossOnServer,
  dungeonRoster,
  floorCellByWall,
  grupoDaArea,
  insideDungeon,
  LEVELS,
} from "../../fixtures/dungeons";
import { EMOJI } from "../../fixtures/keys";
import { find, panelText } from "../../fixtures/page";
import { lookAround, offered } from "../../fixtures/region";
import { eachStanding, embodyAll, texturesHeld } from "../../fixtures/round-trip";
import { waitFrames } from "../../fixtures/wait";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("masmorras");

const keyOf = ({ key }: MasmorraDef): MasmorraKey => key as MasmorraKey;
const below = ({ x }: GroundPoint): boolean => x > 3600 && x < 5000;

/** God mode now; at the end the valley, by day, and mortal again. */
async function godAndHome(d: DebugApi, run: () => Promise<void>): Promise<void> {
  d.god();
  try {
    await run();
  } finally {
    d.unequipAll();
    await d.g.travel("vale");
    d.time(0.5);
    d.god(false);
  }
}

const GATES: { readonly [key: string]: readonly [label: string, area: string, title: string] } = {
  covas: ["Entrar nas Covas dos Goblins", "forest", "Covas dos Goblins · T1 ·"],
  forja: ["Descer à Forja Afundada", "ash", "Forja Afundada · T3 ·"],
};

check(
  258,
  "entrar e sair: portão com aviso de tier (sem área vermelha), descer, santuário da entrada e subir de volta ao portão",
  (a, d) =>
    godAndHome(d, async () => {
      const { g } = d;
      for (const def of LEVELS) {
        const key = keyOf(def);
        const [label, area, title] = GATES[key]!;
        const entrance = MASMORRA_ENTRANCES[key];
        const front = masmorraFront(key);
        await g.travel(entrance.area);
        d.tp(front.x, front.z);
        d.clearArea(20);
        const gate = offered(d, label);
        a.ok(gate && groundDist(gate, entrance) < 4, `${def.name}: portão`);
        a.eq(g.world.areaAt(entrance.x, entrance.z), area, "lugar da entrada");
        a.eq(lookAround(d), label, "ação do portão");
        gate?.act(g);
        a.eq(g.ui.panelMode, "masmorra", "janela de entrada");
        const text = panelText();
        a.ok(text.includes(title) && !/área vermelha/i.test(text) && !EMOJI.test(text), `aviso: ${text}`);
        find("#msdown")?.click();
        await g.crossing;
        a.eq(g.ui.panelMode, null, "janela fechada");
        a.ok(insideDungeon(def, g.pos) && masmorraWalkable(g.pos.x, g.pos.z), "chegou em piso da masmorra");
        a.eq(d.areas().join(), key, "só ela montada");
        a.eq(g.world.areaAt(g.pos.x, g.pos.z), key, "lugar");
        a.eq(g.riskAt(g.pos), "ordeira", "ordeira");
        const map = g.world.mapFor(g.pos.x);
        a.ok(map?.key === key && map.canvas.width === 256, "minimapa");

        d.god(false);
        g.damagePlayer(99999, null);
        d.step(2);
        a.ok(g.state.ghost, "morreu");
        a.ok(d.logHas(def.shrine, 6), `aviso leva ${def.shrine}`);
        const { shrine } = MASMORRA_POINTS[key];
        a.ok(
          g.world.stations.some((place) => place.id === "santuario" && insideDungeon(def, place)),
          "santuário",
        );
        d.tp(shrine.x + 0.8, shrine.z + 0.8);
        a.eq(lookAround(d), "Ressuscitar", "ação do santuário");
        g.interact();
        a.ok(!g.state.ghost && insideDungeon(def, g.pos), "vive de novo, lá mesmo");
        d.god();

        const cell = floorCellByWall(def);
        d.tp(cell.x, cell.z);
        for (let i = 0; i < 30; i++) g.tryMove(0.25, 0);
        a.ok(masmorraWalkable(g.pos.x, g.pos.z), "parede segura");
        a.lt(g.pos.x, cell.x + 2, `parede a ${(g.pos.x - cell.x).toFixed(2)} m`);

        const exit = offered(d, def.exitLabel);
        a.ok(exit && insideDungeon(def, exit), "saída");
        if (!exit) continue;
        d.tp(exit.x + 0.6, exit.z + 0.8);
        a.eq(lookAround(d), def.exitLabel, "ação da saída");
        exit.act(g);
        await g.crossing;
        a.lt(groundDist(g.pos, front), 0.5, "volta ao portão");
        a.eq(d.areas().join(), key === "covas" ? "" : "ash", "masmorra desmontada");
      }
    }),
);

const collidersOf = ({ grid }: World): Collider[] => [...grid.map.values()].flat();

check(
  259,
  "só a área montada: cada masmorra monta sozinha (cenário, colisão, luzes, criaturas), sem posto nem Mestre de Caravana, e sai inteira",
  (a, d) =>
    godAndHome(d, async () => {
      const { g } = d;
      const { world } = g;
      for (const def of LEVELS) {
        await g.travel(def.key);
        const inside = (point: GroundPoint): boolean => !below(point) || insideDungeon(def, point);
        a.eq(d.areas().join(), def.key, "só ela montada");
        const groups = g.scene.children.filter((child) => flagsOf(child).area);
        a.eq(groups.map((child) => flagsOf(child).area).join(), def.key, "um grupo de área na cena");
        a.ok(
          g.creatures.every((one) => one.isPet || !one.zone?.region || one.zone.region === def.key),
          "criaturas só dela",
        );
        const lights = world.masmLights ?? [];
        a.ok(lights.length > 0 && lights.every(({ userData }) => userData.area === def.key), "luzes só dela");
        a.ok(world.lightPool?.sources.every(({ position }) => inside(position)) ?? true, "fontes de luz dentro");
        const walls = collidersOf(world).filter(below);
        a.ok(walls.length > 60 && walls.every(inside), `${walls.length} colisores`);
        for (const cell of cells.list) {
          const middle = groupSphere(cell).off.clone().add(cell.position);
          a.ok(inside(middle), "células dentro");
        }
        a.ok([...world.interactables, ...world.fires].every(inside), "ações e fogos dentro");
        a.ok(!g.npcs.some(({ pos }) => below(pos)) && !world.posts?.some(below), "sem posto nem gente");
        a.ok(!world.nodes.some(below), "sem recursos");
      }
      a.ok(
        CARAVAN_POST_KEYS.every((post) => !masmorraAt(CARAVAN_POSTS[post]?.x ?? 0)),
        "viagem rápida: nenhum Mestre de Caravana nas masmorras",
      );
      await g.travel("vale");
      a.eq(d.areas().length, 0, "tudo desmontado");
      a.ok(!world.masmLights?.length && !world.lava?.some(below), "sem luzes nem lava");
      a.ok(!g.creatures.some((one) => !one.isPet && masmorraAt(one.home.x) && one.zone?.region), "sem criaturas");
      for (const def of LEVELS) {
        a.ok(
          world.spawnZones.some(({ region }) => region === def.key),
          "as zonas ficam para as setas dos contratos",
        );
        a.eq(world.mapFor(def.cx)?.key, def.key, "o mapa também");
      }
    }),
);

check(
  260,
  "luz: tochas fixas nas Covas (meia-luz; a tocha ajuda sem ser obrigatória) e a lava ilumina a Forja (sem tocha); o dia lá fora não muda nada",
  (a, d) =>
    godAndHome(d, async () => {
      const { g } = d;
      const { world } = g;
      d.unequipAll();
      const sample = (): { hemi: number; far: number; hero: number } => {
        g.updateSky(0.05);
        const fog = g.scene.fog as { far: number } | null;
        return { hemi: g.hemi.intensity, far: fog?.far ?? 0, hero: g.heroLight?.intensity ?? 0 };
      };
      const at = async (area: string) => {
        await g.travel(area);
        d.step(0.3);
        return sample();
      };
      d.time(0.5);
      const crypt = await at("dungeon");
      const covas = await at("covas");
      d.time(0.95);
      d.step(0.3);
      const night = sample();
      d.time(0.5);
      a.near(night.hemi, covas.hemi, 0.01, "noite lá fora: a mesma luz dentro");
      a.eq(night.far, covas.far, "e a mesma névoa");
      // Without a light of the hero's own, the light from all sides stands for it.
      if (g.heroLight) a.gt(covas.hemi, 3 * crypt.hemi, "Covas mais claras que as Criptas");
      a.lt(covas.far, 50, "meia-luz");

      const torches = world.masmTorches ?? [];
      a.gt(torches.length, 12, `${torches.length} tochas`);
      for (const torch of torches)
        a.ok(
          world.fires.some((fire) => fire.flame && groundDist(fire, torch) < 0.5),
          "cada tocha tem chama",
        );
      const pool = world.lightPool;
      if (pool?.slots.length) {
        world.update(0.1, 5);
        for (let i = 0; i < 2; i++) pool.update(0.5, g.pos);
        const lit = (world.masmLights ?? []).filter(({ userData }) => userData.kind === "tocha");
        a.eq(lit.length, torches.length, "uma luz por tocha");
        a.ok(
          lit.some(({ intensity }) => intensity > 3),
          "acesas perto do jogador",
        );
        a.ok(
          pool.slots.some(({ src }) => src?.userData.area === "covas"),
          "luz de verdade emprestada",
        );
      }
      d.give("tocha", 1);
      d.equip("tocha");
      const torch = sample();
      a.gt(torch.far, covas.far + 8, "a tocha afasta a névoa");
      if (g.heroLight) a.gt(torch.hero, 1.3 * covas.hero, "a tocha clareia");
      d.unequipAll();

      const forja = await at("forja");
      const inForja = LEVELS[1];
      a.eq(world.masmTorches?.length ?? 0, 0, "Forja sem tochas");
      const pools = (world.lava ?? []).filter((one) => insideDungeon(inForja, one));
      a.gt(pools.length, 20, `${pools.length} poças de lava`);
      a.gt((world.masmLights ?? []).filter(({ userData }) => userData.kind === "lava").length, 6, "luzes de lava");
      let glows = false;
      grupoDaArea(g, "forja")?.traverse((part: Object3D) => {
        const material = (part as Mesh<never, MeshStandardMaterial>).material;
        glows ||= (material?.emissiveIntensity ?? 0) > 1.5 && material.emissive.r > 0.5 && !!material.emissiveMap;
      });
      a.ok(glows, "lava emissiva (brilha sem luz pontual: Médio e Baixo)");
      if (g.heroLight) a.gt(forja.hemi, 1.4 * covas.hemi, "Forja mais clara que as Covas");
      a.gt(forja.far, 55, "vê-se longe");

      const sides = [
        [4, 0],
        [-4, 0],
        [0, 4],
        [0, -4],
      ] as const;
      const shore = pools
        .flatMap((one) => sides.map(([dx, dz]) => ({ one, dx, dz })))
        .find(({ one, dx, dz }) => masmorraWalkable(one.x + dx, one.z + dz));
      a.ok(shore, "margem da lava");
      if (!shore) return;
      const { one, dx, dz } = shore;
      d.tp(one.x + dx, one.z + dz);
      d.clearArea(15);
      for (let i = 0; i < 30; i++) g.tryMove(dx / -40, dz / -40);
      a.ok(masmorraWalkable(g.pos.x, g.pos.z) && !masmorraWalkable(one.x, one.z), "a lava segura o jogador");
    }),
);

const livingIn = ({ g }: DebugApi, def: MasmorraDef): Creature[] =>
  g.creatures.filter((one) => !one.isPet && one.zone?.region === def.key);

check(
  261,
  "criaturas e chefes: goblins, batedores e aranhas com Grakk; golem, dragonetes, elementais e lobos com o Golem Ancião; em piso, ≤ 50, sem atravessar parede",
  (a, d) =>
    godAndHome(d, async () => {
      const { g } = d;
      for (const def of LEVELS) {
        await g.travel(def.key);
        const living = livingIn(d, def);
        a.ok(living.length >= 15 && living.length <= 50, `${def.name}: ${living.length} criaturas (≤ 50)`);
        const roster = dungeonRoster(def);
        for (const type of roster) a.gt(living.filter((one) => one.type === type).length, 1, type);
        const bosses = living.filter((one) => one.type === def.boss);
        a.eq(bosses.length, 1, `um ${def.boss}`);
        const boss = bosses[0]!;
        a.lt(groundDist(boss.home, MASMORRA_POINTS[keyOf(def)].boss), 3, "chefe na sala dele");
        a.ok(boss.model.root.parent === g.scene && boss.def.boss, "chefe em cena");
        for (const { type, home } of living)
          a.ok(
            masmorraWalkable(home.x, home.z) && insideDungeon(def, home),
            `${type} em piso: ${Math.round(home.x)}, ${Math.round(home.z)}`,
          );

        const walker = living.find((one) => one.type === roster[0])!;
        const cell = floorCellByWall(def);
        d.tp(cell.x - 3, cell.z + 0.5);
        walker.place(cell.x, cell.z);
        Object.assign(walker, { aggressive: false, state: "idle", wander: { x: cell.x + 9, z: cell.z }, wanderT: 30 });
        d.step(2);
        const { x, z } = walker.pos;
        a.ok(masmorraWalkable(x, z), `não atravessa a parede: ${(x - cell.x).toFixed(2)} m`);
        walker.place(walker.home.x, walker.home.z);
      }
      const { grakk, goblin } = MONSTERS;
      a.ok(grakk?.model === "goblin" && (grakk.scale ?? 1) > 1.35 * (goblin?.scale ?? 1), "Grakk: goblin 1,4×");
      await g.travel("ash");
      a.ok(
        g.creatures.some(({ type }) => type === "golem_brasa") &&
          !g.creatures.some(({ type, isPet }) => type === "golem_anciao" && !isPet),
        "borda da caldeira: o Golem de Brasa; o Golem Ancião desceu para a Forja",
      );
    }),
);

interface Spoils {
  allowed: (id: string) => boolean;
  gold: readonly [number, number];
  lucky: readonly string[];
  chestGold: readonly [number, number];
  material: string;
}

const weapon = (id: string): boolean => ITEMS[id]?.type === "weapon";
const oneOf =
  (...ids: string[]) =>
  (id: string): boolean =>
    ids.includes(id) || weapon(id);

const SPOILS: { readonly [key: string]: Spoils } = {
  covas: {
    allowed: (id) => id.startsWith("perg_") || oneOf("elmo_grakk", "pocao_vida", "mapa_1", "mapa_2")(id),
    gold: [40, 90],
    lucky: ["elmo_grakk", "mapa_1", "pocao_vida"],
    chestGold: [60, 120],
    material: "lingote_cobre",
  },
  forja: {
    allowed: oneOf("lingote_bronze", "minerio_verita", "manoplas_basalto", "mapa_4", "amago_verita"),
    gold: [200, 400],
    lucky: ["amago_verita", "manoplas_basalto", "mapa_4"],
    chestGold: [300, 600],
    material: "lingote_bronze",
  },
};

check(
  262,
  "chefes: Grakk e o Golem Ancião deixam o saque da tabela e abrem o baú da sala (ouro e material do tier); Âmago só no Golem (10%)",
  (a, d) =>
    godAndHome(d, async () => {
      const { g } = d;
      const within = (value: number, [low, high]: readonly [number, number], label: string): void =>
        a.ok(value >= low && value <= high, `${label}: ${value}`);
      for (const def of LEVELS) {
        await g.travel(def.key);
        const spoils = SPOILS[def.key]!;
        const { boss: room, chest: place } = MASMORRA_POINTS[keyOf(def)];
        const boss = livingIn(d, def).find((one) => one.type === def.boss)!;
        for (const mode of ["lucky", "unlucky"]) {
          if (!boss.alive) boss.spawn();
          d.tp(room.x - 2.5, room.z);
          for (const corpse of g.corpses.filter((one) => one.masm === def.key || one.c === boss))
            g.removeCorpse(corpse);
          await d.withRng(mode, () => boss.die(g.me));
          const corpse = g.corpses.find((one) => one.c === boss);
          a.ok(corpse, `corpo de ${def.boss}`);
          if (!corpse) continue;
          const ids = corpse.items.map(({ id }) => id);
          a.ok(ids.every(spoils.allowed), `saque da tabela: ${ids.join() || "nada"}`);
          within(corpse.gold, spoils.gold, "ouro do chefe");
          if (mode === "lucky") {
            for (const id of spoils.lucky) a.ok(ids.includes(id), `com sorte: ${id}`);
            a.ok(
              corpse.items.some(
                (stack) => weapon(stack.id) && !ITEMS[stack.id]?.rare && itemTier(stack) <= creatureTier(boss.def) + 1,
              ),
              "uma arma do tier",
            );
          } else a.ok(!ids.some((id) => id.startsWith("amago_") || id === "elmo_grakk"), "sem sorte: nada raro");

          const chest = g.corpses.find((one) => one.type === "chest" && one.masm === def.key);
          a.ok(chest && groundDist(chest, place) < 0.1, "baú na sala");
          if (!chest) continue;
          a.ok(chest.mesh?.parent === g.scene, "baú em cena");
          within(chest.gold, spoils.chestGold, "ouro do baú");
          a.ok(
            chest.items.some(({ id }) => id === spoils.material),
            `${spoils.material} no baú`,
          );
          g.removeCorpse(chest);
          g.removeCorpse(corpse);
          boss.corpse = null;
        }
        boss.spawn();
      }
      const hasCore = (loot: readonly (readonly unknown[])[]): boolean =>
        loot.some(([id]) => String(id).startsWith("amago_"));
      const { grakk, golem_anciao: golem } = MONSTERS;
      a.ok(
        !hasCore(grakk?.loot ?? []) && !dungeonRoster(LEVELS[0]).some((type) => hasCore(markedDef(type).loot)),
        "Covas: nenhum Âmago (nem nas marcadas)",
      );
      a.eq(golem?.loot.find(([id]) => id === "amago_verita")?.[1], 0.1, "Âmago de Verita no Golem: 10%");
      const { elmo_grakk: own, elmo } = ITEMS;
      a.ok(own?.rare && own.armor === elmo?.armor, "Elmo do Chefe Goblin: único, vale um Elmo de Ferro (só visual)");
    }),
);

check(
  264,
  "orçamento: ≤ 150 chamadas de desenho e ≤ 200 mil triângulos na tela em cada sala",
  (a, d) =>
    godAndHome(d, async () => {
      const { g } = d;
      const { renderer, scene } = window.__tessmar;
      const { info } = renderer;
      const { autoReset } = info;
      onEnd(() => {
        info.autoReset = autoReset;
      });
      for (const def of LEVELS) {
        await g.travel(def.key);
        const points = [
          MASMORRA_POINTS[keyOf(def)].entry,
          ...masmorraSpawns().filter(({ region }) => region === def.key),
        ];
        let calls = 0;
        let triangles = 0;
        for (const { x, z } of points) {
          d.tp(x, z);
          d.step(0.1);
          g.updateCamera(1);
          info.autoReset = false;
          info.reset();
          renderer.render(scene, g.camera);
          calls = Math.max(calls, info.render.calls);
          triangles = Math.max(triangles, info.render.triangles);
          info.autoReset = autoReset;
        }
        a.lt(calls, 151, `${def.name}: ${calls} chamadas`);
        a.lt(triangles, 200_001, `${def.name}: ${Math.round(triangles / 1000)} mil triângulos`);
      }
    }),
  { draws: true },
);

check(
  265,
  "ida e volta 3 vezes às Covas e à Forja sem vazar geometria, textura, colisão nem listas",
  (a, d) =>
    godAndHome(d, () =>
      withAreaMounting(d.g, async () => {
        const { g } = d;
        const { world } = g;
        const { renderer } = window.__tessmar;
        const snapshot = () => {
          embodyAll(g);
          let objects = 0;
          eachStanding(g.scene, () => objects++);
          const { memory, programs } = renderer.info;
          return {
            drawn: [memory.geometries ?? 0, texturesHeld(g), programs?.length ?? 0] as const,
            lists: {
              objects,
              colliders: collidersOf(world).length,
              fires: world.fires.length,
              interactables: world.interactables.length,
              stations: world.stations.length,
              cells: cells.list.length,
              lights: world.lightPool?.sources.length,
              lava: world.lava?.length ?? 0,
              creatures: g.creatures.length,
            },
          };
        };
        let most = 0;
        const round = async (): Promise<void> => {
          for (const area of ["covas", "vale", "forja", "vale"]) {
            await g.travel(area);
            d.clearArea(40);
            await waitFrames(3);
            most = Math.max(most, renderer.info.memory.geometries ?? 0);
          }
        };
        // People are dressed when their files have come: one goes round until nothing new appears.
        await round();
        let before = snapshot();
        for (let pass = 0, news = true; news && pass < 6; pass++) {
          await round();
          const now = snapshot();
          news = now.drawn[0] !== before.drawn[0] || now.lists.objects !== before.lists.objects;
          before = now;
        }
        most = 0;
        for (let i = 0; i < 3; i++) await round();
        const after = snapshot();
        const [geometries, textures, programs] = before.drawn;
        a.gt(most, geometries + 10, "a masmorra acrescenta geometria");
        a.lt(after.drawn[0], geometries + 3, `geometrias: ${geometries} → ${after.drawn[0]}`);
        a.lt(after.drawn[1], textures + 2, `texturas: ${textures} → ${after.drawn[1]}`);
        a.lt(after.drawn[2], programs + 3, `programas: ${programs} → ${after.drawn[2]}`);
        a.eq(JSON.stringify(after.lists), JSON.stringify(before.lists), "listas como antes");
        a.eq(g.world.areas?.kitCache.size, 0, "nenhum kit guardado");
      }),
    ),
  { draws: true },
);

const RETURNS = [
  { key: "covas", common: 45, boss: 600, types: ["goblin", "grakk"] },
  { key: "forja", common: 70, boss: 1200, types: ["lobo_cinzas", "golem_anciao"] },
] as const;

check(
  263,
  "respawn: comuns 45 s e Grakk 10 min nas Covas; comuns 70 s e Golem Ancião 20 min na Forja (offline e no núcleo do servidor)",
  (a, d) =>
    godAndHome(d, async () => {
      const { g } = d;
      for (const { key, common, boss, types } of RETURNS) {
        const def = MASMORRAS[key];
        const zones = masmorraSpawns().filter(({ region }) => region === key);
        a.gt(zones.length, 4, `${def.name}: zonas`);
        const due = (type: string): number => (type === def.boss ? boss : common);
        a.ok(
          zones.every(({ type, respawn, red }) => respawn === due(type) && red === false),
          `${def.name}: tempos das zonas`,
        );
        await g.travel(key);
        const { entry, boss: hall } = MASMORRA_POINTS[key];
        for (const type of types) {
          const one = g.creatures.find((creature) => creature.type === type && creature.zone?.region === key);
          a.ok(one, type);
          if (!one) continue;
          if (!one.alive) one.spawn();
          const now = nowSeconds();
          one.die(g.me);
          a.near(one.respawnAt - now, due(type), 1, `${type} volta em ${due(type)} s`);
          for (const body of g.corpses.filter((corpse) => corpse.c === one || corpse.masm === key))
            g.removeCorpse(body);
          Object.assign(one, { corpse: null, respawnAt: now - 1, deadT: 10 });
          const far = groundDist(entry, one.home) > groundDist(hall, one.home) ? entry : hall;
          d.tp(far.x, far.z);
          d.step(0.2);
          a.ok(one.alive && masmorraWalkable(one.pos.x, one.pos.z), `${type} de volta, em piso`);
        }
      }
      bossOnServer(a, "covas", "grakk", 600);
    }),
);
