#include "client/characters/graphics/AdapterConfigManager.h"

#include "client/config/XmlCfgManager.h"
#include "schema/codec/Records.h"

namespace Ombrin {

using namespace Common::Config;

namespace {

template <class T>
const T* Configuration(std::string_view name) {
    return Common::XmlCfgManager::GetInstance().GetXmlConfigByName<T>(name);
}

}

const CfgAdapter* AdapterConfigManager::cfgAdapter() {
    return Configuration<CfgAdapter>("adapter");
}

const CfgDeviceAdjust* AdapterConfigManager::cfgDeviceAdjust() {
    return Configuration<CfgDeviceAdjust>("hard_ware_config");
}

const CfgAdapterInfo* AdapterConfigManager::GetAdapterInfo(EDeviceLevel level, int specialId) {
    const CfgAdapter* const adapter = cfgAdapter();
    if (!adapter)
        return nullptr;
    const auto find = [&](int id) {
        return FindFirst(adapter->infos(), [&](const CfgAdapterInfo& info) {
            return info.device_lvl() == static_cast<int>(level) && info.special_id() == id;
        });
    };
    const CfgAdapterInfo* const info = find(specialId);
    return info || specialId == 0 ? info : find(0);
}

const CfgAdapterFixedSetting* AdapterConfigManager::GetAdapterFixed(EDeviceLevel level, int specialId) {
    const CfgAdapter* const adapter = cfgAdapter();
    const CfgAdapterInfo* const info = GetAdapterInfo(level, specialId);
    return adapter ? FindFirst(adapter->fixed_setting(), &CfgAdapterFixedSetting::fixed_id, info ? info->fixed_id() : 0)
                   : nullptr;
}

const CfgAdapterGraphicSetting* AdapterConfigManager::GetAdapterGrapic(EDeviceLevel level, int specialId) {
    const CfgAdapter* const adapter = cfgAdapter();
    const CfgAdapterInfo* const info = GetAdapterInfo(level, specialId);
    return adapter ? FindFirst(adapter->graphic_setting(), &CfgAdapterGraphicSetting::graphic_id,
                               info ? info->graphic_id() : 0)
                   : nullptr;
}

std::vector<float> AdapterConfigManager::LayerCullDistances(EDeviceLevel level) {
    const auto* const distances = Configuration<CfgLayerDistanceSetting>("layer_distance");
    if (!distances)
        return {};
    switch (level) {
    case EDeviceLevel::DianYing:
    case EDeviceLevel::Gao:
        return {distances->high_dis().begin(), distances->high_dis().end()};
    case EDeviceLevel::Zhong:
        return {distances->medium_dis().begin(), distances->medium_dis().end()};
    case EDeviceLevel::Di:
    case EDeviceLevel::JiDi:
        return {distances->low_dis().begin(), distances->low_dis().end()};
    case EDeviceLevel::Count:
        break;
    }
    return {};
}

}
