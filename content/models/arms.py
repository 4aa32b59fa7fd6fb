"""Makes what people carry, for Blender 3.4: blender -b --python arms.py

A weapon is held at the origin and points upwards, so it fits the sockets of the hands."""
import math
import os
import sys

from mathutils import Vector

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from figure import begin, export  # noqa: E402
from sculpture import Sculpture, mix, smooth  # noqa: E402

STEEL, GOLD, WOOD, JADE, RED = (0.8, 0.85, 0.9), (0.86, 0.66, 0.28), (0.32, 0.18, 0.12), (0.45, 0.8, 0.66), (0.76, 0.18, 0.16)


def blade(s, start, end, wide, thick, colour):
    """Four edges that meet in a point."""
    rings = []
    for part in (0, 0.03, 0.5, 0.88, 1):
        size = wide * (1 if part < 0.88 else 0.8) if part < 1 else 0.0005
        z = start + (end - start) * part
        rings.append([Vector(p) for p in ((size, 0, z), (0, thick * size / wide, z), (-size, 0, z), (0, -thick * size / wide, z))])
    for i in range(4):
        # Each side has corners of its own, so that the edge stays sharp.
        s.rings([[ring[i], ring[(i + 1) % 4]] for ring in rings], mix(colour, (1, 1, 1), 0.25 * (i % 2)), {}, closed=False)


def handle(s, low, high, size, colour, rings=GOLD):
    s.tube([(0, 0, low), (0, 0, high)], [size, size], colour, {}, steps=1, segments=8)
    for z in (low, high):
        s.ball((0, 0, z), (size * 1.5, size * 1.5, size * 0.9), rings, {}, 5, 8)


def sword(s):
    handle(s, -0.1, 0.08, 0.014, WOOD)
    s.tube([(-0.06, 0, 0.1), (0, 0, 0.088), (0.06, 0, 0.1)], [0.009, 0.017, 0.009], GOLD, {}, steps=6, segments=6, side=(0, 0, 1))
    blade(s, 0.09, 0.88, 0.02, 0.005, STEEL)
    s.tube([(0, 0, -0.115), (0.01, 0.012, -0.2), (0.006, 0.006, -0.3)], [0.004, 0.009, 0.012], RED, {}, steps=4, segments=6)


def spear(s):
    handle(s, -0.75, 0.9, 0.014, WOOD)
    s.ball((0, 0, 0.93), (0.03, 0.03, 0.024), GOLD, {}, 6, 10)
    for i in range(7):
        turn = 2 * math.pi * i / 7
        side = Vector((math.cos(turn), math.sin(turn), 0))
        s.tube([Vector((0, 0, 0.91)) + side * 0.015, Vector((0, 0, 0.86)) + side * 0.04, Vector((0, 0, 0.78)) + side * 0.036],
               [0.008, 0.012, 0.004], RED, {}, steps=3, segments=5)
    blade(s, 0.94, 1.24, 0.03, 0.009, STEEL)


def fan(s):
    ribs = 9
    tips = []
    for i in range(ribs * 2 + 1):
        turn = math.radians(-66 + 132 * i / (ribs * 2))
        fold = 0.006 * (1 if i % 2 else -1)
        tips.append((math.sin(turn), fold, math.cos(turn)))
    def paper(point):
        return mix((0.97, 0.95, 0.9), JADE, smooth(Vector(point).length, 0.2, 0.34))
    for turn in (1, -1):
        s.rings([[Vector((x * r, y + 0.001 * turn, z * r)) for x, y, z in tips[::turn]] for r in (0.11, 0.22, 0.34)], paper, {}, closed=False)
    for i in range(0, len(tips), 2):
        x, _, z = tips[i]
        s.tube([(0, 0, 0), (x * 0.3, 0, z * 0.3)], [0.005, 0.0035], WOOD, {}, steps=1, segments=5)
    s.ball((0, 0, 0), (0.011, 0.011, 0.011), GOLD, {}, 5, 8)


def lantern_staff(s):
    handle(s, -0.62, 0.7, 0.013, WOOD)
    s.tube([(0, 0, 0.68), (0, 0, 0.84), (0.07, 0, 0.9), (0.14, 0, 0.85), (0.145, 0, 0.8)], [0.013, 0.011, 0.01, 0.009, 0.006], WOOD, {},
           steps=9, segments=7)
    s.ball((0.145, 0, 0.71), (0.062, 0.062, 0.07), (1, 0.86, 0.52), {}, 8, 12)
    for z, size in ((0.775, 0.034), (0.645, 0.034)):
        s.tube([(0.145, 0, z - 0.008), (0.145, 0, z + 0.008)], [size, size], GOLD, {}, steps=1, segments=10)
    s.tube([(0.145, 0, 0.64), (0.145, 0, 0.52)], [0.004, 0.012], RED, {}, steps=2, segments=6)


def mirror(s):
    """A magic weapon: a disc of bronze that floats beside its owner."""
    for y, colour in ((-0.012, (0.75, 0.93, 0.95)), (0.012, GOLD)):
        s.ball((0, y, 0), (0.12, 0.014, 0.12), colour, {}, 8, 20)
    ring = [(0.13 * math.sin(a), 0, 0.13 * math.cos(a)) for a in (2 * math.pi * i / 16 for i in range(17))]
    s.tube(ring, [0.014, 0.014], GOLD, {}, steps=24, segments=6, side=(0, 1, 0), caps=(False, False))
    for i in range(8):
        turn = 2 * math.pi * i / 8
        s.ball((0.15 * math.sin(turn), 0, 0.15 * math.cos(turn)), (0.013, 0.013, 0.013), JADE, {}, 4, 6)
    s.tube([(0, 0, -0.15), (0.008, 0, -0.23), (0, 0, -0.32)], [0.005, 0.011, 0.013], RED, {}, steps=4, segments=6)


# What lies on the ground stands on the origin, larger than it is in a hand.


def purse(s):
    way = [(0, 0, 0), (0, 0, 0.06), (0, 0, 0.15), (0, 0, 0.19), (0, 0, 0.25)]
    s.tube(way, [0.07, 0.12, 0.085, 0.035, 0.07], RED, {}, steps=14, segments=14)
    s.tube([(0.04, 0, 0.19), (0, 0.04, 0.19), (-0.04, 0, 0.19), (0, -0.04, 0.19), (0.04, 0, 0.19)], [0.008, 0.008], GOLD, {}, steps=12,
           segments=6, side=(0, 0, 1))
    s.ball((0, -0.11, 0.09), (0.025, 0.012, 0.025), GOLD, {}, 6, 10)


def gourd(s):
    way = [(0, 0, 0), (0, 0, 0.07), (0, 0, 0.15), (0, 0, 0.19), (0, 0, 0.25), (0, 0, 0.3)]
    s.tube(way, [0.06, 0.11, 0.065, 0.042, 0.068, 0.018], (0.85, 0.55, 0.2), {}, steps=18, segments=14)
    s.tube([(0, 0, 0.3), (0.01, 0, 0.35)], [0.014, 0.011], WOOD, {}, steps=2, segments=7)
    s.tube([(0.045, 0, 0.175), (0, 0.045, 0.175), (-0.045, 0, 0.175), (0, -0.045, 0.175), (0.045, 0, 0.175)], [0.009, 0.009], RED, {},
           steps=12, segments=6, side=(0, 0, 1))


def ring(s):
    round_it = [(0.09 * math.sin(a), 0, 0.13 + 0.09 * math.cos(a)) for a in (2 * math.pi * i / 16 for i in range(17))]
    s.tube(round_it, [0.034, 0.034], JADE, {}, steps=28, segments=9, side=(0, 1, 0), caps=(False, False))
    s.tube([(0, 0, 0.25), (0.01, 0, 0.3), (0.05, 0.01, 0.33)], [0.008, 0.008, 0.006], RED, {}, steps=6, segments=6)


def caddy(s):
    s.tube([(0, 0, 0), (0, 0, 0.17)], [0.085, 0.085], (0.2, 0.42, 0.32), {}, steps=1, segments=16)
    s.tube([(0, 0, 0.17), (0, 0, 0.2)], [0.091, 0.085], GOLD, {}, steps=1, segments=16)
    s.ball((0, 0, 0.212), (0.018, 0.018, 0.018), WOOD, {}, 5, 8)
    s.box((0, -0.083, 0.085), (0.07, 0.01, 0.09), (0.95, 0.9, 0.78), {})


THINGS = {
    "sword": sword, "spear": spear, "fan": fan, "lantern_staff": lantern_staff, "mirror": mirror,
    "purse": purse, "gourd": gourd, "ring": ring, "caddy": caddy,
}

if __name__ == "__main__":
    for name, shape in THINGS.items():
        begin()
        s = Sculpture(name)
        shape(s)
        export(f"../item/mesh/{name}.bundle/shape.glb", s.make(shade=0.4, reach=0.05), export_animations=False)
