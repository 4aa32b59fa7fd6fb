"""What the landscapes here have in common, for Blender 3.4. Places are (x, z) as the game has them, and heights are above the
lake."""
import json
import os

import bpy
import numpy
from mathutils import Vector

# Blender's importer still asks for it.
numpy.bool = bool

SCENES = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "packages", "scenes")

# What the sun of a scene shines on: not on the figures of panels.
SUNLIT = ["Default", "Water", "NPC", "OperationNpc", "Teleport", "OutLine", "Terrain", "Building", "SmallObject", "Object", "PointToObject", "Fly",
          "Skybox", "Dialog", "Cinema", "Monster", "SPC", "User"]


def at(x, z, up):
    """The game's places in Blender's."""
    return Vector((-x, -z, up))


def write(scene, name, thing, texcoords=False):
    folder = os.path.join(SCENES, scene + ".bundle")
    bpy.ops.object.select_all(action="DESELECT")
    thing.select_set(True)
    os.makedirs(folder, exist_ok=True)
    bpy.ops.export_scene.gltf(filepath=os.path.join(folder, name + ".glb"), use_selection=True, export_format="GLB",
                              export_materials="EXPORT", export_texcoords=texcoords, export_animations=False)


def read(scene, name):
    """Corners and faces of a model that is there already."""
    bpy.ops.import_scene.gltf(filepath=os.path.join(SCENES, scene + ".bundle", name + ".glb"))
    found = [thing for thing in bpy.context.selected_objects if thing.type == "MESH"][0]
    corners = [found.matrix_world @ v.co for v in found.data.vertices]
    faces = [tuple(p.vertices) for p in found.data.polygons]
    for thing in bpy.context.selected_objects:
        bpy.data.objects.remove(thing)
    return corners, faces


def plain(name, vertices, faces, materials):
    """`materials` are names, and which face has which."""
    mesh = bpy.data.meshes.new(name)
    mesh.from_pydata(vertices, [], faces)
    # Else each face is written with corners of its own.
    mesh.polygons.foreach_set("use_smooth", [True] * len(mesh.polygons))
    order = list(dict.fromkeys(materials))
    for material in order:
        mesh.materials.append(bpy.data.materials.get(material) or bpy.data.materials.new(material))
    for polygon, material in zip(mesh.polygons, materials):
        polygon.material_index = order.index(material)
    made = bpy.data.objects.new(name, mesh)
    bpy.context.collection.objects.link(made)
    return made


def lay_texture(thing, size=1.0):
    """Has a picture of this size repeat on all sides, each seen from where it looks to."""
    layer = thing.data.uv_layers.new(name="picture")
    for polygon in thing.data.polygons:
        ahead = max(range(3), key=lambda axis: abs(polygon.normal[axis]))
        wide, high = ((1, 2), (0, 2), (0, 1))[ahead]
        for loop in polygon.loop_indices:
            corner = thing.data.vertices[thing.data.loops[loop].vertex_index].co
            layer.data[loop].uv = (corner[wide] / size, corner[high] / size)


def sky(reach, up, slopes, is_free=lambda x, z: True):
    """Corners and faces of a plane for those who fly, and of slopes that lead to it from the ground: there one needs room
    overhead. A slope has the place (x, z) and the height where it begins, and goes north as far as this z."""
    corners, faces, size = [], [], 3

    def add(*shape):
        faces.append(tuple(range(len(corners), len(corners) + 4)))
        corners.extend(shape)

    def is_over_slope(x, z):
        return any(abs(x - sx) < size and 0 < end - z < size for (sx, _), _, end in slopes)

    for x in range(-reach, reach, size):
        for z in range(-reach, reach, size):
            if not is_over_slope(x + size / 2, z + size / 2) and is_free(x + size / 2, z + size / 2):
                add(at(x, z, up), at(x + size, z, up), at(x + size, z + size, up), at(x, z + size, up))
    for (x, z), foot, end in slopes:
        add(at(x - 2, z, foot), at(x + 2, z, foot), at(x + 2, end, up), at(x - 2, end, up))
    return corners, faces


def part(name, components, position=(0, 0, 0), rotation=None, size=None, layer=None):
    made = {"name": name}
    if layer:
        made["layer"] = layer
    made["position"] = [round(p, 2) for p in position]
    if rotation:
        made["rotation"] = [0, rotation, 0]
    if size:
        made["scale"] = [round(size, 2)] * 3
    if components:
        made["components"] = [{"type": kind, "fields": fields} if fields else {"type": kind} for kind, fields in components]
    return made


def seen(mesh, *materials, **fields):
    return "engine.MeshRenderer", {"mesh": mesh, "materials": list(materials), **fields}


def level(children, **fields):
    """What the client treats as one when it enters the scene: sounds, effects of the scenery, and what weak devices lack."""
    return {**part("NodeLevelInfo", [("Ombrin.NodeLevelInfo", fields)]), "children": children}


def rows_of(parts, margin):
    rows = []
    for one in parts:
        row, children = json.dumps({key: value for key, value in one.items() if key != "children"}), one.get("children")
        if children:
            row = f"{row[:-1]}, \"children\": [\n{rows_of(children, margin + '    ')}\n{margin}]}}"
        rows.append(margin + row)
    return ",\n".join(rows)


def write_parts(scene, file, about, parts, begin=""):
    """`begin` are further members of the description."""
    with open(os.path.join(SCENES, scene + ".bundle", file), "w", encoding="utf-8") as out:
        out.write(f"// {about}\n{{\n{begin}    \"children\": [\n{rows_of(parts, ' ' * 8)}\n    ]\n}}\n")
