/*
 * Plays one cached effect at a time, giving the previous one back before it asks for the next.
 */
#include "client/ui/game/figures/StageEffect.h"

namespace Ombrin {

using Common::FxManager;

void StageEffect::Play(const std::string& effect, engine::Transform* place) {
    Clear();
    m_effect = FxManager::GetInstance().GetFxInstance(effect, Common::EFxType::EFx_Scene);
    if (!m_effect)
        return;
    // It gets its parent before it plays, so that it starts out at its place.
    if (place)
        m_effect->GetTransform().SetParent(place, engine::Keep::LocalPlace);
    m_effect->Play();
}

void StageEffect::Clear() {
    if (const engine::Ref<Common::FxInstance> effect = std::exchange(m_effect, nullptr))
        FxManager::GetInstance().AddCache(effect);
}

}
