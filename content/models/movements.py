"""How people move: for each movement its length in seconds and the turns of the bones, in degrees about x, y and z, at a
point `t` of the cycle from 0 to 2 pi. Names that end with "-loop" go round for ever."""
import math
from math import cos, pi, sin

from sculpture import clamp, mix, smooth


def arms(forward=0, out=26, bend=8, left=None):
    """Both arms hang at the body; `left` may differ."""
    other = left if left is not None else (forward, out, bend)
    return {"R UpperArm": (-forward, -out, 0), "R Forearm": (-bend, -6, 0),
            "L UpperArm": (-other[0], other[1], 0), "L Forearm": (-other[2], 6, 0)}


def both_arms(upper, forearm, hand=(0, 0, 0), part=1):
    """The turns of the right arm, which the left one mirrors; `part` of the way there from where they hang down."""
    hanging = {"UpperArm": (-2, -27, 0), "Forearm": (-10, -6, 0), "Hand": (0, 0, 0)}
    turns = {bone: mix(hanging[bone], turn, part) for bone, turn in (("UpperArm", upper), ("Forearm", forearm), ("Hand", hand))}
    return {f"{side} {bone}": (x, y * way, z * way) for side, way in (("R", 1), ("L", -1)) for bone, (x, y, z) in turns.items()}


def stand(t):
    breath = sin(t)
    return {**arms(2 + breath, 27, 10), "Spine1": (breath * 1.4, 0, 0), "Head": (-breath * 0.8, 0, 3 * sin(t)), "height": breath * 0.003}


def stride(t, reach, bend, lean, swing, elbow, lift):
    def leg(phase):
        return -reach * sin(phase) - lean * 0.6, bend * max(0, cos(phase + 0.35)) ** 1.3 + 5
    (left, left_knee), (right, right_knee) = leg(t), leg(t + pi)
    return {**arms(swing * sin(t), 24, elbow, (-swing * sin(t), 24, elbow)),
            "L Thigh": (left, 0, 0), "R Thigh": (right, 0, 0), "L Calf": (left_knee, 0, 0), "R Calf": (right_knee, 0, 0),
            "L Foot": (-left * 0.3, 0, 0), "R Foot": (-right * 0.3, 0, 0), "Spine": (lean, 0, -5 * sin(t)),
            "Spine1": (lean * 0.3, 0, 8 * sin(t)), "Head": (-lean, 0, -4 * sin(t)), "Pelvis": (0, 0, 4 * sin(t)),
            "height": lift * cos(2 * t) - lift}


def blow(t, wind, strike, spine=24):
    """Winds up, strikes and comes back. Both are turns of the right arm: about x, y, z, and how far the elbow is bent."""
    part = t / (2 * pi)
    ready, hit, rest = smooth(part, 0, 0.3), smooth(part, 0.3, 0.48), smooth(part, 0.66, 1)
    def between(a, b, c):
        return a + (b - a) * ready + (c - b) * hit + (a - c) * rest
    arm = tuple(between(a, b, c) for a, b, c in zip((-2, -27, 0), wind, strike))
    twist = between(0, -spine, spine)
    step = between(0, -6, 20)
    return {**arms(-10, 30, 30), "R UpperArm": arm, "R Forearm": (between(-10, -60, -8), 0, 0),
            "Spine": (between(0, -6, 12), 0, twist * 0.5), "Spine1": (0, 0, twist * 0.6), "Head": (0, 0, -twist * 0.8),
            "L Thigh": (-step, 0, 0), "L Calf": (step * 0.9, 0, 0), "R Thigh": (step * 0.6, 0, 0), "R Calf": (6, 0, 0),
            "height": between(0, -0.01, -0.035)}


def hit(t):
    pain = sin(t / 2) ** 0.7 if t < 2 * pi else 0
    return {**both_arms((-12, 1, -14), (1, -12, 31), part=pain), "Spine": (-13 * pain, 0, 6 * pain), "Head": (14 * pain, 0, 0),
            "L Thigh": (-8 * pain, 0, 0), "L Calf": (16 * pain, 0, 0), "R Thigh": (10 * pain, 0, 0), "height": -0.02 * pain}


def die(t):
    """To the knees, then forward onto the ground."""
    part = t / (2 * pi)
    kneel, fall = smooth(part, 0.05, 0.45), smooth(part, 0.42, 0.9)
    # The hands come to lie beside the head, and what they held on the ground.
    return {**both_arms((-15, 49, 8), (-11, 90, 10), (51, 8, -51), part=fall), "Pelvis": (84 * fall, 0, 0),
            "Spine": (18 * kneel * (1 - fall), 0, 0), "Head": (20 * kneel * (1 - fall) - 12 * fall, 0, 30 * fall),
            "L Thigh": (-10 * kneel * (1 - fall), 0, 0), "R Thigh": (-4 * kneel * (1 - fall), 0, 0),
            "L Calf": (96 * kneel * (1 - fall), 0, 0), "R Calf": (90 * kneel * (1 - fall), 0, 0),
            "L Foot": (40 * kneel, 0, 0), "R Foot": (40 * kneel, 0, 0), "height": -0.42 * kneel - 0.38 * fall,
            # A robe sinks together.
            "flat": 0.65 * fall}


def ride(t):
    sway = sin(t)
    return {**both_arms((-47 + 2 * sway, -33, -2), (-7, -53, -6)), "L Thigh": (-72, 0, 26), "R Thigh": (-72, 0, -26),
            "L Calf": (78, 0, 0), "R Calf": (78, 0, 0), "Spine": (3 + 2 * sway, 0, 0), "Head": (-2 - sway, 0, 0), "height": 0.008 * sway}


def fly(t):
    """Upright on the wind, one leg drawn up."""
    sway = sin(t)
    return {**both_arms((10, -2 + 4 * sway, -10), (1, 3, -15)), "Spine": (14 + 2 * sway, 0, 0), "Head": (-12, 0, 0),
            "L Thigh": (-26 + 3 * sway, 0, 0), "L Calf": (58, 0, 0), "R Thigh": (14 + 3 * sway, 0, 0), "R Calf": (14, 0, 0),
            "L Foot": (30, 0, 0), "R Foot": (36, 0, 0), "height": 0.03 * sway}


def swim(t):
    reach = sin(t)
    return {**arms(120 + 50 * reach, 34 + 20 * cos(t), 20 + 16 * cos(t)), "Pelvis": (66, 0, 0), "Head": (-46, 0, 0),
            "L Thigh": (16 * sin(2 * t), 0, 0), "R Thigh": (-16 * sin(2 * t), 0, 0), "L Calf": (14 + 10 * cos(2 * t), 0, 0),
            "R Calf": (14 - 10 * cos(2 * t), 0, 0), "L Foot": (50, 0, 0), "R Foot": (50, 0, 0), "height": -0.35 + 0.02 * cos(t)}


def talk(t):
    word = sin(2 * t) * sin(t / 2)
    return {**arms(8, 26, 16), "R UpperArm": (-22 - 8 * word, -20, 0), "R Forearm": (-62 - 14 * word, -14 * word, 0),
            "Head": (3 * sin(3 * t), 0, 6 * sin(t)), "Spine1": (1.5 * sin(t), 0, 2 * sin(t))}


def sit(t):
    """On the heels, the hands on the knees."""
    breath = sin(t)
    return {**both_arms((-26, -24, -28), (9, -68, -19)), "L Thigh": (-70, 0, 8), "R Thigh": (-70, 0, -8),
            "L Calf": (160, 0, 0), "R Calf": (160, 0, 0), "L Foot": (60, 0, 0), "R Foot": (60, 0, 0),
            "Spine1": (breath * 1.5, 0, 0), "Head": (4 - breath, 0, 0), "height": -0.7 + 0.002 * breath}


def gather(t):
    """On one knee, with both hands between the leaves."""
    left, right = sin(2 * t), sin(2 * t + 1.9)
    return {"R UpperArm": (-52 - 7 * right, -12, 0), "R Forearm": (-26 + 12 * right, -8, 22), "L UpperArm": (-46 - 7 * left, 12, 0),
            "L Forearm": (-30 + 12 * left, 8, -22), "Spine": (26, 0, 2 * sin(t)), "Spine1": (12, 0, 3 * sin(t)),
            "Head": (4, 0, 5 * sin(t)), "L Thigh": (-92, 0, 6), "L Calf": (96, 0, 0), "R Thigh": (-6, 0, -4), "R Calf": (104, 0, 0),
            "R Foot": (34, 0, 0), "height": -0.4 + 0.004 * sin(2 * t)}


def greet(t):
    """A bow over joined hands."""
    part = t / (2 * pi)
    bow = smooth(part, 0.05, 0.35) * (1 - smooth(part, 0.65, 0.98))
    return {**both_arms((-72, -18, 7), (-12, -95, -12), part=bow),
            "Spine": (16 * bow, 0, 0), "Spine1": (12 * bow, 0, 0), "Head": (14 * bow, 0, 0)}


def dance(t):
    """Like a lotus in the wind: one arm and the knee below it rise while the others sink, and the body turns after them. It
    begins and ends with standing."""
    sway, left, right = sin(t), 0.5 + 0.5 * sin(t), 0.5 - 0.5 * sin(t)
    turns = {"L UpperArm": (-30, 26 - 96 * left, 0), "L Forearm": (-24, -26 * left, -20 * cos(t)), "L Hand": (0, -30 * cos(t), 0),
            "R UpperArm": (-30, -26 + 96 * right, 0), "R Forearm": (-24, 26 * right, -20 * cos(t)), "R Hand": (0, -30 * cos(t), 0),
            "Pelvis": (0, 0, 16 * sway), "Spine": (-4, -8 * sway, 6 * sway), "Spine1": (-3, -7 * sway, 8 * sway),
            "Head": (6, 10 * sway, -14 * sway), "L Thigh": (-30 * left ** 3, 0, 0), "L Calf": (52 * left ** 3, 0, 0),
            "R Thigh": (-30 * right ** 3, 0, 0), "R Calf": (52 * right ** 3, 0, 0)}
    part, still = t / (2 * pi), stand(0)
    dances = smooth(part, 0, 0.14) * (1 - smooth(part, 0.86, 1))
    return {bone: mix(still.get(bone, (0, 0, 0)), turn, dances) for bone, turn in turns.items()}


PEOPLE = {
    "stand-loop": (3.2, stand),
    "walk-loop": (1.0, lambda t: stride(t, 24, 34, 3, 18, 12, 0.012)),
    "run-loop": (0.64, lambda t: stride(t, 42, 78, 13, 40, 72, 0.03)),
    "attack1": (0.75, lambda t: blow(t, (1, 23, 12), (-75, -20, 40))),
    "attack2": (0.75, lambda t: blow(t, (-30, 10, 60), (-60, -70, -40), -24)),
    "attack3": (1.0, lambda t: blow(t, (-121, 50, -36), (-50, -10, 0), 10)),
    "hit": (0.4, hit),
    "die": (1.4, die),
    "dead-loop": (1.0, lambda t: die(2 * pi)),
    "ride-loop": (1.2, ride),
    "fly-loop": (2.4, fly),
    "swim-loop": (1.6, swim),
    "talk-loop": (3.0, talk),
    "sit-loop": (3.6, sit),
    "gather-loop": (1.8, gather),
    "greet": (2.2, greet),
}
