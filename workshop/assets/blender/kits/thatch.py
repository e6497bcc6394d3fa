"""Roofs of reeds, laid in courses from the eaves up. One function says where the reeds lie: see wrapped.py."""

import math
import random

import numpy as np

from finishes import Finish, linear
from kits.wrapped import dents, worn
from shapes import Part, blend, eased

REED = Finish("clay_plain", "#808080", relief=0, edge=0.2)

# Between the reeds, their shady and their sunny side, the fresh ends of a course, and moss.
STRAW = ("#615840", "#857a59", "#aa9e78", "#d2c8a0", "#6d6e46")
ROD = "#a8926a"

# A course is so thick at its lower edge and where the next one covers it.
LIP, UNDER = 0.15, 0.03


def slope(seed, length, run, eaves, ridge, courses=3, columns=2, sag=0.0, colours=STRAW):
    """
    A quarter of a roof whose ridge runs along x through the origin, `length` long: from its middle toward +x, with the
    eaves `run` away toward +z. Its mirror images are the others, so that each is painted four times as finely as a
    whole roof. The ridge sags by `sag` in its middle.
    """
    chance = random.Random(seed)
    far = math.hypot(run, ridge - eaves)
    down, out = np.array((0, eaves - ridge, run)) / far, np.array((0, run, ridge - eaves)) / far
    shift = np.array([chance.uniform(-50, 50) for _ in range(3)])
    # The uppermost course is short: it is folded over the ridge and sewn down.
    edges = [0.0, *(far * (0.06 + 0.72 * (k + 1) / (courses - 1)) for k in range(courses - 1))]
    phases = [chance.uniform(0, 9) for _ in edges]

    def spots(x, s, height):
        """Places on the slope: x, so far from the eaves, and so high over the boards."""
        rise = s / far
        hang = sag * rise * (1 - (2 * x / length) ** 2)
        place = np.array((0, ridge, 0)) + np.outer(far - s, down) + np.outer(height, out)
        return place + np.stack([x, -hang, 0 * x], axis=1)

    def laid(x, s):
        """For each place: the course that one sees there, how far it is from its edge, and from the edge of the next."""
        flat = np.stack([x, 0 * x, 0 * x], axis=1) + shift
        which, behind, ahead = np.zeros(len(x), int), s * 1.0, np.full(len(x), 9.0)
        for k, edge in enumerate(edges):
            # Bundle lies beside bundle, and each ends a little higher or lower.
            bundle = np.abs(np.sin(math.pi * (x / 0.34 + phases[k])))
            ragged = edge + 0.05 * dents(flat + 7 * k, 2.2) + 0.05 * (1 - bundle) ** 2 + 0.02 * dents(flat + 3 * k, 14)
            if k:
                over = s >= ragged
                ahead = np.where(over, 9.0, np.minimum(ahead, ragged - s))
                which, behind = np.where(over, k, which), np.where(over, s - ragged, behind)
        return which, behind, ahead

    # As fine as the picture it is baked into.
    across, rows = np.linspace(0, length / 2, 620), 420
    # The first rows climb the thick edge of the eaves.
    up, grown = np.append(np.zeros(6), np.linspace(0, far, rows)), np.append(np.linspace(-0.4, 1, 6), np.ones(rows))
    x, s = np.tile(across, len(up)), np.repeat(up, len(across))
    which, behind, ahead = laid(x, s)
    wide = np.append(np.diff(edges), far - edges[-1])[which]
    seen = np.stack([x, s, which * 5.0], axis=1) + shift
    reeds = dents(seen, 34, (1, 0.06, 1))
    bundles = np.abs(np.sin(math.pi * (x / 0.34 + np.array(phases)[which])))
    height = UNDER + (LIP - UNDER) * (1 - np.clip(behind / wide, 0, 1)) + 0.03 * np.sqrt(bundles) + 0.012 * reeds

    gap, shady, sunny, ends, moss = (linear(colour) for colour in colours)
    colour = blend(np.tile(gap, (len(x), 1)), shady, eased(reeds, -0.6, -0.05))
    colour = blend(colour, sunny, eased(reeds + 0.5 * dents(seen, 1.1, (1, 0.5, 1)), 0.0, 0.55))
    colour = blend(colour, ends, 0.75 * eased(0.1 - behind, 0, 0.07))
    colour = blend(colour, moss, 0.4 * eased(dents(seen, 0.9) + 0.25 * (1 - s / far), 0.22, 0.5))
    colour = colour * (0.62 + 0.38 * eased(bundles, 0.0, 0.45))[:, None]
    # The next course throws its shade.
    colour = colour * (1 - 0.62 * eased(0.16 - ahead, 0, 0.16))[:, None]
    rods = rod_lines(x, far - s)
    colour = blend(colour * (1 - 0.5 * eased(rods, -0.04, 0.0))[:, None], linear(ROD), eased(rods, 0.0, 0.012))
    height = (height + 0.03 * eased(rods, 0.0, 0.012)) * np.repeat(grown, len(across))

    count = len(across)
    faces = [
        (row * count + i, row * count + i + 1, (row + 1) * count + i + 1, (row + 1) * count + i)
        for row in range(len(up) - 1)
        for i in range(count - 1)
    ]
    fine = Part(spots(x, s, height), faces, REED, None, 180)

    # What the game draws: a step for each course.
    profile = [(0.0, -0.05), (-0.02, LIP + 0.02)]
    for edge in edges[1:]:
        profile += [(edge + 0.03, UNDER + 0.03), (edge, LIP + 0.03)]
    profile.append((far, UNDER + 0.08))
    lines = np.linspace(0, length / 2, columns + 1)
    steps, along = np.array(profile), [0.0]
    for (s0, h0), (s1, h1) in zip(profile, profile[1:]):
        along.append(along[-1] + math.hypot(s1 - s0, h1 - h0))
    verts = np.concatenate([spots(lines, np.full(len(lines), s), np.full(len(lines), h)) for s, h in steps])
    faces, uv = [], []
    for row in range(len(steps) - 1):
        for i in range(columns):
            a, b = row * len(lines) + i, (row + 1) * len(lines) + i
            faces.append((a, a + 1, b + 1, b))
            uv.append([(lines[i], along[row]), (lines[i + 1], along[row]), (lines[i + 1], along[row + 1]), (lines[i], along[row + 1])])
    return worn(Part(verts, faces, REED, uv, 180), fine, colour, 0.95)


def rod_lines(x, below):
    """How far inside a hazel rod each place lies: two run along the ridge, sewn down with slanting stitches."""
    half = 0.024
    sagging = 0.012 * np.sin(2.6 * x + 1)
    away = np.minimum(np.abs(below - 0.2 - sagging), np.abs(below - 0.48 + sagging))
    stitch = np.abs(((x + 0.35 * below) / 0.42) % 1 - 0.5) * 0.42
    return np.maximum(half - away, np.where(away < 0.08, 0.8 * half - stitch, -1.0))
