/*
 * Maps each panel mode to what the modal window needs: a title, body markup, a function that binds
 * the body, and rules for refreshing and closing. Most rows only forward to hud methods kept with
 * their subject, so the table holds little logic beyond the titles. The markup comes first and
 * `bind` then works on the element that contains it. Titles and subjects receive the panel's
 * argument directly, while `html` gets only the hud and reads `panelArg` when it needs one. The
 * helpers above the table turn that argument into a number, a key or the object it refers to.
 */
import { escapeHtml } from "../../base/text";
import { STATIONS, VENDORS } from "../../data";
import { travelPanelTitle } from "../../data/caravan-fare";
import { CONSIGN } from "../../data/consignment";
import { CHAINS } from "../../game/rules/aims/stories";
import { masmorraByKey } from "../../world/terrain/dungeons/levels";
import type { Hud } from "../hud/hud";
import type { IconKey } from "../icons/icon-set";
import { HOTBAR_KEYS } from "../input/key-map";
import type { PanelArg, PanelMode } from "../types";

/**
 * One panel of the modal window. A new panel has its operations in a file of its subject's folder, named in the
 * `sets.ts` there; its look in `styles/panels/`, named in `styles/main.css`; and its row in the table below.
 */
export interface PanelDef {
  /** Markup: names from outside come escaped. */
  title: string | ((hud: Hud, arg: PanelArg | undefined) => string);
  icon?: IconKey;
  sound?: "bag" | "page";
  /** Body markup. Without it the window says that the panel is not there yet. */
  html?: (hud: Hud) => string;
  /** Brings the freshly written body to life. */
  bind?: (hud: Hud, panel: HTMLElement) => void;
  /** True when a change touches little of a large panel: then only that is written. `bind` must bear to be called again. */
  patched?: true;
  /** False when the panel must not be rebuilt under the player's hands. */
  refreshable?: false;
  /** What the panel is about; it closes when that is gone. */
  subject?: (hud: Hud, arg: PanelArg | undefined) => unknown;
}

/**
 * A missing argument becomes 0, the first site or slot. Text that is no number would give NaN, so
 * this suits numeric arguments only.
 */
const number = (arg: PanelArg | undefined): number => Number(arg ?? 0);
/**
 * A missing argument becomes an empty key, which lets the lookups below fall back to their general
 * titles instead of failing.
 */
const key = (arg: PanelArg | undefined): string => String(arg ?? "");

/**
 * Name and tag are escaped one by one because the title is markup. Without a company the general
 * word stands alone.
 */
function companyTitle({ game }: Hud): string {
  const company = game?.company;
  return company ? `Companhia ${escapeHtml(company.name)} [${escapeHtml(company.tag)}]` : "Companhia";
}

/**
 * Escapes the joined text once; an unknown vendor still gets a usable title.
 */
function vendorTitle(_: Hud, arg: PanelArg | undefined): string {
  const vendor = VENDORS[key(arg)];
  return vendor ? escapeHtml(`${vendor.name} — ${vendor.desc}`) : "Mercador";
}

/**
 * Tries the argument as it came and then as a number, because a map does not treat "12" and 12 as
 * the same key. The check for undefined comes first, so a panel without an argument has no player.
 * The result also serves as the subject of `gift`, which therefore closes when the player is no
 * longer found.
 */
const otherPlayer = ({ game }: Hud, arg: PanelArg | undefined) =>
  arg === undefined ? undefined : (game?.remotes.get(arg) ?? game?.remotes.get(Number(arg)));

/**
 * Empty once the trade is gone, so the title can still be written at that moment.
 */
const tradePartner = ({ game }: Hud): string => game?.trade?.name ?? "";

/**
 * Compares strictly and converts nothing: the argument must have the same type as the id, and "7"
 * does not find 7. As the subject of `loot`, an undefined result closes the window.
 */
export const corpseOf = ({ game }: Hud, arg: PanelArg | undefined) => game?.corpses.find(({ id }) => id === arg);

/** A chest is no body. */
function lootTitle(hud: Hud, arg: PanelArg | undefined): string {
  // May be undefined when the body has gone. The optional chaining lets the title be built even
  // then, with the body prefix.
  const corpse = corpseOf(hud, arg);
  return (corpse?.type === "chest" ? "" : "Corpo de ") + escapeHtml(corpse?.name);
}

/**
 * The `Record` type demands a row for each `PanelMode`, so a new mode without one fails to
 * compile. The hud methods are wrapped in functions and run only when a panel is used, not when
 * this table is created.
 */
export const PANEL_MODES: Readonly<Record<PanelMode, PanelDef>> = {
  inv: {
    title: "Personagem",
    icon: "bag",
    sound: "bag",
    html: (hud) => hud.htmlInventory(),
    bind: (hud, panel) => hud.bindInventory(panel),
    patched: true,
  },
  skills: {
    title: "Habilidades",
    icon: "scroll",
    sound: "page",
    html: (hud) => hud.htmlSkills(),
    bind: (hud, panel) => hud.bindSkills(panel),
  },
  craft: {
    // The argument is a station's key; one that `STATIONS` does not know, or none, gives the
    // general title.
    title: (_, arg) => STATIONS[key(arg)]?.name ?? "Criação",
    icon: "anvil",
    sound: "page",
    html: (hud) => hud.htmlCraft(),
    bind: (hud, panel) => hud.bindCraft(panel),
  },
  vendor: {
    title: vendorTitle,
    icon: "coins",
    sound: "bag",
    html: (hud) => hud.htmlVendor(),
    bind: (hud, panel) => hud.bindVendor(panel),
  },
  book: {
    title: "Grimório",
    icon: "book",
    sound: "page",
    html: (hud) => hud.htmlBook(),
    bind: (hud, panel) => hud.bindBook(panel),
  },
  pets: {
    title: "Animais e seguidores",
    icon: "paw",
    sound: "bag",
    html: (hud) => hud.htmlPets(),
    bind: (hud, panel) => hud.bindPets(panel),
  },
  quests: {
    title: "Intendente Maura — Contratos da Vila",
    icon: "scroll",
    sound: "page",
    html: (hud) => hud.htmlQuests(),
    bind: (hud, panel) => hud.bindQuests(panel),
  },
  trade: {
    title: (hud) => `Troca com ${escapeHtml(tradePartner(hud))}`,
    icon: "hand",
    // The trade object itself is the subject: as soon as the game has none, the window closes.
    subject: ({ game }) => game?.trade,
    html: (hud) => hud.htmlTrade(),
    bind: (hud, panel) => hud.bindTrade(panel),
  },
  gift: {
    title: (hud, arg) => `Enviar para ${escapeHtml(otherPlayer(hud, arg)?.name)}`,
    icon: "hand",
    subject: otherPlayer,
    html: (hud) => hud.htmlGift(),
    bind: (hud, panel) => hud.bindGift(panel),
  },
  loot: {
    title: lootTitle,
    icon: "bag",
    sound: "bag",
    subject: corpseOf,
    html: (hud) => hud.htmlLoot(),
    bind: (hud, panel) => hud.bindLoot(panel),
  },
  bank: {
    // One panel serves two stores. The argument "house" names the island's chest and any other
    // value the bank; the body and the binding are the same hud methods for both.
    title: (_, arg) => (arg === "house" ? "Baú seguro da sua ilha" : "Banco de Aurora — cofre pessoal"),
    icon: "coins",
    sound: "bag",
    html: (hud) => hud.htmlBank(),
    bind: (hud, panel) => hud.bindBank(panel),
  },
  barco: {
    // `barcoTitle` answers in plain text, so it is escaped at this point, where it becomes markup.
    title: (hud, arg) => escapeHtml(hud.barcoTitle(key(arg))),
    icon: "map",
    // `html` is not given the argument, so the place is read from `panelArg`. That must already
    // hold the new value when the body is written, or title and body would speak of different
    // places.
    html: (hud) => hud.htmlBarco(key(hud.panelArg)),
    bind: (hud, panel) => hud.bindBarco(panel),
  },
  ilha: {
    title: ({ game }) => `Ilha de ${escapeHtml(game?.state.name)} — Obra`,
    icon: "scroll",
    html: (hud) => hud.htmlIlha(),
    bind: (hud, panel) => hud.bindIlha(panel),
  },
  cova: {
    title: "Plantação — cova",
    icon: "leaf",
    html: (hud) => hud.htmlCova(),
    bind: (hud, panel) => hud.bindCova(panel),
  },
  curral: {
    // Sites are counted from 0 and shown from 1: argument "0" gives "Curral 1". The body of the
    // panel numbers them the same way.
    title: (_, arg) => `Curral ${number(arg) + 1}`,
    icon: "paw",
    html: (hud) => hud.htmlCurral(),
    bind: (hud, panel) => hud.bindCurral(panel),
  },
  lote: {
    title: (_, arg) => `Lote de estação ${number(arg) + 1}`,
    icon: "hammer",
    html: (hud) => hud.htmlLote(),
    bind: (hud, panel) => hud.bindLote(panel),
  },
  hotbar: {
    // Shows the label of the slot's key. A slot without one falls back to its position counted
    // from 1, so index 3 reads as 4.
    title: (_, arg) => `Atalho ${HOTBAR_KEYS[number(arg)] ?? number(arg) + 1}: escolha uma ação`,
    icon: "star",
    html: (hud) => hud.htmlHotbarPick(),
    bind: (hud, panel) => hud.bindHotbarPick(panel),
  },
  diario: {
    title: "Diário de metas",
    icon: "scroll",
    html: (hud) => hud.htmlDiario(),
    bind: (hud, panel) => hud.bindDiario(panel),
  },
  cadeia: {
    title: ({ game }) => `História — ${escapeHtml(CHAINS[game?.chainCur()?.id ?? ""]?.name)}`,
    icon: "scroll",
    // The current chain is the subject, so the window closes when the game has none left to show.
    subject: ({ game }) => game?.chainCur(),
    html: (hud) => hud.htmlChain(),
    bind: (hud, panel) => hud.bindChain(panel),
  },
  consign: {
    title: `${CONSIGN.name} — consignação`,
    icon: "coins",
    sound: "bag",
    html: (hud) => hud.htmlConsign(),
    bind: (hud, panel) => hud.bindConsign(panel),
  },
  mail: {
    title: "Correio de Aurora",
    icon: "scroll",
    html: (hud) => hud.htmlMail(),
    bind: (hud, panel) => hud.bindMail(panel),
  },
  company: {
    title: companyTitle,
    icon: "shieldI",
    html: (hud) => hud.htmlCompany(),
    bind: (hud, panel) => hud.bindCompany(panel),
  },
  young: {
    title: "Status de Protegido",
    icon: "shieldI",
    html: (hud) => hud.htmlYoung(),
    bind: (hud, panel) => hud.bindYoung(panel),
  },
  viagem: {
    // The title is worked out from the same key that `htmlViagem` gets below, only through the
    // argument instead of `panelArg`.
    title: (_, arg) => escapeHtml(travelPanelTitle(key(arg))),
    icon: "map",
    html: (hud) => hud.htmlViagem(key(hud.panelArg)),
    bind: (hud, panel) => hud.bindViagem(panel),
  },
  cripta: {
    title: "Criptas de Vel'Morath",
    icon: "shieldI",
    html: (hud) => hud.htmlCripta(),
    bind: (hud, panel) => hud.bindCripta(panel),
  },
  masmorra: {
    // The argument goes to the lookup unconverted; when no dungeon matches, the general word is
    // used.
    title: (_, arg) => masmorraByKey(arg)?.name ?? "Masmorra",
    icon: "shieldI",
    html: (hud) => hud.masmorraPanelHtml(key(hud.panelArg)),
    // Unlike the other binders, this one also receives the key. It is read at binding time and
    // must still be the one the body was written for.
    bind: (hud, panel) => hud.bindMasmorraPanel(panel, key(hud.panelArg)),
  },
  settings: {
    title: "Configurações",
    icon: "gear",
    html: (hud) => hud.htmlSettings(),
    bind: (hud, panel) => hud.bindSettings(panel),
  },
  honor: {
    title: "Quadro de Honra de Aurora",
    icon: "star",
    sound: "page",
    // Comes from the game's events rather than from a hud method, and has no `bind`. Without a
    // game the body is an empty string.
    html: ({ game }) => game?.events.htmlHonor() ?? "",
  },
  chat: {
    title: "Chat",
    icon: "chat",
    refreshable: false,
    html: (hud) => hud.htmlChat(),
    bind: (hud, panel) => hud.bindChat(panel),
  },
  mundi: {
    title: "Mapa-múndi",
    icon: "map",
    refreshable: false,
    // As the panel is not refreshable, the elements written here stay in place while it is open,
    // together with whatever `bindMundi` attached to them.
    html: (hud) => hud.htmlMundi(),
    bind: (hud, panel) => hud.bindMundi(panel),
  },
  map: {
    // Looks the map up by the player's x position alone and falls back to a fixed name when there
    // is no game or no map for that position.
    title: ({ game }) => escapeHtml(game?.world.mapFor(game.pos.x)?.name ?? "Vale de Aurora"),
    icon: "map",
    sound: "page",
    refreshable: false,
    html: (hud) => hud.htmlMap(),
    bind: (hud, panel) => hud.bindMap(panel),
  },
};
