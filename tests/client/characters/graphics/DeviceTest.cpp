/*
 * Checks how a device gets its quality level, which settings follow from that level, and how the
 * picture reacts to resolution, blur and distance. RateDevice goes from the device's name to its
 * processor, then its graphics, and measures the numbers when no name decides.
 * AdapterConfigManager then looks up settings by level and special id. The remaining tests put
 * components on engine objects and move time forward by hand.
 */
#include <gtest/gtest.h>

#include "client/characters/graphics/AdapterConfigManager.h"
#include "client/characters/graphics/DevicesLevel.h"
#include "client/characters/graphics/GraphicToggleSetting.h"
#include "client/characters/graphics/LodGroupExpend.h"
#include "client/core/base/ClientEventManager.h"
#include "engine/base/Service.h"
#include "engine/effects/Blur.h"
#include "engine/frame/Frame.h"
#include "tests/support/config/ConfigTexts.h"
#include "tests/support/lua/LuaCallRecorder.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Ref;
using enum EDeviceLevel;

class DeviceTest : public testing::Test {
protected:
    // Ends the services after each test so that no manager carries its state into the next. This
    // body runs before m_config is destroyed, so the configs still exist meanwhile.
    ~DeviceTest() override { engine::EndServices(); }
    ConfigTexts m_config;
};

// The rows sit on both sides of each limit. Gao needs memory above 3072 and speed above 1800. At
// memory 3072, speed 1489 with graphics memory 1023 gives Di, but raising either one by 1 is
// enough for Zhong.
TEST_F(DeviceTest, AnUnknownDeviceIsMeasured) {
    const struct {
        int memory, speed, graphicsMemory;
        EDeviceLevel level;
    } rows[] = {
        {3073, 1801, 1025, Gao},   {3073, 1801, 1024, Gao},  {3073, 1800, 1024, Zhong}, {3072, 1801, 1024, Zhong},
        {3072, 1490, 1023, Zhong}, {3072, 1489, 1023, Di},   {3072, 1489, 1024, Zhong}, {2048, 1801, 1024, Di},
        {3073, 1801, 511, Di},     {3073, 1801, 512, Zhong},
    };
    for (const auto& row : rows) {
        const DeviceRating rating = RateDevice({"", "", "", row.memory, row.speed, row.graphicsMemory}, nullptr);
        EXPECT_EQ(rating.level, row.level) << rating.track;
    }
}

TEST_F(DeviceTest, AKnownNameDecides) {
    CfgDeviceAdjust known;
    const auto add = [](auto& entry, int quality, const char* adjust = "") {
        entry.set_quality(quality);
        entry.set_adjust(adjust);
        // Makes the id differ for each entry, so specialId shows which one decided: 12 means the
        // processor of quality 2, and 13 the graphics entry.
        entry.set_special_id(quality + 10);
    };
    CfgDeviceHardWare& model = *known.add_device();
    model.set_device_name("Phone X");
    model.set_quality(0);
    // A plus also covers higher numbers of the same family and a minus lower ones. A quality of -1
    // leaves the decision to the graphics.
    const struct {
        const char* name;
        int quality;
        const char* adjust;
    } processors[] = {{"ABC660", 1, "+"}, {"abc8", 2, ""}, {"xyz", -1, ""}, {"old500", 4, "-"}};
    for (const auto& each : processors) {
        CfgCPUHardWare& entry = *known.add_cpu();
        entry.set_cpu_name(each.name);
        add(entry, each.quality, each.adjust);
    }
    CfgGPUHardWare& graphics = *known.add_gpu();
    graphics.set_gpu_name("Ray 7");
    add(graphics, 3);

    // Case does not matter. abc845 is above ABC660 but takes abc8, the closer name; abc710 falls
    // under the plus, and abc450 under neither, so its graphics decide. old600 is above old500,
    // which only reaches down, and is therefore measured.
    const struct {
        DeviceFacts device;
        EDeviceLevel level;
        int specialId;
    } rows[] = {
        {{"phone x", "abc845", ""}, DianYing, 0},
        {{"", "Abc845", ""}, Zhong, 12},
        {{"", "abc710", ""}, Gao, 11},
        {{"", "abc450", "The Ray 7"}, Di, 13},
        {{"", "xyz 1", "ray 7"}, Di, 13},
        {{"", "old400", ""}, JiDi, 14},
        {{"", "old600", "", 4000, 2000, 2000}, Gao, 0},
    };
    for (const auto& row : rows) {
        const DeviceRating rating = RateDevice(row.device, &known);
        EXPECT_EQ(rating.level, row.level) << rating.track;
        EXPECT_EQ(rating.specialId, row.specialId) << rating.track;
    }
}

TEST_F(DeviceTest, ASpecialDeviceHasTheUsualSettingsWhereThereAreNoOthers) {
    EXPECT_FALSE(AdapterConfigManager::GetAdapterFixed(Gao, 0));
    m_config.Named<CfgAdapter>("adapter", R"(infos { device_lvl: 1 fixed_id: 3 graphic_id: 4 }
        infos { device_lvl: 1 special_id: 2 fixed_id: 5 }
        fixed_setting { fixed_id: 3 } fixed_setting { fixed_id: 5 } graphic_setting { graphic_id: 4 })");
    m_config.Open();
    // Special id 2 has its own row and gets 5, while 9 has none and falls back to the usual 3. The
    // row for 2 names no graphic_id, and that gap is not filled from the usual row.
    EXPECT_EQ(AdapterConfigManager::GetAdapterFixed(Gao, 2)->fixed_id(), 5);
    EXPECT_EQ(AdapterConfigManager::GetAdapterFixed(Gao, 9)->fixed_id(), 3);
    EXPECT_FALSE(AdapterConfigManager::GetAdapterGrapic(Gao, 2));
    EXPECT_FALSE(AdapterConfigManager::GetAdapterFixed(Di, 0));
}

TEST_F(DeviceTest, ANewPictureSizeIsToldOnce) {
    const Ref<GraphicToggleSetting> setting = engine::Object::Create("camera")->AddComponent<GraphicToggleSetting>();
    struct Listener : engine::Mortal {
        int heard = 0;
        void Hear(const Common::ClientEvent::ClientEvent&) { ++heard; }
    } listener;
    using namespace Common::ClientEvent;
    ClientEventManager& events = ClientEventManager::GetInstance();
    events.RegisterEvent(CE_Refresh_MainRoot, engine::Bind<&Listener::Hear>(&listener));
    // Three calls make a single event, held back until somewhere between 0.4 and 0.6 seconds of
    // updates have passed.
    for (const float scale : {1.0f, 0.8f, 0.8f})
        setting->SetResolution(scale);
    events.Update(0.4f);
    EXPECT_EQ(listener.heard, 0);
    events.Update(0.2f);
    EXPECT_EQ(listener.heard, 1);
}

TEST_F(DeviceTest, FastFlightIsBlurredWhereThePlayerAllowsIt) {
    const Ref<engine::Object> camera = engine::Object::Create("camera");
    const Ref<engine::MotionBlur> blur = camera->AddComponent<engine::MotionBlur>();
    blur->SetEnabled(false);
    const Ref<GraphicToggleSetting> setting = camera->AddComponent<GraphicToggleSetting>();
    setting->BeginMotionBlur(0.3f);
    EXPECT_FALSE(blur->IsEnabled());
    setting->EnableMotion(true);
    setting->BeginMotionBlur(0.3f);
    EXPECT_TRUE(blur->IsEnabled());
    EXPECT_EQ(blur->amount, 0.3f);
    setting->StopMotionBlur();
    EXPECT_FALSE(blur->IsEnabled());
}

TEST_F(DeviceTest, FarThingsTakeTheirRougherForms) {
    static engine::Vector3 player;
    LodGroupExpend::s_GetUser = engine::Delegate<engine::Vector3()>([] { return player; });
    const Ref<engine::Object> tree = engine::Object::Create("tree");
    const Ref<engine::LodGroup> forms = tree->AddComponent<engine::LodGroup>();
    forms->SetLevels({{0.5f, {}}, {0.1f, {}}});
    tree->AddComponent<LodGroupExpend>()->m_EnableDistance = true;
    // There are only two forms, so 300 stays at 1 like 70, and coming back to 20 must restore 0.
    // Each distance gets 31 steps of 0.02, or 0.62 seconds, to take effect.
    const std::pair<float, int> cases[] = {{10, 0}, {70, 1}, {300, 1}, {20, 0}};
    for (const auto& [distance, form] : cases) {
        player = {distance, 0, 0};
        for (int i = 0; i < 31; ++i)
            engine::Frame::Step(0.02);
        EXPECT_EQ(forms->Current(), form) << distance;
    }
}
}
