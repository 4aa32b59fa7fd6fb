/*
 * Answers the core's questions about the device by asking the classes that hold the settings.
 * Adapter gathers their values into one AdapterFacts, while the two Init methods just pass the
 * call on. AddQualityTypes stands apart and registers a type with the engine.
 */
#include "client/quality/QualityForCore.h"

#include "client/characters/graphics/DevicesLevel.h"
#include "client/quality/OmbrinAdapterSetting.h"
#include "client/quality/PerformanceMonitor.h"
#include "client/quality/SystemSettingManager.h"

namespace Ombrin {

void QualityForCore::InitAdapter() {
    OmbrinAdapterSetting::Init();
}

AdapterFacts QualityForCore::Adapter() {
    AdapterFacts facts;
    facts.hardwareLevel = DevicesLevel::NameOf(DevicesLevel::level());
    facts.specialId = DevicesLevel::s_speial_id;
    facts.defaultResolution = OmbrinAdapterSetting::s_DefaultRes();
    facts.specialFxLevel = OmbrinAdapterSetting::s_fx_special_level;
    // Without a fixed setting these three fields keep the values that AdapterFacts starts with.
    if (const auto* const fixed = OmbrinAdapterSetting::s_HardQuality()) {
        facts.preloadXml = fixed->preload_xml();
        facts.preloadSheet = fixed->preload_sheet();
        facts.stopLoginVideoInBackground = fixed->background_stoploginvideo();
    }
    return facts;
}

void QualityForCore::InitSystemSettings() {
    SystemSettingManager::InitFixed();
}

void AddQualityTypes() {
    engine::Types::Add<PerformanceMonitor>();
}

}
