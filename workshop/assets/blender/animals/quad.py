"""Parts of four-legged animals, on the joints of their skeleton."""

import numpy as np

from beast import noise


def spot(z, y, x=0.0):
    return np.array([x, y, z], "f4")


def trunk(b, roundness=2.2):
    """From the rump over the neck to the nose, as the game has always drawn this animal."""
    b.loft(b.plan["outline"]["cuts"], roundness=roundness)


def skin_at(b, z, y, far=0.8):
    """How far from the middle the skin lies now."""
    x = np.linspace(0, far, 161, dtype="f4")
    inside = b.clay(np.column_stack([x, np.full_like(x, y), np.full_like(x, z)]) * b.size) < 0
    return x[np.flatnonzero(inside)[-1]] if inside.any() else 0.0


def muscle(b, at, size, rise, turn=0.0, k=0.05, thick=0.6):
    """
    Raises the flank at a place (depth, height), or sinks it when `rise` is negative: `size` is half its length and half
    its height, before it is turned in the plane in which the animal is drawn.
    """
    deep = thick * min(size)
    x = skin_at(b, *at)
    x = x - deep + rise if rise > 0 else x + deep + rise
    b.ball((x, at[1], at[0]), (deep, size[1], size[0]), k, (-turn, 0, 0), cut=rise < 0)


def bones(b, girth, neck, head):
    """What holds the skin: `girth` is the trunk's radius, `neck` the radii at its two ends."""
    at = b.at
    b.hang("hips", at("hips") - spot(0.35 * girth, 0), at("hips") + spot(0.2 * girth, 0), girth, girth)
    b.hang("spine", at("hips") + spot(0.8 * girth, 0), at("spine") + spot(0.3 * girth, 0), girth, girth)
    b.hang("chest", at("spine") + spot(0.9 * girth, 0), at("chest") + spot(0.5 * girth, 0), girth, girth)
    middle = (neck[0] + neck[1]) / 2
    b.hang("neck_1", at("neck_1"), at("neck_2"), neck[0], middle)
    b.hang("neck_2", at("neck_2"), at("head"), middle, neck[1])
    nose = spot(*[(b.plan["outline"]["cuts"][-1][i] + b.plan["outline"]["cuts"][-1][i + 2]) / 2 for i in (0, 1)])
    b.hang("head", at("head") + (nose - at("head")) * 0.12, nose, head, 0.6 * head)
    tails = sorted(name for name in b.joints if name.startswith("tail"))
    for name, after in zip(tails, tails[1:]):
        b.hang(name, at(name), at(after), 0.17 * girth, 0.17 * girth)


def leg_bones(b, pair, radii):
    for i in (1, 2, 3, 4):
        b.hang(f"{pair}_{i}", b.at(f"{pair}_{i}"), b.at(f"{pair}_{i + 1}"), radii[i - 1], radii[i])


def hind_leg(b, thigh, calf, hock, shin, brawn=1.0, k=0.05):
    """Haunch, thigh and hock; the hamstring stands behind them and ends in the heel's cord."""
    hip, knee, heel, ball, _ = (b.at(f"hind_{i}") for i in range(1, 6))
    flush = spot(0, 0, -0.25 * thigh)
    b.ball(hip + spot(-0.2 * thigh, -0.3 * thigh) + flush, np.array([0.85, 1.75, 1.5]) * thigh * brawn, k)
    b.limb(hip + flush, knee + spot(-0.15 * calf, 0), 1.15 * thigh * brawn, 1.12 * calf, k)
    behind = spot(-1.05 * thigh, -0.5 * thigh)
    b.limb(hip + behind + flush, (knee + heel) / 2 + spot(-0.5 * calf, 0.1 * calf), 0.9 * thigh * brawn, 0.62 * calf, k)
    b.limb(knee, heel + spot(0.1 * hock, 0.5 * hock), calf, 0.85 * hock, 0.6 * k)
    b.limb((knee + heel) / 2 + spot(-0.6 * calf, 0), heel + spot(-0.85 * hock, 0.9 * hock), 0.6 * calf, 0.42 * hock, 0.6 * k)
    b.ball(heel, np.array([0.92, 1.2, 1.1]) * hock, 0.4 * k)
    b.ball(heel + spot(-0.95 * hock, 0.75 * hock), np.array([0.5, 0.62, 0.5]) * hock, 0.4 * k)
    shank(b, heel, ball, 0.9 * hock, shin, k)
    leg_bones(b, "hind", (thigh, calf, hock, shin, shin))


def fore_leg(b, shoulder, upper, wrist, shin, brawn=1.0, k=0.05):
    """Shoulder blade, arm, and the knee that is a wrist."""
    top, elbow, carpus, ball, _ = (b.at(f"fore_{i}") for i in range(1, 6))
    flush = spot(0, 0, -0.2 * shoulder)
    point = top + spot(1.0 * shoulder, -1.0 * shoulder)
    b.limb(top + spot(-0.2 * shoulder, 0.9 * shoulder) + flush, point + flush, 0.75 * shoulder * brawn, 0.85 * shoulder * brawn, k)
    b.limb(point + flush, elbow, 0.9 * shoulder * brawn, 1.1 * upper, k)
    b.limb(elbow + spot(0.1 * upper, 0.1 * upper), carpus, upper, 0.82 * wrist, 0.7 * k)
    b.ball(elbow + spot(-0.75 * upper, 0.35 * upper), np.array([0.45, 0.6, 0.5]) * upper, 0.6 * k)
    b.ball(elbow + (carpus - elbow) * 0.25 + spot(0.35 * upper, 0), np.array([0.75, 1.5, 0.75]) * upper, 0.6 * k)
    b.ball(carpus, np.array([1.0, 1.25, 1.05]) * wrist, 0.4 * k)
    shank(b, carpus, ball, 0.85 * wrist, shin, k)
    leg_bones(b, "fore", (shoulder, upper, wrist, shin, shin))


def shank(b, top, ball, first, last, k):
    """Bone in front, sinew behind."""
    b.limb(top, ball, 0.86 * first, 0.86 * last, 0.3 * k)
    b.limb(top + spot(-0.55 * first, -0.8 * first), ball + spot(-0.6 * last, 0.3 * last), 0.62 * first, 0.62 * last, 0.4 * k)


def hoof(b, pair, r, tall=1.0):
    """Fetlock, pastern, and a hoof that widens to the ground."""
    ball, tip = b.at(f"{pair}_4"), b.at(f"{pair}_5")
    b.ball(ball, np.array([1.12, 1.2, 1.25]) * r, 0.5 * r)
    crown = np.array([tip[0], 1.9 * r * tall, (ball[2] + tip[2]) / 2 + 0.35 * r])
    b.limb(ball, crown, 0.95 * r, 1.05 * r, 0.4 * r)
    b.made_of("hoof")
    b.limb(crown + spot(0.05 * r, -0.3 * r), np.array([tip[0], 0.0, crown[2] + 0.62 * r]), 1.24 * r, 1.62 * r, 0.12 * r)
    b.made_of(None)


def paw(b, pair, r, claws=0.0):
    """A pad and four toes, of which one half shows."""
    ball, tip = b.at(f"{pair}_4"), b.at(f"{pair}_5")
    x, z = tip[0], ball[2]
    long = tip[2] - z
    b.ball((x, 0.9 * r, z + 0.1 * long), (1.15 * r, 1.0 * r, 1.25 * r), 0.6 * r)
    for side, fore in ((-0.92, 0.55), (-0.32, 0.95), (0.32, 0.95), (0.92, 0.55)):
        toe = np.array([x + side * r, 0.58 * r, z + fore * long])
        b.limb((x + 0.7 * side * r, 0.95 * r, z + 0.15 * long), toe, 0.5 * r, 0.5 * r, 0.25 * r)
        b.ball(toe, (0.46 * r, 0.5 * r, 0.62 * r), 0.16 * r)
        if claws:
            b.made_of("claw")
            b.limb(toe + spot(0.45 * r, 0.05 * r), toe + spot(0.45 * r + claws, -0.35 * r), 0.17 * r, 0.04 * r, 0.05 * r)
            b.made_of(None)


def ear(b, at, up, wide, round_=0.0, thick=0.3):
    """
    A leaf that stands from `at` to `at + up`, open to the front and a little outward. `round_` is 0 for a pointed one
    and .5 for a round one.
    """
    at, up = np.asarray(at, "f4"), np.asarray(up, "f4")
    long = np.linalg.norm(up)
    lean, pitch = np.degrees(np.arctan2(up[0], up[1])), np.degrees(np.arctan2(up[2], np.hypot(up[0], up[1])))
    turn = (pitch, 18, -lean)
    # Slices of a leaf, from its foot to its tip.
    rows = ((0.12, 0.78), (0.3, 1.0), (0.5, 0.9 + 0.12 * round_), (0.7, 0.62 + 0.5 * round_), (0.88, 0.3 + 0.9 * round_))
    # They stand close together, or the rim would be nibbled.
    for t, share in [(t, np.interp(t, *zip(*rows))) for t in np.linspace(0.12, 0.88, 9)]:
        b.ball(at + t * up, (share * wide, 0.17 * long, thick * wide * (1 - 0.4 * t)), 0.05 * long, turn)
    b.limb(at + 0.7 * up, at + 0.97 * up, 0.2 * wide * (1 + round_), 0.06 * wide, 0.04 * long)
    b.hang("head", at, at + up, 0.5 * wide, 0.5 * wide)
    front = np.array([0.3, 0, 0.95]) * thick * wide * 0.8
    b.ball(at + 0.42 * up + front, (0.58 * wide, 0.36 * long, 0.55 * thick * wide), 0.1 * wide, turn, cut=True)


def eye(b, r=None, socket=1.5, brow=0.4):
    """A ball under its lids, in the hollow below the brow."""
    x, y, z, own = b.plan["outline"]["eye"]
    r = r or own
    b.plan["outline"]["eye"][3] = r
    b.ball((x + 0.1 * r, y - 0.2 * r, z + 0.3 * r), np.array([0.8, 0.9, 1.2]) * r * socket, 0.9 * r, cut=True)
    b.ball((x - 0.3 * r, y, z), (r, r, 1.08 * r), 0.1 * r)
    if brow:
        b.limb((x - 0.1 * r, y + 1.25 * r, z - 1.6 * r), (x - 0.5 * r, y + 0.95 * r, z + 1.5 * r), brow * r, 0.7 * brow * r, 1.2 * r)


def jaws(b, k=0.012):
    """The lower jaw, and the dark line between the lips."""
    rows = np.array(b.plan["outline"]["jaw"])
    b.loft(rows, k)
    b.hang("jaw", spot(rows[0][0], (rows[0][1] + rows[0][3]) / 2), spot(rows[-1][0], rows[-1][1]), rows[0][4] * 0.8, rows[-1][4])
    # The mouth is open by a finger's breadth, or nothing would part when it bites.
    gap = 0.075 * rows[0][4]
    slit = [(z, y + gap, z, y - gap, 1.3 * half) for z, y, _, _, half in rows[1:]]
    last = rows[-1]
    slit.append((last[0] + 4 * gap, last[1] + gap, last[0] + 4 * gap, last[1] - gap, 1.3 * last[4]))
    b.loft(slit, 0.25 * gap, 4, cut=True)
    b.lips = rows[:, :2]


def fangs(b, x, y, z, long):
    """One from above, and one from below before it."""
    b.tooth("head", (x, y + 0.15 * long, z), (0.97 * x, y - long, z + 0.14 * long), 0.2 * long)
    b.tooth("jaw", (0.95 * x, y - 0.35 * long, z + 0.42 * long), (0.95 * x, y + 0.5 * long, z + 0.5 * long), 0.17 * long)


def brush(b, radii):
    """A tail along its joints: the first radius lies within the body."""
    joints = [b.at(name) for name in sorted(name for name in b.joints if name.startswith("tail") and name != "tail_end")]
    joints.append(b.at("tail_end"))
    way = joints[0] - joints[1]
    line = [joints[0] + 0.4 * way, joints[0]]
    for a, c in zip(joints, joints[1:]):
        line += [(a + c) / 2, c]
    line = np.array(line)
    places = np.linspace(0, len(line) - 1, len(radii))
    points = np.column_stack([np.interp(places, range(len(line)), column) for column in line.T])
    b.line(points, radii, 0.6 * max(radii))


def horns(b, points, radii, k=0.012, stuff="keratin"):
    """Horns and antlers, which turn with the head."""
    b.made_of(stuff).line(points, radii, k).made_of(None)
    for start, end in zip(points, points[1:]):
        b.hang("head", start, end, 0.02, 0.02)


def crest(b, first, last):
    """The upper edge between two places of the outline: depth, height, and half the width there."""
    rows = np.array([row for row in b.plan["outline"]["cuts"] if first <= row[5] <= last])
    out = rows[:, :2] - rows[:, 2:4]
    out /= np.linalg.norm(out, axis=1, keepdims=True)
    return rows[:, :2], out, rows[:, 4]


def shag(deep, wide, long, flow, where):
    """Locks of long fur: `flow` is the lie of the hair, `where` says how long it is at each point."""
    flow = np.asarray(flow, "f4")

    def height(p):
        share = where(p)
        near = np.flatnonzero(share > 0.01)
        rise = np.zeros(len(p), "f4")
        if len(near):
            q = p[near]
            along = (q @ flow)[:, None] * flow
            rise[near] = (noise((q - along) / wide + along / long + 9) - 0.4) * deep * share[near]
        return rise

    return height
