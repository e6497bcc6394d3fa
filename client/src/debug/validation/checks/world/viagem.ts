import { CARAVAN_FARE, caravanFare } from "../../../../data/caravan-fare";
import { CARAVAN_POST_KEYS, CARAVAN_POSTS, postAt } from "../../../../data/caravan-posts";
import { persistenceOps } from "../../../../game/character/persistence";
import { normalizeState } from "../../../../game/rules/normalize";
import { loadSave } from "../../../../game/rules/saves";
import { fakeDivivi, sentOf } from "../../fixtures/fake-net";
import { EMOJI } from "../../fixtures/keys";
import { find, findAll, panelText } from "../../fixtures/page";
import { irAoMestre, mestreDoPosto } from "../../fixtures/travel";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("viagem");
const rule = checksOf("viagem", { headless: true });

check(
  311,
  "Mestres de Caravana: um em cada ponto seguro, com nome próprio, dentro do posto; os postos batem com os do mapa",
  (a, d) => {
    const { g } = d;
    const names = new Set<string>();
    for (const key of CARAVAN_POST_KEYS) {
      const post = CARAVAN_POSTS[key]!;
      d.tp(post.x, post.z);
      const master = mestreDoPosto(g, key);
      a.ok(master, `Mestre em ${post.name}`);
      if (!master) continue;
      names.add(master.name);
      a.eq(master.name, post.npc.name, "nome do Mestre");
      a.eq(g.riskAt(master.pos), "protegida", `${post.name}: zona segura`);
      const spot = g.travelSpot(key)!;
      a.ok(
        !g.world.grid.any(spot.x, spot.z, 0.5) && g.riskAt(spot) === "protegida" && postAt(spot.x, spot.z) === key,
        `${post.name}: a caravana deixa o viajante em chão livre e seguro`,
      );
      if (key !== "vila")
        a.ok(
          g.world.posts?.some(({ x, z }) => Math.hypot(x - post.x, z - post.z) < 0.5),
          `${post.name} no mesmo lugar do posto do mapa`,
        );
      irAoMestre(g, d, key);
      a.eq(g.findInteract()?.label, "Viajar", `${post.name}: ação`);
    }
    a.eq(names.size, 9, "um nome por região");
    const red = (key: string) => CARAVAN_POSTS[key]?.red;
    a.ok(red("swamp") && red("ice") && !red("ash") && !red("vila"), "Palafitas e Fortim marcados como área vermelha");
  },
);

check(
  312,
  "destino não visitado é recusado; chegar a pé destrava; a janela mostra conhecidos e desconhecidos com tier e custo; a viagem cobra e leva ao posto",
  (a, d) => {
    const { g } = d;
    d.gold(2000);
    a.eq(g.visits().join(), "vila", "só a vila no começo");
    irAoMestre(g, d, "vila");
    d.interact();
    a.eq(g.ui.panelMode, "viagem", "janela de viagem");
    a.ok(panelText().includes("Caravaneiro Anselmo"), "nome do Mestre");
    a.eq(findAll("#panel [data-vgo]").length, 0, "sem botão para onde não se foi");
    a.eq(panelText().split("ainda não visitado").length - 1, 8, "oito destinos por conhecer");
    for (const text of ["T4 · área vermelha", "T5 · área vermelha", "T3"]) a.ok(panelText().includes(text), text);
    a.ok(!EMOJI.test(panelText()), "sem emoji");
    d.clearLogs();
    a.ok(!g.travelGo("ash"), "recusada");
    a.ok(d.logHas("ainda não conhece"), "diz por quê");
    a.eq(g.state.gold, 2000, "nada cobrado");

    const ash = CARAVAN_POSTS.ash;
    d.tp(ash.x, ash.z);
    d.step(0.6);
    a.ok(g.visits().includes("ash") && d.logHas("Caminho conhecido"), "chegar destrava");

    irAoMestre(g, d, "vila");
    d.interact();
    const button = find("#panel [data-vgo=ash]") as HTMLButtonElement | null;
    a.ok(button && !button.disabled, "botão Viajar");
    const fare = caravanFare("vila", "ash", g.weight());
    a.ok(panelText().includes(`${fare} de ouro`), "preço na janela");
    button?.click();
    a.eq(postAt(g.pos.x, g.pos.z), "ash", "chegou ao posto");
    a.eq(g.state.gold, 2000 - fare, "cobrou o preço");
    a.eq(g.ui.panelMode, null, "janela fechada");
    a.ok(d.logHas("A caravana leva você"), "aviso da viagem");

    g.state.viagem = ["vila"];
    irAoMestre(g, d, "ash");
    d.interact();
    a.ok(g.visits().includes("ash"), "falar com o Mestre destrava");
    g.ui.closePanel();
    d.tp("town");
  },
);

rule(
  313,
  "custo cresce com o peso (base + ouro por kg, por trecho); recusado em combate, sem ouro e longe do Mestre",
  (a, d) => {
    const { g } = d;
    const { base, perKg } = CARAVAN_FARE;
    g.state.viagem = ["vila", "ash", "swamp", "ice"];
    d.gold(5000);
    a.eq(caravanFare("vila", "ash", 0), base, "sem carga");
    a.eq(caravanFare("vila", "ash", 10), base + 10 * perKg, "10 kg");
    a.eq(caravanFare("vila", "ice", 10), 3 * caravanFare("vila", "ash", 10), "três trechos");
    a.eq(caravanFare("ice", "vila", 10), caravanFare("vila", "ice", 10), "ida e volta iguais");
    a.gt(caravanFare("vila", "ash", 200), 10 * caravanFare("vila", "ash", 0), "200 kg pesam");

    irAoMestre(g, d, "vila");
    const before = g.weight();
    const light = caravanFare("vila", "ash", before);
    d.give("lingote_ferro", 50);
    const fare = caravanFare("vila", "ash", g.weight());
    const kilos = Math.ceil(before + 50 - 1e-9) - Math.ceil(before - 1e-9);
    a.eq(fare - light, perKg * kilos, "50 kg a mais");

    const refused = (why: string): void => {
      const { gold } = g.state;
      d.clearLogs();
      a.ok(!g.travelGo("ash") && d.logHas(why), `recusada: ${why}`);
      a.eq(g.state.gold, gold, "ouro intacto");
    };
    g.markCombat();
    refused("combate");
    g.inCombatT = g.hurtT = 0;
    d.gold(fare - 1);
    refused("Ouro insuficiente");
    d.gold(5000);
    d.tp(0, 6);
    refused("Mestre de Caravanas");

    irAoMestre(g, d, "vila");
    const far = caravanFare("vila", "swamp", g.weight());
    a.ok(g.travelGo("swamp") && postAt(g.pos.x, g.pos.z) === "swamp", "chega dentro do posto do Pântano");
    a.eq(g.riskAt(g.pos), "protegida", "nunca além do posto");
    a.eq(g.state.gold, 5000 - far, "dois trechos");
    d.tp("town");
  },
);

rule(
  314,
  "divivi: o servidor decide (salva antes, aplica ouro e revisão, recusa vira aviso); a destrava sobrevive a salvar e carregar",
  (a, d) => {
    const { g } = d;
    const here = (): string | null => postAt(g.pos.x, g.pos.z);
    onEnd(() => void d.tp("town"));
    d.gold(900);
    g.state.viagem = ["vila", "ash"];
    const sent = fakeDivivi(g, ["viagem", "ossario"]);
    irAoMestre(g, d, "vila");
    sent.length = 0;
    a.ok(g.travelGo("ash"), "pedido enviado");
    a.ok(sentOf(sent, "save")[0]?.now && sentOf(sent, "viajar")[0]?.to === "ash", "salva antes e manda o destino");
    a.ok(here() === "vila" && g.state.gold === 900, "espera o servidor");
    g.onNet({ t: "vok", to: "ash", cost: 40, kg: 10, gold: 860, rev: 12 });
    a.eq([here(), g.state.gold, g.state.srvRev].join(), "ash,860,12", "chegou com ouro e revisão do servidor");
    g.onNet({ t: "verr", err: "Você está em combate: a caravana só parte depois da luta." });
    a.ok(d.logHas("em combate"), "recusa vira aviso");
    g.onNet({ t: "vvis", l: ["swamp"] });
    a.ok(g.visits().includes("swamp"), "o servidor destrava");

    const visitsOf = (viagem: string[] | undefined) =>
      normalizeState({ ...structuredClone(g.state), viagem } as never).viagem?.join();
    a.eq(visitsOf(["vila", "ice", "xx", "ice"]), "vila,ice", "só postos que existem, uma vez");
    a.eq(visitsOf(undefined), "vila", "save antigo: só a vila");
    const KEY = "tessmar_save_validacao_viagem";
    onEnd(() => localStorage.removeItem(KEY));
    g.state.viagem = ["vila", "ash", "ice"];
    persistenceOps.save.call(g, KEY);
    a.eq(loadSave(KEY)?.viagem?.join(), "vila,ash,ice", "salvar e carregar");
  },
);
