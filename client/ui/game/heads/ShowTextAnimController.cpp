#include "client/ui/game/heads/ShowTextAnimController.h"

#include "client/ui/game/heads/HeadInfoManager.h"

using engine::Ref;

namespace Ombrin {

Ref<engine::ClipPlayer> ShowTextAnimController::SetAnimClip(const std::string& clipName) {
    const Ref<engine::AnimationClip> clip = HeadInfoManager::GetInstance().GetFloatTextAnimClip(clipName);
    if (!clip)
        return {};
    m_Animation = GetObject().GetOrAddComponent<engine::ClipPlayer>();
    if (m_AnimName == clip->Name())
        return m_Animation;
    if (!m_AnimName.empty())
        m_Animation->RemoveClip(m_AnimName);
    m_AnimName = clip->Name();
    m_Animation->AddClip(clip, m_AnimName);
    m_Animation->defaultClip = clip;
    return m_Animation;
}

void ShowTextAnimController::Play() {
    if (m_Animation)
        m_Animation->Play(m_AnimName);
}

void ShowTextAnimController::Stop() {
    if (m_Animation)
        m_Animation->Stop();
}

void ShowTextAnimController::Clear() {
    m_AnimName.clear();
    m_Animation = nullptr;
}

}
