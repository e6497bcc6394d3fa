"""
The post on the ash heath, of charred timber and grey hides. All of it wears one material: the city of Varga and the
canyon's bastion dye it as one.
"""

import math

import numpy as np

from finishes import Finish, linear
from kits.common import fewer, slab
from kits.wrapped import coals, dents, log, rail, worn, wrapped
from shapes import aimed, beam, blend, box, eased, lathe, loft, moved, post, tube
from workshop import Piece, write_model

CHARRED = Finish("wood", "#4b4340", "#6b605a", "#84766c", rough=0.9, relief=1.2)
PLANKS = Finish("planks", "#453d39", "#62574f", "#7d6f64", rough=0.9, relief=1.0)
HIDE = Finish("hide", "#66594c", "#75685a", "#86786a", rough=0.85, relief=0.9, scale=0.7)
BONE = Finish("stone", "#a89c86", "#cabfa8", "#e2d9c4", rough=0.8, relief=0.4)
SKIN = Finish("clay_hide", "#808080", relief=0.5, edge=0.2, scale=0.7)
BLOCKS = Finish("stone", "#5c544e", "#7c736b", "#9b9188", rough=0.92, relief=0.8, edge=0.5)
FLUE = Finish("clay_masonry", "#808080", relief=1.0, edge=0.3, radius=0.45)
DARK = Finish("plain", "#1c1715", "#241d1a", "#2b2320", rough=1.0, edge=0)
ROPE = Finish("rope", "#6b5a42", "#8d7856", "#a8916a", rough=0.95, scale=1.2)
STONE = Finish("masonry", "#45403d", "#5f5954", "#787069", rough=0.92, relief=1.3)
# Bluish, for the file's warm tint takes that away again.
STEEL = Finish("iron", "#677587", "#768597", "#8c9baf", rough=0.45, metal=0.25, relief=0.5, edge=0.4)


# Furrows of the bark, bark, bare wood, and where the axe has cut. The file's tint makes them warm and darker.
LOG = ("#4f4036", "#76614f", "#927d67", "#ab9474")


def palicada(detail):
    """Logs in their bark, no two of one height, hewn to pale points and tied to two rails."""
    sides = 6 if detail == 1 else 5
    thick = log(3, 0.335, 4.35, LOG, sides, 0.85, rope=2.95)
    thin = log(8, 0.27, 3.95, LOG, sides, 0.75, rope=2.8)
    parts, x = [], -1.75
    for i, (kind, tall, wide) in enumerate(((thick, 1.0, 0.64), (thin, 1.03, 0.54), (thick, 0.95, 0.62), (thin, 0.96, 0.52), (thick, 1.04, 0.66), (thin, 1.0, 0.52))):
        flip = -1 if i in (2, 3) else 1
        lean = (0.012 * math.sin(5 * i), 0, 0.018 * math.sin(2.3 * i + 1))
        parts.append(kind.at(x + wide / 2, 0, 0.05 * math.sin(3 * i), lean, (flip * wide / (2 * (0.335 if kind is thick else 0.27)) * 1.04, tall, 1)))
        x += wide
    parts += [rail((1.76, 1.0), (-1.76, 1.06), -0.44, CHARRED), rail((1.76, 2.5), (-1.76, 2.44), -0.44, CHARRED)]
    return Piece("palicada", parts)


def portal(detail):
    """Two bundles of logs carry a beam that is hewn at both ends. An ox's skull looks down from it."""
    full = detail == 1
    sides = 6 if full else 5
    trunk = log(21, 0.42, 6.5, LOG, sides, 0.95, rope=4.75)
    small = log(27, 0.3, 4.6, LOG, sides, 0.75, rope=2.4)
    parts = []
    for side in (-1, 1):
        parts += [trunk.at(side * 3.3, 0, 0, (0, side, side * 0.03)), small.at(side * 3.62, 0, 0.42, (-0.05, 2, -side * 0.05))]
        if full:
            parts.append(small.at(side * 3.68, 0, -0.42, (0.05, 1, -side * 0.05), (1, 0.84, 1)))
    lintel = log(33, 0.36, 4.5, LOG, sides, 0.9, rope=3.35)
    parts += [lintel.at(-0.1 * side, 5.2, 0.0, (0, 0, -side * (math.pi / 2 - 0.025 * side))) for side in (-1, 1)]
    if full:
        brace = log(38, 0.17, 2.3, LOG, 4, 0.2)
        parts += [aimed(brace, (side * 3.25, 3.3, 0), (-side * 0.62, 0.78, 0)) for side in (-1, 1)]
    # Horns that reach up and forward are seen from far above.
    skull = loft([(0, 0.13, 0.1, 0, 0.12), (0.42, 0.2, 0.15, 0, 0.05), (0.72, 0.3, 0.2, 0, 0), (0.86, 0.16, 0.12, 0, -0.02)], BONE, 5 if full else 4, (False, True), crease=180)
    parts.append(skull.at(0, 5.15, 0.42, (0.25, 0, 0), 1.15))
    for side in (-1, 1):
        line = [(side * 0.25, 5.9, 0.5), (side * 1.0, 6.0, 0.62), (side * 1.5, 6.4, 0.7), (side * 1.55, 6.95, 0.8)]
        parts.append(tube(line if full else line[::3], [0.13, 0.12, 0.08, 0] if full else [0.13, 0], BONE, 4 if full else 3, crease=180))
    return Piece("palicada_portal", parts)


HIDES = ("#a3907b", "#8a7560", "#b9a78f", "#7d6853", "#9c8468")


def sewn(verts, across, up):
    """Hides of all browns, sewn together: `across` and `up` count them."""
    which = (np.floor(across) * 3 + np.floor(up) * 5).astype(int) % len(HIDES)
    colour = np.array([linear(c) for c in HIDES])[which] * (1 + 0.2 * dents(verts, 1.3))[:, None]
    seam = np.maximum(eased(np.abs(up % 1 - 0.5), 0.46, 0.495), eased(np.abs(across % 1 - 0.5), 0.475, 0.495))
    return colour * (1 - 0.55 * seam)[:, None]


def roof(detail):
    """A square tent of hides, drawn to a point. It hangs between its corners."""
    square = lambda a: 1 / np.maximum(np.abs(np.sin(a)), np.abs(np.cos(a)))

    def shape(a, t, fine=False):
        corner = np.abs(np.sin(2 * a))
        out = 1.9 * square(a) * (1 - t) ** 1.12 * (1 - 0.07 * (1 - corner) * np.sin(math.pi * t)) + 0.06
        y = 7.62 + 1.45 * t**0.86 + 0.16 * corner * (1 - t)
        if fine:
            spots = np.stack([np.sin(a) * out, y, np.cos(a) * out], axis=1)
            y = y + 0.03 * dents(spots, 1.9) + 0.035 * eased(corner, 0.985, 1.0)
        return np.sin(a) * out, y, np.cos(a) * out

    around = (np.arange(8) / 8 if detail == 1 else np.arange(4) / 4 + 0.125) * math.tau
    low = wrapped(shape, SKIN, around, [0, 0.45, 1] if detail == 1 else [0, 1])
    fine = wrapped(lambda a, t: shape(a, t, True), SKIN, np.arange(200) / 200 * math.tau, np.linspace(0, 1, 90))
    a, t = fine.angles, fine.steps
    side = a / math.tau * 4 + 0.5
    along = np.tan((side % 1 - 0.5) * math.pi / 2) * 1.25 * (1 - t) + np.floor(side) * 5 + 0.5
    colour = sewn(fine.verts, along, t * 2.4 + 0.3 * np.sin(np.floor(along) * 2.4))
    colour = colour * (1 - 0.5 * eased(np.abs(side % 1 - 0.5), 0.47, 0.5))[:, None] * (0.75 + 0.25 * eased(t, 0, 0.08))[:, None]
    return worn(low, fine, colour, 0.9)


def tower(detail):
    """Four logs, tied where the braces cross them, carry a floor with a parapet and a roof of hides."""
    full = detail == 1
    leg = log(71, 0.2, 6.15, LOG, 6 if full else 4, 0.2, rope=3.35)
    parts = [leg.at(sx * 1.45, 0, sz * 1.45, (-sz * 0.03, 0, sx * 0.03)) for sx in (-1, 1) for sz in (-1, 1)]
    braces = [beam((-1.4, 0.5, 1.42), (1.36, 3.2, 1.4), 0.15, 0.11, CHARRED, bottom=False, top=False), beam((1.38, 3.5, 1.38), (-1.33, 5.9, 1.34), 0.15, 0.11, CHARRED, bottom=False, top=False)]
    stand = box(0.15, 1.65, 0.15, CHARRED, bottom=False, top=False)
    wall = slab((-1.62, 6.2, 1.62), (1.62, 6.2, 1.62), (1.64, 7.02, 1.7), (-1.64, 7.1, 1.7), 0.09, PLANKS)
    for k in range(4):
        parts += [part.at(turn=(0, k * math.pi / 2, 0)) for part in (*braces, wall, stand.at(1.42, 6.26, 1.42))]
    parts += [box(3.4, 0.16, 3.4, PLANKS).at(0, 6.1), roof(detail)]
    if full:
        parts += [beam((x, 0, 2.5), (x, 6.3, 1.74), 0.1, 0.1, CHARRED, bottom=False) for x in (-0.34, 0.34)]
        parts += [beam((-0.42, 0.5 + 0.55 * i, 2.52 - 0.07 * i), (0.42, 0.52 + 0.55 * i, 2.52 - 0.07 * i), 0.08, 0.07, CHARRED, bottom=False, top=False) for i in range(10)]
        parts += [tube([(-s * 0.3, 8.6, -c * 0.3), (s * 0.3, 9.65, c * 0.3)], [0.05, 0.035], CHARRED, 3, (False, True)) for s, c in ((0.7, 0.7), (-0.9, 0.3))]
    return Piece("torre_vigia", parts)


GORES = 8
# Radius and height of the skins, from the hem to the smoke hole.
SKINS = np.array([(2.5, 0), (2.22, 0.55), (1.28, 1.95), (0.3, 3.0)])


def tent(detail):
    """A round tent of hides in all their browns. They hang between the poles, and soot has blackened its top."""
    full = detail == 1
    far = np.append(0, np.cumsum(np.linalg.norm(np.diff(SKINS, axis=0), axis=1)))
    far /= far[-1]

    def shape(a, t, fine=False):
        out, y = np.interp(t, far, SKINS[:, 0]), np.interp(t, far, SKINS[:, 1])
        away = a / math.tau * GORES % 1 - 0.5
        out = out * (1 - (0.5 - np.abs(away)) * 0.26 * np.sin(math.pi * np.clip(t, 0, 1) ** 0.7))
        if fine:
            spots = np.stack([np.sin(a) * out, y, np.cos(a) * out], axis=1)
            out = out + 0.035 * dents(spots, 1.7, (1, 0.4, 1)) + 0.03 * eased(np.abs(away), 0.46, 0.5)
        return np.sin(a) * out, y, np.cos(a) * out

    # Corners lie on the poles, and between them where the hides hang.
    around = np.arange(2 * GORES if full else GORES) / (2 * GORES if full else GORES) * math.tau
    low = wrapped(shape, SKIN, around, far if full else far[[0, 2, 3]])
    fine = wrapped(lambda a, t: shape(a, t, True), SKIN, np.arange(240) / 240 * math.tau, np.linspace(0, 1, 120))
    a, t, (x, y, z) = fine.angles, fine.steps, fine.verts.T
    gore = a / math.tau * GORES
    # Two or three hides to a side, each sewn on at another height.
    row = t * 2.6 + 0.35 * np.sin(np.floor(gore) * 2.4) - 0.4 * (gore % 1 - 0.5) ** 2
    colour = sewn(fine.verts, gore, row)
    colour = colour * (1 - 0.7 * eased(t, 0.78, 1.0))[:, None] * (0.6 + 0.4 * eased(y, 0, 0.35))[:, None]
    # Straps of dark leather run down the poles and round the hem.
    strap = np.maximum(eased(0.085 - np.abs(gore - np.round(gore)) / GORES * math.tau * np.hypot(x, z), 0, 0.02), eased(0.2 + 0.03 * np.sin(9 * a) - y, 0, 0.02))
    colour = blend(colour, linear("#4a3426"), 0.9 * strap)
    # The way in: darkness between two flaps that are turned back and show their pale inner side.
    open_ = 0.62 * (1 - y / 2.0)
    inside = z > 0
    colour = blend(colour, linear("#d6c6ab"), inside * eased(open_ + 0.26 * (1 - y / 2.3) - np.abs(x), -0.03, 0.03))
    colour = blend(colour, linear("#17110e"), inside * eased(open_ - np.abs(x), -0.03, 0.03))
    parts = [worn(low, fine, colour, 0.9)]
    poles = 5 if full else 3
    for i in range(poles):
        angle = math.tau * i / poles + 0.3
        s, c = math.sin(angle), math.cos(angle)
        parts.append(tube([(s * 0.34, 2.75, c * 0.34), (-s * 0.42, 3.75 + 0.12 * math.sin(3 * i), -c * 0.42)], [0.06, 0.04], CHARRED, 3, (False, True)))
    if full:
        for i in range(4):
            angle = i * math.tau / 4 + 0.8
            s, c = math.sin(angle), math.cos(angle)
            parts.append(tube([(s * 1.75, 1.25, c * 1.75), (s * 3.1, 0.03, c * 3.1)], 0.03, ROPE, 3))
            parts.append(post(0.06, 0.36, CHARRED, 3, top=0.035, cap=False).at(s * 3.1, -0.05, c * 3.1, (0.3 * c, 0, -0.3 * s)))
    return Piece("tenda", parts)


def chimney(sides):
    """Round, drawn in above the fire, black where the smoke leaves it."""
    line = np.array([(0.62, 0), (0.56, 0.75), (0.4, 1.35), (0.37, 2.55), (0.46, 2.6), (0.46, 2.8), (0.3, 2.8), (0.24, 2.3)])
    far = np.append(0, np.cumsum(np.linalg.norm(np.diff(line, axis=0), axis=1)))
    far /= far[-1]

    def shape(a, t, fine=False):
        out, y = np.interp(t, far, line[:, 0]), np.interp(t, far, line[:, 1])
        if fine:
            out = out + 0.02 * dents(np.stack([np.sin(a) * out, y, np.cos(a) * out], axis=1), 3)
        return np.sin(a) * out, y, np.cos(a) * out

    low = wrapped(shape, FLUE, np.arange(sides) / sides * math.tau, far)
    fine = wrapped(lambda a, t: shape(a, t, True), FLUE, np.arange(96) / 96 * math.tau, np.unique(np.append(far, np.linspace(0, 1, 90))))
    a, t, y = fine.angles, fine.steps, fine.verts[:, 1]
    soot = np.maximum(eased(y, 2.0, 2.75), eased(t, far[6] - 0.01, far[6]))
    # Over the fire as well, which lies to its front.
    soot = np.maximum(soot, eased(np.cos(a - 0.8), 0.3, 0.8) * eased(1.2 - y, 0, 0.7))
    colour = blend(np.tile(linear("#8f857c"), (len(a), 1)), linear("#a89d92"), eased(dents(fine.verts, 1.6), -0.2, 0.3))
    worn(low, fine, blend(colour, linear("#2c2521"), 0.85 * soot), 0.92)
    return low


def forge(detail):
    """
    An open hearth of rough blocks, with the chimney in one corner. Whichever way the game turns its forges, one looks
    over the low rim into the fire, and the chimney stands behind it.
    """
    full = detail == 1
    rim = lambda wide, x, z, turn=0.0, tall=0.2: box(wide, tall, 0.24, BLOCKS, 0.08, bottom=False).at(x, 0.9, z, (0, turn, 0))
    parts = [
        box(2.0, 0.92, 2.0, STONE, 0.05, bottom=False),
        coals(9 if full else 7).at(0.22, 0.93, -0.22),
        chimney(10 if full else 7).at(-0.42, 0.9, 0.42, (0, math.pi / 2, 0)),
        rim(1.9, 0, -0.84, 0.02),
        rim(1.62, 0.84, 0.0, math.pi / 2 + 0.02),
        rim(0.9, 0.42, 0.84, 0.03, 0.34),
        rim(0.8, -0.84, -0.42, math.pi / 2 - 0.03, 0.3),
    ]
    if full:
        # Bellows that blow under the coals, and tongs that lie ready.
        bellows = [slab((-0.34, 0.62, 1.0), (0.34, 0.62, 1.0), (0.26, 0.72, 1.75), (-0.26, 0.72, 1.75), 0.2, HIDE), beam((0, 0.66, 1.7), (0, 0.76, 2.05), 0.08, 0.06, CHARRED, bottom=False)]
        parts += moved(bellows, -0.2, 0, 0, (0, math.pi, 0))
        parts += [beam((0.72, 1.13, -0.35), (0.98, 1.16, 0.4), 0.05, 0.04, STEEL, bottom=False), beam((0.82, 1.13, -0.4), (0.86, 1.16, 0.38), 0.05, 0.04, STEEL, bottom=False)]
    return Piece("forja", parts, {"fogo": (0.22, 1.3, -0.22)})


def anvil(detail):
    """A long, bright anvil on a stump: from above its face and horn are all one sees of it."""
    sides = fewer(9, detail, 6)
    parts = [
        lathe([(0.38, 0), (0.32, 0.6)], CHARRED, sides, caps=(False, True)),
        box(0.56, 0.14, 0.36, STEEL, 0.4, bottom=False, top=False).at(0, 0.6),
        box(0.34, 0.14, 0.22, STEEL, -0.5, bottom=False, top=False).at(0, 0.72),
        box(1.0, 0.17, 0.36, STEEL).at(-0.1, 0.84),
        aimed(lathe([(0.14, 0), (0.115, 0.2), (0, 0.5)], STEEL, fewer(8, detail, 5), crease=180), (0.38, 0.89, 0), (1, 0.08, 0)),
    ]
    return Piece("bigorna", parts)


def make(folder, detail):
    pieces = [palicada(detail), portal(detail), tower(detail), tent(detail), forge(detail), anvil(detail)]
    # The palisade is what everybody walks past, and Varga is built of nothing else: it gets the finest picture.
    density = lambda part: 0.55 if part.finish in (ROPE, DARK) else 1.0
    write_model(folder, pieces, "cinzaterra", 1536 if detail == 1 else 768, ("colour", "relief", "surface", "glow"), density)
