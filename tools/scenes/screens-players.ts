/*
 * Shows the screens of playing together with no server behind them: the page gets a connection
 * that sends nothing, and the messages a server would send are handed straight to `game.onNet`.
 * `company` must come first, for the trade, the gift and the target refer to the ids that it gives
 * out. Each shot then tells its own messages and opens its panel, and the last step takes company,
 * party and connection away again, since later chapters go on in the same page.
 */
import type { Page } from "playwright-core";

/** Companions, rivals and their goods, told to a game without a server. */

type Shoot = (name: string, show?: (() => Promise<unknown>) | null) => Promise<void>;

/** Puts five other players around the hero, one of whom he is in a party with, and gives him an account. */
const company = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const { game, dbg } = window.__tessmar;
    if (!game) return;
    dbg?.tp("town");
    dbg?.time(0.45);
    const none = (): void => {};
    // The hero is player 1. `send` and `saveChar` do nothing, so whatever the game wants to tell a
    // server ends here.
    game.net = { connected: true, id: 1, account: "ana", send: none, saveChar: none };
    game.netFeat = new Set(["consignacao", "correio", "companhia", "protegido"]);
    const { x, z } = game.pos;
    const people = [
      ["Bento", "#7a2f2f", "peitoral:bronze|elmo:bronze|||botas_couro|espada_longa:bronze|escudo_redondo|", "b"],
      ["Mel das Brenhas", "#2f6f3a", "tunica||||botas_couro|arco||", "b"],
      ["Corvo", "#2a2a33", "gibao_couro||||botas_couro|machado_batalha:valorita||", "r"],
      ["Lia", "#6a3fa0", "manto||||botas_couro|cajado||", "b"],
      ["Nico", "#b08030", "gibao_couro||||botas_couro|maca||", "g"],
    ] as const;
    const list = people.map(([name, color, eq, n], i) => {
      // Spreads the people evenly over an ellipse with half-axes 3 and 2.4: for five of them the
      // angles go up by 1.256, from 0.4 to 5.424.
      const angle = (i / people.length) * 6.28 + 0.4;
      // Takes the sixth and seventh of the fields between the bars, the sixth without its
      // material: Bento's line gives "espada_longa" and "escudo_redondo". An empty seventh field
      // is sent as null further down.
      const [w, s] = [eq.split("|")[5]?.split(":")[0], eq.split("|")[6]];
      const place = { x: x + 3 * Math.cos(angle), z: z + 2.4 * Math.sin(angle), r: angle + 3.1 };
      const looks = {
        color,
        skin: "#cfa386",
        lk: { sex: i % 2 ? "female" : "male", hair: "long", hairColor: "#3a2416" },
      };
      // The health falls with the index, 80, 66, 52, 38 and 24 of 90, so that the bars differ.
      const more = { n, eq, w, s: s || null, ti: "Espadachim", hp: 80 - 14 * i, mhp: 90, cg: i < 2 ? "LDA" : "" };
      // Ids begin at 2 because the hero has 1; index 3, Lia, becomes id 5 and is the only one with
      // `yg`.
      return { id: i + 2, name, ...place, ...looks, ...more, ...(i === 3 && { yg: 1 }) };
    });
    game.onNet({ t: "states", on: 6, list });
    for (let i = 0; i < 10; i++) game.remotesTick(0.05);
    // Ids 2 and 3 are Bento and Mel from the list above, while 9 belongs to nobody in it, so the
    // party also has a member without a figure nearby.
    game.onNet({
      t: "party",
      id: 4,
      leader: 2,
      members: [
        { id: 1, name: game.state.name },
        { id: 2, name: "Bento" },
        { id: 3, name: "Mel das Brenhas" },
        { id: 9, name: "Rui" },
      ],
    });
  });

const tell = (page: Page, ...messages: { t: string; [field: string]: unknown }[]): Promise<void> =>
  page.evaluate((list) => {
    // All messages arrive in the given order within one call, so no frame is drawn between them.
    for (const message of list) window.__tessmar.game?.onNet(message);
  }, messages);

const open = (page: Page, mode: string, arg?: number): Promise<void> =>
  page.evaluate(
    ([name, about]) => {
      const { ui } = window.__tessmar.game ?? {};
      ui?.closePanel();
      ui?.openPanel(name as never, about ?? undefined);
    },
    [mode, arg ?? null] as const,
  );

/**
 * Clicks from within the page, without Playwright's waiting for a visible, steady element. If
 * nothing matches, nothing happens and no error is raised.
 */
const click = (page: Page, selector: string): Promise<void> =>
  page.evaluate((what) => document.querySelector<HTMLElement>(what)?.click(), selector);

/**
 * Shared by the trade, the consignment and the company chest. It is worn, 12 of 80; the trade
 * overrides that by spreading it.
 */
const sword = { id: "espada_longa", qty: 1, mat: "bronze", dur: 12, durMax: 80 };

export async function playerScreens(page: Page, shoot: Shoot): Promise<void> {
  await company(page);
  await shoot("party", async () => {
    await tell(page, { t: "tinvited", from: 4, name: "Corvo" });
    await page.evaluate(() => {
      const { game } = window.__tessmar;
      // Id 5 is Lia, the fourth of the people.
      if (game) game.target = game.remotes.get(5) ?? null;
    });
  });
  await shoot("trade", async () => {
    await tell(page, { t: "topen", id: 7, with: 2, name: "Bento" });
    const mine = { items: [{ id: "pocao_vida", qty: 2 }], gold: 20, ok: false };
    const theirs = {
      items: [
        { ...sword, exc: true, dur: 80 },
        { id: "tora", qty: 12 },
      ],
      gold: 0,
      ok: false,
    };
    await tell(page, { t: "tstate", v: 2, mine, theirs });
    await click(page, "#trok");
    // The other side's offer changes after the click: the exceptional sword with 80 of 80 gives
    // way to the plain one with 12. The picture therefore shows a trade whose goods were swapped
    // late.
    await tell(page, { t: "tstate", v: 3, mine, theirs: { ...theirs, items: [sword, { id: "tora", qty: 12 }] } });
  });
  await tell(page, { t: "tclosed" });
  await shoot("gift", async () => {
    await open(page, "gift", 2);
    await click(page, "[data-gi='0']");
  });
  await shoot("consignment", async () => {
    await open(page, "consign");
    const offers = [sword, { id: "tora", qty: 40 }, { id: "peitoral", qty: 1, mat: "valorita", exc: true }];
    // The prices grow with the cube of the place, 40, 320 and 1080, which gives the list numbers
    // of different lengths.
    const l = offers.map((item, i) => ({ id: i + 1, item, price: 40 * (i + 1) ** 3, seller: "Mel das Brenhas" }));
    await tell(page, {
      t: "cl",
      l: [...l, { id: 9, item: { id: "couro", qty: 5 }, price: 30, seller: "Aurora", mine: 1 }],
    });
  });
  await shoot("consignment-sell", async () => {
    await click(page, "[data-ctab='vender']");
    await click(page, "[data-csel]");
  });
  const bank = () =>
    page.evaluate(() => {
      window.__tessmar.dbg?.tp(-3, -13);
    });
  await bank();
  await shoot("letter", async () => {
    await open(page, "mail");
    await click(page, "[data-mi]");
  });
  await shoot("company", async () => {
    const members = [{ name: "Aurora", lead: 1, on: 1 }, { name: "Bento", on: 1 }, { name: "Mel das Brenhas" }];
    const c = { id: "c1", name: "Lanças de Aurora", tag: "LDA", leader: "Aurora", members, max: 30, me: 1 };
    await tell(page, { t: "co", c });
    const log = [{ who: "Bento", txt: "guardou 7× Tora" }];
    await tell(page, { t: "cochest", items: [sword, { id: "tora", qty: 30 }], gold: 340, log, cap: 60 });
    await open(page, "company");
  });
  await shoot("protected", async () => {
    await page.evaluate(() => window.__tessmar.game?.ui.openPanel("young", "red"));
  });
  await shoot("settings-online", async () => {
    await open(page, "settings");
    await click(page, "[data-ctab='rede']");
  });
  // The lists are emptied through `onNet` first, and only then is the connection ended and
  // removed.
  await page.evaluate(() => {
    const { game } = window.__tessmar;
    if (!game) return;
    game.ui.closePanel();
    game.onNet({ t: "states", list: [] });
    game.onNet({ t: "party", id: null });
    game.onNet({ t: "co", c: null });
    game.netOffline();
    game.net = null;
  });
}
