/**
 * Loaded into the running game's own page by `../models.ts`: lays every painted picture beside what the game shows without
 * it, in slots and on buttons as they are in the bag, on the cards of skills and spells, and on the hotbar.
 */
import { escapeHtml } from "../../client/src/base/text";
import { itemName, SKILLS, SPECIALS, SPELLS } from "../../client/src/data";
import { nameOfCreature } from "../../client/src/data/names";
import type { ItemStack } from "../../client/src/data/types";
import type { HotbarState } from "../../client/src/game/types";
import type { Hud } from "../../client/src/ui/hud/hud";
import { SKILL_ICONS } from "../../client/src/ui/icons/action-icons";
import { specialIcon } from "../../client/src/ui/icons/icon-set";
import { PICTURE_FAMILIES } from "../../client/src/ui/icons/picture-set";

declare global {
  interface Window {
    layOutPictures?: typeof layOutPictures;
  }
}

const { game } = window.__tessmar;
if (!game) throw new Error("no game runs");
const ui = game.ui as Hud;

/** One picture: its name, and what it looks like with whatever pictures there are now. */
interface Shown {
  name: string;
  slot(): string;
  button: Pick<HotbarState, "kind" | "id">;
  /** What lies on the button, where the id alone doesn't say it. */
  stack?: ItemStack;
}

type Family = keyof typeof PICTURE_FAMILIES;

const inBag = (stack: Omit<ItemStack, "qty">, name = itemName(stack)): Shown => ({
  name,
  slot: () => ui.bagSlotHtml({ ...stack, qty: 1 }, 0),
  button: { kind: "item", id: stack.id },
  stack: { ...stack, qty: 1 },
});

const onCard = (kind: HotbarState["kind"], id: string, name = id, icon: () => string): Shown => ({
  name,
  slot: () => `<span class="cic">${icon()}</span>`,
  button: { kind, id },
});

/** By family, what the key of a picture stands for. The keys of all but items begin with a word of their own. */
const SHOWN: Readonly<Record<Family, (key: string) => Shown>> = {
  items: (id) => inBag({ id }),
  metals(key) {
    const at = key.lastIndexOf("_");
    return inBag({ id: key.slice(0, at), mat: key.slice(at + 1) });
  },
  animals(key) {
    const [, type = "", barded] = /^animal_(.+?)(_barda)?$/.exec(key) ?? [];
    const pet = { type, ...(barded && { barda: { mat: "ferro", dura: 50 } }) };
    return inBag({ id: "animal", pet } as Omit<ItemStack, "qty">, nameOfCreature(type) + (barded ? " com barda" : ""));
  },
  skills(key) {
    const id = key.slice("skill_".length);
    return onCard("skill", id, SKILLS[id]?.name, () => ui.artIcon(key, SKILL_ICONS[id] ?? "star"));
  },
  specials(key) {
    const id = key.slice("golpe_".length);
    return onCard("special", id, SPECIALS[id]?.name, () =>
      ui.uiR?.art?.has(key) ? ui.artIcon(key, "sword") : specialIcon(id),
    );
  },
  spells(key) {
    const id = key.slice("magia_".length);
    return onCard("spell", id, SPELLS[id]?.name, () => ui.spellIcon(id));
  },
};

function buttonOf({ button, name, stack }: Shown): string {
  const element = document.createElement("button");
  element.className = "hb";
  element.innerHTML = `<span class="face"></span><span class="hbl"></span>`;
  ui.drawHotbarButton(element, { ...button, label: name, usable: true }, stack);
  return element.outerHTML;
}

const STYLE = `
  #pictures { position: absolute; inset: 0 auto auto 0; width: 1960px; padding: 8px; --slot: 52px; z-index: 99;
    background: #1d1f21; color: #e8dfc8; font: 14px sans-serif }
  #pictures section { display: grid; grid-template-columns: repeat(7, minmax(0, 1fr)); gap: 6px 10px; align-items: center }
  #pictures figure { display: grid; grid-template-columns: repeat(4, auto) 1fr; gap: 4px; align-items: center; margin: 0 }
  #pictures .hb { position: relative; width: 46px; height: 46px; border: 0; padding: 0 }`;

/** Shows all pictures whose key, name or family has one of the words. Answers how many. */
async function layOutPictures(only: readonly string[]): Promise<number> {
  const maker = ui.uiR!;
  await maker.iconsReady;
  const families = Object.keys(SHOWN) as Family[];
  const pictures = families
    .flatMap((family) => PICTURE_FAMILIES[family]().map((key) => ({ family, key, ...SHOWN[family](key) })))
    .filter(({ family, key, name }) => !only.length || only.some((word) => `${family} ${key} ${name}`.includes(word)));
  const draw = (): string[] => pictures.map((shown) => shown.slot() + buttonOf(shown));

  const painted = draw();
  const { art, icons } = maker;
  Object.assign(maker, { art: undefined, icons: {} });
  await maker.buildIconsAsync(() => {});
  const plain = draw();
  Object.assign(maker, { art, icons });

  const sectionOf = (family: Family): string => {
    const figures = pictures.map(({ name, ...own }, i) =>
      own.family === family
        ? `<figure>${painted[i]}${plain[i]}<figcaption>${escapeHtml(name)}</figcaption></figure>`
        : "",
    );
    return `<section>${figures.join("")}</section>`;
  };
  const main = Object.assign(document.createElement("main"), { id: "pictures" });
  main.innerHTML = `<style>${STYLE}</style>${families.map(sectionOf).join("")}`;
  document.getElementById("hud")?.append(main);
  await Promise.all([...main.querySelectorAll("img")].map((image) => image.decode()));
  return pictures.length;
}
window.layOutPictures = layOutPictures;
