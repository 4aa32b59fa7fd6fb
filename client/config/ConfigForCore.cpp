/*
 * Answers the core's questions from the string table and the settings, behind an interface that
 * the core knows. Values are fetched on each call and not kept, so a changed setting shows at
 * once.
 */
#include "client/config/ConfigForCore.h"

#include "client/config/SettingMgr.h"
#include "client/config/StaticStringManager.h"
#include "client/core/neighbours/ConfigServices.h"
#include "schema/config/static_string.pb.h"

namespace Ombrin::Common {

namespace {

class ConfigForCore : public ConfigServices {
    std::string GetStaticString(const std::string& key) override {
        return StaticStringManager::GetStaticString(Config::static_string, key);
    }
    int PrivateChatLines() override { return SettingMgr::GetInstance().private_chat_num(); }
};

}

void InstallConfigForCore() {
    ConfigServices::Install(std::make_unique<ConfigForCore>());
}

}
