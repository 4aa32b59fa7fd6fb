#include "client/world/cutscenes/CutsceneFx.h"

#include "client/characters/effects/FxManager.h"
#include "client/core/base/OmbrinGame.h"

namespace Ombrin::Common {

bool CutsceneFx::CreateFx() {
    if (m_FxInstance)
        return true;
    m_FxInstance = FxManager::GetInstance().GetFxInstance(m_FxResName, EFxType::EFx_Cinema);
    if (!m_FxInstance)
        return false;
    m_FxInstance->GetTransform().SetParent(&GetTransform());
    m_FxInstance->GetTransform().SetLocalPlace(engine::Vector3(0), engine::NoRotation);
    return true;
}

void CutsceneFx::ClearFx() {
    FxManager::GetInstance().AddCache(std::exchange(m_FxInstance, nullptr));
}

void CutsceneFx::Enabled() {
    if (m_FxInstance)
        m_FxInstance->Play();
}

void CutsceneFx::Destroyed() {
    if (OmbrinGame::is_playing)
        ClearFx();
}

bool CutsceneFxGroup::isLoaded() const {
    return std::ranges::all_of(m_CutsceneFxs, [](const auto& fx) { return !fx || fx->isLoaded(); });
}

void CutsceneFxGroup::CreateAllFxs() const {
    for (const auto& fx : m_CutsceneFxs) {
        if (fx)
            fx->CreateFx();
    }
}

void CutsceneFxGroup::ClearAllFxs() const {
    for (const auto& fx : m_CutsceneFxs) {
        if (fx)
            fx->ClearFx();
    }
}

}
