"""
Unwraps and bakes what a model file holds, and writes it down for pack.ts. The shapes are in shapes.py, what they are
made of in finishes.py.

All measures are the game's own: metres, y up, fronts toward +z. Nothing is converted on the way out.
"""

import os
import time

import bpy
import numpy as np

from dump import Dump
from finishes import material_of

# Pieces stand this far apart while they are baked, so that none shades another.
APART = 60.0


class Piece:
    """One named thing of a file: its parts, its markers (empties), and named children that are pieces themselves."""

    def __init__(self, name, parts=(), markers=None, children=(), at=(0, 0, 0), material=None, foot=1.0, extras=None, soft=False):
        self.name, self.parts, self.children, self.at = name, list(parts), list(children), at
        self.markers, self.material, self.foot, self.extras, self.soft = markers or {}, material, foot, extras, soft

    def all(self):
        yield self
        for child in self.children:
            yield from child.all()


def empty_scene():
    bpy.ops.wm.read_factory_settings(use_empty=True)
    scene = bpy.context.scene
    scene.render.engine = "CYCLES"
    scene.cycles.device = "CPU"
    # This build has no denoiser, and with denoising on every bake comes out empty, without an error.
    scene.cycles.use_denoising = False
    scene.render.threads_mode = "FIXED"
    scene.render.threads = int(os.environ.get("TESSMAR_THREADS", "4"))
    scene.view_settings.view_transform = "Standard"
    return scene


def mesh_of(name, parts, shift=(0, 0, 0), heights=(0.0, 1.0), foot=1.0, uvs=None):
    """Joins parts into one object whose corners know what the finishes ask for."""
    verts, place, own, mood, faces, corners, creases, slots, finishes = [], [], [], [], [], [], [], [], []
    start = 0
    low, high = heights
    for part in parts:
        verts.append(part.verts + np.asarray(shift, float))
        place.append(part.place)
        own.append(part.place - part.source.place.mean(axis=0))
        tall = np.clip((part.verts[:, 1] - low) / max(1e-6, high - low), 0, 1)
        mood.append(np.stack([tall, np.full(len(tall), part.tone), np.full(len(tall), foot)], axis=1))
        key = part.finish.key
        keys = [finish.key for finish in finishes]
        if key not in keys:
            finishes.append(part.finish)
            keys.append(key)
        for i, face in enumerate(part.faces):
            faces.append([start + v for v in face])
            slots.append(keys.index(key))
            creases.append(part.crease)
            if uvs is not None:
                known = uvs[id(part.source)][i]
                corners.extend(known[::-1] if part.flipped else known)
        start += len(part.verts)
    mesh = bpy.data.meshes.new(name)
    mesh.from_pydata(np.concatenate(verts).tolist(), [], faces)
    for finish in finishes:
        mesh.materials.append(material_of(finish))
    mesh.polygons.foreach_set("material_index", slots)
    mesh.polygons.foreach_set("use_smooth", [True] * len(faces))
    for label, values in (("p", place), ("own", own), ("k", mood)):
        mesh.attributes.new(label, "FLOAT_VECTOR", "POINT").data.foreach_set("vector", np.concatenate(values).ravel())
    for label in ("colour", "gloss", "ember"):
        if any(getattr(part, label, None) is not None for part in parts):
            rows = [getattr(part, label) if hasattr(part, label) else np.zeros((len(part.verts), 3)) for part in parts]
            layer = mesh.attributes.new({"colour": "c", "gloss": "m", "ember": "e"}[label], "FLOAT_VECTOR", "POINT")
            layer.data.foreach_set("vector", np.concatenate(rows).ravel())
    if uvs is not None:
        mesh.uv_layers.new(name="uv").data.foreach_set("uv", np.asarray(corners, float).ravel())
    crease(mesh, creases)
    if any(part.normals is not None for part in parts):
        # Where a row is empty, the edges above hold.
        rows = [np.zeros_like(part.verts) if part.normals is None else part.normals for part in parts]
        ways = np.concatenate([row[list(face)] for part, row in zip(parts, rows) for face in part.faces])
        mesh.normals_split_custom_set((ways / np.maximum(1e-9, np.linalg.norm(ways, axis=1, keepdims=True))).tolist())
    thing = bpy.data.objects.new(name, mesh)
    bpy.context.scene.collection.objects.link(thing)
    return thing


def crease(mesh, limits):
    """Each part has its own angle from which an edge is sharp: a rock stays round beside a beam."""
    mesh.use_auto_smooth = True
    mesh.auto_smooth_angle = np.pi
    if min(limits) >= 180:
        return
    seen, sharp = {}, set()
    for polygon, limit in zip(mesh.polygons, limits):
        if limit >= 180:
            continue
        for key in polygon.edge_keys:
            other = seen.get(key)
            if other is None:
                seen[key] = polygon.normal.copy()
            elif other.angle(polygon.normal, 0) > np.radians(limit):
                sharp.add(key)
    for edge in mesh.edges:
        if edge.key in sharp:
            edge.use_edge_sharp = True


def choose(*things):
    bpy.ops.object.select_all(action="DESELECT")
    for thing in things:
        thing.select_set(True)
    bpy.context.view_layer.objects.active = things[-1]


def unwrap(sources, size, margin=4, density=None):
    """
    Lays the faces of all sources into one atlas, each as large as it is in the world. `density` may answer a factor
    for a source: what nobody looks at closely takes less room.
    """
    uvs = {}
    for part in sources:
        if part.uv is not None:
            uvs[id(part)] = part.uv
            continue
        thing = mesh_of("unwrap", [part])
        choose(thing)
        bpy.ops.object.mode_set(mode="EDIT")
        bpy.ops.mesh.select_all(action="SELECT")
        bpy.ops.uv.smart_project(angle_limit=np.radians(72), island_margin=0.02)
        bpy.ops.object.mode_set(mode="OBJECT")
        uvs[id(part)] = corners_of(thing)
        bpy.data.objects.remove(thing)

    together = mesh_of("atlas", sources, uvs=uvs)
    choose(together)
    bpy.ops.object.mode_set(mode="EDIT")
    bpy.ops.mesh.select_all(action="SELECT")
    bpy.ops.uv.select_all(action="SELECT")
    bpy.ops.uv.average_islands_scale()
    if density:
        bpy.ops.object.mode_set(mode="OBJECT")
        factors = [f for part in sources for face in part.faces for f in [density(part)] * len(face)]
        layer = together.data.uv_layers[0].data
        flat = np.empty(len(layer) * 2)
        layer.foreach_get("uv", flat)
        layer.foreach_set("uv", (flat.reshape(-1, 2) * np.array(factors)[:, None]).ravel())
        bpy.ops.object.mode_set(mode="EDIT")
    bpy.ops.uv.pack_islands(rotate=True, margin=2 * margin / size)
    bpy.ops.object.mode_set(mode="OBJECT")
    corners = corners_of(together)
    bpy.data.objects.remove(together)
    packed, start = {}, 0
    for part in sources:
        packed[id(part)] = corners[start : start + len(part.faces)]
        start += len(part.faces)
    return packed


def corners_of(thing):
    """The picture's coordinates at each corner of each face."""
    data = thing.data.uv_layers[0].data
    flat = np.empty(len(data) * 2)
    data.foreach_get("uv", flat)
    flat = flat.reshape(-1, 2)
    return [flat[p.loop_start : p.loop_start + p.loop_total].tolist() for p in thing.data.polygons]


# ---------------------------------------------------------------------------------------------------------------------
# Baking

# What is baked: as data or as colour, and with how many samples.
MAPS = {"colour": ("sRGB", 10), "relief": ("Non-Color", 6), "surface": ("Non-Color", 2), "glow": ("sRGB", 2)}


def show_pass(name):
    for material in bpy.data.materials:
        nodes = material.node_tree.nodes if material.use_nodes else {}
        if "OUT" in nodes:
            wanted = nodes["PASS_solid" if name == "relief" else f"PASS_{name}"]
            material.node_tree.links.new(wanted.outputs[0], nodes["OUT"].inputs["Surface"])


def bake(painted, sculpted, size, folder, maps=("colour", "relief", "surface"), margin=4):
    """
    Bakes into one picture for each map: `painted` objects wear their own finish, and each (plain, fine) pair of
    `sculpted` takes over the look of the fine form. Answers the files by map.
    """
    scene = bpy.context.scene
    files, began = {}, time.time()
    for name in maps:
        space, samples = MAPS[name]
        scene.cycles.samples = samples
        # Light and gloss need no fine picture, and every dot takes room on the graphics card.
        side = size // 2 if name in ("glow", "surface") else size
        image = bpy.data.images.new(name, side, side, alpha=False)
        image.colorspace_settings.name = space
        image.generated_color = {"relief": (0.5, 0.5, 1, 1), "glow": (0, 0, 0, 1)}.get(name, (0.2, 0.2, 0.2, 1))
        show_pass(name)
        for material in bpy.data.materials:
            if material.use_nodes and "TARGET" in material.node_tree.nodes:
                target = material.node_tree.nodes["TARGET"]
                target.image = image
                material.node_tree.nodes.active = target
        kind = "NORMAL" if name == "relief" else "EMIT"
        for plain, fine in sculpted:
            fine.hide_render = True
        if painted:
            choose(*painted)
            bpy.ops.object.bake(type=kind, margin=margin, use_clear=False)
        for plain, fine in sculpted:
            fine.hide_render, plain.hide_render = False, False
            choose(fine, plain)
            reach = max(plain.dimensions) * 0.09
            bpy.ops.object.bake(
                type=kind, margin=margin, use_clear=False, use_selected_to_active=True, cage_extrusion=reach, max_ray_distance=reach * 2.5
            )
            fine.hide_render = True
        path = os.path.join(folder, f"{name}.png")
        image.filepath_raw, image.file_format = path, "PNG"
        image.save()
        files[name] = path
        bpy.data.images.remove(image)
        print(f"TIME {name} {time.time() - began:.1f}", flush=True)
    return files


def write_model(folder, pieces, material, size, maps=("colour", "relief", "surface"), density=None, extra=None, same=()):
    """
    Makes everything of a scenery file: unwraps its parts, bakes them, and writes the pieces under their names. Parts of
    a piece with a `material` of its own (leaves, crystals) have that piece's material; `extra` describes those. Materials named in `same` wear the common atlas under a name of their own.
    """
    os.makedirs(folder, exist_ok=True)
    for thing in [thing for thing in bpy.data.objects if thing.type == "MESH"]:
        # Whatever an earlier file left behind would throw its shade on this one.
        bpy.data.objects.remove(thing)
    every = [piece for top in pieces for piece in top.all()]
    baked = [piece for piece in every if piece.parts and not (extra and piece.material in extra)]
    sources = []
    for piece in baked:
        for part in piece.parts:
            if all(part.source is not known for known in sources):
                sources.append(part.source)
    uvs = unwrap(sources, size, density=density)

    done, painted, sculpted = set(), [], []
    for i, piece in enumerate(baked):
        shift = (i * APART, 0, 0)
        low = min(part.verts[:, 1].min() for part in piece.parts)
        high = max(part.verts[:, 1].max() for part in piece.parts)
        fresh, others = [], []
        for part in piece.parts:
            first = id(part.source) not in done
            done.add(id(part.source))
            if first and part.high is not None:
                plain = mesh_of("plain", [part], shift, uvs=uvs)
                fine = mesh_of("fine", [part.high], shift, (low, high), piece.foot)
                plain.hide_render = True
                sculpted.append((plain, fine))
            else:
                (fresh if first else others).append(part)
        if fresh:
            painted.append(mesh_of(piece.name, fresh, shift, (low, high), piece.foot, uvs))
        if others:
            # They only throw their shade on the parts whose place in the atlas they share.
            mesh_of("shade", others, shift, (low, high), piece.foot, uvs)
    files = bake(painted, sculpted, size, folder, maps)

    dump = Dump(folder)
    for name in (material, *same):
        dump.book["materials"][name] = files
    for name, entry in (extra or {}).items():
        dump.book["materials"][name] = entry

    def write(piece, parent):
        mesh = None
        if piece.parts:
            own = piece.material in (extra or {})
            placed = {id(part.source): part.uv for part in piece.parts} if own else uvs
            soft = np.concatenate([part.verts for part in piece.parts]).mean(axis=0) * (1, 0.7, 1) if own and piece.soft else None
            mesh = dump.mesh(mesh_of("out", piece.parts, uvs=placed), piece.material or material, soft=soft)
        node = dump.node(piece.name, piece.at, parent, mesh, piece.extras)
        for name, place in piece.markers.items():
            dump.node(name, place, node)
        for child in piece.children:
            write(child, node)

    for piece in pieces:
        write(piece, None)
    dump.close()
