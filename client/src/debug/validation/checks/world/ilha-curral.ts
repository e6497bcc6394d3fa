/** The pens: their days, and the animals that live and are born there. */
import { normalizeState } from "../../../../game/rules/normalize";
import { FARM_CYCLE } from "../../../../island/rules/farm-numbers";
import { advancePenDays, amansarChance, breedChance, newPen, penDay } from "../../../../island/rules/pen-day";
import type { Pen, PenAnimal } from "../../../../island/types";
import { darIlha, islanders, remontar, visitIsland } from "../../fixtures/island";
import { find, panelText } from "../../fixtures/page";
import { ownPet } from "../../fixtures/pets";
import { lookAround } from "../../fixtures/region";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

/**
 * Checks made with this one receive the driver `d` as well as the asserts `a` and work on the
 * running game, so their steps build on each other: bag, gold, skills and pen contents carry over
 * from one assertion to the next.
 */
const check = checksOf("ilha");
/**
 * The headless variant gets only `a` here and calls the pen rules directly on hand-made pens.
 */
const rule = checksOf("ilha", { headless: true });

/** A pen as the rules see it. */
const penOf = (an: Partial<PenAnimal>[], cocho = 60): Pen => ({
  ...{ t: 0, cocho, est: 0, cn: {}, uid: 9 },
  an: an.map((animal, i) => ({ id: i + 1, f: 0, p: {}, g: 0, sp: "galinha", ...animal })),
});
/**
 * `g` is the age in days. The ages used below for grown animals are 1 for a hen, 2 for a sheep, 3
 * for a cow and 4 for a horse. `more` is spread last, so it can override both.
 */
const beast = (sp: string, g: number, more: Partial<PenAnimal> = {}): Partial<PenAnimal> => ({ sp, g, ...more });

rule(
  373,
  "curral: regras do dia (comer, crescer, produzir, esterco, magro, cria com par e vaga, acúmulo de 4 dias); sem comida param, nunca morrem nem fogem",
  (a) => {
    // Breeding chances run from 0.50 to 0.80 in the cases below, so a draw of 0.99 misses them and
    // a draw of 0 hits.
    const never = { rng: () => 0.99 };
    const always = { rng: () => 0 };
    // `penDay` changes the pen in place and the same object is returned, so later calls on it
    // continue from the day already reached.
    const days = (pen: Pen, n: number, options: Parameters<typeof penDay>[1]) => {
      for (let i = 0; i < n; i++) penDay(pen, options);
      return pen;
    };
    // One fed day for three adults takes 6 rations, 60 to 54. The in-game check reads 7 a day with
    // a second hen added, so a hen eats 1 and the sheep and cow 5 together.
    const three = days(penOf([beast("galinha", 1), beast("ovelha", 2), beast("vaca", 3)]), 1, never);
    a.eq(
      JSON.stringify([three.cocho, three.est, three.an.map(({ p }) => p)]),
      '[54,2.5,[{"ovo":1,"pena":1},{"la":1},{"leite":2}]]',
      "um dia",
    );
    // This is day seven for the same pen. Feed is not the limit, since 54 - 6 × 6 leaves 18; the
    // wool stops at 4 because the store holds four days.
    a.eq(days(three, 6, never).an[1]?.p["la"], 4, "acumula 4 dias");
    // Two rations are too few for a cow's day, so the calf counts one hungry day in `f` and stays
    // at age 0.
    const calf = days(penOf([beast("vaca", 0)], 2), 1, never);
    a.ok(calf.an[0]?.g === 0 && calf.an[0].f === 1, "com fome não cresce");
    // With the trough full, three days bring the calf to age 3. The day on which it becomes adult
    // gives no milk yet.
    calf.cocho = 60;
    days(calf, 3, never);
    a.ok(calf.an[0]?.g === 3 && !calf.an[0].p["leite"], "adulta, ainda sem leite");
    // Five days with an empty trough set `mg` and give no egg, but the hen must still be in the
    // list.
    const hen = days(penOf([beast("galinha", 1)], 0), 5, never);
    a.ok(hen.an[0]?.mg && !hen.an[0].p["ovo"], "magra, mas lá");
    hen.cocho = 10;
    // The left side runs the day and the right side then reads the same hen, so the order of the
    // operands matters. The first fed day clears `mg` without giving an egg.
    a.ok(!days(hen, 1, never).an[0]?.p["ovo"] && !hen.an[0]?.mg, "o primeiro dia só recupera");
    a.eq(days(hen, 1, never).an[0]?.p["ovo"], 1, "e põe no segundo");
    // The chance rises by 0.003 a point: 0.50 + 50 × 0.003 = 0.65, and 0.80 at 100.
    a.eq([0, 50, 100].map((lore) => breedChance(lore).toFixed(2)).join(), "0.50,0.65,0.80", "chance de cria");
    const pair = penOf([beast("galinha", 1), beast("galinha", 1)]);
    a.eq(days(pair, 1, always).an.length, 2, "um dia: nada");
    // `penDay` returns the animals born that day. The first day only counted towards the pair, so
    // the second yields one chick, written as species and age: `galinha0`.
    a.eq(
      penDay(pair, always)
        .map(({ sp, g }) => `${sp}${g}`)
        .join(),
      "galinha0",
      "dois dias: um pintinho",
    );
    a.eq(days(penOf([beast("galinha", 1), beast("galinha", 1)]), 4, never).an.length, 2, "sem sorte");
    // Four animals fill this pen, so even winning draws must leave the count at 4.
    const crowd = [beast("vaca", 3), beast("vaca", 3), beast("ovelha", 2), beast("galinha", 1)];
    a.eq(days(penOf(crowd), 8, always).an.length, 4, "sem vaga");
    a.eq(days(penOf([beast("vaca", 3), beast("vaca", 3)], 0), 8, always).an.length, 2, "sem comida");
    const kept = { pet: { name: null, hp: 60 } };
    const horses = days(penOf([beast("cavalo", 4, kept), beast("cavalo", 4, kept)]), 1, always);
    // Taking one horse out breaks the pair. The entry in `cn` must be gone, not merely paused, so
    // a new partner would start the count afresh.
    horses.an.pop();
    a.ok(!("cavalo" in days(horses, 1, always).cn), "sem o par, a contagem some");
    const foals = penOf([beast("cavalo", 4), beast("cavalo", 4)]);
    a.eq(days(foals, 3, { ...always, criaOk: () => false }).an.length, 2, "nível sem cria");
    // The trough is refilled so that hunger cannot explain the result; only `criaOk` differs from
    // the run before. The newborn carries `cria` 1, which marks it as still to be tamed.
    foals.cocho = 60;
    a.eq(days(foals, 3, { ...always, criaOk: () => true }).an[2]?.cria, 1, "um potro para amansar");
    // Of 2.5 cycles only the two whole days are played, and `t` stops at 2 cycles, so the
    // remaining half day still counts towards the next one.
    const late = penOf([beast("galinha", 1)]);
    a.eq(
      `${advancePenDays(late, 2.5 * FARM_CYCLE, never).dias} ${late.t / FARM_CYCLE} ${late.an[0]?.p["ovo"]}`,
      "2 2 2",
      "dias passados",
    );
    // With nobody to feed, the clock still moves up to the present. Otherwise animals let in later
    // would be charged for 50 days without food.
    const empty = newPen(0);
    advancePenDays(empty, 50 * FARM_CYCLE);
    a.eq(empty.t, 50 * FARM_CYCLE, "vazio só acompanha");
  },
);

check(
  374,
  "curral no jogo: filhotes do Rui e da Iara (só soltam no curral da ilha), 4 vagas, ração no cocho (nabo e trigo, até 60), crescem e produzem com o jogador fora; recolher (tesoura para a lã, +1 com Conhecimento Animal) e o esterco; abate; animais passeiam dentro da cerca e saem com a ilha",
  async (a, d) => {
    const { g } = d;
    darIlha(g);
    // The bag must be empty for the chick bought next to land in slot 0, which is read below.
    d.clearInv();
    d.gold(1000);
    g.ui.openVendor("rui");
    find('#panel [data-ctab="farm"]')?.click();
    find('#panel [data-buyfarm="galinha"]')?.click();
    a.ok(g.state.gold === 980 && g.state.inv[0]?.pet?.type === "galinha", "pintinho do Rui");
    g.ui.closePanel();
    // The same purchases without the panel: another chick, a lamb and a calf cost 20 + 80 + 200 =
    // 300, taking 980 down to 680.
    for (const [species, vendor] of [
      ["galinha", "rui"],
      ["ovelha", "rui"],
      ["vaca", "iara"],
    ] as const)
      g.buyFarm(species, vendor);
    a.eq(g.state.gold, 680, "20, 80 e 200");
    // Using the young animal in the valley must leave all four in the bag and log where they
    // belong.
    g.useItem(0);
    a.ok(g.state.inv.length === 4 && d.logHas("curral da sua ilha"), "no vale não soltam");

    await visitIsland(d);
    const { world } = g;
    const gate = world.interactables.find(({ ilha }) => ilha === "curral");
    a.ok(world.ilhaPens?.["0"] && gate && world.interactables.some(({ ilha }) => ilha === "cocho"), "curral erguido");
    // The steps that follow need the gate's position, so the check ends here without one.
    if (!gate) return;
    d.tp(gate.x, gate.z);
    d.clearArea(4);
    a.eq(lookAround(d), "Curral 1: 0/4 animais", "porteira");
    d.interact();
    // The button is looked up again for each click, because the list of young animals changes as
    // they are let in.
    for (let i = 0; i < 4; i++) find("#panel [data-ilfilhote]")?.click();
    // Read anew at each use, so assertions see the pen as it is now.
    const pen = () => g.ilhaCurral("0");
    a.ok(pen().an.length === 4 && !g.state.inv.length, "4 no curral");
    g.buyFarm("galinha", "rui");
    a.ok(!g.ilhaSoltarFilhote("0", 0) && d.logHas("cheio"), "cheio");
    d.clearInv();
    // The island animals are scenery, not targets or tameable beasts. `ilhaLook` is the adult
    // scale, so the young must be drawn smaller than it.
    a.ok(
      islanders(d).length === 4 &&
        islanders(d).every(
          (one) => one.decor && !one.zone && !one.def.tame && one.model.root.scale.x < (one.ilhaLook ?? 0),
        ),
      "4 filhotes no cenário",
    );
    d.step(8);
    const area = world.ilhaPens!["0"]!;
    const inside = islanders(d).every(
      ({ pos: { x, z } }) => x > area.x0 - 0.01 && x < area.x1 + 0.01 && z > area.z0 - 0.01 && z < area.z1 + 0.01,
    );
    a.ok(inside, "passeiam dentro da cerca");
    // Moves the pen's clock back by whole cycles instead of waiting, then steps the game long
    // enough for it to play the days that have fallen due.
    const pass = (cycles: number): void => {
      pen().t -= cycles * FARM_CYCLE;
      d.step(2.2);
    };
    // Nothing has been put in the trough yet, so three days pass hungry: age stays 0 and `f`
    // reaches 3.
    pass(3);
    a.ok(pen().an.every(({ g: age, f }) => age === 0 && f === 3) && islanders(d).length === 4, "com fome, mas ficam");
    a.ok(
      islanders(d).every(({ anim }) => anim.eat === false),
      "e não pastam",
    );
    // 70 units are on hand and the trough holds 60, so exactly 10 must stay in the bag.
    d.give("nabo", 50);
    d.give("trigo", 20);
    g.ui.openPanel("curral", "0");
    for (const feed of ["nabo", "trigo"]) find(`#panel [data-ilcocho="${feed}"]`)?.click();
    a.ok(pen().cocho === 60 && g.countItem("nabo") + g.countItem("trigo") === 10, "cocho cheio");
    a.ok(panelText().includes("7 por dia"), "7 rações por dia");
    g.ui.closePanel();
    pass(3);
    a.ok(
      islanders(d).every(({ model, ilhaLook }) => model.root.scale.x === ilhaLook),
      "adultos",
    );
    // Together with the three days before, this makes five fed days at 7 rations, 35 of the 60, so
    // the trough does not run out.
    pass(2);
    const has = (species: string, item: string): number => pen().an.find(({ sp }) => sp === species)?.p[item] ?? 0;
    a.ok(
      has("galinha", "ovo") >= 1 && has("ovelha", "la") >= 1 && has("vaca", "leite") >= 2 && pen().est > 0.9,
      "produzem",
    );
    // Counted before collecting, so that a larger number in the bag afterwards proves the bonus
    // from the skill.
    const eggs = pen().an.reduce((sum, { p }) => sum + (p["ovo"] ?? 0), 0);
    d.skills({ conhecimento: 100 });
    // Collecting is a timed action. The fixed luck wraps the wait as well as the start, so it
    // holds until `ilhaAcao` is cleared.
    const collect = () =>
      d.withRng("lucky", async () => {
        g.ilhaRecolher("0");
        await d.stepUntil(() => !g.ilhaAcao, 8, 0.1);
      });
    // Without shears the wool is left on the sheep while the rest is taken; the second round, with
    // shears, picks it up.
    await collect();
    a.ok(g.countItem("ovo") > eggs && g.countItem("leite") >= 2, "ovos (com cuidado) e leite");
    a.ok(!g.countItem("la") && d.logHas("tesoura") && g.countItem("esterco") > 0, "lã pede tesoura; esterco");
    d.give("tesoura");
    await collect();
    a.gt(g.countItem("la"), 0, "lã");
    // The bag and the equipment are both emptied, so no blade is left and the first attempt to
    // slaughter must be refused.
    d.clearInv();
    d.unequipAll();
    const cow = pen().an.find(({ sp }) => sp === "vaca")!;
    a.ok(!g.ilhaAbater("0", cow.id) && d.logHas("lâmina"), "pede lâmina");
    d.give("adaga");
    a.ok(g.ilhaAbater("0", cow.id) && g.countItem("carne_crua") === 6 && g.countItem("couro") === 5, "abate");
    a.eq(islanders(d).length, 3, "3 ficam");
    const species = (list: readonly PenAnimal[] = []): string => list.map(({ sp }) => sp).join();
    // Normalizes a clone, so the live state stays untouched, and compares the species in order to
    // show that the cleaning on load drops no animal.
    a.eq(
      species(normalizeState(structuredClone(g.state)).ilha?.lotes.curral["0"]?.an),
      species(pen().an),
      "vão no save",
    );
    await g.travel("vale");
    a.eq(islanders(d).length, 0, "saem com a ilha");
    await g.travel("ilha");
    a.eq(islanders(d).length, 3, "e voltam com ela");
  },
);

check(
  375,
  "cria de montarias: par adulto + vaga livre (cavalo, lhama e búfalo no nível 2; ema no 3); a cria nasce, cresce e é amansada com Domar no mínimo da espécie (falhou: 1 h); Levar devolve a montaria",
  async (a, d) => {
    const { g } = d;
    // Loops over a copy, since releasing a pet takes it out of `g.pets`. Starting with no pets
    // also makes `g.pets[0]` the horse bought below.
    const freeAll = (): void => {
      for (const pet of [...g.pets]) g.petCommand(pet, "liberar");
    };
    freeAll();
    onEnd(freeAll);
    d.clearInv();
    d.gold(5000);
    await visitIsland(d, () => darIlha(g));
    // Puts the pets at the player's position, so distance plays no part in whether the pen accepts
    // them.
    const near = (): void => {
      for (const pet of g.pets) pet.pos.copy(g.pos);
    };
    g.buyPet("cavalo", 550);
    near();
    a.ok(!g.ilhaSoltarMontaria("0", g.pets[0]) && d.logHas("nível 2"), "nível 1 não cria cavalos");
    await remontar(d, 2);
    g.buyPet("cavalo", 550);
    near();
    // A copy again: each horse accepted by the pen leaves `g.pets`, which must be empty
    // afterwards.
    for (const horse of [...g.pets]) a.ok(g.ilhaSoltarMontaria("0", horse), "cavalo no curral");
    const pen = () => g.ilhaCurral("0");
    a.ok(!g.pets.length && pen().an.every(({ pet, g: age }) => pet && age === 4), "dois adultos");
    a.eq(islanders(d).filter(({ type }) => type === "cavalo").length, 2, "no cenário");
    d.give("nabo", 60);
    g.ilhaCocho("0", "nabo");
    d.skills({ conhecimento: 0 });
    // Days pass as in the check above, but with fixed luck: "lucky" for the birth, "unlucky" while
    // the foal grows so that no second one is born.
    const pass = (cycles: number, luck: "lucky" | "unlucky") =>
      d.withRng(luck, () => {
        pen().t -= cycles * FARM_CYCLE;
        d.step(2.2);
      });
    await pass(3, "lucky");
    // The object is kept and read again after more days, which works because the pen updates its
    // animals in place.
    const foal = pen().an.find(({ cria }) => cria);
    a.ok(foal?.sp === "cavalo" && foal.g === 0 && d.logHas("Nasceu"), "nasceu um potro");
    if (!foal) return;
    a.ok(!g.ilhaAmansar("0", foal.id) && d.logHas("pequena"), "ainda pequena");
    pen().cocho = 60;
    await pass(4, "unlucky");
    a.eq(foal.g, 4, "crescido");
    d.skills({ domar: 20 });
    // The minimum for a horse is 30 in Domar, so 20 is refused and exactly 30 is enough to try.
    a.ok(!g.ilhaAmansar("0", foal.id) && d.logHas("30 em Domar"), "pede 30 em Domar");
    d.skills({ domar: 30 });
    await d.withRng("unlucky", () => g.ilhaAmansar("0", foal.id));
    // `am` holds the time until which the foal refuses another attempt. An hour is 3,600,000 ms;
    // the lower bound leaves 100 seconds for time spent in between.
    a.gt((foal.am ?? 0) - g.srvNow(), 3_500_000, "falhou: 1 h");
    a.ok(!g.ilhaAmansar("0", foal.id) && d.logHas("arisca"), "arisca");
    // One millisecond in the past ends the wait without an hour going by.
    foal.am = g.srvNow() - 1;
    await d.withRng("lucky", () => g.ilhaAmansar("0", foal.id));
    a.ok(g.pets[0]?.type === "cavalo" && g.pets[0].owner === "me" && !pen().an.includes(foal), "amansado, segue");
    a.eq(`${amansarChance(30, 30)} ${amansarChance(70, 30)}`, "0.25 0.95", "chance de amansar");
    // The foal has already left the pen to follow the player, so taking one adult out makes two
    // pets.
    a.ok(g.ilhaLevar("0", pen().an[0]!.id) && g.pets.length === 2, "Levar devolve o cavalo");
    // Clears the pets again, so that `g.pets[0]` is the llama.
    freeAll();
    g.buyPet("lhama", 420);
    near();
    a.ok(g.ilhaSoltarMontaria("0", g.pets[0]), "lhama no nível 2");
    const rhea = ownPet(d, "corredor", 2);
    // The same rhea is refused at level 2 and accepted after the rebuild at level 3, so only the
    // island's level makes the difference.
    a.ok(!g.ilhaSoltarMontaria("0", rhea) && d.logHas("nível 3"), "ema pede nível 3");
    await remontar(d, 3);
    near();
    a.ok(g.ilhaSoltarMontaria("0", rhea), "e no nível 3 fica");
  },
);
