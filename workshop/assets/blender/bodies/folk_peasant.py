"""Townspeople's first clothes."""

from folk import Belt, Blouse, Bodice, Dress, Sash, Shirt, Shoes, Sleeves, Trousers, dress

FORMS = {
    "m": {"trunk": Shirt, "belt": Belt, "arms": Sleeves, "legs": Trousers, "feet": Shoes},
    "f": {"trunk": Bodice, "belt": Sash, "arms": Blouse, "legs": Dress, "feet": Shoes},
}
NAMES = {"chest": "Peasant_Body", "belt": "Peasant_Body_Belt", "arms": "Peasant_Arms", "legs": "Peasant_Legs", "feet": "Peasant_Feet"}

if __name__ == "__main__":
    dress(FORMS, NAMES)
