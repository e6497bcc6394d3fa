/*
 * Checks that the shortcut bar follows the equipped weapon. Each weapon maps to a style, each
 * style has its own six shortcuts, and changes made by the player are kept per style. Most cases
 * read `g.hotbar` directly and are registered as headless, while the one about the attack button
 * needs the page.
 */
import { ITEMS, STYLE_NAMES } from "../../../../data/index";
import { combatStyle } from "../../../../game/rules/gear";
import { defaultHotbar } from "../../../../game/rules/hotbar-defaults";
import type { Game, HotbarEntry } from "../../../../game/types";
import { wholeHud } from "../../fixtures/page";
import { checksOf } from "../../registry";

const check = checksOf("atalhos");
const rule = checksOf("atalhos", { headless: true });
/**
 * Some shortcut entries carry no id, and a slot can be empty; both give null, so comparisons stay
 * simple.
 */
const idOf = (entry: HotbarEntry | null | undefined): string | null => (entry && "id" in entry ? entry.id : null);
const slotOf = (game: Game, t: HotbarEntry["t"], id: string): number =>
  game.hotbar.findIndex((entry) => entry?.t === t && idOf(entry) === id);

rule(16, "estilo de cada arma mapeia para um conjunto de atalhos", (a, { g }) => {
  for (const [id, item] of Object.entries(ITEMS)) {
    if (item?.type !== "weapon") continue;
    const style = combatStyle({ id });
    // "domar" is accepted separately because it need not have an entry in STYLE_NAMES.
    a.ok(style in STYLE_NAMES || style === "domar", `${id} → ${style}`);
    a.eq(defaultHotbar(style, g.state).length, 6, `${id}: 6 atalhos`);
  }
});

rule(17, "trocar de arma troca os atalhos e preserva personalização", (a, d) => {
  const { g } = d;
  d.equip("espada_larga");
  a.eq(g.styleKey(), "espadas", "espada");
  // Slot 5 is changed under the sword, must look different under the bow, and must come back once
  // the sword is equipped again.
  g.setHotbar(5, { t: "item", id: "pocao_mana" });
  d.equip("arco");
  a.eq(g.styleKey(), "arquearia", "arco");
  a.ok(idOf(g.hotbar[5]) !== "pocao_mana", "arco tem atalhos próprios");
  a.ok(slotOf(g, "skill", "esconder") >= 0, "arco: esconder");
  d.equip("espada_larga");
  a.eq(idOf(g.hotbar[5]), "pocao_mana", "personalização da espada mantida");
  g.unequip("weapon");
  a.eq(g.styleKey(), "luta", "sem arma = Luta Livre");
});

rule(18, "cajado mágico mostra magias conhecidas nos atalhos", (a, d) => {
  d.learn(["seta_magica", "curar", "bola_de_fogo"]);
  d.equip("cajado_nodoso");
  a.eq(d.g.styleKey(), "magia", "estilo");
  a.ok(d.g.hotbar.filter((entry) => entry?.t === "spell").length >= 3, "magias nos atalhos");
});

check(19, "botão de ataque e rótulo mudam com a arma (HUD)", (a, d) => {
  const hud = wholeHud(d);
  const button = document.getElementById("btn-attack");
  d.equip("arco");
  hud.updateHotbar(d.g);
  a.eq(button?.dataset.style, "arquearia", "ícone do arco");
  a.eq(document.getElementById("hbstyle")?.textContent, STYLE_NAMES.arquearia, "rótulo");
  d.equip("maca");
  hud.updateHotbar(d.g);
  a.eq(button?.dataset.style, "macas", "ícone da maça");
});

rule(20, "usar atalho de item consome o item", (a, d) => {
  const { g } = d;
  d.equip("espada_larga");
  // Life is lowered and the potion cooldown cleared, so the potion has something to heal and is
  // not refused.
  g.state.hp = 10;
  g.potionCD = 0;
  d.give("pocao_vida", 2);
  const slot = slotOf(g, "item", "pocao_vida");
  a.ok(slot >= 0, "atalho de poção");
  const before = g.countItem("pocao_vida");
  g.useHotbar(slot);
  a.eq(g.countItem("pocao_vida"), before - 1, "uma poção a menos");
  a.gt(g.state.hp, 10, "vida recuperada");
});
