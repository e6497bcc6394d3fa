"""
The ash heath's rocks, charred trees, vents and heather. Other regions recolour all of it, so it is made in middle grey,
with embers in the cracks as the only light.
"""

import math
import random

import numpy as np

from finishes import Finish
from kits.common import blades, boulder, branching, fewer, tuft
from shapes import lathe, leaf_of, roughened, tube
from studio import cutouts
from workshop import Piece, write_model

EMBER = "#ff5a14"
BASALT = Finish("stone", "#3f3c3a", "#5b5652", "#78726c", rough=0.92, edge=0.65, relief=1.3, scale=0.7, cracked=EMBER)
CHAR = Finish("wood", "#26211f", "#3a3330", "#554b45", rough=0.95, relief=1.6, edge=0.5)
HEATHER = Finish("plain", "#a08650", "#c9ac70", "#e6cd92", rough=0.95, edge=0)
BLOOM = Finish("plain", "#c07a90", "#dc9aa8", "#f0bcc0", rough=0.95, edge=0)


def charred(name, seed, detail, **more):
    chance = random.Random(seed)
    parts, tips = branching(chance, more.pop("height"), 0.34, CHAR, fewer(7, detail, 4), fewer(6, detail, 3), rise=1.05, roots=fewer(4, detail, 2), first=0.3, stout=0.62, forks=True, ends=0.03, taper=0.5, **more)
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
        charred("arvore_carbonizada_a", 2, detail, height=5.2, reach=2.0),
        charred("arvore_carbonizada_b", 5, detail, height=4.6, bow=0.5, reach=2.0),
        charred("arvore_carbonizada_c", 9, detail, height=6.0, bow=0.15, reach=1.4),
        vent(detail),
        heather("urze_a", 6 if detail == 1 else 3),
        heather("urze_b", 5 if detail == 1 else 3),
    ]
    write_model(folder, pieces, "cinzaterra", 1024 if detail == 1 else 512, ("colour", "relief", "surface", "glow"), extra=leaves)
