"""What is worn and wielded. Weapons and animals come from the game's own models; armour is shown empty, as if worn."""

import math

import numpy as np

from clay import clay
from finishes import linear
from pictures.stuffs import (
    BONE, BRASS, DARK_LEATHER, DARK_WOOD, FURRY, GOLD, IRON, JEWELS, LEATHER, PAINTED, ROPE, STEEL, WOOD,
    cloth, glowing, hide, metal, paper, shades, smooth, stone, wood,
)  # fmt: skip
from shapes import ball, blend, box, gem, lathe, loft, moved, plate, ring, sheet, solid, tube


def held(path, tint=None, k=0.0, tier=1, tilt=-math.pi / 4, spin=0.0):
    """A weapon of the game on the rising diagonal. `tint` colours its metal alone; higher tiers have rings on the shaft."""
    parts = clay(path, dye=shades(tint)[1] if tint else None, share=k)
    verts = np.concatenate([part.verts for part in parts])
    low, top = verts[:, 1].min(), verts[:, 1].max()
    # A staff in its true form would be a hair on a phone: what is long and thin is drawn thicker, as if from nearer.
    wide = max(np.ptp(verts[:, 0]), np.ptp(verts[:, 2]))
    thick = float(np.clip((top - low) / wide / 3.4, 1, 2.4))
    parts = moved(parts, scale=(thick, 1, thick))
    band = metal(tint, 0.22) if tint else None
    extra = [ring(0.034 * thick, 0.014 * thick, GOLD if i % 2 else band, 24, 8).at(0, top * 0.3 - 0.06 * i) for i in range(tier - 1)]
    return moved([*parts, *extra], turn=(0, spin, tilt))


# ---- armour ---------------------------------------------------------------------------------------------------------


def dome(finish, face=0.62):
    """A helmet's skull, open in front."""
    rows = [(-0.42, 0.43, 0.5), (-0.1, 0.46, 0.54), (0.15, 0.45, 0.53), (0.38, 0.34, 0.42), (0.52, 0.17, 0.22), (0.56, 0.02, 0.02)]
    skull = loft(rows, finish, 40, (False, False), crease=60)
    keep = []
    for face_ in skull.faces:
        x, y, z = skull.verts[list(face_)].mean(axis=0)
        if not (z > 0.12 and y < 0.02 and abs(x) < 0.34 * face / 0.62):
            keep.append(face_)
    skull.faces = keep
    return solid(skull, 0.035)


def helmet(iron, trim=GOLD):
    guard = plate([(-0.05, -0.38), (0.05, -0.38), (0.08, 0.08), (-0.08, 0.08)], 0.05, iron, 0.015).at(0, 0, 0.55, (-0.06, 0, 0))
    band = ring(0.5, 0.035, trim, 60, 8, (0.6, 1.4)).at(0, 0.06, 0, scale=(0.94, 1, 1.1))
    crest = tube([(0, 0.1, 0.56), (0, 0.4, 0.44), (0, 0.58, 0.1), (0, 0.52, -0.25), (0, 0.2, -0.52)], [0.03, 0.045, 0.05, 0.045, 0.02], trim, 10)
    rivets = [ball(0.028, trim, 2).at(0.47 * math.sin(a), 0.06, 0.57 * math.cos(a)) for a in np.linspace(-1.9, 1.9, 11)]
    return moved([dome(iron), guard, band, crest, *rivets], turn=(0.05, 0.25, 0))


def horned(iron):
    horn = tube([(0.4, 0.15, 0), (0.72, 0.22, 0.02), (0.88, 0.5, 0.05), (0.8, 0.82, 0.08)], [0.14, 0.12, 0.08, 0.005], BONE, 14)
    return moved([dome(iron), ring(0.5, 0.05, IRON, squash=(0.7, 1.3)).at(0, 0.05, 0, scale=(0.94, 1, 1.1)), horn, horn.at(scale=(-1, 1, 1)), plate([(-0.07, -0.3), (0.07, -0.3), (0.16, 0.08), (-0.16, 0.08)], 0.06, IRON, 0.02).at(0, 0, 0.55)], turn=(0.05, 0.25, 0))


def hood(finish):
    body = loft([(-0.62, 0.62, 0.42), (-0.45, 0.5, 0.4), (-0.25, 0.37, 0.4), (0.05, 0.42, 0.47), (0.3, 0.37, 0.44), (0.5, 0.2, 0.28, 0, -0.06), (0.62, 0.02, 0.03, 0, -0.14)], finish, 40, (False, False), crease=180)
    body.faces = [f for f in body.faces if not (lambda c: c[2] > 0.14 and abs(c[0]) < 0.27 and -0.2 < c[1] < 0.32)(body.verts[list(f)].mean(axis=0))]
    dark = ball(0.36, smooth("#140d08", 1.0), 3, (0.95, 1.1, 0.9)).at(0, 0.04, -0.02)
    return moved([solid(body, 0.04), dark, tube([(-0.16, -0.3, 0.42), (-0.2, -0.55, 0.44)], 0.02, ROPE, 6), tube([(0.1, -0.3, 0.42), (0.16, -0.6, 0.44)], 0.02, ROPE, 6)], turn=(0.05, 0.3, 0))


TORSO = [(-0.52, 0.34, 0.22), (-0.3, 0.31, 0.2), (-0.05, 0.37, 0.24), (0.2, 0.42, 0.26), (0.38, 0.4, 0.22), (0.5, 0.3, 0.17), (0.55, 0.2, 0.14)]


def torso(finish, rows=TORSO, square=2.4):
    shell = loft(rows, finish, 44, (False, False), square=square, crease=60)
    dark = loft([(y, w * 0.9, d * 0.9) for y, w, d in rows[1:]], smooth("#120d0a", 1.0), 24, (True, True))
    return [solid(shell, 0.03), dark]


def breastplate(iron, trim=GOLD):
    parts = torso(iron)
    parts.append(tube([(0, 0.44, 0.2), (0, 0.2, 0.29), (0, -0.08, 0.265), (0, -0.46, 0.235)], [0.02, 0.035, 0.03, 0.015], iron, 8))
    parts += [tube([(-0.3, 0.3, 0.2), (-0.15, 0.02, 0.27), (0, -0.1, 0.28), (0.15, 0.02, 0.27), (0.3, 0.3, 0.2)], 0.018, trim, 7)]
    for side in (-1, 1):
        for k in range(3):
            cap = lathe([(0.24 - 0.02 * k, -0.08), (0.2 - 0.02 * k, 0.05), (0.1, 0.13), (0, 0.15)], iron, 26, crease=180)
            parts.append(cap.at(side * (0.45 + 0.05 * k), 0.36 - 0.11 * k, 0, (0, 0, -side * (0.45 + 0.22 * k))))
    parts += [ring(0.3, 0.024, trim).at(0, 0.52, 0, scale=(0.85, 1, 0.55)), ring(0.36, 0.03, trim).at(0, -0.5, 0, scale=(0.95, 1, 0.62))]
    return moved(parts, turn=(0, 0.3, 0))


def sleeves(finish, long=0.42, cuff=None):
    arm = loft([(-long, 0.11, 0.11), (-0.2, 0.14, 0.13), (0, 0.16, 0.15), (0.08, 0.1, 0.1)], finish, 20, (True, False), crease=180)
    return [arm.at(side * 0.42, 0.3, 0, (0, 0, side * 0.42)) for side in (-1, 1)]


def jerkin(finish):
    parts = [*torso(finish, [(-0.72, 0.42, 0.28), *TORSO]), *sleeves(finish, 0.3)]
    parts += [tube([(s * 0.1, 0.42, 0.2), (s * 0.05, 0.0, 0.27), (s * 0.08, -0.6, 0.27)], 0.014, DARK_LEATHER, 6) for s in (-1, 1)]
    parts += [tube([(-0.08, y, 0.27), (0.08, y + 0.04, 0.27)], 0.012, ROPE, 5) for y in np.linspace(-0.15, 0.36, 6)]
    belt = ring(0.335, 0.05, DARK_LEATHER, squash=(0.4, 1)).at(0, -0.28, 0, scale=(1, 1, 0.68))
    return moved([*parts, belt, plate([(-0.07, -0.06), (0.07, -0.06), (0.07, 0.06), (-0.07, 0.06)], 0.03, BRASS, 0.01).at(0, -0.28, 0.25)], turn=(0, 0.3, 0))


def rings_of(iron):
    """Mail: a dense pattern of rings that reads as links."""
    mail = metal("#9aa0a8", 0.36)
    mail.__dict__.update(iron.__dict__)
    mail.kind, mail.relief = "mail", 1.0
    mail.named()
    return mail


def mail_shirt(iron):
    mail = rings_of(iron)
    parts = [*torso(mail, [(-0.78, 0.42, 0.28), *TORSO]), *sleeves(mail, 0.36)]
    belt = ring(0.335, 0.05, DARK_LEATHER, squash=(0.4, 1)).at(0, -0.28, 0, scale=(1, 1, 0.68))
    return moved([*parts, belt, ring(0.05, 0.016, BRASS).at(0, -0.28, 0.26, (math.pi / 2, 0, 0)), ring(0.22, 0.04, LEATHER).at(0, 0.54, 0, scale=(1, 1, 0.7))], turn=(0, 0.3, 0))


def glove(finish, cuff, plates=None):
    """A left hand that stands on its cuff."""
    parts = [
        loft([(-0.62, 0.24, 0.2), (-0.3, 0.17, 0.14), (-0.12, 0.15, 0.11)], cuff, 26, crease=60),
        loft([(-0.14, 0.15, 0.1), (0.05, 0.2, 0.1), (0.22, 0.2, 0.085)], finish, 26, square=2.8, crease=180),
    ]
    for i in range(4):
        x, long = -0.145 + 0.097 * i, (0.26, 0.33, 0.31, 0.22)[i]
        parts.append(tube([(x, 0.18, 0), (x * 1.15, 0.2 + long * 0.55, 0.03), (x * 1.2, 0.2 + long, 0.1)], [0.055, 0.052, 0.042], finish, 12, (False, True)))
    parts.append(tube([(0.14, -0.02, 0.03), (0.28, 0.1, 0.08), (0.33, 0.26, 0.12)], [0.07, 0.06, 0.045], finish, 12, (False, True)))
    if plates:
        parts += [loft([(0, 0.19, 0.03), (0.07, 0.18, 0.05), (0.1, 0.15, 0.03)], plates, 20, square=3).at(0, -0.08 + 0.09 * k, 0.09) for k in range(4)]
        parts += [ring(0.23, 0.03, plates).at(0, -0.6, 0, scale=(1, 1, 0.85))]
    return parts


def gloves(finish, cuff, plates=None):
    one = glove(finish, cuff, plates)
    return [*moved(one, 0.2, 0, 0.1, (0, 0.25, -0.22)), *moved(one, -0.28, 0.02, -0.14, (0, -0.2, 0.3), (-1, 1, 1))]


def trousers(finish, belt=DARK_LEATHER, knees=None):
    parts = [loft([(0.18, 0.33, 0.21), (0.36, 0.34, 0.22), (0.55, 0.3, 0.2)], finish, 30, (False, False), crease=180), ring(0.31, 0.045, belt, squash=(0.5, 1)).at(0, 0.53, 0, scale=(1, 1, 0.68))]
    for side in (-1, 1):
        parts.append(loft([(-0.75, 0.12, 0.12, side * 0.24), (-0.3, 0.135, 0.13, side * 0.21), (0.05, 0.175, 0.18, side * 0.17), (0.25, 0.17, 0.2, side * 0.16)], finish, 24, crease=180))
        if knees:
            parts += [lathe([(0.13, 0), (0.1, 0.06), (0, 0.09)], knees, 20, crease=180).at(side * 0.22, -0.28, 0.09, (math.pi / 2, 0, 0))]
            parts += [loft([(-0.7, 0.125, 0.13, side * 0.24, 0.02), (-0.42, 0.14, 0.145, side * 0.22, 0.02)], knees, 24, (False, False)), loft([(-0.14, 0.15, 0.16, side * 0.2, 0.02), (0.12, 0.185, 0.2, side * 0.17, 0.02)], knees, 24, (False, False))]
    parts.append(lathe([(0.2, 0.5), (0, 0.5)], smooth("#120d0a", 1), 20).at(scale=(1.4, 1, 0.9)))
    return moved(parts, turn=(0, 0.3, 0))


def boot(finish, plates=None):
    sole = smooth("#241811", 0.9)
    parts = [
        loft([(-0.42, 0.14, 0.17), (-0.1, 0.13, 0.15), (0.3, 0.17, 0.18), (0.46, 0.19, 0.2)], finish, 26, (True, False), crease=180),
        loft([(-0.56, 0.15, 0.34, 0, 0.16), (-0.46, 0.16, 0.35, 0, 0.16), (-0.34, 0.14, 0.28, 0, 0.11), (-0.22, 0.11, 0.16, 0, 0.02)], finish, 28, square=2.5, crease=180),
        loft([(-0.62, 0.16, 0.35, 0, 0.16), (-0.55, 0.165, 0.36, 0, 0.16)], sole, 28, square=2.5),
        ring(0.185, 0.035, plates or DARK_LEATHER).at(0, 0.45),
        lathe([(0.17, 0.43), (0, 0.43)], smooth("#120d0a", 1), 20),
    ]
    if plates:
        parts += [loft([(0, 0.15, 0.03), (0.09, 0.14, 0.05), (0.12, 0.1, 0.03)], plates, 20, square=3).at(0, -0.36 + 0.04 * k, 0.42 - 0.1 * k, (-1.0, 0, 0)) for k in range(4)]
        parts += [loft([(-0.2, 0.15, 0.17, 0, 0.015), (0.4, 0.2, 0.21, 0, 0.015)], plates, 24, (False, False))]
    else:
        parts += [ring(0.15, 0.025, DARK_LEATHER).at(0, -0.12, 0, scale=(1, 1, 1.1)), plate([(-0.05, -0.04), (0.05, -0.04), (0.05, 0.04), (-0.05, 0.04)], 0.02, BRASS).at(0, -0.12, 0.17)]
    return parts


def boots(finish, plates=None):
    one = boot(finish, plates)
    return [*moved(one, 0.2, 0, 0.12, (0, 0.55, 0)), *moved(one, -0.26, 0.04, -0.2, (0, 0.3, 0))]


def barding(iron):
    """A horse's face guard with its cheek plates, and the plates of the neck behind it."""
    face = loft([(-0.78, 0.13, 0.08, 0, 0.1), (-0.55, 0.17, 0.1, 0, 0.06), (-0.1, 0.2, 0.13), (0.25, 0.29, 0.14), (0.5, 0.25, 0.12, 0, -0.04), (0.58, 0.1, 0.06, 0, -0.08)], iron, 32, square=2.5, crease=60)
    ridge = tube([(0, 0.5, 0.1), (0, 0.2, 0.16), (0, -0.3, 0.15), (0, -0.72, 0.18)], [0.03, 0.035, 0.03, 0.02], GOLD, 8)
    parts = [face, ridge, lathe([(0.06, 0), (0, 0.42)], GOLD, 8, crease=20).at(0, 0.34, 0.12, (0.75, 0, 0))]
    for side in (-1, 1):
        parts += [ball(0.075, smooth("#120d0a", 0.9), 3, (0.6, 1, 0.7)).at(side * 0.245, 0.2, 0.08), ring(0.095, 0.024, GOLD).at(side * 0.25, 0.2, 0.09, (math.pi / 2, 0, 0), (0.7, 1, 1.1))]
        cheek = plate([(0, -0.2), (0.2, -0.28), (0.3, 0.05), (0.2, 0.3), (0, 0.22)], 0.03, iron, 0.01)
        parts.append(cheek.at(turn=(0, 0.7, 0)).at(side * 0.24, -0.12, 0, scale=(side, 1, 1)))
        parts.append(lathe([(0.1, 0), (0.075, 0.16), (0, 0.34)], iron, 12, crease=60).at(side * 0.19, 0.5, -0.06, (0, 0, -side * 0.25), (1, 1, 0.6)))
    for k in range(4):
        arc = lathe([(0.4 + 0.02 * k, -0.12), (0.36 + 0.02 * k, 0.1)], iron, 22, arc=0.5, crease=180)
        parts.append(solid(arc, 0.02).at(0, 0.45 - 0.17 * k, -0.2 - 0.13 * k, (0.3, math.pi * 1.5, 0)))
    return moved(parts, turn=(0, 0.45, -0.12))


LEATHER_ARMOUR = hide("#7a4c2a")
ARMOUR = {
    "capuz_couro": lambda iron, trim: hood(LEATHER_ARMOUR),
    "gibao_couro": lambda iron, trim: jerkin(LEATHER_ARMOUR),
    "luvas_couro": lambda iron, trim: gloves(LEATHER_ARMOUR, hide("#5a3620")),
    "perneiras_couro": lambda iron, trim: trousers(LEATHER_ARMOUR),
    "botas_couro": lambda iron, trim: boots(LEATHER_ARMOUR),
    "elmo": helmet,
    "elmo_grakk": lambda iron, trim: horned(iron),
    "peitoral": breastplate,
    "cota_malha": lambda iron, trim: mail_shirt(iron),
    "perneiras_malha": lambda iron, trim: trousers(rings_of(iron)),
    "perneiras_placas": lambda iron, trim: trousers(DARK_LEATHER, BRASS, iron),
    "luvas_placas": lambda iron, trim: gloves(DARK_LEATHER, iron, iron),
    "botas_placas": lambda iron, trim: boots(DARK_LEATHER, iron),
    "barda": lambda iron, trim: barding(iron),
}


def armour(item, colour):
    """Gold on gold or bronze would vanish: their trim is steel."""
    trim = STEEL if colour in (0xE8B840, 0xB88A3A) else GOLD
    return ARMOUR[item](metal(colour if colour is not None else "#a4abb3", 0.3, scale=1.0), trim)


# ---- jewels and cloaks ----------------------------------------------------------------------------------------------


def jewel_ring(ore, gem_colour, tier):
    """A ring that stands up; higher tiers have more stones and claws."""
    gold = metal(ore, 0.22, relief=0.15)
    stone_ = glowing(gem_colour, 0.14, 0.05)
    size = 0.2 + 0.022 * tier
    parts = [ring(0.44, 0.07 + 0.008 * tier, gold, 64, 14, (0.8, 1.3)).at(turn=(math.pi / 2, 0, 0))]
    parts += [lathe([(0.12, 0.42), (size * 1.05, 0.52), (size * 1.1, 0.58), (size * 0.9, 0.58)], gold, 20, crease=50)]
    parts.append(lathe([(size * 0.9, 0.55), (size * 0.98, 0.6), (size * 0.62, 0.72), (0, 0.74)], stone_, 8, crease=5))
    for i in range(4 if tier > 2 else 0):
        parts.append(ball(0.04, gold, 2).at(size * math.cos(i * 1.57 + 0.78), 0.62, size * math.sin(i * 1.57 + 0.78)))
    for side in (-1, 1) if tier > 1 else ():
        parts.append(ball(0.06 + 0.01 * tier, stone_, 2).at(side * 0.27, 0.41, 0.02))
    if tier > 3:
        parts += [ball(0.06, stone_, 2).at(side * 0.41, 0.24, 0.02) for side in (-1, 1)]
    return moved(parts, turn=(0.25, 0.45, -0.35))


def necklace(ore, gem_colour, tier):
    gold = metal(ore, 0.24, relief=0.15)
    stone_ = glowing(gem_colour, 0.14, 0.05)
    points = [(0.5 * math.sin(a), 0.2 - 0.5 * math.cos(a) * (1.25 if math.cos(a) > 0 else 0.8), 0.06 * math.cos(2 * a)) for a in np.linspace(0, math.tau, 33)]
    parts = [ball(0.036 + 0.004 * tier, gold, 2).at(*p) for p in points]
    size = 0.15 + 0.02 * tier
    pendant = [lathe([(size * 1.2, -0.05), (size * 1.25, 0), (size * 1.05, 0.05), (size * 0.95, 0.03)], gold, 8 if tier > 2 else 24, crease=30), lathe([(size, 0.0), (size * 0.98, 0.06), (size * 0.55, 0.12), (0, 0.13)], stone_, 8, crease=5)]
    parts += moved(pendant, 0, -0.55, 0.1, (math.pi / 2, 0, 0), (1, 1, 1.25))
    for k in range(max(0, tier - 1)):
        for side in (-1, 1):
            parts += [ball(0.055, stone_, 2).at(side * (0.16 + 0.11 * k), -0.37 + 0.075 * k * (1 + 0.25 * k), 0.09)]
    return moved(parts, turn=(-0.1, 0.2, 0))


CLOAKS = ("#7d705c", "#54402e", "#6e4a2a", "#2f4a3a", "#5a1a1c")


def cloak(tier, clasp):
    """A cloak on an unseen wearer's shoulders, from the front left; the finer, the wider, with fur and a hem of gold."""
    stuff = cloth(CLOAKS[tier - 1], scale=0.8)
    def drape(u, v):
        t = (1 - v) / 2
        around = u * (1.9 - 0.25 * t)
        folds = 0.055 * t * np.sin(around * 9 + 1.2 * t)
        wide = 0.3 + 0.2 * np.sqrt(t) + 0.1 * t + folds
        return np.sin(around) * wide * 1.15, 0.6 - 1.35 * t + 0.05 * np.cos(around) * (1 - t), -np.cos(around) * wide * 0.75 + 0.0
    parts = [sheet(1.6, 1.3, stuff, drape, 90, 30, 0.025)]
    fur = cloth("#d8cbb0" if tier < 5 else "#efe8da", scale=2.5, relief=2.0)
    collar = tube([(0.31 * math.sin(a), 0.6 + 0.05 * math.cos(a), -0.25 * math.cos(a)) for a in np.linspace(-2.3, 2.3, 18)], 0.06 + 0.014 * tier, fur if tier > 2 else stuff, 12, (True, True))
    parts.append(collar)
    if tier > 3:
        u = np.linspace(-0.98, 0.98, 60)
        x, y, z = drape(u, np.full(60, -0.94))
        parts.append(tube(np.stack([x, y, z * 1.03], axis=1), 0.022, GOLD, 6))
    shine = glowing(clasp, 0.25, 0.1)
    for side in (-1, 1):
        parts += moved([lathe([(0.15, 0), (0.15, 0.04), (0.11, 0.07), (0, 0.07)], GOLD if tier > 2 else IRON, 20, crease=40), lathe([(0.105, 0.07), (0.08, 0.13), (0, 0.15)], shine, 8, crease=5)], side * 0.17, 0.48, 0.28, (math.pi / 2, 0, 0))
    parts.append(tube([(-0.16, 0.5, 0.3), (0, 0.44, 0.33), (0.16, 0.5, 0.3)], 0.02, GOLD if tier > 2 else IRON, 8))
    return moved(parts, turn=(0, 0.2, 0))


# ---- tools, books, ammunition, keys ---------------------------------------------------------------------------------


def saw(colour, tier):
    blade = metal(colour, 0.28)
    teeth = [(-0.62 + 0.092 * i, y) for i in range(15) for y in ((-0.18,) if i % 2 else (-0.1,))]
    outline = [*teeth, (0.7, -0.08), (0.7, 0.06), (-0.62, 0.2)]
    grip = tube([(-0.6, 0.14, 0), (-0.84, 0.2, 0), (-0.98, 0.02, 0), (-0.84, -0.16, 0), (-0.6, -0.1, 0)], 0.075, WOOD, 14, (True, True))
    more = [ball(0.035, BRASS).at(-0.55 + 0.0 * i, 0.1 - 0.15 * i, 0.03) for i in range(2)]
    more += [tube([(-0.5, 0.17, 0.0), (0.68, 0.05, 0.0)], 0.03, GOLD if tier > 3 else BRASS, 8)] if tier > 2 else []
    return moved([plate(outline, 0.035, blade, 0.008), grip, *more], turn=(0, 0, 0.72))


def fishing_rod(colour, tier):
    """Thick enough to be seen: a grip of cork, a reel, and a line with its float and hook."""
    reel, cork = metal(colour, 0.26), wood("#b98a54", scale=3)
    parts = [
        tube([(0, -0.95, 0), (0, 0.1, 0), (0.02, 0.95, 0)], [0.05, 0.04, 0.018], WOOD if tier < 4 else DARK_WOOD, 12),
        lathe([(0.045, -1.0), (0.072, -0.96), (0.066, -0.6), (0.05, -0.56)], cork, 16, caps=(True, False)),
        *moved([lathe([(0.16, -0.07), (0.16, 0.07)], reel, 24, caps=(True, True)), ring(0.16, 0.026, reel).at(0, 0.07), ball(0.04, BRASS).at(0.09, 0.12)], 0.13, -0.42, 0, (math.pi / 2, 0, 0)),
        tube([(0.02, 0.95, 0), (0.3, 0.62, 0.02), (0.46, 0.1, 0.02), (0.48, -0.25, 0.02)], 0.011, cloth("#e8e4d8"), 6),
        ball(0.075, smooth("#c8281c", 0.3), 3, (1, 1.35, 1)).at(0.47, 0.0, 0.02),
        ball(0.05, smooth("#f2ece0", 0.3), 3, (1, 1.3, 1)).at(0.47, 0.09, 0.02),
        tube([(0.48, -0.25, 0.02), (0.48, -0.42, 0.02), (0.55, -0.5, 0.02), (0.62, -0.42, 0.02), (0.6, -0.34, 0.02)], [0.018, 0.02, 0.02, 0.016, 0.004], STEEL, 8),
    ]
    parts += [ring(0.045, 0.018, GOLD if i % 2 else reel).at(0, 0.05 + 0.14 * i) for i in range(tier)]
    return moved(parts, turn=(0, 0, -0.62))


def shears(colour, tier):
    steel = metal(colour, 0.26)
    half = lambda s: [
        plate([(0.02 * s, -0.1), (0.1 * s, 0.0), (0.13 * s, 0.4), (0.02 * s, 0.95), (-0.03 * s, 0.5)][:: (1 if s > 0 else -1)], 0.04, steel, 0.01).at(0, 0, 0.022 * s),
        ring(0.17, 0.042, GOLD if tier > 3 else DARK_LEATHER if tier < 2 else BRASS).at(-0.22 * s, -0.62, 0.02 * s, (math.pi / 2, 0, 0), (0.85, 1, 1.2)),
        tube([(0.03 * s, -0.05, 0.02 * s), (-0.07 * s, -0.28, 0.02 * s), (-0.17 * s, -0.46, 0.02 * s)], 0.042, steel, 9),
    ]
    parts = [*moved(half(1), turn=(0, 0, -0.16)), *moved(half(-1), turn=(0, 0, 0.16)), ball(0.055, GOLD if tier > 2 else BRASS, 3, (1, 1, 0.8)).at(0, 0, 0.04)]
    return moved(parts, turn=(0, 0, -0.72))


def spellbook(colour, tier):
    """Metal corners from the second tier on, then a gem, then a frame and rays."""
    leather = hide(("#5a3a6a", "#7a3c20", "#6a5420", "#1f5a40", "#20347a")[tier - 1])
    trim = metal(colour, 0.25)
    light = glowing(colour if tier > 1 else "#b070ff", 1.1, 0.08)
    parts = [
        plate([(-0.44, -0.56), (0.44, -0.56), (0.44, 0.56), (-0.44, 0.56)], 0.05, leather, 0.015).at(0, 0, 0.13),
        plate([(-0.44, -0.56), (0.44, -0.56), (0.44, 0.56), (-0.44, 0.56)], 0.05, leather, 0.015).at(0, 0, -0.13),
        loft([(-0.54, 0.41, 0.105), (0.54, 0.41, 0.105)], paper("#e6d8b4"), 32, square=12, crease=30).at(0.01),
        loft([(-0.56, 0.07, 0.15), (0.56, 0.07, 0.15)], leather, 20, crease=30).at(-0.42),
    ]
    for y in (-0.3, 0.3):
        parts.append(loft([(-0.04, 0.08, 0.165), (0.04, 0.08, 0.165)], trim, 20).at(-0.42, y))
    corners = [(sx, sy) for sx in (-1, 1) for sy in (-1, 1)] if tier > 1 else []
    for sx, sy in corners:
        outline = [(0, 0), (0.2, 0), (0, 0.2)]
        parts.append(plate(outline, 0.07, trim, 0.012).at(-sx * -0.445, sy * 0.565, 0.135, scale=(-sx, -sy, 1)))
    parts += [ring(0.18, 0.03 + 0.004 * tier, trim).at(0.02, 0, 0.165, (math.pi / 2, 0, 0)), ball(0.11, light, 3, (1, 1, 0.6)).at(0.02, 0, 0.17)]
    if tier > 2:
        parts.append(ring(0.28, 0.016, trim, 4 if tier == 3 else 8, 6).at(0.02, 0, 0.16, (math.pi / 2, 0, 0)))
    if tier > 3:
        parts += [gem(0.035, light if tier > 4 else trim, 3.0, 4).at(0.02 + 0.27 * math.sin(a), 0.27 * math.cos(a), 0.16, (0, 0, -a)) for a in np.arange(8) * math.tau / 8]
    return moved(parts, turn=(-0.1, 0.25, -0.22))


def arrows(head, feathers, heavy=False, barbed=False, short=False):
    parts, long = [], 0.62 if short else 0.85
    steel = metal(head, 0.28)
    for k in (-1, 0, 1):
        thick = 0.036 if heavy else 0.026
        tip = plate([(0, long + 0.3), (-0.1, long + 0.02), (-0.15, long - 0.1), (-0.03, long), (0.03, long), (0.15, long - 0.1), (0.1, long + 0.02)], 0.04, steel, 0.012) if barbed else lathe([(0.04, long - 0.04), (0.095 if heavy else 0.075, long + 0.02), (0, long + (0.28 if heavy else 0.24))], steel, 4 if not heavy else 6, crease=10)
        one = [tube([(0, -long, 0), (0, long, 0)], thick, WOOD, 8, (True, False)), tip]
        for turn in (0, 2.09, 4.19):
            one.append(plate([(0, -long + 0.02), (0.1, -long - 0.04), (0.1, -long + 0.2), (0, -long + 0.34)], 0.012, cloth(feathers)).at(turn=(0, turn, 0)))
        parts += moved(one, 0.14 * k, 0.05 * (k == 0), 0.04 * k, (0, 0, -0.17 * k))
    return moved(parts, turn=(0, 0, -0.72))


def bone_key():
    parts = [tube([(0, -0.62, 0), (0, 0.3, 0)], [0.065, 0.075], BONE, 12, (True, False)), ring(0.22, 0.07, BONE).at(0, 0.52, 0, (math.pi / 2, 0, 0)), ball(0.1, BONE, 3).at(0, 0.28)]
    parts += [box(0.26, 0.09, 0.07, BONE).at(0.14, y) for y in (-0.6, -0.42)]
    parts += [ball(0.045, smooth("#16100a"), 2).at(s * 0.035, 0.29, 0.09) for s in (-1, 1)]
    return moved(parts, turn=(0, 0.25, -0.72))


def basalt_fists():
    """Gauntlets of black stone with fire in their joints."""
    from pictures.goods import lump

    rocky, ember = stone("#5c5550"), glowing("#ff7a22", 2.4)
    knuckle = [lump(3 + i, (0.062, 0.075, 0.06), rocky, 8, 3).at(-0.145 + 0.097 * i, 0.2, 0.07) for i in range(4)]
    back = [lump(11 + k, (0.17 - 0.02 * k, 0.075, 0.06), rocky, 10, 3).at(0, 0.08 - 0.13 * k, 0.09) for k in range(2)]
    joints = [ring(0.2, 0.03, ember).at(0, y, 0, scale=(wide, 1, 0.8)) for y, wide in ((-0.3, 0.9), (-0.6, 1.2))]
    one = [*glove(stone("#453f3c"), stone("#4d4744")), *knuckle, *back, *joints]
    return [*moved(one, 0.2, 0, 0.1, (0, 0.25, -0.22)), *moved(one, -0.28, 0.02, -0.14, (0, -0.2, 0.3), (-1, 1, 1))]


def knuckles(kind):
    """What a pugilist wears: wrapped leather, an iron bar with four rings, a studded glove."""
    if kind == "knuckle_crav":
        studs = [lathe([(0.055, 0), (0, 0.13)], STEEL, 8, crease=20).at(-0.15 + 0.1 * i, 0.22 - 0.02 * abs(i - 1.5), 0.1, (1.3, 0, 0)) for i in range(4)]
        one = [*glove(hide("#6a3a20"), hide("#4a2816")), *studs, ring(0.24, 0.03, IRON).at(0, -0.6, 0, scale=(1, 1, 0.85))]
        return moved(one, turn=(0, 0.3, -0.35))
    if kind == "knuckle_couro":
        strap = hide("#7a4a28")
        palm = [ring(0.36 - 0.02 * abs(i), 0.075, strap, squash=(0.5, 1)).at(0, 0.13 * i, 0, (0.14 * (-1) ** i, 0, 0.08 * i), (1, 1, 0.62)) for i in range(-2, 3)]
        return moved([*palm, tube([(0.33, -0.2, 0.1), (0.5, -0.45, 0.1), (0.42, -0.7, 0.15)], [0.05, 0.045, 0.04], strap, 6, (True, True))], turn=(0.2, 0.2, -0.4))
    rings = [ring(0.17, 0.065, IRON, 32, 12).at(-0.51 + 0.34 * i, 0.05 * math.sin(math.pi * i / 3), 0, (math.pi / 2, 0, 0)) for i in range(4)]
    bar = tube([(-0.6, -0.34, 0), (-0.25, -0.42, 0), (0.25, -0.42, 0), (0.6, -0.34, 0)], 0.085, IRON, 14, (True, True))
    knobs = [lathe([(0.09, 0.0), (0.08, 0.09), (0, 0.15)], STEEL, 12, crease=30).at(-0.51 + 0.34 * i, 0.17 + 0.05 * math.sin(math.pi * i / 3)) for i in range(4)]
    posts = [tube([(x, -0.12, 0), (x * 0.9, -0.38, 0)], 0.06, IRON, 10) for x in (-0.5, 0.5)]
    return moved([*rings, bar, *knobs, *posts], turn=(-0.2, 0.3, 0.35))


def pet_token(young):
    """What an animal in the bag shows when its kind has no picture: a collar with a bell; the young one's on a straw bed."""
    collar = [ring(0.46, 0.075, LEATHER, squash=(0.5, 1.5)).at(turn=(0.5, 0, 0)), *[ball(0.035, BRASS).at(0.5 * math.sin(a), -0.24 * math.cos(a), 0.44 * math.cos(a)) for a in np.arange(0, 6.28, 0.7)]]
    bell = [lathe([(0.2, -0.3), (0.17, -0.2), (0.13, 0), (0.05, 0.08), (0, 0.09)], GOLD, 24, crease=60), ball(0.06, IRON).at(0, -0.3)]
    egg = [lathe([(0, -0.3), (0.2, -0.2), (0.27, 0), (0.17, 0.25), (0, 0.36)], smooth("#d8c8a0", 0.5), 26, crease=180).at(0, 0.1, 0, (0, 0, -0.2))] if young else []
    return [*collar, *moved(bell, 0, -0.38, 0.48), *egg]
