#include "client/platform/android/PhoneFile.h"

#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"

namespace Ombrin {

engine::Json PhoneAnswers(std::string_view section) {
    for (const std::string& folder : {engine::Folders::Own(), engine::Folders::BuiltIn()}) {
        const std::string path = folder + "/phone.json";
        if (!engine::FileExists(path))
            continue;
        std::string error;
        const auto text = engine::ReadFile(path, &error);
        if (const auto phone = text ? engine::Json::Parse(*text, &error) : std::nullopt)
            return (*phone)[section];
        engine::LogError("{0} is not used: {1}", path, error);
    }
    return {};
}

}
