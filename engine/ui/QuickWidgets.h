#pragma once

#include "engine/base/Colour.h"

namespace engine {

// Labels, fields and buttons for development. Nothing has to be built: they are there in each frame in which somebody
// asks for them, from any hook before the drawing. Places are pixels of the screen from its upper left corner, down.
class QuickWidgets {
public:
    static void Label(const Rect& place, std::string_view text, int size = 14, Colour colour = {});
    // A dark area with a title.
    static void Box(const Rect& place, std::string_view title, int size = 14);
    // True once for each click.
    static bool Button(const Rect& place, std::string_view text, int size = 24);
    // What the player made of the text. Another text given from outside replaces it.
    static std::string Field(const Rect& place, const std::string& text, int size = 24);

private:
    struct State;
    static State& Now();
};

}
