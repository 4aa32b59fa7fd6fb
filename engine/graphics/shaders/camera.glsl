// The camera that draws, and the clock.
uniform mat4 _ViewProjection;
uniform mat4 _View;
uniform vec4 _CameraPosition;
// Of the target in pixels, and 1 / these.
uniform vec4 _TargetSize;
// Seconds of the game, their sine, and the seconds since the last frame.
uniform vec4 _Time;
