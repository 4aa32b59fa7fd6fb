name UI/Default
#include canvas.lines

vertex:
#include canvas.glsl

fragment:
#include clip.glsl
in vec2 uv;
in vec4 colour;
in vec2 place;
in float light;
out vec4 pixel;
void main() {
    ClipToMask(place);
    pixel = texture(_MainTex, uv) * colour;
    pixel.rgb += light;
}
