// Many figures in one drawing, each at its own point of a clip.
name Scene/Crowd
tag RenderType Opaque
#include surface.lines
#include baked.lines
// Whether the figure was just hit.
instanced _Flash

vertex:
#include corner.glsl
#include baked.glsl
out float flash;

void main() {
    PassOn(BakedPlace(), BakedFacing());
    flash = _Flash;
}

fragment:
#include lit.glsl
in float flash;
void main() {
    vec4 surface = Surface();
    pixel = vec4(InFog(mix(Lit(surface.rgb, normalize(normal)), vec3(1.0), flash * 0.6)), surface.a);
}
