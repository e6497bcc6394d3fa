import type { Creature } from "../../../../combat/types";
import {
  ITEMS,
  itemTier,
  MONSTERS,
  QUEST_DELIVER_ITEMS,
  QUEST_MAX_ACTIVE,
  QUEST_REFRESH,
  QUESTS,
  questDanger,
  questTierOf,
  RECIPES,
  ROMAN,
  TEMPLATES,
  VENDORS,
  vendorPrice,
} from "../../../../data/index";
import { normalizeState } from "../../../../game/rules/normalize";
import type { DebugApi } from "../../../types";
import { stored } from "../../fixtures/copy";
import { openField } from "../../fixtures/field";
import { find, findAll, wholeHud } from "../../fixtures/page";
import { checksOf } from "../../registry";

const check = checksOf("missoes");
const rule = checksOf("missoes", { headless: true });

/** What Maura offers, with no contract running. */
const offer = ({ g }: DebugApi, ...offers: string[]): void => void Object.assign(g.quests(), { active: [], offers });

rule(
  170,
  "encomendas de artesão: só itens criados por jogador, do tier mínimo; o item entregue sai do jogo",
  (a, d) => {
    const { g } = d;
    d.clearInv();
    offer(d, "enc_cotas");
    a.ok(g.acceptQuest("enc_cotas"), "aceita a encomenda de cotas T2+");
    const mail = (mat: string | null, by: string | null, exc = false): void =>
      void d.give("cota_malha", 1, { ...(mat && { mat }), ...(by && { by }), ...(exc && { exc }) });
    const progress = () => g.questProgress(g.quests().active[0]!);
    mail("cobre", null);
    mail("bronze", "Outro");
    mail(null, "Eu");
    a.eq(progress(), 1, "conta só a cota criada (by) de cobre ou melhor (a comprada e a de ferro não)");
    mail("cobre", "Eu");
    mail("verita", "Eu", true);
    a.eq(progress(), 3, "três prontas");
    const { gold } = g.state;
    a.ok(g.turnInQuest("enc_cotas"), "entregue");
    a.eq(g.state.gold - gold, QUESTS.enc_cotas?.gold, "paga o ouro do contrato");
    const left = g.state.inv.filter(({ id }) => id === "cota_malha");
    a.eq(left.length, 2, "saíram 3 cotas; ficaram a comprada e a de ferro");
    a.ok(left.some((one) => itemTier(one) === 1) && left.some(({ by }) => !by), "a comprada e a de ferro");
    a.gt(QUESTS.enc_machado?.gold ?? 0, QUESTS.enc_cotas?.gold ?? 0, "tier maior paga mais");
    d.skills(0);
    g.state.fame = 0;
    d.skill("ferraria", 100);
    a.eq(g.questTier("craft"), 4, "ferraria 100: encomendas até T4");
    a.eq(g.questTier("kill"), 1, "caça segue pelo combate");
    const seen = new Set<string>();
    for (let i = 0; i < 40; i++) {
      g.quests().active = [];
      for (const id of g.refreshQuestOffers()) if (QUESTS[id]?.kind === "craft") seen.add(id);
    }
    a.ok(seen.has("enc_peito") || seen.has("enc_machado"), `ofertas de encomenda T3/T4 aparecem: ${[...seen]}`);
  },
);

rule(211, "dados: contratos com alvos/itens válidos e recompensas", (a) => {
  for (const [id, quest] of Object.entries(QUESTS)) {
    a.ok(quest.name && quest.desc, `${id}: texto`);
    a.ok(quest.tier >= 1 && quest.tier <= 5, `${id}: tier`);
    a.gt(quest.n, 0, `${id}: quantidade`);
    a.gt(quest.gold, 0, `${id}: ouro`);
    if (quest.kind === "kill") {
      a.ok(quest.targets?.length, `${id}: alvos`);
      for (const target of quest.targets ?? []) a.ok(MONSTERS[target], `${id}: alvo ${target}`);
    } else {
      a.ok(quest.kind === "deliver" || quest.kind === "craft", `${id}: tipo`);
      a.ok(ITEMS[quest.item_id ?? ""], `${id}: item`);
    }
    if (quest.kind === "craft") {
      a.ok((quest.mt ?? 0) >= 1 && (quest.mt ?? 0) <= 5, `${id}: material`);
      a.ok(
        RECIPES.some((recipe) => recipe.out[0] === quest.item_id),
        `${id}: encomenda de item criável`,
      );
    }
    const reward = quest.item && [quest.item].flat()[0];
    if (reward) a.ok(ITEMS[String(reward)], `${id}: recompensa ${reward}`);
  }
  const easy = (kind: string) => Object.values(QUESTS).some((quest) => quest.tier === 1 && quest.kind === kind);
  a.ok(easy("kill") && easy("deliver"), "iniciante tem caça e entrega");
});

check(212, "Intendente Maura fica na vila e abre o painel de contratos", (a, d) => {
  const { g } = d;
  const maura = g.npcs.find(({ name }) => name === "Intendente Maura");
  a.ok(maura, "NPC existe");
  a.eq(maura?.vendor, "quests", "atende contratos");
  d.tp(maura!.pos.x + 1.2, maura!.pos.z + 1.2);
  a.ok(g.inTown(), "dentro da vila");
  a.eq(d.interact()?.kind, "quests", 'interação "Contratos"');
  a.eq(g.ui.panelMode, "quests", "painel aberto");
  a.ok(g.quests().offers.length, "ofertas geradas");
  a.ok(find("#panel")?.textContent?.includes("Aceitar"), "botão aceitar");
  const plate = g.labels([]).find(({ name }) => name === "Intendente Maura");
  a.eq(plate?.sub, "Contratos da vila", "placa de nome");
  g.ui.closePanel();
});

rule(213, "caça: aceitar, progresso por abate seu ou do pet, entregar e receber recompensa", (a, d) => {
  const { g } = d;
  openField(d);
  offer(d, "lobos", "toras");
  a.ok(g.acceptQuest("lobos"), "aceito");
  a.eq(g.quests().active.length, 1, "um contrato ativo");
  a.ok(!g.quests().offers.includes("lobos"), "saiu das ofertas");
  const got = () => g.quests().active[0]?.got;
  const kill = (type: string, killer: Creature | typeof g.me = g.me): void =>
    d.spawn(type, 3, { passive: true }).die(killer);
  kill("lobo");
  a.eq(got(), 1, "abate do jogador conta");
  const pet = d.spawn("lobo", 1.5, { owner: "me" });
  g.pets.push(pet);
  kill("lobo", pet);
  a.eq(got(), 2, "abate do pet conta");
  kill("coelho");
  a.eq(got(), 2, "outra criatura não conta");
  kill("lobo", d.spawn("urso_pardo", 6, { passive: true }));
  a.eq(got(), 2, "morto por outra criatura não conta");
  a.ok(!g.turnInQuest("lobos"), "incompleto: recusado");
  a.ok(d.logHas("faltam"), "diz quanto falta");
  for (let i = 0; i < 5; i++) kill("lobo");
  a.eq(got(), 5, "para no total");
  a.ok(d.logHas("concluído"), "aviso de conclusão");
  const { gold, fame, karma } = g.state;
  const { lobos } = QUESTS;
  a.ok(g.turnInQuest("lobos"), "entregue");
  a.eq(g.state.gold - gold, lobos?.gold, "ouro");
  a.eq(g.state.fame - fame, lobos?.fame, "fama");
  a.eq(g.state.karma - karma, lobos?.karma, "karma");
  a.eq(g.quests().active.length, 0, "contrato encerrado");
  a.eq(g.quests().done, 1, "conta concluídos");
});

rule(214, "entrega: exige os itens e consome ao entregar; recompensa em item", (a, d) => {
  const { g } = d;
  openField(d);
  offer(d, "toras", "lich");
  g.removeItem("tora", 999);
  a.ok(g.acceptQuest("toras"), "aceito");
  d.give("tora", 10);
  a.eq(g.questProgress(g.quests().active[0]!), 10, "progresso = itens na mochila");
  a.ok(!g.turnInQuest("toras"), "faltam itens");
  a.eq(g.countItem("tora"), 10, "não consumiu");
  d.give("tora", 20);
  const { gold } = g.state;
  a.ok(g.turnInQuest("toras"), "entregue");
  a.eq(g.countItem("tora"), 5, "consumiu exatamente 25");
  a.eq(g.state.gold - gold, QUESTS.toras?.gold, "ouro");
  a.ok(g.acceptQuest("lich"), "lich aceito");
  d.spawn("lich", 3, { passive: true }).die(g.me);
  const maps = g.countItem("mapa_4");
  a.ok(g.turnInQuest("lich"), "lich entregue");
  a.eq(g.countItem("mapa_4") - maps, 1, "recebeu mapa do tesouro (mestre, T4)");
  a.eq(QUESTS.lich?.tier, 4, "lich é T4");
});

rule(215, "limite de contratos, desistir, nível das ofertas, renovação no tempo e save", (a, d) => {
  const { g } = d;
  const log = g.quests();
  d.skills(0);
  g.state.fame = 0;
  a.eq(g.questTier("kill"), 1, "iniciante: nível 1");
  for (let i = 0; i < 6; i++) {
    const kinds = g.refreshQuestOffers().map((id) => QUESTS[id]);
    a.ok(
      kinds.every((quest) => quest?.tier === 1),
      "só nível 1",
    );
    for (const kind of ["kill", "deliver"])
      a.ok(
        kinds.some((quest) => quest?.kind === kind),
        "caça e entrega",
      );
  }
  g.state.fame = 6000;
  a.eq(g.questTier("kill"), 5, "fama alta: nível 5 (Picos)");
  g.state.fame = 0;
  d.skill("espadas", 100);
  a.eq(g.questTier("kill"), 4, "skill de combate 100: nível 4");
  d.skill("espadas", 125);
  a.eq(g.questTier("kill"), 5, "skill 125: nível 5");

  offer(d, "goblins", "lobos", "toras", "minerio");
  for (const id of ["goblins", "lobos", "toras"]) a.ok(g.acceptQuest(id), `aceita ${id}`);
  a.ok(!g.acceptQuest("minerio"), `máximo ${QUEST_MAX_ACTIVE}`);
  a.ok(!g.acceptQuest("dragao_inexistente"), "contrato inválido");
  g.abandonQuest("lobos");
  a.eq(log.active.length, 2, "desistiu");
  a.ok(g.acceptQuest("minerio"), "vaga liberada");

  log.offers = [];
  log.refreshT = 1;
  d.step(1.5);
  a.ok(log.offers.length, "ofertas renovadas com o tempo");
  a.gt(log.refreshT, QUEST_REFRESH - 5, "novo prazo");
  a.ok(!log.offers.some((id) => log.active.some((entry) => entry.id === id)), "não oferece contrato já ativo");

  log.active[0]!.got = 3;
  const record = stored(g.state) as unknown as { quests?: { active: unknown[] } };
  record.quests?.active.push({ id: "removido" }, null);
  const { quests } = normalizeState(record);
  a.eq(quests.active.length, 3, "save preserva ativos e descarta inválidos");
  a.eq(quests.active[0]?.got, 3, "progresso salvo");
  const { quests: _quests, ...without } = stored(g.state);
  a.ok(Array.isArray(normalizeState(without).quests.active), "save antigo ganha contratos");
});

const COMBAT = ["espadas", "macas", "esgrima", "arquearia", "luta", "magia", "domar"];

rule(
  298,
  "faixa dos contratos: combate 40 só vê T1 (0 em 50 sorteios); T2 com combate 50 ou fama 1.500 (B3)",
  (a, d) => {
    const { g } = d;
    d.skills(0);
    g.state.fame = 0;
    for (const template of Object.keys(TEMPLATES)) {
      d.newChar(template);
      const best = Math.max(...COMBAT.map((id) => g.state.skills[id] ?? 0));
      a.eq(g.questTier("kill"), best >= 50 ? 2 : 1, `${template}: combate ${best}`);
      g.state.tut = { step: 6, n: 0, t: 0 };
      a.eq(`${g.questTier("kill")}${g.questTier("deliver")}`, "11", `${template}: com o guia, só T1`);
    }
    d.newChar("guerreiro");
    for (let i = 0; i < 50; i++) {
      g.quests().active = [];
      const high = g.refreshQuestOffers().filter((id) => (QUESTS[id]?.tier ?? 0) >= 2);
      a.eq(high.length, 0, `combate 40 não vê T2: ${high}`);
    }
    d.skill("espadas", 49.9);
    a.eq(g.questTier("kill"), 1, "combate 49,9: T1");
    d.skill("espadas", 50);
    a.eq(g.questTier("kill"), 2, "combate 50: T2");
    d.skill("espadas", 0);
    g.state.fame = 1500;
    a.eq(g.questTier("kill"), 2, "fama 1.500: T2");
    g.state.fame = 0;
    const tiers = [questTierOf(75), questTierOf(100), questTierOf(125), questTierOf(60, 0, "craft")];
    a.eq(tiers.join(), "3,4,5,3", "faixas de combate e de ofício");
  },
);

/** The vendor who sells an item cheapest. */
function cheapest(item: string): string | undefined {
  const price = (id: string): number => vendorPrice(item, id) ?? Number.POSITIVE_INFINITY;
  return Object.keys(VENDORS)
    .filter((id) => VENDORS[id]?.stock.includes(item))
    .sort((one, other) => price(one) - price(other))[0];
}

rule(299, "contratos de entrega: comprar no mercador e entregar não dá lucro (B2); coletado ou criado vale", (a, d) => {
  const { g } = d;
  const { state } = g;
  const tried: string[] = [];
  for (const [id, quest] of Object.entries(QUESTS)) {
    const item = quest.item_id ?? "";
    const vendor = quest.kind === "deliver" ? cheapest(item) : undefined;
    if (!vendor) continue;
    tried.push(id);
    d.clearInv();
    state.gold = 100_000;
    offer(d, id);
    a.ok(g.acceptQuest(id), `${id}: aceito`);
    for (let i = 0; i < 200 && g.countItem(item) < quest.n; i++) g.buy(item, vendor);
    a.ok(g.countItem(item) >= quest.n, `${id}: comprou ${g.countItem(item)}`);
    const entry = g.quests().active[0]!;
    a.eq(g.questProgress(entry), 0, `${id}: comprado não conta`);
    a.ok(!g.turnInQuest(id), `${id}: recusado`);
    a.ok(d.logHas("comprados de mercador"), `${id}: diz por quê`);
    a.ok(state.gold <= 100_000, `${id}: sem lucro`);
    d.give(item, quest.n);
    a.eq(g.questProgress(entry), quest.n, `${id}: coletado conta`);
    const [gold, count] = [state.gold, g.countItem(item)];
    a.ok(g.turnInQuest(id), `${id}: entregue`);
    a.eq(state.gold - gold, quest.gold, `${id}: ouro`);
    a.eq(count - g.countItem(item), quest.n, `${id}: só os coletados saem`);
  }
  for (const id of ["bandagens", "pocoes", "toras"]) a.ok(tried.includes(id), `${id} testado`);

  d.clearInv();
  state.gold = 1000;
  g.buy("bandagem", "tobias");
  d.give("bandagem", 5);
  const stacks = () => state.inv.filter(({ id }) => id === "bandagem");
  a.eq(stacks().length, 2, "compradas à parte");
  a.eq(g.deliverCount("bandagem"), 5, "só as 5 valem");
  g.deposit(state.inv.findIndex(({ id, loja }) => id === "bandagem" && loja));
  const kept = state.bank.items.findIndex(({ id }) => id === "bandagem");
  a.ok(state.bank.items[kept]?.loja, "o banco guarda a marca");
  g.withdraw(kept);
  a.eq(g.deliverCount("bandagem"), 5, "depois do banco");
  g.sortInv();
  a.eq(g.deliverCount("bandagem"), 5, "depois de organizar");
  a.ok(QUEST_DELIVER_ITEMS.has("bandagem") && !QUEST_DELIVER_ITEMS.has("tecido"), "só itens de contrato levam marca");
  d.clearInv();
  g.buy("tecido", "tobias");
  a.ok(!state.inv.find(({ id }) => id === "tecido")?.loja, "tecido sem marca");
});

check(300, 'cartão do contrato: selo de perigo I–V, "em bando" e onde fica; alfinete no mapa', (a, d) => {
  const { g } = d;
  offer(d, "orcs", "goblins", "troll", "toras");
  d.tp(0, 6);
  g.ui.openPanel("quests");
  const card = (id: string): HTMLElement =>
    findAll("#panel .vrow").find((row) => row.textContent?.includes(QUESTS[id]!.name)) as HTMLElement;
  const part = (id: string, selector: string) => card(id)?.querySelector(selector)?.textContent;
  const text = (id: string): string => card(id)?.textContent ?? "";
  a.eq(part("orcs", ".qtier"), ROMAN[questDanger(QUESTS.orcs!)], "orcs: perigo");
  a.eq(part("orcs", ".qtier"), "II", "orcs: II");
  a.eq(part("orcs", ".qpack"), "em bando", "orcs: em bando");
  a.ok(/Onde: Acampamento Orc, \d+ m a (sudeste|leste|sul)/.test(text("orcs")), `orcs: onde — ${text("orcs")}`);
  a.eq(part("goblins", ".qtier"), "I", "goblins: I");
  a.ok(!part("goblins", ".qpack"), "goblins: sozinhos");
  a.ok(/Onde: .+, \d+ m a [a-z]+/.test(text("goblins")), `goblins: onde — ${text("goblins")}`);
  a.ok(text("troll").includes("outra região"), "troll: outra região");
  a.ok(!part("toras", ".qtier") && text("toras").includes("comprado de mercador não vale"), "toras: entrega");
  const packs = ["mortos", "orcs", "goblins", "lobos"].map((id) => !!QUESTS[id]?.pack);
  a.eq(packs.join(), "true,true,false,false", "bandos");
  g.ui.closePanel();

  a.ok(g.acceptQuest("orcs"), "aceito");
  const pins = wholeHud(d).questPins();
  a.eq(pins.length, 1, "um alfinete");
  g.ui.openPanel("map");
  const canvas = find("#bigmap") as HTMLCanvasElement;
  const on = (v: number): number => ((v / 240 + 1) / 2) * 512;
  const { x, z } = pins[0]!;
  const { data } = canvas.getContext("2d")!.getImageData(Math.round(on(x)) - 4, Math.round(on(z) - 15) - 4, 9, 9);
  const gold = [217, 164, 65];
  let found = false;
  for (let i = 0; i < data.length; i += 4) found ||= gold.every((c, k) => Math.abs(data[i + k]! - c) <= 12);
  a.ok(found, "alfinete no mapa");
  a.ok(find("#panel .ld.pin"), "na legenda");
  g.ui.closePanel();
});
