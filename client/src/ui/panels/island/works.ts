/*
 * Writes the window of the works sign and wires its two ways to raise the island. `htmlIlha`
 * describes the current level, takes the farm lines from the site panel and ends with
 * `htmlIlhaMelhorar`, which sets out the next level. One way needs the plan and the materials, the
 * other an old deed found in the bag by `oldDeed`. Both end in the game's `ilhaMelhorar`, called
 * with a bag index only for the deed.
 */
import { escapeHtml, grouped } from "../../../base/text";
import { ITEMS } from "../../../data";
import { nameOfItem } from "../../../data/names";
import { portName } from "../../../island/rules/estate";
import {
  ISLAND_DEEDS,
  ISLAND_MAX_LEVEL,
  ISLAND_TEXTS,
  type IslandLevel,
  islandLevel,
} from "../../../island/rules/layout";
import { hudFeature } from "../../hud/feature";
import { data, onData } from "../../markup";
import { button, materials, note, row, small } from "./rows";

/**
 * Display names for the breeding list. A species missing here would leave a blank between the
 * commas, because `join` writes undefined as nothing.
 */
const MOUNTS: { readonly [species: string]: string | undefined } = {
  ...{ cavalo: "cavalo", lhama: "lhama", bufalo: "búfalo", corredor: "ema" },
};

/**
 * Takes a level's data, so one wording serves both the current level and the next.
 */
const sites = ({ estacoes, lotesPlant, currais }: IslandLevel): string =>
  `${estacoes} lotes de estação, ${lotesPlant} de plantação e ${currais} ${currais > 1 ? "currais" : "curral"}`;

/**
 * `nos` is read by position, so its order matters. The two kinds of bush are added up: [6, 1, 2,
 * 3] gives 6 pines, 1 vein and 5 bushes.
 */
const resources = ({ nos: [pines, veins, red, blue], peixe }: IslandLevel): string =>
  `${pines} pinheiros, ${veins} ${veins > 1 ? "veios" : "veio"} de ferro, ${red + blue} moitas${peixe ? " e a lagoa de pesca" : ""}`;

/** The works sign: what the island is, what its farm does, and the next level. */
export const worksPanelOps = hudFeature({
  htmlIlha(): string {
    const { game } = this;
    const { ilha, inv } = game?.state ?? {};
    if (!game || !inv) return "";
    if (!ilha) return note(ISLAND_TEXTS.sem);
    const now = islandLevel(ilha.nivel);
    const [width, depth] = now.area;
    const breeds = now.cria.length ? `, cria de ${now.cria.map((species) => MOUNTS[species]).join(", ")}` : "";
    return (
      note(
        `Nível ${ilha.nivel}: <b>${now.nome}</b> · baú seguro de ${now.slots} espaços · área útil de ${width} × ${depth} m.`,
      ) +
      small(
        `Destravado: ${sites(now)} (${now.vagas} vagas de curral${now.reagentes ? ", reagentes na plantação" : ""}${breeds}) · ` +
          `recursos T1: ${resources(now)} (renascem 6 h depois de esgotados).`,
      ) +
      small(`Porto de registro: ${escapeHtml(portName(ilha.porto))} (o barco é grátis entre ele e a ilha).`) +
      this.htmlIlhaFazenda() +
      `<h4>Melhorar</h4>${this.htmlIlhaMelhorar()}`
    );
  },

  htmlIlhaMelhorar(): string {
    const { game } = this;
    const { ilha, inv } = game?.state ?? {};
    if (!game || !ilha || !inv) return "";
    // Must come before the next level is looked up, since there is none to describe beyond the
    // highest.
    if (ilha.nivel >= ISLAND_MAX_LEVEL) return small("A sua ilha já está no nível mais alto.");
    const next = islandLevel(ilha.nivel + 1);
    // Relies on each level that can be reached by upgrading having a `custo`; the assertion does
    // not check it.
    const { plan, in: needs } = next.custo!;
    const count = (id: string): number => game.ilhaCount(id);
    // The plan must be in the bag itself, whereas the materials are counted through `ilhaCount`.
    const owned = inv.some(({ id }) => id === plan);
    const enough = Object.entries(needs).every(([id, n]) => count(id) >= n);
    // Without a suitable deed the index is −1, which reads as undefined and leaves the second
    // button out. A deed must lead above the present level: at level 2 one for level 2 is passed
    // over and one for level 3 is found.
    const deed = inv[oldDeed(inv, ilha.nivel)];
    const [width, depth] = next.area;
    return (
      row({
        name: `Próximo: ${next.nome}`,
        detail: `baú de ${next.slots} · área de ${width} × ${depth} m · ${sites(next)} · ${resources(next)}`,
      }) +
      small(
        `${escapeHtml(nameOfItem(plan))}: ${grouped(ITEMS[plan]?.price ?? 0)} de ouro com a Arquiteta Lia ` +
          `<span class="${owned ? "ok" : "bad"}">(${owned ? "você tem" : "você não tem"})</span> · ` +
          `material na mochila ou no baú: ${materials(needs, count, true)}`,
      ) +
      `<div class="btns">${button(`Erguer a ${next.nome}`, data("ilup", "1"), owned && enough)}` +
      `${deed ? button(`Usar a ${nameOfItem(deed.id)} (sem material)`, data("ilupl", "1")) : ""}</div>`
    );
  },

  bindIlha(panel: HTMLElement): void {
    onData(panel, "ilup", () => this.panelAction(() => this.game?.ilhaMelhorar()));
    onData(panel, "ilupl", () =>
      this.panelAction(() => {
        const { ilha, inv = [] } = this.game?.state ?? {};
        // Searched anew at the tap, because the bag may have shifted since the button was written
        // and an old index could point at another item. With −1 nothing is called.
        const index = oldDeed(inv, ilha?.nivel ?? 1);
        if (index >= 0) this.game?.ilhaMelhorar(index);
      }),
    );
  },
});

/** Where in the bag a deed lies that raises the island without material; −1 without one. */
const oldDeed = (inv: readonly { id: string }[], level: number): number =>
  inv.findIndex(({ id }) => (ISLAND_DEEDS[id] ?? 0) > Math.max(1, level));
