"""Full plate over mail: overlapping strips with rolled edges, large shoulders, and a helmet that shows the face."""

import numpy as np

from armour import BRASS, CLOTH, DARK, LEATHER, MAIL, STEEL, lames, on_arm, rim, run, studs
from charts import behind, from_above, round_y
from field import smooth, soft_max, soft_min
from suit import WAIST, Boot, Glove, Helmet, Legwear, Shoulder, Torso, near

NECK = round_y(0, -0.012, 0.085)


class Cuirass(Torso):
    """Breast and back over a skirt of strips, and plated arms."""

    hem = 0.705
    charts = {**Torso.charts, 8: (NECK, 1.2), 9: (behind(NECK), 0.8), 10: (from_above, 0.6)}

    def make(self):
        super().make()
        # Steel spans the hollows beside the spine.
        k = self.build.pick(1, 0.87)
        self.clay.ball("spine_03", (0.075 * k, 1.43, -0.052), (0.135 * k, 0.105, 0.094 * k), 0.05, (0, 0, -12))

    def trunk(self, p, x, front):
        """Breast and back."""
        y = p[:, 1]
        hole = 0.176 - x + 2.4 * np.maximum(1.37 - y, 0)
        inside = np.minimum(np.minimum(y - WAIST, (self.collar(p) - 0.9 - 0.32 * front) * 0.085), hole)
        # A ridge down the middle; below it a fluted plate that ends in a point.
        height = rim(inside, 0.010, 0.004) + 0.011 * np.exp(-np.hypot(x, 0.012) / 0.032) * front
        point = 1.185 + 0.085 * np.exp(-((x / 0.06) ** 1.4)) - 0.05 * smooth(0.1, 0.17, x) - y
        flutes = np.abs(np.sin(np.arctan2(x, y - 0.96) * 8)) * smooth(0.01, 0.03, point)
        height += (rim(point, 0.0045, 0.003, 0.004) + 0.0025 * flutes) * front
        # Flutes spread over the back, between a yoke and hoops.
        yoke = y - 1.405 + 0.07 * np.exp(-((x / 0.07) ** 1.4))
        spread = np.abs(np.sin(np.arctan2(x, y - 1.14) * 6.5))
        height += (rim(yoke, 0.005, 0.003, 0.004) + 0.0042 * spread * smooth(1.2, 1.26, y) * smooth(0, -0.03, yoke)) * (1 - front)
        height += 0.005 * lames(1.235 - y, 0.058) * (1 - front) * smooth(1.236, 1.234, y)
        return height * (inside > 0), np.where(inside > 0, STEEL, MAIL)

    def strips(self, p):
        """The skirt: each strip hangs from the one above, riveted here and there."""
        y, turn = p[:, 1], np.arctan2(np.abs(p[:, 0]), p[:, 2])
        over = y - 0.815 + 0.045 * np.exp(-(((turn - 0.62) / 0.36) ** 4))
        part = lames(WAIST - y + 0.004 * np.cos(turn * 2), 0.056)
        height = (0.008 + 0.009 * part) * smooth(0, 0.003, over) + 0.003 * near(over, 0.005, 0.003)
        rivets = studs(turn, (part - 0.45) * 0.37, np.pi / 4, 0.045) * (over > 0)
        return height + 0.003 * rivets, np.select([rivets > 0.1, over > 0, y > 0.768], [BRASS, STEEL, MAIL], CLOTH)

    def arms(self, x, y):
        upper, lower = np.minimum(x - 0.28, 0.432 - x), np.minimum(x - 0.498, 0.69 - x)
        height = rim(upper, 0.006, 0.003) + rim(lower, 0.006, 0.003) + 0.003 * near(y, 1.5, 0.012) * (lower > 0)
        return height, np.where((upper > 0) | (lower > 0), STEEL, MAIL)

    def layers(self, p):
        x, y = self.along(p), p[:, 1]
        height, stuff = self.trunk(p, x, smooth(-0.02, 0.04, p[:, 2]))
        for where, (own, made) in ((y < WAIST, self.strips(p)), (on_arm(x, y), self.arms(x, y))):
            height, stuff = np.where(where, own, height), np.where(where, made, stuff)
        belt = np.abs(y - WAIST - 0.002) < 0.012
        return height, np.select([belt, (self.cop(p) < 0.004) | (self.gorget(p) < 0.003)], [DARK, STEEL], stuff)

    def cop(self, p):
        """The elbow's dome, with a fan on its outer side."""
        at = np.stack([self.along(p), p[:, 1], p[:, 2]], 1)
        q, k = at - np.array((0.465, 1.45, -0.044), "f4"), self.build.pick(1, 0.88)
        dome = np.linalg.norm(q / np.array((0.047, 0.057 * k, 0.055 * k), "f4"), axis=1) * 0.05 - 0.05
        dome = dome - 0.003 * np.exp(-((q[:, 0] / 0.006) ** 2))
        fan = at - np.array((0.465, 1.505, -0.052), "f4")
        return soft_min(dome, np.linalg.norm(fan / np.array((0.042, 0.012, 0.044), "f4"), axis=1) * 0.014 - 0.014, 0.01)

    def gorget(self, p):
        """A collar of two rings that open upward."""
        x, y, z = p[:, 0], p[:, 1], p[:, 2]
        up = np.clip((y - 1.47) / 0.085, 0, 1)
        wide = 0.104 - 0.028 * np.sqrt(up) + 0.012 * np.maximum(up - 0.7, 0) + 0.004 * (1 - lames(y - 1.47, 0.042))
        back = smooth(0, -0.07, z)
        ring = np.hypot(x, (z + 0.016 - 0.014 * up) * 0.98) - (wide + 0.008 * back) * self.build.pick(1, 0.92)
        return soft_max(soft_max(ring, y - 1.553 + 0.14 * z - 0.016 * back, 0.006), 1.44 - y, 0.006)

    def __call__(self, p):
        return soft_min(soft_min(super().__call__(p), self.cop(p), 0.003), self.gorget(p), 0.006)

    def label(self, middle, side):
        """The collar stands over the shoulders: it has parts of its own."""
        collar = np.abs(self.gorget(middle)) < 0.008
        round_ = np.where(side[:, 1] > 0.6, 10, np.where(middle[:, 2] > -0.012, 8, 9))
        return np.where(collar, round_, super().label(middle, side))


class Pauldron(Shoulder):
    """A fluted dome with a comb and a standing rim toward the neck, over three strips."""

    ends = (-24, 127)

    def layers(self, p):
        q, way, _ = self.about(p)
        top = way < 46
        height = np.where(top, 0.004, 0.012 * lames(way - 46, 27))
        height += 0.007 * np.exp(-((q[:, 2] / 0.008) ** 2)) * top + 0.013 * near(way, -18, 6)
        flutes = np.abs(np.sin(np.arctan2(q[:, 2], 0.07 + q[:, 0]) * 5))
        height += 0.0028 * flutes * top * smooth(-20, 10, way)
        rivets = self.rivets(q, (way - 40) * 0.0018, 0.034)
        return height + 0.0035 * rivets, np.where(rivets > 0.1, BRASS, STEEL)


class Gauntlet(Glove):
    """Plated fingers and a broad back of the hand, on a leather palm."""

    def layers(self, p):
        far, back = self.hand(p)
        height = back * (0.003 + 0.0035 * lames(0.2 - far, 0.0235) * smooth(0.03, 0.05, far))
        height += (0.0035 * np.exp(-(((far + 0.125) / 0.005) ** 2)) + 0.003 * lames(far + 0.065, 0.03)) * (far < 0.02)
        return height, np.where((back < 0.3) & (far > 0.02), LEATHER, STEEL)


class Greaves(Legwear):
    """Plates on thigh and shin, a cop on the knee, and mail between."""

    def layers(self, p):
        x, y, turn = p[:, 0], p[:, 1], self.turn(p)
        thigh = np.minimum(np.minimum(y - 0.555, 0.84 + 1.7 * np.maximum(x - 0.1, 0) - y), (1.9 - np.abs(turn)) * 0.07)
        shin = np.minimum(y - 0.1, 0.435 - y)
        steel = (thigh > 0) | (shin > 0)
        height = rim(thigh, 0.007, 0.003) + rim(shin, 0.0055, 0.003) + 0.005 * np.exp(-((turn / 0.12) ** 2)) * steel
        return height, np.select([y < 0.095, steel | (self.knee(p) < 0.003)], [LEATHER, STEEL], MAIL)

    def knee(self, p):
        """A pointed dome with a wing, and a strip above and below it."""
        q = p - np.array((0.097, 0.497, 0.022), "f4")
        x, y, z = q.T
        dome = np.linalg.norm(q / np.array((0.062, 0.05, 0.056), "f4"), axis=1) * 0.055 - 0.055
        dome = dome - 0.004 * np.exp(-((y / 0.006) ** 2)) - 0.005 * np.exp(-((x / 0.008) ** 2))
        wing = p - np.array((0.163, 0.497, -0.005), "f4")
        wing = np.linalg.norm(wing / np.array((0.011, 0.044, 0.046), "f4"), axis=1) * 0.014 - 0.014
        band = np.maximum(np.maximum(self.clay(p) - 0.011, np.abs(np.abs(y) - 0.052) - 0.016), -0.02 - z)
        return np.minimum(soft_min(dome, wing, 0.012), band)

    def __call__(self, p):
        return soft_min(super().__call__(p), self.knee(p), 0.003)


class Sabatons(Boot):
    """Strips from the toes to the shin."""

    def layers(self, p):
        y, z = p[:, 1], p[:, 2]
        shin = smooth(0.11, 0.125, y)
        height = 0.006 * np.exp(-((Legwear.turn(p) / 0.12) ** 2)) * shin + 0.004 * np.exp(-(((y - 0.352) / 0.005) ** 2))
        height += 0.006 * lames(0.24 - z - 0.3 * y, 0.034) * (1 - shin) * smooth(0.0, 0.03, z) * smooth(0.02, 0.03, y)
        return height + 0.005 * lames(0.16 - y, 0.05) * (y < 0.16) * (y > 0.11), np.full(len(p), STEEL)


class Barbute(Helmet):
    """A skull with a high comb, cheeks that leave the face open, and a crest in the wearer's colour."""

    flare = 0.02

    def crest(self, p):
        """Horsehair that stands on the comb and falls over the nape."""
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        turn = np.arctan2(y - 1.735, -z - 0.014)
        out = np.hypot(y - 1.735, z + 0.014)
        reach = np.interp(turn, (-0.9, -0.5, 0.2, 1.2, 2.0, 2.3), (0.13, 0.168, 0.182, 0.18, 0.17, 0.13))
        strands = np.sin(turn * 80 + 3 * np.sin(out * 60 + turn * 5))
        half = (0.025 + 0.004 * np.sin(turn * 7) * smooth(0.13, 0.17, out)) * smooth(2.6, 1.7, turn)
        d = soft_max(out - reach - 0.0025 * strands, x - half - 0.0011 * strands, 0.014) - 0.0008 * np.sin(x * 900)
        return soft_max(d, np.maximum(-0.85 - turn, turn - 2.25) * 0.12, 0.01).astype("f4")

    def __call__(self, p):
        return soft_min(super().__call__(p), self.crest(p), 0.002)

    def layers(self, p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        height = 0.012 * np.exp(-((x / 0.012) ** 2)) * smooth(1.7, 1.78, y) * smooth(0.115, 0.05, z)
        height += rim(-self.face(p), 0.0, 0.005, 0.006) * (z > 0) + rim(self.foot(p), 0.0, 0.004, 0.006)
        rivets = studs(np.arctan2(x, z) * 0.11, y - 1.752, 0.029, 0.0055)
        # The crest hides the comb: in light copies, too, all there is hair.
        turn = np.arctan2(y - 1.735, -z - 0.014)
        hair = (self.crest(p) < 0.0015) | ((x < 0.028) & (turn > -0.8) & (turn < 2.15))
        return height + 0.0035 * rivets, np.select([hair, rivets > 0.1], [CLOTH, BRASS], STEEL)


FORMS = {"cuirass": Cuirass, "pauldron": Pauldron, "gauntlet": Gauntlet, "greaves": Greaves, "sabatons": Sabatons, "helm": Barbute}

if __name__ == "__main__":
    run(FORMS, "Placas")
