// The lights that reach this thing, the scene's own light, and shadows. For both programs.
uniform float _LightCount;
// The way to a directional light, with 0 as its last part; the place of a point light and 1 / its range.
uniform vec4 _LightPlaces[8];
uniform vec4 _LightColours[8];
uniform vec4 _Bounce;
uniform vec4 _Ambient;
uniform float _PixelLights;

#ifdef SCENE_SHADOWS
// The scene's own casters as its sun sees them: dark on white.
uniform sampler2D _SceneShadowTex;
uniform mat4 _SceneShadowView;
// What is left of the light, and what stands too high for a shadow.
uniform float _SceneShadowLight;
uniform float _SceneShadowAltitude;

float SceneLightAt(vec3 place) {
    vec2 onMap = (_SceneShadowView * vec4(place, 1.0)).xy;
    bool isOutside = any(lessThan(onMap, vec2(0.0))) || any(greaterThan(onMap, vec2(1.0)));
    float light = texture(_SceneShadowTex, onMap).r;
    return isOutside || place.y > _SceneShadowAltitude ? 1.0 : mix(_SceneShadowLight, 1.0, light);
}
#else
float SceneLightAt(vec3 place) { return 1.0; }
#endif

uniform float _WithoutShadows;

#ifdef USE_SHADOW_EFFECT
// The figure that throws a shadow, as its light sees it: dark on white.
uniform sampler2D _ShadowMapTex;
uniform mat4 _LightViewProj;
uniform float _shadowAlpha;
// What stands higher belongs to the caster itself.
uniform float _ShadowAltitude;

// Where a corner lies on the map.
vec3 OnShadowMap(vec3 place) { return (_LightViewProj * vec4(place, 1.0)).xyz; }

float FigureLightAt(vec3 place, vec3 onMap) {
    if (place.y > _ShadowAltitude || any(lessThan(onMap, vec3(0.0))) || any(greaterThan(onMap, vec3(1.0))))
        return 1.0;
    float light = texture(_ShadowMapTex, onMap.xy).r;
#ifdef SOFT_SHADOW
    vec2 texel = 1.2 / vec2(textureSize(_ShadowMapTex, 0));
    light = (light + texture(_ShadowMapTex, onMap.xy + texel).r + texture(_ShadowMapTex, onMap.xy - texel).r +
             texture(_ShadowMapTex, onMap.xy + texel * vec2(1.0, -1.0)).r +
             texture(_ShadowMapTex, onMap.xy - texel * vec2(1.0, -1.0)).r) / 5.0;
#endif
    return mix(_shadowAlpha, 1.0, light);
}
#else
vec3 OnShadowMap(vec3 place) { return vec3(0.0); }
float FigureLightAt(vec3 place, vec3 onMap) { return 1.0; }
#endif

// Where two shadows meet it is no darker than in one.
float ShadowAt(vec3 place, vec3 onMap) {
    return _WithoutShadows > 0.5 ? 1.0 : min(FigureLightAt(place, onMap), SceneLightAt(place));
}

// Which way light number i comes from, and how much of it arrives.
vec4 LightFrom(int i, vec3 place) {
    vec4 light = _LightPlaces[i];
    if (light.w == 0.0)
        return vec4(light.xyz, 1.0);
    vec3 way = light.xyz - place;
    float part = clamp(1.0 - length(way) * light.w, 0.0, 1.0);
    return vec4(normalize(way), part * part);
}

// The first directional light is the sun: worked out at each pixel, where its shadow can fall, unless _PixelLights is 0.
// There are no branches, which cost more than they save.
float SunAtPixel() { return _PixelLights > 0.0 && _LightCount > 0.0 && _LightPlaces[0].w == 0.0 ? 1.0 : 0.0; }

// What a corner passes on: all but the sun.
vec3 CornerLight(vec3 place, vec3 normal) {
    float fromAbove = 0.8 + 0.2 * normal.y;
    vec3 sum = (_Ambient.rgb + _Bounce.rgb) * fromAbove;
    for (int i = int(SunAtPixel()); i < int(_LightCount); ++i) {
        vec4 light = LightFrom(i, place);
        sum += _LightColours[i].rgb * (max(dot(normal, light.xyz), 0.0) * light.w);
    }
    return sum;
}

vec3 SunLight(vec3 normal) {
    return _LightColours[0].rgb * (max(dot(normal, _LightPlaces[0].xyz), 0.0) * SunAtPixel());
}
