name Effect/Alpha
blend alpha
#include effect.lines

vertex:
#include effect.glsl

fragment:
#include glow.glsl
void main() {
    vec4 effect = Effect();
    pixel = vec4(mix(_FogColour.rgb, effect.rgb, FogLeaves(place)), effect.a);
}
