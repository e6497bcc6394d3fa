"""A leather jerkin without sleeves, for whoever is no hero."""

from armour import run
from leather import Jerkin, Layers


class Gibao(Jerkin):
    cuff = 0.3


if __name__ == "__main__":
    run({"jerkin": Gibao, "layers": Layers}, "Couro", {"chest": "gibao_couro"}, 512)
