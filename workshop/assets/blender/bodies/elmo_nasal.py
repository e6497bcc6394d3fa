"""A pointed helmet with a guard for the nose and a curtain of mail; horns for whoever wants them."""

import numpy as np

from armour import BRASS, DARK, HORN, MAIL, STEEL, rim, run, studs
from field import Clay, smooth, soft_max, soft_min
from suit import Helmet, near


class Nasal(Helmet):
    opening = ((1.5, 1.6, 1.66, 1.72, 1.735), (0.066, 0.07, 0.076, 0.078, 0.05))
    brow, low, flare = 1.733, (1.555, 1.54), 0.02

    def make(self):
        super().make()
        self.point = Clay().limb("Head", (0, 1.78, -0.014), (0, 1.885, -0.014), 0.082, 0.01, 0.03)
        self.guard = Clay().limb("Head", (0, 1.75, 0.112), (0, 1.668, 0.133), 0.011, 0.0135, 0.01)

    def layers(self, p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        turn = np.arctan2(x, z + 0.012)
        band = 0.014 - np.abs(y - 1.747)
        rib = near(np.mod(turn + np.pi / 4, np.pi / 2) - np.pi / 4, 0, 0.1) * (y > 1.755) * smooth(1.88, 1.8, y)
        mail = y < 1.728
        height = np.where(mail, -0.004 + 0.004 * np.sin(turn * 9 + y * 20) * smooth(1.7, 1.6, y), rim(band, 0.007, 0.002) + 0.005 * rib)
        iron = studs(turn, (y - 1.747) / 0.11, np.pi / 9, 0.055)
        guard = self.guard(p) < 0.003
        return height + 0.0035 * iron, np.select([guard, mail, (band > 0) & (iron < 0.1)], [STEEL, MAIL, BRASS], STEEL)

    def __call__(self, p):
        return soft_min(soft_min(super().__call__(p), self.point(p) - np.maximum(self.height(p), 0), 0.02), self.guard(p), 0.004)


class Kettle(Nasal):
    """The guards' own: cheeks and nape are of steel, which shines from afar."""

    opening = ((1.5, 1.6, 1.645, 1.67, 1.69, 1.725, 1.738), (0.04, 0.046, 0.05, 0.058, 0.066, 0.068, 0.055))
    brow, low, flare = 1.735, (1.6, 1.565), 0.0

    def make(self):
        super().make()
        self.guard = Clay().limb("Head", (0, 1.75, 0.112), (0, 1.668, 0.136), 0.011, 0.0145, 0.01)

    def layers(self, p):
        height, stuff = super().layers(p)
        low = p[:, 1] < 1.728
        # The edge round the face would outshine it.
        lined = low & (self.face(p) > -0.006) & (self.guard(p) > 0.003)
        return np.where(low, 0.004 * np.mod((1.728 - p[:, 1]) / 0.042, 1), height), np.select([lined, low], [DARK, STEEL], stuff)


class Horns(Helmet):
    slot = "horns"
    box = ((0.06, 1.7, -0.12), (0.3, 2.06, 0.12))

    def make(self):
        horn = self.horn = Clay()
        bends = [(0.088, 1.775, -0.012), (0.15, 1.805, -0.016), (0.2, 1.87, -0.006), (0.213, 1.96, 0.03)]
        thick = [0.031, 0.026, 0.018, 0.004]
        for i in range(3):
            horn.limb("Head", bends[i], bends[i + 1], thick[i], thick[i + 1], 0.008)

    def __call__(self, p):
        rings = np.sin(p @ np.array((150, 120, 0))) * smooth(0.2, 0.11, p[:, 0])
        return soft_max(self.horn(p) - 0.0015 * rings, 0.085 - p[:, 0], 0.004)

    def hidden(self, points):
        return points[:, 0] < 0.088

    def stuff(self, p):
        return np.where(p[:, 0] < 0.104, BRASS, HORN)

    def label(self, middle, side):
        return np.zeros(len(middle), int)


if __name__ == "__main__":
    from placas import guard

    run({"nasal": Kettle, "horns": Horns}, "Elmo", {"helm": "elmo_nasal", "horns": "Chifres"}, 512, guard)
