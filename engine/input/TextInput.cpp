/*
 * Hands out the window's text input while one is set, else a built-in one; the window's is only
 * borrowed, so Use(nullptr) must come before it is destroyed.
 */
#include "engine/input/TextInput.h"

#include "engine/base/Service.h"

namespace engine {

namespace {

struct Choice {
    TextInput own;
    TextInput* system = nullptr;
};

}

TextInput& TextInput::Get() {
    Choice& choice = Service<Choice>::Get();
    return choice.system ? *choice.system : choice.own;
}

void TextInput::Use(TextInput* system) {
    Service<Choice>::Get().system = system;
}

}
