/*
 * Works out the names that depend on the process, the language or the kind of resource, and keeps
 * the panel folder once it has been worked out.
 */
#include "client/resources/loading/ResourceConst.h"

#include "client/config/LangManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/base/Format.h"
#include "engine/base/Service.h"

namespace Ombrin {

namespace {

struct Kept {
    std::string langResourcePanel;
};

}

std::string_view ResourceConst::resourceLuaPath() {
    return sizeof(void*) == 8 ? ResourceNewLua64Path : ResourceNewLuaPath;
}

const std::string& ResourceConst::langResourcePanel() {
    std::string& folder = engine::Service<Kept>::Get().langResourcePanel;
    // While the kept string is filled, a later change of language has no effect on it.
    if (folder.empty()) {
        const std::string& language = Common::LangManager::curLang();
        // The last slash goes so that the language can follow: "prefab/ui/panel/" becomes
        // "prefab/ui/panel_en/" for "en", while "cn" keeps the plain folder.
        const std::string_view plain = ResourcePanel.substr(0, ResourcePanel.size() - 1);
        folder = language == "cn" ? std::string(ResourcePanel) : engine::Format("{0}_{1}/", plain, language);
    }
    return folder;
}

std::string ResourceConst::GetResourcePath(std::string_view resourceGroups, bool extend) {
    // These two are whole paths from "Assets/" on, so a prefix would double it.
    if (resourceGroups == CameraStateFolder || resourceGroups == CausticsFolder)
        return std::string(resourceGroups);
    return std::string(extend ? ExtendResourceName : AssetResourceName).append(resourceGroups);
}

std::string ResourceConst::GetDongbuAnimPath(std::string_view animName) {
    return engine::Format("{0}/dongbu/{1}.anim", ResourcePath::persistentBundlePath(), animName);
}

}
