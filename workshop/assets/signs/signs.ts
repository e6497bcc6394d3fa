import { join } from "node:path";
import { ITEMS, SPECIALS, SPELLS } from "../../../client/src/data/index";
import type { ItemDef } from "../../../client/src/data/types";
import { specialIcon } from "../../../client/src/ui/icons/icon-set";
import { disc, inkShape, line, shape, svgIcon } from "../../../client/src/ui/icons/strokes";
import { BRASS, labelled, lightScene, metalSign, sealed, steelOnField, wax } from "./glow";
import { SKILL_SIGNS } from "./skills";
import { SPELL_SCENES } from "./spells";

/** How dark red the field of special moves is. */
const MOVE_FIELD = "#4a1512";

/** Spells whose colour in the game would be mud on a dark field. */
const lifted = (color: number): string => {
  const parts = [16, 8, 0].map((shift) => (color >> shift) & 255);
  const gain = Math.max(1, 215 / Math.max(...parts));
  return `#${parts
    .map((part) =>
      Math.min(255, Math.round(part * gain))
        .toString(16)
        .padStart(2, "0"),
    )
    .join("")}`;
};

/** Pictures that are drawn, not modelled: signs of skills, special moves and spells, by key. */
export function signJobs(): Map<string, () => Promise<Buffer>> {
  const jobs = new Map<string, () => Promise<Buffer>>();
  for (const [id, sign] of Object.entries(SKILL_SIGNS)) jobs.set(`skill_${id}`, () => metalSign(sign, BRASS));
  for (const id of Object.keys(SPECIALS)) jobs.set(`golpe_${id}`, () => steelOnField(specialIcon(id), MOVE_FIELD));
  for (const [id, scene] of Object.entries(SPELL_SCENES))
    jobs.set(`magia_${id}`, () => lightScene(scene, lifted(SPELLS[id]?.color ?? 0xffffff)));
  return jobs;
}

/** Wax by the circle of the spell, from the first to the eighth. */
const CIRCLES = ["#b9bcc4", "#58b8e8", "#4fc868", "#e8bc38", "#ee7a2c", "#e03a5c", "#9a5cf0", "#f2ead8"];

/** What a deed gives a right to. */
const HOUSES: Readonly<Record<string, string>> = {
  cabana: svgIcon(shape("M32 12L60 38H52V58H12V38H4Z") + inkShape("M26 58V42H38V58Z")),
  casa: svgIcon(
    shape("M32 4L61 27H55V59H9V27H3Z") +
      shape("M43 5H51V18H43Z") +
      inkShape("M27 59V42H37V59ZM15 32H24V41H15ZM40 32H49V41H40Z"),
  ),
  torre: svgIcon(
    shape("M15 4H23V11H28V4H36V11H41V4H49V22L45 26V60H19V26L15 22Z") + inkShape(`M27 60V47H37V60Z${disc(32, 33, 4)}`),
  ),
};

const PLAN = line("M6 6H58V58H6Z", 3);

function sealOf(id: string, { type, spell, skill, circle = 1 }: ItemDef): [roll: string, sign: string, color: string] {
  if (type === "power") return ["rolo_ouro", SKILL_SIGNS[skill ?? ""] ?? "", "#e8a82c"];
  if (type === "scroll") {
    const roll = circle <= 3 ? "rolo_simples" : circle <= 6 ? "rolo_madeira" : "rolo_latao";
    return [roll, SPELL_SCENES[spell ?? ""] ?? "", CIRCLES[circle - 1] ?? "#ffffff"];
  }
  const [kind = "", house = ""] = id.split("_");
  const sign = HOUSES[house] ?? "";
  return kind === "planta" ? ["rolo_planta", sign + PLAN, "#4a7ab8"] : ["rolo_escritura", sign, "#3a8a4a"];
}

/** Scrolls and deeds, stamped on the rolls that Blender rendered into a folder. */
export function sealJobs(folder: string): Map<string, () => Promise<Buffer>> {
  const jobs = new Map<string, () => Promise<Buffer>>();
  for (const [id, item] of Object.entries(ITEMS)) {
    if (!["scroll", "power", "deed"].includes(item.type)) continue;
    const [roll, sign, color] = sealOf(id, item);
    // A spell's scroll shows the very picture of the grimoire.
    const light = item.spell ? lightScene(sign, lifted(SPELLS[item.spell]?.color ?? 0xffffff)) : undefined;
    jobs.set(id, () => sealed(join(folder, `${roll}.png`), light ? "" : sign, wax(color), light));
  }
  return jobs;
}

/** Bottles whose colour alone does not tell what is in them: the spell that does the same, and where its label sits. */
const LABELS: Readonly<Record<string, readonly [spell: string, x: number, y: number]>> = {
  pocao_forca: ["forca", 0.5, 0.66],
  pocao_agilidade: ["agilidade", 0.44, 0.69],
  pocao_agilidade_maior: ["agilidade", 0.46, 0.69],
};

/** A rendered picture, with its label when it has one. */
export function withLabel(key: string, file: string): Promise<Buffer> | string {
  const [spell, x, y] = LABELS[key] ?? [];
  return spell ? labelled(file, SPELL_SCENES[spell] ?? "", [x ?? 0.5, y ?? 0.5]) : file;
}

/** The bare rolls, by the shape of papers.py. */
export const ROLLS = ["rolo_simples", "rolo_madeira", "rolo_latao", "rolo_ouro", "rolo_escritura", "rolo_planta"];
