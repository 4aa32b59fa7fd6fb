/*
 * Opens the saved preferences and the configuration tables to scripts. Preferences go through
 * typed wrappers around PlayerPrefsManager, one row per value type under a shared name.
 * Configuration is read with static functions of GameConfigManager, whose results are written into
 * buffers that the script supplies, while both ways of asking for the manager itself lead to one
 * shared instance.
 */
#include "client/api/ApiTables.h"
#include "client/config/GameConfigManager.h"
#include "client/core/storage/PlayerPrefsManager.h"

namespace Ombrin {

using Common::GameConfigManager;

namespace {

// One instantiation per type gives each row a function with a fixed signature; the type of the
// value picks what is stored.
template <class T>
void Save(const std::string& key, const T& value, bool inRole) {
    PlayerPrefsManager::SaveLocalDatabase(key, value, inRole);
}
// The fallback has the same type as the result, so it also settles which row can serve the call.
template <class T>
T Read(const std::string& key, const T& fallback, bool inRole) {
    return PlayerPrefsManager::ReadLocalDatabase(key, fallback, inRole);
}

std::shared_ptr<GameConfigManager> Configuration() {
    // Made on the first call and then handed out again, so LuaHelper and the class row give
    // scripts the same object.
    static const auto instance = std::make_shared<GameConfigManager>();
    return instance;
}

void GetXMLData(std::string_view name, std::string& type, LuaByteBuffer& bytes) {
    GameConfigManager::XmlData data = GameConfigManager::GetXMLData(name);
    // The record is a local copy, so its text and bytes can be moved out instead of copied.
    type = std::move(data.xmlType);
    bytes = std::move(data.bytes);
}

// The script leaves a place for the bytes, after the other arguments.
template <class... Args>
auto BytesOf(std::string (*get)(Args...)) {
    // The getter's own parameters come first and the buffer last; the returned string becomes the
    // buffer's content.
    return [get](Args... args, LuaByteBuffer& bytes) { bytes = get(args...); };
}

}

void AddServicesToScripts(LuaModule& globals) {
    globals.Module("Voltis").Module("LuaHelper").Add({{"GetGameConfigManager", &Configuration}});
    globals.Class<PlayerPrefsManager>("PlayerPrefsManager", ServiceRows<PlayerPrefsManager>())
        .Add({
            {"HasKey", &PlayerPrefsManager::HasKey},
            {"GetKey", &PlayerPrefsManager::GetKey},
            // A script's number is always saved as a float.
            {"SaveLocalDatabase", &Save<std::string>, {false}},
            {"SaveLocalDatabase", &Save<float>, {false}},
            {"SaveLocalDatabase", &Save<bool>, {false}},
            {"ReadLocalDatabase", &Read<std::string>, {false}},
            {"ReadLocalDatabase", &Read<float>, {false}},
            {"ReadLocalDatabase", &Read<bool>, {false}},
            {"SaveLocalDatabaseList", &PlayerPrefsManager::SaveLocalDatabaseList, {false}},
            {"ProjectName", &PlayerPrefsManager::ProjectName},
        });
    globals.Module("Ombrin").Module("Common").Class<GameConfigManager>(
        "GameConfigManager", {
                                 {"GetInstance", &Configuration},
                                 {"GetXMLData", &GetXMLData},
                                 {"GetISheetData", BytesOf(&GameConfigManager::GetISheetData)},
                                 {"GetISheetDataByGroup", BytesOf(&GameConfigManager::GetISheetDataByGroup)},
                                 {"GetMessageCodeData", BytesOf(&GameConfigManager::GetMessageCodeData)},
                             });
}

}
