// Behind everything: two colours that meet at the horizon, and the sun.
name Sky/Gradient
queue background
cull off
depthWrite off
vector _Zenith 0.25 0.45 0.8 1
vector _Horizon 0.75 0.85 0.95 1
vector _Ground 0.35 0.36 0.38 1
vector _SunColour 1 0.9 0.7 1
// The way to it.
vector _Sun 0.3 0.5 0.8 0

vertex:
#include camera.glsl
out vec3 way;
// The place leads from the picture back into the world.
void main() {
    vec2 onPicture = Position.xy * 2.0 - 1.0;
    vec4 far = ObjectToWorld * vec4(onPicture, 1.0, 1.0);
    vec4 near = ObjectToWorld * vec4(onPicture, -1.0, 1.0);
    way = far.xyz / far.w - near.xyz / near.w;
    gl_Position = vec4(onPicture, 1.0, 1.0);
}

fragment:
in vec3 way;
out vec4 pixel;
void main() {
    vec3 to = normalize(way);
    vec3 sky = mix(_Horizon.rgb, _Zenith.rgb, pow(max(to.y, 0.0), 0.6));
    sky = mix(sky, _Ground.rgb, smoothstep(0.0, -0.15, to.y));
    float sun = max(dot(to, normalize(_Sun.xyz)), 0.0);
    pixel = vec4(sky + _SunColour.rgb * (0.35 * pow(sun, 24.0) + smoothstep(0.9985, 0.9992, sun)), 1.0);
}
