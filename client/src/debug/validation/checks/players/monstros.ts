/*
 * Checks creatures run by a server, from three sides. One live check fights, loots, skins and
 * tames them, then goes back offline; another has a lich cast on the hero and sends a bleed the
 * other way. The third runs the simulation itself, `MobWorld`, with seeded draws and a clock moved
 * by hand, to judge marked creatures by exact figures. In the live checks the game holds mirrors
 * in `g.netMobs`, sends blows as requests and takes health from the answers. Creatures move and
 * strike meanwhile, so the hero is often refilled and placed anew.
 */
import { makeRng } from "../../../../base/random";
import { MARKED, markedDef } from "../../../../combat/rules/marked";
import { resolveMobStrike } from "../../../../combat/rules/mobs/strike";
import { MobWorld } from "../../../../combat/rules/mobs/world";
import type { Creature } from "../../../../combat/types";
import { MONSTERS, QUESTS } from "../../../../data/index";
import type { Corpse } from "../../../../game/types";
import type { DebugApi } from "../../../types";
import { botState, liveServer } from "../../fixtures/live-server";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

/** Creatures that a server runs, and the simulation that runs them. */
const check = checksOf("monstros");
/**
 * Same group, but headless, as the simulation check joins no server.
 */
const rule = checksOf("monstros", { headless: true });

/**
 * Prefers `netPos`, the place the server gave, because the server judges distance by its own
 * positions. A creature without one falls back to `pos`.
 */
const place = ({ netPos, pos }: Creature): { x: number; z: number } => netPos ?? pos;

/**
 * Finds the first living mirror of the type in the map's order of insertion, which need not be the
 * nearest.
 */
const mirrorOf = ({ g }: DebugApi, type: string): Creature | undefined =>
  [...g.netMobs.values()].find((creature) => creature.type === type && creature.alive);

const hitLucky = (d: DebugApi, foe: Creature) => d.withRng("lucky", () => d.g.resolvePlayerHit(foe));

check(
  220,
  "monstros do servidor: modo online, golpe como intenção, distância, morte, crédito, saque com direito e volta ao offline",
  async (a, d) => {
    const live = await liveServer(a, d);
    if (!live) return;
    const { g } = d;
    const { until, heard } = live;
    const wait = (ms: number) => until(() => false, ms);
    d.skills({ espadas: 100, taticas: 100 });
    d.stats({ str: 100 });
    d.full();
    const [quest] = Object.entries(QUESTS).find(
      ([, { kind, targets }]) => kind === "kill" && targets?.includes("lobo"),
    ) ?? [""];
    g.quests().active = [];
    g.quests().offers = [quest];
    g.acceptQuest(quest);
    // Picked before joining so that the same creature can be followed: hidden while the server
    // runs the wild ones, and back in the list at the end. There may be none, which the assertions
    // allow for.
    const local = g.creatures.find((creature) => g.isLocalWild(creature));
    d.tp(124, -20);
    live.join();
    a.ok(await until(() => g.mobsDivivi && mirrorOf(d, "lobo"), 12_000), "modo online: lobo do servidor aparece");
    const wolf = mirrorOf(d, "lobo") as Creature;
    const me = g.net?.id;
    // A missing id becomes NaN, which is not above 0, so the assertion below fails instead of the
    // line throwing.
    const netId = Number(wolf?.net);
    a.ok(netId > 0 && g.creatures.includes(wolf), "lobo de rede está entre as criaturas (alvo, magias)");
    a.ok(!local?.model.root.visible, "monstros selvagens locais escondidos");
    a.ok(
      !g.creatures.some((creature) => g.isLocalWild(creature)),
      "locais fora da lista de criaturas (alvo automático, animais e magias não acham monstro invisível)",
    );
    const near = g.nearestEnemy(400);
    a.ok(!near || near.net != null, `alvo automático só acha monstro do servidor (${near?.type})`);
    // Ties a message to this very wolf, as others of its kind may be striking at the same time.
    const about = (type: string) => heard.some((message) => message.t === type && message.id === netId);
    a.ok(await until(() => about("mstrike"), 10_000), "o lobo do servidor ataca o jogador");
    d.full();

    const { hp } = wolf;
    d.tp(place(wolf).x + 30, place(wolf).z);
    // The server has to learn the hero's new place first, or it would judge the blow by the old
    // one.
    await wait(400);
    // On a mirror this asks the server for damage. From 30 units off the request must come back as
    // an error, with the wolf's health untouched.
    wolf.takeDamage(20, g.me);
    const tooFar = () => heard.some(({ t, err }) => t === "mob_err" && err.includes("longe"));
    a.ok(await until(tooFar), "golpe de longe recusado pelo servidor");
    a.eq(wolf.hp, hp, "vida do lobo não mudou");

    // Reads the creature's place at each call, since it has moved on since the last one.
    const beside = (creature: Creature, dx: number) => {
      d.full();
      d.tp(place(creature).x + dx, place(creature).z);
    };
    beside(wolf, -1.2);
    d.target(wolf);
    await wait(300);
    await hitLucky(d, wolf);
    const confirmed = () => heard.some(({ t, id, by }) => t === "mdmg" && id === netId && by === me);
    a.ok(await until(confirmed), "golpe confirmado pelo servidor (mdmg)");
    a.lt(wolf.hp, hp, `vida do lobo vem do servidor (${wolf.hp}/${wolf.maxHp})`);
    const kills = g.state.kills ?? 0;
    // At most 40 rounds, each with 250 ms for the answer, because `wolf.alive` changes by the
    // server's word and not by the blow itself. Placing and refilling the hero in the loop makes
    // up for a wolf that moves and bites.
    for (let i = 0; i < 40 && wolf.alive; i++) {
      beside(wolf, -1.2);
      await hitLucky(d, wolf);
      await wait(250);
    }
    a.ok(!wolf.alive, "lobo morreu no servidor");
    a.ok(await until(() => g.state.kills === kills + 1), "crédito do abate (mkill)");
    a.eq(g.quests().active[0]?.got, 1, "abate conta no contrato");
    // Searches the server's wolf bodies afresh at each call; `holds` narrows the choice, and its
    // default accepts whichever comes first.
    const corpseOf = (holds: (corpse: Corpse) => unknown = () => true) =>
      g.corpses.find((corpse) => corpse.net != null && corpse.type === "lobo" && holds(corpse));
    a.ok(await until(() => corpseOf(), 6000), "corpo do servidor aparece");
    const corpse = corpseOf() as Corpse;
    a.ok(corpse.mine, "o corpo é meu (direito de saque)");
    // The rest of the pack is about: whoever dies here is a ghost, whom the server does not hear.
    for (let second = 0; second < 8; second++) {
      d.full();
      await wait(1000);
    }
    a.ok(
      g.netMobs.has(netId) && wolf.model.root.visible && wolf.state === "dead",
      "corpo do lobo ainda no chão depois de 8 s (enquanto há corpo para saquear)",
    );

    // The second client is put one unit from the body, by greeting and by state alike, so the
    // refusal cannot be put down to distance.
    const thief = await live.bot();
    thief.send({ t: "hello", nv: 2, name: "Abutre", x: corpse.x + 1, z: corpse.z });
    await thief.next("welcome");
    thief.send({ ...botState(g), x: corpse.x + 1, z: corpse.z });
    await wait(300);
    const denied = await thief.ask({ t: "mloot", c: corpse.net, w: "all" }, "mob_err");
    a.ok(denied, "outro jogador não saqueia o meu corpo");

    const standAt = async (point: { x: number; z: number }) => {
      d.full();
      d.tp(point.x + 1, point.z);
      await wait(300);
    };
    await standAt(corpse);
    const { gold } = g.state;
    const bag = g.state.inv.length;
    // Read before the looting, which empties the body. What a wolf carries is drawn by lot, so a
    // gain in gold or items is asked for just when there was something to take.
    const full = corpse.gold > 0 || corpse.items.length > 0;
    g.takeLoot(corpse, "all");
    a.ok(await until(() => heard.some(({ t }) => t === "mlooted")), "saque confirmado pelo servidor");
    if (full) a.ok(g.state.gold > gold || g.state.inv.length > bag, "ouro/itens recebidos");
    else a.ok(true, "corpo vazio (sorteio)");
    // Looked up again instead of reusing `corpse`, which may have left the list once it was
    // looted.
    const hide = corpseOf(({ skinned }) => !skinned);
    if (hide) {
      await standAt(hide);
      d.give("adaga", 1, { mat: "cobre" });
      g.skinCorpse(hide);
      a.ok(await until(() => heard.some(({ t }) => t === "mskinned")), "esfolado pelo servidor");
      a.ok(hide.skinned && hide.items.length, `couro no corpo (${hide.items.map(({ id }) => id)})`);
    } else a.ok(true, "corpo já sem couro");
    // Skinning put the hide into the body, so it has to be emptied once more before the server
    // takes it away.
    const skinned = corpseOf((each) => each.skinned);
    if (skinned) {
      await standAt(skinned);
      g.takeLoot(skinned, "all");
      a.ok(await until(() => !g.corpses.includes(skinned), 4000), "esfolado e saqueado: o corpo some (servidor)");
    } else a.ok(true, "sem corpo esfolado para conferir");

    // A blow breaks taming off, and the server's wolves strike as often while this page is slow: away from them.
    d.tp(55, 42);
    if (await until(() => mirrorOf(d, "coelho"))) {
      let prey = mirrorOf(d, "coelho") as Creature;
      d.skill("domar", 120);
      const pets = g.pets.length;
      // Up to 10 tries, with a longer list of pets as the sign of success. A try ends when
      // `status.taming` clears, but the pet comes with the server's consent, hence the further
      // wait of up to 2.5 s.
      for (let i = 0; i < 10 && g.pets.length === pets; i++) {
        // It hops about, and another may be the nearest by now.
        prey = mirrorOf(d, "coelho") ?? prey;
        d.full();
        d.tp(place(prey).x + 1.5, place(prey).z);
        await wait(300);
        // The wait is inside the callback so that the lucky draws last until the taming has run
        // its course.
        await d.withRng("lucky", async () => {
          g.startTaming(prey);
          await until(() => !g.status.taming);
        });
        await until(() => g.pets.length > pets, 2500);
      }
      const pet = g.pets.at(-1);
      // Feeds the label below, so that a failed taming says whether the server refused it.
      const refusals = () => heard.flatMap(({ t, err }) => (t === "mob_err" ? err : [])).join("; ");
      a.ok(
        g.pets.length === pets + 1 && pet?.type === "coelho" && pet.net == null,
        `coelho domado vira pet local: ${g.state.ghost ? "o herói morreu" : refusals()}`,
      );
      // A tamed creature changes hands: the pet is local and has no `net`, so its mirror must go
      // or the rabbit would be there twice.
      a.ok(await until(() => !g.netMobs.has(prey.net as number)), "coelho some da lista do servidor");
    } else a.ok(true, "sem coelho do servidor por perto");
    const strikes = heard.filter(({ t }) => t === "mstrike");
    a.ok(
      strikes.every(({ res, dmg }) => ["hit", "parry", "miss"].includes(res) && Number.isFinite(dmg)),
      "golpes de monstro trazem o resultado do servidor",
    );
    g.net?.close?.(true);
    // A short step gives the game a turn to act on the closed connection before its lists are
    // judged.
    d.step(0.2);
    a.ok(
      !g.mobsDivivi && !g.creatures.some(({ net }) => net != null),
      "sem servidor: monstros de rede removidos (offline como antes)",
    );
    a.ok(!local || g.creatures.includes(local), "sem servidor: os monstros locais voltam para a lista");
  },
);

check(
  221,
  "poderes do servidor: lich conjura no jogador (dano local), sangramento do golpe especial vai ao servidor, hora do mundo",
  async (a, d) => {
    const live = await liveServer(a, d);
    if (!live) return;
    const { g } = d;
    const { until, heard } = live;
    // The lich's spell may leave poison or paralysis behind, which must not follow the hero into
    // the next check.
    onEnd(() => {
      g.status.poison = null;
      g.status.para = 0;
    });
    d.skill("espadas", 100);
    d.stats({ str: 100 });
    d.full();
    d.tp(108, 60);
    // Set before joining, so that agreement with the server's hour proves that the welcome
    // replaced this value.
    g.state.dayTime = 0.999;
    live.join();
    await until(() => heard.some(({ t }) => t === "welcome"));
    const day = heard.find(({ t }) => t === "welcome")?.day;
    a.finite(day, "boas-vindas com a hora do mundo");
    const now = g.state.dayTime;
    // A tolerance of 0.01, because the hour runs on between the welcome and this reading.
    a.near(now, day, 0.01, `hora do jogo sincronizada com o servidor (${now.toFixed(3)})`);
    a.ok(await until(() => mirrorOf(d, "lich"), 12_000), "lich do servidor aparece");
    const lich = mirrorOf(d, "lich") as Creature;
    const netId = lich.net;
    const cast = () => heard.find(({ t, id }) => t === "mcast" && id === netId);
    // The lich casts in its own time. For up to 40 rounds of 300 ms, 12 s in all, the hero is
    // refilled and put back 8 units away, until a cast by this very lich is heard.
    for (let i = 0; i < 40 && !cast(); i++) {
      d.full();
      d.tp(place(lich).x + 8, place(lich).z);
      await until(() => false, 300);
    }
    a.eq(cast()?.to, g.net?.id, `lich conjura ${cast()?.s} no jogador`);
    // Lightning strikes at once: the wound may be there already.
    const felt = () => g.state.hp < g.maxHp || g.status.poison || (g.status.para ?? 0) > 0;
    a.ok(await until(felt), `efeito da magia ${cast()?.s} aplicado no jogador`);

    d.full();
    g.status.para = 0;
    d.tp(place(lich).x + 1.3, place(lich).z);
    d.target(lich);
    await until(() => false, 300);
    // Puts a bleed straight on the mirror, which the next hit must hand over to the server. The
    // damage then comes back marked "bleed" under the hero's id, and the mirror's own status is
    // empty, or the wound would count twice.
    lich.status.bleed = { t: 6, dps: 9 };
    await hitLucky(d, lich);
    const bleeds = () =>
      heard.some(({ t, id, dot, by }) => t === "mdmg" && id === netId && dot === "bleed" && by === g.net?.id);
    a.ok(await until(bleeds, 5000), "sangramento no monstro do servidor");
    a.eq(Object.keys(lich.status).length, 0, "efeito não fica no monstro local (o servidor é quem aplica)");
  },
);

rule(
  293,
  "A7: criatura marcada no servidor (MobWorld) — sorteio na zona e no renascimento, vida, dano, ouro, rede e domar; cliente online",
  (a, d) => {
    const { g } = d;
    // The world's clock is a plain variable, so the wait for a respawn passes by setting it.
    let t = 1;
    const now = () => t;
    const zone = (type: string, x: number, r: number, count: number) => ({ type, x, z: 0, r, count });
    // The large goblin zone keeps the share of marked ones steady: about 90 of 3,000 are expected
    // at 0.03, and the tolerance of 0.012 admits roughly 54 to 126. The two other zones hold kinds
    // that must stay unmarked.
    const zones = [zone("goblin", 0, 30, 3000), zone("grul", 300, 5, 30), zone("coelho", 600, 5, 300)];
    const world = new MobWorld(zones, { mark: MARKED.chance, rnd: makeRng(5), now });
    const all = [...world.mobs.values()];
    const goblins = all.filter(({ type }) => type === "goblin");
    const marked = goblins.filter(({ mk }) => mk);
    a.near(marked.length / goblins.length, 0.03, 0.012, `marcados ${marked.length}/${goblins.length}`);
    a.ok(!all.some(({ type, mk }) => mk && type !== "goblin"), "nem chefe nem coelho marcados");
    const [one] = marked;
    const common = goblins.find(({ mk }) => !mk);
    if (!one || !common) return;
    // 120 is twice the 60 of a common goblin.
    a.ok(one.def === markedDef("goblin") && one.mhp === 120 && one.hp === 120, "definição e vida do marcado");
    const entry = world.netEntry(one);
    a.ok(entry.mk === 1 && entry.mh === 120, "rede: mk e mh");
    const plain = world.netEntry(common);
    a.ok(!("mk" in plain) && !("mh" in plain), "rede: o comum não leva nenhum dos dois");
    const blow = (def: typeof one.def): number => {
      // The same three draws for both goblins, begun anew with each blow, so the gap between 13
      // and 10 comes from their definitions. 13 is also the upper end of the marked goblin's
      // damage.
      const draws = [0, 0.9999, 0.9];
      let i = 0;
      return resolveMobStrike(def, { lv: 0 }, false, () => draws[i++ % 3] ?? 0).dmg;
    };
    a.eq(blow(one.def), 13, "golpe do marcado");
    a.eq(blow(common.def), 10, "golpe do comum");
    // The tamer stands on the goblin's own spot, so distance cannot be what refuses him.
    a.ok("err" in world.tame(one.id, { id: 1, x: one.x, z: one.z }, 100), "marcado não se doma");

    // A chance of 1 has to mark even on a draw as high as 0.999.
    const den = new MobWorld([zone("goblin", 0, 0.1, 1)], { mark: 1, rnd: () => 0.999, now });
    const [mob] = den.mobs.values();
    if (!mob) return;
    a.ok(mob.mk, "chance 1: marcado");
    // 180 exceeds the 120 health of a marked goblin, so one blow kills. Its 75 gold is three times
    // 25.
    const hit = den.damage(mob.id, { id: 1, x: mob.x, z: mob.z }, 180, "melee");
    a.eq("killed" in hit ? hit.killed?.gold : null, 75, "ouro ×3 no corpo");
    // The chance drops to 0 before the clock jumps, so the goblin comes back common, with 60 of
    // 60: the mark belongs to one life, not to the place.
    den.mark = 0;
    t = 10_000;
    den.tick(0.1, []);
    den.tick(0.1, []);
    a.ok(mob.st !== "dead" && !mob.mk && mob.mhp === 60 && mob.hp === 60, "renasce comum: sorteia de novo");
    // With the chance back at 1 a drawn goblin would be marked, so an unmarked event creature
    // proves that it takes no part in the draw.
    den.mark = 1;
    const guest = den.mobs.get(den.spawnEvent("goblin", 5, 5) ?? -1);
    a.ok(guest && !guest.mk, "criatura de evento nunca é marcada");
    // Both worlds start from the same seed, so their wolves stand alike if they used up the same
    // draws. A single extra draw for the mark would shift the places that follow.
    const places = (options: { mark?: number }) =>
      [...new MobWorld([zone("lobo", 0, 20, 20)], { ...options, rnd: makeRng(3), now }).mobs.values()]
        .map(({ x, z }) => `${x},${z}`)
        .join();
    a.eq(places({ mark: 0 }), places({}), "chance 0 não gasta sorteio");

    const mirror = g.newCreature("goblin", { net: 9997, pos: { x: 60, z: 20 }, hp: 120 });
    // No server holds this mirror, so the check has to dispose of it itself.
    onEnd(() => mirror.dispose());
    const told = { x: 60, z: 20, r: 0, hp: 120, st: "i", k: 0, sp: 0, tg: null };
    mirror.netApply({ ...told, mh: 120, mk: 1 });
    a.ok(
      mirror.marked && mirror.maxHp === 120 && mirror.def.dmg[1] === 13 && mirror.def.tame === null,
      "cliente online: espelho marcado",
    );
    // Nulls take the mark back: maximum health returns to 60 and the definition to the very object
    // in `MONSTERS`, not a copy.
    mirror.netApply({ ...told, hp: 60, mh: null, mk: null });
    a.ok(!mirror.marked && mirror.maxHp === 60 && mirror.def === MONSTERS.goblin, "e comum de novo");
  },
);
