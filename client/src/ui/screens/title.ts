/*
 * Draws the title screen as one piece of HTML and then attaches its behaviour: continuing or
 * deleting a saved character, creating a new one, and the options. Both ways into the game share
 * the flag `fired`, hide the screen and store the server address before they call back. A deletion
 * draws the whole screen again from a shorter list. A change of graphics quality reloads the page,
 * and a draft carries the half-filled form across.
 */
import { readStored, writeStored } from "../../base/storage";
import { escapeHtml } from "../../base/text";
import { isHeroine, playerTitle } from "../../data/hero/skills";
import { currentSaveSlot, SAVE_SLOTS } from "../../game/rules/saves";
import { byId, onClick, query } from "../dom";
import { ICONS } from "../icons/icon-set";
import type { TitleOptions } from "../types";
import { createCreationForm } from "./creation";
import { creationFormHtml, heroSideHtml } from "./creation-markup";
import { crestSvg } from "./crest";
import { keepDraft, takeDraft } from "./draft";
import { LOGO } from "./loading-screen";
import { defaultServerUrl, SERVER_KEY } from "./server-address";

const QUALITY_KEY = "tessmar_quality";
const QUALITIES = [
  ["baixo", "Baixo"],
  ["medio", "Médio"],
  ["alto", "Alto"],
] as const;

function savedListHtml({ saves }: TitleOptions): string {
  // Who was played last comes first: one looks for him.
  const last = currentSaveSlot();
  // Sorted on a copy, since `sort` would reorder the caller's array. The sort is stable, so the
  // others keep their order: slots 0, 1, 2 with 2 played last become 2, 0, 1.
  const inOrder = [...saves].sort((a, b) => Number(b.slot === last) - Number(a.slot === last));
  const rows = inOrder.map(({ slot, save }) => {
    const account = save.conta ? ` · conta ${save.conta}` : "";
    return (
      `<div class="trow"><button type="button" class="tplay" data-slot="${slot}">${ICONS.sword}` +
      `<span>Continuar como <b>${escapeHtml(save.name)}</b><small>${escapeHtml(playerTitle(save.skills, isHeroine(save)) + account)}</small></span></button>` +
      `<button type="button" class="tdel" data-del="${slot}" title="Apagar ${escapeHtml(save.name)}" aria-label="Apagar ${escapeHtml(save.name)}">${ICONS.close}</button></div>`
    );
  });
  const foot =
    saves.length >= SAVE_SLOTS
      ? `<p class="tfull">${SAVE_SLOTS} de ${SAVE_SLOTS} personagens: apague um para criar outro.</p>`
      : `<button type="button" class="tlink" data-new>Criar novo personagem (${saves.length}/${SAVE_SLOTS})</button>`;
  return `<section class="tlist">${rows.join("")}${foot}</section>`;
}

/** Nobody's progress vanishes without a word. */
function unreadableHtml({ unreadable = [] }: TitleOptions): string {
  if (!unreadable.length) return "";
  // Slots count from 0 but are shown from 1, and the last comma becomes "e": slots 0, 1 and 3 read
  // "1, 2 e 4".
  const places = unreadable
    .map((slot) => slot + 1)
    .join(", ")
    .replace(/, (\d)$/, " e $1");
  const what =
    unreadable.length > 1
      ? `Os personagens dos espaços ${places} não puderam ser lidos. Os registros`
      : `O personagem do espaço ${places} não pôde ser lido. O registro`;
  return `<p class="tlost" role="alert">${what} ${unreadable.length > 1 ? "continuam guardados" : "continua guardado"} neste aparelho.</p>`;
}

function optionsHtml(server: string): string {
  // A stored value that is not in QUALITIES selects nothing, and the browser then shows the first
  // option.
  const quality = readStored(QUALITY_KEY) ?? "medio";
  const choices = QUALITIES.map(
    ([value, label]) => `<option value="${value}"${value === quality ? " selected" : ""}>${label}</option>`,
  );
  return (
    `<details class="topts"><summary>Opções</summary>` +
    `<label>Gráficos<select data-quality>${choices.join("")}</select></label>` +
    `<label>Servidor multijogador (opcional)<input type="text" data-server inputmode="url" autocomplete="off" ` +
    `spellcheck="false" placeholder="ws://IP-DO-SERVIDOR:7777" value="${escapeHtml(server)}"></label></details>`
  );
}

/**
 * The first screen: the saved characters, or the making of a new one. It ends with one call of `onContinue` or
 * `onStart`, and may be shown again after a deletion.
 */
export function showTitle(options: TitleOptions): void {
  const root = byId("title");
  if (!root) return;
  const { saves, preview, notice } = options;
  const has = saves.length > 0;
  const draft = takeDraft();
  let fired = false;

  // The address in a draft wins even when it is empty, because the player may have cleared the
  // field. An empty stored address, in contrast, gives way to the default. Names, notice and
  // address are escaped since they end up inside markup.
  root.innerHTML =
    `<div class="tcols"><div class="tside">${heroSideHtml({ preview: !!preview, back: has })}</div>` +
    `<div class="tmain"><header class="tbrand">${crestSvg("tcr")}${LOGO}<p>Mundo aberto · Profissões · Habilidades livres</p></header>` +
    `${unreadableHtml(options)}${has ? savedListHtml(options) : ""}${creationFormHtml({ skipIntro: has })}${optionsHtml(draft?.server ?? (readStored(SERVER_KEY) || defaultServerUrl()))}` +
    `<footer>beta 0.1 · funciona offline · progresso salvo no aparelho</footer></div></div>` +
    (notice ? `<p class="tnotice" role="alert">${escapeHtml(notice)}</p>` : "");
  root.classList.remove("hidden");

  /** The address that the game begins with; the next title shows it again. */
  const chosenServer = (): string => {
    const url = query<HTMLInputElement>("[data-server]", root)?.value.trim() ?? "";
    writeStored(SERVER_KEY, url);
    return url;
  };

  const form = createCreationForm(root, {
    ...(preview ? { preview } : {}),
    draft: draft?.form,
    submit(request) {
      // The flag is shared with the list below, so a second click or submit cannot start the game
      // twice.
      if (fired) return;
      fired = true;
      root.classList.add("hidden");
      options.onStart({ ...request, url: chosenServer() });
    },
  });

  // Needs `form` to exist already. The creation view has its looks refreshed, while the list
  // clears the preview with null.
  const show = (view: "list" | "create"): void => {
    root.classList.toggle("listing", view === "list");
    if (view === "create") form.refreshLooks();
    else preview?.(null);
  };
  // With no saves there is no list to show; otherwise a draft can bring the creation view back.
  const creating = !has || !!draft?.creating;
  show(creating ? "create" : "list");
  // The first button belongs to the character played last, so the keyboard can continue with him
  // at once.
  if (!creating) query(".tplay", root)?.focus({ preventScroll: true });
  if (draft) {
    // Opened before scrolling, as the closed section could leave the column too short to reach the
    // old position.
    query<HTMLDetailsElement>(".topts", root)!.open = true;
    query(".tmain", root)?.scrollTo(0, draft.top);
  }

  // Only an explicit false counts as gone; without the callback every slot is taken as present.
  const stillThere = (slot: number): boolean => options.stillThere?.(slot) !== false;

  onClick(root, "[data-slot]", (button) => {
    const slot = Number(button.dataset["slot"]);
    if (fired || !stillThere(slot)) return;
    fired = true;
    root.classList.add("hidden");
    preview?.(null);
    options.onContinue(slot, { url: chosenServer() });
  });
  onClick(root, "[data-del]", (button) => {
    const slot = Number(button.dataset["del"]);
    const save = saves.find((entry) => entry.slot === slot)?.save;
    if (!save || fired || !stillThere(slot)) return;
    const account = save.conta ? ` Ele também será apagado da conta "${save.conta}" no próximo login.` : "";
    // The question can stay open for long, so the slot is checked again after the answer.
    if (!confirm(`Apagar ${save.name}? Isso não pode ser desfeito.${account}`) || !stillThere(slot)) return;
    options.onDelete(slot);
    // The notice has been read by now and is not repeated. If this was the last save, the new
    // screen opens on the creation form.
    showTitle({ ...options, notice: "", saves: saves.filter((entry) => entry.slot !== slot) });
  });
  // Only a click goes back to the top; the first `show` does not, so that a draft keeps its scroll
  // position.
  const turnTo = (view: "list" | "create"): void => {
    show(view);
    query(".tmain", root)?.scrollTo(0, 0);
  };
  onClick(root, "[data-new]", () => turnTo("create"));
  onClick(root, "[data-back]", () => turnTo("list"));

  const quality = query<HTMLSelectElement>("[data-quality]", root);
  if (quality) {
    quality.onchange = () => {
      writeStored(QUALITY_KEY, quality.value);
      // Must come before the reload, which drops everything held in memory. The address goes along
      // as typed, neither trimmed nor stored under SERVER_KEY yet.
      keepDraft({
        form: form.draft(),
        creating: !root.classList.contains("listing"),
        server: query<HTMLInputElement>("[data-server]", root)?.value ?? "",
        top: query(".tmain", root)?.scrollTop ?? 0,
      });
      location.reload();
    };
  }
}
