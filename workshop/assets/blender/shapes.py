"""Parts and the shapes they begin as: plain arrays of corners and faces, in metres, y up."""

import math
import random

import bmesh
import bpy
import numpy as np
from mathutils import Euler, Vector, noise
from mathutils.geometry import tessellate_polygon

_seeds = random.Random(7)

# Faces that lie this far apart are pieces of their own in the atlas.
GAP = 0.03


def rotation(turn):
    return np.array(Euler(turn, "XYZ").to_matrix())


class Part:
    """
    A surface of one finish. Copies made by `at` share the place of the first one in the atlas, so ten stakes cost the
    picture of one. `high` is a finer form whose relief is baked onto this one.
    """

    def __init__(self, verts, faces, finish, uv=None, crease=40, high=None, tone=1.0, place=None):
        self.verts = np.asarray(verts, float).reshape(-1, 3)
        self.faces = [tuple(int(i) for i in face) for face in faces]
        self.finish, self.uv, self.crease, self.high, self.tone = finish, uv, crease, high, tone
        # Where the grain is looked up: the part's own space, so that it turns with the part.
        offset = np.array([_seeds.uniform(-50, 50) for _ in range(3)])
        self.place = self.verts + offset if place is None else place
        self.source, self.flipped = self, False
        # Which way each corner looks, where a file tells it.
        self.normals = None
        if high is not None:
            high.place = high.verts + offset

    def at(self, x=0.0, y=0.0, z=0.0, turn=(0, 0, 0), scale=1.0, tone=None):
        copy = object.__new__(Part)
        copy.__dict__.update(self.__dict__)
        size = np.broadcast_to(np.asarray(scale, float), 3)
        move = lambda verts: (verts * size) @ rotation(turn).T + np.array([x, y, z])
        copy.verts = move(self.verts)
        if self.normals is not None:
            copy.normals = (self.normals / size) @ rotation(turn).T
        if self.high is not None:
            copy.high = object.__new__(Part)
            copy.high.__dict__.update(self.high.__dict__)
            copy.high.verts = move(self.high.verts)
        if np.prod(size) < 0:
            copy.faces, copy.flipped = [face[::-1] for face in self.faces], not self.flipped
        if tone is not None:
            copy.tone = tone
        return copy

    def bent(self, change):
        """The same part with every corner moved by a function of x, y and z arrays."""
        copy = self.at()
        copy.verts = np.stack(change(*self.verts.T), axis=1)
        if self.high is not None:
            copy.high.verts = np.stack(change(*self.high.verts.T), axis=1)
        return copy

    def own(self):
        """Asks for a place of its own in the atlas."""
        self.source = self
        return self


def moved(parts, *args, **kwargs):
    return [part.at(*args, **kwargs) for part in parts]


def lathe(profile, finish, sides=8, arc=1.0, caps=(False, False), crease=40, phase=0.5, squash=(1, 1), tone=1.0):
    """Turns a line of (radius, height), from the foot up, about the y axis. Radius 0 closes it in a point."""
    closed = arc >= 1
    around = sides if closed else sides + 1
    verts, rings = [], []
    for radius, height in profile:
        if radius <= 1e-6:
            rings.append([len(verts)] * (sides + 1))
            verts.append((0, height, 0))
            continue
        ring = []
        for i in range(around):
            angle = (i + phase) / sides * arc * math.tau
            ring.append(len(verts))
            verts.append((math.sin(angle) * radius * squash[0], height, math.cos(angle) * radius * squash[1]))
        rings.append(ring + ring[:1] if closed else ring)
    widest = max(radius for radius, _ in profile) * arc * math.tau
    faces, uv, along = [], [], 0.0
    for (r0, h0), (r1, h1), low, top in zip(profile, profile[1:], rings, rings[1:]):
        length = math.hypot(r1 - r0, h1 - h0)
        for i in range(sides):
            u0, u1 = widest * i / sides, widest * (i + 1) / sides
            corners = [(low[i], u0, along), (low[i + 1], u1, along), (top[i + 1], u1, along + length), (top[i], u0, along + length)]
            if r0 <= 1e-6:
                corners.pop(0)
            elif r1 <= 1e-6:
                corners = [corners[0], corners[1], (top[i], (u0 + u1) / 2, along + length)]
            faces.append([corner[0] for corner in corners])
            uv.append([corner[1:] for corner in corners])
        along += length
    for wanted, ring, (radius, _), flip in zip(caps, (rings[0], rings[-1]), (profile[0], profile[-1]), (True, False)):
        if wanted and radius > 1e-6:
            face = ring[:sides] if closed else ring
            face = face[::-1] if flip else face
            side = widest + radius * 1.2 if flip else -radius * 1.2
            faces.append(face)
            uv.append([(side + verts[i][0], radius + verts[i][2] * (1 if flip else -1)) for i in face])
    return Part(verts, faces, finish, uv, crease, tone=tone)


def post(radius, height, finish, sides=6, top=None, point=0.0, cap=True, **more):
    """An upright from the ground, perhaps tapering, perhaps sharpened."""
    top = radius * 0.92 if top is None else top
    if point:
        return lathe([(radius, 0), (top, height - point), (0, height)], finish, sides, **more)
    return lathe([(radius, 0), (top, height)], finish, sides, caps=(False, cap), **more)


def box(width, height, depth, finish, taper=0.0, bottom=True, top=True, tone=1.0, crease=40):
    """A board or block that stands on its foot, centred in x and z. Its grain runs along y."""
    w, d = width / 2, depth / 2
    tw, td = w * (1 - taper), d * (1 - taper)
    foot = [(-w, 0, d), (w, 0, d), (w, 0, -d), (-w, 0, -d)]
    head = [(-tw, height, td), (tw, height, td), (tw, height, -td), (-tw, height, -td)]
    # Top and bottom have corners of their own: their grain runs from front to back, not up.
    verts = [*foot, *head, *head, *foot]
    faces, uv, u = [], [], 0.0
    for i, side in enumerate((width, depth, width, depth)):
        j = (i + 1) % 4
        faces.append((i, j, j + 4, i + 4))
        uv.append([(u, 0), (u + side, 0), (u + side, height), (u, height)])
        # Large sides are laid out one by one: they leave less of the picture empty.
        u += side + (GAP if side > 0.9 else 0)
    if top:
        faces.append((8, 9, 10, 11))
        low = height + GAP
        uv.append([(0, low), (width, low), (width, low + depth), (0, low + depth)])
    if bottom:
        faces.append((15, 14, 13, 12))
        low = -depth - GAP
        uv.append([(0, low), (width, low), (width, low + depth), (0, low + depth)])
    part = Part(verts, faces, finish, uv, crease, tone=tone)
    flat = part.verts[8:]
    part.place[8:] = np.stack([flat[:, 0], flat[:, 2], 0 * flat[:, 0]], axis=1) + part.place[0] - part.verts[0]
    return part


def beam(start, end, width, depth, finish, **more):
    """A board between two points, its ends cut square."""
    a, b = np.array(start, float), np.array(end, float)
    way = b - a
    length = float(np.linalg.norm(way))
    return aimed(box(width, length, depth, finish, **more), a, way)


def aimed(part, start, way):
    """Turns a part's y axis toward a direction and moves its foot to a point."""
    y = np.array(way, float) / np.linalg.norm(way)
    x = np.cross(y, (0, 0, 1.0))
    x = np.array((1.0, 0, 0)) if np.linalg.norm(x) < 1e-4 else x / np.linalg.norm(x)
    turn = np.stack([x, y, np.cross(x, y)], axis=1)
    copy = part.at()
    copy.verts = part.verts @ turn.T + np.asarray(start, float)
    if part.high is not None:
        copy.high.verts = part.high.verts @ turn.T + np.asarray(start, float)
    return copy


def tube(points, radii, finish, sides=6, caps=(False, False), crease=60, tone=1.0):
    """A branch, rope or horn along a line of points. A radius of 0 closes an end in a point."""
    points = np.asarray(points, float)
    radii = np.broadcast_to(np.asarray(radii, float), len(points))
    ways = np.gradient(points, axis=0)
    ways /= np.linalg.norm(ways, axis=1, keepdims=True)
    side = np.cross(ways[0], (0.13, 0.21, 0.97))
    verts, place, rings, along = [], [], [], 0.0
    for i, (point, radius, way) in enumerate(zip(points, radii, ways)):
        side = side - way * np.dot(side, way)
        side /= np.linalg.norm(side)
        other = np.cross(way, side)
        along += float(np.linalg.norm(point - points[i - 1])) if i else 0.0
        count = sides if radius > 1e-6 else 1
        ring = []
        for s in range(count):
            angle = s / sides * math.tau
            out = (side * math.cos(angle) + other * math.sin(angle)) * radius
            ring.append(len(verts))
            verts.append(point + out)
            place.append((math.cos(angle) * radius, along, math.sin(angle) * radius))
        rings.append((ring * sides if count == 1 else ring, along, count == 1))
    around = float(radii.max()) * math.tau
    faces, uv = [], []
    for (low, v0, low_point), (top, v1, top_point) in zip(rings, rings[1:]):
        for s in range(sides):
            n = (s + 1) % sides
            u0, u1 = around * s / sides, around * (s + 1) / sides
            corners = [(low[s], u0, v0), (low[n], u1, v0), (top[n], u1, v1), (top[s], u0, v1)]
            if low_point:
                corners.pop(0)
            elif top_point:
                corners.pop()
            faces.append([corner[0] for corner in corners])
            uv.append([corner[1:] for corner in corners])
    for wanted, (ring, v, point), flip in zip(caps, (rings[0], rings[-1]), (True, False)):
        if wanted and not point:
            faces.append(ring[::-1] if flip else ring)
            shift = -1.5 if flip else 1.5
            radius = radii[0] if flip else radii[-1]
            uv.append([(place[i][0], v + shift * radius + place[i][2]) for i in faces[-1]])
    offset = np.array([_seeds.uniform(-50, 50) for _ in range(3)])
    return Part(verts, faces, finish, uv, crease, tone=tone, place=np.array(place) + offset)


def ball(radius, finish, detail=2, squash=(1, 1, 1), **more):
    """A round lump of triangles."""
    mesh = bmesh.new()
    bmesh.ops.create_icosphere(mesh, subdivisions=detail, radius=radius)
    part = of_bmesh(mesh, finish, crease=180, **more)
    part.verts *= np.array(squash)
    return part


def plate(outline, depth, finish, cut=0.0, crease=40, back=True, tone=1.0):
    """A flat outline in x and y, given counter-clockwise, with a thickness about z = 0 and a cut upper edge."""
    outline = [np.array(point, float) for point in outline]
    count = len(outline)
    centre = sum(outline) / count
    inner = inset(outline, cut) if cut else outline
    layers = [(outline, -depth / 2)] + ([(outline, depth / 2 - cut), (inner, depth / 2)] if cut else [(outline, depth / 2)])
    verts = [(x, y, z) for line, z in layers for x, y in line]
    faces = []
    for layer in range(len(layers) - 1):
        for i in range(count):
            j = (i + 1) % count
            a = layer * count
            faces.append((a + i, a + j, a + count + j, a + count + i))
    for line, start, front in ((inner, (len(layers) - 1) * count, True), (outline, 0, False)):
        if not front and not back:
            continue
        for a, b, c in tessellate_polygon([[Vector((x, y, 0)) for x, y in line]]):
            (ax, ay), (bx, by), (cx, cy) = line[a], line[b], line[c]
            left = (bx - ax) * (cy - ay) - (by - ay) * (cx - ax) > 0
            triangle = (a, b, c) if left == front else (a, c, b)
            faces.append(tuple(start + i for i in triangle))
    return Part(verts, faces, finish, None, crease, tone=tone)


def inset(outline, distance):
    """The outline, drawn in by a distance."""
    result, count = [], len(outline)
    for i, point in enumerate(outline):
        before, after = outline[i - 1], outline[(i + 1) % count]
        a, b = point - before, after - point
        normal = lambda way: np.array((-way[1], way[0])) / max(1e-9, np.linalg.norm(way))
        both = normal(a) + normal(b)
        size = np.dot(both, both) / 2
        result.append(point + both * (distance / max(0.35, size)))
    return result


def card(width, height, finish, uv=(0, 0, 1, 1), rows=1):
    """A standing leaf of a cut-out picture: roots at the lower edge, tips at the upper one."""
    u0, v0, u1, v1 = uv
    verts = [(x * width, y / rows * height, 0) for y in range(rows + 1) for x in (-0.5, 0.5)]
    faces = [(2 * y, 2 * y + 1, 2 * y + 3, 2 * y + 2) for y in range(rows)]
    at = lambda i: (u0 if i % 2 == 0 else u1, v0 + (v1 - v0) * (i // 2) / rows)
    return Part(verts, faces, finish, [[at(i) for i in face] for face in faces])


# ---------------------------------------------------------------------------------------------------------------------
# Sculpted things: a fine form, and a plain one thinned out of it.


def to_bmesh(part):
    mesh = bmesh.new()
    verts = [mesh.verts.new(v) for v in part.verts]
    for face in part.faces:
        mesh.faces.new([verts[i] for i in face])
    return mesh


def of_bmesh(mesh, finish, **more):
    mesh.verts.index_update()
    verts = [tuple(v.co) for v in mesh.verts]
    faces = [[v.index for v in face.verts] for face in mesh.faces]
    mesh.free()
    return Part(verts, faces, finish, None, **more)


def thinned(part, triangles):
    """The same form with about so many triangles, never more."""
    mesh = bpy.data.meshes.new("thin")
    mesh.from_pydata(part.verts.tolist(), [], part.faces)
    thing = bpy.data.objects.new("thin", mesh)
    bpy.context.scene.collection.objects.link(thing)
    shrink = thing.modifiers.new("thin", "DECIMATE")
    mesh.calc_loop_triangles()
    shrink.ratio = triangles / len(mesh.loop_triangles)
    shrink.use_collapse_triangulate = True
    while True:
        result = thing.evaluated_get(bpy.context.evaluated_depsgraph_get()).data
        if len(result.polygons) <= triangles:
            break
        shrink.ratio *= 0.97
    verts = [tuple(v.co) for v in result.vertices]
    faces = [tuple(p.vertices) for p in result.polygons]
    bpy.data.objects.remove(thing)
    return Part(verts, faces, part.finish, None, 180, tone=part.tone)


def sculpted(high, triangles):
    """A plain form that wears the relief of a fine one."""
    low = thinned(high, triangles)
    low.high = high
    high.crease = 180
    high.finish = high.finish.sculpted()
    return low


def rock(seed, size, finish, triangles, planes=16, detail=6, roughness=1.0, flat_foot=True, cracks=1.0, chips=0, crags=0.0):
    """
    A boulder split along planes, worn at its edges: size is its half-widths and height. Frost has broken so many `chips`
    off it, whose edges are still sharp. `crags` are the net of small clefts all over it.
    """
    chance = random.Random(seed)
    mesh = bmesh.new()
    bmesh.ops.create_icosphere(mesh, subdivisions=detail, radius=1)
    ways = np.array([v.co[:] for v in mesh.verts])
    normals, depths = [], []
    for i in range(planes):
        # Spread evenly over the ball, then shaken.
        y = 1 - 2 * (i + 0.5) / planes
        angle = i * 2.39996 + seed
        normal = np.array([math.cos(angle) * math.sqrt(1 - y * y), y, math.sin(angle) * math.sqrt(1 - y * y)])
        normal += np.array([chance.uniform(-0.35, 0.35) for _ in range(3)])
        normals.append(normal / np.linalg.norm(normal))
        depths.append(chance.uniform(0.74, 1.0))
    facing = np.clip(ways @ np.array(normals).T, 1e-3, None)
    reach = np.minimum(np.array(depths) / facing, 1.5)
    sharp = 38.0
    radius = -np.log(np.exp(-sharp * reach).sum(axis=1)) / sharp
    whole = radius
    for i in range(chips):
        # Each break begins right under some place of the surface, and slants as it likes.
        place = ways[chance.randrange(len(ways))]
        normal = place + np.array([chance.gauss(0, 0.2) for _ in range(3)])
        normal /= np.linalg.norm(normal)
        depth = whole[np.argmax(ways @ place)] * float(place @ normal) * chance.uniform(0.95, 0.99)
        radius = np.minimum(radius, depth / np.maximum(ways @ normal, 1e-3))
    shift = Vector((seed * 3.7, seed * 1.3, seed * 9.1))
    wear = np.array([noise.fractal(Vector(w) * 2.2 + shift, 0.9, 2.1, 5) for w in ways])
    split = np.array([abs(noise.noise(Vector((w[0], w[1] * 2.2, w[2])) * 2.1 + shift * 2)) for w in ways])
    radius *= 1 + 0.045 * roughness * wear
    radius -= 0.05 * cracks * np.clip(1 - split / 0.05, 0, 1)
    for scale, width in ((3.2, 0.07), (6.5, 0.12)) if crags else ():
        # They run with the stone's bed, which slants, and come and go.
        beds = [Vector((w[0], 1.9 * w[1] + 0.8 * w[0], w[2])) * scale + shift * scale for w in ways]
        cleft = np.array([abs(noise.noise(bed + noise.noise_vector(bed * 1.7) * 0.5)) for bed in beds])
        open_ = np.array([noise.noise(bed * 0.45) for bed in beds])
        radius -= 0.12 / scale * crags * np.clip(1 - cleft / width, 0, 1) * eased(open_, -0.12, 0.25)
    verts = ways * radius[:, None] * np.asarray(size, float)
    if flat_foot:
        floor = -0.55 * size[1]
        verts[:, 1] = np.where(verts[:, 1] < floor, floor + (verts[:, 1] - floor) * 0.15, verts[:, 1])
    for vert, place in zip(mesh.verts, verts):
        vert.co = place
    high = of_bmesh(mesh, finish, crease=180)
    if finish.cracked:
        # Embers glow in the lower cracks, where the rock is still hot.
        deep = eased(1 - split / 0.06, 0.0, 0.7) * eased(0.45 - ways[:, 1], 0, 0.5)
        high.ember = np.stack([deep, deep, deep], axis=1)
    return sculpted(high, triangles)


def roughened(part, amount, scale=3.0, levels=4, stretch=(1, 1, 1), triangles=None, swell=0.6):
    """
    Subdivides a part, gives it dents, and bakes them onto its plain form, or onto one of so many
    triangles. Round things `swell` between their corners; hewn stones do not.
    """
    mesh = to_bmesh(part)
    bmesh.ops.remove_doubles(mesh, verts=mesh.verts[:], dist=1e-5)
    bmesh.ops.triangulate(mesh, faces=mesh.faces[:])
    for _ in range(levels):
        bmesh.ops.subdivide_edges(mesh, edges=mesh.edges[:], cuts=1, use_grid_fill=True, smooth=swell)
    mesh.normal_update()
    shift = Vector([_seeds.uniform(-50, 50) for _ in range(3)])
    ways = [vert.normal.copy() for vert in mesh.verts]
    for vert, way in zip(mesh.verts, ways):
        place = Vector([c * s for c, s in zip(vert.co, stretch)]) * scale + shift
        vert.co += way * (noise.fractal(place, 0.9, 2.0, 4) * amount)
    high = of_bmesh(mesh, part.finish, crease=180, tone=part.tone)
    if triangles:
        return sculpted(high, triangles)
    low = part.at().own()
    low.high = high
    high.finish = high.finish.sculpted()
    high.place = high.verts + (part.place[0] - part.verts[0])
    return low


# ---------------------------------------------------------------------------------------------------------------------
# Shapes that the pictures in the bag need most.


def loft(rings, finish, sides=20, caps=(True, True), square=2.0, crease=60, tone=1.0):
    """
    A body through oval rings (height, half-width, half-depth, x, z), from the foot up. A `square` above 2 makes the
    ovals boxier. Rings of no size close it in a point.
    """
    verts, faces = [], []
    for ring in rings:
        y, rx, rz, cx, cz = (*ring, 0, 0)[:5]
        for i in range(sides):
            angle = i / sides * math.tau
            s, c = math.sin(angle), math.cos(angle)
            bow = lambda v: math.copysign(abs(v) ** (2 / square), v)
            verts.append((cx + bow(s) * rx, y, cz + bow(c) * rz))
    for r in range(len(rings) - 1):
        for i in range(sides):
            j = (i + 1) % sides
            faces.append((r * sides + i, r * sides + j, (r + 1) * sides + j, (r + 1) * sides + i))
    if caps[0]:
        faces.append(tuple(range(sides))[::-1])
    if caps[1]:
        faces.append(tuple((len(rings) - 1) * sides + i for i in range(sides)))
    return Part(verts, faces, finish, None, crease, tone=tone)


def ring(radius, thick, finish, segments=48, sides=12, squash=(1, 1)):
    """A ring that lies flat round the y axis."""
    verts, faces = [], []
    for i in range(segments):
        a = i / segments * math.tau
        for j in range(sides):
            b = j / sides * math.tau
            out = radius + math.cos(b) * thick * squash[0]
            verts.append((math.sin(a) * out, math.sin(b) * thick * squash[1], math.cos(a) * out))
    for i in range(segments):
        for j in range(sides):
            n, m = (i + 1) % segments, (j + 1) % sides
            faces.append((i * sides + j, n * sides + j, n * sides + m, i * sides + m))
    return Part(verts, faces, finish, None, 180)


def sheet(width, height, finish, shape=None, columns=24, rows=24, thick=0.0):
    """Cloth or paper in x and y, one side toward +z. `shape` answers new x, y, z arrays for u and v from -1 to 1."""
    u, v = np.meshgrid(np.linspace(-1, 1, columns + 1), np.linspace(-1, 1, rows + 1))
    u, v = u.ravel(), v.ravel()
    x, y, z = shape(u, v) if shape else (u * width / 2, v * height / 2, u * 0)
    verts = np.stack([x, y, z], axis=1)
    faces = []
    for r in range(rows):
        for c in range(columns):
            a = r * (columns + 1) + c
            faces.append((a, a + 1, a + columns + 2, a + columns + 1))
    part = Part(verts, faces, finish, None, 180)
    part.place = np.stack([u * width / 2, v * height / 2, u * 0], axis=1) + part.place[0] - verts[0]
    return solid(part, thick) if thick else part


def solid(part, thick):
    """Gives a sheet a back and edges."""
    mesh = to_bmesh(part)
    mesh.normal_update()
    bmesh.ops.solidify(mesh, geom=mesh.faces[:], thickness=thick)
    made = of_bmesh(mesh, part.finish, crease=70, tone=part.tone)
    return made


def gem(radius, finish, tall=1.6, sides=6, turn=0.0):
    """A crystal that stands on the origin and ends in a point."""
    r, h = radius, radius * tall
    return lathe([(r * 0.72, -0.25 * h), (r, 0.1 * h), (r * 0.86, 0.72 * h), (0, 1.15 * h)], finish, sides, crease=5, phase=turn)


def painted(part, colour, gloss=(0.0, 0.6, 0.0)):
    """Colours a part in its corners: `colour` answers rows of linear red, green and blue for x, y and z arrays."""
    x, y, z = part.verts.T
    rows = colour(x, y, z)
    part.colour = np.broadcast_to(np.asarray(rows, float), (len(part.verts), 3)).copy()
    part.gloss = np.broadcast_to(np.asarray(gloss, float), (len(part.verts), 3)).copy()
    return part


def blend(a, b, t):
    """Between two colours, or rows of them."""
    t = np.clip(np.asarray(t, float), 0, 1)
    return np.asarray(a, float) + (np.asarray(b, float) - np.asarray(a, float)) * (t[..., None] if t.ndim else t)


def eased(x, low, high):
    t = np.clip((np.asarray(x, float) - low) / (high - low), 0, 1)
    return t * t * (3 - 2 * t)


def leaf_of(chance, stalk, finish):
    """A small blossom or bud near the tip of a stalk that was made with `tube`."""
    top = stalk.verts[-1]
    return ball(chance.uniform(0.014, 0.026), finish, 1, (1, 1.5, 1)).at(top[0], top[1] - 0.02, top[2] + 0.02)
