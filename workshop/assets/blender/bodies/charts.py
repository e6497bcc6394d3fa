"""Ways to lay parts of a body flat, each from places to metres."""

import numpy as np


def round_y(x=0.0, z=0.0, reach=0.1):
    """Unrolls what stands upright around an axis, from its front; behind it, from the back."""

    def chart(p, back=False):
        angle = np.arctan2(p[:, 0] - x, (z - p[:, 2]) if back else (p[:, 2] - z))
        return np.stack([angle * reach, p[:, 1]], axis=1)

    return chart


def behind(chart):
    return lambda p: chart(p, True)


def sleeve(up):
    """Unrolls an arm from above or from below."""
    return lambda p: np.stack([p[:, 0], np.arctan2(p[:, 2] + 0.035, (p[:, 1] - 1.448) * up) * 0.05], axis=1)


def half_head(p):
    """The left half of the head as seen from its middle, the cheek first."""
    way = p - np.array((0, 1.685, 0.0))
    way /= np.linalg.norm(way, axis=1, keepdims=True)
    ahead, aside = np.array((0.77, 0, 0.64)), np.array((0.64, 0, -0.77))
    reach = 0.105 * np.sqrt(2 / np.maximum(1 + way @ ahead, 0.05))
    return np.stack([way @ aside * reach, way[:, 1] * reach], axis=1)


def from_above(p):
    return p[:, [0, 2]]


def from_side(p):
    return p[:, [2, 1]]


def from_front(p):
    return p[:, [0, 1]]
