"""
Armour: forms worn over a body, five to a suit, that share one picture. A form is a field with a stuff for each of its
points; what is steel, mail or leather is painted the same on all.
"""

import os
import sys

import numpy as np

sys.dont_write_bytecode = True
here = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [here, os.path.dirname(here)]

from dump import Dump  # noqa: E402

from field import gradient, smooth, surface  # noqa: E402
from figure import Canvas, both_sides, compact, hollows, joints_of, linear, read_few, srgb, unwrap, write, write_fine  # noqa: E402
from person import person  # noqa: E402
from skin import BONES  # noqa: E402

STEEL, MAIL, LEATHER, DARK, CLOTH, BRASS = range(6)

# Colour, roughness, metal. Metals are tinted by the game: iron is the plain one.
STUFFS = (
    (linear("#b9bcc0"), 0.34, 1),
    (linear("#9c9fa3"), 0.42, 1),
    (linear("#6b4429"), 0.62, 0),
    (linear("#3a281d"), 0.7, 0),
    (linear("#5a3030"), 0.92, 0),
    (linear("#b98d45"), 0.4, 0),
)


def rim(inside, height, roll=0.0, wide=0.005):
    """A plate's height: `inside` says how far from its edge a point lies, and the edge may be rolled."""
    return height * smooth(0, 0.003, inside) + roll * np.exp(-(((inside - wide) / (wide * 0.6)) ** 2))


def lames(way, pitch):
    """Overlapping strips: each rises from under the one before, 0 to 1."""
    return np.mod(way / pitch, 1)


def studs(along, off, pitch, size):
    """Heads of rivets in a row, 0 to 1."""
    near = np.hypot(np.mod(along, pitch) - pitch / 2, off) / size
    return np.sqrt(np.clip(1 - near**2, 0, 1))


def rings(u, v, pitch=0.0105):
    """Links of mail, 0 to 1: each row lies half over the next."""
    best = np.zeros(len(u), "f4")
    for row in (0, 0.5):
        x = np.mod(u / pitch + row, 1) - 0.5
        y = np.mod(v / (pitch * 0.8) + row, 1) - 0.5
        # Every other row leans the other way.
        ring = 1 - np.abs(np.hypot(x, y * 0.9) - 0.34) / 0.15
        best = np.maximum(best, ring - 0.25 * (y + 0.5))
    return np.clip(best, 0, 1)


class Form:
    """
    A piece of a suit. Sub-classes answer `__call__` (the distance from the surface), `stuff` (what each point is made
    of), `label` (which chart a face lies in) and `hold` (the bones that carry it).
    """

    slot = "chest"
    # Corners of the box it is looked for in, and the step of the grid.
    box = ((0, 0, -0.3), (0.8, 1.9, 0.3))
    step = 0.0045
    charts = {}
    # The arm hangs while this is modelled.
    hangs = False

    def __init__(self, body):
        self.body, self.build = body, body.build
        self.make()

    def make(self):
        pass

    def along(self, p):
        """Where a point lies along a man's arm."""
        build = self.build
        return np.interp(np.abs(p[:, 0]), (0, build.shoulder, build.elbow, build.wrist, build.wrist + 0.2), (0, 0.2, 0.465, 0.725, 0.925)).astype("f4")

    def grid(self):
        low, high = self.box
        h = self.step
        sides = np.concatenate([[-h / 2], np.arange(h / 2, high[0], h)]) if low[0] == 0 else np.arange(low[0], high[0], h)
        return [sides, np.arange(low[1], high[1], h), np.arange(low[2], high[2], h)]

    def hidden(self, points):
        """What lies inside the body is never seen."""
        return self.body(points) < -0.004

    def hold(self, points):
        return self.body.weights(points, BONES, 0.03)

    def links(self, p):
        """Where rings of mail lie: across and along."""
        turn = np.arctan2(p[:, 0], p[:, 2]) * 0.15
        arm = np.arctan2(p[:, 2] + 0.035, p[:, 1] - 1.448) * 0.055
        out = p[:, 0] > 0.21
        return np.where(out, arm, turn), np.where(out, p[:, 0], p[:, 1])


def rigid(bone):
    """Hangs on one bone alone."""
    shares = np.zeros((1, len(BONES)), "f4")
    shares[0, BONES.index(bone)] = 1
    return lambda points: np.repeat(shares, len(points), axis=0)


# How far arms hang below where they are modelled.
HANG = np.radians(80)


def from_hanging(points, normals, shares, build):
    """Takes what was modelled round a hanging arm to where it lies while arms are spread."""
    c, s = np.cos(-HANG), np.sin(-HANG)
    turn = np.array([[c, -s, 0], [s, c, 0], [0, 0, 1]])
    joint = np.array((build.shoulder, 1.45, -0.035))
    share = shares[:, [BONES.index(b) for b in ("upperarm", "lowerarm", "hand")]].sum(axis=1)[:, None, None]
    both = np.eye(3) * (1 - share) + turn * share
    back = np.linalg.inv(both)
    # The joint itself stays.
    place = np.einsum("ijk,ik->ij", back, points - joint) + joint
    normal = np.einsum("ijk,ik->ij", back, normals)
    return place, normal / np.linalg.norm(normal, axis=1, keepdims=True)


def patches(p):
    """Large, soft stains in three tones, -1 to 1."""
    wave = np.sin(p @ np.array((31, 17, 23)) + 1.3 * np.sin(p @ np.array((13, 41, 19)))) + 0.6 * np.sin(p @ np.array((67, 53, -71)) + 2)
    return wave / 1.6


def scratches(p):
    """Fine marks of use."""
    a = np.sin(p @ np.array((410, 130, 260)) + 3 * np.sin(p @ np.array((37, 61, 29))))
    b = np.sin(p @ np.array((-150, 330, 240)) + 3 * np.sin(p @ np.array((53, -31, 47))))
    return np.maximum(smooth(0.93, 1, a), smooth(0.95, 1, b))


def paint_form(form, canvas, every):
    """Colour, relief and surface of a form's points."""
    place = canvas.place
    stuff = form.stuff(place)
    mail = stuff == MAIL

    def fine(p):
        return form(p) - 0.0016 * rings(*form.links(p)) * (form.stuff(p) == MAIL)

    normal = gradient(fine, place, 0.0007)
    smoothed = gradient(form, place, 0.002)
    open_ = hollows(every, place, smoothed)
    # Edges that stand out are rubbed bright.
    worn = np.clip(1 + form(place - smoothed * 0.005) / 0.005, 0, 1) ** 1.5
    table = [np.array([row[i] for row in STUFFS]) for i in range(3)]
    colour, rough, metal = table[0][stuff], table[1][stuff], table[2][stuff]
    stain, mark = patches(place), scratches(place)
    hard = metal > 0
    ring = np.where(mail, rings(*form.links(place)), 1)
    dark = open_ ** np.where(hard, 1.7, 1.1)
    shade = np.where(hard, 0.1 + 0.9 * dark, 0.32 + 0.68 * dark) * (0.3 + 0.7 * ring)
    tone = 1 + np.where(hard, 0.08, 0.1) * stain + np.where(hard, 0.22, 0.1) * mark * open_
    light = shade * tone * (1 + np.where(hard, 0.55, 0.45) * worn)
    # Hollows of steel are brown, those of leather red.
    colour = colour * light[:, None] ** np.where(hard[:, None], (0.96, 1.0, 1.05), (0.9, 1.0, 1.08))
    rough = np.clip(rough + 0.08 * stain - 0.1 * worn + 0.35 * (1 - open_) * hard + 0.12 * mark, 0.2, 1)
    return {
        "colour": srgb(colour),
        "relief": canvas.relief(normal),
        "surface": np.stack([np.ones(len(place)), rough, metal], axis=1),
    }


def shape(forms, folder, sex):
    body = person(sex)
    for name, kind in forms.items():
        form = kind(body)
        write_fine(os.path.join(folder, name), form, *surface(form, form.grid()))


def paint(forms, folder, sex, detail, names, material, extras):
    """Writes the dump: one mesh for each slot, called as `names` says."""
    body = person(sex)
    full = detail == "1"
    size = 1024 if full else 256
    made, start = [], 0
    charts = {}
    for name, kind in forms.items():
        form = kind(body)
        points, faces = read_few(os.path.join(folder, name), detail)
        points, faces = compact(points, faces[~form.hidden(points)[faces].all(axis=1)])
        normals = gradient(form, points, 0.0015)
        label = form.label(points[faces].mean(axis=1), normals[faces].mean(axis=1)) + 100 * len(made)
        charts.update({100 * len(made) + key: chart for key, chart in form.charts.items()})
        made.append((form, points, normals, faces + start, label))
        start += len(points)
    points, normals, faces, label = (np.concatenate([row[i] for row in made]) for i in (1, 2, 3, 4))
    uv = unwrap(points, faces, label, size, charts)
    owner = np.repeat(np.arange(len(made)), [len(row[3]) for row in made])
    pixels, rows = [], {"colour": [], "relief": [], "surface": []}
    for i, (form, *_) in enumerate(made):
        own = owner == i
        canvas = Canvas(points, normals, faces[own], uv[own], size, form)
        near = [other for other, *_ in made if other.hangs == form.hangs and other.slot == form.slot]

        def every(p, near=near):
            return np.minimum.reduce([other(p) for other in near] + [body(p)])

        for key, values in paint_form(form, canvas, every).items():
            rows[key].append(values)
        pixels.append(canvas.pixels)
    canvas.pixels = np.concatenate(pixels)
    book = {}
    for key, rest in (("colour", (0.3, 0.3, 0.3)), ("relief", (0.5, 0.5, 1)), ("surface", (1, 0.6, 0))):
        path = canvas.save(os.path.join(folder, f"{key}-{detail}.png"), np.concatenate(rows[key]), rest)
        if full or key != "relief":
            book[key] = path
    place = os.path.join(folder, f"dump-{detail}")
    os.makedirs(place, exist_ok=True)
    dump = Dump(place)
    dump.book["materials"][material] = book
    shares = np.concatenate([form.hold(own) for form, own, *_ in made])
    at = 0
    for form, own, out, *_ in made:
        if form.hangs:
            span = slice(at, at + len(own))
            points[span], normals[span] = from_hanging(own, out, shares[span], body.build)
        at += len(own)
    slots = np.array([form.slot for form, *_ in made])[owner]
    for slot, name in names.items():
        corner, flat, whole = both_sides(points, faces, uv, slots == slot)
        if not len(corner):
            continue
        # A skirt is one over both legs.
        seam = (0.09, 0.0) if slot == "chest" else ()
        dump.book["bones"], joints, weights = joints_of(shares[corner], BONES, points[corner], *seam)
        write(dump, name, material, points[corner], normals[corner], flat, whole, joints, weights)
        dump.book["nodes"][-1]["extras"] = extras.get(slot, {})
    dump.close()


def run(forms, material, extras=None, names=None):
    """The steps of a script: shape FOLDER SEX, then paint FOLDER SEX DETAIL."""
    step, folder, sex, *detail = sys.argv[1:]
    os.makedirs(folder, exist_ok=True)
    if step == "shape":
        shape(forms, folder, sex)
    else:
        slots = ("helm", "chest", "hands", "legs", "feet")
        paint(forms, folder, sex, *detail, names or {slot: f"armor_{slot}" for slot in slots}, material, extras or {})
