"""The swamp's drowned trees with hanging moss, its logs, mossy stones, reeds and water lilies."""

import math
import random

import numpy as np

from finishes import Finish, linear
from kits.common import blades, boulder, branching, cards, fewer, tuft
from kits.wrapped import TIMBER, dents, worn, wrapped
from shapes import Part, ball, blend, eased, lathe, leaf_of, roughened, sheet, tube
from studio import cutouts
from workshop import Piece, write_model

BARK = Finish("wood", "#3d382c", "#585141", "#736b54", rough=0.95, relief=1.8, edge=0.35)
MOSSY = Finish("wood", "#3f4428", "#57562f", "#7b7a42", rough=0.95, relief=1.5)
STONE = Finish("mossy", "#4a4b42", "#63645a", "#807f73", rough=0.95, relief=1.3, edge=0.6)
LEAF = Finish("plain", "#2c361c", "#414f26", "#5d6a36", rough=1.0, edge=0)
MOSS = Finish("plain", "#4c5438", "#666d4a", "#858a64", rough=1.0, edge=0)
REED = Finish("plain", "#6f7a3c", "#8f9650", "#b0ac6a", rough=1.0, edge=0)
CATTAIL = Finish("plain", "#8a5a34", "#a87044", "#c88c58", rough=1.0, edge=0)
LILY = Finish("plain", "#2f5a2a", "#467a38", "#6a9a4c", rough=0.7, edge=0)


def hanging(seed):
    """A bough from above: leaves at its root, strands of moss toward the tip."""
    chance = random.Random(seed)
    parts = [tube([(0, 0, 0), (0.05, 0.5, 0), (-0.03, 0.95, 0)], [0.028, 0.018, 0.006], BARK, 4)]
    for i in range(170):
        y = chance.uniform(0.04, 0.92)
        reach = (0.42 * math.sin(math.pi * min(1, y * 0.9 + 0.1)) + 0.08) * chance.uniform(0.2, 1)
        side = 1 if i % 2 else -1
        leaf = ball(0.029, LEAF if chance.random() < 0.72 else MOSS, 1, (0.55, 1.25, 0.25), tone=chance.uniform(0.65, 1.2))
        parts.append(leaf.at(side * reach, y, chance.uniform(0, 0.12), (0, 0, -side * chance.uniform(0.3, 1.3))))
    for i in range(30):
        x, y = chance.uniform(-0.38, 0.38), chance.uniform(0.45, 0.72)
        parts.append(tube([(x, y, 0.13), (x * 1.04, y + 0.14, 0.13), (x * 1.0, min(0.99, y + chance.uniform(0.2, 0.36)), 0.13)], [0.009, 0.007, 0.001], MOSS, 3, tone=chance.uniform(0.8, 1.15)))
    return parts, 1.0, 1.0


def reeds(seed):
    chance = random.Random(seed)
    parts = blades(chance, 26, 1.0, 0.9, REED, 0.014, 0.28, 3)
    for stalk in parts[::6]:
        x, y, z = stalk.verts[-1]
        parts.append(lathe([(0, -0.09), (0.022, -0.08), (0.022, 0.04), (0, 0.06)], CATTAIL, 6).at(x * 0.97, min(0.93, y - 0.03), z + 0.05))
    return parts, 0.9, 1.0


def pad(seed):
    """Lily leaves with a slit, and one flower."""
    chance = random.Random(seed)
    parts = []
    for x, y, r, turn in ((0.0, 0.34, 0.33, 0.5), (0.26, 0.76, 0.2, 2.5), (-0.3, 0.8, 0.17, 4.0)):
        rim = [(x + r * math.sin(a + turn), y + r * math.cos(a + turn), 0.0) for a in np.linspace(0.14, math.tau - 0.14, 22)]
        parts.append(Part([(x, y, 0), *rim], [(0, i + 2, i + 1) for i in range(len(rim) - 1)], LILY, tone=chance.uniform(0.85, 1.15)))
    if seed % 2:
        parts += [ball(0.07, Finish("plain", "#c8a0b0", "#e6cdd2", "#f6ecea", edge=0), 1, (0.5, 1.2, 0.5)).at(0.05 + 0.07 * math.sin(i), 0.4 + 0.07 * math.cos(i), 0.05, (0, 0, -i)) for i in np.arange(7) * 0.9]
    return parts, 1.0, 1.0


def tree(name, seed, detail, frames, height, radius, reach, spread):
    chance = random.Random(seed)
    parts, tips = branching(chance, height, radius, BARK, fewer(6, detail, 4), fewer(5, detail, 4), reach=reach, rise=0.22, roots=fewer(4, detail, 3), first=0.66, bow=0.35)
    places = []
    crown = fewer(17, detail, 9)
    for i in range(crown):
        end, out, long = tips[i % len(tips)]
        ring_ = i // len(tips)
        turn = chance.uniform(-0.9, 0.9)
        way = np.array([out[0] * math.cos(turn) - out[2] * math.sin(turn), 0, out[0] * math.sin(turn) + out[2] * math.cos(turn)])
        start = end - out * long * (0.75 - 0.28 * ring_) + np.array((0, 0.25 * ring_ - 0.05, 0))
        far = spread * chance.uniform(0.85, 1.15)
        places.append((start, start + way * far - np.array((0, far * (0.42 + 0.12 * ring_), 0)), far * 0.42, 1.35 if detail == 1 else 1.9))
    copa = Piece("copa", cards(chance, places, spread * 0.8, frames[:2], LEAF), material="pantano_folhas", soft=True)
    return Piece(name, parts, children=[copa])


def log(detail):
    trunk = tube([(-1.5, 0.4, 0.06), (-0.5, 0.42, -0.04), (0.6, 0.4, 0.05), (1.5, 0.34, -0.05)], [0.46, 0.42, 0.38, 0.34], MOSSY, fewer(9, detail, 6), (True, True), crease=70)
    parts = [roughened(trunk, 0.05, 1.8, 3, (0.4, 1, 1))]
    stub = lambda x, way: tube([(x, 0.5, 0), (x + way * 0.2, 0.95, 0.25)], [0.13, 0.08], MOSSY, 4, (False, True))
    return Piece("tronco_caido", [*parts, *([stub(-0.4, 1), stub(0.7, -1)] if detail == 1 else [])])


# Bark, its furrows, moss, the splintered rim, and what has rotted within.
STUMP = tuple(linear(colour) for colour in ("#7d735c", "#4a4334", "#70753c", "#b3a27c", "#332b1f"))
# From the ground over the rim into the hollow: how far out it runs, and how high.
STUMP_LINE = np.array([(0.0, 0.76, -0.12), (0.25, 0.54, 0.12), (0.62, 0.47, 0.55), (0.72, 0.36, 0.52), (1.0, 0.0, 0.26)])


def stump(detail):
    """A tree that broke long ago: roots that grip the mud, a ragged rim, and a hollow."""

    def shape(a, t, fine=False):
        out, y = (np.interp(t, STUMP_LINE[:, 0], STUMP_LINE[:, k]) for k in (1, 2))
        low, rim = eased(0.3 - t, 0, 0.3), eased(t, 0.3, 0.62) * eased(1 - t, 0, 0.3)
        out = out * (1 + 0.2 * low * np.sin(4 * a + 0.6)) * (1 + 0.06 * np.sin(2 * a + 2))
        y = y + rim * (0.08 * np.sin(a + 1) + 0.05 * np.sin(4 * a))
        if fine:
            spots = np.stack([np.sin(a), 2 * t, np.cos(a)], axis=1)
            out = out + 0.035 * dents(spots, 5, (1, 0.2, 1)) * eased(1 - t, 0.3, 0.4)
            y = y + rim * 0.07 * dents(spots, 7, (1, 0, 1))
        return np.sin(a) * out, y, np.cos(a) * out

    around = np.arange(fewer(8, detail, 6)) / fewer(8, detail, 6) * math.tau
    low = wrapped(shape, TIMBER, around, STUMP_LINE[:, 0], closed=True)
    fine = wrapped(lambda a, t: shape(a, t, True), TIMBER, np.arange(120) / 120 * math.tau, np.linspace(0, 1, 90), closed=True)
    t, spots = fine.steps, np.stack([np.sin(fine.angles), 2 * fine.steps, np.cos(fine.angles)], axis=1)
    bark, furrow, moss, rim, rotten = STUMP
    colour = blend(np.tile(furrow, (len(t), 1)), bark, eased(dents(spots, 5, (1, 0.2, 1)), -0.35, 0.2))
    colour = blend(colour, moss, 0.8 * eased(dents(spots, 1.6) + 0.25 * np.sin(fine.angles + 1), 0.0, 0.3))
    colour = blend(colour, rim, eased(t, 0.56, 0.62))
    colour = blend(colour, rotten, eased(t, 0.68, 0.85))
    return Piece("toco", [worn(low, fine, colour, 0.95)])


def make(folder, detail):
    picture, frames = cutouts(folder, "folhas", [hanging(2), hanging(7), reeds(4), reeds(9), pad(3), pad(6)], (256, 256) if detail == 1 else (128, 128))
    leaves = {"pantano_folhas": {"colour": picture, "cutout": True, "rough": 1.0}}
    chance = random.Random(2)
    less = 1 if detail == 1 else 0.55
    green = {"material": "pantano_folhas", "soft": True}

    def lilies(name, frame):
        u0, v0, u1, v1 = frame
        half = 0.52
        flat = Part([(-half, 0.02, half), (half, 0.02, half), (half, 0.02, -half), (-half, 0.02, -half)], [(0, 1, 2, 3)], LILY, [[(u0, v0), (u1, v0), (u1, v1), (u0, v1)]])
        return Piece(name, [flat], material="pantano_folhas")

    pieces = [
        tree("arvore_pantano_a", 3, detail, frames, 7.6, 0.42, 2.0, 2.3),
        tree("arvore_pantano_b", 8, detail, frames, 8.8, 0.44, 1.7, 2.1),
        tree("arvore_pantano_c", 13, detail, frames, 6.3, 0.34, 2.1, 2.2),
        log(detail),
        stump(detail),
        Piece("rocha_musgo_a", [boulder(41, 0.75, 0.8, STONE, int(60 * less), roughness=1.6, cracks=1.5)]),
        Piece("rocha_musgo_b", [boulder(52, 1.0, 1.2, STONE, int(100 * less), roughness=1.6, cracks=1.5)]),
        Piece("junco_a", tuft(chance, 6 if detail == 1 else 3, 1.0, 1.3, frames[2:4], REED, 0.35, 0.08), **green),
        Piece("junco_b", tuft(chance, 5 if detail == 1 else 3, 0.9, 1.1, frames[2:4], REED, 0.35, 0.08), **green),
        lilies("nenufar_a", frames[4]),
        lilies("nenufar_b", frames[5]),
    ]
    write_model(folder, pieces, "pantano", 1024 if detail == 1 else 512, extra=leaves)
