// Figures that nobody plays: they go through their own animations, and wings come and go.
#include <gmock/gmock.h>

#include "client/characters/models/SimpleAniFsmManager.h"
#include "client/characters/models/WingInstanceManager.h"
#include "client/resources/loading/ResourceConst.h"
#include "engine/files/File.h"
#include "engine/frame/Clock.h"
#include "tests/support/characters/FigureWorld.h"
#include "tests/support/config/ConfigTexts.h"
#include "tests/support/motion/Recording.h"

namespace Ombrin::Common {

using namespace Config;
using engine::Ref;

class ShownFiguresTest : public testing::Test {
protected:
    // m_figure is created from m_world in the initializer list, so m_world has to stay declared
    // before it. The figure's parts arrive with the Load() in the body, before the first test line
    // runs.
    ShownFiguresTest() : m_figure(ActorManager::GetInstance().GetCharacterInstance(m_world.Dressed("robe"))) {
        SimpleAnimations::Install(std::make_unique<SimpleAnimationsBySheet>());
        m_world.Load();
    }
    // One frame counts as 0.1 seconds. The sum of the steps is rounded, so whole seconds can take
    // a frame more: ten additions of 0.1 stay just below 1, and PlayedAfter(1) runs eleven frames.
    // The checks therefore keep some distance from the moment a state changes.
    std::string PlayedAfter(double seconds) {
        for (double time = 0; time < seconds; time += 0.1)
            m_world.Frame();
        return m_figure->GetCurPlayAnimationName();
    }

    ConfigTexts m_config;
    FigureWorld m_world;
    const Ref<CharacterInstance> m_figure;
};

TEST_F(ShownFiguresTest, StatesLastForSomeRoundsOrSomeSeconds) {
    m_config.Sheet<CfgSimpleAniFsm>(R"(id: 1 state_list { ani_name: "run" duration: 2.5 next_state: "hit" }
        state_list { ani_name: "hit" loop_count: 1 next_state: "stand" } state_list { ani_name: "stand" loop_count: 2 })");
    m_config.Open();
    m_figure->InitSimpleAniFsm(1);
    // The waits add up. At 2.4 seconds "run" still has 0.1 left of its 2.5; at 2.8 the single
    // round of "hit" is under way; a second later it is over.
    EXPECT_EQ(PlayedAfter(2.4), "run");
    EXPECT_EQ(PlayedAfter(0.4), "hit");
    EXPECT_EQ(PlayedAfter(1), "stand");
    EXPECT_EQ(PlayedAfter(4), "stand") << "nothing follows";
    // The sheet has no row 2, and the figure goes on with what it was playing.
    m_figure->InitSimpleAniFsm(2);
    EXPECT_EQ(PlayedAfter(4), "stand") << "there is no such loop";
}

TEST_F(ShownFiguresTest, ARecordingStandsInForOneOfTheStates) {
    m_config.Sheet<CfgSimpleAniFsm>(R"(id: 1
        state_list { ani_name: "run" loop_count: 1 is_dongbu: true next_state: "hit" }
        state_list { ani_name: "hit" loop_count: 1 })");
    m_config.Open();
    engine::ReplaceFile(ResourceConst::GetDongbuAnimPath("dance"), Recording::Whole("Bip001 Pelvis", "Hand").Bytes());
    // "dance" takes the place of the state marked is_dongbu, which is "run"; "hit" follows it as
    // the table says.
    m_figure->InitDongbuSimpleAniFsm(1, "dance");
    EXPECT_FALSE(m_figure->IsAnimationPlaying("dance")) << "it is read in the background";
    PlayedAfter(0.1);
    EXPECT_TRUE(m_figure->IsAnimationPlaying("dance"));
    EXPECT_EQ(PlayedAfter(0.4), "hit");
    m_figure->InitDongbuSimpleAniFsm(1, "lost");
    EXPECT_EQ(PlayedAfter(0.2), "hit") << "where it is missing the next state comes at once";
}

TEST_F(ShownFiguresTest, WingsComeAndGo) {
    WingInstanceManager& wings = WingInstanceManager::GetInstance();
    CfgWingSheet sheet;
    CfgWingClientInfo& info = *sheet.mutable_client_info();
    // Equal lower and upper bounds leave a single possible length, which makes the times below
    // predictable.
    info.set_min_show_time(3);
    info.set_max_show_time(3);
    info.set_min_hide_time(2);
    info.set_max_hide_time(2);
    wings.InitAnim(m_figure, &sheet);
    // Time reaches the wings through DoUpdate alone, and the calls add up: the figure is still
    // active after 5.2 seconds, inactive after 6.1 and 7.0, and back after 7.3. While it fades it
    // still counts as active.
    const auto isShownAfter = [&](float seconds) {
        wings.DoUpdate(seconds);
        return m_figure->GetObject().IsActive();
    };
    EXPECT_TRUE(isShownAfter(2.1f));
    EXPECT_TRUE(isShownAfter(2.8f));
    EXPECT_TRUE(isShownAfter(0.3f)) << "it only begins to fade";
    EXPECT_FALSE(isShownAfter(0.9f));
    EXPECT_FALSE(isShownAfter(0.9f));
    EXPECT_TRUE(isShownAfter(0.3f));

    info.set_min_hide_time(20);
    info.set_max_hide_time(20);
    EXPECT_FALSE(isShownAfter(3.1f));
    EXPECT_FALSE(isShownAfter(1.5f));
    EXPECT_TRUE(isShownAfter(1)) << "nobody is without wings for longer than five seconds";
    // Ten seconds are far beyond the show time of 3, so the figure would have had time to vanish
    // if the change were still running.
    wings.ChangeShowAlphaState(false);
    EXPECT_TRUE(isShownAfter(10));
}

}
