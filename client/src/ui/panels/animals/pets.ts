/*
 * Draws a card for each of the player's animals, carries out what its buttons ask and keeps open
 * cards current. htmlPets writes the cards in the order of game.pets, deedsOf chooses most of
 * their buttons, and bindPets looks the clicked one up in DEEDS, then closes or rewrites the
 * panel. drawPets later pairs cards with animals by index, so both must keep the same order.
 */
import { decimal, escapeHtml } from "../../../base/text";
import type { Creature } from "../../../combat/types";
import { itemName, MAX_FOLLOWERS } from "../../../data";
import { o } from "../../../data/grammar";
import { cleanPetName, wayToWake } from "../../../data/pets";
import type { Game } from "../../../game/types";
import { query } from "../../dom";
import { hudFeature } from "../../hud/feature";
import type { Hud } from "../../hud/hud";
import { data, onData } from "../../markup";

/** The animals, each with a card: how it is, what it was told, and what else can be done with it. */

const HELP =
  "Para domar: toque num animal e use &quot;Domar&quot; (ou o atalho). Cavalos, lhamas, búfalos, emas-gigantes, corcéis " +
  "e grifos podem ser montados. &quot;Guardar na bolsa&quot; leva o animal como item (não ocupa vaga de seguidor); use o item para soltar.";
const NONE =
  "Você ainda não tem animais. Tente domar um cavalo nos campos a oeste da vila, ou compre um com o Cavalariço Rui.";

/** What a button does. Afterwards the panel is written anew, unless the answer closes it. */
type Deed = (hud: Hud, game: Game, pet: Creature) => "close" | undefined;

/**
 * Makes a deed out of a command for the animal. With closes set, the answer is close and bindPets
 * shuts the panel instead of writing it anew.
 */
const order =
  (command: "seguir" | "ficar" | "atacar" | "montar", closes = false): Deed =>
  (_, game, pet) => {
    game.petCommand(pet, command);
    return closes ? "close" : undefined;
  };

const DEEDS = {
  seguir: order("seguir"),
  ficar: order("ficar"),
  atacar: order("atacar", true),
  montar: order("montar", true),
  // void turns whatever the call returns into undefined, the answer after which the panel is
  // written anew.
  desmontar: (_, game) => void game.dismount(),
  tratar: (_, game, pet) => void game.useBandage(pet),
  // prompt blocks the page, so a key let go meanwhile may not be noticed; the controls are
  // released first. If cleanPetName leaves nothing, the old name stays and nothing is saved.
  nome(hud, game, pet) {
    hud.releaseControls();
    const name = cleanPetName(prompt("Novo nome:", pet.name));
    if (!name) return undefined;
    pet.petName = name;
    game.save();
    return undefined;
  },
  // The panel closes only when stowPet reports success; otherwise it is written anew and the
  // animal's card stays in reach.
  guardar: (_, game, pet) => (game.stowPet(pet) ? "close" : undefined),
  vestir: (_, game, pet) => void game.wearBarda(pet),
  despir: (_, game, pet) => void game.takeBarda(pet),
  liberar(hud, game, pet) {
    hud.releaseControls();
    if (confirm(`Libertar ${pet.name}?`)) game.petCommand(pet, "liberar");
    return undefined;
  },
} satisfies { [deed: string]: Deed };

type DeedName = keyof typeof DEEDS;

const isSummoned = (pet: Creature): boolean => !!(pet.summoned || pet.def.summoned);
/**
 * Whole percent for the width of the bar. hp is rounded before the division, so 45.4 of 90 counts
 * as 45 and gives 50; hp below zero gives 0.
 */
const health = ({ hp, maxHp }: Creature): number => Math.max(0, Math.round((Math.round(hp) / maxHp) * 100));
/** The order that is lit. */
const orderOf = (pet: Creature): DeedName | null => (pet.mounted ? null : pet.command);

function factsOf(pet: Creature): string {
  const { barda } = pet;
  const end = o(pet.def.name);
  // Rounded before it is tested, so 0.4 already reads gasta while 0.5 still shows 1. The fallback
  // of 1 is not seen, since without barda that fact is left out.
  const dura = Math.round(barda?.dura ?? 1);
  return [
    pet.def.name,
    barda && `${itemName({ id: "barda", mat: barda.mat })} (${dura > 0 ? dura : "gasta"})`,
    pet.def.pack && "carga",
    isSummoned(pet) && `invocad${end}`,
    pet.mounted && `montad${end}`,
    !pet.alive && `mort${end}`,
  ]
    .filter(Boolean)
    .join(" · ");
}

/** The four orders that a fight or a ride needs, and the rest. */
function deedsOf(pet: Creature, hasBarding: boolean): [orders: [DeedName, string][], rest: [DeedName, string][]] {
  // The dead take no orders. Libertar is missing from both lists because petCardHtml adds it to
  // each card, so a dead animal can still be let go.
  if (!pet.alive) return [[], []];
  const orders: [DeedName, string][] = [
    ["seguir", "Seguir"],
    ["ficar", "Ficar"],
    ["atacar", "Atacar alvo"],
  ];
  if (pet.def.mount) orders.push(pet.mounted ? ["desmontar", "Desmontar"] : ["montar", "Montar"]);
  const rest: [DeedName, string][] = [
    ["tratar", "Tratar"],
    ["nome", "Nome"],
  ];
  if (!isSummoned(pet) && !pet.mounted) rest.push(["guardar", "Guardar na bolsa"]);
  // Only a kind that can wear barding, and without a rider, gets one of these two. Worn barding
  // can be taken off; putting it on is offered only if the bag holds some.
  if (pet.def.barding && !pet.mounted) {
    if (pet.barda) rest.push(["despir", "Tirar barda"]);
    else if (hasBarding) rest.push(["vestir", "Vestir barda"]);
  }
  return [orders, rest];
}

export const petsPanelOps = hudFeature({
  /** The opening of the panel in which the wanted card was brought to the top. */
  petsShownAt: -1,

  htmlPets(): string {
    const { game } = this;
    if (!game) return "";
    const skills = (["domar", "conhecimento", "veterinaria"] as const).map((id) => decimal(game.skill(id)));
    const head =
      `<p class="muted">Seguidores ${game.followers()}/${MAX_FOLLOWERS} · Domar ${skills[0]} · Conhecimento Animal ${skills[1]} · ` +
      `Veterinária ${skills[2]}<span class="hint">. ${HELP}</span></p>`;
    const cards = game.pets.map((pet) => this.petCardHtml(pet));
    return head + (cards.join("") || `<p class="cnote">${NONE}</p>`);
  },

  petCardHtml(pet: Creature): string {
    const { game } = this;
    const hasBarding = !!game?.state.inv.some((stack) => stack.id === "barda");
    const lit = orderOf(pet);
    const button = ([deed, label]: [DeedName, string]): string =>
      `<button type="button" class="btn${deed === lit ? " on" : ""}${deed === "liberar" ? " danger" : ""}"${data("petdo", deed)}>${label}</button>`;
    const [orders, rest] = deedsOf(pet, hasBarding);
    const classes = ["petcard", game?.target === pet && "sel", !pet.alive && "dead"].filter(Boolean).join(" ");
    return (
      `<section class="${classes}"${data("pet", pet.id)}><header>${this.petIcon(pet.type, "vicon")}` +
      `<div><b>${escapeHtml(pet.name)}</b><small>${escapeHtml(factsOf(pet))}</small>` +
      `<i class="pethp"><i style="width:${health(pet)}%"></i></i></div></header>` +
      (pet.alive || isSummoned(pet) ? "" : `<p class="muted">${wayToWake(pet.def.name)}</p>`) +
      (orders.length ? `<div class="orders">${orders.map(button).join("")}</div>` : "") +
      `<div class="rest">${[...rest, ["liberar", "Libertar"] as [DeedName, string]].map(button).join("")}</div></section>`
    );
  },

  bindPets(panel: HTMLElement): void {
    const { game } = this;
    if (!game) return;
    const petOf = (element: Element | null): Creature | undefined => {
      // A missing card or mark gives NaN, which equals no id, so the search finds no animal and
      // the callers stop.
      const id = Number(element?.closest<HTMLElement>("[data-pet]")?.dataset["pet"]);
      return game.pets.find((pet) => pet.id === id);
    };
    onData(panel, "petdo", (deed, event) => {
      // The button lies inside the card, which has a click of its own; without this a deed would
      // also select the animal.
      event.stopPropagation();
      const pet = petOf(event.currentTarget as Element);
      if (!pet) return;
      const then = DEEDS[deed as DeedName](this, game, pet);
      if (then === "close") this.closePanel();
      else this.renderPanel();
    });
    onData(panel, "pet", (_, event) => {
      const pet = petOf(event.currentTarget as Element);
      if (!pet?.alive) return;
      game.selectPet(pet);
      this.renderPanel();
    });
    // The wanted card is brought up once for each opening. Later bindings in the same opening,
    // such as after a deed, leave the scrolling to the player.
    if (this.petsShownAt === this.panelOpened) return;
    this.petsShownAt = this.panelOpened;
    // Without a panelArg the number is NaN, which matches no card, and the panel stays where it
    // is.
    const card = query(`[data-pet="${Number(this.panelArg ?? Number.NaN)}"]`, panel);
    const body = query(".pbody", panel);
    // Leaves 6 px above the card: with its top at 300 and that of the body at 100, the panel
    // scrolls down by 194.
    if (card && body) body.scrollTop += card.getBoundingClientRect().top - body.getBoundingClientRect().top - 6;
  },

  /** Wounds, and orders that ended by themselves, show without writing the panel anew. */
  drawPets({ pets }: Game): void {
    const cards = this.panel.querySelectorAll<HTMLElement>(".petcard");
    let changed = cards.length !== pets.length;
    cards.forEach((card, i) => {
      const pet = pets[i];
      // True when card and animal disagree: a living animal on a card marked dead, or the reverse.
      // Such a card needs other buttons, so the whole panel is refreshed at the end.
      if (!pet || pet.alive === card.classList.contains("dead")) {
        changed = true;
        return;
      }
      const bar = query(".pethp i", card);
      const width = `${health(pet)}%`;
      if (bar && bar.style.width !== width) bar.style.width = width;
      const lit = orderOf(pet);
      for (const button of card.querySelectorAll<HTMLElement>(".orders .btn")) {
        const on = button.dataset["petdo"] === lit;
        if (button.classList.contains("on") !== on) button.classList.toggle("on", on);
      }
    });
    if (changed) this.refresh();
  },
});
