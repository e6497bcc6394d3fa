"""
The ash heath's rocks, charred trees, vents and heather. Other regions recolour all of it, so it is made in middle grey,
with embers in the cracks as the only light.
"""

import math
import random

import numpy as np

from finishes import Finish
from kits.common import blades, boulder, fewer, tuft
from shapes import lathe, leaf_of, roughened, tube
from studio import cutouts
from workshop import Piece, write_model

EMBER = "#ff5a14"
BASALT = Finish("stone", "#3f3c3a", "#5b5652", "#78726c", rough=0.92, edge=0.65, relief=1.3, scale=0.7, cracked=EMBER)
CHAR = Finish("wood", "#2e2521", "#483930", "#655348", rough=0.95, relief=1.6, edge=0.5)
HEATHER = Finish("plain", "#a08650", "#c9ac70", "#e6cd92", rough=0.95, edge=0)
BLOOM = Finish("plain", "#c07a90", "#dc9aa8", "#f0bcc0", rough=0.95, edge=0)


def charred(name, seed, detail, height, reach, bow=0.3):
    """A trunk that parts into long boughs. They bend out and up, and fork again toward their thin tips."""
    chance = random.Random(seed)
    turn = chance.uniform(0, math.tau)
    around = lambda angle: np.array((math.cos(angle), 0, math.sin(angle)))
    full = detail == 1
    lean = around(turn) * bow
    crown = height * 0.48
    # The foot reaches deep enough for a slope, and the top ends in a point among the boughs.
    heights = (-0.6, 0.35, crown * 0.6, crown * 1.05) if full else (-0.6, crown * 0.5, crown * 1.05)
    trunk = [lean * (y / crown) ** 2 + (0, y, 0) for y in heights]
    parts = [tube(trunk, [0.5, 0.34, 0.29, 0.07] if full else [0.48, 0.3, 0.07], CHAR, 5 if full else 4, (False, True), crease=180)]

    def arm(start, angle, long, rise, thick, curl, steps, sides):
        """Runs level at first, then ever steeper, and winds from side to side. Only its last piece is a thin twig."""
        line = [start]
        for i in range(steps):
            t = (i + 0.5) / steps
            way = around(angle + curl * math.sin(4.2 * t)) * (1.25 - 0.5 * t) * long + np.array((0, rise * (0.45 + 1.1 * t), 0))
            line.append(line[-1] + way / steps)
        # The foot is narrow, so that it hides in the wood it grows from.
        radii = [0.65 * thick, *(thick * (1 - i / steps) ** 0.6 for i in range(1, steps + 1))]
        parts.append(tube(line, radii, CHAR, sides, crease=180))
        return line

    for i in range(4):
        angle = turn + i * math.tau / 4 + chance.uniform(-0.35, 0.35)
        # One bough after the other leaves the trunk; the last one carries on its line.
        share = (0.74, 0.86, 0.92, 0.94)[i]
        start = lean * share**2 + (0, crown * share, 0)
        long = reach * chance.uniform(0.85, 1.1) * (1, 0.95, 0.85, 0.6)[i]
        rise = (height - start[1]) * (0.62, 0.72, 0.85, 1)[i]
        curl = chance.choice((-1, 1)) * chance.uniform(0.5, 0.8)
        line = arm(start, angle, long, rise, 0.23 - 0.01 * i, curl, 4 if full else 3, 4 if full else 3)
        for k, side, size in ((2, -1, 1), (3, 1, 0.7)) if full else ((1, -1, 1),):
            away = angle + side * math.copysign(chance.uniform(0.6, 0.9), curl)
            arm(line[k], away, long * 0.56 * size, rise * 0.5 * size, 0.13 * size, side * curl * 0.6, 2, 3)
    for i in range(3 if full else 2):
        out = around(turn + i * math.tau / 3 + 0.5)
        parts.append(tube([out * 0.15 + (0, 0.4, 0), out * 0.55 + (0, 0.08, 0), out * 0.95 - (0, 0.18, 0)], [0.18, 0.12, 0], CHAR, 3))
    return Piece(name, parts)


def vent(detail):
    sides = fewer(11, detail, 7)
    cone = lathe([(1.45, -0.15), (1.1, 0.25), (0.72, 0.7), (0.5, 1.0), (0.34, 0.92), (0.2, 0.55)], BASALT, sides, crease=180)
    return Piece("fumarola", [roughened(cone, 0.09, 1.6, 3)], {"fumaca": (0, 1.05, 0)})


def make(folder, detail):
    sprigs = []
    for seed in (3, 8):
        chance = random.Random(seed)
        stalks = blades(chance, 34, 0.95, 0.5, HEATHER, 0.011, 0.3, 3)
        buds = [leaf_of(chance, part, BLOOM) for part in stalks[::2]]
        sprigs.append(([*stalks, *buds], 1.0, 1.0))
    picture, frames = cutouts(folder, "folhas", sprigs, (256, 256) if detail == 1 else (128, 128))
    leaves = {"cinzaterra_folhas": {"colour": picture, "cutout": True, "rough": 1.0}}
    chance = random.Random(1)
    heather = lambda name, count: Piece(name, tuft(chance, count, 0.75, 0.62, frames, HEATHER), material="cinzaterra_folhas", soft=True)
    less = 1 if detail == 1 else 0.55
    pieces = [
        Piece("rocha_basalto_a", [boulder(5, 2.1, 2.5, BASALT, int(120 * less), planes=13, roughness=1.6, cracks=1.5)]),
        Piece("rocha_basalto_b", [boulder(14, 1.2, 1.5, BASALT, int(118 * less), planes=14, roughness=1.6, cracks=1.5)]),
        Piece("rocha_basalto_c", [boulder(29, 0.85, 0.85, BASALT, int(60 * less), planes=12, roughness=1.6, cracks=1.5)]),
        charred("arvore_carbonizada_a", 2, detail, height=6.0, reach=3.6),
        charred("arvore_carbonizada_b", 5, detail, height=5.5, reach=3.8, bow=0.6),
        charred("arvore_carbonizada_c", 9, detail, height=7.0, reach=3.4, bow=0.2),
        vent(detail),
        heather("urze_a", 6 if detail == 1 else 3),
        heather("urze_b", 5 if detail == 1 else 3),
    ]
    write_model(folder, pieces, "cinzaterra", 1024 if detail == 1 else 512, ("colour", "relief", "surface", "glow"), extra=leaves)
