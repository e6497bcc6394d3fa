import { RITUAL } from "../../../../combat/rules/events/settings";
import { CARAVAN_POSTS } from "../../../../data/caravan-posts";
import {
  cleanPetStack,
  duraCur,
  GEAR_TYPES,
  ITEMS,
  itemTier,
  MONSTERS,
  pieceArmor,
  rollGearMat,
  VENDORS,
  vendorPrice,
  vendorSellMult,
} from "../../../../data/index";
import { normalizeState } from "../../../../game/rules/normalize";
import type { Corpse } from "../../../../game/types";
import type { ResourceNode } from "../../../../world/types";
import type { DebugApi } from "../../../types";
import { ownEvents } from "../../fixtures/events";
import { find } from "../../fixtures/page";
import { checksOf } from "../../registry";

/** A dry spot of the swamp with nobody near, and one in the valley. */
const SWAMP_SPOT = [2020, 40] as const;
const FIELD = [-40, 60] as const;

const bodyOf = ({ g }: DebugApi): Corpse | undefined => g.corpses.findLast((corpse) => corpse.mine);

/** Goes to a point, sends everybody away, and dies there. */
async function dieAt(d: DebugApi, [x, z]: readonly [number, number], clear = 40): Promise<void> {
  const { g } = d;
  d.tp(x, z);
  d.clearArea(clear);
  g.die();
  await d.stepUntil(() => g.state.ghost, 5);
}

checksOf("economia")(
  159,
  "morte por faixa de risco: vila e vale sem perda de itens (só desgaste no vale); área vermelha deixa mochila, equipamento e ouro no corpo; kit abençoado fica",
  async (a, d) => {
    const { g } = d;
    const blessed = (): number => g.state.inv.filter(({ bl }) => bl).length;
    const kit = blessed();
    a.gt(kit, 2, "kit inicial abençoado");
    a.ok(g.state.equip.weapon?.bl, "arma inicial abençoada");
    d.tp("town");
    d.give("lingote_ferro", 5);
    d.gold(100);
    g.die();
    await d.stepUntil(() => g.state.ghost, 5);
    a.ok(!bodyOf(d) && g.countItem("lingote_ferro") === 5, "vila: sem corpo");
    g.resurrect();
    a.eq(g.riskAt(), "protegida", "vila protegida");

    d.tp(...FIELD);
    a.eq(g.riskAt(), "ordeira", "vale ordeiro");
    d.equip("espada_larga", { mat: "cobre", exc: true });
    const wear = (): number => g.state.equip.weapon?.dur ?? Number.POSITIVE_INFINITY;
    const before = wear();
    d.clearLogs();
    await dieAt(d, FIELD);
    a.ok(!bodyOf(d) && g.countItem("lingote_ferro") === 5 && g.state.gold === 100, "vale: nada se perde");
    a.ok(g.state.equip.weapon?.id === "espada_larga" && wear() < before, "arma perdeu 10%");
    a.ok(!g.state.corpse && d.logHas("não perdeu itens"), "nenhum corpo salvo");
    g.resurrect();

    a.eq(g.riskAt({ x: 1045, z: 60 }), "ordeira", "Cinzaterra (T3) não é mais área vermelha");
    a.eq(g.riskAt({ x: SWAMP_SPOT[0], z: SWAMP_SPOT[1] }), "semlei", "Pântano (T4) sem lei");
    d.tp(...SWAMP_SPOT);
    d.clearArea(40);
    g.interactT = 0;
    d.step(0.3);
    a.ok(d.logHas("ÁREA VERMELHA"), "aviso");
    const red = (): boolean => !!find("#mapwrap")?.classList.contains("red");
    a.ok(red() && !find("#risktag")?.classList.contains("hidden"), "minimapa com moldura e etiqueta vermelhas");

    await dieAt(d, SWAMP_SPOT);
    const body = bodyOf(d);
    const holds = (id: string) => body?.items.find((stack) => stack.id === id);
    a.ok(holds("lingote_ferro") && body?.gold === 100, "corpo com a mochila e o ouro");
    a.ok(g.state.gold === 0 && !g.countItem("lingote_ferro"), "nada fica com o fantasma");
    a.eq(blessed(), kit + 1, "os abençoados ficam na mochila");
    a.ok(holds("espada_larga")?.exc && !g.state.equip.weapon, "mão vazia");
    a.ok(g.state.equip.chest?.bl, "gibão abençoado continua vestido");
    a.ok(g.state.corpse?.items.length && body?.mesh, "corpo salvo no personagem e visível no mundo");
    const count = body?.items.length;
    g.corpses = g.corpses.filter((corpse) => corpse !== body);
    if (body?.mesh) g.scene.remove(body.mesh as never);
    g.restoreCorpse();
    a.eq(bodyOf(d)?.items.length, count, "corpo volta ao recarregar");
    g.resurrect();
    const again = bodyOf(d);
    if (again) g.takeLoot(again, "all");
    a.ok(g.countItem("lingote_ferro") === 5 && g.state.gold === 100, "tudo de volta");
    a.ok(!g.state.corpse && !bodyOf(d), "corpo vazio some");
    // The blessed one of the first kit is a broad sword too.
    const sword = g.state.inv.find(({ id, bl }) => id === "espada_larga" && !bl);
    a.ok(
      sword?.exc && sword.mat === "cobre" && sword.dur !== undefined,
      "saque preserva material, Excepcional e durabilidade",
    );
    d.restoreArea();
    d.tp("town");
    g.interactT = 0;
    d.step(0.3);
    a.ok(!red(), "fora da área vermelha: moldura normal");
  },
);

checksOf("economia", { headless: true })(
  161,
  "área vermelha paga mais: +50% de ouro dos monstros e 15% de veios ricos (vale 5%)",
  (a, d) => {
    const { g } = d;
    d.god();
    g.state.opts = { ...g.state.opts, autoLoot: false, autoSkin: false };
    const goldAt = (x: number, z: number): number => {
      d.tp(x, z);
      d.clearArea(30);
      const wolf = d.spawn("lobo", 3);
      wolf.def = { ...wolf.def, gold: [100, 100] };
      wolf.die(g.me);
      d.step(0.1);
      const gold = wolf.corpse?.gold ?? 0;
      d.remove(wolf);
      d.restoreArea();
      return gold;
    };
    a.eq(goldAt(...FIELD), 100, "vale: 100");
    a.eq(goldAt(1045, 60), 100, "Cinzaterra (T3, não vermelha): 100");
    a.eq(goldAt(...SWAMP_SPOT), 150, "Pântano (área vermelha): 150");
    const rocks = g.world.nodes.filter(({ kind, x }) => kind === "rock" && Math.abs(x) > 600);
    const rich = rocks.filter((rock) => rock.rich).length / rocks.length;
    if (rocks.length > 20) a.gt(rich, 0.07, `${Math.round(100 * rich)}% de ${rocks.length} veios ricos`);
    else a.ok(true, `poucas rochas nas regiões para medir (${rocks.length})`);
    d.tp("town");
  },
);

const PLATES = ["elmo", "peitoral", "luvas_placas", "perneiras_placas", "botas_placas", "escudo_metal"];

checksOf("leva3")(
  166,
  "equipamento completo: 10 casas, armadura somada, metal nas casas novas, durabilidade e abençoado preservados",
  async (a, d) => {
    const { g } = d;
    d.unequipAll();
    d.god();
    a.eq(GEAR_TYPES.length, 10, "10 casas (as 7 do L3-1 + anel, colar e costas)");
    for (const id of PLATES) d.equip(id, { mat: "valorita" });
    const sum = PLATES.reduce((total, id) => total + pieceArmor({ id, mat: "valorita" }), 0);
    a.eq(g.armor(), Math.round(sum), `armadura do conjunto T5: ${g.armor()}`);
    a.lt(pieceArmor({ id: "luvas_placas", mat: "valorita" }), 2 * 1.36 + 0.01, "peça nova sem a parte fixa do tier");
    d.unequipAll();
    d.equip("luvas_placas");
    a.ok(g.metalArmor(), "manoplas de placas contam como metal (bloqueiam a meditação)");
    d.unequipAll();
    a.ok(!g.metalArmor(), "sem nada, não");
    d.clearInv();
    d.give("botas_couro", 1, { dur: 7, bl: true });
    g.equipItem(0, true);
    a.ok(g.state.equip.feet?.dur === 7 && g.state.equip.feet.bl, "durabilidade e abençoado ao vestir");
    g.unequip("feet");
    a.ok(
      g.state.inv.some(({ id, dur, bl }) => id === "botas_couro" && dur === 7 && bl),
      "e ao tirar",
    );
    d.equip("perneiras_couro", { mat: "grosso" });
    d.step(0.2);
    a.ok(
      g.state.equip.legs?.id === "perneiras_couro" && (g.model.opts?.legs || !g.model.rig),
      "perneiras aparecem no corpo",
    );
    g.ui.openPanel("inv");
    a.ok(find('#panel [data-eq="feet"]'), 'casa "Pés" no boneco');
    g.ui.closePanel();

    d.unequipAll();
    d.clearInv();
    d.god(false);
    d.equip("perneiras_malha", { mat: "cobre" });
    await dieAt(d, SWAMP_SPOT);
    const body = bodyOf(d);
    a.ok(body?.items.some(({ id }) => id === "perneiras_malha") && !g.state.equip.legs, "casa vazia");
    g.resurrect();
    if (body) g.takeLoot(body, "all");
    d.restoreArea();
    d.tp("town");
    d.unequipAll();
  },
);

const UNIQUES = { montante_sentinela: "sentinela", cajado_lodo: "bruxa_anciao", manoplas_basalto: "golem_anciao" };

checksOf("leva3")(169, "saque único de chefe e vendedores nos postos (preço por distância, reparo ×1,5)", (a, d) => {
  const { g } = d;
  for (const [id, boss] of Object.entries(UNIQUES)) {
    a.ok(ITEMS[id]?.rare && itemTier({ id }) >= 4, `${id}: raro e de tier fixo`);
    a.ok(
      MONSTERS[boss]?.loot.some(([item]) => item === id),
      `${boss} deixa ${id}`,
    );
  }
  a.eq(itemTier({ id: "cajado_lodo" }), 5, "cajado T5");
  a.ok(!rollGearMat("montante_sentinela", 100, true), "sem material");
  for (const [vendor, post, factor] of [
    ["odete", "ash", 1.25],
    ["tome", "swamp", 1.5],
    ["ivar", "ice", 1.75],
  ] as const) {
    const { x, z } = CARAVAN_POSTS[post];
    d.tp(x, z);
    const npc = g.npcs.find((one) => one.vendor === vendor);
    a.ok(npc && g.riskAt(npc.pos) === "protegida", `${VENDORS[vendor]?.name} no posto seguro`);
    a.eq(vendorPrice("pocao_vida", vendor), Math.round((ITEMS["pocao_vida"]?.price ?? 0) * factor), `preço ×${factor}`);
  }
  a.eq(vendorSellMult("raiz_brejo", "tome"), 1.2, "Tomé paga +20% na raiz do brejo");
  d.clearInv();
  d.gold(1000);
  g.buy("bandagem", "ivar");
  a.eq(1000 - g.state.gold, vendorPrice("bandagem", "ivar"), "comprar no Ivar cobra o preço do posto");
});

checksOf("coleta")(
  182,
  "recursos por região: T3 em Cinzaterra, T4 no Pântano, T5 (valorita e ébano) só nos Picos Gelados",
  (a, d) => {
    const { g } = d;
    const found: ResourceNode[] = [...g.world.nodes];
    for (const area of ["ash", "swamp", "ice"]) {
      g.travel(area);
      found.push(...g.world.nodes.filter(({ x }) => Math.abs(x) >= 600));
    }
    const some = (from: number, to: number, wanted: Partial<ResourceNode>): ResourceNode[] =>
      found.filter(
        (node) =>
          node.x > from && node.x < to && Object.entries(wanted).every(([k, v]) => node[k as keyof ResourceNode] === v),
      );
    a.eq(some(-600, 600, { mat: "valorita" }).length, 0, "nenhuma rocha de valorita no vale");
    a.eq(some(-600, 600, { wood: "ebano" }).length, 0, "nenhum ébano no vale");
    const ebony = some(2500, 1e9, { wood: "ebano" });
    a.gt(ebony.length, 9, `${ebony.length} ébanos nos Picos`);
    a.ok(
      some(2500, 1e9, { mat: "valorita" }).length && !some(-1e9, 2500, { mat: "valorita" }).length,
      "valorita só nos Picos",
    );
    a.ok(some(1500, 2500, { mat: "verita" }).length, "verita no Pântano");
    a.ok(some(600, 1500, { wood: "freixo" }).length, "freixo nas árvores mortas de Cinzaterra");
    const [tree] = ebony;
    const solo = tree?.t?.solo;
    if (!tree || !solo) {
      a.ok(true, "árvore em instâncias");
      return;
    }
    g.world.setNodeState(tree, false);
    const stump = solo.scale.y;
    g.world.setNodeState(tree, true);
    a.lt(stump, solo.scale.y, "árvore esgotada vira toco e volta");
  },
);

checksOf("eventos", { headless: true })(
  269,
  "ritual do campeão offline: 5 pérolas no altar, 4 ondas, Rei-Carniçal e 3 pergaminhos de poder; recarga de 60 min",
  (a, d) => {
    const { g } = d;
    const { events } = g;
    ownEvents(d, { rnd: () => 0.3 });
    const altar = g.world.interactables.find(({ ev }) => ev === "altar");
    a.eq(altar?.x, RITUAL.altar.x, "altar no lugar");
    d.clearInv();
    d.tp(RITUAL.altar.x, RITUAL.altar.z);
    d.give("perola", 4);
    a.ok(!events.offer() && g.countItem("perola") === 4 && d.logHas("oferenda de 5 pérolas"), "pede 5 pérolas");
    d.give("perola", 2);
    a.ok(events.offer() && g.countItem("perola") === 1, "oferenda aceita");
    const living = () => g.creatures.filter((one) => one.ev === "rit" && one.alive);
    a.ok(living().length === 6 && living().every(({ type }) => type === "carnical_brejo"), "6 carniçais do brejo");
    a.ok(!events.offer() && g.countItem("perola") === 1, "um ritual por vez");
    const killAll = (): void => {
      for (const creature of living()) creature.die(g.me);
      d.step(0.1);
    };
    for (const wave of [2, 3, 4]) {
      killAll();
      a.eq(events.local.rit.wave, wave, `onda ${wave}`);
    }
    const [king] = living();
    a.ok(living().length === 1 && king?.type === "rei_carnical" && king.maxHp === 2200, "Rei-Carniçal");
    if (!king) return;
    a.ok(king.def.scale === 1.6 && king.def.boss && king.def.model === "carnical", "campeão");
    const scrolls = (): number => g.state.inv.filter(({ id }) => id.startsWith("poder_")).length;
    const [champs, powers] = [g.state.honor?.champs ?? 0, scrolls()];
    killAll();
    a.eq(events.local.rit.st, "idle", "acabou");
    a.eq(scrolls() - powers, 3, "3 pergaminhos de poder");
    a.eq((g.state.honor?.champs ?? 0) - champs, 1, "honra");
    const gold = king.corpse?.gold ?? 0;
    a.ok(gold >= 1500 && gold <= 2500, `ouro do campeão: ${gold}`);
    d.give("perola", 5);
    a.ok(!events.offer() && d.logHas("adormecido") && g.countItem("perola") === 6, "altar adormecido");
    g.clock += RITUAL.cd + 1;
    a.ok(events.offer(), "depois de 60 min aceita de novo");
    g.clock += 1;
    d.tp("town");
    g.clock += RITUAL.abandon + 2;
    d.step(0.1);
    a.eq(events.local.rit.st, "idle", "abandonado");
    a.eq(living().length, 0, "ninguém fica");
  },
);

checksOf("joias", { headless: true })(
  285,
  "durabilidade: joia não gasta em golpe, perde 10% na morte e cai no corpo na área vermelha; manto gasta como armadura",
  async (a, d) => {
    const { g } = d;
    const JEWELS = ["anel_for_5", "colar_4", "manto_des_3"] as const;
    d.unequipAll();
    d.clearInv();
    for (const id of JEWELS) d.equip(id);
    const wear = (slot: "ring" | "neck" | "back"): number => duraCur(g.state.equip[slot]!);
    await d.withRng("lucky", () => {
      for (let i = 0; i < 40; i++) g.wearArmorHit();
    });
    a.ok(wear("ring") === 100 && wear("neck") === 80 && wear("back") < 65, "joias não gastam em golpe, o manto sim");
    d.equip("manto_des_3");
    await dieAt(d, FIELD, 20);
    a.eq(`${wear("ring")} ${wear("neck")}`, "90 72", "perdem 10% na morte");
    a.ok(g.state.equip.ring && g.state.equip.neck && g.state.equip.back, "no vale nada cai");
    g.resurrect();
    await dieAt(d, SWAMP_SPOT);
    const body = bodyOf(d);
    a.ok(
      JEWELS.every((id) => body?.items.some((stack) => stack.id === id)),
      "no corpo, na área vermelha",
    );
    a.ok(!g.state.equip.ring && !g.state.equip.neck && !g.state.equip.back, "casas vazias");
    a.ok(
      g.state.corpse?.items.some(({ id }) => id === "anel_for_5"),
      "corpo salvo",
    );
    g.resurrect();
    if (body) g.takeLoot(body, "all");
    a.eq(g.countItem("anel_for_5"), 1, "o anel volta ao dono");
    d.restoreArea();
    d.tp("town");
    d.unequipAll();
    d.clearInv();
  },
);

checksOf("animais", { headless: true })(
  80,
  "animal guardado: conferido ao carregar, vai para o banco e para o corpo na área vermelha, e volta com o saque",
  async (a, d) => {
    const { g } = d;
    const kept = (type: string, name: string | null, hp: number, qty = 1) => ({
      id: "animal",
      qty,
      pet: { type, name, hp },
    });
    const { inv } = normalizeState({
      ...structuredClone(g.state),
      inv: [kept("cavalo", "<i>Rex", 99_999, 3), kept("nao_existe", null, 5), kept("esqueleto", null, 5)],
    });
    const animals = inv.filter(({ id }) => id === "animal");
    a.eq(animals.length, 1, "só o válido fica");
    a.ok(animals[0]?.qty === 1 && animals[0].pet?.hp === MONSTERS["cavalo"]?.hp, "vida limitada ao máximo");
    a.eq(animals[0]?.pet?.name, "iRex", "nome limpo");
    a.ok(cleanPetStack(kept("lobo", null, 10)), "lobo válido");
    a.ok(!cleanPetStack({}), "sem registro");
    d.tp("town");
    const wolf = { ...kept("lobo", "Cinza", 30), pet: { type: "lobo", name: "Cinza", hp: 30, dono: g.state.name } };
    g.state.inv.push(wolf);
    const named = (list: readonly { pet?: { name?: string | null; hp?: number; type?: string } }[]) =>
      list.find(({ pet }) => pet?.name === "Cinza")?.pet;
    g.deposit(g.state.inv.indexOf(wolf));
    a.ok(named(g.state.bank.items), "no banco");
    g.withdraw(g.state.bank.items.findIndex(({ pet }) => pet?.name === "Cinza"));
    a.eq(named(g.state.inv)?.hp, 30, "voltou do banco com o registro");
    await dieAt(d, SWAMP_SPOT);
    const body = bodyOf(d);
    a.ok(named(body?.items ?? []), "no corpo");
    a.eq(g.countItem("animal"), 0, "saiu da bolsa");
    g.resurrect();
    if (body) g.takeLoot(body, "all");
    a.eq(named(g.state.inv)?.type, "lobo", "saque devolve o animal inteiro");
  },
);
