/*
 * Builds the markup of the character window and binds its clicks: gear around a turning figure,
 * vital values and attributes, the bag grid and a card for the selected stack. htmlInventory
 * returns a string, and bindInventory then looks up its controls in the panel made from it.
 * Handlers call the game and mostly redraw the panel afterwards, so what must outlive a redraw is
 * kept apart: the selection on the feature, the last tap and the bags already listening in module
 * variables. The selection is remembered as a stack object as well as an index, because the bag
 * can be reordered between two draws.
 */
import { colorHex, decimal, escapeHtml } from "../../../base/text";
import { GAIN } from "../../../base/text-colors";
import { BAG_SLOTS, GEAR_TYPES, ITEMS, itemName, itemTier, STAT_LABEL, TIERS } from "../../../data";
import type { GearSlot, ItemPiece, ItemStack, StatKey } from "../../../data/types";
import { heroOpts } from "../../../game/rules/appearance";
import { mapSpot } from "../../../game/rules/treasure";
import type { Game } from "../../../game/types";
import { regionAt } from "../../../world/terrain/frames";
import { onClick, query } from "../../dom";
import { hudFeature } from "../../hud/feature";
import { writeText } from "../../hud/writer";
import { ITEM_ICONS, SLOT_ICONS } from "../../icons/item-kinds";
import { type ControlData, data, onData } from "../../markup";
import { type CardReader, ITEM_ACTIONS, isWorn, itemFacts, sellText } from "./item-card";

/**
 * Shown as title and caption of an empty slot; a worn item puts its own name there instead.
 */
const SLOT_NAMES: Readonly<Record<GearSlot, string>> = {
  weapon: "Arma",
  shield: "Escudo",
  helm: "Elmo",
  chest: "Peitoral",
  hands: "Mãos",
  legs: "Pernas",
  feet: "Pés",
  ring: "Anel",
  neck: "Colar",
  back: "Costas",
};
/**
 * Together with RIGHT this places the ten gear slots, each once; a slot in neither column could
 * not be seen or emptied here.
 */
const LEFT: readonly GearSlot[] = ["helm", "neck", "chest", "legs", "feet"];
const RIGHT: readonly GearSlot[] = ["weapon", "shield", "hands", "ring", "back"];

const STATS: readonly (readonly [StatKey, string])[] = [
  ["str", "FOR"],
  ["dex", "DES"],
  ["int", "INT"],
];

const HINT =
  "Toque num item para ver detalhes · arraste um item para outra casa da mochila para mudar a ordem · arraste armas e armaduras até o personagem para equipar.";

/** A second tap at the same place within this time, ms, means the same item, though its card may now lie there. */
const DOUBLE_TAP = 400;
/** Where (px) and when (ms of the event clock) a bag slot was tapped last. */
const lastTap = { x: 0, y: 0, time: Number.NEGATIVE_INFINITY };

/**
 * Drops false, undefined and empty names, so conditions can be written in place: "islot", false,
 * "sel" gives "islot sel".
 */
const classes = (...names: (string | false | undefined)[]): string => names.filter(Boolean).join(" ");

/** The slot that an item is worn in, if it can be worn. */
export const gearSlotOf = (id: string): GearSlot | null => {
  // The cast proves nothing yet; the check against GEAR_TYPES below decides, so a potion or an
  // unknown id ends as null.
  const type = ITEMS[id]?.type as GearSlot | undefined;
  return type && GEAR_TYPES.includes(type) ? type : null;
};

/**
 * Narrows the game to what the card may ask. The name is read once when the reader is made, the
 * rest at each call.
 */
export const cardReader = (game: Game): CardReader => ({
  name: game.state.name,
  skill: (id) => game.skill(id),
  stat: (key) => game.stat(key),
  // A skill without a personal cap counts as capped at 100.
  cap: (skill) => game.state.skillMax[skill] ?? 100,
  knows: (spell) => game.knows(spell),
  bookTier: () => game.bookTier(),
});

/** Whether a deciphered map has ground to show: some of its lands have no map yet. */
function isCharted({ world }: Game, stack: ItemStack): boolean {
  const spot = mapSpot(stack);
  // A spot for which regionAt finds nothing passes at once; only a spot inside a region depends on
  // the world having a map for it.
  return !!spot && (!regionAt(spot.x) || !!world.mapFor(spot.x));
}

/**
 * Only the current value is rounded: 49.6 of 80 reads "50/80".
 */
const share = (value: number, most: number): string => `${Math.round(value)}/${most}`;
/**
 * Cuts to one decimal instead of rounding, with a decimal comma: 12.39 gives "12,3" and 40 gives
 * "40".
 */
const shorten = (n: number): string => String(Math.floor(n * 10) / 10).replace(".", ",");

/** Bags that hear taps already: a patched panel is bound again and again. */
const listening = new WeakSet<Element>();

/** The character sheet: what he wears, what he is and what he carries. */
export const inventoryPanelOps = hudFeature({
  /** Selected bag index, −1 for none. */
  selInv: -1,
  /** The stack that was selected, and the index it was last seen at: the selection follows it through the bag. */
  _selStack: null as ItemStack | null,
  _selAt: -1,

  htmlInventory(): string {
    const { game } = this;
    if (!game) return "";
    const { inv, equip, gold } = game.state;
    // Must come before the grid is built: it corrects selInv, which bagSlotHtml compares with each
    // index to mark the selected slot.
    const selected = this.followSelection();
    const column = (slots: readonly GearSlot[]): string =>
      `<div class="ecol">${slots.map((slot) => this.equipSlotHtml(slot, equip[slot])).join("")}</div>`;
    // An overfull bag gets more cells than BAG_SLOTS, so that no stack is hidden; a smaller one is
    // filled up with empty cells, which carry no index and so take no taps.
    const count = Math.max(BAG_SLOTS, inv.length);
    const grid = Array.from({ length: count }, (_, i) => {
      const stack = inv[i];
      return stack ? this.bagSlotHtml(stack, i) : `<div class="islot empty"></div>`;
    });
    const full = inv.length > BAG_SLOTS;
    return (
      `<div class="doll">${column(LEFT)}<div class="dollview"><div class="dollhint">⟲ arraste para girar</div></div>${column(RIGHT)}</div>` +
      `<div class="vitals">${this.statsHtml(game)}</div>` +
      `<div class="bag"><div class="baghead"><b>Mochila</b><span${full ? ` class="no"` : ""}>${inv.length}/${BAG_SLOTS}</span>` +
      `<span class="gold">${gold} ouro</span><button type="button" class="btn" title="Junta pilhas iguais e ordena por tipo e tier"${data("act", "sortinv")}>Organizar</button></div>` +
      `<div class="grid">${grid.join("")}</div>` +
      `${selected ? this.itemCardHtml(selected) : `<p class="hint">${HINT}</p>`}</div>`
    );
  },

  equipSlotHtml(slot: GearSlot, piece: ItemPiece | null | undefined): string {
    // Stays null or undefined for an empty slot; the fallback to false below turns that into a
    // value that classes accepts and drops.
    const look = piece && classes(isWorn(piece) && "worn", piece.exc && "exc", "full", `t${itemTier(piece)}`);
    const name = piece ? escapeHtml(itemName(piece)) : SLOT_NAMES[slot];
    const picture = piece
      ? this.icon(piece) + this.tierTag(piece)
      : `<span class="ph">${ITEM_ICONS[SLOT_ICONS[slot]]}</span>`;
    return `<div class="${classes("eslot", look || false)}"${data("eq", slot)} title="${name}">${picture}<small>${name}</small></div>`;
  },

  statsHtml(game: Game): string {
    const { hp, mana, kills = 0 } = game.state;
    const [least, most] = game.dmgRange();
    const weight = game.weight();
    const limit = game.maxWeight();
    // Colours the text and the bar. The bar's width is capped separately: 150 kg with a limit of
    // 120 would be 125% and is drawn as 100%.
    const over = game.overweight() > 0;
    // An empty title yields the empty string itself, so the row then gets no title attribute.
    const row = (name: string, value: string | number, title = ""): string =>
      `<div${title && ` title="${escapeHtml(title)}"`}><span>${name}</span><b>${value}</b></div>`;
    const stats = STATS.map(([stat, short]) => row(short, Math.floor(game.stat(stat)), this.statDetail(stat)));
    const pack = game.packNow ? ` (+${game.packNow} búfalo)` : "";
    // Vida and Mana must stay the first two rows, because drawVitals finds them by position.
    return (
      row("Vida", share(hp, game.maxHp)) +
      row("Mana", share(mana, game.maxMana)) +
      row("Dano", `${Math.round(least)}–${Math.round(most)}`) +
      row("Armadura", Math.round(game.armor())) +
      stats.join("") +
      row("Abates", kills) +
      `<p class="${classes("weight", over && "no")}">Peso ${shorten(weight)} / ${Math.round(limit)} kg${pack}` +
      `<i class="${classes("wbar", over && "over")}"><i style="width:${Math.min(100, (weight / limit) * 100).toFixed(0)}%"></i></i></p>` +
      `<p class="muted small">Golpe a cada ${decimal(game.swingDelay(), 2)} s · ${escapeHtml(game.title())}</p>`
    );
  },

  /** Health and mana go on changing, and on a phone this window hides their bars. */
  drawVitals({ state, maxHp, maxMana }: Game): void {
    // Takes the first two values of the vitals block; if the panel shows none, both are undefined
    // and nothing is written.
    const [hp, mana] = this.panel.querySelectorAll<HTMLElement>(".vitals b");
    if (hp) writeText(hp, share(state.hp, maxHp));
    if (mana) writeText(mana, share(state.mana, maxMana));
  },

  bagSlotHtml(stack: ItemStack, index: number): string {
    const name = classes(
      "islot",
      isWorn(stack) && "worn",
      index === this.selInv && "sel",
      stack.exc && "exc",
      ITEMS[stack.id]?.rare && "rare",
      `t${itemTier(stack)}`,
    );
    const count = stack.qty > 1 ? `<b class="qty">${stack.qty}</b>` : "";
    // The index stored here is the stack's place at drawing time, so the panel has to be drawn
    // again after the bag changes order.
    return `<div class="${name}"${data("i", index)} title="${escapeHtml(itemName(stack))}">${this.icon(stack)}${this.tierTag(stack)}${count}</div>`;
  },

  itemCardHtml(stack: ItemStack): string {
    const { game } = this;
    const item = ITEMS[stack.id];
    if (!game) return "";
    const tier = itemTier(stack);
    // Tier 1 keeps the normal text colour; a higher tier without an entry in TIERS falls back to
    // white.
    const color = tier > 1 ? ` style="color:${colorHex(TIERS[tier]?.color ?? 0xffffff)}"` : "";
    const name = classes("iname", item?.rare ? "rare" : stack.exc && "exc");
    // Types that ITEM_ACTIONS leaves out get no use button, while details and discard are offered
    // for every stack.
    const action = item && ITEM_ACTIONS[item.type];
    // Some labels depend on the stack: a treasure map reads "Decifrar" until mapSpot finds its
    // spot, then "Onde fica?".
    const label = typeof action?.label === "function" ? action.label(stack) : action?.label;
    const button = (act: ControlData["act"], text: string, look: string): string =>
      `<button type="button" class="btn ${look}"${data("act", act)}>${text}</button>`;
    // The details button packs id and material into one argument, such as
    // it:espada_longa:valorita; without a material the last part is left out.
    return (
      `<div class="icard"><div class="ihead"><div class="ipic t${tier}">${this.icon(stack, "bigicon")}</div><div><div class="${name}"${color}>${escapeHtml(itemName(stack))}${stack.qty > 1 ? ` x${stack.qty}` : ""}</div>` +
      `<div class="ifacts">${itemFacts(stack, cardReader(game)).join(" · ") || "Material"}</div><div class="muted small">${sellText(stack)}</div></div></div>` +
      `${isCharted(game, stack) ? `<canvas class="tpreview" width="160" height="110"></canvas>` : ""}` +
      `<div class="btns">${action ? button("use", label ?? "", "main") : ""}${item?.type === "scroll" ? button("castscroll", "Conjurar", "") : ""}` +
      `<button type="button" class="btn"${data("ajopen", `it:${stack.id}${stack.mat ? `:${stack.mat}` : ""}`)} ` +
      `title="Onde conseguir e para que serve (ou segure o item)">? Detalhes</button>${button("drop", "Descartar", "danger")}</div></div>`
    );
  },

  /** Where an attribute comes from: "Força 45 = 40 base + 5 itens + 0 GM + 0 efeito". */
  statDetail(stat: StatKey): string {
    const parts = this.game?.statParts(stat);
    if (!parts) return "";
    // The bracketed notes appear only when a limit bites. If 12 points from items count as 10, it
    // reads "10 itens (de 12)"; if base 90, items 20 and GM 10 exceed a perm of 100, "(teto 100)"
    // follows.
    const { base, items, itemsRaw, gm, perm, buff, debuff, pen, total } = parts;
    return (
      `${STAT_LABEL[stat]} ${Math.floor(total)} = ${shorten(base)} base + ${items} itens` +
      `${itemsRaw > items ? ` (de ${itemsRaw})` : ""} + ${gm} GM${base + items + gm > perm ? ` (teto ${perm})` : ""}` +
      ` + ${buff} efeito${debuff ? ` − ${Math.abs(debuff)} maldição` : ""}${pen ? ` − ${Math.abs(pen)} armadura` : ""}`
    );
  },

  /** The selected stack, wherever the bag has moved it. Scripts may set `selInv` to choose another. */
  followSelection(): ItemStack | null {
    const inv = this.game?.state.inv ?? [];
    // An index that differs from the one last seen was set from outside, so it wins and its stack
    // is remembered. Otherwise the stack wins and its index is looked up again: a stack moved from
    // 5 to 2 makes selInv 2.
    if (this.selInv !== this._selAt) this._selStack = inv[this.selInv] ?? null;
    else if (this._selStack) this.selInv = inv.indexOf(this._selStack);
    if (!this._selStack) this.selInv = -1;
    this._selAt = this.selInv;
    // The index decides, because _selStack may still hold a stack that has left the bag, for which
    // indexOf gave −1.
    return this.selInv < 0 ? null : this._selStack;
  },

  bindInventory(panel: HTMLElement): void {
    const { game } = this;
    const view = query(".dollview", panel);
    // Without a game htmlInventory returned an empty string, so there is no figure and nothing to
    // bind.
    if (!game || !view) return;
    this.uiR?.attach(view, game.state, heroOpts);
    // Place and time are kept for catchSecondTap, which judges the next click by them.
    onData(panel, "i", (index, event) => {
      lastTap.x = event.clientX;
      lastTap.y = event.clientY;
      lastTap.time = event.timeStamp;
      this.tapBagSlot(Number(index));
    });
    const bag = query(".bag", panel);
    // Each bind would add a fresh closure, which the browser cannot recognise as a duplicate, so
    // the set lets each bag element get one listener. It listens in the capture phase to run
    // before handlers deeper in the bag and to be able to stop the click.
    if (bag && !listening.has(bag)) {
      listening.add(bag);
      bag.addEventListener("click", (event) => this.catchSecondTap(event), true);
    }
    onData(panel, "eq", (slot) => {
      // A click that comes while justDragged is set belongs to a drag and must not take the item
      // off.
      if (this.justDragged) return;
      game.unequip(slot);
      this.redrawHero();
    });
    // The selection is resolved at the click, not at binding. This also refreshes selInv, so the
    // actions below may use it as the stack's present index.
    const onAct = (act: ControlData["act"], action: (stack: ItemStack | null) => void): void =>
      onClick(panel, `[data-act=${act}]`, () => action(this.followSelection()));
    onAct("sortinv", () => {
      const changed = game.sortInv();
      this.selInv = -1;
      this.log(changed ? "Mochila organizada." : "A mochila já está organizada.", GAIN);
      this.renderPanel();
    });
    onAct("use", (stack) => {
      if (!stack) return;
      // Read before the selection is cleared, or useItem would get −1.
      const index = this.selInv;
      this.selInv = -1;
      game.useItem(index);
      this.redrawHero();
      this.renderPanel();
    });
    onAct("castscroll", (stack) => {
      if (stack) game.castScroll(this.selInv);
      this.closePanel();
    });
    onAct("drop", (stack) => {
      if (!stack || !confirm("Descartar este item?")) return;
      // Looked up by identity after the answer; −1 means that the stack is no longer in the bag,
      // and then nothing is dropped.
      const index = game.state.inv.indexOf(stack);
      this.selInv = -1;
      if (index >= 0) game.dropItem(index);
      this.renderPanel();
    });
    // The canvas exists only when isCharted held, and its picture cannot be part of the markup
    // string, so it is drawn here.
    const preview = query<HTMLCanvasElement>(".tpreview", panel);
    const selected = this.followSelection();
    if (preview && selected) this.drawTreasurePreview(preview, selected);
  },

  /** The second of two quick taps means the item that the first one chose, whatever came to lie under the finger. */
  catchSecondTap(event: MouseEvent): void {
    // Taps at (100, 200) and (106, 208) are 10 px apart and still count as one place.
    const near = Math.hypot(event.clientX - lastTap.x, event.clientY - lastTap.y) < 12;
    const scripted = event.detail === 0; // such a click names its element, not a place
    if (this.selInv < 0 || scripted || !near || event.timeStamp - lastTap.time > DOUBLE_TAP) return;
    // Keeps the slot now under the finger from taking the click as its own.
    event.stopPropagation();
    // Forgetting the tap keeps a third quick one from being paired with it again.
    lastTap.time = Number.NEGATIVE_INFINITY;
    this.tapBagSlot(this.selInv);
  },

  tapBagSlot(index: number): void {
    const { game } = this;
    const stack = game?.state.inv[index];
    if (!game || !stack || this.justDragged) return;
    // Must be compared before selInv is overwritten on the next line. The first tap selects; a
    // second on the same index uses the item if its action has tap, and otherwise leaves it
    // selected.
    const again = index === this.selInv;
    this.selInv = index;
    // An unknown item is treated as a key, which has no action, so tapping it again does nothing
    // more.
    if (again && ITEM_ACTIONS[ITEMS[stack.id]?.type ?? "key"]?.tap) {
      this.selInv = -1;
      game.useItem(index);
    }
    this.renderPanel();
  },

  /** Shows changed equipment on the turning character. */
  redrawHero(): void {
    if (this.game) this.uiR?.setHero(this.game.state);
  },
});
