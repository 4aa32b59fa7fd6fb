name RenderTexture/IconRender
queue overlay
cull off
depthTest off
depthWrite off
texture _MainTex white
// Left, bottom, right and top of the part of the target that is drawn, from 0 to 1.
vector _DrawRect 0 0 1 1

vertex:
out vec2 uv;
void main() {
    uv = Position.xy;
    gl_Position = vec4(mix(_DrawRect.xy, _DrawRect.zw, Position.xy) * 2.0 - 1.0, 0.0, 1.0);
}

fragment:
in vec2 uv;
out vec4 pixel;
void main() {
    pixel = texture(_MainTex, uv);
}
