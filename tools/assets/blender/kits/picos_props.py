"""The ice peaks: firs under snow, rocks with white shoulders, drifts, and ice that glows from within."""

import math
import random

import numpy as np

from finishes import Finish
from kits.common import boulder, branching, cards, fewer
from shapes import Part, ball, lathe, moved, rock, roughened, tube
from studio import cutouts
from workshop import Piece, write_model

BARK = Finish("wood", "#33291f", "#4b3d2f", "#635241", rough=0.95, relief=1.6)
NEEDLE = Finish("plain", "#1f3a30", "#2e5244", "#456b58", rough=1.0, edge=0)
SNOW = Finish("plain", "#b9c8dc", "#dde6f0", "#f4f7fa", rough=0.8, edge=0.05)
STONE = Finish("snowy", "#4f5763", "#6b7380", "#8b93a0", rough=0.9, relief=0.7, edge=0.35, scale=0.7)
ICE = Finish("stone", "#5b93c8", "#8fc4ea", "#d6f0ff", rough=0.18, glow="#1c5a86", edge=0.9, relief=0.5, scale=0.8)


def bough(seed):
    """A fir's branch from above: needles at both sides, snow along its back."""
    chance = random.Random(seed)
    parts = [tube([(0, 0, 0), (0.02, 0.5, 0), (0, 0.97, 0)], [0.02, 0.014, 0.004], BARK, 4)]
    for i in range(15):
        y = 0.05 + 0.058 * i
        reach = 0.46 * (1 - 0.82 * (y - 0.05)) * (0.55 + 0.45 * min(1, y * 5))
        for side in (-1, 1):
            tip = np.array((side * reach * chance.uniform(0.85, 1.1), y + reach * 0.55, 0))
            root = np.array((0, y, 0.0))
            parts.append(tube([root, tip], [0.012, 0.003], BARK, 3))
            for k in range(11):
                t = (k + 0.6) / 11.5
                spot = root + (tip - root) * t
                for way in (-1, 1):
                    end = spot + np.array((side * 0.035 + way * 0.02 * side, 0.03 + way * 0.045, 0.01))
                    parts.append(tube([spot, end], [0.012, 0.003], NEEDLE, 3, tone=chance.uniform(0.7, 1.25)))
            if chance.random() < 0.5:
                spot = root + (tip - root) * chance.uniform(0.2, 0.6)
                parts.append(ball(chance.uniform(0.02, 0.036), SNOW, 2, (1.5, 0.7, 0.3)).at(*spot[:2], 0.05, (0, 0, side * 0.5)))
    parts += [ball(0.034 + 0.02 * math.sin(y * 9), SNOW, 2, (0.85, 1.7, 0.3)).at(chance.uniform(-0.02, 0.02), y, 0.06) for y in np.linspace(0.08, 0.8, 9)]
    return parts, 1.0, 1.0


def fir(name, seed, detail, frames, height, wide):
    chance = random.Random(seed)
    trunk = tube([(0, -0.25, 0), (0.03, 0.5, 0), (0.06, height * 0.55, 0.05), (0, height * 0.96, 0)], [0.36, 0.25, 0.14, 0.02], BARK, fewer(6, detail, 4))
    places = []
    tiers = 7 if detail == 1 else 5
    for k in range(tiers):
        t = k / (tiers - 1)
        y = height * (0.2 + 0.72 * t)
        reach = wide * (1 - 0.8 * t) * chance.uniform(0.94, 1.06)
        count = (10, 9, 8, 7, 6, 5, 4)[k] if detail == 1 else (7, 6, 5, 4, 3)[k]
        for i in range(count):
            angle = math.tau * (i + 0.5 * (k % 2)) / count + chance.uniform(-0.12, 0.12)
            out = np.array((math.cos(angle), 0, math.sin(angle)))
            places.append(((0, y, 0), out * reach + np.array((0, y - reach * 0.42, 0)), reach * 0.2, (0.75 + 0.75 * (1 - t)) * (1 if detail == 1 else 1.35)))
    crown = cards(chance, places, wide * 0.62, frames, NEEDLE)
    # The top is a small tent of boughs, or one would look into a hollow tree.
    copa = Piece("copa", crown, material="picos_folhas", soft=True)
    return Piece(name, [trunk], children=[copa])


def mound(detail):
    body = lathe([(0.85, -0.06), (0.66, 0.12), (0.36, 0.27), (0, 0.33)], SNOW, fewer(8, detail, 6), crease=180)
    return Piece("monte_neve", [body.bent(lambda x, y, z: (x * (1 + 0.12 * np.sin(2 * np.arctan2(x, z))), y, z * 0.86))], foot=0.2)


def crystal(radius, tall, sides):
    high = radius * tall
    return lathe([(radius, -0.1), (radius * 0.85, high * 0.7), (0, high)], ICE, sides, crease=5, phase=0.3)


def crystals(detail):
    sides = fewer(5, detail, 4)
    rocks = [boulder(61, 0.85, 0.5, STONE, int(70 * (1 if detail == 1 else 0.6)), detail=5)]
    places = ((0, 0.2, 0, 0.26, 5.0, 0.05, 0), (0.34, 0.15, 0.12, 0.19, 4.3, -0.5, 1.2), (-0.32, 0.15, 0.1, 0.2, 4.4, 0.5, 0.4), (0.05, 0.15, 0.4, 0.16, 3.6, 0.6, 1.5), (-0.08, 0.2, -0.38, 0.17, 4.2, -0.5, 1.7))
    shards = []
    for x, y, z, radius, tall, lean, turn in places if detail == 1 else places[:4]:
        way = (lean * math.sin(turn), 0, -lean * math.cos(turn))
        shards.append(crystal(radius, tall, sides).at(x, y + 0.1, z, way, 1))
    return Piece("cristais_gelo", rocks, children=[Piece("cristais", shards, foot=0.0, material="picos_cristal")])


def stalagmites(detail):
    sides = fewer(6, detail, 4)
    spike = lambda r, h: lathe([(r * 1.25, -0.1), (r, h * 0.14), (r * 0.5, h * 0.55), (0, h)], STONE, sides if h > 2 else min(5, sides), crease=70)
    places = ((0, 0, 0.42, 2.5), (0.6, 0.25, 0.3, 1.6), (-0.5, 0.35, 0.27, 1.3), (0.2, -0.6, 0.25, 1.15), (-0.45, -0.42, 0.2, 0.9))
    return Piece("estalagmites", [spike(r, h).at(x, 0, z, (0.06 * z, i, -0.06 * x)) for i, (x, z, r, h) in enumerate(places if detail == 1 else places[:4])])


def make(folder, detail):
    picture, frames = cutouts(folder, "folhas", [bough(4), bough(9)], (256, 256) if detail == 1 else (128, 128))
    leaves = {"picos_folhas": {"colour": picture, "cutout": True, "rough": 0.95}}
    less = 1 if detail == 1 else 0.55
    pieces = [
        fir("pinheiro_neve_a", 3, detail, frames, 7.8, 2.5),
        fir("pinheiro_neve_b", 7, detail, frames, 8.8, 2.2),
        fir("pinheiro_neve_c", 12, detail, frames, 7.0, 2.7),
        crystals(detail),
        Piece("rocha_neve_a", [boulder(71, 2.7, 2.8, STONE, int(140 * less))]),
        Piece("rocha_neve_b", [boulder(82, 0.8, 0.85, STONE, int(60 * less), detail=5)]),
        Piece("rocha_neve_c", [boulder(93, 0.55, 0.5, STONE, int(46 * less), detail=5)]),
        mound(detail),
        stalagmites(detail),
    ]
    write_model(folder, pieces, "picos", 1024 if detail == 1 else 512, ("colour", "relief", "surface", "glow"), extra=leaves, same=("picos_cristal",))
