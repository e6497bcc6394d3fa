import { groundDist } from "../../../../base/distance";
import { INVASION } from "../../../../combat/rules/events/settings";
import type { EventKind } from "../../../../combat/rules/events/types";
import type { Creature } from "../../../../combat/types";
import type { DebugApi } from "../../../types";
import { ownEvents } from "../../fixtures/events";
import { find, panelText } from "../../fixtures/page";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("eventos");
const rule = checksOf("eventos", { headless: true });

const attackers = ({ g }: DebugApi, kind: EventKind): Creature[] =>
  g.creatures.filter((creature) => creature.ev === kind && creature.alive);

function killAll(d: DebugApi, kind: EventKind): void {
  for (const creature of attackers(d, kind)) creature.die(d.g.me);
  d.step(0.1);
}

rule(
  268,
  "invasão orc offline: aviso com jogador no vale, 3 ondas marcham do acampamento, prêmio na vitória e preços +10% na derrota",
  (a, d) => {
    const { g } = d;
    a.ok(g.events, "eventos do mundo");
    ownEvents(d, { firstIn: 600, rnd: () => 0.1 });
    const { events } = g;
    const inv = () => events.local.inv;
    const at = (clock: number): void => {
      g.clock = clock;
      d.step(0.1);
    };
    d.tp(1200, 0);
    at(inv().next - INVASION.warn);
    a.eq(inv().st, "idle", "ninguém no vale: sem aviso");
    d.tp(60, 20);
    at(inv().next - INVASION.warn);
    a.eq(inv().st, "warn", "aviso");
    a.ok(d.logHas("Tambores no Acampamento Orc"), "tambores");
    at(inv().next);
    a.eq(inv().st, "on", "começou");
    a.ok(d.logHas("Invasão Orc!"), "anúncio");

    const first = attackers(d, "inv");
    const { camp } = INVASION;
    a.eq(first.length, 10, "1ª onda: 10");
    a.eq(first.filter(({ type }) => type === "goblin").length, 6, "6 goblins");
    a.ok(
      first.every(({ home }) => groundDist(home, camp) <= camp.r + 1),
      "nascem no acampamento",
    );
    d.tp(-60, -60);
    const [scout] = first;
    const far = groundDist(scout!.pos, camp);
    d.step(4);
    a.gt(groundDist(scout!.pos, camp), far + 4, "marcham para longe do acampamento");
    a.ok(scout?.march && (scout.marchI ?? -1) >= 0, "pela trilha do portão leste");

    const { gold, fame } = g.state;
    const { bosses } = events.honor();
    d.tp(60, 20);
    killAll(d, "inv");
    a.eq(`${inv().wave}: ${attackers(d, "inv").length}`, "2: 8", "2ª onda: 8");
    killAll(d, "inv");
    a.eq(inv().wave, 3, "3ª onda");
    a.eq(attackers(d, "inv").find(({ type }) => type === "grul")?.maxHp, 900, "Grul com vida ×1,5");
    killAll(d, "inv");
    a.eq(inv().st, "idle", "vencida");
    a.ok(d.logHas("A horda foi rechaçada", 60), "a vila resiste");
    a.eq(g.state.gold - gold, 300, "300 de ouro");
    a.gt(g.state.fame - fame, 99, "fama");
    a.eq(g.countItem("mapa_3"), 1, "mapa T3 (25%)");
    a.eq(events.honor().bosses - bosses, 1, "Grul conta como chefe");
    a.eq(events.priceMult(), 1, "preços normais");

    const bodies = g.creatures.filter(({ ev }) => ev === "inv");
    a.ok(bodies.length && bodies.every(({ alive, corpse }) => !alive && corpse), "os corpos ficam para o saque");
    for (const { corpse } of bodies) if (corpse) g.removeCorpse(corpse);
    d.step(8);
    a.ok(!g.creatures.some(({ ev }) => ev === "inv"), "sem corpo, somem e não renascem");

    at(inv().next);
    at(g.clock + 1);
    a.eq(inv().st, "on", "outra invasão");
    at(inv().until + 1);
    a.eq(`${inv().st} ${attackers(d, "inv").length}`, "idle 0", "15 min sem vencer: derrota");
    a.near(events.priceMult(), 1.1, 1e-9, "preços +10%");
    a.ok(d.logHas("sobem os preços em 10%"), "aviso dos preços");
    const { penIn = 0, invIn = 0 } = g.state.ev ?? {};
    a.ok(penIn > 0 && invIn > 0, "prazos no save");
    g.clock += INVASION.penalty.dur + 1;
    a.eq(events.priceMult(), 1, "preços voltam ao normal");
  },
);

check(
  270,
  "quadro de honra: offline só o próprio personagem; online a lista do servidor; mensagens do servidor (prêmio, honra, preços, ritual)",
  (a, d) => {
    const { g } = d;
    const { events, state } = g;
    const board = g.world.interactables.find(({ ev }) => ev === "honor");
    a.ok(board && groundDist(board, { x: 0, z: 0 }) < 34, "quadro na praça");
    const { net, mobsDivivi } = g;
    onEnd(() => {
      Object.assign(g, { net, mobsDivivi });
      state.honor = { bosses: 0, champs: 0 };
      Object.assign(events, { netView: null, honorNet: null });
      g.ui.closePanel();
    });
    Object.assign(g, { net: null, mobsDivivi: false });
    for (const skill of ["espadas", "magia"]) d.skill(skill, 100);
    state.fame = 777;
    state.honor = { bosses: 4, champs: 2 };
    const text = panelText;
    events.openHonor();
    a.eq(g.ui.panelMode, "honor", "painel aberto");
    for (const part of ["Offline", state.name, "777", "Grão-Mestres"]) a.ok(text().includes(part), `offline: ${part}`);
    g.ui.closePanel();

    const sent: { t: string }[] = [];
    g.net = { connected: true, id: 1, send: (message: { t: string }) => sent.push(message) } as unknown as typeof net;
    g.mobsDivivi = true;
    events.openHonor();
    a.eq(sent.at(-1)?.t, "honor", "pede a lista ao servidor");
    const fame = [
      { name: "Outra", v: 9000 },
      { name: state.name, v: 777 },
    ];
    g.onNet({ t: "honor", lists: { fame, karma: [], bosses: [], gms: [], champs: [] }, ago: 120 });
    a.ok(text().includes("Outra") && find("#panel .me"), "lista do servidor, com o próprio nome marcado");
    g.ui.closePanel();

    const { gold } = state;
    const items = [{ id: "mapa_3", qty: 1 }];
    g.onNet({ t: "evreward", why: "defesa da vila", gold: 300, fame: 100, karma: 50, items });
    a.eq(state.gold - gold, 300, "prêmio em ouro");
    a.ok(d.logHas("Recompensa (defesa da vila)"), "prêmio no chat");
    g.onNet({ t: "evhonor", honor: { bosses: 7, champs: 3 } });
    a.eq(JSON.stringify(state.honor), '{"bosses":7,"champs":3}', "honra do servidor");
    const inv = { st: "idle", wave: 0, of: 3, left: 0, endsIn: 0, startsIn: 0, penaltyIn: 600 };
    g.onNet({ t: "evstate", v: { inv, rit: { st: "idle", wave: 0, of: 4, left: 0, cdIn: 0 } } });
    a.near(events.priceMult(), 1.1, 1e-9, "preços +10%");

    d.clearInv();
    d.give("perola", 5);
    sent.length = 0;
    a.ok(events.offer(), "oferenda aceita");
    a.eq(sent.at(-1)?.t, "ritual", "pedida ao servidor");
    a.eq(g.countItem("perola"), 5, "as pérolas só saem com a confirmação");
    g.onNet({ t: "ritual_ok" });
    a.eq(g.countItem("perola"), 0, "confirmada");
    g.onNet({ t: "ev_err", err: "O altar ainda está adormecido (60 min)." });
    a.ok(d.logHas("adormecido"), "recusa do servidor");
    g.onNet({ t: "evwarn", k: "inv", in: 300 });
    a.ok(d.logHas("Tambores"), "aviso do servidor");

    const grul = g.newCreature("grul", { net: 9999, pos: { x: 60, z: 20 }, hp: 900 });
    grul.netApply({ x: 60, z: 20, r: 0, hp: 900, st: "i", k: 0, sp: 0, tg: null, mh: 900, ev: "inv" });
    a.eq(`${grul.maxHp} ${grul.ev}`, "900 inv", "invasor do servidor");
    grul.dispose();
  },
);
