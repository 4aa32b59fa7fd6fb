"""Makes the two people of the game, what they wear and how they move, for Blender 3.4:

    blender -b --python people.py

Every set of clothes is a whole body with its head and hair, on the skeleton of its wearer."""
import math
import os
import sys

from mathutils import Vector

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from figure import PACKAGES, begin, export, make_armature, movement, with_right_side  # noqa: E402
from motion import write_motion  # noqa: E402
from movements import PEOPLE, dance  # noqa: E402
from sculpture import Round, Sculpture, along, bump, clamp, curve, mix, smooth  # noqa: E402

INK, WHITE, GOLD, RED = (0.07, 0.055, 0.065), (0.96, 0.96, 0.95), (0.86, 0.66, 0.28), (0.74, 0.17, 0.16)


class Person:
    """The measures of a body. `tall` stretches what is below the neck, `broad` what lies beside the spine."""

    def __init__(self, name, tall, broad, waist, skin, lips):
        self.name, self.tall, self.broad, self.skin, self.lips = name, tall, broad, skin, lips
        self.neck = 1.4 * tall
        self.bones = list(with_right_side(self._bones()))
        self.places = {bone: (head, tail) for bone, _, head, tail, _ in self.bones}
        self.torso = Round(*((z * tall, w * broad, d, y) for z, w, d, y in (
            (0.88, 0.15, 0.115, 0), (0.96, 0.142, 0.112, 0), (1.06, 0.105 * waist, 0.084 * waist, 0),
            (1.16, 0.118, 0.096, -0.004), (1.24, 0.133, 0.106, -0.008), (1.31, 0.135, 0.092, 0),
            (1.355, 0.118, 0.078, 0.004), (1.385, 0.07, 0.06, 0.006), (1.41, 0.05, 0.05, 0.004))))
        # From the chin to the crown.
        self.chin = self.neck + 0.026
        jaw = 1.0 if broad > 1 else 0.93
        self.head = Round(*((self.chin + 0.268 * z, w * 1.04 * (jaw if z < 0.4 else 1), d, y) for z, w, d, y in (
            (0.0, 0.012, 0.014, -0.058), (0.05, 0.034, 0.036, -0.05), (0.14, 0.055, 0.062, -0.03),
            (0.28, 0.076, 0.084, -0.012), (0.44, 0.088, 0.094, -0.004), (0.6, 0.091, 0.1, 0),
            (0.76, 0.084, 0.096, 0.002), (0.89, 0.062, 0.074, 0.004), (0.97, 0.032, 0.04, 0.004), (1, 0.006, 0.008, 0.004))),
            dent=self._features)

    def _bones(self):
        def up(x, y, z):
            return x * self.broad, y, z * self.tall
        yield "Bip001", None, (0, 0, 0), (0, 0, 0.1), 0
        yield "Bip001 Pelvis", "Bip001", up(0, 0, 0.92), up(0, 0, 1.0), 0
        yield "Bip001 Spine", "Bip001 Pelvis", up(0, 0, 1.0), up(0, 0, 1.14), 0
        yield "Bip001 Spine1", "Bip001 Spine", up(0, 0, 1.14), up(0, 0, 1.36), 0
        yield "Bip001 Neck", "Bip001 Spine1", up(0, 0.005, 1.375), up(0, 0, 1.44), 0
        yield "Bip001 Head", "Bip001 Neck", up(0, 0, 1.44), (0, 0, 1.44 * self.tall + 0.25), 0
        yield "Bip001 Hair", "Bip001 Head", (0, 0.09, 1.44 * self.tall + 0.06), (0, 0.12, 1.44 * self.tall - 0.12), 0
        yield "Bip001 Hair1", "Bip001 Hair", (0, 0.12, 1.44 * self.tall - 0.12), (0, 0.125, 1.44 * self.tall - 0.36), 0
        yield "Bip001 L Clavicle", "Bip001 Spine1", up(0.03, 0, 1.335), up(0.128, 0, 1.335), 0
        yield "Bip001 L UpperArm", "Bip001 L Clavicle", up(0.128, 0, 1.335), up(0.275, 0.01, 1.15), 0
        yield "Bip001 L Forearm", "Bip001 L UpperArm", up(0.275, 0.01, 1.15), up(0.4, -0.015, 0.985), 0
        yield "Bip001 L Hand", "Bip001 L Forearm", up(0.4, -0.015, 0.985), up(0.455, -0.035, 0.905), 0
        yield "Bip001 L Thigh", "Bip001 Pelvis", up(0.08, 0, 0.9), up(0.085, -0.01, 0.49), 0
        yield "Bip001 L Calf", "Bip001 L Thigh", up(0.085, -0.01, 0.49), up(0.09, 0.018, 0.085), 0
        yield "Bip001 L Foot", "Bip001 L Calf", up(0.09, 0.018, 0.085), up(0.095, -0.125, 0.025), 0
        # Places for what is hung on the figure; these carry nothing of it.
        for name, side, hand in (("LeftWeapon", 1, "Bip001 L Hand"), ("RightWeapon", -1, "Bip001 R Hand")):
            grip = Vector(up(0.425 * side, -0.04, 0.945))
            yield name, hand, grip, grip + Vector((0, -0.1, 0.02)), 0
        yield "Back", "Bip001 Spine1", up(0, 0.1, 1.22), up(0, 0.1, 1.32), 0
        yield "Fabao", "Bip001", up(0.42, 0.3, 1.42), up(0.42, 0.3, 1.52), 0
        yield "HeadName", "Bip001", (0, 0, 1.44 * self.tall + 0.52), (0, 0, 1.44 * self.tall + 0.62), 0

    def _features(self, point):
        """Nose, sockets of the eyes, cheeks: how far the skin lies out there."""
        if point.y > -0.02:
            return 0, 0, 0
        x, z = point.x, point.z - self.chin
        out = 0.016 * bump(x, z - 0.083, 0.0095, 0.011) + 0.008 * bump(x, z - 0.105, 0.007, 0.022)
        out -= 0.006 * (bump(x - 0.037, z - 0.115, 0.022, 0.016) + bump(x + 0.037, z - 0.115, 0.022, 0.016))
        out += 0.004 * bump(x, z - 0.045, 0.016, 0.012) + 0.004 * bump(x, z - 0.008, 0.016, 0.012)
        return 0, -out, 0

    def carries(self, *chain, softness=0.05):
        return along(self.places, [f"Bip001 {bone}" for bone in chain], softness)

    def up(self, height):
        return height * self.tall


def sides(function):
    """Once for the left side, once for the right one."""
    for side, letter in ((1, "L"), (-1, "R")):
        function(side, letter)


def add_head(s, person):
    on_head = {"Bip001 Head": 1}
    head, chin, skin = person.head, person.chin, person.skin
    blush = mix(skin, (0.95, 0.42, 0.4), 0.42)

    def skin_at(point):
        x, z = point.x, point.z - chin
        warm = bump(abs(x) - 0.052, z - 0.082, 0.024, 0.016) + 0.25 * bump(x, z - 0.083, 0.011, 0.01)
        return mix(skin, blush, clamp(warm * 0.8) if point.y < 0 else 0)

    heights = [0, 0.008, 0.022, 0.038, 0.052, 0.064, 0.074, 0.084, 0.094, 0.106, 0.12, 0.138, 0.165, 0.21, 0.25]
    s.body(head, [chin + h for h in heights], skin_at, on_head, segments=26)
    s.tube([(0, 0.006, person.neck - 0.05), (0, 0.006, person.neck + 0.02), (0, 0, person.neck + 0.09)], [0.046, 0.041, 0.05],
           skin, person.carries("Spine1", "Neck", "Head"), steps=4, segments=14)

    def draw(outline, colour, out):
        s.patch([head.front(x, chin + z, out) for x, z in outline], colour, on_head)

    def face(side, _):
        s.ball((0.09 * side, 0.005, chin + 0.1), (0.011, 0.02, 0.03), mix(skin, blush, 0.5), on_head, 6, 8)
        ends = [math.pi * 2 * i / 18 for i in range(18)]

        open_eyes = 1.0 if person.broad <= 1 else 0.82

        def eye(wide, high, shift=0.0):
            """An almond that is higher at its upper side."""
            return [(side * 0.037 + wide * math.cos(a),
                     0.113 + shift + open_eyes * (high * 1.15 if math.sin(a) > 0 else high * 0.75) * math.sin(a)
                     * (1 - 0.25 * math.cos(a) ** 2) + 0.08 * wide * math.cos(a) * side) for a in ends]
        draw(eye(0.0215, 0.0148, 0.0016), INK, 0.0016)
        draw(eye(0.0192, 0.0125), WHITE, 0.0024)

        def disc(x, z, wide, high):
            return [(side * 0.036 + x + wide * math.cos(a), 0.1135 + z + clamp(high * math.sin(a), -0.0092 * open_eyes, 0.0132 * open_eyes)) for a in ends]
        draw(disc(0, 0, 0.0112, 0.0138), (0.2, 0.12, 0.08), 0.0032)
        draw(disc(0, -0.0045, 0.0076, 0.0046), (0.52, 0.32, 0.18), 0.0036)
        draw(disc(0, 0.0005, 0.0052, 0.0064), (0.03, 0.02, 0.02), 0.004)
        draw(disc(0.0035, 0.0052, 0.003, 0.0034), (1, 1, 1), 0.0046)

        steps = [i / 8 for i in range(9)]
        arch = [(side * (0.016 + 0.042 * t), 0.138 + 0.009 * math.sin(2.3 * t) * (1.1 if person.broad <= 1 else 0.7)) for t in steps]
        thick = [(0.0044 if person.broad > 1 else 0.0028) * (1 - 0.75 * t) for t in steps]
        lower = [head.front(x, chin + z - w, 0.0022) for (x, z), w in zip(arch, thick)]
        upper = [head.front(x, chin + z + w, 0.0022) for (x, z), w in zip(arch, thick)]
        s.strip(*((lower, upper) if side > 0 else (upper, lower)), INK, on_head)
    sides(face)

    mouth = [(0.0165 * math.cos(a), 0.042 + (0.0038 * math.sin(a) if math.sin(a) < 0 else
              0.0028 * math.sin(a) * (1.2 - 0.6 * bump(math.cos(a), 0, 0.25, 1)))) for a in
             (2 * math.pi * i / 20 for i in range(20))]
    draw(mouth, person.lips, 0.0018)
    line = [(-0.0165 + 0.033 * i / 8, 0.0424 + 0.0018 * abs(i / 4 - 1) ** 2) for i in range(9)]
    s.strip([head.front(x, chin + z - 0.0007, 0.0026) for x, z in line],
            [head.front(x, chin + z + 0.0007, 0.0026) for x, z in line], mix(person.lips, INK, 0.6), on_head)


def hair_colour(person):
    def colour(point):
        shine = math.exp(-((point.z - person.chin - 0.215) / 0.02) ** 2)
        return mix(INK, (0.3, 0.25, 0.3), 0.75 * shine)
    return colour


def add_cap(s, person, parted=True):
    """Hair over the skull. Where it ends it dives into the head, so its line is soft."""
    chin = person.chin

    def out(angle, height):
        z = height - chin
        front = abs((angle + math.pi) % (2 * math.pi) - math.pi)
        # How high the hair begins: above the brow, beside the temple, behind the ear.
        brow = 0.182 - (0.02 * bump(front - 0.45, 0, 0.3, 1) if parted else -0.008)
        line = mix((brow,), (0.1,), smooth(front, 0.72, 1.02))[0]
        line = mix((line,), (0.02,), smooth(front, 1.45, 1.9))[0]
        return -0.012 + 0.026 * smooth(z, line - 0.008, line + 0.02)
    heights = [chin + 0.012 + 0.256 * i / 12 for i in range(13)]
    s.body(person.head, heights, hair_colour(person), {"Bip001 Head": 1}, segments=26, out=out, caps=(False, True))


def add_long_hair(s, person, length=0.42):
    """Down the back, and two locks before the ears."""
    top = person.chin + 0.17
    way = [(0, 0.085, top), (0, 0.118, top - 0.13), (0, 0.118, top - 0.13 - length * 0.5), (0, 0.125, top - 0.13 - length)]
    carried = person.carries("Head", "Hair", "Hair1", softness=0.1)
    s.tube(way, [0.06, 0.085, 0.075, 0.05, 0.008], hair_colour(person), carried, steps=10, segments=14, flat=0.38)

    def lock(side, _):
        start = Vector((0.086 * side, -0.03, person.chin + 0.16))
        s.tube([start, start + Vector((0.014 * side, -0.012, -0.08)), start + Vector((0.006 * side, -0.014, -0.17)),
                start + Vector((0.0, -0.02, -0.25))], [0.012, 0.016, 0.012, 0.002], hair_colour(person), {"Bip001 Head": 1},
               steps=7, segments=6, flat=0.5, side=(0, 1, 0))
    sides(lock)


def add_bun(s, person, pin, size=1.0):
    on_head, top = {"Bip001 Head": 1}, person.chin + 0.262
    dark = hair_colour(person)
    s.ball((0, 0.03, top + 0.022 * size), (0.042 * size, 0.042 * size, 0.036 * size), dark, on_head, 8, 14)
    s.tube([(-0.085, 0.03, top + 0.016), (0.085, 0.03, top + 0.03)], [0.0045, 0.0045], pin, on_head, steps=2, segments=6)
    s.ball((0.09, 0.03, top + 0.031), (0.012, 0.012, 0.012), pin, on_head, 5, 8)


def add_loops(s, person, ribbon):
    """Two loops of hair on the crown, with a flower."""
    on_head = {"Bip001 Head": 1}

    def loop(side, _):
        centre = Vector((0.05 * side, 0.03, person.chin + 0.27))
        ring = [centre + Vector((0.036 * math.sin(a) * side + 0.02 * side, 0.0, 0.042 * (1 - math.cos(a)) - 0.012)) for a in
                (2 * math.pi * i / 10 for i in range(11))]
        s.tube(ring, [0.013, 0.017, 0.016, 0.017, 0.013], hair_colour(person), on_head, steps=10, segments=6, side=(0, 1, 0))
        s.tube([centre, centre + Vector((0.05 * side, 0.05, -0.06)), centre + Vector((0.055 * side, 0.075, -0.2))],
               [0.008, 0.011, 0.007], ribbon, on_head, steps=6, segments=6, flat=0.25, side=(0, 1, 0))
    sides(loop)
    for i in range(5):
        turn = 2 * math.pi * i / 5
        s.ball((0.066 + 0.012 * math.cos(turn), -0.058, person.chin + 0.205 + 0.012 * math.sin(turn)), (0.009, 0.006, 0.009),
               (0.98, 0.82, 0.84), on_head, 4, 6)
    s.ball((0.066, -0.064, person.chin + 0.205), (0.005, 0.005, 0.005), GOLD, on_head, 4, 6)


def add_hands(s, person):
    def hand(side, letter):
        start, end = person.places[f"Bip001 {letter} Hand"]
        ahead = (end - start).normalized()
        carried = person.carries(f"{letter} Forearm", f"{letter} Hand", softness=0.02)
        s.tube([start - ahead * 0.05, start, start + ahead * 0.035, start + ahead * 0.075, start + ahead * 0.115],
               [0.02, 0.018, 0.028, 0.026, 0.012], person.skin, carried, steps=5, segments=8, flat=0.5, side=(0, 1, 0.2))
        thumb = start + ahead * 0.02 + Vector((0, -0.024, 0))
        s.tube([thumb, thumb + ahead * 0.025 + Vector((0, -0.014, 0)), thumb + ahead * 0.05 + Vector((0, -0.012, 0))],
               [0.012, 0.01, 0.005], person.skin, {f"Bip001 {letter} Hand": 1}, steps=3, segments=5)
    sides(hand)


def add_legs(s, person, cloth, boot, thick=0.066, boot_height=0.34):
    def leg(side, letter):
        hip, knee = person.places[f"Bip001 {letter} Thigh"]
        ankle, toe = person.places[f"Bip001 {letter} Foot"]
        carried = person.carries(f"{letter} Thigh", f"{letter} Calf", softness=0.09)
        s.tube([hip, hip.lerp(knee, 0.5), knee, knee.lerp(ankle, 0.4), ankle], [thick * 1.25, thick * 1.15, thick * 0.85,
               thick * 0.85, thick * 0.5], cloth, carried, steps=5, segments=9, caps=(False, False))
        top = ankle.lerp(knee, (person.up(boot_height) - ankle.z) / (knee.z - ankle.z))
        s.tube([top, ankle.lerp(top, 0.4), ankle - Vector((0, 0, 0.02))], [0.068 + 0.1 * (thick - 0.06), 0.056, 0.045], boot,
               person.carries(f"{letter} Calf", f"{letter} Foot", softness=0.03), steps=3, segments=9, caps=(False, True))
        heel = ankle + Vector((0, 0.03, -0.045 * person.tall))
        s.tube([heel, heel.lerp(toe, 0.45) + Vector((0, 0, 0.008)), toe + Vector((0, 0.01, 0.008)), toe + Vector((0, -0.025, 0.012))],
               [0.036, 0.046, 0.038, 0.014], boot, {f"Bip001 {letter} Foot": 1}, steps=5, segments=10, flat=0.72)
    sides(leg)


def add_bodice(s, person, cloth, collar, under, out=0.008, last=1.0):
    """From the waist to the neck, with the collar laid from the left over the right."""
    torso, up = person.torso, person.up
    carried = person.carries("Pelvis", "Spine", "Spine1", "Neck", softness=0.07)

    s.body(torso, [up(z) for z in (0.98, 1.06, 1.12, 1.18, 1.23, 1.28, 1.31, 1.335, 1.36, 1.38, 1.395)], cloth,
           carried, segments=22, out=out)

    # Round the neck, down over the breast and to the other side of the waist.
    way = [(math.pi, 1.402), (2.1, 1.402), (1.25, 1.386), (0.62, 1.335), (0.0, 1.235), (-0.55, 1.1)]

    def band(side, above, last):
        edges = []
        for shift in (0.014, -0.02):
            edges.append([])
            for i in range(19):
                angle, height = curve(way, last * i / 18)
                edges[-1].append(torso.point(angle * side, up(height + shift * (0.6 if height > 1.38 else 1)), out + above))
        s.strip(*(edges[::-1] if side < 0 else edges), collar, carried)
    # What shows at the throat, between the two.
    sides_of = [curve(way, 0.8 - 0.42 * i / 7) for i in range(8)]
    s.rings([[torso.point(angle * k / 4, up(height), out + 0.004) for k in range(-4, 5)] for angle, height in sides_of], under,
            carried, closed=False)
    band(-1, 0.009, min(last, 0.82))
    band(1, 0.013, last)


def add_sash(s, person, colour, knot, out=0.02):
    up = person.up
    # The corners of simple clothes stand out more.
    out += 0.01 * s.is_simple
    carried = person.carries("Pelvis", "Spine", softness=0.06)
    s.body(person.torso, [up(z) for z in (1.005, 1.012, 1.05, 1.09, 1.098)], colour, carried, segments=22,
           out=lambda _, height: out if up(1.01) < height < up(1.095) else out - 0.012)
    s.tube([person.torso.front(-0.05, up(1.05), out + 0.008), person.torso.front(0.05, up(1.05), out + 0.008)], [0.016, 0.02, 0.016],
           knot, carried, steps=4, segments=8, side=(0, 0, 1))
    for x, length in ((-0.016, 0.3), (0.022, 0.36)):
        top = person.torso.front(x, up(1.04), out + 0.012)
        s.tube([top, top + Vector((x * 0.6, -0.05, -0.12)), top + Vector((x * 1.4, -0.09, -length))], [0.012, 0.017, 0.02], knot,
               skirt_bones(person), steps=6, segments=6, flat=0.2)


def skirt_bones(person, knee=0.35):
    """A skirt goes with both legs, more with the nearer one and more further down."""
    waist = person.up(1.02)

    def carried(point):
        point = Vector(point)
        down = smooth(waist - point.z, -0.02, person.up(0.2))
        left = smooth(point.x, -0.1, 0.1)
        # Heels lift it behind.
        low = smooth(person.up(0.52) - point.z, -0.05, 0.45) * (knee + 0.5 * smooth(point.y, 0, 0.2))
        # Behind, the hips hold some of it.
        leg = down * (0.94 - 0.14 * smooth(point.y, -0.03, 0.14))
        return {"Bip001 Pelvis": 1 - leg, "Bip001 L Thigh": leg * left * (1 - low), "Bip001 R Thigh": leg * (1 - left) * (1 - low),
                "Bip001 L Calf": leg * left * low, "Bip001 R Calf": leg * (1 - left) * low}
    return carried


def add_skirt(s, person, colour, trim, hem=0.1, wide=0.3, folds=9, deep=0.06, top=1.03, out=0.0):
    up = person.up
    top, hem = up(top), up(hem)
    waist_wide, waist_deep, _ = person.torso.at(top)

    def ring(part, above):
        height = top + (hem - top) * part
        # It falls from the hips.
        spread = part ** 0.8
        w = waist_wide + 0.016 + out + (wide - waist_wide) * spread + above
        d = waist_deep + 0.016 + out + (wide * 0.9 - waist_deep) * spread + above
        points = []
        for i in range(30):
            a = 2 * math.pi * i / 30
            fold = 1 + deep * smooth(part, 0.1, 1) * math.cos(a * folds)
            points.append((w * fold * math.sin(a), 0.008 - d * fold * math.cos(a), height))
        return points

    def coloured(point):
        part = (top - point[2]) / (top - hem)
        return mix(colour, mix(colour, WHITE, 0.28), smooth(part, 0.3, 1))
    carried = skirt_bones(person)
    s.rings([ring(part, 0) for part in (1, 0.85, 0.68, 0.5, 0.33, 0.16, 0)], coloured, carried)
    s.rings([ring(part, 0.003) for part in (1, 0.93)], trim, carried)
    # Seen from below, it has an inner side.
    s.rings([ring(part, -0.01) for part in (0.6, 1)], mix(colour, INK, 0.45), carried)


def add_sleeves(s, person, cloth, trim, wide=0.13, upper=0.062):
    """Down to the wrist, open and hanging there when `wide` says so."""
    def sleeve(side, letter):
        shoulder, elbow = person.places[f"Bip001 {letter} UpperArm"]
        wrist = person.places[f"Bip001 {letter} Hand"][0]
        carried = person.carries("Spine1", f"{letter} Clavicle", f"{letter} UpperArm", f"{letter} Forearm", softness=0.06)
        way = [Vector((0.07 * side * person.broad, 0, shoulder.z + 0.012)), shoulder + Vector((0.005 * side, 0, -0.012)),
               shoulder.lerp(elbow, 0.5), elbow, elbow.lerp(wrist, 0.5), wrist.lerp(elbow, 0.03)]
        sizes = [upper * 0.86, upper * 1.02, upper * 0.98, upper, (upper + wide) / 2, wide]
        hang = max(0, wide - upper)

        def ring(part, above=0.0):
            centre = Vector(curve(way, part))
            ahead = (Vector(curve(way, min(1, part + 0.03))) - Vector(curve(way, max(0, part - 0.03)))).normalized()
            across = Vector((0, 1, 0))
            across = (across - ahead * ahead.dot(across)).normalized()
            below = ahead.cross(across) * side
            size = curve([(v,) for v in sizes], part)[0]
            open_part = smooth(part, 0.55, 1)
            points = []
            for i in range(14):
                a = 2 * math.pi * i / 14
                lower = math.sin(a) * (1 if math.sin(a) > 0 else 0.62 - 0.1 * open_part)
                thin = 1 - 0.45 * open_part * (1 if hang > 0.02 else 0)
                points.append(centre + across * (size * thin * math.cos(a) + above) + below * lower * (size + above))
            return points
        s.rings([ring(p) for p in (0, 0.12, 0.25, 0.4, 0.52, 0.6, 0.7, 0.85, 1)][::side], cloth, carried)
        s.rings([ring(p, 0.003) for p in (0.93, 1)][::side], trim, carried)
        if hang > 0.02:
            s.rings([ring(p, -0.006) for p in (0.7, 0.85, 1)][::-side], mix(cloth, INK, 0.4), carried)
    sides(sleeve)


def add_bracers(s, person, colour, edge):
    def bracer(side, letter):
        elbow, wrist = person.places[f"Bip001 {letter} Forearm"]
        bones = {f"Bip001 {letter} Forearm": 1}
        s.tube([elbow.lerp(wrist, 0.25), elbow.lerp(wrist, 0.97)], [0.05, 0.037], colour, bones, steps=1, segments=10)
        for part, size in ((0.28, 0.052), (0.93, 0.04)):
            s.tube([elbow.lerp(wrist, part - 0.03), elbow.lerp(wrist, part + 0.03)], [size, size], edge, bones, steps=1, segments=10)
    sides(bracer)


def add_pauldrons(s, person, colour, edge):
    def plate(side, letter):
        shoulder, elbow = person.places[f"Bip001 {letter} UpperArm"]
        bones = {f"Bip001 {letter} Clavicle": 0.5, f"Bip001 {letter} UpperArm": 0.5}
        for step, size in ((0.02, 0.078), (0.2, 0.074), (0.37, 0.068)):
            centre = shoulder.lerp(elbow, step) + Vector((0.012 * side, 0, 0.012))
            cup = Round((centre.z - 0.03, size * 1.08, size * 1.05, centre.y), (centre.z, size, size, centre.y),
                        (centre.z + size * 0.55, size * 0.55, size * 0.6, centre.y), (centre.z + size * 0.72, 0.004, 0.004, centre.y))
            rings = [[cup.point(2 * math.pi * i / 10, h) + Vector((centre.x, 0, 0)) for i in range(10)]
                     for h in (centre.z - 0.03, centre.z - 0.018, centre.z, centre.z + size * 0.35, centre.z + size * 0.7)]
            s.rings(rings[:2], edge, bones)
            s.rings(rings[1:], colour, bones, caps=(False, True))
    sides(plate)


def add_armour(s, person, colour, edge):
    """A breastplate of scales and tassets over the thighs."""
    up, torso = person.up, person.torso
    carried = person.carries("Spine", "Spine1", softness=0.07)
    for row, (low, high) in enumerate(((1.095, 1.165), (1.155, 1.225), (1.215, 1.3))):
        heights = [up(low), up(low + 0.008), up(high)]
        shade = mix(colour, WHITE, 0.06 * row)
        s.body(torso, heights, lambda p, low=low, shade=shade: edge if p.z < up(low + 0.004) else shade, carried, segments=22,
               out=lambda _, height, low=low: 0.024 if height < up(low + 0.02) else 0.014)

    def tasset(side, letter):
        for row in range(3):
            top = up(1.0 - 0.085 * row)
            wide = 0.165 * person.broad + 0.016 * row
            angles = [side * (0.35 + 1.5 * i / 7) for i in range(8)][::side]
            line = [[(wide * math.sin(a), -wide * 0.86 * math.cos(a), z) for a in angles] for z in (top - 0.1, top - 0.09, top)]
            s.rings(line[:2], edge, skirt_bones(person), closed=False)
            s.rings(line[1:], mix(colour, WHITE, 0.05 * row), skirt_bones(person), closed=False)
    sides(tasset)


def lake_silk(s, person, silk=(0.42, 0.72, 0.74), deep=(0.16, 0.42, 0.48), pale=(0.93, 0.95, 0.92)):
    """Light silk, in the colours of water unless others are wanted."""
    if person.name == "woman":
        add_long_hair(s, person)
        add_loops(s, person, mix(silk, WHITE, 0.3))
        add_legs(s, person, pale, pale, thick=0.055, boot_height=0.16)
        add_skirt(s, person, pale, silk, hem=0.07, wide=0.3)
        add_skirt(s, person, silk, GOLD, hem=0.5, wide=0.255, top=1.06, folds=9, out=0.01)
        add_sleeves(s, person, mix(silk, WHITE, 0.25), deep, wide=0.15, upper=0.052)
    else:
        add_long_hair(s, person, 0.3)
        add_bun(s, person, GOLD, 0.85)
        add_legs(s, person, pale, (0.2, 0.2, 0.26))
        add_skirt(s, person, mix(deep, silk, 0.35), pale, hem=0.2, wide=0.27, deep=0.045)
        add_sleeves(s, person, mix(deep, silk, 0.35), pale, wide=0.14, upper=0.064)
    add_bodice(s, person, silk if person.name == "woman" else mix(deep, silk, 0.35), pale, WHITE)
    add_sash(s, person, deep, GOLD)


def traveller(s, person):
    """For long ways: a short coat, trousers and boots."""
    cloth, leather, scarf = ((0.5, 0.3, 0.24), (0.3, 0.2, 0.14), (0.85, 0.56, 0.3))
    if person.name == "man":
        cloth, scarf = (0.3, 0.36, 0.3), (0.72, 0.36, 0.24)
    add_bun(s, person, scarf, 1.0)
    if person.name == "woman":
        add_long_hair(s, person, 0.3)
    add_legs(s, person, (0.8, 0.74, 0.64), leather, boot_height=0.42)
    add_skirt(s, person, cloth, scarf, hem=0.58, wide=0.23, deep=0.03, folds=6)
    add_bodice(s, person, cloth, (0.9, 0.85, 0.74), (0.9, 0.85, 0.74))
    add_sleeves(s, person, mix(cloth, WHITE, 0.08), cloth, wide=0.05, upper=0.056)
    add_bracers(s, person, leather, GOLD)
    add_sash(s, person, leather, scarf)


def guard(s, person):
    """Armour of dark scales with red."""
    steel = (0.26, 0.29, 0.36)
    add_bun(s, person, RED, 0.95)
    add_long_hair(s, person, 0.26)
    add_legs(s, person, (0.2, 0.17, 0.2), (0.15, 0.13, 0.15), boot_height=0.44)
    add_skirt(s, person, RED, GOLD, hem=0.42, wide=0.25, deep=0.04, folds=8)
    add_bodice(s, person, RED, (0.95, 0.9, 0.8), (0.95, 0.9, 0.8), last=0.7)
    add_sleeves(s, person, RED, GOLD, wide=0.052, upper=0.058)
    add_armour(s, person, steel, GOLD)
    add_pauldrons(s, person, steel, GOLD)
    add_bracers(s, person, steel, GOLD)
    add_sash(s, person, (0.17, 0.15, 0.18), GOLD, out=0.028)


def innkeeper(s, person):
    lake_silk(s, person, (0.8, 0.5, 0.46), (0.5, 0.2, 0.26), (0.96, 0.9, 0.82))


CLOTHES = {"lake_silk": lake_silk, "traveller": traveller, "guard": guard}
# Who never dresses otherwise comes as a whole.
WHOLE = {"woman": {"innkeeper": innkeeper}, "man": {"merchant": traveller}}
PERSONS = [Person("woman", 1.0, 1.0, 0.92, (0.99, 0.83, 0.73), (0.84, 0.36, 0.36)),
           Person("man", 1.06, 1.13, 1.04, (0.94, 0.75, 0.63), (0.74, 0.42, 0.38))]

if __name__ == "__main__":
    for person in PERSONS:
        begin()
        armature = make_armature(person.name, person.bones)
        worn = []
        # Others are seen from further away, and weak devices see everybody so.
        for ending in ("", "_mid"):
            for name, clothe in {**CLOTHES, **({} if ending else WHOLE[person.name])}.items():
                s = Sculpture(name if name in WHOLE[person.name] else f"{person.name}_{name}{ending}")
                add_head(s, person)
                add_cap(s, person, parted=person.name == "woman")
                s.is_simple = ending != ""
                add_hands(s, person)
                clothe(s, person)
                worn.append(s.make(armature))
                print(s.name, sum(len(f) - 2 for f in s.faces), "triangles")
                place = f"prefab/{name}.bundle/{name}-figure.glb" if name == s.name else f"mesh/{s.name}.bundle/{s.name}-part.glb"
                export(place, armature, worn[-1], export_animations=False)
        export(f"bone/{person.name}.bundle/{person.name}-figure.glb", armature, export_animations=False)
        for name, (length, pose) in PEOPLE.items():
            movement(armature, name, length, pose)
        export(f"animation/{person.name}-clips.glb", armature, worn[0], export_animations=True)
        if person.name == "woman":
            # A man can dance it, too: it turns bones, whatever their length.
            write_motion(os.path.join(PACKAGES, "../../../startup/motions/lotus.anim"), armature, 5, dance)
