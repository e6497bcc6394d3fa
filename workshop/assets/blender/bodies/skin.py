"""The skin of people: where its parts lie in the picture, its colours, and how it is hung on the bones."""

import os

import numpy as np

from charts import behind, from_above, half_head, round_y, sleeve
from field import gradient, smooth, surface
from figure import Canvas, both_sides, fresh_plan, cut, hollows, joints_of, linear, read_few, srgb, unwrap, write, write_fine
from person import BUILDS, EYE, EYE_SIZE, MOUTH, around, lip_edges, mouth_line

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


TORSO, LEG, NECK = round_y(0, 0, 0.14), round_y(0.096, -0.005, 0.065), round_y(0, -0.015, 0.06)
SKIN_CHARTS = {
    0: (half_head, 3.4),
    **{1: (TORSO, 0.4), 2: (behind(TORSO), 0.4), 3: (sleeve(1), 0.5), 4: (sleeve(-1), 0.5)},
    **{5: (from_above, 1.5), 6: (from_above, 1.2), 7: (LEG, 0.3), 8: (behind(LEG), 0.3), 9: (from_above, 0.35), 10: (from_above, 0.3)},
    **{11: (NECK, 1.3), 12: (behind(NECK), 1.0), 13: (from_above, 0.7)},
}


def skin_regions(points, faces, normals, bone):
    """One region for each face; most of its corners decide whose it is."""
    return regions(points[faces].mean(axis=1), normals[faces].mean(axis=1), np.median(bone[faces], axis=1).astype(int))


def regions(middle, side, owner):
    """One region for each piece of skin that lies flat by itself."""
    label = np.where((side[:, 1] > 0.55) & (middle[:, 1] > 1.4), 13, np.where(middle[:, 2] > 0, 1, 2))
    label = np.where(within(owner, ARMS), np.where(middle[:, 1] > 1.448, 3, 4), label)
    label = np.where(within(owner, HANDS), np.where(side[:, 1] > 0, 5, 6), label)
    label = np.where(within(owner, LEGS), np.where(middle[:, 2] > -0.005, 7, 8), label)
    label = np.where(within(owner, FEET), np.where(side[:, 1] > 0, 9, 10), label)
    neck = np.where(middle[:, 2] > -0.015, 11, 12)
    return np.where(within(owner, HEAD), np.where(middle[:, 1] < 1.572, neck, 0), label)


# The upper lid's edge, from the nose outward, and how thick the lashes on it look: a woman's end in a wing.
LASHES = ((-0.0135, -0.009, -0.004, 0.002, 0.007, 0.0115, 0.0185), (0.0, 0.0043, 0.0067, 0.007, 0.0059, 0.0038, 0.0062))
LASH_THICK = ((0.0002, 0.0009, 0.0013, 0.0014, 0.0012, 0.0004, 1e-6), (0.0006, 0.0014, 0.0021, 0.0026, 0.0028, 0.0026, 0.0006))


def below_lip(p):
    """The hollow below the lower lip, from its edge to the chin, 0 to 1."""
    q = (np.column_stack([np.abs(p[:, 0]), p[:, 1:]]) - (0, 1.614, 0.096)) / (0.022, 0.0125, 0.02)
    return np.exp(-(q**2).sum(axis=1))[:, None].astype("f4")


def around_mouth(p):
    """The lips and what lies close to them, 0 to 1."""
    far = np.hypot(p[:, 0] / 0.04, (p[:, 1] - MOUTH[1]) / 0.016)
    return (smooth(1.1, 0.75, far) * (p[:, 2] > 0.05))[:, None].astype("f4")


def skin_colour(p, open_, build):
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
    colour *= 1 + (dark - 1) * build.pick(0.8, 0) * beard[:, None]
    # Lips: painted a little wider than they stand out, or from afar a mouth would be pinched.
    aside = x / build.pick(1.1, 1.05)
    wide = np.clip(aside / build.mouth, 0, 1)
    up = mouth_line(wide, y)
    upper, lower = lip_edges(build, aside)
    lip = smooth(1.05, 0.65, np.abs(up) / np.where(up > 0, upper, lower)) * (z > 0.06) * (wide < 1)
    # Darker than the skin, and hardly redder; the upper one lies in its own shade.
    tone = np.array(build.pick((0.82, 0.68, 0.66), (0.8, 0.57, 0.57))) * np.where(up > 0, 0.94, 1.04)[:, None]
    colour *= 1 + (tone - 1) * lip[:, None]
    line = smooth(build.mouth * 1.08, build.mouth * 0.85, aside) * (z > 0.06)
    colour *= 1 - 0.47 * (np.exp(-((up / 0.0019) ** 2)) * line)[:, None]
    # Shade under the lower lip, in the corners of the mouth and beside the nose; light upon its ridge.
    shadow = 0.14 * spot((0, 1.612, 0.1), (0.019, 0.0052, 0.03)) + 0.07 * spot((build.mouth * 1.1, 1.6275, 0.085), 0.0055)
    shadow += 0.1 * spot((0.0135, 1.669, 0.096), (0.006, 0.012, 0.014)) - 0.07 * spot((0, 1.684, 0.11), (0.0045, 0.02, 0.02))
    # Clear planes: temples, the hollow below the cheekbone, the bone over the eye.
    shadow += 0.12 * spot((0.066, 1.7, 0.045), (0.014, 0.025, 0.03)) + 0.13 * spot((0.058, 1.642, 0.045), (0.013, 0.022, 0.03))
    shadow += 0.14 * spot((0.019, 1.7045, 0.085), (0.011, 0.0045, 0.02))
    colour *= 1 - shadow
    # From afar a dark hollow below the nose would be a second mouth, and one below the lip a tuft of beard.
    open_ = np.maximum(open_, 0.72 * (spot((0, 1.658, 0.105), (0.02, 0.009, 0.02))[:, 0] > 0.4))
    open_ = np.maximum(open_, 0.85 * below_lip(p)[:, 0])
    open_ = np.maximum(open_, 0.85 * around_mouth(p)[:, 0])
    shade = 0.5 + 0.5 * open_[:, None]
    colour *= shade ** np.array((0.8, 1.0, 1.05))
    # The eyes: white, iris and pupil, under the shade of the lid; a dark line where lashes stand.
    q = np.stack([x, y, z], 1) - np.array(EYE)
    ball = (np.linalg.norm(q, axis=1) < EYE_SIZE + 0.00025) & (z > EYE[2])
    ring = np.hypot(q[:, 0] + 0.0006, q[:, 1])
    eye = np.tile(linear("#CFC4B4"), (len(p), 1))
    iris = linear("#4e2c14") * (0.75 + 0.7 * smooth(0.002, 0.0068, ring) * (0.8 + 0.2 * np.sin(np.arctan2(q[:, 1], q[:, 0]) * 17)))[:, None]
    # Light falls through it from above, and a dark ring holds it.
    iris *= (1 + 0.9 * smooth(0.002, -0.005, q[:, 1]))[:, None]
    iris *= 1 - 0.55 * np.exp(-(((ring - 0.0076) / 0.001) ** 2))[:, None]
    eye += (iris - eye) * smooth(0.0083, 0.0077, ring)[:, None]
    eye *= 1 - 0.95 * smooth(0.004, 0.0034, ring)[:, None]
    eye *= (1 - 0.5 * smooth(0.001, 0.006, q[:, 1]))[:, None]
    glint = np.hypot(q[:, 0] - 0.0018, q[:, 1] - 0.0026)
    eye += 0.9 * smooth(0.0017, 0.0009, glint)[:, None]
    line, thick = np.interp(q[:, 0], *LASHES), np.interp(q[:, 0], LASHES[0], build.pick(*LASH_THICK), 1e-6, 1e-6)
    lash = smooth(1.2, 0.5, np.abs(q[:, 1] - line) / thick) * (z > 0.058)
    below = np.exp(-(((q[:, 1] + build.pick(0.0058, 0.0066) * np.sqrt(np.clip(1 - (q[:, 0] / 0.0155) ** 2, 0, 1))) / 0.0012) ** 2)) * (np.abs(q[:, 0]) < 0.015) * (z > 0.068)
    colour *= 1 - np.maximum(0.92 * lash, 0.45 * below)[:, None] * (~ball)[:, None]
    return np.where(ball[:, None], eye, colour), ~ball


def hair_mask(p, build):
    """Where short hair darkens the skin: red on the scalp, green on the chin."""
    x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
    # It reaches a little further than locks do, which end in a hard edge.
    turn = around(p)
    line = lambda at: np.interp(at, *build.hairline)  # noqa: E731
    # Where the line climbs, what lies beside it is near, too: all of its edge fades over the same width, and wanders.
    slope = (line(turn + 0.12) - line(turn - 0.12)) / 0.24 / 0.085
    uneven = 0.001 * np.sin(turn * 11 + y * 70) + 0.0008 * np.sin(turn * 5 - y * 190)
    scalp = smooth(-0.012, 0.013, (y - line(turn)) / np.hypot(1, slope) + uneven) * (y > 1.58)
    cheek = np.interp(x, (0, 0.012, 0.03, 0.05, 0.07), (1.65, 1.65, 1.636, 1.65, 1.69))
    chin = 0.72 * smooth(0.012, -0.026, y - cheek) * smooth(-0.012, 0.012, z) * smooth(1.56, 1.585, y)
    # Lips alone are bare.
    chin = chin * smooth(0.8, 1.1, np.hypot(x / MOUTH[0], (y - MOUTH[1] + 0.001) / 0.0085))
    return np.stack([scalp, chin, np.zeros(len(p))], axis=1).astype("f4")


def shape_skin(folder, body):
    """Writes the bare body's form, finest at head and hands."""
    heights = lines((-0.02, 1.4, 0.006), (1.4, 1.56, 0.003), (1.56, 1.83, 0.0018))
    sides = np.concatenate([[-0.0009], lines((0.0009, 0.1, 0.0018), (0.1, 0.67, 0.006), (0.67, 0.95, 0.0022))])
    write_fine(os.path.join(folder, "skin"), body, *surface(body, [sides, heights, np.arange(-0.2, 0.2, 0.0025)]))


def eyeball(sides):
    """The part of an eye that shows between the lids, a hair's breadth before the one in the skin."""
    turn = np.arange(sides) * 2 * np.pi / sides
    rings = [np.column_stack([np.cos(turn) * wide, np.sin(turn) * wide, np.full(sides, np.sqrt(1 - wide**2))]) for wide in (0.45, 0.86)]
    ball = np.concatenate([[(0, 0, 1)], *rings])
    one, two = np.arange(sides), np.roll(np.arange(sides), -1)
    inner = np.column_stack([np.zeros(sides, int), one + 1, two + 1])
    outer = [np.column_stack(row) for row in ((one + 1, one + sides + 1, two + sides + 1), (one + 1, two + sides + 1, two + 1))]
    return (ball * (EYE_SIZE + 0.0007) + EYE).astype("f4"), ball.astype("f4"), np.concatenate([inner, *outer])


def paint_eyes(dump, folder, detail, name):
    """Eyes of a material of their own: the tone of the skin does not darken them."""
    points, normals, faces = eyeball(12 if detail == "1" else 8)
    size = 64
    flat = (points[:, :2] - EYE[:2]) / (2.1 * EYE_SIZE) + 0.5
    canvas = Canvas(points, normals, faces, flat[faces], size, lambda p: np.linalg.norm(p - EYE, axis=1) - EYE_SIZE)
    colour, _ = skin_colour(canvas.place, np.ones(len(canvas.place), "f4"), BUILDS["m"])
    picture = canvas.save(os.path.join(folder, f"eyes-{detail}.png"), srgb(colour), srgb(linear("#CFC4B4")))
    dump.book["materials"]["Olhos"] = {"colour": picture, "rough": 0.35}
    corner, uv, whole = both_sides(points, faces, flat[faces], slice(None))
    shares = np.zeros((len(corner), len(BONES)), "f4")
    shares[:, BONES.index("Head")] = 1
    _, joints, weights = joints_of(shares, BONES, points[corner])
    write(dump, name, "Olhos", points[corner], normals[corner], uv, whole, joints, weights)


# Light copies: few corners cannot follow every fold. They lean as the form within so many metres does.
ROUND = 0.004
# So many metres lower lies what clothes cover.
SUNK = 0.008


def lifted(form, place):
    """Places on the surface: flat faces sink below what is round, where it is dark."""
    for _ in range(2):
        place = place - gradient(form, place, 0.002) * np.clip(form(place), -0.01, 0.01)[:, None]
    return place


def relit(fine, plain):
    """What a picture is multiplied with, so that a surface lit by its plain normals looks like a finer one by day."""
    light = np.array((0, 0.75, 0.66), "f4")
    bright = lambda normals: 0.4 + 0.6 * np.clip(normals @ light, 0, 1)  # noqa: E731
    return np.clip(bright(fine) / bright(plain), 0.7, 1.25)[:, None]


def paint_skin(dump, folder, detail, body, name="MpfbBody", under=None, size=None, apart=None, rings=(), wrist=None):
    """
    Adds a body's skin to a dump, with its pictures. `under` answers for points which clothes hide them, as bits. `apart`
    names meshes of their own, each with a rule for the corners of its triangles; edges stand at the heights of `rings`, and at the `wrist`.
    Region and clothes stand on every corner, for the cuts that armour makes.
    """
    full = detail == "1"
    size = size or (1024 if full else 512)
    points, faces = read_few(os.path.join(folder, "skin"), detail)
    for height in rings:
        points, faces = cut(points, faces, height)
    if wrist:
        points, faces = cut(points, faces, wrist, 0)
    normals = gradient(body, points, 0.0006 if full else ROUND)
    if full:
        # From afar each dot of the screen would catch another fold of the lips: their picture has those, and grows soft there.
        normals = normals + (gradient(body, points, 0.007) - normals) * around_mouth(points)
    hidden = under(points) if under else np.zeros(len(points))
    if not full:
        # Coarse skin would stand through coarse clothes.
        points = points - normals * (SUNK * (hidden > 0))[:, None]
    # Two or three corners, as light copies and townspeople have there, cannot tell the hollow below the lip: it is painted,
    # or it would be a dark blot with scratches.
    flat = (size < 1024) * below_lip(points)
    normals = normals + (np.array((0, -0.3, 0.95), "f4") - normals) * 0.85 * flat
    normals /= np.linalg.norm(normals, axis=1, keepdims=True)
    shares = body.weights(points, BONES)
    bone = shares.argmax(axis=1)
    plan = fresh_plan(folder, "skin", detail)
    uv = unwrap(points, faces, skin_regions(points, faces, normals, bone), size, SKIN_CHARTS, plan)
    canvas = Canvas(points, normals, faces, uv, size, body)
    if not full:
        canvas.place = lifted(body, canvas.place)
    # What is finer than a dot would be a row of dots: lips, above all.
    fine = gradient(body, canvas.place, 0.9 / size)
    colour, plain = skin_colour(canvas.place, hollows(body, canvas.place, fine), body.build)
    # Tones are laid over the picture's average.
    colour[plain] *= SKIN / colour[plain].mean(axis=0)
    if not full:
        colour[plain] *= 1 + (relit(fine, canvas.plain)[plain] - 1) * (1 - 0.85 * below_lip(canvas.place)[plain])
    book = {"colour": canvas.save(os.path.join(folder, f"skin-{detail}.png"), srgb(colour), srgb(SKIN)), "rough": 0.62}
    if full:
        fine = fine + (canvas.plain - fine) * (0.8 * (size < 1024)) * below_lip(canvas.place)
        book["relief"] = canvas.save(os.path.join(folder, "skin-relief.png"), canvas.relief(fine), (0.5, 0.5, 1))
        canvas.save(os.path.join(folder, "hair-mask.png"), hair_mask(canvas.place, body.build), (0, 0, 0), 24)
    dump.book["materials"]["Pele"] = book
    region = np.select([within(bone, HEAD), within(bone, HANDS), within(bone, LEGS), within(bone, FEET)], [0, 2, 3, 4], 1)
    rest, meshes = np.ones(len(faces), bool), []
    for mesh, rule in (apart or {}).items():
        own = rule(points[faces]).all(axis=1)
        meshes.append((mesh, own))
        rest &= ~own
    for mesh, own in ((name, rest), *meshes):
        corner, flat, whole = both_sides(points, faces, uv, own)
        dump.book["bones"], joints, weights = joints_of(shares[corner], BONES, points[corner])
        more = {"_CASA": region[corner].astype("f4"), "_ROUPA": hidden[corner].astype("f4")}
        write(dump, mesh, "Pele", points[corner], normals[corner], flat, whole, joints, weights, more)
