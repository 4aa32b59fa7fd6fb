name Engine/Copy
queue overlay
cull off
depthTest off
depthWrite off
texture _MainTex white
vector _MainTex_ST 1 1 0 0

vertex:
out vec2 uv;
void main() {
    uv = Position.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = vec4(Position.xy * 2.0 - 1.0, 0.0, 1.0);
}

fragment:
in vec2 uv;
out vec4 pixel;
void main() {
    pixel = texture(_MainTex, uv);
}
