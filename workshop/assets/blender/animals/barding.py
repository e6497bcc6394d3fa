"""The plates of a war horse: thin steel over quarters, neck and brow, each row over the next."""

import numpy as np

from beast import noise, rounder
from field import gradient, smooth
from figure import linear
from wings import Sheet

# From where to where along the horse's outline, how far down they reach, how high they stand, and how many there are.
ROWS = ((0.7, 5.6, 0.8, 0.02, 5), (7.7, 9.3, 0.84, 0.02, 2), (9.3, 14.2, 0.8, 0.018, 5), (14.6, 19.2, 0.44, 0.012, 1))
# A plate from the edge under its neighbour to its rolled rim: how far along, and how much higher it stands.
PROFILE = ((0.0, 0.0), (0.9, 0.022), (1.0, 0.025), (1.02, 0.0))
LIGHT_PROFILE = ((0.0, 0.0), (0.97, 0.025), (1.02, 0.0))


def barding(b):
    """Plates follow the body's slices, and keep off its muscles."""
    cuts = rounder(np.array(b.plan["outline"]["cuts"])[:, :5], 8)
    sheet = Sheet()
    # Over the corners of a coarse horse plates stand higher.
    around, profile, off = (6, LIGHT_PROFILE, 0.007) if b.light else (8, PROFILE, 0)
    for first, last, down, high, count in ROWS:
        angles = np.linspace(0, np.arccos(1 - 2 * down), around)
        for i in range(count):
            rows, uv = [], []
            for along, lift in profile:
                place = (first + (last - first) * (i + along) / count) * 8
                slice_ = np.array([np.interp(place, range(len(cuts)), column) for column in cuts.T])
                upper, lower, half = slice_[:2], slice_[2:4], slice_[4]
                middle, arm = (upper + lower) / 2, (upper - lower) / 2
                z, y = middle[:, None] + arm[:, None] * np.cos(angles)
                line = np.column_stack([half * np.sin(angles), y, z])
                # On the skin, and then as high as the plate stands.
                for _ in range(6):
                    at = (line * b.size).astype("f4")
                    line = line + gradient(b.clay, at) * ((high + off + lift) - np.clip(b.clay(at) / b.size, -0.05, 0.05))[:, None]
                line[0, 0] = 0
                rows.append(line)
                uv.append([(0.02 + 0.96 * t, 0.02 + 0.96 * min(along, 1.0)) for t in np.linspace(0, 1, around)])
            sheet.grid(rows, uv, False)
    return sheet


def steel(u, v):
    """Brushed steel with a gilt rim, dark where the next plate covers it."""
    p = np.column_stack([u * 9, v * 60, np.zeros_like(u)])
    tone = np.tile(linear("#8f969f"), (len(u), 1)) * (0.82 + 0.3 * noise(p))[:, None]
    tone *= (0.5 + 0.5 * smooth(0.0, 0.35, v))[:, None]
    rivet = smooth(0.024, 0.016, np.hypot((u * 8) % 1 / 8 - 0.0625, (v - 0.76) * 0.6))
    tone *= (1 - 0.55 * rivet)[:, None]
    rim = np.maximum(smooth(0.9, 0.92, v), smooth(0.95, 0.96, u))[:, None]
    return tone + (linear("#83673a") - tone) * rim
