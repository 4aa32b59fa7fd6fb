name Image/Bright
#include image.lines
number _Threshold 0.9

vertex:
#include image.glsl

fragment:
in vec2 uv;
out vec4 pixel;
void main() {
    vec3 colour = texture(_MainTex, uv).rgb;
    float brightest = max(colour.r, max(colour.g, colour.b));
    pixel = vec4(colour * max(brightest - _Threshold, 0.0) / max(brightest, 1e-4), 1.0);
}
