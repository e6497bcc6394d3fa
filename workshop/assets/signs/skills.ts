/*
 * Supplies the SVG sign for each skill, either taken from the icon set or put together here from
 * strokes on a 64-unit grid. Small builders return fragments for the motifs that need turning or
 * scaling, and `svgIcon` wraps the finished fragments into one sign. The signs end up as metal
 * relief in `glow.ts`, where bright parts stand high and dark ones are cut in, so a drawing has to
 * read by height and not by hue.
 */
import { ICONS } from "../../../client/src/ui/icons/icon-set";
import { disc, inkLine, inkShape, line, shape, svgIcon, turned } from "../../../client/src/ui/icons/strokes";

/** One sign for each skill, drawn with the HUD's own pen. What players know from the buttons keeps its outline. */

const blade = (angle: number): string =>
  turned(
    angle,
    shape("M32 -3L36.5 5V40H27.5V5Z") + line("M21 42H43", 5) + line("M32 45V55", 5.5) + shape(disc(32, 59, 4)),
  );

/**
 * `x` is the middle of the print and `y` lies just below the top of the pad; `k` scales everything
 * about that point. The toes reach 24.5k to either side and 21k upward, so `pawPrint(24, 30,
 * 0.98)` spans x from about 0 to 48 and starts near y 9.
 */
const pawPrint = (x: number, y: number, k: number): string => {
  // An ellipse made of two half arcs, beginning at its left end. Offsets and radii are both
  // multiplied by `k`, so toes keep their distance from the pad at any size.
  const toe = (dx: number, dy: number, rx: number, ry: number) =>
    `M${x + dx * k - rx * k} ${y + dy * k}a${rx * k} ${ry * k} 0 1 0 ${2 * rx * k} 0a${rx * k} ${ry * k} 0 1 0 ${-2 * rx * k} 0Z`;
  // The pad's `S` command mirrors the control point before it, which keeps the left half equal to
  // the right; change one side's numbers and the other must follow.
  return (
    shape(
      `M${x} ${y - 1 * k}C${x + 10 * k} ${y - 1 * k} ${x + 19 * k} ${y + 10 * k} ${x + 16 * k} ${y + 18 * k}C${x + 13 * k} ${y + 25 * k} ${x + 6 * k} ${y + 21 * k} ${x} ${y + 21 * k}S${x - 13 * k} ${y + 25 * k} ${x - 16 * k} ${y + 18 * k}C${x - 19 * k} ${y + 10 * k} ${x - 10 * k} ${y - 1 * k} ${x} ${y - 1 * k}Z`,
    ) + shape(toe(-19, 0, 5.5, 8) + toe(-8, -12, 6, 9) + toe(8, -12, 6, 9) + toe(19, 0, 5.5, 8))
  );
};

/**
 * Sole and heel are two closed outlines with a gap of 4 units, from y + 7 to y + 11. The untilted
 * print runs from about y - 16 to y + 19, so one at y 40 covers roughly 24 to 59. The shape is not
 * mirrored for the other foot: two prints differ only in place and angle.
 */
const foot = (x: number, y: number, angle: number): string =>
  turned(
    angle,
    shape(
      `M${x - 8} ${y - 6}C${x - 9} ${y - 20} ${x + 9} ${y - 20} ${x + 9} ${y - 5}C${x + 9} ${y + 2} ${x + 5} ${y + 3} ${x + 5} ${y + 7}H${x - 5}C${x - 5} ${y + 3} ${x - 8} ${y + 1} ${x - 8} ${y - 6}Z` +
        `M${x - 5} ${y + 11}H${x + 6}C${x + 7} ${y + 21} ${x - 5} ${y + 22} ${x - 5} ${y + 11}Z`,
    ),
    x,
    y,
  );

/**
 * Keys are skill ids: `signJobs` names pictures after them, and `sealOf` looks up a power scroll's
 * sign by them, pressing a blank seal when one is absent. Within a sign, later parts cover earlier
 * ones, so order matters. In `veterinaria` the ink disc of radius 15.5 first clears part of the
 * paw, then the cross, reaching 13 from the same centre, goes on top with 2.5 units of dark left
 * beyond its arms. The mirrored dagger maps x to 64 - x, so 10 becomes 54.
 */
export const SKILL_SIGNS: Readonly<Record<string, string>> = {
  espadas: ICONS.sword,
  macas: ICONS.mace,
  // It points the other way, or nobody could tell it from the sword.
  esgrima: ICONS.dagger.replace(/(<svg[^>]*>)(.*)(<\/svg>)/s, '$1<g transform="matrix(-1 0 0 1 64 0)">$2</g>$3'),
  arquearia: ICONS.bow,
  luta: ICONS.fist,
  taticas: svgIcon(blade(42) + blade(-42)),
  anatomia: svgIcon(
    line("M32 5V59", 6.5) +
      line("M32 13C20 9 10 14 9 25M32 13C44 9 54 14 55 25", 5.5) +
      line("M32 25C22 21 13 26 11 36M32 25C42 21 51 26 53 36", 5.5) +
      line("M32 37C25 34 18 38 16 46M32 37C39 34 46 38 48 46", 5.5) +
      line("M20 58C24 51 40 51 44 58", 5.5),
  ),
  defesa: ICONS.shieldI,
  cura: ICONS.heal,
  magia: ICONS.staff,
  avaliar: svgIcon(
    line(disc(26, 26, 19), 6.5) +
      line("M41 41L58 58", 8.5) +
      shape("M26 12L30 22L40 26L30 30L26 40L22 30L12 26L22 22Z"),
  ),
  meditacao: svgIcon(
    shape(disc(32, 12, 8.5)) +
      shape("M32 22C42 22 45 28 46 38L57 47C60 51 56 56 51 54L42 49H22L13 54C8 56 4 51 7 47L18 38C19 28 22 22 32 22Z") +
      inkLine("M24 33V42M40 33V42", 2.6, 0.8) +
      line("M14 59H50", 5),
  ),
  resistencia: svgIcon(
    shape("M39 3L60 10V29C60 45 49 55 39 60C31 56 24 49 21 40L33 33L25 30L30 7Z") +
      line("M3 12L17 20L9 27L24 36", 5.5) +
      inkLine("M42 14V48", 3, 0.6),
  ),
  inscricao: svgIcon(
    shape("M58 4C36 6 20 20 17 42L22 47C44 44 57 28 58 4Z") +
      inkLine("M51 12L20 45", 3) +
      inkLine("M35 27L33 17M29 33L27 25M37 29L47 30M30 36L40 38", 2.2, 0.75) +
      line("M18 46L9 57", 5) +
      line("M18 59H52", 5),
  ),
  domar: ICONS.paw,
  conhecimento: svgIcon(
    shape("M30 26C22 19 11 19 3 22V58C11 55 22 55 30 61Z") +
      shape("M34 26C42 19 53 19 61 22V58C53 55 42 55 34 61Z", 0.7) +
      turned(0, pawPrint(32, 12, 0.52)),
  ),
  veterinaria: svgIcon(
    pawPrint(24, 30, 0.98) +
      inkShape(disc(48, 16, 15.5)) +
      shape("M43.5 3H52.5V11.5H61V20.5H52.5V29H43.5V20.5H35V11.5H43.5Z"),
  ),
  esconder: svgIcon(
    shape("M32 3C47 8 52 22 51 36C57 42 60 50 60 61H4C4 50 7 42 13 36C12 22 17 8 32 3Z") +
      inkShape("M32 14C43 19 44 30 42 39C38 47 26 47 22 39C20 30 21 19 32 14Z") +
      line("M26 31H30M34 31H38", 3.4),
  ),
  furtividade: svgIcon(foot(20, 40, -8) + foot(44, 24, 10)),
  mineracao: ICONS.pick,
  lenhador: ICONS.axe,
  pesca: ICONS.rod,
  cartografia: svgIcon(
    shape(disc(32, 9, 6.5)) +
      line("M30 14L13 54M34 14L51 54", 6.5) +
      line("M13 54L11 61M51 54L53 61", 3) +
      line("M16 38C26 46 38 46 48 38", 5),
  ),
  ferraria: ICONS.anvil,
  carpintaria: ICONS.saw,
  arcoaria: svgIcon(
    turned(
      45,
      line("M32 16V54", 5) +
        shape("M32 -6L42 13H36L32 9L28 13H22Z") +
        shape("M30 40V62L18 70V48ZM34 40V62L46 70V48Z") +
        inkLine("M24 50V62M40 50V62", 2.2, 0.7),
    ),
  ),
  alfaiataria: svgIcon(
    turned(
      40,
      shape("M32 68L28.5 16C28 6 30 -4 32 -4S36 6 35.5 16Z") +
        inkShape("M32 2C33.6 6 33.6 11 32 14C30.4 11 30.4 6 32 2Z"),
    ) + line("M52 12C62 22 50 30 40 28S24 20 20 28S32 40 28 48S14 52 8 46", 3.6, 0.85),
  ),
  culinaria: ICONS.pot,
  alquimia: ICONS.flask,
};
