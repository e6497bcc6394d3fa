"""
What heroes wear before they own anything. A garment is a list of layers, one over the other; each point of its surface
knows of which stuff it is.
"""

import numpy as np

from field import Clay, smooth, soft_max, soft_min

TRUNK = ("neck_01", "pelvis", "spine_01", "spine_02", "spine_03", "clavicle", "upperarm", "lowerarm")
LEGS = ("pelvis", "thigh", "calf")

BELT, CUFF = (0.995, 1.045), 0.45
MIDDLE = sum(BELT) / 2

FAR = 0.05


def wave(p, way, bend, phase=0.0):
    """A fold's height from -1 to 1: long, uneven, sharper above than below."""
    along = p @ np.asarray(way, "f4") + phase + 0.9 * np.sin(p @ np.asarray(bend, "f4") + phase)
    return 1.2 - 2 * np.sqrt(np.sin(along) ** 2 + 0.09)


class Garment:
    """Layers are (stuff, distance, softness), the lowest first."""

    # What lies so deep in the body is left out.
    buried = 0.004

    def __init__(self, body, blend):
        self.body, self.blend = body, blend

    def weights(self, points, names):
        return self.body.weights(points, names, self.blend)

    def __call__(self, p):
        total = None
        for _, own, k in self.layers(p):
            total = own if total is None else soft_min(total, own, k)
        return total

    def stuff(self, p):
        """The name of the outermost layer at each point."""
        layers = self.layers(p)
        nearest = np.argmin([own for _, own, _ in layers], axis=0)
        return np.array([name for name, *_ in layers])[nearest]


def fur(p, deep):
    """Tufts that lie over one another."""
    turn = np.arctan2(p[:, 0], p[:, 2] + 0.01)
    down = p[:, 1] - 0.25 * np.hypot(p[:, 0], p[:, 2])
    lean = turn + 0.16 * np.sin(down * 60 + turn * 3)
    lock = np.abs(np.sin(lean * 7 + np.round(down / 0.028) * 1.9))
    rows = 1 - np.mod(down / 0.028 + 0.5 + 0.25 * np.sin(turn * 5), 1)
    return deep * (lock * 0.9 + rows * 0.7 + 0.3 * np.sin(lean * 47 + down * 90) - 0.8)


class Tunic(Garment):
    """Loose cloth over the body, never closer than its own thickness, with a fur collar, shoulder pieces and bracers."""

    # Coarse forms cut through the hairs: what lies this near to the fur is painted as fur.
    shaggy = 0.0

    def __init__(self, body):
        super().__init__(body, 0.035)
        build = self.build = body.build
        x, elbow, k = build.shoulder, build.elbow, build.pick(1, 0.85)
        self.hem = build.pick(0.72, 0.49)
        self.cuff = elbow + 0.085
        clay = self.clay = Clay()
        if build.woman:
            clay.ball("spine_03", (0, 1.33, -0.008), (0.152, 0.15, 0.118), 0.05)
            clay.ball("spine_02", (0, 1.2, 0), (0.118, 0.14, 0.098), 0.06)
            clay.ball("spine_01", (0, 1.08, 0.004), (0.106, 0.12, 0.09), 0.05)
        else:
            clay.ball("spine_03", (0, 1.33, -0.005), (0.182, 0.155, 0.132), 0.05)
            clay.ball("spine_02", (0, 1.2, 0.002), (0.166, 0.15, 0.124), 0.06)
            clay.ball("spine_01", (0, 1.08, 0.006), (0.156, 0.12, 0.114), 0.06)
        clay.limb("upperarm", (x, 1.452, -0.035), (elbow - 0.02, 1.446, -0.035), 0.073 * k, 0.066 * k, 0.04)
        clay.limb("lowerarm", (elbow - 0.02, 1.446, -0.035), (self.cuff, 1.446, -0.035), 0.067 * k, 0.056 * k, 0.03)
        clay.relief((0.35, 1.3, 0), (0.5, 0.8, 0.4), self.folds)
        skirt = self.skirt = Clay()
        if build.woman:
            skirt.ball("pelvis", (0, 0.93, 0), (0.158, 0.1, 0.118), 0.05)
            skirt.limb("pelvis", (0.03, 0.9, 0), (0.07, 0.41, 0.0), 0.124, 0.222, 0.06)
        else:
            skirt.ball("pelvis", (0, 0.93, 0), (0.184, 0.125, 0.134), 0.05)
            skirt.limb("pelvis", (0.035, 0.9, 0), (0.058, 0.66, 0.004), 0.144, 0.178, 0.06)
        skirt.relief((0.35, 1.3, 0), (0.5, 0.8, 0.4), self.folds)

    def weights(self, points, names):
        """Fur lies on the shoulders: arms do not turn it."""
        shares = super().weights(points, names)
        left = np.column_stack([np.abs(points[:, 0]), points[:, 1:]])
        held = smooth(0.02, 0.005, self.collar(left))[:, None]
        shares = shares * np.where([name.startswith(("upperarm", "lowerarm")) for name in names], 1 - held, 1)
        return shares / shares.sum(axis=1, keepdims=True)

    def stuff(self, p):
        made = super().stuff(p)
        if self.shaggy:
            made[(made == "dyed") & (self.collar(np.column_stack([np.abs(p[:, 0]), p[:, 1:]])) < self.shaggy)] = "fur"
        return made

    def folds(self, p):
        x, y, z = p[:, 0], p[:, 1], p[:, 2]
        sleeve = smooth(self.build.shoulder, self.build.shoulder + 0.1, x)
        elbow = np.exp(-(((x - self.build.elbow) / 0.09) ** 2)) + 0.35
        arm = wave(p, (52, 9, 30), (9, 40, 26)) * elbow * 0.0046
        # Cloth is gathered above the belt, and hangs from the shoulders.
        waist = np.exp(-(((y - 1.075) / 0.055) ** 2))
        chest = wave(p, (34, -22, 12), (12, 18, 9), 0.7) * (0.0036 + 0.002 * waist)
        turn = np.arctan2(x, z + 0.01)
        gathered = np.sin(turn * 13 + 1.5 * np.sin(y * 21)) * 0.0035 * waist
        low = smooth(0.99, self.hem, y)
        skirt = (np.sin(turn * 7 + 1.2 + 0.6 * np.sin(y * 9)) * 0.013 + np.sin(turn * 15) * 0.003) * low
        return np.where(y < 1.02, skirt, arm * sleeve + (chest + gathered) * (1 - sleeve))

    def cloth(self, p, skin):
        """The tunic alone, above the belt."""
        x, y = p[:, 0], p[:, 1]
        d = soft_min(self.clay(p), skin - 0.009, 0.02)
        return soft_max(soft_max(d, x - self.cuff, 0.008), np.maximum(0.98 - y, y - 1.52), 0.006)

    def collar(self, p):
        """A thick fur round the neck that lies down on the shoulders, higher behind."""
        x, y, z = p[:, 0], p[:, 1], p[:, 2] + 0.012
        k = self.build.pick(1, 0.86)
        high = 1.505 - 0.3 * z
        neck = np.hypot((np.hypot(x / 0.1, z / 0.096) - k) * 0.096, (y - high) * 0.9) - 0.034
        # On the chest it hangs, over the shoulders it lies.
        lower = high - 0.04 + 0.055 * smooth(0.05, 0.14, x)
        wide = np.hypot((np.hypot(x / 0.15, z / 0.124) - k) * 0.13, (y - lower) * 1.1) - 0.03
        return soft_min(neck, wide, 0.03) - fur(p, 0.0045)

    def shoulder(self, p):
        """Two lames of leather over the shoulder, open below."""
        x, y, z = p[:, 0], p[:, 1], p[:, 2] + 0.035
        k = self.build.pick(1, 0.84)
        start = self.build.shoulder - 0.035
        along = x - start
        # Each lame bulges and ends over the next one.
        step = np.where(along < 0.085, along, along - 0.085)
        bulge = np.where(along < 0.085, 0.094, 0.083) * k + 0.12 * step * (1 - step / 0.11)
        rim = 0.004 * smooth(0.07, 0.078, step)
        d = np.hypot(y - 1.447, z * 0.96) - bulge - rim
        turn = np.abs(np.arctan2(z, y - 1.447))
        edge = np.maximum(np.maximum(-along, along - 0.165), (turn - 1.22 + 0.9 * np.maximum(along - 0.1, 0)) * 0.085)
        return soft_max(d, edge, 0.01)

    def bracer(self, p, skin):
        """Leather from the elbow to the wrist, with rolled rims and two straps."""
        x = p[:, 0]
        start, end = self.build.elbow + 0.07, self.build.wrist - 0.012
        rim = 0.0045 * (smooth(start + 0.014, start + 0.008, x) + smooth(end - 0.014, end - 0.008, x))
        strap = sum(smooth(0.0095, 0.0075, np.abs(x - at)) for at in (start + 0.05, end - 0.045))
        thick = 0.009 + 0.016 * smooth(start + 0.1, start, x) + rim + 0.003 * strap
        return soft_max(skin - thick, np.maximum(start - x, x - end), 0.004)

    def layers(self, p):
        p = np.column_stack([np.abs(p[:, 0]), p[:, 1:]])
        x, y, z = p.T
        skin = self.body(p, TRUNK)
        cloth = self.cloth(p, skin)
        skirt = soft_min(self.skirt(p), self.body(p, LEGS) - 0.018, 0.02)
        # From below, as on the dead, one looks into the dark.
        over = y - self.hem
        inside = np.maximum(skirt + 0.01, np.maximum(-0.0045 - over, over - 0.06))
        skirt = soft_max(soft_max(skirt, self.hem - y, 0.008), y - 1.03, 0.004)
        trim = np.maximum(skirt - 0.0028, y - self.hem - self.build.pick(0.036, 0.062))
        # The belt draws everything in, and stands out itself.
        tight = soft_min(soft_min(self.clay(p), skin - 0.009, 0.02), self.skirt(p), 0.02) - 0.001
        belt = np.maximum(np.abs(y - MIDDLE) - (BELT[1] - BELT[0]) / 2, tight - 0.005)
        buckle = np.maximum(np.abs(x - 0.026) - 0.005, np.abs(y - MIDDLE) - 0.032)
        buckle = np.minimum(buckle, np.maximum(x - 0.031, np.abs(np.abs(y - MIDDLE) - 0.027) - 0.005))
        buckle = np.maximum(buckle, np.where(z > 0, tight - 0.011, FAR))
        made = [
            ("dyed", soft_min(cloth, skirt, 0.006), 0),
            ("linen", trim, 0.001),
            ("wool", inside, 0.002),
            ("belt", belt, 0.002),
            ("brass", buckle, 0.002),
            ("leather", self.bracer(p, skin), 0.003),
            ("fur", self.collar(p), 0.006),
        ]
        if self.build.woman:
            # A laced bodice under the breast.
            bodice = np.maximum(tight - 0.0045, np.maximum(1.04 - y, y - 1.235 + 0.25 * np.maximum(z, 0) - 0.1 * x))
            lace = np.abs(x - 0.011 - 0.008 * np.sin(y * 190)) * smooth(0.0, 0.05, z)
            made.insert(2, ("leather", soft_max(bodice, 0.004 - np.where(z > 0, lace, FAR), 0.002), 0.002))
        made.append(("leather", self.shoulder(p), 0.004))
        return made


def leg_folds(p):
    y = p[:, 1]
    knee = np.exp(-(((y - 0.5) / 0.08) ** 2)) + 0.25
    return wave(p, (14, 38, 24), (26, 7, 30), 0.4) * 0.0036 * knee


class Trousers(Garment):
    """Dark trousers in boots up to the knee."""

    buried = 0.03

    def __init__(self, body):
        super().__init__(body, 0.03)
        k = self.k = body.build.pick(1, 0.9)
        clay = self.clay = Clay()
        clay.ball("pelvis", (0, 0.96, -0.005), (0.16 * k, 0.1, 0.112 * k), 0.05)
        clay.limb("thigh", (0.094, 0.9, 0), (0.097, 0.5, 0.004), 0.094 * (k + 1) / 2, 0.066 * k, 0.03)
        clay.limb("calf", (0.097, 0.5, 0.002), (0.097, 0.36, -0.01), 0.064 * k, 0.06 * k, 0.03)
        clay.relief((0.2, 0.5, 0), (0.4, 0.6, 0.4), leg_folds)
        boot = self.shaft = Clay()
        boot.limb("calf", (0.097, 0.44, -0.006), (0.097, 0.2, -0.022), 0.071 * k, 0.06 * k, 0.02)
        boot.limb("calf", (0.097, 0.2, -0.022), (0.096, 0.09, -0.02), 0.06 * k, 0.052 * k, 0.02)
        boot.relief((0.1, 0.2, 0), (0.12, 0.24, 0.2), lambda p: 0.0042 * wave(p, (9, 44, 17), (22, 8, 26)) * np.exp(-(((p[:, 1] - 0.15) / 0.07) ** 2)))
        boot.ball("foot", (0.096, 0.05, -0.045), (0.048, 0.058, 0.051), 0.03)
        boot.limb("foot", (0.096, 0.085, -0.01), (0.103, 0.046, 0.1), 0.05, 0.045, 0.035)
        boot.limb("ball", (0.1, 0.038, 0.1), (0.105, 0.033, 0.168), 0.051, 0.04, 0.03, (1, 0.8))

    def layers(self, p):
        y = p[:, 1]
        d = soft_min(self.clay(p), self.body(p, LEGS) - 0.007, 0.02)
        if self.body.build.woman:
            # Under a long skirt, through which thick thighs would come in a deep lunge.
            d += 0.028 * np.exp(-(((y - 0.72) / 0.12) ** 2)) * smooth(-0.02, 0.05, p[:, 2])
        d = soft_max(soft_max(d, y - 1.02, 0.006), 0.4 - y, 0.006)
        foot = soft_min(self.shaft(p), self.body(p, ("calf", "foot", "ball")) - 0.008, 0.01)
        shaft = soft_max(soft_max(foot, y - 0.425, 0.006), 0.001 - y, 0.004)
        # The top is turned down, higher before the knee.
        top = 0.43 + 0.1 * np.clip(p[:, 2], -0.05, 0.06)
        turned = soft_max(foot - 0.0065, np.maximum(y - top, top - 0.075 - y), 0.006)
        strap = np.maximum(foot - 0.006, np.abs(y - 0.115 - 0.25 * np.clip(p[:, 2], -0.08, 0.08)) - 0.011)
        sole = soft_max(np.maximum(foot - 0.0055, y - 0.02 - 0.012 * (p[:, 2] < 0.01)), 0.001 - y, 0.003)
        return [("wool", d, 0), ("boot", shaft, 0.003), ("leather", turned, 0.002), ("belt", strap, 0.002), ("sole", sole, 0.002)]


class Strap(Garment):
    """
    One half of what lies only on one side: a strap from the left shoulder to the middle of the chest and on to the
    right hip, where it carries a pouch.
    """

    def __init__(self, tunic, low):
        super().__init__(tunic.body, 0.035)
        self.tunic, self.low = tunic, low

    def layers(self, p):
        p = np.column_stack([np.abs(p[:, 0]), p[:, 1:]])
        x, y, z = p.T
        tunic = self.tunic
        cloth = soft_min(tunic.cloth(p, self.body(p, TRUNK)), tunic.skirt(p), 0.02)
        over = (MIDDLE + 0.23 - y) if self.low else (y - MIDDLE - 0.23)
        across = np.abs(x - 0.5 * over) * 0.894 - 0.021
        ends = np.maximum(-over - 0.02, np.maximum(y - 1.52, MIDDLE - 0.005 - y))
        strap = np.maximum(np.maximum(across, ends), np.abs(cloth - 0.003) - 0.004)
        # It comes out from under the fur.
        strap = np.maximum(strap, 0.003 - tunic.collar(p))
        if not self.low:
            return [("leather", strap, 0)]
        q = p - np.array((tunic.build.pick(0.142, 0.125), 0.955, 0.095), "f4")
        turn = np.column_stack([q[:, 0] * 0.78 - q[:, 2] * 0.62, q[:, 1], q[:, 0] * 0.62 + q[:, 2] * 0.78])
        size = np.array((0.043, 0.046, 0.026), "f4")
        box = np.abs(turn) - size + 0.014
        pouch = np.linalg.norm(np.maximum(box, 0), axis=1) + np.minimum(box.max(axis=1), 0) - 0.014
        flap = np.maximum(pouch - 0.0035, -0.004 - turn[:, 1] + 0.012 * np.cos(turn[:, 0] * 45))
        return [("leather", strap, 0), ("leather", pouch, 0.004), ("belt", flap, 0.002)]
