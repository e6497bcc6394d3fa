import { escapeHtml } from "../../base/text";
import { SKILLS, START, STAT_LABEL } from "../../data/hero/skills";
import { TEMPLATES } from "../../data/hero/templates";
import { BEARD_STYLES, DEFAULT_SKIN, HAIR_COLORS, HAIR_STYLES, SKIN_TONES } from "../../game/rules/appearance";
import type { Look, StatKey } from "../../game/types";
import { query, restartAnimation } from "../dom";
import { ICONS } from "../icons/icon-set";
import { hudPicture, TEMPLATE_PICTURES } from "../icons/pictures";
import type { CreationRequest, TitleOptions } from "../types";
import {
  type Allocation,
  changeSkill,
  changeStat,
  cleanName,
  creationFault,
  fromTemplate,
  NAME_MAX,
  STEP,
  skillCount,
  skillsLeft,
  specOf,
  statsLeft,
  toggleSkill,
} from "./creation-rules";

const OUTFITS = ["#2f6fd6", "#c0392b", "#27ae60", "#8e44ad", "#d68910", "#16a085", "#7f8c8d", "#e84393"] as const;

const STATS = Object.entries(STAT_LABEL) as [StatKey, string][];

/** The hero's side of the screen, which stays in sight while the form scrolls. */
export const heroSideHtml = ({ preview, back }: { preview: boolean; back: boolean }): string =>
  `${preview ? `<div id="tprev" class="tprev dollview"><div class="dollhint">Arraste para girar</div></div>` : ""}` +
  `<div class="thero"><label class="tname">Nome do herói<input type="text" maxlength="${NAME_MAX}" placeholder="Seu nome" autocomplete="off" autocapitalize="words" spellcheck="false" enterkeyhint="done"></label>` +
  `<button type="button" class="tgo">${ICONS.sword}Entrar no mundo</button>` +
  `${back ? `<button type="button" class="tlink" data-back>Voltar aos personagens</button>` : ""}</div>`;

const swatches = (kind: string, colors: readonly (readonly [color: string, label: string])[]): string =>
  colors
    .map(
      ([color, label]) =>
        `<button type="button" class="sw" data-${kind}="${color}" style="--c:${color}" title="${escapeHtml(label)}" aria-label="${escapeHtml(label)}"></button>`,
    )
    .join("");

const chips = (kind: string, entries: readonly (readonly [value: string, label: string])[]): string =>
  entries
    .map(([value, label]) => `<button type="button" class="chip" data-${kind}="${value}">${escapeHtml(label)}</button>`)
    .join("");

const row = (label: string, content: string, name = ""): string =>
  `<div class="tline"${name && ` data-row="${name}"`}><span>${label}</span><div>${content}</div></div>`;

function skillChipsHtml(): string {
  const groups = new Map<string, string[]>();
  for (const [id, skill] of Object.entries(SKILLS)) {
    const list = groups.get(skill.group) ?? [];
    list.push(`<button type="button" class="chip" data-skill="${id}">${escapeHtml(skill.name)}</button>`);
    groups.set(skill.group, list);
  }
  return [...groups].map(([group, list]) => row(group, list.join(""))).join("");
}

export function creationFormHtml({ skipIntro }: { skipIntro: boolean }): string {
  const cards = Object.entries(TEMPLATES).map(
    ([key, template]) =>
      `<button type="button" class="tcard" data-template="${key}"><i>${hudPicture(TEMPLATE_PICTURES[key])}</i>` +
      `<span><b>${escapeHtml(template.name)}</b><small>${escapeHtml(template.desc)}</small></span></button>`,
  );
  const stats = STATS.map(
    ([stat, label]) =>
      `<div class="tstep"><span>${label}</span><button type="button" data-stat="${stat}" data-by="${-STEP}" aria-label="Menos ${label}">−</button>` +
      `<b data-value="${stat}"></b><button type="button" data-stat="${stat}" data-by="${STEP}" aria-label="Mais ${label}">+</button></div>`,
  );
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
    row(
      "Cor",
      swatches(
        "haircolor",
        HAIR_COLORS.map((color) => [color, `Cabelo ${color}`] as const),
      ),
    ) +
    row(
      "Barba",
      chips(
        "beard",
        BEARD_STYLES.map(([value, label]) => [value === false ? "0" : value, label] as const),
      ),
      "beard",
    ) +
    row("Pele", swatches("skin", SKIN_TONES)) +
    row(
      "Roupa",
      swatches(
        "outfit",
        OUTFITS.map((color) => [color, `Roupa ${color}`] as const),
      ),
    ) +
    `<h2>Ofício e skills</h2><p class="tnote">Modelos prontos (opcional) — ou monte o seu: escolha até ${START.skillCount} skills. Todas as outras podem ser aprendidas jogando.</p>` +
    `<div class="tcards">${cards.join("")}</div>` +
    `<h3>Atributos<em data-left="stats"></em></h3><div class="tstats">${stats.join("")}</div>` +
    `<h3>Skills iniciais<em data-left="skills"></em></h3><div class="tchosen"></div>${skillChipsHtml()}` +
    `${skipIntro ? `<label class="tskip"><input type="checkbox">Pular a introdução (primeiros passos)</label>` : ""}</section>`
  );
}

export interface CreationForm {
  /** Shows the chosen looks on the form and on the turning character. */
  refreshLooks(): void;
}

interface FormOptions {
  preview?: NonNullable<TitleOptions["preview"]>;
  submit(request: Omit<CreationRequest, "url">): void;
}

/** Brings the creation form to life. The form keeps its own choices until it is built anew. */
export function createCreationForm(root: HTMLElement, { preview, submit }: FormOptions): CreationForm {
  const one = <E extends HTMLElement = HTMLElement>(selector: string) => query<E>(selector, root) as E;
  const all = (selector: string) => [...root.querySelectorAll<HTMLElement>(selector)];
  /** Marks the one element whose data value is chosen. */
  const mark = (kind: string, chosen: string | null): void => {
    for (const element of all(`[data-${kind}]`)) {
      const on = element.dataset[kind] === chosen;
      element.classList.toggle("on", on);
      element.setAttribute("aria-pressed", String(on));
    }
  };
  const onClick = (kind: string, choose: (value: string, element: HTMLElement) => void): void => {
    for (const element of all(`[data-${kind}]`)) element.onclick = () => choose(element.dataset[kind] ?? "", element);
  };

  // ---- looks
  const look: Look = { sex: "male", hair: "short", hairColor: HAIR_COLORS[1] ?? "#3a2416", beard: false };
  let outfit: string = OUTFITS[0];
  let skin: string = DEFAULT_SKIN;

  const refreshLooks = (): void => {
    const styles = HAIR_STYLES[look.sex];
    if (!styles.some(([id]) => id === look.hair)) look.hair = styles[0]?.[0] ?? "short";
    if (look.sex === "female") look.beard = false;
    one("[data-row=hair] div").innerHTML = chips("hair", styles);
    onClick("hair", (value) => {
      look.hair = value;
      refreshLooks();
    });
    one("[data-row=beard]").classList.toggle("hidden", look.sex === "female");
    mark("sex", look.sex);
    mark("hair", look.hair);
    mark("beard", look.beard || "0");
    mark("haircolor", look.hairColor);
    mark("skin", skin);
    mark("outfit", outfit);
    const stage = query("#tprev", root);
    if (preview && stage && !root.classList.contains("listing"))
      preview(stage, { color: outfit, skin, name: "", look: { ...look } });
  };
  const looksHandler = (kind: string, choose: (value: string) => void): void =>
    onClick(kind, (value) => {
      choose(value);
      refreshLooks();
    });
  looksHandler("sex", (value) => {
    look.sex = value === "female" ? "female" : "male";
  });
  looksHandler("beard", (value) => {
    look.beard = value === "0" ? false : (value as Look["beard"]);
  });
  looksHandler("haircolor", (value) => {
    look.hairColor = value;
  });
  looksHandler("skin", (value) => {
    skin = value;
  });
  looksHandler("outfit", (value) => {
    outfit = value;
  });

  // ---- skills and attributes
  let allocation: Allocation = fromTemplate("guerreiro");

  const drawAllocation = (): void => {
    mark("template", allocation.template);
    for (const [stat] of STATS) one(`[data-value=${stat}]`).textContent = String(allocation.stats[stat]);
    const points = statsLeft(allocation);
    const stats = one("[data-left=stats]");
    stats.textContent = points === 0 ? "✓" : `${points} pts restantes`;
    stats.classList.toggle("bad", points !== 0);
    const left = skillsLeft(allocation);
    const skills = one("[data-left=skills]");
    skills.textContent = `${skillCount(allocation)}/${START.skillCount} · ${left} pts restantes`;
    skills.classList.toggle("bad", left < 0);
    const chosen = Object.entries(allocation.skills).map(([id, value]) => {
      const name = escapeHtml(SKILLS[id]?.name ?? id);
      return (
        `<div class="tstep"><span>${name}</span><button type="button" data-change="${id}" data-by="${-STEP}" aria-label="Menos ${name}">−</button>` +
        `<b>${value}</b><button type="button" data-change="${id}" data-by="${STEP}" aria-label="Mais ${name}">+</button>` +
        `<button type="button" class="tdrop" data-remove="${id}" aria-label="Tirar ${name}">✕</button></div>`
      );
    });
    one(".tchosen").innerHTML = chosen.join("") || `<p class="tnote">Toque nas skills abaixo para escolher.</p>`;
    onClick("change", (id, button) => apply(changeSkill(allocation, id, Number(button.dataset["by"])), button));
    onClick("remove", (id, button) => apply(toggleSkill(allocation, id), button));
    for (const chip of all("[data-skill]")) {
      const on = (chip.dataset["skill"] ?? "") in allocation.skills;
      chip.classList.toggle("on", on);
      chip.setAttribute("aria-pressed", String(on));
    }
  };
  /** Shows an accepted change; a refused one shakes its button, so that the tap was not for nothing. */
  const apply = (accepted: boolean, button: HTMLElement): void => {
    if (accepted) drawAllocation();
    else restartAnimation(button, "refused");
  };
  onClick("stat", (stat, button) =>
    apply(changeStat(allocation, stat as StatKey, Number(button.dataset["by"])), button),
  );
  onClick("skill", (id, button) => apply(toggleSkill(allocation, id), button));
  onClick("template", (key) => {
    allocation = fromTemplate(key);
    drawAllocation();
  });

  // ---- into the world
  const field = one<HTMLInputElement>(".tname input");
  const enter = (): void => {
    const fault = creationFault(field.value, allocation);
    if (fault === "name") {
      field.classList.add("err");
      field.focus();
    } else if (fault) {
      const line = one(`[data-left=${fault}]`);
      line.scrollIntoView({ block: "center", behavior: "smooth" });
      restartAnimation(line, "flash");
    } else {
      submit({
        name: cleanName(field.value),
        color: outfit,
        skin,
        look: { ...look },
        spec: specOf(allocation),
        skipIntro: query<HTMLInputElement>(".tskip input", root)?.checked ?? false,
      });
    }
  };
  field.oninput = () => field.classList.remove("err");
  field.onkeydown = (event) => {
    if (event.key === "Enter") field.blur();
  };
  one(".tgo").onclick = enter;
  drawAllocation();
  return { refreshLooks };
}
