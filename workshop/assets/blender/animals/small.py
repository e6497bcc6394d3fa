"""Birds that walk, the rabbit, the toad and the crocodile."""

import numpy as np

from beast import cells, noise
from coat import mix
from field import smooth
from figure import linear
from quad import bones, brush, ear, eye, fore_leg, hind_leg, horns, jaws, muscle, paw, shag, spot, trunk


def bird_leg(b, thigh, shin, toes=0.2):
    hip, knee, heel, ball, _ = (b.at(f"hind_{i}") for i in range(1, 6))
    b.limb(hip + spot(0.04, -0.02), knee, thigh, 0.85 * thigh, 0.05)
    b.limb(knee, heel + spot(0.01, 0.05), 0.8 * thigh, 1.25 * shin, 0.04)
    b.made_of("scale")
    b.ball(heel, np.array([1.2, 1.5, 1.4]) * shin, 0.02)
    b.limb(heel, ball + spot(0, 0.01), 1.1 * shin, 0.95 * shin, 0.015)
    for side, long in ((-0.5, 0.85), (0.0, 1.0), (0.5, 0.85), (0.05, -0.45)):
        toe = np.array((ball[0] + side * toes * 0.8, 0.025, ball[2] + long * toes))
        b.line([ball, (ball + toe) / 2 + spot(0, 0.012), toe], [shin, 0.85 * shin, 0.6 * shin], 0.012)
        way = np.sign(long)
        b.limb(toe, toe + spot(0.05 * way, -0.012), 0.45 * shin, 0.1 * shin, 0.006)
    b.made_of(None)
    for i, r in ((1, thigh), (2, 0.7 * thigh), (3, shin), (4, shin)):
        b.hang(f"hind_{i}", b.at(f"hind_{i}"), b.at(f"hind_{i + 1}"), r, 0.7 * r)


def beak(b, points, radii, k=0.01):
    b.made_of("beak").line(points, radii, k, (0, 0.8)).made_of(None)


def rhea(b):
    """A haystack on stilts."""
    trunk(b)
    b.ball((0.1, 1.06, -0.18), (0.2, 0.26, 0.4), 0.1)
    # Plumes that hang over flanks and rump.
    for x, y, z, long in ((0.24, 1.2, 0.12, 0.72), (0.27, 1.08, 0.06, 0.7), (0.2, 1.28, -0.1, 0.72), (0.1, 1.32, -0.2, 0.66), (0.24, 0.98, -0.05, 0.55)):
        start = spot(z, y, x)
        b.line([start, start + spot(-0.5 * long, -0.04, 0.03), start + spot(-long, -0.26, -0.08)], [0.1, 0.105, 0.01], 0.05)
    bird_leg(b, 0.1, 0.03)
    bones(b, 0.26, (0.1, 0.06), 0.06)
    beak(b, [(0.0, 1.69, 0.6), (0.0, 1.685, 0.69), (0.0, 1.665, 0.765)], [0.042, 0.03, 0.01])
    b.line([(0.036, 1.675, 0.62), (0.024, 1.668, 0.7), (0.0, 1.66, 0.76)], [0.003] * 3, 0.004, cut=True)
    eye(b, 0.0205, 1.2, 0.35)
    body = lambda p: smooth(0.62, 0.8, p[:, 1]) * smooth(0.36, 0.22, p[:, 2]) * smooth(1.5, 1.3, p[:, 1])  # noqa: E731
    b.tuft(shag(0.06, 0.035, 0.26, (0, -0.4, -0.92), body))


def rhea_coat(s):
    """Grey-brown plumes, a pale neck over a dark breast."""
    x, y, z = s.p.T
    locks = s.locks(0.03)
    colour = np.tile(linear("#8a7458"), (len(s.p), 1)) * (0.6 + 0.75 * locks)[:, None]
    colour = mix(colour, linear("#4d3f30"), 0.7 * smooth(-0.1, -0.7, z + 0.2 * (locks - 0.5)))
    colour = mix(colour, linear("#b7a17c"), 0.5 * smooth(0.4, 1, s.normal[:, 1]) * smooth(-0.4, 0, z))
    colour = mix(colour, linear("#2c241e"), 0.9 * smooth(0.24, 0.34, z) * smooth(1.42, 1.24, y) * smooth(0.8, 0.95, y))
    colour = mix(colour, linear("#cdbb9a") * (0.8 + 0.35 * locks)[:, None], smooth(1.34, 1.5, y) * smooth(0.3, 0.36, z))
    colour = mix(colour, linear("#3a3028"), smooth(1.745, 1.775, y) * smooth(0.62, 0.55, z))
    scale, horn = s.stuff("scale", 0.002), s.stuff("beak", 0.001)
    rings = 0.8 + 0.25 * smooth(-0.3, 0.5, np.sin(y * 160))
    colour = mix(colour, linear("#8d7a62") * rings[:, None], scale)
    colour = mix(colour, linear("#57483a"), horn)
    return s.eye(colour, "#e08a20"), (1 - scale) * (1 - horn)


def hen(b):
    trunk(b, 2.3)
    b.ball((0.0, 1.02, 0.14), (0.33, 0.36, 0.36), 0.1)
    # Wings lie on the flanks, and end in long feathers.
    for y, z, long in ((1.16, 0.2, 0.66), (1.06, 0.18, 0.62), (0.97, 0.12, 0.5)):
        start = spot(z, y, 0.3)
        b.line([start, start + spot(-0.5 * long, 0.0, 0.06), start + spot(-long, 0.06, -0.08)], [0.1, 0.085, 0.012], 0.025)
    b.made_of("sickle")
    for x, up, back in ((0.02, 0.62, 0.12), (0.07, 0.56, 0.24), (0.11, 0.45, 0.33), (0.13, 0.3, 0.38)):
        start = spot(-0.5, 1.32, 0.4 * x)
        b.line([start, start + spot(-0.5 * back, 0.62 * up, 0.7 * x), start + spot(-back - 0.06, up, x)], [0.09, 0.085, 0.02], 0.02, (0, 0.6))
    b.made_of(None)
    bird_leg(b, 0.14, 0.03, 0.22)
    bones(b, 0.32, (0.2, 0.1), 0.1)
    beak(b, [(0.0, 1.68, 0.66), (0.0, 1.675, 0.74), (0.0, 1.65, 0.81)], [0.052, 0.038, 0.01])
    b.made_of("comb")
    for i, tall in enumerate((0.1, 0.14, 0.13, 0.09)):
        z = 0.66 - 0.065 * i
        b.limb(spot(z, 1.76), spot(z - 0.03, 1.8 + tall), 0.036, 0.018, 0.02, (0, 0.5))
    b.ball((0.035, 1.56, 0.68), (0.022, 0.07, 0.036), 0.01)
    b.made_of(None)
    eye(b, 0.026, 1.2, 0.3)
    body = lambda p: smooth(0.66, 0.8, p[:, 1]) * smooth(1.68, 1.55, p[:, 1])  # noqa: E731
    b.tuft(shag(0.045, 0.05, 0.16, (0, -0.3, -0.95), body))


def hen_coat(s):
    """Copper, with a golden neck and a green-black tail."""
    x, y, z = s.p.T
    locks = s.locks(0.05)
    scale = smooth(0.03, 0.25, np.subtract(*cells(s.p / 0.075)[::-1]))
    colour = np.tile(linear("#a5602f"), (len(s.p), 1)) * (0.62 + 0.3 * locks + 0.3 * scale)[:, None]
    colour = mix(colour, linear("#d9a050") * (0.75 + 0.5 * locks)[:, None], smooth(1.2, 1.45, y) * smooth(0.2, 0.36, z))
    colour = mix(colour, linear("#6a3a1e"), 0.6 * smooth(0.3, 0.9, s.normal[:, 1]) * smooth(0.3, 0.0, z))
    colour = mix(colour, linear("#26302a") * (0.8 + 0.7 * locks)[:, None], s.stuff("sickle", 0.006))
    legs, horn, comb = s.stuff("scale", 0.002), s.stuff("beak", 0.001), s.stuff("comb", 0.002)
    colour = mix(colour, linear("#cf9a3a"), legs)
    colour = mix(colour, linear("#d8a648"), horn)
    colour = mix(colour, linear("#b32a1a"), comb)
    colour = mix(colour, linear("#b8402a"), 0.8 * smooth(0.07, 0.045, np.hypot(y - 1.69, z - 0.62)) * smooth(0.05, 0.07, x))
    return s.eye(colour, "#e0801c"), (1 - legs) * (1 - horn) * (1 - comb)


def rabbit(b):
    trunk(b)
    hind_leg(b, 0.044, 0.026, 0.013, 0.013, k=0.03)
    fore_leg(b, 0.026, 0.017, 0.012, 0.011, k=0.02)
    ball, toe, heel = b.at("hind_4"), b.at("hind_5"), b.at("hind_3")
    b.limb(heel + spot(0, -0.012), toe + spot(0, 0.004), 0.014, 0.016, 0.01)
    b.ball(toe + spot(0.004, 0.004), (0.017, 0.011, 0.02), 0.008)
    b.ball(b.at("fore_5") + spot(-0.01, 0.004), (0.015, 0.011, 0.022), 0.008)
    bones(b, 0.1, (0.07, 0.055), 0.05)
    b.ball((0.02, 0.295, 0.335), (0.022, 0.022, 0.022), 0.01)
    b.made_of("nose").ball((0.0, 0.308, 0.36), (0.01, 0.007, 0.006), 0.003).made_of(None)
    b.limb((0.0, 0.298, 0.362), (0.0, 0.282, 0.356), 0.0025, 0.0025, 0.003, cut=True)
    eye(b, 0.0155, 1.25, 0.3)
    ear(b, (0.028, 0.395, 0.222), (0.03, 0.185, -0.035), 0.027, 0.2)
    b.made_of("scut").ball((0.0, 0.215, -0.215), (0.04, 0.045, 0.04), 0.01).made_of(None)
    coat = lambda p: smooth(0.04, 0.08, p[:, 1]) * smooth(0.22, 0.16, p[:, 2])  # noqa: E731
    b.tuft(shag(0.012, 0.014, 0.05, (0, -0.3, -0.95), coat))


def rabbit_coat(s):
    """Brown above, pale below, a white scut."""
    x, y, z = s.p.T
    up = s.normal[:, 1]
    locks = s.locks(0.012)
    colour = np.tile(linear("#b89b76"), (len(s.p), 1)) * (0.74 + 0.46 * locks)[:, None]
    colour = mix(colour, linear("#5a4430"), 0.55 * smooth(0.3, 0.95, up) * locks)
    colour = mix(colour, linear("#ddcfb8"), 0.85 * smooth(-0.1, -0.7, up))
    colour = mix(colour, linear("#b5714a"), 0.45 * smooth(0.13, 0.16, z) * smooth(0.2, 0.17, z) * smooth(0.24, 0.28, y))
    far = np.linalg.norm(s.p - (0.045, 0.343, 0.272), axis=1)
    colour = mix(colour, linear("#e2d5c0"), 0.6 * smooth(0.032, 0.02, far))
    ears = smooth(0.42, 0.44, y)
    colour = mix(colour, linear("#c49482"), 0.85 * ears * smooth(0.25, 0.5, s.normal[:, 2]))
    colour = mix(colour, linear("#2c211a"), ears * smooth(0.55, 0.575, y))
    nose, scut = s.stuff("nose", 0.001), s.stuff("scut", 0.002)
    colour = mix(colour, linear("#8a5048"), nose)
    colour = mix(colour, linear("#ece3d2"), scut)
    return s.eye(colour, "#24140c"), 1 - nose


def hide(s, wide):
    near, next_ = cells(s.p / wide)
    return smooth(0.02, 0.3, next_ - near)


def crocodile(b):
    trunk(b, 2.5)
    hind_leg(b, 0.1, 0.068, 0.045, 0.04, k=0.05)
    fore_leg(b, 0.085, 0.06, 0.042, 0.038, k=0.05)
    for pair in ("hind", "fore"):
        paw(b, pair, 0.05, 0.035)
    jaws(b, 0.015)
    bones(b, 0.26, (0.2, 0.17), 0.13)
    brush(b, (0.2, 0.19, 0.16, 0.13, 0.1, 0.07, 0.045, 0.015))
    b.ball((0.09, 0.49, 1.17), (0.055, 0.05, 0.075), 0.03)
    b.ball((0.04, 0.355, 1.88), (0.035, 0.03, 0.04), 0.02)
    eye(b, 0.03, 1.15, 0.5)
    for i, z in enumerate(np.linspace(1.34, 1.9, 9)):
        x = np.interp(z, (1.3, 1.5, 1.72, 1.86, 1.92), (0.15, 0.117, 0.095, 0.102, 0.07))
        down = i % 2
        root, tip = ((x, 0.285, z), (x * 1.04, 0.215, z)) if down else ((x, 0.245, z), (x * 1.04, 0.32, z))
        b.tooth("head" if down else "jaw", root, tip, 0.014)
    b.made_of("plate")
    for row, x in enumerate((0.05, 0.15)):
        for z in np.arange(-2.5, 0.95, 0.135):
            tail = z < -1.05
            y = np.interp(z, (-2.8, -2.1, -1.6, -1.1, -0.95, -0.7, 0.05, 0.66, 0.95), (0.15, 0.24, 0.33, 0.42, 0.47, 0.51, 0.52, 0.48, 0.45))
            if tail and row:
                continue
            x_, tall = (0.0 if tail and z < -1.9 else x * (0.8 if tail else 1)), (0.1 if tail else 0.062) - 0.02 * row
            lie = y - 0.03 * row - (0.03 if row else 0)
            b.limb((x_, lie - 0.02, z + 0.03), (x_, lie + tall, z - 0.04), 0.042, 0.01, 0.02, (0, 0.7))
    b.made_of(None)


def crocodile_coat(s):
    """Mud green, with dark bands and a pale belly."""
    x, y, z = s.p.T
    up = s.normal[:, 1]
    plate = hide(s, 0.055 + 0.03 * smooth(-0.2, 0.6, up)[:, None])
    colour = np.tile(linear("#5c6238"), (len(s.p), 1)) * (0.8 + 0.4 * noise(s.p / 0.12))[:, None]
    bands = smooth(0.1, 0.6, np.sin(z * 11) + 0.7 * (noise(s.p / 0.1) - 0.5))
    colour = mix(colour, linear("#2e3420"), 0.75 * bands * smooth(-0.2, 0.3, up))
    colour = mix(colour, linear("#b9ad7c"), 0.85 * smooth(-0.15, -0.6, up))
    colour *= (0.5 + 0.6 * plate)[:, None]
    colour = mix(colour, linear("#3d4426"), 0.8 * s.stuff("plate", 0.004))
    claw = s.stuff("claw", 0.001)
    colour = mix(colour, linear("#221e16"), claw)
    return s.eye(s.mouth(colour), "#e8c83a", 0.9), 0.7 * (1 - claw)


def toad_ridge(p):
    """A fold of skin from each eye along the back to the haunch, 0 to 1."""
    x, z = np.abs(p[:, 0]), p[:, 2]
    far = x - np.interp(z, (-0.5, -0.3, 0.0, 0.3, 0.56), (0.09, 0.17, 0.235, 0.25, 0.2))
    return np.exp(-((far / 0.032) ** 2)) * smooth(-0.52, -0.4, z) * smooth(0.6, 0.5, z)


def toad(b):
    trunk(b, 2.3)
    hind_leg(b, 0.14, 0.1, 0.055, 0.045, k=0.07)
    fore_leg(b, 0.1, 0.075, 0.05, 0.042, k=0.06)
    for pair, long in (("hind", 0.2), ("fore", 0.12)):
        ball = b.at(f"{pair}_4")
        for side in (-1, 0, 1):
            toe = np.array((ball[0] + side * 0.09 + 0.03, 0.02, ball[2] + long - 0.03 * abs(side)))
            b.line([ball, (ball + toe) / 2 + spot(0, 0.01), toe], [0.042, 0.03, 0.03], 0.03)
    bones(b, 0.4, (0.36, 0.34), 0.3)
    b.line([(0.37, 0.46, 0.72), (0.345, 0.42, 0.88), (0.26, 0.405, 1.02), (0.0, 0.4, 1.135)], [0.013] * 4, 0.014, cut=True)
    # Eyes that stand high on the head, under heavy lids: whoever looks down on it sees them first.
    x, y, z, r = b.plan["outline"]["eye"] = [*np.add(b.plan["outline"]["eye"][:3], (0.02, 0.045, 0.0)), 1.1 * b.plan["outline"]["eye"][3]]
    b.ball((x - 0.055, y - 0.035, z - 0.03), (0.12, 0.115, 0.13), 0.05)
    b.ball((x - 0.3 * r, y, z), (r, r, 1.08 * r), 0.015)
    b.limb((x - 0.5 * r, y + 0.85 * r, z - 0.9 * r), (x - 0.5 * r, y + 0.85 * r, z + 0.6 * r), 0.42 * r, 0.36 * r, 0.03)
    b.ball((0.05, 0.56, 1.06), (0.014, 0.012, 0.014), 0.01, cut=True)
    # Glands behind the eyes, and warts.
    b.ball((0.29, 0.76, 0.46), (0.09, 0.07, 0.17), 0.05)

    def warts(p):
        near, _ = cells(p / 0.115)
        lids = smooth(0.12, 0.17, np.linalg.norm(p - b.plan["outline"]["eye"][:3], axis=1))
        ridge = toad_ridge(p)
        return (0.026 * smooth(0.42, 0.1, near) * smooth(0.98, 0.8, p[:, 2]) * lids * (1 - ridge) + 0.045 * ridge) * smooth(0.35, 0.55, p[:, 1])

    b.tuft(warts)


def toad_coat(s):
    """Moss with dark spots between two pale folds; warts are rust, the belly is cream."""
    x, y, z = s.p.T
    up = s.normal[:, 1]
    colour = np.tile(linear("#58612f"), (len(s.p), 1)) * (0.78 + 0.45 * noise(s.p / 0.08))[:, None]
    colour = mix(colour, linear("#333c1e"), 0.85 * smooth(0.55, 0.66, noise(s.p / 0.17 + 4)) * smooth(-0.3, 0.2, up))
    near, _ = cells(s.p / 0.115)
    colour = mix(colour, linear("#9a6a34"), 0.7 * smooth(0.3, 0.12, near) * smooth(0.35, 0.55, y))
    colour = mix(colour, linear("#b5aa7a"), 0.9 * smooth(-0.1, -0.6, up))
    # The back is darker than the flanks, and edged.
    between = smooth(0.02, -0.03, x - np.interp(z, (-0.5, -0.3, 0.0, 0.3, 0.56), (0.09, 0.17, 0.235, 0.25, 0.2)))
    colour = mix(colour, colour * 0.55, between * smooth(0.3, 0.7, up) * smooth(0.62, 0.5, z))
    colour = mix(colour, linear("#bdb274"), 0.95 * smooth(0.35, 0.75, toad_ridge(s.p)) * smooth(0.0, 0.35, up))
    stripe = smooth(0.03, 0.012, x) * smooth(0.4, 0.8, up)
    colour = mix(colour, linear("#a39c58"), 0.7 * stripe)
    return s.eye(colour, "#ffc832", 0.7, 0.1, 1.3), np.full(len(x), 0.3)


def serpent(b):
    trunk(b, 2.3)
    jaws(b, 0.015)
    at = b.at
    b.hang("hips", at("hips") - spot(0.25, 0), at("spine"), 0.25, 0.25)
    b.hang("spine", at("spine"), at("chest"), 0.24, 0.24)
    b.hang("chest", at("chest"), at("neck_1"), 0.24, 0.22)
    b.hang("neck_1", at("neck_1"), at("neck_2"), 0.2, 0.14)
    b.hang("neck_2", at("neck_2"), at("head"), 0.14, 0.1)
    b.hang("head", at("head") + spot(0.08, 0.02), (0.0, 1.13, 2.78), 0.13, 0.05)
    tails = sorted(name for name in b.joints if name.startswith("tail"))
    for i, (name, after) in enumerate(zip(tails, tails[1:])):
        b.hang(name, at(name), at(after), 0.27 - 0.03 * i, 0.24 - 0.03 * i)
    # Brows of horn over the eyes, glands at the jaw.
    horns(b, [(0.13, 1.235, 2.55), (0.155, 1.25, 2.46), (0.165, 1.29, 2.34)], [0.014, 0.021, 0.004], 0.02, "horn")
    b.ball((0.12, 1.12, 2.34), (0.07, 0.07, 0.1), 0.04)
    eye(b, 0.034, 1.15, 0.0)
    b.ball((0.045, 1.165, 2.74), (0.012, 0.01, 0.014), 0.008, cut=True)
    # Folds: a smooth body would be cut to triangles as long as itself, and could not coil.
    b.tuft(lambda p: 0.013 * np.sin(p[:, 2] * 2 * np.pi / 0.27) * smooth(1.5, 1.3, p[:, 2]) * smooth(-3.3, -2.4, p[:, 2]))
    b.tooth("head", (0.055, 1.1, 2.68), (0.055, 0.97, 2.66), 0.016)
    b.tooth("jaw", (0.04, 1.05, 2.7), (0.04, 1.12, 2.72), 0.011)


def serpent_coat(s):
    """Dark diamonds along the back, and a belly of pale bars; the hood has eyes of its own."""
    x, y, z = s.p.T
    up = s.normal[:, 1]
    raised = smooth(0.2, 0.9, y)
    below = -up + (s.normal[:, 2] - 0.4 * up + up) * raised
    back = up + (-s.normal[:, 2] - up) * raised
    plate = hide(s, 0.05)
    colour = np.tile(linear("#5d6b36"), (len(s.p), 1)) * (0.82 + 0.35 * noise(s.p / 0.16))[:, None]
    along = z + 1.6 * np.maximum(y - 0.5, 0)
    diamond = np.abs(np.sin(np.pi * along / 0.46)) - 3.2 * x
    colour = mix(colour, linear("#b08a3c"), smooth(-0.12, 0.02, diamond) * smooth(0.0, 0.4, back))
    colour = mix(colour, linear("#1f2614"), smooth(0.04, 0.16, diamond) * smooth(0.0, 0.4, back))
    bars = 0.62 + 0.38 * smooth(-0.5, 0.1, np.sin(along * 46))
    colour = mix(colour, linear("#cdbd84") * 0.92, smooth(0.3, 0.6, below)) * (1 - smooth(0.3, 0.6, below) * (1 - bars))[:, None]
    colour *= (0.5 + 0.6 * plate)[:, None] ** (1 - 0.7 * smooth(0.3, 0.6, below))[:, None]
    colour = mix(colour, linear("#23291a"), s.stuff("horn", 0.002))
    return s.eye(s.mouth(colour), "#ffbe2c", 0.95, 0.5, 1.1), np.full(len(x), 0.5)


SPECIES = {
    **{"ema": (rhea, rhea_coat), "galinha": (hen, hen_coat), "rabbit": (rabbit, rabbit_coat)},
    **{"jacare": (crocodile, crocodile_coat), "sapo": (toad, toad_coat)},
    "serpente": (serpent, serpent_coat),
}
