"""Makes what players gather, for Blender 3.4: blender -b --python plants.py"""
import math
import os
import random
import sys

from mathutils import Vector

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from figure import begin, export  # noqa: E402
from sculpture import Sculpture, mix, smooth  # noqa: E402

LEAF, YOUNG, STEM, PINK, HEART, POLLEN = (0.07, 0.2, 0.1), (0.24, 0.4, 0.17), (0.2, 0.3, 0.13), (1, 0.74, 0.8), (0.9, 0.36, 0.5), (0.98, 0.8, 0.36)


def blade(s, foot, ahead, up, long, wide, tip, base, bend, hollow=0.0):
    """A leaf or a petal: it leaves `foot`, and bends away from `up`. It is seen from both sides."""
    across, rows = ahead.cross(up).normalized(), []
    for step in range(6):
        part = step / 5
        middle = foot + (ahead * math.cos(bend * part) - up * math.sin(bend * part)) * long * part
        half = wide * math.sin(math.pi * min(part * 0.9 + 0.09, 1)) ** 0.8
        rows.append([middle - across * half + up * hollow * half, middle, middle + across * half + up * hollow * half])

    def colour(point):
        return mix(base, tip, smooth((point - foot).length / long, 0.1, 0.9))
    s.rings(rows, colour, {}, closed=False)
    s.rings([row[::-1] for row in rows], colour, {}, closed=False)


def blossom(s, middle, up, size, chance):
    side = up.orthogonal().normalized()
    for ring, (count, open_by, long) in enumerate(((7, 1.2, 1.0), (6, 0.8, 0.9), (5, 0.4, 0.72))):
        for i in range(count):
            turn = 2 * math.pi * (i + ring * 0.5) / count + chance.uniform(-0.1, 0.1)
            out = side * math.cos(turn) + up.cross(side) * math.sin(turn)
            ahead = (out * math.sin(open_by) + up * math.cos(open_by)).normalized()
            inside = (up * math.sin(open_by) - out * math.cos(open_by)).normalized()
            blade(s, middle, ahead, inside, size * long, size * 0.42, PINK, HEART, -0.5, 0.35)
    s.ball(middle + up * size * 0.2, (size * 0.16,) * 3, POLLEN, {}, 5, 8)


def peony(s):
    """A bush as high as a knee, with three blossoms."""
    chance = random.Random(8)
    for i in range(26):
        turn, height = i * 2.39996, 0.06 + 0.34 * (i / 26)
        out = Vector((math.cos(turn), math.sin(turn), 0))
        ahead = (out + Vector((0, 0, chance.uniform(0.3, 0.9)))).normalized()
        up = (Vector((0, 0, 1)) - ahead * ahead.z).normalized()
        blade(s, out * 0.04 + Vector((0, 0, height)), ahead, up, chance.uniform(0.26, 0.36), 0.075, YOUNG, LEAF, 0.9, 0.2)
    for turn, lean, height in ((0.4, 0.15, 0.54), (2.6, 0.2, 0.45), (4.5, 0.2, 0.48)):
        top = Vector((lean * math.cos(turn), lean * math.sin(turn), height))
        s.tube([(0, 0, 0), (top.x * 0.5, top.y * 0.5, height * 0.6), top], [0.014, 0.009], STEM, {}, steps=5, segments=6)
        blossom(s, top, Vector((top.x, top.y, 0.3)).normalized(), 0.18, chance)


def picked(s):
    """What falls when it is picked."""
    s.tube([(0, 0, 0), (0.03, 0, 0.07), (0, 0, 0.15)], [0.009, 0.009], STEM, {}, steps=4, segments=6)
    blossom(s, Vector((0, 0, 0.15)), Vector((0, 0, 1)), 0.15, random.Random(2))


if __name__ == "__main__":
    for shape, place in ((peony, "prefab/peony.bundle/bush.glb"), (picked, "../item/mesh/blossom.bundle/shape.glb")):
        begin()
        sculpture = Sculpture("peony")
        shape(sculpture)
        export(place, sculpture.make(shade=0.45, reach=0.1), export_animations=False)
