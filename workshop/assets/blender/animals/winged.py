"""Dragons and the griffin."""

import numpy as np

from beast import cells, noise
from coat import mix
from field import smooth
from figure import linear
from quad import bones, brush, crest, ear, eye, fangs, fore_leg, hind_leg, horns, jaws, muscle, paw, shag, spot, trunk
from wings import bat, feather_picture, feathers, skin_picture


def wing_arm(b, radii):
    """The part of a wing that has flesh."""
    joints = [b.at(name) for name in ("wing_1", "wing_2", "wing_3", "wing_tip")]
    start = joints[0] + (joints[0] - joints[1]) * 0.12
    elbow = (joints[0] + joints[1]) / 2 + spot(-0.12 * np.linalg.norm(joints[1] - joints[0]), 0)
    b.made_of("wing").line([start, joints[0], elbow, *joints[1:]], radii, 0.6 * max(radii)).made_of(None)
    for i in (1, 2, 3):
        b.hang(f"wing_{i}", joints[i - 1], joints[i], 0.06, 0.04)


TIPS = ((3.5, 1.85, -0.7), (3.05, 1.35, -1.55), (2.0, 1.3, -1.95))


def dragon(b):
    trunk(b, 2.3)
    for row in (
        ((0.55, 1.35), (0.26, 0.45), 0.07, -20),
        ((-0.9, 1.25), (0.34, 0.36), 0.06, 12),
        ((-0.35, 1.2), (0.16, 0.3), -0.05, 8),
        ((0.2, 1.15), (0.08, 0.4), -0.035, -10),
    ):
        muscle(b, *row, k=0.1)
    hind_leg(b, 0.26, 0.17, 0.095, 0.085, k=0.09)
    fore_leg(b, 0.22, 0.15, 0.1, 0.085, k=0.09)
    for pair in ("hind", "fore"):
        paw(b, pair, 0.115, 0.12)
    jaws(b, 0.03)
    bones(b, 0.42, (0.3, 0.17), 0.14)
    brush(b, (0.34, 0.32, 0.27, 0.22, 0.165, 0.12, 0.08, 0.05, 0.02))
    # Brows that hang over the eyes, nostrils on a horn, cheeks.
    b.line([(0.1, 2.83, 1.9), (0.175, 2.83, 2.06), (0.15, 2.74, 2.26)], [0.05, 0.05, 0.015], 0.05)
    b.ball((0.13, 2.5, 1.95), (0.1, 0.14, 0.17), 0.06)
    b.ball((0.06, 2.65, 2.5), (0.05, 0.05, 0.08), 0.04)
    b.ball((0.085, 2.66, 2.55), (0.025, 0.02, 0.03), 0.015, cut=True)
    eye(b, 0.042, 1.25, 0.5)
    for i, z in enumerate(np.linspace(2.1, 2.52, 6)):
        fangs(b, 0.135 - 0.045 * i / 5, 2.415 + 0.02 * i / 5, z, 0.085 if i % 2 else 0.13)
    for points, radii in (
        ([(0.1, 2.83, 1.88), (0.2, 3.0, 1.64), (0.28, 3.06, 1.34), (0.27, 3.24, 1.02)], [0.078, 0.065, 0.045, 0.006]),
        ([(0.17, 2.6, 1.86), (0.3, 2.62, 1.68), (0.37, 2.72, 1.46)], [0.05, 0.035, 0.005]),
        ([(0.15, 2.42, 1.84), (0.25, 2.36, 1.7), (0.3, 2.4, 1.52)], [0.04, 0.028, 0.005]),
        ([(0.0, 2.68, 2.48), (0.0, 2.8, 2.5), (0.0, 2.88, 2.44)], [0.045, 0.03, 0.004]),
    ):
        horns(b, points, radii, 0.03, "horn")
    spines(b)
    wing_arm(b, [0.15, 0.15, 0.1, 0.085, 0.05, 0.012])
    wrist = b.at("wing_2")
    b.made_of("horn").line([wrist, wrist + (0.03, 0.18, 0.12), wrist + (0.02, 0.24, 0.3)], [0.06, 0.04, 0.004], 0.03).made_of(None)
    b.sheets["asas"] = (bat(b, TIPS, (0.3, 1.45, -0.7)), skin_picture("#8a3318", "#e08e48", "#4a1a10"))


def spines(b):
    edge, out, _ = crest(b, 0, 1.9)
    joints = [b.at(name) for name in sorted(name for name in b.joints if name.startswith("tail"))]
    radii = (0.26, 0.17, 0.1, 0.055, 0.02)
    tail = [(joint[2], joint[1] + r) for joint, r in zip(joints, radii)][::-1]
    line = np.array([*tail, *edge[2:]])
    count = 19
    for i, t in enumerate(np.linspace(0.5, len(line) - 1.5, count)):
        j, k = int(t), t - int(t)
        z, y = line[j] + (line[j + 1] - line[j]) * k
        along = line[j + 1] - line[j]
        along /= np.linalg.norm(along)
        tall = 0.13 + 0.22 * np.sin(np.pi * (i + 1) / (count + 1)) ** 0.7
        up = np.array((-along[1], along[0]))
        foot, tip = spot(z, y - 0.06), spot(z + up[0] * tall - along[0] * 0.6 * tall, y + up[1] * tall - along[1] * 0.6 * tall)
        b.tooth(None, foot, tip, 0.085)


def scales(s, wide):
    """How high the skin stands: plates with dark joints. Larger on the back."""
    p = s.p / (wide * (0.75 + 0.5 * smooth(-0.3, 0.8, s.normal[:, 1])))[:, None]
    near, next_ = cells(p)
    return smooth(0.02, 0.28, next_ - near), near


def dragon_coat(s, main="#8c3a28", back="#45170f", belly="#d39a56"):
    """Red scales, a dark back, and gold plates below."""
    x, y, z = s.p.T
    up = s.normal[:, 1]
    plate, near = scales(s, 0.075)
    colour = np.tile(linear(main), (len(s.p), 1)) * (0.8 + 0.4 * noise(s.p / 0.3))[:, None]
    colour = mix(colour, linear(back), 0.85 * smooth(0.25, 0.9, up))
    under = smooth(-0.25, -0.6, up) * (1 - 0.6 * s.share("hind_2", "hind_3", "hind_4", "fore_2", "fore_3", "fore_4"))
    front = s.share("neck_1", "neck_2") * smooth(0.45, 0.75, s.normal[:, 2]) * smooth(0.24, 0.16, x)
    under = np.maximum(under, front)
    bars = 0.6 + 0.4 * smooth(-0.6, 0.2, np.sin((z * 0.8 - y) * 34))
    colour = mix(colour, linear(belly) * 0.9, 0.9 * under) * (1 - under * (1 - bars))[:, None]
    colour *= (0.45 + 0.65 * plate * (1 - 0.35 * near))[:, None] ** (1 - 0.8 * under)[:, None]
    arm = s.share("wing_1", "wing_2", "wing_3")
    colour = mix(colour, linear(back) * 1.3, 0.7 * arm)
    horn, claw = s.stuff("horn", 0.002), s.stuff("claw", 0.002)
    bone = linear("#cdbb96") * (0.7 + 0.45 * noise(np.column_stack([x * 8, y * 8, z * 22])))[:, None]
    colour = mix(colour, bone, horn)
    colour = mix(colour, linear("#1a1412"), claw)
    inside = smooth(0.45, 0.2, s.open) * s.share("head", "jaw") * smooth(1.95, 2.05, z) * smooth(2.46, 2.42, y)
    colour = mix(colour, linear("#4a1210"), inside)
    return s.eye(s.mouth(colour), "#ffc23a", 0.8), (1 - horn) * (1 - claw) * 0.7


def ash_dragon_coat(s):
    """Grey ash over embers."""
    colour, hair = dragon_coat(s, "#6f6661", "#2b2625", "#a8552a")
    cracks = smooth(0.07, 0.02, np.abs(noise(s.p / 0.26 + 31) - 0.5)) * smooth(0.42, 0.6, noise(s.p / 0.8 + 3))
    ember = (cracks * hair * smooth(0.5, -0.4, s.normal[:, 1]))[:, None]
    eyes = np.linalg.norm(s.p - np.array(s.beast.plan["outline"]["eye"][:3]), axis=1)
    glow = ember * linear("#ff5a14") + smooth(0.05, 0.04, eyes)[:, None] * colour * 0.8
    return colour + ember * linear("#c2451a"), hair, glow


def ash_dragon(b):
    dragon(b)
    b.sheets["asas"] = (b.sheets["asas"][0], skin_picture("#241d1c", "#7c4030", "#d8602a"))


def griffin(b):
    trunk(b)
    for row in (
        ((0.4, 1.0), (0.13, 0.24), 0.03, -20),
        ((-0.6, 1.08), (0.2, 0.2), 0.03, 10),
        ((-0.3, 1.02), (0.08, 0.16), -0.026, 12),
        ((0.14, 0.98), (0.05, 0.2), -0.014, -12),
    ):
        muscle(b, *row, k=0.05)
    hind_leg(b, 0.14, 0.1, 0.058, 0.05, k=0.045)
    fore_leg(b, 0.12, 0.085, 0.044, 0.038, k=0.045)
    paw(b, "hind", 0.068, 0.02)
    talons(b)
    bones(b, 0.27, (0.24, 0.15), 0.12)
    b.hang("jaw", spot(1.05, 1.46), spot(1.25, 1.465), 0.05, 0.02)
    b.made_of("beak")
    b.loft(
        [
            (1.02, 1.71, 1.04, 1.5, 0.1),
            (1.14, 1.705, 1.15, 1.5, 0.08),
            (1.25, 1.665, 1.225, 1.5, 0.058),
            (1.325, 1.58, 1.265, 1.48, 0.038),
            (1.345, 1.48, 1.29, 1.44, 0.018),
            (1.33, 1.4, 1.315, 1.395, 0.004),
        ],
        0.012,
    )
    b.loft([(1.05, 1.5, 1.05, 1.43, 0.072), (1.16, 1.495, 1.16, 1.44, 0.05), (1.25, 1.482, 1.245, 1.455, 0.02)], 0.01)
    b.made_of(None)
    b.limb((0.05, 1.655, 1.13), (0.062, 1.645, 1.16), 0.012, 0.01, 0.008, cut=True)
    eye(b, 0.026, 1.35, 1.0)
    ear(b, (0.075, 1.77, 0.9), (0.07, 0.17, -0.12), 0.036)
    brush(b, (0.05, 0.04, 0.034, 0.028, 0.024, 0.07, 0.075, 0.01))
    wing_arm(b, [0.1, 0.1, 0.07, 0.06, 0.04, 0.012])
    collar = lambda p: smooth(0.3, 0.5, p[:, 2]) * smooth(0.75, 0.95, p[:, 1]) * smooth(0.98, 0.9, p[:, 2]) * smooth(0.5, 0.4, p[:, 0])  # noqa: E731
    b.tuft(shag(0.075, 0.06, 0.16, (0, -0.8, -0.6), collar))
    rows = ((15, 0.92, 0.1, 0.0), (13, 0.56, 0.105, 0.025), (12, 0.32, 0.1, 0.045))
    tones = (("#4c301c", "#2c1d18"), ("#744a28", "#a88655"), ("#976f40", "#c9b894"))
    b.sheets["asas"] = (feathers(b, rows), feather_picture(tones))


def talons(b):
    """An eagle's foot: three toes ahead, one behind."""
    ball, tip = b.at("fore_4"), b.at("fore_5")
    x, z = tip[0], ball[2]
    for side, long in ((-0.55, 0.13), (0.0, 0.16), (0.55, 0.13), (0.1, -0.09)):
        toe = np.array((x + side * 0.12, 0.03, z + long))
        b.line([ball + spot(0, 0.01), (ball + toe) / 2 + spot(0, 0.035), toe], [0.036, 0.029, 0.026], 0.015)
        way = np.sign(long)
        b.made_of("claw").line([toe, toe + spot(0.055 * way, 0.012), toe + spot(0.085 * way, -0.026)], [0.023, 0.018, 0.003], 0.006).made_of(None)


def griffin_coat(s):
    """An eagle's white head and gold legs, a lion's coat behind."""
    x, y, z = s.p.T
    up = s.normal[:, 1]
    locks = s.locks(0.049)
    colour = np.tile(linear("#96683a"), (len(s.p), 1)) * (0.84 + 0.3 * noise(s.p / 0.14))[:, None]
    colour = mix(colour, linear("#7a4c24"), 0.55 * smooth(0.4, 0.95, up))
    colour = mix(colour, linear("#d3ac72"), 0.5 * smooth(-0.3, -0.9, up))
    plume = smooth(0.22, 0.42, z + 0.12 * (locks - 0.5)) * smooth(0.7, 0.85, y)
    colour = mix(colour, linear("#6a4324") * (0.65 + 0.8 * locks)[:, None], plume)
    white = smooth(1.2, 1.45, y + 0.14 * (locks - 0.5)) * smooth(0.45, 0.6, z)
    colour = mix(colour, linear("#d6cab0") * (0.72 + 0.4 * locks)[:, None], white)
    colour = mix(colour, linear("#6a4324") * (0.7 + 0.6 * locks)[:, None], s.share("wing_1", "wing_2", "wing_3"))
    yellow = s.share("fore_2", "fore_3", "fore_4") * smooth(0.62, 0.5, y)
    rings = 0.75 + 0.3 * smooth(-0.3, 0.5, np.sin(y * 190))
    colour = mix(colour, linear("#c8902c") * rings[:, None], yellow)
    beak, claw = s.stuff("beak", 0.002), s.stuff("claw", 0.001)
    gold = mix(np.tile(linear("#c48a2c"), (len(s.p), 1)), linear("#4a3422"), smooth(1.36, 1.42, z + 0.5 * (1.5 - y)))
    colour = mix(colour, gold, beak)
    colour = mix(colour, linear("#1a1512"), claw)
    colour = mix(colour, linear("#2c1c14"), smooth(0.62, 0.48, y) * smooth(-0.9, -0.95, z))
    return s.eye(colour, "#ffb428"), (1 - beak) * (1 - claw) * (1 - 0.8 * yellow)


SPECIES = {
    **{"dragon": (dragon, dragon_coat), "draco_cinza": (ash_dragon, ash_dragon_coat)},
    "griffin": (griffin, griffin_coat),
}
