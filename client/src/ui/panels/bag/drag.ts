/*
 * Carries spells, skills, bag items and worn pieces from a press to the place where they are let
 * go. The listeners that setupDrag puts on the window share this.drag: a press fills it, enough
 * movement turns it into a real drag with a ghost, and release or cancel empties it and hands the
 * source to dropDrag. Further presses are ignored while one is held. justDragged tells click
 * handlers elsewhere that a drag has just ended.
 */
import { REFUSAL } from "../../../base/text-colors";
import { ITEMS, itemName, SKILLS, SPELLS } from "../../../data";
import type { HotbarEntry } from "../../../game/types";
import { makeEl, query } from "../../dom";
import { hudFeature } from "../../hud/feature";
import { SKILL_ICONS } from "../../icons/action-icons";
import { HOTBAR_ITEM_TYPES, HOTBAR_KEYS } from "../../input/key-map";
import type { Drag, DragSource } from "../../types";
import { gearSlotOf } from "./inventory";

/** A press that moves this far, px, is a drag and no tap. */
const START = 9;
/** The click that ends a drag comes within this time, ms. */
const AFTER = 60;
/** A finger that goes up or down this soon, ms, scrolls the bag. After a moment's rest it drags that way too. */
const FLICK = 180;
/** Half the side of the picture under the finger, px. */
const GHOST = 28;

/**
 * Decides both whether the hotbar takes the thing and what is stored there. A bag item is kept by
 * its id and not by its stack, and only if its type is among HOTBAR_ITEM_TYPES. A worn piece gives
 * null.
 */
function hotbarEntry(source: DragSource): HotbarEntry | null {
  if (source.from === "spell" || source.from === "skill") return { t: source.from, id: source.id };
  if (source.from !== "bag") return null;
  const type = ITEMS[source.stack.id]?.type;
  return type && HOTBAR_ITEM_TYPES.includes(type) ? { t: "item", id: source.stack.id } : null;
}

const sourceName = (source: DragSource): string => {
  if (source.from === "bag") return itemName(source.stack);
  return (source.from === "spell" ? SPELLS[source.id]?.name : SKILLS[source.id]?.name) ?? source.id;
};

/** Moves things with finger or mouse: within the bag, onto the body and off it, and onto the hotbar. */
export const dragOps = hudFeature({
  drag: null as Drag | null,
  /** True for a moment after a drag, so that its end is no tap. */
  justDragged: false,

  setupDrag(): void {
    this.watchPanelTouches();
    window.addEventListener("pointerdown", (event) => {
      if (!this.game || this.drag || event.button > 0 || !(event.target instanceof Element)) return;
      const source = this.dragSource(event.target);
      if (!source) return;
      const { clientX: x, clientY: y, pointerId } = event;
      // So far this is only a candidate: nothing is drawn and no default is prevented, so a press
      // that hardly moves remains an ordinary tap.
      this.drag = { source, x, y, time: performance.now(), pointerId, started: false, ghost: null, over: null };
    });
    window.addEventListener(
      "pointermove",
      (event) => {
        const { drag } = this;
        if (!drag || drag.pointerId !== event.pointerId) return;
        // Measured in a straight line from the press: 6 px across and 6 down make about 8.5, still
        // a tap. Once started, a drag goes on even if it comes back to its beginning.
        if (!drag.started && Math.hypot(event.clientX - drag.x, event.clientY - drag.y) < START) return;
        // Forgetting the press leaves the movement to the browser's scrolling. To drag after all,
        // the finger has to press again.
        if (!drag.started && event.pointerType === "touch" && this.isFlick(drag, event)) {
          this.drag = null;
          return;
        }
        if (!drag.started) this.startDrag(drag);
        event.preventDefault();
        this.moveDrag(drag, event.clientX, event.clientY);
      },
      { passive: false },
    );
    // Only this keeps a finger's movement from scrolling the panel, which would take the finger away from the drag.
    window.addEventListener("touchmove", (event) => this.drag && event.cancelable && event.preventDefault(), {
      passive: false,
    });
    // Serves both release and cancel. A cancelled drag has nothing under it, so dropDrag changes
    // nothing, but the ghost and the marks are still cleared away.
    const end = (event: PointerEvent): void => {
      const { drag } = this;
      if (!drag || drag.pointerId !== event.pointerId) return;
      this.drag = null;
      if (!drag.started) return;
      // What lies under the finger is asked while the hotbar is still above the panel.
      const under = event.type === "pointerup" ? document.elementFromPoint(event.clientX, event.clientY) : null;
      drag.ghost?.remove();
      drag.over?.classList.remove("dropto");
      document.body.classList.remove("hbdrag");
      this.justDragged = true;
      setTimeout(() => {
        this.justDragged = false;
      }, AFTER);
      this.dropDrag(drag, under);
      // The panel is written anew, and its marks go with it.
      this.renderPanel();
    };
    window.addEventListener("pointerup", end);
    window.addEventListener("pointercancel", end);
  },

  dragSource(target: Element): DragSource | null {
    if (!this.game) return null;
    // A press within data-ajopen skips this branch and ends as null further down, because the mode
    // is not inv either.
    if (this.panelMode === "book" && !target.closest("[data-ajopen]")) {
      const id = target.closest<HTMLElement>("[data-spell]")?.dataset["spell"];
      return id ? { from: "spell", id } : null;
    }
    if (this.panelMode === "skills") {
      const id = target.closest<HTMLElement>("[data-use]")?.dataset["use"];
      return id ? { from: "skill", id } : null;
    }
    if (this.panelMode !== "inv") return null;
    const { inv, equip } = this.game.state;
    // Outside a filled bag slot the index is -1, which finds no stack, and the search goes on to
    // the slots of the body.
    const stack = inv[Number(target.closest<HTMLElement>(".islot[data-i]")?.dataset["i"] ?? -1)];
    if (stack) return { from: "bag", stack };
    const slot = target.closest<HTMLElement>(".eslot")?.dataset["eq"];
    const piece = slot && equip[slot as keyof typeof equip];
    return piece ? { from: "equip", slot, id: piece.id } : null;
  },

  // Three things must hold: more than twice as steep as wide, soon after the press, and a panel
  // with something to scroll. 4 px across and 10 up is steep enough; 6 across and 10 up is not.
  isFlick(drag: Drag, { clientX, clientY }: { clientX: number; clientY: number }): boolean {
    const body = query(".pbody", this.panel);
    const steep = Math.abs(clientY - drag.y) > 2 * Math.abs(clientX - drag.x);
    return steep && performance.now() - drag.time < FLICK && !!body && body.scrollHeight > body.clientHeight + 4;
  },

  startDrag(drag: Drag): void {
    const { source } = drag;
    drag.started = true;
    drag.ghost = makeEl("div", "dragghost", this.dragPicture(source));
    document.body.append(drag.ghost);
    document.body.classList.toggle("hbdrag", hotbarEntry(source) !== null);
    const mark = (selector: string): void => query(selector, this.panel)?.classList.add("drop");
    // Marks where the thing may go: a worn piece back into the bag, a wearable one onto its own
    // slot or the figure.
    if (source.from === "equip") mark(".bag");
    const slot = source.from === "bag" && gearSlotOf(source.stack.id);
    if (!slot) return;
    mark(`.eslot[data-eq=${slot}]`);
    mark(".dollview");
  },

  dragPicture(source: DragSource): string {
    if (source.from === "spell") return this.spellIcon(source.id);
    if (source.from === "skill") return this.artIcon(`skill_${source.id}`, SKILL_ICONS[source.id] ?? "star");
    return this.icon(source.from === "bag" ? source.stack : source.id);
  },

  moveDrag(drag: Drag, x: number, y: number): void {
    if (drag.ghost) drag.ghost.style.transform = `translate(${x - GHOST}px, ${y - GHOST}px)`;
    // Only places that take this source are lit. A worn piece has neither kind here, so the list
    // is empty and the search under the finger is spared.
    const takers = [drag.source.from === "bag" && ".islot", hotbarEntry(drag.source) && ".hb"].filter(Boolean);
    if (!takers.length) return;
    const over = document.elementFromPoint(x, y)?.closest<HTMLElement>(takers.join()) ?? null;
    if (over === drag.over) return;
    drag.over?.classList.remove("dropto");
    over?.classList.add("dropto");
    drag.over = over;
  },

  dropDrag({ source }: Drag, under: Element | null): void {
    const { game } = this;
    if (!game || !under) return;
    const button = under.closest<HTMLElement>(".hb");
    // The hotbar is asked first. If it refuses, because the item is of the wrong type or the
    // button is not in el.abs and gives -1, the drop goes on as one onto bag or body.
    if (button && this.dropOnHotbar(source, this.el.abs.indexOf(button))) return;
    if (source.from === "bag") {
      this.dropBagItem(source, under);
    } else if (source.from === "equip" && under.closest(".bag")) {
      game.unequip(source.slot);
      this.redrawHero();
    }
  },

  dropOnHotbar(source: DragSource, slot: number): boolean {
    const entry = hotbarEntry(source);
    if (!entry || slot < 0) return false;
    this.game?.setHotbar(slot, entry);
    this.game?.sound.play("click");
    this.log(`Atalho ${HOTBAR_KEYS[slot]}: ${sourceName(source)}.`, "#ffd27a");
    return true;
  },

  dropBagItem({ stack }: DragSource & { from: "bag" }, under: Element): void {
    const { game } = this;
    // The stack is looked up again by identity, since its index may have changed since the press.
    const from = game?.state.inv.indexOf(stack) ?? -1;
    if (!game || from < 0) return; // it left the bag while it hung on the finger
    const bagSlot = under.closest<HTMLElement>(".islot");
    const gearSlot = under.closest<HTMLElement>(".eslot");
    const fits = gearSlotOf(stack.id);
    if (bagSlot) {
      // A slot without an index stands for the end of the bag: with 5 stacks the target is 4. The
      // last stack dropped there is already in place, and nothing happens.
      const to = bagSlot.dataset["i"] === undefined ? game.state.inv.length - 1 : Number(bagSlot.dataset["i"]);
      if (to === from) return;
      this.followSelection();
      game.moveInvItem(from, to);
      game.sound.play("click");
    } else if (fits && (under.closest(".dollview") || gearSlot?.dataset["eq"] === fits)) {
      // Reached when a wearable item lands on the figure or on its own slot. On a slot meant for
      // something else, outside the figure, it stays in the bag without a message.
      game.equipItem(from);
      this.redrawHero();
    } else if (!fits && (gearSlot || under.closest(".dollview"))) {
      this.log("Este item não pode ser equipado.", REFUSAL);
    }
  },
});
