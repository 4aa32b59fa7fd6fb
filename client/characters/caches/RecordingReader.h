#pragma once

#include "engine/animation/AnimationClip.h"

namespace Ombrin::Common::Resource {

// Reads a motion-capture file in the background, before LoadDongbuAnim wants its clip: other players have made it, and
// one that is long holds up the frame.
class RecordingReader : public engine::Mortal {
public:
    explicit RecordingReader(std::string fileId);

    // Also when there is nothing to read.
    bool IsDone() const { return m_isDone; }

    // What one of these has read, else it is read now. None for what is missing or damaged.
    static std::unique_ptr<engine::AnimationClip> Take(const std::string& fileId);

private:
    const std::string m_fileId;
    bool m_isDone = false;
    std::unique_ptr<engine::AnimationClip> m_clip;
};

}
