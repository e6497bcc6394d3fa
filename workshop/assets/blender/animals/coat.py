"""What an animal's skin is painted with: fur along its lie, markings, eyes, and the light that every body shares."""

import numpy as np

from beast import noise, strands
from field import FAR, smooth
from figure import hollows, linear


def mix(a, b, share):
    return a + (b - a) * np.asarray(share)[:, None]


# Which way the hair lies on each bone: aside, up, ahead.
LIE = {
    **{"hips": (0, -0.35, -1), "spine": (0, -0.25, -1), "chest": (0, -0.45, -1), "neck_1": (0, -0.9, -0.6)},
    **{"neck_2": (0, -0.9, -0.5), "head": (0, 0.35, -1), "jaw": (0, -0.1, -1)},
}
DOWN = (0, -1, -0.05)
# On a spider's legs it points to the next joint.
ALONG = {"hip_": "knee_", "knee_": "foot_"}


class Skin:
    """Points of a body, in metres on its left half, and what is known about them."""

    def __init__(self, beast, place, normal, names):
        self.beast, self.names = beast, names
        self.p = place / beast.size
        self.p[:, 0] = np.abs(self.p[:, 0])
        self.normal = normal
        self.shares = beast.weights(place, names)
        self.open = hollows(beast, place, normal)
        self.place, self.bare = place, None
        flow = self.shares @ np.array([self.lie(name) for name in names], "f4")
        flow -= normal * (flow * normal).sum(axis=1, keepdims=True)
        self.flow = flow / np.maximum(np.linalg.norm(flow, axis=1, keepdims=True), 1e-6)

    def lie(self, name):
        b = self.beast
        if name.startswith("tail"):
            after = f"tail_{int(name[-1]) + 1}"
            way = b.at(after if after in b.joints else "tail_end") - b.at(name)
            return way / np.linalg.norm(way)
        if name[:-1] in ALONG:
            return b.at(ALONG[name[:-1]] + name[-1]) - b.at(name)
        return LIE.get(name, DOWN)

    def share(self, *bones):
        """How much of each point hangs on these bones."""
        return self.shares[:, [i for i, name in enumerate(self.names) if name in bones]].sum(axis=1)

    def stuff(self, name, soft=0.003):
        """Where the body is made of this rather than of skin."""
        clay = self.beast.stuffs.get(name)
        if not clay:
            return np.zeros(len(self.p), "f4")
        if self.bare is None:
            self.bare = self.beast.without(*self.beast.stuffs)(self.place)
        own = clay(self.place)
        return smooth(0.003 + soft, 0.003 - soft, own - np.maximum(self.bare, -0.002)) * smooth(0.024, 0.014, own)

    def away(self, name):
        """How far each point lies from all that is not made of this, in metres."""
        rest = self.beast.without(name)
        far = np.zeros(len(self.p), "f4")
        # The clay feels no further than a hand's breadth: go back toward the body until it is felt.
        step = FAR / self.beast.size * 0.9
        at = self.place.copy()
        for _ in range(6):
            d = np.maximum(rest(at), 0)
            far += d / self.beast.size
            lost = d >= FAR * 0.98
            if not lost.any():
                break
            middle = np.column_stack([np.zeros(len(at)), at[:, 1:]])
            way = middle - at - np.array([0, 1, 0]) * 0.5
            at = np.where(lost[:, None], at + way / np.linalg.norm(way, axis=1, keepdims=True) * step * self.beast.size, at)
        return far

    def fur(self, wide, long):
        return strands(self.p, self.flow, wide, long)

    def locks(self, wide=0.035):
        """Light and dark locks along the lie of the fur."""
        return self.fur(wide, 6 * wide)

    def mouth(self, colour):
        """Flesh between the jaws, dark toward the throat."""
        lips = self.beast.lips
        z, y = self.p[:, 2], self.p[:, 1]
        line = np.interp(z, *lips.T)
        near = 0.11 * np.interp(z, lips[:, 0], np.linspace(1, 0.6, len(lips))) * (lips[-1, 0] - lips[0, 0])
        facing = np.where(y > line, -self.normal[:, 1], self.normal[:, 1])
        inside = smooth(0.45, 0.75, facing) * (np.abs(y - line) < near) * (z > lips[1, 0] - near) * (z < lips[-1, 0] + near)
        inside = inside * (self.share("head", "jaw") > 0.6)
        flesh = mix(np.tile(linear("#8a3a34"), (len(z), 1)), linear("#3a1210"), smooth(lips[2, 0], lips[1, 0], z))
        return mix(colour, flesh, inside)

    def eye(self, colour, iris, slit=0.0, rim=0.85, wide=0.82):
        """Paints the eyes: iris, pupil, a glint, and a dark rim."""
        x, y, z, r = self.beast.plan["outline"]["eye"]
        q = self.p - (x - 0.3 * r, y, z)
        far = np.linalg.norm(q, axis=1)
        ball = smooth(1.14 * r, 1.06 * r, far)
        out = np.array(self.beast.plan.get("gaze", (0.86, 0.06, 0.5)), "f4")
        out /= np.linalg.norm(out)
        up = np.array((0, 1, 0), "f4") - out * out[1]
        up /= np.linalg.norm(up)
        aside = np.cross(up, out)
        u, v = q @ aside / r, q @ up / r
        ring = np.hypot(u, v)
        tone = np.tile(linear("#17110d"), (len(q), 1))
        shine = linear(iris) * (0.7 + 0.75 * smooth(0.2, -0.5, v))[:, None]
        tone = mix(tone, shine, smooth(wide + 0.05, wide - 0.05, ring))
        pupil = np.hypot(u / (0.18 + 0.27 * (1 - slit)), v / 0.45)
        tone = mix(tone, linear("#050404"), smooth(1.1, 0.9, pupil))
        tone = mix(tone, np.array((0.9, 0.9, 0.85)), smooth(0.22, 0.14, np.hypot(u - 0.25, v - 0.38)))
        colour = mix(colour, linear("#0d0a08"), smooth(1.75 * r, 1.25 * r, far) * rim)
        return mix(colour, tone, ball)


def relief_of(skin, normal, height, deep, step):
    """Turns normals by a height that is drawn on the skin: `height` answers for shifted points, `deep` is in metres."""
    one = skin.flow
    two = np.cross(normal, one)
    base = height(skin.p)
    tilt = normal.copy()
    for way in (one, two):
        rise = (height(skin.p + way * step) - base) * deep / step
        tilt -= way * rise[:, None]
    return tilt / np.linalg.norm(tilt, axis=1, keepdims=True)


def lit(skin, colour):
    """The same light on all bodies: dark hollows, a warm top, a dark foot."""
    tall = max(row[1] for row in skin.beast.plan["outline"]["cuts"])
    up = smooth(-0.2, 0.9, skin.normal[:, 1])
    light = (0.5 + 0.5 * skin.open) * (0.84 + 0.24 * up) * (0.78 + 0.22 * smooth(0, 0.3 * tall, skin.p[:, 1]))
    # The sun and the grading make every brown a red one.
    grey = (colour @ np.array((0.3, 0.6, 0.1)))[:, None]
    return (colour + (grey - colour) * 0.2) * light[:, None] ** np.array((0.94, 1.0, 1.08))
