// Grass, seen from both sides. Its root is where its picture ends below, at the height 0: there it stands fast.
name Scene/Grass
queue alphaTest
cull off
tag RenderType TransparentCutout
#include surface.lines
number _Cutoff 0.5
// How strongly something touched it: it leans and swings by so many degrees.
number _Wight 0
// How far it sways in the wind, in degrees.
number _Sway 4

vertex:
#include corner.glsl
// Who walks through it, and how far around them it gives way.
uniform vec4 _PlayerPosition;
const float Reach = 1.2;

void main() {
    PassOn(Position, Normal);
    // Little light gets down between the blades.
    colour.rgb *= mix(0.4, 1.0, clamp(Uv0.y, 0.0, 1.0));
    float height = max(Uv0.y, 0.0) * length(ObjectToWorld[1].xyz * Position.y);
    float gust = _Time.x * 1.7 + dot(place.xz, vec2(0.35, 0.21));
    float lean = radians(_Sway * sin(gust) + _Wight * (0.6 + 0.4 * sin(_Time.x * 9.0)));
    vec2 side = vec2(0.8, 0.6) * tan(clamp(lean, -1.2, 1.2));

    vec3 away = place - _PlayerPosition.xyz;
    float near = clamp(1.0 - length(away.xz) / Reach, 0.0, 1.0) * step(abs(away.y), 2.0);
    // Less right below them, where the two sides of a blade would part.
    side += away.xz / max(length(away.xz), 0.3) * near * 1.5;

    // It bends, and does not grow.
    vec3 offset = vec3(side.x, 0.0, side.y) * height;
    offset.y = height * (inversesqrt(1.0 + dot(side, side)) - 1.0);
    offset.xz *= inversesqrt(1.0 + dot(side, side));
    place += offset;
    gl_Position = _ViewProjection * vec4(place, 1.0);
}

fragment:
#include lit.glsl
void main() {
    vec4 surface = Surface();
    if (surface.a < _Cutoff)
        discard;
    pixel = vec4(InFog(Lit(surface.rgb, normalize(normal))), 1.0);
}
