name Xj/UI/Avatar
#include canvas.lines
// Shows what a camera drew of a figure.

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
    pixel = texture(_MainTex, uv) * colour;
}
