import { makeRng } from "../../../../base/random";
import { rollLoot } from "../../../../combat/rules/loot";
import {
  BANK_SLOTS,
  duraCur,
  duraMax,
  ITEMS,
  MONSTERS,
  npcRepairCost,
  REAGENT_PRICE,
  REAGENTS,
  RECIPES,
  sellPrice,
  VENDORS,
  vendorPrice,
} from "../../../../data/index";
import type { ItemPiece } from "../../../../data/types";
import { openField } from "../../fixtures/field";
import { find, wholeHud } from "../../fixtures/page";
import { checksOf } from "../../registry";
import { onEnd, swap } from "../../undo";

const check = checksOf("economia");
const rule = checksOf("economia", { headless: true });

rule(101, "comprar e vender", (a, d) => {
  const { g } = d;
  d.gold(1000);
  g.buy("adaga", "bruna");
  a.eq(g.state.gold, 1000 - (ITEMS.adaga?.price ?? 0), "pagou o preço");
  a.ok(g.countItem("adaga") >= 1, "comprou");
  const { gold } = g.state;
  g.sell(g.state.inv.findIndex(({ id }) => id === "adaga"));
  a.gt(g.state.gold, gold, "vendeu");
  d.gold(0);
  const katanas = g.countItem("katana");
  g.buy("katana", "bruna");
  a.eq(g.countItem("katana"), katanas, "sem ouro não compra");
});

rule(102, "todos os itens à venda podem ser comprados", (a, d) => {
  for (const [vendor, def] of Object.entries(VENDORS))
    for (const id of def?.stock ?? []) {
      d.clearInv();
      d.gold(1_000_000);
      d.g.buy(id, vendor);
      a.ok(d.g.countItem(id) > 0, `${vendor}: ${id}`);
    }
});

rule(103, "banco: depositar/retirar itens e ouro", (a, d) => {
  const { g } = d;
  const katana = (stack: { id: string }) => stack.id === "katana";
  d.give("katana");
  g.deposit(g.state.inv.findIndex(katana));
  a.ok(g.state.bank.items.some(katana), "no banco");
  g.withdraw(g.state.bank.items.findIndex(katana));
  a.eq(g.countItem("katana"), 1, "retirado");
  d.gold(500);
  g.bankGold(300);
  a.eq(g.state.gold, 200, "ouro na bolsa");
  a.eq(g.state.bank.gold, 300, "ouro no banco");
  g.bankGold(-100);
  a.eq(g.state.gold, 300, "ouro retirado");
  a.eq(BANK_SLOTS, 120, "casas do banco");
});

rule(104, "saquear corpo e esfolar com lâmina", (a, d) => {
  const { g } = d;
  openField(d);
  const deer = d.spawn("cervo", 2, { passive: true });
  deer.die(g.me);
  const corpse = g.corpses.find((each) => each.c === deer);
  a.ok(corpse, "corpo");
  if (!corpse) return;
  g.unequip("weapon");
  g.removeItem("adaga", 9);
  g.removeItem("tesoura", 9);
  g.skinCorpse(corpse);
  a.ok(!corpse.skinned, "sem lâmina não esfola");
  d.equip("adaga");
  g.skinCorpse(corpse);
  a.ok(corpse.skinned, "esfolou");
  corpse.gold = 7;
  const { gold } = g.state;
  g.takeLoot(corpse, "all");
  a.eq(g.state.gold, gold + 7, "ouro do corpo");
  a.ok(g.countItem("couro") || g.countItem("carne_crua"), "itens da pele");
});

rule(106, "mochila cheia recusa itens", (a, d) => {
  d.clearInv();
  d.give("adaga", 48);
  a.eq(d.g.addItem("katana"), false, "sem lugar");
});

check(
  158,
  "durabilidade: máxima por tier, desgaste, quebra com sucata, reparo na bigorna e com a Ferreira Bruna",
  async (a, d) => {
    const { g } = d;
    const hud = wholeHud(d);
    d.tp("town");
    d.clearInv();
    const sword = (mat: string): ItemPiece => ({ id: "espada_larga", mat });
    const most = ["ferro", "cobre", "bronze", "verita", "valorita"].map((mat) => duraMax(sword(mat)));
    a.eq(most.join(), "40,50,65,80,100", "máxima por tier");
    a.eq(duraMax({ ...sword("ferro"), exc: true }), 48, "Excepcional +20%");
    d.give("picareta");
    d.equip("espada_larga", { mat: "cobre" });
    const weapon = () => g.state.equip.weapon ?? { id: "" };
    const wear = (points: number) => g.wearEquip("weapon", points);
    wear(10);
    a.eq(duraCur(weapon()), 40, "desgasta 10 (50 → 40)");

    // Worn together, the other pieces would take most of the wear of the one that is looked at.
    for (const slot of ["shield", "helm", "hands", "legs", "feet", "back"]) g.unequip(slot);
    d.equip("peitoral");
    d.god(true);
    d.skills({ espadas: 100, taticas: 100 });
    const orc = d.target(d.spawn("orc", 2));
    const chest = () => g.state.equip.chest ?? { id: "" };
    const before = [duraCur(weapon()), duraCur(chest())] as const;
    await d.withRng("seed:5", () => {
      for (let i = 0; i < 400 && orc.alive; i++) {
        g.resolvePlayerHit(orc);
        g.creatureStrike(orc, g.me);
        orc.hp = orc.maxHp;
      }
    });
    a.lt(duraCur(weapon()), before[0], `arma gasta: ${before[0]} → ${duraCur(weapon())}`);
    a.lt(duraCur(chest()), before[1], `peitoral gasto: ${before[1]} → ${duraCur(chest())}`);
    d.remove(orc);
    d.god(false);

    const max = duraMax(weapon());
    d.skill("ferraria", 100);
    await d.withRng("lucky", () => g.repairItem({ eq: "weapon" }));
    a.eq(duraCur(weapon()), max, "reparo do jogador: cheia");
    wear(5);
    d.skill("ferraria", 0);
    await d.withRng("unlucky", () => g.repairItem({ eq: "weapon" }));
    a.eq(duraMax(weapon()), max - 1, "falha: perde 1 da máxima");
    wear(20);
    const price = npcRepairCost(weapon());
    a.gt(price, 0, "preço do reparo");
    d.gold(1000);
    g.repairItem({ eq: "weapon" }, true);
    a.eq(g.state.gold, 1000 - price, "cobrou");
    a.eq(duraCur(weapon()), duraMax(weapon()), "cheia de novo");
    a.eq(duraMax(weapon()), max - 2, "reparo pago também perde 1");

    wear(3);
    onEnd(() => hud.closePanel());
    swap(hud, "ctab", { "craft:bigorna": "rep" });
    hud.openCraft("bigorna");
    a.ok(find('#panel [data-rep="eq:weapon"]'), "bigorna lista a espada");
    hud.vendTab = "rep";
    hud.openVendor("bruna");
    a.ok(find('#panel [data-nrep="eq:weapon"]'), "Bruna lista a espada");
    hud.vendTab = "buy";
    hud.closePanel();

    const scrap = g.countItem("lingote_cobre");
    wear(999);
    a.ok(!g.state.equip.weapon, "quebrou");
    a.gt(g.countItem("lingote_cobre"), scrap, "sucata");
    a.ok(d.logHas("quebrou"), "avisa");
  },
);

rule(
  172,
  "ferreiro GM: Excepcional também no T4/T5 pela folga; refinado T3+ vende a 25% (sem inversão cobre/bronze)",
  async (a, d) => {
    const { g } = d;
    const [copper, bronze] = [sellPrice("minerio_cobre"), sellPrice("minerio_bronze")];
    a.ok(bronze >= copper, `minério: cobre ${copper}, bronze ${bronze}`);
    const full = Math.floor(0.4 * (ITEMS.lingote_valorita?.price ?? 0));
    a.lt(sellPrice("lingote_valorita"), full, "lingote de valorita abaixo do preço cheio");

    d.skill("ferraria", 100);
    d.clearInv();
    d.give("martelo_ferreiro_5");
    const recipe = RECIPES.find(({ out }) => out[0] === "katana");
    let made = 0;
    let exceptional = 0;
    await d.withRng("seed:7", () => {
      for (let i = 0; i < 120; i++) {
        d.give("lingote_valorita", 20);
        if (recipe && g.craft(recipe.id, "valorita")) made++;
        exceptional += g.state.inv.filter(({ id, exc, mat }) => id === "katana" && exc && mat === "valorita").length;
        // Forty of them would fill the bag.
        g.removeItem("katana", 99);
      }
    });
    a.gt(exceptional, 0, `katanas de valorita excepcionais: ${exceptional} de ${made}`);
  },
);

rule(
  290,
  "A6: reagente a 2 de ouro (lote de 10 por 20) e goblin deixa reagente (35%, 1–3) offline e no núcleo do servidor",
  async (a, d) => {
    a.eq(REAGENT_PRICE, 2, "preço do reagente");
    for (const id of Object.keys(REAGENTS)) {
      a.eq(ITEMS[id]?.price, 2, `${id}: preço`);
      a.eq(vendorPrice(id, "selene"), 20, `${id}: lote de 10`);
    }
    const { goblin } = MONSTERS;
    a.ok(
      goblin?.loot?.some((entry) => JSON.stringify(entry) === '["@reagent",0.35,1,3]'),
      "saque do goblin",
    );
    if (!goblin) return;
    const rnd = makeRng(42);
    let hits = 0;
    let total = 0;
    for (let i = 0; i < 4000; i++) {
      const reagents = rollLoot(goblin, rnd).items.filter((stack) => REAGENTS[stack.id]);
      if (reagents.length) hits++;
      for (const { id, qty } of reagents) {
        a.ok(qty >= 1 && qty <= 3, `${id}: ${qty}`);
        total += qty;
      }
    }
    a.near(hits / 4000, 0.35, 0.03, "35% dos goblins");
    a.near(total / hits, 2, 0.15, "2 em média");

    openField(d);
    const victim = d.spawn("goblin", 3, { passive: true });
    await d.withRng("lucky", () => victim.die(d.g.me));
    const left = victim.corpse?.items ?? [];
    a.ok(
      left.some((stack) => REAGENTS[stack.id] && stack.qty >= 1),
      `corpo offline: ${JSON.stringify(left)}`,
    );
    d.remove(victim);
  },
);
