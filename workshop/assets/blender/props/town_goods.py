"""A barrel, a crate and a tree stump: each has a picture of its own, since each is a file of its own."""

import math
import os
import random

import numpy as np

from finishes import Finish, linear
from kits.wrapped import TIMBER, dents, worn, wrapped
from shapes import blend, box, eased, lathe, roughened
from workshop import Piece, write_model

HOOP = Finish("iron", "#3a393e", "#55545b", "#74737b", rough=0.5, metal=0.75, relief=0.4, edge=0.8, scale=2)
BOARDS = Finish("planks", "#4b3421", "#66482e", "#7d5c3b", rough=0.85, relief=1.0, scale=1.3)
BATTEN = Finish("wood", "#5c4229", "#765638", "#8f6c48", rough=0.85, relief=0.8, scale=1.4)
BARK = Finish("wood", "#3d3122", "#58472f", "#746040", rough=0.95, relief=2.0)
CUT = Finish("plain", "#8a6a3e", "#b08a54", "#c9a56c", rough=0.9)


STAVE_COUNT = 15
# Radius and height, from the foot over the rim to the middle of the lid.
BARREL = np.array([(0.315, 0), (0.385, 0.24), (0.41, 0.46), (0.385, 0.7), (0.325, 0.95), (0.285, 0.95), (0.275, 0.885), (0, 0.895)])


def barrel():
    """
    A stout barrel. From above one sees its pale rim, the boards of its sunken lid, and the upper hoop that catches the
    light.
    """
    far = np.append(0, np.cumsum(np.linalg.norm(np.diff(BARREL, axis=0), axis=1)))
    far /= far[-1]
    rim, lid = far[4], far[6]

    def shape(a, t, fine=False):
        out, y = np.interp(t, far, BARREL[:, 0]), np.interp(t, far, BARREL[:, 1])
        out = np.where(t < rim, 0.32 + 0.09 * np.sin(math.pi * y / 0.95), out)
        if fine:
            stave = a / math.tau * STAVE_COUNT
            seam = 1 - eased(np.abs(stave % 1 - 0.5), 0.4, 0.5)
            which = np.floor(stave)
            body = t <= far[5] + 1e-6
            out = out + body * (0.012 * seam - 0.012 + 0.006 * np.sin(which * 2.7))
            # No two staves are equally long.
            y = y + 0.012 * np.sin(which * 4.1) * (t > rim - 0.02) * (t < far[5] + 0.01)
            boards = np.sin(a) * out / 0.13
            y = y - 0.014 * eased(np.abs(boards % 1 - 0.5), 0.42, 0.5) * (t >= lid)
        return np.sin(a) * out, y, np.cos(a) * out

    low = wrapped(shape, TIMBER, np.arange(12) / 12 * math.tau, far, closed=True)
    steps = np.unique(np.concatenate([np.linspace(0, 1, 110), far]))
    fine = wrapped(lambda a, t: shape(a, t, True), TIMBER, np.arange(STAVE_COUNT * 12) / (STAVE_COUNT * 12) * math.tau, steps, closed=True)
    a, t, (x, y, z) = fine.angles, fine.steps, fine.verts.T
    stave = a / math.tau * STAVE_COUNT
    oak = np.array([linear(c) for c in ("#664430", "#7a5337", "#6e4932", "#855c3c", "#5b3d2b")])
    grain = dents(fine.verts, 14, (1, 0.1, 1))
    colour = oak[(np.floor(stave) * 7 % 5).astype(int)] * (1 + 0.16 * grain)[:, None]
    colour = colour * (1 - 0.6 * eased(np.abs(stave % 1 - 0.5), 0.42, 0.5))[:, None]
    colour = colour * (0.72 + 0.28 * eased(y, 0.02, 0.35))[:, None]
    # The rim is worn pale by hands and ropes; the lid lies in its shade.
    colour = blend(colour, linear("#b08a5c"), 0.85 * eased(t, rim - 0.035, rim) * (t <= far[5] + 1e-6))
    board = x / 0.13
    planks = np.array([linear(c) for c in ("#8f6a44", "#80603d", "#9a744b")])[(np.floor(board) % 3).astype(int)]
    planks = planks * (1 + 0.15 * dents(fine.verts, 14, (1, 1, 0.1)))[:, None] * (1 - 0.6 * eased(np.abs(board % 1 - 0.5), 0.43, 0.5))[:, None]
    planks = planks * (1 - 0.5 * eased(np.hypot(x, z), 0.2, 0.28))[:, None]
    colour = np.where((t > far[5] + 1e-6)[:, None], planks, colour)
    # The bung, and what ran over.
    away = np.hypot(x - 0.07, z - 0.12)
    colour = blend(colour, linear("#3a1418"), 0.6 * eased(0.11 - away, 0, 0.05) * (t >= lid))
    colour = blend(colour, linear("#b5915f"), (away < 0.042) * (t >= lid) * 1.0)
    parts = [worn(low, fine, colour, 0.78)]
    reach = lambda y: float(np.interp(y, BARREL[:5, 1], BARREL[:5, 0])) + 0.014
    for foot, head in ((0.13, 0.22), (0.72, 0.81)):
        parts.append(lathe([(reach(foot), foot), (reach(head), head)], HOOP, 12, phase=0, crease=60))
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
    for piece in (barrel(), crate(1), stump(detail)):
        write_model(os.path.join(folder, piece.name), [piece], piece.name, size)
