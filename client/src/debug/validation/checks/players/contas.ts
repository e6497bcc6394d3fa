/*
 * Checks accounts on a real server in three runs. The first uses the game's own client: it
 * registers, saves, loses its session to another device, takes it back and resumes by token. The
 * second leaves the game's client aside and has bots send what the server must refuse, then
 * confirms that a proper session still works. The third carries a tutorial step through a save and
 * a login into the running game. Each run takes its own account name and builds on what that
 * account already holds, so the steps cannot be reordered freely.
 */
import { readStored } from "../../../../base/storage";
import type { ServerClient } from "../../../../net/client";
import type { NetMessage } from "../../../../net/types";
import { botName, liveServer, PASSWORD } from "../../fixtures/live-server";
import { checksOf } from "../../registry";

/** Accounts on a real server. */
const check = checksOf("contas");

check(
  216,
  "cadastro leva o personagem ao servidor; outro aparelho recebe e derruba a sessão; retomada por token; sair",
  async (a, d) => {
    const live = await liveServer(a, d);
    if (!live) return;
    const { g } = d;
    const { until, heard } = live;
    // The same client object is kept through the closes and joins below, so its `account` and
    // `token` can be followed across sessions.
    const net = g.net as ServerClient;
    const name = botName();
    // Counts confirmed saves. Passed to `until` as it is, a count of 0 reads as not yet.
    const saves = () => heard.filter(({ t, ok }) => t === "saved" && ok).length;
    g.state.name = "Contadora";
    d.gold(321);
    // Asked for before `join`, so the account appears once the connection is up.
    net.auth("register", name, PASSWORD);
    live.join();
    a.ok(await until(() => net.account === name), "conta criada ao conectar");
    a.ok(net.token?.startsWith(`${name}.`), "token guardado para este servidor");
    a.ok(!readStored("tessmar_tokens")?.includes(PASSWORD), "a senha não é guardada");
    a.ok(await until(saves), "conta nova recebe o personagem atual");

    d.gold(777);
    // Puts the last save far in the past, so the 30 s between saves are over. The first `netSave`
    // then goes out and starts the wait again, which is why the second answers false.
    g.netSavedAt = -1e9;
    a.ok(g.netSave(), "envia o personagem");
    a.ok(!g.netSave(), "não reenvia antes de 30 s");
    // The first confirmation came from the registration, so two are needed to prove this save.
    a.ok(await until(() => saves() >= 2), "servidor confirmou");

    const b = await live.bot();
    const login = await b.ask({ t: "login", user: name.toUpperCase(), pass: PASSWORD });
    a.ok(login?.ok, "login em outro aparelho (nome sem diferenciar maiúsculas)");
    a.eq(login?.char?.gold, 777, "outro aparelho recebe o ouro salvo");
    a.eq(login?.char?.name, "Contadora", "e o nome");
    a.ok(await until(() => heard.some(({ t }) => t === "kicked")), "sessão do jogo avisada");
    a.ok(await until(() => !net.connected), "sessão do jogo desconectada");
    a.eq(net.account, null, "sem conta após ser derrubado");
    // Gives an automatic reconnect 2.6 s to show itself. One would throw the other device out in
    // turn, and the two would go on ousting each other.
    await until(() => false, 2600);
    a.ok(!net.connected, "não reconecta sozinho (não derruba o outro aparelho de volta)");
    // Two changes go out together: the gold has to stick and the name must not. The login below
    // expects 999 and still the account's name.
    const saved = await b.ask({ t: "save", state: { ...login?.char, gold: 999, name: "Trocado" }, now: true }, "saved");
    a.ok(saved?.ok, "outro aparelho salvou");

    // A local amount unlike the saved 999, so the figure after login tells that the server's
    // character replaced this one.
    d.gold(5);
    net.auth("login", name, PASSWORD);
    live.join();
    const loaded = await until(() => net.account === name && g.state.gold === 999);
    a.ok(loaded, `personagem do servidor carregado (ouro ${g.state.gold})`);
    a.eq(g.state.name, "Contadora", "nome preso ao da conta");
    // A parent on the model's root means that it hangs in the scene again after the load.
    a.ok(g.model.root.parent, "herói reconstruído na cena");
    a.ok(await b.next("kicked"), "o outro aparelho é que cai agora");

    net.close(true);
    // Emptied so that messages from earlier sessions cannot meet the waits below.
    heard.length = 0;
    live.join();
    a.ok(await until(() => net.account === name), "reconexão retoma a conta pelo token, sem senha");
    net.logout();
    a.ok(await until(() => heard.some(({ t, out }) => t === "auth" && out)), "saiu da conta");
    a.eq(net.token, null, "token apagado");
    net.close(true);
    heard.length = 0;
    live.join();
    a.ok(await until(() => net.connected), "reconectou");
    // The connection is up, but a late resume could still set the account; 800 ms leave it time to
    // do so.
    await until(() => false, 800);
    a.eq(net.account, null, "sem token, entra sem conta (jogo segue offline/local)");
  },
);

check(
  217,
  "trapaças: salvar sem conta, personagem inválido/gigante, renomear, nome repetido, senha errada, força bruta e token falso",
  async (a, d) => {
    const live = await liveServer(a, d);
    if (!live) return;
    const name = botName();
    const [one, two] = [await live.bot(), await live.bot()];
    // Silence is no refusal: the server has to answer, and with a falsy `ok`.
    const refused = (reply: NetMessage | null): boolean => !!reply && !reply.ok;
    const save = (bot: typeof one, state: unknown, now?: boolean) => bot.ask({ t: "save", state, now }, "saved");
    const enter = (bot: typeof one, t: string, user: string, pass: string) => bot.ask({ t, user, pass });

    a.ok(refused(await save(one, { name: "Pirata", gold: 1e9 })), "salvar sem conta é recusado");
    const fresh = await enter(one, "register", name, PASSWORD);
    a.ok(fresh?.ok, "cadastro");
    a.eq(fresh?.char, null, "conta nova sem personagem");
    // Another password and other capitals, so it is the name alone, whatever its case, that stands
    // in the way.
    const taken = await enter(two, "register", name.toUpperCase(), "bruma905");
    a.ok(refused(taken) && taken?.err.includes("existe"), "nome repetido (maiúsculas) recusado");
    // Each row spoils one field and leaves the other good. The last two add a letter to the name,
    // so they cannot be turned down as already taken.
    for (const [user, pass, what] of [
      ["ab", PASSWORD, "nome curto"],
      ["../etc", PASSWORD, "caminho"],
      ["nome com espaço", PASSWORD, "espaço"],
      [`${name}x`, "abc", "senha curta"],
      [`${name}y`, "s".repeat(80), "senha longa"],
    ] as const)
      a.ok(refused(await enter(two, "register", user, pass)), `cadastro inválido: ${what}`);

    a.ok((await save(one, { name: "Primeiro", gold: 5 }, true))?.ok, "primeiro save");
    // The save is accepted but the rename does not take hold: the login further down gets the name
    // of the first save and the gold of the last.
    a.ok((await save(one, { name: "Renomeado", gold: 6 }))?.ok, "save com outro nome é aceito…");
    // The first three are valid JSON but not a character record; the fourth is a record whose one
    // field of 200,100 characters already passes the limit.
    for (const [state, what] of [
      [[1, 2], "lista"],
      ["texto", "texto"],
      [null, "nulo"],
      [{ name: "Primeiro", big: "x".repeat(200_100) }, "maior que 200 KB"],
    ] as const)
      a.ok(refused(await save(one, state, true)), `personagem inválido recusado: ${what}`);
    // No reply is awaited. The save that follows on the same connection proves it both open and
    // still signed in.
    one.send({ t: "chat", text: "a".repeat(5000) });
    const still = await save(one, { name: "Primeiro", gold: 7 });
    a.ok(still?.ok, "mensagem comum gigante é ignorada sem derrubar a conexão");

    const three = await live.bot();
    const char = (await enter(three, "login", name, PASSWORD))?.char;
    a.eq(char?.name, "Primeiro", "…mas o nome continua o da 1ª gravação");
    a.eq(char?.gold, 7, "último save vale");
    a.ok(await one.next("kicked"), "sessão anterior derrubada");
    // The login above moved the account to `three`, so `one` may no longer write to it; otherwise
    // an old session could overwrite newer progress.
    a.ok(
      refused(await save(one, { name: "Primeiro", gold: 1e6 })),
      "sessão derrubada não consegue mais salvar por cima",
    );
    const resume = (token: string) => two.ask({ t: "resume", token });
    // The form is right and the account exists, but the second part is made up.
    const forged = await resume(`${name}.caminho_verde`);
    a.ok(refused(forged) && forged?.expired, "token falso recusado");
    a.ok(refused(await resume(`${botName()}.caminho_verde`)), "token de conta inexistente recusado");
    // The wording matches that for a wrong password, so the reply does not tell whether an account
    // exists.
    const nobody = await enter(two, "login", `naoexiste_${name.slice(1, 5)}`, PASSWORD);
    a.ok(refused(nobody) && nobody?.err.includes("incorreta"), "conta inexistente: mesma mensagem de senha errada");
    // Five wrong tries are refused without a block. The sixth, with the right password, is the one
    // that meets it.
    for (let i = 1; i <= 5; i++) {
      const wrong = await enter(two, "login", name, `errada${i}`);
      a.ok(refused(wrong) && !wrong?.blocked, `senha errada ${i}`);
    }
    const blocked = await enter(two, "login", name, PASSWORD);
    a.ok(refused(blocked) && blocked?.blocked, "força bruta: conta bloqueada por 1 min, mesmo com a senha certa");
    a.ok((await save(three, { name: "Primeiro", gold: 8 }))?.ok, "quem já estava conectado continua jogando");
  },
);

check(297, "primeiros passos online: o passo vai e volta pela conta no servidor e continua avançando", async (a, d) => {
  const live = await liveServer(a, d);
  if (!live) return;
  const { g } = d;
  const name = botName();
  const account = { user: name, pass: PASSWORD };
  const here = await live.bot();
  a.ok((await here.ask({ t: "register", ...account }))?.ok, "cadastro");
  // The spread keeps the hero's other fields, so what is saved is a whole character and not just a
  // name and a tutorial step.
  const state = { ...g.state, name: "Guiada", tut: { step: 4, n: 0, t: 120 } };
  a.ok((await here.ask({ t: "save", state, now: true }, "saved"))?.ok, "salvo no passo 4");
  const char = (await (await live.bot()).ask({ t: "login", ...account }))?.char;
  a.eq(char?.tut?.step, 4, "o passo volta com a conta");
  g.loadState(char);
  a.ok(g.tutActive() && g.state.tut.step === 4, "guia ativo no passo 4");
  // Makes the bandage worth using: none under way, two in the bag and health at half.
  g.bandage = null;
  d.give("bandagem", 2);
  g.state.hp = Math.floor(g.maxHp / 2);
  g.useBandage();
  // No game time is stepped after the call, so starting the bandage is what moves the guide from 4
  // to 5.
  a.eq(g.state.tut.step, 5, "e continua: curou-se");
});
