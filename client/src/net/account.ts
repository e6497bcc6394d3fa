import { feature, lasting } from "../base/feature";
import { isRecord } from "../base/loose";
import { finite } from "../base/numbers";
import { readStored, writeStored } from "../base/storage";
import { FAILURE } from "../base/text-colors";
import { some } from "../data/grammar";
import { currentSaveSlot, placeForCopy, pruneDeletedSlots, saveKey } from "../game/rules/saves";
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
    if (isRecord(char) && !playedHere(this, char, user)) takeOver(this, char, user);
    else {
      // What other servers numbered means nothing to this one.
      if (!isRecord(char)) delete this.state.srvRev;
      this.state.conta = user;
      this.save();
      this.netSave(true);
      if (!told)
        this.ui.log(
          `Conta "${user}" ${fresh ? "criada" : "conectada"} — ${this.state.name} agora fica salv${this.o} no servidor.`,
          NOTICE,
        );
    }
    const stored = (others ?? []).filter((other) => storeOther(this, other, user)).length;
    if (stored)
      this.ui.log(
        `${some(stored, "outro personagem da conta ficou disponível", "outros personagens da conta ficaram disponíveis")} na tela inicial (Configurações → Trocar personagem).`,
        NOTICE,
      );
    this.ui.refresh();
  },
});

/**
 * Whether nobody has played on with the server's copy since this device sent it: then the device's own character is
 * ahead, or equal.
 */
function playedHere({ net, state }: Game, char: { [field: string]: unknown }, user: string): boolean {
  const sent = net?.sentCopy?.();
  if (!sent || sent.user !== user.toLowerCase()) return false;
  const playT = finite(char.playT, 0);
  // The same time of play with another purse: somebody has done more than look at it.
  if (playT > sent.playT || (playT === sent.playT && char.gold !== sent.gold)) return false;
  return playT <= finite(state.playT, 0) && finite(char.srvRev, 0) <= finite(state.srvRev, 0);
}

/** A character keeps one count of results for each server's memory; the running server's is at hand. */
function countFor(state: CharacterState, log: string): void {
  const { srvDe = log, srvRev } = state;
  state.srvDe = log;
  if (srvDe === log) return;
  state.srvRevs = { ...state.srvRevs, [srvDe]: finite(srvRev, 0) };
  state.srvRev = Object.hasOwn(state.srvRevs, log) ? state.srvRevs[log] : 0;
}

function takeOver(game: Game, char: object, user: string): void {
  const kept = keepAside(game);
  game.loadState(char as CharacterState);
  game.state.conta = user;
  game.state.srvDe = game.srvLog;
  game.save();
  game.netSave(true);
  game.ui.log(`Conta "${user}": personagem ${game.state.name} carregado do servidor.`, NOTICE);
  if (kept) game.ui.log("O personagem que estava neste aparelho fica guardado como cópia.", NOTICE);
}

/** Keeps the device's own character when it holds play that no server has. */
function keepAside(game: Game): boolean {
  const { conta, playT } = game.state;
  const sent = game.net?.sentCopy?.();
  if (conta && sent?.user === conta.toLowerCase() && finite(playT, 0) <= sent.playT) return false;
  return game.save(placeForCopy());
}

/** Puts another character of the account into its slot, when nobody lives there. */
function storeOther({ net }: Game, { slot, char }: { slot: number; char?: unknown }, user: string): boolean {
  if (slot === currentSaveSlot() || !isRecord(char) || readStored(saveKey(slot))) return false;
  if (!writeStored(saveKey(slot), JSON.stringify({ ...char, conta: user }))) return false;
  net?.noteCopy?.(char as unknown as CharacterState, user, slot);
  return true;
}
