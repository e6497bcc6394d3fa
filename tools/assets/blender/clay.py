"""Bodies and weapons that the game shapes itself, handed over by Node: triangles with colour and gloss in each corner."""

import numpy as np

from finishes import Finish
from shapes import Part

# Position, colour (linear), and metalness, roughness, glow.
ROW = 9


def clay(path, grain="plain", crease=38, **more):
    rows = np.fromfile(path, "<f4").reshape(-1, ROW)
    # Corners at one place with one look are one, so that round things are round.
    key = np.round(rows, 4)
    _, first, which = np.unique(key, axis=0, return_index=True, return_inverse=True)
    faces = which.reshape(-1, 3)
    faces = faces[(faces[:, 0] != faces[:, 1]) & (faces[:, 1] != faces[:, 2]) & (faces[:, 0] != faces[:, 2])]
    part = Part(rows[first, :3], faces, Finish(f"clay_{grain}", "#ffffff", **more), crease=crease)
    part.colour, part.gloss = rows[first, 3:6], rows[first, 6:9]
    return part
