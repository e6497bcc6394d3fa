"""
Animals. They need no Blender, only Python with numpy:

    animal.py shape FOLDER            the forms, as fine meshes; animal.ts then leaves few triangles of them
    animal.py paint FOLDER DETAIL     pictures, weights and the dump

FOLDER holds plan.json: joints and outline.
"""

import json
import os
import sys

import numpy as np

sys.dont_write_bytecode = True
here = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [here, os.path.dirname(here), os.path.join(os.path.dirname(here), "bodies")]

from dump import Dump  # noqa: E402

from beast import Beast, strands  # noqa: E402
from coat import Skin, lit, relief_of  # noqa: E402
from field import gradient, smooth, surface  # noqa: E402
from figure import Canvas, both_sides, joints_of, read_few, srgb, unwrap, write, write_fine  # noqa: E402
from layout import lay_apart, lay_out  # noqa: E402
from species import SPECIES  # noqa: E402
from tack import Tack  # noqa: E402
from wings import picture, shares_of  # noqa: E402


SIDES = ("hind", "fore", "wing", "hip_", "knee", "claw", "leg")


def made(folder, light=False):
    with open(os.path.join(folder, "plan.json")) as file:
        plan = json.load(file)
    beast = Beast(plan, light)
    sculpt, coat = SPECIES[plan["key"]]
    sculpt(beast)
    return beast, coat


def axes_of(beast, fine=0.0055):
    """Grid lines round the whole body, closer where the head is."""
    low, high = beast.box()
    eye = np.array(beast.plan["outline"]["eye"][:3]) * beast.size
    lines = []
    for axis in range(3):
        at, made = (0.0 if axis == 0 else low[axis]) - fine / 2, []
        while at < high[axis] + fine:
            made.append(at)
            near = 0.5 if abs(at - eye[axis]) < 0.1 else 1
            at += fine * near
        lines.append(np.array(made, "f4"))
    return lines


def painted(beast, coat, place, normal, names):
    """Colours and finer normals of points on the skin."""
    skin = Skin(beast, place, normal, names)
    colour, hair, *glow = coat(skin)
    wide, long, deep, tone = beast.plan["fur"]
    fur = lambda p: strands(p, skin.flow, wide, long)  # noqa: E731
    height = fur(skin.p)
    colour = colour * (1 + tone * hair * (height - 0.5))[:, None]
    fine = relief_of(skin, normal, fur, deep, 0.35 * wide)
    fine = normal + (fine - normal) * hair[:, None]
    return lit(skin, colour), fine / np.linalg.norm(fine, axis=1, keepdims=True), glow[0] if glow else None


def shape(folder):
    beast, _ = made(folder)
    write_fine(os.path.join(folder, "body"), beast, *surface(beast, axes_of(beast)))
    if "tack" in beast.plan:
        tack = Tack(beast)
        write_fine(os.path.join(folder, "tack"), tack, *surface(tack, tack.axes()))


def paint(folder, detail):
    beast, coat = made(folder, detail != "1")
    place = os.path.join(folder, f"dump-{detail}")
    os.makedirs(place, exist_ok=True)
    dump = Dump(place)
    names = sorted({shape.bone for shape in beast.flesh.shapes})
    skin(dump, folder, detail, beast, coat, names)
    for name, (sheet, drawn) in beast.sheets.items():
        thin(dump, folder, detail, beast, name, sheet, drawn, names)
    if "tack" in beast.plan:
        saddle(dump, folder, detail, Tack(beast), names)
    dump.close()


def skin(dump, folder, detail, beast, coat, names):
    full = detail == "1"
    size = beast.plan["picture"] if full else 256
    points, faces = read_few(os.path.join(folder, "body"), detail)
    normals = beast.normals(points)
    shares = beast.weights(points, names)
    if "wing_1" in names:
        # Bones and skin of a wing bend alike.
        arm = shares[:, [i for i, name in enumerate(names) if name.startswith("wing")]].sum(axis=1, keepdims=True)
        shares = shares + (shares_of(points / beast.size, beast, names) - shares) * smooth(0.3, 0.7, arm)
    if "hips" in beast.joints:
        laid = lay_out(beast, points, faces, normals, shares, names)
    else:
        laid = lay_apart(faces, normals, beast.stuffs["leg"](points) < 0.004 if "leg" in beast.stuffs else None)
    uv = unwrap(points, faces, laid[0], size, laid[1])
    canvas = Canvas(points, normals, faces, uv, size, beast)
    # Few triangles cut the corners of horns and paws: what is painted lies on the true skin.
    for _ in range(3):
        off = beast(canvas.place)
        canvas.place = canvas.place - gradient(beast, canvas.place) * np.clip(off, -0.02, 0.02)[:, None]
    colour, fine, glow = painted(beast, coat, canvas.place, beast.normals(canvas.place), names)
    colour, relief = srgb(colour), canvas.relief(fine)
    if beast.teeth:
        # Those of one tone wear a corner of the picture that nobody else does.
        corners = {}
        for tone in dict.fromkeys(tooth[-1] for tooth in beast.teeth):
            corner, corners[tone] = free_corner(canvas)
            canvas.pixels = np.concatenate([canvas.pixels, corner])
            own = lambda rows, one: np.concatenate([rows, np.tile(one, (len(corner), 1))])  # noqa: B023, E731
            colour, relief, glow = own(colour, tone[0]), own(relief, LEVEL), None if glow is None else own(glow, tone[1])
        points, normals, faces, uv, shares = with_teeth(beast, points, normals, faces, uv, shares, names, corners)
    book = {"colour": canvas.save(os.path.join(folder, f"colour-{detail}.png"), colour, (0.3, 0.25, 0.2)), "rough": beast.plan["rough"]}
    if full:
        book["relief"] = canvas.save(os.path.join(folder, "relief.png"), relief, LEVEL)
    if glow is not None:
        book["glow"] = canvas.save(os.path.join(folder, f"glow-{detail}.png"), srgb(glow), (0, 0, 0))
    dump.book["materials"]["Pelo"] = book
    add(dump, beast, beast.plan["file"], "Pelo", points, normals, faces, uv, shares, names)


LEVEL = (0.5, 0.5, 1)


def free_corner(canvas, edge=10):
    """Dots of a small square that is not painted yet, and its middle in the picture."""
    taken = np.zeros(canvas.size**2, bool)
    taken[canvas.pixels] = True
    many = canvas.size // edge
    squares = taken.reshape(canvas.size, canvas.size)[: many * edge, : many * edge]
    busy = squares.reshape(many, edge, many, edge).any(axis=(1, 3))
    # From afar, colours run into their neighbours: an ivory corner beside a black leg makes a white patch on it.
    ring = np.pad(busy, 1)
    beside = np.any([ring[i : i + many, j : j + many] for i in range(3) for j in range(3)], axis=0)
    row, column = np.argwhere(~(busy if beside.all() else beside))[-1] * edge
    x, y = np.meshgrid(np.arange(column, column + edge), np.arange(row, row + edge))
    middle = ((column + edge / 2) / canvas.size, 1 - (row + edge / 2) / canvas.size)
    return (y * canvas.size + x).ravel(), middle


def with_teeth(beast, points, normals, faces, uv, shares, names, corners):
    """Adds each tooth as a cone, with more sides where it is wide."""
    every = [[points], [normals], [faces], [uv], [shares]]
    count = len(points)
    for bone, root, tip, r, tone in beast.teeth:
        way = (tip - root) / np.linalg.norm(tip - root)
        side = np.cross(way, (0, 0, 1))
        side /= np.linalg.norm(side)
        many = 6 if r > 0.8 * np.linalg.norm(tip - root) else 4
        around = [np.cos(a) * side + np.sin(a) * np.cross(way, side) for a in np.arange(many) / many * 2 * np.pi]
        # A spine goes with the back below it.
        hold = np.repeat(beast.weights((root * beast.size)[None], names), many + 1, axis=0)
        if bone:
            hold = np.tile(np.array(names) == bone, (many + 1, 1)).astype("f4")
        cone = np.array([[i, (i + 1) % many, many] for i in range(many)])
        parts = (np.array([*(root + r * out for out in around), tip]) * beast.size, [*around, way], cone + count, np.tile(corners[tone], (many, 3, 1)), hold)
        for rows, part in zip(every, parts):
            rows.append(np.asarray(part))
        count += many + 1
    return [np.concatenate(rows) for rows in every]


# How thin surfaces look.
THIN = {"asas": ("Asas", {"rough": 0.8}), "barda": ("Barda", {"rough": 0.38, "metal": 0.7})}


def thin(dump, folder, detail, beast, name, sheet, drawn, names):
    points, normals, uv, faces = sheet.whole()
    colour = picture(os.path.join(folder, f"{name}-{detail}.png"), 256 if detail == "1" else 128, drawn)
    material, look = THIN[name]
    dump.book["materials"][material] = {"colour": colour, **look}
    place = points * beast.size
    shares = shares_of(points, beast, names) if name == "asas" else beast.weights(place, names)
    add(dump, beast, f"{beast.plan['file']}_{name}", material, place, normals, faces, uv, shares, names)


def saddle(dump, folder, detail, tack, names):
    size = 512 if detail == "1" else 128
    points, faces = read_few(os.path.join(folder, "tack"), detail)
    normals = gradient(tack, points)
    label, charts = lay_apart(faces, normals)
    uv = unwrap(points, faces, label, size, charts)
    canvas = Canvas(points, normals, faces, uv, size, tack)
    colour = tack.colour(canvas.place, gradient(tack, canvas.place))
    drawn = canvas.save(os.path.join(folder, f"tack-{detail}.png"), srgb(colour), (0.25, 0.17, 0.1))
    dump.book["materials"]["Couro"] = {"colour": drawn, "rough": 0.66}
    name = f"{tack.beast.plan['file']}_sela_arreio"
    add(dump, tack.beast, name, "Couro", points, normals, faces, uv, tack.weights(points, names), names)


def add(dump, beast, name, material, points, normals, faces, uv, shares, names):
    corner, flat, whole = both_sides(points, faces, uv, slice(None))
    bones, joints, weights = joints_of(shares[corner], names, points[corner], 0.04, -1, SIDES)
    dump.book["bones"] = bones
    write(dump, name, material, points[corner] * (beast.plan["grown"] / beast.size), normals[corner], flat, whole, joints, weights)


if __name__ == "__main__":
    step, folder, *more = sys.argv[1:]
    {"shape": shape, "paint": paint}[step](folder, *more)
