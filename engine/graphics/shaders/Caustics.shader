// The net of light on the ground of clear water. For a projector.
name Xj/Water/Caustics
queue transparent
blend add
depthWrite off
texture _Caustic black
number _CausticsScale 0.33
number _CausticIntensity 1
number _CausticsIntensity 1
vector _CausticColor 1 1 1 1
// The surface of the water, and how deep the light reaches; 0 is as far as there is ground.
number _HeightCut 0
number _UnderwaterCut 0

vertex:
#include camera.glsl
out vec3 place;
out vec3 normal;
void main() {
    vec4 world = ObjectToWorld * vec4(Position, 1.0);
    place = world.xyz;
    normal = mat3(ObjectToWorld) * Normal;
    gl_Position = _ViewProjection * world;
}

fragment:
#include camera.glsl
in vec3 place;
in vec3 normal;
out vec4 pixel;
void main() {
    float depth = _HeightCut - place.y;
    if (depth < 0.0 || (_UnderwaterCut > 0.0 && depth > _UnderwaterCut))
        discard;
    // Two nets that drift through one another: what both have in common flickers as light under waves does.
    vec2 net = place.xz * _CausticsScale, drift = _Time.x * vec2(0.021, 0.013);
    vec3 light = min(texture(_Caustic, net + drift).rgb, texture(_Caustic, net.yx * 0.87 - drift).rgb);
    light *= _CausticColor.rgb;
    pixel = vec4(light * max(normalize(normal).y, 0.0) * _CausticIntensity * _CausticsIntensity, 1.0);
}
