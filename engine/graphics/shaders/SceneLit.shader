name Scene/Lit
tag RenderType Opaque
#include surface.lines

vertex:
#include surface.glsl

fragment:
#include lit.glsl
void main() {
    vec4 surface = Surface();
    pixel = vec4(InFog(Lit(surface.rgb, normalize(normal))), surface.a);
}
