/** The dungeon under the Ermo: its way in and out, and the wyrm in its last hall. */
import type { Mesh, MeshBasicMaterial, Object3D } from "three";
import { nowSeconds } from "../../../../base/clock";
import { groundDist } from "../../../../base/distance";
import type { Creature } from "../../../../combat/types";
import { MONSTERS } from "../../../../data/index";
import type { Corpse } from "../../../../game/types";
import {
  MASMORRA_ENTRANCES,
  MASMORRA_POINTS,
  MASMORRAS,
  masmorraFront,
  masmorraWalkable,
} from "../../../../world/terrain/dungeons/levels";
import type { DebugApi, ValidationAssert } from "../../../types";
import { criaturasDaRegiao } from "../../fixtures/areas";
import { bossOnServer, dungeonRoster, grupoDaArea, insideDungeon } from "../../fixtures/dungeons";
import { find, panelText } from "../../fixtures/page";
import { endInValley, lookAround, offered, semEmoji } from "../../fixtures/region";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("ermo");

const DEF = MASMORRAS.sepulcro;
const BOSS = "wyrm_geada";
const DOWN = "Descer ao Sepulcro de Geada";
const RETURN_S = { boss: 1800, common: 120 };
const { boss: hall, chest: chestSpot } = MASMORRA_POINTS.sepulcro;

const within = (a: ValidationAssert, value: number, low: number, high: number, label: string): void =>
  a.ok(value >= low && value <= high, `${label}: ${value}`);

check(
  394,
  "Sepulcro de Geada: entrada com aviso de tier (Descer e Voltar), área própria vermelha, penumbra azul sem tocha, cristais que brilham, nevasca, santuário e saída ao Ermo",
  async (a, d) => {
    const { g } = d;
    const { world } = g;
    const front = masmorraFront("sepulcro");
    d.god();
    d.unequipAll();
    endInValley(d);
    onEnd(() => {
      d.unequipAll();
      d.time(0.5);
    });
    await g.travel("ermo");
    d.tp(front.x, front.z);
    d.clearArea(20);
    const gate = offered(d, DOWN);
    a.lt(gate ? groundDist(gate, MASMORRA_ENTRANCES.sepulcro) : 99, 4, "boca do Sepulcro");
    a.eq(lookAround(d), DOWN, "quem sai do Sepulcro já vê a boca");
    if (!gate) return;
    gate.act(g);
    const text = panelText();
    a.eq(g.ui.panelMode, "masmorra", "janela de entrada");
    a.ok(text.includes("Sepulcro de Geada · T5 · área vermelha") && semEmoji(text), `aviso: ${text}`);
    a.eq(`${find("#msdown")?.textContent} ${find("#msno")?.textContent}`, "Descer Voltar", "botões");
    find("#msno")?.click();
    a.ok(!g.ui.panelMode && world.areaAt(g.pos.x, g.pos.z) === "ermo", "Voltar fica no Ermo");

    gate.act(g);
    find("#msdown")?.click();
    await g.crossing;
    a.ok(insideDungeon(DEF, g.pos) && masmorraWalkable(g.pos.x, g.pos.z), "chegou em piso do Sepulcro");
    a.eq(d.areas().join(), "sepulcro", "só ele montado");
    a.eq(world.areaAt(g.pos.x, g.pos.z), "sepulcro", "lugar");
    d.step(0.3);
    a.eq(g.riskAt(), "semlei", "vermelho também por dentro");
    a.eq(world.mapFor(g.pos.x)?.key, "sepulcro", "mapa");

    const read = () => {
      g.updateSky(0.05);
      const { far } = g.scene.fog as { far: number };
      return { hemi: g.hemi.intensity, far, back: (g.scene.background as { getHex(): number }).getHex() };
    };
    d.time(0.5);
    const noon = read();
    d.time(0.95);
    a.near(read().hemi, noon.hemi, 0.01, "noite lá fora: a mesma luz dentro");
    d.time(0.5);
    within(a, noon.far, 30, 50, "névoa da nevasca");
    const [red, blue] = [noon.back >> 16, noon.back & 0xff];
    a.ok(blue > 1.3 * red && noon.back < 0x303030, `penumbra azul: ${noon.back.toString(16)}`);
    a.gt(noon.hemi, 1.2, "anda-se sem tocha");
    d.give("tocha");
    d.equip("tocha");
    a.gt(read().far, noon.far + 8, "a tocha afasta a névoa");
    d.unequipAll();

    const crystals = (world.masmLights ?? []).filter(({ userData }) => userData.area === "sepulcro");
    a.gt(crystals.length, 5, `${crystals.length} cristais`);
    a.ok(
      crystals.every((light) => world.lightPool?.sources.includes(light) ?? true),
      "fontes de luz",
    );
    const first = crystals[0]?.position;
    if (first) d.tp(first.x - 1, first.z);
    d.step(0.3);
    world.update(0.05, 1);
    a.ok(
      crystals.some(({ intensity }) => intensity > 1),
      "cristais acesos perto do jogador",
    );
    a.ok(world.ermoSnow?.parent && world.ermoSnow.visible, "nevasca");
    let clear = false;
    grupoDaArea(g, "sepulcro")?.traverse((part: Object3D) => {
      const { transparent, opacity } = ((part as Mesh).material ?? {}) as Partial<MeshBasicMaterial>;
      clear ||= !!transparent && (opacity ?? 1) < 0.8;
    });
    a.ok(clear, "gelo translúcido nas paredes");
    a.ok(
      world.stations.some((one) => one.id === "santuario" && insideDungeon(DEF, one)),
      "santuário",
    );

    const exit = offered(d, DEF.exitLabel);
    a.ok(exit, "saída");
    if (!exit) return;
    d.tp(exit.x + 0.6, exit.z + 0.8);
    a.eq(lookAround(d), DEF.exitLabel, "ação da saída");
    exit.act(g);
    await g.crossing;
    a.lt(groundDist(g.pos, front), 0.5, "volta à boca");
    a.eq(d.areas().join(), "ermo", "de volta ao Ermo");
  },
);

/** It breathes at the player, who steps away or not; answers what he lost. */
async function breathe(d: DebugApi, wyrm: Creature, stay: boolean): Promise<number> {
  const { g } = d;
  g.state.hp = g.maxHp;
  wyrm.target = { alive: true, pos: g.pos.clone() } as Creature["target"];
  wyrm.breathAttack();
  wyrm.target = null;
  if (stay) await d.stepUntil(() => g.state.hp < g.maxHp, 3);
  else {
    d.tp(wyrm.pos.x - 6, wyrm.pos.z + 9);
    d.step(2.5);
  }
  return g.maxHp - g.state.hp;
}

/** What it leaves in its body and in the hall's chest. */
async function spoils(a: ValidationAssert, d: DebugApi, wyrm: Creature, mode: "lucky" | "unlucky"): Promise<void> {
  const { g } = d;
  const ids = ({ items }: Corpse): string[] => items.map(({ id }) => id);
  if (!wyrm.alive) wyrm.spawn();
  for (const corpse of g.corpses.filter((one) => one.masm === DEF.key || one.c === wyrm)) g.removeCorpse(corpse);
  d.tp(hall.x - 3, hall.z);
  await d.withRng(mode, () => wyrm.die(g.me));
  const body = g.corpses.find((one) => one.c === wyrm);
  const chest = g.corpses.find((one) => one.type === "chest" && one.masm === DEF.key);
  a.ok(body && chest, "corpo e baú");
  if (!body || !chest) return;
  a.eq(g.riskAt(wyrm.pos), "semlei", "o Wyrm cai em área vermelha");
  within(a, body.gold, 1799, 3301, "ouro do Wyrm, com os 50% da área vermelha");
  const found = ids(body);
  if (mode === "lucky") {
    for (const id of ["amago_valorita", "lingote_valorita", "couro_draconico", "mapa_5"])
      a.ok(found.includes(id), `com sorte: ${id}`);
    a.ok(
      found.some((id) => id.startsWith("perg_")),
      "e um pergaminho",
    );
  } else a.ok(!found.some((id) => id.startsWith("amago_")), "sem sorte: nenhum âmago");
  a.lt(groundDist(chest, chestSpot), 0.1, "baú no lugar");
  within(a, chest.gold, 1200, 2200, "ouro do baú");
  a.ok(ids(chest).includes("lingote_valorita"), "valorita no baú");
  g.removeCorpse(chest);
  g.removeCorpse(body);
  wyrm.corpse = null;
}

check(
  395,
  "Wyrm de Geada: no salão do fundo, sopro de gelo em área que fere quem está perto, saque com Valorita e o baú final; volta em 30 min (offline e no servidor); comuns em 2 min",
  async (a, d) => {
    const { g } = d;
    d.god();
    endInValley(d);
    onEnd(() => {
      g.state.hp = g.maxHp;
    });
    await g.travel("sepulcro");
    d.step(0.2);
    const living = criaturasDaRegiao(g, "sepulcro");
    for (const type of [...dungeonRoster(DEF), BOSS])
      a.ok(
        living.some((one) => one.type === type),
        `vive ali: ${type}`,
      );
    a.ok(
      living.length <= 50 && living.every(({ home }) => masmorraWalkable(home.x, home.z)),
      `${living.length} criaturas, em piso`,
    );
    const wyrm = living.find(({ type }) => type === BOSS);
    if (!wyrm) return;
    a.lt(groundDist(wyrm.home, hall), 4, "no salão do fundo");
    a.near(wyrm.def.scale ?? 1, 1.5 * (MONSTERS["dragao_branco"]?.scale ?? 1), 0.01, "1,5 vez o Dragão Branco");

    d.tp(wyrm.pos.x - 6, wyrm.pos.z);
    d.clearArea(8);
    Object.assign(wyrm, { state: "idle", target: null });
    d.god(false);
    const lost = await breathe(d, wyrm, true);
    a.gt(wyrm.breathCD, 8, "sopro em recarga");
    within(a, lost, 10.01, wyrm.def.breath?.dmg[1] ?? 0, "o sopro fere quem está perto");
    d.tp(wyrm.pos.x - 6, wyrm.pos.z);
    a.lt(await breathe(d, wyrm, false), 1.01, "quem sai do círculo não apanha");
    d.god();
    wyrm.target = null;
    wyrm.spawn();
    d.step(0.1);

    for (const mode of ["lucky", "unlucky"] as const) await spoils(a, d, wyrm, mode);
    for (const [type, seconds] of [
      [BOSS, RETURN_S.boss],
      ["ieti", RETURN_S.common],
    ] as const) {
      const one = g.creatures.find((creature) => creature.type === type && creature.zone?.region === "sepulcro");
      a.ok(one, type);
      if (!one) continue;
      if (!one.alive) one.spawn();
      const now = nowSeconds();
      one.die(g.me);
      a.near(one.respawnAt - now, seconds, 1, `${type} volta em ${seconds / 60} min`);
      for (const corpse of g.corpses.filter((body) => body.c === one || body.masm === DEF.key)) g.removeCorpse(corpse);
      one.corpse = null;
      one.spawn();
    }
    bossOnServer(a, "sepulcro", BOSS, RETURN_S.boss);
  },
);
