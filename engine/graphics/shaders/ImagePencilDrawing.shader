name Image/PencilDrawing
#include image.lines
vector _PencilColour 0 0 0 1
vector _BackgroundColour 1 1 1 1
// Size, correction, intensity, loss of the corners.
vector _Pencil 0.0005 0.35 1 0.35
// Fade to the background colour, fade with the picture, number of the stroke.
vector _Paper 0.2 1 0 0

vertex:
#include image.glsl

fragment:
in vec2 uv;
out vec4 pixel;
float BrightnessAt(vec2 at) { return dot(texture(_MainTex, at).rgb, vec3(0.299, 0.587, 0.114)); }
float Noise(vec2 at) { return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453); }

void main() {
    vec4 picture = texture(_MainTex, uv);
    // The hand shakes a little, anew with every stroke.
    vec2 hand = uv + (vec2(Noise(floor(uv.yx * 90.0) + _Paper.z), Noise(floor(uv * 90.0) - _Paper.z)) - 0.5) * 0.0016;
    float reach = max(_Pencil.x, 0.0004) * 2.0;
    vec2 across = vec2(reach, 0.0), upwards = vec2(0.0, reach * 1.8);
    vec2 slope = vec2(BrightnessAt(hand + across) - BrightnessAt(hand - across),
                      BrightnessAt(hand + upwards) - BrightnessAt(hand - upwards));
    float line = smoothstep(0.02, 0.3, length(slope) * (1.0 + _Pencil.y * 4.0));
    // Dark places are hatched.
    float dark = 1.0 - BrightnessAt(uv);
    vec2 dot_ = gl_FragCoord.xy;
    float hatch = smoothstep(0.6, 1.0, sin((dot_.x + dot_.y) * 1.1 + Noise(floor(dot_ / 3.0) + _Paper.z) * 2.0));
    float pencil = max(line, hatch * smoothstep(0.45, 0.9, dark) * 0.7);
    pencil *= clamp(_Pencil.z * (1.0 - _Pencil.w * dot(uv - 0.5, uv - 0.5) * 2.0), 0.0, 1.0);
    vec3 paper = mix(_BackgroundColour.rgb * (0.93 + 0.07 * Noise(floor(dot_ / 2.0))), _BackgroundColour.rgb, _Paper.x);
    pixel = vec4(mix(picture.rgb, mix(paper, _PencilColour.rgb, pencil), _Paper.y), picture.a);
}
