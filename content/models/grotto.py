"""Makes the grotto under the lake: a cave with glowing crystals, where a way leads over the water to a place under the open sky.
For Blender 3.4: blender -b --python grotto.py"""
import math
import os
import random
import sys

from mathutils import Vector

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from figure import begin  # noqa: E402
from garden import carved, moon_gate, prism  # noqa: E402
from scenery import SUNLIT, at, lay_texture, level, part, plain, seen, write, write_parts  # noqa: E402
from sculpture import Sculpture, clamp, mix, smooth  # noqa: E402

CHANCE = random.Random(11)
ROCK, FLOOR, MOSS, SAND = (0.42, 0.4, 0.5), (0.34, 0.32, 0.37), (0.2, 0.34, 0.3), (0.42, 0.39, 0.36)
BLUE, VIOLET, GREEN = (0.35, 0.85, 1), (0.72, 0.5, 1), (0.45, 1, 0.75)

# The way with its width at each place, from the gate to the open sky.
WAY = [(0, -32, 3.6), (1, -21, 3), (-7, -11, 5), (2, -3, 2.2), (10, 5, 4.6), (4, 13, 2.4), (0, 21, 8.5)]
GATE, SKY = (0, -33.4), (0, 21)
MIDDLE, WIDE, LONG, HIGH = (0, -4), 23, 37, 15
# Place, size and light.
CRYSTALS = [(-11.5, -12, 1.5, BLUE), (-5.3, -18, 1.1, VIOLET), (5.6, -20, 1.1, VIOLET), (14.5, 4, 1.7, GREEN), (10.2, 10.4, 1.1, BLUE), (-8.6, 22, 1.5, VIOLET),
            (8.8, 21, 1.3, BLUE), (-5.4, 28, 1.1, GREEN), (5, 28.4, 1.6, VIOLET), (-16, 2, 2.4, BLUE), (17, -10, 2.2, VIOLET), (-13, 12, 1.8, GREEN),
            (-5, -27, 1.0, BLUE), (4.9, -31, 0.9, GREEN)]
LANTERNS = [(-1.3, -22.3), (3.3, -22.3), (-9.4, -6.6), (12.6, 0.8), (-6.2, 15.5), (6.2, 15.8)]


def out_of_way(x, z):
    """How far from the edge of the way; below 0 on it."""
    nearest = min(math.hypot(x - px, z - pz) - size for px, pz, size in WAY)
    for (ax, az, _), (bx, bz, _) in zip(WAY, WAY[1:]):
        way = (bx - ax, bz - az)
        share = clamp(((x - ax) * way[0] + (z - az) * way[1]) / (way[0] ** 2 + way[1] ** 2))
        nearest = min(nearest, math.hypot(x - ax - way[0] * share, z - az - way[1] * share) - 1.9)
    return nearest


def height(x, z):
    edge = out_of_way(x, z) + 0.3 * math.sin(x * 1.3) * math.cos(z * 1.1)
    return -1.5 + 2.2 * smooth(edge, 1.3, -0.2) + 0.08 * math.sin(x * 0.7 + z * 0.5)


class Ground:
    height = staticmethod(height)


def lit(colour, point):
    """What the crystals and the sky do to it."""
    x, z, up = -point[0], -point[1], point[2]
    light = [0.6, 0.6, 0.72]
    for cx, cz, size, shine in CRYSTALS:
        far = math.sqrt((x - cx) ** 2 + (z - cz) ** 2 + (up - 0.8) ** 2)
        power = 1.15 * size / (1 + 0.22 * far * far / size)
        light = [a + power * b for a, b in zip(light, shine)]
    for lx, lz in LANTERNS:
        power = 0.9 / (1 + 0.5 * ((x - lx) ** 2 + (z - lz) ** 2 + (up - 1.6) ** 2))
        light = [a + power * b for a, b in zip(light, (1, 0.72, 0.36))]
    sky = 0.85 * smooth(math.hypot(x - SKY[0], z - SKY[1]), 7.5, 2.5)
    return tuple(min(1.0, c * (a + sky)) for c, a in zip(colour, light))


def floor(s):
    step, places = 1.0, []
    across, along = 25, 39
    for j in range(2 * along + 1):
        for i in range(2 * across + 1):
            places.append((MIDDLE[0] - across + i * step, MIDDLE[1] - along + j * step))
    count = 2 * across + 1
    faces = [(j * count + i, j * count + i + 1, (j + 1) * count + i + 1, (j + 1) * count + i) for j in range(2 * along) for i in range(count - 1)]

    def colour(point):
        x, z = -point[0], -point[1]
        stone = mix(mix(FLOOR, MOSS, clamp(0.5 + math.sin(x * 0.6 + 2 * math.sin(z * 0.4)))), SAND, smooth(point[2], 0.45, 0.1))
        return lit(stone, point)

    s.add([at(x, z, height(x, z)) for x, z in places], faces, colour, {})


def wall(turn, up):
    """A place on the inside of the cave. It is open above the sky's place."""
    part = clamp(up / HIGH)
    size = math.sqrt(max(0.0, 1 - part ** 2.6)) * (1 + 0.05 * math.sin(5 * turn + up * 0.5) + 0.035 * math.sin(13 * turn - up * 0.9))
    return at(MIDDLE[0] + WIDE * size * math.sin(turn), MIDDLE[1] + LONG * size * math.cos(turn), up)


def walls(s):
    heights = [-2, -0.5, 1, 2.5, 4, 5.5, 7, 8.5, 10, 11.3, 12.5, 13.5, 14.3, 14.8, HIGH]
    rings = [[wall(2 * math.pi * i / 72, up) for i in range(72)] for up in heights]
    s.rings(rings, lambda p: lit(mix(ROCK, (0.3, 0.3, 0.42), 0.5 + 0.5 * math.sin(p[2] * 1.9 + 2 * math.sin(p[0] * 0.3))), p), {})


def stalactites(s):
    for _ in range(110):
        turn, up = CHANCE.uniform(0, 2 * math.pi), CHANCE.uniform(8, HIGH - 0.6)
        root = wall(turn, up)
        if math.hypot(-root[0] - SKY[0], -root[1] - SKY[1]) < 6:
            continue
        long, size = CHANCE.uniform(1, 4.2), CHANCE.uniform(0.25, 0.6)
        s.tube([root + Vector((0, 0, 0.6)), root - Vector((0, 0, long * 0.4)), root - Vector((0, 0, long))], [size * 1.6, size * 0.7, 0.03],
               lambda p: lit(ROCK, p), {}, steps=5, segments=7)
    for _ in range(40):
        x, z = CHANCE.uniform(-20, 20), CHANCE.uniform(-34, 28)
        if out_of_way(x, z) > 2.2:
            tall, size, lean = CHANCE.uniform(1.2, 4.2), CHANCE.uniform(0.5, 1.1), CHANCE.uniform(-0.4, 0.4)
            foot = at(x, z, -1.7)
            way = [foot + Vector((lean * part * part, 0, (tall + 1.4) * part)) for part in (0, 0.25, 0.5, 0.75, 1)]
            s.tube(way, [size * 1.5, size * 1.05, size * 0.55, size * 0.4, 0.04], lambda p: lit(ROCK, p), {}, steps=10, segments=9,
                   flat=CHANCE.uniform(0.6, 1), side=(math.cos(x), math.sin(x), 0))


def crystals(s):
    for x, z, size, shine in CRYSTALS:
        foot = at(x, z, height(x, z) - 0.2)
        for i in range(7):
            turn, lean = CHANCE.uniform(0, 6.28), CHANCE.uniform(0.05, 0.55) if i else 0
            ahead = Vector((lean * math.cos(turn), lean * math.sin(turn), 1)).normalized()
            long, wide = size * CHANCE.uniform(0.7, 1.3) * (1.7 if i == 0 else 1), size * CHANCE.uniform(0.13, 0.24)
            start, side = foot + ahead.cross(Vector((0, 1, 0))) * 0.1, ahead.cross(Vector((0.3, 1, 0))).normalized()
            other, tone = ahead.cross(side), mix(shine, (1, 1, 1), CHANCE.uniform(0, 0.35))
            rings = [[start + ahead * long * part + (side * math.cos(a) + other * math.sin(a)) * wide * width
                      for a in (2 * math.pi * k / 6 for k in range(6))] for part, width in ((0, 0.8), (0.78, 1), (1, 0.02))]
            # Each side has corners of its own, so that the edges stay sharp.
            for k in range(6):
                s.rings([[ring[k], ring[(k + 1) % 6]] for ring in rings], lambda p, low=start[2], tone=tone, long=long:
                        mix(mix(tone, (0.1, 0.12, 0.3), 0.45), tone, clamp((p[2] - low) / long)), {}, closed=False)


def navigation(ground):
    dry = [face for face in ground.faces if min(ground.vertices[i][2] for i in face) > 0.1]
    corners, faces, materials = list(ground.vertices), list(dry), ["Walkable"] * len(dry)
    solids = [(x, z, 0.55 * size) for x, z, size, _ in CRYSTALS] + [(x, z, 0.4) for x, z in LANTERNS] + [(GATE[0] + side * 1.85, GATE[1], 0.5) for side in (-1, 1)]
    for x, z, size in solids:
        more, shapes = prism(x, z, size, -2, 4)
        faces += [tuple(len(corners) + i for i in face) for face in shapes]
        materials += ["Not Walkable"] * len(shapes)
        corners += more
    return plain("navigation", corners, faces, materials)


def scene():
    sample = "scenes/sample.bundle:"
    fog = {"isOn": True, "mode": "exponential", "density": 0.011, "colour": [0.12, 0.15, 0.27, 1]}
    parts = [
        part("Environment", [("engine.SceneEnvironment", {"environment": {"fog": fog, "ambient": [0.72, 0.72, 0.82, 1], "sky": ":night"}})]),
        {**part("Moon", [("engine.Light", {"colour": [0.7, 0.8, 1, 1], "intensity": 0.45, "layers": SUNLIT})]), "rotation": [78, 20, 0]},
        part("Water", [seen(sample + "lake", ":depths"), ("Ombrin.SimpleWaterReflection", {"layers": ["Terrain", "Building", "Object"], "textureSize": 320, "clipPlaneOffset": 0, "interval": 2})],
             (-300, 0, -210), layer="Water"),
        part("Cave", [seen(":cave", sample + "rough", receivesShadows=False), ("engine.MeshCollider", {"mesh": ":grotto-collision"}),
                      ("engine.NavigationSurface", {"mesh": ":grotto-navigation"})], layer="Terrain"),
        part("Crystals", [seen(":crystals", ":crystal", receivesShadows=False)], layer="Object"),
        part("Gate", [seen(":gate", sample + "carved", receivesShadows=False)], layer="Terrain"),
        part("Sky", [seen(sample + "beam", ":moonbeam", receivesShadows=False)], (SKY[0], height(*SKY), SKY[1]), size=5, layer="Object"),
        part("Petals in the light", [("Ombrin.Sample.Petals", {"mesh": sample + "petal", "material": sample + "foliage", "count": 60, "size": [7, 13, 7]})],
             (SKY[0], 7, SKY[1])),
        {"from": sample + "glade", **part("In the moonlight", [("engine.BoxCollider", {"size": [13, 6, 13]})], (SKY[0], height(*SKY), SKY[1])),
         "at": {name: {"components": [{"type": "engine.Light", "fields": {"colour": [0.3, 0.36, 0.6, 1], "range": 14}}]}
                for name in ("Somebody is here", "All have left")}},
    ]
    sound = part("Drops and strings", [("engine.AudioSource", {"clip": sample + "morning", "loops": True})])
    places = {"Way out": ("portal", GATE[0], height(*GATE) + 1.8, GATE[1]), "Fireflies ahead": ("pollen", -4, 2, -14),
              "Fireflies halfway": ("pollen", 4, 2, 6), "Fireflies in the light": ("pollen", 0, 2, 22)}
    parts.append(level([sound] + [part(name, [], place) for name, (_, *place) in places.items()],
                       fx=[{"object": "NodeLevelInfo/" + name, "fx": fx} for name, (fx, *_) in places.items()]))
    parts += [part("Lantern", [seen(sample + "lantern", sample + "carved", sample + "lamplight", receivesShadows=False)], (x, height(x, z) - 0.05, z), layer="Building")
              for x, z in LANTERNS]
    parts += [part("Lotus", [seen(sample + "lotus", sample + "painted", sample + "foliage", receivesShadows=False)], (x, 0, z), CHANCE.randrange(360), CHANCE.uniform(0.8, 1.4),
                   "Object") for x, z in ((-4, -4.4), (5.4, -11), (-7, 7.5), (-9.8, 9), (12, 13), (7.6, -14), (-12.6, -3.4), (14, 15.4))]
    write_parts("grotto", "grotto.scene", "A cave under the lake, where creatures wait. Made by models/grotto.py.", parts)


if __name__ == "__main__":
    begin()
    ground, cave = Sculpture("ground"), Sculpture("cave")
    floor(ground)
    floor(cave)
    walls(cave)
    collision = plain("collision", list(cave.vertices), list(cave.faces), ["rock"] * len(cave.faces))
    stalactites(cave)
    rock = cave.make(shade=0.35, reach=1.5)
    lay_texture(rock, 2)
    write("grotto", "cave", rock, texcoords=True)
    write("grotto", "grotto-collision", collision)
    glow = Sculpture("crystals")
    crystals(glow)
    write("grotto", "crystals", glow.make(shade=0))
    gate = Sculpture("gate")
    moon_gate(gate, Ground, GATE, 0)
    write("grotto", "gate", carved(gate), texcoords=True)
    write("grotto", "grotto-navigation", navigation(ground))
    scene()
