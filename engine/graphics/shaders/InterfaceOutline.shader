name Xj/UI/OutlineEx
#include canvas.lines
vector _OutlineColor 0 0 0 1
// In units of the text, whatever its size on the canvas: Uv1.zw is how far the texture moves in one. Each triangle reaches
// that much further than its letter, whose own part of the texture lies between Uv1 and Uv2. Where Uv2.z is 1 it is the
// letter itself, over the lines of all.
number _OutlineWidth 1

vertex:
#include camera.glsl
out vec2 uv;
out vec4 colour;
out vec2 place;
out vec4 letter;
out vec2 unit;
out float isLetter;
void main() {
    uv = Uv0.xy;
    colour = Colour * _Color;
    place = Position.xy;
    letter = vec4(Uv1.xy, Uv2.xy);
    unit = Uv1.zw;
    isLetter = Uv2.z;
    gl_Position = _ViewProjection * ObjectToWorld * vec4(Position, 1.0);
}

fragment:
#include clip.glsl
in vec2 uv;
in vec4 colour;
in vec2 place;
in vec4 letter;
in vec2 unit;
in float isLetter;
out vec4 pixel;

// The neighbours in the texture belong to other letters.
vec4 LetterAt(vec2 at) {
    bool isInside = all(greaterThanEqual(at, letter.xy)) && all(lessThanEqual(at, letter.zw));
    return isInside ? textureLod(_MainTex, at, 0.0) : vec4(0.0);
}

void main() {
    ClipToMask(place);
    if (isLetter > 0.5) {
        pixel = textureLod(_MainTex, uv, 0.0) * colour;
        return;
    }
    float around = LetterAt(uv).a;
    for (int i = 0; i < 12; ++i) {
        float angle = float(i) * 0.5235988;
        around = max(around, LetterAt(uv + vec2(cos(angle), sin(angle)) * unit * _OutlineWidth).a);
    }
    pixel = vec4(_OutlineColor.rgb, around * _OutlineColor.a * colour.a);
}
