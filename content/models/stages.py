"""Makes the stages on which panels show figures, for Blender 3.4: blender -b --python stages.py

A figure stands in the middle at the height 0 and looks along -y, out to whoever watches."""
import math
import os
import sys

import bpy
from mathutils import Vector

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from figure import begin, export  # noqa: E402
from sculpture import Sculpture, mix, smooth  # noqa: E402

GOLD, WOOD, DARK_WOOD = (0.74, 0.55, 0.24), (0.3, 0.16, 0.1), (0.17, 0.09, 0.07)
PLASTER, STONE, JADE = (0.72, 0.67, 0.59), (0.42, 0.4, 0.4), (0.36, 0.62, 0.54)
RED, DEEP_RED, GLOW = (0.78, 0.15, 0.13), (0.44, 0.06, 0.08), (1, 0.85, 0.55)
FLOOR = -0.32
NIGHT, VIOLET, ICE = (0.11, 0.12, 0.2), (0.4, 0.33, 0.72), (0.62, 0.9, 1)


def circle(radius, height, segments=72, middle=(0, 0)):
    return [Vector((middle[0] + radius * math.sin(2 * math.pi * i / segments), middle[1] - radius * math.cos(2 * math.pi * i / segments), height))
            for i in range(segments)]


def dais(s, step, ring=GOLD):
    """Two steps up to the round floor that `top` makes."""
    for radius, high, low in ((2.0, 0, -0.16), (2.45, -0.16, -0.32)):
        s.rings([circle(radius, low), circle(radius + 0.015, low + 0.03), circle(radius + 0.015, high - 0.03), circle(radius, high)],
                lambda p, top=high: ring if top - p.z < 0.05 else step, {})
    s.rings([circle(2.45, -0.16), circle(2.0, -0.16)], mix(step, (1, 1, 1), 0.1), {})


def top():
    """A disc with a picture of its own, which fills it from side to side."""
    rim = circle(2.0, 0)
    mesh = bpy.data.meshes.new("top")
    mesh.from_pydata(rim, [], [range(len(rim))])
    places = mesh.uv_layers.new().data
    for corner in mesh.loops:
        point = rim[corner.vertex_index]
        places[corner.index].uv = (0.5 + point.x / 4, 0.5 + point.y / 4)
    made = bpy.data.objects.new("top", mesh)
    bpy.context.collection.objects.link(made)
    return made


def floor(s, stone, joint):
    """Of large slabs, around the steps."""
    def colour(point):
        far, turn = math.hypot(point.x, point.y), math.atan2(point.x, -point.y)
        return mix(stone, joint, 0.55 if abs(math.sin(turn * 9)) < 0.06 or int(far * 1.1 + 0.02) != int(far * 1.1 - 0.02) else 0.12 * abs(math.sin(turn * 9)))
    s.rings([circle(r, FLOOR, 180) for r in reversed([2.44 + 0.12 * i for i in range(70)])], colour, {})


def moon_gate(s, wall, frame, cap):
    """A wall with a round opening, through which one sees far. It is wide enough for two screens side by side."""
    centre, opening, wide, high, thick = Vector((0, 2.5, 1.55)), 1.75, 9.4, 3.75, 0.16

    def edge(angle):
        """Where a ray from the middle of the opening leaves the wall."""
        x, z = math.sin(angle), math.cos(angle)
        up = (high - centre.z) / z if z > 0 else (-0.35 - centre.z) / z if z < 0 else 1e9
        return min(up, wide / abs(x) if x else 1e9)
    turns = [2 * math.pi * i / 96 for i in range(97)]

    def ring(far, y):
        return [centre + Vector((math.sin(a) * far(a), y, math.cos(a) * far(a))) for a in turns]
    for y, order in ((-thick, 1), (thick, -1)):
        rows = [ring(lambda a, p=part: opening + (edge(a) - opening) * p, y) for part in (0, 0.12, 0.5, 1)]
        s.rings(rows[::order], lambda p: mix(wall, STONE, 0.5 * smooth(-p.z, -0.5, 0.3)), {}, closed=False)
    hoop = [centre + Vector((math.sin(a) * opening, 0, math.cos(a) * opening)) for a in turns]
    s.tube(hoop, [0.2, 0.2], frame, {}, steps=96, segments=10, side=(0, 1, 0), caps=(False, False))
    for y in (-0.2, 0.2):
        line = [p + Vector((0, y, 0)) + (p - centre).normalized() * 0.02 for p in hoop]
        s.tube(line, [0.028, 0.028], GOLD, {}, steps=96, segments=6, side=(0, 1, 0), caps=(False, False))
    # Tiles lie on the wall.
    for i in range(95):
        x = -wide + 2 * wide * i / 94
        s.tube([(x, 2.5, high + 0.2), (x, 2.5 - 0.2, high + 0.13), (x, 2.5 - 0.42, high - 0.02)], [0.06, 0.062, 0.065], cap, {}, steps=3, segments=7)
        s.ball((x, 2.5 - 0.43, high - 0.02), (0.062, 0.02, 0.062), GOLD, {}, 4, 8)
    s.tube([(-wide - 0.2, 2.5, high + 0.24), (wide + 0.2, 2.5, high + 0.24)], [0.09, 0.09], cap, {}, steps=1, segments=8)
    s.box((0, 2.5, high + 0.02), (2 * wide, 0.7, 0.1), mix(cap, (0, 0, 0), 0.4), {})


def lamp(s, x, y, cloth, height=1.45):
    """A lantern on a stand."""
    for turn in range(3):
        a = 2 * math.pi * turn / 3
        side = Vector((math.sin(a), math.cos(a), 0))
        s.tube([Vector((x, y, FLOOR + z)) + side * far for far, z in ((0, 0.16), (0.13, 0.06), (0.2, 0))],
               [0.02, 0.02, 0.026], DARK_WOOD, {}, steps=4, segments=6)
    s.tube([(x, y, FLOOR + 0.1), (x, y, height - 0.3)], [0.024, 0.02], DARK_WOOD, {}, steps=2, segments=8)
    s.tube([(x, y, height - 0.32), (x, y, height - 0.28)], [0.15, 0.15], GOLD, {}, steps=1, segments=16)
    s.tube([(x, y, height + 0.26), (x, y, height + 0.3)], [0.15, 0.15], GOLD, {}, steps=1, segments=16)
    for i in range(8):
        a = 2 * math.pi * i / 8
        side = Vector((math.sin(a), math.cos(a), 0))
        s.tube([Vector((x, y, height + z)) + side * far for z, far in ((-0.28, 0.13), (0, 0.21), (0.26, 0.13))], [0.009, 0.009], cloth, {}, steps=6, segments=5)
    s.ball((x, y, height + 0.34), (0.05, 0.05, 0.05), cloth, {}, 5, 10)


def lamp_light(s, x, y, height=1.45):
    """The paper of a lantern, which shines."""
    s.ball((x, y, height - 0.01), (0.2, 0.2, 0.27), GLOW, {}, 10, 16)


def vase(s, x, y):
    """With a branch of peach blossoms."""
    profile = ((0, 0.1), (0.06, 0.16), (0.3, 0.24), (0.52, 0.2), (0.68, 0.09), (0.76, 0.12))
    s.rings([circle(r, FLOOR + z, 28, (x, y)) for z, r in profile], lambda p: mix(JADE, PLASTER, smooth(math.sin(p.z * 16), 0.2, 0.9)), {}, caps=(True, False))
    way = [Vector((x, y, 0.2)), Vector((x - 0.06, y, 0.8)), Vector((x - 0.26, y - 0.05, 1.25)), Vector((x - 0.34, y - 0.02, 1.8))]
    s.tube(way, [0.026, 0.02, 0.012], DARK_WOOD, {}, steps=12, segments=6)
    for i in range(9):
        at = way[1 + i % 3] + Vector((0, 0, 0.06 * i - 0.2))
        tip = at + Vector((0.34 * math.sin(i * 2.4), 0.24 * math.cos(i * 2.4), 0.26))
        s.tube([at, (at + tip) / 2 + Vector((0, 0, -0.03)), tip], [0.01, 0.005], DARK_WOOD, {}, steps=4, segments=5)
        for k in range(4):
            spot = at + (tip - at) * (0.35 + 0.2 * k) + Vector((0.035 * math.sin(k * 5 + i), 0.035 * math.cos(k * 3), 0.02))
            s.ball(spot, (0.034, 0.034, 0.028), mix((1, 0.72, 0.78), (1, 0.94, 0.94), (k + i) % 3 / 2), {}, 4, 6)


def drapes(s, cloth, edge):
    """Silk over the gate, and down at its sides."""
    for turn in (-1, 1):
        rows = []
        for step in range(13):
            part = step / 12
            row = []
            for i in range(19):
                across = i / 18
                fold = 0.05 * math.sin(across * 22 + part * 2) * (0.5 + part)
                narrow = 1 - 0.55 * math.exp(-((part - 0.62) / 0.22) ** 2)
                row.append(Vector((turn * (2.95 - 1.0 * across * narrow), 2.18 + fold, 3.55 - 3.5 * part)))
            rows.append(row)
        s.rings(rows[::-turn], lambda p: mix(cloth, (0, 0, 0), 0.25 * smooth(p.y, 2.16, 2.24)), {}, closed=False)
        s.rings(rows[::turn], mix(cloth, (0, 0, 0), 0.4), {}, closed=False)
    for swag in range(4):
        left = -2.9 + swag * 1.45
        rows = []
        for step in range(6):
            row = []
            for i in range(15):
                across = i / 14
                hang = math.sin(math.pi * across) * (0.1 + 0.36 * step / 5)
                row.append(Vector((left + 1.45 * across, 2.14 - 0.035 * math.sin(step * 2.2), 3.58 - hang)))
            rows.append(row)
        s.rings(rows, lambda p: cloth, {}, closed=False)
        s.ball((left, 2.1, 3.55), (0.08, 0.06, 0.08), edge, {}, 6, 10)
    s.ball((2.9, 2.1, 3.55), (0.08, 0.06, 0.08), edge, {}, 6, 10)


def joy(s, centre, size):
    """The sign of double joy, of bars."""
    def bar(x, z, wide, high):
        s.box(Vector(centre) + Vector((x, 0, z)) * size, (wide * size, 0.03, high * size), GOLD, {})
    for x in (-0.27, 0.27):
        bar(x, 0.5, 0.44, 0.07)
        bar(x, 0.5, 0.07, 0.3)
        bar(x, 0.34, 0.3, 0.06)
        for z in (0.24, 0.06):
            bar(x, z, 0.34, 0.05)
        for side in (-0.145, 0.145):
            bar(x + side, 0.15, 0.05, 0.2)
        bar(x - 0.09, -0.03, 0.05, 0.1)
        bar(x + 0.09, -0.03, 0.05, 0.1)
        for z in (-0.2, -0.4):
            bar(x, z, 0.34, 0.05)
        for side in (-0.145, 0.145):
            bar(x + side, -0.3, 0.05, 0.22)
    bar(0, -0.1, 1.1, 0.06)


def rock(s):
    """A piece of a mountain that floats in the night, with a ring of signs."""
    def surface(point):
        far, turn = math.hypot(point.x, point.y), math.atan2(point.x, -point.y)
        sign = 1.28 < far < 1.34 or 1.62 < far < 1.66 or (1.34 < far < 1.62 and math.cos(turn * 20) > 0.93)
        return ICE if sign and point.z > -0.02 else mix(NIGHT, VIOLET, 0.35 * smooth(far, 0.4, 2.2))
    radii = [0.02 + 2.08 * i / 60 for i in range(61)]
    s.rings([circle(r, 0, 120) for r in reversed(radii)], surface, {})
    rows = []
    for z, r in ((-1.9, 0.1), (-1.5, 0.55), (-1.05, 1.0), (-0.6, 1.6), (-0.2, 2.05), (0, 2.1)):
        rows.append([Vector((p.x * (1 + 0.16 * math.sin(i * 1.7 + z * 5) * (z < -0.1)), p.y * (1 + 0.12 * math.cos(i * 2.3 + z * 3) * (z < -0.1)), p.z))
                     for i, p in enumerate(circle(r, z, 40))])
    s.rings(rows, lambda p: mix((0.08, 0.08, 0.14), VIOLET, 0.4 * smooth(p.z, -0.5, 0)), {}, caps=(True, False))


def pin(s):
    """A stone that a light stands on."""
    for up, low in ((0.2, 0.0), (-0.2, 0.0)):
        ring = circle(0.085, low, 6)
        s.rings([ring, [Vector((0, 0, up))] * 6][::1 if up > 0 else -1], lambda p: mix(VIOLET, ICE, smooth(p.z, -0.1, 0.2)), {})


STAGES = {
    "hall": (lambda s: floor(s, STONE, DARK_WOOD), lambda s: dais(s, STONE), lambda s: moon_gate(s, PLASTER, WOOD, (0.2, 0.36, 0.38)),
             lambda s: lamp(s, -2.45, 1.6, WOOD), lambda s: lamp(s, 2.45, 1.6, WOOD), lambda s: vase(s, 3.1, 1.2)),
    "hall-light": (lambda s: lamp_light(s, -2.45, 1.6), lambda s: lamp_light(s, 2.45, 1.6)),
    "wedding": (lambda s: floor(s, DARK_WOOD, DEEP_RED), lambda s: dais(s, DARK_WOOD), lambda s: moon_gate(s, DEEP_RED, RED, (0.3, 0.08, 0.07)), lambda s: drapes(s, RED, GOLD),
                *(lambda s, x=x, y=y: lamp(s, x, y, RED) for x, y in ((-2.45, 1.6), (2.45, 1.6), (-3.0, 0.3), (3.0, 0.3))),
                lambda s: joy(s, (0, 2.42, 2.62), 0.62)),
    "wedding-light": tuple(lambda s, x=x, y=y: lamp_light(s, x, y) for x, y in ((-2.45, 1.6), (2.45, 1.6), (-3.0, 0.3), (3.0, 0.3))),
    "soul": (rock,),
    "pin": (pin,),
}

if __name__ == "__main__":
    begin()
    export("../item/stages.bundle/top.glb", top(), export_animations=False, export_texcoords=True)
    for name, parts in STAGES.items():
        begin()
        s = Sculpture(name)
        for part in parts:
            part(s)
        export(f"../item/stages.bundle/{name}.glb", s.make(shade=0.45, reach=0.5), export_animations=False)
