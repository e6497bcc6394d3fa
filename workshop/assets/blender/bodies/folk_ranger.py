"""What is worn under and beside leather armour: bracers, boots, and a hood."""

from folk import Belt, Bracer, Cap, Hood, LongSleeves, Shirt, TallBoots, Trousers, dress

FORM = {
    **{"trunk": Shirt, "belt": Belt, "arms": LongSleeves, "bracer": Bracer, "legs": Trousers, "feet": TallBoots},
    **{"pauldron": Cap, "hood": Hood},
}
NAMES = {
    **{"chest": "Ranger_Body", "belt": "Ranger_Body_Belt", "arms": "Ranger_Arms_1", "bracer": "Ranger_Arms_Bracer"},
    **{"legs": "Ranger_Legs", "feet": "Ranger_Feet", "pauldron": "Ranger_Acc_Pauldron", "hood": "Ranger_Head_Hood"},
}

if __name__ == "__main__":
    dress({"m": FORM, "f": FORM}, NAMES)
