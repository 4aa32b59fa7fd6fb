// Nothing but the shadow that falls on it.
name Scene/ShadowOnly
queue transparent
blend alpha
depthWrite off
tag RenderType Transparent
#include surface.lines

vertex:
#include surface.glsl

fragment:
#include lit.glsl
void main() { pixel = vec4(0.0, 0.0, 0.0, (1.0 - ShadowAt(place, onShadowMap)) * colour.a); }
