/*
 * Builds the creation page as HTML strings and keeps no state. Each choice is a button whose data
 * attribute names its kind and holds its value, and `creation.ts` finds, marks and listens to the
 * buttons through it. Several places are left empty on purpose, such as the hair row, the
 * attribute values, the counters and the list of chosen skills; the form fills them once it is
 * bound. It also uses `chips` and `stepHtml` again for the parts it redraws.
 */
import { escapeHtml } from "../../base/text";
import { SKILL_DESC, SKILLS, START, STAT_LABEL } from "../../data/hero/skills";
import { TEMPLATES } from "../../data/hero/templates";
import { BEARD_STYLES, HAIR_COLORS, SKIN_TONES } from "../../game/rules/appearance";
import { ICONS } from "../icons/icon-set";
import { hudPicture, TEMPLATE_PICTURES } from "../icons/pictures";
import { NAME_MAX, NAME_MIN, STEP } from "./creation-rules";

/** The page markup of the making of a character. `creation.ts` brings it to life. */

export const OUTFITS = [
  "#2f6fd6",
  "#c0392b",
  "#27ae60",
  "#8e44ad",
  "#d68910",
  "#16a085",
  "#7f8c8d",
  "#e84393",
] as const;
/**
 * Matched to OUTFITS by position: index 2 pairs "#27ae60" with "verde". Reorder both lists
 * together.
 */
const OUTFIT_NAMES = ["azul", "vermelha", "verde", "roxa", "laranja", "turquesa", "cinza", "rosa"];

/** In the order of the hair colours. */
const HAIR_NAMES = [
  ...["preto", "castanho-escuro", "castanho", "ruivo-escuro", "ruivo"],
  ...["loiro-escuro", "loiro", "loiro-claro", "grisalho", "branco"],
];

/** The hero's side of the screen, which stays in sight while the form scrolls. */
export const heroSideHtml = ({ preview, back }: { preview: boolean; back: boolean }): string =>
  `${preview ? `<div id="tprev" class="tprev dollview"><div class="dollhint">Arraste para girar</div></div>` : ""}` +
  `<div class="thero"><label class="tname">Nome do herói<input type="text" maxlength="${NAME_MAX}" placeholder="Seu nome" autocomplete="off" autocapitalize="words" spellcheck="false" enterkeyhint="done"></label>` +
  `<p class="tfault hidden" role="alert">O nome precisa de ${NAME_MIN} a ${NAME_MAX} letras.</p>` +
  `<button type="button" class="tgo">${ICONS.sword}Entrar no mundo</button>` +
  `${back ? `<button type="button" class="tlink" data-back>Voltar aos personagens</button>` : ""}</div>`;

/**
 * Pairs each colour with a spoken label, such as "#2f6fd6" with "Roupa azul". A colour without a
 * name is labelled with its own code.
 */
const named = (what: string, colors: readonly string[], names: readonly string[]) =>
  colors.map((color, i) => [color, `${what} ${names[i] ?? color}`] as const);

/**
 * The kind must be lower case without hyphens: HTML lowers attribute names, and the form reads the
 * value back as `dataset[kind]`. Only the label is escaped, so kind and colour must hold no
 * quotes.
 */
const swatches = (kind: string, colors: readonly (readonly [color: string, label: string])[]): string =>
  colors
    .map(
      ([color, label]) =>
        `<button type="button" class="sw" data-${kind}="${color}" style="--c:${color}" title="${escapeHtml(label)}" aria-label="${escapeHtml(label)}"></button>`,
    )
    .join("");

/**
 * The third entry becomes the button's title, from which the form also copies the text told under
 * a skill row. An empty one leaves the attribute out.
 */
export const chips = (
  kind: string,
  entries: readonly (readonly [value: string, label: string, told?: string])[],
): string =>
  entries
    .map(
      ([value, label, told]) =>
        `<button type="button" class="chip" data-${kind}="${value}"${told ? ` title="${escapeHtml(told)}"` : ""}>${escapeHtml(label)}</button>`,
    )
    .join("");

/**
 * Without a name the `&&` yields the empty string, so no data-row is written. The form needs the
 * name only on rows that it refills or hides.
 */
const row = (label: string, content: string, name = ""): string =>
  `<div class="tline"${name && ` data-row="${name}"`}><span>${label}</span><div>${content}</div></div>`;

/** A value between its two buttons. */
export const stepHtml = (kind: "stat" | "change", id: string, label: string, value: string, more = ""): string => {
  // The step travels as text in data-by, "-5" or "5", and the form turns it back into a number.
  // The sign is only for the eye.
  const button = (by: number, word: string, sign: string): string =>
    `<button type="button" data-${kind}="${id}" data-by="${by}" aria-label="${word} ${label}">${sign}</button>`;
  // Label, value and `more` go in as markup, so a caller escapes plain text beforehand.
  return `<div class="tstep"><span>${label}</span>${button(-STEP, "Menos", "−")}${value}${button(STEP, "Mais", "+")}${more}</div>`;
};

/**
 * Groups appear in the order in which SKILLS first names them, and skills keep their order inside
 * a group. The small line must stay in the same parent as its chips, because the form looks for it
 * there.
 */
function skillChipsHtml(): string {
  const groups = new Map<string, [id: string, name: string, told: string][]>();
  for (const [id, { name, group }] of Object.entries(SKILLS))
    groups.set(group, [...(groups.get(group) ?? []), [id, name, SKILL_DESC[id]?.[0] ?? ""]]);
  // A finger calls up no tooltip: what a skill is good for is also told under its row.
  return [...groups]
    .map(([group, skills]) => row(group, `${chips("skill", skills)}<small class="ttold" aria-live="polite"></small>`))
    .join("");
}

/**
 * Nothing is marked as chosen here. The skip box is left out unless asked for, so its reader has
 * to allow for its absence.
 */
export function creationFormHtml({ skipIntro }: { skipIntro: boolean }): string {
  // The name stands in a <b> of its own because the form rewrites it when the sex changes.
  const cards = Object.entries(TEMPLATES).map(
    ([key, template]) =>
      `<button type="button" class="tcard" data-template="${key}"><i>${hudPicture(TEMPLATE_PICTURES[key])}</i>` +
      `<span><b>${escapeHtml(template.name)}</b><small>${escapeHtml(template.desc)}</small></span></button>`,
  );
  // These buttons outlive every redraw; only the text of the empty <b> changes.
  const stats = Object.entries(STAT_LABEL).map(([stat, label]) =>
    stepHtml("stat", stat, label, `<b data-value="${stat}"></b>`),
  );
  // A data attribute holds text only, so the beard value false is written as "0" and turned back
  // when the looks are gathered. The data-left names "stats" and "skills" equal the fault names of
  // the rules, by which the form finds the line to flash.
  return (
    `<section class="tform"><h2>Aparência</h2>` +
    row(
      "Sexo",
      chips("sex", [
        ["male", "Masculino"],
        ["female", "Feminino"],
      ]),
    ) +
    row("Cabelo", "", "hair") +
    row("Cor", swatches("haircolor", named("Cabelo", HAIR_COLORS, HAIR_NAMES))) +
    row(
      "Barba",
      chips(
        "beard",
        BEARD_STYLES.map(([value, label]) => [value === false ? "0" : value, label] as const),
      ),
      "beard",
    ) +
    row("Pele", swatches("skin", SKIN_TONES)) +
    row("Roupa", swatches("outfit", named("Roupa", OUTFITS, OUTFIT_NAMES))) +
    `<h2>Ofício e skills</h2><p class="tnote">Modelos prontos (opcional) — ou monte o seu: escolha até ${START.skillCount} skills. Todas as outras podem ser aprendidas jogando.</p>` +
    `<div class="tcards">${cards.join("")}</div>` +
    `<h3>Atributos<em data-left="stats"></em></h3><div class="tstats">${stats.join("")}</div>` +
    `<h3>Skills iniciais<em data-left="skills"></em></h3><div class="tchosen"></div>${skillChipsHtml()}` +
    `${skipIntro ? `<label class="tskip"><input type="checkbox">Pular a introdução (primeiros passos)</label>` : ""}</section>`
  );
}
