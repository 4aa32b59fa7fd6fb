name Scene/Unlit
tag RenderType Opaque
texture _MainTex white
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
    pixel = texture(_MainTex, uv) * colour;
    pixel.rgb = mix(_FogColour.rgb, pixel.rgb, FogLeaves(place));
}
