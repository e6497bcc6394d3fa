"""
Hair, beards and brows of the hero, each a form of its own over his skull. They are nearly white: the tint is the colour.
Steps are those of hero.py.
"""

import os
import sys

import numpy as np

sys.dont_write_bytecode = True
here = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [here, os.path.dirname(here)]

from dump import Dump  # noqa: E402

from charts import half_head  # noqa: E402
from field import Clay, gradient, smooth, soft_max, soft_min, surface  # noqa: E402
from figure import Canvas, both_sides, compact, hollows, joints_of, read_few, srgb, unwrap, write, write_fine  # noqa: E402
from person import LINE, MOUTH, around, person  # noqa: E402
from skin import BONES  # noqa: E402

BODY = person("m")
HEAD = ("Head", "neck_01")

def strands(p, fine=1.0):
    """Locks and strands: combed back on top, hanging at the sides."""
    top = smooth(1.735, 1.785, p[:, 1])
    x, z = np.abs(p[:, 0]), p[:, 2]
    comb = x * 190 + 0.9 * np.sin(z * 31 + 1) + 12 * z
    hang = around(p) * 17 + 1.4 * np.sin(p[:, 1] * 38) + 0.8 * np.sin(p[:, 1] * 90 + 2)
    lock = top * np.sin(comb * 0.37) + (1 - top) * np.sin(hang)
    thread = top * np.sin(comb * 3.7 + 5 * np.sin(z * 47 + x * 31)) + (1 - top) * np.sin(hang * 5.9 + 3 * np.sin(p[:, 1] * 53 + z * 40))
    thread = thread * (0.55 + 0.45 * np.sin(x * 71 + p[:, 1] * 57 + z * 63))
    return lock * 0.0032 + thread * 0.0007 * fine


def cap(p, thick, crown=0.0, line=LINE):
    """Hair that follows the skull, and ends where it grows."""
    over = p[:, 1] - np.interp(around(p), *line)
    rise = np.clip(over / 0.02, -1, 1)
    height = thick * np.where(rise > 0, np.sqrt(np.maximum(rise, 0)), 2 * rise)
    height = height + crown * smooth(1.73, 1.785, p[:, 1]) * smooth(0, 0.03, over)
    return BODY(p, ("Head",)) - height


def locks(*limbs):
    clay = Clay()
    for start, end, first, last in limbs:
        clay.limb("Head", start, end, first, last, 0.03)
    return clay


JAW = locks(((0.072, 1.74, -0.02), (0.08, 1.62, -0.012), 0.026, 0.018), ((0.05, 1.74, -0.08), (0.055, 1.6, -0.075), 0.04, 0.026), ((0, 1.74, -0.09), (0, 1.6, -0.085), 0.04, 0.026))
SHOULDER = locks(((0.074, 1.74, -0.02), (0.088, 1.51, -0.03), 0.026, 0.016), ((0.05, 1.74, -0.08), (0.062, 1.47, -0.095), 0.04, 0.022), ((0, 1.74, -0.09), (0, 1.45, -0.11), 0.042, 0.024))
TAIL = locks(((0, 1.75, -0.1), (0, 1.735, -0.135), 0.02, 0.016), ((0, 1.735, -0.135), (0, 1.62, -0.14), 0.024, 0.02), ((0, 1.62, -0.14), (0, 1.5, -0.125), 0.02, 0.006))
BRAID = locks(((0, 1.66, -0.085), (0, 1.42, -0.125), 0.022, 0.014), ((0, 1.42, -0.125), (0, 1.37, -0.125), 0.012, 0.004))


def joined(shape, thick=0.009, crown=0.004):
    return lambda p: soft_min(cap(p, thick, crown), shape(p), 0.012) - strands(p)


def braid(p):
    knots = 0.006 * np.abs(np.sin((p[:, 1] + np.abs(p[:, 0]) * 0.9) * 62))
    return soft_min(cap(p, 0.006, 0.002) - strands(p), BRAID(p) - knots + 0.003, 0.008)


def beard(p, low, wide):
    """Grows on jaw and lip, and leaves the mouth free."""
    x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
    cheek = np.interp(x, (0, 0.012, 0.03, 0.05, 0.07), (1.648, 1.648, 1.632, 1.648, 1.69))
    grows = smooth(0.004, -0.012, y - cheek) * smooth(-0.012, 0.012, z) * smooth(wide, wide * 0.8, x)
    mouth = smooth(1.0, 1.5, np.hypot(x / MOUTH[0], (y - MOUTH[1] + 0.001) / 0.0078))
    height = 0.011 * grows * mouth + low * smooth(1.615, 1.575, y) * smooth(0.02, 0.06, z) * grows - 0.003
    return BODY(p, ("Head",)) - height - strands(p) * grows


def brow(p):
    """A low ridge of hair along the bone, thick at its inner end."""
    x = np.abs(p[:, 0])
    middle = np.interp(x, (0.012, 0.022, 0.038, 0.056), (1.7105, 1.7135, 1.7165, 1.7095))
    half = np.interp(x, (0.012, 0.022, 0.04, 0.057), (0.0032, 0.0042, 0.0034, 0.0008))
    edge = np.maximum(np.abs(p[:, 1] - middle) - half, np.maximum(0.0125 - x, x - 0.057))
    return soft_max(BODY(p, ("Head",)) - 0.0022, edge.astype("f4"), 0.002)


# Each form: its field, and how far down it reaches.
FORMS = {
    "Cabelo_short": (lambda p: cap(p, 0.009, 0.01) - strands(p), 1.59),
    "Cabelo_lateral": (lambda p: cap(p, 0.006, 0.02) - strands(p), 1.59),
    "Cabelo_medio": (joined(JAW), 1.55),
    "Cabelo_rente": (lambda p: cap(p, 0.0035) - strands(p) * 0.2, 1.59),
    "Cabelo_rabo": (joined(TAIL, 0.005, 0.002), 1.47),
    "Cabelo_long": (joined(SHOULDER), 1.4),
    "Cabelo_tranca": (braid, 1.34),
    "Cabelo_afro": (lambda p: cap(p, 0.03, 0.012) - strands(p) - 0.004 * np.sin(p[:, 0] * 160) * np.sin(p[:, 1] * 150) * np.sin(p[:, 2] * 155), 1.59),
    "Barba_full": (lambda p: beard(p, 0.02, 0.09), 1.53),
    "Barba_goatee": (lambda p: beard(p, 0.014, 0.032), 1.53),
    "Sobrancelha": (brow, 1.69),
}


def shape(folder, _sex):
    h = 0.0028
    for name, (field, low) in FORMS.items():
        axes = [np.concatenate([[-h / 2], np.arange(h / 2, 0.15, h)]), np.arange(low, 1.87, h), np.arange(-0.19, 0.15, h)]
        if name == "Sobrancelha":
            axes = [np.arange(0.002, 0.07, 0.001), np.arange(1.69, 1.735, 0.001), np.arange(0.05, 0.11, 0.001)]
        write_fine(os.path.join(folder, name), field, *surface(field, axes))


def colour_of(p, open_):
    thread = strands(p, 2.5) / 0.004
    tone = 0.8 + 0.1 * thread + 0.1 * smooth(1.68, 1.82, p[:, 1])
    return np.repeat((np.clip(tone, 0.3, 1) * (0.4 + 0.6 * open_))[:, None], 3, axis=1)


def paint(folder, _sex, detail):
    full = detail == "1"
    size = 1024 if full else 512
    every, shift = [], 0
    for name, (field, _) in FORMS.items():
        points, faces = read_few(os.path.join(folder, name), detail)
        points, faces = compact(points, faces[~(BODY(points) < -0.001)[faces].all(axis=1)])
        every.append((name, field, points, faces, shift))
        shift += len(points)
    points = np.concatenate([one[2] for one in every])
    faces = np.concatenate([one[3] + one[4] for one in every])
    normals = np.concatenate([gradient(one[1], one[2], 0.002) for one in every])
    owner = np.repeat(np.arange(len(every)), [len(one[3]) for one in every])
    behind = points[faces].mean(axis=1)[:, 1] < 1.58
    charts = {i * 2: (half_head, 1) for i in range(len(every))}
    charts.update({i * 2 + 1: (lambda p: np.stack([np.abs(p[:, 0]) - p[:, 2], p[:, 1]], axis=1), 0.8) for i in range(len(every))})
    uv = unwrap(points, faces, owner * 2 + behind, size, charts)
    place = os.path.join(folder, f"dump-{detail}")
    os.makedirs(place, exist_ok=True)
    dump = Dump(place)
    pixels, colours, reliefs = [], [], []
    for i, (name, field, *_) in enumerate(every):
        own = owner == i
        canvas = Canvas(points, normals, faces[own], uv[own], size, field)
        fine = gradient(field, canvas.place, 0.0008)
        pixels.append(canvas.pixels)
        colours.append(srgb(colour_of(canvas.place, hollows(field, canvas.place, fine))))
        reliefs.append(canvas.relief(fine))
        corner, flat, whole = both_sides(points, faces, uv, own)
        shares = np.zeros((len(corner), len(BONES)), "f4")
        shares[:, BONES.index("Head")] = 1
        dump.book["bones"], joints, weights = joints_of(shares, BONES, points[corner])
        write(dump, name, "Fios", points[corner], normals[corner], flat, whole, joints, weights)
    canvas.pixels = np.concatenate(pixels)
    book = {"rough": 0.7, "colour": canvas.save(os.path.join(folder, f"hair-{detail}.png"), np.concatenate(colours), (0.8, 0.8, 0.8))}
    if full:
        book["relief"] = canvas.save(os.path.join(folder, "hair-relief.png"), np.concatenate(reliefs), (0.5, 0.5, 1))
    dump.book["materials"]["Fios"] = book
    dump.close()


if __name__ == "__main__":
    step, folder, *more = sys.argv[1:]
    os.makedirs(folder, exist_ok=True)
    {"shape": shape, "paint": paint}[step](folder, *more)
