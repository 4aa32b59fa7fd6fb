// A film in front of black: in a texture, or behind all that a camera sees.
name Engine/Film
queue background
cull off
depthWrite off
texture _MainTex black
vector _MainTex_ST 1 1 0 0

vertex:
out vec2 uv;
void main() {
    uv = Position.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = vec4(Position.xy * 2.0 - 1.0, 1.0, 1.0);
}

fragment:
in vec2 uv;
out vec4 pixel;
void main() {
    bool isInside = uv == clamp(uv, 0.0, 1.0);
    pixel = vec4(isInside ? texture(_MainTex, uv).rgb : vec3(0.0), 1.0);
}
