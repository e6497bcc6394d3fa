"""
The valley's rocks. Three shapes in all: each costs draw calls wherever rocks lie. They share one material, and the game
tints each copy in lightness alone, so they are a quiet middle grey.
"""

from finishes import Finish
from shapes import rock
from workshop import Piece, write_model

# Tones so near to each other that a rock reads as one mass: blotches look like marble. What tells it from a pebble are
# the edges where it broke.
STONE = Finish("stone", "#5c5850", "#767168", "#928d80", rough=0.97, edge=0.75, relief=1.6, scale=1.5)

WORN = {"detail": 7, "roughness": 0.8, "cracks": 0.5, "chips": 45, "crags": 0.5}


def make(folder, detail):
    budget = int(150 * (1 if detail == 1 else 0.55))
    pieces = [
        # The ore rock: the tallest, with corners in its upper half, where the crystals grow.
        Piece("rocha_alta", [rock(3, (1.0, 1.05, 0.92), STONE, budget, planes=15, **WORN)]),
        Piece("rocha_media", [rock(11, (1.0, 0.8, 0.86), STONE, budget, planes=17, **WORN)]),
        Piece("rocha_larga", [rock(23, (1.0, 0.58, 0.8), STONE, budget, planes=14, **WORN)]),
    ]
    write_model(folder, pieces, "rock_moss", 1024 if detail == 1 else 512)
