/*
 * Builds the HTML strings that show an item, pet or spell, with or without a tier badge. The icon
 * method is the centre: it asks artKey for a picture of the exact stack, then falls back step by
 * step to a drawn sign or letters, and iconT wraps its result together with the badge. The
 * pictures known so far are read from uiR on each call, so markup built before they are there
 * keeps its fallback until it is built again.
 */
import { colorHex, escapeHtml } from "../../base/text";
import { GEAR_TYPES, ITEMS, itemTier, matGear, ROMAN, SPELLS, TIERS } from "../../data";
import type { ItemPiece } from "../../data/types";
import { hudFeature } from "../hud/feature";
import { SPELL_KIND_ICONS } from "./action-icons";
import { ICONS, iconOr } from "./icon-set";
import { ITEM_ICONS, kindColor, kindIcon } from "./item-kinds";
import { picturePath } from "./picture-set";

/**
 * The source and class are escaped here, but attributes go in verbatim, so callers must pass
 * finished markup with a leading space, as pageOf does.
 */
const image = (source: string, className: string, attributes = ""): string =>
  `<img${className && ` class="${escapeHtml(className)}"`} src="${escapeHtml(source)}" alt="" draggable="false"${attributes}>`;

/** Names the encyclopedia page that a long press opens. */
const pageOf = ({ id, mat }: ItemPiece): string =>
  ITEMS[id] ? ` data-aj="it:${escapeHtml(id)}${mat ? `:${escapeHtml(mat)}` : ""}"` : "";

/** Tier that a badge shows; 0 for goods whose tier says nothing, such as potions. */
export function displayTier(piece: ItemPiece): number {
  const item = ITEMS[piece.id];
  if (!item) return 0;
  const tier = itemTier(piece);
  const gear = (GEAR_TYPES as readonly string[]).includes(item.type);
  // A tier above 1 is shown for whatever has it. Tier 1 needs a reason, such as being gear or a
  // tool: a plain sword shows 1, while a potion without a tier of its own falls through to 0.
  if (tier > 1 || gear || item.tool || item.tier || (piece.mat && matGear(item.type))) return tier;
  if (item.meal) return item.meal.tier || tier;
  return item.type === "resource" || item.type === "food" ? tier : 0;
}

export function tierBadge(tier: number, className = ""): string {
  const def = TIERS[tier];
  if (!tier || !def) return "";
  const numeral = ROMAN[tier] ?? "";
  return `<i class="ttag${className && ` ${className}`}" style="--tc:${colorHex(def.color)}" aria-label="Tier ${numeral}">${numeral}</i>`;
}

/** Markup of item pictures, for every slot and row. */
export const itemPictureOps = hudFeature({
  /** The painted picture of this very stack, where it differs from its item's. */
  artKey(stack: ItemPiece | null | undefined): string | null {
    const art = this.uiR?.art;
    if (!stack || !art) return null;
    if (ITEMS[stack.id]?.type === "pet") {
      const species = stack.pet?.type;
      // The candidates run from the most to the least specific, and the first one that exists
      // wins: a barded pet tries its barded picture, then its species, then the general animal.
      const candidates = species
        ? [...(stack.pet?.barda ? [`animal_${species}_barda`] : []), `animal_${species}`, "animal"]
        : [stack.id, "animal"];
      return candidates.find((key) => art.has(key)) ?? null;
    }
    const key = `${stack.id}_${stack.mat}`;
    // Iron has no picture of its own; null sends icon on to the item's plain one.
    return stack.mat && stack.mat !== "ferro" && art.has(key) ? key : null;
  },

  icon(item: string | ItemPiece, className = "iicon"): string {
    const piece = typeof item === "string" ? { id: item } : item;
    const def = ITEMS[piece.id];
    const painted = this.artKey(piece);
    if (painted) return image(picturePath(painted), className, pageOf(piece));
    const span = (kind: string, content: string, attributes = ""): string =>
      `<span class="${escapeHtml(className)} ${kind}"${attributes}>${content}</span>`;
    // Pets leave here, before the item's own picture is looked up, because artKey has already
    // tried that id or the general animal.
    if (def?.type === "pet") return span("svgi pet", ICONS.paw);
    const drawn = def && this.uiR?.icons[piece.id];
    if (drawn) return image(drawn, className, pageOf(piece));
    const kind = kindIcon(piece);
    if (kind) return span("svgi", ITEM_ICONS[kind], ` style="color:${kindColor(piece)}"${pageOf(piece)}`);
    // Spreading the name splits it by code points, so a character outside the basic plane is not
    // cut in half.
    return span("emo", escapeHtml(def ? [...def.name].slice(0, 2).join("") : "?"), pageOf(piece));
  },

  petIcon(species: string, className = "vicon"): string {
    // A made-up stack leads artKey into its pet branch, which works only while ITEMS lists
    // "animal" with the type "pet".
    const key = this.artKey({ id: "animal", pet: { type: species } });
    return key ? image(picturePath(key), `${className} beast`) : ICONS.paw;
  },

  artIcon(picture: string, icon: string, className = ""): string {
    if (this.uiR?.art?.has(picture)) return image(picturePath(picture), className);
    return `<span class="csvg">${iconOr(icon, "star")}</span>`;
  },

  /** The picture of a spell, or the sign of its kind. */
  spellIcon(id: string): string {
    return this.artIcon(`magia_${id}`, SPELL_KIND_ICONS[SPELLS[id]?.kind ?? ""] ?? "star");
  },

  tierTag(stack: ItemPiece): string {
    return tierBadge(displayTier(stack));
  },

  iconT(item: string | ItemPiece, className = "micon"): string {
    return `<span class="tselo">${this.icon(item, className)}${this.tierTag(typeof item === "string" ? { id: item } : item)}</span>`;
  },
});
