"""
What all suits have in common: trunk with sleeves and skirt, shoulders, gloves, legs, boots and helmets, as smooth forms
over the body. A suit adds `layers`: how high its plates, seams and straps lie over a form, and what they are made of.
"""

import numpy as np

from armour import DARK, Form, on_arm, studs
from charts import behind, from_above, from_side, half_head, round_y, sleeve
from field import Clay, smooth, soft_max, soft_min
from skin import BONES, FINGERS

TRUNK = ("pelvis", "spine_01", "spine_02", "spine_03", "clavicle", "upperarm", "lowerarm")
LEGS = ("pelvis", "thigh", "calf")
FEET = ("foot", "ball")
COLLAR = np.array((0, 1.545, 0.02), "f4")
# Where the trunk ends and the skirt begins.
WAIST = 1.06

def near(value, middle, half):
    """A soft bump, 1 in its middle."""
    return np.exp(-(((value - middle) / half) ** 2))


TORSO, LEG = round_y(0, 0, 0.15), round_y(0.096, -0.005, 0.07)


# Eight places round a point, each at a height of its own: over them steps between layers are evened out.
ROUND = [np.array((0.013 * np.cos(2.4 * i), 0.0052 * (i - 3.5), 0.013 * np.sin(2.4 * i)), "f4") for i in range(8)]


class Worn(Form):
    """A form that its suit covers with layers."""

    def height(self, p):
        """Metres that the layers lie over the smooth form."""
        if self.even:
            return sum(self.layers(p + by)[0] for by in ROUND) / len(ROUND)
        return self.layers(p)[0]

    def layers(self, p):
        """Metres over the smooth form, and the stuff."""
        raise NotImplementedError

    def stuff(self, p):
        return self.layers(p)[1]


class Torso(Worn):
    """Everything that is worn on trunk and arms, in one piece."""

    box = ((0, 0.62, -0.27), (0.75, 1.6, 0.29))
    charts = {
        **{0: (TORSO, 1.25), 1: (behind(TORSO), 1.25), 2: (TORSO, 0.95), 3: (behind(TORSO), 0.95)},
        **{4: (sleeve(1), 1), 5: (sleeve(-1), 0.8), 6: (from_above, 0.9), 7: (from_above, 0.3)},
    }
    # The hem's height, the sleeve's end on a man's arm, and how thick the cloth is.
    hem, cuff, thick = 0.745, 0.7, 0.0

    def make(self):
        build, k, t = self.build, self.build.pick(1, 0.85), self.thick
        clay = self.clay = Clay()
        clay.ball("spine_03", (0, 1.335, -0.006), (0.178 * k + t, 0.16, 0.134 * k + t), 0.05)
        clay.ball("spine_03", (0, 1.32, 0.03), (0.15 * k + t, 0.11, 0.105 * k + t + 0.012 * (k < 1)), 0.05)
        clay.ball("spine_02", (0, 1.2, 0.004), (0.166 * k + t, 0.15, 0.126 * k + t), 0.06)
        clay.ball("spine_01", (0, 1.08, 0.006), (0.15 * k + t, 0.12, 0.112 * k + t), 0.06)
        clay.limb("upperarm", (build.shoulder, 1.452, -0.035), (build.elbow, 1.448, -0.035), 0.062 * k + t, 0.05 * k + t, 0.04)
        clay.limb("lowerarm", (build.elbow, 1.448, -0.035), (build.wrist - 0.03, 1.448, -0.035), 0.05 * k + t, 0.04 * k + t / 2, 0.03)
        skirt = self.skirt = Clay()
        skirt.ball("pelvis", (0, 0.95, 0), (0.176 + t, 0.12, 0.128 + t), 0.05)
        skirt.limb("pelvis", (0.035, 0.92, 0), (0.055, 0.7, 0.004), 0.142 + t, 0.168 + t, 0.06)

    def collar(self, p):
        """How far from the neck's opening, 1 at its edge."""
        at = np.stack([self.along(p), p[:, 1], p[:, 2]], 1) - COLLAR
        return np.linalg.norm(at / np.array((0.088, 0.075, 0.1), "f4"), axis=1)

    def stuff(self, p):
        height, stuff = self.layers(p)
        # From below, as on the dead, one looks into the dark.
        over = p[:, 1] - self.hem
        under = (over < 0.02) & (self.skirt(p) - height < -0.002 - np.maximum(over, 0))
        return np.where(under, DARK, stuff)

    def __call__(self, p):
        y = p[:, 1]
        height = self.height(p)
        core = soft_min(self.clay(p), self.body(p, TRUNK) - 0.008 - self.thick, 0.02)
        d = soft_max(core, 1.0 - y, 0.004) - height
        skirt = soft_min(self.skirt(p), self.body(p, LEGS) - 0.01 - self.thick, 0.02) - height
        skirt = soft_max(soft_max(skirt, self.hem - y, 0.006), y - WAIST, 0.003)
        return soft_max(soft_min(d, skirt, 0.003), self.along(p) - self.cuff, 0.006)

    def label(self, middle, side):
        x, y, z = middle.T
        label = np.where(z > 0, 0, 1) + np.where(y > WAIST, 0, 2)
        arm = on_arm(x, y)
        label = np.where(arm, np.where(y > 1.448, 4, 5), label)
        label = np.where(~arm & (side[:, 1] > 0.45) & (y > 1.4), 6, label)
        return np.where(~arm & (side[:, 1] < -0.4) & (y < self.hem + 0.015), 7, label)


class Shoulder(Worn):
    """A dome over the shoulder and strips that follow the arm, modelled while it hangs."""

    hangs = True
    step = 0.004
    box = ((0.04, 1.18, -0.22), (0.42, 1.64, 0.16))
    middle = np.array((0.212, 1.418, -0.036), "f4")
    radii = np.array((0.104, 0.108, 0.112), "f4")
    # Degrees from the top, toward the neck and down the arm; half the width.
    ends, half = (-40, 127), 0.1

    @staticmethod
    def fan(p):
        """Spread like a fan from its top."""
        q = p - np.array((0.17, 1.42, -0.036))
        q = q / np.linalg.norm(q, axis=1, keepdims=True)
        top, aside = np.array((0.55, 0.83, 0)), np.array((0.83, -0.55, 0))
        reach = 0.13 * np.sqrt(2 / np.maximum(1 + q @ top, 0.1))
        return np.stack([q @ aside * reach, q[:, 2] * reach], axis=1)

    charts = {0: (fan.__func__, 1.5), 1: (from_side, 0.4)}

    def about(self, p):
        """From its middle; degrees from the top over the arm's outer side; distance from the dome."""
        q = p - self.middle - np.array((self.build.shoulder - 0.2, 0, 0), "f4")
        way = np.degrees(np.arctan2(q[:, 0] + 0.02, q[:, 1] + 0.03))
        size = self.radii * self.build.pick(1, 0.9)
        return q, way, np.linalg.norm(q / size, axis=1) * 0.1 - 0.1

    def rivets(self, q, off, pitch):
        """A row across the strips; none on their flat ends."""
        return studs(q[:, 2] + 0.5, off, pitch, 0.0055) * (np.abs(q[:, 2]) < self.half - 0.007)

    def __call__(self, p):
        q, way, dome = self.about(p)
        height = self.height(p)
        edge = np.maximum(self.ends[0] - way, way - self.ends[1]) * 0.0018
        return soft_max(soft_max(dome - height, edge, 0.004), np.abs(q[:, 2]) - self.half, 0.004)

    def hidden(self, points):
        return self.about(points)[2] < -0.016

    def hold(self, points):
        """Almost all goes with the arm: what two bones share shrinks to rags when it is raised."""
        arm = 0.8 + 0.16 * smooth(20, 110, self.about(points)[1])
        shares = np.zeros((len(points), len(BONES)), "f4")
        shares[:, BONES.index("upperarm")] = arm
        shares[:, BONES.index("clavicle")] = 1 - arm
        return shares

    def label(self, middle, side):
        return self.turned(middle, side).astype(int)


class Glove(Worn):
    """A hand and a cuff that opens toward the elbow, so that sleeves end inside."""

    slot = "hands"
    step = 0.0026
    box = ((0.56, 1.34, -0.13), (0.95, 1.54, 0.1))
    charts = {0: (from_above, 1.3), 1: (from_above, 0.7), 2: (sleeve(1), 1.2), 3: (sleeve(-1), 0.8)}
    opening = 0.066
    # How much wider the cuff is for thick sleeves.
    room = 0.0

    def hand(self, p):
        """Past the wrist, how far; and whether it is the back of the hand, 0 to 1."""
        far = self.along(p) - 0.725
        return far, smooth(1.44 - 0.087 * far, 1.452 - 0.087 * far, p[:, 1])

    def __call__(self, p):
        x, y, z = self.along(p), p[:, 1], p[:, 2]
        height = self.height(p)
        fingers = self.body(p, ("hand", *FINGERS)) - 0.004 - height
        wide = np.interp(x, (0.59, 0.66, 0.715, 0.745), (self.opening, 0.054, 0.042, 0.043)).astype("f4") * self.build.pick(1, 0.92)
        wide = wide + self.room * smooth(0.725, 0.69, x)
        cuff = np.hypot((y - 1.448) / 1.02, z + 0.035) - wide - height
        cuff = soft_max(soft_max(cuff, x - 0.752, 0.004), 0.595 - x, 0.004)
        return soft_min(fingers, cuff, 0.006)

    def hidden(self, points):
        reach = np.hypot(points[:, 1] - 1.448, points[:, 2] + 0.035)
        return (self.body(points) < -0.002) | ((self.along(points) < 0.6) & (reach < 0.038))

    def hold(self, points):
        return self.body.weights(points, BONES, 0.012)

    def label(self, middle, side):
        hand = self.along(middle) > 0.73
        return np.where(hand, np.where(side[:, 1] > 0, 0, 1), np.where(middle[:, 1] > 1.448, 2, 3))


class Legwear(Worn):
    """From the waist to plain shoes, which boots cover."""

    slot = "legs"
    box = ((0, -0.012, -0.2), (0.26, 1.06, 0.24))
    charts = {
        **{0: (LEG, 1), 1: (behind(LEG), 0.7), 2: (TORSO, 0.5), 3: (behind(TORSO), 0.5)},
        **{4: (from_side, 0.5), 5: (from_side, 0.4), 6: (from_above, 0.2)},
    }

    def make(self):
        clay, k = Clay(), self.build.pick(1, 0.96)
        self.clay = clay
        clay.ball("pelvis", (0, 0.965, -0.004), (0.16, 0.1, 0.112), 0.05)
        clay.limb("thigh", (0.094, 0.9, 0), (0.097, 0.5, 0.004), 0.093, 0.06 * k, 0.03)
        clay.limb("calf", (0.097, 0.5, 0.002), (0.097, 0.1, -0.018), 0.057 * k, 0.045, 0.03)
        clay.ball("calf", (0.1, 0.375, -0.03), (0.056, 0.12, 0.05), 0.035)

    @staticmethod
    def turn(p):
        """Round the leg, 0 in front."""
        return np.arctan2(p[:, 0] - 0.096, p[:, 2] + 0.005)

    def __call__(self, p):
        y = p[:, 1]
        height = self.height(p)
        core = soft_min(self.clay(p), self.body(p, LEGS) - 0.006, 0.02) - height
        shoe = soft_max(self.body(p, FEET) - 0.007, -0.004 - y, 0.003)
        return soft_min(soft_max(soft_max(core, y - 1.03, 0.006), 0.06 - y, 0.006), shoe, 0.004)

    def hidden(self, points):
        return self.body(points) < -0.003

    def label(self, middle, side):
        _, y, z = middle.T
        label = np.where(z > -0.005, 0, 1) + np.where(y > 0.88, 2, 0)
        foot = np.where(side[:, 1] < -0.8, 6, np.where(side[:, 0] > 0, 4, 5))
        return np.where(y < 0.1, foot, label)


class Boot(Worn):
    """Up to below the knee, over whatever the legs wear."""

    slot = "feet"
    step = 0.0035
    box = ((0, -0.012, -0.16), (0.22, 0.4, 0.24))
    charts = {0: (LEG, 1), 1: (behind(LEG), 0.7), 4: (from_side, 1), 5: (from_side, 0.8), 6: (from_above, 0.2), 7: (from_above, 1)}
    top = 0.362

    def make(self):
        boot, self.leg = Clay(), Legwear(self.body).clay
        self.boot = boot
        boot.limb("calf", (0.097, 0.36, -0.014), (0.097, 0.1, -0.02), 0.066, 0.053, 0.02)
        boot.ball("calf", (0.1, 0.34, -0.026), (0.064, 0.1, 0.058), 0.03)
        boot.ball("foot", (0.097, 0.05, -0.045), (0.05, 0.06, 0.053), 0.03)
        boot.limb("foot", (0.097, 0.085, -0.01), (0.102, 0.046, 0.1), 0.052, 0.046, 0.035)
        boot.limb("ball", (0.099, 0.04, 0.1), (0.106, 0.034, 0.172), 0.052, 0.034, 0.03, (1, 0.8))

    def __call__(self, p):
        y = p[:, 1]
        height = self.height(p)
        # Over the legs of any suit.
        leg = np.maximum(self.leg(p) - 0.013, 0.08 - y)
        d = soft_min(soft_min(self.boot(p), leg, 0.01), self.body(p, FEET) - 0.012, 0.01)
        d = d - height - 0.004 * smooth(0.02, 0.016, y)
        return soft_max(soft_max(d, y - self.top, 0.005), -0.002 - y, 0.003)

    def hidden(self, points):
        return (self.body(points) < -0.002) | ((points[:, 1] > self.top - 0.007) & (self.leg(points) < -0.004))

    def stuff(self, p):
        return np.where(p[:, 1] < 0.018, DARK, self.layers(p)[1])

    def label(self, middle, side):
        _, y, z = middle.T
        foot = np.select([side[:, 1] < -0.8, side[:, 1] > 0.6, side[:, 0] > 0], [6, 7, 4], 5)
        return np.where(y < 0.11, foot, np.where(z > -0.005, 0, 1))


class Helmet(Worn):
    """Over the skull and round the face, with a tail over the nape."""

    slot = "helm"
    step = 0.0034
    box = ((0, 1.5, -0.24), (0.17, 1.95, 0.18))
    charts = {0: (half_head, 1.5), 1: (from_side, 0.6)}
    # Half the width of the face's opening, by height.
    opening = ((1.56, 1.6, 1.645, 1.67, 1.69, 1.7205, 1.728), (0.03, 0.03, 0.034, 0.05, 0.062, 0.064, 0.05))
    brow = 1.7245
    # How far down it reaches before and behind the ears, and how far the tail opens.
    low, flare = (1.588, 1.56), 0.0

    def make(self):
        shell = self.shell = Clay()
        shell.ball("Head", (0, 1.738, -0.014), (0.103, 0.104, 0.124), 0.03)
        shell.limb("Head", (0, 1.735, -0.005), (0, 1.64, 0.012), 0.1, 0.092, 0.04)
        tail = self.tail = Clay()
        tail.limb("Head", (0, 1.7, -0.03), (0, 1.6, -0.05 - self.flare), 0.098, 0.108, 0.04)

    def face(self, p):
        """Metres inside the opening."""
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        inside = np.minimum(np.interp(y, *self.opening) - x, self.brow - 0.1 * np.maximum(x - 0.03, 0) - y)
        return np.where(z > 0.01, inside, -0.05).astype("f4")

    def foot(self, p):
        """Metres above the lower edge."""
        return p[:, 1] - self.low[0] - (self.low[1] - self.low[0]) * smooth(-0.02, -0.09, p[:, 2])

    def __call__(self, p):
        outer = soft_min(self.shell(p), self.body(p, ("Head",)) - 0.011, 0.02)
        outer = soft_min(outer, soft_max(self.tail(p), p[:, 2] + 0.01, 0.02), 0.02)
        height = self.height(p)
        return soft_max(soft_max(outer - height, -self.foot(p), 0.004), self.face(p), 0.003)

    def hidden(self, points):
        inner = soft_min(self.shell(points), self.tail(points), 0.02)
        return (self.body(points) < -0.001) | ((inner < -0.022) & (points[:, 1] < 1.62))

    def hold(self, points):
        shares = np.zeros((len(points), len(BONES)), "f4")
        shares[:, BONES.index("Head")] = 1
        return shares

    def label(self, middle, side):
        return self.turned(middle, side, (0, 1.7, -0.01)).astype(int)
