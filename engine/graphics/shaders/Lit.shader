name Scene/Lit
tag RenderType Opaque
keywords USE_SHADOW_EFFECT SOFT_SHADOW
texture _MainTex white
number _MainTex_Bias 0
vector _MainTex_ST 1 1 0 0
vector _Color 1 1 1 1
// Of the light that the surface throws back like a mirror: its colour, and how small its spot is.
vector _Specular 0 0 0 0
number _Gloss 24
vector _Emission 0 0 0 0
number _Cutoff 0

vertex:
#include camera.glsl
#include lighting.glsl
out vec2 uv;
out vec3 place;
out vec3 normal;
out vec4 colour;
out vec3 cornerLight;
void main() {
    vec4 world = ObjectToWorld * vec4(Position, 1.0);
    place = world.xyz;
    normal = normalize(mat3(ObjectToWorld) * Normal);
    uv = Uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    colour = Colour * _Color;
    cornerLight = CornerLight(place, normal);
    gl_Position = _ViewProjection * world;
}

fragment:
#include camera.glsl
#include lighting.glsl
in vec2 uv;
in vec3 place;
in vec3 normal;
in vec4 colour;
in vec3 cornerLight;
out vec4 pixel;
void main() {
    vec4 surface = texture(_MainTex, uv, _MainTex_Bias) * colour;
    if (surface.a < _Cutoff)
        discard;
    vec3 facing = normalize(normal);
    float shadow = ShadowAt(place);
    vec3 light = cornerLight + PixelLight(place, facing) * shadow;
    vec3 lit = surface.rgb * light + _Emission.rgb;
    if (_Specular.r + _Specular.g + _Specular.b > 0.0 && _LightCount > 0.0) {
        vec3 half_ = normalize(LightFrom(0, place).xyz + normalize(_CameraPosition.xyz - place));
        lit += _Specular.rgb * _LightColours[0].rgb * pow(max(dot(facing, half_), 0.0), _Gloss) * shadow;
    }
    pixel = vec4(mix(_FogColour.rgb, lit, FogLeaves(place)), surface.a);
}
