// What stands between the camera and the player: a hole in it shows him.
name Xj/Scene/GradualTransparent
queue transparent
blend alpha
tag RenderType Transparent
#include surface.lines
number _MinTransparent 0.4
// Kept with the material; the change itself is at once.
number _CountDownTime 0

vertex:
#include surface.glsl

fragment:
#include lit.glsl
uniform vec4 _PlayerPosition;
void main() {
    vec4 surface = Surface();
    // He is in the middle of the picture.
    vec2 aside = (gl_FragCoord.xy * _TargetSize.zw - 0.5) * vec2(_TargetSize.x * _TargetSize.w, 1.0);
    float far = distance(place, _CameraPosition.xyz);
    float hides = smoothstep(0.5, 0.15, length(aside)) * step(far, distance(_PlayerPosition.xyz, _CameraPosition.xyz));
    // So near it would fill the picture.
    hides = max(hides, smoothstep(6.5, 3.5, far));
    surface.a *= mix(1.0, _MinTransparent, hides);
    // It would still cover the rest of the thing.
    if (surface.a < 0.05)
        discard;
    pixel = vec4(InFog(Lit(surface.rgb, normalize(normal))), surface.a);
}
