/*
 * Tames a wild animal by three spoken lines and one throw of chance. startTaming tests the
 * creature and puts it in status.taming with a stage and a clock; tameTick moves both on, speaks
 * the next line and gives up when the animal dies, vanishes or gets too far away. After the third
 * stage resolve decides. On success a creature of this client goes to befriend and from there to
 * welcomePet, while for one with a net id only a request is sent.
 */
import { nowSeconds } from "../../base/clock";
import { feature, fresh } from "../../base/feature";
import { clamp01 } from "../../base/numbers";
import { capital } from "../../base/text";
import { DENIED, FAILURE, NEWS, QUIET, REFUSAL } from "../../base/text-colors";
import { TAME_MARGIN, TAME_STAGE_S, TAMED_TOO_OFTEN, tameChance } from "../../combat/rules/taming";
import type { Creature } from "../../combat/types";
import { called, ele, o, um } from "../../data/grammar";
import { MAX_FOLLOWERS } from "../../data/index";
import type { Game } from "../game";
import { type Refusal, refuses } from "./refusals";

/** A wild animal listens for three spoken lines; then the dice say whether it stays. */

const SPEAK = 6;
/**
 * Two metres more than SPEAK, so an animal accepted at the edge may drift a little before the
 * taming breaks off.
 */
const HEARS = 8;

const slotsOf = (creature: Creature): number => creature.def.tame?.slots ?? 1;

const REFUSALS: readonly Refusal<Creature>[] = [
  [(_, c) => !c.def.tame && c.marked, "Uma criatura marcada não se deixa domar.", DENIED],
  [(_, c) => !c.def.tame || c.def.summoned, "Essa criatura não pode ser domada.", DENIED],
  [(_, c) => c.isPet, "Esse animal já tem dono.", QUIET],
  [(game, c) => c.pos.distanceTo(game.pos) > SPEAK, "Aproxime-se do animal."],
  [(game, c) => game.followers() + slotsOf(c) > MAX_FOLLOWERS, "Você já tem seguidores demais."],
  [
    (game, c) => !game.mayTame(c),
    (_, c) => `Você não tem chance de domar essa criatura (requer ~${c.def.tame?.min}).`,
    DENIED,
  ],
  [(_, c) => c.tamedBefore >= TAMED_TOO_OFTEN, "Esse animal não confia mais em humanos.", DENIED],
];

export const tamingOps = feature({
  tameLines: fresh((): string[] => []),

  /** Whether the player's skill gives him any chance at all. */
  mayTame(creature: Creature): boolean {
    // A kind without tame data needs infinite skill and so never passes. With a min of 40 and a
    // margin of 10, skill 30 is just enough.
    return this.skill("domar") >= (creature.def.tame?.min ?? Number.POSITIVE_INFINITY) - TAME_MARGIN;
  },

  startTaming(chosen?: Creature | null): void {
    if (!this.me.alive) return;
    const creature = chosen ?? (this.target as Creature | null);
    if (!creature?.alive || creature.isRemote) {
      this.ui.log("Escolha um animal como alvo (toque nele).", REFUSAL);
      return;
    }
    if (refuses(this, REFUSALS, creature)) return;
    // It listens already: a second press begins nothing anew.
    if (this.status.taming?.c === creature) return;
    this.cancelAction();
    this.endStowing();
    // Set only after the older activities have ended; stage counts the lines already heard out.
    this.status.taming = { c: creature, t: 0, stage: 0 };
    this.tameLines = [
      `Sempre quis ${um(creature.def.name)} ${creature.def.name.toLowerCase()} como você.`,
      "Calma... ninguém vai te machucar.",
      "Venha comigo, vou cuidar de você.",
    ];
    this.say(this.tameLines[0] as string);
  },

  stopTaming(): void {
    if (!this.status.taming) return;
    this.status.taming = null;
    this.ui.setProgress(null);
    this.ui.log("Você desistiu de domar o animal.", QUIET);
  },

  tameTick(dt: number): void {
    const { taming } = this.status;
    if (!taming) return;
    const { c: creature } = taming;
    if (!creature.alive || creature.gone || creature.pos.distanceTo(this.pos) > HEARS) {
      this.stopTaming();
      return;
    }
    taming.t += dt;
    this.faceTo(creature.pos);
    // Halfway through the second line, (1 + 0.5) / 3 fills half the bar.
    this.ui.setProgress((taming.stage + clamp01(taming.t / TAME_STAGE_S)) / 3, "Domando…");
    if (creature.state === "flee") creature.state = "idle";
    if (taming.t < TAME_STAGE_S) return;
    // What ran over is dropped, so one long tick never skips a line.
    taming.t = 0;
    taming.stage++;
    const line = this.tameLines[taming.stage];
    if (taming.stage < 3) {
      if (line) this.say(line);
      return;
    }
    // Not through stopTaming, which would log that the player gave up.
    this.status.taming = null;
    this.ui.setProgress(null);
    resolve(this, creature);
  },

  /** A wild animal of this client has become the player's. */
  befriend(creature: Creature): void {
    if (creature.zone) {
      // Comes before the zone is cleared and home is moved below, because the heir takes both from
      // the creature.
      this.creatures.push(heirOf(this, creature));
      creature.zone = null;
    }
    Object.assign(creature, { owner: "me", command: "seguir", state: "follow", target: null });
    // It has left its event, too: nobody waits for its death there any more.
    Object.assign(creature, { ev: null, evHits: null, march: null, fleeFrom: null, aggressive: false });
    creature.tamedBefore++;
    creature.home.copy(creature.pos);
    this.welcomePet(creature);
  },

  /** An animal that has just been tamed joins the player's others. */
  welcomePet(pet: Creature): void {
    const { name, def, pos } = pet;
    // Goes into pets alone, while addPet fills creatures as well: a caller has to see to that list
    // itself.
    this.pets.push(pet);
    this.ui.toast(`${name} domad${o(def.name)}!`);
    this.sound.play("res");
    this.fx.emit(pos.x, pos.y + 1.2, pos.z, 40, 0xffe9a8, { speed: 2, up: 3, gravity: -1 });
    const ride = def.mount ? " ou montar" : "";
    const follows = `${capital(ele(def.name))} agora segue você.`;
    this.ui.log(`Você domou ${called(pet)}! ${follows} Abra "Animais" para dar ordens${ride}.`, NEWS);
    this.ui.refresh();
    this.save();
  },
});

/**
 * Takes the place of a tamed creature in its zone. It lies there dead and unseen, and comes by the rule of all others:
 * after its time, out of the player's sight, and only while its area stands.
 */
function heirOf(game: Game, { type, zone, def, home }: Creature): Creature {
  const heir = game.newCreature(type, { ...(zone && { zone }), pos: home, hp: 0 });
  heir.state = "dead";
  heir.deadT = 99;
  heir.model.root.visible = false;
  // A kind with a respawn of 120 is due two minutes from now, one without after 60 s.
  heir.respawnAt = nowSeconds() + (def.respawn ?? 60);
  return heir;
}

function resolve(game: Game, creature: Creature): void {
  const min = creature.def.tame?.min ?? 0;
  // Reckoned before the gains below, so this attempt cannot help itself. The gains come on
  // failure, too.
  const chance = tameChance(min, game.skill("domar"), game.weaponDef()?.tame ?? 0, game.skill("conhecimento"));
  game.gainSkill("domar", min);
  game.gainSkill("conhecimento", min, 0.6);
  if (Math.random() < chance) {
    // The loose test takes undefined as well as null, and keeps 0 as a proper id.
    if (creature.net == null) game.befriend(creature);
    else game.net?.send({ t: "mtame", id: creature.net });
    return;
  }
  game.ui.log("Você falhou em domar a criatura.", FAILURE);
  // Of passive kinds about three in ten turn on the player: a throw of 0.5 leaves the animal calm,
  // 0.2 angers it. Other kinds of this client do so every time.
  if (creature.net != null || (creature.def.passive && Math.random() >= 0.3)) return;
  Object.assign(creature, { aggressive: true, target: game.me, state: "chase" });
  game.ui.log(`${creature.def.name} parece irritad${o(creature.def.name)}!`, DENIED);
}
