name Image/DepthOfField
#include image.lines
texture _Soft black
#include depth.lines
// How far the sharpest place is, and how fast it gets softer.
vector _Focus 10 0.05 0 0

vertex:
#include image.glsl

fragment:
in vec2 uv;
out vec4 pixel;
#include depth.glsl
void main() {
    float softness = clamp(abs(-PlaceAt(uv).z - _Focus.x) * _Focus.y, 0.0, 1.0);
    pixel = mix(texture(_MainTex, uv), texture(_Soft, uv), softness);
}
