"""Meals and potions. Meals lie on a board or in a bowl; bottles differ by form and by colour."""

import math

import numpy as np

from finishes import Finish, linear
from pictures.goods import FISHES, bowl, greens, heap, leaf, lump
from pictures.stuffs import BONE, BRASS, DARK_WOOD, GOLD, IRON, LEATHER, PAINTED, ROPE, STEEL, cloth, glowing, metal, shades, smooth, stone, wood
from shapes import ball, blend, box, eased, gem, lathe, loft, moved, painted, plate, ring, tube

# ---- meals ----------------------------------------------------------------------------------------------------------

CRUST = "#b87434"


def board(content, long=0.8, colour="#8f6238"):
    slab = loft([(-0.08, long, 0.46), (-0.06, long + 0.02, 0.48), (0, long + 0.02, 0.48), (0.015, long, 0.46)], wood(colour), 36, square=5, crease=40)
    return moved([slab, *content], turn=(0, 0.25, 0))


def stew(colour, chunks, steam=False):
    broth = lathe([(0.45, 0.0), (0, 0.02)], smooth(colour, 0.22), 32)
    parts = [broth]
    for i, chunk in enumerate(chunks):
        angle, reach = i * 2.4, 0.12 + 0.24 * math.sqrt(i / max(1, len(chunks)))
        parts += moved([chunk], reach * math.cos(angle), 0.03, reach * math.sin(angle), (0.4 * math.sin(i), angle, 0.3))
    return moved(bowl(parts), scale=1.1)


def roast(rows=((-0.3, 0.2), (0.1, 0.35), (0.5, 0.22)), colour="#8a4420"):
    dark = linear("#4c2210")
    meat = tube([(x, 0, 0) for x, _ in ((-0.5, 0), *rows, (0.65, 0))], [0.06, *[r for _, r in rows], 0.06], PAINTED, 24, crease=180)
    return painted(meat, lambda x, y, z: blend(linear(colour), dark, eased(np.sin(x * 22 + z * 6), 0.5, 0.9)), (0, 0.28, 0))


def drumstick():
    return [roast(((-0.2, 0.25), (0.1, 0.36), (0.4, 0.3))), tube([(-0.4, 0, 0), (-0.9, 0, 0)], [0.06, 0.055], BONE, 10), ball(0.09, BONE).at(-0.92, 0.05), ball(0.09, BONE).at(-0.92, -0.06)]


def loaf(long=0.62, colour=CRUST, scores=3, dark=None):
    body = painted(ball(0.5, PAINTED, 5, (long * 2, 0.62, 0.84)), lambda x, y, z: blend(linear("#e0b878"), linear(colour), eased(y + 0.06 * np.sin(9 * x) * np.cos(8 * z), -0.16, 0.2)), (0, 0.6, 0))
    cuts = [tube([(x - 0.08, 0.24, 0.26), (x, 0.315, 0.02), (x + 0.08, 0.24, -0.26)], [0.01, 0.05, 0.01], smooth("#f0d8a0", 0.8), 8).at(scale=(1, 1, 1)) for x in np.linspace(-0.32, 0.32, scores)]
    return [body, *cuts]


def pie(filling, lattice=True):
    crust = smooth(CRUST, 0.6)
    dish = lathe([(0, -0.2), (0.42, -0.2), (0.56, 0.06), (0.5, 0.08), (0.46, 0.02)], wood("#9a6a3c"), 36, crease=50)
    rim = [ball(0.075, crust, 2).at(0.53 * math.cos(i * math.tau / 22), 0.08, 0.53 * math.sin(i * math.tau / 22)) for i in range(22)]
    top = lathe([(0.5, 0.05), (0.34, 0.13), (0, 0.17)], smooth(filling, 0.3), 32, crease=180)
    bars = []
    if lattice:
        for k in (-0.27, 0, 0.27):
            half = math.sqrt(0.5 * 0.5 - k * k)
            line = [(k, 0.1 + 0.09 * (1 - (k * k + z * z) / 0.25), z) for z in np.linspace(-half, half, 9)]
            bars += [tube(line, 0.045, crust, 8), tube([(z, y + 0.02, x) for x, y, z in line], 0.045, crust, 8)]
    return [dish, top, *rim, *bars]


def chunk(kind):
    return {
        "carrot": lambda: lathe([(0.08, 0), (0.075, 0.06), (0, 0.062)], smooth("#e07a22", 0.4), 14),
        "green": lambda: leaf(0.2, 0.06, smooth("#4e8a2c", 0.5), 0.2),
        "meat": lambda: lump(3, (0.11, 0.08, 0.1), smooth("#7a3a1c", 0.35), 8, 3),
        "white": lambda: lump(4, (0.1, 0.07, 0.09), smooth("#efe2c4", 0.5), 8, 3),
        "mushroom": lambda: lathe([(0.03, -0.05), (0.03, 0.03), (0.1, 0.03), (0.08, 0.09), (0, 0.12)], smooth("#c9a878", 0.5), 14),
        "berry": lambda: ball(0.07, smooth("#5a2a8a", 0.15), 2),
    }[kind]()


def chunks(*kinds, count=11):
    return [chunk(kinds[i % len(kinds)]) for i in range(count)]


def browned(name):
    """A fish from the grill."""
    parts = FISHES[name]()
    for part in parts:
        if hasattr(part, "colour"):
            part.colour = blend(part.colour * 0.3, np.array(linear("#a8622a")), np.full(len(part.verts), 0.5))
            part.gloss[:] = (0, 0.35, 0)
    return moved(parts, turn=(0, 0, -0.62))


def ribs():
    parts = []
    for i in range(5):
        x = -0.42 + 0.21 * i
        parts.append(tube([(x, 0.1, -0.36), (x, 0.2, 0), (x + 0.02, 0.12, 0.3), (x + 0.03, 0.04, 0.52)], [0.05, 0.055, 0.05, 0.045], BONE, 9, (True, True)))
    parts.append(painted(loft([(0, 0.56, 0.3), (0.12, 0.55, 0.32), (0.22, 0.46, 0.24)], PAINTED, 28, square=3.4, crease=180), lambda x, y, z: blend(linear("#7a3414"), linear("#3c1a0c"), eased(np.sin(x * 30), 0.2, 0.9)), (0, 0.25, 0)))
    return parts


def herbs_on(parts, count=5):
    return [*parts, *[leaf(0.2, 0.05, smooth("#5a9a34", 0.5), 0.3).at(-0.25 + 0.13 * i, 0.3, 0.12 * (-1) ** i, (1.1, i * 1.4, 0)) for i in range(count)]]


MEALS = {
    "peixe_assado": lambda: [*moved(browned("peixe"), turn=(0, 0, 0.62)), tube([(-0.85, -0.62, 0), (0.95, 0.68, 0)], 0.025, DARK_WOOD, 8)],
    "carne_assada": lambda: moved(drumstick(), turn=(0, -0.2, 0.62)),
    "ensopado": lambda: stew("#8a4a1c", chunks("carrot", "meat", "green")),
    "pao": lambda: moved(loaf(), turn=(0, 0.35, 0.12)),
    "carne_ervas": lambda: board(herbs_on(moved([roast(), ], 0, 0.22, 0)), 0.72),
    "truta_ervas": lambda: board([*moved(moved(browned("truta"), turn=(0, 0, -0.62)), 0, 0.12, 0, (-1.35, 0.5, 0), 0.98), *[leaf(0.26, 0.07, smooth("#5a9a34", 0.5), 0.2).at(-0.5 + 0.25 * i, 0.16, 0.34, (1.2, i * 1.4, 0)) for i in range(5)]], 0.86, "#5a3a22"),
    "costela_cinza": lambda: board(ribs(), 0.66),
    "pao_viagem": lambda: moved([*moved(loaf(0.5, "#8a5426", 0), 0, 0, 0), *[ring(0.34, 0.03, ROPE, squash=(1, 1)).at(0, 0, 0, t, (1, 1, 1.4)) for t in ((0, 0, math.pi / 2),)], tube([(-0.53, 0.02, 0), (0, 0.34, 0), (0.53, 0.02, 0)], 0.03, ROPE, 8), ball(0.07, ROPE).at(0, 0.35)], turn=(0, 0.4, 0)),
    "guisado_brejo": lambda: stew("#55642a", chunks("mushroom", "green", "meat")),
    "torta_brejo": lambda: pie("#5d7a2a"),
    "assado_cume": lambda: board([*moved(drumstick(), 0, 0.3, 0, (0, 0, 0.12), 0.85), *heap(lambda i, c: ball(0.1, smooth("#d9b06a", 0.45), 2), 10, 0.62, 3, 0.02)], 0.8),
    "sopa_abissal": lambda: stew("#2d3a8a", [*chunks("white", "berry", count=7), tube([(0, 0, 0), (0.05, 0.2, 0), (0.2, 0.28, 0), (0.28, 0.18, 0)], [0.06, 0.05, 0.03, 0.01], smooth("#a04a7a", 0.25), 9)]),
    "pao_cume": lambda: moved([ring(0.36, 0.18, smooth("#c98a42", 0.5)), *[ball(0.035, smooth("#f7eed8"), 1).at(0.36 * math.cos(i * 0.7), 0.175, 0.36 * math.sin(i * 0.7)) for i in range(9)]], turn=(0.25, 0, 0)),
    "torta_carne": lambda: [*pie("#c98a42", False), *[leaf(0.26, 0.07, smooth("#8a4a1c", 0.5), 0.1).at(0, 0.19, 0, (1.35, i * 1.57, 0)) for i in range(4)]],
    "caldo_brejo": lambda: [*moved(kettle("#7aa03c"), 0, 0, 0)],
    "banquete_cume": lambda: board([*moved(drumstick(), -0.18, 0.28, 0.05, (0, 0.3, 0.3), 0.72), *moved(loaf(0.42), 0.42, 0.2, -0.2, (0, 0.6, 0), 0.6), *[ball(0.085, smooth("#8a2a6a", 0.12), 2).at(0.42 + 0.1 * math.cos(i * 1.3), 0.08 + 0.07 * (i % 3), 0.24 + 0.09 * math.sin(i * 1.3)) for i in range(9)], *moved(stew("#b0501c", []), -0.5, 0.2, -0.28, (0, 0, 0), 0.4)], 0.86),
}


def kettle(colour):
    pot = lathe([(0, -0.42), (0.3, -0.4), (0.5, -0.15), (0.5, 0.1), (0.42, 0.3), (0.47, 0.36), (0.41, 0.36), (0.37, 0.28)], IRON, 36, crease=60)
    handle = tube([(-0.46, 0.3, 0), (-0.4, 0.7, 0), (0, 0.9, 0), (0.4, 0.7, 0), (0.46, 0.3, 0)], 0.028, IRON, 8)
    return [pot, handle, lathe([(0.39, 0.29), (0, 0.31)], smooth(colour, 0.2, glow=tuple(c * 0.2 for c in shades(colour)[1])), 32), *[ball(r, smooth("#b8d070", 0.15), 2).at(x, 0.31, z) for x, z, r in ((0.1, 0.15, 0.07), (-0.15, 0.1, 0.05), (0.0, -0.1, 0.06))]]


# ---- potions --------------------------------------------------------------------------------------------------------

GLASS = metal("#b8ccd6", 0.12, metal=0.55, relief=0.0)
CORK = wood("#9a6a3c", scale=3)


def potion(profile, colour, neck, extra=(), sides=36, fill=0.68, strength=0.16):
    """A bottle of one liquid: below the line it shines, above it is glass."""
    height = profile[-1][1]
    level = profile[0][1] + (height - profile[0][1]) * fill
    body = lathe(profile, PAINTED, sides, crease=50 if sides > 12 else 20)
    full, glass = np.array(shades(colour)[1]), np.array(linear("#8fa6b2"))
    def tint(x, y, z):
        rows = blend(full * 0.42, full * 1.35, eased(y, profile[0][1], level))
        return np.where((y > level)[:, None], glass * 0.6 + full * 0.15, rows)
    painted(body, tint, (0.0, 0.06, strength))
    wide, tall = neck
    throat = lathe([(wide, height - 0.02), (wide, height + tall), (wide * 1.35, height + tall + 0.03), (wide * 1.35, height + tall + 0.08), (wide, height + tall + 0.09)], GLASS, 24)
    cork = lathe([(wide * 0.95, height + tall), (wide * 1.05, height + tall + 0.24), (0, height + tall + 0.25)], CORK, 16, crease=40)
    return [body, throat, cork, *extra]


def refined(profile, detail=4):
    """Rounds a short profile off."""
    line = np.array(profile, float)
    for _ in range(detail):
        line = np.concatenate([line[:1], *[[a * 0.75 + b * 0.25, a * 0.25 + b * 0.75] for a, b in zip(line, line[1:])], line[-1:]])
    return [tuple(point) for point in line]


ROUND = refined([(0, -0.45), (0.34, -0.46), (0.52, -0.16), (0.5, 0.2), (0.15, 0.34), (0.13, 0.44)], 3)
CONE = refined([(0, -0.5), (0.5, -0.5), (0.5, -0.38), (0.3, 0.05), (0.13, 0.25), (0.12, 0.4)], 3)
TALL = refined([(0, -0.6), (0.25, -0.6), (0.27, -0.3), (0.27, 0.2), (0.12, 0.36), (0.1, 0.45)], 3)
TEAR = refined([(0, -0.6), (0.2, -0.58), (0.36, -0.25), (0.24, 0.1), (0.09, 0.3), (0.08, 0.5)], 3)
SQUAT = [(0, -0.42), (0.46, -0.42), (0.5, -0.36), (0.5, 0.08), (0.4, 0.2), (0.16, 0.26), (0.14, 0.34)]
HEART = refined([(0, -0.55), (0.12, -0.5), (0.42, -0.1), (0.46, 0.15), (0.26, 0.32), (0.13, 0.3), (0.12, 0.42)], 3)

TILT = (0, 0, -0.3)


def collar(y, finish=GOLD, radius=0.19):
    return [ring(radius, 0.04, finish).at(0, y)]


def cage(radius, finish=GOLD, y=-0.05, ribs=4):
    hoops = [ring(radius, 0.022, finish, 48, 8).at(0, y, 0, (math.pi / 2, i * math.pi / ribs, 0), (1, 0.92, 1)) for i in range(ribs)]
    return [*hoops, ring(radius, 0.026, finish).at(0, y)]


POTIONS = {
    "pocao_vida": lambda: potion(ROUND, "#e01822", (0.13, 0.1)),
    "pocao_vida_maior": lambda: potion(ROUND, "#e01822", (0.15, 0.1), [*collar(0.4), ring(0.53, 0.035, GOLD).at(0, 0.0)]),
    "pocao_vida_suprema": lambda: potion(HEART, "#ff2430", (0.15, 0.1), [*collar(0.4), *cage(0.47, GOLD, 0.02, 2), gem(0.09, glowing("#ffe6a0", 1.0), 1.4).at(0, 0.05, 0.5, (math.pi / 2, 0, 0))], strength=0.3),
    "pocao_mana": lambda: potion(CONE, "#1f62f0", (0.13, 0.12)),
    "pocao_mana_maior": lambda: potion(CONE, "#1f62f0", (0.15, 0.12), [*collar(0.4), ring(0.5, 0.035, GOLD).at(0, -0.42)]),
    "pocao_vigor": lambda: potion(TALL, "#e8a818", (0.11, 0.1), [ring(0.28, 0.03, LEATHER).at(0, -0.2), ring(0.28, 0.03, LEATHER).at(0, 0.05)]),
    "pocao_agilidade": lambda: potion(TEAR, "#28b84a", (0.09, 0.14)),
    "pocao_agilidade_maior": lambda: potion(TEAR, "#28b84a", (0.1, 0.14), [*collar(0.46, GOLD, 0.14), ring(0.36, 0.03, GOLD).at(0, -0.22)]),
    "pocao_forca": lambda: potion(SQUAT, "#b0481c", (0.16, 0.08), [ring(0.505, 0.035, IRON).at(0, -0.3), ring(0.505, 0.035, IRON).at(0, 0.02)], 8),
    "pocao_cura": lambda: potion([(r * 0.8, y * 0.8) for r, y in ROUND], "#c8e048", (0.1, 0.08), [tube([(-0.1, 0.45, 0.08), (-0.3, 0.2, 0.36), (-0.26, 0.0, 0.46)], 0.014, ROPE, 6), leaf(0.34, 0.11, smooth("#4e8a2c", 0.5), 0.1).at(-0.26, 0.04, 0.46, (2.9, 0, 0.3))]),
    "pocao_explosiva": lambda: [ball(0.48, metal("#4a4644", 0.5), 5), ring(0.485, 0.03, BRASS).at(0, 0, 0, (0.3, 0, 0.2)), lathe([(0.15, 0.4), (0.15, 0.56), (0, 0.57)], BRASS, 20), tube([(0, 0.55, 0), (0.06, 0.78, 0), (0.24, 0.86, 0.05), (0.34, 0.78, 0.08)], 0.028, ROPE, 8), ball(0.1, glowing("#ff9a2a", 5.0), 2).at(0.36, 0.77, 0.08), *[gem(0.035, glowing("#ffd060", 5.0), 3.0, 4).at(0.36, 0.77, 0.08, (i, i * 1.3, i * 2.1)) for i in range(6)]],
}
POTIONS = {name: (lambda make=make: moved(make(), turn=TILT)) for name, make in POTIONS.items()}
