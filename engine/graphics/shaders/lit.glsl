// For the fragment programs that follow surface.glsl.
#include camera.glsl
#include fog.glsl
#include lighting.glsl
in vec2 uv;
in vec3 place;
in vec3 normal;
in vec4 colour;
in vec3 cornerLight;
#ifdef USE_SHADOW_EFFECT
in vec3 onShadowMap;
#else
const vec3 onShadowMap = vec3(0.0);
#endif
out vec4 pixel;
// Of the quality level, for all textures.
uniform float _MipMapBias;

vec4 Surface() { return texture(_MainTex, uv, _MainTex_Bias + _MipMapBias) * colour; }

vec3 Lit(vec3 surface, vec3 facing) {
    float shadow = ShadowAt(place, onShadowMap);
    vec3 lit = surface * (cornerLight + SunLight(facing) * shadow) + _Emission.rgb;
#ifdef GLOSSY
    vec3 between = normalize(_LightPlaces[0].xyz + normalize(_CameraPosition.xyz - place));
    lit += _Specular.rgb * _LightColours[0].rgb * (pow(max(dot(facing, between), 0.0), _Gloss) * shadow * SunAtPixel());
#endif
    return lit;
}

vec3 InFog(vec3 lit) { return mix(_FogColour.rgb, lit, FogLeaves(place)); }

// Lets so much of a thing through that is drawn without blending: whole pixels, in a pattern.
void LetThrough(float alpha) {
    vec2 cell = mod(floor(gl_FragCoord.xy), 4.0);
    float order = mod(cell.x * 5.0 + cell.y * 11.0 + cell.x * cell.y * 2.0, 16.0);
    if (alpha < (order + 0.5) / 16.0)
        discard;
}
