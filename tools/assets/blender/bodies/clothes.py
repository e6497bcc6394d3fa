"""What the hero wears before he owns anything: tunic with belt and hem, trousers, simple shoes."""

import numpy as np

from field import Clay, smooth, soft_max, soft_min

TRUNK = ("neck_01", "pelvis", "spine_01", "spine_02", "spine_03", "clavicle", "upperarm", "lowerarm")
LEGS = ("pelvis", "thigh", "calf")

SLEEVE, HEM, BELT, CUFF, COLLAR = 0.655, 0.735, (1.0, 1.045), 0.45, (0, 1.545, 0.02)


def wave(p, way, bend, phase=0.0):
    """A fold's height from -1 to 1: long, uneven, sharper above than below."""
    along = p @ np.asarray(way, "f4") + phase + 0.9 * np.sin(p @ np.asarray(bend, "f4") + phase)
    return 1.2 - 2 * np.sqrt(np.sin(along) ** 2 + 0.09)


def tunic_folds(p):
    x, y, z = p[:, 0], p[:, 1], p[:, 2]
    sleeve = smooth(0.2, 0.3, x)
    elbow = np.exp(-(((x - 0.47) / 0.09) ** 2)) + 0.7 * np.exp(-(((x - 0.63) / 0.05) ** 2)) + 0.25
    arm = wave(p, (52, 9, 30), (9, 40, 26)) * elbow * 0.0046
    # Cloth is gathered above the belt, and hangs from the shoulders.
    waist = np.exp(-(((y - 1.075) / 0.055) ** 2))
    chest = wave(p, (34, -22, 12), (12, 18, 9), 0.7) * (0.0022 + 0.002 * waist)
    turn = np.arctan2(x, z + 0.01)
    gathered = np.sin(turn * 13 + 1.5 * np.sin(y * 21)) * 0.0035 * waist
    low = smooth(0.99, HEM, y)
    skirt = (np.sin(turn * 7 + 1.2 + 0.6 * np.sin(y * 9)) * 0.011 + np.sin(turn * 15) * 0.003) * low
    return np.where(y < 1.02, skirt, arm * sleeve + (chest + gathered) * (1 - sleeve))


class Tunic:
    """Loose cloth over the body: it never lies closer than its own thickness."""

    def __init__(self, body):
        self.body = body
        clay = self.clay = Clay()
        clay.ball("spine_03", (0, 1.33, -0.005), (0.182, 0.155, 0.132), 0.05)
        clay.ball("spine_02", (0, 1.2, 0.002), (0.166, 0.15, 0.124), 0.06)
        clay.ball("spine_01", (0, 1.08, 0.006), (0.156, 0.12, 0.114), 0.06)
        clay.limb("upperarm", (0.2, 1.452, -0.035), (0.465, 1.444, -0.035), 0.069, 0.057, 0.04)
        clay.limb("lowerarm", (0.465, 1.444, -0.035), (0.68, 1.446, -0.035), 0.056, 0.046, 0.03)
        clay.relief((0.35, 1.3, 0), (0.5, 0.8, 0.4), tunic_folds)
        skirt = self.skirt = Clay()
        skirt.ball("pelvis", (0, 0.93, 0), (0.184, 0.125, 0.134), 0.05)
        skirt.limb("pelvis", (0.035, 0.9, 0), (0.055, 0.66, 0.004), 0.144, 0.17, 0.06)
        skirt.relief((0.35, 1.3, 0), (0.5, 0.8, 0.4), tunic_folds)

    def weights(self, points, names):
        return self.body.weights(points, names, 0.035)

    def __call__(self, p):
        body = self.body(p, TRUNK)
        x, y = np.abs(p[:, 0]), p[:, 1]
        d = soft_min(self.clay(p), body - 0.009, 0.02)
        # A hem at the wrist, a collar round the neck.
        d -= 0.003 * smooth(SLEEVE - 0.026, SLEEVE - 0.022, x)
        neck = np.linalg.norm((p - np.asarray(COLLAR, "f4")) / np.array((0.088, 0.075, 0.1), "f4"), axis=1)
        d -= 0.0032 * smooth(1.3, 1.15, neck)
        slit = np.linalg.norm((np.stack([x, y, p[:, 2]], 1) - (0, 1.45, 0.12)) / (0.014, 0.075, 0.1), axis=1)
        d = soft_max(d, x - SLEEVE, 0.008)
        d = soft_max(d, 0.98 - y, 0.004)
        d = soft_max(d, (1 - neck) * 0.08, 0.008)
        # The collar lies higher behind.
        d = soft_max(d, y - 1.522 + 0.3 * p[:, 2] - 0.5 * np.maximum(x - 0.07, 0), 0.008)
        d = soft_max(d, np.where(slit < 1.6, (1 - slit) * 0.012, -0.05), 0.004)
        skirt = soft_min(self.skirt(p), self.body(p, LEGS) - 0.01, 0.02)
        skirt -= 0.003 * smooth(HEM + 0.026, HEM + 0.022, y)
        skirt = soft_max(soft_max(skirt, HEM - y, 0.008), y - 1.03, 0.004)
        d = soft_min(d, skirt, 0.006)
        # The belt draws everything in, and stands out itself.
        tight = soft_min(soft_min(self.clay(p), body - 0.009, 0.02), self.skirt(p), 0.02) - 0.001
        belt = np.maximum(np.abs(y - sum(BELT) / 2) - (BELT[1] - BELT[0]) / 2, tight - 0.004)
        d = soft_min(d, belt, 0.002)
        buckle = np.maximum(np.abs(x - 0.024) - 0.004, np.abs(y - sum(BELT) / 2) - 0.027)
        buckle = np.minimum(buckle, np.maximum(x - 0.028, np.abs(np.abs(y - sum(BELT) / 2) - 0.023) - 0.004))
        buckle = np.maximum(buckle, np.where(p[:, 2] > 0, tight - 0.009, 0.05))
        return soft_min(d, buckle, 0.002)


def leg_folds(p):
    y = p[:, 1]
    knee = np.exp(-(((y - 0.5) / 0.08) ** 2)) + 0.9 * np.exp(-(((y - 0.24) / 0.06) ** 2)) + 0.2
    return wave(p, (14, 38, 24), (26, 7, 30), 0.4) * 0.0036 * knee


class Trousers:
    """Trousers that end in low boots."""

    def __init__(self, body):
        self.body = body
        clay = self.clay = Clay()
        clay.ball("pelvis", (0, 0.96, -0.005), (0.16, 0.1, 0.112), 0.05)
        clay.limb("thigh", (0.094, 0.9, 0), (0.097, 0.5, 0.004), 0.094, 0.066, 0.03)
        clay.limb("calf", (0.097, 0.5, 0.002), (0.097, 0.2, -0.018), 0.064, 0.058, 0.03)
        clay.relief((0.2, 0.5, 0), (0.4, 0.6, 0.4), leg_folds)
        shoe = self.shoe = Clay()
        shoe.limb("calf", (0.096, 0.235, -0.022), (0.096, 0.09, -0.02), 0.056, 0.046, 0.02)
        shoe.ball("foot", (0.096, 0.05, -0.045), (0.044, 0.055, 0.047), 0.03)
        shoe.limb("foot", (0.096, 0.08, -0.01), (0.102, 0.042, 0.1), 0.046, 0.04, 0.035)
        shoe.limb("ball", (0.099, 0.035, 0.1), (0.104, 0.03, 0.16), 0.046, 0.034, 0.03, (1, 0.8))
        shoe.relief((0.1, 0.21, 0), (0.12, 0.05, 0.15), lambda p: 0.003 * smooth(0.205, 0.209, p[:, 1]))
        shoe.relief((0.1, 0.01, 0), (0.12, 0.04, 0.3), lambda p: 0.005 * smooth(0.019, 0.015, p[:, 1]))

    def weights(self, points, names):
        return self.body.weights(points, names, 0.03)

    def boot(self, p):
        shoe = soft_min(self.shoe(p), self.body(p, ("foot", "ball")) - 0.007, 0.01)
        return soft_max(soft_max(shoe, p[:, 1] - 0.235, 0.006), 0.001 - p[:, 1], 0.004)

    def __call__(self, p):
        d = soft_min(self.clay(p), self.body(p, LEGS) - 0.007, 0.02)
        d = soft_max(soft_max(d, p[:, 1] - 1.02, 0.006), 0.15 - p[:, 1], 0.006)
        return soft_min(d, self.boot(p), 0.003)
