/*
 * Calls the device functions from Lua and compares either their results, joined into one line of
 * text, or the C++ fields they change. Downloads, screen and pointer, and a few services kept
 * among the panel functions each have a test. The fixture builds the Lua state first and takes it
 * down before the scene and the services.
 */
#include "client/api/ClientApi.h"
#include "client/resources/partial/HttpDownloadFile.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/ui/framework/panels/ScreenAdapterManager.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/object/ObjectWorld.h"
#include "engine/ui/RectTransform.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace Ombrin;

namespace {

class DeviceRowsTest : public testing::Test {
protected:
    DeviceRowsTest() {
        lua.emplace();
        AddClientToScripts(*lua);
        // select('#') also counts nils at the end, which #t may miss, and table.concat refuses nil
        // and booleans, hence tostring: show(nil, false) gives "nil false".
        lua->Run({"Call = Voltis.CallCorvaneFromLua function show(...) local t = {...} "
                  "for i = 1, select('#', ...) do t[i] = tostring(t[i]) end return table.concat(t, ' ') end"},
                 "=show");
    }
    ~DeviceRowsTest() override {
        lua.reset();
        ObjectWorld::ClearScene();
        EndServices();
    }

    // Lua cuts every call but the last in a list to one value. A call in the middle that returns
    // nothing therefore shows as nil, while GetScreenSize, put last, shows both of its numbers.
    std::string Show(const std::string& expression) {
        return lua->Run<std::string>({"return show(" + expression + ")"}, "=test");
    }

    LogCapture log;
    std::optional<LuaState> lua;
};

}

TEST_F(DeviceRowsTest, WhatIsOnItsWay) {
    // No download has begun yet, so there is none to pause.
    EXPECT_EQ(Show("Call.IsMiniClient(nil), Call.PauseMiniUpdate(0), Call.IsMiniUpdatePause(nil)"), "1 nil 1");
    EXPECT_EQ(Show("Call.GetMiniUpdateProgress(nil, nil)"), "0 0");
    EXPECT_EQ(Show("Call.GetUpdateAppProgress(nil, nil)"), "0 0");
    EXPECT_EQ(Show("Call.MiniCheckVideoRes('', 1, nil), Call.MiniCheckVideoRes('intro', 0, nil)"), "1 0");
    MiniClientManager::GetInstance().SetMiniClientState(false);
    EXPECT_EQ(Show("Call.IsMiniClient(nil), Call.MiniCheckVideoRes('intro', 0, nil)"), "0 1");

    lua->Run({"Call.SetMiniResDownloadType(0, 1) Call.SetHttpDownloadFileVal(2048, 7) Call.SetMiniCheckNetInterval(9) "
              "Call.SetMiniDownloadSaveVal(3, 4) Call.SetMiniDownloadedFrameCount(5)"},
             "=test");
    EXPECT_FALSE(MiniClientManager::s_ForceDownloadSceneRes);
    EXPECT_TRUE(MiniClientManager::s_ForceDownloadUIRes);
    EXPECT_EQ(HttpDownloadFile::s_MaxReadStreamSize, 2048);
    EXPECT_EQ(MiniUpdateController::s_CheckNetInterval, 9);
    EXPECT_EQ(MiniUpdateController::s_DownloadSaveSize, 4);
    lua->Run({"Call.RecoverMiniNormalDownloadSet()"}, "=test");
    // The interval is back at 25, whatever the 7 passed above did to it.
    EXPECT_EQ(HttpDownloadFile::s_MaxReadStreamInterval, 25);
}

TEST_F(DeviceRowsTest, TheScreen) {
    Screen::SetSize(2560, 1440);
    EXPECT_EQ(Show("Call.Get720PResolutionScale(nil), Call.GetScreenSize(nil, nil)"), "0.5 2560 1440");
    lua->Run({"Call.SetLiuHaiPingOffset(40)"}, "=test");
    EXPECT_EQ(ScreenAdapterManager::GetInstance().liuHaiPingOffset(), 40);

    // There is no configuration for this device, and nobody in the world.
    EXPECT_EQ(Show("Call.GetGraphicDefaultParams(1, nil, nil, nil, nil, nil, nil, nil)"), "1 0 false false false 1 0");
    EXPECT_EQ(Show("Call.EntityWorldPosToScreemPos(7)"), "nil");

    // Without a camera and a canvas there is no place to tell.
    EXPECT_EQ(Show("Call.GetMousePosition(), Call.GetMousePosition(1, 2), Call.GetMousePosition(1, 2, 3, 4, 5)"),
              "nil nil nil");
    const Ref<Camera> camera = Object::Create("uiCamera")->AddComponent<Camera>();
    camera->isOrthographic = true;
    camera->orthographicSize = 360;
    RivexCamera::uiCamera = camera;
    const Ref<Object> canvas = Object::CreateWith<RectTransform>("Canvas1");
    canvas->GetComponent<RectTransform>()->SetSizeDelta({1100, 660});
    // A little below and to the right of the middle, where the pointer is, but always inside.
    const auto placeAt = [this](Vector2 pointer) {
        Input::Feed(MouseMove{pointer});
        Frame::Step(0.02);
        return Show("(function(p) return ('%.0f %.0f'):format(p[0], p[1]) end)(Call.GetMousePosition())");
    };
    // The camera shows 720 units over 1440 pixels, so a unit is two pixels. The middle of the
    // screen is 0 0, and what remains is the fixed shift of 100 -60.
    EXPECT_EQ(placeAt({1280, 720}), "100 -60");
    // The pointer is at 560 -350 in units, or 660 -410 after the shift. Half the canvas is 550 by
    // 330, and the result stays 50 inside it: 500 -280.
    EXPECT_EQ(placeAt({2400, 20}), "500 -280");
    lua->Run({"Call.SetUICameraEnabled(false)"}, "=test");
    EXPECT_FALSE(camera->IsEnabled());
}

TEST_F(DeviceRowsTest, ServicesAmongTheFunctionsOfPanels) {
    // Nobody plays yet, so nothing was said.
    EXPECT_EQ(Show("Voltis.PanelManager.ReadChatLog('7', 'in its place'), 0"), " 0");
    EXPECT_EQ(Show("Voltis.PanelManager.PlayWithUrl(1, 2, 'a film for no panel', false, nil)"), "");
    // This is 2^53 + 1, which a double cannot hold; passed as a plain Lua number it would lose its
    // last digit.
    lua->Run({"Voltis.PanelManager.Print64Numb(9007199254740993LL)"}, "=test");
    EXPECT_TRUE(log.Contains("number9007199254740993"));
}
