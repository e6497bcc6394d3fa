/*
 * Plays both ends of the letter and company features: the client's panels and commands on one
 * side, and server replies written by hand on the other. Each check first opens its panel offline,
 * then installs the fake connection, whose sent list records outgoing messages, and feeds answers
 * back through onNet. Clicking or typing is judged by what was sent, a reply by how the pack,
 * bank, company or chat changed. The replies carry amounts that fit the state built just before,
 * so the steps must keep their order.
 */
import { groundDist } from "../../../../base/distance";
import { BANK_NPC } from "../../../../data/bankers";
import type { ItemStack } from "../../../../data/types";
import type { Game, OverheadLabel } from "../../../../game/types";
import { fakeDivivi, meet, saidInChat, sentOf } from "../../fixtures/fake-net";
import { openField } from "../../fixtures/field";
import { find, panelText } from "../../fixtures/page";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

/** Letters and companies, with a server that only the check knows. */
const check = checksOf("aval3");

const FEATURES = ["casas", "veios", "protegido", "consignacao", "correio", "companhia"];

/**
 * Assigning a value from code fires no event, so the input event is sent by hand for the panel to
 * notice the text. A missing field is passed over quietly, and the following assertion shows the
 * lack.
 */
function type(selector: string, text: string): void {
  const field = find(selector) as HTMLInputElement | null;
  if (!field) return;
  field.value = text;
  field.dispatchEvent(new Event("input"));
}

/**
 * Gives the position in the pack, which is what the buttons and messages refer to, skipping stacks
 * flagged bl. It is -1 when there is none.
 */
const placeOf = ({ state }: Game, id: string): number => state.inv.findIndex((stack) => stack.id === id && !stack.bl);

check(
  119,
  "Correio (A13): offline explica; no banco, carta para quem está offline (itens e ouro), selo e taxa, recusas no cliente e chegada no banco",
  (a, d) => {
    const { g } = d;
    const atBank = () => d.tp(BANK_NPC.x + 1, BANK_NPC.z + 1);
    onEnd(() => {
      g.ui.closePanel();
      d.tp("town");
    });
    // The map's banker and the shared position must agree to within 0.1, because the rest of the
    // check uses that position to stand at the bank.
    const banker = g.npcs.find(({ vendor, pos }) => vendor === "bank" && groundDist(pos, BANK_NPC) < 0.1);
    a.ok(banker, "o Banqueiro Otto está onde o servidor confere (BANK_NPC)");
    g.ui.openPanel("mail");
    a.ok(panelText().includes("só funciona online"), "offline: o painel explica");
    g.ui.closePanel();

    const sent = fakeDivivi(g, FEATURES);
    atBank();
    g.ui.openPanel("bank");
    find('[data-bkgo="mail"]')?.click();
    a.eq(g.ui.panelMode, "mail", "o banco abre o correio");
    d.give("tora", 12);
    d.gold(200);
    g.ui.clearLetter?.();
    const logs = placeOf(g, "tora");
    find(`[data-mi="${logs}"]`)?.click();
    type("#mto", "Bia");
    type("#mgold", "50");
    a.ok(find("#mcost")?.textContent?.includes("13 de ouro"), "mostra o selo e a taxa");
    // Emptied in place, since the fake connection keeps writing to this same array; a new array
    // would receive nothing.
    sent.length = 0;
    find("#msend")?.click();
    const [mail] = sentOf(sent, "mail");
    const [first] = mail?.off?.items ?? [];
    a.ok(
      sentOf(sent, "save")[0]?.now &&
        mail?.to === "Bia" &&
        mail.off.gold === 50 &&
        first?.i === logs &&
        first.qty === 12,
      `envia: salva antes e manda nome, itens e ouro (${JSON.stringify(mail)})`,
    );
    sent.length = 0;
    // Covers one's own name, an empty letter, and 199 gold out of 200, which leaves a single coin
    // for the stamp. The chain stops at the first letter accepted, and the next assertion also
    // demands that no mail message went out.
    const refused = !g.mailSend(g.state.name, [], 5) && !g.mailSend("Bia", [], 0) && !g.mailSend("Bia", [], 199);
    a.ok(
      refused && !sentOf(sent, "mail").length,
      "para si mesmo, carta vazia e sem ouro para o selo: recusadas no cliente",
    );
    d.tp(30, 30);
    a.ok(!g.mailSend("Bia", [], 5) && d.logHas("Banqueiro Otto"), "longe do banco: recusada no cliente");
    atBank();

    const wood = (qty: number): ItemStack => ({ id: "tora", qty });
    // The 63 gold are the 50 enclosed plus the cost of 13, so 200 goes down to 137, and the twelve
    // logs leave the pack. Until this answer arrives both are still there.
    g.onNet({ t: "mok", to: "Bia", give: [wood(12)], get: [], goldGive: 63, goldGet: 0, cost: 13, rev: 5 });
    a.ok(
      g.countItem("tora") === 0 && g.state.gold === 137 && g.state.srvRev === 5 && d.logHas("Carta enviada a Bia"),
      "resposta do servidor aplicada (itens, ouro, revisão)",
    );
    // The bank starts with one log and 3 gold to show merging: 1 + 4 logs become one stack of 5,
    // and 3 + 70 gold become 73. The sword has to keep its material.
    g.state.bank = { items: [wood(1)], gold: 3 };
    const copper = { id: "espada_larga", qty: 1, mat: "cobre" };
    g.onNet({ t: "mail", from: "Caio", items: [wood(4), copper], gold: 70, rev: 6 });
    const { bank } = g.state;
    a.ok(
      bank.gold === 73 &&
        bank.items.filter(({ id }) => id === "tora").length === 1 &&
        bank.items[0]?.qty === 5 &&
        bank.items.some(({ id, mat }) => id === "espada_larga" && mat === "cobre") &&
        g.state.srvRev === 6,
      "carta recebida online: vai para o banco",
    );
    a.ok(saidInChat(g, "Caio mandou"), "aviso no chat");
    // News of letters that came while offline; only the notice in the chat is expected here.
    g.onNet({ t: "mnews", l: [{ from: "Duda", items: [], gold: 9 }] });
    a.ok(
      saidInChat(g, "Enquanto você estava fora, Duda mandou 9 de ouro"),
      "cartas de quando estava offline: aviso ao entrar",
    );
    g.onNet({ t: "merr", err: 'Ninguém chamado "X" neste servidor.' });
    a.ok(d.logHas("Ninguém chamado"), "erro do servidor vira aviso");
    g.ui.closePanel();
    const handled = g.partyCommand("/correio Bia");
    a.ok(
      handled && g.ui.panelMode === "mail" && (find("#mto") as HTMLInputElement | null)?.value === "Bia",
      "/correio nome abre a carta",
    );
  },
);

check(
  120,
  "Companhia (A15): offline explica; fundar, sigla na plaqueta, /c, convite, cofre no banco e saída",
  (a, d) => {
    const { g } = d;
    const { name } = g.state;
    onEnd(() => {
      g.ui.closePanel();
      d.tp("town");
    });
    g.ui.openPanel("company");
    a.ok(panelText().includes("só funciona online"), "offline: o painel explica");
    g.ui.closePanel();
    const sent = fakeDivivi(g, FEATURES);
    openField(d);
    d.gold(100);
    g.ui.openPanel("company");
    a.ok(
      (find("#cocreate") as HTMLButtonElement | null)?.disabled,
      "sem 1000 de ouro o botão de fundar fica desligado",
    );
    const refused = !g.coCreate("Lanças de Aurora", "LDA") && !g.coCreate("Lanças", "L1") && !g.coCreate("x", "LDA");
    a.ok(refused && !sentOf(sent, "cocreate").length, "sem ouro, sigla com número e nome curto: recusados no cliente");

    d.gold(2000);
    // Drawn again after the gold changes, because the button was disabled when the panel was built
    // with 100.
    g.ui.renderPanel?.();
    type("#coname", "Lanças de Aurora");
    // Typed in small letters on purpose: the message must carry the tag in capitals.
    type("#cotag", "lda");
    find("#cocreate")?.click();
    const [create] = sentOf(sent, "cocreate");
    a.ok(
      sentOf(sent, "save")[0]?.now && create?.name === "Lanças de Aurora" && create.tag === "LDA",
      "fundar: salva antes e manda nome e sigla (maiúsculas)",
    );
    // The founding cost is taken when the answer arrives: 2000 minus 1000 leaves 1000.
    g.onNet({ t: "cook", op: "create", give: [], get: [], goldGive: 1000, goldGet: 0, rev: 3 });
    a.eq(g.state.gold, 1000, "o custo sai da mochila");
    const members = [{ name, on: 1, lead: 1 }];
    // The hero's own name is both leader and member, which the later invitation by the leader
    // depends on.
    const card = { id: "c1", name: "Lanças de Aurora", tag: "LDA", leader: name, me: 1, max: 30, members };
    g.onNet({ t: "co", c: card });
    a.ok(g.company?.tag === "LDA" && d.logHas("/c"), "a ficha chega e o jogo explica o /c");

    meet(g, { id: 21, name: "Mel", color: "#3366cc", hp: 60, mhp: 60, n: "b", lv: 50, ar: 0, cg: "LDA" }, 2);
    // Collects the overhead labels afresh at each call, so it can be asked again after the company
    // is gone. The key is "me" for the hero and "p" plus the id for another player.
    const label = (key: string): string | undefined => {
      const labels: OverheadLabel[] = [];
      return g.labels(labels).find((each) => each.key === key)?.name;
    };
    a.ok(
      label("me") === `${name} [LDA]` && label("p21") === "Mel [LDA]",
      "sigla na plaqueta (a própria e a dos outros)",
    );
    sent.length = 0;
    a.ok(g.partyCommand("/c bom dia") && sentOf(sent, "cochat")[0]?.text === "bom dia", "/c fala com a companhia");
    g.onNet({ t: "cochat", name: "Mel", tag: "LDA", text: "olá" });
    a.ok(saidInChat(g, "olá"), "chat da companhia no chat");
    sent.length = 0;
    g.ui.renderPanel?.();
    type("#coinv", "Nico");
    find("#coinvb")?.click();
    a.eq(sentOf(sent, "coinvite")[0]?.toName, "Nico", "o líder convida pelo nome");
    a.ok(panelText().includes("cofre comum fica no banco"), "longe do banco: o cofre explica onde fica");
    // The invitation is for another company, c9, and declining it must answer with that id and
    // clear the pending invitation, while the hero stays in c1.
    g.onNet({ t: "coinvited", id: "c9", name: "Corvos", tag: "CRV", from: "Rui" });
    a.ok(g.coInvite && d.logHas("/caceitar"), "convite recebido");
    sent.length = 0;
    g.partyCommand("/crecusar");
    const [answer] = sentOf(sent, "coanswer");
    a.ok(answer?.id === "c9" && answer.yes === false && !g.coInvite, "/crecusar responde");

    d.tp(BANK_NPC.x + 1, BANK_NPC.z + 1);
    sent.length = 0;
    // Drawing the panel beside the banker is what requests the chest; the list was emptied just
    // before, so the request can only come from here.
    g.ui.renderPanel?.();
    a.ok(sentOf(sent, "cochest").length, "perto do banco: pede o cofre");
    const log = [{ who: "Mel", txt: "guardou 7× tora" }];
    g.onNet({ t: "cochest", items: [{ id: "tora", qty: 7 }], gold: 40, log, cap: 60 });
    a.ok(
      find('[data-cotake="0"]') && panelText().includes("40 de ouro") && panelText().includes("Mel guardou"),
      "cofre aberto: itens, ouro e registro",
    );
    d.give("pergaminho_branco", 2);
    // The new scrolls need a redraw before their deposit button exists. The list is emptied after
    // it, so that only the click is judged.
    g.ui.renderPanel?.();
    sent.length = 0;
    const scrolls = placeOf(g, "pergaminho_branco");
    find(`[data-codep="${scrolls}"]`)?.click();
    const [put] = sentOf(sent, "codep");
    a.ok(put?.i === scrolls && put.qty === 2, "guardar a pilha da mochila");
    sent.length = 0;
    find('[data-cotake="0"]')?.click();
    // The position alone could point at something else if the chest had changed, so the message
    // also names the item and the quantity.
    const [take] = sentOf(sent, "cotake");
    a.ok(
      take?.k === 0 && take.id === "tora" && take.qty === 7,
      "retirar manda a posição e o item (o servidor confere)",
    );
    // The answer brings both the goods and the chest as it is afterwards, so the pack gains 7 logs
    // and the client's chest ends up empty of items.
    const empty = { items: [], gold: 40, log: [], cap: 60 };
    const got = { give: [], get: [{ id: "tora", qty: 7 }], goldGive: 0, goldGet: 0, rev: 9 };
    g.onNet({ t: "cook", op: "take", ...got, chest: empty });
    a.ok(g.countItem("tora") >= 7 && g.state.srvRev === 9 && g.coChest?.items.length === 0, "retirada aplicada");
    g.onNet({ t: "coerr", err: "Só o líder expulsa." });
    a.ok(d.logHas("Só o líder expulsa."), "erro do servidor vira aviso");
    // A null company card means the hero no longer belongs to one; the reason goes to the log and
    // the tag disappears from the label.
    g.onNet({ t: "co", c: null, why: "Você saiu de Lanças de Aurora." });
    a.ok(!g.company && d.logHas("Você saiu"), "sair: a ficha some");
    a.eq(label("me"), name, "sem companhia: plaqueta sem sigla");
  },
);
