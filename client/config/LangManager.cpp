/*
 * Reads the language from a built-in file on first use and keeps it until Clear.
 */
#include "client/config/LangManager.h"

#include "client/config/XmlText.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "schema/startup/lang.pb.h"

namespace Ombrin::Common {

namespace {

struct Kept {
    std::string curLang;
};

std::string ReadLanguage() {
    const std::string path = engine::Folders::BuiltIn() + "/i18n.xml";
    const std::string text = engine::FileExists(path) ? engine::ReadFile(path).value_or("") : "";
    LangConfig config;
    std::string error;
    if (!text.empty() && !ReadXml(text, config, error))
        engine::LogError("LoadLocalLangConf failed: {0}", error);
    // A missing, empty or unreadable file thus ends in "cn" unless a language was read; the result
    // is never empty.
    return config.lang().empty() ? "cn" : config.lang();
}

}

const std::string& LangManager::curLang() {
    std::string& language = engine::Service<Kept>::Get().curLang;
    // Empty means not read yet, which works because ReadLanguage always gives some text.
    if (language.empty())
        language = ReadLanguage();
    return language;
}

// Empties the shared string itself, so a reference from curLang reads empty until the next call
// there.
void LangManager::Clear() {
    engine::Service<Kept>::Get().curLang.clear();
}

}
