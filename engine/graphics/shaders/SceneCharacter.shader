name Scene/Character
tag RenderType Opaque
#include surface.lines
// 1 for a figure on the interface, where there is no fog.
number is_avatar 0
number _Alpha 1
number _GrayFactor 0
number _GrayWeaponFactor 0
vector _AddColor 0 0 0 1
// The bright edge of a figure that was hit: the smaller the number, the further it reaches inwards.
number _RimIntensity 0
number _RimSize 1.5
number _Illumination 1

vertex:
#include surface.glsl

fragment:
// A figure's own shadow falls on the ground, not on its hem.
#undef USE_SHADOW_EFFECT
#include lit.glsl
void main() {
    if (_Alpha < 1.0)
        LetThrough(_Alpha);
    vec3 facing = normalize(normal);
    // Bright, but still to be told apart.
    vec3 lit = Lit(Surface().rgb, facing) * mix(1.0, _Illumination, 0.3) + _AddColor.rgb;
    if (_RimIntensity > 0.0) {
        float edge = 1.0 - max(dot(facing, normalize(_CameraPosition.xyz - place)), 0.0);
        lit += vec3(_RimIntensity / 5.0 * pow(edge, 1.5 + _RimSize));
    }
    lit = mix(lit, vec3(dot(lit, vec3(0.299, 0.587, 0.114))), clamp(max(_GrayFactor, _GrayWeaponFactor), 0.0, 1.0));
    pixel = vec4(is_avatar > 0.5 ? lit : InFog(lit), 1.0);
}
