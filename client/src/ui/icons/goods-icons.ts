import { arrowShape, disc, inkLine, inkShape, line, shape, svgIcon, turned } from "./strokes";

/** Things that are worn or carried, and that no button, tab or marker shows. */

const GRAIN = "M13 25H33M9 34H27M14 41H35";

export const GOODS_ICONS = {
  boots: svgIcon(
    shape("M13 4H37V32C43 38 59 38 61 50V59H31L28 55H25V59H13Z") +
      inkLine("M14 13H36", 2.6, 0.7) +
      inkLine("M14 52H60", 2.6, 0.8) +
      inkLine("M28 33L37 31M30 40L40 36", 2.2, 0.7),
  ),
  trousers: svgIcon(
    shape("M13 5H51L56 59H38L32 27L26 59H8Z") +
      inkLine("M13 14H51M32 15V26", 2.6, 0.75) +
      inkLine("M10 49H26M38 49H54", 2.2, 0.6),
  ),
  log: svgIcon(
    turned(
      -24,
      shape("M13 17H51V47H13A9 15 0 0 1 13 17Z") +
        inkShape("M39 32A11 17 0 1 0 61 32A11 17 0 1 0 39 32Z") +
        shape("M42 32A8 14 0 1 0 58 32A8 14 0 1 0 42 32Z") +
        inkLine("M47 32A3.5 7 0 1 0 54 32A3.5 7 0 1 0 47 32Z", 2) +
        inkLine(GRAIN, 2.2, 0.6),
    ),
  ),
  planks: svgIcon(
    turned(
      -28,
      shape("M0 11H60V25H0ZM4 28H64V42H4Z") +
        shape("M0 45H60V56H0Z", 0.75) +
        inkLine("M7 18H29M38 18H52M12 35H24M32 35H57M8 51H34", 2.2, 0.6),
    ),
  ),
  ore: svgIcon(
    shape("M5 43L13 19L33 6L54 16L60 39L47 57H17Z") +
      inkLine("M13 19L30 28L33 6M30 28L54 16M30 28L25 57M30 28L60 39", 2.4, 0.65) +
      inkShape(disc(42, 31, 2.6) + disc(19, 38, 2.6) + disc(38, 47, 2.2), 0.7),
  ),
  ingot: svgIcon(
    shape("M17 13H47L54 29H10Z") +
      shape("M9 32H55L61 52H3Z", 0.8) +
      inkLine("M21 19H43", 2.4, 0.6) +
      inkLine("M14 41H50", 2.4, 0.5),
  ),
  hide: svgIcon(
    shape(
      "M32 8C38 11 44 8 50 3C57 6 60 13 55 20C49 28 50 36 57 43C62 50 57 59 48 60C43 55 37 54 32 61C27 54 21 55 16 60C7 59 2 50 7 43C14 36 15 28 9 20C4 13 7 6 14 3C20 8 26 11 32 8Z",
    ) +
      inkLine("M32 17V47", 2.6, 0.6) +
      inkLine("M20 19C23 24 24 29 22 34M44 19C41 24 40 29 42 34", 2.2, 0.5),
  ),
  meat: svgIcon(
    line("M22 42L12 52", 7) +
      shape(disc(8, 50, 5.4)) +
      shape(disc(14, 56, 5.4)) +
      shape("M41 4C57 5 64 20 55 34C46 47 28 51 21 43C13 35 17 17 28 9C32 6 36 4 41 4Z") +
      inkLine("M41 12C31 13 25 21 25 31", 3, 0.6),
  ),
  fish: svgIcon(
    shape("M3 33C13 14 35 12 47 28L61 15C58 26 58 39 61 50L47 37C35 53 13 52 3 33Z") +
      inkShape(disc(15, 30, 3)) +
      inkLine("M24 21C28 28 28 37 24 44", 2.6, 0.7) +
      inkLine("M33 27L38 32L33 38", 2.2, 0.55),
  ),
  arrows: svgIcon(arrowShape([10, 57], [55, 7], 4) + arrowShape([54, 57], [9, 7], 4)),
};
