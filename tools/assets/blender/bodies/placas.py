"""Plate for guards and whoever else is no hero: the heroes' own, in pieces that he may wear one by one."""

from armour import run
from folk import OverDress
from plate import Cuirass, Gauntlet, Greaves, Pauldron, Sabatons


class Breastplate(OverDress, Cuirass):
    pass


FORMS = {"cuirass": Breastplate, "pauldron": Pauldron, "gauntlet": Gauntlet, "greaves": Greaves, "sabatons": Sabatons}
NAMES = {"chest": "placas_couraca", "hands": "placas_manoplas", "legs": "placas_pernas", "feet": "placas_pes"}

if __name__ == "__main__":
    run(FORMS, "Placas", NAMES, 512)
