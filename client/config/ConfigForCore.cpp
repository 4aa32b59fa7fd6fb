#include "client/config/ConfigForCore.h"

#include "client/config/SettingMgr.h"
#include "client/config/StaticStringManager.h"
#include "client/core/neighbours/ConfigServices.h"
#include "schema/codec/Records.h"
#include "schema/config/static_string.pb.h"

namespace Ombrin::Common {

namespace {

class ConfigForCore : public ConfigServices {
    std::string GetStaticString(const std::string& key) override {
        return StaticStringManager::GetStaticString(Config::static_string, key);
    }
    int PrivateChatLines() override { return SettingMgr::GetInstance().private_chat_num(); }
    std::optional<PowerSavingSetting> PowerSaving() override {
        const Config::CfgPowerSaving* saving = OMBRIN_PRESENT(SettingMgr::GetInstance().cfg_setting(), power_saving);
        if (!saving)
            return {};
        return PowerSavingSetting{saving->threshold(), saving->check_internal(), saving->enter_fps()};
    }
};

}

void InstallConfigForCore() {
    ConfigServices::Install(std::make_unique<ConfigForCore>());
}

}
