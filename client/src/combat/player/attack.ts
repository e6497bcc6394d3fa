import type { SoundName } from "../../audio/types";
import { feature } from "../../base/feature";
import { DENIED, REFUSAL } from "../../base/text-colors";
import { ITEMS } from "../../data/index";
import { nameOfItem } from "../../data/names";
import type { ItemDef } from "../../data/types";
import type { Dash, Game, GroundPoint } from "../../game/types";
import type { RemotePlayer } from "../../net/types";
import { isBehindWall } from "../creature/finding-ways";
import { damageFactor, swingDelayOf } from "../rules/formulas";
import type { CombatTarget, PendingHit } from "../types";

/** The weapon in the hand, and the blows that follow one another while attack is held. */

const SHOT_RANGE = 16;
const LOST_RANGE = 22;
/** The blow lands at this part of its swing. */
const LANDS_AT = 0.45;

/** All ammunition that serves as a basic kind, the best first. */
const ammoKinds = new Map<string, string[]>();

export function ammoOf(base: string): string[] {
  let kinds = ammoKinds.get(base);
  if (!kinds) {
    const worth = (id: string): number => Number(ITEMS[id]?.dmg ?? 0);
    kinds = Object.keys(ITEMS)
      .filter((id) => id === base || ITEMS[id]?.ammoOf === base)
      .sort((a, b) => worth(b) - worth(a));
    ammoKinds.set(base, kinds);
  }
  return kinds;
}

export const attackOps = feature({
  /** Where the player walks by himself while attack is held. */
  autoMove: null as GroundPoint | null,
  /** A roll, a lunge or a charge under way. */
  dash: null as Dash | null,
  hitPending: null as PendingHit | null,
  /** Damage that the ammunition drawn last adds. */
  ammoBonus: 0,
  /** No floor: it may fall below 0. */
  swingCD: 0,
  toldGuards: false,
  /** The attack key is down since before the last look for a target: it spares peaceful animals. */
  attackHeld: false,
  /** Game-clock second of the last word about sparing a friend. */
  toldFriend: -99,

  weaponDef(): ItemDef {
    return ITEMS[this.state.equip.weapon?.id ?? ""] ?? ITEMS.punhos;
  },

  weaponSkillKey(): string {
    return this.weaponDef().skill ?? "luta";
  },

  swingDelay(): number {
    return swingDelayOf(this.state.stam, this.weaponDef().spd ?? 50, (this.status.furia ?? 0) > 0);
  },

  dmgMult(): number {
    const { state, status } = this;
    const striker = {
      skills: state.skills,
      str: this.stat("str"),
      fury: (status.furia ?? 0) > 0,
      disarmed: (status.disarm ?? 0) > 0,
      ride: this.rideBonus()?.dmg ?? 0,
    };
    return damageFactor(striker, this.weaponDef(), state.equip.weapon);
  },

  dmgRange(): [number, number] {
    const { dmg = [2, 6] } = this.weaponDef();
    const [least, most] = typeof dmg === "number" ? [dmg, dmg] : dmg;
    const m = this.dmgMult();
    return [Math.round(least * m), Math.round(most * m)];
  },

  swingSnd(): SoundName {
    const { skill, two } = this.weaponDef();
    return skill !== "luta" && (two || skill === "macas") ? "swing_heavy" : "swing";
  },

  /** The best carried ammunition of a kind, or null. */
  bestAmmo(base: string): string | null {
    return ammoOf(base).find((id) => this.countItem(id) > 0) ?? null;
  },

  attackTick(_dt: number): void {
    if (!this.input.attack) this.attackHeld = false;
    if (!this.input.attack || !this.me.alive || this.dash || this.cast || this.charge) return;
    if ((this.status.para ?? 0) > 0) return;
    const weapon = this.weaponDef();
    const target = pickTarget(this, weapon);
    if (!target) this.autoMove = null; // somebody else killed whom the player was walking up to
    if (target === null) swingAtAir(this);
    else if (target && reaches(this, weapon, target)) {
      this.faceTo(target.pos);
      if (this.swingCD <= 0) swingAt(this, weapon, target);
    }
  },
});

/** Whom to strike: null when nobody is near, undefined when the blow is forbidden. */
function pickTarget(game: Game, weapon: ItemDef): CombatTarget | null | undefined {
  game.turnToAttacker();
  const range = weapon.ranged ? SHOT_RANGE : 12;
  let { target } = game;
  if (!target?.alive || target.isPet || target.pos.distanceTo(game.pos) > LOST_RANGE)
    target = game.target = game.nearestEnemy(range, game.attackHeld);
  else if (isBehindWall(target, game.pos)) target = game.target = game.nearestEnemy(range, true) ?? target;
  game.attackHeld = true;
  if (!target?.isRemote) return target;

  if (game.inTown() && target.n === "b" && game.notoriety() === "b") warnOfGuards(game);
  if (game.isPartyMember(target.id)) {
    spareFriend(game, target);
    game.target = null;
    return undefined;
  }
  const refusal = game.pvpBlock(target);
  if (!refusal) return target;
  game.pvpWarn(refusal);
  game.target = null;
  return undefined;
}

function warnOfGuards(game: Game): void {
  if (game.toldGuards) return;
  game.toldGuards = true;
  game.ui.log("Atenção: atacar um inocente na vila chama os guardas!", REFUSAL);
}

function spareFriend(game: Game, player: RemotePlayer): void {
  if (game.clock - game.toldFriend < 3) return;
  game.toldFriend = game.clock;
  game.ui.log(`${player.name} é do seu grupo: não dá para atacar.`, REFUSAL);
}

function startSwing(game: Game, delay: number): void {
  game.swingCD = delay;
  game.anim.attack = 0;
  game.anim.attackDur = Math.min(0.6, 0.8 * delay);
  game.anim.forceClip = null;
}

function swingAtAir(game: Game): void {
  if (game.swingCD > 0 || game.anim.attack >= 0) return;
  startSwing(game, game.swingDelay());
  game.sound.play(game.swingSnd());
}

/** Whether the blow can begin now. Otherwise the player walks up to his target, or is told to stand still. */
function reaches(game: Game, weapon: ItemDef, target: CombatTarget): boolean {
  const mounted = !!game.mount;
  const body = Math.max(target.radius || 0.45, target.body ?? 0);
  const reach = weapon.ranged ? SHOT_RANGE : 1.8 + (weapon.reach ?? 0) + body + (mounted ? 0.5 : 0);
  const stop = weapon.ranged ? reach : Math.min(reach - 0.1, body + (mounted ? 1.5 : 1));
  const d = target.pos.distanceTo(game.pos);
  const push = Math.hypot(game.input.jx, game.input.jz);
  if (game.autoMove === target.pos && d <= stop) game.autoMove = null;
  if (d > reach) {
    // The very point of the target: the player follows it as it moves.
    if (push < 0.1) game.autoMove = target.pos;
    return false;
  }
  if (isBehindWall(target, game.pos)) {
    game.hint("Há uma parede no caminho.", "#ffd27a", 4);
    return false;
  }
  if (!weapon.ranged || !game.anim.moving || game.armed === "tiro_movel") return true;
  if (push > 0.15) game.hint("Pare para atirar.", "#ffd27a", 4);
  return false;
}

function swingAt(game: Game, weapon: ItemDef, target: CombatTarget): void {
  game.cancelAction();
  game.rival = game.target?.isRemote && game.target === target ? game.target.id : null;
  startSwing(game, game.swingDelay());
  game.hitPending = { tgt: target, t: (game.anim.attackDur ?? 0.5) * LANDS_AT };
  game.markCombat();
  game.breakHide();
  if (!weapon.ranged) game.sound.play(game.swingSnd());
  else if (!drawShot(game, weapon.ammo ?? "flecha")) return;
  game.netFx({ k: "atk" });
}

/** Takes one shot from the quiver. Without any the string is drawn in vain. */
function drawShot(game: Game, base: string): boolean {
  const ammo = game.bestAmmo(base);
  if (!ammo) {
    game.ui.log(`Sem ${nameOfItem(base).toLowerCase()}s!`, DENIED);
    game.hitPending = null;
    return false;
  }
  game.removeItem(ammo, 1);
  game.ammoBonus = Number(ITEMS[ammo]?.dmg ?? 0);
  game.sound.play("bow");
  return true;
}
