name Image/DepthOfField
#include image.lines
texture _Soft black
texture _CameraDepth white
// Clip space to camera space.
matrix _FromClip
// How far the sharpest place is, and how fast it gets softer.
vector _Focus 10 0.05 0 0

vertex:
#include image.glsl

fragment:
in vec2 uv;
out vec4 pixel;
void main() {
    vec4 seen = _FromClip * vec4(vec3(uv, texture(_CameraDepth, uv).r) * 2.0 - 1.0, 1.0);
    float softness = clamp(abs(-seen.z / seen.w - _Focus.x) * _Focus.y, 0.0, 1.0);
    pixel = mix(texture(_MainTex, uv), texture(_Soft, uv), softness);
}
