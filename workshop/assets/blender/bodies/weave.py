"""What capes are woven of, from plain wool to a dragon's red: a picture of colours and one of relief for each tier."""

import numpy as np

from armour import noise
from cape import OUTSIDE, folds
from field import smooth
from figure import linear, srgb

# Dots, and about how many metres of cloth they show.
WIDE, TALL = 512, 1024
REACH, LONG = 0.31, 1.42


class Cloth:
    """A cape's picture while it is painted: `x` and `y` are metres across and down, `edge` and `hem` metres to both."""

    def __init__(self, tier, ground, lining):
        u, v = np.meshgrid((np.arange(WIDE) + 0.5) / WIDE, (np.arange(TALL) + 0.5) / TALL)
        self.outside = u < OUTSIDE
        self.a = np.where(self.outside, u / OUTSIDE, (u - OUTSIDE) / (1 - OUTSIDE)) * 2 - 1
        self.t = v
        self.x, self.y = self.a * REACH, v * LONG
        self.edge, self.hem = (1 - np.abs(self.a)) * REACH, (1 - v) * LONG
        self.border = np.minimum(self.edge, self.hem)
        self.tier, self.seed = tier, tier * 7.0
        self.high = np.zeros_like(u)
        self.alpha = np.ones_like(u)
        self.colour = np.where(self.outside[..., None], linear(ground), linear(lining))

    def spots(self, size, stretch=1.0):
        """Soft chance from -1 to 1, drawn out downward by `stretch`."""
        places = np.stack([self.x.ravel(), self.y.ravel() / stretch, np.full(self.x.size, self.seed)], axis=1)
        return noise(places + (0, 0, 0.37 * size), size).reshape(self.x.shape)

    def blend(self, colour, share):
        """Lays a colour over it where `share` says so, on the outside."""
        share = (np.clip(share, 0, 1) * self.outside)[..., None]
        self.colour = self.colour * (1 - share) + linear(colour) * share

    def shade(self, factor):
        self.colour = self.colour * np.asarray(factor)[..., None]

    def finish(self):
        """Shade of the folds, dirt at the hem, light on the shoulders; then both pictures."""
        fold = smooth(0.03, 0.25, self.t) * np.clip(0.5 + 0.5 * folds(self.a, self.t), 0, 1)
        open_ = 1 - smooth(0.03, 0.25, self.t) * 0.5 + 0.5 * fold
        self.shade(np.where(self.outside, open_, 1.55 - 0.9 * open_))
        self.shade(1 + 0.09 * self.spots(0.16) + 0.06 * self.spots(0.05))
        dirt = smooth(0.2, 0.0, self.hem + 0.05 * self.spots(0.04))[..., None] * 0.35
        earth = linear("#3a3226") * 6 if self.tier else np.full(3, 0.4)
        self.colour = self.colour * (1 - dirt) + earth * self.colour.mean(axis=2, keepdims=True) * dirt
        self.shade(1.14 - 0.22 * self.t)
        across = np.gradient(self.high, axis=1) * WIDE * OUTSIDE / (2 * REACH)
        down = np.gradient(self.high, axis=0) * TALL / LONG
        relief = np.dstack([-across, down, np.ones_like(down)])
        relief /= np.linalg.norm(relief, axis=2, keepdims=True)
        return np.dstack([srgb(self.colour), self.alpha]).astype("f4"), (relief * 0.5 + 0.5).astype("f4")


def stitches(cloth, at, colour, pitch=0.022):
    """A row of large stitches along both edges and the hem."""
    along = np.where(cloth.edge < cloth.hem, cloth.y, cloth.x)
    row = smooth(0.0032, 0.0018, np.abs(cloth.border - at)) * smooth(-0.1, 0.3, np.sin(along / pitch * 2 * np.pi))
    cloth.blend(colour, row)
    cloth.high += row * 0.0012


def band(cloth, wide, colour, rise=0.002):
    """A sewn rim."""
    inside = smooth(wide + 0.0025, wide - 0.0025, cloth.border)
    cloth.blend(colour, inside)
    cloth.high += inside * rise
    # The cloth is pressed in beside it.
    cloth.shade(1 - 0.35 * np.exp(-(((cloth.border - wide - 0.004) / 0.005) ** 2)) * cloth.outside)


def wool(cloth, coarse):
    """Threads that one sees and feels."""
    cloth.high += coarse * (0.5 * cloth.spots(0.006, 3) + 0.5 * cloth.spots(0.011))
    cloth.shade(1 + 0.1 * cloth.spots(0.006, 4) + 0.06 * cloth.spots(0.004))


def plain():
    """Everybody's own: nearly white, for the dye is its colour, with a woven rim."""
    cloth = Cloth(0, "#e2e2e2", "#8a8a8a")
    wool(cloth, 0.0012)
    band(cloth, 0.034, "#b4b4b4")
    along = np.where(cloth.edge < cloth.hem, cloth.y, cloth.x)
    wave = 0.017 + 0.007 * (np.abs(np.mod(along / 0.03, 2) - 1) * 2 - 1)
    cloth.blend("#ffffff", smooth(0.0035, 0.0015, np.abs(cloth.border - wave)))
    cloth.blend("#ffffff", smooth(0.003, 0.001, np.abs(cloth.border - 0.034)))
    return cloth


def worn_wool():
    """Tier 1: undyed, mended, frayed."""
    cloth = Cloth(1, "#948769", "#6f6450")
    wool(cloth, 0.0012)
    for x, y, wide, tall, turn in ((-0.1, 0.86, 0.062, 0.075, 0.12), (0.13, 1.14, 0.05, 0.045, -0.2)):
        across = (cloth.x - x) * np.cos(turn) + (cloth.y - y) * np.sin(turn)
        down = (cloth.y - y) * np.cos(turn) - (cloth.x - x) * np.sin(turn)
        out = np.maximum(np.abs(across) - wide, np.abs(down) - tall)
        cloth.blend("#6b5c42", smooth(0.002, -0.002, out))
        cloth.high += smooth(0.002, -0.002, out) * 0.0016
        ring = smooth(0.003, 0.0015, np.abs(out + 0.008)) * (np.sin((across + down) * 330) > 0)
        cloth.blend("#2f281e", ring)
    stitches(cloth, 0.02, "#4d4330")
    fray = 0.034 + 0.03 * cloth.spots(0.045) + 0.03 * cloth.spots(0.006, 9)
    cloth.alpha = (cloth.hem > fray).astype("f4")
    cloth.shade(1 - 0.3 * smooth(0.07, 0.02, cloth.hem))
    return cloth


def thick_wool():
    """Tier 2: fulled and dark, with a leather rim."""
    cloth = Cloth(2, "#5a4230", "#3a2c22")
    wool(cloth, 0.002)
    rib = np.abs(np.sin(cloth.x * 210 + 1.2 * np.abs(np.mod(cloth.y * 22, 2) - 1)))
    cloth.high += 0.001 * rib * cloth.outside
    cloth.shade(0.88 + 0.16 * rib)
    band(cloth, 0.04, "#33241a")
    stitches(cloth, 0.032, "#b79d6c")
    stitches(cloth, 0.009, "#b79d6c")
    return cloth


def pelt():
    """Tier 3: a beast's whole skin, darker along the back, with a pale fringe."""
    cloth = Cloth(3, "#8a4f27", "#a5835a")
    hair = cloth.spots(0.005, 9) * 0.5 + cloth.spots(0.011, 6) * 0.5
    # Tufts lie over one another, none in line with the next.
    lean = cloth.x + 0.012 * cloth.spots(0.05)
    tuft = np.mod(cloth.y / 0.07 + 0.9 * cloth.spots(0.028, 1.6) + 0.25 * np.sin(lean * 190), 1)
    soft = tuft * smooth(1, 0.86, tuft)
    cloth.high += np.where(cloth.outside, 0.003 * hair + 0.004 * soft, 0.001 * hair)
    cloth.shade(np.where(cloth.outside, (1 + 0.45 * hair) * (0.72 + 0.5 * soft), 1 + 0.08 * hair))
    cloth.blend("#3b2012", 0.85 * smooth(0.075, 0.02, np.abs(cloth.x) + 0.03 * cloth.spots(0.03, 3)))
    for side in (-1, 1):
        for y in (0.42, 0.6, 0.78, 0.96):
            stripe = np.abs(cloth.y - y - 0.35 * np.abs(cloth.x) + 0.02 * cloth.spots(0.03))
            cloth.blend("#3b2012", 0.7 * smooth(0.02, 0.008, stripe) * smooth(0.2, 0.12, np.abs(cloth.x)) * (cloth.x * side > 0))
    pale = smooth(0.075, 0.045, cloth.border + 0.022 * cloth.spots(0.014, 2))
    cloth.blend("#d9c7a6", pale * (0.85 + 0.25 * hair))
    cloth.high += pale * 0.003
    return cloth


def scales(cloth, size):
    """Rows of round scales, each over the next lower one: how far down its own a point lies, and how near its rim."""
    reach, step = size * 0.62, size * 0.5
    down, rim = np.zeros_like(cloth.y), np.zeros_like(cloth.y)
    for back in (0, 1, 2):
        row = np.floor(cloth.y / step) - back
        x = (np.mod(cloth.x / size + np.mod(row, 2) * 0.5 + 0.5, 1) - 0.5) * size
        y = cloth.y - row * step
        far = np.hypot(x, y) / reach
        down, rim = np.where(far < 1, y / reach, down), np.where(far < 1, far, rim)
    return down, smooth(0.8, 0.98, rim)


def scaled():
    """Tier 4: green scales on strong cloth, with a bronze rim."""
    cloth = Cloth(4, "#2a6b4c", "#6f5330")
    down, rim = scales(cloth, 0.062)
    cloth.high += np.where(cloth.outside, 0.006 * down - 0.002 * rim, 0)
    cloth.shade(np.where(cloth.outside, 0.4 + 0.95 * down, 1 + 0.08 * cloth.spots(0.01)))
    cloth.blend("#a9d3a0", 0.45 * rim * smooth(0.35, 0.7, down))
    band(cloth, 0.046, "#a87a34", 0.003)
    chain = np.abs(np.sin(np.where(cloth.edge < cloth.hem, cloth.y, cloth.x) * 95)) * 0.011
    cloth.blend("#f0cf7c", smooth(0.0035, 0.0015, np.abs(np.abs(cloth.border - 0.023) - chain)))
    cloth.blend("#5f3f18", smooth(0.003, 0.001, np.abs(cloth.border - 0.041)))
    return cloth


def dragon():
    """Tier 5: red as a dragon, flames of gold thread at the hem, and its eye between the shoulders."""
    cloth = Cloth(5, "#8c141c", "#1d1518")
    down, rim = scales(cloth, 0.095)
    cloth.high += np.where(cloth.outside, 0.003 * down, 0)
    cloth.shade(np.where(cloth.outside, 0.72 + 0.4 * down - 0.12 * rim, 1))
    gold, pale = "#d79a32", "#ffdf8a"

    def sew(distance, wide, rise=0.0028):
        """Gold thread within this distance."""
        share = smooth(wide, wide - 0.003, distance)
        cloth.blend(gold, share)
        cloth.blend(pale, share * smooth(0.1, 0.8, np.sin((cloth.x + cloth.y) * 700)) * 0.6)
        cloth.high += share * rise * cloth.outside

    # Tongues of fire, tall ones between short ones.
    for pitch, tall, shift in ((0.124, 0.3, 0.0), (0.124, 0.17, 0.5)):
        across = (np.mod(cloth.x / pitch + shift + 0.5, 1) - 0.5) * pitch
        high = np.clip((cloth.hem - 0.05) / tall, 0, 1.2)
        bend = 0.02 * np.sin(high * 5.5) * high
        half = 0.04 * np.clip(1 - high, 0, 1) ** 0.8 * (0.7 + 0.5 * np.sin(high * 3.0 + 0.3))
        inside = np.abs(across - bend) - half
        sew(np.where(high < 1, np.abs(inside + 0.004), 1), 0.0055)
        cloth.blend("#c2501c", 0.75 * smooth(0, -0.012, inside + 0.008) * (high < 1))
    # The eye.
    y = cloth.y - 0.45
    lid = 0.062 * np.clip(1 - (np.abs(cloth.x) / 0.15) ** 1.6, 0, 1)
    inside = np.abs(y) - lid
    near = np.abs(cloth.x) < 0.15
    cloth.blend("#e0792a", smooth(0, -0.01, inside) * near)
    cloth.blend("#f6c65a", smooth(0.055, 0.02, np.hypot(cloth.x, y)) * smooth(0, -0.006, inside) * near)
    cloth.blend("#160808", smooth(0.002, -0.002, np.abs(cloth.x) - 0.013 * np.clip(1 - (y / 0.062) ** 2, 0, 1)) * near * (inside < 0))
    sew(np.where(near, np.abs(inside), 1), 0.0075)
    for i, (reach, lean) in enumerate(((0.19, 0), (0.15, 0.055), (0.115, 0.1))):
        for side in (-1, 1):
            for up in (-1, 1):
                # Horns and spikes round the eye.
                s = np.clip((up * y - 0.05 + 0.014 * i) / (reach - 0.05), 0, 1)
                line = side * (lean + 0.05 * s * s * (i > 0))
                sew(np.where((s > 0) & (s < 1), np.abs(cloth.x - line) + 0.009 * s, 1), 0.0095 if up < 0 else 0.007)
    band(cloth, 0.05, "#b87a24", 0.0035)
    along = np.where(cloth.edge < cloth.hem, cloth.y, cloth.x)
    diamond = np.abs(np.mod(along / 0.045, 1) - 0.5) * 0.045 + np.abs(cloth.border - 0.026)
    cloth.blend("#7a0f16", smooth(0.017, 0.014, diamond))
    cloth.blend(pale, smooth(0.0035, 0.0015, np.abs(diamond - 0.0165)))
    cloth.blend(pale, smooth(0.0035, 0.001, np.abs(cloth.border - 0.046)))
    return cloth


TIERS = (plain, worn_wool, thick_wool, pelt, scaled, dragon)
