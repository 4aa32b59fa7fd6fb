// For the fragment programs of image effects that look at the scene. Places are the camera's: it looks along -z.
vec3 PlaceAt(vec2 at) {
    ivec2 size = textureSize(_CameraDepth, 0);
    ivec2 texel = clamp(ivec2(at * vec2(size)), ivec2(0), size - 1);
    vec3 onPicture = vec3((vec2(texel) + 0.5) / vec2(size), texelFetch(_CameraDepth, texel, 0).r);
    vec4 seen = _FromClip * vec4(onPicture * 2.0 - 1.0, 1.0);
    return seen.xyz / seen.w;
}

// Nothing was drawn there but the sky.
bool IsSky(vec2 at) { return textureLod(_CameraDepth, at, 0.0).r >= 1.0; }

// The nearer one: the other may lie beyond an edge.
vec3 Shorter(vec3 a, vec3 b) { return abs(a.z) < abs(b.z) ? a : b; }

vec3 FacingAt(vec2 at, vec3 place) {
    vec2 texel = 1.0 / vec2(textureSize(_CameraDepth, 0));
    vec3 across = Shorter(PlaceAt(at + vec2(texel.x, 0.0)) - place, place - PlaceAt(at - vec2(texel.x, 0.0)));
    vec3 upwards = Shorter(PlaceAt(at + vec2(0.0, texel.y)) - place, place - PlaceAt(at - vec2(0.0, texel.y)));
    return normalize(cross(across, upwards));
}

// From 0 to 1, in a pattern without a visible order.
float Scattered() { return fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))); }
