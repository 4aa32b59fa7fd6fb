/*
 * Takes rows of the configuration, found by device level and s_speial_id, and writes their values
 * into the settings and managers of loading, effects, scenes and drawing. Init works out the
 * device's level, applies the fixed row through SetQuality and then the graphic row through
 * SetCurLevel. A level picked later also enters at SetCurLevel, which may replace it, and ends in
 * SetGraphicLevel. Only the effect level is kept here; the receivers hold everything else.
 */
#include "client/quality/OmbrinAdapterSetting.h"

#include "client/characters/actors/ActorAssembleManager.h"
#include "client/characters/actors/ActorMipMapUtils.h"
#include "client/characters/actors/CharacterInstance.h"
#include "client/characters/effects/FxManager.h"
#include "client/characters/graphics/AdapterConfigManager.h"
#include "client/characters/graphics/DevicesLevel.h"
#include "client/characters/graphics/GraphicToggleSetting.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/SkillModule.h"
#include "client/net/pipeline/MessageProcessHelper.h"
#include "client/resources/loading/LoadingTaskManager.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/typed/AudioResManager.h"
#include "client/resources/typed/FxResManager.h"
#include "client/resources/typed/SceneResManager.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/framework/widgets/icons/AtlasManager.h"
#include "client/ui/framework/widgets/lists/UIWarpContent.h"
#include "client/ui/game/scenes/OmbrinUISceneManager.h"
#include "client/world/camera/CameraEffects.h"
#include "client/world/nature/Reflections.h"
#include "engine/graphics/Quality.h"

namespace Ombrin {

using namespace Common::Config;
using namespace Common::Resource;
using Common::FxManager;
using Common::ResourceManager;
using engine::Quality;

namespace {

// May be null, so callers have to test the row before they use it.
const CfgAdapterGraphicSetting* GraphicRow(EDeviceLevel level) {
    return AdapterConfigManager::GetAdapterGrapic(level, DevicesLevel::s_speial_id);
}

// Both level settings get the same number, so they agree after each change. The two counts limit
// the effects of skills and all others separately.
void SetFxQuality(const CfgAdapterGraphicFxInfo& fx) {
    OmbrinAdapterSetting::s_fx_special_level = FxManager::s_FxLevel = fx.fx_level();
    FxManager::s_MaxSkillEffect = fx.skill_active_count();
    FxManager::s_MaxActiveEffect = fx.other_active_count();
}

// Only a first default: the player's own choice stays.
void ComputeResolution(int height) {
    const int screen = engine::Screen::Height();
    // The resolution is a share of the screen's height: 1080 on a screen of 1440 gives 0.75. The
    // casts matter, since whole numbers would give 0, and the test keeps a screen height of 0 out
    // of the division.
    if (height > 0 && screen > 0)
        GraphicToggleSetting::InitResolution(static_cast<float>(height) / static_cast<float>(screen));
}

// The scenery gets coarser pictures first. Figures are looked at, and keep theirs.
void KeepFiguresSharp() {
    const float coarser = engine::Graphics::Globals().Get<float>("_MipMapBias");
    // Figures get the opposite of the scenery's bias: 1 becomes -1. A scenery bias below 0 counts
    // as 0, so figures are never made coarser by this.
    ActorMipMapUtils::SetActorMipMapInfo(-std::max(coarser, 0.0f));
}

void SetLayerDis(EDeviceLevel level) {
    const engine::Ref<engine::Camera> camera = engine::Camera::Main();
    std::vector<float> distances = AdapterConfigManager::LayerCullDistances(level);
    // Without a main camera or without distances for the level, nothing is changed and the earlier
    // distances stay. Only the camera that is the main one at this moment is reached.
    if (camera && !distances.empty())
        camera->cullDistances = std::move(distances);
}

}

// Goes by the device's own level, not by the one the player has picked, so the answer does not
// change with the player's choice.
const CfgAdapterFixedSetting* OmbrinAdapterSetting::s_HardQuality() {
    return AdapterConfigManager::GetAdapterFixed(DevicesLevel::level(), DevicesLevel::s_speial_id);
}

// Reads the row for the device's own level and changes nothing. 2160 is the answer when there is
// no row, or a row without its basic part.
int OmbrinAdapterSetting::s_DefaultRes() {
    constexpr int Usual = 2160;
    const CfgAdapterGraphicSetting* const row = GraphicRow(DevicesLevel::level());
    return row && row->has_basic() ? row->basic().default_height() : Usual;
}

void OmbrinAdapterSetting::Init() {
    // Has to come first, because the level and s_speial_id are the keys for both lookups below.
    DevicesLevel::Init();
    engine::LogInfo("DevicesQuality {0} --- speial_id = {1}", DevicesLevel::NameOf(DevicesLevel::level()),
                    DevicesLevel::s_speial_id.Get());
    if (const CfgAdapterFixedSetting* const row = s_HardQuality())
        SetQuality(*row);
    // Runs also when there was no fixed row, since the graphic settings come from a different
    // table.
    SetCurLevel(DevicesLevel::level());
}

// Copies the row field by field to whoever uses it. Most values are taken as they are, also 0 and
// false; the few with a test before them leave the earlier value in place when the row has nothing
// to set.
void OmbrinAdapterSetting::SetQuality(const CfgAdapterFixedSetting& row) {
    LoadingTaskManager::s_MaxLoadingCount = row.loader_max_count();
    LoadingTaskManager::s_NormalLoadingCount = row.loader_nor_count();
    ResourceManager::s_EnableUnload = row.enable_unload();
    ResourceManager::s_FixedUnloadTime = row.unload_fixed();
    Common::FxInstance::s_enable_fx_visable = row.enable_fx_visable();
    ActorAssembleManager::s_check_assemble_interval = row.check_assemble_interval();
    LoadingTaskManager::s_TaskCompletedFrameCount = row.loading_task_comp_cnt();
    FxResManager::GetInstance().set_cacheFxMaxCnt(row.fx_cache_count());
    EntityManager::GetInstance().mountCacheSwtich = row.mount_cache();
    EntityManager::GetInstance().fabaoCacheSwtich = row.fabao_cache();
    PanelCoreManager::s_unload_interval = static_cast<float>(row.ui_unload_interval());
    UIWarpContent::s_create_count_frame = static_cast<float>(row.list_frame_count());
    Net::MessageProcessHelper::s_FrameDisCount = row.msg_frame_count();
    LoadingTaskManager::GetInstance().SetMaxSmallResLoadingCount(row.s_loader_count());
    ResourceManager::s_EnableSameSceneUnLoad = row.s_unload_samescene();
    AudioResManager::s_GCTimeInternal = row.s_unload_audio_internal();
    // Sizes of 0 would let nothing through.
    if (row.has_mini_setting())
        MiniClientManager::GetInstance().InitSetting(row.mini_setting());
    // An interval of 0 leaves the low memory handling unregistered here. The interval is set
    // before RegisterLowDel, so it is in place when that call runs.
    if (row.low_mem_interval() > 0) {
        ResourceManager::s_LowMemInterval = row.low_mem_interval();
        ResourceManager::RegisterLowDel();
    }
    // The row says what to disable and the settings say what is enabled, so these three are turned
    // round: a false in the row switches the feature on.
    SkillModule::s_EnabelSkillUIEffect = !row.disable_skill_uieffect();
    LoadingServices::s_EnableChangeBg = !row.disable_loadingbg();
    Common::CharacterInstance::s_enableHitEffect = !row.disable_hiteffect();
    AtlasManager::s_Level = row.atlas_group_level();
    OmbrinUISceneManager::s_DisablePreload = row.disable_uiscene_preload();
    // With 0 the limit that MAXSCENE already has stays.
    if (row.max_ui_scene() > 0)
        OmbrinUISceneManager::MAXSCENE = row.max_ui_scene();
}

void OmbrinAdapterSetting::SetCurLevel(EDeviceLevel level) {
    // Tests the device, not the choice. On a JiDi device a choice of Di becomes JiDi; Di
    // elsewhere, and any other level on any device, passes unchanged. Init's own call with JiDi
    // therefore keeps it.
    const bool isWeakest = DevicesLevel::level() == EDeviceLevel::JiDi;
    SetGraphicLevel(level == EDeviceLevel::Di && isWeakest ? EDeviceLevel::JiDi : level);
}

void OmbrinAdapterSetting::SetGraphicLevel(EDeviceLevel level) {
    const CfgAdapterGraphicSetting* const row = GraphicRow(level);
    if (!row)
        return;
    // Both tests come before the first change, so a row that is absent or lacks its basic part
    // leaves the earlier level wholly in force rather than half replaced.
    if (!row->has_basic()) {
        engine::LogWarning("the graphic setting {0} has no basic part", row->graphic_id());
        return;
    }
    const CfgAdapterGraphicBasicInfo& basic = row->basic();
    // The effects part may be absent by itself; then the effect limits of the earlier level stay
    // while the rest changes.
    if (row->has_fx())
        SetFxQuality(row->fx());
    ComputeResolution(basic.default_height());
    Quality::SetLevel(basic.quality_level());
    // Follows Quality::SetLevel, so the bias it reads is the one in force once the new level is
    // set.
    KeepFiguresSharp();
    SceneResManager::GetInstance().SetSceneQuality(level);
    EntityManager::GetInstance().SetShowRuntimeShadow(basic.runtime_shadow());
    Quality::SetShaderDetail(basic.shader_lod());
    Quality::SetTier(basic.tier());
    // The toggles object may not exist yet. The switch below is set either way, so post processing
    // follows the row in both cases.
    if (const auto toggles = GraphicToggleSetting::instance())
        toggles->s_enablePost = basic.enable_post();
    PostProcessToggle::EnableAll(basic.enable_post());
    SimpleWaterReflection::SetAllEnabled(basic.enable_w_ref());
    SetLayerDis(level);
}

}
