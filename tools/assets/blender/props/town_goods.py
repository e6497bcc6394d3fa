"""A barrel, a crate and a tree stump: each has a picture of its own, since each is a file of its own."""

import math
import os
import random

import numpy as np

from finishes import Finish
from shapes import box, lathe, roughened, tube
from workshop import Piece, write_model

STAVES = Finish("planks", "#432d1c", "#5d4029", "#745236", rough=0.8, relief=0.8, scale=1.5, edge=0.35, radius=0.356)
HEAD = Finish("planks", "#4f3722", "#6a4b30", "#80603e", rough=0.85, relief=0.8, scale=1.5)
HOOP = Finish("iron", "#3a393e", "#55545b", "#74737b", rough=0.5, metal=0.75, relief=0.4, edge=0.8, scale=2)
BOARDS = Finish("planks", "#4b3421", "#66482e", "#7d5c3b", rough=0.85, relief=1.0, scale=1.3)
BATTEN = Finish("wood", "#5c4229", "#765638", "#8f6c48", rough=0.85, relief=0.8, scale=1.4)
BARK = Finish("wood", "#3d3122", "#58472f", "#746040", rough=0.95, relief=2.0)
CUT = Finish("plain", "#8a6a3e", "#b08a54", "#c9a56c", rough=0.9)


def barrel(detail):
    sides = 12 if detail == 1 else 8
    bulge = [(0.285, 0), (0.35, 0.24), (0.372, 0.45), (0.35, 0.66), (0.285, 0.9)]
    body = lathe(bulge if detail == 1 else bulge[::2], STAVES, sides, crease=50)
    parts = [body, lathe([(0.262, 0.86), (0, 0.865)], HEAD, sides), lathe([(0.285, 0.9), (0.262, 0.895), (0.262, 0.86)], STAVES, sides)]
    reach = lambda y: float(np.interp(y, [p[1] for p in bulge], [p[0] for p in bulge])) + 0.016
    for low, high in ((0.08, 0.17), (0.73, 0.82)) if detail == 1 else ((0.73, 0.82),):
        parts.append(lathe([(reach(low), low), (reach(high), high)], HOOP, sides, crease=60))
    return Piece("wine_barrel", parts)


def crate(detail):
    half, thick = 0.35, 0.045
    parts = [box(2 * half - 0.05, 2 * half - 0.05, 2 * half - 0.05, BOARDS, bottom=False).at(0, 0.025)]
    rail = box(2 * half, 0.09, thick, BATTEN, bottom=True)
    stand = box(0.09, 2 * half, thick, BATTEN, bottom=False)
    for k in range(4 if detail == 1 else 0):
        turn = (0, k * math.pi / 2, 0)
        parts += [part.at(turn=turn) for part in (stand.at(-half + 0.045, 0, half - 0.01),)]
        parts.append(box(2 * half - 0.06, 0.085, thick, BATTEN, bottom=False).at(0.02, 2 * half - 0.088, half - 0.012).at(turn=turn))
    if detail == 1:
        parts.append(box(0.09, 0.03, 2 * half - 0.1, BATTEN, bottom=False).at(0, 2 * half - 0.03, 0))
    return Piece("wooden_crate", parts)


def stump(detail):
    sides = 12 if detail == 1 else 8
    chance = random.Random(4)
    swell = [1 + 0.13 * chance.uniform(-1, 1) for _ in range(sides)]
    body = lathe([(0.5, -0.02), (0.37, 0.14), (0.32, 0.3), (0.335, 0.5)], BARK, sides, crease=80)
    def wavy(x, y, z):
        angle = np.arctan2(x, z)
        flare = 1 + (0.16 * np.sin(angle * 5 + 0.6) + 0.06 * np.sin(angle * 3)) * np.clip(0.4 - y, 0, 0.4) * 2.2
        return x * flare, y + 0.03 * np.sin(angle * 2 + 1) * (y > 0.4), z * flare
    top = lathe([(0.335, 0.5), (0.17, 0.51), (0, 0.505)], CUT, sides)
    top.finish = Finish("rings", "#7a5c36", "#a8824e", "#caa76e", rough=0.9, relief=0.6)
    splinter = [box(0.1, 0.09, 0.035, CUT, 0.5, bottom=False).at(0.12, 0.47, -0.2, (0.1, 0.5, 0.1))] if detail == 1 else []
    return Piece("tree_stump", [roughened(body.bent(wavy), 0.035, 3.0, 3 if detail == 1 else 2, (1, 0.25, 1)), top.bent(wavy), *splinter])


def make(folder, detail):
    size = 512 if detail == 1 else 256
    # Barrels and crates without hoops and battens are lumps: the light copies save on their pictures alone.
    for piece in (barrel(1), crate(1), stump(detail)):
        write_model(os.path.join(folder, piece.name), [piece], piece.name, size)
