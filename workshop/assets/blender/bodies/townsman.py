"""
The plain bodies of everybody who is no hero. Under clothes the game cuts all away that lies below the chin: hands and
neck are meshes of their own, and stay.

    townsman.py shape FOLDER SEX
    townsman.py paint FOLDER SEX DETAIL
"""

import os
import sys

import numpy as np

sys.dont_write_bytecode = True
here = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [here, os.path.dirname(here)]

from dump import Dump  # noqa: E402

from person import person  # noqa: E402
from skin import paint_skin, shape_skin  # noqa: E402

# Shells of armour are cut from the skin at these heights: edges stand there. A helmet is never a shell.
RINGS = (0.12, 0.14, 0.36, 0.62, 0.8, 0.9, 0.98, 1.02, 1.3, 1.5)

if __name__ == "__main__":
    step, folder, sex, *detail = sys.argv[1:]
    os.makedirs(folder, exist_ok=True)
    if step == "shape":
        shape_skin(folder, person(sex))
    else:
        place = os.path.join(folder, f"dump-{detail[0]}")
        os.makedirs(place, exist_ok=True)
        dump = Dump(place)
        body = person(sex)
        # Hands begin inside the sleeves.
        wrist = body.build.wrist - 0.05
        apart = {
            "Regular_Maos": lambda p: p[:, :, 0] > wrist - 0.0001,
            "Regular_Pescoco": lambda p: (p[:, :, 0] < 0.1) & (np.abs(p[:, :, 1] - 1.51) < 0.07),
        }
        size = 512 if detail[0] == "1" else 256
        paint_skin(dump, folder, detail[0], body, "Body_Retopology", size=size, apart=apart, rings=RINGS, wrist=wrist)
        dump.close()
