import { feature, lasting } from "../../base/feature";
import { writeStored } from "../../base/storage";
import { DENIED } from "../../base/text-colors";
import { normalizeState } from "../rules/normalize";
import { closeSlot, currentSaveKey, slotHolder, slotIsOpen, writeSave } from "../rules/saves";
import type { CharacterState } from "../types";
import { freeBody } from "./free-body";

const SAVE_EVERY_S = 10;
/** Seconds of play between two unforced copies to the server. */
const NET_SAVE_S = 30;

/** What became of the character while this page looked away. */
const SLOT_LOST = {
  others: "Este personagem foi jogado em outra aba. Esta página não salva mais o progresso.",
  nobody: "Este personagem foi apagado em outra aba. Esta página não salva mais o progresso.",
};

export const persistenceOps = feature({
  /** Seconds since the game last saved by itself. */
  saveT: 0,
  /** That the device keeps nothing is said once. */
  toldSave: lasting(() => false),
  /** Game-clock second of the last copy to the server. */
  netSavedAt: lasting(() => -99),

  /** Offers the way back to the stored characters. Set by start-up. */
  onSlotLost: lasting(() => null as ((text: string) => void) | null),

  /** Whether this page may still write its character. The first time that it may not, the player is told why. */
  keepsSlot(): boolean {
    if (!slotIsOpen()) return false;
    const holder = slotHolder();
    if (holder === "us") return true;
    closeSlot();
    this.ui.log(SLOT_LOST[holder], DENIED);
    this.onSlotLost?.(SLOT_LOST[holder]);
    return false;
  },

  /** Stores the character; answers whether it was written. Only the current slot's record goes to the server. */
  save(key: string = currentSaveKey()): boolean {
    if (!this.keepsSlot()) return false;
    const { state } = this;
    state.pos = { x: this.pos.x, z: this.pos.z };
    state.pets = this.petRecords();
    const text = JSON.stringify(state);
    if (key !== currentSaveKey()) return writeStored(key, text);
    const written = writeSave(text);
    this.netSave();
    return written;
  },

  saveTick(dt: number): void {
    this.saveT += dt;
    if (this.saveT <= SAVE_EVERY_S) return;
    this.saveT = 0;
    this.autoSave();
  },

  /** The save that comes round by itself: it tells the player once when it fails. */
  autoSave(): void {
    if (this.save() !== false || this.toldSave || !slotIsOpen()) return;
    this.toldSave = true;
    this.ui.log("Não foi possível salvar neste aparelho.", DENIED);
  },

  /** Hands a copy to the server when there is one; answers whether it did. */
  netSave(force = false): boolean {
    const net = this.net;
    if (!slotIsOpen() || !net?.account || !net.connected || !net.saveChar) return false;
    if (!force && this.clock - this.netSavedAt < NET_SAVE_S) return false;
    this.netSavedAt = this.clock;
    net.saveChar(this.state, force);
    return true;
  },

  /** Replaces the character of the running game by another record, the body and the animals included. */
  loadState(record: CharacterState): void {
    for (const corpse of this.corpses.filter((corpse) => corpse.own)) {
      if (corpse.mesh) freeBody(corpse.mesh);
      corpse.gone = true;
    }
    this.corpses = this.corpses.filter((corpse) => !corpse.own);
    this.clearChests();
    for (const pet of this.pets) pet.dispose();
    this.creatures = this.creatures.filter((creature) => !this.pets.includes(creature));
    for (const creature of this.creatures) if (creature.target === this.me) creature.target = null;
    this.pets = [];

    this.state = normalizeState(record);
    this.resetPlayer();
    this.events.changeCharacter();
    this.placePlayer(this.state.pos.x, this.state.pos.z);
    this.findFooting();
    this.makeHero();
    this.restoreCorpse();
    this.restorePets();
    this.restoreChests();
    this.setGhost(!!this.state.ghost, true);
    this.ui.setProgress(null);
    this.ui.setWar?.(false);
    this.ui.buildHotbar?.();
    this.ui.attach(this);
  },

  /** A player who is falling is dead: closing the page does not save him. */
  finishFall(): void {
    if (!(this.dyingT > 0)) return;
    this.dyingT = 0;
    this.setGhost(true);
  },

  /** The last that this page may do: who falls is dead, then comes the local save, then the server's copy. */
  leavePage(): void {
    this.finishFall();
    this.save();
    this.netSave(true);
  },
});
