"""
Tiles of the crypts: cold grey stone that every dungeon tints its own way. A tile's origin is the corner of low x and low
z of a cell of four metres. Tops are never black here: the game darkens them itself.
"""

import math
import random

import numpy as np

from finishes import Finish, linear
from kits.common import fewer, slab
from kits.wrapped import dents, worn, wrapped
from shapes import Part, ball, beam, blend, box, eased, lathe, moved, sheet, tube
from studio import cutouts
from workshop import Piece, write_model

WALL = Finish("masonry", "#4c4d50", "#696a6d", "#878789", rough=0.92, relief=1.5, scale=0.8)
# The body behind the faces: hardly ever seen, so it takes little of the picture.
BODY = Finish("masonry", "#4c4d50", "#696a6d", "#878788", rough=0.92, relief=1.5, scale=0.8)
COLUMN = Finish("masonry", "#4c4d50", "#696a6d", "#878789", rough=0.92, relief=1.5, scale=0.8, radius=0.6)
FLOOR = Finish("flags", "#4a4a4c", "#626263", "#7b7b7a", rough=0.9, relief=1.1)
STONE = Finish("stone", "#515255", "#707174", "#909194", rough=0.9, relief=0.7, edge=0.5, scale=0.8)
CARVED = Finish("clay_stone", "#808080", relief=0.4, edge=0.3)
BONE = Finish("plain", "#9a8f76", "#c2b698", "#ddd3b8", rough=0.85, edge=0.3)
IRON = Finish("iron", "#34353a", "#4e5056", "#74777e", rough=0.5, metal=0.8, edge=0.8)
OAK = Finish("planks", "#3f3124", "#594734", "#745f46", rough=0.9, relief=1.0)
SILK = Finish("plain", "#a9abad", "#c9cbcd", "#e4e6e8", rough=1.0, edge=0)
PITCH = Finish("wood", "#2a211a", "#3d3026", "#54443a", rough=0.95)

HIGH = 3.5


def floor(name, seed, detail):
    """A slab that fills the cell: all its life is in the picture."""
    corners = [(0, 0, 4), (4, 0, 4), (4, 0, 0), (0, 0, 0)]
    tile = Part(corners, [(0, 1, 2, 3)], FLOOR, [[(0, 0), (4, 0), (4, 4), (0, 4)]])
    parts = [tile]
    if detail == 1 and seed:
        chance = random.Random(seed)
        parts += [box(0.2, 0.09, 0.16, STONE, 0.2, bottom=False, top=True).at(chance.uniform(0.5, 3.5), -0.02, chance.uniform(0.5, 3.5), (0, chance.uniform(0, 3), 0))]
    return Piece(name, parts, foot=0.0)


def block():
    core = box(3.96, HIGH, 3.96, BODY, bottom=False).at(2, 0, 2)
    return Piece("bloco", [core], foot=0.5)


def course(x0, x1, detail, niche=False):
    """The face of a wall on the cell's +z side: a plinth, worn stones, a cornice."""
    wide, middle = x1 - x0, (x0 + x1) / 2
    parts = [
        box(wide, 0.4, 0.32, STONE, bottom=False).at(middle, 0, 3.98),
        box(wide, 0.3, 0.3, STONE, bottom=False).at(middle, HIGH - 0.28, 3.98),
    ]
    if niche:
        parts += [
            slab((x0, 0.4, 4.06), (middle - 0.6, 0.4, 4.06), (middle - 0.6, HIGH - 0.28, 4.06), (x0, HIGH - 0.28, 4.06), 0.1, WALL),
            slab((middle + 0.6, 0.4, 4.06), (x1, 0.4, 4.06), (x1, HIGH - 0.28, 4.06), (middle + 0.6, HIGH - 0.28, 4.06), 0.1, WALL),
            slab((middle - 0.6, 0.4, 4.06), (middle + 0.6, 0.4, 4.06), (middle + 0.6, 1.05, 4.06), (middle - 0.6, 1.05, 4.06), 0.1, WALL),
            slab((middle - 0.6, 2.35, 4.06), (middle + 0.6, 2.35, 4.06), (middle + 0.6, HIGH - 0.28, 4.06), (middle - 0.6, HIGH - 0.28, 4.06), 0.1, WALL),
            box(1.36, 0.14, 0.3, STONE).at(middle, 0.98, 4.06),
        ]
        if detail == 1:
            parts += skull(middle, 1.12, 3.99)[:1]
    else:
        parts.append(slab((x0, 0.4, 4.06), (x1, 0.4, 4.06), (x1, HIGH - 0.28, 4.06), (x0, HIGH - 0.28, 4.06), 0.1, WALL))
        if detail == 1:
            parts += [box(0.42, 2.85, 0.26, STONE, bottom=False, top=False).at(x, 0.38, 4.0) for x in (x0 + 0.24, x1 - 0.24)]
            parts += [box(w, 0.28, 0.12, STONE, bottom=False).at(x, y, 4.07) for x, y, w in ((1.5, 1.3, 0.6), (2.5, 2.2, 0.5))]
    return parts


def skull(x, y, z, turn=0.2):
    head = ball(0.15, BONE, 1, (0.85, 1, 1)).at(0, 0.17)
    jaw = box(0.15, 0.1, 0.12, BONE, 0.1, bottom=False).at(0, 0.0, 0.07)
    return moved([head, jaw], x, y, z, (0, turn, 0))


def corner(name, out, detail):
    """Trim at the cell's corner of high x and high z."""
    place = 3.98 if out else 4.12
    parts = [box(0.46, HIGH, 0.46, STONE, bottom=False).at(place, 0, place)]
    if detail == 1:
        parts += [box(0.6, 0.42, 0.6, STONE, 0.06, bottom=False).at(place, 0, place), box(0.6, 0.3, 0.6, STONE, bottom=False).at(place, HIGH - 0.28, place)]
    return Piece(name, parts)


def web(seed):
    chance = random.Random(seed)
    parts, spokes = [], [i / 7 * math.pi / 2 for i in range(8)]
    for i, a in enumerate(spokes):
        long = 1.25 if i in (0, 7) else chance.uniform(0.85, 1.05)
        parts.append(tube([(-0.5, 0, 0), (-0.5 + math.cos(a) * long, math.sin(a) * long, 0)], 0.013, SILK, 3))
    for ring_ in range(1, 9):
        reach = 0.105 * ring_
        for a, b in zip(spokes, spokes[1:]):
            if chance.random() < 0.12:
                continue
            m = (a + b) / 2
            parts.append(tube([(-0.5 + math.cos(a) * reach, math.sin(a) * reach, 0), (-0.5 + math.cos(m) * reach * 0.93, math.sin(m) * reach * 0.93, 0), (-0.5 + math.cos(b) * reach, math.sin(b) * reach, 0)], 0.011, SILK, 3))
    return parts, 1.0, 1.0


def webs(frame):
    u0, v0, u1, v1 = frame
    def sheet(corners, name):
        uv = [[(u0, v0), (u1, v0), (u1, v1), (u0, v1)]]
        return Part(corners, [(0, 1, 2, 3)], SILK, uv, crease=180)
    up = sheet([(0.06, 1.9, 0.06), (1.5, 2.1, 0.4), (1.2, 3.4, 1.2), (0.06, 3.45, 0.06)], "a")
    up2 = sheet([(0.06, 3.4, 0.06), (0.4, 2.1, 1.5), (1.3, 3.45, 1.3), (1.6, 3.4, 0.06)], "b")
    low = sheet([(1.3, 0.02, 0.1), (2.9, 0.06, 0.1), (2.8, 0.5, 0.9), (1.3, 1.3, 0.06)], "c")
    return [Piece("teia_canto", [up, up2], material="criptas_teia"), Piece("teia_chao", [low], material="criptas_teia")]


def bones(detail):
    chance = random.Random(5)
    parts = [*skull(1.8, 0, 2.1, 0.5), *(skull(2.4, 0, 1.75, -1.1) if detail == 1 else [])]
    for i in range(5 if detail == 1 else 4):
        x, z, turn = 2 + chance.uniform(-0.6, 0.6), 2 + chance.uniform(-0.5, 0.5), chance.uniform(0, 3)
        s, c = math.sin(turn) * 0.26, math.cos(turn) * 0.26
        parts.append(tube([(x - s, 0.05, z - c), (x, 0.06, z), (x + s, 0.05, z + c)], [0.06, 0.03, 0.055], BONE, 3, (True, True)))
    if detail == 1:
        parts += [tube([(1.5, 0.03, 2.4 + 0.11 * i), (1.62, 0.2, 2.42 + 0.11 * i), (1.85, 0.17, 2.44 + 0.11 * i)], [0.025, 0.022, 0.01], BONE, 3) for i in range(1)]
    return Piece("ossos", parts, foot=0.3)


def pillar(detail):
    sides = fewer(8, detail, 6)
    body = lathe([(0.62, 0.5), (0.56, 3.3)], COLUMN, sides, crease=30)
    rims = [box(1.5, 0.34, 1.5, STONE, bottom=False), lathe([(0.82, 0.3), (0.62, 0.56)], STONE, sides), lathe([(0.56, 3.25), (0.84, 3.6)], STONE, sides), box(1.6, 0.42, 1.6, STONE).at(0, 3.58)]
    return Piece("pilar", moved([body, *rims], 2, 0, 2))


def coffin(detail):
    """Long in x; a knight lies on the lid."""
    parts = [
        box(2.3, 0.16, 1.05, STONE, bottom=False),
        box(2.1, 0.62, 0.84, WALL, bottom=False, top=False).at(0, 0.14),
        box(2.26, 0.16, 1.0, STONE, 0.05).at(0, 0.76),
    ]
    if detail == 1:
        parts += [ball(0.14, STONE, 1).at(-0.74, 1.0), box(0.34, 0.1, 0.34, STONE, 0.2, bottom=False).at(-0.76, 0.9)]
        parts += [box(0.55, 0.2, 0.44, STONE, 0.25, bottom=False).at(-0.32, 0.9), box(0.9, 0.15, 0.32, STONE, 0.3, bottom=False).at(0.4, 0.9), beam((-0.45, 1.1, 0), (0.7, 1.04, 0), 0.07, 0.05, STONE), beam((-0.26, 1.1, -0.15), (-0.26, 1.1, 0.15), 0.05, 0.05, STONE)]
        parts += [box(0.22, 0.5, 0.1, STONE, bottom=False).at(x, 0.15, z) for x in (-0.7, 0, 0.7) for z in (0.42, -0.42)]
    return Piece("sarcofago", moved(parts, 2, 0, 2))


def door(detail):
    """Fills a passage along z; the leaf hangs on its hinge."""
    frame = [box(0.5, 3.0, 0.6, STONE, bottom=False).at(x, 0, 2) for x in (0.4, 3.6)]
    frame += [box(3.7, 0.5, 0.66, STONE).at(2, 2.98, 2)]
    if detail == 1:
        frame += [box(0.62, 0.35, 0.74, STONE, 0.05, bottom=False).at(x, 0, 2) for x in (0.4, 3.6)]
    leaf = [box(2.66, 2.9, 0.14, OAK).at(1.35, 0.04)]
    for y in (0.5, 1.5, 2.5) if detail == 1 else (0.6, 2.3):
        leaf += [box(2.5, 0.15, 0.2, IRON).at(1.28, y)]
    if detail == 1:
        leaf += [lathe([(0.13, -0.02), (0.13, 0.02)], IRON, 6, caps=(True, True)).at(2.35, 1.25, 0.13, (math.pi / 2, 0, 0))]
    return Piece("porta", frame, children=[Piece("porta_folha", leaf, at=(0.65, 0, 2), foot=0.6)])


def grate(detail):
    frame = [box(0.4, 3.1, 0.5, STONE, bottom=False).at(x, 0, 2) for x in (0.25, 3.75)] + [box(3.9, 0.42, 0.56, STONE).at(2, 3.05, 2)]
    bars = []
    count = 8 if detail == 1 else 5
    for i in range(count):
        x = -1.5 + 3.0 * i / (count - 1)
        bars.append(lathe([(0, 0.02), (0.055, 0.2), (0.05, 3.0)], IRON, 4).at(x))
    bars += [box(3.1, 0.1, 0.09, IRON).at(0, y) for y in ((0.7, 1.6, 2.5) if detail == 1 else (1.0, 2.3))]
    return Piece("grade", frame, children=[Piece("grade_ferro", bars, at=(2, 0, 2), foot=0.3)])


def pressure():
    """A pale slab in a rusty frame, cut with a ring that nobody needs for walking: who looks, sees it."""

    def top(u, v):
        x, z = u * 0.8, v * 0.8
        away = np.hypot(x, z)
        edge = 0.8 - np.maximum(np.abs(x), np.abs(z))
        cut = eased(0.045 - np.abs(away - 0.44), 0, 0.02) + eased(0.03 - np.abs(away - 0.2), 0, 0.02)
        return x, 0.07 - 0.03 * cut - 0.05 * eased(0.04 - edge, 0, 0.04) - 0.018 * eased(0.02 - np.abs(edge - 0.12), 0, 0.012), -z

    fine = sheet(1.6, 1.6, CARVED, top, 90, 90)
    x, _, z = fine.verts.T
    away, edge = np.hypot(x, z), 0.8 - np.maximum(np.abs(x), np.abs(z))
    colour = blend(np.tile(linear("#8b8a86"), (len(x), 1)), linear("#b3b0a8"), eased(dents(fine.verts, 1.8), -0.3, 0.3))
    colour = blend(colour, linear("#3a2a26"), 0.9 * np.maximum(eased(0.045 - np.abs(away - 0.44), 0, 0.02), eased(0.03 - np.abs(away - 0.2), 0, 0.02)))
    colour = blend(colour, blend(np.tile(linear("#5a3a28"), (len(x), 1)), linear("#7d5334"), eased(dents(fine.verts, 5), -0.2, 0.4)), eased(0.12 - edge, 0, 0.01))
    low = sheet(1.6, 1.6, CARVED, lambda u, v: (u * 0.8, 0.07 + 0 * u, -v * 0.8), 1, 1)
    side = box(1.6, 0.07, 1.6, STONE, bottom=False, top=False)
    return Piece("placa_pressao", [], children=[Piece("placa_laje", [worn(low, fine, colour, 0.85), side], at=(2, 0, 2), foot=0.0)], foot=0.0)


def lens(sides):
    """A round blade that swells toward its middle: who looks at its edge from above still sees steel."""
    line = np.array([(0.02, -0.2), (0.34, -0.19), (0.8, -0.12), (1.1, 0), (0.8, 0.12), (0.34, 0.19), (0.02, 0.2)])
    steps = np.linspace(0, 1, len(line))

    def shape(a, t):
        return np.interp(t, steps, line[:, 1]), np.cos(a) * np.interp(t, steps, line[:, 0]), np.sin(a) * np.interp(t, steps, line[:, 0])

    low = wrapped(shape, CARVED, np.arange(sides) / sides * math.tau, steps[[0, 2, 3, 4, 6]])
    fine = wrapped(shape, CARVED, np.arange(120) / 120 * math.tau, np.linspace(0, 1, 90))
    out = np.hypot(fine.verts[:, 1], fine.verts[:, 2])
    colour = blend(np.tile(linear("#5d636d"), (len(out), 1)), linear("#767d87"), eased(dents(fine.verts, 3), -0.3, 0.3))
    colour = blend(colour, linear("#ffffff"), eased(out, 0.86, 0.9))
    worn(low, fine, blend(colour, linear("#7a2018"), 0.6 * eased(dents(fine.verts, 2.2), 0.2, 0.5) * eased(1.02 - out, 0, 0.1)), 0.4)
    return low


def pendulum(detail):
    """It hangs out of the dark: nothing lies between it and whoever looks from above."""
    parts = [lens(14 if detail == 1 else 9).at(0, -2.5, 0), lathe([(0.09, -2.3), (0.05, 0.05)], IRON, 4)]
    return Piece("pendulo", [], children=[Piece("pendulo_lamina", parts, at=(2, 3.6, 2), foot=0.0)])


def torch(detail):
    sides = fewer(6, detail, 4)
    parts = [
        box(0.2, 0.34, 0.05, IRON).at(0, -0.17, 0.02),
        tube([(0, -0.06, 0.03), (0, -0.1, 0.2), (0, 0.0, 0.29)], 0.025, IRON, 3),
        tube([(0, -0.28, 0.24), (0, 0.2, 0.31)], [0.03, 0.045], PITCH, sides, (True, False)),
        lathe([(0.05, 0.12), (0.085, 0.2), (0.08, 0.32)], IRON, sides, caps=(False, True)).at(0, 0, 0.3),
    ]
    return Piece("tocha", parts, {"chama": (0, 0.4, 0.3)}, foot=0.0)


def make(folder, detail):
    picture, frames = cutouts(folder, "teias", [web(3)], (256, 256) if detail == 1 else (128, 128))
    silk = {"criptas_teia": {"colour": picture, "cutout": True, "rough": 1.0}}
    pieces = [
        floor("piso_a", 0, detail),
        floor("piso_b", 4, detail),
        block(),
        Piece("parede_reta", course(0, 4, detail)),
        Piece("parede_nicho", course(0, 4, detail, True)),
        corner("canto_externo", True, detail),
        corner("canto_interno", False, detail),
        *webs(frames[0]),
        bones(detail),
        pillar(detail),
        coffin(detail),
        door(detail),
        grate(detail),
        pressure(),
        pendulum(detail),
        torch(detail),
    ]
    density = lambda part: 0.35 if part.finish is BODY else 0.6 if part.finish in (IRON, BONE, PITCH) else 1.0
    write_model(folder, pieces, "criptas", 1536 if detail == 1 else 512, density=density, extra=silk)
