name Xj/UI/OutlineEx
#include canvas.lines
vector _OutlineColor 0 0 0 1
// In units of the canvas. Each triangle reaches that much further than its letter, whose own part of the texture lies
// between Uv1 and Uv2.
number _OutlineWidth 1

vertex:
#include camera.glsl
out vec2 uv;
out vec4 colour;
out vec2 place;
out vec4 letter;
void main() {
    uv = Uv0.xy;
    colour = Colour * _Color;
    place = Position.xy;
    letter = vec4(Uv1.xy, Uv2.xy);
    gl_Position = _ViewProjection * ObjectToWorld * vec4(Position, 1.0);
}

fragment:
#include clip.glsl
in vec2 uv;
in vec4 colour;
in vec2 place;
in vec4 letter;
out vec4 pixel;

// The neighbours in the texture belong to other letters.
vec4 LetterAt(vec2 at) {
    bool isInside = all(greaterThanEqual(at, letter.xy)) && all(lessThanEqual(at, letter.zw));
    return isInside ? textureLod(_MainTex, at, 0.0) : vec4(0.0);
}

void main() {
    ClipToMask(place);
    // How far the texture moves in one unit of the canvas.
    vec2 unit = vec2(length(vec2(dFdx(uv.x), dFdy(uv.x))) / max(length(vec2(dFdx(place.x), dFdy(place.x))), 1e-6),
                     length(vec2(dFdx(uv.y), dFdy(uv.y))) / max(length(vec2(dFdx(place.y), dFdy(place.y))), 1e-6));
    vec4 own = LetterAt(uv) * colour;
    float around = 0.0;
    for (int i = 0; i < 12; ++i) {
        float angle = float(i) * 0.5235988;
        around = max(around, LetterAt(uv + vec2(cos(angle), sin(angle)) * unit * _OutlineWidth).a);
    }
    float line = around * _OutlineColor.a * colour.a;
    float alpha = own.a + line * (1.0 - own.a);
    pixel = vec4((own.rgb * own.a + _OutlineColor.rgb * line * (1.0 - own.a)) / max(alpha, 1e-4), alpha);
}
