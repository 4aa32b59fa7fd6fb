name Image/Finish
#include image.lines
keywords ADAPTED SMOOTH LOOKUP FRINGES GRAIN VIGNETTE DITHERING
texture _Exposure white
texture _Glow black
number _GlowIntensity 0
vector _Filter 1 1 1 1
number _Contrast 1
number _Saturation 1
texture _Lookup white
number _LookupPart 1
number _Fringes 0
// How strong it is, and when.
vector _Grain 0 0 0 0
// How strong it is, and how softly it begins.
vector _Vignette 0 1 0 0
vector _VignetteColour 0 0 0 1

vertex:
#include image.glsl

fragment:
in vec2 uv;
out vec4 pixel;

#ifdef SMOOTH
float Brightness(vec3 colour) { return dot(colour, vec3(0.299, 0.587, 0.114)); }

// Blurred along edges and nowhere else.
vec4 Seen() {
    ivec2 last = textureSize(_MainTex, 0) - 1;
    ivec2 at = ivec2(uv * vec2(last + 1));
    ivec2 low = max(at - 1, ivec2(0)), high = min(at + 1, last);
    float a = Brightness(texelFetch(_MainTex, low, 0).rgb);
    float b = Brightness(texelFetch(_MainTex, ivec2(high.x, low.y), 0).rgb);
    float c = Brightness(texelFetch(_MainTex, ivec2(low.x, high.y), 0).rgb);
    float d = Brightness(texelFetch(_MainTex, high, 0).rgb);
    float most = max(max(a, b), max(c, d)), contrast = most - min(min(a, b), min(c, d));
    vec2 along = vec2(c + d - a - b, a + c - b - d);
    float shorter = min(abs(along.x), abs(along.y)) + max((a + b + c + d) * 0.03, 0.008);
    along = contrast < max(0.04, most * 0.1) ? vec2(0.0) : clamp(along / shorter, -2.0, 2.0) * 0.4 / vec2(last + 1);
    return 0.5 * (texture(_MainTex, uv - along) + texture(_MainTex, uv + along));
}
#else
vec4 Seen() { return texture(_MainTex, uv); }
#endif

vec3 LookedUp(vec3 colour) {
    float size = float(textureSize(_Lookup, 0).y);
    vec3 at = clamp(colour, 0.0, 1.0) * (size - 1.0);
    float square = floor(at.b);
    vec2 low = vec2(square * size + at.r + 0.5, at.g + 0.5) / vec2(size * size, size);
    vec2 high = vec2(min(square + 1.0, size - 1.0) * size + at.r + 0.5, at.g + 0.5) / vec2(size * size, size);
    return mix(texture(_Lookup, low).rgb, texture(_Lookup, high).rgb, at.b - square);
}

void main() {
    vec4 picture = Seen();
    vec2 fromMiddle = uv - 0.5;
#ifdef FRINGES
    vec2 apart = fromMiddle * dot(fromMiddle, fromMiddle) * _Fringes * 0.05;
    picture.r = texture(_MainTex, uv - apart).r;
    picture.b = texture(_MainTex, uv + apart).b;
#endif
    vec3 colour = picture.rgb;
#ifdef ADAPTED
    colour *= texture(_Exposure, vec2(0.5)).r;
#endif
    if (_GlowIntensity > 0.0)
        colour += texture(_Glow, uv).rgb * _GlowIntensity;
    colour = (colour * _Filter.rgb - 0.5) * _Contrast + 0.5;
    colour = mix(vec3(dot(colour, vec3(0.299, 0.587, 0.114))), colour, _Saturation);
#ifdef LOOKUP
    colour = mix(colour, LookedUp(colour), _LookupPart);
#endif
#ifdef VIGNETTE
    float covered = min(dot(fromMiddle, fromMiddle) * 2.0 * _Vignette.x, 1.0);
    colour = mix(colour, _VignetteColour.rgb, pow(covered, _Vignette.y));
#endif
#ifdef GRAIN
    float grain = fract(sin(dot(uv + _Grain.y, vec2(12.9898, 78.233))) * 43758.5453) - 0.5;
    colour += colour * grain * _Grain.x;
#endif
#ifdef DITHERING
    vec2 cell = mod(floor(gl_FragCoord.xy), 4.0);
    colour += (mod(cell.x * 5.0 + cell.y * 11.0 + cell.x * cell.y * 2.0, 16.0) / 16.0 - 0.47) / 255.0;
#endif
    pixel = vec4(max(colour, 0.0), picture.a);
}
