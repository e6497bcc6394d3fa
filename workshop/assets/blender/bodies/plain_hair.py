"""
Hair of townspeople: one style a file, without a picture, so that hair, beard and brows of three files become one mesh.
The folder's name says which.

    plain_hair.py paint FOLDER SEX DETAIL
"""

import os
import sys

import numpy as np

sys.dont_write_bytecode = True
here = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [here, os.path.dirname(here)]

from dump import Dump  # noqa: E402

from hair import BONES, Head, bristle, brows, dressed, dome, goatee, hanging, moustache, parted, rente, seam, swept, write_hair  # noqa: E402
from locks import Skull  # noqa: E402
from person import person  # noqa: E402


def simple_parted(head):
    head.cover()
    round_, up = head.roots(34, top=0.8)
    head.comb(round_, up, parted(0.035), 0.05, dome(up, 0.006, 0.004), 0.044, 0.006, 3)
    round_, up = head.roots(36, line=0.03, seed=3)
    high = up > 0.75
    head.comb(round_[high], up[high], parted(0.04, 0.4, 1, 1.755), 0.1, dome(up[high], 0.009, 0.01), 0.054, 0.007, 4)
    round_, up = seam(head, 0.04, count=7)
    head.comb(round_, up, parted(0.04, 0.4, 1, 1.76), 0.11, dome(up, 0.009, 0.012), 0.052, 0.007, 4)


def long(head):
    hanging(head, 0.0, 1.46, 42, 0.06, 5)


def buns(head):
    """Combed back, and wound into a bun on each side of the nape."""
    swept(head, (0, 1.69, -0.1), 40)
    turn = np.linspace(0, 2 * np.pi, 9)
    for side in (-1, 1):
        ring = np.stack([side * 0.045 + 0.017 * np.cos(turn), 1.7 + 0.017 * np.sin(turn), -0.122 - 0.006 * np.cos(turn * 2)], axis=1)
        head.bundle(ring, np.full(9, 0.016), 5, shade=1.1)


def beard(head):
    bristle(head, 1.55, 3, 12, 0.034, 0.022)
    moustache(head, 1.606)


STYLES = {"hair_simpleparted": simple_parted, "hair_long": long, "hair_buzzed": rente, "hair_buzzedfemale": rente}
STYLES.update({"hair_buns": buns, "hair_beard": beard, "hair_goatee": goatee, "eyebrows_regular": brows})
STYLES["eyebrows_female"] = lambda head: brows(head, True)

# How many of the heroes' locks they have, in full and in light copies: crowds cost.
SHARE = {"1": 0.7, "0.5": 0.15}


def paint(folder, sex, detail):
    place = os.path.join(folder, f"dump-{detail}")
    os.makedirs(place, exist_ok=True)
    dump = Dump(place)
    dump.book["bones"] = BONES
    dump.book["materials"]["Fios"] = {"rough": 0.74, "twosided": True}
    body = person(sex)
    head = Head(Skull(body, body.build.hairline), Skull(dressed(body, 0.165)), SHARE[detail], bare=True)
    name = os.path.basename(folder).removesuffix("_claro")
    STYLES[name](head)
    write_hair(dump, name, "Fios", head.tress)
    dump.close()


if __name__ == "__main__":
    step, folder, *more = sys.argv[1:]
    os.makedirs(folder, exist_ok=True)
    if step == "paint":
        paint(folder, *more)
