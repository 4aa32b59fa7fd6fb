name Image/Mix
#include image.lines
texture _Other black
number _Part 0.5

vertex:
#include image.glsl

fragment:
in vec2 uv;
out vec4 pixel;
void main() {
    pixel = mix(texture(_MainTex, uv), texture(_Other, uv), _Part);
}
