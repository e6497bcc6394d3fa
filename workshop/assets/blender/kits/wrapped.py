"""
Forms that are wrapped round an upright axis: logs, and blocks of stone under snow. One function of angle and height says
where the surface runs. Seen finely it is sculpted and painted, seen coarsely it is what the game draws.
"""

import math
import random

import numpy as np
from mathutils import Vector, noise

from finishes import Finish, linear
from shapes import Part, blend, eased

TIMBER = Finish("clay_wood", "#808080", relief=0.8, edge=0.3)
LUMPS = Finish("clay_stone", "#808080", relief=0.4, edge=0)
BLOCK = Finish("clay_stone", "#808080", relief=0.5, edge=0.5, scale=0.6)
DRIFT = Finish("clay_plain", "#808080", relief=0, edge=0)


def dents(points, scale, stretch=(1, 1, 1), octaves=4):
    """Uneven heights between about -1 and 1, for rows of points."""
    return np.array([noise.fractal(Vector(point), 0.9, 2.0, octaves) for point in np.asarray(points) * scale * np.asarray(stretch)])


def wrapped(shape, finish, angles, steps, closed=False):
    """A surface through all angles at each step of the way up. A `closed` one ends in a point."""
    angles, steps = np.asarray(angles, float), np.asarray(steps, float)
    count = len(angles)
    a, t = np.tile(angles, len(steps)), np.repeat(steps, count)
    verts = np.stack(shape(a, t), axis=1)
    faces = []
    for row in range(len(steps) - 1):
        for i in range(count):
            j = (i + 1) % count
            low, top = row * count, (row + 1) * count
            faces.append((low + i, low + j, top + j, top + i))
    if closed:
        last = (len(steps) - 1) * count
        faces = faces[: -count] if len(steps) > 1 else faces
        faces += [(last - count + i, last - count + (i + 1) % count, last) for i in range(count)]
        verts = verts[: last + 1]
        a, t = a[: last + 1], t[: last + 1]
    part = Part(verts, faces, finish, None, 180)
    part.angles, part.steps = a, t
    return part


def worn(low, high, colour, rough):
    """Lets the plain form wear the fine one, painted with rows of linear colours."""
    high.colour = np.asarray(colour, float)
    high.gloss = np.tile((0.0, rough, 0.0), (len(high.verts), 1))
    high.finish = high.finish.sculpted()
    high.place = high.verts + (low.place[0] - low.verts[0])
    low.high = high
    return low


def log(seed, radius, height, colours, sides=6, point=0.75, rope=None):
    """
    A stake in its bark, hewn to a point. `colours` are those of furrows, bark, bare wood and the fresh cut; a `rope` is
    wound round it at that height.
    """
    chance = random.Random(seed)
    cuts = [(math.tau * (k + chance.uniform(-0.12, 0.12)) / 5, chance.uniform(0.9, 1.15)) for k in range(5)]
    shift = np.array([chance.uniform(-50, 50) for _ in range(3)])
    drift = chance.uniform(-0.05, 0.05)

    def hewn(a, y):
        """How far out the axe has left wood at each angle and height."""
        left = [(height - y) * radius / point * steep / np.clip(np.cos(a - turn), 0.05, 1) for turn, steep in cuts]
        return np.min(left, axis=0)

    def shape(a, t, fine=False):
        y = height * t
        out = radius * (1.08 - 0.16 * t + 0.04 * np.sin(7 * t + seed))
        if fine:
            spots = np.stack([np.sin(a) * radius, y, np.cos(a) * radius], axis=1) + shift
            furrow = dents(spots, 9, (1, 0.13, 1))
            out = out * (1 + 0.05 * furrow + 0.05 * dents(spots, 1.6))
            if rope:
                away = np.abs(y - rope) / 0.16
                strands = 0.75 + 0.25 * np.cos((y - rope) / 0.08 * math.tau)
                out = out + 0.035 * strands * (away < 1)
        out = np.minimum(out, np.maximum(hewn(a, y), 0.0))
        bow = drift * np.sin(math.pi * t)
        return np.sin(a) * out + bow, y, np.cos(a) * out

    around = np.arange(sides) / sides * math.tau
    low = wrapped(shape, TIMBER, around, [0, 1 - point * 0.92 / height, 1], closed=True)
    fine = wrapped(lambda a, t: shape(a, t, True), TIMBER, np.arange(84) / 84 * math.tau, np.linspace(0, 1, 190), closed=True)
    a, y = fine.angles, fine.verts[:, 1]
    spots = fine.verts + shift
    furrows, bark, bare, cut = (linear(colour) for colour in colours)
    deep = dents(spots, 9, (1, 0.13, 1))
    colour = blend(np.tile(furrows, (len(a), 1)), bark, eased(deep, -0.55, 0.25))
    colour = blend(colour, bare, 0.85 * eased(dents(spots, 1.3, (1, 0.45, 1)) + 0.25 * y / height, 0.12, 0.3))
    if rope:
        strands = 0.5 + 0.5 * np.cos((y - rope) / 0.08 * math.tau)
        twist = 0.5 + 0.5 * np.sin(a * 14 + y * 60)
        colour = blend(colour, np.outer(0.45 + 0.4 * strands + 0.15 * twist, linear("#c2a878")), (np.abs(y - rope) < 0.16) * 1.0)
        colour = colour * (1 - 0.4 * eased(0.1 - np.abs(np.abs(y - rope) - 0.2), 0, 0.1))[:, None]
    own = radius * (1.08 - 0.16 * y / height)
    colour = blend(colour, cut, eased(own * 0.985 - hewn(a, y), 0, 0.02))
    # Neighbours stand to the left and right, and shade each other.
    colour = colour * (1 - 0.45 * np.abs(np.sin(a)) ** 6 * eased(height - y, 0.3, 0.9))[:, None]
    return worn(low, fine, colour, 0.9)


def coals(sides, half=0.66, high=0.2):
    """A heap of embers under ash. It glows in its cracks, and most in its middle."""

    def shape(a, t, fine=False):
        out, y = half * (1 - t) * (1 + 0.1 * np.sin(2 * a + 1)), high * np.sin(t * math.pi / 2)
        if fine:
            lumps = np.abs(dents(np.stack([np.sin(a) * out, y, np.cos(a) * out], axis=1), 3.6 / half, octaves=2))
            y = y + 0.09 * np.minimum(lumps, 0.45)
        return np.sin(a) * out, y, np.cos(a) * out

    low = wrapped(shape, LUMPS, np.arange(sides) / sides * math.tau, [0, 0.5, 1], closed=True)
    fine = wrapped(lambda a, t: shape(a, t, True), LUMPS, np.arange(120) / 120 * math.tau, np.linspace(0, 1, 70), closed=True)
    cracks = 1 - eased(np.abs(dents(fine.verts * (1, 0, 1), 3.6 / half, octaves=2)), 0.05, 0.34)
    hot = np.clip(cracks * (0.5 + 0.7 * fine.steps), 0, 1)
    worn(low, fine, blend(np.tile(linear("#3a2822"), (len(hot), 1)), blend(np.tile(linear("#ff5a14"), (len(hot), 1)), linear("#ffc258"), eased(hot, 0.6, 1)), hot), 0.95)
    fine.gloss[:, 2] = hot
    return low


def flame(wide, high):
    """A still flame: white at its foot, red at its tip."""
    line = np.array([(0.6, 0), (1, 0.25), (0.62, 0.6), (0, 1)])
    shape = lambda a, t: (np.sin(a) * wide * np.interp(t, line[:, 1], line[:, 0]), t * high, np.cos(a) * wide * np.interp(t, line[:, 1], line[:, 0]))
    low = wrapped(shape, LUMPS, np.arange(4) / 4 * math.tau, [0, 0.25, 0.6, 1], closed=True)
    fine = wrapped(shape, LUMPS, np.arange(60) / 60 * math.tau, np.linspace(0, 1, 50), closed=True)
    t = fine.steps + 0.12 * np.sin(2 * fine.angles)
    colour = blend(blend(np.tile(linear("#fff0bc"), (len(t), 1)), linear("#ffab3a"), eased(t, 0.05, 0.45)), linear("#d8400c"), eased(t, 0.45, 1))
    worn(low, fine, colour, 0.95)
    fine.gloss[:, 2] = 0.6
    return low


def rail(start, end, back, finish):
    """A pole behind a row of stakes, between two points of x and y. One sees its face and its top alone."""
    rows = [[(x, y + up, back + out) for x, y in (start, end)] for up, out in ((-0.1, 0.02), (0.07, 0), (0.12, 0.16))]
    part = Part(np.concatenate(rows), [(0, 1, 3, 2), (2, 3, 5, 4)], finish, None, crease=180)
    # Its grain runs along it.
    part.place = part.place[:, [1, 0, 2]]
    return part


def outline(seed, corners, phase=0.0):
    """A polygon with flat sides: how far out they lie at each angle, and the angles of its corners."""
    chance = random.Random(seed)
    turns = np.array([math.tau * (k + phase + chance.uniform(-0.22, 0.22) * (1 if not phase else 0.15)) / corners for k in range(corners)])
    reach = np.array([chance.uniform(0.86, 1.08) for _ in range(corners)])

    def out(a):
        a = np.asarray(a) % math.tau
        after = np.searchsorted(np.sort(turns % math.tau), a) % corners
        order = np.argsort(turns % math.tau)
        ordered, far = (turns % math.tau)[order], reach[order]
        before = (after - 1) % corners
        t0, t1, r0, r1 = ordered[before], ordered[after], far[before], far[after]
        wide = (t1 - t0) % math.tau
        part = (a - t0) % math.tau
        # The straight line between two corners, seen from the middle.
        return r0 * r1 * np.sin(wide) / np.maximum(1e-6, r0 * np.sin(part) + r1 * np.sin(wide - part))

    return out, np.sort(turns % math.tau)


# How the snow runs from under its lip to the middle: share of the way out, and height in its thickness.
CAP = np.array([(0.6, -0.3), (0.97, -0.35), (1.03, -0.3), (1.05, -0.02), (1.02, 0.3), (0.92, 0.62), (0.72, 0.85), (0.4, 0.97), (0.0, 1.0)])


# Of split stone: its hollows, its sides, and where it broke last.
GREY = ("#70757e", "#8f949a", "#b4b7ba")


def snowy_block(seed, half, height, depth=0.86, corners=6, slope=(0.0, 0.0), thick=0.3, taper=0.3, angles=9, rings=(0.28, 0.62), shoulder=False, sunk=0.3, phase=0.0, tones=GREY):
    """
    A block with flat sides whose top slants, under a soft drift that has slid to its lower edge. Answers the stone and
    the snow. A `shoulder` is seen where the stone looks out.
    """
    chance = random.Random(seed + 100)
    side, turns = outline(seed, corners, phase)
    shift = np.array([chance.uniform(-50, 50) for _ in range(3)])
    even = np.linspace(0, math.tau, 96, endpoint=False)
    soft = np.array([np.mean(side(a + np.linspace(-0.3, 0.3, 9))) for a in even])
    softly = lambda a: np.interp(np.asarray(a) % math.tau, np.append(even, math.tau), np.append(soft, soft[0]))
    top = lambda x, z: height - thick + slope[0] * x + slope[1] * z
    uphill = math.atan2(slope[0], slope[1])
    # Corners stand at different heights: the top is no plane.
    bumps = lambda a: 0.05 * height * np.sin(2 * a + 1.3 * seed)

    def stone(a, t, fine=False):
        up, inward = np.minimum(t, 1), np.maximum(t - 1, 0)
        out = half * side(a) * (1 + taper * (0.5 - up)) * (1 - 0.5 * inward)
        x, z = np.sin(a) * out, np.cos(a) * out * depth
        y = -sunk + up * (top(x, z) + bumps(a) + sunk) + 0.1 * thick * inward
        if fine:
            spots = np.stack([x, y, z], axis=1) + shift
            # It split along slanting layers, which stand out by turns.
            layer = (y - 0.35 * x + 0.25 * dents(spots, 0.6)) / (0.4 * height)
            step = np.abs(layer % 1 - 0.5) * 2
            cut = 0.04 * half * (np.floor(layer + seed) % 2) - 0.035 * half * eased(step, 0.9, 1.0) + 0.04 * half * dents(spots, 1.6 / half, (1, 0.7, 1))
            x, z = x + np.sin(a) * cut, z + np.cos(a) * cut
        return x, y, z

    def snow(a, t, fine=False):
        share, rise = np.interp(t, np.linspace(0, 1, len(CAP)), CAP[:, 0]), np.interp(t, np.linspace(0, 1, len(CAP)), CAP[:, 1])
        bare = (0.22 if shoulder else 0.06) * eased(np.cos(a - uphill) + 0.25 * np.sin(5 * a + seed), 0.25, 0.8)
        out = half * (1 - taper / 2) * (0.5 * softly(a) + 0.5 * side(a)) * share * (1 - bare)
        x, z = np.sin(a) * out, np.cos(a) * out * depth
        hang = 0.5 + 0.5 * np.sin(3 * a + seed) * np.cos(2 * a - 1.7 * seed)
        y = top(x, z) + bumps(a) * share**2 + thick * rise * (1 + 0.9 * hang * (rise < 0) * (bare < 0.1))
        return x, y, z

    around = np.linspace(0, math.tau, 96, endpoint=False)
    reach = 2.0 if shoulder else 1.0
    base = wrapped(stone, BLOCK, turns, [0, 1, 2] if shoulder else [0, 1])
    fine = wrapped(lambda a, t: stone(a, t, True), BLOCK, around, np.linspace(0, reach, 50 if reach == 1 else 80))
    a, t, spots = fine.angles, fine.steps, fine.verts + shift
    colour = blend(np.tile(linear(tones[0]), (len(a), 1)), linear(tones[1]), eased(dents(spots, 0.8 / half), -0.3, 0.3))
    colour = blend(colour, linear(tones[2]), 0.6 * eased(dents(spots, 2.2 / half, (1, 1.5, 1)), 0.15, 0.5))
    # Frost creeps up from the ground, and the drift throws its shade.
    colour = blend(colour, linear("#dbe3ec"), 0.7 * eased(0.12 - fine.verts[:, 1] / height + 0.16 * dents(spots, 1.2 / half), 0, 0.12))
    under = eased(t, 0.8, 0.97) * (1 - eased(np.cos(a - uphill), 0.2, 0.6) * shoulder)
    colour = colour * (1 - 0.45 * under)[:, None] * (1 + 0.5 * eased(t, 0.97, 1.02) * shoulder)[:, None]
    worn(base, fine, colour, 0.9)

    # The stone's corners must not look out: they come first.
    spread = turns
    while len(spread) < angles:
        gaps = np.diff(np.append(spread, spread[0] + math.tau))
        widest = int(np.argmax(gaps))
        spread = np.insert(spread, widest + 1, spread[widest] + gaps[widest] / 2)
    cap = wrapped(snow, DRIFT, spread, [0.25, *rings, 1], closed=True)
    soft_cap = wrapped(snow, DRIFT, around, np.linspace(0, 1, 44), closed=True)
    low = soft_cap.steps
    colour = blend(np.tile(linear("#8fa6ca"), (len(low), 1)), linear("#dfe8f2"), eased(low, 0.2, 0.42))
    colour = blend(colour, linear("#f6f9fc"), eased(low, 0.5, 0.85))
    worn(cap, soft_cap, colour, 0.85)
    return [base, cap]
