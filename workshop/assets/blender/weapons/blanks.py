"""The forms that weapons are put together from: turned and bent rods, blades, axe heads, boards."""

import numpy as np

from smithy import Part

# Light copies are made of fewer corners: `rough` is set before anything else is made.
ways = {"rough": False}


def fewer(count, least):
    return max(least, round(count * 0.62)) if ways["rough"] else count


def ring(sides, n=2.0):
    """Corners of a circle, or of something between it and a square, counted against the sun."""
    sides = fewer(sides, 4)
    turn = (np.arange(sides) + 0.5) * 2 * np.pi / sides
    c, s = np.cos(turn), np.sin(turn)
    return np.sign(c) * np.abs(c) ** (2 / n), np.sign(s) * np.abs(s) ** (2 / n)


def turned(stuff, rows, sides=8, n=2.0, closed=True, **more):
    """Along +y: height, half-width, half-depth, and how far it lies toward the edge."""
    c, s = ring(sides, n)
    rows = [tuple(row) + (0,) * (4 - len(row)) for row in rows]
    if closed:
        rows = [(rows[0][0], 1e-4, 1e-4, rows[0][3]), *rows, (rows[-1][0], 1e-4, 1e-4, rows[-1][3])]
    return Part([[(x + rx * a, y, -rz * b) for a, b in zip(c, s)] for y, rx, rz, x in rows], stuff, **more)


def lying(stuff, y, rows, sides=8, n=4.0, **more):
    """Across the haft: distance toward the edge, half its height, half its depth, and how far it lies above."""
    c, s = ring(sides, n)
    rows = [tuple(row) + (0,) * (4 - len(row)) for row in rows]
    rows = [(rows[0][0], 1e-4, 1e-4, rows[0][3]), *rows, (rows[-1][0], 1e-4, 1e-4, rows[-1][3])]
    return Part([[(x, y + up + high * a, deep * b) for a, b in zip(c, s)] for x, high, deep, up in rows], stuff, **more)


def bent(stuff, line, first, last, sides=6, flat=1.0, **more):
    """A rod along a line of places. `flat` is its depth for its width."""
    line = np.asarray(line, float)
    way = np.gradient(line, axis=0)
    way /= np.linalg.norm(way, axis=1, keepdims=True)
    c, s = ring(sides)
    side = np.cross(way[0], (0.02, 0.03, 1.0))
    rows = []
    for place, along, thick in zip(line, way, np.linspace(first, last, len(line))):
        side = side - along * (side @ along)
        side /= np.linalg.norm(side)
        other = np.cross(along, side)
        rows.append([place + thick * (a * side + flat * b * other) for a, b in zip(c, s)])
    rows = [np.tile(line[0], (len(c), 1)), *rows, np.tile(line[-1], (len(c), 1))]
    return Part(rows, stuff, **more)


def curve(*places, steps=4):
    """More places on a smooth line through these."""
    p, steps = np.asarray(places, float), fewer(steps, 1)
    p = np.concatenate([[2 * p[0] - p[1]], p, [2 * p[-1] - p[-2]]])
    made = []
    for a, b, c, d in zip(p, p[1:], p[2:], p[3:]):
        for t in np.arange(steps) / steps:
            made.append(0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t**2 + (3 * b - a - 3 * c + d) * t**3))
    return [*made, p[-2]]


# Cuts through blades: toward the edge, half the thickness, and how light each corner lies.
def double_edged(fuller):
    half = [(1, 0, 1.5), (0.62, 0.62, 1.0), (0.3, 1.0, 1.05), (0.2, 1 - 0.62 * fuller, 1 - 0.5 * fuller)]
    if ways["rough"]:
        half = [half[0], half[2]]
    front = half + [(-x, z, light) for x, z, light in reversed(half)]
    return front + [(x, -z, light) for x, z, light in reversed(front[1:-1])]


def single_edged(fuller):
    front = [(1, 0, 1.5), (0.45, 0.6, 1.0), (-0.3, 1.0, 1.05), (-0.42, 1 - 0.5 * fuller, 1 - 0.45 * fuller), (-0.72, 1 - 0.5 * fuller, 1 - 0.45 * fuller), (-0.84, 1.0, 1.05), (-1, 0.8, 1.15)]
    if ways["rough"]:
        front = [front[0], front[2], front[-1]]
    return front + [(x, -z, light) for x, z, light in reversed(front[1:])]


def blade(stuff, length, width, y0, thick=0.0125, cut=double_edged, bend=lambda t: 0, half=None, groove=0.68, rows=9, **more):
    """Up from the hilt, with a fuller as far as `groove`. `half` tells its half-width from 0 to 1, else it is a plain sword's."""
    ends = (0.95, 1.0) if ways["rough"] else (groove, groove + 0.05, 0.95, 0.985, 1.0)
    t = np.unique(np.round(np.concatenate([np.linspace(0, 0.9, fewer(rows - 2, 4)), ends]), 4))
    half = half or (lambda at: width * np.interp(at, (0, 0.06, 0.6, 0.84, 0.93, 0.985, 1), (0.47, 0.5, 0.46, 0.4, 0.27, 0.08, 0.004)))
    made = []
    for at in t:
        deep = np.interp(at, (0, 0.03, groove, groove + 0.05), (0, 1, 1, 0))
        high = thick * np.interp(at, (0, 0.6, 0.9, 1), (1.1, 0.95, 0.7, 0.12))
        made.append([(bend(at) + x * half(at), y0 + at * length, z * high, light) for x, z, light in cut(deep)])
    return Part([row[::-1] for row in made], stuff, crease=16, **more)


def bit(stuff, y, slices, side=1, size=1.0, edge=1.6):
    """An axe head drawn out to its edge: distance from the haft, upper and lower end, half its thickness."""
    c, s = ring(10, 2.8)
    rows = [(slices[0][0], 0, 0, 1e-4), *slices]
    # The last hand's breadth is ground bright.
    a, b = rows[-3], rows[-2]
    rows[-2:-2] = [tuple(p + (q - p) * share for p, q in zip(a, b)) for share in (0.5, 0.62)]
    light = np.interp(np.arange(len(rows)) - len(rows), (-7, -6, -5, -4, -3, -2, -1), (0.7, 0.8, 0.85, 0.85, 1.35, 1.35, edge))
    made = [[(x * size, y + ((top + low) / 2 + (top - low) / 2 * a) * size, thick * b * size, lit) for a, b in zip(c, s)] for (x, top, low, thick), lit in zip(rows, light)]
    part = Part(made, stuff, crease=24)
    return part if side > 0 else part.moved(scale=(-1, 1, 1))


def circle(radius, count=24):
    """With the sun, as boards want their outline."""
    count = fewer(count, 8)
    return [(radius * np.cos(-a), radius * np.sin(-a)) for a in np.arange(count) * 2 * np.pi / count]


def board(stuff, outline, z, dome=0.0, thick=0.012, rings=4, **more):
    """A disc or a kite seen from its front (+z): rings from its middle to its rim, and the rim's edge."""
    outline = np.asarray(outline, float)
    rows = []
    for share in np.linspace(0, 1, fewer(rings, 1) + 1):
        rows.append([(x * share, y * share, z + dome * (1 - share**2)) for x, y in outline])
    rows.append([(x, y, z - thick) for x, y in outline])
    return Part(rows, stuff, **more)


def turn(axis, degrees):
    c, s = np.cos(np.radians(degrees)), np.sin(np.radians(degrees))
    return {"x": [[1, 0, 0], [0, c, -s], [0, s, c]], "y": [[c, 0, s], [0, 1, 0], [-s, 0, c]], "z": [[c, -s, 0], [s, c, 0], [0, 0, 1]]}[axis]
