"""What people build in the swamp, at the coast's harbour and on the island: weathered grey wood on stilts."""

import math

import numpy as np

from finishes import Finish
from kits.common import fewer, sagging, slab
from kits.thatch import REED, slope
from kits.wrapped import coals, flame, log, rail
from shapes import Part, beam, box, lathe, post, tube
from workshop import Piece, write_model

GREY = Finish("wood", "#48433b", "#645e55", "#807a6f", rough=0.92, relief=1.2)
POLE = Finish("wood", "#4f493d", "#6d6555", "#857c69", rough=0.92, relief=1.2)
DECK = Finish("planks", "#655d4e", "#8a806c", "#a99e86", rough=0.92, relief=1.0)
PLANKS = Finish("planks", "#4e483d", "#6a6256", "#877e6d", rough=0.92, relief=1.0)
ROOT = Finish("straw", "#5d543c", "#8c8160", "#b3a880", rough=0.98, relief=1.2)
# Seen by the sun alone: it throws the shadow.
BELOW = Finish("plain", "#5d543c", "#6d6349", "#7a7054", rough=0.98, edge=0)
ROPE = Finish("rope", "#7d6d4e", "#9c8a64", "#b5a37c", rough=0.95)
IRON = Finish("iron", "#3a3a3c", "#505054", "#6e6e73", rough=0.6, metal=0.7, edge=0.6)
LAMP = Finish("plain", "#d88a34", "#ffc060", "#ffe0a0", rough=0.6, glow="#ff9a38", edge=0)
LAMPLIT = Finish("planks", "#4f3c28", "#8f7048", "#bd9a66", rough=0.95, relief=1.0, glow="#24130a")
DOOR = Finish("planks", "#3a2c20", "#57432f", "#735b40", rough=0.92, relief=1.0)
WINDOW = Finish("plain", "#a86424", "#d8883a", "#f0b060", rough=0.8, glow="#7a3c10", edge=0)

# How finely some are painted. Thatch is most of what one sees of a hut; its room only shows where the roof opens.
SHARES = {REED: 2.0, LAMPLIT: 0.65, ROPE: 0.5, BELOW: 0.15}

# Furrows, bark, bare wood, and the axe's cut: all of it has stood in the rain for years.
LOG = ("#4c473a", "#7a715e", "#988d77", "#b0a487")


def fence(detail):
    """Stakes as they grew, thick and thin by turns, with a rope from one to the next."""
    sides = 5 if detail == 1 else 4
    thick = log(45, 0.28, 3.75, LOG, sides, 0.75, rope=2.55)
    thin = log(52, 0.22, 3.2, LOG, sides, 0.6, rope=2.3)
    parts, x = [], -1.75
    for i, wide in enumerate((0.56, 0.42, 0.54, 0.44, 0.56, 0.42, 0.56)):
        kind = thin if i % 2 else thick
        lean = (0.03 * math.sin(5 * i), 0, 0.035 * math.sin(2.3 * i + 1))
        parts.append(kind.at(x + wide / 2, 0, 0.05 * math.sin(3 * i), lean, (1, 1 + 0.06 * math.sin(4 * i + 2), 1)))
        x += wide
    parts += [rail((1.76, y), (-1.76, y), -0.34, POLE) for y in (0.95, 2.2)]
    return Piece("cerca_estacas", parts)


def underside(half, near, far):
    """What hangs over the ground between two lines along x, each told by its height and its z."""
    return Part([(half, *near), (half, *far), (-half, *far), (-half, *near)], [(0, 1, 2, 3)], BELOW)


def hut(detail):
    """Five by four metres on stilts, under reeds that hang deep. No higher than it must be: it hides whoever is behind."""
    full = detail == 1
    floor, w, d, high, eaves, ridge = 0.96, 2.25, 1.55, 2.95, 2.42, 4.38
    stilt = post(0.15, 2.0, GREY, fewer(5, detail, 3), cap=False)
    parts = [stilt.at(x, -1.0, z, (z * 0.02, x, -x * 0.02)) for x in (-2.3, 0, 2.3) for z in (-1.75, 1.75)]
    parts.append(box(5.2, 0.16, 4.3, DECK, bottom=False).at(0, floor - 0.16))
    parts.append(underside(2.6, (floor - 0.16, -2.15), (floor - 0.16, 2.15)))
    # The roof opens before the camera where it hides the hero: then one looks into a room with a lamp, not into a pit.
    parts.append(box(2 * w, 0.03, 2 * d, LAMPLIT, bottom=False).at(0, floor))
    room = box(2 * w - 0.24, high - floor, 2 * d - 0.24, LAMPLIT, bottom=False, top=False).at(0, floor)
    room.faces = [face[::-1] for face in room.faces]
    room.uv = [face[::-1] for face in room.uv]
    parts.append(room)
    wall = lambda a, b, c, e: slab(a, b, c, e, 0.1, PLANKS)
    parts += [
        wall((-w, floor, d), (w, floor, d), (w * 0.97, high, d), (-w * 0.97, high, d)),
        wall((w, floor, -d), (-w, floor, -d), (-w * 0.97, high, -d), (w * 0.97, high, -d)),
        wall((w, floor, d), (w, floor, -d), (w * 0.97, high, -d), (w * 0.97, high, d)),
        wall((-w, floor, -d), (-w, floor, d), (-w * 0.97, high, d), (-w * 0.97, high, -d)),
    ]
    for side in (-1, 1):
        x = side * w * 0.95
        foot = [(x, high, d), (x, high, -d)][::side]
        parts.append(slab(*foot, (x, ridge - 0.1, 0), (x, ridge - 0.099, 0.002 * side), 0.08, PLANKS))
    near = slope(31, 5.9, 2.45, eaves, ridge, courses=5, columns=1, sag=0.13 if full else 0.0)
    quarters = [near.at(turn=(0, turn, 0), scale=(side, 1, 1)) for turn in (0, math.pi) for side in (1, -1)]
    inside = underside(2.9, (ridge - 0.12, 0), (eaves - 0.06, 2.4))
    parts += quarters + [inside.at(turn=(0, turn, 0)) for turn in (0, math.pi)]
    top = ridge + 0.08
    parts.append(tube([(-3.0, top + 0.05, 0), (0, top - (0.1 if full else 0), 0), (3.0, top + 0.03, 0)], 0.15, ROOT, fewer(6, detail, 4), (True, True)))
    # Boards close the reeds at both ends, and cross over the ridge.
    board = beam((0, eaves - 0.1, 2.58), (0, ridge + 0.42, -0.22), 0.09, 0.26, POLE, bottom=full)
    parts += [board.at(x, turn=(0, turn, 0)) for x in (-2.98, 2.98) for turn in (0, math.pi)]
    door = slab((-0.48, floor, 1.62), (0.48, floor, 1.62), (0.46, 2.72, 1.62), (-0.46, 2.72, 1.62), 0.05, DOOR)
    window = slab((-0.32, 1.75, 1.63), (0.32, 1.75, 1.63), (0.32, 2.35, 1.63), (-0.32, 2.35, 1.63), 0.05, WINDOW)
    parts += [door, *(window.at(x) for x in (-1.45, 1.45))]
    if full:
        frame = lambda a, b: beam(a, b, 0.12, 0.1, DECK, bottom=False)
        parts += [frame((-0.55, floor, 1.66), (-0.55, 2.8, 1.66)), frame((0.55, floor, 1.66), (0.55, 2.8, 1.66)), frame((-0.68, 2.8, 1.66), (0.68, 2.8, 1.66))]
        parts += [frame((x - 0.4, y, 1.67), (x + 0.4, y, 1.67)) for x in (-1.45, 1.45) for y in (1.7, 2.39)]
        parts += [frame((x, floor, z), (x * 0.98, 3.0, z)) for x in (-2.3, 2.3) for z in (-1.6, 1.6)]
    # The way up, between two rails.
    step = box(1.1, 0.07, 0.3, DECK, bottom=full)
    parts += [step.at(0, 0.66 - 0.27 * i, 2.3 + 0.28 * i) for i in range(3)]
    parts += [post(0.06, 0.95, DECK, 3, cap=False).at(x, floor, 2.05) for x in (-2.4, -0.8, 0.8, 2.4)]
    parts += [beam((a, floor + 0.84, 2.05), (b, floor + 0.8, 2.05), 0.07, 0.07, DECK, bottom=False) for a, b in ((-2.5, -0.7), (0.7, 2.5))]
    return Piece("cabana_palafita", parts, {"fumaca": (1.3, 4.3, -0.4)})


def lantern(detail):
    """A bowl of fire under a small roof, on a post's axis: from above one looks into its light, which stands at 2.5 m."""
    full = detail == 1
    sides = 6 if full else 5
    parts = [
        log(61, 0.105, 2.3, LOG, sides, 0.06, rope=1.7),
        lathe([(0.08, 2.1), (0.28, 2.42)], IRON, sides, crease=60),
        coals(sides, 0.27, 0.08).at(0, 2.36),
        flame(0.2, 0.56).at(0, 2.36),
        lathe([(0.2, 2.97), (0, 3.12)], IRON, sides, crease=60),
    ]
    bars = 3 if full else 2
    for i in range(bars):
        angle = math.tau * i / bars + 0.4
        s, c = math.sin(angle), math.cos(angle)
        parts.append(tube([(s * 0.26, 2.4, c * 0.26), (s * 0.16, 3.0, c * 0.16)], 0.022, IRON, 3))
    return Piece("lanterna", parts)


def portal(detail):
    """Two bent trunks that lean toward each other, hung with rope and lamps."""
    parts = []
    for side in (-1, 1):
        trunk = tube([(side * 3.35, -0.2, 0), (side * 3.1, 1.2, 0), (side * 3.0, 3.6, 0.1), (side * 2.4, 5.4, 0.05), (side * 0.9, 6.45, 0)], [0.85, 0.55, 0.44, 0.34, 0.16], GREY, fewer(8, detail, 5))
        parts.append(trunk)
        for i in range(fewer(4, detail, 2)):
            angle = i * 1.6 + side
            s, c = math.sin(angle), math.cos(angle)
            parts.append(tube([(side * 3.15 + s * 0.3, 0.7, c * 0.3), (side * 3.2 + s * 0.95, 0.1, c * 0.95), (side * 3.2 + s * 1.3, -0.2, c * 1.3)], [0.26, 0.15, 0.03], GREY, 3))
        if detail == 1:
            parts.append(tube([(side * 2.7, 4.8, 0), (side * 3.7, 5.6, 0.2), (side * 4.1, 6.5, 0.3)], [0.2, 0.12, 0.02], GREY, 4))
            parts += [box(0.28, 0.4, 0.28, LAMP, 0.2).at(side * 1.75, 4.3, 0), lathe([(0.26, 4.7), (0, 4.95)], IRON, 4).at(side * 1.75)]
            parts.append(tube([(side * 1.75, 4.9, 0), (side * 1.8, 5.9, 0)], 0.03, ROPE, 3))
    parts.append(tube([(-1.3, 6.2, 0.06), (0, 6.6, 0.1), (1.3, 6.2, 0.06)], [0.2, 0.24, 0.2], GREY, fewer(6, detail, 4)))
    if detail == 1:
        parts += [sagging((-2.5, 5.2, 0.3), (2.5, 5.1, 0.3), 0.55, 0.035, ROPE, 3, 7), sagging((-1.5, 6.1, -0.2), (2.6, 5.0, -0.25), 0.4, 0.03, ROPE, 3, 6)]
    return Piece("pantano_portal", parts)


def walkway(detail):
    """A deck of 4 m whose ends fit the next one: its top lies exactly 0.12 up."""
    parts = []
    if detail == 1:
        parts += [box(2.4, 0.08, 1.96, PLANKS, bottom=False).at(0, 0.04, z) for z in (-1.0, 1.0)]
        parts += [beam((x, -0.08, -2), (x, -0.08, 2), 0.16, 0.14, GREY, bottom=False, top=False) for x in (-0.95, 0.95)]
        parts += [post(0.09, 0.5, GREY, 4, cap=True).at(x, -0.3, z) for x in (-1.24, 1.24) for z in (-1.0,)]
    else:
        parts.append(box(2.4, 0.08, 4.0, PLANKS, bottom=False).at(0, 0.04))
    return Piece("passarela", parts)


def make(folder, detail):
    pieces = [fence(detail), hut(detail), lantern(detail), portal(detail), walkway(detail)]
    density = lambda part: SHARES.get(part.finish, 1.0)
    write_model(folder, pieces, "pantano", 1024 if detail == 1 else 512, ("colour", "relief", "surface", "glow"), density)
