// Blurs along edges and nowhere else.
name Image/SmoothEdges
#include image.lines

vertex:
#include image.glsl

fragment:
in vec2 uv;
out vec4 pixel;

float Brightness(vec2 step) {
    return dot(texture(_MainTex, uv + step / vec2(textureSize(_MainTex, 0))).rgb, vec3(0.299, 0.587, 0.114));
}

void main() {
    vec4 here = texture(_MainTex, uv);
    float middle = dot(here.rgb, vec3(0.299, 0.587, 0.114));
    float a = Brightness(vec2(-1.0, -1.0)), b = Brightness(vec2(1.0, -1.0)), c = Brightness(vec2(-1.0, 1.0)),
          d = Brightness(vec2(1.0, 1.0));
    float least = min(middle, min(min(a, b), min(c, d))), most = max(middle, max(max(a, b), max(c, d)));
    vec2 along = vec2(c + d - a - b, a + c - b - d);
    float shorter = min(abs(along.x), abs(along.y)) + max((a + b + c + d) * 0.03, 0.008);
    along = clamp(along / shorter, -8.0, 8.0) / vec2(textureSize(_MainTex, 0));
    vec4 near = 0.5 * (texture(_MainTex, uv - along / 6.0) + texture(_MainTex, uv + along / 6.0));
    vec4 wide = 0.5 * near + 0.25 * (texture(_MainTex, uv - along / 2.0) + texture(_MainTex, uv + along / 2.0));
    float found = dot(wide.rgb, vec3(0.299, 0.587, 0.114));
    vec4 smoothed = found < least || found > most ? near : wide;
    pixel = most - least < max(0.03, most * 0.1) ? here : smoothed;
}
