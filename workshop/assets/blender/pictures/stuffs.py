"""What the things in the bag are made of."""

from finishes import Finish, linear


def shades(colour, low=0.62, high=1.4):
    """Three tones of one colour, which may be a number of the catalogue."""
    if isinstance(colour, int):
        colour = f"#{colour:06x}"
    colour = linear(colour)
    return tuple(tuple(min(1.0, c * k) for c in colour) for k in (low, 1.0, high))


def metal(colour, rough=0.3, **more):
    """Forged metal. Dark iron is lifted, or it would be a hole in a dark slot."""
    tones = shades(colour, 0.75, 1.25)
    return Finish("iron", *tones, **{"rough": rough, "metal": 1.0, "relief": 0.35, "edge": 0.5, "scale": 1.4, **more})


def wood(colour="#7a5636", **more):
    return Finish("wood", *shades(colour), **{"rough": 0.7, "relief": 0.6, "scale": 1.6, "edge": 0.35, **more})


def hide(colour="#6a4428", **more):
    return Finish("hide", *shades(colour, 0.7, 1.3), **{"rough": 0.62, "relief": 0.4, "edge": 0.45, **more})


def cloth(colour, **more):
    return Finish("cloth", *shades(colour, 0.7, 1.3), **{"rough": 0.9, "relief": 0.35, "edge": 0.3, **more})


def paper(colour="#d9c394", **more):
    return Finish("cloth", *shades(colour, 0.78, 1.15), **{"rough": 0.85, "relief": 0.2, "edge": 0.2, **more})


def smooth(colour, rough=0.4, **more):
    return Finish("plain", *shades(colour, 0.8, 1.2), **{"rough": rough, "edge": 0.2, **more})


def stone(colour="#76716a", **more):
    return Finish("stone", *shades(colour), **{"rough": 0.9, "relief": 0.5, "scale": 1.5, "edge": 0.4, **more})


def straw(colour="#c9a45a", **more):
    return Finish("straw", *shades(colour), **{"rough": 0.85, "relief": 0.5, "scale": 1.5, **more})


def glowing(colour, strength=0.5, rough=0.12):
    """Liquids and cut stones: a full body of colour that shines a little from within."""
    tones = shades(colour, 0.7, 1.3)
    return Finish("plain", *tones, rough=rough, glow=tuple(c * strength for c in tones[1]), edge=0.6)


# Corner colours: see shapes.painted.
PAINTED = Finish("clay_plain", "#ffffff", edge=0.3)
FURRY = Finish("clay_fur", "#ffffff", edge=0.2)

STEEL = metal("#b9bfc6")
IRON = metal("#7d828a", 0.42)
GOLD = metal("#e0a83c", 0.26)
BRASS = metal("#c99a4a", 0.34)
WOOD = wood()
DARK_WOOD = wood("#54361f")
LEATHER = hide()
DARK_LEATHER = hide("#3f2818")
ROPE = Finish("rope", *shades("#b08d58"), rough=0.9, relief=1.0, scale=2.2)
BONE = Finish("plain", *shades("#ddcfae", 0.75, 1.1), rough=0.7, edge=0.3)
INK = smooth("#2a1c12", 0.9)
RED = cloth("#9c2a1c")

# The gem or clasp of each attribute.
JEWELS = {"str": "#c01c22", "dex": "#2fa83a", "int": "#2f62e0"}
