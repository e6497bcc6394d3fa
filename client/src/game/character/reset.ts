import { feature } from "../../base/feature";
import { newAnimState } from "../../models/anim-state";

export const resetOps = feature({
  /** Puts the player into the state of somebody who has just come in: nothing runs, nothing is wrong with him. */
  resetPlayer(): void {
    this.input = { jx: 0, jz: 0, attack: false };
    this.rotY = 0;
    this.anim = newAnimState();
    this.status = { buffs: [] };
    this.timers = [];
    this.fields = [];
    this.target = null;
    this.hover = null;
    this.mount = null;
    this.action = null;
    this.cast = null;
    this.bandage = null;
    this.stow = null;
    this.armed = null;
    this.charge = null;
    this.dash = null;
    this.autoMove = null;
    this.hitPending = null;
    this.deathRisk = null;
    this.interactable = null;
    this.tutTarget = null;
    this.bubble = null;
    this.hidden = false;
    this.meditating = false;
    this.warOn = false;
    this.warIdle = 0;
    this.swingCD = 0;
    this.potionCD = 0;
    this.foodCD = 0;
    this.throwCD = 0;
    this.castCD = 0;
    this.dodgeCD = 0;
    this.instGCD = 0;
    this.spCD = {};
    this.skillCD = {};
    this.skillCDm = {};
    this.lastCombat = -99;
    this.inCombatT = 0;
    this.combatT = 0;
    this.hurtT = 0;
    this.flashT = 0;
    this.hitStop = 0;
    this.dyingT = 0;
    this.spinT = 0;
    this.bubbleT = 0;
    this.camShake = 0;
    this.packNow = 0;
    this.lavaT = 0;
    this.stepAcc = 0;
    this.guardT = null;
    this.aggressors = new Map();
  },
});
