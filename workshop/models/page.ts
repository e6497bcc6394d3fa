import { PointLight } from "three";
import { drawAnimals } from "./animal-pairs";
import { drawArms } from "./arms";
import { drawBlows } from "./blows";
import { type ChangeCost, changeCosts } from "./changes";
import { drawClips } from "./clip-sheets";
import { type BodyCost, bodyCosts } from "./figures";
import { drawFolk, drawMonsters } from "./folk";
import { drawPairs, type Files } from "./pairs";
import { blind, drawSheet, wishes } from "./sheet";
import { SHEETS } from "./sheets";
import { drawStrips } from "./strips";
import { openStudio, type Studio } from "./studio";
import { drawSuits } from "./suits";
import { openTurntable } from "./turntable";
import { drawWardrobe } from "./wardrobe";

declare global {
  interface Window {
    /** Draws a sheet and answers its picture as a data address. */
    drawSheet?: (name: string) => string;
    sheetNames?: string[];
    /** Moments of the clips whose names begin so, seen from the side, the front, or as on a phone. */
    drawClips?: (names: readonly string[], view: string) => Promise<string>;
    /** People made in code above those of some files: a sheet of `FILE_SHEETS`. */
    drawFiles?: (sheet: string, files: Files) => Promise<string>;
    /** Set before sheets are drawn. */
    wishes?: typeof wishes;
    drawAnimals?: (key: string, files: Files) => Promise<string>;
    /** Set `on` before a sheet is drawn; afterwards its answers are there. */
    blind?: typeof blind;
    bodyCosts?: () => BodyCost[];
    changeCosts?: () => ChangeCost[];
  }
}

type FileSheet = (studio: Studio, files: Files) => Promise<HTMLCanvasElement>;

const FILE_SHEETS: Readonly<Record<string, FileSheet>> = {
  ...{ pairs: drawPairs, suits: drawSuits, wardrobe: drawWardrobe, townsfolk: drawFolk, monsters: drawMonsters },
  ...{ arms: drawArms, strips: drawStrips, blows: drawBlows },
};

// The game finds its pictures beside its own page, which is the address without a path.
document.head.append(Object.assign(document.createElement("base"), { href: "/" }));
const studio = await openStudio();
const torch = new PointLight(0xffc890, 9, 14, 1.6);
torch.position.set(0.6, 2.2, 1);
torch.visible = false;
studio.scene.add(torch);
window.blind = blind;
window.wishes = wishes;
window.bodyCosts = bodyCosts;
window.changeCosts = () => changeCosts(studio);
window.drawClips = async (names, view) => (await drawClips(studio, names, view)).toDataURL("image/png");
window.drawFiles = async (sheet, files) => {
  torch.visible = wishes.night;
  return (await FILE_SHEETS[sheet]!(studio, files)).toDataURL("image/png");
};
window.drawAnimals = async (key, files) => (await drawAnimals(studio, key, files)).toDataURL("image/png");
window.sheetNames = Object.keys(SHEETS);
window.drawSheet = (name) => {
  const sheet = SHEETS[name]?.();
  if (!sheet) throw new Error(`There is no sheet "${name}"`);
  return drawSheet(studio, sheet).toDataURL("image/png");
};
// The picture command asks for sheets; whoever opens the page by hand gets the turntable.
if (!location.search.includes("sheets")) openTurntable(studio);
