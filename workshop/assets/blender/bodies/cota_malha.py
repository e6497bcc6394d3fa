"""A mail shirt for whoever is no hero. His own sleeves show below the shoulder plates."""

from armour import run
from folk import OverDress
from mail import Hauberk, Spaulder


class Shirt(OverDress, Hauberk):
    cuff = 0.3


if __name__ == "__main__":
    run({"shirt": Shirt, "spaulder": Spaulder}, "Malha", {"chest": "cota_malha"}, 512)
