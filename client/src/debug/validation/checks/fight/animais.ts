import type { Creature } from "../../../../combat/types";
import { BAG_SLOTS, itemName, itemWeight, MAX_FOLLOWERS, MONSTERS, sellPrice } from "../../../../data/index";
import { openField } from "../../fixtures/field";
import { wholeHud } from "../../fixtures/page";
import { letOut, ownPet, standEast, stowed } from "../../fixtures/pets";
import { checksOf } from "../../registry";

const check = checksOf("animais");
const rule = checksOf("animais", { headless: true });

check(81, "minimapa: seus animais em verde, selvagem hostil em vermelho", (a, d) => {
  const { g } = d;
  const hud = wholeHud(d);
  openField(d);
  const pet = d.spawn("lobo", 6, { owner: "me" });
  g.pets.push(pet);
  Object.assign(pet, { command: "ficar", aggressive: true });
  const wild = d.spawn("lobo", 6);
  wild.place(2 * g.pos.x - pet.pos.x, 2 * g.pos.z - pet.pos.z);
  Object.assign(wild, { aggressive: true, state: "idle", target: null });
  hud.drawMinimap();
  const canvas = hud.el.minimap;
  const context = canvas.getContext("2d");
  /** Metres from the player, in the middle, to the map's edge. */
  const reach = 60;
  const pixelAt = (creature: Creature): [number, number, number] => {
    const half = canvas.width / 2;
    const x = half + ((creature.pos.x - g.pos.x) / reach) * half;
    const y = half + ((creature.pos.z - g.pos.z) / reach) * half;
    const [r = 0, green = 0, b = 0] = context?.getImageData(Math.round(x), Math.round(y), 1, 1).data ?? [];
    return [r, green, b];
  };
  const [petRed, petGreen, petBlue] = pixelAt(pet);
  a.ok(petGreen > 150 && petGreen > 1.6 * petRed, `animal domado verde: ${petRed}, ${petGreen}, ${petBlue}`);
  const [red, green, blue] = pixelAt(wild);
  a.ok(red > 150 && red > 1.6 * green, `lobo selvagem vermelho: ${red}, ${green}, ${blue}`);
});

rule(69, "domar com skill alta transforma em seguidor", async (a, d) => {
  const { g } = d;
  openField(d);
  d.skills({ domar: 100, conhecimento: 100 });
  const horse = d.target(d.spawn("cavalo", 2, { passive: true }));
  await d.withRng("lucky", async () => {
    g.startTaming();
    await d.stepUntil(() => !g.status.taming, 10);
  });
  a.ok(horse.isPet, "domado");
  a.ok(g.pets.includes(horse), "na lista de seguidores");
});

rule(70, "skill baixa demais não tenta domar dragão", (a, d) => {
  openField(d);
  d.skill("domar", 20);
  d.target(d.spawn("dragao", 4, { passive: true }));
  d.g.startTaming();
  a.ok(!d.g.status.taming, "recusado");
});

rule(71, "limite de 5 vagas de seguidor", (a, d) => {
  const { g } = d;
  openField(d);
  d.skill("domar", 120);
  for (let i = 0; i < 5; i++) ownPet(d, "coelho", 2 + 0.3 * i);
  a.eq(g.followers(), MAX_FOLLOWERS, "vagas em uso");
  g.startTaming(d.spawn("cavalo", 2, { passive: true }));
  a.ok(!g.status.taming, "sem vaga");
});

rule(74, "comandos: ficar, seguir, liberar", (a, d) => {
  const { g } = d;
  openField(d);
  const wolf = ownPet(d, "lobo", 2);
  for (const command of ["ficar", "seguir"] as const) {
    g.petCommand(wolf, command);
    a.eq(wolf.command, command, "comando");
  }
  g.petCommand(wolf, "liberar");
  a.ok(!g.pets.includes(wolf) && !wolf.isPet, "liberado");
});

rule(75, "veterinária cura o animal com bandagem", async (a, d) => {
  const { g } = d;
  openField(d);
  d.skills({ veterinaria: 100, conhecimento: 100 });
  const horse = Object.assign(ownPet(d, "cavalo", 1.5), { command: "ficar", hp: 10 });
  d.give("bandagem", 2);
  await d.withRng("lucky", async () => {
    g.useBandage(horse);
    await d.stepUntil(() => !g.bandage, 6);
  });
  a.gt(horse.hp, 25, "vida do cavalo");
});

rule(76, "comprar montaria no estábulo", (a, d) => {
  const { g } = d;
  d.gold(1000);
  g.buyPet("cavalo", 550);
  a.eq(g.state.gold, 450, "pagou");
  a.eq(g.pets.at(-1)?.type, "cavalo", "recebeu o cavalo");
  d.gold(10);
  const count = g.pets.length;
  g.buyPet("lhama", 420);
  a.eq(g.pets.length, count, "sem ouro");
});

rule(
  77,
  "guardar na bolsa: 3 s parado, vira item com nome e vida, libera a vaga; soltar devolve o animal",
  async (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    openField(d);
    g.inCombatT = 0;
    const horse = Object.assign(ownPet(d, "cavalo", 1.5), { petName: "Trovão", hp: 40 });
    const slots = g.followers();
    const entries = g.state.inv.length;
    a.ok(g.stowPet(horse), "começou a guardar");
    d.step(1);
    a.ok(g.stow && g.pets.includes(horse), "ainda guardando depois de 1 s");
    await d.stepUntil(() => !g.stow, 5);
    const item = stowed(d);
    a.ok(item?.pet, "item na bolsa");
    if (!item?.pet) return;
    a.eq(g.state.inv.length, entries + 1, "uma entrada a mais");
    const { type, name, hp = 0 } = item.pet;
    a.eq([type, name].join(), "cavalo,Trovão", "tipo e nome");
    a.ok(hp >= 40 && hp < 50, `vida guardada: ${hp} (o animal se recupera um pouco nos 3 s)`);
    a.eq(itemName(item), "Cavalo guardado (Trovão)", "nome do item");
    a.eq(itemWeight(item), 8, "montaria pesa 8");
    a.eq(sellPrice("animal"), 0, "mercador não compra");
    a.ok(!g.pets.includes(horse) && !g.creatures.includes(horse), "saiu do mundo");
    a.eq(g.followers(), slots - 1, "liberou a vaga de seguidor");

    letOut(d);
    const back = g.pets.at(-1);
    a.ok(back?.alive && back.type === "cavalo", "animal de volta");
    if (!back) return;
    a.eq(back.name, "Trovão", "mesmo nome");
    a.eq(Math.round(back.hp), hp, "mesma vida");
    a.eq(back.command, "seguir", "segue");
    a.ok(!stowed(d), "item sumiu");
    a.eq(g.followers(), slots, "vaga ocupada de novo");
    a.lt(back.pos.distanceTo(g.pos), 3, "aparece ao lado");
  },
);

rule(
  78,
  "guardar: recusa em combate, montado, invocado, morto, longe e com a bolsa cheia; andar interrompe",
  async (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    openField(d);
    const horse = ownPet(d, "cavalo", 1.5);
    const refused = (pet: Creature, why: string): void => a.eq(g.stowPet(pet), false, why);
    g.markCombat();
    refused(horse, "em combate");
    g.inCombatT = 0;
    g.mountPet(horse);
    refused(horse, "montado");
    g.dismount();
    standEast(d, horse, 1);
    refused(ownPet(d, "lobo", 8), "longe");
    refused(Object.assign(ownPet(d, "lobo", 1.5), { summoned: true }), "invocado");
    const dead = ownPet(d, "lobo", 1.5);
    dead.die(null);
    refused(dead, "morto");
    const bag = g.state.inv;
    g.state.inv = [...bag, ...Array.from({ length: BAG_SLOTS - bag.length }, () => ({ id: "tora", qty: 1 }))];
    refused(horse, "bolsa cheia");
    g.state.inv = bag;
    a.ok(g.stowPet(horse), "agora pode");
    g.input.jx = 1;
    d.step(0.6);
    g.input.jx = 0;
    d.step(3.5);
    a.ok(!g.stow && g.pets.includes(horse) && !stowed(d), "andar interrompeu");
    a.ok(d.logHas("Interrompido"), "aviso");
  },
);

rule(79, "soltar: precisa de vaga de seguidor; animal de outro dono exige Domar", (a, d) => {
  const { g } = d;
  d.newChar("guerreiro");
  openField(d);
  d.skill("domar", 20);
  const bag = (type: string, name: string | null, hp: number, dono: string): void =>
    void g.state.inv.push({ id: "animal", qty: 1, pet: { type, name, hp, dono } });
  bag("urso_pardo", null, 50, "Outro");
  letOut(d);
  a.ok(stowed(d), "não soltou");
  a.ok(d.logHas("não obedece"), "avisa Domar");
  d.skill("domar", MONSTERS.urso_pardo?.tame?.min ?? 0);
  letOut(d);
  a.ok(!stowed(d) && g.pets.at(-1)?.type === "urso_pardo", "com Domar suficiente obedece");
  for (let slot = g.followers(); slot < MAX_FOLLOWERS; slot++) ownPet(d, "coelho", 2 + 0.3 * slot);
  bag("lobo", "Cinza", 30, g.state.name);
  const count = g.pets.length;
  letOut(d);
  a.eq(g.pets.length, count, "sem vaga não solta");
  a.ok(d.logHas("seguidores demais"), "avisa as vagas");
});

rule(92, "conhecimento animal informa domabilidade", (a, d) => {
  openField(d);
  d.g.animalLore(d.target(d.spawn("urso_pardo", 3, { passive: true })));
  a.ok(d.logHas("domar ≥"), "mostra requisito");
});

rule(207, "comando atacar: pet ataca o alvo e volta a seguir quando ele morre; coleira de 35 m", async (a, d) => {
  const { g } = d;
  openField(d, 50);
  d.god();
  const wolf = Object.assign(ownPet(d, "lobo", 1.5), { hp: 5000, maxHp: 5000 });
  const bearAt = (distance: number, hp: number): Creature =>
    Object.assign(d.spawn("urso_pardo", distance, { passive: true }), { hp, maxHp: hp });
  const bear = bearAt(5, 40);
  g.target = null;
  g.petCommand(wolf, "atacar");
  a.eq(wolf.command, "seguir", "sem alvo: recusa");
  a.ok(d.logHas("Escolha um alvo"), "aviso de alvo");
  d.target(bear);
  g.petCommand(wolf, "atacar");
  a.eq(wolf.command, "atacar", "ordem aceita");
  a.eq(wolf.target, bear, "alvo do pet");
  await d.withRng("seed:3", () => d.stepUntil(() => !bear.alive, 40));
  a.ok(!bear.alive, "pet matou o alvo");
  d.step(0.2);
  a.eq(wolf.command, "seguir", "voltou a seguir");
  a.ok(!wolf.target, "sem alvo");

  const far = d.target(bearAt(4, 5000));
  g.petCommand(wolf, "atacar");
  standEast(d, far, 40);
  standEast(d, wolf, 38);
  Object.assign(wolf, { target: far, command: "atacar" });
  d.step(0.1);
  a.ok(!wolf.target, "coleira: largou o alvo longe do dono");
  a.eq(wolf.command, "seguir", "coleira: volta a seguir");
  const before = wolf.pos.distanceTo(g.pos);
  d.step(3);
  a.gt(before - wolf.pos.distanceTo(g.pos), 5, "voltando para o dono");
});
