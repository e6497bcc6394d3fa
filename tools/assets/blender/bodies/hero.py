"""
The heroes' bodies in their first clothes. They need no Blender, only Python with numpy:

    hero.py shape FOLDER SEX             the forms, as fine meshes; body.ts then leaves few triangles of them
    hero.py paint FOLDER SEX DETAIL      pictures, weights and the dump
"""

import os
import sys

import numpy as np

sys.dont_write_bytecode = True
here = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [here, os.path.dirname(here)]

from dump import Dump  # noqa: E402

from charts import behind, from_above, from_side, round_y, sleeve  # noqa: E402
from clothes import BELT, CUFF, Trousers, Tunic, wave  # noqa: E402
from field import gradient, soft_min, surface  # noqa: E402
from figure import Canvas, both_sides, compact, cut, hollows, joints_of, linear, read_few, srgb, unwrap, write, write_fine  # noqa: E402
from person import person  # noqa: E402
from skin import BONES, paint_skin, shape_skin  # noqa: E402

TORSO, LEG = round_y(0, 0, 0.14), round_y(0.096, -0.005, 0.065)
CLOTH_CHARTS = {
    **{0: (TORSO, 1.1), 1: (behind(TORSO), 1.1), 2: (TORSO, 1), 3: (behind(TORSO), 1)},
    **{4: (LEG, 0.8), 5: (behind(LEG), 0.8), 6: (sleeve(1), 1.1), 7: (sleeve(-1), 0.8)},
    **{8: (from_side, 0.8), 9: (from_side, 0.7), 10: (from_above, 0.3), 11: (from_above, 1.1), 12: (from_above, 0.4)},
}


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


def shape(folder, sex):
    body = person(sex)
    shape_skin(folder, body)
    h = 0.0045
    grid = [np.concatenate([[-h / 2], np.arange(h / 2, 0.7, h)]), np.arange(-0.02, 1.58, h), np.arange(-0.24, 0.26, h)]
    for name, garment in (("tunic", Tunic(body)), ("trousers", Trousers(body))):
        write_fine(os.path.join(folder, name), garment, *surface(garment, grid))


def paint(folder, sex, detail):
    body = person(sex)
    garments = tunic, trousers = Tunic(body), Trousers(body)
    full = detail == "1"
    size = 1024 if full else 512
    place = os.path.join(folder, f"dump-{detail}")
    os.makedirs(place, exist_ok=True)
    dump = Dump(place)

    def under(points):
        above, below = tunic(points) < -0.005, trousers(points) < -0.005
        hidden = np.where(above, np.where(points[:, 1] > BELT[0], 1, 2), 0)
        return hidden + np.where(below, np.where(points[:, 1] > CUFF, 4, 8), 0)

    paint_skin(dump, folder, detail, body, "MpfbBody", under)
    clothes(dump, folder, detail, body, garments, size, full)
    dump.close()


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
    step, folder, *more = sys.argv[1:]
    os.makedirs(folder, exist_ok=True)
    {"shape": shape, "paint": paint}[step](folder, *more)
