/*
 * Keeps values by key in memory and stores them as one JSON object in the client's own folder. The
 * store reads that file when it is made; from then on getters and setters touch only the map.
 * Changes set isChanged, and Flush writes the whole map when that mark is set.
 */
#include "engine/files/Preferences.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/files/Replacement.h"

namespace engine {

struct Preferences::Store {
    // Taken once, when the store is made; a later Folders::Use does not move it.
    std::string path = Folders::Own() + "/preferences.json";
    std::map<std::string, Json, std::less<>> values;
    bool isChanged = false;

    Store() {
        // No file is an ordinary start, so nothing is logged.
        if (!FileExists(path))
            return;
        std::string error;
        const auto text = ReadFile(path, &error);
        const auto read = text ? Json::Parse(*text, &error) : std::nullopt;
        if (!read || !read->IsObject()) {
            // Kept for whoever wants to mend it; the next flush would overwrite it.
            LogError("The preferences cannot be read and start empty; the old ones are in {0}.broken: {1}", path,
                     error);
            MoveFile(path, path + ".broken");
            return;
        }
        for (const auto& [key, value] : read->Fields())
            values.insert_or_assign(key, value);
    }

    static Store& Get() { return Service<Store>::Get(); }

    // A missing key gives an empty Json, so the getters' fallbacks cover it like a value of the
    // wrong kind.
    const Json& Value(std::string_view key) const {
        static const Json none;
        const auto found = values.find(key);
        return found == values.end() ? none : found->second;
    }
    void Set(std::string_view key, Json value) {
        // Setting an equal value costs no write at the next Flush. Has is asked too, because Value
        // alone cannot tell a missing key from a stored empty Json.
        if (Has(key) && Value(key) == value)
            return;
        values.insert_or_assign(std::string(key), std::move(value));
        isChanged = true;
    }
};

bool Preferences::Has(std::string_view key) {
    return Store::Get().values.contains(key);
}
std::int64_t Preferences::Integer(std::string_view key, std::int64_t fallback) {
    return Store::Get().Value(key).Integer(fallback);
}
float Preferences::Float(std::string_view key, float fallback) {
    return static_cast<float>(Store::Get().Value(key).Number(fallback));
}
std::string Preferences::Text(std::string_view key, std::string_view fallback) {
    const Json& value = Store::Get().Value(key);
    return value.IsText() ? value.Text() : std::string(fallback);
}

void Preferences::SetInteger(std::string_view key, std::int64_t value) {
    Store::Get().Set(key, value);
}
void Preferences::SetFloat(std::string_view key, float value) {
    Store::Get().Set(key, value);
}
void Preferences::SetText(std::string_view key, std::string_view value) {
    Store::Get().Set(key, value);
}

void Preferences::Delete(std::string_view key) {
    Store& store = Store::Get();
    const auto found = store.values.find(key);
    if (found == store.values.end())
        return;
    store.values.erase(found);
    store.isChanged = true;
}

bool Preferences::Flush() {
    Store& store = Store::Get();
    if (!store.isChanged)
        return true;
    const Json::Members members(store.values.begin(), store.values.end());
    // Accounts are among them.
    Replacement file(store.path, nullptr, Readers::Owner);
    // When this fails isChanged stays set, so the next Flush tries again.
    if (!file.Write(Json(members).Dump(2)) || !file.Land(true))
        return false;
    store.isChanged = false;
    return true;
}

}
