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
    bool IsAnimEnd() const { return !m_animation || !m_animation->IsPlaying(m_animName); }
    void Clear();

private:
    std::string m_animName;
    engine::Ref<engine::ClipPlayer> m_animation;
};

}
