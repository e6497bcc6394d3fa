import { feature } from "../base/feature";
import { DENIED, GAIN, REFUSAL } from "../base/text-colors";
import { the } from "../data/grammar";
import { CROP_RULE, CROPS, ISLAND_STATIONS, SEED_CROP } from "../data/index";
import { nameOfItem } from "../data/names";
import type { Game } from "../game/types";
import { refuse } from "./refuse";
import { PLANT_STAGES, PLOTS_PER_SITE } from "./rules/farm-numbers";
import { checkSeed, harvestRoll, plantStage, plantTimeLeft } from "./rules/field";
import { ilhaSites, islandLevel } from "./rules/layout";
import { penRations } from "./rules/pen-day";
import { ilhaLotes } from "./rules/record";
import { fmtWait } from "./rules/waiting";
import { checkStation, materialList, stationRefund } from "./rules/workshop";
import type { IslandPlot, SiteKind } from "./types";

/** The plots, and the sites for stations. */

export interface FarmSummary {
  covas: number;
  plantadas: number;
  prontas: number;
  animais: number;
  vagas: number;
  /** Rations eaten in a day, and in the troughs. */
  racao: number;
  cocho: number;
  /** Names of the erected stations, and sites for them. */
  est: string[];
  lotesEst: number;
}

const isPlot = (index: number): boolean => Number.isInteger(index) && index >= 0 && index < PLOTS_PER_SITE;

export const fieldOps = feature({
  ilhaNivel(): number {
    return this.state.ilha?.nivel ?? 1;
  },

  /** Whether a site is unlocked. */
  ilhaLivre(kind: SiteKind, site: string): boolean {
    return !!this.state.ilha && ilhaSites(kind, this.ilhaNivel()).some(({ k, livre }) => k === site && livre);
  },

  /** The nine plots of a plantation; the island must exist. */
  ilhaCovas(site: string): (IslandPlot | null)[] {
    const { plant } = ilhaLotes(this.state.ilha!);
    plant[site] ??= Array.from({ length: PLOTS_PER_SITE }, () => null);
    return plant[site];
  },

  /** The plot, or null when it is empty or none at all. */
  ilhaCova(site: string, index: number): IslandPlot | null {
    const { ilha } = this.state;
    const known = ilha && isPlot(index) && this.ilhaLivre("plant", site);
    return known ? (ilhaLotes(ilha).plant[site]?.[index] ?? null) : null;
  },

  ilhaFieldLook(): void {
    const { ilha } = this.state;
    if (ilha) this.world.ilhaPlant?.update(ilhaLotes(ilha), this.srvNow());
  },

  ilhaCovaLabel({ k, i }: { k: string; i: number }): string {
    const plot = this.ilhaCova(k, i);
    const now = this.srvNow();
    const name = nameOfItem(CROPS[plot?.c ?? ""]?.item ?? "");
    if (!plot) return "Cova vazia: plantar";
    const stage = plantStage(plot, now);
    return stage === 3
      ? `Colher ${name.toLowerCase()}`
      : `${name} (${PLANT_STAGES[stage]}, ${fmtWait(plantTimeLeft(plot, now))})`;
  },

  ilhaCovaAct({ k, i }: { k: string; i: number }): void {
    if (plantStage(this.ilhaCova(k, i), this.srvNow()) === 3) this.ilhaColher(k, i);
    else this.ui.openPanel("cova", `${k}:${i}`);
  },

  ilhaPlantar(site: string, index: number, seed: string): boolean {
    if (!this.ilhaLivre("plant", site)) return refuse(this, "Esse lote da plantação ainda está travado.");
    if (!isPlot(index)) return false;
    if (this.ilhaCova(site, index)) return refuse(this, "Essa cova já está plantada.");
    const crop = SEED_CROP[seed] ?? "";
    const def = CROPS[crop];
    if (!def || !this.countItem(seed)) return refuse(this, "Você não tem essa semente na mochila.");
    const no = checkSeed(crop, this.ilhaNivel(), this.skill(def.skill));
    if (no) return refuse(this, no);
    return this.ilhaComecar("Plantando…", CROP_RULE.acaoS, () => {
      if (this.ilhaCovas(site)[index] || !this.countItem(seed)) return;
      this.removeItem(seed, 1);
      this.ilhaCovas(site)[index] = { c: crop, t: this.srvNow() };
      const plant = nameOfItem(seed)
        .replace(/^(semente|muda) de /i, "")
        .toLowerCase();
      this.ui.log(`Você plantou ${plant}: fica pronto em 20 h (também com você fora).`, GAIN);
      fieldChanged(this);
    });
  },

  ilhaColher(site: string, index: number): boolean {
    const plot = this.ilhaCova(site, index);
    if (!plot) return false;
    const left = plantTimeLeft(plot, this.srvNow());
    if (left > 0) {
      this.ui.log(`Ainda não está pronto: espere mais ${fmtWait(left)}.`, REFUSAL);
      return false;
    }
    return this.ilhaComecar("Colhendo…", CROP_RULE.acaoS, () => reap(this, site, index));
  },

  ilhaAdubar(site: string, index: number): boolean {
    const plot = this.ilhaCova(site, index);
    const no = !plot
      ? "Plante antes de adubar."
      : plot.a
        ? "Essa cova já foi adubada."
        : plantStage(plot, this.srvNow()) === 3
          ? "A planta já está pronta: colha."
          : !this.countItem("esterco") && "Você não tem esterco (vem do cocho do curral).";
    if (no || !plot) {
      this.ui.log(no || "", REFUSAL);
      return false;
    }
    this.removeItem("esterco", 1);
    plot.a = 1;
    const { q, seed } = CROP_RULE.adubo;
    this.ui.log(`Cova adubada: +${q} na colheita e +${Math.round(100 * seed)}% de chance de a semente voltar.`, GAIN);
    fieldChanged(this);
    return true;
  },

  ilhaErguer(site: string, station: string): boolean {
    const { ilha, gold } = this.state;
    if (!ilha || !this.ilhaLivre("est", site))
      return refuse(this, "Esse lote ainda está travado: melhore a ilha na Obra.");
    const { est } = ilhaLotes(ilha);
    const contar = (item: string): number => this.ilhaCount(item);
    const no = checkStation(station, { nivel: ilha.nivel, est, lote: site, gold, contar });
    const def = ISLAND_STATIONS[station];
    if (no || !def) return refuse(this, no ?? "");
    this.pay(def.gold);
    for (const [item, n] of Object.entries(def.in)) this.ilhaTake(item, n);
    est[site] = station;
    this.save();
    this.sound.play("craft");
    this.ui.log(
      `Os carpinteiros ergueram ${the(def.name)} no lote ${Number(site) + 1} (${def.gold} de ouro e o material).`,
      "#ffe27a",
    );
    this.ui.closePanel();
    this.ilhaRemontar("Os carpinteiros erguem a estação", `${def.name} · sem bônus de lugar`);
    return true;
  },

  ilhaDesmontar(site: string): boolean {
    const { ilha } = this.state;
    const station = this.ilhaLivre("est", site) && ilha && ilhaLotes(ilha).est[site];
    if (!ilha || !station) return false;
    delete ilhaLotes(ilha).est[site];
    const refund = stationRefund(station);
    for (const [id, qty] of Object.entries(refund))
      if (qty > 0 && !(this.bagFits([{ id, qty }]) && this.addItem(id, qty))) ilha.bau.push({ id, qty });
    const name = ISLAND_STATIONS[station]?.name ?? "";
    this.ui.log(
      `Você desmontou ${the(name)}: voltaram ${materialList(refund)} (metade do material; o ouro não volta).`,
      REFUSAL,
    );
    this.save();
    this.ui.closePanel();
    this.ilhaRemontar("Os carpinteiros desmontam a estação", "O lote fica livre para outra");
    return true;
  },

  /** The island must exist. */
  ilhaResumo(): FarmSummary {
    const level = this.ilhaNivel();
    const free = (kind: SiteKind) => ilhaSites(kind, level).filter(({ livre }) => livre);
    const { curral, est } = ilhaLotes(this.state.ilha!);
    const plots = free("plant").flatMap(({ k }) => this.ilhaCovas(k));
    const pens = free("curral").flatMap(({ k }) => curral[k] ?? []);
    const now = this.srvNow();
    const sum = (values: number[]): number => values.reduce((a, b) => a + b, 0);
    return {
      covas: plots.length,
      plantadas: plots.filter(Boolean).length,
      prontas: plots.filter((plot) => plantStage(plot, now) === 3).length,
      animais: sum(pens.map(({ an }) => an.length)),
      vagas: islandLevel(level).vagas,
      racao: sum(pens.map(penRations)),
      cocho: sum(pens.map(({ cocho }) => cocho)),
      est: free("est").flatMap(({ k }) => ISLAND_STATIONS[est[k] ?? ""]?.name ?? []),
      lotesEst: islandLevel(level).estacoes,
    };
  },
});

function fieldChanged(game: Game): void {
  game.sound.play("pick");
  game.ilhaFieldLook();
  game.save();
  game.ui.refresh();
}

function reap(game: Game, site: string, index: number): void {
  const plot = game.ilhaCova(site, index);
  const def = CROPS[plot?.c ?? ""];
  if (!plot || !def || plantStage(plot, game.srvNow()) !== 3) return;
  const { item, q, seed } = harvestRoll(plot, game.skill(def.skill));
  if (!game.bagFits([{ id: item, qty: q }])) {
    game.ui.log("Mochila cheia!", DENIED);
    return;
  }
  game.addItem(item, q);
  game.ilhaCovas(site)[index] = null;
  game.gainSkill(def.skill, def.diff + CROP_RULE.gainDiff);
  // The seed finds its place even in a full bag: it was in the earth a moment ago.
  if (seed) game.receiveItem(seed);
  const manure = plot.a ? ` (adubada: +${CROP_RULE.adubo.q})` : "";
  const back = seed ? ` e guardou 1x ${nameOfItem(seed)}` : "";
  game.ui.log(`Você colheu ${q}x ${nameOfItem(item)}${manure}${back}.`, GAIN);
  game.ui.floatText(game.headPos(), `+${q} ${nameOfItem(item)}`, GAIN);
  fieldChanged(game);
}
