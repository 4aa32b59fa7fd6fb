#pragma once

namespace Ombrin {

// "spark:304:5": an effect, the sound that goes with it, and how far above the panels it is. What is missing or no
// number is 0.
struct EffectText {
    std::string name;
    int sound = 0, depth = 0;

    static EffectText Parse(std::string_view text);
};

}
