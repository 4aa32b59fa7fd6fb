name Scene/Transparent
queue transparent
blend alpha
depthWrite off
tag RenderType Transparent
#include surface.lines

vertex:
#include surface.glsl

fragment:
#include lit.glsl
void main() {
    vec4 surface = Surface();
    pixel = vec4(InFog(Lit(surface.rgb, normalize(normal))), surface.a);
}
