import { feature, lasting } from "../base/feature";
import { isRecord } from "../base/loose";
import { finite } from "../base/numbers";
import { readStored, writeStored } from "../base/storage";
import { FAILURE } from "../base/text-colors";
import { currentSaveKey, currentSaveSlot, loadSave, pruneDeletedSlots, saveKey } from "../game/rules/saves";
import type { CharacterState, Game } from "../game/types";
import { NOTICE } from "./handlers";
import type { ToClient } from "./rules/messages";
import type { NetMessage } from "./types";

/** An account and its characters: which copy counts, the device's or the server's. */

export const accountOps = feature({
  /** The account about which the player was told already: lines that break and mend are not news. */
  toldAccount: lasting(() => ""),

  onAuth(message: NetMessage): void {
    const { ok, out, err, user = "", del, char, others, fresh } = message as ToClient["auth"];
    if (!ok) {
      if (out) this.ui.log("Você saiu da conta. O jogo continua salvo neste aparelho.", NOTICE);
      else this.ui.log(`Conta: ${err || "falhou"}`, FAILURE);
      this.toldAccount = "";
      return;
    }
    if (del?.length) pruneDeletedSlots(user, del);
    const told = this.toldAccount === user;
    this.toldAccount = user;
    countFor(this.state, this.srvLog);
    if (isRecord(char) && !playedHere(this, char)) takeOver(this, char, user);
    else {
      // What other servers numbered means nothing to this one.
      if (!isRecord(char)) delete this.state.srvRev;
      this.state.conta = user;
      this.save();
      this.netSave(true);
      if (!told)
        this.ui.log(
          `Conta "${user}" ${fresh ? "criada" : "conectada"} — ${this.state.name} agora fica salvo no servidor.`,
          NOTICE,
        );
    }
    const stored = (others ?? []).filter((other) => storeOther(other, user)).length;
    if (stored)
      this.ui.log(
        `${stored} outro(s) personagem(ns) da conta ficaram disponíveis na tela inicial (Configurações → Trocar personagem).`,
        NOTICE,
      );
    this.ui.renderPanel?.();
  },
});

/**
 * Whether the received copy is one that this device sent, and nobody has played on with it: then the device's own
 * character is ahead, also after a typed login.
 */
function playedHere({ net, state }: Game, char: { [field: string]: unknown }): boolean {
  const sent = net?.asked === "register" ? null : (net?.sentPlayT?.() ?? null);
  return sent !== null && finite(char.playT, 0) <= sent && finite(char.srvRev, 0) <= finite(state.srvRev, 0);
}

/** A character keeps one count for each server on which he has played. */
function countFor(state: CharacterState, log: string): void {
  if (state.srvDe === undefined || state.srvDe === log) {
    state.srvDe = log;
    return;
  }
  state.srvRevs = { ...state.srvRevs, [state.srvDe]: finite(state.srvRev, 0) };
  state.srvDe = log;
  state.srvRev = state.srvRevs[log] ?? 0;
}

function takeOver(game: Game, char: object, user: string): void {
  const key = currentSaveKey();
  const text = readStored(key);
  // The device's own record is kept aside, but never replaced by one that came from this account.
  const own = loadSave(key);
  const ahead = finite(own?.playT, 0) > (game.net?.sentPlayT?.() ?? -1);
  if (text && (own?.conta?.toLowerCase() !== user.toLowerCase() || ahead)) writeStored(`${key}_local`, text);
  game.loadState(char as CharacterState);
  game.state.conta = user;
  game.state.srvDe = game.srvLog;
  game.save();
  game.netSave(true);
  game.ui.log(`Conta "${user}": personagem ${game.state.name} carregado do servidor.`, NOTICE);
}

/** Puts another character of the account into its slot, when nobody lives there. */
function storeOther({ slot, char }: { slot: number; char?: unknown }, user: string): boolean {
  if (slot === currentSaveSlot() || !isRecord(char) || readStored(saveKey(slot))) return false;
  return writeStored(saveKey(slot), JSON.stringify({ ...char, conta: user }));
}
