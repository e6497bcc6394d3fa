"""
The heroes' capes: heavy cloth that hangs from under the collar, with a lining, one cut for each kind of clothes below.

    cape.py shape FOLDER SEX             the fur round the neck, as a fine mesh
    cape.py paint FOLDER SEX DETAIL      cloths, clasps, pictures and the dump
"""

import os
import sys

import numpy as np

sys.dont_write_bytecode = True
here = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [here, os.path.dirname(here)]

from dump import Dump  # noqa: E402

from armour import noise  # noqa: E402
from charts import behind, from_above, round_y  # noqa: E402
from clothes import TRUNK, Tunic, fur  # noqa: E402
from field import gradient, smooth, surface  # noqa: E402
from figure import Canvas, both_sides, compact, hollows, joints_of, linear, read_few, srgb, unwrap, write, write_fine  # noqa: E402
from locks import sheet, unit  # noqa: E402
from leather import Jerkin  # noqa: E402
from mail import Hauberk  # noqa: E402
from plate import Cuirass  # noqa: E402
from person import person  # noqa: E402
from png import write_png  # noqa: E402
from skin import BONES  # noqa: E402

# Where it turns when it swings: height, depth, length down to the hem.
PIVOT = (1.36, -0.09, 1.2)
HEM = 0.15
# What each cut falls over, how far its shoulders reach from the joint, and how much wider than over a tunic it hangs.
CUTS = {"roupa": (Tunic, 0.112, 0), "ironclad": (Jerkin, 0.122, 0.012), "malha": (Hauberk, 0.112, 0.008)}
CUTS["fullplate"] = (Cuirass, 0.128, 0.016)
# The cloth takes this share of the picture's width, its lining the rest.
OUTSIDE = 0.8


def folds(a, t):
    """How far the cloth stands out, -1 to 1, across (-1 to 1) and down (0 to 1): few heavy folds, each its own."""
    way = a * 2.45 + 0.16 * np.sin(a * 4.1 + 0.6) + 0.1 * t * np.sin(a * 2.3 + 1)
    ridge = np.abs(np.cos(way * np.pi))
    deep = 0.75 + 0.25 * np.sin(a * 5.3 + 2.2)
    return (ridge**1.5 * 2 - 1.05) * deep


def drape(a, t, thick, build):
    """Places of the cloth at rest."""
    k = build.pick(1, 0.9)
    side, wide = np.sign(a), np.abs(a)
    turn = wide * 1.8
    # From under the collar over the back of the shoulders …
    start = np.stack([side * 0.125 * k * np.sin(turn), 1.54 - 0.025 * wide, -0.012 - 0.105 * np.cos(turn)], axis=-1)
    top = np.stack([side * (0.235 * k + thick) * np.sin(wide * 1.57), 1.49 + 0.045 * wide**1.5 + thick * 0.4, -0.165 - thick + 0.015 * wide**2], axis=-1)
    back = np.stack([side * (0.23 * k + thick) * np.sin(wide * 1.5), 1.36 + 0 * wide, -0.175 - thick + 0.03 * wide**2], axis=-1)
    # … and down behind the heels.
    low = np.clip((t - 0.16) / 0.84, 0, 1)
    down = 1.36 + (HEM + 0.05 * wide**3 - 1.36) * low
    reach = (0.23 * k + thick) * np.sin(wide * 1.5) + (0.11 * wide + 0.055 * wide**2) * low**1.3
    behind = -0.175 - thick - 0.045 * smooth(0, 0.45, low) - 0.045 * low + (0.03 + 0.07 * low) * wide**3
    hang = np.stack([side * reach, down, behind], axis=-1)
    s = np.clip(t / 0.16, 0, 1)[..., None]
    bent = start * (1 - s) ** 2 + 2 * top * s * (1 - s) * 1.0 + back * s**2
    place = np.where(t[..., None] < 0.16, bent, hang)
    # Folds begin at the shoulder blades.
    fold = folds(a, t) * (0.005 + 0.036 * smooth(0.08, 1, t)) * smooth(0.04, 0.2, t)
    place[..., 2] -= fold
    place[..., 0] += 0.35 * fold * side * wide
    return place


def obstacles(worn, shoulder):
    """The clothes without arms: those hang beside the cape, and are spread at rest."""
    joint = np.array((worn.build.shoulder, 1.45, -0.035))

    def distance(p):
        q = np.column_stack([np.minimum(np.abs(p[:, 0]), 0.16), p[:, 1:]]).astype("f4")
        beside = np.maximum(np.abs(p[:, 0]) - 0.16, 0)
        deep = worn(q)
        trunk = np.hypot(np.maximum(deep, 0), beside) + np.minimum(deep, 0)
        ball = np.linalg.norm(np.column_stack([np.abs(p[:, 0]), p[:, 1:]]) - joint, axis=1) - shoulder
        return np.minimum(trunk, ball)

    return distance


def grids(detail):
    full = detail == 1
    a = np.linspace(-1, 1, 25 if full else 16)
    return a, np.concatenate([np.linspace(0, 0.16, 5 if full else 4)[:-1], np.linspace(0.16, 1, 10 if full else 7)])


def cloth(near, thick, build, detail):
    """Places, normals, picture, sway and triangles of a cloth with its lining."""
    a, t = grids(detail)
    places = drape(*np.meshgrid(a, t), thick, build)
    flat = places.reshape(-1, 3)
    for _ in range(8):
        lack = np.maximum(0.01 + 0.005 * smooth(1.51, 1.45, flat[:, 1]) - near(flat), 0)
        flat[:, 2] -= lack
    places = flat.reshape(places.shape)
    down, across = np.gradient(places, axis=0), np.gradient(places, axis=1)
    normals = unit(np.cross(across, down))
    u, v = np.meshgrid((a + 1) / 2, t)
    edge = np.minimum(1 - np.abs(u * 2 - 1), 1 - v * 0.999) <= 1e-6
    inner = places - normals * np.where(edge, 0, 0.007)[..., None]
    uv = np.stack([u * (OUTSIDE - 0.01) + 0.005, v], axis=-1)
    lined = np.stack([OUTSIDE + 0.01 + u * (1 - OUTSIDE - 0.02), v], axis=-1)
    faces = sheet(*u.shape)
    sway = np.clip((PIVOT[0] - places[..., 1]) / PIVOT[2], 0, 1)
    rows = lambda one, two: np.concatenate([one.reshape(-1, one.shape[-1]), two.reshape(-1, two.shape[-1])])  # noqa: E731
    sway = np.concatenate([sway.ravel()] * 2)
    return rows(places, inner), rows(normals, -normals), rows(uv, lined), sway, np.concatenate([faces[:, ::-1], faces + u.size])


def front(tunic, x, y):
    """Where the clothes lie below a point before the chest, and which way is out."""
    p = np.array([[x, y, 0.25]], "f4")
    for _ in range(24):
        p[:, 2] -= tunic(p) * 0.8
    return p[0], gradient(tunic, p, 0.006)[0]


IRON, GOLD, RUBY, BRASS = "#8f9399", "#e6b04a", "#b01822", "#c9974a"


class Smith:
    """Clasps and chains: places, normals and colours of what is turned round an axis."""

    def __init__(self, detail):
        self.sides = 8 if detail == 1 else 6
        self.parts, self.faces, self.count = [], [], 0

    def add(self, places, normals, colours):
        """Grids of corners, one ring after the other, closed in themselves."""
        rows = [np.concatenate([one, one[:, :1]], axis=1).reshape(-1, 3) for one in (places, normals, colours)]
        self.parts.append(np.concatenate(rows, axis=1))
        self.faces.append(sheet(places.shape[0], places.shape[1] + 1) + self.count)
        self.count += len(rows[0])

    def disc(self, at, out, reach, metal, pointed=False):
        """A round clasp with a stone; its rim may stand out in points."""
        side = unit(np.cross((0, 1, 0), out))
        up = np.cross(out, side)
        turn = np.arange(self.sides) / self.sides * 2 * np.pi
        ring = side * np.cos(turn)[:, None] + up * np.sin(turn)[:, None]
        flame = 1 + (0.3 if pointed else 0) * np.mod(np.arange(self.sides), 2)
        rows = ((0.02, 0.62, 0.0, RUBY), (0.42, 0.48, 0.8, RUBY), (0.54, 0.4, -0.6, metal))
        rows += ((0.76, 0.52, 0.3, metal), (1.0, -0.1, 1.2, metal))
        places, normals, colours = [], [], []
        for far, high, lean, colour in rows:
            wide = far * reach * (flame if far > 0.9 else 1 + 0 * turn)
            places.append(at + ring * wide[:, None] + out * high * reach * 0.55)
            normals.append(ring * np.sin(lean) + out * np.cos(lean))
            colours.append(np.tile(linear(colour), (len(turn), 1)))
        self.add(np.stack(places), np.stack(normals), np.stack(colours))

    def chain(self, start, end, low, thick, metal, links=7):
        """Hangs between two clasps; it is thick and thin in turns."""
        steps = links * 2 + 1
        t = np.linspace(0, 1, steps)
        line = np.asarray(start) * (1 - t)[:, None] + np.asarray(end) * t[:, None]
        line[:, 1] -= low * 4 * t * (1 - t)
        line[:, 2] += 0.012 * np.sin(np.pi * t)
        turn = np.arange(4) / 4 * 2 * np.pi + 0.8
        ring = np.stack([0 * turn, np.cos(turn), np.sin(turn)], axis=1)
        wide = thick * np.where(np.arange(steps) % 2, 1.0, 0.45)
        places = line[:, None] + ring * wide[:, None, None]
        self.add(places, np.broadcast_to(ring, places.shape), np.broadcast_to(linear(metal), places.shape))

    def arrays(self):
        rows = np.concatenate(self.parts)
        return rows[:, :3], unit(rows[:, 3:6]), rows[:, 6:], np.concatenate(self.faces)


# Metal, reach of the clasps, points on their rim, and how many chains.
CLASPS = {1: (IRON, 0.021, False, 1), 2: (IRON, 0.025, False, 1), 3: (BRASS, 0.026, False, 1)}
CLASPS.update({4: (GOLD, 0.029, True, 1), 5: (GOLD, 0.034, True, 2)})
FURRED = (3, 4, 5)


def clasp(tunic, tier, detail):
    metal, reach, pointed, chains = CLASPS[tier]
    smith = Smith(detail)
    # The better ones lie on their own fur.
    at, out = front(Ruff(tunic) if tier in FURRED else tunic, 0.058, 1.462)
    out = unit(out + (0, 0.1, 0.6))
    at = at + out * 0.006
    for side in (1, -1):
        smith.disc(at * (side, 1, 1), out * (side, 1, 1), reach, metal, pointed)
    inner = at + (-reach * 0.8, 0, 0.008)
    for i in range(chains):
        smith.chain(inner - (0, i * 0.012, 0), inner * (-1, 1, 1) - (0, i * 0.012, 0), 0.012 + 0.02 * i, 0.0042, metal, 5)
    return smith.arrays()


class Ruff:
    """White fur over the tunic's own collar."""

    def __init__(self, tunic):
        self.tunic = tunic

    def __call__(self, p):
        p = np.column_stack([np.abs(p[:, 0]), p[:, 1:]])
        back = smooth(0.02, -0.1, p[:, 2])
        return self.tunic.collar(p) - 0.011 - 0.012 * back - fur(p, 0.0015)


def shape(folder, sex):
    ruff, h = Ruff(Tunic(person(sex))), 0.0035
    grid = [np.concatenate([[-h / 2], np.arange(h / 2, 0.24, h)]), np.arange(1.36, 1.6, h), np.arange(-0.22, 0.22, h)]
    write_fine(os.path.join(folder, "ruff"), ruff, *surface(ruff, grid))


def held(points, bones):
    """The shoulders carry it, arms do not; from the waist on it goes with the hips, as the game's sway expects."""
    x, y, _ = points.T
    low, side = smooth(1.3, 1.0, y), 0.5 * smooth(0.08, 0.2, np.abs(x)) * smooth(1.38, 1.48, y)
    weights = np.column_stack([1 - low - side, low, side, 0 * side])
    joints = np.column_stack([np.full(len(x), bones.index(name)) for name in ("spine_03", "pelvis", "clavicle_l", "pelvis")])
    joints[x < 0, 2] = bones.index("clavicle_r")
    return np.where(weights > 0, joints, 0), weights


def add(dump, name, material, places, normals, faces, more, extras=None):
    """A mesh of the dump; `more` are its pictures' places and colours."""
    joints, weights = held(places, dump.book["bones"])
    attributes = {"POSITION": places, "NORMAL": normals, **more}
    entry = {"material": material, "attributes": {label: dump.array(rows) for label, rows in attributes.items()}}
    entry["attributes"].update(JOINTS_0=dump.array(joints, "u2"), WEIGHTS_0=dump.array(weights))
    entry["indices"] = dump.array(faces.ravel(), "u4")
    dump.book["meshes"].append(entry)
    dump.node(name, mesh=len(dump.book["meshes"]) - 1, extras=extras)


def furs(dump, folder, tunic, detail):
    """One ruff for all tiers that have one."""
    full, ruff = detail == 1, Ruff(tunic)
    points, faces = read_few(os.path.join(folder, "ruff"), f"{detail:g}")
    buried = tunic.cloth(points, tunic.body(points, TRUNK)) < -0.004
    points, faces = compact(points, faces[~buried[faces].all(axis=1)])
    normals = gradient(ruff, points, 0.02)
    side, size = normals[faces].mean(axis=1), 512 if full else 256
    middle = points[faces].mean(axis=1) + (0, 0, 0.012)
    label = np.where(side[:, 1] > 0.45, 0, np.where(middle[:, 2] > 0, 1, 2))
    # What faces the neck lies behind the rest.
    label = np.where((label > 0) & ((side * middle)[:, [0, 2]].sum(axis=1) < 0), label + 2, label)
    round_ = round_y(0, -0.012, 0.14)
    charts = {0: (from_above, 1.2), 1: (round_, 1), 2: (behind(round_), 1), 3: (round_, 0.3), 4: (behind(round_), 0.3)}
    uv = unwrap(points, faces, label, size, charts)
    canvas = Canvas(points, normals, faces, uv, size, ruff)
    open_ = hollows(ruff, canvas.place, gradient(ruff, canvas.place, 0.003))
    x, y, z = canvas.place.T
    turn = np.arctan2(x, z + 0.012)
    # Single hairs run outward from the neck.
    hair = noise(np.column_stack([turn * 0.14, 0.15 * np.hypot(x, z), y * 0.15]), 0.0022)
    colour = linear("#dcd2c0") * (0.36 + 0.6 * open_[:, None]) ** np.array((0.95, 1.0, 1.08)) * (1 + 0.13 * hair[:, None])
    # Fur is soft: only its tufts are seen in the relief.
    fine = gradient(ruff, canvas.place, 0.005)
    book = {"rough": 0.9, "colour": canvas.save(os.path.join(folder, f"fur-{detail:g}.png"), srgb(colour), (0.8, 0.77, 0.7))}
    if full:
        book["relief"] = canvas.save(os.path.join(folder, "fur-relief.png"), canvas.relief(fine), (0.5, 0.5, 1))
    dump.book["materials"]["PeleManto"] = book
    corner, flat, whole = both_sides(points, faces, uv, slice(None))
    bones, joints, weights = joints_of(tunic.weights(points[corner], BONES), BONES, points[corner])
    assert bones == dump.book["bones"]
    for tier in FURRED:
        write(dump, f"Fecho_t{tier}_pele", "PeleManto", points[corner], normals[corner], flat, whole, joints, weights)


def paint(folder, sex, detail):
    from weave import TIERS

    full, detail = detail == "1", float(detail)
    if full and sex == "m":
        for tier, make in enumerate(TIERS):
            colour, relief = make().finish()
            write_png(os.path.join(folder, f"manto_t{tier}_cor.png"), colour if tier == 1 else colour[..., :3])
            write_png(os.path.join(folder, f"manto_t{tier}_nrm.png"), relief)
    place = os.path.join(folder, f"dump-{detail:g}")
    os.makedirs(place, exist_ok=True)
    dump = Dump(place)
    tunic = Tunic(person(sex))
    dump.book["bones"] = joints_of(np.ones((1, len(BONES))), BONES, np.zeros((1, 3)))[0]
    dump.book["materials"] = {"Manto": {"rough": 0.9, "tint": [0.2, 0.15, 0.1]}, "Fecho": {"rough": 0.35, "metal": 0.6}}
    for cut, (kind, shoulder, thick) in CUTS.items():
        worn = kind(tunic.body)
        places, normals, uv, sway, faces = cloth(obstacles(worn, shoulder), thick, tunic.build, detail)
        chest = front(worn, 0, 1.462)[0]
        extras = {"pivo": list(PIVOT), "fecho": [0, float(chest[1]), float(chest[2])]}
        colours = np.column_stack([sway, 0 * sway, 0 * sway])
        add(dump, f"Manto_{cut}", "Manto", places, normals, faces, {"TEXCOORD_0": uv, "COLOR_0": colours}, extras)
    for tier in CLASPS:
        places, normals, colours, faces = clasp(tunic, tier, detail)
        add(dump, f"Fecho_t{tier}", "Fecho", places, normals, faces, {"COLOR_0": colours})
    furs(dump, folder, tunic, detail)
    dump.close()


if __name__ == "__main__":
    step, folder, *more = sys.argv[1:]
    os.makedirs(folder, exist_ok=True)
    {"shape": shape, "paint": paint}[step](folder, *more)
