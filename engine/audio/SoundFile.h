#pragma once

#include "engine/audio/SoundStream.h"

namespace engine {

// Reads Ogg Vorbis and WAV, told apart by their content. Throws the reason when the bytes are neither or hold no sound.
// Of a file that was cut off there is what came.
std::unique_ptr<SoundStream> OpenSoundFile(std::shared_ptr<const std::string> bytes);

}
