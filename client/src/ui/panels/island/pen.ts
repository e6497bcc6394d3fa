/*
 * Builds the body of the pen window and connects its buttons. `htmlCurral` reads the pen from the
 * game and joins the trough, the animals, the breeding line and the newcomers; `bindCurral` then
 * attaches handlers to the data attributes in that markup. The two share `ilFilhotes`, filled
 * while the markup is written and read when it is bound, so binding must follow the rendering it
 * belongs to. Both take the site from `panelArg`, counted from 0 but shown from 1. Changes to the
 * pen itself go through the game's methods.
 */
import { fresh } from "../../../base/feature";
import { escapeHtml } from "../../../base/text";
import { FARM, FARM_RULE, MONSTERS } from "../../../data";
import { o, some } from "../../../data/grammar";
import { nameOfCreature, nameOfItem } from "../../../data/names";
import type { ItemStack } from "../../../data/types";
import { PEN_MAX, TROUGH_MAX } from "../../../island/rules/farm-numbers";
import { breedLevel, islandLevel } from "../../../island/rules/layout";
import { breedChance, isGrown, penNextDay, penRations } from "../../../island/rules/pen-day";
import { fmtWait } from "../../../island/rules/waiting";
import type { Pen, PenAnimal } from "../../../island/types";
import { hudFeature } from "../../hud/feature";
import { data, onData } from "../../markup";
import { button, note, row, small } from "./rows";

/** How an animal is, in words. */
function stateOf({ sp, g, f, mg, p, am }: PenAnimal, now: number): string {
  // The species must have an entry in `FARM`: the assertion hides a missing one from the type
  // checker, and reading a field of it would then throw.
  const def = FARM[sp]!;
  const end = o(nameOfCreature(sp));
  const grown = isGrown({ sp, g });
  // The first matching case wins: young, then `mg`, then days without food, then fed. A young
  // animal therefore shows only its growth, even when `f` is above 0. With `cresce` 5 and `g` 2,
  // three days are left.
  const how = !grown
    ? `${def.filhote || "filhote"}: cresce em ${some(def.cresce - g, "dia")}`
    : mg
      ? `magr${end} (o primeiro dia de comida só recupera)`
      : f
        ? `sem comer há ${some(f, "dia")}`
        : `adult${end}, alimentad${end}`;
  // Products with a count of 0 stay in the record but are left out of the text.
  const ready = Object.entries(p).filter(([, n]) => n > 0);
  return (
    how +
    (ready.length ? ` · pronto: ${ready.map(([id, n]) => `${n}x ${nameOfItem(id)}`).join(", ")}` : "") +
    ((am ?? 0) > now ? ` · arisca por ${fmtWait(am! - now)}` : "")
  );
}

/** A pen: its trough, its animals, and who can move in. */
export const penPanelOps = hudFeature({
  /** The young animals that the rows showed: a tap means what was seen, even when the bag has moved since. */
  ilFilhotes: fresh(() => [] as ItemStack[]),

  htmlCurral(): string {
    const { game } = this;
    if (!game?.state.ilha) return "";
    const site = String(this.panelArg ?? "0");
    // The site must be open on this island; otherwise the body stays empty and the pen is not
    // read.
    if (!game.ilhaLivre("curral", site)) return "";
    const pen = game.ilhaCurral(site);
    const now = game.srvNow();
    const daily = penRations(pen);
    // The `|| 1` avoids a division by zero in a pen that eats nothing; the days are then not
    // shown. With 10 rations and 3 a day, 10 / 3 rounds down to 3 full days.
    const days = Math.floor(pen.cocho / (daily || 1));
    const manure = Math.floor(pen.est);
    // One button for each kind of feed, including those the bag lacks. It is disabled when there
    // is none to give or the trough is already full.
    const feeds = Object.keys(FARM_RULE.racao).map((id) => {
      const has = game.countItem(id);
      return button(
        `Pôr ${nameOfItem(id).toLowerCase()} (${has})`,
        data("ilcocho", id),
        has > 0 && pen.cocho < TROUGH_MAX,
      );
    });
    return (
      note(
        `Curral ${Number(site) + 1} · ${pen.an.length}/${PEN_MAX} animais · cocho <b>${pen.cocho}/${TROUGH_MAX}</b> rações` +
          (daily ? ` (${daily} por dia: dura ${some(days, "dia")})` : "") +
          (pen.an.length ? ` · próximo dia em ${fmtWait(penNextDay(pen, now))}` : ""),
      ) +
      `<div class="btns">${feeds.join("")}${button(`Recolher tudo${manure ? ` (+${manure} esterco)` : ""}`, data("ilrecolher", "1"))}</div>` +
      `<h4>Animais</h4>${pen.an.map((animal) => this.penAnimalRow(animal, now)).join("")}` +
      (pen.an.length
        ? breeding(pen, game.ilhaCA())
        : small(
            "O curral está vazio. O Cavalariço Rui (Aurora) e a Domadora Iara (Varga) vendem pintinhos, cordeiros e bezerras.",
          )) +
      this.penNewcomers(pen) +
      small(
        "1 nabo ou 1 trigo = 1 ração. O animal come uma vez por dia (20 h), também com você fora. Sem comida, ele para de crescer, de produzir e de dar cria, mas nunca morre nem foge.",
      )
    );
  },

  penAnimalRow(animal: PenAnimal, now: number): string {
    const { id, sp, pet, cria, am } = animal;
    const least = MONSTERS[sp]?.tame?.min ?? 0;
    // An animal offers exactly one control. A pet can be led away, one with `cria` can be tamed
    // once it is grown and `am` has passed, and the others can be slaughtered. The skill in the
    // label is information: this condition does not compare it with the player's.
    const control = pet
      ? button("Levar", data("illevar", String(id)))
      : cria
        ? button(`Amansar (Domar ${least})`, data("ilamansar", String(id)), isGrown(animal) && !((am ?? 0) > now))
        : button("Abater", data("ilabater", String(id)));
    const name = pet?.name ?? nameOfCreature(sp);
    // `row` escapes the name but takes the detail as markup, so the detail is escaped here.
    // Escaping the name as well would show its entities as text.
    return row({ picture: this.petIcon(sp, "vicon"), name, detail: escapeHtml(stateOf(animal, now)), button: control });
  },

  penNewcomers(pen: Pen): string {
    const { game } = this;
    if (!game) return "";
    const room = pen.an.length < PEN_MAX;
    const level = game.ilhaNivel();
    // Replaced at each rendering, even by an empty list. The buttons below carry a position in
    // this list, not a position in the bag.
    this.ilFilhotes = game.state.inv.filter(({ id }) => id === "filhote");
    const young = this.ilFilhotes.map((stack, i) => {
      const species = stack.pet?.type ?? "";
      return row({
        picture: this.petIcon(species, "vicon"),
        name: FARM[species]?.filhote ?? "Filhote",
        detail: `filhote de ${escapeHtml(nameOfCreature(species).toLowerCase())} (mochila)`,
        button: button("Soltar", data("ilfilhote", i), room),
      });
    });
    // Dead pets and the one being ridden are left out, as are species without `montaria`.
    const mounts = game.pets
      .filter((pet) => pet.alive && !pet.mounted && FARM[pet.type]?.montaria)
      .map((pet) => {
        // A mount whose species cannot breed at this island level is still listed, with the level
        // it needs, but its button stays disabled even when there is room.
        const breeds = islandLevel(level).cria.includes(pet.type);
        const detail = breeds
          ? `dá cria a cada ${some(FARM[pet.type]!.cria, "dia")} com um par`
          : `cria pede ilha de nível ${breedLevel(pet.type)}`;
        const control = button("Soltar no curral", data("ilmont", String(pet.id)), breeds && room);
        return row({ picture: this.petIcon(pet.type, "vicon"), name: pet.name, detail, button: control });
      });
    // The heading appears only when at least one young animal or mount is listed.
    return young.length + mounts.length ? `<h4>Soltar no curral</h4>${young.join("")}${mounts.join("")}` : "";
  },

  bindCurral(panel: HTMLElement): void {
    const { game } = this;
    if (!game) return;
    const site = String(this.panelArg ?? "0");
    onData(panel, "ilcocho", (feed) => this.panelAction(() => game.ilhaCocho(site, feed)));
    onData(panel, "ilrecolher", () => this.panelAction(() => game.ilhaRecolher(site)));
    onData(panel, "illevar", (id) => this.panelAction(() => game.ilhaLevar(site, id)));
    onData(panel, "ilamansar", (id) => this.panelAction(() => game.ilhaAmansar(site, id)));
    onData(panel, "ilabater", (id) => {
      // Comes before the question because `confirm` halts the page until it is answered.
      this.releaseControls();
      if (confirm("Abater este animal?")) this.panelAction(() => game.ilhaAbater(site, id));
    });
    // Holds the list that belongs to the markup being bound. A later rendering assigns a new array
    // to `ilFilhotes`, which these handlers must not pick up.
    const shown = this.ilFilhotes;
    onData(panel, "ilfilhote", (i) => {
      // Finds the same stack object by identity in the bag as it is now: the one shown at 0 may
      // lie at index 7. If it has left the bag the index is −1 and nothing is sent to the game.
      const index = game.state.inv.indexOf(shown[Number(i)]!);
      this.panelAction(() => index >= 0 && game.ilhaSoltarFilhote(site, index));
    });
    onData(panel, "ilmont", (id) => {
      const pet = game.pets.find((one) => one.id === Number(id));
      this.panelAction(() => game.ilhaSoltarMontaria(site, pet));
    });
  },
});

/**
 * Names the species with at least two grown animals, each once, with its cycle count so far. Three
 * grown of one species and one of another list only the first; without such a pair the line is
 * dropped.
 */
function breeding({ an, cn }: Pen, lore: number): string {
  const pairs = [...new Set(an.map(({ sp }) => sp))].filter(
    (sp) => an.filter((animal) => animal.sp === sp && isGrown(animal)).length > 1,
  );
  if (!pairs.length) return "";
  const list = pairs
    .map((sp) => `${escapeHtml(nameOfCreature(sp))} (${cn[sp] ?? 0}/${FARM[sp]!.cria} dias)`)
    .join(", ");
  // The chance is a fraction until here: 0.35 is shown as 35%.
  return small(`Cria: ${list} · chance ${Math.round(100 * breedChance(lore))}% por ciclo, com vaga livre.`);
}
