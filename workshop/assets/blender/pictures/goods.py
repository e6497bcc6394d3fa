"""What is gathered, mined, felled and grown."""

import math
import random

import numpy as np

from finishes import linear
from pictures.stuffs import (
    BONE,
    DARK_LEATHER,
    FURRY,
    GOLD,
    IRON,
    LEATHER,
    PAINTED,
    ROPE,
    cloth,
    glowing,
    hide,
    metal,
    paper,
    shades,
    smooth,
    stone,
    straw,
    wood,
)
from shapes import ball, blend, box, eased, gem, lathe, loft, moved, painted, plate, ring, rock, sheet, tube


def lump(seed, size, finish, planes=14, detail=4):
    """A stone in all its detail: pictures need no plain form."""
    return rock(seed, size, finish, 60, planes=planes, detail=detail).high


def heap(make, count, spread, seed, lift=0.5):
    """Many small things in a loose heap."""
    chance, parts = random.Random(seed), []
    for i in range(count):
        reach = math.sqrt((i + 0.3) / count) * spread
        angle = i * 2.39996
        y = (1 - reach / spread) * spread * lift
        turn = [chance.uniform(0, 6.28) for _ in range(3)]
        part = make(i, chance)
        parts += moved(part if isinstance(part, list) else [part], math.cos(angle) * reach, y, math.sin(angle) * reach, turn)
    return parts


# ---- wood, metal, hide ----------------------------------------------------------------------------------------------


def logs(colour, mat):
    bark = wood(colour, scale=1.1, relief=1.4)
    light = tuple(min(1, c * 1.9 + 0.03) for c in shades(colour)[1])
    cut = wood(light, scale=2.5, edge=0.1)
    parts = []
    for x, y, long, turn in ((-0.23, 0, 1.3, 0.05), (0.23, 0.01, 1.22, -0.04), (0.0, 0.38, 1.34, 0.02)):
        trunk = lathe([(0.225, -long / 2), (0.21, 0), (0.215, long / 2)], bark, 18, crease=60)
        ends = [lathe([(0.19, long / 2), (0.17, long / 2 + 0.012), (0.0, long / 2 + 0.014)], cut, 18, crease=20)]
        ends += [ring(r, 0.008, bark).at(0, long / 2 + 0.012) for r in (0.06, 0.12)]
        twig = tube([(0.1, -0.2, 0.1), (0.26, -0.12, 0.26), (0.3, -0.08, 0.3)], [0.06, 0.045, 0.04], bark, 8, (False, True))
        log = moved([trunk, *ends] + ([twig] if y else []), turn=(math.pi / 2, 0, 0))
        parts += moved(log, x, y, 0, (0, turn, 0))
    return moved(parts, turn=(0, 0.5, 0))


def boards(colour, mat):
    """Three boards, fanned out with their broad sides to the eye."""
    finish = wood(colour, scale=0.9)
    parts = []
    for k, (x, turn, long) in enumerate(((-0.3, 0.13, 1.5), (0.3, -0.11, 1.44), (0.0, 0.01, 1.62))):
        board = box(0.36, long, 0.085, finish, tone=0.92 + 0.08 * k)
        nails = [ball(0.022, IRON, 1).at(0, y, 0.05) for y in (0.12, long - 0.12)]
        parts += moved([board, *nails], x, -long / 2, 0.1 * k, (0, 0, turn))
    return moved(parts, turn=(0, 0, -0.85))


def ore(colour, mat):
    dark = shades("#5e5750")[1]
    parts = [lump(5, (0.62, 0.5, 0.52), stone("#635c55"), 12)]
    vein = glowing(colour, 0.05, 0.25) if mat != "ferro" else metal("#8f7a6c", 0.4)
    vein.metal, vein.rough = 0.85, 0.28
    vein.named()
    for i, (x, y, z, size) in enumerate(
        ((0.0, 0.42, 0.12, 0.2), (-0.3, 0.3, 0.22, 0.16), (0.32, 0.22, 0.25, 0.17), (0.08, 0.08, 0.5, 0.15), (-0.2, 0.02, 0.45, 0.11), (0.2, 0.42, -0.1, 0.13))
    ):
        way = np.array([x, y + 0.12, z])
        turn = (math.atan2(way[2], way[1]), 0, -math.atan2(way[0], math.hypot(way[1], way[2])))
        parts.append(gem(size * 0.72, vein, 1.9, 6, i * 0.3).at(x * 0.92, y * 0.9, z * 0.92, turn))
    return parts


def ingots(colour, mat):
    finish = metal(colour, 0.28, scale=1.0)
    mark = metal(shades(colour, 0.5)[0], 0.4)
    bar = [
        loft([(0, 0.52, 0.2), (0.02, 0.54, 0.22), (0.2, 0.46, 0.15), (0.22, 0.44, 0.13)], finish, 4 * 9, square=9, crease=30),
        box(0.34, 0.012, 0.1, mark).at(0, 0.215),
    ]
    return moved([*moved(bar, 0, 0, -0.25, (0, 0.05, 0)), *moved(bar, 0.04, 0, 0.25, (0, -0.04, 0)), *moved(bar, 0, 0.225, 0.0, (0, 0.35, 0))], turn=(0, 0.5, 0))


def pelt(colour, kind):
    outline = [
        (0, 0.78), (0.13, 0.74), (0.2, 0.56), (0.36, 0.52), (0.56, 0.66), (0.66, 0.56), (0.5, 0.34), (0.4, 0.1), (0.4, -0.2),
        (0.5, -0.4), (0.64, -0.62), (0.52, -0.72), (0.34, -0.58), (0.16, -0.6), (0.05, -0.82),
    ]
    outline = outline[::-1] + [(-x, y) for x, y in outline[1:]]
    finish = {
        "escamado": metal(colour, 0.45, metal=0.25, scale=1.1, relief=1.6),
        "draconico": metal(colour, 0.4, metal=0.35, scale=0.8, relief=2.4, edge=0.9),
        "selvagem": hide(colour, scale=0.8, relief=1.3),
    }.get(kind, hide(colour))
    flat = plate(outline, 0.05 if kind != "grosso" else 0.11, finish, 0.02)
    parts = [subdivided(flat, 3)]
    if kind == "selvagem":
        parts[0].finish = FURRY
        painted(parts[0], lambda x, y, z: blend(linear("#5a3c20"), linear("#b98a52"), eased(np.abs(x), 0.05, 0.5)), (0, 0.9, 0))
    fold = lambda x, y, z: (x, y, z + 0.07 * np.sin(5 * x + 2 * y) + 0.05 * np.cos(6 * y) - 0.25 * x * x)
    if kind == "grosso":
        parts += [parts[0].at(0.1, -0.12, -0.14, (0, 0, 0.25)), parts[0].at(-0.05, -0.2, -0.28, (0, 0, -0.2))]
    return moved([part.bent(fold) for part in parts], turn=(-0.35, 0.3, -0.35))


def subdivided(part, levels):
    import bmesh

    from shapes import of_bmesh, to_bmesh

    mesh = to_bmesh(part)
    bmesh.ops.triangulate(mesh, faces=mesh.faces[:])
    for _ in range(levels):
        bmesh.ops.subdivide_edges(mesh, edges=mesh.edges[:], cuts=1, use_grid_fill=True)
    return of_bmesh(mesh, part.finish, crease=50)


def core(colour, mat):
    """The heart of a fallen boss: black rock round light."""
    parts = [lump(8, (0.5, 0.42, 0.48), stone("#2f2b29"), 12)]
    light = glowing(colour, 0.55, 0.1)
    parts.append(ball(0.34, light, 3).at(0, 0.08, 0.08))
    for i in range(7):
        angle = i * 0.9
        lean = 0.25 + 0.35 * (i % 3) / 2
        parts.append(gem(0.1 + 0.03 * (i % 2), light, 3.4, 6).at(0.24 * math.sin(angle), 0.22, 0.24 * math.cos(angle), (lean * math.cos(angle), 0, -lean * math.sin(angle))))
    return parts


# ---- fish -----------------------------------------------------------------------------------------------------------


def fish(back, belly, body, fins=(), tail=0.34, spots=None, extra=(), gloss=(0.35, 0.3, 0.0), eye=(0.62, 0.05, 0.045)):
    """A fish that looks up to the right: `body` is a line of (x, half-height, half-width)."""
    back, belly = linear(back), linear(belly)
    points = [(x, 0, 0) for x, _, _ in body]
    flesh = tube(points, [h for _, h, _ in body], PAINTED, 24, (True, True), crease=180)
    thin = np.interp(flesh.verts[:, 0], [x for x, _, _ in body], [w / max(h, 1e-3) for _, h, w in body])
    flesh.verts[:, 2] *= thin
    def skin(x, y, z):
        height = np.interp(x, [b[0] for b in body], [b[1] for b in body])
        rows = blend(belly, back, eased(y / np.maximum(height, 0.02), -0.35, 0.35))
        return rows * (0.9 + 0.2 * np.sin(x * 42) * np.sin(y * 42))[:, None]
    parts = [painted(flesh, skin, gloss)]
    dark = tuple(c * 0.75 for c in back)
    fin = lambda outline: painted(plate(outline, 0.025, PAINTED), lambda x, y, z: blend(dark, belly, eased(np.abs(y), 0.0, 0.6)), gloss)
    end = body[0][0]
    parts.append(fin([(end + 0.1, 0.04), (end - 0.1, tail * 0.75), (end - 0.3, tail), (end - 0.2, 0), (end - 0.3, -tail), (end - 0.1, -tail * 0.75), (end + 0.1, -0.04)]))
    parts += [fin(outline) for outline in fins]
    x, y, size = eye
    depth = float(np.interp(x, [b[0] for b in body], [b[2] for b in body])) * 0.86
    parts += [ball(size * 1.35, smooth("#d8c878", 0.2), 2, (1, 1, 0.5)).at(x, y, depth), ball(size, smooth("#0c0c0c", 0.08), 2, (1, 1, 0.6)).at(x, y, depth + size * 0.45)]
    for sx, sy, size in spots or ():
        height, width = (float(np.interp(sx, [b[0] for b in body], [b[i] for b in body])) for i in (1, 2))
        depth = width * math.sqrt(max(0, 1 - (sy / height) ** 2))
        parts.append(ball(size, smooth(tuple(c * 0.35 for c in back), 0.4), 1, (1, 1, 0.3)).at(sx, sy, depth))
    return moved([*parts, *extra], turn=(0, -0.5, 0.62))


PLAIN_BODY = [(-0.72, 0.07, 0.04), (-0.45, 0.15, 0.09), (-0.1, 0.27, 0.15), (0.25, 0.29, 0.16), (0.55, 0.22, 0.14), (0.74, 0.12, 0.09), (0.83, 0.03, 0.03)]
DEEP_BODY = [(-0.68, 0.08, 0.05), (-0.4, 0.24, 0.12), (-0.05, 0.42, 0.18), (0.3, 0.4, 0.19), (0.58, 0.25, 0.16), (0.78, 0.11, 0.09), (0.86, 0.04, 0.04)]
LONG_BODY = [(-0.95, 0.04, 0.03), (-0.5, 0.12, 0.1), (0, 0.19, 0.16), (0.4, 0.18, 0.15), (0.7, 0.1, 0.09), (0.95, 0.05, 0.04), (1.12, 0.01, 0.01)]
ROUND_BODY = [(-0.62, 0.05, 0.04), (-0.35, 0.18, 0.14), (0, 0.4, 0.3), (0.3, 0.46, 0.36), (0.55, 0.4, 0.32), (0.7, 0.24, 0.2), (0.74, 0.1, 0.1)]
TOP_FIN = [(-0.25, 0.2), (0.3, 0.26), (0.1, 0.42), (-0.2, 0.36)]
LOW_FIN = [(0.0, -0.2), (-0.22, -0.4), (-0.3, -0.36), (-0.25, -0.18)]


def spines(count, x0, x1, y, tall):
    step = (x1 - x0) / count
    line = [(x0, y)]
    for i in range(count):
        line += [(x0 + step * (i + 0.7), y + tall * (0.6 + 0.4 * math.sin(math.pi * (i + 1) / count))), (x0 + step * (i + 1), y + tall * 0.3)]
    return (line + [(x1, y)])[::-1]


FISHES = {
    "peixe": lambda: fish("#6d8496", "#d5dde0", PLAIN_BODY, (TOP_FIN[::-1], LOW_FIN[::-1])),
    "truta": lambda: fish(
        "#7a5f62", "#e0b8a6", [(x, h * 0.86, w) for x, h, w in PLAIN_BODY], (TOP_FIN[::-1], LOW_FIN[::-1]),
        spots=[(x, y, 0.03) for x, y in ((-0.45, 0.04), (-0.25, 0.1), (-0.1, 0.02), (0.05, 0.14), (0.2, 0.04), (0.32, 0.14), (0.4, 0.02), (-0.3, -0.02), (0.1, -0.06))],
    ),
    "robalo_salmoura": lambda: fish("#3f5a60", "#c9d8d4", PLAIN_BODY, (spines(6, -0.3, 0.4, 0.22, 0.26), LOW_FIN[::-1]), tail=0.3, gloss=(0.6, 0.25, 0)),
    "peixe_grande": lambda: fish("#4f6e38", "#d0cf9a", DEEP_BODY, ([(-0.3, 0.3), (0.35, 0.38), (0.2, 0.6), (-0.28, 0.5)][::-1], [(0, -0.36), (-0.2, -0.6), (-0.34, -0.3)][::-1]), tail=0.42, spots=[(-0.2, 0.2, 0.05), (0.05, 0.24, 0.05), (0.28, 0.18, 0.05)]),
    "esturjao": lambda: fish(
        "#4b545e", "#b9b7ac", LONG_BODY, ([(-0.6, 0.1), (-0.35, 0.14), (-0.55, 0.34)][::-1], [(-0.4, -0.1), (-0.62, -0.28), (-0.62, -0.08)][::-1]), tail=0.3, eye=(0.72, 0.03, 0.03),
        extra=[lathe([(0.05, 0), (0, 0.08)], BONE, 5).at(-0.3 + 0.17 * i, 0.15 + 0.035 * math.sin(i * 0.7)) for i in range(6)]
        + [tube([(0.84, -0.05, s), (0.9, -0.16, s * 1.6), (0.86, -0.24, s * 2)], [0.014, 0.01, 0.004], BONE, 5) for s in (0.02, -0.02)],
    ),
    "peixe_abissal": lambda: fish(
        "#20204f", "#5a4a9a", ROUND_BODY, (spines(5, -0.35, 0.25, 0.34, 0.22), [(-0.1, -0.32), (-0.3, -0.5), (-0.38, -0.2)][::-1]), tail=0.3, gloss=(0.2, 0.35, 0), eye=(0.48, 0.14, 0.07),
        extra=[tube([(0.35, 0.42, 0), (0.5, 0.78, 0), (0.8, 0.86, 0), (0.95, 0.68, 0)], [0.03, 0.02, 0.015, 0.012], smooth("#2b2b60"), 6), ball(0.1, glowing("#7fe8ff", 3.0), 2).at(0.96, 0.6)]
        + [lathe([(0.035, 0), (0, 0.17)], BONE, 5).at(0.58 + 0.03 * i, -0.14 - 0.02 * (i % 2), 0.24 - 0.08 * i, (0, 0, 0)) for i in range(5)],
    ),
}


# ---- plants, farm and field -----------------------------------------------------------------------------------------


def leaf(long, wide, finish, bend=0.3):
    """A leaf that grows from the origin along y and bows toward +z."""
    def shape(u, v):
        t = (v + 1) / 2
        half = wide * np.sin(np.pi * np.clip(t * 0.94 + 0.05, 0, 1)) ** 0.8
        return u * half, t * long, bend * long * t * t + 0.25 * half * np.abs(u)
    return sheet(wide * 2, long, finish, shape, 6, 14, 0.012)


def flower(colour, heart="#e8c860", petals=6, size=0.2):
    petal = leaf(size, size * 0.42, smooth(colour, 0.6, glow=tuple(c * 0.25 for c in shades(colour)[1])), 0.1)
    parts = [petal.at(turn=(0.9, math.tau * i / petals, 0)) for i in range(petals)]
    # Turns happen about x first: the petals are laid out round the stem afterwards.
    return [*parts, ball(size * 0.28, smooth(heart, 0.5), 2).at(0, 0.03)]


def herb(petals, leaves="#4e7a2c", count=3):
    green = smooth(leaves, 0.6)
    parts = []
    for i in range(count):
        angle = (i - (count - 1) / 2) * 0.42
        top = (math.sin(angle) * 0.95, math.cos(angle) * 0.95 - 0.1 * abs(i - 1), 0.06 * i)
        parts.append(tube([(0, -0.45, 0), (top[0] * 0.4, 0.2, 0), top], [0.03, 0.024, 0.018], green, 7))
        parts += moved(flower(petals, size=0.3), *top, (0.75, 0, -angle * 0.7))
    for i in range(6):
        parts.append(leaf(0.55, 0.11, green).at(0, -0.35 + 0.07 * i, 0, (0.7, i * 1.9, 0)))
    return moved(parts, turn=(0, 0, -0.25))


def sack(finish, fill=None, tall=0.85, cord=ROPE):
    body = loft([(0, 0.3, 0.24), (0.05, 0.4, 0.32), (0.3, 0.46, 0.36), (0.55, 0.38, 0.3), (0.72, 0.2, 0.17), (0.78, 0.17, 0.14), (0.88, 0.26, 0.22), (0.95, 0.3, 0.25)], finish, 26, (True, False), crease=180)
    body = body.bent(lambda x, y, z: (x * (1 + 0.05 * np.sin(y * 9 + x * 8)), y, z * (1 + 0.06 * np.cos(x * 14 + y * 5))))
    return [body, ring(0.175, 0.028, cord).at(0, 0.77, 0, scale=(1, 1, 0.86)), *(fill or [])]


def pouch(sprout):
    """Seeds: a small sack with the plant that grows from them."""
    return [*moved(sack(hide("#9a7448"), cord=LEATHER), scale=0.9), *moved(sprout, 0, 0.72, 0)]


def wheat(count=11, cord=True):
    stalk, grain = straw("#c39a44"), smooth("#d9ab48", 0.55)
    parts = []
    for i in range(count):
        angle, reach = i * 2.4, 0.05 + 0.03 * (i % 3)
        lean = (0.22 * math.cos(angle), 0, -0.22 * math.sin(angle))
        ear = [tube([(0, -0.65, 0), (0, 0.3, 0)], 0.016, stalk, 5)]
        for k in range(6):
            for side in (-1, 1):
                ear.append(ball(0.045, grain, 1, (0.8, 1.7, 0.8)).at(side * 0.035, 0.3 + 0.07 * k, 0.015 * (k % 2), (0, 0, -side * 0.35)))
        parts += moved(ear, reach * math.sin(angle), 0.0, reach * math.cos(angle), lean)
    if cord:
        parts.append(ring(0.12, 0.035, ROPE).at(0, -0.12))
    return moved(parts, turn=(0, 0, -0.5))


def turnip():
    root = loft([(-0.62, 0.004, 0.004), (-0.45, 0.025, 0.025), (-0.3, 0.1, 0.1), (-0.05, 0.33, 0.33), (0.12, 0.37, 0.37), (0.27, 0.26, 0.26), (0.33, 0.08, 0.08)], PAINTED, 24, crease=180)
    painted(root, lambda x, y, z: blend(linear("#efe2cc"), linear("#a03a78"), eased(y, -0.1, 0.14)), (0, 0.45, 0))
    return moved([root, *[leaf(0.62, 0.13, smooth("#4c8a34", 0.5), 0.25).at(0, 0.3, 0, (0.35, i * 1.26, 0)) for i in range(5)]], turn=(0, 0, -0.35))


def roots(colour, seed, arms=4, body=0.12, man=False):
    finish = hide(colour, scale=1.4, relief=1.0)
    chance = random.Random(seed)
    parts = [loft([(-0.32, body * 0.7, body * 0.7), (-0.1, body * 1.35, body * 1.2), (0.12, body * 1.1, body), (0.3, body * 1.3, body * 1.1), (0.42, body * 0.6, body * 0.6)], finish, 14, crease=180)]
    for i in range(arms):
        side = -1 if i % 2 else 1
        low = i < 2
        start = (side * 0.06, -0.28 if low else 0.16, 0)
        middle = (side * (0.16 if low else 0.32), start[1] - (0.2 if low else 0.05), chance.uniform(-0.05, 0.08))
        end = (side * (0.2 if low else 0.48), start[1] - (0.5 if low else -0.12 if man else 0.25), chance.uniform(-0.05, 0.1))
        parts.append(tube([start, middle, end], [body * 0.75, body * 0.5, 0.008], finish, 9))
    parts += [tube([(0, 0.2 * i - 0.2, 0.08), (0.12 * (-1) ** i, 0.2 * i - 0.26, 0.2), (0.2 * (-1) ** i, 0.2 * i - 0.4, 0.22)], [0.02, 0.012, 0.003], finish, 5) for i in range(3)]
    return parts


def greens(count=5, long=0.45, wide=0.1, colour="#4c7e30"):
    return [leaf(long, wide, smooth(colour, 0.55), 0.25).at(0, 0, 0, (0.45, i * math.tau / count, 0)) for i in range(count)]


def berries(colour="#4a2a7a"):
    parts = [leaf(0.75, 0.2, smooth("#3c6a2a", 0.5), 0.15).at(0, 0.1, -0.1, (0.5, 0, turn)) for turn in (-1.2, 0.1, 1.3)]
    for i in range(7):
        angle = i * 0.9
        parts.append(ball(0.17, smooth(colour, 0.12), 3).at(0.27 * math.cos(angle) * (i > 0), 0.1 * math.sin(2 * angle) - 0.1, 0.27 * math.sin(angle) * (i > 0) + 0.1))
    return parts


def garlic():
    skin = smooth("#ece2d0", 0.5)
    parts = [loft([(-0.28, 0.03, 0.03), (-0.24, 0.1, 0.1), (0, 0.2, 0.17), (0.2, 0.1, 0.09), (0.36, 0.03, 0.03)], skin, 12, crease=180).at(0.17 * math.cos(i * 1.05), 0, 0.17 * math.sin(i * 1.05), (0.18 * math.sin(i * 1.05), 0, -0.18 * math.cos(i * 1.05))) for i in range(6)]
    return [*parts, tube([(0, 0.2, 0), (0.02, 0.5, 0), (0.14, 0.78, 0.03)], [0.08, 0.05, 0.035], smooth("#d6cca4", 0.6), 9, (False, True)), *[tube([(0, -0.26, 0), (0.1 * math.cos(i), -0.36, 0.1 * math.sin(i))], [0.012, 0.003], BONE, 4) for i in range(7)]]


def feather():
    vane = sheet(0.4, 1.5, cloth("#e9e6de"), lambda u, v: (u * 0.2 * np.sqrt(np.clip(1 - (v * 0.97) ** 4, 0, 1)) * (1 - 0.25 * v) + 0.12 * v * v, v * 0.75 + 0.1 * np.abs(u), 0.06 * np.abs(u) + 0.02 * np.sin(v * 60 + np.abs(u) * 8)), 20, 120, 0.008)
    quill = tube([(0.24, -1.1, 0.03), (0.1, -0.6, 0.03), (0, 0, 0.035), (0.1, 0.72, 0.02)], [0.018, 0.022, 0.016, 0.004], BONE, 6)
    return moved([vane, quill], turn=(0, 0, -0.6))


def fleece():
    wool = cloth("#ebe3d2", scale=0.8, relief=1.2)
    return heap(lambda i, chance: ball(chance.uniform(0.17, 0.24), wool, 3), 26, 0.55, 3, 0.75)


def milk():
    clay = smooth("#a8643c", 0.55)
    jug = lathe([(0, 0), (0.26, 0), (0.36, 0.2), (0.36, 0.42), (0.24, 0.72), (0.2, 0.86), (0.25, 0.98), (0.22, 0.98), (0.17, 0.86)], clay, 32, crease=60)
    spout = loft([(0.86, 0.06, 0.04, -0.16), (0.99, 0.09, 0.06, -0.24)], clay, 12, (False, False))
    return [jug, spout, lathe([(0.2, 0.93), (0, 0.935)], smooth("#fbf6ea", 0.25), 28), tube([(0.19, 0.88, 0), (0.44, 0.9, 0), (0.52, 0.65, 0), (0.34, 0.38, 0)], 0.045, clay, 10), ring(0.34, 0.018, smooth("#e8d9b8", 0.5)).at(0, 0.48)]


def pearl():
    shell = lathe([(0, -0.26), (0.3, -0.22), (0.55, -0.05), (0.62, 0.08), (0.58, 0.08), (0.3, -0.1), (0, -0.14)], smooth("#b9a390", 0.35), 40, squash=(1, 0.9), crease=60)
    shell = shell.bent(lambda x, y, z: (x, y + 0.03 * np.sin(np.arctan2(x, z) * 13) * np.hypot(x, z), z))
    lid = shell.at(0, 0.12, -0.4, (-1.75, 0, 0))
    return [shell, lid, ball(0.25, metal("#f3ecf6", 0.12, metal=0.45, relief=0.0), 4).at(0, 0.1, 0.08)]


def bone():
    shaft = tube([(0, -0.55, 0), (0.02, 0, 0), (0, 0.55, 0)], [0.11, 0.085, 0.11], BONE, 14)
    return moved([shaft, *[ball(0.15, BONE, 3).at(x, y, 0) for x in (-0.1, 0.1) for y in (-0.6, 0.6)]], turn=(0, 0, -0.72))


def raw_meat():
    def colour(x, y, z):
        fat = eased(np.sin(7 * x + 4 * np.sin(5 * y)) * np.cos(4 * z + 3 * y), 0.55, 0.85)
        return blend(blend(linear("#8f1c1c"), linear("#c8443c"), eased(y, -0.3, 0.4)), linear("#efc9b4"), fat)
    meat = painted(ball(0.5, PAINTED, 5, (1.05, 0.72, 0.7)).at(0.1), colour, (0, 0.28, 0))
    return moved([meat, tube([(-0.35, 0, 0), (-0.85, -0.02, 0)], 0.075, BONE, 12), ball(0.12, BONE, 3).at(-0.88, 0.08), ball(0.12, BONE, 3).at(-0.88, -0.09)], turn=(0, -0.2, 0.6))


def bolts():
    parts = []
    for k, colour in enumerate(("#b99a6a", "#8c3527", "#3c5c8c")):
        roll = lathe([(0, -0.5), (0.19, -0.5), (0.2, -0.49), (0.2, 0.49), (0.19, 0.5), (0, 0.5)], cloth(colour), 28, crease=40)
        wound = [ring(r, 0.006, cloth(shades(colour, 0.4)[0])).at(0, 0.5) for r in (0.06, 0.11, 0.155)]
        parts += moved([roll, *wound], *((-0.21, 0, 0), (0.21, 0, 0), (0, 0.35, 0))[k], (math.pi / 2, 0, 0))
    return moved(parts, turn=(0, 0.55, 0))


GOODS = {
    "erva_vermelha": lambda: herb("#d8262c"),
    "erva_azul": lambda: herb("#3a78f0"),
    "flor_gelo": lambda: herb("#cfeaff", "#7fa8b8", 1) + moved([gem(0.07, glowing("#bfe6ff", 0.8), 3).at(0.16 * math.cos(i), -0.3, 0.16 * math.sin(i), (0.4 * math.sin(i), 0, -0.4 * math.cos(i))) for i in range(6)], -0.1),
    "raiz_brejo": lambda: moved([*roots("#55603a", 5, 4, 0.15), *moved(greens(4, 0.4, 0.08, "#76a03c"), 0, 0.4)], turn=(0, 0, -0.4)),
    "tecido": bolts,
    "pena": feather,
    "osso": bone,
    "carne_crua": raw_meat,
    "pergaminho_branco": lambda: blank_sheet(),
    "sal_cinza": lambda: bowl(heap(lambda i, c: box(0.13, 0.13, 0.13, smooth("#b9b6b0", 0.3)), 30, 0.36, 4, 0.6)),
    "farinha": lambda: sack(cloth("#cdb88e"), [loft([(0.86, 0.26, 0.22), (0.98, 0.2, 0.17), (1.06, 0.05, 0.05)], cloth("#f6efe0"), 20, (False, True), crease=180)]),
    "trigo": wheat,
    "nabo": turnip,
    "ovo": lambda: [painted(ball(0.4, PAINTED, 5).bent(lambda x, y, z: (x * (1 - 0.35 * np.clip(y, 0, 1)), y * (1.22 + 0.25 * np.clip(y, 0, 1)), z * (1 - 0.35 * np.clip(y, 0, 1)))), lambda x, y, z: blend(linear("#efdcc0"), linear("#b98a5c"), eased(np.sin(23 * x + 5 * np.sin(17 * y)) * np.sin(21 * z + 13 * y), 0.86, 0.95)), (0, 0.45, 0)).at(turn=(0, 0, -0.45))],
    "leite": milk,
    "la": fleece,
    "esterco": lambda: heap(lambda i, c: ball(c.uniform(0.16, 0.24), hide("#5a4126", scale=2, relief=1.5), 3, (1.2, 0.7, 1)), 16, 0.5, 9, 0.9) + [tube([(x, 0.1, 0.3), (x + 0.2, 0.4, 0.35)], 0.012, straw(), 4) for x in (-0.3, 0.05, 0.2)],
    "perola": pearl,
    "bandagem": lambda: moved([p for k, (x, y) in enumerate(((-0.26, 0), (0.26, 0), (0, 0.4))) for p in moved([lathe([(0, 0), (0.22, 0), (0.23, 0.02), (0.23, 0.36), (0.22, 0.38), (0, 0.38)], cloth("#ece5d4"), 30, crease=40), *[ring(r, 0.008, cloth("#a89c84")).at(0, 0.385) for r in (0.05, 0.1, 0.15, 0.19)]], x, y, 0, (math.pi / 2, 0, 0))] + [sheet(0.3, 0.5, cloth("#ece5d4"), lambda u, v: (0.48 + (v + 1) * 0.22, -0.22 + 0.03 * np.sin(v * 4), 0.18 + u * 0.16), 6, 10, 0.015)], turn=(0, 0.35, 0)),
}


def blank_sheet():
    page = sheet(0.9, 1.2, paper("#e6d8b4"), lambda u, v: (u * 0.45, v * 0.6, 0.06 * v * v + 0.14 * np.clip(u * v, 0, 1) ** 3), 24, 24, 0.012)
    return moved([page, page.at(0.08, 0.02, -0.05, (0, 0, -0.1)), page.at(0.14, 0.06, -0.1, (0, 0, -0.22))], turn=(0, 0.1, -0.3))


def bowl(content, finish=None, size=1.0):
    finish = finish or wood("#8a6038", scale=1.2)
    shell = lathe([(0, -0.32), (0.22, -0.32), (0.44, -0.12), (0.55, 0.1), (0.5, 0.1), (0.4, -0.08), (0, -0.14)], finish, 36, crease=60)
    return [shell, *content]


# ---- reagents -------------------------------------------------------------------------------------------------------

REAGENTS = {
    "perola_negra": lambda: heap(lambda i, c: ball(0.2, metal("#2a2a36", 0.1, metal=0.7, relief=0.0), 3), 7, 0.42, 2, 0.7),
    "musgo_sangue": lambda: heap(lambda i, c: ball(c.uniform(0.12, 0.2), cloth("#a01c1c", scale=3, relief=2.5), 3, (1, 0.7, 1)), 20, 0.5, 5, 0.55) + [tube([(0.2 * math.cos(i), 0.2, 0.2 * math.sin(i)), (0.3 * math.cos(i), 0.5, 0.3 * math.sin(i))], [0.02, 0.012], cloth("#d8443a"), 5) for i in range(8)],
    "alho": garlic,
    "ginseng": lambda: moved([*roots("#cfa468", 3, 4, 0.1), *roots("#c2935a", 8, 4, 0.08)[:5]], turn=(0, 0, -0.6)),
    "mandragora": lambda: moved([*roots("#7d5a38", 2, 4, 0.17, True), *moved(greens(5, 0.5, 0.12), 0, 0.4), ball(0.035, smooth("#160e08")).at(-0.06, 0.3, 0.18), ball(0.035, smooth("#160e08")).at(0.08, 0.3, 0.18), ball(0.05, smooth("#160e08"), 2, (0.7, 1.2, 0.5)).at(0.01, 0.18, 0.17)], turn=(0, 0, -0.15)),
    "erva_moura": berries,
    "seda_aranha": lambda: moved([lathe([(0, -0.62), (0.05, -0.62), (0.05, 0.62), (0, 0.62)], wood(), 10), *[ring(0.06 + 0.24 * math.cos((i - 8) / 8.5 * 1.5), 0.03, cloth("#eef0f4")).at(0, (i - 8) * 0.05, 0, (0.1 * (-1) ** i, 0, 0.06)) for i in range(17)], tube([(0.2, -0.2, 0.2), (0.5, -0.4, 0.3), (0.3, -0.65, 0.3), (0.65, -0.8, 0.2)], 0.012, cloth("#eef0f4"), 5)], turn=(0, 0, -0.6)),
    "cinza_sulfurosa": lambda: [loft([(0, 0.62, 0.56), (0.06, 0.55, 0.5), (0.3, 0.28, 0.26), (0.42, 0.1, 0.1), (0.45, 0.02, 0.02)], stone("#d2b536", scale=2.2, relief=1.4), 30, crease=180), *heap(lambda i, c: lump(i, (0.1, 0.09, 0.08), stone("#e8cf4a" if i % 3 else "#6d6a5c"), 8, 2), 12, 0.6, 6, 0.3)],
}

SEEDS = {
    "semente_trigo": lambda: moved(wheat(5, False), 0.1, 0.35, 0, (0, 0, 0.4), 0.62),
    "semente_nabo": lambda: moved(turnip(), 0, 0.42, 0.0, (0, 0, 0.25), 0.72),
    "semente_erva_vermelha": lambda: moved(herb("#d8262c"), 0, 0.4, 0, (0, 0, 0.25), 0.62),
    "semente_erva_azul": lambda: moved(herb("#3a78f0"), 0, 0.4, 0, (0, 0, 0.25), 0.62),
    "muda_alho": lambda: moved(garlic(), 0, 0.36, 0, scale=0.9),
    "muda_ginseng": lambda: moved(roots("#cfa468", 3, 4, 0.13), 0, 0.5, 0, (0, 0, 0.2), 0.95),
    "muda_mandragora": lambda: moved(REAGENTS["mandragora"](), 0, 0.45, 0, scale=0.8),
    "muda_erva_moura": lambda: moved(berries(), 0, 0.4, 0, scale=0.95),
}
