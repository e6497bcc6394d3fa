"""Maps, charts, scrolls and deeds. Signs and seals are stamped on afterwards, by signs.ts."""

import math
import random

import numpy as np

from pictures.stuffs import BRASS, DARK_WOOD, GOLD, INK, ROPE, cloth, glowing, metal, paper, shades, smooth, wood
from shapes import ball, box, gem, lathe, moved, plate, ring, sheet, tube


def bowed(x, y):
    return 0.05 * np.sin(2.6 * x + 0.6) + 0.1 * y * y


def line(points, width, finish, lift=0.012):
    """A stroke of ink on a bowed sheet."""
    points = np.array(points, float)
    fine = []
    for a, b in zip(points, points[1:]):
        fine += [a + (b - a) * t for t in np.linspace(0, 1, 6, endpoint=False)]
    fine.append(points[-1])
    return tube([(x, y, float(bowed(x, y)) + lift) for x, y in fine], width, finish, 5)


def torn(seed, wide, tall, depth):
    """The outline of a sheet that has been through much."""
    chance = random.Random(seed)
    corners = [(-wide, -tall), (wide, -tall), (wide, tall), (-wide, tall)]
    outline = []
    for (ax, ay), (bx, by) in zip(corners, corners[1:] + corners[:1]):
        for i in range(9):
            t = i / 9
            outline.append((ax + (bx - ax) * t + chance.uniform(-depth, depth), ay + (by - ay) * t + chance.uniform(-depth, depth)))
    return outline


def parchment(outline, colour):
    from pictures.goods import subdivided

    page = subdivided(plate(outline, 0.012, paper(colour), crease=60), 2)
    return page.bent(lambda x, y, z: (x, y, z + bowed(x, y)))


CROSS = smooth("#b01a12", 0.7)
TILT = (-0.12, 0.12, 0.16)


def treasure_map(tier):
    """Torn, with a dotted way and a cross; higher ones are older and their way is longer."""
    colour = ("#d9c18c", "#d3b67c", "#c9a66a", "#b8935a", "#a67f4c")[tier - 1]
    parts = [parchment(torn(tier, 0.62, 0.5, 0.035 + 0.006 * tier), colour)]
    chance = random.Random(tier * 7)
    way = [(-0.46, -0.34)]
    for i in range(tier + 1):
        way.append((-0.46 + 0.76 * (i + 1) / (tier + 1), -0.34 + 0.5 * (i + 1) / (tier + 1) + chance.uniform(-0.14, 0.14)))
    for (ax, ay), (bx, by) in zip(way, way[1:]):
        steps = max(2, round(math.hypot(bx - ax, by - ay) / 0.1))
        for s in range(steps):
            t0, t1 = s / steps, (s + 0.55) / steps
            parts.append(line([(ax + (bx - ax) * t0, ay + (by - ay) * t0), (ax + (bx - ax) * t1, ay + (by - ay) * t1)], 0.02, INK))
    x, y = way[-1]
    parts += [line([(x - 0.12, y - 0.12), (x + 0.12, y + 0.12)], 0.04, CROSS, 0.02), line([(x - 0.12, y + 0.12), (x + 0.12, y - 0.12)], 0.04, CROSS, 0.02)]
    parts += [line([(hx - 0.09, hy), (hx, hy + 0.13), (hx + 0.09, hy)], 0.014, INK) for hx, hy in ((-0.3, 0.2), (-0.14, 0.26), (0.25, -0.3))[: 1 + tier // 2]]
    if tier >= 4:
        parts.append(lathe([(0.1, 0), (0.12, 0.02), (0.09, 0.04), (0, 0.045)], metal("#c0392b" if tier == 4 else "#e0a83c", 0.35), 18).at(-0.5, 0.38, 0.05, (math.pi / 2, 0, 0)))
    return moved(parts, turn=TILT)


def chart(kind):
    """Clean, framed, and between two rods."""
    wide, tall = (0.5, 0.42) if kind == "carta_local" else (0.62, 0.46)
    colour = {"carta_nautica": "#b9cbd0", "mapa_mundi": "#e6d4a4"}.get(kind, "#ead9b0")
    parts = [parchment([(-wide, -tall), (0, -tall), (wide, -tall), (wide, 0), (wide, tall), (0, tall), (-wide, tall), (-wide, 0)], colour)]
    edge = smooth("#8a2a1a", 0.8) if kind != "carta_nautica" else smooth("#1f4a6a", 0.8)
    w, t = wide - 0.07, tall - 0.07
    parts.append(line([(-w, -t), (w, -t), (w, t), (-w, t), (-w, -t)], 0.014, edge))
    if kind == "carta_local":
        parts += [line([(-0.16, -0.1), (-0.16, 0.06), (0, 0.2), (0.16, 0.06), (0.16, -0.1), (-0.16, -0.1)], 0.026, INK)]
    elif kind == "carta_regiao":
        parts += [line([(x - 0.13, y), (x, y + 0.2), (x + 0.13, y)], 0.024, INK) for x, y in ((-0.34, 0.02), (-0.14, 0.1))]
        parts += [line([(-0.45, -0.25), (-0.1, -0.12), (0.1, -0.24), (0.45, -0.05)], 0.03, smooth("#2a6a9a", 0.7)), line([(0.28, 0.1), (0.28, 0.26)], 0.03, smooth("#3f7a2c", 0.8)), line([(0.2, 0.18), (0.36, 0.18)], 0.05, smooth("#3f7a2c", 0.8))]
    elif kind == "carta_nautica":
        for i in range(8):
            angle = i * math.tau / 8
            reach = 0.3 if i % 2 == 0 else 0.16
            parts.append(line([(0, 0), (math.sin(angle) * reach, math.cos(angle) * reach)], 0.022 if i % 2 == 0 else 0.014, edge if i else CROSS))
        parts += [line([(x, y), (x + 0.06, y + 0.04), (x + 0.12, y), (x + 0.18, y + 0.04)], 0.012, edge) for x, y in ((-0.5, -0.3), (0.28, -0.3), (-0.5, 0.24), (0.3, 0.26))]
    else:
        for cx in (-0.24, 0.24):
            parts.append(line([(cx + 0.23 * math.cos(a), 0.26 * math.sin(a)) for a in np.linspace(0, math.tau, 24)], 0.016, INK))
        land = smooth("#4f7a34", 0.8)
        parts += [line(way, 0.045, land) for way in ([(-0.36, 0.1), (-0.25, 0.0), (-0.3, -0.12)], [(-0.14, 0.08), (-0.12, -0.04)], [(0.12, 0.05), (0.25, 0.12), (0.34, 0.02)], [(0.22, -0.14), (0.3, -0.1)])]
    rod = lambda y: [tube([(-wide - 0.08, y, 0.06), (wide + 0.08, y, 0.06)], 0.045, DARK_WOOD, 12, (True, True)), *[ball(0.065, BRASS, 2).at(s * (wide + 0.1), y, 0.06) for s in (-1, 1)]]
    return moved([*parts, *rod(tall), *rod(-tall)], turn=TILT)


def scroll(colour="#e2d0a4", rods=None, ribbon=None):
    """Rolled at both ends with room for a sign between: it faces the camera, so that the sign can be stamped on."""
    page = sheet(0.84, 1.0, paper(colour), lambda u, v: (u * 0.42, v * 0.46, 0.015 * np.sin(5 * v)), 12, 12, 0.012)
    parts = [page]
    for y in (0.5, -0.5):
        parts.append(tube([(-0.43, y, 0.06), (0.43, y, 0.06)], 0.1, paper(colour), 22, (True, True)))
        if rods:
            parts += [tube([(-0.52, y, 0.06), (0.52, y, 0.06)], 0.045, rods, 12, (True, True)), *[ball(0.07, rods, 3).at(s * 0.53, y, 0.06) for s in (-1, 1)]]
    if ribbon:
        parts.append(tube([(0.28, 0.62, 0.1), (0.3, 0.2, 0.06), (0.27, -0.4, 0.09)], [0.03, 0.03, 0.03], ribbon, 4).at(scale=(1, 1, 0.4)))
    return parts


# The roll of each spell circle grows richer; the seal's colour comes with the sign.
SCROLLS = {
    "rolo_simples": lambda: scroll(),
    "rolo_madeira": lambda: scroll("#dfc894", DARK_WOOD),
    "rolo_latao": lambda: scroll("#d9bd84", BRASS),
    "rolo_ouro": lambda: scroll("#f0d48a", GOLD),
    "rolo_planta": lambda: scroll("#a9c0d8", BRASS),
    "rolo_escritura": lambda: scroll("#eadcb8", wood("#4a5a34")),
}
