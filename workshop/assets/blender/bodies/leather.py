"""Hardened leather, sewn and studded with iron, over cloth."""

import numpy as np

from armour import BRASS, CLOTH, DARK, LEATHER, STEEL, TAN, lames, on_arm, rim, run, studs
from field import smooth
from suit import WAIST, Boot, Glove, Helmet, Legwear, Shoulder, Torso, near


def strap(off, half, height=0.005):
    """A strap's height, `off` from its middle, and whether it lies there."""
    return rim(half - np.abs(off), height, 0.001, 0.003), np.abs(off) < half


def seam(off):
    """A groove between two rows of stitches."""
    return -0.002 * near(off, 0, 0.0016) + 0.0008 * near(np.abs(off), 0.005, 0.0016)


class Jerkin(Torso):
    """A laced jerkin with a yoke and two belts, over strips; sleeves and skirt of cloth, and bracers."""

    hem, cuff, thick = 0.725, 0.695, 0.003

    def breast(self, x, y, z, turn):
        yoke = (2.35 - self.collar(np.stack([x, y, z], 1))) * 0.085
        front = z > 0.02
        height = 0.004 + rim(yoke, 0.005, 0.0015, 0.003) + seam(x - 0.088 - 0.1 * np.maximum(y - 1.2, 0))
        # The front is closed with laces.
        gap = (x < 0.009) & front & (yoke < 0)
        lace = gap & (np.abs(np.mod(y, 0.034) - 0.017 - (x - 0.0045) * 0.8) < 0.0045)
        height += np.where(lace, 0.004, np.where(gap, -0.005, 0)) + 0.002 * near(x, 0.014, 0.003) * (front & (yoke < 0))
        iron = studs(turn, (yoke - 0.009) / 0.15, 0.21, 0.034) * (yoke > 0)
        stuff = np.select([lace, gap, yoke > 0], [TAN, DARK, DARK], LEATHER)
        return height + 0.0035 * iron, np.where(iron > 0.1, STEEL, stuff)

    def skirt_strips(self, y, turn):
        """A row of hanging strips over the shirt's own skirt."""
        wide = np.pi / 11
        off = np.mod(turn, wide)
        low = 0.893 - 0.014 * near(off, wide / 2, 0.08)
        strip = (y > low) & (off > 0.022) & (off < wide - 0.022)
        folds = 0.007 * np.sin(turn * 8 + 1.2 * np.sin(y * 11)) * smooth(0.92, 0.78, y)
        trim = y < self.hem + 0.018
        height = np.where(strip, 0.013 - 0.006 * near(np.minimum(off, wide - off), 0, 0.03), folds + 0.002 * trim)
        iron = studs(turn, (y - low - 0.014) / 0.16, wide, 0.05) * strip
        return height + 0.004 * iron, np.select([iron > 0.1, strip, trim], [STEEL, TAN, TAN], CLOTH)

    def sleeves(self, x, y, z):
        turn = np.arctan2(z + 0.035, y - 1.448)
        folds = 0.003 * np.sin(x * 120 + 2 * np.sin(turn * 2 + x * 30)) * smooth(0.22, 0.3, x)
        bracer = np.minimum(x - 0.505, 0.69 - x)
        bands = [strap(x - at, 0.009, 0.004) for at in (0.535, 0.595, 0.655)]
        over = bands[0][1] | bands[1][1] | bands[2][1]
        height = rim(bracer, 0.007, 0.002) + sum(band for band, _ in bands)
        buckle = over & (np.abs(turn - 0.5) < 0.16)
        stuff = np.select([buckle, over], [STEEL, DARK], LEATHER)
        return np.where(bracer > 0, height + 0.003 * buckle, folds), np.where(bracer > 0, stuff, CLOTH)

    def layers(self, p):
        x, y, z = self.along(p), p[:, 1], p[:, 2]
        turn = np.arctan2(np.abs(p[:, 0]), z)
        height, stuff = self.breast(x, y, z, turn)
        for where, (own, made) in ((y < WAIST, self.skirt_strips(y, turn)), (on_arm(x, y), self.sleeves(x, y, z))):
            height, stuff = np.where(where, own, height), np.where(where, made, stuff)
        for middle, half in ((WAIST, 0.021), (WAIST + 0.075, 0.012)):
            lies = np.abs(y - middle) < half
            height = np.where(lies, 0.011 + strap(y - middle, half, 0.004)[0], height)
            buckle = lies & (z > 0) & (np.abs(np.maximum(x / 0.028, np.abs(y - middle) / half) - 0.82) < 0.18) & (x < 0.03)
            height, stuff = height + 0.004 * buckle, np.select([buckle, lies], [BRASS, DARK], stuff)
        return height, stuff


class Layers(Shoulder):
    """Four strips of thick leather, each with an edge of studs."""

    radii = np.array((0.1, 0.106, 0.106), "f4")
    ends, half = (-34, 122), 0.094

    def layers(self, p):
        q, way, _ = self.about(p)
        pitch = 36
        step = lames(way + 34, pitch)
        height = 0.013 * step + 0.002 * near(step, 0.9, 0.06)
        iron = self.rivets(q, (step - 0.76) * pitch * 0.0018, 0.03)
        return height + 0.004 * iron, np.select([iron > 0.1, step > 0.9], [STEEL, DARK], LEATHER)


class Gloves(Glove):
    def layers(self, p):
        far, back = self.hand(p)
        turn = np.arctan2(p[:, 2] + 0.035, p[:, 1] - 1.448)
        pad = np.minimum(np.minimum(far - 0.022, 0.09 - far), 0.034 - np.abs(p[:, 2] + 0.035)) * (back > 0.5)
        hem = near(far, -0.122, 0.006)
        band, lies = strap(far + 0.01, 0.009, 0.004)
        iron = studs(p[:, 2] + 0.035 + 0.5, far - 0.078, 0.02, 0.005) * (pad > 0)
        height = rim(pad, 0.005, 0.001, 0.003) + 0.003 * hem + band + 0.004 * iron + 0.0008 * np.sin(turn * 9) * (far < 0)
        return height, np.select([iron > 0.1, lies, (pad > 0) | (hem > 0.4)], [STEEL, DARK, TAN], LEATHER)


class Leggings(Legwear):
    """Dark trousers with plates of leather before thigh and knee."""

    def layers(self, p):
        y, turn = p[:, 1], self.turn(p)
        thigh = np.minimum(np.minimum(y - 0.57, 0.86 - y), (1.5 - np.abs(turn - 0.3)) * 0.07)
        knee = np.minimum(0.046 - np.abs(y - 0.5), (1.15 - np.abs(turn)) * 0.06)
        shin = np.minimum(y - 0.1, 0.43 - y)
        height = 0.002 * np.sin(y * 60 + 3 * np.sin(turn * 2 + y * 9)) + rim(thigh, 0.007, 0.002)
        height += rim(knee, 0.011, 0.002) + rim(shin, 0.003, 0.001) + seam(turn * 0.07) * (thigh > 0)
        iron = studs(y + 0.01, (np.abs(turn - 0.3) - 1.32) * 0.07, 0.045, 0.006) * (thigh > 0)
        bands = np.minimum(np.abs(y - 0.62), np.abs(y - 0.78))
        lies = (bands < 0.009) & (thigh < 0)
        height += 0.004 * lies + 0.0035 * iron
        return height, np.select([iron > 0.1, knee > 0, thigh > 0], [STEEL, TAN, LEATHER], DARK)


class Boots(Boot):
    """Tall boots with a turned top and three straps."""

    def layers(self, p):
        y, turn = p[:, 1], Legwear.turn(p)
        cuff = y - 0.305
        height = rim(cuff, 0.007, 0.002, 0.004) + seam(turn * 0.06 - 0.09) * (y > 0.1)
        height += 0.0015 * np.sin(y * 150 + 2 * np.sin(turn * 2)) * smooth(0.2, 0.1, y) * smooth(0.05, 0.08, y)
        off = np.mod(y - 0.125, 0.06) - 0.03
        lies = (np.abs(off) < 0.008) & (y > 0.13) & (y < 0.29)
        buckle = lies & (np.abs(turn - 1.1) < 0.17)
        return height + 0.004 * lies + 0.003 * buckle, np.select([buckle, lies, cuff > 0], [BRASS, DARK, TAN], LEATHER)


class Cap(Helmet):
    """Four sewn panels under crossed straps, with a studded band and cheek flaps."""

    opening = ((1.56, 1.6, 1.63, 1.66, 1.7, 1.725, 1.735), (0.056, 0.058, 0.063, 0.068, 0.072, 0.073, 0.05))
    brow, low, flare = 1.733, (1.615, 1.575), 0.012

    def layers(self, p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        turn = np.arctan2(x, z + 0.012)
        band = 0.013 - np.abs(y - 1.752)
        over = (np.minimum(x, np.abs(z + 0.014)) < 0.011) & (y > 1.76)
        height = -0.003 + rim(band, 0.007, 0.002, 0.004) + 0.005 * over + seam((turn - 0.8) * 0.1) * (y > 1.765)
        height += rim(-self.face(p), 0.0, 0.004, 0.005) * (z > 0) + rim(self.foot(p), 0.0, 0.003, 0.005)
        iron = studs(turn, (y - 1.752) / 0.11, np.pi / 10, 0.05)
        iron = np.maximum(iron, np.clip(1 - (np.hypot(x, z + 0.014) / 0.016) ** 2, 0, 1) * (y > 1.8))
        return height + 0.004 * iron, np.select([iron > 0.1, (band > 0) | over], [STEEL, DARK], LEATHER)


FORMS = {"jerkin": Jerkin, "layers": Layers, "gloves": Gloves, "leggings": Leggings, "boots": Boots, "cap": Cap}

if __name__ == "__main__":
    run(FORMS, "Couro")
