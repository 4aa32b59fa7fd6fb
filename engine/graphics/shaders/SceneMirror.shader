// A flat surface that shows what a second camera saw in it.
name Scene/Mirror
tag RenderType Opaque
detail 300 Scene/Lit
#include surface.lines
texture _ReflectionTex black
// From the surface, at its own size, to the picture.
matrix _ProjMatrix
number _Reflectivity 0.6
// How far waves pull the picture about.
number _Waves 0

vertex:
#include corner.glsl
out vec4 onPicture;
void main() {
    PassOn(Position, Normal);
    vec3 size = vec3(length(ObjectToWorld[0].xyz), length(ObjectToWorld[1].xyz), length(ObjectToWorld[2].xyz));
    onPicture = _ProjMatrix * vec4(Position * size, 1.0);
}

fragment:
#include lit.glsl
in vec4 onPicture;
void main() {
    vec4 surface = Surface();
    vec2 wave = _Waves * (sin(place.xz * vec2(2.1, 2.7) + _Time.x * vec2(1.3, 1.7)) +
                          sin(place.zx * vec2(3.3, 4.1) + _Time.x * vec2(1.0, -1.0)));
    // The picture is small: between its pixels one would see steps.
    vec2 at = onPicture.xy / onPicture.w + wave, texel = 0.8 / vec2(textureSize(_ReflectionTex, 0));
    vec3 reflected = (texture(_ReflectionTex, at + texel * vec2(0.4, 1.0)).rgb +
                      texture(_ReflectionTex, at + texel * vec2(1.0, -0.4)).rgb +
                      texture(_ReflectionTex, at - texel * vec2(0.4, 1.0)).rgb +
                      texture(_ReflectionTex, at - texel * vec2(1.0, -0.4)).rgb) * 0.25;
    vec3 facing = normalize(normal + vec3(wave.x, 0.0, wave.y) * 4.0);
    float slant = 1.0 - max(dot(normalize(_CameraPosition.xyz - place), facing), 0.0);
    float share = _Reflectivity * mix(0.5, 1.0, slant * slant);
    pixel = vec4(InFog(mix(Lit(surface.rgb, facing), reflected, share)), surface.a);
}
