name Xj/UI/GraphicGray
#include canvas.lines
// Both at 1 take the colours away.
number PixelSnap 0
number _ImageGray 0

vertex:
#include canvas.glsl

fragment:
#include clip.glsl
in vec2 uv;
in vec4 colour;
in vec2 place;
in float light;
out vec4 pixel;
void main() {
    ClipToMask(place);
    pixel = texture(_MainTex, uv) * colour;
    pixel.rgb += light;
    pixel.rgb = mix(pixel.rgb, vec3(Brightness(pixel.rgb)), clamp(PixelSnap * _ImageGray, 0.0, 1.0));
}
