name Engine/Copy
#include image.lines

vertex:
#include image.glsl

fragment:
in vec2 uv;
out vec4 pixel;
void main() {
    pixel = texture(_MainTex, uv);
}
