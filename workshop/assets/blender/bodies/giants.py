"""
The giants: broader than any person, on the joints of people. Two are flesh; two are pieces of stone and ice that hold
together by what burns between them. The folder's name says which one is asked for.

    giants.py shape FOLDER SEX
    giants.py paint FOLDER SEX DETAIL
"""

import os
import sys

import numpy as np

from armour import noise, run
from field import Clay, smooth
from figure import linear, srgb
from hulk import Fur, FurHead, Hide, HideHead, Horn, Kilt, troll, yeti
from monsters import part
from person import BUILDS
from rubble import CUBE, Growth, Heap, Piece, boulder, halved, piece, prism, sides_of
from skin import BONES


def cracks(p, size, wide):
    """1 along thin lines that wander over a surface."""
    return smooth(wide, wide * 0.25, np.abs(noise(p, size) + 0.35 * noise(p + 5, size * 0.37)))


# Golems are drawn smaller than their skeleton.
HILL = Growth(1.4, 1.5, 26)


# Depth counts little for whoever looks from there.
ABOVE, BEFORE, ROUND = (1, 0.3, 1), (1, 1, 0.3), (1, 1, 1)


def near_path(p, points, seen=ROUND):
    """How far places lie from a line through some points."""
    p, points = p * np.array(seen, "f4"), np.multiply(points, seen)
    best = np.full(len(p), 9, "f4")
    for a, b in zip(points, points[1:]):
        a, way = np.asarray(a, "f4"), np.subtract(b, a).astype("f4")
        t = np.clip((p - a) @ way / (way @ way), 0, 1)
        best = np.minimum(best, np.linalg.norm(p - a - t[:, None] * way, axis=1))
    return best


class Basalt(Piece):
    """
    Black stone, split by a few broad rifts with fire in them. A phone shows a metre with thirty dots: rifts are a hand
    wide, and lie where one looks from above.
    """

    tone, room, crisp = 1.0, 0.62, 0.85
    # Half a width, from where it is seen, and the points of a line, all where the grown body has them.
    rifts = ()

    def fire(self, p):
        q = halved(p)
        heat = np.zeros(len(p))
        for wide, seen, points in self.rifts:
            wander = 1 + 0.35 * noise(q, 0.07) + 0.15 * noise(q, 0.025)
            heat = np.maximum(heat, smooth(1.15, 0.55, near_path(q, points, seen) / (wide * wander)))
        return heat

    def height(self, p):
        q = halved(p)
        return 0.0035 * noise(q, 0.016) + 0.0016 * noise(q, 0.006) - 0.012 * self.fire(p) - 0.004 * cracks(q, 0.08, 0.05)

    def look(self, p, up, open_, worn):
        q = halved(p)
        colour = np.tile(linear("#2f2e31"), (len(p), 1)) * self.tone
        colour *= (1 + 0.3 * noise(q, 0.11) + 0.16 * noise(q, 0.03) + 0.08 * noise(q, 0.009))[:, None]
        colour *= (0.35 + 0.65 * open_**1.3)[:, None] * (0.72 + 0.3 * smooth(-0.5, 0.9, up))[:, None]
        colour *= 1 + (2.2 * worn**2.4)[:, None] * np.array((1.0, 0.99, 0.98))
        colour *= (1 - 0.55 * cracks(q, 0.08, 0.05))[:, None] * (1 - 0.9 * self.fire(p))[:, None]
        return colour, 0.94 - 0.2 * worn

    def glow(self, p):
        return srgb(embers(self.fire(p)))


def embers(heat):
    """Light of molten stone: dark red at its rim, yellow where it is hottest."""
    heat = np.asarray(heat)[:, None]
    colour = linear("#d8300a") * (1 - heat) + linear("#ff8a1c") * heat
    core = smooth(0.72, 1.0, heat)
    return (colour * (1 - core) + linear("#ffc24a") * core) * smooth(0, 0.45, heat)


class Face(Basalt):
    """The head: two embers under the brow."""

    eye, size = HILL.place("Head", (0.05, 1.672, 0.325)), 0.054

    def fire(self, p):
        q = halved(p) - np.array(self.eye)
        return smooth(self.size, self.size * 0.6, np.hypot(q[:, 0], q[:, 1] * 1.35)) * (q[:, 2] > -0.06)


class Core(Piece):
    """What burns inside: it bends with the joints, and is hottest where it lies deepest."""

    step, rugged, buried, room = 0.008, 0.0, 0.09, 0.34
    lines, hot, cool, deep = (), "#ffd060", "#e03808", "#8a1c04"
    growth = Growth()

    def make(self):
        self.clay = Clay()
        for bone, a, b, thick in self.lines:
            thick *= self.growth.size(bone)
            self.clay.limb(bone, *(self.growth.place(bone, end) for end in (a, b)), thick, thick, 0.03)
        self.low, self.high = (0, 0.1, -0.25), (1.05, 2.0, 0.3)
        self.charts = {side: (chart, self.room) for side, chart in enumerate(CUBE)}

    def __call__(self, p):
        return self.clay(p)

    def hold(self, points):
        return self.clay.weights(points, BONES, 0.03)

    def label(self, middle, side):
        return sides_of(side)

    def heat(self, p):
        """Crust swims on it."""
        q = halved(p)
        return np.clip(0.55 + 0.6 * noise(q, 0.045) + 0.35 * noise(q, 0.018), 0, 1)[:, None]

    def look(self, p, up, open_, worn):
        return np.tile(linear(self.deep), (len(p), 1)), np.full(len(p), 0.8)

    def glow(self, p):
        heat = self.heat(p)
        return srgb((linear(self.cool) * (1 - heat) + linear(self.hot) * heat) * (0.06 + 0.9 * heat**1.5))


class Lava(Core):
    growth = HILL

    def glow(self, p):
        return srgb(embers(0.62 + 0.38 * self.heat(p)[:, 0]))

    lines = (
        ("pelvis", (0, 0.95, 0), (0, 1.02, 0), 0.13),
        ("spine_02", (0, 1.05, 0), (0, 1.24, 0.0), 0.13),
        ("spine_03", (0, 1.26, 0.07), (0, 1.5, 0.06), 0.13),
        ("neck_01", (0, 1.52, 0.05), (0, 1.62, 0.14), 0.07),
        ("upperarm", (0.16, 1.55, -0.02), (0.45, 1.6, -0.03), 0.062),
        ("lowerarm", (0.47, 1.6, -0.03), (0.72, 1.59, -0.03), 0.066),
        ("hand", (0.74, 1.585, -0.03), (0.8, 1.58, -0.03), 0.06),
        ("thigh", (0.14, 0.9, 0), (0.15, 0.5, 0.0), 0.075),
        ("calf", (0.15, 0.49, 0.0), (0.15, 0.14, -0.0), 0.07),
    )


def basalt(bone, *parts, kind=Basalt, rifts=(), **more):
    grown = [(wide, seen, [HILL.place(bone, at) for at in points]) for wide, seen, *points in rifts]
    return piece(kind, bone, *parts, growth=HILL, rifts=grown, **more)


def chimney(root, tip, thick, seed):
    """A column with fire in it, and what is seen of that: its open top."""
    tip = np.array(tip)
    return (prism, root, tuple(tip), thick, seed, 1.0, True), (thick * 0.95, ROUND, tip - (0, 0.01, 0), tip + (0, 0.01, 0))


CHIMNEYS = (
    chimney((0.06, 1.36, -0.1), (0.075, 1.7, -0.18), 0.07, 31),
    chimney((0.19, 1.36, -0.09), (0.22, 1.66, -0.15), 0.07, 32),
    chimney((0.12, 1.3, -0.17), (0.14, 1.57, -0.26), 0.064, 33),
)


class Moss(Piece):
    """What grew on the eldest while it stood still for an age."""

    rugged, room = 0.012, 0.5

    def height(self, p):
        return 0.006 * noise(halved(p), 0.012)

    def look(self, p, up, open_, worn):
        q = halved(p)
        share = (0.5 + 0.5 * noise(q, 0.03))[:, None]
        colour = linear("#3c5420") * (1 - share) + linear("#7d8a34") * share
        return colour * (0.35 + 0.65 * open_)[:, None] * (1 + 0.25 * noise(q, 0.01))[:, None], np.ones(len(p))


# Columns stand on the back, as they do in the cliffs where golems wake. Chest and shoulders are whole: blows bare them.
GOLEM = {
    "core": Lava,
    "head": basalt("Head", (boulder, (0, 1.63, 0.24), (0.115, 0.105, 0.105), 4, (-28, 0, 0)), (boulder, (0, 1.725, 0.225), (0.115, 0.03, 0.075), 8, (-24, 0, 0)), (boulder, (0, 1.565, 0.29), (0.09, 0.042, 0.08), 11, (-20, 0, 0)), kind=Face, rugged=0.003, room=1.0),
    "chest": basalt("spine_03", (boulder, (0.205, 1.37, 0.03), (0.185, 0.2, 0.2), 21, (0, 0, -10)), rifts=[(0.03, BEFORE, (0.03, 1.45, 0.2), (0.12, 1.4, 0.22), (0.16, 1.33, 0.2), (0.29, 1.24, 0.17))], buried=0.2),
    "nape": basalt("spine_03", (boulder, (0, 1.575, 0.02), (0.13, 0.055, 0.15), 25)),
    "back": basalt("spine_03", *(column for column, _ in CHIMNEYS), rifts=[top for _, top in CHIMNEYS]),
    "belly": basalt("spine_02", (boulder, (0, 1.115, 0.02), (0.215, 0.1, 0.18), 41)),
    "hips": basalt("pelvis", (boulder, (0, 0.935, 0), (0.225, 0.085, 0.17), 51), (boulder, (0, 0.84, 0.08), (0.09, 0.1, 0.07), 52)),
    "shoulder": basalt("clavicle", (boulder, (0.335, 1.5, -0.015), (0.15, 0.14, 0.17), 61, (0, 0, -14)), rifts=[(0.036, ABOVE, (0.22, 1.56, 0.15), (0.31, 1.63, 0.06), (0.35, 1.63, 0.02), (0.4, 1.63, -0.07), (0.5, 1.5, -0.12))], buried=0.2),
    "upper": basalt("upperarm", (boulder, (0.365, 1.605, -0.03), (0.09, 0.09, 0.1), 71)),
    "fore": basalt("lowerarm", (prism, (0.765, 1.61, -0.03), (0.45, 1.62, -0.03), 0.142, 81, 1.0, True), rifts=[(0.032, ABOVE, (0.44, 1.74, 0.05), (0.55, 1.76, -0.03), (0.62, 1.75, 0.03), (0.8, 1.73, -0.05))]),
    "fist": basalt("hand", (boulder, (0.85, 1.59, -0.03), (0.12, 0.108, 0.128), 91), (boulder, (0.945, 1.575, 0.0), (0.055, 0.075, 0.095), 92)),
    "thigh": basalt("thigh", (prism, (0.15, 0.53, 0.0), (0.15, 0.87, 0.0), 0.13, 101, 1.0, True)),
    "shin": basalt("calf", (prism, (0.16, 0.12, 0.0), (0.155, 0.49, 0.0), 0.15, 111, 1.0, True)),
    "foot": basalt("foot", (boulder, (0.16, 0.078, 0.045), (0.145, 0.075, 0.195), 121)),
    "marca_golem_anciao": basalt("spine_03", (boulder, (0.16, 1.545, 0.02), (0.14, 0.03, 0.15), 131, (0, 0, -14)), (boulder, (0.215, 1.66, -0.15), (0.075, 0.026, 0.07), 132), (boulder, (0.075, 1.7, -0.18), (0.075, 0.026, 0.07), 133), kind=Moss),
    "marca_golem_anciao.arm": basalt("clavicle", (boulder, (0.335, 1.632, -0.02), (0.12, 0.03, 0.14), 134, (0, 0, -14)), kind=Moss),
    "marca_golem_anciao.head": basalt("Head", (boulder, (0, 1.73, 0.225), (0.085, 0.022, 0.08), 135), kind=Moss),
}


FROST = Growth(1.16, 1.26, 21)


class Ice(Piece):
    """Clear at its edges, deep blue within, with white flaws."""

    soft, rugged, step, room = 0.002, 0.0, 0.0058, 0.75

    def height(self, p):
        return 0.0022 * noise(halved(p) * (1, 0.4, 1), 0.02)

    def look(self, p, up, open_, worn):
        q = halved(p)
        flaw = cracks(q * (1, 0.55, 1), 0.07, 0.055) * smooth(-0.2, 0.5, noise(q + 4, 0.13))
        # Frost lies on what looks up.
        frost = smooth(0.15, 0.85, up + 0.35 * noise(q, 0.03))
        deep = np.clip(0.5 + 0.5 * noise(q * (1, 0.5, 1), 0.1), 0, 1)[:, None]
        colour = linear("#3f7fb4") * deep + linear("#9cc9e6") * (1 - deep)
        for share, tone in ((0.8 * flaw, "#dff1fb"), (0.85 * frost, "#eef6fb"), (np.clip(1.3 * worn**1.5, 0, 1), "#f6fcff")):
            colour = colour * (1 - share[:, None]) + linear(tone) * share[:, None]
        colour = colour * (0.35 + 0.65 * open_)[:, None] ** np.array((1.3, 1.0, 0.7))
        return colour, 0.16 + 0.5 * frost + 0.3 * flaw

    def glow(self, p):
        q = halved(p)
        return srgb(linear("#1d5f9a") * np.clip(0.25 + 0.3 * noise(q * (1, 0.5, 1), 0.1), 0, 1)[:, None])


class IceFace(Ice):
    eye = FROST.place("Head", (0.042, 1.66, 0.22))

    def glow(self, p):
        q = halved(p) - np.array(self.eye)
        eye = smooth(0.022, 0.014, np.hypot(q[:, 0], q[:, 1] * 1.6 - 0.4 * q[:, 0])) * (q[:, 2] > -0.06)
        return np.maximum(super().glow(p), srgb(linear("#8af0ff") * eye[:, None]))


class Heart(Core):
    growth = FROST
    hot, cool, deep = "#c8f6ff", "#2a9ae8", "#0c3a66"
    lines = (
        ("pelvis", (0, 0.95, 0), (0, 1.02, 0), 0.1),
        ("spine_02", (0, 1.05, 0), (0, 1.24, 0.0), 0.1),
        ("spine_03", (0, 1.26, 0.03), (0, 1.5, 0.03), 0.12),
        ("neck_01", (0, 1.52, 0.03), (0, 1.62, 0.06), 0.055),
        ("upperarm", (0.16, 1.53, -0.02), (0.45, 1.56, -0.03), 0.045),
        ("lowerarm", (0.47, 1.56, -0.03), (0.76, 1.55, -0.03), 0.045),
        ("thigh", (0.12, 0.9, 0), (0.13, 0.5, 0.0), 0.055),
        ("calf", (0.13, 0.49, 0.0), (0.13, 0.12, -0.0), 0.05),
    )


def ice(bone, *parts, kind=Ice, **more):
    return piece(kind, bone, growth=FROST, *((prism if len(one) == 4 else boulder, *one) for one in parts), **more)


# Shards point up and outward; those of the arms lie as they must while arms are spread.
ELEMENTAL = {
    "core": Heart,
    "head": ice("Head", ((0, 1.64, 0.13), (0.085, 0.11, 0.1), 4), ((0.0, 1.66, 0.06), (0, 2.02, -0.02), 0.058, 5), ((0.06, 1.66, 0.06), (0.14, 1.92, 0.0), 0.046, 6), kind=IceFace, room=1.3),
    "chest": ice("spine_03", ((0.1, 1.1, 0.03), (0.23, 1.66, 0.04), 0.125, 21), ((0.02, 1.02, 0.08), (0.05, 1.53, 0.13), 0.085, 22)),
    "back": ice("spine_03", ((0.17, 1.32, -0.08), (0.34, 1.9, -0.16), 0.08, 31), ((0.07, 1.28, -0.1), (0.13, 1.82, -0.25), 0.08, 32), ((0.24, 1.36, -0.03), (0.46, 1.74, -0.04), 0.062, 33)),
    "belly": ice("spine_01", ((0, 1.22, 0.0), (0, 0.78, 0.05), 0.125, 41)),
    "loins": ice("spine_02", ((0.06, 1.0, -0.04), (0.1, 1.42, -0.13), 0.1, 45)),
    "hips": ice("pelvis", ((0.1, 1.06, 0.01), (0.2, 0.68, 0.05), 0.085, 51), ((0.08, 1.06, -0.06), (0.13, 0.7, -0.13), 0.08, 52)),
    "upper": ice("upperarm", ((0.36, 1.58, -0.03), (0.175, 1.74, -0.03), 0.098, 61), ((0.2, 1.55, -0.03), (0.5, 1.57, -0.03), 0.085, 62)),
    "fore": ice("lowerarm", ((0.78, 1.555, -0.03), (0.32, 1.68, -0.08), 0.098, 71), ((0.76, 1.56, 0.0), (0.5, 1.66, 0.06), 0.06, 72)),
    "fist": ice("hand", ((0.81, 1.555, -0.03), (0.085, 0.08, 0.1), 81), ((0.82, 1.57, 0.03), (1.03, 1.53, 0.06), 0.036, 82), ((0.83, 1.56, -0.03), (1.06, 1.52, -0.03), 0.038, 83), ((0.82, 1.57, -0.09), (1.0, 1.53, -0.11), 0.034, 84)),
    "thigh": ice("thigh", ((0.135, 0.5, 0.0), (0.17, 1.02, 0.03), 0.098, 91)),
    "shin": ice("calf", ((0.14, 0.05, -0.01), (0.15, 0.66, 0.06), 0.1, 101), ((0.17, 0.1, -0.04), (0.25, 0.45, -0.12), 0.05, 102)),
    "foot": ice("foot", ((0.145, 0.06, 0.0), (0.085, 0.06, 0.11), 111), ((0.12, 0.05, 0.04), (0.12, 0.035, 0.24), 0.045, 112), ((0.18, 0.05, 0.04), (0.2, 0.035, 0.2), 0.04, 113)),
}

def heap(forms):
    return lambda _sex: Heap(BUILDS["m"], forms.values())


# Each has its body, or none but its pieces.
GIANTS = {
    "troll": (troll, {"hide": Hide, "head": HideHead, "horn": Horn, "kilt": Kilt}),
    "ieti": (yeti, {"fur": Fur, "head": FurHead, "horn": Horn}),
    "golem_basalto": (heap(GOLEM), GOLEM),
    "elemental_gelo": (heap(ELEMENTAL), ELEMENTAL),
}


if __name__ == "__main__":
    name = os.path.basename(sys.argv[2].rstrip("/"))
    body, own = GIANTS[name]
    forms = {key: part(key, kind) for key, kind in own.items()}
    run(forms, "Monstro", {kind.slot: kind.slot for kind in forms.values()} | {"body": f"{name}_Retopology"}, 512 if body not in (troll, yeti) else 640, body)
