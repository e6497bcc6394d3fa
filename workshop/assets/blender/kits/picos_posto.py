"""The mountain post: dry stone under snow, a round keep, iron braziers and a gate of standing stones."""

import math
import random

from finishes import Finish
from kits.common import fewer, slab
from kits.wrapped import snowy_block
from shapes import beam, box, lathe, moved, tube
from workshop import Piece, write_model

STONE = Finish("masonry", "#4a515c", "#666e7a", "#868f9c", rough=0.9, relief=1.4)
ROUND = Finish("masonry", "#4a515c", "#666e7a", "#868f9c", rough=0.9, relief=1.4, radius=3.1)
SNOW = Finish("plain", "#b4c4da", "#dbe5f0", "#f4f7fa", rough=0.8, edge=0.05)
WOOD = Finish("wood", "#3d3128", "#574739", "#72604c", rough=0.9, relief=1.2)
PLANKS = Finish("planks", "#3f3329", "#594a3b", "#74624e", rough=0.9)
IRON = Finish("iron", "#55575c", "#73767d", "#a0a3aa", rough=0.4, metal=0.7, edge=0.7)
SOOT = Finish("iron", "#1d1e21", "#2c2d31", "#4c4e54", rough=0.7, metal=0.2, edge=0.8)
EMBERS = Finish("stone", "#2a1610", "#8a2c0c", "#ff8a2a", rough=1.0, glow="#a8380a", scale=2.2)
WINDOW = Finish("plain", "#b06a28", "#e0903c", "#f4bc68", rough=0.8, glow="#8a4812", edge=0)
DARK = Finish("plain", "#15171b", "#1c1f24", "#24282e", rough=1.0, edge=0)
ICE = Finish("plain", "#8fb4d4", "#bcd8ec", "#e8f5ff", rough=0.2, edge=0.5)


def wall(detail):
    """Four metres of dry stone: the top is uneven, and snow lies on it."""
    chance = random.Random(3)
    parts = []
    count = 5 if detail == 1 else 3
    wide = 4.0 / count
    for i in range(count):
        x, tall = -2 + wide * (i + 0.5), chance.uniform(2.35, 2.7)
        parts.append(box(wide + 0.02, tall, 0.82, STONE, 0.03, bottom=False, top=False).at(x, 0, chance.uniform(-0.04, 0.04)))
        parts.append(box(wide + 0.06, 0.2, 0.86, SNOW, 0.14, bottom=False).at(x, tall - 0.02, 0))
    if detail == 1:
        parts += [box(0.5, 0.42, 0.42, STONE, 0.12, bottom=False).at(x, 0, z, (0, turn, 0)) for x, z, turn in ((-1.5, 0.52, 0.3), (0.6, 0.55, 0.9), (1.6, -0.5, 0.5))]
    return Piece("muro_pedra", parts)


def keep(detail):
    sides = fewer(14, detail, 8)
    parts = [
        lathe([(3.45, -0.3), (3.2, 0.6), (3.0, 4.6)], ROUND, sides, crease=30),
        lathe([(3.3, 4.6), (3.32, 5.0)], ROUND, sides, crease=30),
        lathe([(3.32, 5.0), (2.7, 5.02)], SNOW, sides),
        lathe([(2.75, 5.0), (2.7, 5.9)], PLANKS, sides, crease=30),
        lathe([(3.2, 5.72), (1.6, 7.0), (0, 8.1)], SNOW, sides, crease=30),
        lathe([(3.2, 5.72), (2.7, 5.85)], WOOD, sides).at(scale=(1, 1, 1)),
        box(0.62, 1.7, 0.62, STONE, bottom=False, top=False).at(1.5, 6.3, -0.5),
        box(0.74, 0.14, 0.74, SNOW).at(1.5, 7.98, -0.5),
        slab((-0.62, 0.0, 3.36), (0.62, 0.0, 3.36), (0.6, 2.1, 3.24), (-0.6, 2.1, 3.24), 0.1, WOOD),
    ]
    windows = 3 if detail == 1 else 2
    for i in range(windows):
        angle = (-0.85, 0.85, 2.6)[i]
        pane = slab((-0.24, 2.9, 3.14), (0.24, 2.9, 3.14), (0.24, 3.7, 3.1), (-0.24, 3.7, 3.1), 0.08, WINDOW)
        parts.append(pane.at(turn=(0, angle, 0)))
        if detail == 1:
            parts.append(box(0.7, 0.12, 0.2, SNOW, bottom=False).at(0, 2.8, 3.2).at(turn=(0, angle, 0)))
    if detail == 1:
        tooth = box(0.72, 0.62, 0.42, STONE, bottom=False, top=False)
        cap = box(0.78, 0.14, 0.48, SNOW, 0.15, bottom=False)
        for i in range(10):
            angle = math.tau * (i + 0.5) / 10
            parts += [part.at(math.sin(angle) * 3.12, y, math.cos(angle) * 3.12, (0, angle, 0)) for part, y in ((tooth, 4.98), (cap, 5.58))]
        parts += [beam((x, 0, 3.5), (x * 0.97, 2.3, 3.36), 0.22, 0.26, STONE, bottom=False) for x in (-0.76, 0.76)]
        parts += [beam((-0.95, 2.3, 3.36), (0.95, 2.3, 3.36), 0.28, 0.3, STONE), box(1.9, 0.12, 0.34, SNOW, 0.1, bottom=False).at(0, 2.44, 3.36)]
        parts += [box(1.5 - 0.1 * i, 0.16, 0.4, STONE, bottom=False).at(0, 0.12 - 0.14 * i, 3.55 + 0.3 * i) for i in range(2)]
    return Piece("fortim", parts, {"fumaca": (1.5, 8.2, -0.5)})


def brazier(detail):
    """From above one sees a broad black rim round the embers."""
    sides = fewer(8, detail, 6)
    bowl = lathe([(0.14, 0.52), (0.42, 0.78), (0.5, 1.0), (0.36, 0.97)], SOOT, sides, crease=40)
    embers = lathe([(0.37, 0.93), (0, 1.03)], EMBERS, sides)
    legs = [tube([(0.5 * math.sin(a), 0, 0.5 * math.cos(a)), (0.14 * math.sin(a), 0.7, 0.14 * math.cos(a))], 0.065, SOOT, 3) for a in (0.5, 2.6, 4.7)]
    return Piece("braseiro", [bowl, embers, *legs], {"fogo": (0, 1.1, 0)})


# This file has no tint of its own.
SLATE = ("#5a626e", "#6c7480", "#828a95")
HEWN = Finish("stone", *SLATE, rough=0.9, relief=1.2)


def portal(detail):
    """Standing stones with a lintel, all three under snow and bearded with ice; it opens away from the camera."""
    full = detail == 1
    angles, rings = (8, (0.55,)) if full else (6, (0.55,))
    parts = []
    for side, seed, lean in ((-1, 5, 0.2), (1, 12, -0.25)):
        pillar = snowy_block(seed, 1.15, 5.4 if full else 5.9, depth=0.9, slope=(0.12 * side, 0.1), thick=0.3, taper=0.34, angles=angles, rings=rings, sunk=0.25, tones=SLATE)
        parts += moved(pillar if full else pillar[:1], side * 3.15, 0, 0, (0, lean, -side * 0.02))
        foot = snowy_block(seed + 30, 0.72, 0.85, slope=(0.2 * side, 0.15), thick=0.24, angles=angles, rings=rings, sunk=0.2, tones=SLATE)
        parts += moved(foot, side * 4.15, 0, 0.75 * side) if full else []
    if not full:
        # Coarse drifts would be cut by the stones' corners: here the lintel is a hewn block that hides the pillars' heads.
        lintel = [box(8.3, 0.95, 2.0, HEWN, -0.03, top=False).at(0, 5.15), box(8.64, 0.42, 2.2, SNOW, 0.07, bottom=False).at(0, 6.04)]
        return Piece("picos_portal", parts + moved(lintel, 0, 0, 0, (0, 0.02, 0.015)))
    lintel = snowy_block(41, 5.3, 1.35, depth=0.2, corners=4, phase=0.5, slope=(0.015, 0.1), thick=0.36, taper=-0.05, angles=10, rings=(0.42, 0.7), sunk=0.0, tones=SLATE)
    parts += moved(lintel, 0, 5.15, 0, (0, 0.02, 0.015))
    parts += [lathe([(0.0, -long), (0.09, 0)], ICE, 3).at(x, 5.2, z) for x, long, z in ((-1.9, 0.9, 0.6), (-1.5, 0.5, 0.65), (-0.4, 0.7, 0.6), (0.5, 1.0, 0.65), (0.9, 0.5, 0.6), (1.8, 0.8, 0.6))]
    return Piece("picos_portal", parts)


def make(folder, detail):
    pieces = [wall(detail), keep(detail), brazier(detail), portal(detail)]
    density = lambda part: 0.5 if part.finish in (SNOW, DARK, ICE) else 1.0
    write_model(folder, pieces, "picos", 1024 if detail == 1 else 512, ("colour", "relief", "surface", "glow"), density)
