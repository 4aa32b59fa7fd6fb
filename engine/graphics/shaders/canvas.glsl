// The vertex program of what stands on a canvas.
#include camera.glsl
out vec2 uv;
out vec4 colour;
out vec2 place;
out float light;
void main() {
    uv = Uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    colour = Colour * _Color;
    place = Position.xy;
    // What a colour of eight bits cannot say.
    light = Uv0.z;
    gl_Position = _ViewProjection * ObjectToWorld * vec4(Position, 1.0);
}
