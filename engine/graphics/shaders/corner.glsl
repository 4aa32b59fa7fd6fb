// What the vertex programs of lit things pass on to lit.glsl.
#include camera.glsl
#include lighting.glsl
out vec2 uv;
out vec3 place;
out vec3 normal;
out vec4 colour;
out vec3 cornerLight;
#ifdef USE_SHADOW_EFFECT
out vec3 onShadowMap;
#endif

// Both as the object has them.
void PassOn(vec3 corner, vec3 facing) {
    vec4 world = ObjectToWorld * vec4(corner, 1.0);
    place = world.xyz;
    normal = normalize(mat3(ObjectToWorld) * facing);
    uv = Uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    colour = Colour * _Color;
    cornerLight = CornerLight(place, normal);
#ifdef USE_SHADOW_EFFECT
    onShadowMap = OnShadowMap(place);
#endif
    gl_Position = _ViewProjection * world;
}
