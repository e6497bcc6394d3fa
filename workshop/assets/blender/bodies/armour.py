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
from figure import Canvas, both_sides, hollows, joints_of, linear, read_few, srgb, unwrap, write, write_fine  # noqa: E402
from person import person  # noqa: E402
from skin import BONES  # noqa: E402

STEEL, MAIL, LEATHER, DARK, TAN, CLOTH, BRASS, HORN, LINEN, WOOL = range(10)

HIDES = (LEATHER, DARK, TAN)

# Colour, roughness, metal. Metals are tinted by the game: iron is the plain one. Cloth takes its wearer's dye.
STUFFS = (
    (linear("#a9aeb5"), 0.33, 1),
    (linear("#c3c7cc"), 0.4, 1),
    (linear("#6b4429"), 0.62, 0),
    (linear("#3a281d"), 0.7, 0),
    (linear("#8f6238"), 0.6, 0),
    (np.full(3, 0.62), 0.92, 0),
    (linear("#b98d45"), 0.4, 0),
    (linear("#cbb892"), 0.55, 0),
    (linear("#c9bfa6"), 0.92, 0),
    (linear("#6f6253"), 0.95, 0),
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


def on_arm(x, y):
    """Skirts are as wide as shoulders."""
    return (x > 0.215) & (y > 1.3)


class Form:
    """
    A piece of a suit. Sub-classes answer `__call__` (the distance from the surface), `stuff` (what each point is made
    of), `label` (which chart a face lies in) and `hold` (the bones that carry it).
    """

    slot = "chest"
    # Corners of the box it is looked for in, and the step of the grid.
    box = ((0, 0, -0.3), (0.8, 1.9, 0.3))
    step = 0.0045
    soft = 0.006
    charts = {}
    # One cloth over both legs.
    skirted = False
    # The same, but it shares a mesh with trousers.
    over_trousers = False
    # The arm hangs while this is modelled.
    hangs = False
    # Its flat sides have edges: it answers `facets`.
    crisp = 0.0
    # Notes for the game on the mesh that it becomes part of.
    extras = {}
    # What glows on it: answers colours for places.
    glow = None
    # While few corners are laid on it: steps between layers would make teeth of them. They stand in the picture alone.
    even = False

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

    def turned(self, middle, side, centre=None):
        """Faces that look inward, such as rims, lie in a part of their own, or the picture would be folded."""
        way = middle - np.asarray(self.middle if centre is None else centre, "f4")
        way /= np.linalg.norm(way, axis=1, keepdims=True)
        return (way * side).sum(axis=1) < 0.12

    def links(self, p):
        """Where rings of mail lie: across and along."""
        turn = np.arctan2(p[:, 0], p[:, 2]) * 0.15
        arm = np.arctan2(p[:, 2] + 0.035, p[:, 1] - 1.448) * 0.055
        out = on_arm(p[:, 0], p[:, 1])
        return np.where(out, arm, turn), np.where(out, p[:, 0], p[:, 1])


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


def noise(p, size):
    """Smooth, even noise from -1 to 1 whose spots are `size` metres wide."""
    q = np.asarray(p, "f8") / size
    cell = np.floor(q).astype("i8")
    part = q - cell
    part = part * part * (3 - 2 * part)
    total = np.zeros(len(q))
    for corner in np.ndindex(2, 2, 2):
        x, y, z = (cell + corner).T
        mixed = (x * 73856093) ^ (y * 19349663) ^ (z * 83492791)
        mixed = (mixed ^ (mixed >> 13)) * 1274126177 & 0xFFFFFFFF
        value = (mixed ^ (mixed >> 16) & 0xFFFF) % 65536 / 32767.5 - 1
        total += value * np.prod(np.where(corner, part, 1 - part), axis=1)
    return total


def stains(p):
    """Large patches with smaller ones in them."""
    return 0.6 * noise(p, 0.06) + 0.4 * noise(p + 3, 0.021)


def paint_form(form, canvas, every):
    """Colour, relief and surface of a form's points."""
    if hasattr(form, "paint"):
        return form.paint(canvas, every)
    place = canvas.place
    if getattr(form.body, "lifts", False):
        # The flat faces of light copies sink below what is round, where it is dark.
        place = place - gradient(form, place, 0.002) * np.clip(form(place), -0.02, 0.02)[:, None]
    stuff = form.stuff(place)
    mail = stuff == MAIL

    def fine(p):
        """With rings of mail, and the grain of hides."""
        d, made = form(p), form.stuff(p)
        links, hide = np.flatnonzero(made == MAIL), np.flatnonzero(np.isin(made, HIDES))
        d[links] -= 0.0016 * rings(*form.links(p[links]))
        d[hide] -= 0.0005 * noise(p[hide], 0.0046)
        return d

    normal = gradient(fine, place, 0.0007)
    smoothed = gradient(form, place, 0.002)
    open_ = hollows(every, place, smoothed)
    # Edges that stand out are rubbed bright.
    worn = np.clip(1 + form(place - smoothed * 0.005) / 0.005, 0, 1) ** 1.5
    tones = getattr(form.body, "tones", {})
    table = [np.array([row[i] for row in STUFFS]) for i in range(3)]
    for own, tone in tones.items():
        table[0][own] = linear(tone)
    # Old steel mirrors less, and shows its own colour under any sky.
    colour, rough, metal = table[0][stuff], table[1][stuff], table[2][stuff] * getattr(form.body, "shine", 1)
    stain, grain = stains(place), noise(place, 0.0032)
    # Marks of use run aslant, here and there.
    mark = smooth(0.5, 0.9, noise(place * (6, 1, 3), 0.006)) * smooth(-0.2, 0.6, stain)
    hard = metal > 0
    ring = np.where(mail, rings(*form.links(place)), 1)
    shade = np.where(hard, 0.04 + 0.96 * open_**2.6, 0.25 + 0.75 * open_**1.2) * (0.4 + 0.6 * ring)
    tone = 1 + np.where(hard, 0.16, 0.16) * stain + 0.07 * grain - np.where(hard, 0.2, -0.12) * mark
    light = shade * tone * (1 + np.where(hard, 0.9, 0.6) * worn)
    # Shoulders catch the light, legs stand in the shade; arms are spread here and hang later.
    light *= 0.74 + 0.34 * smooth(0.1, 1.35, place[:, 1])
    light *= 1 + np.where(on_arm(place[:, 0], place[:, 1]) & (not form.hangs), 0, 0.14) * smoothed[:, 1]
    # Hollows of steel are brown, those of leather red.
    colour = colour * np.clip(light, 0.02, 2)[:, None] ** np.where(hard[:, None], (0.94, 1.0, 1.05), (0.9, 1.0, 1.08))
    rough = np.clip(rough + 0.1 * stain + 0.05 * grain - 0.14 * worn + 0.4 * (1 - open_) * hard + 0.12 * mark, 0.16, 1)
    return {
        "colour": srgb(colour),
        "relief": canvas.relief(normal),
        # Red is what keeps its own colour.
        "surface": np.stack([stuff != CLOTH, rough, metal], axis=1),
    }


def seen(form, points, faces):
    """Without what lies inside: no triangle is spent on it."""
    used, faces = np.unique(faces[~form.hidden(points)[faces].all(axis=1)], return_inverse=True)
    return points[used], faces.reshape(-1, 4)


def shape(forms, folder, body):
    for name, kind in forms.items():
        form = kind(body)
        form.even = getattr(body, "lifts", False)
        points, faces = surface(form, form.grid())
        write_fine(os.path.join(folder, name), form, *seen(form, points, faces))


def paint(forms, folder, body, detail, names, material, size):
    """Writes the dump: one mesh for each slot, called as `names` says."""
    full = detail == "1"
    size = size if full else 256
    made, start = [], 0
    charts = {}
    for name, kind in forms.items():
        form = kind(body)
        points, faces = read_few(os.path.join(folder, name), detail)
        # Softer than the steps between plates: those stand in the relief.
        form.even = getattr(body, "lifts", False)
        normals = gradient(form, points, form.soft)
        form.even = False
        if form.crisp:
            points, faces, normals = form.facets(points, faces, normals)
        label = form.label(points[faces].mean(axis=1), normals[faces].mean(axis=1)) + 100 * len(made)
        charts.update({100 * len(made) + key: chart for key, chart in form.charts.items()})
        made.append((form, points, normals, faces + start, label))
        start += len(points)
    points, normals, faces, label = (np.concatenate([row[i] for row in made]) for i in (1, 2, 3, 4))
    uv = unwrap(points, faces, label, size, charts)
    owner = np.repeat(np.arange(len(made)), [len(row[3]) for row in made])
    pixels, rows = [], {"colour": [], "relief": [], "surface": [], "glow": []}
    for i, (form, *_) in enumerate(made):
        own = owner == i
        canvas = Canvas(points, normals, faces[own], uv[own], size, form)
        near = [other for other, *_ in made if other.hangs == form.hangs and other.slot == form.slot]

        # Arms are elsewhere while a form is modelled round a hanging one.
        skin = ("spine_03", "clavicle") if form.hangs else None

        def every(p, near=near, skin=skin):
            return np.minimum.reduce([other(p) for other in near] + [body(p, skin)])

        for key, values in paint_form(form, canvas, every).items():
            rows[key].append(values)
        shine = form.glow(canvas.place) if form.glow else np.zeros((len(canvas.place), 3))
        rows["glow"].append(shine)
        pixels.append(canvas.pixels)
    canvas.pixels = np.concatenate(pixels)
    book = {}
    for key, rest in (("colour", (0.3, 0.3, 0.3)), ("relief", (0.5, 0.5, 1)), ("surface", (1, 0.6, 0)), ("glow", (0, 0, 0))):
        if key == "glow" and not any(form.glow for form, *_ in made):
            continue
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
    skirts = np.concatenate([np.full(len(own), form.over_trousers) for form, own, *_ in made])
    for slot, name in names.items():
        corner, flat, whole = both_sides(points, faces, uv, slots == slot)
        if not len(corner):
            continue
        # A skirt is one over both legs.
        skirted = slot == "chest" or any(form.skirted for form, *_ in made if form.slot == slot)
        both = skirts[corner] | skirted
        seam = np.where(both, 0.09, 0.03), np.where(both, 0.0, 0.8)
        dump.book["bones"], joints, weights = joints_of(shares[corner], BONES, points[corner], *seam)
        write(dump, name, material, points[corner], normals[corner], flat, whole, joints, weights)
        for form, *_ in made:
            if form.slot == slot:
                dump.book["nodes"][-1]["extras"].update(form.extras)
    dump.close()


SLOTS = {slot: f"armor_{slot}" for slot in ("helm", "chest", "hands", "legs", "feet")}


def run(forms, material, names=SLOTS, size=1024, wearer=person):
    """The steps of a script: shape FOLDER SEX, then paint FOLDER SEX DETAIL."""
    step, folder, sex, *detail = sys.argv[1:]
    os.makedirs(folder, exist_ok=True)
    if step == "shape":
        shape(forms, folder, wearer(sex))
    else:
        body = wearer(sex)
        # Flat faces of light copies would be stained by what lies beside them.
        body.lifts = getattr(body, "lifts", detail[0] != "1")
        paint(forms, folder, body, *detail, names, material, size)
