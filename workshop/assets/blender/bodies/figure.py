"""
Makes a light, skinned mesh with pictures out of a field: cut to few triangles, unwrapped, painted point by point.
Only one half is made; the other is its mirror and wears the same part of the picture.
"""

import json
import os
import struct
import zlib

import numpy as np

from field import gradient, smooth


def compact(points, faces):
    """Without corners that no face uses."""
    used, faces = np.unique(faces, return_inverse=True)
    return points[used], faces.reshape(-1, 3)


def cut(points, faces, height, axis=1):
    """Adds edges along a level line, where one garment ends and the next begins; or along one across another axis."""
    above = points[:, axis] > height
    lone = above[faces].sum(axis=1)
    crossed = (lone == 1) | (lone == 2)
    made, new, number = [], [], {}

    def between(a, b):
        key = (min(a, b), max(a, b))
        if key not in number:
            t = (height - points[key[0], axis]) / (points[key[1], axis] - points[key[0], axis])
            number[key] = len(points) + len(new)
            new.append(points[key[0]] + (points[key[1]] - points[key[0]]) * t)
        return number[key]

    for face, count in zip(faces[crossed].tolist(), lone[crossed]):
        # The corner that is alone on its side comes first.
        first = next(i for i in range(3) if above[face[i]] == (count == 1))
        a, b, c = face[first:] + face[:first]
        ab, ac = between(a, b), between(a, c)
        made += [(a, ab, ac), (ab, b, c), (ab, c, ac)]
    if not made:
        return points, faces
    return np.concatenate([points, np.array(new, "f4")]), np.concatenate([faces[~crossed], np.array(made)])


def unwrap(points, faces, label, size, charts, plan=None):
    """
    Lays each labelled region flat by a rule of its own: `charts` answers places in metres for points, and how much
    larger a region is drawn than it is. `plan` is a file that keeps where regions lie: lighter meshes of the same body
    take it over, for they wear the same masks.
    """
    flat, boxes = np.zeros((len(faces), 3, 2), "f4"), []
    known = read_plan(plan)
    for own, (chart, room) in charts.items():
        mine = np.flatnonzero(label == own)
        if not len(mine):
            continue
        place = chart(points[faces[mine]].reshape(-1, 3)).reshape(-1, 3, 2) * room
        low, high = place.min(axis=(0, 1)), place.max(axis=(0, 1))
        if known:
            if str(own) not in known["regions"]:
                continue
            low, high, at = (np.array(row) for row in known["regions"][str(own)])
            place = np.clip(place, low, high)
        place -= low
        wide, tall = high - low
        if wide > tall:
            place = np.stack([tall - place[..., 1], place[..., 0]], axis=-1)
            wide, tall = tall, wide
        flat[mine] = place / known["side"] + at if known else place
        boxes.append((tall, wide, mine, own, low, high))
    if known:
        return flat
    boxes.sort(key=lambda box: -box[0])
    best = None
    gap = 6 / size
    for side in np.linspace(0.2, 4, 400):
        # Shelves from below: the largest scale at which everything fits.
        x = y = shelf = 0.0
        places = []
        for tall, wide, *_ in boxes:
            w, t = wide / side + gap, tall / side + gap
            if x + w > 1:
                x, y, shelf = 0.0, y + shelf, 0.0
            places.append((x + gap / 2, y + gap / 2))
            x, shelf = x + w, max(shelf, t)
            if w > 1:
                shelf = 9
        if y + shelf <= 1:
            best = side, places
            break
    side, places = best
    regions = {}
    for (_, _, mine, own, low, high), place in zip(boxes, places):
        flat[mine] = flat[mine] / side + place
        regions[str(own)] = [low.tolist(), high.tolist(), list(place)]
    if plan:
        with open(plan, "w") as file:
            json.dump({"side": side, "regions": regions}, file)
    return flat


def read_plan(path):
    """Where the regions of the full mesh lie, if they are known."""
    if not path or not os.path.exists(path):
        return None
    with open(path) as file:
        return json.load(file)


def fresh_plan(folder, name, detail):
    """The file of a plan. The full mesh makes it anew."""
    path = os.path.join(folder, f"{name}-plan.json")
    if detail == "1" and os.path.exists(path):
        os.remove(path)
    return path


class Canvas:
    """A picture's pixels, each with its place on the body."""

    def __init__(self, points, normals, faces, uv, size, field):
        self.size = size
        pixels, owner, shares = [], [], []
        for i, corners in enumerate(uv * size - 0.5):
            low = np.floor(corners.min(axis=0)).astype(int)
            high = np.ceil(corners.max(axis=0)).astype(int) + 1
            x, y = np.meshgrid(np.arange(low[0], high[0]), np.arange(low[1], high[1]))
            (ax, ay), (bx, by), (cx, cy) = corners
            area = (bx - ax) * (cy - ay) - (cx - ax) * (by - ay)
            if abs(area) < 1e-9:
                continue
            b = ((x - ax) * (cy - ay) - (cx - ax) * (y - ay)) / area
            c = ((bx - ax) * (y - ay) - (x - ax) * (by - ay)) / area
            # A little over the edge, so that no seam shows.
            rim = 0.8 / max(1.0, abs(area) ** 0.5)
            hit = (b > -rim) & (c > -rim) & (b + c < 1 + rim) & (x >= 0) & (y >= 0) & (x < size) & (y < size)
            b, c = b[hit], c[hit]
            pixels.append((size - 1 - y[hit]) * size + x[hit])
            owner.append(np.full(len(b), i))
            shares.append(np.stack([1 - b - c, b, c], axis=1))
        self.pixels, owner, shares = np.concatenate(pixels), np.concatenate(owner), np.concatenate(shares).astype("f4")
        self.pixels, first = np.unique(self.pixels, return_index=True)
        owner, shares = owner[first], shares[first]
        mix = lambda rows: np.einsum("ij,ijk->ik", shares, rows[faces[owner]])  # noqa: E731
        place, normal = mix(points), mix(normals)
        normal /= np.linalg.norm(normal, axis=1, keepdims=True)
        self.plain = normal
        for _ in range(3):
            place = place - normal * np.clip(field(place), -0.004, 0.004)[:, None]
        self.place = place.astype("f4")
        # The picture's own directions on the surface.
        one, two = points[faces[:, 1]] - points[faces[:, 0]], points[faces[:, 2]] - points[faces[:, 0]]
        du, dv = uv[:, 1] - uv[:, 0], uv[:, 2] - uv[:, 0]
        area = du[:, 0] * dv[:, 1] - dv[:, 0] * du[:, 1]
        area = np.where(np.abs(area) < 1e-12, 1e-12, area)[:, None]
        self.across = ((one * dv[:, 1:] - two * du[:, 1:]) / area)[owner]
        self.upward = ((two * du[:, :1] - one * dv[:, :1]) / area)[owner]

    def relief(self, normals):
        """Normals as the lighter mesh needs them to look like the finer one."""
        flat = lambda v: v - self.plain * (v * self.plain).sum(axis=1, keepdims=True)  # noqa: E731
        unit = lambda v: v / np.maximum(np.linalg.norm(v, axis=1, keepdims=True), 1e-9)  # noqa: E731
        rows = np.stack([(normals * unit(flat(axis))).sum(axis=1) for axis in (self.across, self.upward)], axis=1)
        out = np.maximum((normals * self.plain).sum(axis=1), 0.2)
        return unit(np.column_stack([rows, out])) * 0.5 + 0.5

    def save(self, path, rows, rest, reach=5):
        """Writes a picture whose unpainted parts continue their neighbours for `reach` dots, and are `rest` beyond."""
        size = self.size
        picture, known = np.zeros((size * size, 3), "f4"), np.zeros(size * size, bool)
        picture[self.pixels], known[self.pixels] = rows, True
        picture, known = picture.reshape(size, size, 3), known.reshape(size, size)
        for _ in range(reach):
            total, count = np.zeros_like(picture), np.zeros((size, size), "f4")
            for axis in (0, 1):
                for by in (-1, 1):
                    near = np.roll(known, by, axis)
                    total += np.roll(picture, by, axis) * near[..., None]
                    count += near
            fresh = ~known & (count > 0)
            picture[fresh] = total[fresh] / count[fresh][:, None]
            known |= fresh
        picture[~known] = rest
        rows = np.clip(picture * 255 + 0.5, 0, 255).astype("u1").reshape(size, -1)
        block = lambda kind, data: struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))  # noqa: E731
        with open(path, "wb") as file:
            file.write(b"\x89PNG\r\n\x1a\n" + block(b"IHDR", struct.pack(">IIBBBBB", size, size, 8, 2, 0, 0, 0)))
            file.write(block(b"IDAT", zlib.compress(np.insert(rows, 0, 0, axis=1).tobytes(), 4)) + block(b"IEND", b""))
        return path


def hollows(field, place, normal):
    """How open the surface lies, 0 to 1."""
    near, far = (np.clip(field(place + normal * reach) / reach, 0, 1) for reach in (0.009, 0.035))
    return 0.45 * near + 0.55 * far


def srgb(colour):
    colour = np.clip(colour, 0, 1)
    return np.where(colour < 0.0031308, colour * 12.92, 1.055 * np.maximum(colour, 1e-6) ** (1 / 2.4) - 0.055)


def linear(text):
    colour = np.array([int(text[i : i + 2], 16) for i in (1, 3, 5)]) / 255
    return np.where(colour < 0.04045, colour / 12.92, ((colour + 0.055) / 1.055) ** 2.4).astype("f4")


def both_sides(points, faces, uv, keep, sides=None):
    """
    Whole triangles of one mesh: corners split where the picture is, then the mirrored half. `sides` tells for each face
    whether it stands on both (0), on the left (1) or on the right alone (2).
    """
    faces, uv = faces[keep], uv[keep]
    rows = np.column_stack([faces.ravel(), np.round(uv.reshape(-1, 2), 5)])
    rows, which = np.unique(rows, axis=0, return_inverse=True)
    corner, uv, faces = rows[:, 0].astype(int), rows[:, 1:], which.reshape(-1, 3)
    sides = np.zeros(len(faces)) if sides is None else sides[keep]
    return corner, uv, np.concatenate([faces[sides != 2], faces[sides != 1][:, ::-1] + len(corner)])


SIDED = ("clavicle", "upperarm", "lowerarm", "hand", "thigh", "calf", "foot", "ball", "thumb", "index", "middle", "ring", "pinky")


def joints_of(shares, names, points, seam=0.03, low=0.8, sides=SIDED):
    """
    The four bones that hold each corner most, for the left half and its mirror: names of bones, rows, weights. Above
    `low` both sides pull alike at the middle, as far as `seam`, or cloth would split there.
    """
    sided = np.array([name.startswith(sides) for name in names])
    left = [f"{name}_l" if own else name for name, own in zip(names, sided)]
    right = [f"{name}_r" if own else name for name, own in zip(names, sided)]
    bones = sorted(set(left + right))
    other = 0.5 * (1 - smooth(0, seam, points[:, 0])) * smooth(low, low + 0.05, points[:, 1])

    def bound(near, far):
        every = np.zeros((len(shares), len(bones)), "f4")
        every[:, [bones.index(name) for name in near]] += shares * np.where(sided, 1 - other[:, None], 1)
        every[:, [bones.index(name) for name in far]] += shares * np.where(sided, other[:, None], 0)
        best = np.argsort(-every, axis=1, kind="stable")[:, :4]
        weight = np.take_along_axis(every, best, axis=1)
        weight[weight < 0.02] = 0
        best[weight == 0] = 0
        return best, weight / weight.sum(axis=1, keepdims=True)

    rows = [bound(left, right), bound(right, left)]
    return bones, *(np.concatenate(part) for part in zip(*rows))


def write(dump, name, material, points, normals, uv, faces, joints, weights, more=None):
    """Adds a skinned mesh of both halves to a dump; points and normals are those of the left one."""
    twice = lambda rows: np.concatenate([rows, rows * (-1, 1, 1)])  # noqa: E731
    entry = {
        "material": material,
        "attributes": {
            "POSITION": dump.array(twice(points)),
            "NORMAL": dump.array(twice(normals)),
            "TEXCOORD_0": dump.array(np.concatenate([uv, uv]) * (1, -1) + (0, 1)),
            "JOINTS_0": dump.array(joints, "u2"),
            "WEIGHTS_0": dump.array(weights),
        },
        "indices": dump.array(faces.ravel(), "u4"),
    }
    for label, values in (more or {}).items():
        entry["attributes"][label] = dump.array(np.concatenate([values, values]))
    dump.book["meshes"].append(entry)
    dump.node(name, mesh=len(dump.book["meshes"]) - 1)


def write_fine(path, field, points, faces):
    """For body.ts: counts, places, normals, triangles."""
    normals = gradient(field, points)
    triangles = np.concatenate([faces[:, [0, 1, 2]], faces[:, [0, 2, 3]]])
    with open(path, "wb") as file:
        for rows, kind in (([len(points), len(triangles)], "<u4"), (points, "<f4"), (normals, "<f4"), (triangles, "<u4")):
            file.write(np.ascontiguousarray(rows, dtype=kind).tobytes())


def read_few(path, detail):
    """Places and triangles that body.ts has left."""
    with open(path, "rb") as file:
        count = np.frombuffer(file.read(8), "<u4")[0]
        points = np.frombuffer(file.read(12 * count), "<f4").reshape(-1, 3).copy()
    # Both halves meet exactly.
    points[np.abs(points[:, 0]) < 0.0004, 0] = 0
    return compact(points, np.fromfile(f"{path}.{detail}", "<u4").reshape(-1, 3))
