// What stands between the camera and the player: clearest in the middle of the picture.
name Xj/Scene/GradualTransparent
queue transparent
blend alpha
depthWrite off
tag RenderType Transparent
#include surface.lines
number _MinTransparent 0.4
// Kept with the material; the change itself is at once.
number _CountDownTime 0

vertex:
#include surface.glsl

fragment:
#include lit.glsl
void main() {
    vec4 surface = Surface();
    float fromMiddle = length(gl_FragCoord.xy * _TargetSize.zw - 0.5);
    float alpha = mix(_MinTransparent, 1.0, smoothstep(0.3, 0.7, fromMiddle));
    pixel = vec4(InFog(Lit(surface.rgb, normalize(normal))), surface.a * alpha);
}
