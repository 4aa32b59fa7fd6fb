"""Makes what the lake garden has besides the sample's terrace and island: a bridge for the ferry to pass under, gates to other
scenes, a rock that only flyers reach, and the ways between them. For Blender 3.4: blender -b --python garden.py"""
import math
import os
import random
import sys

import bpy
from mathutils import Vector
from mathutils.bvhtree import BVHTree

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from figure import begin  # noqa: E402
from scenery import at, lay_texture, plain, read, sky, write  # noqa: E402
from sculpture import Sculpture, clamp, mix, smooth  # noqa: E402

CHANCE = random.Random(3)
STONE, DARK, GRASS, ROCK, MOSS = (0.74, 0.72, 0.66), (0.56, 0.55, 0.52), (0.36, 0.55, 0.24), (0.52, 0.51, 0.5), (0.4, 0.47, 0.33)

# How far one gets on the terrace: a deer looks over the railing, which stands 4.1 from the middle. In the south it is open
# above the steps, as far as this z.
ROOM, STEPS = 3.9, -4.9
# From the terrace to the island. The ferry passes under its middle.
BEGIN, END, TOP, FLOOR, WIDE = 4.1, 12.3, 2.35, 0.56, 1.3
ISLAND = (0, 19)
# Place, and where one looks who comes out, in degrees.
GATES = [((13.6, 19.4), 255), ((-11.6, 16.4), 95)]
PERCH, PERCH_HEIGHT = (-32, 45), 9.0
# The plane for flyers meets the top of the rock, and a slope leads up to it from the island's shore.
CEILING, REACH = PERCH_HEIGHT + 0.05, 75
SLOPE = (-3, 22), 0.4, 33
# Below, above and how wide.
PAVILION_FLOORS = [(0, 0.8, 4.1), (0.8, 1.12, 3.55)]
OPEN_SIDE = 3


class Ground:
    """The island, to stand things on."""

    def __init__(self):
        corners, self.faces = read("sample", "island")
        self.corners = [corner + at(*ISLAND, 0) for corner in corners]
        self.tree = BVHTree.FromPolygons(self.corners, self.faces)

    def height(self, x, z):
        hit = self.tree.ray_cast(at(x, z, 20), Vector((0, 0, -1)))[0]
        return hit[2] if hit else 0.0


def deck(z):
    part = (z - BEGIN) / (END - BEGIN)
    return FLOOR + (TOP - FLOOR) * (0.5 - 0.5 * math.cos(2 * math.pi * clamp(part)))


def deck_surface(wide, over=0.0):
    """Beyond its ends it widens: who comes from the side slides onto the bridge."""
    places = [BEGIN - over + (END - BEGIN + 2 * over) * i / 24 for i in range(25)]
    sides = [wide + 0.9 * max(0, BEGIN - z, z - END) for z in places]
    return ([at(x, z, deck(z)) for z, side in zip(places, sides) for x in (-side, side)],
            [(2 * i, 2 * i + 1, 2 * i + 3, 2 * i + 2) for i in range(24)])


def arch(z):
    """The underside, down to below the water."""
    middle, half, high = (BEGIN + END) / 2, 2.9, 2.15
    part = (z - middle) / half
    return high * math.sqrt(1 - part * part) - 0.25 if abs(part) < 1 else -0.9


def bridge(s):
    count = 48
    places = [BEGIN + (END - BEGIN) * i / count for i in range(count + 1)]
    for side in (-1, 1):
        out = side * WIDE
        outside = [[at(out, z, max(arch(z), -0.9)), at(out, z, deck(z))] for z in places]
        s.rings(outside[::side], STONE, {}, closed=False)
        # A rim along the arch.
        rim = [(out * 1.03, z) for z in places if arch(z) > -0.8]
        s.tube([at(x, z, arch(z) + 0.05) for x, z in rim], [0.09, 0.09], DARK, {}, steps=40, segments=6)
        # The wall, its coping and its posts.
        inner = out - side * 0.2
        for x, turn in ((out, side), (inner, -side)):
            s.rings([[at(x, z, deck(z)), at(x, z, deck(z) + 0.5)] for z in places][::turn], mix(STONE, DARK, 0.35), {}, closed=False)
        s.tube([at(out - side * 0.1, z, deck(z) + 0.54) for z in places], [0.15, 0.15], STONE, {}, steps=48, segments=8, flat=0.55, side=(1, 0, 0))
        for i in range(0, count + 1, 8):
            foot = at(out - side * 0.1, places[i], deck(places[i]))
            s.box(foot + Vector((0, 0, 0.36)), (0.3, 0.3, 0.86), STONE, {})
            s.ball(foot + Vector((0, 0, 0.9)), (0.16, 0.16, 0.17), STONE, {}, 6, 10)
    s.rings([[at(WIDE, z, arch(z)), at(-WIDE, z, arch(z))] for z in places], mix(DARK, (0.2, 0.25, 0.3), 0.3), {}, closed=False)
    # Low steps, each with a side of its own.
    steps = 28
    for i in range(steps):
        low, high = BEGIN + (END - BEGIN) * i / steps, BEGIN + (END - BEGIN) * (i + 1) / steps
        up = max(deck(low), deck(high))
        tone = mix(STONE, (0.82, 0.8, 0.74), CHANCE.random() * 0.6)
        s.box(at(0, (low + high) / 2, up - 0.2), (2 * WIDE - 0.38, high - low + 0.01, 0.42), tone, {})


def moon_gate(s, ground, place, turn):
    """A ring of stone that one can walk through."""
    x, z = place
    foot = at(x, z, ground.height(x, z) - 0.15)
    across = Vector((-math.cos(math.radians(turn)), math.sin(math.radians(turn)), 0))
    middle = foot + Vector((0, 0, 1.95))

    def around(size, degrees):
        angle = math.radians(degrees)
        return middle + across * size * math.sin(angle) - Vector((0, 0, size * math.cos(angle)))

    s.tube([around(1.85, degrees) for degrees in range(0, 361, 15)], [0.27, 0.27], STONE, {}, steps=48, segments=10, side=across.cross(Vector((0, 0, 1))),
           caps=(False, False))
    for size in (1.6, 2.11):
        s.tube([around(size, degrees) for degrees in range(0, 361, 15)], [0.06, 0.06], DARK, {}, steps=48, segments=6,
               side=across.cross(Vector((0, 0, 1))), caps=(False, False))
    for side in (-1, 1):
        base = foot + across * side * 1.75
        s.tube([base - Vector((0, 0, 0.5)), base + Vector((0, 0, 0.95))], [0.52, 0.4], mix(STONE, MOSS, 0.35), {}, steps=2, segments=6, caps=(True, True))
    s.tube([foot - Vector((0, 0, 0.3)), foot + Vector((0, 0, 0.19))], [1.9, 1.75], mix(STONE, DARK, 0.4), {}, steps=1, segments=14, flat=0.6, side=across)


def stepping_stones(s, ground):
    """From the bridge round the pavilion to both gates."""
    ways = [[(0, 12.6), (4.4, 13.2), (7.4, 16.4), (10, 18.6), GATES[0][0]], [(0, 12.6), (-4.6, 13), (-8, 15), GATES[1][0]]]
    for way in ways:
        for (ax, az), (bx, bz) in zip(way, way[1:]):
            count = int(math.hypot(bx - ax, bz - az) / 0.85)
            for i in range(count):
                x, z = ax + (bx - ax) * i / count + CHANCE.uniform(-0.12, 0.12), az + (bz - az) * i / count + CHANCE.uniform(-0.12, 0.12)
                size = CHANCE.uniform(0.3, 0.42)
                foot = at(x, z, ground.height(x, z))
                s.tube([foot - Vector((0, 0, 0.15)), foot + Vector((0, 0, 0.045))], [size, size * 0.92], mix(STONE, DARK, CHANCE.random() * 0.5), {},
                       steps=1, segments=7, side=(math.cos(i), math.sin(i), 0))


def perch(s):
    """A rock in the lake, steep on all sides and green on top."""
    rings, segments = [], 40
    for up, size in ((-1.5, 9.6), (0, 9), (1.5, 8.1), (3.5, 7.4), (5.5, 7.3), (7.2, 7.0), (8.4, 6.6), (PERCH_HEIGHT, 5.9), (PERCH_HEIGHT + 0.12, 4), (PERCH_HEIGHT + 0.18, 2)):
        ring = []
        for i in range(segments):
            turn = 2 * math.pi * i / segments
            steep = smooth(PERCH_HEIGHT - up, 0.1, 1.5)
            wild = 1 + steep * (0.1 * math.sin(5 * turn + up * 0.35) + 0.06 * math.sin(11 * turn + 2) + 0.035 * math.sin(17 * turn - up))
            ring.append(at(*PERCH, up) + Vector((math.cos(turn), math.sin(turn), 0)) * size * wild)
        rings.append(ring)

    def colour(point):
        streaks = 0.5 + 0.5 * math.sin(point[0] * 2.1 + point[1] * 1.7 + 0.4 * point[2])
        return mix(mix(ROCK, (0.4, 0.41, 0.44), streaks), GRASS, smooth(point[2], PERCH_HEIGHT - 1.2, PERCH_HEIGHT - 0.2))

    s.rings(rings, colour, {}, caps=(False, True))


def pavilion_corner(i, size=2.75):
    turn = math.pi / 6 + math.pi / 3 * i
    return size * math.cos(turn), 17 + size * math.sin(turn)


def prism(x, z, size, low, high):
    """With six sides, which lie like those of the pavilion."""
    turns = [math.pi / 6 + math.pi / 3 * i for i in range(6)]
    rings = [at(x + size * math.cos(turn), z + size * math.sin(turn), up) for up in (low, high) for turn in turns]
    return rings, [(5, 4, 3, 2, 1, 0), (6, 7, 8, 9, 10, 11)] + [(i, (i + 1) % 6, 6 + (i + 1) % 6, 6 + i) for i in range(6)]


def floating_lanterns(cups, flames):
    """For an evening on the lake: paper cups, each with a flame."""
    count = 0
    while count < 70:
        x, z = CHANCE.uniform(-34, 34), CHANCE.uniform(-16, 44)
        if math.hypot(x, z) < 6 or math.hypot((x + 2) / 19, (z - 19) / 9.5) < 1 or abs(z - 8.2) < 1.6 or math.hypot(x - PERCH[0], z - PERCH[1]) < 11:
            continue
        count += 1
        foot, tone = at(x, z, 0), CHANCE.choice([(0.96, 0.72, 0.5), (0.95, 0.6, 0.6), (0.98, 0.86, 0.6)])
        cups.tube([foot, foot + Vector((0, 0, 0.04))], [0.24, 0.26], (0.3, 0.2, 0.14), {}, steps=1, segments=8)
        flames.tube([foot + Vector((0, 0, 0.04)), foot + Vector((0, 0, 0.2)), foot + Vector((0, 0, 0.34))], [0.15, 0.19, 0.15], tone, {}, steps=2, segments=8)


def terrace():
    """Where one can walk on it: its floor, and what stands in its middle."""
    corners, faces = read("sample", "terrace-collision")
    faces = [face for face in faces if min(corners[i].z for i in face) > 0.5]
    for corner in corners:
        corner.xy *= min(1, ROOM / max(corner.xy.length, 0.1))
    faces.append(tuple(range(len(corners), len(corners) + 4)))
    corners += [at(x, z, FLOOR) for x, z in ((-1.1, STEPS), (1.1, STEPS), (1.1, -3), (-1.1, -3))]
    return corners, faces


def navigation(ground, rock):
    """What one can walk on, what stands in the way, and the plane for those who fly."""
    corners, faces, materials = [], [], []

    def add(more, shapes, material):
        first = len(corners)
        corners.extend(more)
        faces.extend(tuple(first + i for i in face) for face in shapes)
        materials.extend([material] * len(shapes))

    def ring(x, z, size, low, high, material):
        add(*prism(x, z, size, low, high), material)

    def solid(x, z, size, low, high):
        ring(x, z, size, low, high, "Not Walkable")

    add(*terrace(), "Walkable")
    dry = [face for face in ground.faces if min(ground.corners[i][2] for i in face) > 0.08]
    add(ground.corners, dry, "Walkable")
    add(*deck_surface(WIDE - 0.4, 0.8), "Walkable")
    for low, high, size in PAVILION_FLOORS:
        ring(0, 17, size, low, high, "Walkable")
    # All sides of the pavilion but one have a railing, between columns.
    for side in range(6):
        ax, az = pavilion_corner(side)
        bx, bz = pavilion_corner(side + 1)
        solid(ax, az, 0.2, 0, 4)
        if side != OPEN_SIDE:
            for i in range(1, 8):
                solid(ax + (bx - ax) * i / 8, az + (bz - az) * i / 8, 0.25, 0, 2.2)
    for x, z, size in ((-6.5, 15, 0.25), (6, 21, 0.3), (-10, 21, 0.35), (-2.3, -3.2, 0.3), (2.3, -3.2, 0.3)):
        solid(x, z, size, -1, 4)
    for (x, z), turn in GATES:
        for side in (-1, 1):
            solid(x + side * 1.85 * math.cos(math.radians(turn)), z - side * 1.85 * math.sin(math.radians(turn)), 0.5, -1, 4)
    add(rock.vertices, [face for face in rock.faces if min(rock.vertices[i][2] for i in face) > PERCH_HEIGHT - 0.05], "Walkable")
    # It leaves out the top of the rock.
    add(*sky(REACH, CEILING, [SLOPE], lambda x, z: math.hypot(x - PERCH[0], z - PERCH[1]) > 4.6), "Fly")
    return plain("navigation", corners, faces, materials)


def collision(ground, rock):
    """The ground under somebody's feet, but for the terrace."""
    corners, faces = list(ground.corners), list(ground.faces)
    for more, shapes in (deck_surface(WIDE), (rock.vertices, rock.faces),
                         *(prism(0, 17, size, low, high) for low, high, size in PAVILION_FLOORS)):
        faces += [tuple(len(corners) + i for i in face) for face in shapes]
        corners += more
    return plain("ground", corners, faces, ["ground"] * len(faces))


def joined(first, second):
    """One model of two materials."""
    made = [s.make(shade=0) for s in (first, second)]
    made[1].data.materials[0] = bpy.data.materials.new("glow")
    bpy.ops.object.select_all(action="DESELECT")
    for thing in made:
        thing.select_set(True)
    bpy.context.view_layer.objects.active = made[0]
    bpy.ops.object.join()
    return made[0]


def carved(s):
    made = s.make(shade=0.45, reach=0.5)
    lay_texture(made)
    return made


if __name__ == "__main__":
    begin()
    ground = Ground()
    stones = Sculpture("stones")
    bridge(stones)
    for place, turn in GATES:
        moon_gate(stones, ground, place, turn)
    stepping_stones(stones, ground)
    write("garden", "stonework", carved(stones), texcoords=True)
    rock = Sculpture("perch")
    perch(rock)
    made = rock.make(shade=0.3, reach=2)
    lay_texture(made, 3)
    write("garden", "perch", made, texcoords=True)
    cups, flames = Sculpture("cups"), Sculpture("flames")
    floating_lanterns(cups, flames)
    write("court", "floats", joined(cups, flames))
    corners, faces = terrace()
    write("sample", "terrace-navigation", plain("terrace", corners, faces, ["Walkable"] * len(faces)))
    write("garden", "garden-collision", collision(ground, rock))
    write("garden", "garden-navigation", navigation(ground, rock))
