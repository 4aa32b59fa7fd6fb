#pragma once

namespace Ombrin {

// Small values that stay on the device, by their whole keys: PlayerPrefsManager composes these. A switch is stored as
// the number 1 or 0.
class PlayerPrefsUtils {
public:
    // Reaches the disk at once.
    static void Save(const std::string& key, const std::string& value);
    static void Save(const std::string& key, const char* value) { Save(key, std::string(value)); }
    static void Save(const std::string& key, float value);
    static void Save(const std::string& key, std::int32_t value);
    static void Save(const std::string& key, bool value) { Save(key, value ? 1 : 0); }

    static std::string Read(const std::string& key, const std::string& fallback);
    static std::string Read(const std::string& key, const char* fallback) { return Read(key, std::string(fallback)); }
    static float Read(const std::string& key, float fallback);
    static std::int32_t Read(const std::string& key, std::int32_t fallback);
    static bool Read(const std::string& key, bool fallback);

    // As the text "3,-1,20"; reaches the disk with the next Save.
    static void SetInts(const std::string& key, const std::vector<std::int32_t>& values);
    // None when the key is not stored.
    static std::optional<std::vector<std::int32_t>> GetInts(const std::string& key);

    static std::string IntsToString(const std::vector<std::int32_t>& values);
    // A piece that is no number counts as 0.
    static std::vector<std::int32_t> SaveStringToInts(const std::string& text);
    // The steps between them: the pieces of such a text.
    static std::vector<std::string> ListIntToListString(const std::vector<std::int32_t>& values);
    static std::string ArrayTurnStr(const std::vector<std::string>& pieces);
    static std::vector<std::string> StrTurnArray(const std::string& text);
};

}
