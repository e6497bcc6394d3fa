"""
Monsters on the skeleton of people: what a body is made of that is no person's, and the picture of its skin. Each creature
of monsters.py is a body, and what it wears.
"""

import numpy as np

from armour import Form, noise, stains
from field import FAR, Clay, gradient, smooth
from figure import hollows, linear, srgb
from person import EYE, hand, person
from skin import BONES, SKIN, SKIN_CHARTS, lines, regions, skin_colour


class Swollen(Clay):
    """A body that is thicker here and thinner there than its forms: `swell` answers metres for places."""

    def __init__(self, sex, swell):
        super().__init__()
        base = person(sex)
        self.shapes, self.reliefs, self.build, self.swell = base.shapes, base.reliefs, base.build, swell

    def distance(self, p, bones):
        # What is far stays far: distances end at `FAR`.
        d = super().distance(p, bones)
        return d - self.swell(p).astype("f4") * smooth(FAR, 0.6 * FAR, d)


def parts(p):
    """How much a point belongs to head, trunk, arm, hand and leg."""
    x, y = np.abs(p[:, 0]), p[:, 1]
    head = smooth(1.56, 1.6, y)
    arm = smooth(0.2, 0.27, x) * smooth(1.3, 1.34, y)
    hand = smooth(0.7, 0.75, x) * arm
    leg = smooth(0.92, 0.82, y)
    return head, (1 - head) * (1 - arm) * (1 - leg), arm - hand, hand, leg


def by_part(head=0.0, trunk=0.0, arm=0.0, hand=0.0, leg=0.0):
    """Thickness for each part of a body."""
    return lambda p: sum(own * thick for own, thick in zip(parts(p), (head, trunk, arm, hand, leg)))


def fang(clay, at, up, thick=0.006):
    clay.limb("Head", at, np.asarray(at) + up, thick, thick * 0.25, 0.001)


def ear(clay, length, lift, wide=1):
    """A long ear, hollow in front."""
    root, tip = np.array((0.076, 1.69, -0.012)), np.array((0.076 + length, 1.69 + lift, -0.05))
    clay.limb("Head", root, (root + tip) / 2, 0.013 * wide, 0.022 * wide, 0.01, (2, 0.45))
    clay.limb("Head", (root + tip) / 2, tip, 0.022 * wide, 0.004, 0.012, (2, 0.45))


class Flesh(Form):
    """The bare body with its own skin: tone, wounds, teeth and eyes that glow."""

    slot = "body"
    charts = SKIN_CHARTS
    tone, eyes = "#7a876a", "#c8ff3a"
    # People's brows are put on everybody: here they shrink into the skull.
    extras = {"head_fit": [0.001, 0, 0, 0, 0, 0.001, 0, 0, 0, 0, 0.001, 0, 0, 1.7, 0, 1]}
    # Clothes without holes. Skin under them is left out: few corners would let it show through.
    under = ()

    def make(self):
        self.worn = [kind(self.body) for kind in self.under]

    def grid(self):
        heights = lines((-0.02, 1.4, 0.006), (1.4, 1.56, 0.004), (1.56, 1.98, 0.0026))
        sides = np.concatenate([[-0.0013], lines((0.0013, 0.12, 0.0026), (0.12, 0.67, 0.006), (0.67, 0.97, 0.003))])
        return [sides, heights, np.arange(-0.26, 0.28, 0.0034)]

    def __call__(self, p):
        return self.body(p)

    def hidden(self, points):
        return np.any([form(points) < -0.003 for form in self.worn], axis=0) if self.worn else np.zeros(len(points), bool)

    def label(self, middle, side):
        return regions(middle, side, self.body.weights(middle, BONES).argmax(axis=1))

    def eye(self, p):
        """1 inside the eyes."""
        q = np.column_stack([np.abs(p[:, 0]), p[:, 1:]]) - np.array(EYE)
        return smooth(0.0125, 0.0095, np.hypot(q[:, 0], q[:, 1] * 1.5)) * (p[:, 2] > 0.068)

    def glow(self, p):
        return self.eye(p)[:, None] * srgb(linear(self.eyes)) * 0.9

    def colour(self, p, open_):
        colour, plain = skin_colour(p, open_, self.build)
        colour[plain] *= linear(self.tone) / SKIN
        return colour

    def marks(self, p, colour):
        """What is special to one skin."""
        return colour

    def paint(self, canvas, every):
        place = canvas.place
        normal = gradient(self, place)
        open_ = hollows(every, place, normal)
        colour = self.colour(place, open_)
        spots, grain = stains(place), noise(place, 0.004)
        colour = colour * (1 + 0.2 * spots + 0.07 * grain)[:, None]
        # The sky lights what lies above; legs stand in the shade.
        colour *= (0.72 + 0.36 * smooth(0.1, 1.4, place[:, 1]))[:, None] * (0.35 + 0.65 * open_)[:, None]
        colour = self.marks(place, colour)
        eye = self.eye(place)[:, None]
        colour = colour * (1 - eye) + linear(self.eyes) * eye
        rough = np.clip(0.62 + 0.12 * spots, 0.3, 1)
        return {
            "colour": srgb(colour),
            "relief": canvas.relief(normal),
            "surface": np.stack([np.ones(len(place)), rough, np.zeros(len(place))], axis=1),
        }


def teeth(p):
    """1 where teeth show in an open mouth."""
    return (np.abs(p[:, 0]) < 0.03) & (np.abs(p[:, 1] - 1.6285) < 0.012) & (p[:, 2] > 0.07)


class Bones(Flesh):
    """Old bone: pale where it stands out, brown in its hollows."""

    tone = "#cdbf9c"
    # How light the deepest hollows are.
    least = 0.05

    def colour(self, p, open_):
        return np.tile(linear(self.tone), (len(p), 1)) * np.clip(open_, self.least, 1)[:, None] ** (0.7, 0.95, 1.3)

    def eye(self, p):
        """Embers deep in the sockets."""
        q = np.column_stack([np.abs(p[:, 0]), p[:, 1:]]) - np.array((0.031, 1.69, 0.046))
        return smooth(0.0115, 0.0075, np.linalg.norm(q, axis=1))


def skull(clay):
    ball, limb, on = clay.ball, clay.limb, "Head"
    ball(on, (0, 1.735, -0.014), (0.077, 0.08, 0.095), 0.02)
    ball(on, (0, 1.72, 0.03), (0.066, 0.06, 0.056), 0.02)
    ball(on, (0.043, 1.672, 0.06), (0.019, 0.012, 0.024), 0.014)
    limb(on, (0.05, 1.675, 0.05), (0.072, 1.69, -0.005), 0.007, 0.006, 0.008)
    limb(on, (0, 1.655, 0.06), (0.018, 1.65, 0.06), 0.024, 0.019, 0.012)
    limb(on, (0.012, 1.717, 0.082), (0.05, 1.716, 0.063), 0.008, 0.008, 0.012)
    ball(on, (0.031, 1.69, 0.08), (0.0195, 0.0185, 0.036), 0.005, cut=True)
    ball(on, (0.003, 1.667, 0.094), (0.0085, 0.015, 0.02), 0.003, cut=True)
    ball(on, (0.062, 1.68, 0.03), (0.01, 0.018, 0.02), 0.006, cut=True)
    # The jaw hangs a little open.
    limb(on, (0.058, 1.668, -0.004), (0.047, 1.607, 0.016), 0.0085, 0.0085, 0.008)
    limb(on, (0.047, 1.607, 0.016), (0.012, 1.588, 0.074), 0.009, 0.0105, 0.01)
    limb(on, (0, 1.588, 0.076), (0.012, 1.588, 0.074), 0.0105, 0.0105, 0.01)
    for i in range(5):
        x = 0.004 + 0.0078 * i
        z = 0.083 - 12 * x * x
        limb(on, (x, 1.642, z), (x, 1.63, z), 0.0042, 0.0034, 0.001)
        limb(on, (x, 1.6, z - 0.004), (x, 1.612, z - 0.004), 0.004, 0.0032, 0.001)


def ribs(clay, pairs=8):
    """Fewer are thicker, and told from further away."""
    limb, share = clay.limb, 8 / pairs
    spine = [("pelvis", 0.97), ("spine_01", 1.03), ("spine_01", 1.09), ("spine_02", 1.15), ("spine_02", 1.21)]
    spine += [("spine_03", 1.27), ("spine_03", 1.33), ("spine_03", 1.39), ("spine_03", 1.45), ("neck_01", 1.51), ("neck_01", 1.56), ("neck_01", 1.61)]
    last = None
    for bone, y in spine:
        back = -0.045 - 0.03 * np.sin((y - 0.95) * 4.2) + 0.03 * max(0, (y - 1.45) / 0.16)
        if last:
            limb(bone, last, (0, y, back), 0.0145, 0.0145, 0.004)
        last = (0, y, back)
        clay.ball(bone, (0, y, back), (0.023, 0.022, 0.021), 0.006)
        limb(bone, (0, y, back - 0.01), (0, y - 0.012, back - 0.042), 0.008, 0.004, 0.006)
    for i in np.arange(pairs) * share:
        y = 1.455 - 0.042 * i
        wide = 0.128 * np.sin(0.75 + 0.2 * i) + 0.012
        bone = "spine_03" if i < 5 else "spine_02"
        end = 2.75 if i < 6 else 1.9
        turn = np.linspace(0.12, end, 7)
        ring = [(wide * np.sin(t), y - 0.035 * t / 2.75 - 0.012 * np.sin(t), -0.012 - 0.082 * np.cos(t) * (1 if t < 1.57 else 1.12)) for t in turn]
        for a, b in zip(ring, ring[1:]):
            limb(bone, a, b, 0.0078 * share, 0.0078 * share, 0.003)
    limb("spine_03", (0, 1.44, 0.072), (0, 1.27, 0.085), 0.016, 0.011, 0.006, (2, 0.6))
    limb("clavicle", (0.012, 1.465, 0.062), (0.168, 1.478, -0.01), 0.0095, 0.0085, 0.006)
    # The last one carries the skull.
    limb("neck_01", last, (0, 1.67, -0.02), 0.0155, 0.02, 0.006)


def limbs(clay, build):
    limb, ball = clay.limb, clay.ball
    x, elbow, wrist = build.shoulder, build.elbow, build.wrist
    for bone, a, b, thick in (("upperarm", x, elbow, 0.0155), ("lowerarm", elbow, wrist, 0.0125)):
        limb(bone, (a, 1.45, -0.035), (b, 1.45, -0.035), thick, thick * 0.92, 0.006)
        for end in (a + 0.008, b - 0.008):
            ball(bone, (end, 1.45, -0.035), (0.022, thick * 1.65, thick * 1.75), 0.012)
    limb("lowerarm", (elbow + 0.012, 1.45, -0.058), (wrist - 0.006, 1.45, -0.018), 0.0095, 0.0095, 0.005)
    ball("pelvis", (0.068, 0.99, -0.02), (0.064, 0.062, 0.05), 0.02, (0, 0, -24))
    ball("pelvis", (0.068, 1.0, 0.032), (0.05, 0.048, 0.04), 0.02, cut=True)
    ball("pelvis", (0, 0.925, 0.026), (0.045, 0.017, 0.017), 0.02)
    for bone, a, b, thick in (("thigh", (0.096, 0.93, 0), (0.096, 0.5, 0.005), 0.02), ("calf", (0.096, 0.495, 0.005), (0.096, 0.08, -0.018), 0.0165)):
        limb(bone, a, b, thick, thick * 0.88, 0.008)
        for end in (a, b):
            ball(bone, end, (thick * 1.7, 0.026, thick * 1.75), 0.014)
    limb("calf", (0.118, 0.46, -0.01), (0.116, 0.09, -0.026), 0.0085, 0.0085, 0.004)
    ball("calf", (0.096, 0.51, 0.034), (0.02, 0.022, 0.012), 0.006)
    ball("foot", (0.096, 0.03, -0.048), (0.021, 0.026, 0.026), 0.01)
    for i in range(4):
        at = 0.074 + 0.017 * i
        limb("foot", (0.088 + 0.006 * i, 0.06, -0.005), (at, 0.018, 0.1), 0.0105, 0.009, 0.004)
        limb("ball", (at, 0.018, 0.104), (at + 0.002, 0.012, 0.158 - 0.008 * i), 0.0095, 0.0065, 0.002)


def thicker(shapes, by):
    for shape in shapes:
        if not shape.cut:
            plain = shape.distance
            shape.distance = lambda p, plain=plain: plain(p) - by


def skeleton(stout=0.0, pairs=8):
    """Bare bones, so much thicker than life."""
    clay, base = Clay(), person("m")
    clay.build = base.build
    skull(clay)
    own = len(clay.shapes)
    ribs(clay, pairs)
    limbs(clay, clay.build)
    thicker(clay.shapes[own:], stout)
    # Fingers are those of people, without flesh.
    fingers = Clay()
    hand(fingers, clay.build)
    thicker(fingers.shapes, 0.6 * stout - 0.0042)
    clay.shapes += fingers.shapes
    return clay
