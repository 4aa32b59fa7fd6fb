#pragma once

namespace engine {

// The types of this folder. Files that end in .ogg or .wav become an AudioClip.
void AddAudioTypes();

}
