"""Pictures as files: rows of dots from 0 to 1, with three or four channels."""

import struct
import zlib

import numpy as np


def write_png(path, picture):
    tall, wide, channels = picture.shape
    rows = np.clip(picture * 255 + 0.5, 0, 255).astype("u1").reshape(tall, -1)
    block = lambda kind, data: struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))  # noqa: E731
    with open(path, "wb") as file:
        head = struct.pack(">IIBBBBB", wide, tall, 8, 6 if channels == 4 else 2, 0, 0, 0)
        file.write(b"\x89PNG\r\n\x1a\n" + block(b"IHDR", head))
        file.write(block(b"IDAT", zlib.compress(np.insert(rows, 0, 0, axis=1).tobytes(), 4)) + block(b"IEND", b""))
    return path
