name Effect/Additive
blend add
#include effect.lines

vertex:
#include effect.glsl

fragment:
#include glow.glsl
void main() {
    vec4 effect = Effect();
    pixel = vec4(effect.rgb, effect.a * FogLeaves(place));
}
