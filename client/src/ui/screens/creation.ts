/*
 * Binds the creation markup to two sets of choices: the looks, kept as a map from kind to value,
 * and the allocation of skills and attributes, which the rules module changes. A click alters one
 * of them, and the matching redraw writes it back to the page and binds again the buttons it has
 * replaced. Entering the world checks name and allocation together and either points at the first
 * fault or submits the request. A draft taken from one form can seed the next.
 */
import { escapeHtml } from "../../base/text";
import { ofHeroine } from "../../data/grammar";
import { SKILLS, START } from "../../data/hero/skills";
import { TEMPLATES } from "../../data/hero/templates";
import { DEFAULT_SKIN, HAIR_COLORS, HAIR_STYLES } from "../../game/rules/appearance";
import type { Look, StatKey } from "../../game/types";
import { onClick, query, restartAnimation } from "../dom";
import type { CreationRequest, TitleOptions } from "../types";
import { chips, OUTFITS, stepHtml } from "./creation-markup";
import {
  type Allocation,
  changeSkill,
  changeStat,
  cleanName,
  creationFault,
  fromTemplate,
  skillCount,
  skillsLeft,
  specOf,
  statsLeft,
  toggleSkill,
} from "./creation-rules";

/** The form's page: its controls are found by the data attribute that names their kind. */
function formPage(root: HTMLElement) {
  return {
    // The cast hides a missing element, so use it only for selectors the markup is sure to
    // contain. Optional parts go through `query`.
    one: <E extends HTMLElement = HTMLElement>(selector: string) => query<E>(selector, root) as E,
    // Sets the class for the eye and aria-pressed for screen readers together, so the two cannot
    // drift apart.
    mark(kind: string, isChosen: (value: string) => boolean): void {
      for (const element of root.querySelectorAll<HTMLElement>(`[data-${kind}]`)) {
        const on = isChosen(element.dataset[kind] ?? "");
        element.classList.toggle("on", on);
        element.setAttribute("aria-pressed", String(on));
      }
    },
    // The call inside reaches the imported `onClick`, not this method: a method's name is no
    // variable within its own body.
    onClick(kind: string, choose: (value: string, element: HTMLElement) => void): void {
      onClick(root, `[data-${kind}]`, (element) => choose(element.dataset[kind] ?? "", element));
    },
  };
}

type FormPage = ReturnType<typeof formPage>;
type Looks = Pick<CreationRequest, "color" | "skin" | "look">;

/** Kind of a control to the chosen value. */
type Chosen = Record<"sex" | "hair" | "haircolor" | "beard" | "skin" | "outfit", string>;

/** Everything that was chosen and typed so far. */
export interface FormDraft {
  /**
   * As typed, not yet cleaned.
   */
  name: string;
  chosen: Chosen;
  allocation: Allocation;
  skipIntro: boolean;
}

/**
 * `chosen` is one object changed in place for the life of the form, so whoever holds it sees later
 * choices too.
 */
interface LooksForm {
  chosen: Chosen;
  looks(): Looks;
  refresh(): void;
}

/** Sex, hair, beard and colours. `refresh` shows what is chosen, and tells `onChange`. */
function bindLooks({ one, mark, onClick }: FormPage, draft: Chosen | undefined, onChange: () => void): LooksForm {
  // Defaults first, then the draft over them. Spreading an absent draft adds nothing, and a given
  // one is copied, not altered.
  const chosen: Chosen = {
    sex: "male",
    hair: "short",
    haircolor: HAIR_COLORS[1] ?? "#3a2416",
    beard: "0",
    skin: DEFAULT_SKIN,
    outfit: OUTFITS[0],
    ...draft,
  };

  const refresh = (): void => {
    const female = chosen.sex === "female";
    const styles = HAIR_STYLES[female ? "female" : "male"];
    // The styles differ by sex. A cut that the new list lacks falls to the first of that list, and
    // this has to happen before anything is marked.
    if (!styles.some(([id]) => id === chosen.hair)) chosen.hair = styles[0]?.[0] ?? "short";
    // Going back to male does not bring the former beard back.
    if (female) chosen.beard = "0";
    // This replaces the hair buttons, so marking and binding must come after it.
    one("[data-row=hair] div").innerHTML = chips("hair", styles);
    one("[data-row=beard]").classList.toggle("hidden", female);
    // Only the label's leading text node is changed; setting the text of the whole label would
    // delete the input inside it.
    one(".tname").firstChild!.textContent = female ? "Nome da heroína" : "Nome do herói";
    for (const [key, { name }] of Object.entries(TEMPLATES))
      one(`[data-template=${key}] b`).textContent = female ? ofHeroine(name) : name;
    for (const kind of Object.keys(chosen) as (keyof typeof chosen)[]) {
      mark(kind, (value) => value === chosen[kind]);
      onClick(kind, (value) => {
        chosen[kind] = value;
        refresh();
      });
    }
    // Last, so that the listener reads hair and beard already corrected.
    onChange();
  };

  const looks = (): Looks => {
    const { sex, hair, haircolor, beard, skin, outfit } = chosen;
    // Undoes the "0" that stands for no beard in the markup.
    const look = { sex, hair, hairColor: haircolor, beard: beard === "0" ? false : beard } as Look;
    return { color: outfit, skin, look };
  };
  return { chosen, looks, refresh };
}

/** Skills and attributes. Answers what is allotted now. */
function bindAllocation({ one, mark, onClick }: FormPage, draft?: Allocation): () => Allocation {
  // Hand changes alter this object in place, but a template replaces it. That is why callers get a
  // function and not the object.
  let allocation = draft ?? fromTemplate("guerreiro");

  const draw = (): void => {
    // The rules set the template to null after a hand change, so no card stays marked then.
    mark("template", (key) => key === allocation.template);
    for (const [stat, value] of Object.entries(allocation.stats))
      one(`[data-value=${stat}]`).textContent = String(value);
    const points = statsLeft(allocation);
    const stats = one("[data-left=stats]");
    stats.textContent = points === 0 ? "✓" : `${points} pts restantes`;
    // Attribute points must be spent to exactly 0, while leftover skill points are allowed: 5 left
    // is bad here and fine below. This mirrors `creationFault`.
    stats.classList.toggle("bad", points !== 0);
    const left = skillsLeft(allocation);
    const skills = one("[data-left=skills]");
    skills.textContent = `${skillCount(allocation)}/${START.skillCount} · ${left} pts restantes`;
    skills.classList.toggle("bad", left < 0);
    const chosen = Object.entries(allocation.skills).map(([id, value]) => {
      // Escaped here because `stepHtml` writes its label as it comes.
      const name = escapeHtml(SKILLS[id]?.name ?? id);
      const drop = `<button type="button" class="tdrop" data-remove="${id}" aria-label="Tirar ${name}">✕</button>`;
      return stepHtml("change", id, name, `<b>${value}</b>`, drop);
    });
    one(".tchosen").innerHTML = chosen.join("") || `<p class="tnote">Toque nas skills abaixo para escolher.</p>`;
    // The list above was just rebuilt, so its step and drop buttons are new and need their
    // handlers again.
    onClick("change", (id, button) => apply(changeSkill(allocation, id, Number(button.dataset["by"])), button));
    onClick("remove", (id, button) => apply(toggleSkill(allocation, id), button));
    mark("skill", (id) => id in allocation.skills);
  };
  /** Shows an accepted change; a refused one shakes its button, so that the tap was not for nothing. */
  const apply = (accepted: boolean, button: HTMLElement): void => {
    if (accepted) draw();
    else restartAnimation(button, "refused");
  };
  const tellSkill = (button: HTMLElement): void => {
    // Empties the lines of every group, so that only the last touched skill is explained.
    for (const line of one("section").querySelectorAll(".ttold")) line.textContent = "";
    const line = button.parentElement?.querySelector(".ttold");
    if (line) line.textContent = `${button.textContent}: ${button.title}`;
  };
  // Bound once, outside `draw`, because these buttons are never replaced.
  onClick("stat", (stat, button) =>
    apply(changeStat(allocation, stat as StatKey, Number(button.dataset["by"])), button),
  );
  onClick("skill", (id, button) => {
    // The explanation follows even when the choice was refused.
    apply(toggleSkill(allocation, id), button);
    tellSkill(button);
  });
  onClick("template", (key) => {
    // Drops all points moved by hand.
    allocation = fromTemplate(key);
    draw();
  });
  draw();
  return () => allocation;
}

/**
 * Building the form does not show the looks. Call `refreshLooks` once afterwards: until then the
 * hair row is empty and the look buttons have no handlers.
 */
export interface CreationForm {
  /** Shows the chosen looks on the form and on the turning character. */
  refreshLooks(): void;
  draft(): FormDraft;
}

interface FormOptions {
  preview?: NonNullable<TitleOptions["preview"]>;
  /** What was chosen before the page started anew. */
  draft?: FormDraft | undefined;
  submit(request: Omit<CreationRequest, "url">): void;
}

/** Brings the creation form to life. The form keeps its own choices until it is built anew. */
export function createCreationForm(root: HTMLElement, { preview, draft, submit }: FormOptions): CreationForm {
  const page = formPage(root);
  const { chosen, looks, refresh } = bindLooks(page, draft?.chosen, () => {
    // The stage is missing when the page was built without a preview, and nothing is drawn while
    // the root carries "listing".
    const stage = query("#tprev", root);
    if (preview && stage && !root.classList.contains("listing")) preview(stage, { ...looks(), name: "" });
  });
  const allocation = bindAllocation(page, draft?.allocation);

  const field = page.one<HTMLInputElement>(".tname input");
  const skip = query<HTMLInputElement>(".tskip input", root);
  if (draft) field.value = draft.name;
  if (draft && skip) skip.checked = draft.skipIntro;
  const showFault = (on: boolean): void => {
    field.classList.toggle("err", on);
    page.one(".tfault").classList.toggle("hidden", !on);
  };
  const enter = (): void => {
    // Takes the raw text, since the check cleans it itself: " <Al> " counts as two letters and is
    // refused.
    const fault = creationFault(field.value, allocation());
    if (fault === "name") {
      showFault(true);
      field.focus();
    } else if (fault) {
      // The fault is "stats" or "skills" here, which is also the data-left name of the counter to
      // show.
      const line = page.one(`[data-left=${fault}]`);
      line.scrollIntoView({ block: "center", behavior: "smooth" });
      restartAnimation(line, "flash");
    } else {
      submit({
        ...looks(),
        name: cleanName(field.value),
        spec: specOf(allocation()),
        skipIntro: skip?.checked ?? false,
      });
    }
  };
  field.oninput = () => showFault(false);
  field.onkeydown = (event) => {
    // Enter only leaves the field; entering the world needs the button.
    if (event.key === "Enter") field.blur();
  };
  page.one(".tgo").onclick = enter;
  return {
    refreshLooks: refresh,
    // Hands out the live choices and allocation, not copies, so store them at once if later clicks
    // must not show.
    draft: () => ({ name: field.value, chosen, allocation: allocation(), skipIntro: skip?.checked ?? false }),
  };
}
