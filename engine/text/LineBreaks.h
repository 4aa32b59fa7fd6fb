#pragma once

namespace engine {

inline constexpr char32_t PicturePlace = 0xFFFC;

bool IsBlank(char32_t character);
// Line breaks, and marks that only steer how others are written: they have no picture and take no room.
bool IsInvisible(char32_t character);
// Whether a line may end between two neighbours: Latin goes by words; Chinese anywhere, except before a sign that
// closes and after one that opens.
bool MayBreakBetween(char32_t before, char32_t after);

}
