"""
The post on the ash heath, of charred timber and grey hides. All of it wears one material: the city of Varga and the
canyon's bastion dye it as one.
"""

import math
import random

import numpy as np

from finishes import Finish
from kits.common import fewer, sagging, slab
from shapes import aimed, beam, box, lathe, post, tube
from workshop import Piece, write_model

CHARRED = Finish("wood", "#4b4340", "#6b605a", "#84766c", rough=0.9, relief=1.2)
PLANKS = Finish("planks", "#453d39", "#62574f", "#7d6f64", rough=0.9, relief=1.0)
HIDE = Finish("hide", "#66594c", "#75685a", "#86786a", rough=0.85, relief=0.9, scale=0.7)
DARK = Finish("plain", "#1c1715", "#241d1a", "#2b2320", rough=1.0, edge=0)
ROPE = Finish("rope", "#6b5a42", "#8d7856", "#a8916a", rough=0.95, scale=1.2)
STONE = Finish("masonry", "#45403d", "#5f5954", "#787069", rough=0.92, relief=1.3)
# Bluish, for the file's warm tint takes that away again.
STEEL = Finish("iron", "#677587", "#768597", "#8c9baf", rough=0.45, metal=0.25, relief=0.5, edge=0.4)


def palicada(detail):
    chance = random.Random(4)
    count, sides = (10, 4) if detail == 1 else (8, 3)
    wide = 3.5 / count
    stakes = [post(wide * 0.58, 3.8, CHARRED, sides, top=wide * 0.5, point=0.55) for _ in range(3)]
    parts = []
    for i in range(count):
        x = -1.75 + wide * (i + 0.5)
        lean = (chance.uniform(-0.03, 0.03), chance.uniform(0, 3), chance.uniform(-0.03, 0.03))
        parts.append(stakes[i % 3].at(x, 0, chance.uniform(-0.05, 0.05), lean, (1, chance.uniform(0.88, 1.0), 1)))
    return Piece("palicada", parts)


def portal(detail):
    """Two bundles of trunks, a beam with tusks, and hides that hang from it."""
    chance = random.Random(11)
    parts = []
    trunk = post(0.34, 6.4, CHARRED, fewer(7, detail, 4), top=0.26, point=0.7)
    small = post(0.24, 4.6, CHARRED, fewer(5, detail, 3), top=0.18, point=0.6)
    for side in (-1, 1):
        parts.append(trunk.at(side * 3.3, 0, 0, (0, side, side * 0.03)))
        parts += [small.at(side * 3.55, 0, 0.34, (-0.05, 2, -side * 0.05)), small.at(side * 3.6, 0, -0.34, (0.05, 1, -side * 0.05), (1, 0.86, 1))]
        if detail == 1:
            parts.append(lathe([(0.47, 0), (0.47, 0.34)], ROPE, 6).at(side * 3.38, 2.2))
            parts.append(beam((side * 3.2, 3.7, 0), (side * 2.1, 5.05, 0), 0.2, 0.2, CHARRED, bottom=False, top=False))
    parts.append(beam((-4.1, 5.1, 0.02), (4.1, 5.3, -0.02), 0.44, 0.4, CHARRED))
    if detail == 1:
        parts.append(beam((-3.7, 5.75, 0.05), (3.7, 5.6, 0), 0.24, 0.24, CHARRED))
        for x, long in ((-2.0, 1.0), (-1.0, 0.72), (1.1, 0.8), (2.1, 1.1)):
            parts.append(tube([(x, 5.5, 0), (x * 1.08, 5.9, 0.25), (x * 1.16, 5.9 + long * 0.7, 0.3)], [0.11, 0.09, 0.0], HIDE, 3))
    for x, wide, low in ((-1.5, 0.9, 4.05), (1.6, 1.0, 4.2)):
        parts.append(slab((x - wide / 2, 5.1, 0.26), (x + wide / 2, 5.1, 0.26), (x + wide * 0.38, low, 0.3), (x - wide * 0.42, low - 0.2, 0.3), 0.05, HIDE))
    return Piece("palicada_portal", parts)


def tower(detail):
    parts = []
    leg = post(0.17, 6.4, CHARRED, fewer(5, detail, 3), top=0.14, cap=False)
    for sx in (-1, 1):
        for sz in (-1, 1):
            parts.append(leg.at(sx * 1.45, 0, sz * 1.45, (-sz * 0.03, sx + sz, sx * 0.03)))
    brace = beam((-1.4, 0.6, 1.4), (1.35, 3.2, 1.36), 0.13, 0.1, CHARRED, bottom=False, top=False)
    brace2 = beam((1.38, 3.4, 1.36), (-1.33, 5.9, 1.3), 0.13, 0.1, CHARRED, bottom=False, top=False)
    for k in range(4):
        parts += [part.at(turn=(0, k * math.pi / 2, 0)) for part in ((brace, brace2) if detail == 1 else (brace,))]
    parts.append(box(3.3, 0.14, 3.3, PLANKS).at(0, 6.12))
    wall = [slab((-1.6, 6.26, 1.6), (1.6, 6.26, 1.6), (1.6, 7.05, 1.66), (-1.6, 7.12, 1.66), 0.08, PLANKS)]
    for k in range(4):
        parts += [part.at(turn=(0, k * math.pi / 2, 0)) for part in wall]
    stand = box(0.14, 1.75, 0.14, CHARRED, bottom=False, top=False)
    parts += [stand.at(sx * 1.4, 6.26, sz * 1.4) for sx in (-1, 1) for sz in (-1, 1)]
    # A roof of hides over four rafters: it sags, and its edge hangs unevenly.
    eave, ridge = 7.75, 8.75
    corners = [(-1.95, eave, 1.95), (1.95, eave - 0.1, 1.9), (1.9, eave + 0.05, -1.95), (-1.95, eave - 0.05, -1.9)]
    for k in range(4):
        a, b = corners[k], corners[(k + 1) % 4]
        parts.append(slab(a, b, (0.12, ridge, 0.0), (-0.02, ridge + 0.04, 0.04), 0.07, HIDE))
    if detail == 1:
        parts += [beam((x, 0, 2.5), (x, 6.3, 1.72), 0.09, 0.09, CHARRED, bottom=False) for x in (-0.3, 0.3)]
        parts += [beam((-0.36, 0.5 + 0.55 * i, 2.5 - 0.07 * i), (0.36, 0.5 + 0.55 * i, 2.5 - 0.07 * i), 0.07, 0.06, CHARRED, bottom=False, top=False) for i in range(10)]
        parts.append(tube([(0, ridge - 0.1, 0), (0.05, 9.5, 0)], [0.05, 0.03], CHARRED, 3))
        parts.append(slab((0.05, 9.4, 0), (0.9, 9.2, 0.14), (0.82, 9.0, 0.2), (0.05, 8.95, 0), 0.03, HIDE))
    return Piece("torre_vigia", parts)


def tent(detail):
    """A round tent of sewn hides, its poles crossing above the smoke hole."""
    sides = fewer(12, detail, 8)
    skin = lathe([(2.35, 0), (2.05, 0.75), (1.15, 1.95), (0.3, 2.85)], HIDE, sides, phase=0.0, crease=35)
    # The hides sag between the poles.
    def sag(x, y, z):
        angle = np.arctan2(x, z)
        pull = 1 - 0.05 * np.cos(angle * sides / 2) * np.clip(y / 2, 0, 1)
        return x * pull, y, z * pull
    parts = [skin.bent(sag)]
    for i in range(fewer(6, detail, 3)):
        angle = i * 0.9 + 0.3
        parts.append(tube([(math.sin(angle) * 0.34, 2.6, math.cos(angle) * 0.34), (-math.sin(angle) * 0.3, 3.35, -math.cos(angle) * 0.3)], [0.05, 0.035], CHARRED, 3, (False, True)))
    # The way in: darkness between two flaps that are tied back.
    parts.append(slab((-0.5, 0, 2.36), (0.5, 0, 2.36), (0.05, 1.75, 1.36), (-0.05, 1.75, 1.36), 0.02, DARK))
    parts += [
        slab((-0.95, 0, 2.5), (-0.42, 0, 2.52), (-0.02, 1.85, 1.42), (-0.25, 1.85, 1.36), 0.05, HIDE),
        slab((0.42, 0, 2.52), (0.95, 0, 2.5), (0.25, 1.85, 1.36), (0.02, 1.85, 1.42), 0.05, HIDE),
    ]
    if detail == 1:
        for i in range(4):
            angle = i * math.pi / 2 + 0.8
            s, c = math.sin(angle), math.cos(angle)
            parts.append(sagging((s * 1.6, 1.4, c * 1.6), (s * 2.95, 0.05, c * 2.95), 0.03, 0.02, ROPE, 3, 2))
            parts.append(post(0.05, 0.3, CHARRED, 3, top=0.03, cap=False).at(s * 2.95, -0.05, c * 2.95, (0.3 * c, 0, -0.3 * s)))
    return Piece("tenda", parts)


def anvil(detail):
    """A long, bright anvil on a stump: from above its face and horn are all one sees of it."""
    sides = fewer(9, detail, 6)
    parts = [
        lathe([(0.38, 0), (0.32, 0.6)], CHARRED, sides, caps=(False, True)),
        box(0.56, 0.14, 0.36, STEEL, 0.4, bottom=False, top=False).at(0, 0.6),
        box(0.34, 0.14, 0.22, STEEL, -0.5, bottom=False, top=False).at(0, 0.72),
        box(1.0, 0.17, 0.36, STEEL).at(-0.1, 0.84),
        aimed(lathe([(0.14, 0), (0.115, 0.2), (0, 0.5)], STEEL, fewer(8, detail, 5), crease=180), (0.38, 0.89, 0), (1, 0.08, 0)),
    ]
    return Piece("bigorna", parts)


def make(folder, detail):
    pieces = [palicada(detail), portal(detail), tower(detail), tent(detail), anvil(detail)]
    # The palisade is what everybody walks past, and Varga is built of nothing else: it gets the finest picture.
    density = lambda part: 0.55 if part.finish in (ROPE, DARK) else 1.0
    write_model(folder, pieces, "cinzaterra", 1536 if detail == 1 else 512, ("colour", "relief", "surface", "glow"), density)
