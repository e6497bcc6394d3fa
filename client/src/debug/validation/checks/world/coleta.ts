/*
 * Checks gathering and looting: chopping, mining, fishing, rich veins, and the options that loot
 * and skin corpses automatically. The gathering checks share one pattern, in which the bag is
 * counted, the random source is fixed, an interaction starts and time is stepped until the count
 * rises or a limit passes. The automatic looting check instead kills wolves under different option
 * settings and looks at what remains of each corpse. It replaces the options and the network
 * client while it runs, so both have to be put back.
 */
import { BAG_SLOTS, SKIN } from "../../../../data/index";
import type { Corpse, Game } from "../../../../game/types";
import type { NetClient, NetMessage } from "../../../../net/types";
import type { ResourceNode } from "../../../../world/types";
import { openField } from "../../fixtures/field";
import { standAtShore } from "../../fixtures/shore";
import { checksOf } from "../../registry";
import { swap } from "../../undo";

const check = checksOf("coleta");
const rule = checksOf("coleta", { headless: true });

/** Units in the bag whose id fits. */
const units = ({ state }: Game, id: RegExp): number =>
  state.inv.reduce((sum, stack) => (id.test(stack.id) ? sum + stack.qty : sum), 0);

/**
 * A tree with no wood set is treated as pine, so it matches the first case as well.
 */
const CASES: [title: string, item: string, choice: (node: ResourceNode) => boolean][] = [
  ["cortar árvore", "tora", (node) => node.kind === "tree" && (node.wood ?? "pinho") === "pinho"],
  ["minerar ferro", "minerio_ferro", (node) => node.kind === "rock" && node.mat === "ferro"],
];

// Both cases are registered under the same number, so only the title tells them apart.
for (const [title, item, choice] of CASES)
  check(95, title, async (a, d) => {
    const { g } = d;
    d.skills({ lenhador: 100, mineracao: 100 });
    const node = d.nearestNode(choice);
    a.ok(node, "recurso no mundo");
    if (!node) return;
    d.goToNode(node);
    d.clearArea(20);
    const before = g.countItem(item);
    // The count was taken before this, and the forced luck covers both starting the interaction
    // and the wait of up to 8 seconds.
    await d.withRng("lucky", async () => {
      a.eq(d.interact()?.kind, "node", "interação de coleta");
      await d.stepUntil(() => g.countItem(item) > before, 8);
    });
    // Cancelled on failure as well as success, so no gathering goes on into the next check.
    g.cancelAction();
    a.gt(g.countItem(item), before, `obteve ${item}`);
  });

check(96, "pescar", async (a, d) => {
  const { g } = d;
  d.skill("pesca", 100);
  a.ok(standAtShore(d), "margem de água");
  // A catch may be a fish, a pearl or a map. Quantities are summed, so one more unit on an
  // existing stack is noticed too.
  const caught = () => units(g, /peixe|perola|mapa_/);
  const before = caught();
  // A fixed seed repeats the same random sequence, so the outcome does not vary by chance between
  // runs.
  await d.withRng("seed:3", async () => {
    a.eq(d.interact()?.kind, "water", "interação de pesca");
    await d.stepUntil(() => caught() > before, 15);
  });
  g.cancelAction();
  a.gt(caught(), before, "pescou");
});

check(
  171,
  "veios ricos: mais cargas, +1 por coleta e chance de filão do tier acima; brilho sem modelo novo",
  async (a, d) => {
    const { g } = d;
    const rich = g.world.nodes.filter((node) => node.rich);
    a.gt(rich.length, 0, `${rich.length} veios ricos`);
    a.ok(
      rich.every((node) => node.max === 8 && node.kind === "rock"),
      "8 cargas",
    );
    // Prefers an iron vein with x below 600 and falls back to the first rich one, which is
    // undefined when the list is empty.
    const vein = rich.find((node) => node.mat === "ferro" && node.x < 600) ?? rich[0];
    if (!vein) return;
    d.tp(vein.x + 1.5, vein.z);
    d.clearArea(30);
    d.skill("mineracao", 100);
    d.give("picareta_5");
    // Refilled because earlier mining may have used up some of its charges.
    vein.charges = 8;
    const ore = () => units(g, /^minerio_/);
    const before = ore();
    await d.withRng("lucky", async () => {
      // Sets the target by hand, so the result does not depend on which way the player faces or
      // what else is nearby.
      g.interactable = { kind: "node", node: vein, label: "", verb: "", tail: "" };
      g.interact();
      await d.stepUntil(() => ore() > before || !g.action, 20);
    });
    const gained = ore() - before;
    // A single unit is not enough: the bonus of a rich vein means at least 2 from one harvest.
    a.gt(gained, 1, `colheu ${gained} (rico: +1)`);
    a.ok(d.logHas("filão") || vein.mat === "valorita", "filão do tier acima (sorte forçada)");
    g.cancelAction();
  },
);

rule(
  234,
  "saque e esfolar automáticos (opção): esfola, pega tudo e o corpo some; mochila cheia espera; corpo de jogador não",
  (a, d) => {
    const { g } = d;
    // Swapping the options for themselves changes nothing now but records the original object for
    // restoring. The code below assigns new objects and never alters that one.
    swap(g.state, "opts", g.state.opts);
    const setUp = (autoLoot: boolean, autoSkin: boolean) => {
      g.state.opts = { autoLoot, autoSkin };
      d.clearArea(40);
    };
    const withKnife = () => {
      d.clearInv();
      d.give("adaga", 1, { mat: "cobre" });
    };
    const kill = (): Corpse | null => {
      const wolf = d.spawn("lobo", 1.5);
      wolf.aggressive = false;
      wolf.takeDamage(99999, g.me);
      return wolf.corpse ?? null;
    };
    // Time passes in short steps, so wait(8) covers 2.4 seconds.
    const wait = (times: number) => {
      for (let i = 0; i < times; i++) d.step(0.3);
    };
    const lies = (corpse: Corpse | null) => corpse !== null && g.corpses.includes(corpse);
    openField(d, 40);
    d.full();

    setUp(true, true);
    withKnife();
    const taken = kill();
    a.ok(taken && !taken.skinned, "corpo ainda inteiro");
    // Allows up to 3.6 seconds but stops as soon as the corpse is gone.
    for (let i = 0; i < 12 && lies(taken); i++) d.step(0.3);
    a.ok(taken?.skinned, "esfolou sozinho");
    a.ok(!lies(taken), "pegou tudo e o corpo sumiu");
    for (const id of Object.keys(SKIN.lobo ?? {})) a.gt(g.countItem(id), 0, id);

    setUp(true, false);
    const emptied = kill();
    wait(8);
    a.ok(
      lies(emptied) && !emptied?.skinned && !emptied?.gold && !emptied?.items.length,
      "só saque: corpo vazio fica para esfolar",
    );

    setUp(true, true);
    // Fills each remaining slot, and the sword added to the corpse ensures that something there
    // needs a free one.
    while (g.state.inv.length < BAG_SLOTS) g.state.inv.push({ id: "espada_longa", qty: 1 });
    const waiting = kill();
    waiting?.items.push({ id: "espada_longa", qty: 1 });
    wait(8);
    const sword = waiting?.items.some((stack) => stack.id === "espada_longa");
    a.ok(lies(waiting) && sword, "mochila cheia: o saque automático espera");

    setUp(true, true);
    withKnife();
    const sent: NetMessage[] = [];
    // Nearby, already skinned and holding items and gold, so its being a player's corpse is what
    // should keep it from being looted.
    const other: Corpse = {
      ...{ id: "p1", pnet: 77, name: "Outro", type: "player", x: g.pos.x + 1, z: g.pos.z },
      ...{ items: [{ id: "tora", qty: 1 }], gold: 9, skinned: true, until: 1e9 },
    };
    g.corpses.push(other);
    const { net } = g;
    try {
      // Replaces the connection with one that only records messages, so a loot request would show
      // up in the list. The finally block restores the real one even if a step throws.
      g.net = { connected: true, id: 1, send: (message) => void sent.push(message) } satisfies NetClient;
      wait(6);
    } finally {
      g.net = net;
      g.corpses = g.corpses.filter((corpse) => corpse !== other);
    }
    a.ok(!sent.some((message) => message.t === "ploot"), "corpo de jogador não é saqueado sozinho");

    g.state.opts = {};
    const left = kill();
    wait(6);
    // The corpse must still lie there and keep at least one sign of being untouched: gold, items
    // or its hide.
    a.ok(lies(left) && (left?.gold || left?.items.length || !left?.skinned), "opções desligadas: nada automático");
    d.clearInv();
    d.clearArea(40);
  },
);
