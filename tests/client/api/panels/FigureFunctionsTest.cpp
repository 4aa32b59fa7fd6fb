/*
 * Calls the avatar functions of PM from Lua on a panel with one widget, which the fixture finds
 * once and keeps as the global figure for the scripts that follow.
 */
#include "PanelScripts.h"

#include "client/ui/game/avatars/OmbrinUIAvatar.h"
#include "client/ui/game/scenes/OmbrinUISceneManager.h"

using namespace Ombrin;

namespace {

// The type is registered here because the text names it, and this runs as the argument of the base
// constructor, before the panel can be built.
std::string Widgets() {
    engine::Types::Add<OmbrinUIAvatar>();
    return R"("children": [{"name": "Figure", "components": [{"type": "Ombrin.OmbrinUIAvatar"}]}])";
}

class FigureFunctionsTest : public PanelScripts {
protected:
    FigureFunctionsTest() : PanelScripts(Widgets()) { Run("figure = find(20, 'Figure')"); }
};

}

TEST_F(FigureFunctionsTest, SomeSwitchTheAvatarOn) {
    const struct {
        const char* call;
        bool switchesOn;
    } cases[] = {
        {"ShowMountAvatar(P, figure, 1)", false},
        {"ShowPetAvatarEx(P, figure, 1, nil)", false},
        {"ShowAvatarByNpcId(P, figure, 1, 2)", true},
        {"ShowUserAvatar(P, figure)", true},
        {"ShowWingAvatar(P, figure, 1)", true},
        {"ShowPlayerAvatar(P, figure, 0, 1, 4001, 'EOccupation_2', 0)", true},
    };
    const engine::Ref<engine::Object> avatar = Find("Figure");
    for (const auto& row : cases) {
        // Each row starts from a hidden avatar, so one that an earlier call switched on cannot
        // pass for this row's work.
        avatar->SetActive(false);
        Run(std::string("PM.") + row.call);
        EXPECT_EQ(avatar->IsActive(), row.switchesOn) << row.call;
    }
}

TEST_F(FigureFunctionsTest, OccupationsHaveNamesAndNumbers) {
    // The brackets round pcall keep its first result alone, so a failure shows as false without
    // its message.
    Run("function try(occupation) return (pcall(PM.ShowPlayerAvatarEx, P, figure, occupation, 0, 0, 0, nil)) end");
    Expect({{"try 'EOccupation_2'", "true"},
            {"try '2'", "true"},
            {"try 'eoccupation_2'", "false"},
            {"PM.GetCurBgName()", ""}});
}

TEST_F(FigureFunctionsTest, ThePresentSceneIsKnownByItsName) {
    OmbrinUISceneManager::GetInstance().LoadUISceneBg("hall", "BagPanel");
    Expect({{"PM.GetCurBgName()", "hall"}});
}
