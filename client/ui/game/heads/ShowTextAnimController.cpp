/*
 * Keeps one named clip on the object's clip player and plays or stops it. SetAnimClip must succeed
 * before Play does anything.
 */
#include "client/ui/game/heads/ShowTextAnimController.h"

#include "client/ui/game/heads/HeadInfoManager.h"

namespace Ombrin {

using engine::Ref;

Ref<engine::ClipPlayer> ShowTextAnimController::SetAnimClip(const std::string& clipName) {
    const Ref<engine::AnimationClip> clip = HeadInfoManager::GetInstance().GetFloatTextAnimClip(clipName);
    if (!clip)
        return {};
    m_animation = GetObject().GetOrAddComponent<engine::ClipPlayer>();
    // The same clip again needs no change; another one replaces the old clip, so they don't pile
    // up on a widget used again.
    if (m_animName == clip->Name())
        return m_animation;
    if (!m_animName.empty())
        m_animation->RemoveClip(m_animName);
    m_animName = clip->Name();
    m_animation->AddClip(clip, m_animName);
    m_animation->defaultClip = clip;
    return m_animation;
}

void ShowTextAnimController::Play() {
    if (m_animation)
        m_animation->Play(m_animName);
}

void ShowTextAnimController::Stop() {
    if (m_animation)
        m_animation->Stop();
}

// With no player left, IsAnimEnd is true until a clip is set again.
void ShowTextAnimController::Clear() {
    m_animName.clear();
    m_animation = nullptr;
}

}
