import { groundDist } from "../../base/distance";
import { feature } from "../../base/feature";
import { FAILURE, REFUSAL } from "../../base/text-colors";
import { OSSUARY } from "../../data/ossuary";
import type { NetMessage } from "../../net/types";
import type { Door } from "../../world/types";
import type { Game } from "../game";
import { inGateway, useGrate } from "../rules/grate";

/** Metres within which one hears and feels the grate. */
const NEAR = 30;
/** Seconds that a request to the server may take. */
const ANSWER_S = 10;
const GOLD = "#ffd27a";
const DUST = "Você gira a Chave de Osso na fechadura: ela se desfaz em pó.";

/** The grate before the Ossário, and the way down into its crypts. */
export const ossuaryOps = feature({
  /** The server's last opening: seconds, and the game-clock second at which it said so. */
  ossSrv: null as { left: number; at: number } | null,
  /** Game-clock second until which an asked server may answer. */
  ossAskedUntil: 0,

  /** The stair into the crypts warns first. */
  cryptEnter(): void {
    this.ui.openPanel("cripta");
  },

  /** The grate; null while the crypts do not stand. */
  ossDoor(): Door | null {
    return this.world.ossDoor ?? null;
  },

  ossInside(): boolean {
    const door = this.ossDoor();
    return !!door && this.pos.z > door.z + 0.5;
  },

  /** What the grate offers now; nothing while it is up. */
  ossLabel(door: Door | null): string {
    if (!door || door.open) return "";
    if (this.ossInside()) return "Erguer a grade (sair)";
    return this.countItem(OSSUARY.key) ? "Usar a Chave de Osso" : "Grade do Ossário (trancada)";
  },

  /** Raises the grate for some seconds. */
  ossOpen(seconds: number = OSSUARY.open, quiet = false): void {
    const door = this.ossDoor();
    if (!door) return;
    const wasOpen = door.open;
    door.open = true;
    door.col.on = false;
    door.left = Math.max(0.1, Number(seconds) || OSSUARY.open);
    if (wasOpen || quiet) return;
    this.sound.play("craft");
    if (groundDist(door, this.pos) > NEAR) return;
    this.camShake = 0.12;
    this.ui.log(`A grade do Ossário se ergue: fica aberta ${Math.round(door.left)} s.`, GOLD);
  },

  ossClose(): void {
    const door = this.ossDoor();
    if (!door) return;
    door.open = false;
    door.col.on = true;
    door.left = null;
    if (groundDist(door, this.pos) > NEAR) return;
    this.ui.log("A grade do Ossário desce de novo.", "#b0b0b0");
    this.sound.play("block");
  },

  /** Lets the bars down when their time is over, but on nobody. */
  ossTick(dt: number): void {
    const door = this.ossDoor();
    if (!door?.open || door.left == null) return;
    door.left -= dt;
    if (door.left > 0) return;
    if (inGateway(this.pos, door)) door.left = 0.5;
    else this.ossClose();
  },

  /** Uses the key, or the grate itself. Answers whether it moves, or the server was asked. */
  ossarioUse(): boolean {
    const door = this.ossDoor();
    if (door?.open) return false;
    const answer = useGrate({
      far: door ? groundDist(door, this.pos) : Number.POSITIVE_INFINITY,
      inside: this.ossInside(),
      hasKey: this.countItem(OSSUARY.key) > 0,
      ghost: !!this.state.ghost,
      online: this.netHas("ossario"),
      account: !!this.net?.account,
    });
    if (answer.does === "nothing") {
      if (answer.say) this.ui.log(answer.say, answer.locked ? FAILURE : REFUSAL);
      if (answer.locked) {
        this.ui.floatText(this.headPos(), "trancada", FAILURE);
        this.sound.play("fail");
      }
      return false;
    }
    if (answer.does === "ask") {
      if (this.clock < this.ossAskedUntil) return false;
      this.ossAskedUntil = this.clock + ANSWER_S;
      this.netSave(true);
      this.net?.send({ t: "ossario" });
      return true;
    }
    if (answer.spend) spendKey(this);
    this.ossOpen();
    return true;
  },

  /** The crypts stand again: the grate is as the server left it. */
  ossApplySrv(): void {
    if (!this.ossSrv) return;
    const left = this.ossSrv.left - (this.clock - this.ossSrv.at);
    if (left > 0.2) this.ossOpen(left, true);
    else this.ossSrv = null;
  },

  /** The key goes from hand to hand, never into a body: even a full bag takes it. */
  boneKeyGet(from = "A Sentinela de Ossos"): boolean {
    this.receiveItem(OSSUARY.key);
    this.ui.log(
      `${from} deixou a Chave de Osso com você. Ela abre a grade do Ossário por ${OSSUARY.open} s, para todos.`,
      GOLD,
    );
    this.ui.toast("Chave de Osso");
    this.sound.play("coin");
    this.save();
    return true;
  },

  /** What a server says of the grate. */
  onOssMsg(message: NetMessage): void {
    OSSUARY_MESSAGES[message.t]?.(this, message);
  },
});

function spendKey(game: Game): void {
  game.removeItem(OSSUARY.key, 1);
  game.ui.log(DUST, GOLD);
  game.save();
}

const OSSUARY_MESSAGES: { readonly [type: string]: (game: Game, message: NetMessage) => void } = {
  /** The grate moves, for everybody. */
  odoor(game, { left }) {
    const seconds = Number(left) || 0;
    if (seconds > 0) {
      game.ossSrv = { left: seconds, at: game.clock };
      game.ossOpen(seconds);
      return;
    }
    game.ossSrv = null;
    const door = game.ossDoor();
    if (!door?.open) return;
    if (inGateway(game.pos, door)) door.left = 0.1;
    else game.ossClose();
  },
  ook(game, { key, rev }) {
    game.ossAskedUntil = 0;
    if (typeof rev === "number") game.state.srvRev = rev;
    if (key) spendKey(game);
    else game.save();
  },
  oerr(game, { err }) {
    game.ossAskedUntil = 0;
    game.ui.log(err, FAILURE);
    game.sound.play("fail");
  },
  okey: (game, { from }) => game.boneKeyGet(from ? String(from) : undefined),
};
