import { escapeHtml } from "../base/text";
import { onClick } from "./dom";

/**
 * The page's vocabulary: every id, style class and data attribute that panels, style sheets and scripts share.
 * Whoever adds a control names it here first, so that a control is found by one spelling only.
 */

/** Ids of page elements. The key is the id, so a typo does not compile. */
const IDS = [
  // the page itself
  ...["app", "hud", "panel", "title", "loading", "rotate", "plog", "travessia", "ajuda"],
  // character frame
  ...["pframe", "btn-portrait", "portrait", "pname", "btn-meditate", "prank", "statusfx"],
  // objective
  ...["btn-diario", "tutobj", "tutx", "tutarrow"],
  // target and top right
  ...["tframe", "topright", "mapwrap", "minimap", "compass", "btn-mundi", "risktag", "infoline", "clock", "gold"],
  ...["netstat", "menubar"],
  // messages
  ...["logbox", "log", "logclear", "btn-log", "chatlog", "toast", "banner"],
  // joystick and action arc
  ...["joyzone", "joybase", "joyknob", "joyhint", "actions", "btn-attack", "hbstyle", "btn-dodge", "btn-potion"],
  ...["btn-tab", "btn-page", "btn-interact"],
  ...["ab0", "ab1", "ab2", "ab3", "ab4", "ab5", "ab6", "ab7", "ab8", "ab9", "ab10", "ab11"],
  // aids over the game
  ...["eplate", "progress", "placebar", "placeinfo", "ghostarrow", "hurt", "fps", "labels", "floats", "partyframe"],
  // panels
  ...[
    "trainrate",
    "trok",
    "trno",
    "cprice",
    "cqty",
    "cnet",
    "csell",
    "ygyes",
    "ygno",
    "mto",
    "mgold",
    "mcost",
    "msend",
  ],
  ...[
    "coname",
    "cotag",
    "cocreate",
    "coinv",
    "coinvb",
    "coleave",
    "cogold",
    "cogin",
    "cogout",
    "trgold",
    "ggold",
    "gsend",
    "gno",
    "diahud",
    "crdown",
    "crno",
    "msdown",
    "msno",
  ],
  ...["setq", "setleve", "setpos", "setsnd", "setvib", "setnpcic", "setjoy", "setmus", "setsfx", "setfps", "setperf"],
  ...["seturl", "setconn", "setdisc", "setuser", "setpass", "setlogin", "setreg", "setlogout", "setaloot", "setaskin"],
  ...["setwar", "setyoung", "settut", "setdia", "setcia", "setsave", "setswap", "setreset"],
  ...["chathist", "chatform", "chatinput", "bigmap", "tomundi", "mundicv", "mundiinfo", "mundireg"],
  // title
  ...["tprev"],
] as const;

export type PageId = (typeof IDS)[number];

/** Data attributes that carry what a control acts on, without their "data-". */
export interface ControlData {
  /** Menu bar: panel mode. Party frame: inv pm trade gift acc dec tacc tdec gacc gdec leave. */
  p: string;
  mid: string;
  /** Text that was drawn last, on the interact button and the plate. */
  l: string;
  style: string;
  cd: string;
  ctab: string;
  info: string;
  /** Bag index and equipment slot. */
  i: number;
  eq: string;
  act: "sortinv" | "use" | "drop" | "castscroll";
  /** Encyclopedia page: "it:" item, "mg:" spell, "rc:" recipe. */
  aj: string;
  ajopen: string;
  sk: string;
  use: string;
  spell: string;
  entry: string;
  /** Station: a recipe made once, or five times; a material; the filter "Posso criar agora". */
  craft: string;
  craft5: string;
  crmat: string;
  crpode: string;
  /** A worn piece, "eq:weapon" or "inv:4", at a station and at a smith's. */
  rep: string;
  nrep: string;
  /** Vendor: main tab buy, sell or rep; item, animal or young animal to buy; bag index to sell from. */
  vtab: string;
  buy: string;
  buypet: string;
  buyfarm: string;
  sell: number;
  sellall: number;
  /** Bank and island chest: index in the bag, and in the store. */
  dep: number;
  wd: number;
  /** Gold: "all", "100" or "out"; and the way to "mail" and "company". */
  bkgold: string;
  bkgo: string;
  ti: number;
  csel: number;
  cbuy: string;
  ctake: string;
  mi: number;
  /** Letter: a chosen stack to take out, and the field for how many. */
  mdrop: number;
  mqty: number;
  /** Gift. */
  gi: number;
  /** Company: answer to an invitation ("1" is yes), and members to promote or expel. */
  coans: string;
  colead: string;
  cokick: string;
  cotake: number;
  codep: number;
  /** Contract board: a contract to accept, hand in or give up; a story to begin. */
  qtake: string;
  qpay: string;
  qdrop: string;
  chstart: string;
  /** Animals: the card's animal, and what is to be done with it. */
  pet: number;
  petdo: string;
  vgo: string;
  /** Loot: "all", "gold" or an index. */
  take: string | number;
  ilgo: string;
  ilback: string;
  ilreg: string;
  ilup: string;
  ilupl: string;
  ilplant: string;
  ilcolher: string;
  iladubo: string;
  ilcocho: string;
  ilrecolher: string;
  illevar: string;
  ilamansar: string;
  ilabater: string;
  ilfilhote: number;
  ilmont: string;
  ilerguer: string;
  ildesm: string;
}

/** `data("i", 4)` gives ` data-i="4"`, escaped, with its leading blank. */
export function data<K extends keyof ControlData>(name: K, value: ControlData[K]): string {
  return ` data-${name}="${escapeHtml(value)}"`;
}

/** What a click does on every control that `data` gave this name: the action gets its value. */
export function onData(
  root: ParentNode,
  name: keyof ControlData,
  action: (value: string, event: MouseEvent) => void,
): void {
  onClick(root, `[data-${name}]`, (element, event) => action(element.dataset[name] ?? "", event));
}
