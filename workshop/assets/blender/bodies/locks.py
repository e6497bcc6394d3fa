"""Hair as locks: each follows a line over the skull, and is drawn as a narrow, rounded ribbon with a picture of strands."""

import numpy as np

from field import FAR, smooth

# Locks and scalp are seen from here.
MIDDLE = np.array((0, 1.7, -0.012), "f4")


def unit(v):
    return v / np.maximum(np.linalg.norm(v, axis=-1, keepdims=True), 1e-9)


class Skull:
    """A body's field as a table: asked often, and for both sides."""

    LOW, HIGH, STEP = np.array((-0.004, 1.05, -0.3)), np.array((0.32, 1.88, 0.2)), 0.005

    def __init__(self, body, line=None):
        """`line` is where its hair begins: see person.py."""
        self.line = line
        axes = [np.arange(low, high, self.STEP) for low, high in zip(self.LOW, self.HIGH)]
        self.count = [len(axis) for axis in axes]
        places = np.stack(np.meshgrid(*axes, indexing="ij"), axis=-1).reshape(-1, 3)
        self.table = np.minimum(body(places.astype("f4")), FAR).reshape(self.count)

    def __call__(self, p):
        away = (np.column_stack([np.abs(p[:, 0]), p[:, 1:]]) - self.LOW) / self.STEP
        q = np.clip(away, 0, np.array(self.count) - 1.001)
        cell = np.floor(q).astype(int)
        t = q - cell
        # Beyond the table everything is further away.
        total = np.linalg.norm(away - q, axis=1) * self.STEP
        for corner in np.ndindex(2, 2, 2):
            share = np.prod(np.where(corner, t, 1 - t), axis=1)
            total = total + share * self.table[tuple((cell + corner).T)]
        return total

    def out(self, p, step=0.004):
        """Which way is out."""
        rows = [self(p + by) - self(p - by) for by in np.eye(3) * step]
        return unit(np.stack(rows, axis=1) + (0, 1e-6, 0))

    def face(self, x, y, high=0.0):
        """Places on the face, seen from the front."""
        p = np.stack([*np.broadcast_arrays(x, y), np.full(np.broadcast(x, y).shape, 0.14)], axis=-1).reshape(-1, 3)
        for _ in range(16):
            p[:, 2] -= self(p) * 0.9
        return (p + self.out(p) * high).reshape(*np.broadcast(x, y).shape, 3)

    def on(self, way, high=0.0):
        """Where rays from the skull's middle leave it."""
        p = MIDDLE + unit(way) * 0.13
        for _ in range(12):
            p = p - unit(way) * (self(p) - high)[:, None]
        return p


def way_of(round_, up):
    """A direction from the face (0) over his left (+) to the nape, and from level to the crown, in radians."""
    round_, up = np.asarray(round_, float), np.asarray(up, float)
    return np.stack([np.sin(round_) * np.cos(up), np.sin(up), np.cos(round_) * np.cos(up)], axis=-1)


def level(skull, round_, want, up=0.3):
    """How far up from level each ray must point to leave the head at the height that `want(places)` answers."""
    up = np.full(len(round_), up)
    for _ in range(24):
        p = skull.on(way_of(round_, up))
        up = np.clip(up + np.clip((want(p) - p[:, 1]) / 0.14, -0.15, 0.15), -1.3, 1.5)
    return up


def hairline(skull, round_, rise=0.0):
    """How far up from level the hair begins."""
    return level(skull, round_, lambda p: np.interp(np.arctan2(np.abs(p[:, 0]), p[:, 2] + 0.005), *skull.line) + rise)


def spread(count, seed, skull, line=0.0, top=1.45):
    """About so many roots all over the scalp, evenly, from the crown down."""
    chance = np.random.default_rng(seed)

    def scatter(many):
        i = np.arange(many)
        up = np.arcsin(1 - 2 * (i + 0.5) / many * 0.85)
        round_ = (i * 2.399963 + seed) % (2 * np.pi) - np.pi
        kept = (up > hairline(skull, round_, line)) & (up < top)
        # A single lock before the ear would hang in the air.
        kept &= (up > 0.12) | (np.abs(round_) > 1.7)
        return round_[kept], up[kept]

    # Whoever left some of an even pattern out would leave stripes.
    share = len(scatter(400)[0]) / 400
    round_, up = scatter(int(round(count / share)))
    return round_ + chance.normal(0, 0.04, len(up)), up


# So many small steps lie between two corners of a lock.
FINE = 4


def grow(skull, roots, along, length, height, steps, hug=1.0, stiff=0.93):
    """
    Lines of hair: from each root `along(place, share, way)` says where it wants to go, `height(share)` how high over
    the skull it lies at least. `hug` draws it back onto the skull. Answers places and outward ways, step by step.
    """
    p, length = skull.on(unit(roots - MIDDLE), 0.001), np.broadcast_to(length, len(roots))
    bend = 1 + smooth(0.1, 0.25, length.max()) * 0.5
    grip = hug if callable(hug) else lambda _: hug
    out = skull.out(p)
    way = along(p, 0.0, out)
    line, ways = [p], [out]
    stiff = 1 - (1 - stiff) ** (1 / FINE)
    for i in range(1, steps * FINE + 1):
        share = i / (steps * FINE)
        wish, hug = along(p, share, out), np.broadcast_to(grip(p), len(p))
        way = unit(way * (1 - stiff) + wish * stiff)
        near = skull(p) < FAR * 0.6
        lean = (way * out).sum(axis=1)
        # Never into the skull, and hardly away from it.
        way = unit(way - out * (np.where(lean < 0, lean, lean * hug) * near)[:, None])
        # Long hair bends near its roots.
        p = p + way * (length * (share**bend - ((i - 1) / (steps * FINE)) ** bend))[:, None]
        for _ in range(2):
            over, out_now, want = skull(p), skull.out(p), height(share)
            lack = np.where(over < want, want - over, np.where(over < FAR * 0.8, (want - over) * hug, 0))
            p = p + out_now * lack[:, None]
        free = smooth(FAR * 0.6, FAR * 0.95, skull(p))[:, None]
        out = unit(out_now * (1 - free) + out * free)
        if i % FINE == 0:
            line.append(p)
            ways.append(out)
    return np.stack(line), np.stack(ways)


def trimmed(skull, line, out, below, side=0.0):
    """
    Locks cut where they pass the hairline by more than `below`, on the face as in the nape. What would be left as a stub is
    left out: answers what is kept as well. `side` is by how wide an angle a lock's own side stands before its middle.
    """
    steps = len(line)
    turn = np.arctan2(np.abs(line[..., 0]), line[..., 2] + 0.005)
    edge = np.maximum(np.interp(turn, *skull.line), np.interp(turn - side, *skull.line))
    height = edge - below - line[..., 1]
    # Where each crosses it for the first time.
    past = np.where(height > 0, np.arange(steps)[:, None], steps).min(axis=0)
    before = np.clip(past - 1, 0, steps - 2)
    each = np.arange(line.shape[1])
    low, high = height[before, each], height[before + 1, each]
    end = np.where(past < steps, before + np.clip(low / np.minimum(low - high, -1e-6), 0, 1), steps - 1)
    kept = end > 0.5 * (steps - 1)
    at = np.linspace(0, 1, steps)[:, None] * end
    i = np.minimum(at.astype(int), steps - 2)
    t = (at - i)[..., None]
    pick = lambda rows: rows[i, each] * (1 - t) + rows[i + 1, each] * t  # noqa: E731
    return pick(line)[:, kept], unit(pick(out))[:, kept], kept


class Tress:
    """
    Triangles that are gathered: ribbons and scalps of one head of hair. A `bare` one wears no picture: its locks end in
    points, and strands are told by shade alone.
    """

    def __init__(self, bare=False):
        self.bare, self.rows, self.faces, self.count = bare, [], [], 0

    def add(self, points, normals, uv, shade, faces):
        """`points` and the rest are grids of the same shape; `faces` counts in them."""
        flat = lambda rows: np.asarray(rows, "f4").reshape(-1, np.asarray(rows).shape[-1])  # noqa: E731
        # The sun bleaches what lies on top.
        shade = np.asarray(shade) * (0.92 + 0.2 * smooth(0.1, 0.9, np.asarray(normals)[..., 1]))
        self.rows.append(np.column_stack([flat(points), flat(normals), flat(uv), flat(shade[..., None])]))
        self.faces.append(faces.reshape(-1, 3) + self.count)
        self.count += len(self.rows[-1])

    def arrays(self):
        rows = np.concatenate(self.rows).astype("f4")
        return rows[:, :3], rows[:, 3:6], rows[:, 6:8], rows[:, 8], np.concatenate(self.faces)


# The picture of strands: so many locks side by side, and below them a strip of scalp that goes on sideways.
COLUMNS, LOCKS = 8, 0.75


def sheet(long, wide, several=1):
    """Triangles of grids with `long` by `wide` corners."""
    i, j = np.meshgrid(np.arange(long - 1), np.arange(wide - 1), indexing="ij")
    a = i * wide + j
    quads = np.stack([a, a + wide, a + 1, a + 1, a + wide, a + wide + 1], axis=-1).reshape(-1, 3)
    return (quads[None] + np.arange(several)[:, None, None] * long * wide).reshape(-1, 3)


def ribbons(tress, line, out, width, thick, shade, column, taper=(0.7, 1, 1, 0.5), part=(0, 1), bulge=0.95):
    """
    Locks along lines: (steps, locks, 3) each. `part` of the strands is seen: without their ragged ends. `bulge` is how far
    their sides are lit as if they turned away: short locks that lie side by side would look like scales.
    """
    steps, many = line.shape[:2]
    t = np.linspace(0, 1, steps)
    along = unit(np.gradient(line, axis=0))
    side = unit(np.cross(along, out))
    up = unit(np.cross(side, along))
    if tress.bare:
        taper = (0.5, 1, 0.95, 0.06)
    form = np.interp(t, (0, 0.2, 0.65, 1), taper)[:, None]
    half, rise = form * width / 2, np.sqrt(form) * thick
    across = np.array((-1.0, 0.0, 1.0))
    points = line[:, :, None] + side[:, :, None] * (half[..., None] * across)[..., None]
    points = points + up[:, :, None] * (rise[..., None] * np.array((-0.7, 0.6, -0.7)))[..., None]
    lean = across * bulge
    normals = up[:, :, None] * np.cos(lean)[None, None, :, None] + side[:, :, None] * np.sin(lean)[None, None, :, None]
    u = (np.asarray(column)[None, :, None] % COLUMNS + 0.5 + across * 0.47) / COLUMNS
    uv = np.stack(np.broadcast_arrays(u, (part[0] + (part[1] - part[0]) * t[:, None, None]) * LOCKS), axis=-1)
    tone = np.broadcast_to(shade, (steps, many))[..., None] * (1 - (0.42 if tress.bare else 0.12 * min(1, bulge)) * np.abs(across))
    order = lambda rows: np.swapaxes(rows, 0, 1)  # noqa: E731
    tress.add(order(points), order(normals), order(uv), order(tone), sheet(steps, 3, many)[:, ::-1])


def cover(tress, skull, round_, up, lift, shade, turns=5):
    """A close cover of strands that end where the last row of `up` lies: (rows, columns)."""
    t = np.linspace(0, 1, len(up))[:, None]
    climbs = up[-1].mean() > up[0].mean()
    if tress.bare:
        # Strands of unlike length and tone.
        odd = np.arange(up.shape[1]) % 2
        up, shade = up + (-0.02 if climbs else 0.07) * (1 - odd) * (t == 1), shade * (0.85 + 0.3 * odd)
    ways = way_of(np.broadcast_to(round_, up.shape), up)
    places = skull.on(ways.reshape(-1, 3)).reshape(ways.shape)
    normals = skull.out(places.reshape(-1, 3)).reshape(ways.shape)
    places = places + normals * np.broadcast_to(lift, up.shape)[..., None]
    u = np.broadcast_to(round_ / (2 * np.pi) * turns, up.shape)
    v = np.broadcast_to(LOCKS + 0.01 + t * (1 - LOCKS - 0.012), up.shape)
    tone = np.broadcast_to(shade * (1 - 0.15 * t), up.shape)
    faces = sheet(*up.shape)
    # Rows that climb are seen from the other side.
    tress.add(places, normals, np.stack([u, v], axis=-1), tone, faces[:, ::-1] if climbs else faces)


def scalp(tress, skull, high, rings, around, line=0.0, shade=0.7, turns=5, swell=0.0):
    """
    Covers the head from the crown to the hairline, so that no skin shows between locks. `line` is how much higher it ends,
    or answers that for directions.
    """
    round_ = np.linspace(-np.pi, np.pi, around + 1)
    line = line(round_) if callable(line) else line
    t = np.linspace(0, 1, rings)[:, None]
    # No hairline is a drawn curve.
    wave = 0.028 * np.sin(round_ * 9 + 1) + 0.018 * np.sin(round_ * 15)
    up = np.pi / 2 + (hairline(skull, round_, line) + wave - np.pi / 2) * t
    cover(tress, skull, round_, up, high * np.clip((1 - t) * 6, 0.25, 1) + swell * np.sqrt(1 - t), shade, turns)
