/*
 * Draws a vendor's panel with its tabs for buying, selling and repairs, and ties its buttons to
 * the game. `htmlVendor` picks the tab and leaves the body to one of three methods; `bindVendor`
 * then attaches the handlers to that markup. Both read the vendor's id from `panelArg`, and
 * `vendTab` keeps the chosen tab between drawings. Rows carry keys or bag indexes in data
 * attributes, which the handlers get back as strings.
 */
import { roundHalfUp } from "../../../base/numbers";
import { brief, escapeHtml } from "../../../base/text";
import { BULK, FARM, ITEMS, itemName, itemTier, SPELLS, spellTier, VENDORS } from "../../../data";
import { o } from "../../../data/grammar";
import { nameOfCreature } from "../../../data/names";
import type { ItemStack, ItemType, VendorDef } from "../../../data/types";
import { marked, tierColor } from "../../help/lines";
import { hudFeature } from "../../hud/feature";
import { ICONS, type IconKey } from "../../icons/icon-set";
import { type ControlData, data, onData } from "../../markup";
import { shownStacks } from "./shown-goods";
import { repairFactor } from "./worn-gear";

type Tab = readonly [label: string, icon: IconKey];

/**
 * Labels by group key. The order here does not set the order of the tabs, which follows the
 * vendor's goods.
 */
const GROUPS: { readonly [key: string]: Tab | undefined } = {
  pet: ["Montarias", "paw"],
  farm: ["Filhotes", "paw"],
  wpn: ["Armas", "sword"],
  arm: ["Armaduras", "chestI"],
  tool: ["Ferramentas", "pick"],
  reg: ["Reagentes", "leaf"],
  cons: ["Consumíveis", "potion"],
  mat: ["Materiais", "bag"],
  book: ["Grimórios", "book"],
  deed: ["Escrituras", "map"],
  seed: ["Sementes", "leaf"],
  out: ["Outros", "star"],
  p1: ["Perg. 1º–2º", "scroll"],
  p2: ["Perg. 3º–4º", "scroll"],
  p3: ["Perg. 5º–6º", "scroll"],
  p4: ["Perg. 7º", "scroll"],
  p5: ["Perg. 8º", "scroll"],
};

/**
 * Only the types that decide a group by themselves. A type without an entry goes to "out".
 */
const GROUP_OF_TYPE: { readonly [type in ItemType]?: string } = {
  weapon: "wpn",
  shield: "arm",
  helm: "arm",
  chest: "arm",
  reagent: "reg",
  potion: "cons",
  food: "cons",
  bandage: "cons",
  resource: "mat",
  ammo: "mat",
  book: "book",
  deed: "deed",
  seed: "seed",
};

/** The group of an item for sale, a key of `GROUPS`. */
export function goodsGroup(id: string): string {
  const item = ITEMS[id];
  if (!item) return "out";
  // A scroll without a known spell counts as first circle. The keys made here must exist in
  // `GROUPS`, or the tab would read "Outros".
  if (item.type === "scroll") return `p${spellTier(SPELLS[item.spell ?? ""]?.c ?? 1)}`;
  // Tools are told apart before the type is looked up, so a tool that is also of type "weapon"
  // lies with the tools, not the weapons.
  if (item.tool) return item.tool === "magia" ? "book" : "tool";
  if (item.torch) return "tool";
  return GROUP_OF_TYPE[item.type] ?? "out";
}

/**
 * A Map keeps the order of insertion, and so the tabs do: mounts, farm animals, then the stock's
 * groups as each first turns up. A group without stock gets no entry and thus no tab.
 */
function goodsGroups({ pets, farm, stock }: VendorDef): Map<string, string[]> {
  const groups = new Map<string, string[]>();
  if (pets) groups.set("pet", Object.keys(pets));
  if (farm) groups.set("farm", Object.keys(farm));
  for (const id of stock) {
    const key = goodsGroup(id);
    groups.set(key, [...(groups.get(key) ?? []), id]);
  }
  return groups;
}

const FARM_HINT = "Filhotes para o curral da sua ilha: não seguem você e só saem da mochila no curral.";

/** What a vendor sells, buys and mends. */
export const vendorPanelOps = hudFeature({
  vendTab: null as string | null,

  htmlVendor(): string {
    const { game } = this;
    const id = String(this.panelArg ?? "");
    const vendor = VENDORS[id];
    if (!game) return "";
    if (!vendor) return `<p class="cnote">Ninguém negocia aqui.</p>`;
    const smith = repairFactor(id);
    // "rep" may be left over from a smith visited before. Here it falls back to buying, but
    // `vendTab` itself stays as it was.
    const tab = this.vendTab === "rep" && smith === null ? "buy" : (this.vendTab ?? "buy");
    const button = (key: string, label: string, icon: IconKey): string =>
      `<button type="button" class="${key === tab ? "on" : ""}"${data("vtab", key)}><i class="ti">${ICONS[icon]}</i>${label}</button>`;
    const { gold } = game.state;
    const body =
      tab === "sell"
        ? this.sellHtml(id)
        : tab === "rep" && smith !== null
          ? this.smithHtml(id, smith)
          : this.goodsHtml(id, vendor);
    return (
      `<div class="vtop"><div class="vtabs">${button("buy", "Comprar", "coins")}${button("sell", "Vender", "bag")}` +
      `${smith === null ? "" : button("rep", "Reparar", "hammer")}</div>` +
      `<span><b class="gold">${gold} ouro</b> · peso ${Math.round(game.weight())}/${Math.round(game.maxWeight())} kg</span></div>${body}`
    );
  },

  goodsHtml(id: string, vendor: VendorDef): string {
    const { game } = this;
    if (!game) return "";
    const groups = goodsGroups(vendor);
    const tabs = [...groups.keys()].map((key) => {
      const [label, icon] = GROUPS[key] ?? ["Outros", "star"];
      return [key, label, ICONS[icon]] as const;
    });
    // With no groups at all the key is "", which finds no rows below, and the list is simply
    // empty.
    const tab = this.subTab(tabs) ?? "";
    // Gold equal to the price is enough: at a price of 50 the button is disabled with 49 and works
    // with 50.
    const row = (what: string, price: number, control: string): string =>
      `<div class="vrow good">${what}` +
      `<button type="button" class="btn main"${control}${game.state.gold < price ? " disabled" : ""}>Comprar</button></div>`;
    // `name` and `more` go in as markup, because they may hold marks such as the one for a known
    // spell. Callers must escape plain text first.
    const words = (name: string, price: number, more = ""): string =>
      `<b>${name}</b><small><span class="gold">${price} ouro</span>${more && ` · ${more}`}</small>`;
    const animal = (type: string): string => escapeHtml(nameOfCreature(type));

    const rows = (groups.get(tab) ?? []).map((key) => {
      const beast = (name: string, price: number, control: string): string =>
        row(`${this.petIcon(key)}<span>${words(name, price)}</span>`, price, control);
      // `o` gives "domad" its ending to agree with the creature's name, so it gets the plain name,
      // not the escaped one.
      if (tab === "pet")
        return beast(`${animal(key)} domad${o(nameOfCreature(key))}`, vendor.pets?.[key] ?? 0, data("buypet", key));
      if (tab === "farm") {
        const name = `${escapeHtml(FARM[key]?.filhote ?? "Filhote")} (${animal(key).toLowerCase()})`;
        return beast(name, vendor.farm?.[key] ?? 0, data("buyfarm", key));
      }
      const item = ITEMS[key];
      const known = item?.spell && game.knows(item.spell) ? marked("ok", " ✓ no grimório") : "";
      // Only lots of more than one are told: a `BULK` of 20 reads "20x " before the name, and 1 or
      // no entry adds nothing.
      const lot = (BULK[key] ?? 1) > 1 ? `${BULK[key]}x ` : "";
      const price = game.buyPrice(key, id);
      const told = words(lot + escapeHtml(item?.name ?? key) + known, price, escapeHtml(this.mainFact({ id: key })));
      return row(this.thingHtml({ id: key }, told), price, data("buy", key));
    });
    return (
      (tabs.length > 1 ? this.tabsHtml(tabs, tab) : "") +
      (tab === "farm" ? `<p class="hint">${FARM_HINT}</p>` : "") +
      `<div class="rows">${rows.join("")}</div>`
    );
  },

  sellHtml(id: string): string {
    const { game } = this;
    if (!game) return "";
    // The same grouping as on the buying side, so torches count as tools here too, while what has
    // the tool "magia" does not.
    const isTool = ({ id }: ItemStack): boolean => goodsGroup(id) === "tool";
    const { inv } = game.state;
    // What one works with comes last: nobody sells his pickaxe by mistake.
    const rows = [...inv.filter((stack) => !isTool(stack)), ...inv.filter(isTool)].map((stack) => {
      if (ITEMS[stack.id]?.nosell) return "";
      // The place in the bag, not in this reordered list. With a pickaxe at 0 and leather at 1,
      // the leather's row comes first but carries 1. `bindVendor` looks these numbers up in a copy
      // of the bag.
      const i = inv.indexOf(stack);
      const price = roundHalfUp(game.sellUnitAt(stack, id));
      const many = stack.qty > 1;
      const name = `<b${tierColor(itemTier(stack))}>${escapeHtml(itemName(stack))}${many ? ` x${stack.qty}` : ""}</b>`;
      const more = `${stack.exc ? marked("gold", " ★") : ""}<small class="gold">${price} ouro</small>`;
      const control = (name: keyof ControlData, label: string): string =>
        `<button type="button" class="btn"${data(name, i)}>${label}</button>`;
      // "Tudo" sells the whole stack, so a single piece gets only "Vender".
      return `<div class="vrow good">${this.thingHtml(stack, name + more)}${many ? control("sellall", "Tudo") : ""}${control("sell", "Vender")}</div>`;
    });
    return `<div class="rows">${rows.join("") || `<p class="cnote">Mochila vazia.</p>`}</div>`;
  },

  smithHtml(id: string, factor: number): string {
    // Without a station `damaged` returns all worn-out gear, equipped pieces first. The factor
    // makes each row show a price instead of a chance.
    const rows = this.damaged().map((piece) => this.wornRowHtml(piece, factor));
    const terms = VENDORS[id]?.repair
      ? `Reparo no posto: sempre acerta, custa ${brief(factor, 2)}× o preço da vila`
      : "A ferreira sempre acerta, mas cobra,";
    return (
      `<p class="hint">${terms} e o item perde 1 de durabilidade máxima.</p>` +
      `<div class="rows">${rows.join("") || `<p class="cnote">Nada gasto para reparar.</p>`}</div>`
    );
  },

  // Must run on the markup just drawn: the bag is remembered here, and the indexes in the rows are
  // only right for that same bag.
  bindVendor(panel: HTMLElement): void {
    const { game } = this;
    const id = String(this.panelArg ?? "");
    const vendor = VENDORS[id];
    if (!game || !vendor) return;
    onData(panel, "vtab", (tab) => {
      this.vendTab = tab;
      this.freshPanel();
    });
    onData(panel, "buy", (item) => this.panelAction(() => game.buy(item, id)));
    // The price of a mount is handed over from the vendor's own table, whereas `buy` and `buyFarm`
    // get the vendor's id.
    onData(panel, "buypet", (type) => this.panelAction(() => game.buyPet(type, vendor.pets?.[type] ?? 0)));
    onData(panel, "buyfarm", (type) => this.panelAction(() => game.buyFarm(type, id)));
    const placeOf = shownStacks(() => game.state.inv);
    const sell = (whole: boolean) => (index: string) => {
      // The index is turned into the present place at the tap. If the stack has gone, the action
      // still runs through `panelAction` but sells nothing.
      const at = placeOf(index);
      this.panelAction(() => {
        if (at >= 0) game.sell(at, whole, id);
      });
    };
    onData(panel, "sell", sell(false));
    onData(panel, "sellall", sell(true));
    const factor = repairFactor(id);
    // The factor and name drawn from the vendor go along to `repairItem`; whoever does not repair
    // gets no such handlers.
    if (factor !== null) this.bindRepairs(panel, { factor, name: vendor.repair ? vendor.name : "A Ferreira Bruna" });
  },
});
