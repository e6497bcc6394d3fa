import { type BufferAttribute, type BufferGeometry, CatmullRomCurve3, Float32BufferAttribute, Vector3 } from "three";
import { type Forge, GOLD, GRIP, IRON, STEEL, WOOD } from "./forge";

const HALF = Math.PI / 2;
const at = (x: number, y: number, z = 0): Vector3 => new Vector3(x, y, z);

/** A bow's string, in metres: half its length, its rest behind the grip, and how far it is drawn from there. */
export const STRING = { tip: 0.61, rest: 0.17, draw: 0.53 } as const;
/** The arrow lies this far above the grip's middle, on the fist. */
const ARROW = 0.055;

/**
 * Limbs that bend to the archer and turn away again at their tips; the more so the further the string is drawn. The
 * arrow is always there: at rest it is a grain of dust within the grip.
 */
export const bow =
  (composite: boolean) =>
  (f: Forge): void => {
    const look = { ...WOOD, color: composite ? 0x3a2a20 : 0x5a3820 };
    const pull = f.moment === "drawn" ? 1 : 0;
    const bent = (y: number, z: number): Vector3 => {
      const angle = (0.3 * pull * y) / STRING.tip;
      return at(0, y * Math.cos(angle) - z * Math.sin(angle), z * Math.cos(angle) + y * Math.sin(angle));
    };
    const hook = at(0, ARROW, STRING.rest + pull * STRING.draw);
    for (const side of [-1, 1]) {
      const limb = [
        bent(0.05 * side, 0),
        bent(0.2 * side, 0.012),
        bent(0.38 * side, 0.07),
        bent(0.53 * side, 0.145),
        bent(0.61 * side, 0.165),
        bent(0.665 * side, composite ? 0.1 : 0.135),
      ];
      f.tube(look, new CatmullRomCurve3(limb).getPoints(9), 0.022, 0.009, 6, { scale: [1.25, 1, 1] });
      const tip = bent(STRING.tip * side, 0.17);
      if (composite) f.rod(GOLD, 0.016, 0.016, 0.03, 6, [0, tip.y, tip.z]);
      f.tube({ q: 1, color: 0xe8e0cc }, [tip, hook], 0.005, 0.005, 4);
    }
    f.carved({ ...GRIP, rough: 0.7 }, [
      [-0.09, 0.02, 0.02],
      [-0.05, 0.026, 0.028],
      [0.05, 0.026, 0.028],
      [0.09, 0.02, 0.02],
    ]);

    const size = f.moment === "rest" ? 0.001 : 1;
    const along = (back: number): Vector3 => at(0.028 * size, hook.y * size, (hook.z - back) * size);
    const { x, y, z } = along(0.8);
    f.tube({ ...WOOD, color: 0x9a7448 }, [along(0), along(0.79)], 0.007 * size, 0.006 * size, 5);
    f.spike(STEEL, 0.014 * size, 0.07 * size, 4, [x, y, z], { rot: [-HALF, 0, 0] });
    const tail = along(0.085);
    for (const turn of [0.5, 0.5 + HALF])
      f.block({ q: 1, color: 0xd8d0bc }, 0.05 * size, 0.003 * size, 0.11 * size, [tail.x, tail.y, tail.z], {
        rot: [0, 0, turn],
      });
  };

export const crossbow =
  (k: number) =>
  (f: Forge): void => {
    const wood = { ...WOOD, color: 0x4a2c18 };
    // The butt, the wrist, and the tiller that carries the bolt.
    f.carved(
      wood,
      [
        [-0.13 * k, 0.03, 0.055],
        [-0.05 * k, 0.026, 0.042],
        [0.05 * k, 0.022, 0.028],
        [0.14 * k, 0.028, 0.036],
        [0.52 * k, 0.026, 0.032],
      ],
      8,
    );
    f.block(IRON, 0.012, 0.36 * k, 0.008, [0, 0.32 * k, -0.036]);
    const prod = [
      at(-0.375, 0.36),
      at(-0.3, 0.43),
      at(-0.16, 0.48),
      at(0, 0.495),
      at(0.16, 0.48),
      at(0.3, 0.43),
      at(0.375, 0.36),
    ];
    f.tube(
      STEEL,
      prod.map((p) => p.multiplyScalar(k)),
      0.017 * k,
      0.017 * k,
      6,
      { scale: [1, 1, 1.5] },
    );
    f.block({ q: 1, color: 0xe8e0cc }, 0.74 * k, 0.006, 0.006, [0, 0.36 * k, -0.02]);
    f.hoop(IRON, 0.045 * k, 0.008, 5, 10, { pos: [0, 0.56 * k, 0], scale: [1, 1.2, 1] });
    f.tube(IRON, [at(0, 0.05, 0.03), at(0, 0.0, 0.065), at(0, -0.08, 0.05)], 0.007, 0.006, 5);
  };

/** From one shape of the same pieces to another. */
function change(from: BufferGeometry, to: BufferGeometry): BufferAttribute {
  const [a, b] = [from.getAttribute("position").array, to.getAttribute("position").array];
  return new Float32BufferAttribute(
    Array.from(a, (value, i) => (b[i] as number) - value),
    3,
  );
}

/** Lets a bow move: its first influence lays an arrow on the string, the second draws both. */
export function stringBow(rest: BufferGeometry, nocked: BufferGeometry, drawn: BufferGeometry): void {
  rest.morphTargetsRelative = true;
  rest.morphAttributes.position = [change(rest, nocked), change(nocked, drawn)];
}
