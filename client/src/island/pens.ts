/*
 * Runs the pens from the player's side, while growth, days and chances come from the pen-day
 * rules. Animals live as plain records in the island's lots; a tamed mount's record also carries
 * `pet`, from which a follower is built again when it leaves. Moving an animal in or out checks
 * first, changes the record next and finishes in `changed`. Collecting is a chain instead:
 * ilhaRecolher queues animal ids, `collect` starts a chore for the next one, and takeProduce
 * empties that animal and calls `collect` again.
 */
import type { SoundName } from "../audio/types";
import { groundDist } from "../base/distance";
import { feature } from "../base/feature";
import { decimal } from "../base/text";
import { DENIED, GAIN, GOLD, NEWS, REFUSAL } from "../base/text-colors";
import type { Creature } from "../combat/types";
import { ele, o, some, um } from "../data/grammar";
import { BAG_SLOTS, FARM, FARM_RULE, MAX_FOLLOWERS, MONSTERS, SKIN, VENDORS } from "../data/index";
import { nameOfCreature, nameOfItem } from "../data/names";
import type { Game } from "../game/types";
import { refuse } from "./refuse";
import { PEN_MAX, TROUGH_MAX } from "./rules/farm-numbers";
import { breedLevel, ilhaSites, islandLevel } from "./rules/layout";
import {
  addPenAnimal,
  advancePenDays,
  amansarChance,
  breedChance,
  extraProduceChance,
  isGrown,
  newPen,
} from "./rules/pen-day";
import { ilhaLotes } from "./rules/record";
import { fmtWait } from "./rules/waiting";
import { materialList } from "./rules/workshop";
import type { KeptMount, Pen, PenAnimal } from "./types";

/** The pens: feeding, collecting, and who moves in and out. */

/** Whoever shall stay in a pen must stand this near. Metres. */
const HANDS_OVER = 12;
const NEAR_PEN = 10;

const one = (young: string): string => `${um(young)} ${young.toLowerCase()}`;

/**
 * Answers false so that a caller can refuse in one statement, `return say(...)`. Unlike `refuse`
 * it plays no sound.
 */
const say = (game: Game, text: string): false => {
  game.ui.log(text, REFUSAL);
  return false;
};

/**
 * The common end of a successful change. Call it after the record is complete, since it redraws
 * the animals and saves what is there at that moment.
 */
function changed(game: Game, sound?: SoundName): true {
  if (sound) game.sound.play(sound);
  game.ilhaAnimSync();
  game.save();
  game.ui.refresh();
  return true;
}

/**
 * Sites are string keys counted from "0", but players read them from 1: site "0" is "curral 1".
 */
const full = (site: string): string => `O curral ${Number(site) + 1} está cheio (${PEN_MAX} vagas).`;

/** The words for somebody who has no slot for one more follower; null when he has. */
const crowded = (game: Game, species: string): string | null =>
  game.followers() + (MONSTERS[species]?.tame?.slots ?? 1) > MAX_FOLLOWERS
    ? `Você tem seguidores demais (${game.followers()}/${MAX_FOLLOWERS}).`
    : null;

export const penOps = feature({
  /** Animal lore. */
  ilhaCA(): number {
    return this.skill("conhecimento");
  },

  /** A pen, made when it is first asked for; the island must exist. */
  ilhaCurral(site: string): Pen {
    const { curral } = ilhaLotes(this.state.ilha!);
    curral[site] ??= newPen(this.srvNow());
    return curral[site];
  },

  /** A pen that is there already; makes none. */
  ilhaCurralSe(site: string): Pen | null {
    // Null covers three cases: no island, a site still locked, and a pen nobody has asked for yet.
    // Reading through here keeps labels and lookups from writing empty pens into the record.
    const { ilha } = this.state;
    return ilha && this.ilhaLivre("curral", site) ? (ilhaLotes(ilha).curral[site] ?? null) : null;
  },

  ilhaCurralLabel(site: string): string {
    const pen = this.ilhaCurralSe(site);
    const n = pen?.an.length ?? 0;
    return `Curral ${Number(site) + 1}: ${n}/${PEN_MAX} animais${n ? `, cocho ${pen?.cocho}` : ""}`;
  },

  /** The pen beside the player. */
  ilhaCurralPerto(): string | null {
    // NEAR_PEN is the starting record to beat, so a pen at exactly 10 m does not count, and null
    // comes back when none is nearer.
    let [best, nearest] = [null as string | null, NEAR_PEN];
    for (const [site, { cx, cz }] of Object.entries(this.world.ilhaPens ?? {})) {
      const far = Math.hypot(cx - this.pos.x, cz - this.pos.z);
      if (far < nearest) [best, nearest] = [site, far];
    }
    return best;
  },

  // Takes the id as a number or as text, because it is compared after Number(). An animal that has
  // left gives null, which the callers use to notice that it is gone.
  ilhaAnimal(site: string, id: number | string): PenAnimal | null {
    return this.ilhaCurralSe(site)?.an.find((animal) => animal.id === Number(id)) ?? null;
  },

  /** Lets the days pass that have passed. Answers how much changed. */
  ilhaFarmAdvance(quiet = false): number {
    const { ilha } = this.state;
    if (!ilha) return 0;
    const { cria } = islandLevel(ilha.nivel);
    // Only mounts are bound by the island's level: a species without `montaria` may breed at any
    // level, a mount only if the level's `cria` lists it.
    const criaOk = (species: string): boolean => !FARM[species]?.montaria || cria.includes(species);
    let changes = 0;
    for (const { k, livre } of ilhaSites("curral", ilha.nivel)) {
      // Read straight from the lots rather than through ilhaCurral, so that passing time does not
      // create pens.
      const pen = ilhaLotes(ilha).curral[k];
      if (!livre || !pen) continue;
      const { dias, born } = advancePenDays(pen, this.srvNow(), { ca: this.ilhaCA(), criaOk });
      // Counts once per pen however many days went by, plus once per birth: one pen with three
      // days and two births adds 3.
      if (dias) changes++;
      for (const { sp } of born) {
        changes++;
        const later = FARM[sp]?.montaria ? " (quando crescer, amanse com Domar)" : "";
        this.ui.log(`Nasceu ${one(FARM[sp]?.filhote ?? "Filhote")} no curral ${Number(k) + 1}${later}.`, NEWS);
        if (!quiet) this.ui.toast("Nasceu um filhote!");
      }
    }
    // Nothing is written when no day was completed, so this can be called often.
    if (changes) this.save();
    return changes;
  },

  ilhaCocho(site: string, feed: string): boolean {
    const ration = FARM_RULE.racao[feed];
    if (!ration || !this.ilhaLivre("curral", site)) return false;
    const has = this.countItem(feed);
    if (!has) return say(this, `Você não tem ${nameOfItem(feed).toLowerCase()} na mochila.`);
    const pen = this.ilhaCurral(site);
    // Whole items only, as many as the trough can take. With 50 in the trough and a feed worth 4
    // each, floor(10 / 4) gives 2 items and the trough ends at 58; the "full" refusal therefore
    // also comes when the gap is smaller than one item.
    const n = Math.min(has, Math.floor((TROUGH_MAX - pen.cocho) / ration));
    if (n <= 0) return say(this, `O cocho está cheio (${TROUGH_MAX}).`);
    this.removeItem(feed, n);
    pen.cocho += n * ration;
    // A pen without animals starts its day afresh, so the time it stood empty is not counted
    // against the new feed.
    if (!pen.an.length) pen.t = this.srvNow();
    this.ui.log(`Você pôs ${n}x ${nameOfItem(feed)} no cocho (${pen.cocho}/${TROUGH_MAX}).`, GAIN);
    this.ilhaFieldLook();
    return changed(this, "pick");
  },

  /** Lets a young animal out of the bag, into the pen or the nearest one. */
  ilhaSoltarFilhote(site: string | null, index: number): boolean {
    const entry = this.state.inv[index];
    // Anything but a young animal ends as the empty species, finds no FARM entry and is turned
    // away without a message.
    const species = entry?.id === "filhote" ? (entry.pet?.type ?? "") : "";
    const def = FARM[species];
    if (!def) return false;
    if (!this.state.ilha) return say(this, "Filhotes só ficam no curral da sua ilha.");
    const pen = site ?? this.ilhaCurralPerto();
    if (pen === null) return say(this, "Solte o filhote no curral da sua ilha (use a porteira ou o cocho).");
    if (!this.ilhaLivre("curral", pen)) return say(this, "Esse curral ainda está travado.");
    // The animal must be in the pen before the bag entry is cut out below; the other way round, a
    // full pen would cost the player the young one.
    if (!addPenAnimal(this.ilhaCurral(pen), { sp: species }, this.srvNow())) return say(this, full(pen));
    this.state.inv.splice(index, 1);
    this.ui.log(
      `Você soltou ${o(def.filhote)} ${def.filhote.toLowerCase()} no curral ${Number(pen) + 1}: cresce em ${some(def.cresce, "dia")} com ração no cocho.`,
      NEWS,
    );
    return changed(this, "dash");
  },

  ilhaSoltarMontaria(site: string, pet: Creature | undefined): boolean {
    // Without a message: these cases mean that the pet is dead, not a follower, or the site is
    // locked.
    if (!pet?.alive || !this.pets.includes(pet) || !this.ilhaLivre("curral", site)) return false;
    const { type } = pet;
    const def = FARM[type];
    if (!def?.montaria)
      return say(this, "Dos animais que seguem você, só cavalos, lhamas, búfalos e emas ficam no curral.");
    if (!islandLevel(this.ilhaNivel()).cria.includes(type))
      return say(this, `A cria de ${nameOfCreature(type).toLowerCase()} pede uma ilha de nível ${breedLevel(type)}.`);
    if (pet.mounted) return say(this, "Desmonte antes de soltar a montaria no curral.");
    const pen = this.ilhaCurral(site);
    // Has to be asked here, because the answer of addPenAnimal is not looked at below and the
    // follower is removed in any case.
    if (pen.an.length >= PEN_MAX) return say(this, full(site));
    if (groundDist(pet.pos, this.pos) > HANDS_OVER)
      return say(this, `${pet.name} está longe: traga-${o(pet.def.name)} para perto do curral.`);
    // Rounded but at least 1, so that a mount left with 0.3 hit points does not come back with
    // none.
    const kept: KeptMount = { name: pet.petName ?? null, hp: Math.max(1, Math.round(pet.hp)), coat: pet.coat };
    // Copied field by field, so the record holds plain data and shares no armour object with the
    // creature that is about to be disposed of.
    if (pet.barda) kept.barda = { mat: pet.barda.mat, exc: !!pet.barda.exc, dura: pet.barda.dura ?? 0 };
    // `g` set to the full growing time makes it an adult from the first day.
    addPenAnimal(pen, { sp: type, g: def.cresce, pet: kept }, this.srvNow());
    // The creature must leave both lists and the target before it is disposed of, or other code
    // would still reach it through them.
    this.pets = this.pets.filter((other) => other !== pet);
    this.creatures = this.creatures.filter((other) => other !== pet);
    if (this.target === pet) this.target = null;
    pet.gone = true;
    pet.dispose();
    const chance = Math.round(100 * breedChance(this.ilhaCA()));
    this.ui.log(
      `${pet.name} ficou no curral ${Number(site) + 1}. Com um par adulto alimentado e uma vaga livre, a cada ${def.cria} dias há ${chance}% de chance de cria.`,
      NEWS,
    );
    return changed(this);
  },

  /** Takes a mount out of its pen. */
  ilhaLevar(site: string, id: number | string): boolean {
    const animal = this.ilhaAnimal(site, id);
    if (!animal) return false;
    // `pet` is what lets an animal out. Mounts left here by ilhaSoltarMontaria have it; those born
    // here have `cria` instead and go through ilhaAmansar; the rest stay.
    if (!animal.pet)
      return say(this, animal.cria ? "A cria precisa ser amansada antes." : "Esse animal não sai da ilha.");
    const no = crowded(this, animal.sp);
    if (no) return say(this, no);
    // Out of the pen before the follower exists, and no save in this method until both are done,
    // so that the mount is not kept twice.
    leavePen(this, site, animal);
    const name = animal.pet.name ?? nameOfCreature(animal.sp);
    this.ilhaNovoPet(animal.sp, animal.pet, `${name} saiu do curral e segue você.`);
    return changed(this);
  },

  /** A follower that comes out of a pen. */
  ilhaNovoPet(species: string, kept: KeptMount | null, line: string): Creature {
    // The place is the pen nearest to the player, or site "0" when none is near, which need not be
    // the pen the animal came from. Where no pens are mounted, it appears beside the player.
    const pen = this.world.ilhaPens?.[this.ilhaCurralPerto() ?? "0"];
    const pos = pen ? { x: pen.cx, z: pen.z1 + 2.5 } : { x: this.pos.x + 1.5, z: this.pos.z + 1 };
    const pet = this.newCreature(species, {
      ...{ owner: "me", command: "seguir", name: kept?.name ?? null, pos },
      ...(kept && { hp: kept.hp }),
      ...(kept?.coat !== undefined && { coat: kept.coat }),
    });
    // Health is set once more after the armour is on, capped by the maximum that holds then. The
    // armour is copied, so creature and record do not share it.
    if (kept?.barda) {
      this.applyBarda(pet, { ...kept.barda });
      pet.hp = Math.min(kept.hp, pet.maxHp);
    }
    pet.state = "follow";
    this.addPet(pet);
    this.ui.log(line, NEWS);
    this.sound.play("res");
    return pet;
  },

  /** Breaks in a mount that was born here. */
  ilhaAmansar(site: string, id: number | string): boolean {
    const animal = this.ilhaAnimal(site, id);
    const def = FARM[animal?.sp ?? ""];
    if (!animal?.cria || !def?.montaria) return false;
    const least = MONSTERS[animal.sp]?.tame?.min ?? 0;
    const now = this.srvNow();
    const name = nameOfCreature(animal.sp);
    // The first reason that applies is the one told: too young, still resting from a failed try,
    // too little skill, too many followers. `am` is the wall-clock time at which the next try is
    // allowed.
    const no = !isGrown(animal)
      ? `A cria ainda é pequena: cresce em ${some(def.cresce - animal.g, "dia")} com ração.`
      : (animal.am ?? 0) > now
        ? `A cria ainda está arisca: tente de novo em ${fmtWait(animal.am! - now)}.`
        : this.skill("domar") < least
          ? `Para amansar ${name.toLowerCase()} você precisa de ${least} em Domar Animais (você tem ${decimal(this.skill("domar"))}).`
          : crowded(this, animal.sp);
    if (no) return refuse(this, no);
    // Taken before the skills are gained, so a try does not profit from its own lesson. Lore
    // counts for a tenth: 50 points add 5.
    const power = this.skill("domar") + (this.weaponDef().tame ?? 0) + 0.1 * this.ilhaCA();
    // Both skills are practised before the roll, so a failed try teaches as well.
    this.gainSkill("domar", least);
    this.gainSkill("conhecimento", least, 0.6);
    // Math.random() stays below 1, so a chance of 1 cannot fail and a chance of 0 cannot succeed.
    if (Math.random() >= amansarChance(power, least)) {
      animal.am = now + FARM_RULE.amansarRetryH * 3_600_000;
      this.save();
      this.ui.refresh();
      return refuse(this, `A cria não aceitou a sela. Tente de novo em ${FARM_RULE.amansarRetryH} h.`);
    }
    leavePen(this, site, animal);
    // With no kept record the new follower has no name, armour or stored health of its own.
    this.ilhaNovoPet(animal.sp, null, `Você amansou a cria: ${o(name)} ${name} agora segue você.`);
    this.ui.toast(`${name} amansad${o(name)}!`);
    return changed(this);
  },

  ilhaAbater(site: string, id: number | string): boolean {
    const animal = this.ilhaAnimal(site, id);
    if (!animal) return false;
    if (FARM[animal.sp]?.montaria) return say(this, "Montarias não se abatem no curral.");
    if (!this.bladeTier())
      return say(this, "Você precisa de uma lâmina (adaga, tesoura ou arma de corte) para abater.");
    const goods = Object.entries(SKIN[animal.sp] ?? {});
    // Asks for one free slot per kind of goods from the carcass. What the animal had ready in `p`
    // is not counted.
    if (this.state.inv.length + goods.length > BAG_SLOTS) return say(this, "Mochila cheia.");
    const share = isGrown(animal) ? 1 : 0.5;
    leavePen(this, site, animal);
    const gained: { [item: string]: number } = {};
    // A young animal gives half, rounded, and at least one of each: 3 hides become round(1.5) = 2.
    for (const [item, n] of goods) gained[item] = Math.max(1, Math.round(n * share));
    // Both come into the bag, even when it is full now: the animal is gone.
    for (const [item, n] of [...Object.entries(gained), ...Object.entries(animal.p)]) this.receiveItem(item, n);
    const name = nameOfCreature(animal.sp);
    this.ui.log(`Você abateu ${o(name)} ${name.toLowerCase()}: ${materialList(gained)}.`, REFUSAL);
    return changed(this);
  },

  /** Manure at once, then the animals' products one after the other. */
  ilhaRecolher(site: string): boolean {
    if (!this.ilhaLivre("curral", site)) return false;
    const pen = this.ilhaCurral(site);
    // Ids and not the animals themselves, because chores come one after the other and an animal
    // may be gone when its turn comes.
    const queue = pen.an.filter(({ p }) => Object.values(p).some((n) => n > 0)).map(({ id }) => id);
    // Whole units only: of 2.5 in the pen 2 are taken and 0.5 stays. If the bag cannot hold the
    // whole amount, nothing is taken and `manure` falls to 0 for the answer below.
    let manure = Math.floor(pen.est);
    if (manure > 0 && this.bagFits([{ id: "esterco", qty: manure }]) && this.addItem("esterco", manure)) {
      pen.est -= manure;
      this.ui.log(`Você recolheu ${manure}x Esterco do cocho.`, GAIN);
    } else manure = 0;
    if (!queue.length) {
      if (!manure) this.ui.log("Nada para recolher agora.", "#c0c0c0");
      this.save();
      this.ui.refresh();
      return manure > 0;
    }
    // True means that the round has begun, not that anything is in the bag yet.
    collect(this, site, queue);
    return true;
  },

  buyFarm(species: string, vendor: string): boolean {
    const def = FARM[species];
    if (!def || def.montaria) return false;
    // The vendor's own price goes first, then the species' general one.
    const price = VENDORS[vendor]?.farm?.[species] ?? def.preco ?? 0;
    if (this.state.gold < price) return refuse(this, "Ouro insuficiente.");
    if (this.state.inv.length >= BAG_SLOTS) return refuse(this, "Mochila cheia.");
    this.pay(price);
    // Each young animal gets a bag entry of its own, since the species sits in `pet`; hence the
    // check for a free slot above.
    this.state.inv.push({ id: "filhote", qty: 1, pet: { type: species } });
    this.ui.log(
      `Você comprou ${one(def.filhote)} (${price} de ouro). Solte-${o(def.filhote)} no curral da sua ilha: ${ele(def.filhote)} não segue você.`,
      GOLD,
    );
    this.sound.play("coin");
    this.save();
    this.ui.refresh();
    return true;
  },
});

/**
 * Compares by identity, so pass the very object that ilhaAnimal returned and not a copy.
 */
function leavePen(game: Game, site: string, animal: PenAnimal): void {
  const pen = game.ilhaCurral(site);
  pen.an = pen.an.filter((other) => other !== animal);
}

/**
 * Species not listed here get the general label and "herb" in `collect`.
 */
const CHORES: { readonly [species: string]: readonly [label: string, kind: "herb" | "skin"] | undefined } = {
  ovelha: ["Tosquiando…", "skin"],
  vaca: ["Ordenhando…", "herb"],
};

/**
 * Takes the next id off the shared queue and ends when it is empty. Animals that are gone, or that
 * need shears the player lacks, are skipped and the round goes on.
 */
function collect(game: Game, site: string, queue: number[]): void {
  const id = queue.shift();
  if (id === undefined) return;
  const animal = game.ilhaAnimal(site, id);
  if (!animal) {
    collect(game, site, queue);
    return;
  }
  if (FARM[animal.sp]?.tosquia && !game.toolTier("alfaiataria")) {
    say(game, "Para tosquiar a ovelha você precisa de uma tesoura.");
    collect(game, site, queue);
    return;
  }
  const [label, kind] = CHORES[animal.sp] ?? (["Recolhendo…", "herb"] as const);
  // The rest of the queue waits in this callback: unless it is called, the round ends here.
  game.ilhaComecar(label, FARM_RULE.acaoS, () => takeProduce(game, site, id, queue), kind);
}

function takeProduce(game: Game, site: string, id: number, queue: number[]): void {
  // Looked up anew, because the animal may have left the pen while the chore ran.
  const animal = game.ilhaAnimal(site, id);
  const def = FARM[animal?.sp ?? ""];
  if (!animal || !def) {
    collect(game, site, queue);
    return;
  }
  const got: string[] = [];
  let room = true;
  for (const [item, n] of Object.entries(animal.p)) {
    if (!(n > 0)) continue;
    // A product is taken as a whole or not at all, and its count is cleared only after it was
    // added. What does not fit stays on the animal.
    room = game.bagFits([{ id: item, qty: n }]);
    if (!room) {
      game.ui.log("Mochila cheia!", DENIED);
      break;
    }
    game.addItem(item, n);
    animal.p[item] = 0;
    got.push(`${n}x ${nameOfItem(item)}`);
  }
  const [first] = Object.keys(def.prod ?? {});
  if (got.length) {
    // The bonus is one of the first product in the species' `prod`, and is rolled only if
    // something was really collected.
    if (first && Math.random() < extraProduceChance(game.ilhaCA())) {
      game.receiveItem(first);
      got.push(`+1 ${nameOfItem(first)} (bom trato)`);
    }
    game.gainSkill("conhecimento", def.diff + 25);
    game.ui.log(`${nameOfCreature(animal.sp)}: ${got.join(", ")}.`, GAIN);
    game.sound.play("pick");
    game.save();
    game.ui.refresh();
  }
  // A full bag ends the round; the animals still queued keep their products.
  if (room) collect(game, site, queue);
}
