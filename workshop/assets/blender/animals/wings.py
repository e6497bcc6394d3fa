"""Wings: thin skin between fingers, or rows of feathers. They are seen from both sides."""

import numpy as np

from beast import noise
from field import smooth
from figure import Canvas, linear, srgb


class Sheet:
    """Thin surfaces with pictures of their own, in metres on the left side."""

    def __init__(self):
        self.points, self.normals, self.uv, self.faces = [], [], [], []
        self.count = 0

    def grid(self, rows, uv, both=True):
        """A patch over points in rows, drawn on both sides or on its outer one."""
        rows, uv = np.asarray(rows, "f4"), np.asarray(uv, "f4")
        high, wide = rows.shape[:2]
        along, across = np.gradient(rows, axis=0), np.gradient(rows, axis=1)
        normal = np.cross(along, across)
        # Where all columns meet in one point, the patch as a whole tells which way is out.
        long = np.linalg.norm(normal, axis=2, keepdims=True)
        normal = np.where(long < 0.02 * long.max(), normal.sum(axis=(0, 1)) / long.sum() * long.max(), normal)
        normal /= np.maximum(np.linalg.norm(normal, axis=2, keepdims=True), 1e-9)
        index = np.arange(high * wide).reshape(high, wide)
        a, b, c, d = index[:-1, :-1].ravel(), index[1:, :-1].ravel(), index[1:, 1:].ravel(), index[:-1, 1:].ravel()
        faces = np.concatenate([np.column_stack([a, b, c]), np.column_stack([a, c, d])])
        for way in (1, -1) if both else (1,):
            self.points.append(rows.reshape(-1, 3) + way * 0.001 * normal.reshape(-1, 3))
            self.normals.append(normal.reshape(-1, 3) * way)
            self.uv.append(uv.reshape(-1, 2))
            self.faces.append((faces if way > 0 else faces[:, ::-1]) + self.count)
            self.count += high * wide
        return self

    def rod(self, line, first, last, u, steps=4):
        """A finger: four-sided, and bowed like the skin on it."""
        t = np.linspace(0, 1, steps + 1)
        rows = []
        for v in t:
            way = line(min(1, v + 0.01)) - line(max(0, v - 0.01))
            side = np.cross(way, (0, 1, 0))
            side /= np.linalg.norm(side)
            up = np.cross(side, way)
            up /= np.linalg.norm(up)
            r = first + (last - first) * v
            rows.append([line(v) + r * (np.cos(a) * side + np.sin(a) * up) for a in np.linspace(0, -2 * np.pi, 5)])
        return self.grid(rows, [[(u, 0.02 + 0.2 * v)] * 5 for v in t], False)

    def whole(self):
        points, normals, uv, faces = (np.concatenate(part) for part in (self.points, self.normals, self.uv, self.faces))
        return points, normals, uv[faces], faces


def picture(path, size, paint):
    """Draws a picture from a function of places in it, 0 to 1."""
    canvas = Canvas.__new__(Canvas)
    canvas.size, canvas.pixels = size, np.arange(size * size)
    u = (canvas.pixels % size + 0.5) / size
    v = 1 - (canvas.pixels // size + 0.5) / size
    return canvas.save(path, srgb(paint(u, v)), (0, 0, 0))


def bend(a, b, lift):
    """A bowed line between two points, as a function of 0 to 1."""
    return lambda t: a + (b - a) * t + np.array((0, lift, 0)) * np.sin(np.pi * t)


def bat(b, tips, flank, steps=4):
    """Skin between the fingers, from the wrist to their tips, and from the last one to the flank."""
    root, wrist = b.at("wing_1"), b.at("wing_2")
    tips = [np.array(tip, "f4") for tip in tips]
    sheet = Sheet()
    fingers = [bend(wrist, tip, 0.1) for tip in tips]
    t = np.linspace(0, 1, steps + 1)
    for i, (one, two) in enumerate(zip(fingers, fingers[1:])):
        rows = [[one(v) + (two(v) - one(v)) * u + sag(u, v) for u in t] for v in t]
        rows = [[p + (wrist - p) * 0.2 * np.sin(np.pi * u) * v * v for p, u in zip(row, t)] for row, v in zip(rows, t)]
        sheet.grid(rows, [[((i + u) / 4, 0.02 + 0.96 * v) for u in t] for v in t])
    for finger in fingers[1:]:
        sheet.rod(finger, 0.05, 0.012, 0.9)
    last, side = fingers[-1], bend(root, np.array(flank, "f4"), 0)
    arm = bend(wrist, root, 0.0)
    rows = [[arm(u) + ((last(1) + (side(1) - last(1)) * u) - arm(u)) * v * (1 - 0.16 * np.sin(np.pi * u) * v) + sag(u, v) for u in t] for v in t]
    sheet.grid(rows, [[((len(fingers) - 1 + u) / 4, 0.02 + 0.96 * v) for u in t] for v in t])
    return sheet


def sag(u, v):
    return np.array((0, -0.16 * np.sin(np.pi * u) * v, 0))


def skin_picture(dark, light, edge):
    """Thin skin: veins that branch from the fingers, darker at the bones."""

    def paint(u, v):
        across = (u * 4) % 1
        bone = np.minimum(across, 1 - across)
        p = np.column_stack([u * 60, v * 9, np.zeros_like(u)])
        vein = np.abs(noise(p) - 0.5)
        tone = np.outer(1 - v**1.3, linear(dark)) + np.outer(v**1.3, linear(light))
        tone = tone * (0.8 + 0.35 * noise(np.column_stack([u * 24, v * 14, np.ones_like(u)])))[:, None]
        tone *= 1 - 0.35 * smooth(0.07, 0.01, vein)[:, None]
        tone *= 1 - 0.5 * smooth(0.07, 0.0, bone)[:, None]
        # The last column is the fingers' own.
        tone = np.where((u > 0.8)[:, None], linear(edge) * 1.6, tone)
        return tone + (linear(edge) - tone) * (0.8 * smooth(0.93, 1.0, v + 0.05 * noise(p * 2)))[:, None]

    return paint


def feathers(b, rows):
    """Rows of feathers that cover each other, from the long ones of flight to the short ones of the arm."""
    root, wrist, finger, tip = (b.at(name) for name in ("wing_1", "wing_2", "wing_3", "wing_tip"))
    line = np.array([root, (root + wrist) / 2 + (0, 0.02, 0), wrist, finger, tip])
    places = np.array([0, 0.27, 0.55, 0.8, 1.0])
    sheet = Sheet()
    # Along a feather, and how wide it is there.
    form = ((0, 0.45), (0.75, 0.95), (1, 0.2)) if b.light else ((0, 0.45), (0.35, 0.95), (0.75, 0.9), (1, 0.2))
    for kind, (count, long, wide, lift) in enumerate(rows):
        for i in range(count):
            t = (i + 0.3) / (count - 0.4)
            quill = np.array([np.interp(t, places, column) for column in line.T]) + (0, lift, -0.015 * kind)
            fan = t**2.4
            reach = long * (0.72 + 0.5 * np.sin(np.pi * min(1, t * 1.02)) ** 0.8 + 0.18 * fan)
            way = np.array([0.08 + 0.95 * fan, -0.13 - 0.05 * (i % 2), -(1 - 0.52 * fan)])
            way /= np.linalg.norm(way)
            side = np.cross((0, 1, 0), way)
            side /= np.linalg.norm(side)
            leaf = []
            for v, half in form:
                middle = quill + way * reach * v + np.array((0, -0.07 * v * v * reach, 0))
                leaf.append([middle - side * wide * half + (0, 0.012, 0), middle + side * wide * half])
            ends = [np.clip(v, 0.02, 0.98) for v, _ in form]
            sheet.grid(leaf, [[((kind + 0.04) / 4, y), ((kind + 0.96) / 4, y)] for y in ends])
    return sheet


def feather_picture(tones):
    """A feather for each row: shaft, barbs, and a band before the tip."""

    def paint(u, v):
        kind = np.minimum((u * 4).astype(int), len(tones) - 1)
        across = (u * 4) % 1 - 0.5
        barbs = 0.82 + 0.3 * (np.sin((v * 1.0 + np.abs(across) * 0.32) * 150) * 0.5 + 0.5)
        foot, tip = (np.array([linear(pair[i]) for pair in tones])[kind] for i in (0, 1))
        tone = foot + (tip - foot) * smooth(0.25, 0.95, v + 0.12 * noise(np.column_stack([u * 30, v * 6, u])))[:, None]
        tone = tone * barbs[:, None] * (1 - 0.45 * smooth(0.3, 0.5, np.abs(across)))[:, None]
        return tone * (1 - 0.45 * smooth(0.35, 0.0, v))[:, None] + (0.25 * smooth(0.035, 0.015, np.abs(across)))[:, None] * tip

    return paint


def shares_of(points, b, names):
    """Skin and feathers turn with the part of the arm that they grow from."""
    x1, x2, x3 = (b.at(f"wing_{i}")[0] for i in (1, 2, 3))
    x = points[:, 0]
    second, third = smooth(x1 + 0.75 * (x2 - x1), x2 + 0.2 * (x3 - x2), x), smooth(x2 + 0.7 * (x3 - x2), x3 + 0.4 * (x3 - x2), x)
    trunk = smooth(x1 + 0.12 * (x2 - x1), x1 - 0.1 * (x2 - x1), x) * 0.8
    shares = np.zeros((len(points), len(names)), "f4")
    for name, share in (
        ("chest", trunk),
        ("wing_1", (1 - trunk) * (1 - second)),
        ("wing_2", (1 - trunk) * second * (1 - third)),
        ("wing_3", (1 - trunk) * second * third),
    ):
        shares[:, names.index(name)] = share
    return shares
