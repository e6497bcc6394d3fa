"""What weapons are made of. A stuff answers colour, roughness, metal, height in metres and glow for the dots of a part."""

import numpy as np

from armour import noise
from field import smooth
from figure import linear


def grain(s, size, stretch):
    """Noise that is drawn out along a part."""
    return noise(np.stack([s.u, s.v / stretch, 0 * s.u + 3], 1), size)


def contact(s, reach=0.012):
    """Dark where a part sits in the next."""
    return 0.55 + 0.45 * smooth(0, reach, s.end)


def metal(tone, rough=0.3, hammered=0.0, brushed=0.05, stained=0.14):
    base = linear(tone)

    def stuff(s):
        stain = 0.6 * noise(s.p, 0.05) + 0.4 * noise(s.p + 2, 0.018)
        dents = noise(s.p, 0.014)
        line = grain(s, 0.0035, 12)
        mark = smooth(0.62, 0.9, noise(s.p * (5, 1, 4), 0.009))
        light = s.light * contact(s) * (1 + stained * stain + brushed * line + 0.1 * hammered * dents - 0.18 * mark)
        # Hollows are brown; ground edges are steel, whatever the rest is.
        bright = np.clip(s.light - 1, 0, 1)
        ground = smooth(0.1, 0.3, bright + 0.06 * noise(s.p, 0.02))[:, None]
        colour = base * np.clip(light, 0.02, 1.3)[:, None] ** np.array((0.94, 1.0, 1.05))
        colour = colour * (1 - ground) + ground * linear("#d9dee3") * (1 + 0.1 * line + 0.08 * stain)[:, None]
        return {
            "colour": colour,
            "rough": rough + 0.1 * stain + 0.05 * line + 0.12 * mark - 0.3 * (rough - 0.2) * ground[:, 0] + 0.2 * np.clip(1 - s.light, 0, 1),
            # Pure mirrors would be as dark as what lies round them.
            "metal": 0.68,
            "height": 0.0011 * hammered * dents + 0.00012 * line,
        }

    return stuff


def wood(tone, bark=0.0):
    """Planed along its grain, darker where hands and weather were."""
    base = linear(tone)

    def stuff(s):
        wander = s.u + 0.01 * noise(s.p, 0.12)
        q = np.stack([wander, s.v / 14, 0 * s.u], 1)
        line, fine = noise(q, 0.007), noise(q + 4, 0.0026)
        worn = smooth(0.1, 0.6, noise(s.p + 6, 0.17))
        light = s.light * contact(s, 0.02) * (1 + 0.26 * line + 0.16 * fine + 0.2 * worn)
        colour = base * np.clip(light, 0.05, 2)[:, None] ** np.array((0.9, 1.05, 1.2))
        knot = noise(s.p * (1, 0.5, 1), 0.03)
        return {"colour": colour, "rough": 0.72 - 0.14 * worn + 0.06 * line, "metal": 0.0, "height": 0.0005 * line + 0.0003 * fine + 0.002 * bark * knot}

    return stuff


def wrap(tone, pitch=0.02, turns=1, soft=False):
    """A strap wound round a grip, its edges dark."""
    base = linear(tone)

    def stuff(s):
        way = np.mod(s.v / pitch + turns * s.u / s.wide, 1)
        strap = np.clip(1 - np.abs(way * 2 - 1) ** 4, 0, 1)
        hide = noise(s.p, 0.004)
        rub = smooth(0.75, 1.0, 1 - np.abs(way * 2 - 1))
        light = s.light * contact(s, 0.008) * (0.28 + 0.72 * strap) * (1 + 0.12 * hide + 0.14 * noise(s.p, 0.03) + 0.3 * rub)
        return {"colour": base * light[:, None] ** np.array((0.92, 1.0, 1.08)), "rough": (0.9 if soft else 0.66) - 0.1 * rub, "metal": 0.0, "height": 0.0016 * strap + 0.0002 * hide}

    return stuff


def gem(cool, hot):
    """Light that wells up from within."""
    one, two = linear(cool), linear(hot)

    def stuff(s):
        heart = np.clip(0.22 + 0.4 * noise(s.p, 0.03) + 0.3 * noise(s.p, 0.011), 0, 1)[:, None]
        colour = one * (1 - heart) + two * heart
        return {"colour": colour * 0.6, "rough": np.full(len(s.u), 0.12), "metal": 0.0, "glow": colour * (0.3 + 0.35 * heart)}

    return stuff


STEEL = metal("#c3c9d0", 0.27)
BLADE = metal("#ccd2d9", 0.22, brushed=0.09, stained=0.1)
IRON = metal("#74777d", 0.42, hammered=1.0)
DARK_IRON = metal("#45464d", 0.4, hammered=1.0)
BRASS = metal("#c99b45", 0.3, hammered=0.3)
COPPER = metal("#b07542", 0.34, hammered=0.8)
WOOD, PALE_WOOD, DARK_WOOD, ROOT = wood("#7a5233"), wood("#a87c4e"), wood("#4a2f1e"), wood("#6b4a30", 1.0)
GRIP, BLACK_GRIP, RED_CLOTH, CORD = wrap("#5a3823"), wrap("#2c2a30", 0.013, 1), wrap("#8c2a1e", 0.03, 0, True), wrap("#cfc4a6", 0.006, 1, True)
