"""Makes a wolf of few triangles with its movements, for a crowd, with Blender 3.4: blender -b --python wolf.py"""
import math
import os
import sys

from mathutils import Vector

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from figure import *  # noqa: E402, F403

BONES = list(with_right_side([
    ("Bip001 Pelvis", None, (0, 0.38, 0.66), (0, 0.05, 0.66), 0.13),
    ("Bip001 Spine", "Bip001 Pelvis", (0, 0.05, 0.66), (0, -0.33, 0.68), 0.17),
    ("Bip001 Neck", "Bip001 Spine", (0, -0.33, 0.7), (0, -0.56, 0.88), 0.1),
    ("Bip001 Head", "Bip001 Neck", (0, -0.56, 0.88), (0, -0.84, 0.83), 0.045),
    ("Bip001 Tail", "Bip001 Pelvis", (0, 0.4, 0.68), (0, 0.82, 0.5), 0.04),
    ("Bip001 L UpperArm", "Bip001 Spine", (0.1, -0.3, 0.58), (0.11, -0.27, 0.32), 0.05),
    ("Bip001 L Forearm", "Bip001 L UpperArm", (0.11, -0.27, 0.32), (0.11, -0.33, 0.03), 0.035),
    ("Bip001 L Thigh", "Bip001 Pelvis", (0.1, 0.34, 0.56), (0.12, 0.3, 0.34), 0.06),
    ("Bip001 L Calf", "Bip001 L Thigh", (0.12, 0.3, 0.34), (0.12, 0.36, 0.03), 0.035),
]))


def make_wolf(armature):
    places = [Vector((0, 0.4, 0.66)), Vector((0, 0.05, 0.64)), Vector((0, -0.32, 0.66)), Vector((0, -0.54, 0.88)),
              Vector((0, -0.66, 0.88)), Vector((0, -0.86, 0.82)), Vector((0, 0.6, 0.6)), Vector((0, 0.84, 0.48))]
    radii = [0.13, 0.13, 0.17, 0.1, 0.085, 0.035, 0.06, 0.015]
    edges = [(0, 1), (1, 2), (2, 3), (3, 4), (4, 5), (0, 6), (6, 7)]
    for name, _, head, tail, radius in BONES:
        if " L " not in name and " R " not in name:
            continue
        if "UpperArm" in name or "Thigh" in name:
            places.append(head)
            radii.append(0.08)
            edges.append((2 if "UpperArm" in name else 0, len(places) - 1))
        places.append(tail)
        radii.append(radius)
        edges.append((len(places) - 2, len(places) - 1))
    ears = []
    for side in (1, -1):
        foot = Vector((0.05 * side, -0.62, 0.95))
        corners = [foot + Vector(p) for p in ((-0.03, 0, 0), (0.03, 0, 0), (0, 0.03, 0), (0.01 * side, 0.02, 0.11))]
        ears.append(([tuple(c) for c in corners], [(0, 1, 3), (1, 2, 3), (2, 0, 3)]))
    body = around_sticks(places, edges, radii, is_smooth=False)
    fur, dark = material("fur", (0.11, 0.1, 0.1)), material("dark", (0.015, 0.015, 0.02))
    made = make_object("wolf", *joined(body, *ears), armature, [fur, dark],
                       lambda centre: 1 if centre.y < -0.78 or centre.z > 0.97 or centre.z < 0.1 else 0)
    hang_on_bones(made, BONES)
    return made


def gallop(t, reach=30):
    def leg(phase):
        return reach * math.sin(phase), 16 * max(0, math.cos(phase))

    turns = {"height": 0.05 * math.sin(t), "Spine": (6 * math.sin(t), 0, 0), "Tail": (12 * math.cos(t), 0, 0),
             "Head": (-8 * math.sin(t), 0, 0)}
    for side, shift in (("L", 0), ("R", 0.5)):
        for upper, lower, begin_at in (("UpperArm", "Forearm", 0), ("Thigh", "Calf", math.pi)):
            swing, knee = leg(t + shift + begin_at)
            turns[f"{side} {upper}"], turns[f"{side} {lower}"] = (swing, 0, 0), (knee if upper == "Thigh" else -knee, 0, 0)
    return turns


def stand(t):
    return {"Head": (3 * math.sin(t), 0, 6 * math.sin(t)), "Tail": (4 * math.sin(t), 0, 8 * math.sin(2 * t)),
            "height": 0.004 * math.sin(t)}


def bite(t):
    lunge = max(0, math.sin(t / 2)) ** 3
    return {"Neck": (-25 * lunge, 0, 0), "Head": (30 * lunge, 0, 0), "Spine": (8 * lunge, 0, 0)}


begin()
armature = make_armature("wolf", BONES)
wolf = make_wolf(armature)
movement(armature, "idle-loop", 2, stand)
movement(armature, "run-loop", 0.5, gallop)
movement(armature, "attack", 0.7, bite)
export("prefab/batch-wolf.bundle/batch-wolf-crowd.glb", armature, wolf, export_animations=True)
