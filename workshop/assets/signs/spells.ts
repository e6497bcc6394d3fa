/*
 * Builds the picture of each spell as one string, by joining drawn pieces with plus signs. Two
 * kinds of helper feed the table at the end. Some return bare path data, such as ring, cross, eye
 * and skull, and must still go through shape, line or dark to be seen. Others return finished
 * pieces, such as flame, star and meteor, and are joined as they are. Nothing is kept between
 * calls, so the only order that matters is that within a scene: a later piece covers an earlier
 * one.
 */
import { arrowShape, disc, drop, line, type Point, rays, shape } from "../../../client/src/ui/icons/strokes";

/**
 * A small scene of light for each spell, on a field of 64 × 64 whose round edge cuts the corners off. `currentColor` is
 * the spell's own colour; the light round it and its pale core are added by glow.ts. DARK is what stands before the light.
 */

export const DARK = "#0d0910";
/**
 * This and the four below stay the same whatever colour a spell has. Use them for what must not
 * follow the spell, such as the coals under its flames.
 */
const WARM = "#ffb040";
/**
 * In bola_de_fogo and campo_de_fogo this is laid down first and WARM over it, so that the heart of
 * the fire is the brighter part. Swapped, the larger shape would hide the smaller.
 */
const FIRE = "#ff7a1e";
const GREEN = "#8ae04a";
const BLOOD = "#e03a2a";
const PALE = "#e8e2d4";

/**
 * Without a width the path is filled, with one it is drawn as a stroke. Open paths, such as the
 * crack in debilitar_mente, therefore need a width, while closed ones such as disc and skull do
 * without. It covers only what was joined before it.
 */
const dark = (d: string, width = 0): string => (width ? line(d, width, 1, DARK) : shape(d, 1, DARK));
/**
 * The point (x, y) lies near the foot, not in the middle: the tip is 24k above it and the lowest
 * edge 3.25k below. For flame(32, 47, 1.5) that is 11 at the top and about 51.9 at the bottom,
 * just short of the ground line at 54. Two flames with the same point and different k share a
 * foot, so the smaller lies inside the larger. The short last curve cuts a notch left of the tip,
 * which keeps it from being a plain drop.
 */
const flame = (x: number, y: number, k: number, color = FIRE): string =>
  shape(
    `M${x} ${y - 24 * k}C${x + 2 * k} ${y - 14 * k} ${x + 11 * k} ${y - 12 * k} ${x + 10 * k} ${y - 2 * k}C${x + 9 * k} ${y + 5 * k} ${x - 9 * k} ${y + 5 * k} ${x - 10 * k} ${y - 2 * k}C${x - 11 * k} ${y - 9 * k} ${x - 5 * k} ${y - 11 * k} ${x - 4 * k} ${y - 16 * k}C${x - 1 * k} ${y - 14 * k} ${x - 1 * k} ${y - 19 * k} ${x} ${y - 24 * k}Z`,
    1,
    color,
  );
/**
 * Four tips at distance r, with the corners between them drawn in to 0.24r on both axes. With r =
 * 13 those corners are 3.12 across and 3.12 down from the centre; a larger factor makes the star
 * blunter.
 */
const star = (x: number, y: number, r: number, color = "currentColor"): string =>
  shape(
    `M${x} ${y - r}L${x + r * 0.24} ${y - r * 0.24}L${x + r} ${y}L${x + r * 0.24} ${y + r * 0.24}L${x} ${y + r}L${x - r * 0.24} ${y + r * 0.24}L${x - r} ${y}L${x - r * 0.24} ${y - r * 0.24}Z`,
    1,
    color,
  );
/**
 * Two half arcs, because an SVG arc whose ends coincide draws nothing. It starts at the left edge,
 * goes 2rx to the right and back again: ring(32, 47, 25, 10) runs from x = 7 to 57 and back. Each
 * path begins with its own M, so several may be joined into one, as the four toes in
 * invocar_criatura are.
 */
const ring = (x: number, y: number, rx: number, ry: number): string =>
  `M${x - rx} ${y}a${rx} ${ry} 0 1 0 ${2 * rx} 0a${rx} ${ry} 0 1 0 ${-2 * rx} 0Z`;
/** What flies apart: long and short spikes, no two alike. */
const burst = (x: number, y: number, r: number): string =>
  `M${Array.from({ length: 22 }, (_, i) => {
    const far = i % 2 ? r * 0.52 : r * (0.84 + 0.16 * Math.sin(i * i * 1.7));
    const angle = (i / 22) * Math.PI * 2 + 0.2;
    return `${(x + far * Math.cos(angle)).toFixed(1)} ${(y + far * Math.sin(angle)).toFixed(1)}`;
  }).join("L")}Z`;
/**
 * Both r and w are halves: cross(32, 37, 8, 2.9) has arms 16 long and 5.8 thick. Keep w below r,
 * or no arms stand out from the middle.
 */
const cross = (x: number, y: number, r: number, w: number): string =>
  `M${x - w} ${y - r}H${x + w}V${y - w}H${x + r}V${y + w}H${x + w}V${y + r}H${x - w}V${y + w}H${x - r}V${y - w}H${x - w}Z`;
const BOLT = "M37 7L18 35H30L25 57L47 27H34Z";
/**
 * The control points lie 0.72w above and below, but such a curve gets only three quarters of the
 * way, so the lids open to 0.54w. With w = 25 that is 13.5, which just holds the pupil of radius
 * 13 in visao_noturna. Make one smaller and the other must follow.
 */
const eye = (x: number, y: number, w: number): string =>
  `M${x - w} ${y}C${x - w * 0.5} ${y - w * 0.72} ${x + w * 0.5} ${y - w * 0.72} ${x + w} ${y}C${x + w * 0.5} ${y + w * 0.72} ${x - w * 0.5} ${y + w * 0.72} ${x - w} ${y}Z`;
/**
 * Reaches from 13k above y to 12k below, and has no eye sockets. The scene lays them on top, so
 * moving or scaling the skull in envenenar means moving the two green discs too.
 */
const skull = (x: number, y: number, k: number): string =>
  `M${x} ${y - 13 * k}C${x + 11 * k} ${y - 13 * k} ${x + 14 * k} ${y - 4 * k} ${x + 12 * k} ${y + 3 * k}C${x + 11 * k} ${y + 6 * k} ${x + 7 * k} ${y + 6 * k} ${x + 7 * k} ${y + 12 * k}H${x - 7 * k}C${x - 7 * k} ${y + 6 * k} ${x - 11 * k} ${y + 6 * k} ${x - 12 * k} ${y + 3 * k}C${x - 14 * k} ${y - 4 * k} ${x - 11 * k} ${y - 13 * k} ${x} ${y - 13 * k}Z`;
/**
 * Fixed in place, looking right, with no point or scale to pass. The crack in debilitar_mente is
 * written for these very coordinates.
 */
const head = "M25 52V45C16 43 13 35 14 27C15 15 24 10 33 10C45 10 52 18 51 28L55 36L50 38V43C50 46 47 47 42 46V52Z";
/**
 * Here tip is the centre of the glowing head, and the trail runs up and to the right. The three
 * strokes end 4.2k, 5k and 6k from that centre, all within the disc of 6.4k, which comes last and
 * so hides their ends.
 */
const meteor = (tip: Point, k: number): string => {
  const [x, y] = tip;
  return (
    line(`M${x + 18 * k} ${y - 20 * k}L${x + 3 * k} ${y - 3 * k}`, 5 * k, 0.75, FIRE) +
    line(
      `M${x + 9 * k} ${y - 19 * k}L${x} ${y - 5 * k}M${x + 20 * k} ${y - 10 * k}L${x + 6 * k} ${y}`,
      2.6 * k,
      0.6,
      WARM,
    ) +
    shape(disc(x, y, 6.4 * k), 1, WARM)
  );
};
/**
 * Keys are the names by which a scene is looked up, and an unknown one gives undefined. In
 * explosao the three bursts go from large to small, since the reverse would bury the inner ones.
 * Their spikes line up, because a spike's angle depends on its number alone, and there is no
 * chance in their lengths, so each run draws the same picture.
 */
export const SPELL_SCENES: Readonly<Record<string, string>> = {
  desajeitar:
    shape("M20 9H33V29C40 32 47 32 50 38V44H17C16 35 20 30 20 9Z") +
    shape("M40 56L44 46L54 45L59 56Z", 1, PALE) +
    line("M51 32L56 26M56 37L62 35", 3.5),
  criar_comida:
    rays(9, 21, 28, 3.4, 190, 32, 36) +
    shape("M11 40C11 28 20 24 32 24S53 28 53 40C53 47 47 48 32 48S11 47 11 40Z", 1, WARM) +
    dark("M23 28L20 36M33 27L30 36M43 28L40 36", 3),
  debilitar_mente: shape(head) + dark("M34 9L29 19L37 25L28 34L33 42", 4),
  curar: drop(32, 7, 2.3, "currentColor") + dark(cross(32, 37, 8, 2.9)),
  seta_magica: arrowShape([12, 52], [53, 11], 5) + line("M10 38L24 24M26 54L40 40", 3, 0.6) + star(50, 46, 6),
  visao_noturna:
    shape(eye(32, 32, 25)) + dark(disc(32, 32, 13)) + shape("M36 21A12 12 0 1 0 43 37A9.5 9.5 0 0 1 36 21Z", 1, PALE),
  armadura_reativa:
    shape("M20 17C25 23 39 23 44 17L53 22L48 34V50C41 55 23 55 16 50V34L11 22Z") +
    line("M16 14L12 5M48 14L52 5M8 36L1 35M56 36L63 35M22 56L18 62M42 56L46 62", 4.5, 1, WARM) +
    dark("M32 24V50", 3),
  enfraquecer:
    line("M14 54L24 44", 6) + line("M17 39L29 51", 5) + line("M26 42L38 30C44 24 52 26 51 34S42 43 44 50", 6.5),
  agilidade:
    shape("M23 12H37V34C44 38 54 38 55 47V52H21Z") +
    shape("M21 18C13 18 7 14 4 8C3 18 7 24 13 27C9 27 7 26 5 25C7 33 13 37 21 36Z", 1, PALE),
  astucia:
    shape("M14 11C20 17 26 16 32 16S44 17 50 11C53 22 52 28 50 34C50 48 42 56 32 56S14 48 14 34C12 28 11 22 14 11Z") +
    dark(disc(23, 28, 7) + disc(41, 28, 7)) +
    shape(disc(23, 28, 3.4) + disc(41, 28, 3.4), 1, WARM) +
    dark("M32 32L36 39H28Z"),
  curar_veneno: drop(32, 6, 2.35, GREEN) + line("M10 46L54 20", 8, 1, DARK) + line("M10 46L54 20", 4, 1, PALE),
  ferir:
    shape("M16 8C18 26 16 42 10 56C22 46 26 26 24 8Z", 1, BLOOD) +
    shape("M30 6C32 26 31 42 25 59C37 48 41 26 39 6Z", 1, BLOOD) +
    shape("M45 8C47 24 47 38 42 53C53 43 56 24 53 9Z", 1, BLOOD),
  protecao:
    line(disc(32, 32, 25), 3, 0.8, WARM) +
    shape("M32 13L47 18V31C47 41 40 48 32 52C24 48 17 41 17 31V18Z") +
    dark("M32 19V46M22 28H42", 3),
  forca:
    shape(
      "M16 26C16 18 23 17 25 20C26 14 33 14 34 19C36 14 42 15 43 20C46 17 51 20 51 26V37C51 45 46 49 43 51V58H25V51C19 48 16 44 16 38Z",
    ) +
    dark("M25 22V34M34 21V34M43 22V34M17 38H35", 2.8) +
    rays(5, 25, 31, 3.6, 230, 33, 36),
  bencao:
    shape(
      "M30 56C20 54 11 46 8 32C13 31 16 36 19 40V24C23 23 25 27 25 32L30 42ZM34 56C44 54 53 46 56 32C51 31 48 36 45 40V24C41 23 39 27 39 32L34 42Z",
    ) + star(32, 16, 13, WARM),
  bola_de_fogo:
    shape("M60 6C46 8 30 14 21 27C13 30 8 38 9 45C10 54 18 59 27 57C36 56 42 48 41 40C50 32 56 20 60 6Z", 1, FIRE) +
    shape(disc(25, 42, 10.5), 1, WARM),
  envenenar:
    drop(32, 3, 2.5, GREEN) + dark(skull(32, 37, 0.82)) + shape(disc(27.5, 36, 2.6) + disc(36.5, 36, 2.6), 1, GREEN),
  teleporte:
    line(ring(15, 47, 11, 5), 4) +
    line(ring(49, 47, 11, 5), 4) +
    line("M15 40C17 10 47 10 49 36", 4, 1, PALE) +
    shape("M41 32H57L49 44Z", 1, PALE),
  cura_maior:
    shape(cross(32, 31, 14, 5)) +
    line("M14 44C5 30 10 16 19 9M50 44C59 30 54 16 45 9M19 50C26 57 38 57 45 50", 3.6, 1, GREEN) +
    shape(
      "M8 30L2 24L11 22ZM56 30L62 24L53 22ZM13 15L9 7L18 10ZM51 15L55 7L46 10ZM24 55L18 61L27 61ZM40 55L46 61L37 61Z",
      1,
      GREEN,
    ),
  raio: shape(BOLT),
  maldicao:
    shape(eye(32, 25, 27)) +
    dark(disc(32, 25, 12)) +
    shape(disc(32, 25, 4), 1, BLOOD) +
    drop(22, 37, 1, "currentColor") +
    drop(42, 39, 0.9, "currentColor") +
    drop(32, 42, 1.1, "currentColor"),
  campo_de_fogo:
    flame(12, 47, 0.9) +
    flame(52, 47, 0.9) +
    flame(32, 47, 1.5) +
    flame(32, 47, 0.75, WARM) +
    line("M5 54H59", 4, 1, WARM),
  retorno:
    shape("M23 26L32 17L43 21L46 38L38 49H24L17 37Z", 1, PALE) +
    dark("M32 24V42M32 30L39 25M32 36L25 31", 3) +
    line("M48 52A26 26 0 1 1 57 24", 4) +
    shape("M64 22L52 16L51 30Z"),
  paralisar:
    shape(
      "M19 27C19 20 23 20 24 24V13C25 8 30 8 30 13V11C31 6 36 6 36 12V14C37 9 42 10 42 15V20C43 16 48 17 48 22V36C48 46 42 50 33 50S19 44 19 34Z",
      1,
      PALE,
    ) +
    line("M6 37C12 32 16 45 24 40S38 33 44 40S54 42 59 36", 5.5) +
    dark("M13 38L17 41M29 38L33 37M47 41L51 41", 2.4),
  explosao_mental:
    shape("M25 54V46C16 44 13 36 14 28L20 30L26 26L30 32L38 27L43 32L51 28L55 37L50 39V44C50 47 47 48 42 47V54Z") +
    rays(7, 12, 24, 4.4, 198, 33, 25) +
    star(33, 19, 8, WARM),
  invocar_criatura:
    line(ring(32, 47, 25, 10), 4) +
    shape("M32 19C40 19 47 28 45 35C43 41 37 38 32 38S21 41 19 35C17 28 24 19 32 19Z", 1, PALE) +
    shape(ring(17, 20, 3.8, 5.4) + ring(26, 10, 4, 6) + ring(38, 10, 4, 6) + ring(47, 20, 3.8, 5.4), 1, PALE),
  reflexo_magico:
    shape(ring(39, 32, 13, 24)) +
    dark(ring(39, 32, 8, 18)) +
    line("M3 14L33 31L5 53", 4.6, 1, PALE) +
    shape("M2 56L6 43L15 52Z", 1, PALE),
  raio_energia: shape("M61 3L43 29L38 24L6 60L27 30L33 35Z") + line("M18 20L27 13M40 50L50 41", 3.6, 0.8),
  explosao:
    shape(burst(32, 33, 29), 1, BLOOD) +
    shape(burst(32, 33, 21), 1, FIRE) +
    shape(burst(32, 33, 12), 1, "#ffe08a") +
    shape(disc(9, 18, 3) + disc(55, 13, 2.4) + disc(57, 47, 3) + disc(12, 52, 2.4), 1, WARM),
  invisibilidade:
    shape("M32 6C45 11 49 24 47 36C52 42 55 49 55 58H32Z") +
    shape("M32 6C19 11 15 24 17 36C12 42 9 49 9 58H32Z", 0.3) +
    dark("M32 17C40 21 41 31 39 38C37 43 34 43 32 43Z"),
  corrente_relampagos:
    line(ring(14, 18, 9, 9), 3.6, 1, PALE) +
    line(ring(33, 33, 9, 9), 3.6, 1, PALE) +
    line(ring(50, 48, 9, 9), 3.6, 1, PALE) +
    line("M4 6L18 16L13 22L36 30L29 37L52 46L46 52L60 60", 4.4),
  coluna_de_fogo:
    shape("M21 58C16 46 25 40 21 30C18 20 27 14 27 3C33 8 33 14 38 18C45 25 37 32 42 40C46 47 46 53 43 58Z", 1, FIRE) +
    shape("M27 58C24 48 31 44 29 34C34 38 39 48 36 58Z", 1, WARM) +
    line("M8 58H56", 4, 1, WARM),
  chuva_de_meteoros: meteor([14, 34], 0.95) + meteor([41, 26], 0.8) + meteor([34, 52], 1.1),
  terremoto:
    shape("M3 33L22 28L27 38L21 46L28 59H9Z", 1, "#b08a5a") +
    shape("M61 31L40 27L34 38L40 46L35 59H55Z", 1, "#b08a5a") +
    line("M31 24L30 38L26 46L32 59", 3.4, 1, FIRE) +
    line("M14 20L18 12M32 17V7M50 20L46 12", 4),
  ressurreicao:
    line("M32 25C20 15 23 5 32 5S44 15 32 25V44M21 29H43", 5, 1, WARM) +
    shape("M10 58C12 47 22 44 32 44S52 47 54 58Z") +
    rays(6, 27, 32, 3, 210, 32, 26),
  elemental_fogo:
    flame(32, 24, 0.85, WARM) +
    shape(
      "M32 22C42 22 47 27 56 20C55 32 47 36 42 36C41 44 45 50 40 59C36 54 35 50 32 50S28 54 24 59C19 50 23 44 22 36C17 36 9 32 8 20C17 27 22 22 32 22Z",
      1,
      FIRE,
    ) +
    dark("M27 17L30 19M37 17L34 19", 2.6),
  vortice_energia:
    line("M32 32C34 26 42 27 43 34C44 43 32 48 24 43C14 37 16 20 28 15C42 9 56 20 55 36", 5) +
    line("M32 32C30 38 22 37 21 30", 4, 0.75) +
    line("M9 28C8 44 20 57 38 56", 4.4, 0.8) +
    shape(disc(32, 32, 5.4), 1, PALE),
};
