"""The dump: plain arrays beside a table of contents. pack.ts joins it with whatever else a file needs."""

import json
import os

import numpy as np


class Dump:
    def __init__(self, folder):
        self.folder, self.data, self.size = folder, [], 0
        self.book = {"nodes": [], "meshes": [], "materials": {}}

    def array(self, values, kind="f4"):
        block = np.ascontiguousarray(values, dtype="<" + kind)
        self.data.append(block.tobytes())
        place = {"at": self.size, "count": len(block), "width": 1 if block.ndim == 1 else block.shape[1], "type": kind}
        self.size += len(self.data[-1])
        return place

    def mesh(self, thing, material, attributes=None, soft=None):
        """
        Writes an object as triangles. `attributes` adds arrays with one row for each of its vertices, such as
        {"JOINTS_0": (rows, "u2"), "WEIGHTS_0": (rows, "f4")}. Leaves are lit as the one round mass that they are
        part of: `soft` is its middle.
        """
        data = thing.data
        data.calc_loop_triangles()
        data.calc_normals_split()
        loops = len(data.loops)
        vertex, normal = np.empty(loops, "i4"), np.empty(loops * 3)
        data.loops.foreach_get("vertex_index", vertex)
        data.loops.foreach_get("normal", normal)
        place = np.empty(len(data.vertices) * 3)
        data.vertices.foreach_get("co", place)
        place = place.reshape(-1, 3)[vertex]
        if soft is not None:
            out = place - np.asarray(soft, float)
            out /= np.maximum(np.linalg.norm(out, axis=1, keepdims=True), 1e-6)
            out += (0, 0.75, 0)
            normal = (out / np.linalg.norm(out, axis=1, keepdims=True)).ravel()
        uv = np.zeros(loops * 2)
        if data.uv_layers:
            data.uv_layers[0].data.foreach_get("uv", uv)
        uv = uv.reshape(-1, 2) * (1, -1) + (0, 1)
        corners = np.empty(len(data.loop_triangles) * 3, "i4")
        data.loop_triangles.foreach_get("loops", corners)
        # Corners that agree in everything are one.
        rows = np.concatenate([np.round(place, 4), np.round(normal.reshape(-1, 3), 2), np.round(uv, 5), vertex[:, None]], axis=1)
        _, first, which = np.unique(rows, axis=0, return_index=True, return_inverse=True)
        entry = {
            "material": material,
            "attributes": {
                "POSITION": self.array(place[first]),
                "NORMAL": self.array(normal.reshape(-1, 3)[first]),
                "TEXCOORD_0": self.array(uv[first]),
            },
            "indices": self.array(which.ravel()[corners], "u4"),
        }
        for name, (values, kind) in (attributes or {}).items():
            entry["attributes"][name] = self.array(np.asarray(values)[vertex[first]], kind)
        self.book["meshes"].append(entry)
        return len(self.book["meshes"]) - 1

    def node(self, name, at=(0, 0, 0), parent=None, mesh=None, extras=None):
        self.book["nodes"].append({"name": name, "at": [float(c) for c in at], "parent": parent, "mesh": mesh, "extras": extras or {}})
        return len(self.book["nodes"]) - 1

    def close(self):
        with open(os.path.join(self.folder, "model.bin"), "wb") as file:
            file.write(b"".join(self.data))
        with open(os.path.join(self.folder, "model.json"), "w") as file:
            json.dump(self.book, file)
