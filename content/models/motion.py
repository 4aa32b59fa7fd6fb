"""Writes a movement as a motion-capture file, such as players get from their videos. The client reads it in
client/characters/mocap."""
import math
import os
import struct

from mathutils import Euler, Matrix, Vector

FRAMES = 24
MARK, VERSION, EACH_FRAME = 0x20199BA1, 1, -1
# The numbers that recordings have for the bones of a body.
BODY = {"Bip001": 0, "Bip001 Pelvis": 1, "Bip001 Spine": 2, "Bip001 Spine1": 3, "Bip001 Neck": 5, "Bip001 Head": 6,
        "Bip001 L Clavicle": 7, "Bip001 L UpperArm": 8, "Bip001 L Forearm": 9, "Bip001 L Hand": 10, "Bip001 R Clavicle": 11,
        "Bip001 R UpperArm": 12, "Bip001 R Forearm": 13, "Bip001 R Hand": 14, "Bip001 L Thigh": 15, "Bip001 L Calf": 16,
        "Bip001 L Foot": 17, "Bip001 R Thigh": 19, "Bip001 R Calf": 20, "Bip001 R Foot": 21}
# Figures stand upright in the game, whose x runs the other way.
UPRIGHT = Matrix(((1, 0, 0, 0), (0, 0, 1, 0), (0, -1, 0, 0), (0, 0, 0, 1)))


def text(value):
    return bytes([len(value)]) + value.encode()


def turn(quaternion):
    """Three parts of it; the largest follows from them."""
    parts = [quaternion.x, -quaternion.y, -quaternion.z, quaternion.w]
    missing = max(range(4), key=lambda i: abs(parts[i]))
    sign = 1 if parts[missing] > 0 else -1
    return struct.pack("<B3h", missing, *(round(sign * 10000 * part) for i, part in enumerate(parts) if i != missing))


def channel(values):
    """A single value stands for all frames."""
    if all(value == values[0] for value in values):
        values = values[:1]
    return struct.pack("<i", len(values)) + b"".join(values)


def write_motion(path, armature, length, pose):
    frames = [pose(2 * math.pi * frame / (length * FRAMES)) for frame in range(round(length * FRAMES))]
    bones = [bone for bone in armature.data.bones if bone.name in BODY]
    numbers = {bone.name: number for number, bone in enumerate(bones, 1)}
    nothing = struct.pack("<3fii", 1, 1, 1, 0, 0)
    records = [text(armature.name) + struct.pack("<ii", -1, -1) + nothing]
    for bone in bones:
        rest = bone.matrix_local
        among = bone.parent.matrix_local.inverted() @ rest if bone.parent else UPRIGHT @ rest
        turns, places = [], []
        for turned in frames:
            by = [math.radians(part) for part in turned.get(bone.name.replace("Bip001 ", ""), (0, 0, 0))]
            axes = rest.to_quaternion()
            moved = axes.inverted() @ Vector((0, 0, turned.get("height", 0) if bone.name == "Bip001 Pelvis" else 0))
            place, rotation, _ = (among @ Matrix.Translation(moved)
                                  @ (axes.inverted() @ Euler(by).to_quaternion() @ axes).to_matrix().to_4x4()).decompose()
            turns.append(turn(rotation))
            places.append(struct.pack("<3f", -place.x, place.y, place.z))
        records.append(text(bone.name) + struct.pack("<ii3f", numbers[bone.parent.name] if bone.parent else 0, BODY[bone.name], 1, 1, 1)
                       + channel(turns) + channel(places))
    os.makedirs(os.path.dirname(path), exist_ok=True)
    with open(path, "wb") as file:
        file.write(struct.pack("<iifiiii", MARK, VERSION, FRAMES, 0, EACH_FRAME, 0, len(records)) + b"".join(records))
