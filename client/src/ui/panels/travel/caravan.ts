/*
 * Lists where a caravan can take the player from the present post, with distance, fare and a
 * button for each place already visited. All is worked out afresh at each drawing from the
 * player's weight, gold, visits and pending travel. A tap only passes the post's key to
 * `travelGo`.
 */
import { roundUp } from "../../../base/numbers";
import { escapeHtml } from "../../../base/text";
import { CARAVAN_FARE, caravanFare, caravanHops, postTierLabel } from "../../../data/caravan-fare";
import { CARAVAN_POST_KEYS, CARAVAN_POSTS } from "../../../data/caravan-posts";
import { the } from "../../../data/grammar";
import { hudFeature } from "../../hud/feature";
import { data, onData } from "../../markup";

/** The caravan master's destinations. */
export const caravanPanelOps = hudFeature({
  htmlViagem(post: string): string {
    const { game } = this;
    if (!game) return "";
    // An unknown post counts as "vila", so the lookup of the present post's name below relies on
    // that key being in `CARAVAN_POSTS`.
    const here = CARAVAN_POSTS[post] ? post : "vila";
    const kg = game.weight();
    // Gold is cut to whole coins for both the text and the comparison: 49.8 shows as 49 and does
    // not pay a fare of 50.
    const gold = Math.floor(game.state.gold);
    const known = game.visits();
    const rows = CARAVAN_POST_KEYS.filter((key) => key !== here).map((key) => {
      const to = CARAVAN_POSTS[key]!;
      const hops = caravanHops(here, key);
      // Reckoned from the exact weight, while the text below shows it through `roundUp`.
      const fare = caravanFare(here, key, kg);
      const reached = known.includes(key);
      const facts = `${to.region} · ${postTierLabel(to)} · ${hops} trecho${hops > 1 ? "s" : ""}`;
      const tail = reached
        ? `<b class="fare">${fare} de ouro</b>`
        : "ainda não visitado: a primeira ida é a pé ou de montaria";
      // Disabled while the fare is too high or another journey is being settled. Combat does not
      // disable the button; it only adds a warning above the list.
      const rest = gold < fare || game.travelWait !== null;
      const button = reached
        ? `<button type="button" class="btn"${data("vgo", key)}${rest ? " disabled" : ""}>Viajar</button>`
        : "";
      return (
        `<div class="vrow${reached ? "" : " blocked"}${to.red ? " red" : ""}"><span><b>${escapeHtml(to.name)}</b>` +
        `<small>${escapeHtml(facts)} · ${tail}</small></span>${button}</div>`
      );
    });
    const { name } = CARAVAN_POSTS[here]!;
    return (
      `<p class="hint">De ponto seguro a ponto seguro, pela estrada das caravanas: só para onde você já chegou a pé ou de montaria, ` +
      `e nunca para dentro de uma área vermelha além do posto dela. O preço é por trecho de estrada: ${CARAVAN_FARE.base} de ouro ` +
      `mais ${CARAVAN_FARE.perKg} por kg carregado.</p>` +
      `<p class="cnote">Você está ${escapeHtml(the(name, "em"))} (${postTierLabel(CARAVAN_POSTS[here]!)}) · carrega ${roundUp(kg)} kg · ` +
      `tem ${gold} de ouro.</p>` +
      (game.inCombatNow()
        ? `<p class="cnote warn">Você está em combate: a caravana só parte depois da luta.</p>`
        : "") +
      (game.travelWait ? `<p class="cnote">Acertando o preço com o Mestre…</p>` : "") +
      `<h4>Destinos</h4>${rows.join("")}`
    );
  },

  bindViagem(panel: HTMLElement): void {
    onData(panel, "vgo", (post) => this.game?.travelGo(post));
  },
});
