import { ROLE_ICONS } from "./role-icons";
import { SPECIAL_ICONS } from "./special-icons";
import { arrowShape, disc, gearIcon, inkLine, inkShape, line, rays, shape, sunIcon, svgIcon, turned } from "./strokes";

/** The pictograms of buttons, tabs, slots and markers, as page markup. */

const MAP_ROUTE = "#8a2a1a";

function starPath(): string {
  const points: string[] = [];
  for (let k = 0; k < 10; k++) {
    const r = k % 2 === 0 ? 29 : 12;
    const a = (k / 10) * Math.PI * 2 - Math.PI / 2;
    points.push(`${(32 + Math.cos(a) * r).toFixed(1)} ${(34 + Math.sin(a) * r).toFixed(1)}`);
  }
  return `M${points.join("L")}Z`;
}

/** One coin lying flat, seen from a little above. */
const coin = (x: number, y: number): string =>
  shape(`M${x - 20} ${y}v6a20 7 0 0 0 40 0v-6Z`) +
  shape(`M${x - 20} ${y}a20 7 0 1 0 40 0a20 7 0 1 0 -40 0Z`) +
  inkLine(`M${x - 20} ${y}a20 7 0 0 0 40 0`, 2.5);

const BASE_ICONS = {
  sword: svgIcon(
    turned(
      45,
      shape("M32 -4L37.5 5V41H26.5V5Z") +
        inkLine("M32 7V36", 2, 0.6) +
        line("M19 43.5H45", 5.5) +
        line("M32 46V57", 6) +
        shape(disc(32, 62, 4.8)),
    ),
  ),
  whirl: svgIcon(
    line("M32 55A23 23 0 1 1 55 31") +
      shape("M45 30H64L54.5 43Z") +
      line("M32 20.5A11.5 11.5 0 1 1 20.5 32") +
      shape(disc(32, 32, 4.5)),
  ),
  fire: svgIcon(
    shape("M35 3C37 16 53 23 53 41A21 21 0 0 1 11 41C11 30 18 26 19 16C25 19 27 24 27 28C33 22 36 13 35 3Z") +
      inkShape("M33 28C35 35 44 39 44 47A12 12 0 0 1 20 47C20 40 25 38 26 33C29 35 30 37 30 39C32 36 33 33 33 28Z") +
      shape("M32 37C34 42 40 44 40 49A8 8 0 0 1 24 49C24 45 27 43 28 40C30 42 31 43 31 44C32 42 32 40 32 37Z", 0.65),
  ),
  heal: svgIcon(
    shape("M24 10H40V24H54V40H40V54H24V40H10V24H24Z") +
      line("M10 10L14 14M54 10L50 14M10 54L14 50M54 54L50 50", 4, 0.7),
  ),
  dash: svgIcon(line("M5 18H16M3 32H14M5 46H16", 4.5, 0.65) + line("M23 13L41 32L23 51M41 13L59 32L41 51", 7)),
  potion: svgIcon(
    shape(disc(32, 39, 19), 0.3) +
      shape("M13 39A19 19 0 0 0 51 39Z") +
      line("M26 10V20.5A19.5 19.5 0 1 0 38 20.5V10", 4) +
      line("M23 7H41", 6) +
      inkShape(disc(39, 47, 3.2)) +
      shape(disc(27, 32, 2.8)),
  ),
  bag: svgIcon(
    line("M21 20C20 4 44 4 43 20", 5) +
      shape("M19 19H45C56 30 60 42 55 52C51 60 13 60 9 52C4 42 8 30 19 19Z") +
      inkLine("M19 25C26 29 38 29 45 25", 3) +
      inkShape("M27 36H39V48H27Z", 0.35),
  ),
  scroll: svgIcon(
    shape("M16 11H48V53H16Z") +
      line("M12 10H52M12 54H52", 9) +
      inkLine("M18 17H46M18 47H46", 2, 0.6) +
      inkLine("M23 25H41M23 32H41M23 39H35", 3.2),
  ),
  map: svgIcon(
    shape("M5 14L22 7L42 14L59 7V50L42 57L22 50L5 57Z") +
      inkLine("M22 9V49M42 15V55", 2.5, 0.8) +
      line("M12 45C16 32 27 42 32 30S44 28 51 19", 4, 1, MAP_ROUTE),
  ),
  chat: svgIcon(
    shape("M13 8H51C56 8 60 12 60 17V35C60 40 56 44 51 44H31L16 57V44H13C8 44 4 40 4 35V17C4 12 8 8 13 8Z") +
      inkShape(disc(20, 26, 3.8) + disc(32, 26, 3.8) + disc(44, 26, 3.8)),
  ),
  gear: gearIcon(),
  axe: svgIcon(
    turned(
      40,
      line("M30 2V64", 6.5) +
        shape("M27 8C38 12 44 8 50 1C62 12 62 30 50 41C44 33 38 30 27 34Z") +
        inkLine("M52 9C57 17 57 26 52 33", 2.2, 0.7),
    ),
  ),
  pick: svgIcon(
    turned(
      42,
      line("M32 12V65", 6.5) +
        shape("M-1 25C10 2 54 2 65 25C52 15 42 15 32 15S12 15 -1 25Z") +
        inkLine("M27 14H37", 2.5, 0.7),
    ),
  ),
  rod: svgIcon(
    line("M7 58L49 9", 5) +
      line("M49 9C57 13 58 28 56 40", 2.8) +
      line("M56 40V45A6.5 6.5 0 0 1 43 45V42", 3.6) +
      shape(disc(27, 46, 7)) +
      inkShape(disc(27, 46, 2.5)),
  ),
  leaf: svgIcon(
    shape("M56 7C28 6 8 20 9 43C9 47 11 51 14 53C38 57 57 40 56 7Z") +
      line("M6 60L15 51", 5) +
      inkLine("M14 53C22 38 32 28 46 17", 3) +
      inkLine("M25 37V25M25 38H38M35 27V18M35 28H46", 2.2, 0.75),
  ),
  anvil: svgIcon(
    shape("M3 21H15V17H60V28C50 28 44 32 43 39L52 50V57H14V50L23 39C22 34 6 36 3 21Z") +
      line("M30 10L27 4M41 10L45 4", 4, 0.7),
  ),
  hammer: svgIcon(turned(42, line("M32 20V64", 7) + shape("M11 1H53V23H11Z") + inkLine("M20 3V21M44 3V21", 2.5, 0.7))),
  saw: svgIcon(
    turned(
      -38,
      shape("M-4 24L40 20V42L34 36L28 42L22 36L16 42L10 36L4 41L-4 34Z") +
        shape("M40 17H56C64 17 68 24 68 31C68 39 63 45 56 45H40ZM48 25V37H55C58 37 60 34 60 31C60 28 58 25 55 25Z"),
    ),
  ),
  pot: svgIcon(
    shape("M10 32H54V44C54 55 45 60 32 60S10 55 10 44Z") +
      line("M7 31H57", 6) +
      line("M8 41H4M60 41H56", 5) +
      line("M19 22C14 17 24 12 19 6M32 22C27 17 37 12 32 6M45 22C40 17 50 12 45 6", 3.6, 0.7),
  ),
  flask: svgIcon(
    line("M26 8V23L10 50C7 56 10 60 15 60H49C54 60 57 56 54 50L38 23V8", 4.5) +
      line("M23 7H41", 6) +
      shape("M20 39H44L52 52C53 55 51 57 48 57H16C13 57 11 55 12 52Z") +
      inkShape(disc(27, 50, 3.4) + disc(38, 46, 2.6)),
  ),
  coins: svgIcon(coin(30, 50) + coin(35, 39) + coin(29, 28) + coin(33, 16)),
  ankh: svgIcon(line("M32 32C14 18 18 5 32 5S50 18 32 32V60", 6.5) + line("M14 36H50", 6.5)),
  hand: svgIcon(
    line("M19 34V17M28 30V8M37 30V9M46 33V16", 7.6) +
      line("M18 46L8 35", 7.6) +
      shape("M15.2 30H49.8V42C49.8 54 43 61 33 61C24 61 18 54 13 46Z"),
  ),
  paw: svgIcon(
    shape("M32 31C42 31 53 43 50 52C47 60 39 56 32 56S17 60 14 52C11 43 22 31 32 31Z") +
      shape(
        "M23 5C28 5 30 11 29 17S25 26 21 26S15 21 15 15S19 5 23 5ZM41 5C37 5 34 11 35 17S39 26 43 26S49 21 49 15S45 5 41 5Z",
      ) +
      shape(
        "M8 22C13 21 16 26 16 31S14 39 10 39S3 35 3 30S4 23 8 22ZM56 22C51 21 48 26 48 31S50 39 54 39S61 35 61 30S60 23 56 22Z",
      ),
  ),
  eye: svgIcon(
    shape("M2 32C12 15 23 11 32 11S52 15 62 32C52 49 41 53 32 53S12 49 2 32Z") +
      inkShape(disc(32, 32, 13)) +
      shape(disc(32, 32, 6)),
  ),
  book: svgIcon(
    shape("M30 14C22 7 11 7 3 10V52C11 49 22 49 30 56Z") +
      shape("M34 14C42 7 53 7 61 10V52C53 49 42 49 34 56Z", 0.65) +
      inkLine("M10 20C15 19 20 20 24 23M10 29C15 28 20 29 24 32M10 38C15 37 20 38 24 41", 2.6, 0.85),
  ),
  star: svgIcon(shape(starPath())),
  moon: svgIcon(shape("M43 5A28 28 0 1 0 59 43A24 24 0 0 1 43 5Z")),
  sun: sunIcon(),
  target: svgIcon(line(disc(32, 32, 18), 5) + line("M32 3V18M32 46V61M3 32H18M46 32H61", 5) + shape(disc(32, 32, 4.5))),
  lock: svgIcon(
    line("M20 30V20A12 12 0 0 1 44 20V30", 6.5) +
      shape("M14 28H50C53 28 55 30 55 33V55C55 58 53 60 50 60H14C11 60 9 58 9 55V33C9 30 11 28 14 28Z") +
      inkShape(disc(32, 41, 4.5)) +
      inkLine("M32 43V51", 4),
  ),
  bow: svgIcon(
    turned(
      -45,
      line("M24 -2C58 12 58 52 24 66", 6.5) + line("M24 -2L14 32L24 66", 2.6) + arrowShape([8, 32], [66, 32], 3.6),
    ),
  ),
  staff: svgIcon(
    line("M8 60L38 25", 6.5) +
      line("M31 20C34 30 44 34 52 30", 4) +
      shape(disc(45, 17, 9.5)) +
      rays(5, 14, 19, 3.4, 200, 45, 17),
  ),
  fist: svgIcon(
    shape(
      "M11 23C11 14 20 12 22 15C24 9 33 9 34 14C36 9 44 10 45 15C49 12 55 15 55 22V41C55 53 46 60 34 60H30C18 60 11 52 11 42Z",
    ) +
      inkLine("M22 17V33M33.5 15V33M45 17V33", 3) +
      inkLine("M12 39H33C38 39 39 47 33 47H26", 3.2),
  ),
  mace: svgIcon(
    line("M8 58L32 33", 6.5) +
      shape(disc(42, 22, 13)) +
      rays(8, 13, 19.5, 5, 22.5, 42, 22) +
      inkShape(disc(42, 22, 4), 0.7),
  ),
  dagger: svgIcon(
    turned(
      45,
      shape("M32 2L39 14V37H25V14Z") +
        inkLine("M32 14V33", 2, 0.6) +
        line("M18 39H46", 5.5) +
        line("M32 43V53", 7) +
        shape(disc(32, 58, 5)),
    ),
  ),
  close: svgIcon(line("M16 16L48 48M48 16L16 48", 7)),
  shieldI: svgIcon(shape("M32 3L57 11V30C57 46 45 56 32 62Z", 0.6) + shape("M32 3V62C19 56 7 46 7 30V11Z")),
  helmI: svgIcon(
    shape("M8 38C8 16 18 4 32 4S56 16 56 38V57L42 61V42L37 38V52H27V38L22 42V61L8 57Z") +
      inkLine("M32 8V26", 3, 0.7) +
      inkLine("M13 33H51", 2.4, 0.6),
  ),
  chestI: svgIcon(
    shape("M18 5C22 14 42 14 46 5L61 13L56 31C53 33 52 37 52 41V55C42 62 22 62 12 55V41C12 37 11 33 8 31L3 13Z") +
      inkLine("M32 14V57", 3) +
      inkLine("M16 43C24 47 40 47 48 43", 2.4, 0.65),
  ),
  ringI: svgIcon(
    line(disc(32, 42, 16), 6.5) +
      shape("M22 5H42L48 14L32 29L16 14Z") +
      inkLine("M17 14H47M27 14L32 27L37 14", 2, 0.75),
  ),
  neckI: svgIcon(
    line("M9 5C10 28 20 39 32 39S54 28 55 5", 4.6) + shape("M32 35L43 48L32 62L21 48Z") + inkLine("M22 48H42", 2, 0.75),
  ),
  capeI: svgIcon(
    shape("M20 7C27 12 37 12 44 7C47 25 55 42 60 56C50 62 41 54 32 60C23 54 14 62 4 56C9 42 17 25 20 7Z") +
      inkLine("M25 20L18 53M32 22V55M39 20L46 53", 2.5, 0.75) +
      inkShape(disc(32, 12, 4.5)) +
      shape(disc(32, 12, 2)),
  ),
};

export type BaseIcon = keyof typeof BASE_ICONS;
export type IconKey = BaseIcon | keyof typeof SPECIAL_ICONS | keyof typeof ROLE_ICONS;

export const ICONS = { ...BASE_ICONS, ...SPECIAL_ICONS, ...ROLE_ICONS };

/** An icon by a key that comes from a table or a save. */
export const iconOr = (key: string | undefined, otherwise: IconKey): string =>
  key !== undefined && Object.hasOwn(ICONS, key) ? ICONS[key as IconKey] : ICONS[otherwise];

/** The drawing of a weapon's special move. */
export const specialIcon = (id: string): string => (id === "redemoinho" ? ICONS.whirl : iconOr(`sp_${id}`, "sword"));
