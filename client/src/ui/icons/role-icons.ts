/*
 * Composes the signs as SVG strings when the module loads, so showing one later is a plain lookup
 * by key. Each sign is a sum of strokes, and SVG paints them in the order they are joined: a
 * filled body comes first, and the dark ink details follow, since they would vanish beneath it.
 * Bodies take the text colour of their holder, whereas ink and seals keep fixed colours.
 */
import { disc, inkLine, inkShape, line, rotatedBar, shape, svgIcon, wheelIcon } from "./strokes";

/** The signs over the heads of people who offer a service. */

const SEAL = "#7a2416";
/**
 * Passed to contractIcon in place of SEAL, this is the sole difference between the two contract
 * signs, so switching between them moves no line of the drawing.
 */
const SEAL_LIT = "#ff8a3a";

/** A scroll with a seal; the seal lights up when there is something to fetch. */
export const contractIcon = (seal: string): string =>
  svgIcon(
    shape("M12 10H44V52H12Z") +
      line("M9 9H47M9 53H40", 8) +
      inkLine("M18 20H38M18 28H38M18 36H30", 3.2) +
      shape("M42 50L38 63L47 58L56 63L52 50Z", 1, seal) +
      shape(disc(47, 44, 11), 1, seal) +
      `<circle cx="47" cy="44" r="11" fill="none" stroke="#1a120a" stroke-width="2.5" opacity=".6"/>`,
  );

/**
 * Coordinates refer to the 64 × 64 field. Calls to disc return bare path data, so several can be
 * joined into one shape, but the even-odd fill turns an overlap into a hole. The six discs of
 * npc_estabulo lie apart and all stay filled.
 */
export const ROLE_ICONS = {
  npc_mercador: svgIcon(
    shape("M20 3L32 9L44 3L40 17H24Z") +
      line("M22 19H42", 4.5, 0.7) +
      shape("M23 22H41C54 31 60 42 56 52C52 61 12 61 8 52C4 42 10 31 23 22Z") +
      inkShape(disc(32, 42, 10)) +
      shape(disc(32, 42, 6)),
  ),
  npc_banco: svgIcon(
    shape("M5 30C5 14 14 8 24 8H40C50 8 59 14 59 30V57H5Z") +
      inkLine("M5 31H59", 3) +
      inkLine("M17 10V56M47 10V56", 3) +
      inkShape(disc(32, 37, 5)) +
      inkLine("M32 39V47", 4),
  ),
  npc_consignacao: svgIcon(
    line("M32 6V56M18 58H46M8 15H56", 5) +
      line("M14 16L5 37M14 16L23 37M50 16L41 37M50 16L59 37", 2.6) +
      shape("M2 37H26C26 46 20 49 14 49S2 46 2 37ZM38 37H62C62 46 56 49 50 49S38 46 38 37Z"),
  ),
  npc_viagem: wheelIcon(),
  npc_ferreiro: svgIcon(
    shape("M3 35H14V32H58V40C50 40 45 43 44 48L51 56V61H15V56L22 48C21 44 6 47 3 35Z") +
      line("M29 26L56 10", 5) +
      rotatedBar(26, 18, 22, 13, 60),
  ),
  npc_estabulo: svgIcon(
    line("M17 57C4 38 7 8 32 8S60 38 47 57", 12) +
      inkShape(
        disc(13, 42, 2.4) +
          disc(12, 27, 2.4) +
          disc(20, 13.5, 2.4) +
          disc(44, 13.5, 2.4) +
          disc(52, 27, 2.4) +
          disc(51, 42, 2.4),
      ),
  ),
  npc_contratos: contractIcon(SEAL),
  npc_contratos_lit: contractIcon(SEAL_LIT),
  npc_arcano: svgIcon(
    line("M23 6H41", 6) +
      shape("M26 6H38V20C50 24 55 33 53 43C50 55 42 60 32 60S14 55 11 43C9 33 14 24 26 20Z") +
      inkShape("M32 26L36 37L47 41L36 45L32 56L28 45L17 41L28 37Z"),
  ),
  npc_arquiteto: svgIcon(
    shape("M42 8H51V20L61 30L57 35L53 32V59H11V32L7 35L3 30L32 5L42 13Z") +
      inkShape("M27 42H37V59H27Z") +
      inkShape("M17 33H24V40H17ZM40 33H47V40H40Z"),
  ),
  npc_barqueiro: svgIcon(
    line(disc(32, 11, 6), 5) +
      line("M32 18V58M20 26H44", 5.5) +
      line("M8 38C9 51 19 58 32 58S55 51 56 38", 5.5) +
      shape("M2 42L9 31L17 42ZM62 42L55 31L47 42Z"),
  ),
  npc_santuario: svgIcon(
    shape("M34 2C35 10 43 14 43 22A11 11 0 0 1 21 22C21 16 25 14 26 8C29 10 30 12 30 14C33 11 34 7 34 2Z") +
      shape("M9 34H55C53 43 45 46 38 46V52H48V60H16V52H26V46C19 46 11 43 9 34Z"),
  ),
};
