/*
 * Checks the balance of the Sentinela and Vel'Morath without a screen. It compares their data with
 * fixed expectations, rolls the guard's loot, and then divides each one's health by the damage
 * expected of a warrior to see how long a group would need.
 */
import { rollLoot } from "../../../../combat/rules/loot";
import { creatureTier, ITEMS, itemWeight, MONSTERS, sellPrice } from "../../../../data/index";
import { OSSUARY } from "../../../../data/ossuary";
import { dpsEsperado } from "../../fixtures/expected-damage";
import { checksOf } from "../../registry";

const check = checksOf("cripta2", { headless: true });

check(
  307,
  "Sentinela T4: Chave de Osso sempre (fora do corpo), Âmago de Verita 35% e nunca Valorita; Vel'Morath em 30 min; vida para grupo de 2 a 4 pela conta de DPS",
  (a, d) => {
    const { g } = d;
    const guard = MONSTERS["sentinela"]!;
    const lich = MONSTERS["velmorath"]!;
    a.eq(guard.key, OSSUARY.key, "a Sentinela carrega a Chave de Osso");
    const key = ITEMS["chave_osso"];
    a.ok(
      key?.type === "key" &&
        itemWeight({ id: "chave_osso", qty: 1 }) === 0.1 &&
        sellPrice("chave_osso") > 0 &&
        !key.nosell,
      `a chave se vende por ${sellPrice("chave_osso")}`,
    );
    const cores = guard.loot.filter(([id]) => id.startsWith("amago_")).map(([id, chance]) => `${id}:${chance}`);
    a.eq(cores.join(), "amago_verita:0.35", "âmagos");
    a.eq([creatureTier(guard), creatureTier(lich)].join(), "4,5", "tiers");
    a.eq([lich.respawn, guard.respawn].join(), "1800,300", "Vel'Morath volta em 30 min");
    // Random rolls can only support an absence, hence the 60 repeats. The key is excluded too,
    // because the guard carries it in its own field and not in the loot.
    for (let i = 0; i < 60; i++)
      a.ok(
        !rollLoot(guard).items.some(({ id }) => id === "amago_valorita" || id === OSSUARY.key),
        "nem Valorita nem chave no corpo",
      );
    // A draw of 0 falls below any positive chance, so the 35% core must drop.
    a.ok(
      rollLoot(guard, () => 0).items.some(({ id }) => id === "amago_verita"),
      "com sorte, Âmago de Verita",
    );

    const within = (seconds: number, low: number, high: number, label: string): void =>
      a.ok(seconds >= low && seconds <= high, `${label}: ${seconds.toFixed(0)} s`);
    const d4 = dpsEsperado(g, d, 80, "verita", guard);
    // A new warrior, so that the first estimate leaves nothing behind in the second.
    d.newChar("guerreiro");
    const d5 = dpsEsperado(g, d, 95, "valorita", lich);
    a.ok(d4 > 7 && d4 < 14, `dano por segundo: ${d4.toFixed(1)}`);
    // The bounds for two and for four fighters ask the same of hp, as both halve together: at 10
    // damage per second, 1200 to 2400.
    within(guard.hp / (2 * d4), 60, 120, "Sentinela, dois");
    within(guard.hp / (4 * d4), 30, 60, "Sentinela, quatro");
    within(lich.hp / (2 * d5), 90, 180, "Vel'Morath, dois");
    within(lich.hp / (4 * d5), 45, 90, "Vel'Morath, quatro");
  },
);
