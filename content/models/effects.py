"""Makes the soft pictures of effects, shadows and the light under water: python3 effects.py

Each picture is a function of a cell's number and of a place in it, from -1 to 1 with y up, that gives how light and how
thick it is there."""
import math
import os
import random
import struct
import zlib

CONTENT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..")


def between(value):
    return min(max(value, 0), 1)


def smooth(start, end, value):
    part = between((value - start) / (end - start))
    return part * part * (3 - 2 * part)


class Noise:
    def __init__(self, seed):
        chance = random.Random(seed)
        self.values = [chance.random() for _ in range(4096)]

    def corner(self, x, y):
        return self.values[(x * 57 + y * 131) & 4095]

    def at(self, x, y):
        left, low = math.floor(x), math.floor(y)
        across, up = smooth(0, 1, x - left), smooth(0, 1, y - low)
        below = self.corner(left, low) * (1 - across) + self.corner(left + 1, low) * across
        above = self.corner(left, low + 1) * (1 - across) + self.corner(left + 1, low + 1) * across
        return below * (1 - up) + above * up

    def clouds(self, x, y, layers=4):
        total = weights = 0
        weight = 0.5
        for _ in range(layers):
            total += weight * self.at(x, y)
            weights += weight
            weight /= 2
            x, y = x * 2 + 17.3, y * 2 + 9.1
        return total / weights


NOISE = [Noise(seed + 41) for seed in range(4)]


def glow(_, x, y):
    out = x * x + y * y
    return 1, (math.exp(-out * 5) * 0.75 + math.exp(-out * 40) * 0.6) * smooth(1, 0.6, math.sqrt(out))


def smoke(cell, x, y):
    noise = NOISE[cell]
    edge = smooth(1, 0.75, math.hypot(x, y))
    x, y = (x + (noise.clouds(x * 1.6 + 3, y * 1.6 + 7) - 0.5) * 0.9,
            y + (noise.clouds(x * 1.6 + 30, y * 1.6 + 70) - 0.5) * 0.9)
    thick = noise.clouds(x * 2.4 + 11, y * 2.4 + 5, 5)
    towards_light = noise.clouds((x + 0.12) * 2.4 + 11, (y + 0.18) * 2.4 + 5, 5)
    light = 0.74 + 0.26 * between(0.5 + (thick - towards_light) * 4 + y * 0.25)
    return light, smooth(0.15, 0.85, (1 - math.hypot(x, y)) * 1.15 + (thick - 0.5) * 0.9) * edge * 0.9


def flame(cell, x, y):
    noise, height = NOISE[cell], (y + 1) / 2
    bent = x - (noise.clouds(x * 0.8 + 5, y * 1.1 + cell * 3, 3) - 0.5) * 1.32 * height
    width = 0.84 * height ** 0.35 * (1 - height) ** 0.62
    licks = (noise.clouds(bent * 3 + 9, y * 1.5 + cell * 7) - 0.5) * 1.5 * (0.35 + height)
    core = 1 - abs(bent) / (width + 1e-3) + licks
    return 0.55 + 0.45 * smooth(0.1, 0.9, core), smooth(0, 1, core) * smooth(1, 0.72, max(abs(x), abs(y)))


CHANCE = random.Random(7)
RAYS = [(2 * math.pi * ray / 11 + CHANCE.uniform(-0.18, 0.18), CHANCE.choice([0.55, 0.7, 1]), CHANCE.uniform(0.03, 0.06))
        for ray in range(11)]


def star(_, x, y):
    out, angle, brightest = math.hypot(x, y), math.atan2(y, x), 0
    for direction, length, width in RAYS:
        if math.cos(angle - direction) > 0:
            along = between(1 - out / length)
            aside = out * math.sin(angle - direction) / (width * (0.25 + along))
            brightest = max(brightest, along ** 1.3 * math.exp(-aside * aside))
    return 1, between(brightest * 0.9 + math.exp(-out * out * 16)) * smooth(1, 0.8, out)


def ring(_, x, y):
    out = math.hypot(x, y)
    dust = smooth(0.2, 0.8, NOISE[0].clouds(x * 5 + 3, y * 5 + 8, 3)) if out < 0.8 else 0
    return 1, (math.exp(-((out - 0.8) / 0.05) ** 2) + 0.45 * smooth(0.25, 0.8, out) * dust) * smooth(1, 0.9, out)


def slash(_, x, y):
    """Half a ring that fades to its tail: a blade's way, seen from above."""
    out, along = math.hypot(x, y), (math.atan2(y, x) / math.pi + 1) / 2
    width = 0.02 + 0.3 * along
    edge = smooth(0.9 - width, 0.9, out) * smooth(0.96, 0.9, out)
    return 1, edge ** 1.5 * between(along * 1.25 - 0.25) * smooth(1, 0.94, along)


def seal(_, x, y):
    """Two rings with the eight petals of a lotus between them, for marks on the ground."""
    out, angle = math.hypot(x, y), math.atan2(y, x)
    petal = abs(math.cos(angle * 4))
    reach = 0.36 + 0.34 * petal ** 0.6
    line = math.exp(-((out - reach) / 0.022) ** 2) * smooth(0.28, 0.4, out)
    rings = sum(math.exp(-((out - radius) / width) ** 2) for radius, width in ((0.9, 0.028), (0.81, 0.012), (0.24, 0.016)))
    beads = math.exp(-((out - 0.755) / 0.03) ** 2) * between(math.cos(angle * 24) * 3 - 2)
    return 1, between(rings + line * 0.85 + beads + 0.16 * smooth(1, 0.2, out)) * smooth(1, 0.95, out)


def leaf(cell, x, y):
    turn = cell * 0.35
    x, y = x * math.cos(turn) - y * math.sin(turn), x * math.sin(turn) + y * math.cos(turn)
    width = 0.36 * between(1 - y * y) * (1.15 - 0.3 * y)
    rib = smooth(0.05, 0.015, abs(x))
    return 0.72 + 0.28 * between(0.5 + x / 0.6) + 0.2 * rib, smooth(0.05, -0.05, abs(x) - width)


def shadow(_, x, y):
    return 1, smooth(1, 0.15, math.hypot(x, y))


CHANCE = random.Random(5)
CELLS = [((cell % 7 + CHANCE.random()) / 7, (cell // 7 + CHANCE.random()) / 7) for cell in range(49)]


def water_light(_, x, y):
    """A net that goes on at its edges: bright where two of the scattered points are equally far away."""
    x, y, turn = (x + 1) / 2, (y + 1) / 2, 2 * math.pi
    x, y = (x + 0.022 * math.sin(turn * y * 2) + 0.012 * math.sin(turn * (x + y) * 3),
            y + 0.022 * math.sin(turn * x * 2) + 0.012 * math.sin(turn * (x - y) * 3))

    def distance(cell):
        across, up = abs(x % 1 - cell[0]), abs(y % 1 - cell[1])
        return math.hypot(min(across, 1 - across), min(up, 1 - up))

    nearest, next_one = sorted(map(distance, CELLS))[:2]
    apart = (next_one - nearest) * 7
    return between(math.exp(-apart * 5) * 0.8 + math.exp(-apart * 1.8) * 0.28), 1


def write(name, side, cells, picture):
    width = side * cells
    rows = [bytearray(1) for _ in range(width)]
    for row in range(width):
        for column in range(width):
            light, thick = picture(row // side * cells + column // side, (column % side + 0.5) / side * 2 - 1,
                                   1 - (row % side + 0.5) / side * 2)
            light = int(255 * between(light) + 0.5)
            rows[row] += bytes((light, light, light, int(255 * between(thick) + 0.5)))

    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))

    with open(os.path.join(CONTENT, name), "wb") as file:
        file.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", width, width, 8, 6, 0, 0, 0)) +
                   chunk(b"IDAT", zlib.compress(b"".join(rows), 9)) + chunk(b"IEND", b""))


if __name__ == "__main__":
    write("packages/prefab/fx/pictures.bundle/glow.png", 64, 1, glow)
    write("packages/prefab/fx/pictures.bundle/smoke.png", 128, 2, smoke)
    write("packages/prefab/fx/pictures.bundle/flame.png", 128, 2, flame)
    write("packages/prefab/fx/pictures.bundle/star.png", 128, 1, star)
    write("packages/prefab/fx/pictures.bundle/ring.png", 128, 1, ring)
    write("packages/prefab/fx/pictures.bundle/slash.png", 256, 1, slash)
    write("packages/prefab/fx/pictures.bundle/seal.png", 256, 1, seal)
    write("packages/prefab/fx/pictures.bundle/leaf.png", 32, 2, leaf)
    write("resources/Common/soft-shadow.png", 64, 1, shadow)
    write("resources/common/water-light.png", 256, 1, water_light)
