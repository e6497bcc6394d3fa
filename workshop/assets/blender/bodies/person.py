"""
People's bodies, modelled on their skeleton: arms spread, palms down, soles at y 0. Men and women share all heights, so
that hair, helmets, boots and capes of one fit the other. skeletons.ts has the same measures.
"""

import numpy as np

from field import Clay

EYE, EYE_SIZE = (0.0325, 1.693, 0.0745), 0.0138

# Half the mouth's width, and its height.
MOUTH = (0.0285, 1.6285)

# Where hair begins, from the forehead round to the nape: angle and height. Only men's grows down before the ear.
LINE = ((0, 0.3, 0.55, 0.8, 1.0, 1.15, 1.28, 1.42, 1.6, 1.95, 2.3, 3.15), (1.766, 1.769, 1.77, 1.756, 1.738, 1.712, 1.678, 1.672, 1.722, 1.7, 1.64, 1.612))
LINE_WOMAN = ((0, 0.3, 0.6, 0.85, 1.1, 1.3, 1.5, 1.65, 1.95, 2.3, 3.15), (1.778, 1.775, 1.759, 1.737, 1.72, 1.712, 1.712, 1.722, 1.7, 1.64, 1.612))


class Build:
    """Where the joints of an arm lie along x, and how a sex is built."""

    def __init__(self, sex, shoulder, elbow, wrist):
        self.sex, self.woman = sex, sex == "f"
        self.shoulder, self.elbow, self.wrist = shoulder, elbow, wrist
        # Half the mouth's width, and how full the lips are.
        self.mouth, self.lips = self.pick((MOUTH[0], 0.94), (0.0262, 1.08))
        self.hairline = self.pick(LINE, LINE_WOMAN)

    def pick(self, man, woman):
        return woman if self.woman else man


BUILDS = {"m": Build("m", 0.2, 0.465, 0.725), "f": Build("f", 0.186, 0.442, 0.694)}


def around(p):
    """The angle from the face to the nape."""
    return np.arctan2(np.abs(p[:, 0]), p[:, 2] + 0.005)


def trunk(clay, build):
    ball, limb = clay.ball, clay.limb
    if build.woman:
        ball("pelvis", (0, 0.955, -0.005), (0.15, 0.1, 0.1), 0.05)
        ball("pelvis", (0.072, 0.9, -0.058), (0.086, 0.096, 0.073), 0.04)
        ball("spine_01", (0, 1.075, 0.004), (0.108, 0.12, 0.085), 0.06)
        ball("spine_02", (0, 1.2, 0), (0.121, 0.13, 0.092), 0.06)
        ball("spine_03", (0, 1.325, -0.012), (0.136, 0.14, 0.1), 0.05)
        ball("spine_03", (0.1, 1.29, -0.046), (0.045, 0.12, 0.052), 0.04)
        ball("spine_03", (0.066, 1.322, 0.07), (0.058, 0.055, 0.05), 0.03, (0, 16, 0))
        limb("spine_03", (0.03, 1.523, -0.042), (0.146, 1.472, -0.042), 0.031, 0.025, 0.05)
        ball("spine_03", (0.06, 1.42, 0.01), (0.088, 0.06, 0.052), 0.05)
        limb("clavicle", (0.02, 1.472, 0.036), (0.155, 1.486, -0.012), 0.01, 0.01, 0.03)
        limb("neck_01", (0, 1.46, -0.024), (0, 1.62, -0.012), 0.046, 0.039, 0.032)
        limb("neck_01", (0.014, 1.475, 0.024), (0.048, 1.63, -0.02), 0.009, 0.01, 0.025)
        return
    ball("pelvis", (0, 0.955, -0.005), (0.155, 0.1, 0.103), 0.05)
    ball("pelvis", (0.07, 0.905, -0.06), (0.082, 0.095, 0.07), 0.04)
    ball("spine_01", (0, 1.07, 0.008), (0.136, 0.12, 0.097), 0.06)
    ball("spine_02", (0, 1.2, 0.002), (0.15, 0.14, 0.108), 0.06)
    ball("spine_03", (0, 1.33, -0.008), (0.165, 0.145, 0.114), 0.05)
    ball("spine_03", (0.12, 1.29, -0.05), (0.055, 0.13, 0.062), 0.04)
    ball("spine_03", (0.075, 1.355, 0.068), (0.085, 0.062, 0.042), 0.025, (0, 18, 6))
    limb("spine_03", (0.03, 1.53, -0.045), (0.16, 1.475, -0.045), 0.038, 0.03, 0.05)
    ball("spine_03", (0.07, 1.42, 0.02), (0.1, 0.06, 0.06), 0.05)
    limb("clavicle", (0.02, 1.472, 0.042), (0.17, 1.488, -0.01), 0.011, 0.011, 0.035)
    limb("neck_01", (0, 1.46, -0.024), (0, 1.62, -0.012), 0.06, 0.052, 0.035)
    limb("neck_01", (0.016, 1.475, 0.03), (0.055, 1.63, -0.02), 0.011, 0.013, 0.025)


def arm(clay, build):
    ball, limb = clay.ball, clay.limb
    x, elbow, wrist, k = build.shoulder, build.elbow, build.wrist, build.pick(1, 0.82)
    ball("upperarm", (x + 0.012, 1.458 - 0.004 * (k < 1), -0.034), (0.068 * k, 0.058 * k, 0.062 * k), 0.04)
    limb("upperarm", (x, 1.45, -0.035), (elbow, 1.45, -0.035), 0.05 * k, 0.038 * k, 0.03)
    ball("upperarm", (x + 0.135, 1.455, -0.012 - 0.023 * (1 - k)), (0.085, 0.04 * k, 0.038 * k), 0.025)
    ball("upperarm", (x + 0.115, 1.442, -0.062 + 0.027 * (1 - k)), (0.092, 0.038 * k, 0.036 * k), 0.025)
    limb("lowerarm", (elbow, 1.45, -0.035), (wrist, 1.45, -0.035), 0.042 * k, 0.028 * (k + 1) / 2, 0.025, (1, 0.86))
    ball("lowerarm", (elbow + 0.07, 1.45, -0.022 - 0.013 * (1 - k)), (0.09, 0.041 * k, 0.046 * k), 0.03)


def hand(clay, build):
    """Fingers lie as the skeleton has them, and hang 5 degrees from the wrist."""
    limb, ball, k = clay.limb, clay.ball, build.pick(1, 0.9)

    def at(along, side, up=0.0):
        return (build.wrist + along * 0.9962, 1.45 - along * 0.0872 + up, -0.035 + side)

    limb("hand", at(0.0, 0), at(0.04, 0.0), 0.03 * k, 0.034 * k, 0.02, (1, 0.66))
    fingers = {"index": (0.098, 0.028, 0.044, 0.027, 0.0112), "middle": (0.1, 0.006, 0.049, 0.032, 0.0114)}
    fingers.update({"ring": (0.094, -0.014, 0.044, 0.03, 0.0106), "pinky": (0.085, -0.032, 0.036, 0.022, 0.0094)})
    for name, (far, side, first, second, thick) in fingers.items():
        thick *= k
        limb("hand", at(0.022, side * 0.6), at(far, side), 0.0155 * k, 0.0135 * k, 0.012, (1, 0.95))
        ends = [far, far + first, far + first + second, far + first + second * 1.75]
        for i in range(3):
            radii = [thick * (1.04 - 0.07 * i), thick * (0.97 - 0.07 * i)]
            limb(f"{name}_0{i + 1}", at(ends[i], side), at(ends[i + 1], side), *radii, 0.0045)
        ball(f"{name}_01", at(far, side, 0.004), (0.012, 0.0105, 0.0105), 0.006)
    thumb = [at(0.03 + 0.3 * far, 0.02 + far) for far in (0.004, 0.028, 0.062, 0.1)]
    limb("hand", at(0.02, 0.012, -0.004), thumb[1], 0.02, 0.0165, 0.018)
    limb("thumb_01", thumb[1], thumb[2], 0.0152 * k, 0.0132 * k, 0.01)
    limb("thumb_02", thumb[2], thumb[3], 0.0132 * k, 0.0115 * k, 0.006)


def leg(clay, build):
    ball, limb, k = clay.ball, clay.limb, build.pick(1, 0.9)
    limb("thigh", (0.092, 0.9, 0), (0.096, 0.5, 0.004), 0.083, 0.049 * k, 0.035)
    ball("thigh", (0.108, 0.74, 0.028), (0.066, 0.17, 0.062), 0.03)
    ball("thigh", (0.09, 0.72, -0.035), (0.062, 0.16, 0.055), 0.03)
    ball("calf", (0.096, 0.505, 0.02), (0.04 * k, 0.05, 0.032 * k), 0.03)
    limb("calf", (0.096, 0.5, 0.002), (0.096, 0.09, -0.02), 0.05 * k, 0.034 * k, 0.03)
    ball("calf", (0.1, 0.375, -0.034), (0.053 * k, 0.115, 0.046 * k), 0.035)
    ball("foot", (0.096, 0.045, -0.045), (0.034, 0.045, 0.036), 0.03)
    limb("foot", (0.096, 0.075, -0.01), (0.102, 0.034, 0.1), 0.036, 0.03, 0.035)
    limb("ball", (0.098, 0.024, 0.1), (0.104, 0.02, 0.155), 0.036, 0.024, 0.03, (1, 0.7))
    ball("ball", (0.08, 0.02, 0.165), (0.02, 0.016, 0.026), 0.012)
    # The ground cuts soles flat.
    ball("foot", (0.1, -0.3, 0.05), (0.9, 0.3, 0.9), 0.008, cut=True)


def mouth_line(wide, y):
    """How far a height lies above the line between the lips, which rises a little to its corners (`wide` 1)."""
    return y - MOUTH[1] - 0.0014 * wide**3


def lip_edges(build, x):
    """How far the lips reach up and down from the line between them: a bow above, a fuller curve below."""
    wide = np.clip(x / build.mouth, 0, 1)
    upper = 0.0076 * build.lips * (1 - wide**2.2) * (1 - 0.2 * np.exp(-((x / 0.0042) ** 2))) + 1e-5
    return upper, 0.0092 * build.lips * (1 - wide**2.2) + 1e-5


def lips(build):
    """How far the lips stand out, at points."""

    def height(p):
        wide = np.clip(p[:, 0] / build.mouth, 0, 1)
        up = mouth_line(wide, p[:, 1])
        upper, lower = lip_edges(build, p[:, 0])
        t = np.clip(np.where(up > 0, up / upper, -up / lower), 0, 1)
        swell = (1 - t * t) ** 2 * np.where(up > 0, 0.0015, 0.0026) * (1 - wide**3)
        return swell - 0.0011 * np.exp(-((up / 0.0016) ** 2)) * (1 - wide**5)

    return height


def head(clay, build):
    ball, limb = clay.ball, clay.limb
    on, pick = "Head", build.pick
    ball(on, (0, 1.726, -0.014), (0.08, 0.086, 0.097), 0.04)
    ball(on, (0, 1.72, 0.026), (0.07, 0.072, 0.066), 0.04)
    ball(on, (0, 1.655, 0.026), (pick(0.05, 0.042), 0.058, 0.06), 0.035)
    # Jaw and chin.
    jaw = pick(0.045, 0.0325)
    limb(on, (pick(0.056, 0.05), 1.66, -0.002), (jaw, pick(1.62, 1.626), 0.016), pick(0.013, 0.011), pick(0.011, 0.009), 0.03)
    limb(on, (jaw, pick(1.62, 1.624), 0.016), (pick(0.012, 0.004), pick(1.591, 1.598), 0.072), pick(0.011, 0.009), pick(0.013, 0.0095), 0.03)
    ball(on, (0, pick(1.59, 1.598), 0.08), (pick(0.019, 0.0115), pick(0.015, 0.013), pick(0.015, 0.012)), 0.022)
    # Cheekbones, and the flesh below them.
    ball(on, (0.047, 1.673, 0.058), (0.022, 0.012, 0.02), 0.024, (0, 0, 20))
    ball(on, (0.03, 1.645, 0.056), (0.026, 0.032, 0.026), 0.03)
    # Sockets under the brow, lids round the eyeballs.
    ball(on, (0.033, 1.6945, 0.104), (0.021, 0.0135, 0.019), 0.014, cut=True)
    brow = pick(0.005, 0.0032)
    limb(on, (0.01, 1.7135, pick(0.0925, 0.089)), (0.034, 1.7165, pick(0.083, 0.081)), brow, brow, 0.022)
    limb(on, (0.034, 1.7165, pick(0.083, 0.081)), (0.057, 1.7085, 0.059), brow, brow, 0.022)
    ball(on, (0.0325, 1.693, 0.0735), (0.0185, 0.0155, 0.0158), 0.006)
    ball(on, (0.0325, 1.6925, 0.092), (pick(0.0154, 0.0168), pick(0.0057, 0.0074), 0.0105), 0.0018, (0, 0, pick(4, 9)), cut=True)
    ball(on, EYE, (EYE_SIZE, EYE_SIZE, EYE_SIZE), 0.0004)
    # The nose.
    limb(on, (0, 1.706, pick(0.0915, 0.089)), (0, 1.669, pick(0.1095, 0.106)), pick(0.0072, 0.0052), pick(0.009, 0.0066), 0.014)
    ball(on, (0, pick(1.6655, 1.667), pick(0.1135, 0.1065)), (pick(0.0105, 0.0075), pick(0.009, 0.0068), pick(0.0092, 0.0078)), 0.009)
    ball(on, (pick(0.0112, 0.0084), 1.662, pick(0.1015, 0.0985)), (pick(0.0072, 0.0054), pick(0.0066, 0.0052), pick(0.0105, 0.0094)), 0.009)
    ball(on, (0.006, 1.6555, 0.106), (0.0034, 0.003, 0.005), 0.003, cut=True)
    # The mouth: a mound, and lips upon it.
    ball(on, (0, 1.629, 0.064), (pick(0.036, 0.032), 0.03, 0.03), 0.024)
    clay.relief((0, 1.628, 0.09), (0.034, 0.02, 0.04), lips(build))
    ball(on, (0, 1.608, 0.1035), (0.024, 0.005, 0.0085), 0.016, cut=True)
    ball(on, (0, 1.648, 0.104), (0.003, 0.008, 0.003), 0.006, cut=True)
    # Ears.
    ball(on, (0.0775, 1.689, -0.012), (0.0085, 0.03, 0.0185), 0.008, (14, -24, -8))
    ball(on, (0.087, 1.691, -0.006), (0.0068, 0.02, 0.0105), 0.004, (14, -24, -8), cut=True)


def person(sex="m"):
    """The bare body of a man ("m") or a woman ("f"), as a field; `build` has its measures."""
    clay = Clay()
    clay.build = BUILDS[sex]
    for part in (trunk, arm, hand, leg, head):
        part(clay, clay.build)
    return clay
