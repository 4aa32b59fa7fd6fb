/*
 * Tests a notice window that opens after a long touch, and the hiding of interface parts on
 * servers named by the configuration. The window depends on two calls in each frame, one that
 * feeds the touch and one that counts the time, which Hold makes together. The server tests first
 * take the answer from a script and later from the gateway number, then apply the configured
 * removals to a small tree of objects.
 */
#include "client/core/base/OmbrinGame.h"
#include "client/ui/game/CustomWindow.h"
#include "client/ui/game/RovazeriManager.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "schema/config/rovazeri.pb.h"
#include "tests/support/entities/EntityWorld.h"
#include "tests/support/interface/InterfaceFixture.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using engine::TouchPhase;

class NoticeWindowTest : public engine::InterfaceTest {
protected:
    static void Hold(double seconds) {
        // A finger that is down stays down through these steps, because they bring no touch
        // change.
        for (double passed = 0; passed < seconds; passed += 1) {
            Step({}, 1);
            CustomWindow::UpdateShow(1);
        }
    }
    static bool IsOpen() { return Object::Find("Custom_Canvas") != nullptr; }
};

TEST_F(NoticeWindowTest, OpensForWhoeverTouchesTheScreenForTwoMinutes) {
    // The counted time is static, so it is cleared before the first touch.
    CustomWindow::ClearClickTime();
    Step({engine::TouchChange{1, TouchPhase::Began, {700, 20}}});
    Hold(119);
    EXPECT_FALSE(IsOpen());
    Step({engine::TouchChange{1, TouchPhase::Ended, {700, 20}}});
    Hold(10);
    Step({engine::TouchChange{1, TouchPhase::Began, {700, 20}}});
    // Lifting the finger has started the count anew. Otherwise 119 + 119 seconds would have opened
    // the window by now.
    Hold(119);
    EXPECT_FALSE(IsOpen());
    Hold(3);
    ASSERT_TRUE(IsOpen());
    const Ref<Object> window = Object::Find("Custom_Canvas");
    Object::Find("Custom_Canvas/Image/Button")->GetComponent<engine::Button>()->Click();
    EXPECT_FALSE(IsOpen());
    // The finger is still down, so just this switch keeps the window shut for 130 seconds.
    CustomWindow::sEnableUpdate = false;
    Hold(130);
    EXPECT_FALSE(IsOpen());
    CustomWindow::Show();
    // Closing hides the window without destroying it, and Show brings the same object back even
    // while the switch is off.
    EXPECT_EQ(Object::Find("Custom_Canvas"), window);
}

TEST(ReviewTest, HidesWhatTheConfigurationSaysOnServersUnderReview) {
    EntityWorld world;
    world.SetConfig<Common::Config::CfgRovazeriConfig>("rovazeri_config", R"(
        gateway_id: [7, 8] hide_panel: "ShopPanel"
        destroy_ui { panel_name: "BagPanel" ui_path: ["", "Window/Sell", "Gift", "Nothing"] }
        destroy_ui { panel_name: "BagPanel" ui_path: "Window" })");
    RovazeriManager& review = RovazeriManager::GetInstance();
    OmbrinGame::s_IsLuaReady = true;
    world.lua().Run("CallMethodFromCS = {IsRovazeriServerEx = function() return true end}");
    EXPECT_TRUE(review.IsRovazeriHidePanel("ShopPanel"));
    EXPECT_FALSE(review.IsRovazeriHidePanel("BagPanel"));
    // From here on the gateway says it.
    world.AnnounceUser();
    // The script would still say yes, but its answer no longer counts once the user is known.
    // Gateway 8 is in the list and 9 is not.
    EXPECT_FALSE(review.IsRovazeriHidePanel("ShopPanel"));
    review.SetIsRovazeri(8);
    EXPECT_TRUE(review.IsRovazeriHidePanel("ShopPanel"));
    review.SetIsRovazeri(9);
    EXPECT_FALSE(review.IsRovazeri());

    const Ref<Object> panel = Object::Create("BagPanel");
    const Ref<Object> window = Object::Create("Window", &panel->GetTransform());
    const Ref<Object> sell = Object::Create("Sell", &window->GetTransform());
    const Ref<Object> gift = Object::Create("Gift", &window->GetTransform());
    // Sell is found by its path and Gift by its name alone, though it is not a direct child of the
    // panel. Window stays because the second record for the same panel is not carried out.
    review.DestroyRovazeriUI("BagPanel", panel);
    EXPECT_TRUE(window);
    EXPECT_FALSE(sell || gift);
}

}
