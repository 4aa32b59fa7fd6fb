// Draws the casters of a shadow map: dark where the light does not get through.
name Xj/System/CommandShadowDepth
tag RenderType Opaque
keywords SKINNED BAKED
cull off
depthTest off
depthWrite off
texture _MainTex white
vector _MainTex_ST 1 1 0 0
vector _Color 1 1 1 1
number _Cutoff 0
#include baked.lines

vertex:
#include camera.glsl
#include skin.glsl
#ifdef BAKED
#include baked.glsl
#else
vec3 BakedPlace() { return Position; }
#endif
out vec2 uv;
void main() {
    uv = Uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = _ViewProjection * ObjectToWorld * Carried(vec4(BakedPlace(), 1.0));
}

fragment:
in vec2 uv;
out vec4 pixel;
void main() {
    if (_Cutoff > 0.0 && texture(_MainTex, uv).a * _Color.a < _Cutoff)
        discard;
    pixel = vec4(0.0, 0.0, 0.0, 1.0);
}
