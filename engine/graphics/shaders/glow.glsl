// For the fragment programs that follow effect.glsl.
#include camera.glsl
#include fog.glsl
in vec2 uv;
in vec4 colour;
in vec3 place;
out vec4 pixel;

vec4 Effect() {
    vec2 onScreen = gl_FragCoord.xy * _TargetSize.zw;
    bool isClipped = _MyClip.z > _MyClip.x;
    if (place.x < _MinX || place.x > _MaxX || place.y < _MinY || place.y > _MaxY ||
        (isClipped && (onScreen.x < _MyClip.x || onScreen.x > _MyClip.z || onScreen.y > _MyClip.y ||
                       onScreen.y < _MyClip.w)))
        discard;
    if (_MaskSide != 0.0) {
        vec2 onCanvas = (_ToCanvas * vec4(place, 1.0)).xy;
        bool isInside = all(greaterThan(onCanvas, _CanvasMask.xy)) && all(lessThan(onCanvas, _CanvasMask.zw));
        if (isInside != (_MaskSide > 0.0))
            discard;
    }
    return texture(_MainTex, uv) * colour;
}
