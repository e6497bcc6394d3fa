/*
 * Composes one SVG string for each move at module load from the shared strokes, so a button only
 * has to look its sign up. Later strokes cover earlier ones, which is why faint or large forms
 * stand first and the telling detail comes last. Most of a sign takes the text colour of its
 * holder; ink, blood and poison keep their own. Opacity serves as a second tone, setting trails
 * and echoes behind the main form.
 */
import { arrowShape, daggerMotif, disc, drop, inkLine, inkShape, line, shape, slash, svgIcon, turned } from "./strokes";

/** One picture for each special move, to be told apart on a button the size of a thumb. */

const BLOOD = "#9c2a1c";
/**
 * A fixed colour keeps these drops apart from the blade, which is tinted by the surrounding text;
 * the drop and both discs of sp_infeccioso share it.
 */
const POISON = "#6f8a32";

/**
 * Bare path data, so that two signs can share the outline. Both draw it at opacity 0.45, which
 * lets the dagger or the returning stroke on top stand out at full strength.
 */
const SHIELD = "M32 5L55 12V31C55 46 44 55 32 60C20 55 9 46 9 31V12Z";

/**
 * Parts inside turned may start outside the field as long as the rotation brings them in: the
 * sword of sp_desarmar has its tip at (32, -6), and -52 degrees about (32, 22) puts it near (10,
 * 5). The third argument of slash sets how far the blade bows. A quadratic curve reaches half way
 * to its control point, so 18 in sp_golpe_duplo bows the outer edge by 9 and the inner by 1.35,
 * leaving a crescent about 7.6 thick. Where slashes come in threes, opacity falls from 1 through
 * 0.85 to 0.7 to show their order.
 */
export const SPECIAL_ICONS = {
  sp_ignorar_armadura: svgIcon(shape(SHIELD, 0.45) + inkLine("M36 6L28 22L37 31L27 44L32 59", 5) + daggerMotif()),
  sp_sangramento: svgIcon(
    daggerMotif() + drop(45, 27, 0.85, BLOOD) + drop(33, 38, 0.95, BLOOD) + drop(53, 42, 0.75, BLOOD),
  ),
  sp_concussao: svgIcon(
    turned(
      -14,
      shape("M8 40C8 24 16 15 28 15S48 24 48 40V58L37 61V46L33 42V54H24V42L19 46V61L8 58Z") +
        inkLine("M28 19V31", 3, 0.7) +
        inkLine("M12 36H44", 2.4, 0.6),
    ) + line("M42 13L46 3M52 23L62 17M54 36L63 37", 5),
  ),
  sp_esmagador: svgIcon(
    line("M32 4V14", 7) +
      shape("M12 13H52V38H12Z") +
      inkLine("M20 15V36M44 15V36", 2.5, 0.6) +
      line("M3 46H24L29 54L35 46H61", 5) +
      line("M29 54L24 61M35 46L42 59", 3.5, 0.7),
  ),
  sp_desarmar: svgIcon(
    turned(
      -52,
      shape("M32 -6L37 2V27H27V2Z") + inkLine("M32 4V24", 2, 0.6) + line("M21 30H43", 5) + line("M32 34V42", 6),
      32,
      22,
    ) +
      line("M5 42C10 57 32 62 47 50", 5.5, 0.75) +
      shape("M38 42L59 38L54 58Z"),
  ),
  sp_derrubar: svgIcon(line("M12 24L32 42L52 24", 8) + line("M12 6L32 24L52 6", 8, 0.55) + line("M6 57H58", 6)),
  sp_golpe_duplo: svgIcon(slash([6, 44], [44, 4], 18) + slash([20, 60], [60, 18], 18)),
  sp_infeccioso: svgIcon(
    daggerMotif() + drop(46, 28, 1.3, POISON) + shape(disc(30, 52, 5.5), 1, POISON) + shape(disc(22, 20, 4), 1, POISON),
  ),
  sp_golpe_mortal: svgIcon(
    shape(
      "M32 4C48 4 58 15 58 28C58 37 54 42 48 45V54C48 58 45 60 42 60H22C19 60 16 58 16 54V45C10 42 6 37 6 28C6 15 16 4 32 4Z",
    ) +
      inkShape(disc(21, 28, 7) + disc(43, 28, 7)) +
      inkShape("M32 35L37 43H27Z") +
      inkLine("M26 50V59M32 50V59M38 50V59", 2.6),
  ),
  sp_tiro_movel: svgIcon(arrowShape([12, 32], [62, 32], 5) + line("M4 19H34M4 45H34", 4.5, 0.6)),
  sp_paralisante: svgIcon(
    turned(
      -45,
      line("M-1 25H7A7 7 0 0 1 7 39H-1A7 7 0 0 1 -1 25ZM57 25H65A7 7 0 0 1 65 39H57A7 7 0 0 1 57 25Z", 5.5) +
        line("M28 25H36A7 7 0 0 1 36 39H28A7 7 0 0 1 28 25Z", 5.5) +
        line("M13 32H22M42 32H51", 5.5, 0.7),
    ),
  ),
  sp_golpe_sombra: svgIcon(
    shape("M32 3C46 9 50 22 49 35C57 41 61 50 61 61H3C3 50 7 41 15 35C14 22 18 9 32 3Z") +
      inkShape("M32 15C41 19 42 28 40 36C38 43 26 43 24 36C22 28 23 19 32 15Z") +
      line("M27 29L31 31M37 29L33 31", 3),
  ),
  sp_investida: svgIcon(
    shape("M22 20H44L61 32L44 44H22Z") +
      inkLine("M44 22V42", 3, 0.7) +
      line("M17 15V49", 6) +
      line("M3 32H11", 5) +
      line("M4 21H10M4 43H10", 4, 0.6),
  ),
  sp_corte_cruzado: svgIcon(
    slash([8, 59], [34, 3], 15) + slash([8, 59], [56, 16], 15, 0.85) + slash([8, 59], [62, 42], 15, 0.7),
  ),
  sp_estocada: svgIcon(
    shape("M24 26H50L63 32L50 38H24Z") +
      inkLine("M27 32H50", 2, 0.6) +
      line("M22 17V47", 5.5) +
      line("M8 32H18", 7) +
      line("M32 15H52M32 49H52", 4, 0.6),
  ),
  sp_impacto: svgIcon(
    turned(-30, line("M32 26L58 26", 6) + shape("M17 12H35V40H17Z") + inkLine("M19 18H33", 2.4, 0.6), 26, 26) +
      line("M4 57H60", 5.5) +
      line("M13 49C7 44 5 38 6 31", 4.5) +
      line("M41 49C47 45 51 41 53 36", 4.5, 0.55),
  ),
  sp_chuva_flechas: svgIcon(
    arrowShape([24, 6], [10, 46]) + arrowShape([41, 10], [28, 61]) + arrowShape([58, 4], [47, 47]),
  ),
  sp_tiro_perfurante: svgIcon(
    line("M24 10C31 10 35 20 35 32S31 54 24 54S13 44 13 32S17 10 24 10Z", 4.5, 0.55) +
      line("M44 16C49 16 52 23 52 32S49 48 44 48S36 41 36 32S39 16 44 16Z", 4.5, 0.55) +
      arrowShape([5, 32], [63, 32], 5),
  ),
  sp_furia: svgIcon(
    shape("M16 30C16 18 23 12 32 12S48 18 48 30V52L38 60V42H26V60L16 52Z") +
      shape("M16 29C5 27 1 16 6 3C9 12 13 16 21 17ZM48 29C59 27 63 16 58 3C55 12 51 16 43 17Z") +
      inkLine("M20 32L28 36M44 32L36 36", 4),
  ),
  sp_contra_ataque: svgIcon(shape(SHIELD, 0.45) + line("M54 22C47 46 26 50 15 37", 6.5) + shape("M6 43L11 23L27 33Z")),
  sp_sequencia: svgIcon(
    slash([4, 56], [24, 6], 13) + slash([20, 59], [41, 8], 13, 0.85) + slash([37, 60], [59, 9], 13, 0.7),
  ),
};
