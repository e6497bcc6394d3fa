"""
Bodies of loose pieces: boulders and crystals, each hung on one bone, and what burns between them. Pieces are modelled
where they lie while arms are spread: above the arm is what will be outside it.
"""

import numpy as np

from armour import Form, noise
from charts import from_above, from_front, from_side
from field import FAR, frame_of, gradient
from figure import hollows, srgb
from monster import Flesh
from skin import BONES

# The 26 neighbours of a cube's middle: its sides, edges and corners.
WAYS = np.array([way for way in np.ndindex(3, 3, 3) if way != (1, 1, 1)], "f4") - 1


def solid_of(ways, far, at=0):
    """The distance from a form with flat sides. It tells its sides' directions, and which one is nearest."""
    ways, far = ways.astype("f4"), far.astype("f4")
    out = lambda p: (p - at) @ ways.T - far  # noqa: E731
    solid = lambda p: out(p).max(axis=1)  # noqa: E731
    solid.ways, solid.nearest = ways, lambda p: out(p).argmax(axis=1)
    return solid


def boulder(at, radii, seed, turn=(0, 0, 0)):
    """A stone with broken sides: planes around a form between a block and a ball."""
    rng = np.random.default_rng(seed)
    ways = WAYS / np.linalg.norm(WAYS, axis=1, keepdims=True) + rng.uniform(-0.2, 0.2, WAYS.shape)
    ways = (ways / np.linalg.norm(ways, axis=1, keepdims=True)).astype("f4")
    out = np.abs(ways * radii)
    far = (0.42 * out.sum(axis=1) + 0.58 * np.linalg.norm(out, axis=1)) * rng.uniform(0.84, 1.0, len(ways))
    return solid_of(ways @ frame_of(turn).T, far, np.asarray(at, "f4"))


def prism(root, tip, thick, seed, sharp=1.0, flat=False):
    """A column with six sides that narrows a little; its end is broken flat or comes to a point."""
    rng = np.random.default_rng(seed)
    root, tip = np.asarray(root, "f4"), np.asarray(tip, "f4")
    way = (tip - root) / np.linalg.norm(tip - root)
    one = np.cross(way, (0.31, 0.2, 0.93))
    one /= np.linalg.norm(one)
    two = np.cross(way, one)
    turn = np.arange(6) * np.pi / 3 + rng.uniform(-0.16, 0.16, 6)
    side = np.cos(turn)[:, None] * one + np.sin(turn)[:, None] * two
    walls = side + 0.05 * way
    thick = thick * rng.uniform(0.8, 1.0, 6)
    if flat:
        ends = (way + rng.uniform(-0.2, 0.2, 3))[None]
    else:
        ends = side * sharp + way * 0.62 * rng.uniform(0.8, 1.2, (6, 1))
    ways = np.concatenate([walls, ends, -way[None]])
    ways /= np.linalg.norm(ways, axis=1, keepdims=True)
    far = np.concatenate([(walls * root).sum(axis=1) + thick, (ends * tip).sum(axis=1), [-(way @ root)]])
    lengths = np.linalg.norm(np.concatenate([walls, ends, -way[None]]), axis=1)
    return solid_of(ways, far / lengths)


ARM = ("upperarm", "lowerarm", "hand")
OTHERS = tuple(bone for bone in BONES if bone not in ARM)
# Arms are longer than the bones in them, and stand off: both from the shoulder's joint.
SHOULDER = np.array((0.2, 1.45, -0.035))


class Growth:
    """How much larger a body's pieces are than they were drawn: its trunk, and its arms, which also stand off by degrees."""

    def __init__(self, trunk=1.0, arm=1.0, spread=0.0):
        self.trunk, self.arm, self.spread = trunk, arm, spread

    def place(self, bone, at):
        if bone in ARM:
            c, s = np.cos(np.radians(self.spread)), np.sin(np.radians(self.spread))
            x, y, z = (np.asarray(at, float) - SHOULDER) * self.arm
            return SHOULDER + (c * x - s * y, s * x + c * y, z)
        x, y, z = at
        # Legs only get thicker, or feet would leave the ground.
        return np.array((x * self.trunk, y + max(0, y - 1.0) * (self.trunk - 1), z * self.trunk))

    def size(self, bone):
        return self.arm if bone in ARM else self.trunk

    def radii(self, bone, radii):
        k = self.size(bone)
        return np.asarray(radii) * (k, 1 if bone in LOW else k, k)

    def boulder(self, bone, at, radii, seed, turn=(0, 0, 0)):
        x, y, z = turn
        return self.place(bone, at), self.radii(bone, radii), seed, (x, y, z + (self.spread if bone in ARM else 0))

    def prism(self, bone, root, tip, thick, *more):
        return self.place(bone, root), self.place(bone, tip), thick * self.size(bone), *more


LOW = ("pelvis", "thigh", "calf", "foot", "ball")


def halved(p):
    p = np.array(p, "f4")
    p[:, 0] = np.abs(p[:, 0])
    return p


CUBE = (from_side, from_side, from_above, from_above, from_front, from_front)


def sides_of(normals):
    """Which side of a cube a face looks to: 0 to 5."""
    axis = np.abs(normals).argmax(axis=1)
    return axis * 2 + (np.take_along_axis(normals, axis[:, None], axis=1)[:, 0] < 0)


class Piece(Form):
    """Some solids on one bone. `solids` are distances; `low` and `high` are the corners of their box."""

    slot, soft, step = "body", 0.0025, 0.0062
    # People's brows have no place here.
    extras = Flesh.extras
    bone, solids, low, high = "pelvis", (), (0, 0, 0), (0, 0, 0)
    # What is this deep inside others is never seen, whatever the joints do.
    buried = 0.09
    room = 1.0
    rugged = 0.006
    # How sharply the light breaks at its edges, 0 to 1.
    crisp = 0.0

    def make(self):
        self.charts = {6 * i + side: (chart, self.room) for i in range(len(self.solids)) for side, chart in enumerate(CUBE)}

    def bare(self, p):
        p = halved(p)
        return np.minimum.reduce([solid(p) for solid in self.solids])

    def __call__(self, p):
        return self.bare(p) + self.rugged * noise(p, 0.045)

    def grid(self):
        low, high = np.asarray(self.low, float) - 0.02, np.asarray(self.high, float) + 0.02
        low[0] = -self.step / 2 if low[0] < 0.03 else low[0]
        return [np.arange(a, b, self.step) for a, b in zip(low, high)]

    def near(self, p):
        """Arms hang elsewhere: only what moves with a piece hides or shades it."""
        return self.body(p, ARM if self.bone in ARM else OTHERS)

    def hidden(self, points):
        return self.near(points) < -self.buried

    def hold(self, points):
        shares = np.zeros((len(points), len(BONES)), "f4")
        shares[:, BONES.index(self.bone)] = 1
        return shares

    def label(self, middle, side):
        nearest = np.argmin([solid(halved(middle)) for solid in self.solids], axis=0)
        return 6 * nearest + sides_of(side)

    def facets(self, points, faces, normals):
        """Corners of their own for each flat side, so that light breaks at its edges."""
        middle = halved(points[faces].mean(axis=1))
        whose = np.argmin([solid(middle) for solid in self.solids], axis=0)
        side, way = np.zeros(len(faces), int), np.zeros((len(faces), 3), "f4")
        for i, solid in enumerate(self.solids):
            own = whose == i
            nearest = solid.nearest(middle[own])
            side[own], way[own] = 100 * i + nearest, solid.ways[nearest]
        rows = np.column_stack([faces.ravel(), np.repeat(side, 3)])
        rows, first, which = np.unique(rows, axis=0, return_index=True, return_inverse=True)
        corner = rows[:, 0]
        normals = normals[corner] * (1 - self.crisp) + np.repeat(way, 3, axis=0)[first] * self.crisp
        return points[corner], which.reshape(-1, 3), normals / np.linalg.norm(normals, axis=1, keepdims=True)

    def look(self, p, up, open_, worn):
        """Colour and roughness for places; `up` says how much each looks to the sky."""
        raise NotImplementedError

    def height(self, p):
        """Fine relief, metres."""
        return 0

    def paint(self, canvas, every):
        place = canvas.place
        broad = gradient(self, place, 0.0022)
        normal = gradient(lambda p: self(p) - self.height(p), place, 0.0012)
        open_ = hollows(lambda p: np.minimum(self(p), self.near(p)), place, broad)
        # Arms hang later: what looks to the neck now looks up then.
        up = -0.98 * broad[:, 0] * np.sign(place[:, 0] + 1e-9) + 0.17 * broad[:, 1] if self.bone in ARM else broad[:, 1]
        worn = np.clip(1 + self(place - broad * 0.011) / 0.011, 0, 1)
        colour, rough = self.look(place, up, open_, worn)
        return {
            "colour": srgb(colour),
            "relief": canvas.relief(normal),
            "surface": np.stack([np.ones(len(place)), np.clip(rough, 0.1, 1), np.zeros(len(place))], axis=1),
        }


class Heap:
    """All pieces of a body as one field, for whoever asks how open a place lies."""

    def __init__(self, build, kinds):
        self.build, self.tones = build, {}
        self.pieces = [kind for kind in kinds if kind.solids]

    def __call__(self, p, bones=None):
        q = halved(p)
        d = np.full(len(q), FAR, "f4")
        for piece in self.pieces:
            if bones is not None and piece.bone not in bones:
                continue
            near = np.flatnonzero(((q > np.asarray(piece.low) - FAR) & (q < np.asarray(piece.high) + FAR)).all(axis=1))
            if len(near):
                d[near] = np.minimum(d[near], np.minimum.reduce([solid(q[near]) for solid in piece.solids]))
        return d


def piece(kind, bone, *parts, growth=Growth(), **more):
    """
    A sub-class of `kind` for these solids; each part is a maker with its arguments. A boulder's box is its radii, a
    prism's its ends.
    """
    solids, low, high = [], [], []
    for make, *rest in parts:
        rest = getattr(growth, make.__name__)(bone, *rest)
        solids.append(make(*rest))
        one, two, third = (np.asarray(part, float) for part in (rest[0], rest[1], rest[2] if make is prism else 0))
        reach = third * 1.1 if make is prism else np.full(3, two.max() * 1.1)
        ends = (one, two) if make is prism else (one,)
        low.append(np.min(ends, axis=0) - reach)
        high.append(np.max(ends, axis=0) + reach)
    low, high = np.min(low, axis=0), np.max(high, axis=0)
    low[0] = max(low[0], 0)
    return type(kind.__name__, (kind,), {"bone": bone, "solids": solids, "low": low, "high": high, **more})

