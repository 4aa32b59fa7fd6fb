name Sample/Stripes
tag RenderType Opaque
vector _MainTex_ST 1 1 0 0
vector _Color 1 1 1 1

vertex:
#include effect.glsl

fragment:
#include camera.glsl
#include fog.glsl
in vec2 uv;
in vec4 colour;
in vec3 place;
out vec4 pixel;
void main() {
    pixel = vec4(colour.rgb * (fract(uv.x * 8.0) < 0.5 ? 1.0 : 0.6), colour.a);
    pixel.rgb = mix(_FogColour.rgb, pixel.rgb, FogLeaves(place));
}
