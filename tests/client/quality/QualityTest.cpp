/*
 * Checks how the chosen device level, the switches for hiding things and a falling frame rate
 * change what is drawn and what the scripts hear. Tables come in as text through m_config and
 * calls to the scripts are caught by m_scripts, while the results are read from static settings,
 * the entity manager or the engine. As much of that state is shared, the order of the calls within
 * a test matters. The fixture ends the services after each test.
 */
#include <gmock/gmock.h>

#include "client/characters/actors/ActorMipMapUtils.h"
#include "client/characters/effects/FxManager.h"
#include "client/characters/graphics/DevicesLevel.h"
#include "client/entities/manager/EntityManager.h"
#include "client/quality/OmbrinAdapterSetting.h"
#include "client/quality/PerformanceMonitor.h"
#include "client/quality/SystemSettingManager.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Quality.h"
#include "tests/support/config/ConfigTexts.h"
#include "tests/support/lua/LuaCallRecorder.h"

namespace Ombrin {

using Common::FxManager;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

class QualityTest : public testing::Test {
protected:
    ~QualityTest() override { engine::EndServices(); }
    ConfigTexts m_config;
    LuaCallRecorder m_scripts;
};

TEST_F(QualityTest, APlayersChoiceChangesWhatIsDrawn) {
    // The infos lead from a device level to a graphic_id, and the graphic_setting rows hold what
    // it means. Row 2 has no basic part and rows 3 and 4 have no fx part, which is what the steps
    // below depend on.
    m_config.Named<Common::Config::CfgAdapter>("adapter", R"(
        infos { device_lvl: 1 graphic_id: 1 } infos { device_lvl: 2 graphic_id: 2 } infos { device_lvl: 3 graphic_id: 3 }
        infos { device_lvl: 4 graphic_id: 4 }
        graphic_setting { graphic_id: 1 basic { quality_level: 4 } fx { fx_level: 2 skill_active_count: 9 } }
        graphic_setting { graphic_id: 2 fx { fx_level: 1 } }
        graphic_setting { graphic_id: 3 basic { quality_level: 2 } }
        graphic_setting { graphic_id: 4 basic { quality_level: 1 } })");
    m_config.Open();
    OmbrinAdapterSetting::SetCurLevel(EDeviceLevel::Gao);
    EXPECT_EQ(engine::Quality::Level(), 4);
    EXPECT_EQ(FxManager::s_FxLevel, 2);
    EXPECT_EQ(FxManager::s_MaxSkillEffect, 9);
    // Row 2 asks for fx_level 1, but without its basic part the row is not applied.
    OmbrinAdapterSetting::SetCurLevel(EDeviceLevel::Zhong);
    EXPECT_EQ(FxManager::s_FxLevel, 2) << "half a row changes nothing";
    // A missing fx part does not hold up the basic one: quality goes to 2, while the effects keep
    // the 2 of row 1.
    OmbrinAdapterSetting::SetCurLevel(EDeviceLevel::Di);
    EXPECT_EQ(engine::Quality::Level(), 2);
    EXPECT_EQ(OmbrinAdapterSetting::s_fx_special_level, 2) << "of the last row that had one";
    // On the weakest hardware the same choice leads to row 4 and quality 1.
    DevicesLevel::mCurrentHardWareLevel = EDeviceLevel::JiDi;
    OmbrinAdapterSetting::SetCurLevel(EDeviceLevel::Di);
    EXPECT_EQ(engine::Quality::Level(), 1);
}

TEST_F(QualityTest, FiguresStayAsSharpAsTheyWere) {
    m_config.Named<Common::Config::CfgAdapter>("adapter", R"(
        infos { device_lvl: 1 graphic_id: 1 } infos { device_lvl: 2 graphic_id: 2 } infos { device_lvl: 3 graphic_id: 3 }
        graphic_setting { graphic_id: 1 basic { quality_level: 3 } }
        graphic_setting { graphic_id: 2 basic { quality_level: 2 } }
        graphic_setting { graphic_id: 3 basic { quality_level: 1 } })");
    m_config.Open();
    const engine::Ref<engine::Material> robe =
        engine::MakeAsset<engine::Material>(engine::Shader::Find("Scene/Character"));
    robe->SetMainTexture(engine::Texture2D::White());
    // The bias of the texture and the global one add up when drawing, so a figure stays sharp only
    // if the two cancel out.
    const auto coarser = [&] {
        return robe->MainTexture()->MipMapBias() + engine::Graphics::Globals().Get<float>("_MipMapBias");
    };
    // The robe is prepared once at the highest and once at the lowest level. The second time must
    // not add to the first, and later changes of level must not show.
    for (const EDeviceLevel dressedAt : {EDeviceLevel::Gao, EDeviceLevel::Di}) {
        OmbrinAdapterSetting::SetCurLevel(dressedAt);
        ActorMipMapUtils::ProcessActorMipMap(robe);
        for (const EDeviceLevel level : {EDeviceLevel::Di, EDeviceLevel::Zhong, EDeviceLevel::Gao}) {
            OmbrinAdapterSetting::SetCurLevel(level);
            EXPECT_EQ(coarser(), 0) << static_cast<int>(level);
        }
    }
}

TEST_F(QualityTest, AGarmentsTextureGoesWithIt) {
    ActorMipMapUtils::SetActorMipMapInfo(-1);
    // A texture of its own and not the shared white one, so that the sweep below can find it
    // unused.
    engine::Ref<engine::Texture> texture =
        engine::MakeAsset<engine::Texture2D>(engine::Picture(1, 1, {255, 255, 255, 255}));
    {
        engine::Material robe(engine::Shader::Find("Scene/Character"));
        robe.SetMainTexture(texture);
        ActorMipMapUtils::ProcessActorMipMap(robe);
        EXPECT_EQ(texture->MipMapBias(), -1);
    }
    // The material is gone at the end of the block and this was the last reference here. The sweep
    // finds exactly one asset, so the bias code must not hold on to the texture.
    texture = nullptr;
    EXPECT_EQ(engine::Assets::SweepNow(), 1u);
}

TEST_F(QualityTest, HiddenByOneSwitchStaysHidden) {
    const auto hidden = [] {
        const EntityManager& entities = EntityManager::GetInstance();
        return std::string(entities.showFabao() ? "" : "others ") + (entities.showUserFabao() ? "" : "own ") +
               (entities.canShowPet() ? "" : "pets");
    };
    using Settings = SystemSettingManager;
    // The switches overlap, and each thing stays hidden until the last switch that hides it is
    // off. With both facade switches on, turning off DisableAllFacade leaves "others pets", and
    // turning off DisableOtherFacade leaves all three hidden.
    const struct {
        void (*change)(bool);
        bool value;
        const char* hidden;
    } steps[] = {
        {&Settings::SetTmpDisablePlayerFacade, true, "others "},
        {&Settings::DisableOtherFacade, true, "others pets"},
        {&Settings::SetTmpDisablePlayerFacade, false, "others pets"},
        {&Settings::DisableAllFacade, true, "others own pets"},
        {&Settings::DisableAllFacade, false, "others pets"},
        {&Settings::DisableAllFacade, true, "others own pets"},
        {&Settings::DisableOtherFacade, false, "others own pets"},
        {&Settings::DisableAllFacade, false, ""},
        {&Settings::SetTmpDisableUserFacade, true, "own "},
    };
    // Taken by reference, because the distance to the start of the array gives the number of the
    // step in a failure.
    for (const auto& step : steps) {
        step.change(step.value);
        EXPECT_EQ(hidden(), step.hidden) << &step - steps;
    }
}

TEST_F(QualityTest, ScriptsHearWhatSuitsTheDevice) {
    SystemSettingManager::InitFixed();
    EXPECT_THAT(m_scripts.TakeCalls(), ElementsAre("CallMethodFromCS.SystemSettingInitFixed(0, 20, 5)"));
}

TEST_F(QualityTest, SettingsAreLoweredWhileTheGameStaysSlow) {
    const auto monitor = engine::Object::Create("monitor")->AddComponent<PerformanceMonitor>();
    // Each period lasts 3 seconds and 2 in a row decide: below 20 the settings are lowered, above
    // 25 they come back.
    monitor->InitParams({20, 25, 3, 2, 1, true});
    const auto windows = [&](std::initializer_list<int> rates) {
        // Each rate is held for three seconds, one whole period under the first parameters.
        for (const int rate : rates) {
            for (int second = 0; second < 3; ++second)
                monitor->CountSecond(rate);
        }
        return m_scripts.TakeCalls();
    };
    // Exactly 20 is not yet slow.
    EXPECT_THAT(windows({20, 21, 20}), IsEmpty());
    EXPECT_THAT(windows({10, 10}), ElementsAre("CallMethodFromCS.SilentlyLower()"));
    // The 20 breaks the row of fast periods, and 25 is not above the limit, so nothing comes back
    // until two periods of 30 follow each other.
    EXPECT_THAT(windows({30, 20, 30, 25}), IsEmpty());
    EXPECT_THAT(windows({30, 30}), ElementsAre("CallMethodFromCS.RecoverSetting()"));
    // Three slow seconds do not fill a period of 30. With a period of 2, and one period enough,
    // the same three seconds lower the settings.
    monitor->InitParams({20, 25, 30, 1, 1, true});
    EXPECT_THAT(windows({10}), IsEmpty());
    monitor->InitParams({20, 25, 2, 1, 1, true});
    EXPECT_THAT(windows({10}), ElementsAre("CallMethodFromCS.SilentlyLower()"));
}

TEST_F(QualityTest, TheAverageOfEachPeriodIsWrittenDownUnderItsName) {
    const auto monitor = engine::Object::Create("monitor")->AddComponent<PerformanceMonitor>();
    const engine::LogCapture log;
    // A period of no length writes nothing, which is why only two lines are counted.
    monitor->AddEventInfo(0, "none");
    monitor->AddEventInfo(2, "town");
    monitor->AddEventInfo(3, "forest");
    // Both periods count from the start: town has (60 + 20) / 2 = 40 and forest (60 + 20 + 10) / 3
    // = 30. The last second comes after both.
    for (const int rate : {60, 20, 10, 50})
        monitor->CountSecond(rate);
    EXPECT_EQ(log.Count(engine::LogLevel::Info), 2u);
    EXPECT_TRUE(log.Contains("town: "));
    EXPECT_TRUE(log.Contains("[40]"));
    EXPECT_TRUE(log.Contains("forest: "));
    EXPECT_TRUE(log.Contains("[30]"));
}
}
