import { makeRng } from "../../../../base/random";
import { rollLoot } from "../../../../combat/rules/loot";
import { BANK_SLOTS, ITEMS, MONSTERS, REAGENT_PRICE, REAGENTS, vendorPrice } from "../../../../data/index";
import { openField } from "../../fixtures/field";
import { checksOf } from "../../registry";

const check = checksOf("economia");

check(103, "banco: depositar/retirar itens e ouro", (a, d) => {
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

check(104, "saquear corpo e esfolar com lâmina", (a, d) => {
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

check(106, "mochila cheia recusa itens", (a, d) => {
  d.clearInv();
  d.give("adaga", 48);
  a.eq(d.g.addItem("katana"), false, "sem lugar");
});

check(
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
