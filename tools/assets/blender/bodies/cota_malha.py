"""A mail shirt for whoever is no hero. His own sleeves show below its short ones."""

from armour import run
from mail import Hauberk, Spaulder


class Shirt(Hauberk):
    cuff = 0.462


if __name__ == "__main__":
    run({"shirt": Shirt, "spaulder": Spaulder}, "Malha", {"chest": "cota_malha"}, 512)
