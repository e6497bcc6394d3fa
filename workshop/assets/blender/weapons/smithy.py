"""
Weapons without Blender: skins drawn over rings of corners. Each part lies in the picture as a rectangle of its own, so
wood, steel and leather are painted like cloth from a roll, with relief where they are high.
"""

import os
import sys

import numpy as np

sys.dont_write_bytecode = True
here = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [os.path.join(os.path.dirname(here), "bodies"), os.path.dirname(here)]

from dump import Dump  # noqa: E402

from figure import srgb  # noqa: E402
from png import write_png  # noqa: E402

# Dots for a metre, and the longest side of a picture.
FINE, LONGEST, MARGIN = 430, 512, 3


class Part:
    """
    `rings` holds one row of corners after another, each with its place and how light it lies; rows close into rings
    unless the part is flat. Edges sharper than `crease` degrees stay edges.
    """

    def __init__(self, rings, stuff, crease=32, room=1.0, flat=False):
        self.rings, self.stuff, self.crease, self.room, self.flat = np.asarray(rings, float), stuff, crease, room, flat
        if self.rings.shape[2] == 3:
            self.rings = np.concatenate([self.rings, np.ones((*self.rings.shape[:2], 1))], axis=2)
        if not flat:
            self.rings = np.concatenate([self.rings, self.rings[:, :1]], axis=1)
        step = np.linalg.norm(np.diff(self.rings[..., :3], axis=1), axis=2).max(axis=0)
        rise = np.linalg.norm(np.diff(self.rings[..., :3], axis=0), axis=2).max(axis=1)
        self.across, self.along = (np.concatenate([[0], np.cumsum(np.maximum(row, 1e-5))]) for row in (step, rise))

    def moved(self, turn=None, by=(0, 0, 0), scale=(1, 1, 1)):
        """A copy elsewhere; it shares nothing."""
        rings = self.rings.copy()
        place = rings[..., :3] * scale
        if turn is not None:
            place = place @ np.asarray(turn, float).T
        rings[..., :3] = place + by
        made = Part.__new__(Part)
        made.__dict__.update(self.__dict__, rings=rings)
        # A mirrored skin would be seen from inside.
        if np.prod(scale) < 0:
            made.rings = made.rings[:, ::-1]
            made.across = made.across[-1] - made.across[::-1]
        return made

    def corners(self):
        """Places, normals, and where each lies on the part, for the corners of every four-sided face."""
        p = self.rings[..., :3]
        a, b, c, d = p[:-1, :-1], p[:-1, 1:], p[1:, 1:], p[1:, :-1]
        face = np.cross(c - a, d - b)
        face /= np.maximum(np.linalg.norm(face, axis=2, keepdims=True), 1e-12)
        rows, columns = face.shape[:2]
        places, normals, spots = [], [], []
        for di, dj in ((0, 0), (0, 1), (1, 1), (1, 0)):
            total = np.zeros_like(face)
            for i in (di - 1, di):
                for j in (dj - 1, dj):
                    at = np.clip(np.arange(rows) + i, 0, rows - 1)
                    to = np.arange(columns) + j
                    to = np.clip(to, 0, columns - 1) if self.flat else to % columns
                    near = face[at][:, to]
                    total += near * ((near * face).sum(axis=2, keepdims=True) > np.cos(np.radians(self.crease)))
            normals.append(total / np.maximum(np.linalg.norm(total, axis=2, keepdims=True), 1e-12))
            places.append(p[di : di + rows, dj : dj + columns])
            one, two = np.meshgrid(self.across[dj : dj + columns], self.along[di : di + rows])
            spots.append(np.stack([one / self.across[-1], two / self.along[-1]], axis=2))
        return (np.stack(rows_, axis=2).reshape(-1, 4, rows_[0].shape[2]) for rows_ in (places, normals, spots))

    def spot(self, wide, tall):
        """What a painter knows of each dot of a rectangle: see `Spot`."""
        across = np.clip((np.arange(wide) + 0.5 - MARGIN) / (wide - 2 * MARGIN), 0, 1) * self.across[-1]
        along = np.clip((np.arange(tall) + 0.5 - MARGIN) / (tall - 2 * MARGIN), 0, 1) * self.along[-1]
        i = np.clip(np.searchsorted(self.along, along, "right") - 1, 0, len(self.along) - 2)
        j = np.clip(np.searchsorted(self.across, across, "right") - 1, 0, len(self.across) - 2)
        s = ((along - self.along[i]) / (self.along[i + 1] - self.along[i]))[:, None, None]
        t = ((across - self.across[j]) / (self.across[j + 1] - self.across[j]))[None, :, None]
        r = self.rings
        mixed = (1 - s) * ((1 - t) * r[i][:, j] + t * r[i][:, j + 1]) + s * ((1 - t) * r[i + 1][:, j] + t * r[i + 1][:, j + 1])
        return Spot(mixed.reshape(-1, 4), *(axis.ravel() for axis in np.meshgrid(across, along)), self.across[-1], self.along[-1])


class Spot:
    """Places, how light they lie, metres across and along a part, and how large it is."""

    def __init__(self, mixed, u, v, wide, long):
        self.p, self.light, self.u, self.v, self.wide, self.long = mixed[:, :3], mixed[:, 3], u, v, wide, long
        # How far from the nearer end.
        self.end = np.minimum(v, long - v)


def laid(sizes):
    """Rectangles in columns, the longest first: their corners, and the picture's size."""
    order = sorted(range(len(sizes)), key=lambda i: -sizes[i][1])
    tall = max(size[1] for size in sizes)
    places, columns, right = [None] * len(sizes), [], 0
    for i in order:
        wide, high = sizes[i]
        for column in columns:
            if column[2] + high <= tall and wide <= column[1]:
                places[i] = (column[0], column[2])
                column[2] += high
                break
        else:
            places[i] = (right, 0)
            columns.append([right, wide, high])
            right += wide
    return places, (right + 3) // 4 * 4, (tall + 3) // 4 * 4


def forge(folder, name, parts, detail):
    """Writes a weapon's dump. Parts that are copies of one another share their place in the picture."""
    fine = FINE * (1 if detail == 1 else 0.5)
    longest = max(part.along[-1] * part.room for part in parts)
    fine = min(fine, (LONGEST if detail == 1 else LONGEST / 2) / longest)
    pictures = {}
    for part in parts:
        pictures.setdefault((id(part.stuff), round(part.across[-1], 4), round(part.along[-1], 4)), part)
    keys = list(pictures)
    sizes = [tuple(int(np.clip(round(reach * part.room * fine), 4, LONGEST)) + 2 * MARGIN for reach in (part.across[-1], part.along[-1])) for part in pictures.values()]
    corner, wide, tall = laid(sizes)
    maps = {"colour": np.zeros((tall, wide, 3)), "relief": np.tile([0.5, 0.5, 1.0], (tall, wide, 1)), "surface": np.ones((tall, wide, 3)), "glow": np.zeros((tall, wide, 3))}
    for (x, y), (w, h), part in zip(corner, sizes, pictures.values()):
        made = part.stuff(part.spot(w, h))
        high = made.get("height", np.zeros(w * h)).reshape(h, w)
        up, aside = np.gradient(high, *(size / (dots - 2 * MARGIN) for size, dots in ((part.along[-1], h), (part.across[-1], w))))
        normal = np.stack([-aside, -up, np.ones_like(up)], axis=2)
        normal /= np.linalg.norm(normal, axis=2, keepdims=True)
        area = (slice(y, y + h), slice(x, x + w))
        maps["relief"][area] = normal * 0.5 + 0.5
        maps["colour"][area] = srgb(made["colour"]).reshape(h, w, 3)
        maps["glow"][area] = srgb(made.get("glow", np.zeros((w * h, 3)))).reshape(h, w, 3)
        maps["surface"][area] = np.stack([np.ones(w * h), np.clip(made["rough"], 0.05, 1), np.broadcast_to(made["metal"], w * h)], axis=1).reshape(h, w, 3)
    place = os.path.join(folder, name)
    os.makedirs(place, exist_ok=True)
    book = {}
    for key, rows in maps.items():
        if (key == "relief" and detail < 1) or (key == "glow" and not rows.any()):
            continue
        book[key] = os.path.join(place, f"{key}.png")
        write_png(book[key], rows[::-1])
    rows = []
    for part in parts:
        i = keys.index((id(part.stuff), round(part.across[-1], 4), round(part.along[-1], 4)))
        (x, y), (w, h) = corner[i], sizes[i]
        places, normals, spots = part.corners()
        uv = (spots * (w - 2 * MARGIN, h - 2 * MARGIN) + (x + MARGIN, y + MARGIN)) / (wide, tall)
        rows.append(np.concatenate([places, normals, uv], axis=2))
    quads = np.concatenate(rows)
    triangles = np.concatenate([quads[:, [0, 1, 2]], quads[:, [0, 2, 3]]])
    area = np.linalg.norm(np.cross(triangles[:, 1, :3] - triangles[:, 0, :3], triangles[:, 2, :3] - triangles[:, 0, :3]), axis=1)
    triangles = triangles[area > 1e-8]
    corners, faces = np.unique(np.round(triangles.reshape(-1, 8), 5), axis=0, return_inverse=True)
    dump = Dump(place)
    dump.book["materials"][name] = book
    dump.book["meshes"].append(
        {
            "material": name,
            "attributes": {
                "POSITION": dump.array(corners[:, :3]),
                "NORMAL": dump.array(corners[:, 3:6]),
                "TEXCOORD_0": dump.array(corners[:, 6:] * (1, -1) + (0, 1)),
            },
            "indices": dump.array(faces.ravel(), "u4"),
        }
    )
    dump.node(name, mesh=0)
    dump.close()
