"""What several scenery kits are built of."""

import math
import random

import numpy as np

from shapes import Part, rock, tube

UP = (0, 1, 0)


def fewer(count, detail, least=3):
    """How many sides or copies a thing has at this detail."""
    return max(least, round(count * detail)) if detail < 1 else count


def slab(a, b, c, d, thick, finish, tone=1.0):
    """A board through four corners, given counter-clockwise as seen from outside; its grain runs from a to d."""
    corners = np.array([a, b, c, d], float)
    normal = np.cross(corners[1] - corners[0], corners[3] - corners[0])
    normal /= np.linalg.norm(normal)
    verts = np.concatenate([corners, corners - normal * thick])
    faces = [(0, 1, 2, 3), (7, 6, 5, 4), (0, 4, 5, 1), (1, 5, 6, 2), (2, 6, 7, 3), (3, 7, 4, 0)]
    part = Part(verts, faces, finish, None, tone=tone)
    wide, long = np.linalg.norm(corners[1] - corners[0]), np.linalg.norm(corners[3] - corners[0])
    flat = np.array([(0, 0, 0), (wide, 0, 0), (wide, long, 0), (0, long, 0)])
    part.place = np.concatenate([flat, flat + (0, 0, thick)]) + part.place[0] - verts[0]
    return part


def sagging(a, b, low, radius, finish, sides=4, points=5):
    """A rope between two points."""
    a, b = np.array(a, float), np.array(b, float)
    line = [a + (b - a) * t - np.array((0, low * 4 * t * (1 - t), 0)) for t in np.linspace(0, 1, points)]
    return tube(line, radius, finish, sides)


def boulder(seed, half, height, finish, triangles, **more):
    """A rock that stands on the ground: half-width in x, and height above it."""
    rise = height / 1.55
    return rock(seed, (half, rise, half * 0.86), finish, triangles, **more).at(0, 0.5 * rise)


# ---- trees ----------------------------------------------------------------------------------------------------------


def branching(chance, height, radius, finish, sides, limbs, reach=1.6, bow=0.25, rise=0.5, roots=4, first=0.4):
    """A trunk that leans and bows, with bare limbs and spreading roots. Answers its parts and the limbs' tips."""
    turn = chance.uniform(0, math.tau)
    sway = lambda t: bow * math.sin(t * 2.6 + turn)
    line = [(sway(t) * height * 0.16, height * t - 0.25 * (t == 0), math.cos(turn + 2 * t) * bow * height * 0.08) for t in (0, 0.12, 0.4, 0.7, 1)]
    trunk = tube(line, [radius * 1.5, radius, radius * 0.78, radius * 0.5, radius * 0.12], finish, sides)
    parts, tips = [trunk], []
    at = lambda t: np.array([np.interp(t, (0, 0.12, 0.4, 0.7, 1), [p[i] for p in line]) for i in range(3)])
    for i in range(limbs):
        t = first + (0.96 - first) * i / max(1, limbs - 1)
        angle = i * 2.4 + turn + chance.uniform(-0.4, 0.4)
        long = reach * (1.15 - t * 0.55) * chance.uniform(0.8, 1.2)
        start = at(t)
        out = np.array([math.cos(angle), 0, math.sin(angle)])
        thick = radius * 0.36 * (1.3 - t)
        middle = start + out * long * 0.5 + np.array((0, long * rise * 0.35, 0))
        end = start + out * long + np.array((0, long * rise, 0))
        parts.append(tube([start, middle, end], [thick, thick * 0.62, 0.012], finish, 3))
        tips.append((end, out, long))
    for i in range(roots):
        angle = math.tau * i / roots + turn
        out = np.array([math.cos(angle), 0, math.sin(angle)])
        parts.append(tube([out * radius * 0.5 + (0, radius * 1.1, 0), out * radius * 1.6 + (0, 0.08, 0), out * radius * 2.5 - (0, 0.18, 0)], [radius * 0.5, radius * 0.3, 0.03], finish, 3))
    return parts, tips


def cards(chance, places, width, frames, finish):
    """Bent cards of leaves. Each place is (start, end, droop, scale): the picture's roots lie at the start."""
    parts = []
    for start, end, droop, scale in places:
        start, end = np.array(start, float), np.array(end, float)
        way = end - start
        side = np.cross(way, UP)
        side = side / max(1e-6, np.linalg.norm(side)) * width * scale / 2
        side[1] += chance.uniform(-0.16, 0.16) * scale
        frame = frames[chance.randrange(len(frames))]
        middle = start + way * 0.55 + np.array((0, droop * 0.5, 0))
        verts = [start - side, start + side, middle - side, middle + side, end - side, end + side]
        faces = [(0, 1, 3, 2), (2, 3, 5, 4)]
        u0, v0, u1, v1 = frame
        half = v0 + (v1 - v0) * 0.55
        uv = [[(u0, v0), (u1, v0), (u1, half), (u0, half)], [(u0, half), (u1, half), (u1, v1), (u0, v1)]]
        parts.append(Part(verts, faces, finish, uv, crease=180))
    return parts


def tuft(chance, count, width, height, frames, finish, spread=0.25, lean=0.25):
    """Crossed cards that grow from one spot."""
    places = []
    for i in range(count):
        angle = math.pi * i / count + chance.uniform(-0.2, 0.2)
        out = np.array([math.cos(angle), 0, math.sin(angle)]) * spread * width * (1 if i % 2 else -1) * 0.5
        places.append((out, out * (1 + lean * 3) + np.array((0, height, 0)), angle))
    parts = []
    for start, end, angle in places:
        side = np.array([-math.sin(angle), 0, math.cos(angle)]) * width / 2
        u0, v0, u1, v1 = frames[chance.randrange(len(frames))]
        parts.append(Part([start - side, start + side, end + side, end - side], [(0, 1, 2, 3)], finish, [[(u0, v0), (u1, v0), (u1, v1), (u0, v1)]], crease=180))
    return parts


def blades(chance, count, height, spread, finish, wide=0.02, bend=0.35, sides=4):
    """Grass or reeds as real stalks, to be photographed for cards."""
    parts = []
    for i in range(count):
        x = chance.uniform(-1, 1) * spread * 0.3
        top = x + chance.gauss(0, bend * 0.5) * height
        tall = height * chance.uniform(0.6, 1.0)
        parts.append(tube([(x, 0, 0), (x + (top - x) * 0.35, tall * 0.6, 0.01 * i), (top, tall, 0.01 * i)], [wide, wide * 0.8, 0.002], finish, sides, tone=chance.uniform(0.75, 1.15)))
    return parts
