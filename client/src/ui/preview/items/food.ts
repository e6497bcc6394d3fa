/** Food, and what grows in the field. */
import { CircleGeometry, SphereGeometry } from "three";
import {
  ALONG,
  ball,
  box,
  CLOTH,
  cone,
  FACING,
  gem,
  HALF_TURN,
  LEATHER,
  type Look,
  METAL,
  put,
  ring,
  rod,
  type Shape,
  SIDES,
  SKIN,
  times,
} from "./parts";

/**
 * One body serves three ids: the big fish gets another colour and five spots, the roasted one
 * loses its metal sheen and gains a stick. The body reaches from -0.8 to 0.8 along x, and the
 * tail's tip at -0.7 lies inside it so that no gap shows.
 */
export const fish: Shape = (_, id) => {
  const roasted = id === "peixe_assado";
  const big = id === "peixe_grande";
  const look: Look = {
    q: METAL,
    color: roasted ? 0x7a4a22 : big ? 0x6a8a5a : 0x8aa0b0,
    metal: roasted ? 0 : 0.6,
    rough: roasted ? 0.6 : 0.3,
  };
  return [
    put(ball(0.5, 18, 12), look, { scale: [1.6, 0.62, 0.4] }),
    put(cone(0.4, 0.5, 4), look, { pos: [-0.95, 0, 0], rot: [0, 0, -HALF_TURN], scale: [1, 1, 0.15] }),
    put(cone(0.2, 0.35, 4), look, { pos: [0, 0.36, 0], scale: [1.4, 1, 0.12] }),
    put(ball(0.06), { q: SKIN, color: 0x111111 }, { pos: [0.55, 0.08, 0.17] }),
    ...(roasted ? [put(rod(0.025, 0.025, 2.4, 6), { q: LEATHER, color: 0x5a3a20 }, { rot: ALONG })] : []),
    ...times(big ? 5 : 0, (k) => put(ball(0.05), { q: SKIN, color: 0x2a3a20 }, { pos: [0.3 - 0.18 * k, 0.12, 0.19] })),
  ];
};

/**
 * Any id but carne_crua gets the roasted colour. The bone runs from x -0.9 to -0.2 and so ends
 * inside the meat, which begins at -0.3.
 */
export const meat: Shape = (_, id) => [
  put(
    ball(0.5, 16, 12),
    { q: SKIN, color: id === "carne_crua" ? 0xa02a22 : 0x6a3416, rough: 0.5 },
    { pos: [0.2, 0, 0], scale: [1, 0.75, 0.8] },
  ),
  put(rod(0.08, 0.08, 0.7, 8), { q: SKIN, color: 0xeee6d0 }, { pos: [-0.55, 0, 0], rot: ALONG }),
  ...SIDES.map((s) => put(ball(0.1), { q: SKIN, color: 0xeee6d0 }, { pos: [-0.9, 0.07 * s, 0] })),
];

export const herb: Shape = (_, id) => [
  ...times(7, (k) => {
    // The leaf is turned by minus this angle because a positive turn about y carries x toward -z;
    // the minus points its long side outward.
    const angle = (k / 7) * Math.PI * 2;
    return put(
      ball(0.3, 8, 6),
      { q: SKIN, color: 0x3a6a24, rough: 0.7 },
      { pos: [0.32 * Math.cos(angle), 0.1, 0.32 * Math.sin(angle)], rot: [0, -angle, 0.4], scale: [1, 0.15, 0.45] },
    );
  }),
  put(rod(0.03, 0.04, 0.7, 6), { q: SKIN, color: 0x2a4a1a }, { pos: [0, 0.35, 0] }),
  ...times(3, (k) =>
    put(
      gem(0.13),
      { q: SKIN, color: id === "erva_azul" ? 0x3a9aff : 0xff2a3a, emis: 0.6 },
      { pos: [0.15 * Math.cos(2.1 * k), 0.72 + 0.05 * k, 0.15 * Math.sin(2.1 * k)] },
    ),
  ),
];

export const wheat: Shape = () => [
  ...times(11, (k) => {
    const h = (2 * Math.PI * k) / 11;
    // Distance from the middle, cycling through 0.05, 0.085 and 0.12 so that the stalks do not
    // stand in one even ring.
    const u = 0.05 + 0.035 * (k % 3);
    const [s, c] = [Math.sin(h), Math.cos(h)];
    // Leans each stalk outward along its own direction (s, c). The ear sits 0.73 above the stalk's
    // centre, and 0.73 times 0.16 is about 0.12, which is why it is moved out by a further 0.1.
    const rot = [0.16 * c, 0, -0.16 * s] as const;
    return [
      put(rod(0.012, 0.016, 1.3, 4), { q: SKIN, color: 0xb89a52, rough: 0.8 }, { pos: [u * s, 0.05, u * c], rot }),
      put(
        ball(0.05, 6, 5),
        { q: SKIN, color: 0xd2aa4a, rough: 0.7 },
        { pos: [(u + 0.1) * s, 0.78, (u + 0.1) * c], rot, scale: [1, 3.2, 1] },
      ),
    ];
  }),
  put(ring(0.1, 0.025, 5, 12), { q: SKIN, color: 0x6a4a2a }, { pos: [0, 0.05, 0], rot: FACING }),
];

/**
 * The sphere covers just its lower half and forms the bowl. The broth disc at -0.05 is narrower
 * than the bowl there, and the pieces, 0.06 high and centred at -0.02, rest exactly on it.
 */
export const stew: Shape = () => [
  put(new SphereGeometry(0.6, 18, 10, 0, Math.PI * 2, HALF_TURN, HALF_TURN), { q: LEATHER, color: 0x6a4428 }),
  put(
    new CircleGeometry(0.55, 18),
    { q: CLOTH, color: 0x7a4a1a, rough: 0.3 },
    { pos: [0, -0.05, 0], rot: [-HALF_TURN, 0, 0] },
  ),
  ...times(6, (k) =>
    put(
      box(0.1, 0.06, 0.1),
      { q: SKIN, color: k % 2 ? 0xd06a1a : 0x4a7a2a },
      { pos: [0.3 * Math.cos(k), -0.02, 0.3 * Math.sin(k)] },
    ),
  ),
];
