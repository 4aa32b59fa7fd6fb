#pragma once

namespace Ombrin::HudSkills {

// The places of skills that have a button of their own on the bar. Those of the ring and beside it are 1 to 6.
inline constexpr int Attack = 0, Marry = 254, Roll = 255;

}
