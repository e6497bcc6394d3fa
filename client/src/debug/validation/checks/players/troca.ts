/*
 * Drives a full trade between this game and a bot client on a live server, then a second one that
 * is cancelled. The game acts through its panel and trade methods, while the bot writes raw
 * messages and waits for named replies. Steps run in strict order: both sides need an account and
 * a saved character, then the invitation, the offers and both confirmations. Nearly every step
 * waits with `until`, since the trade state changes when the server answers.
 */
import type { ServerClient } from "../../../../net/client";
import type { RemotePlayer } from "../../../../net/types";
import { openField } from "../../fixtures/field";
import { botName, botState, liveServer, PASSWORD } from "../../fixtures/live-server";
import { find } from "../../fixtures/page";
import { checksOf } from "../../registry";

/** A trade with a second client on a real server. */
const check = checksOf("troca");

check(
  219,
  "troca entre jogadores: HUD/painel, ofertas, confirmação desfeita, servidor confere e troca de uma vez; trapaças",
  async (a, d) => {
    const live = await liveServer(a, d);
    // Without a live server there is nothing to test, so the check ends here.
    if (!live) return;
    const { g } = d;
    const { until, heard } = live;
    const net = g.net as ServerClient;
    openField(d, 40);
    d.gold(100);
    d.give("tora", 10);
    d.give("espada_longa");
    // Potions are emptied out so that the final count of 1 can come from the trade alone.
    g.removeItem("pocao_vida", 99);
    const name = botName();
    net.auth("register", name, PASSWORD);
    live.join();
    const savedOk = () => heard.some(({ t, ok }) => t === "saved" && ok);
    a.ok(await until(() => net.account === name && savedOk()), "jogo numa conta, personagem salvo");

    const b = await live.bot();
    b.send({ t: "hello", nv: 2, name: "Mercadora", color: "#aa3333", skin: "#e0ac7e" });
    const id = (await b.next("welcome"))?.id;
    a.ok((await b.ask({ t: "register", user: botName(), pass: PASSWORD }))?.ok, "bot numa conta");
    const state = { name: "Mercadora", gold: 50, inv: [{ id: "pocao_vida", qty: 3 }] };
    a.ok((await b.ask({ t: "save", state, now: true }, "saved"))?.ok, "bot salvo");
    // The condition itself resends the bot's state on each try, so the bot keeps announcing its
    // position until the game has noticed it.
    const seen = await until(() => {
      b.send(botState(g));
      return g.remotes.has(id);
    });
    a.ok(seen, "jogo vê a mercadora");
    const merchant = g.remotes.get(id) as RemotePlayer;
    d.target(merchant);
    (g.ui as unknown as { updateParty(): void }).updateParty();
    const button = find('[data-p="trade"]');
    a.ok(button, "botão Trocar com o alvo");
    button?.dispatchEvent(new PointerEvent("pointerdown", { bubbles: true, cancelable: true }));
    a.ok(await b.next("tinvited"), "pedido chegou");
    const me = net.id;
    b.send({ t: "tanswer", from: me, yes: true });
    a.ok(await until(() => g.trade && g.ui.panelMode === "trade"), "painel de troca aberto");
    await b.next("topen");

    g.ui.renderPanel?.();
    // Index of the first stack of that item without the `bl` mark, or -1 when there is none.
    // Offers refer to bag positions, so the index is looked up when needed, not stored.
    const place = (item: string) => g.state.inv.findIndex(({ id: other, bl }) => other === item && !bl);
    const offers = (item: string) => g.trade?.mine.items.some((stack) => stack.id === item);
    find(`[data-ti="${place("espada_longa")}"]`)?.click();
    a.ok(await until(() => offers("espada_longa")), "tocar na espada oferece a espada");
    // The call takes the complete offer, so the items already in the draft are passed again
    // together with the logs; leaving them out would drop the sword.
    g.tradeOffer([...(g.trade?.draft.items ?? []), { i: place("tora"), qty: 4 }], 20);
    const mine = () => g.trade?.mine;
    a.ok(await until(() => mine()?.items.length === 2 && mine()?.gold === 20), "oferta: espada, 4 toras e 20 de ouro");
    const told = () => b.msgs.findLast(({ t }) => t === "tstate")?.theirs.items.length === 2;
    a.ok(await until(told), "a mercadora vê a oferta");
    // The bot's bag holds one stack, at position 0, so position 5 points at nothing and the server
    // has to refuse it.
    b.send({ t: "toffer", items: [{ i: 5, qty: 1 }], gold: 0 });
    a.ok(await b.next("trade_err"), "servidor recusa item que o bot não tem");
    const theirs = () => g.trade?.theirs;
    b.send({ t: "toffer", items: [{ i: 0, qty: 2 }], gold: 10 });
    a.ok(await until(() => theirs()?.items[0]?.qty === 2 && theirs()?.gold === 10), "jogo vê 2 poções e 10 de ouro");
    g.ui.renderPanel?.();
    find("#trok")?.click();
    a.ok(await until(() => mine()?.ok), "confirmei pelo painel");
    // Lowering the potions from 2 to 1 after the player confirmed must withdraw that confirmation;
    // otherwise a player could end up bound to terms never agreed to.
    b.send({ t: "toffer", items: [{ i: 0, qty: 1 }], gold: 10 });
    const undone = () => g.trade && !mine()?.ok && theirs()?.items[0]?.qty === 1;
    a.ok(await until(undone), "mudança do outro desfaz minha confirmação");
    b.msgs.length = 0;
    // The confirmation names the version of the trade it agrees to, taken from the game's copy
    // after the last change to the offers.
    b.send({ t: "tok", v: g.trade?.v });
    await until(() => theirs()?.ok);
    a.ok(g.trade && !heard.some(({ t }) => t === "tdone"), "só a confirmação dela não troca nada");
    g.tradeConfirm();
    a.ok(await until(() => !g.trade && heard.some(({ t }) => t === "tdone")), "troca concluída");
    // Ten logs minus the four given leave 6; the gold below is 100 − 20 + 10 = 90.
    a.eq(g.countItem("tora"), 6, "fiquei com 6 toras");
    a.eq(place("espada_longa"), -1, "a espada foi");
    a.eq(g.countItem("pocao_vida"), 1, "recebi 1 poção");
    a.eq(g.state.gold, 90, "ouro 100 − 20 + 10");
    a.eq(g.state.srvRev, 1, "revisão do servidor");
    a.ok(g.ui.panelMode !== "trade", "painel fechado");
    const got = (await b.next("tdone"))?.get.map((stack: { id: string; qty: number }) => `${stack.id} ${stack.qty}`);
    a.eq(got?.join(), "espada_longa 1,tora 4", "mercadora recebeu espada e toras");
    // Looks at the newest save reply, since the older ones were accepted before the trade changed
    // the revision.
    const last = () => heard.findLast(({ t }) => t === "saved")?.ok;
    a.ok(await until(last), "meu save depois da troca é aceito (revisão nova)");

    // A condition that is never true turns `until` into a plain pause, here before inviting the
    // same player again.
    await until(() => false, 1100);
    g.tradeInviteTo(merchant);
    await b.next("tinvited");
    b.send({ t: "tanswer", from: me, yes: true });
    a.ok(await until(() => g.trade), "segunda troca aberta");
    g.ui.renderPanel?.();
    find("#trno")?.click();
    a.ok(await until(() => !g.trade), "cancelar fecha a troca");
    a.ok(await b.next("tclosed"), "o outro lado é avisado");
    net.logout();
    await until(() => !net.account);
    // Old messages are dropped so that a "tinvited" from the earlier trades cannot be mistaken for
    // a new one.
    b.msgs.length = 0;
    a.eq(g.tradeInviteTo(merchant), false, "sem conta não pede troca");
    await until(() => false, 500);
    a.ok(!b.msgs.some(({ t }) => t === "tinvited"), "nada enviado");
  },
);
