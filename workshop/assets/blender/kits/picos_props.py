"""The ice peaks: firs under snow, rocks with white shoulders, drifts, and ice that glows from within."""

import math
import random

import numpy as np

from finishes import Finish, linear
from kits.common import cards, fewer
from kits.wrapped import dents, snowy_block, worn, wrapped
from shapes import ball, blend, eased, lathe, moved, tube
from studio import cutouts
from workshop import Piece, write_model

BARK = Finish("wood", "#33291f", "#4b3d2f", "#635241", rough=0.95, relief=1.6)
NEEDLE = Finish("plain", "#1f3a30", "#2e5244", "#456b58", rough=1.0, edge=0)
SNOW = Finish("plain", "#b9c8dc", "#dde6f0", "#f4f7fa", rough=0.8, edge=0.05)
LADEN = Finish("plain", "#7f9cc0", "#b4c6dc", "#dfe8f2", rough=0.8, edge=0.05)
STONE = Finish("snowy", "#4f5763", "#6b7380", "#8b93a0", rough=0.9, relief=0.7, edge=0.35, scale=0.7)
GEM = Finish("clay_plain", "#808080", relief=0, edge=0.1)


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
            # Snow lies thick from the back outward; only the tips of the needles look out.
            lies = math.atan2(*(tip - root)[[1, 0]])
            for t in (0.12, 0.3, 0.46):
                spot = root + (tip - root) * (t + chance.uniform(-0.05, 0.05))
                size = (0.043 - 0.03 * t) * chance.uniform(0.8, 1.15)
                parts.append(ball(size, LADEN, 2, (1.9, 0.95, 0.5)).at(*spot[:2], 0.05 - 0.03 * t, (0, 0, lies)))
    parts += [ball(0.05 * (1.15 - 0.8 * y), LADEN, 2, (1.0, 1.5, 0.5)).at(chance.uniform(-0.01, 0.01), y, 0.06) for y in np.linspace(0.06, 0.86, 13)]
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


def crystal(seed, radius, tall, sides):
    """Flat sides that run to a slanting tip: dark and deep at its root, pale along its edges."""
    facet = math.pi / sides
    fold = lambda a: (a + 0.3) % (2 * facet) - facet
    tip = 0.72 + 0.06 * math.sin(seed)

    def shape(a, t):
        out = radius * math.cos(facet) / np.cos(fold(a)) * (0.82 + 0.18 * t / tip) * np.clip((1 - t) / (1 - tip), 0, 1)
        return np.sin(a) * out, -0.15 + t * (tall + 0.15) - 0.3 * radius * np.sin(a + seed) * (t > tip - 1e-6) * (t < 1), np.cos(a) * out

    low = wrapped(shape, GEM, np.arange(sides) / sides * math.tau + facet - 0.3, [0, tip, 1], closed=True)
    fine = wrapped(shape, GEM, np.arange(sides * 14) / (sides * 14) * math.tau + facet - 0.3, np.unique(np.append(np.linspace(0, 1, 70), tip)), closed=True)
    a, t = fine.angles, fine.steps
    colour = blend(np.tile(linear("#2f6f9c"), (len(a), 1)), linear("#74c4e6"), eased(t, 0.1, 0.75))
    # Light breaks inside it, and each side takes another share.
    colour = colour * (0.85 + 0.3 * (np.sin(np.floor((a + 0.3) / (2 * facet)) * 2.7 + seed) > 0) + 0.25 * dents(fine.verts, 2.5, (1, 0.4, 1)))[:, None]
    edge = np.maximum(eased(np.abs(fold(a)) / facet, 0.8, 0.97), eased(0.03 - np.abs(t - tip), 0, 0.02))
    colour = blend(colour, linear("#e6fbff"), np.maximum(0.75 * edge, 0.6 * eased(t, 0.8, 1)))
    worn(low, fine, np.clip(colour, 0, 1), 0.18)
    fine.gloss[:, 2] = 0.2 + 0.35 * t
    return low


def crystals(detail):
    """Seven points of ice that burst out of a rock. The rock stays when they are gone."""
    full = detail == 1
    rocks = snowy_block(61, 0.95, 0.55, corners=7 if full else 6, slope=(0.1, 0.06), thick=0.14, taper=0.5, angles=7 if full else 6, rings=(0.55,), sunk=0.15)
    sides = 5 if full else 4
    tall = crystal(1, 0.23, 2.15, sides)
    short = crystal(2, 0.17, 1.45, sides)
    # Which, where it stands, how far it leans and which way, and its size.
    places = ((tall, 0, 0, 0.06, 1.0, 1.0), (tall, 0.26, 0.2, 0.42, 0.9, 0.78), (short, -0.3, 0.2, 0.5, -0.95, 1.08), (short, 0.05, 0.42, 0.72, 0.1, 0.85), (tall, -0.14, -0.3, 0.4, -2.7, 0.72), (short, 0.4, -0.2, 0.75, 2.0, 0.9), (short, -0.48, -0.12, 0.85, -1.8, 0.7))
    shards = [kind.at(turn=(lean, 0, 0), scale=size).at(x, 0.38, z, (0, way, 0)) for kind, x, z, lean, way, size in (places if full else places[:5])]
    return Piece("cristais_gelo", rocks, children=[Piece("cristais", shards, foot=0.0, material="picos_cristal")])


def stalagmites(detail):
    sides = fewer(6, detail, 4)
    spike = lambda r, h: lathe([(r * 1.25, -0.1), (r, h * 0.14), (r * 0.5, h * 0.55), (0, h)], STONE, sides if h > 2 else min(5, sides), crease=70)
    places = ((0, 0, 0.42, 2.5), (0.6, 0.25, 0.3, 1.6), (-0.5, 0.35, 0.27, 1.3), (0.2, -0.6, 0.25, 1.15), (-0.45, -0.42, 0.2, 0.9))
    return Piece("estalagmites", [spike(r, h).at(x, 0, z, (0.06 * z, i, -0.06 * x)) for i, (x, z, r, h) in enumerate(places if detail == 1 else places[:4])])


def rocks(detail):
    """Slanting blocks that lean together, each under a drift of its own: from above one sees white steps over dark sides."""
    full = detail == 1
    tall = snowy_block(4, 1.95, 2.7, slope=(-0.3, -0.22), thick=0.4, taper=0.42, angles=9 if full else 7, rings=(0.4, 0.7) if full else (0.55,), shoulder=full, sunk=0.7)
    low = snowy_block(11, 1.3, 1.6, slope=(0.28, 0.1), thick=0.34, angles=7 if full else 6, rings=(0.55,), sunk=0.7)
    small = snowy_block(17, 0.85, 0.95, slope=(-0.2, 0.3), thick=0.26, angles=6, rings=(0.55,), sunk=0.6)
    group = [*moved(tall, -0.5, 0, -0.4), *moved(low, 1.35, 0, 0.6, (0, 0.6, 0)), *(moved(small, -0.7, 0, 1.6) if full else [])]
    shape = {"thick": 0.22, "sunk": 0.15, "rings": (0.55,)}
    return [
        Piece("rocha_neve_a", group),
        Piece("rocha_neve_b", snowy_block(22, 0.9, 0.95, slope=(0.3, 0.12), angles=8 if full else 6, shoulder=full, **shape)),
        Piece("rocha_neve_c", snowy_block(31, 0.55, 0.55, corners=5, slope=(-0.3, 0.2), angles=7 if full else 5, **shape)),
    ]


def make(folder, detail):
    picture, frames = cutouts(folder, "folhas", [bough(4), bough(9)], (256, 256) if detail == 1 else (128, 128))
    leaves = {"picos_folhas": {"colour": picture, "cutout": True, "rough": 0.95}}
    less = 1 if detail == 1 else 0.55
    pieces = [
        fir("pinheiro_neve_a", 3, detail, frames, 7.8, 2.5),
        fir("pinheiro_neve_b", 7, detail, frames, 8.8, 2.2),
        fir("pinheiro_neve_c", 12, detail, frames, 7.0, 2.7),
        crystals(detail),
        *rocks(detail),
        mound(detail),
        stalagmites(detail),
    ]
    write_model(folder, pieces, "picos", 1024 if detail == 1 else 512, ("colour", "relief", "surface", "glow"), extra=leaves, same=("picos_cristal",))
