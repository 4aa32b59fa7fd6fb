// What the scene around a pixel does to it: less light in corners, mirrored things on level ground, and fog over it all.
name Image/Surroundings
#include image.lines
#include depth.lines
keywords OCCLUSION REFLECTION FOG
texture _Occluded white
// How strong reflections are, and how far away a mirrored thing can be.
vector _Mirror 0.5 20 0 0
vector _Haze 0.5 0.5 0.5 1
// How dense it is, where it begins, and whether it hides the sky.
vector _HazeRange 0.01 0 0 0

vertex:
#include image.glsl

fragment:
in vec2 uv;
out vec4 pixel;
#include depth.glsl

vec3 OnPicture(vec3 place) {
    vec4 clip = _ToClip * vec4(place, 1.0);
    return vec3(clip.xy / clip.w * 0.5 + 0.5, clip.w);
}

// The colour that a way meets, and how sure that is.
vec4 Met(vec3 place, vec3 way) {
    const int Steps = 32;
    float last = 0.0;
    for (int i = 1; i <= Steps; ++i) {
        float part = (float(i) - Scattered()) / float(Steps);
        float far = part * part * _Mirror.y;
        vec3 point = place + way * far;
        vec3 at = OnPicture(point);
        if (at.z <= 0.0 || at.x < 0.0 || at.x > 1.0 || at.y < 0.0 || at.y > 1.0)
            break;
        float behind = PlaceAt(at.xy).z - point.z;
        // Far behind it the way may have passed unseen.
        if (behind > 0.0 && behind < (far - last) * 2.0 + 0.1 && !IsSky(at.xy)) {
            float low = last, high = far;
            for (int k = 0; k < 5; ++k) {
                float middle = (low + high) * 0.5;
                point = place + way * middle;
                at = OnPicture(point);
                if (PlaceAt(at.xy).z > point.z)
                    high = middle;
                else
                    low = middle;
            }
            vec2 edge = smoothstep(vec2(0.0), vec2(0.1), at.xy) * smoothstep(vec2(0.0), vec2(0.1), 1.0 - at.xy);
            return vec4(textureLod(_MainTex, at.xy, 0.0).rgb, edge.x * edge.y * (1.0 - part * part));
        }
        last = far;
    }
    return vec4(0.0);
}

void main() {
    pixel = texture(_MainTex, uv);
    bool isSky = IsSky(uv);
    vec3 place = PlaceAt(uv);
#ifdef OCCLUSION
    pixel.rgb *= texture(_Occluded, uv).rgb;
#endif
#ifdef REFLECTION
    vec3 facing = FacingAt(uv, place);
    if (!isSky && dot(facing, _CameraUp.xyz) > 0.97) {
        vec3 look = normalize(place);
        vec4 met = Met(place + _CameraUp.xyz * 0.02, reflect(look, _CameraUp.xyz));
        // The flatter one looks, the more is mirrored.
        float flatness = pow(1.0 - max(dot(-look, _CameraUp.xyz), 0.0), 2.0);
        pixel.rgb = mix(pixel.rgb, met.rgb, met.a * _Mirror.x * flatness);
    }
#endif
#ifdef FOG
    float thickness = isSky ? _HazeRange.z : 1.0 - exp(-_HazeRange.x * max(length(place) - _HazeRange.y, 0.0));
    pixel.rgb = mix(pixel.rgb, _Haze.rgb, thickness * _Haze.a);
#endif
}
