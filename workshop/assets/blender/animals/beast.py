"""
Animals as soft clay. The trunk is drawn from its side, slice by slice; legs, muscles, horns and tails are balls and
limbs on it. All measures are metres; inside, every animal is made as large as a person, for whom the clay was mixed.
"""

import numpy as np

from field import FAR, Clay, Shape, gradient, smooth, soft_max


def rounder(rows, more=3):
    """Slices between the given ones, so that no edge shows where two meet."""
    rows = np.asarray(rows, "f8")
    ends = np.concatenate([rows[:1] * 2 - rows[1:2], rows, rows[-1:] * 2 - rows[-2:-1]])
    made = []
    for a, b, c, d in zip(ends, ends[1:], ends[2:], ends[3:]):
        for t in np.arange(more) / more:
            made.append(0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t**2 + (3 * b - a - 3 * c + d) * t**3))
    return np.array([*made, rows[-1]], "f4")


def cross(a, b):
    return a[..., 0] * b[..., 1] - a[..., 1] * b[..., 0]


def strip(first, second, ways, roundness):
    """
    What lies between two slices: upper and lower edge (depth, height), and half the width. `ways` tells where the edges
    lead at both of them.
    """
    c0, c1 = (first[:2] + first[2:4]) / 2, (second[:2] + second[2:4]) / 2
    l0, l1 = (first[:2] - first[2:4]) / 2, (second[:2] - second[2:4]) / 2
    dc, dl, w0, dw = c1 - c0, l1 - l0, first[4], second[4] - first[4]
    a, turn = -cross(dc, dl), cross(dc, l0)
    n = roundness

    def distance(p):
        q = p[:, [2, 1]] - c0
        b, c = cross(q, dl) - turn, cross(q, l0)
        root = np.sqrt(np.maximum(b * b - 4 * a * c, 0))
        below = b + np.where(b < 0, -root, root)
        t = np.where(np.abs(below) > 1e-9, -2 * c / np.where(np.abs(below) > 1e-9, below, 1), -1)
        at = np.clip(t, 0, 1)[:, None]
        line = l0 + dl * at
        long = np.maximum((line * line).sum(axis=1), 1e-8)
        high = ((q - dc * at) * line).sum(axis=1) / long
        wide = np.maximum(w0 + dw * at[:, 0], 1e-4)
        x, y = np.abs(p[:, 0]) / wide, np.abs(high)
        k = np.maximum((x**n + y**n) ** (1 / n), 1e-4)
        # A slice may lean against the back that it ends at.
        lead = ways[0] + (ways[1] - ways[0]) * at
        edge = lead[:, :2] * (0.5 + 0.5 * high[:, None]) + lead[:, 2:] * (0.5 - 0.5 * high[:, None])
        lean = np.abs(cross(line, edge)) / np.sqrt(long * np.maximum((edge * edge).sum(axis=1), 1e-9))
        slope = np.hypot((x / k) ** (n - 1) / wide, (y / k) ** (n - 1) / (np.sqrt(long) * np.maximum(lean, 0.3)))
        d = (k - 1) / np.maximum(slope, 1e-4)
        return np.where((t >= -0.002) & (t <= 1.002), d, FAR)

    return distance


# Colour as pictures have it, and light of its own.
IVORY = (0.9, 0.86, 0.76), (0, 0, 0)


class Beast:
    def __init__(self, plan, light=False):
        # The light copy draws thin parts with fewer corners.
        self.plan, self.size, self.light = plan, plan["size"], light
        self.joints = {name: np.array(at, "f4") for name, at in plan["joints"].items()}
        # What shapes the skin, and what holds it.
        self.clay, self.flesh = Clay(), Clay()
        self.tufts, self.teeth = [], []
        # How much light sees the body as if its long fur lay flat: under every lock would else be a dark stripe by night.
        self.calm = 0.0
        # Parts of another stuff, by name: hair, horn, teeth. What is added while `stuff` is set belongs to it.
        self.stuff, self.stuffs = None, {}
        # The line between the lips, of those who bite: depths and heights.
        self.lips = None
        # Wings and plates, by name: the sheet and its picture.
        self.sheets = {}

    def at(self, name):
        return self.joints[name]

    def made_of(self, stuff):
        self.stuff = stuff
        return self

    def keep(self):
        """The last shape is also remembered as what it is made of."""
        if self.stuff and not self.clay.shapes[-1].cut:
            self.stuffs.setdefault(self.stuff, Clay()).shapes.append(self.clay.shapes[-1])
        return self

    def ball(self, at, radii, k=0.05, turn=(0, 0, 0), cut=False):
        s = self.size
        self.clay.ball(None, np.asarray(at) * s, np.asarray(radii) * s, k * s, turn, cut)
        return self.keep()

    def limb(self, start, end, first, last, k=0.04, squash=None, cut=False):
        s = self.size
        self.clay.limb(None, np.asarray(start) * s, np.asarray(end) * s, first * s, last * s, k * s, squash, cut)
        return self.keep()

    def line(self, points, radii, k=0.03, squash=None, cut=False):
        """A limb through several points: horns, strands of hair, tails."""
        rows = rounder(np.column_stack([points, radii]), 3)
        for a, b in zip(rows, rows[1:]):
            self.limb(a[:3], b[:3], max(a[3], 0.002), max(b[3], 0.002), k, squash, cut)
        return self

    def loft(self, cuts, k=0.04, roundness=2.2, cut=False):
        """A body along the middle, from slices as `strip` takes them."""
        s = self.size
        rows = rounder(np.asarray(cuts, "f4")[:, :5] * s)
        parts, lead = [], np.gradient(rows[:, :4], axis=0)
        for a, b, ways in zip(rows, rows[1:], zip(lead, lead[1:])):
            corners = np.array([a[:2], a[2:4], b[:2], b[2:4]])
            wide = max(a[4], b[4])
            low = np.array([-wide, corners[:, 1].min(), corners[:, 0].min()]) - FAR
            high = np.array([wide, corners[:, 1].max(), corners[:, 0].max()]) + FAR
            parts.append((low, high, strip(a, b, ways, roundness)))

        def distance(p):
            d = np.full(len(p), FAR, "f4")
            first, last = p.min(axis=0), p.max(axis=0)
            for low, high, part in parts:
                if (low > last).any() or (high < first).any():
                    continue
                near = np.flatnonzero(((p > low) & (p < high)).all(axis=1))
                if len(near):
                    d[near] = np.minimum(d[near], part(p[near]))
            return d

        low = np.min([part[0] for part in parts], axis=0) + FAR
        high = np.max([part[1] for part in parts], axis=0) - FAR
        self.clay.shapes.append(Shape(None, (low + high) / 2, (high - low) / 2, distance, k * s, cut))
        return self.keep()

    def hang(self, bone, start, end, first, last):
        """What lies along here follows this bone."""
        s = self.size
        self.flesh.limb(bone, np.asarray(start) * s, np.asarray(end) * s, first * s, last * s)
        return self

    def tooth(self, bone, root, tip, r, tone=IVORY):
        """A cone of its own, on one bone or on the back: clay would grow together with the other jaw, or be cut away."""
        self.teeth.append((bone, np.array(root, "f4"), np.array(tip, "f4"), r, tone))
        return self

    def nearest(self, at):
        """Where the body's surface lies nearest, and which way is out there."""
        at = np.array([at], "f4") * self.size
        for _ in range(12):
            way = gradient(self, at, 0.004)
            at = at - way * self(at)[:, None]
        return at[0] / self.size, way[0]

    def bead(self, bone, at, r, tone):
        """An eye that a coarse skin would swallow: a low cone."""
        at, way = self.nearest(at)
        return self.tooth(bone, at - 0.2 * r * way, at + 0.75 * r * way, r, tone)

    def bristle(self, bone, at, lean, r, tone):
        """A stiff hair that shows before the sky too; `lean` is how far its tip lies beyond its root, along the body."""
        at, way = self.nearest(at)
        lean = np.asarray(lean, "f4")
        return self.tooth(bone, at - 0.5 * r * way, at + lean + (0.7 * np.linalg.norm(lean) - lean @ way) * way, r, tone)

    def tuft(self, height):
        """Long fur and wool: metres by which the skin rises, for points in metres."""
        self.tufts.append(height)
        return self

    def __call__(self, p):
        d = self.clay(p)
        near = np.flatnonzero(np.abs(d) < 0.045) if self.tufts else ()
        if len(near):
            q = p[near] / self.size
            q = np.column_stack([np.abs(q[:, 0]), q[:, 1:]])
            d[near] -= sum(tuft(q) for tuft in self.tufts) * self.size
        # Feet stand flat.
        return soft_max(d, -p[:, 1], 0.004)

    def normals(self, p):
        """Which way is out, for points in clay."""
        normal = gradient(self, p)
        if self.calm:
            normal += self.calm * (gradient(self.clay, p) - normal)
        if "ear" in self.stuffs:
            # Light shines through ears: that of the sky reaches the side that looks at the ground.
            away = p - self.at("head") * self.size
            away /= np.maximum(np.linalg.norm(away, axis=1, keepdims=True), 1e-6)
            normal += 0.6 * smooth(0.012, 0.0, self.stuffs["ear"](p))[:, None] * (away - normal)
        return normal / np.maximum(np.linalg.norm(normal, axis=1, keepdims=True), 1e-6)

    def without(self, *stuffs):
        """The clay without what is made of these."""
        out = {id(shape) for name in stuffs for shape in self.stuffs.get(name, Clay()).shapes}
        rest = Clay()
        rest.shapes = [shape for shape in self.clay.shapes if id(shape) not in out]
        return rest

    def box(self):
        """Two corners round everything, in clay."""
        added = [shape for shape in self.clay.shapes if not shape.cut]
        return np.min([s.low for s in added], axis=0) + 0.04, np.max([s.high for s in added], axis=0) - 0.04

    def weights(self, p, names):
        shares = self.flesh.weights(p, names, self.plan.get("blend", 0.03))
        if self.lips is None:
            return shares
        # What lies below the lips goes with the jaw, and all of it.
        head, jaw = names.index("head"), names.index("jaw")
        z, y = p[:, 2] / self.size, p[:, 1] / self.size
        corner = self.lips[1, 0]
        fore = smooth(corner - 0.25 * (corner - self.lips[0, 0]), corner + 0.04 * (self.lips[-1, 0] - corner), z)
        below = fore * (y < np.interp(z, *self.lips.T))
        both = shares[:, head] + shares[:, jaw]
        shares[:, jaw] = both * (below + (1 - fore) * shares[:, jaw] / np.maximum(both, 1e-6))
        shares[:, head] = both - shares[:, jaw]
        return shares


# ---- noise and hair -------------------------------------------------------------------------------------------------

_grains = np.random.default_rng(7).random(64**3).astype("f4")


def noise(p):
    """Soft noise, 0 to 1, one grain for each unit of length."""
    cell = np.floor(p)
    t = (p - cell).astype("f4")
    t = t * t * (3 - 2 * t)
    i = cell.astype("i4") & 63
    j = (i + 1) & 63
    rows = [(i[:, 0] << 12, j[:, 0] << 12), (i[:, 1] << 6, j[:, 1] << 6), (i[:, 2], j[:, 2])]
    total = 0
    for a in (0, 1):
        for b in (0, 1):
            one, two = (_grains[rows[0][a] + rows[1][b] + rows[2][c]] for c in (0, 1))
            total = total + (t[:, 0] if a else 1 - t[:, 0]) * (t[:, 1] if b else 1 - t[:, 1]) * (one + (two - one) * t[:, 2])
    return total


def cells(p):
    """Distances to the nearest and the second nearest of points that are strewn one to a unit of space."""
    cell = np.floor(p).astype("i4")
    first, second = np.full(len(p), 9.0, "f4"), np.full(len(p), 9.0, "f4")
    for i in (-1, 0, 1):
        for j in (-1, 0, 1):
            for k in (-1, 0, 1):
                at = cell + (i, j, k)
                key = ((at[:, 0] & 63) << 12) + ((at[:, 1] & 63) << 6) + (at[:, 2] & 63)
                seed = np.column_stack([_grains[key], _grains[(key * 7 + 11) & 262143], _grains[(key * 13 + 5) & 262143]])
                far = np.linalg.norm(at + seed - p, axis=1).astype("f4")
                second = np.minimum(second, np.maximum(first, far))
                first = np.minimum(first, far)
    return first, second


def strands(p, flow, wide, long, steps=9):
    """Noise drawn out along the lie of the hair, 0 to 1: `wide` and `long` in the units of the points."""
    total = 0
    for t in np.linspace(-0.5, 0.5, steps):
        total = total + noise((p + flow * (t * long)) / wide + 17)
    total = total / steps
    return np.clip(0.5 + (total - 0.5) * steps**0.5 * 0.9, 0, 1)
