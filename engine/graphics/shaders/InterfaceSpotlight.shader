name UI/Spotlight
#include canvas.lines
// A hole with soft edges: its middle in the space of the canvas, and its half width and height.
vector _Center 0 0 0 0
number _SilderX 1000
number _SilderY 1000

vertex:
#include canvas.glsl

fragment:
#include clip.glsl
in vec2 uv;
in vec4 colour;
in vec2 place;
out vec4 pixel;
void main() {
    ClipToMask(place);
    vec2 away = abs(place - _Center.xy) / max(vec2(_SilderX, _SilderY), vec2(0.001));
    pixel = texture(_MainTex, uv) * colour;
    pixel.a *= smoothstep(0.9, 1.0, max(away.x, away.y));
}
