/*
 * Drives the game's handling of dead players' bodies with no server: `sent` records what the game
 * sends, and the check hands the answers to `g.onNet` itself. It covers another player's body
 * looted by the hero, the hero's own body, and a body that arrives with a loaded character. The
 * rule throughout is that looting is a request: bag, gold and body change when the answer comes.
 * `sent` is emptied before each request so that its first entry is the one to judge.
 */
import type { ItemStack } from "../../../../data/types";
import type { Corpse } from "../../../../game/types";
import { fakeDivivi } from "../../fixtures/fake-net";
import { openField } from "../../fixtures/field";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

/** Bodies of players, as a server that only the check knows tells of them. */
const check = checksOf("economia", { headless: true });

check(
  160,
  "corpo de jogador online: o de outro aparece e é saqueado pelo servidor (inocente no vale = criminoso); o meu acompanha o servidor",
  async (a, d) => {
    const { g } = d;
    openField(d, 40);
    const sent = fakeDivivi(g);
    onEnd(() => {
      // `filter` makes a new array, so `removeCorpse` can shorten `g.corpses` while this loop
      // runs.
      for (const corpse of g.corpses.filter(({ pnet, own }) => pnet != null || own)) g.removeCorpse(corpse);
      g.status.criminal = 0;
      d.restoreArea();
      d.tp("town");
    });
    // Material, quality and wear are set so that a transfer keeping just id and quantity would be
    // noticed.
    const sword: ItemStack = { id: "espada_larga", qty: 1, mat: "cobre", exc: true, dur: 30 };
    const logs: ItemStack = { id: "tora", qty: 3 };
    const looks = {
      nm: "Rival",
      lk: { sex: "female", hair: "long", hairColor: "#3a2416" },
      cl: "#aa3333",
      sk: "#e0ac7e",
    };
    // With `crim` at 1 looting this body is a crime: opening it brings a warning, and the answer
    // to the looting makes the hero "g".
    const body = {
      id: 41,
      x: g.pos.x + 1,
      z: g.pos.z,
      r: 0.5,
      ...looks,
      items: [sword, logs],
      gold: 20,
      crim: 1,
      sem: 0,
    };
    // The list is complete each time it comes: a body missing from a later one is removed, as the
    // empty list below proves.
    g.onNet({ t: "pcorpses", l: [body] });
    const theirs = () => g.corpses.find(({ pnet }) => pnet === 41);
    const rival = theirs();
    a.ok(rival?.mesh && rival.items.length === 2 && rival.gold === 20 && rival.crim, "corpo do outro com tudo");
    if (!rival) return;
    g.interactT = 0;
    d.step(0.2);
    const offer = g.findInteract();
    a.ok(offer?.kind === "corpse" && offer.corpse === rival, `oferece o corpo (${offer?.label})`);
    d.interact();
    a.ok(d.logHas("CRIMINOSO") && g.ui.panelMode === "loot", "abrir avisa do crime");
    sent.length = 0;
    g.takeLoot(rival, 0);
    // `c` is the server's number for the body and `w` the thing wanted: an index into its items,
    // here 0 for the sword, or "gold" as further down.
    a.eq(JSON.stringify(sent[0]), '{"t":"ploot","c":41,"w":0}', "o saque vai ao servidor");
    a.eq(rival.items.length, 2, "nada muda antes da resposta");
    const rest = { items: [logs], gold: 20 };
    g.onNet({ t: "plooted", c: 41, items: [sword], gold: 0, crime: 1, name: "Rival", rest });
    a.ok(
      g.state.inv.some(({ id, exc, mat, dur }) => id === "espada_larga" && exc && mat === "cobre" && dur === 30),
      "item recebido inteiro (material, Excepcional, durabilidade)",
    );
    a.eq(g.notoriety(), "g", "saquear o inocente tornou o jogador criminoso");
    a.eq(rival.items.length, 1, "resta o que o servidor disse");
    g.onNet({ t: "pcorpses", l: [] });
    a.ok(!theirs() && g.ui.panelMode !== "loot", "corpo que sai da lista some");

    g.status.criminal = 0;
    d.restoreArea();
    d.tp(2020, 40);
    d.clearArea(40);
    d.give("lingote_ferro", 4);
    d.gold(30);
    sent.length = 0;
    d.clearLogs();
    g.damagePlayer(9999);
    await d.stepUntil(() => g.state.ghost, 5);
    // Looked up afresh at each call, because the body leaves the list in the course of the check.
    const own = (): Corpse | undefined => g.corpses.find((corpse) => corpse.own);
    a.ok(
      own() && sent.some(({ t, now }) => t === "save" && now),
      "morrer online envia o personagem com o corpo na hora",
    );
    a.ok(d.logHas("saquear seu corpo livremente"), "avisa que outros podem saquear");
    const mine = own();
    if (!mine) return;
    // Ties the body laid at death to the server's number 77, which the loot request below has to
    // name.
    g.onNet({ t: "mycorpse", id: 77, items: mine.items, gold: 30 });
    a.eq(own()?.srv, 77, "servidor confirmou o corpo");
    g.resurrect();
    d.tp(mine.x + 0.5, mine.z);
    sent.length = 0;
    g.takeLoot(mine, "gold");
    a.eq(JSON.stringify(sent[0]), '{"t":"ploot","c":77,"w":"gold"}', "pede ao servidor");
    // The 30 coins went into the body at death, and asking for them does not yet bring them back.
    a.eq(g.state.gold, 0, "sem ouro antes da resposta");
    g.onNet({ t: "mycorpse", id: 77, items: [], gold: 30, by: "Ladra" });
    a.ok(d.logHas("Ladra saqueou"), "avisa quem saqueou");
    a.eq(g.state.corpse?.items.length, 0, "o registro acompanha");
    a.ok(own(), "o ouro ainda está lá");
    // The body lasts while something is in it: with no items but 30 gold it stayed, and with both
    // gone it goes.
    g.onNet({ t: "mycorpse", id: 77, items: [], gold: 0, by: "Ladra" });
    a.ok(!g.state.corpse && !own(), `esvaziado por outro: o corpo some (${g.corpses.length})`);

    const { x, z } = g.pos;
    // `exp` lies 300,000 ms, or five minutes, ahead, so the body has not run out when it is
    // loaded.
    const corpse = { x: x + 3, z, rot: 0, items: [{ id: "tora", qty: 2 }], gold: 5, exp: Date.now() + 300_000 };
    // A deep copy, so `loadState` is not handed objects that the running state still holds.
    const record = () => structuredClone(g.state);
    g.loadState({ ...record(), corpse });
    const laid = g.corpses.filter((each) => each.own);
    a.ok(
      laid.length === 1 && laid[0]?.mesh && laid[0].items[0]?.id === "tora",
      "loadState mostra o corpo do personagem carregado",
    );
    const { corpse: _, ...bare } = record();
    g.loadState(bare);
    a.ok(!own(), "personagem sem corpo: o corpo anterior sai da cena");
  },
);
