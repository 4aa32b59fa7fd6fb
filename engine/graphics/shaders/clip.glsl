// For what stands on a canvas. _ClipRect: left, bottom, right and top in its space; what lies outside is cut off.
void ClipToMask(vec2 place) {
    if (any(lessThan(place, _ClipRect.xy)) || any(greaterThan(place, _ClipRect.zw)))
        discard;
}
float Brightness(vec3 colour) { return dot(colour, vec3(0.299, 0.587, 0.114)); }
