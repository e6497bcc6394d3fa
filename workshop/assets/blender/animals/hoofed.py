"""Horses, deer, llamas, buffaloes, boars, cows and sheep."""

import numpy as np

from barding import barding, steel
from beast import noise
from coat import mix
from field import smooth
from figure import linear
from quad import bones, brush, crest, ear, eye, fore_leg, hind_leg, hoof, horns, muscle, shag, spot, trunk


# Depth, height; half length, half height; how high it stands, and its turn.
HORSE_MUSCLES = (
    ((0.4, 1.06), (0.11, 0.2), 0.026, -25),
    ((0.3, 0.95), (0.15, 0.12), 0.03, 20),
    ((0.62, 1.0), (0.1, 0.15), 0.022, -10),
    ((-0.62, 1.1), (0.2, 0.15), 0.03, 10),
    ((-0.7, 0.96), (0.12, 0.22), 0.028, -12),
    ((-0.48, 0.95), (0.12, 0.18), 0.028, 15),
    ((0.12, 0.98), (0.06, 0.16), -0.012, -12),
    ((-0.32, 1.04), (0.08, 0.15), -0.026, 15),
)


def horse(b):
    horse_body(b)
    mane(b)
    tail(b)


def war_horse(b):
    """Under its plates the mane is cut short."""
    horse_body(b)
    edge, out, _ = crest(b, 0.3, 1.9)
    b.made_of("hair").line([spot(z + 0.012 * oz, y + 0.012 * oy) for (z, y), (oz, oy) in zip(edge, out)], [0.03] * len(edge), 0.01).made_of(None)
    tail(b)
    b.sheets["barda"] = (barding(b), steel)


def horse_body(b, ears="ear"):
    trunk(b)
    for row in HORSE_MUSCLES:
        muscle(b, *row)
    hind_leg(b, 0.13, 0.1, 0.055, 0.04, k=0.04)
    fore_leg(b, 0.105, 0.088, 0.05, 0.038, k=0.04)
    for pair in ("hind", "fore"):
        hoof(b, pair, 0.041)
    bones(b, 0.3, (0.2, 0.11), 0.1)
    # Cheek, the bone of the face, the soft end of the nose.
    b.ball((0.05, 1.59, 1.12), (0.05, 0.085, 0.085), 0.03)
    b.limb((0.045, 1.69, 1.22), (0.03, 1.53, 1.345), 0.03, 0.022, 0.03)
    b.ball((0.03, 1.41, 1.42), (0.035, 0.05, 0.045), 0.03)
    b.ball((0.0, 1.335, 1.4), (0.035, 0.03, 0.035), 0.02)
    eye(b)
    b.limb((0.05, 1.447, 1.44), (0.058, 1.42, 1.43), 0.013, 0.008, 0.012, cut=True)
    b.line([(0.075, 1.388, 1.33), (0.066, 1.374, 1.37), (0.045, 1.368, 1.42), (0.0, 1.366, 1.46)], [0.005] * 4, 0.006, cut=True)
    b.made_of(ears)
    ear(b, (0.056, 1.855, 1.045), (0.035, 0.175, 0.0), 0.05, thick=0.62)
    b.made_of(None)


def mane(b, long=0.23, thick=0.034):
    """It parts on the crest and falls to both sides in locks."""
    b.made_of("hair")
    edge, out, half = crest(b, 0.05, 1.9)
    way = np.linspace(0, len(edge) - 1, 13)
    at = lambda rows, t: np.array([np.interp(t, range(len(rows)), column) for column in np.atleast_2d(rows.T)])  # noqa: E731
    ridge = []
    for i, t in enumerate(way):
        (z, y), (oz, oy), (wide,) = at(edge, t), at(out, t), at(half, t)
        lift = 0.025
        ridge.append(spot(z + oz * lift, y + oy * lift))
        fall = long * (0.82 + 0.3 * (i % 2) + 0.12 * (i % 3)) * (0.75 if i in (0, 12) else 1)
        side = wide * 0.86
        b.line(
            [
                spot(z + oz * lift, y + oy * lift, 0.012),
                spot(z - oz * 0.05, y - oy * 0.05, side * 0.9),
                spot(z - oz * 0.55 * fall - 0.015, y - 0.62 * fall, side + 0.028),
                spot(z - oz * 0.7 * fall - 0.05, y - fall, side + 0.02),
            ],
            [thick * 0.9, thick, thick * 0.85, 0.008],
            0.012,
        )
    b.line(ridge, [0.026] * len(ridge), 0.02)
    top = b.plan["outline"]["ear"]
    b.line([(0.0, top[1] + 0.01, top[2] - 0.02), (0.012, top[1] - 0.02, top[2] + 0.08), (0.02, top[1] - 0.15, top[2] + 0.2)], [0.035, 0.036, 0.008], 0.012)


def tail(b, r=0.07):
    b.made_of("hair")
    a, m, e, end = (b.at(name) for name in ("tail_1", "tail_2", "tail_3", "tail_end"))
    b.line([a + spot(0.06, 0.0), a, (a + m) / 2 + spot(-0.03, 0.02), m, e, end], [0.045, 0.045, 0.062, r, 0.95 * r, 0.012], 0.03)
    for x, back, low in ((0.035, 0.03, 0.06), (0.045, -0.025, -0.02)):
        b.line([m + spot(back, 0, 0.5 * x), e + spot(back, 0, x), end + spot(back, low, 0.4 * x)], [0.04, 0.045, 0.008], 0.01)
    b.made_of(None)


def horse_coat(s):
    """Bay: black below, in the mane and at the nose; lighter on the belly, with dapples on the quarters."""
    x, y, z = s.p.T
    hair, horn = s.stuff("hair"), s.stuff("hoof")
    colour = np.tile(linear("#8a5430"), (len(s.p), 1))
    colour *= 0.86 + 0.3 * noise(s.p / 0.22 + 3)[:, None]
    spots = noise(s.p / 0.055 + 40)
    colour *= 1 + 0.28 * (smooth(0.5, 0.75, spots) * smooth(0.05, -0.35, z) * smooth(0.6, 0.9, y))[:, None]
    colour = mix(colour, linear("#a8774a"), 0.5 * smooth(-0.2, -0.9, s.normal[:, 1]) * (y > 0.55))
    black = linear("#1c1411")
    leg = s.share("hind_2", "hind_3", "hind_4", "fore_2", "fore_3", "fore_4")
    colour = mix(colour, black, 0.94 * smooth(0.62, 0.42, y) * smooth(0.3, 0.7, leg))
    colour = mix(colour, linear("#2a1c18"), smooth(1.33, 1.43, z) * 0.9)
    colour = mix(colour, linear("#20120b") * (0.6 + 1.3 * s.fur(0.012, 0.3))[:, None], hair)
    # Ears stand out of the mane, and end dark.
    ears = s.stuff("ear")
    colour = mix(colour, mix(np.tile(linear("#8a5430"), (len(s.p), 1)), black, 0.85 * smooth(1.95, 2.02, y)), ears)
    colour = mix(colour, linear("#2a211b"), horn)
    return s.eye(colour, "#2a1a10"), (0.35 + 0.65 * hair * (1 - ears)) * (1 - horn)


def nightmare(b):
    """A horse whose mane and tail burn."""
    horse_body(b, "fire")
    b.made_of("fire")
    edge, out, _ = crest(b, 0.05, 2)
    edge, out = edge[:-4], out[:-4]
    for i, t in enumerate(np.linspace(0.1, len(edge) - 1.05, 19)):
        j, k = int(t), t % 1
        (z, y), (oz, oy) = edge[j] + (edge[j + 1] - edge[j]) * k, out[j] + (out[j + 1] - out[j]) * k
        tall = 0.2 + 0.09 * (i % 2) + 0.07 * (i % 3)
        side = (0.0, 0.045, 0.022)[i % 3]
        foot = spot(z - 0.04 * oz, y - 0.04 * oy, side)
        # Tongues lean back as if it ran, and curl at their tips.
        b.line(
            [
                foot,
                foot + spot(0.45 * tall * oz - 0.05, 0.4 * tall * oy, 0.3 * side),
                foot + spot(0.55 * tall * oz - 0.17, 0.75 * tall * oy, 0.6 * side),
                foot + spot(0.5 * tall * oz - 0.22, 1.1 * tall * oy, 0.2 * side),
            ],
            [0.05, 0.045, 0.024, 0.003],
            0.025,
        )
    a, m, e, end = (b.at(name) for name in ("tail_1", "tail_2", "tail_3", "tail_end"))
    b.line([a + spot(0.06, 0.0), a, m, e, end + spot(-0.16, 0.05)], [0.05, 0.055, 0.085, 0.08, 0.006], 0.03)
    b.line([m, e + spot(-0.12, 0.12, 0.02), e + spot(-0.28, 0.16, 0.0)], [0.07, 0.045, 0.004], 0.03)
    b.line([m + spot(0, 0.1), m + spot(-0.13, 0.08, 0.02), m + spot(-0.25, 0.17, 0.0)], [0.06, 0.04, 0.004], 0.03)
    for pair in ("hind", "fore"):
        ball = b.at(f"{pair}_4")
        for back, tall, x in ((-0.05, 0.17, 0.01), (0.0, 0.12, 0.045), (-0.045, 0.1, -0.035)):
            foot = ball + spot(0.4 * back, -0.06, x)
            b.line([foot, foot + spot(back, 0.5 * tall, 0.4 * x), foot + spot(2.2 * back, tall, 0.3 * x)], [0.032, 0.024, 0.003], 0.02)
    b.made_of(None)


def from_skin(places, fire):
    """How far each place that burns lies from the nearest one that does not."""
    far = np.zeros(len(places), "f4")
    burning = np.flatnonzero(fire)
    if not len(burning):
        return far
    low, high = places[burning].min(axis=0) - 0.05, places[burning].max(axis=0) + 0.05
    skin = places[~fire & ((places > low) & (places < high)).all(axis=1)]
    skin = skin[:: max(1, len(skin) // 3000)]
    for some in np.array_split(burning, len(burning) // 4000 + 1):
        far[some] = np.sqrt(((places[some, None] - skin[None]) ** 2).sum(axis=2).min(axis=1))
    return far


def nightmare_coat(s):
    """Coal, with embers below the skin; flames are pale at their roots and red at their tips."""
    x, y, z = s.p.T
    fire, horn = s.stuff("fire", 0.002), s.stuff("hoof")
    colour = np.tile(linear("#1d1719"), (len(s.p), 1)) * (0.7 + 0.6 * noise(s.p / 0.16))[:, None]
    colour = mix(colour, linear("#3a2c30"), 0.5 * smooth(0.3, 1, s.normal[:, 1]))
    cracks = smooth(0.03, 0.008, np.abs(noise(s.p / 0.09 + 31) - 0.5)) * smooth(0.5, 0.7, noise(s.p / 0.26 + 8))
    cracks = cracks * smooth(1.2, 0.85, y) * (1 - fire)
    # Flames cool from where they leave the body: a white heart, an orange body, dark red tips. They have no colour of their
    # own under their glow, or daylight would make one orange of all.
    lick = from_skin(s.p, fire > 0.5) / 0.26 + 0.3 * (noise(s.p / 0.05) - 0.5)
    flame = mix(np.tile(linear("#fff0c0"), (len(s.p), 1)), linear("#ff9420"), smooth(0.06, 0.3, lick))
    flame = mix(flame, linear("#d8380a"), smooth(0.38, 0.68, lick))
    flame = mix(flame, linear("#5c0d06"), smooth(0.7, 1.05, lick))
    glow = flame * fire[:, None] * 0.8 + np.outer(cracks, linear("#ff4a10") * 0.7) + np.outer(horn * smooth(0.09, 0.0, y), linear("#ff5a14") * 0.6)
    colour = mix(colour, flame * 0.12, fire)
    colour = mix(colour, linear("#0e0b0b"), horn)
    colour = s.eye(colour, "#ff7a20")
    eyes = np.linalg.norm(s.p - np.array(s.beast.plan["outline"]["eye"][:3]), axis=1)
    return colour, 0.4 * (1 - fire) * (1 - horn), glow + smooth(0.024, 0.016, eyes)[:, None] * linear("#ff5a14") * 0.9


def buffalo(b):
    trunk(b)
    for row in (
        ((0.4, 1.0), (0.16, 0.32), 0.04, -10),
        ((-0.58, 0.98), (0.2, 0.24), 0.035, 8),
        ((-0.32, 0.92), (0.08, 0.2), -0.03, 8),
        ((0.13, 0.9), (0.06, 0.26), -0.02, -5),
        ((0.72, 0.95), (0.05, 0.25), -0.025, -8),
    ):
        muscle(b, *row, k=0.07)
    hind_leg(b, 0.15, 0.11, 0.064, 0.05, k=0.05)
    fore_leg(b, 0.13, 0.1, 0.062, 0.05, k=0.05)
    for pair in ("hind", "fore"):
        hoof(b, pair, 0.054, 0.85)
    bones(b, 0.36, (0.3, 0.2), 0.15)
    b.ball((0.1, 0.8, 1.16), (0.08, 0.12, 0.1), 0.04)
    b.ball((0.0, 0.62, 1.36), (0.1, 0.06, 0.05), 0.03)
    b.limb((0.055, 0.665, 1.4), (0.075, 0.65, 1.375), 0.02, 0.014, 0.014, cut=True)
    b.line([(0.12, 0.57, 1.26), (0.1, 0.562, 1.32), (0.0, 0.565, 1.41)], [0.008] * 3, 0.01, cut=True)
    eye(b, 0.021, 1.4, 0.8)
    ear(b, (0.185, 1.09, 1.02), (0.19, -0.045, -0.02), 0.05)
    horns(
        b,
        [(0.05, 1.2, 1.07), (0.2, 1.21, 1.06), (0.38, 1.16, 1.05), (0.52, 1.19, 1.08), (0.56, 1.33, 1.12), (0.5, 1.45, 1.14)],
        [0.085, 0.09, 0.068, 0.05, 0.032, 0.006],
    )
    tufted_tail(b, 0.028)
    front = lambda p: smooth(-0.05, 0.3, p[:, 2]) * smooth(0.2, 0.45, p[:, 1]) * smooth(1.16, 1.05, p[:, 2]) * smooth(0.52, 0.46, p[:, 0])  # noqa: E731
    b.tuft(shag(0.085, 0.06, 0.34, (0, -0.85, -0.53), front))
    beard = lambda p: smooth(0.6, 0.8, p[:, 2]) * smooth(0.72, 0.6, p[:, 1]) * smooth(1.25, 1.1, p[:, 2]) * smooth(0.4, 0.48, p[:, 1])  # noqa: E731
    b.tuft(shag(0.1, 0.05, 0.4, (0, -1, 0), beard))


def tufted_tail(b, r):
    joints = [b.at(name) for name in sorted(name for name in b.joints if name.startswith("tail"))]
    bare = joints[:-1]
    b.line([joints[0] + spot(3 * r, 0), *bare], np.linspace(1.5 * r, 0.8 * r, len(bare) + 1), r)
    middle = (joints[-2] + joints[-1]) / 2
    b.made_of("hair").line([joints[-2] + spot(0, 2 * r), middle, joints[-1]], [0.9 * r, 1.9 * r, 0.2 * r], r).made_of(None)


def buffalo_coat(s):
    """A dark, shaggy front; the sheared loins are brown."""
    x, y, z = s.p.T
    up = s.normal[:, 1]
    locks = s.locks(0.063)
    colour = np.tile(linear("#64462f"), (len(s.p), 1)) * (0.75 + 0.45 * locks)[:, None]
    colour = mix(colour, linear("#2c1d15") * (0.7 + 0.7 * locks)[:, None], 0.9 * smooth(-0.1, 0.22, z + 0.12 * (locks - 0.5)))
    colour = mix(colour, linear("#7d5836"), 0.5 * smooth(0.35, 0.95, up) * smooth(0.95, 0.7, z) * locks)
    colour = mix(colour, linear("#1d1410"), 0.85 * smooth(0.6, 0.35, y) * (1 - s.share("head")))
    colour = mix(colour, linear("#171110"), s.share("head") * smooth(1.25, 1.33, z))
    horn, keratin, hair = s.stuff("hoof"), s.stuff("keratin", 0.002), s.stuff("hair")
    colour = mix(colour, linear("#17100c"), hair)
    rings = 0.75 + 0.35 * noise(np.column_stack([x * 40, y * 6, z * 6]))
    tip = smooth(0.3, 0.56, x)
    colour = mix(colour, (linear("#8f7c62") * (1 - tip)[:, None] + linear("#2b231d") * tip[:, None]) * rings[:, None], keratin)
    colour = mix(colour, linear("#1a1410"), horn)
    return s.eye(colour, "#2c1a10"), (1 - horn) * (1 - keratin)


def llama(b):
    trunk(b, 2.3)
    hind_leg(b, 0.1, 0.075, 0.045, 0.036, k=0.04)
    fore_leg(b, 0.095, 0.07, 0.042, 0.036, k=0.04)
    for pair in ("hind", "fore"):
        hoof(b, pair, 0.035, 0.8)
    bones(b, 0.25, (0.14, 0.09), 0.075)
    b.ball((0.03, 1.665, 0.765), (0.027, 0.028, 0.035), 0.015)
    b.limb((0.01, 1.672, 0.802), (0.022, 1.68, 0.79), 0.006, 0.005, 0.005, cut=True)
    b.line([(0.05, 1.645, 0.72), (0.036, 1.64, 0.765), (0.0, 1.645, 0.81)], [0.0045] * 3, 0.005, cut=True)
    eye(b, 0.0175, 1.35, 0.4)
    ear(b, (0.042, 1.795, 0.53), (0.045, 0.175, 0.0), 0.032)
    brush(b, (0.05, 0.055, 0.06, 0.03))
    b.ball((0.0, 1.83, 0.56), (0.055, 0.05, 0.06), 0.03)
    wool = lambda p: smooth(0.42, 0.56, p[:, 1]) * smooth(0.62, 0.52, p[:, 2]) * smooth(1.86, 1.8, p[:, 1])  # noqa: E731
    b.tuft(shag(0.05, 0.04, 0.17, (0, -0.93, -0.36), wool))


def llama_coat(s):
    """Cream wool, brown face and legs."""
    x, y, z = s.p.T
    locks = s.locks(0.049)
    colour = np.tile(linear("#d2c4a6"), (len(s.p), 1)) * (0.76 + 0.36 * locks)[:, None]
    colour = mix(colour, linear("#8a6a48"), 0.5 * smooth(0.55, 0.85, noise(s.p / 0.34 + 2)) * smooth(0.7, 0.9, y))
    colour = mix(colour, linear("#6a4e38"), 0.85 * smooth(0.55, 0.35, y))
    head = s.share("head")
    colour = mix(colour, linear("#6d513c"), 0.8 * head * smooth(0.6, 0.72, z))
    colour = mix(colour, linear("#3a2a22"), head * smooth(0.745, 0.79, z))
    colour = mix(colour, linear("#7a5f48"), smooth(1.84, 1.87, y))
    horn = s.stuff("hoof")
    colour = mix(colour, linear("#241b16"), horn)
    return s.eye(colour, "#2a1a10"), (1 - horn) * (1 - 0.7 * head * smooth(0.6, 0.7, z))


def deer(b):
    trunk(b)
    for row in (
        ((0.28, 0.98), (0.075, 0.16), 0.018, -20),
        ((-0.42, 0.98), (0.14, 0.16), 0.022, 10),
        ((-0.2, 0.93), (0.06, 0.11), -0.018, 10),
        ((0.12, 0.92), (0.035, 0.14), -0.01, -10),
    ):
        muscle(b, *row, k=0.04)
    hind_leg(b, 0.09, 0.056, 0.03, 0.022, k=0.035)
    fore_leg(b, 0.075, 0.046, 0.026, 0.021, k=0.035)
    for pair in ("hind", "fore"):
        hoof(b, pair, 0.022)
    bones(b, 0.16, (0.1, 0.065), 0.065)
    b.ball((0.03, 1.41, 0.84), (0.03, 0.05, 0.05), 0.02)
    b.made_of("nose").ball((0.0, 1.345, 0.99), (0.02, 0.016, 0.014), 0.006).made_of(None)
    b.line([(0.045, 1.335, 0.9), (0.03, 1.32, 0.95), (0.0, 1.32, 0.995)], [0.004] * 3, 0.005, cut=True)
    eye(b, 0.0185, 1.35, 0.35)
    ear(b, (0.058, 1.53, 0.715), (0.13, 0.115, -0.035), 0.045)
    brush(b, (0.03, 0.034, 0.036, 0.03, 0.006))
    x, y, z = 0.035, 1.56, 0.75
    at = lambda out, up, fore: np.array([x + out, y + up, z + fore])  # noqa: E731
    beam = [at(0, -0.02, 0), at(0.05, 0.12, -0.09), at(0.16, 0.25, -0.14), at(0.235, 0.4, -0.06), at(0.2, 0.54, 0.07)]
    horns(b, beam, [0.023, 0.021, 0.018, 0.014, 0.004])
    for start, middle, end in (
        (at(0.015, 0.04, -0.02), at(0.025, 0.09, 0.06), at(0.03, 0.17, 0.13)),
        (at(0.08, 0.16, -0.115), at(0.11, 0.21, -0.02), at(0.12, 0.31, 0.04)),
        (at(0.2, 0.32, -0.11), at(0.29, 0.38, -0.15), at(0.35, 0.48, -0.14)),
        (at(0.23, 0.42, -0.04), at(0.29, 0.5, -0.04), at(0.3, 0.6, 0.0)),
    ):
        horns(b, [start, middle, end], [0.016, 0.012, 0.003])
    neck = lambda p: smooth(0.36, 0.46, p[:, 2]) * smooth(1.42, 1.25, p[:, 1]) * smooth(0.78, 0.9, p[:, 1])  # noqa: E731
    b.tuft(shag(0.035, 0.03, 0.17, (0, -0.93, -0.36), neck))


def deer_coat(s):
    """Red-brown, with a darker back and throat, and a pale rump."""
    x, y, z = s.p.T
    up = s.normal[:, 1]
    colour = np.tile(linear("#8c5c34"), (len(s.p), 1)) * (0.84 + 0.32 * noise(s.p / 0.1 + 5))[:, None]
    colour = mix(colour, linear("#4a2c1a"), 0.8 * smooth(0.07, 0.02, x) * smooth(0.3, 0.8, up) * (1 - s.share("head")))
    colour = mix(colour, linear("#c9ac84"), 0.8 * smooth(-0.2, -0.8, up) * smooth(0.6, 0.8, y))
    rump = smooth(0.15, 0.1, np.hypot(y - 1.0, 0.8 * x)) * smooth(-0.53, -0.57, z)
    colour = mix(colour, linear("#e0cfae"), 0.95 * rump)
    # The last spots of youth.
    dots = smooth(0.74, 0.8, noise(s.p / 0.045 + 61)) * smooth(0.3, 0.7, up) * smooth(0.9, 1.0, y) * smooth(0.3, 0.2, z)
    colour = mix(colour, linear("#d6bd94"), 0.7 * dots)
    colour = mix(colour, linear("#5a3a24"), 0.6 * smooth(0.4, 0.5, z) * smooth(1.4, 1.1, y) * smooth(0.75, 0.9, y))
    colour = mix(colour, linear("#4a3222"), 0.7 * smooth(0.45, 0.2, y))
    head = s.share("head")
    colour = mix(colour, linear("#3a2619"), 0.75 * head * smooth(0.88, 0.95, z))
    colour = mix(colour, linear("#d9c6a4"), head * smooth(1.34, 1.325, y) * smooth(0.88, 0.9, z))
    nose, horn, keratin = s.stuff("nose", 0.001), s.stuff("hoof"), s.stuff("keratin", 0.002)
    colour = mix(colour, linear("#100c0b"), nose)
    colour = mix(colour, linear("#1c1511"), horn)
    antler = mix(np.tile(linear("#6a4e34"), (len(s.p), 1)), linear("#d8c8a4"), smooth(1.72, 2.1, y))
    colour = mix(colour, antler * (0.8 + 0.4 * noise(s.p / 0.012))[:, None], keratin)
    return s.eye(colour, "#1d120c"), (1 - horn) * (1 - keratin) * (1 - nose)


def boar(b):
    trunk(b)
    for row in (
        ((0.3, 0.6), (0.12, 0.2), 0.03, -15),
        ((-0.42, 0.56), (0.15, 0.16), 0.028, 8),
        ((-0.15, 0.5), (0.08, 0.14), -0.015, 0),
        ((0.52, 0.6), (0.03, 0.18), -0.018, -12),
    ):
        muscle(b, *row, k=0.05)
    hind_leg(b, 0.1, 0.064, 0.037, 0.03, k=0.04)
    fore_leg(b, 0.09, 0.06, 0.037, 0.03, k=0.04)
    for pair in ("hind", "fore"):
        hoof(b, pair, 0.03, 0.9)
    bones(b, 0.26, (0.2, 0.15), 0.11)
    b.made_of("nose").ball((0.0, 0.452, 1.045), (0.058, 0.05, 0.018), 0.01).made_of(None)
    b.ball((0.021, 0.455, 1.066), (0.01, 0.014, 0.012), 0.004, cut=True)
    b.line([(0.115, 0.47, 0.84), (0.088, 0.45, 0.92), (0.05, 0.425, 1.01)], [0.008] * 3, 0.008, cut=True)
    b.ball((0.1, 0.6, 0.82), (0.04, 0.05, 0.06), 0.03)
    eye(b, 0.0155, 1.4, 0.9)
    ear(b, (0.1, 0.83, 0.665), (0.055, 0.125, 0.02), 0.05)
    b.made_of("tooth")
    b.line([(0.062, 0.43, 0.9), (0.115, 0.45, 0.955), (0.135, 0.53, 0.985), (0.115, 0.625, 0.96)], [0.027, 0.025, 0.019, 0.005], 0.01)
    b.line([(0.07, 0.46, 0.88), (0.105, 0.49, 0.9), (0.12, 0.54, 0.905)], [0.018, 0.015, 0.004], 0.008)
    b.made_of("bristle")
    edge, out, _ = crest(b, 0, 1.8)
    rows = [i for i in range(len(edge)) if edge[i][0] > -0.5]
    for i, t in enumerate(np.linspace(rows[0], rows[-1], 13)):
        j, k = min(int(t), len(edge) - 2), t - min(int(t), len(edge) - 2)
        (z, y), (oz, oy) = edge[j] + (edge[j + 1] - edge[j]) * k, out[j] + (out[j + 1] - out[j]) * k
        tall = (0.1 + 0.05 * np.sin(np.pi * i / 12)) * (1 if i % 2 else 0.75)
        b.limb(spot(z, y - 0.02, 0.006), spot(z + 0.4 * oz * tall - 0.09, y + tall * oy, 0.006 + 0.012 * (i % 2)), 0.042, 0.008, 0.012)
    b.made_of(None)
    tufted_tail(b, 0.016)
    coat = lambda p: smooth(0.22, 0.4, p[:, 1]) * smooth(0.76, 0.62, p[:, 2])  # noqa: E731
    b.tuft(shag(0.04, 0.03, 0.2, (0, -0.45, -0.89), coat))


def boar_coat(s):
    """Grizzled, with a black crest and a pale bridge over the snout."""
    x, y, z = s.p.T
    up = s.normal[:, 1]
    locks = s.locks(0.035)
    colour = np.tile(linear("#5a4a3f"), (len(s.p), 1)) * (0.74 + 0.5 * locks)[:, None]
    colour = mix(colour, linear("#8a7460"), 0.5 * smooth(0.45, 0.8, locks) * smooth(0.6, -0.1, up))
    colour = mix(colour, linear("#221b18"), 0.85 * smooth(0.12, 0.04, x) * smooth(0.2, 0.7, up) * smooth(0.8, 0.7, z))
    colour = mix(colour, linear("#1c1614"), 0.85 * smooth(0.36, 0.22, y) * smooth(0.75, 0.65, z))
    head = s.share("head")
    colour = mix(colour, linear("#8d7867"), 0.5 * head * smooth(0.8, 0.9, z) * smooth(0.2, 0.7, up))
    colour = mix(colour, linear("#4a3833"), head * smooth(0.94, 1.0, z))
    nose, horn, teeth = s.stuff("nose", 0.001), s.stuff("hoof"), s.stuff("tooth", 0.001)
    colour = mix(colour, linear("#171212"), s.stuff("bristle", 0.002))
    colour = mix(colour, linear("#6a4c46"), nose)
    colour = mix(colour, linear("#171110"), horn)
    colour = mix(colour, linear("#e8dec6"), teeth)
    return s.eye(colour, "#a8501c"), (1 - nose) * (1 - horn) * (1 - teeth)


def cow(b):
    trunk(b, 2.4)
    for row in (
        ((0.38, 0.85), (0.12, 0.24), 0.028, -12),
        ((-0.6, 0.9), (0.18, 0.2), 0.025, 8),
        ((-0.38, 0.92), (0.08, 0.14), -0.028, 8),
        ((0.16, 0.8), (0.05, 0.24), -0.016, -5),
        ((-0.45, 1.1), (0.05, 0.04), 0.02, 0),
    ):
        muscle(b, *row, k=0.055)
    hind_leg(b, 0.135, 0.095, 0.055, 0.042, k=0.045)
    fore_leg(b, 0.115, 0.08, 0.052, 0.042, k=0.045)
    for pair in ("hind", "fore"):
        hoof(b, pair, 0.046, 0.9)
    bones(b, 0.33, (0.2, 0.13), 0.11)
    b.made_of("nose").ball((0.0, 0.79, 1.36), (0.07, 0.05, 0.035), 0.02).made_of(None)
    b.limb((0.035, 0.815, 1.385), (0.05, 0.805, 1.37), 0.012, 0.009, 0.008, cut=True)
    b.line([(0.08, 0.765, 1.25), (0.065, 0.757, 1.31), (0.0, 0.755, 1.38)], [0.006] * 3, 0.007, cut=True)
    b.ball((0.06, 0.95, 1.13), (0.055, 0.09, 0.08), 0.03)
    eye(b, 0.021, 1.35, 0.4)
    ear(b, (0.11, 1.125, 1.0), (0.17, 0.0, -0.02), 0.05)
    horns(b, [(0.03, 1.23, 1.02), (0.15, 1.27, 1.04), (0.235, 1.33, 1.07), (0.235, 1.44, 1.12)], [0.038, 0.034, 0.024, 0.004])
    b.ball((0.0, 1.225, 1.03), (0.07, 0.045, 0.05), 0.03)
    b.made_of("udder").ball((0.06, 0.46, -0.4), (0.12, 0.1, 0.16), 0.04)
    for z in (-0.46, -0.33):
        b.limb((0.075, 0.4, z), (0.08, 0.33, z), 0.02, 0.012, 0.015)
    b.made_of(None)
    tufted_tail(b, 0.026)


def cow_coat(s):
    """Large dark patches on cream."""
    x, y, z = s.p.T
    colour = np.tile(linear("#cfc2ad"), (len(s.p), 1)) * (0.9 + 0.18 * noise(s.p / 0.1))[:, None]
    q = np.column_stack([x * 1.2, y, z]) / 0.43 + 12.3
    patch = smooth(0.53, 0.57, noise(q) + 0.12 * (noise(s.p / 0.05) - 0.5)) * smooth(0.42, 0.55, y)
    head = s.share("head")
    patch = np.maximum(patch * (1 - head), head * smooth(0.035, 0.055, x + 0.02 * noise(s.p / 0.03)) * smooth(1.3, 1.22, z))
    colour = mix(colour, linear("#40281d") * (0.8 + 0.4 * noise(s.p / 0.08))[:, None], patch)
    colour = mix(colour, linear("#c0897a"), 0.75 * head * smooth(1.27, 1.33, z))
    nose, horn, keratin, hair, udder = s.stuff("nose", 0.001), s.stuff("hoof"), s.stuff("keratin", 0.002), s.stuff("hair"), s.stuff("udder")
    colour = mix(colour, linear("#a8766c"), nose)
    colour = mix(colour, linear("#cf9c8c"), udder)
    colour = mix(colour, linear("#e0d2b8"), 0.7 * hair)
    colour = mix(colour, linear("#2c221c"), horn)
    ivory = mix(np.tile(linear("#d9c9a6"), (len(s.p), 1)), linear("#3a2e26"), smooth(1.33, 1.43, y))
    colour = mix(colour, ivory, keratin)
    return s.eye(colour, "#20130c"), (1 - nose) * (1 - horn) * (1 - keratin) * (1 - udder)


def sheep(b):
    trunk(b, 2.4)
    hind_leg(b, 0.07, 0.05, 0.028, 0.023, k=0.03)
    fore_leg(b, 0.06, 0.042, 0.027, 0.023, k=0.03)
    for pair in ("hind", "fore"):
        hoof(b, pair, 0.024, 0.9)
    bones(b, 0.24, (0.14, 0.09), 0.065)
    b.made_of("face").ball((0.0, 0.79, 0.585), (0.06, 0.08, 0.075), 0.03)
    b.ball((0.0, 0.7, 0.672), (0.042, 0.04, 0.05), 0.03)
    eye(b, 0.0145, 1.3, 0.5)
    ear(b, (0.066, 0.82, 0.505), (0.125, -0.03, 0.0), 0.034)
    b.made_of(None)
    b.line([(0.03, 0.668, 0.64), (0.024, 0.662, 0.68), (0.0, 0.664, 0.705)], [0.0035] * 3, 0.004, cut=True)
    b.ball((0.0, 0.9, 0.5), (0.075, 0.05, 0.08), 0.03)
    brush(b, (0.05, 0.055, 0.05, 0.03))

    def wool(p):
        """Curls: round heads with dark gaps."""
        where = smooth(0.22, 0.3, p[:, 1]) * smooth(0.56, 0.5, p[:, 2] - 0.3 * (p[:, 1] - 0.85))
        return where * (0.034 * noise(p / 0.055 + 3) ** 0.6 + 0.006 * noise(p / 0.02) - 0.012)

    b.tuft(wool)


def sheep_coat(s):
    """Cream wool, black face and legs."""
    x, y, z = s.p.T
    curl = noise(s.p / 0.06 + 3)
    colour = np.tile(linear("#bdb094"), (len(s.p), 1)) * (0.62 + 0.55 * curl)[:, None]
    face = np.maximum(s.stuff("face", 0.003), s.share("head") * smooth(0.53, 0.57, z))
    dark = np.maximum(face, smooth(0.33, 0.27, y + 0.05 * (curl - 0.5)))
    colour = mix(colour, linear("#2b2522") * (0.8 + 0.4 * noise(s.p / 0.03))[:, None], dark)
    colour = mix(colour, linear("#151110"), s.stuff("hoof"))
    return s.eye(colour, "#b08a3a", 0.0), 1 - 0.6 * dark


SPECIES = {
    **{"horse": (horse, horse_coat), "nightmare": (nightmare, nightmare_coat), "warhorse": (war_horse, horse_coat)},
    **{"buffalo": (buffalo, buffalo_coat), "llama": (llama, llama_coat), "deer": (deer, deer_coat)},
    **{"boar": (boar, boar_coat), "vaca": (cow, cow_coat), "ovelha": (sheep, sheep_coat)},
}
