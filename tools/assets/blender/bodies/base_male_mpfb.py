"""
The hero's body in his first clothes. It needs no Blender, only Python with numpy:

    base_male_mpfb.py shape FOLDER            the forms, as fine meshes; body.ts then leaves few triangles of them
    base_male_mpfb.py paint FOLDER DETAIL     pictures, weights and the dump
"""

import os
import sys

import numpy as np

sys.dont_write_bytecode = True
here = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [here, os.path.dirname(here)]

from dump import Dump  # noqa: E402

from clothes import BELT, CUFF, Trousers, Tunic, wave  # noqa: E402
from field import gradient, smooth, soft_min, surface  # noqa: E402
from figure import Canvas, both_sides, compact, cut, hollows, joints_of, linear, srgb, unwrap, write  # noqa: E402
from man import EYE, EYE_SIZE, LINE, MOUTH, around, man  # noqa: E402

FINGERS = [f"{finger}_0{i}" for finger in ("thumb", "index", "middle", "ring", "pinky") for i in (1, 2, 3)]
BONES = ["pelvis", "spine_01", "spine_02", "spine_03", "neck_01", "Head", "clavicle", "upperarm", "lowerarm", "hand"]
BONES += [*FINGERS, "thigh", "calf", "foot", "ball"]
HANDS = {BONES.index(bone) for bone in ["hand", *FINGERS]}
ARMS = {BONES.index(bone) for bone in ("upperarm", "lowerarm")}
LEGS = {BONES.index(bone) for bone in ("thigh", "calf")}
FEET = {BONES.index(bone) for bone in ("foot", "ball")}
HEAD = {BONES.index(bone) for bone in ("neck_01", "Head")}

SKIN = linear("#CFA386")


def lines(*parts):
    """Grid lines: from each height to the next, at steps of their own."""
    made = [np.arange(start, end, step) for start, end, step in parts]
    return np.concatenate(made)


def within(rows, group):
    return np.isin(rows, list(group))


def round_y(x=0.0, z=0.0, reach=0.1):
    """Unrolls what stands upright around an axis, from its front; behind it, from the back."""

    def chart(p, back=False):
        angle = np.arctan2(p[:, 0] - x, (z - p[:, 2]) if back else (p[:, 2] - z))
        return np.stack([angle * reach, p[:, 1]], axis=1)

    return chart


def behind(chart):
    return lambda p: chart(p, True)


def sleeve(up):
    """Unrolls an arm from above or from below."""
    return lambda p: np.stack([p[:, 0], np.arctan2(p[:, 2] + 0.035, (p[:, 1] - 1.448) * up) * 0.05], axis=1)


def half_head(p):
    """The left half of the head as seen from its middle, the cheek first."""
    way = p - np.array((0, 1.685, 0.0))
    way /= np.linalg.norm(way, axis=1, keepdims=True)
    ahead, aside = np.array((0.77, 0, 0.64)), np.array((0.64, 0, -0.77))
    reach = 0.105 * np.sqrt(2 / np.maximum(1 + way @ ahead, 0.05))
    return np.stack([way @ aside * reach, way[:, 1] * reach], axis=1)


def from_above(p):
    return p[:, [0, 2]]


def from_side(p):
    return p[:, [2, 1]]


TORSO, LEG, NECK = round_y(0, 0, 0.14), round_y(0.096, -0.005, 0.065), round_y(0, -0.015, 0.06)
SKIN_CHARTS = {
    0: (half_head, 2.6),
    **{1: (TORSO, 0.45), 2: (behind(TORSO), 0.45), 3: (sleeve(1), 0.6), 4: (sleeve(-1), 0.6)},
    **{5: (from_above, 1.5), 6: (from_above, 1.3), 7: (LEG, 0.35), 8: (behind(LEG), 0.35), 9: (from_above, 0.4), 10: (from_above, 0.3)},
    **{11: (NECK, 1.3), 12: (behind(NECK), 1.0), 13: (from_above, 0.8)},
}
CLOTH_CHARTS = {
    **{0: (TORSO, 1.1), 1: (behind(TORSO), 1.1), 2: (TORSO, 1), 3: (behind(TORSO), 1)},
    **{4: (LEG, 0.8), 5: (behind(LEG), 0.8), 6: (sleeve(1), 1.1), 7: (sleeve(-1), 0.8)},
    **{8: (from_side, 0.8), 9: (from_side, 0.7), 10: (from_above, 0.3), 11: (from_above, 1.1), 12: (from_above, 0.4)},
}


def skin_regions(points, faces, normals, bone):
    """One region for each piece of skin that lies flat by itself."""
    side, middle = normals[faces].mean(axis=1), points[faces].mean(axis=1)
    # Most corners of a face decide.
    owner = np.median(bone[faces], axis=1).astype(int)
    label = np.where((side[:, 1] > 0.55) & (middle[:, 1] > 1.4), 13, np.where(middle[:, 2] > 0, 1, 2))
    label = np.where(within(owner, ARMS), np.where(middle[:, 1] > 1.448, 3, 4), label)
    label = np.where(within(owner, HANDS), np.where(side[:, 1] > 0, 5, 6), label)
    label = np.where(within(owner, LEGS), np.where(middle[:, 2] > -0.005, 7, 8), label)
    label = np.where(within(owner, FEET), np.where(side[:, 1] > 0, 9, 10), label)
    neck = np.where(middle[:, 2] > -0.015, 11, 12)
    return np.where(within(owner, HEAD), np.where(middle[:, 1] < 1.572, neck, 0), label)


def skin_colour(p, normal, open_):
    """Blood under thin skin, shade in the hollows, and eyes."""
    colour = np.tile(SKIN, (len(p), 1))
    x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]

    def spot(at, size):
        return np.exp(-((((np.stack([x, y, z], 1) - at) / size) ** 2).sum(axis=1)))[:, None]

    red, dark = np.array((1.08, 0.8, 0.76)), np.array((0.86, 0.84, 0.86))
    flush = 0.8 * spot((0.044, 1.655, 0.07), 0.022) + 0.9 * spot((0.006, 1.662, 0.115), 0.013)
    flush += spot((0.09, 1.69, -0.015), 0.03) + 0.8 * spot((0.86, 1.44, -0.03), (0.05, 0.05, 0.08))
    colour *= 1 + (red - 1) * np.clip(flush, 0, 1)
    beard = smooth(1.655, 1.635, y) * smooth(0.01, 0.05, z) * smooth(1.565, 1.59, y) * (y > 1.55)
    colour *= 1 + (dark - 1) * 0.8 * beard[:, None]
    # Lips.
    wide = np.clip(x / MOUTH[0], 0, 1)
    up = y - MOUTH[1] + 0.0012 * wide**2
    edge = np.where(up > 0, 0.0068, 0.0085) * (1 - wide**2) ** 0.7 + 1e-5
    lip = smooth(1.0, 0.75, np.abs(up) / edge) * (z > 0.06) * (x < MOUTH[0])
    colour *= 1 + (np.array((0.86, 0.66, 0.64)) - 1) * lip[:, None]
    colour *= 1 - 0.55 * (np.exp(-((up / 0.0011) ** 2)) * (x < MOUTH[0]) * (z > 0.06))[:, None]
    shade = 0.5 + 0.5 * open_[:, None]
    colour *= shade ** np.array((0.8, 1.0, 1.05))
    # The eyes: white, iris and pupil, under the shade of the lid; a dark line where lashes stand.
    q = np.stack([x, y, z], 1) - np.array(EYE)
    ball = (np.linalg.norm(q, axis=1) < EYE_SIZE + 0.00025) & (z > EYE[2])
    ring = np.hypot(q[:, 0] + 0.0006, q[:, 1])
    eye = np.tile(linear("#CFC4B4"), (len(p), 1))
    iris = linear("#5d4a30") * (0.75 + 0.7 * smooth(0.002, 0.006, ring) * (0.8 + 0.2 * np.sin(np.arctan2(q[:, 1], q[:, 0]) * 17)))[:, None]
    eye += (iris - eye) * smooth(0.0071, 0.0065, ring)[:, None]
    eye *= 1 - 0.95 * smooth(0.0031, 0.0025, ring)[:, None]
    eye *= (1 - 0.5 * smooth(0.001, 0.006, q[:, 1]))[:, None]
    glint = np.hypot(q[:, 0] - 0.0018, q[:, 1] - 0.0026)
    eye += 0.8 * smooth(0.0013, 0.0007, glint)[:, None]
    lash = np.exp(-(((q[:, 1] - 0.0059 * np.sqrt(np.clip(1 - (q[:, 0] / 0.0155) ** 2, 0, 1))) / 0.0012) ** 2)) * (np.abs(q[:, 0]) < 0.0155) * (z > 0.07)
    colour *= 1 - 0.75 * lash[:, None] * (~ball)[:, None]
    return np.where(ball[:, None], eye, colour), ~ball


def hair_mask(p):
    """Where short hair darkens the skin: red on the scalp, green on the chin."""
    x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
    scalp = smooth(-0.004, 0.012, y - np.interp(around(p), *LINE)) * (y > 1.58)
    cheek = np.interp(x, (0, 0.012, 0.03, 0.05, 0.07), (1.65, 1.65, 1.636, 1.65, 1.69))
    chin = smooth(0.006, -0.01, y - cheek) * smooth(-0.012, 0.012, z) * smooth(1.56, 1.585, y)
    chin = chin * smooth(0.9, 1.4, np.hypot(x / MOUTH[0], (y - MOUTH[1] + 0.001) / 0.0085))
    return np.stack([scalp, chin, np.zeros(len(p))], axis=1).astype("f4")


def cloth_colour(p, open_, upper, trousers):
    """Wool, linen and leather. Answers what takes the dye, too."""
    x, y = np.abs(p[:, 0]), p[:, 1]
    upper = np.full(len(p), upper)
    belt = upper & (np.abs(y - sum(BELT) / 2) < (BELT[1] - BELT[0]) / 2 + 0.001) & (x < 0.25)
    buckle = belt & (p[:, 2] > 0) & (x < 0.03) & ((np.abs(x - 0.024) < 0.0045) | (np.abs(np.abs(y - sum(BELT) / 2) - 0.023) < 0.005))
    boot = ~upper & (trousers.boot(p) < trousers.clay(p) + 0.002) & (y < 0.24)
    colour = np.where(upper[:, None], linear("#e8e2d6"), linear("#5b4a38"))
    colour = np.where((belt | boot)[:, None], linear("#5a3a24"), colour)
    colour = np.where((boot & (y < 0.018))[:, None], linear("#2e2018"), colour)
    colour = np.where(buckle[:, None], linear("#b39a62"), colour)
    # Large patches of three tones; hems are stitched, edges are worn.
    patch = wave(p, (9, 14, 11), (17, 8, 13)) * 0.05 + wave(p, (41, 33, 37), (23, 51, 19)) * 0.03
    colour = colour * (1 + patch)[:, None]
    hem = upper & ~belt & ((np.abs(x - 0.632) < 0.0035) | (np.abs(y - 0.757) < 0.0035))
    colour = np.where(hem[:, None], colour * 0.62, colour)
    shade = (0.36 + 0.64 * open_)[:, None]
    return colour * shade ** np.array((0.9, 1.0, 1.08)), upper & ~belt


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


def shape(folder):
    body = man()
    heights = lines((-0.02, 1.4, 0.006), (1.4, 1.56, 0.003), (1.56, 1.83, 0.0018))
    sides = np.concatenate([[-0.0009], lines((0.0009, 0.1, 0.0018), (0.1, 0.7, 0.006), (0.7, 0.95, 0.0022))])
    write_fine(os.path.join(folder, "skin"), body, *surface(body, [sides, heights, np.arange(-0.2, 0.2, 0.0025)]))
    h = 0.0045
    grid = [np.concatenate([[-h / 2], np.arange(h / 2, 0.7, h)]), np.arange(-0.02, 1.58, h), np.arange(-0.24, 0.26, h)]
    for name, garment in (("tunic", Tunic(body)), ("trousers", Trousers(body))):
        write_fine(os.path.join(folder, name), garment, *surface(garment, grid))


def paint(folder, detail):
    body = man()
    garments = tunic, trousers = Tunic(body), Trousers(body)
    full = detail == "1"
    size = 1024 if full else 512
    place = os.path.join(folder, f"dump-{detail}")
    os.makedirs(place, exist_ok=True)
    dump = Dump(place)
    skin(dump, folder, detail, body, garments, size, full)
    clothes(dump, folder, detail, body, garments, size, full)
    dump.close()


def skin(dump, folder, detail, body, garments, size, full):
    tunic, trousers = garments
    points, faces = read_few(os.path.join(folder, "skin"), detail)
    normals = gradient(body, points)
    shares = body.weights(points, BONES)
    bone = shares.argmax(axis=1)
    uv = unwrap(points, faces, skin_regions(points, faces, normals, bone), size, SKIN_CHARTS)
    canvas = Canvas(points, normals, faces, uv, size, body)
    fine = gradient(body, canvas.place)
    colour, plain = skin_colour(canvas.place, fine, hollows(body, canvas.place, fine))
    # Tones are laid over the picture's average.
    colour[plain] *= SKIN / colour[plain].mean(axis=0)
    book = {"colour": canvas.save(os.path.join(folder, f"skin-{detail}.png"), srgb(colour), srgb(SKIN)), "rough": 0.62}
    if full:
        book["relief"] = canvas.save(os.path.join(folder, "skin-relief.png"), canvas.relief(fine), (0.5, 0.5, 1))
        canvas.save(os.path.join(folder, "hair-mask.png"), hair_mask(canvas.place), (0, 0, 0))
    dump.book["materials"]["Pele"] = book
    region = np.select([within(bone, HEAD), within(bone, HANDS), within(bone, LEGS), within(bone, FEET)], [0, 2, 3, 4], 1)
    under, below = tunic(points) < -0.005, trousers(points) < -0.005
    hidden = np.where(under, np.where(points[:, 1] > BELT[0], 1, 2), 0)
    hidden = hidden + np.where(below, np.where(points[:, 1] > CUFF, 4, 8), 0)
    corner, flat, whole = both_sides(points, faces, uv, slice(None))
    bones, joints, weights = joints_of(shares[corner], BONES, points[corner])
    dump.book["bones"] = bones
    more = {"_CASA": region[corner].astype("f4"), "_ROUPA": hidden[corner].astype("f4")}
    write(dump, "MpfbBody", "Pele", points[corner], normals[corner], flat, whole, joints, weights, more)


def cloth_regions(middle, side, upper):
    label = np.where(middle[:, 2] > 0, 0, 1) + np.where(middle[:, 1] > BELT[0], 0, 2)
    label = np.where(upper, label, np.where(middle[:, 2] > -0.005, 4, 5))
    label = np.where(upper & (middle[:, 0] > 0.2), np.where(middle[:, 1] > 1.448, 6, 7), label)
    # What lies level: shoulders, and the rim of the hem.
    level = upper & (middle[:, 0] < 0.2)
    label = np.where(level & (side[:, 1] > 0.6) & (middle[:, 1] > 1.4), 11, label)
    label = np.where(level & (side[:, 1] < -0.7) & (middle[:, 1] < 0.8), 12, label)
    boot = np.where(side[:, 1] < -0.8, 10, np.where(side[:, 0] > 0, 8, 9))
    return np.where(~upper & (middle[:, 1] < 0.12), boot, label)


def clothes(dump, folder, detail, body, garments, size, full):
    """Tunic and trousers share one picture."""
    every = []
    for name in ("tunic", "trousers"):
        points, faces = read_few(os.path.join(folder, name), detail)
        points, faces = cut(points, faces, BELT[0] if name == "tunic" else CUFF)
        # What lies inside the body is never seen.
        buried = (body(points) < -0.004)[faces].all(axis=1)
        every.append(compact(points, faces[~buried]))
    first, second = every
    points = np.concatenate([first[0], second[0]])
    faces = np.concatenate([first[1], second[1] + len(first[0])])
    normals = np.concatenate([gradient(garment, one[0], 0.0015) for garment, one in zip(garments, every)])
    shares = np.concatenate([garment.weights(one[0], BONES) for garment, one in zip(garments, every)])
    upper = np.arange(len(faces)) < len(first[1])
    middle = points[faces].mean(axis=1)
    uv = unwrap(points, faces, cloth_regions(middle, normals[faces].mean(axis=1), upper), size, CLOTH_CHARTS)

    def all_of(p):
        return np.minimum(soft_min(garments[0](p), garments[1](p), 0.0005), body(p))

    parts, rows = [], {"colour": [], "relief": [], "dye": []}
    for garment, own in zip(garments, (upper, ~upper)):
        canvas = Canvas(points, normals, faces[own], uv[own], size, garment)
        fine = gradient(garment, canvas.place, 0.001)
        colour, dyed = cloth_colour(canvas.place, hollows(all_of, canvas.place, fine), garment is garments[0], garments[1])
        parts.append(canvas)
        rows["colour"].append(srgb(colour))
        rows["relief"].append(canvas.relief(fine))
        rows["dye"].append(np.repeat(dyed[:, None], 3, axis=1).astype("f4"))
    canvas.pixels = np.concatenate([part.pixels for part in parts])
    book = {"rough": 0.88}
    for key, rest in (("colour", (0.4, 0.36, 0.3)), ("relief", (0.5, 0.5, 1)), ("dye", (0, 0, 0))):
        path = canvas.save(os.path.join(folder, f"cloth-{key}-{detail}.png"), np.concatenate(rows[key]), rest)
        if key == "colour" or (key == "relief" and full):
            book[key] = path
    dump.book["materials"]["Pano"] = book
    for name, own in (
        ("Roupa_camisa", upper & (middle[:, 1] > BELT[0])),
        ("Roupa_camisa_barra", upper & (middle[:, 1] <= BELT[0])),
        ("Roupa_calca", ~upper & (middle[:, 1] > CUFF)),
        ("Roupa_calca_cano", ~upper & (middle[:, 1] <= CUFF)),
    ):
        corner, flat, whole = both_sides(points, faces, uv, own)
        # The skirt is one cloth over both legs.
        seam = (0.09, 0.0) if name.startswith("Roupa_camisa") else ()
        _, joints, weights = joints_of(shares[corner], BONES, points[corner], *seam)
        write(dump, name, "Pano", points[corner], normals[corner], flat, whole, joints, weights)


if __name__ == "__main__":
    step, folder, *detail = sys.argv[1:]
    os.makedirs(folder, exist_ok=True)
    {"shape": shape, "paint": paint}[step](folder, *detail)
