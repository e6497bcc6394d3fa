"""Full plate over mail: overlapping strips with rolled edges, large shoulders, and a helmet that shows the face."""

import numpy as np

from armour import CLOTH, DARK, LEATHER, MAIL, STEEL, Form, lames, rigid, rim, run, studs
from charts import behind, from_above, from_side, half_head, round_y, sleeve
from field import Clay, smooth, soft_max, soft_min

TRUNK = ("neck_01", "pelvis", "spine_01", "spine_02", "spine_03", "clavicle", "upperarm", "lowerarm")
COLLAR = (0, 1.545, 0.02)
# Where the breastplate ends and the strips of the skirt begin.
WAIST = 1.06
SKIRT = 0.775

TORSO = round_y(0, 0, 0.15)


class Cuirass(Form):
    """Breast, back, skirt and sleeves in one piece."""

    box = ((0, 0.7, -0.27), (0.74, 1.6, 0.29))
    charts = {
        **{0: (TORSO, 1.2), 1: (behind(TORSO), 1.2), 2: (TORSO, 0.9), 3: (behind(TORSO), 0.9)},
        **{4: (sleeve(1), 1), 5: (sleeve(-1), 0.8), 6: (from_above, 0.9), 7: (from_above, 0.3)},
    }

    def make(self):
        build, k = self.build, self.build.pick(1, 0.85)
        clay = self.clay = Clay()
        clay.ball("spine_03", (0, 1.335, -0.006), (0.178 * k, 0.16, 0.134 * k), 0.05)
        clay.ball("spine_03", (0, 1.32, 0.03), (0.15 * k, 0.11, 0.105 * k + 0.012 * (k < 1)), 0.05)
        clay.ball("spine_02", (0, 1.2, 0.004), (0.166 * k, 0.15, 0.126 * k), 0.06)
        clay.ball("spine_01", (0, 1.08, 0.006), (0.15 * k, 0.12, 0.112 * k), 0.06)
        clay.limb("upperarm", (build.shoulder, 1.452, -0.035), (build.elbow, 1.448, -0.035), 0.062 * k, 0.05 * k, 0.04)
        clay.limb("lowerarm", (build.elbow, 1.448, -0.035), (build.wrist - 0.03, 1.448, -0.035), 0.05 * k, 0.04 * k, 0.03)
        skirt = self.skirt = Clay()
        skirt.ball("pelvis", (0, 0.95, 0), (0.176, 0.12, 0.128), 0.05)
        skirt.limb("pelvis", (0.035, 0.92, 0), (0.055, 0.7, 0.004), 0.142, 0.168, 0.06)

    def plates(self, p):
        """How high the steel lies over the mail, and what each point is made of."""
        x, y, z = self.along(p), p[:, 1], p[:, 2]
        turn = np.arctan2(np.abs(p[:, 0]), z)
        front = smooth(-0.02, 0.04, z)
        # Breast and back.
        neck = np.linalg.norm((np.stack([x, y, z], 1) - np.asarray(COLLAR, "f4")) / np.array((0.088, 0.075, 0.1), "f4"), axis=1)
        hole = 0.176 - x + 2.4 * np.maximum(1.37 - y, 0)
        inside = np.minimum(np.minimum(y - WAIST, (neck - 1.22) * 0.085), hole)
        ridge = 0.012 * np.exp(-x / 0.02) * front
        height = rim(inside, 0.010, 0.004) + ridge * (inside > 0)
        point = 1.185 + 0.085 * np.exp(-((x / 0.06) ** 1.4)) - 0.05 * smooth(0.1, 0.17, x)
        height += rim(point - y, 0.0045, 0.003, 0.004) * front * (inside > 0)
        # Flutes spread over the back, above hoops.
        spread = np.arctan2(x, y - 1.14)
        blade = smooth(1.2, 1.26, y) * smooth(1.46, 1.4, y) * (1 - front)
        height += 0.0035 * np.abs(np.sin(spread * 6.5)) * blade * (inside > 0)
        height += 0.005 * lames(1.235 - y, 0.058) * (1 - front) * smooth(1.236, 1.234, y) * (inside > 0)
        steel = inside > 0
        # Strips of the skirt: each hangs from the one above.
        low = SKIRT + 0.045 - 0.05 * np.exp(-(((turn - 0.62) / 0.36) ** 4))
        fall = WAIST - y
        strips = (0.008 + 0.009 * lames(fall + 0.004 * np.cos(turn * 2), 0.056)) * smooth(0, 0.003, y - low) * (y < WAIST)
        height = np.where(y < WAIST, strips + 0.003 * np.exp(-(((y - low - 0.005) / 0.003) ** 2)), height)
        steel = np.where(y < WAIST, y > low, steel)
        # Arms: a plate above the elbow, a cop on it, one below.
        upper = np.minimum(x - 0.28, 0.432 - x)
        lower = np.minimum(x - 0.498, 0.69 - x)
        arm = rim(upper, 0.006, 0.003) + rim(lower, 0.006 + 0.002 * np.exp(-(((y - 1.5) / 0.012) ** 2)), 0.003)
        height = np.where(x > 0.25, arm, height)
        steel = np.where(x > 0.25, (upper > 0) | (lower > 0), steel)
        return height, steel

    def cop(self, p):
        """The elbow's dome, with a fan on its outer side."""
        at = np.stack([self.along(p), p[:, 1], p[:, 2]], 1)
        q = at - np.array((0.465, 1.45, -0.044), "f4")
        k = self.build.pick(1, 0.88)
        dome = np.linalg.norm(q / np.array((0.047, 0.057 * k, 0.055 * k), "f4"), axis=1) * 0.05 - 0.05
        dome = dome - 0.003 * np.exp(-((q[:, 0] / 0.006) ** 2))
        fan = at - np.array((0.465, 1.505, -0.052), "f4")
        return soft_min(dome, np.linalg.norm(fan / np.array((0.042, 0.012, 0.044), "f4"), axis=1) * 0.014 - 0.014, 0.01)

    def gorget(self, p):
        """A collar of two rings that open upward."""
        x, y, z = p[:, 0], p[:, 1], p[:, 2]
        up = np.clip((y - 1.47) / 0.085, 0, 1)
        wide = 0.104 - 0.028 * np.sqrt(up) + 0.012 * np.maximum(up - 0.7, 0) + 0.004 * (1 - lames(y - 1.47, 0.042))
        k = self.build.pick(1, 0.92)
        ring = np.hypot(x, (z + 0.016 - 0.014 * up) * 0.98) - wide * k
        return soft_max(soft_max(ring, y - 1.553 + 0.14 * z, 0.006), 1.44 - y, 0.006)

    def __call__(self, p):
        body = self.body(p, TRUNK)
        x, y = np.abs(p[:, 0]), p[:, 1]
        core = soft_min(self.clay(p), body - 0.008, 0.02)
        height, _ = self.plates(p)
        d = soft_max(core, 1.0 - y, 0.004) - height
        skirt = soft_min(self.skirt(p), self.body(p, ("pelvis", "thigh", "calf")) - 0.01, 0.02) - height
        skirt = soft_max(soft_max(skirt, SKIRT - 0.03 - y, 0.006), y - WAIST, 0.003)
        d = soft_min(d, skirt, 0.003)
        d = soft_max(d, self.along(p) - 0.7, 0.006)
        neck = np.linalg.norm((p - np.asarray(COLLAR, "f4")) / np.array((0.08, 0.075, 0.09), "f4"), axis=1)
        d = soft_max(d, (1 - neck) * 0.08, 0.006)
        return soft_min(soft_min(d, self.cop(p), 0.003), self.gorget(p), 0.002)

    def stuff(self, p):
        y = p[:, 1]
        _, steel = self.plates(p)
        steel = steel | (self.cop(p) < 0.004) | (self.gorget(p) < 0.003)
        belt = np.abs(y - WAIST - 0.002) < 0.012
        return np.select([belt & (np.abs(p[:, 0]) < 0.22), steel], [DARK, STEEL], MAIL)

    def label(self, middle, side):
        x, y, z = middle.T
        label = np.where(z > 0, 0, 1) + np.where(y > WAIST, 0, 2)
        arm = x > self.build.shoulder + 0.01
        label = np.where(arm, np.where(y > 1.448, 4, 5), label)
        label = np.where(~arm & (side[:, 1] > 0.65) & (y > 1.4), 6, label)
        return np.where(~arm & (side[:, 1] < -0.75) & (y < 0.82), 7, label)


class Pauldron(Form):
    """A dome over the shoulder and three strips that follow the arm."""

    hangs = True
    box = ((0.06, 1.2, -0.2), (0.4, 1.62, 0.14))
    step = 0.004
    charts = {0: (lambda p: Pauldron.flat(p), 1.3)}
    middle = np.array((0.212, 1.418, -0.036), "f4")

    @staticmethod
    def flat(p):
        """Spread like a fan from its top."""
        q = p - np.array((0.17, 1.42, -0.036))
        q = q / np.linalg.norm(q, axis=1, keepdims=True)
        top = np.array((0.55, 0.83, 0))
        aside = np.array((0.83, -0.55, 0))
        reach = 0.13 * np.sqrt(2 / np.maximum(1 + q @ top, 0.1))
        return np.stack([q @ aside * reach, q[:, 2] * reach], axis=1)

    def parts(self, p):
        k = self.build.pick(1, 0.9)
        q = p - self.middle - np.array((self.build.shoulder - 0.2, 0, 0), "f4")
        # From the neck over the top to the outer side of the arm, in degrees.
        way = np.degrees(np.arctan2(q[:, 0] + 0.02, q[:, 1] + 0.03))
        dome = np.linalg.norm(q / (np.array((0.104, 0.108, 0.112), "f4") * k), axis=1) * 0.1 - 0.1
        return q, way, dome

    def __call__(self, p):
        q, way, dome = self.parts(p)
        first = 46
        strip = np.where(way > first, lames(way - first, 27), 0)
        height = 0.012 * strip + 0.004 * (way < first)
        # A comb, and flutes that spread from it.
        height += 0.007 * np.exp(-((q[:, 2] / 0.008) ** 2)) * (way < first)
        height += 0.0028 * np.abs(np.sin(np.arctan2(q[:, 2], 0.07 + q[:, 0]) * 5)) * (way < first) * smooth(-20, 10, way)
        # A standing rim toward the neck.
        rise = np.exp(-(((way + 34) / 9) ** 2))
        d = dome - height - 0.022 * rise
        edge = np.maximum(-40 - way, way - 127) * 0.0018
        side = np.abs(q[:, 2]) - 0.098 - 0.01 * (way < first)
        return soft_max(soft_max(d, edge, 0.004), side, 0.004)

    def hidden(self, points):
        _, _, dome = self.parts(points)
        return dome < -0.016

    def hold(self, points):
        from skin import BONES

        _, way, _ = self.parts(points)
        shares = np.zeros((len(points), len(BONES)), "f4")
        arm = 0.42 + 0.48 * smooth(20, 110, way)
        shares[:, BONES.index("upperarm")] = arm
        shares[:, BONES.index("clavicle")] = 1 - arm
        return shares

    def stuff(self, p):
        return np.full(len(p), STEEL)

    def label(self, middle, side):
        return np.zeros(len(middle), int)


class Gauntlet(Form):
    """Plated fingers, a broad back of the hand and a cuff that opens toward the elbow."""

    slot = "hands"
    step = 0.0026
    box = ((0.56, 1.34, -0.13), (0.95, 1.54, 0.1))
    charts = {0: (from_above, 1.3), 1: (from_above, 0.7), 2: (sleeve(1), 1.2), 3: (sleeve(-1), 0.8)}

    def make(self):
        from skin import FINGERS

        self.bones = ("hand", *FINGERS)

    def __call__(self, p):
        x, y, z = self.along(p), p[:, 1], p[:, 2]
        hand = self.body(p, self.bones)
        far = x - 0.725
        above = smooth(1.44 - 0.087 * far, 1.452 - 0.087 * far, y)
        plates = 0.004 + above * (0.003 + 0.0035 * lames(0.2 - far, 0.0235) * smooth(0.03, 0.05, far))
        d = hand - plates
        k = self.build.pick(1, 0.92)
        reach = np.hypot((y - 1.448) / 1.02, z + 0.035)
        wide = np.interp(x, (0.59, 0.66, 0.715, 0.745), (0.066, 0.054, 0.042, 0.043)).astype("f4") * k
        wide += 0.0035 * np.exp(-(((x - 0.6) / 0.005) ** 2)) + 0.003 * lames(x - 0.66, 0.03) * (x > 0.66)
        cuff = soft_max(soft_max(reach - wide, x - 0.752, 0.004), 0.595 - x, 0.004)
        return soft_min(d, cuff, 0.006)

    def hidden(self, points):
        x = self.along(points)
        reach = np.hypot(points[:, 1] - 1.448, points[:, 2] + 0.035)
        return (self.body(points) < -0.002) | ((x < 0.6) & (reach < 0.038))

    def hold(self, points):
        return self.body.weights(points, self.names(), 0.012)

    @staticmethod
    def names():
        from skin import BONES

        return BONES

    def stuff(self, p):
        far = self.along(p) - 0.725
        palm = (p[:, 1] < 1.443 - 0.087 * far) & (far > 0.02)
        return np.where(palm, LEATHER, STEEL)

    def label(self, middle, side):
        hand = self.along(middle) > 0.73
        return np.where(hand, np.where(side[:, 1] > 0, 0, 1), np.where(middle[:, 1] > 1.448, 2, 3))


LEG = round_y(0.096, -0.005, 0.07)


class Legs(Form):
    """Plates on thigh and shin, a cop on the knee, mail at the hip, and plain shoes below."""

    slot = "legs"
    box = ((0, -0.012, -0.2), (0.26, 1.06, 0.24))
    charts = {
        **{0: (LEG, 1), 1: (behind(LEG), 0.7), 2: (TORSO, 0.5), 3: (behind(TORSO), 0.5)},
        **{4: (from_side, 0.5), 5: (from_side, 0.4), 6: (from_above, 0.2)},
    }

    def make(self):
        clay = self.clay = Clay()
        k = self.build.pick(1, 0.96)
        clay.ball("pelvis", (0, 0.965, -0.004), (0.16, 0.1, 0.112), 0.05)
        clay.limb("thigh", (0.094, 0.9, 0), (0.097, 0.5, 0.004), 0.093, 0.06 * k, 0.03)
        clay.limb("calf", (0.097, 0.5, 0.002), (0.097, 0.1, -0.018), 0.057 * k, 0.045, 0.03)
        clay.ball("calf", (0.1, 0.375, -0.03), (0.056, 0.12, 0.05), 0.035)

    def plates(self, p):
        x, y, z = p[:, 0], p[:, 1], p[:, 2]
        turn = np.arctan2(x - 0.096, z + 0.005)
        thigh = np.minimum(np.minimum(y - 0.555, 0.84 + 0.12 * np.maximum(x - 0.1, 0) / 0.07 - y), (1.9 - np.abs(turn)) * 0.07)
        shin = np.minimum(y - 0.1, 0.435 - y)
        ridge = 0.005 * np.exp(-((turn / 0.12) ** 2))
        height = rim(thigh, 0.007, 0.003) + ridge * (thigh > 0)
        height += rim(shin, 0.0055, 0.003) + ridge * (shin > 0)
        return height, (thigh > 0) | (shin > 0)

    def knee(self, p):
        q = p - np.array((0.097, 0.497, 0.022), "f4")
        y = q[:, 1]
        dome = np.linalg.norm(q / np.array((0.062, 0.05, 0.056), "f4"), axis=1) * 0.055 - 0.055
        dome = dome - 0.004 * np.exp(-((y / 0.006) ** 2)) - 0.005 * np.exp(-((q[:, 0] / 0.008) ** 2))
        wing = p - np.array((0.163, 0.497, -0.005), "f4")
        wing = np.linalg.norm(wing / np.array((0.011, 0.044, 0.046), "f4"), axis=1) * 0.014 - 0.014
        # Strips above and below it.
        band = np.abs(np.abs(y) - 0.052) - 0.016
        band = np.maximum(self.clay(p) - 0.011, band)
        band = np.maximum(band, -0.02 - q[:, 2])
        return np.minimum(soft_min(dome, wing, 0.012), band)

    def __call__(self, p):
        y = p[:, 1]
        core = soft_min(self.clay(p), self.body(p, ("pelvis", "thigh", "calf")) - 0.006, 0.02)
        height, _ = self.plates(p)
        d = soft_max(soft_max(core - height, y - 1.03, 0.006), 0.06 - y, 0.006)
        shoe = soft_max(self.body(p, ("foot", "ball")) - 0.007, -0.004 - y, 0.003)
        return soft_min(soft_min(d, self.knee(p), 0.003), shoe, 0.004)

    def hidden(self, points):
        return self.body(points) < -0.003

    def stuff(self, p):
        _, steel = self.plates(p)
        steel = steel | (self.knee(p) < 0.003)
        return np.select([p[:, 1] < 0.095, steel], [LEATHER, STEEL], MAIL)

    def label(self, middle, side):
        x, y, z = middle.T
        label = np.where(z > -0.005, 0, 1) + np.where(y > 0.88, 2, 0)
        foot = np.where(side[:, 1] < -0.8, 6, np.where(side[:, 0] > 0, 4, 5))
        return np.where(y < 0.1, foot, label)


class Sabatons(Form):
    """Boots of overlapping strips up to below the knee."""

    slot = "feet"
    step = 0.0035
    box = ((0, -0.012, -0.16), (0.22, 0.39, 0.24))
    charts = {0: (LEG, 1), 1: (behind(LEG), 0.7), 4: (from_side, 1), 5: (from_side, 0.8), 6: (from_above, 0.2), 7: (from_above, 1)}

    def make(self):
        boot = self.boot = Clay()
        boot.limb("calf", (0.097, 0.36, -0.014), (0.097, 0.1, -0.02), 0.066, 0.053, 0.02)
        boot.ball("calf", (0.1, 0.34, -0.026), (0.064, 0.1, 0.058), 0.03)
        boot.ball("foot", (0.097, 0.05, -0.045), (0.05, 0.06, 0.053), 0.03)
        boot.limb("foot", (0.097, 0.085, -0.01), (0.102, 0.046, 0.1), 0.052, 0.046, 0.035)
        boot.limb("ball", (0.099, 0.04, 0.1), (0.106, 0.034, 0.172), 0.052, 0.034, 0.03, (1, 0.8))

    def __call__(self, p):
        y, z = p[:, 1], p[:, 2]
        turn = np.arctan2(p[:, 0] - 0.096, z + 0.005)
        shin = smooth(0.11, 0.125, y)
        height = 0.006 * np.exp(-((turn / 0.12) ** 2)) * shin + 0.004 * np.exp(-(((y - 0.352) / 0.005) ** 2))
        height += 0.006 * lames(0.24 - z - 0.3 * y, 0.034) * (1 - shin) * smooth(0.0, 0.03, z) * smooth(0.02, 0.03, y)
        height += 0.004 * smooth(0.02, 0.016, y) + 0.005 * lames(0.16 - y, 0.05) * (y < 0.16) * (y > 0.11)
        d = soft_min(self.boot(p), self.body(p, ("foot", "ball")) - 0.012, 0.01) - height
        return soft_max(soft_max(d, y - 0.362, 0.005), -0.002 - y, 0.003)

    def hidden(self, points):
        return (self.body(points) < -0.002) | ((points[:, 1] > 0.355) & (self.boot(points) < -0.014))

    def stuff(self, p):
        return np.where(p[:, 1] < 0.018, DARK, STEEL)

    def label(self, middle, side):
        x, y, z = middle.T
        foot = np.select([side[:, 1] < -0.8, side[:, 1] > 0.6, side[:, 0] > 0], [6, 7, 4], 5)
        return np.where(y < 0.11, foot, np.where(z > -0.005, 0, 1))


class Helm(Form):
    """A skull with a comb, cheeks that leave the face open, and a tail over the nape."""

    slot = "helm"
    step = 0.0034
    box = ((0, 1.53, -0.2), (0.16, 1.92, 0.18))
    charts = {0: (half_head, 1.5), 1: (from_side, 0.6)}

    def make(self):
        shell = self.shell = Clay()
        shell.ball("Head", (0, 1.738, -0.014), (0.103, 0.104, 0.124), 0.03)
        shell.limb("Head", (0, 1.735, -0.005), (0, 1.64, 0.012), 0.1, 0.092, 0.04)
        tail = self.tail = Clay()
        tail.limb("Head", (0, 1.7, -0.03), (0, 1.6, -0.05), 0.098, 0.108, 0.04)

    def face(self, p):
        """The opening, larger than 0 inside it: eyes to cheeks, narrow at the chin."""
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        half = np.interp(y, (1.56, 1.6, 1.645, 1.67, 1.69, 1.7205, 1.728), (0.03, 0.03, 0.034, 0.05, 0.062, 0.064, 0.05))
        top = 1.7245 - 0.1 * np.maximum(x - 0.03, 0) + 0.006 * np.exp(-x / 0.01) * -1
        return np.where(z > 0.01, np.minimum(half - x, top - y), -0.05).astype("f4")

    def __call__(self, p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        outer = soft_min(self.shell(p), self.body(p, ("Head",)) - 0.011, 0.02)
        # The tail opens over the nape.
        outer = soft_min(outer, soft_max(self.tail(p), z + 0.01, 0.02), 0.02)
        comb = 0.02 * np.exp(-((x / 0.007) ** 2)) * smooth(1.7, 1.78, y) * smooth(0.115, 0.05, z)
        face = self.face(p)
        edge = rim(-face, 0.0, 0.0045, 0.006) * (z > 0)
        brow = 0.004 * smooth(0.022, 0.018, np.abs(y - 1.748 - 0.1 * z * 0)) * 0
        low = 1.588 + 0.09 * smooth(-0.02, -0.09, z) * -0.45
        hem = rim(y - low, 0.0, 0.004, 0.006)
        d = outer - comb - edge - brow - hem
        d = soft_max(d, low - y, 0.004)
        return soft_max(d, face, 0.003)

    def hidden(self, points):
        inner = soft_min(self.shell(points), self.tail(points), 0.02)
        return (self.body(points) < -0.001) | ((inner < -0.022) & (points[:, 1] < 1.62))

    def hold(self, points):
        return rigid("Head")(points)

    def stuff(self, p):
        return np.full(len(p), STEEL)

    def label(self, middle, side):
        return np.zeros(len(middle), int)


FORMS = {"cuirass": Cuirass, "pauldron": Pauldron, "gauntlet": Gauntlet, "legs": Legs, "sabatons": Sabatons, "helm": Helm}

if __name__ == "__main__":
    run(FORMS, "Placas")
