/*
 * Gets effects from FxManager for the places of a cutscene, hangs each below its place, and hands
 * it to the manager's cache when the place is cleared or destroyed. The group does this for a
 * whole list and passes over empty entries.
 */
#include "client/world/cutscenes/CutsceneFx.h"

#include "client/characters/effects/FxManager.h"
#include "client/core/base/OmbrinGame.h"

namespace Ombrin::Common {

bool CutsceneFx::CreateFx() {
    // A second call keeps the effect that is here, so the manager isn't asked again before
    // ClearFx.
    if (m_fxInstance)
        return true;
    m_fxInstance = FxManager::GetInstance().GetFxInstance(m_fxResName, EFxType::EFx_Cinema);
    if (!m_fxInstance)
        return false;
    m_fxInstance->GetTransform().SetParent(&GetTransform());
    m_fxInstance->GetTransform().SetLocalPlace(engine::Vector3(0), engine::NoRotation);
    return true;
}

void CutsceneFx::ClearFx() {
    FxManager::GetInstance().AddCache(std::exchange(m_fxInstance, nullptr));
}

void CutsceneFx::Enabled() {
    if (m_fxInstance)
        m_fxInstance->Play();
}

void CutsceneFx::Destroyed() {
    if (OmbrinGame::is_playing)
        ClearFx();
}

bool CutsceneFxGroup::isLoaded() const {
    return std::ranges::all_of(m_cutsceneFxs, [](const auto& fx) { return !fx || fx->isLoaded(); });
}

void CutsceneFxGroup::CreateAllFxs() const {
    for (const auto& fx : m_cutsceneFxs) {
        if (fx)
            fx->CreateFx();
    }
}

void CutsceneFxGroup::ClearAllFxs() const {
    for (const auto& fx : m_cutsceneFxs) {
        if (fx)
            fx->ClearFx();
    }
}

}
