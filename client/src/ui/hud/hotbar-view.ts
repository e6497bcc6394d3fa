/*
 * Turns the game's state for each hotbar slot into the look of its button. Each update compares
 * what a slot holds with the face remembered for it, and only a difference leads to new markup;
 * state classes and cooldowns go through on every call. The remembered faces are shared: emptying
 * them, as a change of fighting style or of available art does, makes the next pass over the slots
 * draw every button again.
 */
import { fresh } from "../../base/install";
import { colorHex } from "../../base/text";
import { ITEMS, SPELLS, STYLE_NAMES } from "../../data";
import type { ItemStack } from "../../data/types";
import type { Game, HotbarState } from "../../game/types";
import { byId } from "../dom";
import { CIRCLE_NUMERALS, SKILL_ICONS, STYLE_ICONS } from "../icons/action-icons";
import { iconOr, specialIcon } from "../icons/icon-set";
import { hudPicture } from "../icons/pictures";
import { hudFeature } from "./feature";
import type { Hud } from "./hud";
import { writeOwnClass, writeStyle, writeText } from "./writer";

interface HotbarButton extends HTMLElement {
  /** Longest cooldown seen since it was last ready, s. */
  _cdMax?: number;
  /**
   * Cooldown number last put on the button, kept so that the data attribute is written only when
   * the text changes.
   */
  _cd?: string;
}

/** What a button's face was last drawn from. */
export interface DrawnFace {
  kind: HotbarState["kind"] | null;
  id: string | undefined;
  count: number | undefined;
  icon: unknown;
  petArt: string | null;
}

/**
 * Stands for an empty slot. Its kind is null, not undefined, so it differs from a face not yet
 * remembered, and an empty button is still drawn once.
 */
const NOTHING = { kind: null, id: undefined, count: undefined };

/**
 * "pets" is absent because such a button wears the "skill" class.
 */
const KINDS = ["special", "spell", "item", "skill", "none"] as const;

/** Styles whose attack button has a painted face of its own. */
const PAINTED_STYLES = new Set(["espadas", "macas", "esgrima", "arquearia", "magia"]);

interface Face {
  markup?: string;
  /** Stands in the corner: a number, or a spell's circle. */
  note?: string | undefined;
}

type FaceOf = (hud: Hud, id: string, state: HotbarState, pet: ItemStack | undefined) => Face;

const FACES: Readonly<Record<HotbarState["kind"], FaceOf>> = {
  special: (_, id) => ({ markup: id && specialIcon(id) }),
  spell: (hud, id, { circle }) => ({
    markup: hud.spellIcon(id),
    note: CIRCLE_NUMERALS[circle ?? SPELLS[id]?.c ?? 0],
  }),
  // A pet is drawn from its own stack, so its picture can differ from that of another pet with the
  // same item id.
  item: (hud, id, { count }, pet) => ({ markup: hud.icon(pet ?? id, "hbimg"), note: String(count ?? "") }),
  skill: (hud, id) => ({ markup: hud.artIcon(`skill_${id}`, SKILL_ICONS[id] ?? "star") }),
  pets: (_hud, _id, { count }) => ({
    markup: hudPicture("assets/ui/hud/menu_pets.webp", "paw"),
    note: count ? String(count) : "",
  }),
};

/** Shows what the action arc would do, from the game's own words. */
export const hotbarViewOps = hudFeature({
  /** Shown page of the hotbar, 0 or 1. */
  hbPage: 0,
  /** What each button shows; emptied to have all of them drawn again. */
  _hbFaces: fresh((): DrawnFace[] => []),
  _hbStyle: null as string | null,
  _hbArt: null as boolean | null,

  // Draws nothing itself: the next `updateHotbar` finds no remembered faces and fills in every
  // button.
  buildHotbar(): void {
    this._hbFaces = [];
  },

  updateHotbar(game: Game): void {
    const style = game.styleKey();
    const art = !!this.uiR?.art;
    if (style !== this._hbStyle || art !== this._hbArt) {
      this._hbStyle = style;
      this._hbArt = art;
      this._hbFaces = [];
      this.drawAttackFace(style, art);
    }
    for (let slot = 0; slot < this.el.abs.length; slot++) {
      const button = this.el.abs[slot] as HotbarButton;
      const state = game.hotbarState(slot);
      const isPet = state?.kind === "item" && ITEMS[state.id ?? ""]?.type === "pet";
      const pet = isPet ? game.state.inv.find((stack) => stack.id === state.id) : undefined;
      const { kind, id, count } = state ?? NOTHING;
      const icon = kind === "item" ? this.uiR?.icons[id ?? ""] : undefined;
      const petArt = pet ? this.artKey(pet) : null;
      const old = this._hbFaces[slot];
      // With no remembered face the first comparison already differs, so the later ones never read
      // from undefined.
      if (old?.kind !== kind || old.id !== id || old.count !== count || old.icon !== icon || old.petArt !== petArt) {
        this._hbFaces[slot] = { kind, id, count, icon, petArt };
        this.drawHotbarButton(button, state, pet);
      }
      writeOwnClass(button, "dis", !!state && !state.usable);
      writeOwnClass(button, "armed", !!(state && (state.armed || state.active || state.casting || state.busy)));
      writeOwnClass(button, "locked", !!state?.locked);

      const cd = state?.cd ?? 0;
      // Rounded up, and blank below half a second: 3.2 shows "4", 0.5 shows "1", 0.4 shows
      // nothing.
      const number = cd >= 0.5 ? String(Math.ceil(cd)) : "";
      if (number !== (button._cd ?? "")) {
        button._cd = number;
        button.dataset["cd"] = number;
      }
      // No spell can be cast right after another: their buttons say so too.
      const wait = state?.kind === "spell" ? game.castCD : cd;
      // The longest wait seen serves as the full length. If 8 s is seen first, 2 s left gives 2 /
      // 8 = "0.250". At 0.05 s or less it returns to 0, so the next cooldown is measured afresh.
      button._cdMax = wait > 0.05 ? Math.max(button._cdMax ?? 0, wait) : 0;
      writeStyle(button, "--cdp", button._cdMax ? (wait / button._cdMax).toFixed(3) : "");
    }
  },

  drawAttackFace(style: string, art: boolean): void {
    const button = byId("btn-attack");
    const label = byId("hbstyle");
    if (!button || !label) return;
    const face = button.firstElementChild as HTMLElement;
    // The style's own painting comes first, then the general fighting art if it is loaded, then a
    // drawn icon with the sword as fallback.
    if (PAINTED_STYLES.has(style)) face.innerHTML = hudPicture(`assets/ui/hud/atk_${style}.webp`, "sword");
    else if (art && this.uiR?.art?.has("skill_luta")) face.innerHTML = this.artIcon("skill_luta", "fist");
    else face.innerHTML = iconOr(STYLE_ICONS[style], "sword");
    button.dataset["style"] = style;
    label.textContent = STYLE_NAMES[style] ?? "";
  },

  drawHotbarButton(button: HTMLElement, state: HotbarState | null, pet: ItemStack | undefined): void {
    const face = button.firstElementChild as HTMLElement;
    const id = state?.id ?? "";
    // An empty slot takes both defaults, which wipes the markup and note of whatever was there
    // before.
    const { markup = "", note = "" } = state ? FACES[state.kind](this, id, state, pet) : {};
    const kind = state?.kind === "pets" ? "skill" : (state?.kind ?? "none");
    const painted = kind === "special" && !!this.uiR?.art?.has(`golpe_${id}`);
    face.innerHTML = markup;
    face.style.backgroundImage = painted ? `url("assets/icones/golpe_${id}.webp")` : "";
    // Goes through all the kinds so that the class of the previous content is taken off too.
    for (const name of KINDS) button.classList.toggle(`hb-${name}`, name === kind);
    button.classList.toggle("sp-art", painted);
    writeText(button.querySelector(".hbl") as HTMLElement, note);
    const glow = state?.kind === "spell" ? `${colorHex(SPELLS[id]?.color ?? 0xffffff)}cc` : "";
    writeStyle(button, "--glowc", glow);
    button.title = state ? state.label : "Segure para configurar";
  },
});
