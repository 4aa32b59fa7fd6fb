name UI/Default
queue transparent
blend alpha
cull off
depthWrite off
texture _MainTex white
vector _Color 1 1 1 1
// Left, bottom, right and top in the space of the canvas: what lies outside is cut off.
vector _ClipRect -1e9 -1e9 1e9 1e9

vertex:
#include camera.glsl
out vec2 uv;
out vec4 colour;
out vec2 place;
void main() {
    uv = Uv0.xy;
    colour = Colour * _Color;
    place = Position.xy;
    gl_Position = _ViewProjection * ObjectToWorld * vec4(Position, 1.0);
}

fragment:
in vec2 uv;
in vec4 colour;
in vec2 place;
out vec4 pixel;
void main() {
    if (any(lessThan(place, _ClipRect.xy)) || any(greaterThan(place, _ClipRect.zw)))
        discard;
    pixel = texture(_MainTex, uv) * colour;
}
