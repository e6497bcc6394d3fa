/*
 * Turns a key into the HTML of one encyclopedia page, built anew on each call from the data tables
 * and, if there is one, the running game. ajudaHtml splits the key and hands over to the item page
 * or the spell page. Both ask itemSources with the context from ajudaCtx, so that they agree on
 * where creatures live and resources stand; the item page adds what itemUses finds. Rows are
 * gathered as sections, and sectionsHtml joins those that have something to show. Apart from this,
 * censoColetaCompleto mounts the areas in turn to count what grows there.
 */
import { colorHex, decimal, escapeHtml } from "../../base/text";
import {
  CIRCLE_MANA,
  CIRCLE_MIN,
  CIRCLE_NAMES,
  ITEMS,
  itemName,
  itemTier,
  ROMAN,
  SKILLS,
  SPELLS,
  STATIONS,
  spellTier,
  TIERS,
} from "../../data";
import { some } from "../../data/grammar";
import { nameOfCreature } from "../../data/names";
import type { ItemPiece, SpellDef } from "../../data/types";
import { areaKeyAt, BASE_AREA } from "../../world/rules/areas";
import { liveResourceCensus, RESOURCE_CENSUS, resourceKeys } from "../../world/rules/resource-census";
import { hudFeature } from "../hud/feature";
import { displayTier, tierBadge } from "../icons/item-pictures";
import { data } from "../markup";
import { itemDescription, itemStatLines, typeName } from "./item-texts";
import { areaTags, chanceText, line, marked, recipeById, recipeKey, recipeMaterial, tierColor } from "./lines";
import { type Draw, type GatherSource, hasSource, type ItemSources, itemSources, type SourceContext } from "./sources";
import { itemUses } from "./uses";

/** The pages of the encyclopedia: where to get a thing and what it is good for; what a spell costs and how to learn it. */

/** Products of a station, drawn drops and recipes that a page shows before it says "and so many more". */
const MOST_PRODUCTS = 18;
const MOST_DRAWN = 8;
const MOST_RECIPES = 6;

/**
 * The mapped type asks for a text for each kind of draw, so a new kind doesn't compile until it
 * has one here. The empty text under the empty key lets fontesHtml fall back to a general word.
 */
const DRAWS: { readonly [draw in Draw]: string } = {
  "": "",
  reagente: "reagente sorteado entre os 8",
  pergaminho: "pergaminho sorteado no círculo",
  arma: "arma sorteada",
  poder: "pergaminho de poder sorteado",
};

/**
 * A target that has no entry gives undefined, which spellRows shows as a dash.
 */
const TARGETS: { readonly [target: string]: string | undefined } = {
  enemy: "Inimigo",
  ally: "Você ou aliado",
  self: "Você",
  pet: "Animal",
  ground: "Área no chão",
};

/**
 * Heading and lines are finished HTML and go into the page as they are, so whoever fills them must
 * escape the names from the tables first.
 */
interface Section {
  heading: string;
  lines: readonly string[];
  className?: string;
}

/** Sections without a line are left out. */
const sectionsHtml = (sections: readonly Section[]): string =>
  sections
    .filter(({ lines }) => lines.length)
    .map(
      ({ heading, lines, className = "" }) =>
        `<section class="ajsec ${className}"><h3>${heading}</h3>${lines.join("")}</section>`,
    )
    .join("");

/**
 * Takes what is left over after a cut. Zero or less returns an empty list, which callers can
 * spread or join without a test of their own: 20 products with room for 18 pass 2, and 5 products
 * pass -13.
 */
const more = (n: number, what?: string): string[] =>
  n > 0 ? [line(`<i class="muted">e mais ${what ? some(n, what) : n}</i>`)] : [];

const amount = (a: number, b: number): string => (b > a ? `${a}–${b}` : String(a));

export const helpPageOps = hudFeature({
  /** What the loaded world knows of creatures and resources; the tables speak for areas that do not stand. */
  ajudaCtx(): SourceContext {
    // Without a game, or while the list of zones is empty, the zones key is left out altogether,
    // so that the default in itemSources steps in.
    const world = this.game?.world;
    // The live census is spread last and replaces the whole entry of an area it knows; the two
    // lists of one area are not merged.
    return {
      ...(world?.spawnZones?.length && { zones: world.spawnZones }),
      censo: { ...RESOURCE_CENSUS, ...(world && liveResourceCensus(world)) },
    };
  },

  /** Counts the resources of every area by building each once: for comparing the table with the world. */
  async censoColetaCompleto(): Promise<{ [area: string]: string[] }> {
    const { world } = this.game ?? {};
    if (!world) return {};
    const census: { [area: string]: string[] } = {
      [BASE_AREA]: resourceKeys(world.nodes.filter(({ x }) => areaKeyAt(x) === BASE_AREA)),
    };
    const { areas } = world;
    for (const area of Object.keys(RESOURCE_CENSUS)) {
      if (!areas || area === BASE_AREA) continue;
      // Remembers whether the area was up before, since only what this loop has mounted may be
      // taken down again at the end.
      const stood = areas.isMounted(area);
      // An area that can't be mounted gets no entry in the result instead of an empty one.
      if (!stood && !(await areas.mount(area))) continue;
      // Read at once: the game takes down all areas but the player's in its next frame.
      census[area] = resourceKeys(areas.mounted.get(area)?.lists.nodes ?? []);
      if (!stood) areas.unmount(area);
    }
    return census;
  },

  /** The page of a key: "it:" item, "mg:" spell or "rc:" recipe, the first and the last with a material behind. */
  ajudaHtml(key: string): string {
    // "rc:x:ferro" gives the recipe x in the material ferro; with no third part the material is
    // undefined.
    const [kind, id = "", material] = key.split(":");
    if (kind === "mg") return this.ajudaMagiaHtml(id);
    // A recipe has no page of its own: it opens the page of its first product, and the recipe id
    // goes along so that its block is put on top.
    if (kind === "rc") return this.ajudaItemHtml(recipeById(id)?.out[0] ?? "", material, id);
    return this.ajudaItemHtml(id, material);
  },

  ajudaItemHtml(id: string, material?: string, recipeId?: string): string {
    const item = ITEMS[id];
    const sources = itemSources(id, this.ajudaCtx());
    if (!item || !sources) return "";
    const piece: ItemPiece = { id, ...(material && { mat: material }) };
    // A falsy tier means that none is to be shown. The facts then leave out the badge, while frame
    // and title colour still go by itemTier.
    const shown = displayTier(piece);
    const tier = shown || itemTier(piece);
    const facts = [typeName(item.type)];
    if (shown) facts.unshift(`${tierBadge(tier, "inl")} Tier ${ROMAN[tier]}`, TIERS[tier]?.name ?? "");
    if (item.stack) facts.push(`na mochila: <b>${this.game?.countItem(id) ?? 0}</b>`);
    const stats = itemStatLines(id, material).map((text) => `<span>${escapeHtml(text)}</span>`);
    // Set only on pages opened by a recipe key. That recipe is then filtered out of the crafting
    // list further down, or it would appear twice.
    const recipe = recipeId ? recipeById(recipeId) : undefined;
    const how: Section[] = recipe
      ? [
          {
            heading: "Receita",
            lines: [this.recipeBlock(recipe, recipeMaterial(recipe, material))],
            className: "first",
          },
        ]
      : [];
    return (
      `<div class="ajhead"><div class="ajpic t${tier}">${this.icon(piece, "ajicon")}${this.tierTag(piece)}</div>` +
      `<div><h2${tierColor(tier)}>${escapeHtml(itemName(piece))}</h2><p class="ajsub">${facts.join(" · ")}</p>` +
      `<p>${escapeHtml(itemDescription(id, material))}</p></div></div>` +
      (stats.length ? `<div class="ajstats">${stats.join("")}</div>` : "") +
      sectionsHtml(how) +
      this.fontesHtml(id, { ...sources, criar: sources.criar.filter(({ r }) => r.id !== recipeId) }, material) +
      this.usosHtml(id)
    );
  },

  /** Where to get it. */
  fontesHtml(id: string, sources: ItemSources, material?: string): string {
    const { coleta, esfolar, saque, loja, criar, tesouro, outro } = sources;
    // Checked first because the sections below would all be dropped as empty and leave the reader
    // without an answer.
    if (!hasSource(sources)) {
      const text = ITEMS[id]?.type === "pet" ? "Dome o animal e guarde-o." : "Nenhuma fonte conhecida.";
      return sectionsHtml([{ heading: "Onde conseguir", lines: [line(text)] }]);
    }
    // The empty string stands for loot carried as such and is falsy, which is what parts the two
    // lists.
    const direct = saque.filter(({ sorteio }) => !sorteio);
    const drawn = saque.filter(({ sorteio }) => sorteio);
    // fromSkins works out the blade once for the item, so the first row speaks for all. The
    // heading mentions it only above tier 1.
    const blade = esfolar[0]?.lamina ?? 0;
    return sectionsHtml([
      { heading: "Coleta", lines: coleta.map((source) => gatherLine(source, this.game?.skill(source.skill) ?? 0)) },
      {
        heading: `Esfolar${blade > 1 ? ` (lâmina T${blade}+)` : ""}`,
        lines: esfolar.map(({ mob, q, tier, areas }) => this.mobLine(mob, `${q} por corpo`, tier, areas)),
      },
      {
        heading: "Saque",
        lines: direct.map(({ mob, a, b, chance, tier, areas }) =>
          this.mobLine(mob, `${amount(a, b)} · ${chanceText(chance)}`, tier, areas),
        ),
      },
      {
        heading: `Saque sorteado <small>${DRAWS[drawn[0]?.sorteio ?? ""] || "sorteio"}</small>`,
        lines: [
          ...drawn
            .slice(0, MOST_DRAWN)
            .map(({ mob, chance, tier, areas }) => this.mobLine(mob, chanceText(chance), tier, areas)),
          ...more(drawn.length - MOST_DRAWN, "criatura"),
        ],
      },
      {
        heading: "Mercadores",
        lines: loja.map(({ name, lote, preco, onde }) => {
          const lot = lote > 1 ? `${lote} por ` : "";
          return line(`<b>${escapeHtml(name)}</b> · ${lot}${preco} ouro<small>${escapeHtml(onde)}</small>`);
        }),
      },
      {
        heading: "Criação",
        lines: criar.slice(0, MOST_RECIPES).map(({ r }) => this.recipeBlock(r, recipeMaterial(r, material))),
      },
      {
        heading: "Tesouro",
        lines: tesouro.length
          ? [line(`Baú de mapa do tesouro nível ${tesouro.map(({ nivel }) => nivel).join(", ")}`)]
          : [],
      },
      { heading: "Outras fontes", lines: outro.map((text) => line(escapeHtml(text))) },
    ]);
  },

  /** What it is good for. */
  usosHtml(id: string): string {
    const { receitas, magias } = itemUses(id);
    const name = escapeHtml(ITEMS[id]?.name);
    const groups = new Map<string, string[]>();
    for (const { r, mat, q } of receitas) {
      const piece: ItemPiece = { id: r.out[0], ...(mat && r.fam && { mat }) };
      const product = escapeHtml(itemName(piece));
      const list = groups.get(r.station) ?? [];
      groups.set(r.station, list);
      list.push(
        `<button type="button" class="ajout"${data("ajopen", recipeKey(r, mat))} title="${product}: ${q}× ${name}">` +
          `${this.iconT(piece)}<span>${product}</span><b>${q}×</b></button>`,
      );
    }
    // The count covers all the recipes of a station, though the buttons stop at MOST_PRODUCTS: 20
    // recipes give "20 receitas", 18 buttons and a line for the other 2.
    const lines = [...groups].map(([station, list]) => {
      const count = `${list.length} receita${list.length > 1 ? "s" : ""}`;
      const rest = more(list.length - MOST_PRODUCTS).join("");
      return (
        `<h4>${escapeHtml(STATIONS[station]?.name ?? station)} <small>${count}</small></h4>` +
        `<div class="ajouts">${list.slice(0, MOST_PRODUCTS).join("")}</div>${rest}`
      );
    });
    if (magias.length) {
      // Sorted by circle on a copy, as sort changes its array in place; spells of one circle keep
      // the order they came in.
      const spells = [...magias]
        .sort((a, b) => a.c - b.c)
        .map(
          ({ spell, q, c }) =>
            `<button type="button" class="ajout"${data("ajopen", `mg:${spell}`)}><span class="tselo">` +
            `${this.artIcon(`magia_${spell}`, "book", "micon")}${tierBadge(spellTier(c))}</span>` +
            `<span>${escapeHtml(SPELLS[spell]?.name)}</span><b>${q}×</b></button>`,
        );
      lines.push(`<h4>Magias <small>${magias.length}</small></h4><div class="ajouts">${spells.join("")}</div>`);
    }
    return sectionsHtml([{ heading: "Para que serve", lines }]);
  },

  // Unlike the item page this needs a running game, since skill, chance and spellbook tier are the
  // player's own; without one it returns an empty string.
  ajudaMagiaHtml(id: string): string {
    const spell = SPELLS[id];
    const { game } = this;
    if (!spell || !game) return "";
    const tier = spellTier(spell.c);
    const known = game.knows(id);
    // Made once and shared by the reagents and the scroll, so the live census is taken a single
    // time for the page.
    const context = this.ajudaCtx();
    const state = known ? marked("ok", "no grimório") : marked("no", "não aprendida");
    // The chance is asked only for a spell that is known; 0.876 becomes "88%".
    const rows = spellRows(spell, {
      skill: game.skill("magia"),
      chance: known ? `${Math.round(game.castChance(id) * 100)}%` : "—",
      book: game.bookTier(),
    }).map(([name, value]) => `<div><dt>${name}</dt><dd>${value}</dd></div>`);
    return (
      `<div class="ajhead mg" style="--sc:${colorHex(spell.color)}"><div class="ajpic t${tier}">` +
      `${this.artIcon(`magia_${id}`, "book", "ajicon")}${tierBadge(tier)}</div>` +
      `<div><h2>${escapeHtml(spell.name)}</h2><p class="ajsub">${tierBadge(tier, "inl")} ${CIRCLE_NAMES[spell.c]} círculo · ` +
      `Tier ${ROMAN[tier]} · ${state}</p><p>${escapeHtml(this.spellText(spell))}</p></div></div>` +
      `<dl class="ajkv">${rows.join("")}</dl>` +
      sectionsHtml([
        {
          heading: "Reagentes",
          lines: Object.entries(spell.regs).map(
            ([reagent, n]) =>
              `<div class="ajreg">${this.chipIng(reagent, n)}<small>${whereToFind(reagent, context)}</small></div>`,
          ),
        },
        { heading: "Como aprender", lines: waysToLearn(id, context).map(line) },
      ])
    );
  },
});

/**
 * The second argument is the player's present skill and decides only whether the requirement is
 * marked as met; reaching the minimum exactly is enough.
 */
function gatherLine({ no, skill, min, tool, tier, areas, nota, rico }: GatherSource, own: number): string {
  const need = marked(own >= min ? "ok" : "no", `${escapeHtml(SKILLS[skill]?.name)} ${min}+`);
  const with_ = tool ? ` · ${tool}${tier > 1 ? ` T${tier}+` : ""}` : "";
  const where = areas.length ? areaTags(areas) : "nenhuma área conhecida";
  // A colon joins note and rich areas when both are there; if one is missing the other stands
  // alone, and with neither the text is empty and its element is left out.
  const note = [nota && escapeHtml(nota), rico?.length && areaTags(rico)].filter(Boolean).join(": ");
  return line(`<b>${escapeHtml(no)}</b> · ${need}${with_}<small>${where}</small>${note && `<small>${note}</small>`}`);
}

type Row = readonly [name: string, value: string];

function spellRows(spell: SpellDef, own: { skill: number; chance: string; book: number }): Row[] {
  const tier = spellTier(spell.c);
  // A circle with a negative or missing minimum counts as 0. The row below adds 40 for the certain
  // cast: a minimum of 20 reads "100% com 60".
  const min = Math.max(0, CIRCLE_MIN[spell.c] ?? 0);
  // Mentions the player's own book only when it falls short: a spell of tier 3 with a book of tier
  // 2 reads "T3+ (o seu: T2)".
  const book = own.book < tier ? ` (o seu: ${marked("no", `T${own.book}`)})` : "";
  return [
    ["Mana", String(CIRCLE_MANA[spell.c])],
    [
      "Skill necessária",
      `Magia <b class="${own.skill >= min ? "ok" : "no"}">${min}</b> (100% com ${min + 40}) · você ${decimal(own.skill)}`,
    ],
    ["Chance agora", own.chance],
    ["Grimório", `T${tier}+${book}`],
    ["Alvo", TARGETS[spell.target] ?? "—"],
    ...(spell.dur ? [["Duração", `${spell.dur} s`] as const] : []),
  ];
}

const names = (mobs: readonly string[]): string => mobs.map((mob) => escapeHtml(nameOfCreature(mob))).join(", ");

/** One line on where a reagent comes from. */
function whereToFind(id: string, context: SourceContext): string {
  const sources = itemSources(id, context);
  if (!sources) return "sem fonte conhecida";
  const { loja, saque, coleta, outro } = sources;
  const places = [...new Set(loja.map(({ onde }) => onde))];
  // fromLoot puts the best chances first, so the three that get named are the likeliest.
  const carriers = saque.filter(({ sorteio }) => !sorteio).map(({ mob }) => mob);
  const drawn = saque.filter(({ sorteio }) => sorteio).length;
  // Parts with nothing to say come out as 0 or an empty string and are filtered away below, so no
  // separator is left dangling.
  const parts = [
    places.length && `à venda: ${escapeHtml(places.join(", "))}`,
    carriers.length && `saque de ${names(carriers.slice(0, 3))}`,
    escapeHtml(coleta.map(({ no }) => no.toLowerCase()).join(", ")),
    drawn && `no saque de ${some(drawn, "criatura")}, por sorteio`,
    ...outro.map(escapeHtml),
  ];
  return parts.filter(Boolean).join(" · ") || "sem fonte conhecida";
}

function waysToLearn(spell: string, context: SourceContext): string[] {
  // The scroll's item id is built from the spell's. If there is no such item the list is empty and
  // the page drops the section.
  const scroll = itemSources(`perg_${spell}`, context);
  if (!scroll) return [];
  const { loja, saque, criar } = scroll;
  const ways: string[] = [];
  if (loja.length) {
    const vendors = loja.map(({ name, onde, preco }) => `${name} (${onde}, ${preco} ouro)`);
    ways.push(`Pergaminho à venda: ${escapeHtml(vendors.join(", "))}`);
  }
  if (saque.length) {
    // One creature can match with several rows of loot, so it is counted once here.
    const mobs = [...new Set(saque.map(({ mob }) => mob))];
    ways.push(
      `Pergaminho no saque de ${some(mobs.length, "criatura")} (${names(mobs.slice(0, 4))}${saque.length > 4 ? "…" : ""})`,
    );
  }
  if (criar.length) ways.push("Inscrição (Mesa do Escriba) copia o pergaminho de quem já sabe a magia");
  return ways;
}
