"""
Soft clay: bodies as one smooth distance field over balls and limbs, each hung on a bone. The same field gives the
surface, its normals, its hollows and the weights of its corners.

Bodies are alike on both sides: only x >= 0 is modelled.
"""

import numpy as np

# No shape is felt further away than this.
FAR = 0.05
# As many points are asked at once.
CROWD = 6000


def soft_min(a, b, k):
    h = np.maximum(k - np.abs(a - b), 0) / k
    return np.minimum(a, b) - h * h * k * 0.25


def soft_max(a, b, k):
    return -soft_min(-a, -b, k)


def smooth(a, b, x):
    t = np.clip((x - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)


def mirrored(points):
    """The half on which shapes stand, without a crease down the middle."""
    points = np.array(points, dtype="f4")
    x = np.abs(points[:, 0])
    points[:, 0] = x + 0.005 * np.exp(-x / 0.005)
    return points


class Shape:
    """What is near a point: `reach` is half the size of its box."""

    def __init__(self, bone, middle, reach, distance, k, cut=False):
        self.bone, self.k, self.cut, self.distance = bone, k, cut, distance
        self.low = np.asarray(middle, "f4") - reach - FAR
        self.high = np.asarray(middle, "f4") + reach + FAR


def frame_of(turn):
    """Turns about x, y and z, in degrees, as a matrix."""
    x, y, z = np.radians(turn)
    cx, sx, cy, sy, cz, sz = np.cos(x), np.sin(x), np.cos(y), np.sin(y), np.cos(z), np.sin(z)
    rx = np.array([[1, 0, 0], [0, cx, -sx], [0, sx, cx]])
    ry = np.array([[cy, 0, sy], [0, 1, 0], [-sy, 0, cy]])
    rz = np.array([[cz, -sz, 0], [sz, cz, 0], [0, 0, 1]])
    return (rz @ ry @ rx).astype("f4")


class Clay:
    def __init__(self):
        self.shapes, self.reliefs = [], []

    def ball(self, bone, at, radii, k=0.03, turn=(0, 0, 0), cut=False):
        at, radii, frame = np.asarray(at, "f4"), np.asarray(radii, "f4"), frame_of(turn)

        def distance(p):
            q = (p - at) @ frame
            far = np.linalg.norm(q / radii, axis=1)
            return far * (far - 1) / np.maximum(np.linalg.norm(q / radii**2, axis=1), 1e-6)

        self.shapes.append(Shape(bone, at, radii.max(), distance, k, cut))
        return self

    def limb(self, bone, start, end, first, last, k=0.03, squash=None, cut=False):
        """A rounded limb that tapers. `squash` narrows it along an axis: (axis, factor)."""
        a, b = np.asarray(start, "f4"), np.asarray(end, "f4")
        along = b - a
        length = float(along @ along)

        def distance(p):
            q = p - a
            t = np.clip(q @ along / length, 0, 1)
            q = q - t[:, None] * along
            factor = 1
            if squash:
                factor = squash[1]
                q[:, squash[0]] /= factor
            return (np.linalg.norm(q, axis=1) - (first + (last - first) * t)) * min(1, factor)

        reach = np.abs(along) / 2 + max(first, last)
        self.shapes.append(Shape(bone, (a + b) / 2, reach, distance, k, cut))
        return self

    def relief(self, middle, reach, height):
        """Raises the surface inside a box by metres that `height` answers for points: lips, folds, seams."""
        middle, reach = np.asarray(middle, "f4"), np.asarray(reach, "f4")
        self.reliefs.append((middle - reach, middle + reach, height))
        return self

    def __call__(self, points, bones=None):
        """The distance from the surface, negative inside. `bones` takes only what hangs on these."""
        p = mirrored(points)
        if len(p) <= CROWD:
            return self.distance(p, bones)
        # Neighbours go together: few shapes reach them.
        cell = np.floor(p / 0.07).astype("i8") + 64
        order = np.argsort((cell[:, 0] * 128 + cell[:, 1]) * 128 + cell[:, 2])
        d = np.empty(len(p), "f4")
        for some in np.array_split(order, len(p) // CROWD + 1):
            d[some] = self.distance(p[some], bones)
        return d

    def distance(self, p, bones):
        d = np.full(len(p), FAR, "f4")
        if not len(p):
            return d
        low, high = p.min(axis=0), p.max(axis=0)
        for shape in self.shapes:
            if bones is not None and shape.bone not in bones:
                continue
            if (shape.low > high).any() or (shape.high < low).any():
                continue
            near = np.flatnonzero(((p > shape.low) & (p < shape.high)).all(axis=1))
            if len(near):
                own = shape.distance(p[near]).astype("f4")
                d[near] = soft_max(d[near], -own, shape.k) if shape.cut else soft_min(d[near], own, shape.k)
        for start, end, height in self.reliefs if bones is None else ():
            near = np.flatnonzero(((p > start) & (p < end)).all(axis=1))
            if len(near):
                d[near] -= height(p[near])
        return d

    def weights(self, points, names, blend=0.022):
        """How much each bone holds each point: the nearer its shapes, the more."""
        p = mirrored(points)
        near = np.full((len(p), len(names)), 0.4, "f4")
        for shape in self.shapes:
            if shape.cut or shape.bone not in names:
                continue
            column = names.index(shape.bone)
            near[:, column] = np.minimum(near[:, column], shape.distance(p))
        near -= near.min(axis=1, keepdims=True)
        share = np.exp(-near / blend)
        return share / share.sum(axis=1, keepdims=True)


def gradient(field, points, step=0.0006):
    """Which way is out."""
    normal = np.empty((len(points), 3), "f4")
    for axis in range(3):
        by = np.zeros(3, "f4")
        by[axis] = step
        normal[:, axis] = field(points + by) - field(points - by)
    return normal / np.maximum(np.linalg.norm(normal, axis=1, keepdims=True), 1e-9)


def surface(field, axes, block=8):
    """
    Corners and four-sided faces of a field's surface on a grid whose lines may stand closer where more is to be seen.
    Only blocks near the surface are looked into.
    """
    axes = [np.asarray(axis, "f4") for axis in axes]
    for i, axis in enumerate(axes):
        more = -(len(axis) - 1) % block
        axes[i] = np.concatenate([axis, axis[-1] + (axis[-1] - axis[-2]) * np.arange(1, more + 1, dtype="f4")])
    counts = [len(axis) for axis in axes]
    middles = [(axis[:-1:block] + axis[block::block]) / 2 for axis in axes]
    coarse = np.stack(np.meshgrid(*middles, indexing="ij"), axis=-1).reshape(-1, 3)
    halves = [(axis[block::block] - axis[:-1:block]) / 2 for axis in axes]
    reach = np.sqrt(sum(h**2 for h in np.meshgrid(*halves, indexing="ij"))).ravel()
    there = field(coarse)
    shape = [len(m) for m in middles]
    grid = np.full(counts, FAR, "f4")
    inner = np.where(there < 0, -FAR, FAR).astype("f4").reshape(shape)
    grid[:-1, :-1, :-1] = inner.repeat(block, 0).repeat(block, 1).repeat(block, 2)
    wanted = np.flatnonzero(np.abs(there) < reach * 1.3 + 0.002)
    corner = np.stack(np.unravel_index(wanted, shape), axis=1) * block
    steps = np.stack(np.meshgrid(*[np.arange(block + 1)] * 3, indexing="ij"), axis=-1).reshape(-1, 3)
    for part in np.array_split(corner, max(1, len(corner) // 600)):
        index = (part[:, None] + steps[None]).reshape(-1, 3)
        where = np.stack([axes[k][index[:, k]] for k in range(3)], axis=1)
        grid[index[:, 0], index[:, 1], index[:, 2]] = field(where)
    return nets(grid, axes)


def nets(grid, axes):
    """Surface nets: one corner in each cell that the surface crosses, one face for each crossed edge."""
    inside = grid < 0
    cells = [n - 1 for n in grid.shape]
    corner = [(i, j, k) for i in (0, 1) for j in (0, 1) for k in (0, 1)]
    part = lambda a, c: a[c[0] : c[0] + cells[0], c[1] : c[1] + cells[1], c[2] : c[2] + cells[2]]  # noqa: E731
    count = sum(part(inside, c).astype("i1") for c in corner)
    place = np.stack(np.nonzero((count > 0) & (count < 8)), axis=1)
    number = np.full(cells, -1, "i4")
    number[tuple(place.T)] = np.arange(len(place))
    total, hits = np.zeros((len(place), 3), "f4"), np.zeros(len(place), "f4")
    at = lambda c: (place + np.array(c)).T  # noqa: E731
    for a in corner:
        for axis in range(3):
            if a[axis]:
                continue
            b = tuple(v + (i == axis) for i, v in enumerate(a))
            u, v = grid[tuple(at(a))], grid[tuple(at(b))]
            crossed = np.flatnonzero((u < 0) != (v < 0))
            t = u[crossed] / (u[crossed] - v[crossed])
            for i in range(3):
                line = axes[i]
                p, q = line[at(a)[i][crossed]], line[at(b)[i][crossed]]
                total[crossed, i] += p + (q - p) * t
            hits[crossed] += 1
    faces = []
    for axis in range(3):
        u, v = [(1, 2), (2, 0), (0, 1)][axis]
        low = [slice(None)] * 3
        high = [slice(None)] * 3
        low[axis], high[axis] = slice(None, -1), slice(1, None)
        one, two = inside[tuple(low)], inside[tuple(high)]
        edge = np.stack(np.nonzero(one != two), axis=1)
        edge = edge[(edge[:, u] > 0) & (edge[:, v] > 0) & (edge[:, u] < cells[u]) & (edge[:, v] < cells[v])]
        back = np.zeros(3, int)
        around = []
        for du, dv in ((1, 1), (0, 1), (0, 0), (1, 0)):
            back[:] = 0
            back[u], back[v] = du, dv
            around.append(number[tuple((edge - back).T)])
        quad = np.stack(around, axis=1)
        flip = ~one[tuple(edge.T)]
        quad[flip] = quad[flip][:, ::-1]
        faces.append(quad)
    return total / hits[:, None], np.concatenate(faces)
