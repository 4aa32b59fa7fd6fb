"""Makes a person with a robe to wear and movements, for Blender 3.4: blender -b --python hero.py

All three files go into the packages; the rest of the figure stands in hero.object there.
"""
import math
import os
import sys

from mathutils import Vector

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from figure import *  # noqa: E402, F403

BONES = list(with_right_side([
    ("Bip001", None, (0, 0, 0), (0, 0, 0.1), 0),
    ("Bip001 Pelvis", "Bip001", (0, 0, 0.94), (0, 0, 1.04), 0.135),
    ("Bip001 Spine", "Bip001 Pelvis", (0, 0, 1.04), (0, 0.01, 1.2), 0.115),
    ("Bip001 Spine1", "Bip001 Spine", (0, 0.01, 1.2), (0, 0, 1.4), 0.13),
    ("Bip001 Neck", "Bip001 Spine1", (0, 0, 1.46), (0, -0.01, 1.54), 0.05),
    ("Bip001 Head", "Bip001 Neck", (0, -0.01, 1.54), (0, -0.01, 1.76), 0.05),
    ("Bip001 L Clavicle", "Bip001 Spine1", (0.03, 0, 1.4), (0.16, 0, 1.415), 0.068),
    ("Bip001 L UpperArm", "Bip001 L Clavicle", (0.16, 0, 1.415), (0.33, 0.01, 1.22), 0.046),
    ("Bip001 L Forearm", "Bip001 L UpperArm", (0.33, 0.01, 1.22), (0.49, -0.02, 1.03), 0.034),
    ("Bip001 L Hand", "Bip001 L Forearm", (0.49, -0.02, 1.03), (0.56, -0.05, 0.93), 0.03),
    ("Bip001 L Thigh", "Bip001 Pelvis", (0.09, 0, 0.92), (0.1, -0.01, 0.5), 0.062),
    ("Bip001 L Calf", "Bip001 L Thigh", (0.1, -0.01, 0.5), (0.105, 0.025, 0.09), 0.042),
    ("Bip001 L Foot", "Bip001 L Calf", (0.105, 0.025, 0.09), (0.11, -0.13, 0.035), 0.034),
]))


def make_body(armature):
    places, edges, radii = [Vector((0, 0, 0.94))], [], [(0.13, 0.1)]
    ends = {"Bip001 Pelvis": 0}
    for name, parent, head, tail, radius in BONES[1:]:
        if name == "Bip001 Head":
            continue
        start = 0 if name == "Bip001 Pelvis" else ends[parent]
        if " Thigh" in name or " Clavicle" in name:
            places.append(head if " Thigh" in name else tail)
            edges.append((0 if " Thigh" in name else ends["Bip001 Spine1"], len(places) - 1))
            radii.append(0.09 if " Thigh" in name else radius)
            start = len(places) - 1
            if " Clavicle" in name:
                ends[name] = start
                continue
        places.append(tail)
        edges.append((start, len(places) - 1))
        flat = name in ("Bip001 Pelvis", "Bip001 Spine", "Bip001 Spine1")
        radii.append((radius * 1.1, radius * 0.8) if flat else radius)
        ends[name] = len(places) - 1
    body = around_sticks(places, edges, radii)
    head = ball((0, -0.02, 1.66), (0.085, 0.1, 0.125))
    nose = ball((0, -0.122, 1.645), (0.012, 0.018, 0.022), 5, 6)
    ears = [ball((0.084 * side, -0.005, 1.655), (0.012, 0.024, 0.034), 5, 8) for side in (1, -1)]
    shape = joined(body, head, nose, *ears)
    skin, linen, leather = (material(n, c) for n, c in
                            (("skin", (0.9, 0.7, 0.55)), ("linen", (0.8, 0.8, 0.75)), ("leather", (0.3, 0.2, 0.1))))

    def material_of(centre):
        if centre.z > 1.5 or abs(centre.x) > 0.45:
            return 0
        return 2 if centre.z < 0.2 else 1

    made = make_object("body", *shape, armature, [skin, linen, leather], material_of)
    hang_on_bones(made, BONES)
    return made


def make_hair(armature):
    cap = ball((0, 0.012, 1.69), (0.098, 0.108, 0.118))
    vertices, faces = cap
    # Open in front of the face.
    faces = [f for f in faces if not all(vertices[i][1] < -0.045 and vertices[i][2] < 1.735 for i in f)]
    knot = ball((0, 0.06, 1.82), (0.04, 0.04, 0.045), 7, 10)
    # Eyes, brows and mouth are as dark as the hair.
    face = [ball((0.033 * side, -0.1095, 1.668), (0.0145, 0.008, 0.009), 5, 8) for side in (1, -1)]
    face += [ball((0.035 * side, -0.1085, 1.693), (0.02, 0.006, 0.0035), 5, 8) for side in (1, -1)]
    face.append(ball((0, -0.1065, 1.606), (0.016, 0.006, 0.0028), 5, 8))
    made = make_object("hair", *joined((vertices, faces), knot, *face), armature, [material("hair", (0.05, 0.04, 0.05))],
                       lambda centre: 0)
    hang_on_bones(made, BONES, lambda name: name == "Bip001 Head")
    return made


def make_robe(armature):
    # Height, half width, half depth.
    rings = [(1.53, 0.062, 0.062), (1.5, 0.1, 0.085), (1.48, 0.19, 0.11), (1.36, 0.2, 0.13), (1.2, 0.16, 0.115), (1.07, 0.15, 0.115),
             (0.95, 0.18, 0.14), (0.8, 0.215, 0.17), (0.62, 0.25, 0.2), (0.45, 0.28, 0.23)]
    segments = 24
    vertices, faces = [], []
    for height, wide, deep in rings:
        for i in range(segments):
            angle = 2 * math.pi * i / segments
            fold = 1 + (0.05 * math.cos(angle * 6) if height < 0.9 else 0)
            vertices.append((wide * fold * math.cos(angle), deep * fold * math.sin(angle), height))
    for ring in range(len(rings) - 1):
        for i in range(segments):
            a, b = ring * segments + i, ring * segments + (i + 1) % segments
            faces.append((a, a + segments, b + segments, b))
    robe = vertices, faces
    sleeves = []
    for side in (1, -1):
        top, elbow, wrist = Vector((0.12 * side, 0, 1.42)), Vector((0.33 * side, 0.01, 1.22)), Vector((0.47 * side, -0.015, 1.055))
        axis = (wrist - top).normalized()
        across, down = Vector((0, 1, 0)), axis.cross(Vector((0, 1, 0)))
        parts = [(top, 0.1), (top.lerp(elbow, 0.5), 0.085), (elbow, 0.072), (elbow.lerp(wrist, 0.5), 0.085), (wrist, 0.1)]
        tube, sides = [], []
        for centre, radius in parts:
            for i in range(12):
                angle = 2 * math.pi * i / 12
                tube.append(tuple(centre + across * radius * math.cos(angle) + down * radius * math.sin(angle)))
        for ring in range(len(parts) - 1):
            for i in range(12):
                a, b = ring * 12 + i, ring * 12 + (i + 1) % 12
                sides.append((a, b, b + 12, a + 12))
        sleeves.append((tube, sides))
    silk, sash = material("silk", (0.15, 0.35, 0.4)), material("sash", (0.7, 0.5, 0.2))
    made = make_object("robe", *joined(robe, *sleeves), armature, [silk, sash],
                       lambda centre: 1 if 1.02 < centre.z < 1.14 and abs(centre.x) < 0.2 else 0)
    hang_on_bones(made, BONES, lambda name: "Foot" not in name and "Head" not in name and "Hand" not in name, 3)
    return made


def arms_down(swing=0, bend=0):
    return {"L UpperArm": (swing, 28, 0), "R UpperArm": (-swing, -28, 0), "L Forearm": (-bend, 8, 0),
            "R Forearm": (-bend, -8, 0)}


def idle(t):
    breath = math.sin(t)
    return {**arms_down(breath * 2, 8), "Spine1": (breath * 1.5, 0, 0), "Head": (-breath, 0, 3 * math.sin(t)),
            "height": breath * 0.004}


def stride(t, reach, bend, lean, arms):
    def leg(phase):
        return -reach * math.sin(phase) - lean, bend * max(0, math.cos(phase + 0.4)) + 6

    (left, left_knee), (right, right_knee) = leg(t), leg(t + math.pi)
    swing = reach * 0.8 * math.sin(t)
    return {**arms_down(swing, arms), "L Thigh": (left, 0, 0), "R Thigh": (right, 0, 0), "L Calf": (left_knee, 0, 0),
            "R Calf": (right_knee, 0, 0), "Spine": (lean, 0, 6 * math.sin(t)), "Pelvis": (0, 0, -5 * math.sin(t)),
            "height": 0.02 * math.cos(2 * t) - 0.02}


def wave(t):
    rise = min(1, 3 * math.sin(t / 2))
    return {**arms_down(0, 8), "R UpperArm": (0, 70 * rise - 28 * (1 - rise), 0),
            "R Forearm": (0, rise * (35 + 25 * math.sin(4 * t)), 0), "Head": (0, 0, -8 * rise)}


begin()
armature = make_armature("hero", BONES)
body, hair, robe = make_body(armature), make_hair(armature), make_robe(armature)
export("hero.bundle/hero-figure.glb", armature, body, hair, export_animations=False)
export("robe.bundle/robe-part.glb", armature, robe, export_animations=False)
movement(armature, "idle-loop", 3, idle)
movement(armature, "walk-loop", 1.1, lambda t: stride(t, 24, 32, 2, 12))
movement(armature, "run-loop", 0.7, lambda t: stride(t, 42, 75, 10, 70))
movement(armature, "wave", 2, wave)
export("animation/hero-clips.glb", armature, body, export_animations=True)
