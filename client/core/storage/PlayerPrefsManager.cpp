/*
 * Composes the whole keys under which PlayerPrefsUtils stores values, looking up the player's role
 * only when a caller asks for it.
 */
#include "client/core/storage/PlayerPrefsManager.h"

#include "client/core/neighbours/EntityServices.h"
#include "engine/base/Log.h"
#include "engine/files/Preferences.h"

namespace Ombrin {

std::string PlayerPrefsManager::GetKey(const std::string& key, bool inRole) {
    if (key.empty()) {
        engine::LogError("local data key is null");
        return key;
    }
    const std::string general = ProjectName + "." + key;
    const std::optional<UserFacts> user = inRole ? EntityServices::Get().User() : std::nullopt;
    // A value saved before the player's entity exists lies under the general key, so a later read
    // for the role does not find it.
    return user ? general + "_" + std::to_string(user->roleId) : general;
}

bool PlayerPrefsManager::HasKey(const std::string& key) {
    return engine::Preferences::Has(key);
}

void PlayerPrefsManager::SaveLocalDatabaseList(const std::string& key, const std::vector<std::int32_t>& values,
                                               bool inRole) {
    // Saving an empty list leaves the list stored earlier in place.
    if (!key.empty() && !values.empty())
        PlayerPrefsUtils::SetInts(GetKey(key, inRole), values);
}

}
