// For both programs; camera.glsl comes first.
uniform vec4 _FogColour;
uniform vec4 _FogRange;

// The part of a colour that fog leaves.
float FogLeaves(vec3 place) {
    float d = distance(place, _CameraPosition.xyz);
    return clamp(_FogRange.x * d + _FogRange.y, 0.0, 1.0) * exp(-_FogRange.z * d - _FogRange.w * _FogRange.w * d * d);
}
