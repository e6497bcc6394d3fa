"""Wolves, bears, panthers: paws, and jaws that open."""

import numpy as np

from beast import noise
from coat import mix
from field import smooth
from figure import linear
from quad import bones, brush, ear, eye, fangs, fore_leg, hind_leg, jaws, muscle, paw, shag, spot, trunk

WOLF_MUSCLES = (
    ((0.26, 0.62), (0.07, 0.14), 0.018, -20),
    ((-0.42, 0.6), (0.12, 0.12), 0.018, 15),
    ((-0.2, 0.56), (0.06, 0.1), -0.016, 10),
)


def wolf(b):
    trunk(b)
    for row in WOLF_MUSCLES:
        muscle(b, *row, k=0.035)
    hind_leg(b, 0.075, 0.054, 0.03, 0.024, k=0.03)
    fore_leg(b, 0.066, 0.05, 0.032, 0.027, k=0.03)
    for pair in ("hind", "fore"):
        paw(b, pair, 0.037, 0.012)
    jaws(b)
    bones(b, 0.15, (0.12, 0.09), 0.06)
    # Cheeks with long hair, the stop before the brow, the dry nose.
    b.ball((0.075, 0.765, 0.7), (0.045, 0.065, 0.05), 0.03)
    b.line([(0.085, 0.78, 0.73), (0.125, 0.735, 0.68), (0.135, 0.69, 0.62)], [0.03, 0.026, 0.004], 0.02)
    b.line([(0.07, 0.73, 0.73), (0.1, 0.68, 0.68), (0.1, 0.64, 0.63)], [0.028, 0.022, 0.004], 0.02)
    b.ball((0.018, 0.812, 0.905), (0.017, 0.018, 0.05), 0.015)
    b.made_of("nose").ball((0.0, 0.798, 0.957), (0.025, 0.02, 0.02), 0.006).made_of(None)
    b.ball((0.014, 0.794, 0.977), (0.007, 0.006, 0.006), 0.003, cut=True)
    fangs(b, 0.034, 0.75, 0.915, 0.035)
    eye(b, 0.0175, 1.3, 0.42)
    b.made_of("ear")
    ear(b, (0.062, 0.885, 0.67), (0.032, 0.135, -0.015), 0.05, thick=0.5)
    b.made_of(None)
    brush(b, (0.036, 0.042, 0.064, 0.066, 0.045, 0.006))
    ruff = lambda p: smooth(0.05, 0.3, p[:, 2]) * smooth(0.7, 0.6, p[:, 2]) * smooth(0.36, 0.5, p[:, 1]) * smooth(0.93, 0.88, p[:, 1] + 0.7 * np.maximum(p[:, 2] - 0.56, 0))  # noqa: E731
    b.tuft(shag(0.07, 0.042, 0.22, (0, -0.55, -0.83), ruff))
    tail = lambda p: smooth(-0.56, -0.62, p[:, 2])  # noqa: E731
    b.tuft(shag(0.04, 0.028, 0.2, (0, -0.8, -0.6), tail))
    rest = lambda p: smooth(0.4, 0.55, p[:, 1]) * smooth(0.1, -0.05, p[:, 2]) * smooth(-0.62, -0.55, p[:, 2])  # noqa: E731
    b.tuft(shag(0.018, 0.03, 0.2, (0, -0.25, -0.97), rest))
    b.calm = 0.7


def wolf_coat(s, back="#37353a", flank="#8a857f", pale="#beb5a5", iris="#ffc42c"):
    """A dark saddle over grey flanks; cheeks, throat and legs are pale, the tail ends black."""
    x, y, z = s.p.T
    up = s.normal[:, 1]
    locks = s.locks(0.035)
    colour = np.tile(linear(flank), (len(s.p), 1)) * (0.78 + 0.42 * locks)[:, None]
    head = s.share("head", "jaw")
    body = 1 - np.clip(head + s.share("fore_2", "fore_3", "fore_4", "hind_2", "hind_3", "hind_4"), 0, 1)
    high = smooth(0.05, 0.75, up + 0.5 * (locks - 0.5))
    colour = mix(colour, linear(back), 0.92 * high * body)
    colour = mix(colour, linear(pale), 0.75 * smooth(0.0, -0.6, up) * body)
    colour = mix(colour, linear(pale) * 0.86, 0.6 * smooth(0.42, 0.22, y) * smooth(-0.64, -0.6, z))
    colour = mix(colour, linear(back) * 1.5, 0.9 * head * smooth(0.2, 0.8, up))
    # A pale mask below the eyes, and dark lines that run down from them to the nose.
    cheek = head * smooth(0.82, 0.78, y + 0.3 * np.maximum(z - 0.78, 0)) * smooth(0.5, 0.2, up)
    colour = mix(colour, linear(pale) * 1.12, 0.9 * cheek)
    ridge = head * smooth(0.76, 0.8, z) * smooth(0.032, 0.016, x) * smooth(0.2, 0.5, up)
    colour = mix(colour, linear(back), 0.75 * ridge)
    colour = mix(colour, linear("#1d1a1a"), smooth(0.48, 0.4, y) * smooth(-0.62, -0.68, z))
    ears = smooth(0.905, 0.93, y)
    inner = smooth(0.1, 0.4, s.normal[:, 2]) * smooth(0.5, 0.3, s.open)
    colour = mix(colour, mix(np.tile(linear(flank) * 0.8, (len(s.p), 1)), linear(back), smooth(0.97, 1.01, y)), 0.9 * ears)
    colour = mix(colour, linear("#8d7566"), ears * inner)
    # Paws and snout are dark: a white one is told from the snow by them.
    dark = np.maximum(smooth(0.15, 0.07, y), head * smooth(0.84, 0.93, z) * smooth(-0.2, 0.3, up))
    colour = mix(colour, linear("#1a1718"), 0.88 * dark)
    nose = s.stuff("nose", 0.001)
    colour = mix(colour, linear("#0d0b0b"), nose)
    lips = smooth(0.5, 0.25, s.open) * head * smooth(0.74, 0.78, z) * smooth(0.77, 0.755, y)
    colour = mix(colour, linear("#191011"), lips)
    return s.eye(s.mouth(colour), iris, 0.3, 0.7, 0.95), (1 - nose) * (1 - 0.8 * ears)


def ash_coat(s):
    """Charred, with embers where the fur is thin."""
    colour, hair = wolf_coat(s, "#14110f", "#3a312d", "#5a3a2c", "#ff8a20")
    y = s.p[:, 1]
    cracks = smooth(0.05, 0.012, np.abs(noise(s.p / 0.06 + 31) - 0.5)) * smooth(0.45, 0.65, noise(s.p / 0.18 + 3)) * (1 - 0.8 * s.share("head"))
    ember = cracks * smooth(0.3, -0.5, s.normal[:, 1]) + 0.9 * smooth(0.14, 0.02, y) * cracks
    eyes = np.linalg.norm(s.p - np.array(s.beast.plan["outline"]["eye"][:3]), axis=1)
    ember = np.clip(ember * hair, 0, 1)[:, None]
    glow = ember * linear("#ff5a14") * (0.5 + 0.9 * noise(s.p / 0.03))[:, None]
    glow = glow + smooth(0.017, 0.012, eyes)[:, None] * colour * 0.8
    return colour + ember * linear("#c2451a"), hair, glow


def bear(b):
    trunk(b)
    for row in (
        ((0.4, 0.85), (0.16, 0.3), 0.04, -12),
        ((-0.5, 0.75), (0.22, 0.26), 0.035, 10),
        ((-0.12, 0.72), (0.1, 0.2), -0.022, 0),
        ((0.68, 0.8), (0.05, 0.24), -0.02, -15),
    ):
        muscle(b, *row, k=0.07)
    hind_leg(b, 0.17, 0.125, 0.085, 0.08, k=0.07)
    fore_leg(b, 0.16, 0.13, 0.095, 0.085, k=0.07)
    for pair in ("hind", "fore"):
        paw(b, pair, 0.088, 0.055)
    jaws(b)
    bones(b, 0.34, (0.26, 0.19), 0.13)
    b.ball((0.0, 1.16, 0.36), (0.24, 0.14, 0.24), 0.1)
    b.ball((0.15, 0.84, 0.93), (0.09, 0.11, 0.1), 0.05)
    b.ball((0.04, 0.86, 1.13), (0.04, 0.035, 0.09), 0.03)
    b.made_of("nose").ball((0.0, 0.826, 1.253), (0.05, 0.036, 0.034), 0.01).made_of(None)
    b.ball((0.026, 0.818, 1.288), (0.014, 0.011, 0.012), 0.006, cut=True)
    fangs(b, 0.065, 0.735, 1.19, 0.05)
    eye(b, 0.0215, 1.45, 0.5)
    ear(b, (0.15, 1.0, 0.89), (0.045, 0.1, -0.01), 0.062, 0.5)
    coat = lambda p: smooth(0.12, 0.35, p[:, 1]) * smooth(1.0, 0.8, p[:, 2])  # noqa: E731
    b.tuft(shag(0.055, 0.06, 0.3, (0, -0.62, -0.78), coat))


def bear_coat(s):
    """Dark legs and back, straw on the hump. Face and paws are the darkest: a white one is told from the snow by them."""
    x, y, z = s.p.T
    up = s.normal[:, 1]
    locks = s.locks(0.056)
    colour = np.tile(linear("#6e4428"), (len(s.p), 1)) * (0.72 + 0.5 * locks)[:, None]
    colour = mix(colour, linear("#3a2317"), 0.85 * smooth(0.62, 0.3, y))
    colour = mix(colour, linear("#a87c48"), 0.55 * smooth(0.2, 0.9, up) * smooth(-0.25, 0.2, z) * smooth(0.8, 0.62, z) * locks)
    colour = mix(colour, linear("#3d2618"), 0.55 * smooth(0.22, 0.05, x) * smooth(0.3, 0.8, up) * smooth(0.1, -0.1, z))
    head = s.share("head", "jaw")
    colour = mix(colour, linear("#a58258"), 0.7 * head * smooth(0.94, 1.0, z) * smooth(1.08, 1.02, z))
    colour = mix(colour, linear("#1f130c"), 0.92 * np.maximum(head * smooth(1.0, 1.08, z), smooth(0.17, 0.08, y)))
    colour = mix(colour, linear("#2c1b12"), 0.7 * head * smooth(0.05, 0.02, np.hypot(x - 0.105, y - 0.91)) * smooth(0.95, 1.0, z))
    nose, claws = s.stuff("nose", 0.001), s.stuff("claw", 0.001)
    colour = mix(colour, linear("#0e0b0a"), nose)
    lips = smooth(0.5, 0.25, s.open) * head * smooth(1.02, 1.06, z) * smooth(0.76, 0.74, y)
    colour = mix(colour, linear("#1b1010"), lips)
    colour = mix(colour, linear("#241c16"), claws)
    return s.eye(s.mouth(colour), "#5a3216", 0.0, 0.45), (1 - nose) * (1 - claws)


def panther(b):
    trunk(b)
    for row in (
        ((0.3, 0.6), (0.08, 0.15), 0.022, -20),
        ((-0.46, 0.62), (0.13, 0.13), 0.022, 12),
        ((-0.2, 0.56), (0.07, 0.1), -0.018, 10),
        ((0.12, 0.58), (0.04, 0.12), -0.01, -10),
    ):
        muscle(b, *row, k=0.035)
    hind_leg(b, 0.085, 0.062, 0.036, 0.03, k=0.03)
    fore_leg(b, 0.075, 0.06, 0.04, 0.035, k=0.03)
    for pair in ("hind", "fore"):
        paw(b, pair, 0.045, 0.01)
    jaws(b)
    bones(b, 0.15, (0.12, 0.1), 0.07)
    b.ball((0.038, 0.72, 0.86), (0.038, 0.034, 0.036), 0.014)
    b.ball((0.085, 0.74, 0.74), (0.05, 0.055, 0.05), 0.03)
    b.ball((0.0, 0.775, 0.83), (0.024, 0.02, 0.05), 0.02)
    b.made_of("nose").ball((0.0, 0.748, 0.89), (0.021, 0.013, 0.012), 0.005).made_of(None)
    fangs(b, 0.04, 0.69, 0.862, 0.045)
    eye(b, 0.0185, 1.4, 0.7)
    ear(b, (0.085, 0.835, 0.7), (0.035, 0.062, -0.01), 0.042, 0.5)
    brush(b, (0.036, 0.032, 0.029, 0.027, 0.028, 0.03, 0.02))


def panther_coat(s):
    """Black, with rosettes that only the light finds."""
    x, y, z = s.p.T
    up = s.normal[:, 1]
    colour = np.tile(linear("#2c2a30"), (len(s.p), 1)) * (0.8 + 0.4 * noise(s.p / 0.12))[:, None]
    ring = np.abs(noise(s.p / 0.045 + 11) - 0.56)
    colour *= 1 - 0.55 * (smooth(0.09, 0.03, ring) * (1 - s.share("head", "jaw")))[:, None]
    colour = mix(colour, linear("#4b4750"), 0.5 * smooth(0.5, 1.0, up))
    head = s.share("head", "jaw")
    colour = mix(colour, linear("#55505a"), 0.55 * head * smooth(0.83, 0.87, z))
    nose = s.stuff("nose", 0.001)
    colour = mix(colour, linear("#3d2a2c"), nose)
    lips = smooth(0.5, 0.25, s.open) * head * smooth(0.76, 0.8, z) * smooth(0.71, 0.69, y)
    colour = mix(colour, linear("#140c0d"), lips)
    return s.eye(s.mouth(colour), "#ffd83a", 0.45), (1 - nose)


SPECIES = {
    **{"wolf": (wolf, wolf_coat), "lobo_cinzas": (wolf, ash_coat)},
    **{"bear": (bear, bear_coat), "panther": (panther, panther_coat)},
}
