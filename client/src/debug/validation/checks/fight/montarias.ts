/*
 * Exercises animals the hero rides or keeps: speed and camera while mounted, stable horses that
 * are mere scenery, the pack buffalo, the griffin and horse barding. Most checks take a baseline
 * on foot, mount or change the animal, let the game step, and compare. They drive the live game
 * state directly, so the longer ones start with a new character and finish through calmDown. Only
 * the griffin check needs more than a headless run, as it also looks inside the model.
 */
import type { Creature } from "../../../../combat/types";
import { carryMax, cleanPetStack, itemWeight, MONSTERS, RECIPES, SKILLS, VENDORS } from "../../../../data/index";
import type { ItemStack } from "../../../../data/types";
import { swampIceSpawns } from "../../../../world/terrain/regions/ice";
import type { DebugApi } from "../../../types";
import { openField } from "../../fixtures/field";
import { letOut, ownPet, standEast, stowed } from "../../fixtures/pets";
import { checksOf } from "../../registry";

const check = checksOf("animais");
const rule = checksOf("animais", { headless: true });

/** Walks east for a second; answers the metres. */
function walkEast(d: DebugApi): number {
  // Measures by holding the stick for one second and releasing it before returning, so the next
  // step does not keep walking.
  const { x } = d.g.pos;
  d.g.input.jx = 1;
  d.step(1);
  d.g.input.jx = 0;
  return d.g.pos.x - x;
}

function calmDown(d: DebugApi, radius = 60): void {
  // The clearing runs while the hero still stands where the check took place; the trip to town
  // comes last.
  d.god(false);
  d.clearArea(radius);
  d.tp("town");
}

rule(72, "montar aumenta a velocidade; desmontar devolve o animal", (a, d) => {
  const { g } = d;
  d.tp(-30, 40);
  d.clearArea(30);
  const onFoot = walkEast(d);
  // Back to the same starting point, so both walks cross the same ground and the ratio compares
  // speed alone.
  d.tp(-30, 40);
  const horse = ownPet(d, "cavalo", 1.5);
  g.mountPet(horse);
  a.eq(g.mount, horse, "montado");
  const riding = walkEast(d);
  a.gt(riding, 1.2 * onFoot, `montado ${riding.toFixed(1)} m, a pé ${onFoot.toFixed(1)} m`);
  g.dismount();
  a.ok(!g.mount && !horse.mounted, "desmontado");
});

rule(73, "montado a galope a câmera não dá trancos com quadros irregulares (celular)", (a, d) => {
  const { g } = d;
  d.tp(-40, 110);
  d.clearArea(30);
  g.mountPet(ownPet(d, "corredor", 1.5));
  g.input.jz = -1;
  // One second of even frames lets the gallop and the camera settle before anything is measured.
  d.step(1, 1 / 60);
  const distances: number[] = [];
  for (let i = 0; i < 40; i++) {
    // Frames alternate between 1/60 and 1/30 s, 40 of them making one second. A camera that
    // followed by frame instead of by elapsed time would show up as a changing distance.
    g.update(i % 2 ? 1 / 30 : 1 / 60);
    const { x, z } = g.camera.position;
    distances.push(Math.hypot(x - g.pos.x, z - g.pos.z));
  }
  g.input.jz = 0;
  const spread = Math.max(...distances) - Math.min(...distances);
  a.lt(spread, 0.03, `variação câmera–herói ${spread.toFixed(3)} m`);
  g.dismount();
});

rule(88, "cavalos do estábulo do Rui (cenário): não se domam, não levam dano e não viram alvo", (a, d) => {
  const { g } = d;
  const scenery = g.creatures.filter((creature) => creature.decor);
  a.eq(scenery.length, 2, "dois cavalos no estábulo");
  const [horse] = scenery;
  if (!horse) return;
  d.tp(horse.pos.x - 2.5, horse.pos.z);
  d.skill("domar", 120);
  // The horse is forced in as target first, so the refusal is tested even when the player has it
  // selected.
  g.target = horse;
  g.interactable = g.findInteract();
  a.ok(g.interactable?.kind !== "tame", `E não oferece domar: ${g.interactable?.label ?? "nada"}`);
  g.startTaming(horse);
  a.ok(!g.status.taming, "domar recusado");
  const { hp } = horse;
  g.hurtCreature(horse, 999);
  a.ok(horse.alive && horse.hp === hp, "não leva dano");
  g.target = null;
  a.ok(!g.nearestEnemy(12)?.decor, "o ataque automático não escolhe o cavalo");
  // Cleared before each pick, so the answer comes from the selection itself and not from a target
  // left over.
  g.target = null;
  a.ok(!(g.cycleTarget(1) as Creature | null)?.decor, "Tab não escolhe o cavalo");
  g.target = null;
  d.tp("town");
});

rule(
  89,
  "búfalo de carga: +100 + Domar de peso montado ou a até 8 m (12 m por 3 s), um só, some longe, morto ou guardado; Rui vende",
  async (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    d.god();
    openField(d, 40);
    // Ordered to stay, so that the distances set below are not undone by the animal following its
    // owner.
    const buffalo = Object.assign(ownPet(d, "bufalo", 2), { command: "ficar", state: "idle" });
    // Subtracting what strength alone allows leaves just the pack animal's share.
    const extra = (): number => g.maxWeight() - carryMax(g.stat("str"));
    // The bonus is 100 plus the skill, with the skill counted up to 100: 45 gives 145, while 100
    // and 120 both give 200.
    for (const [skill, bonus] of [
      [0, 100],
      [45, 145],
      [100, 200],
      [120, 200],
    ] as const) {
      d.skill("domar", skill);
      d.step(0.15);
      a.eq(extra(), bonus, `Domar ${skill}`);
    }
    d.skill("domar", 50);
    const second = Object.assign(ownPet(d, "bufalo", 3), { command: "ficar" });
    d.step(0.15);
    // At skill 50 one buffalo gives 150; if both counted, this would read 300.
    a.eq(extra(), 150, "dois búfalos não somam");
    g.pets = g.pets.filter((pet) => pet !== second);
    d.remove(second);

    // Moves the buffalo, lets time pass and reads the bonus. Time spent far away adds up across
    // calls, so the order of the calls below matters.
    const carries = (metres: number, seconds: number, load: number, label: string): void => {
      standEast(d, buffalo, metres);
      d.step(seconds);
      a.eq(g.packNow, load, label);
    };
    carries(7.9, 0.15, 150, "a 7,9 m vale");
    carries(10, 2, 150, "a 10 m ainda vale (3 s)");
    // The 2 s of the previous call and these 1.5 s make 3.5 s beyond 8 m, past the 3 s of grace.
    // At 13 m, over the 12 m limit, there is no grace.
    carries(10, 1.5, 0, "a 10 m some depois de 3 s");
    a.ok(d.logHas("ficou longe"), "avisa");
    carries(2, 0.15, 150, "de volta");
    carries(13, 0.15, 0, "a 13 m some na hora");
    carries(1.5, 0.15, 150, "ao lado");
    g.mountPet(buffalo);
    d.step(0.15);
    a.eq(g.packNow, 150, "montado vale");
    a.eq(buffalo.def.mount, 1.35, "mais lento que o cavalo (1,7)");
    g.dismount();
    standEast(d, buffalo, 2);
    d.step(0.15);
    buffalo.die(null);
    d.step(0.15);
    a.eq(g.packNow, 0, "morto: some");
    a.ok(d.logHas("búfalo caiu"), "avisa a morte");
    g.revivePet(buffalo);
    carries(1.5, 0.15, 150, "reanimado: volta");
    g.inCombatT = 0;
    a.ok(g.stowPet(buffalo), "guardar");
    // Stowing takes time: stowPet only starts it, and g.stow empties when it is done.
    await d.stepUntil(() => !g.stow, 5);
    d.step(0.15);
    a.eq(g.packNow, 0, "guardado: sem bônus");
    d.gold(2000);
    // A missing offer falls back to 0, which the price comparison below then reports.
    const price = VENDORS.rui?.pets?.bufalo ?? 0;
    const count = g.pets.length;
    g.buyPet("bufalo", price);
    a.eq(g.pets.length, count + 1, "Rui vende o búfalo");
    a.eq(price, 950, "preço");
    calmDown(d);
  },
);

check(
  90,
  "grifo T5: domado no gelo (Domar 98, 2 vagas), o mais rápido; montado dá dano, magia e mana; a mana extra sai ao descer; modelo com sela",
  (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    d.god();
    openField(d, 40);
    g.inCombatT = 0;
    const { grifo } = MONSTERS;
    a.ok(grifo, "grifo na ficha");
    if (!grifo) return;
    a.eq(
      JSON.stringify([grifo.tame?.min, grifo.tame?.slots, grifo.mount]),
      "[98,2,2.1]",
      "Domar 98, 2 vagas, mount 2.1",
    );
    const others = Object.values(MONSTERS).filter((def) => def !== grifo && def.mount);
    a.ok(
      others.every((def) => (def.mount ?? 0) < 2.1),
      "a montaria mais rápida",
    );
    const nests = swampIceSpawns().filter((zone) => zone.type === "grifo").length;
    a.ok(JSON.stringify(swampIceSpawns()).includes("grifo"), `ninho no gelo: ${nests}`);

    const griffin = Object.assign(ownPet(d, "grifo", 1.5), { command: "ficar", state: "idle" });
    // Skills are locked so that a gain during the steps cannot shift the damage, magic or mana
    // being compared.
    for (const id of Object.keys(SKILLS)) d.lock(id, "lock");
    const before = [g.dmgMult(), g.spellPower(), g.maxMana] as const;
    g.mountPet(griffin);
    d.step(0.15);
    a.eq(g.mount, griffin, "montou");
    a.near(g.dmgMult() / before[0], 1.06, 0.001, "dano ×1,06");
    a.near(g.spellPower() / before[1], 1.06, 0.001, "magia ×1,06");
    a.eq(g.maxMana, before[2] + 15, "mana máxima +15");
    a.ok(d.logHas("magia +6%"), "avisa os bônus ao montar");
    // Starts from empty mana without meditation, so the amount after one second is the plain
    // regeneration rate.
    const regained = (): number => {
      g.meditating = false;
      g.state.mana = 0;
      d.step(1);
      return g.state.mana;
    };
    const riding = regained();
    g.dismount();
    const onFoot = regained();
    a.near(riding - onFoot, 0.3, 0.06, `regeneração +0,3/s montado: ${riding.toFixed(2)} e ${onFoot.toFixed(2)}`);
    g.mountPet(griffin);
    d.step(0.15);
    // Filled to the raised maximum while still mounted; otherwise the cut on dismounting would
    // have nothing to remove.
    g.state.mana = g.maxMana;
    g.dismount();
    a.ok(g.state.mana <= before[2], "ao descer, a mana volta ao máximo normal");
    a.eq([g.dmgMult(), g.spellPower()].join(), before.slice(0, 2).join(), "a pé, sem bônus");
    a.ok(griffin.model.root.getObjectByName("saddle"), "modelo do grifo com o osso da sela");
    g.pets = g.pets.filter((pet) => pet !== griffin);
    d.remove(griffin);
    calmDown(d);
  },
);

/**
 * Builds a stowed animal with barding as loose data, typed unknown so that invented materials and
 * impossible life can be passed in.
 */
const stack = (type: string, hp: number, mat: string): unknown => ({
  id: "animal",
  qty: 1,
  pet: { type, name: null, hp, dono: null, barda: { mat, exc: false, dura: 50 } },
});

rule(
  91,
  "barda do ferreiro: vestir (Domar 30) vira cavalo de guerra; armadura do cavaleiro só montado; gasta; guardar, tirar e libertar devolvem",
  async (a, d) => {
    const { g } = d;
    const inBag = (): ItemStack | undefined => g.state.inv.find((entry) => entry.id === "barda");
    d.newChar("guerreiro");
    d.god();
    openField(d, 40);
    g.inCombatT = 0;
    a.eq(RECIPES.find((recipe) => recipe.out[0] === "barda")?.station, "bigorna", "receita na bigorna");
    a.ok(VENDORS.rui?.stock.includes("barda"), "Rui vende a de ferro");
    const horse = Object.assign(ownPet(d, "cavalo", 1.5), { command: "ficar" });
    d.give("barda", 1, { mat: "bronze" });
    d.skill("domar", 29);
    a.ok(!g.wearBarda(horse), "Domar 29 recusa");
    d.skill("domar", 30);
    a.ok(g.wearBarda(horse), "Domar 30 veste");
    a.eq(horse.barda?.mat, "bronze", "material");
    a.eq(horse.maxHp, 140, "vida 140 (bronze)");
    a.eq(horse.def.armor, 14, "armadura 14");
    a.eq(horse.def.model, "warhorse", "modelo do cavalo de guerra");
    a.eq(horse.def.mount, 1.7, "mesma velocidade");
    a.ok(!inBag(), "a barda saiu da mochila");

    // Taken on foot with the horse already barded, so the difference after mounting is the rider's
    // bonus and nothing else.
    const plain = g.armor();
    g.mountPet(horse);
    a.eq(g.armor(), plain + 5, "montado: +5 de armadura (bronze)");
    g.dismount();
    a.eq(g.armor(), plain, "desmontado: sem bônus");
    g.mountPet(horse);
    // This is the horse's own barding object, not a copy, so setting its durability below changes
    // what the horse wears.
    const barding = horse.barda ?? { mat: "" };
    const { dura = 0 } = barding;
    const foe = { def: { level: 10 } } as Creature;
    g.mountHit(foe);
    a.eq(barding.dura, dura - 1, "golpe montado gasta 1");
    // Durability goes down by 1 per hit. Set to 1, the next hit brings it to 0, and the armour
    // bonus is lost although the hero is still mounted.
    barding.dura = 1;
    g.mountHit(foe);
    a.eq(barding.dura, 0, "no fim");
    a.eq(g.armor(), plain, "gasta: sem bônus");
    a.ok(d.logHas("gasta"), "avisa");

    g.dismount();
    // Recognisable values to follow through the item and back: 20 durability, and 130 life, which
    // is above the 60 a plain horse can have.
    barding.dura = 20;
    horse.hp = 130;
    a.ok(g.stowPet(horse), "guardar o cavalo de guerra");
    await d.stepUntil(() => !g.stow, 5);
    const item = stowed(d);
    a.eq(item?.pet?.barda?.mat, "bronze", "item leva a barda");
    if (!item?.pet) return;
    a.eq(itemWeight(item), 23, "pesa 8 + 15");
    const { hp = 0 } = item.pet;
    a.ok(hp > 60 && hp <= 140, `vida acima da do cavalo comum guardada: ${hp}`);
    // The cleaning rule must leave the life as it is, since the barding raises the limit to 140.
    a.eq(cleanPetStack(item)?.pet.hp, hp, "servidor aceita (máximo com barda 140)");
    letOut(d);
    // The animal just let out is the last in the list, and it is a new object to check in place of
    // the old one.
    const back = g.pets.at(-1);
    a.eq(back?.barda?.mat, "bronze", "solto com a barda");
    if (!back) return;
    a.eq([Math.round(back.hp), back.maxHp].join(), `${hp},140`, "vida");
    a.eq(back.serialize().barda?.dura, 20, "salva a barda com o animal");
    a.ok(g.takeBarda(back), "tirar");
    const piece = inBag();
    a.eq([piece?.mat, piece?.dur].join(), "bronze,20", "barda volta à mochila com a durabilidade");
    a.eq([back.maxHp, back.def.model].join(), "60,horse", "cavalo comum de novo");
    // Wearing it again takes the piece out of the bag, so finding one there after the release
    // proves that the release returned it.
    g.wearBarda(back);
    g.petCommand(back, "liberar");
    a.ok(inBag(), "libertar devolve a barda");
    // An unknown material earns no higher limit, so 5000 life is cut to the plain horse's 60.
    a.eq(
      cleanPetStack(stack("cavalo", 5000, "xyz"))?.pet.hp,
      60,
      "barda inventada não vale: vida volta ao máximo do cavalo",
    );
    a.ok(!cleanPetStack(stack("lobo", 10, "ferro"))?.pet.barda, "lobo não veste barda");
    calmDown(d);
  },
);
