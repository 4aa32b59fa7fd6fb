// How much brighter or darker the picture has to be for its mean to be a middle grey. Blends into what held until now.
name Image/Exposure
#include image.lines
blend alpha
// The least, the most, and how much of the new value counts.
vector _Adapting 0.5 2 1 0

vertex:
#include image.glsl

fragment:
out vec4 pixel;
void main() {
    float mean = dot(textureLod(_MainTex, vec2(0.5), 16.0).rgb, vec3(0.299, 0.587, 0.114));
    pixel = vec4(vec3(clamp(0.45 / max(mean, 0.01), _Adapting.x, _Adapting.y)), _Adapting.z);
}
