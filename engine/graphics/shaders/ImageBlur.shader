name Xj/SimpleBlurEffect
#include image.lines
// In pixels of the source.
number _BlurRadius 1

vertex:
#include image.glsl

fragment:
in vec2 uv;
out vec4 pixel;
void main() {
    vec2 texel = _BlurRadius / vec2(textureSize(_MainTex, 0));
    pixel = texture(_MainTex, uv) * 0.25 +
            (texture(_MainTex, uv + texel * vec2(1.0, 0.0)) + texture(_MainTex, uv - texel * vec2(1.0, 0.0)) +
             texture(_MainTex, uv + texel * vec2(0.0, 1.0)) + texture(_MainTex, uv - texel * vec2(0.0, 1.0))) * 0.125 +
            (texture(_MainTex, uv + texel) + texture(_MainTex, uv - texel) +
             texture(_MainTex, uv + texel * vec2(1.0, -1.0)) + texture(_MainTex, uv - texel * vec2(1.0, -1.0))) * 0.0625;
}
