"""All animals that are shaped here, by the model keys of the game."""

from crawlers import SPECIES as CRAWLERS
from hoofed import SPECIES as HOOFED
from hunters import SPECIES as HUNTERS
from small import SPECIES as SMALL
from winged import SPECIES as WINGED

SPECIES = {**HOOFED, **HUNTERS, **WINGED, **SMALL, **CRAWLERS}
