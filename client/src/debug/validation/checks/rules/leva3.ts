import { ITEMS, QUESTS, RECIPES, VENDORS } from "../../../../data/index";
import { useFromBag } from "../../fixtures/bag";
import { checksOf } from "../../registry";

const check = checksOf("leva3", { headless: true });

check(
  165,
  "comida cura aos poucos (10 s, 5 s fora de combate) e tem recarga própria; poção e comida se somam",
  (a, d) => {
    const { g } = d;
    d.god(false);
    d.full();
    g.status.meal = null;
    g.foodCD = g.potionCD = 0;
    d.give("ensopado", 3);
    d.give("pocao_vida");
    g.state.hp = 10;
    g.inCombatT = 6;
    useFromBag(g, "ensopado");
    a.lt(g.state.hp, 12, "não cura na hora");
    a.ok(g.status.meal, "refeição em andamento");
    useFromBag(g, "ensopado");
    a.ok(d.logHas("satisfeito"), "segunda comida bloqueada pela recarga");
    const before = g.state.hp;
    useFromBag(g, "pocao_vida");
    a.gt(g.state.hp, before, "a poção ainda vale (recargas separadas)");

    g.state.hp = 10;
    g.status.meal = { left: 55, rate: 5.5 };
    for (let i = 0; i < 10; i++) {
      g.markCombat();
      d.step(0.5);
    }
    a.near(g.state.hp, 37.5, 3, `em combate: ~5,5/s (${g.state.hp.toFixed(1)})`);
    const middle = g.state.hp;
    g.inCombatT = 0;
    g.lastCombat = -99;
    d.step(3);
    a.ok(!g.status.meal || g.state.hp - middle >= 25, "fora de combate cura o dobro");
    a.ok(g.foodCD <= 2, "recarga de 10 s acabando");
    d.full();
    g.status.meal = null;
  },
);

const NEW_RECIPES = [
  ...["r_vig", "r_agi", "r_for", "r_exp", "r_agim", "r_pao", "r_torta", "r_caldo", "r_banq", "r_flf"],
  ...["r_vip", "r_arcoc", "r_luvas", "r_botas", "r_pcouro", "r_pmalha", "r_lplacas", "r_bplacas", "r_pplacas"],
];

check(
  167,
  "receitas novas: poções de atributo, explosiva em área, munição melhor primeiro, comida T4/T5, encomendas de peças",
  (a, d) => {
    const { g } = d;
    d.tp(-40, 60);
    d.clearArea(40);
    d.god();
    a.ok(
      NEW_RECIPES.every((id) => RECIPES.some((recipe) => recipe.id === id)),
      "19 receitas novas",
    );

    const strength = g.stat("str");
    g.potionCD = 0;
    d.give("pocao_forca");
    useFromBag(g, "pocao_forca");
    a.eq(g.stat("str"), strength + 10, "Poção de Força +10");

    const wolves = [5, 6].map((distance) => d.spawn("lobo", distance, { passive: true }));
    for (const wolf of wolves) wolf.hp = wolf.maxHp = 500;
    const [first, second] = wolves;
    d.target(first ?? null);
    d.give("pocao_explosiva");
    g.throwCD = 0;
    useFromBag(g, "pocao_explosiva");
    d.step(0.6);
    a.lt(first?.hp ?? 500, 500, "alvo ferido");
    a.lt(second?.hp ?? 500, 500, "vizinho ferido (área de 3 m)");
    for (const wolf of wolves) d.remove(wolf);

    d.give("flecha", 5);
    d.give("flecha_farpada", 5);
    a.eq(g.bestAmmo("flecha"), "flecha_farpada", "usa a farpada primeiro");
    d.clearInv();
    d.give("flecha", 5);
    a.eq(g.bestAmmo("flecha"), "flecha", "só flechas comuns");

    a.ok(ITEMS.caldo_brejo?.cure && ITEMS.banquete_cume?.stam, "comida T4 tira veneno, T5 dá vigor");
    a.ok(QUESTS.enc_botas && QUESTS.enc_perneiras, "encomendas de peças");
    a.ok(VENDORS.tobias?.stock.includes("farinha"), "Tobias vende farinha");
    a.ok(VENDORS.bruna?.stock.includes("botas_couro"), "Bruna vende botas");
    d.tp("town");
  },
);

check(
  168,
  "pergaminhos de poder: combate +luta/anatomia, ofício nas encomendas T4–T5, coleta nos mapas",
  async (a, d) => {
    const { g } = d;
    for (const skill of ["luta", "anatomia", "ferraria", "alquimia", "mineracao", "pesca"])
      a.ok(ITEMS[`poder_${skill}`], `poder_${skill}`);
    a.eq(Object.keys(ITEMS).filter((id) => id.startsWith("poder_")).length, 21, "21 pergaminhos");
    Object.assign(g.quests(), { active: [], offers: ["enc_guardiao"] });
    a.ok(g.acceptQuest("enc_guardiao"), "encomenda T5 aceita");
    d.clearInv();
    for (let i = 0; i < 2; i++) d.give("peitoral", 1, { mat: "valorita", by: "Eu" });
    await d.withRng("lucky", () => g.turnInQuest("enc_guardiao"));
    a.eq(g.countItem("poder_ferraria"), 1, "encomenda T5 pagou pergaminho de Ferraria");
  },
);
