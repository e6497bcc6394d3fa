/*
 * Writes the boat window and wires its buttons. One argument, `place`, decides the content: "ilha"
 * lists the quays to go back to, and a quay offers the crossing and the port registry. Fares and
 * the registry check come from the estate rules, while the journeys and the registration are left
 * to the game's methods. Markup and handlers meet only through the keys `ilgo`, `ilback` and
 * `ilreg`, each carrying a quay, so a key renamed on one side must be renamed on the other.
 */
import { roundUp } from "../../../base/numbers";
import { escapeHtml } from "../../../base/text";
import { knownPosts } from "../../../data/caravan-posts";
import { the } from "../../../data/grammar";
import { boatFareBack, boatFareTo, checkPortRegistry, portName } from "../../../island/rules/estate";
import { ISLAND, ISLAND_QUAYS, ISLAND_TEXTS, islandLevel } from "../../../island/rules/layout";
import { hudFeature } from "../../hud/feature";
import { data, onData } from "../../markup";
import { button, note, row, small } from "./rows";

/**
 * A fare of 0 is falsy and reads as free, so the caller needs no separate case for the port of
 * registry.
 */
const price = (fare: number): string => (fare ? `${fare} de ouro` : "grátis (porto da ilha)");

/** The boatman's window: at a quay the way to the island, on the island the way back. */
export const boatPanelOps = hudFeature({
  barcoTitle(place: string): string {
    if (place === "ilha") return "Barqueiro da Ilha — voltar ao cais";
    // A quay missing from the table borrows the boatman of `vila`. The answer is plain text, which
    // the panel table escapes.
    return `${(ISLAND_QUAYS[place] ?? ISLAND_QUAYS.vila).npc.name} — barco da ilha`;
  },

  htmlBarco(place: string): string {
    const { game } = this;
    if (!game) return "";
    const { ilha, viagem } = game.state;
    if (!ilha)
      return (
        note(ISLAND_TEXTS.sem) +
        small(
          "A escritura da Cabana cria a sua ilha (nível 1): casa, baú seguro de 40 espaços, pinheiros, um veio de ferro e moitas, só para você. Casa de Pedra e Torre são melhorias, também com a Lia.",
        )
      );
    // Rounded down so that a fraction never pays a fare: 9.7 gold counts as 9, and a fare of 10
    // keeps the button disabled.
    const gold = Math.floor(game.state.gold);
    const kg = game.weight();
    const port = escapeHtml(the(portName(ilha.porto)));
    const load = `${roundUp(kg)} kg na mochila`;
    const fight = game.inCombatNow() ? note("Você está em combate: o barco só sai depois da luta.", true) : "";

    if (place === "ilha") {
      const known = knownPosts(viagem);
      const rows = Object.entries(ISLAND_QUAYS).map(([quay, { name, cais }]) => {
        // The port of registry stays open even when it is not among the known posts; another
        // unvisited quay gets a blocked row without a button.
        if (quay !== ilha.porto && !known.includes(quay))
          return row({ name, detail: "ainda não visitado: a primeira ida é a pé ou de montaria", blocked: true });
        const fare = boatFareBack(quay, ilha, kg);
        return row({
          ...{ name: `Voltar para ${the(name)}`, detail: `${escapeHtml(cais)} · ${price(fare)}` },
          button: button("Embarcar", data("ilback", quay), gold >= fare),
        });
      });
      return (
        note(
          `O barco da ilha leva você de volta a um cais. Para o porto de registro (${port}) é grátis; para outro cais, a tarifa da caravana desde ${port} (${load}).`,
        ) +
        fight +
        `<h4>Destinos</h4>${rows.join("")}`
      );
    }

    const home = place === ilha.porto;
    const fare = boatFareTo(place, ilha, kg);
    // One answer serves twice: a refusal disables the button and is printed beneath it. At the
    // home port it is not shown.
    const no = checkPortRegistry({ ilha, at: place, now: game.srvNow(), gold });
    const way = home
      ? "Daqui a travessia é grátis."
      : `Daqui, a passagem custa a tarifa da caravana até ${port} (${load}).`;
    return (
      note(
        `A sua ilha (${islandLevel(ilha.nivel).nome}) está registrada ${escapeHtml(the(portName(ilha.porto), "em"))}. ${way}`,
      ) +
      fight +
      row({
        ...{ name: "Ir para a sua ilha", detail: `só você entra · ${price(fare)}` },
        button: button("Embarcar", data("ilgo", place), gold >= fare),
      }) +
      "<h4>Porto de registro</h4>" +
      (home
        ? small("Este é o porto de registro da sua ilha: o barco é grátis daqui.")
        : row({
            name: "Registrar a ilha neste porto",
            detail: `${ISLAND.registroTroca} de ouro · uma vez a cada ${ISLAND.registroDias} dias`,
            button: button("Registrar", data("ilreg", place), !no),
            refusal: no,
          }))
    );
  },

  bindBarco(panel: HTMLElement): void {
    onData(panel, "ilgo", (quay) => this.game?.ilhaGo(quay));
    onData(panel, "ilback", (quay) => this.game?.ilhaBack(quay));
    onData(panel, "ilreg", (quay) => this.game?.ilhaRegistrar(quay));
  },
});
