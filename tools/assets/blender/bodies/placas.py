"""Plate for guards and whoever else is no hero: the heroes' own, with gloves under it, since it hides their sleeves."""

import numpy as np

from armour import LEATHER, run
from plate import Cuirass, Gauntlet, Greaves, Pauldron, Sabatons
from suit import Glove


class Liner(Glove):
    """A plain glove that fits inside a gauntlet."""

    slot = "chest"
    opening = 0.05

    def layers(self, p):
        return np.full(len(p), -0.0015), np.full(len(p), LEATHER)


FORMS = {"cuirass": Cuirass, "pauldron": Pauldron, "liner": Liner, "gauntlet": Gauntlet, "greaves": Greaves, "sabatons": Sabatons}
NAMES = {"chest": "placas_couraca", "hands": "placas_manoplas", "legs": "placas_pernas", "feet": "placas_pes"}

if __name__ == "__main__":
    run(FORMS, "Placas", NAMES, 512)
