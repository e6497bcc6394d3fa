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
from clothes import BELT, CUFF, Strap, Trousers, Tunic, wave  # noqa: E402
from field import gradient, smooth, surface  # noqa: E402
from figure import Canvas, both_sides, compact, cut, fresh_plan, hollows, joints_of, linear, read_few, srgb, unwrap, write, write_fine  # noqa: E402
from person import person  # noqa: E402
from skin import BONES, ROUND, paint_eyes, paint_skin, relit, shape_skin  # noqa: E402

TORSO, LEG = round_y(0, 0, 0.14), round_y(0.096, -0.005, 0.065)
CLOTH_CHARTS = {
    **{0: (TORSO, 1.1), 1: (behind(TORSO), 1.1), 2: (TORSO, 1), 3: (behind(TORSO), 1)},
    **{4: (LEG, 0.7), 5: (behind(LEG), 0.6), 6: (sleeve(1), 1.1), 7: (sleeve(-1), 0.7)},
    **{8: (from_side, 0.7), 9: (from_side, 0.6), 10: (from_above, 0.2), 11: (from_above, 1.4), 12: (from_above, 0.3)},
    **{13: (TORSO, 0.9), 14: (behind(TORSO), 0.9), 15: (TORSO, 1), 16: (behind(TORSO), 0.9), 17: (from_above, 0.8), 18: (from_side, 0.8)},
}

# What clothes are made of. Dyed cloth is grey here: the game lays the player's colour over its average.
STUFFS = {
    **{"dyed": "#dad9d6", "linen": "#d2c19a", "wool": "#2b2a2f", "fur": "#4a3a2c"},
    **{"leather": "#583722", "belt": "#3a2417", "boot": "#3d2a1e", "sole": "#1d1612", "brass": "#d8aa55"},
}
# skin-shaders.ts reckons with it.
DYED_MEAN = 0.62


def cloth_colour(garment, p, normal, open_):
    """Colours, and where the dye goes."""
    stuff = garment.stuff(p)
    colour = np.zeros((len(p), 3), "f4")
    for name, tone in STUFFS.items():
        colour[stuff == name] = linear(tone)
    hide, dyed = np.isin(stuff, ("leather", "belt", "boot", "brass")), stuff == "dyed"
    # Large patches of three tones. Leather is worn bright along its edges, cloth along its folds.
    cloud = wave(p, (9, 14, 11), (17, 8, 13)) + 0.7 * wave(p, (23, 19, 27), (31, 21, 19), 1.3)
    patch = 0.09 * (smooth(-0.75, -0.45, cloud) + smooth(0.25, 0.55, cloud) - 1) + 0.03 * wave(p, (61, 53, 57), (43, 71, 39))
    edge = smooth(0.25, 0.75, 1 + garment(p - normal * 0.005) / 0.005)
    fold = np.clip((garment(p - normal * 0.016) + 0.016) / 0.004, -1, 1)
    colour *= (1 + patch + np.where(hide, 0.7 * edge, 0.22 * fold))[:, None]
    shade = (0.3 + 0.7 * open_)[:, None]
    colour *= shade ** np.array((0.9, 1.0, 1.08))
    # Light comes from above, dust from below.
    colour *= (0.8 + 0.28 * smooth(0.1, 1.45, p[:, 1]))[:, None]
    return colour, dyed


FORMS = ("tunic", "trousers", "strap-high", "strap-low")


def wardrobe(body):
    """Each form with the side on which it stands: see `both_sides`."""
    tunic = Tunic(body)
    garments = tunic, Trousers(body), Strap(tunic, False), Strap(tunic, True)
    return dict(zip(FORMS, zip(garments, (0, 0, 1, 2))))


def shape(folder, sex):
    body = person(sex)
    shape_skin(folder, body)
    h = 0.0045
    grid = [np.concatenate([[-h / 2], np.arange(h / 2, 0.74, h)]), np.arange(-0.02, 1.58, h), np.arange(-0.26, 0.28, h)]
    for name, (garment, side) in wardrobe(body).items():
        # Straps are thin, and small.
        fine = [np.arange(0, 0.24, 0.003), np.arange(0.86, 1.56, 0.003), np.arange(-0.2, 0.22, 0.003)]
        write_fine(os.path.join(folder, name), garment, *surface(garment, fine if side else grid))


def paint(folder, sex, detail):
    body = person(sex)
    garments = wardrobe(body)
    tunic, trousers = garments["tunic"][0], garments["trousers"][0]
    full = detail == "1"
    tunic.shaggy = 0 if full else 0.02
    place = os.path.join(folder, f"dump-{detail}")
    os.makedirs(place, exist_ok=True)
    dump = Dump(place)

    def under(points):
        # From the hips down all is covered, soles too.
        above, below = tunic(points) < -0.005, (trousers(points) < -0.005) | (points[:, 1] < 0.9)
        hidden = np.where(above, np.where(points[:, 1] > BELT[0], 1, 2), 0)
        return hidden + np.where(below, np.where(points[:, 1] > CUFF, 4, 8), 0)

    paint_skin(dump, folder, detail, body, "MpfbBody", under)
    paint_eyes(dump, folder, detail, "Extra_olhos")
    clothes(dump, folder, detail, body, garments, 1024 if full else 512, full)
    dump.close()


def cloth_regions(middle, side, form):
    """Which part of the picture each face gets: a region lies flat by itself."""
    tunic, legs = form == 0, form == 1
    front = middle[:, 2] > 0
    label = np.where(front, 0, 1) + np.where(middle[:, 1] > BELT[0], 0, 2)
    label = np.where(tunic & (middle[:, 0] > 0.17) & (middle[:, 1] > 1.3), np.where(middle[:, 1] > 1.448, 6, 7), label)
    # What lies level: shoulders, and the rim of the hem.
    level = tunic & (middle[:, 0] < 0.17)
    label = np.where(level & (side[:, 1] > 0.6) & (middle[:, 1] > 1.4), 11, label)
    label = np.where(tunic & (side[:, 1] < -0.7) & (middle[:, 1] < 0.8), 12, label)
    label = np.where(legs, np.where(middle[:, 2] > -0.005, 4, 5), label)
    boot = np.where(side[:, 1] < -0.8, 10, np.where(side[:, 0] > 0, 8, 9))
    label = np.where(legs & (middle[:, 1] < 0.12), boot, label)
    strap = np.where(front, 13, 14) + np.where(form == 3, 2, 0)
    strap = np.where((side[:, 1] > 0.75) & (middle[:, 1] > 1.3), 17, strap)
    return np.where(form > 1, strap, label)


def clothes(dump, folder, detail, body, garments, size, full):
    """Everything that is worn shares one picture."""
    every = []
    for name, (garment, side) in garments.items():
        points, faces = read_few(os.path.join(folder, name), detail)
        if not side:
            points, faces = cut(points, faces, BELT[0] if name == "tunic" else CUFF)
        # What lies inside the body, or a strap's inner side, is never seen.
        inside = body(points) < -garment.buried if not side else garment.tunic(points) < -0.0015
        every.append(compact(points, faces[~inside[faces].all(axis=1)]))
    starts = np.cumsum([0, *(len(points) for points, _ in every)])
    points = np.concatenate([one for one, _ in every])
    faces = np.concatenate([own + start for (_, own), start in zip(every, starts)])
    form = np.repeat(np.arange(len(every)), [len(own) for _, own in every])
    worn = [garment for garment, _ in garments.values()]
    sides = np.array([side for _, side in garments.values()])[form]
    normals = np.concatenate([gradient(garment, one, 0.0015 if full else ROUND) for garment, (one, _) in zip(worn, every)])
    shares = np.concatenate([garment.weights(one, BONES) for garment, (one, _) in zip(worn, every)])
    middle = points[faces].mean(axis=1)
    plan = fresh_plan(folder, "cloth", detail)
    uv = unwrap(points, faces, cloth_regions(middle, normals[faces].mean(axis=1), form), size, CLOTH_CHARTS, plan)

    def all_of(p):
        return np.minimum(np.minimum(worn[0](p), worn[1](p)), body(p))

    pixels, colours, reliefs, dyes = [], [], [], []
    for i, garment in enumerate(worn):
        canvas = Canvas(points, normals, faces[form == i], uv[form == i], size, garment)
        fine = gradient(garment, canvas.place, 0.001)
        if full:
            reliefs.append(canvas.relief(fine))
        colour, dyed = cloth_colour(garment, canvas.place, fine, hollows(all_of if i < 2 else garment, canvas.place, fine))
        pixels.append(canvas.pixels)
        colours.append(colour if full else colour * relit(fine, canvas.plain))
        dyes.append(dyed)
    canvas.pixels, colour, dyed = np.concatenate(pixels), np.concatenate(colours), np.concatenate(dyes)
    colour[dyed] *= DYED_MEAN / colour[dyed].mean()
    mask = np.repeat(dyed[:, None], 3, axis=1).astype("f4")
    picture = lambda name, rows, *beyond: canvas.save(os.path.join(folder, f"cloth-{name}-{detail}.png"), rows, *beyond)  # noqa: E731
    dump.book["materials"]["Pano"] = {"rough": 0.86, "colour": picture("colour", srgb(colour), (0.3, 0.25, 0.2))}
    # Far beyond its regions it goes on as they end: from afar cloth would get a light rim, and fur a dark one.
    picture("dye", mask, (1, 1, 1), 40)
    if full:
        dump.book["materials"]["Pano"]["relief"] = picture("relief", np.concatenate(reliefs), (0.5, 0.5, 1))
    tunic, legs = form == 0, form == 1
    for name, own in (
        ("Roupa_camisa", (tunic & (middle[:, 1] > BELT[0])) | (form > 1)),
        ("Roupa_camisa_barra", tunic & (middle[:, 1] <= BELT[0])),
        ("Roupa_calca", legs & (middle[:, 1] > CUFF)),
        ("Roupa_calca_cano", legs & (middle[:, 1] <= CUFF)),
    ):
        corner, flat, whole = both_sides(points, faces, uv, own, sides)
        # The skirt is one cloth over both legs.
        seam = (0.09, 0.0) if name.startswith("Roupa_camisa") else ()
        _, joints, weights = joints_of(shares[corner], BONES, points[corner], *seam)
        write(dump, name, "Pano", points[corner], normals[corner], flat, whole, joints, weights)


if __name__ == "__main__":
    step, folder, *more = sys.argv[1:]
    os.makedirs(folder, exist_ok=True)
    {"shape": shape, "paint": paint}[step](folder, *more)
