/*
 * Draws a station's panel, with materials, tabs of recipe cards and a repair tab, and starts the
 * crafting, singly or in a series. `htmlCraft` settles the material, makes the cards, groups them
 * into tabs and lists the open one in the order kept by `craftOrder`. `bindCraft` connects the
 * buttons, and `craftSeries` repeats a recipe by timer. Materials, filter, order and timer are
 * kept outside the markup and so survive a redraw. `panelOpened` marks one opening of the panel,
 * and both the order and a running series are bound to it.
 */
import { fresh } from "../../../base/feature";
import { readStored, writeStored } from "../../../base/storage";
import { colorHex, decimal, escapeHtml } from "../../../base/text";
import { MATS, RECIPES, SKILLS } from "../../../data";
import { CRAFT_TOOL_NAMES, STATION_FAMILY } from "../../../data/trade/stations";
import type { RecipeDef } from "../../../data/types";
import { hasRoomFor } from "../../../game/rules/crafting";
import { query } from "../../dom";
import { grade, gradeChance, marked, recipeKey, tierColor } from "../../help/lines";
import { hudFeature } from "../../hud/feature";
import { ICONS } from "../../icons/icon-set";
import { data, onData } from "../../markup";
import {
  CRAFT_TABS,
  craftTab,
  lackText,
  PLAIN,
  type RecipeCard,
  recipeCard,
  recipeSkills,
  stationMaterials,
  stationRecipes,
  workOrder,
} from "./recipe-cards";

const FILTER_KEY = "tessmar_crpode";

/** "x5" makes so many, with so long between them, ms. */
const SERIES = 5;
const SERIES_PAUSE = 280;

const HINT =
  "Falhar consome parte dos materiais. Com skill igual à dificuldade ou acima dela, chance de item EXCEPCIONAL: 5% no limite e +0,7% por ponto de folga, até 25%. Do T2 em diante, a ferramenta de criação precisa ser do tier do material; ferramentas de um tier são feitas com o material do tier anterior.";
const REPAIR_HINT = "Reparar deixa o item novo; na falha, ele perde 1 de durabilidade máxima. Chance = skill ÷ 120.";
const NOTHING_WORN = "Nada para reparar aqui: armas e armaduras feitas nesta estação aparecem quando gastas.";
const FILTERED_OUT = 'Não dá para criar nada desta aba agora. Desligue "Posso criar agora" para ver o que falta.';

/** What can be made at a station, what is missing for the rest, and what can be mended there. */
export const craftPanelOps = hudFeature({
  /** The chosen material of each station. */
  craftMats: fresh((): Record<string, string> => ({})),
  /** The filter "Posso criar agora"; null until the stored choice was read. */
  craftPode: null as boolean | null,

  /** The running series of "x5": its timer. One at a time. */
  _series: 0,

  /** The order in which the open list shows its recipes: it stays while one works, though materials run out. */
  _craftOrder: fresh(() => ({ list: "", ids: [] as string[] })),

  /** The cards of a list in the order of its opening. */
  craftOrder(list: string, cards: readonly RecipeCard[]): RecipeCard[] {
    // The name joins the opening with station, material and tab. While it stays the same the first
    // order is used again, so a recipe that has just run out of materials does not move away under
    // the player's finger.
    const name = `${this.panelOpened}|${list}`;
    if (this._craftOrder.list !== name)
      this._craftOrder = { list: name, ids: workOrder(cards).map(({ recipe }) => recipe.id) };
    const { ids } = this._craftOrder;
    // Sorts a copy, because `sort` works in place and the caller's list is read-only. An id
    // missing from the order would get -1 and come first.
    return [...cards].sort((a, b) => ids.indexOf(a.recipe.id) - ids.indexOf(b.recipe.id));
  },

  /** The material chosen at a station. */
  craftMaterial(station: string): string {
    // A station without a material family has nothing to choose, so its recipes are worked with
    // `PLAIN`.
    const family = STATION_FAMILY[station];
    if (!family) return PLAIN;
    const chosen = this.craftMats[station] ?? "";
    // A remembered material counts only while it belongs to the station's family; no choice yet,
    // or an unknown key, falls through to the default.
    if (MATS[chosen]?.fam === family) return chosen;
    // Each material is counted as 0 here, so the default does not depend on what the bag holds. It
    // is stored at once, and later calls return the same one.
    const first = stationMaterials(station, () => 0)[0] ?? PLAIN;
    this.craftMats[station] = first;
    return first;
  },

  htmlCraft(arg?: string): string {
    const { game } = this;
    if (!game) return "";
    const station = arg ?? String(this.panelArg ?? "");
    const material = this.craftMaterial(station);
    // Storage is read only while the value is null; from then on the toggle's own value holds,
    // even if storing it failed.
    this.craftPode ??= readStored(FILTER_KEY) === "1";
    // Taken without regard to the material, so the skills in the head stay the same when another
    // material is chosen.
    const all = RECIPES.filter((recipe) => recipe.station === station);
    if (!all.length) return `<p class="cnote">Nenhuma receita aqui.</p>`;

    const cards = stationRecipes(station, material).map((recipe) => recipeCard(recipe, material, game));
    // Only stations with a material family offer repairs; elsewhere there is neither the tab nor a
    // search for worn pieces.
    const mends = station in STATION_FAMILY;
    const worn = mends ? this.damaged(station) : [];
    const byTab = new Map<string, RecipeCard[]>();
    // A `Map` keeps the order of insertion, so the tabs stand in the order in which their first
    // recipe comes up.
    for (const card of cards) {
      const key = craftTab(card.recipe);
      byTab.set(key, [...(byTab.get(key) ?? []), card]);
    }
    // Zero gives an empty badge, not a "0". The recipe tabs count what can be made now, the repair
    // tab the worn pieces.
    const badge = (n: number): string => (n ? String(n) : "");
    const tabs = [...byTab].map(([key, list]) => {
      const [label, icon] = CRAFT_TABS[key] ?? ["", "star"];
      return [key, label, ICONS[icon], badge(list.filter(({ lacks }) => !lacks.length).length)] as const;
    });
    if (mends) tabs.push(["rep", "Reparar", ICONS.hammer, badge(worn.length)]);
    // The first tab with something that can be made now is proposed to `subTab`. Worn pieces play
    // no part in this, and with nothing ready no proposal is made.
    const ready = [...byTab].find(([, list]) => list.some(({ lacks }) => !lacks.length));
    const tab = this.subTab(tabs, ready?.[0]);

    let list: string;
    if (tab === "rep") {
      const rows = worn.map((piece) => this.wornRowHtml(piece, null));
      list = rows.length
        ? `<p class="hint">${REPAIR_HINT}</p>${rows.join("")}`
        : `<p class="cnote">${NOTHING_WORN}</p>`;
    } else {
      // The order is settled on the full list and the filter applied afterwards. The other way
      // round, recipes hidden at first would be missing from the stored order and jump to the top
      // when shown.
      const cards = this.craftOrder(`${station}|${material}|${tab}`, byTab.get(tab ?? "") ?? []);
      const shown = cards.filter(({ lacks }) => !this.craftPode || !lacks.length);
      list =
        shown.map((card) => this.recipeCardHtml(card)).join("") ||
        `<p class="cnote crvazio">${this.craftPode ? FILTERED_OUT : "Nenhuma receita aqui."}</p>`;
    }
    const skills = recipeSkills(all).map(({ id, name }) => `${escapeHtml(name)} <b>${decimal(game.skill(id))}</b>`);
    return (
      `<div class="pside"><div class="crhead"><span>${skills.join(" · ")}</span>` +
      `<button type="button" class="crpode${this.craftPode ? " on" : ""}"${data("crpode", "")} aria-pressed="${this.craftPode}" ` +
      `title="Mostra só as receitas que você pode criar agora"><i></i>Posso criar agora</button></div>` +
      `${this.materialsHtml(station, material)}${tabs.length > 1 ? this.tabsHtml(tabs, tab) : ""}</div>` +
      `<div class="crlist">${list}<p class="hint small">${HINT}</p></div>`
    );
  },

  materialsHtml(station: string, current: string): string {
    const { game } = this;
    const buttons = stationMaterials(station, (id) => game?.countItem(id) ?? 0).map((key) => {
      const mat = MATS[key];
      // A key without an entry in `MATS` yields an empty string, so it leaves no button behind.
      if (!mat) return "";
      return (
        `<button type="button" class="${key === current ? "on" : ""}"${data("crmat", key)} style="--mc:${colorHex(mat.color)}">` +
        `<i></i><span>T${mat.tier} ${escapeHtml(mat.name)}</span><b>${game?.countItem(mat.ref) ?? 0}</b></button>`
      );
    });
    return buttons.length ? `<div class="crmats">${buttons.join("")}</div>` : "";
  },

  recipeCardHtml(card: RecipeCard): string {
    const { recipe, product, name, tier, count, stats, ins, diff, skill, chance, gain, tool, lacks, twice } = card;
    const label = escapeHtml(name);
    const chips = Object.entries(ins).map(([id, n]) => this.chipIng(id, n));
    // With a point: scripts read this number.
    const facts = [
      marked(
        grade(skill, diff, diff - 25),
        `${escapeHtml(SKILLS[recipe.skill]?.name)} ${decimal(skill)} / dif. ${diff}`,
      ),
      `chance ${marked(gradeChance(chance), `${chance}%`)}`,
    ];
    if (gain) facts.push(gain);
    if (tool) facts.push(marked(tool.has ? "ok" : "no", `${CRAFT_TOOL_NAMES[tool.tool]} T${tool.tier}+`));
    const missing = lacks.length
      ? `<div class="rfalta">Falta: ${escapeHtml(lacks.map(lackText).join(", "))}</div>`
      : "";
    // "Criar" needs an empty `lacks`, "x5" needs `twice`. Materials for all five are not asked for
    // here: the series checks again before each further piece and may end early.
    const off = (enabled: boolean): string => (enabled ? "" : " disabled");
    return (
      `<div class="recipe${tier > 1 ? ` t${tier}` : ""}${lacks.length ? " off" : ""}">${this.iconT(product)}` +
      `<div class="rmain"><div class="rname"><b${tierColor(tier)}>${count > 1 ? `${count}x ` : ""}${label}</b>` +
      `<button type="button" class="rq"${data("ajopen", recipeKey(recipe, product.mat))} ` +
      `title="Detalhes: resultado e onde conseguir cada material" aria-label="Detalhes de ${label}">?</button></div>` +
      `${stats.length ? `<div class="rres">${escapeHtml(stats.join(" · "))}</div>` : ""}` +
      `<div class="ajchips">${chips.join("")}</div><div class="rc">${facts.join(" · ")}</div>${missing}</div>` +
      `<div class="rbtns"><button type="button" class="btn main"${data("craft", recipe.id)}${off(!lacks.length)}>${ICONS.hammer}Criar</button>` +
      `<button type="button" class="btn"${data("craft5", recipe.id)}${off(twice)}>x5</button></div></div>`
    );
  },

  bindCraft(panel: HTMLElement): void {
    const { game } = this;
    const station = String(this.panelArg ?? "");
    if (!game) return;
    onData(panel, "crmat", (key) => {
      this.craftMats[station] = key;
      this.renderPanel();
      // Comes after the redraw, so that the list of the new material begins at its top and not
      // where the former one was scrolled to.
      query(".pbody", panel)?.scrollTo(0, 0);
    });
    onData(panel, "crpode", () => {
      this.craftPode = !this.craftPode;
      writeStored(FILTER_KEY, this.craftPode ? "1" : "0");
      this.renderPanel();
    });
    onData(panel, "craft", (id) => {
      // A single piece ends a running series, so the two do not use up materials side by side.
      // Clearing a timer that has already fired, or the initial 0, does nothing.
      clearTimeout(this._series);
      this.panelAction(() => game.craft(id, this.craftMaterial(station)));
    });
    onData(panel, "craft5", (id) => {
      clearTimeout(this._series);
      const recipe = RECIPES.find((one) => one.id === id);
      // Fixed once for the whole series: choosing another material meanwhile does not change what
      // the remaining pieces are made of.
      const material = this.craftMaterial(station);
      this.panelAction(() => game.craft(id, material));
      // The first piece was made at once, so 4 remain, due roughly 280, 560, 840 and 1120 ms
      // later.
      if (recipe) this.craftSeries(recipe, material, SERIES - 1);
    });
    this.bindRepairs(panel, null);
  },

  /** Makes a recipe so many times more, until it is refused, or the panel in which it began has gone. */
  craftSeries(recipe: RecipeDef, material: string, times: number): void {
    // `panelOpened` is taken now and compared when the timer fires, which tells this opening from
    // a later one of the same panel.
    const { game, panelOpened } = this;
    if (!game || times < 1) return;
    this._series = window.setTimeout(() => {
      const open = this.panelMode === "craft" && this.panelOpened === panelOpened;
      // The state may have changed during the pause, so panel, requirements and room in the bag
      // are all checked again. If one fails, the series ends without a message and sets no further
      // timer.
      if (!open || !game.canCraft(recipe, 1, material) || !hasRoomFor(recipe, material, game.state.inv)) return;
      game.craft(recipe.id, material); // has the panel written itself, unless a finger rests on it
      // The next timer is set only after this piece, so one at most is waiting and `_series` holds
      // the one to cancel. The count falls 4, 3, 2, 1, and at 0 the guard above ends it.
      this.craftSeries(recipe, material, times - 1);
    }, SERIES_PAUSE);
  },
});
