import { groundDist } from "../../../../base/distance";
import { EventCore } from "../../../../combat/rules/events/core";
import { INVASION } from "../../../../combat/rules/events/settings";
import type { EventKind, EventOptions } from "../../../../combat/rules/events/types";
import type { Creature } from "../../../../combat/types";
import type { DebugApi } from "../../../types";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("eventos");

/** Puts the world's events under the check's control: offline, with an engine of its own. */
function ownEvents(d: DebugApi, options: EventOptions): void {
  const { g } = d;
  const { clock, net, events } = g;
  g.net = null;
  g.mobsDivivi = false;
  d.god();
  events.dropLocal();
  events.local = new EventCore(events.adapter(), options);
  onEnd(() => {
    events.dropLocal();
    events.local = new EventCore(events.adapter());
    Object.assign(g, { clock, net });
    d.god(false);
    d.tp("town");
  });
}

const attackers = ({ g }: DebugApi, kind: EventKind): Creature[] =>
  g.creatures.filter((creature) => creature.ev === kind && creature.alive);

function killAll(d: DebugApi, kind: EventKind): void {
  for (const creature of attackers(d, kind)) creature.die(d.g.me);
  d.step(0.1);
}

check(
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
