"""Makes the animals, spirits and wings of the game with their movements, for Blender 3.4: blender -b --python beasts.py"""
import math
import os
import sys
from math import cos, pi, sin

import bpy
from mathutils import Vector

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from arms import mirror  # noqa: E402
from figure import begin, export, make_armature, movement, with_right_side  # noqa: E402
from sculpture import Sculpture, along, bump, clamp, mix, smooth  # noqa: E402

INK, WHITE, GOLD, JADE = (0.07, 0.055, 0.065), (0.97, 0.96, 0.94), (0.86, 0.66, 0.28), (0.45, 0.8, 0.66)


class Beast:
    """`places` are what things are hung on: (name, bone, where)."""

    def __init__(self, name, bones, places=()):
        self.name = name
        self.bones = list(with_right_side([("Bip001", None, (0, 0, 0), (0, 0, 0.1), 0),
                                           *((f"Bip001 {n}", f"Bip001 {p}" if p else "Bip001", h, t, 0) for n, p, h, t in bones)]))
        for place, bone, where in places:
            self.bones.append((place, f"Bip001 {bone}".strip(), Vector(where), Vector(where) + Vector((0, 0, 0.1)), 0))
        self.places = {bone: (head, tail) for bone, _, head, tail, _ in self.bones}

    def carries(self, *chain, softness=0.1):
        return along(self.places, [f"Bip001 {bone}" for bone in chain], softness)

    def at(self, bone, part=0.0):
        head, tail = self.places[f"Bip001 {bone}"]
        return head.lerp(tail, part)


def sides(function):
    for side, letter in ((1, "L"), (-1, "R")):
        function(side, letter)


def eye(s, place, size, bones):
    s.ball(place, (size, size, size * 1.15), INK, bones, 6, 8)
    s.ball(Vector(place) + Vector((0.45 * size * (1 if place[0] > 0 else -1), -0.55 * size, 0.5 * size)), (size * 0.34,) * 3, (1, 1, 1),
           bones, 4, 6)


def four_legs(reach):
    """Bones of an animal on four legs: (hip, knee, ankle and toe) of the hind ones, then of the fore ones."""
    hind, fore = reach
    for names, (a, b, c, d), parent in ((("Thigh", "Calf", "Foot"), hind, "Pelvis"), (("UpperArm", "Forearm", "Hand"), fore, "Spine1")):
        yield f"L {names[0]}", parent, a, b
        yield f"L {names[1]}", f"L {names[0]}", b, c
        yield f"L {names[2]}", f"L {names[1]}", c, d


def add_legs(s, beast, sizes, coat, hoof):
    def legs(side, letter):
        for upper, lower, foot in (("Thigh", "Calf", "Foot"), ("UpperArm", "Forearm", "Hand")):
            a, b, c = (beast.at(f"{letter} {bone}") for bone in (upper, lower, foot))
            d = beast.at(f"{letter} {foot}", 1)
            body = "Pelvis" if upper == "Thigh" else "Spine1"
            s.tube([a + Vector((-0.02 * side, 0, 0.1)), a, a.lerp(b, 0.55), b, b.lerp(c, 0.5), c, d], [*sizes], coat,
                   beast.carries(body, f"{letter} {upper}", f"{letter} {lower}", f"{letter} {foot}", softness=0.06), steps=10, segments=8)
            s.tube([d + Vector((0, 0, 0.035)), d, d - Vector((0, 0.012, 0.02))], [sizes[-1] * 1.1, sizes[-1] * 1.35, sizes[-1] * 1.3], hoof,
                   {f"Bip001 {letter} {foot}": 1}, steps=2, segments=8)
    sides(legs)


DEER = Beast("deer", [
    ("Pelvis", "", (0, 0.5, 1.08), (0, 0.25, 1.1)), ("Spine", "Pelvis", (0, 0.25, 1.1), (0, -0.1, 1.08)),
    ("Spine1", "Spine", (0, -0.1, 1.08), (0, -0.48, 1.14)), ("Neck", "Spine1", (0, -0.48, 1.18), (0, -0.72, 1.62)),
    ("Head", "Neck", (0, -0.72, 1.62), (0, -1.02, 1.56)), ("Tail", "Pelvis", (0, 0.66, 1.12), (0, 0.78, 1.0)),
    *four_legs((((0.13, 0.46, 0.98), (0.14, 0.42, 0.62), (0.13, 0.62, 0.34), (0.13, 0.56, 0.045)),
                ((0.12, -0.42, 0.98), (0.125, -0.36, 0.64), (0.12, -0.42, 0.34), (0.12, -0.44, 0.045))))],
    # Where the feet of a standing rider would be.
    [("HeadName", "", (0, -0.6, 2.45)), ("Seat", "Spine", (0, -0.12, 0.42)), ("Seat2", "Spine", (0, 0.2, 0.42))])


def make_deer(s, b):
    fawn, cream = (0.72, 0.47, 0.29), (0.97, 0.9, 0.78)

    def coat(point):
        p = Vector(point)
        below = smooth(1.0 - p.z, 0, 0.12) * (1 if -0.6 < p.y < 0.7 and p.z > 0.7 else 0)
        spots = max((bump(abs(p.x) - 0.1 - 0.07 * (i % 2), (p.y - 0.45 + 0.14 * i), 0.028, 0.028) for i in range(7)), default=0) if p.z > 1.1 else 0
        low = smooth(0.4 - p.z, 0, 0.3)
        return mix(mix(mix(fawn, cream, clamp(below)), cream, clamp(1.3 * spots)), (0.42, 0.26, 0.18), low)
    trunk = b.carries("Pelvis", "Spine", "Spine1", softness=0.16)
    s.tube([(0, 0.7, 1.1), (0, 0.52, 1.08), (0, 0.2, 1.05), (0, -0.1, 1.03), (0, -0.42, 1.07), (0, -0.6, 1.12)],
           [0.05, 0.2, 0.22, 0.215, 0.215, 0.08], coat, trunk, steps=14, segments=16, flat=1.12)
    s.tube([(0, -0.4, 1.08), (0, -0.56, 1.3), (0, -0.7, 1.5), (0, -0.75, 1.64)], [0.17, 0.12, 0.085, 0.08], coat,
           b.carries("Spine1", "Neck", "Head", softness=0.1), steps=7, segments=12)
    head = {"Bip001 Head": 1}
    s.tube([(0, -0.65, 1.65), (0, -0.76, 1.655), (0, -0.9, 1.6), (0, -1.0, 1.55), (0, -1.04, 1.53)], [0.05, 0.094, 0.07, 0.05, 0.03],
           lambda p: mix(fawn, cream, smooth(-p[1], 0.88, 1.0) * 0.9), head, steps=9, segments=12)
    s.ball((0, -1.045, 1.548), (0.026, 0.018, 0.018), INK, head, 5, 8)
    add_legs(s, b, [0.1, 0.12, 0.085, 0.052, 0.034, 0.032, 0.03], coat, (0.2, 0.14, 0.12))
    s.tube([(0, 0.64, 1.14), (0, 0.74, 1.12), (0, 0.8, 1.0)], [0.03, 0.045, 0.015], lambda p: mix(fawn, cream, smooth(p[1], 0.7, 0.76)),
           {"Bip001 Tail": 1}, steps=4, segments=8)

    def parts(side, _):
        eye(s, (0.074 * side, -0.82, 1.665), 0.021, head)
        s.tube([(0.06 * side, -0.7, 1.7), (0.13 * side, -0.68, 1.76), (0.2 * side, -0.67, 1.77)], [0.018, 0.042, 0.006],
               mix(fawn, cream, 0.25), head, steps=4, segments=8, flat=0.35, side=(0, 0, 1))
        # Antlers of young gold.
        beam = [(0.035 * side, -0.74, 1.72), (0.1 * side, -0.68, 1.9), (0.2 * side, -0.62, 2.05), (0.19 * side, -0.66, 2.22)]
        s.tube(beam, [0.018, 0.016, 0.013, 0.004], GOLD, head, steps=8, segments=6)
        for start, end in (((0.07, -0.71, 1.83), (0.08, -0.84, 1.95)), ((0.15, -0.65, 1.97), (0.27, -0.7, 2.08)),
                           ((0.2, -0.63, 2.07), (0.3, -0.6, 2.2))):
            s.tube([(start[0] * side, *start[1:]), (end[0] * side, *end[1:])], [0.012, 0.003], GOLD, head, steps=2, segments=5)
    sides(parts)
    # A saddle for two, over a cloth.
    for part, (low, high, colour) in enumerate(((-0.3, 0.34, (0.2, 0.46, 0.5)), (-0.26, 0.3, (0.28, 0.58, 0.6)))):
        rings = []
        for i in range(9):
            turn = math.radians(84 - 21 * i)
            out = 0.238 + 0.01 * part
            rings.append([Vector((out * sin(turn), low + (high - low) * k / 4, 1.045 + out * 1.08 * cos(turn))) for k in range(5)])
        s.rings(rings if part == 0 else rings[1:-1], lambda p, c=colour, l=low, h=high: GOLD if p[1] - l < 0.02 or h - p[1] < 0.02 else c,
                trunk, closed=False)
    for y in (-0.12, 0.18):
        s.ball((0, y, 1.3), (0.12, 0.13, 0.035), (0.5, 0.26, 0.2), trunk, 6, 12)


CRANE = Beast("crane", [
    ("Pelvis", "", (0, 0.12, 0.62), (0, 0.0, 0.64)), ("Spine", "Pelvis", (0, 0.0, 0.64), (0, -0.14, 0.68)),
    ("Neck", "Spine", (0, -0.15, 0.7), (0, -0.2, 0.9)), ("Neck1", "Neck", (0, -0.2, 0.9), (0, -0.16, 1.06)),
    ("Head", "Neck1", (0, -0.16, 1.06), (0, -0.26, 1.08)), ("Tail", "Pelvis", (0, 0.2, 0.62), (0, 0.4, 0.52)),
    ("L Wing", "Spine", (0.07, -0.04, 0.72), (0.42, 0.0, 0.74)), ("L Wing1", "L Wing", (0.42, 0.0, 0.74), (0.85, 0.08, 0.74)),
    ("L Thigh", "Pelvis", (0.05, 0.06, 0.54), (0.05, 0.04, 0.34)), ("L Calf", "L Thigh", (0.05, 0.04, 0.34), (0.05, 0.06, 0.03))],
    [("HeadName", "", (0, 0, 1.4))])


def feathers(s, start, end, tip, back, colour, tipped, bones, count, thick=0.007):
    """A row of feathers from the one place to the other, which lie back and get longer towards the end."""
    start, end = Vector(start), Vector(end)
    for i in range(count):
        part = i / (count - 1)
        root = start.lerp(end, part)
        way = Vector(back).lerp(Vector(tip), part ** 1.4)
        side = (end - start).normalized() if part < 0.9 else Vector((0, 1, 0))
        s.tube([root, root + way * 0.5, root + way], [0.03, 0.044, 0.008], lambda p, r=root, w=way: mix(colour, tipped,
               smooth((Vector(p) - r).length / w.length, 0.45, 0.75)), bones, steps=3, segments=5, flat=thick / 0.04, side=side)


def make_crane(s, b):
    trunk = b.carries("Pelvis", "Spine", softness=0.08)
    s.tube([(0, 0.3, 0.58), (0, 0.16, 0.62), (0, 0, 0.64), (0, -0.13, 0.69), (0, -0.2, 0.74)], [0.03, 0.11, 0.13, 0.1, 0.035], WHITE, trunk,
           steps=9, segments=12)
    neck = b.carries("Spine", "Neck", "Neck1", "Head", softness=0.07)
    s.tube([(0, -0.12, 0.69), (0, -0.22, 0.8), (0, -0.21, 0.93), (0, -0.15, 1.04), (0, -0.18, 1.1)], [0.07, 0.042, 0.03, 0.027, 0.036],
           lambda p: mix(WHITE, INK, smooth(p[2], 0.8, 0.9) * (1 - smooth(p[2], 1.02, 1.06))), neck, steps=10, segments=9)
    head = {"Bip001 Head": 1}
    s.ball((0, -0.2, 1.1), (0.036, 0.052, 0.038), WHITE, head, 7, 10)
    s.ball((0, -0.195, 1.128), (0.024, 0.034, 0.016), (0.85, 0.16, 0.14), head, 5, 8)
    s.tube([(0, -0.24, 1.095), (0, -0.39, 1.075)], [0.014, 0.002], (0.75, 0.6, 0.34), head, steps=2, segments=6)
    feathers(s, (-0.07, 0.24, 0.62), (0.07, 0.24, 0.62), (0.03, 0.26, -0.12), (-0.03, 0.26, -0.12), WHITE, INK, {"Bip001 Tail": 1}, 5)

    def parts(side, letter):
        eye(s, (0.031 * side, -0.225, 1.108), 0.0075, head)
        wing = b.carries("Spine", f"{letter} Wing", f"{letter} Wing1", softness=0.12)
        s.tube([(0.05 * side, -0.04, 0.72), (0.24 * side, -0.05, 0.75), (0.42 * side, -0.02, 0.745), (0.82 * side, 0.06, 0.74)],
               [0.045, 0.036, 0.03, 0.008], WHITE, wing, steps=7, segments=7, flat=0.6, side=(0, 1, 0))
        feathers(s, (0.06 * side, 0, 0.725), (0.42 * side, 0.01, 0.74), (0.05 * side, 0.3, 0), (0, 0.22, -0.01), WHITE, WHITE, wing, 8)
        feathers(s, (0.44 * side, 0.01, 0.74), (0.82 * side, 0.06, 0.74), (0.24 * side, 0.14, 0), (0.06 * side, 0.32, 0), WHITE, INK, wing, 8)
        leg = b.carries(f"{letter} Thigh", f"{letter} Calf", softness=0.03)
        s.tube([(0.05 * side, 0.07, 0.58), (0.05 * side, 0.05, 0.45), (0.05 * side, 0.04, 0.34), (0.05 * side, 0.06, 0.03)],
               [0.05, 0.024, 0.011, 0.009], lambda p: mix((0.2, 0.18, 0.2), WHITE, smooth(p[2], 0.42, 0.5)), leg, steps=7, segments=6)
        for x, y in ((-0.03, -0.09), (0, -0.11), (0.03, -0.09), (0, 0.05)):
            s.tube([(0.05 * side, 0.06, 0.02), (0.05 * side + x, 0.06 + y, 0.006)], [0.009, 0.004], (0.2, 0.18, 0.2),
                   {f"Bip001 {letter} Calf": 1}, steps=1, segments=5)
    sides(parts)


BOAR = Beast("boar", [
    ("Pelvis", "", (0, 0.42, 0.62), (0, 0.16, 0.68)), ("Spine", "Pelvis", (0, 0.16, 0.68), (0, -0.1, 0.72)),
    ("Spine1", "Spine", (0, -0.1, 0.72), (0, -0.4, 0.7)), ("Neck", "Spine1", (0, -0.4, 0.7), (0, -0.56, 0.66)),
    ("Head", "Neck", (0, -0.56, 0.66), (0, -0.98, 0.5)), ("Tail", "Pelvis", (0, 0.58, 0.7), (0, 0.74, 0.62)),
    *four_legs((((0.17, 0.4, 0.56), (0.18, 0.34, 0.34), (0.17, 0.45, 0.18), (0.17, 0.41, 0.04)),
                ((0.18, -0.3, 0.56), (0.185, -0.26, 0.34), (0.18, -0.3, 0.17), (0.18, -0.32, 0.04))))],
    [("HeadName", "", (0, 0, 1.45))])


def make_boar(s, b):
    """A spirit of the woods with moss and crystals on its back."""
    hide, moss = (0.27, 0.22, 0.25), (0.36, 0.52, 0.3)

    def coat(point):
        p = Vector(point)
        return mix(mix(hide, (0.42, 0.34, 0.34), smooth(0.5 - p.z, 0, 0.25)), moss, smooth(p.z, 0.82, 0.94))
    trunk = b.carries("Pelvis", "Spine", "Spine1", "Neck", softness=0.15)
    s.tube([(0, 0.62, 0.62), (0, 0.46, 0.62), (0, 0.16, 0.64), (0, -0.14, 0.7), (0, -0.42, 0.68), (0, -0.62, 0.62)],
           [0.07, 0.24, 0.28, 0.33, 0.27, 0.16], coat, trunk, steps=14, segments=16, flat=1.05)
    head = {"Bip001 Head": 1}
    s.tube([(0, -0.5, 0.66), (0, -0.64, 0.64), (0, -0.8, 0.56), (0, -0.95, 0.5), (0, -1.0, 0.49)], [0.16, 0.19, 0.13, 0.085, 0.075], coat, head,
           steps=8, segments=12)
    s.ball((0, -1.005, 0.49), (0.075, 0.02, 0.06), (0.6, 0.4, 0.4), head, 5, 10)
    add_legs(s, b, [0.14, 0.15, 0.11, 0.075, 0.055, 0.052, 0.05], coat, INK)
    s.tube([(0, 0.58, 0.72), (0, 0.7, 0.7), (0.03, 0.76, 0.62)], [0.024, 0.016, 0.03], hide, {"Bip001 Tail": 1}, steps=4, segments=6)

    def parts(side, _):
        s.ball((0.115 * side, -0.76, 0.645), (0.024, 0.024, 0.024), (1, 0.75, 0.25), head, 6, 8)
        s.ball((0.128 * side, -0.78, 0.645), (0.012, 0.012, 0.016), INK, head, 4, 6)
        s.tube([(0.11 * side, -0.6, 0.78), (0.18 * side, -0.58, 0.9), (0.2 * side, -0.6, 0.97)], [0.05, 0.055, 0.006], hide, head, steps=4,
               segments=7, flat=0.4)
        s.tube([(0.07 * side, -0.92, 0.45), (0.15 * side, -1.0, 0.47), (0.17 * side, -1.03, 0.6)], [0.028, 0.022, 0.003], (0.96, 0.92, 0.8),
               head, steps=5, segments=7)
    sides(parts)
    for x, y, z, size, lean in ((0, -0.2, 1.0, 0.075, 0), (0.1, -0.02, 0.96, 0.05, 0.3), (-0.11, 0.02, 0.95, 0.055, -0.35),
                                (0.03, 0.2, 0.9, 0.06, 0.1), (-0.04, -0.38, 0.93, 0.045, -0.15)):
        ahead = Vector((lean, 0.25, 1)).normalized()
        s.tube([Vector((x, y, z)) - ahead * 0.08, Vector((x, y, z)) + ahead * size * 1.4, Vector((x, y, z)) + ahead * size * 3],
               [size * 0.6, size * 0.62, 0.001], lambda p, z=z: mix((0.25, 0.6, 0.62), (0.8, 1, 0.96), smooth(p[2], z, z + 0.2)), trunk, steps=2,
               segments=5)


WOLF = Beast("wolf", [
    ("Pelvis", "", (0, 0.36, 0.7), (0, 0.14, 0.72)), ("Spine", "Pelvis", (0, 0.14, 0.72), (0, -0.1, 0.71)),
    ("Spine1", "Spine", (0, -0.1, 0.71), (0, -0.36, 0.74)), ("Neck", "Spine1", (0, -0.36, 0.78), (0, -0.54, 0.94)),
    ("Head", "Neck", (0, -0.54, 0.94), (0, -0.84, 0.88)), ("Tail", "Pelvis", (0, 0.46, 0.72), (0, 0.82, 0.56)),
    *four_legs((((0.1, 0.34, 0.64), (0.105, 0.3, 0.4), (0.1, 0.43, 0.2), (0.1, 0.38, 0.035)),
                ((0.1, -0.3, 0.64), (0.105, -0.25, 0.4), (0.1, -0.3, 0.2), (0.1, -0.33, 0.035))))],
    [("HeadName", "", (0, 0, 1.35))])


def make_wolf(s, b):
    """Grey as the rocks, with a pale throat."""
    grey, pale, dark = (0.36, 0.38, 0.44), (0.82, 0.82, 0.82), (0.2, 0.21, 0.26)

    def coat(point):
        p = Vector(point)
        return mix(mix(grey, dark, smooth(p.z, 0.78, 0.88) if p.y > -0.45 else 0), pale, smooth(0.66 - p.z, 0, 0.1) if p.z > 0.5 else 0)
    trunk = b.carries("Pelvis", "Spine", "Spine1", softness=0.12)
    s.tube([(0, 0.5, 0.7), (0, 0.36, 0.69), (0, 0.12, 0.69), (0, -0.12, 0.68), (0, -0.36, 0.7), (0, -0.48, 0.74)],
           [0.05, 0.135, 0.125, 0.15, 0.165, 0.08], coat, trunk, steps=12, segments=12, flat=1.15)
    # The mane stands off in tufts.
    for i in range(9):
        turn = math.radians(-80 + 20 * i)
        root = Vector((0.1 * sin(turn), -0.38, 0.76 + 0.12 * cos(turn)))
        s.tube([root, root + Vector((0.09 * sin(turn), 0.1, 0.07 * cos(turn))), root + Vector((0.12 * sin(turn), 0.24, 0.06 * cos(turn)))],
               [0.06, 0.05, 0.004], mix(dark, grey, 0.5 + 0.5 * (i % 2)), trunk, steps=3, segments=6, flat=0.6)
    s.tube([(0, -0.32, 0.72), (0, -0.44, 0.84), (0, -0.56, 0.95)], [0.14, 0.11, 0.09], lambda p: mix(grey, pale, smooth(-p[1], 0.44, 0.5) *
           (1 - smooth(p[2], 0.82, 0.9))), b.carries("Spine1", "Neck", "Head", softness=0.08), steps=5, segments=12)
    head = {"Bip001 Head": 1}
    s.tube([(0, -0.48, 0.96), (0, -0.58, 0.965), (0, -0.68, 0.93), (0, -0.8, 0.885), (0, -0.87, 0.87)], [0.06, 0.1, 0.078, 0.046, 0.03],
           lambda p: mix(grey, pale, smooth(0.92 - p[2], 0, 0.05)), head, steps=8, segments=12)
    s.ball((0, -0.882, 0.885), (0.02, 0.016, 0.015), INK, head, 5, 8)
    add_legs(s, b, [0.09, 0.095, 0.07, 0.046, 0.034, 0.032, 0.034], coat, dark)
    s.tube([(0, 0.44, 0.74), (0, 0.6, 0.7), (0, 0.76, 0.6), (0, 0.9, 0.52)], [0.035, 0.066, 0.07, 0.006],
           lambda p: mix(grey, dark, smooth(p[1], 0.7, 0.85)), {"Bip001 Tail": 1}, steps=6, segments=8)

    def parts(side, _):
        s.ball((0.066 * side, -0.69, 0.965), (0.017, 0.015, 0.014), (1, 0.8, 0.3), head, 5, 8)
        s.ball((0.074 * side, -0.702, 0.966), (0.008, 0.006, 0.009), INK, head, 4, 6)
        s.tube([(0.055 * side, -0.53, 1.02), (0.075 * side, -0.53, 1.09), (0.08 * side, -0.54, 1.14)], [0.036, 0.032, 0.003], dark, head,
               steps=3, segments=6, flat=0.45)
    sides(parts)


MOTH = Beast("moth", [
    ("Pelvis", "", (0, 0.12, 1.1), (0, 0, 1.16)), ("Spine", "Pelvis", (0, 0, 1.16), (0, -0.12, 1.24)),
    ("Head", "Spine", (0, -0.12, 1.24), (0, -0.28, 1.26)), ("Tail", "Pelvis", (0, 0.12, 1.1), (0, 0.3, 0.9)),
    ("L Wing", "Spine", (0.06, 0, 1.24), (0.8, 0.05, 1.42)), ("L Wing1", "Pelvis", (0.06, 0.06, 1.16), (0.5, 0.3, 1.0))],
    [("HeadName", "", (0, 0, 1.85))])


def make_moth(s, b):
    """A spirit of the night that carries a light."""
    fur, wing = (0.8, 0.76, 0.88), (0.42, 0.34, 0.62)
    trunk = b.carries("Tail", "Pelvis", "Spine", softness=0.08)
    s.tube([(0, 0.34, 0.86), (0, 0.22, 0.96), (0, 0.08, 1.1), (0, -0.06, 1.2), (0, -0.16, 1.25)], [0.05, 0.1, 0.1, 0.13, 0.07],
           lambda p: mix((1, 0.83, 0.45), fur, smooth(p[2], 0.92, 1.08)), trunk, steps=10, segments=12)
    head = {"Bip001 Head": 1}
    s.ball((0, -0.2, 1.27), (0.095, 0.085, 0.085), fur, head, 8, 12)

    def parts(side, letter):
        eye(s, (0.062 * side, -0.25, 1.29), 0.037, head)
        for k in range(5):
            part = (k + 1) / 5
            s.tube([(0.04 * side, -0.22, 1.34), ((0.06 + 0.13 * part) * side, -0.28, 1.42 + 0.04 * part)], [0.005, 0.004], fur, head,
                   steps=1, segments=4)
        for bone, root, outline in (
                (f"{letter} Wing", (0.05, 0.0, 1.22), ((0.3, -0.08, 1.42), (0.62, -0.08, 1.58), (0.92, -0.02, 1.62), (1.0, 0.04, 1.5),
                                                        (0.9, 0.08, 1.36), (0.84, 0.1, 1.24), (0.62, 0.1, 1.18), (0.3, 0.06, 1.14))),
                (f"{letter} Wing1", (0.05, 0.05, 1.14), ((0.3, 0.08, 1.18), (0.56, 0.14, 1.12), (0.66, 0.2, 0.98), (0.6, 0.24, 0.82),
                                                          (0.5, 0.24, 0.88), (0.36, 0.2, 0.86), (0.2, 0.14, 0.98)))):
            root = Vector((root[0] * side, *root[1:]))
            edge = [Vector((x * side, y, z)) for x, y, z in outline]
            def painted(p, r=root, e=edge):
                far = (Vector(p) - r).length / max((q - r).length for q in e)
                ring = math.exp(-((far - 0.66) / 0.06) ** 2)
                return mix(mix(wing, (0.25, 0.18, 0.4), smooth(far, 0.75, 1)), (1, 0.8, 0.5), ring)
            for turn in (1, -1):
                lines = [[root.lerp(p, part) + Vector((0, 0.004 * turn * side, 0)) for p in edge] for part in (0.06, 0.35, 0.55, 0.66, 0.78, 1)]
                s.rings(lines[::turn], painted, {f"Bip001 {bone}": 1}, closed=False)
    sides(parts)


WINGS = Beast("wings", [("Pelvis", "", (0, 0, 0), (0, 0.05, 0.05)), ("L Wing", "Pelvis", (0.04, 0.03, 0.04), (0.55, 0.2, 0.42)),
                        ("L Wing1", "L Wing", (0.55, 0.2, 0.42), (1.1, 0.34, 0.5))])


def make_wings(s, b):
    """Light feathers that are worn on the back."""
    pale, deep = (0.93, 0.98, 0.98), (0.36, 0.74, 0.78)

    def parts(side, letter):
        wing = b.carries("Pelvis", f"{letter} Wing", f"{letter} Wing1", softness=0.12)
        s.tube([(0.02 * side, 0.02, 0.02), (0.3 * side, 0.1, 0.3), (0.56 * side, 0.2, 0.43), (1.08 * side, 0.34, 0.5)], [0.035, 0.032, 0.028, 0.008],
               GOLD, wing, steps=9, segments=7)
        feathers(s, (0.1 * side, 0.06, 0.1), (0.56 * side, 0.2, 0.42), (0.26 * side, 0.05, -0.62), (0.03 * side, 0.02, -0.34), pale, deep, wing, 10)
        feathers(s, (0.6 * side, 0.21, 0.43), (1.08 * side, 0.34, 0.5), (0.55 * side, 0.08, 0.02), (0.3 * side, 0.05, -0.64), pale, deep, wing, 9)
    sides(parts)


def four_feet(t, reach, bend, rise, shift):
    """Legs of one side follow one another by `shift`."""
    turns = {"height": rise * sin(2 * t if shift > 1 else t), "Head": (-3 * sin(t), 0, 0), "Spine": (3 * sin(t), 0, 0), "Tail": (10 * cos(t), 0, 0)}
    for letter, begins in (("L", 0), ("R", shift)):
        for upper, lower, foot, at in (("UpperArm", "Forearm", "Hand", 0), ("Thigh", "Calf", "Foot", pi if shift > 1 else 2.2)):
            phase = t + begins + at
            lift = max(0, cos(phase))
            turns[f"{letter} {upper}"] = (reach * sin(phase), 0, 0)
            turns[f"{letter} {lower}"] = ((-bend if upper == "UpperArm" else bend * 0.6) * lift, 0, 0)
            turns[f"{letter} {foot}"] = (bend * 0.7 * lift * (1 if upper == "UpperArm" else -1), 0, 0)
    return turns


def graze(t):
    return {"Neck": (2 * sin(t), 0, 3 * sin(t)), "Head": (3 * sin(t), 0, 6 * sin(2 * t)), "Tail": (0, 0, 20 * max(0, sin(4 * t)) * max(0, sin(t))),
            "height": 0.004 * sin(t)}


def fall(t, turn=84):
    part = smooth(t / (2 * pi), 0.1, 0.7)
    return {"Pelvis": (0, turn * part, 0), "height": -0.3 * part, "Head": (0, -20 * part, 0)}


def drop(t):
    """Out of the air, onto the back."""
    return {**fall(t, 160), "height": -0.9 * smooth(t / (2 * pi), 0.1, 0.7)}


def ram(t):
    part = t / (2 * pi)
    back, strike = smooth(part, 0, 0.35) * (1 - smooth(part, 0.35, 0.5)), smooth(part, 0.35, 0.5) * (1 - smooth(part, 0.6, 1))
    return {"Neck": (-16 * back + 22 * strike, 0, 0), "Head": (28 * back - 34 * strike, 0, 0), "Spine": (-4 * back + 6 * strike, 0, 0),
            "L UpperArm": (14 * strike, 0, 0), "R UpperArm": (14 * strike, 0, 0), "L Thigh": (-20 * strike, 0, 0), "R Thigh": (-20 * strike, 0, 0)}


def start_back(t):
    pain = sin(t / 2)
    return {"Spine": (-8 * pain, 0, 6 * pain), "Head": (-14 * pain, 0, 12 * pain)}


def flap(t, far, fold, legs=0.0):
    beat = sin(t)
    return {"L Wing": (0, -far * beat, 0), "R Wing": (0, far * beat, 0), "L Wing1": (0, -fold * sin(t - 0.9), 0), "R Wing1": (0, fold * sin(t - 0.9), 0),
            "height": -0.04 * beat, "L Thigh": (legs, 0, 0), "R Thigh": (legs, 0, 0), "Neck": (0.5 * legs, 0, 0), "Neck1": (0.2 * legs, 0, 0),
            "Head": (-0.6 * legs, 0, 0)}


def sting(t):
    return {**flap(2 * t, 40, 24), "Pelvis": (34 * sin(t / 2), 0, 0), "Tail": (-50 * sin(t / 2), 0, 0)}


def folded(t):
    """A crane that stands with its wings at its body."""
    return {"L Wing": (20, 12, 62), "R Wing": (20, -12, -62), "L Wing1": (0, 0, 34), "R Wing1": (0, 0, -34), "Neck": (3 * sin(t), 0, 0),
            "Head": (2 * sin(t), 0, 14 * sin(t) ** 3)}


def steps(t):
    return {**folded(t), "L Thigh": (26 * sin(t), 0, 0), "R Thigh": (-26 * sin(t), 0, 0), "L Calf": (-30 * max(0, cos(t)), 0, 0),
            "R Calf": (-30 * max(0, -cos(t)), 0, 0), "Neck": (8 * sin(2 * t), 0, 0), "Head": (-8 * sin(2 * t), 0, 0)}


MIRROR = Beast("mirror", [("Pelvis", "", (0, 0, 0), (0, 0, 0.1))])


def make_mirror(s, _):
    """The magic weapon of arms.py, in one piece."""
    mirror(s)
    s.bones = [{"Bip001 Pelvis": 1}] * len(s.vertices)


def hover(t):
    return {"Pelvis": (5 * sin(t), 0, 9 * cos(t)), "height": 0.05 * sin(2 * t)}


def show_off(t):
    return {"Pelvis": (14 * sin(t), 0, math.degrees(t) * 2), "height": 0.12 * sin(t / 2)}


def crowd(made, triangles):
    """The same figure in few triangles, for hundreds of them."""
    thin = made.modifiers.new("Thin", "DECIMATE")
    thin.ratio = triangles / sum(len(polygon.vertices) - 2 for polygon in made.data.polygons)
    bpy.context.view_layer.objects.active = made
    bpy.ops.object.modifier_move_to_index(modifier="Thin", index=0)
    bpy.ops.object.modifier_apply(modifier="Thin")


# The arena has names of its own for two of them.
FOUR_FEET = {
    "stand-loop": (3, graze), "walk-loop": (1.1, lambda t: four_feet(t, 20, 40, 0.01, pi)), "run-loop": (0.55, lambda t: four_feet(t, 42, 70, 0.07, 0.5)),
    "attack1": (0.9, ram), "attack01": (0.6, ram), "hit": (0.4, start_back), "die": (1.2, fall), "death": (1.2, fall),
    "dead-loop": (1, lambda t: fall(2 * pi))}
BEASTS = [
    (DEER, make_deer, FOUR_FEET), (BOAR, make_boar, FOUR_FEET), (WOLF, make_wolf, FOUR_FEET),
    (CRANE, make_crane, {"stand-loop": (3, folded), "walk-loop": (1.0, steps), "run-loop": (0.7, lambda t: flap(t, 38, 26, 70)),
                         "fly-loop": (0.9, lambda t: flap(t, 34, 24, 78)), "die": (1.2, fall), "dead-loop": (1, lambda t: fall(2 * pi))}),
    (MOTH, make_moth, {"stand-loop": (0.8, lambda t: flap(t, 26, 20)), "walk-loop": (0.6, lambda t: flap(t, 32, 24)),
                       "run-loop": (0.45, lambda t: flap(t, 38, 26)),
                       "attack1": (0.8, sting), "attack01": (0.6, sting), "hit": (0.4, start_back), "die": (1.2, drop), "death": (1.2, drop),
                       "dead-loop": (1, lambda t: drop(2 * pi))}),
    (WINGS, make_wings, {"stand-loop": (2.6, lambda t: flap(t, 7, 5)), "fly-loop": (0.9, lambda t: flap(t, 26, 18))}),
    (MIRROR, make_mirror, {"stand-loop": (3, hover), "circle": (3.2, show_off), "born": (1.6, show_off)}),
]
CROWDS = BOAR, WOLF, MOTH

if __name__ == "__main__":
    for beast, shape, movements in BEASTS:
        begin()
        armature = make_armature(beast.name, beast.bones)
        s = Sculpture(beast.name)
        shape(s, beast)
        print(s.name, sum(len(f) - 2 for f in s.faces), "triangles")
        made = s.make(armature, shade=0.45)
        export(f"prefab/{beast.name}.bundle/{beast.name}-figure.glb", armature, made, export_animations=False)
        for name, (length, pose) in movements.items():
            movement(armature, name, length, pose)
        export(f"animation/{beast.name}-clips.glb", armature, made, export_animations=True)
        if beast in CROWDS:
            crowd(made, 380)
            export(f"prefab/batch-{beast.name}.bundle/batch-{beast.name}-crowd.glb", armature, made, export_animations=True)
