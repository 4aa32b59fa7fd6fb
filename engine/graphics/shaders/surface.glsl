// The vertex program of what is lit.
#include corner.glsl
#include skin.glsl
void main() { PassOn(Carried(vec4(Position, 1.0)).xyz, Carried(vec4(Normal, 0.0)).xyz); }
