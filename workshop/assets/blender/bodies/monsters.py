"""
The monsters that stand and walk like people. The folder's name says which one is asked for.

    monsters.py shape FOLDER SEX
    monsters.py paint FOLDER SEX DETAIL
"""

import os
import sys

import numpy as np

from armour import BRASS, CLOTH, DARK, HORN, LEATHER, LINEN, MAIL, STEEL, TAN, WOOL, noise, rim, run, studs
from clothes import wave
from elmo_nasal import Horns, Nasal
from field import Clay, smooth, soft_max, soft_min
from figure import linear
from folk import Belt, Bracer, Cap, Cloak, Cowl, Dress, Sash, Shirt, TallBoots, Trousers
from hulk import Kilt
from monster import Bones, Flesh, Swollen, by_part, ear, fang, skeleton, teeth
from person import EYE
from plate import Cuirass, Gauntlet, Greaves, Pauldron, Sabatons
from suit import Helmet, Torso


def ragged(kind, hem, deep=0.07, holes=0.35):
    """The same garment in rags: torn at the hem, with holes."""

    class Ragged(kind):
        def __call__(self, p):
            y = p[:, 1]
            turn = np.arctan2(np.abs(p[:, 0]), p[:, 2])
            low = hem + deep * (0.5 + 0.5 * np.sin(turn * 11 + 2 * np.sin(turn * 5))) + 0.02 * noise(p, 0.03)
            hole = (noise(p * (1, 0.6, 1), 0.05) - (1 - holes)) * 0.05
            return soft_max(super().__call__(p), np.maximum(low - y, hole), 0.003)

    return Ragged


class Robe(Torso):
    """A long robe with wide sleeves and borders of gold."""

    hem, cuff, thick = 0.93, 0.71, 0.006

    def make(self):
        super().make()
        elbow, wrist = self.build.elbow, self.build.wrist
        self.clay.limb("lowerarm", (elbow - 0.03, 1.435, -0.035), (wrist, 1.395, -0.035), 0.062, 0.098, 0.04)

    def layers(self, p):
        x, y, z = self.along(p), p[:, 1], p[:, 2]
        turn = np.arctan2(np.abs(p[:, 0]), z)
        folds = wave(p, (52, 9, 30), (9, 40, 26)) * 0.004 + 0.003 * np.sin(turn * 15)
        border = (x > 0.685) | ((z > 0) & (np.abs(p[:, 0]) < 0.02) & (x < 0.2))
        return folds + 0.003 * border, np.where(border, BRASS, CLOTH)


class Gown(Dress):
    """Down to the ground, without an apron."""

    hem = 0.035
    box = ((0, 0.02, -0.36), (0.36, 1.06, 0.38))

    def layers(self, p):
        x, y = np.abs(p[:, 0]), p[:, 1]
        turn = np.arctan2(x, p[:, 2])
        low = smooth(1.0, 0.3, y)
        folds = (0.02 * np.sin(turn * 7 + 0.8 * np.sin(y * 6)) + 0.006 * np.sin(turn * 17 + 2)) * low
        border = ((p[:, 2] > 0) & (x < 0.024)) | (y < 0.09)
        return folds + 0.003 * border, np.where(border, BRASS, CLOTH)


class Capuz(Helmet):
    """A deep hood."""

    slot = "body"
    opening = ((1.5, 1.58, 1.62, 1.7, 1.75, 1.78), (0.03, 0.058, 0.07, 0.078, 0.07, 0.045))
    brow, low, flare = 1.772, (1.52, 1.47), 0.045

    def layers(self, p):
        edge = rim(-self.face(p), 0.0, 0.014, 0.01) * (p[:, 2] > 0)
        return 0.012 + 0.005 * np.sin(p[:, 1] * 60 + 3 * np.sin(np.arctan2(np.abs(p[:, 0]), p[:, 2]) * 2)) + edge, np.full(len(p), CLOTH)


class Topping(Helmet):
    """What stands on a head, of one stuff."""

    slot = "body"
    made = BRASS

    def layers(self, p):
        return np.zeros(len(p)), np.full(len(p), self.made)


class Crown(Topping):
    """A ring of uneven spikes."""

    box = ((0, 1.72, -0.16), (0.14, 1.96, 0.14))

    def __call__(self, p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2] + 0.01
        turn = np.arctan2(x, z)
        ring = np.abs(np.hypot(x / 0.094, z / 0.11) - 1 - 0.35 * np.maximum(y - 1.77, 0)) * 0.1 - 0.0065
        spike = np.abs(np.mod(turn / (np.pi / 6), 1) - 0.5)
        top = 1.785 + (0.115 - 0.02 * np.cos(turn * 3)) * np.clip(1 - spike * 2.3, 0, 1) ** 1.3
        return soft_max(ring, np.maximum(1.75 - y, y - top), 0.003)

    def hidden(self, points):
        return np.zeros(len(points), bool)


class Icicles(Crown):
    """A crown of ice round a hood: tall, and pale from afar."""

    made = HORN
    box = ((0, 1.74, -0.2), (0.2, 2.08, 0.2))

    def __call__(self, p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2] + 0.012
        turn = np.arctan2(x, z)
        ring = np.abs(np.hypot(x / 0.112, z / 0.13) - 1 - 0.9 * np.maximum(y - 1.785, 0)) * 0.115 - 0.011 * (1 - 2.2 * np.maximum(y - 1.8, 0))
        spike = np.abs(np.mod(turn / (np.pi / 5), 1) - 0.5)
        top = 1.805 + (0.2 - 0.05 * np.cos(turn * 5)) * np.clip(1 - spike * 2.2, 0, 1)
        return soft_max(ring, np.maximum(1.768 - y, y - top), 0.003)


class Rime(Cowl):
    """Frost that lies thick on the shoulders, over the collar."""

    def layers(self, p):
        height, stuff = super().layers(p)
        return height + 0.011 + 0.007 * noise(p, 0.03), np.full(len(stuff), LINEN)


class Skullcap(Topping):
    """An iron bowl with a rim, a comb and a brow band: it reads from above."""

    made = STEEL
    box = ((0, 1.66, -0.18), (0.15, 1.9, 0.16))

    def make(self):
        super().make()
        self.bowl = Clay().ball("Head", (0, 1.74, -0.012), (0.094, 0.102, 0.113), 0.02)

    def edge(self, p):
        """Metres above the lower edge, which is deeper behind."""
        return p[:, 1] - 1.752 + 0.05 * smooth(0.05, -0.09, p[:, 2])

    def layers(self, p):
        x, edge = np.abs(p[:, 0]), self.edge(p)
        turn = np.arctan2(x, p[:, 2] + 0.012)
        band = edge < 0.02
        iron = studs(turn, (edge - 0.01) / 0.11, np.pi / 7, 0.06)
        comb = 0.011 * np.exp(-((x / 0.011) ** 2)) * ~band
        return rim(0.02 - edge, 0.003, 0.0) + comb + 0.003 * iron, np.where(band & (iron < 0.1), DARK, STEEL)

    def __call__(self, p):
        return soft_max(self.bowl(p) - self.height(p), -self.edge(p), 0.003)

    def hidden(self, points):
        return self.body(points) < -0.004


class Warhelm(Skullcap):
    """The same with cheeks, over a face that is to be seen."""

    box = ((0, 1.56, -0.2), (0.17, 1.9, 0.17))

    def make(self):
        super().make()
        self.bowl.ball("Head", (0, 1.738, -0.012), (0.1, 0.108, 0.118), 0.02)
        self.bowl.limb("Head", (0, 1.73, -0.02), (0, 1.6, -0.035), 0.103, 0.116, 0.03)

    def edge(self, p):
        """Open from ear to ear."""
        return p[:, 1] - 1.742 + 0.15 * smooth(0.045, 0.01, p[:, 2])

    def layers(self, p):
        x, band = np.abs(p[:, 0]), self.edge(p) < 0.02
        comb = 0.013 * np.exp(-((x / 0.013) ** 2)) * ~band
        return rim(0.02 - self.edge(p), 0.007, 0.0) + comb, np.where(band, BRASS, STEEL)


class Great(Horns):
    """Horns as wide as shoulders."""

    box = ((0.06, 1.68, -0.14), (0.36, 2.14, 0.16))

    def make(self):
        horn = self.horn = Clay()
        bends = [(0.086, 1.785, -0.012), (0.17, 1.8, -0.02), (0.25, 1.87, -0.01), (0.285, 1.96, 0.02), (0.27, 2.06, 0.07)]
        thick = [0.042, 0.038, 0.031, 0.021, 0.004]
        for i in range(4):
            horn.limb("Head", bends[i], bends[i + 1], thick[i], thick[i + 1], 0.008)


class Tusks(Topping):
    """Large enough to be seen from above."""

    made, step = HORN, 0.0028
    box = ((0.004, 1.59, 0.05), (0.06, 1.7, 0.17))

    def make(self):
        super().make()
        self.tusk = Clay().limb("Head", (0.028, 1.611, 0.094), (0.036, 1.638, 0.126), 0.0125, 0.0115, 0.004)
        self.tusk.limb("Head", (0.036, 1.638, 0.126), (0.045, 1.678, 0.134), 0.0115, 0.002, 0.004)

    def __call__(self, p):
        return self.tusk(p)

    def hidden(self, points):
        return self.body(points) < -0.004

    def label(self, middle, side):
        return np.zeros(len(middle), int)


class Tusked(Flesh):
    """Eyes lie in the brow's shade; tusks are a form of their own."""

    def marks(self, p, colour):
        q = np.column_stack([np.abs(p[:, 0]), p[:, 1:]]) - np.array(EYE)
        dark = smooth(1.0, 0.45, np.hypot(q[:, 0] / 0.034, (q[:, 1] - 0.003) / 0.022))[:, None] * (p[:, 2:] > 0.05)
        mouth = smooth(0.0045, 0.002, np.abs(p[:, 1] - 1.627 + 3 * p[:, 0] ** 2))[:, None] * (np.abs(p[:, :1]) < 0.036) * (p[:, 2:] > 0.06)
        return colour * (1 - 0.85 * np.maximum(dark, mouth))


class Heavy(Pauldron):
    """Shoulders for those who have some."""

    middle = np.array((0.222, 1.43, -0.036), "f4")
    radii = np.array((0.142, 0.13, 0.15), "f4")
    half = 0.135


class Spiked(Heavy):
    """The same with three spikes."""

    def make(self):
        spikes = self.spikes = Clay()
        for way, side in (((0.35, 0.94), 0.0), ((0.62, 0.76), 0.085), ((0.62, 0.76), -0.085)):
            root = self.middle + np.array((way[0] * 0.1, way[1] * 0.1, side))
            spikes.limb("upperarm", root, root + np.array((way[0] * 0.15, way[1] * 0.15, side * 0.7)), 0.026, 0.002, 0.004)

    def __call__(self, p):
        return soft_min(super().__call__(p), self.spikes(p), 0.004)

    def hidden(self, points):
        return super().hidden(points) & (self.spikes(points) > 0.004)


class Fanged(Spiked):
    """Wider ones, with spikes of bone."""

    middle = np.array((0.25, 1.44, -0.036), "f4")
    radii = np.array((0.172, 0.15, 0.178), "f4")
    half = 0.15

    def stuff(self, p):
        return np.where(self.spikes(p) < 0.003, HORN, super().stuff(p))


class Harness(Cuirass):
    """Breast and back alone, for a trunk like a barrel: arms are bare."""

    cuff = 0.225

    def make(self):
        super().make()
        self.clay.ball("spine_03", (0.07, 1.385, -0.02), (0.19, 0.135, 0.16), 0.06)

    def cop(self, p):
        return np.full(len(p), 0.05, "f4")

    def strips(self, p):
        """Below the plates hangs cloth, and not mail."""
        height, stuff = super().strips(p)
        return height, np.where(stuff == MAIL, CLOTH, stuff)


class Blackened:
    """Steel that took no polish: feet are dark."""

    def stuff(self, p):
        stuff = super().stuff(p)
        return np.where(stuff == STEEL, DARK, stuff)


class BlackGreaves(Blackened, Greaves):
    pass


class BlackSabatons(Blackened, Sabatons):
    pass


class Mohawk(Topping):
    """A comb of stiff hair."""

    made = DARK
    box = ((0, 1.66, -0.2), (0.03, 1.93, 0.12))

    def __call__(self, p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2] + 0.014
        turn = np.arctan2(y - 1.72, -z)
        out = np.hypot(y - 1.72, z)
        high = np.interp(turn, (-0.6, 0.0, 0.9, 1.8, 2.35), (0.1, 0.125, 0.165, 0.155, 0.1))
        locks = np.sin(turn * 44 + 4 * np.sin(out * 50))
        return soft_max(soft_max(out - high - 0.006 * locks, x - 0.0155 - 0.003 * locks, 0.006), np.maximum(-0.6 - turn, turn - 2.35) * 0.1, 0.006)

    def hidden(self, points):
        return self.body(points) < -0.004


class Rotten(Flesh):
    """Dead skin with wounds."""

    def marks(self, p, colour):
        wound = smooth(0.42, 0.62, noise(p, 0.055)) * smooth(0.1, 0.5, noise(p + 7, 0.16))
        vein = smooth(0.05, 0.0, np.abs(noise(p, 0.03))) * smooth(0.0, 0.4, noise(p + 3, 0.12))
        colour = colour * (1 - 0.35 * vein[:, None] * np.array((1, 0.8, 0.5)))
        return colour * (1 - wound[:, None]) + linear("#4a1712") * wound[:, None]


class Zombie(Rotten):
    tone, eyes = "#8f9470", "#d6e86a"


class Ghoul(Rotten):
    tone, eyes = "#a59d94", "#ff9a4a"

    def marks(self, p, colour):
        colour = super().marks(p, colour)
        return np.where(teeth(p)[:, None] & (np.mod(np.abs(p[:, 0]), 0.007) > 0.0015)[:, None], linear("#d6c79c"), colour)


class Jerkin(ragged(Shirt, 0.68, 0.07, 0)):
    """Torn at the hem alone."""

    over_trousers = True


class Loin(ragged(Shirt, 0.66, 0.1, 0)):
    """What is left of a garment: a rag round the hips."""

    over_trousers = True

    def __call__(self, p):
        return soft_max(super().__call__(p), p[:, 1] - 1.055, 0.004)


class Stout(TallBoots):
    """Wide enough for any leg, and the trousers on it."""

    def make(self):
        super().make()
        plain = self.leg
        self.leg = lambda p: np.minimum(plain(p), self.body(p, ("thigh", "calf")) - 0.008)


def tucked(coat):
    """Trousers in boots, under a coat that reaches to the thighs. What those hide is left out, or coarse copies would show it."""

    class Tucked(Trousers):
        def make(self):
            super().make()
            self.boots, self.coat = Stout(self.body), coat(self.body)

        def hidden(self, points):
            covered = (self.coat(points) < -0.003) & (points[:, 1] > 0.8)
            return super().hidden(points) | covered | (self.boots(points) < -0.003)

    return Tucked


class Goblin(Flesh):
    tone, eyes = "#6c8a38", "#ffd23a"
    under = (Jerkin, Trousers, Stout)


class Orc(Tusked):
    tone, eyes = "#5a6a3a", "#ff3a1a"
    under = (Loin, Trousers, Stout, Bracer)


class Chief(Tusked):
    tone, eyes = "#98402e", "#ffb43a"

    def hidden(self, points):
        """All but head and arms is in steel."""
        return (points[:, 1] < 1.4) & (points[:, 0] < 0.2)


class Hag(Flesh):
    tone, eyes = "#9c9a78", "#b8ff6a"


class Dead(Bones):
    """White, with sockets that are told from far above."""

    tone, eyes, least = "#f3ead4", "#ff6a1a", 0.3

    def socket(self, p):
        q = np.column_stack([np.abs(p[:, 0]), p[:, 1:]]) - np.array((0.0315, 1.69, 0.07))
        return np.linalg.norm(q / np.array((0.0235, 0.0225, 0.042)), axis=1)

    def marks(self, p, colour):
        nose = np.linalg.norm((np.column_stack([np.abs(p[:, 0]), p[:, 1:]]) - (0.003, 1.665, 0.09)) / (0.011, 0.018, 0.024), axis=1)
        dark = smooth(1.08, 0.92, np.minimum(self.socket(p), nose))[:, None]
        return colour * (1 - dark) + linear("#1a0f0a") * dark

    def eye(self, p):
        q = np.column_stack([np.abs(p[:, 0]), p[:, 1:]]) - np.array((0.031, 1.69, 0.05))
        return smooth(0.0125, 0.0085, np.hypot(q[:, 0], q[:, 1])) * (p[:, 2] > 0.03) * (p[:, 2] < 0.075)


class Sentinel(Bones):
    tone, eyes = "#a8a08a", "#6ad8ff"


class Undying(Bones):
    tone, eyes = "#c4bfae", "#7affc8"


class Doom(Bones):
    tone, eyes = "#bdb2a0", "#ff2a2a"


def zombie(_sex):
    clay = Swollen("m", by_part(-0.001, -0.004, -0.008, -0.001, -0.006))
    clay.ball("Head", (0.046, 1.645, 0.075), (0.016, 0.018, 0.014), 0.014, cut=True)
    clay.tones = {CLOTH: "#5c5140", LINEN: "#7a705a", WOOL: "#3f382e", TAN: "#5a4a34"}
    return clay


def ghoul(_sex):
    clay = Swollen("m", by_part(0.002, -0.009, -0.012, 0.0015, -0.011))
    # The maw, ribs and a spine that stands out.
    clay.ball("Head", (0, 1.627, 0.1), (0.031, 0.014, 0.03), 0.005, cut=True)
    clay.ball("Head", (0, 1.6, 0.078), (0.03, 0.018, 0.022), 0.02)
    clay.relief((0.1, 1.32, 0), (0.13, 0.16, 0.2), lambda p: 0.0055 * np.sin((p[:, 1] + 0.25 * np.abs(p[:, 0])) * 150) * smooth(1.46, 1.4, p[:, 1]))
    for y in np.arange(1.05, 1.5, 0.045):
        clay.ball("spine_02" if y < 1.25 else "spine_03", (0, y, -0.112 - 0.012 * np.sin((y - 0.95) * 5)), (0.014, 0.014, 0.018), 0.012)
    # Claws.
    for along, side in ((0.2, 0.028), (0.212, 0.006), (0.2, -0.014), (0.17, -0.032)):
        root = np.array((clay.build.wrist + along * 0.96, 1.45 - along * 0.087, -0.035 + side))
        clay.limb("middle_03", root, root + (0.05, -0.02, 0), 0.0075, 0.0012, 0.003)
    clay.tones = {CLOTH: "#4a3c30", LINEN: "#4a3c30", DARK: "#241c16", LEATHER: "#4a3424"}
    return clay


def goblin(_sex):
    clay = Swollen("m", by_part(0.009, 0.004, -0.006, 0.003, -0.008))
    ear(clay, 0.21, 0.075, 1.5)
    clay.ball("spine_01", (0, 1.08, 0.045), (0.13, 0.1, 0.11), 0.06)
    clay.limb("Head", (0, 1.69, 0.1), (0, 1.652, 0.152), 0.011, 0.0095, 0.012)
    clay.limb("Head", (0, 1.6, 0.08), (0, 1.585, 0.105), 0.018, 0.01, 0.02)
    clay.limb("Head", (0.01, 1.722, 0.098), (0.05, 1.73, 0.075), 0.008, 0.008, 0.014)
    fang(clay, (0.016, 1.622, 0.1), (0.001, 0.016, 0.002), 0.0042)
    clay.lifts = True
    clay.tones = {CLOTH: "#4c3a28", LINEN: "#6a5638", WOOL: "#62523a", LEATHER: "#5a3c24", TAN: "#6a5030"}
    return clay


def brute(_sex, ears=0.06):
    """Orcs: broad, low brow, heavy jaw with tusks."""
    clay = Swollen("m", by_part(0.007, 0.03, 0.02, 0.009, 0.014))
    clay.ball("spine_03", (0.11, 1.43, -0.05), (0.12, 0.075, 0.09), 0.06)
    clay.ball("spine_03", (0, 1.5, -0.07), (0.1, 0.07, 0.07), 0.06)
    ear(clay, ears, ears / 2)
    clay.limb("Head", (0.008, 1.722, 0.096), (0.052, 1.722, 0.07), 0.0125, 0.011, 0.014)
    clay.ball("Head", (0, 1.607, 0.072), (0.05, 0.026, 0.036), 0.022)
    clay.ball("Head", (0, 1.664, 0.108), (0.02, 0.013, 0.014), 0.012)
    fang(clay, (0.02, 1.618, 0.104), (0.003, 0.045, 0.006), 0.0085)
    clay.lifts = True
    clay.tones = {CLOTH: "#5c4230", LEATHER: "#523420", TAN: "#7a5634", WOOL: "#66563e", LINEN: "#6a573e", STEEL: "#8a8c90"}
    return clay


def chief(_sex):
    clay = brute(_sex, 0.02)
    # Broader yet, and with arms that are seen from afar.
    clay.swell = by_part(0.008, 0.03, 0.036, 0.019, 0.014)
    clay.shine = 0.55
    clay.tones = {STEEL: "#83828f", MAIL: "#5a585c", CLOTH: "#8a1f1a", BRASS: "#d09a3a", LEATHER: "#3a2418", DARK: "#2b262c", HORN: "#efe2bf"}
    return clay


def hag(_sex):
    clay = Swollen("f", by_part(0.001, -0.002, -0.006, 0.001, -0.004))
    clay.limb("Head", (0, 1.692, 0.098), (0, 1.655, 0.138), 0.0095, 0.0075, 0.012)
    clay.limb("Head", (0, 1.6, 0.078), (0, 1.588, 0.108), 0.012, 0.008, 0.018)
    clay.ball("Head", (0.012, 1.668, 0.128), (0.005, 0.005, 0.005), 0.003)
    clay.ball("spine_03", (0, 1.42, -0.1), (0.11, 0.09, 0.06), 0.06)
    clay.tones = {CLOTH: "#4a5236", BRASS: "#7a6a44", LINEN: "#6a6448", DARK: "#2a281c", LEATHER: "#4a3824"}
    return clay


def bare(_sex):
    """The common dead: thick white bones, a skull with deep sockets."""
    clay = skeleton(0.009, 6)
    clay.shine, clay.lifts = 0.6, True
    # Shoulder blades and round joints: what the camera sees of him.
    clay.ball("spine_03", (0.09, 1.39, -0.105), (0.054, 0.07, 0.018), 0.01, (0, 0, -12))
    clay.ball("upperarm", (0.205, 1.452, -0.035), (0.038, 0.036, 0.037), 0.012)
    clay.tones = RUST
    return clay


def dressed(tones):
    def made(_sex):
        clay = skeleton()
        clay.tones = tones
        return clay

    return made


RUST = {STEEL: "#6b5546", CLOTH: "#4a2622", LEATHER: "#4a3424", BRASS: "#7a6238", DARK: "#2a1e16", LINEN: "#7a6a50", TAN: "#5c4630"}
VERDIGRIS = {STEEL: "#7c9088", MAIL: "#66706c", CLOTH: "#2c4a4a", BRASS: "#a08a4a", DARK: "#1e2422", LEATHER: "#3a3a30"}
SHADOW = {CLOTH: "#2b2433", BRASS: "#b8924a", DARK: "#1a1222", LEATHER: "#3a2a34", HORN: "#d3e0e8", LINEN: "#93a3b4"}
CRIMSON = {CLOTH: "#6a1420", BRASS: "#c89a3a", STEEL: "#4a444a", DARK: "#1a0c0e", LEATHER: "#3a1c1c"}

Rags = ragged(Shirt, 0.7, 0.12, 0.2)
TornTrousers = ragged(Trousers, 0.3, 0.14, 0.18)


class Tatters(Kilt):
    """A strip before and one behind, from a cord round bare hips."""

    step, box = 0.0048, ((0, 0.56, -0.26), (0.24, 1.06, 0.26))

    def __call__(self, p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2] + 0.008
        low = np.clip(1.0 - y, 0, 0.5)
        out = np.hypot(x / (0.152 + 0.05 * low), z / (0.112 + 0.2 * low)) - 1
        cord = 0.009 * (np.abs(y - 1.0) < 0.017)
        sheet = np.abs(out * 0.12 - 0.006 * np.sin(x * 90 + 9 * y) * smooth(0, 0.1, low)) - 0.006 - cord
        hem = 0.72 + 0.05 * np.sin(x * 70 + 2 * np.sign(z)) + 0.9 * np.maximum(x - 0.04, 0)
        side = x - 0.066 - 3 * np.maximum(y - 0.945, 0)
        return soft_max(soft_max(sheet, side, 0.004), np.maximum(hem - y, y - 1.02), 0.004)

    def stuff(self, p):
        return np.where(np.abs(p[:, 1] - 1.0) < 0.02, LEATHER, CLOTH)


def chieftain(name):
    """A helmet with horns, and a thick collar."""
    return {f"marca_{name}": Nasal, f"marca_{name}.horns": Horns, f"marca_{name}.cowl": Cowl}


# Every creature: its body, and what it wears, all as one mesh. What is called "marca_" and a creature's id is a mesh of
# its own, which the game shows on that creature alone.
MONSTERS = {
    "zumbi": (zombie, {"flesh": Zombie, "rags": Rags, "trousers": TornTrousers}),
    "carnical": (ghoul, {"flesh": Ghoul, "rags": ragged(Loin, 0.66, 0.1, 0.12), "marca_rei_carnical": Crown, "marca_rei_carnical.cowl": Cowl}),
    "goblin": (goblin, {"flesh": Goblin, "rags": Jerkin, "belt": Belt, "caps": Cap, "trousers": tucked(Jerkin), "boots": Stout, **chieftain("grakk"), "marca_goblin_batedor": Capuz}),
    "orc": (brute, {"flesh": Orc, "rags": Loin, "belt": Belt, "caps": Heavy, "bracers": Bracer, "trousers": tucked(Loin), "boots": Stout, "hair": Mohawk, "tusks": Tusks, **chieftain("gorvak")}),
    "chefe": (chief, {"flesh": Chief, "plate": Harness, "caps": Fanged, "bracers": Bracer, "greaves": BlackGreaves, "boots": BlackSabatons, "helm": Warhelm, "horns": Great, "tusks": Tusks}),
    "bruxa": (hag, {"flesh": Hag, "robe": ragged(Robe, 0.93, 0.0, 0.1), "gown": ragged(Gown, 0.1, 0.12, 0.08), "hood": Capuz, "belt": Sash}),
    "esqueleto": (bare, {"bones": Dead, "rags": Tatters, "helm": Skullcap}),
    "sentinela": (dressed(VERDIGRIS), {"bones": Sentinel, "plate": Cuirass, "caps": Pauldron, "gloves": Gauntlet, "greaves": Greaves, "boots": Sabatons, "helm": Nasal}),
    "lich": (dressed(SHADOW), {"bones": Undying, "robe": Robe, "gown": Gown, "hood": Capuz, "cowl": Cowl, "belt": Sash, "marca_arauto_geada": Icicles, "marca_arauto_geada.cowl": Rime}),
    "velmorath": (dressed(CRIMSON), {"bones": Doom, "robe": Robe, "gown": Gown, "crown": Crown, "caps": Pauldron, "cowl": Cowl, "cloak": Cloak, "belt": Sash}),
}


def part(key, kind):
    """The same form as a part of the whole, or of a mark."""
    return type(kind.__name__, (kind,), {"slot": key.split(".")[0] if key.startswith("marca_") else "body"})


if __name__ == "__main__":
    name = os.path.basename(sys.argv[2].rstrip("/"))
    body, forms = MONSTERS[name]
    made = {key: part(key, kind) for key, kind in forms.items()}
    run(made, "Monstro", {kind.slot: kind.slot for kind in made.values()} | {"body": f"{name}_Retopology"}, 1024, body)
