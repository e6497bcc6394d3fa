"""Animals on many legs, on the bones of their bodies made in code."""

import numpy as np

from beast import cells, noise
from coat import mix
from field import smooth
from figure import linear, srgb
from quad import shag, spot, trunk


# Four on each side.
SPIDER_EYES = (((0.047, 0.685, 0.42), 0.036), ((0.128, 0.668, 0.355), 0.026), ((0.052, 0.756, 0.34), 0.024), ((0.122, 0.742, 0.26), 0.019))


EMBER = tuple(srgb(linear("#ff4a1c"))), tuple(linear("#e02c0a"))
BONE = (0.86, 0.8, 0.64), (0, 0, 0)
HORN = tuple(srgb(linear("#141012"))), (0, 0, 0)
HAIR = tuple(srgb(linear("#4a3d38"))), (0, 0, 0)


def spider(b):
    trunk(b, 2.1)
    for i in range(4):
        hip, knee, foot = b.at(f"hip_{i}"), b.at(f"knee_{i}"), b.at(f"foot_{i}")
        out = knee - hip
        b.made_of("leg")
        # Where the pieces of a leg melt together, rings would show.
        b.ball(hip, (0.06, 0.06, 0.06), 0.03).line([hip - 0.15 * out, hip + out * (0.45, 0.54, 0.45), knee], [0.064, 0.057, 0.037], 0.004)
        way = (foot - knee) * (1, 0, 1)
        shin = [knee, knee + way * 0.46 + (0, -0.14, 0), knee + way * 0.83 + (0, -0.5, 0), foot + (0, 0.012, 0)]
        b.line(shin, [0.041, 0.036, 0.023, 0.007], 0.004)
        b.made_of("joint").ball(knee, (0.05, 0.05, 0.05), 0.012).made_of(None)
        b.tooth(f"knee_{i}", knee + (0, 0.03, 0), knee + 0.05 * out + (0, 0.15, 0), 0.026, HORN)
        for far in (0.35, 0.7):
            root = hip + far * out + (0, 0.035 + 0.1 * far * (1 - far), 0)
            b.tooth(f"hip_{i}", root, root - 0.08 * out + (0, 0.085, 0), 0.014, HORN)
        b.hang(f"hip_{i}", hip + 0.25 * out, knee, 0.05, 0.045)
        b.hang(f"knee_{i}", knee + 0.04 * way, foot, 0.045, 0.02)
    b.hang("body", (0, 0.62, -0.1), (0, 0.62, 0.2), 0.17, 0.17)
    b.hang("abd", (0, 0.76, -0.36), (0, 0.76, -0.75), 0.26, 0.28)
    b.hang("head", (0, 0.6, 0.34), (0, 0.5, 0.48), 0.09, 0.07)
    b.made_of("fang").line([(0.05, 0.59, 0.38), (0.08, 0.53, 0.48), (0.066, 0.42, 0.5)], [0.05, 0.045, 0.036], 0.02)
    b.made_of(None).tooth("head", (0.065, 0.41, 0.5), (0.03, 0.24, 0.44), 0.028, BONE)
    for at, r in SPIDER_EYES:
        b.bead("head", at, r, EMBER)
    hair = lambda p: smooth(-0.2, -0.32, p[:, 2]) * smooth(0.5, 0.4, p[:, 0])  # noqa: E731
    b.tuft(shag(0.03, 0.026, 0.12, (0, -0.25, -0.97), hair))
    # Rings round the abdomen, from its sides to its top.
    cuts = np.array(b.plan["outline"]["cuts"])
    for ring, (z, many) in enumerate(((-0.36, 3), (-0.48, 4), (-0.6, 4), (-0.72, 4), (-0.83, 3))):
        top, foot, wide = (np.interp(z, cuts[:, 0], cuts[:, i]) for i in (1, 3, 4))
        for i in range(many):
            a = np.radians(-10 + 80 * (i + 0.5 * (ring % 2)) / many)
            at = (wide * np.cos(a), (top + foot + (top - foot) * np.sin(a)) / 2, z)
            b.bristle("abd", at, (0, 0.01, -0.08), 0.011, HAIR)


def spider_coat(s):
    """Black chitin, brown only where hairs stand on it. Eyes, knees and an hourglass warn from afar, and by night."""
    x, y, z = s.p.T
    locks = s.locks(0.04)
    colour = np.tile(linear("#1d191b"), (len(s.p), 1)) * (0.3 + 1.3 * locks)[:, None]
    colour = mix(colour, linear("#4c4648"), 0.6 * smooth(0.6, 0.9, locks) * smooth(-0.2, -0.32, z))
    leg, joint = s.stuff("leg", 0.004), s.stuff("joint", 0.003)
    shin = s.share("knee_0", "knee_1", "knee_2", "knee_3")
    colour = mix(colour, mix(np.tile(linear("#2b130c"), (len(s.p), 1)), linear("#120b0a"), smooth(0.3, 0.7, shin)), leg)
    # Two wedges of an hourglass on the back, whose sharp rim reads on a phone too.
    far = np.abs(z + 0.59)
    edge = np.minimum(0.015 + 0.65 * far - x, 0.33 - far) + 0.02 * (s.locks(0.035) - 0.5)
    glass = smooth(0.0, 0.012, edge) * smooth(0.68, 0.72, y)
    red = mix(np.tile(linear("#5a0704"), (len(s.p), 1)), linear("#cc140a"), smooth(0.0, 0.08, edge))
    warns = np.maximum(glass, joint)
    colour = mix(colour, mix(red, np.tile(linear("#900d06"), (len(s.p), 1)), joint), warns)
    dark = s.stuff("fang", 0.003)
    colour = mix(colour, linear("#0e0a0a"), dark)
    return colour, (1 - dark) * (1 - warns), red * (0.08 * warns)[:, None]


def crab(b):
    trunk(b, 2.3)
    b.ball((0.0, 0.33, 0.34), (0.22, 0.055, 0.05), 0.04)
    b.ball((0.0, 0.32, -0.34), (0.14, 0.055, 0.04), 0.04)
    b.hang("body", (0.0, 0.36, -0.2), (0.0, 0.36, 0.2), 0.3, 0.3)
    # Teeth along the rim, eyes on stalks.
    for i in range(5):
        a = 0.1 + 0.27 * i
        root = np.array((0.42 * np.cos(a), 0.36, 0.03 + 0.29 * np.sin(a)))
        b.limb(root, root + (0.11 * np.cos(a), 0.01, 0.1 * np.sin(a)), 0.045, 0.008, 0.02)
    b.made_of("dark").line([(0.095, 0.4, 0.32), (0.105, 0.47, 0.35), (0.115, 0.52, 0.36)], [0.026, 0.02, 0.02], 0.015)
    b.made_of("eye").ball((0.116, 0.535, 0.362), (0.038, 0.038, 0.038), 0.006).made_of(None)
    for at, r in (((0.2, 0.535, -0.08), 0.034), ((0.12, 0.54, -0.2), 0.028), ((0.29, 0.5, 0.04), 0.03), ((0.07, 0.565, 0.09), 0.024)):
        b.made_of("shell").limb(np.array(at) - (0, 0.045, 0), np.array(at) - (0, 0.012, 0), r, 0.75 * r, 0.01)
    claw = b.at("claw")
    b.made_of("claw")
    b.line([claw + (-0.1, -0.03, -0.06), claw + (0.07, 0.0, 0.05), claw + (0.05, 0.02, 0.19)], [0.065, 0.072, 0.07], 0.03)
    palm = claw + (0.02, 0.03, 0.33)
    b.ball(palm, (0.1, 0.125, 0.16), 0.04)
    for up, long in ((1, 0.3), (-1, 0.25)):
        root = claw + (0, 0.04 + 0.065 * up, 0.42)
        b.made_of("dark" if up > 0 else "claw")
        b.line([root, root + (-0.01, 0.055 * up, 0.45 * long), claw + (-0.035, 0.045 + 0.012 * up, 0.42 + long)], [0.058, 0.045, 0.01], 0.015)
    b.hang("claw", claw + (0.03, 0, 0.06), claw + (0, 0.04, 0.66), 0.09, 0.06)
    b.made_of("dark")
    for i in range(3):
        leg, foot = b.at(f"leg_{i}"), b.at(f"foot_{i}")
        way = (foot - leg) * (1, 0, 1)
        # Those before and behind bend away from the middle one: a straight leg looks like a stump from its end.
        knee = leg + 0.5 * way + (0, 0.12, 0.16 * (1 - i))
        b.limb(leg - 0.1 * way, knee, 0.05, 0.038, 0.02)
        b.line([knee, leg + 0.84 * way + (0, 0.0, 0), foot + (0, 0.012, 0)], [0.036, 0.032, 0.005], 0.006)
        b.hang(f"leg_{i}", leg + 0.3 * way, foot, 0.05, 0.03)
    b.made_of(None)
    pits = lambda p: -0.012 * smooth(0.2, 0.05, cells(p / 0.1)[0]) * smooth(0.36, 0.45, p[:, 1])  # noqa: E731
    b.tuft(pits)
    b.tuft(lambda p: 0.012 * smooth(0.006, -0.006, beside_tail(p)) * smooth(0.3, 0.26, p[:, 1]))


def beside_tail(p):
    """How far from the tail that a crab folds under its belly."""
    return np.abs(p[:, 0]) - np.interp(p[:, 2], (-0.38, -0.26, -0.1, 0.06, 0.11, 0.13), (0.1, 0.14, 0.1, 0.055, 0.03, -0.05)).astype("f4")


def belly_seams(p):
    """1 where plates of the belly meet: round the tail, across it, and from it to the legs."""
    # No seam is straight.
    p = p + 0.03 * (noise(p / 0.07 + 21) - 0.5)[:, None]
    x, z = np.abs(p[:, 0]), p[:, 2]
    tail = beside_tail(p)
    z = z + 1.2 * x**2 * (tail < 0)
    across = np.abs(np.mod(z + 0.38, 0.082) - 0.041)
    legs = np.min([np.abs(z - at - lean * x) for at, lean in ((-0.17, -0.4), (-0.03, -0.1), (0.1, 0.2), (0.2, 0.5))], axis=0)
    far = np.minimum(np.abs(tail), np.where(tail < 0, across, legs + 0.3 * np.maximum(x - 0.34, 0)))
    return smooth(0.012, 0.004, far)


def crab_coat(s):
    """A red shell with dark freckles, a pale belly of plates, barnacles, and claws that end black."""
    x, y, z = s.p.T
    up = s.normal[:, 1]
    colour = np.tile(linear("#bc4424"), (len(s.p), 1)) * (0.74 + 0.42 * noise(s.p / 0.07))[:, None]
    freckles = smooth(0.6, 0.72, noise(s.p / 0.045 + 4)) * smooth(-0.1, 0.3, up)
    colour = mix(colour, linear("#6a1e12"), 0.75 * freckles)
    colour = mix(colour, linear("#e09a5a"), 0.5 * smooth(0.47, 0.4, y) * smooth(0.25, 0.1, np.abs(up)) * (1 - s.share("claw")))
    below = smooth(-0.2, -0.7, up)
    claw = s.share("claw")
    colour = mix(colour, linear("#dcb48c"), (0.8 - 0.45 * claw) * below)
    plates = below * (1 - claw)
    colour = mix(colour, linear("#b4633a"), 0.75 * plates * np.clip(smooth(0.2, 0.44, x) + 0.7 * smooth(0.5, 0.75, noise(s.p / 0.06 + 9)), 0, 1))
    colour = mix(colour, linear("#5e2a1a"), 0.85 * plates * belly_seams(s.p))
    dark, shell, eyes = s.stuff("dark", 0.003), s.stuff("shell", 0.002), s.stuff("eye", 0.002)
    colour = mix(colour, linear("#7c2a1a") * (0.7 + 0.6 * noise(s.p / 0.05))[:, None], dark)
    colour = mix(colour, linear("#2a1612"), claw * smooth(0.82, 0.94, z))
    colour = mix(colour, linear("#d8ccb0") * (0.6 + 0.6 * noise(s.p / 0.012))[:, None], shell)
    colour = mix(colour, linear("#0c0a0a"), eyes)
    colour = mix(colour, np.array((0.9, 0.9, 0.86)), eyes * smooth(0.95, 0.985, s.normal @ np.array((0.4, 0.75, 0.52), "f4")))
    return colour, 0.25 * (1 - eyes)


SPECIES = {"spider": (spider, spider_coat), "crab": (crab, crab_coat)}
