"""Shapes for figures, for Blender 3.4: round bodies from a few measures, strips that lie on them, tubes along ways.

A figure is one `Sculpture`. Each shape joins it with a colour and with the bones that carry it, both given for each of its
corners; the shade in its folds joins the colours at the end. Figures look along -y."""
import math

import bpy
from mathutils import Vector
from mathutils.bvhtree import BVHTree


def clamp(value, least=0.0, most=1.0):
    return max(least, min(most, value))


def smooth(value, begin, end):
    """From 0 at `begin` to 1 at `end`, without corners."""
    part = clamp((value - begin) / (end - begin))
    return part * part * (3 - 2 * part)


def mix(a, b, part):
    return tuple(x + (y - x) * part for x, y in zip(a, b))


def bump(x, z, wide, high):
    return math.exp(-((x / wide) ** 2) - (z / high) ** 2)


def curve(points, part):
    """A place on a soft way through the points; they may be tuples of any length."""
    at = clamp(part) * (len(points) - 1)
    i = min(int(at), len(points) - 2)
    t = at - i
    a, b, c, d = (points[clamp(i + k, 0, len(points) - 1)] for k in (-1, 0, 1, 2))
    return tuple(0.5 * (2 * q + (r - p) * t + (2 * p - 5 * q + 4 * r - s) * t * t + (3 * q - p - 3 * r + s) * t ** 3)
                 for p, q, r, s in zip(a, b, c, d))


class Round:
    """An upright body, told by some of its heights: (height, half width, half depth, middle's y)."""

    def __init__(self, *measures, dent=lambda point: (0, 0, 0)):
        self.measures = sorted(measures)
        self.dent = dent

    def at(self, height):
        rows = self.measures
        height = clamp(height, rows[0][0], rows[-1][0])
        i = max(i for i, row in enumerate(rows[:-1]) if row[0] <= height)
        part = (i + (height - rows[i][0]) / (rows[i + 1][0] - rows[i][0])) / (len(rows) - 1)
        return curve(rows, part)[1:]

    def point(self, angle, height, out=0.0):
        """In front at the angle 0, on the left side at a quarter turn; `out` lies above the surface."""
        wide, deep, middle = self.at(height)
        place = Vector((max(wide, 0) * math.sin(angle), middle - max(deep, 0) * math.cos(angle), height))
        place += Vector(self.dent(place))
        return place + Vector((math.sin(angle), -math.cos(angle), 0)) * out

    def front(self, x, height, out=0.0):
        """The place in front that lies at this x."""
        wide = max(self.at(height)[0], 0.001)
        return self.point(math.asin(clamp(x / wide, -0.98, 0.98)), height, out)


class Sculpture:
    def __init__(self, name):
        self.name = name
        self.vertices, self.faces, self.colours, self.bones = [], [], [], []
        # What joins from now on has half of its rings, of half as many corners.
        self.is_simple = False

    def add(self, vertices, faces, colour, bones):
        """`colour` and `bones` are fixed, or functions of the corner. Bones are {name: weight}."""
        start = len(self.vertices)
        for vertex in vertices:
            vertex = Vector(vertex)
            self.vertices.append(vertex)
            self.colours.append(colour(vertex) if callable(colour) else colour)
            self.bones.append(bones(vertex) if callable(bones) else bones)
        self.faces += [tuple(i + start for i in face) for face in faces]

    def rings(self, rings, colour, bones, closed=True, caps=(False, False)):
        """Joins rings of as many points each. They run to the left when one looks along them from the first."""
        if self.is_simple and len(rings) > 5:
            rings = [*rings[:-1:2], rings[-1]]
        if self.is_simple and closed and len(rings[0]) > 7:
            rings = [ring[::2] for ring in rings]
        count = len(rings[0])
        vertices = [point for ring in rings for point in ring]
        faces = []
        for r in range(len(rings) - 1):
            for i in range(count if closed else count - 1):
                a, b = r * count + i, r * count + (i + 1) % count
                faces.append((a, b, b + count, a + count))
        for ring, wanted, turn in ((0, caps[0], -1), (len(rings) - 1, caps[1], 1)):
            if wanted:
                middle = sum((Vector(p) for p in rings[ring]), Vector()) / count
                vertices.append(middle)
                faces += [(ring * count + i, ring * count + (i + 1) % count, len(vertices) - 1)[::turn]
                          for i in range(count)]
        self.add(vertices, faces, colour, bones)

    def body(self, shape, heights, colour, bones, segments=24, out=0.0, caps=(False, False)):
        """The part of a `Round` between the first and the last of these heights, from below."""
        turns = [2 * math.pi * i / segments for i in range(segments)]
        self.rings([[shape.point(a, h, out(a, h) if callable(out) else out) for a in turns] for h in heights], colour, bones,
                   caps=caps)

    def tube(self, way, sizes, colour, bones, steps=8, segments=10, flat=1.0, side=(1, 0, 0), caps=(True, True)):
        """Along a soft way; `sizes` are its thickness on the way, `flat` is how much thinner it is across `side`."""
        rings = []
        for step in range(steps + 1):
            part = step / steps
            centre = Vector(curve(way, part))
            ahead = (Vector(curve(way, min(1, part + 0.02))) - Vector(curve(way, max(0, part - 0.02)))).normalized()
            across = (Vector(side) - ahead * ahead.dot(Vector(side))).normalized()
            other = ahead.cross(across)
            size = max(curve([(s,) for s in sizes], part)[0], 0.0005)
            rings.append([centre + across * size * math.cos(2 * math.pi * i / segments)
                          + other * size * flat * math.sin(2 * math.pi * i / segments) for i in range(segments)])
        self.rings(rings, colour, bones, caps=caps)

    def patch(self, outline, colour, bones):
        """A flat or curved spot within its outline, which runs to the left."""
        middle = sum((Vector(p) for p in outline), Vector()) / len(outline)
        count = len(outline)
        self.add([*outline, middle], [(i, (i + 1) % count, count) for i in range(count)], colour, bones)

    def strip(self, edge, other, colour, bones):
        """A band between two lines of as many points."""
        self.rings([edge, other], colour, bones, closed=False)

    def ball(self, centre, size, colour, bones, rings=8, segments=12):
        centre = Vector(centre)
        around = [2 * math.pi * i / segments for i in range(segments)]
        self.rings([[centre + Vector((size[0] * math.sin(a) * math.sin(up), -size[1] * math.cos(a) * math.sin(up),
                                      -size[2] * math.cos(up))) for a in around]
                    for up in (math.pi * max(r, 0.02) / rings for r in [*range(rings), rings - 0.02])], colour, bones,
                   caps=(True, True))

    def box(self, centre, size, colour, bones, turn=None):
        corners = [Vector((x, y, z)) * 0.5 for x in (-1, 1) for y in (-1, 1) for z in (-1, 1)]
        corners = [Vector((c.x * size[0], c.y * size[1], c.z * size[2])) for c in corners]
        if turn:
            corners = [turn @ c for c in corners]
        # Each side has corners of its own, so that its edges stay sharp.
        for side in ((0, 1, 3, 2), (4, 6, 7, 5), (0, 4, 5, 1), (2, 3, 7, 6), (0, 2, 6, 4), (1, 5, 7, 3)):
            self.add([Vector(centre) + corners[i] for i in side], [(0, 1, 2, 3)], colour, bones)

    def make(self, armature=None, shade=0.55, reach=0.25):
        """The finished object. `shade` is how dark it gets where things meet within this `reach`."""
        mesh = bpy.data.meshes.new(self.name)
        mesh.from_pydata(self.vertices, [], self.faces)
        mesh.polygons.foreach_set("use_smooth", [True] * len(mesh.polygons))
        layer = mesh.color_attributes.new("colour", "FLOAT_COLOR", "POINT")
        made = bpy.data.objects.new(self.name, mesh)
        bpy.context.collection.objects.link(made)
        light = self._light(mesh, reach)
        for colour, part, target in zip(self.colours, light, layer.data):
            target.color = (*(c * (1 - shade + shade * part) for c in colour), 1)
        look = bpy.data.materials.get("figure") or bpy.data.materials.new("figure")
        mesh.materials.append(look)
        if armature:
            self._hang(made, armature)
        return made

    @staticmethod
    def _light(mesh, reach):
        """How much of the sky each corner sees past what is nearer than `reach`."""
        tree = BVHTree.FromPolygons([v.co for v in mesh.vertices], [p.vertices for p in mesh.polygons])
        # Evenly over a ball: a golden turn for each step from its top.
        rays = []
        for i in range(48):
            z, turn = 1 - 2 * (i + 0.5) / 48, i * 2.39996
            rays.append(Vector((math.sqrt(1 - z * z) * math.cos(turn), math.sqrt(1 - z * z) * math.sin(turn), z)))
        light = []
        for vertex in mesh.vertices:
            start, seen, total = vertex.co + vertex.normal * 0.004, 0.0, 0.0
            for ray in rays:
                share = ray.dot(vertex.normal)
                if share > 0.1:
                    total += share
                    distance = tree.ray_cast(start, ray, reach)[3]
                    seen += share * (1 if distance is None else distance / reach)
            light.append(min(1.0, 1.15 * seen / total) if total else 1.0)
        return light

    def _hang(self, made, armature):
        made.parent = armature
        made.modifiers.new("Armature", "ARMATURE").object = armature
        groups = {}
        for index, bones in enumerate(self.bones):
            best = sorted(bones.items(), key=lambda bone: -bone[1])[:4]
            total = sum(weight for _, weight in best)
            for name, weight in best:
                if weight / total > 0.02:
                    if name not in groups:
                        groups[name] = made.vertex_groups.new(name=name)
                    groups[name].add([index], weight / total, "REPLACE")


def along(bones, chain, softness=0.05):
    """What carries a corner of something that lies along these bones: the one beside it, and near a joint also the next.
    `bones` is {name: (head, tail)}."""
    def carried(point):
        shares = {}
        nearest = min(range(len(chain)), key=lambda i: _distance(point, *bones[chain[i]]))
        shares[chain[nearest]] = 1.0
        for other in (nearest - 1, nearest + 1):
            if not 0 <= other < len(chain):
                continue
            joint = bones[chain[max(nearest, other)]][0]
            head, tail = bones[chain[nearest]]
            away = abs((Vector(point) - joint).dot((tail - head).normalized()))
            if away < softness:
                shares[chain[other]] = (1 - away / softness) / (1 + away / softness)
        return shares
    return carried


def _distance(point, head, tail):
    way = tail - head
    part = clamp((Vector(point) - head).dot(way) / way.length_squared)
    return (Vector(point) - head - way * part).length
