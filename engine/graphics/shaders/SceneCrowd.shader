// Many figures in one drawing. Each plays a clip that is baked into a picture: for every frame and corner of the mesh
// three pixels, from the lower left on. They hold the corner's place, high bytes and low bytes, and where it faces.
name Scene/Crowd
tag RenderType Opaque
#include surface.lines
texture _Bake black
// Half the size of the box around the object's origin that places are parts of.
number _BakeSize 1
// How many corners a frame has.
number _BakeCorners 1
// Two frames, the way between them from 0 to 1, and whether the figure was just hit.
instanced _AnimFrameBegin _AnimFrameEnd _AnimTime _Flash

vertex:
#include corner.glsl
out float flash;

vec3 Baked(int number) {
    int width = textureSize(_Bake, 0).x;
    return texelFetch(_Bake, ivec2(number % width, number / width), 0).rgb;
}

void main() {
    int begin = (int(_AnimFrameBegin) * int(_BakeCorners) + gl_VertexID) * 3;
    int end = (int(_AnimFrameEnd) * int(_BakeCorners) + gl_VertexID) * 3;
    vec3 high = mix(Baked(begin), Baked(end), _AnimTime), low = mix(Baked(begin + 1), Baked(end + 1), _AnimTime);
    vec3 corner = (high * 256.0 + low) / 257.0 * 2.0 - 1.0;
    PassOn(corner * _BakeSize, mix(Baked(begin + 2), Baked(end + 2), _AnimTime) * 2.0 - 1.0);
    flash = _Flash;
}

fragment:
#include lit.glsl
in float flash;
void main() {
    vec4 surface = Surface();
    pixel = vec4(InFog(mix(Lit(surface.rgb, normalize(normal)), vec3(1.0), flash * 0.6)), surface.a);
}
