"""Saddle, cloth, girth and bridle, laid over the back of any animal."""

import numpy as np

from beast import Beast, noise
from coat import mix
from field import smooth, soft_max
from figure import hollows, linear
from quad import skin_at

# The seat's edge above the back, from the cantle to the pommel: metres behind and before its middle, and up.
SEAT = (
    (-0.27, 0.0, 0.1),
    (-0.25, 0.1, 0.16),
    (-0.215, 0.15, 0.175),
    (-0.16, 0.105, 0.18),
    (-0.08, 0.062, 0.175),
    (0.03, 0.05, 0.16),
    (0.12, 0.075, 0.14),
    (0.17, 0.14, 0.11),
    (0.2, 0.165, 0.085),
    (0.235, 0.12, 0.07),
    (0.25, 0.0, 0.04),
)


class Tack:
    """What an animal with a master wears. Answers distances as the clay does."""

    def __init__(self, beast):
        self.beast, self.size = beast, beast.size
        look = beast.plan["tack"]
        self.look = look
        self.at, self.wide = look["at"], look["wide"]
        gear = self.gear = Beast(beast.plan)
        # Straps run below the wings.
        self.trunk = beast.without("wing")
        heights = np.arange(0, 2.6, 0.004, dtype="f4")

        def back(z, x=0.0):
            there = self.trunk(np.column_stack([np.full_like(heights, x), heights, np.full_like(heights, z)]) * self.size) < 0
            return heights[np.flatnonzero(there)[-1]]

        self.back = back
        w = self.wide
        over = 1.6 * look.get("over", 0)
        self.low = look["low"]
        seat = [(self.at + z * w, back(self.at + z * w) + up * w + over, self.at + z * w, back(self.at + z * w) - 0.1, half * w) for z, up, half in SEAT]
        gear.made_of("seat").loft(seat, 0.012, 2.6)
        # Stirrups hang where the rider's feet are.
        out = self.side(back(self.at) - 0.25 * w)
        top, foot = (out + 0.02, back(self.at) - 0.2 * w, self.at + 0.06), (out + 0.045, back(self.at) - 0.62 * w, self.at + 0.09)
        gear.made_of("strap").limb(top, foot, 0.013, 0.013, 0.006, (2, 1.7))
        ring = [np.array(foot) + (0.055 * np.sin(a), 0.058 * np.cos(a) - 0.058, 0.0) for a in np.linspace(0, 2 * np.pi, 9)]
        gear.made_of("iron").line(ring, [0.0095] * 9, 0.004, (2, 2.2))
        for points in look.get("reins", ()):
            gear.made_of("strap").line(points, [0.0085] * len(points), 0.004)
        for at in look.get("rings", ()):
            gear.made_of("iron").ball(at, (0.009, 0.024, 0.024), 0.004)

    def side(self, y):
        return skin_at(self.beast, self.at, y)

    def bands(self, p, d):
        """Cloth, flap and straps lie on the skin; `d` is how far from it each point is. Metres."""
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2] - self.at
        w = self.wide
        lie = lambda high, thick: np.abs(d - high) - thick  # noqa: E731
        round_ = lambda *sides: self.corner(sides, 0.05)  # noqa: E731
        cloth = soft_max(lie(0.008, 0.009), round_(np.abs(z + 0.03) - 0.34 * w, self.low + 0.1 * (z + 0.03) ** 2 - y), 0.008)
        flap = soft_max(lie(0.024, 0.011), round_(np.abs(z - 0.03 - 0.12 * (self.back(self.at) - y)) - 0.15 * w, self.low + 0.05 - y), 0.01)
        girth = soft_max(lie(0.01, 0.011), np.maximum(np.abs(z - 0.12 * w) - 0.042, self.look.get("girth", 0) - y), 0.008)
        rows = {"cloth": cloth, "flap": flap, "girth": girth}
        for i, (middle, way, half, limit) in enumerate(self.look.get("bands", ())):
            q = p - np.array(middle, "f4")
            way = np.array(way, "f4") / np.linalg.norm(way)
            band = soft_max(lie(0.007, 0.0075), np.abs(q @ way) - half, 0.004)
            rows[f"band{i}"] = soft_max(band, np.linalg.norm(q, axis=1) - limit, 0.004)
        return rows

    def corner(self, sides, r):
        """Inside all of these, with round corners."""
        rows = [np.maximum(side + r, 0) for side in sides]
        return np.sqrt(sum(row * row for row in rows)) + np.minimum(np.max(sides, axis=0) + r, 0) - r

    def rows(self, place):
        p = place / self.size
        return self.bands(p, self.trunk(place) / self.size - self.look.get("over", 0))

    def __call__(self, place):
        lying = np.min(list(self.rows(place).values()), axis=0) * self.size
        return np.minimum(self.gear.clay(place), lying).astype("f4")

    def weights(self, place, names):
        """The tree of the saddle is stiff; everything else goes with the skin below."""
        shares = self.beast.weights(place, names)
        stiff = np.zeros(len(names), "f4")
        stiff[names.index("spine")] = 1
        seat = smooth(0.03, 0.005, self.gear.stuffs["seat"](place))[:, None]
        z = place[:, 2] / self.size - self.at
        seat = np.maximum(seat, smooth(0.42, 0.3, np.abs(z))[:, None] * 0.75)
        return shares + (stiff - shares) * seat

    def colour(self, place, normal):
        p = place / self.size
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2] - self.at
        rows = self.rows(place)
        names = list(rows)
        which = np.argmin([np.abs(rows[name]) for name in names], axis=0)
        grain = noise(p / 0.03)[:, None] * 0.35 + 0.82
        colour = np.tile(linear("#6a4226"), (len(p), 1)) * grain
        strap = linear("#3c2617") * grain
        w = self.wide
        dye = linear(self.look["dye"]) * (0.85 + 0.3 * noise(p / 0.012))[:, None]
        edge = np.maximum(np.abs(z + 0.03) - 0.34 * w, self.low + 0.1 * (z + 0.03) ** 2 - y)
        gold = linear("#c29a52") * (0.75 + 0.5 * (np.sin((z + y) * 320) > 0))[:, None]
        dye = np.where((np.abs(edge + 0.038) < 0.013)[:, None], gold, dye)
        cloth = which == names.index("cloth")
        colour = np.where(cloth[:, None], dye, colour)
        rim = np.maximum(np.abs(z - 0.03 - 0.12 * (self.back(self.at) - y)) - 0.15 * w, self.low + 0.05 - y)
        flap = which == names.index("flap")
        colour = np.where((flap & (np.abs(rim + 0.016) < 0.004))[:, None], linear("#a9845a"), colour)
        colour = np.where((~cloth & ~flap)[:, None], strap, colour)
        near = lambda name, d=0.004: smooth(d + 0.003, d - 0.002, self.gear.stuffs[name](place)) if name in self.gear.stuffs else np.zeros(len(p))  # noqa: E731
        seat = near("seat")
        leather = linear("#7a4c2a") * grain * (0.8 + 0.5 * smooth(0.5, 1, normal[:, 1]))[:, None]
        colour = mix(colour, leather, seat)
        colour = mix(colour, strap, near("strap"))
        colour = mix(colour, linear("#a8a59c"), near("iron"))
        open_ = hollows(lambda q: np.minimum(self(q), self.beast.clay(q)), place, normal)
        return colour * ((0.45 + 0.55 * open_) * (0.85 + 0.2 * normal[:, 1]))[:, None]

    def axes(self, fine=0.0042):
        low, high = self.beast.box()
        return [np.arange(low[i] if i else -fine / 2, high[i] + fine, fine, dtype="f4") for i in range(3)]
