#pragma once

#include "engine/animation/ClipPlayer.h"

namespace Ombrin {

// Plays one of the clips for flying texts on its object.
class ShowTextAnimController : public engine::Component {
public:
    // In place of the one before. None when no clip is called so.
    engine::Ref<engine::ClipPlayer> SetAnimClip(const std::string& clipName);
    // From the start.
    void Play();
    void Stop();
    bool IsAnimEnd() const { return !m_Animation || !m_Animation->IsPlaying(m_AnimName); }
    void Clear();

private:
    std::string m_AnimName;
    engine::Ref<engine::ClipPlayer> m_Animation;
};

}
