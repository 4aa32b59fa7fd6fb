// Corners of a clip that is baked into a picture: for every frame and corner of the mesh three pixels, from the lower
// left on. They hold the corner's place, high bytes and low bytes, and where it faces.
vec3 Baked(float frame, int pixel) {
    int number = (int(frame) * int(_BakeCorners) + gl_VertexID) * 3 + pixel;
    int width = textureSize(_Bake, 0).x;
    // Whole numbers divide many times slower than others, and a bake is small enough for these to be exact.
    int row = int((float(number) + 0.5) / float(width));
    return texelFetch(_Bake, ivec2(number - row * width, row), 0).rgb;
}
vec3 BakedNow(int pixel) { return mix(Baked(_AnimFrameBegin, pixel), Baked(_AnimFrameEnd, pixel), _AnimTime); }
vec3 BakedPlace() { return ((BakedNow(0) * 256.0 + BakedNow(1)) / 257.0 * 2.0 - 1.0) * _BakeSize; }
// Nobody sees the light turn within a frame.
vec3 BakedFacing() { return Baked(_AnimFrameBegin, 2) * 2.0 - 1.0; }
