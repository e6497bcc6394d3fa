import { Vector3 } from "three";
import { hitDir } from "../../base/distance";
import { feature } from "../../base/feature";
import { type Table, table } from "../../base/table";
import type { Game } from "../../game/types";
import { armOf, strike } from "../player/strikes";
import { line } from "../rules/areas";
import type { Blow, CombatTarget } from "../types";
import { foesOf, sweep } from "./harm";

/** The moves that wait for a hit. Each may change the blow that carries it, before armour. */

/** What it does to a creature goes on before the damage. Another player's client does the rest by itself. */
type OnHit = (game: Game, target: CombatTarget, blow: Blow) => void;

const _over = new Vector3();

/** Damage a second of a wound or an illness. */
const atLeast2 = (dps: number): number => Math.max(2, Math.round(dps));

const again = (game: Game, target: CombatTarget, seconds: number, factor: number): void => {
  const arm = armOf(game);
  game.later(seconds, () => strike(game, target, arm, false, factor));
};

const ON_HIT: Table<OnHit> = table<OnHit>(
  Object.entries<OnHit>({
    ignorar_armadura(_game, _target, blow) {
      blow.armor = 0;
      blow.damage *= 0.9;
    },
    esmagador(_game, _target, blow) {
      blow.damage *= 1.5;
    },
    concussao(game, target, blow) {
      blow.damage *= 1.25;
      game.stunCreature(target, 1.2);
    },
    sangramento(game, target) {
      target.status.bleed = { t: 8, dps: atLeast2(0.25 * game.dmgRange()[1]), acc: 0, src: game.me };
    },
    infeccioso(game, target) {
      target.status.poison = { t: 10, dps: atLeast2(3 + game.skill("alquimia") / 25), acc: 0, src: game.me };
    },
    golpe_mortal(_game, target, blow) {
      blow.damage *= 1.15;
      if (target.isRemote) blow.sp = "golpe_mortal";
      else target.status.mortal = 6;
    },
    paralisante(game, target, blow) {
      const { status, pos } = target;
      if (target.isRemote) blow.sp = "paralisante";
      else if ((status.para ?? 0) > 0 || (status.paraImm ?? 0) > 0)
        game.ui.floatText(target.headPos?.(_over) ?? _over.copy(pos), "imune", "#c8b0ff");
      else status.para = target.def.boss ? 1.5 : 3;
    },
    desarmar(_game, target, blow) {
      if (target.isRemote) blow.sp = "desarmar";
      else target.status.disarm = 5;
    },
    derrubar(game, target, blow) {
      blow.damage *= 1.1;
      game.stunCreature(target, 2);
    },
    golpe_sombra(game) {
      game.setHidden(true, "sombra");
    },
    golpe_duplo(game, target) {
      again(game, target, 0.22, 1);
    },
    sequencia(game, target, blow) {
      blow.damage *= 0.7;
      again(game, target, 0.14, 0.7);
      again(game, target, 0.28, 0.7);
    },
    tiro_perfurante(game, target, blow) {
      blow.damage *= 1.2;
      blow.armor *= 0.7;
      game.pierceLine(target);
    },
  }),
);

/** How far an arrow flies on through those in its way, and how wide it tears. */
const PIERCED = { from: 0.5, to: 16, width: 0.8, blunt: true };

export const onHitOps = feature({
  /** Lets the armed move change a blow that has landed. */
  specialHit(id: string, target: CombatTarget, blow: Blow): void {
    ON_HIT[id]?.(this, target, blow);
  },

  /** Strikes everybody else between the player and where the arrow comes to rest. */
  pierceLine(target: CombatTarget): void {
    const dir = hitDir(this.pos, target.pos);
    const yaw = dir ? Math.atan2(dir.x, dir.z) : this.rotY;
    const struck = foesOf(this).filter(line(this.pos, yaw, PIERCED));
    for (const foe of struck) {
      if (foe === target) continue;
      this.fx.sparks(foe.pos.x, foe.pos.y + 1, foe.pos.z);
      sweep(this, foe, 0.8, 0.7);
    }
  },
});
