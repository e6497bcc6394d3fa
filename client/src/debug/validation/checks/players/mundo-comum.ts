import { groundDist } from "../../../../base/distance";
import { CONSIGN } from "../../../../data/consignment";
import { posKey } from "../../../../island/rules/layout";
import type { NetClient } from "../../../../net/types";
import type { DebugApi } from "../../../types";
import { fakeDivivi, meet, saidInChat, sentOf } from "../../fixtures/fake-net";
import { openField } from "../../fixtures/field";
import { find, findAll, panelText, showHud } from "../../fixtures/page";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

/** The world that players share, told by a server that only the check knows. */
const check = checksOf("mundo");

check(
  109,
  "ilha online: a escritura não pede lote ao servidor; casa que um servidor antigo mande some sem deixar colisão; o hok antigo não ergue nada; a coleta na ilha não vai ao servidor; as datas da ilha usam o relógio do servidor",
  async (a, d) => {
    const { g } = d;
    const { world } = g;
    d.god();
    const sent = fakeDivivi(g);
    d.give("escritura_cabana");
    g.useItem(g.state.inv.findIndex(({ id }) => id === "escritura_cabana"));
    a.ok(g.state.ilha, "a escritura cria a ilha");
    const lot = sent.some(({ t }) => t === "hplace" || t === "hdemolish");
    a.ok(!lot, "a ilha nasce no personagem, sem lote no servidor");
    g.onNet({ t: "hok", h: { id: 3, type: "cabana", x: 60, z: -80, ry: 0, owner: g.state.name } });
    a.ok(!("house" in g.state), "o hok de um servidor antigo não ergue casa no mapa");

    const colliders = () => [...world.grid.map.values()].reduce((sum, { length }) => sum + length, 0);
    const before = colliders();
    const houses = (...l: object[]) => g.onNet({ t: "houses", l });
    houses({ id: 5, type: "cabana", x: 60, z: -80, ry: 0, owner: "Rival" });
    const house = g.remoteHouses.get(5)?.built;
    a.ok(house && house.group.parent === (g.scene as unknown), "a casa de outro jogador aparece");
    if (!house) return;
    d.tp(house.chest.x + 0.8, house.chest.z);
    g.interactT = 0;
    a.ok(g.findInteract()?.kind !== "housechest", "o baú da casa do outro não abre");
    houses();
    a.ok(!g.remoteHouses.size && !house.group.parent && house.cols.every(({ on }) => !on), "fora da lista: some");
    a.eq(colliders(), before, "e a colisão sai da grade (não vaza)");

    g.onNet({ t: "welcome", id: 1, feat: ["casas", "veios"], now: Date.now() + 3_600_000 });
    onEnd(() => {
      g.srvOff = 0;
      return void g.travel("vale");
    });
    a.near(g.srvNow() - Date.now(), 3_600_000, 2000, "srvNow segue o servidor");
    await g.travel("ilha");
    d.step(0.2);
    d.skill("lenhador", 80);
    d.give("machado");
    const tree = world.nodes.find(({ ilha, kind }) => ilha && kind === "tree");
    a.ok(tree, "um pinheiro na ilha");
    if (!tree) return;
    d.tp(tree.x + 1.6, tree.z);
    d.clearArea(8);
    g.interactT = 0;
    g.interactable = g.findInteract();
    sent.length = 0;
    await d.withRng("lucky", async () => {
      d.interact();
      await d.stepUntil(() => tree.charges < tree.max || !g.action, 30, 0.1);
    });
    g.cancelAction();
    a.lt(tree.charges, tree.max, "cortou o pinheiro da ilha");
    a.eq(sentOf(sent, "gather").length, 0, "sem gather: os nós da ilha são locais");
  },
);

check(
  110,
  "veios online: a coleta vai ao servidor, o esgotado por outro fica esgotado e só renasce quando o servidor manda",
  async (a, d) => {
    const { g } = d;
    d.newChar("artesao");
    d.skill("mineracao", 80);
    const rock = g.world.nodes.find(
      ({ kind, charges, x, z, rich, mat = "ferro" }) =>
        kind === "rock" && charges > 0 && Math.abs(x) < 200 && z > 70 && !rich && mat === "ferro",
    );
    a.ok(rock, "uma rocha de ferro no vale");
    if (!rock) return;
    const key = posKey(rock.x, rock.z);
    const sent = fakeDivivi(g);
    d.tp(rock.x + 2.2, rock.z);
    d.clearArea(20);
    g.onNet({ t: "nodes", l: [[key, 90]] });
    a.ok(rock.charges === 0 && rock.srvDep, "esgotado por outro jogador: o veio aparece vazio");
    d.step(2.2);
    // Only the world's own time fills nodes.
    for (let t = 0; t < 2.2; t += 0.1) g.world.update(0.1, t);
    a.eq(rock.charges, 0, "o relógio local não faz o veio do servidor renascer");
    g.interactT = 0;
    d.step(0.2);
    const offer = g.findInteract();
    a.ok(!(offer && "node" in offer && offer.node === rock), "não oferece minerar o veio vazio");
    g.onNet({ t: "nodes", l: [] });
    a.ok(rock.charges === rock.max && !rock.srvDep, "fora da lista: renasceu (volta cheio)");

    await d.withRng("lucky", async () => {
      d.interact();
      await d.stepUntil(() => sentOf(sent, "gather").length, 15);
    });
    const [gather] = sentOf(sent, "gather");
    a.ok(
      gather?.x === rock.x && gather.z === rock.z && gather.m === rock.max,
      `a coleta manda a posição e as cargas máximas do nó (${JSON.stringify(gather)})`,
    );
    a.eq(g.action?.node, rock, "continua minerando");
    g.onNet({ t: "node", k: key, c: 0, r: 60 });
    a.ok(
      !g.action && rock.charges === 0 && d.logHas("esgotou"),
      "o servidor diz que esgotou (outro levou o resto): a ação para",
    );
    g.netOffline();
    a.ok(!rock.srvDep && Number.isFinite(rock.respawn), "ao desconectar, o veio volta a renascer no relógio local");
    d.tp("town");
  },
);

check(
  111,
  "Protegido: aviso, selo na plaqueta, golpe e magia de PvP recusados e área vermelha só com confirmação",
  async (a, d) => {
    const { g } = d;
    d.newChar("mago");
    openField(d, 40);
    d.full();
    d.skill("magia", 100);
    d.learn();
    d.reagents(50);
    const sent = fakeDivivi(g);
    const young = (on: boolean, why?: string) => g.onNet({ t: "young", on, why });
    young(true);
    a.ok(g.young && d.logHas("Protegido"), "o servidor diz que é Protegido: aviso no chat");
    const looks = { name: "Rival", color: "#aa3333", hp: 60, mhp: 60, n: "r", lv: 50, ar: 0, yg: 1 };
    const rival = meet(g, { id: 9, ...looks }, 2);
    a.ok(rival.yg, "o outro jogador também vem com o selo (yg)");
    d.step(0.2);
    showHud(d);
    const names = findAll(".label:has(.lyoung)").map((label) => label.querySelector(".ln")?.textContent ?? "");
    for (const name of [g.state.name, "Rival"])
      a.ok(
        names.some((text) => text.startsWith(name)),
        `selo "Protegido" (${names}) nas duas plaquetas`,
      );
    a.ok(find('#statusfx [title="Protegido"]'), "ícone de Protegido nos efeitos ativos");

    sent.length = 0;
    d.target(rival);
    g.input.attack = true;
    d.step(0.6);
    g.input.attack = false;
    a.ok(
      !sentOf(sent, "hit").length && !g.target && g.notoriety() === "b" && d.logHas("Protegido"),
      "golpe em jogador recusado (sem hit, sem virar criminoso)",
    );
    d.target(rival);
    g.castSpell("seta_magica");
    d.step(2);
    a.eq(sentOf(sent, "hit").length, 0, "magia de ataque em jogador recusada");
    a.eq(rival.takeDamage?.(20, g.me), 0, "dano em área também não chega ao outro");
    g.young = false;
    sent.length = 0;
    a.eq(rival.takeDamage?.(20, g.me), 0, "o outro Protegido também não pode ser atacado");
    a.eq(sentOf(sent, "hit").length, 0, "sem hit");
    g._ygMsg = -99;
    const refusal = "Rival é Protegido: não pode ser atacado por jogadores.";
    g.onNet({ t: "pvp_err", to: 9, err: refusal });
    a.ok(d.logHas(refusal), "recusa do servidor vira aviso");

    young(true);
    const enterSwamp = (seconds: number) => {
      d.tp(2020, 40);
      d.step(seconds);
    };
    d.tp(0, 60);
    d.step(0.1);
    enterSwamp(0.1);
    a.lt(Math.hypot(g.pos.x, g.pos.z - 60), 1, "Protegido não entra na área vermelha sem confirmar");
    a.ok(g.ui.panelMode === "young" && find("#ygyes"), "abre a confirmação");
    find("#ygno")?.click();
    a.ok(g.young && !sentOf(sent, "young_off").length, "Voltar mantém o status");
    enterSwamp(0.1);
    find("#ygyes")?.click();
    a.ok(!g.young && sentOf(sent, "young_off")[0]?.why === "red", "confirmar: abre mão (o servidor grava)");
    enterSwamp(0.2);
    a.gt(g.pos.x, 1900, "agora entra na área vermelha");

    d.tp(0, 60);
    young(true);
    g.ui.openPanel("settings");
    find("#setyoung")?.click();
    a.eq(g.ui.panelMode, "young", "Configurações → abrir mão pede confirmação");
    sent.length = 0;
    find("#ygyes")?.click();
    a.ok(!g.young && sentOf(sent, "young_off")[0]?.why === "opt", "abrir mão nas Configurações");
    g.young = true;
    young(false, "tempo");
    a.ok(d.logHas("25 h"), "fim pelo tempo: avisa o motivo");
    d.tp("town");
  },
);

/** A net that nobody answers at. */
const deadNet: NetClient = { connected: false, id: null, send() {}, saveChar() {} };

check(
  112,
  "Corretora Vera (consignação): offline explica; online lista, compra, põe à venda, recusa abençoado e recebe o aviso da venda",
  (a, d) => {
    const { g } = d;
    const { npc } = CONSIGN;
    const broker = g.npcs.find(({ vendor }) => vendor === "consign");
    a.lt(broker ? groundDist(broker.pos, npc) : 99, 0.1, "a corretora está na praça (corpo de NPC já existente)");
    d.tp(npc.x, npc.z + 2);
    g.interactT = 0;
    d.step(0.2);
    a.eq(g.findInteract()?.label, "Consignação", "interagir: Consignação");

    const { net } = g;
    g.net = deadNet;
    d.interact();
    const offline = g.ui.panelMode === "consign" && panelText().includes("só funciona online");
    g.net = net;
    g.ui.closePanel();
    a.ok(offline, "offline: o painel explica que só funciona online");

    const sent = fakeDivivi(g);
    d.interact();
    a.ok(sentOf(sent, "clist").length && panelText().includes("Consultando"), "divivi: pede a lista ao servidor");
    const sword = { id: "espada_larga", qty: 1, mat: "ferro", dur: 40 };
    const own = { id: 2, item: { id: "tora", qty: 5 }, price: 20, seller: g.state.name, mine: 1 };
    const limits = { max: 8, fee: 5 };
    g.onNet({ t: "cl", l: [{ id: 1, item: sword, price: 100, seller: "Rival" }, own], ...limits });
    a.ok(
      find('[data-cbuy="1"]') && panelText().includes("de Rival") && !find('[data-cbuy="2"]'),
      "Comprar: só as ofertas dos outros, com o vendedor",
    );
    d.gold(150);
    g.ui.renderPanel?.();
    sent.length = 0;
    find('[data-cbuy="1"]')?.click();
    const [buy] = sentOf(sent, "cbuy");
    a.ok(sentOf(sent, "save")[0]?.now && buy?.id === 1 && buy.price === 100, "comprar salva antes e manda id e preço");
    const bought = { op: "buy", id: 1, price: 100, give: [], get: [sword], goldGive: 100, goldGet: 0, rev: 7 };
    g.onNet({ t: "cok", ...bought, l: [own], ...limits });
    a.ok(
      g.state.inv.some(({ id, mat, dur }) => id === "espada_larga" && mat === "ferro" && dur === 40) &&
        g.state.gold === 50 &&
        g.state.srvRev === 7,
      "compra aplicada: item inteiro, ouro e revisão do servidor",
    );
    a.ok(d.logHas("Você comprou"), "aviso da compra");

    find('[data-ctab="vender"]')?.click();
    a.ok(find("#panel .islot.cblock"), "itens abençoados do kit aparecem bloqueados");
    sent.length = 0;
    const blessed = g.state.inv.findIndex(({ bl }) => bl);
    a.ok(
      !g.consignSell(blessed, 1, 50) && d.logHas("abençoados") && !sentOf(sent, "csell").length,
      "item abençoado: recusado no cliente",
    );
    d.give("tora", 10);
    g.ui.renderPanel?.();
    const logs = g.state.inv.findIndex(({ id, bl }) => id === "tora" && !bl);
    find(`[data-csel="${logs}"]`)?.click();
    const price = find("#cprice") as HTMLInputElement | null;
    if (price) price.value = "30";
    price?.dispatchEvent(new Event("input"));
    a.ok(find("#cnet")?.textContent?.includes("recebe 28"), "mostra o que chega ao banco (taxa de 5%)");
    const refused = [0, 2.5].every((sum) => !g.consignSell(logs, 1, sum));
    a.ok(refused && d.logHas("Preço inválido"), "preço 0 ou quebrado: recusado no cliente");
    sent.length = 0;
    find("#csell")?.click();
    const [sell] = sentOf(sent, "csell");
    a.ok(sell?.i === logs && sell.qty === 10 && sell.price === 30, "Deixar à venda: posição, quantidade e preço");

    find('[data-ctab="minhas"]')?.click();
    sent.length = 0;
    find('[data-ctake="2"]')?.click();
    a.eq(sentOf(sent, "ctake")[0]?.id, 2, "Minhas ofertas: retirar");
    g.state.bank.gold = 0;
    g.onNet({ t: "csold", id: 2, item: { id: "tora", qty: 5 }, price: 20, fee: 1, net: 19, buyer: "Bia", rev: 8 });
    a.ok(
      g.state.bank.gold === 19 && g.state.srvRev === 8 && saidInChat(g, "Bia comprou"),
      "venda com o dono online: ouro no banco e aviso no chat",
    );
    g.onNet({ t: "cnews", l: [{ id: 3, item: sword, price: 100, fee: 5, net: 95, buyer: "Caio" }] });
    a.ok(
      saidInChat(g, "Enquanto você estava fora, Caio comprou"),
      "vendas de quando estava offline: aviso no chat ao entrar",
    );
    g.onNet({ t: "cerr", err: "Essa oferta já foi vendida ou retirada." });
    a.ok(d.logHas("já foi vendida"), "erro do servidor vira aviso");
    onEnd(() => townAgain(d));
  },
);

function townAgain(d: DebugApi): void {
  d.g.ui.closePanel();
  d.tp("town");
}
