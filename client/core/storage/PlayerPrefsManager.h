#pragma once

#include "client/core/base/BaseManager.h"
#include "client/core/storage/PlayerPrefsUtils.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// Small values that stay on the device, by keys with the project's name in front and, when asked, the player's role
// behind. A value is a text, a float, a 32-bit integer or a bool, and reaches the disk at once.
class PlayerPrefsManager : public Singleton<PlayerPrefsManager> {
public:
    static inline engine::Setting<std::string> ProjectName{"Qf.Xj"};

    // "Qf.Xj.USER", or "Qf.Xj.USER_7" for role 7. Before the player's entity exists a role key is the general one.
    static std::string GetKey(const std::string& key, bool inRole = false);
    // Takes the key as it is: to ask for a saved value, pass what GetKey gives.
    static bool HasKey(const std::string& key);

    // An empty key or text saves nothing.
    template <class T>
    static void SaveLocalDatabase(const std::string& key, const T& value, bool inRole = false) {
        if constexpr (std::is_convertible_v<T, std::string_view>) {
            if (std::string_view(value).empty())
                return;
        }
        if (!key.empty())
            PlayerPrefsUtils::Save(GetKey(key, inRole), value);
    }
    // Of the fallback's kind.
    template <class T>
    static auto ReadLocalDatabase(const std::string& key, const T& fallback, bool inRole = false)
        -> decltype(PlayerPrefsUtils::Read(key, fallback)) {
        if (key.empty())
            return fallback;
        return PlayerPrefsUtils::Read(GetKey(key, inRole), fallback);
    }

    // Reaches the disk with the next single value. An empty list saves nothing.
    static void SaveLocalDatabaseList(const std::string& key, const std::vector<std::int32_t>& values,
                                      bool inRole = false);

    void OnReConnect() override { Clear(); }
};

}
