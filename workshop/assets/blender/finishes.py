"""What parts are made of. One graph of nodes serves the baked textures and the pictures in the bag."""

import copy
import json
import zlib

import bpy
from mathutils import Vector


class Finish:
    """
    `kind` chooses the grain; three tones are laid on in broad patches, the second one most. Boards and courses run round
    a body of this `radius`, or along its straight sides when it has none.
    """

    def __init__(self, kind, *tones, rough=0.85, metal=0.0, glow=None, relief=1.0, edge=0.25, scale=1.0, bevel=0.02, cracked=None, radius=None):
        self.kind, self.rough, self.metal, self.glow = kind, rough, metal, glow
        self.tones = (list(tones) * 3)[:3] if len(tones) < 3 else tones
        self.relief, self.edge, self.scale, self.bevel = relief, edge, scale, bevel
        self.fine, self.cracked, self.radius = False, cracked, radius
        self.named()

    # A kind of finish that brings nodes of its own answers the last of them here.
    surface = None

    def named(self):
        self.key = json.dumps([self.fine, self.kind, self.tones, self.rough, self.metal, self.glow, self.relief, self.edge, self.scale, self.bevel, self.cracked, self.radius])

    def sculpted(self):
        """The same for a fine mesh, whose worn edges and hollows are read from its form."""
        twin = copy.copy(self)
        twin.fine = True
        twin.named()
        return twin


def linear(colour):
    """A colour of the style "#7C8050" as the renderer counts it."""
    if not isinstance(colour, str):
        return tuple(colour)[:3]
    parts = [int(colour[i : i + 2], 16) / 255 for i in (1, 3, 5)]
    return tuple(c / 12.92 if c <= 0.04045 else ((c + 0.055) / 1.055) ** 2.4 for c in parts)


class Graph:
    """Nodes of a material, written like sums."""

    def __init__(self, tree):
        self.tree = tree

    def node(self, kind, inputs=None, out=0, **fields):
        made = self.tree.nodes.new(kind)
        for name, value in fields.items():
            setattr(made, name, value)
        for name, value in (inputs or {}).items():
            self.feed(made.inputs[name], value)
        return made.outputs[out]

    def feed(self, socket, value):
        if isinstance(value, bpy.types.NodeSocket):
            self.tree.links.new(value, socket)
        elif isinstance(value, tuple) and len(value) == 3 and socket.type == "RGBA":
            socket.default_value = (*value, 1)
        else:
            socket.default_value = value

    def math(self, operation, a, b=0.0, clamp=False):
        return self.node("ShaderNodeMath", {0: a, 1: b}, operation=operation, use_clamp=clamp)

    def mix(self, fac, a, b, blend="MIX"):
        return self.node("ShaderNodeMixRGB", {"Fac": fac, "Color1": a, "Color2": b}, blend_type=blend)

    def range(self, value, low, high, to_low=0.0, to_high=1.0, smooth=True):
        return self.node(
            "ShaderNodeMapRange",
            {"Value": value, "From Min": low, "From Max": high, "To Min": to_low, "To Max": to_high},
            interpolation_type="SMOOTHSTEP" if smooth else "LINEAR",
        )

    def stretched(self, vector, x, y, z):
        return self.node("ShaderNodeVectorMath", {0: vector, 1: Vector((x, y, z))}, operation="MULTIPLY")

    def noise(self, vector, scale, detail=3.0, rough=0.5, warp=0.0):
        return self.node(
            "ShaderNodeTexNoise",
            {"Vector": vector, "Scale": scale, "Detail": detail, "Roughness": rough, "Distortion": warp},
        )


def grain_of(g, finish, place):
    """The patches that choose between the tones, and the height that the relief is made of."""
    s = finish.scale
    patches = g.noise(place, 1.6 * s, 2, 0.45, 0.4)
    kind = finish.kind.removeprefix("clay_")
    if kind == "fur":
        hairs = g.noise(g.stretched(place, 1, 1, 0.25), 30 * s, 3, 0.55, 0.4)
        return g.math("ADD", g.math("MULTIPLY", hairs, 0.6), g.math("MULTIPLY", patches, 0.4)), hairs, 0.03
    if kind == "wood":
        fibre = g.noise(g.stretched(place, 1, 0.07, 1), 22 * s, 3, 0.6, 0.3)
        broad = g.noise(g.stretched(place, 1, 0.12, 1), 6 * s, 2, 0.5, 0.6)
        height = g.math("ADD", g.math("MULTIPLY", fibre, 0.55), g.math("MULTIPLY", broad, 0.6))
        return g.math("ADD", g.math("MULTIPLY", broad, 0.65), g.math("MULTIPLY", patches, 0.35)), height, 0.05
    if kind == "straw":
        stalks = g.noise(g.stretched(place, 1, 0.06, 1), 34 * s, 2, 0.5, 0.1)
        return g.math("ADD", g.math("MULTIPLY", stalks, 0.6), g.math("MULTIPLY", patches, 0.4)), stalks, 0.06
    if kind == "stone":
        dents = g.noise(place, 5 * s, 4, 0.55, 0.2)
        return g.math("ADD", g.math("MULTIPLY", patches, 0.7), g.math("MULTIPLY", dents, 0.3)), dents, 0.09
    if kind == "rings":
        # The years of a felled tree.
        x, y, z = g.node("ShaderNodeSeparateXYZ", {0: g.node("ShaderNodeAttribute", out=1, attribute_name="own")}).node.outputs
        away = g.math("SQRT", g.math("ADD", g.math("MULTIPLY", x, x), g.math("MULTIPLY", z, z)))
        wave = g.math("SINE", g.math("ADD", g.math("MULTIPLY", away, 120.0 * s), g.math("MULTIPLY", g.noise(place, 3.0), 9.0)))
        rings = g.math("ADD", g.math("MULTIPLY", wave, 0.09), 0.5)
        return g.math("ADD", g.math("MULTIPLY", rings, 0.7), g.math("MULTIPLY", patches, 0.3)), rings, 0.01
    if kind in ("snowy", "mossy"):
        kind = "stone"
    if kind == "flags":
        x, y, z = g.node("ShaderNodeSeparateXYZ", {0: place}).node.outputs
        flat = g.node("ShaderNodeCombineXYZ", {0: x, 1: z})
        laid = g.node("ShaderNodeTexBrick", {"Vector": flat, "Color1": (0.0, 0.0, 0.0), "Color2": (1.0, 1.0, 1.0), "Mortar": (0.0, 0.0, 0.0), "Scale": s, "Mortar Size": 0.02, "Mortar Smooth": 0.7, "Brick Width": 1.0, "Row Height": 0.8})
        dents = g.noise(place, 4 * s, 4, 0.55)
        each = g.node("ShaderNodeSeparateXYZ", {0: laid})
        tone = g.math("ADD", g.math("MULTIPLY", each, 0.14), g.math("ADD", g.math("MULTIPLY", dents, 0.45), 0.22))
        seam = laid.node.outputs[1]
        return g.math("SUBTRACT", tone, g.math("MULTIPLY", seam, 0.4)), g.math("SUBTRACT", g.math("MULTIPLY", dents, 0.4), seam), 0.04
    if kind in ("masonry", "planks"):
        # Courses round the upright axis; boards run upright and are laid side by side.
        x, y, z = g.node("ShaderNodeSeparateXYZ", {0: place}).node.outputs
        around = g.math("ADD", x, z)
        if finish.radius:
            ox, _, oz = g.node("ShaderNodeSeparateXYZ", {0: g.node("ShaderNodeAttribute", out=1, attribute_name="own")}).node.outputs
            around = g.math("MULTIPLY", g.math("ARCTAN2", ox, oz), finish.radius)
        rows = kind == "masonry"
        flat = g.node("ShaderNodeCombineXYZ", {0: around if rows else y, 1: y if rows else around})
        laid = g.node(
            "ShaderNodeTexBrick",
            {
                "Vector": flat,
                "Color1": (0.0, 0.0, 0.0),
                "Color2": (1.0, 1.0, 1.0),
                "Mortar": (0.0, 0.0, 0.0),
                "Scale": s,
                "Mortar Size": 0.022 if rows else 0.012,
                "Mortar Smooth": 0.6,
                "Brick Width": 0.62 if rows else 3.1,
                "Row Height": 0.3 if rows else 0.21,
            },
        )
        seam = laid.node.outputs[1]
        each = g.node("ShaderNodeSeparateXYZ", {0: laid})
        dents = g.noise(place if rows else g.stretched(place, 1, 0.08, 1), (5 if rows else 18) * s, 3, 0.55)
        tone = g.math("ADD", g.math("MULTIPLY", each, 0.22), g.math("ADD", g.math("MULTIPLY", dents, 0.5), 0.16))
        height = g.math("SUBTRACT", g.math("MULTIPLY", dents, 0.45), seam)
        return g.math("SUBTRACT", tone, g.math("MULTIPLY", seam, 0.6)), height, 0.05
    if kind == "iron":
        blows = g.node("ShaderNodeTexVoronoi", {"Vector": place, "Scale": 9 * s, "Smoothness": 0.7}, feature="SMOOTH_F1")
        return patches, g.math("MULTIPLY", blows, 0.6), 0.02
    if kind == "mail":
        links = g.node("ShaderNodeTexVoronoi", {"Vector": place, "Scale": 21 * s, "Randomness": 0.35})
        return g.range(links, 0.55, 0.1, 0.25, 0.75), g.range(links, 0.6, 0.1), 0.03
    if kind == "rope":
        twist = g.node(
            "ShaderNodeTexWave",
            {"Vector": g.stretched(place, 0.6, 1, 0.6), "Scale": 5.5 * s, "Distortion": 0.6},
            out=1,
            bands_direction="DIAGONAL",
        )
        return g.math("ADD", g.math("MULTIPLY", twist, 0.5), g.math("MULTIPLY", patches, 0.5)), twist, 0.03
    if kind in ("cloth", "hide"):
        folds = g.noise(g.stretched(place, 1, 0.4, 1), 4 * s, 2, 0.45, 0.6)
        fine = g.noise(place, (70 if kind == "cloth" else 24) * s, 2, 0.5)
        return folds, g.math("ADD", folds, g.math("MULTIPLY", fine, 0.12)), 0.05
    return patches, patches, 0.0


def material_of(finish):
    """The finish as a material. Nodes named PASS_… hold what can be baked of it."""
    name = f"{finish.kind}_{zlib.crc32(finish.key.encode())}"
    known = bpy.data.materials.get(name)
    if known:
        return known
    material = bpy.data.materials.new(name)
    material.use_nodes = True
    material.node_tree.nodes.clear()
    g = Graph(material.node_tree)

    if finish.surface:
        return finished(material, g, {"solid": finish.surface(g)})

    place = g.node("ShaderNodeAttribute", out=1, attribute_name="p")
    mood = g.node("ShaderNodeSeparateXYZ", {0: g.node("ShaderNodeAttribute", out=1, attribute_name="k")}).node.outputs
    tall, tone, foot = mood[0], mood[1], mood[2]

    clay = finish.kind.startswith("clay_")
    fac, height, depth = grain_of(g, finish, place)
    low, middle, high = [linear(c) for c in finish.tones]
    colour = g.mix(g.range(fac, 0.36, 0.5), low, middle)
    colour = g.mix(g.range(fac, 0.52, 0.66), colour, high)
    rough, metal, glow = finish.rough, finish.metal, linear(finish.glow) if finish.glow else (0.0, 0.0, 0.0)
    if clay:
        # Bodies and weapons of the game bring their colour and gloss in each corner.
        painted = g.node("ShaderNodeAttribute", out=1, attribute_name="c")
        colour = g.mix(1.0, painted, g.mix(g.range(fac, 0.35, 0.65), (0.8, 0.8, 0.8), (1.12, 1.12, 1.12)), "MULTIPLY")
        gloss = g.node("ShaderNodeSeparateXYZ", {0: g.node("ShaderNodeAttribute", out=1, attribute_name="m")}).node.outputs
        metal, rough = gloss[0], gloss[1]
        glow = g.mix(1.0, painted, g.node("ShaderNodeCombineXYZ", {0: gloss[2], 1: gloss[2], 2: gloss[2]}), "MULTIPLY")

    hollow = g.node("ShaderNodeAmbientOcclusion", {"Distance": 0.7 / finish.scale}, out=1, samples=4)
    hollow = g.range(hollow, 0.15, 0.95, 0.5, 1.0, smooth=False)
    if finish.fine:
        bevel = g.node("ShaderNodeNewGeometry", out="Normal")
        pointed = g.node("ShaderNodeNewGeometry", out="Pointiness")
        bend = g.range(pointed, 0.505, 0.56)
        hollow = g.math("MULTIPLY", hollow, g.range(pointed, 0.44, 0.5, 0.6, 1.0))
    else:
        bevel = g.node("ShaderNodeBevel", {"Radius": finish.bevel}, samples=4)
        true = g.node("ShaderNodeNewGeometry", out="True Normal")
        bend = g.range(g.node("ShaderNodeVectorMath", {0: bevel, 1: true}, out=1, operation="DOT_PRODUCT"), 0.995, 0.9)
    up = g.node("ShaderNodeSeparateXYZ", {0: bevel}, out=1)
    worn = g.math("MULTIPLY", bend, g.range(up, -0.3, 0.5, 0.35, 1.0))

    light = g.math("MULTIPLY", hollow, tone)
    light = g.math("MULTIPLY", light, g.math("ADD", 1.0, g.math("MULTIPLY", worn, finish.edge)))
    light = g.math("MULTIPLY", light, g.range(up, -0.2, 1.0, 0.94, 1.12))
    # Feet stand in the shade and the dust of their ground.
    light = g.math("MULTIPLY", light, g.math("SUBTRACT", 1.0, g.math("MULTIPLY", foot, g.range(tall, 0.32, 0.0, 0.0, 0.3))))
    if finish.kind == "mossy":
        ragged = g.math("ADD", up, g.math("MULTIPLY", g.math("SUBTRACT", g.noise(place, 2.4, 4, 0.65), 0.5), 1.5))
        moss = g.range(ragged, 0.45, 0.8)
        colour = g.mix(moss, colour, g.mix(g.noise(place, 14.0, 2, 0.5), linear("#3c4a1e"), linear("#7a8a3c")))
    if finish.kind == "snowy":
        # Snow lies wherever the form looks up, and drips over the edges.
        ragged = g.math("ADD", up, g.math("MULTIPLY", g.math("SUBTRACT", g.noise(place, 3.0, 3, 0.6), 0.5), 0.7))
        snow = g.range(ragged, 0.76, 0.9)
        colour = g.mix(snow, colour, linear("#dfe8f2"))
        light = g.math("ADD", g.math("MULTIPLY", light, g.math("SUBTRACT", 1.0, snow)), g.math("MULTIPLY", g.math("ADD", g.math("MULTIPLY", light, 0.35), 0.65), snow))
    grey = g.node("ShaderNodeCombineXYZ", {0: light, 1: light, 2: light})
    colour = g.mix(1.0, colour, grey, "MULTIPLY")

    normal = bevel
    if depth:
        normal = g.node(
            "ShaderNodeBump",
            {"Strength": 1.0, "Distance": depth * finish.relief / finish.scale, "Height": height, "Normal": bevel},
        )
    if finish.cracked:
        # Light shines out of a fine form's cracks: shapes.rock marks them.
        open_ = g.node("ShaderNodeSeparateXYZ", {0: g.node("ShaderNodeAttribute", out=1, attribute_name="e")})
        # The light alone is red: some regions put it out, and black cracks must remain.
        colour = g.mix(open_, colour, (0.012, 0.01, 0.01))
        glow = g.mix(1.0, g.mix(g.range(open_, 0.55, 1.0), tuple(c * 0.16 for c in linear(finish.cracked)), tuple(c * 0.62 for c in linear(finish.cracked))), g.node("ShaderNodeCombineXYZ", {0: open_, 1: open_, 2: open_}), "MULTIPLY")
    rough = g.math("ADD", rough, g.math("MULTIPLY", g.math("SUBTRACT", fac, 0.5), 0.25), clamp=True)
    rough = g.math("SUBTRACT", rough, g.math("MULTIPLY", worn, 0.12), clamp=True)

    def emit(socket):
        return g.node("ShaderNodeEmission", {"Color": socket, "Strength": 1.0})

    surface = g.node("ShaderNodeCombineXYZ", {0: 1.0, 1: rough, 2: metal})
    solid = g.node(
        "ShaderNodeBsdfPrincipled",
        {
            "Base Color": colour,
            "Roughness": rough,
            "Metallic": metal,
            "Normal": normal,
            "Emission": glow,
            "Emission Strength": 1.5 if clay or finish.glow else 0.0,
        },
    )
    return finished(material, g, {"colour": emit(colour), "surface": emit(surface), "glow": emit(glow), "solid": solid})


def finished(material, g, passes):
    for name, socket in passes.items():
        socket.node.name = f"PASS_{name}"
    output = material.node_tree.nodes.new("ShaderNodeOutputMaterial")
    output.name = "OUT"
    material.node_tree.links.new(passes["solid"], output.inputs["Surface"])
    material.node_tree.nodes.new("ShaderNodeTexImage").name = "TARGET"
    return material
