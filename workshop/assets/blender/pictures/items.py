"""Renders the things in the bag. job.json, written by pictures.ts, says which: a key, a maker and what it is given."""

import json
import os
import time
import traceback

import bpy

from clay import clay
from pictures import gear, goods, kitchen, papers
from studio import FROM, open_studio, photograph

MAKERS = {
    "held": gear.held,
    "armour": gear.armour,
    "ring": gear.jewel_ring,
    "necklace": gear.necklace,
    "cloak": gear.cloak,
    "saw": gear.saw,
    "rod": gear.fishing_rod,
    "shears": gear.shears,
    "spellbook": gear.spellbook,
    "arrows": gear.arrows,
    "key": gear.bone_key,
    "knuckles": gear.knuckles,
    "fists": gear.basalt_fists,
    "pet": gear.pet_token,
    "logs": goods.logs,
    "boards": goods.boards,
    "ore": goods.ore,
    "ingots": goods.ingots,
    "hide": goods.pelt,
    "core": goods.core,
    "fish": lambda name: goods.FISHES[name](),
    "good": lambda name: goods.GOODS[name](),
    "reagent": lambda name: goods.REAGENTS[name](),
    "seed": lambda name: goods.pouch(goods.SEEDS[name]()),
    "meal": lambda name: kitchen.MEALS[name](),
    "potion": lambda name: kitchen.POTIONS[name](),
    "treasure": papers.treasure_map,
    "chart": papers.chart,
    "scroll": lambda name: papers.SCROLLS[name](),
    "animal": clay,
}


def make(folder):
    with open(os.path.join(folder, "job.json")) as file:
        job = json.load(file)
    open_studio(job["size"], job["samples"])
    failed = 0
    render = bpy.context.scene.render
    for key, maker, args, way, side in job["pictures"]:
        render.resolution_x = render.resolution_y = side or job["size"]
        began = time.time()
        try:
            photograph(MAKERS[maker](*args), os.path.join(folder, f"{key}.png"), way or FROM)
            print(f"PICTURE {key} {time.time() - began:.1f}", flush=True)
        except Exception:
            # One broken shape must not cost the hundreds after it.
            failed += 1
            print(f"PICTURE {key} failed", flush=True)
            traceback.print_exc()
    if failed:
        raise SystemExit(f"{failed} pictures failed")
