name UI/Unlit/Transparent
#include canvas.lines
// A colour without red stands for grey. _Percent takes the colours away by parts.
number _Percent 0

vertex:
#include canvas.glsl

fragment:
#include clip.glsl
in vec2 uv;
in vec4 colour;
in vec2 place;
out vec4 pixel;
void main() {
    ClipToMask(place);
    vec4 picture = texture(_MainTex, uv);
    bool isGrey = colour.r < 0.01 && colour.g > 0.01;
    vec3 grey = vec3(Brightness(picture.rgb));
    pixel = isGrey ? vec4(grey, picture.a * colour.a) : picture * colour;
    pixel.rgb = mix(pixel.rgb, grey, clamp(_Percent, 0.0, 1.0));
}
