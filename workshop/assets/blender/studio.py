"""
The photographer's corner: every picture in the bag is lit alike, by a warm lamp from the upper left in front and a cool
one from behind on the right. Parts go in, a picture with a transparent ground comes out.
"""

import math
import os

import bpy
import numpy as np
from mathutils import Matrix, Vector

from finishes import Graph
from workshop import mesh_of, show_pass

# The same side from which the game draws an item that has no picture.
FROM = Vector((0.55, 0.45, 1)).normalized()
# The share of the picture that the longest side of a thing fills.
FILL = 0.86


def lamp(name, way, energy, colour, soft):
    light = bpy.data.lights.new(name, "SUN")
    light.energy, light.color, light.angle = energy, colour, soft
    thing = bpy.data.objects.new(name, light)
    thing.rotation_euler = Vector(way).to_track_quat("Z", "Y").to_euler()
    bpy.context.scene.collection.objects.link(thing)


def surroundings():
    """What metal mirrors: a bright warm window at the upper left, a cold one at the right, darkness between."""
    world = bpy.data.worlds.new("studio")
    world.use_nodes = True
    world.node_tree.nodes.clear()
    g = Graph(world.node_tree)
    way = g.node("ShaderNodeTexCoord", out="Generated")

    def window(direction, low, high, strength, colour):
        toward = g.node("ShaderNodeVectorMath", {0: way, 1: Vector(direction).normalized()}, out=1, operation="DOT_PRODUCT")
        return g.mix(g.range(toward, low, high), (0.0, 0.0, 0.0), tuple(c * strength for c in colour))

    light = g.mix(1.0, (0.1, 0.105, 0.125), window((-0.8, 0.9, 0.75), 0.55, 0.9, 2.1, (1.0, 0.85, 0.66)), "ADD")
    light = g.mix(1.0, light, window((1, 0.2, -0.35), 0.6, 0.95, 1.5, (0.55, 0.72, 1.0)), "ADD")
    light = g.mix(1.0, light, window((0.2, -1, 0.5), 0.5, 1.0, 0.25, (1.0, 0.7, 0.45)), "ADD")
    ground = g.node("ShaderNodeBackground", {"Color": light, "Strength": 1.0})
    out = world.node_tree.nodes.new("ShaderNodeOutputWorld")
    world.node_tree.links.new(ground, out.inputs["Surface"])
    return world


def open_studio(size=256, samples=40):
    scene = bpy.context.scene
    scene.world = surroundings()
    lamp("key", (-0.75, 1.0, 0.8), 2.6, (1.0, 0.86, 0.68), 0.25)
    lamp("rim", (0.9, 0.55, -1.0), 3.0, (0.6, 0.76, 1.0), 0.15)
    camera = bpy.data.objects.new("camera", bpy.data.cameras.new("camera"))
    camera.data.type = "ORTHO"
    camera.data.clip_end = 500
    scene.collection.objects.link(camera)
    scene.camera = camera
    scene.render.resolution_x = scene.render.resolution_y = size
    scene.render.film_transparent = True
    scene.render.use_persistent_data = False
    scene.render.image_settings.file_format = "PNG"
    scene.render.image_settings.color_mode = "RGBA"
    scene.cycles.samples = samples
    scene.cycles.use_adaptive_sampling = True
    scene.cycles.adaptive_threshold = 0.03
    scene.cycles.max_bounces = 4
    scene.view_settings.view_transform = "Filmic"
    scene.view_settings.look = "Medium High Contrast"
    scene.view_settings.exposure = 0.35


def look_from(way):
    """The camera's axes: right, up and back."""
    back = Vector(way).normalized()
    right = Vector((0, 1, 0)).cross(back).normalized()
    return np.array([right, back.cross(right), back])


def photograph(parts, path, way=FROM, fill=FILL):
    """Renders parts so that they fill the picture, and clears them away again."""
    nowhere = lambda part: [[(0, 0)] * len(face) for face in part.faces]
    uvs = {id(part.source): part.uv or nowhere(part) for part in parts}
    thing = mesh_of("thing", parts, heights=(0, 1), foot=0.0, uvs=uvs)
    show_pass("solid")
    axes = look_from(way)
    seen = np.concatenate([part.verts for part in parts]) @ axes.T
    low, high = seen.min(axis=0), seen.max(axis=0)
    middle = (low + high) / 2
    camera = bpy.context.scene.camera
    camera.data.ortho_scale = float(max(high[0] - low[0], high[1] - low[1])) / fill
    middle[2] = high[2] + 10
    place = middle @ axes
    camera.matrix_world = Matrix.Translation(Vector(place)) @ Matrix(axes.T.tolist()).to_4x4()
    bpy.context.scene.render.filepath = path
    bpy.ops.render.render(write_still=True)
    mesh = thing.data
    bpy.data.objects.remove(thing)
    bpy.data.meshes.remove(mesh)


def cutouts(folder, name, sprigs, cell=(256, 256), supersampled=1):
    """
    Photographs leaves flat and unlit, side by side in one picture for cards: roots at the lower edge, tips at the upper
    one. Each sprig is (parts, width, height) and grows up from the origin. Answers the file and the uv frame of each.
    """
    scene = bpy.context.scene
    render = scene.render
    scene.cycles.samples = 24
    render.film_transparent = True
    render.image_settings.file_format, render.image_settings.color_mode = "PNG", "RGBA"
    camera = bpy.data.objects.new("flat", bpy.data.cameras.new("flat"))
    camera.data.type = "ORTHO"
    scene.collection.objects.link(camera)
    scene.camera = camera
    render.resolution_x, render.resolution_y = cell
    strip = np.zeros((cell[1], cell[0] * len(sprigs), 4), "f4")
    frames = []
    for i, (parts, width, height) in enumerate(sprigs):
        thing = mesh_of("sprig", parts, heights=(0, height), foot=0.4)
        show_pass("colour")
        # The picture is square in pixels for each metre only by chance: the card stretches it back.
        camera.data.ortho_scale = max(width, height * cell[0] / cell[1])
        camera.data.sensor_fit = "HORIZONTAL"
        camera.location = (0, camera.data.ortho_scale * cell[1] / cell[0] / 2, 50)
        camera.rotation_euler = (0, 0, 0)
        path = os.path.join(folder, f"{name}_{i}.png")
        render.filepath = path
        bpy.ops.render.render(write_still=True)
        bpy.data.objects.remove(thing)
        image = bpy.data.images.load(path)
        pixels = np.empty(cell[0] * cell[1] * 4, "f4")
        image.pixels.foreach_get(pixels)
        bpy.data.images.remove(image)
        strip[:, i * cell[0] : (i + 1) * cell[0]] = pixels.reshape(cell[1], cell[0], 4)
        shown = camera.data.ortho_scale
        half = width / shown / 2
        tall = height / (shown * cell[1] / cell[0])
        u = lambda share: (i + 0.5 + share) / len(sprigs)
        frames.append((u(-half), 0.0, u(half), min(1.0, tall)))
    bpy.data.objects.remove(camera)
    path = os.path.join(folder, f"{name}.png")
    image = bpy.data.images.new(name, strip.shape[1], strip.shape[0], alpha=True)
    image.pixels.foreach_set(spread(strip).ravel())
    image.filepath_raw, image.file_format = path, "PNG"
    image.save()
    bpy.data.images.remove(image)
    return path, frames


def spread(picture, steps=12):
    """Lets the leaves' colours run into the empty ground: without it every leaf has a dark rim from afar."""
    colour, full = picture[..., :3] * 1.0, (picture[..., 3] > 0.35).astype("f4")
    colour *= full[..., None]
    weight = full.copy()
    for _ in range(steps):
        gathered, count = colour.copy(), weight.copy()
        for axis, by in ((0, 1), (0, -1), (1, 1), (1, -1)):
            gathered += np.roll(colour, by, axis)
            count += np.roll(weight, by, axis)
        empty = (weight == 0) & (count > 0)
        colour[empty] = gathered[empty] / count[empty][:, None]
        weight[empty] = 1
    rest = weight == 0
    if (~rest).any():
        colour[rest] = colour[~rest].mean(axis=0)
    return np.concatenate([colour, picture[..., 3:]], axis=2)
