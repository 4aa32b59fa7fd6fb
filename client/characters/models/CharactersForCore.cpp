#include "client/characters/models/CharactersForCore.h"

#include "client/characters/effects/FxManager.h"
#include "client/characters/models/CreateRoleManager.h"

namespace Ombrin {

using Common::CreateRoleManager;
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

std::optional<int> CharactersForCore::FxTemplateLevel() {
    return FxManager::s_UserFxMode ? std::optional<int>() : FxManager::s_FxLevel;
}

bool CharactersForCore::CreateRoleInstance(const RoleModelWish& wish) {
    // What is not on the device is downloaded in any case.
    std::vector<std::string> missing;
    return static_cast<bool>(CreateRoleManager::GetInstance().CreateRoleInstance(
        wish.weaponId, wish.style, wish.fashion, {.replacesOld = true, .isSelected = true}, missing));
}

bool CharactersForCore::HasRoleInstance() {
    return static_cast<bool>(CreateRoleManager::GetInstance().RoleInstance());
}

void CharactersForCore::InitRoleAniFsm(int stateMachineId) {
    if (const auto& role = CreateRoleManager::GetInstance().RoleInstance())
        role->InitSimpleAniFsm(stateMachineId);
}

void CharactersForCore::InitRoleDongbuAniFsm(int stateMachineId, const std::string& fileId) {
    if (const auto& role = CreateRoleManager::GetInstance().RoleInstance())
        role->InitDongbuSimpleAniFsm(stateMachineId, fileId);
}

}
