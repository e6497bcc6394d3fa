/*
 * Builds the window of a single planting spot and wires its buttons. `htmlCova` shows the growing
 * plant, and hands over to `htmlCovaVazia`, which lists the seeds in the bag, when nothing known
 * grows there. Rendering and binding both decode the spot through `covaArg`, so they must see the
 * same `panelArg`. Yields, waiting times and refusals come from the field rules; the game carries
 * out planting, harvesting and manuring.
 */
import { escapeHtml } from "../../../base/text";
import { CROP_RULE, CROPS, ITEMS, SEED_CROP } from "../../../data";
import { nameOfItem } from "../../../data/names";
import { PLANT_STAGES } from "../../../island/rules/farm-numbers";
import {
  checkSeed,
  cropSkillName,
  plantStage,
  plantTimeLeft,
  seedBackChance,
  skillBonus,
} from "../../../island/rules/field";
import { fmtWait } from "../../../island/rules/waiting";
import { hudFeature } from "../../hud/feature";
import { data, onData } from "../../markup";
import { button, note, row, small } from "./rows";

/** A plot of the plantation: what to plant, or how it grows. */
export const plotPanelOps = hudFeature({
  // Splits an argument such as "2:5" into lot "2" and spot 5. The lot stays text while the spot
  // becomes a number; a missing or non-numeric spot becomes 0, so "3" alone means lot "3", spot 0.
  covaArg(): { k: string; i: number } {
    const [k = "0", i = "0"] = String(this.panelArg ?? "0:0").split(":");
    return { k, i: Number(i) || 0 };
  },

  htmlCova(): string {
    const { game } = this;
    if (!game?.state.ilha) return "";
    const { k, i } = this.covaArg();
    const plot = game.ilhaCova(k, i);
    const def = CROPS[plot?.c ?? ""];
    // A plant whose crop is not in `CROPS` is treated like an empty spot, since there would be no
    // yield or skill to show.
    if (!plot || !def) return this.htmlCovaVazia();
    const now = game.srvNow();
    const stage = plantStage(plot, now);
    const skill = game.skill(def.skill);
    const manure = plot.a ? CROP_RULE.adubo.q : 0;
    // Added to both ends of the yield. With a range of 3 to 5, a skill bonus of 1 and manure worth
    // 2, the text reads 6–8.
    const bonus = skillBonus(skill) + manure;
    const has = game.countItem("esterco");
    // Stage 3 is the ripe one. It enables the harvest and rules out manure, which also needs a
    // spot not yet manured and some in the bag.
    const state = stage === 3 ? "pronto para colher" : `pronto em ${fmtWait(plantTimeLeft(plot, now))}`;
    return (
      note(
        `<b>${escapeHtml(nameOfItem(def.item))}</b> · ${PLANT_STAGES[stage]} · ${state}${plot.a ? " · adubada" : ""}`,
      ) +
      small(
        `Colheita: ${def.q[0] + bonus}–${def.q[1] + bonus} (${cropSkillName(def.skill)} ${Math.floor(skill)}: +${skillBonus(skill)}` +
          `${manure ? `, esterco +${manure}` : ""}) · semente de volta ${Math.round(100 * seedBackChance(skill, !!plot.a))}%`,
      ) +
      `<div class="btns">${button("Colher", data("ilcolher", "1"), stage === 3)}` +
      `${button(`Adubar (esterco: ${has})`, data("iladubo", "1"), !plot.a && stage < 3 && has > 0)}</div>`
    );
  },

  htmlCovaVazia(): string {
    const { game } = this;
    if (!game) return "";
    const { k, i } = this.covaArg();
    // The set gives one row per kind of seed, however many stacks the bag holds; the row's count
    // comes from `countItem`.
    const seeds = [...new Set(game.state.inv.map(({ id }) => id).filter((id) => ITEMS[id]?.type === "seed"))];
    const rows = seeds.flatMap((seed) => {
      const crop = SEED_CROP[seed] ?? "";
      const def = CROPS[crop];
      // An empty array makes `flatMap` drop a seed that leads to no known crop.
      if (!def) return [];
      const skill = game.skill(def.skill);
      const bonus = skillBonus(skill);
      // The refusal weighs island level and skill. It disables the button and is printed as the
      // reason.
      const no = checkSeed(crop, game.ilhaNivel(), skill);
      const facts = `${game.countItem(seed)} na mochila · ${def.q[0] + bonus}–${def.q[1] + bonus} por cova · ${cropSkillName(def.skill)} ${def.diff}+`;
      return row({
        ...{ picture: this.icon({ id: seed, qty: 1 }, "vicon"), name: nameOfItem(def.item), detail: facts },
        ...{ button: button("Plantar", data("ilplant", seed), !no), refusal: no },
      });
    });
    return (
      note(
        `Cova vazia (lote ${Number(k) + 1}, cova ${i + 1}). A planta cresce em 20 h reais, também com você fora, e espera pronta: não murcha nem precisa de rega.`,
      ) +
      "<h4>Sementes na mochila</h4>" +
      (rows.join("") ||
        small(
          "Nenhuma semente na mochila. O Mercador Tobias e o Moleiro Anacleto vendem trigo e nabo; a Herbolária Quitéria e a Maga Selene, as ervas (e a Selene, as mudas de reagente, para ilhas de nível 2+).",
        ))
    );
  },

  bindCova(panel: HTMLElement): void {
    const { k, i } = this.covaArg();
    // The window closes only when the game answers with something truthy, so after a refused
    // planting the player can choose again. Harvesting works the same way, while manuring keeps
    // the window open.
    onData(panel, "ilplant", (seed) => this.game?.ilhaPlantar(k, i, seed) && this.closePanel());
    onData(panel, "ilcolher", () => this.game?.ilhaColher(k, i) && this.closePanel());
    onData(panel, "iladubo", () => this.panelAction(() => this.game?.ilhaAdubar(k, i)));
  },
});
