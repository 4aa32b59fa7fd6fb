name Image/Finish
#include image.lines
texture _Glow black
number _GlowIntensity 0
vector _Filter 1 1 1 1
number _Contrast 1
number _Saturation 1

vertex:
#include image.glsl

fragment:
in vec2 uv;
out vec4 pixel;
void main() {
    vec4 picture = texture(_MainTex, uv);
    vec3 colour = picture.rgb;
    if (_GlowIntensity > 0.0)
        colour += texture(_Glow, uv).rgb * _GlowIntensity;
    colour = (colour * _Filter.rgb - 0.5) * _Contrast + 0.5;
    colour = mix(vec3(dot(colour, vec3(0.299, 0.587, 0.114))), colour, _Saturation);
    pixel = vec4(max(colour, 0.0), picture.a);
}
