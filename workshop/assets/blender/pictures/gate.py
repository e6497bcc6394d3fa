"""
The frame round the title screen: the arch of an old gate with ivy, bare boughs and a lantern. Its middle is open, since
the living town turns behind it.
"""

import math
import os
import random

import bpy
import numpy as np

from finishes import Finish
from pictures.stuffs import IRON, glowing
from shapes import box, lathe, moved, plate, tube
from studio import open_studio
from workshop import mesh_of, show_pass

STONE = Finish("stone", "#2b2c31", "#414248", "#5b5b60", rough=0.95, relief=1.2, edge=0.6)
BARK = Finish("wood", "#1c1713", "#2c241d", "#40352a", rough=0.95, relief=1.0)
MORTAR = Finish("plain", "#141416", "#1b1b1e", "#232326", rough=1.0, edge=0)
LEAF = [(0, -0.1), (0.05, -0.06), (0.12, -0.05), (0.08, 0.02), (0.09, 0.08), (0.03, 0.07), (0, 0.15), (-0.03, 0.07), (-0.09, 0.08), (-0.08, 0.02), (-0.12, -0.05), (-0.05, -0.06)]
IVY = Finish("plain", "#141c12", "#22301b", "#3c4f2a", rough=0.7, edge=0.3)

# The picture shows this many metres, and the arch leaves this much of it open.
WIDE, TALL = 16.0, 9.0
OPEN = 6.7


def stones(chance):
    # Mortar behind the joints, or the day would shine through them.
    parts = [box(1.3, 7.2, 0.5, MORTAR).at(side * (OPEN + 0.75), -5, 0) for side in (-1, 1)]
    for side in (-1, 1):
        y = -5.0
        while y < 1.3:
            tall = chance.uniform(0.62, 0.95)
            wide = 1.5 + chance.uniform(-0.12, 0.16)
            stone = box(wide, tall - 0.015, 1.2, STONE, 0.02, tone=chance.uniform(0.75, 1.15))
            parts.append(stone.at(side * (OPEN + wide / 2), y, chance.uniform(-0.08, 0.08), (0, chance.uniform(-0.05, 0.05), chance.uniform(-0.012, 0.012))))
            y += tall
    # A flat arch: its stones lean toward a far middle.
    count = 23
    for i in range(count):
        t = (i + 0.5) / count * 2 - 1
        x = t * (OPEN + 1.35)
        rise = 3.55 - 2.15 * abs(t) ** 2.6
        lean = -t * (0.25 + 0.95 * abs(t) ** 2)
        wide = 0.69 + 0.62 * abs(t) ** 2
        stone = box(wide, 1.25 + chance.uniform(0, 0.2), 1.1, STONE, -0.06, tone=chance.uniform(0.75, 1.15))
        parts.append(stone.at(x, rise, chance.uniform(-0.06, 0.1), (0, 0, lean)))
    return parts


def boughs(chance):
    parts = []
    for side in (-1, 1):
        for k in range(7):
            start = np.array((side * (OPEN + chance.uniform(-0.1, 1.2)), chance.uniform(-4.6, 2.2), 0.75))
            way = np.array((-side * chance.uniform(0.05, 0.32), 1.0, 0))
            line = [start]
            for i in range(6):
                line.append(line[-1] + way * 0.42 + np.array((chance.uniform(-0.16, 0.16), 0, chance.uniform(-0.03, 0.05))))
            parts.append(tube(line, np.linspace(0.06, 0.012, 7), BARK, 5))
            for point in line[1:]:
                for _ in range(7):
                    at = point + np.array([chance.uniform(-0.3, 0.3), chance.uniform(-0.25, 0.25), chance.uniform(0, 0.16)])
                    leaf = plate(LEAF, 0.01, IVY, tone=chance.uniform(0.6, 1.5))
                    parts.append(leaf.at(*at, (chance.uniform(-0.5, 0.3), chance.uniform(-0.7, 0.7), chance.uniform(0, 6.28)), chance.uniform(0.75, 1.35)))
    return parts


def lantern(x, y):
    flame = glowing("#ffb04a", 14.0)
    parts = [
        tube([(0, 1.5, 0), (0, 0.62, 0)], 0.022, IRON, 6),
        lathe([(0.3, 0.36), (0.1, 0.56), (0, 0.62)], IRON, 6, crease=20),
        lathe([(0.24, -0.34), (0.24, -0.28), (0.2, -0.28)], IRON, 6, caps=(True, False)),
        lathe([(0.07, -0.24), (0.1, -0.06), (0, 0.2)], flame, 12, crease=180),
    ]
    parts += [tube([(0.22 * math.sin(a), -0.3, 0.22 * math.cos(a)), (0.25 * math.sin(a), 0.38, 0.25 * math.cos(a))], 0.02, IRON, 5) for a in np.arange(6) * math.tau / 6]
    return moved(parts, x, y, 1.3)


def make(folder):
    chance = random.Random(12)
    open_studio(256, 40)
    scene = bpy.context.scene
    scene.render.resolution_x, scene.render.resolution_y = 960, 540
    for light in bpy.data.lights:
        light.energy *= 0.22
        light.color = (0.55, 0.66, 1.0)
    camera = scene.camera
    camera.data.ortho_scale = WIDE
    camera.location, camera.rotation_euler = (0, 0, 40), (0, 0, 0)
    place = (-OPEN - 0.1, 1.5)
    lamp = bpy.data.objects.new("flame", bpy.data.lights.new("flame", "POINT"))
    lamp.data.energy, lamp.data.color, lamp.data.shadow_soft_size = 260, (1.0, 0.6, 0.25), 0.12
    lamp.location = (*place, 1.9)
    scene.collection.objects.link(lamp)
    mesh_of("gate", [*stones(chance), *boughs(chance), *lantern(*place)], heights=(-5, 5), foot=0.0)
    show_pass("solid")
    scene.render.filepath = os.path.join(folder, "gate.png")
    bpy.ops.render.render(write_still=True)
