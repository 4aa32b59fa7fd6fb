/*
 * Hands the questions of the core about effects to FxManager and keeps no state of its own.
 */
#include "client/characters/models/CharactersForCore.h"

#include "client/characters/effects/FxManager.h"

namespace Ombrin {

using Common::FxManager;

void CharactersForCore::PreloadFx(const std::string& key, EFxResPreloadType type) {
    FxManager::GetInstance().PreloadRes(key, type);
}

void CharactersForCore::RemovePreloadFx() {
    FxManager::GetInstance().RemovePreloadRes();
}

bool CharactersForCore::IsPreloadedFx(const std::string& key) {
    return FxManager::GetInstance().IsPreload(key);
}

// Empty while s_UserFxMode is set, so callers must be ready for no level.
std::optional<int> CharactersForCore::FxTemplateLevel() {
    return FxManager::s_UserFxMode ? std::optional<int>() : FxManager::s_FxLevel;
}

}
