"""Giants of flesh: a back like a hill, a head that hangs before it, and arms like trees. Trolls have hides, yetis fur."""

import numpy as np

from armour import DARK, LEATHER, TAN, Form, noise
from charts import behind, from_above, from_front, from_side, half_head, round_y
from field import FAR, Clay, gradient, smooth, soft_max
from figure import hollows, linear, srgb
from monster import Flesh
from person import BUILDS, hand
from rubble import SHOULDER, Growth, sides_of
from skin import ARMS, BONES, FEET, FINGERS, HANDS, LEGS, within

# The middle of the head, and where arms and legs are thickest: further out than their joints.
HEAD, ARM, LEG = np.array((0, 1.655, 0.19), "f4"), 1.49, 0.128
# Heads are modelled at the size of people's, and hang lower and further ahead.
LARGE, HANGS = 1.38, np.array((0, 1.69, 0.27), "f4")


def upright(p, clay):
    """Where a point of the hanging head lies on the modelled one."""
    return ((p - clay.hangs) / clay.large + HEAD).astype("f4")


# How much broader the trunk is than it was drawn.
BROAD = np.array((1.26, 1.0, 1.16))
BROADER = np.array((1.4, 1.0, 1.3))


def broad(at, by):
    """Where a place of the trunk lies on the broad one, whose back is also higher."""
    return np.multiply(at, by) + (0, 0.6 * (by[0] - 1) * max(0, at[1] - 1.1), 0)


def bulk(clay, by):
    def ball(bone, at, radii, *more):
        clay.ball(bone, broad(at, by), np.multiply(radii, by), *more)

    def limb(bone, start, end, first, last, k):
        clay.limb(bone, broad(start, by), broad(end, by), first, last, k)

    ball("pelvis", (0, 0.94, 0.01), (0.225, 0.14, 0.175), 0.06)
    ball("pelvis", (0.085, 0.89, -0.07), (0.11, 0.11, 0.1), 0.05)
    ball("spine_01", (0, 1.07, 0.065), (0.235, 0.155, 0.185), 0.07)
    ball("spine_02", (0, 1.21, 0.02), (0.255, 0.16, 0.18), 0.07)
    ball("spine_03", (0, 1.38, -0.04), (0.29, 0.18, 0.2), 0.07)
    ball("spine_03", (0.06, 1.57, -0.11), (0.19, 0.145, 0.145), 0.07)
    ball("spine_03", (0.125, 1.385, 0.105), (0.14, 0.1, 0.07), 0.03, (0, 20, 8))
    limb("spine_03", (0.04, 1.61, -0.06), (0.25, 1.57, -0.045), 0.1, 0.085, 0.06)
    limb("neck_01", (0, 1.54, -0.01), (0, 1.62, 0.15), 0.14, 0.115, 0.05)


def limbs(clay, out):
    """`out` is how far elbows stand off; hands are where their bones are, for they may hold something."""
    ball, limb = clay.ball, clay.limb
    ball("upperarm", (0.24, ARM + 0.1 + 0.6 * out, -0.035), (0.165 + 0.3 * out, 0.165, 0.165 + 0.3 * out), 0.045)
    limb("upperarm", (0.22, ARM + 0.06 + out, -0.035), (0.465, ARM + 0.035 + out, -0.035), 0.115, 0.092, 0.04)
    ball("upperarm", (0.35, ARM + 0.055 + out, 0.015), (0.115, 0.085 + 0.3 * out, 0.075 + 0.3 * out), 0.03)
    ball("upperarm", (0.34, ARM - 0.005 + out, -0.08), (0.11, 0.07, 0.06), 0.03)
    limb("lowerarm", (0.465, ARM + 0.035 + out, -0.035), (0.73, 1.455, -0.035), 0.095, 0.068, 0.04)
    ball("lowerarm", (0.57, ARM + 0.03 + 0.7 * out, -0.02), (0.145, 0.118 + 0.3 * out, 0.12 + 0.3 * out), 0.04)
    limb("thigh", (LEG, 0.9, 0), (LEG, 0.5, 0.01), 0.128, 0.096, 0.05)
    ball("thigh", (LEG + 0.02, 0.75, 0.04), (0.09, 0.17, 0.08), 0.04)
    ball("calf", (LEG, 0.505, 0.045), (0.06, 0.06, 0.045), 0.035)
    limb("calf", (LEG, 0.5, 0.0), (LEG, 0.09, -0.015), 0.096, 0.075, 0.04)
    ball("calf", (LEG + 0.01, 0.36, -0.045), (0.075, 0.13, 0.065), 0.04)
    limb("foot", (LEG, 0.09, -0.02), (LEG + 0.01, 0.045, 0.1), 0.07, 0.062, 0.05)
    ball("foot", (LEG, 0.04, -0.065), (0.062, 0.055, 0.055), 0.03)
    for i in range(4):
        x = LEG - 0.052 + 0.037 * i
        limb("ball", (x, 0.036, 0.115), (x + 0.004 * i, 0.025, 0.195 - 0.012 * i), 0.029 - 0.0025 * i, 0.021 - 0.002 * i, 0.012)
    ball("foot", (0.1, -0.3, 0.05), (0.9, 0.3, 0.9), 0.008, cut=True)
    fingers = Clay()
    hand(fingers, clay.build)
    for shape in fingers.shapes:
        thin, thick = shape.distance, 0.009 if shape.bone != "hand" else 0.02
        shape.distance = lambda p, thin=thin, thick=thick: thin(p) - thick
        clay.shapes.append(shape)


def claws(clay):
    """Nails of fingers and toes, a clay of their own: they are of horn."""
    wrist = clay.build.wrist
    for along, side, thick in ((0.19, 0.028, 0.013), (0.2, 0.006, 0.014), (0.188, -0.014, 0.013), (0.158, -0.033, 0.011)):
        at = np.array((wrist + along, 1.45 - along * 0.087 + 0.006, -0.035 + side))
        clay.horn.limb("middle_03", at, at + (0.035, -0.012, 0), thick, 0.003, 0.004)
    for i in range(4):
        at = np.array((LEG - 0.052 + 0.041 * i, 0.03, 0.2 - 0.012 * i))
        clay.horn.limb("ball", at, at + (0.002 * i, -0.012, 0.036), 0.017 - 0.002 * i, 0.004, 0.004)


def hulk(by=BROAD, out=0.0):
    clay = Clay()
    clay.build, clay.horn = BUILDS["m"], Clay()
    clay.large, clay.hangs = LARGE, HANGS
    clay.horn_tone = "#d6c79c"
    clay.tones = {LEATHER: "#4a3322", TAN: "#6b5234", DARK: "#241a12"}
    bulk(clay, by)
    limbs(clay, out)
    claws(clay)
    return clay


def hang(clay, face):
    """Puts a head where it hangs, and makes it larger."""
    for from_, to in ((face, clay), (face.horn, clay.horn)):
        for shape in from_.shapes:
            plain, low, high = shape.distance, shape.low + FAR, shape.high - FAR
            shape.distance = lambda p, plain=plain: plain(upright(p, clay)) * clay.large
            shape.low, shape.high = ((end - HEAD) * clay.large + clay.hangs + by for end, by in ((low, -FAR), (high, FAR)))
            to.shapes.append(shape)
    return clay


def new_face():
    face = Clay()
    face.horn = Clay()
    return face


# Arms are longer than their bones, and stand off; less so where the fist must close round a club.
REACH, NEAR = Growth(1.0, 1.16, 17), Growth(1.0, 1.1, 10)
ARM_BONES = ("upperarm", "lowerarm", "hand", "thumb", "index", "middle", "ring", "pinky")


def spread(clay, reach):
    """Takes the finished arms to where they belong."""
    clay.reach = reach
    for shape in (*clay.shapes, *clay.horn.shapes):
        if not shape.bone.startswith(ARM_BONES):
            continue
        plain = shape.distance
        shape.distance = lambda p, plain=plain: plain(folded(p, reach).astype("f4")) * reach.arm
        ends = np.array([reach.place("hand", [(shape.low, shape.high)[i][axis] for axis, i in enumerate(corner)]) for corner in np.ndindex(2, 2, 2)])
        shape.low, shape.high = ends.min(axis=0).astype("f4"), ends.max(axis=0).astype("f4")


def stiff(shares, reach):
    """Fingers that lie far from their bones would swing about: they go with the hand, or half so where they hold a club."""
    fingers, own = [BONES.index(finger) for finger in FINGERS], 0 if reach is REACH else 0.45
    shares[:, BONES.index("hand")] += (1 - own) * shares[:, fingers].sum(axis=1)
    shares[:, fingers] *= own
    return shares


def folded(p, reach):
    """Where a point of a spread arm lies on the modelled one."""
    turn = np.radians(-reach.spread)
    x, y, z = ((p - SHOULDER) / reach.arm).T
    return np.stack([np.cos(turn) * x - np.sin(turn) * y, np.sin(turn) * x + np.cos(turn) * y, z], axis=1) + SHOULDER


def troll(_sex):
    clay = hulk(BROADER, 0.07)
    clay.large, clay.hangs = 1.52, np.array((0, 1.76, 0.33), "f4")
    face = new_face()
    on, ball, limb = "Head", face.ball, face.limb
    ball(on, (0, 1.685, 0.17), (0.1, 0.092, 0.115), 0.04)
    ball(on, (0, 1.6, 0.215), (0.098, 0.052, 0.1), 0.03)
    ball(on, (0, 1.585, 0.3), (0.055, 0.032, 0.032), 0.025)
    ball(on, (0.068, 1.662, 0.24), (0.036, 0.034, 0.04), 0.03)
    ball(on, (0.043, 1.699, 0.29), (0.026, 0.02, 0.03), 0.012, cut=True)
    limb(on, (0, 1.722, 0.275), (0.08, 1.736, 0.235), 0.023, 0.024, 0.018)
    ball(on, (0.043, 1.697, 0.262), (0.0185, 0.0185, 0.0185), 0.003)
    limb(on, (0, 1.716, 0.28), (0, 1.658, 0.355), 0.022, 0.034, 0.02)
    ball(on, (0.028, 1.652, 0.325), (0.022, 0.02, 0.025), 0.012)
    limb(on, (0.095, 1.685, 0.16), (0.15, 1.71, 0.12), 0.02, 0.036, 0.015, (2, 0.45))
    limb(on, (0.15, 1.71, 0.12), (0.235, 1.755, 0.07), 0.036, 0.005, 0.015, (2, 0.45))
    # Warts, and boulders of scar on the shoulders.
    for at, size in (((0.05, 1.66, 0.285), 0.008), ((0.085, 1.7, 0.2), 0.01), ((0.03, 1.765, 0.2), 0.012), ((0.07, 1.755, 0.13), 0.014)):
        ball(on, at, (size, size, size), 0.006)
    for at, size in (((0.1, 1.66, -0.12), 0.05), ((0.19, 1.605, -0.08), 0.045), ((0.15, 1.56, -0.2), 0.04), ((0.06, 1.56, -0.235), 0.036)):
        clay.ball("spine_03", broad(at, BROADER), (size, size * 0.75, size), 0.02)
    face.horn.limb(on, (0.052, 1.59, 0.31), (0.068, 1.668, 0.328), 0.0165, 0.0055, 0.002)
    clay.ball("hand", (0.79, 1.455, -0.03), (0.07, 0.055, 0.065), 0.03)
    spread(clay, NEAR)
    return hang(clay, face)


def yeti(_sex):
    clay = hulk()
    clay.horn_tone = "#555a64"
    # Fur hangs from the hips and makes the legs short.
    clay.ball("pelvis", (0, 0.8, 0.0), (0.26, 0.18, 0.2), 0.06)
    clay.ball("lowerarm", (0.62, ARM + 0.06, -0.03), (0.17, 0.14, 0.14), 0.05)
    clay.ball("upperarm", (0.36, ARM + 0.06, -0.03), (0.15, 0.13, 0.14), 0.05)
    clay.ball("hand", (0.79, 1.47, -0.03), (0.08, 0.07, 0.08), 0.03)
    clay.ball("calf", (LEG + 0.01, 0.28, -0.01), (0.115, 0.2, 0.115), 0.05)
    spread(clay, REACH)
    face = new_face()
    on, ball, limb = "Head", face.ball, face.limb
    ball(on, (0, 1.7, 0.165), (0.112, 0.11, 0.115), 0.04)
    ball(on, (0, 1.61, 0.21), (0.088, 0.055, 0.09), 0.03)
    ball(on, (0, 1.625, 0.285), (0.055, 0.036, 0.038), 0.025)
    ball(on, (0.042, 1.698, 0.283), (0.026, 0.019, 0.028), 0.012, cut=True)
    limb(on, (0, 1.717, 0.272), (0.08, 1.731, 0.23), 0.021, 0.021, 0.018)
    ball(on, (0.042, 1.696, 0.256), (0.0175, 0.0175, 0.0175), 0.003)
    ball(on, (0, 1.668, 0.3), (0.026, 0.018, 0.022), 0.014)
    limb(on, (0, 1.612, 0.325), (0.06, 1.604, 0.285), 0.012, 0.008, 0.008, cut=True)
    horn = np.array([(0.085, 1.76, 0.15), (0.145, 1.8, 0.13), (0.19, 1.86, 0.13), (0.2, 1.94, 0.16)])
    for i, (a, b) in enumerate(zip(horn, horn[1:])):
        face.horn.limb(on, a, b, 0.034 - 0.01 * i, 0.025 - 0.01 * i, 0.004)
    for x, y, up in ((0.035, 1.602, 0.03), (0.024, 1.628, -0.024)):
        face.horn.limb(on, (x, y, 0.305), (x, y + up, 0.312), 0.0085, 0.002, 0.002)
    return hang(clay, face)


def apart(p, d):
    """Legs as thick as these would grow together."""
    return soft_max(d, 0.014 - np.abs(p[:, 0]) - 0.7 * np.maximum(p[:, 1] - 0.66, 0), 0.012)


TRUNK, SHIN = round_y(0, 0, 0.26), round_y(LEG, 0, 0.1)


def round_arm(up, rest):
    def chart(p):
        p = rest(p)
        return np.stack([p[:, 0], np.arctan2(p[:, 2] + 0.035, (p[:, 1] - ARM + 0.02) * up) * 0.085], axis=1)

    return chart


def round_head(clay):
    return lambda p: half_head((p - clay.hangs) / clay.large + (0, 1.685, 0))


class Horn(Form):
    """Tusks, horns and nails."""

    slot, extras, soft, step = "body", Flesh.extras, 0.002, 0.0036
    box = ((0, -0.02, -0.1), (1.16, 2.24, 0.66))
    charts = {0: (from_side, 0.6), 1: (from_side, 0.6), 2: (from_above, 0.6), 3: (from_above, 0.6), 4: (from_front, 0.6), 5: (from_front, 0.6)}

    def __call__(self, p):
        return self.body.horn(p)

    def hidden(self, points):
        return self.body(points) < -0.01

    def hold(self, points):
        return stiff(self.body.horn.weights(points, BONES, 0.004), self.body.reach)

    def label(self, middle, side):
        return sides_of(side)

    def paint(self, canvas, every):
        place = canvas.place
        normal = gradient(self, place)
        open_ = hollows(every, place, normal)
        ring = noise(place, 0.012)
        colour = linear(self.body.horn_tone) * ((0.3 + 0.7 * open_) * (1 + 0.2 * ring))[:, None]
        return {
            "colour": srgb(colour),
            "relief": canvas.relief(normal),
            "surface": np.stack([np.ones(len(place)), 0.45 + 0.1 * ring, np.zeros(len(place))], axis=1),
        }


TRUNK_AND_LIMBS = tuple(bone for bone in BONES if bone != "Head")


class Hide(Form):
    """The skin below the head."""

    slot, extras, soft = "body", Flesh.extras, 0.005
    charts = {
        **{1: (TRUNK, 0.8), 2: (behind(TRUNK), 0.9)},
        **{5: (from_above, 0.9), 6: (from_above, 0.8), 7: (SHIN, 0.7), 8: (behind(SHIN), 0.6), 9: (from_above, 0.7)},
        **{10: (from_above, 0.25), 11: (from_above, 1.0), 12: (from_above, 1.2)},
    }
    # How light the deepest hollows are.
    shade = 0.2
    eyes, eye, iris = "#ffb030", (0.043, 1.697, 0.262), 0.0195

    def grid(self):
        fine, rough = 0.0042, 0.0058
        sides = np.concatenate([[-fine / 2], np.arange(fine / 2, 0.26, fine), np.arange(0.26, 0.72, rough), np.arange(0.72, 1.16, fine)])
        return [sides, np.concatenate([np.arange(-0.02, 1.5, rough), np.arange(1.5, 2.1, fine)]), np.arange(-0.44, 0.46, 0.005)]

    bones = TRUNK_AND_LIMBS

    def make(self):
        arms = {3: (round_arm(1, self.rest), 0.9), 4: (round_arm(-1, self.rest), 0.6)}
        self.charts = {0: (round_head(self.body), 1.5), **self.charts, **arms}

    def rest(self, p):
        """Where a point of the arms was modelled."""
        return folded(np.column_stack([np.abs(p[:, 0]), p[:, 1:]]), self.body.reach)

    def bare(self, p):
        return self.body(p, self.bones)

    def __call__(self, p):
        return apart(p, self.bare(p))

    def hidden(self, points):
        """Head and trunk are forms of their own, and stand in each other."""
        return self.body(points, ("Head",) if self.bones is TRUNK_AND_LIMBS else TRUNK_AND_LIMBS) < -0.012

    def hold(self, points):
        return stiff(self.body.weights(points, BONES, 0.035), self.body.reach)

    def label(self, middle, side):
        owner = self.body.weights(middle, BONES).argmax(axis=1)
        label = np.where((side[:, 1] > 0.6) & (middle[:, 1] > 1.4), 11, np.where(middle[:, 2] > 0, 1, 2))
        label = np.where(within(owner, ARMS), np.where(self.rest(middle)[:, 1] > ARM - 0.02, 3, 4), label)
        label = np.where(within(owner, HANDS), np.where(side[:, 1] > 0, 5, 6), label)
        label = np.where(within(owner, LEGS), np.where(middle[:, 2] > 0, 7, 8), label)
        label = np.where(within(owner, FEET), np.where(side[:, 1] > 0, 9, 10), label)
        # What hangs over, such as a nose, would lie on the lips below it.
        return np.where(owner == BONES.index("Head"), np.where(side[:, 1] < -0.5, 12, 0), label)

    def in_eye(self, p):
        q = upright(np.column_stack([np.abs(p[:, 0]), p[:, 1:]]), self.body) - np.array(self.eye)
        return smooth(self.iris + 0.0022, self.iris + 0.0002, np.linalg.norm(q, axis=1))

    def glow(self, p):
        q = upright(np.column_stack([np.abs(p[:, 0]), p[:, 1:]]), self.body) - np.array(self.eye)
        return srgb(linear(self.eyes) * (self.in_eye(p) * smooth(0.0125, 0.007, np.hypot(q[:, 0], q[:, 1])))[:, None])

    def height(self, p):
        """Fine relief, metres."""
        q = np.column_stack([np.abs(p[:, 0]), p[:, 1:]])
        folds = np.minimum(np.abs(noise(q * (0.6, 1.5, 0.6), 0.06)), 0.25)
        return 0.006 * folds + 0.0012 * noise(q, 0.02)

    def look(self, p, normal, open_):
        q = np.column_stack([np.abs(p[:, 0]), p[:, 1:]])
        colour = np.tile(linear("#5d6a50"), (len(p), 1)) * (1 + 0.3 * noise(q, 0.09) + 0.14 * noise(q, 0.03))[:, None]
        belly = smooth(0.1, 0.9, normal[:, 2]) * smooth(0.85, 1.0, q[:, 1]) * smooth(1.5, 1.3, q[:, 1]) * (q[:, 0] < 0.25)
        colour = colour * (1 - 0.5 * belly[:, None]) + linear("#8a8468") * 0.5 * belly[:, None]
        # Moss on the back and the shoulders, mud on the feet, blood in nose and ears.
        back = smooth(-0.1, 0.6, normal[:, 1] - 0.7 * normal[:, 2]) * smooth(1.25, 1.5, q[:, 1]) * smooth(0.1, -0.06, q[:, 2])
        moss = back * smooth(-0.25, 0.3, noise(q, 0.045) + 0.5 * noise(q, 0.015))
        colour = colour * (1 - 0.75 * moss[:, None]) + linear("#47562c") * 0.75 * moss[:, None]
        # From above his arms are told from his back by a dark fold, paler skin and black hands, and his head by its pale crown.
        f = self.rest(p)
        along = np.where((f[:, 1] > 1.28) & (f[:, 0] > 0.2), f[:, 0], 0)
        arm = smooth(0.34, 0.44, along) * smooth(0.68, 0.56, along) * (0.75 + 0.4 * noise(q, 0.05))
        colour = colour * (1 - 0.6 * arm[:, None]) + linear("#868a66") * 0.6 * arm[:, None]
        colour *= 1 - 0.45 * np.exp(-(((along - 0.33) / 0.03) ** 2))[:, None]
        spine = smooth(0.1, 0.02, q[:, 0] + 0.05 * noise(q, 0.04)) * smooth(0.02, -0.08, q[:, 2]) * smooth(0.95, 1.1, q[:, 1])
        colour *= 1 - 0.6 * spine[:, None]
        fist = 0.85 * smooth(0.58, 0.72, along + 0.05 * noise(q, 0.05))
        colour = colour * (1 - fist[:, None]) + linear("#29251f") * fist[:, None]
        mud = smooth(0.45, 0.05, q[:, 1]) * (0.7 + 0.3 * noise(q, 0.04))
        colour = colour * (1 - 0.6 * mud[:, None]) + linear("#4a4030") * 0.6 * mud[:, None]
        if self.bones is TRUNK_AND_LIMBS:
            return colour, 0.68 + 0.2 * moss - 0.1 * belly
        h = upright(q, self.body)
        pale = 0.65 * smooth(-0.3, 0.5, normal[:, 1] + 0.5 * normal[:, 2])[:, None]
        colour = colour * (1 - pale) + linear("#9a9874") * pale
        # Its eyes lie in black hollows under the brow.
        colour *= 1 - 0.8 * np.exp(-(np.linalg.norm((h - (0.045, 1.698, 0.28)) / (0.032, 0.02, 0.05), axis=1) ** 2))[:, None]
        red = np.exp(-(np.linalg.norm((h - (0, 1.64, 0.35)) / (0.05, 0.035, 0.04), axis=1) ** 2)) + np.exp(-(np.linalg.norm((h - (0.2, 1.74, 0.09)) / 0.06, axis=1) ** 2))
        colour *= 1 + np.clip(red, 0, 1)[:, None] * np.array((0.5, -0.15, -0.15))
        lips = smooth(0.012, 0.005, np.hypot(h[:, 1] - 1.6, np.maximum(h[:, 0] - 0.075, 0))) * (h[:, 2] > 0.24)
        colour *= 1 - 0.75 * lips[:, None] * (q[:, 1] > 1.5)[:, None]
        return colour, 0.68 + 0.2 * moss - 0.1 * belly

    def paint(self, canvas, every):
        place = canvas.place
        broad = gradient(self, place, 0.002)
        normal = gradient(lambda p: self(p) - self.height(p), place, 0.0012)
        open_ = hollows(every, place, broad)
        colour, rough = self.look(place, broad, open_)
        colour *= (self.shade + (1 - self.shade) * open_)[:, None] ** np.array((0.9, 1.0, 1.05))
        colour *= (0.72 + 0.36 * smooth(0.1, 1.4, place[:, 1]))[:, None]
        eye = self.in_eye(place)[:, None]
        colour = colour * (1 - eye) + linear("#1a0f08") * eye
        return {
            "colour": srgb(colour),
            "relief": canvas.relief(normal),
            "surface": np.stack([np.ones(len(place)), np.clip(rough, 0.2, 1), np.zeros(len(place))], axis=1),
        }


class Headed:
    """The same for the head alone, which keeps more of its triangles."""

    bones = ("Head",)

    def grid(self):
        return [np.concatenate([[-0.0013], np.arange(0.0013, 0.44, 0.0028)]), np.arange(1.48, 2.1, 0.003), np.arange(0.0, 0.66, 0.003)]


class HideHead(Headed, Hide):
    pass


def hashed(a, b):
    """An even number from 0 to 1 for each pair of whole ones."""
    return np.mod(np.sin(a * 127.1 + b * 311.7) * 43758.5453, 1)


def locks(u, v, wide, long, blunt=0.99):
    """Locks of hair that hang along v, one over the other: how high each point lies, 0 to 1."""
    best = np.zeros(len(u))
    for layer in (0, 0.5):
        across = u / wide + layer + 0.13 * np.sin(v / long * 4 + 3 * layer)
        cell = np.floor(across)
        down = v / long + hashed(cell, 9 * layer)
        row = np.floor(down)
        t = (down - row) * (0.86 + 0.3 * hashed(cell, row + 9 * layer))
        half = 0.6 * np.sqrt(np.clip(1 - t**2.2, 0, 1)) + 0.001
        lock = (0.3 + 0.7 * t) * np.clip(1 - ((across - cell - 0.5) / half) ** 2, 0, 1) * smooth(1.0, blunt, t)
        best = np.maximum(best, lock)
    return best


class Fur(Hide):
    """White locks; face, hands and feet are bare."""

    eyes, eye, iris = "#8ae0ff", (0.042, 1.696, 0.256), 0.0185
    shade = 0.72
    # The form itself has only a breath of the locks, or its facets would look like crumpled paper; the rest is relief.
    thick, wide, long, soft = 0.009, 0.066, 0.16, 0.022

    def lie(self, p):
        """Across and along the fur: arms are spread here and hang later."""
        f = self.rest(p)
        arm = (f[:, 0] > 0.29) & (f[:, 1] > 1.3)
        x, y, z = np.where(arm[:, None], f, np.column_stack([np.abs(p[:, 0]), p[:, 1:]])).T
        leg = (y < 0.82) & ~arm
        u = np.where(arm, np.arctan2(z + 0.035, y - ARM + 0.02) * 0.095, np.where(leg, np.arctan2(x - LEG, z) * 0.11, np.arctan2(x, z) * 0.22))
        return u, np.where(arm, x + 0.8, 2 - y)

    def furry(self, p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        face = smooth(1.15, 0.85, np.linalg.norm((upright(np.stack([x, y, z], 1), self.body) - (0, 1.665, 0.3)) / (0.1, 0.085, 0.1), axis=1))
        return (1 - face) * smooth(0.78, 0.7, self.rest(p)[:, 0]) * smooth(0.075, 0.13, y)

    def __call__(self, p):
        d = self.bare(p)
        near = np.flatnonzero(d < 0.045)
        q = p[near]
        deep = self.thick * np.where((q[:, 2] > 0.1) & (q[:, 1] > 1.55), 0.5, 1.0) * smooth(0.0, 0.3, q[:, 1])
        u, v = self.lie(q)
        d = d.copy()
        d[near] -= deep * self.furry(q) * locks(u, v, self.wide, self.long, 0.9)
        return apart(p, d)

    def height(self, p):
        u, v = self.lie(p)
        strands = noise(np.stack([u, v * 0.1, np.zeros(len(u))], 1), 0.0045)
        return (0.0014 * strands + 0.008 * locks(u, v, self.wide, self.long)) * self.furry(p) + 0.002 * (1 - self.furry(p)) * np.abs(noise(p, 0.02))

    def look(self, p, normal, open_):
        u, v = self.lie(p)
        lock = locks(u, v, self.wide, self.long)
        strands = noise(np.stack([u, v * 0.12, np.zeros(len(u))], 1), 0.006)
        # Blue between the locks, and nowhere as white as the snow below.
        share = np.clip(0.14 + 0.98 * lock + 0.2 * strands, 0, 1)[:, None]
        fur = linear("#74879f") * (1 - share) + linear("#dcdedc") * share
        # Ice hangs in the beard and on the shins, and the belly is yellowed.
        warm = smooth(1.0, 0.2, np.linalg.norm((p - (0, 1.15, 0.2)) / (0.3, 0.35, 0.2), axis=1))[:, None]
        fur = fur * (1 + warm * np.array((0.0, -0.05, -0.16)))
        # Blue shade below, or he would be lost on snow.
        fur = fur * (1 - smooth(1.1, 0.2, p[:, 1])[:, None] * np.array((0.3, 0.22, 0.1)))
        skin = np.tile(linear("#3a4350"), (len(p), 1)) * (1 + 0.3 * noise(p, 0.03))[:, None]
        furry = self.furry(p)[:, None]
        return skin * (1 - furry) + fur * furry, 0.55 + 0.4 * furry[:, 0]


class FurHead(Headed, Fur):
    pass


class Kilt(Form):
    """Hides sewn together, torn at the hem."""

    slot, step = "body", 0.0055
    box = ((0, 0.46, -0.38), (0.48, 1.06, 0.38))
    AROUND = round_y(0, 0, 0.24)
    charts = {0: (AROUND, 0.8), 1: (behind(AROUND), 0.8), 2: (AROUND, 0.2), 3: (behind(AROUND), 0.2)}

    def __call__(self, p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        turn = np.arctan2(x, z)
        low = smooth(1.0, 0.6, y)
        out = np.hypot(x / (0.335 + 0.03 * low), (z + 0.006) / (0.28 + 0.02 * low))
        folds = 0.012 * np.sin(turn * 9 + 3 * y) * low
        belt = 0.014 * np.exp(-(((y - 0.985) / 0.022) ** 2))
        shell = np.abs((out - 1) * 0.29 - folds - belt) - 0.008
        hem = 0.6 + 0.07 * np.sin(turn * 7 + 1) + 0.035 * np.sin(turn * 17) + 0.1 * np.exp(-(((turn - 1.5) / 0.35) ** 2))
        return soft_max(soft_max(shell, hem - y, 0.004), y - 1.015, 0.006)

    def hidden(self, points):
        return self.body(points) < -0.012

    def stuff(self, p):
        y, turn = p[:, 1], np.arctan2(np.abs(p[:, 0]), p[:, 2])
        patch = noise(np.stack([turn * 0.2, y * 0.6, 0 * y], 1), 0.12)
        return np.where(np.abs(y - 0.985) < 0.024, DARK, np.where(patch > 0.1, TAN, LEATHER))

    def label(self, middle, side):
        inside = side[:, 0] * np.abs(middle[:, 0]) + side[:, 2] * middle[:, 2] < 0
        return np.where(middle[:, 2] > 0, 0, 1) + 2 * inside

    def hold(self, points):
        """Its sides go with the legs; its middle hangs from the belt."""
        x, y = np.abs(points[:, 0]), points[:, 1]
        leg = 0.75 * smooth(0.02, 0.14, x) * smooth(0.98, 0.72, y)
        shares = np.zeros((len(points), len(BONES)), "f4")
        shares[:, BONES.index("thigh")], shares[:, BONES.index("pelvis")] = leg, 1 - leg
        return shares
