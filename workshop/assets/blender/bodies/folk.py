"""
What townspeople wear: wool, linen and leather. Men have a tunic, women a laced dress with an apron; who goes about in
leather has bracers and a hood. Only what is marked as cloth takes its wearer's dye.

    folk_peasant.py and folk_ranger.py write the files.
"""

import sys

import numpy as np

from armour import BRASS, CLOTH, DARK, LEATHER, LINEN, TAN, WOOL, rim, run
from charts import behind, round_y
from clothes import fur, wave
from field import Clay, smooth, soft_max, soft_min
from person import person
from skin import BONES
from suit import WAIST, Boot, Helmet, Legwear, Shoulder, Torso, Worn, near

# Where sleeves begin, on a man's arm.
ARM = 0.235


def bulges(p, turn):
    """Folds of a shirt: gathered over the belt, hanging from the shoulders."""
    y = p[:, 1]
    waist = near(y, WAIST + 0.04, 0.05)
    return wave(p, (34, -22, 12), (12, 18, 9), 0.7) * (0.0034 + 0.002 * waist) + 0.0035 * np.sin(turn * 13 + 1.5 * np.sin(y * 21)) * waist


class Shirt(Torso):
    """Trunk and skirt of a tunic; sleeves are a piece of their own."""

    hem, cuff, thick = 0.66, ARM + 0.012, 0.005

    def layers(self, p):
        y, z = p[:, 1], p[:, 2]
        turn = np.arctan2(np.abs(p[:, 0]), z)
        skirt = (0.013 * np.sin(turn * 7 + 1.2 + 0.6 * np.sin(y * 9)) + 0.003 * np.sin(turn * 15)) * smooth(0.99, self.hem, y)
        height = np.where(y < WAIST, skirt, bulges(p, turn))
        trim = y < self.hem + 0.034
        band = 1.34 - self.collar(p)
        # The neck is open a little way down, and laced.
        x = np.abs(p[:, 0])
        slit = (z > 0.03) & (y > 1.375)
        gap = slit & (x < 0.006 + 0.1 * np.maximum(y - 1.42, 0))
        bound = slit & ~gap & (x < 0.021 + 0.1 * np.maximum(y - 1.42, 0))
        height += 0.004 * trim + rim(band * 0.085, 0.005, 0.001, 0.003) + 0.003 * bound - 0.004 * gap
        return height, np.select([gap, bound | (band > 0), trim], [DARK, LINEN, LINEN], CLOTH)


class Sleeves(Torso):
    """Wool as far as the elbow, rolled up over linen."""

    slot = "arms"
    cuff, thick, rolled = 0.702, 0.003, 0.43
    box = ((0.15, 1.3, -0.16), (0.75, 1.6, 0.1))

    def layers(self, p):
        x = self.along(p)
        turn = np.arctan2(p[:, 2] + 0.035, p[:, 1] - 1.448)
        inside = self.rolled - x
        folds = wave(p, (52, 9, 30), (9, 40, 26)) * 0.0035 * smooth(ARM, 0.3, x)
        cuff = smooth(0.676, 0.682, x)
        height = np.where(inside > 0, 0.008 + rim(inside, 0.004, 0.003, 0.012) + folds, folds * 0.8 + 0.002 * np.sin(x * 190 + np.sin(turn * 2)) + 0.003 * cuff)
        return height, np.where(inside > 0, CLOTH, LINEN)

    def __call__(self, p):
        return soft_max(super().__call__(p), np.maximum(ARM - 0.008 - self.along(p), 1.32 - p[:, 1]), 0.003)


class Belt(Torso):
    """A strap with a buckle, and a purse on each hip."""

    slot = "belt"
    step = 0.0036
    box = ((0, 0.9, -0.2), (0.26, 1.12, 0.22))
    charts = {0: (round_y(0, 0, 0.15), 1.2), 1: (behind(round_y(0, 0, 0.15)), 0.8)}
    purse = True

    def __call__(self, p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        core = soft_min(soft_min(self.clay(p), self.body(p, ("spine_01", "pelvis")) - 0.012, 0.02), self.skirt(p), 0.02)
        d = soft_max(core - 0.018 - 0.003 * self.buckle(p), np.abs(y - WAIST) - 0.021, 0.004)
        if not self.purse:
            return d
        q = np.abs(p - np.array((0.135, 0.995, 0.088), "f4")) / np.array((0.036, 0.042, 0.032), "f4")
        bag = ((q**3).sum(axis=1) ** (1 / 3) - 1) * 0.034
        return soft_min(d, bag, 0.006)

    def buckle(self, p):
        x, y = np.abs(p[:, 0]), p[:, 1]
        return (p[:, 2] > 0) & (np.abs(np.maximum(x / 0.027, np.abs(y - WAIST) / 0.023) - 0.84) < 0.16)

    def stuff(self, p):
        flap = (p[:, 1] < WAIST - 0.022) & (p[:, 1] > 1.0)
        return np.select([self.buckle(p), flap, p[:, 1] < WAIST - 0.022], [BRASS, TAN, LEATHER], DARK)

    def hidden(self, points):
        return self.clay(points) < -0.004

    def label(self, middle, side):
        return np.where(middle[:, 2] > 0, 0, 1)


class Sash(Belt):
    purse = False


class Trousers(Legwear):
    """Wool, bound with bands of linen below the knee."""

    box = ((0, 0.03, -0.2), (0.26, 1.06, 0.24))

    def layers(self, p):
        y, turn = p[:, 1], self.turn(p)
        bound = 0.425 - y
        wraps = np.mod((y + 0.012 * turn) / 0.042, 1)
        folds = wave(p, (14, 38, 24), (26, 7, 30), 0.4) * 0.0034 * (near(y, 0.5, 0.08) + 0.3)
        return np.where(bound > 0, 0.002 + 0.006 * (1 - wraps), folds + 0.004), np.where(bound > 0, TAN, WOOL)


class Shoes(Boot):
    """Shoes up to the ankle, with a turned edge."""

    top = 0.165

    def layers(self, p):
        edge = self.top - p[:, 1]
        lace = near(np.mod(p[:, 1], 0.022), 0.011, 0.003) * (np.abs(p[:, 0] - 0.098) < 0.016) * (p[:, 2] > 0) * (p[:, 1] > 0.07)
        return -0.006 + rim(0.026 - edge, 0.006, 0.002, 0.004) + 0.003 * lace, np.where(edge < 0.026, TAN, LEATHER)


class Bodice(Torso):
    """A laced bodice over a linen shirt with a wide neck."""

    hem, cuff, thick = 0.93, ARM + 0.012, 0.002

    def layers(self, p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        turn = np.arctan2(x, z)
        # It ends over the breast, and higher behind.
        top = 1.385 - 0.03 * near(x, 0, 0.05) * (z > 0) + 0.05 * smooth(0.02, -0.05, z)
        laced = top - y
        gap = (z > 0) & (x < 0.011) & (laced > 0)
        lace = gap & (np.abs(np.mod(y, 0.03) - 0.015 - (x - 0.005) * 0.8) < 0.004)
        seam = 0.0016 * near(np.mod(turn, 0.55), 0.27, 0.03)
        shirt = 0.004 * np.sin(turn * 17) * smooth(1.5, 1.42, y) + 0.003 * near(self.collar(p), 1.25, 0.1)
        height = np.where(laced > 0, 0.004 + rim(laced, 0.004, 0.002) + seam + np.where(lace, 0.002, np.where(gap, -0.005, 0)), shirt)
        return height, np.select([lace, gap, laced > 0.012, laced > 0], [TAN, LINEN, CLOTH, DARK], LINEN)


class Blouse(Sleeves):
    """Full sleeves of linen under a short dyed one, gathered at the wrist."""

    cuff, thick, rolled = 0.695, 0.006, 0.36

    def layers(self, p):
        height, stuff = super().layers(p)
        x = self.along(p)
        puff = 0.014 * near(x, 0.55, 0.1) + 0.014 * near(x, 0.265, 0.05)
        return height + puff, stuff


class Dress(Worn):
    """A long skirt in folds, under an apron."""

    slot = "legs"
    skirted = True
    hem = 0.2
    box = ((0, 0.18, -0.34), (0.34, 1.06, 0.36))
    charts = {0: (round_y(0, 0, 0.19), 1.0), 1: (behind(round_y(0, 0, 0.19)), 0.9), 2: (lambda p: p[:, [0, 2]], 0.15)}

    def make(self):
        clay = self.clay = Clay()
        clay.ball("pelvis", (0, 0.95, -0.004), (0.178, 0.12, 0.134), 0.05)
        clay.limb("pelvis", (0.02, 0.92, -0.004), (0.03, 0.2, -0.004), 0.148, 0.232, 0.06)

    def layers(self, p):
        x, y = np.abs(p[:, 0]), p[:, 1]
        turn = np.arctan2(x, p[:, 2])
        low = smooth(1.0, 0.3, y)
        folds = (0.017 * np.sin(turn * 8 + 0.7 * np.sin(y * 7)) + 0.005 * np.sin(turn * 19 + 2)) * low
        trim = y < self.hem + 0.045
        # The apron narrows toward the belt.
        apron = np.minimum((0.085 + 0.1 * (1.03 - y) - x), y - 0.42) * (p[:, 2] > 0)
        hem = (apron > 0) & (apron < 0.011)
        height = folds * np.where(apron > 0, 0.55, 1) + rim(apron, 0.007, 0.001, 0.004) + 0.004 * trim
        return height, np.select([hem, apron > 0, trim], [TAN, LINEN, DARK], CLOTH)

    def __call__(self, p):
        y = p[:, 1]
        height = self.height(p)
        d = soft_min(self.clay(p), self.body(p, ("pelvis", "thigh")) - 0.014, 0.02) - height
        return soft_max(soft_max(d, self.hem - y, 0.006), y - 1.035, 0.004)

    def hidden(self, points):
        return self.body(points) < -0.004

    def hold(self, points):
        """Hips carry most of it; knees push it forward."""
        shares = self.body.weights(points, BONES, 0.06)
        low = smooth(0.95, 0.45, points[:, 1])
        pelvis = np.zeros_like(shares)
        pelvis[:, BONES.index("pelvis")] = 1
        legs = np.zeros_like(shares)
        legs[:, BONES.index("thigh")] = 0.75
        legs[:, BONES.index("calf")] = 0.25
        mixed = pelvis * (1 - 0.85 * low)[:, None] + legs * (0.85 * low)[:, None]
        return np.where(points[:, 1:2] > 0.97, shares, mixed)

    def label(self, middle, side):
        return np.where((side[:, 1] < -0.8) & (middle[:, 1] < self.hem + 0.05), 2, np.where(middle[:, 2] > 0, 0, 1))


class Cowl(Worn):
    """A thick collar of wool that lies on the shoulders. Its colour is its wearer's."""

    slot = "cowl"
    box = ((0, 1.3, -0.26), (0.3, 1.62, 0.26))
    charts = {0: (round_y(0, 0, 0.15), 1.0), 1: (behind(round_y(0, 0, 0.15)), 1.0), 2: (lambda p: p[:, [0, 2]], 1.0)}
    charts.update({3: (round_y(0, 0, 0.15), 0.3), 4: (behind(round_y(0, 0, 0.15)), 0.3)})

    def layers(self, p):
        turn = np.arctan2(np.abs(p[:, 0]), p[:, 2] + 0.01)
        return 0.005 * np.sin(p[:, 1] * 150 + 3 * np.sin(turn * 2) + 8 * np.hypot(p[:, 0], p[:, 2])), np.full(len(p), CLOTH)

    def __call__(self, p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2] + 0.012
        k = self.build.pick(1, 0.88)
        high = 1.5 - 0.3 * z
        neck = np.hypot((np.hypot(x / 0.103, z / 0.1) - k) * 0.098, (y - high) * 0.9) - 0.036
        lower = high - 0.04 + 0.05 * smooth(0.05, 0.14, x)
        wide = np.hypot((np.hypot(x / 0.158, z / 0.132) - k) * 0.136, (y - lower) * 1.05) - 0.036
        return soft_min(neck, wide, 0.03) - self.height(p) - fur(p, 0.0012)

    def hold(self, points):
        shares = self.body.weights(points, BONES, 0.035)
        arms = [BONES.index("upperarm"), BONES.index("lowerarm")]
        shares[:, BONES.index("spine_03")] += shares[:, arms].sum(axis=1)
        shares[:, arms] = 0
        return shares

    def label(self, middle, side):
        # What lies on the neck and the shoulders would else be painted over what is seen.
        inner = (middle * side)[:, [0, 2]].sum(axis=1) < 0
        return np.where(side[:, 1] > 0.6, 2, np.where(middle[:, 2] > -0.01, 0, 1) + 3 * inner)


class Cloak(Worn):
    """A heavy cloak down the back. Its colour is its wearer's."""

    slot = "cloak"
    skirted = True
    step = 0.006
    box = ((0, 0.26, -0.5), (0.38, 1.56, 0.12))
    charts = {0: (behind(round_y(0, 0.02, 0.22)), 0.8), 1: (behind(round_y(0, 0.02, 0.22)), 0.25)}
    hem = 0.3

    def out(self, p):
        """How far outside its middle a point lies."""
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        down = np.clip(1.5 - y, 0, 1.3)
        # Over a breastplate, too: only its upper edge goes below. Guards bow in one, so men's bends once, over the loins, where
        # even coarse cloth keeps corners that hold it off.
        low, widths, depths = self.build.pick(((0.36,), (0.248,), (0.264,)), ((0.3, 0.5), (0.24, 0.24), (0.24, 0.235)))
        wide = np.interp(down, (0, 0.06, 0.14, *low, 1.25), (0.1, 0.18, 0.215, *widths, 0.3)).astype("f4") * self.build.pick(1, 0.92)
        deep = np.interp(down, (0, 0.04, 0.14, *low, 1.25), (0.12, 0.185, 0.205, *depths, 0.3)).astype("f4")
        turn = np.arctan2(x, -z)
        folds = 0.016 * np.sin(turn * 9 + 0.5 * np.sin(y * 5)) * smooth(0.08, 0.7, down)
        return (np.hypot(x / wide, z / deep) - 1) * deep - folds

    def layers(self, p):
        return np.zeros(len(p)), np.full(len(p), CLOTH)

    def __call__(self, p):
        y, z = p[:, 1], p[:, 2]
        front = z - np.interp(y, (0.3, 1.2, 1.42, 1.5), (-0.05, 0.0, 0.045, 0.05)).astype("f4")
        sheet = np.abs(self.out(p)) - 0.0065
        return soft_max(soft_max(sheet, front, 0.006), np.maximum(self.hem - y, y - 1.5), 0.004)

    def hidden(self, points):
        return np.zeros(len(points), bool)

    def hold(self, points):
        """It bends as whatever is worn below it does, or a breastplate would come through; legs and arms leave it alone."""
        back = ("pelvis", "spine_01", "spine_02", "spine_03")
        near = self.body.weights(points, back, 0.03) * smooth(0.86, 1, points[:, 1:2])
        near[:, 0] += 1 - near.sum(axis=1)
        shares = np.zeros((len(points), len(BONES)), "f4")
        shares[:, [BONES.index(bone) for bone in back]] = near
        return shares

    def label(self, middle, side):
        return np.where(self.out(middle) > 0, 0, 1)


class Bracer(Sleeves):
    """Leather round the forearm."""

    slot = "bracer"
    rolled = 0

    def layers(self, p):
        x = self.along(p)
        inside = np.minimum(x - 0.5, 0.68 - x)
        band = np.minimum(np.abs(x - 0.54), np.abs(x - 0.64)) < 0.008
        return 0.004 + rim(inside, 0.006, 0.003) + 0.003 * band, np.where(band, DARK, LEATHER)

    def __call__(self, p):
        x = self.along(p)
        return soft_max(super().__call__(p), np.maximum(0.5 - x, x - 0.68), 0.003)


class Cap(Shoulder):
    """A pad of leather on the shoulder."""

    radii = np.array((0.092, 0.098, 0.096), "f4")
    ends, half = (-26, 92), 0.082
    slot = "pauldron"

    def layers(self, p):
        q, way, _ = self.about(p)
        return 0.003 + 0.004 * near(np.abs(q[:, 2]), 0.07, 0.008), np.where(np.abs(way - 80) < 6, DARK, LEATHER)


class Hood(Helmet):
    """A hood of wool, drawn round the face."""

    slot = "hood"
    opening = ((1.5, 1.58, 1.62, 1.68, 1.74, 1.77), (0.02, 0.05, 0.066, 0.078, 0.074, 0.05))
    brow, low, flare = 1.765, (1.53, 1.5), 0.03

    def layers(self, p):
        turn = np.arctan2(np.abs(p[:, 0]), p[:, 2] + 0.012)
        edge = rim(-self.face(p), 0.0, 0.006, 0.008) * (p[:, 2] > 0)
        return 0.006 + 0.004 * np.sin(p[:, 1] * 70 + 3 * np.sin(turn * 2)) + edge, np.full(len(p), CLOTH)


class LongSleeves(Sleeves):
    rolled = 0.5


class TallBoots(Boot):
    def layers(self, p):
        cuff = p[:, 1] - 0.3
        return rim(cuff, 0.006, 0.002, 0.004) + 0.002 * np.sin(p[:, 1] * 150), np.where(cuff > 0, TAN, LEATHER)


ALWAYS = {"cowl": Cowl, "cloak": Cloak}
MARKS = {"cowl": "Gola", "cloak": "Capa"}


class OverDress:
    """Armour whose skirt is wide enough for a dress below it."""

    def make(self):
        super().make()
        if self.build.woman:
            self.skirt.limb("pelvis", (0.02, 0.95, -0.004), (0.03, 0.2, -0.004), 0.176, 0.266, 0.06)


def wearer(sex):
    """Coarse cloth sinks below what is round: it is painted as if it did not."""
    body = person(sex)
    body.lifts = True
    return body


def dress(forms, names):
    """Writes an outfit for the sex that is asked for; its meshes begin with it."""
    sex = {"m": "Male", "f": "Female"}[sys.argv[3]]
    run({**forms[sys.argv[3]], **ALWAYS}, "Traje", {slot: f"{sex}_{name}" for slot, name in names.items()} | MARKS, 512, wearer)
