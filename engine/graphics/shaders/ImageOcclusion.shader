// How much of the light from all around reaches each pixel past its neighbours.
name Image/Occlusion
#include image.lines
#include depth.lines
// How far neighbours count, in world units, and how dark it gets.
vector _Occlusion 0.5 1 0 0

vertex:
#include image.glsl

fragment:
in vec2 uv;
out vec4 pixel;
#include depth.glsl
void main() {
    pixel = vec4(1.0);
    if (IsSky(uv))
        return;
    vec3 place = PlaceAt(uv);
    vec3 facing = FacingAt(uv, place);
    float reach = _Occlusion.x;
    float depth = (_ToClip * vec4(place, 1.0)).w;
    vec2 size = min(0.5 * reach * vec2(_ToClip[0][0], _ToClip[1][1]) / depth, vec2(0.2));
    const int Count = 12;
    float hidden = 0.0;
    for (int i = 0; i < Count; ++i) {
        float part = (float(i) + 0.5) / float(Count);
        float angle = 6.2831853 * (Scattered() + part * 5.0);
        vec3 way = PlaceAt(uv + vec2(cos(angle), sin(angle)) * size * part) - place;
        float far = length(way);
        // What hardly rises above the surface is the surface itself.
        hidden += max(dot(way, facing) / max(far, 1e-4) - 0.15, 0.0) * max(1.0 - far / reach, 0.0);
    }
    pixel.rgb = vec3(max(1.0 - hidden * 4.0 / float(Count) * _Occlusion.y, 0.0));
}
