// The vertex program of what changes a whole picture.
out vec2 uv;
void main() {
    uv = Position.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = vec4(Position.xy * 2.0 - 1.0, 0.0, 1.0);
}
