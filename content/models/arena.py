"""Makes what stands, lies and flies in the arena, for Blender 3.4: blender -b --python arena.py

The floor is one tile that repeats without a seam: all that varies on it goes round with its size."""
import math
import os
import random
import sys

from mathutils import Vector

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from figure import begin, export  # noqa: E402
from sculpture import Sculpture, clamp, mix, smooth  # noqa: E402

SIZE = 50
GOLD, RED, JADE, PINK = (0.92, 0.7, 0.3), (0.72, 0.16, 0.13), (0.36, 0.86, 0.66), (1.0, 0.62, 0.72)
STONE, MOSS = (0.62, 0.6, 0.56), (0.4, 0.56, 0.26)


def waves(seed, count=9, finest=5):
    """A landscape from 0 to 1 that goes round with the tile."""
    chance = random.Random(seed)
    parts = [(chance.randint(-finest, finest), chance.randint(1, finest), chance.uniform(0, 6.28)) for _ in range(count)]

    def height(x, y):
        return clamp(0.5 + sum(math.sin(2 * math.pi * (a * x + b * y) / SIZE + at) for a, b, at in parts) / count * 1.1)
    return height


def stone(s, place, size, chance, colour=STONE):
    """Rounded, with moss on its upper side."""
    x, y, z = place
    lumps = [(Vector((chance.uniform(-1, 1), chance.uniform(-1, 1), chance.uniform(-0.4, 1))).normalized(), chance.uniform(0.08, 0.25))
             for _ in range(6)]

    def shaped(way):
        return 1 + sum(much * max(0, way.dot(to)) ** 3 for to, much in lumps)
    rings = []
    for up in (0.12, 0.3, 0.5, 0.7, 0.88, 0.985):
        ring = []
        for i in range(9):
            turn = 2 * math.pi * i / 9
            way = Vector((math.sin(turn) * math.sin(math.pi * up), -math.cos(turn) * math.sin(math.pi * up), -math.cos(math.pi * up)))
            at = way * shaped(way)
            ring.append(Vector((x + at.x * size[0], y + at.y * size[1], z + at.z * size[2])))
        rings.append(ring)
    top = z + size[2] * 0.55
    s.rings(rings, lambda p: mix(colour, MOSS, 0.8 * smooth(p[2], top, top + 0.4 * size[2])), {}, caps=(False, True))


def floor(s):
    dry, rough, high, chance = waves(3), waves(8, finest=9), waves(5, finest=4), random.Random(4)
    deep, light, straw = (0.3, 0.44, 0.24), (0.46, 0.58, 0.3), (0.62, 0.62, 0.38)

    def grass(p):
        return mix(mix(deep, light, smooth(0.6 * dry(p[0], p[1]) + 0.4 * rough(p[0], p[1]), 0.25, 0.75)), straw,
                   0.5 * smooth(high(p[0], p[1]), 0.62, 0.9))
    steps = 48
    rows = [[Vector((SIZE * (i / steps - 0.5), SIZE * (k / steps - 0.5), 0)) for i in range(steps + 1)] for k in range(steps + 1)]
    s.rings(rows, grass, {}, closed=False)
    # Flat stones in bows, as if somebody had once walked here.
    for start, turn in (((-17, -14), 0.4), ((6, 13), 2.2)):
        x, y = start
        for _ in range(9):
            wide, deep_, bent = chance.uniform(0.5, 0.8), chance.uniform(0.4, 0.6), chance.uniform(0, 3)
            around = [(math.cos(a) * wide, math.sin(a) * deep_) for a in (2 * math.pi * i / 8 for i in range(8))]
            outline = [Vector((x + a * math.cos(bent) - b * math.sin(bent), y + a * math.sin(bent) + b * math.cos(bent), 0.05)) for a, b in around]
            s.patch(outline, mix(STONE, MOSS, chance.uniform(0, 0.35)), {})
            x, y, turn = x + 1.7 * math.cos(turn), y + 1.7 * math.sin(turn), turn + chance.uniform(-0.25, 0.35)
    for _ in range(420):
        x, y = chance.uniform(-SIZE / 2, SIZE / 2), chance.uniform(-SIZE / 2, SIZE / 2)
        if rough(x, y) < 0.4:
            continue
        root = grass((x, y, 0))
        for _ in range(5):
            turn, lean, tall = chance.uniform(0, 6.28), chance.uniform(0.1, 0.34), chance.uniform(0.22, 0.5)
            side = Vector((-math.sin(turn), math.cos(turn), 0)) * 0.05
            foot, tip = Vector((x, y, 0)), Vector((x + lean * math.cos(turn), y + lean * math.sin(turn), tall))
            s.add([foot - side, foot + side, tip], [(0, 1, 2), (2, 1, 0)],
                  lambda p, r=root: mix(mix(r, deep, 0.35), (0.7, 0.84, 0.42), clamp(p[2] * 3)), {})
    for _ in range(130):
        x, y = chance.uniform(-SIZE / 2, SIZE / 2), chance.uniform(-SIZE / 2, SIZE / 2)
        if dry(x, y) < 0.55:
            continue
        colour = chance.choice([(1, 0.95, 0.9), PINK, (0.98, 0.86, 0.42), (0.78, 0.72, 0.98)])
        for _ in range(4):
            at = Vector((x + chance.uniform(-0.5, 0.5), y + chance.uniform(-0.5, 0.5), chance.uniform(0.1, 0.25)))
            s.patch([at + Vector((0.11 * math.cos(a), 0.11 * math.sin(a), 0)) for a in (2 * math.pi * i / 5 for i in range(5))],
                    lambda p, c=colour, m=at: mix((1, 0.8, 0.3), c, clamp((Vector(p) - m).length * 40)), {})


def rocks(s):
    chance = random.Random(12)
    for place, size in (((0, 0, 0.2), (1.1, 0.8, 0.85)), ((1.15, 0.35, 0.05), (0.6, 0.55, 0.45)), ((-0.9, 0.75, 0.0), (0.5, 0.6, 0.35)),
                        ((0.45, -0.85, 0.0), (0.32, 0.3, 0.22))):
        stone(s, place, size, chance)


def walls(s):
    """A ring of rocks round the last fight."""
    chance, count, radius = random.Random(77), 60, 24.6
    for i in range(count):
        turn, away = 2 * math.pi * i / count, radius + chance.uniform(-0.5, 0.9)
        wide = chance.uniform(1.3, 1.8)
        stone(s, (away * math.cos(turn), away * math.sin(turn), 0.3), (wide, wide * chance.uniform(0.8, 1.1), chance.uniform(0.7, 1.5)), chance)


def shrine(s):
    """A lantern of stone, with a light in it."""
    for z, wide, high in ((0.1, 0.72, 0.2), (0.26, 0.5, 0.14), (1.06, 0.56, 0.13)):
        s.box((0, 0, z), (wide, wide, high), mix(STONE, MOSS, 0.25 if z < 0.2 else 0), {})
    s.tube([(0, 0, 0.3), (0, 0, 0.62), (0, 0, 1.02)], [0.2, 0.13, 0.17], STONE, {}, steps=5, segments=8)
    s.box((0, 0, 1.3), (0.3, 0.3, 0.34), (1, 0.85, 0.5), {})
    for x in (-0.19, 0.19):
        for y in (-0.19, 0.19):
            s.box((x, y, 1.3), (0.07, 0.07, 0.36), STONE, {})
    roof = [((0.5, 1.48), (0.52, 1.54)), ((0.2, 1.72), (0.05, 1.86))]
    rings = [[Vector((wide * a, wide * b, z + (0.09 if abs(a) + abs(b) > 1.5 and wide > 0.4 else 0)))
              for a, b in ((-1, -1), (0, -1), (1, -1), (1, 0), (1, 1), (0, 1), (-1, 1), (-1, 0))] for pair in roof for wide, z in pair]
    s.rings(rings, mix(STONE, (0.35, 0.4, 0.42), 0.5), {}, caps=(True, True))
    s.ball((0, 0, 1.92), (0.08, 0.08, 0.1), GOLD, {}, 5, 8)


def bush(s):
    """Azaleas that are cut into balls."""
    chance = random.Random(31)
    for x, y, size in ((0, 0, 0.95), (1.0, 0.4, 0.7), (-0.7, 0.8, 0.6)):
        s.ball((x, y, size * 0.45), (size, size * 0.95, size * 0.72), lambda p: mix((0.16, 0.34, 0.16), (0.36, 0.58, 0.26), smooth(p[2], 0.1, 1)), {},
               7, 11)
        for _ in range(int(26 * size)):
            turn, up = chance.uniform(0, 6.28), chance.uniform(0.1, 1.25)
            way = Vector((math.cos(turn) * math.sin(up), math.sin(turn) * math.sin(up), math.cos(up)))
            at = Vector((x + way.x * size, y + way.y * size * 0.95, size * 0.45 + way.z * size * 0.72)) + way * 0.015
            side = way.cross(Vector((0.3, 0.5, 0.8))).normalized() * 0.085
            other = way.cross(side).normalized() * 0.085
            s.patch([at + side * math.cos(a) + other * math.sin(a) for a in (2 * math.pi * i / 5 for i in range(5))],
                    chance.choice([PINK, (0.98, 0.42, 0.6), (1, 0.9, 0.94)]), {})


def petal(s):
    """Flies with its tip ahead."""
    def edge(side):
        return [Vector((side * 0.15 * math.sin(math.pi * t) ** 0.7, 0.26 - 0.52 * t, 0.05 * math.sin(math.pi * t))) for t in (0.02, 0.2, 0.4, 0.6, 0.8, 0.98)]
    middle = [Vector((0, 0.26 - 0.52 * t, -0.02)) for t in (0.02, 0.2, 0.4, 0.6, 0.8, 0.98)]
    for side in (1, -1):
        for rows in ((edge(side), middle), (middle, edge(side))):
            s.strip(*rows, lambda p: mix((1, 0.93, 0.95), (1, 0.4, 0.6), smooth(-p[1], -0.25, 0.2)), {})


def crescent(s):
    """A blade of moonlight, lying flat, with its edge towards +x."""
    outer, inner = [], []
    for i in range(13):
        turn = math.radians(-100 + 200 * i / 12)
        thick = 0.26 * math.sin(math.pi * i / 12)
        outer.append(Vector((0.62 * math.cos(turn), 0.62 * math.sin(turn), 0)))
        inner.append(Vector(((0.62 - thick) * math.cos(turn), (0.62 - thick) * math.sin(turn), 0.05)))
    for rows in ((outer, inner), (inner, outer)):
        s.strip(*rows, lambda p: mix((0.5, 0.75, 1), (0.95, 1, 1), smooth(Vector((p[0], p[1])).length, 0.4, 0.62)), {})


def gem(s, colour, size=0.2):
    s.tube([(0, 0, 0.12), (0, 0, 0.12 + size * 1.1), (0, 0, 0.12 + size * 2.4)], [0.004, size, 0.004],
           lambda p: mix(colour, (1, 1, 1), smooth(p[2], 0.12 + size, 0.12 + 2.4 * size)), {}, steps=2, segments=6)


def peach(s):
    s.ball((0, 0, 0.3), (0.25, 0.23, 0.24), lambda p: mix((1, 0.82, 0.5), (1, 0.45, 0.42), smooth(p[2] + 0.3 * p[0], 0.2, 0.5)), {}, 9, 14)
    s.tube([(0, 0, 0.5), (0.02, 0, 0.6)], [0.015, 0.012], (0.4, 0.28, 0.16), {}, steps=2, segments=5)
    for turn in (0.3, 2.6):
        tip = Vector((0.26 * math.cos(turn), 0.26 * math.sin(turn), 0.6))
        s.tube([(0.01, 0, 0.55), Vector((0.01, 0, 0.58)).lerp(tip, 0.5) + Vector((0, 0, 0.05)), tip], [0.01, 0.07, 0.004], (0.36, 0.62, 0.26), {}, steps=4,
               segments=6, flat=0.2, side=(-math.sin(turn), math.cos(turn), 0))


def drum(s):
    """What clears the field: a war drum."""
    s.tube([(0, 0, 0.08), (0, 0, 0.2), (0, 0, 0.42), (0, 0, 0.54)], [0.24, 0.31, 0.31, 0.24], RED, {}, steps=8, segments=14, caps=(False, False))
    for z, turn in ((0.54, 1), (0.08, -1)):
        s.tube([(0, 0, z), (0, 0, z + 0.012 * turn)], [0.245, 0.235], (0.96, 0.9, 0.76), {}, steps=1, segments=14)
    for z in (0.14, 0.48):
        ring = [(0.275 * math.cos(a), 0.275 * math.sin(a), z) for a in (2 * math.pi * i / 14 for i in range(15))]
        s.tube(ring, [0.022, 0.022], GOLD, {}, steps=14, segments=5, side=(0, 0, 1), caps=(False, False))


def chest(s):
    s.box((0, 0, 0.26), (0.9, 0.56, 0.46), RED, {})
    lid = [[Vector((x, 0.3 * math.cos(a), 0.49 + 0.26 * math.sin(a))) for a in (math.pi * i / 8 for i in range(9))] for x in (-0.47, 0.47)]
    s.rings(lid, mix(RED, (0.3, 0.05, 0.05), 0.25), {}, closed=False)
    for side, ring in ((-1, lid[0]), (1, lid[1])):
        s.patch(ring if side < 0 else ring[::-1], mix(RED, (0.3, 0.05, 0.05), 0.3), {})
    for x in (-0.33, 0.33):
        s.box((x, 0, 0.26), (0.09, 0.6, 0.49), GOLD, {})
        band = [[Vector((x + d, 0.325 * math.cos(a), 0.49 + 0.285 * math.sin(a))) for a in (math.pi * i / 8 for i in range(9))] for d in (-0.045, 0.045)]
        s.rings(band, GOLD, {}, closed=False)
    s.box((0, -0.31, 0.46), (0.18, 0.05, 0.2), GOLD, {})


def feather(s):
    """White, with a black tip; it lends the feet of a crane."""
    stem = [Vector((0.06 * math.sin(3 * t), 0, 0.1 + 0.75 * t)) for t in (i / 8 for i in range(9))]
    for side in (1, -1):
        edge = [p + Vector((side * 0.15 * math.sin(math.pi * min(1, 0.12 + i / 8)) ** 0.8, 0.02, 0.06)) for i, p in enumerate(stem)]
        for rows in ((edge, stem), (stem, edge)):
            s.strip(*rows, lambda p: mix((1, 1, 1), (0.12, 0.12, 0.2), smooth(p[2], 0.65, 0.8)), {})
    s.tube(stem, [0.014, 0.006], (0.95, 0.85, 0.6), {}, steps=8, segments=5)


def thorn(s):
    """What enemies spit."""
    s.ball((0, 0, 0), (0.17, 0.17, 0.17), (0.5, 0.2, 0.75), {}, 6, 9)
    for i in range(10):
        way = Vector((math.cos(i * 2.4), math.sin(i * 2.4), 1 - 0.2 * i)).normalized()
        s.tube([way * 0.12, way * 0.28], [0.045, 0.003], (0.85, 0.6, 1), {}, steps=1, segments=4)


THINGS = {
    "things.bundle/rocks": rocks, "things.bundle/walls": walls, "things.bundle/shrine": shrine, "things.bundle/bush": bush, "things.bundle/petal": petal,
    "things.bundle/crescent": crescent, "things.bundle/thorn": thorn, "things.bundle/peach": peach, "things.bundle/drum": drum,
    "things.bundle/chest": chest, "things.bundle/feather": feather, "things.bundle/jade": lambda s: gem(s, JADE), "things.bundle/amber": lambda s: gem(s, (1, 0.62, 0.2), 0.28),
    "floor/floor_1.bundle/meadow": floor,
}

if __name__ == "__main__":
    for name, shape in THINGS.items():
        begin()
        s = Sculpture(os.path.basename(name))
        shape(s)
        print(name, sum(len(f) - 2 for f in s.faces), "triangles")
        made = s.make(shade=0.4, reach=0.3)
        if shape is floor:
            # Grass is as light as the ground that it stands on.
            made.data.use_auto_smooth = True
            made.data.normals_split_custom_set_from_vertices([(0, 0, 1)] * len(made.data.vertices))
        # What has a texture shows it from above, evenly.
        layer = made.data.uv_layers.new(name="above")
        for corner, uv in zip(made.data.loops, layer.data):
            at = made.data.vertices[corner.vertex_index].co
            uv.uv = (at.x * 9 / SIZE, at.y * 9 / SIZE)
        export(f"../zarn/{name}.glb", made, export_animations=False, export_texcoords=True)
