import { feature } from "../base/feature";
import { grouped } from "../base/text";
import { FAILURE, NEWS, REFUSAL } from "../base/text-colors";
import { knownPosts } from "../data/caravan-posts";
import { the } from "../data/grammar";
import { ITEMS } from "../data/index";
import { nameOfItem } from "../data/names";
import type { Game } from "../game/types";
import { standingRoom } from "../world/rules/standing-room";
import { refuse } from "./refuse";
import {
  boatFareBack,
  boatFareTo,
  checkBoat,
  checkPortRegistry,
  deedBuyBack,
  missingUpgrade,
  portName,
} from "./rules/estate";
import {
  ISLAND,
  ISLAND_DEEDS,
  ISLAND_LEVELS,
  ISLAND_MAX_LEVEL,
  ISLAND_PLANS,
  ISLAND_QUAYS,
  ISLAND_TEXTS,
  inIlha,
  islandLevel,
} from "./rules/layout";
import { cleanIlha } from "./rules/record";
import { materialList } from "./rules/workshop";
import type { IslandRecord } from "./types";

/** Owning the island: deeds, the boat, its port, and the three levels. */

const BOAT = "#9fe7ff";

/** World x of the coast, where a deed registers the island at the port. */
const COAST_X = [-6500, -5400] as const;

/** Paid is on arrival: a failed crossing costs nothing. */
function setSail(game: Game, fare: number, text: string, to: string): Promise<boolean> {
  if (game.mount) game.dismount();
  game.ui.closePanel();
  return game.travel(to, null, null, () => {
    game.pay(Math.min(fare, game.state.gold));
    game.ui.log(text, BOAT);
    if (fare > 0) game.sound.play("coin");
  });
}

export const estateOps = feature({
  /** The wall clock in milliseconds, as the server sees it. */
  srvNow(): number {
    return Date.now() + this.srvOff;
  },

  /** Places in the island's chest. */
  ilhaSlots(): number {
    return islandLevel(this.state.ilha?.nivel ?? 1).slots;
  },

  /** Units in the bag and in the island's chest. */
  ilhaCount(id: string): number {
    let n = this.countItem(id);
    for (const stack of this.state.ilha?.bau ?? []) if (stack.id === id) n += stack.qty || 1;
    return n;
  },

  /** From the bag first, then from the chest's end. False when there was not enough. */
  ilhaTake(id: string, n: number): boolean {
    const carried = Math.min(n, this.countItem(id));
    if (carried > 0) this.removeItem(id, carried);
    let left = n - carried;
    const chest = this.state.ilha?.bau ?? [];
    for (let i = chest.length - 1; i >= 0 && left > 0; i--) {
      const stack = chest[i]!;
      if (stack.id !== id) continue;
      const taken = Math.min(left, stack.qty || 1);
      left -= taken;
      stack.qty = (stack.qty || 1) - taken;
      if (stack.qty <= 0) chest.splice(i, 1);
    }
    return left <= 0;
  },

  ilhaOpen(quay: string): void {
    this.ui.openPanel("barco", quay);
  },

  ilhaGo(quay: string): Promise<boolean> | false {
    const { ilha, ghost, gold } = this.state;
    const at = ISLAND_QUAYS[quay];
    if (!at) return refuse(this, "Fale com o Barqueiro num cais.", FAILURE);
    const cost = boatFareTo(quay, ilha, this.weight());
    const no = checkBoat({ ilha, ghost: !!ghost, combat: this.inCombatNow(), gold, cost });
    if (no || !ilha) return refuse(this, no ?? ISLAND_TEXTS.sem, FAILURE);
    const price = cost
      ? `${cost} de ouro: a tarifa da caravana até ${the(portName(ilha.porto))}, o porto da ilha`
      : "grátis: este é o porto dela";
    return setSail(this, cost, `O barco leva você à sua ilha (${price}).`, "ilha");
  },

  ilhaBack(quay: string): Promise<boolean> | false {
    const { ilha, ghost, gold, viagem } = this.state;
    const cost = ISLAND_QUAYS[quay] ? boatFareBack(quay, ilha, this.weight()) : 0;
    const visits = knownPosts(viagem);
    const no = checkBoat({ ilha, ghost: !!ghost, combat: this.inCombatNow(), gold, cost, to: String(quay), visits });
    if (no) return refuse(this, no, FAILURE);
    const price = cost ? `${cost} de ouro` : "grátis: o porto da ilha";
    return setSail(this, cost, `O barco leva você ao ${ISLAND_QUAYS[quay]!.cais} (${price}).`, `cais_${quay}`);
  },

  ilhaRegistrar(quay: string): boolean {
    const { ilha, gold } = this.state;
    const now = this.srvNow();
    const no = checkPortRegistry({ ilha, at: quay, now, gold });
    if (no || !ilha) return refuse(this, no ?? ISLAND_TEXTS.sem, FAILURE);
    this.pay(ISLAND.registroTroca);
    ilha.porto = quay;
    ilha.regT = now;
    const { cais } = ISLAND_QUAYS[quay]!;
    this.ui.log(
      `A sua ilha agora está registrada no ${cais} (${ISLAND.registroTroca} de ouro): daqui o barco é grátis.`,
      "#ffd27a",
    );
    this.sound.play("coin");
    this.save();
    this.ui.refresh();
    return true;
  },

  ilhaCreate(nivel: number, porto: string): IslandRecord {
    const now = this.srvNow();
    const record = cleanIlha({ nivel, porto, bau: [], criada: now }, now)!;
    this.state.ilha = record;
    this.save();
    return record;
  },

  /** Uses a deed or a plan from the bag. */
  ilhaUseDeed(index: number): boolean {
    const entry = this.state.inv[index];
    if (!entry) return false;
    const level = ISLAND_DEEDS[entry.id];
    if (!level) return ISLAND_PLANS[entry.id] ? this.ilhaMelhorar(index) : false;
    const { ilha } = this.state;
    if (!ilha) {
      const { x } = this.pos;
      const port = x > COAST_X[0] && x < COAST_X[1] ? "coast" : "vila";
      this.state.inv.splice(index, 1);
      this.ilhaCreate(level, port);
      this.ui.toast("Sua ilha!");
      this.sound.play("craft");
      this.ui.log(
        `Escritura registrada: a sua ilha (${islandLevel(level).nome}) espera por você. O Barqueiro no ${ISLAND_QUAYS[port].cais} leva você até lá de graça; a magia Retorno também.`,
        NEWS,
      );
      this.ui.refresh();
      return true;
    }
    if (level >= 2 && level > ilha.nivel) return this.ilhaMelhorar(index);
    const price = deedBuyBack(entry.id, ilha, this.srvNow());
    const until = new Date(ISLAND.recompraAte - 86_400_000).toLocaleDateString("pt-BR", { timeZone: "UTC" });
    const advice =
      price === null
        ? "Troque esta escritura com outro jogador."
        : `A Arquiteta Lia recompra esta escritura por ${grouped(price)} de ouro (até ${until}), ou troque com outro jogador.`;
    this.ui.log(`Você já tem uma ilha (${islandLevel(ilha.nivel).nome}). ${advice}`, REFUSAL);
    return false;
  },

  /** Raises the island's level by the next plan and its materials, or by an old deed without any. */
  ilhaMelhorar(index = -1): boolean {
    const { ilha, inv } = this.state;
    if (!ilha) return refuse(this, ISLAND_TEXTS.sem, FAILURE);
    if (ilha.nivel >= ISLAND_MAX_LEVEL) {
      this.ui.log("A sua ilha já é uma Torre, o nível mais alto.", REFUSAL);
      return false;
    }
    const next = islandLevel(ilha.nivel + 1);
    const plan = next.custo!.plan;
    const at = index < 0 ? inv.findIndex(({ id }) => id === plan) : index;
    const id = inv[at]?.id ?? "";
    const deed = ISLAND_DEEDS[id] ?? 0;
    const byDeed = deed >= 2 && deed > ilha.nivel;
    if (!byDeed && id !== plan) {
      const planned = ISLAND_PLANS[id];
      const text = planned
        ? `Esta planta é do nível ${planned}: antes, a sua ilha precisa chegar ao nível ${planned - 1}.`
        : `Para a ${next.nome}, compre a ${nameOfItem(plan)} com a Arquiteta Lia (${grouped(ITEMS[plan]?.price ?? 0)} de ouro).`;
      return refuse(this, text, REFUSAL);
    }
    const level = byDeed ? deed : ilha.nivel + 1;
    if (!byDeed) {
      const missing = missingUpgrade(level, (item) => this.ilhaCount(item));
      if (Object.keys(missing).length)
        return refuse(
          this,
          `Faltam materiais para a ${next.nome}: ${materialList(missing)} (na mochila ou no baú da ilha).`,
          FAILURE,
        );
    }
    // The plan leaves the bag first: taking materials moves what lies behind it.
    inv.splice(at, 1);
    if (!byDeed) for (const [item, n] of Object.entries(next.custo!.in)) this.ilhaTake(item, n);
    ilha.nivel = level;
    this.save();
    const { nome, slots } = ISLAND_LEVELS[level as 2 | 3];
    this.ui.toast(`${nome}!`);
    this.sound.play("craft");
    this.camShake = 0.25;
    const how = byDeed ? ", pela escritura antiga, sem material" : "";
    this.ui.log(`${ISLAND_TEXTS.obra}: a sua ilha agora é uma ${nome} (baú de ${slots} espaços${how}).`, NEWS);
    this.ui.refresh();
    this.ilhaRemontar(ISLAND_TEXTS.obra, `${nome} · baú de ${slots} espaços`);
    return true;
  },

  /** Builds the island anew behind the overlay, when it stands. Whoever is in the way of a new house steps aside. */
  ilhaRemontar(title: string, sub: string): void {
    const { areas } = this.world;
    if (!areas?.isMounted("ilha") || this.crossing) return;
    areas.unmount("ilha", true);
    this.crossTo("ilha", () => makeRoom(this), { title, sub });
  },

  /** Nobody stays in the island's waters without an island. */
  ilhaTick(): void {
    if (this.state.ilha || this.crossing || !inIlha(this.pos.x)) return;
    this.ui.log(ISLAND_TEXTS.sem, FAILURE);
    this.travel("cais_vila");
  },

  /** Tells once that an old house moved to the island. */
  ilhaAviso(): void {
    const { ilha } = this.state;
    if (!ilha?.aviso) return;
    const name = typeof ilha.aviso === "string" ? ilha.aviso : islandLevel(ilha.nivel).nome;
    delete ilha.aviso;
    this.ui.log(ISLAND_TEXTS.migrada(name), NEWS);
    this.ui.toast("Sua casa agora fica na ilha");
    this.save();
  },
});

/** Sets the hero and his animals beside what now stands where they stood. */
function makeRoom(game: Game): void {
  const { grid } = game.world;
  for (const body of [game, ...game.pets.filter((pet) => pet.alive && !pet.mounted)]) {
    const girth = body === game ? (game.mount ? 0.7 : 0.4) : (body as { radius: number }).radius;
    const { x, z } = body.pos;
    if (!grid.any(x, z, girth)) continue;
    const free = standingRoom(grid, { x, z }, { girth, reach: 12 });
    if (free) body.pos.set(free.x, game.world.heightAt(free.x, free.z), free.z);
  }
  game.mount?.pos.copy(game.pos);
}
