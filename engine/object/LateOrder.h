#pragma once

// The `Order` of components that run late in a frame after what they go by. All others stand between the strands and
// the cameras, at 0.
namespace engine::LateOrder {

// What sits on a bone; then hair and cloth, which hang on that.
inline constexpr int Followers = -50;
inline constexpr int Strands = -40;
inline constexpr int Cameras = 100;
// What the interface shows beside things in the scene, by where the camera sees them.
inline constexpr int HeadBars = 200;
// After whatever moves what sends them out.
inline constexpr int Particles = 500;
// Ears are on the camera.
inline constexpr int Sound = 1000;

}
