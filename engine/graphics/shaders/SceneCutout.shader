// Leaves and fences: seen from both sides, with holes where the texture is clear.
name Scene/Cutout
queue alphaTest
cull off
tag RenderType TransparentCutout
#include surface.lines
number _Cutoff 0.5

vertex:
#include surface.glsl

fragment:
#include lit.glsl
void main() {
    vec4 surface = Surface();
    if (surface.a < _Cutoff)
        discard;
    vec3 facing = normalize(normal) * (gl_FrontFacing ? 1.0 : -1.0);
    pixel = vec4(InFog(Lit(surface.rgb, facing)), 1.0);
}
