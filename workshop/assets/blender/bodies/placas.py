"""Plate for guards and whoever else is no hero: the heroes' own, in pieces that he may wear one by one."""

import numpy as np

from armour import BRASS, CLOTH, DARK, LEATHER, MAIL, STEEL, run
from field import smooth
from folk import OverDress
from person import person
from plate import Cuirass, Gauntlet, Greaves, Pauldron, Sabatons
from suit import WAIST


class Breastplate(OverDress, Cuirass):
    """Over a tunic in its wearer's colour, with a golden hem: from above, men in mail alone are grey spots."""

    def strips(self, p):
        """Short plates, and below them the tunic."""
        y, turn = p[:, 1], np.arctan2(np.abs(p[:, 0]), p[:, 2])
        over = y - 0.99 + 0.1 * np.exp(-(((turn - 0.62) / 0.3) ** 4))
        folds = 0.011 * np.sin(turn * 8 + 1.2) * smooth(0.97, self.hem, y)
        height, stuff = super().strips(p)
        hem = y < self.hem + 0.032
        return np.where(over > 0, height, folds + 0.004 * hem), np.select([over > 0, hem], [stuff, BRASS], CLOTH)

    def arms(self, x, y):
        """Sleeves of cloth with golden cuffs."""
        cuff = x > 0.665
        return 0.0022 * np.sin(x * 110) + 0.004 * cuff, np.where(cuff, BRASS, CLOTH)

    def layers(self, p):
        height, stuff = super().layers(p)
        return height, np.where((stuff == MAIL) & (p[:, 1] > WAIST), CLOTH, stuff)


class Sleeved(Gauntlet):
    """Its palms are dark: from afar brown leather is bare skin."""

    room = 0.007

    def layers(self, p):
        height, stuff = super().layers(p)
        return height, np.where(stuff == LEATHER, DARK, stuff)


def guard(sex):
    """Scoured with sand: brighter than heroes are, or they would be dark spots by night."""
    body = person(sex)
    body.tones, body.lifts = {STEEL: "#c2c6cc", MAIL: "#d0d3d7"}, True
    return body


FORMS = {"cuirass": Breastplate, "pauldron": Pauldron, "gauntlet": Sleeved, "greaves": Greaves, "sabatons": Sabatons}
NAMES = {"chest": "placas_couraca", "hands": "placas_manoplas", "legs": "placas_pernas", "feet": "placas_pes"}

if __name__ == "__main__":
    run(FORMS, "Placas", NAMES, 512, guard)
