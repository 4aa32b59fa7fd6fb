"""Makes the sample's music and sounds: python3 sounds.py

A sound is a list of samples from -1 to 1; what is added to it is a note or a noise at some second. Music is written as the
degrees of a scale, a bar a word: "0 2 4-" is three notes, and each "-" holds one longer. Files are written by libsndfile,
which the engine reads them with.
"""
import array
import ctypes
import ctypes.util
import math
import os
import random

RATE = 32000
PACKAGES = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "packages", "prefab", "audio")
OGG_VORBIS = 0x200060
# What is heard of a scale of five tones, from its lowest one on.
SCALE = (0, 2, 4, 7, 9)


class Format(ctypes.Structure):
    _fields_ = [("frames", ctypes.c_int64), ("rate", ctypes.c_int), ("channels", ctypes.c_int), ("format", ctypes.c_int),
                ("sections", ctypes.c_int), ("seekable", ctypes.c_int)]


def write(name, sound, loudness):
    """Makes the package of a sound whose loudest sample has this value."""
    folder = os.path.join(PACKAGES, name + ".bundle")
    os.makedirs(folder, exist_ok=True)
    gain = loudness / max(map(abs, sound))
    samples = array.array("f", (sample * gain for sample in sound))
    library = ctypes.CDLL(ctypes.util.find_library("sndfile"))
    library.sf_open.restype = ctypes.c_void_p
    library.sf_writef_float.argtypes = [ctypes.c_void_p, ctypes.c_void_p, ctypes.c_int64]
    library.sf_close.argtypes = [ctypes.c_void_p]
    path = os.path.join(folder, name + ".ogg")
    file = library.sf_open(path.encode(), 0x20, ctypes.byref(Format(0, RATE, 1, OGG_VORBIS, 0, 0)))
    if not file:
        raise OSError("cannot write " + path)
    # A long block at once is more than its encoder can bear.
    for start in range(0, len(samples), RATE):
        part = samples[start:start + RATE]
        library.sf_writef_float(file, part.buffer_info()[0], len(part))
    library.sf_close(file)


def silence(seconds):
    return [0.0] * int(seconds * RATE)


def add(sound, other, second, gain=1.0):
    start = int(second * RATE)
    for i in range(min(len(other), len(sound) - start)):
        sound[start + i] += other[i] * gain


def pitch(degree, key):
    octave, step = divmod(degree, len(SCALE))
    return 440 * 2 ** ((key + 12 * octave + SCALE[step]) / 12)


def string(frequency, seconds, softness=0.5, chance=random.Random(3)):
    """A plucked string: noise that goes round in it and loses its edge."""
    length = RATE / frequency
    ring = [chance.uniform(-1, 1) for _ in range(int(length))]
    for _ in range(int(softness * 6)):
        ring = [(ring[i] + ring[i - 1]) / 2 for i in range(len(ring))]
    # Around zero: what is left of its mean would ring longer than all the rest, and nobody hears it.
    middle = sum(ring) / len(ring)
    ring = [value - middle for value in ring]
    # What is missing to a whole sample is taken from the next one.
    rest = length - len(ring)
    sound, last, size, loss = silence(seconds), 0.0, len(ring), 0.5 ** (1 / (frequency * 0.9))
    for i in range(len(sound)):
        value = ring[i % size]
        sound[i] = value
        ring[i % size] = loss * ((1 - rest / 2) * value + rest / 2 * last)
        last = value
    fade = min(len(sound), 1200)
    for i in range(fade):
        sound[-1 - i] *= i / fade
    return sound


def flute(frequency, seconds, chance=random.Random(5)):
    sound, phase, breath = silence(seconds), 0.0, 0.0
    for i in range(len(sound)):
        second = i / RATE
        swell = min(1, second / 0.12) * min(1, (seconds - second) / 0.15)
        waver = 1 + 0.006 * math.sin(second * 32) * min(1, second * 2)
        phase += 2 * math.pi * frequency * waver / RATE
        breath += 0.2 * (chance.uniform(-1, 1) - breath)
        sound[i] = swell * (math.sin(phase) + 0.22 * math.sin(2 * phase) + 0.08 * math.sin(3 * phase) + 0.12 * breath)
    return sound


def room(sound, depth=0.3):
    """The same in a large room: echoes that come back from four walls."""
    wet = [0.0] * len(sound)
    for delay, keeps in ((1423, 0.78), (1777, 0.76), (2011, 0.74), (2399, 0.72)):
        ring, low = [0.0] * delay, 0.0
        for i, value in enumerate(sound):
            back = ring[i % delay]
            low += 0.55 * (back - low)
            ring[i % delay] = value + keeps * low
            wet[i] += back
    return [dry + depth * echo / 4 for dry, echo in zip(sound, wet)]


def play(sound, instrument, bars, key, beat, gain, start=0.0, ring=1.0):
    """Plays the bars, four beats each, and gives the second of their end."""
    known = {}
    for number, bar in enumerate(bars.split("|")):
        notes = bar.split()
        length = 4 * beat / max(1, sum(1 + note.count("-") for note in notes))
        at = start + number * 4 * beat
        for note in notes:
            holds = length * (1 + note.count("-"))
            degree = note.strip("-")
            if degree != ".":
                sounded = (degree, holds)
                if sounded not in known:
                    known[sounded] = instrument(pitch(int(degree), key), holds + ring)
                add(sound, known[sounded], at, gain)
            at += holds
    return start + len(bars.split("|")) * 4 * beat


def loop(sound, end):
    """What still rings after the end is heard again at the beginning."""
    count = int(end * RATE)
    tail = sound[count:]
    sound = sound[:count]
    for i, value in enumerate(tail):
        sound[i] += value
    return sound


def song(key, beat, harp, bass, melody):
    count = len(harp.split("|"))
    sound = silence(count * 4 * beat + 4)
    end = play(sound, string, harp, key - 12, beat, 0.4, ring=1.8)
    play(sound, lambda frequency, seconds: string(frequency, seconds, 1.5), bass, key - 24, beat, 0.5, ring=2.0)
    play(sound, lambda frequency, seconds: flute(frequency, seconds), melody, key, beat, 0.16, ring=0.05)
    return loop(room(sound), end)


def noise(seconds, shape, brightness, chance):
    """Wind, steps and blades: `shape` tells how loud it is at a part of its time, `brightness` how sharp."""
    sound, low, lower = silence(seconds), 0.0, 0.0
    for i in range(len(sound)):
        part = i / len(sound)
        edge = brightness(part)
        low += edge * (chance.uniform(-1, 1) - low)
        lower += edge * 0.3 * (low - lower)
        sound[i] = (low - lower) * shape(part)
    return sound


def tone(seconds, frequency, shape, partials=((1, 1.0),)):
    sound, phase = silence(seconds), 0.0
    for i in range(len(sound)):
        part = i / len(sound)
        phase += 2 * math.pi * frequency(part) / RATE
        sound[i] = shape(part) * sum(gain * math.sin(phase * partial) for partial, gain in partials)
    return sound


def fall(speed):
    return lambda part: min(1, part * 40) * math.exp(-speed * part)


def swell(part):
    return math.sin(math.pi * part) ** 2


def music():
    write("dawn-song", song(
        -7, 0.72,
        "0 2 4 5 7 5 4 2|-2 1 3 4 6 4 3 1|-1 2 3 5 7 5 3 2|0 2 4 5 7 5 4 2|"
        "0 2 4 5 7 9 7 5|1 3 4 6 8 6 4 3|-1 2 3 5 6 5 3 2|0 2 4 5 7-- .",
        "0---|-2---|-1---|0---|0---|1---|-1---|0---",
        ".---|2- 4- 5---|4- 3 2 1---|2---|4- 5 7 9---|8 6 5- 4---|3- 2- 1 2|0---"), 0.8)
    write("meadow-song", song(
        -5, 0.5,
        "0 4 2 4 5 4 2 4|-1 3 2 3 5 3 2 3|-2 3 1 3 4 3 1 3|0 4 2 4 5 4 2 4|"
        "0 4 2 4 7 4 5 4|1 5 3 5 6 5 3 5|-2 3 1 3 4 6 4 3|0 2 4 5 7 5 4 2|"
        "2 5 4 5 7 5 4 5|1 5 3 5 6 5 3 5|-1 3 2 3 5 3 2 3|0 4 2 4 5- .-",
        "0- 2-|-1- 2-|-2- 1-|0- 2-|0- 2-|1- 3-|-2- 1-|0- 2-|2- 4-|1- 3-|-1- 2-|0---",
        "5 4 2 4|5-- 7|6 4 3 4|5---|7 9 7 5|6 5 3 5|4 3 1 3|2---|"
        "7- 5 7|6- 5 3|5 3 2 1|0---"), 0.8)
    write("wood-song", song(
        -10, 0.85,
        "0 2 3 5 3 2|-2 1 3 4 3 1|-1 2 3 5 3 2|0 2 3 5-- .|0 3 5 7 5 3|-2 1 3 6 4 3|-1 2 3 5 3 2|0 3 5--- .",
        "0---|-2---|-1---|0---|0---|-2---|-1---|0---",
        ".---|.---|3-- 2|0---|5- 3-|4-- 3|2- 1-|0---"), 0.7)


def sounds():
    chance = random.Random(11)
    bell = ((1, 1.0), (2.76, 0.45), (5.4, 0.2))
    write("press", tone(0.16, lambda part: 920 - 260 * part, fall(7), ((1, 1.0), (2, 0.25))), 0.35)
    write("turn", noise(0.09, fall(8), lambda part: 0.5 - 0.3 * part, random.Random(5)), 0.16)
    opened = silence(0.7)
    for number, degree in enumerate((5, 7, 9)):
        add(opened, string(pitch(degree, 0), 0.5), number * 0.06, 0.6)
    write("open", opened, 0.35)
    reward = silence(1.8)
    for number, degree in enumerate((0, 2, 4, 5, 7)):
        add(reward, tone(1.2, lambda part, at=pitch(degree, 3): at, fall(5), bell), number * 0.09, 0.5)
    write("reward", room(reward, 0.5), 0.6)
    for number in range(1, 4):
        step = noise(0.2, fall(11), lambda part: 0.42 - 0.3 * part, chance)
        add(step, tone(0.12, lambda part, low=88 + 9 * number: low - 30 * part, fall(9)), 0, 0.5)
        write("step-" + str(number), step, 0.35)
    for number in range(1, 4):
        write("blade-" + str(number), noise(0.34, swell, lambda part, sharp=0.5 + 0.1 * number: 0.15 + sharp * swell(part),
                                            chance), 0.5)
    hit = noise(0.35, fall(14), lambda part: 0.6 - 0.4 * part, chance)
    add(hit, tone(0.3, lambda part: 150 - 90 * part, fall(8)), 0, 0.9)
    add(hit, tone(0.35, lambda part: 2350, fall(12), bell), 0, 0.12)
    write("hit", hit, 0.7)

    def throat(low, high, seconds, rough):
        """A voice: a tone that rises and falls, and trembles in the throat."""
        partials = [(number, 1 / number ** 0.9) for number in range(1, 9)]
        voice = tone(seconds, lambda part: low + (high - low) * swell(part), swell, partials)
        return [value * (1 - rough + rough * abs(math.sin(i / RATE * 2 * math.pi * 27))) + 0.05 * rough *
                chance.uniform(-1, 1) * abs(value) for i, value in enumerate(voice)]

    write("growl", throat(70, 105, 0.9, 0.9), 0.6)
    write("yelp", throat(330, 760, 0.28, 0.2), 0.45)
    write("howl", room(throat(230, 470, 2.4, 0.08) + silence(0.8), 0.6), 0.5)
    write("fallen", throat(160, 60, 1.1, 0.7), 0.6)


def arena():
    chance = random.Random(23)
    bell = ((1, 1.0), (2.76, 0.45), (5.4, 0.2))
    write("chase-song", song(
        -9, 0.34,
        "0 0 4 0 5 0 4 0|0 0 4 0 7 0 5 0|-2 -2 3 -2 4 -2 3 -2|-1 -1 3 -1 5 -1 3 -1|"
        "0 4 5 4 7 4 5 4|0 4 5 4 9 7 5 4|-2 3 4 3 6 3 4 3|-1 3 5 3 6 5 3 1|"
        "0 5 2 5 4 5 2 5|1 6 3 6 5 6 3 6|-2 3 1 3 4 6 4 3|-1 3 2 3 5 3 2 1",
        "0 0- 0|0 0- 0|-2 -2- -2|-1 -1- -1|0 0- 0|0 0- 0|-2 -2- -2|-1 -1- -1|0 0 0 0|1 1 1 1|-2 -2 -2 -2|-1 -1 -1 -1",
        ".---|.---|.---|.---|5- 4 5|7-- 5|6 4 3 4|5---|7 9 7 5|8 6 5 6|4 6 4 3|5---"), 0.8)
    write("petal", noise(0.16, fall(9), lambda part: 0.8 - 0.5 * part, chance), 0.22)
    ring = noise(0.5, swell, lambda part: 0.3 + 0.4 * swell(part), chance)
    add(ring, tone(0.5, lambda part: pitch(4, 0), fall(6), bell), 0, 0.25)
    write("petal-ring", ring, 0.4)
    thunder = noise(1.1, fall(6), lambda part: 0.5 * math.exp(-5 * part) + 0.04, chance)
    add(thunder, tone(0.8, lambda part: 85 - 45 * part, fall(5)), 0, 0.7)
    write("thunder", room(thunder, 0.4), 0.6)
    write("gust", noise(0.45, swell, lambda part: 0.1 + 0.7 * swell(part), chance), 0.5)
    write("struck", [a + b for a, b in zip(noise(0.14, fall(12), lambda part: 0.5 - 0.35 * part, chance),
                                           tone(0.14, lambda part: 190 - 100 * part, fall(9)))], 0.3)
    write("picked", tone(0.12, lambda part: 700 + 500 * part, fall(6), ((1, 1.0), (2, 0.3))), 0.22)
    for name, degrees, space in (("level-up", (0, 2, 4, 7, 9), 0.07), ("healed", (2, 4, 7), 0.1)):
        rising = silence(1.6)
        for number, degree in enumerate(degrees):
            add(rising, string(pitch(degree, 3), 0.9), number * space, 0.6)
            add(rising, tone(0.9, lambda part, at=pitch(degree, 15): at, fall(7), bell), number * space, 0.2)
        write(name, room(rising, 0.4), 0.55)


if __name__ == "__main__":
    music()
    sounds()
    arena()
