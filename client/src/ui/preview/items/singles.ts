/** Items of which there is one, each with a shape of its own, and the reagents. */
import { CapsuleGeometry } from "three";
import { tableOf } from "../../../base/table";
import { fish, herb, meat, stew, wheat } from "./food";
import { boards, hide, logs, potion, potionParts } from "./goods";
import {
  ALONG,
  ball,
  box,
  CLOTH,
  cap,
  cone,
  FACING,
  gem,
  HALF_TURN,
  LEATHER,
  METAL,
  type Part,
  put,
  ring,
  rod,
  type Shape,
  SIDES,
  SKIN,
  shiny,
  times,
} from "./parts";
import { breastplate, helmet } from "./worn";

/** Three shafts, spread like a hand of cards. */
const shafts = (lean: number, shaft: (k: number, tilt: number) => Part[]): Part[] =>
  [-1, 0, 1].flatMap((k) => shaft(k, lean * k));

/**
 * Consulted by id when an item has neither a held model nor parts from a family. Some entries also
 * serve as bases of variants, so tora is drawn for the tora_ items and then tinted. Removing such
 * a base would leave its variants without a model.
 */
export const SINGLE = tableOf<Shape>()({
  // The pages are smaller than the cover but shifted by 0.04, so they reach 0.41 where the cover
  // ends at 0.4 and show as a thin strip on that side.
  grimorio: () => [
    put(box(0.8, 1, 0.22), { q: LEATHER, color: 0x3a1a4a }),
    put(box(0.74, 0.94, 0.18), { q: CLOTH, color: 0xe8d8b0 }, { pos: [0.04, 0, 0] }),
    put(ring(0.18, 0.025, 6, 20), { q: METAL, color: 0xd4a43a, metal: 1, rough: 0.3 }, { pos: [0, 0, 0.12] }),
    put(gem(0.08), { q: SKIN, color: 0xb06aff, emis: 1.2 }, { pos: [0, 0, 0.13] }),
  ],
  bandagem: () =>
    times(3, (k) =>
      put(rod(0.22, 0.22, 0.3, 14), { q: CLOTH, color: 0xf0ece0 }, { pos: [0.45 * (k - 1), 0, 0], rot: FACING }),
    ),
  tecido: () =>
    [0xc8b090, 0x8a3a2a, 0x3a5a8a].map((color, k) =>
      put(box(0.9, 0.1, 0.6), { q: CLOTH, color }, { pos: [0, 0.1 * k, 0], rot: [0, 0.15 * k, 0] }),
    ),
  // Vane and shaft carry the same lean and must be changed together.
  pena: () => [
    put(cone(0.16, 1, 4), { q: CLOTH, color: 0xf0f0f0 }, { rot: [0, 0, -0.5], scale: [1, 1, 0.15] }),
    put(rod(0.01, 0.015, 1.1, 4), { q: SKIN, color: 0xd8d0c0 }, { rot: [0, 0, -0.5] }),
  ],
  pao: () => [
    put(ball(0.4, 14, 10), { q: SKIN, color: 0xb07a3a }, { scale: [1.3, 0.6, 0.8] }),
    ...times(3, (k) =>
      put(box(0.04, 0.05, 0.4), { q: SKIN, color: 0xe0c080 }, { pos: [0.18 * (k - 1), 0.22, 0], rot: [0, 0.3, 0] }),
    ),
  ],
  // A turn by `tilt` moves a shaft's upper end to the side by minus its length times the sine,
  // hence the subtraction for the heads. For k = 1 that is 0.12 - 0.5 * 0.199, about 0.02, so the
  // heads nearly meet while the lower ends spread.
  virote: () =>
    shafts(0.2, (k, tilt) => [
      put(rod(0.03, 0.03, 0.9, 6), { q: LEATHER, color: 0x6a4a2a }, { pos: [0.12 * k, 0, 0], rot: [0, 0, tilt] }),
      put(
        cone(0.06, 0.15, 4),
        { q: METAL, color: 0x7a7f86, metal: 1, rough: 0.3 },
        { pos: [0.12 * k - 0.5 * Math.sin(tilt), 0.5, 0], rot: [0, 0, tilt] },
      ),
    ]),
  // The feathers sit below the middle, so the sine is added instead: for k = 1 they come to about
  // 0.23 and the head to about -0.02.
  flecha: () =>
    shafts(0.18, (k, tilt) => [
      put(rod(0.025, 0.025, 1.4, 6), { q: LEATHER, color: 0x8a6a40 }, { pos: [0.12 * k, 0, 0], rot: [0, 0, tilt] }),
      put(cone(0.07, 0.2, 4), shiny(0x9aa0a8), { pos: [0.12 * k - 0.78 * Math.sin(tilt), 0.78, 0], rot: [0, 0, tilt] }),
      put(
        box(0.14, 0.22, 0.01),
        { q: CLOTH, color: 0xc0302a },
        { pos: [0.12 * k + 0.6 * Math.sin(tilt), -0.6, 0], rot: [0, 0, tilt] },
      ),
    ]),
  // Turned by half a circle, the teeth point down. Their bases at -0.16 lie just inside the blade,
  // whose lower edge is at -0.17.
  serrote: () => [
    put(box(1.1, 0.34, 0.03), shiny(0xb8bcc4), { pos: [0.1, 0, 0] }),
    ...times(10, (k) =>
      put(cone(0.04, 0.08, 3), shiny(0xa0a4ac), { pos: [-0.38 + 0.1 * k, -0.2, 0], rot: [Math.PI, 0, 0] }),
    ),
    put(box(0.32, 0.4, 0.1), { q: LEATHER, color: 0x6a4428 }, { pos: [-0.58, 0.04, 0] }),
  ],
  // The knobs follow the shaft's lean by numbers of their own: its ends lie near (-0.53, 0.16) and
  // (0.53, -0.16), with two knobs at each. A new angle needs new offsets.
  osso: () => [
    put(rod(0.09, 0.09, 1.1, 8), { q: SKIN, color: 0xe6dcc0 }, { rot: [0, 0, HALF_TURN - 0.3] }),
    ...SIDES.flatMap((end) =>
      SIDES.map((u) =>
        put(ball(0.13), { q: SKIN, color: 0xe6dcc0 }, { pos: [0.53 * end + 0.04 * u, -0.16 * end + 0.1 * u, 0] }),
      ),
    ),
  ],
  // Each tooth hangs from the shaft's axis, as its centre is half its length below; the longer one
  // stands nearer the tip.
  chave_osso: () => [
    put(rod(0.07, 0.08, 1, 8), { q: SKIN, color: 0xe2d6b4, rough: 0.8 }, { pos: [0.1, 0, 0], rot: ALONG }),
    put(ring(0.22, 0.06, 6, 16), { q: SKIN, color: 0xd8cca8 }, { pos: [-0.55, 0, 0] }),
    put(ball(0.12), { q: SKIN, color: 0xcfc39e, rough: 0.7 }, { pos: [-0.55, 0, 0.04] }),
    ...(
      [
        [0.42, 0.22],
        [0.56, 0.3],
      ] as const
    ).map(([x, long]) => put(box(0.09, long, 0.07), { q: SKIN, color: 0xe2d6b4 }, { pos: [x, -long / 2, 0] })),
  ],
  // The upper half of a ball is turned over to form an open shell, flattened to a depth of 0.21.
  // The pearl's lowest point at -0.07 is inside it.
  perola: () => [
    put(cap(0.6, 16, 10, 0.5), { q: SKIN, color: 0xb0a090, rough: 0.5 }, { rot: [Math.PI, 0, 0], scale: [1, 0.35, 1] }),
    put(ball(0.25, 18, 14), { q: METAL, color: 0xf5f0ff, metal: 0.4, rough: 0.08 }, { pos: [0, 0.18, 0] }),
  ],
  // The plain flask without a collar; the entries below share `potion`, which tells them apart by
  // id.
  pocao_cura: () => potionParts(0xffc020),
  pocao_vida: potion,
  pocao_mana: potion,
  pocao_vida_maior: potion,
  pocao_cura_x: potion,
  elmo: helmet,
  peitoral: breastplate,
  tora: logs,
  tabua: boards,
  trigo: wheat,
  erva_vermelha: herb,
  erva_azul: herb,
  peixe: fish,
  peixe_grande: fish,
  peixe_assado: fish,
  carne_crua: meat,
  carne_assada: meat,
  ensopado: stew,
  couro: hide,
});

/**
 * Returns a shape for one colour, so that two reagents differ in nothing else. Each of the three
 * roots is turned and tilted further than the last.
 */
const roots =
  (color: number): Shape =>
  () =>
    times(3, (k) =>
      put(
        new CapsuleGeometry(0.07, 0.6),
        { q: LEATHER, color },
        { pos: [0.1 * k - 0.1, 0, 0], rot: [0, k, 0.9 + 0.3 * k] },
      ),
    );

/**
 * Reached through the reagent entry of the families. A reagent missing here yields no parts, and
 * `itemObject` then tries SINGLE.
 */
export const REAGENTS = tableOf<Shape>()({
  perola_negra: () =>
    times(4, (k) =>
      put(
        ball(0.2),
        { q: METAL, color: 0x15151a, metal: 0.6, rough: 0.1 },
        { pos: [0.25 * Math.cos(1.7 * k), 0.05 * k, 0.25 * Math.sin(1.7 * k)] },
      ),
    ),
  // The absolute value keeps each tuft's centre between 0 and 0.12, so none sinks below the ground
  // level of the clump.
  musgo_sangue: () =>
    times(7, (k) =>
      put(
        ball(0.18),
        { q: CLOTH, color: 0x8a1a1a },
        { pos: [0.3 * Math.cos(k), 0.12 * Math.abs(Math.sin(3 * k)), 0.3 * Math.sin(k)], scale: [1, 0.5, 1] },
      ),
    ),
  // Five cloves at steps of 1.25, about a fifth of a turn, close into a bulb around the stem.
  alho: () => [
    ...times(5, (k) =>
      put(
        ball(0.16),
        { q: SKIN, color: 0xf0ead8 },
        { pos: [0.14 * Math.cos(1.25 * k), 0, 0.14 * Math.sin(1.25 * k)], scale: [0.7, 1.1, 0.7] },
      ),
    ),
    put(cone(0.08, 0.3, 6), { q: SKIN, color: 0xd8d0b0 }, { pos: [0, 0.3, 0] }),
  ],
  ginseng: roots(0xc8a060),
  mandragora: roots(0x8a6a4a),
  // The berries' centres vary in height by at most 0.1 either way and so stay above the leaf at
  // -0.15.
  erva_moura: () => [
    ...times(6, (k) =>
      put(
        ball(0.11),
        { q: SKIN, color: 0x4a2a6a, rough: 0.2 },
        { pos: [0.2 * Math.cos(k), 0.1 * Math.sin(2 * k), 0.2 * Math.sin(k)] },
      ),
    ),
    put(ball(0.3), { q: SKIN, color: 0x2a4a1a }, { pos: [0, -0.15, 0], scale: [1, 0.2, 0.6] }),
  ],
  // The rings shrink from 0.22 to 0.1, each turned further than the one before, which gives a
  // loose tangle.
  seda_aranha: () =>
    times(4, (k) =>
      put(
        ring(0.22 - 0.04 * k, 0.025, 4, 20),
        { q: CLOTH, color: 0xf0f0f0 },
        { rot: [HALF_TURN + 0.3 * k, 0.5 * k, 0] },
      ),
    ),
  // A heap of cones in two alternating yellows: radii fall from 0.3 to 0.1 while each rises by
  // 0.05. As a cone is 0.2 high, they overlap and leave no gaps.
  cinza_sulfurosa: () =>
    times(6, (k) =>
      put(
        cone(0.3 - 0.04 * k, 0.2, 10),
        { q: SKIN, color: k % 2 ? 0xd8c040 : 0xb0a030, rough: 0.9 },
        { pos: [0, 0.05 * k, 0] },
      ),
    ),
});
