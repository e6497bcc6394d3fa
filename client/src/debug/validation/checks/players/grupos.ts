/*
 * Takes a party through its life between the game and a second client on a real server: invited
 * from the HUD, formed, chatting, spared each other's blows, sharing kills, then ended by an
 * expulsion. A second round turns the roles: the bot declines, then invites, leads, and at last
 * drops its connection. Server messages change `g.party`, and `frame` redraws the HUD from it, so
 * the page is read after a redraw. `bot.msgs` and `heard` are emptied between phases, or an old
 * message could pass for a new one.
 */
import { QUESTS } from "../../../../data/index";
import type { RemotePlayer } from "../../../../net/types";
import { openField } from "../../fixtures/field";
import { botState, liveServer } from "../../fixtures/live-server";
import { find, findAll } from "../../fixtures/page";
import { checksOf } from "../../registry";

/** A party with a second client on a real server. */
const check = checksOf("grupos");

/**
 * Sends a bubbling `pointerdown`, which a handler on an ancestor hears as well. If the selector
 * finds nothing, no event goes out and the answer is undefined.
 */
const press = (selector: string): unknown => {
  const event = new PointerEvent("pointerdown", { bubbles: true, cancelable: true });
  return find(selector)?.dispatchEvent(event);
};

check(
  218,
  "grupo com outro jogador: convite pelo alvo/HUD, chat, sem fogo amigo, abate no contrato, expulsar, convite por chat, saída",
  async (a, d) => {
    const live = await liveServer(a, d);
    if (!live) return;
    const { g } = d;
    const { until, heard } = live;
    openField(d, 40);
    d.full();
    live.join();
    a.ok(await until(() => g.net?.connected), "jogo conectado");
    const bot = await live.bot();
    const me = g.net?.id;
    bot.send({ t: "hello", nv: 2, name: "Aliada", color: "#aa3333", skin: "#e0ac7e", x: g.pos.x + 1.5, z: g.pos.z });
    const id = (await bot.next("welcome"))?.id;
    const here = () => bot.send(botState(g, 1.5, { hp: 80 }));
    const seen = await until(() => {
      here();
      return g.remotes.has(id);
    });
    a.ok(seen, "jogo vê a outra jogadora");
    const ally = g.remotes.get(id) as RemotePlayer;
    const frame = (): string => {
      // Redraws at once through a cast instead of waiting for the HUD's own turn, so the text read
      // next matches the present party.
      (g.ui as unknown as { updateParty(): void }).updateParty();
      return find("#partyframe")?.textContent ?? "";
    };
    const lucky = () => d.withRng("lucky", () => g.resolvePlayerHit(ally as never));

    // The target comes before the redraw, since the invite button is offered for whoever is
    // targeted.
    d.target(ally);
    frame();
    a.ok(find('#partyframe [data-p="inv"]')?.textContent?.includes("Aliada"), 'botão "+ Grupo" para o alvo');
    press('#partyframe [data-p="inv"]');
    a.eq((await bot.next("pinvited"))?.from, me, "convite chegou");
    bot.send({ t: "paccept", from: me });
    a.ok(await until(() => g.party?.members.length === 2), "grupo formado");
    a.ok(g.isPartyMember(id), "é membro");
    a.eq(g.party?.leader, me, "quem convidou é o líder");
    // Nothing is judged here: after at most 2 s the bar's width decides, where 80 of 100 must give
    // 80%.
    await until(() => ally.hp === 80, 2000);
    const text = frame();
    a.ok(text.includes("Aliada"), "HUD mostra o membro");
    a.ok(text.includes("Grupo (2/5)"), "HUD mostra 2/5");
    a.ok(!find('#partyframe [data-p="inv"]'), "membro não tem botão de convidar");
    a.eq(find("[data-mid] .pbar i")?.style.width, "80%", "barra de vida do membro (80/100)");

    ally.pos.copy(ally.target);
    // Emptied just before the blow, so a "hit" found after the 600 ms would have to come from it.
    bot.msgs.length = 0;
    await lucky();
    await until(() => false, 600);
    a.ok(!bot.msgs.some(({ t }) => t === "hit"), "golpe no membro não sai do cliente");
    a.eq(g.notoriety(), "b", "continua inocente");
    const { hp } = g.state;
    bot.send({ t: "hit", to: me, dmg: 40 });
    await until(() => false, 700);
    // "At least" leaves room for health to rise in those 700 ms, while a blow of 40 would pull it
    // below.
    a.ok(g.state.hp >= hp, "servidor descarta golpe forjado de membro do grupo");
    g.sendChat("/p vamos caçar");
    a.eq((await bot.next("pchat"))?.text, "vamos caçar", "chat do grupo enviado");
    bot.send({ t: "pchat", text: "bora" });
    const heardChat = () => heard.some((message) => message.t === "pchat" && message.text === "bora");
    a.ok(await until(heardChat), "chat do grupo recebido");

    // Takes the first kill contract that counts goblins. The fallback `[""]` keeps the
    // destructuring from throwing if there is none.
    const [quest] = Object.entries(QUESTS).find(
      ([, { kind, targets }]) => kind === "kill" && targets?.includes("goblin"),
    ) ?? [""];
    g.quests().active = [];
    // The contract stands alone on offer, so `active[0]` is sure to be the one whose count is
    // read.
    g.quests().offers = [quest];
    g.acceptQuest(quest);
    const count = () => g.quests().active[0]?.got;
    here();
    bot.send({ t: "pkill", m: "goblin" });
    a.ok(await until(() => count() === 1), "abate da colega de grupo conta no meu contrato");
    // The bot's report made the count 1. This death, credited to the hero, makes it 2 at once and
    // has to reach the bot as well.
    d.spawn("goblin", 2, { passive: true }).die(g.me);
    a.eq(count(), 2, "meu abate conta");
    a.eq((await bot.next("pkill"))?.m, "goblin", "meu abate é compartilhado com o grupo");

    bot.msgs.length = 0;
    g.sendChat("/expulsar aliada");
    // A null party id tells the bot it is out. With two members that leaves one, so the hero's
    // party ends too.
    a.ok(await until(() => bot.msgs.some(({ t, id: party }) => t === "party" && party === null)), "expulsa avisada");
    a.ok(await until(() => !g.party), "grupo desfeito (sobrou um)");
    bot.msgs.length = 0;
    here();
    await lucky();
    a.ok(await until(() => bot.msgs.some(({ t }) => t === "hit")), "fora do grupo o golpe volta a valer");

    await until(() => false, 1100);
    // Emptied after the pause, so the refusal awaited below belongs to the new invitation.
    heard.length = 0;
    g.sendChat("/convidar ali");
    a.ok(await bot.next("pinvited"), "convite por nome parcial");
    bot.send({ t: "pdecline", from: me });
    a.ok(
      await until(() => heard.some(({ t, msg }) => t === "party_info" && msg.includes("recusou"))),
      "recusa avisada",
    );
    bot.send({ t: "pinvite", to: me });
    a.ok(await until(() => g.partyInvite?.from === id), "convite recebido");
    frame();
    a.ok(find('[data-p="acc"]'), "HUD mostra Aceitar");
    g.sendChat("/aceitar");
    a.ok(await until(() => g.party?.leader === id), "aceitou: a outra jogadora é a líder");
    // The same command worked while the hero led; now the bot leads, and the server has to refuse
    // it.
    g.sendChat("/expulsar aliada");
    const denied = () => heard.some(({ t, err }) => t === "party_err" && err.includes("líder"));
    a.ok(await until(denied), "quem não é líder não expulsa");
    bot.ws.close();
    a.ok(await until(() => !g.party), "grupo some quando a outra jogadora sai do mundo");
    frame();
    a.eq(findAll("[data-mid]").length, 0, "HUD sem membros");
  },
);
