/*
 * Runs two checks in which the game and a scripted second client share one real server, so that
 * what one sends reaches the other by way of that server. Both open alike: clear a field, join,
 * greet as a player near the hero, and poll until the game lists that player as a remote. One then
 * goes through messages, a party and healing, the other through blows, notoriety, spell effects
 * and deaths. `bot.msgs` holds what reached the second client and `heard` what reached the game.
 * Later steps rest on the party, aggressors and health that earlier ones left.
 */
import { sleep } from "../../../../base/clock";
import type { CombatTarget } from "../../../../combat/types";
import { rigReady } from "../../../../models/rig/rig";
import type { RemotePlayer } from "../../../../net/types";
import type { DebugApi } from "../../../types";
import { openField } from "../../fixtures/field";
import { botState, liveServer, type TestBot } from "../../fixtures/live-server";
import { checksOf } from "../../registry";

/** Words, friends and blows between the game and a second client on a real server. */
const check = checksOf("reputacao");

/** Brings a second player into view; answers his number. */
async function arrive(d: DebugApi, bot: TestBot, looks: object, dx = 1.5): Promise<number> {
  const { pos } = d.g;
  // `looks` is spread last, so a field in it would replace a default such as `x`.
  bot.send({ t: "hello", nv: 2, x: pos.x + dx, z: pos.z, ...looks });
  // With no welcome the answer is -1, which the callers' test for an id above 0 turns into a
  // failed assertion.
  return (await bot.next("welcome"))?.id ?? -1;
}

/**
 * One blow under the "lucky" random source, so that its outcome does not hang on chance. The cast
 * to `never` satisfies whatever parameter type the method declares.
 */
const strike = (d: DebugApi, foe: CombatTarget) => d.withRng("lucky", () => d.g.resolvePlayerHit(foe as never));

check(209, "social no servidor: mensagem privada, grupo sem fogo amigo e cura no colega", async (a, d) => {
  const live = await liveServer(a, d);
  if (!live) return;
  const { g } = d;
  const { until, heard } = live;
  openField(d, 40);
  d.full();
  live.join();
  const bot = await live.bot();
  // 1 is the OPEN state of a WebSocket: the greeting below needs a connection that can carry it.
  a.ok(await until(() => g.net?.connected && bot.ws.readyState === 1), "dois clientes conectados");
  const id = await arrive(d, bot, { name: "Ana Clara" }, 2);
  a.gt(id, 0, "bot conectado");
  const me = g.net?.id;
  // Each poll sends the bot's state anew before looking, so the wait does not hang on a single
  // message arriving at the right moment.
  const seen = await until(() => {
    bot.send(botState(g, 2, { hp: 60 }));
    return g.remotes.has(id);
  });
  a.ok(seen, "jogo vê o outro jogador");
  const ana = g.remotes.get(id) as RemotePlayer;
  ana.pos.copy(ana.target);

  g.pmCommand("Ana Clara oi, tudo bem?");
  // The command holds name and text in one string, and the name itself has a space. Matching the
  // bare text proves that the split came after the whole name.
  const letter = await until(() =>
    bot.msgs.some(({ t, from, text }) => t === "pm" && from === me && text === "oi, tudo bem?"),
  );
  a.ok(letter, "só a destinatária recebe a mensagem");
  a.ok(
    heard.some(({ t, echo }) => t === "pm" && echo),
    'eco "[Para …]" para quem mandou',
  );
  bot.send({ t: "pm", to: me, text: "tudo ótimo" });
  a.ok(await until(() => g.lastPm?.id === id), "mensagem recebida e guardada para /r");
  await sleep(450);
  // `/r` names nobody: it relies on `lastPm`, which is why the step above waits for it.
  g.sendChat("/r valeu");
  await sleep(450);
  g.pmSend("Ninguem Aqui", "oi");
  a.ok(await until(() => heard.some(({ t }) => t === "pm_err")), "jogador que não está online: aviso");

  g.partyInviteTo(ana);
  a.ok(await bot.next("pinvited"), "convite chegou");
  bot.send({ t: "paccept", from: me });
  a.ok(await until(() => g.party?.members.length === 2), "grupo formado");
  d.target(ana);
  // Attack is held for half a second of stepped time. The ally must have been dropped as target by
  // then, so a blow that merely did no harm would not pass.
  g.input.attack = true;
  d.step(0.5);
  g.input.attack = false;
  a.ok(g.target !== ana, "atacar colega de grupo é bloqueado");
  a.ok(d.logHas("é do seu grupo"), "aviso de colega de grupo");

  d.learn(["curar", "seta_magica"]);
  d.reagents(5);
  d.skill("magia", 100);
  d.full();
  // Spell, reagents, skill and a zero `castCD` take away other grounds for refusal, so a missing
  // `g.cast` can be put down to the ally as target.
  g.castCD = 0;
  d.target(ana);
  g.castSpell("seta_magica");
  a.ok(!g.cast, "magia de ataque no colega não sai");
  d.target(ana);
  g.castSpell("curar");
  a.eq(g.cast?.target, ana, "cura mira o colega de grupo");
  await d.withRng("lucky", () => d.stepUntil(() => !g.cast, 4));
  a.ok(
    await until(() => bot.msgs.some(({ t, from, amt }) => t === "pheal" && from === me && amt > 0)),
    "cura chegou ao colega",
  );
  // From 30, a heal of 25 gives 55; asking for 54 leaves one point of slack.
  g.state.hp = 30;
  bot.send({ t: "pheal", to: me, amt: 25, s: "curar" });
  a.ok(await until(() => g.state.hp >= 54), "cura do colega aplicada em mim");
  g.partyLeave();
});

check(
  210,
  "PvP com dois clientes no servidor: golpe, criminoso, efeito de magia, morte e assassinato",
  async (a, d) => {
    const live = await liveServer(a, d);
    if (!live) return;
    const { g } = d;
    const { until, heard } = live;
    openField(d, 40);
    d.stats({ str: 100 });
    d.full();
    live.join();
    const bot = await live.bot();
    a.ok(await until(() => g.net?.connected && bot.ws.readyState === 1), "dois clientes conectados");
    // `extra` is no part of a player's looks. It goes out with the valid fields to see that the
    // server drops it.
    const lk = { sex: "female", hair: "buns", hairColor: "#8a3a1a", beard: true, extra: "x".repeat(300) };
    const id = await arrive(d, bot, { name: "Rival", color: "#aa3333", skin: "#e0ac7e", lk });
    a.gt(id, 0, "bot recebeu boas-vindas");
    const me = g.net?.id;
    const here = () => bot.send(botState(g));
    const seen = await until(() => {
      here();
      return g.remotes.has(id);
    });
    a.ok(seen, "jogo vê o outro jogador");
    const rival = g.remotes.get(id) as RemotePlayer;
    if (rigReady()) a.eq(rival.model.inner?.sex, "female", "aparência do outro jogador chega pelo servidor");
    // Joins the state lists in order of arrival and takes the last entry on the rival that carries
    // `lk`, since an entry may come without it.
    const shown = heard
      .flatMap(({ t, list }) => (t === "states" ? list : []))
      .findLast((entry: { id: number; lk?: object }) => entry.id === id && entry.lk);
    const { extra: _, ...kept } = lk;
    // Comparing JSON text makes the order of the keys count as well as their values.
    a.eq(JSON.stringify(shown?.lk), JSON.stringify(kept), "servidor repassa só os campos válidos do lk");
    a.eq(rival.name, "Rival", "nome do outro jogador");
    const isMe = (entry: { id: number }) => entry.id === me;
    a.ok(await until(() => bot.msgs.some(({ t, list }) => t === "states" && list.some(isMe))), "bot vê o jogador");

    const { hp } = g.state;
    bot.send({ t: "hit", to: me, dmg: 12 });
    a.ok(await until(() => g.state.hp < hp - 6), "golpe do outro jogador causou dano");
    a.near(g.state.hp, hp - 12, 2, "dano = 12");
    a.eq(g.lastPvP, id, "último agressor");

    rival.pos.copy(rival.target);
    d.target(rival);
    a.eq(g.notoriety(), "b", "inocente antes");
    // The rival struck first, so this blow leaves the hero at "b". The same strike is repeated
    // once `aggressors` is cleared, and then it makes him "g".
    await strike(d, rival);
    const struck = await until(() => bot.msgs.some(({ t, from, dmg }) => t === "hit" && from === me && dmg > 0));
    a.ok(struck, "golpe chegou ao outro cliente");
    a.eq(g.notoriety(), "b", "legítima defesa: continua inocente");
    // The bot reports its own death with its notoriety: "g" gives credit without a murder, while
    // "b" further down costs a murder and 500 karma.
    bot.send({ t: "died", by: me, n: "g" });
    a.ok(await until(() => heard.some(({ t }) => t === "kill")), "crédito da morte");
    a.eq(g.state.murders, 0, "matar agressor criminoso não é assassinato");
    g.aggressors.clear();
    await strike(d, rival);
    a.eq(g.notoriety(), "g", "atacar inocente → criminoso (cinza)");

    const { x, z } = g.pos;
    bot.send({ t: "fx", k: "sp", s: "bola_de_fogo", x: x + 1.5, z, tx: x, tz: z });
    a.ok(
      await until(() => heard.some(({ t, k, s }) => t === "fx" && k === "sp" && s === "bola_de_fogo")),
      "efeito de magia chega com o id da magia",
    );
    g.netFx({ k: "sp", s: "raio", x, z });
    a.ok(
      await until(() => bot.msgs.some(({ t, s }) => t === "fx" && s === "raio")),
      "efeito do jogador chega ao outro cliente",
    );

    const { karma } = g.state;
    bot.send({ t: "died", by: me, n: "b" });
    a.ok(await until(() => g.state.murders === 1), "assassinato registrado");
    a.eq(g.state.karma, karma - 500, "karma −500");
    const told = () => heard.some(({ t, text }) => t === "chat" && text.includes("Rival foi morta"));
    a.ok(await until(told), "morte anunciada no chat");
    g.state.hp = 10;
    bot.send({ t: "hit", to: me, dmg: 30 });
    // Either sign will do, as the hero may still be dying or already be a ghost when polled.
    a.ok(await until(() => g.dyingT > 0 || g.state.ghost), "jogador morreu no PvP");
    const credit = await bot.next("kill");
    a.ok(credit, "bot recebeu a morte");
    a.eq(credit?.innocent, false, "vítima criminosa não conta assassinato");
    const dead = g.state.hp;
    bot.send({ t: "hit", to: me, dmg: 30 });
    // A condition that cannot hold makes `until` a plain wait, here 400 ms for a blow that must
    // change nothing.
    await until(() => false, 400);
    a.eq(g.state.hp, dead, "morto/fantasma ignora golpes");
    bot.ws.close();
    a.ok(await until(() => !g.remotes.has(id)), "outro jogador some ao sair");
  },
);
