"""What the figures here have in common, for Blender 3.4. Bones are lists of name, parent, head, tail, and how thick the
body is at the tail. Figures look along -y; what is called "L" is mirrored to "R"."""
import math
import os

import bpy
from mathutils import Euler, Vector

PACKAGES = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "packages", "prefab", "character")
FRAMES = 24


def begin():
    bpy.ops.wm.read_factory_settings(use_empty=True)
    bpy.context.scene.render.fps = FRAMES


def with_right_side(bones):
    def mirrored(name):
        return name and name.replace(" L ", " R ")

    for name, parent, head, tail, radius in bones:
        yield name, parent, Vector(head), Vector(tail), radius
        if " L " in name:
            yield (mirrored(name), mirrored(parent), Vector((-head[0], *head[1:])), Vector((-tail[0], *tail[1:])), radius)


def make_armature(name, bones):
    armature = bpy.data.objects.new(name, bpy.data.armatures.new(name))
    bpy.context.collection.objects.link(armature)
    bpy.context.view_layer.objects.active = armature
    bpy.ops.object.mode_set(mode="EDIT")
    for bone_name, parent, head, tail, _ in bones:
        bone = armature.data.edit_bones.new(bone_name)
        bone.head, bone.tail = head, tail
        bone.parent = armature.data.edit_bones[parent] if parent else None
    bpy.ops.object.mode_set(mode="OBJECT")
    return armature


def material(name, colour):
    made = bpy.data.materials.get(name) or bpy.data.materials.new(name)
    made.use_nodes = True
    made.node_tree.nodes["Principled BSDF"].inputs["Base Color"].default_value = (*colour, 1)
    return made


def make_object(name, vertices, faces, armature, materials, material_of, smooth=True):
    mesh = bpy.data.meshes.new(name)
    mesh.from_pydata(vertices, [], faces)
    mesh.update()
    for one in materials:
        mesh.materials.append(one)
    for polygon in mesh.polygons:
        polygon.use_smooth = smooth
        polygon.material_index = material_of(polygon.center)
    made = bpy.data.objects.new(name, mesh)
    bpy.context.collection.objects.link(made)
    made.parent = armature
    made.modifiers.new("Armature", "ARMATURE").object = armature
    return made


def around_sticks(vertices, edges, radii, is_smooth=True):
    """A body of such thickness around sticks."""
    mesh = bpy.data.meshes.new("sticks")
    mesh.from_pydata(vertices, edges, [])
    sticks = bpy.data.objects.new("sticks", mesh)
    bpy.context.collection.objects.link(sticks)
    bpy.context.view_layer.objects.active = sticks
    skin = sticks.modifiers.new("Skin", "SKIN")
    skin.use_smooth_shade = True
    for vertex, radius in zip(mesh.skin_vertices[0].data, radii):
        vertex.radius = radius if isinstance(radius, tuple) else (radius, radius)
    mesh.skin_vertices[0].data[0].use_root = True
    if is_smooth:
        sticks.modifiers.new("Smooth", "SUBSURF").levels = 1
    body = sticks.evaluated_get(bpy.context.evaluated_depsgraph_get()).to_mesh()
    shape = [tuple(v.co) for v in body.vertices], [tuple(p.vertices) for p in body.polygons]
    bpy.data.objects.remove(sticks)
    return shape


def ball(centre, size, rings=10, segments=14):
    vertices = [Vector(centre) + Vector((0, 0, size[2]))]
    for ring in range(1, rings):
        up = math.pi * ring / rings
        vertices += [
            Vector(centre)
            + Vector((
                size[0] * math.sin(up) * math.cos(2 * math.pi * i / segments),
                size[1] * math.sin(up) * math.sin(2 * math.pi * i / segments),
                size[2] * math.cos(up),
            ))
            for i in range(segments)
        ]
    vertices.append(Vector(centre) - Vector((0, 0, size[2])))
    faces = []
    for i in range(segments):
        following = (i + 1) % segments
        faces.append((0, 1 + i, 1 + following))
        for ring in range(rings - 2):
            a = 1 + ring * segments
            faces.append((a + i, a + segments + i, a + segments + following, a + following))
        last = 1 + (rings - 2) * segments
        faces.append((last + following, last + i, len(vertices) - 1))
    return [tuple(v) for v in vertices], faces


def joined(*shapes):
    vertices, faces = [], []
    for more, their_faces in shapes:
        faces += [tuple(i + len(vertices) for i in face) for face in their_faces]
        vertices += more
    return vertices, faces


def hang_on_bones(thing, bones, allowed=lambda name: True, sharpness=5):
    """Each corner hangs on the bones that are near it."""
    groups = {name: thing.vertex_groups.new(name=name) for name, *_ in bones if name != "Bip001" and allowed(name)}
    for vertex in thing.data.vertices:
        near = []
        for name, _, head, tail, _ in bones:
            if name not in groups:
                continue
            # The left side never pulls at the right one.
            if (" L " in name and vertex.co.x < -0.02) or (" R " in name and vertex.co.x > 0.02):
                continue
            way = tail - head
            part = max(0, min(1, (vertex.co - head).dot(way) / way.length_squared))
            distance = (vertex.co - head - way * part).length
            near.append((1 / max(distance, 0.01) ** sharpness, name))
        near = sorted(near, reverse=True)[:4]
        total = sum(weight for weight, _ in near)
        for weight, name in near:
            if weight / total > 0.02:
                groups[name].add([vertex.index], weight / total, "REPLACE")


def movement(armature, name, length, pose):
    """`pose` gives, for a part of the cycle from 0 to 1, how far bones turn about x, y and z of the figure, in degrees.
    "flat" presses the legs and what hangs on them together from front to back."""
    action = bpy.data.actions.new(name)
    armature.animation_data_create().action = action
    frames = round(length * FRAMES)
    # The last one is where a cycle begins again.
    for frame in [*range(0, frames, 2), frames]:
        turns = pose(2 * math.pi * frame / frames)
        for bone in armature.pose.bones:
            bone.rotation_mode = "QUATERNION"
            turn = Vector(turns.get(bone.name.replace("Bip001 ", ""), (0, 0, 0)))
            rest = bone.bone.matrix_local.to_quaternion()
            wanted = Euler([math.radians(part) for part in turn]).to_quaternion()
            bone.rotation_quaternion = rest.inverted() @ wanted @ rest
            bone.keyframe_insert("rotation_quaternion", frame=frame)
            if "Thigh" in bone.name:
                bone.scale = [1 - turns.get("flat", 0) * axis.y ** 2 for axis in bone.bone.matrix_local.to_3x3().col]
                bone.keyframe_insert("scale", frame=frame)
        hips = armature.pose.bones["Bip001 Pelvis"]
        hips.location = hips.bone.matrix_local.to_quaternion().inverted() @ Vector((0, 0, turns.get("height", 0)))
        hips.keyframe_insert("location", frame=frame)
    track = armature.animation_data.nla_tracks.new()
    track.name = name
    track.strips.new(name, 0, action)
    armature.animation_data.action = None


def export(path, *things, **options):
    bpy.ops.object.select_all(action="DESELECT")
    for thing in things:
        thing.select_set(True)
    path = os.path.join(PACKAGES, path)
    os.makedirs(os.path.dirname(path), exist_ok=True)
    bpy.ops.export_scene.gltf(filepath=path, use_selection=True, export_format="GLB", export_materials="EXPORT",
                              **{"export_texcoords": False, **options})


