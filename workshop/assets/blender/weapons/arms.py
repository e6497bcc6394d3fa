"""
All weapons but knuckles and bows: what each is put together from. They stand along +y with the fist at the origin, the
edge toward +x, shields toward +z.

    arms.py FOLDER DETAIL [NAME …]
"""

import sys

import numpy as np

from smithy import forge

from blanks import bent, bit, blade, board, circle, curve, double_edged, lying, single_edged, turn, turned, ways
from armour import noise
from field import smooth
from figure import linear
from stuffs import BLACK_GRIP, BLADE, BRASS, COPPER, CORD, DARK_IRON, DARK_WOOD, GRIP, IRON, PALE_WOOD, RED_CLOTH, ROOT, STEEL, WOOD, gem, metal

EMBER = gem("#c8300a", "#ffb050")

# A woodman's bearded axe, and the broad crescent of a war axe: distance, upper end, lower end, half the thickness.
BEARDED = ((-0.06, 0.05, -0.05, 0.028), (0, 0.056, -0.056, 0.034), (0.05, 0.048, -0.05, 0.021), (0.13, 0.075, -0.1, 0.013), (0.185, 0.088, -0.132, 0.009), (0.225, 0.078, -0.13, 0.0008))
CRESCENT = ((-0.055, 0.066, -0.066, 0.033), (0, 0.074, -0.074, 0.039), (0.06, 0.072, -0.072, 0.024), (0.15, 0.14, -0.15, 0.016), (0.24, 0.255, -0.275, 0.01), (0.295, 0.215, -0.235, 0.0008))


def hilt(guard, grip, size=1.0, stuff=BRASS, wound=GRIP):
    """Guard, wrapped grip and pommel of a sword."""
    g = guard / 2
    stout = size * min(1, 0.3 + 2.7 * guard)
    cross = [(-g, 0.026, 0.03, 0.022), (-g * 0.86, 0.019, 0.022, 0.012), (-g * 0.4, 0.015, 0.02, 0), (0, 0.024, 0.029, 0), (g * 0.4, 0.015, 0.02, 0), (g * 0.86, 0.019, 0.022, 0.012), (g, 0.026, 0.03, 0.022)]
    low = 0.085 * size - grip
    return [
        lying(stuff, 0.1 * size, [(x, a * stout, b * stout, up) for x, a, b, up in cross], 8, 2.6),
        turned(wound, [(low, 0.02 * size, 0.019 * size), (low + grip * 0.45, 0.0235 * size, 0.0215 * size), (0.09 * size, 0.02 * size, 0.019 * size)], 8, closed=False),
        turned(stuff, [(low - 0.056 * size, 0.011 * size, 0.011 * size), (low - 0.046 * size, 0.026 * size, 0.023 * size), (low - 0.024 * size, 0.034 * size, 0.029 * size), (low - 0.006 * size, 0.024 * size, 0.021 * size), (low + 0.006 * size, 0.018 * size, 0.017 * size)], 9),
    ]


def haft(from_, to, thick, stuff=WOOD):
    """Swells where hands hold it."""
    long = to - from_
    rows = ((0, 1.2, 1.35), (0.05, 0.98, 1.12), (0.35, 1.02, 1.18), (0.7, 0.88, 1.02), (1, 0.92, 1.02))
    return turned(stuff, [(from_ + share * long, a * thick, b * thick) for share, a, b in rows], 7)


def grip(y, long, thick, wound=GRIP):
    return turned(wound, [(y - long / 2, thick, thick * 1.12), (y, thick * 1.06, thick * 1.18), (y + long / 2, thick, thick * 1.12)], 8, closed=False)


def band(y, thick, high, stuff=IRON, sides=8):
    return turned(stuff, [(y - high / 2, thick, thick), (y + high / 2, thick, thick)], sides)


def spike(stuff, at, way, long, thick, sides=4):
    at, way = np.asarray(at, float), np.asarray(way, float)
    way = way / np.linalg.norm(way)
    return bent(stuff, [at, at + way * long * 0.55, at + way * long], thick, 0.0008, sides, crease=25)


def dagger():
    return [*hilt(0.15, 0.12, 0.78), blade(BLADE, 0.28, 0.052, 0.085, 0.011, groove=0.5)]


def sword():
    return [*hilt(0.27, 0.17), blade(BLADE, 0.78, 0.074, 0.11)]


def longsword():
    guard = curve((-0.19, 0.205, 0), (-0.1, 0.174, 0), (0, 0.168, 0), (0.1, 0.174, 0), (0.19, 0.205, 0), steps=2)
    parts = [turned(GRIP, [(-0.125, 0.021, 0.019), (0.02, 0.025, 0.023), (0.16, 0.021, 0.019)], 8, closed=False), bent(BRASS, guard, 0.021, 0.021, 7)]
    parts += [turned(BRASS, [(y - 0.03, 0.01, 0.01), (y, 0.03, 0.03), (y + 0.03, 0.01, 0.01)], 8).moved(by=(x, 0, 0)) for x, y in ((-0.19, 0.206), (0.19, 0.206))]
    parts.append(turned(BRASS, [(-0.185, 0.012, 0.01), (-0.17, 0.034, 0.026), (-0.145, 0.042, 0.031), (-0.12, 0.026, 0.022)], 10))
    parts.append(blade(BLADE, 1.02, 0.086, 0.18, 0.014, groove=0.55))
    parts += [spike(STEEL, (side * 0.03, 0.3, 0), (side, 0.32, 0), 0.085, 0.017) for side in (-1, 1)]
    return parts


def katana():
    curved = blade(BLADE, 0.93, 0, 0.188, 0.0125, single_edged, lambda t: -0.055 * t * t + 0.012 * t, lambda t: 0.029 - 0.007 * t if t < 0.93 else 0.0225 * max(0.02, (1 - t) / 0.07) ** 0.7, 0.72, 10)
    return [
        turned(BLACK_GRIP, [(-0.13, 0.02, 0.024), (0.02, 0.019, 0.022), (0.17, 0.021, 0.025)], 8, closed=False),
        turned(DARK_IRON, [(0.172, 0.052, 0.058), (0.176, 0.062, 0.068), (0.184, 0.062, 0.068), (0.188, 0.052, 0.058)], 12),
        band(-0.137, 0.025, 0.022, BRASS),
        band(0.195, 0.027, 0.02, BRASS, 8),
        curved,
    ]


def scimitar():
    shape = lambda t: 0.033 + 0.02 * t if t < 0.72 else 0.0474 * max(0.0005, (1 - t) / 0.28) ** 0.5  # noqa: E731
    return [*hilt(0.21, 0.15, 0.92), blade(BLADE, 0.68, 0, 0.1, 0.012, single_edged, lambda t: 0.02 * t - 0.15 * t**2.2, shape, 0.6, 11)]


def kryss():
    flame = blade(BLADE, 0.62, 0, 0.088, 0.0115, double_edged, lambda t: 0.022 * np.sin(17 * t) * (1 - 0.5 * t), lambda t: 0.033 * (1 - t**1.7) + 0.0006, 0.85, 19)
    return [*hilt(0.19, 0.13, 0.82, wound=BLACK_GRIP), flame]


def axe():
    return [haft(-0.105, 0.775, 0.024), bit(IRON, 0.7, BEARDED), grip(0.02, 0.15, 0.0265), turned(PALE_WOOD, [(0.76, 0.02, 0.024), (0.785, 0.012, 0.016)], 6)]


def waraxe():
    parts = [haft(-0.145, 0.92, 0.0275), bit(COPPER, 0.82, CRESCENT), grip(0.02, 0.22, 0.031)]
    parts += [band(y, 0.037, 0.024) for y in (0.735, 0.905)]
    return [*parts, spike(IRON, (-0.03, 0.82, 0), (-1, 0, 0), 0.14, 0.03)]


def grulaxe():
    u = 1.45
    parts = [haft(-0.145 * u, 0.9 * u, 0.028 * u, DARK_WOOD), bit(DARK_IRON, 0.82 * u, CRESCENT, 1, u), bit(DARK_IRON, 0.82 * u, CRESCENT, -1, 0.85 * u)]
    parts += [band(y * u, 0.038 * u, 0.024 * u) for y in (0.735, 0.905)]
    parts += [grip(0.02 * u, 0.2 * u, 0.0315 * u, BLACK_GRIP), spike(DARK_IRON, (0, 0.9 * u, 0), (0, 1, 0), 0.22, 0.04)]
    # Fire runs along a rune in each cheek.
    parts += [lying(EMBER, 0.82 * u, [(0.06, 0.006, 0.033), (0.15, 0.014, 0.03), (0.27, 0.005, 0.021)], 4)]
    return parts


def doubleaxe():
    parts = [haft(-0.155, 1.01, 0.0275), bit(IRON, 0.9, CRESCENT), bit(IRON, 0.9, CRESCENT, -1), grip(0.02, 0.26, 0.031)]
    return [*parts, spike(STEEL, (0, 0.97, 0), (0, 1, 0), 0.16, 0.032), band(0.8, 0.035, 0.03, BRASS)]


def club():
    knots = [(-0.08, 0.031, 0.033), (-0.03, 0.026, 0.027), (0.2, 0.037, 0.035, 0.008), (0.36, 0.054, 0.048, -0.006), (0.46, 0.065, 0.073, 0.008), (0.56, 0.07, 0.066, -0.008), (0.67, 0.087, 0.083, 0.006), (0.75, 0.072, 0.074), (0.79, 0.034, 0.035)]
    parts = [turned(ROOT, knots, 10, crease=60), grip(0.02, 0.17, 0.036), band(0.6, 0.084, 0.035, IRON, 10)]
    for i in range(7):
        way = np.array((np.cos(2.1 * i), 0.15, np.sin(2.1 * i)))
        parts.append(spike(IRON, (0.05 * way[0], 0.47 + 0.042 * i, 0.05 * way[2]), way, 0.085, 0.021))
    return parts


def mace():
    core = [(0.43, 0.026, 0.026), (0.455, 0.042, 0.042), (0.55, 0.056, 0.056), (0.645, 0.04, 0.04), (0.67, 0.03, 0.03), (0.71, 0.012, 0.012)]
    flange = lying(STEEL, 0.55, [(0.03, 0.088, 0.011), (0.075, 0.07, 0.009), (0.118, 0.026, 0.006), (0.126, 0.008, 0.003)], 6, 5.0, crease=22)
    parts = [turned(DARK_WOOD, [(-0.1, 0.023, 0.023), (0.44, 0.021, 0.021)], 7), grip(0, 0.19, 0.026), band(-0.105, 0.031, 0.035, IRON, 9), turned(IRON, core, 10), band(0.4, 0.029, 0.025, BRASS)]
    return parts + [flange.moved(turn("y", 60 * i)) for i in range(6)]


def hammer():
    head = [(-0.115, 0.042, 0.007), (-0.06, 0.037, 0.032), (-0.02, 0.04, 0.039), (0.03, 0.041, 0.041), (0.06, 0.043, 0.043), (0.085, 0.056, 0.056), (0.105, 0.056, 0.056), (0.113, 0.049, 0.049)]
    return [haft(-0.075, 0.47, 0.0215), lying(IRON, 0.42, head, 8, 6.0), grip(0.0, 0.12, 0.0245)]


def warhammer():
    head = [(-0.06, 0.052, 0.048), (0, 0.066, 0.062), (0.07, 0.066, 0.062), (0.11, 0.064, 0.064), (0.15, 0.09, 0.09), (0.21, 0.09, 0.09), (0.225, 0.078, 0.078)]
    beak = bent(IRON, curve((-0.03, 1.11, 0), (-0.15, 1.105, 0), (-0.25, 1.07, 0), (-0.31, 1.01, 0), steps=2), 0.048, 0.002, 5)
    parts = [haft(-0.2, 1.12, 0.0265), lying(IRON, 1.1, head, 8, 5.0), beak, spike(STEEL, (0, 1.13, 0), (0, 1, 0), 0.2, 0.036), grip(0.02, 0.28, 0.0305)]
    return parts + [band(y, 0.034, 0.022, BRASS) for y in (0.9, 1.0)]


def maul():
    drum = lying(WOOD, 0.75, [(-0.15, 0.1, 0.1), (-0.13, 0.106, 0.106), (0.13, 0.106, 0.106), (0.15, 0.1, 0.1)], 12, 2.0)
    hoop = lying(IRON, 0.75, [(0.085, 0.112, 0.112), (0.135, 0.112, 0.112)], 12, 2.0)
    return [haft(-0.1, 0.76, 0.0255), drum, hoop, hoop.moved(by=(-0.22, 0, 0)), grip(0.02, 0.2, 0.029)]


def spear():
    leaf = blade(BLADE, 0.36, 0, 1.46, 0.017, double_edged, half=lambda t: 0.058 * np.sin(np.pi * (0.13 + 0.87 * t)) ** 0.85 + 0.0004, groove=0.1, rows=9)
    parts = [turned(WOOD, [(-0.35, 0.024, 0.024), (0.5, 0.025, 0.025), (1.45, 0.02, 0.02)], 7), leaf, turned(IRON, [(1.34, 0.031, 0.031), (1.47, 0.024, 0.021)], 8)]
    parts += [grip(0.12, 0.32, 0.0275), turned(RED_CLOTH, [(1.26, 0.052, 0.052), (1.3, 0.042, 0.042), (1.345, 0.03, 0.03)], 8, closed=False), spike(IRON, (0, -0.33, 0), (0, -1, 0), 0.13, 0.026, 6)]
    return parts


def halberd():
    hook = bent(IRON, curve((0, 1.64, 0), (-0.1, 1.64, 0), (-0.18, 1.6, 0), (-0.22, 1.52, 0), steps=2), 0.03, 0.001, 5, 0.6)
    parts = [turned(WOOD, [(-0.35, 0.027, 0.027), (0.5, 0.027, 0.027), (1.75, 0.023, 0.023)], 7), bit(IRON, 1.6, CRESCENT), hook]
    parts += [blade(BLADE, 0.4, 0, 1.74, 0.018, half=lambda t: 0.033 * (1 - t) + 0.0006, groove=0.1, rows=5), turned(IRON, [(1.4, 0.031, 0.031), (1.76, 0.029, 0.029)], 8), grip(0.12, 0.32, 0.0305), spike(IRON, (0, -0.33, 0), (0, -1, 0), 0.1, 0.027, 6)]
    return parts


def warfork():
    parts = [turned(WOOD, [(-0.15, 0.025, 0.025), (0.87, 0.022, 0.022)], 7), turned(IRON, [(0.77, 0.03, 0.03), (0.9, 0.024, 0.024)], 8), grip(0.06, 0.26, 0.028), spike(STEEL, (0, 0.86, 0), (0, 1, 0), 0.38, 0.02, 6)]
    return parts + [bent(STEEL, curve((0, 0.87, 0), (0.065 * side, 0.885, 0), (0.102 * side, 0.96, 0), (0.092 * side, 1.2, 0), steps=3), 0.019, 0.001, 6) for side in (-1, 1)]


def pole(top=1.4):
    parts = [turned(WOOD, [(-0.5, 0.028, 0.028), (0.4, 0.03, 0.03), (top, 0.026, 0.026)], 8), grip(0.42, 0.32, 0.0315)]
    return parts + [band(y, 0.033, 0.085, IRON) for y in (-0.455, 1.355)]


def crook():
    hook = curve((0, 1.34, 0), (-0.012, 1.47, 0), (0.05, 1.575, 0), (0.142, 1.565, 0), (0.168, 1.475, 0), (0.115, 1.415, 0), steps=3)
    return [*pole(), bent(WOOD, hook, 0.0275, 0.014, 7)]


def staff(cool, hot, metal_of=BRASS):
    def made():
        wood = [(0.017 * np.sin(1.3 * i), -0.4 + 0.1957 * i, 0.017 * np.cos(1.1 * i)) for i in range(10)]
        parts = [bent(ROOT, wood, 0.032, 0.027, 7, crease=60)]
        for i in range(4):
            c, s = np.cos(i * np.pi / 2), np.sin(i * np.pi / 2)
            parts.append(bent(ROOT, curve((0, 1.33, 0), (0.092 * c, 1.45, 0.092 * s), (0.092 * c, 1.56, 0.092 * s), (0.03 * c, 1.67, 0.03 * s), steps=2), 0.021, 0.004, 5))
        crystal = [(1.395, 0.012, 0.012), (1.46, 0.062, 0.062), (1.53, 0.066, 0.066), (1.645, 0.004, 0.004)]
        parts += [turned(gem(cool, hot), crystal, 6, crease=12), turned(metal_of, [(1.325, 0.034, 0.034), (1.34, 0.041, 0.041), (1.355, 0.034, 0.034)], 9), grip(0.06, 0.24, 0.035).moved(by=(0.01, 0, 0.004))]
        return parts

    return made


def crossbow(k):
    def made():
        stock = [(-0.13, 0.032, 0.058), (-0.05, 0.027, 0.044), (0.05, 0.024, 0.03), (0.14, 0.03, 0.038), (0.52, 0.027, 0.034)]
        prod = np.array(curve((-0.385, 0.35, 0), (-0.3, 0.43, 0), (-0.16, 0.482, 0), (0, 0.497, 0), (0.16, 0.482, 0), (0.3, 0.43, 0), (0.385, 0.35, 0), steps=2)) * k
        half = len(prod) // 2
        parts = [turned(DARK_WOOD, [(y * k, a, b) for y, a, b in stock], 8, 3.5)]
        parts += [bent(STEEL, line, 0.021 * k, 0.012 * k, 6, 1.5) for line in (prod[half:], prod[half::-1])]
        parts += [bent(CORD, [(side * 0.375 * k, 0.36 * k, -0.02), (side * 0.1 * k, 0.348 * k, -0.03), (0, 0.345 * k, -0.036)], 0.0045, 0.0045, 4) for side in (-1, 1)]
        parts += [turned(CORD, [(0.45 * k, 0.034, 0.043), (0.515 * k, 0.034, 0.043)], 8, 3.0), turned(BRASS, [(0.335 * k, 0.013, 0.018), (0.365 * k, 0.013, 0.018)], 8).moved(by=(0, 0, -0.032))]
        parts += [bent(IRON, curve((-0.034, 0.5, 0), (-0.04, 0.57, 0), (0, 0.625, 0), (0.04, 0.57, 0), (0.034, 0.5, 0), steps=2) * np.array((1, k, 1)), 0.008, 0.008, 5)]
        parts += [bent(IRON, curve((0, 0.05, 0.03), (0, 0, 0.07), (0, -0.09, 0.055), steps=2), 0.008, 0.006, 5)]
        return parts

    return made


def pickaxe():
    parts = [haft(-0.105, 0.79, 0.024), grip(0.02, 0.16, 0.0265), lying(IRON, 0.735, [(-0.05, 0.036, 0.034), (0, 0.044, 0.043), (0.05, 0.036, 0.034)], 8)]
    parts.append(bent(IRON, curve((0.03, 0.737, 0), (0.13, 0.737, 0), (0.25, 0.705, 0), (0.36, 0.635, 0), steps=3), 0.035, 0.002, 5))
    # The other arm ends in a broad edge.
    parts.append(lying(IRON, 0.735, [(-0.33, 0.005, 0.05, -0.06), (-0.26, 0.012, 0.042, -0.033), (-0.14, 0.024, 0.03, -0.004), (-0.03, 0.034, 0.03, 0)], 8, 3.0))
    return parts


def rod():
    parts = [turned(PALE_WOOD, [(-0.1, 0.016, 0.016), (0.9, 0.011, 0.011), (2.15, 0.0045, 0.0045)], 6), turned(CORD, [(-0.15, 0.022, 0.022), (0, 0.0235, 0.0235), (0.14, 0.021, 0.021)], 8)]
    parts += [lying(BRASS, 0.19, [(0.012, 0.032, 0.032), (0.02, 0.036, 0.036), (0.045, 0.036, 0.036), (0.052, 0.03, 0.03)], 10, 2.0)]
    return parts + [turned(IRON, [(y - 0.006, 0.012, 0.012), (y + 0.006, 0.012, 0.012)], 6).moved(by=(0.008, 0, 0)) for y in (0.6, 1.1, 1.6)]


def boards(s):
    """Five boards, no two of one tree, studded along their joints."""
    x, y = s.p[:, 0], s.p[:, 1]
    plank = np.floor(x / 0.144 + 0.5)
    gap = 1 - np.exp(-(((np.abs(np.mod(x / 0.144 + 0.5, 1) - 0.5) - 0.5) * 0.144 / 0.004) ** 2))
    line = noise(np.stack([x + 0.008 * noise(s.p, 0.1), y / 14, plank], 1), 0.007)
    tone = linear("#7d5435") * (1 + 0.2 * np.sin(plank * 2.3 + 0.6))[:, None]
    cut = np.clip(noise(s.p * (1, 7, 1) + 3, 0.05) - 0.62, 0, 1) * 2.5
    rim = np.clip(np.hypot(x, y) / 0.33, 0, 1)
    light = s.light * (0.3 + 0.7 * gap) * (1 + 0.24 * line) * (1.06 - 0.35 * rim**6) * (1 + 0.5 * cut)
    return {"colour": tone * light[:, None] ** np.array((0.9, 1.05, 1.18)), "rough": 0.74 + 0.06 * line, "metal": 0.0, "height": 0.003 * gap + 0.0005 * line - 0.0015 * cut}


def woodshield():
    rim = [(x, y, 0.0) for x, y in circle(0.372)]
    boss = board(IRON, circle(0.1, 14), 0.022, 0.058, 0.004, 4)
    parts = [board(boards, circle(0.36), 0.016, 0.03, 0.024, 3), board(boards, circle(0.355), 0.012, 0.0, 0.0, 1).moved(turn("y", 180)), bent(IRON, [*rim, rim[0]], 0.021, 0.021, 6), boss]
    stud = turned(BRASS, [(0, 0.016, 0.016), (0.011, 0.008, 0.008)], 5).moved(turn("x", 90))
    return parts + [stud.moved(by=(0.3 * np.cos(a), 0.3 * np.sin(a), 0.024)) for a in np.arange(8) * np.pi / 4 + 0.39]


KITE = np.array([(0, 0.392), (0.16, 0.385), (0.3, 0.36), (0.312, 0.2), (0.3, 0.05), (0.262, -0.11), (0.19, -0.26), (0.1, -0.38), (0, -0.46)])


def kite(size):
    half = [(x * size, y * size) for x, y in KITE]
    return half + [(-x, y) for x, y in reversed(half[1:-1])]


def field_of_arms(s):
    """Painted leather over wood: blue with a golden cross, scratched."""
    x, y = s.p[:, 0], s.p[:, 1]
    cross = np.maximum(smooth(0.042, 0.038, np.abs(x)), smooth(0.042, 0.038, np.abs(y - 0.11)))
    line = smooth(0.052, 0.048, np.abs(x)) + smooth(0.052, 0.048, np.abs(y - 0.11))
    scratch = smooth(0.55, 0.8, noise(s.p * (3, 1, 1) + 5, 0.03)) * smooth(-0.1, 0.4, noise(s.p, 0.12))
    grain_ = noise(s.p, 0.006)
    paint = linear("#2b4a7c") * (1 - cross[:, None]) + linear("#c59a45") * cross[:, None]
    paint = paint * (1 - 0.5 * np.clip(line - cross, 0, 1))[:, None]
    colour = paint * (1 - scratch[:, None]) + linear("#8b8f96") * scratch[:, None]
    light = s.light * (1 + 0.08 * grain_ + 0.16 * noise(s.p, 0.07)) * (1.05 - 0.3 * smooth(0.0, -0.45, y))
    return {"colour": colour * light[:, None], "rough": 0.5 + 0.05 * grain_ - 0.12 * cross, "metal": 0.55 * cross + 0.7 * scratch, "height": 0.002 * cross - 0.0012 * scratch + 0.00015 * grain_}


def metalshield():
    edge = [(x, y, 0.0) for x, y in kite(0.985)]
    parts = [board(field_of_arms, kite(0.95), 0.012, 0.05, 0.02, 4), board(DARK_WOOD, kite(0.95), 0.012, 0.0, 0.0, 2).moved(turn("y", 180)), bent(STEEL, [*edge, edge[0]], 0.022, 0.022, 6)]
    return [*parts, board(BRASS, circle(0.062, 12), 0.05, 0.03, 0.006, 3).moved(by=(0, 0.11, 0))]


WEAPONS = {
    "antique_katana_01": katana,
    "antique_estoc": longsword,
    "wooden_handle_saber": scimitar,
    "hatchet": axe,
    "wooden_axe_02": waraxe,
    "kite_shield": metalshield,
    "maca_gotica": mace,
    "marreta": maul,
    "martelo_guerra": warhammer,
    "porrete": club,
    "adaga": dagger,
    "alabarda": halberd,
    "besta": crossbow(1),
    "besta_pesada": crossbow(1.25),
    "cajado_arcano": staff("#7a2ad0", "#f0c8ff"),
    "cajado": staff("#1a78d0", "#c8f0ff"),
    "forcado": warfork,
    "kryss": kryss,
    "lanca": spear,
    "martelo": hammer,
    "picareta": pickaxe,
    "vara_pesca": rod,
    "escudo_madeira": woodshield,
    "montante": longsword,
    "bastao": pole,
    "machado_duplo": doubleaxe,
    "cajado_pastor": crook,
    "machado_grul": grulaxe,
    "espada_larga": sword,
    "cajado_bruxa": staff("#2a9a1a", "#d8ffb0", COPPER),
}

# How the game moves some files: height of the grip, scale, and turn about the vertical axis in degrees. See weapon-models.ts.
FITS = {"antique_katana_01": (-0.1, 1, 0), "antique_estoc": (-0.12, 0.8, 0), "wooden_handle_saber": (-0.05, 1, 0), "hatchet": (-0.04, 1.6, 90), "wooden_axe_02": (-0.2, 1.25, 90), "kite_shield": (-0.03, 0.6, 0)}


def fitted(part, low, scale, degrees):
    """Undoes what the game will do."""
    return part.moved(turn("y", -degrees), (0, low, 0), np.full(3, 1 / scale))


if __name__ == "__main__":
    folder, detail, *names = sys.argv[1:]
    ways["rough"] = float(detail) < 1
    for name in names or WEAPONS:
        parts = WEAPONS[name]()
        if name in FITS:
            parts = [fitted(part, *FITS[name]) for part in parts]
        forge(folder, name, parts, float(detail))
