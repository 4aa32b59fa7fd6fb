/*
 * Drives the loading screen through LoadingServices and reads the outcome from its text widgets
 * and from the recorded Lua calls. The fixture hangs a closed panel under Canvas/Top, and each
 * test first calls UILoadingPanel::Init, after which the service counts as loading. Closing takes
 * time and so do progress and tips, so the tests move the clock with Step before they look. Where
 * a call must be a new one, the recorder is emptied with TakeCalls first.
 */
#include "client/core/base/ClientStateMgr.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/ui/framework/widgets/WidgetTypes.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "engine/base/Json.h"
#include "engine/motion/MotionTypes.h"
#include "engine/object/ObjectContent.h"
#include "tests/support/interface/InterfaceFixture.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using namespace engine;
using testing::ElementsAre;

namespace {

// The loading screen as the start scene has it, closed, for scenes that have pictures of their own.
class LoadingPanelTest : public InterfaceTest {
protected:
    // The types have to be known before the JSON below names them, and the Lua table has to stand
    // before the panel asks it for pictures and tips.
    LoadingPanelTest() {
        AddMotionTypes();
        AddWidgetTypes();
        AddLoadingTypes();
        InstallLoadingPanel();
        OmbrinGame::s_IsLuaReady = true;
        // Scene 5 is the one with a picture, "hall"; any other scene gets an empty path. The tests
        // use 5 and 6 for these two cases.
        lua.Run("CallMethodFromCS = {GetLoadingBgTexPath = function(scene) return {scene == 5 and 'hall' or '', 1} end,"
                " GetRandomLoadingTip = function() return 'Look around.' end}");
        const Ref<Object> top = Object::CreateWith<RectTransform>("Top", &canvas->GetTransform());
        // The fields refer to the children by name, so a renamed child must be renamed in both
        // places. The copy gets its name set because Part looks for exactly this path.
        ObjectContent::Read(*Json::Parse(R"({"name": "LoadScenePanel", "active": false,
            "components": [{"type": "engine.RectTransform"}, {"type": "Ombrin.UILoadingPanel", "fields": {
                "slider": "Bar", "progressText": "Percent", "loadingTipText": "Tip", "bgTexController": "Picture",
                "norView": "Normal", "specView": "Special"}}],
            "children": [
                {"name": "Bar", "components": [{"type": "engine.Slider"}]},
                {"name": "Percent", "components": [{"type": "engine.Text"}]},
                {"name": "Tip", "components": [{"type": "engine.Text"}]},
                {"name": "Picture", "components": [{"type": "Ombrin.RawImageController"}]},
                {"name": "Normal"}, {"name": "Special"}]})"),
                            nullptr)
            ->Copy(&top->GetTransform())
            ->SetName("LoadScenePanel");
    }
    static LoadingServices& Screen() { return LoadingServices::Get(); }
    // Gives nothing for a view that is switched off, which is how the last test tells the two
    // views apart.
    static Ref<Object> Part(const std::string& name) { return Object::Find("Canvas/Top/LoadScenePanel/" + name); }
    static std::string TextOf(const std::string& name) { return Part(name)->GetComponent<Text>()->GetText(); }

    LuaCallRecorder lua;
};

}

TEST_F(LoadingPanelTest, ItShowsHowFarTheClientIs) {
    EXPECT_FALSE(Screen().IsLoading());
    UILoadingPanel::Init();
    EXPECT_TRUE(Screen().IsLoading());
    // Below zero the text stays at 0%, fractions are cut and not rounded (0.999 gives 99%), and
    // there is no upper limit, so 1.25 gives 125%.
    for (const auto& [progress, text] : {std::pair(-0.5f, "0%"), {0.999f, "99%"}, {1.25f, "125%"}}) {
        Screen().SetLoadingProgress(progress);
        EXPECT_EQ(TextOf("Percent"), text);
    }
    // That of the scene, unless somebody else leads.
    Step();
    EXPECT_EQ(TextOf("Percent"), "0%");
    // With pause set, the value given from outside outlives the next frame; without it, the frame
    // above put the text back to 0%.
    Screen().ShowLoadingPanel(0, /*pause=*/true);
    Screen().SetLoadingProgress(0.5f);
    Step();
    EXPECT_EQ(TextOf("Percent"), "50%");
}

TEST_F(LoadingPanelTest, EachSceneHasItsPictureAndTips) {
    UILoadingPanel::Init();
    Step();
    lua.TakeCalls();
    // Tells whether Lua was asked for a picture for this scene. The second argument may be empty
    // or "hall", depending on what came before, so both are accepted.
    const auto show = [this](int scene) {
        Screen().ShowLoadingPanel(scene, false);
        return lua.Heard("CallMethodFromCS.GetLoadingBgTexPath(" + std::to_string(scene) + ", \"\")") ||
               lua.Heard("CallMethodFromCS.GetLoadingBgTexPath(" + std::to_string(scene) + ", \"hall\")");
    };
    EXPECT_TRUE(show(5));
    Screen().CloseLoadingPanel(false);
    Step({}, 1);
    lua.TakeCalls();
    EXPECT_FALSE(show(5)) << "it is there already";
    // 2.5 seconds have now gone by since the close, more than the 2.1 after which it is finished
    // further down. The second show in between must have called it off.
    Step({}, 1.5);
    EXPECT_TRUE(Screen().IsLoading()) << "it was wanted again before it had closed";
    EXPECT_TRUE(show(6));
    lua.TakeCalls();
    // Scene 6 got an empty path, so nothing is remembered as being there and Lua is asked again,
    // unlike for scene 5.
    EXPECT_TRUE(show(6)) << "there was none, and the old one stayed";
    Screen().CloseLoadingPanel(false);
    Step({}, 2.1);
    EXPECT_FALSE(Screen().IsLoading());
    show(6);
    Step();
    Step();
    EXPECT_EQ(TextOf("Tip"), "Look around.");
}

TEST_F(LoadingPanelTest, ThePictureComesBeforeItIsWanted) {
    UILoadingPanel::Init();
    // Closing with true asks for the next picture ahead of time. The fixture's table has neither
    // function named in this test, so only the calls are checked, not what becomes of an answer.
    Screen().CloseLoadingPanel(true);
    Step();
    Step({}, 2.1);
    EXPECT_TRUE(lua.Heard("CallMethodFromCS.GetPreLoadingBgTexPath()"));
    using namespace Common::ClientEvent;
    ClientEventManager::Raise(CE_SelectPlayerLoadTexture, {12});
    EXPECT_TRUE(lua.Heard("CallMethodFromCS.GetLoadingBgTexPathByLevel(12)"));
}

TEST_F(LoadingPanelTest, SomeWaysHaveAViewOfTheirOwn) {
    UILoadingPanel::Init();
    UILoadingPanel::Tell<&UILoadingPanel::ShowSpec>(false);
    EXPECT_TRUE(Part("Special") && !Part("Normal"));
    // Showing the panel for a scene brings back the normal view, so a special one doesn't linger
    // into the next loading.
    Screen().ShowLoadingPanel(5, false);
    EXPECT_TRUE(Part("Normal") && !Part("Special"));
}
