"""Makes the heron meadow with all that grows and stands on it, for Blender 3.4: blender -b --python meadow.py

Places are (x, z) as the game has them, and heights are above the lake. The scene file is made too: it says where each tree
is."""
import math
import os
import random
import sys

from mathutils import Vector

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from figure import begin  # noqa: E402
from scenery import SUNLIT, at, level, part, plain, seen, sky, write, write_parts  # noqa: E402
from sculpture import Sculpture, bump, clamp, mix, smooth  # noqa: E402

CHANCE = random.Random(7)

STEP, HALF = 1.25, 62
GRASS, DRY, SOIL, SAND, ROCK = (0.33, 0.52, 0.2), (0.52, 0.58, 0.26), (0.62, 0.52, 0.36), (0.8, 0.72, 0.52), (0.5, 0.5, 0.5)
RED, WOOD, GOLD, BLADE = (0.66, 0.16, 0.12), (0.34, 0.2, 0.13), (0.86, 0.66, 0.28), (0.42, 0.64, 0.25)

# From the gate to the ring of stones on the hill.
PATH = [(0, -46), (1, -34), (-3, -22), (2, -10), (9, 0), (9, 12), (15, 20), (22, 25)]
GATE, STONES, POND = (0.5, -42), (24, 27), (-14, 14)
RING = [(STONES[0] + 4.4 * math.sin(turn), STONES[1] + 4.4 * math.cos(turn)) for turn in (2 * math.pi * i / 7 + 0.3 for i in range(7))]
# Kind, place, size and turn.
TREES = [("peach", x, z, CHANCE.uniform(1.2, 1.7), CHANCE.randrange(360)) for x, z in (
    (-9, -33), (9, -30), (-13, -14), (17, -12), (21, 4), (-25, 22), (-3, 25), (33, 12))]
TREES += [("pine", x, z, CHANCE.uniform(1.5, 2.2), CHANCE.randrange(360)) for x, z in (
    (-20, -27), (21, -28), (-31, -13), (34, -12), (-37, 8), (-30, 32), (6, 38), (37, 26), (13, 40), (-15, 38))]
# They fade before the camera.
CROWNS = {"peach": {"centre": [0.2, 2.4, -0.6], "size": [5.8, 4.8, 5.2]}, "pine": {"centre": [0.2, 2.4, 0.4], "size": [6.2, 4.8, 4.4]}}
ROCKS = [(CHANCE.uniform(-40, 40), CHANCE.uniform(-36, 40), CHANCE.uniform(0.4, 1.5)) for _ in range(26)]


def waves(x, z):
    return (math.sin(x * 0.13 + 1) * math.cos(z * 0.11) + 0.5 * math.sin(x * 0.31 + z * 0.23)) * 0.22


def to_path(x, z):
    nearest = 100.0
    for (ax, az), (bx, bz) in zip(PATH, PATH[1:]):
        way = (bx - ax, bz - az)
        part = clamp(((x - ax) * way[0] + (z - az) * way[1]) / (way[0] ** 2 + way[1] ** 2))
        nearest = min(nearest, math.hypot(x - ax - way[0] * part, z - az - way[1] * part))
    return nearest


def to_pond(x, z):
    return math.hypot((x - POND[0]) * 0.8, z - POND[1])


def height(x, z):
    turn = math.atan2(z, x)
    shore = 54 + 3 * math.sin(3 * turn + 1) + 1.6 * math.sin(7 * turn)
    land = 1.3 + waves(x, z)
    land += 4.6 * bump(x - STONES[0], z - STONES[1], 13, 12) + 2.6 * bump(x + 32, z + 2, 10, 14)
    land -= 2.9 * smooth(to_pond(x, z), 9, 5)
    return land + (-1.6 - land) * smooth(math.hypot(x, z), shore - 7, shore + 4)


ROCKS = [(x, z, size) for x, z, size in ROCKS if height(x, z) > -0.3 and to_path(x, z) > 3]


def on_ground(x, z, up=0.0):
    return at(x, z, height(x, z) + up)


def ground_colour(point):
    x, z = -point[0], -point[1]
    grass = mix(GRASS, DRY, clamp(0.5 + 0.9 * math.sin(x * 0.21 + 2 * math.sin(z * 0.17)) * math.cos(z * 0.19)))
    slope = math.hypot(height(x + 0.5, z) - height(x - 0.5, z), height(x, z + 0.5) - height(x, z - 0.5))
    colour = mix(grass, ROCK, smooth(slope, 0.55, 0.9) * smooth(point[2], 1.2, 2))
    colour = mix(colour, SOIL, 0.85 * smooth(to_path(x, z) + 0.35 * math.sin(x * 1.7 + z), 1.9, 0.9))
    colour = mix(colour, SAND, max(smooth(point[2], 0.55, 0.25), smooth(to_pond(x, z), 8.6, 6.4)))
    # Under the crowns it is darker.
    shade = max(smooth(math.hypot(x - tx - 0.9, z - tz - 0.5), 2.1 * size, 0.6 * size) for _, tx, tz, size, _ in TREES)
    return tuple(c * (1 - 0.42 * shade) for c in colour)


def ground(s, step):
    count = int(2 * HALF / step) + 1
    places = [(-HALF + step * i, -HALF + step * j) for j in range(count) for i in range(count)]
    faces = []
    for j in range(count - 1):
        for i in range(count - 1):
            a = j * count + i
            if max(height(*places[k]) for k in (a, a + 1, a + count, a + count + 1)) > -1.5:
                faces.append((a, a + 1, a + count + 1, a + count))
    used = sorted({corner for face in faces for corner in face})
    new = {old: place for place, old in enumerate(used)}
    s.add([on_ground(*places[i]) for i in used], [tuple(new[i] for i in face) for face in faces], ground_colour, {})


def rock(s, x, z, size):
    turn, flat = CHANCE.uniform(0, 6), CHANCE.uniform(0.5, 0.8)
    start = len(s.vertices)
    s.ball(on_ground(x, z, size * 0.15), (size, size * 0.8, size * flat), mix(ROCK, (0.62, 0.6, 0.55), CHANCE.random()), {}, 6, 9)
    for i in range(start, len(s.vertices)):
        p = s.vertices[i]
        out = Vector(p) - on_ground(x, z, size * 0.15)
        s.vertices[i] = Vector(p) + out * 0.22 * math.sin(out.x * 5 / size + turn) * math.cos(out.y * 4 / size + out.z * 3 / size)


def standing_stones(s):
    for x, z in RING:
        turn = math.atan2(x - STONES[0], z - STONES[1])
        tall, lean = CHANCE.uniform(2, 3.1), CHANCE.uniform(-0.12, 0.12)
        foot = on_ground(x, z, -0.3)
        s.tube([foot, foot + Vector((lean * tall * 0.5, 0, tall * 0.55)), foot + Vector((lean * tall, 0, tall))], [0.52, 0.44, 0.24],
               mix(ROCK, (0.42, 0.5, 0.42), 0.4), {}, steps=5, segments=7, flat=0.55, side=(math.cos(turn), -math.sin(turn), 0))


def gate(s):
    middle = on_ground(*GATE)
    for side in (-1, 1):
        foot = middle + Vector((side * 2.4, 0, 0))
        s.tube([foot - Vector((0, 0, 0.4)), foot + Vector((0, 0, 4))], [0.2, 0.17], RED, {}, steps=1, segments=12)
        s.tube([foot - Vector((0, 0, 0.4)), foot + Vector((0, 0, 0.35))], [0.34, 0.3], ROCK, {}, steps=1, segments=12)
        s.ball(foot + Vector((side * 0.85, 0, 3.2)), (0.17, 0.17, 0.22), (1, 0.82, 0.5), {}, 7, 10)
        s.tube([foot + Vector((side * 0.85, 0, 3.4)), foot + Vector((side * 0.85, 0, 3.75))], [0.02, 0.02], WOOD, {}, steps=1, segments=5)
    for up, wide, thick, colour in ((3.1, 2.9, 0.11, RED), (3.85, 3.5, 0.16, RED), (4.08, 3.9, 0.13, WOOD)):
        ends = 0.28 if up > 3.5 else 0
        s.tube([middle + Vector((x * wide, 0, up + ends * x * x)) for x in (-1, -0.5, 0, 0.5, 1)], [thick, thick], colour, {}, steps=12,
               segments=8, side=(0, 1, 0))
    s.ball(middle + Vector((0, -0.14, 3.48)), (0.3, 0.05, 0.22), GOLD, {}, 6, 12)


def tuft_patch(s):
    """A patch of grass with a few flowers, for ground that is nearly even. The lower ends of blades stand fast."""
    for _ in range(95):
        far, turn = 2.6 * math.sqrt(CHANCE.random()), CHANCE.uniform(0, 2 * math.pi)
        foot = Vector((far * math.cos(turn), far * math.sin(turn), 0))
        lean, tall = CHANCE.uniform(0, 2 * math.pi), CHANCE.uniform(0.16, 0.42)
        side = Vector((math.cos(lean), math.sin(lean), 0)) * 0.035
        tip = foot + Vector((math.cos(lean * 3), math.sin(lean * 3), 0)) * tall * 0.35 + Vector((0, 0, tall))
        colour = mix(BLADE, (0.66, 0.74, 0.34), CHANCE.random())
        s.add([foot - side, foot + side, tip], [(0, 1, 2)], colour, {})
        if CHANCE.random() < 0.13:
            petal = CHANCE.choice([(0.97, 0.93, 0.85), (0.98, 0.8, 0.3), (0.85, 0.6, 0.85)])
            s.add([tip + Vector(p) for p in ((0.05, 0, 0.01), (0, 0.05, 0.01), (-0.05, 0, 0.01), (0, -0.05, 0.01))], [(0, 1, 2, 3)], petal, {})


CEILING = 13
# From the path behind the gate, the hill in the west, the middle, and beside the ring of stones: nobody can walk below them.
SLOPES = [((x, z), height(x, z), end) for x, z, end in ((4, -38, -23), (-32, -13, 1), (-2, 10, 25), (32, 24, 35))]


def navigation():
    """The ground that one can reach, what stands on it, and a plane for those who fly."""
    walk = Sculpture("ways")
    ground(walk, 2.5)
    dry = [face for face in walk.faces if min(walk.vertices[i][2] for i in face) > 0.12]
    vertices, faces, materials = list(walk.vertices), list(dry), ["Walkable"] * len(dry)

    def solid(x, z, wide, tall, deep=None):
        corners = [on_ground(x, z) + Vector((sx * wide, sy * (deep or wide), up)) for up in (-1, tall) for sx, sy in
                   ((-1, -1), (1, -1), (1, 1), (-1, 1))]
        first = len(vertices)
        vertices.extend(corners)
        for side in ((3, 2, 1, 0), (4, 5, 6, 7), (0, 1, 5, 4), (1, 2, 6, 5), (2, 3, 7, 6), (3, 0, 4, 7)):
            faces.append(tuple(first + i for i in side))
            materials.append("Not Walkable")

    for _, x, z, size, _ in TREES:
        solid(x, z, 0.22 * size, 4)
    for x, z, size in ROCKS:
        if size > 0.45:
            solid(x, z, size * 0.8, 2)
    for x, z in RING:
        solid(x, z, 0.45, 3)
    for side in (-1, 1):
        solid(GATE[0] + side * 2.4, GATE[1], 0.3, 4)
    first = len(vertices)
    corners, shapes = sky(HALF, CEILING, SLOPES)
    vertices += corners
    faces += [tuple(first + i for i in shape) for shape in shapes]
    materials += ["Fly"] * len(shapes)
    return plain("navigation", vertices, faces, materials)


def box(x, z, size):
    """What stands there fades before the camera."""
    return "engine.BoxCollider", {"centre": [round(x, 2), round(height(x, z) + size[1] / 2, 2), round(z, 2)], "size": size}


def scene():
    sample = "scenes/sample.bundle:"
    fog = {"isOn": True, "mode": "exponential", "density": 0.007, "colour": [0.8, 0.86, 0.92, 1]}
    parts = [
        part("Environment", [("engine.SceneEnvironment", {"environment": {"fog": fog, "ambient": [0.5, 0.52, 0.58, 1], "sky": ":noon"}})]),
        {**part("Sun", [("engine.Light", {"colour": [1, 0.95, 0.84, 1], "intensity": 1.05, "layers": SUNLIT})]), "rotation": [48, 30, 0]},
        part("Lake", [seen(sample + "lake", sample + "water"),
                      ("Ombrin.SimpleWaterReflection", {"layers": ["Terrain", "Object"], "textureSize": 320, "clipPlaneOffset": 0, "interval": 2})],
             (-3300, 0, -2310), size=11, layer="Water"),
        part("Meadow", [seen(":ground", sample + "rough"), ("engine.MeshCollider", {"mesh": ":meadow-collision"}),
                        ("engine.NavigationSurface", {"mesh": ":meadow-navigation"})], layer="Terrain"),
        part("Rocks", [seen(":rocks", sample + "rough")], layer="Building"),
        part("Ring of stones", [seen(":stones", sample + "rough"), *(box(x, z, (1.2, 3, 1.2)) for x, z in RING)], layer="Object"),
        part("Gate", [seen(":gate", sample + "rough"), box(*GATE, (7.8, 4.5, 0.7))], layer="Object"),
        part("Ceiling", [("engine.BoxCollider", {"size": [2 * HALF, 0.1, 2 * HALF], "trigger": True})], (0, CEILING, 0), layer="Fly"),
        part("Petals", [("Ombrin.Sample.Petals", {"mesh": sample + "petal", "material": sample + "foliage", "count": 120, "size": [60, 9, 60]})], (0, 8, 0)),
    ]
    # Nobody flies through the peaks.
    wall = "engine.BoxCollider", {"size": [2 * HALF, 140, 2]}
    parts += [part(f"Border {i + 1}", [wall], (x * HALF, 30, z * HALF), 90 * i, layer="AirWall") for i, (x, z) in enumerate(((0, 1), (1, 0), (0, -1), (-1, 0)))]
    parts += [part(f"Peaks {i + 1}", [seen(sample + "peaks", sample + "distant")], rotation=turn, layer="Terrain") for i, turn in enumerate((1, 121, 241))]
    parts += [part(f"{kind.capitalize()} tree", [seen(sample + kind, sample + "rough", sample + "foliage"), ("engine.BoxCollider", CROWNS[kind])],
                   (x, height(x, z) - 0.1, z), turn, size, "Object") for kind, x, z, size, turn in TREES]
    grass = []
    while len(grass) < 46:
        x, z = CHANCE.uniform(-42, 42), CHANCE.uniform(-42, 42)
        around = [height(x + 2 * a, z + 2 * b) for a, b in ((1, 0), (-1, 0), (0, 1), (0, -1), (0, 0))]
        if max(around) - min(around) < 0.3 and min(around) > 0.7 and to_path(x, z) > 3:
            grass.append(part("Grass", [seen(":tuft", ":blades", receivesShadows=False)], (x, min(around) - 0.02, z), CHANCE.randrange(360)))
    wind = part("Wind and water", [("engine.AudioSource", {"clip": sample + "morning", "loops": True})])
    light = part("Light in the gate", [], (GATE[0], height(*GATE) + 1.7, GATE[1]))
    # Each sways from its own root, so none is joined with others.
    more = {"name": "More grass", "children": [{**tuft, "tag": "Dynamic_Obj"} for tuft in grass[1::2]]}
    parts.append(level([wind, light, more], high="NodeLevelInfo/More grass", fx=[{"object": "NodeLevelInfo/Light in the gate", "fx": "portal"}]))
    write_parts("meadow", "meadow.scene", "A meadow in the lake, with room to ride, to fly and to fight. Made by models/meadow.py.", parts + grass[::2])


if __name__ == "__main__":
    begin()
    land = Sculpture("ground")
    ground(land, STEP)
    write("meadow", "ground", land.make(shade=0))
    write("meadow", "meadow-collision", plain("collision", land.vertices, land.faces, ["ground"] * len(land.faces)))
    parts = {name: Sculpture(name) for name in ("stones", "gate", "rocks")}
    standing_stones(parts["stones"])
    gate(parts["gate"])
    for x, z, size in ROCKS:
        rock(parts["rocks"], x, z, size)
    for name, made in parts.items():
        write("meadow", name, made.make(shade=0.5, reach=0.8))
    tuft = Sculpture("tuft")
    tuft_patch(tuft)
    patch = tuft.make(shade=0)
    uv = patch.data.uv_layers.new(name="height")
    for loop in patch.data.loops:
        uv.data[loop.index].uv = (0.5, min(1, patch.data.vertices[loop.vertex_index].co.z / 0.3))
    # Blades take their light from above, like the ground.
    patch.data.use_auto_smooth = True
    patch.data.normals_split_custom_set([(0, 0, 1)] * len(patch.data.loops))
    write("meadow", "tuft", patch, texcoords=True)
    write("meadow", "meadow-navigation", navigation())
    scene()
