import { feature, fresh, lasting } from "../../base/feature";
import { REFUSAL } from "../../base/text-colors";
import { PASS_GATE } from "../../world/terrain/valley";
import type { GroundPoint } from "../../world/types";
import { handle, type ServerHandlers } from "../handlers";
import { YOUNG_LIMITS } from "../rules/young-limits";
import type { NetMessage, RemotePlayer } from "../types";
import { houseHandlers } from "./houses";

/** For their first hours, newcomers neither attack players nor are attacked. Lawless land ends that. */

const BLUE = "#bfd6ea";
/** A refusal is said at most so often. */
const WARN_S = 3;

const ENDS: { readonly [why: string]: string | undefined } = {
  tempo: `você passou de ${YOUNG_LIMITS.hours} h de jogo`,
  skills: `suas skills somam ${YOUNG_LIMITS.skills} pontos`,
  red: "você entrou na área vermelha",
  opt: "você abriu mão do status",
};

export const newcomerOps = feature({
  young: lasting(() => false),
  /** The account that was told of it already: lines that break and mend are not news. */
  toldYoung: lasting(() => ""),
  /** The last point outside every lawless area. */
  youngSafe: fresh((): GroundPoint | null => null),
  /** The journey that waits for the answer to the question. */
  youngWay: fresh((): (() => void) | null => null),
  /** Game-clock second of the last refusal that was said. */
  _ygMsg: fresh(() => -99),

  onWorldMsg(message: NetMessage): void {
    if (message.t === "node" || message.t === "nodes") this.onNodeMsg(message);
    else if (/^c/.test(message.t)) this.onConsignMsg(message);
    else handle(HANDLERS, this, message);
  },

  /** Why the player may not fight somebody; null when he may. */
  pvpBlock(player: unknown): string | null {
    const target = player as RemotePlayer | null;
    if (!target?.isRemote || !this.net?.connected) return null;
    if (this.young)
      return `Você é Protegid${this.o}: não ataca outros jogadores (Configurações → abrir mão do status).`;
    return target.yg ? `${target.name} tem o status de Protegido: jogadores não podem atacar.` : null;
  },

  pvpWarn(text: string): void {
    if (this.clock - this._ygMsg < WARN_S) return;
    this._ygMsg = this.clock;
    this.ui.log(text, BLUE);
  },

  youngGiveUp(why = "opt"): boolean {
    if (!this.young) return false;
    const red = why === "red";
    const way = red && this.youngWay;
    this.youngWay = null;
    this.young = false;
    this.toldYoung = "";
    this.net?.send({ t: "young_off", why: red ? "red" : "opt" });
    this.ui.log(
      red
        ? `Você entrou na área vermelha e deixou de ser Protegid${this.o}.`
        : "Você abriu mão do status de Protegido. Outros jogadores podem atacar você.",
      REFUSAL,
    );
    if (way) way();
    return true;
  },

  /** Asks a protected player before he enters lawless land; true when the point lies there. `way` leads on after a yes. */
  youngAsked(point: GroundPoint, way: (() => void) | null = null): boolean {
    if (!this.young || !this.net?.connected || this.riskAt(point) !== "semlei") return false;
    this.youngWay = way;
    if (this.ui.panelMode !== "young") this.ui.openPanel("young", "red");
    return true;
  },

  /** Every frame of walking: whoever is in lawless land without having been asked goes back. */
  youngGuard(): void {
    if (!this.young || !this.net?.connected) return;
    const { x, z } = this.pos;
    if (this.riskAt(this.pos) !== "semlei") {
      this.youngSafe ??= { x, z };
      this.youngSafe.x = x;
      this.youngSafe.z = z;
      return;
    }
    // A yes leads back to where he stood: it may be a land away.
    this.youngAsked(this.pos, () => this.travelPlace(x, z));
    // Whoever comes into the game inside one has no way out of his own.
    const safe = this.youngSafe ?? PASS_GATE;
    this.placePlayer(safe.x, safe.z);
    this.mount?.pos.copy(this.pos);
    this.autoMove = null;
    this.dash = null;
  },
});

const HANDLERS: ServerHandlers = {
  ...houseHandlers,

  young(game, { on, why = "" }) {
    const before = game.young;
    const account = game.net?.account ?? "";
    game.young = !!on;
    if (on && !before && game.toldYoung !== account) {
      game.toldYoung = account;
      game.ui.log(
        `Você é Protegid${game.o}: jogadores não atacam você, e você não ataca jogadores, até ${YOUNG_LIMITS.hours} h de jogo ou ${YOUNG_LIMITS.skills} pontos de skill somados. Entrar na área vermelha encerra o status.`,
        BLUE,
      );
    }
    if (!on && before) {
      game.toldYoung = "";
      const reason = (Object.hasOwn(ENDS, why) && ENDS[why]) || "o status terminou";
      game.ui.log(`Você não é mais Protegid${game.o}: ${reason}. Outros jogadores podem atacar você.`, REFUSAL);
    }
    if (game.ui.panelMode === "settings") game.ui.refresh();
  },

  pvp_err(game, { err = "", to }) {
    game.pvpWarn(err);
    if (game.target?.isRemote && game.target.id === to) game.target = null;
  },
};
