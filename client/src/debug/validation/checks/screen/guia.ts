/*
 * Plays through the first-steps guide and the goals diary that takes over its HUD line once the
 * guide is done. Game events such as talking, killing, gathering, healing, selling and accepting a
 * contract move the guide's saved step and pay its prizes, while the diary stores the play time at
 * which a goal was met. The checks set that saved state directly, cause the event, then compare
 * the state with the objective line and the arrow. State changed by hand needs a redraw before the
 * line is read. Old and damaged saves go through the same cleaning functions that loading relies
 * on.
 */
import { DIARIO_GOALS } from "../../../../game/rules/aims/diary-goals";
import { cleanDiario, cleanTut } from "../../../../game/rules/aims/guide-record";
import { TUT_STEPS } from "../../../../game/rules/aims/guide-steps";
import { newCharacter } from "../../../../game/rules/creation";
import { normalizeState } from "../../../../game/rules/normalize";
import type { CharacterState, TutorialState } from "../../../../game/types";
import type { IslandRecord } from "../../../../island/types";
import type { DebugApi } from "../../../types";
import { stored } from "../../fixtures/copy";
import { openField } from "../../fixtures/field";
import { find, findAll, panelText, pointer, showHud, wholeHud } from "../../fixtures/page";
import { checksOf } from "../../registry";

const check = checksOf("guia");

/**
 * A missing element gives empty text, so the text assertions fail with a message instead of
 * throwing.
 */
const boxText = (): string => find("#tutobj")?.textContent ?? "";
const boxShown = (): boolean => !find("#tutobj")?.classList.contains("hidden");
const arrowShown = (): boolean => !find("#tutarrow")?.classList.contains("hidden");

/** Writes the objective anew, whatever it showed. */
function redraw(d: DebugApi): void {
  // The HUD remembers what it last drew; clearing that key makes the refresh below count as a
  // change.
  wholeHud(d)._tutKey = null;
  d.g.ui.tutRefresh();
}

/**
 * Puts the player at a given point of the guide with an empty diary. The target timer is zeroed so
 * that the next tutTick picks a target at once, and the redraw comes last because it reads the
 * state set above.
 */
function guide(d: DebugApi, tut: TutorialState): void {
  d.g.state.tut = tut;
  d.g.state.diario = { got: {} };
  d.g.tutTargetT = 0;
  redraw(d);
}

/** The player kills a creature that does not fight. */
function kill(d: DebugApi, type: string, distance = 3): void {
  d.spawn(type, distance, { passive: true }).die(d.g.me);
}

check(
  288,
  "primeiros passos: os 6 passos avançam pelos eventos do jogo, pagam 120 de ouro e 5 bandagens e somem do HUD",
  async (a, d) => {
    const { g } = d;
    const { state } = g;
    const tut = () => g.state.tut;
    guide(d, { step: 1, n: 0, t: 0 });
    a.eq(TUT_STEPS.length, 6, "6 passos");
    a.ok(g.tutActive(), "guia ativo");
    a.ok(boxShown() && boxText().includes("1/6") && boxText().includes("Maura"), `linha do passo: ${boxText()}`);
    a.ok(document.body.classList.contains("tut"), "o registro desce");

    const maura = g.npcs.find(({ vendor }) => vendor === "quests")!;
    // Away from Maura on purpose, so that the arrow has a direction to show.
    d.tp(12, 7);
    g.tutTick(0.01);
    a.near(g.tutTarget?.x ?? 0, maura.pos.x, 0.1, "a seta aponta a Maura");
    showHud(d);
    a.ok(arrowShown() && find("#tutarrow")?.style.transform.includes("rotate("), "seta visível e virada");
    // Baselines taken before the first step is finished, so the later sums include what the early
    // steps pay.
    const start = state.gold;
    const bandages = g.countItem("bandagem");
    d.tp(maura.pos.x + 1.2, maura.pos.z + 1.2);
    d.interact();
    g.ui.closePanel();
    a.eq(tut().step, 2, "falou com a Maura");

    openField(d);
    kill(d, "lobo");
    // The wolf dies first, while the count is still 0, so a wrongly counted kill would show at
    // once.
    a.eq(tut().n, 0, "lobo não conta");
    kill(d, "coelho");
    kill(d, "caranguejo");
    a.eq(tut().n, 2, "coelho e caranguejo contam");
    kill(d, "coelho");
    a.eq(tut().step, 3, "três pequenos: próximo passo");
    a.eq(g.countItem("bandagem"), bandages + 5, "5 bandagens");
    // The step has changed since the last target was chosen; without this the short tick could
    // keep the old one.
    g.tutTargetT = 0;
    g.tutTick(0.01);
    a.ok(g.tutTarget, "a seta aponta uma árvore");

    // One tree may run out before ten logs are cut, so up to six are tried. The bound keeps a
    // guide that never advances from looping forever.
    for (let round = 0; round < 6 && tut().step === 3; round++) {
      // A tree without a wood kind counts as pine, through the default in the pattern.
      const tree = d.nearestNode(({ kind, wood = "pinho" }) => kind === "tree" && wood === "pinho");
      if (!tree) break;
      d.goToNode(tree);
      d.clearArea(20);
      await d.withRng("lucky", async () => {
        d.interact();
        // Ends when the guide moves on or the chopping stops by itself, whichever is first, with
        // 40 as the limit.
        await d.stepUntil(() => tut().step !== 3 || !g.action, 40);
      });
      // If the guide advanced in mid-chop the action is still running, and it would carry on into
      // the bandage steps.
      g.cancelAction();
    }
    a.eq(tut().step, 4, "10 toras");
    a.eq(state.gold, start + 30, "30 de ouro");

    // Clears any bandage in progress, so that full health is what keeps this one from counting.
    g.bandage = null;
    d.full();
    g.useBandage();
    a.eq(tut().step, 4, "bandagem com a vida cheia não conta");
    g.bandage = null;
    // Rounded down to stay whole: a maximum of 75 gives 37.
    state.hp = Math.floor(g.maxHp / 2);
    g.useBandage();
    a.eq(tut().step, 5, "com meia vida conta");

    d.give("tora");
    const before = state.gold;
    const log = state.inv.findIndex(({ id }) => id === "tora");
    // The price has to be read before the sale, because selling takes the log out of this
    // inventory place. At a price of 3, gold must rise by 43: 3 from the sale and 40 from the
    // guide.
    const price = Math.round(g.sellUnitAt(state.inv[log]!, "tobias"));
    g.sell(log, false, "tobias");
    a.eq(tut().step, 6, "vendeu");
    a.ok(price > 0 && state.gold === before + price + 40, `venda (${price}) mais 40: ${state.gold - before}`);

    // Replaces the contract list, so the one wanted is on offer and no active contract stands in
    // the way.
    Object.assign(g.quests(), { active: [], offers: ["goblins"] });
    const last = state.gold;
    a.ok(g.acceptQuest("goblins"), "aceitou o contrato");
    a.eq(state.gold - last, 50, "50 de ouro");
    a.ok(tut().done && !g.tutActive(), "guia concluído");
    // The prize table must agree with what was paid along the way: 30 by the fourth step, 40 with
    // the sale and 50 with the contract make 120.
    const prizes = TUT_STEPS.reduce((sum, { prize }) => sum + (prize?.gold ?? 0), 0);
    a.eq(prizes, 120, "120 de ouro ao todo");
    a.ok(d.logHas("goblins e lobos", 60) && d.logHas("1ª meta", 60), "o registro diz o que vem depois");

    redraw(d);
    showHud(d);
    a.ok(!arrowShown(), "sem seta");
    const line = find("#tutobj");
    a.ok(boxShown() && line?.classList.contains("dia"), "a linha passa ao Diário");
    a.ok(boxText().includes("Diário") && boxText().includes("cavalo"), `1ª meta: ${boxText()}`);
    g.diarioHide(true);
    a.ok(!boxShown(), "Diário oculto");
    g.diarioHide(false);
    g.state.diario.oculto = true;
    redraw(d);
    a.ok(!document.body.classList.contains("tut"), "sem linha, o registro sobe");
    g.tutEvent("kill", { type: "coelho" });
    a.ok(tut().done, "depois de concluído nada muda");
  },
);

check(
  289,
  "primeiros passos: dá para dispensar (× com 2 toques) e retomar; save antigo que passou da 1ª hora pula o guia",
  (a, d) => {
    const { g } = d;
    // Looks the button up on every press, since a redraw may have replaced the element.
    const press = () => find("#tutx")?.dispatchEvent(pointer("pointerdown", 0, 0));
    // Starts in the middle of a step, so that resuming can be told apart from starting over.
    guide(d, { step: 2, n: 1, t: 30 });
    press();
    a.ok(g.tutActive() && boxText().includes("de novo"), "o 1º toque só pergunta");
    press();
    a.ok(!g.tutActive() && g.state.tut.off, "o 2º dispensa");
    redraw(d);
    a.ok(!boxShown(), "linha escondida");
    openField(d);
    kill(d, "coelho");
    // A rabbit would count in step 2, so an unchanged 1 shows that the dismissed guide ignores
    // events.
    a.eq(g.state.tut.n, 1, "dispensado não conta");
    g.ui.openPanel("settings");
    const resume = find("#settut");
    a.ok(resume?.textContent?.includes("Retomar"), "configurações oferecem retomar");
    resume?.click();
    a.eq([g.tutActive(), g.state.tut.step, g.state.tut.n].join(), "true,2,1", "retomado no mesmo passo");
    g.ui.closePanel();
    g.tutSkip();
    a.ok(!g.tutActive(), "dispensado de novo");

    const make = (name: string) => newCharacter(name, "#2f6fd6", "#e0ac7e", "guerreiro");
    a.eq(make("Novata").tut.step, 1, "personagem novo começa no passo 1");
    // Imitates a save from before the guide by removing its record and the play time, then lays
    // the given changes on top. Normalizing has to work out from the rest whether the guide is
    // still of use.
    const old = (changes: object): TutorialState => {
      const { tut: _tut, playT: _playT, ...record } = stored(make("Velha"));
      return normalizeState({ ...record, ...changes }).tut;
    };
    a.eq(old({}).step, 1, "save antigo ainda no começo: passo 1");
    // Any one of these is enough to treat the first hour as over. The play time, for example, is
    // 4000 seconds against the 3600 of an hour.
    const lived: [string, object][] = [
      ["contratos feitos", { quests: { active: [], offers: [], done: 2 } }],
      ["mais de uma hora", { playT: 4000 }],
      ["fama", { fame: 300 }],
      ["skill alta", { skills: { ...make("Velha").skills, espadas: 90 } }],
      ["ouro", { gold: 2500 }],
      ["casa", { house: { type: "cabana", x: 50, z: 50, ry: 0 } }],
    ];
    for (const [label, changes] of lived) {
      const tut = old(changes);
      a.ok(tut.done && !tut.off, `${label}: guia concluído`);
    }
    a.eq(old({ tut: { step: 4, n: 2, t: 99 } }).step, 4, "passo salvo continua");
    const save = make("Velha") as CharacterState;
    // An unreadable step falls back to 1, while 99, beyond the six steps, means finished.
    a.eq(cleanTut({ step: "x", n: -3 }, save).step, 1, "passo inválido vira 1");
    a.ok(cleanTut({ step: 99 }, save).done, "passo além do fim: concluído");
  },
);

check(
  294,
  "A10: Diário de metas — cavalo, Cinzaterra, peça T3, 1º chefe, cabana e Grão-Mestre marcam; a linha do guia mostra a próxima; toque abre a lista",
  (a, d) => {
    const { g } = d;
    const { state } = g;
    // A function rather than a stored object, because state.diario is replaced during this check
    // and an old reference would go stale.
    const got = () => state.diario.got;
    const line = (...parts: string[]): void => {
      redraw(d);
      for (const part of parts) a.ok(boxText().includes(part), `linha com ${part}: ${boxText()}`);
    };
    // This play time is the value the horse goal must carry further down.
    state.playT = 600;
    guide(d, { step: 7, n: 0, t: 0, done: true });
    a.eq(DIARIO_GOALS.map(({ id }) => id).join(), "cavalo,cinzaterra,peca_t3,chefe,cabana,gm", "metas em ordem");
    state.gold = 230;
    line("0/6", "cavalo", "230/550");
    a.ok(boxShown() && find("#tutobj")?.classList.contains("dia"), "linha do Diário");
    showHud(d);
    a.ok(!arrowShown(), "sem prazo nem caminho: sem seta");

    g.diarioCheck();
    a.eq(Object.keys(got()).length, 0, "sem cavalo nada marca");
    state.pets = [{ type: "cavalo", name: null, hp: 60, command: "seguir" }];
    g.diarioCheck();
    a.eq(got().cavalo, 600, "cavalo com o tempo de jogo");
    a.ok(d.logHas("Diário de metas", 5), "anunciado");
    // The horse is gone again, yet the line must say 1/6: a goal once met stays met.
    state.pets = [];
    line("1/6", "Cinzaterra");

    // Copies the two numbers, since g.pos changes with the teleport.
    const { x, z } = g.pos;
    d.tp(1000, 0);
    g.diarioCheck();
    a.ok("cinzaterra" in got(), "chegou a Cinzaterra");
    d.tp(x, z);
    d.give("espada_larga", 1, { mat: "cobre" });
    g.diarioCheck();
    a.ok(!("peca_t3" in got()), "cobre (T2) não basta");
    // Copper in the bag was not enough, so the bronze piece goes to the bank, which shows that
    // stored items are searched too.
    state.bank.items.push({ id: "espada_larga", qty: 1, mat: "bronze" });
    g.diarioCheck();
    a.ok("peca_t3" in got(), "bronze no banco conta");
    state.bank.items.pop();

    openField(d);
    // No diarioCheck follows, because the kill itself has to mark the goal.
    kill(d, "grul", 4);
    a.ok("chefe" in got(), "Grul conta como chefe");
    // Holds just enough of an island for the goal, hence the cast. It is deleted right after the
    // check, before other code can meet a partial record; the mark stays.
    state.ilha = { nivel: 1, porto: "vila", bau: [] } as unknown as IslandRecord;
    g.diarioCheck();
    delete state.ilha;
    a.ok("cabana" in got(), "ilha");
    line("Grão-Mestre", "5/6");
    d.skill("pesca", 100);
    g.diarioCheck();
    a.ok("gm" in got() && d.logHas("Todas as metas", 5), "todas as metas");
    redraw(d);
    a.ok(!boxShown(), "sem meta, sem linha");

    // Reopens five goals so that the line comes back. The 60 seconds stored here must read as 1
    // min in the list.
    state.diario = { got: { cavalo: 60 } };
    redraw(d);
    find("#tutobj .tuttx")?.click();
    a.eq(g.ui.panelMode, "diario", "toque abre a lista");
    const text = panelText();
    for (const part of ["Uma montaria", "Conquistada com 1 min", "Em aberto"]) a.ok(text.includes(part), part);
    a.eq(findAll("#panel .dmeta").length, 6, "6 metas");
    find("#diahud")?.click();
    redraw(d);
    a.ok(state.diario.oculto && !boxShown(), "ocultar do HUD");
    find("#diahud")?.click();
    a.ok(!state.diario.oculto, "mostrar de novo");
    g.ui.closePanel();
    redraw(d);
    find("#tutx")?.dispatchEvent(pointer("pointerdown", 0, 0));
    a.ok(state.diario.oculto, "um toque no × oculta");
    g.ui.openPanel("settings");
    find("#setdia")?.click();
    a.eq(g.ui.panelMode, "diario", "configurações abrem o Diário");
    g.ui.closePanel();
    // Hiding the diary would also hide the line, so that flag goes first and the dismissed guide
    // is tested alone.
    delete state.diario.oculto;
    state.tut.off = true;
    redraw(d);
    a.ok(!boxShown(), "guia dispensado: sem linha");
    delete state.tut.off;

    // The unknown goal xx and the negative time of gm are dropped, and the 1 becomes a real true.
    const clean = cleanDiario({ got: { cavalo: 5, xx: 3, gm: -1 }, oculto: 1 });
    a.eq(JSON.stringify(clean), '{"got":{"cavalo":5},"oculto":true}', "limpeza do save");
    const { diario: _diario, ...without } = stored(state);
    a.eq(JSON.stringify(normalizeState(without).diario), '{"got":{}}', "save sem Diário");

    // A marker at the end of the log: had the goal been announced, a newer line would stand after
    // it.
    g.ui.log("-- carregou --");
    state.diario = { got: {} };
    state.pets = [{ type: "cavalo", name: null, hp: 60, command: "seguir" }];
    // Together with diarioRead this puts the diary back to its state just after loading, when
    // goals already met are marked without a message.
    g.diarioT = 0;
    g.diarioRead = false;
    g.tutTick(0.01);
    a.ok("cavalo" in got() && d.lastLogs(1)[0]?.includes("-- carregou --"), "ao carregar, marca sem anunciar");
    state.pets = [];
  },
);

check(441, "a seta dourada mostra também quem está perto, mas fora da tela ou embaixo do HUD", (a, d) => {
  const { g } = d;
  guide(d, { step: 1, n: 0, t: 0 });
  const maura = g.npcs.find(({ vendor }) => vendor === "quests")!;
  // Stands the player the given distance from Maura towards lower z, lets two seconds pass for the
  // view to settle, and zeroes the HUD's timer so the arrow is worked out afresh.
  const shows = (south: number): boolean => {
    d.tp(maura.pos.x, maura.pos.z - south);
    d.step(2);
    g.tutTick(1);
    const hud = wholeHud(d);
    hud.tutT = 0;
    showHud(d);
    return arrowShown();
  };
  a.ok(!shows(1.5), "Maura na tela: sem seta");
  // She is still close by, so a rule based on distance alone would hide the arrow here.
  a.ok(shows(6.5), "Maura a 6,5 m, abaixo da tela: seta");
});
