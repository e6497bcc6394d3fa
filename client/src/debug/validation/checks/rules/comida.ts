/*
 * Checks the lasting meals: which one replaces another, what each adds per second, how it is
 * saved, and where its ingredients come from. Eating starts two separate effects, a short heal in
 * `g.status.meal` and the lasting meal in `g.state.refeicao`, and the checks clear one to measure
 * the other. Rates are measured by emptying a bar, stepping the game for a fixed time and dividing
 * the gain.
 */
import { groundDist } from "../../../../base/distance";
import { readStored, writeStored } from "../../../../base/storage";
import { ITEMS, MONSTERS, RECIPES, sellPrice, VENDORS } from "../../../../data/index";
import type { ItemDef } from "../../../../data/types";
import { loadSave } from "../../../../game/rules/saves";
import type { Game } from "../../../../game/types";
import type { ResourceNode } from "../../../../world/types";
import type { DebugApi } from "../../../types";
import { eatFromBag } from "../../fixtures/bag";
import { checksOf } from "../../registry";
import { swap } from "../../undo";

const check = checksOf("comida");
const rule = checksOf("comida", { headless: true });
/** Gone after the check: the run puts the storage back. */
const TEST_KEY = "tessmar_save_validacao_comida";

/** The dishes that leave a lasting effect. */
const dishes = (): [string, ItemDef][] =>
  (Object.entries(ITEMS) as [string, ItemDef][]).filter(([, item]) => item.meal);

/**
 * Goes through the bag as a player would, so the refusal rules apply: a dish weaker than the
 * active one would stay in the bag.
 */
const eat = (d: DebugApi, id: string): void => {
  d.give(id);
  eatFromBag(d.g, id);
};

/** Plays on in a fight that never pauses. */
function fight(d: DebugApi, halfSeconds: number): void {
  // Combat is marked again before each half second so that the out-of-combat regeneration never
  // sets in; 60 rounds make 30 seconds.
  for (let i = 0; i < halfSeconds; i++) {
    d.g.markCombat();
    d.step(0.5);
  }
}

// One meal is active at a time. The order T3, T1, T5, T1 shows a refusal, a replacement by a
// higher tier and, with under a minute left, a replacement by a weaker one.
rule(
  186,
  "1. refeição mais fraca é recusada e fica na mochila; tier igual ou maior substitui; com < 1 min qualquer uma",
  (a, d) => {
    const { g } = d;
    const active = () => g.state.refeicao?.id;
    d.full();
    d.give("costela_cinza");
    // Two pieces are given so that the refusal can be seen as an untouched count of 2, and the
    // later meal as a count of 1.
    d.give("carne_assada", 2);
    d.give("assado_cume");
    eatFromBag(g, "costela_cinza");
    a.eq(active(), "costela_cinza", "costela (T3) ativa");
    a.eq(g.countItem("costela_cinza"), 0, "costela comida");
    eatFromBag(g, "carne_assada");
    a.eq(g.countItem("carne_assada"), 2, "carne assada (T1) não foi comida");
    a.ok(d.logHas("bem alimentado"), "aviso como nas poções");
    a.eq(active(), "costela_cinza", "a costela continua");
    a.ok(d.lastLogs(1)[0]?.includes("Costela Defumada na Cinza T3, 20 min"), "aviso com nome, tier e tempo");
    eatFromBag(g, "assado_cume");
    a.eq(active(), "assado_cume", "assado do cume (T5) substitui");
    a.eq(g.countItem("assado_cume"), 0, "assado comido");
    // Thirty seconds is under the one-minute limit, so the T1 dish refused earlier must now be
    // accepted, and the timer restarts at its own 600 seconds.
    if (g.state.refeicao) g.state.refeicao.t = 30;
    eatFromBag(g, "carne_assada");
    a.eq(active(), "carne_assada", "com menos de 1 min qualquer refeição substitui");
    a.eq(g.countItem("carne_assada"), 1, "uma carne a menos");
    a.near(g.state.refeicao?.t ?? 0, 600, 0.01, "tempo da nova (T1, 10 min)");
    a.eq(g.status.buffs.length, 0, "nenhum efeito de atributo (addBuff) criado");
  },
);

// The expected gain is (0.2 + 0.85) × 30 = 31.5, taking life from 10 to about 41.5. The second
// run, without a meal, gives 0.2 × 10 = 2.
rule(187, "2. refeição de vida T5 em combate contínuo de 30 s: ≈ (0,2 + 0,85) × 30, a cura do heal à parte", (a, d) => {
  const { g } = d;
  d.god();
  d.stat("str", 100);
  eat(d, "assado_cume");
  a.ok(g.status.meal, "a cura imediata (heal) também começou");
  // The immediate heal is removed before measuring, or its life would be added to the lasting
  // effect.
  g.status.meal = null;
  g.state.hp = 10;
  fight(d, 60);
  a.near(g.state.hp - 10, 31.5, 1.5, `vida recuperada em 30 s de combate: ${(g.state.hp - 10).toFixed(1)}`);
  g.state.refeicao = null;
  g.state.hp = 10;
  fight(d, 20);
  a.near(g.state.hp - 10, 2, 0.5, "sem refeição: só 0,2/s em combate");
  d.god(false);
  d.full();
});

rule(
  188,
  "3. refeição de mana soma com o grifo: guerreiro de placas montado ≈ 0,5 + 0,3 + 0,42 por segundo",
  (a, d) => {
    const { g } = d;
    d.equip("peitoral");
    a.ok(g.metalArmor(), "de placas (Meditação não conta)");
    g.meditating = false;
    // Starts from empty mana and averages over 10 seconds. Combat time is reset on every call, so
    // each reading is taken under the same conditions.
    const rate = (): number => {
      g.state.mana = 0;
      g.inCombatT = 0;
      d.step(10);
      return g.state.mana / 10;
    };
    a.near(rate(), 0.5, 0.03, "base 0,5/s");
    // Stands in for riding the griffin by replacing `rideBonus` on the game object; `swap`
    // restores it when the check ends.
    swap(g, "rideBonus", () => MONSTERS.grifo?.rideBonus);
    a.near(rate(), 0.8, 0.03, "grifo +0,3/s");
    a.eq(ITEMS.sopa_abissal?.meal?.fam, "peixe", "sopa abissal: peixe");
    eat(d, "sopa_abissal");
    // 0.5 base + 0.3 mount + 0.42 meal = 1.22 per second. Taking the mount away must leave 0.92,
    // which shows that the sources add up and do not replace each other.
    a.near(rate(), 1.22, 0.03, "refeição + grifo + base somam (categorias diferentes)");
    // Puts the prototype's own `rideBonus` back in the middle of the check, which ends the
    // pretended ride while the meal goes on.
    g.rideBonus = (Object.getPrototypeOf(g) as Game).rideBonus;
    a.near(rate(), 0.92, 0.03, "sem o grifo: 0,5 + 0,42");
  },
);

// The capacity before eating is the reference for both halves: 25 more while the meal lasts, and
// exactly the old figure after death.
rule(189, "4. pão do cume dá +25 kg de carga; morrer perde a refeição e a carga volta", async (a, d) => {
  const { g } = d;
  d.tp(-40, 60);
  d.clearArea(30);
  d.god(false);
  const before = g.maxWeight();
  eat(d, "pao_cume");
  a.eq(g.maxWeight(), before + 25, `carga ${before} → ${g.maxWeight()}`);
  g.die();
  a.ok(!g.state.refeicao, "a refeição se perde ao morrer");
  a.eq(g.maxWeight(), before, "a carga volta");
  a.ok(d.logHas("refeição se perdeu"), "aviso no chat");
  // Death takes some time to reach the ghost state, and the resurrection is called after that.
  await d.stepUntil(() => g.state.ghost, 5);
  g.resurrect();
  d.full();
  d.tp("town");
});

rule(
  190,
  "5. nenhuma refeição muda vigor máximo, atributos nem a velocidade do golpe; a de pães acelera a regeneração do vigor",
  (a, d) => {
    const { g } = d;
    const attributes = () => [g.stat("str"), g.stat("dex"), g.stat("int")].join();
    d.equip("katana");
    d.full();
    // Reference values are taken with full stamina and no dish eaten in this check, and each dish
    // is compared with them.
    const [stamina, delay, stats] = [g.maxStam, g.swingDelay(), attributes()];
    for (const [id, { meal }] of dishes()) {
      // The previous dish is removed first, or a weaker one later in the list would be refused and
      // never become active.
      g.state.refeicao = null;
      eat(d, id);
      a.eq(g.state.refeicao?.["id" as never], id, `${id} ativa`);
      a.eq(g.maxStam, stamina, `${id}: vigor máximo`);
      // Stamina is filled again so that the swing delay is read under the same condition as the
      // reference.
      g.state.stam = g.maxStam;
      a.eq(g.swingDelay(), delay, `${id}: velocidade do golpe`);
      a.eq(attributes(), stats, `${id}: atributos`);
      a.ok(!["stam", "str", "dex", "int"].some((key) => key in (meal ?? {})), "ficha sem vigor máximo nem atributo");
    }
    // Stamina gained per second over two seconds from empty. The final check uses the ratio of two
    // such rates, so the base rate itself does not matter: a plain 5 would have to become about 8.
    const rate = (): number => {
      g.state.stam = 0;
      d.step(2);
      return g.state.stam / 2;
    };
    g.state.refeicao = null;
    const plain = rate();
    eat(d, "pao_cume");
    a.near(rate() / plain, 1.6, 0.05, "pão do cume: vigor +60% de regeneração");
  },
);

rule(191, "6. o tempo da refeição vai no save e só corre em jogo: desconectar com 10 min volta com ~10 min", (a, d) => {
  const { g } = d;
  // Overwrites the meal inside the stored record and loads it again, imitating a save changed by
  // hand. A missing record is treated as an empty object.
  const edited = (refeicao: object) => {
    const record = JSON.parse(readStored(TEST_KEY) ?? "{}");
    writeStored(TEST_KEY, JSON.stringify({ ...record, refeicao }));
    return loadSave(TEST_KEY)?.refeicao;
  };
  const setTime = (t: number) => {
    if (g.state.refeicao) g.state.refeicao.t = t;
  };
  d.tp(-40, 60);
  eat(d, "costela_cinza");
  setTime(600);
  // Two seconds of play take the timer from 600 to 598, and the saved copy must hold the same
  // value.
  d.step(2);
  a.near(g.state.refeicao?.t ?? 0, 598, 0.2, "corre em jogo");
  // Calls the prototype's `save` directly, so a replacement set on this game object is bypassed
  // and the record is really written under the test key.
  (Object.getPrototypeOf(g) as Game).save.call(g, TEST_KEY);
  const saved = loadSave(TEST_KEY)?.refeicao;
  a.eq(saved?.id, "costela_cinza", "refeição salva");
  a.near(saved?.t ?? 0, 598, 0.2, "volta com ~10 min (nada correu desconectado)");
  a.eq(saved?.hp, 0.55, "efeito do ITEMS");
  // Loading must trust nothing but the dish id and a bounded time: life per second returns to
  // 0.55, the invented load bonus disappears, and 99999 seconds are cut to the dish's 1200.
  const cheated = edited({ id: "costela_cinza", hp: 50, carga: 900, t: 99999 });
  a.eq(cheated?.hp, 0.55, "save editado: vida/s refeita do ITEMS");
  a.eq(cheated?.carga ?? 0, 0, "save editado: carga");
  a.eq(cheated?.t, 1200, "tempo limitado à duração");
  a.eq(edited({ id: "pocao_vida", t: 100 }), null, "item que não é refeição: descartado");
  // Half a second is left and a whole second is played, so the meal has to run out within the
  // step.
  setTime(0.5);
  d.step(1);
  a.ok(!g.state.refeicao, "o tempo acaba");
  a.ok(d.logHas("refeição"), "aviso de fim");
  d.tp("town");
});

// Mines one rock in each region 100 times with the same fixed seed, so that the place is what
// makes the difference in salt.
check(192, "7. minerar 100 vezes em Cinzaterra (semente fixa): ~20 sais de cinza; no vale, nenhum", async (a, d) => {
  const { g } = d;
  d.skill("mineracao", 100);
  // Has `netHas` answer no for every question during this check; `swap` undoes it at the end.
  swap(g, "netHas", () => false);
  const mine = async (rock: ResourceNode): Promise<{ ore: number; salt: number }> => {
    d.tp(rock.x + 1.6, rock.z);
    const found = { ore: 0, salt: 0 };
    await d.withRng("seed:7", () => {
      for (let i = 0; i < 100; i++) {
        // The rock is refilled before each round, otherwise it would run out long before 100
        // tries.
        rock.charges = rock.max;
        // The elapsed time, 99, is far beyond the duration of 1, so a tick of zero seconds
        // completes the action at once.
        g.action = { kind: "node", node: rock, skill: "mineracao", t: 99, dur: 1 } as Game["action"];
        g.actionTick(0);
        found.salt += g.countItem("sal_cinza");
        if (g.state.inv.some((stack) => stack.id.startsWith("minerio_"))) found.ore++;
        // The bag is emptied after each round, so the salt count is that round's yield and the bag
        // cannot fill up.
        d.clearInv();
      }
    });
    g.action = null;
    return found;
  };
  await g.travel("ash");
  const rocks = g.world.nodes.filter((node) => node.kind === "rock");
  const heath = rocks.find((node) => node.x > 600 && node.x < 1500);
  // A rock without a material counts as iron.
  const valley = rocks.find((node) => Math.abs(node.x) < 600 && (node.mat ?? "ferro") === "ferro");
  a.ok(heath && valley, "pedras em Cinzaterra e no vale");
  if (!heath || !valley) return;
  const ash = await mine(heath);
  a.gt(ash.ore, 80, "quase toda mineração dá minério");
  // The margin of 9 accepts 11 to 29 salts for an expected 20 in 100.
  a.near(ash.salt, 20, 9, `sais de cinza em Cinzaterra: ${ash.salt}`);
  a.eq((await mine(valley)).salt, 0, "no vale, nenhum sal");
  d.tp("town");
});

/**
 * These two tables are indexed by tier, with position 0 as a filler because tiers start at 1. Tier
 * 3, for example, lasts 1200 seconds and needs a difficulty of at least 45.
 */
const DURATION = [0, 600, 900, 1200, 1800, 1800];
const LEAST_DIFFICULTY = [0, 0, 25, 45, 70, 90];
const EFFECTS = { carne: "hp", peixe: "mana", pao: "carga,vigor" };

rule(
  193,
  "pratos e receitas T1–T5: 15 refeições em 3 famílias, ensopado só da receita T3, sal nas T3–T5 e o mercador só vende T1",
  (a) => {
    const all = dishes();
    a.eq(all.length, 15, "15 refeições");
    for (const tier of [1, 2, 3, 4, 5]) {
      // Collects the family of each dish of the tier. The sorted list must name each family
      // exactly once, so a duplicate or a gap shows up in the joined text.
      const families = all.flatMap(([, { meal }]) => (meal?.tier === tier ? [meal.fam] : []));
      a.eq(families.sort().join(), "carne,pao,peixe", `famílias T${tier}`);
    }
    for (const [id, item] of all) {
      // Once tier, family and duration are taken out, the keys left over are the effects, which
      // must match the family's entry: a bread has "carga,vigor" and nothing more.
      const { tier, fam, dur, ...effects } = item.meal ?? { tier: 0, fam: "carne" as const, dur: 0 };
      a.ok(item.type === "food" && (item.heal ?? 0) > 0, `${id}: comida que cura`);
      a.eq(dur, DURATION[tier], `${id}: duração`);
      if (item.iconOf) a.ok(ITEMS[item.iconOf], `${id}: ícone`);
      a.eq(item.tier ?? 1, tier, `${id}: tier`);
      a.eq(Object.keys(effects).sort().join(), EFFECTS[fam], `${id}: efeitos`);
      const recipes = RECIPES.filter((recipe) => recipe.out[0] === id);
      a.ok(recipes.length, `${id}: receita`);
      // T1 dishes are exempt from the campfire and difficulty rule; from T2 up, every recipe of
      // the dish must meet it.
      if (tier > 1)
        for (const recipe of recipes)
          a.ok(recipe.station === "fogueira" && recipe.diff >= (LEAST_DIFFICULTY[tier] ?? 0), `${id}: ${recipe.id}`);
    }
    const ids = RECIPES.map((recipe) => recipe.id);
    a.ok(!["r_ens", "r_est", "r_pab"].some((id) => ids.includes(id)), "receitas antigas do ensopado saíram");
    a.eq(
      RECIPES.filter((recipe) => recipe.out[0] === "ensopado")
        .map((recipe) => recipe.id)
        .join(),
      "r_ens3",
      "ensopado",
    );
    for (const recipe of RECIPES.filter((each) => each.station === "fogueira"))
      for (const input of Object.keys(recipe.in)) a.ok(ITEMS[input], `${recipe.id}: ${input}`);
    for (const id of ["r_cost", "r_ens3", "r_pviag", "r_guis", "r_caldo", "r_assc", "r_sopa"])
      a.ok(RECIPES.find((recipe) => recipe.id === id)?.in.sal_cinza, `sal de cinza nas receitas T3–T5: ${id}`);
    a.eq(ITEMS.sal_cinza?.type, "resource", "sal: recurso");
    a.eq(ITEMS.sal_cinza?.tier, 3, "sal: tier");
    // Food without a lasting meal counts as tier 1, so vendors may sell it.
    for (const [vendor, { stock }] of Object.entries(VENDORS))
      for (const id of stock)
        if (ITEMS[id]?.type === "food") a.eq(ITEMS[id]?.meal?.tier ?? 1, 1, `${vendor} vende ${id}`);
    const price = ITEMS.assado_cume?.price ?? 0;
    // The result is rounded down: a price of 52 would pay 20.8, so 20.
    a.eq(sellPrice("assado_cume"), Math.floor(0.4 * price), "o NPC paga 40% do preço de referência");
  },
);

check(
  194,
  "ervas em Cinzaterra, tecla C prefere a família ativa e a HUD mostra a refeição (nome, tier e tempo, sem emoji)",
  async (a, d) => {
    const { g } = d;
    await g.travel("ash");
    const herbs = g.world.nodes.filter((node) => /^herb_(red|blue)$/.test(node.kind) && node.x > 600 && node.x < 1500);
    a.gt(herbs.length, 19, `ervas: ${herbs.length}`);
    a.eq(new Set(herbs.map((node) => node.kind)).size, 2, "erva vermelha e azul");
    // Herbs must stay at least 2 units clear of a pool's edge, not just outside it.
    const inLava = herbs.some((herb) => (g.world.lava ?? []).some((pool) => groundDist(herb, pool) < pool.r + 2));
    a.ok(!inLava, "nenhuma erva na lava");

    // Makes the meat family active first. All three dishes then go into the bag, and the key must
    // take the meat with herbs, leaving the stew even though its tier is higher.
    eat(d, "carne_ervas");
    for (const id of ["ensopado", "carne_ervas", "carne_assada"]) d.give(id);
    g.foodCD = 0;
    g.eatBest();
    a.eq(g.countItem("carne_ervas"), 0, "C: carne com ervas (família ativa)");
    a.eq(g.countItem("ensopado"), 1, "o ensopado fica");

    // The HUD is refreshed on each call before reading the page, so the result reflects the
    // present state and not the previous frame.
    const seal = () => {
      g.ui.update(0.016, g.camera);
      return document.querySelector<HTMLElement>("#statusfx i.meal");
    };
    // The short heal is cleared so that the seal found has to come from the lasting meal.
    g.status.meal = null;
    d.step(0.1);
    const shown = seal();
    a.ok(shown, "selo da refeição");
    a.ok(shown?.title.includes("Carne com Ervas T2, 15 min"), shown?.title);
    a.ok(shown?.textContent?.includes("T2 · 15m"), "rótulo curto");
    a.ok(!/\p{Extended_Pictographic}/u.test(shown?.innerHTML ?? ""), "sem emoji");
    a.ok(shown?.querySelector(".mealic"), "ícone do prato");
    g.state.refeicao = null;
    a.ok(!seal(), "sem refeição, sem selo");
  },
);
