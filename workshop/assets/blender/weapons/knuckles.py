"""
What a fist fighter wears: iron rings, studded leather, and a spiked gauntlet's plate. The origin lies in the fist; +y is
the side of the thumb, +x that of the knuckles, +z the back of the hand.
"""

import math
import os

from finishes import Finish
from shapes import box, lathe, loft, ring
from workshop import Piece, write_model

IRON = Finish("iron", "#4c4a4e", "#77757c", "#aaa8b0", rough=0.38, metal=0.85, relief=0.5, edge=0.9, scale=6)
BRASS = Finish("iron", "#6e5528", "#a5833f", "#d4b063", rough=0.36, metal=0.85, relief=0.3, edge=0.8, scale=6)
HIDE = Finish("leather", "#2e1c12", "#4a2e1c", "#6a452a", rough=0.8, relief=0.8, edge=0.35, scale=6)

# Where the four fingers lie along the fist.
FINGERS = (-0.036, -0.012, 0.012, 0.036)


def band(wide, high, thick, finish, detail, middle=0.0, along=0.052):
    """A flat sleeve round the closed fingers."""
    sides = 14 if detail == 1 else 8
    ends = ((-along, 0.94), (-along * 0.9, 1.0), (along * 0.9, 1.0), (along, 0.94))
    rings = [(y, wide * out + thick, high * out + thick, middle, 0) for y, out in ends]
    return loft(rings, finish, sides, caps=(False, False), square=2.8)


def cone(radius, long, finish, sides=5):
    """A stud that points at the enemy."""
    return lathe([(radius, 0), (radius * 0.75, long * 0.3), (0, long)], finish, sides, crease=30)


def iron_rings(detail):
    segments, sides = (9, 5) if detail == 1 else (7, 4)
    parts = [ring(0.0155, 0.0048, IRON, segments, sides, (1, 1.5)).at(0.046, y, 0.004, (math.pi / 2, 0, math.pi / 2)) for y in FINGERS]
    parts.append(box(0.014, 0.1, 0.02, IRON, 0.1).at(0.066, -0.05, 0.004))
    parts.append(box(0.014, 0.08, 0.022, IRON, 0.1).at(0.018, -0.04, -0.012))
    parts += [cone(0.009, 0.02, IRON).at(turn=(0, 0, -math.pi / 2)).at(0.07, y, 0.004) for y in FINGERS]
    return Piece("soqueira", parts)


def studded_wrap(detail):
    parts = [band(0.045, 0.036, 0.006, HIDE, detail, 0.016)]
    parts.append(band(0.046, 0.037, 0.009, HIDE, detail, 0.016, 0.012))
    parts += [lathe([(0.008, 0), (0.006, 0.006), (0, 0.008)], BRASS, 6).at(turn=(0, 0, -math.pi / 2)).at(0.066, y, 0.002) for y in FINGERS]
    return Piece("soqueira_couro", parts)


def spiked_plate(detail):
    parts = [band(0.046, 0.038, 0.005, HIDE, detail, 0.014)]
    parts.append(box(0.09, 0.104, 0.012, IRON, 0.12).at(0.022, -0.052, 0.042))
    parts.append(box(0.014, 0.104, 0.07, IRON, 0.15).at(0.066, -0.052, 0.004))
    parts += [cone(0.012, 0.042, IRON, 6).at(turn=(0, 0, -math.pi / 2)).at(0.07, y, 0.006) for y in FINGERS]
    return Piece("manopla_cravejada", parts)


def make(folder, detail):
    size = 128 if detail == 1 else 64
    for piece in (iron_rings(detail), studded_wrap(detail), spiked_plate(detail)):
        write_model(os.path.join(folder, piece.name), [piece], piece.name, size)
