/*
 * Builds and wires the window of a station site, and supplies the farm summary that the works
 * panel includes. `htmlLote` looks up what stands on the site: a station there can only be taken
 * down, while a free site lists the stations to raise. `bindLote` attaches both actions whichever
 * view was written. The rules supply the refusals and refunds, and the game's methods do the
 * building.
 */
import { escapeHtml } from "../../../base/text";
import { ISLAND_STATIONS } from "../../../data";
import { islandLevel } from "../../../island/rules/layout";
import { ilhaLotes } from "../../../island/rules/record";
import { checkStation, materialList, stationRefund } from "../../../island/rules/workshop";
import { hudFeature } from "../../hud/feature";
import { data, onData } from "../../markup";
import { button, materials, note, row, small } from "./rows";

/** A site for a station: what stands there, or what could. And the farm in a few lines. */
export const sitePanelOps = hudFeature({
  htmlLote(): string {
    const { game } = this;
    // The empty object lets the destructuring pass without a game; the next line then stops for
    // either missing value.
    const { ilha } = game?.state ?? {};
    if (!game || !ilha) return "";
    const site = String(this.panelArg ?? "0");
    const { est } = ilhaLotes(ilha);
    // `est` maps a site to a station id. A site without an entry, or with an id the table does not
    // know, falls through to the building list.
    const standing = ISLAND_STATIONS[est[site] ?? ""];
    if (standing)
      return (
        note(
          `Lote ${Number(site) + 1}: <b>${escapeHtml(standing.name)}</b>. Funciona como na cidade, sem bônus de lugar.`,
        ) +
        note(
          `Desmontar devolve só a metade do material (${escapeHtml(materialList(stationRefund(est[site]!)))}) e nada do ouro.`,
          true,
        ) +
        `<div class="btns">${button("Desmontar", data("ildesm", site))}</div>`
      );
    // The same count feeds the check and the coloured list, so the button and the colours judge by
    // the same amounts.
    const contar = (id: string): number => game.ilhaCount(id);
    const rows = Object.entries(ISLAND_STATIONS).map(([id, { name, gold, in: needs, nivel }]) => {
      // This site holds no known station at this point, so a match means another site. That reason
      // takes precedence over the one from `checkStation`, and the row is blocked.
      const elsewhere = Object.values(est).includes(id);
      const no = checkStation(id, { nivel: ilha.nivel, est, lote: site, gold: game.state.gold, contar });
      return row({
        name,
        detail: `${gold} de ouro · ${materials(needs, contar)}${nivel ? ` · nível ${nivel}+` : ""}`,
        button: button("Erguer", data("ilerguer", id), !no),
        refusal: elsewhere ? "já existe na sua ilha" : no,
        blocked: elsewhere,
      });
    });
    return `${note(
      `Lote de estação ${Number(site) + 1} (6 × 6 m). A ilha tem ${islandLevel(ilha.nivel).estacoes} lotes para 8 estações possíveis: escolha. ` +
        "As estações da ilha não dão bônus; banco, mercadores, contratos e reparo pelo NPC ficam na cidade. O material sai da mochila e do baú da ilha.",
    )}<h4>Erguer</h4>${rows.join("")}`;
  },

  bindLote(panel: HTMLElement): void {
    const site = String(this.panelArg ?? "0");
    onData(panel, "ilerguer", (station) => this.game?.ilhaErguer(site, station));
    onData(panel, "ildesm", () => {
      // Runs before the question, as `confirm` holds up the page until the player answers.
      this.releaseControls();
      if (confirm("Desmontar a estação? Volta só a metade do material.")) this.game?.ilhaDesmontar(site);
    });
  },

  // Called from `htmlIlha` through the shared hud. Here `est` is a list of names to join, unlike
  // the map from site to id in `htmlLote`.
  htmlIlhaFazenda(): string {
    const { game } = this;
    if (!game?.state.ilha) return "";
    const { covas, plantadas, prontas, animais, vagas, racao, cocho, est, lotesEst } = game.ilhaResumo();
    // With 0 ripe the phrase vanishes, 1 gives "1 pronta" and 3 gives "3 prontas".
    const ready = prontas ? `, <b>${prontas}</b> pronta${prontas > 1 ? "s" : ""}` : "";
    const feed = animais ? ` · cocho com ${cocho} rações (${racao} por dia)` : "";
    const stations = est.length ? escapeHtml(est.join(", ")) : "nenhuma";
    return (
      `<h4>Fazenda</h4>${small(`Plantação: ${plantadas} de ${covas} covas plantadas${ready}.`)}` +
      small(`Curral: ${animais} de ${vagas} vagas${feed}.`) +
      small(`Estações: ${stations} (${est.length} de ${lotesEst} lotes).`)
    );
  },
});
