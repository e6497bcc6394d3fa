"""Mail over a quilted coat: shirt and leggings, with a little steel on shoulders and knees."""

import numpy as np

from armour import BRASS, CLOTH, DARK, LEATHER, MAIL, STEEL, lames, on_arm, rim, run, studs
from field import smooth, soft_min
from suit import WAIST, Legwear, Shoulder, Torso, near


def quilt(across, along, pitch=0.026):
    """Padded cloth, sewn in lines: its height, with a hem now and then."""
    return 0.0035 * np.sqrt(np.abs(np.sin(np.pi * across / pitch))) + 0.0006 * np.sin(along * 190)


class Hauberk(Torso):
    hem, cuff, thick = 0.68, 0.66, 0.002

    def layers(self, p):
        x, y, z = self.along(p), p[:, 1], p[:, 2]
        turn = np.arctan2(np.abs(p[:, 0]), z)
        arm = on_arm(x, y)
        # The mail ends above the elbow and above the coat's hem, in small points.
        points = 0.008 * np.abs(np.sin(turn * 9))
        over = np.where(arm, 0.452 + 0.006 * np.abs(np.sin(np.arctan2(z + 0.035, y - 1.448) * 4)) - x, y - 0.765 - points)
        pad = np.where(arm, quilt(np.arctan2(z + 0.035, y - 1.448) * 0.05, x), quilt(turn * 0.17, y))
        # It hangs in soft folds, fuller over the belt.
        sag = 0.004 * np.sin(turn * 8 + 2 * np.sin(y * 17)) * (0.4 + near(y, 0.86, 0.12)) + 0.008 * near(y, WAIST + 0.045, 0.022)
        height = np.where(over > 0, rim(over, 0.007, 0.002) + np.where(arm, 0, sag), pad)
        stuff = np.where(over > 0, MAIL, CLOTH)
        # A wide collar of finer links, bound with leather.
        collar = self.collar(p)
        cape = (1.95 + 0.1 * np.abs(np.sin(np.arctan2(x, z - 0.02) * 6)) - collar) * 0.085
        height += rim(cape, 0.006, 0.002)
        bound = (collar < 1.17) & ~arm
        height += 0.004 * bound
        # Belt and buckle.
        belt = 0.019 - np.abs(y - WAIST)
        strap = (belt > 0) & ~arm
        height = np.where(strap, rim(belt, 0.009, 0.002, 0.004), height)
        front = (z > 0) & ~arm
        buckle = front & (np.abs(np.maximum(x / 0.03, np.abs(y - WAIST) / 0.026) - 0.86) < 0.14)
        height = np.where(buckle, 0.015, height)
        studded = studs(turn, (y - WAIST) / 0.15, 0.28, 0.035) * strap * (x > 0.05)
        height += 0.003 * studded
        stuff = np.select([buckle | (studded > 0.1), strap, bound], [BRASS, DARK, LEATHER], stuff)
        return height, stuff


class Spaulder(Shoulder):
    """A small dome of steel and two strips, on a leather edge."""

    radii = np.array((0.092, 0.098, 0.098), "f4")
    ends, half = (-26, 112), 0.084

    def layers(self, p):
        q, way, _ = self.about(p)
        top = way < 50
        height = np.where(top, 0.004, 0.01 * lames(way - 50, 29)) + 0.005 * near(q[:, 2], 0, 0.008) * top
        height += 0.003 * self.rivets(q, (way - 43) * 0.0016, 0.032)
        return height, np.where((way < -19) | (way > 106), LEATHER, STEEL)


class Chausses(Legwear):
    def layers(self, p):
        y, turn = p[:, 1], self.turn(p)
        garter = 0.011 - np.minimum(np.abs(y - 0.425), np.abs(y - 0.6))
        height = 0.003 + rim(garter, 0.005, 0.001, 0.003) + 0.002 * np.sin(turn * 5 + y * 40) * smooth(0.45, 0.6, y)
        ties = (garter > 0) & (np.abs(turn) < 0.22)
        stuff = np.select([self.knee(p) < 0.003, ties, (garter > 0) | (y < 0.095)], [STEEL, BRASS, LEATHER], MAIL)
        return height + 0.003 * ties, np.where(y > 0.93, DARK, stuff)

    def knee(self, p):
        q = p - np.array((0.097, 0.505, 0.022), "f4")
        dome = np.linalg.norm(q / np.array((0.056, 0.05, 0.054), "f4"), axis=1) * 0.052 - 0.052
        return np.maximum(dome, -0.012 - q[:, 2]) - 0.004 * near(q[:, 1], 0, 0.007)

    def __call__(self, p):
        return soft_min(super().__call__(p), self.knee(p), 0.003)


FORMS = {"hauberk": Hauberk, "spaulder": Spaulder, "chausses": Chausses}

if __name__ == "__main__":
    run(FORMS, "Malha")
