name Image/RadialBlur
#include image.lines
vector _Centre 0.5 0.5 0 0
number _Intensity 0.5

vertex:
#include image.glsl

fragment:
in vec2 uv;
out vec4 pixel;
void main() {
    vec2 step_ = (uv - _Centre.xy) * _Intensity * 0.02;
    vec4 sum = vec4(0.0);
    for (int i = 0; i < 10; ++i)
        sum += texture(_MainTex, uv - step_ * float(i));
    pixel = sum * 0.1;
}
