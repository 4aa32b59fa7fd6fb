// The vertex program of what is lit.
#include camera.glsl
#include lighting.glsl
#include skin.glsl
out vec2 uv;
out vec3 place;
out vec3 normal;
out vec4 colour;
out vec3 cornerLight;
out vec3 onShadowMap;
void main() {
    vec4 world = ObjectToWorld * Carried(vec4(Position, 1.0));
    place = world.xyz;
    normal = normalize(mat3(ObjectToWorld) * Carried(vec4(Normal, 0.0)).xyz);
    uv = Uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    colour = Colour * _Color;
    cornerLight = CornerLight(place, normal);
    onShadowMap = OnShadowMap(place);
    gl_Position = _ViewProjection * world;
}
