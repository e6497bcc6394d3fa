"""How an animal's skin is laid flat: each part unrolled round its own bones, and what stands off them by itself."""

import numpy as np

TRUNK, NECK, HEAD, TAIL, HIND, FORE, WING = range(7)
PARTS = {"hips": TRUNK, "spine": TRUNK, "chest": TRUNK, "neck": NECK, "head": HEAD, "jaw": HEAD, "tail": TAIL}
PARTS |= {"hind": HIND, "fore": FORE, "wing": WING}

# How much larger than it is each part is drawn.
ROOM = {TRUNK: 1.0, NECK: 1.1, HEAD: 1.9, TAIL: 0.8, HIND: 0.75, FORE: 0.75, WING: 0.8}
INNER, LOOSE = 0.4, 0.9

# Stuffs that stand before the skin, and would be drawn over it.
APART = ("tooth", "keratin", "horn", "beak", "comb", "sickle", "bristle", "fire")


class Path:
    """A broken line in the animal's middle, or down a leg."""

    def __init__(self, points):
        self.points = np.asarray(points, "f4")
        steps = np.diff(self.points, axis=0)
        self.long = np.linalg.norm(steps, axis=1)
        self.ways = steps / self.long[:, None]
        self.start = np.concatenate([[0], np.cumsum(self.long)[:-1]])

    def near(self, p):
        """How far along each point lies, and which way it stands off."""
        best = np.full(len(p), 1e9)
        along, off = np.zeros(len(p)), np.zeros((len(p), 3))
        last = len(self.long) - 1
        for i, (a, way, long, start) in enumerate(zip(self.points, self.ways, self.long, self.start)):
            q = p - a
            t = np.clip(q @ way, -9 if i == 0 else 0, 9 if i == last else long)
            away = q - t[:, None] * way
            far = (away * away).sum(axis=1)
            closer = far < best
            best[closer], along[closer], off[closer] = far[closer], start + t[closer], away[closer]
        return along, off


def unrolled(path, first, reach):
    """
    Places on a part that is unrolled round a path, beginning at the side `first`. In the animal's middle that side turns
    with the path: a tail may point wherever it wants.
    """
    first = np.asarray(first, "f4")
    middle = first[0] == 0
    turn = np.sign(first @ (0, path.ways[0, 2], -path.ways[0, 1]))

    def chart(p):
        if middle:
            # What lies a hair beyond the middle would come out at the other end.
            p = np.column_stack([np.abs(p[:, 0]), p[:, 1:]])
        along, off = path.near(p)
        i = np.clip(np.searchsorted(path.start, along, "right") - 1, 0, len(path.long) - 1)
        way = path.ways[i]
        if middle:
            up = np.column_stack([np.zeros(len(p)), way[:, 2], -way[:, 1]]) * turn
        else:
            up = first - way * (way @ first)[:, None]
        up /= np.linalg.norm(up, axis=1, keepdims=True)
        side = np.cross(up, way)
        angle = np.arctan2((off * side).sum(axis=1), (off * up).sum(axis=1))
        return np.stack([angle * reach, along], axis=1)

    return chart


def neighbours(faces):
    """Pairs of faces that share an edge."""
    edges = np.sort(np.concatenate([faces[:, [0, 1]], faces[:, [1, 2]], faces[:, [2, 0]]]), axis=1)
    owner = np.tile(np.arange(len(faces)), 3)
    order = np.lexsort(edges.T)
    edges, owner = edges[order], owner[order]
    same = (edges[1:] == edges[:-1]).all(axis=1)
    return np.column_stack([owner[:-1][same], owner[1:][same]])


def islands(label, pairs):
    """A number for every connected group of equal labels."""
    own = np.arange(len(label))
    pairs = pairs[label[pairs[:, 0]] == label[pairs[:, 1]]]
    while True:
        least = own.copy()
        np.minimum.at(least, pairs[:, 0], own[pairs[:, 1]])
        np.minimum.at(least, pairs[:, 1], own[pairs[:, 0]])
        least = least[least]
        if (least == own).all():
            return np.unique(own, return_inverse=True)[1]
        own = least


def flat(normal):
    """Seen against its mean normal."""
    normal = normal / max(np.linalg.norm(normal), 1e-6)
    aside = np.cross((0, 1, 0) if abs(normal[1]) < 0.8 else (0, 0, 1), normal)
    aside /= np.linalg.norm(aside)
    up = np.cross(normal, aside)
    return lambda p: np.stack([p @ aside, p @ up], axis=1)


def lay_out(beast, points, faces, normals, shares, names):
    """A label for each face, and the chart of every label, as `unwrap` takes them."""
    at = {name: place * beast.size for name, place in beast.joints.items()}
    part = np.zeros((len(points), 7), "f4")
    for i, name in enumerate(names):
        part[:, PARTS[name.split("_")[0]]] += shares[:, i]
    label = part[faces].mean(axis=1).argmax(axis=1)
    middle, side = points[faces].mean(axis=1), normals[faces].mean(axis=1)
    side /= np.maximum(np.linalg.norm(side, axis=1, keepdims=True), 1e-6)

    row = np.array(beast.plan["outline"]["cuts"][-1], "f4") * beast.size
    nose = np.array([0, (row[1] + row[3]) / 2, (row[0] + row[2]) / 2])
    tails = [at[name] for name in sorted(at) if name.startswith("tail")]
    paths = {
        TRUNK: (Path([at["hips"] - (0, 0, 0.2), at["spine"], at["chest"] + (0, 0, 0.2)]), (0, 1, 0), 0.13),
        NECK: (Path([at["neck_1"], at["neck_2"], at["head"]]), (0, 0.5, -1), 0.08),
        HEAD: (Path([at["head"], nose]), (0, 1, 0), 0.045),
    }
    for own, leg, reach in ((HIND, "hind", 0.04), (FORE, "fore", 0.035)):
        if f"{leg}_1" in at:
            paths[own] = (Path([at[f"{leg}_{i}"] for i in range(1, 6)]), (1, 0, 0), reach)
    if tails:
        paths[TAIL] = (Path(tails), (0, 1, 0), 0.035)

    wanted = np.full(len(faces), -1)
    charts = {}
    for own, (path, first, reach) in paths.items():
        mine = np.flatnonzero(label == own)
        if not len(mine):
            continue
        _, off = path.near(middle[mine])
        off /= np.maximum(np.linalg.norm(off, axis=1, keepdims=True), 1e-6)
        facing = (off * side[mine]).sum(axis=1) > 0.25
        if own in (HIND, FORE):
            outer = off[:, 0] > 0
            wanted[mine[facing & outer]] = own * 2
            wanted[mine[facing & ~outer]] = own * 2 + 1
            charts[own * 2] = (unrolled(path, first, reach), ROOM[own])
            charts[own * 2 + 1] = (unrolled(path, (-1, 0, 0), reach), INNER)
        else:
            wanted[mine[facing]] = own * 2
            charts[own * 2] = (unrolled(path, first, reach), ROOM[own])
    # What stands off by itself goes by the side it looks to.
    apart = np.zeros(len(points), bool)
    for stuff in APART:
        if stuff in beast.stuffs:
            apart |= beast.stuffs[stuff](points) < 0.004
    wanted[apart[faces].all(axis=1)] = -1
    loose = wanted < 0
    wanted[loose] = looks_to(side[loose])
    pairs = neighbours(faces)
    group = settled(wanted, pairs)
    for again in (True, True, False):
        final = {}
        for island in np.unique(group):
            mine = group == island
            kind = wanted[mine][0]
            # Ears, horns and tusks are small.
            room = LOOSE * (2.4 if label[mine][0] == HEAD else 1)
            final[island] = (flat(side[mine].mean(axis=0)), room) if kind >= 100 else charts[kind]
        if again:
            folded = crumpled(points, faces, group, final, label == HEAD)
            wanted[folded] = 200 + looks_to(side[folded])
            group = islands(wanted, pairs)
    return group, final


def crumpled(points, faces, group, charts, close):
    """
    Faces that lie over others in their chart: turned over, torn across a bend, or seen from their edge. The last are
    only looked for where one looks `close`.
    """
    share = np.ones(len(faces))
    corners = points[faces]
    true = np.linalg.norm(np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0]), axis=1)
    for island, (chart, _) in charts.items():
        mine = np.flatnonzero(group == island)
        a, b, c = np.moveaxis(chart(corners[mine].reshape(-1, 3)).reshape(-1, 3, 2), 1, 0)
        area = (b[:, 0] - a[:, 0]) * (c[:, 1] - a[:, 1]) - (c[:, 0] - a[:, 0]) * (b[:, 1] - a[:, 1])
        share[mine] = area * np.sign(np.median(area)) / np.maximum(true[mine], 1e-9)
    return np.flatnonzero((share > 5) | (share < -0.4) | (close & (share < 0.12)))


def looks_to(side):
    axis = np.abs(side).argmax(axis=1)
    return 100 + axis * 2 + (np.take_along_axis(side, axis[:, None], axis=1)[:, 0] > 0)


def settled(wanted, pairs):
    """Lets single faces join those around them, and numbers what then hangs together."""
    for _ in range(4):
        votes = {}
        for a, b in pairs:
            votes.setdefault(a, []).append(wanted[b])
            votes.setdefault(b, []).append(wanted[a])
        group = islands(wanted, pairs)
        small = np.bincount(group)[group] < 6
        for face in np.flatnonzero(small):
            around = [v for v in votes.get(face, ()) if v != wanted[face]]
            if around:
                wanted[face] = max(set(around), key=around.count)
    return islands(wanted, pairs)


def lay_apart(faces, normals, small=None):
    """
    The same for things of many pieces: each lies by itself, as it is seen from one side. What is mostly `small`, by its
    corners, is drawn half as large.
    """
    side = normals[faces].mean(axis=1)
    group = settled(looks_to(side), neighbours(faces))
    small = np.zeros(len(faces)) if small is None else small[faces].mean(axis=1)
    every = {island: group == island for island in np.unique(group)}
    return group, {island: (flat(side[own].mean(axis=0)), 0.5 if small[own].mean() > 0.5 else 1) for island, own in every.items()}
