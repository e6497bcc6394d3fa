"""The picture that all hair wears: locks of strands with frayed ends, nearly white, and their relief."""

import numpy as np

from field import smooth
from figure import srgb
from locks import COLUMNS, LOCKS


def noise(count, grain, seed):
    """A line of soft chance from 0 to 1 that closes in itself."""
    values = np.random.default_rng(seed).random(max(2, int(grain)))
    at = np.arange(count) / count * len(values)
    i, t = np.floor(at).astype(int), at % 1
    t = t * t * (3 - 2 * t)
    return values[i % len(values)] * (1 - t) + values[(i + 1) % len(values)] * t


def strands(size, seed, fine=1.0):
    """Height, 0 to 1, of strands that run down a picture and wander a little."""
    total = np.zeros((size, size))
    x, y = np.meshgrid(np.arange(size), np.arange(size) / size)
    for octave, (grain, part) in enumerate(((40, 0.3), (95, 0.4), (190, 0.3))):
        line = noise(size, grain * fine, seed + octave)
        for shift in (0, 1):
            drift = (noise(size, 3, seed + 9 + octave + shift * 5)[None, :] - 0.5) * 10 / (octave + 1)
            wave = np.sin(y * (5 + 3 * octave) + octave * 2 + shift * 1.7 + x / size * 2 * np.pi * 3) * 3
            at = (x + drift + wave) % size
            i = np.floor(at).astype(int)
            t = at - i
            rows = line[i % size] * (1 - t) + line[(i + 1) % size] * t
            total += part / 2 * rows
    return total


def paint_strands(size):
    """Colour with what is cut out, 0 to 1, and the relief."""
    height = strands(size, 3)
    height = (height - height.min()) / np.ptp(height)
    x, y = np.meshgrid((np.arange(size) + 0.5) / size, (np.arange(size) + 0.5) / size)
    lock = y < LOCKS
    along = np.where(lock, y / LOCKS, (y - LOCKS) / (1 - LOCKS))
    across = np.abs((x * COLUMNS) % 1 - 0.5) * 2
    # Strands of one lock end one after the other, and stray at its sides.
    end = noise(size, 64, 21)[None, :] * 0.6 + noise(size, 170, 22)[None, :] * 0.4
    start = noise(size, 90, 23)[None, :]
    tip = 1 - (0.04 + 0.3 * end + 0.16 * across**2)
    # Between ends and the next beginnings is nothing: where dots are mixed, specks would hang below a hairline.
    shown = (along < tip) & (along > 0.01 + 0.03 * start)
    edge = 0.97 - 0.22 * noise(size, 25, 24)[:, None] * smooth(0.3, 1, along) - 0.1 * height
    shown &= across < edge
    # Strands of a hairline end one by one: a forehead shows every tooth, and a row of like ones is a ruler's edge.
    fine = noise(size, 40, 26)[None, :] * 0.5 + noise(size, 230, 27)[None, :] * 0.5
    skin = (along < 0.985 - 0.1 * fine) & (along > 0.03) & ~lock
    alpha = np.where(lock, shown, skin)
    tone = 0.5 + 0.66 * height
    tone *= np.where(lock, 1 - 0.35 * smooth(0.55, 1, across), 0.92)
    # Light lies on the bend, the ends are bleached a little.
    tone *= np.where(lock, 0.9 + 0.12 * np.exp(-(((along - 0.3) / 0.14) ** 2)) + 0.06 * along, 1)
    colour = np.repeat(srgb(tone)[..., None], 3, axis=2)
    slope = (np.roll(height, -1, 1) - np.roll(height, 1, 1)) * size / 512 * 3.2
    relief = np.dstack([-slope, np.zeros_like(slope), np.ones_like(slope)])
    relief /= np.linalg.norm(relief, axis=2, keepdims=True)
    return np.dstack([colour, alpha]).astype("f4"), (relief * 0.5 + 0.5).astype("f4")
