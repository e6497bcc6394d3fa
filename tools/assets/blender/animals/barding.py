"""Plates of a war horse, laid over its body: brow, neck, breast and quarters."""

import numpy as np

from beast import noise
from field import smooth, soft_max
from figure import hollows, linear
from layout import Path


class Barding:
    """Answers distances as the clay does. Each row of plates slips under the one before it."""

    def __init__(self, beast):
        self.beast, self.size = beast, beast.size
        at = beast.at
        self.neck = Path([at("neck_1") + (0, -0.06, -0.12), at("neck_2"), at("head") + (0, 0.02, 0.02)])
        x, y, z, _ = beast.plan["outline"]["eye"]
        self.eye = np.array((x, y, z), "f4")

    def rows(self, place):
        """Distances from each part, in metres, and how far along its plates a point lies, 0 to 1."""
        p = place / self.size
        p = np.column_stack([np.abs(p[:, 0]), p[:, 1:]])
        x, y, z = p.T
        d = self.beast.clay(place) / self.size
        parts = {}

        def lay(name, along, inside, high=0.02):
            step = along - np.floor(along)
            parts[name] = soft_max(np.abs(d - high - 0.016 * step) - 0.008, inside, 0.006), step

        low = 0.94 + 0.35 * np.maximum(z + 0.5, 0) + 0.05 * np.cos((z + 0.6) * 9)
        lay("quarters", (z + 0.9) / 0.18, np.maximum(z + 0.34, low - y))
        # The breast plate rises toward the saddle.
        low = 0.84 + 0.3 * np.maximum(0.62 - z, 0)
        top = 1.22 - 0.5 * np.maximum(z - 0.62, 0)
        lay("breast", (1.3 - y) / 0.15, np.max([0.34 - z + 0.25 * (y - 1), low - y, y - top], axis=0), 0.022)
        along, off = self.neck.near(p)
        up = off @ np.array((0, 0.62, -0.78), "f4")
        lay("neck", 9 - along / 0.13, np.max([-0.02 - up, 0.1 - along, along - 0.66], axis=0))
        # The brow plate leaves the eyes free.
        face = (z - 1.06) * 0.55 + (y - 1.86) * 0.83 + 0.62 * x
        hole = 0.046 - np.linalg.norm((p - self.eye) * (1, 1, 0.85), axis=1)
        lay("brow", np.full(len(p), 0.2), np.max([-0.13 - face, hole, 1.04 - z, z - 1.39, y - 1.85], axis=0), 0.012)
        return parts

    def __call__(self, place):
        return (np.min([part for part, _ in self.rows(place).values()], axis=0) * self.size).astype("f4")

    def weights(self, place, names):
        return self.beast.weights(place, names)

    def colour(self, place, normal):
        parts = self.rows(place)
        which = np.argmin([np.abs(part) for part, _ in parts.values()], axis=0)
        step = np.choose(which, [step for _, step in parts.values()])
        p = place / self.size
        steel = np.tile(linear("#868b92"), (len(p), 1)) * (0.8 + 0.35 * noise(p / 0.05) * noise(p / 0.012))[:, None]
        # Each plate is dark where it slips under the next, and bright at its rolled edge.
        steel *= (0.38 + 0.62 * smooth(0.0, 0.35, step))[:, None]
        steel = np.where((step > 0.86)[:, None], linear("#b58f45"), steel)
        rivets = smooth(0.35, 0.2, np.hypot((step - 0.62) * 4, np.sin(p[:, 1] * 70 + p[:, 2] * 20)))
        steel *= 1 - 0.3 * rivets[:, None]
        open_ = hollows(self, place, normal)
        return steel * (0.5 + 0.5 * open_)[:, None]

    def axes(self, fine=0.0042):
        low, high = self.beast.box()
        return [np.arange(low[i] if i else -fine / 2, high[i] + fine, fine, dtype="f4") for i in range(3)]
