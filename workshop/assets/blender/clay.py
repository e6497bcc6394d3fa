"""
Weapons and animals as the game shows them, handed over by Node: triangles that wear the pictures of a shipped file, or
those of a shape made in code, with colour and gloss in each corner.
"""

import json
import os

import bpy
import numpy as np

from finishes import Finish
from shapes import Part

# Position, colour (linear), and metalness, roughness, glow.
ROW = 9
# Of a file: position, normal, and place in the picture.
SKIN_ROW = 8


class Worn(Finish):
    """What a material of a shipped file wears. `dye` colours its metal alone, by a share."""

    def __init__(self, stuff, dye=None, share=0.0):
        super().__init__("worn", "#ffffff")
        self.stuff, self.dye, self.share = stuff, dye, share
        self.key = json.dumps([stuff, dye, share])

    def surface(self, g):
        stuff = self.stuff

        def picture(name, space):
            image = bpy.data.images.load(stuff[name], check_existing=True)
            image.colorspace_settings.name = space
            return g.node("ShaderNodeTexImage", image=image)

        colour, rough, metal, more = tuple(stuff["tint"]), stuff["rough"], stuff["metal"], {}
        if stuff.get("colour"):
            colour = g.mix(1.0, picture("colour", "sRGB"), colour, "MULTIPLY")
        if stuff.get("surface"):
            _, green, blue = g.node("ShaderNodeSeparateXYZ", {0: picture("surface", "Non-Color")}).node.outputs
            rough, metal = g.math("MULTIPLY", green, rough), g.math("MULTIPLY", blue, metal)
        if self.dye:
            light = g.node("ShaderNodeRGBToBW", {"Color": colour})
            light = g.math("ADD", 0.55, g.math("MULTIPLY", light, 0.9))
            dyed = g.mix(1.0, self.dye, g.node("ShaderNodeCombineXYZ", {0: light, 1: light, 2: light}), "MULTIPLY")
            colour = g.mix(g.math("MULTIPLY", g.range(metal, 0.3, 0.6), self.share), colour, dyed)
        if stuff.get("relief"):
            more["Normal"] = g.node("ShaderNodeNormalMap", {"Strength": stuff["depth"], "Color": picture("relief", "Non-Color")})
        if stuff.get("glow"):
            shine = g.node("ShaderNodeGamma", {"Color": g.mix(1.0, picture("glow", "sRGB"), tuple(stuff["shine"]), "MULTIPLY"), "Gamma": 1.7})
            # What shines of itself needs no lamp: both together would be white.
            colour = g.mix(g.math("MULTIPLY", g.node("ShaderNodeRGBToBW", {"Color": shine}), 3.0, clamp=True), colour, (0.0, 0.0, 0.0))
            more["Emission"], more["Emission Strength"] = shine, 2.2
        return g.node("ShaderNodeBsdfPrincipled", {"Base Color": colour, "Roughness": rough, "Metallic": metal, **more})


def clay(path, grain="plain", crease=38, dye=None, share=0.0, **more):
    """The parts of a shape: one for each material of its file. `dye` colours metal alone, by a share."""
    if os.path.exists(f"{path}.json"):
        return skins(path, dye, share)
    rows = np.fromfile(path, "<f4").reshape(-1, ROW)
    # Corners at one place with one look are one, so that round things are round.
    key = np.round(rows, 4)
    _, first, which = np.unique(key, axis=0, return_index=True, return_inverse=True)
    faces = which.reshape(-1, 3)
    faces = faces[(faces[:, 0] != faces[:, 1]) & (faces[:, 1] != faces[:, 2]) & (faces[:, 0] != faces[:, 2])]
    part = Part(rows[first, :3], faces, Finish(f"clay_{grain}", "#ffffff", **more), crease=crease)
    part.colour, part.gloss = rows[first, 3:6], rows[first, 6:9]
    if dye is not None:
        shiny = part.gloss[:, 0] > 0.5
        light = part.colour[shiny].mean(axis=1, keepdims=True)
        part.colour[shiny] = part.colour[shiny] * (1 - share) + np.array(dye) * (0.55 + 0.9 * light) * share
    return [part]


def skins(path, dye, share):
    with open(f"{path}.json") as file:
        stuffs = json.load(file)
    rows, start, parts = np.fromfile(path, "<f4").reshape(-1, SKIN_ROW), 0, []
    for stuff in stuffs:
        own = rows[start : start + stuff["corners"]]
        start += stuff["corners"]
        faces = np.arange(len(own)).reshape(-1, 3)
        # Pictures of files begin at their upper edge.
        uv = np.stack([own[:, 6], 1 - own[:, 7]], axis=1)
        part = Part(own[:, :3], faces, Worn(stuff, dye, share), [uv[face].tolist() for face in faces], 180)
        part.normals = own[:, 3:6]
        parts.append(part)
    return parts
