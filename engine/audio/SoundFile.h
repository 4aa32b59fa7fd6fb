#pragma once

#include "engine/audio/SoundStream.h"

namespace engine {

// Reads Ogg and WAV, told apart by their content. Throws the reason when the bytes are neither or hold no sound.
// Of a file that was cut off there is what came.
std::unique_ptr<SoundStream> OpenSoundFile(std::shared_ptr<const std::string> bytes);

// Opus keeps speech small, and takes 8, 12, 16, 24 or 48 thousand samples a second.
enum class OggKind { Vorbis, Opus };
// The bytes of an Ogg file; none when the library cannot write it.
std::string MakeOgg(const Samples& samples, int frequency, int channels = 1, OggKind kind = OggKind::Vorbis);

}
