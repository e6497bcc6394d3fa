"""
Hair, beards and brows of the heroes, lock by lock. They are nearly white: the tint is the colour.

    hair.py paint FOLDER SEX DETAIL      the picture of strands, and the dump
"""

import os
import sys

import numpy as np

sys.dont_write_bytecode = True
here = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [here, os.path.dirname(here)]

from dump import Dump  # noqa: E402

from field import FAR, smooth, soft_min  # noqa: E402
from locks import MIDDLE, Skull, Tress, cover, grow, hairline, level, ribbons, scalp, spread, trimmed, unit, way_of  # noqa: E402
from person import LINE_WOMAN, MOUTH, person  # noqa: E402
from png import write_png  # noqa: E402
from strands import paint_strands  # noqa: E402


def spread_evenly(line, below=1.63):
    """Long locks that meet the collar slide aside all at once, and would lie on it like a shelf: they spread on their whole way."""
    x, y = line[..., 0], line[..., 1]
    hangs = (y[-1] < 1.56) & (line[-1, :, 2] < 0)
    first = np.maximum(np.argmax(y < below, axis=0) - 1, 0)
    start = np.take_along_axis(line, first[None, :, None], axis=0)[0]
    share = np.clip((start[:, 1] - y) / np.maximum(start[:, 1] - y[-1], 0.01), 0, 1) * (np.arange(len(line))[:, None] > first)
    even = np.where(hangs & (share > 0), start[:, 0] + (x[-1] - start[:, 0]) * share, x)
    return np.concatenate([even[..., None], line[..., 1:]], axis=-1)


class Head:
    """A head to do hair on: how many locks and steps it may cost, and chance that is the same each time."""

    def __init__(self, skull, worn, detail=1.0, bare=False):
        """`worn` is the skull with whatever long hair falls on."""
        self.skull, self.worn, self.detail, self.tress = skull, worn, detail, Tress(bare)
        self.chance = np.random.default_rng(7)
        # Light copies of the heroes' hair: few wide locks, with a picture.
        self.coarse = detail < 1 and not bare

    def few(self, count, least=2):
        return max(least, int(round(count * self.detail)))

    def cover(self, high=0.006, fine=6, **more):
        # Coarse covers cut through the skull, and strands of a bare one are its columns.
        bare = self.tress.bare
        high = high * (1.8 if self.few(8) < 8 else 1 if bare or fine > 6 else 1.35)
        rings, around = ((7, 22) if self.detail > 0.5 else (5, 16)) if bare else (6, 16)
        # Between few locks much of it is seen.
        shade = 0.7 if bare or self.detail == 1 else 1
        scalp(self.tress, self.skull, high, self.few(8 if bare else fine, rings), self.few(18 if bare else 32, around), **{"shade": shade, **more})

    def crowd(self, count):
        """So many locks: fewer are wider, and need not be as few as their steps."""
        return int(count * (0.24 + 0.76 * self.detail))

    def roots(self, count, line=0.01, seed=1, **more):
        return spread(self.crowd(count), seed, self.skull, line, **more)

    def comb(self, round_, up, along, length, high, wide=0.036, thick=0.006, steps=5, hug=0.8, dark=0.7, least=3, trim=None, **more):
        """Lets locks grow from these roots. `trim` is how far they may reach below the hairline."""
        roots = MIDDLE + way_of(round_, up)
        count, jitter = len(roots), self.chance.normal
        length = np.broadcast_to(length, count) * (1 + jitter(0, 0.06, count))
        steps = self.few(steps, least)
        if trim is not None and self.coarse:
            # Few wide locks would stand off the head like chips: they lie close on the cover.
            hug, high = 1.0, lambda share, over=high: np.maximum(over(share) * (0.7 - 0.2 * share), 0.012 * min(1, share * 4))
        line, out = grow(self.worn, roots, along, length, high, steps, hug=hug)
        wide = np.broadcast_to(wide, count)
        if trim is not None:
            # Wide locks would be blocks before an ear: there the cover's own edge is seen.
            trim -= 0.012 * (self.detail < 1)
            side = 0 if self.tress.bare else wide * 6
            line, out, kept = trimmed(self.skull, line, out, trim + np.abs(jitter(0, 0.005, count)), side)
            wide = wide[kept]
        line = spread_evenly(line)
        # What would lie on a shoulder or before the throat is left out: arms and chin move there.
        astray = ((np.abs(line[..., 0]) > 0.118) & (line[..., 1] < 1.57)) | ((line[..., 2] > 0.01) & (line[..., 1] < 1.56) & (line[0, :, 1] > 1.68))
        kept = ~astray.any(axis=0)
        line, out, count, wide = line[:, kept], out[:, kept], kept.sum(), wide[kept]
        if self.coarse:
            # Few wide locks lie flat and are of one tone: each by itself would be a clod.
            thick, dark, motley = thick * 0.55, 1 - 0.4 * (1 - dark), 0.04
        else:
            motley = 0.07
        shade = np.interp(np.linspace(0, 1, steps + 1), (0, 0.4, 1), (dark, 1, 1))[:, None] * (1 + jitter(0, motley, count))
        wide = wide * (1 + jitter(0, 0.1, count)) * (1.6 - 0.6 * self.detail)
        ribbons(self.tress, line, out, wide, thick, shade, self.chance.integers(0, 8, count), **more)

    def bundle(self, places, reach, count, length=1.0, turn=0.0, shade=1.0):
        """A tail: locks side by side around a line."""
        places = np.asarray(places, float)
        t = np.linspace(0, 1, self.few(len(places) * 2 - 1, 4)) * (len(places) - 1)
        line = np.stack([np.interp(t, np.arange(len(places)), places[:, k]) for k in range(3)], axis=1)
        line = np.concatenate([line[:1], (line[:-2] + 2 * line[1:-1] + line[2:]) / 4, line[-1:]])
        reach = np.interp(t, np.arange(len(places)), reach)
        along = unit(np.gradient(line, axis=0))
        side = unit(np.cross(along, (0.0, 0.0, -1.0)) + (1e-6, 0, 0))
        up = np.cross(side, along)
        count = self.few(count, 4)
        angle = (np.arange(count) + 0.5) / count * 2 * np.pi + turn
        out = side[:, None] * np.cos(angle)[None, :, None] + up[:, None] * np.sin(angle)[None, :, None]
        places = line[:, None] + out * (reach[:, None] * (1 + self.chance.normal(0, 0.07, count)))[..., None]
        tone = np.interp(np.linspace(0, 1, len(line)), (0, 0.2, 1), (0.7, 1, 1))[:, None] * (1 + self.chance.normal(0, 0.08, count)) * shade
        ribbons(self.tress, places, out, reach.max() * 2 * np.pi / count * 1.5, reach.max() * 0.3, tone, np.arange(count), (0.7, 1, 1, 0.8))


def toward(*place, up=0.0):
    place = np.array(place)
    return lambda p, share, out: unit(place - p + np.array((0, up, 0)) * (1 - share))


def parted(x, forward=0.5, aside=1.0, over=1.775):
    """Falls to both sides of a line over the head, and down once it is past the temples."""

    def along(p, share, out):
        way = np.where(p[:, 0] > x, 1.0, -1.0) * aside
        ahead = forward * smooth(-0.02, 0.05, p[:, 2]) - 0.5 * smooth(-0.02, -0.09, p[:, 2])
        top = np.stack([way, np.full(len(p), -0.2), ahead], axis=1)
        low = smooth(over, over - 0.05, p[:, 1])[:, None]
        return unit(unit(top) * (1 - low) + np.array((0, -1, -0.3)) * low)

    return along


def seam(head, x, wide=0.008, count=7, front=0.72, back=2.1):
    """Roots on both sides of a parting, from the forehead to the crown."""
    turn = np.linspace(front, back, head.few(count, 4))
    line = np.stack([np.full(len(turn), x), np.sin(turn) * 0.1, np.cos(turn) * 0.1], axis=1)
    wide = wide * np.interp(np.arange(len(turn)), (0, 2), (0.3, 1))[:, None]
    both = np.concatenate([line + wide * (1, 0, 0), line - wide * (1, 0, 0)])
    way = unit(both)
    return np.arctan2(way[:, 0], way[:, 2]), np.arcsin(way[:, 1])


def dome(up, low, high):
    """More on top."""
    top = np.clip(np.sin(up), 0, 1)
    return lambda share: low * (0.45 + 0.55 * min(1, share * 4)) + high * top * np.sin(np.pi * (0.05 + 0.7 * share))


def forward(aside=0.35, over=1.775):
    """From the crown to the forehead and a little to one side; down behind the temples."""

    def along(p, share, out):
        from_crown = p - np.array((0.01, 1.79, -0.07))
        ahead = smooth(-0.06, 0.03, p[:, 2])
        top = np.stack([from_crown[:, 0] * 6 + aside * ahead, np.full(len(p), -0.1), 1.6 * ahead - 0.6 + 0 * from_crown[:, 2]], axis=1)
        low = smooth(over, over - 0.045, p[:, 1])[:, None] * smooth(0.075, 0.03, p[:, 2])[:, None]
        return unit(unit(top) * (1 - low) + np.array((0, -1, -0.25)) * low)

    return along


def fringe(head, count, reach=0.85, behind=0.16, seed=0.0):
    """Roots in a row behind the forehead's hairline."""
    round_ = np.linspace(-reach, reach, head.few(count, 5)) + seed
    return round_, hairline(head.skull, round_) + behind + 0.05 * np.sin(np.arange(len(round_)) * 2.4)


def sides(head, along, trim=0.003):
    """Close short hair over ears and nape. Its locks are long for their place, and flat: stubs would be scales."""
    round_, up = head.roots(50, line=0.012, top=1.0)
    head.comb(round_, up, along, 0.062, dome(up, 0.004, 0.007), 0.027, 0.0032, 4, dark=0.95, trim=trim, bulge=0.25)


def short(head):
    head.cover(0.006, 8)
    sides(head, forward())
    round_, up = head.roots(46, line=0.05, seed=3, top=1.6)
    high = up > 0.8
    head.comb(round_[high], up[high], forward(0.8), 0.1, dome(up[high], 0.008, 0.009), 0.034, 0.0045, 5, dark=0.9, trim=0.004, bulge=0.45)
    # The fringe is brushed up and aside.
    round_, up = fringe(head, 11, 0.6 if head.coarse else 0.85)
    rise = lambda share: 0.006 + 0.018 * np.sin(np.pi * 0.6 * share)  # noqa: E731
    head.comb(round_, up, forward(1.6), 0.055, rise, 0.028, 0.005, hug=0.9, dark=0.85, trim=0.02 if head.coarse else None)


def lateral(head):
    head.cover(0.006, 8)
    sides(head, parted(0.04))
    round_, up = head.roots(40, line=0.04, seed=3)
    high = up > 0.75
    head.comb(round_[high], up[high], parted(0.045, 0.45, 1, 1.75), 0.11, dome(up[high], 0.008, 0.012), 0.036, 0.0045, 5, dark=0.9, trim=0.004, bulge=0.45)
    round_, up = seam(head, 0.045, count=9)
    head.comb(round_, up, parted(0.045, 0.45, 1, 1.76), np.where(round_ > 0, 0.09, 0.13), dome(up, 0.009, 0.014), 0.038, 0.005, dark=0.85, trim=0.008)


def fall(x, over=1.765, ahead=0.15):
    """Down from a parting, behind the ears, close to the neck, and over the collar onto the back."""
    part = parted(x, ahead, 1, over)

    def along(p, share, out):
        low = smooth(1.73, 1.67, p[:, 1])[:, None]
        wide = np.interp(p[:, 1], (1.45, 1.6), (0.085, 0.07))
        inward = -np.sign(p[:, 0]) * np.clip((np.abs(p[:, 0]) - wide) * 16, 0, 1.3)
        deep = np.interp(p[:, 1], (1.46, 1.57, 1.68), (-0.22, -0.13, -0.045))
        down = np.stack([inward, -np.ones(len(p)), np.clip((deep - p[:, 2]) * 11, -1.4, 1.2 * (p[:, 1] < 1.53))], axis=1)
        return unit(part(p, share, out) * (1 - low) + unit(down) * low)

    return along


def hanging(head, x, end, count, wide, steps=7, fringed=False):
    """Long hair from a parting down to a height. Under a fringe the forehead is covered, too."""
    # No skin may show where a parting meets the forehead, nor between the locks that cover an ear.
    ear = lambda turn: smooth(1.4, 1.6, turn) * smooth(2.25, 1.95, turn)  # noqa: E731
    coarse, least = head.detail < 1, 5 if end < 1.5 else 4
    low = 1.752 - head.skull.line[1][0]
    brow = lambda turn: low * smooth(1.1, 0.5, turn)  # noqa: E731
    if head.coarse and not fringed:
        # A wide lock's side would be a ruled edge over the brow: there the cover's strands are seen, in an arch.
        brow = lambda turn: np.interp(turn, (0, 0.4, 0.8, 1.2, 1.4), (low + 0.024, low + 0.014, -0.014, -0.02, 0))  # noqa: E731
    head.cover(line=lambda turn: brow(np.abs(turn)) - 0.075 * ear(np.abs(turn)) + 0.012 * smooth(2.4, 2.9, np.abs(turn)))
    hug = lambda p: 0.75 * smooth(1.6, 1.7, p[:, 1])  # noqa: E731
    # Coarse hair has fewer locks, but they bend as often: straight ones would stand off the back like boards.
    count, wide = (int(count * 0.95), wide * 1.12) if coarse else (count, wide)
    for round_, up in (head.roots(count, line=0.015, top=1.0), seam(head, x, count=8, front=0.9 if head.coarse else 0.68)):
        way = way_of(round_, up)
        # What hangs before the ears ends at the shoulders.
        ends = end + max(0, 1.58 - end) * (np.abs(round_) < 1.5)
        length = 1.7 + 0.1 * way[:, 1] - ends + 0.05 * np.clip(way[:, 1], 0, 1) + 0.35 * np.maximum(0, 1.5 - ends)
        head.comb(round_, up, fall(x, ahead=-0.35 if coarse and end < 1.5 else 0.15), length, dome(up, 0.01, 0.008), wide, 0.006, steps, hug, least=least)


def medio(head):
    hanging(head, 0.02, 1.6, 44, 0.044, 6)


def long(head):
    hanging(head, 0.0, 1.4, 42, 0.048, 6)


def swept(head, tie, count=44, high=0.004, line=0.0):
    """Combed back to where it is tied."""
    head.cover(line=line)
    round_, up = head.roots(count, line=0.006 + line, seed=5)
    way = way_of(round_, up) * 0.1 + MIDDLE
    far = np.linalg.norm(way - tie, axis=1)
    keep = far > 0.03
    head.comb(round_[keep], up[keep], toward(*tie, up=0.03), far[keep] * 1.15, dome(up[keep], 0.005 if head.detail == 1 else 0.011, high), 0.034, 0.005, hug=1)


def rabo(head):
    tie = (0, 1.755, -0.112)
    swept(head, tie)
    head.bundle([(0, 1.757, -0.106), (0, 1.755, -0.135), (0, 1.7, -0.158), (0, 1.6, -0.178), (0, 1.5, -0.225), (0, 1.42, -0.24)], (0.012, 0.018, 0.027, 0.026, 0.02, 0.009), 9)


def braid(head, places, reach, turns):
    """Strands that cross: each comes from outside over the one before."""
    places = np.asarray(places, float)
    t = np.linspace(0, len(places) - 1, 60)
    middle = np.stack([np.interp(t, np.arange(len(places)), places[:, k]) for k in range(3)], axis=1)
    wide = np.interp(t, np.arange(len(places)), reach)
    far = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(middle, axis=0), axis=1))])
    steps = 5 if head.detail == 1 else 4
    line, shade = [], []
    for i in range(turns * 2):
        side = 1 if i % 2 else -1
        from_, to = far[-1] * i / (turns * 2 + 1.5), far[-1] * (i + 2.6) / (turns * 2 + 1.5)
        at = np.interp(np.linspace(from_, min(to, far[-1]), steps), far, np.arange(60))
        pick = lambda rows: np.interp(at, np.arange(60), rows)  # noqa: B023, E731
        bend = np.linspace(0, 1, steps)
        x = side * pick(wide) * np.interp(bend, (0, 0.3, 1), (0.75, 0.8, -0.35))
        deep = pick(wide) * np.interp(bend, (0, 0.4, 1), (0.25, 0.75, 0.2))
        line.append(np.stack([pick(middle[:, 0]) + x, pick(middle[:, 1]), pick(middle[:, 2]) - deep], axis=1))
        shade.append(np.interp(bend, (0, 0.4, 1), (0.6, 1.05, 0.7)))
    line, shade = np.stack(line, axis=1), np.stack(shade, axis=1)
    out = unit(np.stack([line[..., 0] * 14, np.zeros(line.shape[:2]), -np.ones(line.shape[:2])], axis=-1))
    ribbons(head.tress, line, out, max(reach) * 1.15, max(reach) * 0.45, shade, np.arange(line.shape[1]), (0.85, 1, 1, 0.9))


def tranca(head):
    swept(head, (0, 1.665, -0.1))
    places, reach = [(0, 1.69, -0.1), (0, 1.6, -0.14), (0, 1.5, -0.215), (0, 1.36, -0.235)], (0.02, 0.026, 0.022, 0.014)
    braid(head, places, reach, 8)
    head.bundle([(0, 1.37, -0.236), (0, 1.34, -0.238), (0, 1.3, -0.238)], (0.008, 0.013, 0.007), 5)


def rente(head):
    """So short that no lock lies on another."""
    head.cover(0.006, 14, shade=0.95, turns=8)


def curls(head, high, count, size):
    """A cloud of small curls. None grows down before the ear: it would stand there alone, like a box."""
    head.skull.line = LINE_WOMAN
    scalp(head.tress, head.skull, 0.006, head.few(8, 6), head.few(24, 15), shade=0.7, swell=high * 0.6)
    round_, up = spread(head.crowd(count), 4, head.skull, 0.004, 1.6)
    way = way_of(round_, up)
    # They rise from the hairline on: a step there would be a visor, with a bare strip under it.
    low = smooth(0.0, 0.7, up - hairline(head.skull, round_))
    places = head.skull.on(way)
    out = unit(head.skull.out(places) + way)
    places = places + out * (high * (0.45 + 0.55 * low))[:, None]
    # One row of them hems the whole.
    hem = np.linspace(-np.pi, np.pi, head.few(36, 20), endpoint=False)
    ear = smooth(1.25, 1.45, np.abs(hem)) * smooth(2.0, 1.8, np.abs(hem))
    edge = head.skull.on(way_of(hem, hairline(head.skull, hem) + 0.07 + 0.07 * ear))
    outer = head.skull.out(edge)
    places, out = np.concatenate([places, edge + outer * high * 0.4]), np.concatenate([out, outer])
    count, corners = len(places), 5
    aside = unit(np.cross(out, (0.3, 1.0, 0.2)))
    ahead = np.cross(out, aside)
    size = size * (1 + head.chance.normal(0, 0.14, count)) * (2.3 - 1.3 * head.detail)
    turn = np.arange(corners) / corners * 2 * np.pi + head.chance.random(count)[:, None] * 6
    ring = aside[:, None] * np.cos(turn)[..., None] + ahead[:, None] * np.sin(turn)[..., None]
    rim = places[:, None] + ring * size[:, None, None] - out[:, None] * (size * 0.5)[:, None, None]
    points = np.concatenate([places[:, None] + out[:, None] * (size * 0.12)[:, None, None], rim], axis=1)
    normals = unit(np.concatenate([out[:, None], out[:, None] * 0.5 + ring], axis=1))
    column = head.chance.integers(0, 8, count)[:, None]
    spin = np.linspace(0, 1, corners)
    u = np.concatenate([np.full((count, 1), 0.5) + column, column + 0.15 + 0.7 * np.abs(1 - 2 * spin)], axis=1) / 8
    v = np.concatenate([np.full((count, 1), 0.12), np.broadcast_to(0.2 + 0.14 * np.sin(spin * 6), (count, corners))], axis=1)
    shade = np.concatenate([np.full((count, 1), 1.1), np.full((count, corners), 0.5)], axis=1) * (1 + head.chance.normal(0, 0.09, count))[:, None]
    fan = np.array([(0, 1 + i, 1 + (i + 1) % corners) for i in range(corners)])
    faces = (fan[None] + np.arange(count)[:, None, None] * (corners + 1)).reshape(-1, 3)
    head.tress.add(points, normals, np.stack([u, v], axis=-1), shade, faces)


def afro(head):
    curls(head, 0.034, 260, 0.0148)


# A lock that has come loose ends in a point.
STRAY = (0.6, 1, 0.7, 0.15)


def woman_long(head):
    """Parted aside, full, down to the shoulder blades."""
    hanging(head, 0.03, 1.2, 48, 0.052, 7)


def high_tail(head):
    tie = (0, 1.785, -0.095)
    swept(head, tie, line=-0.006)
    places = [(0, 1.785, -0.09), (0, 1.795, -0.125), (0, 1.75, -0.17), (0, 1.62, -0.195), (0, 1.48, -0.235), (0, 1.34, -0.245)]
    head.bundle(places, (0.012, 0.019, 0.031, 0.031, 0.022, 0.01), 10)
    # Two locks have come loose before the ears.
    side = np.array((-1.05, 1.05))
    head.comb(side, np.full(2, 0.5), fall(0), 0.15, lambda _: 0.005, 0.014, 0.003, 5, 0.6, taper=STRAY)


def woman_braid(head):
    swept(head, (0, 1.665, -0.1), high=0.009, line=-0.006)
    places = [(0, 1.69, -0.1), (0, 1.6, -0.14), (0, 1.5, -0.215), (0, 1.25, -0.24)]
    braid(head, places, (0.024, 0.029, 0.024, 0.014), 9)
    head.bundle([(0, 1.26, -0.241), (0, 1.22, -0.242), (0, 1.17, -0.24)], (0.009, 0.014, 0.007), 5)
    side = np.array((-1.05, 1.05))
    head.comb(side, np.full(2, 0.5), fall(0), 0.14, lambda _: 0.005, 0.014, 0.003, 5, 0.6, taper=STRAY)


def straight_fringe(head, length=0.113):
    """Combed down over the forehead, to above the brows."""

    def along(p, share, out):
        low = smooth(1.8, 1.775, p[:, 1])[:, None]
        return unit(np.array((0, -0.2, 1)) * (1 - low) + np.array((0, -1, 0.1)) * low)

    round_, up = fringe(head, 15, 0.5 if head.coarse else 0.72, 0.4)
    # Wide locks take a longer way over the cover, and those at the temples would hang there as blocks.
    high, more, aside = (0.016, 0.026, -0.03) if head.coarse else (0.012, 0, 0.02)
    # Longer to the temples, and no two locks end at one height.
    length = length + more + aside * np.abs(round_) ** 1.5 + 0.004 * np.cos(np.arange(len(round_)) * 2.4)
    head.comb(round_, up, along, length, lambda share: high + 0.004 * share, 0.036, 0.005, 5, 1.0, taper=(0.8, 1, 0.95, 0.6))


def chanel(head):
    hanging(head, 0.0, 1.605, 46, 0.046, 6, fringed=True)
    straight_fringe(head)


def reto(head):
    hanging(head, 0.0, 1.26, 46, 0.05, 7)


def pixie(head):
    head.cover(0.006, 8)
    sides(head, parted(0.03, 0.4), 0.006)
    round_, up = head.roots(46, line=0.04, seed=3, top=1.6)
    high = up > 0.75
    head.comb(round_[high], up[high], parted(0.04, 0.9, 0.9, 1.75), 0.11, dome(up[high], 0.009, 0.01), 0.034, 0.005, 5, dark=0.9, trim=0.012, bulge=0.45)
    # A fringe is swept over the forehead.
    round_, up = fringe(head, 10, 0.7, 0.3, 0.12)
    head.comb(round_, up, parted(0.06, 0.8, 1, 1.74), 0.1, dome(up, 0.011, 0.01), 0.03, 0.005, dark=0.85, trim=0.028)


def woman_afro(head):
    curls(head, 0.046, 290, 0.0162)


def cheeks(p):
    """Up to where a beard grows: it leaves the mouth free."""
    return np.interp(np.abs(p[:, 0]), (0, 0.015, 0.026, 0.034, 0.05, 0.07, 0.08), (1.611, 1.611, 1.616, 1.638, 1.646, 1.68, 1.7))


def bristle(head, wide, rows, columns, length, chin, low=(-1.15, -1.0, -0.72)):
    """Short hair on jaw and chin. `wide` is how far round it grows, `chin` how much longer it is in front."""
    # Few single locks would be patches on a dark ground: coarse beards are a finer, lighter cover with locks on the chin.
    coarse = head.detail < 1 and not head.tress.bare
    round_ = np.linspace(-wide, wide, head.few(13, 13 if coarse else 9))
    t = np.linspace(0, 1, head.few(7, 7 if head.tress.bare and head.detail > 0.5 else 6 if coarse else 5))[:, None]
    under = lambda turn: np.interp(np.abs(turn), (0, 0.8, 1.6), low)  # noqa: E731
    top = level(head.skull, round_, cheeks, -0.5)
    ends = np.clip(smooth(wide, wide * 0.8, np.abs(round_)), 0.3, 1) * (0.006 if head.few(7) < 7 else 0.0045)
    # The chin stands out between two rows.
    ends = ends + 0.0035 * smooth(0.7, 0.3, np.abs(round_))
    cover(head.tress, head.skull, round_, under(round_) * (1 - t) + top * t, ends * (1 - 0.5 * t), 1.1 if coarse else 0.75, 7)

    def along(p, share, out):
        return unit(np.stack([-p[:, 0] * 5, -np.ones(len(p)), 0.1 + 0.35 * smooth(0.03, 0.08, p[:, 2])], axis=1))

    for row, at in enumerate(np.linspace(0.85, 0.3, head.few(rows, 2))):
        round_ = np.linspace(-wide, wide, head.few(columns, 4)) * 0.95 + (row % 2 - 0.5) * wide / columns
        up = under(round_) * (1 - at) + level(head.skull, round_, cheeks, -0.5) * at
        if coarse:
            round_, up = round_[np.abs(round_) < 0.7], up[np.abs(round_) < 0.7]
        front = smooth(0.75, 0.2, np.abs(round_))
        high = lambda share: 0.004 + (0.005 + 0.005 * front) * share  # noqa: B023, E731
        head.comb(round_, up, along, length + chin * front, high, 2.6 * wide * 0.09 / columns, 0.003, 3, 0.8, 0.85, bulge=0.4)


def moustache(head, ends):
    """From below the nose round the corners of the mouth."""
    t = np.linspace(0, 1, head.few(5, 4))
    for low, far, tone in ((0.0, 1.0, 0.95), (0.0045, 0.94, 1.05)):
        x = 0.002 + np.interp(t, (0, 0.5, 1), (0, 0.02, 0.031)) * far
        y = np.interp(t, (0, 0.35, 0.7, 1), (1.6455, 1.643, 1.632, ends)) + low
        line = head.skull.face(x, y, 0.0035 + 0.002 * np.sin(np.pi * t)[:, None])
        line = np.stack([line, line * (-1, 1, 1)], axis=1)
        out = head.skull.out(line.reshape(-1, 3)).reshape(line.shape)
        ribbons(head.tress, line, out, 0.0115, 0.0022, np.full((len(t), 2), tone), np.array((2, 5)), (0.8, 1, 1, 0.7))


def full_beard(head):
    bristle(head, 1.55, 4, 12, 0.03, 0.022)
    moustache(head, 1.606)


def goatee(head):
    bristle(head, 0.42, 3, 5, 0.022, 0.02)
    moustache(head, 1.604)


# Where brows lie, from their inner end outward, and how thick they are: a woman's stand higher, and arch.
BROW = {
    False: (((0.0115, 0.022, 0.04, 0.058), (1.7092, 1.712, 1.7158, 1.708)), 1.1),
    True: (((0.0135, 0.024, 0.043, 0.058), (1.7125, 1.7158, 1.7202, 1.7128)), 0.5),
}


def brows(head, woman=False):
    """Strands that lie along the bone, thickest after their inner end."""
    (places, heights), thick = BROW[woman]
    t = np.linspace(0, 1, head.few(6, 4))
    for low, tone in ((-0.0012, 0.9), (0.0012, 1.05)):
        x = np.interp(t, (0, 1), (places[0], places[-1]))
        y = np.interp(x, places, heights) + low * (1 - t)
        line = head.skull.face(x, y, 0.0018)
        line = np.stack([line, line * (-1, 1, 1)], axis=1)
        out = head.skull.out(line.reshape(-1, 3)).reshape(line.shape)
        ribbons(head.tress, line, out, 0.0064 * thick, 0.0008, np.full((len(t), 2), tone), np.array((1, 6)), (0.72, 1, 0.78, 0.12), part=(0.12, 0.6))


MEN = {"Cabelo_short": short, "Cabelo_lateral": lateral, "Cabelo_medio": medio, "Cabelo_rente": rente}
MEN.update({"Cabelo_rabo": rabo, "Cabelo_long": long, "Cabelo_tranca": tranca, "Cabelo_afro": afro})
MEN.update({"Barba_full": full_beard, "Barba_goatee": goatee, "Sobrancelha": brows})
WOMEN = {"Cabelo_long": woman_long, "Cabelo_rabo": high_tail, "Cabelo_tranca": woman_braid, "Cabelo_chanel": chanel}
WOMEN.update({"Cabelo_reto": reto, "Cabelo_short": pixie, "Cabelo_rente": rente, "Cabelo_afro": woman_afro})
WOMEN["Sobrancelha"] = lambda head: brows(head, True)

BONES = ["Head", "neck_01", "spine_03"]
TRUNK = ("Head", "neck_01", "spine_02", "spine_03", "clavicle")
# How far a cape lies behind the chest, and a collar over the shoulders.
CAPE, COLLAR = 0.2, 0.03


def dressed(body, behind=CAPE):
    """The body as long hair feels it: with a collar, and with a cape so far behind the chest."""

    def distance(p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        # Arms are spread at rest: hair does not know them.
        collar = body(p, TRUNK)
        collar = collar - COLLAR * smooth(1.57, 1.51, y) * np.clip((FAR - collar) / 0.02, 0, 1)
        # Hair slides down from the neck onto the cape.
        deep = np.minimum(behind, 0.095 + 0.8 * np.maximum(1.585 - y, 0))
        cape = np.maximum(np.maximum(x - 0.23, y - 1.585), np.maximum(-z - deep, z + 0.08))
        return soft_min(collar, cape, 0.03)

    return distance


def held(points):
    """Hair turns with the head; what lies on the shoulders goes mostly with the chest."""
    low = smooth(1.6, 1.44, points[:, 1])
    return np.column_stack([1 - 0.8 * low, 0.15 * low, 0.65 * low])


def write_hair(dump, name, material, tress):
    """Without a picture, hair hangs on the head alone."""
    points, normals, uv, shade, faces = tress.arrays()
    weights = np.eye(3)[np.zeros(len(points), int)] if tress.bare else held(points)
    joints = np.where(weights > 0, np.arange(3), 0)
    more = lambda rows: np.pad(rows, ((0, 0), (0, 1)))  # noqa: E731
    attributes = {"POSITION": points, "NORMAL": unit(normals), **({} if tress.bare else {"TEXCOORD_0": uv})}
    attributes["COLOR_0"] = np.repeat(np.clip(shade, 0, 1.15)[:, None] / 1.15, 3, axis=1)
    entry = {"material": material, "attributes": {label: dump.array(rows) for label, rows in attributes.items()}}
    entry["attributes"].update(JOINTS_0=dump.array(more(joints), "u2"), WEIGHTS_0=dump.array(more(weights)))
    entry["indices"] = dump.array(faces.ravel(), "u4")
    dump.book["meshes"].append(entry)
    dump.node(name, mesh=len(dump.book["meshes"]) - 1)


def paint(folder, sex, detail):
    full = detail == "1"
    colour, relief = paint_strands(512 if full else 256)
    place = os.path.join(folder, f"dump-{detail}")
    os.makedirs(place, exist_ok=True)
    dump = Dump(place)
    dump.book["bones"] = BONES
    book = {"rough": 0.74, "cutout": True, "colour": write_png(os.path.join(folder, f"hair-{detail}.png"), colour)}
    if full:
        book["relief"] = write_png(os.path.join(folder, "hair-relief.png"), relief)
    dump.book["materials"]["Fios"] = book
    body = person(sex)
    skull, worn = Skull(body, body.build.hairline), Skull(dressed(body))
    for name, style in (WOMEN if sex == "f" else MEN).items():
        head = Head(skull, worn, float(detail))
        style(head)
        write_hair(dump, name, "Fios", head.tress)
    dump.close()


if __name__ == "__main__":
    step, folder, *more = sys.argv[1:]
    os.makedirs(folder, exist_ok=True)
    # Locks need no fine forms first.
    if step == "paint":
        paint(folder, *more)
