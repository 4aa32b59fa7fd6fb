"""Draws what the player holds while he plays: python3 hud.py

A drawing is a piece of SVG around the point 0, 0; rsvg-convert turns it into pixels. The icons of skills are packages of
their own, the rest stands in one picture with a sprite for each cell."""
import os
import subprocess

CONTENT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "packages", "prefab", "ui")
LINE = "#241a1c"
GOLD, PALE, DARK = "#e8b860", "#fbe6b4", "#a9702c"

GRADIENTS = {
    "gold": (PALE, GOLD, DARK), "steel": ("#f4f7ff", "#b9c9ea", "#6d84b4"), "rose": ("#ffe3d8", "#f29a8c", "#b8485a"),
    "leaf": ("#dff8d0", "#79c58a", "#2f7a5c"), "water": ("#e2f8ff", "#6cc3ee", "#2568ae"),
    "night": ("#8d7fd0", "#4a3f94", "#221c52"), "ember": ("#ffedb0", "#ff9d4c", "#c2402c"),
    "dusk": ("#4a5a86", "#2a3557", "#141a30"), "sun": ("#fff6d2", "#ffd56a", "#d9812e"),
}


def document(width, height, scale, body):
    """The centre of the first cell is at 0, 0."""
    stops = "".join(
        f'<radialGradient id="{name}" cx="0.38" cy="0.3" r="0.85"><stop offset="0" stop-color="{light}"/>'
        f'<stop offset="0.5" stop-color="{middle}"/><stop offset="1" stop-color="{dark}"/></radialGradient>'
        f'<linearGradient id="{name}-down" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{light}"/>'
        f'<stop offset="0.5" stop-color="{middle}"/><stop offset="1" stop-color="{dark}"/></linearGradient>'
        for name, (light, middle, dark) in GRADIENTS.items())
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}">'
            f'<defs>{stops}<filter id="soft" x="-1" y="-1" width="3" height="3"><feGaussianBlur stdDeviation="5"/></filter>'
            f'</defs><g transform="scale({scale})">{body}</g></svg>')


def draw(file, width, height, scale, body):
    os.makedirs(os.path.dirname(file), exist_ok=True)
    subprocess.run(["rsvg-convert", "-o", file], input=document(width, height, scale, body).encode(), check=True)


def at(x, y, body, turn=0, size=1):
    return f'<g transform="translate({x} {y}) rotate({turn}) scale({size})">{body}</g>'


def circle(radius, fill, line=LINE, width=0.0, opacity=1):
    return f'<circle r="{radius}" fill="{fill}" stroke="{line}" stroke-width="{width}" opacity="{opacity}"/>'


def path(way, fill="none", line=LINE, width=2.6, opacity=1):
    return (f'<path d="{way}" fill="{fill}" stroke="{line}" stroke-width="{width}" stroke-linejoin="round" '
            f'stroke-linecap="round" opacity="{opacity}"/>')


def around(count, body, first=0):
    return "".join(f'<g transform="rotate({first + 360 / count * i})">{body}</g>' for i in range(count))


def shine(radius):
    return path(f"M {-radius * 0.8} {-radius * 0.42} A {radius * 0.9} {radius * 0.9} 0 0 1 {-radius * 0.1} {-radius * 0.9}",
                line="#ffffff", width=radius * 0.07, opacity=0.55)


# What skills look like: from -48 to 48.
BLADE = (path("M -4 18 L -4 -30 L 0 -40 L 4 -30 L 4 18 Z", "url(#steel-down)") + path("M 0 -32 L 0 16", line="#fff", width=1.6)
         + path("M -13 18 Q 0 24 13 18 L 11 24 Q 0 29 -11 24 Z", "url(#gold-down)") + path("M -3 26 L -3 36 L 3 36 L 3 26", "#8a4f30")
         + at(0, 39, circle(4.4, "url(#leaf)", width=2)))
PETAL = path("M 0 -4 C 15 -12 14 -32 0 -40 C -14 -32 -15 -12 0 -4 Z", "url(#rose)") + path("M 0 -10 L 0 -28", line="#fff", width=1.5, opacity=0.7)
WING = "M -34 12 C -30 -14 -6 -30 30 -32 C 22 -24 16 -20 8 -17 C 16 -17 20 -17 24 -18 C 16 -8 8 -5 0 -3 C 6 -2 10 -3 14 -4 C 4 8 -12 12 -34 12 Z"
SKILLS = {
    "strike": ("ember", path("M -30 22 A 40 40 0 0 1 24 -30 A 46 46 0 0 0 -30 22 Z", "#fff6da", width=1.4, opacity=0.9)
               + at(0, 0, BLADE, turn=38, size=0.92)),
    "spark": ("night", around(8, path("M 0 0 L 4.5 -17 L 0 -40 L -4.5 -17 Z", "url(#sun)", width=2), first=0)
              + around(4, path("M 0 0 L 6 -8 L 0 -25 L -6 -8 Z", "#fff", width=0), first=45) + circle(8, "#fff", width=0)),
    "whirl": ("water", at(0, 0, size=0.86, body=around(3, path("M 2 -6 C 22 -12 30 -30 14 -42 C 18 -26 6 -18 -8 -16 C -20 -14 -26 -4 -24 8 C -18 -4 -8 -4 2 -6 Z",
                                      "url(#steel)")) + circle(6, "url(#gold)", width=2.2))),
    "bloom": ("leaf", around(5, PETAL) + circle(7, "url(#sun)", width=2.4)),
    "leap": ("sun", path(WING, "url(#steel)") + path("M -18 6 C -10 -6 4 -14 18 -18", line="#6d84b4", width=1.8)
             + path("M -34 12 C -26 20 -12 24 2 18 C -10 14 -22 14 -34 12 Z", "url(#ember)", width=2.2)
             + path("M -30 28 L -6 30 M -18 36 L 8 36", line="#fff", width=2.4, opacity=0.8)),
    "moon": ("night", path("M 10 -36 A 36 36 0 1 0 30 22 A 30 30 0 0 1 10 -36 Z", "url(#sun)")
             + "".join(at(x, y, path("M 0 -7 L 1.8 -1.8 L 7 0 L 1.8 1.8 L 0 7 L -1.8 1.8 L -7 0 L -1.8 -1.8 Z", "#fff", width=1.2), size=s)
                       for x, y, s in ((20, -12, 1.2), (30, 4, 0.8), (12, 8, 0.7)))),
    "storm": ("dusk", path("M -30 0 C -40 -16 -24 -28 -14 -22 C -8 -38 18 -36 20 -20 C 36 -22 40 -2 28 0 Z", "url(#steel)")
              + path("M 4 -4 L -12 18 L -1 18 L -8 40 L 16 10 L 4 10 L 12 -4 Z", "url(#sun)")),
    "roll": ("steel", at(-2, 1, size=0.9, body=path("M 24 -17 A 29 29 0 1 0 10 27", line=LINE, width=13) + path("M 24 -17 A 29 29 0 1 0 10 27", line="#2f7a5c", width=7.5)
             + path("M 40 -25 L 35 4 L 11 -10 Z", "#79c58a") + at(0, 2, path("M 0 14 C -16 4 -12 -12 0 -16 C 12 -12 16 4 0 14 Z", "url(#leaf)", width=2.2)))),
}


def skill(ground, symbol):
    return circle(46, f"url(#{ground})", width=2.5) + shine(42) + symbol


# The cells of the one picture, by the units that they take on the screen.
def ring(radius, width=5):
    return (circle(radius - width / 2, "none", LINE, width + 2.5) + circle(radius - width / 2, "none", GOLD, width)
            + circle(radius - width / 2 + width * 0.22, "none", PALE, width * 0.28))


def base():
    marks = around(4, path("M -7 -74 L 0 -82 L 7 -74", line=PALE, width=3, opacity=0.75))
    return (circle(94, "#10162a", opacity=0.34) + circle(93, "none", GOLD, 1.6, 0.75) + circle(62, "none", PALE, 1, 0.3) + marks)


def knob(symbol):
    return circle(43, "url(#dusk)", width=2.5) + ring(45, 4) + shine(36) + symbol


def attack(ground, flames=""):
    blades = at(0, 0, BLADE, turn=45, size=0.98) + at(0, 0, BLADE, turn=-45, size=0.98)
    return circle(56, f"url(#{ground})", width=3) + flames + blades + ring(59, 6) + shine(48)


def button(symbol, ground="dusk"):
    return circle(34, f"url(#{ground})", width=2) + symbol + ring(36, 3.4)


HORSE = path("M -13 22 C -16 4 -14 -8 -6 -16 L -5 -25 L 2 -18 C 12 -14 18 -4 22 4 L 17 11 C 11 10 7 8 3 5 C 3 12 8 16 9 22 Z", "url(#gold)")
BOOT = path("M -8 -22 L 8 -22 L 8 4 C 16 8 22 10 23 18 L -9 18 Z", "url(#gold)") + path("M -9 18 L 23 18 L 23 23 L -9 23 Z", "#8a4f30", width=2.2)
FLAMES = around(9, path("M -12 -22 C -14 -36 -4 -38 -2 -52 C 4 -40 14 -36 12 -22 Z", "url(#ember)", width=1.6))
FEATHERS = path("M -26 12 C -20 -10 -2 -22 26 -24 C 18 -10 8 0 -4 4 C 2 5 6 5 10 4 C 0 14 -12 16 -26 12 Z", "url(#steel)", width=2.2)
ARROW = path("M 0 -18 L 13 -2 L 5 -2 L 5 12 L -5 12 L -5 -2 L -13 -2 Z", "url(#gold-down)", width=2.4)
SWAP = (path("M -20 -6 L 8 -6 L 8 -14 L 22 -2 L 8 10 L 8 2 L -20 2 Z", "url(#gold-down)", width=2.2))
TARGET = (circle(17, "none", LINE, 7) + circle(17, "none", PALE, 3.4) + around(4, path("M 0 -25 L 0 -12", line=LINE, width=7) + path("M 0 -25 L 0 -12", line=PALE, width=3.4))
          + circle(4.2, "#f2604c", width=1.6))


def face(symbol, ground):
    return circle(30, f"url(#{ground})", width=2) + symbol + ring(32, 3)


BOLT = "M 4 -26 L -15 4 L -2 4 L -8 26 L 16 -6 L 3 -6 L 10 -26 Z"
BLADES = at(0, 0, BLADE, turn=45, size=0.5) + at(0, 0, BLADE, turn=-45, size=0.5)
CELLS = {
    "base": (190, base()),
    "hud_mountup": (96, knob(HORSE)),
    "unmount": (96, knob(BOOT)),
    "hud_putong": (124, attack("ember")),
    "hud_putong1": (124, attack("night", FLAMES)),
    "frame": (96, ring(47, 5)),
    "shade": (96, circle(45, "#0a0e1c", opacity=0.72)),
    "empty": (96, circle(46, "#10162a", opacity=0.42)),
    "glow": (150, circle(52, "#ffdc88", opacity=0.75).replace("/>", ' filter="url(#soft)"/>')),
    "change": (76, button(TARGET)),
    "switch": (76, button(SWAP, "leaf")),
    "fly-up": (96, knob(at(0, 4, FEATHERS, size=0.95) + at(18, -18, ARROW, size=0.6))),
    "fly-down": (96, knob(at(0, -8, FEATHERS, size=0.95) + at(14, 20, ARROW, turn=180, size=0.6))),
    "fly-dash": (96, knob(at(4, 0, FEATHERS) + path("M -32 20 L -8 22 M -26 27 L 0 28", line=PALE, width=3))),
    "auto-stop": (68, face(at(0, 0, BLADES, size=1.05), "dusk")),
    "auto-active": (68, face(at(0, 0, BLADES, size=1.05), "ember") + around(12, path("M 0 -29 L 0 -26", line="#fff6da", width=3))),
    "auto-pause": (68, face(path("M -10 -12 L -4 -12 L -4 12 L -10 12 Z M 4 -12 L 10 -12 L 10 12 L 4 12 Z", "url(#gold-down)", width=2.4), "dusk")),
    "xp-empty": (84, circle(37, "url(#dusk)", width=2) + at(0, 2, path(BOLT, PALE, width=0, opacity=0.22), size=0.9) + ring(39, 4)),
    "xp-full": (84, circle(35, "url(#sun)", width=1.5) + at(0, 2, path(BOLT, "#fffdf0"), size=0.9)),
    "knob": (70, circle(31, "url(#gold)", width=2.5) + shine(25)),
    "rail": (84, circle(40, "#10162a", opacity=0.45) + circle(39, "none", GOLD, 1.6, 0.7)),
    "medal": (90, circle(41, "url(#dusk)", width=2) + ring(44, 5)),
    "badge": (38, path("M 0 -17 L 15 -8 L 15 8 L 0 17 L -15 8 L -15 -8 Z", "url(#ember)", line=GOLD, width=2.6)),
    "lock": (40, path("M -8 -2 L -8 -8 A 8 8 0 0 1 8 -8 L 8 -2", line=PALE, width=3.4) + path("M -12 -2 L 12 -2 L 12 14 L -12 14 Z", "url(#gold-down)", width=2)),
}

# What there is to do.
DOORS = {
    "grotto": ("night", path("M 0 -24 L 0 -12 M 0 13 L 0 24", line=GOLD, width=2.4)
              + path("M -9 -10 C -18 -4 -18 6 -9 12 L 9 12 C 18 6 18 -4 9 -10 Z", "url(#ember)", width=2.2)
              + path("M -4 -9 C -7 -3 -7 5 -4 11 M 4 -9 C 7 -3 7 5 4 11", line="#8a2c20", width=1.4)
              + path("M -8 -13 L 8 -13 L 8 -9 L -8 -9 Z M -8 11 L 8 11 L 8 15 L -8 15 Z", "url(#gold-down)", width=1.8)),
    "hunt": ("leaf", path("M -3 8 L -4 23 M 3 8 L 4 23", width=2.4) + path("M 6 2 C 16 -6 0 -12 9 -19", line=LINE, width=7.5)
               + path("M -19 9 C -12 -7 4 -7 11 1 C 8 10 -6 13 -19 9 Z", "url(#steel)", width=2.2)
               + path("M 6 2 C 16 -6 0 -12 9 -19", line="#f4f7ff", width=4) + path("M 10 -21 L 23 -17 L 10 -16 Z", "url(#gold)", width=1.8)),
    "arena": ("ember", path("M -19 -19 L -9 -10 L 0 -12 L 9 -10 L 19 -19 L 17 3 L 7 12 L 4 19 L -4 19 L -7 12 L -17 3 Z", "url(#steel)", width=2.4)
              + path("M -11 -2 L -5 2 M 11 -2 L 5 2", line="#b8485a", width=3.2) + path("M -3 14 L 3 14 L 0 18 Z", LINE, width=1)),
    "shop": ("dusk", at(0, 7, path("M -20 -4 C -14 2 14 2 20 -4 C 22 6 14 11 0 11 C -14 11 -22 6 -20 -4 Z", "url(#gold-down)", width=2.4))
             + at(0, -2, path("M -9 5 A 9 9 0 0 1 9 5 Z", "url(#sun)", width=2.2)) + path("M -12 -14 L -12 -20 M -15 -17 L -9 -17", line="#fff", width=1.8)),
    "picture": ("water", path("M -20 -9 L -10 -9 L -6 -15 L 6 -15 L 10 -9 L 20 -9 L 20 14 L -20 14 Z", "url(#steel)", width=2.4)
                + at(0, 2, circle(8.5, "url(#dusk)", width=2.2) + circle(4, "#8ed4f4", width=0)) + at(15, -5, circle(1.8, "#f2604c", width=0))),
}

WIDTH, SCALE, GAP = 1024, 2, 3


def sheet():
    """Cells side by side, in rows, from above."""
    x = y = row = 0
    body, places = "", {}
    for name, (size, drawing) in sorted(CELLS.items(), key=lambda cell: -cell[1][0]):
        if x + size > WIDTH / SCALE:
            x, y, row = 0, y + row + GAP, 0
        body += at(x + size / 2, y + size / 2, drawing)
        places[name] = (x, y, size)
        x, row = x + size + GAP, max(row, size)
    height = (y + row) * SCALE
    panel = os.path.join(CONTENT, "panel", "mainwindowpanel.bundle")
    draw(os.path.join(panel, "hud.png"), WIDTH, height, SCALE, body)
    for name, (left, top, size) in places.items():
        pixels = [left * SCALE, height - (top + size) * SCALE, size * SCALE, size * SCALE]
        with open(os.path.join(panel, name + ".data"), "w") as file:
            file.write('{"type": "engine.Sprite", "fields": {"texture": ":hud", "pixels": %s, "pixelsPerUnit": %d}}\n'
                       % (pixels, SCALE))
    with open(os.path.join(panel, "sprites.data"), "w") as file:
        file.write('{"type": "Ombrin.SpriteAsset", "fields": {"sprites": [%s]}}\n'
                   % ", ".join(f'":{name}"' for name in sorted(places)))


for icon, (ground, symbol) in SKILLS.items():
    draw(os.path.join(CONTENT, "texture", "icon", icon + ".bundle", icon + ".png"), 96, 96, 1, at(48, 48, skill(ground, symbol)))
sheet()
for door, (ground, symbol) in DOORS.items():
    draw(os.path.join(CONTENT, "panel", "operationactivitypanel.bundle", door + ".png"), 128, 128, SCALE, at(32, 32, face(symbol, ground)))

# Light from all edges of the screen, to be coloured and stretched.
EDGE = ('<radialGradient id="edge" cx="0.5" cy="0.5" r="0.72"><stop offset="0.62" stop-color="#fff" stop-opacity="0"/>'
        '<stop offset="1" stop-color="#fff"/></radialGradient><rect width="256" height="144" fill="url(#edge)"/>')
draw(os.path.join(CONTENT, "..", "..", "..", "resources", "interface", "edge.png"), 256, 144, 1, EDGE)

# The door to far places: a folded map with a way to a red mark.
MAP = (path("M -38 -24 L -14 -32 L 12 -24 L 38 -32 L 38 24 L 12 32 L -14 24 L -38 32 Z", "#f0dcae") + path("M -14 -32 L 12 -24 L 12 32 L -14 24 Z", "#dcc08a")
       + path("M -26 -2 Q -20 -12 -12 -4 T 4 4", "#7cc0e6", line="#4d93c4", width=5) + path("M -28 18 L -18 10 M -12 12 L -2 14 M 4 10 L 12 2", line="#a5583c", width=4)
       + path("M 20 4 C 8 -10 10 -26 20 -26 C 30 -26 32 -10 20 4 Z", "url(#rose)") + at(20, -15, circle(4, "#fff6e8", width=0)))
draw(os.path.join(CONTENT, "panel", "maininterfacepanel.bundle", "map.png"), 96, 96, 1, at(48, 48, MAP))

# Whoever holds this speaks to the others.
MICROPHONE = (path("M -7 -12 A 7 7 0 0 1 7 -12 L 7 0 A 7 7 0 0 1 -7 0 Z", "#e6edfa", line="none", width=0)
              + path("M -13 -2 A 13 13 0 0 0 13 -2 M 0 11 L 0 19 M -7 19 L 7 19", line="#e6edfa", width=3))
draw(os.path.join(CONTENT, "panel", "chatpanel.bundle", "speak.png"), 64, 64, 1.4, at(23, 23, MICROPHONE))
