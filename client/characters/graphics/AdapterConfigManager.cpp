/*
 * Looks up what the configuration gives a device level and special id. GetAdapterInfo finds the
 * entry for the pair, and the fixed and graphic settings are then found through the ids in that
 * entry, so its fallback reaches them as well. The results point into the configuration and are
 * null where nothing matches, which callers have to check.
 */
#include "client/characters/graphics/AdapterConfigManager.h"

#include "client/config/XmlCfgManager.h"
#include "schema/codec/Records.h"

namespace Ombrin {

using namespace Common::Config;

using Common::Configuration;

const CfgAdapter& AdapterConfigManager::cfgAdapter() {
    return Configuration<CfgAdapter>("adapter");
}

const CfgDeviceAdjust* AdapterConfigManager::cfgDeviceAdjust() {
    return Common::XmlCfgManager::GetInstance().GetXmlConfigByName<CfgDeviceAdjust>("hard_ware_config");
}

const CfgAdapterInfo* AdapterConfigManager::GetAdapterInfo(EDeviceLevel level, int specialId) {
    const auto find = [&](int id) {
        return FindFirst(cfgAdapter().infos(), [&](const CfgAdapterInfo& info) {
            return info.device_lvl() == static_cast<int>(level) && info.special_id() == id;
        });
    };
    // If (Gao, 7) has no entry, (Gao, 0) is returned. For id 0 a second search would only repeat
    // the first.
    const CfgAdapterInfo* const info = find(specialId);
    return info || specialId == 0 ? info : find(0);
}

const CfgAdapterFixedSetting* AdapterConfigManager::GetAdapterFixed(EDeviceLevel level, int specialId) {
    const CfgAdapterInfo* const info = GetAdapterInfo(level, specialId);
    // Without an info entry the search still runs, with id 0, so a setting under that id serves as
    // the default.
    return FindFirst(cfgAdapter().fixed_setting(), &CfgAdapterFixedSetting::fixed_id, info ? info->fixed_id() : 0);
}

const CfgAdapterGraphicSetting* AdapterConfigManager::GetAdapterGrapic(EDeviceLevel level, int specialId) {
    const CfgAdapterInfo* const info = GetAdapterInfo(level, specialId);
    return FindFirst(cfgAdapter().graphic_setting(), &CfgAdapterGraphicSetting::graphic_id,
                     info ? info->graphic_id() : 0);
}

std::vector<float> AdapterConfigManager::LayerCullDistances(EDeviceLevel level) {
    const auto& distances = Configuration<CfgLayerDistanceSetting>("layer_distance");
    switch (level) {
    case EDeviceLevel::DianYing:
    case EDeviceLevel::Gao:
        return {distances.high_dis().begin(), distances.high_dis().end()};
    case EDeviceLevel::Zhong:
        return {distances.medium_dis().begin(), distances.medium_dis().end()};
    case EDeviceLevel::Di:
    case EDeviceLevel::JiDi:
        return {distances.low_dis().begin(), distances.low_dis().end()};
    case EDeviceLevel::Count:
        break;
    }
    // A number cast to a level that the enumeration doesn't have ends here too, not just Count.
    return {};
}

}
