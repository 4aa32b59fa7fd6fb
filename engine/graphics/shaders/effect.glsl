// The vertex program of effects.
#include camera.glsl
out vec2 uv;
out vec4 colour;
out vec3 place;
void main() {
    vec4 world = ObjectToWorld * vec4(Position, 1.0);
    place = world.xyz;
    uv = Uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    colour = Colour * _Color;
    gl_Position = _ViewProjection * world;
}
